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
	if (_values.size() == _values.capacity()) {
		if (Size() >= SCR_MAX_ELEMENTS) return false;
		const int32_t room = Clamp(Size() * 2, 4, SCR_MAX_ELEMENTS);
		if (!CanHold(_shared_state, room)) return false;
		const ScrObjectPtr held = value; // it may lie in this array
		_values.reserve(room);
		_values.push_back(held);
		return true;
	}
	_values.emplace_back(value);
	return true;
}

bool ScrArray::Resize(int32_t size, const tagScrObject &fill)
{
	if (size <= Size()) {
		Truncate(size);
		return true;
	}
	if (!CanHold(_shared_state, size)) return false;
	const ScrObjectPtr held = fill;
	_shared_state->_account.Charge(size);
	_values.reserve(size);
	_values.resize(size, held);
	return true;
}

void ScrArray::Truncate(int32_t size)
{
	/* One by one: a release hook may look at the array. */
	while (Size() > size) {
		const ScrObjectPtr last = std::move(_values.back());
		_values.pop_back();
	}
}

bool ScrArray::Extend(const ScrArray &other)
{
	const int32_t count = other.Size(); // the other array may be this one
	if (count > SCR_MAX_ELEMENTS - Size() || !CanHold(_shared_state, Size() + count)) return false;
	_shared_state->_account.Charge(count);
	for (int32_t i = 0; i < count; i++) {
		if (!Append(other._values[i])) return false;
	}
	return true;
}

bool ScrArray::Insert(int32_t position, const tagScrObject &value)
{
	if (!Append(value)) return false;
	_shared_state->_account.Charge(Size() - position);
	std::rotate(_values.begin() + position, _values.end() - 1, _values.end());
	return true;
}

void ScrArray::Remove(int32_t position)
{
	const ScrObjectPtr removed = std::move(_values[position]);
	_shared_state->_account.Charge(Size() - position);
	_values.erase(_values.begin() + position);
}

void ScrArray::ShrinkIfNeeded()
{
	if (_values.size() > 4 && _values.size() <= _values.capacity() / 4) _values.shrink_to_fit();
}

void ScrArray::MarkReferences(ScrMarkChain &chain)
{
	for (const ScrObjectPtr &value : _values) ScrSharedState::MarkObject(value, chain);
}
