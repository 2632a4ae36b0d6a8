/**
 * Digging tunnels: from a slope straight into the hill, until the land comes down to the same height again.
 */
#include "catalogue/texts/error.h"
#include "command/acting.h"
#include "command/command_func.h"
#include "command/command_procs.h"
#include "company/cheat.h"
#include "company/economy.h"
#include "grid/slope_func.h"
#include "map/bridge.h"
#include "map/terraform.h"
#include "map/tunnel_map.h"
#include "map/water_map.h"
#include "pathfinder/pathfinder.h"
#include "rail/pbs.h"
#include "rail/rail.h"
#include "rail/signal.h"
#include "road/road_func.h"
#include "vehicle/vehicle_position.h"

TileIndex _build_tunnel_endtile;

namespace {

/** What shall run through the tunnel. */
struct TunnelWay : TunnelToBuild {
	explicit TunnelWay(const TunnelToBuild &wish) : TunnelToBuild(wish) {}

	bool MayBeBuilt() const
	{
		if (this->transport == TRANSPORT_RAIL) return ValParamRailtype(this->rail_type);
		return this->transport == TRANSPORT_ROAD && CountBits(static_cast<uint8_t>(this->road_types)) == 1 &&
			   HasRoadTypesAvail(_current_company, this->road_types);
	}

	Money PriceOfTile() const
	{
		return this->transport == TRANSPORT_RAIL ? RailBuildCost(this->rail_type) : _price[BPR_ROAD_BUILD] * 2;
	}

	void MakeEntrance(TileIndex tile, DiagDirection dir) const
	{
		if (this->transport == TRANSPORT_RAIL) {
			MakeRailTunnel(tile, _current_company, dir, this->rail_type);
		} else {
			MakeRoadTunnel(tile, _current_company, dir, this->road_types);
		}
	}
};

/** Tunnels that cross are looked for on the side of the nearer edge of the map, from where they face this way. */
DiagDirection GetSideToSearch(TileIndex tile, DiagDirection dir)
{
	if (DiagDirToAxis(dir) == AXIS_Y) return TileX(tile) < MapMaxX() / 2 ? DIAGDIR_SW : DIAGDIR_NE;
	return TileY(tile) < MapMaxY() / 2 ? DIAGDIR_SE : DIAGDIR_NW;
}

/**
 * Digs from *end on until the land is at the start's height again; *end becomes the far entrance, and `tiles` the
 * number of tiles in between. Each tile makes all before it dearer, but less so in long tunnels.
 */
CommandCost DigThroughHill(TileIndex *end, DiagDirection dir, unsigned *tiles)
{
	const unsigned start_z = GetTileZ(*end);
	const DiagDirection side = GetSideToSearch(*end, dir);
	CommandCost cost(EXPENSES_CONSTRUCTION);
	unsigned next_discount = 25;
	int surcharge_shift = 3;

	for (*tiles = 0;;) {
		*end = TileAddByDiagDir(*end, dir);
		if (!IsValidTile(*end)) return CommandCost(TXT_ERROR_TUNNEL_LEAVES_MAP);
		if (GetTileZ(*end) == start_z) return cost;
		if (!_cheats.crossing_tunnels.value && IsTunnelInWayDir(*end, start_z, side)) {
			return CommandCost(TXT_ERROR_TUNNEL_IN_THE_WAY);
		}

		if (++*tiles == next_discount) {
			surcharge_shift++;
			next_discount *= 2;
		}
		cost.AddCost(_price[BPR_TUNNEL_BUILD]);
		cost.AddCost(cost.GetCost() >> surcharge_shift);
	}
}

/** Makes room for the far entrance, whose slope must mirror the first one's. */
CommandCost PrepareFarEnd(TileIndex end, Slope start_tileh, DoCommandFlag flags)
{
	const Slope tileh = GetTileSlope(end);
	if (tileh == ComplementSlope(start_tileh)) return DoCommand(end, {}, flags, CMD_LANDSCAPE_CLEAR);

	if (DoCommand(end, {}, DCF_NO_STRUCTURES, CMD_LANDSCAPE_CLEAR).Failed()) {
		return CommandCost(TXT_ERROR_TUNNEL_END_UNSUITABLE);
	}
	const CornersToMove corners = {.corners = start_tileh & tileh, .raise = false};
	const CommandCost digging = DoCommand(end, corners, flags, CMD_TERRAFORM_LAND);
	return digging.Failed() ? CommandCost(TXT_ERROR_TUNNEL_END_UNSUITABLE) : digging;
}

} // namespace

CommandCost CmdBuildTunnel(TileIndex start, DoCommandFlag flags, const TunnelToBuild &wish)
{
	_build_tunnel_endtile = 0;
	const TunnelWay way(wish);
	if (!way.MayBeBuilt()) return CMD_ERROR;

	const Slope start_tileh = GetTileSlope(start);
	const DiagDirection dir = GetInclinedSlopeDirection(start_tileh);
	if (dir == INVALID_DIAGDIR) return CommandCost(TXT_ERROR_TUNNEL_START_UNSUITABLE);
	if (IsWaterTile(start)) return CommandCost(TXT_ERROR_CANT_BUILD_ON_WATER);
	const CommandCost clearing = DoCommand(start, {}, flags, CMD_LANDSCAPE_CLEAR);
	if (clearing.Failed()) return clearing;

	TileIndex end = start;
	unsigned tiles;
	CommandCost cost = DigThroughHill(&end, dir, &tiles);
	if (cost.Failed()) return cost;
	_build_tunnel_endtile = end;
	if (IsWaterTile(end)) return CommandCost(TXT_ERROR_CANT_BUILD_ON_WATER);
	const CommandCost far_end = PrepareFarEnd(end, start_tileh, flags);
	if (far_end.Failed()) return far_end;
	for (TileIndex entrance : {start, end}) {
		const CommandCost free = EnsureNoVehicleOnGround(entrance); // a ship on dry land would sail in
		if (free.Failed()) return free;
	}

	if (flags & DCF_EXECUTE) {
		way.MakeEntrance(start, dir);
		way.MakeEntrance(end, ReverseDiagDir(dir));
		if (way.transport == TRANSPORT_RAIL) {
			AddSideToSignalBuffer(start, INVALID_DIAGDIR, _current_company);
			ZodiNotifyTrackLayoutChange();
			for (TileIndex head : {start, end}) LengthenPathsTo(head);
		}
	}

	cost.AddCost(clearing);
	cost.AddCost(far_end);
	cost.AddCost(_price[BPR_TUNNEL_BUILD] * 2); // the entrances
	cost.AddCost(way.PriceOfTile() * (tiles + 2));
	return cost;
}
