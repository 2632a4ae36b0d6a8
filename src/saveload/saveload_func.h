/**
 * Saving and loading whole games.
 *
 * There is always a complete file: the new one takes the old one's place when it is on disk. And there is always a
 * game: a file is read through before the running one is given up, and that can be kept until the new one runs.
 */
#pragma once

#include <cstdint>
#include <functional>
#include <memory>
#include <string>

#include "base/strings_type.h"
#include "files/file_to_load.h"
#include "files/fileio.h"

class Payload;
class SavegamePacker;

enum SaveOrLoadResult : uint8_t {
	SL_OK,
	SL_ERROR,  ///< the game in memory is as it was
	SL_REINIT, ///< the game in memory is lost: another one must take its place
};

/** Saves or loads a game; when it returns, that is done. */
SaveOrLoadResult SaveOrLoad(const std::string &filename, SaveOrLoadMode mode, Subdirectory sb);

/** What the player should know of the loaded game; who tells him forgets it. */
extern StringID _load_warning;

/* Saving while the game goes on: it is taken as it is, and packed a little in each frame. */

/** `tell` hears when the file is written, or that it can't be. */
void BeginToSave(const std::string &filename, Subdirectory sb, std::function<void(bool is_saved)> tell);
/** Before each frame; false while there is more to do. */
bool ContinueSaving();
/**
 * For whoever needs the file, or ends the game; false when it can't be written. Then the player has just been told, and
 * who was about to leave stays until he wants to again: a question would lie over the message.
 */
bool WaitTillSaved();

/** The same for another player, who gets no file but its content; null when the game can't be saved. */
std::unique_ptr<SavegamePacker> TakeGame(const std::string &name);
/** Packs a little more of it; false when that failed. */
bool PackOn(SavegamePacker &game);

/**
 * Reads a savegame through. What is found good is kept for `SaveOrLoad`, which must follow; so who gives up a running
 * game for a file asks here first.
 */
bool CheckSavegame(const std::string &filename, SaveOrLoadMode mode, Subdirectory sb);

/** The running game, until it is clear what comes of a file; empty when it can't be saved. */
Payload KeepGame();
/** It runs again, and `kept` is empty; false when it can't, and no game is left but `kept`. */
bool BringBackGame(Payload &kept);
/** No window hears of it; false when it can't be written. */
bool SaveKeptGame(Payload kept, const std::string &filename, Subdirectory sb);

/**
 * In a program that crashes, or that a library ends: what was being saved gets into its file. It was taken before, so
 * it is whole while the world may not be, and it may be all that the player has. No window hears of it.
 */
void RescueSaving();
/** Saves the game of a program that crashes: it asks nothing of windows, and of nothing that is being saved already. */
bool SaveCrashedGame(const std::string &path);

/** What went wrong last, for the player. */
std::string GetSaveLoadErrorString();

/** Saves the game or scenario because the program ends; false when that failed. */
bool DoExitSave();
/** The same in a program that a library ends, without a display. */
void RescueGame();

/** A name for a save of the running game, without extension. */
std::string GenerateDefaultSaveName();

/** Whether the loaded game lacks add-ons that it needs; then a crash tells nothing about the program. */
bool SaveloadCrashWithMissingNewGRFs();
