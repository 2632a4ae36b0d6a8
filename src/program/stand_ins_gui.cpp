/**
 * Stand-ins for windows: nothing opens.
 */
#include "catalogue/texts.h"
#include "command/notice.h"
#include "gui/company/graph_gui.h"
#include "gui/company/highscore_gui.h"
#include "gui/company/manager_face_gui.h"
#include "gui/company/subsidy_gui.h"
#include "gui/construction/airport_gui.h"
#include "gui/construction/dock_gui.h"
#include "gui/construction/rail_gui.h"
#include "gui/construction/road_gui.h"
#include "gui/construction/terraform_gui.h"
#include "gui/construction/tree_gui.h"
#include "gui/map/industry_gui.h"
#include "gui/map/signs_gui.h"
#include "gui/map/smallmap_gui.h"
#include "gui/map/station_gui.h"
#include "gui/map/town_gui.h"
#include "gui/map/transparency_gui.h"
#include "gui/network/network_gui.h"
#include "gui/options/ai_gui.h"
#include "gui/options/cheat_gui.h"
#include "gui/options/music_gui.h"
#include "gui/options/newgrf_gui.h"
#include "gui/options/settings_gui.h"
#include "gui/vehicle/engine_gui.h"
#include "gui/vehicle/vehicle_gui.h"
#include "program/stand_in.h"
#include "settings/changed.h"
#include "worldgen/reset.h"

// Lets the game run without windows: calls to open, refresh or prepare one return at once and
// store nothing, so their order does not matter. The few functions with a result give a fixed one,
// or the caller's work simply goes on. Several of these functions also stand in the smaller files
// for windows and notices, so a changed signature has to be changed there as well.
STAND_IN void InitializeRailGui() {}
STAND_IN void InitializeRoadGui() {}
STAND_IN void InitializeAirportGui() {}
STAND_IN void InitializeDockGui() {}
STAND_IN void InitializeAIGui() {}
STAND_IN void InitializeGUI() {}
STAND_IN void ShowNewGRFError() {}
STAND_IN void ChooseDefaultRailType() {}
STAND_IN void ShowEndGameChart() {}

// From here to ShowEnginePreviewWindow the same signatures are repeated in stand_ins_notice.cpp.
// No id is looked up, so one that belongs to nothing passes unnoticed.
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

// This group, down to InitGRFTownGeneratorNames, is repeated in stand_ins_notice.cpp, too.
STAND_IN void InvalidateAutoreplaceWindow(EngineID, GroupID) {}
STAND_IN void AddRemoveEngineFromAutoreplaceAndBuildWindows(VehicleType) {}
STAND_IN void ReinitGuiAfterToggleElrail(bool) {}
STAND_IN void ChangeVehicleViewWindow(VehicleID, VehicleID) {}
// The vehicle is not read by this function or the next two, so the pointer may even be null.
STAND_IN void DeleteDepotHighlightOfVehicle(const Vehicle *) {}
STAND_IN void DeleteGroupHighlightOfVehicle(const Vehicle *) {}
STAND_IN void StopGlobalFollowVehicle(const Vehicle *) {}
STAND_IN void InitDepotWindowBlockSizes() {}
STAND_IN void BuildIndustriesLegend() {}
STAND_IN void InitGRFTownGeneratorNames() {}

// Both functions for renaming signs are also in stand_ins_signs.cpp.
STAND_IN void ShowRenameSignWindow(const Sign *) {}
STAND_IN void DeleteRenameSignWindow(uint16_t) {}

STAND_IN void ShowOperatingProfitGraph() {}
STAND_IN void ShowIncomeGraph() {}
STAND_IN void ShowDeliveredCargoGraph() {}
STAND_IN void ShowPerformanceHistoryGraph() {}
STAND_IN void ShowCompanyValueGraph() {}
STAND_IN void ShowCargoPaymentRates() {}
// This one and the next are also in stand_ins_company_gui.cpp.
STAND_IN void ShowCompanyLeagueTable() {}
STAND_IN void ShowPerformanceRatingDetail() {}
STAND_IN void ShowSubsidiesList() {}

STAND_IN void ShowBuildAirToolbar() {}
STAND_IN void ShowBuildDocksToolbar() {}
STAND_IN void ShowBuildDocksScenToolbar() {}
STAND_IN void ShowBuildRailToolbar(RailType, int) {}
STAND_IN void ShowBuildRoadToolbar(RoadType) {}
STAND_IN void ShowBuildRoadScenToolbar() {}
// The two terraform toolbars and the one for trees are also in stand_ins_construction_gui.cpp.
STAND_IN void ShowEditorTerraformToolbar() {}
STAND_IN void ShowEditorTerraformToolbarWithTool(char32_t, uint16_t) {}
STAND_IN void ShowBuildTreesToolbar() {}

STAND_IN void ShowIndustryDirectory() {}
STAND_IN void ShowBuildIndustryWindow() {}
STAND_IN void ShowSignList() {}
STAND_IN void ShowSmallMap() {}
STAND_IN void CentreSmallMapOnView() {}
STAND_IN void ShowCompanyStations(CompanyID) {}
STAND_IN void ShowTownDirectory() {}
STAND_IN void ShowFoundTownWindow() {}
STAND_IN void ShowTransparencyToolbar() {}

STAND_IN void ShowNetworkGameWindow() {}
// Only the overload for a content type is here; the one that takes a vector of ContentInfo is in
// stand_ins_network_gui.cpp.
STAND_IN void ShowNetworkContentListWindow(ContentType) {}
STAND_IN void ShowClientList() {}
STAND_IN void ShowNetworkChatQueryWindow(DestType, int) {}
STAND_IN void ShowAIConfigWindow() {}
STAND_IN void ShowAIDebugWindow(CompanyID) {}
STAND_IN void ShowCheatWindow() {}
STAND_IN void ShowMusicWindow() {}
// The list comes by reference and is left unchanged, so a caller finds in it just what it put
// there.
STAND_IN void ShowNewGRFSettings(bool, bool, bool, GRFConfigList &) {}

STAND_IN void ShowGameOptions() {}
STAND_IN void ShowGameDifficulty() {}
STAND_IN void ShowGameSettings() {}
STAND_IN void ShowVehicleListWindow(CompanyID, VehicleType) {}
STAND_IN void DrawVehicleEngine(int, int, int, int, EngineID, PaletteID) {}
// A text ID has to be returned in any case, so this is the one for an empty text.
STAND_IN StringID GetEngineInfoString(EngineID) { return TXT_COMMON_EMPTY; }
// True lets the changed setting stand, as with the other answers in stand_ins_settings.cpp;
// nothing is redrawn.
STAND_IN bool RedrawSmallmap(int32_t) { return true; }
STAND_IN bool ResetSignalVariant(int32_t) { return true; }
STAND_IN void DrawCompanyManagerFace(CompanyManagerFace, Colours, int, int) {}
