/*
 * Builds savegames of two older programs, KZO and KZQ, from a text that sets values by name.
 * Tables tell for each program where a record and its fields lie, and ImageWriter uses them to put
 * values bit by bit into an unpacked image of the file. The statement with the program and the
 * title has to come first, as it creates the image; later statements overwrite what is there or
 * add chunks at the end. Pack then puts the title with its checksum in front and compresses the
 * image by runs. MakeEightCompanies joins such texts from files.
 */
#include "support/predecessor_game.h"

#include <algorithm>
#include <cstdint>
#include <filesystem>
#include <fstream>
#include <span>
#include <sstream>
#include <vector>

#include "support/add_on/words.h"
#include "support/paths.h"

using add_on::Token;
using add_on::Words;

namespace {

constexpr int NONE = -1; ///< KZQ has no such thing

/** A number for each program. */
struct Two {
	constexpr Two(int both) : kzo(both), kzq(both) {}
	constexpr Two(int kzo, int kzq) : kzo(kzo), kzq(kzq) {}

	int kzo;
	int kzq;
};

/** How a value in the text becomes that of the file. */
enum Meaning : uint8_t {
	NUMBER,
	DAY,  ///< counted from 1920 on
	YEAR, ///< the same
	// Stored with the other sign: 500 in the text becomes -500.
	NEGATIVE,
	// The text has the full amount, 300000 for a stored 300; a remainder is dropped.
	THOUSANDS,
	NAME,
	TOWN,  ///< where its record is
	ORDER, ///< the same
	TILE_TYPE,
};

struct FieldOptions {
	Two count = 1; ///< of an array
	Two step = 0;  ///< bits from one to the next; 0: they touch
	int bit = 0;   ///< of its byte, where it begins
	Meaning meaning = NUMBER;
	// Written into every record when the image is made. Begin goes through the shared fields
	// alone, so an entry in own_fields would not get it.
	int64_t otherwise = 0;
};

struct Field {
	std::string_view name;
	Two place; ///< the byte of its record
	Two bits;  ///< how wide it is
	FieldOptions options = {};
};

struct Record {
	std::string_view name;
	Two begin;
	Two size;
	Two count;
	std::span<const Field> fields;
	std::span<const Field> own_fields = {}; ///< of a type of vehicle
	// With 0 no type is written, so a plain "vehicle" keeps the byte that it has.
	Two type = 0;                           ///< its first byte
};

/* clang-format off */

constexpr int MAP_SIDE = 256;
constexpr int TILES = MAP_SIDE * MAP_SIDE;
constexpr Two MAP_BEGIN = {19642, 15270};
constexpr Two MAP_END = {487801, 300829};
// The same place is where m3 and m4 of the tiles begin, in turns, so a statement that sets them
// for the first or the last tiles overwrites these flags.
constexpr int PATCH_FLAGS = MAP_BEGIN.kzo + 2 * TILES; ///< in bytes of the first and the last tiles

// The map is one record and each tile an element of its arrays. Type and height share a byte, the
// height in the lower half. m6 has two bits and no step, so four tiles share a byte: tile 5 has
// bits 2 and 3 of the second one. The array of m5 comes last and ends where the image of KZO ends:
// 487801 + 2 * 65536 = 618873.
constexpr Field TILE[] = {
	{"type",   MAP_END, 4, {.count = TILES, .step = 8, .bit = 4, .meaning = TILE_TYPE}},
	{"height", MAP_END, 4, {.count = TILES, .step = 8}},
	{"owner",  MAP_BEGIN, 8, {.count = TILES, .otherwise = 16}},
	{"m2",     {MAP_BEGIN.kzo + TILES, MAP_BEGIN.kzq + TILES}, 8, {.count = TILES}},
	{"m3",     {PATCH_FLAGS, NONE}, 8, {.count = TILES, .step = 16}},
	{"m4",     {PATCH_FLAGS + 1, NONE}, 8, {.count = TILES, .step = 16}},
	{"m5",     {MAP_END.kzo + TILES, MAP_END.kzq + TILES}, 8, {.count = TILES, .otherwise = 3}},
	{"m6",     {MAP_BEGIN.kzo + 4 * TILES, NONE}, 2, {.count = TILES}},
};

constexpr Field GAME[] = {
	{"date",       0, 16, {.meaning = DAY}},
	{"date_fract", 2, 16},
	{"random",     604, 32, {.count = 2}},
	{"age_cargo_skip_counter", {19246, 14888}, 16},
	{"tick_counter",           {19248, 14890}, 16},
	{"cur_tileloop_tile",      {19250, 14892}, 16},
	{"vehicle_id_ctr_day",     {486818, 300716}, 16},
	{"next_competitor_start",  {486852, 300750}, 16},
	{"saved_scrollpos_x",      {486854, 300754}, 16},
	{"saved_scrollpos_y",      {486856, 300756}, 16},
	{"saved_scrollpos_zoom",   {486858, 300758}, 16},
	{"old_max_loan_unrounded", {486864, 300764}, 32},
	{"cycle",                  {486868, 300768}, 16},
	{"disaster_delay",         {486870, 300770}, 16},
	{"currency",               {487675, 300775}, 8},
	{"units",                  {487676, 300776}, 8},
	{"cur_company_tick_index", {487677, 300777}, 8},
	{"price_inflation",        {487688, 300788}, 8},
	{"payment_inflation",      {487689, 300789}, 8},
	{"interest_rate",          {487690, 300790}, 8},
	{"road_side",              {487692, 300792}, 8},
	{"town_name",              {487693, 300793}, 8},
	{"max_no_competitors",     {487694, 300794}, 16},
	{"number_towns",           {487698, 300798}, 16},
	{"number_industries",      {487700, 300800}, 16},
	{"max_loan",               {487702, 300802}, 16, {.meaning = THOUSANDS}},
	{"initial_interest",       {487704, 300804}, 16},
	{"vehicle_costs",          {487706, 300806}, 16},
	{"competitor_speed",       {487708, 300808}, 16},
	{"vehicle_breakdowns",     {487712, 300812}, 16},
	{"subsidy_multiplier",     {487714, 300814}, 16},
	{"construction_cost",      {487716, 300816}, 16},
	{"terrain_type",           {487718, 300818}, 16},
	{"quantity_sea_lakes",     {487720, 300820}, 16},
	{"economy",                {487722, 300822}, 16},
	{"line_reverse_mode",      {487724, 300824}, 16},
	{"disasters",              {487726, 300826}, 16},
	{"diff_level",             {487728, 300828}, 8},
	{"landscape",              {487729, NONE}, 8},
	{"trees_tick_ctr",         {487730, NONE}, 8},
	{"snow_line",              {487732, NONE}, 8},
};

constexpr Field TOWNS[] = {
	{"centre_tile",              0, 16},
	{"name",                     4, 16, {.meaning = NAME}},
	{"name_seed",                6, 32},
	{"growth_countdown",         10, 8},
	{"flags",                    18, 16},
	{"ratings",                  30, 16, {.count = 8}},
	{"rated_companies",          46, 32},
	{"statue_companies",         50, 32},
	{"rebuild_countdown",        56, 8},
	{"growth_interval",          57, 8},
	{"pass_produced",            58, 16},
	{"mail_produced",            60, 16},
	{"pass_moved",               62, 16},
	{"mail_moved",               64, 16},
	{"pass_produced_last_month", 66, 16},
	{"mail_produced_last_month", 68, 16},
	{"pass_moved_last_month",    70, 16},
	{"mail_moved_last_month",    72, 16},
	{"pass_moved_share",         74, 8},
	{"mail_moved_share",         75, 8},
	{"food_received",             {76, NONE}, 16},
	{"water_received",            {78, NONE}, 16},
	{"food_received_last_month",  {80, NONE}, 16},
	{"water_received_last_month", {82, NONE}, 16},
	{"road_works_months",        {84, 76}, 8},
	{"funding_months",           {85, 77}, 8},
};

// Type and flags share the first byte: type 1 with flags 2 is stored as 0x21.
constexpr Field ORDERS[] = {
	{"type",  0, 4},
	{"flags", 0, 4, {.bit = 4}},
	{"dest",  1, 8},
};

constexpr Field ANIMATED_TILE[] = {{"tile", 0, 16}};

constexpr Field DEPOT[] = {
	{"tile", 0, 16},
	{"town", 2, 32, {.meaning = TOWN}},
};

constexpr Two CARGOS = {12, 11};
// Each cargo has eight bytes in a row, so the fields below step by 64 bits: the rating of cargo 2
// is in byte 31 + 2 * 8 = 47 of the station. After the last cargo the places of the two programs
// part: 28 + 12 * 8 = 124 and 28 + 11 * 8 = 116.
constexpr int GOODS_BITS = 64;
constexpr Field STATION[] = {
	{"sign_tile",    0, 16},
	{"town",         2, 32, {.meaning = TOWN}},
	{"train_tile",   10, 16},
	{"airport_tile", 12, 16},
	{"dock_tile",    14, 16},
	{"train_platforms", 16, 3},
	{"train_length", 16, 3, {.bit = 3}},
	{"name",         20, 16, {.meaning = NAME}},
	{"arrived_vehicle_kinds", 26, 16},
	{"waiting",           28, 12, {.count = CARGOS, .step = GOODS_BITS}},
	{"accepted",          29, 1, {.count = CARGOS, .step = GOODS_BITS, .bit = 7}},
	{"days_since_pickup", 30, 8, {.count = CARGOS, .step = GOODS_BITS}},
	{"rating",            31, 8, {.count = CARGOS, .step = GOODS_BITS, .otherwise = 175}},
	{"cargo_source",      32, 8, {.count = CARGOS, .step = GOODS_BITS, .otherwise = 0xFF}},
	{"cargo_days",        33, 8, {.count = CARGOS, .step = GOODS_BITS}},
	{"last_speed",        34, 8, {.count = CARGOS, .step = GOODS_BITS}},
	{"last_age",          35, 8, {.count = CARGOS, .step = GOODS_BITS}},
	{"time_since_load",   {124, 116}, 8},
	{"time_since_unload", {125, 117}, 8},
	{"delete_counter",    {126, 118}, 8},
	{"owner",             {127, 119}, 8},
	{"facilities",        {128, 120}, 8},
	{"airport_type",      {129, NONE}, 8},
	{"airport_blocks",    {134, 121}, 16},
};

constexpr Field INDUSTRY[] = {
	{"tile",   0, 16},
	{"town",   2, 32, {.meaning = TOWN}},
	{"width",  6, 8},
	{"height", 7, 8},
	{"produced_waiting",             10, {16, 8}, {.count = 2}},
	{"production_rate",              {14, 12}, 8, {.count = 2}},
	{"production_level",             {19, 17}, 8},
	{"month_production",             {20, 18}, 16, {.count = 2}},
	{"month_transported",            {24, 22}, 16, {.count = 2}},
	{"last_month_transported_share", {28, 26}, 8, {.count = 2}},
	{"last_month_production",        {30, 28}, 16, {.count = 2}},
	{"last_month_transported",       {34, 32}, 16, {.count = 2}},
	{"type",                         {38, 36}, 8},
	{"owner",                        {39, 38}, 8, {.otherwise = 16}},
	{"random_colour",                {40, 39}, 8},
	{"last_production_year",         {41, NONE}, 8, {.meaning = YEAR}},
	{"counter",                      {42, 37}, {16, 8}},
	{"cargo_delivered",              {44, NONE}, 8},
};

constexpr Two QUARTERS = 25;
// A quarter has five numbers of four bytes in KZO and four in KZQ, which has no company_value. So
// 25 quarters from byte 194 on end at 194 + 25 * 20 = 694, and from 180 on at 180 + 25 * 16 = 580,
// where founding_year follows.
constexpr Two QUARTER_BITS = {20 * 8, 16 * 8};
constexpr Field COMPANY[] = {
	{"name",                0, 16, {.meaning = NAME}},
	{"name_seed",           2, 32},
	{"manager_face",        6, 32},
	{"president_name",      10, 16, {.meaning = NAME}},
	{"president_name_seed", 12, 32},
	{"money",               16, 32},
	{"loan",                20, 32},
	{"colour",              24, 8},
	{"money_fraction",      25, 8},
	{"quarters_in_debt",    26, 8},
	{"offered_to",          27, 8},
	{"offer_value",         28, 32},
	{"offer_timeout",       32, 16},
	{"cargo_types",         34, {32, 16}},
	{"expenses",            {38, 36}, 32, {.count = {3 * 13, 3 * 12}}},
	{"income_by_quarter",   {194, 180}, 32, {.count = QUARTERS, .step = QUARTER_BITS, .meaning = NEGATIVE}},
	{"expenses_by_quarter", {198, 184}, 32, {.count = QUARTERS, .step = QUARTER_BITS, .meaning = NEGATIVE}},
	{"delivered_cargo",     {202, 188}, 32, {.count = QUARTERS, .step = QUARTER_BITS}},
	{"performance",         {206, 192}, 32, {.count = QUARTERS, .step = QUARTER_BITS}},
	{"company_value",       {210, NONE}, 32, {.count = QUARTERS, .step = QUARTER_BITS}},
	{"founding_year",       {694, 580}, 16},
	{"last_build_tile",     {696, 582}, 16},
	{"history_count",       {698, 584}, 8},
	{"preview_block",       {929, 815}, 8},
	{"rail_types",          {931, NONE}, 8},
	{"hq_tile",             {932, 816}, 16},
	{"share_owners",        {934, NONE}, 8, {.count = 4, .otherwise = 0xFF}},
};

// What all types share; the fields of a type follow at byte 98 in KZO and 94 in KZQ. CountOf knows
// vehicles by the address of this table, so a record of vehicles has to use it and not a copy.
constexpr Field VEHICLE[] = {
	{"subtype",             1, 8},
	{"orders",              6, 32, {.meaning = ORDER, .otherwise = -1}},
	{"current_order_type",  10, 4},
	{"current_order_flags", 10, 4, {.bit = 4}},
	{"current_order_dest",  11, 8},
	{"current_order_index", 13, 8},
	{"dest_tile",           14, 16},
	{"load_unload_ticks",   16, 16},
	{"last_service_date",   18, 16, {.meaning = DAY}},
	{"service_interval",    20, 16},
	{"last_station",        22, 8, {.otherwise = 0xFF}},
	{"tick_counter",        {23, 59}, 8},
	{"max_speed",           {24, 23}, {16, 8}},
	{"x_pos",               {26, 24}, 16},
	{"y_pos",               {28, 26}, 16},
	{"z_pos",               {30, 28}, 8},
	{"direction",           {31, 29}, 8},
	{"owner",               {37, 35}, 8},
	{"tile",                {38, 36}, 16},
	{"image",               {40, 38}, 16},
	{"status",              {50, 48}, 16},
	{"speed",               {52, 50}, {16, 8}},
	{"speed_fraction",      {54, 51}, 8},
	{"acceleration",        {55, 52}, 8},
	{"progress",            {56, 53}, 8},
	{"cargo_type",          {57, 54}, 8},
	{"cargo_capacity",      {58, 55}, {16, 8}},
	{"cargo_count",         {60, 56}, {16, 8}},
	{"cargo_source",        {62, 57}, 8, {.otherwise = 0xFF}},
	{"cargo_days",          {63, 58}, 8},
	{"age",                 {64, 60}, 16},
	{"max_age",             {66, 62}, 16},
	{"build_year",          {68, 64}, 8, {.meaning = YEAR}},
	{"unit_number",         {69, 65}, 8},
	{"engine",              {70, 66}, {16, 8}},
	{"sprite_set",          {72, 67}, 8},
	{"day_counter",         {73, 68}, 8},
	{"breakdowns_since_service", {74, 69}, 8},
	{"breakdown_counter",        {75, 70}, 8},
	{"breakdown_delay",          {76, 71}, 8},
	{"breakdown_chance",         {77, 72}, 8},
	{"reliability",         {78, 74}, 16},
	{"reliability_decay",   {80, 76}, 16},
	{"profit_this_year",    {82, 78}, 32},
	{"profit_last_year",    {86, 82}, 32},
	{"next",                {90, 86}, 16, {.otherwise = 0xFFFF}},
	{"value",               {92, 88}, 32},
	{"name",                {96, 92}, 16, {.meaning = NAME}},
};

// Stands apart from VEHICLE, so no item can set it: it follows from the name of the record.
constexpr Field VEHICLE_TYPE = {"type", 0, 8};

constexpr Field TRAIN[] = {
	{"track_bits",   {98, 94}, 8},
	{"proceed_mode", {99, 95}, 8},
	{"crash_ticks",  {100, 96}, 16},
	{"rail_type",    {102, 98}, 8},
};
constexpr Field ROAD_VEHICLE[] = {
	{"drive_state",        {98, 94}, 8},
	{"frame",              {99, 95}, 8},
	{"blocked_counter",    {100, 96}, 16},
	{"overtaking",         {102, 98}, 8},
	{"overtaking_counter", {103, 99}, 8},
	{"crash_ticks",        {104, 100}, 16},
	{"reverse_counter",    {106, 102}, 8},
};
constexpr Field SHIP[] = {{"ship_state", {98, 94}, 8}};
constexpr Field AIRCRAFT[] = {
	{"position",        {98, 94}, 8},
	{"target_airport",  {99, 95}, 8},
	{"crashed_counter", {100, 96}, 16},
	{"state",           {102, 98}, 8},
};
constexpr Field EFFECT[] = {
	{"animation_state",    {98, 94}, 16},
	{"animation_substate", {100, 96}, 8},
};
constexpr Field DISASTER[] = {
	{"image_override", {98, 94}, 16},
	{"target",         {100, 96}, 16},
};

constexpr Field SIGN[] = {
	{"name", 0, 16, {.meaning = NAME}},
	{"x",    2, 16},
	{"y",    4, 16},
	{"z",    6, 16},
};

constexpr Field ENGINE[] = {
	{"available_to",      0, 16},
	{"intro_date",        2, 16, {.meaning = DAY}},
	{"age",               4, 16},
	{"reliability",       6, 16},
	{"reliability_decay", 8, 16},
	{"reliability_start", 10, 16},
	{"reliability_max",   12, 16},
	{"reliability_final", 14, 16},
	{"phase1_months",     16, 16},
	{"phase2_months",     18, 16},
	{"phase3_months",     20, 16},
	{"flags",             23, 8},
	{"preview_rank",      24, 8},
	{"preview_wait",      25, 8},
};

constexpr Field ENGINE_NAME[] = {{"name", 0, 16, {.meaning = NAME}}};

constexpr Field SUBSIDY[] = {
	{"cargo_type", 0, 8, {.otherwise = 0xFF}},
	{"remaining",  1, 8},
	{"src",        2, 8},
	{"dst",        3, 8},
};

constexpr Two TOWNS_BEGIN = 612;
constexpr Two TOWN_SIZE = {94, 78};
constexpr Two ORDERS_BEGIN = {7192, 6852};
constexpr int ORDER_SIZE = 2;
constexpr Two VEHICLES_BEGIN = {346098, 182086};
constexpr Two VEHICLES = {850, 800};
constexpr int VEHICLE_SIZE = 128;
constexpr Two NAMES_BEGIN = {454898, 284486}; ///< from here on, more vehicles shift all
constexpr Two IMAGE_SIZE = {618873, 431901};

// Many neighbours meet exactly, which helps to check a change: 612 + 70 * 94 = 7192 is where the
// orders of KZO begin, and 346098 + 850 * 128 = 454898 is NAMES_BEGIN. The records from "train" to
// "disaster" are views of the same slots as "vehicle" that also set the type byte. Begin goes
// through the whole list, so defaults of VEHICLE are written again for each of them, with the same
// values.
constexpr Record RECORDS[] = {
	{"game",          0, 0, 1, GAME},
	{"tile",          0, 0, 1, TILE},
	{"town",          TOWNS_BEGIN, TOWN_SIZE, {70, 80}, TOWNS},
	{"order",         ORDERS_BEGIN, ORDER_SIZE, {5000, 3000}, ORDERS},
	{"animated_tile", {17192, 12852}, 2, 256, ANIMATED_TILE},
	{"depot",         {17708, 13368}, 6, {255, 252}, DEPOT},
	{"station",       {298170, 146342}, {142, 126}, {250, 200}, STATION},
	{"industry",      {333670, 171542}, {54, 40}, {90, 100}, INDUSTRY},
	{"company",       {338530, 175542}, {946, 818}, 8, COMPANY},
	{"vehicle",       VEHICLES_BEGIN, VEHICLE_SIZE, VEHICLES, VEHICLE}, // of any type, as told elsewhere
	{"train",         VEHICLES_BEGIN, VEHICLE_SIZE, VEHICLES, VEHICLE, TRAIN, {0x10, 0x20}},
	{"monorail",      VEHICLES_BEGIN, VEHICLE_SIZE, VEHICLES, VEHICLE, TRAIN, {0x10, 0x25}},
	{"road_vehicle",  VEHICLES_BEGIN, VEHICLE_SIZE, VEHICLES, VEHICLE, ROAD_VEHICLE, {0x11, 0x21}},
	{"ship",          VEHICLES_BEGIN, VEHICLE_SIZE, VEHICLES, VEHICLE, SHIP, {0x12, 0x22}},
	{"aircraft",      VEHICLES_BEGIN, VEHICLE_SIZE, VEHICLES, VEHICLE, AIRCRAFT, {0x13, 0x23}},
	{"effect",        VEHICLES_BEGIN, VEHICLE_SIZE, VEHICLES, VEHICLE, EFFECT, {0x14, 0x24}},
	{"disaster",      VEHICLES_BEGIN, VEHICLE_SIZE, VEHICLES, VEHICLE, DISASTER, {0x15, 0x26}},
	{"sign",          {479090, 297478}, 14, 40, SIGN},
	{"engine",        {479650, 298038}, {28, 26}, {256, 103}, ENGINE},
	{"engine_name",   {487016, NONE}, 2, 256, ENGINE_NAME},
	{"subsidy",       {486820, 300718}, 4, 8, SUBSIDY},
};

constexpr add_on::Name TILE_TYPES[] = {
	{"clear", 0}, {"rail", 1}, {"road", 2}, {"house", 3}, {"trees", 4}, {"station", 5}, {"water", 6}, {"void", 7},
	{"industry", 8}, {"tunnel_bridge", 9}, {"object", 10}, {"monorail", 11}, // the last one only in KZQ
};

/* clang-format on */

/** Writes the image. */
class ImageWriter {
public:
	explicit ImageWriter(PredecessorGame &game) : game(game) {}

