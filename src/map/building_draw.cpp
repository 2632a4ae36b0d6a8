/** Draws buildings of a whole tile. */
#include "map/building_draw.h"

#include "grid/landscape.h"
#include "viewport/viewport_func.h"

// Hands the building to the viewport as a sortable box over the whole tile, see-through or solid
// as its kind is set.
bool AddBuilding(const TileInfo *ti, const BuildingPicture &picture, PaletteID palette, TransparencyOption kind)
{
	if (IsInvisibilitySet(kind)) return false;
	const bool transparent = IsTransparencySet(kind);
	if (picture.building != 0) {
		AddSortableSpriteToDraw(
			picture.building, palette, ti->x, ti->y, TILE_SIZE, TILE_SIZE, picture.height, ti->z, transparent);
	}
	// Without a building sprite this is still true for a solid kind.
	return !transparent;
}
