/**
 * Stand-ins for stations: their records come and go, and nobody hears of it.
 */
#include "program/stand_in.h"
#include "station/base_station.h"
#include "station/depot.h"

STAND_IN void BaseStation::PostDestructor(size_t) {}

STAND_IN Depot::~Depot() {}
