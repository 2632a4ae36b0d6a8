/*
 * Lets scripts ask about roads, tram tracks, depots and stops, and build or remove them. The
 * current road type lives in the script's storage; whatever is built takes it from there, so a
 * script has to choose one first. Actions check their arguments with Require, pack them into a
 * small order and hand it to DoCommand, and a failed check means that no order is given. The line
 * methods meet in Build and Remove, the two kinds of stop in BuildStop, and both questions about
 * joints fill a RoadJoint, which works out the answer from slope and pieces.
 */
#include "ai/api/ai_road.h"

#include <algorithm>
#include <optional>

#include "ai/ai_storage.h"
#include "ai/api/ai_tile.h"
#include "ai/api/checks.h"
#include "ai/script_convert.h"
#include "cargo/cargotype.h"
#include "catalogue/texts/error.h"
#include "command/command_func.h"
#include "company/economy.h"
#include "grid/slope_func.h"
#include "road/road_cmd.h"
#include "road/road_map.h"
#include "road/road_tile.h"
#include "settings/game_rules.h"
#include "station/roadstop_cmd.h"
#include "station/station_map.h"

namespace {

// The table isn't derived from the class, so a constant or method added to the header needs its
// own entry here. Being constexpr, it is complete before script_class is constructed from it.
constexpr ScriptMember MEMBERS[] = {
	CONSTRUCTOR(AIRoad),
	CONSTANT(AIRoad, ERR_ROAD_BASE),
	CONSTANT(AIRoad, ERR_ROAD_WORKS_IN_PROGRESS),
	CONSTANT(AIRoad, ERR_ROAD_DRIVE_THROUGH_WRONG_DIRECTION),
	CONSTANT(AIRoad, ERR_ROAD_CANNOT_BUILD_ON_TOWN_ROAD),
	CONSTANT(AIRoad, ERR_ROAD_ONE_WAY_ROADS_CANNOT_HAVE_JUNCTIONS),
	CONSTANT(AIRoad, ROADTYPE_ROAD),
	CONSTANT(AIRoad, ROADTYPE_TRAM),
	CONSTANT(AIRoad, ROADTYPE_INVALID),
	CONSTANT(AIRoad, ROADVEHTYPE_BUS),
	CONSTANT(AIRoad, ROADVEHTYPE_TRUCK),
	CONSTANT(AIRoad, BT_ROAD),
	CONSTANT(AIRoad, BT_DEPOT),
	CONSTANT(AIRoad, BT_BUS_STOP),
	CONSTANT(AIRoad, BT_TRUCK_STOP),
	REFUSAL(TXT_ERROR_ROAD_WORKS, AIRoad::ERR_ROAD_WORKS_IN_PROGRESS),
	REFUSAL(TXT_ERROR_STOP_WRONG_DIRECTION, AIRoad::ERR_ROAD_DRIVE_THROUGH_WRONG_DIRECTION),
	REFUSAL(TXT_ERROR_STOP_ON_TOWN_ROAD, AIRoad::ERR_ROAD_CANNOT_BUILD_ON_TOWN_ROAD),
	REFUSAL(TXT_ERROR_ONE_WAY_ROAD_JUNCTION, AIRoad::ERR_ROAD_ONE_WAY_ROADS_CANNOT_HAVE_JUNCTIONS),
	METHOD(AIRoad, GetRoadVehicleTypeForCargo),
	METHOD(AIRoad, IsRoadTile),
	METHOD(AIRoad, IsRoadDepotTile),
	METHOD(AIRoad, IsRoadStationTile),
	METHOD(AIRoad, IsDriveThroughRoadStationTile),
	METHOD(AIRoad, IsRoadTypeAvailable),
	METHOD(AIRoad, GetCurrentRoadType),
	METHOD(AIRoad, SetCurrentRoadType),
	METHOD(AIRoad, HasRoadType),
	METHOD(AIRoad, AreRoadTilesConnected),
	METHOD(AIRoad, CanBuildConnectedRoadParts),
	METHOD(AIRoad, CanBuildConnectedRoadPartsHere),
	METHOD(AIRoad, GetNeighbourRoadCount),
	METHOD(AIRoad, GetRoadDepotFrontTile),
	METHOD(AIRoad, GetRoadStationFrontTile),
	METHOD(AIRoad, GetDriveThroughBackTile),
	METHOD(AIRoad, BuildRoad),
	METHOD(AIRoad, BuildOneWayRoad),
	METHOD(AIRoad, BuildRoadFull),
	METHOD(AIRoad, BuildOneWayRoadFull),
	METHOD(AIRoad, BuildRoadDepot),
	METHOD(AIRoad, BuildRoadStation),
	METHOD(AIRoad, BuildDriveThroughRoadStation),
	METHOD(AIRoad, RemoveRoad),
	METHOD(AIRoad, RemoveRoadFull),
	METHOD(AIRoad, RemoveRoadDepot),
	METHOD(AIRoad, RemoveRoadStation),
	METHOD(AIRoad, GetBuildCost),
};

/** By BuildType. */
constexpr Price PRICES[] = {BPR_ROAD_BUILD, BPR_ROAD_DEPOT_BUILD, BPR_BUS_STOP_BUILD, BPR_TRUCK_STOP_BUILD};

// Read from storage on each call. Until a choice is made the value is no usable type, so it has to
// pass CanUseRoadType or the comparison with ROADTYPE_END before tiles are examined or orders
// given with it.
RoadType CurrentType() { return AIObject::GetStorage().road_type; }
/** On any tile that can have a road. */
bool HasCurrentType(TileIndex tile) { return CurrentType() < ROADTYPE_END && HasTileRoadType(tile, CurrentType()); }

/* ---- Joints ---- */

/** Whether a road of the current type on a tile could lead across one of its edges. */
bool NeighbourHasReachableRoad(TileIndex tile, DiagDirection edge)
{
	if (!HasCurrentType(tile)) return false;
	// Any road tile but a depot counts, whichever pieces it has, because a missing piece could
	// still be added.
	if (IsTileType(tile, MP_ROAD)) return !IsRoadDepot(tile);
	// A drive-through stop can't get pieces to its sides, so it counts only if the edge lies on
	// its own axis. Whatever else carries the road type, but isn't such a stop, gives false.
	return IsDriveThroughStopTile(tile) && DiagDirToAxis(GetRoadStopDir(tile)) == DiagDirToAxis(edge);
}

/** Two new pieces of road on a tile, and the old ones in the order in which the script tells them. */
struct RoadJoint {
	// The order matters: LeadsUphill looks at the first entry alone.
	std::vector<DiagDirection> existing;
	DiagDirection start;
	DiagDirection end;

