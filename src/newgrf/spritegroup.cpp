/** The pool of sprite groups, and the walk through them. */
#include "newgrf/spritegroup.h"

#include <algorithm>
#include <bit>

#include "newgrf/global_variables.h"
#include "newgrf/grf_file.h"
#include "newgrf/storage.h"

// Walks the graph of sprite groups for a resolver, until a group answers for itself or the way
// ends in null. ResolverObject::Walk calls a group's Resolve, which computes or draws a choice and
// calls Walk again for the next group, so the path lies on the call stack. The resolver carries
// what groups share on the way: scope, last result, triggers and the count of steps that stops
// endless graphs. GetAnswer starts such a walk and reads a callback's answer from the last group.
SpriteGroupPool _spritegroup_pool("SpriteGroup");

namespace {

/** Cuts numbers to the size in which a group computes. */
class Cut {
public:
	// A byte gives 0xFF and 0x80, a word 0xFFFF and 0x8000. The double word stands apart because
	// the shift would give it 24 bits.
	explicit Cut(DeterministicSpriteGroupSize size)
		: all_bits(size == DSG_SIZE_DWORD ? 0xFFFFFFFF : (0x100 << 8 * size) - 1), sign_bit(all_bits - all_bits / 2)
	{
	}

	// Flipping the sign bit and subtracting it extends the sign: in a byte, 0xFE becomes 0x7E, and
	// less 0x80 that is -2.
	uint32_t operator()(uint32_t number) const { return number & this->all_bits; }
	/** For numbers that are cut already. */
	int32_t WithSign(uint32_t number) const { return static_cast<int32_t>((number ^ this->sign_bit) - this->sign_bit); }

private:
	// Has to stay before sign_bit, which is initialised from it.
	uint32_t all_bits;
	uint32_t sign_bit;
};

/** 0, 1 or 2: less, equal, more. */
template <class T>
uint32_t Compare(T a, T b)
{
	return a == b ? 1 : a < b ? 0 : 2;
}

/** What a step makes of its variable. */
uint32_t Scale(const DeterministicSpriteGroupAdjust &adjust, uint32_t value)
{
	value = value >> adjust.shift_num & adjust.and_mask;
	switch (adjust.type) {
		case DSGA_TYPE_NONE: return value;
		case DSGA_TYPE_DIV: return (value + adjust.add_val) / adjust.divmod_val;
		case DSGA_TYPE_MOD: return (value + adjust.add_val) % adjust.divmod_val;
		default: return value + adjust.add_val;
	}
}

/** Joins a value with the result so far; both are cut to size. */
uint32_t Join(
	DeterministicSpriteGroupAdjustOperation operation, uint32_t last, uint32_t value, Cut cut, ResolverObject &object)
{
	const auto signed_last = [&] { return cut.WithSign(last); };
	const auto signed_value = [&] { return cut.WithSign(value); };
	switch (operation) {
		case DSGA_OP_ADD: return last + value;
		case DSGA_OP_SUB: return last - value;
		case DSGA_OP_SMIN: return std::min(signed_last(), signed_value());
		case DSGA_OP_SMAX: return std::max(signed_last(), signed_value());
		case DSGA_OP_UMIN: return std::min(last, value);
		case DSGA_OP_UMAX: return std::max(last, value);
		// Computes in 64 bits, since the lowest 32-bit number divided by -1 doesn't fit in 32. A
		// divisor of 0 leaves the result as it was.
		case DSGA_OP_SDIV: return value == 0 ? last : static_cast<uint32_t>(int64_t{signed_last()} / signed_value());
		case DSGA_OP_SMOD: return value == 0 ? last : static_cast<uint32_t>(int64_t{signed_last()} % signed_value());
		case DSGA_OP_UDIV: return value == 0 ? last : last / value;
		case DSGA_OP_UMOD: return value == 0 ? last : last % value;
		case DSGA_OP_MUL: return last * value;
		case DSGA_OP_AND: return last & value;
		case DSGA_OP_OR: return last | value;
		case DSGA_OP_XOR: return last ^ value;
		// Here the value is the register and the result so far is what gets stored, with its sign:
		// 0xFF in a byte group goes in as -1. The result itself passes on unchanged.
		case DSGA_OP_STO: _temp_store.Store(value, signed_last()); return last;
		case DSGA_OP_STOP:
			if (object.psa != nullptr) object.psa->Store(value, signed_last());
			return last;
		case DSGA_OP_ROR: return std::rotr(last, value % 32);
		case DSGA_OP_SCMP: return Compare(signed_last(), signed_value());
		case DSGA_OP_UCMP: return Compare(last, value);
		default: return value;
	}
}

constexpr uint16_t NO_ANSWER = 0xFFFF; ///< in the place of an answer, where groups compute with it

constexpr uint8_t FIRST_OF_THINGS = 0x40; ///< variables below it may be those that all can know

/** The value of a step's variable; nothing when the thing has no such variable. */
std::optional<uint32_t> GetVariable(const DeterministicSpriteGroupAdjust &adjust, ResolverObject &object)
{
	if (adjust.variable == VAR_SUBROUTINE) {
		// Groups in the subroutine set the scope for themselves; without putting it back, the
		// remaining steps would read the variables of another thing.
		const VarSpriteGroupScope scope = object.scope;
		const SpriteGroup *last = object.Walk(adjust.subroutine);
		object.scope = scope;
		return last != nullptr ? last->GetCallbackResult().value_or(NO_ANSWER) : NO_ANSWER;
	}
	// Numbers that turn out not to be global go on to the switch below.
	if (adjust.variable < FIRST_OF_THINGS) {
		const std::optional<uint32_t> global = GetGlobalVariable(adjust.variable, object.file);
		if (global.has_value()) return global;
	}
	switch (adjust.variable) {
		case 0x0C: return object.callback.number;
		case 0x10: return object.callback_param1;
		case 0x18: return object.callback_param2;
		// May come from a subroutine in an earlier step, as that sets last_value too.
		case 0x1C: return object.last_value;
		case 0x5F: return object.GetRandomBits() << 8 | object.GetTriggers();
		case 0x7D: return _temp_store.Get(adjust.parameter);
		case 0x7F: return object.file != nullptr ? object.file->GetParam(adjust.parameter) : 0;
		default: return object.GetVariable(adjust.variable, adjust.parameter);
	}
}

/** What a group answers that only computes. Whoever asks again gets it anew. */
const SpriteGroup *GetComputedAnswer(uint32_t result)
{
	// One object serves each call, so an earlier pointer shows the newer answer; the result must
	// be read before anything else is computed.
	static CallbackResultSpriteGroup answer({});
	answer.callback_result = {};
	// 0x8005 becomes 5. A byte group can't reach 0xFFFF, so its 0xFF is an ordinary answer.
	if (result != NO_ANSWER) answer.callback_result = result & 0x7FFF;
	return &answer;
}

} // namespace

