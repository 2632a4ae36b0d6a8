/** Where aircraft fly: to the airport of their order, to a hangar, or nowhere. */
#include <cstdlib>

#include "base/math_func.h"
#include "command/acting.h"
#include "command/command_func.h"
#include "company/cheat.h"
#include "grid/map.h"
#include "station/airport.h"
#include "station/station.h"
#include "vehicle/air/aircraft.h"
#include "vehicle/air/flight.h"
#include "vehicle/engine.h"
#include "vehicle/vehicle_cmd.h"
#include "vehicle/vehicle_move.h"
#include "vehicle/vehicle_stop.h"

// A station can outlive its airport: it is still valid then, but its airport_tile is INVALID_TILE,
// and the result is null as well.
Station *GetTargetAirportIfValid(const Aircraft *v)
{
	Station *st = Station::GetIfValid(v->target_airport);
	return st == nullptr || st->airport_tile == INVALID_TILE ? nullptr : st;
}

// When the station is gone, the dummy airport stands in, so callers get ways to fly by without a
// test for null.
const AirportFTAClass &GetWays(const Aircraft *v)
{
	const Station *st = Station::GetIfValid(v->target_airport);
	return st == nullptr ? *GetAirport(AIRPORT_DUMMY) : *st->Airport();
}

bool HasHangar(const Station *st)
{
	return st->airport_tile != INVALID_TILE && !AirportSpec::Get(st->airport_type)->depot_table.empty();
}

/** The position at which an aircraft joins the circle around its airport, by the side it comes from. */
static uint8_t AircraftGetEntryPoint(const Aircraft *v, const AirportFTAClass &airport)
{
	// The bearing is taken from the airport, else from the station's sign, else from tile 0 when
	// there is no station.
	TileIndex tile = 0;
	if (const Station *st = Station::GetIfValid(v->target_airport)) {
		tile = st->airport_tile != INVALID_TILE ? st->airport_tile : st->sign_tile;
	}
	const int x = v->x_pos - static_cast<int>(TileX(tile) * TILE_SIZE);
	const int y = v->y_pos - static_cast<int>(TileY(tile) * TILE_SIZE);
	// The longer distance decides the side. With x = -100 and y = 30 it is along x, and x < 0
	// gives DIAGDIR_NE. A tie such as 50 and 50 counts as along y and gives DIAGDIR_SE.
	const bool along_x = std::abs(y) < std::abs(x);
	const DiagDirection side = along_x ? (x < 0 ? DIAGDIR_NE : DIAGDIR_SW) : (y < 0 ? DIAGDIR_NW : DIAGDIR_SE);
	return airport.entry_points[side];
}

// The target must be set before the position is looked up, as both GetWays and
// AircraftGetEntryPoint read it. With another type of order the aircraft keeps its target and
// joins the circle there anew.
void AircraftNextAirportPos_and_Order(Aircraft *v)
{
	const Order &order = v->current_order;
	if (order.IsType(OT_GOTO_STATION) || order.IsType(OT_GOTO_DEPOT)) v->target_airport = order.dest;
	v->position = v->previous_position = AircraftGetEntryPoint(v, GetWays(v));
}

// More than a getter: an aircraft in HEADING_FLYING is turned towards its current order at once.
// In other states it keeps its target and position, so the blocks it holds there still match.
TileIndex Aircraft::GetOrderStationLocation(StationID)
{
	if (this->state == HEADING_FLYING) AircraftNextAirportPos_and_Order(this);
	return 0; // aircraft know airports, not tiles
}

// Airports without an owner pass here too, so an aircraft may use the hangar of one it is already
// flying to. FindNearestHangar is stricter and takes just the owner's.
static bool IsUsableHangar(const Aircraft *v, const Station *st)
{
	return HasHangar(st) && (st->owner == v->owner || st->owner == OWNER_NONE) && CanVehicleUseStation(v, st);
}

