/**
 * What all things have that add-ons can define or change, and how add-ons are asked about them.
 */
#pragma once

#include <array>
#include <cstddef>
#include <cstdint>

struct GRFFile;
struct SpriteGroup;

/** A question that the game asks add-ons; `newgrf/callbacks.h` lists them. */
struct Callback {
	uint16_t number = 0;      ///< by which add-ons know it
	uint16_t mask = 0;        ///< the bit by which a thing wants to be asked; 0: it always is
	uint8_t answer_bits = 15; ///< those that count
};

/** How an add-on moves the pictures on a tile. */
struct AddonAnimation {
	bool exists = false; ///< industry tiles: it takes the place of the built-in one
	uint8_t last_frame = 0;
	bool loops = false;    ///< begins again after the last frame
	uint8_t speed = 0;     ///< a frame lasts 2^speed ticks
	uint16_t triggers = 0; ///< a bit for each event that may start it
};

/** What a thing has from its add-on. Most things have one root group, others one for each cargo. */
template <size_t GROUPS = 1>
struct FromAddon {
	const GRFFile *file = nullptr; ///< that defines it; null for a built-in thing
	uint16_t local_id = 0;         ///< its number there
	uint16_t callback_mask = 0;    ///< the bits of all callbacks that it answers
	AddonAnimation animation;
	std::array<const SpriteGroup *, GROUPS> groups{}; ///< the way to its pictures and answers; null for none

	bool Answers(const Callback &callback) const
	{
		return callback.mask == 0 || (this->callback_mask & callback.mask) != 0;
	}
	bool HasGroup() const { return this->groups[0] != nullptr; }
};
