/*
 * Computes the layout of a depot's cells, draws the vehicles in them and turns a click back into a
 * vehicle and an action. Measure() has to run before anything that uses a size, and FindVehicles()
 * before anything that asks for a vehicle. Drawing and finding share the measured widths, the
 * DepotView and GetVehicle(), which checks each stored number again. The two paths mirror each
 * other: a change to indents, scrolling or the right-to-left order in one needs the same change in
 * the other, or clicks hit something else than what is seen.
 */
#include "gui/vehicle/depot_cells.h"

#include <algorithm>

#include "catalogue/sprites.h"
#include "catalogue/texts/common.h"
#include "catalogue/texts/depot.h"
#include "catalogue/texts/vehicle.h"
#include "gfx/fontcache.h"
#include "gfx/gfx_func.h"
#include "gfx/spritecache.h"
#include "gui/vehicle/picture_room.h"
#include "gui/vehicle/vehicle_gui.h"
#include "text/language.h"
#include "text/strings_func.h"
#include "vehicle/train/train.h"
#include "window/row.h"

static constexpr int FREE_WAGON_INDENT = 29; ///< as if there were an engine

static bool IsFreeWagon(const Vehicle *v)
{
	const Train *train = Train::From(v);
	return train != nullptr && train->IsFreeWagon();
}

/** Trains and road vehicles have the flag beside the number, the higher ships and aircraft below it. */
static bool HasFlagBesideNumber(VehicleType type) { return type == VEH_TRAIN || type == VEH_ROAD; }

/** Where a picture is drawn whose wheels, or water line, shall be at `ground`. */
static int GetImageTop(const Vehicle *v, int ground)
{
	constexpr int TRAIN_ABOVE_GROUND = 7;
	constexpr int ROAD_VEHICLE_ABOVE_GROUND = 6;
	constexpr int LEAST_ABOVE_GROUND = 10; ///< of ships and aircraft
	if (v->type == VEH_TRAIN) return ground - TRAIN_ABOVE_GROUND;
	if (v->type == VEH_ROAD) return ground - ROAD_VEHICLE_ABOVE_GROUND;
	// The offset of the picture is negative for what rises above its origin. An offset of -14 puts
	// it 14 above the ground, while -6 still gives 10.
	return ground - std::max<int>(LEAST_ABOVE_GROUND, -GetSprite(v->GetImage(GetDirectionInWindows()))->y_offs);
}

void DepotCells::Measure()
{
	constexpr int LONGEST_TRAIN = 100;
	constexpr int DIGITS = 4;
	SetDParam(0, LONGEST_TRAIN);
	const int length_width = static_cast<int>(GetStringBoundingBox(TXT_COMMON_NUMBER_BLACK).width) + 4;
	// Zero for other types, so that the sums of widths elsewhere hold for them without a special
	// case.
	this->count_width = this->type == VEH_TRAIN ? length_width : 0;

	const Dimension flag = GetSpriteSize(SPR_FLAG_STOPPED);
	this->flag_width = static_cast<int>(flag.width) + 2;
	this->flag_height = static_cast<int>(flag.height);
	const int number_width = DIGITS * GetDigitWidth();
	// Beside each other the widths add up, below each other the wider one counts: a flag of 10 and
	// a number of 24 give 36 or 26.
	this->header_width = HasFlagBesideNumber(this->type) ? this->flag_width + 2 + number_width
														 : std::max(number_width, this->flag_width) + 2;
}

int DepotCells::GetWidth() const { return this->header_width + this->count_width + GetPictureRoom(this->type).width; }

int DepotCells::GetHeight() const
{
	const int text = GetCharacterHeight(FS_NORMAL);
	const int header =
		HasFlagBesideNumber(this->type) ? std::max(text + 3, this->flag_height) : this->flag_height + text + 6;
	return std::max(header, GetPictureRoom(this->type).height);
}

void DepotCells::FindVehicles()
{
	VehicleList found, found_wagons;
	BuildDepotVehicleList(this->type, this->depot, &found, &found_wagons);
	DepotSortList(&found);
	// The old numbers go only after the search; vehicles are kept as numbers because pointers
	// could outlive them.
	this->engines.clear();
	this->wagons.clear();
	for (const Vehicle *v : found) this->engines.push_back(v->index);
	for (const Vehicle *v : found_wagons) this->wagons.push_back(v->index);
}

