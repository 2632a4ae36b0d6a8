/**
 * Stand-ins for engines: none is for sale, and none is replaced.
 */
#include "catalogue/texts.h"
#include "program/stand_in.h"
#include "vehicle/autoreplace.h"
#include "vehicle/engine.h"

STAND_IN void EngineOverrideManager::ResetToDefaultMapping() {}
STAND_IN void SetupEngines() {}
STAND_IN void StartupEngines() {}
STAND_IN void SetYearEngineAgingStops() {}
STAND_IN void EnginesDailyLoop() {}
STAND_IN void EnginesMonthlyLoop() {}
STAND_IN void SetCachedEngineCounts() {}
STAND_IN bool IsEngineBuildable(EngineID, VehicleType, CompanyID) { return false; }
STAND_IN StringID GetEngineCategoryName(EngineID) { return TXT_COMMON_EMPTY; }
STAND_IN void RemoveAllEngineReplacement(EngineRenewList *) {}
STAND_IN CommandCost AddEngineReplacement(EngineRenewList *, EngineID, EngineID, GroupID, DoCommandFlag)
{
	return CMD_ERROR;
}
STAND_IN CommandCost RemoveEngineReplacement(EngineRenewList *, EngineID, GroupID, DoCommandFlag) { return CMD_ERROR; }
STAND_IN bool Engine::CanCarryCargo() const { return true; }
STAND_IN Money Engine::GetCost() const { return 0; }
STAND_IN EngineID EngineReplacement(EngineRenewList, EngineID, GroupID) { return INVALID_ENGINE; }
STAND_IN bool IsEngineRefittable(EngineID) { return false; }
STAND_IN unsigned Engine::GetDisplayDefaultCapacity(uint16_t *) const { return 0; }
