/**
 * Heads of tunnels and bridges: what they stand on, whose they are, and how they go.
 *
 * Invariant: the two heads are made and removed together, and with a bridge all marks between its ramps.
 */
#include "catalogue/texts/error.h"
#include "catalogue/texts/land.h"
#include "command/acting.h"
#include "command/command_func.h"
#include "company/cheat.h"
#include "company/company_func.h"
#include "company/economy.h"
#include "grid/landscape.h"
#include "grid/slope_func.h"
#include "map/autoslope.h"
#include "map/bridge.h"
#include "map/land.h"
#include "map/tile_draw.h"
#include "map/tunnel_map.h"
#include "map/tunnelbridge_vehicle.h"
#include "pathfinder/pathfinder.h"
#include "rail/pbs.h"
#include "rail/rail.h"
#include "rail/rail_map.h"
#include "rail/signal.h"
#include "road/road_func.h"
#include "settings/game_rules.h"
#include "settings/game_settings.h"
#include "town/town.h"
#include "town/town_func.h"
#include "vehicle/train/train.h"
#include "vehicle/vehicle_position.h"
#include "viewport/viewport_func.h"

/* The ground. */

static Foundation GetFoundation_TunnelBridge(TileIndex tile, Slope tileh)
{
	// A tunnel's entrance stands on the bare slope, so only ramps get a foundation, and which one
	// depends on the axis of the bridge.
	return IsBridge(tile) ? GetBridgeFoundation(tileh, GetTunnelBridgeAxis(tile)) : FOUNDATION_NONE;
}

/** How high a ramp has climbed at a place on it, 0 to 7. */
static unsigned GetRampClimb(DiagDirection dir, unsigned x, unsigned y)
{
	// x falls towards NE and y towards NW, so those two count back from the far edge. Facing SW, x
	// = 6 gives 3; facing NE, the same x gives (15 - 6) / 2 = 4. Both coordinates must already lie
	// within the tile, from 0 to 15.
	constexpr unsigned LAST = TILE_SIZE - 1;
	switch (dir) {
		case DIAGDIR_NE: return (LAST - x) / 2;
		case DIAGDIR_SE: return y / 2;
		case DIAGDIR_SW: return x / 2;
		default: return (LAST - y) / 2;
	}
}

// A strip along the middle has the height of the way itself; the land on both sides of it keeps
// its own slope.
static unsigned GetSlopeZ_TunnelBridge(TileIndex tile, unsigned x, unsigned y)
{
	x %= TILE_SIZE;
	y %= TILE_SIZE;
	unsigned z;
	Slope tileh = GetTileSlope(tile, &z);
	const unsigned across = GetTunnelBridgeAxis(tile) == AXIS_X ? y : x;
	// Wide enough for the lanes that IsBetweenHeads() accepts: 5 and 9 for road vehicles, 8 for
	// the others.
	const bool on_the_way = across >= 5 && across <= 10;

	if (IsTunnel(tile)) {
		// The floor of a tunnel stays level while the hill rises around it. Vehicles rely on this,
		// for they come out only where ground and vehicle are equally high.
		if (on_the_way) return z;
	} else {
		// This also changes tileh to the slope on top of the foundation, so the tests below are
		// about that slope and not about the bare land.
		z += ApplyFoundationToSlope(GetFoundation_TunnelBridge(tile, tileh), &tileh);
		if (on_the_way) {
			// On a slope the way is level, one step up. On flat land it climbs from z + 1 to z +
			// 8: facing SW, x = 6 gives z + 1 + 3.
			return tileh != SLOPE_FLAT ? z + TILE_HEIGHT : z + 1 + GetRampClimb(GetTunnelBridgeDirection(tile), x, y);
		}
	}
	return z + GetPartialZ(x, y, tileh);
}

