/** Groups at random, asked in the game and by a second set of rules that is as plain as possible. */
#include <gtest/gtest.h>

#include <array>
#include <map>
#include <sstream>

#include "base/random_func.h"
#include "newgrf/spritegroup.h"
#include "newgrf/storage.h"
#include "newgrf/vehicles.h"
#include "support/add_on_game.h"
#include "vehicle/engine.h"

namespace {

// Makes up groups from a seed and has each one answered twice: the game loads them from text and
// resolves them, while PlainRules walks the same structs directly. Dice draws a Group, Write puts
// it in the language of add-ons, and the test compares the answers and what they changed: the last
// value, the reseed bits, the triggers and both storages. Step::operation is an index here, and
// the word found serves Write as well as PlainRules::Join, so a new word needs a rule there. Group
// i leads only to groups below i, so each walk ends.
constexpr const char *OPERATIONS[] = {"add", "sub", "smin", "smax", "umin", "umax", "sdiv", "smod", "udiv", "umod",
	"mul", "and", "or", "xor", "store", "take", "keep", "ror", "scmp", "ucmp"};
constexpr const char *SIZES[] = {" byte", " word", ""};
constexpr const char *DIVISIONS[] = {"", " / ", " % "};

/** Where a choice leads. */
struct Way {
	// Goes before the answer if both are set.
	int group = -1;
	int answer = -1; ///< without either of them, nowhere
};

// The variable is shifted, masked, perhaps added to and divided, and then joined with the result
// so far. `adds` stands apart from `added` because adding 0 is written out too; `division` is an
// index of DIVISIONS.
struct Step {
	int operation = 0;
	int variable = 0;
	int parameter = 0;
	int called = -1; ///< a group in the place of the variable
	int shift = 0;
	uint32_t mask = 0;
	bool adds = false;
	int division = 0;
	uint32_t added = 0;
	uint32_t divisor = 0;
};

bool HasParameter(const Step &step) { return step.variable >= 0x60 && step.variable < 0x80; }

struct Range {
	uint32_t low;
	uint32_t high;
	Way way;
};

// NewGroup fills both halves whatever `is_random` says, and Ask and Write read the one that
// applies. The number of ways must be a power of two, because ThrowDice uses the size less one as
// a mask.
struct Group {
	bool is_random = false;
	int scope = 0;
	/* One that computes. */
	int size = 0;
	std::vector<Step> steps;
	std::vector<Range> ranges;
	Way otherwise;
	/* One that throws dice. */
	int count = 0;
	int bit = 0;
	int triggers = 0;
	bool needs_all = false;
	std::vector<Way> ways;
};

/** What things know of themselves, and what groups may change. */
struct Thing {
	std::array<uint8_t, 3> triggers = {0x05, 0x02, 0x10}; ///< that wait, by scope

	static std::optional<uint32_t> GetVariable(int scope, int variable, int parameter)
	{
		if (variable == 0x4F) return {};
		constexpr uint32_t VALUES[] = {
			0, 1, 2, 7, 0x7F, 0x80, 0xFF, 0x1234, 0x8000, 0xFFFF, 0x12345678, 0x80000000, ~0U};
		// Scope, variable and parameter all move the index, so that mixing them up tends to show.
		// Scope 1 with variable 0x40 gives (5 + 64) % 13 = 4, which is 0x7F.
		return VALUES[(scope * 5 + variable + parameter) % std::size(VALUES)];
	}
	static uint32_t GetRandomBits(int scope, int count) { return 0xB5A7 + scope * 0x1111 + count; }
};

struct Question {
	uint16_t callback = 0;
	uint32_t param1 = 0;
	uint32_t param2 = 0;
	uint8_t trigger = 0;
};

struct Resolver final : ResolverObject {
	// Mutable because SetTriggers is const in the base class and still has to change what waits.
	mutable Thing thing;

