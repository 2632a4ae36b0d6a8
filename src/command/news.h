/**
 * The world tells its players what happened. The windows answer; nobody answering is fine, too.
 */
#pragma once

#include <cstdint>
#include <memory>

#include "base/strings_type.h"
#include "grid/tile_type.h"
#include "industry/industry_type.h"
#include "station/station_type.h"
#include "vehicle/vehicle_type.h"

struct CompanyNewsInformation;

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
/** All engines have new numbers. */
void DeleteEngineNews();
/** A vehicle has taken the place of another. */
void ChangeVehicleNews(VehicleID from, VehicleID to);
