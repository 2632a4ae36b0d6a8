/**
 * Stand-ins for conversions of old savegames; games that need them are refused.
 */
#include "program/stand_in.h"
#include "saveload/convert.h"

#define STEP(versions, function)
#define CONVERSION(versions, function, ...)                                                                            \
	STAND_IN void function(__VA_ARGS__) {}
#include "saveload/load_steps.inc"
