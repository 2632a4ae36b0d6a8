/**
 * Mathematics for scripts. Every function charges the instruction budget with what it costs.
 */
#pragma once

#include "script/scrtypes.h"

/** Adds the functions and `PI` to the table on top of the stack. */
int32_t scrstd_register_mathlib(ScrVM *v);
