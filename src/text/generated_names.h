/** Names that the program makes up: companies and their presidents. */
#pragma once

#include <cstdint>
#include <string>

#include "base/strings_type.h"

/** The name that a text of the program (TXT_COMPANY_GENERATED_...) makes of a seed; empty for any other text. */
std::string GetSpecialNameString(StringID string, uint32_t seed);
