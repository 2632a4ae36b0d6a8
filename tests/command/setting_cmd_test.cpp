/**
 * Which settings change, when, and for whom.
 */
#include <gtest/gtest.h>

#include "command/acting.h"
#include "command/command_procs.h"
#include "command/command_type.h"
#include "command/setting_cmd.h"
#include "company/company_base.h"
#include "grid/map.h"
#include "grid/tile_map.h"
#include "map/water_map.h"
#include "settings/client_settings.h"
#include "settings/find_setting.h"
#include "settings/game_mode.h"
#include "settings/game_settings.h"
#include "settings/setting_desc.h"
#include "support/slow_network.h"

namespace {

// Changes settings by command and directly, and checks which copy takes the value and when a
// change is refused. Change finds a setting's row by its name and executes the command with it. In
// a running game the value goes to _settings_game, before that to _settings_newgame. Settings of a
// company go through CmdChangeCompanySetting to the one that acts, and the player's own through
// SetSettingValue. A command can succeed and still leave a value alone, so the tests read the
// fields too.
class SettingCommand : public testing::Test {
protected:
	static bool Change(const char *name, int32_t value)
	{
		int index = 0;
		GetSettingFromName(name, &index);
		return CmdChangeSetting(0, DCF_EXECUTE, {static_cast<uint32_t>(index), value}).Succeeded();
	}
};

} // namespace

