/**
 * Numbers that add-ons store.
 *
 * What an add-on stores while a command is only tested must vanish again. Invariant: every array that differs from its
 * last confirmed state is known here, and is confirmed or set back with all others at the end of each command and tick.
 */
#pragma once

#include <array>
#include <cstddef>
#include <cstdint>
#include <memory>

struct BaseStorageArray {
	virtual ~BaseStorageArray() = default;
	/** Confirms what was stored since the last time, or sets it back. */
	virtual void ClearChanges(bool keep_changes) = 0;
	/** Places that do not exist are ignored. */
	virtual void Store(unsigned pos, int32_t value) = 0;
};

/** A storage that ends is forgotten. */
void RemoveChangedStorage(BaseStorageArray *storage);
/** Calls ClearChanges of all changed storages. */
void ClearStorageChanges(bool keep_changes);

/** Lives while a tick of the game runs: what add-ons store in it stays. Between ticks only windows ask them. */
class StoringTick {
public:
	StoringTick();
	~StoringTick();
	StoringTick(const StoringTick &) = delete;
	StoringTick &operator=(const StoringTick &) = delete;
};

/** Stays with the thing that it belongs to, and is saved with it. */
struct PersistentStorageArray final : BaseStorageArray {
	static constexpr unsigned SIZE = 16;
	using Values = std::array<int32_t, SIZE>;

	Values storage = {};
	std::unique_ptr<Values> prev_storage; ///< as confirmed last, while something has changed since

	PersistentStorageArray() = default;
	PersistentStorageArray(const PersistentStorageArray &) = delete;
	PersistentStorageArray &operator=(const PersistentStorageArray &) = delete;
	~PersistentStorageArray() override
	{
		if (this->prev_storage != nullptr) RemoveChangedStorage(this);
	}

	int32_t Get(unsigned pos) const { return pos < SIZE ? this->storage[pos] : 0; }
	void ClearChanges(bool keep_changes) override;
	void Store(unsigned pos, int32_t value) override;
};

/** Lasts until the end of the command or tick: add-ons hand values to themselves and to the game in it. */
struct TemporaryStorageArray final : BaseStorageArray {
	static constexpr unsigned SIZE = 0x110;
	using Values = std::array<int32_t, SIZE>;

	Values storage = {};

	int32_t Get(unsigned pos) const { return pos < SIZE ? this->storage[pos] : 0; }
	void ClearChanges(bool keep_changes) override;
	void Store(unsigned pos, int32_t value) override;
};

extern TemporaryStorageArray _temp_store;

/**
 * Lives while a command runs that was given here. What the running tick has stored before is confirmed; what windows
 * have stored between two ticks is set back. In a tick only the server may give a command, and afterwards its registers
 * are again what they are on all machines.
 */
class StoringCommand {
public:
	StoringCommand();
	~StoringCommand();
	StoringCommand(const StoringCommand &) = delete;
	StoringCommand &operator=(const StoringCommand &) = delete;

private:
	const TemporaryStorageArray::Values registers = _temp_store.storage;
};

/**
 * Lives while something is asked in the middle of a tick or command that not all machines ask, or that may find out
 * other things on each: for a picture, a sound, one player's news. What add-ons want to store for good is lost, and
 * then the registers are again what they are on all machines. It costs little: only what changes is put back.
 */
class LocalQuestion {
public:
	LocalQuestion();
	~LocalQuestion();
	LocalQuestion(const LocalQuestion &) = delete;
	LocalQuestion &operator=(const LocalQuestion &) = delete;

private:
	const size_t outer; ///< where the replaced values begin of the one that it lives in
};
