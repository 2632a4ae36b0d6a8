/** What happens when the player has bought a vehicle. */
#include "command/clicked.h"
#include "command/command_func.h"
#include "command/command_procs.h"
#include "vehicle/order.h"
#include "vehicle/train/train.h"
#include "vehicle/train/train_cmd.h"
#include "vehicle/vehicle_cmd.h"
#include "window/window_func.h"

/** The train that waits in a depot; null when there is none, or more than one. */
static Train *FindOnlyTrainInDepot(TileIndex tile)
{
	Train *found = nullptr;
	for (Train *v : Train::Iterate()) {
		if (!v->IsFrontEngine() || v->tile != tile || v->track_bits != TRACK_BIT_DEPOT) continue;
		if (found != nullptr) return nullptr;
		found = v;
	}
	return found;
}

void CcBuildWagon(const CommandCost &result, const CommandContainer &command)
{
	if (result.Failed()) return;
	Train *train = FindOnlyTrainInDepot(command.tile);
	if (train == nullptr) return;
	DoCommandP(0, TrainPartToMove{.part = _new_vehicle_id, .behind = train->Last()->index}, CMD_MOVE_RAIL_VEHICLE);
	InvalidateWindowClassesData(WCL_TRAINS_LIST);
}

void CcBuildPrimaryVehicle(const CommandCost &result, const CommandContainer &)
{
	const Vehicle *v = result.Succeeded() ? Vehicle::GetIfValid(_new_vehicle_id) : nullptr;
	if (v == nullptr) return; // a server can name any callback with any command
	if (v->tile == _backup_orders_tile) {
		_backup_orders_tile = 0;
		RestoreVehicleOrders(v);
	}
	ShowVehicleViewWindow(v->index);
}
