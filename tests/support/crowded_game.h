/**
 * Games in which add-ons and computer players take part.
 */
#pragma once

#include <string>

class TempDirectory;

/** The next game uses ten add-ons, one of every kind; their files are written to a folder that the game searches. */
void UseTenAddOns(const TempDirectory &folder);

/**
 * Makes a home for the game's program, with the full game as `crowded.sav`. Ten add-ons and three more companies take
 * part in it, those of computer players, who have built for a month.
 */
void WriteCrowdedHome(const std::string &home);