/** The nearest hangar of the owner's airports where the aircraft can land safely. */
static const Station *FindNearestHangar(const Aircraft *v)
{
	const bool is_large = (Engine::Get(v->engine)->air.plane_kind & PLANE_LARGE) != 0;
	const bool fears_short_strips = is_large && !_cheats.no_jet_crash.value;
	// Aircraft can be beyond the edge of the map, where there are no tiles, so the nearest tile on
	// the map is used to measure from.
	const TileIndex here = TileXY(Clamp(v->x_pos / static_cast<int>(TILE_SIZE), 0, static_cast<int>(MapMaxX())),
		Clamp(v->y_pos / static_cast<int>(TILE_SIZE), 0, static_cast<int>(MapMaxY())));

	const Station *best = nullptr;
	unsigned best_distance = 0;
	for (const Station *st : Station::Iterate()) {
		if (st->owner != v->owner || !IsUsableHangar(v, st)) continue;
		if (fears_short_strips && (st->Airport()->flags & AirportFTAClass::FTA_SHORT_STRIP) != 0) continue;
		const unsigned distance = DistanceSquare(st->airport_tile, here);
		// Squares are enough for comparing distances. At equal distance the station found first
		// stays.
		if (best != nullptr && distance >= best_distance) continue;
		best = st;
		best_distance = distance;
	}
	return best;
}

// The target airport comes first if its hangar is usable, even when another is nearer, which saves
// a detour. Each pointer may be null if the caller doesn't need that value.
bool Aircraft::FindClosestDepot(TileIndex *location, DestinationID *destination, bool *reverse)
{
	const Station *st = GetTargetAirportIfValid(this);
	if (st == nullptr || !IsUsableHangar(this, st)) st = FindNearestHangar(this);
	if (st == nullptr) return false;

	if (location != nullptr) *location = st->sign_tile;
	if (destination != nullptr) *destination = st->index;
	if (reverse != nullptr) *reverse = false;
	return true;
}

// The command runs as the aircraft's owner, whoever is acting at the moment. False means that it
// failed, which HandleMissingAircraftOrders answers with a crash.
bool SendToHangar(Aircraft *v, DepotCommand command)
{
	const ActAs owner(v->owner);
	const VehicleToDepot order{.id = v->index, .command = command};
	return DoCommand(v->tile, order, DCF_EXECUTE, CMD_SEND_AIRCRAFT_TO_HANGAR).Succeeded();
}

// With an airport ahead, the order is dropped unless it leads to a hangar. Without one, the
// aircraft is sent to a hangar, and crashes if that fails, so callers must expect a wreck
// afterwards.
void HandleMissingAircraftOrders(Aircraft *v)
{
	if (GetTargetAirportIfValid(v) != nullptr) {
		if (!v->current_order.IsType(OT_GOTO_DEPOT)) v->current_order.Free();
	} else if (!SendToHangar(v, DEPOT_COMMAND_NONE)) {
		CrashAirplane(v);
	}
}

void UpdateAirplanesOnNewStation(const Station *st)
{
	const AirportFTAClass &airport = *st->Airport();
	for (Aircraft *v : Aircraft::Iterate()) {
		if (!v->IsNormalAircraft() || v->target_airport != st->index) continue;
		// Old positions mean nothing in the new layout, so aircraft in the air start again from
		// the entry point. The state is set before UpdateAircraftCache because the cached speed
		// limit depends on it.
		if (v->state >= HEADING_FLYING) {
			v->position = v->previous_position = AircraftGetEntryPoint(v, airport);
			v->state = HEADING_FLYING;
			UpdateAircraftCache(v);
			const GetNewVehiclePosResult next = GetNewVehiclePos(v);
			SetAircraftPosition(v, next.x, next.y, GetAircraftFlyingAltitude(v));
			continue;
		}
		/* It is taking off. */
		const AirportHeading heading = v->subtype == AIR_HELICOPTER ? HEADING_HELI_TAKEOFF : HEADING_END_TAKEOFF;
		// The first position with the takeoff heading is taken, so the aircraft goes on with its
		// takeoff in the new layout; its state stays as it is.
		for (unsigned position = 0; position < airport.GetNumPositions(); position++) {
			if (airport.layout[position].front().heading != heading) continue;
			v->position = position;
			break;
		}
		UpdateAircraftCache(v);
	}
}
