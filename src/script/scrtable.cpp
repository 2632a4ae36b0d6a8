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
	this->AllocNodes(count);
}

ScrTable::~ScrTable()
{
	this->SetDelegate(nullptr);
	FreeNodes(std::exchange(this->nodes, nullptr), this->node_count);
}

/** Goes on with a long search. Keys made to collide have chains of thousands. */
ScrTableNode *ScrTable::FindFar(ScrTableNode *node, const tagScrObject &key) const
{
	size_t links = 0;
	for (; node != nullptr && !node->key.IsSame(key); node = node->next) links++;
	this->_shared_state->_account.Charge(links);
	return node;
}

void ScrTable::AllocNodes(int32_t count)
{
	this->_shared_state->_account.Charge(2 * count);
	this->nodes = static_cast<ScrTableNode *>(scr_vm_malloc(count * sizeof(ScrTableNode)));
	std::uninitialized_default_construct_n(this->nodes, count);
	this->node_count = count;
	this->first_free = &this->nodes[count - 1];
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
	return this->Set(key, value) || this->Insert(key, value);
}

/** Adds a key that the table lacks. */
bool ScrTable::Insert(const ScrObjectPtr &key, const ScrObjectPtr &value)
{
	/* A free node for the key: its main position, unless that is taken. */
	ScrTableNode *const main = this->MainPosition(key);
	ScrTableNode *const free = this->first_free;
	ScrTableNode *node = main;
	ScrTableNode *previous = nullptr; // of the key that had to go
	if (!main->key.IsNull()) {
		ScrTableNode *other = this->MainPosition(main->key);
		if (free < main && other != main) {
			/* The key there belongs elsewhere: it moves to the free node. */
			size_t links = 0;
			for (previous = other; previous->next != main; previous = previous->next) links++;
			this->_shared_state->_account.Charge(links);
			MoveKey(previous, main, free);
		} else {
			free->next = std::exchange(main->next, free);
			node = free;
		}
	}
	node->key = key;

	while (!this->first_free->key.IsNull() || this->first_free->next != nullptr) {
		if (this->first_free == this->nodes) {
			/* No free node is left for the next collision. The key moves with the others, without its value. */
			const ScrObjectPtr held_key = key;
			const ScrObjectPtr held_value = value;
			if (this->Rehash(true)) return this->NewSlot(held_key, held_value);

			/* A script may try this again and again; otherwise the search is made once for all keys. */
			this->_shared_state->_account.Charge(free - this->nodes);
			node->key.Null();
			if (previous != nullptr) {
				MoveKey(previous, free, main);
			} else if (node != main) {
				main->next = std::exchange(node->next, nullptr);
			}
			this->first_free = free;
			return false;
		}
		this->first_free--;
	}
	node->value = value;
	this->used_count++;
	return true;
}

/** False when the new nodes would go beyond a limit; nothing has changed then. */
bool ScrTable::Rehash(bool forced)
{
	int32_t size = this->node_count;
	if (this->used_count >= this->node_count - this->node_count / 4) {
		size *= 2;
		if (this->used_count >= SCR_MAX_ELEMENTS) return false;
		if (!this->_shared_state->_account.CanTake(size * sizeof(ScrTableNode))) return false;
	} else if (this->used_count <= this->node_count / 4 && this->node_count > 4) {
		size /= 2;
	} else if (!forced) {
		return true;
	}

	ScrTableNode *old_nodes = this->nodes;
	const int32_t old_count = this->node_count;
	this->_shared_state->_account.Delay(4 * this->used_count); // the keys lie far apart
	this->AllocNodes(size);
	this->used_count = 0;
	for (int32_t i = 0; i < old_count; i++) {
		if (!old_nodes[i].key.IsNull()) this->Insert(old_nodes[i].key, old_nodes[i].value);
	}
	FreeNodes(old_nodes, old_count);
	return true;
}

void ScrTable::Remove(const tagScrObject &key)
{
	ScrTableNode *node = key.IsNull() ? nullptr : this->Find(key);
	if (node == nullptr) return;
	/* The last references go when the table is in order again. */
	const ScrObjectPtr old_key = std::move(node->key);
	const ScrObjectPtr old_value = std::move(node->value);
	this->used_count--;
	this->Rehash(false);
}

int32_t ScrTable::Next(bool want_weak_refs, const tagScrObject &position, ScrObjectPtr &key, ScrObjectPtr &value) const
{
	const int32_t first = std::max(0, TranslateIndex(position));
	int32_t i = first;
	while (i < this->node_count && this->nodes[i].key.IsNull()) i++;
	this->_shared_state->_account.Charge(i - first);
	if (i >= this->node_count) return -1;
	key = this->nodes[i].key;
	value = want_weak_refs ? this->nodes[i].value : ScrRealValue(this->nodes[i].value);
	return i + 1;
}

ScrTable *ScrTable::Clone() const
{
	this->_shared_state->_account.Delay(this->node_count); // what they hold may lie far apart
	/* As many keys fit into as many nodes, so the copy never has to grow. */
	ScrTable *clone = Create(this->_shared_state, this->node_count);
	for (int32_t i = 0; i < this->node_count; i++) {
		if (!this->nodes[i].key.IsNull()) clone->Insert(this->nodes[i].key, this->nodes[i].value);
	}
	clone->SetDelegate(this->delegate);
	return clone;
}

void ScrTable::_ClearNodes()
{
	for (int32_t i = 0; i < this->node_count; i++) {
		this->nodes[i].key.Null();
		this->nodes[i].value.Null();
	}
}

void ScrTable::Clear()
{
	this->_ClearNodes();
	this->used_count = 0;
	this->Rehash(true);
}

void ScrTable::Finalize()
{
	this->_ClearNodes();
	this->SetDelegate(nullptr);
}

void ScrTable::MarkReferences(ScrMarkChain &chain)
{
	if (this->delegate != nullptr) this->delegate->Mark(chain);
	for (int32_t i = 0; i < this->node_count; i++) {
		ScrSharedState::MarkObject(this->nodes[i].key, chain);
		ScrSharedState::MarkObject(this->nodes[i].value, chain);
	}
}
