/**
 * Every value that players, servers and scenario makers can set, as plain records.
 *
 * A setting is named everywhere by its path through these records: `construction.build_on_slopes` in the configuration
 * file and in the console is `_settings_game.construction.build_on_slopes` here. What a value may be, where it is kept
 * and who may change it stands in the tables of `settings_rows.cpp`. Initialisers are the rows' defaults.
 */
#pragma once

#include <array>
#include <cstdint>
#include <memory>
#include <optional>
#include <string>

#include "base/date_type.h"
#include "settings/company_settings.h"

class AIConfig;

/** The values of a difficulty level; the first rows of the table and the presets keep this order. */
struct DifficultySettings {
	uint8_t max_no_competitors = 0;
	uint8_t number_towns = 2;           ///< 4: `game_creation.custom_town_number`
	uint8_t number_industries = 4;      ///< 0: none
	uint32_t max_loan = 300'000;        ///< before inflation
	uint8_t initial_interest = 2;       ///< percent a year
	uint8_t vehicle_costs = 0;          ///< running costs: low, medium, high
	uint8_t competitor_speed = 2;       ///< very slow to very fast
	uint8_t vehicle_breakdowns = 1;     ///< none, reduced, normal
	uint8_t subsidy_multiplier = 2;     ///< x1.5, x2, x3, x4
	uint8_t construction_cost = 0;      ///< low, medium, high
	uint8_t terrain_type = 1;           ///< very flat to mountainous
	uint8_t quantity_sea_lakes = 0;     ///< very low to high
	uint8_t economy = 0;                ///< steady, fluctuating
	uint8_t line_reverse_mode = 0;      ///< trains turn at line ends and in stations, or at line ends only
	uint8_t disasters = 0;              ///< off, on
	uint8_t town_council_tolerance = 0; ///< lenient, moderate, strict
	uint8_t diff_level = 3;             ///< easy, medium, hard, custom
};

inline constexpr uint8_t DIFFICULTY_LEVEL_CUSTOM = 3;

/** How new worlds are made. */
struct GameCreationSettings {
	uint32_t generation_seed = 0xFFFF'FFFF; ///< the default lets every new game draw its own
	Year starting_year = 1950;
	uint8_t map_x = 8; ///< the map's size as a power of two
	uint8_t map_y = 8;
	uint8_t land_generator = 1;       ///< original, noise
	uint8_t oil_refinery_limit = 32;  ///< most tiles from the map's edge
	uint8_t snow_line_height = 6;     ///< in height levels
	uint8_t tgen_smoothness = 1;      ///< very smooth to very rough
	uint8_t tree_placer = 2;          ///< none, original, improved
	uint8_t heightmap_rotation = 0;   ///< anticlockwise, clockwise
	uint8_t se_flat_world_height = 1; ///< of an empty map in the editor
	uint8_t town_name = 0;            ///< the language of new towns' names
	uint8_t landscape = 0;            ///< the climate
	uint8_t snow_line = 56;           ///< in pixels; follows snow_line_height
	uint8_t water_borders = 15;       ///< a bit for each edge of the map; 16: random
	uint16_t custom_town_number = 1;
	uint8_t variety = 0; ///< differences of height between regions
};

struct ConstructionSettings {
	bool build_on_slopes = true;
	bool autoslope = true; ///< land may be reshaped under what stands on it
	bool longbridges = true;
	bool signal_side = true;    ///< signals stand on the side on which vehicles drive
	bool extra_dynamite = true; ///< more of the towns' property may be removed
	bool road_stop_on_town_road = true;
	bool road_stop_on_competitor_road = true;
	uint8_t raw_industry_construction = 0; ///< not allowed, like other industries, by prospecting
	bool freeform_edges = true;            ///< land may reach the edges of the map
	uint8_t extra_tree_placement = 2;      ///< trees spread: never, in rainforests, everywhere
};

/** Limits for all computer players. */
struct AISettings {
	bool ai_in_multiplayer = true;
	bool ai_disable_veh_train = false;
	bool ai_disable_veh_roadveh = false;
	bool ai_disable_veh_aircraft = false;
	bool ai_disable_veh_ship = false;
	uint32_t ai_max_opcode_till_suspend = 10'000; ///< instructions a script runs each tick
};

/** Bounds of the simplest pathfinder; it has fixed ones now, and these are only kept. */
struct OPFSettings {
	uint16_t pf_maxlength = 4096;
	uint8_t pf_maxdepth = 48;
};

