/*
 * Gives each sound its WAV form and puts them all behind a table of places and sizes. Table and
 * sounds grow side by side in two records and are joined at the end.
 */
#include "samples.h"

#include <algorithm>
#include <cassert>

namespace pack {

namespace {

/** Marks the format in which every sound tells its own rate. */
constexpr uint32_t CURRENT_FORMAT = 0x80000000;

constexpr int PCM = 1;

} // namespace

std::vector<uint8_t> WaveFile(const Sample &sample, int bits)
{
	const uint32_t width = bits / 8;
	const uint32_t size = static_cast<uint32_t>(sample.samples.size()) * width;
	const uint32_t rate = static_cast<uint32_t>(sample.rate);
	Record wave;
	// 36 counts what follows besides the samples: 4 bytes for WAVE, 24 for the format chunk and 8
	// for the head of the data chunk.
	wave.Raw("RIFF").Dword(36 + size).Raw("WAVE");
	wave.Raw("fmt ").Dword(16).Word(PCM).Word(1).Dword(rate).Dword(rate * width).Word(width).Word(bits);
	wave.Raw("data").Dword(size);
	for (int16_t value : sample.samples) {
		if (bits == 16) {
			wave.Word(value);
		} else {
			// WAV files of 8 bits are unsigned, so 0 becomes 128. The added 128 rounds, which
			// would take 32767 to 256 without the limit.
			wave.Byte(std::min((value + 32768 + 128) >> 8, 255));
		}
	}
	return wave.bytes;
}

std::vector<uint8_t> SampleFile(std::span<const Sample> samples, int bits)
{
	assert(samples.size() == SAMPLE_COUNT);
	Record table, sounds;
	// Places count from the start of the file, so the first sound lies behind the table, at 73 * 8
	// = 584.
	const uint32_t start = static_cast<uint32_t>(samples.size()) * 8;
	for (const Sample &sample : samples) {
		const size_t place = sounds.bytes.size();
		sounds.Byte(static_cast<int>(sample.name.size())).Raw(sample.name).Raw(WaveFile(sample, bits));
		const uint32_t mark = place == 0 ? CURRENT_FORMAT : 0;
		table.Dword((start + static_cast<uint32_t>(place)) | mark);
		table.Dword(static_cast<uint32_t>(sounds.bytes.size() - place));
	}
	return table.Raw(sounds.bytes).bytes;
}

} // namespace pack
