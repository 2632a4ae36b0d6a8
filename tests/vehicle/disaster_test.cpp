/** Disasters strike, do the damage that the news tell of, and leave nothing behind. */
#include "vehicle/disaster/disaster.h"

#include <set>

#include "catalogue/texts/news.h"
#include "gui/news/news_queue.h"
#include "industry/industry_map.h"
#include "map/water_map.h"
#include "rail/rail_map.h"
#include "support/airport_world.h"
#include "support/road_world.h"
#include "support/sound_world.h"
#include "vehicle/vehicle_cmd.h"

namespace {

/** Of no vehicle: the ground sinks. */
constexpr uint8_t SUBSIDENCE = DST_END;

// Returns the first one in the pool or null. The tests keep to one disaster at a time, so null
// also means that it is over.
DisasterVehicle *GetDisaster()
{
	for (DisasterVehicle *v : DisasterVehicle::Iterate()) return v;
	return nullptr;
}

bool IsInTheNews(StringID text)
{
	return std::any_of(_news.begin(), _news.end(), [text](const NewsItem &item) { return item.string == text; });
}

/** What begins next in a year; DST_END + 1 when nothing does. */
uint8_t GetNextDisaster(Year year)
{
	// Old news must go first, because the sinking ground is recognised by its news alone.
	_news.clear();
	SetDate(ConvertYMDToDate(year, 5, 1));
	// With 2 days left the first daily loop only counts down to 1 and nothing may appear. The
	// second one reaches zero, starts a disaster if one is possible, and draws a new delay of 730
	// to 1241 days, which is 730 plus 0 to 511.
	_disaster_delay = 2;
	DisasterDailyLoop();
	EXPECT_EQ(_disaster_delay, 1);
	EXPECT_EQ(GetDisaster(), nullptr);
	DisasterDailyLoop();
	EXPECT_GE(_disaster_delay, 730);
	EXPECT_LE(_disaster_delay, 1241);
	if (IsInTheNews(TXT_NEWS_DISASTER_COAL_MINE)) return SUBSIDENCE;
	return GetDisaster() == nullptr ? SUBSIDENCE + 1 : GetDisaster()->subtype;
}

/** Sends all others away until this one comes. */
void StartDisaster(uint8_t kind, Year year)
{
	_settings_game.difficulty.disasters = 1;
	// The kind is drawn at random among those of the year, hence the many tries. On success the
	// disaster is left in the world for the caller. FAIL ends only this function, so the test
	// itself goes on.
	for (int i = 0; i < 1000; i++) {
		if (GetNextDisaster(year) == kind) return;
		if (GetDisaster() != nullptr) GetDisaster()->Destroy();
	}
	FAIL() << "it never comes";
}

/** The number of ticks, or -1 when it has not happened. */
template <typename Happened>
int RunUntil(Happened happened)
{
	constexpr int MANY_TICKS = 20'000;
	// The condition is asked before each tick, so 0 means that it held from the start. Callers
	// that ask for more than 0 thus also demand that it took some time.
	for (int tick = 0; tick < MANY_TICKS; tick++) {
		if (happened()) return tick;
		StateGameLoop();
		// The consistency check runs on every 256th tick only. A fault ends the loop early and is
		// reported below, and the caller gets -1.
		if (tick % 256 == 0 && FindFault() != "") break;
	}
	EXPECT_EQ(FindFault(), "");
	return -1;
}
bool IsOver() { return GetDisaster() == nullptr; }

class Disasters : public AirportWorld {
protected:
	/** Of a kind that is attacked or sinks. */
	static Industry *FoundTarget(IndustryBehaviour behaviour)
	{
		// Tries the kinds with this behaviour on one tile after another, row by row, until one can
		// be founded. Null means that none could, so callers should check it.
		for (IndustryType type = 0; type < NUM_INDUSTRYTYPES; type++) {
			if ((GetIndustrySpec(type)->behaviour & behaviour) == 0) continue;
			for (TileIndex tile = TileXY(30, 45); tile < TileXY(30, 50); tile++) {
				if (Industry *i = Found(type, tile)) return i;
			}
		}
		return nullptr;
	}

