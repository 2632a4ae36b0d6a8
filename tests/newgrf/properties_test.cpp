/** Properties of things in add-ons: each reaches the game's record, and the next one is found behind it. */
#include "newgrf/properties.h"

#include <gtest/gtest.h>

#include <functional>
#include <optional>
#include <set>

#include "catalogue/texts/currency.h"
#include "catalogue/texts/newgrf.h"
#include "company/economy.h"
#include "industry/industrytype.h"
#include "map/bridge.h"
#include "map/snow_line.h"
#include "newgrf/file_numbers.h"
#include "newgrf/infrastructure.h"
#include "newgrf/override.h"
#include "newgrf/station_spec.h"
#include "newgrf/vehicles.h"
#include "rail/rail.h"
#include "settings/currency.h"
#include "sound/sound_pool.h"
#include "support/add_on/properties.h"
#include "support/add_on_game.h"
#include "town/house.h"
#include "vehicle/engine.h"
#include "viewport/sprite_layout.h"

namespace {

// One line of a test's table. Several rows may share a property to look at different members of
// the record or at different values, since each row gets an add-on of its own.
template <class Thing>
struct Row {
	std::string property; ///< with its value, as add-ons have it for two things
	// Null for a property whose value isn't looked at. Then only the property behind it shows that
	// it was read to its end.
	std::function<int64_t(const Thing &)> get;
	int64_t expected; ///< for the second one
};

/** What tests of a feature have in common. */
template <class Thing>
struct Feature {
	// Picks the properties of this feature from the list of all, so that those without a row are
	// found.
	add_on::Feature number;
	// Ends with an open line such as "house 0..1: substitute 4", because the row's property is
	// joined to it with a comma. It also has to define the two things where the game doesn't have
	// them yet.
	std::string begin;  ///< what stands in each file before the row's property
	std::string behind; ///< a property that every thing has, with the value 77
	// Read back in every row, so this property mustn't be one whose value a row can change.
	std::function<int64_t(const Thing &)> get_behind;
	// Called after each load, never kept from one row to the next, as the record can belong to a
	// file that the next load replaces.
	std::function<const Thing *()> find; ///< the second thing
};

// Makes a getter from the path to a member. The path is pasted as it stands, so it can hold an
// index or a comparison: OF(dollar.separator == ".") yields 1 or 0.
#define OF(path) [](const auto &thing) { return static_cast<int64_t>(thing.path); }

// Loads one small add-on per row and looks at the second of its two things, so that a value meant
// for the first, or read only once, is noticed. In the end it demands a row for each property of
// the feature.
template <class Thing>
void ExpectRecords(const Feature<Thing> &feature, const std::vector<Row<Thing>> &rows)
{
	// Takes what stands before the first space. A row "callback_mask 0 0x82, callback_mask_high 0
	// 0x10" therefore counts for callback_mask alone, and the second property needs a row where it
	// comes first.
	const auto get_name = [](const std::string &property) { return property.substr(0, property.find(' ')); };
	// The property behind has no row of its own but is checked in each, so it counts as told from
	// the start.
	std::set<std::string, std::less<>> told = {get_name(feature.behind)};
	const AddOnGame game;
	for (const Row<Thing> &row : rows) {
		SCOPED_TRACE(row.property);
		// The list outlives a row. Without this the add-on of the row before would still be in it,
		// while the find functions take file 0 for the row's own.
		_grfconfig.clear();
		// For a house this becomes "house 0..1: substitute 4, population 1 200,
		// remove_rating_decrease 77". A single value, like the 4 and the 77, goes to both things,
		// while "1 200" gives one to each.
		const GRFConfig &config =
			game.Use("add_on TEST \"\" \"\"\n" + feature.begin + ", " + row.property + ", " + feature.behind);
		game.Load();
		EXPECT_EQ(config.status, GRF_STATUS_ACTIVATED);
		// Looked up only now, after loading. If there is no such thing, the assertion leaves the
		// function, and neither the other rows nor the list of properties are checked.
		const Thing *thing = feature.find();
		ASSERT_NE(thing, nullptr);
		if (row.get != nullptr) {
			EXPECT_EQ(row.get(*thing), row.expected);
		}
		// Had the row's property been read a byte too short or too long, the reader would go on in
		// the wrong place, and this value would not arrive.
		EXPECT_EQ(feature.get_behind(*thing), 77);
		told.insert(get_name(row.property));
	}
	// A property added to the list without a row here makes the test of its feature fail, and the
	// message names it.
	for (const add_on::Property &property : add_on::AllProperties()) {
		EXPECT_TRUE(property.feature != feature.number || told.contains(property.name)) << property.name;
	}
}

// Gives the file's cargo numbers their meaning: 0 is PASS, 1 COAL, 2 MAIL and 3 GOOD. A number
// beyond the table, such as the 9 in a row for houses, stands for no cargo. It has to come before
// the things that use it.
constexpr char CARGOS[] = "global 0..3: cargo_table PASS COAL MAIL GOOD\n";
// What a row expects where it names a text. Each of these files defines one text, which gets the
// first number there is for texts of add-ons.
constexpr int64_t FIRST_TEXT = TXT_NEWGRF_TEXT;

} // namespace

