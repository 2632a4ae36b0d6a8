/**
 * The look of tunnel entrances and of the ramps of bridges.
 *
 * An entrance is ground with a second picture before it, so that vehicles vanish between the two.
 */
#include "base/log.h"
#include "catalogue/sprites.h"
#include "grid/landscape.h"
#include "map/bridge_draw.h"
#include "map/clear_map.h"
#include "map/land.h"
#include "map/tile_draw.h"
#include "map/tunnel_map.h"
#include "newgrf/infrastructure.h"
#include "rail/elrail.h"
#include "rail/rail_func.h"
#include "rail/rail_map.h"
#include "viewport/transparency.h"
#include "viewport/viewport_func.h"

/** Whether the track of a head is marked as reserved for a train. */
static bool IsReservationShown(TileIndex tile) { return AreReservationsShown() && HasTunnelBridgeReservation(tile); }

static SpriteID GetStraightTrackSprite(const RailtypeInfo *rti, Axis axis)
{
	return rti->track_sprites[axis == AXIS_X ? RTS_OVERLAY_X : RTS_OVERLAY_Y];
}

/* Tunnels. */

/** What is above the vehicles in a tunnel begins there. */
static constexpr int TUNNEL_ROOF = 7;

namespace {

/** The boxes of an entrance, counted from the tile's north corner; what lies along it and across. */
struct TunnelBoxes {
	Point front_size, front_offset; ///< at the tile's south corner
	Point wall_offset, wall_size;   ///< the second wall; the first one is at the north corner
	Point wire_offset, wire_size;
};

} // namespace

static constexpr TunnelBoxes _tunnel_BB[] = {
	{{1, 0}, {-15, -14}, {0, 15}, {16, 1}, {0, 1}, {16, 15}}, // along x
	{{0, 1}, {-14, -15}, {15, 0}, {1, 16}, {1, 0}, {15, 16}}, // along y
};

/** Draws the track of trams, and begins a body with their wire; true when it did. */
static bool DrawTramInTunnel(const TileInfo *ti, DiagDirection dir, const TunnelBoxes &boxes)
{
	constexpr SpriteID ENDS_AT_SE = 16, ENDS_AT_SW = 17; // pictures that leave the dark opening free
	/* By direction, without and with a road. */
	static constexpr SpriteID tunnel_sprites[2][DIAGDIR_END] = {
		{SPR_TRAM_ALONE + ENDS_AT_SW, SPR_TRAM_TUNNEL + 2, SPR_TRAM_TUNNEL + 3, SPR_TRAM_ALONE + ENDS_AT_SE},
		{SPR_TRAM_IN_ROAD + ENDS_AT_SW, SPR_TRAM_TUNNEL, SPR_TRAM_TUNNEL + 1, SPR_TRAM_IN_ROAD + ENDS_AT_SE},
	};

	if (!HasTileRoadType(ti->tile, ROADTYPE_TRAM)) return false;
	DrawGroundSprite(tunnel_sprites[HasTileRoadType(ti->tile, ROADTYPE_ROAD) ? 1 : 0][dir], 0);
	if (IsInvisibilitySet(TO_CATENARY)) return false;

	StartSpriteCombine();
	AddSortableSpriteToDraw(SPR_TRAM_TUNNEL_WIRE + dir, 0, ti->x, ti->y, boxes.wire_size.x, boxes.wire_size.y,
		TILE_HEIGHT, ti->z, IsTransparencySet(TO_CATENARY), boxes.wire_offset.x, boxes.wire_offset.y, TUNNEL_ROOF);
	return true;
}

/** The same for rails. */
static bool DrawRailInTunnel(const TileInfo *ti, DiagDirection dir)
{
	const RailType rt = GetRailType(ti->tile);
	const RailtypeInfo *rti = GetRailTypeInfo(rt);
	if (IsReservationShown(ti->tile)) {
		DrawGroundSprite(GetStraightTrackSprite(rti, DiagDirToAxis(dir)), SPR_MAP_CRASHED);
	}
	const SpriteID overlay = GetCustomRailSprite(rti, ti->tile, RTSG_TUNNEL);
	if (overlay != 0) DrawGroundSprite(overlay + dir, 0);
	if (!IsCatenaryDrawn(rt)) return false;

	DrawCatenary(ti);
	StartSpriteCombine();
	DrawCatenaryOnTunnel(ti);
	return true;
}

