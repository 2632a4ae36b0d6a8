/*
 * Keeps a class as a table from names to encoded positions in two lists, and an instance as one
 * block with its own copy of the field values. NewSlot hands out the positions, and the lookups of
 * both types decode them with ScrMemberIndex. The first instance locks the class, because an
 * instance has room for just the fields known when it was made. Finalize cuts the references
 * early, so lookups first check that the members table is still there.
 */
#include "script/scrclass.h"

#include <algorithm>

#include "script/scrstate.h"
#include "script/scrtable.h"

ScrClass *ScrClass::Create(ScrSharedState *shared_state, ScrClass *base)
{
	return ScrNew<ScrClass>(0, shared_state, base);
}

ScrClass::ScrClass(ScrSharedState *shared_state, ScrClass *base) : ScrCollectable(shared_state), base(base)
{
	// The name table and both lists are copied together, so each inherited position leads to the
	// same member in the copies. A base with 3 fields and 2 methods costs 10.
	if (base != nullptr) {
		base->AddReference();
		shared_state->_account.Charge(2 * (base->default_values.size() + base->methods.size()));
		this->members = base->members->Clone();
		this->default_values = base->default_values;
		this->methods = base->methods;
		this->metamethods = base->metamethods;
	} else {
		this->members = ScrTable::Create(shared_state);
		this->metamethods.resize(SCR_MT_COUNT);
	}
	this->members->AddReference();
}

void ScrClass::Release()
{
	this->_shared_state->CallReleaseHook(this->release_hook, this->type_tag, 0);
	ScrDelete(this);
}

void ScrClass::Finalize()
{
	this->attributes.Null();
	{
		// The locals let go of the values at the end of the block, when the class's own lists are
		// already empty. Release hooks that run then do not meet a list in the middle of its
		// destruction.
		const scrvector<ScrClassMember> default_values = std::move(this->default_values);
		const scrvector<ScrClassMember> methods = std::move(this->methods);
		const scrvector<ScrObjectPtr> metamethods = std::move(this->metamethods);
		this->default_values.clear();
		this->methods.clear();
		this->metamethods.clear();
	}
	// The pointer is null before the reference goes, so a second Finalize, such as the one from
	// the destructor, gives nothing back twice.
	if (ScrTable *members = std::exchange(this->members, nullptr)) members->RemoveReference();
	if (ScrClass *base = std::exchange(this->base, nullptr)) base->RemoveReference();
}

void ScrClass::MarkReferences(ScrMarkChain &chain)
{
	if (this->members != nullptr) this->members->Mark(chain);
	if (this->base != nullptr) this->base->Mark(chain);
	ScrSharedState::MarkObject(this->attributes, chain);
	for (const scrvector<ScrClassMember> *members : {&this->default_values, &this->methods}) {
		for (const ScrClassMember &member : *members) {
			ScrSharedState::MarkObject(member.value, chain);
			ScrSharedState::MarkObject(member.attributes, chain);
		}
	}
	for (const ScrObjectPtr &metamethod : this->metamethods) ScrSharedState::MarkObject(metamethod, chain);
}

bool ScrClass::NewSlot(ScrSharedState *shared_state, const ScrObjectPtr &key, const ScrObjectPtr &value, bool is_static)
{
	if (this->locked || this->members == nullptr) return false;

	ScrObjectPtr stored;
	const bool is_member = this->members->Get(key, stored);
	const ScrMemberIndex index(stored);
	if (is_member && index.IsField()) {
		// An existing field stays a field whatever the new value is: even a function with a
		// metamethod's name becomes its default value.
		this->default_values[index.Position()].value = value;
		return true;
	}

	const bool is_function = value.type == SCRT_CLOSURE || value.type == SCRT_NATIVECLOSURE;
	if (is_function) {
		const int32_t metamethod = shared_state->GetMetaMethodIdxByName(key);
		if (metamethod != -1) {
			// Stored by number and not entered in the members table, so Get does not find it by
			// name.
			this->metamethods[metamethod] = value;
			return true;
		}
	}

	const bool is_method = is_function || is_static;
	if (is_method && is_member) {
		this->methods[index.Position()].value = value;
		return true;
	}
	scrvector<ScrClassMember> &list = is_method ? this->methods : this->default_values;
	// The index that push_back will fill. The sixth method gets position 5 and is stored as
	// 0x01000005, the sixth field as 0x02000005.
	const int32_t position = static_cast<int32_t>(list.size());
	if (position >= SCR_MAX_ELEMENTS) return false;
	// The table comes first: when it refuses the key, the list has not grown.
	if (!this->members->NewSlot(key, (is_method ? ScrMemberIndex::METHOD : ScrMemberIndex::FIELD) | position))
		return false;
	list.push_back({value, {}});
	return true;
}