	bool IsStraight() const { return this->start == ReverseDiagDir(this->end); }

	/** Up or down a whole slope. What such a method answers is told in the header. */
	int32_t LeadsUphill() const
	{
		// A whole slope allows no bend. With no road there yet, the first piece brings the other
		// along, hence 2. Otherwise the first old piece has to lie on the same line: for a way
		// from NE to SW, an old SW piece gives 1 and an old NW piece gives 0.
		if (!this->IsStraight()) return 0;
		if (this->existing.empty()) return 2;
		return this->existing.front() == this->start || this->existing.front() == this->end;
	}

	/** On land that gets a foundation, which fits either the low pieces or the others. */
	int32_t FitsOnFoundation(Slope slope) const
	{
		if (slope == SLOPE_FLAT) return 1;
		const RoadBits low = GetLowRoadBits(slope);
		const RoadBits first = DiagDirToRoadBits(this->start);
		const RoadBits wanted = first | DiagDirToRoadBits(this->end);
		RoadBits old = ROAD_NONE;
		for (DiagDirection edge : this->existing) old |= DiagDirToRoadBits(edge);

		// When neither new piece is a low one, the foundation for the other pieces will do,
		// provided that no low piece is there already.
		if ((wanted & low) == 0) return (old & low) == 0;
		// A low piece is wanted, which works only for a straight road with no old piece off its
		// line.
		if (!this->IsStraight() || (old & ~wanted) != 0) return 0;
		// Suppose that NE is the only low piece, and the way leads from NE to SW. On an empty
		// tile, or with only the NE piece there, the answer is 2. Starting from SW instead, or
		// with the SW piece there already, it is 1.
		return (first & low) != 0 && (old & ~low) == 0 ? 2 : 1;
	}

