#include "program/stand_in.h"
#include "script/scrbaselib.h"

STAND_IN void scr_base_register(ScrVM *) {}
