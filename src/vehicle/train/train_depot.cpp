/** How trains leave depots, and find them when they need service. */
#include "base/random_func.h"
#include "company/company_base.h"
#include "pathfinder/pathfinder.h"
#include "rail/pbs.h"
#include "rail/rail_func.h"
#include "rail/rail_map.h"
#include "rail/signal.h"
#include "settings/game_settings.h"
#include "station/depot.h"
#include "vehicle/train/train.h"
#include "vehicle/train/train_drive.h"
#include "vehicle/vehicle_cmd.h"
#include "vehicle/vehicle_move.h"
#include "vehicle/vehicle_stop.h"
#include "vehicle/vehiclelist.h"
#include "viewport/viewport_func.h"
#include "window/window_func.h"

/* The way out. */

namespace {

// One part on another tile, or out on the rails, is enough for false. StaysInDepot then returns
// false, and a train half way through the gate is not held.
bool IsWholeTrainInside(const Train *v)
{
	for (const Train *u = v; u != nullptr; u = u->Next()) {
		if (u->track_bits != TRACK_BIT_DEPOT || u->tile != v->tile) return false;
	}
	return true;
}

void ReserveDepot(TileIndex depot)
{
	SetDepotReservation(depot, true);
	if (AreReservationsShown()) MarkTileDirtyByTile(depot);
}

bool StaysInside()
{
	SetWindowClassesDirty(WCL_TRAINS_LIST);
	return true;
}

// Only the front gets new track bits here, the parts behind keep TRACK_BIT_DEPOT. From the next
// call on, the front's own bits make StaysInDepot return false at once.
void Depart(Train *v)
{
	ReserveDepot(v->tile);
	VehicleServiceInDepot(v);
	SetWindowClassesDirty(WCL_TRAINS_LIST);
	v->PlayLeaveStationSound();

	v->track_bits = DiagDirToDiagTrackBits(DirToDiagDir(v->direction));
	v->status &= ~VS_HIDDEN;
	v->speed = 0;
	v->UpdateDeltaXY(v->direction);
	v->image = v->GetImage(v->direction);
	VehicleMove(v, false);
	UpdateSignalsOnSegment(v->tile, INVALID_DIAGDIR, v->owner);
	v->UpdateAcceleration();
	InvalidateWindowData(WCL_VEHICLE_DEPOT, v->tile);
}

} // namespace

bool StaysInDepot(Train *v)
{
	constexpr uint16_t TICKS_BETWEEN_LOOKS = 37;
	if (v->track_bits != TRACK_BIT_DEPOT || !IsWholeTrainInside(v)) return false;
	if (v->consist_power == 0) {
		v->status |= VS_STOPPED;
		SetWindowDirty(WCL_VEHICLE_DEPOT, v->tile);
		return true;
	}

	// Being forced skips the wait, a full segment and a reserved depot, but not the check for
	// power above.
	const bool is_forced = v->proceed_mode != TPM_NONE;
	if (!is_forced) {
		// Counting from 0, 36 calls return here and the 37th looks outside.
		if (++v->wait_ticks < TICKS_BETWEEN_LOOKS) return StaysInside();
		v->wait_ticks = 0;
	}
	// With reserve_paths on, the signals are not asked: the train needs a path wherever the depot
	// stands.
	const SignalSegmentState outside =
		_settings_game.pf.reserve_paths ? SIGSEG_PBS : UpdateSignalsOnSegment(v->tile, INVALID_DIAGDIR, v->owner);
	if (!is_forced && (outside == SIGSEG_FULL || HasDepotReservation(v->tile))) return StaysInside();

	if (v->current_order.IsType(OT_GOTO_DEPOT) && v->tile == v->dest_tile) { // it is there already
		// Only a forced train can find the depot reserved here, as the test above has sent the
		// others back.
		if (HasDepotReservation(v->tile)) return true;
		SetDepotReservation(v->tile, true);
		VehicleEnterDepot(v);
		return true;
	}
	// The path is tried before is_forced is looked at, so a forced train still takes one if it
	// can, and leaves without one if it can't.
	if (outside == SIGSEG_PBS && !TryPathReserve(v) && !is_forced) {
		MarkTrainAsStuck(v);
		return StaysInside();
	}
	Depart(v);
	return false;
}

/* The way there. */

static NearestDepotResult FindClosestTrainDepot(const Train *v, uint32_t max_distance)
{
	if (IsRailDepotTile(v->tile)) return {.tile = v->tile, .best_length = 0};
	if (!HasOwnDepot(v)) return {}; // the search would go through all rails
	const PBSTileInfo origin = FollowTrainReservation(v);
	if (IsRailDepotTile(origin.tile)) return {.tile = origin.tile, .best_length = 0};
	return TrainFindNearestDepot(v, max_distance);
}

// The distance found is not compared with anything here, unlike in CheckIfTrainNeedsService. Each
// pointer may be null, and none is written when no depot is found.
bool Train::FindClosestDepot(TileIndex *location, DestinationID *destination, bool *reverse)
{
	const NearestDepotResult nearest = FindClosestTrainDepot(this, 0);
	if (nearest.tile == INVALID_TILE) return false;
	if (location != nullptr) *location = nearest.tile;
	if (destination != nullptr) *destination = Depot::GetByTile(nearest.tile)->index;
	if (reverse != nullptr) *reverse = nearest.reverse;
	return true;
}

void CheckIfTrainNeedsService(Train *v)
{
	if (Company::Get(v->owner)->settings.vehicle.servint_trains == 0 || !v->NeedsAutomaticServicing()) return;
	if (v->IsInDepot()) {
		VehicleServiceInDepot(v);
		return;
	}

	const uint32_t max_cost = GetMaxServiceDepotCost(VEH_TRAIN);
	const NearestDepotResult nearest = FindClosestTrainDepot(v, max_cost);
	const bool goes_to_depot = v->current_order.IsType(OT_GOTO_DEPOT);
	if (nearest.tile == INVALID_TILE || nearest.best_length > max_cost) {
		if (!goes_to_depot) return;
		// Only an order to a depot is dropped; a train with any other order has returned above.
		v->current_order.MakeDummy();
	} else {
		const Depot *depot = Depot::GetByTile(nearest.tile);
		/* A train that changes its mind at each junction would never arrive. */
		if (goes_to_depot && v->current_order.dest != depot->index && !Chance16(3, 16)) return;
		v->current_order.MakeGoToDepot(depot->index, ODTF_SERVICE);
		// StaysInDepot compares this tile with the train's own to see that it has arrived, so it
		// must change together with the order.
		v->dest_tile = depot->tile;
	}
	SetWindowWidgetDirty(WCL_VEHICLE_VIEW, v->index, VVW_START_STOP);
}
