/**
 * What the pass after loading repairs, rebuilds and refuses.
 */
#include "saveload/after_load.h"

#include <csignal>

#include "catalogue/texts/newgrf.h"
#include "command/pause.h"
#include "grid/tilearea_type.h"
#include "industry/industry_gfx.h"
#include "industry/industrytype.h"
#include "map/clear_map.h"
#include "map/tunnel_map.h"
#include "network/tick.h"
#include "newgrf/grf_config.h"
#include "newgrf/reload.h"
#include "rail/rail.h"
#include "rail/rail_map.h"
#include "saveload/load_archive.h"
#include "saveload/load_crash.h"
#include "saveload/save_archive.h"
#include "saveload/saveload_func.h"
#include "settings/game_settings.h"
#include "station/station_map.h"
#include "support/complete_game.h"
#include "support/generated_world.h"
#include "support/slow_network.h"
#include "support/sound_world.h"
#include "support/temp_directory.h"
#include "town/house.h"
#include "town/town.h"
#include "town/town_func.h"
#include "vehicle/engine.h"
#include "vehicle/ship/ship.h"
#include "vehicle/train/train.h"

namespace {

// Puts a world into the global game state, writes it to a file in a temporary directory, reads it
// back and looks at the same globals again. The fixture's SaveAndLoad() does the round trip for
// the tests that need the whole pass. The other tests call a single step of the pass on state in
// memory, such as ConnectMultiheadedTrains() or AfterLoadStationTiles(), where a whole game would
// hide the result. All of them share the global map, pools and settings, so whatever a test swaps
// or adds there stays until something puts it back.
class LoadedGames : public GeneratedWorld {
protected:
	SaveOrLoadResult SaveAndLoad() const
	{
		const std::string file = this->home.path + "game.sav";
		// A failed save is reported but doesn't end the test; the result of the load is what the
		// caller compares.
		EXPECT_EQ(SaveOrLoad(file, SL_SAVE, NO_DIRECTORY), SL_OK);
		return SaveOrLoad(file, SL_LOAD, NO_DIRECTORY);
	}

