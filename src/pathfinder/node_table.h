/**
 * Memory for the nodes of a search, and a table that finds them by their place on the map.
 *
 * Both are allocated once for all searches. Invariant: a node never moves, since others point to it; cleaning costs no
 * more than the last search has used.
 */
#pragma once

#include <cstddef>
#include <cstdint>
#include <memory>
#include <type_traits>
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

/** Items that never move. Clearing keeps their memory; what new items contain is up to chance. */
template <class Item>
class SmallArray {
public:
	SmallArray() { this->BeginBlock(); }

	/** What Append will add; it may be filled before. */
	Item &Next() { return *this->next; }
	Item &Append()
	{
		Item &item = *this->next++;
		if (this->next == this->end) this->BeginBlock();
		return item;
	}
	void Clear()
	{
		this->begun = 0;
		this->BeginBlock();
	}
	size_t Length() const { return this->begun * BLOCK - (this->end - this->next); }

	template <class Visit>
	void ForEach(const Visit &visit)
	{
		for (size_t i = 0; i < this->begun; i++) {
			Item *const first = this->GetBlock(i);
			Item *const last = i + 1 == this->begun ? this->next : first + BLOCK;
			for (Item *item = first; item != last; item++) visit(*item);
		}
	}

private:
	static constexpr size_t BLOCK = 1024;

	void BeginBlock()
	{
		if (this->begun == this->blocks.size()) {
			this->blocks.push_back(std::make_unique_for_overwrite<std::byte[]>(BLOCK * sizeof(Item)));
		}
		this->next = this->GetBlock(this->begun++);
		this->end = this->next + BLOCK;
	}

	Item *GetBlock(size_t i) { return reinterpret_cast<Item *>(this->blocks[i].get()); }

	static_assert(std::is_trivially_destructible_v<Item>);
	std::vector<std::unique_ptr<std::byte[]>> blocks; ///< nothing is written to memory that no item needs
	size_t begun = 0;                                 ///< all blocks but the last of them are full
	Item *next = nullptr;                             ///< the first free one in that
	Item *end = nullptr;
};

/** Chains of items with the same hash, the newest first. Items have a `key` and a `hash_next`. */
template <class ItemT, int Bits>
class CHashTableT {
public:
	using Item = ItemT;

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
	}

	/** Gives an item the contents of another one with the same key. */
	static void Replace(Item &item, const Item &better)
	{
		Item *const next = item.hash_next;
		item = better;
		item.hash_next = next;
	}

	void Remove(Item &item)
	{
		Item **link = &this->buckets[GetBucket(item.key)];
		while (*link != &item) link = &(*link)->hash_next;
		*link = item.hash_next;
	}

	/** Empties the table; `items` holds at least all that are in it. */
	void Clear(SmallArray<Item> &items)
	{
		items.ForEach([this](const Item &item) { this->buckets[GetBucket(item.key)] = nullptr; });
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
};
