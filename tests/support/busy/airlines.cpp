/** Airlines between two airports of a company, with an aeroplane and whatever else can land there. */
#include <vector>

#include "station/airport.h"
#include "station/port_cmd.h"
#include "station/station.h"
#include "station/station_func.h"
#include "support/busy/business.h"
#include "support/busy/models.h"
#include "vehicle/order_cmd.h"
#include "vehicle/vehicle.h"
#include "vehicle/vehicle_cmd.h"
#include "vehicle/vehicle_stop.h"

namespace {

/** A type for aeroplanes that can be built this year. */
AirportType ChooseType(Randomizer &dice)
{
	// At least one of the four must be available in the year of the game, as the dice choose from
	// this list.
	std::vector<AirportType> types;
	for (AirportType type : {AIRPORT_COUNTRY, AIRPORT_CITY, AIRPORT_METROPOLITAN, AIRPORT_COMMUTER}) {
		if (AirportSpec::Get(type)->IsAvailable()) types.push_back(type);
	}
	return types[dice.Next(types.size())];
}

/** Beside a town that welcomes it, and not too near to another airport. */
const Station *BuildAirport(Randomizer &dice, AirportType type, const Station *other)
{
	// On a map 256 tiles wide the second airport must be at least 128 tiles from the first,
	// counted along the axes. The first has no `other` and may stand anywhere.
	const unsigned shortest_line = MapSizeX() / 2; // aircraft earn money on long ways
	constexpr unsigned ENOUGH_PEOPLE = 30;
	const AirportSpec *as = AirportSpec::Get(type);
	const AirportToBuild airport = {.type = type, .join = {.station = NEW_STATION}};
	// Distance is tested first and spares the other two checks for tiles too near. MayDo asks
	// about the very airport that is built below.
	const TileIndex tile = FindTile(dice, [&](TileIndex t) {
		if (other != nullptr && DistanceManhattan(t, other->airport_tile) < shortest_line) return false;
		return MayDo(CMD_BUILD_AIRPORT, t, airport) &&
			   GetAcceptanceAroundTiles(t, as->size_x, as->size_y, as->catchment)[CARGO_PASSENGERS] >= ENOUGH_PEOPLE;
	});
	if (tile == INVALID_TILE || Do(CMD_BUILD_AIRPORT, tile, airport).Failed()) return nullptr;
	return Station::GetByTile(tile);
}

// Buys an aircraft at `from` and sends it to and fro. Only `from` decides which models fit, which
// is enough for `to` because OpenLine builds both airports of one type.
bool BuyAircraft(Randomizer &dice, const Station *from, const Station *to)
{
	const EngineID model =
		ChooseModel(dice, VEH_AIRCRAFT, [from](const Engine *e) { return CanVehicleUseStation(e->index, from); });
	if (model == INVALID_ENGINE) return false;
	const TileIndex hangar =
		from->airport_tile + ToTileIndexDiff(AirportSpec::Get(from->airport_type)->depot_table.front());
	if (Do(CMD_BUILD_AIRCRAFT, hangar, VehicleToBuild{model}).Failed()) return false;

	const VehicleID aircraft = _new_vehicle_id;
	for (const Station *st : {from, to}) {
		Order order;
		order.MakeGoToStation(st->index);
		order.SetStopLocation(OSL_PLATFORM_FAR_END);
		// Appends each order, so the list is `from`, then `to`.
		Do(CMD_INSERT_ORDER, 0, OrderToInsert{aircraft, Vehicle::Get(aircraft)->GetNumOrders(), order.Pack()});
	}
	return Do(CMD_START_STOP_VEHICLE, 0, VehicleToStartStop{.vehicle = aircraft}).Succeeded();
}

// Succeeds only with two airports and an aircraft starting from each. The first step that fails
// ends it, and what was built until then stays.
bool OpenLine(Randomizer &dice)
{
	const AirportType type = ChooseType(dice);
	const Station *from = BuildAirport(dice, type, nullptr);
	const Station *to = from == nullptr ? nullptr : BuildAirport(dice, type, from);
	return to != nullptr && BuyAircraft(dice, from, to) && BuyAircraft(dice, to, from);
}

// Nothing else here calls OpenLine; it is reached through this object.
const Business _airlines("airlines", 1, OpenLine);

} // namespace
