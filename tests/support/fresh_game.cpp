/**
 * Most of it is done by what the game itself does before a new game, so that what is built later is reset here, too.
 */
#include "support/fresh_game.h"

#include <cstdlib>

#include "base/driver.h"
#include "base/log.h"
#include "base/random_func.h"
#include "command/acting.h"
#include "command/gamelog.h"
#include "command/outside.h"
#include "files/fileio.h"
#include "files/fios.h"
#include "files/slots.h"
#include "files/tar.h"
#include "gfx/base_media.h"
#include "gfx/blitter/factory.h"
#include "gfx/cursor.h"
#include "gfx/fontcache.h"
#include "gfx/palette.h"
#include "gfx/spritecache.h"
#include "grid/map.h"
#include "gui/console/console_func.h"
#include "gui/construction/bridge_gui.h"
#include "gui/construction/rail_tools.h"
#include "gui/construction/road_tools.h"
#include "gui/map/smallmap_window.h"
#include "gui/news/news_type.h"
#include "gui/vehicle/vehicle_gui.h"
#include "network/content.h"
#include "network/network_func.h"
#include "network/network_gamelist.h"
#include "network/network_state.h"
#include "newgrf/grf_config.h"
#include "newgrf/loader.h"
#include "program/mode_switch.h"
#include "program/options.h"
#include "rail/signal.h"
#include "saveload/saveload_func.h"
#include "settings/client_settings.h"
#include "settings/config_file.h"
#include "settings/game_mode.h"
#include "settings/game_settings.h"
#include "settings/misc_settings.h"
#include "settings/switch_mode.h"
#include "station/airport.h"
#include "support/paths.h"
#include "support/test_pictures.h"
#include "text/language.h"
#include "vehicle/disaster/disaster.h"
#include "vehicle/engine.h"
#include "video/frame.h"
#include "window/window_system.h"
#include "worldgen/initialize_game.h"

namespace {

/** Sets whose files went with their test. */
template <class Media>
class LostSets : public Media {
public:
	static void Forget()
	{
		Media::used_set = nullptr;
		Media::available_sets.clear();
		Media::duplicate_sets.clear();
	}
};

void ForgetFiles()
{
	LostSets<BaseGraphics>::Forget();
	LostSets<BaseSounds>::Forget();
	LostSets<BaseMusic>::Forget();
	GfxInitSpriteMem();
	InitializeUnicodeGlyphMap();
	UninitFreeType();
	_palette_remap_grf = {};
	_use_palette = PAL_AUTODETECT;
	FioCloseAll();

	_searchpaths = {};
	_personal_dir = std::string(std::getenv("HOME")) + '/';
	for (std::string *path : {&_config_file, &_highscore_file, &_log_file}) path->clear();
	_tar_list.clear();
	_tar_filelist.clear();
	_tar_linklist.clear();
	/* Each list begins where the player was last, unless that is gone. */
	for (auto *list : {FiosGetSavegameList, FiosGetScenarioList, FiosGetHeightmapList}) {
		list(DIALOG_SAVE_GAME);
		FiosBrowseTo({.type = FIOS_TYPE_DIRECT, .name = "/gone"});
	}
	_fios_items.clear();
	_savegame_sort_order = SORT_BY_DATE | SORT_DESCENDING;
}

/** Nothing is held down, nothing is about to happen, and nobody else plays. */
void LetGo()
{
	_cursor = {};
	_left_button_down = _left_button_clicked = _right_button_down = _right_button_clicked = false;
	_ctrl_pressed = _shift_pressed = false;
	_dirkeys = 0;
	_exit_game = _do_autosave = false;
	RequestSwitch({});
	_load_warning = INVALID_STRING_ID;
	NetworkClose();
	_network_game_list.clear();
	_network_content_client.Clear();
	_is_network_server = _network_dedicated = false;
}

void ForgetWorld()
{
	UpdateSignalsInBuffer(); // tests that call commands directly leave some waiting
	_game_mode = GM_MENU;
	_generating_world = false;
	_random = _interactive_random = {};
	_grfconfig.clear();
	InitializeDynamicVariables();
	InitializeAirports();
	ResetNewGRFData();
	InitializeGame(MIN_MAP_SIZE, MIN_MAP_SIZE, true, false);
	_engine_pool.CleanPool(); // tests build their own
	_year_engine_aging_stops = 0;
	GamelogReset();
	_current_company = _local_company = COMPANY_SPECTATOR;
	_palette_animation_counter = 0;
	_disaster_delay = 0;
}

/** Windows begin as the player left the last one of their kind. */
void ForgetChoices()
{
	_last_railbridge_type = _last_roadbridge_type = 0;
	_last_bridge_sorting = {};
	_last_engine_list_choice.fill({});
	SmallMapWindow::map_type = SMT_CONTOUR;
	SmallMapWindow::show_towns = true;
	_smallmap_industry_show_heightmap = false;
	_cur_railtype = RAILTYPE_RAIL;
	_cur_roadtype = ROADTYPE_ROAD;
	_railstation = {};
	_cur_waypoint_type = 0;
	_cur_signal_type = SIGTYPE_NORMAL;
	_cur_signal_variant = SIG_ELECTRIC;
	_convert_signal_button = false;
}

/** Whatever moves asks how large its picture is; one stands for all. */
void ShowAnything()
{
	static const TempDirectory folder;
	BlitterFactoryBase::ChooseBlitter("null");
	LoadOnePicture(folder, MAX_FILE_SLOTS - 1);
	_searchpaths = {};
}

void SpeakEnglish()
{
	const std::string folder = std::string(BUILD_DIR) + "/lang";
	_dynlang.current_file = "english.lng";
	InitializeLanguagePacks({&folder, 1});
}

} // namespace

void StartAfresh()
{
	IConsoleFree();
	LetGo();
	ForgetFiles();
	ShowAnything();
	ForgetWorld();
	ForgetChoices();
	SpeakEnglish();
}

bool PrepareToMakeWorlds()
{
	_searchpaths[SP_BINARY_DIR] = std::string(BUILD_DIR) + "/";
	BaseGraphics::FindSets();
	if (!BaseGraphics::SetSet("")) return false;
	BlitterFactoryBase::ChooseBlitter("null");
	DriverFactoryBase::SelectDriver("null", Driver::DRIVER_MUSIC);
	InitWindowSystem();
	return true;
}

void ForgetSettings()
{
	_settings_game = {};
	_settings_client = {};
	_options = {};
	for (NewsTypeData &type : _news_type_data) type.display = NEWS_DISPLAY_FULL;
	_freetype = {};
	_savegame_format.clear();
	_config_file.clear();
	_keeps_config = false;
	LoadFromConfig(); // there is no file
	SetDebugString("0");
}
