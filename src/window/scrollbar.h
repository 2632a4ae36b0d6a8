/**
 * Which part of a list is seen.
 *
 * Invariant: the last row is never above the lower end of a list that is longer than its window.
 */
#pragma once

#include <cstdint>

#include "base/geometry_type.h"

struct Window;

struct Scrollbar {
	explicit Scrollbar(bool vertical) : vertical(vertical) {}

	bool vertical;
	uint16_t count = 0;    ///< items in the list
	uint16_t capacity = 0; ///< items that are seen at once
	uint16_t position = 0; ///< the first of them

	/** Whether there is such an item, and it is seen. */
	bool IsVisible(int item) const
	{
		return item >= this->position && item < this->position + this->capacity && item < this->count;
	}

	void SetCount(int count);
	void SetCapacity(int capacity);
	void SetPosition(int position);
	void ScrollBy(int delta) { this->SetPosition(this->position + delta); }
	/** Moves as little as is needed to see an item. */
	void ScrollTowards(int item);

	/** As many items as fit into a widget that grows by one item a step; for windows' `OnResize`. Lists do it alone. */
	void SetCapacityFromWidget(const Window *w, int widget);

private:
	int LastPosition() const { return this->count > this->capacity ? this->count - this->capacity : 0; }
};

/** The thumb between the two buttons of a bar that reaches from `start` to `end`. Both ends belong to it. */
struct ScrollbarThumb {
	int start;
	int end;
};
ScrollbarThumb GetScrollbarThumb(const Scrollbar &scrollbar, int start, int end);
