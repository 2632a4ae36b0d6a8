/**
 * Answers to bells of the files by rooms that are not there yet.
 */
#include "files/old_savegame.h"
#include "program/stand_in.h"

STAND_IN std::string GetOldSaveGameName(const std::string &) { return ""; }
