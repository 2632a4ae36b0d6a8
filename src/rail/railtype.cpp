/**
 * The table of rail types, who may build them, and what a piece of track costs.
 */
#include <algorithm>
#include <iterator>

#include "base/bitmath_func.h"
#include "catalogue/sprites.h"
#include "catalogue/texts/engine.h"
#include "catalogue/texts/menu.h"
#include "catalogue/texts/rail.h"
#include "catalogue/texts/replace.h"
#include "command/acting.h"
#include "company/company_base.h"
#include "company/economy.h"
#include "newgrf/infrastructure.h"
#include "rail/rail.h"
#include "settings/game_rules.h"
#include "vehicle/engine.h"

// Keeps the rail types in one table, indexed by RailType, and works out from it and from the
// companies and engines who may build a type and at what price. ResetRailTypes puts the four
// original rows in front and blanks the others; AllocateRailType then claims a blank row for a
// label, and InitRailTypes gives rows with a cursor sprite group their own buttons and cursors. A
// label of 0 marks a free row, and the search, the allocation and the reset all rely on that. The
// reset wipes claimed rows and their sprite groups, so it has to come before the other two.
RailtypeInfo _railtypes[RAILTYPE_END];

// Measured on the sprites of plain rail but used in all four original rows, so the sprites of the
// other types have to keep the same distance.
static constexpr uint32_t SNOW_SPRITE_OFFSET = SPR_RAIL_SNOW - SPR_RAIL_FLAT;
static constexpr uint8_t MAP_COLOUR = 10;

// Bit n stands for type n, as HasBit reads it in a company's set: rail and electric give 1 | 2 =
// 3. INVALID_RAILTYPE must not get in, as a shift by 255 is undefined.
static constexpr RailTypes TypeBits(std::initializer_list<RailType> types)
{
	RailTypes bits = 0;
	for (RailType rt : types) bits |= 1u << rt;
	return bits;
}

