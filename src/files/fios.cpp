/**
 * The lists of files from which players choose.
 */
#include "files/fios.h"

#include <sys/stat.h>
#include <sys/statvfs.h>
#include <unistd.h>

#include <algorithm>
#include <cstdlib>
#include <filesystem>
#include <set>
#include <span>
#include <utility>

#include "base/string_func.h"
#include "catalogue/texts/saveload.h"
#include "files/file_digest.h"
#include "files/file_scanner.h"
#include "files/old_savegame.h"
#include "settings/game_mode.h"

namespace fs = std::filesystem;

// Fills _fios_items with what a file dialog shows and keeps a separate record of scenarios from
// the content service. A list function enters the directory of its kind, which makes _current
// point to it; then the directories and, through a scanner, the files are added and sorted.
// Browsing only changes the path in _current, so the list has to be built again afterwards. Names
// to save or delete and the free space refer to _current too. The scenario record is filled by its
// own scanner at the first question about it.
std::vector<FiosItem> _fios_items;
// Newest files come first at the start.
uint8_t _savegame_sort_order = SORT_DESCENDING | SORT_BY_DATE;

namespace {

constexpr size_t TITLE_SIZE = 64; ///< bytes, with the end

/** The directory of one kind of list: where such files are, until the player goes elsewhere. */
struct ListDirectory {
	Subdirectory subdir;
	// Empty until Enter() is called for the first time.
	std::string path;

	/** Makes this the current directory. */
	void Enter();
	// Both sides come from BuildWithFullPath, so equal directories are spelt alike. Ask after
	// Enter(), which replaces an empty path.
	bool IsHome() const { return this->path == BuildWithFullPath(FioGetDirectory(this->subdir)); }
};

ListDirectory _savegames{SAVE_DIR, ""};
ListDirectory _scenarios{SCENARIO_DIR, ""};
ListDirectory _heightmaps{HEIGHTMAP_DIR, ""};
ListDirectory *_current = &_savegames;

// A directory that has vanished since the last visit leads back to the folder for new files of
// this kind.
void ListDirectory::Enter()
{
	if (!FileExists(this->path)) this->path = BuildWithFullPath(FioGetDirectory(this->subdir));
	_current = this;
}

// Names and title files can hold any bytes, so the text is validated before it is cut to size.
std::string Title(std::string_view text)
{
	std::string title = str_validate(text);
	Utf8TrimString(title, TITLE_SIZE);
	return title;
}

/** The title that a player put in a file beside another. */
std::string GetFileTitle(const std::string &file)
{
	// The title of map.png is looked for in map.png.title.
	const FileHandle title_file = FioFOpenFile(file + ".title", "r", NO_DIRECTORY);
	if (title_file == nullptr) return "";
	// The length read is passed on with the text, so no end mark is needed: at most 63 bytes are
	// taken.
	char text[TITLE_SIZE - 1];
	return Title({text, std::fread(text, 1, sizeof(text), title_file.get())});
}

struct KindOfFile {
	const char *extension;
	FiosType type;
	uint8_t modes; ///< a bit for each dialog that lists such files
};

// Modes(DIALOG_LOAD_GAME, DIALOG_LOAD_SCENARIO) is 1 << 0 | 1 << 1 = 3. The result has eight bits,
// so a mode must be below 8.
constexpr uint8_t Modes(auto... mode) { return static_cast<uint8_t>(((1 << mode) | ...)); }
constexpr uint8_t ALL_MODES = 0xFF;

// Old formats are listed only where something is loaded; the dialogs for saving show just the
// kinds with ALL_MODES.
constexpr KindOfFile SAVEGAME_KINDS[] = {
	{".sav", FIOS_TYPE_FILE, ALL_MODES},
	{".ss1", FIOS_TYPE_OLDFILE, Modes(DIALOG_LOAD_GAME, DIALOG_LOAD_SCENARIO)},
	{".sv1", FIOS_TYPE_OLDFILE, Modes(DIALOG_LOAD_GAME, DIALOG_LOAD_SCENARIO)},
	{".sv2", FIOS_TYPE_OLDFILE, Modes(DIALOG_LOAD_GAME, DIALOG_LOAD_SCENARIO)},
};
constexpr KindOfFile SCENARIO_KINDS[] = {
	{".scn", FIOS_TYPE_SCENARIO, ALL_MODES},
	{".sv0", FIOS_TYPE_OLD_SCENARIO, Modes(DIALOG_LOAD_GAME, DIALOG_LOAD_SCENARIO, DIALOG_SERVER_GAME)},
	{".ss0", FIOS_TYPE_OLD_SCENARIO, Modes(DIALOG_LOAD_GAME, DIALOG_LOAD_SCENARIO, DIALOG_SERVER_GAME)},
};
constexpr KindOfFile HEIGHTMAP_KINDS[] = {
	{".png", FIOS_TYPE_PNG, ALL_MODES},
	{".bmp", FIOS_TYPE_BMP, ALL_MODES},
};
using Kinds = std::span<const KindOfFile>;

// Both the extension and the dialog must fit: GAME.SV1 is an old file for DIALOG_LOAD_GAME, but
// FIOS_TYPE_INVALID for DIALOG_SAVE_GAME.
FiosType FindType(Kinds kinds, SaveLoadDialogMode mode, const std::string &filename)
{
	for (const KindOfFile &kind : kinds) {
		if ((kind.modes & Modes(mode)) != 0 && StrEqualsIgnoreCase(FileExtension(filename), kind.extension))
			return kind.type;
	}
	return FIOS_TYPE_INVALID;
}

/** Whether a picture in an archive is a heightmap, and not one of an add-on: told by the archive's place. */
bool LiesAmongHeightmaps(const std::string &path)
{
	for (int sp = 0; sp < NUM_SEARCHPATHS; sp++) {
		const std::string directory = FioAppendDirectory(static_cast<Searchpath>(sp), HEIGHTMAP_DIR);
		// An unused search path is empty, and what is built from it must not count as a folder.
		if (!_searchpaths[sp].empty() && path.starts_with(directory)) return true;
	}
	return false;
}

class FiosFileScanner : public FileScanner {
public:
	FiosFileScanner(SaveLoadDialogMode mode, Kinds kinds) : mode(mode), kinds(kinds) {}

