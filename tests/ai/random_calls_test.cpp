/**
 * A stranger's script calls everything with anything. It gets errors, but neither it nor the game falls, and nothing
 * changes but by commands. Classes that are new take part by themselves.
 */
#include <array>
#include <string>

#include <gtest/gtest.h>

#include "base/random_func.h"
#include "company/company_base.h"
#include "grid/map.h"
#include "saveload/state_hash.h"
#include "support/complete_game.h"
#include "support/script_line.h"
#include "support/sound_world.h"

namespace {

// Writes random script lines from the engine's own tables of classes and methods and runs them in
// a complete game. AnyCall picks a method, and the letters of its type mask decide which arguments
// and objects are put into the text. These texts use `list`, `events` and EventOf, so Prepare must
// have run in the same script. One test runs the lines in test mode and compares hashes of the
// game's state, the other runs them for real and looks for faults at the end.
constexpr int CALLS = 10'000;

class RandomCalls : public testing::Test {
protected:
	void SetUp() override
	{
		PlayCompleteGame();
		// Plenty of money, so that commands don't fail merely for want of it.
		Company::Get(COMPANY_FIRST)->money = 1'000'000'000;
		// The fixed seed repeats the same calls in each run, but a new class or method shifts all
		// the draws.
		this->dice.SetSeed(35);
	}

	unsigned Dice(unsigned sides) { return this->dice.Next(sides); }

	template <size_t N>
	const char *AnyOf(const char *const (&choices)[N])
	{
		return choices[this->Dice(N)];
	}

	std::string Number()
	{
		// Values around the limits of narrower numbers: 256 and 65536, for example, become 0 if
		// they are cut to 8 or 16 bits.
		static constexpr const char *EDGES[] = {"0", "1", "-1", "2", "15", "16", "31", "32", "64", "127", "128", "254",
			"255", "256", "32767", "32768", "65533", "65534", "65535", "65536", "2147483647", "-2147483648"};
		switch (this->Dice(3)) {
			case 0: return this->AnyOf(EDGES);
			case 1: return std::to_string(this->Dice(50));
			// Any tile of the map; the case above gives small numbers, as they suit indices.
			default: return std::to_string(this->Dice(MapSize()));
		}
	}

	/** Mostly what the letter of a type mask asks for. */
	std::string Argument(char letter)
	{
		// Also serves letters without a case of their own, hence the values of other types. The
		// bytes FF and C3 don't form valid UTF-8.
		static constexpr const char *TEXTS[] = {"null", "\"\"", "\"difficulty.max_loan\"", "\"A name\"", "1.5",
			"\"\\xFF\\xC3\"", "\"a name that is much longer than thirty bytes\"", "[]", "{}", "::print", "list"};
		static constexpr const char *ARRAYS[] = {"[]", "[0, 1, 70000, -1]", "[1.5]", "[null]", "[[]]"};
		// `instance()` makes an object without running its constructor, so methods also meet
		// objects that were never set up.
		static constexpr const char *OBJECTS[] = {"list", "AIList()", "AITileList()", "AIVehicleList()", "AISign()",
			"AIEvent(5)", "AIEvent", "AIList.instance()", "events[2]", "events[21]"};
		// One argument in twenty gets a letter drawn anew, which mostly means a wrong type.
		if (this->Dice(20) == 0) letter = "ib.ax"[this->Dice(5)];
		switch (letter) {
			case 'i': return this->Number();
			case 'b': return this->Dice(2) == 0 ? "true" : "false";
			case 'a': return this->AnyOf(ARRAYS);
			case 'x': return this->AnyOf(OBJECTS);
			default: return this->AnyOf(TEXTS);
		}
	}

	/** For a type mask without its first letter. */
	std::string Arguments(std::string_view mask)
	{
		std::string arguments;
		for (char letter : mask) arguments += (arguments.empty() ? "" : ", ") + this->Argument(letter);
		return arguments;
	}

	/** A method of a class, or of one that it has it from. */
	const ScriptMember &AnyMethod(const ScriptClass &script_class)
	{
		// Constants are drawn too and passed over. So every class on the way up needs members, and
		// a method must be within reach, or this never ends.
		while (true) {
			const ScriptClass *owner = &script_class;
			while (owner->parent != nullptr && this->Dice(2) == 0) owner = owner->parent;
			const ScriptMember &member = owner->members[this->Dice(static_cast<unsigned>(owner->members.size()))];
			if (member.kind == ScriptMember::METHOD) return member;
		}
	}

	static const ScriptMember *Find(const ScriptClass &script_class, std::string_view name)
	{
		// The nearest class comes first, so a method hides one of the same name in a parent.
		for (const ScriptClass *owner = &script_class; owner != nullptr; owner = owner->parent) {
			for (const ScriptMember &member : owner->members) {
				if (member.kind == ScriptMember::METHOD && member.name == name) return &member;
			}
		}
		return nullptr;
	}

