/**
 * The look of road tiles.
 *
 * All runs of road and tram pictures have one order: the pieces that lie flat by what they join, then the ramps.
 */
#include "base/bitmath_func.h"
#include "catalogue/sprites.h"
#include "command/acting.h"
#include "company/company_func.h"
#include "gfx/gfx_func.h"
#include "grid/landscape.h"
#include "grid/slope_func.h"
#include "map/bridge.h"
#include "map/bridge_draw.h"
#include "map/land.h"
#include "newgrf/grf_file.h"
#include "newgrf/infrastructure.h"
#include "rail/elrail.h"
#include "rail/rail.h"
#include "rail/rail_func.h"
#include "rail/rail_map.h"
#include "road/road_func.h"
#include "road/road_map.h"
#include "road/road_tile.h"
#include "settings/game_rules.h"
#include "viewport/sprite_layout.h"
#include "viewport/transparency.h"
#include "viewport/viewport_func.h"

/** Places in a run of road or tram pictures: by the pieces on flat ground, and the first ramp. */
static constexpr uint8_t _road_tile_sprites_1[] = {0, 18, 17, 7, 16, 0, 10, 5, 15, 8, 1, 4, 9, 3, 6, 2};
// The ramps take places 11 to 14, one for each direction, which is why the table above skips these
// numbers and goes on with 15 to 18.
static constexpr unsigned RAMPS = 11;

/** From roads between grass to those between pavements and in snow or desert. */
static constexpr int TO_PAVED = static_cast<int>(SPR_ROAD_PAVED) - static_cast<int>(SPR_ROAD_GRASS);
// Such an offset leads from a picture to its counterpart, so the runs must keep the same order of
// places.
static constexpr int TO_SNOW = SPR_ROAD_SNOW - SPR_ROAD_GRASS;

/** The place of a way's picture in its run. */
static unsigned GetRoadPicture(Slope tileh, RoadBits pieces)
{
	const DiagDirection up = GetInclinedSlopeDirection(tileh);
	// Entries 5 and 10 are the straight roads along y and x and give places 0 and 1. A slope that
	// is no plain incline has no direction and gets a flat picture, so it needs a foundation
	// beneath it.
	return up == INVALID_DIAGDIR ? _road_tile_sprites_1[pieces] : RAMPS + up;
}

/** Whether snow or desert lies beside a road, whatever the town has built there. */
static bool AlwaysDrawUnpavedRoads(TileIndex tile, Roadside roadside)
{
	const bool paved =
		roadside != ROADSIDE_BARREN && roadside != ROADSIDE_GRASS && roadside != ROADSIDE_GRASS_ROAD_WORKS;
	const bool desert_has_pavements = GetClimate() == CLIMATE_TROPIC && HasGrfMiscBit(GMB_DESERT_PAVED_ROADS);
	// In the desert, an add-on's flag lets pavements show where the town has built them. In snow
	// that flag has no say, and the snowy picture is used even between street lamps.
	return IsOnSnowOrDesert(tile) && !(desert_has_pavements && paved);
}

/** A road with what is beside it. */
static PalSpriteID GetRoadSprite(TileIndex tile, unsigned picture)
{
	const Roadside roadside = GetRoadside(tile);
	const SpriteID grass = SPR_ROAD_GRASS + picture;
	// Snow and desert go before the roadside. The colour map is returned with the picture, because
	// the rails on top have to match the same ground.
	if (AlwaysDrawUnpavedRoads(tile, roadside)) return {grass + TO_SNOW, 0};
	switch (roadside) {
		case ROADSIDE_BARREN: return {grass, SPR_MAP_GRASS_TO_BARE};
		case ROADSIDE_GRASS:
		case ROADSIDE_GRASS_ROAD_WORKS: return {grass, 0};
		default: return {grass + TO_PAVED, 0};
	}
}

/** The deck of the bridge above a tile, or higher than anything. */
static unsigned GetRoomAbove(TileIndex tile)
{
	// Without a bridge the largest number makes each test for too little room fail, so callers
	// need no case of their own.
	return IsBridgeAbove(tile) ? GetBridgeHeight(GetNorthernBridgeEnd(tile)) : ~0U;
}

/* Trams. */

