/** Short trains of all models of a climate: a row for each, in all directions, the wagons half empty. */
#include "cargo/cargopacket.h"
#include "grid/landscape.h"
#include "grid/tile_map.h"
#include "grid/track_func.h"
#include "rail/rail_map.h"
#include "support/scenery.h"
#include "vehicle/engine.h"
#include "vehicle/train/train.h"
#include "vehicle/vehicle_move.h"
#include "vehicle/vehicle_position.h"

namespace {

/** Where the middle of a train is on its tile, and the tracks along its direction. */
struct Place {
	uint8_t x;
	uint8_t y;
	int8_t dx; ///< to the next part
	int8_t dy;
	TrackBits tracks;
};
// Opposite directions share an entry, as they use the same tracks: north and south both take the
// first.
constexpr Place PLACES[] = {
	{12, 4, 8, 8, TRACK_BIT_VERT},
	{8, 8, 8, 0, TRACK_BIT_X},
	{3, 4, 8, -8, TRACK_BIT_HORZ},
	{8, 8, 0, -8, TRACK_BIT_Y},
};

void PutPart(const Engine *e, int number, TileIndex tile, Direction direction)
{
	const Place &place = PLACES[direction % 4];
	// Part 1 is in the middle, at 0. Coordinates shrink ahead of a train in the first four
	// directions, so part 0 gets -1 there and 1 in the others.
	const int behind = direction < DIR_S ? number - 1 : 1 - number;
	Train *v = Train::Create();
	v->owner = COMPANY_FIRST;
	v->engine = e->index;
	v->subtype = e->IsWagon() ? TS_WAGON : TS_ENGINE;
	// The third part of an engine with two heads shows the next sprites, those of its rear end.
	v->sprite_set = e->rail.sprite_index + (e->rail.rail_kind == RAILVEH_MULTIHEAD && number == 2 ? 1 : 0);
	v->cargo_type = e->info.cargo_type;
	v->cargo_capacity = e->rail.capacity;
	// Only the wagon in the middle is loaded, and to its full capacity, so that a row shows both
	// full and empty ones.
	if (e->IsWagon() && number == 1) {
		v->cargo.Append(CargoPacket::Create(v->cargo_capacity, uint8_t{0}, StationID{0}, TileIndex{0}, TileIndex{0},
			Money(0), ST_INDUSTRY, INVALID_SOURCE));
	}
	v->direction = direction;
	v->status = VS_RECOLOURED;
	v->x_pos = TileX(tile) * TILE_SIZE + place.x + behind * place.dx;
	v->y_pos = TileY(tile) * TILE_SIZE + place.y + behind * place.dy;
	// Taken from the position, since a train can reach beyond its tile: along x the parts are at
	// 0, 8 and 16, and the last is on the next tile.
	v->tile = TileVirtXY(v->x_pos, v->y_pos);
	// Parts that share a tile find the track already there.
	if (!IsTileType(v->tile, MP_RAILWAY)) MakeRailNormal(v->tile, v->owner, place.tracks, e->rail.railtype);
	v->track_bits = place.tracks;
	v->z_pos = GetSlopeZ(v->x_pos, v->y_pos);
	v->UpdateViewport(true, true);
}

} // namespace

void MakeFieldOfTrains(unsigned climate)
{
	constexpr unsigned PITCH_X = 3;
	constexpr unsigned PITCH_Y = 2;
	constexpr unsigned BLOCKS = 2; ///< of models, side by side
	// The old vehicles go first, while the land they stand on is still there.
	for (Vehicle *v : Vehicle::Iterate()) v->Destroy();
	MakeFlatLand(0);
	unsigned row = 0;
	for (const Engine *e : Engine::Iterate()) {
		if (e->type != VEH_TRAIN || (e->info.climates >> climate & 1) == 0) continue;
		for (Direction direction = DIR_N; direction < DIR_END; ++direction) {
			// Two models share a line, with one free place between their blocks: row 1 in
			// direction 2 is at x = 3 + (2 + 9) * 3 = 36 and y = 2, and row 2 starts the next line
			// at y = 4.
			const unsigned x = 3 + (direction + row % BLOCKS * (DIR_END + 1)) * PITCH_X;
			const TileIndex tile = TileXY(x, 2 + row / BLOCKS * PITCH_Y);
			for (int number = 0; number < 3; number++) PutPart(e, number, tile, direction);
		}
		row++;
	}
}
