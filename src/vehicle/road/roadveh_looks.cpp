/** What road vehicles look and sound like, and how long their parts are. */
#include <algorithm>
#include <array>

#include "cargo/cargotype.h"
#include "catalogue/sounds.h"
#include "catalogue/sprites.h"
#include "newgrf/vehicles.h"
#include "sound/sound_func.h"
#include "vehicle/engine.h"
#include "vehicle/road/roadveh_drive.h"
#include "vehicle/vehicle_looks.h"

namespace {

/** The first of eight pictures, by direction. */
struct RoadVehLooks {
	// Also stands for a partial load below half; some rows share it with another row.
	SpriteID empty;
	SpriteID loaded; ///< from half full on
};

} // namespace

// The row number is the sprite set, so rows must keep their places. Where both entries are equal,
// the load does not show. Row 12 borrows the empty picture of row 9 but has its own loaded one.
static constexpr std::array<RoadVehLooks, 63> _roadveh_images = {{
	{SPR_ROADVEH_00, SPR_ROADVEH_00},
	{SPR_ROADVEH_01, SPR_ROADVEH_01_LOADED},
	{SPR_ROADVEH_02, SPR_ROADVEH_02},
	{SPR_ROADVEH_03, SPR_ROADVEH_03},
	{SPR_ROADVEH_04, SPR_ROADVEH_04},
	{SPR_ROADVEH_05, SPR_ROADVEH_05},
	{SPR_ROADVEH_06, SPR_ROADVEH_06_LOADED},
	{SPR_ROADVEH_07, SPR_ROADVEH_07_LOADED},
	{SPR_ROADVEH_08, SPR_ROADVEH_08_LOADED},
	{SPR_ROADVEH_09, SPR_ROADVEH_09_LOADED},
	{SPR_ROADVEH_10, SPR_ROADVEH_10},
	{SPR_ROADVEH_11, SPR_ROADVEH_11},
	{SPR_ROADVEH_09, SPR_ROADVEH_12_LOADED},
	{SPR_ROADVEH_08, SPR_ROADVEH_13_LOADED},
	{SPR_ROADVEH_14, SPR_ROADVEH_14},
	{SPR_ROADVEH_15, SPR_ROADVEH_15_LOADED},
	{SPR_ROADVEH_16, SPR_ROADVEH_16_LOADED},
	{SPR_ROADVEH_17, SPR_ROADVEH_17},
	{SPR_ROADVEH_18, SPR_ROADVEH_18_LOADED},
	{SPR_ROADVEH_19, SPR_ROADVEH_19},
	{SPR_ROADVEH_20, SPR_ROADVEH_20},
	{SPR_ROADVEH_21, SPR_ROADVEH_21},
	{SPR_ROADVEH_22, SPR_ROADVEH_22},
	{SPR_ROADVEH_23, SPR_ROADVEH_23_LOADED},
	{SPR_ROADVEH_24, SPR_ROADVEH_24_LOADED},
	{SPR_ROADVEH_25, SPR_ROADVEH_25_LOADED},
	{SPR_ROADVEH_26, SPR_ROADVEH_26_LOADED},
	{SPR_ROADVEH_27, SPR_ROADVEH_27},
	{SPR_ROADVEH_28, SPR_ROADVEH_28},
	{SPR_ROADVEH_26, SPR_ROADVEH_29_LOADED},
	{SPR_ROADVEH_25, SPR_ROADVEH_30_LOADED},
	{SPR_ROADVEH_31, SPR_ROADVEH_31},
	{SPR_ROADVEH_32, SPR_ROADVEH_32_LOADED},
	{SPR_ROADVEH_33, SPR_ROADVEH_33_LOADED},
	{SPR_ROADVEH_34, SPR_ROADVEH_34},
	{SPR_ROADVEH_35, SPR_ROADVEH_35_LOADED},
	{SPR_ROADVEH_36, SPR_ROADVEH_36},
	{SPR_ROADVEH_37, SPR_ROADVEH_37},
	{SPR_ROADVEH_38, SPR_ROADVEH_38},
	{SPR_ROADVEH_39, SPR_ROADVEH_39},
	{SPR_ROADVEH_40, SPR_ROADVEH_40_LOADED},
	{SPR_ROADVEH_41, SPR_ROADVEH_41_LOADED},
	{SPR_ROADVEH_42, SPR_ROADVEH_42_LOADED},
	{SPR_ROADVEH_43, SPR_ROADVEH_43_LOADED},
	{SPR_ROADVEH_44, SPR_ROADVEH_44},
	{SPR_ROADVEH_45, SPR_ROADVEH_45},
	{SPR_ROADVEH_43, SPR_ROADVEH_46_LOADED},
	{SPR_ROADVEH_42, SPR_ROADVEH_47_LOADED},
	{SPR_ROADVEH_48, SPR_ROADVEH_48},
	{SPR_ROADVEH_49, SPR_ROADVEH_49_LOADED},
	{SPR_ROADVEH_50, SPR_ROADVEH_50_LOADED},
	{SPR_ROADVEH_51, SPR_ROADVEH_51},
	{SPR_ROADVEH_52, SPR_ROADVEH_52_LOADED},
	{SPR_ROADVEH_53, SPR_ROADVEH_53_LOADED},
	{SPR_ROADVEH_54, SPR_ROADVEH_54_LOADED},
	{SPR_ROADVEH_55, SPR_ROADVEH_55_LOADED},
	{SPR_ROADVEH_56, SPR_ROADVEH_56},
	{SPR_ROADVEH_57, SPR_ROADVEH_57},
	{SPR_ROADVEH_58, SPR_ROADVEH_58},
	{SPR_ROADVEH_59, SPR_ROADVEH_59_LOADED},
	{SPR_ROADVEH_60, SPR_ROADVEH_60_LOADED},
	{SPR_ROADVEH_61, SPR_ROADVEH_61_LOADED},
	{SPR_ROADVEH_62, SPR_ROADVEH_62_LOADED},
}};

