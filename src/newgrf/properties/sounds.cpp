/** Properties of the sounds that a file brought. */
#include "catalogue/sounds.h"
#include "newgrf/properties.h"
#include "newgrf/sounds.h"
#include "sound/sound_pool.h"

namespace {

// Copies the whole entry over a built-in one. Volume and priority therefore have to be set before;
// later changes reach only the file's own sound.
void ReplaceBuiltInSound(SoundEntry &sound, ByteReader &value)
{
	constexpr unsigned BUILTIN_SOUNDS = std::size(SOUND_SOURCES);
	const uint8_t replaced = value.ReadByte();
	// The count itself is already out of range, as numbers start at 0.
	if (replaced < BUILTIN_SOUNDS) {
		*GetSound(replaced) = sound;
	} else {
		grfmsg(1, "SoundEffectChangeInfo: Original sound %d not defined (max %d)", replaced, BUILTIN_SOUNDS);
	}
}

constexpr Property<SoundEntry> ROWS[] = {
	{0x08, BYTE, FIELD(volume)},
	{0x09, BYTE, FIELD(priority)},
	{0x0A, BYTE, ReplaceBuiltInSound},
};

// Goes from the file's number to that of the whole game. It throws instead of returning null, so
// the handlers always have an entry.
SoundEntry *FindSound(unsigned id)
{
	const uint16_t number = MapGRFSound(_cur_grffile, static_cast<uint16_t>(id));
	SoundEntry *sound = GetSound(number);
	if (sound != nullptr) return sound;
	grfmsg(1, "SoundEffectChangeInfo: Sound %d not defined (max %d)", number, GetNumSounds());
	throw CIR_ID_OUT_OF_RANGE;
}

} // namespace

ChangeInfoResult SoundEffectChangeInfo(const PropertyRun &run)
{
	// Without sounds of its own, the file has nothing that its ids could mean.
	if (_cur_grffile->sound_offset == 0) {
		grfmsg(1, "SoundEffectChangeInfo: No effects defined, skipping");
		return CIR_ID_OUT_OF_RANGE;
	}
	return run.Apply(ROWS, FindSound);
}
