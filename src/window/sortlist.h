/**
 * The items that a window lists, in the order that the player has chosen.
 *
 * The window says what the items are, what they can be sorted by, and when they must be found again; the list sorts
 * them when that is due. After changes of the items it sorts from scratch, and else it only moves what is out of place,
 * so that a list whose values change all the time stays calm.
 *
 *     constexpr SortCriterion<TownID> _criteria[] = {{TXT_COMMON_SORT_NAME, ByName}, {TXT_COMMON_SORT_AGE, ByAge}};
 *
 * The buttons above the list (`SortDirection` and its neighbours in `window/widget.h`) do all else once the window has
 * told which list they sort: `this->sorted_list = &this->towns`.
 */
#pragma once

#include <algorithm>
#include <cstddef>
#include <cstdint>
#include <span>
#include <vector>

#include "base/enum_type.h"
#include "base/strings_type.h"

enum GUIListFlags : uint8_t {
	GLF_NONE = 0x00,
	GLF_DESCENDING = 0x01,
	GLF_RESORT = 0x02,    ///< values have changed
	GLF_REBUILD = 0x04,   ///< the window must find the items again
	GLF_FULL_SORT = 0x08, ///< the next time from scratch
	GLF_FILTER = 0x10,    ///< filtering is on
};
DECLARE_ENUM_AS_BIT_SET(GUIListFlags)

/* What a window remembers for the next one of its kind. */

struct ListSorting {
	bool descending = false;
	uint8_t criterion = 0; ///< a place in the table of criteria
};
struct ListFiltering {
	bool on = false;
	uint8_t criterion = 0; ///< a place in the table of filters
};

constexpr uint16_t GUILIST_RESORT_TICKS = 740; ///< ten days

/** Something that a list can be sorted by: a row of the table for `SetSorterTable`. */
template <class T>
struct SortCriterion {
	static constexpr uint32_t ALL_KINDS = ~uint32_t{0};

	StringID name;
	int (*compare)(const T &a, const T &b); ///< negative when a stands before b in ascending order, 0 when neither does
	uint32_t kinds = ALL_KINDS;             ///< bits: only lists of these kinds offer it
};

/** How a list is sorted, and how it could be: what its buttons show and change. */
class SortableList {
public:
	uint8_t GetSortType() const { return this->sort_type; }
	void ChangeSortType(uint8_t type)
	{
		if (type == this->sort_type) return;
		this->sort_type = type;
		this->flags |= GLF_RESORT | GLF_FULL_SORT;
	}
	bool IsDescending() const { return (this->flags & GLF_DESCENDING) != 0; }
	virtual void FlipSortOrder() { this->flags ^= GLF_DESCENDING; }
	void RequestResort() { this->flags |= GLF_RESORT; }
	ListSorting GetSorting() const { return {this->IsDescending(), this->sort_type}; }
	void ApplySorting(ListSorting sorting)
	{
		this->SetFlag(GLF_DESCENDING, sorting.descending);
		this->sort_type = sorting.criterion;
		this->flags |= GLF_FULL_SORT;
	}

	/** In the order of their table. */
	std::span<const StringID> GetCriteria() const { return this->criteria; }
	/** Bits of those that this list doesn't offer. */
	uint32_t GetHiddenCriteria() const { return this->hidden_criteria; }

	/** For the next list of its kind. */
	void RememberSorting() const
	{
		if (this->memory != nullptr) *this->memory = this->GetSorting();
	}

protected:
	SortableList() = default;
	SortableList(const SortableList &) = default;
	SortableList &operator=(const SortableList &) = default;
	~SortableList() = default;

	void SetFlag(GUIListFlags flag, bool on) { this->flags = on ? this->flags | flag : this->flags & ~flag; }

	std::vector<StringID> criteria;
	uint32_t hidden_criteria = 0;
	ListSorting *memory = nullptr;
	GUIListFlags flags = GLF_FULL_SORT;
	uint8_t sort_type = 0;
};

/** Filters get a value of type F beside each item. */
template <class T, class F = const char *>
class GUIList : public std::vector<T>, public SortableList {
public:
	using SortFunction = int(const T &a, const T &b);
	/** Whether an item stays. */
	using FilterFunction = bool(const T &item, F value);

