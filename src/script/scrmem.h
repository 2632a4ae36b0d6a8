/**
 * Memory of the script engine.
 *
 * Every byte of an engine goes through the three functions below and is booked on the account of the engine at work, so
 * that a greedy script is stopped and a closed engine can be shown to have given everything back.
 */
#pragma once

#include <cstddef>
#include <memory>
#include <new>
#include <utility>
#include <vector>

#include "script/scrlimits.h"

/** What one engine holds, and the alarm that its execution loop looks at before each instruction. */
struct ScrAccount {
	ptrdiff_t memory_used = 0;
	ptrdiff_t most_memory_used = 0; ///< until now
	int32_t memory_limit = SCR_MAX_MEMORY;
	bool alarm = false; ///< too much memory is held, work is to be charged, or an exception waits (ScrSharedState)
	int64_t work = 0;   ///< instructions that could have been executed instead
	int64_t delay = 0;  ///< more of them, which count only where the script can't be suspended

	/**
	 * Books that so many values or links were touched at once. A single instruction can move millions of them: it then
	 * counts as many, or a script could hold up the program for hours. Small objects are free. Whatever goes through
	 * something that a script can make as long as it likes says so here.
	 */
	void Charge(size_t values)
	{
		constexpr size_t FREE = 100;
		constexpr size_t IN_AN_INSTRUCTION = 4;
		if (values < FREE) [[likely]] {
			this->Delay(values / IN_AN_INSTRUCTION);
			return;
		}
		this->work += static_cast<int64_t>(values / IN_AN_INSTRUCTION);
		this->alarm = true;
	}

	/** The same for a text that is read byte by byte. Copying and comparing texts takes a quarter of that. */
	void ChargeText(size_t bytes) { this->Charge(bytes / 4); }

	/**
	 * Books how long something takes, as the number of instructions that may last as long: 12 nanoseconds each on a PC,
	 * ten times what they need. A script's budget doesn't notice. But where nobody can suspend the script, it ends when
	 * it has held up the game for a quarter of a second, whatever it did.
	 */
	void Delay(int64_t instructions)
	{
		constexpr int64_t WORTH_A_LOOK = 100'000;
		this->delay += instructions;
		if (this->delay > WORTH_A_LOOK) this->alarm = true;
	}

	/** Whether so many bytes more stay within the limit. Ask before building anything large. */
	bool CanTake(size_t bytes) const
	{
		return bytes <= static_cast<size_t>(this->memory_limit) &&
			   this->memory_used + static_cast<ptrdiff_t>(bytes) <= this->memory_limit;
	}
};

/** The account of the engine at work; never null. */
extern ScrAccount *_scr_account;

/** Books on an engine's account until the end of the block. Stands at the top of every way into an engine. */
class ScrAccountScope {
public:
	explicit ScrAccountScope(ScrAccount &account) : previous(std::exchange(_scr_account, &account)) {}
	~ScrAccountScope() { _scr_account = this->previous; }
	ScrAccountScope(const ScrAccountScope &) = delete;
	ScrAccountScope &operator=(const ScrAccountScope &) = delete;

private:
	ScrAccount *previous;
};

/* They never fail: when the machine has no memory left, the program ends with a message. */
void *scr_vm_malloc(size_t size);
void *scr_vm_realloc(void *block, size_t old_size, size_t size);
void scr_vm_free(void *block, size_t size);

/** The bytes that all engines hold together. */
size_t ScrMemoryInUse();

/** Lets standard containers take their memory from the engine. */
template <class T>
struct ScrAllocator {
	using value_type = T;
	ScrAllocator() = default;
	template <class U>
	ScrAllocator(const ScrAllocator<U> &)
	{
	}
	T *allocate(size_t n) { return static_cast<T *>(scr_vm_malloc(n * sizeof(T))); }
	void deallocate(T *block, size_t n) { scr_vm_free(block, n * sizeof(T)); }
	bool operator==(const ScrAllocator &) const = default;
};

/** The engine's growable array. */
template <class T>
using scrvector = std::vector<T, ScrAllocator<T>>;

/** Creates an object in the engine's memory; `extra` bytes follow it in the same block. */
template <class T, class... Args>
T *ScrNew(size_t extra, Args &&...args)
{
	return new (scr_vm_malloc(sizeof(T) + extra)) T(std::forward<Args>(args)...);
}

/** Destroys what ScrNew created with as many extra bytes. */
template <class T>
void ScrDelete(T *object, size_t extra = 0)
{
	object->~T();
	scr_vm_free(object, sizeof(T) + extra);
}

/** Owns an object that ScrNew created without extra bytes. */
struct ScrDeleter {
	template <class T>
	void operator()(T *object) const
	{
		ScrDelete(object);
	}
};
template <class T>
using ScrOwned = std::unique_ptr<T, ScrDeleter>;
