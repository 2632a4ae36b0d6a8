/**
 * Add-ons that decide for themselves: parameters, reservations, changed records, and what files do to each other.
 */
#include <gtest/gtest.h>

#include "catalogue/texts/newgrf.h"
#include "command/command_procs.h"
#include "command/outside.h"
#include "command/setting_cmd.h"
#include "gfx/spritecache.h"
#include "newgrf/spritegroup.h"
#include "rail/rail.h"
#include "settings/climate_type.h"
#include "settings/find_setting.h"
#include "settings/game_mode.h"
#include "settings/game_settings.h"
#include "sound/sound_pool.h"
#include "support/add_on_game.h"

namespace {

// The first letter is in the lowest byte, as the game reads it from a file.
constexpr uint32_t TEST_ID = 'T' | 'E' << 8 | 'S' << 16 | 'T' << 24;

/** A file that is told by its number and what it does. */
std::string File(std::string_view grfid, std::string_view text)
{
	// The name "File TEST" is also what an error says when one file names another.
	return "add_on " + std::string(grfid) + " \"File " + std::string(grfid) + "\"\n" + std::string(text);
}

// Only valid after loading, and only if a file TEST was in the list.
uint32_t GetParam(unsigned number) { return GetFileByGRFID(TEST_ID)->GetParam(number); }

} // namespace

TEST(AddOnParameters, AreComputed)
{
	_settings_game.game_creation.landscape = CLIMATE_TROPIC;
	_settings_game.vehicle.freight_trains = 3;
	// Parameter 1 is 20 and parameter 2 is -8, or 0xFFFFFFF8. Shifting it right by 28 gives 0xF
	// without a sign and 0xFFFFFFFF with one. Its remainder by 10 is 8 when read unsigned, since
	// it is 4294967288 then, and by 5 it is -3 when signed. A division by 0 leaves the value as it
	// is, and so does the lowest number divided by -1, which would overflow.
	const struct {
		const char *text;
		uint32_t result; ///< in parameter 5; others are not set, except for 1 and 2
	} cases[] = {
		{"set $5 = 7", 7},
		{"set $5 = $0x83 add 7", CLIMATE_TROPIC + 7},
		{"set $5 = $9 add 7", 7},
		{"set $5 = $1 sub 30", 0xFFFFFFF6},
		{"set $5 = $1 mul $1", 400},
		{"set $5 = $2 shift 4", 0xFFFFFF80},
		{"set $5 = $2 shift -28", 0xF},
		{"set $5 = $2 sshift -28", 0xFFFFFFFF},
		{"set $5 = $2 and 0xF0", 0xF0},
		{"set $5 = $1 or 3", 23},
		{"set $5 = $2 udiv 16", 0x0FFFFFFF},
		{"set $5 = $2 sdiv 3", 0xFFFFFFFE},
		{"set $5 = $2 umod 10", 8},
		{"set $5 = $2 smod 5", 0xFFFFFFFD},
		{"set $5 = $1 sdiv 0", 20},
		{"set $5 = 0x80000000\nset $5 = $5 sdiv -1", 0x80000000},
		{"default $1 = 9\nset $5 = $1", 20},
		{"default $5 = 9", 9},
		{"raw 0x0D 5 0 0xFF 0xFF", 0}, // too short for a number
		{"set $5 = game 0x0E", 3},
		{"set $5 = game 0x13", 1 << 24}, // the smallest map
		{"set $0x8E = -5\nset $5 = $0x8E", 0xFFFFFFFB},
		{"set $0x9E = 0x0A\nset $5 = $0x9E", 0x0A},
	};
	const AddOnGame game;
	for (const auto &c : cases) {
		_grfconfig.clear();
		GRFConfig &config = game.Use(File("TEST", c.text));
		config.param = {0, 20, static_cast<uint32_t>(-8)};
		// Parameters 0 to 2 count as set, which is why "default $1 = 9" leaves the 20 alone while
		// "default $5 = 9" takes effect.
		config.num_params = 3;
		game.Load();
		EXPECT_EQ(GetParam(5), c.result) << c.text;
		EXPECT_EQ(config.status, GRF_STATUS_ACTIVATED) << c.text;
	}
	// The last case sets 0x0A, which is bits 1 and 3. Only bit 1 reaches the setting that all
	// files share; bit 3 becomes the width of 32 below.
	EXPECT_EQ(_misc_grf_features, 2) << "wide trains are the file's own affair";
	EXPECT_EQ(GetFileByGRFID(TEST_ID)->train_info_width, 32u);
}

