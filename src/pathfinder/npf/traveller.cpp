/** Steps of the general pathfinder. */
#include "pathfinder/npf/traveller.h"

#include "base/log.h"
#include "grid/landscape.h"
#include "map/tunnelbridge_map.h"
#include "pathfinder/follow_track.h"
#include "rail/pbs.h"
#include "rail/rail_map.h"
#include "road/road_map.h"
#include "settings/game_settings.h"
#include "station/station_map.h"

namespace {

/** Whether only the owner's vehicles may come to a tile by this way. */
bool IsPrivate(TileIndex tile, DiagDirection dir)
{
	// Plain road and drive-through stops are open to everybody, bays and road depots are not. A
	// crossing depends on the direction: with its road along X, whoever comes along Y is on the
	// rails and must be the owner's.
	switch (GetTileType(tile)) {
		case MP_RAILWAY: return true;
		case MP_ROAD:
			return IsRoadDepot(tile) || (IsLevelCrossing(tile) && GetCrossingRoadAxis(tile) != DiagDirToAxis(dir));
		case MP_STATION: return HasStationRail(tile) || IsStandardRoadStopTile(tile);
		case MP_TUNNELBRIDGE: return GetTunnelBridgeTransportType(tile) == TRANSPORT_RAIL;
		default: return false;
	}
}

bool HasRailOfType(TileIndex tile, RailTypes types)
{
	// INVALID_RAILTYPE is ruled out first, since it isn't the number of a bit in the mask.
	const RailType type = GetTileRailType(tile);
	return type != INVALID_RAILTYPE && HasBit(types, type);
}

TrackdirBits GetFreeTrackdirs(TileIndex tile, TrackdirBits trackdirs)
{
	// Overlap counts, not just equality: a reserved track along X also closes the one along Y that
	// crosses it, while of two parallel curves one stays open. Both directions of a closed track
	// are removed.
	const TrackBits reserved = GetReservedTrackbits(tile);
	for (uint8_t track : SetBits(TrackdirBitsToTrackBits(trackdirs))) {
		const Track t = static_cast<Track>(track);
		if (TrackOverlapsTracks(reserved, t)) trackdirs &= ~TrackToTrackdirBits(t);
	}
	return trackdirs;
}

} // namespace

/** The only edge through which a tile can be entered and left; INVALID_DIAGDIR when there are others. */
DiagDirection NPFTraveller::GetSingleEntry(TileIndex tile) const
{
	if (this->transport == TRANSPORT_RAIL) return IsRailDepotTile(tile) ? GetRailDepotDirection(tile) : INVALID_DIAGDIR;
	if (this->transport != TRANSPORT_ROAD) return INVALID_DIAGDIR;
	if (IsRoadDepotTile(tile)) return GetRoadDepotDirection(tile);
	if (IsStandardRoadStopTile(tile)) return GetRoadStopDir(tile);
	return this->IsTram() ? GetSingleTramBit(tile) : INVALID_DIAGDIR;
}

bool NPFTraveller::CanEnterTile(TileIndex tile, DiagDirection dir) const
{
	// A tunnel or bridge head is entered only in the direction that leads into it, not from the
	// sides.
	if (IsTileType(tile, MP_TUNNELBRIDGE) && GetTunnelBridgeDirection(tile) != dir) return false;
	if (IsPrivate(tile, dir) && !IsTileOwner(tile, this->owner)) return false;
	if (this->transport == TRANSPORT_RAIL && !HasRailOfType(tile, this->rail_types)) return false;
	// The entry is named by the edge, `dir` by the movement, so they must be opposite: a depot
	// that opens to the north-east is entered heading south-west.
	const DiagDirection entry = this->GetSingleEntry(tile);
	return entry == INVALID_DIAGDIR || entry == ReverseDiagDir(dir);
}

/** The ways over a tile that begin where a vehicle enters it. */
TrackdirBits NPFTraveller::GetDrivableTrackdirs(TileIndex tile, DiagDirection dir) const
{
	TrackdirBits trackdirs =
		TrackStatusToTrackdirBits(GetTileTrackStatus(tile, this->transport, this->road_types)) & TRACKDIR_BIT_MASK;
	// A single tram bit yields no track of its own, so the straight track along it stands in.
	// Without that a tram couldn't enter the end of its line, where GetWays then turns it round.
	if (trackdirs == TRACKDIR_BIT_NONE && this->IsTram()) {
		const DiagDirection end_of_line = GetSingleTramBit(tile);
		if (end_of_line != INVALID_DIAGDIR) trackdirs = TrackToTrackdirBits(DiagDirToDiagTrack(end_of_line));
	}
	DEBUG(npf, 4, "Next node: (%d, %d) [%d], possible trackdirs: 0x%X", TileX(tile), TileY(tile), tile, trackdirs);
	// Keeps the trackdirs that begin at the edge crossed when moving in `dir`, at most one
	// straight on and two curves.
	return trackdirs & DiagdirReachesTrackdirs(dir);
}

