/**
 * Taking roads and tram tracks away, and who may.
 *
 * Towns mind when their streets are broken up, most of all where two neighbours lose their connection.
 */
#include "base/bitmath_func.h"
#include "catalogue/texts/error.h"
#include "command/acting.h"
#include "command/command_func.h"
#include "company/cheat.h"
#include "company/company_base.h"
#include "company/company_func.h"
#include "company/economy.h"
#include "grid/slope_func.h"
#include "grid/tilearea_type.h"
#include "map/bridge_map.h"
#include "map/land.h"
#include "map/tunnelbridge_map.h"
#include "pathfinder/pathfinder.h"
#include "rail/rail_map.h"
#include "road/road_func.h"
#include "road/road_map.h"
#include "road/road_tile.h"
#include "settings/game_mode.h"
#include "settings/game_rules.h"
#include "settings/game_settings.h"
#include "station/station_map.h"
#include "town/town.h"
#include "town/town_func.h"
#include "vehicle/effectvehicle.h"
#include "vehicle/vehicle_position.h"
#include "viewport/viewport_func.h"

// Takes road or tram pieces off the tile that carries them and returns the price or a refusal.
// RemoveRoad is the way in: it checks that there is something to take, that no vehicle is in the
// way and that the owner agrees, then hands over to one helper for streets, one for level
// crossings and one for structures. These return a price in a test run as well and change the map
// only with DCF_EXECUTE, so a caller can test first, as CmdRemoveLongRoad does.
// CheckAllowRemoveRoad settles the consent and turns to the closest town where a town owns the
// road.
void MarkTunnelBridgeDirty(TileIndex head)
{
	const TileIndex other = GetOtherTunnelBridgeEnd(head);
	// The deck of a bridge shows on the tiles between its heads, so the whole row is redrawn; of a
	// tunnel only the two heads can be seen.
	if (IsBridge(head)) {
		for (TileIndex tile : TileArea(head, other)) MarkTileDirtyByTile(tile);
	} else {
		MarkTileDirtyByTile(head);
		MarkTileDirtyByTile(other);
	}
}

/* Who may. */

/** The pieces behind which the road goes on. */
static RoadBits GetConnectedPieces(TileIndex tile, RoadType rt)
{
	RoadBits connected = ROAD_NONE;
	const RoadBits pieces = GetAnyRoadBits(tile, rt);
	for (DiagDirection dir = DIAGDIR_NE; dir < DIAGDIR_END; ++dir) {
		const TileIndex neighbour = TileAddWrap(tile, _tileoffs_by_diagdir[dir]);
		// At the edge of the map there is no neighbour, so a piece that points outwards doesn't
		// count as connected.
		if (neighbour == INVALID_TILE) continue;
		const RoadBits back = DiagDirToRoadBits(ReverseDiagDir(dir));
		// Both halves must meet: for DIAGDIR_NE the neighbour needs its south-western piece and
		// this tile its north-eastern one. The mask with pieces drops neighbours that point at a
		// side where this tile has nothing.
		if ((GetAnyRoadBits(neighbour, rt) & back) != ROAD_NONE) connected |= pieces & DiagDirToRoadBits(dir);
	}
	return connected;
}

/** Asks the town that owns a road, and lets it remember. */
static CommandCost AskTownForRoad(TileIndex tile, RoadBits remove, RoadType rt, DoCommandFlag flags)
{
	constexpr int RATING_FOR_DEAD_END = -18;
	constexpr int RATING_FOR_CONNECTION = -50;
	constexpr int LOWEST_RATING_FOR_ROADS = -100;

	Town *t = ClosestTownFromTile(tile, NO_DISTANCE_LIMIT);
	// Without any town on the map there is nobody to object.
	if (t == nullptr) return CommandCost();
	const CommandCost allowed = CheckforTownRating(flags, t, ROAD_REMOVE);
	if (allowed.Failed()) return allowed;

	const RoadBits connected = GetConnectedPieces(tile, rt);
	// A road that meets neighbours on two sides is broken by taking either half. With one
	// connected piece it is a dead end and nothing is broken. A junction with three connected
	// pieces counts as broken, too, when one of them goes, although the other two still meet.
	const bool breaks = CountBits(static_cast<uint8_t>(connected)) >= 2 && (connected & remove) != ROAD_NONE;
	if (breaks && !_settings_game.construction.extra_dynamite) return CommandCost(TXT_ERROR_TOWN_REFUSES, {t->index});
	// Breaking a connection costs the full 50 points of rating, anything else 18. The flags go
	// along, and TestRemoval puts its call into the rating's test mode, so that trying out a line
	// doesn't spend goodwill twice.
	ChangeTownRating(t, breaks ? RATING_FOR_CONNECTION : RATING_FOR_DEAD_END, LOWEST_RATING_FOR_ROADS, flags);
	return CommandCost();
}

