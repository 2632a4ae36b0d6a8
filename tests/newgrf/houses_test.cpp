/** Houses of add-ons: what the game does with their answers, and what they find out. */
#include "newgrf/houses.h"

#include "base/date_func.h"
#include "grid/landscape.h"
#include "newgrf/override.h"
#include "saveload/after_load.h"
#include "settings/game_mode.h"
#include "support/add_on_game.h"
#include "support/add_on_questions.h"
#include "support/land_world.h"
#include "text/strings_func.h"
#include "town/house.h"
#include "town/town.h"
#include "town/town_func.h"
#include "town/town_growth.h"

namespace {

// Plays through the questions the game puts to add-on houses and checks what comes of the answers.
// The fixture founds a town and loads a base description plus the lines a test adds. A test then
// puts house tiles down directly and drives them through the town's tile procedures. The helpers
// look at one fixed tile, PLACE, so a house must stand there before they run. Loading comes before
// building, because it finds out which number the house got in the game.
constexpr uint32_t GRFID = 'H' | 'O' << 8 | 'U' << 16 | 'S' << 24;
constexpr TileIndex PLACE = 20 * 64 + 21;

/** A small house with a picture that wants to hear all questions. */
const std::string HOUSE = R"(
add_on "HOUS" "Houses" "For tests"
text tower: english "Tower"
house 0..1: substitute 2, building_flags 1, callback_mask 0xFF, callback_mask_high 0x1F, probability 16
	building_availability 0x101F, min_year 0, max_year 3000, animation_frames 0x83, animation_speed 2
)";

class AddOnHouses : public LandWorld {
protected:
	void SetUp() override
	{
		LandWorld::SetUp();
		RaiseAll(1);
		this->town = Town::Create(TileXY(20, 20));
		this->town->rebuild_countdown = 10;
		UpdateTownRadius(this->town);
	}

	// The test's lines follow the base description, so they can replace its properties, as
	// `substitute 7` does. The file's own house 0 gets another number in the game, which is looked
	// up anew after each load.
	void Load(const std::string &text)
	{
		_grfconfig.clear();
		this->game.Use(HOUSE + text);
		AddOnGame::Load();
		this->house = _house_mngr.GetID(0, GRFID);
		// A failed ASSERT leaves just this helper; the calling test runs on.
		ASSERT_TRUE(HouseSpec::Get(this->house)->enabled);
	}

	// Writing the tile does not count the house, so the town's counters are raised by hand.
	// Whoever calls MakeHouseTile alone must get the counts in another way.
	void Build(TileIndex tile, HouseID type, unsigned stage = TOWN_HOUSE_COMPLETED) const
	{
		MakeHouseTile(tile, this->town->index, 0, stage, type, 0, 0);
		IncreaseBuildingCount(this->town, type);
	}

	const AddOnGame game;
	Town *town = nullptr;
	HouseID house = 0;
};

void Visit(TileIndex tile) { _tile_type_town_procs.tile_loop(tile); }

// Counts ticks from 1, so the first frame change comes at tick 4 with animation_speed 2, a change
// every 1 << 2 ticks. After 12 ticks the frame is 3; after 16 it would be 4, but frames 0 to 3
// start over and it is 0 again.
int Animate(unsigned ticks)
{
	AddAnimatedTile(PLACE);
	for (_tick_counter = 1; _tick_counter <= ticks; _tick_counter++) AnimateAnimatedTiles();
	return static_cast<int>(GetHouseAnimationFrame(PLACE));
}

// Acceptance is in eighths. The answer 0x0050 holds one cargo per hex digit from the right, so the
// second cargo, mail, gets 5.
int Accept(CargoID cargo)
{
	CargoArray cargos;
	uint32_t always = 0;
	_tile_type_town_procs.add_accepted_cargo(PLACE, cargos, &always);
	return static_cast<int>(cargos[cargo]);
}

constexpr CargoID COAL = 1;
constexpr CargoID MAIL = 2;

} // namespace

