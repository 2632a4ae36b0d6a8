/**
 * Building bridges.
 *
 * A bridge is built at once, or takes the place of another of its kind between the same ramps. Invariant: both ramps
 * have one height, and nothing below reaches the deck.
 */
#include <algorithm>

#include "catalogue/texts/error.h"
#include "command/acting.h"
#include "command/command_func.h"
#include "command/command_procs.h"
#include "company/company_base.h"
#include "company/economy.h"
#include "grid/slope_func.h"
#include "grid/tilearea_type.h"
#include "map/bridge.h"
#include "map/unmovable_map.h"
#include "map/water_map.h"
#include "pathfinder/pathfinder.h"
#include "rail/pbs.h"
#include "rail/rail.h"
#include "rail/rail_map.h"
#include "rail/signal.h"
#include "road/road_func.h"
#include "settings/game_rules.h"
#include "town/town.h"
#include "town/town_func.h"
#include "vehicle/vehicle_position.h"
#include "viewport/viewport_func.h"

namespace {

/** What is to be built. */
struct NewBridge : BridgeToBuild {
	// PlaceEnds fills in these four. The northern ramp is the one with the lower tile index, and
	// the loops further down rely on that.
	TileIndex north = INVALID_TILE;
	TileIndex south = INVALID_TILE;
	Axis axis = INVALID_AXIS;
	unsigned len = 0; ///< tiles between the ramps

	explicit NewBridge(const BridgeToBuild &wish) : BridgeToBuild(wish)
	{
		// PlaceEnds doesn't ask CheckBridgeAvailability about aqueducts, so a type outside the
		// table has to be replaced here, before CheckReplacement looks up its speed.
		if (this->transport == TRANSPORT_WATER && this->type >= MAX_BRIDGES) this->type = 0;
	}

	bool IsAqueduct() const { return this->transport == TRANSPORT_WATER; }
	/** What its ramps remember: aqueducts are all of one type, whatever they cost. */
	BridgeType StoredType() const { return this->IsAqueduct() ? 0 : this->type; }
};

/** A ramp's ground with its foundation. */
struct RampGround {
	Slope tileh;
	unsigned z;
	CommandCost foundation; ///< a failure when no ramp can stand there

