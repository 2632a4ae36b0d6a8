/**
 * The search that trains, road vehicles and ships share: always goes on from where the way seems cheapest.
 *
 * A finder derives from CZodiBaseT and tells by its hooks how to go on, what a way costs and where it shall lead. All
 * is known when it is compiled, so that hooks cost no calls. Costs count 100 for a straight tile.
 *
 * PfFollowNode(node)          takes a step from the end of a node, and hands it to AddMultipleNodes
 * PfFetchSegment(node)        whether the cost of the node's stretch is remembered (optional)
 * PfCalcCost(node, follower)  finds the cost; false when there is no use in going on
 * PfIsDestination(node)       whether the way may end here
 * PfCalcEstimate(node)        if not, the least that is still to come
 * PfIsTooFar(node)            whether no way that costs as much is wanted (optional)
 */
#pragma once

#include <algorithm>
#include <climits>
#include <cstdlib>

#include "grid/map.h"
#include "pathfinder/zodi/node_list.h"
#include "settings/game_settings.h"

struct Vehicle;

constexpr int ZODI_TILE_LENGTH = 100;
constexpr int ZODI_CORNER_LENGTH = 71;
constexpr int ZODI_HIGHEST_COST = 1 << 30; ///< dearer ways lead nowhere

/** What every node has. */
template <class Node, class Key>
struct CZodiNodeT {
	Key key;
	Node *hash_next = nullptr;
	Node *parent = nullptr; ///< none for a start
	int cost = 0;           ///< from the start to the end of this node
	int estimate = 0;       ///< cost of the whole way through here
	uint32_t heap_slot = 0;
	bool is_closed = false;

	/** Begins a node; `is_choice`: there were other ways, too. */
	void Set(Node *parent, TileIndex tile, Trackdir td, bool)
	{
		this->key = Key(tile, td);
		this->parent = parent;
	}
};

/** Where the way to a node starts. */
template <class Node>
const Node &GetZodiStart(const Node &end)
{
	const Node *node = &end;
	while (node->parent != nullptr) node = node->parent;
	return *node;
}
/** The first node behind that start. */
template <class Node>
const Node &GetZodiFirstStep(const Node &end)
{
	const Node *node = &end;
	while (node->parent->parent != nullptr) node = node->parent;
	return *node;
}

/** A place on the map in half tiles, since tracks end at edges. */
struct ZodiPoint {
	int16_t x = 0;
	int16_t y = 0;

	/** The end of a track. */
	static ZodiPoint AtEnd(TileIndex tile, Trackdir td);
	/** The centre of a tile. */
	static ZodiPoint In(TileIndex tile);
	/** The least that the way to another place can cost. */
	int EstimateWay(const ZodiPoint &to) const
	{
		constexpr int STRAIGHT = ZODI_TILE_LENGTH / 2;
		const int dx = std::abs(this->x - to.x);
		const int dy = std::abs(this->y - to.y);
		return (std::max(dx, dy) - 1) * STRAIGHT + std::min(dx, dy) * (ZODI_CORNER_LENGTH - STRAIGHT);
	}
};

/** A tile that vehicles want to reach by any of its trackdirs. */
struct ZodiTileDestination {
	TileIndex tile;
	TrackdirBits trackdirs;

	ZodiTileDestination(TileIndex tile, TransportType transport, unsigned sub_mode = 0);
	bool Contains(TileIndex t, Trackdir td) const { return t == this->tile && HasBit(this->trackdirs, td); }
};

struct CZodiCostBase {
	/** Whether a vehicle climbs on a tile. */
	static bool stSlopeCost(TileIndex tile, Trackdir td);
	static int GetTrackLength(Trackdir td) { return IsDiagonalTrackdir(td) ? ZODI_TILE_LENGTH : ZODI_CORNER_LENGTH; }
	/** The least that the way from the end of a track to a tile can cost. */
	static int EstimateWay(TileIndex tile, Trackdir td, TileIndex destination)
	{
		return ZodiPoint::AtEnd(tile, td).EstimateWay(ZodiPoint::In(destination));
	}
};

/** What a search tells in the log. */
struct ZodiStatistics {
	char vehicle_letter;
	uint64_t start_time;
	int nodes = 0;
	int cost_calculations = 0; ///< of stretches that were not remembered
	int open = 0;
	int closed = 0;
	int cost = -1; ///< of the way to the destination, and what its end lacks
	int distance = -1;

	ZodiStatistics(char vehicle_letter);
	void Report(const Vehicle *v, bool found) const;
};

/** Tells once a day how long all searches took. */
void LogZodiTimeOfDay();

template <class Finder, class NodeList>
class CZodiBaseT : protected CZodiCostBase {
public:
	using Node = typename NodeList::Node;

