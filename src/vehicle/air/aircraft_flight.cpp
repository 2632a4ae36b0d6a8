/**
 * How aircraft move: pixel by pixel towards the next position of the airport that they fly to.
 *
 * Positions say how they are approached: on the runway, in a glide, hovering. Invariant: an aircraft in the air stands
 * on no tile (0).
 */
#include <algorithm>
#include <cstdlib>

#include "base/bitmath_func.h"
#include "base/log.h"
#include "base/random_func.h"
#include "catalogue/sounds.h"
#include "company/cheat.h"
#include "grid/map.h"
#include "newgrf/vehicles.h"
#include "settings/client_settings.h"
#include "settings/game_settings.h"
#include "sound/sound_func.h"
#include "station/airport.h"
#include "station/station.h"
#include "vehicle/air/aircraft.h"
#include "vehicle/air/flight.h"
#include "vehicle/engine.h"
#include "vehicle/vehicle_move.h"
#include "window/window_func.h"

void UpdateAircraftCache(Aircraft *v)
{
	constexpr uint16_t NO_LIMIT = 0xFFFF;
	const unsigned max_speed = GetVehicleProperty(v, PROP_AIRCRAFT_SPEED, 0);
	v->cached_max_speed = max_speed == 0 ? NO_LIMIT : max_speed * 128 / 10;
}

namespace {

/* Speed. */

/** `vehicle.plane_speed` multiplies all but the last one. */
enum SpeedLimit : unsigned {
	SPEED_LIMIT_TAXI = 50,
	SPEED_LIMIT_APPROACH = 230,
	SPEED_LIMIT_HOLD = 425,
	SPEED_LIMIT_NONE = 0xFFFF,
	SPEED_LIMIT_BROKEN = 320,
};

/** Where a soft limit is exceeded, the aircraft slows down to it little by little. */
unsigned SlowDown(unsigned speed, unsigned plane_speed)
{
	return speed - std::max(1u, speed * speed / 16384 / plane_speed);
}

/** Accelerates or slows down; returns the steps to move now. */
int UpdateAircraftSpeed(Aircraft *v, unsigned speed_limit = SPEED_LIMIT_NONE, bool hard_limit = true)
{
	const unsigned plane_speed = _settings_game.vehicle.plane_speed;
	unsigned limit = speed_limit * plane_speed;
	if (v->cached_max_speed < limit) {
		if (v->speed < limit) hard_limit = false;
		limit = v->cached_max_speed;
	}
	limit = std::min<unsigned>(limit, v->max_speed);
	if (!hard_limit && v->speed > limit) limit = SlowDown(v->speed, plane_speed);

	const unsigned gained = v->speed_fraction + v->acceleration * 16;
	v->speed_fraction = GB(gained, 0, 8);
	unsigned speed = std::min(v->speed + (gained >> 8), limit);
	if ((v->status & VS_AIRCRAFT_SMOKE) != 0) speed = std::min<unsigned>(speed, SPEED_LIMIT_BROKEN);
	if (speed != v->speed) {
		v->speed = speed;
		if (_settings_client.gui.vehicle_speed) SetWindowWidgetDirty(WCL_VEHICLE_VIEW, v->index, VVW_START_STOP);
	}

	/* A step across a corner is longer than one along an axis. */
	unsigned way = speed / plane_speed;
	if (!IsDiagonalDirection(v->direction)) way = way * 3 / 4;
	way += v->progress;
	v->progress = GB(way, 0, 8);
	return way >> 8;
}

/* Without an airport. */

bool LeadsToStation(const Order &order) { return order.IsType(OT_GOTO_STATION) || order.IsType(OT_GOTO_DEPOT); }

/** An aircraft that has nowhere to go flies in a circle. */
void CircleOnTheSpot(Aircraft *v)
{
	constexpr uint8_t TICKS_OF_SIDE = 50;
	for (int steps = UpdateAircraftSpeed(v, SPEED_LIMIT_HOLD, false); steps > 0; steps--) {
		if (v->turn_counter == 0) {
			v->turn_counter = TICKS_OF_SIDE;
			v->direction = ChangeDir(v->direction, DIRDIFF_45RIGHT);
		}
		v->turn_counter--;
		const GetNewVehiclePosResult next = GetNewVehiclePos(v);
		SetAircraftPosition(v, next.x, next.y, v->z_pos);
	}
}

/* On the way to a position. */

/** The next position as the aircraft sees it now. */
struct Approach {
	Aircraft *v;
	const AirportFTAClass &airport;
	const AirportMovingData &place;
	TileIndex tile; ///< the north corner of the airport; else the station's sign
	int x;
	int y;
	unsigned distance;

	Approach(Aircraft *v, const Station *st, const AirportFTAClass &ways)
		: v(v),
		  airport(ways),
		  place(*this->airport.MovingData(v->position)),
		  tile(st->airport_tile != INVALID_TILE ? st->airport_tile : st->sign_tile),
		  x(static_cast<int>(TileX(this->tile) * TILE_SIZE) + this->place.x),
		  y(static_cast<int>(TileY(this->tile) * TILE_SIZE) + this->place.y),
		  distance(std::abs(this->x - v->x_pos) + std::abs(this->y - v->y_pos))
	{
	}