	// The check works on the slope and height that were just read and changes them in place.
	// Afterwards both describe the top of the foundation, where the ramp stands.
	RampGround(TileIndex tile, Axis axis, CommandCost (*check)(Axis, Slope *, unsigned *))
	{
		this->tileh = GetTileSlope(tile, &this->z);
		this->foundation = check(axis, &this->tileh, &this->z);
	}
};

bool MayBuildWay(const NewBridge &bridge)
{
	switch (bridge.transport) {
		case TRANSPORT_RAIL: return ValParamRailtype(bridge.rail_type);
		case TRANSPORT_ROAD:
			// Exactly one kind of way at a time: none or both are refused. A bridge gets its
			// second kind by being built over again, when ReplaceRamps joins the new one to the
			// old.
			return CountBits(static_cast<uint8_t>(bridge.road_types)) == 1 &&
				   HasRoadTypesAvail(_current_company, bridge.road_types);
		case TRANSPORT_WATER: return true;
		default: return false;
	}
}

/** Puts the ramps in their places and checks the length. */
CommandCost PlaceEnds(NewBridge &bridge, TileIndex a, TileIndex b, DoCommandFlag flags)
{
	// This must come first, because a tile is in line with itself and would pass the next test.
	if (a == b) return CommandCost(TXT_ERROR_START_AND_END_SAME_TILE);
	if (TileX(a) != TileX(b) && TileY(a) != TileY(b)) return CommandCost(TXT_ERROR_START_AND_END_NOT_IN_LINE);

	bridge.axis = TileX(a) == TileX(b) ? AXIS_Y : AXIS_X;
	bridge.north = std::min(a, b);
	bridge.south = std::max(a, b);
	// Ramps at x = 10 and x = 15 leave four tiles between them, so the length is 4; neighbouring
	// ramps give 0.
	bridge.len = GetTunnelBridgeLength(bridge.north, bridge.south);
	if (!bridge.IsAqueduct()) return CheckBridgeAvailability(bridge.type, bridge.len, flags);
	return bridge.len > GetMaxBridgeLength() ? CommandCost(TXT_ERROR_BRIDGE_TOO_LONG) : CommandCost();
}

void MakeRamps(const NewBridge &bridge, Owner owner)
{
	// Each ramp points towards the other one: the northern along the axis, the southern back.
	const DiagDirection dir = AxisToDiagDir(bridge.axis);
	const auto make = [&](TileIndex tile, DiagDirection to) {
		if (bridge.transport == TRANSPORT_ROAD) {
			MakeRoadBridgeRamp(tile, owner, bridge.type, to, bridge.road_types);
		} else {
			MakeBridgeRamp(tile, owner, bridge.StoredType(), to, bridge.transport, bridge.rail_type);
			NotifyWaterwayChange(tile);
		}
	};
	make(bridge.north, dir);
	make(bridge.south, ReverseDiagDir(dir));
}

/* A better bridge between the same ramps. */

bool IsReplacement(const NewBridge &bridge)
{
	// The ramp tests come first, since only a ramp can be asked for its other end. Two ramps of
	// different bridges don't count, nor does another kind of transport; those go through
	// PrepareSite.
	return IsBridgeTile(bridge.north) && IsBridgeTile(bridge.south) &&
		   GetOtherBridgeEnd(bridge.north) == bridge.south &&
		   GetTunnelBridgeTransportType(bridge.north) == bridge.transport;
}

CommandCost CheckReplacement(const NewBridge &bridge, DoCommandFlag flags)
{
	if (bridge.transport == TRANSPORT_RAIL && GetRailType(bridge.north) != bridge.rail_type) {
		return CommandCost(TXT_ERROR_REMOVE_BRIDGE_FIRST);
	}

	const bool of_town = IsTileOwner(bridge.north, OWNER_TOWN);
	// These are the tests here that depend on the chosen type. They are skipped when only the cost
	// is wanted, so the same type or a slower one still gets an answer.
	if ((flags & DCF_NO_MONEY_CHECK) == 0) {
		const BridgeType old_type = GetBridgeType(bridge.north);
		if (of_town && GetBridgeSpec(bridge.type)->speed < GetBridgeSpec(old_type)->speed) {
			const Town *t = ClosestTownFromTile(bridge.north, NO_DISTANCE_LIMIT);
			if (t == nullptr) return CMD_ERROR;
			return CommandCost(TXT_ERROR_TOWN_REFUSES, {t->index});
		}
		// Compares what the ramp remembers. An aqueduct wished with type 5 is stored as 0, so it
		// always equals the one that stands there.
		if (bridge.StoredType() == old_type) return CommandCost(TXT_ERROR_ALREADY_BUILT);
	}
	// A town's bridge may be replaced by anyone, and ReplaceRamps leaves it to the town.
	if (!of_town && !IsTileOwner(bridge.north, _current_company))
		return CommandCost(TXT_ERROR_OWNED_BY_ANOTHER_COMPANY);
	return CommandCost(EXPENSES_CONSTRUCTION, _price[BPR_BRIDGE_CLEAR] * (bridge.len + 1));
}

/** Everything but the type stays: owners, roads that were there, and the path of a train. */
void ReplaceRamps(NewBridge bridge)
{
	// MakeRamps writes both ramps anew, so everything that must survive is read before it and put
	// back after it.
	const Owner owner = GetTileOwner(bridge.north);
	const bool reserved = bridge.transport == TRANSPORT_RAIL && HasTunnelBridgeReservation(bridge.north);
	Owner road_owners[ROADTYPE_END] = {};
	if (bridge.transport == TRANSPORT_ROAD) {
		const RoadTypes old_types = GetRoadTypes(bridge.north);
		for (RoadType rt = ROADTYPE_ROAD; rt < ROADTYPE_END; ++rt) {
			// A kind of road that is new on this bridge goes to the builder. If a company adds
			// tram tracks to a town's road bridge, the road keeps its owner and the tracks become
			// the company's.
			road_owners[rt] = HasRoadType(old_types, rt) ? GetRoadOwner(bridge.north, rt) : _current_company;
		}
		bridge.road_types |= old_types;
	}

	MakeRamps(bridge, owner);
	for (TileIndex ramp : {bridge.north, bridge.south}) {
		if (reserved) SetTunnelBridgeReservation(ramp, true);
		for (RoadType rt = ROADTYPE_ROAD; rt < ROADTYPE_END; ++rt) {
			if (HasRoadType(bridge.road_types, rt)) SetRoadOwner(ramp, rt, road_owners[rt]);
		}
	}
}

/* A bridge where none was. */

/** Clears a ramp's ground and prices its foundation. */
CommandCost PrepareRamp(const NewBridge &bridge, TileIndex tile, const RampGround &ground, DoCommandFlag flags)
{
	CommandCost cost = DoCommand(tile, {}, flags, CMD_LANDSCAPE_CLEAR);
	if (cost.Failed()) return cost;
	const CommandCost free = EnsureNoVehicleOnGround(tile); // a ship on dry land would sail along the bridge
	if (free.Failed()) return free;

	const bool foundations = CanBuildOnSlopes() && !bridge.IsAqueduct();
	// A foundation that costs nothing means the ground carries the ramp as it is. One that costs
	// something needs the setting for building on slopes, and aqueducts are refused it in any
	// case.
	if (ground.foundation.Failed() || (ground.foundation.GetCost() != 0 && !foundations)) {
		return CommandCost(TXT_ERROR_LAND_SLOPED_WRONG);
	}
	cost.AddCost(ground.foundation);
	return cost;
}

/** Whether a bridge above a ramp leaves room for it. */
bool IsRoomAboveRamp(const NewBridge &bridge, TileIndex ramp, unsigned z)
{
	if (!IsBridgeAbove(ramp)) return true;
	// The other bridge must cross this one, and its deck must not run one level above the ramps,
	// because this bridge's own deck will lie there.
	return GetBridgeAxis(ramp) != bridge.axis && GetBridgeHeight(GetNorthernBridgeEnd(ramp)) != z + TILE_HEIGHT;
}

/** Whether what is on a tile can stay under a bridge whose ramps stand at height z. */
bool CanStayUnderBridge(TileIndex tile, Axis axis, unsigned z)
{
	switch (GetTileType(tile)) {
		case MP_CLEAR: return true;
		case MP_RAILWAY: return IsPlainRail(tile);
		case MP_ROAD: return !IsRoadDepot(tile);
		case MP_WATER: return IsWaterTile(tile) || IsCoastTile(tile);
		case MP_TUNNELBRIDGE:
			// Tunnel entrances may stay. A lower bridge's ramp must cross, and its deck may be no
			// higher than the new ramps' feet: if its ramps stand at 0, the new ones must stand at
			// TILE_HEIGHT or more.
			return !IsBridge(tile) || (GetTunnelBridgeAxis(tile) != axis && z >= GetBridgeHeight(tile));
		case MP_UNMOVABLE: return GetUnmovableType(tile) == UNMOVABLE_OWNED_LAND;
		default: return false;
	}
}

/** Clears what is in the way between the ramps, and marks the tiles. */
CommandCost PrepareTilesBelow(const NewBridge &bridge, unsigned z, DoCommandFlag flags)
{
	CommandCost total(EXPENSES_CONSTRUCTION);
	const TileIndexDiff step = TileOffsByDiagDir(AxisToDiagDir(bridge.axis));
	// The step leads from the lower index to the higher one, so the loop ends exactly at the
	// southern ramp. With neighbouring ramps it doesn't run at all, and the cost stays zero.
	for (TileIndex tile = bridge.north + step; tile != bridge.south; tile += step) {
		// Ground may reach the height of the ramps' feet but not rise above it.
		if (GetTileMaxZ(tile) > z) return CommandCost(TXT_ERROR_BRIDGE_TOO_LOW);
		if (IsBridgeAbove(tile)) return CommandCost(TXT_ERROR_REMOVE_BRIDGE_FIRST);
		if (!CanStayUnderBridge(tile, bridge.axis, z)) {
			const CommandCost cost = DoCommand(tile, {}, flags, CMD_LANDSCAPE_CLEAR);
			if (cost.Failed()) return cost;
			total.AddCost(cost);
		}
		if (flags & DCF_EXECUTE) SetBridgeMiddle(tile, bridge.axis);
	}
	return total;
}

CommandCost PrepareSite(const NewBridge &bridge, const RampGround &north, const RampGround &south, DoCommandFlag flags)
{
	CommandCost total = PrepareRamp(bridge, bridge.north, north, flags);
	if (total.Failed()) return total;
	total.AddCost(PrepareRamp(bridge, bridge.south, south, flags));
	if (total.Failed()) return total;

	// An aqueduct needs a slope at both ends; a single flat one is enough to refuse it.
	if (bridge.IsAqueduct() && (north.tileh == SLOPE_FLAT || south.tileh == SLOPE_FLAT)) {
		return CommandCost(TXT_ERROR_LAND_SLOPED_WRONG);
	}
	for (TileIndex ramp : {bridge.north, bridge.south}) {
		// The northern height serves for both ramps, since CmdBuildBridge has already refused ends
		// of different height.
		if (!IsRoomAboveRamp(bridge, ramp, north.z)) return CommandCost(TXT_ERROR_REMOVE_BRIDGE_FIRST);
	}
	total.AddCost(PrepareTilesBelow(bridge, north.z, flags));
	return total;
}

} // namespace