	int32_t CanBeBuilt(int32_t slope) const
	{
		// IsInsideMM leaves out its upper bound, so SLOPE_ELEVATED itself is no valid slope. The
		// steep slopes lie outside that range and are listed one by one. The number comes from a
		// script, so it is checked before its cast value is used.
		const bool exists = IsInsideMM(slope, SLOPE_FLAT, SLOPE_ELEVATED) || slope == SLOPE_STEEP_W ||
							slope == SLOPE_STEEP_S || slope == SLOPE_STEEP_E || slope == SLOPE_STEEP_N;
		const auto s = static_cast<Slope>(slope);
		if (CanBuildOnSlopes()) {
			if (!exists) return -1;
			return IsSteepSlope(s) ? this->LeadsUphill() : this->FitsOnFoundation(s);
		}
		// Without building on slopes, only flat land and plain inclines remain. A number that is
		// no slope gives 0 here, but -1 in the branch above.
		if (!exists || (s != SLOPE_FLAT && !IsInclinedSlope(s))) return 0;
		if (s == SLOPE_FLAT) return 1;
		// A road across the incline would need a foundation, so only one along its axis goes on to
		// LeadsUphill.
		return DiagDirToAxis(this->start) == DiagDirToAxis(GetInclinedSlopeDirection(s)) ? this->LeadsUphill() : 0;
	}
};

/** The edge towards a neighbour by how much its number differs; INVALID_DIAGDIR when it is none. */
DiagDirection GetEdgeByDifference(int32_t difference)
{
	// The differences depend on the width of the map. If it is 256 tiles wide, they are 1 and -1
	// along x, 256 and -256 along y; a diagonal neighbour at 257 matches none.
	for (DiagDirection edge = DIAGDIR_NE; edge < DIAGDIR_END; ++edge) {
		if (difference == TileOffsByDiagDir(edge)) return edge;
	}
	return INVALID_DIAGDIR;
}

/* ---- Actions ---- */

/** What a line of road does with its first and last tile. */
enum class RoadEnds : uint8_t {
	HALVES, ///< from middle to middle
	WHOLE,  ///< from edge to edge
};

// Expects two tiles in line, which the callers check: with different y the axis is taken to be Y
// without another look at x.
RoadLine GetLine(TileIndex start, TileIndex end, RoadEnds ends)
{
	// From tile 10 to tile 14 with HALVES this is true: the road starts in the far half of 10 and
	// ends in the near half of 14, so nothing beyond the two middles is touched. WHOLE turns both
	// around, and so does going from 14 to 10.
	const bool starts_in_far_half = (start < end) == (ends == RoadEnds::HALVES);
	return {.end = end,
		.axis = TileY(start) == TileY(end) ? AXIS_X : AXIS_Y,
		.type = CurrentType(),
		.starts_in_far_half = starts_in_far_half,
		.ends_in_far_half = !starts_in_far_half};
}

bool GiveCommand(Command<RoadLine> cmd, TileIndex start, const RoadLine &line)
{
	// The line is straight, so its distance plus one is the number of tiles with both ends: 5 from
	// tile 10 to tile 14. The charge falls due before the command and doesn't depend on its
	// result.
	ChargeForTiles(DistanceManhattan(start, line.end) + 1, TRYING_A_TILE);
	return AIObject::DoCommand(start, line, cmd);
}

bool Build(TileIndex start, TileIndex end, RoadEnds ends, bool one_way)
{
	// FindDirection gives no direction for a single tile, so a line to be built needs two
	// different ones. One-way traffic exists for roads only, not for tram tracks.
	const bool possible = FindDirection(start, end) != INVALID_DIAGDIR && CanUseRoadType(CurrentType());
	if (!Require(possible && (!one_way || CurrentType() == ROADTYPE_ROAD))) return false;
	RoadLine line = GetLine(start, end, ends);
	line.one_way = one_way;
	// Makes it all or nothing. Remove leaves this unset and takes away what it finds.
	line.whole = true;
	return GiveCommand(CMD_BUILD_LONG_ROAD, start, line);
}

bool Remove(TileIndex start, TileIndex end, RoadEnds ends)
{
	// Unlike building, removal accepts a single tile. FindDirection can't vouch for that one,
	// hence its own IsValidTile.
	const bool is_line = FindDirection(start, end) != INVALID_DIAGDIR || (start == end && IsValidTile(start));
	return Require(is_line && CanUseRoadType(CurrentType())) &&
		   GiveCommand(CMD_REMOVE_LONG_ROAD, start, GetLine(start, end, ends));
}

bool BuildStop(TileIndex tile, TileIndex front, int32_t road_veh_type, bool drive_through, StationID station)
{
	const DiagDirection exit = FindDirection(tile, front);
	const bool is_bus = road_veh_type == AIRoad::ROADVEHTYPE_BUS;
	if (!Require(exit != INVALID_DIAGDIR && CanJoinStation(station) && CanUseRoadType(CurrentType()) &&
				 (is_bus || road_veh_type == AIRoad::ROADVEHTYPE_TRUCK))) {
		return false;
	}
	// A drive-through stop has only an axis, which travels in the field for the direction. Front
	// tiles on opposite sides therefore order the same stop.
	const RoadStopToBuild stop = {.type = is_bus ? ROADSTOP_BUS : ROADSTOP_TRUCK,
		.drive_through = drive_through,
		.direction = drive_through ? static_cast<DiagDirection>(DiagDirToAxis(exit)) : exit,
		.road_types = RoadTypeToRoadTypes(CurrentType()),
		.join = GetStationToJoin(station)};
	return AIObject::DoCommand(tile, stop, CMD_BUILD_ROAD_STOP);
}

} // namespace

