/**
 * The codes inside texts.
 *
 * A code is a character from U+E000 on, some with bytes behind them. The formatter obeys those that insert something
 * and passes those on that tell how to draw. Only texts of the program, its language packs and add-ons may hold codes.
 */
#pragma once

#include <cstdint>
#include <string_view>

enum StringControlCode : char32_t {
	SCC_SETX = 0xE000, ///< go on at x pixels; one byte follows
	SCC_SETXY,         ///< go on at x and y pixels; two bytes follow
	SCC_SMALLFONT,
	SCC_LARGEFONT,
	SCC_REVISION,
	SCC_COMPANY_NUM,
	SCC_STATION_FEATURES,
	SCC_INDUSTRY_NAME,
	SCC_WAYPOINT_NAME,
	SCC_STATION_NAME,
	SCC_TOWN_NAME,
	SCC_GROUP_NAME,
	SCC_VEHICLE_NAME,
	SCC_SIGN_NAME,
	SCC_COMPANY_NAME,
	SCC_PRESIDENT_NAME,
	SCC_ENGINE_NAME,
	SCC_CURRENCY_COMPACT,
	SCC_CURRENCY,
	SCC_CARGO,
	SCC_CARGO_AMOUNT,
	SCC_POWER,
	SCC_VOLUME,
	SCC_VOLUME_SHORT,
	SCC_WEIGHT,
	SCC_WEIGHT_SHORT,
	SCC_FORCE,
	SCC_VELOCITY,
	SCC_DATE_TINY,
	SCC_DATE_SHORT,
	SCC_DATE_LONG,
	SCC_DATE_ISO,
	SCC_STRING1, ///< a text that takes one parameter; the others take more
	SCC_STRING2,
	SCC_STRING3,
	SCC_STRING4,
	SCC_STRING5,
	SCC_STRING,
	SCC_COMMA,
	SCC_NUM,
	SCC_ZEROFILL_NUM,
	SCC_HEX,
	SCC_BYTES,
	SCC_STRING_ID, ///< the character behind it is the number of a text
	SCC_RAW_STRING,
	SCC_PLURAL_LIST,  ///< a parameter's place, and a list
	SCC_GENDER_LIST,  ///< the code and the place of a parameter, and a list
	SCC_GENDER_INDEX, ///< tells the gender of the text that begins with it
	SCC_ARG_INDEX,    ///< go on with the parameter of that place
	SCC_SET_CASE,     ///< the next text stands in that case
	SCC_SWITCH_CASE,  ///< the forms of a text in other cases
	SCC_COLOUR,       ///< the first text colour

	SCC_PREVIOUS_COLOUR = 0xE044,

	/* Codes of add-on texts. They show a value that a callback hands over, or change the order of these values. */
	SCC_NEWGRF_FIRST = 0xE045,
	SCC_NEWGRF_PRINT_DWORD = SCC_NEWGRF_FIRST,
	SCC_NEWGRF_PRINT_SIGNED_WORD,
	SCC_NEWGRF_PRINT_SIGNED_BYTE,
	SCC_NEWGRF_PRINT_WORD,
	SCC_NEWGRF_PRINT_DWORD_CURRENCY,
	SCC_NEWGRF_PRINT_STRING_ID,
	SCC_NEWGRF_PRINT_DATE_LONG,
	SCC_NEWGRF_PRINT_DATE_SHORT,
	SCC_NEWGRF_PRINT_SPEED,
	SCC_NEWGRF_PRINT_VOLUME,
	SCC_NEWGRF_PRINT_QWORD_CURRENCY,
	SCC_NEWGRF_PRINT_HEX_BYTE,
	SCC_NEWGRF_PRINT_HEX_WORD,
	SCC_NEWGRF_PRINT_HEX_DWORD,
	SCC_NEWGRF_PRINT_HEX_QWORD,
	SCC_NEWGRF_PUSH_WORD, ///< the character behind it is the word
	SCC_NEWGRF_UNPRINT,   ///< takes characters back, as many as the character behind it says
	SCC_NEWGRF_DISCARD_WORD,
	SCC_NEWGRF_ROTATE_TOP_4_WORDS,
	SCC_NEWGRF_LAST = SCC_NEWGRF_ROTATE_TOP_4_WORDS,

