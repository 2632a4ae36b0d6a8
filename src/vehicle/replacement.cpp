/** Buying a vehicle's successor, and handing over to it. */
#include "vehicle/replacement.h"

#include <algorithm>

#include "base/bitmath_func.h"
#include "command/acting.h"
#include "command/command_func.h"
#include "command/news.h"
#include "command/rename.h"
#include "company/company_base.h"
#include "vehicle/articulated.h"
#include "vehicle/autoreplace.h"
#include "vehicle/engine.h"
#include "vehicle/group_cmd.h"
#include "vehicle/order_cmd.h"
#include "vehicle/train/train.h"
#include "vehicle/train/train_cmd.h"
#include "vehicle/vehicle_cmd.h"
#include "vehicle/vehicle_windows.h"

namespace {

/** A model's refit from its own cargo: none when it carries nothing else anyway. */
CargoID GetRefitOfNew(EngineID engine, CargoID wanted)
{
	// This looks at the capacities of the model as a whole, with its articulated parts. Room for
	// one other cargo is enough to ask for a refit: a model with room for coal and mail is
	// refitted when coal is wanted, one with room for coal alone isn't.
	const CargoArray capacity = GetCapacityOfArticulatedParts(engine);
	for (CargoID cargo = 0; cargo < NUM_CARGO; cargo++) {
		if (cargo != wanted && capacity[cargo] > 0) return wanted;
	}
	return CARGO_NO_REFIT;
}

/** What the first part of a train carries that suits the new vehicle. */
CargoID FindCargoOfTrain(const Vehicle *front, CargoTypes possible)
{
	// The part nearest the front decides. Comparing with NUM_CARGO first keeps HasBit within the
	// bits of the mask.
	for (const Vehicle *v = front; v != nullptr; v = v->Next()) {
		if (v->cargo_capacity > 0 && v->cargo_type < NUM_CARGO && HasBit(possible, v->cargo_type)) return v->cargo_type;
	}
	return CARGO_NO_REFIT;
}

/** Whether orders refit the old vehicle to something that the new one can't carry. */
bool WouldMissRefits(const Vehicle *old, EngineID engine)
{
	// Cargos that the old model can be refitted to and the new one can't: coal and mail against
	// mail and goods leaves coal. The orders are read from the front, as `old` may stand anywhere
	// in its train.
	const CargoTypes lost =
		GetUnionOfArticulatedRefitMasks(old->engine, true) & ~GetUnionOfArticulatedRefitMasks(engine, true);
	for (const Order *order = old->First()->GetOrder(0); order != nullptr; order = order->next) {
		if (order->IsRefit() && HasBit(lost, order->refit_cargo)) return true;
	}
	return false;
}

/** To what a new vehicle must be refitted, or CARGO_NO_REFIT; INVALID_CARGO when it can't do the old one's work. */
CargoID GetNewCargoType(const Vehicle *old, EngineID engine, bool part_of_chain)
{
	CargoTypes some_part;
	CargoTypes all_parts;
	GetArticulatedRefitMasks(engine, true, &some_part, &all_parts);
	// No part of the new model takes any cargo, so there is nothing to refit and the replacement
	// goes ahead.
	if (some_part == 0) return CARGO_NO_REFIT;

	CargoID cargo;
	if (IsArticulatedVehicleCarryingDifferentCargos(old, &cargo)) return INVALID_CARGO;
	if (cargo == INVALID_CARGO) {
		// The old vehicle carries nothing itself. Inside a train the cargo of the other parts is a
		// guide; elsewhere the new vehicle stays as it is bought.
		if (old->type != VEH_TRAIN || !part_of_chain) return CARGO_NO_REFIT;
		cargo = FindCargoOfTrain(old->First(), all_parts);
		return cargo == CARGO_NO_REFIT ? cargo : GetRefitOfNew(engine, cargo);
	}
	// The cargo must suit all parts of the new model, not just some. Refits in orders are looked
	// at only for vehicles in a chain.
	if (!HasBit(all_parts, cargo) || (part_of_chain && WouldMissRefits(old, engine))) return INVALID_CARGO;
	return GetRefitOfNew(engine, cargo);
}

// The subtype travels with the refit command, so one other than 0 forces a refit even where the
// cargo fits already; the old cargo is named then. With neither to change, this succeeds at no
// cost.
CommandCost RefitLike(Vehicle *old, Vehicle *v, CargoID cargo)
{
	const uint8_t subtype = GetBestFittingSubType(old, v);
	if (subtype != 0 && cargo == CARGO_NO_REFIT) cargo = old->cargo_type;
	if (cargo == CARGO_NO_REFIT) return CommandCost();
	const VehicleRefit order{.vehicle = v->index, .cargo = cargo, .subtype = subtype};
	return DoCommand(0, order, DCF_EXECUTE, _veh_refit_proc_table[v->type]);
}

bool IsFlipped(const Vehicle *v)
{
	const Train *t = Train::From(v);
	return t != nullptr && (t->rail_flags & TF_FLIPPED) != 0;
}

/** The parts that come and go with one vehicle of a train; all parts of any other vehicle. */
std::vector<Vehicle *> GetPartsOfVehicle(Vehicle *v, bool whole_chain)
{
	std::vector<Vehicle *> parts = {v};
	Train *t = whole_chain ? nullptr : Train::From(v);
	for (Vehicle *part = v->Next(); part != nullptr; part = part->Next()) {
		// A vehicle that isn't an articulated part is the next one of the train. For other types
		// and whole chains `t` is null, and the walk goes on to the end.
		if (t != nullptr && !Train::From(part)->IsArticulatedPart()) break;
		parts.push_back(part);
	}
	// The other head is no articulated part, so the walk above can't have collected it.
	if (t != nullptr && t->partner_head != nullptr) parts.push_back(t->partner_head);
	return parts;
}

} // namespace

