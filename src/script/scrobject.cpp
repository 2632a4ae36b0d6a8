/*
 * Carries objects from their last reference to their release, and links collectable ones into
 * chains. A count that falls to zero leads to Release, which may drop further references and so
 * recurse; beyond a fixed depth, objects join a queue that the outermost call empties. Weak
 * references and their targets point at each other without counting, so whichever goes first
 * clears the other's pointer. The depth and the queue are shared by all engines.
 */
#include "script/scrobject.h"

#include "script/scrmem.h"
#include "script/scrstate.h"
#include "script/scrtable.h"

namespace {

/* Releasing an object may release what only it refers to, and so on. That recursion keeps release hooks in order, but a
 * script can build chains longer than the program's stack: what lies deeper than this waits for the way back. */
constexpr int32_t MAX_RELEASE_DEPTH = 100;

int32_t _release_depth = 0;
ScrRefCounted *_first_waiting = nullptr;
ScrRefCounted *_last_waiting = nullptr;

struct TypeName {
	tagScrObjectType type;
	const char *name;
};

constexpr TypeName TYPE_NAMES[] = {
	{SCRT_NULL, "null"},
	{SCRT_INTEGER, "integer"},
	{SCRT_FLOAT, "float"},
	{SCRT_BOOL, "bool"},
	{SCRT_STRING, "string"},
	{SCRT_TABLE, "table"},
	{SCRT_ARRAY, "array"},
	{SCRT_USERDATA, "userdata"},
	{SCRT_CLOSURE, "function"},
	{SCRT_NATIVECLOSURE, "function"},
	{SCRT_GENERATOR, "generator"},
	{SCRT_USERPOINTER, "userdata"},
	{SCRT_THREAD, "thread"},
	{SCRT_FUNCPROTO, "function"},
	{SCRT_CLASS, "class"},
	{SCRT_INSTANCE, "instance"},
	{SCRT_WEAKREF, "weakref"},
};

} // namespace

// Compares only the raw type bits, so flags such as the one for reference counting make no
// difference.
const char *IdType2Name(uint32_t type)
{
	for (const TypeName &row : TYPE_NAMES) {
		if ((row.type & SCRT_RAW_MASK) == (type & SCRT_RAW_MASK)) return row.name;
	}
	return nullptr;
}

const char *GetTypeName(const tagScrObject &value) { return IdType2Name(value.type); }

// The object keeps a plain pointer: the caller must take a reference, or nothing will release a
// new weak reference.
ScrWeakRef *ScrRefCounted::GetWeakRef(tagScrObjectType type)
{
	if (this->weak_ref == nullptr) this->weak_ref = ScrNew<ScrWeakRef>(0, this, type);
	return this->weak_ref;
}

void ScrRefCounted::ReleaseUnreferenced()
{
	if (_release_depth >= MAX_RELEASE_DEPTH) {
		/* As good as gone: nobody may take it back through a weak reference. */
		if (this->weak_ref != nullptr) this->weak_ref->target = {};
		// This overwrites weak_ref, which shares its storage, so the weak reference had to be cut
		// off first.
		this->next_waiting = nullptr;
		(_first_waiting == nullptr ? _first_waiting : _last_waiting->next_waiting) = this;
		_last_waiting = this;
		return;
	}

	_release_depth++;
	this->Release();
	_release_depth--;
	if (_release_depth == 0 && _first_waiting != nullptr) ReleaseWaiting();
}

// In a chain of 250 objects, 100 are released by recursion and the 101st waits; from here it takes
// 99 more along, and the 201st waits in turn.
void ScrRefCounted::ReleaseWaiting()
{
	while (_first_waiting != nullptr) {
		ScrRefCounted *object = std::exchange(_first_waiting, _first_waiting->next_waiting);
		// The shared storage still holds the queue link, which the destructor would take for a
		// weak reference.
		object->weak_ref = nullptr;
		// Keeps the depth above zero, so that nested releases add to this queue instead of
		// starting another loop.
		_release_depth++;
		object->Release();
		_release_depth--;
	}
}

ScrWeakRef::ScrWeakRef(ScrRefCounted *target, tagScrObjectType type)
	: ScrRefCounted(target->number), target{type, reinterpret_cast<uintptr_t>(target)}
{
}

void ScrWeakRef::Release()
{
	if (this->target.IsRefCounted()) this->target.RefCounted()->weak_ref = nullptr;
	ScrDelete(this);
}

ScrCollectable::ScrCollectable(ScrSharedState *shared_state)
	: ScrRefCounted(shared_state->NextNumber()), _shared_state(shared_state)
{
	AddToChain(shared_state->_chain_head, this);
}

ScrCollectable::~ScrCollectable()
{
	/* A marked object lies in the chain of the collection, which goes on with it. */
	if (!this->IsMarked()) RemoveFromChain(this->_shared_state->_chain_head, this);
}

void ScrCollectable::AddToChain(ScrCollectable *&head, ScrCollectable *object)
{
	object->previous = nullptr;
	object->next = head;
	if (head != nullptr) head->previous = object;
	head = object;
}

// The object must lie in the chain of this head, which is overwritten when the object has no
// predecessor.
void ScrCollectable::RemoveFromChain(ScrCollectable *&head, ScrCollectable *object)
{
	(object->previous != nullptr ? object->previous->next : head) = object->next;
	if (object->next != nullptr) object->next->previous = object->previous;
	object->next = object->previous = nullptr;
}

void ScrCollectable::Mark(ScrMarkChain &chain)
{
	if (this->IsMarked()) return;
	// With this bit set the count can't fall to zero, so dropping references doesn't release a
	// marked object.
	this->ref_count |= MARK_FLAG;
	RemoveFromChain(this->_shared_state->_chain_head, this);
	AddToChain(chain.waiting, this);
}

bool ScrDelegable::SetDelegate(ScrTable *delegate)
{
	size_t links = 0;
	for (const ScrTable *table = delegate; table != nullptr; table = table->delegate, links++) {
		if (table == this) return false;
	}
	this->_shared_state->_account.Charge(links);
	// Taken before the old reference goes, or setting the same table again could release it.
	if (delegate != nullptr) delegate->AddReference();
	ScrTable *old = std::exchange(this->delegate, delegate);
	if (old != nullptr) old->RemoveReference();
	return true;
}

bool ScrDelegable::GetMetaMethod(ScrVM *, ScrMetaMethod metamethod, ScrObjectPtr &result)
{
	return this->delegate != nullptr && this->delegate->Get(this->_shared_state->_metamethod_names[metamethod], result);
}
