/** Buses and mail vans between two ends of a town. */
#include "road/road_cmd.h"
#include "road/road_map.h"
#include "station/roadstop_cmd.h"
#include "station/station.h"
#include "station/station_func.h"
#include "support/busy/business.h"
#include "support/busy/models.h"
#include "town/town.h"
#include "town/town_map.h"
#include "vehicle/order_cmd.h"
#include "vehicle/vehicle.h"
#include "vehicle/vehicle_cmd.h"
#include <cstdlib>

namespace {

/** Every line needs its own stations, however near others are. */
constexpr StationToJoin NEW_ONE = {NEW_STATION, true};

bool IsTownStreet(TileIndex tile) { return IsNormalRoadTile(tile) && HasTownOwnedRoad(tile); }

/** Whether enough people live around a stop to take what comes. */
bool AcceptsCargo(TileIndex tile, CargoID cargo)
{
	constexpr int CATCHMENT = 3;
	constexpr unsigned ENOUGH = 8;
	return GetAcceptanceAroundTiles(tile, 1, 1, CATCHMENT)[cargo] >= ENOUGH;
}

/** The next tile that suits from a random one on: there are few streets that others have left free. */
template <typename Suits>
TileIndex FindStreet(Randomizer &dice, Suits suits)
{
	const TileIndex begin = dice.Next(MapSize());
	for (TileIndex i = 0; i < MapSize(); i++) {
		const TileIndex tile = (begin + i) & _map_tile_mask;
		if (IsTownStreet(tile) && suits(tile)) return tile;
	}
	return INVALID_TILE;
}

/** A random tile that suits, at some distance from a place. */
template <typename Suits>
TileIndex FindTileAround(Randomizer &dice, TileIndex place, Suits suits)
{
	constexpr int NEAREST = 6;
	constexpr int FARTHEST = 15;
	constexpr int TRIES = 2000;
	for (int i = 0; i < TRIES; i++) {
		const int dx = static_cast<int>(dice.Next(2 * FARTHEST + 1)) - FARTHEST;
		const int dy = static_cast<int>(dice.Next(2 * FARTHEST + 1)) - FARTHEST;
		const TileIndex tile = TileAddWrap(place, dx, dy);
		if (std::abs(dx) + std::abs(dy) >= NEAREST && tile != INVALID_TILE && suits(tile)) return tile;
	}
	return INVALID_TILE;
}

/** A stop on any street; null when there is no room. */
const Station *BuildStopOnStreet(Randomizer &dice, RoadStopType type, CargoID cargo)
{
	RoadStopToBuild stop = {.type = type, .drive_through = true, .join = NEW_ONE};
	const TileIndex tile = FindStreet(dice, [&](TileIndex t) {
		stop.direction = GetRoadBits(t, ROADTYPE_ROAD) == ROAD_X ? DIAGDIR_NE : DIAGDIR_SE;
		return AcceptsCargo(t, cargo) && MayDo(CMD_BUILD_ROAD_STOP, t, stop);
	});
	if (tile == INVALID_TILE || Do(CMD_BUILD_ROAD_STOP, tile, stop).Failed()) return nullptr;
	return Station::GetByTile(tile);
}

/** Builds something beside a street of a station's town that opens towards it, and joins them. */
template <typename Suits, typename Parameters>
TileIndex BuildBesideStreet(Randomizer &dice, auto cmd, const Station *from, Suits suits, Parameters opening_to)
{
	DiagDirection exit = DIAGDIR_NE;
	const auto joint = [&] { return RoadToBuild{.pieces = DiagDirToRoadBits(ReverseDiagDir(exit))}; };
	const TileIndex tile = FindTileAround(dice, from->sign_tile, [&](TileIndex t) {
		exit = static_cast<DiagDirection>(dice.Next(DIAGDIR_END));
		const TileIndex street = TileAddByDiagDir(t, exit);
		return street < MapSize() && IsTownStreet(street) && GetTownIndex(street) == from->town->index && suits(t) &&
			   MayDo(CMD_BUILD_ROAD, street, joint()) && MayDo(cmd, t, opening_to(exit));
	});
	if (tile == INVALID_TILE || Do(cmd, tile, opening_to(exit)).Failed()) return INVALID_TILE;
	Do(CMD_BUILD_ROAD, TileAddByDiagDir(tile, exit), joint());
	return tile;
}

/** From a stop on a street to one with bays; two vehicles share their orders. */
bool OpenLine(Randomizer &dice, CargoID cargo, RoadStopType type)
{
	constexpr int VEHICLES = 2;
	const Station *from = BuildStopOnStreet(dice, type, cargo);
	const EngineID model = ChooseModelFor(dice, VEH_ROAD, cargo);
	if (from == nullptr || model == INVALID_ENGINE) return false;
	const TileIndex bays = BuildBesideStreet(
		dice, CMD_BUILD_ROAD_STOP, from, [cargo](TileIndex t) { return AcceptsCargo(t, cargo); },
		[type](DiagDirection exit) { return RoadStopToBuild{.type = type, .direction = exit, .join = NEW_ONE}; });
	const TileIndex depot = BuildBesideStreet(
		dice, CMD_BUILD_ROAD_DEPOT, from, [](TileIndex) { return true; },
		[](DiagDirection exit) { return RoadDepotToBuild{exit}; });
	if (bays == INVALID_TILE || depot == INVALID_TILE) return false;

	if (Do(CMD_BUILD_ROAD_VEH, depot, VehicleToBuild{model}).Failed()) return false;
	const VehicleID first = _new_vehicle_id;
	for (StationID station : {from->index, Station::GetByTile(bays)->index}) {
		Order order;
		order.MakeGoToStation(station);
		order.SetStopLocation(OSL_PLATFORM_FAR_END);
		Do(CMD_INSERT_ORDER, 0, OrderToInsert{first, Vehicle::Get(first)->GetNumOrders(), order.Pack()});
	}
	Do(CMD_START_STOP_VEHICLE, 0, VehicleToStartStop{first});
	for (int i = 1; i < VEHICLES; i++) {
		if (Do(CMD_CLONE_VEHICLE, depot, VehicleToClone{first, true}).Failed()) return false;
		Do(CMD_START_STOP_VEHICLE, 0, VehicleToStartStop{_new_vehicle_id});
	}
	return true;
}

const Business _buses("buses", 3, [](Randomizer &dice) { return OpenLine(dice, CARGO_PASSENGERS, ROADSTOP_BUS); });
const Business _mail_vans("mail vans", 2, [](Randomizer &dice) { return OpenLine(dice, CARGO_MAIL, ROADSTOP_TRUCK); });

} // namespace