TEST(Properties, OfHouses)
{
	// The substitute comes first because it is what defines a house; properties of a house that
	// nobody has defined are left out.
	const std::string begin = "text hut: any \"Hut\"\nhouse 0..1: substitute 4";
	// The 1 is the number that the file itself uses for its second house, not the one that the
	// game gives it.
	const Feature<HouseSpec> houses = {add_on::HOUSE, CARGOS + begin, "remove_rating_decrease 77",
		OF(remove_rating_decrease), [] { return FindSpec(_grf_files[0]->house_specs, 1); }};
	// Byte years count from 1920 up to 150: 0x96 is 150 and gives 2070, while 0x97 is past that
	// and means no end, 5000000. In animation_frames the top bit of 0x85 is the loop and the rest
	// is frame 5. Animation speeds are kept within 2 and 16. Classes are numbered as they turn up,
	// so 5 becomes 1 and 3 becomes 2. With "override 5" both houses claim house 5, and the first
	// one keeps it.
	const std::vector<Row<HouseSpec>> rows = {
		{"substitute 4 7", OF(substitute_type), 7},
		{"override 5", [](const HouseSpec &) { return HouseSpec::Get(5)->override_type; }, NEW_HOUSE_OFFSET},
		{"building_flags 9", OF(building_flags), BUILDING_1X1 | BUILDING_1X2},
		{"years 0x10 0x14 0x96 0x97", OF(min_year), 2070},
		{"years 0x10 0x14 0x96 0x97", OF(max_year), 5000000},
		{"population 1 200", OF(population), 200},
		{"mail_generation 1 2", OF(mail_generation), 2},
		{"passenger_acceptance 1 2", OF(cargo_acceptance[0]), 2},
		{"mail_acceptance 1 2", OF(cargo_acceptance[1]), 2},
		{"third_acceptance 1 2", OF(accepts_cargo[2]), 5},
		{"third_acceptance 1 2", OF(cargo_acceptance[2]), 2},
		{"third_acceptance 1 -2", OF(accepts_cargo[2]), 11},
		{"third_acceptance 1 -2", OF(cargo_acceptance[2]), 0}, // not in this climate
		{"removal_cost 1 2", OF(removal_cost), 2},
		{"building_name hut", OF(building_name), FIRST_TEXT},
		{"building_availability 0 0x8010", OF(building_availability), 0x8010},
		{"callback_mask 0 0x82", OF(addon.callback_mask), 0x82},
		{"callback_mask 0 0x82, callback_mask_high 0 0x10", OF(addon.callback_mask), 0x1082},
		{"callback_mask_high 0 0x10", OF(addon.callback_mask), 0x1000},
		{"processing_time 1 2", OF(processing_time), 2},
		{"random_colour 1 2 3 4 5 6 7 8", OF(random_colour[3]), 8},
		{"probability 1 2", OF(probability), 2},
		{"extra_flags 1 2", OF(extra_flags), HOUSE_IS_PROTECTED},
		{"animation_frames 1 0x85", OF(addon.animation.last_frame), 5},
		{"animation_frames 1 0x85", OF(addon.animation.loops), 1},
		{"animation_speed 5 1", OF(addon.animation.speed), 2},
		{"animation_speed 5 20", OF(addon.animation.speed), 16},
		{"class_id 5 3", OF(class_id), 2},
		{"accepts_cargo PASS COAL MAIL 0 MAIL COAL 9 0", OF(accepts_cargo[0]), 2},
		{"accepts_cargo PASS COAL MAIL 0 MAIL COAL 9 0", OF(accepts_cargo[1]), 1},
		{"accepts_cargo PASS COAL MAIL 0 MAIL COAL 9 0", OF(cargo_acceptance[2]), 0},
		{"accepts_cargo 255 255 255 255", OF(accepts_cargo[1]), CARGO_MAIL},
		{"minimum_life 1 2", OF(minimum_life), 2},
		{"unused_20 [1 2] [3]", nullptr, 0},
		{"min_year 0 1970", OF(min_year), 1970},
		{"max_year 0 1980", OF(max_year), 1980},
	};
	ExpectRecords(houses, rows);
}

TEST(Properties, OfIndustryTiles)
{
	// Two literals can't be joined with a plus, so one of them is made a std::string first.
	const Feature<IndustryTileSpec> tiles = {add_on::INDUSTRY_TILE,
		CARGOS + std::string("industry_tile 0..1: substitute 4"), "special_flags 77", OF(special_flags),
		[] { return FindSpec(_grf_files[0]->industry_tile_specs, 1); }};
	// An acceptance is a pair of cargo and amount, so the second tile gets MAIL and 5. In
	// animation_info the low byte is the last frame and the high byte the loop: 0x0107 gives 7 and
	// 1, and 0xFFFF means no animation. The speed of 200 is cut to 16.
	const std::vector<Row<IndustryTileSpec>> rows = {
		{"substitute 4 7", OF(substitute_gfx), 4}, // once and for all
		{"override 5", [](const IndustryTileSpec &) { return GetIndustryTileSpec(5)->override_gfx; },
			NEW_INDUSTRYTILEOFFSET},
		{"first_acceptance PASS 1 MAIL 5", OF(accepted_cargo[0]), CARGO_MAIL},
		{"first_acceptance PASS 1 MAIL 5", OF(acceptance[0]), 5},
		{"second_acceptance PASS 1 COAL 5", OF(accepted_cargo[1]), 1},
		{"third_acceptance PASS 1 COAL 5", OF(accepted_cargo[2]), 1},
		{"refused_slopes 0 0x21", OF(refused_slopes), 0x21},
		{"callback_mask 0 0x21", OF(addon.callback_mask), 0x21},
		{"animation_info 0xFFFF 0x0107", OF(addon.animation.exists), 1},
		{"animation_info 0 0xFFFF", OF(addon.animation.exists), 0},
		{"animation_info 0 0x0107", OF(addon.animation.last_frame), 7},
		{"animation_info 0 0x0107", OF(addon.animation.loops), 1},
		{"animation_speed 0 200", OF(addon.animation.speed), 16},
		{"animation_triggers 0 5", OF(addon.animation.triggers), 5},
	};
	ExpectRecords(tiles, rows);
}

