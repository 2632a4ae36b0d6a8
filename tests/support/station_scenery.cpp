/** Stations of every look, side by side, in the colours of two companies. */
#include "company/company_base.h"
#include "grid/slope_func.h"
#include "map/land.h"
#include "map/water_map.h"
#include "station/airport.h"
#include "station/station_build.h"
#include "station/station_map.h"
#include "support/scenery.h"

namespace {

constexpr Owner OWNERS[] = {COMPANY_FIRST, static_cast<Owner>(COMPANY_FIRST + 1)};
constexpr StationID NO_STATION = 0; // pictures ask for none

void PaintCompanies()
{
	_company_colours[OWNERS[0]] = COLOUR_RED;
	_company_colours[OWNERS[1]] = COLOUR_LIGHT_BLUE;
}

// Takes the looks platform by platform: with a length of 6, number 8 has along = 8 % 6 = 2 and
// across = 8 / 6 = 1, the third tile of the second platform.
void BuildPlatforms(TileIndex north, Owner owner, Axis axis, unsigned platforms, unsigned length, RailType rt)
{
	const std::vector<uint8_t> looks = GetStationLayout(platforms, length, nullptr);
	for (unsigned i = 0; i < looks.size(); i++) {
		const int along = i % length;
		const int across = i / length;
		// Platforms run along the axis, so for AXIS_Y the two distances change places.
		const TileIndex tile = north + (axis == AXIS_X ? TileDiffXY(along, across) : TileDiffXY(across, along));
		MakeRailStation(tile, owner, NO_STATION, axis, looks[i], rt);
		// Reserves the second platform alone, so that both states can be seen side by side; a
		// station with one platform has no reservation.
		SetRailStationReservation(tile, across == 1);
	}
}

/** A waypoint over two tracks. */
void BuildWaypoint(TileIndex north, Owner owner, Axis axis, RailType rt)
{
	const TileIndexDiff along = TileOffsByDiagDir(AxisToDiagDir(axis));
	// Each track is three tiles long, with the waypoint between two plain rails; the second track
	// lies one tile across from the first.
	for (const TileIndex middle : {north + along, north + along + TileOffsByDiagDir(AxisToDiagDir(OtherAxis(axis)))}) {
		for (const TileIndex tile : {middle - along, middle + along}) {
			MakeRailNormal(tile, owner, AxisToTrackBits(axis), rt);
			SetRailGroundType(tile, RAIL_GROUND_GRASS);
		}
		MakeRailWaypoint(middle, owner, NO_STATION, axis, 0, rt);
	}
}

// Looks below GFX_DRIVE_THROUGH_STOP are directions of a stop with one entrance; the two from
// there on are the axes of a drive-through stop, so GFX_DRIVE_THROUGH_STOP + 1 gives axis 1.
void BuildRoadStop(TileIndex tile, Owner owner, RoadStopType type, RoadTypes types, unsigned look)
{
	if (look < GFX_DRIVE_THROUGH_STOP) {
		MakeRoadStop(tile, owner, NO_STATION, type, types, static_cast<DiagDirection>(look));
	} else {
		const Axis axis = static_cast<Axis>(look - GFX_DRIVE_THROUGH_STOP);
		MakeDriveThroughRoadStop(tile, owner, owner, owner, NO_STATION, type, types, axis);
	}
}

void BuildAirport(TileIndex north, Owner owner, uint8_t type)
{
	for (const AirportTileTable &part : AirportSpec::Get(type)->table) {
		MakeStation(north + ToTileIndexDiff(part.offset), owner, NO_STATION, STATION_AIRPORT, part.gfx);
	}
}

/** An island with a dock on each shore, and what swims around it. */
void BuildHarbour(TileIndex north, WaterClass water)
{
	constexpr int SIDE = 11;
	constexpr int SHORE = 3; // tiles of water before it
	const auto at = [north](int x, int y) { return north + TileDiffXY(x, y); };
	// Raises the corners 4 to 7 both ways. A tile lies between neighbouring corners, so tiles 4 to
	// 6 become the flat top, and tiles 3 and 7 the slopes around it.
	for (int y = SHORE + 1; y < SIDE - SHORE; y++) {
		for (int x = SHORE + 1; x < SIDE - SHORE; x++) SetTileHeight(at(x, y), 1);
	}
	for (int y = 0; y < SIDE; y++) {
		for (int x = 0; x < SIDE; x++) {
			// The height keeps the island's flat top dry. Its slopes become shore only by the sea;
			// beside a canal they stay as they are.
			if (GetTileSlope(at(x, y)) == SLOPE_FLAT && GetTileZ(at(x, y)) == 0) {
				if (water == WATER_CLASS_SEA) MakeSea(at(x, y));
				if (water == WATER_CLASS_CANAL) MakeCanal(at(x, y), OWNERS[0], 0);
			} else if (GetTileZ(at(x, y)) == 0 && water == WATER_CLASS_SEA) {
				MakeShore(at(x, y));
			}
		}
	}
	constexpr int MIDDLE = SIDE / 2;
	// The docks stand in the middle of the four slopes, at (3, 5), (5, 7), (7, 5) and (5, 3), and
	// face away from the island. They come after the loop, which would otherwise turn their tiles
	// into shore.
	MakeDock(at(SHORE, MIDDLE), OWNERS[0], NO_STATION, DIAGDIR_NE, water);
	MakeDock(at(MIDDLE, SIDE - SHORE - 1), OWNERS[0], NO_STATION, DIAGDIR_SE, water);
	MakeDock(at(SIDE - SHORE - 1, MIDDLE), OWNERS[1], NO_STATION, DIAGDIR_SW, water);
	MakeDock(at(MIDDLE, SHORE), OWNERS[1], NO_STATION, DIAGDIR_NW, water);
	MakeBuoy(at(1, 1), OWNER_NONE, NO_STATION, water);
	MakeOilRig(at(SIDE - 2, SIDE - 2), NO_STATION, water);
}

} // namespace

