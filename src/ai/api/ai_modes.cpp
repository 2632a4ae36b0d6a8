/*
 * Switches between trying and executing commands, and counts their costs, for as long as a script
 * holds an object. Each object swaps its own value into the storage of the company when it is made
 * and puts the earlier value back when it goes, so that they nest like a stack.
 */
#include "ai/api/ai_modes.h"

#include <utility>

#include "ai/ai_storage.h"
#include "ai/script_convert.h"

namespace {

constexpr ScriptMember TEST_MODE[] = {CONSTRUCTOR(AITestMode)};
constexpr ScriptMember EXEC_MODE[] = {CONSTRUCTOR(AIExecMode)};
constexpr ScriptMember ACCOUNTING[] = {
	CONSTRUCTOR(AIAccounting),
	METHOD(AIAccounting, GetCosts),
	METHOD(AIAccounting, ResetCosts),
};

} // namespace

const ApiClass AITestMode::script_class("AITestMode", TEST_MODE);
const ApiClass AIExecMode::script_class("AIExecMode", EXEC_MODE);
const ApiClass AIAccounting::script_class("AIAccounting", ACCOUNTING);

AIMode::AIMode(bool execute_commands, const char *needed)
	: storage(GetStorage()),
	  needed(needed),
	  saved_mode(std::exchange(this->storage.execute_commands, execute_commands)),
	  saved_object(std::exchange(this->storage.mode_object, this))
{
}

AIMode::~AIMode()
{
	// Only the latest mode may restore the state; otherwise an older one would overwrite the mode
	// still in force. Once the engine is gone the order no longer matters.
	if (this->WhyNeeded() != nullptr) return;
	this->storage.execute_commands = this->saved_mode;
	this->storage.mode_object = this->saved_object;
}

/** A dead script drops its objects in any order. */
const char *AIMode::WhyNeeded() const
{
	return this->storage.engine == nullptr || this->storage.mode_object == this ? nullptr : this->needed;
}

AITestMode::AITestMode()
	: AIMode(false, "AITestmode object was removed while it was not the latest AI*Mode object created.")
{
}

AIExecMode::AIExecMode()
	: AIMode(true, "AIExecMode object was removed while it was not the latest AI*Mode object created.")
{
}

AIAccounting::AIAccounting() : storage(GetStorage()), saved_costs(std::exchange(this->storage.do_command_costs, 0)) {}

// With 500 counted before and 200 within this object, the count goes back to 500, not to 700.
AIAccounting::~AIAccounting() { this->storage.do_command_costs = this->saved_costs; }

Money AIAccounting::GetCosts() { return this->storage.do_command_costs; }

void AIAccounting::ResetCosts() { this->storage.do_command_costs = 0; }
