/**
 * Writes the description files by which the game finds its sets of pictures, sounds and songs.
 */
#pragma once

#include <string>
#include <vector>

namespace pack {

struct SetDescription {
	struct File {
		std::string role;  ///< the key that the game asks for
		std::string name;  ///< beside the description; empty when the set has no such file
		std::string title; ///< the name that players read, for songs
	};

	std::string name;
	std::string short_name; ///< four characters
	int version = 1;
	std::string description;
	std::string palette; ///< for pictures alone
	std::string origin;  ///< where a missing file comes from
	std::vector<File> files;
};

/** Writes `folder`/`file_name` with the MD5 sums of the files in that folder. Says on stderr what went wrong. */
bool WriteDescription(const SetDescription &set, const std::string &folder, const std::string &file_name);

} // namespace pack
