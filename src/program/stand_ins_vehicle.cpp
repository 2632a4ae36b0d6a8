/**
 * Stand-ins for vehicles: there are none, so they are nowhere in the way.
 */
#include "catalogue/texts.h"
#include "pathfinder/npf/npf.h"
#include "pathfinder/zodi/zodi.h"
#include "program/stand_in.h"
#include "vehicle/autoreplace.h"
#include "vehicle/disaster.h"
#include "vehicle/effectvehicle.h"
#include "vehicle/engine.h"
#include "vehicle/group.h"
#include "vehicle/train/train.h"
#include "vehicle/vehicle_func.h"

STAND_IN void InitializeVehicles() {}
STAND_IN void CallVehicleTicks() {}
STAND_IN void VehiclesYearlyLoop() {}
STAND_IN void StopAllVehicles() {}
STAND_IN void ResetVehicleColourMap() {}
STAND_IN void ResetVehiclePosHash() {}

STAND_IN void FindVehicleOnPos(TileIndex, FunctionRef<void(Vehicle *)>) {}
STAND_IN bool HasVehicleOnPos(TileIndex, FunctionRef<bool(Vehicle *)>) { return false; }
STAND_IN bool HasVehicleOnTunnelBridge(TileIndex, TileIndex, const Vehicle *) { return false; }
STAND_IN bool EnsureNoVehicleOnGround(TileIndex) { return true; }
STAND_IN bool RoadVehiclesAreBuilt() { return false; }
STAND_IN bool CanBuildVehicleInfrastructure(VehicleType) { return true; }
STAND_IN void CountCompanyVehicles(CompanyID, unsigned counts[VEH_COMPANY_END])
{
	std::fill_n(counts, VEH_COMPANY_END, 0);
}

STAND_IN void EngineOverrideManager::ResetToDefaultMapping() {}
STAND_IN void SetupEngines() {}
STAND_IN void StartupEngines() {}
STAND_IN void SetYearEngineAgingStops() {}
STAND_IN void EnginesDailyLoop() {}
STAND_IN void EnginesMonthlyLoop() {}
STAND_IN void SetCachedEngineCounts() {}
STAND_IN bool IsEngineBuildable(EngineID, VehicleType, CompanyID) { return false; }
STAND_IN PaletteID GetEnginePalette(EngineID, CompanyID) { return 0; }
STAND_IN StringID GetEngineCategoryName(EngineID) { return TXT_COMMON_EMPTY; }

STAND_IN Group::Group(Owner owner) : owner(owner) {}
STAND_IN void RemoveAllGroupsForCompany(CompanyID) {}
STAND_IN void RemoveAllEngineReplacement(EngineRenewList *) {}
STAND_IN CommandCost AddEngineReplacement(EngineRenewList *, EngineID, EngineID, GroupID, DoCommandFlag)
{
	return CMD_ERROR;
}
STAND_IN CommandCost RemoveEngineReplacement(EngineRenewList *, EngineID, GroupID, DoCommandFlag) { return CMD_ERROR; }
STAND_IN bool CheckAutoreplaceValidity(EngineID, EngineID, CompanyID) { return false; }
STAND_IN void RemoveOrderFromAllVehicles(OrderType, DestinationID) {}

STAND_IN EffectVehicle *CreateEffectVehicle(int, int, int, EffectVehicleType) { return nullptr; }
STAND_IN EffectVehicle *CreateEffectVehicleAbove(int, int, int, EffectVehicleType) { return nullptr; }
STAND_IN EffectVehicle *CreateEffectVehicleRel(const Vehicle *, int, int, int, EffectVehicleType) { return nullptr; }

STAND_IN uint16_t _disaster_delay = 0;
STAND_IN void StartupDisasters() {}
STAND_IN void DisasterDailyLoop() {}
STAND_IN void ReleaseDisastersTargetingIndustry(IndustryID) {}

STAND_IN void FreeTrainTrackReservation(const Train *, TileIndex, Trackdir) {}
STAND_IN bool TryPathReserve(Train *, bool, bool) { return false; }
STAND_IN void UpdateLevelCrossing(TileIndex, bool) {}

STAND_IN void InitializeNPF() {}
STAND_IN void ZodiNotifyTrackLayoutChange(TileIndex, Track) {}

STAND_IN uint8_t CalcPercentVehicleFilled(const Vehicle *, StringID *) { return 0; }
STAND_IN bool Vehicle::IsEngineCountable() const { return false; }
STAND_IN FreeUnitIDGenerator::FreeUnitIDGenerator(VehicleType, CompanyID) {}
STAND_IN uint16_t FreeUnitIDGenerator::NextID() { return ++this->current; }
