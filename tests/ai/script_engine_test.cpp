/**
 * How the game calls methods of a script's objects, also while the script waits.
 */
#include "ai/script_engine.h"

#include <gtest/gtest.h>

#include "script/scrapi.h"

namespace {

/** An engine with one object, `player`. */
class ScriptCalls : public testing::Test {
protected:
	// Wraps the members in a class, runs its definition and keeps one object of it. A failed
	// ASSERT leaves just this method, and the test goes on with an unset player.
	void Define(const std::string &members)
	{
		ScrVM *v = this->engine.GetVM();
		const std::string source = "class Player { " + members + " }";
		ASSERT_EQ(scr_compilebuffer(v, source.data(), static_cast<int32_t>(source.size()), "player", true), SCR_OK);
		// The root table becomes `this` for the compiled code, so the class lands where it can be
		// found by name.
		scr_pushroottable(v);
		ASSERT_EQ(scr_call(v, 1, false, true, -1), SCR_OK);
		// The call leaves the compiled function on the stack, and it has to go for the stack to be
		// empty again.
		scr_poptop(v);
		this->player = this->engine.CreateClassInstance("Player", this->controller);
	}

	std::string told;
	AIObject controller;
	// Members are destroyed in reverse order, so `told` and `controller`, declared earlier,
	// outlive the engine that uses them.
	ScriptEngine engine{[this](bool, const char *text) { this->told += text; }};
	tagScrObject player;
};

TEST_F(ScriptCalls, TakeResultsOfTheRightTypeOnly)
{
	Define("function yes() { return true } function one() { return 1 } function text() { return \"text\" }"
		   "function endless() { while (true) {} } function wrong() { return this.missing }");
	EXPECT_EQ(this->engine.CallBoolMethod(this->player, "yes", 100), true);
	// Nothing is converted: 1 is not taken for true, nor a text for a number.
	EXPECT_EQ(this->engine.CallBoolMethod(this->player, "one", 100), std::nullopt);
	EXPECT_EQ(this->engine.CallIntegerMethod(this->player, "one", 100), 1);
	EXPECT_EQ(this->engine.CallIntegerMethod(this->player, "text", 100), std::nullopt);
	EXPECT_EQ(this->engine.CallStringMethod(this->player, "text", 100), "text");
	EXPECT_EQ(this->engine.CallStringMethod(this->player, "missing", 100), std::nullopt);
	EXPECT_FALSE(this->engine.MethodExists(this->player, "missing"));
	// Wrong types and missing methods are reported by the empty result alone, without a message.
	EXPECT_EQ(this->told, "");

	// The limit of 100 ends the loop with an error. A method called for its result must not be
	// left suspended.
	EXPECT_EQ(this->engine.CallIntegerMethod(this->player, "endless", 100), std::nullopt);
	EXPECT_FALSE(this->engine.IsSuspended());
	EXPECT_NE(this->told.find("the function takes too long"), std::string::npos);
	EXPECT_EQ(this->engine.CallIntegerMethod(this->player, "wrong", 100), std::nullopt);
	EXPECT_NE(this->told.find("the index 'missing' does not exist"), std::string::npos);
	// Failed calls have to clean up the stack too.
	EXPECT_EQ(scr_gettop(this->engine.GetVM()), 0);
}

TEST_F(ScriptCalls, LeaveAScriptThatWaitsWhereItIs)
{
	this->engine.AddMethod(
		"wait",
		[](ScrVM *) -> int32_t {
			throw AI_VMSuspend{1, {}};
		},
		".");
	Define("found = 0; function start(n) { found = n + ::wait(); ::wait(); while (true) {} }"
		   "function save() { return found } ");
	// Pushes the arguments and returns how many there are; here n becomes 30.
	const auto start = [this] {
		scr_pushinteger(this->engine.GetVM(), 30);
		return 1;
	};
	EXPECT_THROW(this->engine.CallMethod(this->player, "start", 1000, start), AI_VMSuspend);
	// The script stands inside the first wait, so the sum is not stored yet. Calling save must not
	// disturb it there.
	EXPECT_EQ(this->engine.CallIntegerMethod(this->player, "save", -1), 0);
	// This becomes the result of the first wait, so found is 30 + 12 = 42 when the second wait is
	// reached.
	this->engine.InsertResult(12);
	EXPECT_THROW(this->engine.Resume(1000), AI_VMSuspend);
	EXPECT_EQ(this->engine.CallIntegerMethod(this->player, "save", -1), 42);
	// Now the limit runs out in the endless loop. The script is still alive then, and the error
	// below is what ends it.
	EXPECT_TRUE(this->engine.Resume(1000));
	this->engine.ResumeError("enough");
	EXPECT_FALSE(this->engine.IsSuspended());
	EXPECT_NE(this->told.find("Your script made an error: enough"), std::string::npos);
}

} // namespace
