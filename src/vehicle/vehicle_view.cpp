/**
 * Vehicles in views: how they get into the picture, and which one was clicked.
 *
 * Most vehicles of a large world are far from all that is looked at, and nobody keeps their pictures up to date.
 * Invariant: each vehicle in a watched area stands in the view hash, with the right `image` and `sprite_box`. Watched
 * areas lie around all that was drawn and may still be seen. They follow the views when something else is drawn.
 */
#include <algorithm>
#include <cstdlib>
#include <vector>

#include "catalogue/sprites.h"
#include "gfx/gfx_type.h"
#include "gfx/spritecache.h"
#include "vehicle/livery.h"
#include "vehicle/vehicle.h"
#include "vehicle/vehicle_move.h"
#include "vehicle/vehicle_position.h"
#include "viewport/scene.h"
#include "viewport/viewport_func.h"
#include "window/window.h"

/* Watched areas, in pixels of the picture of the whole world. */

static constexpr int LONGEST_REACH = 256; ///< of a picture from the place of its vehicle
static constexpr int LEEWAY = 256;        ///< so far a view may scroll before its area follows

static constexpr TileIndex TILE_OF_SMOKE = 0; ///< all that has no tile is listed there

static std::vector<Rect> _watched_areas;

static Rect Grow(const Rect &r, int by) { return {r.left - by, r.top - by, r.right + by, r.bottom + by}; }

static bool Contains(const Rect &outer, const Rect &inner)
{
	return outer.left <= inner.left && outer.top <= inner.top && outer.right >= inner.right &&
		   outer.bottom >= inner.bottom;
}

static bool IsInWatchedArea(const Vehicle *v)
{
	const Point at = RemapCoords(v->x_pos, v->y_pos, v->z_pos);
	return std::any_of(_watched_areas.begin(), _watched_areas.end(),
		[at](const Rect &r) { return at.x >= r.left && at.x <= r.right && at.y >= r.top && at.y <= r.bottom; });
}

static bool IsWatched(const Vehicle *v) { return !_watched_areas.empty() && IsInWatchedArea(v); }

/** Whether its picture follows from what it is now. Others have one that tells what they did before. */
static bool HasPlainPicture(const Vehicle *v) { return v->type <= VEH_SHIP; }

static Rect GetPictureBox(const Vehicle *v)
{
	const Sprite *sprite = GetSprite(v->image);
	const Point origin = RemapCoords(v->x_pos + v->box_x_offset, v->y_pos + v->box_y_offset, v->z_pos);
	const int left = origin.x + sprite->x_offs;
	const int top = origin.y + sprite->y_offs;
	return {left, top, left + sprite->width + 2, top + sprite->height + 2};
}

Rect GetPictureBoxNow(const Vehicle *v) { return v->view_hash_link != nullptr ? v->sprite_box : GetPictureBox(v); }

static void PlacePicture(Vehicle *v)
{
	if (v->view_hash_link == nullptr && HasPlainPicture(v)) v->image = v->GetImage(v->direction);
	const Rect box = GetPictureBox(v);
	UpdateVehicleViewHash(v, box.left, box.top);
	v->sprite_box = box;
}

static void TakeOutPicture(Vehicle *v)
{
	UpdateVehicleViewHash(v, INVALID_COORD, 0);
	v->sprite_box.left = INVALID_COORD;
}

static Rect GetShownArea(const ViewPort &vp)
{
	return {vp.virtual_left, vp.virtual_top, vp.virtual_left + vp.virtual_width, vp.virtual_top + vp.virtual_height};
}

/** Some of a view is about to be drawn or clicked. */
static void WatchView(const ViewPort &view)
{
	std::vector<Rect> views;
	bool is_open = false;
	for (const Window *w : WindowsFromBack()) {
		const ViewPort *vp = w->viewport.get();
		if (vp == nullptr) continue;
		views.push_back(GetShownArea(*vp));
		is_open |= vp == &view;
	}
	if (!is_open) views.push_back(GetShownArea(view)); // a picture for a file

	const auto is_around = [](const Rect &watched, const Rect &view) {
		return Contains(watched, Grow(view, LONGEST_REACH)) &&
			   Contains(Grow(view, LONGEST_REACH + 2 * LEEWAY), watched);
	};
	if (std::equal(_watched_areas.begin(), _watched_areas.end(), views.begin(), views.end(), is_around)) return;

	_watched_areas.clear();
	for (const Rect &view : views) _watched_areas.push_back(Grow(view, LONGEST_REACH + LEEWAY));

	/* Clouds that lie in each other are drawn in the order in which they rose, and their list knows it. */
	std::vector<Vehicle *> unseen;
	FindVehicleOnPos(TILE_OF_SMOKE, [&unseen](Vehicle *v) { unseen.push_back(v); });
	std::reverse(unseen.begin(), unseen.end());
	for (Vehicle *v : Vehicle::Iterate()) {
		if (v->listed_tile != INVALID_TILE && v->tile != TILE_OF_SMOKE) unseen.push_back(v);
	}
	for (Vehicle *v : unseen) {
		if (v->view_hash_link == nullptr && IsWatched(v)) PlacePicture(v);
	}
}

