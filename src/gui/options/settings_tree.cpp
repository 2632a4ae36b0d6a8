/** Which page each of the advanced settings is on. */
#include "gui/options/settings_tree.h"

#include "base/log.h"
#include "catalogue/texts.h"
#include "settings/find_setting.h"

namespace {

SettingsPage MakeInterfacePage()
{
	return {
		{TXT_SETTING_PAGE_DISPLAY,
			{"gui.vehicle_speed", "gui.status_long_date", "gui.date_format_in_default_names", "gui.population_in_label",
				"gui.measure_tooltip", "gui.loading_indicators", "gui.liveries", "gui.show_track_reservation",
				"gui.expenses_layout", "gui.smallmap_land_colour"}},
		{TXT_SETTING_PAGE_INTERACTION,
			{"gui.window_snap_radius", "gui.window_soft_limit", "gui.link_terraform_toolbar", "gui.prefer_teamchat",
				"gui.autoscroll", "gui.reverse_scroll", "gui.smooth_scroll", "gui.left_mouse_btn_scrolling",
				"gui.scrollwheel_scrolling", "gui.scrollwheel_multiplier"}},
		"gui.show_finances",
		"gui.errmsg_duration",
		"gui.toolbar_pos",
		"gui.pause_on_newgame",
		"gui.advanced_vehicle_list",
		"gui.timetable_in_ticks",
		"gui.timetable_arrival_departure",
		"gui.quick_goto",
		"gui.default_rail_type",
		"gui.always_build_infrastructure",
		"gui.persistent_buildingtools",
		"gui.coloured_news_year",
	};
}

SettingsPage MakeConstructionPage()
{
	return {
		{TXT_SETTING_PAGE_SIGNALS,
			{"construction.signal_side", "gui.enable_signal_gui", "gui.drag_signals_density",
				"gui.semaphore_build_before", "gui.default_signal_type", "gui.cycle_signal_types"}},
		"construction.build_on_slopes",
		"construction.autoslope",
		"construction.extra_dynamite",
		"construction.longbridges",
		"station.never_expire_airports",
		"construction.freeform_edges",
		"construction.extra_tree_placement",
	};
}

SettingsPage MakeVehiclesPage()
{
	return {
		{TXT_SETTING_PAGE_ROUTING, {"pf.pathfinder_for_trains", "pf.forbid_90_deg", "pf.pathfinder_for_roadvehs",
									   "pf.roadveh_queue", "pf.pathfinder_for_ships"}},
		{TXT_SETTING_PAGE_AUTORENEW,
			{"company.engine_renew", "company.engine_renew_months", "company.engine_renew_money"}},
		{TXT_SETTING_PAGE_SERVICING,
			{"vehicle.servint_ispercent", "vehicle.servint_trains", "vehicle.servint_roadveh", "vehicle.servint_ships",
				"vehicle.servint_aircraft", "order.no_servicing_if_no_breakdowns", "order.serviceathelipad"}},
		{TXT_SETTING_PAGE_TRAINS, {"vehicle.train_acceleration_model", "vehicle.train_slope_steepness",
									  "vehicle.mammoth_trains", "gui.lost_train_warn", "vehicle.wagon_speed_limits",
									  "vehicle.disable_elrails", "vehicle.freight_trains", "gui.stop_location"}},
		"order.gotodepot",
		"gui.new_nonstop",
		"gui.order_review_system",
		"gui.vehicle_income_warn",
		"vehicle.never_expire_vehicles",
		"vehicle.max_trains",
		"vehicle.max_roadveh",
		"vehicle.max_aircraft",
		"vehicle.max_ships",
		"vehicle.plane_speed",
		"vehicle.plane_crashes",
		"order.timetabling",
		"vehicle.dynamic_engines",
	};
}

SettingsPage MakeStationsPage()
{
	return {
		{TXT_SETTING_PAGE_CARGO, {"order.improved_load", "order.gradual_loading", "order.selectgoods"}},
		"station.join_stations",
		"station.nonuniform_stations",
		"station.adjacent_stations",
		"station.distant_join_stations",
		"station.station_spread",
		"economy.station_noise_level",
		"station.modified_catchment",
		"construction.road_stop_on_town_road",
		"construction.road_stop_on_competitor_road",
	};
}

SettingsPage MakeEconomyPage()
{
	return {
		{TXT_SETTING_PAGE_TOWNS, {"economy.bribe", "economy.exclusive_rights", "economy.town_layout",
									 "economy.allow_town_roads", "economy.found_town", "economy.mod_road_rebuild",
									 "economy.town_growth_rate", "economy.larger_towns", "economy.initial_city_size"}},
		{TXT_SETTING_PAGE_INDUSTRIES, {"construction.raw_industry_construction", "economy.multiple_industry_per_town",
										  "game_creation.oil_refinery_limit"}},
		"economy.inflation",
		"economy.smooth_economy",
		"economy.feeder_payment_share",
	};
}

SettingsPage MakeCompetitorsPage()
{
	return {
		{TXT_SETTING_PAGE_AI,
			{"ai.ai_in_multiplayer", "ai.ai_disable_veh_train", "ai.ai_disable_veh_roadveh",
				"ai.ai_disable_veh_aircraft", "ai.ai_disable_veh_ship", "ai.ai_max_opcode_till_suspend"}},
		"economy.give_money",
		"economy.allow_shares",
	};
}

void AddRows(std::vector<SettingsRow> &rows, SettingsPage &page, int level, uint32_t ended_pages)
{
	for (SettingEntry &entry : page) {
		const bool last = &entry == &page.back();
		rows.push_back({&entry, level, last, ended_pages});
		if (!entry.folded) AddRows(rows, entry.page, level + 1, ended_pages | (last ? 1u << level : 0));
	}
}

} // namespace

SettingEntry::SettingEntry(const char *name) : setting(GetSettingFromName(name, &this->index))
{
	if (this->setting == nullptr) error("There is no setting '%s'", name);
}

SettingsPage MakeSettingsTree()
{
	return {
		{TXT_SETTING_PAGE_INTERFACE, MakeInterfacePage()},
		{TXT_SETTING_PAGE_CONSTRUCTION, MakeConstructionPage()},
		{TXT_SETTING_PAGE_VEHICLES, MakeVehiclesPage()},
		{TXT_SETTING_PAGE_STATIONS, MakeStationsPage()},
		{TXT_SETTING_PAGE_ECONOMY, MakeEconomyPage()},
		{TXT_SETTING_PAGE_COMPETITORS, MakeCompetitorsPage()},
	};
}

std::vector<SettingsRow> ListSettingsRows(SettingsPage &tree)
{
	std::vector<SettingsRow> rows;
	AddRows(rows, tree, 0, 0);
	return rows;
}
