/**
 * Pools: every kind of game object that others refer to by number lives in one.
 *
 * Invariant: an object's slot number is its identity. It never changes during the object's life, the lowest free number
 * is given out first, and a savegame can put an object back at exactly its number.
 *
 *     using SignPool = Pool<Sign, SignID, 16, 64000>;
 *     extern SignPool _sign_pool;
 *     struct Sign : SignPool::PoolItem<&_sign_pool> { ... };
 *
 *     if (!Sign::CanAllocateItem()) return CommandCost(TXT_ERROR_TOO_MANY_SIGNS);
 *     Sign *sign = Sign::Create(owner);
 *     for (Sign *s : Sign::Iterate()) ...
 *     sign->Destroy();
 */
#pragma once

#include <algorithm>
#include <cstddef>
#include <new>
#include <stdexcept>
#include <utility>
#include <vector>

#include "base/log.h"
#include "base/math_func.h"
#include "base/string_func.h"

/** A savegame or a peer wants an object at a number where it cannot be; the text tells why. */
struct InvalidPoolIndex : std::runtime_error {
	using std::runtime_error::runtime_error;
};

/**
 * `growth_step` slots are added at a time, up to `max_size`. With `recycle`, the memory of freed objects is kept for
 * the next ones, for kinds that are made and dropped all the time.
 */
template <class Titem, typename Tindex, size_t growth_step, size_t max_size, bool recycle = false>
class Pool {
public:
	static constexpr size_t MAX_SIZE = max_size;

	explicit Pool(const char *name) : name(name) {}
	Pool(const Pool &) = delete;
	Pool &operator=(const Pool &) = delete;

	/** Makes an object in the lowest free slot; the program ends when there is none, so commands ask first. */
	template <class T = Titem, class... Args>
	T *Create(Args &&...args)
	{
		while (this->lowest_free < this->used_end && this->slots[this->lowest_free] != nullptr) this->lowest_free++;
		const size_t index = this->lowest_free;
		if (index >= max_size) error("%s: no more free items", this->name);
		T *item = this->Place<T>(index, std::forward<Args>(args)...);
		this->lowest_free = index + 1;
		return item;
	}

	/** Makes an object at a number that a savegame or a peer gives; throws InvalidPoolIndex. */
	template <class T = Titem, class... Args>
	T *CreateAt(size_t index, Args &&...args)
	{
		if (index >= max_size) {
			throw InvalidPoolIndex(
				str_fmt("failed loading savegame: %s index %zu out of range (%zu)", this->name, index, max_size));
		}
		if (this->IsValidID(index)) {
			throw InvalidPoolIndex(str_fmt("failed loading savegame: %s index %zu already in use", this->name, index));
		}
		return this->Place<T>(index, std::forward<Args>(args)...);
	}

	void Destroy(Titem *item)
	{
		const size_t index = static_cast<size_t>(item->index);
		if constexpr (recycle) {
			item->~Titem();
			this->free_cache.push_back(item);
		} else {
			delete item;
		}
		this->slots[index] = nullptr;
		this->lowest_free = std::min(this->lowest_free, index);
		this->item_count--;
		if (!this->is_cleaning) Titem::PostDestructor(index);
	}

	/**
	 * Destroys all objects. Their destructors ask CleaningPool() and then touch nothing else: what they refer to may be
	 * gone already.
	 */
	void CleanPool()
	{
		this->is_cleaning = true;
		for (size_t index = 0; index < this->used_end; index++) {
			if (this->slots[index] != nullptr) this->Destroy(this->slots[index]);
		}
		this->slots = std::vector<Titem *>(); // unlike {}, this gives the memory back
		this->lowest_free = this->used_end = 0;
		this->is_cleaning = false;
		for (void *memory : this->free_cache) ::operator delete (memory, std::align_val_t{alignof(Titem)});
		this->free_cache.clear();
	}

	Titem *Get(size_t index) const { return this->slots[index]; }
	bool IsValidID(size_t index) const { return index < this->used_end && this->slots[index] != nullptr; }
	bool CanAllocate(size_t n) const { return this->item_count + n <= max_size; }

