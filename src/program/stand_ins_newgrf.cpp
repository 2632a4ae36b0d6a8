/**
 * Stand-ins for add-ons: none are loaded, so the game goes by its own rules.
 */
#include "base/random_func.h"
#include "newgrf/grf_file.h"
#include "newgrf/industries.h"
#include "newgrf/infrastructure.h"
#include "program/stand_in.h"

STAND_IN std::optional<uint16_t> GetAiPurchaseCallbackResult(
	GrfSpecFeature, CargoID, uint8_t, uint8_t, uint8_t, uint8_t, uint32_t, uint8_t, uint8_t, const GRFFile **)
{
	return {};
}

STAND_IN std::optional<uint16_t> GetIndustryCallback(
	IndustryCallback, uint32_t, uint32_t, Industry *, IndustryType, TileIndex)
{
	return {};
}
STAND_IN std::optional<uint16_t> GetIndustryTileCallback(
	IndustryTileCallback, uint32_t, uint32_t, IndustryGfx, Industry *, TileIndex)
{
	return {};
}
STAND_IN void IndustryProductionCallback(Industry *, IndustryProductionReason) {}
STAND_IN bool CheckIfCallBackAllowsAvailability(IndustryType, IndustryAvailabilityCallType) { return true; }
STAND_IN CommandCost CheckIfCallBackAllowsCreation(TileIndex, IndustryType, unsigned, uint32_t)
{
	return CommandCost();
}
STAND_IN CommandCost PerformIndustryTileSlopeCheck(
	TileIndex, TileIndex, const IndustryTileSpec *, IndustryType, IndustryGfx, unsigned)
{
	return CommandCost();
}
STAND_IN bool DrawNewIndustryTile(TileInfo *, Industry *, IndustryGfx, const IndustryTileSpec *) { return false; }
STAND_IN void TriggerIndustryTile(TileIndex, IndustryTileTrigger) {}
STAND_IN void TriggerIndustry(Industry *, IndustryTileTrigger) {}
STAND_IN void AnimateNewIndustryTile(TileIndex) {}
STAND_IN bool StartStopIndustryTileAnimation(TileIndex, IndustryAnimationTrigger, uint32_t) { return false; }
STAND_IN bool StartStopIndustryTileAnimation(const Industry *, IndustryAnimationTrigger)
{
	Random(); // add-ons or not, the tiles get a number
	return false;
}

STAND_IN SpriteID GetCustomRailSprite(const RailtypeInfo *, TileIndex, RailTypeSpriteGroup, TileContext) { return 0; }
STAND_IN SpriteID GetCanalSprite(CanalFeature, TileIndex) { return 0; }
STAND_IN SpriteID GetCustomCargoSprite(const CargoSpec *) { return 0; }
STAND_IN std::optional<uint16_t> GetCargoCallback(CargoCallback, uint32_t, uint32_t, const CargoSpec *) { return {}; }