TEST_F(AddOnHouses, GetTheirWay)
{
	// A row holds the question, the answer, what to look at, and the value expected with and
	// without the answer. Equal values show that an answer changes nothing: a speed of 1 is raised
	// to 2, so 12 ticks still make 3 frames.
	static const AnswerRow<Town *> ROWS[] = {
		{0x17, "0",
			[](Town *t) {
				DoClearSquare(PLACE);
				// With the built-in houses switched off the town can choose just from the
				// add-on's, so a refusal leaves it nothing to build.
				for (HouseID type = 0; type < NEW_HOUSE_OFFSET; type++) HouseSpec::Get(type)->enabled = false;
				return int{BuildTownHouse(t, PLACE)};
			},
			0, 1},
		{0x1A, "9", [](Town *) { return Animate(4); }, 9, 1},
		{0x1A, "0xFF", [](Town *) { return Animate(4); }, 0, 1},
		{0x1A, "0xFE", [](Town *) { return Animate(4); }, 1, 1},
		{0x1B, "9",
			[](Town *) {
				Visit(PLACE);
				return static_cast<int>(GetHouseAnimationFrame(PLACE));
			},
			9, 0},
		{0x1C, "9",
			[](Town *t) {
				// Counter 7 is the last step of a building stage, so a single visit takes the
				// house to the next stage and asks the question.
				MakeHouseTile(PLACE, t->index, 7, 1, GetHouseType(PLACE), 0, 0);
				Visit(PLACE);
				return static_cast<int>(GetHouseAnimationFrame(PLACE));
			},
			9, 0},
		{0x1F, "0x0050", [](Town *) { return Accept(MAIL); }, 5, 3},
		{0x20, "1", [](Town *) { return Animate(12); }, 3, 3},
		{0x20, "3", [](Town *) { return Animate(16); }, 2, 0},
		{0x21, "1",
			[](Town *) {
				Visit(PLACE);
				return int{IsTileType(PLACE, MP_HOUSE)};
			},
			0, 1},
		{0x2A, "1", [](Town *) { return Accept(COAL); }, 8, 0},
		{0x2E, "0x0105",
			[](Town *) {
				CargoArray cargos;
				_tile_type_town_procs.add_produced_cargo(PLACE, cargos);
				return int{cargos[COAL] > 0};
			},
			1, 0},
		{0x143, "1",
			[](Town *) {
				_current_company = OWNER_TOWN;
				return int{CanDeleteHouse(PLACE)};
			},
			0, 1},
		{0x143, "1", [](Town *) { return int{CanDeleteHouse(PLACE)}; }, 1, 1},
		{0x14D, "text tower",
			[](Town *) {
				TileDesc td;
				_tile_type_town_procs.get_tile_desc(PLACE, &td);
				return int{GetString(td.text) == "Tower"};
			},
			1, 0},
		{0x14E, "0", [](Town *) { return int{_tile_type_town_procs.get_foundation(PLACE, SLOPE_N)}; }, FOUNDATION_NONE,
			FOUNDATION_LEVELED},
		{0x14F, "1",
			[](Town *) {
				_settings_game.construction.autoslope = true;
				return int{_tile_type_town_procs.terraform_tile(PLACE, DCF_NO_STRUCTURES, 0, SLOPE_N).Succeeded()};
			},
			0, 1},
	};
	for (const auto &row : ROWS) {
		for (const bool answers : {true, false}) {
			this->Load(answers ? Answering("house 0..1", row.question, row.answer) : "");
			// Set again for each round, because a row may have made the town the current company.
			_current_company = this->company->index;
			this->Build(PLACE, this->house);
			EXPECT_EQ(row.look(this->town), answers ? row.with : row.without)
				<< std::hex << row.question << " -> " << row.answer << (answers ? "" : ", unanswered");
		}
	}
}