	void Write(add_on::Statement &statement)
	{
		Words &head = statement.head;
		const std::string name = head.Take(Token::WORD, "what it is about").text;
		// More words after "game" make a new image; "game" alone sets fields in the one that is
		// there.
		if (name == "game" && !head.AtEnd()) this->Begin(head);
		if (this->game.image.empty()) head.Fail("expected a game before");
		if (name == "chunk") return this->AddChunk(head, statement.items);

		const auto *record = std::ranges::find(RECORDS, name, &Record::name);
		if (record == std::end(RECORDS) || this->Of(record->begin) == NONE) head.Fail("there is no " + name);
		const std::vector<Slot> slots = name == "game"   ? std::vector<Slot>{{}}
										: name == "tile" ? TakeTiles(head)
														 : this->TakeNumbers(*record, head);
		head.MustEnd();
		// The type goes into each slot, whether or not items follow; "game" and the like have 0
		// and skip this.
		if (record->type.kzo != 0) {
			for (const Slot &slot : slots) this->Put(*record, VEHICLE_TYPE, slot, this->Of(record->type));
		}
		for (Words &item : statement.items) this->WriteItem(*record, slots, item);
	}

private:
	/** Where a value belongs. */
	struct Slot {
		int number = 0;  ///< of the record
		int element = 0; ///< of an array
	};