// Methods below use :: where the class has a member of the same name as the game's function or
// type.
const ApiClass AIRoad::script_class("AIRoad", MEMBERS);

/* ---- Road types ---- */

AIRoad::RoadVehicleType AIRoad::GetRoadVehicleTypeForCargo(CargoID cargo_type)
{
	const CargoSpec *cargo = KnownCargo(cargo_type);
	// The classes are bits, so a cargo with others besides CC_PASSENGERS still goes by bus. An
	// unknown cargo gets the truck.
	return cargo != nullptr && (cargo->classes & CC_PASSENGERS) != 0 ? ROADVEHTYPE_BUS : ROADVEHTYPE_TRUCK;
}

bool AIRoad::IsRoadTypeAvailable(int32_t road_type) { return CanUseRoadType(road_type); }
int32_t AIRoad::GetCurrentRoadType() { return CurrentType(); }

void AIRoad::SetCurrentRoadType(int32_t road_type)
{
	// The check comes before the cast, so a number that is no available type leaves the earlier
	// choice in place.
	if (CanUseRoadType(road_type)) GetStorage().road_type = static_cast<::RoadType>(road_type);
}

Money AIRoad::GetBuildCost(int32_t roadtype, int32_t build_type)
{
	// The road type only has to be available; the price itself depends on build_type alone.
	return CanUseRoadType(roadtype) ? FindPrice(PRICES, build_type) : Money(-1);
}

/* ---- Tiles ---- */

bool AIRoad::IsRoadTile(TileIndex tile)
{
	if (!IsValidTile(tile)) return false;
	return IsTileType(tile, MP_ROAD) ? !IsRoadDepot(tile) : IsDriveThroughRoadStationTile(tile);
}

