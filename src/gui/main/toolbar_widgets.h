/**
 * The numbers of all that stands in the toolbars.
 */
#pragma once

#include <cstdint>

enum ToolbarWidgets : uint8_t {
#define BUTTON(name, ...) name,
#include "gui/main/toolbar_buttons.inc"
#undef BUTTON
	TOOLBAR_BUTTONS,

	/* The editor's panels. */
	WSC_NAME_PANEL = TOOLBAR_BUTTONS,
	WSC_DATE_PANEL,
	WSC_DATE,
	TOOLBAR_WIDGETS,
};
