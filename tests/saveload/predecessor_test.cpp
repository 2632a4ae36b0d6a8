/**
 * Games of the predecessor become games of today: what their files say is still so, and all goes on.
 */
#include <sstream>

#include <gtest/gtest.h>

#include "base/date_func.h"
#include "base/log.h"
#include "command/pause.h"
#include "company/company_base.h"
#include "network/tick.h"
#include "saveload/saveload_func.h"
#include "saveload/state_hash.h"
#include "support/game_state.h"
#include "support/generated_world.h"
#include "support/predecessor_game.h"
#include "support/sound_world.h"
#include "support/temp_directory.h"
#include "town/town.h"

namespace {

constexpr const char *KZO = R"(game KZO "The north coast")";
// The same game with room for more vehicles. It is held against the same lists as the plain one,
// so the extra room must not change what is loaded.
constexpr const char *KZO_WITH_PATCHES = R"(game KZO "The north coast" times 3)";
constexpr const char *KZQ = R"(game KZQ "The north coast")";

// Tests describe a game in text, have it packed into a file and load that over an empty world.
// What they find afterwards is therefore from the file, not left from a generated map.
class Predecessor : public GeneratedWorld {
protected:
	void SetUp() override
	{
		GeneratedWorld::SetUp();
		Generate(GW_EMPTY);
		_debug_ai_level = -1; // none is installed
	}

	SaveOrLoadResult Load(const PredecessorGame &game) const
	{
		return SaveOrLoad(this->home.Write("old.ss1", game.Pack()), SL_OLD_LOAD, NO_DIRECTORY);
	}

	/** Looks for lines in what the game tells of its state. */
	static void ExpectState(const char *lines)
	{
		// The line break in front lets the first line be found like the others, between two
		// breaks. Whole lines are compared this way: "PLYR 0 loan: 11000" would not pass for "PLYR
		// 0 loan: 110000".
		const std::string state = "\n" + GameState();
		std::istringstream expected(lines);
		// Skipping white space drops the indentation and the empty first line of the lists. After
		// the last line nothing is left to read, and the loop ends.
		for (std::string line; std::getline(expected >> std::ws, line);) {
			if (state.find("\n" + line + "\n") != std::string::npos) continue;
			// For the message, the field is looked up again by its name, up to and including the
			// colon and space. If "VEHS 6 speed: 51" is missing, this finds the line with the
			// speed that the vehicle has instead, or "nothing" if the field is not there at all.
			const size_t place = state.find("\n" + line.substr(0, line.find(": ") + 2));
			const std::string found = place == std::string::npos ? "nothing" : state.substr(place + 1);
			ADD_FAILURE() << line << "\nis " << found.substr(0, found.find('\n'));
		}
	}

