/**
 * What a loaded game needs besides its chunks: checks, and everything that isn't saved because it follows.
 */
#pragma once

#include "vehicle/engine_type.h"

struct Engine;

/** Saved records of engines wait until the engines are there. */
Engine *GetTempDataEngine(EngineID index);
/** Gives the engines what was saved of them. */
void CopyTempEngineData();
