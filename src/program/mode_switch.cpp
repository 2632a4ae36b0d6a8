/**
 * Changes of the whole game.
 *
 * A request waits until a frame begins. Worlds are made to their end inside the change; what turns a finished world
 * into a game follows as its callback.
 */
#include "program/mode_switch.h"

#include <filesystem>
#include <memory>
#include <utility>

#include "ai/ai.h"
#include "ai/ai_config.h"
#include "base/date_func.h"
#include "base/log.h"
#include "base/string_func.h"
#include "catalogue/texts/common.h"
#include "catalogue/texts/error.h"
#include "catalogue/texts/network.h"
#include "catalogue/texts/saveload.h"
#include "command/acting.h"
#include "command/command_func.h"
#include "command/pause.h"
#include "company/company_base.h"
#include "company/company_func.h"
#include "company/economy.h"
#include "gfx/base_media.h"
#include "gfx/blitter/factory.h"
#include "gfx/cursor.h"
#include "gfx/gfx_func.h"
#include "grid/map.h"
#include "gui/console/console_func.h"
#include "gui/main/saveload_gui.h"
#include "gui/network/network_gui.h"
#include "gui/options/language_check.h"
#include "gui/worldgen/replace_scenario.h"
#include "music/music_driver.h"
#include "music/playlist.h"
#include "network/network_func.h"
#include "network/tick.h"
#include "newgrf/grf_config.h"
#include "newgrf/grf_file.h"
#include "newgrf/override.h"
#include "program/options.h"
#include "saveload/payload.h"
#include "saveload/saveload_func.h"
#include "settings/changed.h"
#include "settings/client_settings.h"
#include "settings/config_file.h"
#include "settings/game_settings.h"
#include "settings/misc_settings.h"
#include "station/station_func.h"
#include "text/strings_func.h"
#include "vehicle/disaster/disaster.h"
#include "vehicle/engine.h"
#include "video/frame.h"
#include "viewport/viewport_func.h"
#include "window/error.h"
#include "window/window.h"
#include "window/window_func.h"
#include "window/window_system.h"
#include "worldgen/genworld.h"
#include "worldgen/reset.h"

static constexpr char TITLE_GAME[] = "qrntitle.dat";

/** The map behind the title screen when its game is missing. */
static constexpr unsigned EMPTY_TITLE_MAP_SIZE = MIN_MAP_SIZE;

static constexpr char GAME_START_SCRIPT[] = "exec scripts/game_start.scr 0";

void InitializeDynamicVariables()
{
	_engine_mngr.ResetToDefaultMapping();
	ResetOverrideMappings();
}

void MakeNewgameSettingsLive()
{
	_settings_game = _settings_newgame;
	for (CompanyID company = COMPANY_FIRST; company < MAX_COMPANIES; ++company) {
		const AIConfig &chosen = AIConfig::GetConfig(company, SETTING_SOURCE_NEWGAME);
		_settings_game.ai_config[company] = std::make_shared<AIConfig>(chosen);
	}
}

/* New worlds. */

static void GenerateWorldOfChosenSize(GenWorldMode mode, bool reset_settings, const FileToLoad &heightmap = {})
{
	const GameCreationSettings &creation = _settings_game.game_creation;
	InitializeDynamicVariables();
	GenerateWorld(mode, 1u << creation.map_x, 1u << creation.map_y, reset_settings, heightmap);
}

/** The company that this player begins with, as the player has set companies up. */
static void FoundLocalCompany()
{
	Company *company = DoStartupNewCompany(false);
	if (company != nullptr) company->settings = _settings_client.company;
}

