/**
 * How values go between scripts and the game, tried on a class that the game doesn't have.
 */
#include <gtest/gtest.h>

#include "ai/script_convert.h"
#include "script/scrmem.h"
#include "support/script_line.h"

namespace {

/** Counts how many of its kind there are. */
class Probe : public AIObject {
public:
	static const ScriptClass script_class;
	// Raised by the constructor and lowered by the destructor, so a value above 0 after a script
	// line means that something still holds a Probe.
	static inline int count = 0;

	explicit Probe(int32_t value = 0) : value(value) { count++; }
	~Probe() override { count--; }

	static int32_t Signed(int32_t n) { return n; }
	static uint32_t Unsigned(uint32_t n) { return n; }
	static uint16_t Short(uint16_t n) { return n; }
	static uint8_t Byte(uint8_t n) { return n; }
	static bool Not(bool b) { return !b; }
	// Five thousand million doesn't fit in the 32 bits of a script's number, so the answer stops
	// at the nearest end: 2147483647 for sign 1, -2147483648 for sign -1.
	static Money Rich(int32_t sign) { return Money(5'000'000'000) * sign; }
	static std::string Text(const std::string &text) { return text; }
	// An empty optional stands for the script's null in both directions, while other values arrive
	// as text: true comes back as "true".
	static std::optional<std::string> Name(const std::optional<std::string> &name) { return name; }
	static int32_t Sum(const std::vector<int32_t> &numbers)
	{
		int32_t sum = 0;
		for (const int32_t n : numbers) sum += n;
		return sum;
	}
	// Hands over ownership of a new object. An empty pointer for 0 must reach the script as null,
	// not as an instance with nothing in it.
	static std::unique_ptr<Probe> Make(int32_t value) { return value == 0 ? nullptr : std::make_unique<Probe>(value); }
	static void Complain() { throw ScriptError{"no"}; }

	int32_t Get() const { return this->value; }
	void Add(const Probe &other) { this->value += other.value; }
	// Works on the script's stack itself instead of having its parameters converted: the key is at
	// position 2, after the instance, and returning 1 says that one value was pushed as the
	// answer.
	int32_t _get(ScrVM *v)
	{
		scr_pushinteger(v, this->value + ScrConvert::GetInteger(v, 2));
		return 1;
	}

private:
	int32_t value;
};

/** Makes a class, as those of lists that fill themselves. */
void ProbeOfSum(Probe &probe, int32_t a, uint8_t b)
{
	// The probe starts at its default of 0, so the sum is all that it holds. As b is a byte,
	// ProbeOfSum(3, 260) adds 3 and 4 and gives 7.
	probe.Add(Probe(a));
	probe.Add(Probe(b));
}

// Shares the base AIObject with Probe but isn't a Probe, so it shows that an instance is checked
// for its own class and not just for being some game object.
class Stranger : public AIObject {
public:
	static const ScriptClass script_class;
};

constexpr ScriptMember PROBE[] = {
	CONSTRUCTOR(Probe, int32_t),
	METHOD(Probe, Signed),
	METHOD(Probe, Unsigned),
	METHOD(Probe, Short),
	METHOD(Probe, Byte),
	METHOD(Probe, Not),
	METHOD(Probe, Rich),
	METHOD(Probe, Text),
	METHOD(Probe, Name),
	METHOD(Probe, Sum),
	METHOD(Probe, Make),
	METHOD(Probe, Complain),
	METHOD(Probe, Get),
	METHOD(Probe, Add),
	METHOD(Probe, _get),
};
constexpr ScriptMember STRANGER[] = {CONSTRUCTOR(Stranger)};

const ScriptClass Probe::script_class{"Probe", PROBE};
const ScriptClass Stranger::script_class{"Stranger", STRANGER};
// Naming Probe's class here is what lets a ProbeOfSum answer Get(), which its own members don't
// list.
const ScriptClass PROBE_OF_SUM{"ProbeOfSum", ScrConvert::FILLED_LIST_MEMBERS<ProbeOfSum>, &Probe::script_class};

TEST(ScriptBinding, ConvertsWhatGoesInAndOut)
{
	// Taken before the engine exists. The inner block ends the engine's life before the comparison
	// at the end, so whatever the engine still held would show.
	const size_t before = ScrMemoryInUse();
	{
		ScriptLine script(COMPANY_FIRST);
		script.engine.AddClass(Probe::script_class);
		script.engine.AddClass(Stranger::script_class);
		script.engine.AddClass(PROBE_OF_SUM);

		// Numbers too big for a narrow parameter wrap: 65537 - 65536 = 1 for Short, and 256
		// becomes 0 for Byte. Fractions in an array are cut off, so Sum adds 1 + 2 - 4 = -1. In
		// the line with p[10], p goes from 3 to 6 by adding itself, then to 7, and _get adds the
		// key 10 to make 17.
		constexpr std::pair<const char *, const char *> ANSWERS[] = {
			{"Probe.Signed(-5)", "-5"},
			{"Probe.Unsigned(-1)", "-1"},
			{"Probe.Short(65537)", "1"},
			{"Probe.Short(-1)", "65535"},
			{"Probe.Byte(256)", "0"},
			{"Probe.Not(true)", "false"},
			{"Probe.Rich(1)", "2147483647"},
			{"Probe.Rich(-1)", "-2147483648"},
			{"Probe.Text(42)", "42"},
			{"Probe.Text(\"a\\nb\")", "a?b"},
			{"Probe.Name(null)", "null"},
			{"Probe.Name(true)", "true"},
			{"Probe.Sum([1, 2.7, -4])", "-1"},
			{"Probe.Sum([])", "0"},
			{"Probe.Make(0)", "null"},
			{"Probe.Make(7).Get()", "7"},
			{"local p = Probe(3); p.Add(p); p.Add(Probe(1)); return p[10]", "17"},
			{"class Child extends Probe {}; return Child(4).Get()", "4"},
			{"Probe(1).Signed(2)", "2"},
			{"ProbeOfSum(3, 260).Get()", "7"},
			/* Answers keep their class, whatever the script does with its name. */
			{"local p = Probe; delete Probe; local n = p.Make(8).Get(); Probe <- p; return n", "8"},
		};
		// One engine runs all these lines, and the mistakes below too, so what a line does to the
		// global names lasts. That is why the line that deletes Probe puts it back before it
		// returns.
		for (const auto &[line, answer] : ANSWERS) {
			const ScriptOutcome outcome = script.Run(line);
			EXPECT_EQ(outcome.answer, answer) << line << '\n' << outcome.printed;
		}

		// Parameter 0 is the object that the method is called on. Probe.instance() and clone give
		// script instances that have no C++ object behind them, so a method that needs one must
		// refuse instead of reading through nothing.
		constexpr std::pair<const char *, const char *> MISTAKES[] = {
			{"Probe.Signed()", "wrong number of parameters"},
			{"Probe.Signed(\"5\")", "parameter 1 has an invalid type 'string' ; expected: 'integer'"},
			{"Probe.Signed(5.0)", "parameter 1 has an invalid type 'float' ; expected: 'integer'"},
			{"Probe.Sum([1, \"x\"])", "a member of an array used as parameter to a function is not numeric"},
			{"Probe.Complain()", "no"},
			{"Probe.Get()", "parameter 0 has an invalid type 'table' ; expected: 'instance'"},
			{"Probe.Get.call(Stranger())", "class method is non-static"},
			{"Probe.instance().Get()", "couldn't detect real instance of class for non-static call"},
			{"(clone Probe(1)).Get()", "couldn't detect real instance of class for non-static call"},
			{"Probe(1).Add(Stranger())", "parameter 1 is an object of the wrong class"},
			{"Probe(1).constructor(2)", "the object is constructed already"},
		};
		for (const auto &[line, mistake] : MISTAKES) {
			const ScriptOutcome outcome = script.Run(line);
			EXPECT_EQ(outcome.mistake, mistake) << line << outcome.answer;
		}
		EXPECT_EQ(Probe::count, 0) << "the engine's last reference is gone";
		// A global slot keeps this object alive after the line has ended, so the count of 0 after
		// the block shows that closing the engine destroys what scripts still hold.
		script.Run("kept <- Probe(1); return 0");
		EXPECT_EQ(Probe::count, 1);
	}
	EXPECT_EQ(Probe::count, 0);
	EXPECT_EQ(ScrMemoryInUse(), before);
}

} // namespace
