/*
 * Keeps what the virtual machines of one engine share: names, default delegates, the registry, the
 * objects that the host holds, and the chain of all collectable objects. Init has to come first,
 * as the lookup of metamethods relies on the map it fills. Objects normally go when their
 * reference count ends; CollectGarbage finds those in cycles by marking from the shared tables,
 * the root machine and the host's RefTable, then finalizes what was not reached. The destructor
 * empties the roots in turn and leaves the rest to ReleaseEverything. Exceptions from release
 * hooks are kept aside on the way and thrown later by RethrowKept.
 */
#include "script/scrstate.h"

#include <algorithm>

#include "script/scrbaselib.h"
#include "script/scrtable.h"

namespace {

/* In the order of ScrMetaMethod. */
constexpr const char *METAMETHOD_NAMES[] = {"_add", "_sub", "_mul", "_div", "_unm", "_modulo", "_set", "_get",
	"_typeof", "_nexti", "_cmp", "_call", "_cloned", "_newslot", "_delslot", "_tostring", "_newmember", "_inherited"};
// This checks the number of names but not their order: two swapped names would still compile and
// give scripts the wrong metamethod.
static_assert(std::size(METAMETHOD_NAMES) == SCR_MT_COUNT);

constexpr const char *TYPE_NAMES[] = {"null", "table", "array", "closure", "string", "userdata", "integer", "float",
	"userpointer", "function", "generator", "thread", "class", "instance", "bool"};

} // namespace

/* ---- The host's references ---- */

void RefTable::AllocNodes(size_t count)
{
	// There are as many buckets as nodes, and the count must be a power of two because Bucket uses
	// it as a mask. Pointers to earlier nodes are invalid from here on.
	this->_ref_nodes = scrvector<RefNode>(count);
	this->_ref_buckets.assign(count, nullptr);
	// Writing i + 1 < count keeps a count of 0 harmless, where count - 1 would wrap around.
	for (size_t i = 0; i + 1 < count; i++) this->_ref_nodes[i].next = &this->_ref_nodes[i + 1];
	this->_ref_free_list = this->_ref_nodes.data();
	this->_ref_used_count = 0;
}

RefTable::RefNode **RefTable::Bucket(const tagScrObject &value)
{
	// With 8 buckets the mask is 7, so a hash of 29 leads to bucket 5.
	return &this->_ref_buckets[ScrHashKey(value) & (this->_ref_buckets.size() - 1)];
}

RefTable::RefNode *RefTable::Insert(const tagScrObject &value)
{
	RefNode **bucket = this->Bucket(value);
	// The free list must not be empty; Get sees to that by growing the table first. The node
	// leaves that list before its next pointer is reused for the bucket.
	RefNode *node = std::exchange(this->_ref_free_list, this->_ref_free_list->next);
	node->value = value;
	node->next = std::exchange(*bucket, node);
	this->_ref_used_count++;
	return node;
}

void RefTable::Resize(size_t count)
{
	// The old nodes hold their objects until the end of this method, so none is freed while it
	// moves to the new table.
	scrvector<RefNode> old = std::move(this->_ref_nodes);
	this->AllocNodes(count);
	for (const RefNode &node : old) {
		// A null value marks a node that is not in use. Insert leaves the count alone, so it is
		// carried over here.
		if (!node.value.IsNull()) this->Insert(node.value)->count = node.count;
	}
}

// Finds the node of a value and, for unlinking it, its bucket and predecessor; previous is null
// when the node comes first. With add, a missing value gets a node whose count AddRef then raises.
RefTable::RefNode *RefTable::Get(const tagScrObject &value, RefNode **&bucket, RefNode *&previous, bool add)
{
	bucket = this->Bucket(value);
	previous = nullptr;
	for (RefNode *node = *bucket; node != nullptr; node = node->next) {
		if (node->value.IsSame(value)) return node;
		previous = node;
	}
	if (!add) return nullptr;

	// A full table doubles, say from 8 nodes to 16. That replaces the buckets, so the one found
	// above must be looked up again.
	if (this->_ref_used_count == this->_ref_nodes.size()) this->Resize(this->_ref_nodes.size() * 2);
	bucket = this->Bucket(value);
	previous = nullptr;
	return this->Insert(value);
}

void RefTable::AddRef(const tagScrObject &value)
{
	RefNode **bucket;
	RefNode *previous;
	this->Get(value, bucket, previous, true)->count++;
}

bool RefTable::Release(const tagScrObject &value)
{
	RefNode **bucket;
	RefNode *previous;
	RefNode *node = this->Get(value, bucket, previous, false);
	// An unknown value and one with references left both answer false; true means that the last
	// reference has gone.
	if (node == nullptr || --node->count != 0) return false;

	/* The object goes last, when the table is in order again. */
	const ScrObjectPtr held = std::move(node->value);
	(previous != nullptr ? previous->next : *bucket) = node->next;
	node->next = std::exchange(this->_ref_free_list, node);
	this->_ref_used_count--;
	return true;
}

