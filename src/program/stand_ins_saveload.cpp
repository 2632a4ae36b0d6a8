/**
 * Stand-ins for saving and loading: files of the predecessor.
 */
#include "files/old_savegame.h"
#include "program/stand_in.h"

STAND_IN std::string GetOldSaveGameName(const std::string &) { return ""; }
