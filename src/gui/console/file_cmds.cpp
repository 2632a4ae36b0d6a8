/**
 * The console's commands for saved games. They show and use the same list as the window for loading games.
 */
#include "gui/console/file_cmds.h"

#include <algorithm>
#include <cstdio>
#include <cstdlib>
#include <filesystem>
#include <optional>
#include <utility>

#include "files/fileio.h"
#include "files/fios.h"
#include "grid/map.h"
#include "gui/console/console_internal.h"
#include "gui/main/saveload_gui.h"
#include "saveload/saveload_func.h"
#include "settings/switch_mode.h"

namespace {

/** The saved games, as long as a command needs them. */
struct SavegameList : BorrowedFileList {
	SavegameList() : BorrowedFileList(DIALOG_LOAD_GAME) {}

	/** An entry by its name, its title or its number. */
	std::optional<FiosItem> Find(const std::string &wanted) const
	{
		// The order decides between names and numbers. A file named "12" comes before entry 12,
		// but entry 12 comes before "12.sav". With only ten entries, number 12 is out of range and
		// "12" does find "12.sav".
		if (std::optional<FiosItem> item = FindByName(wanted)) return item;
		// Only digits count as a number, since strtoul would turn a word like "abc" into 0 and so
		// choose the first entry. A number too long for it becomes the greatest possible one and
		// fails the range check.
		const bool is_number = !wanted.empty() && wanted.find_first_not_of("0123456789") == std::string::npos;
		if (is_number) {
			const size_t number = std::strtoul(wanted.c_str(), nullptr, 10);
			if (number < _fios_items.size()) return _fios_items[number];
		}
		return FindByName(wanted + ".sav");
	}

private:
	static std::optional<FiosItem> FindByName(const std::string &wanted)
	{
		// Compares the last part of the path, or the title, exactly and with upper and lower case
		// distinct; the first match wins.
		const auto item = std::ranges::find_if(_fios_items, [&](const FiosItem &entry) {
			return std::filesystem::path(entry.name).filename() == wanted || entry.title == wanted;
		});
		// Hands out a copy, so that the caller's item doesn't point into the shared list.
		return item != _fios_items.end() ? std::optional(*item) : std::nullopt;
	}
};

bool IsSavegame(const FiosItem &item) { return item.type == FIOS_TYPE_FILE || item.type == FIOS_TYPE_OLDFILE; }

/** An entry of the list, or an error for the player. */
std::optional<FiosItem> FindOrTell(const SavegameList &list, const std::string &wanted)
{
	std::optional<FiosItem> item = list.Find(wanted);
	if (!item.has_value()) IConsolePrint(CC_ERROR, wanted + ": No such file or directory.");
	return item;
}

} // namespace

bool IsPlainFileName(const std::string &name)
{
	// "." and ".." have no slash but name folders, so they are refused by themselves; "a/b" fails
	// because of its slash, while "a.b" passes.
	return !name.empty() && name != "." && name != ".." && name.find('/') == std::string::npos;
}

bool ConListFiles(std::span<const std::string> argv)
{
	if (argv.empty()) {
		return Help("List all loadable savegames and directories in the current dir via console. Usage: 'ls | dir'");
	}
	// Never used by name, but it has to live until the loop is done, as the loop reads the shared
	// `_fios_items`.
	const SavegameList list;
	// The printed numbers start at 0 and are the indices that `SavegameList::Find` accepts for
	// `cd`, `load` and `rm`.
	for (size_t i = 0; i < _fios_items.size(); i++) {
		IConsolePrint(CC_DEFAULT, std::to_string(i) + ") " + _fios_items[i].title);
	}
	return true;
}

bool ConChangeDirectory(std::span<const std::string> argv)
{
	if (argv.empty()) return Help("Change the dir via console. Usage: 'cd <directory | number>'");
	if (argv.size() != 2) return false;

	const SavegameList list;
	const std::optional<FiosItem> item = FindOrTell(list, argv[1]);
	// The player has already been told by `FindOrTell`. True, because the command was used rightly
	// and needs no help; the other commands do the same.
	if (!item.has_value()) return true;
	switch (item->type) {
		case FIOS_TYPE_DRIVE:
		case FIOS_TYPE_PARENT:
		case FIOS_TYPE_DIR: FiosBrowseTo(*item); break;
		default: IConsolePrint(CC_ERROR, argv[1] + ": Not a directory."); break;
	}
	return true;
}

bool ConPrintWorkingDirectory(std::span<const std::string> argv)
{
	if (argv.empty()) return Help("Print out the current working directory. Usage: 'pwd'");
	const SavegameList list;
	std::string path;
	uint64_t free_space = 0;
	FiosGetDescText(path, free_space);
	IConsolePrint(CC_DEFAULT, path);
	return true;
}

bool ConLoad(std::span<const std::string> argv)
{
	if (argv.empty()) return Help("Load a game by name or index. Usage: 'load <file | number>'");
	if (argv.size() != 2) return false;

	const SavegameList list;
	const std::optional<FiosItem> item = FindOrTell(list, argv[1]);
	if (!item.has_value()) return true;
	// The list also has folders and drives, and `Find` returns these as readily as files.
	if (!IsSavegame(*item)) {
		IConsolePrint(CC_ERROR, argv[1] + ": Not a savegame.");
		return true;
	}
	RequestSwitch({.mode = SWITCH_LOAD_GAME, .file = GetFileToLoad(*item)});
	return true;
}

bool ConRemove(std::span<const std::string> argv)
{
	if (argv.empty()) return Help("Remove a savegame by name or index. Usage: 'rm <file | number>'");
	if (argv.size() != 2) return false;

	const SavegameList list;
	const std::optional<FiosItem> item = FindOrTell(list, argv[1]);
	// The type is tested before the removal, because std::remove can delete an empty folder on
	// some systems. An entry that wasn't found is left out, as its error is already printed.
	if (item.has_value() && (!IsSavegame(*item) || std::remove(item->name.c_str()) != 0)) {
		IConsolePrint(CC_ERROR, argv[1] + ": Failed to delete file");
	}
	return true;
}

bool ConSave(std::span<const std::string> argv)
{
	if (argv.empty()) return Help("Save the current game. Usage: 'save <filename>'");
	if (argv.size() != 2) return false;

	const std::string filename = argv[1] + ".sav";
	// May run after this command has returned, so it owns copies of the name and of the client who
	// asked. If client 5 asked and lines go to client 7 when saving ends, the exchange sends the
	// result to 5 and keeps 7, who is put back at the end.
	const auto tell = [filename, asker = _redirect_console_to_client](bool is_saved) {
		const ClientID commander = std::exchange(_redirect_console_to_client, asker); // it may be another one by now
		if (is_saved) {
			IConsolePrint(CC_DEFAULT, "Map successfully saved to " + filename);
		} else {
			IConsolePrint(CC_ERROR, "Saving map failed");
		}
		_redirect_console_to_client = commander;
	};
	IConsolePrint(CC_DEFAULT, "Saving map...");
	const bool has_world = MapSize() != 0; // not yet in a script that runs while the program starts
	// Checks the word as typed, not `filename`: an empty word would pass as ".sav". A refusal goes
	// through `tell` at once, so the player reads the same message as for a save that failed
	// later.
	if (has_world && IsPlainFileName(argv[1])) {
		BeginToSave(filename, SAVE_DIR, tell);
	} else {
		tell(false);
	}
	return true;
}
