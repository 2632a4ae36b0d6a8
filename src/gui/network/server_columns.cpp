/** Which columns there is room for. */
#include "gui/network/server_columns.h"

#include <algorithm>

// Shares out the width of the list among the buttons above it. All of them are measured here, but
// the smallest width counts just the first and the last, so the window can get narrower than all
// columns together. AssignSizePosition then gives the middle ones their width in order while there
// is room, and Draw leaves out those that got none.
void NWidgetServerListHeader::SetupSmallestSize(Window *w)
{
	this->smallest_height = 0;
	for (const auto &column : this->children) {
		column->SetupSmallestSize(w);
		this->smallest_height = std::max(this->smallest_height, column->smallest_height);
	}
	this->smallest_width = this->children.front()->smallest_width + this->children.back()->smallest_width;
	this->fill_x = this->resize_x = 1;
}

void NWidgetServerListHeader::AssignSizePosition(
	SizingType sizing, uint32_t x, uint32_t y, uint32_t given_width, uint32_t given_height, bool rtl)
{
	constexpr uint32_t ROOM_FOR_NAMES = 151;
	this->StoreSizePosition(sizing, x, y, given_width, given_height);

	NWidgetBase &names = *this->children.front();
	NWidgetBase &marks = *this->children.back();
	marks.current_width = marks.smallest_width;
	names.current_width = given_width - marks.current_width;
	// Once a column doesn't fit, the later ones are hidden too, even narrower ones. With 400
	// pixels for names and three columns of 100, each needs 251: 400 and 300 are enough, 200
	// isn't, so the third is hidden.
	bool has_room = true;
	for (const auto &column : this->children) {
		if (column.get() == &names || column.get() == &marks) continue;
		has_room = has_room && names.current_width >= column->smallest_width + ROOM_FOR_NAMES;
		column->current_width = has_room ? column->smallest_width : 0;
		names.current_width -= column->current_width;
	}

	uint32_t from_start = 0;
	for (const auto &column : this->children) {
		const uint32_t width = column->current_width;
		// Mirrored for right to left: in a width of 500, a first column of 100 starts at 400.
		const uint32_t left = rtl ? given_width - from_start - width : from_start;
		column->AssignSizePosition(SIZING_RESIZE, x + left, y, width, given_height, rtl);
		from_start += width;
	}
}

void NWidgetServerListHeader::Draw(const Window *w)
{
	for (const auto &column : this->children) {
		if (column->current_width != 0) column->Draw(w);
	}
}
