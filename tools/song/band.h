/**
 * What drums, bass and chords play in each style.
 *
 * A pattern is text, a character for every step of one bar or two. Patterns of different length repeat for themselves.
 * In all of them '.' is silence; for drums and chords a digit tells how loud.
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
	bool operator==(const Chord &) const = default;
};

/** What the band plays for a section. */
struct Groove {
	std::string_view kick, snare, cymbal;
	int cymbal_key;          ///< which cymbal or shaker keeps time
	std::string_view chords; ///< a letter plucks a single tone: 'a' the lowest, 'b', 'c'
	int chord_steps;         ///< how long a chord sounds, if no other follows
	std::string_view bass;   ///< 1 root, 2 third, 3 fifth, 4 octave, 5 a step below the next root, 6 sixth
	int bass_steps;
};

struct Style {
	std::string_view name;
	bool swung; ///< off-beats come late
	int steps;  ///< in a beat
	int snare_key;
	int crash;             ///< how loud a great cymbal begins a section
	std::string_view fill; ///< ends a section: 's' snare, 'h' high tom, 'l' low tom
	Groove entry, tune, contrast;
};

/** The style of that name, or nullptr. */
const Style *FindStyle(std::string_view name);

/** Moves a time to where a swinging band plays it. */
int Swing(const Style &style, int ticks);

constexpr int LEAD = 0, SECOND = 1, CHORDS = 2, BASS = 3;

/** The pause between notes, in ticks. */
constexpr int BREATH = 6;

class Band {
public:
	Band(std::vector<Note> &notes, const Style &style) : notes(notes), style(style) {}

	/** `chords` has the chord of every step. */
	void PlaySection(const Groove &groove, const std::vector<Chord> &chords, int bar_steps, int start);
	/** The last chord, held for a bar. */
	void End(const Chord &chord, int start, int length);

private:
	void PlayDrums(const Groove &groove, int step, int time, int steps_left);
	void PlayChord(const Groove &groove, const Chord &chord, int step, int time);
	void PlayBass(char tone, const Chord &chord, const Chord &next, int time, int length, int strength);
	void Damp(int channel, int time, int key = ALL_KEYS);

	static constexpr int ALL_KEYS = -1;

	std::vector<Note> &notes;
	const Style &style;
};

} // namespace song
