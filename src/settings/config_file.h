/**
 * The configuration file: the settings tables as text, with groups of other rooms between them.
 *
 * The file is read when the program starts and written when it ends, by servers also between. What nobody knows in it
 * stays. It holds passwords, so only its owner can read it.
 *
 * Invariant: its owner may edit it meanwhile. What has changed there, and what has changed here, since it was last read
 * or written, both hold.
 */
#pragma once

#include <optional>

#include "files/ini.h"
#include "settings/setting_desc.h"

void LoadFromConfig();
/** Takes over what its owner has changed in the file; all else stays as it is here. */
void ReloadConfig();

/** False when the file could not be written; the old one is still there, and the player has been told. */
bool SaveToConfig();
/** The same for what must outlive a power cut, unless nothing of this run shall be kept. */
void KeepConfig();
extern bool _keeps_config;

/** Mends values that former versions wrote as defaults and that are bad ones now. */
void CheckConfig();

/** The configuration file as it is on disk; nothing when it is there but cannot be read. */
std::optional<IniFile> IniLoadConfig();
