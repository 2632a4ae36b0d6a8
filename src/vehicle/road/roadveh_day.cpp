/** What road vehicles go through each day, and where their stations and depots are. */
#include "base/random_func.h"
#include "company/company_base.h"
#include "company/economy.h"
#include "newgrf/vehicles.h"
#include "pathfinder/pathfinder.h"
#include "road/road_map.h"
#include "station/depot.h"
#include "station/station.h"
#include "vehicle/engine.h"
#include "vehicle/road/roadveh.h"
#include "vehicle/vehicle_cmd.h"
#include "vehicle/vehicle_stop.h"
#include "vehicle/vehicle_tick.h"
#include "window/window_func.h"

// Costs nothing in two cases: the model has no price class, or its factor comes out as 0. The
// factor is asked for through the property lookup, with the model's own value as the default, so
// it may differ from the one in the engine data.
Money RoadVehicle::GetRunningCost() const
{
	const Engine *e = Engine::Get(this->engine);
	// Must come before the cast below, as this marker is not a price.
	if (e->road.running_cost_price == NO_RUNNING_COST) return 0;
	const unsigned factor = GetVehicleProperty(this, PROP_ROADVEH_RUNNING_COST_FACTOR, e->road.running_cost);
	if (factor == 0) return 0;
	return GetPrice(static_cast<Price>(e->road.running_cost_price), factor, GetEngineGRF(this->engine));
}

TileIndex RoadVehicle::GetOrderStationLocation(StationID station)
{
	// Arriving sets last_station, so an order back to the same station has to clear it first.
	if (station == this->last_station) this->last_station = INVALID_STATION;
	const Station *st = Station::Get(station);
	if (CanVehicleUseStation(this, st)) return st->sign_tile;
	// A station that the vehicle can't use is skipped, and the caller gets tile 0, not
	// INVALID_TILE.
	this->IncrementOrderIndex();
	return 0;
}

/* Depots. */

/** `max_cost` 0: at any distance. */
static NearestDepotResult FindClosestRoadDepot(const RoadVehicle *v, uint32_t max_cost)
{
	// Length 0 passes every limit. This holds even for a company without a depot of its own, as it
	// is tested first.
	if (IsRoadDepotTile(v->tile)) return {.tile = v->tile, .best_length = 0};
	if (!HasOwnDepot(v)) return {}; // the search would go through all streets
	return RoadVehicleFindNearestDepot(v, max_cost);
}

bool RoadVehicle::FindClosestDepot(TileIndex *location, DestinationID *destination, bool *)
{
	// On failure neither output is written. The unnamed third pointer is never written.
	const NearestDepotResult depot = FindClosestRoadDepot(this, 0);
	if (depot.tile == INVALID_TILE) return false;
	if (location != nullptr) *location = depot.tile;
	if (destination != nullptr) *destination = Depot::GetByTile(depot.tile)->index;
	return true;
}

/** Whether a vehicle that is on its way to be serviced sticks to its depot, though another may be nearer now. */
static bool KeepsItsDepot(const Order &order)
{
	const bool is_on_way =
		order.IsType(OT_GOTO_DEPOT) && (order.GetNonStopType() & ONSF_NO_STOP_AT_INTERMEDIATE_STATIONS) != 0;
	// Sticks to it in 19 of 20 checks. The random number is drawn only for a vehicle on its way.
	return is_on_way && !Chance16(1, 20);
}

static void CheckIfRoadVehNeedsService(RoadVehicle *v)
{
	if (Company::Get(v->owner)->settings.vehicle.servint_roadveh == 0 || !v->NeedsAutomaticServicing()) return;
	if (v->IsInDepot()) {
		VehicleServiceInDepot(v);
		return;
	}

	const uint32_t max_cost = GetMaxServiceDepotCost(VEH_ROAD);
	const NearestDepotResult depot = FindClosestRoadDepot(v, max_cost);
	if (depot.tile == INVALID_TILE || depot.best_length > max_cost) {
		// Only a depot order is dropped; other orders go on untouched.
		if (!v->current_order.IsType(OT_GOTO_DEPOT)) return;
		v->current_order.MakeDummy();
	} else {
		if (KeepsItsDepot(v->current_order)) return;
		v->current_order.MakeGoToDepot(Depot::GetByTile(depot.tile)->index, ODTF_SERVICE);
		// Order and destination tile must change together, or the vehicle would head for its old
		// goal.
		v->dest_tile = depot.tile;
	}
	SetWindowWidgetDirty(WCL_VEHICLE_VIEW, v->index, VVW_START_STOP);
}

void RoadVehicle::OnNewDay()
{
	// Rear parts have no daily life of their own; otherwise a long vehicle would pay and age once
	// for each part.
	if (!this->IsRoadVehFront()) return;
	if (++this->day_counter % 8 == 0) DecreaseVehicleValue(this);
	// A vehicle that is stuck behind others does not break down.
	if (this->blocked_counter == 0) CheckVehicleBreakdown(this);
	AgeVehicle(this);
	CheckIfRoadVehNeedsService(this);
	CheckOrders(this);
	PayRunningCost(this);
}
