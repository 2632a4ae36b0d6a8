/*
 * Implements the script array on a vector of object references. Growth is tested with CanHold
 * before the vector changes, by Append once its capacity is used up and by Resize for the whole
 * new size; Insert and Extend build on Append. Truncate and Remove take an element out of the
 * vector before letting go of it.
 */
#include "script/scrarray.h"

#include <algorithm>

#include "base/math_func.h"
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
	// The limits matter only when the vector is full. Capacity then doubles, with at least 4
	// places: 0 elements give 4, 5 give 10.
	if (this->values.size() == this->values.capacity()) {
		if (this->Size() >= SCR_MAX_ELEMENTS) return false;
		const int32_t room = Clamp(this->Size() * 2, 4, SCR_MAX_ELEMENTS);
		if (!CanHold(this->_shared_state, room)) return false;
		const ScrObjectPtr held = value; // it may lie in this array
		this->values.reserve(room);
		this->values.push_back(held);
		return true;
	}
	this->values.emplace_back(value);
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
	this->values.reserve(size);
	this->values.resize(size, held);
	return true;
}

void ScrArray::Truncate(int32_t size)
{
	/* One by one: a release hook may look at the array. */
	while (this->Size() > size) {
		const ScrObjectPtr last = std::move(this->values.back());
		this->values.pop_back();
	}
}

bool ScrArray::Extend(const ScrArray &other)
{
	const int32_t count = other.Size(); // the other array may be this one
	if (count > SCR_MAX_ELEMENTS - this->Size() || !CanHold(this->_shared_state, this->Size() + count)) return false;
	this->_shared_state->_account.Charge(count);
	for (int32_t i = 0; i < count; i++) {
		// Indexed afresh each time, because Append may move the elements when both arrays are the
		// same.
		if (!this->Append(other.values[i])) return false;
	}
	return true;
}

bool ScrArray::Insert(int32_t position, const tagScrObject &value)
{
	if (!this->Append(value)) return false;
	this->_shared_state->_account.Charge(this->Size() - position);
	// Brings the appended element forward: with position 1, [a, b, c, X] becomes [a, X, b, c].
	std::rotate(this->values.begin() + position, this->values.end() - 1, this->values.end());
	return true;
}

void ScrArray::Remove(int32_t position)
{
	const ScrObjectPtr removed = std::move(this->values[position]);
	this->_shared_state->_account.Charge(this->Size() - position);
	this->values.erase(this->values.begin() + position);
}

void ScrArray::ShrinkIfNeeded()
{
	// At capacity 32, 8 elements give memory back, 9 don't.
	if (this->values.size() > 4 && this->values.size() <= this->values.capacity() / 4) this->values.shrink_to_fit();
}

void ScrArray::MarkReferences(ScrMarkChain &chain)
{
	for (const ScrObjectPtr &value : this->values) ScrSharedState::MarkObject(value, chain);
}
