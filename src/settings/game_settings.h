/**
 * What belongs to one game: the values that players and scenario makers can set, as plain records.
 *
 * A setting is named everywhere by its path through these records: `construction.build_on_slopes` in the configuration
 * file and in the console is `_settings_game.construction.build_on_slopes` here. Its initialiser is the default. What a
 * value may be, where it is kept and who may change it stands in the tables of `settings_rows.cpp`.
 *
 * A new setting compiles again whoever includes this header; `game_rules.h` answers what is asked everywhere.
 */
#pragma once

#include <array>
#include <cstdint>
#include <memory>
#include <optional>
#include <string>

#include "base/date_type.h"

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

constexpr uint8_t WAIT_FOR_EVER = 255; ///< in place of the days before a train turns round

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

extern GameSettings _settings_game;    ///< the running game
extern GameSettings _settings_newgame; ///< the next new game