TEST(AddOnParameters, SetThePriceOfRails)
{
	const AddOnGame game;
	game.Use(File("TEST", "set $0x8F = 0x0C0B0A"));
	game.Load();
	// The lowest byte, 0x0A, is for plain rails, the next for electric ones and the third for
	// maglev.
	EXPECT_EQ(_railtypes[RAILTYPE_RAIL].cost_multiplier, 10);
	EXPECT_EQ(_railtypes[RAILTYPE_ELECTRIC].cost_multiplier, 11);
	EXPECT_EQ(_railtypes[RAILTYPE_MAGLEV].cost_multiplier, 12);
	_settings_game.vehicle.disable_elrails = true;
	game.Load();
	// Without electric rails the second byte belongs to monorail, and electric rails cost as much
	// as plain ones.
	EXPECT_EQ(_railtypes[RAILTYPE_ELECTRIC].cost_multiplier, 10);
	EXPECT_EQ(_railtypes[RAILTYPE_MONORAIL].cost_multiplier, 11);
}

TEST(AddOnParameters, ReserveNumbersThatAllFilesShare)
{
	// Ships then have a fixed set of numbers, and asking for twelve at once has to fail.
	_settings_game.vehicle.dynamic_engines = false;
	// Operation 0 looks for free numbers, 2 and 3 claim the very numbers in the parameter, 4 may
	// fail without disabling the file, and 6 tells who holds a number. Cargo numbers end at 63:
	// four from 60 on just fit, and five don't. Number 1 belongs to the other file, so operation 2
	// can't have it.
	const struct {
		const char *text;
		uint32_t result;
		GRFConfigStatus status = GRF_STATUS_ACTIVATED;
	} cases[] = {
		{"reserve $5 = 3 cargo operation 0", 2}, // the other file has the first two
		{"reserve $5 = 3 ship operation 0", 0},
		{"reserve $5 = 12 ship operation 4", 0xFFFFFFFF},
		{"set $5 = 1\nreserve $5 = 1 cargo operation 6", 'O' | 'T' << 8 | 'H' << 16 | 'R' << 24},
		{"set $5 = -1\nreserve $5 = 1 cargo operation 6", 0},
		{"set $5 = 60\nreserve $5 = 4 cargo operation 3", 60},
		{"set $5 = 60\nreserve $5 = 5 cargo operation 3", 60, GRF_STATUS_DISABLED},
		{"set $5 = 1\nreserve $5 = 1 cargo operation 2", 1, GRF_STATUS_DISABLED},
		{"reserve $5 = 63 cargo operation 0", 0, GRF_STATUS_DISABLED},
		{"reserve $5 = 20000 sprites operation 0", 0, GRF_STATUS_DISABLED},
	};
	const AddOnGame game;
	for (const auto &c : cases) {
		_grfconfig.clear();
		// This file loads first and holds the cargo numbers 0 and 1 in each case.
		game.Use(File("OTHR", "reserve $0 = 2 cargo operation 0"));
		const GRFConfig &config = game.Use(File("TEST", c.text));
		game.Load();
		EXPECT_EQ(GetParam(5), c.result) << c.text;
		EXPECT_EQ(config.status, c.status) << c.text;
		if (c.status == GRF_STATUS_ACTIVATED) continue;
		ASSERT_TRUE(config.error.has_value()) << c.text;
		EXPECT_EQ(config.error->message, TXT_NEWGRF_NOTHING_LEFT) << c.text;
	}
}