// The pointer leads into a list, so it holds only until NewSlot adds to that list or Finalize
// empties it.
const ScrClassMember *ScrClass::FindMember(const tagScrObject &key) const
{
	if (this->members == nullptr || key.IsNull()) return nullptr;
	const ScrTableNode *node = this->members->Find(key);
	if (node == nullptr) return nullptr;
	const ScrMemberIndex index(node->value);
	return index.IsField() ? &this->default_values[index.Position()] : &this->methods[index.Position()];
}

bool ScrClass::Get(const tagScrObject &key, ScrObjectPtr &value) const
{
	if (this->members == nullptr || key.IsNull()) return false;
	const ScrTableNode *node = this->members->Find(key);
	if (node == nullptr) return false;
	const ScrMemberIndex index(node->value);
	value = index.IsField() ? ScrRealValue(this->default_values[index.Position()].value)
							: this->methods[index.Position()].value;
	return true;
}

int32_t ScrClass::Next(const tagScrObject &position, ScrObjectPtr &key, ScrObjectPtr &value) const
{
	if (this->members == nullptr) return -1;
	const int32_t next = this->members->Next(false, position, key, value);
	// The table yields the encoded position as the value; Get replaces it with the member's own.
	if (next != -1) this->Get(key, value);
	return next;
}

bool ScrClass::SetAttributes(const tagScrObject &key, const tagScrObject &value)
{
	ScrClassMember *member = const_cast<ScrClassMember *>(this->FindMember(key));
	if (member == nullptr) return false;
	member->attributes = value;
	return true;
}

bool ScrClass::GetAttributes(const tagScrObject &key, ScrObjectPtr &value) const
{
	const ScrClassMember *member = this->FindMember(key);
	if (member == nullptr) return false;
	value = member->attributes;
	return true;
}

ScrInstance *ScrClass::CreateInstance()
{
	// Stops at the first locked class, as its bases were locked along with it. A field added later
	// would get a position beyond the value_count of instances already made.
	for (ScrClass *locked = this; locked != nullptr && !locked->locked; locked = locked->base) locked->locked = true;
	return ScrInstance::Create(this->_shared_state, this);
}

ScrInstance::ScrInstance(ScrSharedState *shared_state, ScrClass *instance_class, int32_t block_size)
	: ScrDelegable(shared_state),
	  instance_class(instance_class),
	  value_count(static_cast<int32_t>(instance_class->default_values.size())),
	  block_size(block_size)
{
	this->instance_class->AddReference();
	shared_state->_account.Charge(this->value_count);
	// Borrowed: the reference to the class keeps the table alive. CallMetaMethod with a list of
	// arguments gives up on an object without a delegate, so instances need one.
	this->delegate = this->instance_class->members;
	ScrObjectPtr *value = this->Values();
	// The memory behind the object is raw, so the values are constructed in place. Afterwards
	// value points just past the last one, where the host's bytes begin.
	for (const ScrClassMember &member : this->instance_class->default_values) new (value++) ScrObjectPtr(member.value);
	if (this->instance_class->user_data_size != 0) this->user_pointer = value;
}

