#pragma once

#include <cstdint>
#include <string>

#include "ai/ai_object.h"
#include "ai/script_class.h"

/** Why the last action failed. Every action that fails leaves an error; one that succeeds leaves `ERR_NONE`. */
class AIError : public AIObject {
public:
	static const ApiClass script_class;

	/** What an error is about. Each class has its own errors in its own category. */
	enum ErrorCategories : uint32_t {
		ERR_CAT_NONE,
		ERR_CAT_GENERAL,
		ERR_CAT_VEHICLE,
		ERR_CAT_STATION,
		ERR_CAT_BRIDGE,
		ERR_CAT_TUNNEL,
		ERR_CAT_TILE,
		ERR_CAT_SIGN,
		ERR_CAT_RAIL,
		ERR_CAT_ROAD,
		ERR_CAT_ORDER,
		ERR_CAT_MARINE,
		ERR_CAT_WAYPOINT,
		ERR_CAT_BIT_SIZE = 8, ///< the category stands above so many bits of an error
	};

	enum ErrorMessages : uint32_t {
		ERR_NONE,                         ///< nothing went wrong
		ERR_UNKNOWN,                      ///< the game refused, for a reason that scripts have no name for
		ERR_PRECONDITION_FAILED,          ///< the method can't do this with these arguments
		ERR_PRECONDITION_STRING_TOO_LONG, ///< a name has more than 30 bytes
		ERR_NEWGRF_SUPPLIED_ERROR,        ///< an add-on refused
		ERR_GENERAL_BASE = ERR_CAT_GENERAL << ERR_CAT_BIT_SIZE,
		ERR_NOT_ENOUGH_CASH,          ///< the company hasn't got the money
		ERR_LOCAL_AUTHORITY_REFUSES,  ///< a town doesn't like the company enough
		ERR_ALREADY_BUILT,            ///< it is there already
		ERR_AREA_NOT_CLEAR,           ///< something has to be demolished first
		ERR_OWNED_BY_ANOTHER_COMPANY, ///< it belongs to somebody else
		ERR_NAME_IS_NOT_UNIQUE,       ///< something else has that name
		ERR_FLAT_LAND_REQUIRED,       ///< the land slopes
		ERR_LAND_SLOPED_WRONG,        ///< the land slopes the wrong way
		ERR_VEHICLE_IN_THE_WAY,       ///< a vehicle is there
		ERR_SITE_UNSUITABLE,          ///< it can't stand on land of this kind
		ERR_TOO_CLOSE_TO_EDGE,        ///< the edge of the map is too close
		ERR_STATION_TOO_SPREAD_OUT,   ///< the station would cover too large an area
	};

	/** The last error. */
	static uint32_t GetLastError();
	/** What the last error is about: one of the categories. */
	static uint32_t GetErrorCategory();
	/** The name of the last error, such as "ERR_NOT_ENOUGH_CASH". */
	static std::string GetLastErrorString();

	/* The error of a refusal with this text. */
	static uint32_t StringToError(StringID text);
};
