/**
 * Making worlds, step by step.
 *
 * Invariant: from the seed on, every random choice comes from the game's own generator, so that the same seed makes the
 * same world. What draws from the interface's generator is seeded from the same seed meanwhile.
 */
#include "worldgen/genworld.h"

#include "base/date_func.h"
#include "base/log.h"
#include "base/random_func.h"
#include "base/string_func.h"
#include "catalogue/sprites.h"
#include "catalogue/texts/error.h"
#include "command/acting.h"
#include "command/outside.h"
#include "company/company_func.h"
#include "company/economy.h"
#include "gfx/base_media.h"
#include "gfx/cursor.h"
#include "gfx/gfx_func.h"
#include "grid/map.h"
#include "grid/tile_map.h"
#include "industry/industry_func.h"
#include "map/land.h"
#include "map/tree.h"
#include "map/unmovable.h"
#include "map/water.h"
#include "map/worldgen_progress.h"
#include "newgrf/storage.h"
#include "saveload/saveload_func.h"
#include "settings/game_mode.h"
#include "settings/game_rules.h"
#include "settings/game_settings.h"
#include "settings/switch_mode.h"
#include "town/town_func.h"
#include "vehicle/disaster/disaster.h"
#include "vehicle/engine.h"
#include "video/frame.h"
#include "video/video_driver.h"
#include "viewport/tilehighlight.h"
#include "window/window_func.h"
#include "window/window_system.h"
#include "worldgen/initialize_game.h"
#include "worldgen/reset.h"
#include "worldgen/terrain.h"

