/*
 * Gives a script its sense of time, its settings and its log. The turn count, the delay after
 * commands and the length of a sleep lie in the storage that GetStorage returns. Sleep only notes
 * there how long to wait; the script stops when FallAsleep then suspends its machine.
 */
#include "ai/api/ai_controller.h"

#include "ai/ai_config.h"
#include "ai/api/ai_log.h"
#include "ai/script_convert.h"
#include "base/version.h"
#include "command/acting.h"

namespace {

/** Scripts sleep so often that the exception by which commands make them wait would be most of what they cost. */
int32_t FallAsleep(ScrVM *v)
{
	// The turns are argument 2, the "i" in the mask ".i". They must be stored before the machine
	// is suspended.
	AIController::Sleep(ScrConvert::GetInteger(v, 2));
	return scr_suspendvm(v);
}

constexpr ScriptMember MEMBERS[] = {
	METHOD(AIController, GetTick),
	METHOD(AIController, SetCommandDelay),
	ScrConvert::Row("Sleep", FallAsleep, ".i"),
	METHOD(AIController, GetSetting).WithMask(".s"),
	METHOD(AIController, GetVersion),
	METHOD(AIController, Print).WithMask(".bs"),
};

} // namespace

const ApiClass AIController::script_class("AIController", MEMBERS);

uint32_t AIController::GetTick() { return GetStorage().tick_count; }

void AIController::SetCommandDelay(int32_t ticks)
{
	// Zero and negative delays are ignored without a warning, and the earlier delay stays.
	if (ticks > 0) GetStorage().do_command_delay = ticks;
}

void AIController::Sleep(int32_t ticks)
{
	if (!CanSuspend()) {
		throw AI_FatalError{"You are not allowed to call Sleep in your constructor, Save(), Load(), and any valuator."};
	}
	// Sleep(0) and Sleep(-5) both log a warning and wait for one turn.
	if (ticks <= 0) {
		AILog::Warning("Sleep() value should be > 0. Assuming value 1.");
		ticks = 1;
	}
	GetStorage().sleep_ticks = ticks;
}

int32_t AIController::GetSetting(const std::string &name)
{
	return AIConfig::GetConfig(_current_company, SETTING_SOURCE_GAME).GetSetting(name);
}

uint32_t AIController::GetVersion() { return _quarvex_newgrf_version; }

void AIController::Print(bool is_error, const std::string &message)
{
	AILog::Log(is_error ? AILogType::ENGINE : AILogType::PRINT, message);
}