	using ResolverObject::ResolverObject;
	uint32_t GetRandomBits() const override { return Thing::GetRandomBits(this->scope, this->count); }
	uint32_t GetTriggers() const override { return this->thing.triggers[this->scope]; }
	void SetTriggers(int triggers) const override
	{
		this->thing.triggers[this->scope] = static_cast<uint8_t>(triggers);
	}
	std::optional<uint32_t> GetVariable(uint8_t variable, uint8_t parameter) const override
	{
		return Thing::GetVariable(this->scope, variable, parameter);
	}
};

/** The second set of rules. */
class PlainRules {
public:
	// Both arguments are held by reference and must outlive the rules.
	PlainRules(const std::vector<Group> &groups, const Question &question) : groups(groups), question(question) {}

	// Enters the scope of the group and doesn't put the old one back; Compute does that after each
	// step. `count` stays as the last random group left it, which variable 0x5F can see.
	int Ask(int number)
	{
		const Group &group = this->groups[number];
		this->scope = group.scope;
		return group.is_random ? this->ThrowDice(group) : this->Compute(group);
	}

	Thing thing;
	std::map<uint32_t, int32_t> registers;
	std::map<uint32_t, int32_t> kept;
	uint32_t last_value = 0;
	uint32_t reseed = 0;

private:
	static constexpr int NO_ANSWER = 0xFFFF;

	int Follow(const Way &way)
	{
		return way.group >= 0 ? this->Ask(way.group) : way.answer >= 0 ? way.answer : NO_ANSWER;
	}

	// With 0x01 waiting, trigger 0x06 and a group that needs all of 0x05, `here` is 0x05: the dice
	// are thrown again and nothing waits any longer, not even the 0x02 that just came. Without a
	// match 0x07 would wait.
	int ThrowDice(const Group &group)
	{
		this->count = group.count;
		const int choices = static_cast<int>(group.ways.size()) - 1;
		if (this->question.trigger != 0) {
			uint8_t &waiting = this->thing.triggers[group.scope];
			const int here = (waiting | this->question.trigger) & group.triggers;
			if (group.needs_all ? here == group.triggers : here != 0) {
				// Marks the bits that this group reads: four ways at bit 2 give 3 << 2 = 0x0C. The
				// bits themselves stay the same during the question.
				this->reseed |= choices << group.bit;
				waiting &= ~here;
			} else {
				waiting |= this->question.trigger;
			}
		}
		// The shift comes before the mask. Scope 0 and count 0 have the bits 0xB5A7; at bit 2 with
		// four ways that is 0x2D69 & 3 = 1, the second way.
		return this->Follow(group.ways[Thing::GetRandomBits(group.scope, this->count) >> group.bit & choices]);
	}

	int Compute(const Group &group)
	{
		uint32_t result = 0;
		for (const Step &step : group.steps) {
			const std::optional<uint32_t> value = this->GetVariable(step);
			// A called group may have left another scope behind, and both the next step and 0x5F
			// read in this one.
			this->scope = group.scope;
			// A missing value ends the group at once, without the steps that remain and without
			// touching `last_value`.
			if (!value.has_value()) return this->Follow(group.ranges.empty() ? group.otherwise : group.ranges[0].way);
			switch (group.size) {
				case 0: result = this->Join<uint8_t, int8_t>(step, static_cast<uint8_t>(result), *value); break;
				case 1: result = this->Join<uint16_t, int16_t>(step, static_cast<uint16_t>(result), *value); break;
				default: result = this->Join<uint32_t, int32_t>(step, result, *value); break;
			}
		}
		this->last_value = result;
		// Without ranges the result is the answer itself and `otherwise` is ignored. It is cut to
		// 15 bits, 0x12345 to 0x2345, but exactly 0xFFFF stays "no answer".
		if (group.ranges.empty()) return result == NO_ANSWER ? NO_ANSWER : static_cast<int>(result % 0x8000);
		// Ranges may overlap; the first that fits wins, and both ends belong to it.
		for (const Range &range : group.ranges) {
			if (result >= range.low && result <= range.high) return this->Follow(range.way);
		}
		return this->Follow(group.otherwise);
	}

