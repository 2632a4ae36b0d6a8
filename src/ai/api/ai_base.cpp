/*
 * Draws random numbers for scripts from the generator that Dice picks. Rand and RandRange do the
 * drawing, and the other methods build on them.
 */
#include "ai/api/ai_base.h"

#include "ai/script_convert.h"
#include "base/random_func.h"
#include "command/outside.h"

namespace {

constexpr ScriptMember MEMBERS[] = {
	CONSTRUCTOR(AIBase),
	METHOD(AIBase, Rand),
	METHOD(AIBase, RandItem),
	METHOD(AIBase, RandRange),
	METHOD(AIBase, RandRangeItem),
	METHOD(AIBase, Chance),
	METHOD(AIBase, ChanceItem),
};

/** In a network game scripts run at the server alone, so they must not draw what all players draw. */
Randomizer &Dice() { return _networking ? _interactive_random : _random; }

} // namespace

const ApiClass AIBase::script_class("AIBase", MEMBERS);

uint32_t AIBase::Rand() { return Dice().Next(); }
uint32_t AIBase::RandItem(int32_t) { return Rand(); }
uint32_t AIBase::RandRange(uint32_t max) { return Dice().Next(max); }
uint32_t AIBase::RandRangeItem(int32_t, uint32_t max) { return RandRange(max); }

bool AIBase::Chance(uint32_t out, uint32_t max)
{
	// Drawn before the check for zero, so each call uses up one number whatever its arguments are.
	const uint16_t drawn = static_cast<uint16_t>(Rand());
	if (out == 0 || max == 0) return false;
	// Scales the chance to 16 bits: 1 of 4 becomes 16384, which is compared with a draw from 0 to
	// 65535. The shift needs 64 bits, as an `out` of 65536 would overflow 32.
	return (uint64_t{out} << 16) / max >= drawn;
}

bool AIBase::ChanceItem(int32_t, uint32_t out, uint32_t max) { return Chance(out, max); }
