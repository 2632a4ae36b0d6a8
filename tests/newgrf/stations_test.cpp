/** Rail stations and waypoints of add-ons: what the game does with their answers, and what they find out. */
#include "newgrf/station_spec.h"

#include "base/date_func.h"
#include "cargo/cargopacket.h"
#include "cargo/loading.h"
#include "map/animated_tile.h"
#include "rail/rail_cmd.h"
#include "station/station.h"
#include "station/station_cmd.h"
#include "station/station_map.h"
#include "station/waypoint.h"
#include "support/add_on_game.h"
#include "support/add_on_questions.h"
#include "support/industry_world.h"
#include "support/test_screen.h"
#include "vehicle/train/train.h"

namespace {

// Loads station add-ons into a small world and checks both directions: what callback answers do to
// tiles, and which values variables give to the add-on. Most tests load STATIONS with some text
// added, build at PLACE (x 20, y 21 on a map 64 wide) and then look at the tile or the station.
// Load has to come before Build, since looks are found by class and number.
constexpr TileIndex PLACE = 21 * 64 + 20;
constexpr CargoID COAL = 1;
constexpr CargoID MAIL = 2;
constexpr StationClassID OWN_CLASS = static_cast<StationClassID>(2);

/** Two looks for a station that want to hear all questions, and one for a waypoint. */
const std::string STATIONS = R"(
add_on "STAT" "Stations" "For tests"
sprites station: boxes = 10x10 red * 2 wider
look station boxes: boxes
station 0..1: station_class TEST, callback_mask 0x0F, animation 9 1, animation_speed 1, animation_triggers 1
	sprite_layouts [[ground 1012, building @1069 at 0 0 0 size 16 5 8] [ground 1011]
		[ground 1012, building @1070 at 0 0 0 size 16 5 8] [ground 1011]]
station 2: station_class WAYP
use station 0..2: boxes
)";

class AddOnStations : public IndustryWorld {
protected:
	void SetUp() override
	{
		IndustryWorld::SetUp();
		// A set of bits, one for each rail type that the company may build.
		this->company->rail_types = 1 << RAILTYPE_RAIL;
	}

	void Load(const std::string &text) const
	{
		_grfconfig.clear();
		// The added text comes last, so it can change what STATIONS has set, such as
		// `callback_mask`.
		this->game.Use(STATIONS + text);
		AddOnGame::Load();
		// Looks 0 and 1 are in this class; the third one is for waypoints. A failure here ends
		// only Load, not the test that called it.
		ASSERT_EQ(GetNumCustomStations(OWN_CLASS), 2u);
	}

	static bool Build(TileIndex tile, uint8_t length = 1, uint16_t look = 0, Axis axis = AXIS_X)
	{
		const RailStationToBuild station{.axis = axis, .length = length, .look = {OWN_CLASS, look}};
		return Do(CMD_BUILD_RAIL_STATION, tile, station).Succeeded();
	}

	const AddOnGame game;
};

int Animate(unsigned ticks)
{
	AddAnimatedTile(PLACE);
	// Counts from 1, so at speed 1 the frame moves in ticks 2 and 4: Animate(4) gives 2. The
	// counter is global and stays at `ticks` + 1.
	for (_tick_counter = 1; _tick_counter <= ticks; _tick_counter++) AnimateAnimatedTiles();
	return GetStationAnimationFrame(PLACE);
}

/** How many pixels a window shows of the building. */
int DrawInWindow()
{
	const TestScreen screen("8bpp-simple", 64, 64);
	DrawStationTile(32, 32, RAILTYPE_RAIL, AXIS_X, OWN_CLASS, 0);
	constexpr uint8_t TRACK = 15; // the picture that stands for all others
	int pixels = 0;
	for (int i = 0; i < 64 * 64; i++) {
		const uint8_t colour = screen.IndexAt(i % 64, i / 64);
		// Neither the empty background nor the track counts. The first box has 10 * 10 = 100
		// pixels and the wider one 110, which tells the layouts apart.
		pixels += colour != 0 && colour != TRACK;
	}
	return pixels;
}

} // namespace

