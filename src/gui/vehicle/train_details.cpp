/**
 * What a train consists of, a vehicle with its articulated parts at a time.
 *
 * Invariant: GetTrainDetailsWndVScroll counts exactly the lines that DrawTrainDetails can show.
 */
#include <algorithm>
#include <array>
#include <vector>

#include "base/log.h"
#include "catalogue/texts/cargo.h"
#include "catalogue/texts/train.h"
#include "catalogue/texts/vehicle.h"
#include "gfx/fontcache.h"
#include "gfx/gfx_func.h"
#include "gfx/palette.h"
#include "gui/vehicle/vehicle_details.h"
#include "gui/vehicle/vehicle_gui.h"
#include "settings/game_settings.h"
#include "text/strings_func.h"
#include "vehicle/engine.h"
#include "vehicle/train/train.h"
#include "vehicle/vehicle_cmd.h"
#include "window/row.h"

namespace {

/** Wider pictures have a line of their own above the texts. */
constexpr int MAX_WIDTH_BESIDE_TEXT = 72;

/** The lines of a list, of which a part is seen. */
struct SeenLines {
	// Number of the line at the top of the view, counted from the start of the list.
	int first;
	int count;
	int top; ///< of the first one

	bool IsBelow(int line) const { return line >= this->first + this->count; }
	bool IsSeen(int line) const { return line >= this->first && !this->IsBelow(line); }
	int GetTop(int line) const { return this->top + (line - this->first) * GetTrainDetailsLineHeight(); }
};

// Gives the first part of the next vehicle, or null after the last one. The loops below use it as
// their end, which works in both cases. `v` itself must not be null.
const Train *GetNextVehicle(const Train *v)
{
	do v = v->Next();
	while (v != nullptr && v->IsArticulatedPart());
	return v;
}

/** What an articulated vehicle carries of a cargo. */
struct CargoSummaryItem {
	CargoID cargo = INVALID_CARGO;
	StringID subtype = 0; ///< what its add-on calls it
	unsigned capacity = 0;
	unsigned amount = 0;
	StationID source = INVALID_STATION;
};
using CargoSummary = std::vector<CargoSummaryItem>;

/** Of a vehicle that begins with this part. */
CargoSummary GetCargoSummaryOfArticulatedVehicle(const Train *v)
{
	CargoSummary summary;
	for (const Train *part = v, *end = GetNextVehicle(v); part != end; part = part->Next()) {
		// Parts without room are left out, so the summary of a plain engine is empty; callers
		// still give it one line.
		if (part->cargo_capacity == 0) continue;
		const StringID subtype = GetCargoSubtypeText(part);
		// Two parts with the same cargo but different subtypes stay apart. Two with the same of
		// both and room for 20 each become one item of 40.
		auto item = std::find_if(summary.begin(), summary.end(), [part, subtype](const CargoSummaryItem &known) {
			return known.cargo == part->cargo_type && known.subtype == subtype;
		});
		if (item == summary.end()) {
			// Inserting may move the vector's contents, so the iterator it returns has to replace
			// the old one.
			item = summary.insert(item, CargoSummaryItem{.cargo = part->cargo_type, .subtype = subtype});
		}
		item->capacity += part->cargo_capacity;
		item->amount += part->cargo.Count();
		// One item names one station: the first that a part knows, even if other parts were loaded
		// elsewhere.
		if (item->source == INVALID_STATION) item->source = part->cargo.Source();
	}
	return summary;
}

int GetWidthOfVehicle(const Train *v)
{
	int width = 0;
	for (const Train *part = v, *end = GetNextVehicle(v); part != end; part = part->Next()) {
		width += part->GetDisplayImageWidth();
	}
	return width;
}

void DrawVehicle(const Train *v, const RowRect &r, int y)
{
	const PaletteID palette = GetPaletteInWindows(v);
	// Each part starts where the widths of the parts before it end; its own offset only shifts the
	// sprite and doesn't add to the sum.
	int drawn = 0;
	for (const Train *part = v, *end = GetNextVehicle(v); part != end; part = part->Next()) {
		Point offset;
		const int width = part->GetDisplayImageWidth(&offset);
		DrawSprite(part->GetImage(GetDirectionInWindows()), palette, r.At(drawn + offset.x), y + offset.y);
		drawn += width;
	}
}

/** The text of a cargo, or the one that also tells how many times it weighs. */
StringID WithMultiplier(CargoID cargo, StringID plain, StringID multiplied)
{
	return FreightWagonMult(cargo) > 1 ? multiplied : plain;
}

void DrawLoad(const CargoSummaryItem *item, int left, int right, int y)
{
	// No item means that the vehicle has no capacity, which is told differently from having room
	// but no load.
	if (item == nullptr) {
		DrawString(left, right, y, TXT_CARGO_NOT_AVAILABLE, TC_BLACK);
		return;
	}
	if (item->amount == 0) {
		DrawString(left, right, y, TXT_VEHICLE_DETAILS_EMPTY);
		return;
	}
	SetDParam(0, item->cargo);
	SetDParam(1, item->amount);
	SetDParam(2, item->source);
	SetDParam(3, _settings_game.vehicle.freight_trains);
	DrawString(left, right, y,
		WithMultiplier(item->cargo, TXT_VEHICLE_DETAILS_CARGO_FROM, TXT_VEHICLE_DETAILS_CARGO_FROM_MULTIPLIED));
}

void DrawModel(const Train *v, int left, int right, int y)
{
	const bool is_wagon = Engine::Get(v->engine)->IsWagon();
	SetDParam(0, v->engine);
	// The text for wagons has no build year, so the value moves up to parameter 1; for engines it
	// is parameter 2.
	if (!is_wagon) SetDParam(1, v->build_year);
	SetDParam(is_wagon ? 1 : 2, v->value);
	DrawString(left, right, y, is_wagon ? TXT_TRAIN_DETAILS_WAGON : TXT_TRAIN_DETAILS_ENGINE, TC_KEEP,
		ALIGN_LEFT | ALIGN_STRIP);
}

void DrawCapacity(const CargoSummaryItem *item, int left, int right, int y)
{
	if (item == nullptr) {
		DrawString(left, right, y, TXT_VEHICLE_DETAILS_CAPACITY_NONE);
		return;
	}
	SetDParam(0, item->cargo);
	SetDParam(1, item->capacity);
	// The subtype is parameter 4 of this text; 2 and 3 are not set here.
	SetDParam(4, item->subtype);
	SetDParam(5, _settings_game.vehicle.freight_trains);
	DrawString(left, right, y,
		WithMultiplier(item->cargo, TXT_VEHICLE_DETAILS_CAPACITY, TXT_VEHICLE_DETAILS_CAPACITY_MULTIPLIED));
}

void DrawTextsOfVehicle(
	const Train *v, const CargoSummaryItem *item, bool is_first, int left, int right, int y, TrainDetailsWindowTabs tab)
{
	switch (tab) {
		case TDW_TAB_CARGO: return DrawLoad(item, left, right, y);
		case TDW_TAB_INFO:
			// The model is told once, though a vehicle with several cargos has as many lines on
			// this tab too. The line count is therefore the same for the three tabs drawn here.
			if (is_first) DrawModel(v, left, right, y);
			return;
		case TDW_TAB_CAPACITY: return DrawCapacity(item, left, right, y);
		default: NOT_REACHED();
	}
}

void DrawSeparator(int left, int right, int y)
{
	GfxFillRect(left, y - 4, right, y - 3, _colour_gradient[COLOUR_GREY][5]);
}

// Walks the same lines that GetTrainDetailsWndVScroll counts: one for a wide picture, then one per
// cargo and at least one. A change to either has to be made in both, or the scrollbar no longer
// reaches the end.
void DrawVehicles(const Train *v, int left, int right, const SeenLines &lines, TrainDetailsWindowTabs tab)
{
	constexpr int MIN_WIDTH = 32;
	constexpr int GAP = 3;
	// Keeps the picture level with the text when the font grows: 4 at a height of 10, 6 at 14.
	const int image_y = 4 + (GetCharacterHeight(FS_NORMAL) - 10) / 2;

	int line = 0;
	for (; v != nullptr && !lines.IsBelow(line); v = GetNextVehicle(v)) {
		const CargoSummary summary = GetCargoSummaryOfArticulatedVehicle(v);
		const int width = GetWidthOfVehicle(v);
		const bool stands_above = width > MAX_WIDTH_BESIDE_TEXT;
		RowRect texts({left, 0, right, 0});
		// The picture belongs to the vehicle's first line and is skipped once that has scrolled
		// away, even if texts below it are still seen.
		if (lines.IsSeen(line)) DrawVehicle(v, texts, lines.GetTop(line) + image_y);
		if (stands_above) line++;

		// Texts start beside the picture, at least MIN_WIDTH in: a width of 20 counts as 32, one
		// of 50 as itself. Below a wide picture they start at 32.
		texts.TakeStart(std::max(stands_above ? 0 : width, MIN_WIDTH), GAP);
		for (size_t i = 0; i < std::max<size_t>(summary.size(), 1); i++, line++) {
			// Hidden lines are passed over but still counted, since the loop advances `line` each
			// time.
			if (!lines.IsSeen(line)) continue;
			const int y = lines.GetTop(line);
			// Separates lines within one vehicle. The topmost seen line gets none, as it would be
			// drawn above the list.
			if ((i > 0 || stands_above) && line != lines.first) DrawSeparator(left, right, y);
			DrawTextsOfVehicle(v, i < summary.size() ? &summary[i] : nullptr, i == 0, texts.left, texts.right, y, tab);
		}
	}
}

/** What a whole train carries. */
struct TrainTotals {
	std::array<unsigned, NUM_CARGO> amount{};
	std::array<unsigned, NUM_CARGO> capacity{};
	Money credits = 0;

