/**
 * Tables: the hash tables behind script tables, class members, delegates and the engine's own maps.
 *
 * All keys lie in one array of nodes, a power of two of them, and keys that collide are chained through it. An
 * iteration visits the nodes in order; so hash, growth and the place a colliding key takes decide what scripts see, and
 * must stay as they are. Invariant: every key is reached from its main position, and `first_free` is a free node.
 */
#pragma once

#include "script/scrstring.h"

struct ScrTableNode {
	ScrObjectPtr value;
	ScrObjectPtr key; ///< null in an empty node, which may still be a link of a chain
	ScrTableNode *next = nullptr;
};

/** The hash of a key in tables and in the host's list of references. */
inline uint32_t ScrHashKey(const tagScrObject &key)
{
	if (key.type == SCRT_STRING) [[likely]]
		return key.String()->Hash();
	switch (key.type) {
		case SCRT_INTEGER:
		case SCRT_BOOL: return static_cast<uint32_t>(key.Integer());
		case SCRT_FLOAT: return static_cast<uint32_t>(ScrTruncate(key.Float()));
		case SCRT_USERPOINTER: return static_cast<uint32_t>(key.word >> 3);
		default: return static_cast<uint32_t>(ScrOrderOf(key));
	}
}

class ScrTable final : public ScrDelegable {
public:
	static constexpr tagScrObjectType TYPE = SCRT_TABLE;

	static ScrTable *Create(ScrSharedState *shared_state, int32_t initial_size = 0);
	explicit ScrTable(ScrSharedState *shared_state, int32_t initial_size);
	~ScrTable() override;
	void Release() override { ScrDelete(this); }
	void MarkReferences(ScrMarkChain &chain) override;
	void Finalize() override;

	/** Reads a key's value, the target in place of a weak reference. */
	bool Get(const tagScrObject &key, ScrObjectPtr &value) const
	{
		if (key.IsNull()) return false;
		const ScrTableNode *node = this->Find(key);
		if (node == nullptr) return false;
		value = ScrRealValue(node->value);
		return true;
	}

	/** Changes the value of a key that is there. */
	bool Set(const tagScrObject &key, const tagScrObject &value)
	{
		ScrTableNode *node = this->Find(key);
		if (node == nullptr) return false;
		node->value = value;
		return true;
	}

	/** Sets a key's value, adding the key if need be. False when the table would grow beyond a limit. */
	bool NewSlot(const ScrObjectPtr &key, const ScrObjectPtr &value);

	void Remove(const tagScrObject &key);
	void Clear();
	ScrTable *Clone() const;

	/** One step of an iteration: returns the next position, or -1 at the end. */
	int32_t Next(bool want_weak_refs, const tagScrObject &position, ScrObjectPtr &key, ScrObjectPtr &value) const;

	int32_t CountUsed() const { return this->used_count; }

	/** The node of a key that is not null, or null. */
	ScrTableNode *Find(const tagScrObject &key) const
	{
		size_t links = 0;
		for (ScrTableNode *node = this->MainPosition(key); node != nullptr; node = node->next) {
			if (node->key.IsSame(key)) return node;
			if (++links == LONG_CHAIN) return this->FindFar(node->next, key);
		}
		return nullptr;
	}

	ScrTableNode *first_free = nullptr;
	ScrTableNode *nodes = nullptr;
	int32_t node_count = 0;
	int32_t used_count = 0;

private:
	static constexpr size_t LONG_CHAIN = 100;
	ScrTableNode *FindFar(ScrTableNode *node, const tagScrObject &key) const;

	ScrTableNode *MainPosition(const tagScrObject &key) const
	{
		return &this->nodes[ScrHashKey(key) & static_cast<uint32_t>(this->node_count - 1)];
	}
	void AllocNodes(int32_t count);
	static void FreeNodes(ScrTableNode *nodes, int32_t count);
	static void MoveKey(ScrTableNode *previous, ScrTableNode *from, ScrTableNode *to);
	bool Insert(const ScrObjectPtr &key, const ScrObjectPtr &value);
	bool Rehash(bool forced);
	void _ClearNodes();
};