	std::optional<uint32_t> GetVariable(const Step &step)
	{
		// The answer of a called group is a plain number here, so one that has none counts as
		// 0xFFFF and not as a missing value.
		if (step.called >= 0) return this->Ask(step.called);
		switch (step.variable) {
			case 0x0C: return this->question.callback;
			case 0x10: return this->question.param1;
			case 0x18: return this->question.param2;
			case 0x1C: return this->last_value;
			case 0x5F: return Thing::GetRandomBits(this->scope, this->count) * 256 + this->thing.triggers[this->scope];
			// Reading a register that nothing was stored in adds a zero to the map, which
			// WithoutZeros removes before the comparison.
			case 0x7D: return this->registers[step.parameter];
			// The 77 comes from the `set $1 = 77` that begins each add-on of the test.
			case 0x7F: return step.parameter == 1 ? 77 : 0;
			default: return Thing::GetVariable(this->scope, step.variable, step.parameter);
		}
	}

	template <class Unsigned, class Signed>
	Unsigned Join(const Step &step, Unsigned last, uint32_t variable)
	{
		uint32_t scaled = variable >> step.shift & static_cast<Unsigned>(step.mask);
		const Unsigned divisor = static_cast<Unsigned>(step.divisor);
		// The number added has a sign in the group's size: a byte of 0xFF turns 5 into 4.
		if (step.adds) scaled += static_cast<Signed>(step.added);
		// The divisor's sign is spread to 32 bits, but the division has none: the byte 0xFE
		// becomes 0xFFFFFFFE, and 200 divided by it is 0. The remainder below takes the same byte
		// as 254 and leaves 200.
		if (step.division == 1) scaled /= static_cast<uint32_t>(static_cast<Signed>(divisor));
		if (step.division == 2) scaled %= divisor;

		const Unsigned value = static_cast<Unsigned>(scaled);
		// In 64 bits the lowest 32-bit number divided by -1 doesn't overflow.
		const int64_t signed_last = static_cast<Signed>(last), signed_value = static_cast<Signed>(value);
		const std::string operation = OPERATIONS[step.operation];
		if (operation == "store" || operation == "keep") {
			const bool keeps = operation == "keep";
			// The value is the place and the result so far is what gets stored, with its sign: a
			// byte of 0xFF is stored as -1. Places past the end are ignored.
			if (value < (keeps ? 16 : 0x110)) (keeps ? this->kept : this->registers)[value] = static_cast<Signed>(last);
			return last;
		}
		if (value == 0 && (operation.ends_with("div") || operation.ends_with("mod"))) return last;
		if (operation == "ror") {
			uint32_t turned = last;
			// Turns all 32 bits even in smaller groups, so a byte of 1 turned once becomes
			// 0x80000000 and is cut to 0.
			for (int i = value % 32; i > 0; i--) turned = turned / 2 + turned % 2 * 0x80000000;
			return static_cast<Unsigned>(turned);
		}
		// Every entry is worked out whichever is wanted, so the divisors must not be 0 even for
		// "add".
		const std::map<std::string, int64_t> results = {
			{"add", int64_t{last} + value},
			{"sub", int64_t{last} - value},
			{"smin", std::min(signed_last, signed_value)},
			{"smax", std::max(signed_last, signed_value)},
			{"umin", std::min(last, value)},
			{"umax", std::max(last, value)},
			{"sdiv", signed_last / (value != 0 ? signed_value : 1)},
			{"smod", signed_last % (value != 0 ? signed_value : 1)},
			{"udiv", last / (value != 0 ? value : 1)},
			{"umod", last % (value != 0 ? value : 1)},
			{"mul", static_cast<int64_t>(uint64_t{last} * value)},
			{"and", last & value},
			{"or", last | value},
			{"xor", last ^ value},
			{"take", value},
			{"scmp", signed_last < signed_value    ? 0
					 : signed_last == signed_value ? 1
												   : 2},
			{"ucmp", last < value    ? 0
					 : last == value ? 1
									 : 2},
		};
		return static_cast<Unsigned>(results.at(operation));
	}