	std::string Object(const ScriptClass &script_class)
	{
		const std::string name(script_class.name);
		// Classes with Convert mostly get the event that Prepare has stored, because a bare
		// instance would hold none.
		if (Find(script_class, "Convert") != nullptr && this->Dice(10) > 0) return "EventOf(" + name + ')';
		const ScriptMember *constructor = Find(script_class, "constructor");
		if (constructor == nullptr || this->Dice(20) == 0) return name + ".instance()";
		// The first letter of a mask stands for the object itself and takes no argument.
		return name + '(' + this->Arguments(std::string_view(constructor->type_mask).substr(1)) + ')';
	}

	std::string AnyCall()
	{
		const std::vector<const ApiClass *> &classes = ApiClass::GetAll();
		const ApiClass &script_class = *classes[this->Dice(static_cast<unsigned>(classes.size()))];
		const ScriptMember &method = this->AnyMethod(script_class);
		if (method.name == std::string_view("constructor")) return this->Object(script_class);

		if (method.name[0] == '_') { // an operator
			// Operators aren't called by name: the foreach walks the object and the assignment
			// writes to an index.
			return "local o = " + this->Object(script_class) + "; foreach (i, v in o) o[" + this->Argument('i') +
				   "] = " + this->Argument('i') + "; return 0";
		}
		// Without a mask the method gets an object and two arguments of any kind.
		const std::string_view mask = method.type_mask != nullptr ? method.type_mask : "x..";
		const std::string name = std::string(script_class.name) + '.' + method.name;
		// A method that takes a number first can serve as a valuator. The list supplies that
		// number, so a mask ".ii" leaves one further argument to write.
		if (mask.starts_with(".i") && this->Dice(3) == 0) {
			const std::string arguments = this->Arguments(mask.substr(2));
			return "list.Valuate(" + name + (arguments.empty() ? "" : ", ") + arguments + ')';
		}
		const std::string arguments = '(' + this->Arguments(mask.substr(1)) + ')';
		return mask[0] == 'x' ? this->Object(script_class) + '.' + method.name + arguments : name + arguments;
	}

	/** Leaves the script with a list, an event of each type, and a function that finds the one of a class. */
	void Prepare(ScriptLine &script)
	{
		for (int type = AI_ET_SUBSIDY_OFFER; type <= AI_ET_DISASTER_ZEPPELINER_CLEARED; type++) {
			SendScriptEvent(script.storage.company, {.type = static_cast<ScriptEventType>(type)});
		}
		// Events are stored by type, so the length counts different types. EventOf tries each one
		// and passes over those that Convert throws at.
		const ScriptOutcome outcome = script.Run(R"(
			list <- AIList()
			foreach (i in [0, 1, 2, 40, 300, 5000, 65535, -1]) list.AddItem(i, i)
			events <- {}
			while (AIEventController.IsEventWaiting()) {
				local e = AIEventController.GetNextEvent()
				events[e.GetEventType()] <- e
			}
			function EventOf(c) { foreach (e in events) try { return c.Convert(e) } catch (x) {} }
			return events.len())");
		ASSERT_EQ(outcome.answer, "20") << outcome.mistake;
	}

	Randomizer dice;
};

TEST_F(RandomCalls, ChangeNothingInTestMode)
{
	constexpr int BATCH = 200;
	ScriptLine script(COMPANY_FIRST);
	this->Prepare(script);
	// The global `mode` keeps test mode on for all later lines.
	script.Run("mode <- AITestMode(); return 0");
	for (int call = 0; call < CALLS; call += BATCH) {
		const uint64_t before = StateHash();
		std::string calls;
		for (int i = 0; i < BATCH; i++) {
			const std::string line = this->AnyCall();
			// AIExecMode would leave test mode, so changes would be no surprise. Lines dropped
			// here aren't replaced, so a batch may run fewer than 200.
			if (line.find("AIBase.") != std::string::npos || line.find("AIExecMode") != std::string::npos) continue;
			script.Run(line);
			calls += line + '\n';
		}
		// Hashed once for each batch, so a failure narrows the culprit down to the lines listed.
		ASSERT_EQ(StateHash(), before) << "One of these:\n" << calls;
	}
}

TEST_F(RandomCalls, LeaveASoundGame)
{
	ScriptLine script(COMPANY_FIRST);
	this->Prepare(script);
	// Answers and mistakes are ignored here: the calls may fail, as long as the game stays sound.
	for (int call = 0; call < CALLS; call++) script.Run(this->AnyCall());
	EXPECT_EQ(FindFault(), "");
}

} // namespace
