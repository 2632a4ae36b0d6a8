/** Aeroplanes and helicopters between their airports. */
#include "vehicle/air/aircraft.h"

#include <map>
#include <vector>

#include "catalogue/texts.h"
#include "support/airport_world.h"
#include "vehicle/vehicle_stop.h"

namespace {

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

	static std::vector<VehicleID> GetAll()
	{
		std::vector<VehicleID> all;
		for (const Aircraft *v : Aircraft::Iterate()) {
			if (v->IsNormalAircraft()) all.push_back(v->index);
		}
		return all;
	}

	/** Calls them all back and sells them as they come; none may be left after some time. */
	static void SellAll()
	{
		constexpr int DAYS = 300;
		for (int day = 0; day < DAYS && !GetAll().empty(); day++) {
			for (VehicleID v : GetAll()) {
				if (Do(CMD_SELL_AIRCRAFT, 0, VehicleToSell{v}.Pack()).Succeeded()) continue;
				const VehicleToDepot home = {.id = v, .command = DEPOT_COMMAND_DONT_CANCEL};
				Do(CMD_SEND_AIRCRAFT_TO_HANGAR, 0, home.Pack());
			}
			Run(DAY_TICKS);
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
		EXPECT_GT((v->profit_this_year + v->profit_last_year) >> 8, 1000);
		EXPECT_GT(v->last_service_date, bought + 200);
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
	const Station *home = has_hangar ? west : BuildAirport(AIRPORT_HELIDEPOT, West() + TileDiffXY(8, 8));

	const size_t count = type == AIRPORT_COUNTRY || type == AIRPORT_HELIPORT ? 6 : 12;
	const std::vector<EngineID> models = GetModelsFor(west);
	std::map<const Aircraft *, int> arrivals;
	for (size_t i = 0; i < count; i++) {
		const Aircraft *v = Buy(models[i * models.size() / count], home, {west, east});
		ASSERT_NE(v, nullptr);
		Start(v);
		arrivals[v] = 0;
	}

	Run(YEAR);
	for (auto &[v, arrived] : arrivals) {
		arrived = 0;
	}
	std::map<const Aircraft *, StationID> last;
	for (int day = 0; day < DAYS_IN_YEAR; day++) {
		for (auto &[v, arrived] : arrivals) {
			if (last[v] != v->last_station) arrived++;
			last[v] = v->last_station;
		}
		Run(DAY_TICKS);
	}
	for (const auto &[v, arrived] : arrivals) EXPECT_GE(arrived, 2) << v->index;
	SellAll();
}

INSTANTIATE_TEST_SUITE_P(OfEachType, AircraftOnBusyAirports,
	testing::Values(AIRPORT_COUNTRY, AIRPORT_CITY, AIRPORT_HELIPORT, AIRPORT_METROPOLITAN, AIRPORT_INTERNATIONAL,
		AIRPORT_COMMUTER, AIRPORT_HELIDEPOT, AIRPORT_INTERCONTINENTAL, AIRPORT_HELISTATION));

} // namespace
