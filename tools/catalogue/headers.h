/** Makes the headers with the constants of texts, pictures and sounds, and the tables of vehicle models. */
#pragma once

#include <string>

namespace catalogue {

/** The tables of the built-in vehicle models. */
std::string MakeEngineTables(const std::string &assets);

/** Reads the catalogues in `assets` and writes texts.h, sprites.h, sounds.h and engines.inc into `folder`. */
void WriteHeaders(const std::string &assets, const std::string &folder);

} // namespace catalogue
