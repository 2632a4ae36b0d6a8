/**
 * Saving and loading: from the game to the file, and back.
 *
 * A save is made in memory at once, packed while the game goes on, then written beside the old file. A load is unpacked
 * and its chunks are looked through before the game in memory is given up.
 */
#include "saveload/saveload_func.h"

#include <cstdio>
#include <filesystem>
#include <functional>
#include <optional>
#include <span>
#include <utility>

#include "base/date_func.h"
#include "base/log.h"
#include "base/string_func.h"
#include "catalogue/sprites.h"
#include "catalogue/texts/common.h"
#include "catalogue/texts/error.h"
#include "catalogue/texts/saveload.h"
#include "command/acting.h"
#include "command/gamelog.h"
#include "command/outside.h"
#include "company/company_base.h"
#include "company/economy.h"
#include "files/files_of_game.h"
#include "gfx/cursor.h"
#include "gfx/screenshot.h"
#include "newgrf/grf_config.h"
#include "newgrf/override.h"
#include "saveload/after_load.h"
#include "saveload/container.h"
#include "saveload/load_archive.h"
#include "saveload/old_file.h"
#include "saveload/old_game.h"
#include "saveload/old_orders.h"
#include "saveload/old_waypoints.h"
#include "saveload/save_archive.h"
#include "saveload/view.h"
#include "settings/client_settings.h"
#include "settings/game_mode.h"
#include "settings/misc_settings.h"
#include "station/station.h"
#include "text/strings_func.h"
#include "vehicle/engine.h"
#include "vehicle/vehicle.h"
#include "video/video_driver.h"
#include "window/statusbar_type.h"
#include "window/window_func.h"
#include "worldgen/initialize_game.h"

/* What went wrong. */

static bool _was_saving;
static SaveLoadError _error;
StringID _load_warning = INVALID_STRING_ID;

std::string GetSaveLoadErrorString()
{
	return GetString(
		_was_saving ? TXT_ERROR_SAVE_FAILED : TXT_ERROR_LOAD_FAILED, {_error.reason, StringParameter(_error.detail)});
}

/** Does what may fail; false remembers why it did. */
static bool Try(auto work)
{
	try {
		work();
		return true;
	} catch (SaveLoadError &error) {
		_error = std::move(error);
	} catch (const InvalidPoolIndex &error) {
		_error = {TXT_SAVELOAD_REASON_BROKEN, error.what()};
	} catch (const std::bad_alloc &) {
		_error = {TXT_SAVELOAD_REASON_INTERNAL, "out of memory"};
	}
	DEBUG(sl, 0, "%s", str_strip_colours(GetSaveLoadErrorString()).c_str());
	return false;
}

/* Saving. */

static Payload WriteWorld()
{
	Payload payload;
	SaveArchive archive(payload);
	for (const ChunkTable *table : _chunk_handlers) archive.Save(*table);
	archive.End();
	return payload;
}

/** Into the folder of its kind, or nowhere: elsewhere no list would show the file. A name may also be a path. */
static void WriteFile(const std::string &filename, Subdirectory sb, const std::string &content)
{
	std::optional<std::string> folder = "";
	if (sb != NO_DIRECTORY) {
		FioCreateDirectory(_personal_dir + _subdirs[sb]); // somebody may have removed it
		folder = FioFindFolderToWrite(sb);
	}
	if (!folder || !FioReplaceFile(*folder + filename, content)) SlError(TXT_SAVELOAD_REASON_UNWRITABLE);
	_files_of_game.insert(*folder + filename);
}

/** The pointer and the status bar tell it at once: whoever needs the file may have to wait for it. */
static void ShowSaving()
{
	if (_cursor.sprite == SPR_CURSOR_MOUSE) SetMouseCursor(SPR_CURSOR_BUSY, 0);
	InvalidateWindowData(WCL_STATUS_BAR, 0, SBI_SAVELOAD_START);
	if (VideoDriver::Current() == nullptr) return;
	DrawMouseCursor();
	VideoDriver::Current()->ShowScreen();
}

static void ShowSaved()
{
	if (_cursor.sprite == SPR_CURSOR_BUSY) SetMouseCursor(SPR_CURSOR_MOUSE, 0);
	InvalidateWindowData(WCL_STATUS_BAR, 0, SBI_SAVELOAD_FINISH);
}

std::unique_ptr<SavegamePacker> TakeGame(const std::string &name)
{
	_was_saving = true;
	DEBUG(desync, 1, "save: %08x; %02x; %s", static_cast<unsigned>(_date), _date_fract, name.c_str());
	SaveViewportBeforeSaveGame();
	std::unique_ptr<SavegamePacker> game;
	Try([&] { game = std::make_unique<SavegamePacker>(WriteWorld(), _savegame_format); });
	return game;
}