/* Two files get pictures of their own before either loads any, and write their numbers into the next record. */
TEST(AddOnParameters, LeadPicturesToReservedNumbers)
{
	const AddOnGame game;
	for (const char *grfid : {"AAAA", "TEST"}) {
		// Bytes 3 and 4 of the replacing record hold the number of its first picture. The patch
		// puts the reserved number there in place of the 1.
		game.Use(File(grfid, "reserve $5 = 2 sprites operation 0\npatch: 3 = $5 bytes 2\nreplace: 1 = 5x5 red * 2"));
	}
	game.Load();
	// The first file got ADD_ON_START and the one behind it, so the second begins two further on.
	EXPECT_EQ(GetParam(5), ADD_ON_START + 2);
	for (SpriteID sprite = ADD_ON_START; sprite < ADD_ON_START + 4; sprite++) EXPECT_TRUE(SpriteExists(sprite));
	EXPECT_FALSE(SpriteExists(1));
}

TEST(AddOnParameters, ChangeTheNextRecord)
{
	// The number in the next record begins at byte 5 as FF 01 00 00. Two bytes of 0x00561234 turn
	// it into 0x1234. An added value is added again in each of three loading stages, because the
	// changed record is kept: 0x01FF + 3 * 0x101 = 0x0502. An unset parameter ends the patch,
	// including the changes listed behind it, and a place outside the record changes nothing.
	const struct {
		const char *text; ///< before a record that sets parameter 5 to 0x01FF
		uint32_t result;
	} cases[] = {
		{"patch: 5 = $0 bytes 2", 0x1234},
		{"patch: 5 = $0 bytes 4", 0x00561234},
		{"patch: 5 = $3 bytes 2 added", 0x01FF + 3 * 0x101}, // once in each stage
		{"patch: 5 = $9 bytes 1", 0x01FF},                   // not set
		{"patch: 5 = $9 bytes 1, 5 = $0 bytes 1", 0x01FF},   // nothing behind it is done
		{"patch: 300 = $0 bytes 4", 0x01FF},
		{"patch: 5 = $0 bytes 1, 6 = $0x83 bytes 1", 0x34},
	};
	const AddOnGame game;
	for (const auto &c : cases) {
		_grfconfig.clear();
		GRFConfig &config = game.Use(File("TEST", c.text) + "\nset $5 = 0x01FF");
		config.param = {0x00561234, 0, 0, 0x101};
		config.num_params = 4;
		game.Load();
		EXPECT_EQ(GetParam(5), c.result) << c.text;
	}
}

/** A few records that are read for ever could fill the memory. */
TEST(AddOnParameters, LetAFileGoRoundForAWhile)
{
	const AddOnGame game;
	const auto go_round = [](const char *condition) {
		// Each round also reads a group with 255 entries, so a round without end would use more
		// and more memory.
		return "label 1\nset $5 = $5 add 1\nraw 2 0 1 0x80 0 0 255 word 0x8001 * 255\nskip_late 1 if " +
			   std::string(condition);
	};
	const GRFConfig &patient = game.Use(File("TEST", go_round("$5 below 500 bytes 4")));
	// This condition stays true, while that of the other file ends once its counter has reached
	// 500.
	const GRFConfig &endless = game.Use(File("EVIL", go_round("$0x84 has_bit 9")));
	game.Load();
	EXPECT_EQ(GetParam(5), 501u);
	EXPECT_EQ(patient.status, GRF_STATUS_ACTIVATED);
	EXPECT_EQ(endless.status, GRF_STATUS_DISABLED);
	EXPECT_TRUE(endless.error.has_value());
	// The file must be stopped long before the groups become too many.
	EXPECT_LT(SpriteGroup::GetNumItems(), 1'000'000u);
}

TEST(ManyAddOns, KnowOfEachOther)
{
	const AddOnGame game;
	const GRFConfig &first = game.Use(File("AAAA", "set $3 = 77"));
	const GRFConfig &enemy = game.Use(File("EVIL", ""));
	// The file TEST also names itself and a file that isn't there; neither has an effect. Reading
	// from a missing file, or a parameter that was never set, gives 0.
	game.Use(File("TEST", "set $5 = $3 of AAAA\nset $6 = $3 of EVIL\nset $7 = $3 of NONE\nswitch_off EVIL TEST NONE"));
	game.Load();
	EXPECT_EQ(GetParam(5), 77u);
	EXPECT_EQ(GetParam(6), 0u);
	EXPECT_EQ(GetParam(7), 0u);
	EXPECT_EQ(first.status, GRF_STATUS_ACTIVATED);
	EXPECT_EQ(enemy.status, GRF_STATUS_DISABLED);
	EXPECT_EQ(_grfconfig[2]->status, GRF_STATUS_ACTIVATED) << "nobody switches himself off";
}