static void MakeNewGameDone()
{
	SettingsDisableElrail(_settings_game.vehicle.disable_elrails);

	const bool nobody_watches = BlitterFactoryBase::CurrentBlitter()->GetScreenDepth() == 0;
	if (_network_dedicated || nobody_watches) {
		SetLocalCompany(COMPANY_SPECTATOR);
		IConsoleCmdExec(GAME_START_SCRIPT);
		return;
	}

	FoundLocalCompany();
	SetLocalCompany(COMPANY_FIRST);
	IConsoleCmdExec(GAME_START_SCRIPT); // it may set up the company, too
	_current_company = _local_company;
	ChooseDefaultRailType();

	if (_network_server && !_settings_client.network.default_company_pass.empty()) {
		NetworkChangeCompanyPassword(_settings_client.network.default_company_pass);
	}
	if (_settings_client.gui.pause_on_newgame) DoCommandP(0, PauseChange{PM_PAUSED_NORMAL, true}, CMD_PAUSE);

	MarkWholeScreenDirty();
}

static void MakeNewGame(GenWorldMode mode, bool reset_settings, const FileToLoad &heightmap = {})
{
	_game_mode = GM_NORMAL;
	ResetGRFConfig(true);
	GenerateWorldSetCallback(&MakeNewGameDone);
	GenerateWorldOfChosenSize(mode, reset_settings, heightmap);
}

static void MakeNewEditorWorld()
{
	_game_mode = GM_EDITOR;
	ResetGRFConfig(true);
	GenerateWorldSetCallback([] { SetLocalCompany(OWNER_NONE); });
	GenerateWorldOfChosenSize(GW_EMPTY, true);
	MarkScenarioKept();
}

static void MakeEditorLand(GenWorldMode mode, const FileToLoad &heightmap = {})
{
	SetLocalCompany(OWNER_NONE);
	GenerateWorldOfChosenSize(mode, true, heightmap);
	MarkScenarioKept();
	MarkWholeScreenDirty();
}

/** Its view was chosen for the smallest screen; larger ones show more on all sides. */
static void CentreTitleGame()
{
	constexpr Point SMALLEST_SCREEN = {640, 480};
	Window *w = FindWindowById(WCL_MAIN_WINDOW, 0);
	if (w == nullptr) return; // a server has no screen
	WindowViewPort &vp = *w->viewport;
	ScrollView(vp, {(SMALLEST_SCREEN.x - vp.width) / 2, (SMALLEST_SCREEN.y - vp.height) / 2});
	UpdateViewportPosition(w); // else the first frame would be drawn where the view was before
}

void LoadIntroGame()
{
	_game_mode = GM_MENU;
	ResetGRFConfig(false);
	ResetWindowSystem();
	SetupColoursAndInitialWindow();

	if (SaveOrLoad(TITLE_GAME, SL_LOAD, DATA_DIR) == SL_OK) {
		CentreTitleGame();
		SetLocalCompany(COMPANY_FIRST);
	} else {
		GenerateWorld(GW_EMPTY, EMPTY_TITLE_MAP_SIZE, EMPTY_TITLE_MAP_SIZE, true);
		SetLocalCompany(COMPANY_SPECTATOR);
	}

	_pause_mode = PM_UNPAUSED;
	_cursor.pinned = false;

	CheckForMissingSprites();
	CheckForMissingGlyphsInLoadedLanguagePack();

	if (MusicDriver::Current()->IsSongPlaying()) ResetMusic();
}

/* Files. */

/** Who wants no messages hears of this, too: else nothing would follow his choice of a file. */
static void ShowSaveLoadError(const std::string &error = GetSaveLoadErrorString(), bool stay = false)
{
	SetDParamComposed(0, error);
	const bool comes_alone = _settings_client.gui.errmsg_duration == 0;
	ShowErrorMessage(TXT_COMMON_RAW_TEXT, INVALID_STRING_ID, 0, 0, stay || comes_alone);
}

/** The window that chose the file has paused the game. */
static void EndPauseOfSaveloadWindow() { DoCommandP(0, PauseChange{PM_PAUSED_SAVELOAD, false}, CMD_PAUSE); }

/** The game that a file is about to replace, with its scripts, and whose it is. */
static Payload _replaced_game;
static CompanyID _replaced_company;

