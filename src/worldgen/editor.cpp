/** What the scenario editor does to a world besides giving commands. */
#include "worldgen/editor.h"

#include "catalogue/texts/error.h"
#include "command/acting.h"
#include "command/command_func.h"
#include "command/command_procs.h"
#include "company/company_base.h"
#include "company/company_func.h"
#include "industry/industry.h"
#include "industry/industry_build.h"
#include "industry/industry_func.h"
#include "map/bridge_map.h"
#include "map/clear_map.h"
#include "map/land.h"
#include "map/tree_map.h"
#include "road/road_map.h"
#include "settings/game_mode.h"
#include "station/airport.h"
#include "station/depot.h"
#include "station/station.h"
#include "station/station_map.h"
#include "station/waypoint.h"
#include "town/town.h"
#include "town/town_func.h"
#include "viewport/viewport_func.h"

namespace {

/** Things go and come as in a world that is being made. */
class MakingWorld {
public:
	// The destructor sets the flag to false instead of restoring its former value, so two of these
	// must not be nested: the end of the inner one would switch the flag off for the outer one
	// too.
	MakingWorld() { _generating_world = true; }
	~MakingWorld() { _generating_world = false; }
	MakingWorld(const MakingWorld &) = delete;
	MakingWorld &operator=(const MakingWorld &) = delete;
};

} // namespace

/* Companies. */

static void RemoveBuoysAndForgottenStations()
{
	for (BaseStation *st : BaseStation::Iterate()) {
		// Clearing a buoy can take its station away, so st must not be read afterwards. The index
		// outlives it, and looking it up again gives null if the station is gone.
		const StationID index = st->index;
		if (IsBuoyTile(st->sign_tile)) {
			DoCommand(st->sign_tile, {}, DCF_EXECUTE | DCF_NO_PAYMENT, CMD_LANDSCAPE_CLEAR);
		}
		st = BaseStation::GetIfValid(index);
		if (st != nullptr && !st->IsInUse()) st->Destroy();
	}
}

void RemoveAllCompanies()
{
	{
		// The inner block ends the flag before buoys and stations are looked at. They come last
		// because a station may fall out of use only once the companies' property is gone.
		const MakingWorld making;
		for (Company *c : Company::Iterate()) {
			ChangeOwnershipOfCompanyItems(c->index, INVALID_OWNER);
			c->Destroy();
		}
	}
	RemoveBuoysAndForgottenStations();
}

/* Land. */

void MakeDesert(const TileArea &area, bool is_desert)
{
	const MakingWorld making;
	for (const TileIndex tile : area) {
		// The zone changes even where the clearing below fails, as nobody looks at its result.
		SetTropicZone(tile, is_desert ? TROPICZONE_DESERT : TROPICZONE_NORMAL);
		DoCommandP(tile, {}, CMD_LANDSCAPE_CLEAR);
		MarkTileDirtyByTile(tile);
	}
}

static bool CanBecomeRocky(TileIndex tile)
{
	// Trees on a shore are left alone, because MakeClear would lose the coast beneath them.
	return IsTileType(tile, MP_CLEAR) || (IsTileType(tile, MP_TREES) && GetTreeGround(tile) != TREE_GROUND_SHORE);
}

bool MakeRocks(const TileArea &area)
{
	bool success = false;
	for (const TileIndex tile : area) {
		if (!CanBecomeRocky(tile)) continue;
		MakeClear(tile, CLEAR_ROCKS, MAX_DENSITY);
		MarkTileDirtyByTile(tile);
		success = true;
	}
	return success;
}

CommandCost PlaceUnmovable(TileIndex tile, UnmovableType type)
{
	// The kind of tile is judged before its slope: a house on a hillside is reported as an
	// unsuitable site, not as missing flat land.
	const bool free = IsTileType(tile, MP_TREES) || (IsTileType(tile, MP_CLEAR) && !IsBridgeAbove(tile));
	if (!free) return CommandCost(TXT_ERROR_SITE_UNSUITABLE);
	if (GetTileSlope(tile) != SLOPE_FLAT) return CommandCost(TXT_ERROR_FLAT_LAND_REQUIRED);
	MakeUnmovable(tile, type, OWNER_NONE);
	MarkTileDirtyByTile(tile);
	return CommandCost();
}

/* Industries. */

