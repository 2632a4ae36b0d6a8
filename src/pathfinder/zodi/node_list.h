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

/**
 * A binary heap, the lowest estimate on top. Among equals, a newer node stays below.
 *
 * Invariant: a node's `heap_slot` is its own slot or one below it. So those that come nearer to the top, as others
 * leave, need not be touched, and yet any one is found in a few steps.
 */
template <class Node>
class CBinaryHeapT {
public:
	static constexpr size_t CAPACITY = 204'800;

	CBinaryHeapT()
	{
		constexpr size_t USUAL_ROOM = 1 << 14; // is enough for most searches, and so nothing is copied as they grow
		this->slots.reserve(USUAL_ROOM);
		this->nodes.reserve(USUAL_ROOM);
	}
	size_t Count() const { return this->count; }
	Node *First() const { return this->count > 0 ? this->nodes[this->slots[1].number] : nullptr; }
	void Clear()
	{
		this->count = this->numbers = 0;
		this->room = static_cast<uint32_t>(std::min(this->nodes.size(), CAPACITY));
	}

	/** A full heap takes nothing more. */
	void Insert(Node &node)
	{
		if (this->numbers == this->room && !this->Grow()) {
			node.heap_slot = 0;
			return;
		}
		const uint32_t number = this->numbers++;
		this->nodes[number] = &node;
		this->count++;
		this->Rise(this->count, {number, static_cast<uint32_t>(node.estimate) ^ LOWEST});
	}

	/** Does nothing for a node that found the heap full. */
	void Remove(const Node &node)
	{
		if (this->nodes[this->slots[1].number] == &node) {
			this->RemoveFirst();
		} else if (node.heap_slot != 0) {
			this->RemoveLower(this->FindSlot(node));
		}
	}

private:
	static constexpr uint32_t LOWEST = 1U << 31; ///< of all int; with it they are compared as unsigned numbers

	struct Slot {
		uint32_t number; ///< of the node
		uint32_t estimate;
	};

	/** False when it is full. */
	[[gnu::noinline]] bool Grow()
	{
		this->room += std::min<size_t>(CAPACITY - this->count, 1024);
		this->nodes.resize(std::max<size_t>(this->nodes.size(), this->room));
		this->slots.resize(this->nodes.size() + 2);
		return this->numbers < this->room;
	}

	/* The last node fills the gap. */

	void RemoveFirst()
	{
		const Slot last = this->slots[this->count];
		this->count--;
		this->Sink(1, last);
	}
	void RemoveLower(size_t gap)
	{
		const Slot last = this->slots[this->count];
		this->count--;
		if (gap > this->count) return;
		if (last.estimate < this->slots[gap / 2].estimate) {
			this->Rise(gap, last);
		} else {
			this->Sink(gap, last);
		}
	}

	size_t FindSlot(const Node &node) const
	{
		size_t slot = node.heap_slot;
		while (this->nodes[this->slots[slot].number] != &node) slot /= 2;
		return slot;
	}

	void Put(size_t slot, const Slot &content)
	{
		this->slots[slot] = content;
		this->nodes[content.number]->heap_slot = static_cast<uint32_t>(slot);
	}

	/* Both look for the place of a node from a free slot on, and move others into it. */

	void Rise(size_t slot, const Slot content)
	{
		for (; content.estimate < this->slots[slot / 2].estimate; slot /= 2) {
			this->Put(slot, this->slots[slot / 2]);
		}
		this->Put(slot, content);
	}

	/**
	 * Those on the way all move up first, since the last node of the heap mostly belongs near the bottom. Its old slot
	 * is still there, as a brother for the child at the end: if it moves up, it comes to rest in just that place.
	 */
	[[gnu::always_inline]] void Sink(const size_t gap, const Slot content)
	{
		Slot *const all = this->slots.data();
		const size_t end = this->count;
		size_t slot = gap;
		size_t child = 2 * gap;
		const auto move_up = [&] {
			child += all[child + 1].estimate < all[child].estimate;
			all[slot] = all[child];
			slot = child;
			child <<= 1;
		};
		while (child + 1 < end / 8) { // most of the way there are at least four more below
			move_up();
			move_up();
			move_up();
			move_up();
		}
		while (child <= end) move_up();
		for (; content.estimate <= all[slot / 2].estimate && slot > gap; slot /= 2) all[slot] = all[slot / 2];
		this->Put(slot, content);
	}

	std::vector<Slot> slots;   ///< from 1 on, so that the children of n are 2n and 2n + 1; nothing rises above 0
	std::vector<Node *> nodes; ///< by their numbers
	uint32_t numbers = 0;      ///< given to all that came since the heap was empty
	uint32_t room = 0;         ///< so many may be given before the heap has to grow, or is full
	size_t count = 0;
};

/** Finds the node of a place without a table: its `key` points to what is known of the place, with the node in it. */
template <class Node>
class CRememberedNodesT {
public:
	using Item = Node;

	template <class Known>
	static Node *Find(const Known *key)
	{
		return key->node;
	}
	static void Insert(Node &node) { node.key->node = &node; }
	static void Replace(Node &node, const Node &better) { node = better; }
	static void Clear(SmallArray<Node> &nodes)
	{
		nodes.ForEach([](const Node &node) { node.key->node = nullptr; });
	}
};

/**
 * Open nodes still wait to be followed; closed ones have been. A place has only one node; `Places`, such as a hash
 * table, finds it.
 */
template <class Places>
class CNodeList_HashTableT {
public:
	using Node = typename Places::Item;

	/** All searches of a kind share one list; none begins before the last one is done. */
	static CNodeList_HashTableT &GetEmpty()
	{
		static CNodeList_HashTableT list;
		list.Clear();
		return list;
	}

	/** The same node again until it is kept. The caller fills every field. */
	Node &CreateNewNode() { return this->nodes.Next(); }
	void Keep(const Node &node)
	{
		if (&this->nodes.Next() == &node) this->nodes.Append();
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
		this->places.Replace(open, better);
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
	int OpenCount() const { return static_cast<int>(this->heap.Count()); }
	int ClosedCount() const { return this->closed; }

private:
	void Clear()
	{
		this->places.Clear(this->nodes);
		this->heap.Clear();
		this->nodes.Clear();
		this->closed = 0;
	}

	SmallArray<Node> nodes;
	Places places;
	int closed = 0;
	CBinaryHeapT<Node> heap; ///< of the open nodes
};
