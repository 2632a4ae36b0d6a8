/**
 * Turns the values of fields back into what old versions meant by them.
 */
#include <algorithm>

#include "base/bitmath_func.h"
#include "cargo/subsidy.h"
#include "command/pause.h"
#include "company/company_base.h"
#include "company/economy.h"
#include "map/bridge_map.h"
#include "settings/game_settings.h"
#include "settings/setting_value.h"
#include "station/station.h"
#include "station/waypoint.h"
#include "support/old/archive.h"
#include "town/town.h"
#include "vehicle/air/aircraft.h"
#include "vehicle/engine.h"
#include "vehicle/road/roadveh.h"
#include "vehicle/train/train.h"

namespace {

constexpr Year FIRST_YEAR = 1920;
constexpr Date FIRST_DATE = 701265; ///< the first day of that year

/* Functions that give a field its old value. */
using TurnBack = int64_t (*)(const OldField &field, OldArchive &archive);

// Earlier years are held at 0 instead of going negative: 1950 turns into 30, 1900 into 0.
int64_t SinceFirstYear(const OldField &field, OldArchive &) { return std::max<int64_t>(field.value - FIRST_YEAR, 0); }
// Works as for years: day 701300 turns into 35, and what lies before the first day into 0.
int64_t SinceFirstDate(const OldField &field, OldArchive &) { return std::max<int64_t>(field.value - FIRST_DATE, 0); }
int64_t Nothing(const OldField &, OldArchive &) { return 0; }

/** Whoever had a name told its number in place of a text. */
template <class T, std::string T::*Name>
int64_t NameOf(const OldField &field, OldArchive &archive)
{
	// The object must exist, as it is fetched by the field's index without a check. With no name
	// of its own the field keeps its value, so a generated name's number passes unchanged.
	const std::string &name = T::Get(field.index)->*Name;
	return name.empty() ? field.value : archive.NameNumber(name);
}

const Vehicle *VehicleOf(const OldField &field) { return Vehicle::Get(field.index); }

/* Cargo had no packets. */

const CargoPacketList &PacketsOf(const OldField &field)
{
	// The list is returned by reference, so an empty one has to outlive the call; it stands in
	// where the index belongs to no station.
	static const CargoPacketList NONE;
	// The chunk decides what the index counts. Outside of VEHS it is taken for a station, and the
	// part number for the cargo's place among its goods.
	if (field.chunk == "VEHS") return *VehicleOf(field)->cargo.Packets();
	const Station *st = Station::GetIfValid(field.index);
	return st != nullptr ? *st->goods[field.part_number].cargo.Packets() : NONE;
}

// A single value had to do for the whole load, so the first packet speaks for the rest and what
// differs in later ones is lost. Without packets the value is that of a newly made packet, which
// keeps the field at its default.
template <auto Member>
int64_t OfFirstPacket(const OldField &field, OldArchive &)
{
	const CargoPacketList &packets = PacketsOf(field);
	return packets.empty() ? int64_t{CargoPacket().*Member} : int64_t{packets.front()->*Member};
}

// Amounts add up over the packets, and an empty list gives 0. The sum is 64 bits wide, so a caller
// with a narrower field has to limit it.
template <auto Member>
int64_t OfAllPackets(const OldField &field, OldArchive &)
{
	int64_t sum = 0;
	for (const CargoPacket *packet : PacketsOf(field)) sum += int64_t{packet->*Member};
	return sum;
}

// Two things share this number: the amount waiting in the low 12 bits and the acceptance in bit
// 15. The amount is cut to 4095 first, as a larger one would run into the bits above it. 5000
// waiting and accepted gives 4095 + 32768 = 36863; an index that is no station gives 0.
int64_t WaitingAndAcceptance(const OldField &field, OldArchive &archive)
{
	constexpr int64_t MOST = 0xFFF;
	const Station *st = Station::GetIfValid(field.index);
	const bool is_accepted = st != nullptr && st->goods[field.part_number].IsAccepted();
	return std::min(OfAllPackets<&CargoPacket::count>(field, archive), MOST) | is_accepted << 15;
}

/* Orders. */

OldOrder OrderOf(const OldField &field, OldArchive &archive)
{
	const Vehicle *v = VehicleOf(field);
	return TurnOrderBack(v->current_order, v->type, archive.Version());
}
int64_t OrderType(const OldField &field, OldArchive &archive)
{
	// Before 5 the flags sat above the type in the same number: type 1 with flags 4 gives 1 + 64 =
	// 65. This needs the upper four bits of the type to be free, which TurnOrderBack sees to for
	// versions before 93.
	const OldOrder order = OrderOf(field, archive);
	return archive.Version().IsOlderThan(5) ? order.type | order.flags << 4 : order.type;
}
int64_t OrderFlags(const OldField &field, OldArchive &archive) { return OrderOf(field, archive).flags; }
int64_t OrderDestination(const OldField &field, OldArchive &archive)
{
	// Vehicles from VEH_COMPANY_END on keep the value as it is, without a look at their order.
	return VehicleOf(field)->type < VEH_COMPANY_END ? OrderOf(field, archive).dest : field.value;
}
int64_t FirstOrder(const OldField &field, OldArchive &archive)
{
	// Numbers are told one higher, so that 0 can mean no orders: the order with index 0 turns into
	// 1. A list without a first order counts as none too.
	const OrderList *list = VehicleOf(field)->orders;
	if (list == nullptr || list->first == nullptr) return 0;
	return (archive.Version().IsOlderThan(5, 2) ? GetOldOrderPlace(list->first->index) : list->first->index) + 1;
}

/* Vehicles. */

int64_t TrainSubtype(const OldField &field, OldArchive &)
{
	// Vehicles that are no trains keep their value. The tests go from special to general, and 2 is
	// left for a part that is none of the three others.
	const Train *t = Train::From(VehicleOf(field));
	if (t == nullptr) return field.value;
	if (t->IsFrontEngine()) return 0;
	if (t->IsArticulatedPart()) return 1;
	return t->IsFreeWagon() ? 4 : 2;
}

int64_t ElectricTrainType(const OldField &field, OldArchive &)
{
	// The type just above plain rail falls together with it and the later ones move down by one,
	// in step with what RemoveElectricRail does to the tiles.
	return field.value > RAILTYPE_RAIL ? field.value - 1 : field.value;
}

/** Of trains and aircraft, which count other things while they don't load. */
int64_t LoadTicks(const OldField &field, OldArchive &)
{
	// The field had two uses: while loading it holds the load ticks, else the turn counter of an
	// aircraft or the wait ticks of a train. Other vehicles keep the load ticks throughout.
	const Vehicle *v = VehicleOf(field);
	if (v->current_order.IsType(OT_LOADING)) return field.value;
	if (const Aircraft *a = Aircraft::From(v)) return a->turn_counter;
	if (const Train *t = Train::From(v)) return t->wait_ticks;
	return field.value;
}

int64_t AircraftSpeed(const OldField &field, OldArchive &)
{
	// Multiplied before it is divided, as the other way round would lose small speeds: 320 gives
	// 3200 / 128 = 25, the rest being cut off. What is no normal aircraft keeps its value.
	const Aircraft *a = Aircraft::From(VehicleOf(field));
	return a != nullptr && a->IsNormalAircraft() ? field.value * 10 / 128 : field.value;
}

// The two highest states of a byte move down by four, 254 to 250 and 255 to 251.
int64_t DriveState(const OldField &field, OldArchive &) { return field.value >= 254 ? field.value - 4 : field.value; }
// Drops the eight bits of fraction: 1000 turns into 3. A loss is rounded away from zero, so -1
// stays -1.
int64_t Pounds(const OldField &field, OldArchive &) { return field.value >> 8; }

/** On a bridge they were on the tile below them. */
int64_t TileOnBridge(const OldField &field, OldArchive &)
{
	const Vehicle *v = VehicleOf(field);
	const Train *t = Train::From(v);
	const RoadVehicle *rv = RoadVehicle::From(v);
	// Tunnels use the same state as bridges, so the tile has to be asked as well. On a bridge the
	// vehicle's tile is an end of it, and the place below follows from the position.
	const bool is_inside =
		(t != nullptr && t->track_bits == TRACK_BIT_WORMHOLE) || (rv != nullptr && rv->drive_state == RVS_WORMHOLE);
	return is_inside && IsBridgeTile(v->tile) ? TileVirtXY(v->x_pos, v->y_pos) : field.value;
}

/* Places. */

int64_t MissingPlace(const OldField &field, OldArchive &archive)
{
	// No place was told as 0, but companies before version 4 had 0xFFFF for it. The chunk has to
	// be asked because stations share this function.
	if (field.value != INVALID_TILE) return field.value;
	return field.chunk == "PLYR" && archive.Version().IsOlderThan(4) ? 0xFFFF : 0;
}

/* Subsidies: an award told stations. */

int64_t SubsidyAge(const OldField &field, OldArchive &)
{
	// Turns time left into time passed, with an awarded subsidy counting on from 12: with 5 left
	// it is 7 before the award and 19 after it.
	return (Subsidy::Get(field.index)->IsAwarded() ? 24 : 12) - field.value;
}
int64_t SubsidyPlace(const OldField &field, OldArchive &)
{
	const Subsidy *s = Subsidy::Get(field.index);
	if (!s->IsAwarded()) return field.value;
	// The first station that belongs to the awarded company and to the town with this number is
	// taken, even if several fit. If none does, the result is INVALID_STATION.
	for (const Station *st : Station::Iterate()) {
		if (st->owner == s->awarded && st->town->index == field.value) return st->index;
	}
	return INVALID_STATION;
}

/* Money. */

/** Prices followed from the largest loan, which grew with them. */
uint64_t LoanWithFraction() { return _economy.price_inflation * _settings_game.difficulty.max_loan; }
// The product has 16 bits of fraction; this is the whole part, and OldLoanFraction gives the rest.
// A loan of 300000 at a factor of 65537 gives 300004 here and 37856 there.
int64_t OldLoan(const OldField &, OldArchive &) { return static_cast<int64_t>(LoanWithFraction() >> 16); }
int64_t OldLoanFraction(const OldField &, OldArchive &) { return LoanWithFraction() & 0xFFFF; }

/* Settings. */

int64_t Difficulty(const OldField &field, OldArchive &archive)
{
	// These are places in the settings table, which the field's number indexes directly. Moving
	// rows at its start means changing these numbers too.
	constexpr int MAX_LOAN = 4;
	constexpr int TOWNS = 2;
	constexpr int INDUSTRIES = 3;
	const SettingDesc &row = _settings[field.number];
	if (!row.IsCurrent()) return 0;
	const int64_t value = ReadSetting(row.address(&_settings_game), row);
	// Before 58 the scale of towns and industries lacked the lowest step: 3 is told as 2, while 0
	// and 1 both become 0.
	const bool began_with_low = archive.Version().IsOlderThan(58);
	if (field.number == MAX_LOAN) return value / 1000;
	if (field.number == TOWNS && began_with_low) return std::max<int64_t>(value - 1, 0);
	if (field.number == INDUSTRIES && began_with_low) return std::max<int64_t>(value - 1, 0);
	return value;
}

int64_t Currency(const OldField &field, OldArchive &)
{
	// The place in the list is the old number and the entry is the present one, so 12 turns into
	// 2. A currency that isn't listed becomes 0, so the order of the entries must stay.
	constexpr uint8_t CURRENCIES[] = {0, 1, 12, 8, 3, 10, 14, 19, 4, 5, 9, 11, 13, 6, 17, 16, 22, 21, 7, 15, 18, 2, 20};
	const auto *old = std::ranges::find(CURRENCIES, field.value);
	return old != std::end(CURRENCIES) ? old - std::begin(CURRENCIES) : 0;
}

int64_t TownLayout(const OldField &field, OldArchive &)
{
	// 0 told that towns build no roads, which moves the layouts up by one.
	return _settings_game.economy.allow_town_roads ? field.value + 1 : 0;
}

// One number now names the pathfinder of a kind of vehicle, where old versions had a switch for
// each choice. The field's own value is ignored; the switch is on if the setting equals Number.
template <uint8_t PathfinderSettings::*Pathfinder, int Number>
int64_t IsPathfinder(const OldField &, OldArchive &)
{
	return _settings_game.pf.*Pathfinder == Number;
}

int64_t EngineName(const OldField &field, OldArchive &archive)
{
	// The engine comes from the field's number and not its index, as the row for ENGS covers all
	// fields of the chunk. Without such an engine the name is 0.
	const Engine *e = Engine::GetIfValid(field.number);
	return e != nullptr ? archive.NameNumber(e->name) : 0;
}

// Chunk and field are compared as text, so a row with a name that no longer exists is passed over
// in silence and the field keeps its present value. Functions that fetch a vehicle fit only rows
// of VEHS, as the index means something else in other chunks.
constexpr struct {
	std::string_view chunk;
	std::string_view field; ///< empty for all
	VersionRange versions;
	TurnBack turn_back;
} CHANGES[] = {
	{"DATE", "_date", Before(31), SinceFirstDate},
	{"DATE", "_date_fract", Before(11, 1), [](const OldField &f, OldArchive &) { return f.value * 885; }},
	{"DATE", "_pause_mode", Before(119),
		[](const OldField &f, OldArchive &) { return (f.value & PM_PAUSED_NORMAL) != 0 ? int64_t{2} : 0; }},

	{"OPTS", "diff_custom", ALWAYS, Difficulty},
	{"OPTS", "locale.currency", Before(4, 2), Currency},
	{"PATS", "economy.town_layout", Before(113), TownLayout},
	{"PATS", "pf.zodi.rail_use_zodi", ALWAYS, IsPathfinder<&PathfinderSettings::pathfinder_for_trains, 2>},
	{"PATS", "pf.zodi.road_use_zodi", ALWAYS, IsPathfinder<&PathfinderSettings::pathfinder_for_roadvehs, 2>},
	{"PATS", "pf.zodi.ship_use_zodi", ALWAYS, IsPathfinder<&PathfinderSettings::pathfinder_for_ships, 2>},
	{"PATS", "pf.new_pathfinding_all", ALWAYS, IsPathfinder<&PathfinderSettings::pathfinder_for_ships, 1>},

	{"VEHS", "build_year", Before(31), SinceFirstYear},
	{"VEHS", "last_service_date", Before(31), SinceFirstDate},
	{"VEHS", "subtype", Before(17, 1), TrainSubtype},
	{"VEHS", "rail_type", Before(24), ElectricTrainType},
	{"VEHS", "tile", Before(42), TileOnBridge},
	{"VEHS", "speed", Before(50), AircraftSpeed},
	{"VEHS", "max_speed", Before(50), AircraftSpeed},
	{"VEHS", "drive_state", Before(69), DriveState},
	{"VEHS", "profit_this_year", Before(88), Pounds},
	{"VEHS", "profit_last_year", Before(88), Pounds},
	{"VEHS", "load_unload_ticks", Before(136), LoadTicks},
	{"VEHS", "current_order.type", ALWAYS, OrderType},
	{"VEHS", "current_order.flags", ALWAYS, OrderFlags},
	{"VEHS", "current_order.dest", ALWAYS, OrderDestination},
	{"VEHS", "first_order", ALWAYS, FirstOrder},
	{"VEHS", "next_shared", Before(5, 2), Nothing},
	{"VEHS", "_cargo_count", ALWAYS, OfAllPackets<&CargoPacket::count>},
	{"VEHS", "_cargo_days", ALWAYS, OfFirstPacket<&CargoPacket::days_in_transit>},
	{"VEHS", "_cargo_source", ALWAYS, OfFirstPacket<&CargoPacket::source_station>},
	{"VEHS", "_cargo_source_xy", ALWAYS, OfFirstPacket<&CargoPacket::source_tile>},
	{"VEHS", "_cargo_loaded_at_xy", ALWAYS, OfFirstPacket<&CargoPacket::loaded_at_tile>},
	{"VEHS", "_cargo_feeder_share", ALWAYS, OfAllPackets<&CargoPacket::feeder_share>},

	{"STNS", "_waiting_acceptance", ALWAYS, WaitingAndAcceptance},
	{"STNS", "_cargo_days", ALWAYS, OfFirstPacket<&CargoPacket::days_in_transit>},
	{"STNS", "_cargo_source", ALWAYS, OfFirstPacket<&CargoPacket::source_station>},
	{"STNS", "_cargo_source_xy", ALWAYS, OfFirstPacket<&CargoPacket::source_tile>},
	{"STNS", "_cargo_feeder_share", ALWAYS, OfAllPackets<&CargoPacket::feeder_share>},
	{"STNS", "default_name", Before(84), NameOf<BaseStation, &BaseStation::custom_name>},
	{"STNS", "train_area.tile", Before(106), MissingPlace},
	{"STNS", "airport_tile", Before(106), MissingPlace},
	{"STNS", "dock_tile", Before(106), MissingPlace},

	{"INDY", "last_production_year", Before(31), SinceFirstYear},
	{"ECMY", "old_max_loan_unrounded", ALWAYS, OldLoan},
	{"ECMY", "old_max_loan_fraction", ALWAYS, OldLoanFraction},
	{"SUBS", "remaining", Before(125), SubsidyAge},
	{"SUBS", "src", Before(125), SubsidyPlace},
	{"SUBS", "dst", Before(125), SubsidyPlace},
	{"ENGN", "intro_date", Before(31), SinceFirstDate},
	{"ENGS", "", ALWAYS, EngineName},
	{"CITY", "name_style", Before(84), NameOf<Town, &Town::custom_name>},
	{"PLYR", "name_id", Before(84), NameOf<Company, &Company::custom_name>},
	{"PLYR", "president_name_id", Before(84), NameOf<Company, &Company::custom_president_name>},
	{"PLYR", "founding_year", Before(31), SinceFirstYear},
	{"PLYR", "hq_tile", Before(106), MissingPlace},
};

/** What players shared, and what was a tram's or a jump, is lost. */
uint8_t OldOrderFlags(const Order &order)
{
	enum : uint8_t { TRANSFER = 1, UNLOAD = 2, FULL_LOAD = 4, NON_STOP = 8 };
	// In orders to depots the same bits mean other things. ONLY_SERVICE is a value made of both
	// other bits, so it can't be tested like a single flag.
	enum : uint8_t { IN_LIST = 2, HALT = 4, ONLY_SERVICE = 6 };
	const uint8_t non_stop = (order.GetNonStopType() & ONSF_NO_STOP_AT_INTERMEDIATE_STATIONS) != 0 ? NON_STOP : 0;
	if (order.IsType(OT_GOTO_DEPOT)) {
		// Halting wins over service, and both win over the mark for being in the list, as one of
		// the three can be told at a time. A non-stop order to halt gives 8 + 4 = 12.
		if ((order.GetDepotActionType() & ODAF_HALT) != 0) return non_stop | HALT;
		if ((order.GetDepotOrderType() & ODTF_SERVICE) != 0) return non_stop | ONLY_SERVICE;
		return non_stop | ((order.GetDepotOrderType() & ODTF_PART_OF_ORDERS) != 0 ? IN_LIST : 0);
	}
	if (!order.IsType(OT_GOTO_STATION) && !order.IsType(OT_LOADING)) return non_stop;
	const OrderUnloadFlags unload = order.GetUnloadType();
	const OrderLoadFlags load = order.GetLoadType();
	uint8_t flags = non_stop;
	if ((unload & OUF_TRANSFER) != 0) flags |= TRANSFER;
	// An order to load nothing is told as one to unload; together with a transfer that makes 1 + 2
	// = 3.
	if ((unload & OUF_UNLOAD) != 0 || load == OLF_NO_LOAD) flags |= UNLOAD;
	if ((load & OLF_FULL_LOAD) != 0) flags |= FULL_LOAD;
	return flags;
}

} // namespace

