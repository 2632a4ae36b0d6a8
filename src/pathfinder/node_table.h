/**
 * Memory for the nodes of a search, and a table that finds them by their place on the map.
 *
 * Both are allocated once for all searches. Invariant: a node never moves, since others point to it; cleaning costs no
 * more than the last search has used.
 */
#pragma once

#include <cstdint>
#include <memory>
#include <vector>

#include "grid/tile_type.h"
#include "grid/track_type.h"

/** A tile, and a way along one of its tracks. */
struct TrackPlace {
	TileIndex tile = INVALID_TILE;
	Trackdir td = INVALID_TRACKDIR;

	uint32_t CalcHash() const { return this->tile << 4 | this->td; }
	bool operator==(const TrackPlace &) const = default;
};

/** Items that never move. Clearing keeps their memory, and new items have the contents of old ones. */
template <class Item>
class SmallArray {
public:
	Item &Append()
	{
		if (this->count % BLOCK == 0) {
			if (this->count == this->blocks.size() * BLOCK) this->blocks.push_back(std::make_unique<Item[]>(BLOCK));
			this->next = this->blocks[this->count / BLOCK].get();
		}
		this->count++;
		return *this->next++;
	}
	void Clear() { this->count = 0; }
	size_t Length() const { return this->count; }
	Item &operator[](size_t index) { return this->blocks[index / BLOCK][index % BLOCK]; }

private:
	static constexpr size_t BLOCK = 1024;

	std::vector<std::unique_ptr<Item[]>> blocks;
	size_t count = 0;
	Item *next = nullptr; ///< the first free one of a block that has been begun
};

/** Chains of items with the same hash, the newest first. Items have a `key` and a `hash_next`. */
template <class Item, int Bits>
class CHashTableT {
public:
	int Count() const { return this->count; }

	template <class Key>
	Item *Find(const Key &key) const
	{
		Item *item = this->buckets[GetBucket(key)];
		while (item != nullptr && !(item->key == key)) item = item->hash_next;
		return item;
	}

	void Insert(Item &item)
	{
		Item *&first = this->buckets[GetBucket(item.key)];
		item.hash_next = first;
		first = &item;
		this->count++;
	}

	void Remove(Item &item)
	{
		Item **link = &this->buckets[GetBucket(item.key)];
		while (*link != &item) link = &(*link)->hash_next;
		*link = item.hash_next;
		this->count--;
	}

	/** Empties the table; `items` holds at least all that are in it. */
	void Clear(SmallArray<Item> &items)
	{
		for (size_t i = 0; i < items.Length(); i++) this->buckets[GetBucket(items[i].key)] = nullptr;
		this->count = 0;
	}

private:
	template <class Key>
	static size_t GetBucket(const Key &key)
	{
		int32_t hash = static_cast<int32_t>(key.CalcHash());
		if constexpr (2 * Bits < 32) hash ^= hash >> (2 * Bits);
		hash ^= hash >> Bits;
		return hash & ((1 << Bits) - 1);
	}

	std::vector<Item *> buckets = std::vector<Item *>(size_t{1} << Bits);
	int count = 0;
};
