/**
 * Writes notes as a standard MIDI file of one track.
 */
#pragma once

#include <cstdint>
#include <vector>

namespace song {

constexpr int TICKS_PER_BEAT = 96;

/** The channel on which keys are drums. */
constexpr int DRUMS = 9;

struct Note {
	int start, length; ///< in ticks
	int channel;
	int key;      ///< 60 is middle C
	int strength; ///< 1 to 127
};

/** An instrument on a channel, by the numbers of General MIDI from 0; for drums, a kit of them. */
struct Part {
	int channel, program, volume, pan;
};

std::vector<uint8_t> MidiFile(const std::vector<Part> &parts, std::vector<Note> notes, int beats_per_minute);

} // namespace song
