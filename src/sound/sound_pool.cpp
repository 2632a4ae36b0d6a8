/** The list of sounds. */
#include "sound/sound_pool.h"

#include <vector>

// The index here is the sound's number, so the pool is emptied before SndCopyToPool, whose sounds
// then start at 0.
static std::vector<SoundEntry> _sounds;

void InitializeSoundPool()
{
	_sounds.clear();
	SndCopyToPool();
}

SoundEntry *AllocateSound() { return &_sounds.emplace_back(); }

SoundEntry *GetSound(uint16_t index) { return index < _sounds.size() ? &_sounds[index] : nullptr; }

unsigned GetNumSounds() { return static_cast<unsigned>(_sounds.size()); }