void DrawTramCatenary(const TileInfo *ti, RoadBits tram)
{
	/* By the pieces on flat ground. */
	static constexpr uint8_t _road_backpole_sprites_1[] = {0, 0, 1, 8, 0, 0, 11, 6, 1, 9, 1, 4, 10, 3, 5, 2};
	// Poles and wires are two runs with different orders, so each has its own table: entry 3 is
	// place 8 among the poles but place 7 among the wires.
	static constexpr uint8_t _road_frontwire_sprites_1[] = {0, 0, 1, 7, 0, 0, 10, 6, 1, 8, 1, 4, 9, 3, 5, 2};
	constexpr int HEIGHT = 14;

	const bool transparent = IsTransparencySet(TO_CATENARY);
	if (IsInvisibilitySet(TO_CATENARY)) return;
	// A deck one level above the highest corner leaves no room for the wires, two levels do.
	// Transparent wires are drawn in spite of the deck.
	if (!transparent && GetRoomAbove(ti->tile) <= GetTileMaxZ(ti->tile) + TILE_HEIGHT) return;

	const DiagDirection up = GetInclinedSlopeDirection(ti->tileh);
	const bool level = up == INVALID_DIAGDIR;
	const SpriteID back = level ? SPR_TRAM_POLES + _road_backpole_sprites_1[tram] : SPR_TRAM_POLES_SLOPE + up;
	const SpriteID front = level ? SPR_TRAM_WIRE + _road_frontwire_sprites_1[tram] : SPR_TRAM_WIRE_SLOPE + up;
	for (SpriteID sprite : {back, front}) {
		AddSortableSpriteToDraw(sprite, 0, ti->x, ti->y, TILE_SIZE, TILE_SIZE, HEIGHT, ti->z, transparent);
	}
}

/* Streets. */

