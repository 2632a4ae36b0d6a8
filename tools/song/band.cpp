/*
 * Plays the accompaniment of a song: drums, chords and bass, each from patterns of the chosen
 * style. PlaySection goes through the steps, moves each to its swung time and lets the three parts
 * add their notes to one shared list. Before chords or bass sound anew, Damp shortens what they
 * still play. This needs notes to be added in order of time, and damping to come before the new
 * notes, which would otherwise be cut as well.
 */
#include "band.h"

#include <algorithm>

namespace song {

namespace {

constexpr int HALF_BEAT = TICKS_PER_BEAT / 2;

constexpr int KICK = 36, STICK = 37, SNARE = 38, CLOSED_HAT = 42, LOW_TOM = 45, OPEN_HAT = 46, CRASH = 49,
			  HIGH_TOM = 50, RIDE = 51, SHAKER = 70;

// For each style: its entry, what carries the tune, and what changes for a contrast.
/* clang-format off */
constexpr Style STYLES[] = {
	// name, swung, steps, snare, crash, fill
	// kick, snare, cymbal, which, chords, steps, bass, steps
	{"swing", true, 2, STICK, 0, "s.h",
		{"5.......", "", "..5...5.", CLOSED_HAT, "..5.....", 1, "1...3...", 3},
		{"6...5...", "..4...4.", "7.576.57", RIDE, "..5..5....5...5.", 1, "1.2.3.6.1.3.2.5.", 2},
		{"6.....5.", "..5...5.", "..6...6.", CLOSED_HAT, "4.5.4.5.", 1, "1...3...", 3}},
	{"march", false, 2, SNARE, 60, "sss",
		{"7.......", "6.666.666.666666", "", CLOSED_HAT, "", 1, "1...3...", 2},
		{"8...7...", "..6...66..6.6.66", "5.5.5.5.", CLOSED_HAT, "..6...6.", 1, "1...3...1...3.5.", 2},
		{"7...7...", "4.444.44", "", CLOSED_HAT, "..55..55", 1, "1.3.1.3.", 1}},
	{"waltz", false, 2, SNARE, 0, "",
		{"", "", "", CLOSED_HAT, "..5.5.", 2, "1.....3.....", 5},
		{"5.....", "..7.7.", "9.7.7.", CLOSED_HAT, "..6.5.", 2, "1.....3.....", 4},
		{"5.....", "..5.7.", "9.5.8.", CLOSED_HAT, "a.b.c.", 4, "1...3.", 4}},
	{"ballad", false, 2, STICK, 0, "s.l",
		{"", "", "", CLOSED_HAT, "5.b.c.b.", 4, "1.......", 8},
		{"6....4..", "....5...", "4.3.4.3.", CLOSED_HAT, "5...4...", 4, "1..31...", 4},
		{"6..4.5..", "....6..3", "5.4.5.4.", RIDE, "5b.cb.cb", 4, "1...3.5.", 4}},
	{"rock", false, 2, SNARE, 80, "shl",
		{"8...8...", "", "6.6.6.6.", CLOSED_HAT, "54454454", 1, "1.......", 6},
		{"8..58...", "..8...8.", "75757575", CLOSED_HAT, "6..6..5.", 2, "11.11.3511.11.35", 1},
		{"8...5.8.", "..8...8.", "7.7.7.7.", RIDE, "7.......6..6....", 8, "1111111511111135", 1}},
	{"funk", false, 4, SNARE, 65, "s.shhl.l",
		{"7.......7.......", "", "7.5.7.567.5.7.56", CLOSED_HAT, "......5..4......", 1, "1..1..4.........", 2},
		{"8.....7...7..5..", "....8..3.3..8..3", "7.6.7.6.7.6.7.65", CLOSED_HAT, "......6..5....6.", 1,
			"1..1..4...1.3.5.1..1..4...3.6.5.", 2},
		{"8...7...8...7...", "....8.......8...", "..6...6...6...6.", OPEN_HAT, "6.......5..5....", 6,
			"1.4.1.4.1.4.3.5.", 2}},
	{"bossa", false, 2, STICK, 0, "s.s",
		{"", "", "43434343", SHAKER, "5..5.5..", 2, "1...3...", 4},
		{"6..56..5", "5..5..5...5..5..", "54545454", SHAKER, "6..5.5....5..5..", 2, "1..33..1", 3},
		{"6...6..5", "....5...", "5.455.45", RIDE, "5.b.c.b.", 3, "1..31..5", 3}},
	{"blues", true, 2, SNARE, 0, "s.l",
		{"5.......", "", "5.5.5.5.", CLOSED_HAT, "..4...4.", 1, "1...3...", 3},
		{"8...7...", "..6...6.", "7.67.67.", CLOSED_HAT, "5..5....5..5..5.", 1, "1.2.3.6.4.6.3.2.", 2},
		{"7.......", "..4...6.", "7.6.7.6.", CLOSED_HAT, "6.......", 2, "1.....35", 2}},
};
/* clang-format on */

int StrengthAt(std::string_view pattern, int step)
{
	// Patterns repeat, and an empty one is silent. Digits give the strength in steps of 13: '5' is
	// 65 and '9' is 117, still below the MIDI limit of 127. Letters in chord patterns must not get
	// here.
	const char c = pattern.empty() ? '.' : pattern[step % pattern.size()];
	return c == '.' ? 0 : (c - '0') * 13;
}

/**
 * The keys of a chord, within one octave from E so that chords move little. Those of four tones leave the root to the
 * bass: a seventh beside it would rub.
 */
std::vector<int> ChordKeys(const Chord &chord)
{
	std::vector<int> keys;
	// Adding 8 makes E the lowest key, 52. A C major chord with root 0 and tones 0, 4 and 7 gives
	// 60, 52 and 55, sorted 52, 55, 60.
	for (int tone : chord.tones) keys.push_back(52 + (chord.root + tone + 8) % 12);
	// This must precede the sorting, while the root is still in front.
	if (keys.size() > 3) keys.erase(keys.begin());
	std::sort(keys.begin(), keys.end());
	return keys;
}

/** The key of the root, for the bass. */
int BassKey(const Chord &chord) { return 28 + (chord.root + 8) % 12; }

} // namespace

const Style *FindStyle(std::string_view name)
{
	// The result points into the constant table, so it stays valid as long as the program runs.
	const auto style =
		std::find_if(std::begin(STYLES), std::end(STYLES), [&](const Style &s) { return s.name == name; });
	return style == std::end(STYLES) ? nullptr : style;
}

int Swing(const Style &style, int ticks)
{
	// Beats themselves stay in place, only what lies between them moves. If a beat had 24 ticks,
	// 12 would become 16, and 18 would become 16 + 6 * 2 / 3 = 20.
	if (!style.swung) return ticks;
	// A beat's first half takes two thirds of it.
	const int beat = ticks / TICKS_PER_BEAT * TICKS_PER_BEAT, in_beat = ticks - beat;
	return beat + (in_beat <= HALF_BEAT ? in_beat * 4 / 3 : HALF_BEAT * 4 / 3 + (in_beat - HALF_BEAT) * 2 / 3);
}

void Band::PlaySection(const Groove &groove, const std::vector<Chord> &chords, int bar_steps, int start)
{
	const int steps = static_cast<int>(chords.size()), step_ticks = TICKS_PER_BEAT / this->style.steps;
	for (int step = 0; step < steps; step++) {
		const int time = Swing(this->style, start + step * step_ticks);
		// There is one chord for each step. The next one is that at the start of the following
		// bar, and the last bar looks to the first: with 16 steps in bars of 8, step 3 looks at 8
		// and step 11 at 0.
		const Chord &chord = chords[step], &next = chords[(step / bar_steps + 1) * bar_steps % steps];
		const bool new_chord = step == 0 || chord != chords[step - 1];
		this->PlayDrums(groove, step, time, steps - step);
		// The old chord has to end even where the pattern has a rest.
		if (new_chord) this->Damp(CHORDS, time);
		this->PlayChord(groove, chord, step, time);
		// A new chord gets its root in the bass at once, whatever the pattern says.
		const char tone = new_chord ? '1' : groove.bass[step % groove.bass.size()];
		if (tone != '.')
			this->PlayBass(tone, chord, next, time, groove.bass_steps * step_ticks, step % bar_steps == 0 ? 100 : 86);
	}
}

void Band::End(const Chord &chord, int start, int length)
{
	this->Damp(CHORDS, start);
	for (int key : ChordKeys(chord)) this->notes.push_back({start, length, CHORDS, key, 80});
	this->PlayBass('1', chord, chord, start, length, 96);
	this->notes.push_back({start, HALF_BEAT, DRUMS, KICK, 50});
}

void Band::PlayDrums(const Groove &groove, int step, int time, int steps_left)
{
	const auto drum = [&](int key, int strength) {
		if (strength > 0) this->notes.push_back({time, HALF_BEAT / 2, DRUMS, key, strength});
	};
	drum(KICK, StrengthAt(groove.kick, step));
	// The entry is recognised by its address, so callers must pass the style's own groove and not
	// a copy. A crash of 0 makes no note.
	if (step == 0 && &groove != &this->style.entry) drum(CRASH, this->style.crash);
	drum(groove.cymbal_key, StrengthAt(groove.cymbal, step));
	const std::string_view fill = this->style.fill;
	// The fill takes the place of the snare in the last steps, while kick and cymbal go on. With
	// an empty fill this is true at every step, as at least one is left.
	if (steps_left > static_cast<int>(fill.size())) {
		drum(this->style.snare_key, StrengthAt(groove.snare, step));
		return;
	}
	const char what = fill[fill.size() - steps_left];
	const std::string_view snare = this->style.tune.snare;
	// A dot sorts below the digits, so the maximum is a digit. The fill grows towards the end:
	// swing has '4' at most, hence 52, and its "s.h" plays 49, a rest and 51.
	const int loudest = (*std::max_element(snare.begin(), snare.end()) - '0') * 13;
	if (what != '.') drum(what == 's' ? this->style.snare_key : what == 'h' ? HIGH_TOM : LOW_TOM, loudest - steps_left);
}

void Band::PlayChord(const Groove &groove, const Chord &chord, int step, int time)
{
	const char what = groove.chords.empty() ? '.' : groove.chords[step % groove.chords.size()];
	if (what == '.') return;
	const std::vector<int> keys = ChordKeys(chord);
	const int length = groove.chord_steps * TICKS_PER_BEAT / this->style.steps - BREATH;
	// Letters pick one key of the sorted chord, 'a' being the lowest. Only that key is damped, so
	// that the others ring on as in a broken chord; digits strike all keys together.
	if (what >= 'a') {
		const int key = keys[what - 'a'];
		this->Damp(CHORDS, time, key);
		this->notes.push_back({time, length, CHORDS, key, 60});
		return;
	}
	this->Damp(CHORDS, time);
	for (int key : keys) this->notes.push_back({time, length, CHORDS, key, StrengthAt(groove.chords, step)});
}

void Band::PlayBass(char tone, const Chord &chord, const Chord &next, int time, int length, int strength)
{
	const int root = BassKey(chord), next_root = BassKey(next);
	// Tones '1' to '6' index this list. '5' leads to the next root from a half step away, on the
	// side of the present one: from 36 to 31 it plays 32, from 28 to 33 it plays 32 too.
	const int keys[] = {root, root + chord.tones[1], root + chord.tones[2], root + 12,
		next_root + (next_root > root ? -1 : 1), root + 9};
	this->Damp(BASS, time);
	this->notes.push_back({time, length - BREATH, BASS, keys[tone - '1'], strength});
}

/** Ends what a part still plays, in time for its next notes. */
void Band::Damp(int channel, int time, int key)
{
	// The search goes back from the newest note and stops at one of this part that began more than
	// eight beats ago, which is taken to have ended.
	constexpr int LONGEST = 8 * TICKS_PER_BEAT;
	for (auto note = this->notes.rbegin(); note != this->notes.rend(); ++note) {
		if (note->channel != channel) continue;
		if (note->start < time - LONGEST) return;
		// The minimum only shortens, so notes that ended earlier keep their length.
		if (key == ALL_KEYS || note->key == key) note->length = std::min(note->length, time - note->start - BREATH);
	}
}

} // namespace song
