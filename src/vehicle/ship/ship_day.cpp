/** What ships go through each day: they age, wear out, look for a depot, and cost their owner money. */
#include "company/company_base.h"
#include "company/economy.h"
#include "newgrf/vehicles.h"
#include "pathfinder/pathfinder.h"
#include "station/depot.h"
#include "vehicle/engine.h"
#include "vehicle/ship/ship.h"
#include "vehicle/vehicle_stop.h"
#include "vehicle/vehicle_tick.h"
#include "window/window_func.h"

Money Ship::GetRunningCost() const
{
	const unsigned factor =
		GetVehicleProperty(this, PROP_SHIP_RUNNING_COST_FACTOR, Engine::Get(this->engine)->ship.running_cost);
	return GetPrice(BPR_SHIP_RUNNING, factor, GetEngineGRF(this->engine));
}

static void CheckIfShipNeedsService(Ship *v)
{
	// Turns the pathfinder's cost into tiles: a limit of 2000 lets the ship look 20 tiles far. The
	// quotient must not become 0, which FindClosestShipDepot takes for any distance.
	constexpr unsigned COST_OF_TILE = 100;
	if (Company::Get(v->owner)->settings.vehicle.servint_ships == 0 || !v->NeedsAutomaticServicing()) return;
	if (v->IsInDepot()) {
		VehicleServiceInDepot(v);
		return;
	}

	const Depot *depot = FindClosestShipDepot(v, GetMaxServiceDepotCost(VEH_SHIP) / COST_OF_TILE);
	if (depot != nullptr) {
		v->current_order.MakeGoToDepot(depot->index, ODTF_SERVICE);
		// Must change together with the order, since FulfilOrder compares it with the ship's tile
		// to see whether it has arrived.
		v->dest_tile = depot->tile;
	} else if (v->current_order.IsType(OT_GOTO_DEPOT)) {
		// With no depot in reach any more, the old order is dropped so that the ship doesn't keep
		// heading for it.
		v->current_order.MakeDummy();
	} else {
		return;
	}
	SetWindowWidgetDirty(WCL_VEHICLE_VIEW, v->index, VVW_START_STOP);
}

void Ship::OnNewDay()
{
	// The counter goes up before the test, so the value falls on every eighth day: when 15 becomes
	// 16, but not when 16 becomes 17.
	if (++this->day_counter % 8 == 0) DecreaseVehicleValue(this);
	CheckVehicleBreakdown(this);
	AgeVehicle(this);
	CheckIfShipNeedsService(this);
	CheckOrders(this);
	PayRunningCost(this);
}
