/** An airship that crashes on a small airport, and blocks its runway for half a year. */
#include "base/bitmath_func.h"
#include "base/random_func.h"
#include "catalogue/sprites.h"
#include "catalogue/texts/news.h"
#include "command/news.h"
#include "command/script_event.h"
#include "company/company_base.h"
#include "grid/map.h"
#include "station/airport.h"
#include "station/station.h"
#include "station/station_map.h"
#include "text/strings_func.h"
#include "vehicle/disaster/steps.h"
#include "vehicle/effectvehicle.h"
#include "vehicle/vehicle_move.h"

namespace {

// Flies an airship along the y axis until it is above an airport, and turns it into a wreck there.
// Fly handles the first two stages, Sink lowers and burns it while blocking the airport, and Lie
// waits and lifts the block again. The tick function tells them apart by comparing stages, so
// their order matters. If it meets no airport, it vanishes beyond the far border.
enum Stage : uint16_t {
	FLIES,
	LOSES_GAS,
	SINKS,
	LIES,
};

// A single bit of the airport's blocks. Sink sets it and Lie clears it, both without touching the
// others.
constexpr uint64_t BLOCKED_BY_WRECK = 1 << 8;

Station *GetAirportBelow(const Vehicle *v)
{
	const TileIndex tile = GetTileOnMap(v->x_pos, v->y_pos);
	return tile != INVALID_TILE && IsAirportTile(tile) ? Station::GetByTile(tile) : nullptr;
}

void TellOwner(const Station *st, ScriptEventType type)
{
	// The airport may belong to no company, and then there is nobody to tell.
	if (Company::IsValidID(st->owner)) SendScriptEvent(st->owner, {.type = type, .station = st->index});
}

void BeginToCrash(DisasterVehicle *v, const Station *st)
{
	v->BeginStage(LOSES_GAS);
	SetDParam(0, st->index);
	AddVehicleNewsItem(TXT_NEWS_DISASTER_AIRSHIP, NEWS_SUB_ACCIDENT, v->index, {NEWS_REF_STATION, st->index});
	TellOwner(st, AI_ET_DISASTER_ZEPPELINER_CRASHED);
}

bool Fly(DisasterVehicle *v)
{
	constexpr int MOVES_UNTIL_IT_SINKS = 38;
	// Moves every second tick, so the 38 moves after the hit take 76 ticks.
	if (v->tick_counter % 2 != 0) return true;
	MoveOneStep(v);

	if (v->Stage() == FLIES) {
		if (const Station *st = GetAirportBelow(v)) BeginToCrash(v, st);
	} else {
		v->age++;
		if (v->age == MOVES_UNTIL_IT_SINKS) v->BeginStage(SINKS);
		// Only even ticks get here, so there is smoke at every fourth move.
		if (v->tick_counter % 8 == 0) CreateEffectVehicleRel(v, 0, -17, 2, EV_SMOKE);
	}
	const int way_out = MapSizeY() * TILE_SIZE + DISASTER_WAY_OUT;
	return v->y_pos < way_out || Vanish(v);
}

void Burn(const DisasterVehicle *v)
{
	if (v->tick_counter % 8 != 0) return;
	const uint32_t r = Random();
	CreateEffectVehicleRel(v, GB(r, 0, 4) - 7, GB(r, 4, 4) - 7, GB(r, 8, 3) + 5, EV_EXPLOSION_SMALL);
}

void Sink(DisasterVehicle *v)
{
	constexpr int BREAKS_APART = 70;
	constexpr int BURNT_OUT = 300;
	constexpr int COMES_TO_REST = 350;
	const int ground = GetGroundBelow(v->x_pos, v->y_pos);
	// One unit down in a tick, but not below the ground: where the ground is higher, the wreck is
	// lifted onto it.
	SetDisasterVehiclePos(v, v->x_pos, v->y_pos, ground < v->z_pos ? v->z_pos - 1 : ground);

	v->age++;
	// The first tick of the stage. The new picture shows from the next tick on, as the wreck has
	// already been placed in this one.
	if (v->age == 1) {
		ShowLargeExplosion(v);
		v->image_override = SPR_ZEPPELIN + 1;
	} else if (v->age == BREAKS_APART) {
		v->image_override = SPR_ZEPPELIN + 2;
	} else if (v->age <= BURNT_OUT) {
		Burn(v);
	} else if (v->age == COMES_TO_REST) {
		v->BeginStage(LIES);
	}
	// Looked up in each tick of this stage, because the airport may be gone by now.
	if (Station *st = GetAirportBelow(v)) st->airport_blocks |= BLOCKED_BY_WRECK;
}

bool Lie(DisasterVehicle *v)
{
	constexpr int TICKS_UNTIL_IT_IS_CLEARED = 13'320;
	v->age++;
	if (v->age <= TICKS_UNTIL_IT_IS_CLEARED) return true;
	// The airport may have been removed in the meantime; then there is no block to lift and nobody
	// to tell.
	if (Station *st = GetAirportBelow(v)) {
		st->airport_blocks &= ~BLOCKED_BY_WRECK;
		TellOwner(st, AI_ET_DISASTER_ZEPPELINER_CLEARED);
	}
	return Vanish(v);
}

} // namespace

void Disaster_Zeppeliner_Init()
{
	if (!Vehicle::CanAllocateItem(2)) return;
	// Used when there is no small airport. It may still hit another one on its way.
	int x = GetRandomColumn();
	for (const Station *st : Station::Iterate()) {
		const bool is_small = st->airport_type == AIRPORT_COUNTRY || st->airport_type == AIRPORT_CITY;
		if (st->airport_tile == INVALID_TILE || !is_small) continue;
		// Aims at the third column of tiles of the first small airport found. It flies along y, so
		// x stays the same and the airport lies on its course.
		x = (TileX(st->airport_tile) + 2) * TILE_SIZE;
		break;
	}
	CreateDisasterFlyer(x, 0, DIR_SE, DST_ZEPPELIN);
}

bool DisasterTick_Zeppeliner(DisasterVehicle *v)
{
	v->tick_counter++;
	if (v->Stage() < SINKS) return Fly(v);
	if (v->Stage() > SINKS) return Lie(v);
	Sink(v);
	return true;
}
