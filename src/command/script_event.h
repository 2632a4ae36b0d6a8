/**
 * Events that the scripts of computer players hear of.
 */
#pragma once

#include <cstdint>

#include "grid/owner_type.h"
#include "grid/tile_type.h"
#include "industry/industry_type.h"
#include "station/station_type.h"
#include "vehicle/engine_type.h"
#include "vehicle/vehicle_type.h"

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