	int Of(const Two &two) const { return this->game.is_kzq ? two.kzq : two.kzo; }
	int CountOf(const Record &record) const
	{
		return this->Of(record.count) * (record.fields.data() == VEHICLE ? this->times : 1);
	}

	void Begin(Words &head)
	{
		// KZQ takes neither "times" nor "marked": they stay in the head, where MustEnd finds them.
		this->game.is_kzq = head.Take("KZQ");
		if (!this->game.is_kzq) head.Expect("KZO");
		this->game.title = add_on::StringBytes(head.Take(Token::STRING, "a title"));
		constexpr int MOST = 255;
		if (!this->game.is_kzq && head.Take("times")) this->times = static_cast<int>(head.Number(1, MOST));
		this->is_marked = !this->game.is_kzq && head.Take("marked");

		// Comes after "times" is known, as Shift and CountOf depend on it: with 3 the image has
		// 618873 + 2 * 850 * 128 = 836473 bytes.
		this->game.image.assign(this->Of(IMAGE_SIZE) + this->Shift(), '\0');
		for (const Record &record : RECORDS) {
			for (const Field &field : record.fields) this->PutDefault(record, field);
		}
		if (this->times > 1) this->game.image[PATCH_FLAGS] = static_cast<char>(this->times);
		if (this->is_marked) this->game.image.replace(PATCH_FLAGS + MARK, 4, "KZOp");
	}