	static void MakeSeaInTheWest()
	{
		for (unsigned y = 0; y < MapMaxY(); y++) {
			// Sixteen columns along the western edge become water, so that submarines have a place
			// to appear and room to move.
			for (unsigned x = 0; x < 16; x++) MakeCanal(TileXY(x, y), OWNER_WATER, 0);
		}
	}
};

TEST_F(Disasters, ComeInTheirTime)
{
	// The mine and the sea are there so that sinking ground and submarines have a place to strike.
	// Without them their years would come out emptier.
	ASSERT_NE(FoundTarget(INDUSTRYBEH_CAN_SUBSIDENCE), nullptr);
	MakeSeaInTheWest();
	const struct {
		Year year;
		std::set<uint8_t> kinds;
	} CASES[] = {
		{1929, {}},
		{1930, {DST_ZEPPELIN}},
		{1950, {DST_ZEPPELIN, DST_SMALL_UFO, DST_SMALL_SUBMARINE, SUBSIDENCE}},
		{1985, {DST_BIG_SUBMARINE}}, // jets and helicopters find no target
		{2005, {DST_BIG_UFO, DST_BIG_SUBMARINE}},
		{2100, {}},
	};
	for (const bool enabled : {false, true}) {
		// When disasters are off, nothing may come in any year, yet GetNextDisaster() still
		// expects the delay to be drawn anew.
		_settings_game.difficulty.disasters = enabled;
		for (const auto &[year, kinds] : CASES) {
			std::set<uint8_t> seen;
			// A hundred draws per year make it very unlikely that one of the up to four kinds is
			// missed.
			for (int i = 0; i < 100; i++) {
				seen.insert(GetNextDisaster(year));
				if (GetDisaster() != nullptr) GetDisaster()->Destroy();
			}
			seen.erase(SUBSIDENCE + 1);
			EXPECT_EQ(seen, enabled ? kinds : std::set<uint8_t>()) << year;
			// Destroying a disaster must also remove vehicles that belong to it, or they would be
			// counted here.
			EXPECT_EQ(Vehicle::GetNumItems(), 0u);
		}
	}
}

TEST_F(Disasters, CrashAnAirshipOnASmallAirport)
{
	// The bigger airport is there as well, but the airship has to come down on the country
	// airport, whose blocks are watched below.
	BuildAirport(AIRPORT_INTERNATIONAL, East());
	const Station *st = BuildAirport(AIRPORT_COUNTRY, West());
	StartDisaster(DST_ZEPPELIN, 1935);
	ASSERT_GT(RunUntil([] { return IsInTheNews(TXT_NEWS_DISASTER_AIRSHIP); }), 0);
	// The order matters: the news comes while the airport is still free, and only later is it
	// blocked.
	EXPECT_EQ(st->airport_blocks, 0u);
	ASSERT_GT(RunUntil([st] { return st->airport_blocks != 0; }), 0);
	const DisasterVehicle *wreck = GetDisaster();
	ASSERT_GT(RunUntil([wreck] { return wreck->Stage() == 3; }), 0);
	EXPECT_EQ(wreck->z_pos, 8);
	EXPECT_TRUE(IsAirportTile(wreck->tile));
	DeleteStationNews(st->index);
	EXPECT_FALSE(IsInTheNews(TXT_NEWS_DISASTER_AIRSHIP)) << "they name the station";
	// The wreck lies there for more than 13,000 ticks, which still fits into the 20,000 that
	// RunUntil() waits. Afterwards the airport must be free again.
	EXPECT_GT(RunUntil(IsOver), 13'000);
	EXPECT_EQ(st->airport_blocks, 0u);
}

TEST_F(Disasters, BombIndustries)
{
	constexpr struct {
		DisasterSubtype kind;
		Year year;
		IndustryBehaviour target;
		StringID news;
	} CASES[] = {
		{DST_AIRPLANE, 1972, INDUSTRYBEH_AIRPLANE_ATTACKS, TXT_NEWS_DISASTER_REFINERY},
		{DST_HELICOPTER, 1992, INDUSTRYBEH_CHOPPER_ATTACKS, TXT_NEWS_DISASTER_FACTORY},
	};
	for (const auto &[kind, year, target, news] : CASES) {
		// First the industry closes during the approach, so the attacker must leave without any
		// news. Then it stays and is hit.
		for (const bool closes : {true, false}) {
			SCOPED_TRACE(testing::Message() << int{kind} << " closes " << closes);
			Industry *i = FoundTarget(target);
			ASSERT_NE(i, nullptr);
			StartDisaster(kind, year);
			Direction &direction = GetDisaster()->direction;
			// Turned round, the attacker would miss the edge where it vanishes. FindFault() must
			// notice this, and the direction is put back so that the flight can go on.
			direction = ReverseDir(direction);
			EXPECT_NE(FindFault(), "") << "it would never leave";
			direction = ReverseDir(direction);
			ASSERT_GT(RunUntil([] { return GetDisaster()->Stage() == 1; }), 0);
			if (closes) {
				i->Destroy();
				EXPECT_GT(RunUntil(IsOver), 0);
				EXPECT_FALSE(IsInTheNews(news));
				continue;
			}
			ASSERT_GT(RunUntil([news = news] { return IsInTheNews(news); }), 0);
			// After the attack no tile of the industry may still be a finished one: it is either
			// gone or no longer complete.
			for (const TileIndex tile : i->location) {
				EXPECT_FALSE(IsTileType(tile, MP_INDUSTRY) && IsIndustryCompleted(tile));
			}
			EXPECT_GT(RunUntil(IsOver), 0);
			// Makes room for the next target, which is founded in the same area. The closing round
			// has done this already.
			i->Destroy();
		}
	}
}

TEST_F(Disasters, LetSubmarinesCruise)
{
	MakeSeaInTheWest();
	for (const auto &[kind, year] : {std::pair(DST_SMALL_SUBMARINE, 1940), std::pair(DST_BIG_SUBMARINE, 2009)}) {
		StartDisaster(kind, year);
		const TileIndex begin = GetDisaster()->tile;
		unsigned farthest = 0;
		// Stops when the submarine is gone or has left the water. As it must be gone afterwards,
		// it stayed in the water all the time, and both kinds do so for exactly 8881 ticks.
		EXPECT_EQ(RunUntil([&] {
			if (IsOver()) return true;
			farthest = std::max(farthest, DistanceManhattan(GetDisaster()->tile, begin));
			return !IsWaterTile(GetDisaster()->tile);
		}),
			8881);
		EXPECT_TRUE(IsOver());
		EXPECT_GT(farthest, 10u);
	}
}

TEST_F(Disasters, LetTheGroundAboveMinesSink)
{
	const Industry *mine = FoundTarget(INDUSTRYBEH_CAN_SUBSIDENCE);
	ASSERT_NE(mine, nullptr);
	for (TileIndex tile = 0; tile < MapSize(); tile++) {
		// All open land gets full grass, so that afterwards a lower density marks the tiles that
		// sank.
		if (IsTileType(tile, MP_CLEAR)) MakeClear(tile, CLEAR_GRASS, 3);
	}
	StartDisaster(SUBSIDENCE, 1984);
	const TileIndex north = mine->location.tile;
	int sunk = 0;
	for (TileIndex tile = 0; tile < MapSize(); tile++) {
		if (!IsTileType(tile, MP_CLEAR) || GetClearDensity(tile) == 3) continue;
		// The ground sinks in a straight line from the mine's northern tile, along one axis and at
		// most 29 tiles far.
		EXPECT_TRUE(TileX(tile) == TileX(north) || TileY(tile) == TileY(north));
		EXPECT_LE(DistanceManhattan(tile, north), 29u);
		sunk++;
	}
	EXPECT_GT(sunk, 10);
}

class DisastersOnTheGround : public RoadWorld {
protected:
	void SetUp() override
	{
		RoadWorld::SetUp();
		BuildStreet(10, 40);
		this->depot = BuildDepot(20);
	}

	TileIndex depot = 0;
};

TEST_F(DisastersOnTheGround, DestroyARoadVehicle)
{
	// The only vehicle in the world, so the object in the sky must choose it, though it stands in
	// a depot.
	const RoadVehicle *sold = Buy(OLD_BUS, this->depot);
	StartDisaster(DST_SMALL_UFO, 1960);
	DisasterVehicle *ufo = GetDisaster();
	ASSERT_GT(RunUntil([ufo] { return ufo->Stage() == 1; }), 0);
	// At this stage dest_tile holds the number of the vehicle and not a tile.
	EXPECT_EQ(ufo->dest_tile, sold->index);
	ASSERT_TRUE(Do(CMD_SELL_ROAD_VEH, 0, VehicleToSell{sold->index}).Succeeded());
	// Once its target is sold, it must forget the number and go back to flying about at height
	// 135, or it would follow a vehicle that no longer exists.
	EXPECT_EQ(ufo->Stage(), 0);
	EXPECT_EQ(ufo->z_pos, 135);

	const StationID stops[] = {BuildStop(12), BuildStop(38)};
	const RoadVehicle *bus = Buy(OLD_BUS, this->depot, {stops[0], stops[1]});
	Start(bus);
	ASSERT_GT(RunUntil([] { return IsInTheNews(TXT_NEWS_DISASTER_UFO_VEHICLE); }), 0);
	EXPECT_TRUE(bus->IsCrashed());
	EXPECT_GT(RunUntil(IsOver), 0);
	// The wreck of the bus must disappear too, not just the visitor.
	EXPECT_GT(RunUntil([] { return Vehicle::GetNumItems() == 0; }), 0);
}

TEST_F(DisastersOnTheGround, LandOnRails)
{
	const Company *rival = DoStartupNewCompany(true);
	const TileIndex rails = TileXY(26, STREET + 3);
	// Lies right beside the company's own track and must survive the landing, so the damage has to
	// look at the owner.
	const TileIndex rivals_rails = rails + TileDiffXY(0, 1);
	MakeRailNormal(rails, this->company->index, TRACK_BIT_X, RAILTYPE_RAIL);
	MakeRailNormal(rivals_rails, rival->index, TRACK_BIT_X, RAILTYPE_RAIL);
	const RoadVehicle *bus = Buy(OLD_BUS, this->depot);

	StartDisaster(DST_BIG_UFO, 2050);
	ASSERT_GT(RunUntil([] { return IsInTheNews(TXT_NEWS_DISASTER_UFO_LANDED); }), 0);
	EXPECT_EQ(GetDisaster()->tile, rails);
	// The landing puts the bus close to a breakdown at once, while the track is lost only when the
	// visit is over.
	EXPECT_EQ(bus->breakdown_counter, 5);
	EXPECT_TRUE(IsPlainRailTile(rails));
	EXPECT_GT(RunUntil(IsOver), 0);
	EXPECT_TRUE(IsTileType(rails, MP_CLEAR));
	EXPECT_TRUE(IsPlainRailTile(rivals_rails));
}

} // namespace
