/** Drawing the buildings of add-ons. */
#include "newgrf/building_draw.h"

#include "base/math_func.h"
#include "catalogue/sprites.h"
#include "grid/landscape.h"
#include "map/water.h"
#include "map/water_map.h"
#include "newgrf/spritegroup.h"
#include "viewport/sprite_layout.h"
#include "viewport/viewport_func.h"

/** A custom picture is followed by those of the later stages. */
static void DrawGround(const TileInfo *ti, PalSpriteID ground, unsigned stage, PaletteID colour)
{
	if ((ground.sprite & SPRITE_MODIFIER_CUSTOM) != 0) ground.sprite += stage;
	if ((ground.sprite & SPRITE_MASK) == 0) return;
	// Compares the whole word, so water with a modifier bit is drawn like other ground. Houses
	// never take this way.
	if (ground.sprite == SPR_WATER && IsTileType(ti->tile, MP_INDUSTRY) && IsTileOnWater(ti->tile)) {
		DrawWaterClassGround(ti);
		return;
	}
	const bool is_recoloured = (ground.sprite & SPRITE_MODIFIER_RECOLOUR) != 0;
	// Without the recolour bit both palettes are ignored; with it, the picture's own goes before
	// the building's colour.
	DrawGroundSprite(ground.sprite, !is_recoloured ? 0 : ground.pal != 0 ? ground.pal : colour);
}

bool DrawAddonBuilding(
	const TileInfo *ti, const SpriteGroup *group, unsigned stage, PaletteID colour, TransparencyOption kind)
{
	constexpr int STAGES = 4;
	// This test is what makes the cast below valid.
	if (group == nullptr || group->type != SGT_TILELAYOUT) return false;

	/* A building with fewer pictures shows its first one for longer. */
	const auto *layout = static_cast<const TileLayoutSpriteGroup *>(group);
	const int missing = STAGES - layout->num_building_stages;
	// With 2 pictures, stages 0 to 2 show picture 0 and stage 3 shows picture 1. The stage is made
	// signed because the difference can be negative. A layout needs at least one picture, or the
	// upper limit would be -1.
	const unsigned picture = Clamp<int>(static_cast<int>(stage) - missing, 0, layout->num_building_stages - 1);
	DrawGround(ti, layout->dts->ground, picture, colour);
	DrawCommonTileSeq(ti, layout->dts.get(), kind, 0, picture, colour, true);
	return true;
}
