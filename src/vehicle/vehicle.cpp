/**
 * How vehicles come and go, and the chains that they form.
 *
 * Invariant: `first` of every part is the front of its chain, and a list of orders counts exactly the vehicles of its
 * shared chain. Nobody else touches the links of either.
 */
#include "vehicle/vehicle.h"

#include "base/math_func.h"
#include "cargo/cargopayment.h"
#include "cargo/floating_texts.h"
#include "command/acting.h"
#include "command/news.h"
#include "company/company_base.h"
#include "station/roadstop.h"
#include "station/station.h"
#include "station/station_map.h"
#include "vehicle/air/aircraft.h"
#include "vehicle/disaster/disaster.h"
#include "vehicle/group.h"
#include "vehicle/road/roadveh.h"
#include "vehicle/vehicle_cmd.h"
#include "vehicle/vehicle_move.h"
#include "vehicle/vehicle_position.h"
#include "vehicle/vehicle_windows.h"
#include "vehicle/vehiclelist.h"
#include "window/window_func.h"

VehiclePool _vehicle_pool("Vehicle");
VehicleID _new_vehicle_id = INVALID_VEHICLE;

/** Its station no longer waits for it. */
static void LeaveLastStation(Vehicle *v)
{
	Station *st = Station::GetIfValid(v->last_station);
	if (st == nullptr) return;
	st->loading_vehicles.remove(v);
	HideFillingPercent(&v->fill_text_effect);
	if (v->cargo_payment != nullptr) v->cargo_payment->Destroy();
}

/** Company and group have one vehicle of its engine less. */
static void LeaveStatistics(const Vehicle *v)
{
	/* The counts are empty while engines are being set up anew. */
	const auto lower = [v](std::vector<uint16_t> &counts) {
		if (v->engine < counts.size() && counts[v->engine] > 0) counts[v->engine]--;
	};
	if (Company *c = Company::GetIfValid(v->owner)) lower(c->engine_counts);
	if (v->owner == _local_company) InvalidateAutoreplaceWindow(v->engine);
	DeleteGroupHighlightOfVehicle(v);

	Group *group = Group::GetIfValid(v->group);
	if (group == nullptr) return;
	lower(group->num_engines);
	if (v->IsPrimaryVehicle()) group->num_vehicle--;
}

static void LeaveRoadStop(RoadVehicle *rv)
{
	const bool inside = IsInsideMM(rv->drive_state, RVS_IN_DT_ROAD_STOP, RVS_IN_DT_ROAD_STOP_END + 1);
	if (inside && !rv->IsCrashed()) RoadStop::GetByTile(rv->tile, GetRoadStopType(rv->tile))->Leave(rv);
}

static void CloseWindowsOfPrimary(const Vehicle *v)
{
	for (WindowClass cls :
		{WCL_VEHICLE_VIEW, WCL_VEHICLE_ORDERS, WCL_VEHICLE_REFIT, WCL_VEHICLE_DETAILS, WCL_VEHICLE_TIMETABLE}) {
		DeleteWindowById(cls, v->index);
	}
	SetWindowDirty(WCL_COMPANY, v->owner);
}

void Vehicle::PreDestructor()
{
	if (CleaningPool()) return;

	LeaveLastStation(this);
	if (this->IsEngineCountable()) LeaveStatistics(this);
	if (this->IsPrimaryVehicle()) {
		if (const Aircraft *a = Aircraft::From(this)) LeaveAirportBlocks(a);
		if (RoadVehicle *rv = RoadVehicle::From(this)) LeaveRoadStop(rv);
	}

	if (this->previous == nullptr) InvalidateWindowData(WCL_VEHICLE_DEPOT, this->tile);
	if (this->IsPrimaryVehicle()) CloseWindowsOfPrimary(this);
	InvalidateWindowClassesData(GetWindowClassForVehicleType(this->type));

	this->cargo.Truncate(0);
	DeleteVehicleOrders(this);
	DeleteDepotHighlightOfVehicle(this);
	StopGlobalFollowVehicle(this);
	ReleaseDisastersTargetingVehicle(this->index);
}

/** Destroys all parts behind a vehicle, the last one first: one by one, since a row of wagons can be very long. */
static void DestroyRest(Vehicle *v)
{
	for (Vehicle *part = v->Last(); part != v;) {
		Vehicle *before = part->Previous();
		part->Destroy();
		part = before;
	}
}

Vehicle::~Vehicle()
{
	if (CleaningPool()) return;

	if (!this->IsHidden()) MarkSingleVehicleDirty(this);
	DestroyRest(this);
	if (this->previous != nullptr) this->previous->next = nullptr;
	UpdateVehiclePosHash(this, INVALID_COORD, 0);
	if (this->type != VEH_EFFECT) DeleteVehicleNews(this->index, INVALID_STRING_ID); // nobody writes about smoke
}

void Vehicle::SetNext(Vehicle *next)
{
	if (this->next != nullptr) {
		Vehicle *rest = this->next;
		for (Vehicle *v = rest; v != nullptr; v = v->next) v->first = rest;
		rest->previous = nullptr;
	}
	this->next = next;
	if (next == nullptr) return;

	if (next->previous != nullptr) next->previous->next = nullptr;
	next->previous = this;
	for (Vehicle *v = next; v != nullptr; v = v->next) v->first = this->first;
}

void Vehicle::AddToShared(Vehicle *shared_chain)
{
	if (shared_chain->orders == nullptr) shared_chain->orders = OrderList::Create(nullptr, shared_chain);
	this->orders = shared_chain->orders;

	this->next_shared = shared_chain->next_shared;
	this->previous_shared = shared_chain;
	shared_chain->next_shared = this;
	if (this->next_shared != nullptr) this->next_shared->previous_shared = this;
	this->orders->AddVehicle();
}

void Vehicle::RemoveFromShared()
{
	/* The list's window is named after the first one. */
	const bool was_first = this->FirstShared() == this;
	const WindowClass cls = GetWindowClassForVehicleType(this->type);
	const uint32_t list = MakeVehicleListNumber(VLK_SHARED, this->type, this->owner, this->FirstShared()->index);

	this->orders->RemoveVehicle(this);
	if (!was_first) this->previous_shared->next_shared = this->next_shared;
	if (this->next_shared != nullptr) this->next_shared->previous_shared = this->previous_shared;

	if (this->orders->num_vehicles == 1) {
		DeleteWindowById(cls, list);
		InvalidateVehicleOrder(this->FirstShared(), VOC_CONTENTS);
	} else if (was_first) {
		InvalidateWindowData(cls, list, PackNewFirstSharedVehicle(this->FirstShared()->index));
	}
	this->next_shared = this->previous_shared = nullptr;
}