/* Moving. */

static void MarkDirty(const Rect &picture)
{
	if (picture.left == INVALID_COORD) return;
	MarkAllViewportsDirty(picture.left, picture.top, picture.right + 1, picture.bottom + 1);
}

void MarkSingleVehicleDirty(const Vehicle *v) { MarkDirty(v->sprite_box); }

/** What VehicleMove does for the few that are seen. */
[[gnu::noinline]] static void MovePicture(Vehicle *v, bool update_viewport)
{
	const Rect old = v->sprite_box;
	if (IsWatched(v)) {
		PlacePicture(v);
	} else {
		TakeOutPicture(v);
	}
	if (!update_viewport) return;

	const Rect &now = v->sprite_box;
	if (old.left == INVALID_COORD || now.left == INVALID_COORD) {
		MarkDirty(old);
		MarkDirty(now);
	} else {
		MarkDirty({std::min(old.left, now.left), std::min(old.top, now.top), std::max(old.right, now.right),
			std::max(old.bottom, now.bottom)});
	}
}

void VehicleMoveOnTile(Vehicle *v)
{
	if (v->view_hash_link != nullptr || IsWatched(v)) MovePicture(v, true);
}

void VehicleMove(Vehicle *v, bool update_viewport)
{
	if (v->tile != v->listed_tile) ListUnderTile(v, v->tile);
	if (v->view_hash_link != nullptr || IsWatched(v)) MovePicture(v, update_viewport);
}

void Vehicle::UpdateViewport(bool dirty, bool update_delta)
{
	const bool is_unseen = this->listed_tile != INVALID_TILE && this->view_hash_link == nullptr;
	const bool finds_picture_later = is_unseen && HasPlainPicture(this);
	if (finds_picture_later && !dirty && !update_delta) return;

	if (update_delta) this->UpdateDeltaXY(this->direction);
	const SpriteID old_image = this->image;
	if (!finds_picture_later) this->image = this->GetImage(this->direction);
	if (dirty || this->image != old_image) VehicleMove(this, true);
}

/* Drawing. */

static PaletteID GetColoursNow(const Vehicle *v)
{
	if ((v->status & VS_RECOLOURED) == 0) return 0;
	return v->IsCrashed() ? SPR_MAP_CRASHED : GetVehiclePalette(v);
}

static void AddToPicture(const Vehicle *v)
{
	AddSortableSpriteToDraw(v->image, GetColoursNow(v), v->x_pos + v->box_x_offset, v->y_pos + v->box_y_offset,
		v->box_x_extent, v->box_y_extent, v->box_z_extent, v->z_pos, (v->status & VS_SHADOW) != 0);
}

void ViewportAddVehicles(const ViewPort &view, DrawPixelInfo *dpi)
{
	WatchView(view);
	const int rounding = GetRounding(dpi->zoom);
	const Rect area = {dpi->left - rounding, dpi->top - rounding, dpi->left + dpi->width, dpi->top + dpi->height};
	FindVehiclesInView(area, [&area](const Vehicle *v) {
		const Rect &box = v->sprite_box;
		const bool visible = box.left <= area.right && box.top <= area.bottom && box.right >= area.left &&
							 box.bottom >= area.top && !v->IsHidden();
		if (visible) AddToPicture(v);
	});
}

Vehicle *CheckClickOnVehicle(const ViewPort *vp, int x, int y)
{
	x -= vp->left;
	y -= vp->top;
	if (x < 0 || y < 0 || x >= vp->width || y >= vp->height) return nullptr;
	x = ScaleByZoom(x, vp->zoom) + vp->virtual_left;
	y = ScaleByZoom(y, vp->zoom) + vp->virtual_top;
	WatchView(*vp);

	/* Of several, the one whose middle is nearest. */
	Vehicle *found = nullptr;
	int best = 0;
	for (Vehicle *v : Vehicle::Iterate()) {
		const Rect &box = v->sprite_box;
		if ((v->status & (VS_HIDDEN | VS_UNCLICKABLE)) != 0) continue;
		if (x < box.left || x > box.right || y < box.top || y > box.bottom) continue;

		const int dx = std::abs(((box.left + box.right) >> 1) - x);
		const int dy = std::abs(((box.top + box.bottom) >> 1) - y);
		const int distance = std::max(dx, dy);
		if (found != nullptr && distance >= best) continue;
		found = v;
		best = distance;
	}
	return found;
}
