/**
 * Add-ons' say about industries and their tiles.
 */
#pragma once

#include <optional>

#include "command/command_type.h"
#include "grid/tile_type.h"
#include "industry/industry_type.h"
#include "newgrf/callbacks.h"

struct Industry;
struct IndustryTileSpec;
struct TileInfo;

/** Who wants to know whether an industry type is available. */
enum IndustryAvailabilityCallType : uint8_t {
	IACT_MAPGENERATION,
	IACT_RANDOMCREATION, ///< an industry opens by itself
	IACT_USERCREATION,
};

/** Why an industry's production is asked for. */
enum IndustryProductionReason : uint8_t {
	IPR_CARGO_ARRIVED,
	IPR_256_TICKS,
};

/** What may change random pictures of industry tiles. */
enum IndustryTileTrigger : uint8_t {
	INDTILE_TRIG_TILE_LOOP = 0x01,
	INDTILE_TRIG_INDUSTRY_TICK = 0x02,
	INDTILE_TRIG_CARGO_RECEIVED = 0x04,
};

/** What may start an animation. */
enum IndustryAnimationTrigger : uint8_t {
	ANIM_TRIGGER_CONSTRUCTION_STAGE,
	ANIM_TRIGGER_TILE_LOOP,
	ANIM_TRIGGER_INDUSTRY_TICK,
	ANIM_TRIGGER_CARGO_RECEIVED,
	ANIM_TRIGGER_CARGO_DISTRIBUTED,
};

/** `industry` may be null, and `tile` INVALID_TILE. */
std::optional<uint16_t> GetIndustryCallback(
	IndustryCallback callback, uint32_t param1, uint32_t param2, Industry *industry, IndustryType type, TileIndex tile);
void IndustryProductionCallback(Industry *ind, IndustryProductionReason reason);
bool CheckIfCallBackAllowsAvailability(IndustryType type, IndustryAvailabilityCallType call_type);
/** What an answer to the question says whether an industry may stand on some ground. */
CommandCost GetRefusalOfIndustry(const GRFFile *file, uint16_t answer);
/** Whether an industry may stand here. */
CommandCost CheckIfCallBackAllowsCreation(TileIndex tile, IndustryType type, unsigned layout, uint32_t seed);
/** An industry type as a file numbers it. */
IndustryType MapNewGRFIndustryType(uint8_t grf_type, uint32_t grfid);

std::optional<uint16_t> GetIndustryTileCallback(IndustryTileCallback callback, uint32_t param1, uint32_t param2,
	IndustryGfx gfx, Industry *industry, TileIndex tile);
/** Whether a tile of a new industry may stand on its ground. */
CommandCost PerformIndustryTileSlopeCheck(TileIndex ind_base_tile, TileIndex ind_tile, const IndustryTileSpec *its,
	IndustryType type, IndustryGfx gfx, unsigned layout);
/** False when it has no picture of its own. */
bool DrawNewIndustryTile(TileInfo *ti, Industry *i, IndustryGfx gfx, const IndustryTileSpec *its);

void TriggerIndustryTile(TileIndex tile, IndustryTileTrigger trigger);
/** The same for all tiles of an industry. */
void TriggerIndustry(Industry *ind, IndustryTileTrigger trigger);
void AnimateNewIndustryTile(TileIndex tile);
/** True when an add-on decides about the animation. */
bool StartStopIndustryTileAnimation(TileIndex tile, IndustryAnimationTrigger trigger, uint32_t random);
bool StartStopIndustryTileAnimation(const Industry *ind, IndustryAnimationTrigger trigger);
