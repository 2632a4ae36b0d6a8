/** Makes the file that the game reads from a language file. */
#pragma once

#include <string>

#include "tools/catalogue/language.h"
#include "tools/catalogue/texts.h"

namespace catalogue {

/**
 * The whole file. English has every text and lends those that the language lacks. A fault in a wording is a
 * SourceError.
 */
std::string MakeLanguagePack(const TextCatalogue &texts, const LanguageFile &english, const LanguageFile &language);

/** English with all its texts, the names of the built-in vehicle models included. */
LanguageFile ReadEnglish(const std::string &assets);

/** Reads what belongs to a language file from `assets` and writes its pack. */
void WriteLanguagePack(const std::string &assets, const std::string &language, const std::string &output);

} // namespace catalogue