	explicit TrainTotals(const Train *v)
	{
		for (; v != nullptr; v = v->Next()) {
			// INVALID_CARGO isn't an index into the arrays, so this check has to come before they
			// are used.
			if (v->cargo_capacity == 0) continue; // it may have no cargo at all
			this->amount[v->cargo_type] += v->cargo.Count();
			this->capacity[v->cargo_type] += v->cargo_capacity;
			this->credits += v->cargo.FeederShare();
		}
	}
	int CountCargos() const
	{
		// Goes by capacity, not load, so a cargo the train could carry has its row even when there
		// is none on board.
		return std::count_if(this->capacity.begin(), this->capacity.end(), [](unsigned units) { return units > 0; });
	}
};

/** The heading stays; the rest moves below it. */
void DrawTotals(const Train *v, int left, int right, const SeenLines &lines)
{
	const TrainTotals totals(v);
	DrawString(left, right, lines.top, TXT_TRAIN_DETAILS_TOTAL_CAPACITY);

	int line = 0;
	const auto is_next_seen = [&lines, &line] { return lines.IsSeen(++line) && line != lines.first; };
	for (CargoID cargo = 0; cargo < NUM_CARGO; cargo++) {
		// The capacity is tested first, so that cargos the train can't carry don't use up a line.
		if (totals.capacity[cargo] == 0 || !is_next_seen()) continue;
		SetDParam(0, cargo);
		SetDParam(1, totals.amount[cargo]);
		SetDParam(2, cargo);
		SetDParam(3, totals.capacity[cargo]);
		SetDParam(4, _settings_game.vehicle.freight_trains);
		DrawString(left, right, lines.GetTop(line),
			WithMultiplier(cargo, TXT_TRAIN_DETAILS_TOTAL_ROW, TXT_TRAIN_DETAILS_TOTAL_ROW_MULTIPLIED));
	}
	if (!is_next_seen()) return;
	SetDParam(0, totals.credits);
	DrawString(left, right, lines.GetTop(line), TXT_VEHICLE_DETAILS_TRANSFER_CREDITS);
}

} // namespace