TEST_F(AddOnHouses, KnowTheirPlaceAndNeighbours)
{
	// The first value is stage 2 plus two bits from the place: 21 ^ 1 ^ 20 is 0, so 2 remains.
	// Where std::nullopt stands, the variable is not to be had.
	const VariableRow rows[] = {
		{"0x40", 2 | (21 ^ 21 >> 4 ^ 20) % 4 << 2},
		{"0x41", 0},
		{"0x44", 0x02020101},
		{"0x47", 20 << 16 | 21},
		{"0x60(5)", 0x00000101},
		{"0x61(1)", 0x02020101},
		{"0x61(7)", 0},
		{"0x63(0x02)", 5},
		{"0x63(0x01)", 0},
		{"0x65(0x05)", 0},
		{"0x65(0x45)", 2},
		{"0x65(0x85)", 2},
		{"0x65(0xC5)", 0},
		{"0x65(0x40)", 0},
		{"0x66(0x02)", 0x01020101},
		{"0x66(0x03)", 5},
		{"0x66(0x01)", 0xFFFFFFFF},
		{"0x67(0x02)", GRFID},
		{"0x67(0x03)", 0},
		{"0x50", std::nullopt},
		{"parent 0x80", TileXY(20, 20)},
	};
	// The shared class makes the class counts 2 while the count of the house itself stays 1, which
	// gives 0x02020101.
	this->Load("house 0..1: class_id 2\n" + Telling("house 0", rows));
	const HouseID other = _house_mngr.GetID(1, GRFID);
	this->Build(PLACE, this->house, 2);
	// The neighbours stand at offsets 2 and 3. Offset 1 stays empty for the rows that ask about a
	// tile without a house.
	this->Build(PLACE + 2, other);
	this->Build(PLACE + 3, 5);
	SetHouseAnimationFrame(PLACE + 2, 5);
	ExpectVariables(rows,
		[this](uint32_t row) { GetHouseCallback(CBID_HOUSE_CUSTOM_NAME, row, 0, this->house, this->town, PLACE); });
}

TEST_F(AddOnHouses, AreCountedByWhatStandsThere)
{
	this->Load("house 0: override 2\n");
	MakeHouseTile(PLACE, this->town->index, 0, TOWN_HOUSE_COMPLETED, 2, 0, 0);
	// The second round shows that counting starts from nothing and does not add to the old
	// numbers.
	for (int i = 0; i < 2; i++) {
		UpdateHousesAndTowns();
		EXPECT_EQ(this->town->house_type_counts[this->house], 1);
		EXPECT_EQ(this->town->house_type_counts[2], 0);
	}
	ClearTownHouse(this->town, PLACE);
	EXPECT_EQ(GetNumHouses(this->house, this->town), 0u);
}

TEST_F(AddOnHouses, DrawNewRandomBitsTogether)
{
	this->Load(R"(
house 0: substitute 7
house 1: substitute 8
random house dice bit 0 triggers 2: 1 * 64
random house more_dice bit 0 triggers 2: 1 * 128
use house 0: dice
use house 1: more_dice
)");
	const HouseSpec *spec = HouseSpec::Get(this->house);
	// The second tile is placed by hand below, which is right only for a house of 1x2 tiles.
	ASSERT_EQ(spec->building_flags, BUILDING_1X2);
	this->Build(PLACE, this->house);
	const TileIndex other = PLACE + TileDiffXY(0, 1);
	this->Build(other, this->house + 1);
	// Three visits merely use up the waiting time, so the random bits must still be 0 after them.
	SetHouseProcessingTime(PLACE, 3);
	for (int i = 0; i < 3; i++) Visit(PLACE);
	EXPECT_EQ(GetHouseRandomBits(PLACE), 0);
	unsigned seen = 0;
	for (int i = 0; i < 6; i++) {
		Visit(PLACE);
		// One draw may well be 0, so the bits of six draws are joined before asking whether
		// anything was drawn.
		seen |= GetHouseRandomBits(PLACE);
		EXPECT_EQ(GetHouseRandomBits(other), GetHouseRandomBits(PLACE));
	}
	EXPECT_NE(seen, 0u);
}