int DepotCells::CountRows(int columns) const
{
	const int engines = static_cast<int>(this->engines.size());
	// Rounded up, so 7 vehicles in 3 columns need (7 + 3 - 1) / 3 = 3 rows. Zero columns must not
	// divide.
	if (this->type != VEH_TRAIN) return (engines + columns - 1) / std::max(columns, 1);
	return engines + static_cast<int>(this->wagons.size()) + 1; // to drop something below all others
}

int DepotCells::GetLongestTrain() const
{
	constexpr int LEAST = 32;
	int longest = LEAST;
	// Wagons without an engine are left out because they do not scroll sideways.
	for (size_t cell = 0; cell < this->engines.size(); cell++) {
		int length = 0;
		for (const Train *u = Train::From(this->GetVehicle(cell)); u != nullptr; u = u->Next()) {
			length += u->GetDisplayImageWidth();
		}
		longest = std::max(longest, length);
	}
	return longest;
}

/** Null for a cell without one, also when it has gone since they were looked for. */
const Vehicle *DepotCells::GetVehicle(size_t cell) const
{
	// Wraps around for the cell of an engine, where it is not used. With 3 engines and 2 wagon
	// chains, cell 4 is wagon 1, and cell 5 gives null.
	const size_t wagon = cell - this->engines.size();
	if (cell >= this->engines.size() && wagon >= this->wagons.size()) return nullptr;
	const Vehicle *v = Vehicle::GetIfValid(cell < this->engines.size() ? this->engines[cell] : this->wagons[wagon]);
	// The number may belong to another vehicle by now, or the vehicle may have left or been put
	// behind another one, so existing is not enough.
	return v != nullptr && v->type == this->type && v->tile == this->depot && v->First() == v ? v : nullptr;
}

/* Drawing. */

void DepotCells::Draw(const Rect &r, const DepotView &view, VehicleID selected) const
{
	const int width = this->type == VEH_TRAIN ? r.right - r.left + 1 : this->GetWidth();
	const size_t first = static_cast<size_t>(view.first_row) * view.columns;
	for (int seen = 0; seen < view.rows * view.columns; seen++) {
		const Vehicle *v = this->GetVehicle(first + seen);
		if (v == nullptr) continue;
		const int column = seen % view.columns;
		// In right-to-left languages the first column is the rightmost: of three, column 0 starts
		// two widths from the left.
		const int left = r.left + (IsRightToLeft() ? view.columns - 1 - column : column) * width;
		this->DrawCell(
			v, left, left + width - 1, r.top + 1 + seen / view.columns * this->GetHeight(), view.skip, selected);
	}
}

void DepotCells::DrawCell(const Vehicle *v, int left, int right, int y, int skip, VehicleID selected) const
{
	const PictureRoom &room = GetPictureRoom(this->type);
	const bool is_free_wagon = IsFreeWagon(v);
	const int indent = is_free_wagon ? FREE_WAGON_INDENT : 0;
	RowRect image({left, y, right, y});
	image.TakeStart(this->header_width + indent);
	image.TakeEnd(this->count_width);
	// The room for pictures is centred in the cell, and all vehicles stand on one line in it. A
	// cell of 20 with a room of 14 and its ground at 10 gives y + 3 + 10.
	const int ground = y + (this->GetHeight() - room.height) / 2 + room.ground;
	DrawVehicleImage(v, image.left, image.right, GetImageTop(v, ground), selected, is_free_wagon ? 0 : skip);
	if (this->type == VEH_TRAIN && !is_free_wagon) this->DrawTrainLength(Train::From(v), left, right, y);
	this->DrawHeader(v, left, right, y);
}

/** In tiles. */
void DepotCells::DrawTrainLength(const Train *train, int left, int right, int y) const
{
	RowRect cell({left, y + (this->GetHeight() - GetCharacterHeight(FS_NORMAL)) / 2, right, y});
	cell.TakeEnd(2);
	// Rounded up: a train that is one unit longer than two tiles counts as three.
	SetDParam(0, (train->consist_length + TILE_SIZE - 1) / TILE_SIZE);
	DrawString(cell.TakeEnd(this->count_width - 1), TXT_COMMON_NUMBER_BLACK, TC_KEEP, ALIGN_RIGHT);
}

