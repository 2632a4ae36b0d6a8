/**
 * Reads a song's text and arranges it for a small band (assets/songs/README.md tells how songs are written).
 */
#pragma once

#include <string>
#include <vector>

#include "midi.h"

namespace song {

struct Score {
	std::string title;
	int tempo = 120;
	std::vector<Part> parts;
	std::vector<Note> notes;
};

/** Throws catalogue::SourceError when the text makes no sense. */
Score ReadScore(const std::string &path);

} // namespace song