// The cases are sorted from those that need no consent to the one that needs a town's. The order
// matters: the town is asked last, because asking it can change the rating.
CommandCost CheckAllowRemoveRoad(TileIndex tile, RoadBits remove, Owner owner, RoadType rt, DoCommandFlag flags)
{
	if (_game_mode == GM_EDITOR || remove == ROAD_NONE || _current_company == OWNER_WATER) return CommandCost();
	// An actor that is no company, such as a town at work on its streets, may take road without
	// asking. Trams don't get this exemption and go on to the checks of the owner.
	if (rt == ROADTYPE_ROAD && !Company::IsValidID(_current_company)) return CommandCost();

	if (owner == OWNER_NONE) return CommandCost();
	if (owner != OWNER_TOWN) return CheckOwnership(owner);
	// The cheat spares only the question to the town: roads of other owners have been dealt with
	// one line above.
	if (_cheats.remove_anything.value) return CommandCost();
	return AskTownForRoad(tile, remove, rt, flags);
}

/* Removing. */

/** Bays are never without road; anywhere else it can go when nobody is there. */
static CommandCost CheckRoadIsFree(TileIndex tile)
{
	if (IsTileType(tile, MP_TUNNELBRIDGE)) {
		// Vehicles can be anywhere between the heads, so looking at this tile alone would not be
		// enough.
		return EnsureNoVehicleOnTunnelBridge(tile, GetOtherTunnelBridgeEnd(tile));
	}
	return IsStandardRoadStopTile(tile) ? CMD_ERROR : EnsureNoVehicleOnGround(tile);
}

/** A type leaves both heads of a tunnel or bridge, which then belong to whoever owns the rest. */
static void RemoveRoadFromHeads(TileIndex tile, RoadTypes rest)
{
	// Exactly one type is left here: RemoveRoadFromStructure has already sent the case without any
	// to CMD_LANDSCAPE_CLEAR.
	const RoadType rest_type = rest == ROADTYPES_ROAD ? ROADTYPE_ROAD : ROADTYPE_TRAM;
	// Both heads must agree on their types, whichever of them the command was given for.
	for (TileIndex head : {tile, GetOtherTunnelBridgeEnd(tile)}) {
		SetRoadTypes(head, rest);
		SetTileOwner(head, GetRoadOwner(head, rest_type));
	}
	MarkTunnelBridgeDirty(tile);
}

/** A drive-through stop, a tunnel or a bridge loses a whole type, and is gone with the last one. */
static CommandCost RemoveRoadFromStructure(TileIndex tile, DoCommandFlag flags, RoadType rt)
{
	const RoadTypes rest = GetRoadTypes(tile) & ~RoadTypeToRoadTypes(rt);
	// A structure without road can't stay, so clearing the tile takes over with its own checks and
	// its own price.
	if (rest == ROADTYPES_NONE) return DoCommand(tile, {}, flags, CMD_LANDSCAPE_CLEAR);

	if (IsTileType(tile, MP_TUNNELBRIDGE)) {
		// The distance leaves out one of the heads: with heads 4 tiles apart, 5 tiles are paid
		// for.
		const unsigned length = DistanceManhattan(tile, GetOtherTunnelBridgeEnd(tile)) + 1;
		if (flags & DCF_EXECUTE) RemoveRoadFromHeads(tile, rest);
		return CommandCost(EXPENSES_CONSTRUCTION, _price[BPR_ROAD_CLEAR] * length);
	}
	if (flags & DCF_EXECUTE) {
		SetRoadTypes(tile, rest);
		MarkTileDirtyByTile(tile);
	}
	return CommandCost(EXPENSES_CONSTRUCTION, _price[BPR_ROAD_CLEAR] * 2);
}

static CommandCost RemoveRoadFromCrossing(
	TileIndex tile, DoCommandFlag flags, RoadBits pieces, RoadType rt, bool crossing_check)
{
	// Pieces across the road's own direction are refused. Half of the road is enough of a request,
	// though, and takes the whole type, as a crossing can't keep a single half.
	if ((pieces & ~GetCrossingRoadBits(tile)) != ROAD_NONE) return CMD_ERROR;
	const RoadTypes rest = GetRoadTypes(tile) & ~RoadTypeToRoadTypes(rt);
	const bool leaves_tram_alone = rest == ROADTYPES_TRAM;
	// Road can't go while tram rails stay, since DrawCrossing has pictures only of crossings with
	// road. A test run reports this only if crossing_check is set; the line command sets it, so
	// its test and its execution agree.
	if (leaves_tram_alone && ((flags & DCF_EXECUTE) != 0 || crossing_check)) return CMD_ERROR;

	if (flags & DCF_EXECUTE) {
		if (rest != ROADTYPES_NONE) {
			SetRoadTypes(tile, rest);
		} else {
			// Track and reservation are read before MakeRailNormal turns the tile into plain rail;
			// a train that has reserved its way over the crossing must keep it.
			const TrackBits track = GetCrossingRailBits(tile);
			const bool reserved = HasCrossingReservation(tile);
			MakeRailNormal(tile, GetTileOwner(tile), track, GetRailType(tile));
			if (reserved) SetTrackReservation(tile, track);
		}
		MarkTileDirtyByTile(tile);
		ZodiNotifyTrackLayoutChange();
	}
	return CommandCost(EXPENSES_CONSTRUCTION, _price[BPR_ROAD_CLEAR] * 2);
}