/** Whether a bridge's ramp keeps its height and slope while the land under it changes. */
static bool CanRampStay(TileIndex tile, unsigned z_new, Slope tileh_new)
{
	// Tunnels and aqueducts have to go whenever their land changes.
	if (!IsBridge(tile) || GetTunnelBridgeTransportType(tile) == TRANSPORT_WATER) return false;

	const DiagDirection dir = GetTunnelBridgeDirection(tile);
	const Axis axis = DiagDirToAxis(dir);
	// The two ends of a bridge have different rules for slopes; the head that looks along its axis
	// in the direction of AxisToDiagDir() is the northern one.
	const auto check = dir == AxisToDiagDir(axis) ? CheckBridgeSlopeNorth : CheckBridgeSlopeSouth;
	unsigned z_old;
	Slope tileh_old = GetTileSlope(tile, &z_old);
	// Called for what it does to slope and height, so that old and new are compared in the same
	// terms. Its verdict doesn't matter here, as the bridge already stands.
	check(axis, &tileh_old, &z_old);
	// The check must come first: it adjusts z_new and tileh_new, which are compared after it.
	return check(axis, &tileh_new, &z_new).Succeeded() && z_new == z_old && tileh_new == tileh_old;
}

static CommandCost TerraformTile_TunnelBridge(TileIndex tile, DoCommandFlag flags, unsigned z_new, Slope tileh_new)
{
	// If the ramp can stay, the head is left untouched and only a foundation is paid for.
	// Otherwise the whole tunnel or bridge must be cleared, and whatever forbids that also forbids
	// the change of land.
	if (CanBuildOnSlopes() && AutoslopeEnabled() && CanRampStay(tile, z_new, tileh_new)) {
		return CommandCost(EXPENSES_CONSTRUCTION, _price[BPR_FOUNDATION_BUILD]);
	}
	return DoCommand(tile, {}, flags, CMD_LANDSCAPE_CLEAR);
}

/* What others see. */

static StringID GetNameOfHead(TileIndex tile)
{
	const TransportType transport = GetTunnelBridgeTransportType(tile);
	if (IsTunnel(tile)) return transport == TRANSPORT_RAIL ? TXT_LAND_TILE_RAIL_TUNNEL : TXT_LAND_TILE_ROAD_TUNNEL;
	if (transport == TRANSPORT_WATER) return TXT_LAND_TILE_AQUEDUCT;
	return GetBridgeSpec(GetBridgeType(tile))->transport_name[transport];
}

static void GetTileDesc_TunnelBridge(TileIndex tile, TileDesc *td)
{
	td->text = GetNameOfHead(tile);
	td->owners[0] = GetTileOwner(tile);

	const TransportType transport = GetTunnelBridgeTransportType(tile);
	if (transport == TRANSPORT_ROAD) DescribeRoadOwners(tile, td);
	if (transport != TRANSPORT_RAIL) return;

	td->rail_speed = GetRailTypeInfo(GetRailType(tile))->speed_limit;
	if (!IsBridge(tile)) return;
	const uint16_t bridge_speed = GetBridgeSpec(GetBridgeType(tile))->speed;
	// A rail speed of 0 means no limit, so the bridge's speed replaces it. Otherwise the lower one
	// counts: rails for 160 on a bridge for 100 give 100.
	if (td->rail_speed == 0 || bridge_speed < td->rail_speed) td->rail_speed = bridge_speed;
}

static TrackStatus GetTileTrackStatus_TunnelBridge(
	TileIndex tile, TransportType mode, unsigned sub_mode, DiagDirection side)
{
	if (GetTunnelBridgeTransportType(tile) != mode) return 0;
	if (mode == TRANSPORT_ROAD && (GetRoadTypes(tile) & sub_mode) == 0) return 0;
	// A head can be entered only from the side opposite to its direction, so one that faces SW is
	// open at NE. INVALID_DIAGDIR asks without regard to the side.
	if (side != INVALID_DIAGDIR && side != ReverseDiagDir(GetTunnelBridgeDirection(tile))) return 0;
	return CombineTrackStatus(TrackToTrackdirBits(GetTunnelBridgeTrack(tile)), TRACKDIR_BIT_NONE);
}

/* Removing. */

