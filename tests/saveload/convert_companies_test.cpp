/**
 * Companies, towns and settings of old games: what their numbers mean today.
 */
#include <ios>
#include <map>

#include "catalogue/texts/company.h"
#include "newgrf/grf_config.h"
#include "saveload/chunk.h"
#include "saveload/convert.h"
#include "saveload/load_archive.h"
#include "saveload/old_image.h"
#include "saveload/old_names.h"
#include "support/cargo_world.h"
#include "support/old_savegame.h"

namespace {

/** Writes a chunk as a version did, and reads it again. */
void SaveAndLoad(std::string_view id, const SavegameVersion &version, const ChangeField &change = {})
{
	Payload payload;
	for (const OldChunk &chunk : MakeOldChunks(version, change)) {
		// Chunks with other ids become an empty text and add nothing to the payload. The wanted
		// one is followed by four zero bytes, after which no further chunk is looked for.
		const std::string bytes = chunk.id == id ? chunk.id + chunk.body + std::string(4, '\0') : "";
		payload.Append({reinterpret_cast<const uint8_t *>(bytes.data()), bytes.size()});
	}
	// The companies in the chunk come back under their old numbers, which must be free by then.
	_company_pool.CleanPool();
	LoadArchive load(payload, version);
	load.FindChunks();
	// Only the reading is done here. The steps that convert what was read are called by the tests
	// themselves where they need them.
	load.LoadChunks();
}

class OldCompanies : public CompanyAndRival {};

TEST_F(OldCompanies, KeepTheirFaces)
{
	// Old and new faces as whole numbers. Even 0 becomes something else, so the bits aren't simply
	// kept, and a number with all its bits set must give a defined face as well.
	constexpr std::pair<CompanyManagerFace, CompanyManagerFace> CASES[] = {{0, 0x0000'0018}, {0x8200'0000, 0x2000'0019},
		{0x0000'FC00, 0x000F'6010}, {0x0060'0000, 0x0500'0038}, {0xFFFF'FFFF, 0x8E39'1E83}};
	for (const auto &[old, now] : CASES) {
		this->company->manager_face = old;
		ConvertManagerFace(this->company);
		EXPECT_EQ(this->company->manager_face, now) << std::hex << old;
	}
}

/** The record holds less, and behind it what a computer player was about to build. */
TEST_F(OldCompanies, PaintNewKindsOfVehiclesLikeSimilarOnes)
{
	this->company->is_ai = true;
	this->company->cur_quarter.performance = 123;
	// Neighbouring kinds get different colours, so that a shift by one place would show.
	for (int i = 0; i < LS_END; i++) this->company->liveries[i].colour2 = static_cast<Colours>(i % COLOUR_END);
	const auto expected = this->company->liveries;
	// Makes sure that the colours really depend on the place, here with the number 13.
	ASSERT_EQ(expected[LS_FREIGHT_WAGON].colour2, 13);

	SaveAndLoad("PLYR", {.major = 62});
	const Company *c = Company::Get(COMPANY_FIRST);
	EXPECT_EQ(c->cur_quarter.performance, 123);
	for (int i = 0; i < LS_END; i++) {
		// The kind on the left takes the colour of the one on the right. Every other kind must
		// come back with its own.
		const std::map<int, int> similar = {{LS_PASSENGER_WAGON_MONORAIL, LS_MONORAIL_ENGINE},
			{LS_PASSENGER_WAGON_MAGLEV, LS_MAGLEV_ENGINE}, {LS_PASSENGER_TRAM, LS_BUS}, {LS_FREIGHT_TRAM, LS_TRUCK}};
		const auto found = similar.find(i);
		EXPECT_EQ(c->liveries[i].colour2, expected[found != similar.end() ? found->second : i].colour2) << i;
	}
}

/** Also where the table lacks the name: nobody knows the number any more. */
TEST_F(OldCompanies, TakeTheirNamesFromTheTable)
{
	constexpr SavegameVersion VERSION = {.major = 80};
	InitializeOldNames();
	// A name takes 32 bytes, so number 5 starts at byte 160, and 0x7805 asks for it.
	_old_name_array[32 * 5] = 'A';
	this->company->name_id = 0x7805;
	// This number doesn't point into the table, so the president gets no name of his own.
	this->company->president_name_id = TXT_COMPANY_GENERATED_PRESIDENT_NAME;
	// Place 6 of the table is empty. The company ends up without a name of its own and, like the
	// other, with TXT_COMPANY_UNNAMED as its number.
	this->other->name_id = 0x7806;
	for (Company *c : {this->company, this->other}) NameCompany(c, VERSION);
	EXPECT_EQ(this->company->custom_name, "A");
	EXPECT_EQ(this->company->custom_president_name, "");
	EXPECT_EQ(this->other->custom_name, "");
	for (const Company *c : {this->company, this->other}) EXPECT_EQ(c->name_id, TXT_COMPANY_UNNAMED);
}

class OldEconomy : public CargoWorld {};

TEST_F(OldEconomy, CountsTheMonthsOfSubsidies)
{
	struct Case {
		CargoID cargo;
		// Months since the offer began. Below 12 the subsidy is still on offer and 12 - age months
		// remain, so 3 gives 9. From 12 on it is awarded and 24 - age remain, so 12 gives 12 and
		// 24 gives none.
		uint8_t age;
		// While the subsidy is on offer, the two places are towns or industries, depending on the
		// cargo. Once it is awarded they are stations.
		SourceID src;
		SourceID dst;
		int remaining; ///< 0: it is gone
		CompanyID awarded = INVALID_COMPANY;
		SourceType src_type = ST_TOWN;
		SourceType dst_type = ST_TOWN;
	};
	const Industry *mine = this->MakeIndustry(CARGO_COAL);
	const Station *there = this->MakeStation(TileXY(40, 40));
	Station *rival = this->MakeStation(TileXY(50, 50));
	// The ends of an awarded subsidy must belong to the same company; with this one as its
	// destination it is dropped.
	rival->owner = OWNER_NONE;
	// No town has this number, so an offer that names it can't be kept.
	const SourceID no_town = 7;
	const Case cases[] = {
		{CARGO_PASSENGERS, 3, this->town->index, this->town->index, 9},
		{CARGO_PASSENGERS, 3, this->town->index, no_town, 0},
		{CARGO_COAL, 0, mine->index, mine->index, 12, INVALID_COMPANY, ST_INDUSTRY, ST_INDUSTRY},
		{CARGO_GOODS, 11, mine->index, this->town->index, 1, INVALID_COMPANY, ST_INDUSTRY, ST_TOWN},
		{CARGO_PASSENGERS, 12, this->station->index, there->index, 12, this->company->index},
		{CARGO_PASSENGERS, 12, this->station->index, rival->index, 0},
		{CARGO_COAL, 12, this->station->index, there->index, 0},
		{CARGO_PASSENGERS, 24, this->station->index, there->index, 0},
		{200, 3, this->town->index, this->town->index, 0},
	};
	for (const Case &c : cases) {
		Subsidy *made = Subsidy::Create();
		made->cargo_type = c.cargo;
		// The old age stands in the field that later holds the months left, and the conversion
		// replaces it in place.
		made->remaining = c.age;
		made->src = c.src;
		made->dst = c.dst;
	}
	ConvertSubsidies();
	for (size_t i = 0; i < std::size(cases); i++) {
		// The subsidies were created in the order of the cases, so number i belongs to case i.
		const Subsidy *s = Subsidy::GetIfValid(i);
		ASSERT_EQ(s != nullptr, cases[i].remaining != 0) << i;
		if (s == nullptr) continue;
		EXPECT_EQ(s->remaining, cases[i].remaining) << i;
		EXPECT_EQ(s->awarded, cases[i].awarded) << i;
		EXPECT_EQ(s->src_type, cases[i].src_type) << i;
		EXPECT_EQ(s->dst_type, cases[i].dst_type) << i;
	}
}

TEST_F(OldEconomy, FindsTheInflationByTheLargestLoan)
{
	struct Case {
		int64_t max_loan;
		uint8_t rate;
		uint64_t least;
		uint64_t most;
	};
	// Inflation is a fixed-point number with 16 bits behind the point, and this is the factor 1.
	constexpr uint64_t ONE = 1 << 16;
	// A loan of 600,000 is twice the base of 300,000, so prices must have doubled. The yearly
	// steps of 2 percent can overshoot a little, hence the 300. Without a rate or with a negative
	// loan the factor stays 1, and the largest values must neither loop forever nor leave 32 bits.
	constexpr Case CASES[] = {{600'000, 2, 2 * ONE, 2 * ONE + 300}, {300'000, 2, ONE, ONE}, {600'000, 0, ONE, ONE},
		{-1, 2, ONE, ONE}, {INT64_MAX, 255, 0x7FFF'FFFF, 0xFFFF'FFFF}};
	for (const Case &c : CASES) {
		// Each case must start from the factor 1 and not from what the last one reached.
		InitializeEconomy();
		_settings_game.difficulty.max_loan = 300'000;
		_economy.old_max_loan_unrounded = c.max_loan;
		_economy.inflation_amount = c.rate;
		ConvertInflation();
		EXPECT_GE(_economy.price_inflation, c.least) << c.max_loan;
		EXPECT_LE(_economy.price_inflation, c.most) << c.max_loan;
	}
}

TEST_F(OldEconomy, KnowsTheLayoutOfItsTowns)
{
	struct Case {
		uint16_t version;
		uint8_t old;
		uint8_t now;
		bool roads;
		TownLayout of_town;
	};
	// The same setting was counted differently over time, so the version decides what a number
	// means. Version 59 could also use it to forbid towns to build roads.
	constexpr Case CASES[] = {{58, 3, TL_ORIGINAL, true, TL_ORIGINAL}, {59, 0, TL_BETTER_ROADS, false, TL_BETTER_ROADS},
		{112, 1, TL_ORIGINAL, true, TL_ORIGINAL}, {112, 4, TL_3X3_GRID, true, TL_3X3_GRID},
		{112, 5, TL_RANDOM, true, TL_2X2_GRID}};
	// With TL_RANDOM the town still needs a fixed layout of its own. For a centre on this tile it
	// is TL_2X2_GRID.
	this->town->centre_tile = TileXY(48, 10);
	for (const Case &c : CASES) {
		const SavegameVersion version = {.major = c.version};
		// Changes this one field while the old chunk is written; all the others keep their values.
		SaveAndLoad("PATS", version, [&c](OldField &field) {
			if (field.name == "economy.town_layout") field.value = c.old;
		});
		ConvertTownLayouts(version);
		EXPECT_EQ(_settings_game.economy.town_layout, c.now) << int{c.old};
		EXPECT_EQ(_settings_game.economy.allow_town_roads, c.roads) << int{c.old};
		EXPECT_EQ(this->town->road_layout, c.of_town) << int{c.old};
	}
}

TEST(OldSettings, TellTheDifficultyInAList)
{
	// It is static so that the lambda can read it without a capture. The values are in the order
	// of the old list, and the 250 is a loan in thousands, which comes back as 250,000.
	static constexpr uint16_t VALUES[OLD_DIFFICULTY_VALUES] = {3, 9, 1, 2, 250, 4, 2, 1, 9, 2, 3, 1, 2, 3, 1, 1, 1, 2};
	SaveAndLoad("OPTS", {.major = 50}, [](OldField &field) {
		if (field.name == "diff_custom") field.value = VALUES[field.number];
	});
	ConvertNumbersOfPlaces();
	const DifficultySettings &now = _settings_game.difficulty;
	EXPECT_EQ(now.max_no_competitors, 3);
	EXPECT_EQ(now.number_towns, 2);
	EXPECT_EQ(now.number_industries, 3);
	EXPECT_EQ(now.max_loan, 250'000);
	EXPECT_EQ(now.town_council_tolerance, 2);
}

/** It tells only their numbers. */
TEST(OldPatchPack, NamesAddOnsThatAreMissing)
{
	constexpr uint8_t LIST[] = {0, 0, 0, 0, 0, 'A', 'B', 1, 2, 1, 'C', 'D', 3, 4, 0, 'E', 'F', 5, 6, 1, 'G'};
	LoadKZOPatchNewGRFs(LIST);
	ASSERT_EQ(_grfconfig.size(), 2);
	// The lowest byte comes first: 'A', 'B', 1, 2 are 0x41, 0x42, 0x01, 0x02 and give 0x02014241.
	EXPECT_EQ(_grfconfig[0]->grfid, 0x0201'4241);
	EXPECT_EQ(IsGoodGRFConfigList(), GRF_LIST_NOT_FOUND);
	// An empty list must also clear what the load before it left behind.
	LoadKZOPatchNewGRFs({});
	EXPECT_TRUE(_grfconfig.empty());
}

} // namespace