	const std::vector<Group> &groups;
	const Question &question;
	int scope = 0;
	int count = 0;
};

/** Makes groups up, each of which knows those before it. */
class Dice {
public:
	explicit Dice(uint32_t seed) { this->randomizer.SetSeed(seed); }

	// Every draw moves the randomizer on, so another order or number of draws gives other groups
	// for the same seed.
	Group NewGroup(int number)
	{
		Group group;
		group.is_random = this->Below(4) == 0;
		// Only random groups can have scope 2, as Write has no words for it in the others.
		group.scope = this->Below(group.is_random ? 3 : 2);
		group.size = this->Below(3);
		const int steps = 1 + this->Below(4);
		for (int i = 0; i < steps; i++) group.steps.push_back(this->NewStep(number, group.size));
		for (int i = this->Below(4); i > 0; i--) {
			const uint32_t a = this->NewNumber(group.size), b = this->NewNumber(group.size);
			group.ranges.push_back({std::min(a, b), std::max(a, b), this->NewWay(number)});
		}
		group.otherwise = this->NewWay(number);
		group.count = group.scope == 2 ? this->Below(256) : 0;
		group.bit = this->Below(8);
		group.triggers = this->Below(32);
		group.needs_all = this->Below(2) == 0;
		for (int i = 1 << this->Below(4); i > 0; i--) group.ways.push_back(this->NewWay(number));
		return group;
	}

	uint32_t NewNumber(int size)
	{
		// A third of the numbers are below 20, so that values meet often; the shift spreads the
		// rest over all magnitudes.
		const uint32_t number = this->Below(3) == 0 ? this->Below(20) : this->randomizer.Next() >> this->Below(32);
		return size == 2 ? number : number % (1 << 8 * (size + 1));
	}
	int Below(int limit) { return static_cast<int>(this->randomizer.Next(limit)); }

private:
	Way NewWay(int number)
	{
		if (number > 0 && this->Below(2) == 0) return {.group = this->Below(number)};
		return {.answer = this->Below(8) == 0 ? -1 : this->Below(0x7F00)};
	}

	Step NewStep(int number, int size)
	{
		constexpr int CALLED = 30; ///< groups that call none themselves; else the ways get too long
		constexpr uint8_t VARIABLES[] = {0x0C, 0x10, 0x18, 0x1C, 0x40, 0x47, 0x5F, 0x61, 0x7D, 0x7F, 0x80};
		Step step;
		step.operation = this->Below(std::size(OPERATIONS));
		step.variable = this->Below(40) == 0 ? 0x4F : VARIABLES[this->Below(std::size(VARIABLES))];
		if (HasParameter(step)) step.parameter = this->Below(4);
		if (number >= CALLED && this->Below(6) == 0) step.called = this->Below(CALLED);
		step.shift = this->Below(2) * this->Below(32);
		step.mask = this->Below(2) == 0 ? ~0U : this->NewNumber(size);
		step.adds = this->Below(3) == 0;
		step.division = this->Below(3);
		step.added = step.adds ? this->NewNumber(size) : 0;
		// Never 0, and NewNumber keeps it within the size, so Join can't cut it down to 0 either.
		step.divisor = std::max(1U, this->NewNumber(size));
		return step;
	}

