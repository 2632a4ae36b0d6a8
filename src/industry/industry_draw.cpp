/**
 * The look of industries, and the parts that move on their buildings.
 *
 * The pictures of each look and stage come from a table; moving parts are placed from the top left corner of the
 * building's picture, by the frame of the tile's animation.
 */
#include "industry/industry_draw.h"

#include "catalogue/sprites.h"
#include "grid/landscape.h"
#include "industry/industry.h"
#include "industry/industry_animation.h"
#include "industry/industrytype.h"
#include "map/building_draw.h"
#include "map/land.h"
#include "map/water.h"
#include "newgrf/industries.h"
#include "newgrf/override.h"
#include "viewport/viewport_func.h"

namespace {

#include "catalogue/industry_tiles.inc"

constexpr unsigned STAGES = 4;
static_assert(std::size(_industry_draw_tile_data) == NEW_INDUSTRYTILEOFFSET * STAGES);

void DrawPart(SpriteID image, int x, int y) { AddChildSpriteScreen(image, 0, x, y); }

/** The sieve swings and fills, grains fall, and the pile under it grows. */
void IndustryDrawSugarMine(TileIndex tile)
{
	static constexpr uint8_t SWING[] = {8, 6, 4, 6, 8, 10, 12, 10};
	static constexpr uint8_t PILE_GROWS_AT[] = {11, 23, 34, 45}; // frames
	static constexpr struct {
		uint8_t x;
		uint8_t y;
	} _drawtile_proc1[] = {{22, 73}, {17, 70}, {14, 69}, {10, 66}};
	constexpr unsigned FULL = 4;
	constexpr unsigned GRAIN_PICTURES = 6;
	constexpr unsigned LAST_GRAINS = 66;

	if (!IsIndustryCompleted(tile)) return;
	const unsigned frame = GetIndustryAnimationFrame(tile);
	DrawPart(SPR_SUGAR_SIEVE + (frame == 0 ? FULL : std::min(frame / 16, FULL)), SWING[frame % std::size(SWING)], 0);
	if (frame > 0 && frame <= LAST_GRAINS) DrawPart(SPR_SUGAR_FALLING + (frame - 1) % GRAIN_PICTURES, 8, 41);

	unsigned pile = 0;
	while (pile < std::size(PILE_GROWS_AT) && frame >= PILE_GROWS_AT[pile]) pile++;
	if (pile > 0) DrawPart(SPR_SUGAR_PILE + pile - 1, _drawtile_proc1[pile - 1].x, _drawtile_proc1[pile - 1].y);
}

/** The hammer swings in front of its machine. */
void IndustryDrawToffeeQuarry(TileIndex tile)
{
	int lift = 0;
	if (IsIndustryCompleted(tile)) {
		lift = GetToffeeHammerLift(GetIndustryAnimationFrame(tile));
		if (lift == TOFFEE_HAMMER_DOWN) lift = 0;
	}
	DrawPart(SPR_TOFFEE_HAMMER, 22 - lift, 24 + lift);
	DrawPart(SPR_TOFFEE_MACHINE, 6, 14);
}

/** The piston falls, waits and rises. */
void IndustryDrawBubbleGenerator(TileIndex tile)
{
	static constexpr uint8_t _industry_anim_offs_bubbles[] = {68, 69, 71, 74, 77, 80, 83, 85, //
		86, 86, 86, 86, 86, 86, 86, 86, 86, 86, 86, 86, 86, 86,                               //
		85, 84, 83, 82, 81, 80, 79, 78, 77, 76, 75, 74, 73, 72, 71, 70, 69, 68};
	if (IsIndustryCompleted(tile)) {
		const unsigned frame = GetIndustryAnimationFrame(tile) % std::size(_industry_anim_offs_bubbles);
		DrawPart(SPR_BUBBLE_CATCHER_PISTON, 5, _industry_anim_offs_bubbles[frame]);
	} else {
		DrawPart(SPR_BUBBLE_CATCHER_SITE, 3, 67);
	}
}

/** A block comes on the belt, the mould falls on it and rises, and a finished toy goes away. */
void IndustryDrawToyFactory(TileIndex tile)
{
	static constexpr uint8_t MOULD_FALLS[] = {1, 2, 4, 6, 8, 11, 14, 17, 20, 24, 29, 24, 20, 17, 14, 11, 8, 6, 4, 2, 1};
	constexpr int UNDER_PRESS = 19; // the frame in which the block arrives
	constexpr int PRESSED = 30;
	constexpr int LEAVES = 40;
	constexpr int GONE = 49;

	const int frame = GetIndustryAnimationFrame(tile);
	if (frame > 0 && frame < PRESSED) {
		const int way = std::min(frame, UNDER_PRESS) - 1;
		DrawPart(SPR_TOY_BLANK, 50 - way * 2, way + 96);
	} else if (frame >= PRESSED && frame < GONE) {
		const int way = std::max(frame - LEAVES, 0);
		DrawPart(SPR_TOY_DONE, (8 - way) * 2, way + 100);
	}
	const bool moves = frame > UNDER_PRESS && frame <= LEAVES;
	DrawPart(SPR_TOY_PRESS_STAMP, 7, moves ? MOULD_FALLS[frame - UNDER_PRESS - 1] : 0);
	DrawPart(SPR_TOY_PRESS_FRAME, 0, 42);
}

/** Sparks climb the insulators. */
void IndustryDrawCoalPlantSparks(TileIndex tile)
{
	static constexpr struct {
		uint8_t x;
		uint8_t y;
	} _coal_plant_sparks[] = {{11, 23}, {11, 11}, {14, 6}, {13, 3}, {18, 1}, {15, 0}};
	const unsigned frame = GetIndustryAnimationFrame(tile);
	if (!IsIndustryCompleted(tile) || frame == 0 || frame > std::size(_coal_plant_sparks)) return;
	DrawPart(SPR_POWER_SPARKS + frame - 1, _coal_plant_sparks[frame - 1].x, _coal_plant_sparks[frame - 1].y);
}

/** By the number in the table, from 1 on. */
constexpr void (*_industry_draw_tile_procs[])(TileIndex) = {IndustryDrawSugarMine, IndustryDrawToffeeQuarry,
	IndustryDrawBubbleGenerator, IndustryDrawToyFactory, IndustryDrawCoalPlantSparks};

const BuildingPicture &GetPicture(TileIndex tile, IndustryGfx gfx)
{
	const bool by_frame = GetIndustryTileSpec(gfx)->draw_by_animation;
	const unsigned stage = by_frame ? GetIndustryAnimationFrame(tile) % STAGES : GetIndustryConstructionStage(tile);
	return _industry_draw_tile_data[gfx * STAGES + stage];
}

/** The colour map of a picture that has one, or the colour of the industry. */
PaletteID GetPalette(const BuildingPicture &picture, const Industry *i)
{
	if ((picture.building & (SPRITE_MODIFIER_RECOLOUR | SPRITE_MODIFIER_TRANSPARENT)) == 0) return 0;
	return picture.palette != 0 ? picture.palette : SPR_MAP_COMPANY + i->random_colour;
}

} // namespace