/* The buttons and cursors are: four directions, any direction, depot, tunnel, conversion. */
static constexpr RailtypeInfo _original_railtypes[] = {
	{
		.track_sprites = {SPR_RAIL_FLAT, SPR_RAIL_PAIR, SPR_RAIL_JUNCTION, SPR_RAIL_PIECE, SPR_RAIL_PIECE + 1,
			SPR_RAIL_PIECE + 2, SPR_RAIL_PIECE + 3, SPR_RAIL_PIECE + 4, SPR_RAIL_PIECE + 5, SPR_RAIL_PIECE_SLOPE,
			SPR_CROSSING_RAIL_GRASS, SPR_TUNNEL_RAIL},
		.button_sprites = {SPR_ICON_RAIL_TRACK, SPR_ICON_RAIL_TRACK + 1, SPR_ICON_RAIL_TRACK + 2,
			SPR_ICON_RAIL_TRACK + 3, SPR_ICON_RAIL_AUTO, SPR_ICON_RAIL_DEPOT, SPR_ICON_RAIL_TUNNEL,
			SPR_ICON_RAIL_CONVERT},
		.cursor_sprites = {SPR_CURSOR_RAIL_TRACK, SPR_CURSOR_RAIL_TRACK + 1, SPR_CURSOR_RAIL_TRACK + 2,
			SPR_CURSOR_RAIL_TRACK + 3, SPR_CURSOR_RAIL_AUTO, SPR_CURSOR_RAIL_DEPOT, SPR_CURSOR_RAIL_TUNNEL,
			SPR_CURSOR_RAIL_CONVERT},
		.texts = {TXT_RAIL_TOOLBAR_RAIL_CAPTION, TXT_MENU_BUILD_RAIL, TXT_RAIL_BUILD_VEHICLES_RAIL_CAPTION,
			TXT_REPLACE_RAIL_VEHICLES, TXT_ENGINE_CATEGORY_RAIL},
		.snow_sprite_offset = SNOW_SPRITE_OFFSET,
		.powered_types = TypeBits({RAILTYPE_RAIL, RAILTYPE_ELECTRIC}),
		.compatible_types = TypeBits({RAILTYPE_RAIL, RAILTYPE_ELECTRIC}),
		.cost_multiplier = 8,
		.label = LettersToNumber("RAIL"),
		.map_colour = MAP_COLOUR,
	},
	{
		.track_sprites = {SPR_RAIL_FLAT, SPR_RAIL_PAIR, SPR_RAIL_JUNCTION, SPR_RAIL_PIECE, SPR_RAIL_PIECE + 1,
			SPR_RAIL_PIECE + 2, SPR_RAIL_PIECE + 3, SPR_RAIL_PIECE + 4, SPR_RAIL_PIECE + 5, SPR_RAIL_PIECE_SLOPE,
			SPR_CROSSING_RAIL_GRASS, SPR_TUNNEL_RAIL},
		.button_sprites = {SPR_ICON_ELRAIL_TRACK, SPR_ICON_ELRAIL_TRACK + 1, SPR_ICON_ELRAIL_TRACK + 2,
			SPR_ICON_ELRAIL_TRACK + 3, SPR_ICON_ELRAIL_AUTO, SPR_ICON_ELRAIL_DEPOT, SPR_ICON_ELRAIL_TUNNEL,
			SPR_ICON_ELRAIL_CONVERT},
		.cursor_sprites = {SPR_CURSOR_ELRAIL_TRACK, SPR_CURSOR_ELRAIL_TRACK + 1, SPR_CURSOR_ELRAIL_TRACK + 2,
			SPR_CURSOR_ELRAIL_TRACK + 3, SPR_CURSOR_ELRAIL_AUTO, SPR_CURSOR_ELRAIL_DEPOT, SPR_CURSOR_ELRAIL_TUNNEL,
			SPR_CURSOR_ELRAIL_CONVERT},
		.texts = {TXT_RAIL_TOOLBAR_ELECTRIFIED_CAPTION, TXT_MENU_BUILD_ELECTRIC_RAIL,
			TXT_RAIL_BUILD_VEHICLES_ELECTRIFIED_CAPTION, TXT_REPLACE_ELECTRIFIED_VEHICLES, TXT_ENGINE_CATEGORY_RAIL},
		.snow_sprite_offset = SNOW_SPRITE_OFFSET,
		.powered_types = TypeBits({RAILTYPE_ELECTRIC}),
		.compatible_types = TypeBits({RAILTYPE_RAIL, RAILTYPE_ELECTRIC}),
		.type_flags = RTF_CATENARY,
		.cost_multiplier = 12,
		.label = LettersToNumber("ELRL"),
		.map_colour = MAP_COLOUR,
	},
	{
		.track_sprites = {SPR_MONORAIL_FLAT, SPR_MONORAIL_PAIR, SPR_MONORAIL_JUNCTION, SPR_MONORAIL_PIECE,
			SPR_MONORAIL_PIECE + 1, SPR_MONORAIL_PIECE + 2, SPR_MONORAIL_PIECE + 3, SPR_MONORAIL_PIECE + 4,
			SPR_MONORAIL_PIECE + 5, SPR_MONORAIL_PIECE_SLOPE, SPR_CROSSING_MONORAIL_GRASS, SPR_TUNNEL_MONORAIL},
		.button_sprites = {SPR_ICON_MONORAIL_TRACK, SPR_ICON_MONORAIL_TRACK + 1, SPR_ICON_MONORAIL_TRACK + 2,
			SPR_ICON_MONORAIL_TRACK + 3, SPR_ICON_MONORAIL_AUTO, SPR_ICON_MONORAIL_DEPOT, SPR_ICON_MONORAIL_TUNNEL,
			SPR_ICON_MONORAIL_CONVERT},
		.cursor_sprites = {SPR_CURSOR_MONORAIL_TRACK, SPR_CURSOR_MONORAIL_TRACK + 1, SPR_CURSOR_MONORAIL_TRACK + 2,
			SPR_CURSOR_MONORAIL_TRACK + 3, SPR_CURSOR_MONORAIL_AUTO, SPR_CURSOR_MONORAIL_DEPOT,
			SPR_CURSOR_MONORAIL_TUNNEL, SPR_CURSOR_MONORAIL_CONVERT},
		.texts = {TXT_RAIL_TOOLBAR_MONORAIL_CAPTION, TXT_MENU_BUILD_MONORAIL, TXT_RAIL_BUILD_VEHICLES_MONORAIL_CAPTION,
			TXT_REPLACE_MONORAIL_VEHICLES, TXT_ENGINE_CATEGORY_MONORAIL},
		.snow_sprite_offset = SNOW_SPRITE_OFFSET,
		.powered_types = TypeBits({RAILTYPE_MONORAIL}),
		.compatible_types = TypeBits({RAILTYPE_MONORAIL}),
		.graphics_offset = 82,
		.bridge_sprite_offset = 16,
		.station_ground_offset = 1,
		.curve_speed_factor = 1,
		.cost_multiplier = 16,
		.acceleration_kind = 1,
		.label = LettersToNumber("MONO"),
		.map_colour = MAP_COLOUR,
	},
	{
		.track_sprites = {SPR_MAGLEV_FLAT, SPR_MAGLEV_PAIR, SPR_MAGLEV_JUNCTION, SPR_MAGLEV_PIECE, SPR_MAGLEV_PIECE + 1,
			SPR_MAGLEV_PIECE + 2, SPR_MAGLEV_PIECE + 3, SPR_MAGLEV_PIECE + 4, SPR_MAGLEV_PIECE + 5,
			SPR_MAGLEV_PIECE_SLOPE, SPR_CROSSING_MAGLEV_GRASS, SPR_TUNNEL_MAGLEV},
		/* The icons of the last two directions have changed places. */
		.button_sprites = {SPR_ICON_MAGLEV_TRACK, SPR_ICON_MAGLEV_TRACK + 1, SPR_ICON_MAGLEV_TRACK + 3,
			SPR_ICON_MAGLEV_TRACK + 2, SPR_ICON_MAGLEV_AUTO, SPR_ICON_MAGLEV_DEPOT, SPR_ICON_MAGLEV_TUNNEL,
			SPR_ICON_MAGLEV_CONVERT},
		.cursor_sprites = {SPR_CURSOR_MAGLEV_TRACK, SPR_CURSOR_MAGLEV_TRACK + 1, SPR_CURSOR_MAGLEV_TRACK + 2,
			SPR_CURSOR_MAGLEV_TRACK + 3, SPR_CURSOR_MAGLEV_AUTO, SPR_CURSOR_MAGLEV_DEPOT, SPR_CURSOR_MAGLEV_TUNNEL,
			SPR_CURSOR_MAGLEV_CONVERT},
		.texts = {TXT_RAIL_TOOLBAR_MAGLEV_CAPTION, TXT_MENU_BUILD_MAGLEV, TXT_RAIL_BUILD_VEHICLES_MAGLEV_CAPTION,
			TXT_REPLACE_MAGLEV_VEHICLES, TXT_ENGINE_CATEGORY_MAGLEV},
		.snow_sprite_offset = SNOW_SPRITE_OFFSET,
		.powered_types = TypeBits({RAILTYPE_MAGLEV}),
		.compatible_types = TypeBits({RAILTYPE_MAGLEV}),
		.graphics_offset = 164,
		.bridge_sprite_offset = 24,
		.station_ground_offset = 2,
		.curve_speed_factor = 2,
		.cost_multiplier = 24,
		.acceleration_kind = 2,
		.label = LettersToNumber("MGLV"),
		.map_colour = MAP_COLOUR,
	},
};