TEST(Properties, OfIndustries)
{
	const std::string begin = "text mine: any \"Mine\"\nindustry 0..1: substitute 4";
	const Feature<IndustrySpec> industries = {add_on::INDUSTRY, CARGOS + begin, "minimal_cargo 77", OF(minimal_cargo),
		[] { return FindSpec(_grf_files[0]->industry_specs, 1); }};
	// Layouts are counted as well as read, since one that is dropped would leave no other trace.
	const auto count_layouts = [](const IndustrySpec &industry) { return industry.layouts.size(); };
	// Lists of fixed length are split between the two industries: of "PASS COAL MAIL PASS MAIL
	// COAL" the second gets the last three, so its third cargo is COAL, 1. "copy 2 0" adds layout
	// 0 of built-in industry 2, which makes two layouts with the one spelled out. When both claim
	// industry 5, the manager keeps the first claim, local number 0.
	const std::vector<Row<IndustrySpec>> rows = {
		{"substitute 4 7", OF(substitute_type), 4}, // once and for all
		{"override 5", OF(override_type), 5},
		{"override 5", [](const IndustrySpec &) { return _industry_mngr.override_local[5]; }, 0},
		{"layouts [[0 0 5]] [[0 0 5, 1 255 7] [copy 2 0]]", count_layouts, 2},
		{"layouts [[0 0 5]] [[0 0 5, 1 0 7] [copy 2 0]]", OF(layouts[0][1].gfx), 7},
		{"life_type 0 2", OF(life_type), INDUSTRYLIFE_ORGANIC},
		{"closure_text mine", OF(closure_text), FIRST_TEXT},
		{"production_up_text mine", OF(production_up_text), FIRST_TEXT},
		{"production_down_text mine", OF(production_down_text), FIRST_TEXT},
		{"cost_multiplier 1 2", OF(cost_multiplier), 2},
		{"produced_cargo PASS COAL MAIL GOOD", OF(produced_cargo[0]), CARGO_MAIL},
		{"accepted_cargo PASS COAL MAIL PASS MAIL COAL", OF(accepted_cargo[2]), 1},
		{"first_production_rate 1 2", OF(production_rate[0]), 2},
		{"second_production_rate 1 2", OF(production_rate[1]), 2},
		{"random_sounds [1 2 3] [4 5]", OF(random_sounds[1]), 5},
		{"conflicting_types 1 2 3 4 5 6", OF(conflicting_types[2]), 6},
		{"appear_creation 1 2", OF(appear_creation[0]), 2},
		{"appear_ingame 1 2", OF(appear_ingame[0]), 2},
		{"map_colour 1 2", OF(map_colour), 2},
		{"behaviour 1 0x20000", OF(behaviour), INDUSTRYBEH_CANCLOSE_LASTINSTANCE},
		{"new_industry_text mine", OF(new_industry_text), FIRST_TEXT},
		{"first_input_multiplier 1 2 3 0x1234", OF(input_cargo_multiplier[0][1]), 0x1234},
		{"second_input_multiplier 1 2 3 4", OF(input_cargo_multiplier[1][0]), 3},
		{"third_input_multiplier 1 2 3 4", OF(input_cargo_multiplier[2][1]), 4},
		{"name_text mine", OF(name_text), FIRST_TEXT},
		{"prospecting_chance 0 0x80000000", OF(prospecting_chance), 0x80000000},
		{"callback_mask 0 0x82", OF(addon.callback_mask), 0x82},
		{"callback_mask_high 0 0x10", OF(addon.callback_mask), 0x1000},
		{"removal_cost_multiplier 1 70000", OF(removal_cost_multiplier), 70000},
		{"station_name_text mine", OF(station_name_text), FIRST_TEXT},
	};
	ExpectRecords(industries, rows);
}

TEST(Properties, OfRailTypes)
{
	// The label is what brings a new rail type into being, so it stands in front. The type is
	// found by its label, because the numbers 4 and 5 only hold within the file.
	const Feature<RailtypeInfo> types = {add_on::RAIL_TYPE, "text rack: any \"Rack\"\nrail_type 4..5: label RACK TUBE",
		"speed_limit 77", OF(speed_limit), [] { return &_railtypes[GetRailTypeByLabel(LettersToNumber("TUBE"))]; }};
	// The game has four rail types of its own, 0 to 3; RACK becomes 4 and TUBE 5.
	constexpr RailTypes TUBE = 1 << 5;
	// A type is compatible with itself and has power on itself without saying so, hence TUBE in
	// both masks. ELRL and MONO add bits 1 and 2, which is 0b0110, and the unknown NONE adds
	// nothing. MGLV is bit 3.
	const std::vector<Row<RailtypeInfo>> rows = {
		{"label RACK TUBE", OF(label), LettersToNumber("TUBE")},
		{"toolbar_title rack", OF(texts[RTT_TOOLBAR_CAPTION]), FIRST_TEXT},
		{"menu_entry_text rack", OF(texts[RTT_MENU]), FIRST_TEXT},
		{"build_title rack", OF(texts[RTT_BUILD_CAPTION]), FIRST_TEXT},
		{"autoreplace_text rack", OF(texts[RTT_REPLACE]), FIRST_TEXT},
		{"new_engine_text rack", OF(texts[RTT_NEW_ENGINE]), FIRST_TEXT},
		{"compatible_types [RAIL] [ELRL NONE MONO]", OF(compatible_types), TUBE | 0b0110},
		{"powered_types [RAIL] [MGLV]", OF(powered_types), TUBE | 0b1000},
		{"type_flags 1 2", OF(type_flags), RTF_NO_LEVEL_CROSSING},
		{"curve_speed_factor 1 2", OF(curve_speed_factor), 2},
		{"graphics_offset 0 7", OF(graphics_offset), 164},
		{"cost_multiplier 1 300", OF(cost_multiplier), 300},
		{"acceleration_kind 1 2", OF(acceleration_kind), 2},
		{"map_colour 1 2", OF(map_colour), 2},
	};
	ExpectRecords(types, rows);
}