void DrawTile_Industry(TileInfo *ti)
{
	Industry *const i = Industry::GetByTile(ti->tile);
	IndustryGfx gfx = GetIndustryGfx(ti->tile);
	if (gfx >= NEW_INDUSTRYTILEOFFSET) {
		const IndustryTileSpec *spec = GetIndustryTileSpec(gfx);
		if (spec->addon.HasGroup() && DrawNewIndustryTile(ti, i, gfx, spec)) return;
		const bool is_gone = spec->addon.file == nullptr; // the savegame still knows what stands in its place
		gfx = is_gone ? _industile_mngr.GetSubstituteID(gfx) : spec->substitute_gfx;
	}

	if (ti->tileh != SLOPE_FLAT) DrawFoundation(ti, FOUNDATION_LEVELED);
	const BuildingPicture &picture = GetPicture(ti->tile, gfx);
	if (picture.ground == SPR_WATER && IsTileOnWater(ti->tile)) {
		DrawWaterClassGround(ti);
	} else {
		DrawGroundSprite(picture.ground, 0);
	}
	const bool has_parts = AddBuilding(ti, picture, GetPalette(picture, i), TO_INDUSTRIES) && picture.moving > 0;
	if (has_parts) _industry_draw_tile_procs[picture.moving - 1](ti->tile);
}
