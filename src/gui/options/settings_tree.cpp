/** Which page each of the advanced settings is on. */
#include "gui/options/settings_tree.h"

#include <span>

#include "base/log.h"
#include "catalogue/texts/setting.h"
#include "settings/find_setting.h"

namespace {

/** What stands on a page: the name of a setting, or a further page with its title. */
struct PageItem {
	// Not explicit, so that a bare name in the arrays below is an item by itself.
	constexpr PageItem(const char *setting) : setting(setting) {}
	// Takes the size from the array, so that it can't differ from it. Only a pointer is kept, so
	// the array has to outlive the item and be defined above the page that names it.
	template <size_t SIZE>
	constexpr PageItem(StringID title, const PageItem (&page)[SIZE]) : title(title), page(page), page_size(SIZE)
	{
	}

	// Null marks a page; MakePage goes by this alone.
	const char *setting = nullptr;
	StringID title = INVALID_STRING_ID;
	const PageItem *page = nullptr;
	// Kept because the pointer no longer tells how long the array is.
	size_t page_size = 0;
};

// Here and in the arrays below, the order is that of the rows in the window. The compiler doesn't
// check the names; they are looked up when the tree is made.
constexpr PageItem _settings_ui_display[] = {
	"gui.vehicle_speed",
	"gui.status_long_date",
	"gui.date_format_in_default_names",
	"gui.population_in_label",
	"gui.measure_tooltip",
	"gui.loading_indicators",
	"gui.liveries",
	"gui.show_track_reservation",
	"gui.expenses_layout",
	"gui.smallmap_land_colour",
};
constexpr PageItem _settings_ui_interaction[] = {
	"gui.window_snap_radius",
	"gui.window_soft_limit",
	"gui.link_terraform_toolbar",
	"gui.prefer_teamchat",
	"gui.autoscroll",
	"gui.reverse_scroll",
	"gui.smooth_scroll",
	"gui.left_mouse_btn_scrolling",
	"gui.scrollwheel_scrolling",
	"gui.scrollwheel_multiplier",
};
constexpr PageItem _settings_ui[] = {
	{TXT_SETTING_PAGE_DISPLAY, _settings_ui_display},
	{TXT_SETTING_PAGE_INTERACTION, _settings_ui_interaction},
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

constexpr PageItem _settings_construction_signals[] = {
	"construction.signal_side",
	"gui.enable_signal_gui",
	"gui.drag_signals_density",
	"gui.semaphore_build_before",
	"gui.default_signal_type",
	"gui.cycle_signal_types",
};
// The page doesn't follow from the first part of a name: a setting of "station" stands here among
// those of "construction".
constexpr PageItem _settings_construction[] = {
	{TXT_SETTING_PAGE_SIGNALS, _settings_construction_signals},
	"construction.build_on_slopes",
	"construction.autoslope",
	"construction.extra_dynamite",
	"construction.longbridges",
	"station.never_expire_airports",
	"construction.freeform_edges",
	"construction.extra_tree_placement",
};

constexpr PageItem _settings_vehicles_routing[] = {
	"pf.pathfinder_for_trains",
	"pf.forbid_90_deg",
	"pf.pathfinder_for_roadvehs",
	"pf.roadveh_queue",
	"pf.pathfinder_for_ships",
};
constexpr PageItem _settings_vehicles_autorenew[] = {
	"company.engine_renew",
	"company.engine_renew_months",
	"company.engine_renew_money",
};
constexpr PageItem _settings_vehicles_servicing[] = {
	"vehicle.servint_ispercent",
	"vehicle.servint_trains",
	"vehicle.servint_roadveh",
	"vehicle.servint_ships",
	"vehicle.servint_aircraft",
	"order.no_servicing_if_no_breakdowns",
	"order.serviceathelipad",
};
constexpr PageItem _settings_vehicles_trains[] = {
	"vehicle.train_acceleration_model",
	"vehicle.train_slope_steepness",
	"vehicle.mammoth_trains",
	"gui.lost_train_warn",
	"vehicle.wagon_speed_limits",
	"vehicle.disable_elrails",
	"vehicle.freight_trains",
	"gui.stop_location",
};
constexpr PageItem _settings_vehicles[] = {
	{TXT_SETTING_PAGE_ROUTING, _settings_vehicles_routing},
	{TXT_SETTING_PAGE_AUTORENEW, _settings_vehicles_autorenew},
	{TXT_SETTING_PAGE_SERVICING, _settings_vehicles_servicing},
	{TXT_SETTING_PAGE_TRAINS, _settings_vehicles_trains},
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

constexpr PageItem _settings_stations_cargo[] = {
	"order.improved_load",
	"order.gradual_loading",
	"order.selectgoods",
};
constexpr PageItem _settings_stations[] = {
	{TXT_SETTING_PAGE_CARGO, _settings_stations_cargo},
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

constexpr PageItem _settings_economy_towns[] = {
	"economy.bribe",
	"economy.exclusive_rights",
	"economy.town_layout",
	"economy.allow_town_roads",
	"economy.found_town",
	"economy.mod_road_rebuild",
	"economy.town_growth_rate",
	"economy.larger_towns",
	"economy.initial_city_size",
};
constexpr PageItem _settings_economy_industries[] = {
	"construction.raw_industry_construction",
	"economy.multiple_industry_per_town",
	"game_creation.oil_refinery_limit",
};
constexpr PageItem _settings_economy[] = {
	{TXT_SETTING_PAGE_TOWNS, _settings_economy_towns},
	{TXT_SETTING_PAGE_INDUSTRIES, _settings_economy_industries},
	"economy.inflation",
	"economy.smooth_economy",
	"economy.feeder_payment_share",
};

constexpr PageItem _settings_ai_npc[] = {
	"ai.ai_in_multiplayer",
	"ai.ai_disable_veh_train",
	"ai.ai_disable_veh_roadveh",
	"ai.ai_disable_veh_aircraft",
	"ai.ai_disable_veh_ship",
	"ai.ai_max_opcode_till_suspend",
};
constexpr PageItem _settings_ai[] = {
	{TXT_SETTING_PAGE_AI, _settings_ai_npc},
	"economy.give_money",
	"economy.allow_shares",
};

// The root, whose items are at level 0. An array that isn't reached from here doesn't show up in
// the window.
constexpr PageItem _settings_main[] = {
	{TXT_SETTING_PAGE_INTERFACE, _settings_ui},
	{TXT_SETTING_PAGE_CONSTRUCTION, _settings_construction},
	{TXT_SETTING_PAGE_VEHICLES, _settings_vehicles},
	{TXT_SETTING_PAGE_STATIONS, _settings_stations},
	{TXT_SETTING_PAGE_ECONOMY, _settings_economy},
	{TXT_SETTING_PAGE_COMPETITORS, _settings_ai},
};

// Calls itself for each further page. It comes to an end because an array can only name those
// defined above it.
SettingsPage MakePage(std::span<const PageItem> items)
{
	SettingsPage page;
	for (const PageItem &item : items) {
		if (item.setting != nullptr) {
			// Makes the entry from the name, which looks the setting up.
			page.emplace_back(item.setting);
		} else {
			page.emplace_back(item.title, MakePage({item.page, item.page_size}));
		}
	}
	return page;
}

// Lists an entry first and then what is on its page, so rows come out from top to bottom. The bits
// are passed by value: what is added for one page doesn't reach the entries beside it.
void AddRows(std::vector<SettingsRow> &rows, SettingsPage &page, int level, uint32_t ended_pages)
{
	for (SettingEntry &entry : page) {
		const bool last = &entry == &page.back();
		// The row points at the entry itself, so that a click can fold it. Its own end is told by
		// `last`; the bits are only about the levels above.
		rows.push_back({&entry, level, last, ended_pages});
		// A setting stays folded and has an empty page, so it adds nothing. Below the last page at
		// level 0, bit 0 is set: its entries have level 1 and ended_pages 1, and no line is drawn
		// in their first column. With 32 bits, pages can't lie deeper than the bits reach.
		if (!entry.folded) AddRows(rows, entry.page, level + 1, ended_pages | (last ? 1u << level : 0));
	}
}

} // namespace

// Relies on `index` being declared before `setting`: it gets its 0 first, and the lookup then
// writes the real number over it. The other way round, the 0 would come last and wipe the number
// out.
SettingEntry::SettingEntry(const char *name) : setting(GetSettingFromName(name, &this->index))
{
	// A null setting means a page elsewhere, so an unknown name would pass for a page without a
	// title.
	if (this->setting == nullptr) error("There is no setting '%s'", name);
}

// Each call looks all names up and gives a tree of its own, with every page folded.
SettingsPage MakeSettingsTree() { return MakePage(_settings_main); }

// The tree isn't const because the rows give access to its entries. It has to outlive the rows,
// and they must be listed again after a page was folded or opened.
std::vector<SettingsRow> ListSettingsRows(SettingsPage &tree)
{
	std::vector<SettingsRow> rows;
	AddRows(rows, tree, 0, 0);
	return rows;
}
