/**
 * The sea floods low land, and shores that have lost their water dry up.
 *
 * Whatever holds sea water looks around when it has its turn; nothing is remembered between turns. The sea acts as
 * OWNER_WATER, and what stands on a tile decides whether it may be washed away.
 */
#include <array>

#include "catalogue/sounds.h"
#include "catalogue/texts/news.h"
#include "command/acting.h"
#include "command/command_func.h"
#include "command/news.h"
#include "command/script_event.h"
#include "grid/landscape.h"
#include "grid/slope_func.h"
#include "map/bridge.h"
#include "map/clear_map.h"
#include "map/tree_map.h"
#include "map/water.h"
#include "pathfinder/pathfinder.h"
#include "rail/rail_func.h"
#include "rail/rail_map.h"
#include "rail/signal.h"
#include "settings/game_settings.h"
#include "sound/sound_func.h"
#include "station/airport.h"
#include "station/station.h"
#include "station/station_map.h"
#include "text/strings_func.h"
#include "vehicle/air/aircraft.h"
#include "vehicle/effectvehicle.h"
#include "vehicle/vehicle_position.h"
#include "viewport/viewport_func.h"

static constexpr uint8_t DirectionBits(std::initializer_list<Direction> directions)
{
	uint8_t bits = 0;
	for (Direction dir : directions) bits |= 1 << dir;
	return bits;
}

/** From where water can come to a tile, by its raised corners. */
static constexpr std::array<uint8_t, 16> _flood_from_dirs = {
	DirectionBits({DIR_NE, DIR_SE, DIR_SW, DIR_NW}), // flat
	DirectionBits({DIR_NE, DIR_SE}),                 // W
	DirectionBits({DIR_NE, DIR_NW}),                 // S
	DirectionBits({DIR_NE}),                         // SW
	DirectionBits({DIR_SW, DIR_NW}),                 // E
	0,                                               // E and W
	DirectionBits({DIR_NW}),                         // SE
	DirectionBits({DIR_N, DIR_NE, DIR_NW}),          // all but N
	DirectionBits({DIR_SE, DIR_SW}),                 // N
	DirectionBits({DIR_SE}),                         // NW
	0,                                               // N and S
	DirectionBits({DIR_NE, DIR_E, DIR_SE}),          // all but E
	DirectionBits({DIR_SW}),                         // NE
	DirectionBits({DIR_SE, DIR_S, DIR_SW}),          // all but S
	DirectionBits({DIR_SW, DIR_W, DIR_NW}),          // all but W
	0,
};

static bool CanBeFloodedFrom(Slope tileh, Direction dir)
{
	return HasBit(_flood_from_dirs[tileh & SLOPE_ELEVATED], dir);
}

/** INVALID_TILE beyond the land. */
static TileIndex NeighbourOf(TileIndex tile, Direction dir) { return TileAddWrap(tile, _tileoffs_by_dir[dir]); }

static FloodingBehaviour FloodsIf(bool sea) { return sea ? FLOOD_ACTIVE : FLOOD_NONE; }

/** A slope with the sea at its foot: with one corner raised, most of it is water. */
static FloodingBehaviour GetShoreBehaviour(TileIndex tile)
{
	return IsSlopeWithOneCornerRaised(GetTileSlope(tile)) ? FLOOD_ACTIVE : FLOOD_DRYUP;
}

static bool IsStationTileAfloat(TileIndex tile)
{
	return IsBuoyTile(tile) || IsOilRigTile(tile) || (IsDockTile(tile) && GetTileSlope(tile) == SLOPE_FLAT);
}

FloodingBehaviour GetFloodingBehaviour(TileIndex tile)
{
	const auto on_sea = [tile]() { return GetWaterClass(tile) == WATER_CLASS_SEA; };
	switch (GetTileType(tile)) {
		case MP_WATER: return IsCoastTile(tile) ? GetShoreBehaviour(tile) : FloodsIf(on_sea());
		case MP_RAILWAY: return GetRailGroundType(tile) == RAIL_GROUND_WATER ? GetShoreBehaviour(tile) : FLOOD_NONE;
		case MP_TREES: return GetTreeGround(tile) == TREE_GROUND_SHORE ? FLOOD_DRYUP : FLOOD_NONE;
		case MP_STATION: return FloodsIf(IsStationTileAfloat(tile) && on_sea());
		case MP_INDUSTRY: return FloodsIf(on_sea());
		default: return FLOOD_NONE;
	}
}

