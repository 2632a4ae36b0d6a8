/** What add-ons can find out about the land around a thing. */
#include "newgrf/nearby.h"

#include <utility>

#include "grid/tile_map.h"
#include "map/bridge_map.h"
#include "map/clear_map.h"
#include "map/snow_line.h"
#include "map/tree_map.h"
#include "rail/rail_map.h"
#include "road/road_map.h"
#include "settings/game_mode.h"
#include "settings/game_rules.h"
#include "station/station_map.h"

// Works out the tile that an add-on means by an offset, and describes tiles in numbers that
// add-ons understand. Terrain comes from the climate: the desert zone in the tropics, snow in the
// arctic, and 0 elsewhere. The packed information builds on that terrain and adds type, height and
// slope.
TileIndex GetNearbyTile(uint8_t parameter, TileIndex tile, bool signed_offsets)
{
	// Halves from 8 on are negative when signed: 0x1F gives x = -1 and y = 1, while unsigned it
	// gives x = 15 and y = 1.
	const auto offset = [signed_offsets](int half) { return signed_offsets && half >= 8 ? half - 16 : half; };
	int x = offset(GB(parameter, 0, 4));
	int y = offset(GB(parameter, 4, 4));
	const bool has_axis = IsTileType(tile, MP_STATION) && HasStationRail(tile);
	// Offsets follow the direction of the platform, so for a station along the other axis 0x1F
	// becomes x = 1 and y = -1.
	if (has_axis && GetRailStationAxis(tile) == AXIS_Y) std::swap(x, y);
	// The mask keeps the result within the map: a step over the edge comes out elsewhere on it,
	// not outside.
	return (tile + TileDiffXY(x, y)) & _map_tile_mask;
}

static bool IsAboveSnowLine(unsigned height) { return height > GetSnowLine(); }

/** Whether a tile lies in snow that players see. New worlds get theirs only when all else stands. */
static bool HasSnow(TileIndex tile, TileContext context)
{
	constexpr unsigned CLOSED_COVER = 2; ///< from this density on
	const bool on_bridge = context == TCX_ON_BRIDGE && IsTileType(tile, MP_TUNNELBRIDGE);
	// What counts is the height of the bridge, not that of the ground at its end.
	if (on_bridge) return IsAboveSnowLine(GetBridgeHeight(tile));

	switch (GetTileType(tile)) {
		case MP_HOUSE:
		case MP_STATION:
		case MP_INDUSTRY:
		case MP_UNMOVABLE: return IsAboveSnowLine(GetTileMaxZ(tile));
		case MP_WATER:
		case MP_VOID: return IsAboveSnowLine(GetTileZ(tile));
		default: break;
	}
	if (_generating_world) return IsAboveSnowLine(GetTileZ(tile));

	switch (GetTileType(tile)) {
		case MP_CLEAR: return IsSnowTile(tile) && GetClearDensity(tile) >= CLOSED_COVER;
		case MP_TREES: {
			const TreeGround ground = GetTreeGround(tile);
			const bool snow = ground == TREE_GROUND_SNOW_DESERT || ground == TREE_GROUND_ROUGH_SNOW;
			return snow && GetTreeDensity(tile) >= CLOSED_COVER;
		}
		case MP_RAILWAY: {
			const RailGroundType ground = GetRailGroundType(tile);
			// Half snow counts only when the question is about the upper half of the tile.
			return ground == RAIL_GROUND_ICE_DESERT ||
				   (ground == RAIL_GROUND_HALF_SNOW && context == TCX_UPPER_HALFTILE);
		}
		default: return IsOnSnowOrDesert(tile);
	}
}

unsigned GetTerrainType(TileIndex tile, TileContext context)
{
	constexpr unsigned SNOW = 4;
	switch (GetClimate()) {
		case CLIMATE_TROPIC: return GetTropicZone(tile);
		case CLIMATE_ARCTIC: return HasSnow(tile, context) ? SNOW : 0;
		default: return 0;
	}
}

uint32_t GetNearbyTileInformation(TileIndex tile)
{
	// Trees on a shore are reported as water, both in the type and in the water bit.
	const bool is_shore = IsTileType(tile, MP_TREES) && GetTreeGround(tile) == TREE_GROUND_SHORE;
	const TileType type = is_shore ? MP_WATER : GetTileType(tile);
	unsigned height;
	const Slope slope = GetTileSlope(tile, &height);
	// Each part has its own bits, so they can be joined without carrying. Snow at height 2 gives 4
	// << 10 and 2 << 16, together 0x21000, besides type and slope.
	return type << 24 | height << 16 | GetTerrainType(tile) << 10 | (type == MP_WATER ? 1 : 0) << 9 | slope;
}
