/**
 * Drawing the buildings of add-ons, on one tile each: houses and the tiles of industries.
 */
#pragma once

#include "gfx/sprite_type.h"
#include "viewport/transparency.h"

struct SpriteGroup;
struct TileInfo;

/**
 * Draws a building at a stage from 0 to 3, and the ground below it. `colour` is the map for pictures without one of
 * their own. False when the group, which may be null, holds no building.
 */
bool DrawAddonBuilding(
	const TileInfo *ti, const SpriteGroup *group, unsigned stage, PaletteID colour, TransparencyOption kind);
