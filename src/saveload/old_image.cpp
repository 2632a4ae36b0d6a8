/*
 * Describes the images of both old programs as tables that are checked while compiling. A table
 * lists the fields of one kind of record in the order of the file, and a row may belong to one
 * program alone. The lengths of most records are summed up from these same tables, while the list
 * of parts tells where a part begins and how many records it has. Static assertions compare the
 * two, so a row that is too long or too short stops the build. Loaders reach the tables through
 * the views at the end.
 */
#include "saveload/old_image.h"

#include "base/date_func.h"
#include "base/random_func.h"
#include "cargo/subsidy.h"
#include "company/company_base.h"
#include "company/economy.h"
#include "company/sign.h"
#include "industry/industry.h"
#include "map/land.h"
#include "map/tree.h"
#include "saveload/old_cargo.h"
#include "saveload/view.h"
#include "settings/game_settings.h"
#include "station/depot.h"
#include "station/station.h"
#include "town/town.h"
#include "vehicle/air/aircraft.h"
#include "vehicle/disaster/disaster.h"
#include "vehicle/effectvehicle.h"
#include "vehicle/engine.h"
#include "vehicle/road/roadveh.h"
#include "vehicle/ship/ship.h"
#include "vehicle/train/train.h"
#include "vehicle/vehicle_tick.h"

using enum FileType;

// One scratch record for values that need converting before they find their place. The next record
// overwrites it, so a loader must take its values at once.
OldRecord _old_record;

/* clang-format off */

/* Records. */

static constexpr auto TOWN = FieldsOf<Town>(
	FIELD(centre_tile, U16), // 0: there is no town
	SKIPPED(2),
	FIELD(name_style, U16),
	FIELD(name_seed, U32),
	FIELD(growth_countdown, U8),
	SKIPPED(7),
	FIELD(flags, U16),
	SKIPPED(10),
	FIRST_OF(ratings, 8, I16, KZQ, KZO),
	FIELD(rated_companies, U32),
	FIELD(statue_companies, U32),
	SKIPPED(2),
	FIELD(rebuild_countdown, U8),
	FIELD(growth_interval, U8),
	FIELD(pass_produced, U16),
	FIELD(mail_produced, U16),
	FIELD(pass_moved, U16),
	FIELD(mail_moved, U16),
	FIELD(pass_produced_last_month, U16),
	FIELD(mail_produced_last_month, U16),
	FIELD(pass_moved_last_month, U16),
	FIELD(mail_moved_last_month, U16),
	FIELD(pass_moved_share, U8),
	FIELD(mail_moved_share, U8),
	FIELD(food_received, U16, KZO),
	FIELD(water_received, U16, KZO),
	FIELD(food_received_last_month, U16, KZO),
	FIELD(water_received_last_month, U16, KZO),
	FIELD(road_works_months, U8),
	FIELD(funding_months, U8),
	SKIPPED(8, KZO));

static constexpr auto ORDER = FieldsOf<Globals>(GLOBAL(_old_record.order, U16));
static constexpr auto ANIMATED_TILE = FieldsOf<Globals>(GLOBAL(_old_record.tile, U16)); // 0 ends the list

// The town is an offset into the image, which GetTown turns into a number.
static constexpr auto DEPOT = FieldsOf<Depot>(
	FIELD(tile, U16), // 0: there is no depot
	GLOBAL(_old_record.town, U32));

// The first step of a record that LoadStation reads in three: these 28 bytes, then the goods, then
// STATION_END. Both programs agree here.
static constexpr auto STATION = FieldsOf<Station, BaseStation>(
	FIELD(sign_tile, U16), // 0: there is no station
	GLOBAL(_old_record.town, U32),
	SKIPPED(4),
	FIELD(train_area.tile, U16),
	FIELD(airport_tile, U16),
	FIELD(dock_tile, U16),
	FIELD(train_area.w, U8),
	SKIPPED(3),
	GLOBAL(_old_record.name, U16),
	SKIPPED(4),
	FIELD(arrived_vehicle_kinds, U16));