	/** A place where ways may begin; without a tile or trackdir it is none. */
	void AddOriginNode(TileIndex tile, Trackdir td, int cost = 0)
	{
		if (tile == INVALID_TILE || td == INVALID_TRACKDIR) return;
		Node &node = this->nodes.CreateNewNode();
		node = Node{};
		node.Set(nullptr, tile, td, false);
		node.cost = cost;
		this->Self().PfFetchSegment(node);
		if (this->nodes.Find(node.key) == nullptr) this->nodes.InsertOpenNode(node);
	}

	/** True when the destination was reached. If not, the best node may still lead nearer. */
	bool FindPath(const Vehicle *v)
	{
		while (Node *const node = this->nodes.GetBestOpenNode()) {
			if (this->best_destination != nullptr && this->best_destination->cost < node->estimate) break;
			if (this->Self().PfIsTooFar(*node)) break;
			this->Self().PfFollowNode(*node);
			if (this->nodes.ClosedCount() >= this->max_search_nodes) {
				this->best_destination = this->best_intermediate;
				break;
			}
			this->nodes.CloseNode(*node);
		}
		const bool found = this->best_destination != nullptr && this->best_destination != this->best_intermediate;
		this->Report(v, found);
		return found;
	}

	/** The end of the best way; null when there is none at all. */
	Node *GetBestNode() const
	{
		return this->best_destination != nullptr ? this->best_destination : this->best_intermediate;
	}

protected:
	explicit CZodiBaseT(char vehicle_letter) : statistics(vehicle_letter)
	{
		if (this->max_search_nodes != 0) return;
		this->max_search_nodes = INT_MAX;
		this->least_rest = INT_MIN; // a search that has no limit wants no other end
	}

	/** A node for each way on. */
	template <class Follower>
	void AddMultipleNodes(Node &parent, const Follower &follower)
	{
		const bool is_choice = !HasExactlyOneBit<uint16_t>(follower.new_trackdirs);
		for (uint8_t td : SetBits(follower.new_trackdirs)) {
			Node &node = this->nodes.CreateNewNode();
			node = Node{};
			node.Set(&parent, follower.new_tile, static_cast<Trackdir>(td), is_choice);
			this->statistics.nodes++;
			if (!this->Self().PfFetchSegment(node)) this->statistics.cost_calculations++;
			this->EvaluateNewNode(node, follower);
		}
	}

	/** Keeps a node if it may be part of the best way. `follower` tells how it was reached. */
	template <class Follower>
	void EvaluateNewNode(Node &node, const Follower &follower)
	{
		Finder &finder = this->Self();
		if (!finder.PfCalcCost(node, follower)) return;
		if (finder.PfIsDestination(node)) {
			node.estimate = node.cost;
			if (this->best_destination != nullptr && node.estimate >= this->best_destination->estimate) return;
			this->best_destination = &node;
			this->nodes.Keep(node);
			return;
		}
		this->AddOpenNode(node);
	}

	/** Opens a node that is no destination, unless a way that is as good leads to the same place. */
	[[gnu::always_inline]] void AddOpenNode(Node &node)
	{
		const int rest = this->Self().PfCalcEstimate(node);
		node.estimate = node.cost + rest;
		if (rest < this->least_rest) {
			this->least_rest = rest;
			this->best_intermediate = &node;
			this->nodes.Keep(node); // even when a better way leads here
		}
		Node *const known = this->nodes.Find(node.key);
		if (known == nullptr) {
			this->nodes.InsertOpenNode(node);
		} else if (!known->is_closed && node.estimate < known->estimate) {
			this->nodes.ReplaceOpenNode(*known, node);
			if (known == this->best_intermediate) this->least_rest = known->estimate - known->cost;
		}
	}

	/** False when it is too high. */
	static bool SetCost(Node &node, int64_t cost)
	{
		node.cost = static_cast<int>(std::min<int64_t>(cost, ZODI_HIGHEST_COST));
		return cost < ZODI_HIGHEST_COST;
	}

	bool PfFetchSegment(Node &) { return false; }
	bool PfIsTooFar(const Node &) const { return false; }

	NodeList &nodes = NodeList::GetEmpty();
	ZodiStatistics statistics;

private:
	Finder &Self() { return static_cast<Finder &>(*this); }

	void Report(const Vehicle *v, bool found)
	{
		this->statistics.open = this->nodes.OpenCount();
		this->statistics.closed = this->nodes.ClosedCount();
		if (found) {
			this->statistics.cost = this->best_destination->cost;
			this->statistics.distance = this->best_destination->estimate - this->best_destination->cost;
		}
		this->statistics.Report(v, found);
	}

	Node *best_destination = nullptr;
	Node *best_intermediate = nullptr; ///< the nearest to the destination that is none
	int max_search_nodes = static_cast<int>(_settings_game.pf.zodi.max_search_nodes);
	int least_rest = INT_MAX; ///< from there to the destination
};
