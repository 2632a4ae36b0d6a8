/**
 * What scripts find without the host's help: four functions, four constants, and the methods of values.
 */
#pragma once

#include "script/scrobject.h"

/** Puts the base library into the machine's root table. */
void scr_base_register(ScrVM *v);

/** A native function as a row of a table tells it; null when its type mask is invalid. */
ScrObjectPtr CreateNativeFunction(ScrSharedState *shared_state, const tagScrRegFunction &row);

/** Adds native functions to the table on top of the stack. */
void RegisterFunctions(ScrVM *v, const tagScrRegFunction *functions);

/** Makes a table of native functions from their rows; null when a type mask is invalid. */
ScrObjectPtr CreateDefaultDelegate(ScrSharedState *shared_state, const tagScrRegFunction *functions);