/** Automatic saves take turns, so that the last ones stay. */
static std::string NumberAutosave()
{
	static int _autosave_ctr = 0;
	const std::string name = str_fmt("autosave%d.sav", _autosave_ctr);
	if (++_autosave_ctr >= _settings_client.gui.max_num_autosaves) _autosave_ctr = 0;
	return name;
}

/** What was loaded can't be played: the game before goes on; false when it can't, either. */
static bool GoOnWithReplacedGame()
{
	if (_replaced_game.Size() == 0 || !BringBackGame(_replaced_game)) return false;
	_realtime_tick = MILLISECONDS_PER_FRAME; // unlike a loaded game, it has been played
	SetLocalCompany(_replaced_company);
	EndPauseOfSaveloadWindow();
	return true;
}

/** Returns where the player finds the game before, for the end of his message. */
static std::string KeepReplacedGame()
{
	if (_replaced_game.Size() == 0) return "";
	const std::string name = NumberAutosave(); // not by its company and date, which are gone
	if (!SaveKeptGame(std::exchange(_replaced_game, {}), name, AUTOSAVE_DIR)) return "";
	return '\n' + GetString(TXT_SAVELOAD_GAME_BEFORE, {StringParameter(name)});
}

/** No game is left. */
static void BeginAnotherGame()
{
	if (_network_dedicated) {
		DEBUG(net, 0, "Loading game failed, so a new (random) game will be started!");
		MakeNewGame(GW_NEWGAME, true);
		return;
	}
	if (_network_server) NetworkDisconnect();
	if (_game_mode == GM_EDITOR) {
		MakeNewEditorWorld();
	} else {
		LoadIntroGame();
	}
}

bool SafeSaveOrLoad(const std::string &filename, SaveOrLoadMode mode, GameMode newgm, Subdirectory subdir)
{
	const GameMode old_mode = _game_mode;
	_game_mode = newgm;
	const SaveOrLoadResult result = SaveOrLoad(filename, mode, subdir);
	if (result == SL_OK) return true;

	std::string error = GetSaveLoadErrorString(); // the title game is loaded, too
	_game_mode = old_mode;
	if (result == SL_REINIT && !GoOnWithReplacedGame()) {
		error += KeepReplacedGame();
		BeginAnotherGame();
	}
	_load_warning = INVALID_STRING_ID; // it would take the error's place
	ShowSaveLoadError(error);
	return false;
}

bool LoadGameOfServer(const std::string &path) { return SafeSaveOrLoad(path, SL_LOAD, GM_NORMAL, NO_DIRECTORY); }

/** What players read about a server's game. */
static void SetServerMapName(const std::string &name)
{
	if (_network_server) _network_game_info.map_name = name;
}

/** The companies of a scenario begin on the day when it is played. */
static bool LoadFile(const FileToLoad &file, GameMode mode, Subdirectory folder = NO_DIRECTORY)
{
	if (!SafeSaveOrLoad(file.name, file.mode, mode, folder)) return false;
	if (!file.is_scenario) return true;
	for (Company *c : Company::Iterate()) {
		if (c->founding_year != 0) c->founding_year = _cur_year;
	}
	return true;
}

static void LoadGame(const FileToLoad &file)
{
	ResetGRFConfig(true);
	ResetWindowSystem();
	if (!LoadFile(file, GM_NORMAL)) return;

	if (file.is_scenario) StartupEngines();
	SetLocalCompany(_network_dedicated ? COMPANY_SPECTATOR : COMPANY_FIRST);
	IConsoleCmdExec(GAME_START_SCRIPT);
	EndPauseOfSaveloadWindow();
	SetServerMapName(file.title + " (Loaded game)");
}

