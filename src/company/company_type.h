/**
 * The colours in which a company paints its vehicles.
 */
#pragma once

#include <cstdint>

#include "base/enum_type.h"
#include "gfx/colours_type.h"

/** Groups of vehicles with colours of their own. */
enum LiveryScheme : uint8_t {
	LS_DEFAULT, ///< the company's colour, and for all groups without colours of their own
	LS_STEAM_ENGINE,
	LS_DIESEL_ENGINE,
	LS_ELECTRIC_ENGINE,
	LS_MONORAIL_ENGINE,
	LS_MAGLEV_ENGINE,
	LS_DIESEL_MULTIPLE_UNIT,
	LS_ELECTRIC_MULTIPLE_UNIT,
	LS_PASSENGER_WAGON_STEAM,
	LS_PASSENGER_WAGON_DIESEL,
	LS_PASSENGER_WAGON_ELECTRIC,
	LS_PASSENGER_WAGON_MONORAIL,
	LS_PASSENGER_WAGON_MAGLEV,
	LS_FREIGHT_WAGON,
	LS_BUS,
	LS_TRUCK,
	LS_PASSENGER_SHIP,
	LS_FREIGHT_SHIP,
	LS_HELICOPTER,
	LS_SMALL_PLANE,
	LS_LARGE_PLANE,
	LS_PASSENGER_TRAM,
	LS_FREIGHT_TRAM,
	LS_END,
};
DECLARE_ENUM_INCREMENT(LiveryScheme)

struct Livery {
	bool in_use = false; ///< the group has colours of its own; of LS_DEFAULT: some group has
	Colours colour1 = COLOUR_DARK_BLUE;
	Colours colour2 = COLOUR_DARK_BLUE; ///< only some add-ons show it
};

/** A manager's portrait; its parts are bit fields (`manager_face.h`). */
using CompanyManagerFace = uint32_t;
