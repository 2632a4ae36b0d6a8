/**
 * The lists of files from which players choose: saved games, scenarios and heightmaps.
 *
 * Each kind of list remembers its own directory. The list that was built last is the current one, and what is saved or
 * deleted by name lies in its directory.
 */
#pragma once

#include <cstdint>
#include <optional>
#include <string>
#include <vector>

#include "base/md5.h"
#include "base/strings_type.h"

enum FiosType : uint8_t {
	FIOS_TYPE_DRIVE,
	FIOS_TYPE_PARENT,
	FIOS_TYPE_DIR,
	FIOS_TYPE_FILE,
	FIOS_TYPE_OLDFILE,
	FIOS_TYPE_SCENARIO,
	FIOS_TYPE_OLD_SCENARIO,
	FIOS_TYPE_DIRECT, ///< a whole path
	FIOS_TYPE_PNG,
	FIOS_TYPE_BMP,
	FIOS_TYPE_INVALID = 255,
};

/** What a list is for. */
enum SaveLoadDialogMode : uint8_t {
	DIALOG_LOAD_GAME,
	DIALOG_LOAD_SCENARIO,
	DIALOG_SAVE_GAME,
	DIALOG_SAVE_SCENARIO,
	DIALOG_LOAD_HEIGHTMAP,
	DIALOG_SERVER_GAME, ///< the scenarios that a server can start; without directories
};

struct FiosItem {
	FiosType type = FIOS_TYPE_INVALID;
	int64_t mtime = 0;
	std::string title; ///< what the player reads
	std::string name;  ///< the path of a file, the name of a directory
};

/** Bits of the order in which files are listed. */
enum SortOrderBits : uint8_t {
	SORT_ASCENDING = 0,
	SORT_DESCENDING = 1,
	SORT_BY_DATE = 0,
	SORT_BY_NAME = 2,
};

/** The parent directory and the directories, then the files. */
extern std::vector<FiosItem> _fios_items;
extern uint8_t _savegame_sort_order;

void FiosGetSavegameList(SaveLoadDialogMode mode);
void FiosGetScenarioList(SaveLoadDialogMode mode);
void FiosGetHeightmapList(SaveLoadDialogMode mode);
void FiosFreeSavegameList();

/** What a file is in a list of saved games, by its name alone. */
FiosType GetSavegameType(SaveLoadDialogMode mode, const std::string &filename);

/** Goes to a directory of the list, or tells the path of a chosen file. */
std::optional<std::string> FiosBrowseTo(const FiosItem &item);

/** Where a game or scenario of this name is saved; nothing unless it is a plain file name. */
std::optional<std::string> FiosMakeSavegameName(const std::string &name);

/** Deletes a saved game or scenario by its name. */
bool FiosDelete(const std::string &name);

/** The current directory and its free space, and the text that shows them. */
StringID FiosGetDescText(std::string &path, uint64_t &free_space);

/** Whether `a` stands before `b` in the current order. */
bool IsFiosItemBefore(const FiosItem &a, const FiosItem &b);

/** Looks for scenarios that the content service knows. */
void ScanScenarios();
bool HasScenario(uint32_t scenario_id);
bool HasScenario(const Md5Digest &md5sum);