	/** It begins as `memory` tells, and leaves its order there when its window closes. */
	void SetSorterTable(std::span<const SortCriterion<T>> table, ListSorting &memory, uint8_t kind = 0)
	{
		this->sorters = table;
		this->memory = &memory;
		for (const SortCriterion<T> &criterion : table) {
			if ((criterion.kinds >> kind & 1) == 0) this->hidden_criteria |= 1u << this->criteria.size();
			this->criteria.push_back(criterion.name);
		}
		this->ApplySorting(memory);
	}
	void SetFilterTable(FilterFunction *const *filters) { this->filters = filters; }

	/** The list is right at once. */
	void FlipSortOrder() override
	{
		this->SortableList::FlipSortOrder();
		std::reverse(this->begin(), this->end());
	}

	uint8_t GetFilterType() const { return this->filter_type; }
	void ChangeFilterType(uint8_t type) { this->filter_type = type; }
	ListFiltering GetFiltering() const { return {this->IsFilterOn(), this->filter_type}; }
	void ApplyFiltering(ListFiltering filtering)
	{
		this->SetFlag(GLF_FILTER, filtering.on);
		this->filter_type = filtering.criterion;
	}
	bool IsFilterOn() const { return (this->flags & GLF_FILTER) != 0; }
	void SetFilterOn(bool on) { this->SetFlag(GLF_FILTER, on); }

	void RequestRebuild() { this->flags |= GLF_REBUILD; }
	bool IsRebuildRequested() const { return (this->flags & GLF_REBUILD) != 0; }
	/** The window has found all items again. */
	void MarkRebuilt()
	{
		this->SetFlag(GLF_REBUILD, false);
		this->flags |= GLF_RESORT | GLF_FULL_SORT;
	}
	/** True when the values are so old that the window should be drawn again. */
	bool TickResortTimer()
	{
		if (--this->resort_timer != 0) return false;
		this->resort_timer = GUILIST_RESORT_TICKS;
		this->RequestResort();
		return true;
	}

	/** Sorts if that is due; false when there was nothing to do. */
	bool Sort() { return this->Sort(this->sorters[this->sort_type].compare); }
	bool Sort(SortFunction *compare)
	{
		if ((this->flags & GLF_RESORT) == 0) return false;
		this->SetFlag(GLF_RESORT, false);
		this->resort_timer = GUILIST_RESORT_TICKS;
		if (this->size() < 2) return false;

		if ((this->flags & GLF_FULL_SORT) != 0) {
			this->SetFlag(GLF_FULL_SORT, false);
			std::stable_sort(
				this->begin(), this->end(), [compare](const T &a, const T &b) { return compare(a, b) < 0; });
			if (this->IsDescending()) std::reverse(this->begin(), this->end());
		} else {
			this->SortMoved(compare);
		}
		return true;
	}

	/** Takes out what the filter does not let pass, if it is on; true when something went. */
	bool FilterItems(F value)
	{
		return this->filters != nullptr && this->FilterItems(this->filters[this->filter_type], value);
	}
	bool FilterItems(FilterFunction *decide, F value)
	{
		return this->IsFilterOn() && std::erase_if(static_cast<std::vector<T> &>(*this),
										 [decide, value](const T &item) { return !decide(item, value); }) != 0;
	}

private:
	/** Each item that is out of place moves towards the front; equal ones keep their order. */
	void SortMoved(SortFunction *compare)
	{
		const int direction = this->IsDescending() ? -1 : 1;
		const auto before = [compare, direction](const T &a, const T &b) { return compare(a, b) * direction < 0; };
		for (auto item = this->begin() + 1; item != this->end(); ++item) {
			/* Most places are near, so the search for it takes ever larger steps. */
			auto first = item, last = item;
			for (std::ptrdiff_t step = 1; first != this->begin(); step *= 2) {
				first -= std::min(step, first - this->begin());
				if (!before(*item, *first)) {
					++first;
					break;
				}
				last = first;
			}
			std::rotate(std::upper_bound(first, last, *item, before), item, item + 1);
		}
	}

	std::span<const SortCriterion<T>> sorters;
	FilterFunction *const *filters = nullptr;
	uint8_t filter_type = 0;
	uint16_t resort_timer = 1; ///< ticks
};
