/**
 * Stations, waypoints and road stops in savegames.
 */
#include "station/station.h"

#include "saveload/chunk.h"
#include "saveload/description.h"
#include "saveload/old_cargo.h"
#include "station/roadstop.h"
#include "station/waypoint.h"

using enum FileType;

/** The amount of old cargo in bits 0-11, and in bit 15 whether the station accepts more. */
static uint16_t _waiting_acceptance;

// The packets are reached through a call and not as a member, so GetGoodsDesc names this function
// in FIELD_BY.
static CargoPacketList &PacketsOf(GoodsEntry *goods) { return goods->cargo.SavedPackets(); }

/* clang-format off */

static constexpr auto _base_station_desc = FieldsOf<BaseStation>(
	FIELD(sign_tile, U32),
	FIELD(town, REFERENCE),
	FIELD(default_name, STRING_ID),
	FIELD(custom_name, TEXT),
	FIELD(delete_counter, U8),
	FIELD(owner, U8),
	FIELD(facilities, U8),
	FIELD(build_date, I32),
	FIELD(random_bits, U16),
	FIELD(waiting_triggers, U8),
	FIELD(spec_count, U8));

// The entries stand in the order in which a record holds them, so moving or dropping one would
// shift those after it. A new field needs the version from which it is there, as always_accepted
// has 127.
static constexpr auto _station_desc = FieldsOf<Station, BaseStation>(
	KIND(FACILITY_NONE),
	INCLUDE(_base_station_desc),
	FIELD(train_area.tile, U32),
	FIELD(train_area.w, U8),
	FIELD(train_area.h, U8),
	FIELD(bus_stops, REFERENCE),
	FIELD(truck_stops, REFERENCE),
	FIELD(dock_tile, U32),
	FIELD(airport_tile, U32),
	FIELD(airport_type, U8),
	FIELD(airport_blocks, U64),
	FIELD(name_industry_type, U8),
	FIELD(time_since_load, U8),
	FIELD(time_since_unload, U8),
	FIELD(last_vehicle_type, U8),
	FIELD(arrived_vehicle_kinds, U8),
	FIELD(loading_vehicles, REFERENCES),
	FIELD(always_accepted, U32, 127));

// A waypoint of version 123 has no train_area in its record; the three fields join from 124.
static constexpr auto _waypoint_desc = FieldsOf<Waypoint, BaseStation>(
	KIND(FACILITY_WAYPOINT),
	INCLUDE(_base_station_desc),
	FIELD(town_number, U16),
	FIELD(train_area.tile, U32, 124),
	FIELD(train_area.w, U8, 124),
	FIELD(train_area.h, U8, 124));

/** Before waypoints became stations. */
static constexpr auto _old_station_desc = FieldsOf<Station, BaseStation>(
	FIELD(sign_tile, U16, 0, 5),
	FIELD(sign_tile, U32, 6),
	SKIPPED(4, 0, 5),
	FIELD(train_area.tile, U16, 0, 5),
	FIELD(train_area.tile, U32, 6),
	FIELD(airport_tile, U16, 0, 5),
	FIELD(airport_tile, U32, 6),
	FIELD(dock_tile, U16, 0, 5),
	FIELD(dock_tile, U32, 6),
	FIELD(town, REFERENCE),
	FIELD(train_area.w, U8),
	FIELD(train_area.h, U8, 2),
	SKIPPED(1, 0, 3),
	FIELD(default_name, STRING_ID),
	FIELD(custom_name, TEXT, 84),
	FIELD(name_industry_type, U8, 103),
	FIELD(arrived_vehicle_kinds, U16, 0, 121),
	FIELD(arrived_vehicle_kinds, U8, 122),
	FIELD(time_since_load, U8),
	FIELD(time_since_unload, U8),
	FIELD(delete_counter, U8),
	FIELD(owner, U8),
	FIELD(facilities, U8),
	FIELD(airport_type, U8),
	SKIPPED(2, 0, 5),
	SKIPPED(1, 0, 4),
	FIELD(airport_blocks, U16, 0, 2),
	FIELD(airport_blocks, U32, 3, 45),
	FIELD(airport_blocks, U64, 46),
	SKIPPED(2, 0, 25),
	FIELD(last_vehicle_type, U8, 26),
	SKIPPED(2, 3, 25),
	FIELD(build_date, U16, 3, 30),
	FIELD(build_date, I32, 31),
	FIELD(bus_stops, REFERENCE, 6),
	FIELD(truck_stops, REFERENCE, 6),
	FIELD(random_bits, U16, 27),
	FIELD(waiting_triggers, U8, 27),
	FIELD(spec_count, U8, 27),
	FIELD(loading_vehicles, REFERENCES, 57),
	SKIPPED(32, 2));