/** Costs of the general pathfinder; a straight tile costs 100. */
struct NPFSettings {
	uint32_t npf_max_search_nodes = 10'000;
	uint32_t npf_rail_firstred_penalty = 1000;
	uint32_t npf_rail_firstred_exit_penalty = 10'000;
	uint32_t npf_rail_lastred_penalty = 1000;
	uint32_t npf_rail_station_penalty = 100;
	uint32_t npf_rail_slope_penalty = 100;
	uint32_t npf_rail_curve_penalty = 100;
	uint32_t npf_rail_depot_reverse_penalty = 5000;
	uint32_t npf_rail_pbs_cross_penalty = 300;
	uint32_t npf_rail_pbs_signal_back_penalty = 1500;
	uint32_t npf_buoy_penalty = 200;
	uint32_t npf_water_curve_penalty = 100;
	uint32_t npf_road_curve_penalty = 100;
	uint32_t npf_crossing_penalty = 300;
	uint32_t npf_road_drive_through_penalty = 800;
	uint32_t npf_road_dt_occupied_penalty = 800;
	uint32_t npf_road_bay_occupied_penalty = 1500;
	uint32_t maximum_go_to_depot_penalty = 2000;
};

/** Costs of the fast pathfinder; a straight tile costs 100. */
struct ZodiSettings {
	bool disable_node_optimization = false; ///< search without the cache of segments
	uint32_t max_search_nodes = 10'000;
	uint32_t maximum_go_to_depot_penalty = 2000;
	bool ship_use_zodi = false; ///< the three choices of old games; new ones have pf.pathfinder_for_...
	bool road_use_zodi = true;
	bool rail_use_zodi = true;
	uint32_t road_slope_penalty = 200;
	uint32_t road_curve_penalty = 100;
	uint32_t road_crossing_penalty = 300;
	uint32_t road_stop_penalty = 800;
	uint32_t road_stop_occupied_penalty = 800;
	uint32_t road_stop_bay_occupied_penalty = 1500;
	bool rail_firstred_twoway_eol = false; ///< a red two-way signal first on the way ends the search
	uint32_t rail_firstred_penalty = 1000;
	uint32_t rail_firstred_exit_penalty = 10'000;
	uint32_t rail_lastred_penalty = 1000;
	uint32_t rail_lastred_exit_penalty = 10'000;
	uint32_t rail_station_penalty = 1000;
	uint32_t rail_slope_penalty = 200;
	uint32_t rail_curve45_penalty = 100;
	uint32_t rail_curve90_penalty = 600;
	uint32_t rail_depot_reverse_penalty = 5000;
	uint32_t rail_crossing_penalty = 300;
	uint32_t rail_look_ahead_max_signals = 10;
	int32_t rail_look_ahead_signal_p0 = 500; ///< cost of the n-th red signal ahead: p0 + n * (p1 + n * p2)
	int32_t rail_look_ahead_signal_p1 = -100;
	int32_t rail_look_ahead_signal_p2 = 5;
	uint32_t rail_pbs_cross_penalty = 300;
	uint32_t rail_pbs_station_penalty = 800;
	uint32_t rail_pbs_signal_back_penalty = 1500;
	uint32_t rail_doubleslip_penalty = 100;
	uint32_t rail_longer_platform_penalty = 800;
	uint32_t rail_longer_platform_per_tile_penalty = 0;
	uint32_t rail_shorter_platform_penalty = 4000;
	uint32_t rail_shorter_platform_per_tile_penalty = 0;
};

struct PathfinderSettings {
	uint8_t pathfinder_for_trains = 2;   ///< 1: general, 2: fast
	uint8_t pathfinder_for_roadvehs = 2; ///< 1: general, 2: fast
	uint8_t pathfinder_for_ships = 0;    ///< 0: ships' own, 1: general, 2: fast
	bool new_pathfinding_all = false;    ///< the choice of old games
	bool roadveh_queue = true;
	bool forbid_90_deg = false;
	uint8_t wait_oneway_signal = 15; ///< days before a train turns round, as the next one
	uint8_t wait_twoway_signal = 41;
	bool reserve_paths = false;         ///< trains reserve their way also where no path signal stands
	uint8_t wait_for_pbs_path = 30;     ///< days before a train that finds no free way turns round
	uint8_t path_backoff_interval = 20; ///< ticks between two tries to reserve a way
	OPFSettings opf;
	NPFSettings npf;
	ZodiSettings zodi;
};

