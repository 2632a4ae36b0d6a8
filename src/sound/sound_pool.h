/**
 * Every sound by number: first those of the chosen set, then those of add-ons.
 *
 * Samples stay in their files, which remain open; an entry tells where they lie. A sound that could not be read keeps
 * its number and is silent.
 */
#pragma once

#include <cstdint>

struct SoundEntry {
	uint8_t file_slot = 0;
	uint32_t file_offset = 0;
	uint32_t file_size = 0; ///< bytes; 0: silent
	uint16_t rate = 0;      ///< samples in a second
	uint8_t bits_per_sample = 0;
	uint8_t channels = 0;
	uint8_t volume = 0; ///< 128 is as loud as the samples are
	uint8_t priority = 0;
};

/** Forgets the sounds of add-ons, and takes those of the chosen set. */
void InitializeSoundPool();
/** A new silent sound at the end. It may move when the next one is made. */
SoundEntry *AllocateSound();
/** Null when there is no such sound. */
SoundEntry *GetSound(uint16_t index);
unsigned GetNumSounds();

/** Adds the sounds of the chosen set to the pool. */
void SndCopyToPool();
