/**
 * Answers to the world's bells by players that are not there yet: nobody reads, and nobody looks.
 */
#include "command/notice.h"
#include "program/stand_in.h"

// Swallows what the world reports to scripts and windows. Nothing is queued, so an event sent here
// is gone and can't be fetched later. All functions return nothing, so the sender can't tell that
// nobody listened.
STAND_IN void SendScriptEvent(CompanyID, const ScriptEvent &) {}
STAND_IN void BroadcastScriptEvent(const ScriptEvent &, CompanyID) {}

// The windows from here on are repeated in stand_ins_gui.cpp with the same signatures; change both
// together.
STAND_IN void ShowDepotWindow(TileIndex, VehicleType) {}
STAND_IN void ShowStationViewWindow(StationID) {}
STAND_IN void ShowWaypointWindow(StationID) {}
STAND_IN void ShowTownViewWindow(TownID) {}
STAND_IN void ShowVehicleViewWindow(VehicleID) {}
STAND_IN void HandleClickOnSign(const Sign *) {}
STAND_IN void ShowIndustryViewWindow(IndustryID) {}
STAND_IN void ShowCompany(CompanyID) {}
STAND_IN void ShowCompanyFinances(CompanyID) {}
STAND_IN void ShowBuyCompanyDialog(CompanyID) {}
STAND_IN void ShowEnginePreviewWindow(EngineID) {}

STAND_IN void InvalidateAutoreplaceWindow(EngineID, GroupID) {}
STAND_IN void AddRemoveEngineFromAutoreplaceAndBuildWindows(VehicleType) {}
STAND_IN void ReinitGuiAfterToggleElrail(bool) {}
STAND_IN void ChangeVehicleViewWindow(VehicleID, VehicleID) {}
// Vehicle pointers are neither read nor kept, so the vehicle may be deleted right after the call.
STAND_IN void DeleteDepotHighlightOfVehicle(const Vehicle *) {}
STAND_IN void DeleteGroupHighlightOfVehicle(const Vehicle *) {}
STAND_IN void StopGlobalFollowVehicle(const Vehicle *) {}

STAND_IN void InitDepotWindowBlockSizes() {}
STAND_IN void BuildIndustriesLegend() {}
STAND_IN void InitGRFTownGeneratorNames() {}
