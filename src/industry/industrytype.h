/**
 * What the types of industries are, and the looks that their tiles can have.
 */
#pragma once

#include <array>
#include <vector>

#include "base/enum_type.h"
#include "base/money.h"
#include "base/strings_type.h"
#include "cargo/cargo_type.h"
#include "command/command_type.h"
#include "grid/map.h"
#include "industry/industry_map.h"
#include "newgrf/addon_type.h"
#include "settings/climate_type.h"

/** How production changes over the years. */
enum IndustryLifeType : uint32_t {
	INDUSTRYLIFE_BLACK_HOLE = 0, ///< never
	INDUSTRYLIFE_EXTRACTIVE = 1, ///< mines
	INDUSTRYLIFE_ORGANIC = 2,    ///< farms and forests
	INDUSTRYLIFE_PROCESSING = 4, ///< closes without work
};
DECLARE_ENUM_AS_BIT_SET(IndustryLifeType)

enum IndustryBehaviour : uint32_t {
	INDUSTRYBEH_NONE = 0,
	INDUSTRYBEH_PLANT_FIELDS = 0x1,
	INDUSTRYBEH_CUT_TREES = 0x2,
	INDUSTRYBEH_BUILT_ONWATER = 0x4,
	INDUSTRYBEH_TOWN1200_MORE = 0x8, ///< in place of houses of towns with at least 1200 people
	INDUSTRYBEH_ONLY_INTOWN = 0x10,  ///< in place of houses
	INDUSTRYBEH_ONLY_NEARTOWN = 0x20,
	INDUSTRYBEH_PLANT_ON_BUILT = 0x40, ///< begins with fields around it
	INDUSTRYBEH_DONT_INCR_PROD = 0x80, ///< in the temperate climate
	INDUSTRYBEH_BEFORE_1950 = 0x100,   ///< opens by itself only until 1950, or with the next one only from 1960 on
	INDUSTRYBEH_AFTER_1960 = 0x200,
	INDUSTRYBEH_AI_AIRSHIP_ROUTES = 0x400,
	INDUSTRYBEH_AIRPLANE_ATTACKS = 0x800,
	INDUSTRYBEH_CHOPPER_ATTACKS = 0x1000,
	INDUSTRYBEH_CAN_SUBSIDENCE = 0x2000,
	INDUSTRYBEH_PROD_MULTI_HANDLING = 0x4000,  ///< add-ons see the production level
	INDUSTRYBEH_PRODCALLBACK_RANDOM = 0x8000,  ///< production callbacks get random bits
	INDUSTRYBEH_NOBUILT_MAPCREATION = 0x10000, ///< a new world need not have one
	INDUSTRYBEH_CANCLOSE_LASTINSTANCE = 0x20000,
};
DECLARE_ENUM_AS_BIT_SET(IndustryBehaviour)

/** The rule about its place that a type has. */
enum IndustryPlacementCheck : uint8_t {
	CHECK_NOTHING,
	CHECK_FOREST,
	CHECK_REFINERY,
	CHECK_FARM,
	CHECK_PLANTATION,
	CHECK_WATER,
	CHECK_LUMBERMILL,
	CHECK_BUBBLEGEN,
	CHECK_OIL_RIG,
	CHECK_END,
};
/** Whether an industry may stand there. */
using CheckNewIndustryProc = CommandCost(TileIndex tile);
extern CheckNewIndustryProc *const _check_new_industry_procs[CHECK_END];

/** A tile of a layout. */
struct IndustryTileTable {
	TileIndexDiffC offset; ///< from the north tile
	IndustryGfx gfx;
};
using IndustryLayout = std::vector<IndustryTileTable>;