	bool Is(AirportMovement flags) const { return (this->place.flags & flags) != 0; }
	/** The height of an aircraft that stands on the airport's ground. */
	int GetGround() const { return GetGroundBelow(TileX(this->tile) * TILE_SIZE, TileY(this->tile) * TILE_SIZE) + 1; }
};

/* Helicopters. */

/** True when it is high enough. */
bool Rise(Aircraft *v)
{
	constexpr int HEIGHT = 184;
	Aircraft *rotor = v->Next()->Next();
	if (rotor->speed > ROTOR_LIFTS) {
		v->speed = 0;
		if (--rotor->speed == ROTOR_LIFTS && !PlayVehicleSound(v, VSE_START)) SndPlayVehicleFx(SND_HELICOPTER, v);
		return false;
	}

	rotor->speed = ROTOR_LIFTS;
	const int steps = UpdateAircraftSpeed(v);
	if (steps == 0) return false;
	v->tile = 0;
	if (v->z_pos >= HEIGHT) {
		v->speed = 0;
		return true;
	}
	SetAircraftPosition(v, v->x_pos, v->y_pos, std::min(v->z_pos + steps, HEIGHT));
	return false;
}

/** True when it stands on the ground. */
bool Descend(const Approach &to)
{
	Aircraft *v = to.v;
	v->tile = to.tile;
	const int ground = to.GetGround() + to.airport.delta_z;
	if (v->z_pos == ground) {
		Aircraft *rotor = v->Next()->Next();
		if (rotor->speed >= ROTOR_IDLES) return true;
		rotor->speed += 4;
		return false;
	}
	const int steps = UpdateAircraftSpeed(v);
	if (steps == 0) return false;
	const int z = v->z_pos > ground ? std::max(v->z_pos - steps, ground) : std::min(v->z_pos + steps, ground);
	SetAircraftPosition(v, v->x_pos, v->y_pos, z);
	return false;
}

/** On the very spot, it turns as the position wants it; true when it is done. */
bool TurnOnTheSpot(Aircraft *v, Direction direction)
{
	if (v->direction == direction) {
		v->speed = 0;
		return true;
	}
	if (UpdateAircraftSpeed(v, SPEED_LIMIT_TAXI) == 0) return false;
	v->direction = TurnTowards(v->direction, direction);
	v->speed /= 2;
	SetAircraftPosition(v, v->x_pos, v->y_pos, v->z_pos);
	return false;
}

/* Landing. */

bool IsRunwayTooShort(const Aircraft *v, const AirportFTAClass &airport)
{
	const bool is_large = (Engine::Get(v->engine)->air.plane_kind & PLANE_LARGE) != 0;
	return is_large && (airport.flags & AirportFTAClass::FTA_SHORT_STRIP) != 0 && !_cheats.no_jet_crash.value;
}

/** While it brakes, an aircraft may crash; with it burns what waits at the station. */
bool CrashesOnRunway(const Approach &to)
{
	constexpr uint32_t CHANCE = 0x4000;
	constexpr uint32_t ON_SHORT_RUNWAY = 20;
	constexpr uint32_t ELSEWHERE = 1500;
	Aircraft *v = to.v;
	if (_settings_game.vehicle.plane_crashes == 0) return false;
	const uint32_t safety = IsRunwayTooShort(v, to.airport) ? ON_SHORT_RUNWAY : ELSEWHERE;
	if (GB(Random(), 0, 22) > (CHANCE << _settings_game.vehicle.plane_crashes) / safety) return false;

	for (GoodsEntry &goods : Station::Get(v->target_airport)->goods) {
		goods.rating = 1;
		goods.cargo.Truncate(0);
	}
	CrashAirplane(v);
	return true;
}

/* Moving. */

int GetSteps(const Approach &to)
{
	Aircraft *v = to.v;
	if (to.Is(MOVE_BRAKE)) return UpdateAircraftSpeed(v, SPEED_LIMIT_TAXI, false);
	if (to.Is(MOVE_LAND)) return UpdateAircraftSpeed(v, SPEED_LIMIT_APPROACH, false);
	if (to.Is(MOVE_HOLD)) return UpdateAircraftSpeed(v, SPEED_LIMIT_HOLD, false);
	return UpdateAircraftSpeed(v, to.Is(MOVE_NO_SPEED_LIMIT) ? SPEED_LIMIT_NONE : SPEED_LIMIT_TAXI);
}

/** Turns gradually, as in the air; the aircraft goes on meanwhile. */
void TurnSlowly(Aircraft *v, Direction direction)
{
	if (v->turn_counter != 0 && direction != v->last_direction) return;
	v->consecutive_turns = direction == v->last_direction ? 0 : v->consecutive_turns + 1;
	v->turn_counter = 2 * _settings_game.vehicle.plane_speed;
	v->last_direction = v->direction;
	v->direction = direction;
}

/** The next place on the way, which may be the same while the aircraft turns. */
GetNewVehiclePosResult FindNextPlace(const Approach &to)
{
	constexpr unsigned NEAR = 4;
	constexpr uint8_t MOST_SLOW_TURNS = 8; ///< then it would circle for ever
	Aircraft *v = to.v;
	if (to.distance < NEAR || to.Is(MOVE_LAND)) {
		const auto approach = [](int from, int target) { return from + (target > from) - (target < from); };
		const int x = approach(v->x_pos, to.x);
		const int y = approach(v->y_pos, to.y);
		const bool is_oilrig = &to.airport == GetAirport(AIRPORT_OILRIG);
		return {.x = x, .y = y, .old_tile = v->tile, .new_tile = is_oilrig ? to.tile : TileVirtXY(x, y)};
	}

	const Direction direction = GetDirectionTowards(v, to.x, to.y);
	if (direction == v->direction) {
		v->consecutive_turns = 0;
	} else if (to.Is(MOVE_SLOW_TURN) && v->consecutive_turns < MOST_SLOW_TURNS && v->subtype == AIR_AEROPLANE) {
		TurnSlowly(v, direction);
	} else {
		v->speed /= 2;
		v->direction = direction;
		return {.x = v->x_pos, .y = v->y_pos, .old_tile = v->tile, .new_tile = v->tile};
	}
	return GetNewVehiclePos(v);
}

/** In a glide that ends at the position. */
int GlideDown(const Approach &to)
{
	const int ground = GetGroundBelow(to.x, to.y) + 1;
	const int way = std::max(1, static_cast<int>(to.distance) - 4);
	const int height = to.v->z_pos - ground;
	const int sink = height >= way ? (height + way - 1) / way : 0;
	return std::max(to.v->z_pos - sink, ground);
}

int GetNextHeight(const Approach &to)
{
	constexpr int LOWEST_CIRCLE = 150;
	int z = to.v->z_pos;
	if (to.Is(MOVE_TAKEOFF)) z = std::min(z + 2, GetAircraftFlyingAltitude(to.v));
	if (to.Is(MOVE_HOLD) && z > LOWEST_CIRCLE) z--;
	if (to.Is(MOVE_LAND)) z = GlideDown(to);
	if (to.Is(MOVE_BRAKE)) {
		const int ground = to.GetGround();
		z += (ground > z) - (ground < z);
	}
	return z;
}

void MoveOn(const Approach &to)
{
	const GetNewVehiclePosResult next = FindNextPlace(to);
	const bool in_the_air = to.Is(MOVE_TAKEOFF | MOVE_SLOW_TURN | MOVE_LAND) || next.new_tile >= MapSize();
	to.v->tile = in_the_air ? 0 : next.new_tile;
	SetAircraftPosition(to.v, next.x, next.y, GetNextHeight(to));
}

/** Flies, rolls, rises or descends towards the position; true when it is reached. */
bool Fly(const Approach &to)
{
	constexpr unsigned NEAR_IN_THE_AIR = 8;
	constexpr unsigned NEAR = 4;
	Aircraft *v = to.v;
	if (to.Is(MOVE_HELI_RAISE)) return Rise(v);
	if (to.Is(MOVE_HELI_LOWER)) return Descend(to);
	if (!to.Is(MOVE_EXACT_POS) && to.distance <= (to.Is(MOVE_SLOW_TURN) ? NEAR_IN_THE_AIR : NEAR)) return true;
	if (to.distance == 0) return TurnOnTheSpot(v, to.place.direction);

	const unsigned taxi_speed = SPEED_LIMIT_TAXI * _settings_game.vehicle.plane_speed;
	if (to.Is(MOVE_BRAKE) && v->speed > taxi_speed && CrashesOnRunway(to)) return false;

	int steps = GetSteps(to);
	if (steps == 0) return false;
	if (v->turn_counter != 0) v->turn_counter--;
	for (; steps > 0; steps--) MoveOn(to);
	return false;
}

/** Whether an aircraft is where its state and position mean something. */
bool IsOnItsWay(const Aircraft *v, const Station *st, const AirportFTAClass &ways)
{
	const unsigned count = ways.GetNumPositions();
	const bool is_known = v->position < count && v->previous_position < count;
	if (st != nullptr && st->airport_tile != INVALID_TILE) {
		if (!is_known) {
			DEBUG(misc, 0, "[Ap] position %d is not valid for current airport. Max position is %d", v->position,
				count - 1);
		}
		return is_known;
	}
	/* The airport is gone. */
	const Order &order = v->current_order;
	const bool has_other_goal = LeadsToStation(order) && order.dest != v->target_airport;
	return is_known && v->state == HEADING_FLYING && !has_other_goal;
}

} // namespace

void FlyOneStep(Aircraft *v)
{
	const Station *st = Station::GetIfValid(v->target_airport);
	const AirportFTAClass &ways = GetWays(v);
	if (!IsOnItsWay(v, st, ways)) {
		JoinInTheAir(v);
	} else if (st == nullptr) {
		CircleOnTheSpot(v);
	} else if (Fly(Approach(v, st, ways))) {
		LeavePosition(v);
	}
}
