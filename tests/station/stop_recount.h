/** What road stops and towns remember of the map, found anew as after loading a game. */
#pragma once

/** Expects that lines of drive-through stops know their queues, and towns the noise of airports. */
void ExpectStopsAndNoiseToBeCounted();
