/**
 * A small game that holds one of everything: each kind of vehicle, order, tile, station and contract.
 *
 * Whoever damages a savegame, or compares what comes out of it, finds all of its fields in use.
 */
#pragma once

/** Plays it from the first day until nothing is missing. Every build and machine plays the same game. */
void PlayCompleteGame(unsigned map_side = 128);
