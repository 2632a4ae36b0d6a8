/**
 * Stand-ins for depots.
 */
#include "program/stand_in.h"
#include "station/depot.h"

STAND_IN Depot::~Depot() {}
