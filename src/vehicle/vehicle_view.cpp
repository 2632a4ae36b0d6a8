/** Vehicles in views: how they get into the picture, and which one was clicked. */
#include <algorithm>
#include <cstdlib>

#include "catalogue/sprites.h"
#include "gfx/gfx_type.h"
#include "vehicle/livery.h"
#include "vehicle/vehicle.h"
#include "vehicle/vehicle_position.h"
#include "viewport/scene.h"
#include "viewport/viewport_func.h"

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

void ViewportAddVehicles(DrawPixelInfo *dpi)
{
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
