/**
 * The file that the next load, save or heightmap works on. Lists of files, the console and the command line choose it.
 */
#pragma once

#include <string>

#include "files/fios.h"

/** How a file is to be read or written. */
enum SaveOrLoadMode : int8_t {
	SL_INVALID = -1,
	SL_LOAD,
	SL_SAVE,
	SL_OLD_LOAD, ///< of the predecessor
	SL_PNG,      ///< a heightmap, as the next one
	SL_BMP,
};

/** What a file holds. */
enum FileKind : uint8_t {
	FILE_OTHER,
	FILE_SAVEGAME,
	FILE_SCENARIO,
	FILE_HEIGHTMAP,
};

struct FileToSaveLoad {
	SaveOrLoadMode mode = SL_INVALID;
	FileKind type = FILE_OTHER;
	std::string name;  ///< its path
	std::string title; ///< what the player reads
};
extern FileToSaveLoad _file_to_saveload;

/** Tells by a file's place in a list what it holds and how to read it. */
void SetFiosType(FiosType type);
