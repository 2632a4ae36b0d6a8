/** Finding the samples of each sound in the set's file, and reading them. */
#include "sound/sound_set.h"

#include <array>
#include <utility>

#include "base/bitmath_func.h"
#include "base/log.h"
#include "catalogue/sounds.h"
#include "files/slots.h"
#include "gfx/base_media.h"
#include "sound/sound_pool.h"

static constexpr uint8_t SAMPLE_FILE_SLOT = 1;

/** In the order of the file, which isn't that of the sounds' numbers. */
static std::array<SoundEntry, std::size(SOUND_SOURCES)> _original_sounds;

/** Finds the samples of a sound, of which the table has told the beginning; without samples it stays silent. */
static void FindSamples(SoundEntry &sound, bool old_format)
{
	constexpr uint16_t OLD_RATE = 11025; // whatever the sound says itself
	constexpr int RIFF_HEADER_SIZE = 12;
	constexpr uint32_t FORMAT = ByteSwap(LettersToNumber("fmt "));
	constexpr uint32_t DATA = ByteSwap(LettersToNumber("data"));
	constexpr uint32_t FORMAT_SIZE = 16;

	const uint32_t table_size = std::exchange(sound.file_size, 0);
	FioSeekTo(sound.file_offset, SEEK_SET);
	std::string name(FioReadByte(), '\0');
	FioReadBlock(name.data(), name.size());

	if (old_format && name == "Corrupt sound") { // samples without any header
		sound.channels = 1;
		sound.rate = OLD_RATE;
		sound.bits_per_sample = 8;
		sound.file_offset = static_cast<uint32_t>(FioGetPos());
		sound.file_size = table_size;
		return;
	}

	FioSkipBytes(RIFF_HEADER_SIZE);
	for (;;) {
		const uint32_t chunk = FioReadDword();
		const uint32_t size = FioReadDword();
		if (size > FioBytesLeft()) return;

		if (chunk == DATA) {
			sound.file_offset = static_cast<uint32_t>(FioGetPos());
			sound.file_size = size;
			return;
		}
		if (chunk != FORMAT || size < FORMAT_SIZE) return;
		FioReadWord(); // kind of samples
		sound.channels = static_cast<uint8_t>(FioReadWord());
		sound.rate = static_cast<uint16_t>(FioReadDword());
		if (old_format) sound.rate = OLD_RATE;
		FioSkipBytes(6); // bytes in a second and in a sample, which follow from the rest
		sound.bits_per_sample = static_cast<uint8_t>(FioReadWord());
		FioSkipBytes(static_cast<int>(size - FORMAT_SIZE));
	}
}

void InitializeSound()
{
	DEBUG(misc, 1, "Loading sound effects...");
	_original_sounds = {};

	const SoundsSet *set = BaseSounds::GetUsedSet();
	if (set == nullptr || set->files[0].filename.empty()) return;
	const std::string &filename = set->files[0].filename;

	FioOpenFile(SAMPLE_FILE_SLOT, filename);
	const size_t start = FioGetPos(); // not 0 in an archive

	/* The first sound follows the table, so its place tells how long the table is; its highest bit tells the format. */
	constexpr uint32_t CURRENT_FORMAT = 1u << 31;
	constexpr uint32_t TABLE_ROW_SIZE = 8;
	const uint32_t first = FioReadDword();
	if ((first & ~CURRENT_FORMAT) / TABLE_ROW_SIZE != _original_sounds.size()) {
		DEBUG(misc, 6, "Incorrect number of sounds in '%s', ignoring.", filename.c_str());
		return;
	}
	const bool old_format = (first & CURRENT_FORMAT) == 0;

	FioSeekTo(start, SEEK_SET);
	for (SoundEntry &sound : _original_sounds) {
		sound.file_slot = SAMPLE_FILE_SLOT;
		sound.file_offset = static_cast<uint32_t>(start + (FioReadDword() & ~CURRENT_FORMAT));
		sound.file_size = FioReadDword();
	}
	for (SoundEntry &sound : _original_sounds) FindSamples(sound, old_format);
}

void SndCopyToPool()
{
	for (const SoundSource &source : SOUND_SOURCES) {
		SoundEntry *sound = AllocateSound();
		*sound = _original_sounds[source.entry];
		sound->volume = source.volume;
		sound->priority = 0;
	}
}
