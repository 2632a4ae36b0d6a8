/** What trains are told while they are in use: to be refitted, to go to a depot, to go on. */
#include "vehicle/train/train_cmd.h"

#include "command/command_procs.h"
#include "vehicle/train/train.h"
#include "vehicle/vehicle_cmd.h"
#include "window/window_func.h"

CommandCost CmdRefitRailVehicle(TileIndex, DoCommandFlag flags, const VehicleRefit &wish)
{
	return RefitByCommand(VEH_TRAIN, flags, wish);
}

CommandCost CmdSendTrainToDepot(TileIndex, DoCommandFlag flags, const VehicleToDepot &wish)
{
	return SendToDepotByCommand(VEH_TRAIN, flags, wish);
}

CommandCost CmdForceTrainProceed(TileIndex, DoCommandFlag flags, const OneVehicle &wish)
{
	Train *v;
	const CommandCost owned = FindOwn(wish.vehicle, &v);
	if (owned.Failed() || (flags & DCF_EXECUTE) == 0) return owned;

	const bool waits = (v->rail_flags & TF_STUCK) != 0 || v->IsInDepot();
	v->proceed_mode = v->proceed_mode == TPM_SIGNAL ? TPM_NONE : waits ? TPM_STUCK : TPM_SIGNAL;
	SetWindowDirty(WCL_VEHICLE_VIEW, v->index);
	return CommandCost();
}