TEST(Properties, OfTheWholeGame)
{
	// Global properties belong to no single record, so this gathers the places they end up in and
	// lets them be tested like a thing.
	struct Globals {
		// The number of a global is an index into the table that its property fills; the second of
		// 0..1 is therefore currency 1.
		const CurrencySpec &dollar = _currency_specs[1];
		// Each load makes new files, so this reference is good only until the next one.
		const GRFFile &file = *_grf_files[0];
	};
	// Static, so that the pointer from the find function stays valid after it returns and the
	// lambda can use it without a capture. Members that are references can't be assigned anew,
	// which is why each row builds the object again with emplace.
	static std::optional<Globals> globals;
	// Add-ons give the rate in thousandths: 77000 is recorded as the 77 that is looked for.
	const Feature<Globals> feature = {add_on::GLOBAL, "text coin: any \"Coin\"\nglobal 0..1: euro_year 0",
		"currency_rate 0 77000", OF(dollar.rate), [] { return &globals.emplace(); }};
	// Multipliers only show once the prices have been computed again, so the getter does that
	// before it reads one.
	const auto get_rail_price = [](const Globals &) {
		RecomputePrices();
		return int64_t{_price[BPR_RAIL_BUILD]};
	};
	// A price multiplier of 8 changes nothing and each step doubles or halves. From 75, a
	// multiplier of 0 halves eight times, which leaves nothing and is raised to 1; 30 would double
	// 22 times but stops at 16, hence 75 << 16. In 0x012E the low byte is the character "." and
	// the high byte puts the sign behind. The \xA3 is a single byte that has to arrive as a proper
	// "£".
	const std::vector<Row<Globals>> rows = {
		{"price_multiplier 8 0", get_rail_price, 1},
		{"price_multiplier 8 30", get_rail_price, 75 << 16},
		{"cargo_table MAIL COAL", OF(file.cargo_list[1]), LettersToNumber("COAL")},
		{"rail_type_table RAIL MONO", OF(file.railtype_list[1]), LettersToNumber("MONO")},
		{"currency_name coin", OF(dollar.name), FIRST_TEXT},
		{"currency_name 0xD055", OF(dollar.name), TXT_CURRENCY_USD}, // there is no such text
		{"currency_options 0 0x012E", OF(dollar.symbol_pos), CSP_SUFFIX},
		{"currency_options 0 0x012E", OF(dollar.separator == "."), true},
		{"currency_options 0 0", OF(dollar.separator == ""), true},
		{"currency_prefix \"\" \"\\xA3\"", OF(dollar.prefix == "£"), true},
		{"currency_prefix \"\" \"€x\"", OF(dollar.prefix == "€x"), true},
		{"currency_suffix \"\" \"coin\"", OF(dollar.suffix == "coin"), true},
		{"euro_year 0 2002", OF(dollar.to_euro), 2002},
		{"snow_line [7]", [](const Globals &) { return IsSnowLineSet(); }, false}, // only for one thing
		{"engine_override OLD1 NEW1 OLD2 NEW2",
			[](const Globals &) { return ByteSwap(_grf_id_overrides[ByteSwap(LettersToNumber("OLD2"))]); },
			LettersToNumber("NEW2")},
	};
	ExpectRecords(feature, rows);
}

// Nonsense falls into two groups: some is skipped while the file stays active, and some disables
// the whole file with an error. Each case loads one file and checks both its status and its
// message.
TEST(Properties, ThatMakeNoSenseSwitchTheirFileOffOrAreLeftOut)
{
	// Stands for no error at all, so it must differ from each message in the table.
	constexpr StringID FINE = 0;
	// Many cases sit at a limit. Rail types 4 to 15 fill the twelve places left beside the four
	// built-in ones, and a thirteenth finds nothing left. A range is refused if its end is too
	// high, as in 511..512 for houses. Sounds 0 to 72 are built in, so 73 exists only once the
	// file has brought a sound, and with one sound 74 is still too high.
	const struct {
		const char *text;
		StringID error;
	} cases[] = {
		{"house 0: population 5", FINE}, // which nobody has defined
		{"house 0: substitute 110, population 5", FINE},
		{"house 300: substitute 4, population 5, override 3", FINE},
		{"house 511..512: population 5", TXT_NEWGRF_INVALID_ID},
		{"house 0: 0xFE 1", TXT_NEWGRF_UNKNOWN_PROPERTY},
		{"industry 0: substitute 37, layouts [[0 0 5]], life_type 1", FINE},
		{"industry 63..64: life_type 1", TXT_NEWGRF_INVALID_ID},
		{"industry_tile 300: substitute 4, override 3", FINE},
		{"industry_tile 511..512: override 1", TXT_NEWGRF_INVALID_ID},
		{"rail_type 4..15: label NEW4 NEW5 NEW6 NEW7 NEW8 NEW9 NEWA NEWB NEWC NEWD NEWE NEWF", FINE},
		{"rail_type 3..15: label NEW3 NEW4 NEW5 NEW6 NEW7 NEW8 NEW9 NEWA NEWB NEWC NEWD NEWE NEWF",
			TXT_NEWGRF_NOTHING_LEFT},
		{"rail_type 4: label 0", TXT_NEWGRF_INVALID_ID},
		{"rail_type 4: speed_limit 9", TXT_NEWGRF_INVALID_ID},
		{"rail_type 16: label TEST", TXT_NEWGRF_INVALID_ID},
		{"global 1: cargo_table COAL", TXT_NEWGRF_INVALID_ID},
		{"global 59..61: price_multiplier 9", FINE},
		{"global 200..300: currency_rate 9", FINE},
		{"global 0: 0x13 1", TXT_NEWGRF_UNKNOWN_PROPERTY},
		{"station 0: flags 1", TXT_NEWGRF_INVALID_ID}, // of no class
		{"station 255..256: station_class TEST", TXT_NEWGRF_INVALID_ID},
		{"canal 6..7: flag_bits 1", TXT_NEWGRF_INVALID_ID},
		{"bridge 12..13: speed 1", TXT_NEWGRF_INVALID_ID},
		{"sound 73: volume 1", TXT_NEWGRF_INVALID_ID}, // before there is one
		{"sounds: tone 440 100\nsound 74: volume 1", TXT_NEWGRF_INVALID_ID},
		{"train 0: 0x01 1", TXT_NEWGRF_UNKNOWN_PROPERTY},
		{"road_vehicle 0: 0x05 1", TXT_NEWGRF_UNKNOWN_PROPERTY},
	};
	const AddOnGame game;
	for (const auto &c : cases) {
		SCOPED_TRACE(c.text);
		_grfconfig.clear();
		const GRFConfig &config = game.Use(std::string("add_on TEST \"\" \"\"\n") + c.text);
		game.Load();
		// A file that is fine must be active, not merely free of errors.
		EXPECT_EQ(config.status, c.error == FINE ? GRF_STATUS_ACTIVATED : GRF_STATUS_DISABLED);
		// A missing error is turned into FINE, so one comparison covers both kinds of cases.
		EXPECT_EQ(config.error.has_value() ? config.error->message : FINE, c.error);
	}
}