/* What one player alone uses can't decide anything in a network game. */
TEST(OwnAddOns, AreLeftOutWhenOthersAskForThem)
{
	const AddOnGame game;
	GRFConfig &own = game.Use(File("MINE", "set $3 = 77"));
	own.flags |= GRF_FLAG_STATIC;
	game.Use(File("TEST", "set $5 = $3 of MINE"));
	game.Load();
	EXPECT_EQ(GetParam(5), 77u);
	// The same two files are loaded again, now as in a network game. The flag is global, so it is
	// put back right after loading.
	_networking = true;
	game.Load();
	_networking = false;
	EXPECT_EQ(GetParam(5), 0u);
	EXPECT_EQ(own.status, GRF_STATUS_DISABLED);
	// The error names the file that asked, so that the player learns why his own one was left out.
	EXPECT_EQ(own.error->extra_text, "File TEST");

	_grfconfig.clear();
	const GRFConfig &translator = game.Use(File("TEST", "translate MINE 0xD000: \"Text\""));
	game.Use(File("MINE", "")).flags |= GRF_FLAG_STATIC;
	_networking = true;
	game.Load();
	_networking = false;
	EXPECT_EQ(translator.status, GRF_STATUS_ACTIVATED) << "as for players who lack the other one";
}

/** Who joins a network game loads its add-ons later than the others. */
TEST(ManyPlayers, LoadAddOnsAsTheFirstOneDid)
{
	const AddOnGame game;
	// Three things that an add-on can ask for and that depend on settings. The last one becomes a
	// number through the skipped record: parameter 7 stays 1 if the flag is set and becomes 2 if
	// not.
	game.Use(File("TEST", "set $5 = $0xA2\nset $6 = game 0x0B\nset $7 = 1\nskip 1 if $0x85 has_bit 59\nset $7 = 2"));
	_game_mode = GM_NORMAL;
	_networking = true;
	_settings_game.difficulty.diff_level = 1;
	const auto load = [] {
		AddOnGame::Load();
		return std::array{GetParam(5), GetParam(6), GetParam(7)};
	};
	EXPECT_EQ(load(), (std::array{1u, 30u, 1u}));

	// Changes the setting by command, as a player does during a game, and not by writing the
	// variable.
	const auto change = [](const char *name, int32_t value) {
		int row = 0;
		GetSettingFromName(name, &row);
		CmdChangeSetting(0, DCF_EXECUTE, {static_cast<uint32_t>(row), value});
	};
	change("difficulty.vehicle_breakdowns", 2);
	// Two changes in a row: the second must not make the game take 1970 for the value it started
	// with.
	for (const int32_t year : {1970, 1960}) change("game_creation.starting_year", year);
	_settings_game.construction.signal_side = false;
	// The settings have changed since the first loading, but add-ons must be told the same as
	// before, or players who join later would load them differently.
	EXPECT_EQ(load(), (std::array{1u, 30u, 1u}));
	EXPECT_EQ(_settings_game.game_creation.starting_year, 1960);
	_networking = false;
}

TEST(OwnAddOns, MayNotChangeTheGame)
{
	// A file may set its own parameters and name itself, but the price of rails and other files
	// concern everyone.
	const struct {
		const char *text;
		bool safe;
	} cases[] = {
		{"set $5 = 7", true},
		{"set $0x8F = 7", false},
		{"switch_off TEST", true},
		{"switch_off TEST EVIL", false},
	};
	const AddOnGame game;
	for (const auto &c : cases) {
		// The check works on a copy, so the configuration in the list stays as it was.
		GRFConfig config = game.Use(File("TEST", c.text));
		EXPECT_EQ(FillGRFDetails(&config, true), c.safe) << c.text;
	}
}