// 8 bytes for one cargo. `waiting` holds two things, the amount in bits 0 to 11 and the acceptance
// in bit 15, and LoadGoods splits it.
static constexpr auto GOODS = FieldsOf<GoodsEntry>(
	GLOBAL(_old_record.waiting, U16),
	FIELD(days_since_pickup, U8),
	FIELD(rating, U8),
	GLOBAL(_cargo_source, U8), // 255: none
	GLOBAL(_cargo_days, U8),
	FIELD(last_speed, U8),
	FIELD(last_age, U8));

// 10 bytes in KZQ and 18 in KZO. KZQ gives no airport type, so LoadStation works it out from the
// blocks.
static constexpr auto STATION_END = FieldsOf<Station, BaseStation>(
	FIELD(time_since_load, U8),
	FIELD(time_since_unload, U8),
	FIELD(delete_counter, U8),
	FIELD(owner, U8),
	FIELD(facilities, U8),
	FIELD(airport_type, U8, KZO),
	SKIPPED(4, KZO),
	FIELD(airport_blocks, U16),
	SKIPPED(3, KZQ, KZQ),
	SKIPPED(6, KZO));

// Where the programs differ in width, a field has one row for each. `counter` differs in its place
// too: before the owner in KZQ, behind the year in KZO. Rows follow the bytes of the file, so they
// can't be joined or moved.
static constexpr auto INDUSTRY = FieldsOf<Industry>(
	FIELD(location.tile, U16), // 0: there is no industry
	GLOBAL(_old_record.town, U32),
	FIELD(location.w, U8),
	FIELD(location.h, U8),
	SKIPPED(2),
	FIELD(produced_waiting, U8, KZQ, KZQ),
	FIELD(produced_waiting, U16, KZO),
	FIELD(production_rate, U8),
	SKIPPED(3),
	FIELD(production_level, U8),
	FIELD(month_production, U16),
	FIELD(month_transported, U16),
	FIELD(last_month_transported_share, U8),
	FIELD(last_month_production, U16),
	FIELD(last_month_transported, U16),
	FIELD(type, U8),
	FIELD(counter, U8, KZQ, KZQ),
	FIELD(owner, U8),
	FIELD(random_colour, U8),
	FIELD(last_production_year, U8, KZO),
	FIELD(counter, U16, KZO),
	FIELD(cargo_delivered, U8, KZO),
	SKIPPED(9, KZO));

// KZQ's expenses lack one type and can't go straight into the company, so they wait in
// `_old_record` for TakeKZQExpenses. They are 36 numbers, which with the 36 bytes before them make
// 180 bytes.
static constexpr auto COMPANY = FieldsOf<Company>(
	GLOBAL(_old_record.name, U16), // 0: there is no company
	FIELD(name_seed, U32),
	FIELD(manager_face, U32),
	GLOBAL(_old_record.president_name, U16),
	FIELD(president_name_seed, U32),
	FIELD(money, I32),
	FIELD(loan, I32),
	FIELD(colour, U8),
	FIELD(money_fraction, U8),
	FIELD(quarters_in_debt, U8),
	FIELD(offered_to, U8),
	FIELD(offer_value, U32),
	FIELD(offer_timeout, U16),
	FIELD(cargo_types, U16, KZQ, KZQ),
	FIELD(cargo_types, U32, KZO),
	GLOBAL(_old_record.kzq_expenses, I32, KZQ, KZQ),
	FIELD(expenses_by_year, I32, KZO));

// 16 bytes in KZQ, which tells no company value, and 20 in KZO. A company has 25 of them in a row,
// first the current quarter and then the history.
static constexpr auto QUARTER = FieldsOf<EconomyQuarter>(
	FIELD(income, I32),   // both with the other sign
	FIELD(expenses, I32),
	FIELD(delivered_cargo, I32),
	FIELD(performance, I32),
	FIELD(company_value, I32, KZO));

// `history_count` comes behind the quarters that it counts, so LoadCompany reads the full history
// and checks the number afterwards.
static constexpr auto COMPANY_END = FieldsOf<Company>(
	FIELD(founding_year, U16),
	FIELD(last_build_tile, U16),
	FIELD(history_count, U8),
	SKIPPED(230),
	FIELD(preview_block, U8),
	SKIPPED(1, KZO),
	FIELD(rail_types, U8, KZO),
	FIELD(hq_tile, U16),
	FIELD(share_owners, U8, KZO),
	SKIPPED(8, KZO));