static CommandCost MayRemoveRoadHead(TileIndex tile)
{
	const auto owner_of = [tile](RoadType rt) {
		// A missing road type counts as the current company's own, so that it doesn't stand in the
		// way of removal.
		return HasTileRoadType(tile, rt) ? GetRoadOwner(tile, rt) : _current_company;
	};
	Owner road_owner = owner_of(ROADTYPE_ROAD);
	Owner tram_owner = owner_of(ROADTYPE_TRAM);

	const bool any_town_road = _settings_game.construction.extra_dynamite || _cheats.remove_anything.value;
	// Without leave to remove town roads, the owner of the tile decides alone, and the owner of
	// the tram track isn't asked.
	if (road_owner == OWNER_TOWN && !any_town_road) return CheckTileOwnership(tile);
	if (road_owner == OWNER_TOWN || road_owner == OWNER_NONE) road_owner = _current_company;
	if (tram_owner == OWNER_NONE) tram_owner = _current_company;
	CommandCost result = CheckOwnership(road_owner, tile);
	result.AddCost(CheckOwnership(tram_owner, tile));
	return result;
}

static CommandCost MayRemoveHead(TileIndex tile)
{
	// Neither water nor the map editor has to own what it removes.
	if (_current_company == OWNER_WATER || _game_mode == GM_EDITOR) return CommandCost();
	switch (GetTunnelBridgeTransportType(tile)) {
		case TRANSPORT_ROAD: return MayRemoveRoadHead(tile);
		case TRANSPORT_RAIL:
		case TRANSPORT_WATER: return CheckOwnership(GetTileOwner(tile));
		default: NOT_REACHED();
	}
}

/** A town minds when its tunnels and bridges go, and may refuse. */
static CommandCost AskTownForHead(TileIndex tile, DoCommandFlag flags)
{
	constexpr int RATING_FOR_TUNNEL_BRIDGE = -250;
	constexpr int LOWEST_RATING_FOR_THAT = 0;
	if (!IsTileOwner(tile, OWNER_TOWN) || _game_mode == GM_EDITOR) return CommandCost();
	Town *t = ClosestTownFromTile(tile, NO_DISTANCE_LIMIT);
	if (t == nullptr) return CommandCost();

	const CommandCost allowed = CheckforTownRating(flags, t, TUNNELBRIDGE_REMOVE);
	// Only after the town has agreed; a refusal leaves its rating as it was.
	if (allowed.Succeeded()) ChangeTownRating(t, RATING_FOR_TUNNEL_BRIDGE, LOWEST_RATING_FOR_THAT, flags);
	return allowed;
}

/** Opens the land under a bridge to the sky. */
static void ClearBridgeMarks(TileIndex ramp, TileIndex end)
{
	constexpr unsigned ROOM_FOR_TREES = 3 * TILE_HEIGHT;
	const unsigned deck = GetBridgeHeight(ramp);
	const TileIndexDiff step = TileOffsByDiagDir(GetTunnelBridgeDirection(ramp));
	for (TileIndex tile = ramp + step; tile != end; tile += step) {
		const bool avenue = IsNormalRoadTile(tile) && GetRoadside(tile) == ROADSIDE_TREES;
		// Where the deck was less than three levels above the road's highest corner, the avenue
		// becomes a paved road; under a higher deck it keeps its trees.
		if (avenue && deck < GetTileMaxZ(tile) + ROOM_FOR_TREES) SetRoadside(tile, ROADSIDE_PAVED);
		ClearBridgeMiddle(tile);
		MarkTileDirtyByTile(tile);
	}
}

static void RemoveHeads(TileIndex tile, TileIndex other)
{
	// All that is needed later is read now, since clearing the squares wipes it from the map.
	const bool bridge = IsBridge(tile);
	const bool rail = GetTunnelBridgeTransportType(tile) == TRANSPORT_RAIL;
	const DiagDirection dir = GetTunnelBridgeDirection(tile);
	const Track track = GetTunnelBridgeTrack(tile);
	const Owner owner = GetTileOwner(tile);

	// The train must give up its path while the track still exists; it looks for a new one at the
	// end, once the pathfinder knows of the change.
	Train *train = rail && HasTunnelBridgeReservation(tile) ? GetTrainForReservation(tile, track) : nullptr;
	if (train != nullptr) FreeTrainTrackReservation(train);

	// Before the ramps go, because height and direction of the bridge are read from the first one.
	if (bridge) ClearBridgeMarks(tile, other);
	DoClearSquare(tile);
	DoClearSquare(other);
	if (!rail) return;

	// Signals are updated from the outer sides, where the track goes on: with dir SW, that is NE
	// of this head and SW of the other.
	AddSideToSignalBuffer(tile, ReverseDiagDir(dir), owner);
	AddSideToSignalBuffer(other, dir, owner);
	ZodiNotifyTrackLayoutChange();
	if (train != nullptr) TryPathReserve(train, true);
}