void DepotCells::DrawHeader(const Vehicle *v, int left, int right, int y) const
{
	const bool beside = HasFlagBesideNumber(this->type);
	const bool is_free_wagon = IsFreeWagon(v);
	RowRect text(
		RowRect({left, y + 2, right, y}).TakeStart(this->header_width + (is_free_wagon ? FREE_WAGON_INDENT : 0)));
	text.TakeStart(2);
	if (is_free_wagon) {
		DrawString(text, TXT_DEPOT_WINDOW_NO_ENGINE);
		return;
	}

	const int flag_y = y + (beside ? (this->GetHeight() - this->flag_height) / 2 - 1 : this->GetHeaderTextTop());
	// Works on a copy, because the number loses the width of the flag only where both stand side
	// by side.
	const int flag_x = RowRect(text).TakeStart(this->flag_width).left;
	DrawSprite(v->IsStopped() ? SPR_FLAG_STOPPED : SPR_FLAG_RUNNING, 0, flag_x, flag_y);
	if (beside) text.TakeStart(this->flag_width);
	SetDParam(0, v->unit_number);
	DrawString(text, v->IsOld() ? TXT_VEHICLE_UNIT_NUMBER_OLD : TXT_COMMON_PLAIN_NUMBER, TC_BLACK);
}

/** Below the unit number of ships and aircraft. */
int DepotCells::GetHeaderTextTop() const { return GetCharacterHeight(FS_NORMAL) + 2; }

/* Clicks. */

DepotSpot DepotCells::Find(Point pt, int width, const DepotView &view) const
{
	// From here on x counts from the side where a row starts, just as the cells were drawn: in a
	// width of 300, 290 becomes 10.
	if (IsRightToLeft()) pt.x = width - pt.x;
	const bool is_train = this->type == VEH_TRAIN;
	const int column = is_train ? 0 : pt.x / this->GetWidth();
	const int x = is_train ? pt.x : pt.x % this->GetWidth();
	const int row = pt.y / this->GetHeight();
	const int y = pt.y % this->GetHeight();
	if (column >= view.columns || row >= view.rows) return {};

	const Vehicle *v = this->GetVehicle(static_cast<size_t>(row + view.first_row) * view.columns + column);
	// An empty row still accepts a dropped train part, which then gets a row of its own. Empty
	// cells of other types do nothing.
	if (v == nullptr) return {is_train ? DepotAction::DRAG : DepotAction::NONE};
	const bool is_free_wagon = IsFreeWagon(v);

	if (x <= this->header_width) {
		if (is_free_wagon) return {};
		// Beside the number the whole height of the cell counts as flag, otherwise only what lies
		// below the number.
		const bool on_flag =
			x <= this->flag_width && (HasFlagBesideNumber(this->type) || y >= this->GetHeaderTextTop());
		return {on_flag ? DepotAction::START_STOP : DepotAction::SHOW, v};
	}
	if (!is_train) return {DepotAction::DRAG, v};
	if (x >= width - this->count_width) return {is_free_wagon ? DepotAction::NONE : DepotAction::SHOW, v};
	// Undoes what drawing did. With a header of 40 and 30 pixels scrolled away, x = 100 is 90
	// pixels into a train; in a chain of wagons it is 100 - 40 - 29 = 31.
	const int in_train = x - this->header_width + (is_free_wagon ? -FREE_WAGON_INDENT : view.skip);
	return {DepotAction::DRAG, v, this->FindPart(Train::From(v), in_train)};
}

/** The vehicle at a distance from the front, with its articulated parts. */
const Train *DepotCells::FindPart(const Train *train, int x) const
{
	// Widths are taken off until x falls below zero: with parts of 29 each, 40 leaves 11 after the
	// first and ends in the second. Behind the last part this gives null. An articulated part then
	// leads back to the vehicle it belongs to.
	const Train *part = train;
	while (part != nullptr && (x -= part->GetDisplayImageWidth()) >= 0) part = part->Next();
	while (part != nullptr && part->IsArticulatedPart()) part = part->Previous();
	return part;
}