// A substitute of 255 for a number that the game itself uses switches that house or industry off
// instead of defining a new one.
TEST(Properties, TakeBuiltInThingsOutOfTheGame)
{
	const AddOnGame game;
	game.Use("add_on TEST \"\" \"\"\nhouse 3..4: substitute 255\nindustry 2: substitute 255");
	game.Load();
	EXPECT_FALSE(_house_specs[3].enabled);
	// A neighbour outside the range 3..4 shows that no more than was asked for is switched off.
	EXPECT_TRUE(_house_specs[5].enabled);
	EXPECT_FALSE(_industry_specs[2].enabled);
	// Switching off must not leave an empty record of the file's own behind.
	EXPECT_TRUE(_grf_files[0]->house_specs.empty());
}

// The first snow line stays: had the second replaced it, lowest and highest would both be 30.
TEST(Properties, TellTheSnowLineOnce)
{
	const AddOnGame game;
	game.Use("add_on TEST \"\" \"\"\nglobal 0: snow_line [10 * 32 20]\nglobal 0: snow_line [30]");
	game.Load();
	EXPECT_EQ(LowestSnowLine(), 10);
	EXPECT_EQ(HighestSnowLine(), 20);
}

// Of six layouts five are dropped: the first puts two tiles on 0 0, two copy from an industry or a
// layout that doesn't exist, one has nothing but a 255, which is no tile to build, and one is
// empty.
TEST(Properties, OnlyLetIndustriesHaveLayoutsThatCanBeBuilt)
{
	const AddOnGame game;
	game.Use(R"(
		add_on TEST "" ""
		industry_tile 3: substitute 4
		industry 0: substitute 0
			layouts [[0 0 5, 1 0 6, 0 0 7] [copy 40 0] [copy 2 99] [0 0 255] [] [0 0 @3, 200 1 @9, -1 -2 255]]
	)");
	game.Load();
	const std::vector<IndustryLayout> &layouts = _grf_files[0]->industry_specs[0]->layouts;
	// Fatal, because the lines below read the first layout, which wouldn't be there.
	ASSERT_EQ(layouts.size(), 1u);
	// @3 is the file's own tile 3, the first new one in the game, so it gets
	// NEW_INDUSTRYTILEOFFSET. The file has no tile 9, and @9 ends up as 254. The 255 becomes the
	// check for water. Offsets may be as far as 200 or negative.
	const struct {
		int x;
		int y;
		IndustryGfx gfx;
	} tiles[] = {{0, 0, NEW_INDUSTRYTILEOFFSET}, {200, 1, 254}, {-1, -2, GFX_WATERTILE_SPECIALCHECK}};
	ASSERT_EQ(layouts[0].size(), std::size(tiles));
	for (size_t i = 0; i < std::size(tiles); i++) {
		EXPECT_EQ(layouts[0][i].offset.x, tiles[i].x);
		EXPECT_EQ(layouts[0][i].offset.y, tiles[i].y);
		EXPECT_EQ(layouts[0][i].gfx, tiles[i].gfx);
	}
}

