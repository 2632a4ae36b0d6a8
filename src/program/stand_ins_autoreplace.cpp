/**
 * Stand-ins for replacing vehicles.
 */
#include "program/stand_in.h"
#include "vehicle/autoreplace.h"

STAND_IN bool CheckAutoreplaceValidity(EngineID, EngineID, CompanyID) { return false; }