static constexpr auto _station_speclist_desc = FieldsOf<StationSpecList>(
	FIELD(grfid, U32, 27),
	FIELD(localidx, U8, 27));

// The skipped entries keep the reader in step with old records, whose unused bytes still have to
// be passed over. Behind next, version 24 has 2 + 4 of them, version 25 has 2 + 1, versions 26 to
// 44 have 2, and later ones none.
static constexpr auto _roadstop_desc = FieldsOf<RoadStop>(
	FIELD(tile, U32),
	SKIPPED(1, 0, 44),
	FIELD(status, U8),
	SKIPPED(4, 0, 8),
	SKIPPED(2, 0, 44),
	SKIPPED(1, 0, 25),
	FIELD(next, REFERENCE),
	SKIPPED(2, 0, 44),
	SKIPPED(4, 0, 24),
	SKIPPED(1, 25, 25));

/* clang-format on */

SaveLoadTable GetBaseStationDescription() { return _base_station_desc; }

// Up to version 67 the cargo itself is read into globals, from which TakeOldGoods then makes a
// packet. From 68 on the entry refers to its packets.
SaveLoadTable GetGoodsDesc()
{
	/* clang-format off */
	static constexpr auto goods_desc = FieldsOf<GoodsEntry>(
		GLOBAL(_waiting_acceptance, U16, 0, 67),
		FIELD(flags, U8, 68),
		SKIPPED(2, 51, 67),
		FIELD(days_since_pickup, U8),
		FIELD(rating, U8),
		GLOBAL(_cargo_source, U8, 0, 6),
		GLOBAL(_cargo_source, U16, 7, 67),
		GLOBAL(_cargo_source_xy, U32, 44, 67),
		GLOBAL(_cargo_days, U8, 0, 67),
		FIELD(last_speed, U8),
		FIELD(last_age, U8),
		GLOBAL(_cargo_feeder_share, U32, 14, 64),
		GLOBAL(_cargo_feeder_share, I64, 65, 67),
		FIELD_BY(PacketsOf, "cargo", REFERENCES, 68));
	/* clang-format on */
	return goods_desc;
}

/** What a station had of one cargo before there were packets. */
static void TakeOldGoods(Archive &archive, GoodsEntry &goods)
{
	// 0x8064 has bit 15 set and 0x064 below it: accepted, with 100 units waiting. The flags are
	// set outright, as records before 68 hold none.
	goods.flags = HasBit(_waiting_acceptance, 15) ? GOODS_ACCEPTED : GOODS_NONE;
	_cargo_count = GB(_waiting_acceptance, 0, 12);
	if (_cargo_count == 0) return;
	goods.flags |= GOODS_SUPPLIED;
	// MakeOldCargo gets only the version; the rest comes from the globals that the last SlObject
	// filled, so this must happen before the next entry is read.
	goods.cargo.Append(MakeOldCargo(archive.Version()));
}

static void SaveLoadGoods(Archive &archive, Station &st)
{
	constexpr unsigned OLD_CARGOS = 12;
	// Records before version 55 hold 12 cargos; asking them for more would run into the data
	// behind.
	const unsigned cargos = archive.Version().IsOlderThan(55) ? OLD_CARGOS : NUM_CARGO;
	for (unsigned cargo = 0; cargo < cargos; cargo++) {
		// The globals are shared with vehicles, and a record sets only those that its version has.
		// What an earlier record left must not get into this cargo.
		if (archive.IsLoading()) ForgetOldCargo();
		SlObject(archive, &st.goods[cargo], GetGoodsDesc(), "goods", cargo);
		if (archive.IsLoading() && archive.Version().IsOlderThan(68)) TakeOldGoods(archive, st.goods[cargo]);
	}
}

