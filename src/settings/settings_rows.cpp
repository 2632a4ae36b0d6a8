/**
 * The settings, a row for each.
 *
 * Never move, insert or remove a row, nor change the type of its value: savegames hold the values in this order, and
 * commands name them by their number. New rows go to the end with the version that brings them; a value that goes
 * leaves a row that ends with its last version, or a gap.
 */
#include <algorithm>
#include <array>
#include <optional>
#include <type_traits>
#include <utility>

#include "catalogue/texts/difficulty.h"
#include "catalogue/texts/setting.h"
#include "settings/changed.h"
#include "settings/client_settings.h"
#include "settings/currency.h"
#include "settings/game_settings.h"
#include "settings/misc_settings.h"
#include "settings/setting_desc.h"
#include "settings/setting_value.h"

namespace {

// Describes the settings as constant rows and hands them out as six tables, so that users of a
// table need not know the records behind it. `TypeOf` derives a row's type from the C++ type of
// its member; `FIELD` and `VARIABLE` add the address, `NUMBER` and its like the kind and limits,
// and the macros of each table join these with key, versions and storage. The arrays are reached
// through the spans at the end. As they are `constexpr`, a member of an unsupported type stops the
// build.
template <typename T>
consteval VarType TypeOf()
{
	// Types are compared exactly, after `FIELD` and `VARIABLE` have taken off references and
	// `const`. An enumeration does not count as its underlying type, so a member that gets a row
	// must be declared with one of the types listed here.
	if (std::is_same_v<T, bool>) return VarType::BOOL;
	if (std::is_same_v<T, uint8_t>) return VarType::U8;
	if (std::is_same_v<T, int16_t>) return VarType::I16;
	// The member's type also decides the bytes in a savegame: by `VarTypeSize`, a `uint16_t` takes
	// 2 and a `uint32_t` takes 4. Widening a member in its record therefore changes the layout
	// although no row is edited.
	if (std::is_same_v<T, uint16_t>) return VarType::U16;
	if (std::is_same_v<T, int32_t>) return VarType::I32;
	if (std::is_same_v<T, uint32_t>) return VarType::U32;
	// A `CHARACTER` is a `std::string` in memory too and cannot be told apart here, so a row for
	// one names its type itself, as "separator" in `CURRENCY_SETTINGS` does.
	if (std::is_same_v<T, std::string>) return VarType::TEXT;
	if (std::is_same_v<T, std::optional<std::string>>) return VarType::OPTIONAL_TEXT;
	// Constant evaluation that reaches a `throw` is an error, so a member of another type fails to
	// compile instead of getting a wrong row. This holds for `int8_t` as well, although `VarType`
	// has an `I8`.
	throw "a setting has another type";
}

/** A record as it is made: its values are the defaults. */
template <typename Record>
const Record _new_record{};

/** What a variable outside records holds when the program starts: its default. */
template <auto &variable>
const auto _first_value = variable;

/* clang-format off */

/* Where a value is, its type and its default: in the record that the table belongs to, or in one of the program's. */
#define FIELD(record, object, field) \
	.address = []([[maybe_unused]] void *of_table) -> void * { return &(object).field; }, \
	.type = TypeOf<std::remove_cvref_t<decltype((std::declval<record &>().field))>>(), \
	.default_value = &_new_record<record>.field
// Casts the untyped object that the caller hands to `address`. Nothing checks it, so the caller
// must pass a record of just the type that the table is for. In return one row serves several
// records: the same `GameSettings` row finds its value in `_settings_game` and in
// `_settings_newgame`.
#define IN_RECORD(record, field) FIELD(record, *static_cast<record *>(of_table), field)

/* Where a variable is that is in no record, and its type. */
#define VARIABLE(variable) \
	.address = [](void *) -> void * { return &variable; }, \
	.type = TypeOf<std::remove_cvref_t<decltype((variable))>>()

// The minimum is signed and the maximum unsigned, both of 32 bits, so one row can begin at
// -1000000 and another can end at 4294967295. `Write_ValidateSetting` compares them as 64-bit
// numbers, where both fit.
#define NUMBER(min, max) .kind = SK_NUMBER, .minimum = min, .maximum = max
// The minimum keeps its default of 0. A number given for a switch is thus brought to 0 or 1: 7 is
// stored as 1 and -3 as 0.
#define ON_OFF .kind = SK_BOOL, .maximum = 1
// `max` is the last allowed value, not the count of names, and it is not derived from the list:
// three units need `CHOICE(2)`. It may also lie beyond the names. `game_creation.town_name` allows
// 255 with 21 names, so 30 is kept, written as "30" and read back as 30.
#define CHOICE(max) .kind = SK_ONE_OF_MANY, .maximum = max
// The size counts the end of the text, so 33 leaves 32 bytes for the text itself, and 0 sets no
// limit. `VarType::TEXT` is not touched by this macro, because a macro with arguments is only
// expanded before a parenthesis.
#define TEXT(size) .kind = SK_STRING, .length = size

/* The settings of a game: saved with it. `first` is the first version of savegames that has the value. */
#define GAME_ROW(field, value, first, ...) \
	{.key = #field, IN_RECORD(GameSettings, field), value, .since = first __VA_OPT__(, ) __VA_ARGS__}
// What follows the first version is passed on as designated initialisers, which C++ accepts only
// in the order in which `SettingDesc` declares its fields: `.storage`, `.until`, `.step`,
// `.quoted`, `.choices`, `.flags`, `.text`, `.on_change`, `.convert`. A row with `.text` before
// `.flags` does not compile.
#define GAME_NUMBER(field, min, max, first, ...) GAME_ROW(field, NUMBER(min, max), first, __VA_ARGS__)
// The first version is inclusive, and the last one is 255 unless the row says otherwise.
// `construction.autoslope` begins with 75, so `IsInVersion(74)` is false and `IsInVersion(75)` is
// true; a row that begins with 0 belongs to the oldest savegames too.
#define GAME_BOOL(field, first, ...) GAME_ROW(field, ON_OFF, first, __VA_ARGS__)
// A row of this kind must bring `.choices`: reading and writing its text makes a
// `std::string_view` of that pointer, which must not be null. Savegames hold the number alone, so
// there the order of the names matters and their spelling does not.
#define GAME_CHOICE(field, max, first, ...) GAME_ROW(field, CHOICE(max), first, __VA_ARGS__)
// Whether the text is optional comes from the type of the member, not from the macro.
// `VarTypeSize` gives 0 for both kinds of text, so their bytes cannot be reckoned from the row as
// those of numbers can.
#define GAME_TEXT(field, size, first, ...) GAME_ROW(field, TEXT(size), first, __VA_ARGS__)

/* The player's own settings: never in a savegame, and never sent to other players. */
#define CLIENT_ROW(field, value, where, ...) \
	{.key = #field, FIELD(ClientSettings, _settings_client, field), value, .storage = where __VA_OPT__(, ) __VA_ARGS__}
// The address leads to `_settings_client` whatever object the caller passes. That is why these
// rows can share a table with rows of `GameSettings`, and why such a value exists once, not once
// for the running game and once for new games.
#define CLIENT_NUMBER(field, min, max, ...) CLIENT_ROW(field, NUMBER(min, max), NOT_SAVED | NOT_SYNCED, __VA_ARGS__)
// `__VA_OPT__` drops the comma when nothing follows, so `CLIENT_BOOL(gui.threaded_saves)` is a
// complete row: a switch without flags, caption or handler.
#define CLIENT_BOOL(field, ...) CLIENT_ROW(field, ON_OFF, NOT_SAVED | NOT_SYNCED, __VA_ARGS__)
// The macro has already filled `.storage`, and an initialiser may name a field only once. A row
// that is stored elsewhere therefore needs a macro of its own, such as `CLIENT_NUMBER_NOT_KEPT`.
#define CLIENT_CHOICE(field, max, ...) CLIENT_ROW(field, CHOICE(max), NOT_SAVED | NOT_SYNCED, __VA_ARGS__)
// The handler of a text gets only an `int32_t`, which cannot carry the text. A handler that cares
// about the new value looks into the record, as `UpdateServerPassword` does.
#define CLIENT_TEXT(field, size, ...) CLIENT_ROW(field, TEXT(size), NOT_SAVED | NOT_SYNCED, __VA_ARGS__)

/* A choice for one evening, which the configuration file does not keep. */
#define CLIENT_NUMBER_NOT_KEPT(field, min, max, ...) \
	CLIENT_ROW(field, NUMBER(min, max), NOT_SAVED | NOT_IN_CONFIG | NOT_SYNCED, __VA_ARGS__)

/* What only old savegames hold. */
#define OLD_CLIENT_BOOL(field, first, last) \
	{.key = #field, FIELD(ClientSettings, _settings_client, field), ON_OFF, .since = first, .until = last}
// The values land in `_old_vds`, apart from the settings in use, since intervals now belong to
// each company: see `vehicle.servint_trains` and its neighbours in `COMPANY_SETTINGS`, which have
// the same limits. The last version is 119, so the rows are no longer current, yet they hold the
// numbers 50 to 54 and keep the later rows at theirs.
#define OLD_INTERVAL(field, value, ...) \
	{.key = "", FIELD(VehicleDefaultSettings, _old_vds, field), value, .until = 119 __VA_OPT__(, ) __VA_ARGS__}
// Naming element 0 makes `TypeOf` see one `uint16_t` instead of an array, and makes the address
// that of the first number; `count` then says how many lie behind it. `count` must not exceed
// `OLD_DIFFICULTY_VALUES`, the size of the array.
#define OLD_DIFFICULTY(count, first, last) \
	{.key = "diff_custom", VARIABLE(_old_diff_custom[0]), .kind = SK_INT_LIST, .length = count, .since = first, \
		.storage = NOT_IN_CONFIG, .until = last}

/* Bytes of savegames that mean nothing any more. */
#define PLACEHOLDER(bytes, first, last) \
	{.key = "", .address = nullptr, .type = VarType::NONE, .kind = SK_NUMBER, .length = bytes, .since = first, \
		.storage = NOT_IN_CONFIG, .until = last}

/* Names of values in the configuration file; an empty one is a value without a name. */
constexpr const char *TOWN_NAMES =
	"english|french|german|american|latin|silly|swedish|dutch|finnish|polish|slovak|norwegian|hungarian|"
	"austrian|romanian|czech|swiss|danish|turkish|italian|catalan";
// The position of a name is the stored value, so arctic is 1. `ConvertLandscape` lists the former
// names in the same order, which makes "candy" and "toyland" both 3. A change of order here would
// have to be made there as well.
constexpr const char *LANDSCAPES = "temperate|arctic|tropic|toyland";
// left is 0 and right is 1. The rows in `SETTINGS` and in `GAMEOPT_SETTINGS` share this list, so
// both give a name the same meaning.
constexpr const char *ROAD_SIDES = "left|right";
// 29 names, from 0 for GBP to 28 for custom; the 28 in both `locale.currency` rows is that last
// position. A name put in the middle would shift the meaning of the numbers in savegames. One
// added at the end needs a higher maximum in the rows too, or `Write_ValidateSetting` brings its
// value back to 28.
constexpr const char *CURRENCIES =
	"GBP|USD|EUR|YEN|ATS|BEF|CHF|CZK|DEM|DKK|ESP|FIM|FRF|GRD|HUF|ISK|ITL|NLG|NOK|PLN|RON|RUR|SIT|SEK|YTL|"
	"SKK|BRL|EEK|custom";
// Names are compared exactly, with their case. "Metric" is therefore unknown, and since
// `locale.units` has no `.convert`, it is reported and read as 0, which is imperial.
constexpr const char *UNITS = "imperial|metric|si";
// "half year", value 3, may contain a space because `lookup_oneofmany` compares the whole text.
// Names of bits may not, since `ParseSet` splits its text at spaces.
constexpr const char *AUTOSAVES = "off|monthly|quarterly|half year|yearly";
// The row that uses this list has `SF_VALUE_TEXTS` as well, so the texts behind its caption must
// follow the same order: long, short, iso.
constexpr const char *DATE_FORMATS = "long|short|iso";
// 36 names, from 0 for ANY to 35 for LATVIAN, which is the maximum in the row of
// `network.server_lang`. The list is not sorted: AFRIKAANS, at 29, comes after UKRAINIAN. Sorting
// it would give other numbers to the names.
constexpr const char *SERVER_LANGUAGES =
	"ANY|ENGLISH|GERMAN|FRENCH|BRAZILIAN|BULGARIAN|CHINESE|CZECH|DANISH|DUTCH|ESPERANTO|FINNISH|"
	"HUNGARIAN|ICELANDIC|ITALIAN|JAPANESE|KOREAN|LITHUANIAN|NORWEGIAN|POLISH|PORTUGUESE|ROMANIAN|RUSSIAN|"
	"SLOVAK|SLOVENIAN|SPANISH|SWEDISH|TURKISH|UKRAINIAN|AFRIKAANS|CROATIAN|CATALAN|ESTONIAN|GALICIAN|"
	"GREEK|LATVIAN";
// The position of a name is the number of its bit and must agree with `DisplayOption`. The two
// bars in a row are an entry without a name for bit 4, which puts FULL_DETAIL at 5 and WAYPOINTS
// at 6; with a single bar both would name the wrong bit. The default of 0x6F is written as the six
// names joined by bars.
constexpr const char *DISPLAY_OPTIONS =
	"SHOW_TOWN_NAMES|SHOW_STATION_NAMES|SHOW_SIGNS|FULL_ANIMATION||FULL_DETAIL|WAYPOINTS";

// The small comments number the first row of each ten. Rows that have ended and gaps count too, so
// a row's number does not depend on a version. Rows 0 to 22 begin with version 97; older savegames
// hold what they have of these values as `GAMEOPT_SETTINGS` describes. The gaps at 81 and 86 last
// until 140 and 143 and thus still cover version 138: their 1 and 4 bytes are part of the present
// layout. A row with `NOT_SAVED`, such as `game_creation.map_x`, has a number but no bytes in
// savegames.
constexpr SettingDesc SETTINGS[] = {
	/* setting, minimum and maximum (numbers) or only maximum (choices), first version, and what else there is */
	/* 0 */
	GAME_NUMBER(difficulty.max_no_competitors, 0, 14, 97, .step = 1, .on_change = MaxNoAIsChange),
	PLACEHOLDER(1, 97, 109),
	GAME_NUMBER(difficulty.number_towns, 0, 4, 97,
		.step = 1, .flags = SF_NEW_GAME_ONLY, .text = TXT_DIFFICULTY_NUMBER_VERY_LOW, .on_change = DifficultyChange),
	GAME_NUMBER(difficulty.number_industries, 0, 4, 97,
		.step = 1, .flags = SF_NEW_GAME_ONLY, .text = TXT_DIFFICULTY_INDUSTRIES_NONE, .on_change = DifficultyChange),
	GAME_NUMBER(difficulty.max_loan, 100000, 500000, 97,
		.step = 50000, .flags = SF_MONEY | SF_NEW_GAME_ONLY | SF_ALSO_IN_EDITOR, .on_change = DifficultyChange),
	GAME_NUMBER(difficulty.initial_interest, 2, 4, 97,
		.step = 1, .flags = SF_NEW_GAME_ONLY | SF_ALSO_IN_EDITOR, .on_change = DifficultyChange),
	GAME_NUMBER(difficulty.vehicle_costs, 0, 2, 97,
		.step = 1, .flags = SF_NEW_GAME_ONLY | SF_ALSO_IN_EDITOR, .text = TXT_DIFFICULTY_AMOUNT_LOW,
		.on_change = DifficultyChange),
	GAME_NUMBER(difficulty.competitor_speed, 0, 4, 97,
		.step = 1, .text = TXT_DIFFICULTY_SPEED_VERY_SLOW, .on_change = DifficultyChange),
	PLACEHOLDER(1, 97, 109),
	GAME_NUMBER(difficulty.vehicle_breakdowns, 0, 2, 97,
		.step = 1, .text = TXT_DIFFICULTY_BREAKDOWNS_NONE, .on_change = DifficultyChange),
	/* 10 */
	GAME_NUMBER(difficulty.subsidy_multiplier, 0, 3, 97,
		.step = 1, .text = TXT_DIFFICULTY_SUBSIDY_X1_5, .on_change = DifficultyChange),
	GAME_NUMBER(difficulty.construction_cost, 0, 2, 97,
		.step = 1, .flags = SF_NEW_GAME_ONLY | SF_ALSO_IN_EDITOR, .text = TXT_DIFFICULTY_AMOUNT_LOW,
		.on_change = DifficultyChange),
	GAME_NUMBER(difficulty.terrain_type, 0, 3, 97,
		.step = 1, .flags = SF_NEW_GAME_ONLY, .text = TXT_DIFFICULTY_TERRAIN_VERY_FLAT, .on_change = DifficultyChange),
	GAME_NUMBER(difficulty.quantity_sea_lakes, 0, 3, 97,
		.step = 1, .flags = SF_NEW_GAME_ONLY, .text = TXT_DIFFICULTY_SEA_VERY_LOW, .on_change = DifficultyChange),
	GAME_NUMBER(difficulty.economy, 0, 1, 97,
		.step = 1, .text = TXT_DIFFICULTY_ECONOMY_STEADY, .on_change = DifficultyChange),
	GAME_NUMBER(difficulty.line_reverse_mode, 0, 1, 97,
		.step = 1, .text = TXT_DIFFICULTY_REVERSING_ENDS_AND_STATIONS, .on_change = DifficultyChange),
	GAME_NUMBER(difficulty.disasters, 0, 1, 97,
		.step = 1, .text = TXT_DIFFICULTY_DISASTERS_OFF, .on_change = DifficultyChange),
	GAME_NUMBER(difficulty.town_council_tolerance, 0, 2, 97,
		.step = 1, .text = TXT_DIFFICULTY_COUNCILS_LENIENT, .on_change = DifficultyNoiseChange),
	GAME_NUMBER(
		difficulty.diff_level, 0, 3, 97, .flags = SF_NEW_GAME_ONLY | SF_READ_BY_ADDONS, .on_change = DifficultyReset),
	GAME_CHOICE(game_creation.town_name, 255, 97, .choices = TOWN_NAMES, .flags = SF_NOT_IN_NETWORK),
	/* 20 */
	GAME_CHOICE(game_creation.landscape, 3, 97,
		.choices = LANDSCAPES, .flags = SF_NOT_IN_NETWORK | SF_NEW_GAME_ONLY, .convert = ConvertLandscape),
	GAME_NUMBER(game_creation.snow_line, 16, 104, 97, .flags = SF_NOT_IN_NETWORK),
	GAME_CHOICE(vehicle.road_side, 1, 97,
		.choices = ROAD_SIDES, .flags = SF_NOT_IN_NETWORK, .on_change = CheckRoadSide),
	GAME_BOOL(construction.build_on_slopes, 0, .flags = SF_NOT_IN_NETWORK, .text = TXT_SETTING_BUILD_ON_SLOPES),
	GAME_BOOL(construction.autoslope, 75, .text = TXT_SETTING_AUTOSLOPE),
	GAME_BOOL(construction.extra_dynamite, 0, .text = TXT_SETTING_EXTRA_DYNAMITE),
	GAME_BOOL(construction.longbridges, 0, .flags = SF_NOT_IN_NETWORK, .text = TXT_SETTING_LONG_BRIDGES),
	GAME_BOOL(construction.signal_side, 0,
		.storage = NOT_SYNCED, .flags = SF_NOT_IN_NETWORK, .text = TXT_SETTING_SIGNAL_SIDE, .on_change = RedrawScreen),
	GAME_BOOL(station.never_expire_airports, 0, .flags = SF_NOT_IN_NETWORK, .text = TXT_SETTING_NEVER_EXPIRE_AIRPORTS),
	GAME_NUMBER(economy.town_layout, 0, 4, 59,
		.step = 1, .flags = SF_VALUE_TEXTS, .text = TXT_SETTING_TOWN_LAYOUT, .on_change = TownFoundingChanged),
	/* 30 */
	GAME_BOOL(economy.allow_town_roads, 113, .flags = SF_NOT_IN_NETWORK, .text = TXT_SETTING_TOWNS_BUILD_ROADS),
	GAME_NUMBER(economy.found_town, 0, 2, 128,
		.step = 1, .flags = SF_VALUE_TEXTS, .text = TXT_SETTING_FOUND_TOWN, .on_change = TownFoundingChanged),
	GAME_NUMBER(vehicle.train_acceleration_model, 0, 1, 0,
		.step = 1, .flags = SF_VALUE_TEXTS, .text = TXT_SETTING_TRAIN_ACCELERATION,
		.on_change = TrainAccelerationModelChanged),
	GAME_NUMBER(vehicle.train_slope_steepness, 0, 10, 133,
		.step = 1, .text = TXT_SETTING_TRAIN_SLOPE_STEEPNESS, .on_change = TrainSlopeSteepnessChanged),
	GAME_BOOL(pf.forbid_90_deg, 0, .text = TXT_SETTING_FORBID_90_DEG),
	GAME_BOOL(vehicle.mammoth_trains, 0, .flags = SF_NOT_IN_NETWORK, .text = TXT_SETTING_MAMMOTH_TRAINS),
	GAME_BOOL(order.gotodepot, 0, .text = TXT_SETTING_GOTO_DEPOT),
	GAME_BOOL(pf.roadveh_queue, 0, .text = TXT_SETTING_ROADVEH_QUEUE),
	GAME_BOOL(pf.new_pathfinding_all, 0, .until = 86),
	GAME_BOOL(pf.zodi.ship_use_zodi, 28, .until = 86),
	/* 40 */
	GAME_BOOL(pf.zodi.road_use_zodi, 28, .until = 86),
	GAME_BOOL(pf.zodi.rail_use_zodi, 28, .until = 86),
	GAME_NUMBER(pf.pathfinder_for_trains, 1, 2, 87,
		.step = 1, .flags = SF_VALUE_TEXTS, .text = TXT_SETTING_PATHFINDER_TRAINS),
	GAME_NUMBER(pf.pathfinder_for_roadvehs, 1, 2, 87,
		.step = 1, .flags = SF_VALUE_TEXTS, .text = TXT_SETTING_PATHFINDER_ROADVEHS),
	GAME_NUMBER(pf.pathfinder_for_ships, 0, 2, 87,
		.step = 1, .flags = SF_VALUE_TEXTS, .text = TXT_SETTING_PATHFINDER_SHIPS),
	GAME_BOOL(vehicle.never_expire_vehicles, 0, .flags = SF_NOT_IN_NETWORK, .text = TXT_SETTING_NEVER_EXPIRE_VEHICLES),
	GAME_NUMBER(vehicle.max_trains, 0, 5000, 0, .text = TXT_SETTING_MAX_TRAINS, .on_change = RedrawScreen),
	GAME_NUMBER(vehicle.max_roadveh, 0, 5000, 0, .text = TXT_SETTING_MAX_ROADVEHS, .on_change = RedrawScreen),
	GAME_NUMBER(vehicle.max_aircraft, 0, 5000, 0, .text = TXT_SETTING_MAX_AIRCRAFT, .on_change = RedrawScreen),
	GAME_NUMBER(vehicle.max_ships, 0, 5000, 0, .text = TXT_SETTING_MAX_SHIPS, .on_change = RedrawScreen),
	/* 50 */
	OLD_INTERVAL(servint_ispercent, ON_OFF, .flags = SF_NOT_IN_NETWORK),
	OLD_INTERVAL(servint_trains, NUMBER(5, 800), .flags = SF_ZERO_DISABLES),
	OLD_INTERVAL(servint_roadveh, NUMBER(5, 800), .flags = SF_ZERO_DISABLES),
	OLD_INTERVAL(servint_ships, NUMBER(5, 800), .flags = SF_ZERO_DISABLES),
	OLD_INTERVAL(servint_aircraft, NUMBER(5, 800), .flags = SF_ZERO_DISABLES),
	GAME_BOOL(order.no_servicing_if_no_breakdowns, 0, .text = TXT_SETTING_SERVICE_BREAKDOWN),
	GAME_BOOL(vehicle.wagon_speed_limits, 0,
		.flags = SF_NOT_IN_NETWORK, .text = TXT_SETTING_WAGON_SPEED_LIMITS, .on_change = UpdateConsists),
	GAME_BOOL(vehicle.disable_elrails, 38,
		.flags = SF_NOT_IN_NETWORK, .text = TXT_SETTING_DISABLE_ELECTRIC_RAIL, .on_change = SettingsDisableElrail),
	GAME_NUMBER(vehicle.freight_trains, 1, 255, 39,
		.step = 1, .flags = SF_NOT_IN_NETWORK, .text = TXT_SETTING_FREIGHT_TRAINS, .on_change = UpdateConsists),
	GAME_BOOL(order.timetabling, 67, .text = TXT_SETTING_TIMETABLES),
	/* 60 */
	GAME_NUMBER(vehicle.plane_speed, 1, 4, 90, .flags = SF_NOT_IN_NETWORK, .text = TXT_SETTING_PLANE_SPEED),
	GAME_BOOL(vehicle.dynamic_engines, 95,
		.flags = SF_NOT_IN_NETWORK, .text = TXT_SETTING_DYNAMIC_ENGINES, .on_change = ChangeDynamicEngines),
	GAME_NUMBER(vehicle.plane_crashes, 0, 2, 138,
		.step = 1, .flags = SF_VALUE_TEXTS, .text = TXT_SETTING_PLANE_CRASHES),
	GAME_BOOL(station.join_stations, 0, .text = TXT_SETTING_JOIN_STATIONS),
	OLD_CLIENT_BOOL(gui.sg_full_load_any, 22, 92),
	GAME_BOOL(order.improved_load, 0, .flags = SF_NOT_IN_NETWORK, .text = TXT_SETTING_IMPROVED_LOAD),
	GAME_BOOL(order.selectgoods, 0, .text = TXT_SETTING_SELECT_GOODS),
	OLD_CLIENT_BOOL(gui.sg_new_nonstop, 22, 92),
	GAME_BOOL(station.nonuniform_stations, 0, .flags = SF_NOT_IN_NETWORK, .text = TXT_SETTING_NONUNIFORM_STATIONS),
	GAME_NUMBER(station.station_spread, 4, 64, 0,
		.text = TXT_SETTING_STATION_SPREAD, .on_change = InvalidateStationBuildWindow),
	/* 70 */
	GAME_BOOL(order.serviceathelipad, 0, .text = TXT_SETTING_SERVICE_AT_HELIPAD),
	GAME_BOOL(station.modified_catchment, 0, .text = TXT_SETTING_CATCHMENT, .on_change = StationCatchmentChanged),
	GAME_BOOL(order.gradual_loading, 40, .flags = SF_NOT_IN_NETWORK, .text = TXT_SETTING_GRADUAL_LOADING),
	GAME_BOOL(construction.road_stop_on_town_road, 47, .text = TXT_SETTING_STOP_ON_TOWN_ROAD),
	GAME_BOOL(construction.road_stop_on_competitor_road, 114, .text = TXT_SETTING_STOP_ON_COMPETITOR_ROAD),
	GAME_BOOL(station.adjacent_stations, 62, .text = TXT_SETTING_ADJACENT_STATIONS),
	GAME_BOOL(economy.station_noise_level, 96,
		.flags = SF_NOT_IN_NETWORK, .text = TXT_SETTING_TOWNS_LIMIT_NOISE, .on_change = InvalidateTownViewWindow),
	GAME_BOOL(station.distant_join_stations, 106,
		.text = TXT_SETTING_DISTANT_JOIN_STATIONS, .on_change = DeleteSelectStationWindow),
	GAME_BOOL(economy.inflation, 0, .text = TXT_SETTING_INFLATION),
	GAME_NUMBER(construction.raw_industry_construction, 0, 2, 0,
		.flags = SF_VALUE_TEXTS, .text = TXT_SETTING_RAW_INDUSTRY, .on_change = InvalidateBuildIndustryWindow),
	/* 80 */
	GAME_BOOL(economy.multiple_industry_per_town, 0, .text = TXT_SETTING_MULTIPLE_INDUSTRY),
	PLACEHOLDER(1, 0, 140),
	GAME_BOOL(economy.bribe, 0, .text = TXT_SETTING_BRIBE),
	GAME_BOOL(economy.exclusive_rights, 79, .text = TXT_SETTING_EXCLUSIVE_RIGHTS),
	GAME_BOOL(economy.give_money, 79, .text = TXT_SETTING_GIVE_MONEY),
	GAME_NUMBER(game_creation.snow_line_height, 2, 13, 0, .text = TXT_SETTING_SNOW_LINE),
	PLACEHOLDER(4, 0, 143),
	GAME_NUMBER(game_creation.starting_year, 0, 5000000, 0,
		.step = 1, .flags = SF_PLAIN_NUMBER | SF_READ_BY_ADDONS, .text = TXT_SETTING_STARTING_YEAR),
	PLACEHOLDER(4, 0, 104),
	GAME_BOOL(economy.smooth_economy, 0, .text = TXT_SETTING_SMOOTH_ECONOMY),
	/* 90 */
	GAME_BOOL(economy.allow_shares, 0, .text = TXT_SETTING_ALLOW_SHARES),
	GAME_NUMBER(economy.feeder_payment_share, 0, 100, 134, .text = TXT_SETTING_FEEDER_SHARE),
	GAME_NUMBER(economy.town_growth_rate, 0, 4, 54, .flags = SF_VALUE_TEXTS, .text = TXT_SETTING_TOWN_GROWTH),
	GAME_NUMBER(economy.larger_towns, 0, 255, 54, .step = 1, .flags = SF_ZERO_DISABLES, .text = TXT_SETTING_CITIES),
	GAME_NUMBER(economy.initial_city_size, 1, 10, 56, .step = 1, .text = TXT_SETTING_CITY_SIZE),
	GAME_BOOL(economy.mod_road_rebuild, 77, .text = TXT_SETTING_ROAD_WORKS_CLEAN_UP),
	PLACEHOLDER(1, 0, 106),
	GAME_BOOL(ai.ai_in_multiplayer, 0, .text = TXT_SETTING_AI_IN_NETWORK),
	GAME_BOOL(ai.ai_disable_veh_train, 0, .text = TXT_SETTING_AI_NO_TRAINS),
	GAME_BOOL(ai.ai_disable_veh_roadveh, 0, .text = TXT_SETTING_AI_NO_ROADVEHS),
	/* 100 */
	GAME_BOOL(ai.ai_disable_veh_aircraft, 0, .text = TXT_SETTING_AI_NO_AIRCRAFT),
	GAME_BOOL(ai.ai_disable_veh_ship, 0, .text = TXT_SETTING_AI_NO_SHIPS),
	GAME_NUMBER(ai.ai_max_opcode_till_suspend, 5000, 250000, 107,
		.step = 2500, .flags = SF_NEW_GAME_ONLY, .text = TXT_SETTING_AI_MAX_STEPS),
	GAME_NUMBER(vehicle.extend_vehicle_life, 0, 100, 0),
	GAME_NUMBER(economy.dist_local_authority, 5, 60, 0),
	GAME_NUMBER(pf.wait_oneway_signal, 2, 255, 0),
	GAME_NUMBER(pf.wait_twoway_signal, 2, 255, 0),
	GAME_NUMBER(economy.town_noise_population[0], 200, 65535, 96),
	GAME_NUMBER(economy.town_noise_population[1], 400, 65535, 96),
	GAME_NUMBER(economy.town_noise_population[2], 800, 65535, 96),
	/* 110 */
	GAME_NUMBER(pf.wait_for_pbs_path, 2, 255, 100),
	GAME_BOOL(pf.reserve_paths, 100),
	GAME_NUMBER(pf.path_backoff_interval, 1, 255, 100),
	GAME_NUMBER(pf.opf.pf_maxlength, 64, 65535, 0),
	GAME_NUMBER(pf.opf.pf_maxdepth, 4, 255, 0),
	GAME_NUMBER(pf.npf.npf_max_search_nodes, 500, 100000, 0),
	GAME_NUMBER(pf.npf.npf_rail_firstred_penalty, 0, 100000, 0),
	GAME_NUMBER(pf.npf.npf_rail_firstred_exit_penalty, 0, 100000, 0),
	GAME_NUMBER(pf.npf.npf_rail_lastred_penalty, 0, 100000, 0),
	GAME_NUMBER(pf.npf.npf_rail_station_penalty, 0, 100000, 0),
	/* 120 */
	GAME_NUMBER(pf.npf.npf_rail_slope_penalty, 0, 100000, 0),
	GAME_NUMBER(pf.npf.npf_rail_curve_penalty, 0, 100000, 0),
	GAME_NUMBER(pf.npf.npf_rail_depot_reverse_penalty, 0, 100000, 0),
	GAME_NUMBER(pf.npf.npf_rail_pbs_cross_penalty, 0, 100000, 100),
	GAME_NUMBER(pf.npf.npf_rail_pbs_signal_back_penalty, 0, 100000, 100),
	GAME_NUMBER(pf.npf.npf_buoy_penalty, 0, 100000, 0),
	GAME_NUMBER(pf.npf.npf_water_curve_penalty, 0, 100000, 0),
	GAME_NUMBER(pf.npf.npf_road_curve_penalty, 0, 100000, 0),
	GAME_NUMBER(pf.npf.npf_crossing_penalty, 0, 100000, 0),
	GAME_NUMBER(pf.npf.npf_road_drive_through_penalty, 0, 100000, 47),
	/* 130 */
	GAME_NUMBER(pf.npf.npf_road_dt_occupied_penalty, 0, 100000, 130),
	GAME_NUMBER(pf.npf.npf_road_bay_occupied_penalty, 0, 100000, 130),
	GAME_NUMBER(pf.npf.maximum_go_to_depot_penalty, 0, 1000000, 131),
	GAME_BOOL(pf.zodi.disable_node_optimization, 28),
	GAME_NUMBER(pf.zodi.max_search_nodes, 500, 1000000, 28),
	GAME_BOOL(pf.zodi.rail_firstred_twoway_eol, 28),
	GAME_NUMBER(pf.zodi.rail_firstred_penalty, 0, 1000000, 28),
	GAME_NUMBER(pf.zodi.rail_firstred_exit_penalty, 0, 1000000, 28),
	GAME_NUMBER(pf.zodi.rail_lastred_penalty, 0, 1000000, 28),
	GAME_NUMBER(pf.zodi.rail_lastred_exit_penalty, 0, 1000000, 28),
	/* 140 */
	GAME_NUMBER(pf.zodi.rail_station_penalty, 0, 1000000, 28),
	GAME_NUMBER(pf.zodi.rail_slope_penalty, 0, 1000000, 28),
	GAME_NUMBER(pf.zodi.rail_curve45_penalty, 0, 1000000, 28),
	GAME_NUMBER(pf.zodi.rail_curve90_penalty, 0, 1000000, 28),
	GAME_NUMBER(pf.zodi.rail_depot_reverse_penalty, 0, 1000000, 28),
	GAME_NUMBER(pf.zodi.rail_crossing_penalty, 0, 1000000, 28),
	GAME_NUMBER(pf.zodi.rail_look_ahead_max_signals, 1, 100, 28),
	GAME_NUMBER(pf.zodi.rail_look_ahead_signal_p0, -1000000, 1000000, 28),
	GAME_NUMBER(pf.zodi.rail_look_ahead_signal_p1, -1000000, 1000000, 28),
	GAME_NUMBER(pf.zodi.rail_look_ahead_signal_p2, -1000000, 1000000, 28),
	/* 150 */
	GAME_NUMBER(pf.zodi.rail_pbs_cross_penalty, 0, 1000000, 100),
	GAME_NUMBER(pf.zodi.rail_pbs_station_penalty, 0, 1000000, 100),
	GAME_NUMBER(pf.zodi.rail_pbs_signal_back_penalty, 0, 1000000, 100),
	GAME_NUMBER(pf.zodi.rail_doubleslip_penalty, 0, 1000000, 100),
	GAME_NUMBER(pf.zodi.rail_longer_platform_penalty, 0, 20000, 33),
	GAME_NUMBER(pf.zodi.rail_longer_platform_per_tile_penalty, 0, 20000, 33),
	GAME_NUMBER(pf.zodi.rail_shorter_platform_penalty, 0, 20000, 33),
	GAME_NUMBER(pf.zodi.rail_shorter_platform_per_tile_penalty, 0, 20000, 33),
	GAME_NUMBER(pf.zodi.road_slope_penalty, 0, 1000000, 33),
	GAME_NUMBER(pf.zodi.road_curve_penalty, 0, 1000000, 33),
	/* 160 */
	GAME_NUMBER(pf.zodi.road_crossing_penalty, 0, 1000000, 33),
	GAME_NUMBER(pf.zodi.road_stop_penalty, 0, 1000000, 47),
	GAME_NUMBER(pf.zodi.road_stop_occupied_penalty, 0, 1000000, 130),
	GAME_NUMBER(pf.zodi.road_stop_bay_occupied_penalty, 0, 1000000, 130),
	GAME_NUMBER(pf.zodi.maximum_go_to_depot_penalty, 0, 1000000, 131),
	GAME_NUMBER(game_creation.land_generator, 0, 1, 30, .flags = SF_VALUE_TEXTS, .text = TXT_SETTING_LAND_GENERATOR),
	GAME_NUMBER(game_creation.oil_refinery_limit, 12, 48, 30, .text = TXT_SETTING_OIL_REFINERY_LIMIT),
	GAME_NUMBER(game_creation.tgen_smoothness, 0, 3, 30, .flags = SF_VALUE_TEXTS, .text = TXT_SETTING_ROUGHNESS),
	GAME_NUMBER(game_creation.variety, 0, 5, 0, .storage = NOT_SAVED | NOT_SYNCED),
	GAME_NUMBER(game_creation.generation_seed, 0, 4294967295, 30),
	/* 170 */
	GAME_NUMBER(game_creation.tree_placer, 0, 2, 30, .flags = SF_VALUE_TEXTS, .text = TXT_SETTING_TREE_PLACER),
	GAME_NUMBER(game_creation.heightmap_rotation, 0, 1, 0,
		.storage = NOT_SAVED | NOT_SYNCED, .flags = SF_VALUE_TEXTS, .text = TXT_SETTING_HEIGHTMAP_ROTATION),
	GAME_NUMBER(game_creation.se_flat_world_height, 0, 15, 0,
		.storage = NOT_SAVED | NOT_SYNCED, .text = TXT_SETTING_FLAT_WORLD_HEIGHT),
	GAME_NUMBER(game_creation.map_x, 6, 11, 0, .storage = NOT_SAVED | NOT_SYNCED, .text = TXT_SETTING_MAP_SIZE_X),
	GAME_NUMBER(game_creation.map_y, 6, 11, 0, .storage = NOT_SAVED | NOT_SYNCED, .text = TXT_SETTING_MAP_SIZE_Y),
	GAME_BOOL(construction.freeform_edges, 111, .text = TXT_SETTING_FREEFORM_EDGES, .on_change = CheckFreeformEdges),
	GAME_NUMBER(game_creation.water_borders, 0, 16, 111),
	GAME_NUMBER(game_creation.custom_town_number, 1, 5000, 115),
	GAME_NUMBER(construction.extra_tree_placement, 0, 2, 132, .flags = SF_VALUE_TEXTS, .text = TXT_SETTING_NEW_TREES),
	GAME_CHOICE(locale.currency, 28, 97, .storage = NOT_SYNCED, .choices = CURRENCIES, .on_change = RedrawScreen),
	/* 180 */
	GAME_CHOICE(locale.units, 2, 97, .storage = NOT_SYNCED, .choices = UNITS, .on_change = RedrawScreen),
	GAME_TEXT(locale.digit_group_separator, 0, 118, .storage = NOT_SYNCED, .quoted = true, .on_change = RedrawScreen),
	GAME_TEXT(locale.digit_group_separator_currency, 0, 118,
		.storage = NOT_SYNCED, .quoted = true, .on_change = RedrawScreen),
	GAME_TEXT(locale.digit_decimal_separator, 0, 126, .storage = NOT_SYNCED, .quoted = true, .on_change = RedrawScreen),
	CLIENT_CHOICE(gui.autosave, 4, .choices = AUTOSAVES),
	CLIENT_BOOL(gui.threaded_saves),
	CLIENT_CHOICE(gui.date_format_in_default_names, 2,
		.choices = DATE_FORMATS, .flags = SF_VALUE_TEXTS, .text = TXT_SETTING_SAVE_DATE_FORMAT),
	CLIENT_BOOL(gui.vehicle_speed, .text = TXT_SETTING_VEHICLE_SPEED),
	CLIENT_BOOL(gui.status_long_date, .text = TXT_SETTING_STATUS_LONG_DATE),
	CLIENT_BOOL(gui.show_finances, .text = TXT_SETTING_SHOW_FINANCES),
	/* 190 */
	CLIENT_BOOL(gui.autoscroll, .text = TXT_SETTING_AUTOSCROLL),
	CLIENT_BOOL(gui.reverse_scroll, .text = TXT_SETTING_REVERSE_SCROLL),
	CLIENT_BOOL(gui.smooth_scroll, .text = TXT_SETTING_SMOOTH_SCROLL),
	CLIENT_BOOL(gui.left_mouse_btn_scrolling, .text = TXT_SETTING_LEFT_BUTTON_SCROLL),
	CLIENT_BOOL(gui.measure_tooltip, .text = TXT_SETTING_MEASURE_TOOLTIP),
	CLIENT_NUMBER(gui.errmsg_duration, 0, 20, .text = TXT_SETTING_ERROR_DURATION),
	CLIENT_NUMBER(gui.toolbar_pos, 0, 2,
		.flags = SF_VALUE_TEXTS, .text = TXT_SETTING_TOOLBAR_PLACE, .on_change = v_PositionMainToolbar),
	CLIENT_NUMBER(gui.window_snap_radius, 1, 32, .flags = SF_ZERO_DISABLES, .text = TXT_SETTING_WINDOW_SNAP),
	CLIENT_NUMBER(gui.window_soft_limit, 5, 255,
		.step = 1, .flags = SF_ZERO_DISABLES, .text = TXT_SETTING_WINDOW_LIMIT),
	CLIENT_BOOL(gui.population_in_label, .text = TXT_SETTING_POPULATION_IN_LABEL, .on_change = PopulationInLabelActive),
	/* 200 */
	CLIENT_BOOL(gui.link_terraform_toolbar, .text = TXT_SETTING_LINK_LANDSCAPING),
	CLIENT_NUMBER(gui.smallmap_land_colour, 0, 2,
		.flags = SF_VALUE_TEXTS, .text = TXT_SETTING_SMALLMAP_LAND, .on_change = RedrawSmallmap),
	CLIENT_NUMBER(gui.liveries, 0, 2,
		.flags = SF_VALUE_TEXTS, .text = TXT_SETTING_LIVERIES, .on_change = LiveriesShownChanged),
	CLIENT_BOOL(gui.prefer_teamchat, .text = TXT_SETTING_TEAM_CHAT),
	CLIENT_NUMBER(gui.scrollwheel_scrolling, 0, 2, .flags = SF_VALUE_TEXTS, .text = TXT_SETTING_SCROLL_WHEEL),
	CLIENT_NUMBER(gui.scrollwheel_multiplier, 1, 15, .step = 1, .text = TXT_SETTING_SCROLL_WHEEL_SPEED),
	CLIENT_BOOL(gui.pause_on_newgame, .text = TXT_SETTING_PAUSE_ON_NEW_GAME),
	CLIENT_NUMBER(gui.advanced_vehicle_list, 0, 2, .flags = SF_VALUE_TEXTS, .text = TXT_SETTING_VEHICLE_GROUPS),
	CLIENT_BOOL(gui.timetable_in_ticks,
		.text = TXT_SETTING_TIMETABLE_IN_TICKS, .on_change = InvalidateVehTimetableWindow),
	CLIENT_BOOL(gui.timetable_arrival_departure,
		.text = TXT_SETTING_TIMETABLE_ARRIVAL, .on_change = InvalidateVehTimetableWindow),
	/* 210 */
	CLIENT_BOOL(gui.quick_goto, .text = TXT_SETTING_QUICK_GOTO),
	CLIENT_NUMBER(gui.loading_indicators, 0, 2,
		.flags = SF_VALUE_TEXTS, .text = TXT_SETTING_LOADING_INDICATORS, .on_change = RedrawScreen),
	CLIENT_NUMBER(gui.default_rail_type, 0, 2, .flags = SF_VALUE_TEXTS, .text = TXT_SETTING_DEFAULT_RAIL_TYPE),
	CLIENT_BOOL(gui.enable_signal_gui, .text = TXT_SETTING_SIGNAL_WINDOW, .on_change = CloseSignalGUI),
	CLIENT_NUMBER(gui.coloured_news_year, 0, 5000000,
		.step = 1, .flags = SF_PLAIN_NUMBER, .text = TXT_SETTING_COLOURED_NEWS_YEAR),
	CLIENT_NUMBER(gui.drag_signals_density, 1, 20,
		.text = TXT_SETTING_SIGNAL_DISTANCE, .on_change = DragSignalsDensityChanged),
	CLIENT_NUMBER(gui.semaphore_build_before, 0, 5000000,
		.step = 1, .flags = SF_PLAIN_NUMBER, .text = TXT_SETTING_SEMAPHORES_UNTIL, .on_change = ResetSignalVariant),
	CLIENT_BOOL(gui.vehicle_income_warn, .text = TXT_SETTING_INCOME_WARN),
	CLIENT_NUMBER(gui.order_review_system, 0, 2, .flags = SF_VALUE_TEXTS, .text = TXT_SETTING_ORDER_REVIEW),
	CLIENT_BOOL(gui.lost_train_warn, .text = TXT_SETTING_LOST_TRAIN_WARN),
	/* 220 */
	CLIENT_BOOL(gui.always_build_infrastructure, .text = TXT_SETTING_ALWAYS_BUILD, .on_change = RedrawScreen),
	CLIENT_BOOL(gui.new_nonstop, .text = TXT_SETTING_NEW_NONSTOP),
	CLIENT_NUMBER(gui.stop_location, 0, 2, .step = 1, .flags = SF_VALUE_TEXTS, .text = TXT_SETTING_STOP_LOCATION),
	CLIENT_BOOL(gui.keep_all_autosave),
	CLIENT_BOOL(gui.autosave_on_exit),
	CLIENT_NUMBER(gui.max_num_autosaves, 0, 255),
	CLIENT_BOOL(gui.bridge_pillars),
	CLIENT_BOOL(gui.auto_euro),
	CLIENT_NUMBER(gui.news_message_timeout, 1, 255),
	CLIENT_BOOL(gui.show_track_reservation, .text = TXT_SETTING_SHOW_RESERVATION, .on_change = RedrawScreen),
	/* 230 */
	CLIENT_NUMBER(gui.default_signal_type, 0, 2,
		.step = 1, .flags = SF_VALUE_TEXTS, .text = TXT_SETTING_DEFAULT_SIGNAL),
	CLIENT_NUMBER(gui.cycle_signal_types, 0, 2, .step = 1, .flags = SF_VALUE_TEXTS, .text = TXT_SETTING_CYCLE_SIGNALS),
	CLIENT_NUMBER(gui.station_numtracks, 1, 7),
	CLIENT_NUMBER(gui.station_platlength, 1, 7),
	CLIENT_BOOL(gui.station_dragdrop),
	CLIENT_BOOL(gui.station_show_coverage),
	CLIENT_BOOL(gui.persistent_buildingtools, .text = TXT_SETTING_PERSISTENT_TOOLS),
	CLIENT_BOOL(gui.expenses_layout, .text = TXT_SETTING_EXPENSES_LAYOUT, .on_change = RedrawScreen),
	CLIENT_BOOL(gui.show_date_in_logs),
	CLIENT_NUMBER(gui.developer, 0, 2),
	/* 240 */
	CLIENT_NUMBER(gui.console_backlog_timeout, 10, 65500),
	CLIENT_NUMBER(gui.console_backlog_length, 10, 65500),
	CLIENT_NUMBER(gui.network_chat_box_width, 200, 65535),
	CLIENT_NUMBER(gui.network_chat_box_height, 5, 255),
	CLIENT_NUMBER_NOT_KEPT(network.sync_freq, 0, 100, .flags = SF_NETWORK_GAMES_ONLY),
	CLIENT_NUMBER_NOT_KEPT(network.frame_freq, 0, 100, .flags = SF_NETWORK_GAMES_ONLY),
	CLIENT_NUMBER(network.max_join_time, 0, 32000, .flags = SF_NETWORK_GAMES_ONLY),
	CLIENT_BOOL(network.pause_on_join, .flags = SF_NETWORK_GAMES_ONLY),
	CLIENT_NUMBER(network.server_port, 0, 65535, .flags = SF_NETWORK_GAMES_ONLY),
	CLIENT_BOOL(network.server_advertise, .flags = SF_NETWORK_GAMES_ONLY),
	/* 250 */
	CLIENT_NUMBER(network.lan_internet, 0, 1, .flags = SF_NETWORK_GAMES_ONLY),
	CLIENT_TEXT(network.client_name, 25, .on_change = UpdateClientName),
	CLIENT_TEXT(network.server_password, 33, .flags = SF_NETWORK_GAMES_ONLY, .on_change = UpdateServerPassword),
	CLIENT_TEXT(network.rcon_password, 33, .flags = SF_NETWORK_GAMES_ONLY, .on_change = UpdateRconPassword),
	CLIENT_TEXT(network.default_company_pass, 33),
	CLIENT_TEXT(network.server_name, 80, .flags = SF_NETWORK_GAMES_ONLY),
	CLIENT_TEXT(network.connect_to_ip, 80),
	CLIENT_TEXT(network.network_id, 33, .flags = SF_NETWORK_GAMES_ONLY),
	CLIENT_BOOL(network.autoclean_companies, .flags = SF_NETWORK_GAMES_ONLY),
	CLIENT_NUMBER(network.autoclean_unprotected, 0, 240, .flags = SF_ZERO_DISABLES | SF_NETWORK_GAMES_ONLY),
	/* 260 */
	CLIENT_NUMBER(network.autoclean_protected, 0, 240, .flags = SF_ZERO_DISABLES | SF_NETWORK_GAMES_ONLY),
	CLIENT_NUMBER(network.autoclean_novehicles, 0, 240, .flags = SF_ZERO_DISABLES | SF_NETWORK_GAMES_ONLY),
	CLIENT_NUMBER(network.max_companies, 1, 15, .flags = SF_NETWORK_GAMES_ONLY, .on_change = UpdateClientConfigValues),
	CLIENT_NUMBER(network.max_clients, 2, 255, .flags = SF_NETWORK_GAMES_ONLY),
	CLIENT_NUMBER(network.max_spectators, 0, 255,
		.flags = SF_NETWORK_GAMES_ONLY, .on_change = UpdateClientConfigValues),
	CLIENT_NUMBER(network.restart_game_year, 0, 5000000,
		.step = 1, .flags = SF_ZERO_DISABLES | SF_PLAIN_NUMBER | SF_NETWORK_GAMES_ONLY),
	CLIENT_NUMBER(network.min_active_clients, 0, 255, .flags = SF_NETWORK_GAMES_ONLY),
	CLIENT_CHOICE(network.server_lang, 35, .choices = SERVER_LANGUAGES, .flags = SF_NETWORK_GAMES_ONLY),
	CLIENT_BOOL(network.reload_cfg, .flags = SF_NETWORK_GAMES_ONLY),
	CLIENT_TEXT(network.last_host, 80),
	/* 270 */
	CLIENT_NUMBER(network.last_port, 0, 65535),
	CLIENT_BOOL(network.no_http_content_downloads),
};

// The first two rows fill the same array and their versions do not overlap: up to version 3 the
// list has 17 numbers, or 34 bytes, and from version 4 on it has 18, or 36 bytes. The later rows
// write to the same members as the rows with the same keys in `SETTINGS`, without captions or
// handlers. The landscape row keeps `.convert`, so that a file with "hilly" gives 1, the same as
// "arctic".
constexpr SettingDesc GAMEOPT_SETTINGS[] = {
	OLD_DIFFICULTY(17, 0, 3),
	OLD_DIFFICULTY(18, 4, 255),
	GAME_NUMBER(difficulty.diff_level, 0, 3, 0),
	GAME_CHOICE(locale.currency, 28, 0, .storage = NOT_SYNCED, .choices = CURRENCIES),
	GAME_CHOICE(locale.units, 2, 0, .storage = NOT_SYNCED, .choices = UNITS),
	GAME_CHOICE(game_creation.town_name, 255, 0, .choices = TOWN_NAMES),
	GAME_CHOICE(game_creation.landscape, 3, 0, .choices = LANDSCAPES, .convert = ConvertLandscape),
	GAME_NUMBER(game_creation.snow_line, 16, 104, 0),
	PLACEHOLDER(1, 0, 22),
	CLIENT_CHOICE(gui.autosave, 4, .choices = AUTOSAVES),
	GAME_CHOICE(vehicle.road_side, 1, 0, .choices = ROAD_SIDES),
};

// The name is given as a text because it can differ from that of the variable:
// `_company_manager_face` is "player_face" in the file. The names have no dot, so no group can be
// taken from them. No default is set here; a row made directly with this macro has one only if it
// brings `.default_text`, as "resolution" does.
#define MISC(name, variable, value, ...) {.key = name, VARIABLE(variable), value __VA_OPT__(, ) __VA_ARGS__}
// The row keeps the address of `_first_value<variable>`, a copy made when the program starts, so
// later changes to the variable leave the default alone. The variables used here have constant
// initialisers, which are in place before such copies are made. A starting value computed by a
// call in another source file would have no certain order against the copy, and the default could
// be 0.
#define MISC_NUMBER(name, variable, value, ...) \
	MISC(name, variable, .default_value = &_first_value<variable>, value __VA_OPT__(, ) __VA_ARGS__)
// Finds its value in `_freetype` whatever object is passed, so these rows can stand among those of
// single variables. Defaults come from the initialisers in `FreeTypeSettings`, such as 8, 10 and
// 16 for the sizes, and not from what `_freetype` holds.
#define FONT(field, value) {.key = #field, FIELD(FreeTypeSettings, _freetype, field), value}

// "resolution" is a list of two numbers that begins at `width` and runs on into the number behind
// it, so both must lie next to each other in `Dimension` and have the same type. The transparency
// rows are sets of bits kept as plain numbers: 511 is nine bits and 255 is eight. Their limits
// clamp and do not mask, so 600 becomes 511, with all nine bits set. "player_face" uses the whole
// range of a `U32`; its largest value passes through `string_to_val` as -1 and is restored when it
// is stored.
constexpr SettingDesc MISC_SETTINGS[] = {
	MISC_NUMBER("display_opt", _display_opt, .kind = SK_MANY_OF_MANY, .choices = DISPLAY_OPTIONS),
	MISC_NUMBER("news_ticker_sound", _news_ticker_sound, ON_OFF),
	MISC_NUMBER("fullscreen", _fullscreen, ON_OFF),
	MISC("graphicsset", _ini_graphicsset, TEXT(0), .quoted = true),
	MISC("soundsset", _ini_soundsset, TEXT(0), .quoted = true),
	MISC("musicset", _ini_musicset, TEXT(0), .quoted = true),
	MISC("videodriver", _ini_videodriver, TEXT(0), .quoted = true),
	MISC("musicdriver", _ini_musicdriver, TEXT(0), .quoted = true),
	MISC("sounddriver", _ini_sounddriver, TEXT(0), .quoted = true),
	MISC("blitter", _ini_blitter, TEXT(0), .quoted = true),
	MISC("language", _language_file, TEXT(4096)),
	MISC("resolution", _cur_resolution.width, .kind = SK_INT_LIST, .length = 2, .default_text = "640,480"),
	MISC("screenshot_format", _screenshot_format_name, TEXT(8)),
	MISC("savegame_format", _savegame_format, TEXT(8)),
	MISC_NUMBER("rightclick_emulate", _rightclick_emulate, ON_OFF),
	FONT(small_font, TEXT(4096)),
	FONT(medium_font, TEXT(4096)),
	FONT(large_font, TEXT(4096)),
	FONT(small_size, NUMBER(0, 72)),
	FONT(medium_size, NUMBER(0, 72)),
	FONT(large_size, NUMBER(0, 72)),
	FONT(small_aa, ON_OFF),
	FONT(medium_aa, ON_OFF),
	FONT(large_aa, ON_OFF),
	MISC_NUMBER("sprite_cache_size", _sprite_cache_size, NUMBER(1, 64)),
	MISC_NUMBER("player_face", _company_manager_face, NUMBER(0, 4294967295)),
	MISC_NUMBER("transparency_options", _transparency_opt, NUMBER(0, 511)),
	MISC_NUMBER("transparency_locks", _transparency_lock, NUMBER(0, 511)),
	MISC_NUMBER("invisibility_options", _invisibility_opt, NUMBER(0, 255)),
	MISC("keyboard", _keyboard_opt[0], TEXT(201)),
	MISC("keyboard_caps", _keyboard_opt[1], TEXT(201)),
	MISC("master_server", _master_server, TEXT(0)),
	MISC("content_server", _content_server, TEXT(0)),
	MISC("content_mirror", _content_mirror, TEXT(0)),
};

// These rows use the object that is passed, which must be a `MusicFileSettings`; they do not reach
// for `msf` themselves. Defaults come from the initialisers in that record, so both volumes start
// at 127.
#define MUSIC(field, value, ...) {.key = #field, IN_RECORD(MusicFileSettings, field), value __VA_OPT__(, ) __VA_ARGS__}
// The row describes the first element, a `uint8_t`, and `length` covers the rest, so 33 must stay
// equal to the size of the arrays in `MusicFileSettings`. `load_intlist` wants exactly as many
// numbers as it is asked for: with this length, a list of 32 is refused and the array stays as it
// was.
#define SONG_LIST(name) \
	{.key = #name, IN_RECORD(MusicFileSettings, name[0]), .kind = SK_INT_LIST, .length = 33}

// Volumes end at 127 although a `uint8_t` could hold 255, so a file with 200 gives 127. The limits
// of a row do not reach into the song lists, as `Write_ValidateSetting` returns at once for kinds
// that are not numeric.
constexpr SettingDesc MUSIC_SETTINGS[] = {
	MUSIC(playlist, NUMBER(0, 5), .step = 1),
	MUSIC(music_vol, NUMBER(0, 127), .step = 1),
	MUSIC(effect_vol, NUMBER(0, 127), .step = 1),
	SONG_LIST(custom_1),
	SONG_LIST(custom_2),
	MUSIC(playing, ON_OFF),
	MUSIC(shuffle, ON_OFF),
};

// The object must be a `CurrencySpec`, and it is up to the caller which one. The default of a
// number comes from a newly made record of that type; texts bring theirs as `.default_text`.
#define CURRENCY(field, value, ...) {.key = #field, IN_RECORD(CurrencySpec, field), value __VA_OPT__(, ) __VA_ARGS__}

// "separator" is written out because `IN_RECORD` would derive `TEXT` from its `std::string`. As a
// `CHARACTER` without a length of its own it is not trimmed by bytes, but cut to its first
// character, which may take several bytes in UTF-8. "prefix" and "suffix" hold up to 15 bytes and
// stand in quotes, which matters for the space at the start of " credits".
constexpr SettingDesc CURRENCY_SETTINGS[] = {
	CURRENCY(rate, NUMBER(1, 65535)),
	{.key = "separator", .address = [](void *object) -> void * { return &static_cast<CurrencySpec *>(object)->separator; },
		.type = VarType::CHARACTER, .kind = SK_STRING, .default_text = "."},
	CURRENCY(to_euro, NUMBER(0, 5000000)),
	CURRENCY(prefix, .kind = SK_STRING, .length = 16, .quoted = true),
	CURRENCY(suffix, .kind = SK_STRING, .length = 16, .default_text = " credits", .quoted = true),
};

// `flag` is an argument of its own because `.flags` can be named only once and must always contain
// `SF_PER_COMPANY`; a row without other flags passes `SF_NONE`. The extras may then hold only
// fields declared after `flags`, such as `.text` and `.on_change`.
#define COMPANY(field, value, flag, ...) \
	{.key = #field, IN_RECORD(CompanySettings, field), value, .flags = SF_PER_COMPANY | flag __VA_OPT__(, ) __VA_ARGS__}

// Values of one company, found in the `CompanySettings` that the caller passes. Intervals run from
// 5 to 800, with 0 for "off": 3 becomes 5, 900 becomes 800 and 0 stays 0. `engine_renew_months`
// may be negative, from -12 on, so its member must have a signed type.
constexpr SettingDesc COMPANY_SETTINGS[] = {
	COMPANY(engine_renew, ON_OFF, SF_NONE, .text = TXT_SETTING_AUTORENEW),
	COMPANY(engine_renew_months, NUMBER(-12, 12), SF_NONE, .text = TXT_SETTING_AUTORENEW_MONTHS),
	COMPANY(engine_renew_money, NUMBER(0, 2000000), SF_MONEY, .text = TXT_SETTING_AUTORENEW_MONEY),
	COMPANY(renew_keep_length, ON_OFF, SF_NONE),
	COMPANY(vehicle.servint_ispercent, ON_OFF, SF_NONE, .text = TXT_SETTING_SERVICE_PERCENT, .on_change = CheckInterval),
	COMPANY(vehicle.servint_trains, NUMBER(5, 800), SF_ZERO_DISABLES,
		.text = TXT_SETTING_SERVICE_TRAINS, .on_change = InvalidateDetailsWindow),
	COMPANY(vehicle.servint_roadveh, NUMBER(5, 800), SF_ZERO_DISABLES,
		.text = TXT_SETTING_SERVICE_ROADVEHS, .on_change = InvalidateDetailsWindow),
	COMPANY(vehicle.servint_ships, NUMBER(5, 800), SF_ZERO_DISABLES,
		.text = TXT_SETTING_SERVICE_SHIPS, .on_change = InvalidateDetailsWindow),
	COMPANY(vehicle.servint_aircraft, NUMBER(5, 800), SF_ZERO_DISABLES,
		.text = TXT_SETTING_SERVICE_AIRCRAFT, .on_change = InvalidateDetailsWindow),
};

/* clang-format on */

} // namespace

// A row is current when this number lies between its `since` and `until`, so raising it does more
// than admit new rows. At 141, for example, the gap that lasts until 140 would leave the layout of
// new savegames. Other source files see only the declaration in the header and not the value, so
// it is no constant for the compiler there.
const uint16_t SAVEGAME_VERSION = 138;
// A row that begins with 139 stops the build while the version is 138; without this check it would
// not be current and would be missing from new savegames. Only `since` in `SETTINGS` is compared:
// a changed type or a moved row passes unnoticed.
static_assert(std::ranges::all_of(SETTINGS, [](const SettingDesc &row) { return row.since <= SAVEGAME_VERSION; }),
	"Games keep a new setting: raise SAVEGAME_VERSION to the version that its row names.");

// The index in this span is the number by which commands name a setting. A span carries the length
// of its array, so a row added at the end is found without a count to maintain, and no row is
// copied.
const SettingTable _settings = SETTINGS;
// `address` ignores its argument in each of these rows, as they all lead to variables of the
// program.
const SettingTable _misc_settings = MISC_SETTINGS;
// Each row casts the object that is passed, so a caller must hand over a `MusicFileSettings`, such
// as `msf`.
const SettingTable _music_settings = MUSIC_SETTINGS;
const SettingTable _currency_settings = CURRENCY_SETTINGS;
// The position of a row here is counted apart from `_settings`: `engine_renew` is 0 in this table,
// while 0 there is `difficulty.max_no_competitors`. A number therefore means something only
// together with its table.
const SettingTable _company_settings = COMPANY_SETTINGS;
// Shares keys with `_settings`, such as `locale.currency`, so a search by key must know which of
// the two tables it is in.
const SettingTable _gameopt_settings = GAMEOPT_SETTINGS;

// Filled through the two `OLD_DIFFICULTY` rows, and all zero until then. The row for versions up
// to 3 reaches only the first 17 numbers and leaves the last one as it was. Index 4 belongs to
// `difficulty.max_loan`, as row 4 of `SETTINGS` does.
uint16_t _old_diff_custom[OLD_DIFFICULTY_VALUES];
