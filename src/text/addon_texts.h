/**
 * A bell: texts that add-ons bring, and the values that their callbacks hand to them.
 */
#pragma once

#include <cstdint>
#include <optional>
#include <string>
#include <string_view>

#include "base/string_func.h"
#include "base/strings_type.h"

/** The text of an add-on in the player's language, by its place among all of them. */
std::string_view GetGRFStringPtr(uint16_t index);

/** The number of an add-on's own text, or TXT_COMMON_UNDEFINED; add-on 0 is the one that was asked last. */
StringID GetGRFStringID(uint32_t grfid, uint16_t string_id);

/** What to do about a code of add-on texts. */
struct NewGRFStringCode {
	WChar code = 0;                ///< the formatter's code to obey in its place; 0: nothing more to do
	std::optional<uint64_t> value; ///< stands for the next parameter
};

/** Obeys a code from SCC_NEWGRF_FIRST on; it may shorten the output and take characters off the rest of the text. */
NewGRFStringCode RemapNewGRFStringControlCode(WChar code, std::string &output, std::string_view &rest);

/** Another language is spoken; its number is that of add-ons. */
void SetCurrentGrfLangID(uint8_t language_id);