TEST_F(AddOnStations, GetTheirWay)
{
	static const AnswerRow<> ROWS[] = {
		{0x13, "0", [] { return int{IsRailStationTile(PLACE)}; }, 0, 1},
		{0x14, "0", DrawInWindow, 100, 110},
		{0x24, "6", [] { return int{GetStationGfx(PLACE)}; }, 6, 2},
		{0x24, "8", [] { return int{GetStationGfx(PLACE)}; }, 2, 2},
		{0x140, "5", [] { return int{GetStationAnimationFrame(PLACE)}; }, 5, 0},
		{0x140, "0xFE", [] { return static_cast<int>(_animated_tile_list.size()); }, 1, 0},
		{0x141, "7", [] { return Animate(4); }, 7, 2},
		{0x141, "0xFF", [] { return Animate(4); }, 0, 2},
		{0x142, "0", [] { return Animate(4); }, 4, 2},
	};
	for (const auto &row : ROWS) {
		// The second round, without an answer, shows what the game does by itself, so that a row
		// can't pass by chance.
		for (const bool answers : {true, false}) {
			this->Load(answers ? Answering("station 0", row.question, row.answer, "boxes") : "");
			// The result isn't checked because the answer 0 to question 0x13 forbids the station.
			Build(PLACE);
			EXPECT_EQ(row.look(), answers ? row.with : row.without)
				<< std::hex << row.question << " -> " << row.answer << (answers ? "" : ", unanswered");
			Do(CMD_LANDSCAPE_CLEAR, PLACE);
		}
	}
}

TEST_F(AddOnStations, MoveWhileTrainsLoad)
{
	this->Load("station 0: animation_triggers 0x20\n" + Answering("station 0", 0x140, "5", "boxes"));
	Build(PLACE, 2);
	Station *st = Station::GetByTile(PLACE);
	st->goods[COAL].cargo.Append(CargoPacket::Create(st->index, PLACE, uint16_t{30}, ST_INDUSTRY, INVALID_SOURCE));
	Train *train = Train::Create();
	// The train never drove here: these fields and the list of loading vehicles are all that puts
	// it in the station.
	train->tile = PLACE;
	train->last_station = st->index;
	train->cargo_type = COAL;
	train->cargo_capacity = 20;
	train->current_order.MakeLoading(false);
	st->loading_vehicles.push_back(train);
	// Building must not have moved it already, or the 5 below would prove nothing about loading.
	EXPECT_EQ(GetStationAnimationFrame(PLACE), 0);
	LoadUnloadStation(st);
	EXPECT_GT(train->cargo.Count(), 0u);
	EXPECT_EQ(GetStationAnimationFrame(PLACE), 5);
	// The whole platform moves, not just the tile where the train stands.
	EXPECT_EQ(GetStationAnimationFrame(PLACE + 1), 5);
	st->loading_vehicles.clear();
}

