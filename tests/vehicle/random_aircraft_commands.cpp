/** Random commands for aircraft, between the airports that the dice have built. */
#include "command/acting.h"
#include "command/command_func.h"
#include "map/random_commands.h"
#include "station/airport.h"
#include "station/station.h"
#include "vehicle/air/aircraft.h"
#include "vehicle/engine.h"
#include "vehicle/order_cmd.h"
#include "vehicle/vehicle_cmd.h"

namespace {

// There may be no such station, so callers have to check the result before they use it.
StationID OwnAirport()
{
	return AnyOf<Station>(
		[](const Station *st) { return st->airport_tile != INVALID_TILE && st->owner == _current_company; });
}

/** The first hangar of one of the company's airports; 0 when there is none. */
TileIndex OwnHangar()
{
	const Station *st = Station::GetIfValid(OwnAirport());
	if (st == nullptr) return 0;
	const auto hangars = AirportSpec::Get(st->airport_type)->depot_table;
	// The table holds offsets from the airport's own tile. An airport without hangars ends up with
	// 0, like a company without airports.
	return hangars.empty() ? 0 : st->airport_tile + ToTileIndexDiff(hangars.front());
}

// The extra condition is tested last, so it sees only normal aircraft of the acting company.
template <typename Suits>
VehicleID OwnAircraft(Suits suits)
{
	return AnyOf<Aircraft>(
		[=](const Aircraft *v) { return v->owner == _current_company && v->IsNormalAircraft() && suits(v); });
}
VehicleID OwnAircraftInHangar()
{
	return OwnAircraft([](const Aircraft *v) { return v->IsStoppedInDepot(); });
}

Parameters NewAircraft(TileIndex)
{
	const TileIndex hangar = OwnHangar();
	// Aircraft models follow one another from their offset, so the sum is always one of them.
	// Whether the company may build it is not checked here.
	const EngineID model = _engine_offsets[VEH_AIRCRAFT] + Dice(_engine_counts[VEH_AIRCRAFT]);
	return {hangar, VehicleToBuild{.engine = model}};
}

Parameters RefittedAircraft(TileIndex)
{
	const VehicleID aircraft = OwnAircraftInHangar();
	return {0, VehicleRefit{.vehicle = aircraft, .cargo = static_cast<CargoID>(Dice(NUM_CARGO))}};
}

Parameters AircraftSentToHangar(TileIndex)
{
	// One time in eight the command goes to many at once and names no aircraft. Otherwise it goes
	// to a single one that is not stopped in a hangar, with command 0 or 1.
	if (Dice(8) == 0) return {0, VehicleToDepot{.command = DEPOT_COMMAND_MASS_SEND}};
	const VehicleID aircraft = OwnAircraft([](const Aircraft *v) { return !v->IsStoppedInDepot(); });
	return {0, VehicleToDepot{.id = aircraft, .command = static_cast<DepotCommand>(Dice(2))}};
}

// Only aircraft that stand stopped in a hangar are picked, so none is halted in flight.
Parameters StartedAircraft(TileIndex) { return {0, VehicleToStartStop{.vehicle = OwnAircraftInHangar()}}; }

Parameters Destination(TileIndex)
{
	// Aircraft with four orders or more are left out, which keeps the lists short.
	const VehicleID aircraft = OwnAircraft([](const Aircraft *v) { return v->GetNumOrders() < 4; });
	Order order;
	if (Dice(4) == 0) {
		// An aircraft's depot order names the station that the hangar belongs to, not a depot.
		order.MakeGoToDepot(OwnAirport(), ODTF_PART_OF_ORDERS, ONSF_STOP_EVERYWHERE);
	} else {
		order.MakeGoToStation(OwnAirport());
		order.SetStopLocation(OSL_PLATFORM_FAR_END);
	}
	// Place 0 exists even in an empty list, so the place is no reason for refusal.
	return {0, OrderToInsert{aircraft, 0, order.Pack()}};
}

} // namespace

// None of these uses the tile it is given; hangars and aircraft are looked up by owner.
const std::vector<RandomCommand> AIRCRAFT_COMMANDS = {
	{CMD_BUILD_AIRCRAFT, NewAircraft},
	{CMD_BUILD_AIRCRAFT, NewAircraft},
	{CMD_INSERT_ORDER, Destination},
	{CMD_INSERT_ORDER, Destination},
	{CMD_START_STOP_VEHICLE, StartedAircraft},
	{CMD_REFIT_AIRCRAFT, RefittedAircraft},
	{CMD_SEND_AIRCRAFT_TO_HANGAR, AircraftSentToHangar},
	{CMD_SELL_AIRCRAFT, [](TileIndex) { return Parameters(0, OwnAircraftInHangar()); }},
};
