/**
 * Names in old savegames.
 *
 * Texts had other numbers then, and what a player had named told the number of a text, too: it stood for a place in a
 * table of names. That table is filled while a game is read, and goes when everything has its name.
 */
#pragma once

#include <cstdint>
#include <string>
#include <vector>

#include "base/strings_type.h"

struct SavegameVersion;

/** The table as it lies in the file; empty without one. */
extern std::vector<uint8_t> _old_name_array;

/** An empty table with room for all names. */
void InitializeOldNames();
void ResetOldNames();

/** Today's number of a text. */
StringID RemapOldStringID(StringID id);
/** The name that a number stands for; empty when it is that of a text. */
std::string CopyFromOldName(StringID id, const SavegameVersion &from);
/** Takes a thing's name out of the table, and gives it the text of a generated one; false when it has a text. */
bool TakeOldName(std::string &name, StringID &id, StringID generated, const SavegameVersion &from);