// Starts behind the byte with the type's code, which LoadVehicle reads itself. It takes 93 bytes
// in KZQ and 97 in KZO, where five fields are one byte wider and one skipped byte is missing.
static constexpr auto VEHICLE = FieldsOf<Vehicle>(
	FIELD(subtype, U8),
	SKIPPED(4),
	GLOBAL(_old_record.first_order, U32),
	GLOBAL(_old_record.order, U16), // the current one
	SKIPPED(1),
	FIELD(current_order_index, U8),
	FIELD(dest_tile, U16),
	FIELD(load_unload_ticks, U16),
	FIELD(last_service_date, U16),
	FIELD(service_interval, U16),
	FIELD(last_station, U8),
	FIELD(tick_counter, U8, KZO),
	FIELD(max_speed, U8, KZQ, KZQ),
	FIELD(max_speed, U16, KZO),
	FIELD(x_pos, U16),
	FIELD(y_pos, U16),
	FIELD(z_pos, U8),
	FIELD(direction, U8),
	SKIPPED(5),
	FIELD(owner, U8),
	FIELD(tile, U16),
	FIELD(image, U16),
	SKIPPED(8),
	FIELD(status, U16),
	FIELD(speed, U8, KZQ, KZQ),
	FIELD(speed, U16, KZO),
	FIELD(speed_fraction, U8),
	FIELD(acceleration, U8),
	FIELD(progress, U8),
	FIELD(cargo_type, U8),
	FIELD(cargo_capacity, U8, KZQ, KZQ),
	FIELD(cargo_capacity, U16, KZO),
	GLOBAL(_cargo_count, U8, KZQ, KZQ),
	GLOBAL(_cargo_count, U16, KZO),
	GLOBAL(_cargo_source, U8),
	GLOBAL(_cargo_days, U8),
	FIELD(tick_counter, U8, KZQ, KZQ),
	FIELD(age, U16),
	FIELD(max_age, U16),
	FIELD(build_year, U8),
	FIELD(unit_number, U8),
	FIELD(engine, U8, KZQ, KZQ),
	FIELD(engine, U16, KZO),
	FIELD(sprite_set, U8),
	FIELD(day_counter, U8),
	FIELD(breakdowns_since_service, U8),
	FIELD(breakdown_counter, U8),
	FIELD(breakdown_delay, U8),
	FIELD(breakdown_chance, U8),
	SKIPPED(1, KZQ, KZQ),
	FIELD(reliability, U16),
	FIELD(reliability_decay, U16),
	FIELD(profit_this_year, I32),
	FIELD(profit_last_year, I32),
	GLOBAL(_old_record.next, U16), // 0xFFFF: none
	FIELD(value, U32),
	GLOBAL(_old_record.name, U16));

// The types share the same 10 bytes behind VEHICLE, so each of these tables must also skip what it
// doesn't use. For KZQ LoadVehicle replaces the rail type by what the code tells.
static constexpr auto TRAIN = FieldsOf<Train, Vehicle>(
	FIELD(track_bits, U8),
	FIELD(proceed_mode, U8),
	FIELD(crash_ticks, U16),
	FIELD(rail_type, U8),
	SKIPPED(5));
// ConvertOwnPart still changes `drive_state` after these fields are read.
static constexpr auto ROAD_VEHICLE = FieldsOf<RoadVehicle, Vehicle>(
	FIELD(drive_state, U8),
	FIELD(frame, U8),
	FIELD(blocked_counter, U16),
	FIELD(overtaking, U8),
	FIELD(overtaking_counter, U8),
	FIELD(crash_ticks, U16),
	FIELD(reverse_counter, U8),
	SKIPPED(1));
static constexpr auto SHIP = FieldsOf<Ship, Vehicle>(
	FIELD(ship_state, U8),
	SKIPPED(9));
static constexpr auto AIRCRAFT = FieldsOf<Aircraft, Vehicle>(
	FIELD(position, U8),
	FIELD(target_airport, U8),
	FIELD(crashed_counter, U16),
	FIELD(state, U8),
	SKIPPED(5));