	const TempDirectory home;
};

/** Of fields that have another value in each thing, or one that no other field has. */
constexpr const char *EIGHT_COMPANIES = R"(
	DATE _date: 741594
	DATE _date_fract: 3
	DATE _tick_counter: 4321
	DATE _cur_tileloop_tile: 1805
	DATE _disaster_delay: 30000
	DATE _cur_company_tick_index: 5
	ECMY cycle: 12
	ECMY interest_rate: 4
	ECMY inflation_amount: 2
	ECMY payment_inflation_amount: 1
	PATS vehicle.road_side: 1
	PATS difficulty.max_loan: 500000
	PATS difficulty.diff_level: 2
	PATS difficulty.quantity_sea_lakes: 3
	CITY 0 centre_tile: 20008
	CITY 0 custom_name: "Westport"
	CITY 0 ratings[0]: 100
	CITY 0 ratings[7]: 800
	CITY 0 pass_produced: 1001
	CITY 0 mail_produced: 1002
	CITY 0 pass_moved: 503
	CITY 0 mail_moved: 504
	CITY 0 pass_moved_last_month: 507
	CITY 0 mail_moved_last_month: 508
	CITY 0 pass_moved_share: 109
	CITY 0 mail_moved_share: 110
	CITY 0 growth_countdown: 7
	CITY 0 growth_interval: 9
	CITY 0 road_works_months: 1
	CITY 0 funding_months: 12
	CITY 1 custom_name: "Eastwick"
	CITY 1 ratings[7]: 18
	PLYR 0 custom_name: "North Rail"
	PLYR 0 custom_president_name: "A. Smith"
	PLYR 0 money: 1100001
	PLYR 0 loan: 110000
	PLYR 0 hq_tile: 6425
	PLYR 0 is_ai: 0
	PLYR 3 name_seed: 31
	PLYR 3 president_name_seed: 32
	PLYR 3 money_fraction: 33
	PLYR 3 cargo_types: 35
	PLYR 3 expenses_by_year[2]: 103
	PLYR 3 founding_year: 1954
	PLYR 3 history_count: 2
	PLYR 3 preview_block: 1
	PLYR 3 cur_quarter.income: 201
	PLYR 3 cur_quarter.expenses: 301
	PLYR 3 history[1].income: 203
	PLYR 3 history[1].expenses: 303
	PLYR 3 history[1].delivered_cargo: 403
	PLYR 3 history[1].performance: 503
	PLYR 7 custom_name: "South Ferries"
	PLYR 7 custom_president_name: "H. Smith"
	PLYR 7 money: 1800008
	PLYR 7 loan: 180000
	PLYR 7 last_build_tile: 20008
	PLYR 7 is_ai: 1
	STNN 0 sign_tile: 15915
	STNN 0 custom_name: "Westport North"
	STNN 0 train_area.tile: 15915
	STNN 0 train_area.w: 2
	STNN 0 train_area.h: 1
	STNN 0 time_since_load: 13
	STNN 0 time_since_unload: 14
	STNN 0 delete_counter: 1
	STNN 0 goods[0].rating: 201
	STNN 0 goods[0].last_age: 5
	STNN 0 goods[2].days_since_pickup: 8
	STNN 1 town: town 1
	STNN 1 owner: 0
	STNN 1 default_name: 24582
	STNN 15 owner: 7
	STNN 15 dock_tile: 25461
	STNN 15 default_name: 24596
	CAPA 1 count: 12
	CAPA 1 days_in_transit: 4
	CAPA 2 count: 11
	CAPA 2 source_station: 6
	CAPA 2 days_in_transit: 9
	DEPT 5 tile: 26162
	INDY 0 location.tile: 5150
	INDY 0 location.h: 3
	INDY 0 produced_waiting[0]: 41
	INDY 0 production_rate[0]: 15
	INDY 0 production_level: 16
	INDY 0 month_production[0]: 70
	INDY 0 month_transported[0]: 7
	INDY 0 last_month_transported_share[0]: 43
	INDY 0 last_month_production[0]: 80
	INDY 0 last_month_transported[0]: 8
	INDY 0 counter: 99
	SIGN 0 name: "Here be trains"
	SIGN 0 x: 800
	SIGN 0 y: 900
	SUBS 3 remaining: 7
	SUBS 3 dst: 1
	ENGN 0 intro_date: 712223
	ENGN 0 age: 960
	ENGN 0 reliability_start: 40000
	ENGN 0 reliability_max: 60000
	ENGN 0 reliability_final: 30000
	ENGN 0 phase1_months: 100
	ENGN 0 phase2_months: 2000
	ENGN 0 phase3_months: 300
	ORDL 7 first: order 18
	ORDR 18 next: order 19
	ORDR 19 dest: 13
	ORDR 19 next: none
	ORDR 22 type: 6
	ORDR 22 dest: 16
	VEHS 0 name: "Flying Smith"
	VEHS 0 next: vehicle 1
	VEHS 0 orders: order list 0
	VEHS 0 engine: 0
	VEHS 1 engine: 27
	VEHS 1 cargo_capacity: 36
	VEHS 6 owner: 3
	VEHS 6 unit_number: 4
	VEHS 2 tile: 16956
	VEHS 2 track_bits: 64
	VEHS 4 tile: 18010
	VEHS 4 track_bits: 64
	VEHS 6 tile: 19511
	VEHS 6 x_pos: 890
	VEHS 6 y_pos: 1221
	VEHS 6 direction: 5
	VEHS 6 drive_state: 8
	VEHS 6 frame: 10
	VEHS 6 status: 8
	VEHS 6 speed: 51
	VEHS 6 speed_fraction: 52
	VEHS 6 current_order.dest: 7
	VEHS 6 current_order_index: 1
	VEHS 6 dest_tile: 19063
	VEHS 6 last_station: 6
	VEHS 6 z_pos: 8
	VEHS 6 engine: 116
	VEHS 6 max_speed: 112
	VEHS 6 day_counter: 61
	VEHS 6 tick_counter: 62
	VEHS 6 breakdowns_since_service: 2
	VEHS 6 breakdown_chance: 63
	VEHS 6 age: 500
	VEHS 6 max_age: 7300
	VEHS 6 last_service_date: 741582
	VEHS 6 service_interval: 150
	VEHS 6 reliability: 50000
	VEHS 6 reliability_decay: 20
	VEHS 6 build_year: 2028
	VEHS 6 profit_this_year: 102400
	VEHS 6 profit_last_year: 358400
	VEHS 6 value: 5000
	VEHS 8 engine: 206
	VEHS 8 ship_state: 1
	VEHS 9 engine: 215
	VEHS 11 engine: 253
	VEHS 12 next: vehicle 13
	VEHS 14 kind: 4
	VEHS 14 subtype: 4
	VEHS 14 image: 2040
	VEHS 15 kind: 5
	VEHS 15 subtype: 13
)";

