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
		_members = base->_members->Clone();
		_default_values = base->_default_values;
		_methods = base->_methods;
		_metamethods = base->_metamethods;
	} else {
		_members = ScrTable::Create(shared_state);
		_metamethods.resize(SCR_MT_COUNT);
	}
	_members->AddReference();
}

void ScrClass::Release()
{
	_shared_state->CallReleaseHook(_release_hook, _type_tag, 0);
	ScrDelete(this);
}

void ScrClass::Finalize()
{
	_attributes.Null();
	{
		const scrvector<ScrClassMember> default_values = std::move(_default_values);
		const scrvector<ScrClassMember> methods = std::move(_methods);
		const scrvector<ScrObjectPtr> metamethods = std::move(_metamethods);
		_default_values.clear();
		_methods.clear();
		_metamethods.clear();
	}
	if (ScrTable *members = std::exchange(_members, nullptr)) members->RemoveReference();
	if (ScrClass *base = std::exchange(_base, nullptr)) base->RemoveReference();
}

void ScrClass::MarkReferences(ScrMarkChain &chain)
{
	if (_members != nullptr) _members->Mark(chain);
	if (_base != nullptr) _base->Mark(chain);
	ScrSharedState::MarkObject(_attributes, chain);
	for (const scrvector<ScrClassMember> *members : {&_default_values, &_methods}) {
		for (const ScrClassMember &member : *members) {
			ScrSharedState::MarkObject(member.value, chain);
			ScrSharedState::MarkObject(member.attributes, chain);
		}
	}
	for (const ScrObjectPtr &metamethod : _metamethods) ScrSharedState::MarkObject(metamethod, chain);
}

bool ScrClass::NewSlot(ScrSharedState *shared_state, const ScrObjectPtr &key, const ScrObjectPtr &value, bool is_static)
{
	if (_locked || _members == nullptr) return false;

	ScrObjectPtr stored;
	const bool is_member = _members->Get(key, stored);
	const ScrMemberIndex index(stored);
	if (is_member && index.IsField()) {
		_default_values[index.Position()].value = value;
		return true;
	}

	const bool is_function = value.type == SCRT_CLOSURE || value.type == SCRT_NATIVECLOSURE;
	if (is_function) {
		const int32_t metamethod = shared_state->GetMetaMethodIdxByName(key);
		if (metamethod != -1) {
			_metamethods[metamethod] = value;
			return true;
		}
	}

	const bool is_method = is_function || is_static;
	if (is_method && is_member) {
		_methods[index.Position()].value = value;
		return true;
	}
	scrvector<ScrClassMember> &list = is_method ? _methods : _default_values;
	const int32_t position = static_cast<int32_t>(list.size());
	if (position >= SCR_MAX_ELEMENTS) return false;
	if (!_members->NewSlot(key, (is_method ? ScrMemberIndex::METHOD : ScrMemberIndex::FIELD) | position)) return false;
	list.push_back({value, {}});
	return true;
}

const ScrClassMember *ScrClass::FindMember(const tagScrObject &key) const
{
	if (_members == nullptr || key.IsNull()) return nullptr;
	const ScrTableNode *node = _members->Find(key);
	if (node == nullptr) return nullptr;
	const ScrMemberIndex index(node->value);
	return index.IsField() ? &_default_values[index.Position()] : &_methods[index.Position()];
}

bool ScrClass::Get(const tagScrObject &key, ScrObjectPtr &value) const
{
	if (_members == nullptr || key.IsNull()) return false;
	const ScrTableNode *node = _members->Find(key);
	if (node == nullptr) return false;
	const ScrMemberIndex index(node->value);
	value = index.IsField() ? ScrRealValue(_default_values[index.Position()].value) : _methods[index.Position()].value;
	return true;
}

int32_t ScrClass::Next(const tagScrObject &position, ScrObjectPtr &key, ScrObjectPtr &value) const
{
	if (_members == nullptr) return -1;
	const int32_t next = _members->Next(false, position, key, value);
	if (next != -1) Get(key, value);
	return next;
}

bool ScrClass::SetAttributes(const tagScrObject &key, const tagScrObject &value)
{
	ScrClassMember *member = const_cast<ScrClassMember *>(FindMember(key));
	if (member == nullptr) return false;
	member->attributes = value;
	return true;
}

