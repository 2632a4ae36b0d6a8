/**
 * Saving and loading whole games.
 *
 * There is always a complete file: the new one takes the old one's place when it is on disk. And there is always a
 * game: a file is read through before the running one is given up, and that can be kept until the new one runs.
 */
#pragma once

#include <cstdint>
#include <cstdio>
#include <string>

#include "files/file_to_saveload.h"
#include "files/fileio.h"

enum SaveOrLoadResult : uint8_t {
	SL_OK,
	SL_ERROR,  ///< the game in memory is as it was
	SL_REINIT, ///< the game in memory is lost: another one must take its place
};

/** Saves or loads a game. */
SaveOrLoadResult SaveOrLoad(const std::string &filename, SaveOrLoadMode mode, Subdirectory sb);

/** Saves the game into an open file for somebody who reads it at once: nobody waits for the disk. */
bool SaveGameTo(FILE *file);

/**
 * Reads a savegame through. What is found good is kept for `SaveOrLoad`, which must follow; so who gives up a running
 * game for a file asks here first.
 */
bool CheckSavegame(const std::string &filename, SaveOrLoadMode mode, Subdirectory sb);

/** The running game as a file holds it, until it is clear what comes of another file; empty when it can't be saved. */
std::string KeepGame();
/** It runs again; false when it can't, and no game is left. */
bool BringBackGame(std::string kept);

/** Saves the game of a program that crashes: it asks nothing of windows, and of nothing that is being saved already. */
bool SaveCrashedGame(const std::string &path);

/** What went wrong last, for the player. */
std::string GetSaveLoadErrorString();

/** Saves the game because the program ends; false when that failed. */
bool DoExitSave();

/** A name for a save of the running game, without extension. */
std::string GenerateDefaultSaveName();

/** Whether the loaded game lacks add-ons that it needs; then a crash tells nothing about the program. */
bool SaveloadCrashWithMissingNewGRFs();