static constexpr auto EFFECT = FieldsOf<EffectVehicle, Vehicle>(
	FIELD(animation_state, U16),
	FIELD(animation_substate, U8),
	SKIPPED(7));
static constexpr auto DISASTER = FieldsOf<DisasterVehicle, Vehicle>(
	FIELD(image_override, U16),
	FIELD(big_ufo_destroyer_target, U16),
	SKIPPED(6));
// Stands for the 10 bytes where the type doesn't matter: VEHICLE_SIZE counts with it, and it fills
// the last place in the list of GetOldVehicleDescription.
static constexpr auto NO_VEHICLE = FieldsOf<Vehicle>(SKIPPED(10));

// LoadVehicle leaves these unread; they count for the length alone. Their 24 and 20 bytes bring a
// vehicle to 128 bytes in both programs.
static constexpr auto VEHICLE_END = FieldsOf<Vehicle>(
	SKIPPED(24, KZQ, KZQ),
	SKIPPED(20, KZO));

static constexpr auto SIGN = FieldsOf<Sign>(
	GLOBAL(_old_record.name, U16), // 0: there is no sign
	FIELD(x, U16),
	FIELD(y, U16),
	FIELD(z, U16),
	SKIPPED(6));

// 26 bytes in KZQ and 28 in KZO. An engine has no number of its own here: its place in the part
// tells it.
static constexpr auto ENGINE = FieldsOf<Engine>(
	FIELD(available_to, U16),
	FIELD(intro_date, U16),
	FIELD(age, U16),
	FIELD(reliability, U16),
	FIELD(reliability_decay, U16),
	FIELD(reliability_start, U16),
	FIELD(reliability_max, U16),
	FIELD(reliability_final, U16),
	FIELD(phase1_months, U16),
	FIELD(phase2_months, U16),
	FIELD(phase3_months, U16),
	SKIPPED(1),
	FIELD(flags, U8),
	FIELD(preview_rank, U8),
	FIELD(preview_wait, U8),
	SKIPPED(2, KZO));

// KZQ's part has 0 records, so LoadEngineName runs for KZO alone.
static constexpr auto ENGINE_NAME = FieldsOf<Globals>(GLOBAL(_old_record.name, U16));

static constexpr auto SUBSIDY = FieldsOf<Subsidy>(
	FIELD(cargo_type, U8), // 255: there is no subsidy
	FIELD(remaining, U8),
	FIELD(src, U8),
	FIELD(dst, U8));

/* Global variables. */

static constexpr auto TIME = FieldsOf<Globals>(
	GLOBAL(_date, U16),
	GLOBAL(_date_fract, U16),
	SKIPPED(600),
	GLOBAL(_random.state[0], U32),
	GLOBAL(_random.state[1], U32));

// 6 bytes are read, out of 390 in KZQ and 404 in KZO. The skips at the end must reach exactly to
// the map.
static constexpr auto COUNTERS = FieldsOf<Globals>(
	SKIPPED(8),
	GLOBAL(_age_cargo_skip_counter, U16),
	GLOBAL(_tick_counter, U16),
	GLOBAL(_cur_tileloop_tile, U16),
	SKIPPED(376, KZQ, KZQ),
	SKIPPED(390, KZO));

static constexpr auto ECONOMY = FieldsOf<Globals>(
	GLOBAL(_next_competitor_start, U16),
	SKIPPED(2, KZQ, KZQ),
	GLOBAL(_saved_scrollpos_x, I16),
	GLOBAL(_saved_scrollpos_y, I16),
	GLOBAL(_saved_scrollpos_zoom, U16),
	SKIPPED(4),
	GLOBAL(_economy.old_max_loan_unrounded, U32),
	GLOBAL(_economy.cycle, I16),
	GLOBAL(_disaster_delay, U16),
	SKIPPED(144, KZO));

