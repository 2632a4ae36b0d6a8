/** What aircraft go through each day: they age, wear out, look for a hangar, and cost their owner money. */
#include "company/company_base.h"
#include "company/economy.h"
#include "newgrf/vehicles.h"
#include "station/station.h"
#include "vehicle/air/aircraft.h"
#include "vehicle/air/flight.h"
#include "vehicle/engine.h"
#include "vehicle/vehicle_stop.h"
#include "vehicle/vehicle_tick.h"
#include "window/window_func.h"

Money Aircraft::GetRunningCost() const
{
	const unsigned factor =
		GetVehicleProperty(this, PROP_AIRCRAFT_RUNNING_COST_FACTOR, Engine::Get(this->engine)->air.running_cost);
	return GetPrice(BPR_AIRCRAFT_RUNNING, factor, GetEngineGRF(this->engine));
}

/** Aircraft are serviced on their way: at the airport where their order leads anyway. */
static void CheckIfAircraftNeedsService(Aircraft *v)
{
	if (Company::Get(v->owner)->settings.vehicle.servint_aircraft == 0 || !v->NeedsAutomaticServicing()) return;
	if (v->IsInDepot()) {
		VehicleServiceInDepot(v);
		return;
	}

	Order &order = v->current_order;
	if (!order.IsType(OT_GOTO_STATION) && !order.IsType(OT_GOTO_DEPOT)) return;
	const Station *st = Station::GetIfValid(order.dest);
	if (st != nullptr && HasHangar(st) && CanVehicleUseStation(v, st)) {
		order.MakeGoToDepot(st->index, ODTF_SERVICE);
	} else if (order.IsType(OT_GOTO_DEPOT)) {
		order.MakeDummy();
	} else {
		return;
	}
	SetWindowWidgetDirty(WCL_VEHICLE_VIEW, v->index, VVW_START_STOP);
}

void Aircraft::OnNewDay()
{
	if (!this->IsNormalAircraft()) return;
	if (++this->day_counter % 8 == 0) DecreaseVehicleValue(this);
	CheckOrders(this);
	CheckVehicleBreakdown(this);
	AgeVehicle(this);
	CheckIfAircraftNeedsService(this);
	PayRunningCost(this);
}
