#include "script/scrarray.h"

#include <algorithm>

#include "script/scrstate.h"

ScrArray *ScrArray::Create(ScrSharedState *shared_state, int32_t size)
{
	return ScrNew<ScrArray>(0, shared_state, size);
}

bool ScrArray::CanHold(ScrSharedState *shared_state, int32_t size)
{
	return size <= SCR_MAX_ELEMENTS && shared_state->_account.CanTake(size * sizeof(ScrObjectPtr));
}

bool ScrArray::Append(const tagScrObject &value)
{
	if (this->_values.size() == this->_values.capacity()) {
		if (this->Size() >= SCR_MAX_ELEMENTS) return false;
		const int32_t room = std::clamp(this->Size() * 2, 4, SCR_MAX_ELEMENTS);
		if (!CanHold(this->_shared_state, room)) return false;
		const ScrObjectPtr held = value; // it may lie in this array
		this->_values.reserve(room);
		this->_values.push_back(held);
		return true;
	}
	this->_values.emplace_back(value);
	return true;
}

bool ScrArray::Resize(int32_t size, const tagScrObject &fill)
{
	if (size <= this->Size()) {
		this->Truncate(size);
		return true;
	}
	if (!CanHold(this->_shared_state, size)) return false;
	const ScrObjectPtr held = fill;
	this->_shared_state->_account.Charge(size);
	this->_values.reserve(size);
	this->_values.resize(size, held);
	return true;
}

void ScrArray::Truncate(int32_t size)
{
	/* One by one: a release hook may look at the array. */
	while (this->Size() > size) {
		const ScrObjectPtr last = std::move(this->_values.back());
		this->_values.pop_back();
	}
}

bool ScrArray::Extend(const ScrArray &other)
{
	const int32_t count = other.Size(); // the other array may be this one
	if (count > SCR_MAX_ELEMENTS - this->Size() || !CanHold(this->_shared_state, this->Size() + count)) return false;
	this->_shared_state->_account.Charge(count);
	for (int32_t i = 0; i < count; i++) {
		if (!this->Append(other._values[i])) return false;
	}
	return true;
}

bool ScrArray::Insert(int32_t position, const tagScrObject &value)
{
	if (!this->Append(value)) return false;
	this->_shared_state->_account.Charge(this->Size() - position);
	std::rotate(this->_values.begin() + position, this->_values.end() - 1, this->_values.end());
	return true;
}

void ScrArray::Remove(int32_t position)
{
	const ScrObjectPtr removed = std::move(this->_values[position]);
	this->_shared_state->_account.Charge(this->Size() - position);
	this->_values.erase(this->_values.begin() + position);
}

void ScrArray::ShrinkIfNeeded()
{
	if (this->_values.size() > 4 && this->_values.size() <= this->_values.capacity() / 4) this->_values.shrink_to_fit();
}

void ScrArray::MarkReferences(ScrMarkChain &chain)
{
	for (const ScrObjectPtr &value : this->_values) ScrSharedState::MarkObject(value, chain);
}