void RefTable::Mark(ScrMarkChain &chain)
{
	// Unused nodes need no test, since MarkObject passes over null.
	for (const RefNode &node : this->_ref_nodes) ScrSharedState::MarkObject(node.value, chain);
}

void RefTable::Finalize()
{
	// Nodes stay linked in their buckets with null values, which is enough because only the
	// destructor calls this.
	for (RefNode &node : this->_ref_nodes) node.value.Null();
}

/* ---- The shared state ---- */

void ScrSharedState::Init()
{
	this->_metamethod_map = ScrTable::Create(this, SCR_MT_COUNT - 1);
	for (const char *name : TYPE_NAMES) this->_type_names.push_back(ScrString::Create(this, name));
	for (const char *name : METAMETHOD_NAMES) {
		this->_metamethod_names.push_back(ScrString::Create(this, name));
		// Maps each name to its position: after the first push the size is 1, so "_add" gets 0.
		this->_metamethod_map.Table()->NewSlot(
			this->_metamethod_names.back(), static_cast<int32_t>(this->_metamethod_names.size()) - 1);
	}
	this->_constructor_name = ScrString::Create(this, "constructor");
	this->_registry = ScrTable::Create(this);
	this->_const_table = ScrTable::Create(this);

	this->_table_default_delegate = CreateDefaultDelegate(this, _table_default_delegate_funcz);
	this->_array_default_delegate = CreateDefaultDelegate(this, _array_default_delegate_funcz);
	this->_string_default_delegate = CreateDefaultDelegate(this, _string_default_delegate_funcz);
	this->_number_default_delegate = CreateDefaultDelegate(this, _number_default_delegate_funcz);
	this->_closure_default_delegate = CreateDefaultDelegate(this, _closure_default_delegate_funcz);
	this->_generator_default_delegate = CreateDefaultDelegate(this, _generator_default_delegate_funcz);
	this->_thread_default_delegate = CreateDefaultDelegate(this, _thread_default_delegate_funcz);
	this->_class_default_delegate = CreateDefaultDelegate(this, _class_default_delegate_funcz);
	this->_instance_default_delegate = CreateDefaultDelegate(this, _instance_default_delegate_funcz);
	this->_weakref_default_delegate = CreateDefaultDelegate(this, _weakref_default_delegate_funcz);
}

ScrSharedState::~ScrSharedState()
{
	const ScrAccountScope scope(this->_account);
	// Set before anything is released: from now on CallReleaseHook drops what a hook throws, as a
	// destructor has nobody to hand it to.
	this->_closing = true;
	this->_constructor_name.Null();
	for (ScrObjectPtr *table : {&this->_registry, &this->_const_table, &this->_metamethod_map}) {
		// Emptying a table before letting go of it also breaks cycles, such as a registry that
		// contains itself. The null test covers a state that was not fully set up.
		if (!table->IsNull()) table->Table()->Finalize();
	}
	this->_registry.Null();
	this->_const_table.Null();
	this->_metamethod_map.Null();
	while (!this->_type_names.empty()) this->_type_names.pop_back();

	if (!this->_root_vm.IsNull()) this->_root_vm.Collectable()->Finalize();
	this->_root_vm.Null();
	for (ScrObjectPtr *delegate : {&this->_table_default_delegate, &this->_array_default_delegate,
			 &this->_string_default_delegate, &this->_number_default_delegate, &this->_closure_default_delegate,
			 &this->_generator_default_delegate, &this->_thread_default_delegate, &this->_class_default_delegate,
			 &this->_instance_default_delegate, &this->_weakref_default_delegate}) {
		delegate->Null();
	}
	this->_ref_table.Finalize();
	// What is still chained now is in a cycle or held from outside.
	this->ReleaseEverything();
	this->_metamethod_names.clear();
}

// Gives a buffer of at least that size. There is one for all callers: the next call may replace
// it, and its content is not carried over.
char *ScrSharedState::GetScratchPad(int32_t size)
{
	if (size <= 0) return this->_scratch_pad.data();
	const size_t wanted = static_cast<size_t>(size);
	if (this->_scratch_pad.size() < wanted) {
		// Half as much again is added, so that slowly growing requests don't allocate each time:
		// 100 gives 150.
		this->_scratch_pad = scrvector<char>(wanted + wanted / 2);
	} else if (this->_scratch_pad.size() >= wanted * 32) {
		// A pad at least 32 times too large is halved, once per call: 6400 bytes become 3200 for a
		// request of 200, which still fits easily.
		this->_scratch_pad = scrvector<char>(this->_scratch_pad.size() / 2);
	}
	return this->_scratch_pad.data();
}