	/** By how much more vehicles move what lies behind them. */
	int Shift() const { return (this->times - 1) * VEHICLES.kzo * VEHICLE_SIZE; }
	/** Where a byte is that would be here without more vehicles. */
	int Shifted(int place) const { return place < this->Of(NAMES_BEGIN) ? place : place + this->Shift(); }

	/** The lowest bit comes first, as in all numbers of the file. */
	void Put(const Record &record, const Field &field, Slot slot, int64_t value)
	{
		const int bits = this->Of(field.bits);
		const int step = this->Of(field.options.step) != 0 ? this->Of(field.options.step) : bits;
		// Only the start of the field is shifted, not the place of the single record: vehicle 2000
		// of a tripled game lies at 346098 + 2000 * 128 = 602098, beyond NAMES_BEGIN, and must
		// still not move.
		const int byte =
			this->Shifted(this->Of(record.begin) + this->Of(field.place)) + slot.number * this->Of(record.size);
		// Counted in bits from the start of the image: without more vehicles, the type of tile 1
		// in KZO begins at 8 * 487801 + 4 + 8, the upper half of byte 487802.
		const int place = 8 * byte + field.options.bit + step * slot.element;
		for (int i = 0; i < bits; i++) {
			// Changes one bit at a time, so neighbours in the same byte keep theirs. Bits above
			// the width of the field are lost, and a negative number goes in as two's complement:
			// -1 fills all 32 bits. A place outside the image makes at() throw.
			char &changed = this->game.image.at((place + i) / 8);
			const int mask = 1 << (place + i) % 8;
			changed = static_cast<char>((value >> i & 1) != 0 ? changed | mask : changed & ~mask);
		}
	}

