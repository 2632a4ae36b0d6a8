/**
 * Where industries stand: in new worlds, and when companies pay for them.
 */
#include "industry/industry_build.h"

#include "catalogue/texts/error.h"
#include "industry/industry.h"
#include "industry/industrytype.h"
#include "map/snow_line.h"
#include "settings/climate_type.h"
#include "support/generated_world.h"
#include "support/industry_world.h"
#include "support/sound_world.h"
#include "town/found_town.h"
#include "town/town.h"
#include "town/town_func.h"

namespace {

/** The rule that a type has about its north tile, which may have been levelled since, up to its highest corner. */
bool IsInItsPlace(IndustryType type, TileIndex tile)
{
	const bool arctic = _settings_game.game_creation.landscape == CLIMATE_ARCTIC;
	// Negative below the snow line. In the arctic climate a forest passes at 16 and fails at 15; a
	// farm passes at -9 and fails at -8.
	const int above_snow_line = static_cast<int>(GetTileZ(tile)) - HighestSnowLine();
	switch (type) {
		case FOREST: return !arctic || above_snow_line >= 16;
		case FARM: return !arctic || above_snow_line < -8;
		case REFINERY: return DistanceFromEdge(tile + TileDiffXY(1, 1)) < 32;
		case OIL_RIG: return TileHeight(tile) == 0 && DistanceFromEdge(tile + TileDiffXY(1, 1)) < 32;
		case FRUIT_PLANTATION:
		case RUBBER_PLANTATION:
		case FACTORY_TROPIC:
		case FARM_TROPIC: return GetTropicZone(tile) != TROPICZONE_DESERT;
		case WATER_SUPPLY:
		case WATER_TOWER: return GetTropicZone(tile) == TROPICZONE_DESERT;
		case LUMBER_MILL: return GetTropicZone(tile) == TROPICZONE_RAINFOREST;
		case BUBBLE_GENERATOR: return TileHeight(tile) <= 5;
		default: return true;
	}
}

/** Whether industries have come one after another without breaking a rule. */
void CheckIndustries()
{
	// The ASSERT macros need a function that returns void, and they leave only this one: after the
	// first broken rule the calling test goes on.
	const uint8_t climate = _settings_game.game_creation.landscape;
	for (const Industry *i : Industry::Iterate()) {
		const IndustrySpec *spec = GetIndustrySpec(i->type);
		SCOPED_TRACE(testing::Message() << "type " << int{i->type} << " at " << i->location.tile);
		ASSERT_TRUE(HasBit(spec->climate_mask, climate));
		ASSERT_TRUE(IsInItsPlace(i->type, i->location.tile));
		ASSERT_TRUE(i->type != TOY_SHOP || DistanceMax(i->town->centre_tile, i->location.tile) <= 9);
		ASSERT_EQ(i->town, CalcClosestTownFromTile(i->location.tile));

		for (const Industry *earlier : Industry::Iterate()) {
			// Relies on industries coming in the order of their index. Each pair is looked at
			// once, from the side of the later industry, so it is the later one's list of
			// conflicting types that counts.
			if (earlier->index >= i->index) break;
			ASSERT_FALSE(earlier->type == i->type && earlier->town == i->town);
			for (const IndustryType enemy : spec->conflicting_types) {
				// The larger of the distances in x and y decides: 15 tiles are enough, 14 are not.
				ASSERT_TRUE(earlier->type != enemy || DistanceMax(i->location.tile, earlier->location.tile) >= 15);
			}
		}
		unsigned tiles = 0;
		for (const TileIndex tile : i->location)
			tiles += IsTileType(tile, MP_INDUSTRY) && Industry::GetByTile(tile) == i;
		unsigned wanted = 0;
		// selected_layout counts from one, so 1 stands for layouts[0]. Entries that only check for
		// water leave no industry tile behind and are not counted as wanted.
		for (const IndustryTileTable &t : spec->layouts[i->selected_layout - 1]) {
			wanted += t.gfx != GFX_WATERTILE_SPECIALCHECK;
		}
		ASSERT_EQ(tiles, wanted);
	}
}

class IndustriesOfNewWorlds : public GeneratedWorld, public testing::WithParamInterface<Climate> {};

TEST_P(IndustriesOfNewWorlds, StandWhereTheyBelong)
{
	// The lower bound below is 80 * 2 / 3 = 53 in whole numbers, so 53 to 80 industries pass. Some
	// may find no place, but there must never be more than were asked for.
	constexpr unsigned ASKED_FOR = 80; // on 256 x 256 tiles, with the highest number
	_settings_newgame.game_creation.landscape = this->GetParam();
	_settings_newgame.difficulty.number_industries = 4;
	for (const uint8_t generator : {0, 1}) {
		_settings_newgame.game_creation.land_generator = generator;
		Generate(GW_NEWGAME, 256, 256);
		EXPECT_GE(Industry::GetNumItems(), ASKED_FOR * 2 / 3) << "generator " << int{generator};
		EXPECT_LE(Industry::GetNumItems(), ASKED_FOR);
		// A type that is enabled and has a chance to appear in this climate must have come at
		// least once, or its rules leave it no room.
		for (IndustryType type = 0; type < NEW_INDUSTRYOFFSET; type++) {
			const IndustrySpec *spec = GetIndustrySpec(type);
			const bool expected = spec->enabled && spec->appear_creation[this->GetParam()] > 0;
			EXPECT_TRUE(!expected || !_industries_of_type[type].empty()) << "type " << int{type} << " has no place";
		}
		CheckIndustries();
		EXPECT_EQ(FindFault(), "");
	}
}

INSTANTIATE_TEST_SUITE_P(InEachClimate, IndustriesOfNewWorlds,
	testing::Values(CLIMATE_TEMPERATE, CLIMATE_ARCTIC, CLIMATE_TROPIC, CLIMATE_TOYLAND));

/** A company on flat grass with a town in the middle. */
class FundedIndustries : public IndustryWorld {
protected:
	CommandCost Fund(IndustryType type, TileIndex tile, uint8_t layout = 0) const
	{
		return Do(CMD_BUILD_INDUSTRY, tile, IndustryToBuild{type, layout});
	}
};

TEST_F(FundedIndustries, CostWhatTheSettingsSay)
{
	const Money usual = _price[BPR_INDUSTRY_BUILD];
	// Raw industries depend on the setting: a coal mine is refused with 0, costs 210/256 of the
	// raw price with 1, and 210/256 of the usual price with 2. A power station costs 240/256 of
	// the usual price with 0 as with 1.
	const struct {
		uint8_t raw_industry_construction;
		IndustryType type;
		Money cost; ///< 0: it cannot be built
	} cases[] = {
		{0, COAL_MINE, 0},
		{0, POWER_STATION, usual * 240 / 256},
		{1, COAL_MINE, _price[BPR_INDUSTRY_RAW_BUILD] * 210 / 256},
		{1, POWER_STATION, usual * 240 / 256},
		{2, COAL_MINE, usual * 210 / 256},
		{1, BUBBLE_GENERATOR, 0}, // of another climate
		{1, NUM_INDUSTRYTYPES, 0},
	};
	for (const auto &c : cases) {
		SCOPED_TRACE(testing::Message() << int{c.type} << " with setting " << int{c.raw_industry_construction});
		_settings_game.construction.raw_industry_construction = c.raw_industry_construction;
		// The money is filled up before each case, so the difference afterwards is the cost of
		// this case alone. A refused one must take nothing, which the cost of 0 in the table also
		// checks.
		const Money before = this->company->money = 1'000'000'000;
		const CommandCost result = this->Fund(c.type, TileXY(20, 20));
		EXPECT_EQ(result.Succeeded(), c.cost != 0);
		EXPECT_EQ(before - this->company->money, c.cost);
		for (Industry *i : Industry::Iterate()) {
			EXPECT_EQ(i->founder, this->company->index);
			EXPECT_EQ(i->construction_kind, ICT_NORMAL_GAMEPLAY);
			EXPECT_EQ(i->location.tile == TileXY(20, 20), c.raw_industry_construction != 2) << "prospected somewhere";
			// Clears the ground, as the next case builds on the same tile.
			i->Destroy();
		}
	}
}

TEST_F(FundedIndustries, KeepTheRulesOfPlaces)
{
	_settings_game.construction.raw_industry_construction = 1;
	// Stricter than the 32 tiles that IsInItsPlace allows: a refinery at x = 14 is near enough to
	// the edge, one at (30, 30) is not.
	_settings_game.game_creation.oil_refinery_limit = 16;
	Town::Create(TileXY(50, 50));
	// Later cases are measured against this mine. A power station at x = 34 is 14 tiles away and
	// too close, at x = 35 it is 15 away and fits; the forest at (21, 21) would overlap it.
	ASSERT_TRUE(this->Fund(COAL_MINE, TileXY(20, 20)).Succeeded());
	SetTileHeight(TileXY(41, 11), 2); // four tiles slope up to it
	const struct {
		IndustryType type;
		TileIndex tile;
		StringID refusal; ///< INVALID_STRING_ID: it is built
	} cases[] = {
		{COAL_MINE, TileXY(10, 10), TXT_ERROR_ONE_INDUSTRY_PER_TOWN},
		{POWER_STATION, TileXY(34, 20), TXT_ERROR_TOO_CLOSE_TO_INDUSTRY},
		{POWER_STATION, TileXY(35, 20), INVALID_STRING_ID}, {REFINERY, TileXY(30, 30), TXT_ERROR_ONLY_NEAR_MAP_EDGE},
		{REFINERY, TileXY(14, 40), INVALID_STRING_ID}, {OIL_RIG, TileXY(6, 50), TXT_ERROR_SITE_UNSUITABLE}, // no water
		{BANK, TileXY(30, 30), TXT_ERROR_ONLY_IN_TOWNS}, {FOREST, TileXY(21, 21), TXT_ERROR_INDUSTRY_IN_THE_WAY},
		{FARM, TileXY(61, 61), TXT_ERROR_SITE_UNSUITABLE}, // beyond the map
		{FARM, TileXY(40, 10), TXT_ERROR_LAND_TOO_UNEVEN},
		{COAL_MINE, TileXY(50, 46), INVALID_STRING_ID}, // of the other town
	};
	for (const auto &c : cases) {
		// The test has to come first, since a successful Fund occupies the site and the same
		// command would then be refused.
		const CommandCost test = Test(CMD_BUILD_INDUSTRY, c.tile, IndustryToBuild{c.type});
		const CommandCost result = this->Fund(c.type, c.tile);
		EXPECT_EQ(result.GetErrorMessage(), c.refusal) << int{c.type} << " at " << c.tile;
		EXPECT_EQ(result.Succeeded(), test.Succeeded());
	}
	// The mine built before the table, and the three cases without a refusal: power station,
	// refinery and the second coal mine.
	EXPECT_EQ(Industry::GetNumItems(), 4u);
	CheckIndustries();
	EXPECT_EQ(FindFault(), "");
}

TEST_F(FundedIndustries, TakeThePlaceOfHousesIfTheyAreBanks)
{
	this->town->Destroy();
	// Set only while the town is founded and grown; the bank is tried and paid for with the flag
	// cleared again.
	_generating_world = true;
	this->town = DoCreateTown(TileXY(30, 30), {.size = TS_LARGE, .manual = true});
	while (this->town->population < 1200) ExpandTown(this->town);
	_generating_world = false;

	const auto count_houses = [] {
		unsigned tiles = 0;
		for (TileIndex tile = 0; tile < MapSize(); tile++) tiles += IsTileType(tile, MP_HOUSE);
		return tiles;
	};
	const unsigned house_tiles = count_houses();
	const uint32_t houses = this->town->house_count;
	const uint32_t people = this->town->population;
	const int16_t rating = this->town->ratings[this->company->index];
	const auto can_stand = [](TileIndex t) { return Test(CMD_BUILD_INDUSTRY, t, IndustryToBuild{BANK}); };
	TileIndex tile = 0;
	while (tile < MapSize() && can_stand(tile).Failed()) tile++;
	// Without a site the search ends at MapSize(), which is no tile to build on.
	ASSERT_LT(tile, MapSize());
	// One inhabitant below the 1200 to which the town was grown, so size alone can be the reason
	// for the refusal. The true number is put back before funding, as it is compared again
	// afterwards.
	this->town->population = 1199;
	EXPECT_EQ(can_stand(tile).GetErrorMessage(), TXT_ERROR_TOWN_TOO_SMALL);
	this->town->population = people;
	EXPECT_TRUE(this->Fund(BANK, tile).Succeeded());

	EXPECT_LT(count_houses(), house_tiles);
	EXPECT_LT(this->town->house_count, houses);
	EXPECT_LT(this->town->population, people);
	// Houses that make way for a bank don't cost the company its standing with the town.
	EXPECT_EQ(this->town->ratings[this->company->index], rating);

	EXPECT_EQ(FindFault(), "");
}

/** Slopes are not levelled for companies, so another layout may fit. */
TEST_F(FundedIndustries, TakeTheFirstLayoutThatFits)
{
	EXPECT_TRUE(this->Fund(POWER_STATION, TileXY(20, 20), 0).Succeeded());
	// The layout asked for counts from zero and selected_layout from one, so 3 means layouts[2].
	EXPECT_EQ(Industry::Get(0)->selected_layout, 3); // the one before the first is the last
	// Frees both the ground and index 0, under which the next industry is looked up.
	Industry::Get(0)->Destroy();
	SetTileHeight(TileXY(23, 20), 2); // only the first layout is two tiles wide
	EXPECT_TRUE(this->Fund(POWER_STATION, TileXY(20, 20), 0).Succeeded());
	EXPECT_EQ(Industry::Get(0)->selected_layout, 1);
}

} // namespace
