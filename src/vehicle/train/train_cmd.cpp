/** What trains are told while they are in use: to be refitted, to go to a depot, to go on. */
#include "vehicle/train/train_cmd.h"

#include "base/bitmath_func.h"
#include "catalogue/texts.h"
#include "command/command_procs.h"
#include "vehicle/train/train.h"
#include "vehicle/vehicle_cmd.h"
#include "window/window_func.h"

CommandCost CmdRefitRailVehicle(TileIndex, DoCommandFlag flags, uint32_t p1, uint32_t p2, const char *)
{
	const VehicleRefit order = VehicleRefit::Unpack(p1, p2);
	Train *v;
	const CommandCost owned = FindOwn(order.vehicle, &v);
	if (owned.Failed()) return owned;
	if (!v->First()->IsStoppedInDepot()) return CommandCost(TXT_ERROR_TRAIN_NOT_IN_DEPOT);
	if (v->IsCrashed()) return CommandCost(TXT_ERROR_CANT_REFIT_DESTROYED_VEHICLE);
	if (order.cargo >= NUM_CARGO) return CMD_ERROR;

	const CommandCost cost = RefitVehicle(v, order.only_this, order.cargo, order.subtype, flags);
	if ((flags & DCF_EXECUTE) == 0) {
		for (Train *u = v; u != nullptr; u = u->Next()) u->grf_cache_valid = 0;
		return cost;
	}
	v->First()->ConsistChanged(false);
	ShowRefit(v->First());
	return cost;
}

CommandCost CmdSendTrainToDepot(TileIndex, DoCommandFlag flags, uint32_t p1, uint32_t p2, const char *)
{
	return SendToDepotByCommand(VEH_TRAIN, flags, p1, p2);
}

CommandCost CmdForceTrainProceed(TileIndex, DoCommandFlag flags, uint32_t p1, uint32_t, const char *)
{
	Train *v;
	const CommandCost owned = FindOwn(p1, &v);
	if (owned.Failed() || (flags & DCF_EXECUTE) == 0) return owned;

	const bool waits = (v->rail_flags & TF_STUCK) != 0 || v->IsInDepot();
	v->proceed_mode = v->proceed_mode == TPM_SIGNAL ? TPM_NONE : waits ? TPM_STUCK : TPM_SIGNAL;
	SetWindowDirty(WCL_VEHICLE_VIEW, v->index);
	return CommandCost();
}
