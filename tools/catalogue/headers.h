/**
 * Makes the headers with the constants of texts, pictures and sounds, and the tables of vehicle models, buildings and
 * airports.
 */
#pragma once

#include <string>

namespace catalogue {

/** The tables of the built-in vehicle models. */
std::string MakeEngineTables(const std::string &assets);

/** How the built-in houses look; for sources that include "map/building_draw.h" and "catalogue/sprites.h". */
std::string MakeHouseTables(const std::string &assets);
/** The same for the tiles of industries. */
std::string MakeIndustryTables(const std::string &assets);
/** Which tiles the built-in industries consist of; for a source that includes "industry/industrytype.h". */
std::string MakeIndustryLayouts(const std::string &assets);

/** The built-in airports: ground plans, and the ways of aircraft; for a source that includes "station/airport.h". */
std::string MakeAirportTables(const std::string &assets);
/** How the tiles of airports look; for a source that includes "viewport/sprite_layout.h" and "catalogue/sprites.h". */
std::string MakeAirportTiles(const std::string &assets);

/** Reads the catalogues in `assets`, and writes the headers and tables into `folder`. */
void WriteHeaders(const std::string &assets, const std::string &folder);

} // namespace catalogue
