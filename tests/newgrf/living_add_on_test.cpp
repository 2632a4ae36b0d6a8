/** A world full of what an add-on brings lives on alike, whoever looks at it and however often it is loaded. */
#include "support/living_add_on.h"

#include <gtest/gtest.h>

#include "base/function_ref.h"
#include "catalogue/texts.h"
#include "command/pause.h"
#include "company/company_base.h"
#include "company/company_func.h"
#include "files/fileio.h"
#include "industry/industry.h"
#include "network/tick.h"
#include "newgrf/grf_config.h"
#include "newgrf/station_spec.h"
#include "road/road_cmd.h"
#include "saveload/saveload_func.h"
#include "saveload/state_hash.h"
#include "settings/switch_mode.h"
#include "station/roadstop_cmd.h"
#include "station/station.h"
#include "support/add_on.h"
#include "support/busy/business.h"
#include "support/busy_game.h"
#include "support/curious_player.h"
#include "support/fresh_game.h"
#include "support/scenery.h"
#include "support/sound_world.h"
#include "support/temp_directory.h"
#include "support/test_screen.h"
#include "vehicle/engine.h"
#include "vehicle/order_cmd.h"
#include "vehicle/road/roadveh.h"
#include "vehicle/vehicle_cmd.h"

namespace {

constexpr int YEAR = 365 * DAY_TICKS;

EngineID FindTram()
{
	for (const Engine *e : Engine::Iterate()) {
		if (e->type == VEH_ROAD && e->addon.local_id == 88 && e->addon.file != nullptr) return e->index;
	}
	return INVALID_ENGINE;
}

/** A tramway over flat land with a stop at each end, and two trams. */
void OpenTramway()
{
	constexpr int LENGTH = 12;
	constexpr StationToJoin NEW_ONE = {NEW_STATION, true};
	const ActAs company(COMPANY_FIRST);
	Randomizer dice;
	dice.SetSeed(1);
	const auto line_from = [](TileIndex tile) {
		return RoadLine{.end = tile + LENGTH, .type = ROADTYPE_TRAM, .whole = true}.Pack();
	};
	const TileIndex depot = FindTile(dice, [&](TileIndex tile) {
		for (TileIndex t = tile; t <= tile + LENGTH; t++) {
			if (TileX(tile) + LENGTH + 1 > MapMaxX() || GetTileSlope(t) != SLOPE_FLAT) return false;
		}
		return MayDo(CMD_BUILD_LONG_ROAD, tile + 1, line_from(tile));
	});
	ASSERT_NE(depot, INVALID_TILE);
	const RoadDepotToBuild tram_depot{DIAGDIR_SW, ROADTYPE_TRAM};
	ASSERT_TRUE(Do(CMD_BUILD_ROAD_DEPOT, depot, tram_depot.Pack()).Succeeded());
	ASSERT_TRUE(Do(CMD_BUILD_LONG_ROAD, depot + 1, line_from(depot)).Succeeded());
	const TileIndex stops[] = {depot + 3, depot + LENGTH - 2};
	for (const TileIndex tile : stops) {
		const RoadStopToBuild stop = {.drive_through = true, .road_types = ROADTYPES_TRAM, .join = NEW_ONE};
		ASSERT_TRUE(Do(CMD_BUILD_ROAD_STOP, tile, stop.Pack()).Succeeded());
	}
	for (int i = 0; i < 2; i++) {
		ASSERT_TRUE(Do(CMD_BUILD_ROAD_VEH, depot, VehicleToBuild{FindTram()}.Pack()).Succeeded());
		const VehicleID tram = _new_vehicle_id;
		for (const TileIndex tile : stops) {
			Order order;
			order.MakeGoToStation(Station::GetByTile(tile)->index);
			Do(CMD_INSERT_ORDER, 0, OrderToInsert{tram, Vehicle::Get(tram)->GetNumOrders(), order.Pack()}.Pack());
		}
		ASSERT_TRUE(Do(CMD_START_STOP_VEHICLE, 0, VehicleToStartStop{tram}.Pack()).Succeeded());
	}
}

class LivingAddOns : public testing::Test {
protected:
	void SetUp() override { this->Install(1); }
	void TearDown() override { _grfconfig.clear(); }

