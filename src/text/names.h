/**
 * A bell: the formatter asks the world what things are called.
 *
 * Whoever owns the things answers with the name that a player gave, or with a text and its parameters. A thing that is
 * gone has an empty name: texts about it may outlive it. An answer leaves the parameters alone that are set for the
 * text.
 */
#pragma once

#include <array>
#include <cstdint>
#include <string>

#include "base/strings_type.h"

/** What a thing is called. */
struct Naming {
	std::string given;                       ///< wins when it is not empty
	StringID text = 0;                       ///< 0: none
	std::array<uint64_t, 3> parameters = {}; ///< of the text
};

Naming GetTownNaming(uint32_t town);
Naming GetStationNaming(uint16_t station);
Naming GetWaypointNaming(uint32_t waypoint);
Naming GetIndustryNaming(uint32_t industry);
Naming GetVehicleNaming(uint32_t vehicle);
Naming GetEngineNaming(uint16_t engine);
Naming GetGroupNaming(uint32_t group);
Naming GetSignNaming(uint32_t sign);
Naming GetCompanyNaming(uint32_t company);
Naming GetPresidentNaming(uint32_t company);
/** The number behind the name of a company that a person runs. */
Naming GetCompanyNumberNaming(uint32_t company);

/** How amounts of a cargo are told. */
struct CargoTexts {
	StringID units_volume = 0; ///< the unit
	StringID quantifier = 0;   ///< the whole phrase, with the amount as parameter
};

CargoTexts GetCargoTexts(uint8_t cargo);

inline constexpr size_t TOWN_NAME_GENERATORS = 21;

/** The name that a generator makes of a seed. */
std::string GenerateTownNameString(size_t generator, uint32_t seed);

/** Another language is spoken: whoever sorts by text sorts anew. */
void SortNetworkLanguages();
