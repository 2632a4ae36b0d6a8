/**
 * Ratings of stations, and the cargo that waits there, from tick to tick.
 */
#include "base/math_func.h"
#include "support/station_world.h"
#include "vehicle/vehicle_type.h"

namespace {

constexpr CargoID COAL = 1;
constexpr int TICKS_OF_A_YEAR = 365 * DAY_TICKS;

/** A service of one company, as this test remembers and rates it. */
struct Service {
	Station *st;
	int days_between_visits;
	int load;
	int speed;
	int age;
	VehicleType type;

	// Until the first visit the station gets no share of the cargo, and speed and age earn no
	// points.
	bool visited = false;
	bool supplied = false;
	// This is the rating that a station's cargo has before anything touches it, and the ceiling
	// for its recovery while nothing was supplied.
	int rating = 175;
	int periods = 255;
	int waiting = 0;
	int received = 0;
	int clock = 0;

	/** What a vehicle does that comes for coal. */
	void Load()
	{
		// The first half writes to the real station what a loading vehicle would leave there, the
		// second half repeats it in the model. Both must change together, or the comparison after
		// each tick fails.
		GoodsEntry &goods = this->st->goods[COAL];
		goods.days_since_pickup = 0;
		goods.last_speed = this->speed;
		goods.last_age = this->age;
		this->st->last_vehicle_type = this->type;
		this->st->time_since_load = 0;
		// The smaller of load and count is taken away, so a ship for 900 that finds 300 leaves 0
		// rather than an unsigned number that wrapped around.
		goods.cargo.Truncate(goods.cargo.Count() - std::min<int>(this->load, goods.cargo.Count()));

		this->visited = true;
		this->periods = 0;
		this->waiting = std::max(this->waiting - this->load, 0);
	}

	void Receive(int amount)
	{
		this->waiting += amount;
		this->received += amount;
		this->supplied = true;
	}

	int Target(bool statue) const
	{
		// A ship is judged four times as patiently: 12 periods count as 3 and still earn the full
		// 130 points.
		const int periods = this->type == VEH_SHIP && this->visited ? this->periods / 4 : this->periods;
		int sum = this->visited && this->speed > 85 ? (this->speed - 85) / 4 : 0;
		sum += periods <= 3 ? 130 : periods <= 6 ? 95 : periods <= 12 ? 50 : periods <= 21 ? 25 : 0;
		sum += this->waiting <= 100    ? 40
			   : this->waiting <= 300  ? 30
			   : this->waiting <= 600  ? 10
			   : this->waiting <= 1000 ? 0
			   : this->waiting <= 1500 ? -35
									   : -90;
		if (this->visited) sum += this->age == 0 ? 33 : this->age == 1 ? 20 : this->age == 2 ? 10 : 0;
		// A new ship with speed 112 that has just loaded and left at most 100 waiting gets 6 + 130
		// + 40 + 33 = 209. The clamp matters at the lower end, where a large heap alone gives -90.
		return Clamp(sum + (statue ? 26 : 0), 0, 255);
	}

