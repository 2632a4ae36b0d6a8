/**
 * Names that the game makes up for towns. They are never stored: a town keeps the seed.
 */
#pragma once

#include <optional>
#include <string>

#include "town/townname_type.h"

/** The generated name, whatever a player calls the town. */
std::string GetTownName(const Town *t);
std::string GetTownName(const TownNameParams &params, uint32_t seed);

/** Whether a seed gives a name that is short enough, and no town has yet. */
bool VerifyTownName(uint32_t seed, const TownNameParams &params);
/** Finds a seed for a new town's name, if there is one. */
std::optional<uint32_t> GenerateTownName();
