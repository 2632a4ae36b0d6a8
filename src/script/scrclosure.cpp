/*
 * Turns type mask text into bits for the argument check of native calls, and creates, marks and
 * empties the two kinds of closure. Marking passes over the environment, since a weak reference
 * keeps nothing alive.
 */
#include "script/scrclosure.h"

#include "script/scrstate.h"

namespace {

// All bits are set, so the bitwise test in PrepareNativeCall passes for whatever type comes.
constexpr int32_t ANY_TYPE = -1;

/** The raw type bits that a letter of a type mask stands for; 0 for anything else. */
int32_t TypeBits(char letter)
{
	// PrepareNativeCall tests with a bitwise and, so a bit outside the raw mask that two types
	// share would let one pass for the other.
	switch (letter) {
		case 'o': return SCRT_NULL & SCRT_RAW_MASK;
		case 'i': return SCRT_INTEGER & SCRT_RAW_MASK;
		case 'f': return SCRT_FLOAT & SCRT_RAW_MASK;
		case 'n': return (SCRT_INTEGER | SCRT_FLOAT) & SCRT_RAW_MASK;
		case 'b': return SCRT_BOOL & SCRT_RAW_MASK;
		case 's': return SCRT_STRING & SCRT_RAW_MASK;
		case 't': return SCRT_TABLE & SCRT_RAW_MASK;
		case 'a': return SCRT_ARRAY & SCRT_RAW_MASK;
		case 'u': return SCRT_USERDATA & SCRT_RAW_MASK;
		case 'c': return (SCRT_CLOSURE | SCRT_NATIVECLOSURE) & SCRT_RAW_MASK;
		case 'g': return SCRT_GENERATOR & SCRT_RAW_MASK;
		case 'p': return SCRT_USERPOINTER & SCRT_RAW_MASK;
		case 'v': return SCRT_THREAD & SCRT_RAW_MASK;
		case 'y': return SCRT_CLASS & SCRT_RAW_MASK;
		case 'x': return SCRT_INSTANCE & SCRT_RAW_MASK;
		case 'r': return SCRT_WEAKREF & SCRT_RAW_MASK;
		default: return 0;
	}
}

} // namespace

// The text "s|n." gives two masks: string, integer or float for the first argument, and -1 for the
// second. A '|' must follow its letter at once, so "s |n" fails. After a failure, result keeps the
// masks already appended.
bool CompileTypemask(scrvector<int32_t> &result, const char *text)
{
	int32_t mask = 0;
	while (*text != '\0') {
		const char letter = *text++;
		if (letter == ' ') continue;
		if (letter == '.') {
			result.push_back(ANY_TYPE);
			mask = 0;
			continue;
		}

		const int32_t bits = TypeBits(letter);
		if (bits == 0) return false;
		mask |= bits;
		if (*text == '|') {
			/* The next letter joins this one. */
			if (*++text == '\0') return false;
			continue;
		}
		result.push_back(std::exchange(mask, 0));
	}
	return true;
}

ScrClosure *ScrClosure::Create(ScrSharedState *shared_state, ScrFunctionProto *function)
{
	return ScrNew<ScrClosure>(0, shared_state, function);
}

void ScrClosure::MarkReferences(ScrMarkChain &chain)
{
	for (const ScrObjectPtr &value : this->outer_values) ScrSharedState::MarkObject(value, chain);
	for (const ScrObjectPtr &value : this->default_params) ScrSharedState::MarkObject(value, chain);
}

void ScrClosure::Finalize()
{
	// A closure that has captured itself forms a cycle, which ends here. The values go with the
	// local, when outer_values is already empty.
	const scrvector<ScrObjectPtr> dropped = std::move(this->outer_values);
	this->outer_values.clear();
}

ScrNativeClosure *ScrNativeClosure::Create(ScrSharedState *shared_state, ScrNativeFunction function)
{
	return ScrNew<ScrNativeClosure>(0, shared_state, function);
}

void ScrNativeClosure::MarkReferences(ScrMarkChain &chain)
{
	for (const ScrObjectPtr &value : this->outer_values) ScrSharedState::MarkObject(value, chain);
}

void ScrNativeClosure::Finalize()
{
	// Here too the member is empty before the first value is released.
	const scrvector<ScrObjectPtr> dropped = std::move(this->outer_values);
	this->outer_values.clear();
}
