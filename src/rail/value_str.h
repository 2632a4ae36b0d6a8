/**
 * Tiles, directions and signals as text, for dumps.
 */
#pragma once

#include <string>

#include "grid/direction_type.h"
#include "grid/tile_type.h"
#include "grid/track_type.h"
#include "rail/signal_type.h"

/* The number with its name behind it. */
std::string ValueStr(SignalType type);
std::string ValueStr(DiagDirection dir);
std::string ValueStr(Trackdir trackdir);
std::string ValueStr(TrackdirBits trackdirs);

std::string TileStr(TileIndex tile);