namespace {

// Each type of vehicle keeps the number of its pictures in a part of its own, so the rows common
// to all types need this instead of OF. Aircraft are the default case.
uint8_t GetPictures(const Engine &e)
{
	switch (e.type) {
		case VEH_TRAIN: return e.rail.sprite_index;
		case VEH_ROAD: return e.road.sprite_index;
		case VEH_SHIP: return e.ship.sprite_index;
		default: return e.air.sprite_index;
	}
}

/** Tries the rows on two new vehicles, and those that all types have. `begin` is what the second one needs. */
void ExpectVehicles(add_on::Feature feature, const std::string &begin, std::vector<Row<Engine>> rows)
{
	// Relies on both enums giving the four vehicle types the same numbers; the result is also the
	// index into the names of features below.
	const VehicleType type = static_cast<VehicleType>(feature);
	// The built-in vehicles of a type have the numbers below this, so this one and the next are
	// new.
	const int first = _engine_counts[type];
	// Dates are days since year 0: 1920 starts at 701265, and five years with two leap days add
	// 1827, which gives 703092. Picture numbers are halved, so 3 becomes 1; 200 would be 100,
	// which no type has, and falls back to 0, while 253 is kept as it is. The cargo classes 3 are
	// passengers and mail, and disallowing class 1 takes passengers away again.
	const Row<Engine> common[] = {
		{"intro_date 1920-01-01 1925-01-01", OF(info.base_intro_date), 703092},
		{"long_intro_date 0 705000", OF(info.base_intro_date), 705000},
		{"long_intro_date 0 0xFFFFFFFF", OF(info.base_intro_date), 1826212500}, // in the last year
		{"decay_speed 1 2", OF(info.decay_speed), 2}, {"vehicle_life 1 2", OF(info.vehicle_life), 2},
		{"model_life 1 2", OF(info.model_life), 2}, {"early_retirement 1 -2", OF(info.early_retirement), -2},
		{"climates 0 3, refit_mask 1", OF(info.climates), 3}, {"climates 3 0", OF(info.climates), CLIMATE_NONE},
		{"load_amount 1 2", OF(info.load_amount), 2}, {"refit_mask 0 6", OF(info.refit_mask), 6},
		{"cargo_allowed 0 3", OF(info.refit_mask), 1 << CARGO_PASSENGERS | 1 << CARGO_MAIL},
		{"cargo_allowed 0 3, cargo_disallowed 0 1", OF(info.refit_mask), 1 << CARGO_MAIL},
		{"cargo_disallowed 0 1", OF(info.refit_mask), 0}, {"callback_mask 1 2", OF(addon.callback_mask), 2},
		{"extra_flags 1 2", OF(info.extra_flags), EF_USES_2CC},
		{"extra_flags 1 2", [](const Engine &) { return _loaded_newgrf_features.uses_2cc; }, true},
		{"list_order 300 " + std::to_string(first), OF(sort_position), first},
		{"sprite_index 1 253", [](const Engine &e) { return GetPictures(e); }, 253},
		{"sprite_index 1 3", [](const Engine &e) { return GetPictures(e); }, 1},
		{"sprite_index 1 200", [](const Engine &e) { return GetPictures(e); }, 0}, // there are fewer
	};
	// The rows are taken by value so that these can be added without touching the caller's table.
	rows.insert(rows.end(), std::begin(common), std::end(common));

	const std::string things = std::to_string(first) + ".." + std::to_string(first + 1);
	// The finder looks up file 0 when it is called, not here, since no file has been loaded yet.
	// It translates the file's number of the second vehicle into the game's.
	const Feature<Engine> vehicles = {feature, std::string(add_on::FEATURES[type].name) + ' ' + things + ": " + begin,
		"refit_cost 77", OF(info.refit_cost),
		[=] { return Engine::Get(GetNewEngineID(_grf_files[0].get(), type, first + 1)); }};
	ExpectRecords(vehicles, rows);
}

} // namespace

TEST(Properties, OfTrains)
{
	// Power decides between wagon and engine: 0 makes a wagon even with two heads, and power given
	// later makes an engine with a single head. Engine class 49 is electric and takes its rail
	// type along; 66 is past the last class and changes nothing. The weight is put together from
	// two bytes, 1 * 256 + 2 = 258, but a high byte of 5 is too much and is left out.
	const std::vector<Row<Engine>> rows = {
		{"railtype 0 2", OF(rail.railtype), RAILTYPE_MAGLEV},
		{"railtype 0 3", OF(rail.railtype), RAILTYPE_RAIL}, // there is no such number
		{"engine_class 0 40, railtype 0", OF(rail.railtype), RAILTYPE_ELECTRIC},
		{"engine_class 0 49", OF(rail.engine_class), EC_ELECTRIC},
		{"engine_class 0 49", OF(rail.railtype), RAILTYPE_ELECTRIC},
		{"engine_class 0 65", OF(rail.engine_class), EC_MAGLEV},
		{"engine_class 0 66", OF(rail.engine_class), EC_STEAM},
		{"ai_flag 1 2", OF(rail.ai_flag), 2},
		{"ai_rank 1 2", nullptr, 0},
		{"max_speed 1 300", OF(rail.max_speed), 300},
		{"max_speed 1 0xFFFF", OF(rail.max_speed), 0},
		{"power 1 300", OF(rail.power), 300},
		{"multihead 0 1", OF(rail.rail_kind), RAILVEH_MULTIHEAD},
		{"multihead 0 1, power 0", OF(rail.rail_kind), RAILVEH_WAGON},
		{"power 0, multihead 0", OF(rail.rail_kind), RAILVEH_WAGON},
		{"multihead 0 1, power 0, power 1", OF(rail.rail_kind), RAILVEH_SINGLEHEAD},
		{"running_cost 1 2", OF(rail.running_cost), 2},
		{"running_cost_price 0 0x4B3A", OF(rail.running_cost_price), 1},
		{"capacity 1 2", OF(rail.capacity), 2},
		{"cargo_type 0 1", OF(info.cargo_type), 1},
		{"cargo_type 0 30, refit_mask 6", OF(info.cargo_type), 1}, // the first that it can carry
		{"weight 1 2", OF(rail.weight), 2},
		{"weight_high 0 1, weight 1 2", OF(rail.weight), 258},
		{"weight_high 0 5", OF(rail.weight), 0},
		{"cost_factor 1 2", OF(rail.cost_factor), 2},
		{"wagon_power 1 300", OF(rail.wagon_power), 300},
		{"wagon_weight 1 2", OF(rail.wagon_weight), 2},
		{"tractive_effort 1 2", OF(rail.tractive_effort), 2},
		{"unused_20 1 2", nullptr, 0},
		{"length_reduction 1 2", OF(rail.length_reduction), 2},
		{"smoke_effect 1 2", OF(rail.smoke_effect), 2},
		{"user_bits 1 2", OF(rail.user_bits), 2},
	};
	// The second vehicle needs power to be an engine; the first has none and is a wagon.
	ExpectVehicles(add_on::TRAIN, "power 0 5", rows);
}

