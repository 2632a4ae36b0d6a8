/**
 * Stand-ins for what the formatter asks of rooms that nobody has built yet: nameless things.
 */
#include "catalogue/texts.h"
#include "program/stand_in.h"
#include "text/addon_texts.h"
#include "text/names.h"

STAND_IN void SortNetworkLanguages() {}

STAND_IN std::string_view GetGRFStringPtr(uint16_t) { return {}; }
STAND_IN StringID GetGRFStringID(uint32_t, uint16_t) { return TXT_COMMON_UNDEFINED; }
STAND_IN NewGRFStringCode RemapNewGRFStringControlCode(WChar, std::string &, std::string_view &) { return {}; }
STAND_IN void SetCurrentGrfLangID(uint8_t) {}
