/**
 * Who gets the cargo of a producer, and how much of it.
 */
#include "cargo/cargotype.h"
#include "catalogue/texts/news.h"
#include "gui/news/news_queue.h"
#include "support/station_world.h"

namespace {

constexpr CargoID COAL = 1;
constexpr SourceID MINE = 7;

// Two stations side by side, both of the company and in reach of the same producer. The tests
// change their ratings, parts and owners and then share out cargo between them.
class CargoSharing : public StationWorld {
protected:
	void SetUp() override
	{
		// The world comes first, as founding a station needs its company.
		StationWorld::SetUp();
		for (unsigned i = 0; i < 2; i++) {
			this->stations.push_back(this->FoundStation(TileXY(10, 10 + i), this->company->index));
			this->Serve(this->stations[i], 175);
		}
	}

	static void Serve(Station *st, uint8_t rating)
	{
		for (GoodsEntry &goods : st->goods) {
			goods.rating = rating;
			// A last_speed of 0 would mean that no vehicle has come for the cargo yet, and the
			// station could be left out.
			goods.last_speed = 50;
		}
	}

	unsigned Share(CargoID cargo, unsigned amount)
	{
		return MoveGoodsToStation(cargo, amount, ST_INDUSTRY, MINE, &this->stations);
	}

	StationList stations;
};

TEST_F(CargoSharing, FollowsTheRatings)
{
	// The numbers agree with this reckoning: a lone station gets amount * rating / 256 + 1. Of
	// two, the weaker rating r2 is halved and the better one, r1, is given t = r1 * (amount + 1) /
	// (r1 + r2), then both parts are weighed by rating in the same way. For 200 and 100 with 10, t
	// is 2200 / 250 = 8, which gives 8 * 200 / 256 + 1 = 7, and the other 2 give 2 * 50 / 256 + 1
	// = 1.
	static constexpr struct {
		uint8_t ratings[2];
		unsigned amount;
		unsigned received[2];
	} CASES[] = {
		{{255, 0}, 10, {10, 0}},
		{{128, 0}, 10, {6, 0}},
		{{0, 1}, 1, {0, 1}},
		{{200, 100}, 10, {7, 1}},
		{{100, 200}, 10, {1, 7}},
		{{175, 175}, 100, {12, 46}}, // the later one is the better
		{{200, 1}, 10, {9, 1}},
		{{1, 1}, 1, {1, 1}},
		{{255, 255}, 255, {43, 170}},
		{{0, 0}, 100, {0, 0}},
		{{200, 100}, 0, {0, 0}},
	};
	for (const auto &c : CASES) {
		for (unsigned i = 0; i < 2; i++) {
			this->Serve(this->stations[i], c.ratings[i]);
			// Cargo piles up from call to call, so it is emptied before the exact counts are
			// compared.
			this->stations[i]->goods[COAL].cargo.Truncate(0);
		}
		EXPECT_EQ(this->Share(COAL, c.amount), c.received[0] + c.received[1]);
		for (unsigned i = 0; i < 2; i++) {
			const GoodsEntry &goods = this->stations[i]->goods[COAL];
			EXPECT_EQ(goods.cargo.Count(), c.received[i])
				<< c.amount << " for " << +c.ratings[0] << " and " << +c.ratings[1];
			for (const CargoPacket *packet : *goods.cargo.Packets()) EXPECT_EQ(packet->source_id, MINE);
		}
	}
}

TEST_F(CargoSharing, LeavesOutWhoDoesNotServeTheCargo)
{
	const Station *const first = this->stations[0];
	Station *const second = this->stations[1];
	const auto second_gets = [&](CargoID cargo) {
		const unsigned before = second->goods[cargo].cargo.Count();
		const unsigned moved = this->Share(cargo, 100);
		EXPECT_GT(moved, 0u) << "the first one always gets some";
		return second->goods[cargo].cargo.Count() > before;
	};
	EXPECT_TRUE(second_gets(COAL));

	second->facilities = FACILITY_BUS_STOP;
	EXPECT_FALSE(second_gets(COAL));
	EXPECT_TRUE(second_gets(CARGO_PASSENGERS));
	second->facilities = FACILITY_TRUCK_STOP;
	EXPECT_TRUE(second_gets(COAL));
	EXPECT_FALSE(second_gets(CARGO_PASSENGERS));
	second->facilities = FACILITY_TRUCK_STOP | FACILITY_BUS_STOP;
	EXPECT_TRUE(second_gets(CARGO_PASSENGERS));

	// With selectgoods on, a station that no vehicle has served gets nothing, though its parts are
	// right. Once it is off, this no longer matters for the steps below.
	second->goods[COAL].last_speed = 0;
	EXPECT_FALSE(second_gets(COAL));
	_settings_game.order.selectgoods = false;
	EXPECT_TRUE(second_gets(COAL));

	second->owner = OWNER_NONE;
	// The exclusive right has no effect while its months are 0; one month is enough to shut the
	// other station out.
	this->town->exclusive_company = first->owner;
	EXPECT_TRUE(second_gets(COAL));
	this->town->exclusive_months = 1;
	EXPECT_FALSE(second_gets(COAL));
}

TEST_F(CargoSharing, ReachesAsFarAsTheStationsParts)
{
	Station *const st = this->stations[0];
	const auto is_found = [st](unsigned distance) {
		// The near side of the area is at x = 10 + distance. At 4 that is 14, the last column the
		// station reaches.
		StationFinder finder(TileArea(TileXY(11 + distance - 1, 10), 2, 2));
		const StationList *found = finder.GetStations();
		EXPECT_EQ(finder.GetStations()->size(), found->size());
		return std::ranges::find(*found, st) != found->end();
	};
	EXPECT_TRUE(is_found(4));
	EXPECT_FALSE(is_found(5));
	EXPECT_EQ(st->GetCatchmentRect().right, 14);

	// A dock carries the reach of the whole station to five tiles, but without modified_catchment
	// it is four again.
	st->dock_tile = TileXY(10, 10);
	EXPECT_TRUE(is_found(5));
	EXPECT_FALSE(is_found(6));
	_settings_game.station.modified_catchment = false;
	EXPECT_TRUE(is_found(4));
	EXPECT_FALSE(is_found(5));
}

TEST_F(CargoSharing, NeedsTheRightPartsForAcceptance)
{
	Industry *const power_station = Found(POWER_STATION, TileXY(12, 10));
	ASSERT_NE(power_station, nullptr);
	Station *const st = this->stations[0];
	_local_company = st->owner;
	static constexpr struct {
		StationFacility facilities;
		bool accepted;
	} CASES[] = {{FACILITY_TRAIN, true}, {FACILITY_BUS_STOP, false}, {FACILITY_TRUCK_STOP, true},
		{FACILITY_BUS_STOP | FACILITY_DOCK, true}, {FACILITY_NONE, false}};
	for (const auto &c : CASES) {
		st->facilities = c.facilities;
		UpdateStationAcceptance(st, true);
		EXPECT_EQ(st->goods[COAL].IsAccepted(), c.accepted) << +c.facilities;
	}
	/* The owner hears of the first change, but not while there are no parts. */
	static constexpr StringID NEWS[] = {
		TXT_NEWS_STATION_ACCEPTS_ONE, TXT_NEWS_STATION_REFUSES_ONE, TXT_NEWS_STATION_ACCEPTS_ONE};
	// Five cases make three news: the fourth changes nothing, and the fifth loses the coal only
	// because no parts are left.
	ASSERT_EQ(_news.size(), std::size(NEWS));
	EXPECT_TRUE(std::ranges::equal(_news, NEWS, {}, &NewsItem::string));

	st->RecomputeIndustriesNear();
	EXPECT_EQ(st->industries_near, std::vector<Industry *>{power_station});
	// The power station is in reach but only takes coal, so it must not count as production.
	EXPECT_EQ(GetProductionAroundTiles(TileXY(10, 10), 1, 1, 4)[COAL], 0u);
}

} // namespace
