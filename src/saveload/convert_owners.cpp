/**
 * What belonged to companies that no longer exist.
 *
 * Once they left some of it behind. Nobody owns it from now on, but rails need a company: that of a train on them, or
 * of the rails that they join. What nobody can own is removed when the world is complete.
 */
#include <map>

#include "command/command_func.h"
#include "company/company_base.h"
#include "grid/track_func.h"
#include "map/clear_map.h"
#include "map/tunnelbridge_map.h"
#include "map/water_map.h"
#include "rail/rail_map.h"
#include "road/road_map.h"
#include "saveload/archive.h"
#include "saveload/convert.h"
#include "station/roadstop_cmd.h"
#include "station/station_map.h"
#include "station/waypoint.h"
#include "town/town_map.h"
#include "vehicle/train/train.h"

static bool IsLost(Owner owner) { return owner < MAX_COMPANIES && !Company::IsValidID(owner); }

/* Rails. */

/** Whether rails lead out of a tile through an edge. */
static bool HasRailsTowards(TileIndex tile, DiagDirection edge)
{
	switch (GetTileType(tile)) {
		case MP_RAILWAY:
			if (IsRailDepot(tile)) return GetRailDepotDirection(tile) == edge;
			return (GetTrackBits(tile) & DiagdirReachesTracks(ReverseDiagDir(edge))) != 0;
		case MP_ROAD: return IsLevelCrossing(tile) && GetCrossingRailAxis(tile) == DiagDirToAxis(edge);
		case MP_STATION: return HasStationRail(tile) && GetRailStationAxis(tile) == DiagDirToAxis(edge);
		case MP_TUNNELBRIDGE:
			return GetTunnelBridgeTransportType(tile) == TRANSPORT_RAIL &&
				   GetTunnelBridgeDirection(tile) == ReverseDiagDir(edge);
		default: return false;
	}
}

/** The company of a neighbour whose rails join those of a tile. */
static Owner FindOwnerOfJoinedRails(TileIndex tile)
{
	for (DiagDirection edge = DIAGDIR_NE; edge < DIAGDIR_END; ++edge) {
		const TileIndex neighbour = TileAddByDiagDir(tile, edge);
		const bool is_joined = HasRailsTowards(tile, edge) && HasRailsTowards(neighbour, ReverseDiagDir(edge));
		if (is_joined && Company::IsValidID(GetTileOwner(neighbour))) return GetTileOwner(neighbour);
	}
	return INVALID_OWNER;
}

static void RemoveRails(TileIndex tile)
{
	if (IsLevelCrossingTile(tile)) {
		MakeRoadNormal(tile, GetCrossingRoadBits(tile), GetRoadTypes(tile), GetTownIndex(tile),
			GetRoadOwner(tile, ROADTYPE_ROAD), GetRoadOwner(tile, ROADTYPE_TRAM));
	} else {
		MakeClear(tile, CLEAR_GRASS, 0);
	}
}

/* Water and roads. */

static void GiveToNobody(TileIndex tile)
{
	if (IsLost(GetTileOwner(tile))) SetTileOwner(tile, OWNER_NONE);
	if (IsBuoyTile(tile)) {
		Waypoint *buoy = Waypoint::GetIfValid(GetStationIndex(tile));
		if (buoy == nullptr) SlErrorCorrupt("A tile without its station");
		buoy->owner = OWNER_NONE;
	}
}

static void GiveRoadsToNobody(TileIndex tile)
{
	for (const RoadType type : {ROADTYPE_ROAD, ROADTYPE_TRAM}) {
		if (IsLost(GetRoadOwner(tile, type))) SetRoadOwner(tile, type, OWNER_NONE);
	}
}

void RemoveLostOwners()
{
	std::map<TileIndex, Owner> trains;
	for (const Train *t : Train::Iterate()) {
		if (Company::IsValidID(t->owner)) trains.emplace(t->tile, t->owner);
	}
	for (TileIndex tile = 0; tile < MapSize(); tile++) {
		const bool is_stop = IsDriveThroughStopTile(tile);
		if (is_stop || IsTileType(tile, MP_WATER) || IsBuoyTile(tile)) GiveToNobody(tile);
		if (is_stop || IsTileType(tile, MP_ROAD)) GiveRoadsToNobody(tile);

		const bool has_rails = IsPlainRailTile(tile) || IsLevelCrossingTile(tile);
		if (!has_rails || Company::IsValidID(GetTileOwner(tile))) continue;
		const auto train = trains.find(tile);
		const Owner owner = train != trains.end() ? train->second : FindOwnerOfJoinedRails(tile);
		if (owner != INVALID_OWNER) {
			SetTileOwner(tile, owner);
		} else {
			RemoveRails(tile);
		}
	}
}

void RemoveWhatNobodyCanOwn(TileIndex tile)
{
	const bool is_stop = IsDriveThroughStopTile(tile);
	if ((!is_stop && !IsShipDepotTile(tile)) || !IsTileOwner(tile, OWNER_NONE)) return;
	const ActAs nobody(OWNER_NONE);
	const DoCommandFlag flags = DCF_EXECUTE | DCF_NO_PAYMENT;
	if (is_stop) {
		DoCommand(tile, RoadStopToRemove{GetRoadStopType(tile)}.Pack(), flags, CMD_REMOVE_ROAD_STOP);
	} else {
		DoCommand(tile, 0, 0, flags, CMD_LANDSCAPE_CLEAR);
	}
}
