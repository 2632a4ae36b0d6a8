/**
 * Windows of things that were clicked, or that need an answer. They never change the world.
 */
#pragma once

#include <cstdint>

#include "grid/owner_type.h"
#include "grid/tile_type.h"
#include "industry/industry_type.h"
#include "station/station_type.h"
#include "town/town_type.h"
#include "vehicle/engine_type.h"
#include "vehicle/vehicle_type.h"

struct Sign;

void ShowGameDifficulty();
void ShowDepotWindow(TileIndex tile, VehicleType type);
void ShowStationViewWindow(StationID station);
void ShowWaypointWindow(StationID waypoint);
void ShowTownViewWindow(TownID town);
void ShowVehicleViewWindow(VehicleID vehicle);
void ShowIndustryViewWindow(IndustryID industry);
void ShowCompany(CompanyID company);
void ShowCompanyFinances(CompanyID company);
/** Offers a bankrupt company to the local one. */
void ShowBuyCompanyDialog(CompanyID company);
/** A company is about to go: nobody sends it messages or money any longer. */
void StopSendingToCompany(CompanyID company);
/** Offers an engine to the local company before all others. */
void ShowEnginePreviewWindow(EngineID engine);

/** Lets the player change a sign, or takes it away at once when he wants that. */
void HandleClickOnSign(const Sign *sign);
/** A sign is about to go: nobody changes its text any longer. */
void DeleteRenameSignWindow(uint16_t sign);