	TempDirectory home;
};

TEST_F(LoadedGames, NeedATown)
{
	Generate(GW_EMPTY);
	// Nothing is placed in the empty world, so the load ends with SL_REINIT, and the error text
	// has to name the reason.
	EXPECT_EQ(this->SaveAndLoad(), SL_REINIT);
	EXPECT_NE(GetSaveLoadErrorString().find("There is no town"), std::string::npos);
}

TEST_F(LoadedGames, WriteNumbersAsBefore)
{
	Generate();
	// Without a town the load would end with SL_REINIT, as in NeedATown, before anything else
	// could be compared.
	Town::Create(TileXY(20, 20));
	// No separator at all and a given one must both survive. A missing one must not come back as
	// an empty string, which would be a setting of its own.
	_settings_game.locale.digit_group_separator.reset();
	_settings_game.locale.digit_group_separator_currency = "'";
	EXPECT_EQ(this->SaveAndLoad(), SL_OK);
	EXPECT_EQ(_settings_game.locale.digit_group_separator, std::nullopt);
	EXPECT_EQ(_settings_game.locale.digit_group_separator_currency, "'");
}

TEST_F(LoadedGames, KnowTheirTunnels)
{
	Generate(GW_EMPTY);
	Town::Create(TileXY(20, 20));
	const TileIndex hill = TileXY(31, 32);
	// These are the four corners of the tile hill, so it becomes a raised flat tile with the
	// tunnel's ends at x = 30 and x = 32 on both sides of it.
	for (TileIndex tile : TileArea(hill, 2, 2)) SetTileHeight(tile, 2);
	MakeRailTunnel(hill - 1, OWNER_NONE, DIAGDIR_SW, RAILTYPE_RAIL);
	MakeRailTunnel(hill + 1, OWNER_NONE, DIAGDIR_NE, RAILTYPE_RAIL);
	EXPECT_EQ(this->SaveAndLoad(), SL_OK);
	// The tile between the ends has been given nothing but heights, and still the query must find
	// the tunnel there after loading.
	EXPECT_TRUE(IsTunnelInWay(hill, TILE_HEIGHT));
}

TEST_F(LoadedGames, WarnOfMissingAddOns)
{
	// Run before each of the two loads, since a load replaces the world and the list of add-ons
	// that the test has prepared.
	const auto add_unknown = [] {
		Generate();
		Town::Create(TileXY(20, 20));
		_grfconfig.push_back(std::make_unique<GRFConfig>("lost.grf"));
		_grfconfig.back()->grfid = 0x1234;
	};
	add_unknown();
	EXPECT_EQ(this->SaveAndLoad(), SL_OK);
	EXPECT_EQ(_pause_mode, PM_PAUSED_ERROR);
	EXPECT_EQ(_load_warning, TXT_NEWGRF_LOADED_MISSING);

	add_unknown();
	// While this object lives, the same missing add-on gets another answer. Alone, the game loads,
	// but paused and with a warning; in a network the load is refused.
	const SlowNetwork network;
	EXPECT_EQ(this->SaveAndLoad(), SL_REINIT) << "all players must have the same";
}

/** The types of rails are known by their labels, whatever their numbers are now. */
TEST(RailLabels, KeepRailsWhatTheyWere)
{
	const TileIndex tile = TileXY(5, 5);
	MakeRailNormal(tile, COMPANY_FIRST, TRACK_BIT_X, RAILTYPE_MONORAIL);
	Payload payload;
	SaveArchive save(payload);
	// Only the table of labels goes into the payload. The tile stays in the map and keeps the
	// number of monorails.
	save.Save(_labelmaps_chunk_handlers);
	save.End();

	// From here on the saved label of monorails belongs to the number RAILTYPE_MAGLEV, so the pass
	// has to give the tile that number.
	std::swap(_railtypes[RAILTYPE_MONORAIL].label, _railtypes[RAILTYPE_MAGLEV].label);
	LoadArchive load(payload);
	load.FindChunks();
	load.LoadChunks();
	AfterLoadLabelMaps();
	// The table is global, so it gets its usual order back. The tile keeps the number that it was
	// given in between.
	std::swap(_railtypes[RAILTYPE_MONORAIL].label, _railtypes[RAILTYPE_MAGLEV].label);
	EXPECT_EQ(GetRailType(tile), RAILTYPE_MAGLEV);
}

/** Two engines with their rear heads, one inside the other: A B b a. */
std::vector<Train *> MakeHeads(TrainSubtype leader)
{
	std::vector<Train *> heads;
	// An engine carries TS_ENGINE and a rear head doesn't. Only the first vehicle also gets the
	// leader's flag, which decides whether this is a free chain or a train.
	for (const int subtype : {leader | TS_ENGINE, int{TS_ENGINE}, 0, 0}) {
		heads.push_back(Train::Create());
		heads.back()->subtype = static_cast<uint8_t>(subtype | TS_MULTIHEADED);
		heads.back()->sprite_set = 10;
	}
	// Three links join four vehicles; the last one keeps the end of the chain.
	for (int i = 0; i < 3; i++) heads[i]->next = heads[i + 1];
	return heads;
}

TEST(TwoHeads, FindEachOther)
{
	const std::vector<Train *> free = MakeHeads(TS_FREE_WAGON);
	const std::vector<Train *> train = MakeHeads(TS_FRONT);
	Train *wreck = Train::Create(); // whose rear has been removed
	wreck->subtype = TS_FRONT | TS_ENGINE | TS_MULTIHEADED;
	// The wreck has no second head to be paired with. It must keep its flag all the same, because
	// its price depends on it.
	wreck->status = VS_CRASHED;
	ConnectMultiheadedTrains();
	EXPECT_TRUE(wreck->IsMultiheaded()) << "it costs half as much as a whole train";
	// In a free chain the heads pair like brackets: A at place 0 with a at place 3, and B at 1
	// with b at 2.
	EXPECT_EQ(free[0]->partner_head, free[3]);
	EXPECT_EQ(free[1]->partner_head, free[2]);

	/* A train takes the next one: the second engine becomes a rear head, and the first rear head an engine. */
	EXPECT_EQ(train[0]->partner_head, train[1]);
	EXPECT_EQ(train[2]->partner_head, train[3]);
	EXPECT_TRUE(train[1]->IsRearDualheaded());
	// The sprites of a rear head follow those of its engine by one. The engine that becomes a rear
	// head goes from 10 to 11, and the rear head that becomes an engine from 10 to 9.
	EXPECT_EQ(train[1]->sprite_set, 11);
	EXPECT_TRUE(train[2]->IsEngine());
	EXPECT_EQ(train[2]->sprite_set, 9);
	for (const auto &heads : {free, train}) {
		for (Train *head : heads) head->next = nullptr;
	}
}

/** What some games brought about, and nothing else depends on. */
TEST_F(LoadedGames, ArePutRightWhereThatHurtsNobody)
{
	// Serves as the number of an industry and of a depot, neither of which the game has.
	constexpr uint16_t NOBODY = 50'000;
	PlayCompleteGame();
	// The search has no end of its own, so the complete game must contain a field; in the same way
	// it must contain a ship below.
	TileIndex field = 0;
	while (!IsTileType(field, MP_CLEAR) || !IsClearGround(field, CLEAR_FIELDS)) field++;
	SetIndustryIndexOfField(field, NOBODY);
	Ship *ship = *Ship::Iterate().begin();
	// Loading makes the vehicles anew. The number still finds the ship afterwards, while the
	// pointer must not be used again.
	const VehicleID index = ship->index;
	ship->current_order.MakeGoToDepot(NOBODY, ODTF_MANUAL);
	// One past the last order, as valid places end at GetNumOrders() - 1. Loading has to begin
	// again at 0.
	ship->current_order_index = ship->GetNumOrders();

	ASSERT_EQ(this->SaveAndLoad(), SL_OK) << GetSaveLoadErrorString();
	EXPECT_EQ(GetIndustryIndexOfField(field), INVALID_INDUSTRY);
	EXPECT_TRUE(Ship::Get(index)->current_order.IsType(OT_DUMMY));
	EXPECT_EQ(Ship::Get(index)->current_order_index, 0);
}

TEST_F(LoadedGames, HaveNoHalfHouses)
{
	Generate(GW_EMPTY);
	Town *t = Town::Create(TileXY(20, 20));
	// The four parts of the house have consecutive numbers from large on: the northern tile, then
	// y + 1, x + 1 and both.
	HouseID large = 0;
	while ((HouseSpec::Get(large)->building_flags & BUILDING_2X2) == 0) large++;
	const auto build = [&](unsigned x, unsigned y, HouseID part) {
		MakeHouseTile(TileXY(x, y), t->index, 0, TOWN_HOUSE_COMPLETED, large + part, 0, 0);
	};
	// Both houses get three of their four parts; only the one at x = 40 is completed below.
	for (const unsigned x : {30, 40}) {
		build(x, 30, 0);
		build(x, 31, 1);
		build(x + 1, 30, 2);
	}
	build(41, 31, 3);
	UpdateHousesAndTowns();
	EXPECT_FALSE(IsTileType(TileXY(30, 30), MP_HOUSE) || IsTileType(TileXY(30, 31), MP_HOUSE));
	EXPECT_FALSE(IsTileType(TileXY(31, 30), MP_HOUSE));
	EXPECT_TRUE(IsTileType(TileXY(40, 30), MP_HOUSE));
	// The three loose parts are gone, and the four parts of the other house count as a single
	// house.
	EXPECT_EQ(t->house_count, 1u);
	EXPECT_GT(t->population, 0u);
}

TEST(LoadCrashes, AreExplained)
{
	// Runs in the child process that EXPECT_EXIT starts, so neither the signal nor the handlers
	// touch the other tests. After the message the process still has to die by the same signal.
	const auto crash = [] {
		std::signal(SIGFPE, SIG_DFL); // sanitizers have answers of their own
		const LoadCrashGuard guard;
		std::raise(SIGFPE);
	};
	EXPECT_EXIT(crash(), testing::KilledBySignal(SIGFPE), "caused Quarvex to crash.\nThis is probably caused by");
	_grfconfig.push_back(std::make_unique<GRFConfig>("lost.grf"));
	_grfconfig.back()->status = GRF_STATUS_NOT_FOUND;
	// The text is a regular expression, so the dots around the file name stand for any character.
	// The id is all zeros because none was set.
	EXPECT_EXIT(crash(), testing::KilledBySignal(SIGFPE), "NewGRF 00000000 .lost.grf. not found; checksum");
}

/** An add-on that came later may draw the rig anew. */
TEST(OilRigs, KeepTheirStationsWhateverTheyLookLike)
{
	PlayCompleteGame();
	const auto count_rigs = [] {
		int rigs = 0;
		for (TileIndex tile = 0; tile < MapSize(); tile++) rigs += IsOilRigTile(tile);
		return rigs;
	};
	const int rigs = count_rigs();
	EXPECT_GT(rigs, 0);
	// Only the look of this tile changes, to a number from the range of add-ons. Rigs must not be
	// recognised by their look, or the count would drop.
	_industry_tile_specs[GFX_RIG_HELIPAD].override_gfx = NEW_INDUSTRYTILEOFFSET;
	AfterLoadStationTiles();
	EXPECT_EQ(count_rigs(), rigs);
}

/** An add-on that is switched on or off in the running game may make trams of buses, wherever they are just then. */
TEST(RunningGames, GoOnWhenBusesBecomeTrams)
{
	PlayCompleteGame();
	// Each round flips the flag, so an even number of rounds leaves every engine as it was.
	for (int change = 0; change < 10; change++) {
		for (Engine *e : Engine::Iterate()) {
			if (e->type == VEH_ROAD) e->info.extra_flags ^= EF_ROAD_TRAM;
		}
		AfterLoadVehicles(false);
		// The vehicles move on between two changes, so each change meets them in other places.
		for (int i = 0; i < 500; i++) StateGameLoop();
		ASSERT_EQ(FindFault(), "");
	}
	ReloadNewGRFData();
	ASSERT_EQ(FindFault(), "");
}

} // namespace