	SCC_LAST = 0xE1FF,

	SCC_SPRITE_FIRST = 0xE200, ///< small pictures between letters
	SCC_SPRITE_LAST = 0xE2FF,
};

/** What the first parameter of a code is. */
enum class ParameterKind : uint8_t {
	NONE,
	NUMBER,
	DATE,
	TEXT, ///< the number of a text
	RAW,  ///< a text itself
	CARGO,
	COMPANY,
	ENGINE,
	FACILITIES, ///< of a station
	GROUP,
	INDUSTRY,
	SIGN,
	STATION,
	TOWN,
	VEHICLE,
	WAYPOINT,
};

/** A code as language files write it: {NAME}. */
struct ControlCodeInfo {
	std::string_view name;
	char32_t code;
	uint8_t parameters; ///< how many it takes
	ParameterKind kind;
};

/* clang-format off */
inline constexpr ControlCodeInfo CONTROL_CODES[] = {
	/* name              code                  takes  what */
	{"SMALLFONT",        SCC_SMALLFONT,        0, ParameterKind::NONE},
	{"LARGEFONT",        SCC_LARGEFONT,        0, ParameterKind::NONE},
	{"REVISION",         SCC_REVISION,         0, ParameterKind::NONE},
	{"COMPANY_NUM",      SCC_COMPANY_NUM,      1, ParameterKind::COMPANY},
	{"STATION_FEATURES", SCC_STATION_FEATURES, 1, ParameterKind::FACILITIES},
	{"INDUSTRY_NAME",    SCC_INDUSTRY_NAME,    1, ParameterKind::INDUSTRY},
	{"WAYPOINT_NAME",    SCC_WAYPOINT_NAME,    1, ParameterKind::WAYPOINT},
	{"STATION_NAME",     SCC_STATION_NAME,     1, ParameterKind::STATION},
	{"TOWN_NAME",        SCC_TOWN_NAME,        1, ParameterKind::TOWN},
	{"GROUP_NAME",       SCC_GROUP_NAME,       1, ParameterKind::GROUP},
	{"VEHICLE_NAME",     SCC_VEHICLE_NAME,     1, ParameterKind::VEHICLE},
	{"SIGN_NAME",        SCC_SIGN_NAME,        1, ParameterKind::SIGN},
	{"COMPANY_NAME",     SCC_COMPANY_NAME,     1, ParameterKind::COMPANY},
	{"PRESIDENT_NAME",   SCC_PRESIDENT_NAME,   1, ParameterKind::COMPANY},
	{"ENGINE_NAME",      SCC_ENGINE_NAME,      1, ParameterKind::ENGINE},
	{"CURRENCY_COMPACT", SCC_CURRENCY_COMPACT, 1, ParameterKind::NUMBER},
	{"CURRENCY",         SCC_CURRENCY,         1, ParameterKind::NUMBER},
	{"CARGO",            SCC_CARGO,            2, ParameterKind::CARGO},
	{"CARGO_AMOUNT",     SCC_CARGO_AMOUNT,     2, ParameterKind::CARGO},
	{"POWER",            SCC_POWER,            1, ParameterKind::NUMBER},
	{"VOLUME",           SCC_VOLUME,           1, ParameterKind::NUMBER},
	{"VOLUME_SHORT",     SCC_VOLUME_SHORT,     1, ParameterKind::NUMBER},
	{"WEIGHT",           SCC_WEIGHT,           1, ParameterKind::NUMBER},
	{"WEIGHT_SHORT",     SCC_WEIGHT_SHORT,     1, ParameterKind::NUMBER},
	{"FORCE",            SCC_FORCE,            1, ParameterKind::NUMBER},
	{"VELOCITY",         SCC_VELOCITY,         1, ParameterKind::NUMBER},
	{"DATE_TINY",        SCC_DATE_TINY,        1, ParameterKind::DATE},
	{"DATE_SHORT",       SCC_DATE_SHORT,       1, ParameterKind::DATE},
	{"DATE_LONG",        SCC_DATE_LONG,        1, ParameterKind::DATE},
	{"DATE_ISO",         SCC_DATE_ISO,         1, ParameterKind::DATE},
	{"STRING1",          SCC_STRING1,          2, ParameterKind::TEXT},
	{"STRING2",          SCC_STRING2,          3, ParameterKind::TEXT},
	{"STRING3",          SCC_STRING3,          4, ParameterKind::TEXT},
	{"STRING4",          SCC_STRING4,          5, ParameterKind::TEXT},
	{"STRING5",          SCC_STRING5,          6, ParameterKind::TEXT},
	{"STRING",           SCC_STRING,           1, ParameterKind::TEXT},
	{"COMMA",            SCC_COMMA,            1, ParameterKind::NUMBER},
	{"NUM",              SCC_NUM,              1, ParameterKind::NUMBER},
	{"ZEROFILL_NUM",     SCC_ZEROFILL_NUM,     2, ParameterKind::NUMBER},
	{"HEX",              SCC_HEX,              1, ParameterKind::NUMBER},
	{"BYTES",            SCC_BYTES,            1, ParameterKind::NUMBER},
	{"RAW_STRING",       SCC_RAW_STRING,       1, ParameterKind::RAW},
	{"BLUE",             SCC_COLOUR + 0,       0, ParameterKind::NONE},
	{"SILVER",           SCC_COLOUR + 1,       0, ParameterKind::NONE},
	{"GOLD",             SCC_COLOUR + 2,       0, ParameterKind::NONE},
	{"RED",              SCC_COLOUR + 3,       0, ParameterKind::NONE},
	{"PURPLE",           SCC_COLOUR + 4,       0, ParameterKind::NONE},
	{"LTBROWN",          SCC_COLOUR + 5,       0, ParameterKind::NONE},
	{"ORANGE",           SCC_COLOUR + 6,       0, ParameterKind::NONE},
	{"GREEN",            SCC_COLOUR + 7,       0, ParameterKind::NONE},
	{"YELLOW",           SCC_COLOUR + 8,       0, ParameterKind::NONE},
	{"DKGREEN",          SCC_COLOUR + 9,       0, ParameterKind::NONE},
	{"CREAM",            SCC_COLOUR + 10,      0, ParameterKind::NONE},
	{"BROWN",            SCC_COLOUR + 11,      0, ParameterKind::NONE},
	{"WHITE",            SCC_COLOUR + 12,      0, ParameterKind::NONE},
	{"LTBLUE",           SCC_COLOUR + 13,      0, ParameterKind::NONE},
	{"GREY",             SCC_COLOUR + 14,      0, ParameterKind::NONE},
	{"DKBLUE",           SCC_COLOUR + 15,      0, ParameterKind::NONE},
	{"BLACK",            SCC_COLOUR + 16,      0, ParameterKind::NONE},
	{"PREVIOUS_COLOUR",  SCC_PREVIOUS_COLOUR,  0, ParameterKind::NONE},
	{"NL",               '\n',                 0, ParameterKind::NONE},
	{"ARROW_UP",         0xE2A0,               0, ParameterKind::NONE},
	{"ARROW_DOWN",       0xE2AA,               0, ParameterKind::NONE},
	{"ARROW_RIGHT",      0xE2AF,               0, ParameterKind::NONE},
	{"TICK",             0xE2AC,               0, ParameterKind::NONE},
	{"CROSS",            0xE2AD,               0, ParameterKind::NONE},
	{"TRAIN",            0xE2B4,               0, ParameterKind::NONE},
	{"LORRY",            0xE2B5,               0, ParameterKind::NONE},
	{"BUS",              0xE2B6,               0, ParameterKind::NONE},
	{"PLANE",            0xE2B7,               0, ParameterKind::NONE},
	{"SHIP",             0xE2B8,               0, ParameterKind::NONE},
};
/* clang-format on */

static_assert(SCC_COLOUR == 0xE033 && SCC_NEWGRF_LAST == 0xE057);
