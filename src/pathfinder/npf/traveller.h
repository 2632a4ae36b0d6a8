/**
 * Who looks for a way: which tiles are open to the vehicle, and how it can go on from each.
 *
 * Every tile is a step, also on platforms; only tunnels and bridges lead from one head to the other at once.
 */
#pragma once

#include <vector>

#include "grid/direction_type.h"
#include "grid/owner_type.h"
#include "pathfinder/npf/aystar.h"
#include "rail/rail_type.h"
#include "road/road_type.h"

/** AyStarNode::flags. A node has those of the node before it, and its own. */
enum NPFNodeFlag : uint16_t {
	NPF_FLAG_SEEN_SIGNAL = 0x01, ///< one that faces the train
	NPF_FLAG_2ND_SIGNAL = 0x02,
	NPF_FLAG_3RD_SIGNAL = 0x04,
	NPF_FLAG_REVERSE = 0x08, ///< the way begins at the other end of the vehicle
	NPF_FLAG_LAST_SIGNAL_RED = 0x10,
	NPF_FLAG_LAST_SIGNAL_BLOCK = 0x20, ///< it knows nothing of paths
	NPF_FLAG_IGNORE_START_TILE = 0x40, ///< the vehicle leaves it, whatever it is
	NPF_FLAG_IGNORE_RESERVED = 0x100,  ///< reserved track is closed
};

struct NPFTraveller {
	TransportType transport;
	Owner owner;
	RailTypes rail_types = 0;
	RoadTypes road_types = ROADTYPES_NONE;

	/** Adds the places behind a node. */
	void FollowTrack(const PathNode &node, std::vector<AyStarNode> *neighbours) const;

private:
	struct Ways {
		TileIndex tile = INVALID_TILE;
		TrackdirBits trackdirs = TRACKDIR_BIT_NONE;
	};

	bool IsTram() const { return HasRoadType(this->road_types, ROADTYPE_TRAM); }
	DiagDirection GetSingleEntry(TileIndex tile) const;
	bool CanEnterTile(TileIndex tile, DiagDirection dir) const;
	TrackdirBits GetDrivableTrackdirs(TileIndex tile, DiagDirection dir) const;
	TrackdirBits GetTrackdirsBehind(TileIndex tile, Trackdir from) const;
	Ways GetWays(const TrackPlace &from, bool ignore_tile) const;
	Ways GetWaysToNeighbour(const TrackPlace &from) const;
};
