/** The built-in vehicle models. The build makes the tables from `assets/engines.txt`. */
#include "vehicle/engine.h"

#include "catalogue/engines.inc"

static_assert(std::size(_orig_engine_info) == EngineOverrideManager::NUM_DEFAULT_ENGINES);
