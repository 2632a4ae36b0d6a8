/**
 * Tiles of old savegames become today's.
 */
#include <ostream>

#include <gtest/gtest.h>

#include "base/date_func.h"
#include "company/company_func.h"
#include "map/animated_tile.h"
#include "map/water.h"
#include "map/water_map.h"
#include "rail/rail_map.h"
#include "saveload/convert.h"
#include "station/roadstop_cmd.h"
#include "support/airport_world.h"
#include "support/sound_world.h"
#include "town/town.h"
#include "vehicle/engine.h"
#include "vehicle/train/train.h"

namespace {

// Turns tiles as old versions stored them into today's and compares the result byte by byte.
// ConvertTile() expands the same list of steps that loading uses, and the overloads of Convert()
// choose by signature how a step is called, or skip one that doesn't work on a tile. The table
// OLD_TILES feeds it one tile at a time. The other tests call single steps for what depends on
// neighbours, companies, engines or aircraft. Map, pools and the list of animated tiles are global
// and shared by the steps.
void Convert(TileIndex tile, const SavegameVersion &, void (*convert)(TileIndex)) { convert(tile); }
void Convert(TileIndex tile, const SavegameVersion &from, void (*convert)(TileIndex, const SavegameVersion &))
{
	convert(tile, from);
}
/** Tiles alone need no other steps. */
template <class... Args>
void Convert(TileIndex, const SavegameVersion &, void (*)(Args...))
{
}

/** All that the pass does to a tile until games are checked. */
void ConvertTile(TileIndex tile, const SavegameVersion &from)
{
// The name is compared as text. The step CheckLoadedGame ends the function, and with it all
// conversions that come later in the list, while any other step does nothing here.
#define STEP(versions, function)                                                                                       \
	if (std::string_view(#function) == "CheckLoadedGame") return;
// A conversion runs only if its range of versions contains the one that the tile comes from. The
// order of the list is kept, since a later conversion builds on the bytes that an earlier one
// wrote.
#define CONVERSION(versions, function, ...)                                                                            \
	if ((versions).Has(from)) Convert(tile, from, function);
#include "saveload/load_steps.inc"
#undef CONVERSION
#undef STEP
}

/** Bytes m1 to m7. */
struct Bytes {
	// Plain ints keep the table free of casts. In the tile, m2 has 16 bits and the others are cut
	// to 8.
	int m1, m2, m3, m4, m5, m6, m7;

	bool operator==(const Bytes &) const = default;
	// GoogleTest finds this function by the type of its argument. It prints in hexadecimal, so a
	// failure can be compared with the table, and then sets the stream back to decimal.
	friend void PrintTo(const Bytes &b, std::ostream *out)
	{
		*out << std::hex;
		for (int byte : {b.m1, b.m2, b.m3, b.m4, b.m5, b.m6, b.m7}) *out << byte << ' ';
		*out << std::dec;
	}
};

Bytes GetBytes(TileIndex tile)
{
	// The seventh byte lies in a second array, _me, and has to be read and written separately.
	const Tile &t = _m[tile];
	return {t.m1, t.m2, t.m3, t.m4, t.m5, t.m6, _me[tile].m7};
}

void SetTile(TileIndex tile, TileType type, const Bytes &b)
{
	// The type goes in first, because the next statement copies type_height, where the type and
	// the height are kept, and replaces everything else.
	SetTileType(tile, type);
	_m[tile] = {_m[tile].type_height, static_cast<uint8_t>(b.m1), static_cast<uint16_t>(b.m2),
		static_cast<uint8_t>(b.m3), static_cast<uint8_t>(b.m4), static_cast<uint8_t>(b.m5), static_cast<uint8_t>(b.m6)};
	_me[tile].m7 = static_cast<uint8_t>(b.m7);
}

constexpr int TOWN = 1; ///< the nearest one

// A row says which version wrote the tile, what its type and bytes were, and what they must be
// after all conversions that apply. The lock of version 71, for example, goes in with m1 = 17 and
// m3 = 0 and comes out with m1 = 16 and m3 = 1, while m5 stays 0x15.
struct OldTile {
	const char *what;
	SavegameVersion from;
	TileType type;
	Bytes old;
	TileType type_now;
	Bytes now;
};

/* clang-format off */
constexpr OldTile OLD_TILES[] = {
	/*                                              m1    m2      m3    m4    m5    m6    m7                    m1  m2    m3    m4 m5    m6    m7 */
	{"a street of a town",        {2},    MP_ROAD, {0x80, 3,      0,    0,    0x0A, 0,    0},    MP_ROAD,      {15, TOWN, 0xF0, 0, 0x0A, 0x18, 0x40}},
	{"a company's street",        {5},    MP_ROAD, {2,    1,      0,    0x80, 0x05, 0,    0},    MP_ROAD,      {2,  TOWN, 0xF0, 0, 0x05, 0x08, 0x60}},
	{"a crossing",                {2},    MP_ROAD, {1,    2,      0x80, 1,    0x18, 0,    0},    MP_ROAD,      {1,  TOWN, 0xF1, 0, 0x41, 0x10, 0x4F}},
	{"a barred crossing",         {60},   MP_ROAD, {3,    TOWN,   0x12, 0x0F, 0x14, 0,    0},    MP_ROAD,      {3,  TOWN, 0xF2, 0, 0x60, 0x08, 0x4F}},
	{"a road depot",              {47},   MP_ROAD, {2,    0,      0,    0,    0x21, 0,    0},    MP_ROAD,      {2,  0,    0x20, 0, 0x81, 0,    0x42}},
	{"a road with a tramway",     {61},   MP_ROAD, {1,    TOWN,   0xA3, 0x5A, 0x04, 0,    0x60}, MP_ROAD,      {1,  TOWN, 0x45, 0, 0x0A, 0x10, 0xE3}},
	{"a crossing with trams",     {113},  MP_ROAD, {1,    TOWN,   0x20, 0x42, 0x54, 0,    0x60}, MP_ROAD,      {1,  TOWN, 0x40, 0, 0x51, 0x10, 0xC2}},

	{"a road bridge's ramp",      {41},   MP_TUNNELBRIDGE, {1,  0x50,   0,    0x80, 0xA2, 0, 0},    MP_TUNNELBRIDGE, {1,  0,    0x10, 0, 0x84, 0x14, 0x61}},
	{"a rail bridge's ramp",      {41},   MP_TUNNELBRIDGE, {2,  0x20,   1,    0,    0x81, 0, 0},    MP_TUNNELBRIDGE, {2,  0,    1,    0, 0x81, 0x08, 0}},
	{"a road tunnel",             {60},   MP_TUNNELBRIDGE, {16, 0,      0,    0,    0x05, 0, 0},    MP_TUNNELBRIDGE, {16, 0,    0xF0, 0, 0x05, 0,    0x50}},
	{"a tunnel with a tramway",   {113},  MP_TUNNELBRIDGE, {3,  0,      3,    0x80, 0x06, 0, 0},    MP_TUNNELBRIDGE, {3,  0,    0x30, 0, 0x06, 0,    0xE3}},
	{"grass below a bridge",      {41},   MP_TUNNELBRIDGE, {1,  0,      0,    0,    0xC0, 0, 0},    MP_CLEAR,        {16, 0,    0,    0, 3,    0x40, 0}},
	{"the sea below a bridge",    {41},   MP_TUNNELBRIDGE, {17, 0,      0,    0,    0xC9, 0, 0},    MP_WATER,        {17, 0,    0,    0, 0,    0x80, 0}},
	{"rails below a bridge",      {41},   MP_TUNNELBRIDGE, {1,  0,      2,    0,    0xE1, 0, 0},    MP_RAILWAY,      {1,  0,    2,    0, 1,    0x80, 0}},
	{"a street below a bridge",   {41},   MP_TUNNELBRIDGE, {15, 0,      0,    0,    0xEA, 0, 0},    MP_ROAD,         {15, TOWN, 0xF0, 0, 5,    0x40, 0x40}},

	{"rails with a fence",        {47},   MP_RAILWAY, {1, 0x02,   0,    0,    0x02, 0, 0},    MP_RAILWAY, {1, 0,      0,    0x02, 0x02, 0, 0}},
	{"two signals",               {63},   MP_RAILWAY, {1, 0xC5,   0xC0, 0x01, 0x41, 0, 0},    MP_RAILWAY, {1, 0x99,   0xC0, 0xC1, 0x41, 0, 0}},
	{"signals on reserved rails", {99},   MP_RAILWAY, {1, 0x0E43, 0xF0, 0x41, 0x4C, 0, 0},    MP_RAILWAY, {1, 0x83,   0xF0, 0x41, 0x4C, 0, 0}},
	{"an old reservation",        {20},   MP_RAILWAY, {1, 0x01,   0x40, 0x0C, 0x41, 0, 0},    MP_RAILWAY, {1, 0x33,   0x40, 0x01, 0x41, 0, 0}},
	{"a reserved depot",          {99},   MP_RAILWAY, {1, 7,      0,    0,    0xD2, 0, 0},    MP_RAILWAY, {1, 7,      0,    0,    0xC2, 0, 0}},

	{"a finished house",          {52},   MP_HOUSE, {0x85, TOWN, 0xC0, 9, 0xA8, 0, 0},         MP_HOUSE, {0,    TOWN, 0x80, 9, 30,   0x14, 1}},
	{"a new house",               {6},    MP_HOUSE, {0x05, 9,    0x40, 0, 0x05, 0, 0},         MP_HOUSE, {0x05, TOWN, 0,    9, 0x0D, 0,    0}},
	{"an add-on's house",         {90},   MP_HOUSE, {0,    TOWN, 0xE0, 5, 60,   0xF8, 0},      MP_HOUSE, {0,    TOWN, 0xC0, 5, 10,   0x7C, 0}},

	{"a truck stop",              {71},   MP_STATION, {3,  4, 1,    0,    69,   0,    0},    MP_STATION, {3,  4, 0x30, 0, 2,    0x10, 0x43}},
	{"a bus stop on a street",    {71},   MP_STATION, {3,  4, 1,    0,    171,  0x08, 0},    MP_STATION, {3,  4, 0x30, 0, 5,    0x18, 0x4F}},
	{"a later truck stop",        {113},  MP_STATION, {12, 4, 3,    0,    4,    0x14, 0},    MP_STATION, {12, 4, 0xC0, 0, 4,    0x10, 0xCF}},
	{"a reserved platform",       {99},   MP_STATION, {1,  4, 0,    0,    1,    0x04, 0},    MP_STATION, {1,  4, 0,    0, 1,    0,    0}},
	{"an airport's tower",        {71},   MP_STATION, {1,  4, 0,    0,    83,   0,    0},    MP_STATION, {1,  4, 0,    0, 45,   0x08, 0}},
	{"a dock",                    {71},   MP_STATION, {1,  4, 0,    0,    80,   0,    0},    MP_STATION, {1,  4, 1,    0, 4,    0x28, 0}},

	{"the sea",                   {4, 2}, MP_WATER, {16, 0, 0, 0,    0,    0, 0},    MP_WATER, {17, 0, 0, 0, 0,    0, 0}},
	{"a river",                   {81},   MP_WATER, {17, 0, 2, 0x55, 0,    0, 0},    MP_WATER, {17, 0, 2, 0x55, 0, 0, 0}},
	{"a ship depot",              {82},   MP_WATER, {1,  7, 0, 0,    0x82, 0, 0},    MP_WATER, {1,  7, 0, 0, 0x82, 0, 0}},
	{"a lock",                    {71},   MP_WATER, {17, 0, 0, 0,    0x15, 0, 0},    MP_WATER, {16, 0, 1, 0, 0x15, 0, 0}},

	{"a field",                   {31},   MP_CLEAR, {16, 0, 5,    0xFF, 0x6F, 0, 0},    MP_CLEAR, {16, 0, 0,    0, 0x03, 0, 0}},
	{"rough land with fences",    {31},   MP_CLEAR, {16, 0, 0,    0xFC, 0x07, 0, 0},    MP_CLEAR, {16, 0, 0,    0, 0x07, 0, 0}},
	{"snow",                      {134},  MP_CLEAR, {16, 0, 0,    0,    0x52, 0, 0},    MP_CLEAR, {16, 0, 0x10, 0, 0x42, 0, 0}},
	{"trees on rough land",       {80},   MP_TREES, {16, 0x15,   7, 0,  0xC3, 0, 0},    MP_TREES, {16, 0x75, 7, 0, 0xC3, 0, 0}},
	{"trees in the desert",       {134},  MP_TREES, {16, 0xFF6A, 7, 0,  0x03, 0, 0},    MP_TREES, {16, 0x9A, 7, 0, 0x03, 0, 0}},

	{"a statue",                  {51},   MP_UNMOVABLE, {2, 0, 0, 0, 2,    0, 0},    MP_UNMOVABLE, {2, TOWN, 0,    0, 2, 0, 0}},
	{"headquarters",              {111},  MP_UNMOVABLE, {2, 0, 0, 0, 0x8B, 0, 0},    MP_UNMOVABLE, {2, 0,    0x0B, 0, 4, 0, 0}},
};
/* clang-format on */

class OldTiles : public testing::Test {
protected:
	void SetUp() override
	{
		SetDate(ConvertYMDToDate(1990, 0, 1));
		// Companies 0 to 3 exist, so the owners in the table up to 3 are real ones.
		for (unsigned i = 0; i < 4; i++) DoStartupNewCompany(false);
		// The far town gets number 0 and the near one number 1. A conversion that just takes the
		// first town, or leaves a 0 behind, thus fails where TOWN is expected.
		Town::Create(TileXY(50, 50));
		Town::Create(TileXY(5, 5));
	}
};

TEST_F(OldTiles, BecomeTodays)
{
	const TileIndex tile = TileXY(7, 7);
	for (const OldTile &row : OLD_TILES) {
		SCOPED_TRACE(row.what);
		// The same tile serves for all rows. Its type and all seven bytes are written each time,
		// so nothing of the row before remains.
		SetTile(tile, row.type, row.old);
		ConvertTile(tile, row.from);
		EXPECT_EQ(GetTileType(tile), row.type_now);
		EXPECT_EQ(GetBytes(tile), row.now);
	}
}

TEST_F(OldTiles, LieInTheWaterAroundThem)
{
	struct Case {
		TileIndex tile;
		// Classes of water to put beside the tile, in this order: at y + 1, x + 1 and x - 1. More
		// than three would overwrite the last one.
		std::initializer_list<WaterClass> around;
		WaterClass now;
	};
	// At the edge of the map, without neighbours, the tile lies in the sea, and one step further
	// in it lies in a canal. Otherwise a canal beside it counts more than a river, and a river
	// more than the sea. The rows for one tile only add neighbours, so water left by an earlier
	// row is never wrong for a later one.
	const Case CASES[] = {
		{TileXY(0, 9), {}, WATER_CLASS_SEA},
		{TileXY(1, 9), {}, WATER_CLASS_CANAL},
		{TileXY(9, 9), {WATER_CLASS_SEA}, WATER_CLASS_SEA},
		{TileXY(9, 9), {WATER_CLASS_SEA, WATER_CLASS_RIVER}, WATER_CLASS_RIVER},
		{TileXY(9, 9), {WATER_CLASS_SEA, WATER_CLASS_RIVER, WATER_CLASS_CANAL}, WATER_CLASS_CANAL},
	};
	for (const Case &row : CASES) {
		TileIndex neighbour = row.tile + TileDiffXY(0, 1);
		for (const WaterClass water : row.around) {
			// The tile must be water before it can be given a class.
			MakeSea(neighbour);
			SetWaterClass(neighbour, water);
			// Goes from y + 1 to x + 1, and from there to x - 1.
			neighbour = neighbour == row.tile + TileDiffXY(0, 1) ? row.tile + 1 : row.tile - 1;
		}
		// This is the part of a dock that lies in the water, whose class is found from the tiles
		// around it.
		MakeStation(row.tile, COMPANY_FIRST, 0, STATION_DOCK, GFX_DOCK_WATER_PART);
		SetWaterClassBelowStructure(row.tile);
		EXPECT_EQ(GetWaterClass(row.tile), row.now) << row.around.size() << " neighbours";
	}
}

/** Companies that are gone left rails behind: a train on them tells who needs them, or else the rails that they join.
 */
TEST_F(OldTiles, OfLostCompaniesFindAnOwner)
{
	// Only companies 0 to 3 exist here, so 9 owns things without being there.
	constexpr Owner LOST = static_cast<Owner>(9);
	const TileIndex joined = TileXY(10, 10);
	const TileIndex occupied = TileXY(20, 10);
	const TileIndex alone = TileXY(30, 10);
	const TileIndex crossing = TileXY(40, 10);
	const TileIndex canal = TileXY(50, 10);
	for (const TileIndex tile : {joined, occupied, alone}) MakeRailNormal(tile, LOST, TRACK_BIT_X, RAILTYPE_RAIL);
	// Rails along x don't join this tile at y + 1, whose track runs along y. They do join the one
	// at x + 1, so company 2 has to become the owner and not company 1.
	MakeRailNormal(joined + TileDiffXY(0, 1), static_cast<Owner>(1), TRACK_BIT_Y, RAILTYPE_RAIL);
	MakeRailNormal(joined + TileDiffXY(1, 0), static_cast<Owner>(2), TRACK_BIT_X, RAILTYPE_RAIL);
	// Rails, road and tramway all belong to the lost company. Nobody takes over the rails, so only
	// the road along y remains, without an owner.
	MakeRoadCrossing(crossing, LOST, LOST, LOST, AXIS_Y, RAILTYPE_RAIL, ROADTYPES_ROAD, TOWN);
	MakeCanal(canal, LOST, 0);
	Train *train = Train::Create();
	train->tile = occupied;
	// The train on the rails decides, so the tile goes to company 3 although no neighbour joins
	// it.
	train->owner = static_cast<Owner>(3);

	RemoveLostOwners();
	EXPECT_EQ(GetTileOwner(joined), 2);
	EXPECT_EQ(GetTileOwner(occupied), 3);
	// Neither a train nor joined rails tell of an owner, so the rails are taken away.
	EXPECT_TRUE(IsTileType(alone, MP_CLEAR));
	ASSERT_TRUE(IsNormalRoadTile(crossing));
	EXPECT_EQ(GetRoadBits(crossing, ROADTYPE_ROAD), ROAD_Y);
	EXPECT_EQ(GetRoadOwner(crossing, ROADTYPE_ROAD), OWNER_NONE);
	EXPECT_EQ(GetRoadOwner(crossing, ROADTYPE_TRAM), OWNER_NONE);
	// A canal can lie there without an owner, so it stays and only loses its company.
	EXPECT_EQ(GetTileOwner(canal), OWNER_NONE);
	train->Destroy();
}

/** The list may name a tile twice, one that doesn't move, and one that isn't there. */
TEST_F(OldTiles, MoveOnceEach)
{
	const TileIndex house = TileXY(3, 3);
	const TileIndex tower = TileXY(4, 4);
	SetTileType(house, MP_HOUSE);
	SetTileType(tower, MP_INDUSTRY);
	// Holds a house and an industry tile twice each, a plain tile between them, and one just past
	// the end of the map. What remains keeps the order in which it first appeared.
	_animated_tile_list = {house, TileXY(9, 9), tower, house, MapSize(), tower};
	CleanAnimatedTiles();
	EXPECT_EQ(_animated_tile_list, (std::vector<TileIndex>{house, tower}));
}

/** Monorails had the number that wires have now. All rails get wires once somebody has an electric engine. */
TEST_F(OldTiles, GetWiresForElectricEngines)
{
	SetupEngines();
	const TileIndex rails = TileXY(10, 10);
	const TileIndex monorail = TileXY(12, 10);
	MakeRailNormal(rails, COMPANY_FIRST, TRACK_BIT_X, RAILTYPE_RAIL);
	// In the old numbering this tile is a monorail, although the name says otherwise.
	MakeRailNormal(monorail, COMPANY_FIRST, TRACK_BIT_X, RAILTYPE_ELECTRIC);
	Train *train = Train::Create();
	// Engine 0 isn't electric. The first call therefore only gives the monorail its new number and
	// leaves the plain rails alone.
	train->engine = 0;
	AddElectricRails();
	EXPECT_EQ(GetRailType(rails), RAILTYPE_RAIL);
	EXPECT_EQ(GetRailType(monorail), RAILTYPE_MONORAIL);

	// The first call has already moved this tile to its new number, so it gets the old one back
	// for the second try.
	SetRailType(monorail, RAILTYPE_ELECTRIC);
	while (Engine::Get(train->engine)->rail.railtype != RAILTYPE_ELECTRIC) train->engine++;
	// Now somebody has an electric engine. The plain rails change to the number that monorails
	// used to have, and must not be taken for a monorail and moved on in the same call.
	AddElectricRails();
	EXPECT_EQ(GetRailType(rails), RAILTYPE_ELECTRIC);
	EXPECT_EQ(GetRailType(monorail), RAILTYPE_MONORAIL);
	train->Destroy();
}

using LostCompanies = AirportWorld;

/** Nobody can own a ship depot or a stop on a road: they go, and the water and the road below them stay. */
TEST_F(LostCompanies, LeaveWaterAndRoads)
{
	const TileIndex canal = TileXY(30, 30);
	const TileIndex street = TileXY(30, 40);
	// A ship depot covers two tiles, so both need water before it can be built.
	for (const TileIndex tile : {canal, canal + 1}) MakeCanal(tile, OWNER_NONE, 0);
	// The town owns the road, and the stop is built over it; that ownership has to outlast the
	// stop.
	MakeRoadNormal(street, ROAD_X, ROADTYPES_ROAD, this->town->index, OWNER_TOWN, OWNER_NONE);
	ASSERT_TRUE(Do(CMD_BUILD_SHIP_DEPOT, canal, ShipDepotToBuild{AXIS_X}).Succeeded());
	const RoadStopToBuild stop = {.drive_through = true, .join = {.station = NEW_STATION}};
	ASSERT_TRUE(Do(CMD_BUILD_ROAD_STOP, street, stop).Succeeded());

	constexpr Owner LOST = static_cast<Owner>(9);
	for (const TileIndex tile : {canal, canal + 1, street}) SetTileOwner(tile, LOST);
	// The owner is stored in the station and again in its tile, so both have to be lost for a
	// state that such a game could have.
	Station::GetByTile(street)->owner = LOST;
	RemoveLostOwners();
	// Tiles and station give up the owner in separate steps. Only after both do they agree again,
	// as the check that follows demands.
	ForgetLostStationOwner(Station::GetByTile(street));
	EXPECT_EQ(FindFault(), "");
	// Takes away the depot and the stop themselves. Water must be left on both tiles of the depot,
	// and the town's road below the stop.
	for (const TileIndex tile : {canal, canal + 1, street}) RemoveWhatNobodyCanOwn(tile);
	EXPECT_TRUE(IsWaterTile(canal) && IsWaterTile(canal + 1));
	EXPECT_TRUE(IsNormalRoadTile(street) && HasTownOwnedRoad(street));
	EXPECT_EQ(FindFault(), "");
}

using AirportsByOldPlans = AirportWorld;

/** Other plans had other tiles and other ways: aircraft begin again, in the hangar or in the air. */
TEST_F(AirportsByOldPlans, AreLaidAnew)
{
	Station *west = BuildAirport(AIRPORT_INTERNATIONAL, West());
	Station *east = BuildAirport(AIRPORT_CITY, East());
	std::vector<Aircraft *> fleet;
	for (int i = 0; i < 8; i++) {
		// Aircraft 0 and 4 are helicopters and the rest are aeroplanes. Those with even numbers
		// start in the west, the others in the east, and all of them fly between the two airports.
		fleet.push_back(Buy(i % 4 == 0 ? SMALL_HELICOPTER : SMALL_AEROPLANE, i % 2 == 0 ? west : east, {west, east}));
		Start(fleet.back());
		// The aircraft start one after another, so that they are spread over hangars, runways and
		// the air when the plan changes.
		this->Run(300);
	}
	this->Run(2000);

	const std::vector<AirportTileTable> plan(
		AirportSpec::Get(west->airport_type)->table.begin(), AirportSpec::Get(west->airport_type)->table.end());
	// Gives every tile the same wrong look, so the comparison below passes only if each one is
	// laid again from the plan.
	for (const AirportTileTable &part : plan) SetStationGfx(west->airport_tile + ToTileIndexDiff(part.offset), 7);
	for (Aircraft *a : fleet) {
		// A place on the way through the airport as another plan might have counted it. It must
		// not be used with today's plan.
		if (a->target_airport == west->index) a->position = a->previous_position = 100;
	}
	// Marks every block as taken. Unless laying the airport anew frees them, aircraft would wait
	// there forever.
	west->airport_blocks = ~uint64_t{0};
	// The eastern airport has not been damaged, but aircraft fly to both, and it must also come
	// through being laid anew.
	for (Station *st : {west, east}) LayAirportAnew(st);
	for (const AirportTileTable &part : plan) {
		EXPECT_EQ(GetStationGfx(west->airport_tile + ToTileIndexDiff(part.offset)), part.gfx);
	}
	EXPECT_EQ(FindFault(), "");

	std::vector<Money> earned;
	for (const Aircraft *a : fleet) earned.push_back(a->profit_this_year);
	this->Run(15000);
	// Each aircraft has to earn more than before, which it can do only if it has found its way out
	// of where it was put and goes on flying.
	for (size_t i = 0; i < fleet.size(); i++) EXPECT_GT(fleet[i]->profit_this_year, earned[i]) << i;
	EXPECT_EQ(FindFault(), "");
}

} // namespace
