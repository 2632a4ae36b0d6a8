/**
 * The built-in types of industries, and the looks of their tiles.
 *
 * Saved games and add-ons know both by number, so the rows stay where they are. Cargos are slots, which each climate
 * fills in its own way: the types of a climate make and take what its slots hold.
 */
#include <algorithm>
#include <array>

#include "catalogue/sounds.h"
#include "catalogue/texts/common.h"
#include "catalogue/texts/industry.h"
#include "catalogue/texts/news.h"
#include "industry/industrytype.h"
#include "newgrf/override.h"
#include "settings/game_rules.h"

namespace {

#include "catalogue/industry_layouts.inc"

// One bit for each climate, so that a type can belong to several; ResetIndustries tests the bit of
// the current climate.
constexpr uint8_t IN_TEMPERATE = 1 << CLIMATE_TEMPERATE;
constexpr uint8_t IN_ARCTIC = 1 << CLIMATE_ARCTIC;
constexpr uint8_t IN_TROPIC = 1 << CLIMATE_TROPIC;
constexpr uint8_t IN_TOYLAND = 1 << CLIMATE_TOYLAND;

/** A cargo or a type of industry, in lists that may have fewer than the most. */
struct Number {
	// The value of an empty entry. MakeSpec copies it unchanged into accepted_cargo and
	// conflicting_types, so it must be what their readers take for an empty slot.
	uint8_t value = 255;
};

// A cargo with rate 0 does not come by the passing of time: processing types make it from what is
// delivered, and the lumber mill gets it from felled trees. An output that a row leaves out has no
// cargo at all.
struct Output {
	CargoID cargo = INVALID_CARGO;
	uint8_t rate = 0; ///< units every 256 ticks
};

/** What distinguishes a type; most have the usual values for the rest. */
struct BuiltInType {
	uint8_t climates;
	IndustryPlacementCheck check = CHECK_NOTHING;
	Output produces[INDUSTRY_NUM_OUTPUTS];
	Number accepts[INDUSTRY_NUM_INPUTS];
	IndustryLifeType life = INDUSTRYLIFE_BLACK_HOLE;
	IndustryBehaviour behaviour = INDUSTRYBEH_NONE;
	// These are row numbers of BUILT_IN_TYPES. The relation is not completed from the other side:
	// the oil well names the refinery, 4, while the refinery names only the oil rig, 5. A conflict
	// meant for both has to stand in both rows.
	Number conflicts[3];                   ///< types that stay away from it
	// Indexed by climate in the order temperate, arctic, tropic, toyland, and 0 where a row stops
	// early: {0, 2} means weight 2 in the arctic climate and none elsewhere. The lumber mill has
	// no weight in either list.
	uint8_t in_play[CLIMATE_END] = {};     ///< weight among the types that open by themselves
	uint8_t at_creation[CLIMATE_END] = {}; ///< weight among those of a new world
	uint8_t cost;
	// MoveCargo sends nothing until more than this waits: a forest with its 30 keeps 30 units
	// back, and sends all 31 once there is one more.
	uint8_t minimal_cargo = 5;
	// Becomes prospecting_chance. The default is the top of the 32-bit range; 0xB3333333, as the
	// coal mine has, is 0.7 of it.
	uint32_t prospecting = 0xFFFFFFFF;
	uint8_t colour; ///< on the small map
	// AnnounceNewIndustry fills this text with the name of the type and then the town, so a
	// replacement must take its parameters in that order.
	StringID opens = TXT_NEWS_INDUSTRY_BUILT;
	StringID closes = TXT_NEWS_INDUSTRY_CLOSES;
	StringID up = TXT_NEWS_PRODUCTION_UP;
	StringID down = TXT_NEWS_PRODUCTION_DOWN;
	// PlayAmbientSound picks one of these at random; a type without sounds stays silent.
	std::vector<uint8_t> sounds = {};
};

// This number and the next are positions in BUILT_IN_TYPES. MakeSpec treats both types differently
// from the others, so they must keep pointing at the rows of the oil rig and the first bank.
constexpr IndustryType OIL_RIG = 5;
constexpr IndustryType BANK_TEMPERATE = 12;

/* clang-format off */
const BuiltInType BUILT_IN_TYPES[] = {
	/* coal mine */
	{.climates = IN_TEMPERATE | IN_ARCTIC, .produces = {{1, 15}}, .life = INDUSTRYLIFE_EXTRACTIVE,
		.behaviour = INDUSTRYBEH_CAN_SUBSIDENCE, .conflicts = {1}, .in_play = {2, 3}, .at_creation = {8, 8},
		.cost = 210, .prospecting = 0xB3333333, .colour = 215, .up = TXT_NEWS_PRODUCTION_UP_COAL},
	/* power station */
	{.climates = IN_TEMPERATE | IN_ARCTIC, .accepts = {1}, .conflicts = {0}, .in_play = {2, 2},
		.at_creation = {5, 5}, .cost = 240, .colour = 184},
	/* sawmill */
	{.climates = IN_TEMPERATE, .produces = {{5, 0}}, .accepts = {7}, .life = INDUSTRYLIFE_PROCESSING,
		.conflicts = {3}, .in_play = {2}, .at_creation = {5}, .cost = 224, .colour = 194,
		.closes = TXT_NEWS_INDUSTRY_CLOSES_SUPPLIES, .sounds = {SND_SAWMILL}},
	/* forest */
	{.climates = IN_TEMPERATE | IN_ARCTIC, .check = CHECK_FOREST, .produces = {{7, 13}},
		.life = INDUSTRYLIFE_ORGANIC, .conflicts = {2, 14}, .in_play = {3, 4}, .at_creation = {5, 5},
		.cost = 200, .minimal_cargo = 30, .prospecting = 0xBFFFFFFF, .colour = 86,
		.opens = TXT_NEWS_INDUSTRY_PLANTED, .down = TXT_NEWS_PRODUCTION_DOWN_PESTS},
	/* oil refinery */
	{.climates = IN_TEMPERATE | IN_ARCTIC | IN_TROPIC, .check = CHECK_REFINERY, .produces = {{5, 0}},
		.accepts = {3}, .life = INDUSTRYLIFE_PROCESSING, .behaviour = INDUSTRYBEH_AIRPLANE_ATTACKS,
		.conflicts = {5}, .in_play = {2, 2, 2}, .at_creation = {4, 4, 4}, .cost = 244, .colour = 191,
		.closes = TXT_NEWS_INDUSTRY_CLOSES_SUPPLIES},
	/* oil rig */
	{.climates = IN_TEMPERATE, .check = CHECK_OIL_RIG, .produces = {{3, 15}, {0, 2}},
		.life = INDUSTRYLIFE_EXTRACTIVE,
		.behaviour = INDUSTRYBEH_BUILT_ONWATER | INDUSTRYBEH_AFTER_1960 | INDUSTRYBEH_AI_AIRSHIP_ROUTES,
		.conflicts = {4}, .in_play = {6}, .cost = 240, .prospecting = 0x99999999, .colour = 152,
		.up = TXT_NEWS_PRODUCTION_UP_OIL},
	/* factory */
	{.climates = IN_TEMPERATE, .produces = {{5, 0}}, .accepts = {4, 6, 9}, .life = INDUSTRYLIFE_PROCESSING,
		.behaviour = INDUSTRYBEH_CHOPPER_ATTACKS, .conflicts = {9, 8}, .in_play = {2}, .at_creation = {5},
		.cost = 208, .colour = 174, .closes = TXT_NEWS_INDUSTRY_CLOSES_SUPPLIES,
		.sounds = {SND_FACTORY_MACHINES}},
	/* printing works */
	{.climates = IN_ARCTIC, .produces = {{5, 0}}, .accepts = {9}, .life = INDUSTRYLIFE_PROCESSING,
		.conflicts = {14}, .in_play = {0, 2}, .at_creation = {0, 5}, .cost = 208, .colour = 174,
		.closes = TXT_NEWS_INDUSTRY_CLOSES_SUPPLIES, .sounds = {SND_FACTORY_MACHINES}},
	/* steel mill */
	{.climates = IN_TEMPERATE, .produces = {{9, 0}}, .accepts = {8}, .life = INDUSTRYLIFE_PROCESSING,
		.conflicts = {18, 6}, .in_play = {2}, .at_creation = {5}, .cost = 215, .colour = 10,
		.closes = TXT_NEWS_INDUSTRY_CLOSES_SUPPLIES},
	/* farm */
	{.climates = IN_TEMPERATE | IN_ARCTIC, .check = CHECK_FARM, .produces = {{6, 10}, {4, 10}},
		.life = INDUSTRYLIFE_ORGANIC, .behaviour = INDUSTRYBEH_PLANT_FIELDS | INDUSTRYBEH_PLANT_ON_BUILT,
		.conflicts = {6, 13}, .in_play = {2, 4}, .at_creation = {9, 9}, .cost = 250, .prospecting = 0xD9999999,
		.colour = 48, .up = TXT_NEWS_PRODUCTION_UP_FARM, .down = TXT_NEWS_PRODUCTION_DOWN_PESTS,
		.sounds = {SND_FARM_COW, SND_FARM_SHEEP, SND_FARM_ROOSTER}},
	/* copper mine */
	{.climates = IN_TROPIC, .produces = {{8, 10}}, .life = INDUSTRYLIFE_EXTRACTIVE, .conflicts = {23},
		.in_play = {0, 0, 3}, .at_creation = {0, 0, 4}, .cost = 205, .prospecting = 0xB3333333, .colour = 10},
	/* oil well */
	{.climates = IN_TEMPERATE | IN_ARCTIC | IN_TROPIC, .produces = {{3, 12}}, .life = INDUSTRYLIFE_EXTRACTIVE,
		.behaviour = INDUSTRYBEH_DONT_INCR_PROD | INDUSTRYBEH_BEFORE_1950, .conflicts = {4},
		.in_play = {0, 5, 3}, .at_creation = {4, 5, 5}, .cost = 220, .prospecting = 0x99999999, .colour = 171,
		.up = TXT_NEWS_PRODUCTION_UP_OIL},
	/* bank */
	{.climates = IN_TEMPERATE, .produces = {{10, 6}}, .accepts = {10}, .behaviour = INDUSTRYBEH_TOWN1200_MORE,
		.conflicts = {12}, .in_play = {7}, .cost = 255, .prospecting = 0xA6666666, .colour = 15},
	/* food process */
	{.climates = IN_ARCTIC | IN_TROPIC, .produces = {{11, 0}}, .accepts = {4, 6},
		.life = INDUSTRYLIFE_PROCESSING, .conflicts = {19, 9, 24}, .in_play = {0, 2, 2},
		.at_creation = {0, 3, 4}, .cost = 206, .colour = 77, .closes = TXT_NEWS_INDUSTRY_CLOSES_SUPPLIES},
	/* paper mill */
	{.climates = IN_ARCTIC, .produces = {{9, 0}}, .accepts = {7}, .life = INDUSTRYLIFE_PROCESSING,
		.conflicts = {3, 7}, .in_play = {0, 2}, .at_creation = {0, 5}, .cost = 227, .colour = 10,
		.closes = TXT_NEWS_INDUSTRY_CLOSES_SUPPLIES, .sounds = {SND_SAWMILL}},
	/* gold mine */
	{.climates = IN_ARCTIC, .produces = {{10, 7}}, .life = INDUSTRYLIFE_EXTRACTIVE, .conflicts = {16},
		.in_play = {0, 3}, .at_creation = {0, 4}, .cost = 208, .prospecting = 0x99999999, .colour = 194},
	/* bank2 */
	{.climates = IN_ARCTIC | IN_TROPIC, .accepts = {10}, .behaviour = INDUSTRYBEH_ONLY_INTOWN,
		.conflicts = {15, 17}, .in_play = {0, 3, 3}, .at_creation = {0, 6, 5}, .cost = 151,
		.prospecting = 0xA6666666, .colour = 15},
	/* diamond mine */
	{.climates = IN_TROPIC, .produces = {{10, 7}}, .life = INDUSTRYLIFE_EXTRACTIVE, .conflicts = {16},
		.in_play = {0, 0, 3}, .at_creation = {0, 0, 4}, .cost = 213, .prospecting = 0x99999999, .colour = 184},
	/* iron mine */
	{.climates = IN_TEMPERATE, .produces = {{8, 10}}, .life = INDUSTRYLIFE_EXTRACTIVE, .conflicts = {8},
		.in_play = {2}, .at_creation = {5}, .cost = 220, .prospecting = 0xB3333333, .colour = 77},
	/* fruit plantation */
	{.climates = IN_TROPIC, .check = CHECK_PLANTATION, .produces = {{4, 10}}, .life = INDUSTRYLIFE_ORGANIC,
		.conflicts = {13}, .in_play = {0, 0, 2}, .at_creation = {0, 0, 4}, .cost = 225, .minimal_cargo = 15,
		.prospecting = 0xBFFFFFFF, .colour = 86, .opens = TXT_NEWS_INDUSTRY_PLANTED,
		.up = TXT_NEWS_PRODUCTION_UP_FARM, .down = TXT_NEWS_PRODUCTION_DOWN_PESTS},
	/* rubber plantation */
	{.climates = IN_TROPIC, .check = CHECK_PLANTATION, .produces = {{1, 10}}, .life = INDUSTRYLIFE_ORGANIC,
		.conflicts = {23}, .in_play = {0, 0, 3}, .at_creation = {0, 0, 4}, .cost = 218, .minimal_cargo = 15,
		.prospecting = 0xBFFFFFFF, .colour = 39, .opens = TXT_NEWS_INDUSTRY_PLANTED,
		.up = TXT_NEWS_PRODUCTION_UP_FARM, .down = TXT_NEWS_PRODUCTION_DOWN_PESTS},
	/* water supply */
	{.climates = IN_TROPIC, .check = CHECK_WATER, .produces = {{9, 12}}, .life = INDUSTRYLIFE_EXTRACTIVE,
		.conflicts = {22}, .in_play = {0, 0, 3}, .at_creation = {0, 0, 4}, .cost = 199,
		.prospecting = 0xB3333333, .colour = 37},
	/* water tower */
	{.climates = IN_TROPIC, .check = CHECK_WATER, .accepts = {9}, .behaviour = INDUSTRYBEH_ONLY_INTOWN,
		.conflicts = {21}, .in_play = {0, 0, 4}, .at_creation = {0, 0, 8}, .cost = 115, .colour = 208},
	/* factory2 */
	{.climates = IN_TROPIC, .check = CHECK_PLANTATION, .produces = {{5, 0}}, .accepts = {1, 8, 7},
		.life = INDUSTRYLIFE_PROCESSING, .conflicts = {20, 10, 25}, .in_play = {0, 0, 2},
		.at_creation = {0, 0, 4}, .cost = 208, .colour = 174, .closes = TXT_NEWS_INDUSTRY_CLOSES_SUPPLIES,
		.sounds = {SND_FACTORY_MACHINES}},
	/* farm2 */
	{.climates = IN_TROPIC, .check = CHECK_PLANTATION, .produces = {{6, 11}}, .life = INDUSTRYLIFE_ORGANIC,
		.behaviour = INDUSTRYBEH_PLANT_FIELDS | INDUSTRYBEH_PLANT_ON_BUILT, .conflicts = {13},
		.in_play = {0, 0, 1}, .at_creation = {0, 0, 2}, .cost = 250, .prospecting = 0xD9999999, .colour = 48,
		.up = TXT_NEWS_PRODUCTION_UP_FARM, .down = TXT_NEWS_PRODUCTION_DOWN_PESTS},
	/* lumber mill */
	{.climates = IN_TROPIC, .check = CHECK_LUMBERMILL, .produces = {{7, 0}}, .life = INDUSTRYLIFE_PROCESSING,
		.behaviour = INDUSTRYBEH_CUT_TREES, .conflicts = {23}, .cost = 135, .colour = 194,
		.closes = TXT_NEWS_INDUSTRY_CLOSES_TREES},
	/* cotton candy */
	{.climates = IN_TOYLAND, .produces = {{8, 13}}, .life = INDUSTRYLIFE_ORGANIC, .conflicts = {27},
		.in_play = {0, 0, 0, 3}, .at_creation = {0, 0, 0, 5}, .cost = 195, .minimal_cargo = 30,
		.prospecting = 0xBFFFFFFF, .colour = 48, .opens = TXT_NEWS_INDUSTRY_PLANTED,
		.up = TXT_NEWS_PRODUCTION_UP_FARM},
	/* candy factory */
	{.climates = IN_TOYLAND, .produces = {{5, 0}}, .accepts = {1, 6, 8}, .life = INDUSTRYLIFE_PROCESSING,
		.conflicts = {26, 35, 36}, .in_play = {0, 0, 0, 3}, .at_creation = {0, 0, 0, 5}, .cost = 206,
		.colour = 174, .closes = TXT_NEWS_INDUSTRY_CLOSES_SUPPLIES},
	/* battery farm */
	{.climates = IN_TOYLAND, .produces = {{4, 11}}, .life = INDUSTRYLIFE_ORGANIC, .conflicts = {31},
		.in_play = {0, 0, 0, 3}, .at_creation = {0, 0, 0, 4}, .cost = 187, .minimal_cargo = 30,
		.prospecting = 0xB3333333, .colour = 39, .up = TXT_NEWS_PRODUCTION_UP_FARM,
		.down = TXT_NEWS_PRODUCTION_DOWN_PESTS},
	/* cola wells */
	{.climates = IN_TOYLAND, .produces = {{7, 12}}, .life = INDUSTRYLIFE_EXTRACTIVE, .conflicts = {33},
		.in_play = {0, 0, 0, 3}, .at_creation = {0, 0, 0, 5}, .cost = 193, .prospecting = 0x99999999,
		.colour = 55},
	/* toy shop */
	{.climates = IN_TOYLAND, .accepts = {3}, .behaviour = INDUSTRYBEH_ONLY_NEARTOWN, .conflicts = {31},
		.in_play = {0, 0, 0, 3}, .at_creation = {0, 0, 0, 4}, .cost = 133, .colour = 208,
		.closes = TXT_NEWS_INDUSTRY_CLOSES_SUPPLIES},
	/* toy factory */
	{.climates = IN_TOYLAND, .produces = {{3, 0}}, .accepts = {10, 4}, .life = INDUSTRYLIFE_PROCESSING,
		.conflicts = {32, 28, 30}, .in_play = {0, 0, 0, 3}, .at_creation = {0, 0, 0, 5}, .cost = 163,
		.colour = 10, .closes = TXT_NEWS_INDUSTRY_CLOSES_SUPPLIES},
	/* plastic fountain */
	{.climates = IN_TOYLAND, .produces = {{10, 14}}, .life = INDUSTRYLIFE_EXTRACTIVE, .conflicts = {31},
		.in_play = {0, 0, 0, 3}, .at_creation = {0, 0, 0, 5}, .cost = 192, .prospecting = 0xA6666666,
		.colour = 37, .sounds = {SND_PLASTIC_FOUNTAIN}},
	/* fizzy drink */
	{.climates = IN_TOYLAND, .produces = {{11, 0}}, .accepts = {7, 9}, .life = INDUSTRYLIFE_PROCESSING,
		.conflicts = {29, 34}, .in_play = {0, 0, 0, 3}, .at_creation = {0, 0, 0, 4}, .cost = 177, .colour = 184,
		.closes = TXT_NEWS_INDUSTRY_CLOSES_SUPPLIES},
	/* bubble generator */
	{.climates = IN_TOYLAND, .check = CHECK_BUBBLEGEN, .produces = {{9, 13}}, .life = INDUSTRYLIFE_EXTRACTIVE,
		.conflicts = {33}, .in_play = {0, 0, 0, 3}, .at_creation = {0, 0, 0, 5}, .cost = 203,
		.prospecting = 0xB3333333, .colour = 152},
	/* toffee quarry */
	{.climates = IN_TOYLAND, .produces = {{6, 10}}, .life = INDUSTRYLIFE_EXTRACTIVE, .conflicts = {27},
		.in_play = {0, 0, 0, 3}, .at_creation = {0, 0, 0, 5}, .cost = 213, .prospecting = 0xCCCCCCCC,
		.colour = 194},
	/* sugar mine */
	{.climates = IN_TOYLAND, .produces = {{1, 11}}, .life = INDUSTRYLIFE_EXTRACTIVE, .conflicts = {27},
		.in_play = {0, 0, 0, 2}, .at_creation = {0, 0, 0, 4}, .cost = 210, .prospecting = 0xBFFFFFFF,
		.colour = 15},
};
/* clang-format on */
static_assert(std::size(BUILT_IN_TYPES) == NEW_INDUSTRYOFFSET);

// Gathers the tiles of one type from the flat table of all layouts, in the order in which they
// stand there. Rows of other types may lie between, as they are skipped; a type without rows gets
// an empty list.
std::vector<IndustryLayout> GetLayouts(IndustryType type)
{
	std::vector<IndustryLayout> layouts;
	for (const LayoutTile &row : _industry_layout_tiles) {
		if (row.type != type) continue;
		// A layout is opened when its number equals the count so far: with rows numbered 0, 0, 1,
		// the first and the third open one. The numbers of a type must therefore start at 0 and
		// leave no gap, or the next line would reach past the end of the vector.
		if (row.layout == layouts.size()) layouts.emplace_back();
		layouts[row.layout].push_back(row.tile);
	}
	return layouts;
}

// Turns a compact row into the full description that the game works with. Fields not set here keep
// the defaults of IndustrySpec.
IndustrySpec MakeSpec(IndustryType type)
{
	const BuiltInType &row = BUILT_IN_TYPES[type];
	IndustrySpec spec;
	spec.layouts = GetLayouts(type);
	spec.cost_multiplier = row.cost;
	spec.prospecting_chance = row.prospecting;
	// Only the number of the check is stored; the procedure itself stands at that place in
	// _check_new_industry_procs.
	spec.check_proc = row.check;
	spec.minimal_cargo = row.minimal_cargo;
	spec.life_type = row.life;
	spec.climate_mask = row.climates;
	spec.behaviour = row.behaviour;
	spec.map_colour = row.colour;
	// The names must follow each other in the catalogue in the order of the rows: the forest, row
	// 3, gets the third text after that of the coal mine.
	spec.name_text = TXT_INDUSTRY_COAL_MINE + type;
	spec.new_industry_text = row.opens;
	spec.closure_text = row.closes;
	spec.production_up_text = row.up;
	spec.production_down_text = row.down;
	spec.station_name_text = TXT_COMMON_UNDEFINED; // nothing of its own, but stations may say "mine" or "oilfield"
	spec.random_sounds = row.sounds;
	std::ranges::copy(row.in_play, spec.appear_ingame);
	std::ranges::copy(row.at_creation, spec.appear_creation);
	for (size_t i = 0; i < std::size(row.conflicts); i++) spec.conflicting_types[i] = row.conflicts[i].value;
	for (size_t i = 0; i < INDUSTRY_NUM_OUTPUTS; i++) {
		spec.produced_cargo[i] = row.produces[i].cargo;
		spec.production_rate[i] = row.produces[i].rate;
	}
	// Only the first output gets a multiplier, so whatever is delivered counts towards the first
	// product: at the temperate factory, cargos 4, 6 and 9 all lead to cargo 5.
	for (size_t i = 0; i < INDUSTRY_NUM_INPUTS; i++) {
		spec.accepted_cargo[i] = row.accepts[i].value;
		/* What comes to a bank stays there. */
		if (type != OIL_RIG && type != BANK_TEMPERATE) spec.input_cargo_multiplier[i][0] = 256;
	}
	return spec;
}

// The place in the array is the number of the type, and ResetIndustries keeps it by copying the
// array to the front of the working table.
std::array<IndustrySpec, NEW_INDUSTRYOFFSET> MakeSpecs()
{
	std::array<IndustrySpec, NEW_INDUSTRYOFFSET> specs;
	for (IndustryType type = 0; type < NEW_INDUSTRYOFFSET; type++) specs[type] = MakeSpec(type);
	return specs;
}

/* Tiles. */

struct Acceptance {
	// Both ends of the range belong to it; a single look has the same number twice.
	IndustryGfx first;
	IndustryGfx last;
	// Slots that a row leaves out become 0, which is also the number of a real cargo. That is why
	// the eighths decide whether a slot counts: {0, 7} with {1, 8} means one eighth of cargo 0,
	// all of cargo 7, and nothing in the remaining slots.
	CargoID cargo[INDUSTRY_NUM_INPUTS];
	uint8_t eighths[INDUSTRY_NUM_INPUTS]; ///< 0: the cargo does not count
};

/** The looks that accept something; where people work, some passengers arrive. */
constexpr Acceptance ACCEPTANCES[] = {
	{3, 3, {0}, {1}},
	{8, 8, {0, 1}, {1, 8}},
	{11, 12, {0}, {1}},
	{13, 13, {0, 7}, {1, 8}},
	{20, 20, {3}, {8}},
	{23, 23, {0}, {1}},
	{24, 24, {0}, {8}},
	{25, 25, {2}, {8}},
	{33, 34, {0}, {1}},
	{39, 42, {6, 4, 9}, {8, 8, 8}},
	{43, 46, {9}, {8}},
	{50, 51, {0}, {1}},
	{52, 57, {0, 8}, {1, 8}},
	{58, 59, {0, 10}, {1, 8}},
	{60, 63, {6, 4}, {8, 8}},
	{64, 71, {7}, {8}},
	{89, 90, {10}, {8}},
	{120, 120, {9}, {8}},
	{121, 124, {8, 1, 7}, {8, 8, 8}},
	{131, 134, {8, 6, 1}, {8, 8, 8}},
	{138, 141, {3}, {8}},
	{142, 147, {4, 10}, {8, 8}},
	{156, 159, {9, 7}, {8, 8}},
};

/** Woods that are cut down when cargo leaves, and grow again. */
constexpr struct {
	// The numbers of both looks must fit into 8 bits, because MakeTileSpecs stores them as
	// uint8_t.
	IndustryGfx grown;
	IndustryGfx felled;
} WOODS[] = {{16, 17}, {129, 130}, {135, 136}};

/** The looks that are drawn by the frame of their animation. */
constexpr IndustryGfx DRAWN_BY_ANIMATION[] = {1, 30, 31, 32, 48, 88};

/** Banks take the place of houses, so they stand on some slopes. */
constexpr struct {
	IndustryGfx gfx;
	uint32_t refused_slopes;
} BANKS[] = {{58, SLOPE_E}, {59, SLOPE_S}, {89, SLOPE_E}, {90, SLOPE_S}};

using TileSpecs = std::array<IndustryTileSpec, NEW_INDUSTRYTILEOFFSET>;

// Gives all tiles the usual values first and then writes the exceptions from the small tables over
// them, so the first loop has to stay in front.
TileSpecs MakeTileSpecs()
{
	TileSpecs specs;
	for (IndustryTileSpec &spec : specs) {
		spec.refused_slopes = SLOPE_STEEP;
		spec.addon.animation.speed = 2;
		spec.enabled = true;
	}
	for (const Acceptance &row : ACCEPTANCES) {
		for (IndustryGfx gfx = row.first; gfx <= row.last; gfx++) {
			for (size_t i = 0; i < INDUSTRY_NUM_INPUTS; i++) {
				// Skipping keeps the default of an unused slot; copying the row's 0 would enter
				// cargo 0 there.
				if (row.eighths[i] == 0) continue;
				specs[gfx].accepted_cargo[i] = row.cargo[i];
				specs[gfx].acceptance[i] = row.eighths[i];
			}
		}
	}
	for (const auto &wood : WOODS) {
		// The two looks point at each other: MoveIndustryCargoToStations turns 16 into 17 when
		// cargo leaves, and next_gfx of 17 names 16 again.
		specs[wood.grown].production_gfx = static_cast<uint8_t>(wood.felled);
		specs[wood.felled].next_gfx = static_cast<uint8_t>(wood.grown);
	}
	for (const IndustryGfx gfx : DRAWN_BY_ANIMATION) specs[gfx].draw_by_animation = true;
	// This replaces SLOPE_STEEP rather than adding to it; with that bit left in, IsSlopeRefused
	// would still turn down any slope.
	for (const auto &bank : BANKS) specs[bank.gfx].refused_slopes = bank.refused_slopes;
	return specs;
}

// Stays as it was built at the start of the program, so ResetIndustries can go back to it however
// the working table was changed.
const TileSpecs _origin_industry_tile_specs = MakeTileSpecs();

} // namespace