// The direction is added to the first picture, so the eight must lie one after another in the
// order of Direction. Sets 0 to 62 have rows; 63 or 255, say, falls back to row 0 instead of
// reading past the table.
static SpriteID GetBuiltInPicture(uint8_t sprite_set, Direction direction, bool loaded)
{
	/* Add-ons and savegames may name any. */
	const RoadVehLooks &looks = _roadveh_images[sprite_set < _roadveh_images.size() ? sprite_set : 0];
	return (loaded ? looks.loaded : looks.empty) + direction;
}

SpriteID RoadVehicle::GetImage(Direction direction) const
{
	// 0 means that the add-on has no picture for this vehicle, and the built-in one is taken.
	const SpriteID custom = GetAddOnPicture(this, direction);
	if (custom != 0) return custom;
	// The half is rounded down: with a capacity of 21, 10 units already count as loaded. With a
	// capacity of 0 or 1 the half is 0, so even an empty part shows the loaded picture.
	return GetBuiltInPicture(GetBuiltInPictures(this), direction, this->cargo.Count() >= this->cargo_capacity / 2U);
}

// Redraws from this part to the rear, so it takes a call on the front to cover the whole vehicle.
void RoadVehicle::MarkDirty()
{
	for (RoadVehicle *part = this; part != nullptr; part = part->Next()) part->UpdateViewport(false, false);
}

void RoadVehicle::UpdateDeltaXY(Direction direction) { TurnBox(this, direction, {-1, 3}, {-3, 7}); }

// The cargo decides, not the model, so a tram with passengers is a bus here too. Stops for buses
// and lorries are told apart by this.
bool RoadVehicle::IsBus() const { return IsCargoInClass(this->cargo_type, CC_PASSENGERS); }

/* Lengths. */

static uint8_t GetPartLength(const RoadVehicle *part)
{
	// The callback answers with what to take off the full length; no answer leaves the part at
	// full length.
	const unsigned reduction = GetVehicleCallback(CBID_ROADVEH_LENGTH, 0, 0, part->engine, part).value_or(0);
	// Limited before the subtraction, so that even a huge answer leaves a length of 1 and never 0
	// or a wrapped number.
	return FULL_PART_LENGTH - std::min<unsigned>(reduction, FULL_PART_LENGTH - 1);
}

// Needs the front, and must run again when parts or their lengths change. Old variables are
// forgotten and first_engine is set on all parts before the first length callback, which is handed
// the part and could otherwise see stale values.
void RoadVehUpdateCache(RoadVehicle *front)
{
	ForgetVariables(front);
	for (RoadVehicle *part = front->Next(); part != nullptr; part = part->Next()) part->first_engine = front->engine;
	// The front names no engine here, which sets it apart from the parts that follow it.
	front->first_engine = INVALID_ENGINE;

	// Only the front holds the sum. It starts from 0 at each call, or lengths would pile up: parts
	// of 8 and 4 give 12 each time.
	front->consist_length = 0;
	for (RoadVehicle *part = front; part != nullptr; part = part->Next()) {
		part->part_length = GetPartLength(part);
		front->consist_length += part->part_length;
		part->colour_map = 0;
	}
}

int RoadVehicle::GetDisplayImageWidth(Point *offset) const
{
	constexpr int WIDTH = 28;
	constexpr int BUILT_IN_Y = 3; // these pictures stand on their point, those of add-ons lie around it
	// The x offset stays 14 even for a short part; only y depends on where the pictures come from.
	if (offset != nullptr) *offset = {WIDTH / 2, this->sprite_set < CUSTOM_VEHICLE_SPRITE ? BUILT_IN_Y : 0};
	// Multiplied before dividing, as a whole-number division first would turn every shorter part
	// into 0. A part of half the full length is 14 wide.
	return this->part_length * WIDTH / FULL_PART_LENGTH;
}

/* Windows. */

/** A model as windows show it. */
static SpriteID GetRoadVehIcon(EngineID engine)
{
	const Engine *e = Engine::Get(engine);
	if (e->road.sprite_index < CUSTOM_VEHICLE_SPRITE) return GetBuiltInPicture(e->road.sprite_index, DIR_W, false);
	// There is no vehicle to ask about, only a model, hence the null.
	const SpriteID custom = GetCustomEngineSprite(engine, nullptr, DIR_W);
	// Falls back on the engine's general sprite_index, because road.sprite_index holds no built-in
	// set at this point.
	return custom != 0 ? custom : GetBuiltInPicture(e->sprite_index, DIR_W, false);
}

void DrawRoadVehEngine(int left, int right, int preferred_x, int y, EngineID engine, PaletteID pal)
{
	DrawIconBetween(GetRoadVehIcon(engine), left, right, preferred_x, y, pal);
}

/* Sound. */

void StartRoadVehSound(const RoadVehicle *v)
{
	// A sound from the add-on replaces the built-in one altogether.
	if (PlayVehicleSound(v, VSE_START)) return;
	uint16_t sound = Engine::Get(v->engine)->road.sound_effect;
	// The tick counter stands in for a random number: the horn is heard when it divides by 4, as
	// at 8 but not at 9.
	if (sound == SND_BUS_START_PULL && v->tick_counter % 4 == 0) sound = SND_BUS_START_PULL_HORN;
	SndPlayVehicleFx(sound, v);
}