	void PutDefault(const Record &record, const Field &field)
	{
		const int64_t value = field.options.otherwise;
		if (value == 0 || this->Of(record.begin) == NONE || this->Of(field.place) == NONE) return;
		for (int number = 0; number < this->CountOf(record); number++) {
			for (int i = 0; i < this->Of(field.options.count); i++) this->Put(record, field, {number, i}, value);
		}
	}

	/** One thing, or several. */
	std::vector<Slot> TakeNumbers(const Record &record, Words &head) const
	{
		const int end = this->CountOf(record);
		const auto first = static_cast<int>(head.Number(0, end - 1));
		// The second number has the first as its least value: "3 .. 5" gives records 3, 4 and 5.
		const int last = head.Take("..") ? static_cast<int>(head.Number(first, end - 1)) : first;
		std::vector<Slot> slots;
		for (int number = first; number <= last; number++) slots.push_back({.number = number});
		return slots;
	}

	/** All tiles between two corners, or the whole map. */
	static std::vector<Slot> TakeTiles(Words &head)
	{
		Token first = {.kind = Token::SIZE};
		Token last = {.kind = Token::SIZE, .number = MAP_SIDE - 1, .height = MAP_SIDE - 1};
		if (!head.AtEnd()) {
			first = head.Take(Token::SIZE, "a tile");
			last = head.Take("..") ? head.Take(Token::SIZE, "a tile") : first;
		}
		if (last.number >= MAP_SIDE || last.height >= MAP_SIDE) head.Fail("the map ends before");
		std::vector<Slot> slots;
		// Row by row, which is the order in which WriteItem hands out one value per tile.
		for (int y = first.height; y <= last.height; y++) {
			for (int64_t x = first.number; x <= last.number; x++) {
				slots.push_back({.element = static_cast<int>(y * MAP_SIDE + x)});
			}
		}
		return slots;
	}

