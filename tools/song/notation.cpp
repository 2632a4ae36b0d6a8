/*
 * Turns the text of bars into chords and notes. Chords are spread evenly over the steps of a bar,
 * while a melody is read character by character as key, length and tie. MelodyReader remembers a
 * tie from one bar to the next, so bars must come in order, and nothing else may be added to the
 * shared list while a tie is open, because the tied note is the last in it.
 */
#include "notation.h"

#include <algorithm>
#include <map>
#include <sstream>

namespace song {

using catalogue::Place;
using catalogue::SourceError;

namespace {

constexpr int EIGHTH = TICKS_PER_BEAT / 2;

/** A letter's distance from C, in semitones. */
int Semitone(char letter)
{
	constexpr int FROM_A[] = {9, 11, 0, 2, 4, 5, 7};
	return FROM_A[letter - 'a'];
}

} // namespace

Chord ParseChord(const std::string &text, const Place &place)
{
	static const std::map<std::string, std::vector<int>> KINDS = {
		{"", {0, 4, 7}},
		{"m", {0, 3, 7}},
		{"7", {0, 4, 7, 10}},
		{"m7", {0, 3, 7, 10}},
		{"maj7", {0, 4, 7, 11}},
		{"6", {0, 4, 7, 9}},
		{"m6", {0, 3, 7, 9}},
		{"dim", {0, 3, 6, 9}},
		{"sus", {0, 5, 7}},
		{"aug", {0, 4, 8}},
		{"9", {0, 4, 10, 14}},
	};
	if (text[0] < 'A' || text[0] > 'G') throw SourceError(place, "'" + text + "' is no chord");
	size_t end = 1;
	int root = Semitone(static_cast<char>(text[0] - 'A' + 'a'));
	if (text.size() > 1 && text[1] == '#') root += 1, end = 2;
	// Eleven up instead of one down keeps the root from falling below zero: 'Cb' gives 0 + 11 =
	// 11, 'Bb' gives 22 and in the end 10.
	if (text.size() > 1 && text[1] == 'b') root += 11, end = 2;
	const auto kind = KINDS.find(text.substr(end));
	if (kind == KINDS.end()) throw SourceError(place, "'" + text + "' is no chord");
	return {root % 12, kind->second};
}

std::vector<Chord> ReadChords(const std::vector<Bar> &bars, int steps)
{
	std::vector<Chord> chords;
	Chord chord;
	for (const Bar &bar : bars) {
		std::istringstream stream(bar.text);
		std::vector<std::string> words;
		for (std::string word; stream >> word;) words.push_back(word);
		for (int step = 0; step < steps; step++) {
			// Three words over 8 steps last 3, 3 and 2 steps. With more words than steps some are
			// not read.
			const std::string &word = words[static_cast<size_t>(step) * words.size() / steps];
			// '-' keeps the chord before it, even across a bar line; at the very beginning that is
			// C major.
			if (word != "-") chord = ParseChord(word, bar.place);
			chords.push_back(chord);
		}
	}
	return chords;
}

void MelodyReader::ReadBar(const Bar &bar, int start, int length)
{
	int time = start;
	const char *c = bar.text.c_str();
	while (*c != '\0') {
		if (*c == ' ') {
			c++;
			continue;
		}
		const int key = ReadKey(c, bar.place);
		const int ticks = ReadLength(c);
		const bool tied = *c == '-';
		if (tied) c++;
		// The first beat is the strongest, and the third of four.
		const int place = time - start;
		// In four beats, 384 ticks, this holds at 0 and 192; in three beats 192 + 96 reaches the
		// end at 288, so only the first beat is strong.
		const bool strong = place % (2 * TICKS_PER_BEAT) == 0 && place + TICKS_PER_BEAT < length;
		this->Add(key, time, ticks, tied, strong);
		time += ticks;
	}
	if (time - start == length) return;
	std::ostringstream complaint;
	complaint << "bar '" << bar.text << "' has " << (time - start) / static_cast<double>(EIGHTH)
			  << " eighths in place of " << length / EIGHTH;
	throw SourceError(bar.place, complaint.str());
}

int MelodyReader::ReadKey(const char *&c, const Place &place)
{
	const char letter = *c++;
	if (letter == 'z') return REST;
	const bool low = letter >= 'A' && letter <= 'G', middle = letter >= 'a' && letter <= 'g';
	if (!low && !middle) throw SourceError(place, std::string("'") + letter + "' is no note");
	int key = low ? 60 + Semitone(static_cast<char>(letter - 'A' + 'a')) : 72 + Semitone(letter);
	if (*c == '#') key++, c++;
	if (*c == 'b') key--, c++; // notes stand apart, so this is no note
	for (; *c == '\'' || *c == ','; c++) key += *c == '\'' ? 12 : -12;
	return key;
}

int MelodyReader::ReadLength(const char *&c)
{
	int eighths = 0;
	// No number, or 0, means one eighth. So 'c3' lasts 144 ticks, 'c/' 24 and 'c.' 72.
	for (; *c >= '0' && *c <= '9'; c++) eighths = 10 * eighths + *c - '0';
	int ticks = (eighths == 0 ? 1 : eighths) * EIGHTH;
	if (*c == '/') ticks /= 2, c++;
	if (*c == '.') ticks += EIGHTH / 2, c++;
	return ticks;
}

void MelodyReader::Add(int key, int time, int ticks, bool tied, bool strong)
{
	const int start = Swing(this->style, time), end = Swing(this->style, time + ticks);
	if (this->held && key == this->held_key) {
		// Measured from the beginning of the whole note, so the breath comes once, at its end.
		this->notes.back().length = end - this->notes.back().start - BREATH;
	} else if (key != REST) {
		// The strength stays between 97 and 121, within what MIDI allows.
		const int accent = strong ? 12 : 0, height = std::clamp((key - 72) / 2, -6, 6);
		this->notes.push_back({start, end - start - BREATH, this->channel, key, 103 + accent + height});
	}
	this->held = tied;
	this->held_key = key;
}

} // namespace song
