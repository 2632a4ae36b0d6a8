/*
 * Runs one line of script at a time in an engine of its own and gathers what came of it. Run()
 * wraps the line in a function and calls it through Advance(), which keeps the details of a
 * suspension in the pause member. Run() then serves the network and resumes until the engine is no
 * longer suspended, and takes the answer or the mistake from the stack.
 */
#include "support/script_line.h"

#include <utility>

#include "ai/api/ai_error.h"
#include "command/acting.h"
#include "network/network_func.h"
#include "script/scrapi.h"
#include "script/scrvm.h"

ScriptLine::ScriptLine(CompanyID company)
	: storage(company), engine([this](bool, const char *text) { this->printed += text; })
{
	this->storage.engine = &this->engine;
	RegisterAPI(this->engine);
}

/** Lets the script go on until it ends or waits. */
template <class Step>
void ScriptLine::Advance(const Step &step)
{
	try {
		step();
		// A step can end without an exception and still have asked for sleep; taking the ticks
		// sets them to 0, so the next turn does not count them again.
		this->pause = {std::exchange(this->storage.sleep_ticks, 0), {}};
	} catch (const AI_VMSuspend &pause) {
		this->pause = pause;
	} catch (const AI_FatalError &error) {
		this->engine.ResumeError(error.text);
		this->engine.CrashOccurred();
	}
}

/** The value on top of the stack. */
std::string ScriptLine::TakeText()
{
	ScrVM *v = this->engine.GetVM();
	std::string result = "null";
	if (scr_gettype(v, -1) != SCRT_NULL) {
		const char *text;
		scr_tostring(v, -1);
		scr_getstring(v, -1, &text);
		result = text;
	}
	return result;
}

ScriptOutcome ScriptLine::Run(const std::string &line)
{
	const ActAs company(this->storage.company);
	this->storage.last_error = AIError::ERR_NONE;
	this->storage.do_command_costs = 0;
	this->engine.ResetCrashed();

	ScriptOutcome outcome;
	ScrVM *v = this->engine.GetVM();
	const int32_t top = scr_gettop(v);
	const int64_t budget = v->_ops_budget;
	// "1 + 2" becomes "return 1 + 2", while "x <- 5; return 0" stays as it is.
	const std::string body = line.find("return ") == std::string::npos ? "return " + line : line;
	const std::string source = "local line = function() { " + body + " }\nanswer <- line()";
	if (scr_compilebuffer(v, source.data(), static_cast<int32_t>(source.size()), "line", true) == SCR_OK) {
		scr_pushroottable(v);
		this->Advance([&] {
			if (scr_call(v, 1, false, true, -1) != SCR_OK) this->engine.CrashOccurred();
		});
	}
	while (this->engine.IsSuspended()) {
		// Counted before Advance(), which overwrites the pause.
		outcome.turns += this->pause.sleep_ticks;
		while (this->storage.awaited) NetworkGameLoop();
		this->Advance([&] {
			if (this->pause.resume_callback) this->engine.InsertResult(this->pause.resume_callback());
			this->engine.Resume(-1);
		});
	}

	if (this->engine.HasScriptCrashed()) {
		scr_getlasterror(v);
		outcome.mistake = this->TakeText();
	} else {
		scr_pushroottable(v);
		scr_pushstring(v, "answer");
		scr_get(v, -2);
		outcome.answer = this->TakeText();
	}
	// Drops all that was pushed since the start, also by TakeText().
	scr_settop(v, top);
	outcome.error = AIError::GetLastErrorString();
	outcome.cost = this->storage.do_command_costs;
	outcome.instructions = budget - v->_ops_budget;
	outcome.printed = std::exchange(this->printed, {});
	return outcome;
}
