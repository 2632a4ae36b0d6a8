/** A whole view of the map in one climate, to judge how the pictures look side by side. */
#pragma once

#include "ground.h"

namespace art::world {

/** A river mouth with a town, a mine, works, and the lines of one company. */
Picture DrawScene(Climate climate);

} // namespace art::world