namespace {

// The position counts from the tile's northern corner, in the units of TILE_SIZE.
struct RoadDetail {
	SpriteID sprite;
	uint8_t x, y;
};

/** What stands beside a street with these pieces; the list ends with picture 0. */
using RoadDetails = RoadDetail[5];

constexpr SpriteID LAMP_RIGHT = SPR_STREET_LAMP; // its arm hangs to the right
constexpr SpriteID LAMP_LEFT = SPR_STREET_LAMP + 1;
constexpr SpriteID TREE = SPR_ROADSIDE_TREE;

// The index is the value of the pieces. Entry 5, a street along y, has a lamp on either side at x
// 1 and x 14. Single pieces and the full junction, entry 15, have none; their lists begin with
// picture 0.
constexpr RoadDetails _roadside_lamps[] = {
	{},
	{},
	{},
	{{LAMP_LEFT, 1, 8}},
	{},
	{{LAMP_LEFT, 1, 8}, {LAMP_RIGHT, 14, 8}},
	{{LAMP_RIGHT, 8, 1}},
	{{LAMP_LEFT, 1, 8}},
	{},
	{{LAMP_LEFT, 8, 14}},
	{{LAMP_LEFT, 8, 14}, {LAMP_RIGHT, 8, 1}},
	{{LAMP_LEFT, 8, 14}},
	{{LAMP_RIGHT, 8, 1}},
	{{LAMP_RIGHT, 14, 8}},
	{{LAMP_RIGHT, 8, 1}},
	{},
};

// Indexed like the lamps. No list has more than four trees, so the fifth item stays zero and ends
// it.
constexpr RoadDetails _roadside_trees[] = {
	{},
	{},
	{},
	{{TREE, 0, 2}, {TREE, 3, 9}, {TREE, 10, 12}},
	{},
	{{TREE, 0, 2}, {TREE, 0, 10}, {TREE, 12, 2}, {TREE, 12, 10}},
	{{TREE, 10, 0}, {TREE, 3, 3}, {TREE, 0, 10}},
	{{TREE, 0, 2}, {TREE, 0, 10}},
	{},
	{{TREE, 12, 2}, {TREE, 9, 9}, {TREE, 2, 12}},
	{{TREE, 2, 0}, {TREE, 10, 0}, {TREE, 2, 12}, {TREE, 10, 12}},
	{{TREE, 2, 12}, {TREE, 10, 12}},
	{{TREE, 2, 0}, {TREE, 9, 3}, {TREE, 12, 10}},
	{{TREE, 12, 2}, {TREE, 12, 10}},
	{{TREE, 2, 0}, {TREE, 10, 0}},
	{},
};

void DrawRoadside(const TileInfo *ti, RoadBits pieces)
{
	constexpr int SIZE = 2;
	constexpr int HEIGHT = 16;
	constexpr unsigned ROOM_FOR_LAMPS = 16;
	constexpr unsigned ROOM_FOR_TREES = 24;
	const Roadside roadside = GetRoadside(ti->tile);
	if (roadside != ROADSIDE_STREET_LIGHTS && roadside != ROADSIDE_TREES) return;

	const bool trees = roadside == ROADSIDE_TREES;
	// Measured from the highest corner: a deck 20 above it leaves room for lamps, which need 16,
	// but not for trees, which need 24.
	if (GetRoomAbove(ti->tile) < GetTileMaxZ(ti->tile) + (trees ? ROOM_FOR_TREES : ROOM_FOR_LAMPS)) return;
	for (const RoadDetail &detail : (trees ? _roadside_trees : _roadside_lamps)[pieces]) {
		if (detail.sprite == 0) break;
		const int x = ti->x + detail.x;
		const int y = ti->y + detail.y;
		// On a slope each lamp or tree stands on the ground at its own spot, so two in one list
		// can have different heights.
		const int z = ti->tileh == SLOPE_FLAT ? ti->z : GetSlopeZ(x, y);
		AddSortableSpriteToDraw(detail.sprite, 0, x, y, SIZE, SIZE, HEIGHT, z);
	}
}

/** Whether the view shows small things. */
bool IsFullDetailShown() { return HasBit(_display_opt, DO_FULL_DETAIL) && _cur_dpi->zoom <= ZOOM_OUT_2X; }

void DrawOneWayArrow(const TileInfo *ti, RoadBits road)
{
	constexpr int MIDDLE = TILE_SIZE / 2;
	constexpr unsigned ARROWS = 3; // along each axis
	const OneWayState closed = GetOneWayState(ti->tile);
	if (road == ROAD_NONE || closed == ONEWAY_NONE) return;
	// The state is 1 to 3 here, as 0 has returned above. State 3 on a road along y gives 3 - 1 + 3
	// = 5, the last of six arrows.
	const SpriteID arrow = SPR_ONE_WAY_ARROWS + closed - 1 + (road == ROAD_X ? 0 : ARROWS);
	DrawGroundSpriteAt(arrow, 0, MIDDLE, MIDDLE, GetPartialZ(MIDDLE, MIDDLE, ti->tileh));
}

void DrawStreet(TileInfo *ti)
{
	const RoadBits road = GetRoadBits(ti->tile, ROADTYPE_ROAD);
	const RoadBits tram = GetRoadBits(ti->tile, ROADTYPE_TRAM);
	// Comes first because the steps below read the slope from ti again. Road and rails share one
	// foundation, so it is chosen for the pieces of both.
	if (ti->tileh != SLOPE_FLAT) DrawFoundation(ti, GetRoadFoundation(ti->tileh, road | tram));

	// The ground picture follows the road where there is one. A tile with rails only takes the
	// place of its tram pieces, so that the surroundings still fit.
	const PalSpriteID ground = GetRoadSprite(ti->tile, GetRoadPicture(ti->tileh, road != ROAD_NONE ? road : tram));
	DrawGroundSprite(ground.sprite, ground.pal);
	if (tram != ROAD_NONE) {
		// Rails in a road are laid over its surface, while rails by themselves use a run of their
		// own.
		const SpriteID rails = road == ROAD_NONE ? SPR_TRAM_ALONE : SPR_TRAM_IN_ROAD;
		DrawGroundSprite(rails + GetRoadPicture(ti->tileh, tram), ground.pal);
	}
	DrawOneWayArrow(ti, road);

	if (HasRoadWorks(ti->tile)) {
		const bool along_x = ((road | tram) & ROAD_X) != ROAD_NONE;
		DrawGroundSprite(SPR_ROAD_WORKS + (along_x ? 0 : 1), 0);
		// During road works neither wires nor lamps nor trees are drawn.
		return;
	}
	if (tram != ROAD_NONE) DrawTramCatenary(ti, tram);
	// The road itself needs two pieces for lamps or trees, so rails alone or the stub of a road
	// have none. Where they stand depends on the rails as well, which keeps them off the tracks.
	if (IsFullDetailShown() && CountBits(static_cast<uint8_t>(road)) >= 2) DrawRoadside(ti, road | tram);
}

/* Level crossings. */

/** Lamps and barriers that an add-on brings, at the corners of the tile. */
constexpr DrawTileSeqItem CROSSING_POSTS[] = {
	{0, 0, 0, 3, 3, 20, {2, 0}},
	{0, 13, 0, 3, 3, 20, {4, 0}},
	{13, 0, 0, 3, 3, 20, {6, 0}},
	{13, 13, 0, 3, 3, 20, {8, 0}},
	{DrawTileSeqItem::END},
};
// The ground is left empty because DrawCrossing draws road and rails itself. The posts' numbers
// count from the add-on's first picture plus the axis: with axis 1, the post numbered 2 is picture
// 3 of the add-on.
constexpr DrawTileSprites _crossing_layout = {{}, CROSSING_POSTS};

/** The built-in picture, which holds road, rails and barriers; returns its colour map. */
PaletteID DrawBuiltInCrossing(const TileInfo *ti, const RailtypeInfo *rti, unsigned axis)
{
	// These are steps within one run. A barred crossing with axis 1 between pavements is at 1 + 2
	// + 4 = 7; in snow it is at 1 + 2 + 8 = 11, as snow replaces the pavement and isn't added to
	// it.
	constexpr unsigned BARRED = 2, PAVED = 4, SNOW = 8;
	const Roadside roadside = GetRoadside(ti->tile);
	SpriteID image = rti->track_sprites[RTS_CROSSING] + axis + (IsCrossingBarred(ti->tile) ? BARRED : 0);
	PaletteID pal = 0;
	if (AlwaysDrawUnpavedRoads(ti->tile, roadside)) {
		image += SNOW;
	} else if (roadside == ROADSIDE_BARREN) {
		pal = SPR_MAP_GRASS_TO_BARE;
	} else if (roadside != ROADSIDE_GRASS) {
		image += PAVED;
	}
	DrawGroundSprite(image, pal);

	if (AreReservationsShown() && HasCrossingReservation(ti->tile)) {
		const bool rail_along_x = GetCrossingRailAxis(ti->tile) == AXIS_X;
		DrawGroundSprite(rti->track_sprites[rail_along_x ? RTS_OVERLAY_X : RTS_OVERLAY_Y], SPR_MAP_CRASHED);
	}
	// The caller draws tram rails over this picture and needs the same colours for them.
	return pal;
}

void DrawCrossing(TileInfo *ti)
{
	if (ti->tileh != SLOPE_FLAT) DrawFoundation(ti, FOUNDATION_LEVELED);

	const RailType rail_type = GetRailType(ti->tile);
	const RailtypeInfo *rti = GetRailTypeInfo(rail_type);
	// The rails' axis serves as the place of the road, which runs across them: rails along x are
	// axis 0, and place 0 is the road along y.
	const unsigned axis = GetCrossingRailAxis(ti->tile); // roads along y come first in all runs
	PaletteID pal;
	const SpriteID custom = GetCustomRailSprite(rti, ti->tile, RTSG_CROSSING);
	// Picture 0 means that no add-on supplies this crossing. One that does brings only rails and
	// posts, so the road is drawn beneath them first.
	if (custom != 0) {
		const PalSpriteID road = GetRoadSprite(ti->tile, axis);
		pal = road.pal;
		DrawGroundSprite(road.sprite, road.pal);
		DrawGroundSprite(custom + axis, 0);
		DrawCommonTileSeq(ti, &_crossing_layout, TO_CATENARY, static_cast<int32_t>(custom + axis), 0, 0);
	} else {
		pal = DrawBuiltInCrossing(ti, rti, axis);
	}

	if (HasTileRoadType(ti->tile, ROADTYPE_TRAM)) {
		// The first two places of a run are the straight pieces, so the axis is enough and no
		// pieces have to be looked up.
		DrawGroundSprite(SPR_TRAM_IN_ROAD + axis, pal);
		DrawTramCatenary(ti, GetCrossingRoadBits(ti->tile));
	}
	if (IsCatenaryDrawn(rail_type)) DrawCatenary(ti);
}

/* Depots. */

/** The walls by the direction of the exit. */
constexpr DrawTileSeqItem DEPOT_NE[] = {
	{0, 15, 0, 16, 1, 20, {(SPR_ROAD_DEPOT + 4) | SPRITE_MODIFIER_RECOLOUR, 0}},
	{DrawTileSeqItem::END},
};
// An exit towards the viewer shows the walls on both sides of it. DEPOT_NE and DEPOT_NW open away
// from the viewer and do with a single wall.
constexpr DrawTileSeqItem DEPOT_SE[] = {
	{0, 0, 0, 1, 16, 20, {SPR_ROAD_DEPOT | SPRITE_MODIFIER_RECOLOUR, 0}},
	{15, 0, 0, 1, 16, 20, {(SPR_ROAD_DEPOT + 1) | SPRITE_MODIFIER_RECOLOUR, 0}},
	{DrawTileSeqItem::END},
};
constexpr DrawTileSeqItem DEPOT_SW[] = {
	{0, 0, 0, 16, 1, 20, {(SPR_ROAD_DEPOT + 2) | SPRITE_MODIFIER_RECOLOUR, 0}},
	{0, 15, 0, 16, 1, 20, {(SPR_ROAD_DEPOT + 3) | SPRITE_MODIFIER_RECOLOUR, 0}},
	{DrawTileSeqItem::END},
};
constexpr DrawTileSeqItem DEPOT_NW[] = {
	{15, 0, 0, 1, 16, 20, {(SPR_ROAD_DEPOT + 5) | SPRITE_MODIFIER_RECOLOUR, 0}},
	{DrawTileSeqItem::END},
};
// In the order of DiagDirection, as the direction of the exit is the index.
constexpr DrawTileSprites _road_depot[DIAGDIR_END] = {
	{{SPR_GROUND_CONCRETE, 0}, DEPOT_NE},
	{{SPR_GROUND_CONCRETE, 0}, DEPOT_SE},
	{{SPR_GROUND_CONCRETE, 0}, DEPOT_SW},
	{{SPR_GROUND_CONCRETE, 0}, DEPOT_NW},
};

/** From a road's depot to that of a type: the walls are the same. */
int32_t GetDepotOffset(RoadType rt) { return rt == ROADTYPE_TRAM ? SPR_TRAM_DEPOT - SPR_ROAD_DEPOT : 0; }

void DrawDepot(TileInfo *ti)
{
	if (ti->tileh != SLOPE_FLAT) DrawFoundation(ti, FOUNDATION_LEVELED);

	const DrawTileSprites &depot = _road_depot[GetRoadDepotDirection(ti->tile)];
	// A depot serves one type, so anything that isn't for trams is for road vehicles.
	const RoadType rt = HasTileRoadType(ti->tile, ROADTYPE_TRAM) ? ROADTYPE_TRAM : ROADTYPE_ROAD;
	DrawGroundSprite(depot.ground.sprite, depot.ground.pal);
	// The offset moves only the walls to the other type's run; the concrete is the same for both.
	// The walls are marked for recolouring and take the colours of the tile's owner.
	DrawCommonTileSeq(ti, &depot, TO_BUILDINGS, GetDepotOffset(rt), 0, GetCompanyPalette(GetTileOwner(ti->tile)));
}

} // namespace

void DrawRoadDepotSprite(int x, int y, DiagDirection dir, RoadType rt)
{
	constexpr int OFFSET_X = 33;
	constexpr int OFFSET_Y = 17;
	const DrawTileSprites &depot = _road_depot[dir];
	// The caller gives the corner of the picture's area; the offset leads to the point from which
	// ground and walls are laid out.
	x += OFFSET_X;
	y += OFFSET_Y;
	DrawSprite(depot.ground.sprite, depot.ground.pal, x, y);
	// There is no tile here whose owner could be asked, so the walls show the colours of the local
	// company.
	DrawCommonTileSeqInGUI(x, y, &depot, GetDepotOffset(rt), 0, GetCompanyPalette(_local_company));
}

void DrawTile_Road(TileInfo *ti)
{
	switch (GetRoadTileType(ti->tile)) {
		case ROAD_TILE_NORMAL: DrawStreet(ti); break;
		case ROAD_TILE_CROSSING: DrawCrossing(ti); break;
		default: DrawDepot(ti); break;
	}
	// A bridge can pass over any of the three kinds, so its part is drawn once for all of them,
	// after what lies below.
	DrawBridgeMiddle(ti);
}