	void Install(int version) const { this->dir.Write("data/living.grf", MakeAddOn(LivingAddOn(version)).bytes); }

	std::unique_ptr<BusyGame> Begin() const
	{
		StartAfresh();
		_searchpaths[SP_AUTODOWNLOAD_DIR] = this->dir.path;
		ScanNewGRFFiles();
		FillGRFDetails(_grfconfig.emplace_back(std::make_unique<GRFConfig>("living.grf")).get(), false);
		auto game = std::make_unique<BusyGame>(BusyGame::Options{.map_side = 128, .companies = 2});
		EXPECT_EQ(_grfconfig[0]->status, GRF_STATUS_ACTIVATED);
		OpenTramway();
		return game;
	}

	void SaveAndLoad() const
	{
		this->Save();
		this->Load();
	}
	void Save() const { ASSERT_EQ(SaveOrLoad(this->dir.path + "game.sav", SL_SAVE, NO_DIRECTORY), SL_OK); }
	void Load() const
	{
		ASSERT_EQ(SaveOrLoad(this->dir.path + "game.sav", SL_LOAD, NO_DIRECTORY), SL_OK) << GetSaveLoadErrorString();
	}

	const TempDirectory dir;
};

/** Whether it all took part. */
void ExpectLife()
{
	int parts = 0;
	for (const RoadVehicle *v : RoadVehicle::Iterate()) parts += v->IsArticulatedPart();
	EXPECT_GT(parts, 0);
	int moving_stations = 0;
	for (const Station *st : Station::Iterate()) moving_stations += st->anim_triggers != 0 && st->time_since_load < 255;
	EXPECT_GT(moving_stations, 0);
	int64_t stored = 0;
	for (const Industry *i : Industry::Iterate()) stored += i->storage.Get(0);
	EXPECT_GT(stored, 200);
}

} // namespace

TEST_F(LivingAddOns, PlayTheSameGameWhoeverLooksOrLoads)
{
	constexpr int PARTS = 10;
	const auto play = [this](FunctionRef<void()> between) {
		const std::unique_ptr<BusyGame> game = this->Begin();
		const TestScreen screen("8bpp-optimized", 640, 480);
		SetLocalCompany(COMPANY_FIRST);
		for (int part = 0; part < PARTS; part++) {
			game->Run(2 * YEAR / PARTS);
			between();
		}
		ExpectLife();
		EXPECT_EQ(FindFault(), "");
		return StateHash();
	};
	const uint64_t plain = play([] {});
	const auto look = [] {
		const ViewPort map = WholeMap(ZOOM_OUT_8X);
		DrawView(map, map.width, map.height);
		LookAtEverything();
	};
	EXPECT_EQ(play(look), plain);
	EXPECT_EQ(play([this] { this->SaveAndLoad(); }), plain);
}

/** A game that has lost its add-on waits for its player, who may let it go on. */
TEST_F(LivingAddOns, AreDoneWithoutAndComeBack)
{
	constexpr int QUARTER = YEAR / 4;
	const auto play = [](int ticks) {
		while (ticks-- > 0) StateGameLoop();
	};
	this->Begin()->Run(QUARTER);
	this->Save();
	play(QUARTER);
	const uint64_t later = StateHash();

	const auto play_for_a_year = [&](StringID warning) {
		ScanNewGRFFiles();
		this->Load();
		EXPECT_EQ(_switch_mode_errorstr, warning);
		for (Company *c : Company::Iterate()) c->money = 1'000'000'000;
		_pause_mode = PM_UNPAUSED;
		const TestScreen screen("8bpp-optimized", 640, 480);
		for (int quarter = 0; quarter < 4; quarter++) {
			LookAtEverything();
			play(QUARTER);
		}
		EXPECT_EQ(FindFault(), "");
	};
	std::filesystem::remove(this->dir.path + "data/living.grf");
	play_for_a_year(TXT_NEWGRF_LOADED_MISSING);
	this->Install(2);
	play_for_a_year(TXT_NEWGRF_LOADED_COMPATIBLE);

	this->Install(1);
	ScanNewGRFFiles();
	this->Load();
	EXPECT_EQ(_pause_mode, PM_UNPAUSED);
	play(QUARTER);
	EXPECT_EQ(StateHash(), later);
}
