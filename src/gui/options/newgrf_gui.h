/** The window in which the player chooses add-ons. */
#pragma once

#include "newgrf/grf_config.h"

/** `exec_changes`: they go into the running game. */
void ShowNewGRFSettings(bool editable, bool show_params, bool exec_changes, GRFConfigList &config);
