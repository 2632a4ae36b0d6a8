/** Where aircraft are: on the map, with shadow and rotor, and in their hangars. */
#include <algorithm>

#include "base/math_func.h"
#include "grid/landscape.h"
#include "grid/map.h"
#include "station/airport.h"
#include "station/station.h"
#include "station/station_func.h"
#include "vehicle/air/aircraft.h"
#include "vehicle/air/flight.h"
#include "vehicle/vehicle_move.h"
#include "vehicle/vehicle_stop.h"
#include "window/window_func.h"

// Example: a max_speed of 700 gives level 700 / 200 = 3, so 150 + 60 = 210, or 220 in the
// directions up to DIR_SE. From 1000 on, the cap of 90 applies.
int GetAircraftFlyingAltitude(const Aircraft *v)
{
	constexpr int BASE = 150;
	constexpr int ABOVE_ONCOMING = 10;
	constexpr int SPEEDS_OF_A_LEVEL = 200;
	constexpr int LEVEL = 20;
	constexpr int HIGHEST_LEVEL = 90;
	// Opposite directions fall into different halves of the enum, so aircraft that meet head-on
	// are 10 apart in height if their levels are equal.
	const int by_direction = v->direction <= DIR_SE ? ABOVE_ONCOMING : 0;
	return BASE + by_direction + std::min(LEVEL * (v->max_speed / SPEEDS_OF_A_LEVEL), HIGHEST_LEVEL);
}

static void PlaceShadow(Aircraft *shadow, const Aircraft *v)
{
	constexpr int HEIGHTS_PER_STEP = 8; ///< the higher it flies, the farther away is the shadow
	const int height = std::max(v->z_pos - GetGroundBelow(v->x_pos, v->y_pos - 1), 0);
	shadow->x_pos = v->x_pos;
	// At a height of 80 the shadow lies 80 / 8 = 10 further back in y. Its z is then looked up at
	// that shifted place, so it follows the terrain there.
	shadow->y_pos = v->y_pos - height / HEIGHTS_PER_STEP;
	shadow->z_pos = GetGroundBelow(shadow->x_pos, shadow->y_pos);
	shadow->tile = v->tile;
	shadow->image = v->image;
	VehicleMove(shadow, true);
}

static void PlaceRotor(Aircraft *rotor, const Aircraft *v)
{
	rotor->x_pos = v->x_pos;
	rotor->y_pos = v->y_pos;
	rotor->z_pos = v->z_pos + HEIGHT_OF_CABIN;
	rotor->tile = v->tile;
	rotor->image = GetRotorImage(v);
	VehicleMove(rotor, true);
}

// The body goes first, because shadow and rotor copy its position, tile and image. Callers set
// v->tile and the direction beforehand; passing the old coordinates just refreshes the picture.
void SetAircraftPosition(Aircraft *v, int x, int y, int z)
{
	v->x_pos = x;
	v->y_pos = y;
	v->z_pos = z;
	v->image = v->GetImage(v->direction);
	VehicleMove(v, true);

	Aircraft *shadow = v->Next();
	PlaceShadow(shadow, v);
	if (shadow->Next() != nullptr) PlaceRotor(shadow->Next(), v);
}

// The box depends on the state, not on the direction passed in, so this has to be called after a
// change of state, as when a landing aircraft touches down and shrinks from 24 to 2.
void Aircraft::UpdateDeltaXY(Direction)
{
	constexpr uint8_t ON_GROUND = 2;
	constexpr uint8_t IN_THE_AIR = 24;
	const bool flies = this->state == HEADING_END_TAKEOFF || this->state == HEADING_FLYING ||
					   this->state == HEADING_LANDING || this->state == HEADING_HELI_LANDING;
	const bool is_body = this->IsNormalAircraft();
	this->box_x_extent = this->box_y_extent = is_body && flies ? IN_THE_AIR : ON_GROUND;
	this->box_z_extent = is_body ? 5 : 1;
	this->box_x_offset = this->box_y_offset = this->subtype == AIR_SHADOW ? 0 : -1;
}

bool Aircraft::IsInDepot() const { return this->IsHidden() && IsHangar(this->tile); }

void AircraftLeaveHangar(Aircraft *v)
{
	v->speed = 0;
	v->speed_fraction = 0;
	v->progress = 0;
	v->direction = DIR_SE;
	for (Aircraft *part = v; part != nullptr; part = part->Next()) {
		part->status &= ~VS_HIDDEN;
		// The rotor was set to 0 on entering; left so, ChangeRotorSpeed would start it slowly from
		// 112.
		if (part->subtype == AIR_ROTOR) part->speed = ROTOR_IDLES;
	}

	VehicleServiceInDepot(v);
	SetAircraftPosition(v, v->x_pos, v->y_pos, v->z_pos);
	// The tile must still be the hangar's here; JoinInTheAir clears it after this call.
	InvalidateWindowData(WCL_VEHICLE_DEPOT, v->tile);
	SetWindowClassesDirty(WCL_AIRCRAFT_LIST);
}

void HandleAircraftEnterHangar(Aircraft *v)
{
	v->speed_fraction = 0;
	v->progress = 0;
	// Starts behind the body, whose own flag and speed are not touched here.
	for (Aircraft *part = v->Next(); part != nullptr; part = part->Next()) {
		part->status |= VS_HIDDEN;
		part->speed = 0;
	}
	SetAircraftPosition(v, v->x_pos, v->y_pos, v->z_pos);
}
