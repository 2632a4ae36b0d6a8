/**
 * Chunks that had another form in old versions, or were not there yet.
 */
#include <algorithm>

#include "base/bitmath_func.h"
#include "base/string_func.h"
#include "map/animated_tile.h"
#include "saveload/description.h"
#include "station/roadstop.h"
#include "station/station.h"
#include "station/station_map.h"
#include "station/waypoint.h"
#include "support/old/archive.h"
#include "town/town.h"
#include "vehicle/order.h"
#include "vehicle/vehicle.h"

using enum FileType;

namespace {

/** A field of a record that is told here. */
void Put(OldArchive &archive, const char *name, FileType type, int64_t value) { archive.Number(name, -1, type, value); }

/* Tiles. */

template <auto Member, FileType type>
void Tiles(Archive &to)
{
	// The cast holds because OldArchive::Write passes itself to the procedure. The bytes don't go
	// through Number, so neither TurnValueBack nor `change` sees them.
	OldArchive &archive = static_cast<OldArchive &>(to);
	for (const OldTile &tile : archive.tiles) {
		// The high byte comes first: 0x1234 is told as 12 34 for U16, while U8 takes only the last
		// byte, 34.
		std::array<uint8_t, 2> bytes = {static_cast<uint8_t>(tile.*Member >> 8), static_cast<uint8_t>(tile.*Member)};
		archive.Bytes(type == U16 ? std::span(bytes) : std::span(bytes).last(1));
	}
}

/** Two bits of each tile, four tiles in a byte. */
void PackedTiles(Archive &to)
{
	OldArchive &archive = static_cast<OldArchive &>(to);
	// The first tile has the lowest bits: 1, 2, 3, 0 make 0x39. Tile i + 3 is read too, so the
	// number of tiles must be a multiple of 4.
	for (size_t i = 0; i < archive.tiles.size(); i += 4) {
		uint8_t byte = 0;
		for (int j = 0; j < 4; j++) SB(byte, 2 * j, 2, archive.tiles[i + j].m6);
		archive.Bytes({&byte, 1});
	}
}

/** There was room for so many, and an empty place ended them. */
void AnimatedTiles(Archive &archive)
{
	constexpr size_t MOST = 256;
	std::vector<TileIndex> tiles = _animated_tile_list;
	// Pads with tile 0, the empty place, and cuts off what is beyond 256. This is a copy, so the
	// game's own list stays whole.
	tiles.resize(MOST);
	SlNumbers(archive, "tile", archive.Version().IsOlderThan(6) ? U16 : U32, tiles);
}

/* Orders: those of a vehicle stood one after the other, and an empty one ended them. */

std::vector<const Order *> OrdersByPlace()
{
	// Orders that vehicles share come once, as this goes by lists. A list of two orders and one of
	// a single order take places 0, 1 and 3, with their ends at 2 and 4.
	std::vector<const Order *> places;
	for (const OrderList *list : OrderList::Iterate()) {
		for (const Order *order = list->first; order != nullptr; order = order->next) places.push_back(order);
		places.push_back(nullptr);
	}
	return places;
}

/** Who follows an order decides how it was told. */
VehicleType UserOf(const Order *order)
{
	// The first of the vehicles that share a list stands for all of them. VEH_INVALID means that
	// no list holds the order, or that nobody follows the list.
	for (const OrderList *list : OrderList::Iterate()) {
		for (const Order *other = list->first; other != nullptr; other = other->next) {
			if (other == order && list->first_shared != nullptr) return list->first_shared->type;
		}
	}
	return VEH_INVALID;
}

void PackedOrders(Archive &archive)
{
	// Type 1, flags 2 and dest 5 make 0x0521 in the short form and 0x00050201 in the long one. The
	// short form has 4 bits for the type, 4 for the flags and 8 for dest, so TurnOrderBack must
	// give no more for these versions. An empty order is all zeros.
	const bool is_short = archive.Version().IsOlderThan(5);
	std::vector<uint32_t> orders;
	for (const Order *order : OrdersByPlace()) {
		const OldOrder old = order == nullptr ? OldOrder() : TurnOrderBack(*order, UserOf(order), archive.Version());
		orders.push_back(
			is_short ? old.type | old.flags << 4 | old.dest << 8 : old.type | old.flags << 8 | old.dest << 16);
	}
	SlNumbers(archive, "order", is_short ? U16 : U32, orders);
}

void Orders(Archive &archive)
{
	for (Order *order : Order::Iterate()) {
		const OldOrder old = TurnOrderBack(*order, UserOf(order), archive.Version());
		// A copy is told, so the game's order stays as it is. A field that GetOrderDescription
		// tells has to be copied here too, or its default is written.
		Order copy;
		copy.type = old.type;
		copy.flags = old.flags;
		copy.dest = old.dest;
		copy.refit_cargo = order->refit_cargo;
		copy.refit_subtype = order->refit_subtype;
		copy.wait_time = order->wait_time;
		copy.travel_time = order->travel_time;
		copy.next = order->next;
		archive.SetArrayIndex(order->index);
		SlObject(archive, &copy, GetOrderDescription());
	}
}

/* Stations and buoys were one, and waypoints on rails something else. */

void PutTile(OldArchive &archive, const char *name, TileIndex tile)
{
	Put(archive, name, archive.Version().IsOlderThan(6) ? U16 : U32, tile);
}

void PutBuildDate(OldArchive &archive, Date date)
{
	constexpr Date FIRST_DATE = 701265;
	if (archive.Version().IsOlderThan(3)) return;
	// Days are counted from FIRST_DATE to fit into 16 bits: 701275 is told as 10, and earlier
	// dates as 0.
	if (archive.Version().IsOlderThan(31)) return Put(archive, "build_date", U16, std::max(date - FIRST_DATE, 0));
	Put(archive, "build_date", I32, date);
}

void PutReference(OldArchive &archive, const char *name, const auto *object)
{
	// Counted from 1, as 0 stands for null; OldArchive::Reference turns this into the older
	// counting where that is due.
	archive.Reference(name, -1, KindOfReference(object), object == nullptr ? 0 : object->index + 1);
}

/** Before version 2 one byte held both sides of the platforms, and swapped those along the y axis. */
uint8_t PackPlatforms(const TileArea &area)
{
	// An area 3 wide and 5 high is 0x35 along x and 0x53 along y, so each side must be below 16.
	// Without a tile there is no axis to ask for.
	const bool is_swapped = area.tile != INVALID_TILE && GetRailStationAxis(area.tile) == AXIS_Y;
	return static_cast<uint8_t>(is_swapped ? area.h << 4 | area.w : area.w << 4 | area.h);
}

void Goods(OldArchive &archive, Station *st)
{
	// A buoy has no goods, but its record needs the same length, so it tells this empty entry for
	// each cargo.
	GoodsEntry none;
	const unsigned count = archive.Version().IsOlderThan(55) ? 12 : NUM_CARGO;
	for (unsigned cargo = 0; cargo < count; cargo++) {
		SlObject(archive, st != nullptr ? &st->goods[cargo] : &none, GetGoodsDesc(), "goods", static_cast<int>(cargo));
	}
}

// Tells a record for each station and buoy. The order and widths of these calls are the format: a
// field is found only by what stands before it, so nothing may be moved, and the gaps hold their
// room. The names are not written; TurnValueBack and `change` get them to know the field by. Where
// `st` is null the record is a buoy's, and gets values that stand for none.
void Stations(Archive &to)
{
	constexpr uint8_t HAS_BUOY = 0x40;
	constexpr uint16_t LAST_BUOY_NAME = 8;
	OldArchive &archive = static_cast<OldArchive &>(to);
	const SavegameVersion &version = archive.Version();
	const auto put_from = [&](int since, const char *name, FileType type, int64_t value) {
		if (!version.IsOlderThan(static_cast<uint16_t>(since))) Put(archive, name, type, value);
	};
	const auto gap = [&](size_t bytes, VersionRange versions) {
		if (versions.Has(version)) archive.Gap(bytes);
	};
	for (BaseStation *base : BaseStation::Iterate()) {
		// Waypoints on rails are told by Waypoints, in a chunk of their own.
		if (IsOldWaypoint(base->index)) continue;
		Station *st = Station::From(base);
		const Waypoint *buoy = Waypoint::From(base);
		archive.SetArrayIndex(base->index);
		PutTile(archive, "sign_tile", base->sign_tile);
		gap(4, Before(6));
		PutTile(archive, "train_area.tile", base->train_area.tile);
		PutTile(archive, "airport_tile", st != nullptr ? st->airport_tile : INVALID_TILE);
		PutTile(archive, "dock_tile", st != nullptr ? st->dock_tile : base->sign_tile);
		PutReference(archive, "town", base->town);
		// Before version 2 this byte holds both sides, and no height follows it.
		Put(archive, "train_area.w", U8, version.IsOlderThan(2) ? PackPlatforms(base->train_area) : base->train_area.w);
		put_from(2, "train_area.h", U8, base->train_area.h);
		gap(1, Before(4));
		// Only numbers up to 8 are part of the name: a buoy with 3 tells default_name + 3, and one
		// with 9 tells default_name alone.
		const bool is_numbered = buoy != nullptr && buoy->town_number <= LAST_BUOY_NAME;
		Put(archive, "default_name", STRING_ID, base->default_name + (is_numbered ? buoy->town_number : 0));
		if (!version.IsOlderThan(84)) archive.Text("custom_name", base->custom_name);
		put_from(103, "name_industry_type", U8, st != nullptr ? st->name_industry_type : 0xFF);
		Put(archive, "arrived_vehicle_kinds", version.IsOlderThan(122) ? U16 : U8,
			st != nullptr ? int64_t{st->arrived_vehicle_kinds} : HAS_BUOY);
		Put(archive, "time_since_load", U8, st != nullptr ? st->time_since_load : 0xFF);
		Put(archive, "time_since_unload", U8, st != nullptr ? st->time_since_unload : 0xFF);
		Put(archive, "delete_counter", U8, base->delete_counter);
		Put(archive, "owner", U8, base->owner);
		Put(archive, "facilities", U8, base->facilities & ~FACILITY_WAYPOINT);
		Put(archive, "airport_type", U8, st != nullptr ? st->airport_type : 0);
		gap(2, Before(6));
		gap(1, Before(5));
		Put(archive, "airport_blocks",
			version.IsOlderThan(3)    ? U16
			: version.IsOlderThan(46) ? U32
									  : U64,
			st != nullptr ? static_cast<int64_t>(st->airport_blocks) : 0);
		gap(2, Before(26));
		put_from(26, "last_vehicle_type", U8, st != nullptr ? st->last_vehicle_type : 0xFF);
		gap(2, Between(3, 25));
		PutBuildDate(archive, base->build_date);
		if (!version.IsOlderThan(6)) {
			// The conditional gives the null the type of `bus_stops`, so that PutReference can
			// still find the kind of reference.
			PutReference(archive, "bus_stops", st != nullptr ? st->bus_stops : nullptr);
			PutReference(archive, "truck_stops", st != nullptr ? st->truck_stops : nullptr);
		}
		put_from(27, "random_bits", U16, base->random_bits);
		put_from(27, "waiting_triggers", U8, base->waiting_triggers);
		put_from(27, "spec_count", U8, base->spec_count);
		if (!version.IsOlderThan(57)) {
			static const std::list<Vehicle *> NOBODY;
			const std::list<Vehicle *> &loading = st != nullptr ? st->loading_vehicles : NOBODY;
			// The count comes first, and has the same width as the references that follow it.
			Put(archive, "loading_vehicles", version.IsOlderThan(69) ? U16 : U32, static_cast<int64_t>(loading.size()));
			for (const Vehicle *v : loading) PutReference(archive, "loading_vehicles", v);
		}
		gap(32, From(2));
		Goods(archive, st);
		// How many of these follow has been told above as spec_count.
		for (const StationSpecList &spec : base->spec_list) {
			put_from(27, "grfid", U32, spec.grfid);
			put_from(27, "localidx", U8, spec.localidx);
		}
	}
}

void Waypoints(Archive &to)
{
	OldArchive &archive = static_cast<OldArchive &>(to);
	const SavegameVersion &version = archive.Version();
	for (Waypoint *wp : Waypoint::Iterate()) {
		if (!IsOldWaypoint(wp->index)) continue;
		archive.SetArrayIndex(GetOldWaypointNumber(wp->index));
		PutTile(archive, "tile", wp->sign_tile);
		// Versions 12 to 121 tell the index of the town and later ones a reference; older ones
		// tell neither.
		if (Between(12, 121).Has(version)) Put(archive, "town_index", U16, wp->town->index);
		if (!version.IsOlderThan(122)) PutReference(archive, "town", wp->town);
		if (!version.IsOlderThan(12)) Put(archive, "town_number", version.IsOlderThan(89) ? U8 : U16, wp->town_number);
		if (version.IsOlderThan(84)) {
			// Before version 12 the number is part of the generated name: 2 gives 0xC200. From
			// then on town_number tells it, and 0 is enough here.
			const int64_t generated = version.IsOlderThan(12) ? 0xC000 | wp->town_number << 8 : 0;
			Put(archive, "name_id", STRING_ID,
				wp->custom_name.empty() ? generated : archive.NameNumber(wp->custom_name));
		} else {
			archive.Text("name", wp->custom_name);
		}
		Put(archive, "deleted", U8, wp->delete_counter);
		PutBuildDate(archive, wp->build_date);
		// Only the second place of the list is looked at; a waypoint without one tells an empty
		// specification.
		const StationSpecList spec = wp->spec_list.size() > 1 ? wp->spec_list[1] : StationSpecList();
		if (!version.IsOlderThan(3)) Put(archive, "localidx", U8, spec.localidx);
		if (!version.IsOlderThan(17)) Put(archive, "grfid", U32, spec.grfid);
		if (!version.IsOlderThan(101)) Put(archive, "owner", U8, wp->owner);
	}
}

/** Names had 32 bytes, and before version 37 a byte for each letter. */
void Names(Archive &to)
{
	constexpr size_t LENGTH = 32;
	OldArchive &archive = static_cast<OldArchive &>(to);
	unsigned index = 0;
	for (std::string name : archive.names) {
		if (archive.Version().IsOlderThan(37)) {
			std::string letters;
			// Each letter is cut down to one byte: é, which takes two in UTF-8, becomes 0xE9.
			for (const WChar c : Utf8View(name)) letters += static_cast<char>(c);
			name = letters;
		}
		// Pads with zeros or cuts. A name that fills all 32 bytes has no zero at its end.
		name.resize(LENGTH);
		// The index is the number that NameNumber has given, less 0x7800, so the names must stay
		// in their order.
		archive.SetArrayIndex(index++);
		for (const char c : name) Put(archive, "name", U8, c);
	}
}

// The first row with the right id and version counts, so their order matters: version 5.1 fits
// both rows of ORDR and gets PackedOrders, while 5.2 gets Orders. A null procedure is for versions
// without the chunk: not yet, as GLOG before 98, or no more, as PRIC from 126.
constexpr ChunkHandler OLD_CHUNKS[] = {
	{"GLOG", CH_RIFF, nullptr, Before(98)},
	{"MAPS", CH_RIFF, nullptr, Before(6)},
	{"MAPT", CH_RIFF, Tiles<&OldTile::type_height, U8>},
	{"MAPO", CH_RIFF, Tiles<&OldTile::m1, U8>},
	{"MAP2", CH_RIFF, Tiles<&OldTile::m2, U8>, Before(5)},
	{"MAP2", CH_RIFF, Tiles<&OldTile::m2, U16>, From(5)},
	{"M3LO", CH_RIFF, Tiles<&OldTile::m3, U8>},
	{"M3HI", CH_RIFF, Tiles<&OldTile::m4, U8>},
	{"MAP5", CH_RIFF, Tiles<&OldTile::m5, U8>},
	{"MAPE", CH_RIFF, PackedTiles, Before(42)},
	{"MAPE", CH_RIFF, Tiles<&OldTile::m6, U8>, From(42)},
	{"MAP7", CH_RIFF, Tiles<&OldTile::m7, U8>},
	{"NAME", CH_ARRAY, Names, Before(84)},
	{"NAME", CH_ARRAY, nullptr, From(84)},
	{"OPTS", CH_RIFF, nullptr, From(97)},
	{"CHKP", CH_ARRAY, Waypoints, Before(123)},
	{"ORDR", CH_RIFF, PackedOrders, Before(5, 2)},
	{"ORDR", CH_ARRAY, Orders, From(5)},
	{"ORDL", CH_ARRAY, nullptr, Before(105)},
	{"CAPY", CH_ARRAY, nullptr, Before(121)},
	{"PRIC", CH_RIFF, nullptr, From(126)},
	{"CAPR", CH_RIFF, nullptr, From(126)},
	{"EIDS", CH_ARRAY, nullptr, Before(95)},
	{"ENGS", CH_RIFF, nullptr, From(84)},
	{"STNS", CH_ARRAY, Stations, Before(123)},
	{"STNN", CH_ARRAY, nullptr, Before(123)},
	{"ROAD", CH_ARRAY, nullptr, Before(6)},
	{"AIPL", CH_ARRAY, nullptr, Before(107)},
	{"ANIT", CH_RIFF, AnimatedTiles, Before(80)},
	{"NGRF", CH_ARRAY, nullptr, Before(4)},
	{"GRPS", CH_ARRAY, nullptr, Before(60)},
	{"CAPA", CH_ARRAY, nullptr, Before(68)},
	{"ERNW", CH_ARRAY, nullptr, Before(19)},
};

} // namespace

