/**
 * Two hashes: one of all vehicles on the map by the tile, one of those near views by the place of the picture.
 *
 * Tiles share a bucket when their coordinates agree in the last bits, seven or more on large maps. Invariant: the order
 * inside a bucket is not saved, so nothing that matters to the game may depend on it.
 */
#include "vehicle/vehicle_position.h"

#include <algorithm>
#include <utility>
#include <vector>

#include "base/math_func.h"
#include "cargo/cargopayment.h"
#include "catalogue/texts/error.h"
#include "grid/map.h"
#include "vehicle/air/aircraft.h"
#include "vehicle/vehicle.h"
#include "vehicle/vehicle_tick.h"

namespace {

constexpr unsigned SMALLEST_TILE_HASH = 128; ///< buckets along a side
constexpr unsigned LARGEST_TILE_HASH = 512;

constexpr int VIEW_HASH_SIDE = 64;
constexpr int VIEW_BUCKET_WIDTH_BITS = 7; ///< in pixels of the nearest zoom
constexpr int VIEW_BUCKET_HEIGHT_BITS = 6;

unsigned _tile_hash_side = SMALLEST_TILE_HASH;
std::vector<Vehicle *> _new_vehicle_position_hash(SMALLEST_TILE_HASH *SMALLEST_TILE_HASH);
Vehicle *_vehicle_position_hash[VIEW_HASH_SIDE * VIEW_HASH_SIDE];

Vehicle **GetTileBucket(int x, int y)
{
	const unsigned mask = _tile_hash_side - 1;
	return &_new_vehicle_position_hash[(y & mask) * _tile_hash_side + (x & mask)];
}

Vehicle **GetViewBucket(int left, int top)
{
	const int column = (left >> VIEW_BUCKET_WIDTH_BITS) & (VIEW_HASH_SIDE - 1);
	const int row = (top >> VIEW_BUCKET_HEIGHT_BITS) & (VIEW_HASH_SIDE - 1);
	return &_vehicle_position_hash[row * VIEW_HASH_SIDE + column];
}

/** Takes a vehicle out of a bucket's list, if it is in one, and puts it first in another, if there is one. */
void MoveToBucket(Vehicle *v, Vehicle **bucket, Vehicle *Vehicle::*next, Vehicle **Vehicle::*link)
{
	if (v->*link != nullptr) {
		*(v->*link) = v->*next;
		if (v->*next != nullptr) v->*next->*link = v->*link;
	}
	v->*next = bucket == nullptr ? nullptr : *bucket;
	v->*link = bucket;
	if (bucket == nullptr) return;
	if (v->*next != nullptr) v->*next->*link = &(v->*next);
	*bucket = v;
}

} // namespace

void InitializeVehicles()
{
	_vehicle_pool.CleanPool();
	_cargo_payment_pool.CleanPool();
	_age_cargo_skip_counter = 1;
	_vehicles_to_autoreplace.clear();
	ResetVehiclePosHash();
}

static Vehicle **GetTileBucket(TileIndex tile)
{
	return tile == INVALID_TILE ? nullptr : GetTileBucket(TileX(tile), TileY(tile));
}

void ListUnderTile(Vehicle *v, TileIndex tile)
{
	Vehicle **bucket = GetTileBucket(tile);
	if (bucket != GetTileBucket(v->listed_tile)) {
		MoveToBucket(v, bucket, &Vehicle::next_in_tile_hash, &Vehicle::tile_hash_link);
	}
	v->listed_tile = tile;
}

void UpdateVehicleViewHash(Vehicle *v, int x, int y)
{
	Vehicle **bucket = x != INVALID_COORD ? GetViewBucket(x, y) : nullptr;
	const bool was_placed = v->view_hash_link != nullptr;
	if (bucket != (was_placed ? GetViewBucket(v->sprite_box.left, v->sprite_box.top) : nullptr)) {
		MoveToBucket(v, bucket, &Vehicle::next_in_view_hash, &Vehicle::view_hash_link);
	}
}

void UpdateVehiclePosHash(Vehicle *v, int x, int y)
{
	ListUnderTile(v, x == INVALID_COORD ? INVALID_TILE : v->tile);
	UpdateVehicleViewHash(v, x, y);
}