	void Tick(Randomizer &dice, bool statue)
	{
		if (++this->clock % 185 != 0) return;
		if (!this->supplied) {
			this->rating = std::min(this->rating + 1, 175);
			return;
		}
		this->periods = std::min(this->periods + 1, 255);
		const int target = this->Target(statue);
		// The rating moves by one, compares again and moves once more. From 199 towards 200 it
		// therefore takes one step and stays, instead of swinging past its target.
		for (int i = 0; i < 2; i++) this->rating += (target > this->rating) - (target < this->rating);

		if (this->rating <= 64 && this->waiting >= 200) {
			const uint32_t x = dice.Next();
			// With 200 to 399 waiting 1 to 8 are lost, with more 1 to 32. As at least 200 are
			// there, this can't go below zero.
			this->waiting -= (this->waiting < 400 ? x % 8 : x % 32) + 1;
		}
		if (this->rating <= 127 && this->waiting > 0) {
			// The number is drawn even if nothing is lost in the end, since the test compares the
			// state of the generators. The low seven bits decide whether cargo is lost, at a
			// rating of 64 in half of the cases, and higher bits decide how much.
			const uint32_t x = dice.Next();
			const int lost = x / 256 % 4 + 1;
			if (static_cast<int>(x % 128) >= this->rating) this->waiting = std::max(this->waiting - lost, 0);
		}
		if (this->waiting > 4096) this->waiting -= (this->waiting - 4096) / 64;
	}
};

class StationRatings : public StationWorld {
protected:
	/** What both get of an amount; the second one wins when they are equal. */
	static void Share(int amount, Service &a, Service &b)
	{
		if (!a.visited && !b.visited) return;
		if (!a.visited || !b.visited) {
			Service &only = a.visited ? a : b;
			// The added 1 means that even the worst rating moves something.
			only.Receive(amount * only.rating / 256 + 1);
			return;
		}
		Service &best = b.rating >= a.rating ? b : a;
		Service &second = b.rating >= a.rating ? a : b;
		// The second one counts with only half its rating, both in the division and in what it
		// then moves. For an amount of 10 and ratings of 200 and 100, part is 200 * 11 / 250 = 8.
		// The best receives 8 * 200 / 256 + 1 = 7, the second 2 * 50 / 256 + 1 = 1.
		const int half = second.rating / 2;
		const int part = best.rating * (amount + 1) / (best.rating + half);
		best.Receive(part * best.rating / 256 + 1);
		if (amount > part) second.Receive((amount - part) * half / 256 + 1);
	}
};

/** For a year a mine lies between the stations of two companies: fast ships come often to one, and slow old trains
 * seldom to the other. */
TEST_F(StationRatings, DecideOverTheCoalOfAYear)
{
	const Company *const rival = DoStartupNewCompany(false);
	Industry *const mine = Found(COAL_MINE, TileXY(20, 20));
	ASSERT_NE(mine, nullptr);
	mine->production_rate[0] = 220;
	Service often = {this->FoundStation(TileXY(20, 18), this->company->index), 16, 900, 112, 0, VEH_SHIP};
	// The first row beyond the mine, so that both stations lie right beside it on opposite sides.
	const TileIndex behind = TileXY(20, 20 + mine->location.h + 1);
	Service seldom = {this->FoundStation(behind, rival->index), 60, 50, 48, 5, VEH_TRAIN};

	bool middling = false;
	bool bad = false;
	// The loop ends at the first failure, as a model that is out of step would fail again on each
	// later tick.
	for (int tick = 1; tick <= TICKS_OF_A_YEAR && !this->HasFailure(); tick++) {
		_tick_counter++;
		const bool statue = tick > TICKS_OF_A_YEAR / 2;
		if (statue) this->town->statue_companies = 1 << rival->index;

		// The difference over the tile loop alone is what the mine's tiles produced in this tick,
		// and so what there is to share.
		const int produced_before = mine->month_production[0];
		RunTileLoop();
		const int produced = mine->month_production[0] - produced_before;
		if (produced > 0) this->Share(produced, often, seldom);

		// The model draws from a copy of the generator taken just before the stations run. Its
		// services tick in the order in which the stations were founded, so equal states
		// afterwards mean equally many draws.
		Randomizer dice = _random;
		OnTick_Station();
		often.Tick(dice, false);
		seldom.Tick(dice, statue);
		EXPECT_EQ(dice.state[0], _random.state[0]) << "drawn only where cargo may be lost";
		// Industries run after the comparison, so that numbers they may draw don't disturb it.
		OnTick_Industry();

		for (Service *service : {&often, &seldom}) {
			if (tick % (service->days_between_visits * DAY_TICKS) == 0) service->Load();
			const GoodsEntry &goods = service->st->goods[COAL];
			EXPECT_EQ(goods.rating, service->rating) << "tick " << tick;
			EXPECT_EQ(goods.cargo.Count(), static_cast<unsigned>(service->waiting)) << "tick " << tick;
		}
		// These record that the year did reach the ratings at which cargo is lost, including the
		// heavier loss from 400 on. Without them the test could pass and never try those branches.
		middling |= seldom.rating <= 127;
		bad |= seldom.rating <= 64 && seldom.waiting >= 400;
	}
	// The total of one month is compared with the whole run, so the test relies on no month ending
	// inside the loop.
	EXPECT_EQ(mine->month_transported[0], often.received + seldom.received);
	EXPECT_GT(often.received, 5000);
	EXPECT_GT(seldom.received, 500);
	EXPECT_TRUE(middling);
	EXPECT_TRUE(bad);
}

TEST_F(StationRatings, LetMountainsOfCargoShrink)
{
	Station *const st = this->FoundStation(TileXY(20, 18), this->company->index);
	GoodsEntry &goods = st->goods[COAL];
	goods.flags = GOODS_SUPPLIED;
	static constexpr struct {
		unsigned before;
		// Above 4096 a 64th of the excess goes: 904 / 64 = 14 leaves 4986 of 5000. The largest
		// heap is cut to 32768, far more than that share would take.
		unsigned after;
	} CASES[] = {{4096, 4096}, {5000, 4986}, {40'000, 32'768}};
	for (const auto &c : CASES) {
		goods.rating = 200;
		goods.cargo.Truncate(0);
		goods.cargo.Append(CargoPacket::Create(st->index, st->sign_tile, c.before, ST_INDUSTRY, SourceID{0}));
		// Any 185 ticks in a row contain exactly one rating, wherever the station's clock stands.
		// The rating falls once by two, to 198, where no cargo is lost by chance.
		for (int tick = 0; tick < 185; tick++) OnTick_Station();
		EXPECT_EQ(goods.cargo.Count(), c.after);
		EXPECT_EQ(goods.rating, 198);
	}
}

TEST_F(StationRatings, ChangeOnlyForCargosThatMatter)
{
	Station *const st = this->FoundStation(TileXY(20, 18), this->company->index);
	st->goods[COAL].flags = GOODS_SUPPLIED;
	// The station is 8 tiles from the centre, so a radius of 7 just misses it and 8 just reaches
	// it.
	ModifyStationRatingAround(TileXY(20, 10), this->company->index, 100, 7);
	EXPECT_EQ(st->goods[COAL].rating, 175) << "too far away";
	ModifyStationRatingAround(TileXY(20, 10), this->company->index, 100, 8);
	// 175 + 100 would be 275, so this and the fall by 1000 below also check that the rating stays
	// within 0 to 255.
	EXPECT_EQ(st->goods[COAL].rating, 255);
	ModifyStationRatingAround(TileXY(20, 10), this->company->index, -1000, 8);
	EXPECT_EQ(st->goods[COAL].rating, 0);
	EXPECT_EQ(st->goods[CARGO_MAIL].rating, 175);
}

/** A station that lost its last part is only remembered for a while. */
TEST_F(StationRatings, EndWithTheStation)
{
	Station *const st = this->FoundStation(TileXY(20, 18), this->company->index);
	const StationID index = st->index;
	DoClearSquare(TileXY(20, 18));
	st->facilities = FACILITY_NONE;
	st->delete_counter = 0;
	_tick_counter = 0;
	// Stations take turns by index, each once in 250 ticks, and the eighth turn removes an unused
	// one. For index 0 the loop ends at tick 1999, and the single tick after it is the one that
	// counts.
	for (int tick = 1; tick < 8 * 250 - index; tick++) {
		_tick_counter++;
		OnTick_Station();
	}
	EXPECT_TRUE(Station::IsValidID(index));
	_tick_counter++;
	OnTick_Station();
	EXPECT_FALSE(Station::IsValidID(index));
}

} // namespace
