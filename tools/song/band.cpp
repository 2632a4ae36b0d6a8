#include "band.h"

#include <algorithm>

namespace song {

namespace {

constexpr int HALF_BEAT = TICKS_PER_BEAT / 2;

constexpr int KICK = 36, SNARE = 38, STICK = 37, CLOSED_HAT = 42, RIDE = 51, SHAKER = 70, LOW_TOM = 45, HIGH_TOM = 50;

constexpr Style STYLES[] = {
	// name, swung, kick, snare, hat, cymbal, chords, length, bass
	{"swing", true, "6...5...", "..4...4.", "7.576.57", RIDE, "..5..5..", 1, "1.2.3.5."},
	{"march", false, "8...7...", "..6...66", "5.5.5.5.", CLOSED_HAT, "..6...6.", 1, "1...3..."},
	{"waltz", false, "7.....", "..4.4.", "6.4.4.", CLOSED_HAT, "..6.5.", 2, "1....."},
	{"ballad", false, "6....4..", "....5...", "4.3.4.3.", CLOSED_HAT, "5...4...", 4, "1..31..."},
	{"rock", false, "8..58...", "..8...8.", "75757575", CLOSED_HAT, "6..6..5.", 2, "11.11.35"},
	{"funk", false, "8..6..5.", "..8..38.", "75657565", CLOSED_HAT, ".6..6..5", 1, "1.41.3.5"},
	{"bossa", false, "6..56..5", "5..5..5.", "54545454", SHAKER, "6..5.5..", 2, "1..33..1"},
	{"blues", true, "7...6...", "..7...7.", "7.56.567", CLOSED_HAT, "5..5....", 2, "1.2.3.2."},
};

int StrengthAt(std::string_view pattern, int step)
{
	const char c = pattern[step % pattern.size()];
	return c == '.' ? 0 : (c - '0') * 13;
}

} // namespace

const Style *FindStyle(std::string_view name)
{
	const auto style =
		std::find_if(std::begin(STYLES), std::end(STYLES), [&](const Style &s) { return s.name == name; });
	return style == std::end(STYLES) ? nullptr : style;
}

int Swing(const Style &style, int ticks)
{
	if (!style.swung) return ticks;
	// A beat's first half takes two thirds of it.
	const int beat = ticks / TICKS_PER_BEAT * TICKS_PER_BEAT, in_beat = ticks - beat;
	return beat + (in_beat <= HALF_BEAT ? in_beat * 4 / 3 : HALF_BEAT * 4 / 3 + (in_beat - HALF_BEAT) * 2 / 3);
}

std::vector<int> ChordKeys(const Chord &chord)
{
	std::vector<int> keys;
	for (int tone : chord.tones) keys.push_back(52 + (chord.root + tone + 8) % 12);
	if (keys.size() > 3) keys.erase(keys.begin());
	return keys;
}

int BassKey(const Chord &chord) { return 28 + (chord.root + 8) % 12; }

void PlayBass(std::vector<Note> &notes, const Note &note)
{
	const auto is_bass = [](const Note &other) { return other.channel == BASS; };
	const auto before = std::find_if(notes.rbegin(), notes.rend(), is_bass);
	if (before != notes.rend()) before->length = std::min(before->length, note.start - before->start - BREATH);
	notes.push_back(note);
}

void PlayStep(std::vector<Note> &notes, const Style &style, const Chord &chord, const Chord &next, int start, int step,
	bool fill, bool new_chord)
{
	const int time = Swing(style, start);
	const auto drum = [&](int key, int strength) {
		if (strength > 0) notes.push_back({time, HALF_BEAT / 2, DRUMS, key, strength});
	};
	drum(KICK, StrengthAt(style.kick, step));
	const int snare = style.hat_key == SHAKER || style.name == "ballad" ? STICK : SNARE;
	drum(style.hat_key, StrengthAt(style.hat, step));
	if (fill && step >= 5) {
		const int loudest = (*std::max_element(style.snare.begin(), style.snare.end()) - '0') * 13;
		drum(step == 5 ? snare : step == 6 ? HIGH_TOM : LOW_TOM, loudest + 4 * (step - 5));
	} else {
		drum(snare, StrengthAt(style.snare, step));
	}

	if (const int strength = StrengthAt(style.chords, step); strength > 0) {
		for (int key : ChordKeys(chord))
			notes.push_back({time, style.chord_length * HALF_BEAT - 8, CHORDS, key, strength});
	}
	const char bass = new_chord ? '1' : style.bass[step % style.bass.size()];
	if (bass == '.') return;
	const int root = BassKey(chord), next_root = BassKey(next);
	const int keys[] = {
		root, root + chord.tones[1], root + chord.tones[2], root + 12, next_root + (next_root > root ? -1 : 1)};
	PlayBass(notes, {time, HALF_BEAT + HALF_BEAT / 2, BASS, keys[bass - '1'], step == 0 ? 100 : 86});
}

} // namespace song
