/**
 * Placing industries, and what building, production and the tiles of industries ask of each other.
 */
#pragma once

#include "command/command_record.h"
#include "command/command_type.h"
#include "grid/tile_type.h"
#include "industry/industry_type.h"

struct Industry;
struct IndustrySpec;

/** How companies come by industries that make cargo of nothing: `construction.raw_industry_construction`. */
enum RawIndustryRule : uint8_t {
	RAW_FORBIDDEN,
	RAW_AS_OTHERS,
	RAW_BY_PROSPECTING, ///< they pay for the search, found or not
};

/** What CMD_BUILD_INDUSTRY builds at its tile. */
struct IndustryToBuild {
	IndustryType type = 0;
	uint8_t layout = 0; ///< the others are tried before it, downwards from here
	uint32_t seed = 0;  ///< for add-ons that choose the place

	void Describe(CommandFields &fields)
	{
		fields.P1(0, 8, this->type, NUM_INDUSTRYTYPES);
		fields.P1(8, 8, this->layout);
		fields.P2(0, 32, this->seed);
	}
};

/** An industry at a place. */
struct IndustrySite {
	TileIndex tile = INVALID_TILE; ///< the north tile
	IndustryType type = 0;
	unsigned layout = 0;
	uint32_t seed = 0;
	Owner founder = OWNER_NONE;
};

/**
 * Whether the tiles of a layout are free for it; *custom_shape tells whether an add-on decides about the slopes. In a
 * new world, slopes are allowed that can be levelled.
 */
CommandCost CheckIfIndustryTilesAreFree(const IndustrySite &site, bool *custom_shape);
/** Whether the ground under a layout can be levelled; with DCF_EXECUTE it is. */
bool CheckIfCanLevelIndustryPlatform(const IndustrySite &site, DoCommandFlag flags);

/** Whether the ground of industries is levelled now: in new worlds of the generator that leaves little flat land. */
bool IsGroundLevelledAtCreation();

/** Whether an industry may stand at a place; with DCF_EXECUTE it does, and *built, if given, receives it. */
CommandCost CreateNewIndustryHelper(const IndustrySite &site, DoCommandFlag flags, Industry **built = nullptr);
/** Builds an industry for nobody, in a layout of the game's choice; null when it cannot stand there. */
Industry *CreateNewIndustry(TileIndex tile, IndustryType type);
/** Whether the production of a type changes by some percent a month, not by halves at any time. */
bool IsProductionSmooth(const IndustrySpec *spec);

/** A tile of an industry has its turn: the stations around it take what waits. */
void MoveIndustryCargoToStations(TileIndex tile);
/** Fells the trees of a tile if one of them is full grown; true when it did. */
bool SearchLumberMillTrees(TileIndex tile);