// The 4 extra pixels leave room between texts for the separator, which is drawn just above a line.
int GetTrainDetailsLineHeight() { return GetCharacterHeight(FS_NORMAL) + 4; }

int GetTrainDetailsWndVScroll(VehicleID vehicle, TrainDetailsWindowTabs tab)
{
	const Train *v = Train::GetIfValid(vehicle);
	// An ID that belongs to no train gives no lines.
	if (v == nullptr) return 0;
	if (tab == TDW_TAB_TOTALS) return TrainTotals(v).CountCargos() + 2; // with heading and credits

	int lines = 0;
	for (; v != nullptr; v = GetNextVehicle(v)) {
		lines += std::max<int>(GetCargoSummaryOfArticulatedVehicle(v).size(), 1);
		// The same limit decides in DrawVehicles whether the picture has its own line.
		if (GetWidthOfVehicle(v) > MAX_WIDTH_BESIDE_TEXT) lines++;
	}
	return lines;
}

void DrawTrainDetails(
	const Train *v, int left, int right, int y, int vscroll_pos, uint16_t vscroll_cap, TrainDetailsWindowTabs det_tab)
{
	const SeenLines lines{vscroll_pos, vscroll_cap, y};
	if (det_tab == TDW_TAB_TOTALS) {
		DrawTotals(v, left, right, lines);
	} else {
		DrawVehicles(v, left, right, lines, det_tab);
	}
}
