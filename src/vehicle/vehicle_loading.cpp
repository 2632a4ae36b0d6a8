/**
 * Vehicles at stations: they arrive, wait until they are full or empty, and leave.
 *
 * Invariant: a vehicle is on its station's loading list exactly from BeginLoading to LeaveStation.
 */
#include <algorithm>

#include "cargo/cargopayment.h"
#include "cargo/floating_texts.h"
#include "cargo/loading.h"
#include "catalogue/texts/viewport.h"
#include "grid/tile_map.h"
#include "grid/track_func.h"
#include "newgrf/station_spec.h"
#include "rail/signal.h"
#include "settings/game_settings.h"
#include "station/airport.h"
#include "station/station.h"
#include "vehicle/engine.h"
#include "vehicle/road/roadveh.h"
#include "vehicle/train/train.h"
#include "vehicle/vehicle.h"
#include "vehicle/vehicle_stop.h"
#include "vehicle/vehiclelist.h"
#include "window/window_func.h"

/* While a vehicle loads, its order has no use for the non-stop field: it tells whether the order led here. */
static void MarkAsDestination(Order &order) { order.SetNonStopType(ONSF_NO_STOP_AT_ANY); }
// BeginLoading sets the mark only at the station that the order names, so a stop on the way reads
// as false. It holds only while the order is a loading order.
static bool IsAtDestination(const Order &order) { return order.GetNonStopType() != ONSF_STOP_EVERYWHERE; }

// The caller must have set last_station, as it decides which branch is taken and which station's
// list the vehicle joins.
void Vehicle::BeginLoading()
{
	// Any other station is a mere stop on the way: the order counts as not yet reached and the
	// timetable isn't touched.
	if (this->current_order.IsType(OT_GOTO_STATION) && this->current_order.dest == this->last_station) {
		this->current_order.MakeLoading(true);
		UpdateVehicleTimetable(this, true);
		MarkAsDestination(this->current_order);
	} else {
		this->current_order.MakeLoading(false);
	}

	Station *st = Station::Get(this->last_station);
	st->loading_vehicles.push_back(this);
	PrepareUnload(this);

	SetWindowClassesDirty(GetWindowClassForVehicleType(this->type));
	SetWindowWidgetDirty(WCL_VEHICLE_VIEW, this->index, VVW_START_STOP);
	SetWindowDirty(WCL_VEHICLE_DETAILS, this->index);
	SetWindowDirty(WCL_STATION_VIEW, st->index);
	st->MarkTilesDirty(true);

	this->speed = 0;
	this->MarkDirty();
}

/** Signals behind a departing train see it go, and it looks for a way out of the platform. */
static void LeavePlatform(Train *t, const Station *st)
{
	// The front may no longer stand on a station tile when the train leaves, and then there is no
	// platform to animate.
	if (IsTileType(t->tile, MP_STATION)) StationAnimationTrigger(st, t->tile, STAT_ANIM_TRAIN_DEPARTS);
	const DiagDirection exit = TrackdirToExitdir(t->GetVehicleTrackdir());
	const SignalSegmentState ahead = UpdateSignalsOnSegment(t->tile, exit, t->owner);
	// A path is sought if the segment ahead has path signals, or if the settings want paths
	// reserved everywhere.
	if (ahead == SIGSEG_PBS || _settings_game.pf.reserve_paths) TryPathReserve(t, true, true);
}

void Vehicle::LeaveStation()
{
	if (this->cargo_payment != nullptr) this->cargo_payment->Destroy();
	// The mark must be read before the next line replaces the order that holds it.
	if (IsAtDestination(this->current_order)) UpdateVehicleTimetable(this, false);
	this->current_order.MakeLeaveStation();

	Station *st = Station::Get(this->last_station);
	st->loading_vehicles.remove(this);
	HideFillingPercent(&this->fill_text_effect);

	Train *t = Train::From(this);
	// A crashed train leaves the loading list like the others, but it drives nowhere, so it needs
	// neither signals nor a path.
	if (t != nullptr && !t->IsCrashed()) LeavePlatform(t, st);
}

/** Whether a loading vehicle has got what it wants, and its timetable lets it go. */
static bool MayLeaveStation(const Vehicle *v)
{
	if ((v->state_flags & VSF_LOADING_FINISHED) == 0) return false;
	// Lateness shortens the stay and earliness lengthens it: with a wait of 100, a vehicle that is
	// 30 late may go after 70, and one that is 20 early after 120. If it is later than the wait is
	// long, the result is negative and it may go at once. The 64-bit type keeps that sign.
	const int64_t stay = int64_t{v->current_order.wait_time} - v->lateness;
	return !_settings_game.order.timetabling || v->current_order_time >= stay;
}

