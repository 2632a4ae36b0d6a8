/**
 * Stand-ins for vehicles: there are none, and nothing is in anybody's way.
 */
#include "catalogue/texts.h"
#include "program/stand_in.h"
#include "vehicle/air/aircraft.h"
#include "vehicle/autoreplace.h"
#include "vehicle/disaster.h"
#include "vehicle/effectvehicle.h"
#include "vehicle/engine.h"
#include "vehicle/group.h"
#include "vehicle/road/roadveh.h"
#include "vehicle/ship/ship.h"
#include "vehicle/train/train.h"
#include "vehicle/vehicle_func.h"
#include "viewport/scene.h"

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

STAND_IN uint8_t CalcPercentVehicleFilled(const Vehicle *, StringID *) { return 0; }
STAND_IN bool Vehicle::IsEngineCountable() const { return false; }
STAND_IN FreeUnitIDGenerator::FreeUnitIDGenerator(VehicleType, CompanyID) {}
STAND_IN uint16_t FreeUnitIDGenerator::NextID() { return ++this->current; }

STAND_IN Vehicle::~Vehicle() {}
STAND_IN void Vehicle::PreDestructor() {}
STAND_IN unsigned Vehicle::Crash(bool) { return 0; }

STAND_IN void Train::MarkDirty() {}
STAND_IN void Train::UpdateDeltaXY(Direction) {}
STAND_IN void Train::PlayLeaveStationSound() const {}
STAND_IN SpriteID Train::GetImage(Direction) const { return 0; }
STAND_IN Money Train::GetRunningCost() const { return 0; }
STAND_IN bool Train::IsInDepot() const { return false; }
STAND_IN bool Train::IsStoppedInDepot() const { return false; }
STAND_IN bool Train::Tick() { return true; }
STAND_IN void Train::OnNewDay() {}
STAND_IN unsigned Train::Crash(bool) { return 0; }
STAND_IN Trackdir Train::GetVehicleTrackdir() const { return INVALID_TRACKDIR; }
STAND_IN TileIndex Train::GetOrderStationLocation(StationID) { return INVALID_TILE; }
STAND_IN bool Train::FindClosestDepot(TileIndex *, DestinationID *, bool *) { return false; }

STAND_IN void RoadVehicle::MarkDirty() {}
STAND_IN void RoadVehicle::UpdateDeltaXY(Direction) {}
STAND_IN SpriteID RoadVehicle::GetImage(Direction) const { return 0; }
STAND_IN Money RoadVehicle::GetRunningCost() const { return 0; }
STAND_IN bool RoadVehicle::IsInDepot() const { return false; }
STAND_IN bool RoadVehicle::IsStoppedInDepot() const { return false; }
STAND_IN bool RoadVehicle::Tick() { return true; }
STAND_IN void RoadVehicle::OnNewDay() {}
STAND_IN unsigned RoadVehicle::Crash(bool) { return 0; }
STAND_IN Trackdir RoadVehicle::GetVehicleTrackdir() const { return INVALID_TRACKDIR; }
STAND_IN TileIndex RoadVehicle::GetOrderStationLocation(StationID) { return INVALID_TILE; }
STAND_IN bool RoadVehicle::FindClosestDepot(TileIndex *, DestinationID *, bool *) { return false; }

STAND_IN void Ship::MarkDirty() {}
STAND_IN void Ship::UpdateDeltaXY(Direction) {}
STAND_IN void Ship::PlayLeaveStationSound() const {}
STAND_IN SpriteID Ship::GetImage(Direction) const { return 0; }
STAND_IN Money Ship::GetRunningCost() const { return 0; }
STAND_IN bool Ship::Tick() { return true; }
STAND_IN void Ship::OnNewDay() {}
STAND_IN Trackdir Ship::GetVehicleTrackdir() const { return INVALID_TRACKDIR; }
STAND_IN TileIndex Ship::GetOrderStationLocation(StationID) { return INVALID_TILE; }
STAND_IN bool Ship::FindClosestDepot(TileIndex *, DestinationID *, bool *) { return false; }

STAND_IN void Aircraft::MarkDirty() {}
STAND_IN void Aircraft::UpdateDeltaXY(Direction) {}
STAND_IN SpriteID Aircraft::GetImage(Direction) const { return 0; }
STAND_IN Money Aircraft::GetRunningCost() const { return 0; }
STAND_IN bool Aircraft::IsInDepot() const { return false; }
STAND_IN bool Aircraft::Tick() { return true; }
STAND_IN void Aircraft::OnNewDay() {}
STAND_IN unsigned Aircraft::Crash(bool) { return 0; }
STAND_IN TileIndex Aircraft::GetOrderStationLocation(StationID) { return INVALID_TILE; }
STAND_IN bool Aircraft::FindClosestDepot(TileIndex *, DestinationID *, bool *) { return false; }

STAND_IN void EffectVehicle::UpdateDeltaXY(Direction) {}
STAND_IN bool EffectVehicle::Tick() { return true; }
STAND_IN void DisasterVehicle::UpdateDeltaXY(Direction) {}
STAND_IN bool DisasterVehicle::Tick() { return true; }
STAND_IN void RoadVehUpdateCache(RoadVehicle *) {}
STAND_IN void UpdateAircraftCache(Aircraft *) {}

STAND_IN void Train::ConsistChanged(bool) {}
STAND_IN void Train::CargoChanged() {}
STAND_IN void Train::UpdateAcceleration() {}
STAND_IN int Train::GetCurveSpeedLimit() const { return 0; }
STAND_IN void ViewportAddVehicles(DrawPixelInfo *) {}
STAND_IN Vehicle *CheckClickOnVehicle(const ViewPort *, int, int) { return nullptr; }
