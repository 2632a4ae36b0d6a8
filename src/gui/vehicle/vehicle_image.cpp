/**
 * Vehicles in rows of windows: from the side, the front first.
 */
#include <algorithm>

#include "base/log.h"
#include "catalogue/sprites.h"
#include "gfx/cursor.h"
#include "gfx/gfx_func.h"
#include "gfx/spritecache.h"
#include "gui/vehicle/vehicle_gui.h"
#include "newgrf/vehicles.h"
#include "text/language.h"
#include "vehicle/air/aircraft.h"
#include "vehicle/livery.h"
#include "vehicle/road/roadveh.h"
#include "vehicle/ship/ship.h"
#include "vehicle/train/train.h"
#include "window/draw.h"
#include "window/row.h"

namespace {

// Draws the picture of a vehicle into a row of a window and frames it if it is selected.
// DrawVehicleImage chooses by type: trains and road vehicles are drawn part after part until the
// width is used up, ships and aircraft as one picture, with a rotor on top for helicopters. Trains
// are drawn into an area of their own with its own coordinates, the others straight at the row's
// position. For languages written from right to left both the direction of the vehicles and their
// positions are mirrored.
constexpr int GROUND = 7;       ///< where wheels of trains are, from the top of the row
constexpr int FRAME_ABOVE = 10; ///< room above it for the frame, and for the highest chimney
// The area for a train begins 12 pixels above the wheels, which is 7 - 12 = -5 from the top of the
// row, and is 12 + 5 = 17 high.
constexpr int CHIMNEY_ABOVE = 12;
constexpr int BELOW = 5;

void DrawFrame(int left, int top, int right, int bottom)
{
	DrawFrameRect(left, top, right, bottom, COLOUR_WHITE, FRAME_BORDER_ONLY);
}

/** The frame around what is selected of a train: a vehicle with its articulated parts, or all from there on. */
class TrainFrame {
public:
	explicit TrainFrame(VehicleID selection) : selection(selection) {}

