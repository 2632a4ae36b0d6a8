/**
 * Blocks are sets of edges of tiles: tracks without signals join the edges that they touch, and neighbours of one owner
 * join the two sides of the edge between them.
 */
#include "rail/block_recount.h"

#include <gtest/gtest.h>

#include <numeric>
#include <vector>

#include "grid/landscape.h"
#include "map/tunnelbridge_map.h"
#include "rail/rail_func.h"
#include "rail/rail_map.h"
#include "road/road_map.h"
#include "vehicle/train/train.h"

namespace {

struct BlockContent {
	bool train = false;
	int exits = 0;
	int green_exits = 0;
};

class Recount {
public:
	Recount() : parents(MapSize() * DIAGDIR_END), blocks(parents.size())
	{
		std::iota(this->parents.begin(), this->parents.end(), 0);
		for (TileIndex tile = 0; tile < MapSize(); tile++) {
			if (GetTileRailType(tile) != INVALID_RAILTYPE) this->JoinEdges(tile);
		}
		for (const Train *t : Train::Iterate()) this->CountTrain(t);
		ForEachSignal([this](TileIndex tile, Trackdir td, SignalType type) { this->CountExit(tile, td, type); });
	}

	template <class Proc>
	static void ForEachSignal(Proc proc)
	{
		for (TileIndex tile = 0; tile < MapSize(); tile++) {
			if (!IsPlainRailTile(tile) || !HasSignals(tile)) continue;
			for (uint8_t td : SetBits(TrackBitsToTrackdirBits(GetTrackBits(tile)))) {
				const Trackdir trackdir = static_cast<Trackdir>(td);
				const SignalType type = GetSignalType(tile, TrackdirToTrack(trackdir));
				if (HasSignalOnTrackdir(tile, trackdir) && !IsPbsSignal(type)) proc(tile, trackdir, type);
			}
		}
	}

	SignalState GetExpectedState(TileIndex tile, Trackdir td, SignalType type)
	{
		const BlockContent &block = this->GetBlock(tile, TrackdirToExitdir(td));
		if (block.train) return SIGNAL_STATE_RED;
		if (type == SIGTYPE_NORMAL || type == SIGTYPE_EXIT) return SIGNAL_STATE_GREEN;
		const Trackdir back = ReverseTrackdir(td);
		const bool faces_both_ways = type == SIGTYPE_COMBO && HasSignalOnTrackdir(tile, back);
		const int others = block.exits - faces_both_ways;
		const int green = block.green_exits - (faces_both_ways && GetSignalStateByTrackdir(tile, back));
		return others == 0 || green > 0 ? SIGNAL_STATE_GREEN : SIGNAL_STATE_RED;
	}

private:
	size_t Find(TileIndex tile, DiagDirection edge)
	{
		size_t i = tile * DIAGDIR_END + edge;
		while (this->parents[i] != i) i = this->parents[i] = this->parents[this->parents[i]];
		return i;
	}
	BlockContent &GetBlock(TileIndex tile, DiagDirection edge) { return this->blocks[this->Find(tile, edge)]; }
	void Join(TileIndex a, DiagDirection edge_a, TileIndex b, DiagDirection edge_b)
	{
		this->parents[this->Find(a, edge_a)] = this->Find(b, edge_b);
	}

	/** The edges that a track leads to; a depot and the head of a tunnel or bridge have one. */
	static std::vector<DiagDirection> GetEdges(TileIndex tile, Track track)
	{
		if (IsRailDepotTile(tile)) return {GetRailDepotDirection(tile)};
		if (IsTileType(tile, MP_TUNNELBRIDGE)) return {ReverseDiagDir(GetTunnelBridgeDirection(tile))};
		const Trackdir td = TrackToTrackdir(track);
		return {TrackdirToExitdir(td), TrackdirToExitdir(ReverseTrackdir(td))};
	}

	void JoinEdges(TileIndex tile)
	{
		const TrackBits tracks = TrackStatusToTrackBits(GetTileTrackStatus(tile, TRANSPORT_RAIL, 0));
		const DiagDirection first = GetEdges(tile, FindFirstTrack(tracks)).front();
		for (uint8_t track : SetBits(tracks)) {
			const std::vector<DiagDirection> edges = GetEdges(tile, static_cast<Track>(track));
			const bool divided = IsPlainRailTile(tile) && HasSignalOnTrack(tile, static_cast<Track>(track));
			if (!divided) this->Join(tile, edges.front(), tile, edges.back());
			if (TracksOverlap(tracks)) this->Join(tile, first, tile, edges.front());
			for (DiagDirection edge : edges) {
				const TileIndex next = TileAddWrap(tile, _tileoffs_by_diagdir[edge]);
				const bool goes_on = next != INVALID_TILE && GetTileRailType(next) != INVALID_RAILTYPE &&
									 GetTileOwner(next) == GetTileOwner(tile);
				if (goes_on) this->Join(tile, edge, next, ReverseDiagDir(edge));
			}
		}
		if (IsTileType(tile, MP_TUNNELBRIDGE)) {
			const TileIndex end = GetOtherTunnelBridgeEnd(tile);
			this->Join(tile, first, end, ReverseDiagDir(GetTunnelBridgeDirection(end)));
		}
	}

	void CountTrain(const Train *t)
	{
		if (t->track_bits == TRACK_BIT_DEPOT || t->track_bits == TRACK_BIT_NONE) return;
		for (DiagDirection edge : GetEdges(t->tile, FindFirstTrack(t->track_bits))) {
			this->GetBlock(t->tile, edge).train = true;
		}
	}

	void CountExit(TileIndex tile, Trackdir td, SignalType type)
	{
		if (type != SIGTYPE_EXIT && type != SIGTYPE_COMBO) return;
		BlockContent &block = this->GetBlock(tile, TrackdirToExitdir(ReverseTrackdir(td)));
		block.exits++;
		if (GetSignalStateByTrackdir(tile, td) == SIGNAL_STATE_GREEN) block.green_exits++;
	}

	std::vector<size_t> parents; ///< by tile and edge: another edge of the same block, or itself
	std::vector<BlockContent> blocks;
};

} // namespace

void ExpectSignalsToAgreeWithBlocks()
{
	Recount recount;
	Recount::ForEachSignal([&recount](TileIndex tile, Trackdir td, SignalType type) {
		EXPECT_EQ(GetSignalStateByTrackdir(tile, td), recount.GetExpectedState(tile, td, type))
			<< "signal of type " << type << " at " << tile << " on trackdir " << static_cast<int>(td);
	});
}
