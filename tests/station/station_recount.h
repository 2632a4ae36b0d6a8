/** What stations remember of the map, found anew as after loading a game. */
#pragma once

/** Expects that all stations know how far they spread, and which industries take their cargo. */
void ExpectStationsToKnowWhereTheyAre();
/** Their owners clear every part of them, and after a while they are forgotten. */
void RemoveAllStations();