// Must stay below BUILT_IN_TYPES: the rows hold vectors and are set up when the program starts,
// and globals of one file are set up in the order of their definitions. Placed above, MakeSpecs
// would read rows that do not exist yet.
const std::array<IndustrySpec, NEW_INDUSTRYOFFSET> _origin_industry_specs = MakeSpecs();

// The working tables, which can be changed while the originals stay constant. The built-in entries
// come first, under their own numbers, and the places after them are empty after a reset.
IndustrySpec _industry_specs[NUM_INDUSTRYTYPES];
IndustryTileSpec _industry_tile_specs[NUM_INDUSTRYTILES];

// Brings types, tiles and overrides back to the built-in state for the current climate. The
// climate must be set before, as it decides which types are enabled.
void ResetIndustries()
{
	// The copy that follows covers only the built-in types, so without this the places behind them
	// would keep whatever was entered since the last reset.
	std::ranges::fill(_industry_specs, IndustrySpec{});
	std::ranges::copy(_origin_industry_specs, _industry_specs);
	for (IndustrySpec &spec : _industry_specs) {
		// In the arctic climate, for example, the forest is enabled and the steel mill, whose mask
		// has only the temperate bit, is not. Tiles have no such mask: the built-in ones are
		// enabled in each climate.
		spec.enabled = HasBit(spec.climate_mask, GetClimate());
	}

	std::ranges::fill(_industry_tile_specs, IndustryTileSpec{});
	std::ranges::copy(_origin_industry_tile_specs, _industry_tile_specs);

	// Overrides refer to types and tiles by number, and the tables behind those numbers have just
	// been refilled, so old entries must not outlive them.
	_industry_mngr.ResetOverride();
	_industile_mngr.ResetOverride();
}
