/**
 * The look of train depots.
 *
 * All rail types have the same walls at the same places in their runs of pictures. Track is to be seen only through an
 * open door, or when the player looks through buildings.
 */
#include "catalogue/sprites.h"
#include "command/acting.h"
#include "company/company_func.h"
#include "gfx/gfx_func.h"
#include "grid/landscape.h"
#include "map/bridge_draw.h"
#include "map/land.h"
#include "newgrf/infrastructure.h"
#include "rail/elrail.h"
#include "rail/rail_draw.h"
#include "rail/rail_func.h"
#include "rail/rail_map.h"
#include "settings/game_rules.h"
#include "viewport/sprite_layout.h"
#include "viewport/viewport_func.h"

namespace {

constexpr SpriteID TRACK_Y_PICTURE = SPR_RAIL_FLAT;
constexpr SpriteID TRACK_X_PICTURE = SPR_RAIL_FLAT + 1;

// Walls are numbered from SPR_RAIL_DEPOT, so GetDepotRelocation can shift them all by one
// difference. The recolour bit is what lets the company's palette, given only when drawing, take
// effect on them.
constexpr PalSpriteID Wall(unsigned number) { return {(SPR_RAIL_DEPOT + number) | SPRITE_MODIFIER_RECOLOUR, 0}; }

// Each item holds an offset in the tile (x, y, z), the size of its box (x, y, z) and a picture.
// This wall stands at y = 13, is 13 long in x, 1 thick and 23 high. One wall is enough where the
// door is at the back; doors in front need two, with the track between them.
constexpr DrawTileSeqItem _depot_NE[] = {{2, 13, 0, 13, 1, 23, Wall(4)}, {DrawTileSeqItem::END}};
constexpr DrawTileSeqItem _depot_SE[] = {
	{2, 2, 0, 1, 13, 23, Wall(0)}, {13, 2, 0, 1, 13, 23, Wall(1)}, {DrawTileSeqItem::END}};
constexpr DrawTileSeqItem _depot_SW[] = {
	{2, 2, 0, 13, 1, 23, Wall(2)}, {2, 13, 0, 13, 1, 23, Wall(3)}, {DrawTileSeqItem::END}};
constexpr DrawTileSeqItem _depot_NW[] = {{13, 2, 0, 1, 13, 23, Wall(5)}, {DrawTileSeqItem::END}};

/* By the way out. */
constexpr DrawTileSprites _depot_gfx_table[DIAGDIR_END] = {
	{{SPR_GRASS_FULL, 0}, _depot_NE},
	{{TRACK_Y_PICTURE, 0}, _depot_SE},
	{{TRACK_X_PICTURE, 0}, _depot_SW},
	{{SPR_GRASS_FULL, 0}, _depot_NW},
};
// Without walls the track shows whichever way the door faces, so NE and SW have the one along x,
// SE and NW the one along y.
constexpr SpriteID _depot_invisible_gfx_table[DIAGDIR_END] = {
	TRACK_X_PICTURE, TRACK_Y_PICTURE, TRACK_X_PICTURE, TRACK_Y_PICTURE};

// Must agree with _depot_gfx_table, where just these two have track in the ground picture.
bool IsDoorInFront(DiagDirection exit) { return exit == DIAGDIR_SE || exit == DIAGDIR_SW; }

/** From plain rail's walls to those of a type. */
int32_t GetDepotRelocation(const RailtypeInfo *rti, TileIndex tile)
{
	const SpriteID custom = GetCustomRailSprite(rti, tile, RTSG_DEPOT);
	// A difference, not a picture: wall 4 is SPR_RAIL_DEPOT + 4, so adding custom - SPR_RAIL_DEPOT
	// gives custom + 4. The cast allows a run that begins below SPR_RAIL_DEPOT.
	return static_cast<int32_t>(custom != 0 ? custom - SPR_RAIL_DEPOT : rti->graphics_offset);
}

/** The ground, in most cases with track; that of an add-on lies on it. */
SpriteID GetDepotGround(const RailtypeInfo *rti, SpriteID bed, SpriteID plain)
{
	// Grass has no variant by rail type, so the type's offset must not be added to it.
	if (bed != 0 || plain == SPR_GRASS_FULL) return SPR_GRASS_FULL;
	return plain + rti->graphics_offset;
}

/** Depots stand in the desert, but snow never covers them. */
SpriteID GetGroundInDesert(const RailtypeInfo *rti, SpriteID ground)
{
	return ground == SPR_GRASS_FULL ? SPR_SNOW_FULL : ground + rti->snow_sprite_offset;
}

} // namespace

void DrawTrainDepot(TileInfo *ti)
{
	if (ti->tileh != SLOPE_FLAT) DrawFoundation(ti, FOUNDATION_LEVELED);

	const RailType rt = GetRailType(ti->tile);
	const RailtypeInfo *rti = GetRailTypeInfo(rt);
	const DiagDirection exit = GetRailDepotDirection(ti->tile);
	const DrawTileSprites &depot = _depot_gfx_table[exit];
	const bool invisible = IsInvisibilitySet(TO_BUILDINGS);

	const SpriteID bed = GetCustomRailSprite(rti, ti->tile, RTSG_GROUND);
	SpriteID ground = GetDepotGround(rti, bed, invisible ? _depot_invisible_gfx_table[exit] : depot.ground.sprite);
	// The climate is asked too, because the same ground type also stands for snow.
	const bool desert = GetClimate() == CLIMATE_TROPIC && GetRailGroundType(ti->tile) == RAIL_GROUND_ICE_DESERT;
	if (desert) ground = GetGroundInDesert(rti, ground);
	DrawGroundSprite(ground, 0);

	// From back to front: the add-on's track, the reservation on top of it, then the walls. The
	// built-in track is already part of the ground.
	if (invisible || IsDoorInFront(exit)) {
		const Axis axis = DiagDirToAxis(exit);
		if (bed != 0) DrawGroundSprite(bed + axis, 0);
		if (AreReservationsShown() && HasDepotReservation(ti->tile)) {
			DrawGroundSprite(GetStraightRails(rti, ti->tile, axis), SPR_MAP_CRASHED);
		}
	}
	if (IsCatenaryDrawn(rt)) DrawCatenary(ti);
	DrawCommonTileSeq(
		ti, &depot, TO_BUILDINGS, GetDepotRelocation(rti, ti->tile), 0, GetCompanyPalette(GetTileOwner(ti->tile)));
}

// There is no tile here, so add-ons are asked with INVALID_TILE, and foundation, desert,
// reservation and catenary are left out. The colour is that of the local company.
void DrawTrainDepotSprite(int x, int y, DiagDirection dir, RailType railtype)
{
	constexpr int OFFSET_X = 33;
	constexpr int OFFSET_Y = 17;
	const RailtypeInfo *rti = GetRailTypeInfo(railtype);
	const DrawTileSprites &depot = _depot_gfx_table[dir];
	x += OFFSET_X;
	y += OFFSET_Y;
	const SpriteID bed = GetCustomRailSprite(rti, INVALID_TILE, RTSG_GROUND);
	DrawSprite(GetDepotGround(rti, bed, depot.ground.sprite), 0, x, y);
	if (bed != 0 && IsDoorInFront(dir)) DrawSprite(bed + DiagDirToAxis(dir), 0, x, y);
	DrawCommonTileSeqInGUI(x, y, &depot, GetDepotRelocation(rti, INVALID_TILE), 0, GetCompanyPalette(_local_company));
}
