/** What becomes of the things in add-ons once all files were read. */
#include <gtest/gtest.h>

#include "catalogue/texts/newgrf.h"
#include "company/economy.h"
#include "industry/industrytype.h"
#include "newgrf/override.h"
#include "newgrf/vehicles.h"
#include "support/add_on_game.h"
#include "town/house.h"
#include "vehicle/engine.h"

TEST(LoadedAddOns, BuildHousesThatAreWhole)
{
	// A house of several tiles needs its other parts under the numbers that follow. If one is
	// missing, or has people of its own like the second in "population 9 1", only the first part
	// is disabled; the others stay enabled but of no use as a beginning.
	const struct {
		const char *houses;
		std::vector<bool> enabled; ///< by the file's numbers
	} cases[] = {
		{"house 0: substitute 4", {true}},
		{"house 0: substitute 4, building_flags 0x10", {false}},
		{"house 0..1: substitute 7 8", {true, true}}, // two tiles, as in the game
		{"house 0: substitute 7\nhouse 2: substitute 8", {false, false, true}},
		{"house 0..1: substitute 7 8, population 9 1", {false, true}},
		{"house 0..3: substitute 20 21 22 23", {true, true, true, true}}, // four tiles
		{"house 0..2: substitute 20 21 22", {false, true, true}},
		{"house 0: substitute 8, building_availability 0x1001", {false}},
	};
	const AddOnGame game;
	for (const auto &c : cases) {
		SCOPED_TRACE(c.houses);
		_grfconfig.clear();
		game.Use("add_on TEST \"\" \"\"\n" + std::string(c.houses));
		game.Load();
		const auto &specs = _grf_files[0]->house_specs;
		for (size_t i = 0; i < c.enabled.size(); i++) {
			// Numbers the file never defines, such as 1 between 0 and 2, have no spec at all and
			// count as disabled.
			EXPECT_EQ(specs[i] != nullptr && specs[i]->enabled, c.enabled[i]) << i;
		}
	}
}

TEST(LoadedAddOns, HaveAHouseForTheFirstYear)
{
	const AddOnGame game;
	game.Use("add_on TEST \"\" \"\"\nhouse 0..1: substitute 4, min_year 1951 1970");
	game.Load();
	// The earliest house of all is moved to year 0, so that towns have something to build in any
	// year. The one of 1970 keeps its date.
	EXPECT_EQ(HouseSpec::Get(NEW_HOUSE_OFFSET)->min_year, 0);
	EXPECT_EQ(HouseSpec::Get(NEW_HOUSE_OFFSET + 1)->min_year, 1970);
	EXPECT_EQ(HouseSpec::Get(13)->min_year, 0) << "another one of that year";
}

TEST(LoadedAddOns, BringIndustriesThatKnowEachOther)
{
	const AddOnGame game;
	// Each industry gets three values. Those from 0x80 on mean the file's own industries: 0x81 is
	// its number 1, 0x80 its number 0. The first one names the second before that is defined, so
	// such numbers can be resolved only after everything is read.
	game.Use("add_on TEST \"\" \"\"\nindustry 0..1: substitute 4, conflicting_types 1 255 0x81 1 255 0x80");
	game.Load();
	const IndustryType first = static_cast<IndustryType>(_industry_mngr.GetID(0, _grf_files[0]->grfid));
	const IndustryType second = static_cast<IndustryType>(_industry_mngr.GetID(1, _grf_files[0]->grfid));
	EXPECT_TRUE(_loaded_newgrf_features.has_newindustries);
	EXPECT_EQ(GetIndustrySpec(first)->conflicting_types[0], 1);
	EXPECT_EQ(GetIndustrySpec(first)->conflicting_types[1], 255);
	EXPECT_EQ(GetIndustrySpec(first)->conflicting_types[2], second);
	EXPECT_EQ(GetIndustrySpec(second)->conflicting_types[2], first);
}

TEST(LoadedAddOns, TellWhenThereIsNoRoomForAll)
{
	std::string texts;
	// Four blocks of 250 texts are 1000 for each file. Six files still fit into the 6144 places
	// there are, the seventh does not.
	for (const char *first : {"0xD000", "0xD100", "0xD200", "0xD300"}) {
		texts += std::string("text ") + first + ": any";
		for (int i = 0; i < 250; i++) texts += " \"text\"";
		texts += '\n';
	}
	const struct {
		std::string things;
		size_t files; ///< the last of them has no room
	} cases[] = {
		{"house 0..254: substitute 4", 2},
		{"industry 0..39: substitute 4", 2},
		{"industry_tile 0..254: substitute 4", 2},
		{texts, 7},
	};
	const AddOnGame game;
	for (const auto &c : cases) {
		SCOPED_TRACE(c.things.substr(0, 30));
		_grfconfig.clear();
		for (size_t i = 0; i < c.files; i++) {
			// Every file brings a notice of its own, so each has an error to look at. A file
			// without room must have its notice replaced, and the others must keep theirs.
			game.Use("add_on TES" + std::to_string(i) + " \"\" \"\"\nerror notice: any \"Have fun\" \"\"\n" + c.things);
		}
		game.Load();
		for (const auto &config : _grfconfig) {
			const bool has_room = config != _grfconfig.back();
			EXPECT_EQ(config->error.value().message, has_room ? 0 : TXT_NEWGRF_NO_ROOM) << config->filename;
		}
	}
}

