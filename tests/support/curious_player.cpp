/*
 * Opens the windows about the running game one after another and shows each to a judge.
 * LookAtEverything() stores the judge, then goes through the general windows and the pools of
 * companies, towns, industries, stations, waypoints, depots and vehicles. Each opening goes
 * through LookAt(), which updates the windows, has them judged and closes them before the next one
 * opens.
 */
#include "support/curious_player.h"

#include "command/clicked.h"
#include "company/company_base.h"
#include "gui/company/graph_gui.h"
#include "gui/company/livery_gui.h"
#include "gui/company/subsidy_gui.h"
#include "gui/map/industry_gui.h"
#include "gui/map/signs_gui.h"
#include "gui/map/smallmap_gui.h"
#include "gui/map/station_gui.h"
#include "gui/map/town_gui.h"
#include "gui/options/cheat_gui.h"
#include "gui/vehicle/order_gui.h"
#include "gui/vehicle/vehicle_gui.h"
#include "industry/industry.h"
#include "rail/rail_map.h"
#include "road/road_map.h"
#include "station/depot.h"
#include "station/station.h"
#include "station/waypoint.h"
#include "town/town.h"
#include "vehicle/vehicle.h"
#include "window/screen.h"
#include "window/window.h"
#include "window/window_func.h"
#include "window/window_system.h"

// Kept here so that LookAt() needs only the opener and its arguments. Each call of
// LookAtEverything() replaces it, and an empty one means that windows are only opened and updated.
static std::function<void(Window *)> _judge;

/** Opens a window, looks at it, and closes it. */
template <typename Open, typename... What>
static void LookAt(Open open, What... what)
{
	open(what...);
	UpdateWindows();
	// All open windows are judged, not only the new one. Those that outlast
	// DeleteAllNonVitalWindows() therefore come before the judge again and again, which must bear
	// that.
	for (Window *w : WindowsFromBack()) {
		if (_judge) _judge(w);
	}
	DeleteAllNonVitalWindows();
	InputLoop();
}

static void LookAtCompany(CompanyID company)
{
	LookAt(ShowCompany, company);
	LookAt(ShowCompanyFinances, company);
	LookAt(ShowCompanyLiveryWindow, company);
	LookAt(ShowCompanyStations, company);
	for (VehicleType type = VEH_TRAIN; type < VEH_COMPANY_END; ++type) {
		// This needs a lambda: the function is called with two arguments here and with four for
		// depots, so its bare name can't be passed on like the others.
		LookAt([&] { ShowVehicleListWindow(company, type); });
		LookAt(ShowCompanyGroup, company, type);
	}
}

static void LookAtVehicle(const Vehicle *v)
{
	LookAt(ShowVehicleViewWindow, v->index);
	LookAt(ShowVehicleDetailsWindow, v);
	LookAt(ShowOrdersWindow, v);
	LookAt(ShowTimetableWindow, v);
}

void LookAtEverything(const std::function<void(Window *)> &judge)
{
	_judge = judge;
	// The type of `open` admits only functions without arguments; windows about a certain thing
	// follow below.
	for (void (*open)() :
		{ShowOperatingProfitGraph, ShowIncomeGraph, ShowDeliveredCargoGraph, ShowPerformanceHistoryGraph,
			ShowCompanyValueGraph, ShowCargoPaymentRates, ShowCompanyLeagueTable, ShowPerformanceRatingDetail,
			ShowSubsidiesList, ShowIndustryDirectory, ShowTownDirectory, ShowSignList, ShowSmallMap, ShowCheatWindow}) {
		LookAt(open);
	}
	for (const Company *c : Company::Iterate()) LookAtCompany(c->index);
	for (const Town *t : Town::Iterate()) {
		LookAt(ShowTownViewWindow, t->index);
		LookAt(ShowTownAuthorityWindow, t->index);
	}
	for (const Industry *i : Industry::Iterate()) LookAt(ShowIndustryViewWindow, i->index);
	for (const Station *st : Station::Iterate()) LookAt(ShowStationViewWindow, st->index);
	for (const Waypoint *wp : Waypoint::Iterate()) LookAt(ShowWaypointWindow, wp->index);
	for (const Depot *depot : Depot::Iterate()) {
		const bool is_on_land = IsRailDepotTile(depot->tile) || IsRoadDepotTile(depot->tile);
		// The kind of depot is told by its tile: rail, then road, and what is neither counts as a
		// ship depot.
		const VehicleType type = !is_on_land ? VEH_SHIP : IsRailDepotTile(depot->tile) ? VEH_TRAIN : VEH_ROAD;
		LookAt(ShowDepotWindow, depot->tile, type);
		LookAt([&] { ShowVehicleListWindow(GetTileOwner(depot->tile), type, VLK_DEPOT, depot->index); });
	}
	for (const Vehicle *v : Vehicle::Iterate()) {
		// The pool also holds vehicles that aren't primary ones; they are passed over, so the four
		// windows open once for each primary vehicle.
		if (v->IsPrimaryVehicle()) LookAtVehicle(v);
	}
	// INVALID_TILE stands for no depot, so this shows what can be bought of each type without a
	// place to build it.
	for (VehicleType type = VEH_TRAIN; type < VEH_COMPANY_END; ++type)
		LookAt(ShowBuildVehicleWindow, INVALID_TILE, type);
}
