/**
 * What the bytes of tiles meant in old savegames: the land, what stands on it, and what of it moves.
 *
 * Roads, rails, water and airports have sources of their own.
 */
#include <algorithm>

#include "base/date_func.h"
#include "base/math_func.h"
#include "grid/landscape.h"
#include "industry/industry_gfx.h"
#include "industry/industrytype.h"
#include "map/animated_tile.h"
#include "map/clear_map.h"
#include "map/tree_map.h"
#include "map/unmovable_map.h"
#include "map/water_map.h"
#include "saveload/check.h"
#include "saveload/convert.h"
#include "settings/game_settings.h"
#include "station/roadstop.h"
#include "station/station.h"
#include "station/station_map.h"
#include "town/house.h"
#include "town/town_func.h"

/* The border. */

void MakeBorder()
{
	for (unsigned x = 0; x < MapSizeX(); x++) MakeVoid(TileXY(x, MapMaxY()));
	for (unsigned y = 0; y < MapSizeY(); y++) MakeVoid(TileXY(MapMaxX(), y));
}

void KeepWaterAtEdges() { _settings_game.construction.freeform_edges = false; }

/* Stations. */

/** The kind of a station was told by its look, which was counted through all kinds. */
void SetStationKind(TileIndex tile)
{
	struct Looks {
		uint8_t first;
		StationType type;
		uint8_t first_now;
	};
	static constexpr Looks LOOKS[] = {
		{0, STATION_RAIL, 0},
		{8, STATION_AIRPORT, 0},
		{67, STATION_TRUCK, 0},
		{71, STATION_BUS, 0},
		{75, STATION_OILRIG, 0},
		{76, STATION_DOCK, 0},
		{82, STATION_BUOY, 0},
		{83, STATION_AIRPORT, 59},
		{168, STATION_TRUCK, GFX_DRIVE_THROUGH_STOP},
		{170, STATION_BUS, GFX_DRIVE_THROUGH_STOP},
	};
	constexpr uint8_t END = 172;

	if (IsLockTile(tile) && IsTileOwner(tile, OWNER_WATER)) SetTileOwner(tile, OWNER_NONE);
	if (!IsTileType(tile, MP_STATION)) return;
	const uint8_t old = GetStationGfx(tile);
	if (old >= END) SlErrorCorrupt("Invalid station type");
	const Looks &looks =
		*std::ranges::find_if(std::rbegin(LOOKS), std::rend(LOOKS), [old](const Looks &l) { return l.first <= old; });
	SetStationGfx(tile, old - looks.first + looks.first_now);
	if (HasBit(_m[tile].m6, 3)) SetBit(_m[tile].m6, 2); // on the road of a town
	SB(_m[tile].m6, 3, 3, looks.type);
}

/** Stations knew the tiles of their stops, which had no records. */
void MakeRoadStop(TileIndex tile)
{
	if (!IsRoadStopTile(tile)) return;
	Station *st = Station::GetIfValid(GetStationIndex(tile));
	Require(st != nullptr, "A tile without its station");
	Require(RoadStop::CanAllocateItem(), "Too many road stops");
	RoadStop *&first = GetRoadStopType(tile) == ROADSTOP_TRUCK ? st->truck_stops : st->bus_stops;
	RoadStop *stop = RoadStop::Create(tile);
	stop->next = first;
	first = stop;
}

/* Houses. */

void SetHouseStage(TileIndex tile)
{
	if (!IsTileType(tile, MP_HOUSE)) return;
	Tile &house = _m[tile];
	const unsigned stage = GB(house.m3, 6, 2);
	if (stage != TOWN_HOUSE_COMPLETED) {
		SB(house.m5, 3, 2, stage);
		SB(house.m3, 6, 2, 0);
		return;
	}
	SB(_me[tile].m7, 0, 1, GB(house.m5, 7, 1)); // the lift moves
	ClrBit(house.m5, 7);
	SB(house.m6, 2, 6, GB(house.m1, 0, 6));
	house.m1 = house.m3 = 0;
	SetHouseCompleted(tile, true);
}

/** An add-on's houses got room for more frames. */
void WidenHouseAnimation(TileIndex tile)
{
	if (!IsTileType(tile, MP_HOUSE) || GetHouseType(tile) < NEW_HOUSE_OFFSET) return;
	SetHouseAnimationFrame(tile, GB(_m[tile].m6, 3, 5));
}