void ResetVehiclePosHash()
{
	for (Vehicle *v : Vehicle::Iterate()) {
		v->listed_tile = INVALID_TILE;
		v->tile_hash_link = v->view_hash_link = nullptr;
		v->next_in_tile_hash = v->next_in_view_hash = nullptr;
	}
	_tile_hash_side = Clamp(std::max(MapSizeX(), MapSizeY()) / 4, SMALLEST_TILE_HASH, LARGEST_TILE_HASH);
	_new_vehicle_position_hash.assign(size_t{_tile_hash_side} * _tile_hash_side, nullptr);
	std::fill(std::begin(_vehicle_position_hash), std::end(_vehicle_position_hash), nullptr);
}

bool HasVehicleOnPos(TileIndex tile, FunctionRef<bool(Vehicle *)> proc)
{
	for (Vehicle *v = *GetTileBucket(TileX(tile), TileY(tile)); v != nullptr; v = v->next_in_tile_hash) {
		if (v->tile == tile && proc(v)) return true;
	}
	return false;
}

void FindVehicleOnPos(TileIndex tile, FunctionRef<void(Vehicle *)> proc)
{
	HasVehicleOnPos(tile, [proc](Vehicle *v) {
		proc(v);
		return false;
	});
}

bool HasVehicleOnPosXY(int x, int y, FunctionRef<bool(Vehicle *)> proc)
{
	constexpr int REACH = 6; ///< in world units
	constexpr int SIDE = TILE_SIZE;
	for (int row = (y - REACH) / SIDE; row <= (y + REACH) / SIDE; row++) {
		for (int column = (x - REACH) / SIDE; column <= (x + REACH) / SIDE; column++) {
			for (Vehicle *v = *GetTileBucket(column, row); v != nullptr; v = v->next_in_tile_hash) {
				if (proc(v)) return true;
			}
		}
	}
	return false;
}

void FindVehicleOnPosXY(int x, int y, FunctionRef<void(Vehicle *)> proc)
{
	HasVehicleOnPosXY(x, y, [proc](Vehicle *v) {
		proc(v);
		return false;
	});
}

/** Types of companies' vehicles have their texts one after the other. */
static CommandCost InTheWay(const Vehicle *v)
{
	return CommandCost(static_cast<StringID>(TXT_ERROR_TRAIN_IN_THE_WAY + v->type));
}

CommandCost EnsureNoVehicleOnTunnelBridge(TileIndex tile, TileIndex endtile, const Vehicle *ignore)
{
	CommandCost result;
	const auto bars = [ignore, &result](const Vehicle *v) {
		if (v == ignore || v->type > VEH_SHIP) return false;
		result = InTheWay(v);
		return true;
	};
	for (TileIndex end : {tile, endtile}) {
		if (HasVehicleOnPos(end, bars)) break;
	}
	return result;
}

/** Smoke, disasters and whoever flies are over a tile at most, and all are listed under the first one of the map. */
static bool StandsOnNoTile(const Vehicle *v)
{
	if (v->type != VEH_AIRCRAFT) return v->type >= VEH_COMPANY_END;
	return v->subtype == AIR_SHADOW || TileVirtXY(v->x_pos, v->y_pos) != v->tile;
}

CommandCost EnsureNoVehicleOnGround(TileIndex tile)
{
	CommandCost result;
	HasVehicleOnPos(tile, [&result, z = GetTileMaxZ(tile)](const Vehicle *v) {
		/* A ship that has run aground keeps its height while the land below it sinks. */
		if (StandsOnNoTile(v) || (v->z_pos > z && v->type != VEH_SHIP)) return false;
		result = InTheWay(v);
		return true;
	});
	return result;
}

/** Along one side of the hash: the first bucket that a stretch touches, and how many there are. */
static std::pair<int, int> GetViewBuckets(int from, int to, int size_bits)
{
	constexpr int LARGEST_PICTURE = 78; ///< of a ship from the side; vehicles are listed by their top left corner
	const int first = (from - LARGEST_PICTURE) >> size_bits;
	return {first, std::min((to >> size_bits) - first + 1, VIEW_HASH_SIDE)};
}

void FindVehiclesInView(const Rect &area, FunctionRef<void(const Vehicle *)> proc)
{
	const auto [first_column, columns] = GetViewBuckets(area.left, area.right, VIEW_BUCKET_WIDTH_BITS);
	const auto [first_row, rows] = GetViewBuckets(area.top, area.bottom, VIEW_BUCKET_HEIGHT_BITS);
	for (int row = first_row; row < first_row + rows; row++) {
		for (int column = first_column; column < first_column + columns; column++) {
			const Vehicle *v = *GetViewBucket(column << VIEW_BUCKET_WIDTH_BITS, row << VIEW_BUCKET_HEIGHT_BITS);
			for (; v != nullptr; v = v->next_in_view_hash) proc(v);
		}
	}
}
