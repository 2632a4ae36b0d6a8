/**
 * All that a buyer wants to know of a model, line by line.
 */
#include <algorithm>
#include <climits>

#include "base/date_func.h"
#include "base/log.h"
#include "cargo/cargotype.h"
#include "catalogue/texts/common.h"
#include "catalogue/texts/engine.h"
#include "gfx/fontcache.h"
#include "gfx/gfx_func.h"
#include "gui/vehicle/engine_gui.h"
#include "newgrf/texts.h"
#include "newgrf/vehicles.h"
#include "settings/game_settings.h"
#include "text/strings_func.h"
#include "vehicle/engine.h"
#include "vehicle/train/train.h"

namespace {

/** Texts below each other. */
struct Lines {
	int left;
	int right;
	// Top of the next line; it moves down with each text, so the order of the calls is the order
	// on the screen.
	int y;

	template <typename... Values>
	void Add(StringID text, Values... values)
	{
		// The values become parameters 0, 1 and so on from left to right, which the comma fold
		// guarantees. Their order must therefore be the one that the text expects.
		size_t n = 0;
		(SetDParam(n++, values), ...);
		DrawString(this->left, this->right, this->y, text);
		this->y += GetCharacterHeight(FS_NORMAL);
	}
};

/** What stands behind the first cargo. */
StringID GetRefittableMark(const Engine &e)
{
	return IsArticulatedVehicleRefittable(e.index) ? TXT_ENGINE_DETAIL_REFITTABLE : TXT_COMMON_EMPTY;
}

// Gives every cargo with a capacity its own line. With 40 passengers and 10 bags of mail there are
// two lines, and only the first carries the mark.
void AddCapacityOfParts(Lines &lines, const Engine &e)
{
	const CargoArray capacity = GetCapacityOfArticulatedParts(e.index);
	StringID mark = GetRefittableMark(e);
	bool has_any = false;
	for (CargoID cargo = 0; cargo < NUM_CARGO; cargo++) {
		if (capacity[cargo] == 0) continue;
		lines.Add(TXT_ENGINE_DETAIL_CAPACITY, cargo, capacity[cargo], mark);
		mark = TXT_COMMON_EMPTY;
		has_any = true;
	}
	// A model that carries nothing still gets a capacity line, with 0 of no cargo.
	if (!has_any) lines.Add(TXT_ENGINE_DETAIL_CAPACITY, INVALID_CARGO, 0, TXT_COMMON_EMPTY);
}

void AddRunningCost(Lines &lines, const Engine &e)
{
	// The type is checked first, since the rail data only means something for trains.
	if (e.type == VEH_TRAIN && e.rail.running_cost_price == NO_RUNNING_COST) return;
	lines.Add(TXT_ENGINE_DETAIL_RUNNING_COST, e.GetRunningCost());
}

void AddLifeAndReliability(Lines &lines, const Engine &e)
{
	// Makes up for the shift rounding down: 0xFFFF * 101 >> 16 is 100, whereas a factor of 100
	// would give 99.
	constexpr unsigned PERCENT = 101; ///< 0xFFFF is 100
	// Whole years, rounded down: 5490 days divided by 366 are 15.
	lines.Add(TXT_ENGINE_DETAIL_DESIGN_LIFE, ConvertDateToYMD(e.intro_date).year,
		e.GetLifeLengthInDays() / DAYS_IN_LEAP_YEAR);
	lines.Add(TXT_ENGINE_DETAIL_RELIABILITY, e.reliability * PERCENT >> 16);
}

void AddTrainEngine(Lines &lines, const Engine &e)
{
	lines.Add(TXT_ENGINE_DETAIL_COST_WEIGHT, e.GetCost(), e.GetDisplayWeight());
	lines.Add(TXT_ENGINE_DETAIL_SPEED_POWER, e.GetDisplayMaxSpeed(), e.GetPower());
	if (HasTractiveEffort(e.rail.railtype)) lines.Add(TXT_ENGINE_DETAIL_FORCE, e.GetDisplayMaxTractiveEffort());
	AddRunningCost(lines, e);
	if (e.rail.wagon_power != 0) {
		lines.Add(TXT_ENGINE_DETAIL_POWERED_WAGONS, e.rail.wagon_power, e.rail.wagon_weight);
	}
	AddCapacityOfParts(lines, e);
	AddLifeAndReliability(lines, e);
}

void AddWagon(Lines &lines, const Engine &e)
{
	const unsigned weight = e.GetDisplayWeight();
	unsigned loaded = weight;
	if (e.CanCarryCargo()) {
		// Cargo weights count in sixteenths. Multiplying first keeps small ones: 40 units of
		// weight 1 add 40 / 16 = 2, while 1 / 16 alone would be 0.
		loaded += CargoSpec::Get(e.info.cargo_type)->weight * e.GetDisplayDefaultCapacity() / 16;
	}
	lines.Add(TXT_ENGINE_DETAIL_WAGON_COST, e.GetCost());
	lines.Add(TXT_ENGINE_DETAIL_WAGON_WEIGHT, weight, loaded);
	const unsigned speed = e.GetDisplayMaxSpeed();
	// A wagon's speed matters only when the game limits it, and a speed of 0 gets no line.
	if (_settings_game.vehicle.wagon_speed_limits && speed != 0) lines.Add(TXT_ENGINE_DETAIL_WAGON_SPEED, speed);
	AddRunningCost(lines, e);
	AddCapacityOfParts(lines, e);
}

void AddRoadVehicle(Lines &lines, const Engine &e)
{
	lines.Add(TXT_ENGINE_DETAIL_COST_SPEED, e.GetCost(), e.GetDisplayMaxSpeed());
	AddRunningCost(lines, e);
	AddCapacityOfParts(lines, e);
	AddLifeAndReliability(lines, e);
}

void AddShipOrAircraft(Lines &lines, const Engine &e)
{
	uint16_t mail = 0;
	// Also fills in the mail, so it must run before mail is tested below.
	const unsigned capacity = e.GetDisplayDefaultCapacity(&mail);
	lines.Add(TXT_ENGINE_DETAIL_COST_SPEED, e.GetCost(), e.GetDisplayMaxSpeed());
	// The line for two cargos has no place for the mark of a refittable model; only the line for
	// one cargo shows it.
	if (mail != 0) {
		lines.Add(TXT_ENGINE_DETAIL_CAPACITY_TWO, e.info.cargo_type, capacity, CARGO_MAIL, mail);
	} else {
		lines.Add(TXT_ENGINE_DETAIL_CAPACITY, e.info.cargo_type, capacity, GetRefittableMark(e));
	}
	AddRunningCost(lines, e);
	AddLifeAndReliability(lines, e);
}

/** What the model's add-on has to say. */
void AddAddonText(Lines &lines, const Engine &e)
{
	const std::optional<StringID> text =
		GetTextOfAnswer(e.addon.file, GetVehicleCallback(CBID_VEHICLE_ADDITIONAL_TEXT, 0, 0, e.index, nullptr));
	if (!text.has_value()) return;
	SetDParam(0, *text);
	// The add-on's text may take values from the text stack, so this must precede the drawing. The
	// stack is released right after it, or later texts would read from it too.
	PrepareTextRefStackUsage(0);
	// The number of lines is unknown beforehand, so y continues from where the drawing ended.
	lines.y = DrawStringMultiLine(lines.left, lines.right, lines.y, INT_MAX, TXT_COMMON_ANY_TEXT_BLACK);
	StopTextRefStackUsage();
}

} // namespace