struct OrderSettings {
	bool improved_load = true; ///< first come, first loaded
	bool gradual_loading = true;
	bool selectgoods = true; ///< a station gets a cargo only after a first pickup
	bool gotodepot = true;
	bool no_servicing_if_no_breakdowns = true;
	bool timetabling = true;
	bool serviceathelipad = true;
};

struct VehicleSettings {
	bool mammoth_trains = true;
	uint8_t train_acceleration_model = 0; ///< original, realistic
	uint8_t train_slope_steepness = 3;    ///< percent, for realistic acceleration
	bool wagon_speed_limits = true;
	bool disable_elrails = false;
	uint16_t max_trains = 500; ///< per company, as the next three
	uint16_t max_roadveh = 500;
	uint16_t max_aircraft = 200;
	uint16_t max_ships = 300;
	uint8_t plane_speed = 4;     ///< aircraft fly at this fraction of their speed: 1/n
	uint8_t freight_trains = 1;  ///< freight weighs this many times as much
	bool dynamic_engines = true; ///< several add-ons may define vehicles side by side
	bool never_expire_vehicles = false;
	uint8_t extend_vehicle_life = 0; ///< years
	uint8_t road_side = 1;           ///< left, right
	uint8_t plane_crashes = 2;       ///< none, reduced, normal
};

struct EconomySettings {
	bool inflation = true;
	bool bribe = true;
	bool smooth_economy = true;
	bool allow_shares = false;
	uint8_t feeder_payment_share = 75; ///< percent
	uint8_t dist_local_authority = 20; ///< tiles over which a town has its say
	bool exclusive_rights = true;
	bool give_money = true;
	bool mod_road_rebuild = true; ///< road works take away useless road pieces
	bool multiple_industry_per_town = false;
	uint8_t town_growth_rate = 2;  ///< none, slow, normal, fast, very fast
	uint8_t larger_towns = 4;      ///< one town in so many becomes a city; 0: none
	uint8_t initial_city_size = 2; ///< cities start this many times as big
	uint8_t town_layout = 0;
	bool allow_town_roads = true;
	uint8_t found_town = 0;           ///< forbidden, allowed, allowed with a choice of layout
	bool station_noise_level = false; ///< towns limit the noise of airports in place of their number
	uint16_t town_noise_population[3] = {800, 2000, 4000}; ///< people for one more level of noise, by tolerance
};

struct StationSettings {
	bool modified_catchment = true; ///< the catchment area depends on the kind of station
	bool adjacent_stations = true;
	bool distant_join_stations = true;
	bool join_stations = true;
	bool nonuniform_stations = true;
	uint8_t station_spread = 12; ///< most tiles from one end to the other
	bool never_expire_airports = false;
};

/** How amounts are written; a separator that is not set comes from the language. */
struct LocaleSettings {
	uint8_t currency = 0;
	uint8_t units = 1; ///< imperial, metric, SI
	std::optional<std::string> digit_group_separator;
	std::optional<std::string> digit_group_separator_currency;
	std::optional<std::string> digit_decimal_separator;
};

inline constexpr int AI_CONFIG_SLOTS = 15; ///< one for each company

/** Everything that belongs to one game and is saved with it. */
struct GameSettings {
	DifficultySettings difficulty;
	GameCreationSettings game_creation;
	ConstructionSettings construction;
	AISettings ai;
	/** Which computer player runs each company. Copied settings share these; who starts a game gives it its own. */
	std::array<std::shared_ptr<AIConfig>, AI_CONFIG_SLOTS> ai_config;
	PathfinderSettings pf;
	OrderSettings order;
	VehicleSettings vehicle;
	EconomySettings economy;
	StationSettings station;
	LocaleSettings locale;
};

/** The player's own windows, keys and habits. */
struct GUISettings {
	uint8_t autosave = 1;                     ///< off, monthly, quarterly, half year, yearly
	bool threaded_saves = true;               ///< only kept: all work is done in the game's one thread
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

extern GameSettings _settings_game;    ///< the running game
extern GameSettings _settings_newgame; ///< the next new game
extern ClientSettings _settings_client;

/** The service intervals of old savegames, which had them for the whole game. */
extern VehicleDefaultSettings _old_vds;
