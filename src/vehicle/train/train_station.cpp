/** How trains arrive at stations, and where they stop. */
#include "vehicle/train/train_station.h"

#include "catalogue/texts/news.h"
#include "command/acting.h"
#include "command/news.h"
#include "command/script_event.h"
#include "newgrf/station_spec.h"
#include "station/station.h"
#include "text/strings_func.h"
#include "vehicle/train/train.h"
#include "window/window_func.h"

// The mark is the station's, not a company's: whichever train comes first sets it, and later ones
// return at once.
static void ReportFirstArrival(const Train *v, Station *st)
{
	if ((st->arrived_vehicle_kinds & ARRIVED_TRAIN) != 0) return;
	st->arrived_vehicle_kinds |= ARRIVED_TRAIN;
	SetDParam(0, st->index);
	AddVehicleNewsItem(TXT_NEWS_FIRST_TRAIN, v->owner == _local_company ? NEWS_SUB_ARRIVAL_OWN : NEWS_SUB_ARRIVAL_OTHER,
		v->index, {NEWS_REF_STATION, st->index});
	SendScriptEvent(v->owner, {.type = AI_ET_STATION_FIRST_VEHICLE, .vehicle = v->index, .station = st->index});
}

void TrainEnterStation(Train *v, StationID station)
{
	// LeaveLastStation in vehicle.cpp finds through this field the station whose loading list a
	// deleted train must leave.
	v->last_station = station;
	Station *st = Station::Get(station);
	ReportFirstArrival(v, st);

	v->proceed_mode = TPM_NONE;
	SetWindowDirty(WCL_VEHICLE_VIEW, v->index);
	v->BeginLoading();
	StationAnimationTrigger(st, v->tile, STAT_ANIM_TRAIN_ARRIVES);
}

/** Where the front end of a train of some length comes to. */
static int GetFrontPlace(OrderStopLocation location, int train_length, int platform_length)
{
	// Without room to spare the order's choice doesn't matter.
	if (train_length >= platform_length) return platform_length;
	switch (location) {
		case OSL_PLATFORM_NEAR_END: return train_length;
		// The free way is halved: a train of 48 on a platform of 80 comes to 64, with 16 left at
		// both ends.
		case OSL_PLATFORM_MIDDLE: return platform_length - (platform_length - train_length) / 2;
		case OSL_PLATFORM_FAR_END: return platform_length;
		default: NOT_REACHED();
	}
}

int GetTrainStopLocation(StationID station, TileIndex tile, const Train *v, int *station_ahead, int *station_length)
{
	const Station *st = Station::Get(station);
	*station_ahead = st->GetPlatformLength(tile, DirToDiagDir(v->direction)) * TILE_SIZE;
	*station_length = st->GetPlatformLength(tile) * TILE_SIZE;

	const Order &order = v->current_order;
	// Only an order for this very station chooses the place; otherwise it is the middle.
	const bool is_destination = order.IsType(OT_GOTO_STATION) && order.dest == station;
	const OrderStopLocation location = is_destination ? order.GetStopLocation() : OSL_PLATFORM_MIDDLE;
	// From the front end back to the middle of the front part, half of an odd length rounded up:
	// 64 and a part of 7 give 60.
	return GetFrontPlace(location, v->consist_length, *station_length) - (v->part_length + 1) / 2;
}