// Answers -1 for a name that is no string or belongs to no metamethod.
int32_t ScrSharedState::GetMetaMethodIdxByName(const tagScrObject &name) const
{
	if (name.type != SCRT_STRING) return -1;
	const ScrTableNode *node = this->_metamethod_map.Table()->Find(name);
	return node == nullptr ? -1 : node->value.Integer();
}

void ScrSharedState::CallReleaseHook(ScrReleaseHook hook, void *pointer, int32_t size)
{
	if (hook == nullptr) return;
	try {
		hook(pointer, size);
	} catch (...) {
		// The first exception is the one kept; later ones are dropped until it has been thrown.
		if (this->_closing || this->HasKept()) return;
		this->_kept_exception = std::current_exception();
		this->_account.alarm = true;
	}
}

// Something must have been kept, as std::rethrow_exception must not be given null. The exchange
// clears it first, so it is thrown just once.
void ScrSharedState::RethrowKept() { std::rethrow_exception(std::exchange(this->_kept_exception, nullptr)); }

/* ---- Garbage ---- */

void ScrSharedState::MarkObject(const tagScrObject &value, ScrMarkChain &chain)
{
	switch (value.type) {
		case SCRT_TABLE:
		case SCRT_ARRAY:
		case SCRT_USERDATA:
		case SCRT_CLOSURE:
		case SCRT_NATIVECLOSURE:
		case SCRT_GENERATOR:
		case SCRT_THREAD:
		case SCRT_CLASS:
		case SCRT_INSTANCE: value.Collectable()->Mark(chain); break;
		default: break;
	}
}

int32_t ScrSharedState::CollectGarbage(ScrVM *)
{
	ScrMarkChain chain;
	MarkObject(this->_root_vm, chain);
	this->_ref_table.Mark(chain);
	for (const ScrObjectPtr *root :
		{&this->_registry, &this->_const_table, &this->_metamethod_map, &this->_table_default_delegate,
			&this->_array_default_delegate, &this->_string_default_delegate, &this->_number_default_delegate,
			&this->_generator_default_delegate, &this->_thread_default_delegate, &this->_closure_default_delegate,
			&this->_class_default_delegate, &this->_instance_default_delegate, &this->_weakref_default_delegate}) {
		MarkObject(*root, chain);
	}
	while (chain.waiting != nullptr) {
		ScrCollectable *object = chain.waiting;
		// The object moves to the done chain before its references are marked, since these add to
		// the waiting chain. Working through a chain instead of recursing keeps deeply nested data
		// from using up the program's stack.
		ScrCollectable::RemoveFromChain(chain.waiting, object);
		ScrCollectable::AddToChain(chain.done, object);
		object->MarkReferences(chain);
	}

	/* What is left in the engine's chain can't be reached. Each object is held until the next one is, so that the way
	 * onwards never leads into a freed object. */
	int32_t found = 0;
	ScrCollectable *object = this->_chain_head;
	if (object != nullptr) object->AddReference();
	while (object != nullptr) {
		// Finalizing drops what the object refers to, which breaks its cycle. The next pointer is
		// read after that, as neighbours may have left the chain meanwhile.
		object->Finalize();
		ScrRefCounted::ReleaseWaiting();
		ScrCollectable *next = object->next;
		if (next != nullptr) next->AddReference();
		object->RemoveReference();
		ScrRefCounted::ReleaseWaiting();
		object = next;
		// Counts the objects visited; one that was freed along with an earlier one is not among
		// them.
		found++;
	}

	for (object = chain.done; object != nullptr; object = object->next) object->UnMark();
	/* Somebody outside still holds these, or a release hook has just made them. */
	while (this->_chain_head != nullptr) {
		object = this->_chain_head;
		ScrCollectable::RemoveFromChain(this->_chain_head, object);
		ScrCollectable::AddToChain(chain.done, object);
	}
	// The survivors, unmarked again, become the engine's chain for the next collection.
	this->_chain_head = chain.done;
	return found;
}

/** Frees all objects, those in cycles and those that somebody forgot to give back. */
void ScrSharedState::ReleaseEverything()
{
	// Every object gets an extra reference before the first is finalized, so none of them
	// disappears while the loop below walks the chain.
	for (ScrCollectable *object = this->_chain_head; object != nullptr; object = object->next) object->AddReference();
	for (ScrCollectable *object = this->_chain_head; object != nullptr;) {
		object->UnMark();
		object->Finalize();
		ScrRefCounted::ReleaseWaiting();
		ScrCollectable *next = object->next;
		object->RemoveReference();
		ScrRefCounted::ReleaseWaiting();
		object = next;
	}
	while (this->_chain_head != nullptr) {
		// Forcing the count to 1 makes the next line free the object, whoever still counts on it.
		// Such a holder must not touch it afterwards.
		this->_chain_head->ref_count = 1;
		this->_chain_head->RemoveReference();
		ScrRefCounted::ReleaseWaiting();
	}
}