/* The table. */

void ResetRailTypes()
{
	// Blanking comes first and covers the whole table: the copy reaches only rows 0 to 3, and rows
	// 4 to 15 need label 0 to count as free.
	std::fill(std::begin(_railtypes), std::end(_railtypes), RailtypeInfo{});
	std::copy(std::begin(_original_railtypes), std::end(_original_railtypes), _railtypes);
}

// Has to run after the sprite groups are set, since it looks at each row's group just once and
// writes the sprites it finds into the row.
void InitRailTypes()
{
	for (RailtypeInfo &rti : _railtypes) {
		// Rows without such a group keep the icons they were copied with; so do those whose group
		// yields sprite 0.
		if (rti.sprite_groups[RTSG_CURSORS] == nullptr) continue;
		SpriteID sprite = GetCustomRailSprite(&rti, INVALID_TILE, RTSG_CURSORS);
		if (sprite == 0) continue;
		// The group supplies one unbroken run, buttons first and cursors right behind. With eight
		// of each and a first sprite of 1000, the buttons get 1000 to 1007 and the cursors 1008 to
		// 1015.
		for (SpriteID &button : rti.button_sprites) button = sprite++;
		for (SpriteID &cursor : rti.cursor_sprites) cursor = sprite++;
	}
}

// The lowest row with the label wins, so a second row with the same label is never found. Asked
// for 0, it gives the first free row, or INVALID_RAILTYPE when the table is full.
RailType GetRailTypeByLabel(uint32_t label)
{
	for (RailType rt = RAILTYPE_RAIL; rt < RAILTYPE_END; ++rt) {
		if (_railtypes[rt].label == label) return rt;
	}
	return INVALID_RAILTYPE;
}