static void DrawTunnelEntrance(const TileInfo *ti)
{
	constexpr int SNOW_SPRITES = 32;
	constexpr int SOUTH_CORNER = TILE_SIZE - 1;
	const DiagDirection dir = GetTunnelBridgeDirection(ti->tile);
	const bool rail = GetTunnelBridgeTransportType(ti->tile) == TRANSPORT_RAIL;

	SpriteID rear = rail ? GetRailTypeInfo(GetRailType(ti->tile))->track_sprites[RTS_TUNNEL] : SPR_TUNNEL_ROAD;
	rear += dir * 2;
	if (IsOnSnowOrDesert(ti->tile)) rear += SNOW_SPRITES;
	DrawGroundSprite(rear, 0);

	/* Wires hang from the entrance, so they are one body with it. */
	const TunnelBoxes &boxes = _tunnel_BB[DiagDirToAxis(dir)];
	const bool wires = rail ? DrawRailInTunnel(ti, dir) : DrawTramInTunnel(ti, dir, boxes);
	AddSortableSpriteToDraw(rear + 1, 0, ti->x + SOUTH_CORNER, ti->y + SOUTH_CORNER, boxes.front_size.x,
		boxes.front_size.y, TILE_HEIGHT, ti->z, false, boxes.front_offset.x, boxes.front_offset.y, TUNNEL_ROOF);
	if (wires) EndSpriteCombine();

	/* The walls on both sides, for whatever comes near them. */
	AddSortableSpriteToDraw(SPR_EMPTY_BOX, 0, ti->x, ti->y, boxes.wall_size.x, boxes.wall_size.y, TILE_HEIGHT, ti->z);
	AddSortableSpriteToDraw(SPR_EMPTY_BOX, 0, ti->x + boxes.wall_offset.x, ti->y + boxes.wall_offset.y,
		boxes.wall_size.x, boxes.wall_size.y, TILE_HEIGHT, ti->z);
}

/* Bridges. */

/** The way of a ramp: level at the deck's height where the land climbs, else climbing itself. */
static void DrawRailOnRamp(const TileInfo *ti, DiagDirection dir)
{
	constexpr int RAMP_SPRITES = 2;
	const RailtypeInfo *rti = GetRailTypeInfo(GetRailType(ti->tile));
	const bool level = ti->tileh != SLOPE_FLAT;
	const auto add = [ti, level](SpriteID image, PaletteID pal) {
		AddSortableSpriteToDraw(image, pal, ti->x, ti->y, TILE_SIZE, TILE_SIZE, level ? 0 : TILE_HEIGHT,
			static_cast<int>(ti->z + (level ? TILE_HEIGHT : 0)));
	};

	const SpriteID overlay = GetCustomRailSprite(rti, ti->tile, RTSG_BRIDGE);
	if (overlay != 0) {
		add(overlay + (level ? DiagDirToAxis(dir) : dir + RAMP_SPRITES), 0);
	} else if (IsReservationShown(ti->tile)) {
		add(level ? GetStraightTrackSprite(rti, DiagDirToAxis(dir)) : rti->track_sprites[RTS_OVERLAY_SLOPED] + dir,
			SPR_MAP_CRASHED);
	}
}

static void DrawTramOnRamp(const TileInfo *ti, DiagDirection dir)
{
	if (!HasTileRoadType(ti->tile, ROADTYPE_TRAM)) return;
	const bool with_road = HasTileRoadType(ti->tile, ROADTYPE_ROAD);
	if (ti->tileh != SLOPE_FLAT) {
		const bool along_x = DiagDirToAxis(dir) == AXIS_X;
		DrawBridgeTramBits(ti->x, ti->y, static_cast<int>(ti->z + TILE_HEIGHT),
			along_x ? BRIDGE_TRAM_LEVEL_X : BRIDGE_TRAM_LEVEL_Y, with_road, true);
	} else {
		DrawBridgeTramBits(ti->x, ti->y, ti->z, BRIDGE_TRAM_RAMP + dir, with_road, true);
	}
}

static void DrawBridgeRamp(TileInfo *ti)
{
	constexpr unsigned CLIMBING_SPRITES = 4;
	const DiagDirection dir = GetTunnelBridgeDirection(ti->tile);
	const TransportType transport = GetTunnelBridgeTransportType(ti->tile);
	DrawFoundation(ti, GetBridgeFoundation(ti->tileh, DiagDirToAxis(dir)));

	if (IsOnSnowOrDesert(ti->tile)) {
		DrawSnowDesertTile(ti, MAX_DENSITY);
	} else {
		DrawClearLandTile(ti, MAX_DENSITY);
	}

	const unsigned view = (6 - dir) % DIAGDIR_END;
	PalSpriteID ramp = AQUEDUCT_RAMPS[view];
	if (transport != TRANSPORT_WATER) {
		const unsigned climbing = ti->tileh == SLOPE_FLAT ? CLIMBING_SPRITES : 0;
		ramp = GetBridgeSprite(
			GetBridgeType(ti->tile), BRIDGE_PIECE_HEAD, GetBridgeSpriteOffset(ti->tile) + climbing + view);
		StartSpriteCombine();
	}
	AddSortableSpriteToDraw(
		ramp.sprite, ramp.pal, ti->x, ti->y, TILE_SIZE, TILE_SIZE, ti->tileh == SLOPE_FLAT ? 0 : TILE_HEIGHT, ti->z);

	switch (transport) {
		case TRANSPORT_ROAD:
			DrawTramOnRamp(ti, dir);
			EndSpriteCombine();
			break;
		case TRANSPORT_RAIL:
			DrawRailOnRamp(ti, dir);
			EndSpriteCombine();
			if (IsCatenaryDrawn(GetRailType(ti->tile))) DrawCatenary(ti);
			break;
		default: break;
	}
}

void DrawTile_TunnelBridge(TileInfo *ti)
{
	if (IsTunnel(ti->tile)) {
		DrawTunnelEntrance(ti);
	} else {
		DrawBridgeRamp(ti);
	}
	DrawBridgeMiddle(ti);
}
