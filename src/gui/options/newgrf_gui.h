/** The window in which the player chooses add-ons. */
#pragma once

#include "newgrf/grf_config.h"

/** What its data may hear: InvalidateWindowData(WCL_OPTIONS_DIALOG, 0, ...). */
enum NewGRFWindowMessage : uint8_t {
	NEWGRF_WAS_DOWNLOADED = 1, ///< files that were missing may be there
	NEWGRF_WAS_PICKED,         ///< the list has one more
};

/** `exec_changes`: they go into the running game. */
void ShowNewGRFSettings(bool editable, bool show_params, bool exec_changes, GRFConfigList &config);
