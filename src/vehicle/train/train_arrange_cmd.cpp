/** Moving vehicles between trains in a depot, and selling them. */
#include "catalogue/texts/error.h"
#include "command/command_procs.h"
#include "command/command_type.h"
#include "company/company_func.h"
#include "vehicle/group.h"
#include "vehicle/order_cmd.h"
#include "vehicle/train/train.h"
#include "vehicle/train/train_arrange.h"
#include "vehicle/train/train_cmd.h"
#include "vehicle/vehicle_cmd.h"
#include "window/window_func.h"

namespace {

/** Takes a part, and finds the vehicle that it belongs to, or why it can't be moved. */
CommandCost FindOwnVehicle(VehicleID part, Train **vehicle)
{
	// *vehicle is set only for a part that exists and isn't crashed, so callers have to look at
	// the result before they use it.
	Train *t = Train::GetIfValid(part);
	if (t == nullptr || t->IsCrashed()) return CMD_ERROR;
	*vehicle = GetFirstOfVehicle(t);
	return CheckOwnership(t->owner);
}

/** Free wagons of the same model in the same depot. */
Train *FindWagonsOfKind(const Train *wagon)
{
	// One part of another model rules a row out, so a mixed row is passed over.
	const auto is_row_of_kind = [wagon](const Train *head) {
		for (const Train *u = head; u != nullptr; u = u->Next()) {
			if (u->engine != wagon->engine) return false;
		}
		return true;
	};
	for (Train *head : Train::Iterate()) {
		if (head->IsFreeWagon() && head->tile == wagon->tile && !head->IsCrashed() && is_row_of_kind(head)) return head;
	}
	return nullptr;
}

/** An engine that no longer leads its train gives up what made it one. */
void LoseCommand(Train *engine)
{
	for (WindowClass cls :
		{WCL_VEHICLE_VIEW, WCL_VEHICLE_DETAILS, WCL_VEHICLE_ORDERS, WCL_VEHICLE_REFIT, WCL_VEHICLE_TIMETABLE}) {
		DeleteWindowById(cls, engine->index);
	}
	DeleteVehicleOrders(engine);
	KeepPlaceInList(engine);
	engine->unit_number = 0;
}

/** The next engine goes on with what the front one did. */
void TakeOver(Train *head, Train *front)
{
	// The new head joins while the front still holds its orders; were they deleted first, there
	// would be nothing left to share.
	if (front->orders != nullptr) {
		head->AddToShared(front);
		DeleteVehicleOrders(front);
	}
	TakeOverService(head, front);
}

} // namespace

CommandCost CmdMoveRailVehicle(TileIndex, DoCommandFlag flags, const TrainPartToMove &order)
{
	Train *part;
	const CommandCost own_part = FindOwnVehicle(order.part, &part);
	if (own_part.Failed()) return own_part;

	Train *behind = nullptr;
	if (order.behind != INVALID_VEHICLE) {
		const CommandCost own_place = FindOwnVehicle(order.behind, &behind);
		if (own_place.Failed()) return own_place;
	} else if (!part->IsEngine()) {
		behind = FindWagonsOfKind(part);
	}
	// Both are the first parts of their vehicles by now, so two parts of one vehicle count as the
	// same. A wagon that already leads the row found for it ends here, too.
	if (part == behind) return CommandCost();

	Train *front = part->First();
	Train *other = behind == nullptr ? nullptr : behind->First();
	if (other != nullptr && other->tile != front->tile) return CMD_ERROR;
	if (part->IsRearDualheaded()) return CommandCost(TXT_ERROR_REAR_ENGINE_FOLLOWS_FRONT);
	// With the rest, a move within one train changes nothing. A single vehicle stays only when it
	// is a head put behind its own other head; the test for null keeps a missing partner from
	// matching a missing place.
	const bool stays = order.with_rest ? front == other : behind != nullptr && part->partner_head == behind;
	if (stays) return CommandCost();
	if (!front->IsStoppedInDepot() || (other != nullptr && !other->IsStoppedInDepot())) {
		return CommandCost(TXT_ERROR_TRAIN_CHANGE_NOT_IN_DEPOT);
	}

	// From here on the chains are really changed, in a test run as well. Each return before Keep()
	// leaves it to the destructor to put them back.
	TrainArrangement trains(front, other);
	trains.Move(part, behind, order.with_rest);
	if ((flags & DCF_REPLACING) == 0) {
		const CommandCost allowed = trains.Check(true);
		if (allowed.Failed()) return allowed;
	}
	if ((flags & DCF_EXECUTE) == 0) return CommandCost();

	// Only a part that leads a chain now and led none before goes to the default group, not a
	// front that is merely taken out of its train.
	const bool is_new_train = part == trains.destination && part != front;
	if (is_new_train) SetTrainGroupID(part, DEFAULT_GROUP);
	trains.Keep();
	// This has to follow Keep(): a front that is still a front engine then keeps its orders and
	// its number.
	if (part == front && part->IsEngine() && !part->IsFrontEngine()) LoseCommand(part);
	trains.Finish();
	return CommandCost();
}

CommandCost CmdSellRailWagon(TileIndex, DoCommandFlag flags, const VehicleToSell &order)
{
	Train *part = Train::GetIfValid(order.vehicle);
	if (part == nullptr) return CMD_ERROR;
	const CommandCost owned = CheckOwnership(part->owner);
	if (owned.Failed()) return owned;
	if (part->IsCrashed()) return CommandCost(TXT_ERROR_CANT_SELL_DESTROYED_VEHICLE);

	part = GetFirstOfVehicle(part);
	Train *front = part->First();
	if (!front->IsStoppedInDepot()) return CommandCost(TXT_ERROR_TRAIN_CHANGE_NOT_IN_DEPOT);
	if (part->IsRearDualheaded()) return CommandCost(TXT_ERROR_REAR_ENGINE_FOLLOWS_FRONT);

	TrainArrangement trains(front, nullptr);
	trains.Move(part, nullptr, order.with_rest);
	trains.destination = nullptr; // nobody asks whether that would be a train
	// While replacing, only the limit is left out here, whereas CmdMoveRailVehicle() skips the
	// whole check.
	const CommandCost allowed = trains.Check((flags & DCF_REPLACING) == 0);
	if (allowed.Failed()) return allowed;

	CommandCost income(EXPENSES_NEW_VEHICLES);
	// Move() has cut off what is sold, so the chain from part holds nothing else. Values count as
	// negative costs: two heads of 500 each give -1000.
	for (const Train *u = part; u != nullptr; u = u->Next()) income.AddCost(-u->value);
	if ((flags & DCF_EXECUTE) == 0) return income;

	trains.Keep();
	Train *head = trains.source;
	// The sold front hands over its orders before Destroy() takes it away. There is no head when
	// the whole train is sold.
	if (part == front && part->IsEngine() && head != nullptr && head->IsFrontEngine()) TakeOver(head, part);
	trains.Finish();
	part->Destroy();
	return income;
}