CommandCost PlaceIndustry(TileIndex tile, const IndustryToBuild &wish)
{
	if (Town::GetNumItems() == 0) return CommandCost(TXT_ERROR_NO_TOWN_YET);
	const ActAs nobody(OWNER_NONE);
	const MakingWorld making;
	// This is switched off by hand, so nothing between here and the reset may return early, or
	// later commands would ignore the restrictions too.
	_ignore_restrictions = true;
	const CommandCost result = DoCommandP(tile, wish, CMD_BUILD_INDUSTRY);
	_ignore_restrictions = false;
	return result;
}

CommandCost PlaceManyIndustries()
{
	if (Town::GetNumItems() == 0) return CommandCost(TXT_ERROR_NO_TOWN_YET);
	const MakingWorld making;
	GenerateIndustries();
	return CommandCost();
}

void SetProductionRate(Industry *i, size_t slot, uint8_t rate)
{
	i->production_rate[slot] = rate;
	// Last month's figures are rewritten for all slots with a cargo, not just the changed one. The
	// slot must be below INDUSTRY_NUM_OUTPUTS.
	for (size_t s = 0; s < INDUSTRY_NUM_OUTPUTS; s++) {
		if (i->produced_cargo[s] != INVALID_CARGO) {
			i->last_month_production[s] = i->production_rate[s] * UNITS_PER_RATE;
		}
	}
}

/* Taking a town away. */

static bool CanBeCleared(TileIndex tile) { return DoCommand(tile, {}, DCF_NONE, CMD_LANDSCAPE_CLEAR).Succeeded(); }

/** Oil rigs go with their industry, if that goes with the town. */
static bool MayStationGo(const Station *st, const Town *t)
{
	if (st->airport_tile == INVALID_TILE || st->airport_type != AIRPORT_OILRIG) return false;
	// The tile one step further along y must belong to an industry of this very town, and a trial
	// clearing, which changes nothing, must succeed there.
	const TileIndex other_half = st->airport_tile + TileDiffXY(0, 1);
	return IsTileType(other_half, MP_INDUSTRY) && Industry::GetByTile(other_half)->town == t &&
		   CanBeCleared(other_half);
}

static bool IsRoadOfTown(TileIndex tile, const Town *t)
{
	switch (GetTileType(tile)) {
		case MP_ROAD: return !IsRoadDepot(tile) && HasTownOwnedRoad(tile) && GetTownIndex(tile) == t->index;
		// The town is found by distance here: with another town nearer, the bridge or tunnel
		// doesn't count as this one's.
		case MP_TUNNELBRIDGE: return IsTileOwner(tile, OWNER_TOWN) && ClosestTownFromTile(tile, NO_DISTANCE_LIMIT) == t;
		default: return false;
	}
}

bool MayTownGo(const Town *t)
{
	for (const Station *st : Station::Iterate()) {
		if (st->town == t && !MayStationGo(st, t)) return false;
	}
	// Any depot that names the town keeps it. IsRoadOfTown leaves road depots out, so they matter
	// only here.
	for (const Depot *depot : Depot::Iterate()) {
		if (depot->town == t->index) return false;
	}
	// The walk over the whole map comes last, after the shorter lists had their chance to say no.
	// Houses aren't tested, since IsRoadOfTown is false for them.
	for (TileIndex tile = 0; tile < MapSize(); tile++) {
		if (IsRoadOfTown(tile, t) && !CanBeCleared(tile)) return false;
	}
	return true;
}

/** Waypoints that have lost their town belong to the nearest that is left. */
static void FindTownsForWaypoints()
{
	for (Waypoint *wp : Waypoint::Iterate()) {
		if (wp->town != nullptr) continue;
		// The custom name is put back afterwards, so that finding a new town can't cost the
		// waypoint its name.
		const std::string name = wp->custom_name;
		MakeDefaultWaypointName(wp);
		wp->custom_name = name;
		wp->UpdateVirtCoord();
	}
}

void DeleteTown(Town *t)
{
	// Null marks the waypoints that FindTownsForWaypoints has to serve. That search must follow
	// Destroy, or the vanishing town could be chosen again. MayTownGo isn't asked here; callers do
	// that first.
	for (Waypoint *wp : Waypoint::Iterate()) {
		if (wp->town == t) wp->town = nullptr;
	}
	t->Destroy();
	FindTownsForWaypoints();
}