	const Field &TakeField(const Record &record, Words &item) const
	{
		// Shared fields come before those of the type. A field without a place in this program is
		// passed over, so its name is refused like an unknown one.
		for (const std::span<const Field> fields : {record.fields, record.own_fields}) {
			for (const Field &field : fields) {
				if (this->Of(field.place) != NONE && item.Take(field.name)) return field;
			}
		}
		item.Fail("expected a field");
	}

	void WriteItem(const Record &record, const std::vector<Slot> &slots, Words &item)
	{
		const Field &field = this->TakeField(record, item);
		std::vector<int64_t> values;
		while (!item.AtEnd()) {
			const int64_t value = this->TakeValue(field, item);
			values.insert(values.end(), item.Times(), value);
		}
		// One value goes to all slots, and this case comes first: for an array in a single record
		// it sets only the first element.
		if (values.size() == 1) {
			for (const Slot &slot : slots) this->Put(record, field, slot, values[0]);
		} else if (values.size() == slots.size()) {
			// One value for each slot, in order: two values for two towns go one to each, even if
			// the field is an array.
			for (size_t i = 0; i < slots.size(); i++) this->Put(record, field, slots[i], values[i]);
		} else if (slots.size() == 1 && std::ssize(values) <= this->Of(field.options.count)) {
			// Several values for one record fill its array from the front; elements beyond them
			// keep what they had.
			for (int i = 0; i < std::ssize(values); i++) this->Put(record, field, {slots[0].number, i}, values[i]);
		} else {
			item.Fail("expected another number of values");
		}
	}

