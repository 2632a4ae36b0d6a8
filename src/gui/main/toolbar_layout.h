/**
 * The row of buttons at the top of the screen.
 *
 * Where not all buttons fit, the row has two halves, and a last button that switches between them. A widget that isn't
 * shown has no width, so it is neither drawn nor clicked.
 */
#pragma once

#include <cstdint>
#include <memory>
#include <span>
#include <vector>

#include "gui/main/toolbar_widgets.h"
#include "window/nested_widget.h"

/** Which part of the buttons is shown where there is no room for all. */
enum ToolbarMode : uint8_t {
	TB_NORMAL, ///< the player hasn't switched yet
	TB_UPPER,
	TB_LOWER,
};
extern ToolbarMode _toolbar_mode;

/** What a row shows at some width. */
struct ToolbarArrangement {
	std::span<const ToolbarWidgets> widgets; ///< in their order on the screen
	unsigned buttons;                        ///< how many of them are buttons, which share the width
	unsigned gaps;                           ///< among how many spacers the rest of the width is shared out
	uint32_t width;                          ///< without panels
	int left_out = -1;                       ///< a widget for which there is no room
};

struct NWidgetToolbarContainer : NWidgetContainer {
	NWidgetToolbarContainer() : NWidgetContainer(WGT_HORIZONTAL) {}

	void SetupSmallestSize(Window *w) override;
	void AssignSizePosition(
		SizingType sizing, uint32_t x, uint32_t y, uint32_t given_width, uint32_t given_height, bool rtl) override;
	void Draw(const Window *w) override;

protected:
	virtual ToolbarArrangement GetButtonArrangement(uint32_t width) const = 0;

	uint32_t button_width = 0; ///< of the widest button
	unsigned spacer_total = 0;
	std::vector<ToolbarWidgets> all; ///< but the last button, which switches between halves
};

struct NWidgetMainToolbarContainer : NWidgetToolbarContainer {
protected:
	ToolbarArrangement GetButtonArrangement(uint32_t width) const override;
};

struct NWidgetScenarioToolbarContainer : NWidgetToolbarContainer {
	void SetupSmallestSize(Window *w) override;

protected:
	ToolbarArrangement GetButtonArrangement(uint32_t width) const override;

private:
	uint32_t name_width = 0; ///< of the panel with the program's name
	uint32_t date_width = 0;
};
