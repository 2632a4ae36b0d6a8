/**
 * A file that becomes a game or its land.
 */
#pragma once

#include <cstdint>
#include <string>

struct FiosItem;

/** How a file is to be read or written. */
enum SaveOrLoadMode : int8_t {
	SL_INVALID = -1,
	SL_LOAD,
	SL_SAVE,
	SL_OLD_LOAD, ///< of the predecessor
	SL_PNG,      ///< a heightmap, as the next one
	SL_BMP,
};

struct FileToLoad {
	std::string name;  ///< its path
	std::string title; ///< what the player reads
	SaveOrLoadMode mode = SL_LOAD;
	bool is_scenario = false;
};

/** What was chosen from a list. */
FileToLoad GetFileToLoad(const FiosItem &item);