// Fields that the other program's list leaves out, such as the snow line, food and water, or that
// have another value there. Both games of KZO must show them.
constexpr const char *ONLY_IN_KZO = R"(
	DATE _trees_tick_ctr: 77
	PATS game_creation.snow_line: 56
	CITY 0 food_received: 13
	CITY 0 water_received_last_month: 16
	PLYR 0 share_owners[3]: 4
	PLYR 3 colour: 4
	PLYR 3 history[1].company_value: 603
	STNN 13 airport_type: 2
	INDY 0 random_colour: 4
	INDY 0 last_production_year: 2029
	ENGN 0 name: "Smith's Pride"
	VEHS 2 engine: 54
	VEHS 2 rail_type: 2
	VEHS 4 engine: 84
	VEHS 4 rail_type: 3
	tile 70,62: type 1 height 1 m1 0 m2 88 m3 c0 m4 c1 m5 41 m6 0 m7 0
)";

// Where both lists name a field, the value mostly differs: colour 11 here and 4 there, or rail
// type 0 and 3 for vehicle 4. A field that is the same for both programs belongs in
// EIGHT_COMPANIES.
constexpr const char *ONLY_IN_KZQ = R"(
	DATE _trees_tick_ctr: 255
	PLYR 3 colour: 11
	STNN 13 airport_type: 1
	INDY 0 random_colour: 11
	VEHS 2 engine: 55
	VEHS 2 rail_type: 2
	VEHS 4 rail_type: 0
)";

TEST_F(Predecessor, SavedWhatIsStillSo)
{
	constexpr struct {
		const char *game;
		const char *own_state;
	} PROGRAMS[] = {{KZO, ONLY_IN_KZO}, {KZO_WITH_PATCHES, ONLY_IN_KZO}, {KZQ, ONLY_IN_KZQ}};
	for (const auto &[game, own_state] : PROGRAMS) {
		SCOPED_TRACE(game);
		ASSERT_EQ(this->Load(MakeEightCompanies(game)), SL_OK) << GetSaveLoadErrorString();
		// Places in the list must fit together. A tile has 16 units a side and a row has 256
		// tiles: vehicle 6 at 890, 1221 is in column 890 / 16 = 55 and row 1221 / 16 = 76, which
		// gives tile 76 * 256 + 55 = 19511.
		ExpectState(EIGHT_COMPANIES);
		ExpectState(own_state);
	}
}

