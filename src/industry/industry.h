/**
 * Industries: what they make of what, and how much of it.
 *
 * Invariant: `location` is the smallest rectangle around an industry's tiles, each of which knows the industry.
 */
#pragma once

#include <array>
#include <vector>

#include "base/date_type.h"
#include "base/pool.h"
#include "cargo/cargo_type.h"
#include "cargo/subsidy_type.h"
#include "grid/owner_type.h"
#include "grid/tilearea_type.h"
#include "industry/industry_map.h"
#include "newgrf/storage.h"

struct Industry;
struct Town;

using IndustryPool = Pool<Industry, IndustryID, 64, 64000>;
extern IndustryPool _industry_pool;

/** Production levels; at PRODLEVEL_CLOSURE the industry goes at the end of the month. */
constexpr uint8_t PRODLEVEL_CLOSURE = 0;
constexpr uint8_t PRODLEVEL_MINIMUM = 4;
constexpr uint8_t PRODLEVEL_DEFAULT = 16;
constexpr uint8_t PRODLEVEL_MAXIMUM = 128;

constexpr int UNITS_PER_RATE = 8; ///< made in a month for each unit of `production_rate`

/** Who built it. */
enum IndustryConstructionKind : uint8_t {
	ICT_UNKNOWN, ///< in an old savegame
	ICT_NORMAL_GAMEPLAY,
	ICT_MAP_GENERATION,
	ICT_SCENARIO_EDITOR,
};

struct Industry : IndustryPool::PoolItem<&_industry_pool> {
	TileArea location;
	Town *town = nullptr; ///< the nearest one when it was built

	std::array<CargoID, INDUSTRY_NUM_OUTPUTS> produced_cargo{INVALID_CARGO, INVALID_CARGO};
	std::array<uint16_t, INDUSTRY_NUM_OUTPUTS> produced_waiting{};
	std::array<uint16_t, INDUSTRY_NUM_INPUTS> incoming_waiting{}; ///< not yet made into something
	std::array<uint8_t, INDUSTRY_NUM_OUTPUTS> production_rate{};  ///< units every 256 ticks
	uint8_t production_level = PRODLEVEL_DEFAULT;
	std::array<CargoID, INDUSTRY_NUM_INPUTS> accepted_cargo{INVALID_CARGO, INVALID_CARGO, INVALID_CARGO};

	std::array<uint16_t, INDUSTRY_NUM_OUTPUTS> month_production{};
	std::array<uint16_t, INDUSTRY_NUM_OUTPUTS> month_transported{};
	std::array<uint8_t, INDUSTRY_NUM_OUTPUTS> last_month_transported_share{}; ///< 256ths
	std::array<uint16_t, INDUSTRY_NUM_OUTPUTS> last_month_production{};
	std::array<uint16_t, INDUSTRY_NUM_OUTPUTS> last_month_transported{};

	uint16_t counter = 0; ///< ticks, counted down without end
	IndustryType type = 0;
	Owner owner = OWNER_NONE;
	uint8_t random_colour = 0;
	Year last_production_year = 0;
	uint8_t cargo_delivered = 0; ///< since its animation started last

	Owner founder = OWNER_NONE; ///< the company that paid for it
	Date construction_date = 0;
	IndustryConstructionKind construction_kind = ICT_UNKNOWN;
	Date last_cargo_accepted_date = 0;
	uint8_t selected_layout = 0; ///< plus one; 0 when it is not known

	uint16_t random_bits = 0;    ///< for add-ons, as the next two
	uint8_t random_triggers = 0; ///< that wait for others
	PersistentStorageArray storage;

	SubsidyRole subsidy_role = SUBSIDY_ROLE_NONE; ///< cache

	Industry() = default;
	/** Its tiles go with it. One that is only asked about has the index INVALID_INDUSTRY, and leaves no trace. */
	~Industry();

	static Industry *GetByTile(TileIndex tile) { return Industry::Get(GetIndustryIndex(tile)); }
	/** Null when there is no industry; else draws one number. */
	static Industry *GetRandom();
	static void PostDestructor(size_t index);
};

/** Cache: the industries of each type, in no particular order. */
extern std::array<std::vector<IndustryID>, NUM_INDUSTRYTYPES> _industries_of_type;

inline IndustryType GetIndustryType(TileIndex tile) { return Industry::GetByTile(tile)->type; }
