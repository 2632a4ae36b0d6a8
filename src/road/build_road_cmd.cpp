/**
 * Building one tile of road or tram track.
 *
 * What stands on the tile decides whether the pieces join it, turn it into a level crossing, or need it cleared. A
 * crossing or drive-through stop has its whole straight road or none, a tunnel or bridge only its open half.
 */
#include <optional>

#include "base/bitmath_func.h"
#include "catalogue/texts/error.h"
#include "command/acting.h"
#include "command/command_func.h"
#include "command/command_procs.h"
#include "company/company_base.h"
#include "company/company_func.h"
#include "company/economy.h"
#include "grid/slope_func.h"
#include "map/tunnelbridge_map.h"
#include "pathfinder/pathfinder.h"
#include "rail/rail.h"
#include "rail/rail_map.h"
#include "road/road_cmd.h"
#include "road/road_func.h"
#include "road/road_map.h"
#include "road/road_tile.h"
#include "settings/game_rules.h"
#include "station/station_map.h"
#include "town/town.h"
#include "town/town_func.h"
#include "vehicle/train/train.h"
#include "vehicle/vehicle_position.h"
#include "viewport/viewport_func.h"

namespace {

/** The result when what stands on a tile decides it; without one, the work goes on. */
using Decision = std::optional<CommandCost>;

// One request on one tile, good for a single Run. The wish is a private copy, because the LookAt
// methods change its pieces to what will really be laid, and set `existing` and `other` for the
// slope check, the price and the laying.
class RoadWork : RoadToBuild {
public:
	RoadWork(TileIndex tile, DoCommandFlag flags, const RoadToBuild &wish)
		: RoadToBuild(wish), tile(tile), flags(flags), tileh(GetTileSlope(tile))
	{
	}
	CommandCost Run();

private:
	bool IsExecuting() const { return (this->flags & DCF_EXECUTE) != 0; }
	RoadType OtherType() const { return this->type == ROADTYPE_ROAD ? ROADTYPE_TRAM : ROADTYPE_ROAD; }

	Decision LookAtTile();
	Decision LookAtStreet();
	Decision LookAtRails();
	Decision LookAtStation();
	Decision LookAtHead();
	Decision ClearFirst();
	Decision JoinStraightRoad(RoadBits road);
	CommandCost TurnWays();
	CommandCost BuildCrossing(Axis road_axis);

	CommandCost CheckSlope();
	CommandCost CheckStreetBelow();
	void Lay();
	void LayOnStreet();
	void LayOnHeads();
	TownID GetTown() const;

