/**
 * What the types of houses are.
 *
 * A building of several tiles takes as many types in a row, and only the first, that of its north tile, has a size.
 */
#pragma once

#include "base/date_type.h"
#include "base/enum_type.h"
#include "base/money.h"
#include "base/strings_type.h"
#include "cargo/cargo_type.h"
#include "grid/map.h"
#include "newgrf/addon_type.h"
#include "town/town_map.h"

enum TownFlags : uint8_t;

constexpr HouseID NEW_HOUSE_OFFSET = 110; ///< add-ons define the types from here on
constexpr unsigned HOUSE_NUM_CARGOS = 3;

enum BuildingFlags : uint32_t {
	BUILDING_NONE = 0x00,
	BUILDING_1X1 = 0x01,
	BUILDING_NEEDS_FLAT_LAND = 0x02,
	BUILDING_2X1 = 0x04, ///< two tiles along x
	BUILDING_1X2 = 0x08, ///< two tiles along y
	BUILDING_2X2 = 0x10,
	BUILDING_ANIMATED = 0x20,
	BUILDING_CHURCH = 0x40,  ///< one in each town
	BUILDING_STADIUM = 0x80, ///< one in each town
	BUILDING_2_TILES_X = BUILDING_2X1 | BUILDING_2X2,
	BUILDING_2_TILES_Y = BUILDING_1X2 | BUILDING_2X2,
	BUILDING_HAS_SIZE = BUILDING_1X1 | BUILDING_2X1 | BUILDING_1X2 | BUILDING_2X2, ///< any of them: a north tile
};
DECLARE_ENUM_AS_BIT_SET(BuildingFlags)

/** Where a type is built: bits 0 to 4 are the zones of a town from its edge to its centre. */
enum HouseZones : uint32_t {
	HZ_NONE = 0x0000,
	HZ_ZONES = 0x001F,
	HZ_ARCTIC_ABOVE_SNOW = 0x0800,
	HZ_TEMPERATE = 0x1000,
	HZ_ARCTIC_BELOW_SNOW = 0x2000,
	HZ_TROPIC = 0x4000,
	HZ_TOYLAND = 0x8000,
	HZ_CLIMATES = 0xF800,
};
DECLARE_ENUM_AS_BIT_SET(HouseZones)

enum HouseExtraFlags : uint32_t {
	HOUSE_EXTRA_NONE = 0,
	HOUSE_IS_HISTORICAL = 1, ///< with add-on houses, only in new worlds
	HOUSE_IS_PROTECTED = 2,  ///< towns and computer players must not remove it
	HOUSE_MOVES_AS_ONE = 4,  ///< all its tiles are asked together whether they move
	HOUSE_FRAME_IS_RANDOM = 8,
};
DECLARE_ENUM_AS_BIT_SET(HouseExtraFlags)

struct HouseSpec {
	Year min_year = 0; ///< when it is built, both years included
	Year max_year = 0;
	uint8_t population = 0;
	uint8_t removal_cost = 0; ///< 256ths of BPR_HOUSE_CLEAR
	StringID building_name = 0;
	uint16_t remove_rating_decrease = 0; ///< what the town thinks less of who removes it
	uint8_t mail_generation = 0;
	uint8_t cargo_acceptance[HOUSE_NUM_CARGOS] = {}; ///< eighths
	CargoID accepts_cargo[HOUSE_NUM_CARGOS] = {INVALID_CARGO, INVALID_CARGO, INVALID_CARGO};
	BuildingFlags building_flags = BUILDING_NONE;
	HouseZones building_availability = HZ_NONE;
	bool enabled = false;

	/* What only add-ons use. */
	FromAddon<> addon;
	HouseID substitute_type = 0;              ///< the built-in type that is drawn without pictures of its own
	HouseID override_type = INVALID_HOUSE_ID; ///< the type that stands in place of this one
	uint8_t random_colour[4] = {};
	uint8_t probability = 0; ///< how often it is chosen
	HouseExtraFlags extra_flags = HOUSE_EXTRA_NONE;
	uint16_t class_id = 0;
	uint8_t processing_time = 0; ///< tile loops between two callbacks
	uint8_t minimum_life = 0;    ///< years before it can be replaced

	Money GetRemovalCost() const;

	static HouseSpec *Get(size_t house);
};

extern HouseSpec _house_specs[NUM_HOUSES];

inline HouseSpec *HouseSpec::Get(size_t house) { return &_house_specs[house]; }

/** The type of a house tile, or the one that stands in its place. */
inline HouseID GetHouseType(TileIndex tile)
{
	const HouseID house = GetCleanHouseType(tile);
	const HouseID in_its_place = HouseSpec::Get(house)->override_type;
	return in_its_place == INVALID_HOUSE_ID ? house : in_its_place;
}

/** The church or stadium that a house is, of which a town has only one; a bit of TownFlags, or none. */
TownFlags GetUniqueBuilding(const HouseSpec *spec);

/** Calls visit(tile) for all tiles of a building in the order of their types, the north tile first. */
template <class F>
void ForEachHouseTile(TileIndex north, BuildingFlags size, F &&visit)
{
	visit(north);
	if ((size & BUILDING_2_TILES_Y) != 0) visit(north + TileDiffXY(0, 1));
	if ((size & BUILDING_2_TILES_X) != 0) visit(north + TileDiffXY(1, 0));
	if ((size & BUILDING_2X2) != 0) visit(north + TileDiffXY(1, 1));
}

/** Only the built-in types; before add-ons are loaded. */
void ResetHouses();
/** Turns a part's type into that of the building's north tile, and returns the way there. */
TileIndexDiff GetHouseNorthPart(HouseID &house);
