#include "script/scrtable.h"

#include <algorithm>

#include "script/scrstate.h"

ScrTable *ScrTable::Create(ScrSharedState *shared_state, int32_t initial_size)
{
	return ScrNew<ScrTable>(0, shared_state, initial_size);
}

ScrTable::ScrTable(ScrSharedState *shared_state, int32_t initial_size) : ScrDelegable(shared_state)
{
	int32_t count = 4;
	while (count < initial_size && count < SCR_MAX_ELEMENTS) count *= 2;
	AllocNodes(count);
}

ScrTable::~ScrTable()
{
	SetDelegate(nullptr);
	FreeNodes(std::exchange(_nodes, nullptr), _node_count);
}

/** Goes on with a long search. Keys made to collide have chains of thousands. */
ScrTableNode *ScrTable::FindFar(ScrTableNode *node, const tagScrObject &key) const
{
	size_t links = 0;
	for (; node != nullptr && !node->key.IsSame(key); node = node->next) links++;
	_shared_state->_account.Charge(links);
	return node;
}

void ScrTable::AllocNodes(int32_t count)
{
	_shared_state->_account.Charge(2 * count);
	_nodes = static_cast<ScrTableNode *>(scr_vm_malloc(count * sizeof(ScrTableNode)));
	std::uninitialized_default_construct_n(_nodes, count);
	_node_count = count;
	_first_free = &_nodes[count - 1];
}

void ScrTable::FreeNodes(ScrTableNode *nodes, int32_t count)
{
	for (int32_t i = 0; i < count; i++) {
		nodes[i].key.Null();
		nodes[i].value.Null();
	}
	scr_vm_free(nodes, count * sizeof(ScrTableNode));
}

/** Moves a key that collides with another to a node that is free; `previous` leads to it. */
void ScrTable::MoveKey(ScrTableNode *previous, ScrTableNode *from, ScrTableNode *to)
{
	previous->next = to;
	to->key = std::move(from->key);
	to->value = std::move(from->value);
	to->next = std::exchange(from->next, nullptr);
}

bool ScrTable::NewSlot(const ScrObjectPtr &key, const ScrObjectPtr &value)
{
	return Set(key, value) || Insert(key, value);
}

/** Adds a key that the table lacks. */
bool ScrTable::Insert(const ScrObjectPtr &key, const ScrObjectPtr &value)
{
	/* A free node for the key: its main position, unless that is taken. */
	ScrTableNode *const main = MainPosition(key);
	ScrTableNode *const free = _first_free;
	ScrTableNode *node = main;
	ScrTableNode *previous = nullptr; // of the key that had to go
	if (!main->key.IsNull()) {
		ScrTableNode *other = MainPosition(main->key);
		if (free < main && other != main) {
			/* The key there belongs elsewhere: it moves to the free node. */
			size_t links = 0;
			for (previous = other; previous->next != main; previous = previous->next) links++;
			_shared_state->_account.Charge(links);
			MoveKey(previous, main, free);
		} else {
			free->next = std::exchange(main->next, free);
			node = free;
		}
	}
	node->key = key;

	while (!_first_free->key.IsNull() || _first_free->next != nullptr) {
		if (_first_free == _nodes) {
			/* No free node is left for the next collision. The key moves with the others, without its value. */
			const ScrObjectPtr held_key = key;
			const ScrObjectPtr held_value = value;
			if (Rehash(true)) return NewSlot(held_key, held_value);

			/* A script may try this again and again; otherwise the search is made once for all keys. */
			_shared_state->_account.Charge(free - _nodes);
			node->key.Null();
			if (previous != nullptr) {
				MoveKey(previous, free, main);
			} else if (node != main) {
				main->next = std::exchange(node->next, nullptr);
			}
			_first_free = free;
			return false;
		}
		_first_free--;
	}
	node->value = value;
	_used_count++;
	return true;
}

/** False when the new nodes would go beyond a limit; nothing has changed then. */
bool ScrTable::Rehash(bool forced)
{
	int32_t size = _node_count;
	if (_used_count >= _node_count - _node_count / 4) {
		size *= 2;
		if (_used_count >= SCR_MAX_ELEMENTS) return false;
		if (!_shared_state->_account.CanTake(size * sizeof(ScrTableNode))) return false;
	} else if (_used_count <= _node_count / 4 && _node_count > 4) {
		size /= 2;
	} else if (!forced) {
		return true;
	}

	ScrTableNode *old_nodes = _nodes;
	const int32_t old_count = _node_count;
	_shared_state->_account.Delay(4 * _used_count); // the keys lie far apart
	AllocNodes(size);
	_used_count = 0;
	for (int32_t i = 0; i < old_count; i++) {
		if (!old_nodes[i].key.IsNull()) Insert(old_nodes[i].key, old_nodes[i].value);
	}
	FreeNodes(old_nodes, old_count);
	return true;
}

void ScrTable::Remove(const tagScrObject &key)
{
	ScrTableNode *node = key.IsNull() ? nullptr : Find(key);
	if (node == nullptr) return;
	/* The last references go when the table is in order again. */
	const ScrObjectPtr old_key = std::move(node->key);
	const ScrObjectPtr old_value = std::move(node->value);
	_used_count--;
	Rehash(false);
}

int32_t ScrTable::Next(bool want_weak_refs, const tagScrObject &position, ScrObjectPtr &key, ScrObjectPtr &value) const
{
	const int32_t first = std::max(0, TranslateIndex(position));
	int32_t i = first;
	while (i < _node_count && _nodes[i].key.IsNull()) i++;
	_shared_state->_account.Charge(i - first);
	if (i >= _node_count) return -1;
	key = _nodes[i].key;
	value = want_weak_refs ? _nodes[i].value : ScrRealValue(_nodes[i].value);
	return i + 1;
}

ScrTable *ScrTable::Clone() const
{
	_shared_state->_account.Delay(_node_count); // what they hold may lie far apart
	/* As many keys fit into as many nodes, so the copy never has to grow. */
	ScrTable *clone = Create(_shared_state, _node_count);
	for (int32_t i = 0; i < _node_count; i++) {
		if (!_nodes[i].key.IsNull()) clone->Insert(_nodes[i].key, _nodes[i].value);
	}
	clone->SetDelegate(_delegate);
	return clone;
}

void ScrTable::_ClearNodes()
{
	for (int32_t i = 0; i < _node_count; i++) {
		_nodes[i].key.Null();
		_nodes[i].value.Null();
	}
}

void ScrTable::Clear()
{
	_ClearNodes();
	_used_count = 0;
	Rehash(true);
}

void ScrTable::Finalize()
{
	_ClearNodes();
	SetDelegate(nullptr);
}

void ScrTable::MarkReferences(ScrMarkChain &chain)
{
	if (_delegate != nullptr) _delegate->Mark(chain);
	for (int32_t i = 0; i < _node_count; i++) {
		ScrSharedState::MarkObject(_nodes[i].key, chain);
		ScrSharedState::MarkObject(_nodes[i].value, chain);
	}
}
