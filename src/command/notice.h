/**
 * The world tells its players: news, events for scripts, and windows that a click or an event opens.
 *
 * The windows and the computer players answer these calls. They never change the world, and nobody upstairs answering
 * is fine, too.
 */
#pragma once

#include <memory>

#include "base/money.h"
#include "base/strings_type.h"
#include "grid/owner_type.h"
#include "grid/tile_type.h"
#include "industry/industry_type.h"
#include "station/station_type.h"
#include "town/town_type.h"
#include "vehicle/engine_type.h"
#include "vehicle/group_type.h"
#include "vehicle/vehicle_type.h"
#include "window/error.h"

struct CompanyNewsInformation;
struct Sign;
struct Vehicle;

/* News. */

enum NewsSubtype : uint8_t {
	NEWS_SUB_ARRIVAL_OWN, ///< the first vehicle at a station
	NEWS_SUB_ARRIVAL_OTHER,
	NEWS_SUB_ACCIDENT,
	NEWS_SUB_COMPANY_TROUBLE,
	NEWS_SUB_COMPANY_MERGER,
	NEWS_SUB_COMPANY_BANKRUPT,
	NEWS_SUB_COMPANY_NEW,
	NEWS_SUB_INDUSTRY_OPEN, ///< also a new town
	NEWS_SUB_INDUSTRY_CLOSE,
	NEWS_SUB_ECONOMY,
	NEWS_SUB_PRODUCTION_OWN, ///< of an industry that the local company serves
	NEWS_SUB_PRODUCTION_OTHER,
	NEWS_SUB_PRODUCTION_NOBODY,
	NEWS_SUB_ADVICE, ///< about a vehicle, which is the first parameter
	NEWS_SUB_NEW_VEHICLES,
	NEWS_SUB_ACCEPTANCE,
	NEWS_SUB_SUBSIDIES,
	NEWS_SUB_GENERAL,
	NEWS_SUB_END,
};

enum NewsReferenceType : uint8_t {
	NEWS_REF_NONE,
	NEWS_REF_TILE,
	NEWS_REF_VEHICLE,
	NEWS_REF_STATION,
	NEWS_REF_INDUSTRY,
	NEWS_REF_TOWN,
	NEWS_REF_ENGINE,
};

/** Something on the map that news are about. */
struct NewsReference {
	NewsReferenceType type = NEWS_REF_NONE;
	uint32_t ref = 0; ///< the tile, or the thing's number
};

/** The text takes the parameters that are set now. News about a company show what it was like (`company_news.h`). */
void AddNewsItem(StringID string, NewsSubtype subtype, NewsReference ref1 = {}, NewsReference ref2 = {},
	std::shared_ptr<const CompanyNewsInformation> company = nullptr);
inline void AddVehicleNewsItem(StringID string, NewsSubtype subtype, VehicleID vehicle, NewsReference other = {})
{
	AddNewsItem(string, subtype, {NEWS_REF_VEHICLE, vehicle}, other);
}
inline void AddIndustryNewsItem(StringID string, NewsSubtype subtype, IndustryID industry)
{
	AddNewsItem(string, subtype, {NEWS_REF_INDUSTRY, industry});
}

/** News about a vehicle are no longer true; only this text, or all with INVALID_STRING_ID. */
void DeleteVehicleNews(VehicleID vehicle, StringID string);
void DeleteStationNews(StationID station);
void DeleteIndustryNews(IndustryID industry);
/** A vehicle has taken the place of another. */
void ChangeVehicleNews(VehicleID from, VehicleID to);

/* Events for scripts. */

