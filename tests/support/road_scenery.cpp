/** Roads of every look, side by side. */
#include <algorithm>

#include "grid/slope_func.h"
#include "grid/tile_map.h"
#include "map/bridge_map.h"
#include "map/land.h"
#include "rail/rail_type.h"
#include "road/road_func.h"
#include "road/road_map.h"
#include "support/scenery.h"

namespace {

constexpr Owner OWNER = COMPANY_FIRST;

struct StreetLook {
	RoadTypes types;
	Roadside roadside;
	bool snow = false;
	OneWayState closed = ONEWAY_NONE;
};
constexpr StreetLook STREETS[] = {
	{ROADTYPES_ROAD, ROADSIDE_BARREN},
	{ROADTYPES_ROAD, ROADSIDE_GRASS},
	{ROADTYPES_ROAD, ROADSIDE_PAVED},
	{ROADTYPES_ROAD, ROADSIDE_STREET_LIGHTS},
	{ROADTYPES_ROAD, ROADSIDE_TREES},
	{ROADTYPES_ROAD, ROADSIDE_GRASS, true},
	{ROADTYPES_ALL, ROADSIDE_GRASS},
	{ROADTYPES_ALL, ROADSIDE_STREET_LIGHTS},
	{ROADTYPES_TRAM, ROADSIDE_BARREN},
	{ROADTYPES_TRAM, ROADSIDE_PAVED},
	{ROADTYPES_TRAM, ROADSIDE_GRASS, true},
	{ROADTYPES_ROAD, ROADSIDE_GRASS_ROAD_WORKS},
	{ROADTYPES_ALL, ROADSIDE_PAVED_ROAD_WORKS},
	{ROADTYPES_ROAD, ROADSIDE_GRASS, false, ONEWAY_NO_FORWARD},
	{ROADTYPES_ROAD, ROADSIDE_PAVED, false, ONEWAY_NO_BACKWARD},
	{ROADTYPES_ROAD, ROADSIDE_GRASS, false, ONEWAY_NO_ACCESS},
};

// The look and the snow are put on after MakeRoadNormal, since there has to be a road for them to
// belong to.
void MakeStreet(TileIndex tile, RoadBits pieces, const StreetLook &look)
{
	MakeRoadNormal(tile, pieces, look.types, INVALID_TOWN, OWNER, OWNER);
	SetRoadside(tile, look.roadside);
	SetOnSnowOrDesert(tile, look.snow);
	// Only pieces that IsStraightRoad accepts take a one-way state. In a column with closed set,
	// the others look like an open street.
	if (IsStraightRoad(pieces)) SetOneWayState(tile, look.closed);
}

/** Both axes, open and barred, of all rail types, with and without trams. */
void MakeCrossings(unsigned x, unsigned y)
{
	constexpr Roadside SIDES[] = {ROADSIDE_BARREN, ROADSIDE_GRASS, ROADSIDE_PAVED};
	// The number i spells the look: bit 0 is the axis, bit 1 the bars, bits 2 and 3 the rail type,
	// and i / 16 the row. So i = 22 stands at x + 12, y + 2 with axis 0, barred, rail type 1,
	// trams and grass.
	for (unsigned i = 0; i < 64; i++) {
		const TileIndex tile = TileXY(x + i % 16 * 2, y + i / 16 * 2);
		const Axis axis = static_cast<Axis>(i & 1);
		const RoadTypes types = i / 16 % 2 == 0 ? ROADTYPES_ROAD : ROADTYPES_ALL;
		MakeRoadCrossing(tile, OWNER, OWNER, OWNER, axis, static_cast<RailType>(i / 4 % 4), types, INVALID_TOWN);
		SetCrossingBarred(tile, (i & 2) != 0);
		SetRoadside(tile, SIDES[i / 16 % 3]);
		SetOnSnowOrDesert(tile, i / 16 == 3);
	}
}

} // namespace

void MakeFieldOfRoads()
{
	MakeFlatLand(0);
	for (unsigned look = 0; look < std::size(STREETS); look++) {
		// Pieces of 0 would be no road. Columns and rows lie two tiles apart, so that no street
		// touches another.
		for (unsigned pieces = 1; pieces <= ROAD_ALL; pieces++) {
			MakeStreet(TileXY(2 + 2 * look, 2 + 2 * pieces), static_cast<RoadBits>(pieces), STREETS[look]);
		}
	}
	MakeCrossings(2, 38);
	for (unsigned i = 0; i < 8; i++) {
		MakeRoadDepot(TileXY(4 + i * 3, 50), static_cast<Owner>(i), 0, static_cast<DiagDirection>(i % 4),
			i < 4 ? ROADTYPE_ROAD : ROADTYPE_TRAM);
	}
	/* A town's streets, which must join. */
	for (unsigned x = 40; x < 60; x++) {
		for (unsigned y = 4; y < 24; y++) {
			// Two streets cross at (45, 10), only ROAD_Y runs through (45, 11), and (46, 11) stays
			// empty.
			const RoadBits pieces = (y % 5 == 0 ? ROAD_X : ROAD_NONE) | (x % 5 == 0 ? ROAD_Y : ROAD_NONE);
			const StreetLook &look = STREETS[x < 50 ? (y < 14 ? 3 : 4) : (y < 14 ? 7 : 8)];
			if (pieces != ROAD_NONE) MakeStreet(TileXY(x, y), pieces, look);
		}
	}
	/* There is no room for trees, lamps and wires below low bridges. */
	for (const unsigned y : {8, 17}) {
		// Rows 8 and 17 and columns 41 and 58 are no multiples of 5, so the ramps stand where the
		// town has no street, while the bridge passes over the streets at x = 45, 50 and 55.
		MakeRoadBridgeRamp(TileXY(41, y), OWNER, 0, DIAGDIR_SW, ROADTYPES_ROAD);
		MakeRoadBridgeRamp(TileXY(58, y), OWNER, 0, DIAGDIR_NE, ROADTYPES_ROAD);
		for (unsigned x = 42; x < 58; x++) SetBridgeMiddle(TileXY(x, y), AXIS_X);
	}
}

void MakeSlopesWithRoads(bool with_trams)
{
	MakeFieldOfSlopes(ROAD_ALL, 1);
	for (unsigned i = 0; i < NUM_SLOPES; i++) {
		for (unsigned pieces = 1; pieces <= ROAD_ALL; pieces++) {
			RoadBits grown = static_cast<RoadBits>(pieces);
			const TileIndex tile = SlopeAt(i, pieces - 1);
			// The check may add pieces to grown where the slope demands them. Such a tile stays
			// empty, because the larger set has a row of its own.
			if (CheckRoadSlope(GetTileSlope(tile), &grown, ROAD_NONE, ROAD_NONE).Failed() || grown != pieces) continue;
			MakeStreet(tile, grown,
				{with_trams ? ROADTYPES_ALL : ROADTYPES_ROAD, ROADSIDE_STREET_LIGHTS, false, ONEWAY_NO_FORWARD});
		}
	}
}
