/**
 * The command that replaces an old vehicle in a depot by a new one.
 *
 * Invariant: the execution sees the same random numbers as the test before it, and so does exactly the same.
 */
#include <vector>

#include "base/random_func.h"
#include "catalogue/texts/error.h"
#include "command/acting.h"
#include "command/command_procs.h"
#include "command/command_type.h"
#include "company/company_base.h"
#include "company/company_func.h"
#include "vehicle/autoreplace.h"
#include "vehicle/replacement.h"
#include "vehicle/train/train.h"
#include "vehicle/vehicle_cmd.h"

namespace {

/** Replaces a single vehicle: anything but a train, or one that stands without an engine in front. */
CommandCost ReplaceSingle(Vehicle **vehicle, DoCommandFlag flags, bool *nothing_to_do)
{
	Vehicle *old = *vehicle;
	Vehicle *v;
	const bool is_primary = old->IsPrimaryVehicle();
	CommandCost cost(EXPENSES_NEW_VEHICLES);
	cost.AddCost(BuildReplacementVehicle(old, &v, is_primary));
	if (cost.Failed() || v == nullptr) return cost;
	*nothing_to_do = false;

	const bool execute = (flags & DCF_EXECUTE) != 0;
	if (is_primary) {
		cost.AddCost(CopyHeadSpecificThings(old, v, flags));
	} else if (execute) {
		MoveVehicle(Train::From(v), Train::From(old), DCF_EXECUTE, false);
	}
	if (execute && cost.Succeeded()) {
		TransferCargo(old, v, is_primary);
		*vehicle = v;
	}
	if (cost.Succeeded()) cost.AddCost(SellReplacedVehicle(old, flags));
	if (!execute) SellReplacedVehicle(v, DCF_EXECUTE);
	return cost;
}

CommandCost Replace(Vehicle **v, DoCommandFlag flags, bool *nothing_to_do)
{
	Train *train = Train::From(*v);
	if (train == nullptr || !train->IsFrontEngine()) return ReplaceSingle(v, flags, nothing_to_do);
	const bool keep_length = Company::Get(_current_company)->settings.renew_keep_length;
	const CommandCost cost = ReplaceTrain(&train, flags, keep_length, nothing_to_do);
	*v = train;
	return cost;
}

/** How fast each part of a vehicle was when it was last in front; parts of trains are for a moment in a test. */
class SpeedsOfParts {
public:
	explicit SpeedsOfParts(Vehicle *front)
	{
		for (Vehicle *v = front; v != nullptr; v = v->Next()) this->parts.push_back({v, v->max_speed, v->acceleration});
	}
	void Restore() const
	{
		for (const Part &part : this->parts) {
			part.v->max_speed = part.max_speed;
			part.v->acceleration = part.acceleration;
		}
	}

private:
	struct Part {
		Vehicle *v;
		uint16_t max_speed;
		uint8_t acceleration;
	};
	std::vector<Part> parts;
};

/** Does it and takes it back, which tells what it costs. */
CommandCost TestReplacement(Vehicle *v, DoCommandFlag flags, bool *nothing_to_do)
{
	const Randomizer random = _random;
	const Randomizer interactive_random = _interactive_random;
	const SpeedsOfParts speeds(v->First());
	const CommandCost cost = Replace(&v, flags & ~DCF_EXECUTE, nothing_to_do);
	speeds.Restore();
	_random = random;
	_interactive_random = interactive_random;
	return cost;
}

/** Whether players can have it replaced on its own. */
bool IsReplaceable(const Vehicle *v)
{
	if (!v->IsInDepot() || v->IsCrashed()) return false;
	const Train *t = Train::From(v);
	if (t == nullptr) return v->IsPrimaryVehicle();
	if (t->IsArticulatedPart() || t->IsRearDualheaded()) return false;
	return t->IsFrontEngine() || !t->First()->IsFrontEngine();
}

bool HasSomethingToReplace(const Vehicle *v)
{
	const Company *c = Company::Get(_current_company);
	const Train *t = Train::From(v);
	if (t == nullptr || !t->IsFrontEngine()) return GetNewEngineType(v, c) != INVALID_ENGINE;
	while (t != nullptr && GetNewEngineType(t, c) == INVALID_ENGINE) t = t->GetNextUnit();
	return t != nullptr;
}

} // namespace

CommandCost CmdAutoreplaceVehicle(TileIndex, DoCommandFlag flags, const OneVehicle &wish)
{
	Vehicle *v = Vehicle::GetIfValid(wish.vehicle);
	if (v == nullptr) return CMD_ERROR;
	const CommandCost owned = CheckOwnership(v->owner);
	if (owned.Failed()) return owned;
	if (!IsReplaceable(v)) return CMD_ERROR;
	if (!HasSomethingToReplace(v)) return CommandCost(TXT_ERROR_NOTHING_TO_REPLACE);

	CommandCost cost(EXPENSES_NEW_VEHICLES);
	const bool was_running = v->IsPrimaryVehicle() && !v->IsStopped();
	const uint16_t speed = v->speed;
	if (was_running) cost.AddCost(StartStopVehicle(v, true));
	if (cost.Failed()) return cost;

	bool nothing_to_do = true;
	cost.AddCost(TestReplacement(v, flags, &nothing_to_do));
	if ((flags & DCF_EXECUTE) != 0 && cost.Succeeded()) Replace(&v, flags, &nothing_to_do);
	if (was_running) cost.AddCost(StartStopVehicle(v, false));
	if (v->index == wish.vehicle) v->speed = speed; // ships pass through depots
	return cost.Succeeded() && nothing_to_do ? CommandCost(TXT_ERROR_NOTHING_TO_REPLACE) : cost;
}
