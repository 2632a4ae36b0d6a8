/**
 * Answers to the settings' bells by rooms that are not there yet: every change is fine, and no room has a group.
 */
#include "program/stand_in.h"
#include "settings/changed.h"
#include "settings/groups.h"

STAND_IN bool MaxNoAIsChange(int32_t value) { return DifficultyChange(value); }
STAND_IN bool RedrawSmallmap(int32_t) { return true; }
STAND_IN bool ResetSignalVariant(int32_t) { return true; }
STAND_IN bool UpdateClientName(int32_t) { return true; }
STAND_IN bool UpdateClientConfigValues(int32_t) { return true; }

STAND_IN void LoadAIPlayers(IniFile &) {}
STAND_IN void SaveAIPlayers(IniFile &) {}
