/**
 * The nodes of one search: found by their place on the map, and taken out cheapest first.
 *
 * Tables and nodes are allocated once for all searches. Invariant: a node never moves, since its children point to it;
 * cleaning costs no more than the last search has used.
 */
#pragma once

#include <climits>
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

/**
 * A binary heap, the lowest estimate on top. Among equals, a newer node stays below. Each node knows its slot, so that
 * one from the middle is found at once.
 */
template <class Node>
class CBinaryHeapT {
public:
	static constexpr size_t CAPACITY = 204'800;

	Node *First() const { return this->slots.size() > 1 ? this->slots[1].node : nullptr; }
	void Clear() { this->slots.resize(1); }

	/** A full heap takes nothing more. */
	void Insert(Node &node)
	{
		node.heap_slot = 0;
		if (this->slots.size() > CAPACITY) return;
		this->slots.emplace_back();
		this->Rise(this->slots.size() - 1, {node.estimate, &node});
	}

	/** Does nothing for a node that found the heap full. */
	void Remove(const Node &node)
	{
		const size_t gap = node.heap_slot;
		if (gap == 0) return;
		const Slot last = this->slots.back();
		this->slots.pop_back();
		if (gap == this->slots.size()) return;
		if (gap > 1 && last.estimate < this->slots[gap / 2].estimate) {
			this->Rise(gap, last);
		} else {
			this->Sink(gap, last);
		}
	}

private:
	struct Slot {
		int estimate = 0;
		Node *node = nullptr;
	};

	void Put(size_t slot, const Slot &content)
	{
		this->slots[slot] = content;
		content.node->heap_slot = static_cast<uint32_t>(slot);
	}

	/* Both look for the place of a node from a free slot on, and move others into it. */

	void Rise(size_t slot, const Slot &content)
	{
		for (; slot > 1 && content.estimate < this->slots[slot / 2].estimate; slot /= 2) {
			this->Put(slot, this->slots[slot / 2]);
		}
		this->Put(slot, content);
	}

	void Sink(size_t slot, const Slot &content)
	{
		this->slots.push_back({INT_MAX, nullptr}); // beside a child that has no brother
		const Slot *const all = this->slots.data();
		const size_t end = this->slots.size() - 1;
		for (size_t child = 2 * slot; child < end; child = 2 * slot) {
			child += all[child + 1].estimate < all[child].estimate;
			if (all[child].estimate >= content.estimate) break;
			this->Put(slot, all[child]);
			slot = child;
		}
		this->slots.pop_back();
		this->Put(slot, content);
	}

	std::vector<Slot> slots{1}; ///< from 1 on, so that the children of n are 2n and 2n + 1
};

/** Open nodes still wait to be followed; closed ones have been. A place has only one node. */
template <class NodeT, int Bits>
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
		this->places.Insert(node);
		this->heap.Insert(node);
		this->Keep(node);
	}
	/** Puts a better node in the place of an open one. */
	void ReplaceOpenNode(Node &open, const Node &better)
	{
		this->heap.Remove(open);
		Node *const next = open.hash_next;
		open = better;
		open.hash_next = next;
		this->heap.Insert(open);
	}
	void CloseNode(Node &node)
	{
		this->heap.Remove(node);
		node.is_closed = true;
		this->closed++;
	}

	Node *GetBestOpenNode() const { return this->heap.First(); }
	/** The open or closed node of a place, or null. */
	template <class Key>
	Node *Find(const Key &key) const
	{
		return this->places.Find(key);
	}
	int OpenCount() const { return this->places.Count() - this->closed; }
	int ClosedCount() const { return this->closed; }

private:
	void Clear()
	{
		this->places.Clear(this->nodes);
		this->heap.Clear();
		this->nodes.Clear();
		this->new_node = nullptr;
		this->closed = 0;
	}

	SmallArray<Node> nodes;
	Node *new_node = nullptr; ///< handed out, but not kept yet
	CHashTableT<Node, Bits> places;
	int closed = 0;
	CBinaryHeapT<Node> heap; ///< of the open nodes
};
