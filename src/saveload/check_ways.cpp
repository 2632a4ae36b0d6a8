/** Rails, roads, tunnels and bridges. */
#include "map/bridge.h"
#include "map/bridge_map.h"
#include "map/tunnel_map.h"
#include "rail/rail_map.h"
#include "road/road_map.h"
#include "saveload/check.h"
#include "town/town.h"

// Refuses tiles whose bits describe no possible rail, road, tunnel or bridge. The checks of single
// tiles expect a tile of their own kind, and leave depots to IsSoundDepot. CheckTunnelBridgeTile
// also pairs each head with its other end through FindOtherHead. CheckBridgeMarks takes the whole
// map at once and walks from head to head, so it needs bridges whose ends are already known to
// match.
static constexpr uint8_t OLD_ROADSIDE = 4; ///< of no meaning any more

void CheckRailTile(TileIndex tile)
{
	if (IsRailDepot(tile)) {
		Require(IsSoundDepot(tile), "Invalid depot");
		return;
	}
	Require(IsPlainRail(tile) && GetTrackBits(tile) != TRACK_BIT_NONE, "Invalid rails");
	Require(GetRailGroundType(tile) <= RAIL_GROUND_HALF_SNOW, "Invalid ground of rails");
	// Reserved tracks must be among those laid: with tracks 011, a reservation of 010 leaves
	// nothing over, but 100 leaves a bit and fails.
	Require((GetRailReservationTrackBits(tile) & ~GetTrackBits(tile)) == 0, "Invalid reservation");
	if (!HasSignals(tile)) return;
	// Two tracks on one tile can have signals of different types, so both are asked.
	const bool is_sound =
		GetSignalType(tile, TRACK_UPPER) < SIGTYPE_END && GetSignalType(tile, TRACK_LOWER) < SIGTYPE_END;
	Require(is_sound, "Invalid signal");
}

static void CheckRoadOwners(TileIndex tile)
{
	for (const RoadType rt : {ROADTYPE_ROAD, ROADTYPE_TRAM}) {
		// An owner counts only where the tile has that kind of road.
		if (HasTileRoadType(tile, rt)) Require(IsSoundOwner(GetRoadOwner(tile, rt)), "Invalid owner of a road");
	}
}

void CheckRoadTile(TileIndex tile)
{
	Require(GetRoadTileType(tile) <= ROAD_TILE_DEPOT, "Invalid road tile type");
	if (IsRoadDepot(tile)) {
		Require(IsSoundDepot(tile), "Invalid depot"); // its road may still name a company that was bought
		return;
	}
	CheckRoadOwners(tile);
	const bool has_town = GetTownIndex(tile) == INVALID_TOWN || Town::IsValidID(GetTownIndex(tile));
	Require(has_town, "Invalid town of a road");
	Require(GetRoadside(tile) != OLD_ROADSIDE, "Invalid roadside");
}

// Walks from a head the way it points, to the first head of the same kind that points back.
// INVALID_TILE means that the edge of the map came first.
TileIndex FindOtherHead(TileIndex head)
{
	const TileIndexDiffC step = _tileoffs_by_diagdir[GetTunnelBridgeDirection(head)];
	const DiagDirection back = ReverseDiagDir(GetTunnelBridgeDirection(head));
	for (TileIndex tile = TileAddWrap(head, step); tile != INVALID_TILE; tile = TileAddWrap(tile, step)) {
		if (!IsTileType(tile, MP_TUNNELBRIDGE) || IsBridge(tile) != IsBridge(head)) continue;
		if (GetTunnelBridgeDirection(tile) != back) continue;
		// Tunnels at another height may lie on the same line and are passed over. The heights of
		// bridges are compared by CheckTunnelBridgeTile.
		if (IsBridge(head) || GetTileZ(tile) == GetTileZ(head)) return tile;
	}
	return INVALID_TILE;
}

void CheckTunnelBridgeTile(TileIndex tile)
{
	const TransportType transport = GetTunnelBridgeTransportType(tile);
	Require(
		transport <= TRANSPORT_WATER && (IsBridge(tile) || transport != TRANSPORT_WATER), "Invalid tunnel or bridge");
	if (IsBridge(tile)) Require(GetBridgeType(tile) < MAX_BRIDGES, "Invalid bridge");
	if (transport == TRANSPORT_ROAD) CheckRoadOwners(tile);

	const TileIndex other = FindOtherHead(tile);
	// The search must lead back as well. If A and B point the same way and C behind them points
	// back, A finds C, but C finds B, so A is refused.
	const bool is_pair =
		other != INVALID_TILE && FindOtherHead(other) == tile && GetTunnelBridgeTransportType(other) == transport;
	Require(is_pair, "A tunnel or bridge without its other end");
	const bool is_level = IsTunnel(tile) || GetBridgeHeight(tile) == GetBridgeHeight(other);
	Require(is_level, "A bridge whose ends are at different heights"); // nobody would come off it
}

/** Whether a tile bears the mark of a bridge along an axis. */
static bool IsMarked(TileIndex tile, Axis axis)
{
	// The top two bits hold the axis plus one, so 0 is no bridge and 3 fits neither axis.
	return MayHaveBridgeAbove(GetTileType(tile)) && GB(_m[tile].m6, 6, 2) == axis + 1u;
}

void CheckBridgeMarks()
{
	size_t marks = 0;
	size_t bridged = 0;
	for (TileIndex tile = 0; tile < MapSize(); tile++) {
		marks += IsBridgeAbove(tile);
		if (!IsBridgeTile(tile)) continue;
		const DiagDirection dir = GetTunnelBridgeDirection(tile);
		if (dir != DIAGDIR_SE && dir != DIAGDIR_SW) continue; // each bridge once
		const TileIndex end = GetOtherBridgeEnd(tile);
		for (TileIndex under = TileAddByDiagDir(tile, dir); under != end; under = TileAddByDiagDir(under, dir)) {
			Require(IsMarked(under, DiagDirToAxis(dir)), "A bridge without its middle");
			bridged++;
		}
	}
	// Each tile between two heads was found marked above, so a surplus can only be a stray mark:
	// one bridge over 3 tiles with 4 marks on the map fails.
	Require(marks == bridged, "The middle of a bridge without its ends");
}