TEST_F(SettingCommand, ChangesTheGameThatIsShown)
{
	EXPECT_TRUE(Change("difficulty.max_loan", 600'000));
	// Values are kept in range: 600,000 is cut to 500,000, and the command still succeeds.
	EXPECT_EQ(_settings_newgame.difficulty.max_loan, 500'000u);
	_game_mode = GM_NORMAL;
	EXPECT_TRUE(Change("vehicle.max_trains", 7));
	EXPECT_EQ(_settings_game.vehicle.max_trains, 7);
	EXPECT_EQ(_settings_newgame.vehicle.max_trains, 500);
	// Without DCF_EXECUTE the command only answers whether it would work; nothing is stored and
	// the 7 remains.
	EXPECT_TRUE(CmdChangeSetting(0, DCF_NONE, {46, 9}).Succeeded());
	EXPECT_EQ(_settings_game.vehicle.max_trains, 7);
}

TEST_F(SettingCommand, RefusesWhatCannotChangeNow)
{
	const struct {
		GameMode mode;
		const char *name;
		bool allowed;
	} cases[] = {
		{GM_MENU, "difficulty.number_towns", true},
		{GM_EDITOR, "difficulty.number_towns", false},
		{GM_EDITOR, "difficulty.max_loan", true},
		{GM_NORMAL, "difficulty.max_loan", false},
		{GM_NORMAL, "game_creation.landscape", false},
		{GM_NORMAL, "gui.autosave", false},
		{GM_NORMAL, "network.server_password", false},
		{GM_NORMAL, "locale.currency", false},
	};
	for (const auto &c : cases) {
		_game_mode = c.mode;
		EXPECT_EQ(Change(c.name, 1), c.allowed) << c.name << " in mode " << c.mode;
	}
	// A row arrives as a bare number. The first one beyond the table is end, and 0xFFFFFFFF would
	// be -1 as a signed number, which a check of the upper limit alone would let through.
	const auto end = static_cast<uint32_t>(_settings.size());
	for (uint32_t row : {1u, 38u, 81u, end, end + 1, 0xFFFFFFFFu}) {
		EXPECT_TRUE(CmdChangeSetting(0, DCF_EXECUTE, {row, 1}).Failed()) << row;
	}
}

TEST_F(SettingCommand, ChangesOnlyTheCompanyThatActs)
{
	Company *company = Company::Create();
	Company *other = Company::Create();
	const uint32_t trains = static_cast<uint32_t>(GetCompanySettingIndex("vehicle.servint_trains"));
	{
		const ActAs actor(company->index);
		EXPECT_TRUE(CmdChangeCompanySetting(0, DCF_EXECUTE, {trains, 3}).Succeeded());
		EXPECT_TRUE(CmdChangeCompanySetting(0, DCF_EXECUTE, {9, 3}).Failed());
	}
	// An interval of 3 is too short and becomes 5, while the other company keeps its 150.
	EXPECT_EQ(company->settings.vehicle.servint_trains, 5);
	EXPECT_EQ(other->settings.vehicle.servint_trains, 150);
	// A spectator has no company whose settings could change.
	const ActAs nobody(COMPANY_SPECTATOR);
	EXPECT_TRUE(CmdChangeCompanySetting(0, DCF_EXECUTE, {trains, 3}).Failed());
}

/** Intervals begin anew when they are counted in another way, also those that were right already. */
TEST_F(SettingCommand, GivesANewCompanyWhatItsPlayerHasChosen)
{
	_game_mode = GM_NORMAL;
	const SlowNetwork network;
	const Company *company = Company::Create();
	_local_company = _current_company = company->index;
	// The switch to per cent resets the intervals, so it has to take effect before them, or 80 and
	// 100 would be lost again.
	_settings_client.company.vehicle = {.servint_ispercent = true, .servint_trains = 80, .servint_aircraft = 100};
	SyncCompanySettings();
	SlowNetwork::Run(2);
	EXPECT_TRUE(company->settings.vehicle.servint_ispercent);
	EXPECT_EQ(company->settings.vehicle.servint_trains, 80);
	EXPECT_EQ(company->settings.vehicle.servint_aircraft, 100);
}

TEST_F(SettingCommand, LeavesThePlayersOwnSettingsToThePlayer)
{
	_game_mode = GM_NORMAL;
	int index = 0;
	GetSettingFromName("locale.currency", &index);
	// Even in a running game, a player's own setting goes to both copies and so holds for the next
	// game too.
	EXPECT_TRUE(SetSettingValue(index, 2));
	EXPECT_EQ(_settings_game.locale.currency, 2);
	EXPECT_EQ(_settings_newgame.locale.currency, 2);
	GetSettingFromName("locale.digit_group_separator", &index);
	EXPECT_TRUE(SetSettingValue(index, std::string("'")));
	EXPECT_EQ(_settings_game.locale.digit_group_separator, "'");
	// This text stands for no value at all, which is kept as an empty optional and not as a
	// string.
	EXPECT_TRUE(SetSettingValue(index, std::string("(null)")));
	EXPECT_EQ(_settings_game.locale.digit_group_separator, std::nullopt);
}

TEST_F(SettingCommand, TurnsTheNorthEdgesIntoSeaAndBack)
{
	AllocateMap(64, 64);
	// Sea everywhere, so that at first nothing hinders a change of the edges.
	for (TileIndex tile = 0; tile < MapSize(); tile++) MakeSea(tile);
	_game_mode = GM_NORMAL;
	_settings_game.construction.freeform_edges = false;

	EXPECT_TRUE(Change("construction.freeform_edges", 1));
	EXPECT_TRUE(IsTileType(TileXY(5, 0), MP_VOID));
	SetTileHeight(TileXY(5, 1), 1);
	// The raised corner next to the edge prevents sea there. The command reports success all the
	// same, so only the setting shows that nothing was changed.
	EXPECT_TRUE(Change("construction.freeform_edges", 0));
	EXPECT_TRUE(_settings_game.construction.freeform_edges);
	SetTileHeight(TileXY(5, 1), 0);
	EXPECT_TRUE(Change("construction.freeform_edges", 0));
	EXPECT_FALSE(_settings_game.construction.freeform_edges);
	EXPECT_TRUE(IsWaterTile(TileXY(0, 5)));
	EXPECT_EQ(GetTileOwner(TileXY(0, 5)), OWNER_WATER);

	// A station on the edge would have to give way to a void tile, so the setting stays off.
	SetTileType(TileXY(0, 5), MP_STATION);
	EXPECT_TRUE(Change("construction.freeform_edges", 1));
	EXPECT_FALSE(_settings_game.construction.freeform_edges);
}

TEST_F(SettingCommand, KeepsLevelAndValuesOfDifficultyTogether)
{
	EXPECT_TRUE(Change("difficulty.diff_level", 1));
	EXPECT_EQ(_settings_newgame.difficulty.max_loan, 150'000u);
	EXPECT_TRUE(Change("difficulty.number_towns", 0));
	// One value changed by hand turns the level into 3, and the others stay as level 1 has set
	// them.
	EXPECT_EQ(_settings_newgame.difficulty.diff_level, 3);
	EXPECT_EQ(_settings_newgame.difficulty.max_loan, 150'000u);

	_game_mode = GM_NORMAL;
	_settings_game.difficulty.diff_level = 0;
	EXPECT_FALSE(Change("difficulty.diff_level", 1));
	EXPECT_TRUE(Change("difficulty.diff_level", 3)) << "a running game may leave its level";
	EXPECT_EQ(_settings_game.difficulty.diff_level, 3);

	const auto change_next_game = [](const char *name, int32_t value) {
		int index = 0;
		GetSettingFromName(name, &index);
		// The third argument aims at the next game although one is running.
		EXPECT_TRUE(SetSettingValue(index, value, true));
	};
	change_next_game("difficulty.diff_level", 2);
	EXPECT_EQ(_settings_newgame.difficulty.max_loan, 100'000u);
	change_next_game("difficulty.max_loan", 400'000);
	EXPECT_EQ(_settings_newgame.difficulty.diff_level, 3);
	// The running game keeps its own loan through both changes.
	EXPECT_EQ(_settings_game.difficulty.max_loan, 300'000u);
}
