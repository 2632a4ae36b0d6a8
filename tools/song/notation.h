/**
 * Reads chords and melodies as songs write them (assets/songs/README.md).
 */
#pragma once

#include <string>
#include <vector>

#include "band.h"
#include "source.h"

namespace song {

Chord ParseChord(const std::string &text, const catalogue::Place &place);

/** The chord of every step of a section; a bar has so many steps. */
std::vector<Chord> ReadChords(const std::vector<Bar> &bars, int steps);

/** Adds the notes of a melody from the text of one bar after the other. */
class MelodyReader {
public:
	MelodyReader(std::vector<Note> &notes, const Style &style, int channel)
		: notes(notes), style(style), channel(channel)
	{
	}

	/** Complains unless the bar is full. Times are in ticks. */
	void ReadBar(const Bar &bar, int start, int length);

private:
	static constexpr int REST = -1;

	static int ReadKey(const char *&c, const catalogue::Place &place);
	static int ReadLength(const char *&c);
	void Add(int key, int time, int ticks, bool tied, bool strong);

	std::vector<Note> &notes;
	const Style &style;
	int channel;
	bool held = false; ///< the last note is tied to the next
	int held_key = REST;
};

} // namespace song
