/**
 * What the rail types are: their looks, costs and speeds, and who can run on them.
 *
 * The first four rows are built in, and add-ons fill others. Two rules decide everything: a vehicle of type v may run
 * on track of type t when t is in v's `compatible_types`, and an engine has power there when t is in its
 * `powered_types`.
 */
#pragma once

#include "base/bitmath_func.h"
#include "base/enum_type.h"
#include "base/money.h"
#include "base/strings_type.h"
#include "gfx/sprite_type.h"
#include "grid/owner_type.h"
#include "rail/rail_type.h"

struct SpriteGroup;

/** Pictures that an add-on can bring for a rail type. */
enum RailTypeSpriteGroup : uint8_t {
	RTSG_CURSORS, ///< icons and cursors of the toolbar
	RTSG_OVERLAY, ///< rails without ground
	RTSG_GROUND,
	RTSG_TUNNEL,
	RTSG_WIRES,
	RTSG_PYLONS,
	RTSG_BRIDGE,
	RTSG_CROSSING,
	RTSG_DEPOT,
	RTSG_FENCES,
	RTSG_END,
};

/** The runs of built-in pictures. */
enum RailTrackSprite : uint8_t {
	RTS_SINGLE,   ///< one piece with its ground: y, x, upper, lower, right, left, both straight ones, then 12 on slopes
	RTS_PAIR,     ///< two parallel pieces: upper and lower, left and right
	RTS_JUNCTION, ///< ground under more pieces: none at the NE, SW, NW, SE edge, all
	RTS_OVERLAY_X, ///< one piece without ground, as the next ones
	RTS_OVERLAY_Y,
	RTS_OVERLAY_UPPER,
	RTS_OVERLAY_LOWER,
	RTS_OVERLAY_RIGHT,
	RTS_OVERLAY_LEFT,
	RTS_OVERLAY_SLOPED, ///< for slopes up to NE, SE, SW, NW
	RTS_CROSSING,
	RTS_TUNNEL,
	RTS_END,
};

enum RailTypeText : uint8_t {
	RTT_TOOLBAR_CAPTION,
	RTT_MENU,
	RTT_BUILD_CAPTION,
	RTT_REPLACE,
	RTT_NEW_ENGINE, ///< the kind of engine that was developed
	RTT_END,
};

enum RailTypeFlags : uint32_t {
	RTF_NONE = 0,
	RTF_CATENARY = 1,
	RTF_NO_LEVEL_CROSSING = 2,
};
DECLARE_ENUM_AS_BIT_SET(RailTypeFlags)

constexpr uint16_t MAX_SPEED_IN_DEPOT = 61; ///< of trains that drive realistically

struct RailtypeInfo {
	SpriteID track_sprites[RTS_END] = {};
	SpriteID button_sprites[8] = {}; ///< in the order of the toolbar's tools
	SpriteID cursor_sprites[8] = {};
	StringID texts[RTT_END] = {};
	uint32_t snow_sprite_offset = 0; ///< to the pictures on snow or desert
	RailTypes powered_types = 0;     ///< where engines of this type have power
	RailTypes compatible_types = 0;  ///< where vehicles of this type can run
	uint32_t graphics_offset = 0;    ///< from plain rail's depots and stations to this type's
	uint32_t bridge_sprite_offset = 0;
	uint8_t station_ground_offset = 0; ///< which ground add-ons draw under their stations
	uint8_t curve_speed_factor = 0;    ///< how much faster trains take curves
	RailTypeFlags type_flags = RTF_NONE;
	uint16_t cost_multiplier = 0;  ///< eighths of BPR_RAIL_BUILD
	uint8_t acceleration_kind = 0; ///< normal, monorail, maglev
	uint16_t speed_limit = 0;      ///< 0 for none
	uint32_t label = 0;            ///< four letters, the first in the highest byte; 0 marks a free row
	uint8_t map_colour = 0;
	const SpriteGroup *sprite_groups[RTSG_END] = {};
};

extern RailtypeInfo _railtypes[RAILTYPE_END];

inline const RailtypeInfo *GetRailTypeInfo(RailType rt) { return &_railtypes[rt]; }
inline bool IsCompatibleRail(RailType vehicle, RailType track)
{
	return HasBit(GetRailTypeInfo(vehicle)->compatible_types, track);
}
inline bool HasPowerOnRail(RailType engine, RailType track)
{
	return HasBit(GetRailTypeInfo(engine)->powered_types, track);
}
inline bool HasRailCatenary(RailType rt) { return (GetRailTypeInfo(rt)->type_flags & RTF_CATENARY) != 0; }

/** Only the built-in types; before add-ons are loaded. */
void ResetRailTypes();
/** Finds the icons of all types; after add-ons were loaded. */
void InitRailTypes();
/** Takes a free row for a new type; INVALID_RAILTYPE when there is none. */
RailType AllocateRailType(uint32_t label);
RailType GetRailTypeByLabel(uint32_t label);

/** Whether a company has engines for a type. */
bool HasRailtypeAvail(CompanyID company, RailType rt);
/** Whether a command's rail type exists, and the acting company may build it. */
bool ValParamRailtype(RailType rt);
/** The most modern type that a company can build. */
RailType GetBestRailtype(CompanyID company);
/** Finds out which types a company can build, by its engines. */
RailTypes GetCompanyRailtypes(CompanyID company);

/** Of one piece of track. */
Money RailBuildCost(RailType rt);
Money RailClearCost(RailType rt);
