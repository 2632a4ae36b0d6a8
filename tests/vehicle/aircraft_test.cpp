/** Aeroplanes and helicopters between their airports. */
#include "vehicle/air/aircraft.h"

#include <vector>

#include "catalogue/texts/error.h"
#include "map/water_map.h"
#include "station/port_cmd.h"
#include "support/airport_world.h"
#include "vehicle/order_cmd.h"
#include "vehicle/vehicle_cmd.h"
#include "vehicle/vehicle_stop.h"

namespace {

// Lets aircraft fly between airports for days or years and checks that they arrive, are serviced,
// crash or are sold as they should. A test builds its airports, buys aircraft with orders, starts
// them and runs the clock, then reads their state; a change of last_station is the sign of an
// arrival. Aircraft share the blocks of an airport, kept as bits in its station, and a bit that
// nobody holds would bar the others for good. Most tests therefore end with SellAll, which empties
// the sky and checks the blocks each day.
class AircraftAtWork : public AirportWorld {
protected:
	/** All models that can land at a station. */
	static std::vector<EngineID> GetModelsFor(const Station *st)
	{
		constexpr unsigned TEMPERATE = 1 << 0;
		std::vector<EngineID> models;
		for (const Engine *e : Engine::Iterate()) {
			if (e->type != VEH_AIRCRAFT || (e->info.climates & TEMPERATE) == 0) continue;
			if (CanVehicleUseStation(e->index, st)) models.push_back(e->index);
		}
		return models;
	}

	// Gives indices of whole aircraft, without their further parts. The list is a copy, so callers
	// can sell what they find while they walk through it.
	static std::vector<VehicleID> GetAll()
	{
		std::vector<VehicleID> all;
		for (const Aircraft *v : Aircraft::Iterate()) {
			if (v->IsNormalAircraft()) all.push_back(v->index);
		}
		return all;
	}

	/** Wherever they are, nothing would stay barred if they all vanished. */
	static void ExpectThatAllBlocksAreHeld()
	{
		std::vector<uint64_t> blocks;
		for (const Station *st : Station::Iterate()) blocks.push_back(st->airport_blocks);
		// This really clears the bits in the stations. What remains afterwards is held by no
		// aircraft, and the loop below puts the noted values back.
		for (VehicleID v : GetAll()) LeaveAirportBlocks(Aircraft::Get(v));
		// Stations come in the same order as when their blocks were noted, so the iterator stays
		// in step with them.
		for (auto before = blocks.begin(); Station * st : Station::Iterate()) {
			EXPECT_EQ(st->airport_blocks, 0u) << "of " << *before << " at " << st->index;
			st->airport_blocks = *before++;
		}
	}

