/**
 * The text of a song, taken apart: settings, then sections, each with lines of bars.
 *
 * Nothing is understood as music here. Every bar keeps its place in the file, so that complaints lead to it.
 */
#pragma once

#include <map>
#include <string>
#include <vector>

#include "tools/catalogue/table.h"

namespace song {

/** A bar of a melody or of chords, or what else a line tells, and where it stands. */
struct Bar {
	std::string text;
	catalogue::Place place;
};

struct Section {
	std::string like;                              ///< the section whose bars are played where there are none here
	std::map<std::string, std::vector<Bar>> lines; ///< bars by what plays them, and how they are played
};

struct Song {
	std::map<std::string, std::string> settings;
	std::map<std::string, Section> sections;
	catalogue::Place place;

	/** A setting; without `otherwise` it must be there. */
	std::string Get(const std::string &key, const std::string &otherwise = "") const;
	int Number(const std::string &key, const std::string &otherwise = "") const;

	/** What somebody plays in a section; nullptr: nothing. */
	const std::vector<Bar> *Bars(const Section &section, const std::string &who) const;
};

/** Throws catalogue::SourceError when the text makes no sense. */
Song ReadSong(const std::string &path);

} // namespace song
