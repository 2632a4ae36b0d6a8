#pragma once

#include <cstdint>

#include "ai/ai_object.h"
#include "ai/script_class.h"

/**
 * Random numbers, the only ones that a script has. Those methods that end in `Item` are valuators: they ignore the
 * item.
 */
class AIBase : public AIObject {
public:
	static const ApiClass script_class;

	/** Any number of 32 bits. */
	static uint32_t Rand();
	/** The same for a valuator. */
	static uint32_t RandItem(int32_t unused);
	/** A number from 0 on, and less than `max`. */
	static uint32_t RandRange(uint32_t max);
	/** The same for a valuator. */
	static uint32_t RandRangeItem(int32_t unused, uint32_t max);
	/** True in `out` of `max` cases. */
	static bool Chance(uint32_t out, uint32_t max);
	/** The same for a valuator. */
	static bool ChanceItem(int32_t unused, uint32_t out, uint32_t max);
};
