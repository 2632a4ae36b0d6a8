/** Pictures of models in windows. */
#include "vehicle/vehicle_looks.h"

#include "base/math_func.h"
#include "gfx/gfx_func.h"
#include "gfx/spritecache.h"

// Shifts a picture sideways until its visible edges, which start at x_offs, lie between both
// sides, then draws it there.
int DrawIconBetween(SpriteID icon, int left, int right, int preferred_x, int y, PaletteID pal)
{
	const Sprite *sprite = GetSprite(icon);
	const int x = Clamp(preferred_x, left - sprite->x_offs, right - sprite->width - sprite->x_offs);
	DrawSprite(icon, pal, x, y);
	return x;
}