	/** Calls them all back and sells them as they come; none may be left after some time. */
	static void SellAll()
	{
		constexpr int DAYS = 300;
		for (int day = 0; day < DAYS && !GetAll().empty(); day++) {
			for (VehicleID v : GetAll()) {
				// A sale succeeds only in a hangar, so those still out are called home and tried
				// again the next day.
				if (Do(CMD_SELL_AIRCRAFT, 0, VehicleToSell{v}).Succeeded()) continue;
				// The call is repeated daily, and the command chosen here keeps a second call from
				// cancelling the first.
				const VehicleToDepot home = {.id = v, .command = DEPOT_COMMAND_DONT_CANCEL};
				Do(CMD_SEND_AIRCRAFT_TO_HANGAR, 0, home);
			}
			Run(DAY_TICKS);
			ExpectThatAllBlocksAreHeld();
		}
		EXPECT_TRUE(GetAll().empty());
		for (const Station *st : Station::Iterate()) EXPECT_EQ(st->airport_blocks, 0u) << st->index;
	}
};

TEST_F(AircraftAtWork, CarryPassengersAndAreServiced)
{
	_settings_game.difficulty.vehicle_breakdowns = 2;
	const Station *west = BuildAirport(AIRPORT_COMMUTER, West());
	const Station *east = BuildAirport(AIRPORT_COMMUTER, East());
	const Date bought = _date;
	const Aircraft *aeroplane = Buy(SMALL_AEROPLANE, west, {west, east});
	const Aircraft *helicopter = Buy(SMALL_HELICOPTER, west, {west, east});
	ASSERT_TRUE(aeroplane != nullptr && helicopter != nullptr);
	Start(aeroplane);
	Start(helicopter);
	Run(YEAR);
	for (const Aircraft *v : {aeroplane, helicopter}) {
		SCOPED_TRACE(v->subtype);
		// Both years are added because the new year falls within the run and moves the profit
		// over. The shift drops the eight fractional bits of the sum.
		EXPECT_GT((v->profit_this_year + v->profit_last_year) >> 8, 1000);
		// Later than 200 days after the purchase, so one early visit to the hangar is not enough.
		EXPECT_GT(v->last_service_date, bought + 200);
	}
	SellAll();
}

/** Nothing of a wreck stays behind, and others land where it was. */
TEST_F(AircraftAtWork, CrashOnShortRunways)
{
	constexpr size_t JETS = 6;
	constexpr int MONTH = 30 * DAY_TICKS; // longer than a wreck burns
	const Station *west = BuildAirport(AIRPORT_COUNTRY, West());
	const Station *east = BuildAirport(AIRPORT_COMMUTER, East());
	_settings_game.vehicle.plane_crashes = 2;
	size_t bought = 0;
	for (int month = 0; month < 24; month++) {
		// Fills the fleet up to six again each month, so the count of purchases also tells the
		// losses.
		for (; GetAll().size() < JETS; bought++) Start(Buy(FAST_JET, west, {east, west}));
		Run(MONTH);
	}
	// At least nine were bought and no more than six fly at once, so three or more have crashed.
	EXPECT_GT(bought, JETS + 2);
	// No new crashes from here on, and a month for the last wrecks to vanish: they can't be sold,
	// and SellAll would wait for them in vain.
	_settings_game.vehicle.plane_crashes = 0;
	Run(MONTH);
	SellAll();
}

TEST_F(AircraftAtWork, AreOnlySoldOrRefittedWholeAndInHangars)
{
	constexpr CargoID MAIL = 2;
	const Station *west = BuildAirport(AIRPORT_COMMUTER, West());
	const Station *east = BuildAirport(AIRPORT_HELIPORT, East());
	EXPECT_TRUE(Do(CMD_BUILD_AIRCRAFT, east->airport_tile, VehicleToBuild{SMALL_HELICOPTER}).Failed());
	Aircraft *v = Buy(SMALL_HELICOPTER, west, {east, west});
	ASSERT_NE(v, nullptr);
	const auto sell = [](const Vehicle *part) { return Do(CMD_SELL_AIRCRAFT, 0, VehicleToSell{part->index}); };
	const auto refit = [](const Vehicle *part) {
		return Do(CMD_REFIT_AIRCRAFT, 0, VehicleRefit{.vehicle = part->index, .cargo = MAIL});
	};
	// A helicopter is a chain of three vehicles. Commands must name the first one, and the two
	// behind it are refused.
	for (const Vehicle *part : {v->Next(), v->Next()->Next()}) {
		EXPECT_TRUE(sell(part).Failed());
		EXPECT_TRUE(refit(part).Failed());
	}
	const unsigned seats = v->cargo_capacity;
	const unsigned mailbags = v->Next()->cargo_capacity;
	EXPECT_TRUE(refit(v).Succeeded());
	// The body takes over the room for mail of the second part, which is left with none, so the
	// total stays the same.
	EXPECT_EQ(v->cargo_capacity, seats + mailbags);
	EXPECT_EQ(v->Next()->cargo_capacity, 0);
	const VehicleToClone twin = {.vehicle = v->index, .share_orders = true};
	ASSERT_TRUE(Do(CMD_CLONE_VEHICLE, GetHangar(west), twin).Succeeded());
	const Vehicle *clone = Vehicle::Get(_new_vehicle_id);
	EXPECT_TRUE(clone->cargo_type == MAIL && clone->cargo_capacity == v->cargo_capacity && clone->orders == v->orders);

	Start(v);
	Run(DAY_TICKS * 10);
	EXPECT_FALSE(v->IsInDepot());
	EXPECT_EQ(sell(v).GetErrorMessage(), TXT_ERROR_AIRCRAFT_NOT_IN_DEPOT);
	EXPECT_EQ(refit(v).GetErrorMessage(), TXT_ERROR_AIRCRAFT_NOT_IN_DEPOT);
	// Noted during the flight to compare with the proceeds at the end, since the value doesn't
	// rise with age.
	const Money value = v->value;
	EXPECT_TRUE(Do(CMD_SEND_AIRCRAFT_TO_HANGAR, 0, VehicleToDepot{.id = v->index}).Succeeded());
	Run(DAY_TICKS * 100);
	ASSERT_TRUE(v->IsStoppedInDepot());
	// The order leads to the heliport in the east, but the hangar is in the west.
	EXPECT_EQ(v->target_airport, west->index);
	// Set by hand to show that a wreck is refused even when it is stopped in a hangar. It must be
	// cleared again for the sale that follows.
	v->status |= VS_CRASHED;
	EXPECT_EQ(sell(v).GetErrorMessage(), TXT_ERROR_CANT_SELL_DESTROYED_VEHICLE);
	v->status &= ~VS_CRASHED;
	// Proceeds are a negative cost, hence the minus.
	EXPECT_LE(-sell(v).GetCost(), value);
}

/** Aeroplanes can't use hangars of heliports; where nothing else is left, they come down. */
TEST_F(AircraftAtWork, FallDownWhenTheyHaveNowhereToLand)
{
	const Station *west = BuildAirport(AIRPORT_COUNTRY, West());
	const Station *east = BuildAirport(AIRPORT_COUNTRY, East());
	const Station *heliport = BuildAirport(AIRPORT_HELIDEPOT, TileXY(30, 50));
	Aircraft *v = Buy(SMALL_AEROPLANE, west, {east});
	ASSERT_TRUE(v != nullptr && heliport != nullptr);
	Start(v);
	while (v->state != HEADING_FLYING) Run(1);
	// Both airports go only once the aeroplane is in the air, which leaves the heliport as the
	// only airport.
	ASSERT_TRUE(Do(CMD_LANDSCAPE_CLEAR, west->airport_tile).Succeeded());
	ASSERT_TRUE(Do(CMD_LANDSCAPE_CLEAR, east->airport_tile).Succeeded());
	EXPECT_TRUE(Do(CMD_SEND_AIRCRAFT_TO_HANGAR, 0, VehicleToDepot{.id = v->index}).Failed());
	Run(DAY_TICKS * 5);
	EXPECT_FALSE(v->IsCrashed()) << "it still waits for the airport of its order";

	// The order was all that kept it waiting. Without it, a single tick is enough to bring it
	// down.
	ASSERT_TRUE(Do(CMD_DELETE_ORDER, 0, OrderOfVehicle{v->index, 0}).Succeeded());
	Run(1);
	EXPECT_TRUE(v->IsCrashed());
	const int height = v->z_pos;
	Run(DAY_TICKS);
	EXPECT_LT(v->z_pos, height);
	Run(DAY_TICKS * 30);
	EXPECT_TRUE(GetAll().empty());
}

/** Another airport is built while they are on their way to the old one. */
TEST_F(AircraftAtWork, LandOnARebuiltAirport)
{
	const Station *west = BuildAirport(AIRPORT_CITY, West());
	const Station *east = BuildAirport(AIRPORT_COUNTRY, East());
	const Aircraft *aeroplane = Buy(SMALL_AEROPLANE, west, {east});
	const Aircraft *helicopter = Buy(SMALL_HELICOPTER, west, {east});
	for (const Aircraft *v : {aeroplane, helicopter}) {
		ASSERT_NE(v, nullptr);
		Start(v);
		while (v->state != HEADING_FLYING) Run(1);
	}
	ASSERT_TRUE(Do(CMD_LANDSCAPE_CLEAR, East()).Succeeded());
	Run(DAY_TICKS);
	// Joining the old station keeps its index, so the orders of both aircraft, already on their
	// way, still lead here.
	const AirportToBuild larger = {.type = AIRPORT_INTERNATIONAL, .join = {.station = east->index}};
	ASSERT_TRUE(Do(CMD_BUILD_AIRPORT, East(), larger).Succeeded());
	Run(DAY_TICKS * 60);
	for (const Aircraft *v : {aeroplane, helicopter}) EXPECT_EQ(v->last_station, east->index);
	SellAll();
}

TEST_F(AircraftAtWork, SupplyOilRigs)
{
	const auto is_sea = [](TileIndex tile) { return TileX(tile) >= 34 && TileY(tile) < 32; };
	for (TileIndex tile = 0; tile < MapSize(); tile++) {
		if (is_sea(tile)) SetTileHeight(tile, 0);
	}
	// A second pass is needed, as the slope of a tile depends on the heights of its neighbours,
	// which must all be lowered first. Tiles on the rim stay sloped and remain land.
	for (TileIndex tile = 0; tile < MapSize(); tile++) {
		if (is_sea(tile) && !IsTileType(tile, MP_VOID) && GetTileSlope(tile) == SLOPE_FLAT) MakeSea(tile);
	}
	_settings_game.construction.freeform_edges = true;
	ASSERT_NE(Found(OIL_RIG, TileXY(50, 14)), nullptr);
	_current_company = this->company->index; // the sea has acted
	const Station *rig = nullptr;
	// The rig has the only station so far. This must come before the first airport is built, or
	// the loop could end on that one.
	for (const Station *st : Station::Iterate()) rig = st;
	ASSERT_NE(rig, nullptr);
	const Station *west = BuildAirport(AIRPORT_HELIDEPOT, West());
	const Aircraft *v = Buy(SMALL_HELICOPTER, west, {rig, west});
	ASSERT_NE(v, nullptr);
	Start(v);
	// The second visit to the rig shows that the helicopter could also leave it again. Each leg
	// has up to 100 days.
	for (const Station *st : {rig, west, rig}) {
		for (int day = 0; day < 100 && v->last_station != st->index; day++) Run(DAY_TICKS);
		EXPECT_EQ(v->last_station, st->index);
	}
	SellAll();
}

TEST_F(AircraftAtWork, ServiceHelicoptersOnTheirPads)
{
	const Station *west = BuildAirport(AIRPORT_HELISTATION, West());
	const Station *east = BuildAirport(AIRPORT_HELIPORT, East());
	for (const bool on_pads : {true, false}) {
		_settings_game.order.serviceathelipad = on_pads;
		Aircraft *v = Buy(SMALL_HELICOPTER, west, {east, west});
		ASSERT_NE(v, nullptr);
		// Far longer than the 100 days of the run, so no service falls due and a newer date can
		// only come from a pad.
		v->service_interval = 800;
		Start(v);
		while (v->state == HEADING_HANGAR) Run(1);
		// Taken after it has left the hangar, so that a service there doesn't count.
		const Date left = _date;
		Run(DAY_TICKS * 100);
		EXPECT_EQ(v->last_service_date > left, on_pads);
	}
}

/** Hand-made damage, as in old or broken savegames. */
TEST_F(AircraftAtWork, JoinAnewWhenTheyHaveLostTheirWay)
{
	const Station *west = BuildAirport(AIRPORT_COMMUTER, West());
	const Station *east = BuildAirport(AIRPORT_COMMUTER, East());
	Aircraft *v = Buy(SMALL_AEROPLANE, west, {east, west});
	ASSERT_NE(v, nullptr);
	Start(v);
	// The first pair puts it at position 200 while landing, the second gives an aeroplane a state
	// meant for helicopters.
	for (const auto &[position, state] : {std::pair(200, HEADING_LANDING), std::pair(5, HEADING_HELI_LANDING)}) {
		Run(DAY_TICKS * 20);
		v->position = position;
		v->state = state;
		Run(DAY_TICKS * 200);
		// Forgets the arrivals made so far, so that the check needs one made after 200 days of
		// recovery.
		v->last_station = INVALID_STATION;
		Run(DAY_TICKS * 200);
		EXPECT_NE(v->last_station, INVALID_STATION);
	}
	SellAll();
}

class AircraftOnBusyAirports : public AircraftAtWork, public testing::WithParamInterface<AirportType> {};

TEST_P(AircraftOnBusyAirports, AllArriveForYears)
{
	const AirportType type = GetParam();
	const Station *west = BuildAirport(type, West());
	const Station *east = BuildAirport(type, East());
	const bool has_hangar = !AirportSpec::Get(type)->depot_table.empty();
	// Where the airports have no hangar, a helicopter depot nearby serves as the place to buy and
	// sell.
	const Station *home = has_hangar ? west : BuildAirport(AIRPORT_HELIDEPOT, West() + TileDiffXY(8, 8));

	const size_t count = type == AIRPORT_COUNTRY || type == AIRPORT_HELIPORT ? 6 : 12;
	const std::vector<EngineID> models = GetModelsFor(west);
	std::vector<const Aircraft *> fleet;
	for (size_t i = 0; i < count; i++) {
		// Spreads the fleet evenly over the models: with 30 models and 12 aircraft the picks are
		// 0, 2, 5 and so on up to 27. With fewer models than aircraft some are bought repeatedly.
		fleet.push_back(Buy(models[i * models.size() / count], home, {west, east}));
		ASSERT_NE(fleet.back(), nullptr);
		Start(fleet.back());
	}

	// The first year only fills the airports and isn't counted.
	Run(YEAR);
	// As nothing is known at first, the first look already counts one arrival for an aircraft that
	// has landed before. Three therefore mean at least two changes of station within the second
	// year.
	std::vector<StationID> last_station(count, INVALID_STATION);
	std::vector<int> arrivals(count);
	for (int day = 0; day < DAYS_IN_YEAR; day++) {
		for (size_t i = 0; i < count; i++) {
			if (last_station[i] != fleet[i]->last_station) arrivals[i]++;
			last_station[i] = fleet[i]->last_station;
		}
		Run(DAY_TICKS);
	}
	for (size_t i = 0; i < count; i++) EXPECT_GE(arrivals[i], 3) << "model " << fleet[i]->engine;
	SellAll();
}

INSTANTIATE_TEST_SUITE_P(OfEachType, AircraftOnBusyAirports,
	testing::Values(AIRPORT_COUNTRY, AIRPORT_CITY, AIRPORT_HELIPORT, AIRPORT_METROPOLITAN, AIRPORT_INTERNATIONAL,
		AIRPORT_COMMUTER, AIRPORT_HELIDEPOT, AIRPORT_INTERCONTINENTAL, AIRPORT_HELISTATION));

} // namespace
