/** What stations and waypoints are called: after their town, and stations perhaps after an industry. */
#include "catalogue/texts/common.h"
#include "catalogue/texts/station.h"
#include "catalogue/texts/waypoint.h"
#include "industry/industrytype.h"
#include "station/station.h"
#include "station/waypoint.h"
#include "text/names.h"
#include "town/town.h"

// Stations without a town still need a number to fill the text's parameter.
static TownID GetTownOf(const BaseStation *st) { return st->town != nullptr ? st->town->index : INVALID_TOWN; }

/** The text of a station's default name. */
static StringID GetDefaultNameText(const Station *st)
{
	// The industry's text is looked up each time, not stored; if it has none that can be used, the
	// default name steps in.
	if (st->name_industry_type < NUM_INDUSTRYTYPES) {
		const StringID text = GetIndustrySpec(st->name_industry_type)->station_name_text;
		if (text != 0 && text != TXT_COMMON_UNDEFINED) return text;
	}
	return st->default_name;
}

// Hands over the player's name and the default one together. An unknown number gets a text of its
// own instead of failing.
Naming GetStationNaming(uint16_t station)
{
	const Station *st = Station::GetIfValid(station);
	if (st == nullptr) return {.text = TXT_STATION_UNKNOWN};
	return {
		.given = st->custom_name,
		.text = GetDefaultNameText(st),
		.parameters = {TXT_COMMON_NAME_OF_TOWN, GetTownOf(st), station},
	};
}

Naming GetWaypointNaming(uint32_t waypoint)
{
	const Waypoint *wp = Waypoint::GetIfValid(waypoint);
	if (wp == nullptr) return {};
	const bool buoy = wp->default_name == WAYPOINT_NAME_BUOY;
	const bool numbered = wp->town_number != 0;
	StringID text = buoy ? TXT_WAYPOINT_DEFAULT_NAME_BUOY : TXT_WAYPOINT_DEFAULT_NAME_RAIL;
	if (numbered) text = buoy ? TXT_WAYPOINT_DEFAULT_NAME_BUOY_NUMBERED : TXT_WAYPOINT_DEFAULT_NAME_RAIL_NUMBERED;
	// Numbers are stored from 0, and 0 is not shown: the second waypoint of a town has 1 and reads
	// as 2.
	return {.given = wp->custom_name, .text = text, .parameters = {GetTownOf(wp), wp->town_number + uint64_t{1}}};
}
