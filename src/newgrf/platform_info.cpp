/** Counting the tiles of platforms for add-ons. */
#include "newgrf/platform_info.h"

#include <algorithm>
#include <utility>

#include "grid/landscape.h"
#include "map/tunnelbridge_map.h"
#include "newgrf/station_spec.h"
#include "station/station_map.h"

// Works out where a tile stands in its rail station and which tiles around it have rails, and
// packs both into bits. FindRailStationEnd walks from the tile to each side, GetPlatformInfoHelper
// turns the four ends into counts and offsets along x and y, and GetPlatformInfo packs them,
// swapped for AXIS_X so that y and length run along the platform. GetRailContinuationInfo works
// apart from these.
uint32_t GetPlatformInfo(Axis axis, uint8_t tile, int platforms, int length, int x, int y, bool centred)
{
	constexpr int MOST = 15;
	if (axis == AXIS_X) {
		std::swap(platforms, length);
		std::swap(x, y);
	}
	for (int *number : {&platforms, &length, &x, &y}) *number = std::min(*number, MOST);

	/* Behind the fifteenth tile numbers become negative, and spill into higher bits: so add-ons know it. */
	uint32_t info = 0;
	const auto put = [&info](unsigned bit, int number) {
		// Clears its own four bits first, so that a later field replaces what a negative number
		// below it has spilled.
		info = (info & ~(0xFu << bit)) | static_cast<uint32_t>(number) << bit;
	};
	if (centred) {
		// The middle is 0 and tiles before it wrap within four bits: with length 5 and y 0, -2
		// becomes 0xE.
		put(0, (y - length / 2) & 0xF);
		put(4, (x - platforms / 2) & 0xF);
	} else {
		put(0, y);
		// With length 20 and y 17 both are cut to 15, which gives -1 and sets all bits from 4 up.
		put(4, length - y - 1);
		put(8, x);
		put(12, platforms - x - 1);
	}
	put(16, length);
	put(20, platforms);
	// Clears only bits 24 to 27, so bits 28 to 31 keep an earlier spill.
	put(24, tile);
	return info;
}

static TileIndex FindRailStationEnd(TileIndex tile, TileIndexDiff delta, bool check_type, bool check_axis)
{
	const auto continues = [=](TileIndex next) {
		return HasStationTileRail(next) && GetStationIndex(next) == GetStationIndex(tile) &&
			   (!check_type || GetCustomStationSpecIndex(next) == GetCustomStationSpecIndex(tile)) &&
			   (!check_axis || GetRailStationAxis(next) == GetRailStationAxis(tile));
	};
	TileIndex end = tile;
	// The mask keeps a step over the map's edge within the map's tiles.
	for (TileIndex next; continues(next = (end + delta) & _map_tile_mask);) end = next;
	return end;
}

uint32_t GetPlatformInfoHelper(TileIndex tile, bool check_type, bool check_axis, bool centred)
{
	const auto find_end = [=](int x, int y) {
		return FindRailStationEnd(tile, TileDiffXY(x, y), check_type, check_axis);
	};
	const int first_x = TileX(find_end(-1, 0));
	const int first_y = TileY(find_end(0, -1));
	// Both ends count: from x 4 to x 7 there are 4.
	const int platforms = TileX(find_end(1, 0)) - first_x + 1;
	const int length = TileY(find_end(0, 1)) - first_y + 1;
	return GetPlatformInfo(GetRailStationAxis(tile), GetStationGfx(tile), platforms, length, TileX(tile) - first_x,
		TileY(tile) - first_y, centred);
}

uint32_t GetRailContinuationInfo(TileIndex tile)
{
	/* Where a neighbour lies, and the edge over which trains would come to it. */
	struct Neighbour {
		Direction place;
		DiagDirection edge;
	};
	static constexpr Neighbour NEIGHBOURS[AXIS_END][8] = {
		{{DIR_SW, DIAGDIR_SW}, {DIR_NE, DIAGDIR_NE}, {DIR_SE, DIAGDIR_SE}, {DIR_NW, DIAGDIR_NW}, {DIR_S, DIAGDIR_SW},
			{DIR_E, DIAGDIR_NE}, {DIR_W, DIAGDIR_SW}, {DIR_N, DIAGDIR_NE}},
		{{DIR_SE, DIAGDIR_SE}, {DIR_NW, DIAGDIR_NW}, {DIR_SW, DIAGDIR_SW}, {DIR_NE, DIAGDIR_NE}, {DIR_S, DIAGDIR_SE},
			{DIR_W, DIAGDIR_NW}, {DIR_E, DIAGDIR_SE}, {DIR_N, DIAGDIR_NW}},
	};
	constexpr unsigned HAS_RAILS = 8;
	uint32_t info = 0;
	unsigned bit = 0;
	for (const auto &[place, edge] : NEIGHBOURS[GetRailStationAxis(tile)]) {
		const TileIndex next = TileAddByDir(tile, place) & _map_tile_mask;
		const TrackBits tracks = TrackStatusToTrackBits(GetTileTrackStatus(next, TRANSPORT_RAIL, 0));
		// A tunnel or bridge facing another way has rails, but trains can't enter it over this
		// edge.
		const bool leads_elsewhere = IsTileType(next, MP_TUNNELBRIDGE) && GetTunnelBridgeDirection(next) != edge;
		if (tracks != TRACK_BIT_NONE) SetBit(info, bit + HAS_RAILS);
		if (!leads_elsewhere && (tracks & DiagdirReachesTracks(edge)) != 0) SetBit(info, bit);
		bit++;
	}
	return info;
}
