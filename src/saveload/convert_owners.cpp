/**
 * What belonged to companies that no longer exist.
 *
 * Once they left some of it behind. Nobody owns it from now on, but rails need a company: that of a train on them, or
 * of the rails that they join. What is of no use without one is removed when the world is complete.
 */
#include <map>

#include "base/bitmath_func.h"
#include "command/acting.h"
#include "company/company_base.h"
#include "grid/landscape.h"
#include "grid/track_func.h"
#include "map/clear_map.h"
#include "map/tunnelbridge_map.h"
#include "map/water_map.h"
#include "rail/rail_map.h"
#include "road/road_map.h"
#include "saveload/check.h"
#include "saveload/convert.h"
#include "station/station_map.h"
#include "station/waypoint.h"
#include "town/town.h"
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

static bool IsTunnelBridge(TileIndex tile, TransportType transport)
{
	return IsTileType(tile, MP_TUNNELBRIDGE) && GetTunnelBridgeTransportType(tile) == transport;
}

/** Gives rails to whom they serve; both ends of a tunnel or bridge go to the same company. */
static void FindOwnerOfRails(TileIndex tile, const std::map<TileIndex, Owner> &trains)
{
	const TileIndex other = IsTileType(tile, MP_TUNNELBRIDGE) ? FindOtherHead(tile) : INVALID_TILE;
	Owner owner = INVALID_OWNER;
	for (const TileIndex end : {tile, other}) {
		if (end == INVALID_TILE || owner != INVALID_OWNER) continue;
		const auto train = trains.find(end);
		owner = train != trains.end() ? train->second : FindOwnerOfJoinedRails(end);
	}
	if (owner == INVALID_OWNER && (IsPlainRailTile(tile) || IsLevelCrossingTile(tile))) return RemoveRails(tile);
	if (owner == INVALID_OWNER) owner = OWNER_NONE;
	SetTileOwner(tile, owner);
	if (other != INVALID_TILE) SetTileOwner(other, owner);
}

/* All tiles. */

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
		const TileType type = GetTileType(tile);
		if (type == MP_HOUSE || type == MP_INDUSTRY || type == MP_VOID) continue; // nobody's
		if (type == MP_ROAD || IsRoadStopTile(tile) || IsTunnelBridge(tile, TRANSPORT_ROAD)) GiveRoadsToNobody(tile);
		if (type == MP_RAILWAY || IsLevelCrossingTile(tile) || IsTunnelBridge(tile, TRANSPORT_RAIL)) {
			if (!Company::IsValidID(GetTileOwner(tile))) FindOwnerOfRails(tile, trains);
		} else if (!IsLost(GetTileOwner(tile))) {
			continue;
		} else if (type == MP_UNMOVABLE) {
			MakeClear(tile, CLEAR_GRASS, 0);
		} else {
			const BaseStation *st = type == MP_STATION ? BaseStation::GetIfValid(GetStationIndex(tile)) : nullptr;
			SetTileOwner(tile, st != nullptr && Company::IsValidID(st->owner) ? st->owner : OWNER_NONE);
		}
	}
	for (Waypoint *wp : Waypoint::Iterate()) {
		if (IsLost(wp->owner)) wp->owner = OWNER_NONE;
	}
	for (Town *t : Town::Iterate()) {
		for (CompanyID company = COMPANY_FIRST; company < MAX_COMPANIES; ++company) {
			if (IsLost(company)) ClrBit(t->statue_companies, company); // a later company would profit from it
		}
	}
}

/** Whether there is something that can't be used without a company. */
static bool NeedsCompany(TileIndex tile)
{
	switch (GetTileType(tile)) {
		case MP_RAILWAY: return true;
		case MP_ROAD: return IsRoadDepot(tile);
		case MP_STATION: return !IsBuoyTile(tile) && !IsOilRigTile(tile);
		case MP_WATER: return IsShipDepotTile(tile);
		default: return IsTunnelBridge(tile, TRANSPORT_RAIL);
	}
}

void RemoveWhatNobodyCanOwn(TileIndex tile)
{
	if (!NeedsCompany(tile) || !IsTileOwner(tile, OWNER_NONE)) return;
	const ActAs nobody(OWNER_NONE);
	ChangeTileOwner(tile, OWNER_NONE, INVALID_OWNER);
}
