/** Vehicles wear out, break down, grow old and want to be serviced. */
#include <map>

#include "command/setting_cmd.h"
#include "settings/find_setting.h"
#include "support/vehicle_world.h"
#include "vehicle/engine.h"
#include "vehicle/road/roadveh.h"
#include "vehicle/ship/ship.h"
#include "vehicle/vehicle_stop.h"
#include "vehicle/vehicle_tick.h"

namespace {

// Ages vehicles, breaks them down and has them serviced by calling the daily steps directly,
// without running the game. The fixture turns breakdowns on and gives the vehicles an engine of
// full reliability, which servicing restores and which percentages are measured against. The last
// test instead runs the tick loop over vehicles that count their own days and ticks.
class VehicleWear : public VehicleWorld {
protected:
	void SetUp() override
	{
		VehicleWorld::SetUp();
		_settings_game.difficulty.vehicle_breakdowns = 2;
		this->engine = Engine::Create();
		this->engine->reliability = 0xFFFF;
	}

	template <class T>
	T *Make()
	{
		T *v = T::Create();
		v->owner = this->company->index;
		v->engine = this->engine->index;
		v->speed = 50;
		return v;
	}

	Engine *engine = nullptr;
};

/** How often it breaks down in this many days, always at the same reliability. */
unsigned CountBreakdowns(Vehicle *v, uint16_t reliability, unsigned days)
{
	unsigned count = 0;
	for (unsigned i = 0; i < days; i++) {
		// Written back each day, so that wear from the check cannot add up and shift the rate
		// being measured.
		v->reliability = reliability;
		CheckVehicleBreakdown(v);
		if (v->breakdown_counter == 0) continue;
		EXPECT_GE(v->breakdown_counter, 63);
		EXPECT_LE(v->breakdown_counter, 126);
		EXPECT_GE(v->breakdown_delay, 0x80);
		EXPECT_EQ(v->breakdown_chance, 0);
		// Ends the breakdown at once, so that the next day can bring another. The chance was
		// already back at 0, so the next count starts afresh.
		v->breakdown_counter = 0;
		count++;
	}
	return count;
}

/** A day adds two points on average: the limits are 3 to 250. */
TEST_F(VehicleWear, BreaksDownByReliability)
{
	constexpr unsigned DAYS = 20'000;
	RoadVehicle *lorry = this->Make<RoadVehicle>();
	// 20,000 days at two points a day make 40,000 points: 40,000 / 250 = 160 breakdowns at full
	// reliability and 40,000 / 29 = 1379 at half. The margins allow for chance.
	EXPECT_NEAR(CountBreakdowns(lorry, 0xFFFF, DAYS), DAYS * 2 / 250, 25);
	EXPECT_NEAR(CountBreakdowns(lorry, 0x8000, DAYS), DAYS * 2 / 29, 300);
	EXPECT_GT(CountBreakdowns(lorry, 0, DAYS), DAYS / 4);
	// A ship at 0x959A already has the limit of 250 that a lorry reaches only with higher
	// reliability.
	EXPECT_NEAR(CountBreakdowns(this->Make<Ship>(), 0x959A, DAYS), DAYS * 2 / 250, 25);

	// Too slow to break down even with no reliability at all. At 5 it would be fast enough, but
	// then it is stopped.
	lorry->speed = 4;
	EXPECT_EQ(CountBreakdowns(lorry, 0, 100), 0u);
	lorry->speed = 5;
	lorry->status = VS_STOPPED;
	EXPECT_EQ(CountBreakdowns(lorry, 0, 100), 0u);
}

TEST_F(VehicleWear, LosesReliabilityFasterWhenItIsOld)
{
	Vehicle *v = this->Make<Ship>();
	v->max_age = 1000;
	v->reliability_decay = 1;
	std::map<Date, uint16_t> changes;
	// Notes only the ages at which the decay changes. It doubles at the maximum age of 1000 and
	// every 366 days after that, five times in all, from 1 to 32.
	for (uint16_t before = 1; v->age < 0xFFFF; before = v->reliability_decay) {
		AgeVehicle(v);
		if (v->reliability_decay != before) changes[v->age] = v->reliability_decay;
	}
	EXPECT_EQ(changes, (std::map<Date, uint16_t>{{1000, 2}, {1366, 4}, {1732, 8}, {2098, 16}, {2464, 32}}));
	// The age stays at its highest value; wrapping round to 0 would make the oldest vehicle new
	// again.
	AgeVehicle(v);
	EXPECT_EQ(v->age, 0xFFFF);
}

TEST_F(VehicleWear, AsksForServiceInTime)
{
	Vehicle *v = this->Make<Ship>();
	v->last_service_date = _date;
	v->service_interval = 50;
	// Exactly 50 days after the last service is still in time; the vehicle is due on day 51.
	_date += 50;
	EXPECT_FALSE(v->NeedsServicing());
	_date++;
	EXPECT_TRUE(v->NeedsServicing());
	_settings_game.difficulty.vehicle_breakdowns = 0;
	EXPECT_FALSE(v->NeedsServicing());
	// With breakdowns off, service is skipped only as long as this setting says so.
	_settings_game.order.no_servicing_if_no_breakdowns = false;
	EXPECT_TRUE(v->NeedsServicing());

	VehicleServiceInDepot(v);
	EXPECT_FALSE(v->NeedsServicing());
	EXPECT_EQ(v->reliability, 0xFFFF);

	// The interval of 50 now means percent: half of 0xFFFF is 32767, rounded down. At that value
	// the vehicle is not yet due, one below it is.
	this->company->settings.vehicle.servint_ispercent = true;
	v->reliability = 32767;
	EXPECT_FALSE(v->NeedsServicing());
	v->reliability = 32766;
	EXPECT_TRUE(v->NeedsServicing());
	v->current_order.type = OT_LOADING;
	EXPECT_FALSE(v->NeedsAutomaticServicing());
}

TEST_F(VehicleWear, IsServicedHoweverItsCompanyCounts)
{
	Vehicle *v = this->Make<Ship>();
	v->service_interval = 200;
	const ActAs owner(v->owner);
	const auto count_in_percent = [](bool in_percent) {
		const auto row = static_cast<uint32_t>(GetCompanySettingIndex("vehicle.servint_ispercent"));
		const NewSettingValue change{row, in_percent};
		EXPECT_TRUE(DoCommand(0, change, DCF_EXECUTE, CMD_CHANGE_COMPANY_SETTING).Succeeded());
	};
	count_in_percent(true);
	// The vehicle's own 200 days are not remembered: switching to percent gives 50, and switching
	// back gives 360.
	EXPECT_EQ(v->service_interval, 50);
	count_in_percent(false);
	EXPECT_EQ(v->service_interval, 360);
}

/** Counts its days and ticks; both may end it. */
struct CountingVehicle : Vehicle {
	// Kept outside the vehicles and by index, so that the counts outlast a vehicle that destroys
	// itself.
	static inline std::map<VehicleID, int> days;
	static inline std::map<VehicleID, int> ticks;

	CountingVehicle() : Vehicle(VEH_DISASTER) {}
	void OnNewDay() override { days[this->index]++; }
	bool Tick() override
	{
		ticks[this->index]++;
		if (this->index != 7) return true;
		// Nothing of the vehicle may be touched after this. The false result tells the caller that
		// it is gone.
		this->Destroy();
		return false;
	}
};

TEST_F(VehicleWear, HasOneDayADay)
{
	CountingVehicle::days = CountingVehicle::ticks = {};
	for (int i = 0; i < 150; i++) _vehicle_pool.Create<CountingVehicle>();
	// The global itself is the loop variable, so that each call sees the next tick of the day. The
	// loop leaves it one past the last tick, hence the reset below.
	for (_date_fract = 0; _date_fract < DAY_TICKS; _date_fract++) CallVehicleTicks();
	_date_fract = 0;
	EXPECT_EQ(CountingVehicle::days.size(), 149u); // one is gone before its turn
	for (const auto &[vehicle, days] : CountingVehicle::days) EXPECT_EQ(days, 1) << vehicle;
	EXPECT_EQ(CountingVehicle::ticks[7], 1);
}

} // namespace