static CommandCost ClearTile_TunnelBridge(TileIndex tile, DoCommandFlag flags)
{
	const bool bridge = IsBridge(tile);
	if (flags & DCF_NO_STRUCTURES) {
		return CommandCost(bridge ? TXT_ERROR_REMOVE_BRIDGE_FIRST : TXT_ERROR_REMOVE_TUNNEL_FIRST);
	}
	const CommandCost owned = MayRemoveHead(tile);
	if (owned.Failed()) return owned;
	const TileIndex other = GetOtherTunnelBridgeEnd(tile);
	const CommandCost free = EnsureNoVehicleOnTunnelBridge(tile, other);
	if (free.Failed()) return free;
	// Set in a mere test too, and even if the town then refuses.
	if (!bridge) _build_tunnel_endtile = other;
	// Asked last, as the answer can cost rating, which a removal that fails for another reason
	// must not do.
	const CommandCost town = AskTownForHead(tile, flags);
	if (town.Failed()) return town;

	if (flags & DCF_EXECUTE) RemoveHeads(tile, other);
	const Money price_of_tile = _price[bridge ? BPR_BRIDGE_CLEAR : BPR_TUNNEL_CLEAR];
	// Both heads are paid for as well: heads 4 tiles apart make 5 tiles.
	return CommandCost(EXPENSES_CONSTRUCTION, price_of_tile * (DistanceManhattan(tile, other) + 1));
}

static void ChangeTileOwner_TunnelBridge(TileIndex tile, Owner old_owner, Owner new_owner)
{
	// INVALID_OWNER means that nobody takes over.
	const Owner heir = new_owner == INVALID_OWNER ? OWNER_NONE : new_owner;
	// Roads change hands before the removal below is tried: MayRemoveRoadHead() lets a road
	// without an owner pass, but not one of another company.
	for (RoadType rt = ROADTYPE_ROAD; rt < ROADTYPE_END; ++rt) {
		if (GetRoadOwner(tile, rt) == old_owner) SetRoadOwner(tile, rt, heir);
	}
	if (!IsTileOwner(tile, old_owner)) return;

	if (new_owner == INVALID_OWNER) {
		const DoCommandFlag flags = DCF_EXECUTE | DCF_NO_PAYMENT;
		// Success has removed both heads, so this tile must not be given an owner any more.
		if (DoCommand(tile, {}, flags, CMD_LANDSCAPE_CLEAR).Succeeded()) return;
	}
	SetTileOwner(tile, heir); // also when others are still inside
}

// The functions above are static and are reached from elsewhere through this table. Its entries
// must keep the order in which TileTypeProcs declares them.
extern const TileTypeProcs _tile_type_tunnelbridge_procs = {
	.draw_tile = DrawTile_TunnelBridge,
	.get_slope_z = GetSlopeZ_TunnelBridge,
	.clear_tile = ClearTile_TunnelBridge,
	.add_accepted_cargo = nullptr,
	.get_tile_desc = GetTileDesc_TunnelBridge,
	.get_tile_track_status = GetTileTrackStatus_TunnelBridge,
	.click_tile = nullptr,
	.animate_tile = nullptr,
	.tile_loop = UpdateSnowOrDesert,
	.change_tile_owner = ChangeTileOwner_TunnelBridge,
	.add_produced_cargo = nullptr,
	.vehicle_enter_tile = VehicleEnter_TunnelBridge,
	.get_foundation = GetFoundation_TunnelBridge,
	.terraform_tile = TerraformTile_TunnelBridge,
};
