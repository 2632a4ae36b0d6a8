/**
 * Every test finds the game as it is when the program starts, whatever ran before in the same process.
 *
 * What a test leaves behind ends here, so that fixtures need no code for that.
 */
#include <cstdlib>
#include <filesystem>

#include <gtest/gtest.h>

#include "command/command_func.h"
#include "command/gamelog.h"
#include "command/outside.h"
#include "company/company_func.h"
#include "files/file_to_saveload.h"
#include "files/fileio.h"
#include "files/fios.h"
#include "files/slots.h"
#include "files/tar.h"
#include "gfx/base_media.h"
#include "gfx/cursor.h"
#include "gfx/palette.h"
#include "gfx/spritecache.h"
#include "grid/map.h"
#include "gui/news/news_type.h"
#include "map/snow_line.h"
#include "newgrf/grf_config.h"
#include "settings/currency.h"
#include "settings/game_mode.h"
#include "settings/misc_settings.h"
#include "settings/settings_type.h"
#include "settings/switch_mode.h"
#include "support/paths.h"
#include "text/language.h"
#include "vehicle/engine.h"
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
	FioCloseAll();
	_searchpaths = {};
	_tar_list.clear();
	_tar_filelist.clear();
	_tar_linklist.clear();
	for (std::string *path : {&_personal_dir, &_config_file, &_highscore_file, &_log_file}) path->clear();
	_file_to_saveload = {};
}

void SpeakEnglish()
{
	const std::string folder = std::string(BUILD_DIR) + "/lang";
	_dynlang.current_file = "english.lng";
	InitializeLanguagePacks({&folder, 1});
}

void ForgetWorld()
{
	_settings_game = _settings_newgame = {};
	_settings_client = {};
	_grfconfig.clear();
	InitializeGame(MIN_MAP_SIZE, MIN_MAP_SIZE, true, false);
	GamelogReset();
	_engine_pool.CleanPool();
	ClearSnowLine();
	ResetCurrencies(false);
	_current_company = _local_company = COMPANY_SPECTATOR;
	_networking = _network_server = _network_dedicated = false;
	_switch_mode = SWITCH_NONE;
	_game_mode = GM_MENU;
	_generating_world = false;
}

void ForgetPictures()
{
	GfxInitSpriteMem();
	_cursor = {};
	_left_button_down = _left_button_clicked = _right_button_down = _right_button_clicked = false;
	_ctrl_pressed = _shift_pressed = false;
}

extern "C" char __data_start, _end;
static std::string base;
class FreshGame : public testing::EmptyTestEventListener {
	void OnTestStart(const testing::TestInfo &) override {
		if (base.empty() && getenv("SNAP")) base.assign(&__data_start, &_end);
	}
	void OnTestEnd(const testing::TestInfo &i) override
	{
		ForgetPictures();
		ForgetFiles();
		ForgetWorld();
		SpeakEnglish();
		if (!getenv("SNAP")) return;
		std::string now(&__data_start, &_end);
		FILE *f = fopen(getenv("SNAP"), "a");
		fprintf(f, "T %s.%s\n", i.test_suite_name(), i.name());
		for (size_t k = 0; k < now.size(); k += 4) if (memcmp(&now[k], &base[k], 4)) fprintf(f, "%zx %x %x\n", k, *(int*)&base[k], *(int*)&now[k]);
		fclose(f);
		base = now;
	}
};

class Start : public testing::Environment {
	void SetUp() override
	{
		SpeakEnglish();
		testing::UnitTest::GetInstance()->listeners().Append(new FreshGame);
	}
};

testing::Environment *const _start = testing::AddGlobalTestEnvironment(new Start);

} // namespace