// Returns the y below the last line, from which a caller can tell how much height the text took.
int DrawVehiclePurchaseInfo(int left, int right, int y, EngineID engine)
{
	const Engine &e = *Engine::Get(engine);
	Lines lines{left, right, y};
	switch (e.type) {
		case VEH_TRAIN: e.IsWagon() ? AddWagon(lines, e) : AddTrainEngine(lines, e); break;
		case VEH_ROAD: AddRoadVehicle(lines, e); break;
		case VEH_SHIP:
		case VEH_AIRCRAFT: AddShipOrAircraft(lines, e); break;
		default: NOT_REACHED();
	}
	AddAddonText(lines, e);
	return IsArticulatedVehicleRefittable(engine) ? ShowRefitOptionsList(left, right, lines.y, engine) : lines.y;
}

// Measures capacity lines with sample values, so the width does not depend on the engine that is
// selected.
unsigned GetPurchaseInfoWidth(VehicleType type)
{
	constexpr unsigned MUCH = 100;
	constexpr unsigned MANY_PASSENGERS = 999;
	if (type == VEH_AIRCRAFT) {
		SetDParam(0, CARGO_PASSENGERS);
		SetDParam(1, MANY_PASSENGERS);
		SetDParam(2, CARGO_MAIL);
		SetDParam(3, MUCH);
		return GetStringBoundingBox(TXT_ENGINE_DETAIL_CAPACITY_TWO).width;
	}
	unsigned width = 0;
	for (const CargoSpec &cargo : CargoSpec::array) {
		if (!cargo.IsValid()) continue;
		SetDParam(0, cargo.Index());
		SetDParam(1, MUCH);
		// Always includes the mark, as the longest form that a line can take.
		SetDParam(2, TXT_ENGINE_DETAIL_REFITTABLE);
		width = std::max(width, GetStringBoundingBox(TXT_ENGINE_DETAIL_CAPACITY).width);
	}
	return width;
}
