/**
 * Packs sounds into the one file of a sound set.
 */
#pragma once

#include <cstdint>
#include <span>
#include <string>
#include <vector>

#include "record.h"

namespace pack {

struct Sample {
	std::string name;
	int rate = 22050;             ///< samples in a second
	std::vector<int16_t> samples; ///< one channel
};

/** How many sounds the game expects in the file. */
constexpr size_t SAMPLE_COUNT = 73;

/** A RIFF WAVE file of 8 or 16 bits. */
std::vector<uint8_t> WaveFile(const Sample &sample, int bits);

/** The sample file, its sounds in the order given. */
std::vector<uint8_t> SampleFile(std::span<const Sample> samples, int bits = 8);

} // namespace pack