void TurnValueBack(OldField &field, OldArchive &archive)
{
	// The search goes on after a match, so if several rows fit a field, the later one gets the
	// value that the earlier one left.
	for (const auto &change : CHANGES) {
		if (field.chunk != change.chunk || (field.name != change.field && !change.field.empty())) continue;
		if (change.versions.Has(archive.Version())) field.value = change.turn_back(field, archive);
	}
}

OldOrder TurnOrderBack(const Order &order, VehicleType vehicle, const SavegameVersion &version)
{
	// Steps add up for older versions and change the copy, while the tests ask the order itself. A
	// waypoint order that became a station order is thus still seen as one to a waypoint further
	// down.
	OldOrder old = {order.type, order.flags, order.dest};
	if (version.IsOlderThan(123) && order.IsType(OT_GOTO_WAYPOINT)) {
		if (vehicle == VEH_SHIP) {
			// Ships keep the destination and go there as to a station; the others get the number
			// that MakeWaypointATrack writes into the tile. Just the low four bits change, as the
			// upper ones hold more than the type.
			SB(old.type, 0, 4, OT_GOTO_STATION);
		} else {
			old.dest = GetOldWaypointNumber(order.dest);
		}
	}
	if (version.IsOlderThan(117) && order.IsType(OT_GOTO_STATION)) SB(old.type, 4, 2, 0);
	if (version.IsOlderThan(93)) {
		// The flags are read from the untouched order, so clearing the upper bits of the copy
		// loses nothing that they need.
		old.flags = OldOrderFlags(order);
		SB(old.type, 4, 4, 0);
		// Comes last, as it replaces the whole order: flags and destination fall back to their
		// defaults, whatever was set above.
		if (order.IsType(OT_CONDITIONAL)) old = {.type = OT_DUMMY};
	}
	return old;
}
