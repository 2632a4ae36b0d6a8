/**
 * Takes the way that a search has found for its train.
 */
#pragma once

#include "pathfinder/zodi/rail_cost.h"
#include "rail/pbs_type.h"

/**
 * Reserves the way to a node, but only up to the first place near the train where it can wait. The result names that
 * place; it is `safe` when all was free. If not, nothing is reserved.
 */
PBSTileInfo ReserveZodiPath(const ZodiRailRules &rules, const CZodiRailNode &end);
