/**
 * A company's script that does what it is told, a line at a time:
 *
 *     ScriptLine script(company->index);
 *     EXPECT_EQ(script.Run("AISign.BuildSign(70, \"here\")").answer, "0");
 *
 * Lines keep what they store in the root table (`list <- AIList()`). With a SlowNetwork, commands come back late and
 * the game ticks on meanwhile; else they are done at once.
 */
#pragma once

#include <string>

#include "ai/ai_storage.h"
#include "ai/script_engine.h"

/** What became of a line. */
struct ScriptOutcome {
	std::string answer;  ///< the line's value as a text
	std::string error;   ///< the name of the last error; "ERR_NONE" when all went well
	std::string mistake; ///< what the engine has against the line, which then has no answer
	std::string printed;
	Money cost = 0;           ///< of all its commands, or what they would cost
	int turns = 0;            ///< for which the script slept or waited
	int64_t instructions = 0; ///< of its budget
};

class ScriptLine {
public:
	explicit ScriptLine(CompanyID company);
	~ScriptLine() { this->storage.engine = nullptr; }

	/** An expression, or statements with a `return`. */
	ScriptOutcome Run(const std::string &line);

	AIStorage storage;
	ScriptEngine engine;

private:
	template <class Step>
	void Advance(const Step &step);
	std::string TakeText();

	std::string printed;
	AI_VMSuspend pause;
};
