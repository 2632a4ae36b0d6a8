/**
 * The two random generators.
 *
 * Invariant: `_random` belongs to the game state. Every instance of a network game draws from it in the same order, so
 * nothing that only this machine sees may touch it; that draws from `_interactive_random`.
 */
#pragma once

#include <bit>
#include <cstdint>

struct Randomizer {
	uint32_t state[2] = {0, 0};

	uint32_t Next()
	{
		const uint32_t s = this->state[0];
		const uint32_t t = this->state[1] ^ 0x1234567F;
		this->state[0] = s + std::rotr(t, 7) + 1;
		return this->state[1] = std::rotr(s, 3) - 1;
	}

	/** A number below `limit`. */
	uint32_t Next(uint32_t limit) { return static_cast<uint32_t>((static_cast<uint64_t>(this->Next()) * limit) >> 32); }

	void SetSeed(uint32_t seed) { this->state[0] = this->state[1] = seed; }

	bool operator==(const Randomizer &) const = default;
};

extern Randomizer _random;
extern Randomizer _interactive_random;

/** Seeds both generators. */
void SetRandomSeed(uint32_t seed);

inline uint32_t Random() { return _random.Next(); }
inline uint32_t RandomRange(uint32_t limit) { return _random.Next(limit); }
inline uint32_t InteractiveRandom() { return _interactive_random.Next(); }
inline uint32_t InteractiveRandomRange(uint32_t limit) { return _interactive_random.Next(limit); }

/** True in a of b cases; the low 16 bits of r decide. */
constexpr bool Chance16I(uint32_t a, uint32_t b, uint32_t r) { return (((r & 0xFFFF) * b + b / 2) >> 16) < a; }

/** True in a of b cases. */
inline bool Chance16(uint32_t a, uint32_t b) { return Chance16I(a, b, Random()); }

/** Like Chance16, and hands the drawn number on for further decisions. */
inline bool Chance16R(uint32_t a, uint32_t b, uint32_t &r)
{
	r = Random();
	return Chance16I(a, b, r);
}

/** One of the objects of a kind that lives in a pool; null, without a draw, when there is none. */
template <class T>
T *RandomObject()
{
	if (T::GetNumItems() == 0) return nullptr;
	uint32_t before_it = RandomRange(static_cast<uint32_t>(T::GetNumItems()));
	for (T *object : T::Iterate()) {
		if (before_it-- == 0) return object;
	}
	return nullptr;
}