bool AIRoad::IsRoadDepotTile(TileIndex tile)
{
	// Without the :: this method would call itself forever.
	return IsValidTile(tile) && ::IsRoadDepotTile(tile) && HasCurrentType(tile);
}

bool AIRoad::IsRoadStationTile(TileIndex tile)
{
	return IsValidTile(tile) && IsRoadStopTile(tile) && HasCurrentType(tile);
}

bool AIRoad::IsDriveThroughRoadStationTile(TileIndex tile)
{
	return IsRoadStationTile(tile) && IsDriveThroughStopTile(tile);
}

bool AIRoad::HasRoadType(TileIndex tile, int32_t road_type)
{
	return IsValidTile(tile) && CanUseRoadType(road_type) &&
		   GetAnyRoadBits(tile, static_cast<::RoadType>(road_type)) != ROAD_NONE;
}

TileIndex AIRoad::GetRoadDepotFrontTile(TileIndex depot)
{
	return IsRoadDepotTile(depot) ? TileAddByDiagDir(depot, GetRoadDepotDirection(depot)) : INVALID_TILE;
}

TileIndex AIRoad::GetRoadStationFrontTile(TileIndex station)
{
	return IsRoadStationTile(station) ? TileAddByDiagDir(station, GetRoadStopDir(station)) : INVALID_TILE;
}

TileIndex AIRoad::GetDriveThroughBackTile(TileIndex station)
{
	if (!IsDriveThroughRoadStationTile(station)) return INVALID_TILE;
	// Since BuildStop passes on just the axis, which side is the front and which the back doesn't
	// depend on the tile that the script named when building.
	return TileAddByDiagDir(station, ReverseDiagDir(GetRoadStopDir(station)));
}

/* ---- Joints ---- */

bool AIRoad::AreRoadTilesConnected(TileIndex tile_from, TileIndex tile_to)
{
	const DiagDirection way = FindEdge(tile_from, tile_to);
	if (way == INVALID_DIAGDIR || !CanUseRoadType(CurrentType())) return false;
	// Only normal road tiles are asked for a one-way state. It is the state of the tile entered
	// that counts; that of tile_from isn't looked at.
	const OneWayState closed = IsNormalRoadTile(tile_to) ? GetOneWayState(tile_to) : ONEWAY_NONE;
	const bool forward = way == DIAGDIR_NE || way == DIAGDIR_SE;
	// The pieces have to meet at the shared edge. Going SW takes the SW piece here and the NE
	// piece there, and since SW isn't forward, ONEWAY_NO_BACKWARD must not be set.
	return (GetAnyRoadBits(tile_from, CurrentType()) & DiagDirToRoadBits(way)) != 0 &&
		   (GetAnyRoadBits(tile_to, CurrentType()) & DiagDirToRoadBits(ReverseDiagDir(way))) != 0 &&
		   (closed & (forward ? ONEWAY_NO_FORWARD : ONEWAY_NO_BACKWARD)) == 0;
}

int32_t AIRoad::CanBuildConnectedRoadParts(
	int32_t slope, const std::vector<int32_t> &existing, int32_t start, int32_t end)
{
	RoadJoint joint = {{}, GetEdgeByDifference(start), GetEdgeByDifference(end)};
	for (int32_t neighbour : existing) joint.existing.push_back(GetEdgeByDifference(neighbour));
	// One invalid neighbour among the existing ones spoils the whole question, as RoadJoint can
	// only reckon with real edges.
	const bool valid = start != end && joint.start != INVALID_DIAGDIR && joint.end != INVALID_DIAGDIR &&
					   std::ranges::find(joint.existing, INVALID_DIAGDIR) == joint.existing.end();
	return valid ? joint.CanBeBuilt(slope) : -1;
}

