/**
 * Lists of add-ons in the configuration file: those of new games, and those that the player keeps under a name.
 */
#pragma once

#include <string>
#include <string_view>
#include <vector>

#include "newgrf/grf_config.h"

/** Takes parameters from numbers such as "1 0x20 -3"; none, when there are other things or too many. */
bool SetGRFParameters(GRFConfig &config, std::string_view text);

/** The names of the lists that the player keeps. */
std::vector<std::string> GetGRFPresetList();
GRFConfigList LoadGRFPresetFromConfig(const std::string &name);
/** False when the file could not be written. */
bool SaveGRFPresetToConfig(const std::string &name, const GRFConfigList &list);
bool DeleteGRFPresetFromConfig(const std::string &name);
