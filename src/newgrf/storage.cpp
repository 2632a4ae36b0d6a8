/** Keeping track of what add-ons have stored since the last command or tick. */
#include "newgrf/storage.h"

#include <algorithm>
#include <utility>
#include <vector>

TemporaryStorageArray _temp_store;

/** In the order of their first change. */
static std::vector<BaseStorageArray *> _changed_storage_arrays;

static bool _tick_is_running;
static bool _is_question_local;

void AddChangedStorage(BaseStorageArray *storage)
{
	const auto known = std::find(_changed_storage_arrays.begin(), _changed_storage_arrays.end(), storage);
	if (known == _changed_storage_arrays.end()) _changed_storage_arrays.push_back(storage);
}

void RemoveChangedStorage(BaseStorageArray *storage) { std::erase(_changed_storage_arrays, storage); }

void ClearStorageChanges(bool keep_changes)
{
	for (BaseStorageArray *storage : _changed_storage_arrays) storage->ClearChanges(keep_changes);
	_changed_storage_arrays.clear();
}

StoringTick::StoringTick()
{
	ClearStorageChanges(false);
	_tick_is_running = true;
}

StoringTick::~StoringTick()
{
	ClearStorageChanges(true);
	_tick_is_running = false;
}

void SettleStorageBeforeCommand() { ClearStorageChanges(_tick_is_running); }

LocalQuestion::LocalQuestion() : is_inner(std::exchange(_is_question_local, true)) {}

LocalQuestion::~LocalQuestion()
{
	_temp_store.storage = this->registers;
	_is_question_local = this->is_inner;
}

void PersistentStorageArray::Store(unsigned pos, int32_t value)
{
	if (_is_question_local || pos >= SIZE || this->storage[pos] == value) return;

	if (this->prev_storage == nullptr) {
		this->prev_storage = std::make_unique<Values>(this->storage);
		AddChangedStorage(this);
	}
	this->storage[pos] = value;
}

void PersistentStorageArray::ClearChanges(bool keep_changes)
{
	if (!keep_changes && this->prev_storage != nullptr) this->storage = *this->prev_storage;
	this->prev_storage.reset();
}

void TemporaryStorageArray::Store(unsigned pos, int32_t value)
{
	if (pos >= SIZE) return;
	this->storage[pos] = value;
	AddChangedStorage(this);
}

void TemporaryStorageArray::ClearChanges(bool) { this->storage.fill(0); }