// 57 bytes in KZQ and 273 in KZO. KZQ tells neither landscape nor tree counter: SettleSettings
// chooses the one, and LoadOldGame sets the other.
static constexpr auto SETTINGS = FieldsOf<Globals>(
	SKIPPED(144, KZO),
	SKIPPED(3),
	GLOBAL(_settings_game.locale.currency, U8),
	GLOBAL(_settings_game.locale.units, U8),
	GLOBAL(_cur_company_tick_index, U8),
	SKIPPED(10),
	GLOBAL(_economy.inflation_amount, U8),
	GLOBAL(_economy.payment_inflation_amount, U8),
	GLOBAL(_economy.interest_rate, U8),
	SKIPPED(1),
	GLOBAL(_settings_game.vehicle.road_side, U8),
	GLOBAL(_settings_game.game_creation.town_name, U8),
	GLOBAL(_old_diff_custom, U16, KZQ, KZO, 17), // ConvertOldDifficulty knows what they mean
	GLOBAL(_settings_game.difficulty.diff_level, U8),
	GLOBAL(_settings_game.game_creation.landscape, U8, KZO),
	GLOBAL(_trees_tick_ctr, U8, KZO),
	SKIPPED(1, KZO),
	GLOBAL(_settings_game.game_creation.snow_line, U8, KZO),
	SKIPPED(68, KZO));

/* clang-format on */

/* The image. */

/** A length that both programs have in their own way, in the order of `OldProgram`. */
static consteval std::array<int, 2> ForBoth(auto size) { return {size(KZQ), size(KZO)}; }

static consteval std::array<int, 2> Size(SaveLoadTable table)
{
	return ForBoth([table](OldProgram program) { return ImageSize(table, program); });
}

static constexpr std::array<int, 2> STATION_SIZE = ForBoth([](OldProgram program) {
	// The same numbers as in LoadStation. They give 28 + 11 x 8 + 10 = 126 bytes for KZQ and 28 +
	// 12 x 8 + 18 = 142 for KZO.
	const int cargos = program == KZQ ? 11 : 12;
	return ImageSize(STATION, program) + cargos * ImageSize(GOODS, program) + ImageSize(STATION_END, program);
});
static constexpr std::array<int, 2> COMPANY_SIZE = ForBoth([](OldProgram program) {
	// The current quarter and the history behind it. KZQ needs 180 + 25 x 16 + 238 = 818 bytes.
	constexpr int QUARTERS = 25;
	return ImageSize(COMPANY, program) + QUARTERS * ImageSize(QUARTER, program) + ImageSize(COMPANY_END, program);
});
static constexpr std::array<int, 2> VEHICLE_SIZE = ForBoth([](OldProgram program) {
	// The leading 1 is the byte with the type's code: 1 + 93 + 10 + 24 = 128 for KZQ.
	return 1 + ImageSize(VEHICLE, program) + ImageSize(NO_VEHICLE, program) + ImageSize(VEHICLE_END, program);
});

/* clang-format off */
static constexpr OldImagePart PARTS[] = {
	/* kind             begins in KZQ, KZO  records       length of one */
	{OP_GLOBALS,        {0, 0},             {1, 1},       Size(TIME), TIME},
	{OP_TOWNS,          {612, 612},         {80, 70},     Size(TOWN)},
	{OP_ORDERS,         {6852, 7192},       {3000, 5000}, Size(ORDER)},
	{OP_ANIMATED_TILES, {12852, 17192},     {256, 256},   Size(ANIMATED_TILE)},
	{OP_GAP,            {13364, 17704},     {1, 1},       {4, 4}},
	{OP_DEPOTS,         {13368, 17708},     {252, 255},   Size(DEPOT)},
	{OP_GLOBALS,        {14880, 19238},     {1, 1},       Size(COUNTERS), COUNTERS},
	{OP_MAP,            {15270, 19642},     {1, 1},       {131072, 278528}},
	{OP_STATIONS,       {146342, 298170},   {200, 250},   STATION_SIZE},
	{OP_INDUSTRIES,     {171542, 333670},   {100, 90},    Size(INDUSTRY)},
	{OP_COMPANIES,      {175542, 338530},   {8, 8},       COMPANY_SIZE},
	{OP_VEHICLES,       {182086, 346098},   {800, 850},   VEHICLE_SIZE},
	{OP_NAMES,          {284486, 454898},   {1, 1},       {4800, 16000}},
	{OP_GAP,            {289286, 470898},   {1, 1},       {8192, 8192}},
	{OP_SIGNS,          {297478, 479090},   {40, 40},     Size(SIGN)},
	{OP_ENGINES,        {298038, 479650},   {103, 256},   Size(ENGINE)},
	{OP_GAP,            {300716, 486818},   {1, 1},       {2, 2}},
	{OP_SUBSIDIES,      {300718, 486820},   {8, 8},       Size(SUBSIDY)},
	{OP_GLOBALS,        {300750, 486852},   {1, 1},       Size(ECONOMY), ECONOMY},
	{OP_ENGINE_NAMES,   {300772, 487016},   {0, 256},     Size(ENGINE_NAME)},
	{OP_GLOBALS,        {300772, 487528},   {1, 1},       Size(SETTINGS), SETTINGS},
	{OP_MAP_END,        {300829, 487801},   {1, 1},       {131072, 131072}},
};
/* clang-format on */

