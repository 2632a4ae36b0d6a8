/** Whoever loads a game finds what the running one has, also where that follows from settings and add-ons. */
#include "base/date_func.h"
#include "command/setting_cmd.h"
#include "company/company_base.h"
#include "company/company_commands.h"
#include "network/tick.h"
#include "newgrf/grf_config.h"
#include "rail/rail_cmd.h"
#include "saveload/saveload_func.h"
#include "settings/find_setting.h"
#include "settings/switch_mode.h"
#include "station/airport.h"
#include "station/port_cmd.h"
#include "support/add_on.h"
#include "support/founder.h"
#include "support/game_difference.h"
#include "support/game_state.h"
#include "support/generated_world.h"
#include "support/temp_directory.h"
#include "town/town.h"
#include "vehicle/engine.h"
#include "vehicle/train/train.h"
#include "vehicle/train/train_cmd.h"
#include "vehicle/vehicle_cmd.h"
#include "worldgen/reset.h"

namespace {

constexpr EngineID STEAM_ENGINE = 0;

/** Two companies with trains, whose speed depends on their number and colours, the year, and two settings. */
class JoinedGame : public GeneratedWorld {
protected:
	// The add-on must lie in data/ below the directory that _searchpaths names before
	// ScanNewGRFFiles runs, since Begin later asks for it by its file name alone.
	void SetUp() override
	{
		GeneratedWorld::SetUp();
		_searchpaths[SP_AUTODOWNLOAD_DIR] = this->dir.path;
		this->dir.Write("data/speeds.grf", MakeAddOn(R"(
add_on "FAST" "Each train has its own speed" ""
choose train speed: 0xC5 & 7
	mul value 16
	add 0x43 >> 24 & 15
	add 0x24 & 3
	add 0x06
	add 0x22
	add value 20
choose train property: callback_param1, 0x09 -> speed, else -> none
choose train answers: callback, 0x36 -> property, else -> none
use train 0..26: answers
)")
											   .bytes);
		ScanNewGRFFiles();
	}
	void TearDown() override { _grfconfig.clear(); }

	// Starts over with one town and two companies, so that a case sees nothing of the one before
	// it. The list of add-ons is emptied first, as a second call would otherwise enter speeds.grf
	// twice.
	void Begin()
	{
		_grfconfig.clear();
		FillGRFDetails(_grfconfig.emplace_back(std::make_unique<GRFConfig>("speeds.grf")).get(), false);
		_settings_newgame.game_creation.starting_year = 1990;
		_settings_newgame.vehicle.never_expire_vehicles = true;
		// Copied after the changes above, so that the running game has the same year and models as
		// the settings for new games.
		_settings_game = _settings_newgame;
		Generate(GW_EMPTY);
		Town::Create(TileXY(50, 50));
		// The depot and engines are built for _current_company, so that is set, and the money
		// given, before the first command. After the loop the first company acts again, and the
		// cases rely on it.
		for (const TileIndex depot : {DEPOT, DEPOT_OF_RIVAL}) {
			Company *c = DoStartupNewCompany(false);
			c->money = 100'000'000;
			_current_company = c->index;
			Must(CMD_BUILD_TRAIN_DEPOT, depot, {.exit = DIAGDIR_SW});
			Buy(STEAM_ENGINE, depot);
			Buy(STEAM_ENGINE, depot);
		}
		_current_company = _local_company = COMPANY_FIRST;
	}

public:
	// The numbers count rows of 64 tiles: 64 * 10 + 10 is column 10 in row 10, and the rival's 64
	// * 20 + 10 is column 10 in row 20. On a map of another width both would move.
	static constexpr TileIndex DEPOT = 64 * 10 + 10, DEPOT_OF_RIVAL = 64 * 20 + 10;
	static constexpr CompanyID RIVAL = static_cast<CompanyID>(COMPANY_FIRST + 1);

