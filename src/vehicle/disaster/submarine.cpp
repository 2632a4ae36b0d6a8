/** Submarines that cruise the sea for four months and harm nobody. */
#include "base/bitmath_func.h"
#include "base/random_func.h"
#include "grid/landscape.h"
#include "grid/track_func.h"
#include "map/water_map.h"
#include "settings/game_rules.h"
#include "vehicle/disaster/steps.h"

// Puts a submarine on a random water tile at the north or south border, or does nothing if that
// tile is dry, and then lets it wander until its time is up. With freeform edges the northern
// start is one tile further in, as the outermost row isn't usable. The vehicle has no shadow, and
// its tick function moves it every second tick.
static void Disaster_Submarine_Init(DisasterSubtype subtype)
{
	if (!Vehicle::CanAllocateItem()) return;
	const uint32_t r = Random();
	const bool from_south = HasBit(r, 31);
	const unsigned border = HasFreeformEdges() ? TILE_SIZE : 0;
	const int x = TileX(r) * TILE_SIZE + TILE_SIZE / 2;
	const int y = from_south ? MapMaxY() * TILE_SIZE - TILE_SIZE / 2 - 1 : TILE_SIZE / 2 + border;
	if (IsWaterTile(TileVirtXY(x, y))) CreateDisasterVehicle(x, y, 0, from_south ? DIR_NW : DIR_SE, subtype);
}

void Disaster_Small_Submarine_Init() { Disaster_Submarine_Init(DST_SMALL_SUBMARINE); }
void Disaster_Big_Submarine_Init() { Disaster_Submarine_Init(DST_BIG_SUBMARINE); }

static bool IsOpenWater(TileIndex tile)
{
	// Demands water tracks in all directions, so that it can turn anywhere; coasts and locks don't
	// qualify.
	return IsValidTile(tile) && TrackStatusToTrackBits(GetTileTrackStatus(tile, TRANSPORT_WATER, 0)) == TRACK_BIT_ALL;
}

bool DisasterTick_Submarine(DisasterVehicle *v)
{
	constexpr int TICKS_AT_SEA = 8880;
	v->tick_counter++;
	v->age++;
	if (v->age > TICKS_AT_SEA) return Vanish(v);
	if (v->tick_counter % 2 == 0) return true;

	// Even on open water it turns once in about 90 moves.
	if (IsOpenWater(TileAddByDiagDir(v->tile, DirToDiagDir(v->direction))) && !Chance16(1, 90)) {
		MoveOneStep(v);
	} else {
		// A turn takes the place of a move. The tile ahead is looked at again two ticks later, so
		// in a narrow place it turns until a way is free.
		v->direction = ChangeDir(v->direction, HasBit(Random(), 0) ? DIRDIFF_90RIGHT : DIRDIFF_90LEFT);
	}
	return true;
}
