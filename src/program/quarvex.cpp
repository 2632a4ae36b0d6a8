/**
 * The program from its start to its end: every room is opened, the video driver runs the game, every room is closed.
 *
 * Invariant: the order of opening and closing. Each step may rely on those before it, and nothing else.
 */
#include "program/quarvex.h"

#include <unistd.h>

#include <cinttypes>
#include <cstdio>
#include <cstdlib>
#include <iostream>
#include <string_view>

#include "ai/ai.h"
#include "base/log.h"
#include "base/math_func.h"
#include "base/random_func.h"
#include "command/gamelog.h"
#include "company/highscore.h"
#include "files/file_digest.h"
#include "files/fios.h"
#include "files/slots.h"
#include "gfx/base_media.h"
#include "gfx/blitter/factory.h"
#include "gfx/cursor.h"
#include "gfx/fontcache.h"
#include "gfx/gfx_func.h"
#include "gfx/palette.h"
#include "gfx/screenshot.h"
#include "gui/console/console_func.h"
#include "gui/options/language_check.h"
#include "gui/vehicle/vehicle_gui.h"
#include "music/music_driver.h"
#include "network/connection_string.h"
#include "network/network_func.h"
#include "newgrf/grf_config.h"
#include "newgrf/spritegroup.h"
#include "program/dedicated.h"
#include "program/leaving.h"
#include "program/mode_switch.h"
#include "program/options.h"
#include "saveload/saveload_func.h"
#include "saveload/state_hash.h"
#include "settings/config_file.h"
#include "settings/game_settings.h"
#include "settings/misc_settings.h"
#include "sound/sound_driver.h"
#include "station/airport.h"
#include "text/language.h"
#include "vehicle/engine.h"
#include "video/frame.h"
#include "video/video_driver.h"
#include "window/window_system.h"
#include "worldgen/initialize_game.h"
#include "worldgen/reset.h"

static void FindBaseSets()
{
	BaseGraphics::FindSets();
	BaseSounds::FindSets();
	BaseMusic::FindSets();
}

/** What the command line asks for, else what the configuration file does. */
static const std::string &Choose(const std::string &option, const std::string &configured)
{
	return option.empty() ? configured : option;
}

static void ReadConfiguration()
{
	AI::Initialize(); // the file names scripts
	LoadFromConfig();
	AI::Uninitialize(true);
	CheckConfig();
	LoadFromHighScore();
	_keeps_config = _options.save_config;
	if (!_options.save_config) _highscore_file.clear(); // new ones are forgotten
}

static void ApplyOptions()
{
	OverrideConfiguration();
	if (_options.startyear) _settings_newgame.game_creation.starting_year = *_options.startyear;
	if (_options.resolution) _cur_resolution = *_options.resolution;
	_cur_resolution.width = Clamp<uint32_t>(_cur_resolution.width, 1, UINT16_MAX);
	_cur_resolution.height = Clamp<uint32_t>(_cur_resolution.height, 1, UINT16_MAX);

	if (_options.generation_seed != GENERATE_NEW_SEED) {
		_settings_newgame.game_creation.generation_seed = _options.generation_seed;
		_interactive_random.SetSeed(_options.generation_seed); // decides when rivals begin
	}
	if (!_options.dedicated) _dedicated_forks = false;
}

template <class Media>
static void SelectBaseSet(const std::string &name, const char *kind)
{
	if (Media::SetSet(name)) return;
	if (!name.empty()) usererror("Failed to select requested %s set '%s'", kind, name.c_str());
	usererror(
		"Failed to find a %s set. Please acquire a %s set for Quarvex. See section 4.1 of readme.txt.", kind, kind);
}

static void SelectBlitter(const std::string &name)
{
	DEBUG(misc, 1, "Loading blitter...");
	if (BlitterFactoryBase::ChooseBlitter(name) != nullptr) return;
	if (!name.empty()) usererror("Failed to select requested blitter '%s'; does it exist?", name.c_str());
	usererror("Failed to autoprobe blitter");
}

static void StartDebugLog(const std::string &connection)
{
	const ConnectionString parts = ParseConnectionString(connection);
	NetworkStartDebugLog(parts.host, ReadPort(parts, NETWORK_DEFAULT_DEBUGLOG_PORT));
}

static void JoinGame()
{
	LoadIntroGame();
	RequestSwitch({});
	NetworkClientConnectGame(_options.join_host, _options.join_port, _options.join_as, _options.join_server_password,
		_options.join_company_password);
}