	static VehicleID Buy(EngineID model, TileIndex depot = DEPOT)
	{
		Must(CMD_BUILD_RAIL_VEHICLE, depot, VehicleToBuild{model});
		// A global holds the number of the new vehicle, so it must be read before the next
		// purchase.
		return _new_vehicle_id;
	}
	// With INVALID_VEHICLE as behind, the part becomes a train of its own, which is how LeaveTrain
	// takes it off again.
	static void Move(VehicleID part, VehicleID behind)
	{
		Must(CMD_MOVE_RAIL_VEHICLE, 0, TrainPartToMove{.part = part, .behind = behind, .with_rest = false});
	}
	static void Set(const char *name, int32_t value)
	{
		const ActAs same_as_before(_current_company);
		int row = 0;
		GetSettingFromName(name, &row);
		SetSettingValue(row, value);
	}

protected:
	void ExpectTheSameAfterLoading() const
	{
		const std::string file = this->dir.path + "game.sav";
		// Taken before saving, so that a change made by saving itself would also show up as a
		// difference.
		const std::string running = GameState();
		ASSERT_EQ(SaveOrLoad(file, SL_SAVE, NO_DIRECTORY), SL_OK);
		ASSERT_EQ(SaveOrLoad(file, SL_LOAD, NO_DIRECTORY), SL_OK) << GetSaveLoadErrorString();
		for (const Difference &d : FindDifferences(running, GameState())) {
			ADD_FAILURE() << d.field << ": " << d.before << ", and after loading " << d.after;
		}
	}

	const TempDirectory dir;
};

void LeaveTrain()
{
	const VehicleID front = JoinedGame::Buy(STEAM_ENGINE), second = JoinedGame::Buy(STEAM_ENGINE);
	JoinedGame::Move(second, front);
	JoinedGame::Move(second, INVALID_VEHICLE);
}

void ChangeColour() { Must(CMD_SET_COMPANY_COLOUR, 0, LiveryChange{.value = COLOUR_PINK}); }

void TakeRivalOver()
{
	// The offer is written straight into the rival, instead of waiting until the game makes one.
	SetBit(Company::Get(JoinedGame::RIVAL)->offered_to, COMPANY_FIRST);
	Must(CMD_BUY_COMPANY, 0, OneCompany{JoinedGame::RIVAL});
}

void SeeTheNewYear()
{
	// Months count from 0, so 11 with day 31 is the last of December. The ticks of one day then
	// lead from 1990 into 1991.
	SetDate(ConvertYMDToDate(_cur_year, 11, 31));
	for (int tick = 0; tick < DAY_TICKS; tick++) StateGameLoop();
}

void DriveOnTheLeft() { JoinedGame::Set("vehicle.road_side", 0); }

void BuyElectricEngineWithoutWires()
{
	JoinedGame::Set("vehicle.disable_elrails", true);
	const auto suits = [](EngineID model) {
		return Engine::Get(model)->rail.engine_class == EC_ELECTRIC &&
			   IsEngineBuildable(model, VEH_TRAIN, COMPANY_FIRST);
	};
	// The search goes upwards from the first model and ends at the first match, so it needs an
	// electric engine that can be bought with the setting above already in force.
	EngineID model = STEAM_ENGINE;
	while (!suits(model)) model++;
	JoinedGame::Buy(model);
}

} // namespace

/** Level and councils are those that the player has chosen, not the author. */
TEST_F(JoinedGame, IsTheScenarioThatRuns)
{
	const std::string file = this->dir.path + "land.scn";
	const auto get_noise = [] { return (*Town::Iterate().begin())->noise_reached; };
	this->Begin();
	Must(CMD_BUILD_AIRPORT, TileXY(30, 50), AirportToBuild{.type = AIRPORT_CITY});
	ASSERT_EQ(SaveOrLoad(file, SL_SAVE, NO_DIRECTORY), SL_OK);
	// Changed after saving, so that the file and the settings for new games disagree when the
	// scenario starts.
	_settings_newgame.difficulty.town_council_tolerance = 2;
	_settings_newgame.difficulty.diff_level = 1;
	RequestSwitch({.mode = SWITCH_PLAY_SCENARIO, .file = {.name = file}});
	CarryOutSwitch();
	// Read while the scenario runs, before the helper puts the loaded game in its place.
	const uint16_t noise = get_noise();
	this->ExpectTheSameAfterLoading();
	EXPECT_EQ(noise, get_noise());
}

TEST_F(JoinedGame, IsTheRunningOneAfter)
{
	static constexpr struct {
		const char *what;
		void (*happens)();
	} CASES[] = {
		{"an engine has left another train", LeaveTrain},
		{"a company has other colours", ChangeColour},
		{"a company was taken over", TakeRivalOver},
		{"a year has begun", SeeTheNewYear},
		{"a setting was changed", DriveOnTheLeft},
		{"an electric engine was bought for rails without wires", BuyElectricEngineWithoutWires},
	};
	for (const auto &[what, happens] : CASES) {
		SCOPED_TRACE(what);
		this->Begin();
		happens();
		this->ExpectTheSameAfterLoading();
	}
}