int32_t AIRoad::CanBuildConnectedRoadPartsHere(TileIndex tile, TileIndex start, TileIndex end)
{
	RoadJoint joint = {{}, FindEdge(tile, start), FindEdge(tile, end)};
	if (joint.start == INVALID_DIAGDIR || joint.end == INVALID_DIAGDIR || start == end) return -1;
	// Roads and tram tracks are taken together, because they share the tile's slope and
	// foundation.
	const RoadBits pieces = GetAnyRoadBits(tile, ::ROADTYPE_ROAD) | GetAnyRoadBits(tile, ::ROADTYPE_TRAM);
	// This order decides which piece LeadsUphill sees: with NW and NE on the tile it is NW.
	for (const DiagDirection edge : {DIAGDIR_NW, DIAGDIR_SW, DIAGDIR_SE, DIAGDIR_NE}) {
		if ((pieces & DiagDirToRoadBits(edge)) != 0) joint.existing.push_back(edge);
	}
	return joint.CanBeBuilt(GetTileSlope(tile));
}

int32_t AIRoad::GetNeighbourRoadCount(TileIndex tile)
{
	if (!IsValidTile(tile) || !CanUseRoadType(CurrentType())) return 0;
	int32_t count = 0;
	for (DiagDirection edge = DIAGDIR_NE; edge < DIAGDIR_END; ++edge) {
		// At the border of the map there is no neighbour, and INVALID_TILE must not be looked up.
		const TileIndex neighbour = TileAddWrap(tile, _tileoffs_by_diagdir[edge]);
		count += neighbour != INVALID_TILE && NeighbourHasReachableRoad(neighbour, edge);
	}
	return count;
}

/* ---- Actions ---- */

bool AIRoad::BuildRoad(TileIndex start, TileIndex end) { return Build(start, end, RoadEnds::HALVES, false); }
bool AIRoad::BuildOneWayRoad(TileIndex start, TileIndex end) { return Build(start, end, RoadEnds::HALVES, true); }
bool AIRoad::BuildRoadFull(TileIndex start, TileIndex end) { return Build(start, end, RoadEnds::WHOLE, false); }
bool AIRoad::BuildOneWayRoadFull(TileIndex start, TileIndex end) { return Build(start, end, RoadEnds::WHOLE, true); }
bool AIRoad::RemoveRoad(TileIndex start, TileIndex end) { return Remove(start, end, RoadEnds::HALVES); }
bool AIRoad::RemoveRoadFull(TileIndex start, TileIndex end) { return Remove(start, end, RoadEnds::WHOLE); }

bool AIRoad::BuildRoadDepot(TileIndex tile, TileIndex front)
{
	const DiagDirection exit = FindDirection(tile, front);
	return Require(exit != INVALID_DIAGDIR && CanUseRoadType(CurrentType())) &&
		   DoCommand(tile, RoadDepotToBuild{exit, CurrentType()}, CMD_BUILD_ROAD_DEPOT);
}

bool AIRoad::BuildRoadStation(TileIndex tile, TileIndex front, int32_t road_veh_type, StationID station_id)
{
	return BuildStop(tile, front, road_veh_type, false, station_id);
}

bool AIRoad::BuildDriveThroughRoadStation(TileIndex tile, TileIndex front, int32_t road_veh_type, StationID station_id)
{
	return BuildStop(tile, front, road_veh_type, true, station_id);
}

bool AIRoad::RemoveRoadDepot(TileIndex tile)
{
	// Clearing isn't limited to depots, so this check keeps other tiles from being cleared. The
	// current road type plays no part.
	return Require(IsValidTile(tile) && ::IsRoadDepotTile(tile)) && DoCommand(tile, {}, CMD_LANDSCAPE_CLEAR);
}

bool AIRoad::RemoveRoadStation(TileIndex tile)
{
	// Whether it is a bus or truck stop is read from the tile, which is possible only after the
	// check.
	return Require(IsValidTile(tile) && IsRoadStopTile(tile)) &&
		   DoCommand(tile, RoadStopToRemove{GetRoadStopType(tile)}, CMD_REMOVE_ROAD_STOP);
}