	Randomizer randomizer;
};

/* The same groups as text. */

std::ostream &operator<<(std::ostream &text, const Way &way)
{
	if (way.group >= 0) return text << '@' << way.group;
	return way.answer >= 0 ? text << way.answer : text << "none";
}

void Write(std::ostream &text, const Group &group, int number)
{
	if (group.is_random) {
		text << "random train @" << number;
		if (group.scope == 1) text << " parent";
		if (group.scope == 2) text << " relative " << group.count;
		text << " bit " << group.bit << (group.needs_all ? " all" : "") << " triggers " << group.triggers << ":";
		for (const Way &way : group.ways) text << ' ' << way;
		text << '\n';
		return;
	}
	text << "choose train @" << number << SIZES[group.size] << (group.scope == 1 ? " parent" : "") << ":\n";
	// 0xFF for a byte and 0xFFFF for a word: the text shows the mask as Join will cut it.
	const uint32_t all = group.size == 2 ? ~0U : (1 << 8 * (group.size + 1)) - 1;
	for (const Step &step : group.steps) {
		text << '\t';
		// The first step has no operation in the text, which is why the test sets it to 0, "add",
		// for the rules: 0 plus the value.
		if (&step != &group.steps.front()) text << OPERATIONS[step.operation] << ' ';
		if (step.called >= 0) {
			text << "call @" << step.called;
		} else {
			text << step.variable;
			if (HasParameter(step)) text << '(' << step.parameter << ')';
		}
		text << " >> " << step.shift << " & " << (step.mask & all);
		if (step.adds) text << " + " << step.added;
		if (step.division != 0) text << DIVISIONS[step.division] << step.divisor;
		text << '\n';
	}
	for (const Range &range : group.ranges)
		text << '\t' << range.low << ".." << range.high << " -> " << range.way << '\n';
	text << "\telse -> " << group.otherwise << '\n';
}

// GetStored reads every place while the maps of PlainRules have just those that were touched, so
// zeros are left out on both sides.
std::map<uint32_t, int32_t> WithoutZeros(std::map<uint32_t, int32_t> values)
{
	std::erase_if(values, [](const auto &entry) { return entry.second == 0; });
	return values;
}

template <class Storage>
std::map<uint32_t, int32_t> GetStored(const Storage &storage)
{
	std::map<uint32_t, int32_t> values;
	for (unsigned i = 0; i < Storage::SIZE; i++) values[i] = storage.Get(i);
	return WithoutZeros(values);
}

} // namespace

TEST(RandomGroups, AnswerAsThePlainRulesSay)
{
	constexpr int NUM_GROUPS = 110;
	const AddOnGame game;
	int num_answers = 0;
	for (uint32_t seed = 1; seed <= 20; seed++) {
		Dice dice(seed);
		std::vector<Group> groups;
		std::ostringstream text;
		text << "add_on TEST \"Dice\"\nset $1 = 77\n";
		for (int i = 0; i < NUM_GROUPS; i++) {
			groups.push_back(dice.NewGroup(i));
			groups.back().steps[0].operation = 0;
			Write(text, groups.back(), i);
			text << "use train " << i << ": @" << i << '\n';
		}
		_grfconfig.clear();
		game.Use(text.str());
		game.Load();
		const GRFFile *file = _grf_files[0].get();

		for (int i = 0; i < NUM_GROUPS; i++) {
			SCOPED_TRACE(testing::Message() << "seed " << seed << ", group " << i);
			const Question question = {static_cast<uint16_t>(1 + dice.Below(0x30)), dice.NewNumber(2),
				dice.NewNumber(1), static_cast<uint8_t>(dice.Below(2) * dice.Below(32))};
			// The rules begin each question with empty maps, whereas `_temp_store` is shared by
			// all questions.
			ClearStorageChanges(false);
			PersistentStorageArray storage;
			Resolver object(file);
			object.psa = &storage;
			object.trigger = question.trigger;
			FromAddon<> addon;
			const SpriteGroup *root = Engine::Get(GetNewEngineID(file, VEH_TRAIN, i))->addon.groups[CT_DEFAULT];
			const std::optional<uint16_t> answer =
				object.Ask(addon, root, {question.callback}, question.param1, question.param2);

			PlainRules rules(groups, question);
			// 0xFFFF stands for no answer on both sides.
			ASSERT_EQ(answer.value_or(0xFFFF), rules.Ask(i)) << text.str();
			ASSERT_EQ(object.last_value, rules.last_value);
			ASSERT_EQ(object.reseed, rules.reseed);
			ASSERT_EQ(object.thing.triggers, rules.thing.triggers);
			ASSERT_EQ(GetStored(_temp_store), WithoutZeros(rules.registers));
			ASSERT_EQ(GetStored(storage), WithoutZeros(rules.kept));
			num_answers += answer.has_value() ? 1 : 0;
		}
	}
	// Of 20 * 110 = 2200 questions, enough must have an answer, or agreement would mean little.
	EXPECT_GT(num_answers, 1000);
}