void MakeFieldOfStations()
{
	MakeFlatLand(0);
	PaintCompanies();
	unsigned x = 2;
	for (uint8_t type = 0; type < NUM_AIRPORTS; type++) {
		BuildAirport(TileXY(x, 2), OWNERS[type % 2], type);
		// Leaves one empty column between airports: a width of 4 moves x from 2 to 7.
		x += AirportSpec::Get(type)->size_x + 1;
	}
	for (RailType rt = RAILTYPE_RAIL; rt <= RAILTYPE_MAGLEV; ++rt) {
		// Each rail type has a strip 15 tiles wide; its parts reach from left to left + 11, which
		// leaves a gap before the next.
		const unsigned left = 2 + rt * 15;
		BuildPlatforms(TileXY(left, 16), OWNERS[0], AXIS_X, 4, 6, rt);
		BuildPlatforms(TileXY(left + 7, 16), OWNERS[1], AXIS_Y, 3, 5, rt);
		BuildWaypoint(TileXY(left, 22), OWNERS[1], AXIS_X, rt);
		BuildWaypoint(TileXY(left + 5, 22), OWNERS[0], AXIS_Y, rt);
		BuildPlatforms(TileXY(left + 11, 16), OWNERS[0], AXIS_Y, 1, 7, rt);
	}
	for (unsigned types = ROADTYPES_ROAD; types <= ROADTYPES_ALL; types++) {
		for (unsigned look = 0; look < GFX_DRIVE_THROUGH_STOP + 2; look++) {
			for (const RoadStopType type : {ROADSTOP_BUS, ROADSTOP_TRUCK}) {
				// Each type of stop has seven places, three tiles apart: look 0 is at x = 2 for
				// type 0 and at 2 + 7 * 3 = 23 for type 1.
				const TileIndex tile = TileXY(2 + (look + 7 * type) * 3, 28 + types * 3);
				BuildRoadStop(tile, OWNERS[look % 2], type, static_cast<RoadTypes>(types), look);
			}
		}
	}
	BuildHarbour(TileXY(4, 44), WATER_CLASS_SEA);
	BuildHarbour(TileXY(24, 44), WATER_CLASS_CANAL);
}

void MakeSlopesWithStations()
{
	constexpr unsigned RAIL_LOOKS = 8;
	constexpr unsigned ROAD_LOOKS = 6;
	constexpr uint8_t AIRPORT_LOOKS[] = {0, 31};
	// One row for each call of next() below: 8 + 2 + 6 + 2 = 18. A new look needs its row here
	// too.
	constexpr unsigned ROWS = RAIL_LOOKS + 2 + ROAD_LOOKS + std::size(AIRPORT_LOOKS);
	MakeFieldOfSlopes(ROWS, 1);
	PaintCompanies();
	for (unsigned slope = 0; slope < NUM_SLOPES; slope++) {
		const Owner owner = OWNERS[slope % 2];
		unsigned row = 0;
		const auto next = [&] { return SlopeAt(slope, row++); };
		// Steep slopes stay empty. The test asks for row 0 directly, as next() would use up a row.
		if (IsSteepSlope(GetTileSlope(SlopeAt(slope, 0)))) continue;
		for (unsigned look = 0; look < RAIL_LOOKS; look++) {
			MakeRailStation(next(), owner, NO_STATION, static_cast<Axis>(look % 2), look, RAILTYPE_ELECTRIC);
		}
		for (const Axis axis : {AXIS_X, AXIS_Y}) MakeRailWaypoint(next(), owner, NO_STATION, axis, 0, RAILTYPE_RAIL);
		for (unsigned look = 0; look < ROAD_LOOKS; look++) {
			// The type changes every two slopes and the owner every slope, so four slopes in a row
			// pair both owners with both types.
			BuildRoadStop(next(), owner, slope % 4 < 2 ? ROADSTOP_BUS : ROADSTOP_TRUCK, ROADTYPES_ROAD, look);
		}
		for (uint8_t look : AIRPORT_LOOKS) MakeStation(next(), owner, NO_STATION, STATION_AIRPORT, look);
	}
}