const ChunkHandler *FindOldChunk(ChunkID id, const SavegameVersion &version)
{
	const auto *old = std::ranges::find_if(
		OLD_CHUNKS, [&](const ChunkHandler &chunk) { return chunk.id == id && chunk.versions.Has(version); });
	// Null is another answer than a row with a null procedure: it means that today's procedure
	// will do.
	return old != std::end(OLD_CHUNKS) ? old : nullptr;
}

bool IsOldWaypoint(StationID station)
{
	const Waypoint *wp = Waypoint::GetIfValid(station);
	// Buoys are waypoints too, but have a dock. Where no waypoint has this id the answer is false.
	return wp != nullptr && (wp->facilities & FACILITY_DOCK) == 0;
}

uint16_t GetOldWaypointNumber(StationID station)
{
	uint16_t number = 0;
	// Counts the rail waypoints with lower ids, so that no holes remain: those with ids 3 and 7
	// get 0 and 1 when there are no others.
	for (StationID before = 0; before < station; before++) number += IsOldWaypoint(before);
	return number;
}

uint16_t GetOldOrderPlace(OrderID order)
{
	const std::vector<const Order *> places = OrdersByPlace();
	// The empty places that end lists count too, just as PackedOrders writes them: after a first
	// list of two orders the next begins at 3. An order in no list gets the place after the last.
	const auto place = std::ranges::find(places, Order::Get(order));
	return static_cast<uint16_t>(place - places.begin());
}