void Vehicle::GoOnLoading(bool second_half)
{
	if (this->current_order.IsType(OT_LOADING)) {
		// A loading vehicle can leave in the first half of a tick only; the second call does
		// nothing for it.
		if (second_half || !MayLeaveStation(this)) return;
		this->PlayLeaveStationSound();
		// Has to be remembered here, because LeaveStation replaces the order.
		const bool was_destination = IsAtDestination(this->current_order);
		this->LeaveStation();
		// After a stop on the way the index stays, as the station of the order is still ahead.
		if (!was_destination) return;
	}
	// Reached after loading at the ordered station, and at once, in either half, when the order
	// isn't a loading order.
	this->IncrementOrderIndex();
}

bool CanVehicleUseStation(EngineID engine, const Station *st)
{
	const Engine *e = Engine::Get(engine);
	const auto has = [st](StationFacility facility) { return (st->facilities & facility) != 0; };
	switch (e->type) {
		case VEH_TRAIN: return has(FACILITY_TRAIN);
		case VEH_ROAD: return has(FACILITY_BUS_STOP | FACILITY_TRUCK_STOP);
		case VEH_SHIP: return has(FACILITY_DOCK);
		case VEH_AIRCRAFT: {
			const uint8_t needed = e->IsAeroplane() ? AirportFTAClass::FTA_PLANES : AirportFTAClass::FTA_HELICOPTERS;
			// The facility is tested first, so the airport's data is read only for a station that
			// has one.
			return has(FACILITY_AIRPORT) && (st->Airport()->flags & needed) != 0;
		}
		default: return false;
	}
}

bool CanVehicleUseStation(const Vehicle *v, const Station *st)
{
	// A road vehicle is asked about itself, not just its engine: the station needs a stop for this
	// very vehicle. The answer can therefore be no where the overload for engines says yes.
	if (const RoadVehicle *rv = RoadVehicle::From(v)) return st->GetPrimaryRoadStop(rv) != nullptr;
	return CanVehicleUseStation(v->engine, st);
}

/** The arrow that shows what happens to the cargo of a vehicle at a station. */
static StringID GetFillingText(const Vehicle *front)
{
	// The last station may be gone by now; st is then null and nothing counts as loading.
	const Station *st = Station::GetIfValid(front->last_station);
	const bool may_load = (front->current_order.GetLoadType() & OLF_NO_LOAD) == 0;
	unsigned with_capacity = 0;
	unsigned unloading = 0;
	bool loading = false;
	for (const Vehicle *v = front; v != nullptr; v = v->Next()) {
		// Parts without room for cargo are left out, or they would keep the count of unloading
		// parts from ever matching the total.
		if (v->cargo_capacity == 0) continue;
		with_capacity++;
		if ((v->state_flags & VSF_CARGO_UNLOADING) != 0) unloading++;
		constexpr uint8_t NEVER = 255;
		loading |= may_load && st != nullptr && st->goods[v->cargo_type].days_since_pickup != NEVER;
	}
	// Of four parts with capacity, none unloading gives the loading text, one to three give the
	// mixed text, and four give the unloading text. When nothing can be loaded, the unloading text
	// is used whatever the count.
	if (unloading == 0 && loading) return TXT_VIEWPORT_LOADING_PERCENT;
	if (unloading != with_capacity && loading) return TXT_VIEWPORT_LOADING_UNLOADING_PERCENT;
	return TXT_VIEWPORT_UNLOADING_PERCENT;
}

uint8_t CalcPercentVehicleFilled(const Vehicle *front, StringID *colour)
{
	if (colour != nullptr) *colour = GetFillingText(front);
	unsigned count = 0;
	unsigned capacity = 0;
	for (const Vehicle *v = front; v != nullptr; v = v->Next()) {
		count += v->cargo.Count();
		capacity += v->cargo_capacity;
	}
	// A vehicle without capacity counts as full, which also avoids dividing by zero. The result is
	// rounded down: 199 of 200 gives 99, so 100 is shown only when nothing is missing.
	return capacity == 0 ? 100 : count * 100 / capacity;
}
