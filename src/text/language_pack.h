/**
 * The file of a language: a header, and behind it the texts of all 32 tabs, each with its length in front.
 *
 * All numbers are little-endian, only the second length byte follows the first. A length from 192 on takes two bytes:
 * (first & 63) << 8 | second.
 */
#pragma once

#include <cstdint>

inline constexpr int TEXT_TABS = 32;      ///< the upper five bits of a text's number
inline constexpr int TEXTS_IN_TAB = 2048; ///< the lower eleven

inline constexpr char LANGUAGE_PACK_IDENT[] = {'L', 'A', 'N', 'G'};
inline constexpr uint32_t LANGUAGE_PACK_VERSION = 0x2894'873F;
inline constexpr uint32_t LANGUAGE_PACK_MAX_SIZE = 200'000;

/** Where the header's fields stand. */
inline constexpr int LPO_IDENT = 0;
inline constexpr int LPO_VERSION = 4;
inline constexpr int LPO_ENGLISH_NAME = 8; ///< 32 bytes, like every text here with a zero at its end
inline constexpr int LPO_NATIVE_NAME = 40; ///< 32 bytes
inline constexpr int LPO_ISO_CODE = 72;    ///< 16 bytes
inline constexpr int LPO_STRING_COUNTS = 88;
inline constexpr int LPO_THOUSANDS_SEPARATOR = 152; ///< 8 bytes, like the next two
inline constexpr int LPO_CURRENCY_SEPARATOR = 160;
inline constexpr int LPO_DECIMAL_SEPARATOR = 168;
inline constexpr int LPO_PLURAL_RULE = 176;
inline constexpr int LPO_TEXT_DIRECTION = 177;
inline constexpr int LPO_FONT_LANG_ID = 178;
inline constexpr int LPO_GRF_LANG_ID = 180;
inline constexpr int LANGUAGE_PACK_HEADER_SIZE = 184;
