/**
 * Airports of old savegames.
 */
#include <algorithm>

#include "grid/landscape.h"
#include "saveload/convert.h"
#include "station/airport.h"
#include "station/station.h"
#include "station/station_map.h"
#include "vehicle/air/aircraft.h"
#include "vehicle/vehicle_stop.h"

/** Each picture of an animation was a look of its own. */
void ConvertAirportTile(TileIndex tile)
{
	struct Animation {
		uint8_t first; ///< look
		uint8_t frames;
	};
	static constexpr Animation ANIMATIONS[] = {
		{31, 12}, {50, 4}, {62, 2}, {66, 12}, {78, 12}, {101, 10}, {111, 8}, {119, 15}, {140, 4}};

	if (!IsAirportTile(tile)) return;
	const uint8_t old = GetStationGfx(tile);
	int dropped = 0; // looks that are frames now
	for (const auto &[first, frames] : ANIMATIONS) {
		if (old < first) return SetStationGfx(tile, old - dropped);
		if (old < first + frames) {
			SetStationAnimationFrame(tile, old - first);
			return SetStationGfx(tile, first - dropped);
		}
		dropped += frames - 1;
	}
}

/* Airports that were built by another plan. */

static bool IsOnGround(const Aircraft *a)
{
	return a->state < HEADING_END_TAKEOFF || a->state == HEADING_END_LANDING || a->state >= HEADING_HELI_END_LANDING;
}

/** Into the first one. */
static void PutIntoHangar(Aircraft *a, const Station *st)
{
	const AirportMovingData *place = st->Airport()->MovingData(0);
	a->target_airport = st->index;
	a->position = a->previous_position = 0;
	a->state = HEADING_HANGAR;
	a->direction = place->direction;
	a->tile = st->airport_tile + ToTileIndexDiff(AirportSpec::Get(st->airport_type)->depot_table[0]);
	const int x = TileX(st->airport_tile) * TILE_SIZE + place->x;
	const int y = TileY(st->airport_tile) * TILE_SIZE + place->y;
	SetAircraftPosition(a, x, y, GetSlopeZ(x, y) + 1);
	VehicleEnterDepot(a);
}

/** Gives its tiles the looks of today's plan; where they had others, aircraft would follow ways that aren't there. */
void LayAirportAnew(Station *st)
{
	if (st->airport_tile == INVALID_TILE) return;
	const AirportSpec *spec = AirportSpec::Get(st->airport_type);
	bool differs = false;
	for (const AirportTileTable &part : spec->table) {
		const TileIndex tile = st->airport_tile + ToTileIndexDiff(part.offset);
		if (GetStationGfx(tile) == part.gfx) continue;
		SetStationGfx(tile, part.gfx);
		SetStationAnimationFrame(tile, 0);
		differs = true;
	}
	if (!differs) return;

	for (Aircraft *a : Aircraft::Iterate()) {
		if (!a->IsNormalAircraft() || a->IsCrashed() || a->target_airport != st->index) continue;
		const bool is_on_ground = IsOnGround(a);
		if (a->current_order.IsType(OT_LOADING)) a->LeaveStation();
		JoinInTheAir(a);
		if (is_on_ground && !spec->depot_table.empty()) PutIntoHangar(a, st);
	}
	st->airport_blocks = 0;
}
