/**
 * What scripts find without the host's help: four functions, four constants, and the methods of values.
 */
#pragma once

#include "script/scrobject.h"

/** Puts the base library into the machine's root table. */
void scr_base_register(ScrVM *v);

/** Makes a table of native functions from their rows; null when a type mask is invalid. */
ScrObjectPtr CreateDefaultDelegate(ScrSharedState *shared_state, const tagScrRegFunction *functions);