/** What the command line names; else what the configuration file names. */
static void SelectMediaAndDrivers()
{
	SelectBaseSet<BaseSounds>(Choose(_options.sounds_set, _ini_soundsset), "sounds");
	SelectBaseSet<BaseGraphics>(Choose(_options.graphics_set, _ini_graphicsset), "graphics");
	SelectBaseSet<BaseMusic>(Choose(_options.music_set, _ini_musicset), "music");

	GfxInitPalettes();
	SelectBlitter(Choose(_options.blitter, _ini_blitter));

	DEBUG(driver, 1, "Loading drivers...");
	DriverFactoryBase::SelectDriver(Choose(_options.sounddriver, _ini_sounddriver), Driver::DRIVER_SOUND);
	DriverFactoryBase::SelectDriver(Choose(_options.videodriver, _ini_videodriver), Driver::DRIVER_VIDEO);
	DriverFactoryBase::SelectDriver(Choose(_options.musicdriver, _ini_musicdriver), Driver::DRIVER_MUSIC);
}

static void StartUp()
{
	DeterminePaths();
	FindBaseSets();
	if (_dedicated_forks) DedicatedFork();

	ReadConfiguration();
	ApplyOptions();

	InitializeLanguagePacks();
	InitializeScreenshotFormats();
	InitializeAirports();
	InitializeDynamicVariables();
	InitFreeType();
	InitWindowSystem();

	SelectMediaAndDrivers();
	_savegame_sort_order = SORT_BY_DATE | SORT_DESCENDING;
	_screen.zoom = ZOOM_NORMAL;
	MusicDriver::Current()->SetVolume(msf.music_vol);

	NetworkStartUp();
	if (!_options.debuglog_conn.empty() && _network_available) StartDebugLog(_options.debuglog_conn);

	ScanNewGRFFiles();
	KeepDigests();
	ResetGRFConfig(false);
	MakeNewgameSettingsLive();

	IConsoleInit();
	_cursor.in_window = true;
	InitializeGUI();
	IConsoleCmdExec("exec scripts/autoexec.scr 0");

	GenerateWorld(GW_EMPTY, MIN_MAP_SIZE, MIN_MAP_SIZE, true); // the windows need a map
	CheckForMissingGlyphsInLoadedLanguagePack();

	if (!_options.join_host.empty() && _network_available) JoinGame();
}

static void SaveSettings()
{
	if (!_options.save_config) return;
	SaveToConfig();
	SaveToHighScore();
}

static void ShutDown()
{
	WaitTillSaved();
	SaveSettings();

	IConsoleFree();
	if (_network_available) NetworkShutDown();
	DriverFactoryBase::StopDrivers();

	UnInitWindowSystem();
	AI::Uninitialize(false);
	UnInitializeAirports();
	GamelogReset();

	EmptyPools();
	_engine_pool.CleanPool();
	_spritegroup_pool.CleanPool();

	FioCloseAll();
}

/**
 * Unattended runs end with a number that tells whether two of them played the same game. With `-d desync=1` they also
 * print the whole state, to see where two games differ.
 */
static void TellState()
{
	ShowInfoF("Game state: %016" PRIx64, StateHash());
	if (_debug_desync_level > 0) DumpState(std::cout);
}

static bool _is_in_main_loop;

/** Who loses the display is ended by its library, whose own farewell may wait for that display for ever. */
static void EndInMainLoop()
{
	if (!_is_in_main_loop) return;
	RescueBeforeExit();
	SaveSettings();
	std::fflush(nullptr);
	_exit(EXIT_FAILURE);
}

int kzo_main(int argc, char **argv)
{
	RequestSwitch({SWITCH_MENU});
	const std::optional<Options> options = ParseOptions(argc, argv);
	if (!options) {
		DeterminePaths();
		FindBaseSets();
		ShowHelp();
		return 0;
	}

	_options = *options;
	StartUp();
	std::atexit(EndInMainLoop); // whoever comes last is asked first
	_is_in_main_loop = true;
	VideoDriver::Current()->MainLoop();
	_is_in_main_loop = false;
	const bool serves_nobody = _network_dedicated && !_networking; // it has told why
	if (VideoDriver::Current()->GetName() == std::string_view("null")) TellState();
	ShutDown();
	return serves_nobody ? 1 : 0;
}