bool ScrClass::GetAttributes(const tagScrObject &key, ScrObjectPtr &value) const
{
	const ScrClassMember *member = FindMember(key);
	if (member == nullptr) return false;
	value = member->attributes;
	return true;
}

ScrInstance *ScrClass::CreateInstance()
{
	for (ScrClass *locked = this; locked != nullptr && !locked->_locked; locked = locked->_base) locked->_locked = true;
	return ScrInstance::Create(_shared_state, this);
}

ScrInstance::ScrInstance(ScrSharedState *shared_state, ScrClass *instance_class, int32_t block_size)
	: ScrDelegable(shared_state),
	  _class(instance_class),
	  _value_count(static_cast<int32_t>(instance_class->_default_values.size())),
	  _block_size(block_size)
{
	_class->AddReference();
	shared_state->_account.Charge(_value_count);
	_delegate = _class->_members;
	ScrObjectPtr *value = Values();
	for (const ScrClassMember &member : _class->_default_values) new (value++) ScrObjectPtr(member.value);
	if (_class->_user_data_size != 0) _user_pointer = value;
}

ScrInstance *ScrInstance::Create(ScrSharedState *shared_state, ScrClass *instance_class)
{
	const size_t values = instance_class->_default_values.size() * sizeof(ScrObjectPtr);
	const int32_t block_size = static_cast<int32_t>(values) + instance_class->_user_data_size;
	return ScrNew<ScrInstance>(block_size, shared_state, instance_class, block_size);
}

ScrInstance *ScrInstance::Clone()
{
	ScrInstance *clone = Create(_shared_state, _class);
	std::copy_n(Values(), _value_count, clone->Values());
	return clone;
}

ScrInstance::~ScrInstance()
{
	if (_class != nullptr) Finalize();
	std::destroy_n(Values(), _value_count);
}

void ScrInstance::Release()
{
	/* The hook sees a living instance, and may keep it by storing a reference. */
	AddReference();
	const ScrReleaseHook hook = _release_hook;
	if (_shared_state->_closing) _release_hook = nullptr;
	_shared_state->CallReleaseHook(hook, _user_pointer, 0);
	if (--_ref_count == 0) ScrDelete(this, _block_size);
}

void ScrInstance::Finalize()
{
	_delegate = nullptr;
	if (ScrClass *instance_class = std::exchange(_class, nullptr)) instance_class->RemoveReference();
	for (int32_t i = 0; i < _value_count; i++) Values()[i].Null();
}

void ScrInstance::MarkReferences(ScrMarkChain &chain)
{
	if (_class != nullptr) _class->Mark(chain);
	for (int32_t i = 0; i < _value_count; i++) ScrSharedState::MarkObject(Values()[i], chain);
}

bool ScrInstance::InstanceOf(const ScrClass *wanted) const
{
	size_t links = 0;
	const ScrClass *parent = _class;
	for (; parent != nullptr && parent != wanted; parent = parent->_base) links++;
	_shared_state->_account.Charge(2 * links);
	return parent == wanted;
}

bool ScrInstance::GetMetaMethod(ScrVM *, ScrMetaMethod metamethod, ScrObjectPtr &result)
{
	if (_class == nullptr || _class->_metamethods.empty() || _class->_metamethods[metamethod].IsNull()) return false;
	result = _class->_metamethods[metamethod];
	return true;
}

bool ScrInstance::Get(const tagScrObject &key, ScrObjectPtr &value) const
{
	if (_class == nullptr || _class->_members == nullptr || key.IsNull()) return false;
	const ScrTableNode *node = _class->_members->Find(key);
	if (node == nullptr) return false;
	const ScrMemberIndex index(node->value);
	value = index.IsField() ? ScrRealValue(Values()[index.Position()]) : _class->_methods[index.Position()].value;
	return true;
}

bool ScrInstance::Set(const tagScrObject &key, const tagScrObject &value)
{
	if (_class == nullptr || _class->_members == nullptr || key.IsNull()) return false;
	const ScrTableNode *node = _class->_members->Find(key);
	if (node == nullptr || !ScrMemberIndex(node->value).IsField()) return false;
	Values()[ScrMemberIndex(node->value).Position()] = value;
	return true;
}
