/**
 * A clean start.
 *
 * Invariant: what is reset later may rely on what was reset before; the order belongs to the game's rules, since some
 * of these steps draw random numbers.
 */
#include "worldgen/initialize_game.h"

#include "base/date_func.h"
#include "cargo/cargopacket.h"
#include "cargo/subsidy.h"
#include "command/gamelog.h"
#include "command/pause.h"
#include "company/cheat.h"
#include "company/company_func.h"
#include "company/economy.h"
#include "company/sign.h"
#include "files/files_of_game.h"
#include "grid/map.h"
#include "industry/industry_func.h"
#include "map/animated_tile.h"
#include "map/land.h"
#include "map/tree.h"
#include "map/tunnel_map.h"
#include "music/playlist.h"
#include "newgrf/grf_config.h"
#include "newgrf/houses.h"
#include "pathfinder/pathfinder.h"
#include "saveload/old_names.h"
#include "settings/game_settings.h"
#include "sound/sound_set.h"
#include "station/depot.h"
#include "station/roadstop.h"
#include "station/station_func.h"
#include "town/town_func.h"
#include "vehicle/autoreplace.h"
#include "vehicle/group.h"
#include "vehicle/order.h"
#include "vehicle/vehicle_position.h"
#include "video/frame.h"
#include "viewport/texteff.h"
#include "viewport/tilehighlight.h"
#include "window/window_system.h"
#include "worldgen/reset.h"

// Puts the global state of the game back to its beginning, in one fixed sequence. The windows go
// first, then the map gets its size and the clocks and modes are set back; settings and date
// follow if asked for. Only then does InitializeGame have EmptyPools clear the objects, after
// which the landscape, the tool windows and the rest are set up. The new game log comes last.
void EmptyPools()
{
	InitializeEngineRenews();
	InitializeVehicles();
	InitializeDepots();
	InitializeOrders();
	InitializeGroup();
	InitializeTowns();
	InitializeSubsidies();
	InitializeSigns();
	InitializeStations();
	InitializeRoadStops();
	InitializeCargoPackets();
	InitializeIndustries();
	InitializeCompanies();
}

void InitializeGame(unsigned size_x, unsigned size_y, bool reset_date, bool reset_settings)
{
	UnInitWindowSystem(); // no window may look at what is gone
	_files_of_game.clear();

	AllocateMap(size_x, size_y);

	_thd.error_tile = INVALID_TILE;
	_pause_mode = PM_UNPAUSED;
	_fast_forward = false;
	_tick_counter = 0;
	_realtime_tick = 0;
	_date_fract = 0;
	_cur_tileloop_tile = 0;

	// Must come before the date is set: the starting year below is read from _settings_game, so in
	// the other order the calendar would start in the year of the former settings.
	if (reset_settings) MakeNewgameSettingsLive();

	InitializeSound();
	InitializeMusic();

	// Without reset_date the day stays as it was, although _date_fract and the tick counters are
	// zero by now in either case.
	if (reset_date) {
		SetDate(ConvertYMDToDate(_settings_game.game_creation.starting_year, 0, 1));
		InitializeOldNames();
	}

	EmptyPools();
	InitNewsItemStructs();
	InitializeLandscape();
	InitializeClearLand();
	InitializeRailGui();
	InitializeRoadGui();
	InitializeAirportGui();
	InitializeDockGui();
	InitializeStationGui();
	InitializeAIGui();
	InitializeTrees();
	InitializeBuildingCounts();
	ZodiNotifyTrackLayoutChange();
	NotifyNewWaterways();
	ForgetTunnels();
	InitializeAIs();
	InitializeCheats();
	InitTextEffects();
	NetworkInitChatMessage();
	InitializeAnimatedTiles();
	InitializeEconomy();
	ResetObjectToPlace();

	// The old log has to go before the start is recorded. Revision, mode and add-on files belong
	// to that one action, so they stand between its start and its stop.
	GamelogReset();
	GamelogStartAction(GLAT_START);
	GamelogRevision();
	GamelogMode();
	GamelogGRFAddList(_grfconfig);
	GamelogStopAction();
}