TEST(Properties, OfRoadVehicles)
{
	// road_max_speed counts in steps four times as large, so 100 becomes 400. It outranks
	// max_speed, even when that comes later in the file.
	const std::vector<Row<Engine>> rows = {
		{"max_speed 1 2", OF(road.max_speed), 2},
		{"road_max_speed 1 100, max_speed 1 2", OF(road.max_speed), 400},
		{"running_cost 1 2", OF(road.running_cost), 2},
		{"running_cost_price 0 0x4B3A", OF(road.running_cost_price), 1},
		{"capacity 1 2", OF(road.capacity), 2},
		{"cargo_type 0 1", OF(info.cargo_type), 1},
		{"cost_factor 1 2", OF(road.cost_factor), 2},
		{"sound_effect 1 2", OF(road.sound_effect), 2},
		{"power 1 2", OF(road.power), 2},
		{"weight 1 2", OF(road.weight), 2},
		{"tractive_effort 1 2", OF(road.tractive_effort), 2},
		{"air_drag 1 2", OF(road.air_drag), 2},
	};
	ExpectVehicles(add_on::ROAD_VEHICLE, "capacity 1", rows);
}

TEST(Properties, OfShips)
{
	// Whether a ship can be refitted is a yes or no, so 7 is recorded as 1.
	const std::vector<Row<Engine>> rows = {
		{"refittable 1 7", OF(ship.refittable), 1},
		{"cost_factor 1 2", OF(ship.cost_factor), 2},
		{"max_speed 1 2", OF(ship.max_speed), 2},
		{"cargo_type 0 1", OF(info.cargo_type), 1},
		{"capacity 1 300", OF(ship.capacity), 300},
		{"running_cost 1 2", OF(ship.running_cost), 2},
		{"sound_effect 1 2", OF(ship.sound_effect), 2},
		{"unused_14 1 2", nullptr, 0},
		{"unused_15 1 2", nullptr, 0},
	};
	ExpectVehicles(add_on::SHIP, "refittable 1", rows);
}

TEST(Properties, OfAircraft)
{
	// Speeds and accelerations are multiplied by 128 / 10: 37 gives 473, and 21 gives 268, of
	// which the low byte is 12. The plane's kind is put together from two properties that may come
	// in either order, but a helicopter is never large, so the second of "large 1, fixed_wing 1 0"
	// loses that.
	const std::vector<Row<Engine>> rows = {
		{"fixed_wing 0 7", OF(air.plane_kind), PLANE_FIXED_WING},
		{"large 1, fixed_wing 1 0", OF(air.plane_kind), PLANE_HELICOPTER},
		{"large 0 7, fixed_wing 1", OF(air.plane_kind), PLANE_FIXED_WING | PLANE_LARGE},
		{"cost_factor 1 2", OF(air.cost_factor), 2},
		{"max_speed 1 37", OF(air.max_speed), 473},
		{"acceleration 1 21", OF(air.acceleration), 12}, // only its low byte
		{"running_cost 1 2", OF(air.running_cost), 2},
		{"passenger_capacity 1 300", OF(air.passenger_capacity), 300},
		{"mail_capacity 1 2", OF(air.mail_capacity), 2},
		{"sound_effect 1 2", OF(air.sound_effect), 2},
	};
	ExpectVehicles(add_on::AIRCRAFT, "fixed_wing 0", rows);
}

TEST(Properties, OfStations)
{
	// A station exists once it has a class; without one, any other property would disable the
	// file.
	const Feature<StationSpec> stations = {add_on::STATION, "station 0..1: station_class TEST", "cargo_threshold 77",
		OF(cargo_threshold), [] { return FindSpec(_grf_files[0]->stations, 1); }};
	// TEST is the first class after the built-in ones and MORE the second, hence + 2. A layout of
	// 1x3 is stored under [0][2], each size less one, and when that size is given twice the later
	// one stays: its third tile is 4, not 6. Numbers above 16 bits, like 70000, have to survive in
	// the cargo mask.
	const std::vector<Row<StationSpec>> rows = {
		{"station_class TEST MORE", OF(sclass), STAT_CLASS_WAYP + 2},
		{"sprite_layouts [[ground 1012] [ground 0]] [[ground 1012, building @1 at 1 2 3 size 4 5 6] [ground 0]]",
			OF(renderdata[0].seq[0].size_z), 6},
		{"sprite_layouts [[ground 1012] [ground 0]] [[ground @3 recolour 775] [ground 0]]", OF(tiles), 2},
		{"sprite_layouts [[ground 1012]]", OF(tiles), 0}, // there is one for each axis
		{"copy_sprite_layouts 7", OF(tiles), 0},          // there is no such station
		{"callback_mask 1 2", OF(addon.callback_mask), 2},
		{"refused_platform_counts 1 2", OF(refused_platform_counts), 2},
		{"refused_lengths 1 2", OF(refused_lengths), 2},
		{"tile_layouts [1x1 0] [2x1 0 2, 1x3 2 4 6, 1x3 0 2 4]", OF(tile_layouts[0][2][2]), 4},
		{"tile_layouts [1x1 0] [2x1 0 2, 1x3 2 4 6]", OF(tile_layouts[1][0].size()), 2},
		{"copy_tile_layouts 7", OF(tile_layouts.size()), 0},
		{"pylons 1 2", OF(pylons), 2},
		{"cargo_trigger_mask 1 70000", OF(cargo_trigger_mask), 70000},
		{"flags 1 2", OF(flags), SSF_DIV_BY_STATION_SIZE},
		{"wires 1 2", OF(wires), 2},
		{"blocked 1 2", OF(blocked), 2},
		{"animation 0 0 7 1", OF(addon.animation.last_frame), 7},
		{"animation 0 0 7 1", OF(addon.animation.loops), 1},
		{"animation_speed 1 200", OF(addon.animation.speed), 16},
		{"animation_triggers 1 300", OF(addon.animation.triggers), 300},
	};
	ExpectRecords(stations, rows);
}

