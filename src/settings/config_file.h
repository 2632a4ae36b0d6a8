/**
 * The configuration file: the settings tables as text, with groups of other rooms between them.
 *
 * The file is read once when the program starts and written when it ends. What nobody knows in it stays. It holds
 * passwords, so only its owner can read it.
 */
#pragma once

#include <optional>

#include "files/ini.h"
#include "settings/setting_desc.h"

void LoadFromConfig();

/** False when the file could not be written; the old one is still there, and the player has been told. */
bool SaveToConfig();

/** Mends values that former versions wrote as defaults and that are bad ones now. */
void CheckConfig();

/** The configuration file as it is on disk; nothing when it is there but cannot be read. */
std::optional<IniFile> IniLoadConfig();
