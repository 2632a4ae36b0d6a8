/**
 * Stand-ins for conversions of old savegames: a game that needs one can't be loaded, and the reason names it.
 */
#include "catalogue/texts.h"
#include "program/stand_in.h"
#include "saveload/archive.h"
#include "saveload/convert.h"

#define STEP(versions, function)
#define CONVERSION(versions, function, ...)                                                                            \
	STAND_IN void function(__VA_ARGS__) { SlError(TXT_SAVELOAD_REASON_INTERNAL, #function " is missing"); }
#include "saveload/load_steps.inc"
