/**
 * What add-ons can tell about things, and how many bytes each of it takes in a file.
 *
 * The table follows the file format alone and shares nothing with the game, so that each checks the other.
 */
#pragma once

#include <cstdint>
#include <span>
#include <string_view>

#include "support/add_on/words.h"

namespace add_on {

/** The kinds of things, by their numbers in files. */
enum Feature : uint8_t {
	TRAIN,
	ROAD_VEHICLE,
	SHIP,
	AIRCRAFT,
	STATION,
	CANAL,
	BRIDGE,
	HOUSE,
	GLOBAL,
	INDUSTRY_TILE,
	INDUSTRY,
	CARGO,
	SOUND,
	RAIL_TYPE = 0x10,
};

inline constexpr Name FEATURES[] = {
	{"train", TRAIN},
	{"road_vehicle", ROAD_VEHICLE},
	{"ship", SHIP},
	{"aircraft", AIRCRAFT},
	{"station", STATION},
	{"canal", CANAL},
	{"bridge", BRIDGE},
	{"house", HOUSE},
	{"global", GLOBAL},
	{"industry_tile", INDUSTRY_TILE},
	{"industry", INDUSTRY},
	{"cargo", CARGO},
	{"sound", SOUND},
	{"rail_type", RAIL_TYPE},
};

/**
 * The value of a property for one thing, a letter for each part:
 *
 *     B  a byte                                   C  a byte: the number of a cargo, or its label in the file's table
 *     W  a word                                   T  a word: a text, by its number or name
 *     D  four bytes                               Y  a word: a date, in days since 1920
 *     X  a byte, or 0xFF and a word               L  four bytes: a label, or a file's identification
 *
 *     [B], [L]  a byte that counts what follows, in brackets
 *
 * and lists that are parted in ways of their own:
 *
 *     s  looks of a station                       p  platforms of a station, by length and number
 *     b  pictures of a bridge                     i  layouts of an industry
 *     h  heights for 12 months of 32 days
 */
struct Property {
	Feature feature;
	uint8_t number;
	std::string_view name;
	std::string_view format;
};

std::span<const Property> AllProperties();

/** Null when there is none of that name. */
const Property *FindProperty(int feature, std::string_view name);

} // namespace add_on