	TileIndex tile;
	DoCommandFlag flags;
	Slope tileh;
	RoadBits existing = ROAD_NONE; ///< pieces of the same type
	RoadBits other = ROAD_NONE;    ///< pieces of the other type
	// Set by ClearFirst alone; from then on the tile counts as bare land, though it still holds
	// its old content until Run executes.
	bool needs_clearing = false;
};

TownID RoadWork::GetTown() const { return _current_company == OWNER_TOWN ? this->town : FindNearestTown(this->tile); }

// Going on without a decision: both kinds of old pieces are forgotten, so that all the wished ones
// are paid for and none is taken as already there.
Decision RoadWork::ClearFirst()
{
	this->needs_clearing = true;
	this->existing = this->other = ROAD_NONE;
	return std::nullopt;
}

/** For tiles that have a whole straight road or none. It lies well already, whatever the slope. */
Decision RoadWork::JoinStraightRoad(RoadBits road)
{
	if ((this->pieces & ~road) != ROAD_NONE) return this->ClearFirst();
	if (HasTileRoadType(this->tile, this->type)) return CommandCost(TXT_ERROR_ALREADY_BUILT);
	// A single half grows to the whole road and is paid for as two pieces. Making `other` equal is
	// what lets CheckSlope pass the tile without a look at the slope.
	this->pieces = this->other = road;
	return std::nullopt;
}

Decision RoadWork::LookAtTile()
{
	switch (GetTileType(this->tile)) {
		case MP_ROAD: return this->LookAtStreet();
		case MP_RAILWAY: return this->LookAtRails();
		case MP_STATION: return this->LookAtStation();
		case MP_TUNNELBRIDGE: return this->LookAtHead();
		default: return this->ClearFirst();
	}
}

Decision RoadWork::LookAtStreet()
{
	if (IsLevelCrossing(this->tile)) return this->JoinStraightRoad(GetCrossingRoadBits(this->tile));
	if (IsRoadDepot(this->tile)) {
		// True when the depot already has all the wished pieces for this type.
		const bool is_door = (this->pieces & ~GetAnyRoadBits(this->tile, this->type)) == ROAD_NONE;
		return is_door ? CommandCost(TXT_ERROR_ALREADY_BUILT) : this->ClearFirst();
	}

	if (HasRoadWorks(this->tile)) return CommandCost(TXT_ERROR_ROAD_WORKS);
	// Read before the return below, since the slope checks need the other type's pieces even where
	// this type is new.
	this->other = GetRoadBits(this->tile, this->OtherType());
	if (!HasTileRoadType(this->tile, this->type)) return std::nullopt;

	this->existing = GetRoadBits(this->tile, this->type);
	// Either a way that is already closed or a wish to turn one demands a straight result: a
	// one-way road along x refuses a piece along y.
	const bool one_way = this->type == ROADTYPE_ROAD && (this->turned_ways | GetOneWayState(this->tile)) != ONEWAY_NONE;
	if (one_way && !IsStraightRoad(this->existing | this->pieces)) return CommandCost(TXT_ERROR_ONE_WAY_ROAD_JUNCTION);
	if ((this->pieces & ~this->existing) != ROAD_NONE) return std::nullopt;

	const bool only_turns = this->type == ROADTYPE_ROAD && this->turned_ways != ONEWAY_NONE;
	return only_turns ? this->TurnWays() : CommandCost(TXT_ERROR_ALREADY_BUILT);
}

// Turning is free and lays nothing, so this is a final decision: Run returns it at once, and the
// change must be carried out here.
CommandCost RoadWork::TurnWays()
{
	const Owner owner = GetRoadOwner(this->tile, ROADTYPE_ROAD);
	const CommandCost owned = owner == OWNER_NONE ? CommandCost() : CheckOwnership(owner, this->tile);
	if (owned.Failed()) return owned;

	/* A way may always be opened, which frees vehicles that are stuck; closing one could catch them. */
	const OneWayState before = GetOneWayState(this->tile);
	// Each wished bit flips. Before 1 and turned 1 give 0, fewer closed ways, so vehicles do not
	// matter; before 1 and turned 3 give 2, just as many, so the tile must be empty.
	const OneWayState after = before ^ this->turned_ways;
	if (CountBits(static_cast<uint8_t>(after)) >= CountBits(static_cast<uint8_t>(before))) {
		const CommandCost free = EnsureNoVehicleOnGround(this->tile);
		if (free.Failed()) return free;
	}

	if (this->IsExecuting()) {
		SetOneWayState(this->tile, after);
		MarkTileDirtyByTile(this->tile);
	}
	return CommandCost();
}

Decision RoadWork::LookAtRails()
{
	// Comes before the choice to clear, so on such a slope rails are refused even where they would
	// have been cleared.
	if (!CanCrossingLieOnSlope(this->tileh)) return CommandCost(TXT_ERROR_LAND_SLOPED_WRONG);

	const TrackBits tracks = GetTrackBits(this->tile);
	const bool straight = tracks == TRACK_BIT_X || tracks == TRACK_BIT_Y;
	if (GetRailTileType(this->tile) != RAIL_TILE_NORMAL || !straight) return this->ClearFirst();
	if ((GetRailTypeInfo(GetRailType(this->tile))->type_flags & RTF_NO_LEVEL_CROSSING) != 0) {
		return CommandCost(TXT_ERROR_RAIL_TYPE_ALLOWS_NO_CROSSING);
	}
	const Axis road_axis = tracks == TRACK_BIT_X ? AXIS_Y : AXIS_X;
	if ((this->pieces & ~AxisToRoadBits(road_axis)) != ROAD_NONE) return this->ClearFirst();
	return this->BuildCrossing(road_axis);
}

// Also a final decision: Run's price and Lay are skipped, so vehicles, cost and map are all dealt
// with here.
CommandCost RoadWork::BuildCrossing(Axis road_axis)
{
	const CommandCost free = EnsureNoVehicleOnGround(this->tile);
	if (free.Failed()) return free;

	if (this->IsExecuting()) {
		ZodiNotifyTrackLayoutChange();
		// Must be read while the tile is still rail; it is put back after the tile is made anew,
		// or a train would lose its reserved way.
		const bool reserved = GetRailReservationTrackBits(this->tile) != TRACK_BIT_NONE;
		/* A crossing is never without road: its pictures have one. */
		MakeRoadCrossing(this->tile, _current_company, _current_company, GetTileOwner(this->tile), road_axis,
			GetRailType(this->tile), ROADTYPES_ROAD | RoadTypeToRoadTypes(this->type), this->GetTown());
		SetCrossingReservation(this->tile, reserved);
		UpdateLevelCrossing(this->tile, false);
		MarkTileDirtyByTile(this->tile);
	}
	// Two pieces for road, four for tram, because the road that comes with it is paid for as well.
	return CommandCost(EXPENSES_CONSTRUCTION, _price[BPR_ROAD_BUILD] * (this->type == ROADTYPE_ROAD ? 2 : 4));
}

Decision RoadWork::LookAtStation()
{
	// The pieces are never none, as CmdBuildRoad refuses that, so a station without road of this
	// type cannot pass for built.
	if ((this->pieces & ~GetAnyRoadBits(this->tile, this->type)) == ROAD_NONE) {
		return CommandCost(TXT_ERROR_ALREADY_BUILT);
	}
	if (!IsDriveThroughStopTile(this->tile)) return this->ClearFirst();
	return this->JoinStraightRoad(AxisToRoadBits(DiagDirToAxis(GetRoadStopDir(this->tile))));
}

Decision RoadWork::LookAtHead()
{
	if (GetTunnelBridgeTransportType(this->tile) != TRANSPORT_ROAD) return this->ClearFirst();

	const RoadBits straight = AxisToRoadBits(GetTunnelBridgeAxis(this->tile));
	// The direction of a head points into the tunnel or onto the bridge, so its open side is the
	// opposite one.
	const RoadBits open_half = DiagDirToRoadBits(ReverseDiagDir(GetTunnelBridgeDirection(this->tile)));
	// The open half alone or the whole straight road will do; the inner half alone, or a piece
	// across, means clearing.
	const bool is_way_in = (this->pieces & ~straight) == ROAD_NONE && (this->pieces & open_half) != ROAD_NONE;
	if (!is_way_in) return this->ClearFirst();
	if (HasTileRoadType(this->tile, this->type)) return CommandCost(TXT_ERROR_ALREADY_BUILT);

	// The type is added to both ends, so nobody may be anywhere between them.
	const CommandCost free = EnsureNoVehicleOnTunnelBridge(this->tile, GetOtherTunnelBridgeEnd(this->tile));
	if (free.Failed()) return free;
	// A wish for the whole road shrinks to one piece here, which Run then multiplies by the
	// length.
	this->pieces = this->other = open_half;
	return std::nullopt;
}

/** The price of a foundation; the pieces may grow to a straight road. */
CommandCost RoadWork::CheckSlope()
{
	// Where the other type has just these pieces, the ground already carries them. This always
	// holds after JoinStraightRoad and LookAtHead.
	if (this->pieces == this->other) return CommandCost();
	const CommandCost foundation = CheckRoadSlope(this->tileh, &this->pieces, this->existing, this->other);
	// A cost other than zero means that a foundation is needed, which the rules may forbid.
	const bool forbidden = foundation.GetCost() != 0 && !CanBuildOnSlopes();
	return foundation.Failed() || forbidden ? CommandCost(TXT_ERROR_LAND_SLOPED_WRONG) : foundation;
}

/** Both types on a street need one foundation, and nobody may stand there. */
CommandCost RoadWork::CheckStreetBelow()
{
	if (IsNormalRoadTile(this->tile) && this->other != ROAD_NONE) {
		const Foundation together = GetRoadFoundation(this->tileh, this->existing | this->pieces);
		if (together != GetRoadFoundation(this->tileh, this->other)) return CommandCost(TXT_ERROR_LAND_SLOPED_WRONG);
	}
	return EnsureNoVehicleOnGround(this->tile);
}

void RoadWork::LayOnHeads()
{
	for (TileIndex head : {this->tile, GetOtherTunnelBridgeEnd(this->tile)}) {
		SetRoadTypes(head, GetRoadTypes(head) | RoadTypeToRoadTypes(this->type));
		SetRoadOwner(head, this->type, _current_company);
	}
	MarkTunnelBridgeDirty(this->tile);
}

void RoadWork::LayOnStreet()
{
	// The type is new on this tile. Otherwise the owner stays as it is, so that adding a piece
	// does not take over somebody's road.
	if (this->existing == ROAD_NONE) {
		SetRoadTypes(this->tile, GetRoadTypes(this->tile) | RoadTypeToRoadTypes(this->type));
		SetRoadOwner(this->tile, this->type, _current_company);
		if (this->type == ROADTYPE_ROAD) SetTownIndex(this->tile, this->GetTown());
	}
	// A crossing has no pieces of its own to set: its axis already tells where the road lies.
	if (IsNormalRoad(this->tile)) SetRoadBits(this->tile, this->existing | this->pieces, this->type);
}

void RoadWork::Lay()
{
	// The type is read again because clearing may have changed it; a cleared tile comes to the
	// default case.
	switch (GetTileType(this->tile)) {
		case MP_ROAD: this->LayOnStreet(); break;
		case MP_TUNNELBRIDGE: this->LayOnHeads(); return;
		case MP_STATION:
			SetRoadTypes(this->tile, GetRoadTypes(this->tile) | RoadTypeToRoadTypes(this->type));
			SetRoadOwner(this->tile, this->type, _current_company);
			break;
		default:
			MakeRoadNormal(this->tile, this->pieces, RoadTypeToRoadTypes(this->type), this->GetTown(), _current_company,
				_current_company);
			break;
	}
	if (this->type == ROADTYPE_ROAD && IsNormalRoadTile(this->tile)) {
		const bool straight = IsStraightRoad(this->existing | this->pieces);
		// A junction cannot be one-way, so its state is reset; on a straight road the wished ways
		// flip.
		SetOneWayState(this->tile, straight ? GetOneWayState(this->tile) ^ this->turned_ways : ONEWAY_NONE);
	}
	MarkTileDirtyByTile(this->tile);
}

// Looks, then prices, then lays: every refusal must come before the first change to the map.
CommandCost RoadWork::Run()
{
	const Decision decision = this->LookAtTile();
	if (decision.has_value()) return *decision;

	CommandCost cost(EXPENSES_CONSTRUCTION);
	if (this->needs_clearing) {
		// Only a test for the price, even when executing: if the slope is refused afterwards, the
		// old content must still stand. The real clearing follows just before Lay.
		cost.AddCost(DoCommand(this->tile, {}, this->flags & ~DCF_EXECUTE, CMD_LANDSCAPE_CLEAR));
		if (cost.Failed()) return cost;
	}
	cost.AddCost(this->CheckSlope());
	if (cost.Failed()) return cost;
	if (!this->needs_clearing) {
		// Only after CheckSlope, which may have added pieces. With one half there and both wished,
		// one is left to pay for.
		this->pieces &= ~this->existing;
		const CommandCost fits = this->CheckStreetBelow();
		if (fits.Failed()) return fits;
	}

	cost.AddCost(_price[BPR_ROAD_BUILD] * CountBits(static_cast<uint8_t>(this->pieces)));
	// A head that is to be cleared still has its old type here, so the flag must be asked too.
	// Otherwise each tile of the length is paid for: ends 5 apart make 6 tiles.
	if (!this->needs_clearing && IsTileType(this->tile, MP_TUNNELBRIDGE)) {
		cost.MultiplyCost(DistanceManhattan(this->tile, GetOtherTunnelBridgeEnd(this->tile)) + 1);
	}

	if (this->IsExecuting()) {
		if (this->needs_clearing) DoCommand(this->tile, {}, this->flags, CMD_LANDSCAPE_CLEAR);
		this->Lay();
	}
	return cost;
}

/** Only towns tell whose road it is. */
bool IsTownAccepted(uint32_t town)
{
	// A company must give 0, a town its own valid number; for other owners the number is not
	// checked.
	if (Company::IsValidID(_current_company)) return town == 0;
	return _current_company != OWNER_TOWN || Town::IsValidID(town);
}

} // namespace

CommandCost CmdBuildRoad(TileIndex tile, DoCommandFlag flags, const RoadToBuild &wish)
{
	// No pieces at all would pass every test of the kind "nothing outside these", so they are
	// refused first.
	if (!IsTownAccepted(wish.town) || wish.pieces == ROAD_NONE) return CMD_ERROR;
	if (!ValParamRoadType(wish.type)) return CMD_ERROR;
	return RoadWork(tile, flags, wish).Run();
}
