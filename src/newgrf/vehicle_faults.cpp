/** Vehicles of add-ons that don't do what their add-on promised. */
#include "base/log.h"
#include "command/command_func.h"
#include "command/outside.h"
#include "command/pause.h"
#include "newgrf/vehicles.h"
#include "text/strings_func.h"
#include "window/error.h"

/** A text without its colour, for the log. */
static std::string GetPlainText(StringID text)
{
	constexpr size_t COLOUR_CODE = 3; ///< bytes
	const std::string whole = GetString(text);
	return whole.size() > COLOUR_CODE ? whole.substr(COLOUR_CODE) : std::string();
}

static void SetParameters(const GRFConfig *config, EngineID engine)
{
	SetDParamStr(0, config->name);
	SetDParam(1, engine);
}

void ShowNewGrfVehicleError(EngineID engine, StringID part1, StringID part2, GRFBugs bug_type, bool critical)
{
	GRFConfig *config = GetGRFConfig(GetEngineGRFID(engine));
	if ((config->bugs & bug_type) == 0) {
		config->bugs |= bug_type;
		SetParameters(config, engine);
		ShowErrorMessage(part1, part2, 0, 0, true);
		/* Mostly a command has found the fault. It goes on, so this one is part of it. */
		const PauseChange pause{critical ? PM_PAUSED_ERROR : PM_PAUSED_NORMAL, true};
		if (!_networking) DoCommand(0, pause, DCF_EXECUTE, CMD_PAUSE);
	}

	SetParameters(config, engine);
	DEBUG(grf, 0, "%s", GetPlainText(part1).c_str());
	SetParameters(config, engine);
	DEBUG(grf, 0, "%s", GetPlainText(part2).c_str());
}