// Copies are taken from a station that already has its layouts, so station 0 is filled in before
// station 1 asks for them.
TEST(Properties, OfStationsCanBeThoseOfOthers)
{
	const AddOnGame game;
	game.Use(R"(
		add_on TEST "" ""
		station 0..1: station_class TEST
		station 0: sprite_layouts [[ground 1012] [ground 1011]], tile_layouts [2x1 0 2]
		station 1: copy_sprite_layouts 0, copy_tile_layouts 0
	)");
	game.Load();
	const StationSpec &copy = *_grf_files[0]->stations[1];
	EXPECT_EQ(copy.tiles, 2u);
	// The second sprite layout is compared, as a copy of just the first would pass for 1012 alone.
	EXPECT_EQ(copy.renderdata[1].ground.sprite, 1011u);
	EXPECT_EQ(copy.tile_layouts[1][0], (std::vector<uint8_t>{0, 2}));
}

TEST(Properties, OfCanals)
{
	// These records are built in, so nothing has to be defined first, and the second of 2..3 is
	// found by its fixed place.
	const Feature<WaterFeature> canals = {add_on::CANAL, "canal 2..3: flag_bits 0", "callback_mask 77",
		OF(addon.callback_mask), [] { return &_water_feature[CF_ICON]; }};
	ExpectRecords<WaterFeature>(canals, {{"flag_bits 1 2", OF(flag_bits), 2}});
}

TEST(Properties, OfBridges)
{
	const Feature<BridgeSpec> bridges = {add_on::BRIDGE, "text rope: any \"Rope\"\nbridge 2..3: min_length 0",
		"speed 77", OF(speed), [] { return GetBridgeSpec(3); }};
	// Number and modifier share one value in the record, so both are compared at once.
	constexpr int64_t TRANSPARENT = 2547 | SPRITE_MODIFIER_TRANSPARENT;
	// Byte years count from 1920, so 20 is 1940, but 0 stays 0; long years are taken as they are,
	// up to MAX_YEAR. For the second bridge "5 [2545 2546] [2547 transparent]" fills tables 5 and
	// 6. A short table is filled up with its last sprite, which is why place 31 holds 2546.
	// Starting at 6, the second table has no place and is dropped.
	const std::vector<Row<BridgeSpec>> rows = {
		{"avail_year 10 20", OF(avail_year), 1940}, {"avail_year 10 0", OF(avail_year), 0},
		{"long_avail_year 10 1850", OF(avail_year), 1850}, {"long_avail_year 10 0xFFFFFFFF", OF(avail_year), MAX_YEAR},
		{"min_length 1 2", OF(min_length), 2}, {"max_length 1 2", OF(max_length), 2}, {"price 1 2", OF(price), 2},
		{"long_price 1 300", OF(price), 300}, {"flags 0 1", OF(flags), BRIDGE_FLAG_NO_FAR_PILLARS},
		{"material rope", OF(material), FIRST_TEXT}, {"rail_name rope", OF(transport_name[0]), FIRST_TEXT},
		{"road_name rope", OF(transport_name[1]), FIRST_TEXT},
		{"sprite_table 0 [1] 5 [2545 2546] [2547 transparent]", OF(sprite_table[5][31].sprite), 2546},
		{"sprite_table 0 [1] 5 [2545 2546] [2547 transparent]", OF(sprite_table[6][0].sprite), TRANSPARENT},
		{"sprite_table 0 [1] 6 [2545 2546] [2547]", OF(sprite_table[6][31].sprite), 2546}, // there is no seventh
	};
	ExpectRecords(bridges, rows);
}

TEST(Properties, OfSounds)
{
	// Sounds of add-ons are put behind the built-in ones, so the last of all is the file's second.
	const auto get_file_sound = [] { return GetSound(static_cast<uint16_t>(GetNumSounds() - 1)); };
	// The two tones must come first: until the file has brought sounds, the numbers 73 and 74 are
	// invalid.
	const Feature<SoundEntry> sounds = {add_on::SOUND, "sounds: tone 440 100, tone 880 100\nsound 73..74: priority 0",
		"volume 77", OF(volume), get_file_sound};
	// With "override 4 5" the built-in sound 5 takes over the properties of the file's second
	// sound, so its priority becomes 2. An override of a sound that doesn't exist must leave the
	// file's own sound as it was.
	const std::vector<Row<SoundEntry>> rows = {
		{"priority 1 2", OF(priority), 2},
		{"priority 1 2, override 4 5", [](const SoundEntry &) { return GetSound(5)->priority; }, 2},
		{"override 200", OF(priority), 0}, // which isn't built in
	};
	ExpectRecords(sounds, rows);
}