	int64_t TakeValue(const Field &field, Words &item)
	{
		constexpr int64_t MOST = 0xFFFFFFFF;
		constexpr int64_t LEAST = -0x80000000LL;
		// The number of the first day of 1920 when days count from year 0, so day 701275 of the
		// text is stored as 10.
		constexpr int64_t FIRST_DAY = 701265;
		constexpr int64_t FIRST_YEAR = 1920;
		// Any field takes a tile in this form: column 12 in row 3 becomes 3 * 256 + 12 = 780.
		if (item.NextIs(Token::SIZE)) {
			const Token &tile = item.Take(Token::SIZE, "a tile");
			return tile.height * MAP_SIDE + tile.number;
		}
		// A number instead of a string passes on to the end and is stored as it is, for texts that
		// need no entry in the table.
		if (field.options.meaning == NAME && item.NextIs(Token::STRING)) return this->AddName(item);
		if (field.options.meaning == TILE_TYPE) return item.Named(TILE_TYPES, "a type of tiles");
		const int64_t number = item.Number(LEAST, MOST);
		switch (field.options.meaning) {
			case DAY: return number - FIRST_DAY;
			case YEAR: return number - FIRST_YEAR;
			case NEGATIVE: return -number;
			case THOUSANDS: return number / 1000;
			// The file refers to towns and orders by their place in it, not by number: town 2 of
			// KZO is 612 + 2 * 94 = 800. Both lie before the vehicles, so the places need no
			// shift.
			case TOWN: return this->Of(TOWNS_BEGIN) + number * this->Of(TOWN_SIZE);
			case ORDER: return this->Of(ORDERS_BEGIN) + number * ORDER_SIZE;
			default: return number;
		}
	}

	/** Puts a name into the table of names, and returns the number of the text that stands for it. */
	int AddName(Words &item)
	{
		constexpr Two LENGTH = {32, 24};
		constexpr Two COUNT = {500, 200};
		constexpr Two FIRST_TEXT = {0x7C00, 0x5200};
		const std::string name = add_on::StringBytes(item.Take(Token::STRING, "a name"));
		// A name has to be shorter than its entry, 31 bytes at most in KZO, so that a zero ends
		// it.
		if (std::ssize(name) >= this->Of(LENGTH) || this->names == this->Of(COUNT)) item.Fail("no room for a name");
		// Replaces as many bytes as it brings, so the image keeps its size. The second name of KZO
		// goes to 454898 + 32 = 454930, if there are no more vehicles, and gets the number 0x7C01.
		this->game.image.replace(
			this->Shifted(this->Of(NAMES_BEGIN)) + this->names * this->Of(LENGTH), name.size(), name);
		return this->Of(FIRST_TEXT) + this->names++;
	}

