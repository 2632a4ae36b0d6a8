/**
 * Trains at platforms.
 */
#pragma once

#include "station/station_type.h"

struct Train;

/** The train has come to its place at a platform, and begins to load. */
void TrainEnterStation(Train *v, StationID station);
