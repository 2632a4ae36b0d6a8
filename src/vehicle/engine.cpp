/** The engines' pool and the mapping of their numbers. */
#include "vehicle/engine.h"

EnginePool _engine_pool("Engine");
EngineOverrideManager _engine_mngr;
Year _year_engine_aging_stops = 0;