TEST_F(AddOnStations, KnowTheirPlaceNeighboursAndCargo)
{
	static const VariableRow rows[] = {
		{"0x40", 0x03231011},
		{"0x41", 0x03130011},
		{"0x42", 0},
		{"0x43", 0},
		{"0x44", 4},
		{"0x45", 0x3733},
		{"0x46", 0x032300F0},
		{"0x47", 0x03130000},
		{"0x49", 0x03231011},
		{"0x4A", 6},
		{"0x5F", 0x05123406},
		{"0x66(0)", 6},
		{"0x66(0x01)", 3},
		{"0x66(0xF0)", 0xFFFFFFFF},
		{"0x67(0)", 0x05080000},
		{"0x67(0xE0)", 0x00080001},
		{"0x68(0x10)", 0x1501},
		{"0x68(0xF0)", 0xFFFFFFFF},
		{"0x82", 0x32},
		{"0x84", 0x1234},
		{"0x86", 0},
		{"0xF0", 1},
		{"0xFA", 5},
		{"0x48", 2},
		{"0x60(1)", 4095},
		{"0x60(99)", 0},
		{"0x61(1)", 9},
		{"0x62(1)", 175},
		{"0x63(1)", 7},
		{"0x64(1)", 0x0B0A},
		{"0x65(1)", 8},
		{"0x65(2)", 0},
		{"0x8A", 0},
		{"0x90", 0xFFFF},
		{"0x94", 5000},
		{"0x95", 0x8F},
		{"0x98", 0},
		{"0xEC", 0},
		{"0xF1", 0},
		{"0xF2", 0},
		{"0xF7", 0x12},
		{"0x50", std::nullopt},
		{"parent 0x80", TileXY(30, 30)},
	};
	// Without the 0 here the mask of STATIONS would let building ask the group from Telling, whose
	// answers are meant for the rows.
	this->Load("station 0: callback_mask 0\n" + Telling("station 0", rows));
	// Three tiles along y from here put PLACE in the middle of its platform, with a neighbour on
	// each side.
	const TileIndex first = PLACE - TileDiffXY(0, 1);
	ASSERT_TRUE(Build(first, 3, 0, AXIS_Y));
	ASSERT_TRUE(Build(first + 1, 3, 1, AXIS_Y));
	SetStationAnimationFrame(PLACE, 6);
	SetStationAnimationFrame(PLACE + TileDiffXY(0, 1), 3);
	SetStationTileRandomBits(PLACE, 5);
	// Raises a corner of the tile two before PLACE in x, so 0x67(0xE0) finds a slope there while
	// 0x67(0) finds none.
	SetTileHeight(PLACE + TileDiffXY(-2, 1), 2);

	Station *st = Station::GetByTile(PLACE);
	// Variable 0x5F puts these together with the tile's bits and the triggers: 5, 0x1234 and 6
	// give 0x05123406.
	st->random_bits = 0x1234;
	st->waiting_triggers = 6;
	st->default_name = 0x1234;
	st->build_date = DAYS_TILL_ORIGINAL_BASE_YEAR + 5;
	st->airport_blocks = 0x1234;
	GoodsEntry &coal = st->goods[COAL];
	coal.flags = GOODS_ACCEPTED | GOODS_SUPPLIED;
	coal.days_since_pickup = 9;
	coal.last_speed = 10;
	coal.last_age = 11;
	// More than 0x60 can tell, which stops at 4095; 0x94 gives the whole 5000.
	CargoPacket *packet = CargoPacket::Create(st->index, PLACE, 5000, ST_INDUSTRY, 0);
	packet->days_in_transit = 7;
	coal.cargo.Append(packet);

	const StationSpec *spec = GetStationSpec(PLACE);
	// The number of the row goes in as the first parameter, by which the group from Telling picks
	// the variable to report.
	ExpectVariables(rows, [&](uint32_t row) { GetStationCallback(CBID_STATION_TILE_LAYOUT, row, 0, spec, st, PLACE); });
}

TEST_F(AddOnStations, AreAloneInWindows)
{
	static const VariableRow rows[] = {{"0x40", 0x2110000}, {"0x42", 0}, {"0x43", 0}, {"0x44", 2},
		{"0x45", std::nullopt}, {"0xF0", std::nullopt}, {"parent 0x80", std::nullopt}};
	this->Load(Telling("station 0", rows));
	const StationSpec *spec = GetCustomStationSpec(OWN_CLASS, 0);
	// There is neither station nor tile in a window, so variables that need one must have no value
	// instead of reading through null.
	ExpectVariables(
		rows, [&](uint32_t row) { GetStationCallback(CBID_STATION_TILE_LAYOUT, row, 0, spec, nullptr, INVALID_TILE); });
}

TEST_F(AddOnStations, MayBeWaypoints)
{
	static const VariableRow rows[] = {{"0x40", 0x02110000}, {"0x48", 0}, {"0x62(1)", 0}, {"0x8A", 0x40}, {"0x8F", 175},
		{"0x90", 0xFFFF}, {"0xF0", 0x81}, {"0x50", std::nullopt}};
	this->Load("station 2: animation_triggers 0x40\n" + Telling("station 2", rows));
	// A waypoint needs track beneath it, so this line comes first.
	Do(CMD_BUILD_RAILROAD_TRACK, PLACE, TrackLine{PLACE + 5, TRACK_X});
	// Look 1 is the one from the add-on, the first that it adds to the class.
	const WaypointToBuild waypoint{.look = {STAT_CLASS_WAYP, 1}};
	ASSERT_TRUE(Do(CMD_BUILD_RAIL_WAYPOINT, PLACE + 1, waypoint).Succeeded());
	const Waypoint *wp = Waypoint::GetByTile(PLACE + 1);
	EXPECT_EQ(wp->anim_triggers, 0x40) << "as after loading the game";
	const StationSpec *spec = GetStationSpec(PLACE + 1);
	ExpectVariables(
		rows, [&](uint32_t row) { GetStationCallback(CBID_STATION_TILE_LAYOUT, row, 0, spec, wp, PLACE + 1); });
}

