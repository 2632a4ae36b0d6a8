/**
 * What drums, bass and chords play in each style.
 *
 * A pattern is one bar as text, a character for every half beat: the higher the digit, the louder; '.' is silence.
 * Where patterns of a style differ in length they repeat for themselves.
 */
#pragma once

#include <string_view>
#include <vector>

#include "midi.h"

namespace song {

/** A chord: its root from C = 0, and the notes above it in semitones. */
struct Chord {
	int root = 0;
	std::vector<int> tones = {0, 4, 7};
};

struct Style {
	std::string_view name;
	bool swung; ///< off-beats come late
	std::string_view kick, snare, hat;
	int hat_key;             ///< which cymbal or shaker keeps time
	std::string_view chords; ///< when the chord is struck
	int chord_length;        ///< in half beats
	std::string_view bass; ///< digits name tones: 1 root, 2 third, 3 fifth, 4 the octave, 5 a step below the next root
};

/** The style of that name, or nullptr. */
const Style *FindStyle(std::string_view name);

/** Moves a time to where a swinging band plays it. */
int Swing(const Style &style, int ticks);

/**
 * The keys of a chord, within one octave from E so that chords move little. Those of four tones leave the root to the
 * bass: a seventh beside it would rub.
 */
std::vector<int> ChordKeys(const Chord &chord);

/** The key of the root, for the bass. */
int BassKey(const Chord &chord);

/** Adds a note of the bass, and ends the one before in time. */
void PlayBass(std::vector<Note> &notes, const Note &note);

/** One half beat of the whole band. `step` counts from the start of the bar, inside which a new chord may begin. */
void PlayStep(std::vector<Note> &notes, const Style &style, const Chord &chord, const Chord &next, int start, int step,
	bool fill, bool new_chord);

constexpr int LEAD = 0, SECOND = 1, CHORDS = 2, BASS = 3;

/** The pause between notes, in ticks. */
constexpr int BREATH = 6;

} // namespace song