/** When that fails, the window in which the player has named the file opens again. */
static void SaveGame(const std::string &path)
{
	MarkScenarioKept();
	DeleteWindowById(WCL_SAVELOAD, 0);
	DeleteWindowById(WCL_ERRMSG, 0); // it may tell that the last attempt has failed
	BeginToSave(path, NO_DIRECTORY, [path](bool is_saved) {
		if (is_saved) return;
		MarkScenarioChanged();
		ShowSaveLoadDialog(_game_mode == GM_EDITOR ? DIALOG_SAVE_SCENARIO : DIALOG_SAVE_GAME,
			std::filesystem::path(path).stem().string());
		ShowSaveLoadError(GetSaveLoadErrorString(), true); // his next command would close it
	});

	KeepConfig(); // he may now switch the handheld off, and never leave the program
}

static void EditScenario(const FileToLoad &file)
{
	if (!LoadFile(file, GM_EDITOR)) return;
	SetLocalCompany(OWNER_NONE);
	_settings_game.game_creation.starting_year = _cur_year; // games know only when they began, or not even that
	_settings_newgame.game_creation.starting_year = _cur_year;
	MarkScenarioKept();
	EndPauseOfSaveloadWindow();
}

static void PlayScenario(const FileToLoad &file)
{
	SetServerMapName(file.title + " (Loaded scenario)");
	_game_mode = GM_NORMAL;
	ResetWindowSystem();
	SetupColoursAndInitialWindow();
	ResetGRFConfig(true);
	if (!LoadFile(file, GM_NORMAL, SCENARIO_DIR)) return;

	const uint8_t level = std::exchange(_settings_game.difficulty, _settings_newgame.difficulty).diff_level;
	RecordSettingChange("difficulty.diff_level", level, _settings_game.difficulty.diff_level);
	UpdateAirportsNoise(); // other councils hear it in another way
	StartupEconomy();
	StartupCompanies();
	StartupEngines();
	StartupDisasters();

	SetLocalCompany(COMPANY_FIRST);
	_current_company = _local_company;
	Company *company = Company::GetIfValid(COMPANY_FIRST); // a server without a player may have none
	if (company != nullptr) company->settings = _settings_client.company;
	MarkWholeScreenDirty();
}

void DoAutosave()
{
	const std::string name =
		_settings_client.gui.keep_all_autosave ? GenerateDefaultSaveName() + ".sav" : NumberAutosave();
	DEBUG(sl, 2, "Autosaving to '%s'", name.c_str());
	BeginToSave(name, AUTOSAVE_DIR, [](bool is_saved) {
		if (!is_saved) ShowAutosaveError();
	});
}

void ShowAutosaveError()
{
	SetDParamComposed(0, GetSaveLoadErrorString());
	ShowErrorMessage(TXT_ERROR_AUTOSAVE_FAILED, TXT_COMMON_RAW_TEXT, 0, 0, true);
}

/* The title screen. */

/** Plays with the emergency sounds: says so once, and takes them as chosen from then on. */
static void WarnOfMissingSounds()
{
	const SoundsSet *set = BaseSounds::GetUsedSet();
	if (!_ini_soundsset.empty() || set == nullptr || !set->fallback) return;
	ShowErrorMessage(TXT_ERROR_NO_SOUND_SET, INVALID_STRING_ID, 0, 0, true);
	_ini_soundsset = set->name;
}

/** A server's owner can change the file between two games. It doesn't know which world comes next. */
static void ReloadConfiguration(SwitchMode new_mode)
{
	const uint32_t seed = _settings_newgame.game_creation.generation_seed;
	ReloadConfig();
	OverrideConfiguration();
	_settings_newgame.game_creation.generation_seed = seed;
	if (new_mode != SWITCH_RESTART_GAME) MakeNewgameSettingsLive();
	ResetGRFConfig(false);
}