struct IndustrySpec {
	std::vector<IndustryLayout> layouts;                 ///< without any, it is never built
	uint8_t cost_multiplier = 0;                         ///< 256ths of its base price
	int32_t removal_cost_multiplier = 0;                 ///< 256ths of BPR_INDUSTRY_CLEAR
	uint32_t prospecting_chance = 0;                     ///< of 2^32
	IndustryType conflicting_types[3] = {255, 255, 255}; ///< types that stay away from it; 255 for none
	IndustryPlacementCheck check_proc = CHECK_NOTHING;
	CargoID produced_cargo[INDUSTRY_NUM_OUTPUTS] = {INVALID_CARGO, INVALID_CARGO};
	uint8_t production_rate[INDUSTRY_NUM_OUTPUTS] = {};
	uint8_t minimal_cargo = 0; ///< stations get cargo only when more than this waits
	CargoID accepted_cargo[INDUSTRY_NUM_INPUTS] = {INVALID_CARGO, INVALID_CARGO, INVALID_CARGO};
	uint16_t input_cargo_multiplier[INDUSTRY_NUM_INPUTS][INDUSTRY_NUM_OUTPUTS] = {}; ///< 256ths of input become output
	IndustryLifeType life_type = INDUSTRYLIFE_BLACK_HOLE;
	uint8_t climate_mask = 0; ///< a bit for each climate
	IndustryBehaviour behaviour = INDUSTRYBEH_NONE;
	uint8_t map_colour = 0;
	StringID name_text = 0;
	StringID new_industry_text = 0;
	StringID closure_text = 0;
	StringID production_up_text = 0;
	StringID production_down_text = 0;
	StringID station_name_text = 0; ///< not 0: stations may be named after it
	uint8_t appear_ingame[CLIMATE_END] = {};
	uint8_t appear_creation[CLIMATE_END] = {};
	std::vector<uint8_t> random_sounds;

	/* What only add-ons use. */
	FromAddon<> addon;
	bool enabled = false;
	IndustryType substitute_type = INVALID_INDUSTRYTYPE;
	IndustryType override_type = INVALID_INDUSTRYTYPE; ///< the type that stands in place of this one

	/** Whether there can be new ones. */
	bool CanBeBuilt() const { return this->enabled && !this->layouts.empty(); }
	/** Whether it makes cargo of nothing. */
	bool IsRawIndustry() const;
	Money GetConstructionCost() const;
	Money GetRemovalCost() const;
};

struct IndustryTileSpec {
	/** Not only slopes: on land or on water, whatever the type says. */
	static constexpr uint32_t NO_WATER_CHECK = 0x20;
	static constexpr uint8_t NO_GFX = 255;

	CargoID accepted_cargo[INDUSTRY_NUM_INPUTS] = {INVALID_CARGO, INVALID_CARGO, INVALID_CARGO};
	uint8_t acceptance[INDUSTRY_NUM_INPUTS] = {}; ///< eighths
	uint32_t refused_slopes = 0;                  ///< bits of Slope, and NO_WATER_CHECK
	uint8_t production_gfx = NO_GFX;              ///< its look after the industry sent cargo off
	uint8_t next_gfx = NO_GFX;                    ///< its look after the next tile loop
	bool draw_by_animation = false;               ///< the frame takes the place of the building stage

	/* What only add-ons use. */
	FromAddon<> addon;
	uint32_t special_flags = 0;
	bool enabled = false;
	IndustryGfx substitute_gfx = INVALID_INDUSTRYTILE; ///< the built-in look without pictures of its own
	IndustryGfx override_gfx = INVALID_INDUSTRYTILE;   ///< the look that stands in place of this one
};

/** The built-in types as they were; add-ons begin theirs with a copy of one, or take over its layouts. */
extern const std::array<IndustrySpec, NEW_INDUSTRYOFFSET> _origin_industry_specs;

extern IndustrySpec _industry_specs[NUM_INDUSTRYTYPES];
extern IndustryTileSpec _industry_tile_specs[NUM_INDUSTRYTILES];

inline const IndustrySpec *GetIndustrySpec(IndustryType type) { return &_industry_specs[type]; }
inline const IndustryTileSpec *GetIndustryTileSpec(IndustryGfx gfx) { return &_industry_tile_specs[gfx]; }

/** A look, or the one that stands in its place. */
inline IndustryGfx GetTranslatedIndustryGfx(IndustryGfx gfx)
{
	if (gfx == GFX_WATERTILE_SPECIALCHECK) return gfx;
	const IndustryGfx in_its_place = GetIndustryTileSpec(gfx)->override_gfx;
	return in_its_place == INVALID_INDUSTRYTILE ? gfx : in_its_place;
}
inline IndustryGfx GetIndustryGfx(TileIndex tile) { return GetTranslatedIndustryGfx(GetCleanIndustryGfx(tile)); }

/** Only the built-in types and looks; before add-ons are loaded. */
void ResetIndustries();
/** Whether land must not slope that way under a tile; `refused` as in IndustryTileSpec. */
bool IsSlopeRefused(Slope current, uint32_t refused);