/** The same when it comes from a trackdir of the tile before. */
TrackdirBits NPFTraveller::GetTrackdirsBehind(TileIndex tile, Trackdir from) const
{
	TrackdirBits trackdirs = this->GetDrivableTrackdirs(tile, TrackdirToExitdir(from));
	// The setting binds trains and ships; road vehicles are exempt.
	const bool forbid_90deg = this->transport != TRANSPORT_ROAD && _settings_game.pf.forbid_90_deg;
	if (forbid_90deg) trackdirs &= ~TrackdirCrossesTrackdirs(from);
	DEBUG(npf, 6, "After filtering: (%d, %d), possible trackdirs: 0x%X", TileX(tile), TileY(tile), trackdirs);
	return trackdirs;
}

/** To the next tile. Where lorries and buses can't go on, they turn round; all others can't. */
NPFTraveller::Ways NPFTraveller::GetWaysToNeighbour(const TrackPlace &from) const
{
	const DiagDirection exit = TrackdirToExitdir(from.td);
	Ways ways{TileAddWrap(from.tile, _tileoffs_by_diagdir[exit])};
	if (ways.tile != INVALID_TILE && this->CanEnterTile(ways.tile, exit)) {
		ways.trackdirs = this->GetTrackdirsBehind(ways.tile, from.td);
	}
	const bool can_turn = this->transport == TRANSPORT_ROAD && !this->IsTram();
	// Also reached when the next tile can be entered but has no trackdir to go on with. Turning
	// stays on the same tile and offers whatever begins at the edge the vehicle was about to
	// leave, so it may curve off as well as go straight back.
	if (ways.trackdirs != TRACKDIR_BIT_NONE || !can_turn) return ways;
	return {from.tile, this->GetDrivableTrackdirs(from.tile, ReverseDiagDir(exit))};
}

NPFTraveller::Ways NPFTraveller::GetWays(const TrackPlace &from, bool ignore_tile) const
{
	const DiagDirection exit = TrackdirToExitdir(from.td);
	// Skips the rules for tunnels and depots on the start tile, and the check whether the next
	// tile may be entered.
	if (ignore_tile) {
		const TileIndex tile = TileAddWrap(from.tile, _tileoffs_by_diagdir[exit]);
		if (tile == INVALID_TILE) return {};
		return {tile, this->GetTrackdirsBehind(tile, from.td)};
	}
	// Only a vehicle heading inwards jumps. From a head that points north-east it lands on the
	// other, which points south-west, still moving north-east; the directions differ there, so the
	// next step leads outside and not back.
	if (IsTileType(from.tile, MP_TUNNELBRIDGE) && GetTunnelBridgeDirection(from.tile) == exit) {
		return {GetOtherTunnelBridgeEnd(from.tile), TrackdirToTrackdirBits(from.td)};
	}
	// Inside a depot or bay, or at a tram's end of line, the only way on is to turn round on the
	// spot. That is a step of its own; the next one finds `entry` equal to `exit` and leaves.
	const DiagDirection entry = this->GetSingleEntry(from.tile);
	if (entry != INVALID_DIAGDIR && entry != exit) {
		return {from.tile, TrackdirToTrackdirBits(ReverseTrackdir(from.td))};
	}
	return this->GetWaysToNeighbour(from);
}

void NPFTraveller::FollowTrack(const PathNode &node, std::vector<AyStarNode> *neighbours) const
{
	const TrackPlace &from = node.key;
	const bool is_start = node.parent == nullptr;
	DEBUG(npf, 4, "Expanding: (%d, %d, %d) [%d]", TileX(from.tile), TileY(from.tile), from.td, from.tile);

	// Nodes inherit the flags, so the test for the start keeps the exception from applying to
	// later tiles.
	Ways ways = this->GetWays(from, is_start && (node.flags & NPF_FLAG_IGNORE_START_TILE) != 0);
	// Without trackdirs the tile may be INVALID_TILE, whose reservations can't be read.
	if ((node.flags & NPF_FLAG_IGNORE_RESERVED) != 0 && ways.trackdirs != TRACKDIR_BIT_NONE) {
		ways.trackdirs = GetFreeTrackdirs(ways.tile, ways.trackdirs);
	}
	while (ways.trackdirs != TRACKDIR_BIT_NONE) {
		const Trackdir td = RemoveFirstTrackdir(&ways.trackdirs);
		DEBUG(npf, 5, "Expanded into trackdir: %d, remaining trackdirs: 0x%X", td, ways.trackdirs);
		if (HasOnewaySignalBlockingTrackdir(ways.tile, td)) break;
		if (is_start) DEBUG(npf, 6, "Saving trackdir: 0x%X", td);
		// Behind the start, a node's own trackdir becomes `first_td`; later nodes hand it on. So
		// the end of a way knows its first step without a walk back.
		neighbours->push_back({{ways.tile, td}, is_start ? td : node.first_td, node.flags});
	}
}
