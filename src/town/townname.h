/**
 * Names that the game makes up for towns. They are never stored: a town keeps the seed.
 */
#pragma once

#include <optional>
#include <string>
#include <unordered_set>

#include "town/townname_type.h"

/** The generated name, whatever a player calls the town. */
std::string GetTownName(const Town *t);
std::string GetTownName(const TownNameParams &params, uint32_t seed);

/** Whether a seed gives a name that is short enough, and no town has yet. */
bool VerifyTownName(uint32_t seed, const TownNameParams &params);
/** Finds a seed for a new town's name, if there is one. */
std::optional<uint32_t> GenerateTownName();

/** The same for many towns: names are made whenever they are needed, so this remembers those that are taken. */
class FreeTownNames {
public:
	FreeTownNames();
	std::optional<uint32_t> Find() const;
	/** A town was founded with this seed. */
	void Take(uint32_t seed) { this->taken.insert(GetTownName(this->params, seed)); }

private:
	TownNameParams params;
	std::unordered_set<std::string> taken;
};
