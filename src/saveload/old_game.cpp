/*
 * Reads the unpacked image record by record and builds towns, stations, companies, vehicles and
 * the rest of the world from it. LoadPart walks the places of one part and hands them to the
 * loader of their kind, which copies fields through a table and then converts what had another
 * meaning. Values that need more work pass through `_old_record` and the shared cargo variables,
 * so a loader must use them before the next record is read. Names are read first, and the other
 * parts follow in the order of the image. Links between vehicles, settings and town names are
 * settled at the end, since they need several parts.
 */
#include "saveload/old_game.h"

#include "base/bitmath_func.h"
#include "base/date_func.h"
#include "base/log.h"
#include "cargo/subsidy.h"
#include "catalogue/texts/company.h"
#include "catalogue/texts/townname.h"
#include "command/pause.h"
#include "company/company_base.h"
#include "company/economy.h"
#include "company/sign.h"
#include "industry/industry.h"
#include "map/animated_tile.h"
#include "map/land.h"
#include "map/tree.h"
#include "saveload/after_load.h"
#include "saveload/archive.h"
#include "saveload/check.h"
#include "saveload/old_cargo.h"
#include "saveload/old_file.h"
#include "saveload/old_names.h"
#include "saveload/old_orders.h"
#include "settings/difficulty.h"
#include "settings/game_settings.h"
#include "settings/setting_value.h"
#include "station/depot.h"
#include "station/station.h"
#include "text/names.h"
#include "town/town.h"
#include "vehicle/air/aircraft.h"
#include "vehicle/disaster/disaster.h"
#include "vehicle/effectvehicle.h"
#include "vehicle/engine.h"
#include "vehicle/road/roadveh.h"
#include "vehicle/ship/ship.h"
#include "vehicle/train/train.h"

namespace {

/** Reads the image. */
class OldImage {
public:
	const SavegameVersion &from;
	const OldProgram program;
	// Moves on with each read. LoadPart sets it anew for each place, so a loader may leave the end
	// of a record unread.
	size_t position = 0;
	std::vector<std::pair<Vehicle *, VehicleID>> next_parts; ///< a vehicle's next part may come later

	explicit OldImage(const Savegame &game)
		: from(game.version), program(game.version.type == SGT_KZQ ? KZQ : KZO), payload(game.payload)
	{
	}

	bool IsKZQ() const { return this->program == KZQ; }
	/** The bytes by which it is longer than its parts tell: room for more vehicles. */
	size_t MoreBytes() const { return this->payload.Size() - GetOldImageSize(this->program); }

	void Bytes(std::span<uint8_t> bytes)
	{
		this->payload.Read(this->position, bytes);
		this->position += bytes.size();
	}

	int64_t Number(FileType type)
	{
		std::array<uint8_t, 4> bytes = {};
		this->Bytes(std::span(bytes).first(FileTypeSize(type)));
		// The lowest byte comes first, and bytes that the type lacks stay 0. The sign is settled
		// afterwards: FF FF is 65535 as U16 and -1 as I16.
		const uint32_t value = bytes[0] | bytes[1] << 8 | bytes[2] << 16 | uint32_t{bytes[3]} << 24;
		switch (type) {
			case FileType::I16: return static_cast<int16_t>(value);
			case FileType::I32: return static_cast<int32_t>(value);
			default: return value;
		}
	}

