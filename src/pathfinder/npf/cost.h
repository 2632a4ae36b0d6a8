/**
 * The price list of the general pathfinder: what the step to a node costs.
 */
#pragma once

#include "pathfinder/npf/aystar.h"

struct Train;

constexpr int NPF_TILE_LENGTH = 100;
constexpr int NPF_CORNER_LENGTH = 70;

int64_t NPFWaterPathCost(const AyStarNode &node, const PathNode &parent);
int64_t NPFRoadPathCost(const AyStarNode &node);
/** Also notes in the node which signals are passed. */
int64_t NPFRailPathCost(const Train *v, AyStarNode *node, const PathNode &parent, bool is_destination);