	bool AddFile(const std::string &filename, size_t) override
	{
		const FiosType type = FindType(this->kinds, this->mode, filename);
		if (type == FIOS_TYPE_INVALID) return false;
		const bool is_picture = type == FIOS_TYPE_PNG || type == FIOS_TYPE_BMP;
		// A picture that isn't on the disk under its path comes from an archive, and only then
		// does its place matter.
		if (is_picture && !FileExists(filename) && !LiesAmongHeightmaps(filename)) return false;
		// A path that is offered twice during one scan is listed once.
		if (!this->seen.insert(filename).second) return false;

		// Old formats are asked for the name they hold themselves, others for the title file
		// beside them. The file name stands in when either is empty.
		const bool is_old = type == FIOS_TYPE_OLDFILE || type == FIOS_TYPE_OLD_SCENARIO;
		std::string title = is_old ? Title(GetOldSaveGameName(filename)) : GetFileTitle(filename);
		if (title.empty()) title = Title(FileNameOf(filename));

		struct stat info;
		// Files that stat() cannot reach, such as those within archives, get 0 and so count as the
		// oldest.
		const int64_t mtime = stat(filename.c_str(), &info) == 0 ? info.st_mtime : 0;
		_fios_items.push_back({type, mtime, std::move(title), filename});
		return true;
	}

private:
	SaveLoadDialogMode mode;
	Kinds kinds;
	std::set<std::string> seen;
};

void AddDirectories(const std::string &path)
{
	if (path != "/") _fios_items.push_back({FIOS_TYPE_PARENT, 0, ".. (Parent directory)", ".."});

	std::error_code error;
	for (fs::directory_iterator entry(path, error), end; !error && entry != end; entry.increment(error)) {
		// An entry that can't be examined is skipped. Its error is kept apart from that of the
		// iterator, which would end the loop.
		std::error_code unknown;
		const std::string name = entry->path().filename().string();
		if (name.starts_with('.') || !entry->is_directory(unknown)) continue;
		// The title may be shortened, but the name stays whole because FiosBrowseTo() appends it
		// to the path.
		_fios_items.push_back({FIOS_TYPE_DIR, 0, Title(name + "/ (Directory)"), name});
	}
}

void SortItems(size_t first, uint8_t order)
{
	// IsFiosItemBefore() reads the order from the global variable, so the wanted one is put there
	// while sorting and the player's choice is restored afterwards.
	const uint8_t chosen = std::exchange(_savegame_sort_order, order);
	std::stable_sort(_fios_items.begin() + static_cast<ptrdiff_t>(first), _fios_items.end(), IsFiosItemBefore);
	_savegame_sort_order = chosen;
}

/** Lists the current directory; with `everywhere`, files of that kind in all search paths and archives. */
void FiosGetFileList(SaveLoadDialogMode mode, Kinds kinds, bool everywhere)
{
	_fios_items.clear();
	if (mode != DIALOG_SERVER_GAME) AddDirectories(_current->path);
	SortItems(0, SORT_ASCENDING | SORT_BY_NAME);

	// Files are sorted from this index on, which keeps them behind the directories whatever order
	// the player chose.
	const size_t files = _fios_items.size();
	FiosFileScanner scanner(mode, kinds);
	if (everywhere) {
		// No extension is given here, as a list can have several; AddFile() picks the files.
		scanner.Scan(nullptr, _current->subdir, true, true);
	} else {
		scanner.Scan(nullptr, _current->path, false);
	}
	SortItems(files, _savegame_sort_order);
}

} // namespace