	// Callers pass null as `object` with tables that name just global variables.
	void Fields(void *object, SaveLoadTable table)
	{
		for (const SaveLoad &row : table) {
			if (!row.IsInVersion(this->program)) continue;
			if (row.file == FileType::GAP) {
				this->position += row.count;
				continue;
			}
			uint8_t *address = static_cast<uint8_t *>(row.address(object));
			for (int i = 0; i < row.count; i++) {
				WriteValue(address, row.memory, this->Number(row.file));
				address += MemoryTypeSize(row.memory);
			}
		}
	}

private:
	const Payload &payload;
};

/* What many records have. */

/** Texts of KZQ had lower numbers. */
constexpr StringID MORE_TEXTS = 0x2A00;

std::string GetName(const OldImage &image)
{
	// Takes the number that the last table left in the record, so it must be called before another
	// record is read.
	return CopyFromOldName(_old_record.name + (image.IsKZQ() ? MORE_TEXTS : 0), image.from);
}

/** The town that a record leads to, by its place in the memory. */
TownID GetTown(const OldImage &image)
{
	const OldImagePart &towns = GetOldImagePart(OP_TOWNS);
	// The record holds an offset into the image. In KZO 800 means (800 - 612) / 94 = town 2. The
	// towns must be loaded by then, as a number without a town yields INVALID_TOWN.
	const uint32_t number = (_old_record.town - towns.begin[image.program]) / towns.size[image.program];
	return Town::IsValidID(number) ? static_cast<TownID>(number) : INVALID_TOWN;
}

Colours ConvertColour(uint8_t kzq)
{
	constexpr uint8_t COLOURS[] = {0, 14, 3, 4, 11, 7, 12, 1, 8, 6, 9, 13, 15, 5, 10, 2};
	// A number beyond the 16 known ones becomes colour 14, as 1 does.
	return static_cast<Colours>(kzq < std::size(COLOURS) ? COLOURS[kzq] : 14);
}

/* Places. */

void LoadTown(OldImage &image, unsigned index)
{
	constexpr StringID KZQ_GENERATED = 0x10B6;
	Town *t = Town::CreateAt(index);
	image.Fields(t, _old_town_desc);
	if (!image.IsKZQ()) return;
	// A generated name gets the style that ConvertTownNames looks for later; others are moved,
	// such as 0x1000 to 0x3A00.
	t->name_style = t->name_style == KZQ_GENERATED ? TXT_TOWNNAME_GENERATED + 1 : t->name_style + MORE_TEXTS;
}

void LoadDepot(OldImage &image, unsigned index)
{
	Depot *depot = Depot::CreateAt(index);
	image.Fields(depot, _old_depot_desc);
	depot->town = GetTown(image);
}

StringID ConvertStationName(StringID id, const OldImage &image)
{
	constexpr StringID KZQ_NAMES = 0x180F;
	constexpr StringID COUNT = 32;
	constexpr StringID NAMES = 0x6006;
	constexpr StringID MORE_CUSTOM_NAMES = 0x2800;
	if (!image.IsKZQ()) return RemapOldStringID(id);
	// A block of 32 numbers moves as a whole, 0x1811 to 0x6008 for example; what lies outside
	// moves by 0x2800.
	return id >= KZQ_NAMES && id < KZQ_NAMES + COUNT ? id - KZQ_NAMES + NAMES : id + MORE_CUSTOM_NAMES;
}

void LoadGoods(OldImage &image, GoodsEntry &goods)
{
	// Clears what the goods or the vehicle before left in the shared cargo variables.
	ForgetOldCargo();
	image.Fields(&goods, _old_goods_desc);
	if (HasBit(_old_record.waiting, 15)) goods.flags |= GOODS_ACCEPTED;
	if (_cargo_source != OLD_INVALID_STATION) goods.flags |= GOODS_SUPPLIED;
	// 0x8064 means accepted, with 100 units waiting. At most 4095 fit into the 12 bits.
	_cargo_count = GB(_old_record.waiting, 0, 12);
	if (_cargo_count != 0) goods.cargo.Append(MakeOldCargo(image.from));
}

/** The parts that were in use told how large it was. */
uint8_t FindAirportType(uint64_t blocks)
{
	if (HasBit(blocks, 8)) return 1;
	return HasBit(blocks, 6) ? 3 : 0;
}

void LoadStation(OldImage &image, unsigned index)
{
	Station *st = Station::CreateAt(index, INVALID_TILE);
	image.Fields(st, _old_station_desc);
	st->town = Town::GetIfValid(GetTown(image));
	st->default_name = ConvertStationName(_old_record.name, image);
	const int cargos = image.IsKZQ() ? 11 : 12;
	// The goods stand between the two halves of the record, so their number must agree with
	// STATION_SIZE, or the second half is read from the wrong place.
	for (int cargo = 0; cargo < cargos; cargo++) LoadGoods(image, st->goods[cargo]);
	image.Fields(st, _old_station_end_desc);
	st->facilities &= ~FACILITY_WAYPOINT; // there were none
	// Comes after the second half, which brings the blocks. KZQ's record holds no type.
	if (image.IsKZQ()) st->airport_type = FindAirportType(st->airport_blocks);
}

/** KZO had more types of industries, one of them between the others. */
IndustryType ConvertIndustryType(IndustryType kzq)
{
	// Asked before the shift, which would make 10 of it. 6 stays 6, 7 becomes 8 and 8 becomes 9.
	if (kzq == 9) return 18;
	return kzq > 6 ? kzq + 1 : kzq;
}

void LoadIndustry(OldImage &image, unsigned index)
{
	Industry *i = Industry::CreateAt(index);
	image.Fields(i, _old_industry_desc);
	i->town = Town::GetIfValid(GetTown(image));
	if (image.IsKZQ()) {
		i->type = ConvertIndustryType(i->type);
		i->random_colour = ConvertColour(i->random_colour);
		// KZQ's record lacks this, so the present year stands in. `_date` is known by now, as the
		// time is the image's first part.
		i->last_production_year = ConvertDateToYMD(_date + DAYS_TILL_ORIGINAL_BASE_YEAR).year - ORIGINAL_BASE_YEAR;
	}
	// The type comes from the file and serves as an index in the next line.
	Require(i->type < NUM_INDUSTRYTYPES, "Invalid industry type");
	_industries_of_type[i->type].push_back(i->index);
}

void LoadSign(OldImage &image, unsigned index)
{
	Sign *sign = Sign::CreateAt(index, OWNER_NONE);
	image.Fields(sign, _old_sign_desc);
	sign->name = GetName(image);
}

void LoadSubsidy(OldImage &image, unsigned index)
{
	Subsidy *s = Subsidy::CreateAt(index);
	image.Fields(s, _old_subsidy_desc);
	// An empty place begins with 255 here, so LoadPart can't tell it by two zeros; the subsidy is
	// made and removed again.
	if (s->cargo_type == INVALID_CARGO) s->Destroy();
}

void LoadAnimatedTile(OldImage &image, unsigned index)
{
	image.Fields(nullptr, _old_animated_tile_desc);
	// LoadPart passes over zeros, but the first zero ends the list. With places 0 and 1 filled and
	// 2 empty the size stays 2, so index 3 and those after it are dropped.
	const bool is_behind_end = index > _animated_tile_list.size();
	if (!is_behind_end) _animated_tile_list.push_back(_old_record.tile);
}

/* Companies. */

void ConvertCompanyTexts(Company *c, const OldImage &image)
{
	constexpr StringID KZQ_UNNAMED = 0x4C00;
	constexpr StringID KZQ_NO_NAME = 0x0006;
	constexpr StringID MORE_COMPANY_TEXTS = 0x240D; // these moved less far
	constexpr StringID KZQ_PRESIDENT = TXT_COMPANY_GENERATED_PRESIDENT_NAME - MORE_COMPANY_TEXTS;
	constexpr unsigned CUSTOM_NAMES = 0x52;
	const StringID name = _old_record.name;
	const StringID president = _old_record.president_name;
	if (!image.IsKZQ()) {
		c->name_id = RemapOldStringID(name);
		c->president_name_id = RemapOldStringID(president);
		return;
	}
	if (name == KZQ_UNNAMED) {
		c->name_id = TXT_COMPANY_UNNAMED;
	} else if (GB(name, 8, 8) == CUSTOM_NAMES) {
		// Moves by the same distance as in GetName: 0x5201 becomes 0x7C01.
		c->name_id = name + MORE_TEXTS;
	} else {
		c->name_id = RemapOldStringID(name + MORE_COMPANY_TEXTS);
	}
	switch (president) {
		case KZQ_NO_NAME: c->president_name_id = RemapOldStringID(KZQ_NO_NAME); break;
		case KZQ_PRESIDENT: c->president_name_id = TXT_COMPANY_GENERATED_PRESIDENT_NAME; break;
		default: c->president_name_id = president + MORE_TEXTS; break;
	}
}

/** KZQ paid nothing for property. */
void TakeKZQExpenses(Company *c)
{
	auto next = _old_record.kzq_expenses.begin();
	for (auto &year : c->expenses_by_year) {
		// The file has no number for property, so `next` stands still there. The others follow in
		// order, year by year.
		for (unsigned type = 0; type < EXPENSES_END; type++) year[type] = type == EXPENSES_PROPERTY ? 0 : *next++;
	}
}

void LoadQuarter(OldImage &image, EconomyQuarter &quarter)
{
	image.Fields(&quarter, _old_quarter_desc);
	quarter.income = -quarter.income;
	quarter.expenses = -quarter.expenses;
}

void LoadCompany(OldImage &image, unsigned index)
{
	Company *c = Company::CreateAt(index);
	image.Fields(c, _old_company_desc);
	ConvertCompanyTexts(c, image);
	LoadQuarter(image, c->cur_quarter);
	for (EconomyQuarter &quarter : c->history) LoadQuarter(image, quarter);
	image.Fields(c, _old_company_end_desc);
	// Tells how many quarters of the history count; a larger number would lead beyond the array.
	Require(c->history_count <= c->history.size(), "Invalid company history");

	constexpr int KZO_START_MONEY = 893288; // it told the first company's money in another way
	constexpr int START_LOAN = 100000;
	if (image.IsKZQ()) {
		TakeKZQExpenses(c);
		c->colour = ConvertColour(c->colour);
		// Bit 27 goes when bits 26 and 19 are alike, both 0 or both 1; with unlike ones the face
		// stays as it is.
		const bool is_other_group =
			HasBit(c->manager_face, 27) && GB(c->manager_face, 26, 1) == GB(c->manager_face, 19, 1);
		if (is_other_group) ClrBit(c->manager_face, 27);
	} else if (c->money == KZO_START_MONEY && c->loan == 0) {
		c->money = c->loan = START_LOAN;
	}
	c->founding_year -= ORIGINAL_BASE_YEAR;
	// Place 0 is the player's company, and the rest are run by the computer.
	c->is_ai = index != 0;
	_company_colours[index] = c->colour;
}

/* Orders and vehicles. */

void LoadOrder(OldImage &image, unsigned index)
{
	image.Fields(nullptr, _old_order_desc);
	// Hands on the place as the index, because FindFirstOrder works out the index from an offset.
	PlaceOldOrder(index, UnpackOldOrder(_old_record.order));
}

Order *FindFirstOrder(const OldImage &image)
{
	const OldImagePart &orders = GetOldImagePart(OP_ORDERS);
	// Orders take 2 bytes, so in KZO the offset 7212 is (7212 - 7192) / 2 = order 10. A number
	// without an order gives null.
	return Order::GetIfValid((_old_record.first_order - orders.begin[image.program]) / orders.size[image.program]);
}

constexpr uint8_t KZQ_MONORAIL_TRAIN = 0x25;

VehicleType GetVehicleType(uint8_t code, const OldImage &image)
{
	constexpr uint8_t KZO_CODES[] = {0x10, 0x11, 0x12, 0x13, 0x14, 0x15}; // in the order of the types
	constexpr uint8_t KZQ_CODES[] = {0x20, 0x21, 0x22, 0x23, 0x24, 0x26};
	// 0x25 is missing in KZQ's list and would be refused below, so it is asked first.
	if (image.IsKZQ() && code == KZQ_MONORAIL_TRAIN) return VEH_TRAIN;
	const std::span<const uint8_t, VEH_END> codes = image.IsKZQ() ? KZQ_CODES : KZO_CODES;
	const auto found = std::ranges::find(codes, code);
	if (found == codes.end()) SlErrorCorrupt("Invalid vehicle type");
	// The place in the list is the type: KZQ's 0x23 is the fourth, an aircraft.
	return static_cast<VehicleType>(found - codes.begin());
}

template <class T>
Vehicle *MakeVehicle(size_t index)
{
	return T::CreateAt(index);
}
/** By type. */
constexpr Vehicle *(*VEHICLE_MAKERS[VEH_END])(size_t) = {MakeVehicle<Train>, MakeVehicle<RoadVehicle>,
	MakeVehicle<Ship>, MakeVehicle<Aircraft>, MakeVehicle<EffectVehicle>, MakeVehicle<DisasterVehicle>};

SpriteID ConvertImage(SpriteID kzq)
{
	constexpr struct {
		SpriteID first;
		SpriteID last;
		SpriteID more;
	} MOVED[] = {{1460, 1464, 580}, {2096, 2114, 977}, {2396, 2435, 1305}, {2516, 2538, 1385}};
	for (const auto &moved : MOVED) {
		// 1462 becomes 2042; a picture outside these ranges keeps its number.
		if (kzq >= moved.first && kzq <= moved.last) return kzq + moved.more;
	}
	return kzq;
}

/** The pictures of KZQ's vehicles, which had fewer; numbers count in twos. */
uint8_t ConvertSpriteSet(const Vehicle *v)
{
	constexpr uint8_t TRAINS[] = {0, 2, 4, 4, 8, 10, 12, 14, 16, 18, 20, 22, 40, 42, 44, 46, 48, 52, 54, 66, 68, 70, 72,
		74, 76, 78, 80, 82, 84, 86, 120, 122, 124, 126, 128, 130, 132, 134, 136, 138, 140};
	constexpr uint8_t BUSES_AND_LORRIES = 22;
	constexpr CargoID OIL = 3;
	switch (v->type) {
		case VEH_TRAIN:
			// Must come before the table is read: it has 41 entries, so 81 is the highest number
			// that passes.
			if (v->sprite_set / 2U >= std::size(TRAINS)) RefuseOldGame("invalid picture of a train");
			// 24 leads to entry 12, which gives 40; HalveSpriteSet then makes 20 of it.
			return TRAINS[v->sprite_set / 2];
		case VEH_ROAD: return v->sprite_set + (v->sprite_set >= BUSES_AND_LORRIES ? 12 : 0);
		case VEH_SHIP: {
			const uint8_t set = v->sprite_set + 2;
			// Needs the cargo, so the fields must be loaded before. An old 0 first becomes 2, and
			// goes back to 0 unless the ship carries oil.
			return (set == 2 && v->cargo_type != OIL) || (set == 4 && v->cargo_type == CARGO_MAIL) ? 0 : set;
		}
		default: return v->sprite_set;
	}
}

/** Today's numbers don't count in twos, but for what an add-on draws. */
uint8_t HalveSpriteSet(uint8_t old)
{
	constexpr uint8_t OLD_CUSTOM_REVERSED = 0xFF;
	// The two marks for add-ons are asked before the halving, which would turn 0xFF into 127.
	if (old == CUSTOM_VEHICLE_SPRITE) return old;
	return old == OLD_CUSTOM_REVERSED ? CUSTOM_VEHICLE_SPRITE_REVERSED : old / 2;
}

/** Whether it leads others; trains still have their old subtypes. */
bool IsLeader(const Vehicle *v) { return v->type == VEH_TRAIN ? v->subtype == 0 : v->IsPrimaryVehicle(); }

void ConvertOwnPart(Vehicle *v)
{
	if (RoadVehicle *rv = RoadVehicle::From(v); rv != nullptr && rv->drive_state < RVS_IN_DEPOT) {
		ClrBit(rv->drive_state, 2);
	}
	// Trains keep their subtype, which IsLeader asks for.
	if (v->type == VEH_ROAD || v->type == VEH_SHIP) v->subtype = 0;
	if (v->type == VEH_EFFECT) v->subtype /= 2;
}

void LoadVehicle(OldImage &image, unsigned index)
{
	const uint8_t code = static_cast<uint8_t>(image.Number(FileType::U8));
	// An empty place. The code alone decides here, while the test in LoadPart would look at the
	// subtype too.
	if (code == 0) return;
	const VehicleType type = GetVehicleType(code, image);
	// The vehicle keeps its place as its index, since others name it by that number as their next
	// part.
	Vehicle *v = VEHICLE_MAKERS[type](index);
	ForgetOldCargo();
	image.Fields(v, _old_vehicle_desc);
	image.Fields(v, GetOldVehicleDescription(type));

	if (image.IsKZQ()) {
		v->image = ConvertImage(v->image);
		// Goes before HalveSpriteSet, because the tables for KZQ work with numbers that count in
		// twos.
		v->sprite_set = ConvertSpriteSet(v);
		// Replaces the rail type of the record: in KZQ the code tells it.
		if (Train *t = Train::From(v)) t->rail_type = code == KZQ_MONORAIL_TRAIN ? RAILTYPE_ELECTRIC : RAILTYPE_RAIL;
	}
	v->sprite_set = HalveSpriteSet(v->sprite_set);
	ConvertOwnPart(v);
	v->name = GetName(image);
	if (v->last_station == OLD_INVALID_STATION) v->last_station = INVALID_STATION;
	if (_cargo_count != 0) v->cargo.Append(MakeOldCargo(image.from));
	if (Order *first = FindFirstOrder(image)) OldFirstOrder(v) = first;
	v->current_order.AssignOrder(UnpackOldOrder(_old_record.order));
	// A leader without a current order gets a dummy, while a part that is led keeps its empty one.
	const bool lacks_order = v->current_order.IsType(OT_NOTHING) && IsLeader(v);
	if (type >= VEH_COMPANY_END || lacks_order) v->current_order.MakeDummy();
	image.next_parts.emplace_back(v, _old_record.next);
}

/* Tiles. */

template <auto Member>
void LoadTileBytes(OldImage &image)
{
	std::array<uint8_t, 256> row;
	// Reads 256 tiles at once, so the size of the map must be a multiple of that.
	for (TileIndex tile = 0; tile < MapSize(); tile += row.size()) {
		image.Bytes(row);
		for (unsigned x = 0; x < row.size(); x++) _m[tile + x].*Member = row[x];
	}
}

void LoadMap(OldImage &image, unsigned)
{
	LoadTileBytes<&Tile::m1>(image);
	LoadTileBytes<&Tile::m2>(image);
	if (image.IsKZQ()) return;

	for (TileIndex tile = 0; tile < MapSize(); tile++) {
		std::array<uint8_t, 2> bytes;
		image.Bytes(bytes);
		// These two alternate tile by tile, unlike the bytes before, which come as one block for
		// the whole map.
		_m[tile].m3 = bytes[0];
		_m[tile].m4 = bytes[1];
	}
	for (TileIndex tile = 0; tile < MapSize(); tile += 4) {
		const uint8_t zones = static_cast<uint8_t>(image.Number(FileType::U8));
		// One byte serves four tiles, the first one in the lowest bits: 0xE4 gives 0, 1, 2 and 3.
		for (unsigned i = 0; i < 4; i++) _m[tile + i].m6 = GB(zones, 2 * i, 2);
	}
}

void LoadMapEnd(OldImage &image, unsigned)
{
	LoadTileBytes<&Tile::type_height>(image);
	LoadTileBytes<&Tile::m5>(image);
}

/* Engines and names. */

void LoadEngine(OldImage &image, unsigned index) { image.Fields(GetTempDataEngine(index), _old_engine_desc); }

void LoadEngineName(OldImage &image, unsigned index)
{
	image.Fields(nullptr, _old_engine_name_desc);
	GetTempDataEngine(index)->name = GetName(image);
}

void LoadNames(OldImage &image, unsigned)
{
	InitializeOldNames();
	// The whole part is one block of 4800 or 16000 bytes, which the array must be able to hold.
	image.Bytes(std::span(_old_name_array).first(GetOldImagePart(OP_NAMES).size[image.program]));
}

/* All parts. */

struct RecordLoader {
	void (*load)(OldImage &image, unsigned index) = nullptr;
	bool has_empty_places = false; ///< those begin with two bytes that are 0
};

RecordLoader GetLoader(OldPartKind kind)
{
	switch (kind) {
		case OP_TOWNS: return {LoadTown, true};
		case OP_ORDERS: return {LoadOrder, true};
		case OP_ANIMATED_TILES: return {LoadAnimatedTile, true};
		case OP_DEPOTS: return {LoadDepot, true};
		case OP_MAP: return {LoadMap};
		case OP_STATIONS: return {LoadStation, true};
		case OP_INDUSTRIES: return {LoadIndustry, true};
		case OP_COMPANIES: return {LoadCompany, true};
		case OP_VEHICLES: return {LoadVehicle};
		case OP_NAMES: return {LoadNames};
		case OP_SIGNS: return {LoadSign, true};
		case OP_ENGINES: return {LoadEngine};
		case OP_SUBSIDIES: return {LoadSubsidy};
		case OP_ENGINE_NAMES: return {LoadEngineName};
		case OP_MAP_END: return {LoadMapEnd};
		case OP_GAP:
		case OP_GLOBALS: break;
	}
	return {};
}

void LoadPart(OldImage &image, const OldImagePart &part)
{
	const OldProgram program = image.program;
	// More vehicles push back what follows them. With twice the number KZO's names begin at 454898
	// + 108800 = 563698, while the vehicles themselves begin where they did.
	const bool is_behind_vehicles = part.begin[program] > GetOldImagePart(OP_VEHICLES).begin[program];
	const size_t begin = part.begin[program] + (is_behind_vehicles ? image.MoreBytes() : 0);
	image.position = begin;
	if (part.kind == OP_GLOBALS) return image.Fields(nullptr, part.globals);

	const RecordLoader loader = GetLoader(part.kind);
	if (loader.load == nullptr) return;
	const size_t size = part.size[program];
	// 108800 more bytes are 850 more places of 128.
	const size_t count = part.count[program] + (part.kind == OP_VEHICLES ? image.MoreBytes() / size : 0);
	for (size_t i = 0; i < count; i++) {
		image.position = begin + i * size;
		if (loader.has_empty_places && image.Number(FileType::U16) == 0) continue;
		// The look at the first two bytes has moved the position on.
		image.position = begin + i * size;
		loader.load(image, static_cast<unsigned>(i));
	}
}

/* What needs the whole image. */

void LinkParts(const OldImage &image)
{
	// A number without a vehicle, such as 0xFFFF, gives null, which ends the chain.
	for (const auto &[v, next] : image.next_parts) v->next = Vehicle::GetIfValid(next);
}

void SettleSettings(const OldImage &image)
{
	GameCreationSettings &creation = _settings_game.game_creation;
	if (image.IsKZQ()) {
		// 0 stays, 1 becomes 2 and so on.
		if (creation.town_name != 0) creation.town_name++;
		creation.landscape = CLIMATE_TEMPERATE;
	}
	creation.landscape = static_cast<Climate>(GB(creation.landscape, 0, 4)); // the other bits were no part of it
	ConvertOldDifficulty(_settings_game, OLD_DIFFICULTY_VALUES - 1);         // it had no opinion of the councils
	for (const SettingDesc &row : _gameopt_settings) {
		if (!row.IsNumeric()) continue;
		void *value = row.address(&_settings_game);
		// Writes the number back through the check of its setting, since a byte of the file may
		// lie outside the range.
		Write_ValidateSetting(value, row, static_cast<int32_t>(ReadSetting(value, row)));
	}
	// ConvertTownNames builds on this number, so it must be settled before.
	if (creation.town_name >= TOWN_NAME_GENERATORS) creation.town_name = 0;
	DifficultySettings &difficulty = _settings_game.difficulty;
	difficulty.town_council_tolerance = std::min<uint8_t>(difficulty.diff_level, 2);
	_settings_game.construction.freeform_edges = false;
}

/** Today's generators draw the parts of a name in another way. */
uint32_t ConvertNameSeed(uint32_t seed, unsigned generator)
{
	enum : unsigned { ENGLISH, FRENCH, GERMAN, AMERICAN, LATIN, SILLY };
	switch (generator) {
		case ENGLISH:
		case AMERICAN: return seed;
		// Works in 32 bits: 87 gives 65536 / 70 + 1 = 937.
		case FRENCH: return ((seed - 86) << 16) / 70 + 1;
		case GERMAN: DEBUG(misc, 0, "German Townnames are buggy (%d)", static_cast<int>(seed)); return seed;
		case LATIN: return (seed << 16) / 86 + 1;
		// The lower half of the seed yields the lower part, and bits 16 to 23 yield the upper one.
		case SILLY: return ((seed << 16) / 88 + 1) | (((GB(seed, 16, 8) << 16) / 15 + 1) << 16);
		default: return 0;
	}
}

void ConvertTownNames()
{
	const unsigned generator = _settings_game.game_creation.town_name;
	for (Town *t : Town::Iterate()) {
		const unsigned old = t->name_style - TXT_TOWNNAME_GENERATED;
		// Other styles keep their number and seed. One below TXT_TOWNNAME_GENERATED wraps to a
		// large number and is passed over as well.
		if (old != 1 && old != 2) continue;
		t->name_style = TXT_TOWNNAME_GENERATED + generator;
		t->name_seed = ConvertNameSeed(t->name_seed, generator);
	}
}

/** Cargo was paid better. */
void ConvertPayments()
{
	constexpr uint64_t MAX_INFLATION = 0x7FFF'FFFF;
	// Multiplies first, because 124 / 74 alone would be 1: 65536 becomes 109817.
	_economy.payment_inflation = std::min(_economy.payment_inflation * 124 / 74, MAX_INFLATION);
}

} // namespace