/** Leaves the game that runs, and serves the next one if it shall be; false when nobody could join that. */
static bool LeaveNetworkGame(SwitchMode new_mode)
{
	if (new_mode == SWITCH_MENU) {
		_is_network_server = false;
	} else if (_network_dedicated) {
		_is_network_server = true; // again, after the last game was left
	}
	/* Add-ons may have changed, which takes time. Those who follow would come in vain meanwhile. */
	if (_is_network_server && _settings_client.network.reload_cfg) ReloadConfiguration(new_mode);

	const bool clients_follow =
		new_mode == SWITCH_NEW_GAME || new_mode == SWITCH_RESTART_GAME || new_mode == SWITCH_LOAD_GAME;
	if (_network_server && clients_follow) {
		NetworkReboot();
	} else {
		NetworkDisconnect(); // also from a server that hasn't answered yet
	}
	if (!_is_network_server) return true;
	_is_network_server = NetworkServerStart();
	return _is_network_server;
}

static bool LoadsFile(SwitchMode new_mode)
{
	return new_mode == SWITCH_LOAD_GAME || new_mode == SWITCH_EDIT_SCENARIO || new_mode == SWITCH_PLAY_SCENARIO;
}

/** Whether the file for a change is there and good: for a bad one nothing that runs may end. */
static bool IsFileGood(const GameSwitch &change)
{
	const Subdirectory folder = change.mode == SWITCH_PLAY_SCENARIO ? SCENARIO_DIR : NO_DIRECTORY;
	return !LoadsFile(change.mode) || CheckSavegame(change.file.name, change.file.mode, folder);
}

/** Nothing is when the program was started with a file: there is only the map that windows need. */
static bool IsAnythingShown() { return _game_mode != GM_MENU || _local_company != COMPANY_SPECTATOR; }

static void ChangeGame(GameSwitch change)
{
	WaitTillSaved(); // while the saved game is still the running one
	if (!IsFileGood(change)) {
		const std::string error = GetSaveLoadErrorString();
		if (!IsAnythingShown()) LoadIntroGame();
		ShowSaveLoadError(error);
		return;
	}
	if (LoadsFile(change.mode) && _game_mode != GM_MENU) {
		_replaced_game = KeepGame();
		_replaced_company = _local_company;
	}
	if (change.mode != SWITCH_SAVE_GAME) {
		if (!LeaveNetworkGame(change.mode)) change = {.mode = SWITCH_MENU, .message = TXT_NETWORK_ERROR_SERVER_START};
		AI::KillAll();
	}

	switch (change.mode) {
		case SWITCH_NONE: break;

		case SWITCH_NEW_GAME:
		case SWITCH_RESTART_GAME:
			SetServerMapName("Random Map");
			MakeNewGame(GW_NEWGAME, change.mode == SWITCH_NEW_GAME);
			break;

		case SWITCH_PLAY_HEIGHTMAP:
			SetServerMapName(change.file.title + " (Heightmap)");
			MakeNewGame(GW_HEIGHTMAP, true, change.file);
			break;

		case SWITCH_MENU:
			LoadIntroGame();
			WarnOfMissingSounds();
			break;

		case SWITCH_EDITOR: MakeNewEditorWorld(); break;
		case SWITCH_RANDOM_LAND: MakeEditorLand(GW_RANDOM); break;
		case SWITCH_EDIT_HEIGHTMAP: MakeEditorLand(GW_HEIGHTMAP, change.file); break;
		case SWITCH_LOAD_GAME: LoadGame(change.file); break;
		case SWITCH_SAVE_GAME: SaveGame(change.file.name); break;
		case SWITCH_EDIT_SCENARIO: EditScenario(change.file); break;
		case SWITCH_PLAY_SCENARIO: PlayScenario(change.file); break;
		default: NOT_REACHED();
	}

	_replaced_game = {};
	if (_network_server) NetworkCheckAddOns();
	if (change.shows_servers) ShowNetworkGameWindow();
	const StringID warning = std::exchange(_load_warning, INVALID_STRING_ID);
	const StringID message = warning != INVALID_STRING_ID ? warning : change.message;
	if (message != INVALID_STRING_ID) ShowErrorMessage(message, INVALID_STRING_ID, 0, 0, true);
}

void CarryOutSwitch()
{
	ChangeGame(RequestedSwitch());
	RequestSwitch({});
}