/* Vehicles. */

/** Whether an aircraft stands on an airport at the height of the sea. */
static bool IsAircraftOnLowGround(const Vehicle *v)
{
	if (!IsAirportTile(v->tile) || GetTileMaxZ(v->tile) != 0) return false;
	return v->z_pos == Station::GetByTile(v->tile)->Airport()->delta_z + 1;
}

/** Destroys what a vehicle belongs to, unless it floats, flies or is above the level. */
static void FloodVehicleProc(Vehicle *v, unsigned level)
{
	if (v->z_pos > level || v->IsCrashed()) return;

	switch (v->type) {
		case VEH_TRAIN:
		case VEH_ROAD: v = v->First(); break;
		case VEH_AIRCRAFT:
			if (v->subtype == AIR_SHADOW || !IsAircraftOnLowGround(v)) return;
			break;
		default: return;
	}

	const unsigned victims = v->Crash(true);
	SendScriptEvent(v->owner,
		{.type = AI_ET_VEHICLE_CRASHED, .vehicle = v->index, .crash_site = v->tile, .crash_reason = CRASH_FLOODED});
	SetDParam(0, victims);
	AddVehicleNewsItem(TXT_NEWS_DISASTER_FLOOD, NEWS_SUB_ACCIDENT, v->index);
	CreateEffectVehicleRel(v, 4, 4, 8, EV_EXPLOSION_LARGE);
	SndPlayVehicleFx(SND_EXPLOSION, v);
}

static void FloodVehiclesOnTile(TileIndex tile, unsigned level)
{
	FindVehicleOnPos(tile, [level](Vehicle *v) { FloodVehicleProc(v, level); });
}

/** Destroys the vehicles on a tile, and those on the whole airport, station or bridge that it belongs to. */
static void FloodVehicles(TileIndex tile)
{
	if (IsAirportTile(tile)) {
		const Station *st = Station::GetByTile(tile);
		const AirportSpec *spec = AirportSpec::Get(st->airport_type);
		const unsigned ground = st->Airport()->delta_z + 1;
		for (TileIndex t : TileArea(st->airport_tile, spec->size_x, spec->size_y)) FloodVehiclesOnTile(t, ground);
	} else if (IsRailStationTile(tile) && !_settings_game.station.nonuniform_stations) {
		const Station *st = Station::GetByTile(tile);
		for (TileIndex t : st->train_area) {
			if (st->TileBelongsToRailStation(t)) FloodVehiclesOnTile(t, 0);
		}
	} else if (IsBridgeTile(tile)) {
		const unsigned deck = GetBridgeHeight(tile);
		FloodVehiclesOnTile(tile, deck);
		FloodVehiclesOnTile(GetOtherBridgeEnd(tile), deck);
	} else {
		FloodVehiclesOnTile(tile, 0);
	}
}

/* Flooding. */

static bool WashAway(TileIndex tile) { return DoCommand(tile, {}, DCF_EXECUTE, CMD_LANDSCAPE_CLEAR).Succeeded(); }

static bool FloodFlatTile(TileIndex tile)
{
	FloodVehicles(tile);
	if (!WashAway(tile)) return false;
	MakeSea(tile);
	MarkTileDirtyByTile(tile);
	return true;
}

static bool FloodSlope(TileIndex tile)
{
	switch (GetTileType(tile)) {
		case MP_RAILWAY:
			if (!IsPlainRail(tile)) return false;
			FloodVehicles(tile);
			return FloodHalftile(tile);

		case MP_TREES:
			if (!IsSlopeWithOneCornerRaised(GetTileSlope(tile))) {
				SetTreeGroundDensity(tile, TREE_GROUND_SHORE, MAX_DENSITY);
				MarkTileDirtyByTile(tile);
				return true;
			}
			[[fallthrough]];

		case MP_CLEAR:
			if (!WashAway(tile)) return false;
			MakeShore(tile);
			MarkTileDirtyByTile(tile);
			return true;

		default: return false;
	}
}

void DoFloodTile(TileIndex target)
{
	const ActAs sea(OWNER_WATER);
	if (GetTileSlope(target) == SLOPE_FLAT ? FloodFlatTile(target) : FloodSlope(target)) {
		NotifyWaterwayChange(target);
		MarkCanalsAndRiversAroundDirty(target);
		UpdateSignalsInBuffer();
	}
}