	/** What the patch pack has added behind the image. */
	void AddChunk(Words &head, std::vector<Words> &items)
	{
		const int id = head.Word();
		head.MustEnd();
		std::string data;
		for (Words &item : items) {
			const int bytes = item.Take("dword") ? 4 : item.Take("word") ? 2 : 1;
			while (!item.AtEnd()) AddNumber(data, item.Bytes(bytes), bytes);
		}
		AddNumber(this->game.image, id, 2);
		// The length is that of the data alone, without these six bytes.
		AddNumber(this->game.image, data.size(), 4);
		this->game.image += data;
		// Counts the chunks, right after the mark if there is one, else in the third byte of the
		// flags.
		this->game.image[PATCH_FLAGS + (this->is_marked ? MARK + 4 : 2)]++;
	}

	static void AddNumber(std::string &to, uint64_t number, int bytes)
	{
		for (int i = 0; i < bytes; i++) to += static_cast<char>(number >> 8 * i);
	}

	static constexpr int MARK = 0x1FFFA; ///< where later versions of the patch pack say that they are one

	PredecessorGame &game;
	int times = 1; ///< as many vehicles
	bool is_marked = false;
	int names = 0;
};

/** Ends a title with its checksum. */
std::string MakeHeader(std::string title, bool is_kzq)
{
	// Cut or filled up with zeros, so that with the two bytes of the sum the header has 41 or 49
	// bytes.
	title.resize(is_kzq ? 39 : 47);
	uint16_t sum = 0;
	for (const char c : title) {
		// Each byte counts as signed, whatever char is on the platform: 0xE9 adds -23.
		sum = static_cast<uint16_t>(sum + static_cast<signed char>(c));
		// Turns the 16 bits round to the left by one, so the order of the letters matters.
		sum = static_cast<uint16_t>(sum << 1 | sum >> 15);
	}
	sum ^= 0xAAAA;
	title += static_cast<char>(sum);
	title += static_cast<char>(sum >> 8);
	return title;
}

} // namespace

std::string PredecessorGame::Pack() const
{
	constexpr size_t LONGEST_COPY = 128;
	// The limits follow from the signed code byte before each piece: 0 to 127 announce 1 to 128
	// copied bytes, and -1 to -128 a byte to repeat 2 to 129 times.
	constexpr size_t LONGEST_RUN = 129;
	std::string file = MakeHeader(this->title, this->is_kzq);
	const auto run_at = [this](size_t at) {
		const std::string_view next = std::string_view(this->image).substr(at, LONGEST_RUN);
		return std::min(next.find_first_not_of(next[0]), next.size());
	};
	for (size_t at = 0; at < this->image.size();) {
		const size_t run = run_at(at);
		// Two equal bytes already make a run. AAAB becomes -2, A, 0, B.
		if (run > 1) {
			file += static_cast<char>(1 - static_cast<int>(run));
			file += this->image[at];
			at += run;
			continue;
		}
		// A copy goes on until 128 bytes are full or the next run begins.
		size_t end = at + 1;
		while (end < this->image.size() && end - at < LONGEST_COPY && run_at(end) == 1) end++;
		file += static_cast<char>(end - at - 1);
		file.append(this->image, at, end - at);
		at = end;
	}
	return file;
}

PredecessorGame MakePredecessorGame(std::string_view text)
{
	PredecessorGame game;
	ImageWriter writer(game);
	// In the order of the text, so the last of several values for a field stays.
	for (add_on::Statement &statement : add_on::ReadStatements(text)) writer.Write(statement);
	return game;
}

static std::string ReadText(const char *name)
{
	std::stringstream text;
	// A file that can't be opened gives an empty text and no error.
	text << std::ifstream(std::string(SOURCE_DIR) + "/tests/support/predecessor/" + name).rdbuf();
	return text.str();
}

PredecessorGame MakeEightCompanies(const std::string &game)
{
	const bool is_kzq = MakePredecessorGame(game).is_kzq;
	// The line break keeps the given statement apart from the first one of the file. What is
	// particular to the program comes last, and so can overwrite the common values.
	return MakePredecessorGame(
		game + "\n" + ReadText("eight_companies.txt") + ReadText(is_kzq ? "kzq.txt" : "kzo.txt"));
}

void WriteEightCompanies(const std::string &folder)
{
	std::filesystem::create_directories(folder);
	const auto write = [&](const char *name, const char *game) {
		// Binary, or some systems would change bytes that look like line ends.
		std::ofstream(folder + "/" + name, std::ios::binary) << MakeEightCompanies(game).Pack();
	};
	write("kzo.ss1", R"(game KZO "Eight companies")");
	write("kzo_with_patches.ss1", R"(game KZO "Eight companies with patches" times 3)");
	write("kzq.sv1", R"(game KZQ "The first eight companies")");
}