TEST(LoadedAddOns, NeverBuildIndustriesOfTheTilesOfOthers)
{
	const AddOnGame game;
	// The first file takes 255 places for tiles, which leaves too few for all of the second: its
	// tile 0 gets one, its tile 200 does not.
	game.Use("add_on TES0 \"\" \"\"\nindustry_tile 0..254: substitute 0");
	game.Use("add_on TES1 \"\" \"\"\nindustry_tile 0..254: substitute 6\n"
			 "industry 0: substitute 1, layouts [[0 0 @0] [0 0 @200]]");
	game.Load();
	const std::vector<IndustryLayout> &layouts = _grf_files[1]->industry_specs[0]->layouts;
	// The layout with the missing tile is dropped whole; otherwise the industry would be built
	// with a tile that belongs to another file.
	ASSERT_EQ(layouts.size(), 1U) << "one without room for its tile";
	EXPECT_EQ(GetIndustryTileSpec(layouts[0][0].gfx)->addon.file, _grf_files[1].get());
}

/** OVER takes over the engines of BASE, and both have aircraft. */
TEST(LoadedAddOns, SetPricesForAllOrForTheirOwnVehicles)
{
	const std::string base = "add_on BASE \"\" \"\"\n";
	const std::string over = "add_on OVER \"\" \"\"\nglobal 0: engine_override OVER BASE\n";
	const std::string aircraft = "choose aircraft a: value 1\nuse aircraft 0: a\n";
	const std::string twice = "global 17: price_multiplier 9\n", four_times = "global 17: price_multiplier 10\n";
	// A file without aircraft sets the price for everybody; one that has aircraft sets it for its
	// own only. The takeover makes OVER and BASE share their prices in both directions, whichever
	// loads first. If both set one, the file loaded later wins: 9 means twice and 10 four times
	// the price, so the last case gives 2.
	const struct {
		std::string first;
		std::string second;
		int for_all;
		int for_base;
		int for_over;
	} cases[] = {
		{base + four_times, over, 4, 4, 4},
		{base + four_times + aircraft, "add_on OVER", 1, 4, 1},
		{base + four_times + aircraft, over, 1, 4, 4},
		{base + aircraft, over + four_times, 1, 4, 4},
		{over + four_times, base + aircraft, 1, 4, 4},
		{base + aircraft + twice, over + four_times, 1, 4, 4}, // the later one knows better
		{over + four_times, base + aircraft + twice, 1, 2, 2},
	};
	const AddOnGame game;
	RecomputePrices();
	// Taken before any file is loaded, as the measure for all cases.
	const Money usual = _price[BPR_AIRCRAFT_BUY];
	for (const auto &c : cases) {
		SCOPED_TRACE(c.first + c.second);
		_grfconfig.clear();
		game.Use(c.first);
		game.Use(c.second);
		game.Load();
		RecomputePrices();
		// Without a file this is the price for the game's own vehicles.
		const auto get_price = [](const GRFFile *file) { return GetPrice(BPR_AIRCRAFT_BUY, 1, file); };
		EXPECT_EQ(get_price(nullptr), usual * c.for_all);
		// The game keeps these names with their letters in the opposite order from
		// LettersToNumber.
		EXPECT_EQ(get_price(GetFileByGRFID(ByteSwap(LettersToNumber("BASE")))), usual * c.for_base);
		EXPECT_EQ(get_price(GetFileByGRFID(ByteSwap(LettersToNumber("OVER")))), usual * c.for_over);
	}
}

/** Whoever is told no cargo has the first one, and locomotives have no room for it. */
TEST(LoadedAddOns, SellNewLocomotives)
{
	const AddOnGame game;
	game.Use("add_on TEST \"\" \"\"\ntrain 116..117: climates 15, power 1000, cargo_type 0 255\n"
			 "train 118: climates 15, power 1000");
	game.Load();
	// Finds the engine by the file's number, since the game gives new engines places of its own.
	const auto get = [](uint16_t id) { return Engine::Get(GetNewEngineID(_grf_files[0].get(), VEH_TRAIN, id)); };
	EXPECT_EQ(get(116)->info.climates, 15);
	EXPECT_EQ(get(117)->info.climates, CLIMATE_NONE) << "it wants a cargo of its own, and there is none";
	EXPECT_EQ(get(118)->info.climates, 15);
	EXPECT_EQ(get(118)->GetRunningCost(), 0);
}