	/** The number of objects. */
	size_t GetNumItems() const { return this->item_count; }
	/** One past the highest slot in use since the last cleaning. */
	size_t GetPoolSize() const { return this->used_end; }
	/** The number of slots there is memory for. */
	size_t GetCapacity() const { return this->slots.size(); }
	bool CleaningPool() const { return this->is_cleaning; }

	/** The objects of class T, by rising number; objects may come and go during the walk. */
	template <class T>
	class Range {
	public:
		class Iterator {
		public:
			Iterator(const Pool *pool, size_t index) : pool(pool), index(index) { this->Settle(); }
			T *operator*() const { return static_cast<T *>(this->pool->slots[this->index]); }
			Iterator &operator++()
			{
				this->index++;
				this->Settle();
				return *this;
			}
			bool operator!=(std::nullptr_t) const { return this->index < this->pool->used_end; }

		private:
			void Settle()
			{
				while (this->index < this->pool->used_end && !IsWanted(this->pool->slots[this->index])) this->index++;
			}

			static bool IsWanted(const Titem *item)
			{
				if (item == nullptr) return false;
				if constexpr (requires { T::IsExpected(item); }) return T::IsExpected(item);
				return true;
			}

			const Pool *pool;
			size_t index;
		};

		Range(const Pool *pool, size_t from) : pool(pool), from(from) {}
		Iterator begin() const { return Iterator(this->pool, this->from); }
		std::nullptr_t end() const { return nullptr; }

	private:
		const Pool *pool;
		size_t from;
	};

	/** Base of the pool's objects. A class derived further can offer IsExpected(item) to be iterated on its own. */
	template <Pool *pool>
	struct PoolItem {
		Tindex index{}; ///< known once the constructor has ended

		template <class T = Titem, class... Args>
		static T *Create(Args &&...args)
		{
			return pool->template Create<T>(std::forward<Args>(args)...);
		}
		template <class T = Titem, class... Args>
		static T *CreateAt(size_t index, Args &&...args)
		{
			return pool->template CreateAt<T>(index, std::forward<Args>(args)...);
		}
		void Destroy() { pool->Destroy(static_cast<Titem *>(this)); }

		static Titem *Get(size_t index) { return pool->Get(index); }
		static Titem *GetIfValid(size_t index) { return pool->IsValidID(index) ? pool->Get(index) : nullptr; }
		static bool IsValidID(size_t index) { return pool->IsValidID(index); }
		static bool CanAllocateItem(size_t n = 1) { return pool->CanAllocate(n); }
		static size_t GetNumItems() { return pool->GetNumItems(); }
		static size_t GetPoolSize() { return pool->GetPoolSize(); }
		static bool CleaningPool() { return pool->CleaningPool(); }
		static Range<Titem> Iterate(size_t from = 0) { return Range<Titem>(pool, from); }

		/** Called after an object has left its slot, unless the whole pool is emptied. */
		static void PostDestructor(size_t) {}
	};

private:
	template <class T, class... Args>
	T *Place(size_t index, Args &&...args)
	{
		if (index >= this->slots.size()) this->ResizeFor(index);
		T *item;
		if constexpr (recycle) {
			static_assert(sizeof(T) == sizeof(Titem), "recycled memory fits one class only");
			item = new (this->TakeMemory()) T(std::forward<Args>(args)...);
		} else {
			item = new T(std::forward<Args>(args)...);
		}
		item->index = static_cast<Tindex>(index);
		this->slots[index] = item;
		this->used_end = std::max(this->used_end, index + 1);
		this->item_count++;
		return item;
	}

	void ResizeFor(size_t index) { this->slots.resize(std::min(max_size, Align(index + 1, growth_step))); }

	void *TakeMemory()
	{
		if (this->free_cache.empty()) return ::operator new (sizeof(Titem), std::align_val_t{alignof(Titem)});
		void *memory = this->free_cache.back();
		this->free_cache.pop_back();
		return memory;
	}

	const char *name;
	std::vector<Titem *> slots;
	size_t lowest_free = 0; ///< no slot below it is free
	size_t used_end = 0;    ///< all slots from here on are empty
	size_t item_count = 0;
	bool is_cleaning = false;
	std::vector<void *> free_cache;
};