TEST_F(Predecessor, LeftGamesThatGoOn)
{
	// 366 days make a full year even if it is a leap year, so four quarters end on the way.
	constexpr int YEAR = 366 * DAY_TICKS;
	for (const char *game : {KZO, KZO_WITH_PATCHES, KZQ}) {
		SCOPED_TRACE(game);
		ASSERT_EQ(this->Load(MakeEightCompanies(game)), SL_OK) << GetSaveLoadErrorString();
		// The first loading converts the old file. Saving and loading the result in today's format
		// must then change nothing more, and the year below is played with that second copy.
		const std::string loaded = GameState();
		ASSERT_EQ(SaveOrLoad(this->home.path + "new.sav", SL_SAVE, NO_DIRECTORY), SL_OK);
		ASSERT_EQ(SaveOrLoad(this->home.path + "new.sav", SL_LOAD, NO_DIRECTORY), SL_OK) << GetSaveLoadErrorString();
		// Compared as a truth value, so that a failure does not print two whole states.
		EXPECT_TRUE(GameState() == loaded) << "saved again, it is the same game";

		const unsigned inhabitants[] = {Town::Get(0)->population, Town::Get(1)->population};
		// Time would not go on if the loaded game were paused.
		_pause_mode = PM_UNPAUSED;
		for (int tick = 0; tick < YEAR; tick++) StateGameLoop();
		EXPECT_GT(Town::Get(0)->population, inhabitants[0]);
		EXPECT_GT(Town::Get(1)->population, inhabitants[1]);
		// No company may have gone under in that year, and none may have joined.
		EXPECT_EQ(Company::GetNumItems(), 8u);
		for (const Company *c : Company::Iterate()) { // each has a single vehicle
			int cargo = 0;
			for (int quarter = 0; quarter < 4; quarter++) cargo += c->history[quarter].delivered_cargo;
			EXPECT_GT(cargo, 0) << c->custom_name;
		}
		EXPECT_EQ(FindFault(), "");
	}
}

TEST_F(Predecessor, HurtsNoRunningGameWithBrokenFiles)
{
	const uint64_t running = StateHash();
	// A refusal has three parts: the result is an error, there is a text for the player, and the
	// hash of the running game is what it was before the first attempt.
	const auto expect_refusal = [&](const std::string &file, const std::string &damage) {
		EXPECT_EQ(SaveOrLoad(this->home.Write("old.ss1", file), SL_OLD_LOAD, NO_DIRECTORY), SL_ERROR) << damage;
		EXPECT_FALSE(GetSaveLoadErrorString().empty()) << damage;
		EXPECT_EQ(StateHash(), running) << damage;
	};
	// Refusals are expected here in great number, so their messages are turned off.
	_debug_sl_level = _debug_oldloader_level = -1;
	const std::string sound = MakeEightCompanies(KZO).Pack();
	// With a title of 47 bytes and a sum of two, sizes up to 48 end within the title, 49 ends
	// right behind it, and the rest break off in the first packed bytes.
	for (size_t size = 0; size < 60; size++) expect_refusal(sound.substr(0, size), "cut at " + std::to_string(size));
	std::string other_title = sound;
	// One letter of the title changes, the o of "north" into a p, and its sum no longer fits.
	other_title[5]++;
	expect_refusal(other_title, "with another title");

	PredecessorGame endless = MakePredecessorGame(std::string(KZO) + " times 2 marked\nchunk 9:");
	// The chunk has no content, so its length is the last thing in the image. Low byte first, the
	// new one reads 0x7FFFFFFF, or 2,147,483,647 bytes.
	endless.image.replace(endless.image.size() - 4, 4, "\xFF\xFF\xFF\x7F");
	std::string file = endless.Pack();
	constexpr int RUNS = 5'000'000;
	// 0x80 is -128 as a signed byte and repeats the next one 1 + 128 times. The ten million bytes
	// added here unfold to 645 million zeros, still fewer than the chunk claims.
	for (int i = 0; i < RUNS; i++) file += {'\x80', '\0'}; // 129 zeros
	expect_refusal(file, "that unfolds to gigabytes");
}

} // namespace