// Doesn't look whether the label is already in the table; callers ask GetRailTypeByLabel first if
// they want no duplicate. After a reset the first call gets row 4, twelve calls succeed, and the
// next returns INVALID_RAILTYPE. The label must not be 0, or the row still counts as free and the
// next call takes it again.
RailType AllocateRailType(uint32_t label)
{
	const RailType rt = GetRailTypeByLabel(0);
	if (rt == INVALID_RAILTYPE) return rt;

	RailtypeInfo &rti = _railtypes[rt];
	// Copied from the constant table, not from `_railtypes`, so changes made to the live rail row
	// are not inherited.
	rti = _original_railtypes[RAILTYPE_RAIL];
	rti.label = label;
	// The copied sets name rail and electric. A new type starts with itself alone, which for row 4
	// is 1 << 4 = 16, and no other row learns of it here.
	rti.powered_types = rti.compatible_types = TypeBits({rt});
	return rt;
}

/* Who may build them. */

bool HasRailtypeAvail(CompanyID company, RailType rt) { return HasBit(Company::Get(company)->rail_types, rt); }

// The order of the tests counts: the range keeps INVALID_RAILTYPE away from the bit test, and the
// company must be valid before HasRailtypeAvail fetches it, as the one acting need not be a
// company.
bool ValParamRailtype(RailType rt)
{
	return rt < RAILTYPE_END && Company::IsValidID(_current_company) && HasRailtypeAvail(_current_company, rt);
}

// Tries the named types from maglev downwards and never picks one from an add-on. Plain rail is
// the answer when none of them is available, without a check that the company has it.
RailType GetBestRailtype(CompanyID company)
{
	for (RailType rt : {RAILTYPE_MAGLEV, RAILTYPE_MONORAIL, RAILTYPE_ELECTRIC}) {
		if (HasRailtypeAvail(company, rt)) return rt;
	}
	return RAILTYPE_RAIL;
}

// Builds the set afresh from the engines and leaves the company's stored `rail_types` as it is. A
// type gets in through at least one train engine of this climate that is offered to the company;
// wagons alone don't open it, and without any such engine the set is empty.
RailTypes GetCompanyRailtypes(CompanyID company)
{
	RailTypes types = 0;
	for (const Engine *e : Engine::Iterate()) {
		if (e->type != VEH_TRAIN || e->IsWagon()) continue;
		if (!HasBit(e->info.climates, GetClimate())) continue;
		if (e->IsOfferedTo(company)) SetBit(types, e->rail.railtype);
	}
	return types;
}

/* What they cost. */

Money RailBuildCost(RailType rt) { return _price[BPR_RAIL_BUILD] * GetRailTypeInfo(rt)->cost_multiplier >> 3; }

// A negative cost is money paid out. The refund is capped at three quarters of what the same type
// costs to build, so it grows with the type's multiplier.
Money RailClearCost(RailType rt)
{
	/* Nobody gets rich by building and removing the same track. */
	const Money refund = RailBuildCost(rt) * 3 / 4;
	// The larger value is the smaller payout. With a build cost of 100 the cap is -75: a clearing
	// price of -90 becomes -75, while -50 or 20 stay as they are.
	return std::max(_price[BPR_RAIL_CLEAR], -refund);
}