bool PackOn(SavegamePacker &game)
{
	_was_saving = true;
	return Try([&game] {
		do {
			game.PackPiece();
		} while (!game.IsPacked() && !_settings_client.gui.threaded_saves);
	});
}

namespace {

/** A game on its way into a file. */
struct Saving {
	std::unique_ptr<SavegamePacker> game;
	std::string filename;
	Subdirectory sb;
	std::function<void(bool is_saved)> tell;
};

} // namespace

static std::unique_ptr<Saving> _saving; ///< nobody's while it is worked on, so that a crash leaves it alone
static bool _is_saved;                  ///< the last one got into its file

void BeginToSave(const std::string &filename, Subdirectory sb, std::function<void(bool is_saved)> tell)
{
	WaitTillSaved();
	std::unique_ptr<SavegamePacker> game = TakeGame(filename);
	if (game == nullptr) return tell(false);
	_saving = std::make_unique<Saving>(Saving{std::move(game), filename, sb, std::move(tell)});
	ShowSaving();
}

bool ContinueSaving()
{
	if (_saving == nullptr) return true;
	std::unique_ptr<Saving> saving = std::move(_saving);
	SavegamePacker &game = *saving->game;
	const bool can_be_packed = PackOn(game);
	if (can_be_packed && !game.IsPacked()) {
		_saving = std::move(saving);
		return false;
	}
	_is_saved = can_be_packed && Try([&] { WriteFile(saving->filename, saving->sb, game.file); });
	ShowSaved();
	saving->tell(_is_saved);
	return true;
}

bool WaitTillSaved()
{
	if (_saving == nullptr) return true;
	while (!ContinueSaving()) {}
	return _is_saved;
}

void RescueSaving()
{
	const std::unique_ptr<Saving> saving = std::move(_saving);
	if (saving == nullptr) return;
	try {
		while (!saving->game->IsPacked()) saving->game->PackPiece();
		WriteFile(saving->filename, saving->sb, saving->game->file);
	} catch (...) {
		std::puts("The game that was being saved is lost.");
	}
}

bool SaveCrashedGame(const std::string &path)
{
	try {
		return FioReplaceFile(path, PackSavegame(WriteWorld(), _savegame_format));
	} catch (...) {
		return false;
	}
}

/* Loading. */

namespace {

/** A file that was found good. */
struct OpenedSavegame {
	std::string filename;
	Savegame game;
};

} // namespace

static std::unique_ptr<OpenedSavegame> _opened;

static bool IsPredecessors(const Savegame &game) { return game.version.type != SGT_QVXD; }

static void OpenSavegame(const std::string &filename, SaveOrLoadMode mode, Subdirectory sb)
{
	size_t size = 0;
	FileHandle file;
	for (const Subdirectory folder : {sb, SAVE_DIR, BASE_DIR}) {
		file = FioFOpenFile(filename, "rb", folder, &size);
		if (file != nullptr) break;
	}
	if (file == nullptr) SlError(TXT_SAVELOAD_REASON_UNREADABLE);

	const auto unpack = mode == SL_OLD_LOAD ? UnpackOldSavegame : UnpackSavegame;
	Savegame game = unpack(file.get(), size);
	if (!IsPredecessors(game)) LoadArchive(game.payload, game.version).FindChunks();
	_opened = std::make_unique<OpenedSavegame>(OpenedSavegame{filename, std::move(game)});
}

bool CheckSavegame(const std::string &filename, SaveOrLoadMode mode, Subdirectory sb)
{
	WaitTillSaved(); // it may be this file
	_was_saving = false;
	_opened.reset();
	if (mode == SL_INVALID) DEBUG(sl, 0, "Savegame is obsolete or invalid format: '%s'", filename.c_str());
	return Try([&] {
		if (mode != SL_LOAD && mode != SL_OLD_LOAD) SlError(TXT_SAVELOAD_REASON_OLD_GAME, "unknown kind of file");
		OpenSavegame(filename, mode, sb);
	});
}

/** Empties the table for the loaded game, whose map may have any size. */
static void GiveUpGame()
{
	constexpr unsigned OLDEST_MAP_SIZE = 256; // of files that tell none
	_engine_mngr.ResetToDefaultMapping();
	ResetOverrideMappings();
	InitializeGame(OLDEST_MAP_SIZE, OLDEST_MAP_SIZE, true, true);
	GamelogReset();
	_old_waypoints.clear();
	_grfconfig.clear(); // the first versions had no add-ons
	AppendStaticGRFConfigs(_grfconfig);
	ForgetTempDataEngines();
	ForgetOldFirstOrders();
	/* What only old files tell, and not all of them. */
	_economy.old_max_loan_fraction = 0;
	_old_vds = {};
	_settings_client.gui.sg_full_load_any = true;
	_settings_client.gui.sg_new_nonstop = false;
}

