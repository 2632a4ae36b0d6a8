#include "script/scrclass.h"

#include <algorithm>

#include "script/scrstate.h"
#include "script/scrtable.h"

ScrClass *ScrClass::Create(ScrSharedState *shared_state, ScrClass *base)
{
	return ScrNew<ScrClass>(0, shared_state, base);
}

ScrClass::ScrClass(ScrSharedState *shared_state, ScrClass *base) : ScrCollectable(shared_state), _base(base)
{
	if (base != nullptr) {
		base->AddReference();
		shared_state->_account.Charge(2 * (base->_default_values.size() + base->_methods.size()));
		this->_members = base->_members->Clone();
		this->_default_values = base->_default_values;
		this->_methods = base->_methods;
		this->_metamethods = base->_metamethods;
	} else {
		this->_members = ScrTable::Create(shared_state);
		this->_metamethods.resize(SCR_MT_COUNT);
	}
	this->_members->AddReference();
}

void ScrClass::Release()
{
	this->_shared_state->CallReleaseHook(this->_release_hook, this->_type_tag, 0);
	ScrDelete(this);
}

void ScrClass::Finalize()
{
	this->_attributes.Null();
	{
		const scrvector<ScrClassMember> default_values = std::move(this->_default_values);
		const scrvector<ScrClassMember> methods = std::move(this->_methods);
		const scrvector<ScrObjectPtr> metamethods = std::move(this->_metamethods);
		this->_default_values.clear();
		this->_methods.clear();
		this->_metamethods.clear();
	}
	if (ScrTable *members = std::exchange(this->_members, nullptr)) members->RemoveReference();
	if (ScrClass *base = std::exchange(this->_base, nullptr)) base->RemoveReference();
}

void ScrClass::MarkReferences(ScrMarkChain &chain)
{
	if (this->_members != nullptr) this->_members->Mark(chain);
	if (this->_base != nullptr) this->_base->Mark(chain);
	ScrSharedState::MarkObject(this->_attributes, chain);
	for (const scrvector<ScrClassMember> *members : {&this->_default_values, &this->_methods}) {
		for (const ScrClassMember &member : *members) {
			ScrSharedState::MarkObject(member.value, chain);
			ScrSharedState::MarkObject(member.attributes, chain);
		}
	}
	for (const ScrObjectPtr &metamethod : this->_metamethods) ScrSharedState::MarkObject(metamethod, chain);
}

bool ScrClass::NewSlot(ScrSharedState *shared_state, const ScrObjectPtr &key, const ScrObjectPtr &value, bool is_static)
{
	if (this->_locked || this->_members == nullptr) return false;

	ScrObjectPtr stored;
	const bool is_member = this->_members->Get(key, stored);
	const ScrMemberIndex index(stored);
	if (is_member && index.IsField()) {
		this->_default_values[index.Position()].value = value;
		return true;
	}

	const bool is_function = value.type == SCRT_CLOSURE || value.type == SCRT_NATIVECLOSURE;
	if (is_function) {
		const int32_t metamethod = shared_state->GetMetaMethodIdxByName(key);
		if (metamethod != -1) {
			this->_metamethods[metamethod] = value;
			return true;
		}
	}

	const bool is_method = is_function || is_static;
	if (is_method && is_member) {
		this->_methods[index.Position()].value = value;
		return true;
	}
	scrvector<ScrClassMember> &list = is_method ? this->_methods : this->_default_values;
	const int32_t position = static_cast<int32_t>(list.size());
	if (position >= SCR_MAX_ELEMENTS) return false;
	if (!this->_members->NewSlot(key, (is_method ? ScrMemberIndex::METHOD : ScrMemberIndex::FIELD) | position))
		return false;
	list.push_back({value, {}});
	return true;
}

const ScrClassMember *ScrClass::FindMember(const tagScrObject &key) const
{
	if (this->_members == nullptr || key.IsNull()) return nullptr;
	const ScrTableNode *node = this->_members->Find(key);
	if (node == nullptr) return nullptr;
	const ScrMemberIndex index(node->value);
	return index.IsField() ? &this->_default_values[index.Position()] : &this->_methods[index.Position()];
}

bool ScrClass::Get(const tagScrObject &key, ScrObjectPtr &value) const
{
	if (this->_members == nullptr || key.IsNull()) return false;
	const ScrTableNode *node = this->_members->Find(key);
	if (node == nullptr) return false;
	const ScrMemberIndex index(node->value);
	value = index.IsField() ? ScrRealValue(this->_default_values[index.Position()].value)
							: this->_methods[index.Position()].value;
	return true;
}