const SpriteGroup *RealSpriteGroup::Resolve(ResolverObject &object) const { return object.ResolveReal(*this); }

const SpriteGroup *DeterministicSpriteGroup::Resolve(ResolverObject &object) const
{
	object.scope = this->var_scope;
	// Counted before the loop, but the limit takes effect at the next Walk.
	object.CountReads(this->adjusts.size());
	const Cut cut(this->size);
	uint32_t result = 0;
	for (const DeterministicSpriteGroupAdjust &adjust : this->adjusts) {
		const std::optional<uint32_t> variable = GetVariable(adjust, object);
		if (!variable.has_value()) {
			// An unknown variable leads to the first range, not to the default, and leaves
			// last_value alone.
			return object.Walk(this->ranges.empty() ? this->default_group : this->ranges.front().group);
		}
		// Cut before joining, so that signs and comparisons fit the size, and again after: in a
		// byte, 0xF0 + 0x20 gives 0x10.
		result = cut(Join(adjust.operation, result, cut(Scale(adjust, *variable)), cut, object));
	}
	// Set before walking on, for groups further along may read it.
	object.last_value = result;

	if (this->ranges.empty()) return GetComputedAnswer(result);
	for (const DeterministicSpriteGroupRange &range : this->ranges) {
		// Both ends belong to the range, and where ranges overlap the first one wins.
		if (range.low <= result && result <= range.high) return object.Walk(range.group);
	}
	return object.Walk(this->default_group);
}

const SpriteGroup *RandomizedSpriteGroup::Resolve(ResolverObject &object) const
{
	if (this->groups.empty()) return nullptr;
	object.scope = this->var_scope;
	object.count = this->count;
	// Serves as a bit mask: four groups give 3, so two random bits choose, and the index can't
	// pass the end.
	const uint32_t choices = static_cast<uint32_t>(this->groups.size() - 1);
	if (object.trigger != 0) {
		const uint8_t waiting = static_cast<uint8_t>(object.GetTriggers());
		// Triggers that waited from earlier count as well: with 1 waiting and 2 arriving, a group
		// that needs all of 3 matches now.
		const uint8_t match = (waiting | object.trigger) & this->triggers;
		if (this->cmp_mode == RSG_CMP_ANY ? match != 0 : match == this->triggers) {
			// Notes which bits to draw again; nothing is drawn here.
			object.reseed |= choices << this->lowest_randbit;
			// A match uses up its triggers; otherwise the new one is kept waiting.
			object.SetTriggers(waiting & ~match);
		} else {
			object.SetTriggers(waiting | object.trigger);
		}
	}
	return object.Walk(this->groups[object.GetRandomBits() >> this->lowest_randbit & choices]);
}

const SpriteGroup *ResolverObject::Walk(const SpriteGroup *group)
{
	if (group == nullptr) return nullptr;
	// Too deep a path jumps past the step limit, so that the whole walk gives up and not just this
	// branch.
	this->steps = this->depth == MAX_DEPTH ? MAX_STEPS + 1 : this->steps + 1;
	if (this->HasGoneTooFar()) return nullptr;

	this->depth++;
	const SpriteGroup *last = group->Resolve(*this);
	this->depth--;
	// Checked again, because a group may turn a failed subroutine into a number and still return
	// an answer.
	return this->HasGoneTooFar() ? nullptr : last;
}

std::optional<uint16_t> ResolverObject::GetAnswer(const SpriteGroup *root)
{
	const SpriteGroup *last = this->Walk(root);
	const std::optional<uint16_t> answer = last != nullptr ? last->GetCallbackResult() : std::nullopt;
	if (!answer.has_value()) return {};
	// With 8 answer bits, 0x1FF becomes 0xFF.
	return *answer & ((1 << this->callback.answer_bits) - 1);
}
