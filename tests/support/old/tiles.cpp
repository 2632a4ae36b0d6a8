/**
 * Turns the bytes of tiles back, a change after the other and the latest first. Each function takes the bytes as the
 * version that brought the change wrote them, and leaves them as the version before did; what the tile is can also be
 * asked of the running game, which stays as it is.
 */
#include "support/old/tiles.h"

#include <algorithm>

#include "base/bitmath_func.h"
#include "base/date_func.h"
#include "base/math_func.h"
#include "industry/industry_map.h"
#include "map/bridge_map.h"
#include "map/clear_map.h"
#include "map/tree_map.h"
#include "map/unmovable_map.h"
#include "station/station_map.h"
#include "support/old/archive.h"
#include "town/town_map.h"

namespace {

/** Whether it is such a tile, and was one then: what lay below a bridge became a part of it. */
bool IsStill(const OldTile &t, TileIndex tile, TileType type) { return IsTileType(tile, type) && t.GetType() == type; }

bool HasRails(TileIndex tile)
{
	return IsTileType(tile, MP_RAILWAY) || IsLevelCrossingTile(tile) || HasStationTileRail(tile) ||
		   (IsTileType(tile, MP_TUNNELBRIDGE) && GetTunnelBridgeTransportType(tile) == TRANSPORT_RAIL);
}

/** 137: each picture of an airport's animation was a look of its own. */
void SplitAirportAnimation(OldTile &t, TileIndex tile)
{
	struct Animation {
		int look;
		int frames;
	};
	constexpr Animation ANIMATIONS[] = {
		{31, 12}, {39, 4}, {48, 2}, {51, 12}, {52, 12}, {64, 10}, {65, 8}, {66, 15}, {73, 4}};
	if (!IsAirportTile(tile)) return;
	int old = t.m5;
	for (const auto &[look, frames] : ANIMATIONS) {
		if (t.m5 == look) old += t.m7;
		if (t.m5 > look && t.m5 < 74) old += frames - 1;
	}
	t.m5 = static_cast<uint8_t>(old);
	t.m7 = 0;
}

/** 135: snow was a ground of its own, and trees told ground and density the other way round. */
void MakeSnowAGround(OldTile &t, TileIndex tile)
{
	if (IsTileType(tile, MP_CLEAR) && HasBit(t.m3, 4)) {
		SB(t.m5, 2, 3, CLEAR_SNOW);
		ClrBit(t.m3, 4);
	} else if (IsTileType(tile, MP_TREES)) {
		const TreeGround ground =
			GetTreeGround(tile) == TREE_GROUND_ROUGH_SNOW ? TREE_GROUND_SNOW_DESERT : GetTreeGround(tile);
		t.m2 = static_cast<uint16_t>(GetTreeCounter(tile) | ground << 4 | GetTreeDensity(tile) << 6);
	}
}

/** 128 */
void ForgetDepotNumber(OldTile &t, TileIndex tile)
{
	if (IsRailDepotTile(tile) || IsRoadDepotTile(tile) || IsShipDepotTile(tile)) t.m2 = 0;
}

/** 123: rail waypoints were tracks with a number. */
void MakeWaypointATrack(OldTile &t, TileIndex tile)
{
	if (!IsRailWaypointTile(tile)) return;
	t.SetType(MP_RAILWAY);
	t.m2 = GetOldWaypointNumber(GetStationIndex(tile));
	t.m3 = GB(t.m3, 0, 4);
	t.m4 = 0;
	t.m5 = static_cast<uint8_t>(0x80 | GetRailStationAxis(tile) | HasBit(t.m6, 2) << 4);
	SB(t.m6, 2, 6, 0);
	t.m7 = 0;
}

/** 112 */
void PackHeadquarters(OldTile &t, TileIndex tile)
{
	if (!IsUnmovableTile(tile, UNMOVABLE_HQ)) return;
	t.m5 = 0x80 | t.m3;
	t.m3 = 0;
}

/** 114: streets had other bytes, and nobody could own what others drove on. */
void PackRoadOwners(OldTile &t, TileIndex tile)
{
	if (IsStill(t, tile, MP_ROAD)) {
		const uint8_t side = static_cast<uint8_t>(GetRoadside(tile) << 4 | IsOnSnowOrDesert(tile) << 7);
		const uint8_t tram_owner = GB(t.m3, 4, 4);
		t.m7 = static_cast<uint8_t>(GetRoadTypes(tile) << 5);
		SB(t.m6, 2, 4, 0);
		switch (GetRoadTileType(tile)) {
			case ROAD_TILE_NORMAL:
				t.m4 = static_cast<uint8_t>(GetRoadBits(tile, ROADTYPE_TRAM) << 4 | GetRoadBits(tile, ROADTYPE_ROAD));
				t.m3 = side | GB(_me[tile].m7, 0, 4);
				SB(t.m5, 0, 4, tram_owner);
				break;
			case ROAD_TILE_CROSSING:
				t.m4 = static_cast<uint8_t>(
					GetRoadOwner(tile, ROADTYPE_ROAD) | IsCrossingBarred(tile) << 5 | GetCrossingRoadAxis(tile) << 6);
				t.m3 = side | GB(t.m3, 0, 4);
				SB(t.m5, 0, 4, tram_owner);
				ClrBit(t.m5, 5);
				break;
			case ROAD_TILE_DEPOT:
				t.m3 = side & 0x80;
				t.m4 = 0;
				break;
		}
	} else if (IsRoadStopTile(tile)) {
		t.m3 = GetRoadTypes(tile);
		t.m4 = 0;
		t.m7 = 0;
		SB(t.m6, 2, 1, GetRoadOwner(tile, ROADTYPE_ROAD) == OWNER_TOWN);
	} else if (IsStill(t, tile, MP_TUNNELBRIDGE)) {
		const bool is_road = GetTunnelBridgeTransportType(tile) == TRANSPORT_ROAD;
		t.m2 = IsBridge(tile) ? static_cast<uint16_t>(GetBridgeType(tile) << 4) : 0;
		t.m3 = is_road ? uint8_t{GetRoadTypes(tile)} : t.m3;
		t.m4 = static_cast<uint8_t>(IsOnSnowOrDesert(tile) << 7);
		t.m7 = 0;
		SB(t.m6, 2, 4, 0);
	}
}

/** 111: only the last column and row were no land. */
void FillFreeEdge(OldTile &t, TileIndex tile)
{
	if (!IsTileType(tile, MP_VOID) || TileX(tile) == MapMaxX() || TileY(tile) == MapMaxY()) return;
	t.SetType(MP_CLEAR);
	t.m1 = OWNER_NONE;
	t.m5 = MAX_DENSITY;
}

/** 100: tracks couldn't be reserved, and signals told their variant elsewhere. */
void ForgetReservation(OldTile &t, TileIndex tile)
{
	if (IsTileType(tile, MP_RAILWAY) && !HasBit(t.m5, 7)) {
		const auto signal = [&](int offset) {
			const unsigned type = GB(t.m2, offset, 3);
			return type <= SIGTYPE_COMBO ? type | GB(t.m2, offset + 3, 1) << 2 : GB(t.m2, offset + 3, 1) << 2;
		};
		t.m2 = HasSignals(tile) ? static_cast<uint16_t>(signal(0) | signal(4) << 4) : 0;
	} else if (HasStationTileRail(tile) && t.GetType() == MP_STATION) {
		ClrBit(t.m6, 2);
	} else if (HasRails(tile)) {
		ClrBit(t.m5, 4);
	}
}

/** 99: houses told their year, and only waters knew what water they are. */
void ForgetWaterOfIndustry(OldTile &t, TileIndex tile)
{
	constexpr Year FIRST_YEAR = 1920;
	if (IsTileType(tile, MP_INDUSTRY)) SB(t.m1, 5, 2, 0);
	if (IsOilRigTile(tile)) t.m3 = 0;
	if (IsTileType(tile, MP_HOUSE) && IsHouseCompleted(tile)) {
		t.m5 = static_cast<uint8_t>(Clamp<Year>(_cur_year - GetHouseAge(tile) - FIRST_YEAR, 0, 0xFF));
	}
}

/** 91: the animation of add-ons' houses had a bit less. */
void NarrowHouseAnimation(OldTile &t, TileIndex tile)
{
	constexpr HouseID FIRST_OF_ADD_ONS = 110;
	if (!IsTileType(tile, MP_HOUSE) || GetCleanHouseType(tile) < FIRST_OF_ADD_ONS) return;
	SB(t.m6, 3, 5, GetHouseAnimationFrame(tile));
	ClrBit(t.m6, 2);
	ClrBit(t.m3, 5);
}

/** 86: the owner of water told what it is. */
void TellWaterByOwner(OldTile &t, TileIndex tile)
{
	if (IsWaterTile(tile) && GetWaterClass(tile) == WATER_CLASS_CANAL) {
		t.m3 = t.m4 = 0;
		if (t.m1 == OWNER_WATER) t.m1 = OWNER_NONE;
	} else if (IsShipDepotTile(tile)) {
		t.m3 = 0;
		t.m4 = GetWaterClass(tile) == WATER_CLASS_SEA ? OWNER_WATER : OWNER_NONE;
	} else if (IsLockTile(tile) || IsDockTile(tile) || IsBuoyTile(tile)) {
		t.m3 = 0;
	}
}

/** 83 */
void ForgetWaterOfDepot(OldTile &t, TileIndex tile)
{
	if (IsShipDepotTile(tile)) t.m4 = 0;
}

/** 82 */
void GiveCanalToSea(OldTile &t, TileIndex tile)
{
	if (IsWaterTile(tile) && t.m1 == OWNER_NONE && TileHeight(tile) > 0) t.m1 = OWNER_WATER;
}

/** 81 */
void ForgetTreeDensity(OldTile &t, TileIndex tile)
{
	if (IsTileType(tile, MP_TREES) && GB(t.m2, 4, 2) != TREE_GROUND_SNOW_DESERT) SB(t.m2, 6, 2, 0);
}

/** 72: a single number told kind and look of a station's tile. */
void PackStationKind(OldTile &t, TileIndex tile)
{
	if (IsLockTile(tile) && t.m1 == OWNER_NONE) t.m1 = OWNER_WATER;
	if (!IsTileType(tile, MP_STATION) || t.GetType() != MP_STATION) return;
	constexpr uint8_t FIRST_LATE_AIRPORT_LOOK = 59;
	switch (GetStationType(tile)) {
		case STATION_RAIL:
		case STATION_WAYPOINT: break;
		case STATION_AIRPORT: t.m5 += t.m5 < FIRST_LATE_AIRPORT_LOOK ? 8 : 24; break;
		case STATION_TRUCK: t.m5 += t.m5 < GFX_DRIVE_THROUGH_STOP ? 67 : 164; break;
		case STATION_BUS: t.m5 += t.m5 < GFX_DRIVE_THROUGH_STOP ? 71 : 166; break;
		case STATION_OILRIG: t.m5 = 75; break;
		case STATION_DOCK: t.m5 += 76; break;
		case STATION_BUOY: t.m5 = 82; break;
	}
	SB(t.m6, 2, 4, HasBit(t.m6, 2) << 1);
}

/** 64: the second track of a tile had the signals of the first one. */
void PackSignalStates(OldTile &t, TileIndex tile)
{
	if (!IsPlainRailTile(tile) || !HasSignals(tile)) return;
	SB(t.m2, 4, 4, GB(t.m4, 4, 4));
	SB(t.m4, 4, 4, 0);
}

/** 61: there were no trams. */
void ForgetTrams(OldTile &t, TileIndex tile)
{
	if (IsStill(t, tile, MP_ROAD)) {
		t.m7 = 0;
		switch (GetRoadTileType(tile)) {
			case ROAD_TILE_NORMAL:
				t.m5 = GB(t.m4, 0, 4);
				t.m4 = 0;
				break;
			case ROAD_TILE_CROSSING:
				t.m5 = static_cast<uint8_t>(0x10 | GB(t.m4, 5, 2) << 2);
				SB(t.m4, 5, 2, 0);
				break;
			case ROAD_TILE_DEPOT: t.m5 = 0x20 | GetRoadDepotDirection(tile); break;
		}
	} else if (IsRoadStopTile(tile) || (IsStill(t, tile, MP_TUNNELBRIDGE) && !HasRails(tile))) {
		t.m3 = 0;
	}
}

/** 53 */
void PackHouseStage(OldTile &t, TileIndex tile)
{
	if (!IsTileType(tile, MP_HOUSE)) return;
	if (IsHouseCompleted(tile)) {
		t.m3 = 0xC0;
		t.m5 = std::min<uint8_t>(t.m5, 0x7F) | HasBit(t.m7, 0) << 7;
		t.m1 = GB(t.m6, 2, 6);
		ClrBit(t.m7, 0);
		SB(t.m6, 2, 6, 0);
	} else {
		SB(t.m3, 6, 2, GB(t.m5, 3, 2));
		SB(t.m5, 3, 2, 0);
	}
}

/** 52 */
void ForgetTownOfStatue(OldTile &t, TileIndex tile)
{
	if (IsUnmovableTile(tile, UNMOVABLE_STATUE)) t.m2 = 0;
}

/** 48 */
void SwapTracks(OldTile &t, TileIndex tile)
{
	if (t.GetType() == MP_RAILWAY && t.m5 < 0x80) {
		const uint8_t low = GB(t.m4, 0, 4);
		SB(t.m4, 0, 4, GB(t.m2, 0, 4));
		SB(t.m2, 0, 4, low);
	} else if (IsRailWaypointTile(tile)) {
		t.m5 |= 0x44;
	} else if (IsStill(t, tile, MP_ROAD)) {
		std::swap(t.m3, t.m4);
	}
}

/** 43: the frame of an industry's animation lay where its building stage is. */
void ForgetIndustryAnimation(OldTile &t, TileIndex tile)
{
	if (IsTileType(tile, MP_INDUSTRY)) t.m3 = 0;
}

/** 42: a bridge was a tile on each of the places that it passes, and told what lies below. */
void BuildBridgeOverTile(OldTile &t, TileIndex tile)
{
	if (IsBridgeTile(tile)) {
		const DiagDirection dir = GetTunnelBridgeDirection(tile);
		const bool is_south_end = dir == DIAGDIR_NE || dir == DIAGDIR_NW;
		t.m5 = static_cast<uint8_t>(
			0x80 | is_south_end << 5 | GetTunnelBridgeTransportType(tile) << 1 | GetTunnelBridgeAxis(tile));
	} else if (IsBridgeAbove(tile)) {
		const TileIndex ramp = GetNorthernBridgeEnd(tile);
		uint8_t below = 0;
		if (IsTileType(tile, MP_WATER)) below = 0x08;
		if (IsTileType(tile, MP_RAILWAY)) below = 0x20;
		if (IsTileType(tile, MP_ROAD)) below = 0x28;
		const Owner owner = below == 0 ? GetTileOwner(ramp) : GetTileOwner(tile);
		t.SetType(MP_TUNNELBRIDGE);
		t.m1 = owner;
		t.m2 = static_cast<uint16_t>(GetBridgeType(ramp) << 4);
		t.m3 = HasRails(tile) ? t.m3 & 0xF : 0;
		t.m4 = 0;
		t.m5 = static_cast<uint8_t>(0xC0 | below | GetTunnelBridgeTransportType(ramp) << 1 | GetBridgeAxis(tile));
		t.m7 = 0;
	}
	SB(t.m6, 2, 6, 0);
}

/** 24: there was no electric rail. */
void RemoveElectricRail(OldTile &t, TileIndex tile)
{
	if (HasRails(tile) && GB(t.m3, 0, 4) > RAILTYPE_RAIL) t.m3--;
}

/** 15 to 20 */
void MarkCombinedSignal(OldTile &t, TileIndex tile)
{
	if (IsPlainRailTile(tile) && HasSignals(tile)) SB(t.m2, 0, 4, GB(t.m2, 0, 2) == SIGTYPE_COMBO ? 4 : GB(t.m2, 0, 2));
}

/** 6.1 */
void ForgetTown(OldTile &t, TileIndex tile)
{
	if (IsTileType(tile, MP_HOUSE)) {
		t.m2 = t.m4;
		t.m4 = 0;
	} else if (IsStill(t, tile, MP_ROAD)) {
		t.m2 = GB(t.m4, 4, 4);
		SB(t.m4, 4, 4, 0);
	}
}

/** 2.1: a bit told that something is a town's. */
void MarkTownOwner(OldTile &t, TileIndex tile)
{
	if (IsStill(t, tile, MP_ROAD) && IsLevelCrossing(tile) && t.m3 == OWNER_TOWN) t.m3 = 0x80;
	const bool is_way = t.GetType() == MP_ROAD || t.GetType() == MP_TUNNELBRIDGE;
	if (is_way && t.m1 == OWNER_TOWN) t.m1 = 0x80;
}

/** In the opposite order of the steps after loading. */
constexpr struct {
	VersionRange versions;
	void (*turn_back)(OldTile &t, TileIndex tile);
} CHANGES[] = {
	{Before(137), SplitAirportAnimation},
	{Before(135), MakeSnowAGround},
	{Before(128), ForgetDepotNumber},
	{Before(112), PackHeadquarters},
	{Before(111), FillFreeEdge},
	{Before(100), ForgetReservation},
	{Before(99), ForgetWaterOfIndustry},
	{Before(91), NarrowHouseAnimation},
	{Before(86), TellWaterByOwner},
	{Before(81), ForgetTreeDensity},
	{Before(83), ForgetWaterOfDepot},
	{Before(82), GiveCanalToSea},
	{Before(64), PackSignalStates},
	{Before(52), ForgetTownOfStatue},
	{Before(43), ForgetIndustryAnimation},
	{Before(53), PackHouseStage},
	{Between(15, 20), MarkCombinedSignal},
	{Before(123), MakeWaypointATrack},
	{Before(24), RemoveElectricRail},
	{Before(42), BuildBridgeOverTile},
	{Before(114), PackRoadOwners},
	{Before(61), ForgetTrams},
	{Before(48), SwapTracks},
	{Before(6, 1), ForgetTown},
	{Before(72), PackStationKind},
	{Before(2, 1), MarkTownOwner},
};

} // namespace

std::vector<OldTile> MakeOldTiles(const SavegameVersion &version)
{
	std::vector<OldTile> tiles(MapSize());
	for (TileIndex tile = 0; tile < MapSize(); tile++) {
		tiles[tile] = {{_m[tile]}, _me[tile].m7};
		for (const auto &[versions, turn_back] : CHANGES) {
			if (versions.Has(version)) turn_back(tiles[tile], tile);
		}
	}
	return tiles;
}
