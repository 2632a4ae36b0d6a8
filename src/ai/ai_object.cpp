/*
 * Holds the storage of each company's script and takes the script's commands to the game. A
 * storage enters itself in a table by company when it is made and leaves it when it goes;
 * `GetStorage` finds it through `_current_company`. `DoCommand` checks that the script may wait,
 * gives the command, and throws `AI_VMSuspend` unless the command was refused or only estimated.
 * The outcome is written to the storage at once, or by `CcAI` when the network brings it back, and
 * the callbacks read it from there.
 */
#include "ai/ai_object.h"

#include <array>
#include <cassert>

#include "ai/ai_storage.h"
#include "ai/api/ai_error.h"
#include "ai/script_engine.h"
#include "command/acting.h"
#include "command/command_func.h"
#include "command/command_procs.h"
#include "command/outside.h"
#include "vehicle/group.h"
#include "vehicle/vehicle_cmd.h"

namespace {

std::array<AIStorage *, MAX_COMPANIES> _storages;

/** Notes how a command ended, for the script to ask. */
void RecordResult(AIStorage &storage, const CommandCost &result)
{
	const bool succeeded = result.Succeeded();
	storage.last_command_res = succeeded;
	storage.last_error = succeeded ? AIError::ERR_NONE : AIError::StringToError(result.GetErrorMessage());
	// After a failure these get the invalid ids, so that a callback can't pick up what an earlier
	// command has made.
	storage.new_vehicle_id = succeeded ? _new_vehicle_id : INVALID_VEHICLE;
	storage.new_sign_id = succeeded ? _new_sign_id : INVALID_SIGN;
	storage.new_group_id = succeeded ? _new_group_id : INVALID_GROUP;
	if (succeeded) storage.do_command_costs += result.GetCost();
}

} // namespace

AIStorage::AIStorage(CompanyID company) : company(company)
{
	// One storage for a company at a time: the old one must be gone before the next is made, or
	// its destructor would take the new one out of the table.
	assert(_storages[company] == nullptr);
	_storages[company] = this;
}

AIStorage::~AIStorage() { _storages[this->company] = nullptr; }

AIStorage *AIStorage::Find(CompanyID company) { return company < MAX_COMPANIES ? _storages[company] : nullptr; }

AIStorage &AIObject::GetStorage()
{
	AIStorage *storage = AIStorage::Find(_current_company);
	assert(storage != nullptr);
	return *storage;
}

bool AIObject::CanSuspend()
{
	const AIStorage &storage = GetStorage();
	return storage.allow_do_command && storage.engine != nullptr && storage.engine->CanSuspend();
}

bool AIObject::DoCommand(CommandContainer command, const ResumeCallback &callback)
{
	if (!CanSuspend()) {
		throw AI_FatalError{"You are not allowed to execute any DoCommand (even indirect) in your constructor, Save(), "
							"Load(), and any valuator."};
	}

	AIStorage &storage = GetStorage();
	// An estimate changes only the last error and the sum of costs. It returns to the script at
	// once, without a wait.
	const bool estimate_only = !storage.execute_commands;
	command.callback = CcAI;
	const CommandCost result = DoCommandPInternal(command, estimate_only);
	if (result.Failed()) {
		storage.last_error = AIError::StringToError(result.GetErrorMessage());
		return false;
	}
	if (estimate_only) {
		storage.last_error = AIError::ERR_NONE;
		storage.do_command_costs += result.GetCost();
		return true;
	}

	if (_networking) {
		// The outcome isn't known yet. These three values let `CcAI` recognise the command when it
		// comes back.
		storage.awaited = {command.tile, command.p1, command.p2};
	} else {
		RecordResult(storage, result);
	}
	throw AI_VMSuspend{static_cast<int32_t>(storage.do_command_delay), callback};
}

LateAnswer AIObject::DoCommandReturn() { return GetStorage().last_command_res; }
LateAnswer AIObject::DoCommandReturnVehicleID() { return GetStorage().new_vehicle_id; }
LateAnswer AIObject::DoCommandReturnSignID() { return GetStorage().new_sign_id; }
LateAnswer AIObject::DoCommandReturnGroupID() { return GetStorage().new_group_id; }

/** A script's command comes back from the network. Meanwhile the script may have gone, or made way for another. */
void CcAI(const CommandCost &result, const CommandContainer &command)
{
	AIStorage *storage = AIStorage::Find(_current_company);
	if (storage == nullptr || storage->awaited != AwaitedCommand{command.tile, command.p1, command.p2}) return;
	// From here on nothing is awaited, so a second answer with the same values is dropped.
	storage->awaited.reset();
	RecordResult(*storage, result);
}