/** Whoever holds a packet of cargo destroys it, and in a game that can't be played two may hold the same one. */
static void UnlinkCargo()
{
	DEBUG(sl, 1, "Nulling pointers");
	for (Vehicle *v : Vehicle::Iterate()) v->cargo.SavedPackets().clear();
	for (Station *st : Station::Iterate()) {
		for (GoodsEntry &goods : st->goods) goods.cargo.SavedPackets().clear();
	}
	DEBUG(sl, 1, "All pointers nulled");
}

static void LoadChunks(const Savegame &game)
{
	if (IsPredecessors(game)) return LoadOldGame(game);
	const bool is_servers = FollowsServer(); // whoever looked at the file may have left one since
	LoadArchive archive(game.payload, game.version, is_servers);
	archive.FindChunks();
	archive.LoadChunks();
}

/** Makes the running game of a file that was found good; false when it can't be played, and no game is left. */
static bool Play(const OpenedSavegame &opened)
{
	DEBUG(desync, 1, "load: %s", opened.filename.c_str());
	GiveUpGame();
	const bool can_run = Try([&] {
		LoadChunks(opened.game);
		GamelogStartAction(GLAT_LOAD);
		AfterLoadGame(opened.game.version);
	});
	GamelogStopAction();
	if (can_run) {
		/* On the command line its name may be short. */
		const std::string &name = opened.filename;
		_files_of_game.insert(FioFindFullPath(SAVE_DIR, name).value_or(std::filesystem::absolute(name).string()));
	} else {
		UnlinkCargo();
	}
	return can_run;
}

static SaveOrLoadResult LoadGame(const std::string &filename, SaveOrLoadMode mode, Subdirectory sb)
{
	const bool is_checked = _opened != nullptr && _opened->filename == filename;
	if (!is_checked && !CheckSavegame(filename, mode, sb)) return SL_ERROR;
	_was_saving = false;
	const std::unique_ptr<OpenedSavegame> opened = std::move(_opened);
	return Play(*opened) ? SL_OK : SL_REINIT;
}

SaveOrLoadResult SaveOrLoad(const std::string &filename, SaveOrLoadMode mode, Subdirectory sb)
{
	if (mode != SL_SAVE) return LoadGame(filename, mode, sb);
	SaveOrLoadResult result = SL_ERROR;
	BeginToSave(filename, sb, [&result](bool is_saved) { result = is_saved ? SL_OK : SL_ERROR; });
	WaitTillSaved();
	return result;
}

/* A game that a file may not be worth. */

Payload KeepGame()
{
	Payload kept;
	_was_saving = true;
	SaveViewportBeforeSaveGame();
	Try([&] { kept = WriteWorld(); });
	return kept;
}

bool BringBackGame(Payload &kept)
{
	_was_saving = false;
	OpenedSavegame before = {"the game before", Savegame{.payload = std::exchange(kept, {})}};
	if (Play(before)) return true;
	kept = std::move(before.game.payload);
	return false;
}

bool SaveKeptGame(Payload kept, const std::string &filename, Subdirectory sb)
{
	_was_saving = true;
	return Try([&] { WriteFile(filename, sb, PackSavegame(std::move(kept), _savegame_format)); });
}

/* The end of the program. */

/** A scenario takes the place of no game, nor of one that the player has saved, and lies where the editor finds it. */
static std::pair<std::string, Subdirectory> GetExitFile()
{
	if (_game_mode != GM_EDITOR) return {"exit.sav", AUTOSAVE_DIR};
	const std::string folder = FioGetDirectory(SCENARIO_DIR) + "autosave/";
	FioCreateDirectory(folder);
	return {folder + "exit.scn", NO_DIRECTORY};
}

bool DoExitSave()
{
	const auto [name, folder] = GetExitFile();
	return SaveOrLoad(name, SL_SAVE, folder) == SL_OK;
}

void RescueGame()
{
	const auto [name, folder] = GetExitFile();
	Payload game = KeepGame();
	if (game.Size() != 0) SaveKeptGame(std::move(game), name, folder);
}

/* Names. */

std::string GenerateDefaultSaveName()
{
	constexpr StringID DATES[] = {TXT_COMMON_DATE_LONG, TXT_COMMON_DATE_TINY, TXT_COMMON_DATE_ISO};
	CompanyID company = _local_company;
	if (!Company::IsValidID(company)) {
		for (const Company *c : Company::Iterate()) {
			company = c->index;
			break;
		}
	}
	const bool is_player = Company::IsValidID(company);
	std::string name = GetString(is_player ? TXT_SAVELOAD_DEFAULT_NAME : TXT_SAVELOAD_DEFAULT_NAME_SPECTATOR,
		{company, DATES[_settings_client.gui.date_format_in_default_names], static_cast<uint64_t>(_date)});
	SanitizeFilename(name);
	return name;
}

std::string GetGameNameForScreenshot()
{
	return _game_mode == GM_NORMAL && _local_company != COMPANY_SPECTATOR ? GenerateDefaultSaveName() : "";
}