/** Scripts know these numbers. */
enum ScriptEventType : uint8_t {
	AI_ET_INVALID,
	AI_ET_TEST,
	AI_ET_SUBSIDY_OFFER,
	AI_ET_SUBSIDY_OFFER_EXPIRED,
	AI_ET_SUBSIDY_AWARDED,
	AI_ET_SUBSIDY_EXPIRED,
	AI_ET_ENGINE_PREVIEW,
	AI_ET_COMPANY_NEW,
	AI_ET_COMPANY_IN_TROUBLE,
	AI_ET_COMPANY_ASK_MERGER,
	AI_ET_COMPANY_MERGER,
	AI_ET_COMPANY_BANKRUPT,
	AI_ET_VEHICLE_CRASHED,
	AI_ET_VEHICLE_LOST,
	AI_ET_VEHICLE_WAITING_IN_DEPOT,
	AI_ET_VEHICLE_UNPROFITABLE,
	AI_ET_INDUSTRY_OPEN,
	AI_ET_INDUSTRY_CLOSE,
	AI_ET_ENGINE_AVAILABLE,
	AI_ET_STATION_FIRST_VEHICLE,
	AI_ET_DISASTER_ZEPPELINER_CRASHED,
	AI_ET_DISASTER_ZEPPELINER_CLEARED,
};

/**
 * What happened; only the members that belong to the type are set: {.type = AI_ET_VEHICLE_LOST, .vehicle = v->index}.
 */
struct ScriptEvent {
	ScriptEventType type = AI_ET_INVALID;
	uint16_t subsidy = 0;
	EngineID engine = INVALID_ENGINE;
	CompanyID company = INVALID_COMPANY;
	CompanyID new_company = INVALID_COMPANY; ///< who took over `company`
	int32_t value = 0;                       ///< the price of a company for sale
	VehicleID vehicle = INVALID_VEHICLE;
	TileIndex crash_site = INVALID_TILE;
	CrashReason crash_reason = CRASH_TRAIN;
	IndustryID industry = INVALID_INDUSTRY;
	StationID station = INVALID_STATION;
};

/** Tells a company's script, if it has one. */
void SendScriptEvent(CompanyID company, const ScriptEvent &event);
/** Tells all scripts but one company's. */
void BroadcastScriptEvent(const ScriptEvent &event, CompanyID skip_company = INVALID_COMPANY);

/* Windows of things that were clicked, or that need an answer. */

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
/** Offers an engine to the local company before all others. */
void ShowEnginePreviewWindow(EngineID engine);

/** Lets the player change a sign, or takes it away at once when he wants that. */
void HandleClickOnSign(const Sign *sign);
/** A sign is about to go: nobody changes its text any longer. */
void DeleteRenameSignWindow(uint16_t sign);

/* Windows that show vehicles and engines. */

/** The local company may have lost its last vehicle of an engine in a group. */
void InvalidateAutoreplaceWindow(EngineID engine, GroupID group);
/** An engine has come or gone for sale. */
void AddRemoveEngineFromAutoreplaceAndBuildWindows(VehicleType type);
/** Electric rails were switched off (or on again): the rail toolbar offers what is left. */
void ReinitGuiAfterToggleElrail(bool disable);
/** A vehicle has taken the place of another: windows and views follow the new one. */
void ChangeVehicleViewWindow(VehicleID from, VehicleID to);
void ChangeVehicleViewports(VehicleID from, VehicleID to);
/* A vehicle is about to go: nobody drags or follows it any longer. */
void DeleteDepotHighlightOfVehicle(const Vehicle *v);
void DeleteGroupHighlightOfVehicle(const Vehicle *v);
void StopGlobalFollowVehicle(const Vehicle *v);

/* Add-ons were loaded: what windows keep of them is found out again. */

/** The colours of industry types on the small map. */
void BuildIndustriesLegend();
/** The names of town name generators. */
void InitGRFTownGeneratorNames();
/** The room that a vehicle needs in a depot's window. */
void InitDepotWindowBlockSizes();

/* Texts above the map that last for a while. */

/** Returns the text's number for the next two; `string` tells whether it loads or unloads. */
uint16_t ShowFillingPercent(int x, int y, int z, uint8_t percent, StringID string);
void UpdateFillingPercent(uint16_t text_effect, uint8_t percent, StringID string);
/** Sets the number to INVALID_TEXT_EFFECT_ID. */
void HideFillingPercent(uint16_t *text_effect);
/** What a transfer is worth. */
void ShowFeederIncomeAnimation(int x, int y, int z, Money amount);