void LoadOldGame(const Savegame &game)
{
	OldImage image(game);
	if (!game.old_newgrfs.empty()) LoadKZOPatchNewGRFs(game.old_newgrfs);
	DEBUG(oldloader, 3, "Reading main chunk...");
	LoadPart(image, GetOldImagePart(OP_NAMES)); // others ask for theirs
	for (const OldImagePart &part : _old_image_parts) {
		if (part.kind != OP_NAMES) LoadPart(image, part);
	}

	DEBUG(oldloader, 3, "Done, converting game data...");
	LinkParts(image);
	SettleSettings(image);
	ConvertOldTiles(image.program);
	ConvertTownNames();
	if (image.IsKZQ()) {
		// KZQ's image has no such counter.
		_trees_tick_ctr = 255;
		ConvertPayments();
	}
	// On a map 256 tiles wide this mask is 0x0F0F: 0x1234 becomes 0x0204.
	_cur_tileloop_tile &= TileXY(15, 15); // the tile loop goes on in the first block of 16 x 16 tiles
	StartupIndustryDailyChanges(true);
	_pause_mode = PM_PAUSED_SAVELOAD; // it waits for the player
	DEBUG(oldloader, 1, "%s savegame successfully converted", image.IsKZQ() ? "KZQ" : "KZO(Patch)");
}