namespace {

/** Leaves everything that was at work on a world that is given up. */
struct GenerationGivenUp {};

/** The world that is being made. */
struct GenWorldState {
	bool active = false;
	bool abort_requested = false;
	GenWorldMode mode = GW_NEWGAME;
	FileToLoad heightmap;
	Owner saved_local_company = COMPANY_SPECTATOR;
	GWDoneProc *done_callback = nullptr;
	GWAbortProc *abort_callback = nullptr;
};
GenWorldState _gw;

/** Every tile gets its turn five times before play begins. */
constexpr unsigned WARM_UP_TILE_LOOPS = 5 * 256;

void SetWaitCursor() { SetObjectToPlace(SPR_CURSOR_BUSY, 0, HLS_NONE, WCL_MAIN_WINDOW, 0); }

/** Nothing else is drawn for a while: the player sees that something goes on. */
void ShowWaitCursor()
{
	SetWaitCursor();
	if (_game_mode == GM_MENU || VideoDriver::Current() == nullptr) return;
	DrawMouseCursor();
	VideoDriver::Current()->ShowScreen();
}

/** Lets names and faces, which draw from the interface's generator, follow from the world's seed. */
class SeededInterface {
public:
	explicit SeededInterface(uint32_t seed) : before(_interactive_random) { _interactive_random.SetSeed(seed); }
	~SeededInterface() { _interactive_random = this->before; }
	SeededInterface(const SeededInterface &) = delete;
	SeededInterface &operator=(const SeededInterface &) = delete;

private:
	Randomizer before;
};

uint32_t ChooseSeed()
{
	uint32_t &seed = _settings_game.game_creation.generation_seed;
	if (seed == GENERATE_NEW_SEED) seed = _settings_newgame.game_creation.generation_seed = InteractiveRandom();
	return seed;
}

/** With land up to the edges, the map has its border on all sides. */
void MakeFirstColumnAndRowVoid()
{
	if (!HasFreeformEdges()) return;
	for (unsigned y = 0; y < MapSizeY(); y++) MakeVoid(TileXY(0, y));
	for (unsigned x = 0; x < MapSizeX(); x++) MakeVoid(TileXY(x, 0));
}

void MakeEmptyWorld()
{
	SetGeneratingWorldProgress(GEN_OBJECTS, 1);
	if (_game_mode != GM_MENU) FlatEmptyWorld(_settings_game.game_creation.se_flat_world_height);

	ConvertGroundTilesIntoWaterTiles();
	IncreaseGeneratingWorldProgress(GEN_OBJECTS);
}

/** Land, and outside the editor all that stands on it. */
void MakeLivingWorld()
{
	GenerateLandscape(_gw.mode, _gw.heightmap);
	GenerateClearTile();
	if (_game_mode == GM_EDITOR) return;

	const auto layout = static_cast<TownLayout>(_settings_game.economy.town_layout);
	if (!GenerateTowns(layout)) HandleGeneratingWorldAbortion(TXT_ERROR_NO_TOWN_GENERATED);
	GenerateIndustries();
	GenerateUnmovables();
	GenerateTrees();
}

void CleanupGeneration()
{
	_generating_world = false;
	if (_cursor.sprite == SPR_CURSOR_BUSY) SetMouseCursor(SPR_CURSOR_MOUSE, 0);

	_gw.active = false;
	_gw.done_callback = nullptr;
	_gw.abort_callback = nullptr;
	DeleteWindowById(WCL_GENERATE_PROGRESS, 0);
	MarkWholeScreenDirty();
}

/** The world stays as it is, unfinished. */
void GiveUpGeneration()
{
	if (_gw.abort_callback != nullptr) _gw.abort_callback();
	CleanupGeneration();
}

/** Keeps the world as it began, for whoever repeats the game from its log. */
void SaveNewWorld(uint32_t seed)
{
	DEBUG(desync, 1, "new_map: %08x", seed);
	if (_debug_desync_level < 1) return;
	SaveOrLoad(str_fmt("dmp_cmds_%08x_%08x.sav", seed, static_cast<unsigned>(_date)), SL_SAVE, AUTOSAVE_DIR);
}

/** Clears the table for a world of this size. */
void BeginWorld(unsigned size_x, unsigned size_y, bool reset_settings)
{
	SetLocalCompany(COMPANY_SPECTATOR);
	_current_company = OWNER_NONE;

	SetDate(ConvertYMDToDate(_settings_game.game_creation.starting_year, 0, 1));
	InitializeGame(size_x, size_y, false, reset_settings);

	PrepareGenerateWorldProgress();
	GfxLoadSprites();
	LoadStringWidthTable();
	ResetWindowSystem();
	SetupColoursAndInitialWindow();
	ShowWaitCursor();
}

void StartupGame()
{
	SetGeneratingWorldProgress(GEN_GAME, 3);
	StartupCompanies();
	IncreaseGeneratingWorldProgress(GEN_GAME);
	StartupEngines();
	IncreaseGeneratingWorldProgress(GEN_GAME);
	StartupDisasters();
}

/** Time passes on the tiles, so that fields, trees and houses have an age. */
void LetLandGrow()
{
	SetGeneratingWorldProgress(GEN_TILE_LOOP, WARM_UP_TILE_LOOPS);
	for (unsigned i = 0; i < WARM_UP_TILE_LOOPS; i++) {
		{
			const StoringTick tick;
			RunTileLoop();
		}
		IncreaseGeneratingWorldProgress(GEN_TILE_LOOP);
	}
}

void MakeWorld()
{
	_generating_world = true;
	if (_network_dedicated) DEBUG(net, 0, "Generating map, please wait...");
	const uint32_t seed = ChooseSeed();
	_random.SetSeed(seed);
	{
		const SeededInterface seeded(seed);

		SetGeneratingWorldProgress(GEN_MAP, 2);
		SetWaitCursor();
		IncreaseGeneratingWorldProgress(GEN_MAP);

		StartupEconomy();

		MakeFirstColumnAndRowVoid();
		if (_gw.mode == GW_EMPTY) {
			MakeEmptyWorld();
		} else {
			MakeLivingWorld();
		}
		ClearStorageChanges(true);

		StartupGame();
		_generating_world = false;

		if (_gw.mode != GW_EMPTY) LetLandGrow();

		ResetObjectToPlace();
		_local_company = _gw.saved_local_company;

		SetGeneratingWorldProgress(GEN_START, 1);
		if (_gw.done_callback != nullptr) _gw.done_callback();
		IncreaseGeneratingWorldProgress(GEN_START);
	}

	CleanupGeneration();
	ShowNewGRFError();
	if (_network_dedicated) DEBUG(net, 0, "Map generated, starting game");
	SaveNewWorld(seed);
}

} // namespace

bool IsGeneratingWorld() { return _gw.active; }

void GenerateWorldSetCallback(GWDoneProc *proc) { _gw.done_callback = proc; }
void GenerateWorldSetAbortCallback(GWAbortProc *proc) { _gw.abort_callback = proc; }

void AbortGeneratingWorld() { _gw.abort_requested = true; }
bool IsGeneratingWorldAborted() { return _gw.active && _gw.abort_requested; }

void HandleGeneratingWorldAbortion(StringID reason)
{
	RequestSwitch({.mode = _game_mode == GM_EDITOR ? SWITCH_EDITOR : SWITCH_MENU, .message = reason});
	throw GenerationGivenUp();
}

void GenerateWorld(
	GenWorldMode mode, unsigned size_x, unsigned size_y, bool reset_settings, const FileToLoad &heightmap)
{
	if (_gw.active) return;
	_gw.active = true;
	_gw.abort_requested = false;
	_gw.abort_callback = nullptr;
	_gw.mode = mode;
	_gw.heightmap = heightmap;
	_gw.saved_local_company = _local_company;

	try {
		BeginWorld(size_x, size_y, reset_settings);
		MakeWorld();
		return;
	} catch (const GenerationGivenUp &) {
		GiveUpGeneration();
	} catch (...) {
		GiveUpGeneration();
		throw;
	}
	CarryOutSwitch();
}