void FiosGetSavegameList(SaveLoadDialogMode mode)
{
	_savegames.Enter();
	FiosGetFileList(mode, SAVEGAME_KINDS, false);
}

void FiosGetScenarioList(SaveLoadDialogMode mode)
{
	_scenarios.Enter();
	// Once the player has gone to another directory, only that one is listed. IsHome() relies on
	// Enter() having set the path.
	FiosGetFileList(mode, SCENARIO_KINDS, mode == DIALOG_LOAD_SCENARIO && _scenarios.IsHome());
}

void FiosGetHeightmapList(SaveLoadDialogMode mode)
{
	_heightmaps.Enter();
	FiosGetFileList(mode, HEIGHTMAP_KINDS, _heightmaps.IsHome());
}

void FiosFreeSavegameList() { _fios_items = {}; }

FiosType GetSavegameType(SaveLoadDialogMode mode, const std::string &filename)
{
	return FindType(SAVEGAME_KINDS, mode, filename);
}

// Equal dates are decided by title, and descending order turns both round: with times 200 and 100
// the file of 200 comes first, and files of the same time run from Z to A. Equal items give false
// either way, as sorting requires.
bool IsFiosItemBefore(const FiosItem &a, const FiosItem &b)
{
	int order = 0;
	if ((_savegame_sort_order & SORT_BY_NAME) == 0 && a.mtime != b.mtime) {
		order = a.mtime < b.mtime ? -1 : 1;
	} else {
		order = StrCompareIgnoreCase(a.title, b.title);
	}
	return (_savegame_sort_order & SORT_DESCENDING) != 0 ? order > 0 : order < 0;
}

std::optional<std::string> FiosBrowseTo(const FiosItem &item)
{
	std::string &path = _current->path;
	switch (item.type) {
		case FIOS_TYPE_PARENT:
			// The search starts before the final '/': "/home/a/" becomes "/home/", and "/a/"
			// becomes "/". The root itself stays.
			if (path.size() > 1) path.resize(path.rfind('/', path.size() - 2) + 1);
			return std::nullopt;
		case FIOS_TYPE_DIR: path += item.name + '/'; return std::nullopt;
		case FIOS_TYPE_DIRECT: path = BuildWithFullPath(item.name); return std::nullopt;
		case FIOS_TYPE_DRIVE:
		case FIOS_TYPE_INVALID: return std::nullopt;
		default: return item.name;
	}
}

