/**
 * Loading and unloading, step by step, of the vehicles that stand in stations.
 */
#pragma once

struct Station;
struct Vehicle;

/** A vehicle has stopped at a station: notes what it will unload, and begins its payment. */
void PrepareUnload(Vehicle *front);
/** Serves the station's vehicles for this tick. */
void LoadUnloadStation(Station *st);