/** Pictures follow the first cargo that waits and has some; their numbers count from the first set on. */
TEST_F(AddOnStations, GrowWithTheirCargo)
{
	this->Load(R"(
station 0: cargo_threshold 100
sprites station: a = 4x4 red, b = 4x4 red, c = 4x4 red, d = 4x4 red, e = 4x4 red, f = 4x4 red, g = 4x4 red
look station heap: a b c, loading d e f g
look station bags: g, loading g
look station floor: a
use station 0: 1 -> heap, 2 -> bags, no_cargo -> floor
)");
	ASSERT_TRUE(Build(PLACE));
	Station *st = Station::GetByTile(PLACE);
	const StationSpec *spec = GetStationSpec(PLACE);
	const auto get_set = [&] { return static_cast<int>(GetCustomStationRelocation(spec, st, PLACE)); };
	const auto add = [&](CargoID cargo, uint16_t amount) {
		st->goods[cargo].cargo.Append(CargoPacket::Create(st->index, PLACE, amount, ST_INDUSTRY, 0));
	};
	// No cargo waits, so this is picture `a`, and `b` to `g` follow as 1 to 6.
	const int first = get_set();
	add(MAIL, 1);
	EXPECT_EQ(get_set(), first + 6);
	add(COAL, 50);
	// Coal has the lower number and so goes before the mail. 50 of 100 is the middle of `a b c`,
	// thus `b`.
	EXPECT_EQ(get_set(), first + 1);
	add(COAL, 1950);
	// 2000 is past the threshold, so the pictures for loading apply: `e`, the second of `d e f g`.
	EXPECT_EQ(get_set(), first + 4);
	add(COAL, 30000);
	// 32000 is far more than the pictures count up to, and the last one must stay.
	EXPECT_EQ(get_set(), first + 6);
}

TEST_F(AddOnStations, OfALargeClassCanAllBeChosen)
{
	// More than a byte can hold, and within the 2 + 200 + 200 looks of the class.
	constexpr uint16_t LOOK = 300;
	this->Load("");
	for (const std::string name : {"MORE", "MOST"}) {
		this->game.Use("add_on " + name + " \"More\" \"\"" + R"(
sprites station: boxes = 10x10 red
look station boxes: boxes
station 0..199: station_class TEST
use station 0..199: boxes
)");
	}
	AddOnGame::Load();
	ASSERT_TRUE(Build(PLACE, 1, LOOK));
	EXPECT_EQ(GetStationSpec(PLACE), GetCustomStationSpec(OWN_CLASS, LOOK));
}

/** A station that has all it can have gives its tiles places that they had before. */
TEST_F(AddOnStations, KeepTheirLooksInAFullList)
{
	this->Load("");
	const StationSpec *spec = GetCustomStationSpec(OWN_CLASS, 0);
	ASSERT_TRUE(Build(PLACE));
	Station *st = Station::GetByTile(PLACE);
	// Each call takes one more place for look 1, up to 254, the last there is.
	while (AllocateSpecToStation(GetCustomStationSpec(OWN_CLASS, 1), st, true) < 254) {}
	// With false it only asks. No place is free, so the one that this look already has, 1, is
	// given again.
	EXPECT_EQ(AllocateSpecToStation(spec, st, false), 1);
	ASSERT_TRUE(Build(PLACE));
	EXPECT_EQ(GetStationSpec(PLACE), spec);

	DeallocateSpecFromStation(st, 2);
	DeallocateSpecFromStation(st, 3);
	// A free place goes before one that is shared, and the lowest free one is 2.
	EXPECT_EQ(AllocateSpecToStation(spec, st, false), 2);
	for (int place = 4; place < 255; place++) DeallocateSpecFromStation(st, static_cast<uint8_t>(place));
	// Places 0 and 1 remain, the latter because the tile at PLACE still uses it; the list ends
	// after the highest place in use.
	EXPECT_EQ(st->spec_count, 2);
	Do(CMD_LANDSCAPE_CLEAR, PLACE);
	// With the last tile gone nothing needs place 1, and the list is empty.
	EXPECT_EQ(st->spec_count, 0);
}