/** The sea has taken road works: the bulldozer goes, too. */
static void RemoveBulldozer(TileIndex tile)
{
	for (EffectVehicle *v : EffectVehicle::Iterate()) {
		// Effect vehicles are picked by their position alone, whatever their kind.
		if (TileVirtXY(v->x_pos, v->y_pos) == tile) v->Destroy();
	}
}

/** The last piece of a type has gone. */
static void RemoveTypeFromStreet(TileIndex tile, RoadType rt)
{
	const RoadTypes rest = GetRoadTypes(tile) & ~RoadTypeToRoadTypes(rt);
	// With no type left the tile becomes bare land, instead of a street without pieces.
	if (rest == ROADTYPES_NONE) {
		DoClearSquare(tile);
		return;
	}
	// The owner has to be asked while the tile still has its road; the rails that stay are then
	// filed under the nearest town.
	if (rt == ROADTYPE_ROAD && GetRoadOwner(tile, rt) == OWNER_TOWN) SetTownIndex(tile, FindNearestTown(tile));
	SetRoadBits(tile, ROAD_NONE, rt);
	SetRoadTypes(tile, rest);
}

static CommandCost RemoveRoadFromStreet(TileIndex tile, DoCommandFlag flags, RoadBits pieces, RoadType rt)
{
	if (HasRoadWorks(tile) && _current_company != OWNER_WATER) return CommandCost(TXT_ERROR_ROAD_WORKS);

	const Slope tileh = GetTileSlope(tile);
	const RoadBits low = GetLowRoadBits(tileh);
	const RoadBits present = GetRoadBits(tile, rt);
	const RoadBits other = GetRoadBits(tile, rt == ROADTYPE_ROAD ? ROADTYPE_TRAM : ROADTYPE_ROAD);

	/* Half of a road that climbs can't stay. */
	const bool other_climbs = IsStraightRoad(other) && (other & low) != ROAD_NONE;
	const bool sloped_without_foundation = tileh != SLOPE_FLAT && !CanBuildOnSlopes();
	// The opposite half is added before the mask with what is present. On a steep slope, a wish
	// for the north-eastern half of a straight road thus takes both halves and is charged for two
	// pieces, while a half that isn't there costs nothing.
	if (IsSteepSlope(tileh) || other_climbs || sloped_without_foundation) pieces |= MirrorRoadBits(pieces);
	pieces &= present;
	if (pieces == ROAD_NONE) return CMD_ERROR;
	const RoadBits rest = present & ~pieces;
	// On a slope, low pieces can't stay by themselves. If one half of a straight road is low,
	// taking the other half fails, but taking the low half can succeed.
	if (tileh != SLOPE_FLAT && rest != ROAD_NONE && (rest & ~low) == ROAD_NONE) return CMD_ERROR;

	if (flags & DCF_EXECUTE) {
		// Only the sea gets this far during road works. This comes before the pieces go, as
		// clearing the tile would also wipe out the sign that there were works.
		if (HasRoadWorks(tile)) RemoveBulldozer(tile);
		// Even a removed half opens the street to both directions again; taking tram rails leaves
		// the ways as they are.
		if (rt == ROADTYPE_ROAD) SetOneWayState(tile, ONEWAY_NONE);
		if (rest == ROAD_NONE) {
			RemoveTypeFromStreet(tile, rt);
		} else {
			SetRoadBits(tile, rest, rt);
		}
		MarkTileDirtyByTile(tile);
	}

	CommandCost cost(EXPENSES_CONSTRUCTION, _price[BPR_ROAD_CLEAR] * CountBits(static_cast<uint8_t>(pieces)));
	const bool had_foundation = GetRoadFoundation(tileh, present) != FOUNDATION_NONE;
	// What stays may need a foundation that the former pieces did without. It is charged only when
	// the need arises with this removal, not if there was a foundation before.
	if (!had_foundation && GetRoadFoundation(tileh, rest) != FOUNDATION_NONE)
		cost.AddCost(_price[BPR_FOUNDATION_BUILD]);
	return cost;
}

CommandCost RemoveRoad(TileIndex tile, DoCommandFlag flags, RoadBits pieces, RoadType rt, bool crossing_check)
{
	if ((pieces & GetAnyRoadBits(tile, rt, true)) == ROAD_NONE) return CMD_ERROR; // a way that only crosses stays
	const CommandCost free = CheckRoadIsFree(tile);
	if (free.Failed()) return free;
	// The owner is asked for only now that the first check has shown pieces of this type on the
	// tile.
	const CommandCost allowed = CheckAllowRemoveRoad(tile, pieces, GetRoadOwner(tile, rt), rt, flags);
	if (allowed.Failed()) return allowed;

	if (!IsTileType(tile, MP_ROAD)) return RemoveRoadFromStructure(tile, flags, rt);
	switch (GetRoadTileType(tile)) {
		case ROAD_TILE_NORMAL: return RemoveRoadFromStreet(tile, flags, pieces, rt);
		case ROAD_TILE_CROSSING: return RemoveRoadFromCrossing(tile, flags, pieces, rt, crossing_check);
		default: return CMD_ERROR;
	}
}
