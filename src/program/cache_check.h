/**
 * The hunt for players who no longer see the same game.
 */
#pragma once

/** Finds everything again that is remembered only for speed, and reports what differs. */
void CheckCaches();
