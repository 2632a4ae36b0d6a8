/** Passenger trains, each on a line of its own: a depot, a station, the track, and a station at its end. */
#include "rail/rail.h"
#include "rail/rail_cmd.h"
#include "station/depot.h"
#include "station/station.h"
#include "station/station_cmd.h"
#include "station/station_func.h"
#include "station/station_map.h"
#include "support/busy/business.h"
#include "support/busy/models.h"
#include "vehicle/order_cmd.h"
#include "vehicle/train/train.h"
#include "vehicle/vehicle_cmd.h"

namespace {

/** The line leads away from the depot, towards rising coordinates. */
struct Line {
	static constexpr unsigned PLATFORM = 4;

	// The line runs along the x axis if true, along the y axis if false; the other methods derive
	// their directions from this.
	bool along_x;
	unsigned length; ///< of the track

	TileIndex Step() const { return this->along_x ? TileXY(1, 0) : TileXY(0, 1); }
	// Steps from the depot for a track of 6: near station 1 to 4, track 5 to 10, far station 11 to
	// 14. Both results are the platform's tile nearest to the depot.
	TileIndex GetStation(TileIndex depot, bool far) const
	{
		return depot + this->Step() * (far ? 1 + PLATFORM + this->length : 1);
	}
	TileIndex GetTrack(TileIndex depot) const { return depot + this->Step() * (1 + PLATFORM); }
	TrainDepotToBuild Depot() const
	{
		// The depot opens towards rising coordinates, where the near station begins on the very
		// next tile.
		return TrainDepotToBuild{RAILTYPE_RAIL, this->along_x ? DIAGDIR_SW : DIAGDIR_SE};
	}
	auto Station() const
	{
		return RailStationToBuild{
			.axis = this->along_x ? AXIS_X : AXIS_Y, .length = PLATFORM, .look = ChooseStationLook()};
	}
	TrackLine Track(TileIndex depot) const
	{
		// The command wants the last tile of the track, not the one after it, hence the minus one:
		// for 6 tiles that is step 5 + 5 = 10.
		const TileIndex end = this->GetTrack(depot) + this->Step() * (this->length - 1);
		return TrackLine{end, this->along_x ? TRACK_X : TRACK_Y, RAILTYPE_RAIL, true};
	}

	bool Fits(TileIndex depot) const
	{
		// A track of 6 gives a reach of 16, while the last platform tile is at step 14. This goes
		// before the commands, since a tile index past the end of a row would mean a tile in the
		// next one.
		const unsigned reach = this->length + 2 * PLATFORM + 2;
		if (TileX(depot) + reach > MapMaxX() || TileY(depot) + reach > MapMaxY()) return false;
		return MayDo(CMD_BUILD_TRAIN_DEPOT, depot, this->Depot()) &&
			   MayDo(CMD_BUILD_RAIL_STATION, this->GetStation(depot, false), this->Station()) &&
			   MayDo(CMD_BUILD_RAIL_STATION, this->GetStation(depot, true), this->Station()) &&
			   MayDo(CMD_BUILD_RAILROAD_TRACK, this->GetTrack(depot), this->Track(depot));
	}

	bool Build(TileIndex depot) const
	{
		// Stops at the first command that fails; what was built before it stays.
		return Do(CMD_BUILD_TRAIN_DEPOT, depot, this->Depot()).Succeeded() &&
			   Do(CMD_BUILD_RAIL_STATION, this->GetStation(depot, false), this->Station()).Succeeded() &&
			   Do(CMD_BUILD_RAIL_STATION, this->GetStation(depot, true), this->Station()).Succeeded() &&
			   Do(CMD_BUILD_RAILROAD_TRACK, this->GetTrack(depot), this->Track(depot)).Succeeded();
	}
};

/** Whether people come from both ends, and want to go there. */
bool ServesPeople(const Line &line, TileIndex depot)
{
	constexpr int CATCHMENT = 4;
	constexpr unsigned ENOUGH = 8;
	for (bool far : {false, true}) {
		const TileIndex tile = line.GetStation(depot, far);
		// OpenLine asks this before Fits, so a line may still point beyond the map here.
		if (tile >= MapSize()) return false;
		if (GetAcceptanceAroundTiles(tile, 1, 1, CATCHMENT)[CARGO_PASSENGERS] < ENOUGH) return false;
	}
	return true;
}

/** An engine that takes the coaches which stand ready for it. */
VehicleID BuyTrain(Randomizer &dice, TileIndex depot)
{
	const auto choose = [&dice](auto suits) {
		return ChooseModel(dice, VEH_TRAIN,
			[&suits](const Engine *e) { return HasPowerOnRail(e->rail.railtype, RAILTYPE_RAIL) && suits(e); });
	};
	const EngineID coach =
		choose([](const Engine *e) { return e->IsWagon() && e->info.cargo_type == CARGO_PASSENGERS; });
	const EngineID engine = choose([](const Engine *e) { return !e->IsWagon(); });
	if (coach == INVALID_ENGINE || engine == INVALID_ENGINE) return INVALID_VEHICLE;
	for (unsigned i = dice.Next(5); i > 0; i--) Do(CMD_BUILD_RAIL_VEHICLE, depot, VehicleToBuild{coach});
	// The engine comes after the coaches, so that they already stand in the depot. Its id must be
	// read at once, because the next purchase overwrites _new_vehicle_id.
	const bool bought = Do(CMD_BUILD_RAIL_VEHICLE, depot, VehicleToBuild{engine}).Succeeded();
	return bought ? _new_vehicle_id : INVALID_VEHICLE;
}

void AddOrder(VehicleID train, const Order &order)
{
	// The present number of orders is the position after the last one, so this appends.
	Do(CMD_INSERT_ORDER, 0, OrderToInsert{train, Vehicle::Get(train)->GetNumOrders(), order.Pack()});
}

bool OpenLine(Randomizer &dice)
{
	const Line line = {.along_x = dice.Next(2) == 0, .length = 6 + dice.Next(14)};
	const TileIndex depot = FindTile(dice, [&line](TileIndex t) { return ServesPeople(line, t) && line.Fits(t); });
	if (depot == INVALID_TILE || !line.Build(depot)) return false;
	const VehicleID train = BuyTrain(dice, depot);
	if (train == INVALID_VEHICLE) return false;

	// The near station comes first, then the far one. The depot order follows them, so the train
	// passes it once a round, on its way back to the start.
	for (bool far : {false, true}) {
		Order order;
		order.MakeGoToStation(GetStationIndex(line.GetStation(depot, far)));
		order.SetStopLocation(OSL_PLATFORM_FAR_END);
		AddOrder(train, order);
	}
	Order service;
	service.MakeGoToDepot(Depot::GetByTile(depot)->index, ODTF_PART_OF_ORDERS | ODTF_SERVICE, ONSF_STOP_EVERYWHERE);
	AddOrder(train, service);
	// Started last, when it has all its orders.
	return Do(CMD_START_STOP_VEHICLE, 0, VehicleToStartStop{.vehicle = train}).Succeeded();
}

// Being constructed is what makes the business known to BusyGame; the 2 is how often each company
// sets about it before the first tick.
const Business _trains("trains", 2, OpenLine);

} // namespace
