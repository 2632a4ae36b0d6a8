/**
 * What belongs to this player, and never to a game: windows, keys and habits, and how to meet others.
 *
 * `gui.autosave` in the configuration file and in the console is `_settings_client.gui.autosave` here; the rows in
 * `settings_rows.cpp` tell the rest.
 */
#pragma once

#include <cstdint>
#include <string>

#include "base/date_type.h"
#include "settings/company_settings.h"

/** The player's own windows, keys and habits. */
struct GUISettings {
	uint8_t autosave = 1;                     ///< off, monthly, quarterly, half year, yearly
	bool threaded_saves = true;               ///< the game goes on while it is saved
	uint8_t date_format_in_default_names = 0; ///< long, short, ISO
	bool vehicle_speed = true;
	bool status_long_date = true;
	bool show_finances = true; ///< at the end of the year
	bool autoscroll = false;   ///< the map moves when the pointer is at the screen's edge
	bool reverse_scroll = false;
	bool smooth_scroll = false;
	bool left_mouse_btn_scrolling = false;
	bool measure_tooltip = true;
	uint8_t errmsg_duration = 5;     ///< seconds; 0: not shown
	uint8_t toolbar_pos = 1;         ///< left, centre, right
	uint8_t window_snap_radius = 10; ///< pixels; 0: off
	uint8_t window_soft_limit = 20;  ///< more windows close the oldest one that is not sticky; 0: off
	bool population_in_label = true;
	bool link_terraform_toolbar = false;
	uint8_t smallmap_land_colour = 0; ///< green, dark green, violet
	uint8_t liveries = 2;             ///< none, own company, all companies
	bool prefer_teamchat = false;
	uint8_t scrollwheel_scrolling = 0; ///< zooms, scrolls, off
	uint8_t scrollwheel_multiplier = 5;
	bool pause_on_newgame = false;
	uint8_t advanced_vehicle_list = 1; ///< off, own company, all companies
	bool timetable_in_ticks = false;
	bool timetable_arrival_departure = true;
	bool quick_goto = false;
	uint8_t loading_indicators = 1; ///< off, own company, all companies
	uint8_t default_rail_type = 0;  ///< first available, most modern, most used
	bool enable_signal_gui = true;
	Year coloured_news_year = 2000;
	uint8_t drag_signals_density = 4; ///< tiles between two signals
	Year semaphore_build_before = 1950;
	bool vehicle_income_warn = true;
	uint8_t order_review_system = 2; ///< off, running vehicles, all vehicles
	bool lost_train_warn = true;
	bool always_build_infrastructure = false; ///< also without a vehicle that could use it
	bool new_nonstop = false;                 ///< new orders do not stop on the way
	uint8_t stop_location = 2;                ///< near end, middle, far end of a platform
	bool keep_all_autosave = false;
	bool autosave_on_exit = false;
	uint8_t max_num_autosaves = 16;
	bool bridge_pillars = true;
	bool auto_euro = true;
	uint8_t news_message_timeout = 2;
	bool show_track_reservation = false;
	uint8_t default_signal_type = 1;
	uint8_t cycle_signal_types = 2;
	uint8_t station_numtracks = 1;
	uint8_t station_platlength = 5;
	bool station_dragdrop = true;
	bool station_show_coverage = false;
	bool persistent_buildingtools = true;
	bool expenses_layout = false; ///< grouped
	bool show_date_in_logs = false;
	uint8_t developer = 1; ///< how much the console shows
	uint16_t console_backlog_timeout = 100;
	uint16_t console_backlog_length = 100; ///< lines
	uint16_t network_chat_box_width = 620; ///< pixels
	uint8_t network_chat_box_height = 25;  ///< lines
	bool sg_full_load_any = true;          ///< how orders of old savegames are to be read, as the next one
	bool sg_new_nonstop = false;
};

struct NetworkSettings {
	uint16_t sync_freq = 100;     ///< frames between two checks that the clients are in step
	uint8_t frame_freq = 0;       ///< frames between two messages that let the clients go on
	uint16_t max_join_time = 500; ///< frames
	bool pause_on_join = true;
	uint16_t server_port = 3979;
	bool server_advertise = false;
	uint8_t lan_internet = 0; ///< where to look for servers: local network, internet
	std::string client_name;
	std::string server_password;
	std::string rcon_password;
	std::string default_company_pass;
	std::string server_name;
	std::string connect_to_ip;
	std::string network_id; ///< tells companies' passwords and servers' lists who this is
	bool autoclean_companies = false;
	uint8_t autoclean_unprotected = 12; ///< months without a player until a company without password goes; 0: never
	uint8_t autoclean_protected = 36;   ///< months without a player until a company loses its password; 0: never
	uint8_t autoclean_novehicles = 0;   ///< months without a player until one without vehicles goes; 0: never
	uint8_t max_companies = 8;
	uint8_t max_clients = 16;
	uint8_t max_spectators = 8;
	Year restart_game_year = 0;     ///< 0: never
	uint8_t min_active_clients = 0; ///< the game pauses with fewer; 0: never
	uint8_t server_lang = 0;
	bool reload_cfg = false; ///< read the configuration file again before a new game
	std::string last_host;
	uint16_t last_port = 0;
	bool no_http_content_downloads = false;
};

/** Everything that belongs to this player and never to a game. */
struct ClientSettings {
	GUISettings gui;
	NetworkSettings network;
	CompanySettings company; ///< what a new company of this player starts with
};

extern ClientSettings _settings_client;
