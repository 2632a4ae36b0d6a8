/** Crashes of aircraft, and the wrecks that they leave for a while. */
#include "base/bitmath_func.h"
#include "base/random_func.h"
#include "catalogue/sounds.h"
#include "catalogue/texts/news.h"
#include "command/news.h"
#include "command/script_event.h"
#include "sound/sound_func.h"
#include "station/airport.h"
#include "station/station.h"
#include "text/strings_func.h"
#include "vehicle/air/aircraft.h"
#include "vehicle/air/flight.h"
#include "vehicle/effectvehicle.h"
#include "vehicle/vehicle_move.h"

/* Steps of a wreck, of Aircraft::crashed_counter. */
static constexpr uint16_t ON_THE_GROUND = 500;
// From here on HandleCrashedAircraft no longer calls Burn.
static constexpr uint16_t BURNT_OUT = 650;
// A flooded aircraft starts here, past falling and burning. At 3 a call it is gone after 334
// calls, as 9000 + 334 * 3 = 10002.
static constexpr uint16_t FLOODED = 9000;
static constexpr uint16_t CLEARED_AWAY = 10000;

// The base class counts the passengers, and the two pilots are added to them. The counter decides
// at which step HandleCrashedAircraft takes up the wreck.
unsigned Aircraft::Crash(bool flooded)
{
	constexpr unsigned PILOTS = 2;
	const unsigned passengers = this->Vehicle::Crash(flooded);
	this->crashed_counter = flooded ? FLOODED : 0;
	return passengers + PILOTS;
}

// The victims are counted before the cargo is emptied. A target airport that still exists makes it
// a crash on landing, and without one the news and the event say that there was nowhere to land.
void CrashAirplane(Aircraft *v)
{
	CreateEffectVehicleRel(v, 4, 4, 8, EV_EXPLOSION_LARGE);
	const unsigned victims = v->Crash();
	v->cargo.Truncate(0);
	v->Next()->cargo.Truncate(0);

	const Station *st = GetTargetAirportIfValid(v);
	const bool landed = st != nullptr;
	SendScriptEvent(v->owner, {.type = AI_ET_VEHICLE_CRASHED,
								  .vehicle = v->index,
								  .crash_site = v->tile,
								  .crash_reason = landed ? CRASH_PLANE_LANDING : CRASH_AIRCRAFT_NO_AIRPORT});
	SetDParam(0, victims);
	if (landed) {
		SetDParam(1, st->index);
		AddVehicleNewsItem(TXT_NEWS_CRASH_AIRPORT, NEWS_SUB_ACCIDENT, v->index, {NEWS_REF_STATION, st->index});
	} else {
		AddVehicleNewsItem(TXT_NEWS_CRASH_NOWHERE_TO_LAND, NEWS_SUB_ACCIDENT, v->index);
	}
	SndPlayVehicleFx(SND_EXPLOSION, v);
}

/** Where there is no airport, the wreck comes down to the ground. */
static void Sink(Aircraft *v)
{
	const int ground = GetGroundBelow(v->x_pos, v->y_pos);
	int z = v->z_pos - 1;
	// With ground at 8 and the wreck at 9, z becomes 8, so it is put back to 9, just above the
	// ground. Setting the counter to 500 ends the fall, which needs a lower one.
	if (z <= ground) {
		v->crashed_counter = ON_THE_GROUND;
		z = ground + 1;
	}
	SetAircraftPosition(v, v->x_pos, v->y_pos, z);
}

static void Burn(Aircraft *v)
{
	// 0x10000 / 32 is 2048, so one call in 32 on average gets past the test. The test takes the
	// low 16 bits and ShakeWreck the high ones, which keeps the two independent.
	constexpr unsigned CHANCE = 0x10000 / 32;
	const uint32_t turn = Random();
	if (GB(turn, 0, 16) >= CHANCE) return;
	v->direction = ShakeWreck(v->direction, turn >> 16);
	SetAircraftPosition(v, v->x_pos, v->y_pos, v->z_pos);

	const uint32_t place = Random();
	// Four bits give 0 to 15, so x and y lie between -4 and 11, and the height between 0 and 15.
	const int x = static_cast<int>(GB(place, 0, 4)) - 4;
	const int y = static_cast<int>(GB(place, 4, 4)) - 4;
	CreateEffectVehicleRel(v, x, y, GB(place, 8, 4), EV_EXPLOSION_SMALL);
}

// Takes a wreck one step further. After false the aircraft no longer exists, so the caller must
// not touch it again.
bool HandleCrashedAircraft(Aircraft *v)
{
	constexpr uint16_t STEP = 3;
	v->crashed_counter += STEP;
	const bool falls = v->crashed_counter < ON_THE_GROUND && v->crashed_counter % STEP == 0;
	if (falls && GetTargetAirportIfValid(v) == nullptr) Sink(v);
	if (v->crashed_counter < BURNT_OUT) Burn(v);
	if (v->crashed_counter < CLEARED_AWAY) return true;

	v->Destroy(); // and its runway is free again
	return false;
}