std::optional<std::string> FiosMakeSavegameName(const std::string &name)
{
	// A '/' would lead out of the directory, and a zero byte would cut the path short in system
	// calls. The length 2 is given because the literal would otherwise end at its zero.
	if (name.empty() || name.find_first_of(std::string_view("/\0", 2)) != std::string::npos) return std::nullopt;
	// A game can be saved before any list was built.
	if (_current->path.empty()) _current->Enter();
	const char *extension = _game_mode == GM_EDITOR ? ".scn" : ".sav";
	// "game" becomes "game.sav" and "game.SAV" stays, while "game.scn" becomes "game.scn.sav"
	// outside the editor.
	const bool complete = StrEqualsIgnoreCase(FileExtension(name), extension);
	return _current->path + name + (complete ? "" : extension);
}

bool FiosDelete(const std::string &name)
{
	const std::optional<std::string> path = FiosMakeSavegameName(name);
	return path.has_value() && unlink(path->c_str()) == 0;
}

// `path` is set in any case, `free_space` only when the disk could be asked.
StringID FiosGetDescText(std::string &path, uint64_t &free_space)
{
	path = _current->path;
	struct statvfs disk;
	if (statvfs(path.c_str(), &disk) != 0) return TXT_SAVELOAD_DRIVE_UNREADABLE;
	// Blocks available to ordinary users, counted in units of f_frsize: 1000 blocks of 4096 bytes
	// are 4096000. The cast comes first so that the product has 64 bits.
	free_space = static_cast<uint64_t>(disk.f_frsize) * disk.f_bavail;
	return TXT_SAVELOAD_FREE_SPACE;
}

namespace {

struct ScenarioIdentifier {
	uint32_t scenid;
	Md5Digest md5sum;

	bool operator==(const ScenarioIdentifier &) const = default;
};

/** Finds scenarios by the files that the content service puts beside them: map.scn.id holds the number of map.scn. */
class ScenarioScanner : public FileScanner {
public:
	bool AddFile(const std::string &filename, size_t) override
	{
		const FileHandle id_file = FioFOpenFile(filename, "r", DATA_DIR);
		char text[32] = {};
		if (id_file == nullptr || std::fgets(text, sizeof(text), id_file.get()) == nullptr) return false;
		char *end = nullptr;
		// Base 0 accepts decimal, hexadecimal and octal numbers: "16", "0x10" and "020" are all
		// 16. When no number was found, `end` stays at the start of the text.
		const uint32_t scenid = static_cast<uint32_t>(std::strtoll(text, &end, 0));
		if (end == text) return false;

		const std::string scenario = filename.substr(0, filename.size() - FileExtension(filename).size());
		const std::optional<Md5Digest> md5sum = CalcFileMD5(scenario, SCENARIO_DIR);
		if (!md5sum.has_value()) return false;

		const ScenarioIdentifier identifier{scenid, *md5sum};
		// Later scans add to the same list, so scenarios found before must not be entered again.
		if (std::find(this->known.begin(), this->known.end(), identifier) == this->known.end()) {
			this->known.push_back(identifier);
		}
		return true;
	}

	// ScanScenarios() fills _scanner, so this works for that object alone.
	const std::vector<ScenarioIdentifier> &Known()
	{
		if (!this->scanned) ScanScenarios();
		return this->known;
	}

	bool scanned = false;

private:
	std::vector<ScenarioIdentifier> known;
};

ScenarioScanner _scanner;

} // namespace

// Known() scans only once; scenarios that arrive later are found when this is called again.
void ScanScenarios()
{
	_scanner.Scan(".id", SCENARIO_DIR, true, true);
	_scanner.scanned = true;
}

// The number alone decides here, whatever the content of the file.
bool HasScenario(uint32_t scenario_id)
{
	const std::vector<ScenarioIdentifier> &known = _scanner.Known();
	return std::any_of(
		known.begin(), known.end(), [=](const ScenarioIdentifier &id) { return id.scenid == scenario_id; });
}

bool HasScenario(const Md5Digest &md5sum)
{
	const std::vector<ScenarioIdentifier> &known = _scanner.Known();
	return std::any_of(known.begin(), known.end(), [&](const ScenarioIdentifier &id) { return id.md5sum == md5sum; });
}
