/**
 * Small things that scripts ask for: dates, settings, random numbers, sleep.
 */
#include "base/random_func.h"
#include "command/outside.h"
#include "settings/game_settings.h"
#include "support/company_world.h"
#include "support/script_line.h"

namespace {

// Asks a script small questions about the state of the game and compares the answers with values
// that the test sets beforehand. Each test makes its own script for the company, and several lines
// may run in it one after the other. Dates and settings are compared exactly, sleep is measured in
// the turns that a line takes, and random answers are counted over a thousand tries.
class ScriptQuestions : public CompanyAndRival {};

TEST_F(ScriptQuestions, AboutDatesAndSettingsAreAnswered)
{
	// The game counts months from 0 and scripts count from 1, so month 4 here is read by the
	// script as 5, in May.
	SetDate(ConvertYMDToDate(1950, 4, 17));
	_settings_game.difficulty.max_loan = 300'000;
	_settings_game.ai.ai_disable_veh_ship = true;
	this->company->settings.engine_renew_months = -7;
	// A day up to 31 may run over into the next month: 30 February 2000 is 1 March, as that
	// February has 29 days. Day 32, months 0 and 13, and years outside the calendar give -1
	// instead. A setting is found with or without its section, as max_loan shows, but the server's
	// password is answered as if it were unknown.
	constexpr std::pair<const char *, const char *> CASES[] = {
		{"local d = AIDate.GetCurrentDate(); return AIDate.GetDayOfMonth(d) + \".\" + AIDate.GetMonth(d) + \".\" + "
		 "AIDate.GetYear(d)",
			"17.5.1950"},
		{"AIDate.GetDate(1950, 5, 17) == AIDate.GetCurrentDate()", "true"},
		{"AIDate.GetDate(2000, 2, 30) == AIDate.GetDate(2000, 3, 1)", "true"},
		{"AIDate.GetDate(2000, 13, 1)", "-1"},
		{"AIDate.GetDate(2000, 0, 1)", "-1"},
		{"AIDate.GetDate(2000, 1, 32)", "-1"},
		{"AIDate.GetDate(-1, 1, 1)", "-1"},
		{"AIDate.GetDate(5000001, 1, 1)", "-1"},
		{"AIDate.GetMonth(-1)", "-1"},
		{"AIDate.GetMonth(0) + AIDate.GetYear(0)", "1"},
		{"AIGameSettings.GetValue(\"difficulty.max_loan\")", "300000"},
		{"AIGameSettings.GetValue(\"max_loan\")", "300000"},
		{"AIGameSettings.GetValue(\"company.engine_renew_months\")", "-7"},
		{"AIGameSettings.GetValue(\"ai.ai_disable_veh_ship\")", "1"},
		{"AIGameSettings.GetValue(\"network.server_password\")", "-1"},
		{"AIGameSettings.IsValid(\"no.such_thing\")", "false"},
		{"AIGameSettings.IsDisabledVehicleType(2)", "true"},
		{"AIGameSettings.IsDisabledVehicleType(0)", "false"},
		{"AIGameSettings.IsDisabledVehicleType(255)", "true"},
	};
	ScriptLine script(this->company->index);
	for (const auto &[line, answer] : CASES) {
		const ScriptOutcome outcome = script.Run(line);
		EXPECT_EQ(outcome.answer, answer) << line << outcome.mistake;
	}
}

TEST_F(ScriptQuestions, ForSleepAreGranted)
{
	ScriptLine script(this->company->index);
	// The variable starts as 1, so the null in the end must have come from Sleep and not from a
	// line that went on without it.
	const ScriptOutcome slept = script.Run("local answer = 1; answer = AIController.Sleep(5); return answer");
	EXPECT_EQ(slept.turns, 5);
	EXPECT_EQ(slept.answer, "null");
	// A negative time is no error, but still costs one turn.
	EXPECT_EQ(script.Run("AIController.Sleep(-5)").turns, 1);
}

TEST_F(ScriptQuestions, ToTheDiceAreAnsweredFairly)
{
	// A fixed seed makes the draws the same at each run, so the tolerance of 50 below can't fail
	// now and then by bad luck.
	SetRandomSeed(1);
	ScriptLine script(this->company->index);
	// Gives how often a condition held in 1000 tries. The loop is in the script, so all the tries
	// are made within one line.
	const auto count = [&](const std::string &call) {
		return std::stoi(
			script.Run("local n = 0; for (local i = 0; i < 1000; i++) if (" + call + ") n++; return n").answer);
	};
	EXPECT_NEAR(count("AIBase.Chance(1, 4)"), 250, 50);
	// 300000 of 400000 is three in four, hence 750. Both numbers are above 65535, so cutting them
	// to 16 bits would show.
	EXPECT_NEAR(count("AIBase.ChanceItem(5, 300000, 400000)"), 750, 50);
	EXPECT_EQ(count("AIBase.Chance(1, 1)"), 1000);
	EXPECT_EQ(count("AIBase.Chance(0, 10)"), 0);
	// A chance out of 0 is never met, and must not end in a division by zero.
	EXPECT_EQ(count("AIBase.Chance(1, 0)"), 0);
	EXPECT_NEAR(count("AIBase.RandRange(10) < 3"), 300, 50);
	EXPECT_EQ(count("AIBase.RandRange(0) == 0 && AIBase.RandRangeItem(7, 1) == 0"), 1000);

	/* In a network game the numbers that all players draw stay as they are. */
	_networking = true;
	const Randomizer before = _random;
	count("AIBase.Rand() == AIBase.RandItem(1)");
	// The copy was taken before a thousand rounds of drawing, so even one number taken from the
	// shared generator would make the two differ.
	EXPECT_EQ(_random, before);
}

} // namespace
