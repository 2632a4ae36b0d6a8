/**
 * The nodes of one search: found by their place on the map, and taken out cheapest first.
 *
 * Tables and nodes are allocated once for all searches. Invariant: a node never moves, since its children point to it;
 * cleaning costs no more than the last search has used.
 */
#pragma once

#include <algorithm>
#include <cstdint>
#include <vector>

#include "grid/track_func.h"
#include "pathfinder/node_table.h"

/** A place of the network, where it does not matter by which track an edge is reached. */
struct CZodiNodeKeyExitDir {
	TileIndex tile = INVALID_TILE;
	Trackdir td = INVALID_TRACKDIR;
	DiagDirection exitdir = INVALID_DIAGDIR;

	CZodiNodeKeyExitDir() = default;
	CZodiNodeKeyExitDir(TileIndex tile, Trackdir td) : tile(tile), td(td), exitdir(TrackdirToExitdir(td)) {}

	uint32_t CalcHash() const { return this->tile << 2 | this->exitdir; }
	bool operator==(const CZodiNodeKeyExitDir &other) const
	{
		return this->tile == other.tile && this->exitdir == other.exitdir;
	}
};

/** A place of the network, each track for itself. */
struct CZodiNodeKeyTrackDir : CZodiNodeKeyExitDir {
	using CZodiNodeKeyExitDir::CZodiNodeKeyExitDir;

	uint32_t CalcHash() const { return this->tile << 4 | this->td; }
	bool operator==(const CZodiNodeKeyTrackDir &other) const
	{
		return this->tile == other.tile && this->td == other.td;
	}
};

/** A binary heap, the lowest estimate on top. Among equals, a newer node stays below. */
template <class Node>
class CBinaryHeapT {
public:
	static constexpr size_t CAPACITY = 204'800;

	Node *First() const { return this->slots.size() > 1 ? this->slots[1] : nullptr; }
	void Clear() { this->slots.resize(1); }

	/** A full heap takes nothing more. */
	void Insert(Node &node)
	{
		if (this->slots.size() > CAPACITY) return;
		this->slots.push_back(&node);
		this->Rise(this->slots.size() - 1);
	}

	/** Does nothing for a node that found the heap full. */
	void Remove(const Node &node)
	{
		const auto found = std::find(this->slots.begin() + 1, this->slots.end(), &node);
		if (found == this->slots.end()) return;
		const size_t gap = found - this->slots.begin();
		this->slots[gap] = this->slots.back();
		this->slots.pop_back();
		if (gap < this->slots.size() && this->Rise(gap) == gap) this->Sink(gap);
	}

private:
	bool IsLess(size_t a, size_t b) const { return this->slots[a]->estimate < this->slots[b]->estimate; }

	size_t Rise(size_t slot)
	{
		for (; slot > 1 && this->IsLess(slot, slot / 2); slot /= 2) std::swap(this->slots[slot], this->slots[slot / 2]);
		return slot;
	}

	void Sink(size_t slot)
	{
		for (size_t child = 2 * slot; child < this->slots.size(); child = 2 * slot) {
			if (child + 1 < this->slots.size() && this->IsLess(child + 1, child)) child++;
			if (!this->IsLess(child, slot)) return;
			std::swap(this->slots[child], this->slots[slot]);
			slot = child;
		}
	}

	std::vector<Node *> slots{nullptr}; ///< from 1 on, so that the children of n are 2n and 2n + 1
};

/** Open nodes still wait to be followed; closed ones have been. */
template <class NodeT, int OpenBits, int ClosedBits>
class CNodeList_HashTableT {
public:
	using Node = NodeT;

	/** All searches of a kind share one list; none begins before the last one is done. */
	static CNodeList_HashTableT &GetEmpty()
	{
		static CNodeList_HashTableT list;
		list.Clear();
		return list;
	}

	/** The same node again until it is kept. The caller fills every field. */
	Node &CreateNewNode()
	{
		if (this->new_node == nullptr) this->new_node = &this->nodes.Append();
		return *this->new_node;
	}
	void Keep(const Node &node)
	{
		if (this->new_node == &node) this->new_node = nullptr;
	}

	void InsertOpenNode(Node &node)
	{
		this->open.Insert(node);
		this->heap.Insert(node);
		this->Keep(node);
	}
	void RemoveOpenNode(Node &node)
	{
		this->open.Remove(node);
		this->heap.Remove(node);
	}
	void InsertClosedNode(Node &node) { this->closed.Insert(node); }

	Node *GetBestOpenNode() const { return this->heap.First(); }
	template <class Key>
	Node *FindOpenNode(const Key &key) const
	{
		return this->open.Find(key);
	}
	template <class Key>
	Node *FindClosedNode(const Key &key) const
	{
		return this->closed.Find(key);
	}
	int OpenCount() const { return this->open.Count(); }
	int ClosedCount() const { return this->closed.Count(); }

private:
	void Clear()
	{
		this->open.Clear(this->nodes);
		this->closed.Clear(this->nodes);
		this->heap.Clear();
		this->nodes.Clear();
		this->new_node = nullptr;
	}

	SmallArray<Node> nodes;
	Node *new_node = nullptr; ///< handed out, but not kept yet
	CHashTableT<Node, OpenBits> open;
	CHashTableT<Node, ClosedBits> closed;
	CBinaryHeapT<Node> heap; ///< of the open nodes
};