CommandCost BuildReplacementVehicle(const Vehicle *old, Vehicle **new_vehicle, bool part_of_chain)
{
	*new_vehicle = nullptr;
	const EngineID engine = GetNewEngineType(old, Company::Get(_current_company));
	// Having no successor is a success, here and below, so callers must look at `*new_vehicle` as
	// well as at the result.
	if (engine == INVALID_ENGINE) return CommandCost();
	const CargoID cargo = GetNewCargoType(old, engine, part_of_chain);
	if (cargo == INVALID_CARGO) return CommandCost();

	// Bought even in a test, because the refit below needs a vehicle that exists.
	CommandCost cost = DoCommand(old->tile, VehicleToBuild{engine}, DCF_REPLACE_NOW, _veh_build_proc_table[old->type]);
	if (cost.Failed()) return cost;
	Vehicle *v = Vehicle::Get(_new_vehicle_id);

	const CommandCost refitted = RefitLike(Vehicle::Get(old->index), v, cargo);
	if (refitted.Failed()) {
		// `*new_vehicle` is still null, so the caller couldn't sell this one: it has to go here.
		SellReplacedVehicle(v, DCF_EXECUTE);
		return refitted;
	}
	cost.AddCost(refitted);
	if (IsFlipped(old)) DoCommand(0, TrainToTurn{v->index, true}, DCF_EXECUTE, CMD_REVERSE_TRAIN_DIRECTION);
	*new_vehicle = v;
	return cost;
}

CommandCost SellReplacedVehicle(const Vehicle *v, DoCommandFlag flags)
{
	const VehicleToSell order{.vehicle = v->index, .with_rest = false};
	return DoCommand(0, order, flags, _veh_sell_proc_table[v->type]);
}

CommandCost StartStopVehicle(const Vehicle *v, bool ask_addon)
{
	const VehicleToStartStop order{.vehicle = v->index, .ask_addon = ask_addon};
	return DoCommand(0, order, DCF_REPLACE_NOW, CMD_START_STOP_VEHICLE);
}

CommandCost MoveVehicle(const Train *part, const Train *behind, DoCommandFlag flags, bool with_rest)
{
	const VehicleID place = behind == nullptr ? INVALID_VEHICLE : behind->index;
	return DoCommand(0, TrainPartToMove{part->index, place, with_rest}, flags, CMD_MOVE_RAIL_VEHICLE);
}

/** Vehicles without a list don't get one: sharing would make an empty one that stays behind. */
static CommandCost ShareOrdersAndGroup(const Vehicle *old_head, const Vehicle *new_head)
{
	if (old_head->orders != nullptr) {
		const OrdersToClone orders{new_head->index, old_head->index, CO_SHARE};
		const CommandCost shared = DoCommand(0, orders, DCF_EXECUTE, CMD_CLONE_ORDER);
		if (shared.Failed()) return shared;
	}
	const VehicleToGroup group{old_head->group, new_head->index};
	return DoCommand(0, group, DCF_EXECUTE, CMD_ADD_VEHICLE_GROUP);
}

CommandCost CopyHeadSpecificThings(Vehicle *old_head, Vehicle *new_head, DoCommandFlag flags)
{
	// A front that stays has its orders and group already.
	if (old_head != new_head) {
		const CommandCost joined = ShareOrdersAndGroup(old_head, new_head);
		if (joined.Failed()) return joined;
	}

	// Starting it shows whether the add-on objects. The second call stops it again without asking,
	// so a refusal can't leave it running.
	const CommandCost started = StartStopVehicle(new_head, true);
	if (started.Failed()) return started;
	StartStopVehicle(new_head, false);
	// A test ends here: selling the new vehicle wouldn't bring back the windows changed below.
	if ((flags & DCF_EXECUTE) == 0 || old_head == new_head) return CommandCost();

	if (!old_head->name.empty()) {
		DoCommand(0, NewName{new_head->index, old_head->name}, DCF_REPLACE_NOW, CMD_RENAME_VEHICLE);
	}
	TakeOverService(new_head, old_head);
	AskAddOnsAgain(new_head); // it has its number now
	// Windows and news are found by the old index, so `old_head` must still exist.
	ChangeVehicleViewports(old_head->index, new_head->index);
	ChangeVehicleViewWindow(old_head->index, new_head->index);
	ChangeVehicleNews(old_head->index, new_head->index);
	return CommandCost();
}

void TransferCargo(Vehicle *old, Vehicle *new_head, bool part_of_chain)
{
	const std::vector<Vehicle *> targets = GetPartsOfVehicle(new_head, part_of_chain);
	for (Vehicle *source : GetPartsOfVehicle(old, false)) {
		for (Vehicle *target : targets) {
			// Counted anew for each pair, as an earlier source may have filled this target.
			const unsigned load = target->cargo.Count();
			if (source->cargo.Empty() || target->cargo_type != source->cargo_type) continue;
			// Must precede the subtraction, which is unsigned and would wrap round for an overfull
			// target.
			if (load >= target->cargo_capacity) continue;
			// With 30 units in the source and 5 of 20 in the target, 15 move; the other 15 wait
			// for the next target that suits.
			const unsigned amount = std::min<unsigned>(source->cargo.Count(), target->cargo_capacity - load);
			source->cargo.MoveTo(&target->cargo, amount, MOVE_UNLOAD, nullptr);
		}
	}
	Train *train = Train::From(new_head);
	if (part_of_chain && train != nullptr) train->ConsistChanged(true);
}