int32_t ScrClass::Next(const tagScrObject &position, ScrObjectPtr &key, ScrObjectPtr &value) const
{
	if (this->_members == nullptr) return -1;
	const int32_t next = this->_members->Next(false, position, key, value);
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
	for (ScrClass *locked = this; locked != nullptr && !locked->_locked; locked = locked->_base) locked->_locked = true;
	return ScrInstance::Create(this->_shared_state, this);
}

ScrInstance::ScrInstance(ScrSharedState *shared_state, ScrClass *instance_class, int32_t block_size)
	: ScrDelegable(shared_state),
	  _class(instance_class),
	  _value_count(static_cast<int32_t>(instance_class->_default_values.size())),
	  _block_size(block_size)
{
	this->_class->AddReference();
	shared_state->_account.Charge(this->_value_count);
	this->_delegate = this->_class->_members;
	ScrObjectPtr *value = this->Values();
	for (const ScrClassMember &member : this->_class->_default_values) new (value++) ScrObjectPtr(member.value);
	if (this->_class->_user_data_size != 0) this->_user_pointer = value;
}

ScrInstance *ScrInstance::Create(ScrSharedState *shared_state, ScrClass *instance_class)
{
	const size_t values = instance_class->_default_values.size() * sizeof(ScrObjectPtr);
	const int32_t block_size = static_cast<int32_t>(values) + instance_class->_user_data_size;
	return ScrNew<ScrInstance>(block_size, shared_state, instance_class, block_size);
}

ScrInstance *ScrInstance::Clone()
{
	ScrInstance *clone = Create(this->_shared_state, this->_class);
	std::copy_n(this->Values(), this->_value_count, clone->Values());
	return clone;
}

ScrInstance::~ScrInstance()
{
	if (this->_class != nullptr) this->Finalize();
	std::destroy_n(this->Values(), this->_value_count);
}

void ScrInstance::Release()
{
	/* The hook sees a living instance, and may keep it by storing a reference. */
	this->AddReference();
	const ScrReleaseHook hook = this->_release_hook;
	if (this->_shared_state->_closing) this->_release_hook = nullptr;
	this->_shared_state->CallReleaseHook(hook, this->_user_pointer, 0);
	if (--this->_ref_count == 0) ScrDelete(this, this->_block_size);
}

void ScrInstance::Finalize()
{
	this->_delegate = nullptr;
	if (ScrClass *instance_class = std::exchange(this->_class, nullptr)) instance_class->RemoveReference();
	for (int32_t i = 0; i < this->_value_count; i++) this->Values()[i].Null();
}

void ScrInstance::MarkReferences(ScrMarkChain &chain)
{
	if (this->_class != nullptr) this->_class->Mark(chain);
	for (int32_t i = 0; i < this->_value_count; i++) ScrSharedState::MarkObject(this->Values()[i], chain);
}

bool ScrInstance::InstanceOf(const ScrClass *wanted) const
{
	size_t links = 0;
	const ScrClass *parent = this->_class;
	for (; parent != nullptr && parent != wanted; parent = parent->_base) links++;
	this->_shared_state->_account.Charge(2 * links);
	return parent == wanted;
}

bool ScrInstance::GetMetaMethod(ScrVM *, ScrMetaMethod metamethod, ScrObjectPtr &result)
{
	if (this->_class == nullptr || this->_class->_metamethods.empty() ||
		this->_class->_metamethods[metamethod].IsNull())
		return false;
	result = this->_class->_metamethods[metamethod];
	return true;
}

bool ScrInstance::Get(const tagScrObject &key, ScrObjectPtr &value) const
{
	if (this->_class == nullptr || this->_class->_members == nullptr || key.IsNull()) return false;
	const ScrTableNode *node = this->_class->_members->Find(key);
	if (node == nullptr) return false;
	const ScrMemberIndex index(node->value);
	value = index.IsField() ? ScrRealValue(this->Values()[index.Position()])
							: this->_class->_methods[index.Position()].value;
	return true;
}

bool ScrInstance::Set(const tagScrObject &key, const tagScrObject &value)
{
	if (this->_class == nullptr || this->_class->_members == nullptr || key.IsNull()) return false;
	const ScrTableNode *node = this->_class->_members->Find(key);
	if (node == nullptr || !ScrMemberIndex(node->value).IsField()) return false;
	this->Values()[ScrMemberIndex(node->value).Position()] = value;
	return true;
}