/** The open sea, which has nothing to flood: most tiles that are asked, so the answer must be quick. */
static bool IsAmidWater(TileIndex tile)
{
	if (DistanceFromEdge(tile) == 0) return false;
	const auto is_row_of_water = [](TileIndex middle) {
		return IsTileType(middle - 1, MP_WATER) && IsTileType(middle, MP_WATER) && IsTileType(middle + 1, MP_WATER);
	};
	return is_row_of_water(tile) && is_row_of_water(tile - MapSizeX()) && is_row_of_water(tile + MapSizeX());
}

static void FloodNeighbours(TileIndex tile)
{
	if (IsAmidWater(tile)) return;
	for (Direction dir = DIR_N; dir < DIR_END; ++dir) {
		const TileIndex neighbour = NeighbourOf(tile, dir);
		if (neighbour == INVALID_TILE || IsTileType(neighbour, MP_WATER)) continue;

		unsigned z;
		const Slope tileh = GetFoundationSlope(neighbour, &z);
		if (z == 0 && CanBeFloodedFrom(tileh, ReverseDir(dir))) DoFloodTile(neighbour);
	}
}

/* Drying up. */

static bool HasWaterBeside(TileIndex tile)
{
	const Slope tileh = GetFoundationSlope(tile);
	for (Direction dir = DIR_N; dir < DIR_END; ++dir) {
		if (!CanBeFloodedFrom(tileh, dir)) continue;
		const TileIndex neighbour = NeighbourOf(tile, dir);
		if (neighbour == INVALID_TILE) continue;
		const FloodingBehaviour behaviour = GetFloodingBehaviour(neighbour);
		if (behaviour == FLOOD_ACTIVE || behaviour == FLOOD_PASSIVE) return true;
	}
	return false;
}

/** The fence that follows a single track through the tile. */
static RailGroundType GetFenceAlong(TrackBits track)
{
	switch (track) {
		case TRACK_BIT_UPPER: return RAIL_GROUND_FENCE_UPPER;
		case TRACK_BIT_LOWER: return RAIL_GROUND_FENCE_LOWER;
		case TRACK_BIT_LEFT: return RAIL_GROUND_FENCE_LEFT;
		default: return RAIL_GROUND_FENCE_RIGHT;
	}
}

static void DryUp(TileIndex tile)
{
	const ActAs sea(OWNER_WATER);
	switch (GetTileType(tile)) {
		case MP_RAILWAY: SetRailGroundType(tile, GetFenceAlong(GetTrackBits(tile))); break;
		case MP_TREES: SetTreeGroundDensity(tile, TREE_GROUND_GRASS, MAX_DENSITY); break;
		default:
			if (WashAway(tile)) MakeClear(tile, CLEAR_GRASS, MAX_DENSITY);
			break;
	}
	NotifyWaterwayChange(tile);
	MarkTileDirtyByTile(tile);
}

void TileLoop_Water(TileIndex tile)
{
	switch (GetFloodingBehaviour(tile)) {
		case FLOOD_ACTIVE: FloodNeighbours(tile); break;
		case FLOOD_DRYUP:
			if (!HasWaterBeside(tile)) DryUp(tile);
			break;
		default: break;
	}
}

/* World generation. */

/** Whether the sea reaches a slope: a neighbour on its low side is flat or nearly so. */
static bool IsSlopeAtSea(TileIndex tile, Slope tileh)
{
	for (Direction dir = DIR_N; dir < DIR_END; ++dir) {
		if (!CanBeFloodedFrom(tileh, dir)) continue;
		const TileIndex neighbour = NeighbourOf(tile, dir);
		const Slope beside = neighbour == INVALID_TILE ? SLOPE_FLAT : GetTileSlope(neighbour) & ~SLOPE_STEEP;
		if (beside == SLOPE_FLAT || IsSlopeWithOneCornerRaised(beside)) return true;
	}
	return false;
}

void ConvertGroundTilesIntoWaterTiles()
{
	for (TileIndex tile = 0; tile < MapSize(); tile++) {
		if (!IsTileType(tile, MP_CLEAR)) continue;
		unsigned z;
		const Slope tileh = GetTileSlope(tile, &z);
		if (z != 0) continue;

		if (tileh == SLOPE_FLAT) {
			MakeSea(tile);
		} else if (IsSlopeWithOneCornerRaised(tileh) || IsSlopeAtSea(tile, tileh)) {
			MakeShore(tile);
		}
	}
}