	/** The next part stands between two positions. */
	void Add(const Train *part, int from, int to)
	{
		// An articulated part belongs to the vehicle before it and leaves the state as it is; any
		// other part begins a new vehicle. Parts must therefore be added from front to back.
		if (!part->IsArticulatedPart()) this->in_selected_vehicle = false;
		if (part->index == this->selection) {
			this->in_selected_vehicle = this->is_found = true;
			this->left = from;
			// With `vehicle_chain` set, everything behind the selected part is framed too, not
			// just its articulated parts.
			this->right = to;
		} else if (this->in_selected_vehicle || (this->is_found && _cursor.vehicle_chain)) {
			// Later parts lie further left when the row is mirrored, so both sides may have to
			// move.
			this->left = std::min(this->left, from);
			this->right = std::max(this->right, to);
		}
	}
	/** Above all parts, so that none covers it. */
	void Draw() const
	{
		// Both are still 0 if the selection is no part of this train.
		if (this->left == this->right) return;
		// Reaches from 12 - 10 = 2 to 12 + 5 - 1 = 16, the last line of the 17 in the area.
		DrawFrame(this->left, CHIMNEY_ABOVE - FRAME_ABOVE, this->right - 1, CHIMNEY_ABOVE + BELOW - 1);
	}

private:
	VehicleID selection;
	bool is_found = false;
	bool in_selected_vehicle = false;
	int left = 0;
	int right = 0; ///< the first pixel behind it
};

void DrawTrainImage(const Train *v, int left, int right, int y, VehicleID selection, int skip)
{
	const int width = right - left + 1;
	DrawPixelInfo row;
	if (!FillDrawPixelInfo(&row, left, y + GROUND - CHIMNEY_ABOVE, width, CHIMNEY_ABOVE + BELOW)) return;
	// From here to the end of the function positions count from the corner of that area, for the
	// parts as well as for the frame.
	const DrawInto inside(row);

	TrainFrame frame(selection);
	const RowRect train({0, 0, width, 0});
	// Starts before the left edge by what is skipped: with 30 to skip and a first part of 29, the
	// second one begins at -1. Hidden parts still go through the loop, since the frame may begin
	// at one of them.
	for (int drawn = -skip; v != nullptr && drawn < width; v = v->Next()) {
		Point offset;
		const int part_width = v->GetDisplayImageWidth(&offset);
		DrawSprite(v->GetImage(GetDirectionInWindows()), GetPaletteInWindows(v), train.At(drawn + offset.x),
			CHIMNEY_ABOVE + offset.y);
		// In a mirrored row the part's end lies left of its beginning; sorting the two gives the
		// frame its left and right.
		const auto [part_left, part_right] = std::minmax({train.At(drawn), train.At(drawn + part_width)});
		frame.Add(v, part_left, part_right);
		drawn += part_width;
	}
	frame.Draw();
}

void DrawRoadVehImage(const RoadVehicle *v, int left, int right, int y, VehicleID selection)
{
	const RowRect row({left, y, right, y});
	int drawn = 0;
	for (const RoadVehicle *part = v; part != nullptr && drawn < row.Width(); part = part->Next()) {
		Point offset;
		const int part_width = part->GetDisplayImageWidth(&offset);
		DrawSprite(part->GetImage(GetDirectionInWindows()), GetPaletteInWindows(part), row.At(drawn + offset.x),
			y + 6 + offset.y);
		drawn += part_width;
	}
	// Only the front can be selected, and the frame then goes around the whole row.
	if (v->index != selection) return;
	// The frame moves one pixel towards the side where the vehicle begins.
	const int shift = IsRightToLeft() ? 1 : -1;
	DrawFrame(left + shift, y - 1, right + shift, y + 12);
}

/** Where a picture is drawn so that it begins at the left, or ends at the right. */
int GetImagePosition(const Sprite &sprite, int left, int right)
{
	// A sprite drawn at x shows its first pixel at x + x_offs, so the offset is taken off again:
	// for left 10 and an offset of -14 x is 24, and the picture begins at 10.
	return IsRightToLeft() ? right - sprite.width - sprite.x_offs : left - sprite.x_offs;
}

/** Where a picture is drawn that reaches so far up: its water line is the same for all but the highest. */
int GetWaterLine(int y, int top_of_picture)
{
	constexpr int USUAL = 10;
	// The offset is negative for what lies above the line: -8 gives y + 10, while -15 gives y +
	// 15, so that the top just touches y.
	return y + std::max(USUAL, -top_of_picture);
}

void FrameImage(const Sprite &sprite, int x, int y, int height_above)
{
	const int left = x + sprite.x_offs;
	const int top = y + sprite.y_offs;
	DrawFrame(left - 1, top - height_above - 1, left + sprite.width + 1, top + sprite.height + 1);
}

void DrawShipImage(const Ship *v, int left, int right, int y, VehicleID selection)
{
	const SpriteID image = v->GetImage(GetDirectionInWindows());
	const Sprite sprite = *GetSprite(image);
	const int x = GetImagePosition(sprite, left, right);
	y = GetWaterLine(y, sprite.y_offs);
	DrawSprite(image, GetVehiclePalette(v), x, y);
	if (v->index == selection) FrameImage(sprite, x, y, 0);
}

void DrawHelicopterImage(const Aircraft *v, SpriteID image, int left, int right, int y, VehicleID selection)
{
	// 0 means that the engine has no rotor of its own, and the common one is used.
	const SpriteID custom = GetRotorOverrideSprite(v->engine, v, true);
	const SpriteID rotor = custom != 0 ? custom : SPR_ROTOR;
	const int top_of_rotor = GetSprite(rotor)->y_offs - HEIGHT_OF_CABIN;
	const Sprite sprite = *GetSprite(image);
	const int x = GetImagePosition(sprite, left, right);
	// The higher of body and rotor decides, so the smaller offset counts: -8 and -12 move the line
	// to y + 12.
	y = GetWaterLine(y, std::min<int>(sprite.y_offs, top_of_rotor));
	DrawSprite(image, GetPaletteInWindows(v), x, y);
	// Drawn after the body so that it lies on top, and without company colours.
	DrawSprite(rotor, 0, x, y - HEIGHT_OF_CABIN);
	if (v->index == selection) FrameImage(sprite, x, y, HEIGHT_OF_CABIN);
}

void DrawAircraftImage(const Aircraft *v, int left, int right, int y, VehicleID selection)
{
	const SpriteID image = v->GetImage(GetDirectionInWindows());
	if (v->subtype == AIR_HELICOPTER) return DrawHelicopterImage(v, image, left, right, y, selection);
	const Sprite sprite = *GetSprite(image);
	const int x = GetImagePosition(sprite, left, right);
	y = GetWaterLine(y, sprite.y_offs);
	DrawSprite(image, GetPaletteInWindows(v), x, y);
	if (v->index == selection) FrameImage(sprite, x, y, 0);
}

} // namespace

Direction GetDirectionInWindows() { return IsRightToLeft() ? DIR_E : DIR_W; }

PaletteID GetPaletteInWindows(const Vehicle *v) { return v->IsCrashed() ? SPR_MAP_CRASHED : GetVehiclePalette(v); }

void DrawVehicleImage(const Vehicle *v, int left, int right, int y, VehicleID selection, int skip)
{
	// Only trains can be scrolled sideways, so `skip` goes to them alone.
	switch (v->type) {
		case VEH_TRAIN: return DrawTrainImage(Train::From(v), left, right, y, selection, skip);
		case VEH_ROAD: return DrawRoadVehImage(RoadVehicle::From(v), left, right, y, selection);
		case VEH_SHIP: return DrawShipImage(Ship::From(v), left, right, y, selection);
		case VEH_AIRCRAFT: return DrawAircraftImage(Aircraft::From(v), left, right, y, selection);
		default: NOT_REACHED();
	}
}
