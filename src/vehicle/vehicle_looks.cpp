/** Pictures of vehicles, and the boxes of those that are longer than wide. */
#include "vehicle/vehicle_looks.h"

#include "base/math_func.h"
#include "gfx/gfx_func.h"
#include "gfx/spritecache.h"
#include "newgrf/vehicles.h"
#include "vehicle/engine.h"

SpriteID GetAddOnPicture(const Vehicle *v, Direction direction)
{
	if (!v->IsDrawnByAddon()) return 0;
	const bool is_reversed = v->sprite_set == CUSTOM_VEHICLE_SPRITE_REVERSED;
	return GetCustomEngineSprite(v->engine, v, is_reversed ? ReverseDir(direction) : direction);
}

uint8_t GetBuiltInPictures(const Vehicle *v)
{
	return v->IsDrawnByAddon() ? Engine::Get(v->engine)->sprite_index : v->sprite_set;
}

int DrawIconBetween(SpriteID icon, int left, int right, int preferred_x, int y, PaletteID pal)
{
	const Sprite *sprite = GetSprite(icon);
	const int x = Clamp(preferred_x, left - sprite->x_offs, right - sprite->width - sprite->x_offs);
	DrawSprite(icon, pal, x, y);
	return x;
}

void TurnBox(Vehicle *v, Direction direction, BoxSide width, BoxSide length)
{
	constexpr uint8_t HEIGHT = 6;
	const BoxSide x = direction == DIR_NE || direction == DIR_SW ? length : width;
	const BoxSide y = direction == DIR_SE || direction == DIR_NW ? length : width;
	v->box_x_offset = x.offset;
	v->box_y_offset = y.offset;
	v->box_x_extent = x.extent;
	v->box_y_extent = y.extent;
	v->box_z_extent = HEIGHT;
}
