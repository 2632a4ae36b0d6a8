#include "rail/pbs.h"

#include <map>
#include <vector>

#include "map/tunnel_map.h"
#include "pathfinder/follow_track.h"
#include "rail/rail_map.h"
#include "road/road_map.h"
#include "saveload/state_hash.h"
#include "support/land_world.h"
#include "support/random_network.h"
#include "vehicle/train/train.h"
#include "vehicle/vehicle_position.h"

namespace {

struct Piece {
	TileIndex tile;
	Track track;
};

/** A parked train with the way it has reserved. */
struct ReservedPath {
	Train *train;
	std::vector<Piece> pieces;
	PBSTileInfo end;

	bool Reserve(TileIndex tile, Trackdir td)
	{
		if (!TryReserveRailTrack(tile, TrackdirToTrack(td))) return false;
		this->pieces.push_back({tile, TrackdirToTrack(td)});
		return true;
	}

	/** The part of a platform that a step has passed. */
	bool ReservePassed(const CFollowTrackFreeRail &step)
	{
		const TileIndexDiff back = -TileOffsByDiagDir(step.exit_direction);
		for (int behind = step.is_station ? step.tiles_skipped : 0; behind > 0; behind--) {
			if (!this->Reserve(step.new_tile + back * behind, DiagDirToDiagTrackdir(step.exit_direction))) return false;
		}
		return true;
	}

	void Release()
	{
		for (const Piece &piece : this->pieces) UnreserveRailTrack(piece.tile, piece.track);
		this->pieces.clear();
	}
};

class ReservedPaths : public LandWorld {
protected:
	/** A network with path signals only. */
	void LayNetwork()
	{
		LayRandomNetwork(this->dice, this->company->index);
		for (TileIndex tile = 0; tile < MapSize(); tile++) {
			if (!IsPlainRailTile(tile)) continue;
			LayRandomTracks(this->dice, tile, this->company->index, SIGTYPE_PBS, SIGTYPE_PBS_ONEWAY);
		}
	}

	Train *ParkTrain(TileIndex tile, Trackdir td) const
	{
		Train *const v = Train::Create();
		v->owner = this->company->index;
		v->compat_rail_types = 1 << RAILTYPE_RAIL;
		v->tile = tile;
		v->track_bits = TrackToTrackBits(TrackdirToTrack(td));
		v->direction = TrackdirToDirection(td);
		UpdateVehiclePosHash(v, 0, 0);
		return v;
	}

	/** Goes on at random to where the train can wait; false when it gets stuck. */
	bool ReserveWay(ReservedPath *path, TileIndex tile, Trackdir td)
	{
		const Train *const v = path->train;
		while (!IsSafeWaitingPosition(v, tile, td, true)) {
			CFollowTrackFreeRail step(v);
			if (!path->Reserve(tile, td) || !step.Follow(tile, td) || !step.DropReservedTrackdirs()) return false;
			if (!path->ReservePassed(step)) return false;
			std::vector<uint8_t> ways;
			for (uint8_t way : SetBits(step.new_trackdirs)) ways.push_back(way);
			tile = step.new_tile;
			td = static_cast<Trackdir>(ways[this->dice.Next(ways.size())]);
		}
		path->end = {.tile = tile, .trackdir = td, .safe = true};
		return IsWaitingPositionFree(v, tile, td) && path->Reserve(tile, td);
	}

	/** Parks a train somewhere and reserves its way, if there is one. */
	void AddPath()
	{
		const TileIndex tile = RandomTile(this->dice);
		if (!IsPlainRailTile(tile)) return;
		const Track track = FindFirstTrack(GetTrackBits(tile));
		const Trackdir td = static_cast<Trackdir>(track | this->dice.Next(2) << 3);
		ReservedPath path{.train = this->ParkTrain(tile, td), .pieces = {}, .end = {}};
		const bool nobody_behind = IsWaitingPositionFree(path.train, tile, ReverseTrackdir(td));
		if (nobody_behind && this->ReserveWay(&path, tile, td)) {
			this->paths.push_back(path);
		} else {
			path.Release();
			path.train->Destroy();
		}
	}

	void CheckPaths()
	{
		for (const ReservedPath &path : this->paths) {
			EXPECT_EQ(FollowTrainReservation(path.train), path.end);
			for (const Piece &piece : path.pieces) {
				EXPECT_EQ(GetTrainForReservation(piece.tile, piece.track), path.train) << piece.tile;
				EXPECT_FALSE(TryReserveRailTrack(piece.tile, piece.track)) << "nobody else gets it";
				this->kinds[GetTileType(piece.tile)]++;
			}
		}
	}

	void ReleaseAll()
	{
		for (ReservedPath &path : this->paths) {
			path.Release();
			path.train->Destroy();
		}
		this->paths.clear();
	}

	Randomizer dice;
	std::vector<ReservedPath> paths;
	std::map<TileType, int> kinds; ///< of all reserved pieces
};

TEST_F(ReservedPaths, LeadToTheirTrains)
{
	this->dice.SetSeed(11);
	for (int i = 0; i < 20 && !this->HasFailure(); i++) {
		this->LayNetwork();
		const uint64_t before = StateHash();
		for (int attempt = 0; attempt < 500; attempt++) this->AddPath();
		this->CheckPaths();
		this->ReleaseAll();
		EXPECT_EQ(StateHash(), before);
	}
	EXPECT_GT(this->kinds[MP_RAILWAY], 1000);
	EXPECT_GT(this->kinds[MP_ROAD], 50) << "crossings";
	EXPECT_GT(this->kinds[MP_TUNNELBRIDGE], 100);
	EXPECT_GT(this->kinds[MP_STATION], 100) << "platforms";
}

} // namespace
