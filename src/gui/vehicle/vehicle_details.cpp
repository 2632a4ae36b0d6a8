/** Details of ships, aircraft and road vehicles. */
#include "gui/vehicle/vehicle_details.h"

#include <array>
#include <string>

#include "catalogue/texts/common.h"
#include "catalogue/texts/roadveh.h"
#include "catalogue/texts/vehicle.h"
#include "gfx/fontcache.h"
#include "gfx/gfx_func.h"
#include "gui/map/cargo_list.h"
#include "text/strings_func.h"
#include "vehicle/air/aircraft.h"
#include "vehicle/road/roadveh.h"
#include "vehicle/ship/ship.h"
#include "vehicle/vehicle_cmd.h"

namespace {

/** Lines of text in a panel: model, capacity, load, credits. Between the last ones there is some air. */
struct DetailLines {
	int left;
	int right;
	int top;
	// Filled in by itself when only the three positions are given.
	int font_height = GetCharacterHeight(FS_NORMAL);

	void Draw(int y, StringID text) const { DrawString(this->left, this->right, this->top + y, text); }

	void DrawModel(const Vehicle *v) const
	{
		SetDParam(0, v->engine);
		SetDParam(1, v->build_year);
		SetDParam(2, v->value);
		DrawString(this->left, this->right, this->top, TXT_VEHICLE_DETAILS_MODEL, TC_KEEP, ALIGN_LEFT | ALIGN_STRIP);
	}
	void DrawCapacity(const Vehicle *v) const
	{
		SetDParam(0, v->cargo_type);
		SetDParam(1, v->cargo_capacity);
		// Parameter 4, as in the text for two capacities, where 0 to 3 hold both cargos and
		// amounts.
		SetDParam(4, GetCargoSubtypeText(v));
		this->Draw(this->font_height, TXT_VEHICLE_DETAILS_CAPACITY);
	}
	/** `number` lines of load are above it. */
	void DrawLoad(const Vehicle *v, int number = 0) const
	{
		SetDParam(0, v->cargo_type);
		SetDParam(1, v->cargo.Count());
		SetDParam(2, v->cargo.Source());
		// Each load takes the font height and one pixel: at a height of 10 the first stands at 21,
		// the second at 32.
		this->Draw(2 * this->font_height + 1 + number * (this->font_height + 1),
			v->cargo.Empty() ? TXT_VEHICLE_DETAILS_EMPTY : TXT_VEHICLE_DETAILS_CARGO_FROM);
	}
	void DrawCredits(Money credits, int loads = 1) const
	{
		SetDParam(0, credits);
		// Moves down with the loads, at the same step: at a font height of 10 it stands at 33
		// below one load and at 44 below two.
		this->Draw(
			3 * this->font_height + 3 + (loads - 1) * (this->font_height + 1), TXT_VEHICLE_DETAILS_TRANSFER_CREDITS);
	}
};

/** The capacities of all parts of a road vehicle, by cargo. */
std::string GetCapacityList(const RoadVehicle *front)
{
	std::array<unsigned, NUM_CARGO> capacity{};
	std::array<StringID, NUM_CARGO> subtype;
	subtype.fill(TXT_COMMON_EMPTY);
	for (const RoadVehicle *v = front; v != nullptr; v = v->Next()) {
		if (v->cargo_capacity == 0) continue;
		capacity[v->cargo_type] += v->cargo_capacity;
		const StringID text = GetCargoSubtypeText(v);
		// A part without a subtype doesn't wipe out one found earlier; among several, the last one
		// stays.
		if (text != TXT_COMMON_EMPTY) subtype[v->cargo_type] = text;
	}

	return GetString(TXT_ROADVEH_DETAILS_CAPACITY_LIST) + ListCargos([&](CargoID cargo) -> std::string {
		// An empty string stands for a cargo that the vehicle has no room for.
		if (capacity[cargo] == 0) return {};
		return GetString(TXT_COMMON_CARGO_AMOUNT, {cargo, capacity[cargo]}) + GetString(subtype[cargo]);
	});
}

} // namespace

void DrawShipDetails(const Ship *v, int left, int right, int y)
{
	const DetailLines lines{left, right, y};
	lines.DrawModel(v);
	lines.DrawCapacity(v);
	lines.DrawLoad(v);
	lines.DrawCredits(v->cargo.FeederShare());
}

void DrawAircraftDetails(const Aircraft *v, int left, int right, int y)
{
	const DetailLines lines{left, right, y};
	// Needed for each aircraft drawn here, since its capacity is read straight away.
	const Aircraft *shadow = v->Next(); // it carries the mail
	lines.DrawModel(v);
	if (shadow->cargo_capacity == 0) {
		lines.DrawCapacity(v);
	} else {
		SetDParam(0, v->cargo_type);
		SetDParam(1, v->cargo_capacity);
		SetDParam(2, shadow->cargo_type);
		SetDParam(3, shadow->cargo_capacity);
		SetDParam(4, GetCargoSubtypeText(v));
		lines.Draw(lines.font_height, TXT_VEHICLE_DETAILS_CAPACITY_TWO);
	}

	Money credits = 0;
	// At a font height of 10 a single load is drawn at 32, and two at 21 and 32. The last one thus
	// ends at the same place in both cases, and the credits below can stay fixed at 44.
	int load = shadow->cargo_capacity == 0 ? 1 : 0; // a single one stands in the second line
	for (const Aircraft *part = v; part != nullptr; part = part->Next()) {
		if (part->cargo_capacity == 0) continue;
		// An empty hold draws nothing but keeps its line, as `load` goes up regardless.
		if (!part->cargo.Empty()) lines.DrawLoad(part, load);
		credits += part->cargo.FeederShare();
		load++;
	}
	lines.DrawCredits(credits, 2);
}

void DrawRoadVehDetails(const RoadVehicle *v, int left, int right, int y)
{
	constexpr int ROOM_FOR_IMAGE = 15; ///< a long vehicle stands above its texts
	if (!v->HasArticulatedPart()) {
		const DetailLines lines{left, right, y};
		lines.DrawModel(v);
		lines.DrawCapacity(v);
		lines.DrawLoad(v);
		lines.DrawCredits(v->cargo.FeederShare());
		return;
	}

	// All texts move down together, since their places are counted from `top`.
	const DetailLines lines{left, right, y + ROOM_FOR_IMAGE};
	lines.DrawModel(v);
	// Drawn directly because this is a finished string, while Draw takes a StringID; it stands
	// where the capacity line would.
	DrawString(left, right, lines.top + lines.font_height, GetCapacityList(v));
	Money credits = 0;
	int load = 0;
	for (const RoadVehicle *part = v; part != nullptr; part = part->Next()) {
		if (part->cargo_capacity == 0) continue;
		// Unlike with aircraft, an empty part has its line too, telling that it is empty.
		lines.DrawLoad(part, load++);
		credits += part->cargo.FeederShare();
	}
	// `load` is now the number of lines drawn. Were it 0, the credits would move up to about where
	// the first load would stand: 22 instead of 33 at a font height of 10.
	lines.DrawCredits(credits, load);
}