/** Whether each part ends where the next one begins, and the last one with the image. */
static consteval bool FollowEachOther(OldProgram program, int image_size)
{
	int end = 0;
	for (const OldImagePart &part : PARTS) {
		// KZO's towns begin at 612 and take 70 x 94 bytes, so the orders must begin at 7192.
		// Unused bytes between parts need a part of their own to pass.
		if (part.begin[program] != end) return false;
		end += part.count[program] * part.size[program];
	}
	// No later part could show a wrong length of the last one, so it is compared with a number
	// from outside.
	return end == image_size;
}
static_assert(FollowEachOther(KZQ, 431901));
static_assert(FollowEachOther(KZO, 618873));

// LoadOldGame follows this order. Towns stand before depots, stations and industries, and orders
// before vehicles, because the later ones look up the earlier.
const std::span<const OldImagePart> _old_image_parts = PARTS;

// Finds the first part of a kind, so it suits kinds that stand in the list once. OP_GLOBALS and
// OP_GAP come several times, and a kind without a part would lead behind the end.
const OldImagePart &GetOldImagePart(OldPartKind kind) { return *std::ranges::find(PARTS, kind, &OldImagePart::kind); }
size_t GetOldImageSize(OldProgram program)
{
	// Counts the usual number of vehicles. KZO's length is 487801 + 131072 = 618873, and
	// OldImage::MoreBytes takes what exceeds it as room for more.
	const OldImagePart &last = *std::rbegin(PARTS);
	return last.begin[program] + last.count[program] * last.size[program];
}

// Views on the arrays above, which live as long as the program. They hide the different lengths
// behind one type.
const SaveLoadTable _old_town_desc = TOWN;
const SaveLoadTable _old_order_desc = ORDER;
const SaveLoadTable _old_animated_tile_desc = ANIMATED_TILE;
const SaveLoadTable _old_depot_desc = DEPOT;
const SaveLoadTable _old_station_desc = STATION;
const SaveLoadTable _old_goods_desc = GOODS;
const SaveLoadTable _old_station_end_desc = STATION_END;
const SaveLoadTable _old_industry_desc = INDUSTRY;
const SaveLoadTable _old_company_desc = COMPANY;
const SaveLoadTable _old_quarter_desc = QUARTER;
const SaveLoadTable _old_company_end_desc = COMPANY_END;
const SaveLoadTable _old_vehicle_desc = VEHICLE;
const SaveLoadTable _old_sign_desc = SIGN;
const SaveLoadTable _old_engine_desc = ENGINE;
const SaveLoadTable _old_engine_name_desc = ENGINE_NAME;
const SaveLoadTable _old_subsidy_desc = SUBSIDY;

SaveLoadTable GetOldVehicleDescription(VehicleType type)
{
	// The type is the index, so the order must be that of VehicleType.
	static constexpr SaveLoadTable TYPES[] = {TRAIN, ROAD_VEHICLE, SHIP, AIRCRAFT, EFFECT, DISASTER, NO_VEHICLE};
	// No row of these tables belongs to one program alone, so the check for KZO holds for KZQ as
	// well.
	static_assert(std::ranges::all_of(TYPES, [](SaveLoadTable table) { return ImageSize(table, KZO) == 10; }));
	return TYPES[type];
}