static void SaveLoadLooks(Archive &archive, BaseStation &base)
{
	// spec_count has just been read with the fields, so SaveLoadLooks must come after
	// SaveLoadFields. The loop writes into existing entries, so the list gets its full size first;
	// a count of 0 leaves it empty.
	if (archive.IsLoading()) base.spec_list.resize(base.spec_count);
	for (int i = 0; i < base.spec_count; i++) {
		SlObject(archive, &base.spec_list[i], _station_speclist_desc, "spec_list", i);
	}
}

// The class must be known before the object exists, so a number ahead of the fields tells it. Only
// the waypoint bit counts; any other value makes a Station.
static BaseStation *MakeStation(Archive &archive, unsigned index)
{
	uint8_t facilities = FACILITY_NONE;
	SlNumber(archive, "kind", -1, U8, facilities);
	if ((facilities & FACILITY_WAYPOINT) != 0) return SlCreate<Waypoint>(archive, index, INVALID_TILE);
	return SlCreate<Station>(archive, index, INVALID_TILE);
}

namespace {

/**
 * The facilities tell stations from waypoints, and the object's class can't change with them. Whatever a file says, and
 * even when it ends too soon, they agree.
 */
class KeepClass {
public:
	explicit KeepClass(BaseStation &base) : base(base), is_waypoint(base.IsWaypoint()) {}
	~KeepClass()
	{
		// Clearing first and setting only for a waypoint makes the bit right whatever was loaded;
		// the other facilities stay as read.
		this->base.facilities &= ~FACILITY_WAYPOINT;
		if (this->is_waypoint) this->base.facilities |= FACILITY_WAYPOINT;
	}
	KeepClass(const KeepClass &) = delete;
	KeepClass &operator=(const KeepClass &) = delete;

	void Check() const
	{
		// Has to run before the destructor, which sets the bit right and would leave no difference
		// to find.
		if (this->base.IsWaypoint() != this->is_waypoint) SlErrorCorrupt("Invalid station type");
	}

private:
	BaseStation &base;
	const bool is_waypoint;
};

} // namespace

static void SaveLoadFields(Archive &archive, BaseStation &base, SaveLoadTable table)
{
	// Must be made before SlObject, which overwrites facilities.
	const KeepClass keep(base);
	SlObject(archive, &base, table);
	keep.Check();
}

static void SaveLoadStation(Archive &archive, BaseStation &base)
{
	// From gives null for a waypoint, which has its own table and no goods. Fields, goods and
	// looks follow each other as in the file.
	Station *st = Station::From(&base);
	SaveLoadFields(archive, base, st != nullptr ? SaveLoadTable(_station_desc) : SaveLoadTable(_waypoint_desc));
	if (st != nullptr) SaveLoadGoods(archive, *st);
	SaveLoadLooks(archive, base);
}

// The objects here are made as Station, buoys too, so a record whose facilities have the waypoint
// bit is refused by KeepClass.
static void SaveLoadOldStation(Archive &archive, Station &st)
{
	SaveLoadFields(archive, st, _old_station_desc);
	SaveLoadGoods(archive, st);
	SaveLoadLooks(archive, st);
}

static Station *MakeOldStation(Archive &archive, unsigned index)
{
	return SlCreate<Station>(archive, index, INVALID_TILE);
}

static void STNS(Archive &archive) { SlPool<Station>(archive, SaveLoadOldStation, MakeOldStation); }
static void STNN(Archive &archive) { SlPool<BaseStation>(archive, SaveLoadStation, MakeStation); }

static void ROAD(Archive &archive) { SlPool<RoadStop>(archive, _roadstop_desc); }

// The ranges don't overlap: a file of version 122 is read by STNS and one of 123 by STNN.
static constexpr ChunkHandler HANDLERS[] = {
	{"STNS", CH_ARRAY, STNS, Before(123)}, // stations and buoys, while waypoints were apart
	{"STNN", CH_ARRAY, STNN, From(123)},
	{"ROAD", CH_ARRAY, ROAD},
};
const ChunkTable _station_chunk_handlers = HANDLERS;
