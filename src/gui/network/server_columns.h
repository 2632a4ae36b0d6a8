/**
 * The buttons above the columns of the list of servers.
 *
 * The first and the last are always shown, and those between them as far as the first keeps enough room for names.
 */
#pragma once

#include "window/nested_widget.h"

struct NWidgetServerListHeader : NWidgetContainer {
	NWidgetServerListHeader() : NWidgetContainer(WGT_HORIZONTAL) {}

	void SetupSmallestSize(Window *w) override;
	/** Hidden columns have no width. */
	void AssignSizePosition(
		SizingType sizing, uint32_t x, uint32_t y, uint32_t given_width, uint32_t given_height, bool rtl) override;
	void Draw(const Window *w) override;
};
