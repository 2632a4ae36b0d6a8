/**
 * Saving and loading whole games.
 */
#pragma once

#include <cstdint>
#include <string>

#include "files/file_to_saveload.h"
#include "files/fileio.h"

enum SaveOrLoadResult : uint8_t {
	SL_OK,
	SL_ERROR,  ///< the game in memory is as it was
	SL_REINIT, ///< the game in memory is lost: another one must take its place
};

/** Saves or loads a game. With `threaded`, writing to disk may go on while the game does. */
SaveOrLoadResult SaveOrLoad(const std::string &filename, SaveOrLoadMode mode, Subdirectory sb, bool threaded = true);

/** What went wrong last, for the player. */
std::string GetSaveLoadErrorString();

/** Once per frame: a save that has ended in the background gives back the pointer. */
void ProcessAsyncSaveFinish();
/** Waits until everything is on disk. */
void WaitTillSaved();

/** Saves the game because the program ends. */
void DoExitSave();

/** A name for a save of the running game, without extension. */
std::string GenerateDefaultSaveName();

/** Whether the loaded game lacks add-ons that it needs; then a crash tells nothing about the program. */
bool SaveloadCrashWithMissingNewGRFs();

/** Forgets the names that an old savegame brought. */
void InitializeOldNames();