ScrInstance *ScrInstance::Create(ScrSharedState *shared_state, ScrClass *instance_class)
{
	const size_t values = instance_class->default_values.size() * sizeof(ScrObjectPtr);
	const int32_t block_size = static_cast<int32_t>(values) + instance_class->user_data_size;
	return ScrNew<ScrInstance>(block_size, shared_state, instance_class, block_size);
}

ScrInstance *ScrInstance::Clone()
{
	ScrInstance *clone = Create(this->_shared_state, this->instance_class);
	// The current values replace the defaults from Create. The host's bytes and the release hook
	// are not taken over.
	std::copy_n(this->Values(), this->value_count, clone->Values());
	return clone;
}

ScrInstance::~ScrInstance()
{
	if (this->instance_class != nullptr) this->Finalize();
	// Values constructed by hand are destroyed by hand. The count is the instance's own, because
	// the class may be gone by now.
	std::destroy_n(this->Values(), this->value_count);
}

void ScrInstance::Release()
{
	/* The hook sees a living instance, and may keep it by storing a reference. */
	this->AddReference();
	const ScrReleaseHook hook = this->release_hook;
	// While the state closes, the hook is taken off first, so an instance that it keeps does not
	// call it again.
	if (this->_shared_state->_closing) this->release_hook = nullptr;
	this->_shared_state->CallReleaseHook(hook, this->user_pointer, 0);
	// A count above zero means that the hook has kept the instance, which then lives on. The size
	// must be the one Create asked for.
	if (--this->ref_count == 0) ScrDelete(this, this->block_size);
}

void ScrInstance::Finalize()
{
	// Goes before the class, whose release can free the table it points to.
	this->delegate = nullptr;
	if (ScrClass *instance_class = std::exchange(this->instance_class, nullptr)) instance_class->RemoveReference();
	for (int32_t i = 0; i < this->value_count; i++) this->Values()[i].Null();
}

void ScrInstance::MarkReferences(ScrMarkChain &chain)
{
	if (this->instance_class != nullptr) this->instance_class->Mark(chain);
	for (int32_t i = 0; i < this->value_count; i++) ScrSharedState::MarkObject(this->Values()[i], chain);
}

bool ScrInstance::InstanceOf(const ScrClass *wanted) const
{
	size_t links = 0;
	const ScrClass *parent = this->instance_class;
	// For an instance of C, derived from B, derived from A, the search for A takes 2 links and
	// costs 4; an unrelated class takes 3 and costs 6.
	for (; parent != nullptr && parent != wanted; parent = parent->base) links++;
	this->_shared_state->_account.Charge(2 * links);
	return parent == wanted;
}

bool ScrInstance::GetMetaMethod(ScrVM *, ScrMetaMethod metamethod, ScrObjectPtr &result)
{
	if (this->instance_class == nullptr || this->instance_class->metamethods.empty() ||
		this->instance_class->metamethods[metamethod].IsNull())
		return false;
	result = this->instance_class->metamethods[metamethod];
	return true;
}

bool ScrInstance::Get(const tagScrObject &key, ScrObjectPtr &value) const
{
	if (this->instance_class == nullptr || this->instance_class->members == nullptr || key.IsNull()) return false;
	const ScrTableNode *node = this->instance_class->members->Find(key);
	if (node == nullptr) return false;
	const ScrMemberIndex index(node->value);
	value = index.IsField() ? ScrRealValue(this->Values()[index.Position()])
							: this->instance_class->methods[index.Position()].value;
	return true;
}

bool ScrInstance::Set(const tagScrObject &key, const tagScrObject &value)
{
	if (this->instance_class == nullptr || this->instance_class->members == nullptr || key.IsNull()) return false;
	const ScrTableNode *node = this->instance_class->members->Find(key);
	// Methods are shared through the class, so a write through one instance is refused.
	if (node == nullptr || !ScrMemberIndex(node->value).IsField()) return false;
	this->Values()[ScrMemberIndex(node->value).Position()] = value;
	return true;
}
