/**
 * Dispatch by tile type, and the ground as foundations shape it.
 */
#include "grid/landscape.h"

#include "grid/level_land.h"
#include "grid/slope_func.h"
#include "grid/tile_map.h"

// Answers questions about a tile by looking up its type in a table and calling that type's
// procedure, and works out the ground as foundations leave it. Rows stand in the order of the type
// numbers, and ProcsOf does not test for null, so a tile's type must have a row.
// GetFoundationSlope feeds the wall tests, which compare a tile with its neighbour.
const TileTypeProcs *const _tile_type_procs[16] = {
	&_tile_type_clear_procs,
	&_tile_type_rail_procs,
	&_tile_type_road_procs,
	&_tile_type_town_procs,
	&_tile_type_trees_procs,
	&_tile_type_station_procs,
	&_tile_type_water_procs,
	&_tile_type_dummy_procs,
	&_tile_type_industry_procs,
	&_tile_type_tunnelbridge_procs,
	&_tile_type_unmovable_procs,
};

static const TileTypeProcs &ProcsOf(TileIndex tile) { return *_tile_type_procs[GetTileType(tile)]; }

unsigned GetSlopeZ(int x, int y)
{
	const TileIndex tile = TileVirtXY(x, y);
	/* On level land, ramps are all that rises. */
	if (!IsTileType(tile, MP_TUNNELBRIDGE) && HasLevelCorners(tile)) return TileHeight(tile) * TILE_HEIGHT;
	return ProcsOf(tile).get_slope_z(tile, x, y);
}

TrackStatus GetTileTrackStatus(TileIndex tile, TransportType mode, unsigned sub_mode, DiagDirection side)
{
	if (tile >= MapSize()) return 0; // tracks that end at the border lead nowhere
	return ProcsOf(tile).get_tile_track_status(tile, mode, sub_mode, side);
}

void ChangeTileOwner(TileIndex tile, Owner old_owner, Owner new_owner)
{
	ProcsOf(tile).change_tile_owner(tile, old_owner, new_owner);
}

void GetTileDesc(TileIndex tile, TileDesc *td) { ProcsOf(tile).get_tile_desc(tile, td); }

Slope GetFoundationSlope(TileIndex tile, unsigned *z)
{
	unsigned base;
	Slope tileh = GetTileSlope(tile, &base);
	// The procedure gets the natural slope by value, before ApplyFoundationToSlope overwrites it.
	base += ApplyFoundationToSlope(ProcsOf(tile).get_foundation(tile, tileh), &tileh);
	if (z != nullptr) *z = base;
	return tileh;
}

/** Whether the neighbour behind an edge lies lower than the tile at either corner they share. */
static bool IsFoundationVisible(TileIndex tile, Slope tileh, unsigned z, DiagDirection edge)
{
	int z_first = z;
	int z_second = z;
	GetSlopeZOnEdge(tileh, edge, &z_first, &z_second);

	// On row or column 0 the step to the neighbour would wrap round to another part of the map, so
	// flat ground at height 0 is compared instead.
	const bool at_border = (edge == DIAGDIR_NE ? TileX(tile) : TileY(tile)) == 0;
	unsigned z_neighbour = 0;
	const Slope slope_neighbour =
		at_border ? SLOPE_FLAT : GetFoundationSlope(TileAddByDiagDir(tile, edge), &z_neighbour);
	int w_first = z_neighbour;
	int w_second = z_neighbour;
	// Opposite edges list their shared corners in the same order, so w_first and z_first belong to
	// one point of the grid.
	GetSlopeZOnEdge(slope_neighbour, ReverseDiagDir(edge), &w_first, &w_second);
	return w_first < z_first || w_second < z_second;
}

bool HasFoundationNE(TileIndex tile, Slope tileh, unsigned z)
{
	return IsFoundationVisible(tile, tileh, z, DIAGDIR_NE);
}

bool HasFoundationNW(TileIndex tile, Slope tileh, unsigned z)
{
	return IsFoundationVisible(tile, tileh, z, DIAGDIR_NW);
}