/** A house knew when it was finished. */
void SetHouseAge(TileIndex tile)
{
	if (!IsTileType(tile, MP_HOUSE) || !IsHouseCompleted(tile)) return;
	_m[tile].m5 = static_cast<uint8_t>(Clamp(_cur_year - (ORIGINAL_BASE_YEAR + _m[tile].m5), 0, 0xFF));
}

/* Industries. */

/** The frame of what moves stood where building sites count their steps. */
void SetIndustryAnimation(TileIndex tile)
{
	if (!IsTileType(tile, MP_INDUSTRY)) return;
	const uint8_t old = _m[tile].m1;
	switch (GetIndustryGfx(tile)) {
		case GFX_COAL_TOWER_MOVING:
		case GFX_COPPER_TOWER_MOVING:
		case GFX_GOLD_TOWER_MOVING: SetIndustryAnimationFrame(tile, old); break;
		case GFX_POWER_SPARKS: SetIndustryAnimationFrame(tile, GB(old, 2, 5)); break;
		case GFX_OIL_PUMP_MOVING_FIRST:
		case GFX_OIL_PUMP_MOVING_FIRST + 1:
		case GFX_OIL_PUMP_MOVING_LAST: SetIndustryAnimationFrame(tile, GB(old, 0, 2)); break;
		default: return;
	}
	if (!IsIndustryCompleted(tile)) return;
	SetIndustryConstructionCounter(tile, 0);
	SetIndustryConstructionStage(tile, INDUSTRY_COMPLETED);
}

/* Land. */

/** Fields had no industry, and fences stood in other bits: farms plant new ones. */
void ClearOldField(TileIndex tile)
{
	const bool is_clear = IsTileType(tile, MP_CLEAR);
	if (is_clear && GetRawClearGround(tile) == CLEAR_FIELDS && !IsSnowTile(tile)) {
		MakeClear(tile, CLEAR_GRASS, MAX_DENSITY);
	} else if (is_clear || IsTileType(tile, MP_TREES)) {
		SetFenceSE(tile, 0);
		SetFenceSW(tile, 0);
	}
}

void SetTreeDensity(TileIndex tile)
{
	if (!IsTileType(tile, MP_TREES)) return;
	if (GB(_m[tile].m2, 4, 2) != TREE_GROUND_SNOW_DESERT) SB(_m[tile].m2, 6, 2, MAX_DENSITY);
}

/** Snow was a ground, and the ground below trees stood where its density is now. */
void MoveSnowAndTreeGround(TileIndex tile)
{
	if (IsTileType(tile, MP_CLEAR)) {
		const bool has_snow = GetRawClearGround(tile) == CLEAR_SNOW;
		SB(_m[tile].m3, 4, 1, has_snow);
		if (has_snow) SB(_m[tile].m5, 2, 3, CLEAR_GRASS);
	} else if (IsTileType(tile, MP_TREES)) {
		const uint16_t old = _m[tile].m2;
		_m[tile].m2 = GB(old, 0, 4) | GB(old, 6, 2) << 4 | GB(old, 4, 2) << 6;
	}
}

/* Objects. */

void FindTownOfStatue(TileIndex tile)
{
	if (IsUnmovableTile(tile, UNMOVABLE_STATUE)) SetTownIndex(tile, FindNearestTown(tile));
}

/** Their part and size stood beside the kind. */
void ConvertHeadquarters(TileIndex tile)
{
	if (!IsTileType(tile, MP_UNMOVABLE) || !HasBit(_m[tile].m5, 7)) return;
	_m[tile].m3 = GB(_m[tile].m5, 0, 5);
	_m[tile].m5 = UNMOVABLE_HQ;
}

/* What moves. */

void CleanAnimatedTiles()
{
	std::vector<bool> is_listed(MapSize());
	std::erase_if(_animated_tile_list, [&is_listed](TileIndex tile) {
		if (tile >= MapSize() || is_listed[tile]) return true;
		is_listed[tile] = true;
		const TileTypeProcs *procs = _tile_type_procs[GetTileType(tile)];
		return procs == nullptr || procs->animate_tile == nullptr;
	});
}
