/**
 * Takes the way that a search has found for its train: all of it, or nothing.
 */
#pragma once

#include "pathfinder/npf/aystar.h"
#include "rail/pbs_type.h"

struct Train;

/** The way ends at the first place where the train can wait. The answer is that end, and safe when the train has it. */
PBSTileInfo ReserveNPFPath(const Train *v, const PathNode &destination);
