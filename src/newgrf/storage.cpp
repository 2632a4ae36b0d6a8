/** Keeping track of what add-ons have stored since the last command or tick. */
#include "newgrf/storage.h"

#include <algorithm>
#include <utility>
#include <vector>

TemporaryStorageArray _temp_store;

/** In the order of their first change. */
static std::vector<BaseStorageArray *> _changed_storage_arrays;

static bool _tick_is_running;

namespace {

/** What a register held before a local question changed it. */
struct ReplacedValue {
	unsigned pos;
	int32_t value;
};

} // namespace

/** Those of all local questions that are asked just now; the innermost one's are the last. */
static std::vector<ReplacedValue> _replaced_values;

static constexpr size_t NO_QUESTION = SIZE_MAX;
/** Where those of the innermost local question begin. */
static size_t _local_question = NO_QUESTION;

static void AddChangedStorage(BaseStorageArray *storage)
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

StoringCommand::StoringCommand() { ClearStorageChanges(_tick_is_running); }

StoringCommand::~StoringCommand()
{
	if (!_tick_is_running) return;
	_temp_store.storage = this->registers;
	AddChangedStorage(&_temp_store);
}

LocalQuestion::LocalQuestion() : outer(std::exchange(_local_question, _replaced_values.size())) {}

LocalQuestion::~LocalQuestion()
{
	for (; _replaced_values.size() > _local_question; _replaced_values.pop_back()) {
		const ReplacedValue &replaced = _replaced_values.back();
		_temp_store.storage[replaced.pos] = replaced.value;
	}
	_local_question = this->outer;
}

void PersistentStorageArray::Store(unsigned pos, int32_t value)
{
	if (_local_question != NO_QUESTION || pos >= SIZE || this->storage[pos] == value) return;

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

/** Only a register's first change counts. */
static void KeepReplacedValue(unsigned pos, int32_t value)
{
	const auto first = _replaced_values.begin() + static_cast<ptrdiff_t>(_local_question);
	const auto is_same = [pos](const ReplacedValue &replaced) { return replaced.pos == pos; };
	if (std::none_of(first, _replaced_values.end(), is_same)) _replaced_values.push_back({pos, value});
}

void TemporaryStorageArray::Store(unsigned pos, int32_t value)
{
	if (pos >= SIZE) return;
	if (_local_question != NO_QUESTION) KeepReplacedValue(pos, this->storage[pos]);
	this->storage[pos] = value;
	AddChangedStorage(this);
}

void TemporaryStorageArray::ClearChanges(bool) { this->storage.fill(0); }