// Testing and executing take the same way through the checks, and DCF_EXECUTE decides whether the
// map changes. The ends are settled first, then the ground, then whether a bridge is replaced or
// built anew; the price of the bridge itself comes last.
CommandCost CmdBuildBridge(TileIndex tile, DoCommandFlag flags, const BridgeToBuild &wish)
{
	NewBridge bridge(wish);
	if (!MayBuildWay(bridge)) return CMD_ERROR;
	const CommandCost ends = PlaceEnds(bridge, tile, bridge.end, flags);
	if (ends.Failed()) return ends;
	if (IsWaterTile(bridge.north) || IsWaterTile(bridge.south)) return CommandCost(TXT_ERROR_BRIDGE_ENDS_ON_WATER);

	const RampGround north(bridge.north, bridge.axis, CheckBridgeSlopeNorth);
	const RampGround south(bridge.south, bridge.axis, CheckBridgeSlopeSouth);
	// Compares the heights on top of the foundations, so a slope raised by one level fits flat
	// ground that lies one level higher.
	if (north.z != south.z) return CommandCost(TXT_ERROR_BRIDGE_ENDS_DIFFERENT_HEIGHT);

	// Has to be known before anything is written, as afterwards the two ramps would look like an
	// old bridge.
	const bool replace = IsReplacement(bridge);
	CommandCost cost(EXPENSES_CONSTRUCTION);
	cost.AddCost(replace ? CheckReplacement(bridge, flags) : PrepareSite(bridge, north, south, flags));
	if (cost.Failed()) return cost;

	if (flags & DCF_EXECUTE) {
		if (replace) {
			ReplaceRamps(bridge);
		} else {
			MakeRamps(bridge, _current_company);
		}
		for (TileIndex t : TileArea(bridge.north, bridge.south)) MarkTileDirtyByTile(t);
		// Signals, pathfinder and reserved paths look at the finished track, so they are told only
		// once both ramps stand.
		if (bridge.transport == TRANSPORT_RAIL) {
			AddSideToSignalBuffer(bridge.north, INVALID_DIAGDIR, _current_company);
			ZodiNotifyTrackLayoutChange();
			for (TileIndex head : {bridge.north, bridge.south}) LengthenPathsTo(head);
		}
	}

	/* The window that offers bridges adds this itself for each type. */
	const bool only_ground = (flags & DCF_NO_MONEY_CHECK) != 0 && !Company::IsValidAiID(_current_company);
	// The price counts the ramps too: four tiles between them make six. Computer players get the
	// full sum even when they only ask for the cost.
	if (!only_ground) cost.AddCost(GetBridgePrice(bridge, bridge.len + BRIDGE_RAMPS));
	return cost;
}
