/*
 * Lets scripts read and change the orders of vehicles. A position is first turned into a place in
 * the list or into an `Order`, and the finders differ in what they make of `ORDER_CURRENT`. Flags
 * travel as one number that `GetFlags` packs and the small getters below it unpack, so both sides
 * have to agree on the bits. Changes are checked with `Require` and then sent as commands; the
 * orders themselves are never written here. Setting flags can take several commands, each given
 * after the one before has succeeded.
 */
#include "ai/api/ai_order.h"

#include <optional>

#include "ai/ai_storage.h"
#include "ai/api/ai_airport.h"
#include "ai/api/checks.h"
#include "ai/script_convert.h"
#include "catalogue/texts/error.h"
#include "command/command_func.h"
#include "station/depot.h"
#include "station/roadstop.h"
#include "station/station.h"
#include "station/station_func.h"
#include "station/station_map.h"
#include "station/waypoint.h"
#include "vehicle/order_cmd.h"
#include "vehicle/vehicle.h"
#include "vehicle/vehicle_cmd.h"

namespace {

// Two different texts of the game lead to `ERR_ORDER_TOO_MANY`, so a script can't tell from the
// error which limit it met.
constexpr ScriptMember MEMBERS[] = {
	CONSTRUCTOR(AIOrder),

	CONSTANT(AIOrder, AIOF_NONE),
	CONSTANT(AIOrder, AIOF_NON_STOP_INTERMEDIATE),
	CONSTANT(AIOrder, AIOF_NON_STOP_DESTINATION),
	CONSTANT(AIOrder, AIOF_UNLOAD),
	CONSTANT(AIOrder, AIOF_TRANSFER),
	CONSTANT(AIOrder, AIOF_NO_UNLOAD),
	CONSTANT(AIOrder, AIOF_FULL_LOAD),
	CONSTANT(AIOrder, AIOF_FULL_LOAD_ANY),
	CONSTANT(AIOrder, AIOF_NO_LOAD),
	CONSTANT(AIOrder, AIOF_SERVICE_IF_NEEDED),
	CONSTANT(AIOrder, AIOF_STOP_IN_DEPOT),
	CONSTANT(AIOrder, AIOF_GOTO_NEAREST_DEPOT),
	CONSTANT(AIOrder, AIOF_NON_STOP_FLAGS),
	CONSTANT(AIOrder, AIOF_UNLOAD_FLAGS),
	CONSTANT(AIOrder, AIOF_LOAD_FLAGS),
	CONSTANT(AIOrder, AIOF_DEPOT_FLAGS),
	CONSTANT(AIOrder, AIOF_INVALID),
	CONSTANT(AIOrder, OC_LOAD_PERCENTAGE),
	CONSTANT(AIOrder, OC_RELIABILITY),
	CONSTANT(AIOrder, OC_MAX_SPEED),
	CONSTANT(AIOrder, OC_AGE),
	CONSTANT(AIOrder, OC_REQUIRES_SERVICE),
	CONSTANT(AIOrder, OC_UNCONDITIONALLY),
	CONSTANT(AIOrder, OC_INVALID),
	CONSTANT(AIOrder, CF_EQUALS),
	CONSTANT(AIOrder, CF_NOT_EQUALS),
	CONSTANT(AIOrder, CF_LESS_THAN),
	CONSTANT(AIOrder, CF_LESS_EQUALS),
	CONSTANT(AIOrder, CF_MORE_THAN),
	CONSTANT(AIOrder, CF_MORE_EQUALS),
	CONSTANT(AIOrder, CF_IS_TRUE),
	CONSTANT(AIOrder, CF_IS_FALSE),
	CONSTANT(AIOrder, CF_INVALID),
	CONSTANT(AIOrder, ORDER_CURRENT),
	CONSTANT(AIOrder, ORDER_INVALID),
	CONSTANT(AIOrder, STOPLOCATION_NEAR),
	CONSTANT(AIOrder, STOPLOCATION_MIDDLE),
	CONSTANT(AIOrder, STOPLOCATION_FAR),
	CONSTANT(AIOrder, STOPLOCATION_INVALID),
	CONSTANT(AIOrder, ERR_ORDER_BASE),
	CONSTANT(AIOrder, ERR_ORDER_TOO_MANY),
	CONSTANT(AIOrder, ERR_ORDER_TOO_FAR_AWAY_FROM_PREVIOUS_DESTINATION),

	REFUSAL(TXT_ERROR_NO_ROOM_FOR_ORDERS, AIOrder::ERR_ORDER_TOO_MANY),
	REFUSAL(TXT_ERROR_TOO_MANY_ORDERS, AIOrder::ERR_ORDER_TOO_MANY),
	REFUSAL(TXT_ERROR_TOO_FAR_FROM_PREVIOUS_ORDER, AIOrder::ERR_ORDER_TOO_FAR_AWAY_FROM_PREVIOUS_DESTINATION),

	METHOD(AIOrder, IsValidVehicleOrder),
	METHOD(AIOrder, IsGotoStationOrder),
	METHOD(AIOrder, IsGotoDepotOrder),
	METHOD(AIOrder, IsGotoWaypointOrder),
	METHOD(AIOrder, IsConditionalOrder),
	METHOD(AIOrder, IsCurrentOrderPartOfOrderList),
	METHOD(AIOrder, ResolveOrderPosition),
	METHOD(AIOrder, AreOrderFlagsValid),
	METHOD(AIOrder, IsValidConditionalOrder),
	METHOD(AIOrder, GetOrderCount),
	METHOD(AIOrder, GetOrderDestination),
	METHOD(AIOrder, GetOrderFlags),
	METHOD(AIOrder, GetOrderJumpTo),
	METHOD(AIOrder, GetOrderCondition),
	METHOD(AIOrder, GetOrderCompareFunction),
	METHOD(AIOrder, GetOrderCompareValue),
	METHOD(AIOrder, GetStopLocation),
	METHOD(AIOrder, SetOrderJumpTo),
	METHOD(AIOrder, SetOrderCondition),
	METHOD(AIOrder, SetOrderCompareFunction),
	METHOD(AIOrder, SetOrderCompareValue),
	METHOD(AIOrder, SetStopLocation),
	METHOD(AIOrder, AppendOrder),
	METHOD(AIOrder, AppendConditionalOrder),
	METHOD(AIOrder, InsertOrder),
	METHOD(AIOrder, InsertConditionalOrder),
	METHOD(AIOrder, RemoveOrder),
	METHOD(AIOrder, SetOrderFlags),
	METHOD(AIOrder, MoveOrder),
	METHOD(AIOrder, SkipToOrder),
	METHOD(AIOrder, CopyOrders),
	METHOD(AIOrder, ShareOrders),
	METHOD(AIOrder, UnshareOrders),
};

/** The game counts speeds in orders in units of their own. */
constexpr int32_t SPEED_IN_ORDER = 10;
// Together the two constants make the factor 16 / 10: 50 in an order is 80 for a script.
constexpr int32_t SPEED_FOR_SCRIPTS = 16;

/** An order of the vehicle's list, also the current one; null when there is none. */
const Order *FindListed(VehicleID vehicle, int32_t position)
{
	// `ORDER_CURRENT` becomes the index that the vehicle has in its list, even while it is on its
	// way to a depot outside the list. An unknown vehicle also ends as `ORDER_INVALID`, so
	// `Vehicle::Get` is reached only for a known one.
	const int32_t place = AIOrder::ResolveOrderPosition(vehicle, position);
	return place != AIOrder::ORDER_INVALID ? Vehicle::Get(vehicle)->GetOrder(place) : nullptr;
}

/** The same, but what the vehicle follows now may be none of its list: it was sent to a depot. */
const Order *FindFollowed(VehicleID vehicle, int32_t position)
{
	const Vehicle *v = KnownVehicle(vehicle);
	if (v == nullptr) return nullptr;
	const Order &current = v->current_order;
	// Depot orders from the list carry `ODTF_PART_OF_ORDERS`, which `MakeDepotOrder` sets on each
	// order it makes. A depot order without it was given directly to the vehicle.
	const bool is_sent = current.IsType(OT_GOTO_DEPOT) && (current.GetDepotOrderType() & ODTF_PART_OF_ORDERS) == 0;
	// In the special case the result points into the vehicle itself, otherwise to an entry of the
	// list. `IsCurrentOrderPartOfOrderList` tells the two apart by that address, so returning a
	// copy here would break it.
	return position == AIOrder::ORDER_CURRENT && is_sent ? &current : FindListed(vehicle, position);
}

/** An order by its own number, which `ORDER_CURRENT` is not. */
const Order *FindNumbered(VehicleID vehicle, int32_t place)
{
	return place != AIOrder::ORDER_CURRENT ? FindListed(vehicle, place) : nullptr;
}

const Order *FindJump(VehicleID vehicle, int32_t position)
{
	// As `FindNumbered` turns `ORDER_CURRENT` down, a position that passes here is a real place in
	// the list. The setters for conditional orders rely on this when they put the position into a
	// command as it is.
	const Order *order = FindNumbered(vehicle, position);
	return order != nullptr && order->IsType(OT_CONDITIONAL) ? order : nullptr;
}

bool IsFollowedOfType(VehicleID vehicle, int32_t position, OrderType type)
{
	const Order *order = FindFollowed(vehicle, position);
	return order != nullptr && order->IsType(type);
}

/* ---- Where orders lead ---- */

/** What an order to a tile becomes; OT_NOTHING when nobody can be sent there. */
OrderType GetTypeOfOrder(TileIndex tile, int32_t flags)
{
	// This comes before the check of the tile, because the vehicle looks for the depot itself and
	// the tile may be anything, even `INVALID_TILE`.
	if ((flags & AIOrder::AIOF_GOTO_NEAREST_DEPOT) != 0) return OT_GOTO_DEPOT;
	if (!IsValidTile(tile)) return OT_NOTHING;
	if (IsRailDepotTile(tile) || IsRoadDepotTile(tile) || IsShipDepotTile(tile) || IsHangar(tile)) return OT_GOTO_DEPOT;
	if (IsRailWaypointTile(tile) || IsBuoyTile(tile)) return OT_GOTO_WAYPOINT;
	// Hangars, waypoints and buoys are tiles of type `MP_STATION` too. They have to be sorted out
	// above, or orders to them would become ordinary station orders.
	return IsTileType(tile, MP_STATION) ? OT_GOTO_STATION : OT_NOTHING;
}

TileIndex FindRailTile(const BaseStation *st)
{
	// The area is a rectangle around the rails and can hold tiles that aren't part of this
	// station, so its first corner isn't good enough. An area without a match gives
	// `INVALID_TILE`, which `FindTileOfWaypoint` uses to recognise a buoy.
	for (const TileIndex tile : st->train_area) {
		if (st->TileBelongsToRailStation(tile)) return tile;
	}
	return INVALID_TILE;
}

/** The first tile of an airport where aircraft come for passengers. */
TileIndex FindApron(const Station *st)
{
	const AirportSpec *spec = AirportSpec::Get(st->airport_type);
	for (const TileIndex tile : TileArea(st->airport_tile, spec->size_x, spec->size_y)) {
		// A hangar would be read as a depot by `GetTypeOfOrder`, so a station order must not be
		// described by such a tile.
		if (!IsHangar(tile)) return tile;
	}
	return INVALID_TILE;
}

TileIndex FindTileOfStation(const Station *st)
{
	// The first part that exists decides, in the order rails, dock, bus stop, truck stop, airport.
	// The vehicle plays no role: at a station with rails and an airport, the answer is a rail tile
	// for an aircraft as well.
	if (st->train_area.tile != INVALID_TILE) return FindRailTile(st);
	if (st->dock_tile != INVALID_TILE) return st->dock_tile;
	if (st->bus_stops != nullptr) return st->bus_stops->tile;
	if (st->truck_stops != nullptr) return st->truck_stops->tile;
	return st->airport_tile != INVALID_TILE ? FindApron(st) : INVALID_TILE;
}

TileIndex FindTileOfWaypoint(const Waypoint *wp)
{
	const TileIndex rails = FindRailTile(wp);
	return rails != INVALID_TILE ? rails : wp->sign_tile;
}

TileIndex FindTileOfDepot(const Vehicle *v, const Order *order)
{
	// Such an order has no fixed depot: `MakeDepotOrder` stores 0 as its destination, which must
	// not be looked up.
	if ((order->GetDepotActionType() & ODAF_NEAREST_DEPOT) != 0) return INVALID_TILE;
	// The destination of a depot order is the number of a depot, but for aircraft that of a
	// station. `MakeDepotOrder` makes the same distinction when it fills it in.
	if (v->type != VEH_AIRCRAFT) return Depot::Get(order->dest)->tile;
	return AIAirport::GetHangarOfAirport(Station::Get(order->dest)->airport_tile);
}

/* ---- Flags ---- */

int32_t GetFlags(const Order *order)
{
	const int32_t non_stop = order->GetNonStopType();
	switch (order->GetType()) {
		case OT_CONDITIONAL: return AIOrder::AIOF_INVALID;
		// Bits 0 and 1 hold the non-stop type, bits 2 to 4 the unload type and bits 5 to 7 the
		// load type. Types 1, 2 and 3 give 1 | 8 | 96 = 105, and `GetNonStop`, `GetUnload` and
		// `GetLoad` take 1, 2 and 3 out of it again.
		case OT_GOTO_STATION: return non_stop | order->GetUnloadType() << 2 | order->GetLoadType() << 5;
		case OT_GOTO_DEPOT: {
			const OrderDepotActionFlags action = order->GetDepotActionType();
			// Service on demand is kept in the type of the depot order and not in its action, so
			// both have to be read.
			const bool only_service = (order->GetDepotOrderType() & ODTF_SERVICE) != 0;
			return non_stop | (only_service ? AIOrder::AIOF_SERVICE_IF_NEEDED : 0) |
				   ((action & ODAF_HALT) != 0 ? AIOrder::AIOF_STOP_IN_DEPOT : 0) |
				   ((action & ODAF_NEAREST_DEPOT) != 0 ? AIOrder::AIOF_GOTO_NEAREST_DEPOT : 0);
		}
		default: return non_stop;
	}
}

OrderNonStopFlags GetNonStop(int32_t flags) { return static_cast<OrderNonStopFlags>(flags & 3); }
OrderUnloadFlags GetUnload(int32_t flags) { return static_cast<OrderUnloadFlags>(flags >> 2 & 7); }
OrderLoadFlags GetLoad(int32_t flags) { return static_cast<OrderLoadFlags>(flags >> 5 & 7); }

OrderDepotAction GetDepotAction(int32_t flags)
{
	// Stopping wins when both flags are set, though `AreOrderFlagsValid` refuses that pair before
	// an order is made or changed.
	if ((flags & AIOrder::AIOF_STOP_IN_DEPOT) != 0) return DA_STOP;
	return (flags & AIOrder::AIOF_SERVICE_IF_NEEDED) != 0 ? DA_SERVICE : DA_ALWAYS_GO;
}

Order MakeDepotOrder(const Vehicle *v, TileIndex depot, int32_t flags)
{
	// One wish is spread over two fields. Service on demand shows only in `type`, stopping only in
	// `action`, and a plain visit has neither mark. `GetFlags` puts them together again.
	const OrderDepotAction wish = GetDepotAction(flags);
	const OrderDepotTypeFlags type = wish == DA_SERVICE ? ODTF_PART_OF_ORDERS | ODTF_SERVICE : ODTF_PART_OF_ORDERS;
	const OrderDepotActionFlags action = wish == DA_STOP ? ODAF_HALT : ODAF_SERVICE_ONLY;
	Order order;
	if ((flags & AIOrder::AIOF_GOTO_NEAREST_DEPOT) != 0) {
		order.MakeGoToDepot(0, type, GetNonStop(flags), action | ODAF_NEAREST_DEPOT);
	} else {
		// For a vehicle other than an aircraft there has to be a depot on the tile. `InsertOrder`
		// makes sure of that, and that it suits the vehicle.
		const DestinationID id = v->type == VEH_AIRCRAFT ? GetStationIndex(depot) : Depot::GetByTile(depot)->index;
		order.MakeGoToDepot(id, type, GetNonStop(flags), action);
	}
	return order;
}

Order MakeOrder(const Vehicle *v, TileIndex destination, int32_t flags)
{
	// Expects a destination and flags that `AreOrderFlagsValid` has accepted. What is neither
	// depot nor waypoint is taken for a station below, so a tile that leads nowhere must not get
	// this far.
	const OrderType type = GetTypeOfOrder(destination, flags);
	if (type == OT_GOTO_DEPOT) return MakeDepotOrder(v, destination, flags);
	Order order;
	if (type == OT_GOTO_WAYPOINT) {
		order.MakeGoToWaypoint(GetStationIndex(destination));
	} else {
		order.MakeGoToStation(GetStationIndex(destination));
		order.SetUnloadType(GetUnload(flags));
		order.SetLoadType(GetLoad(flags));
		order.SetStopLocation(OSL_PLATFORM_FAR_END);
	}
	order.SetNonStopType(GetNonStop(flags));
	return order;
}

/* ---- Commands ---- */

bool Insert(VehicleID vehicle, int32_t place, const Order &order)
{
	// The cast would cut off a number that is too large or negative, so callers check the place
	// with `IsPlaceForOrder` first.
	const OrderToInsert what = {vehicle, static_cast<VehicleOrderID>(place), order.Pack()};
	return AIObject::DoCommand(0, what, CMD_INSERT_ORDER);
}

/** Whether an order can be inserted there: before one of the list, or behind the last one. */
bool IsPlaceForOrder(VehicleID vehicle, int32_t place)
{
	const Vehicle *v = KnownVehicle(vehicle);
	// The upper bound is excluded, hence the + 1: a vehicle with 3 orders accepts the places 0 to
	// 3, and 3 appends.
	return v != nullptr && IsInsideMM(place, 0, v->GetNumOrders() + 1);
}

/** The number that a new order gets: with `ORDER_CURRENT` that of the one that the vehicle follows now. */
int32_t GetPlaceToInsert(VehicleID vehicle, int32_t position)
{
	// Other positions are passed on unresolved, since `ResolveOrderPosition` would refuse the
	// place behind the last order, where inserting is allowed.
	return position == AIOrder::ORDER_CURRENT ? AIOrder::ResolveOrderPosition(vehicle, position) : position;
}

bool Clone(VehicleID vehicle, VehicleID source, CloneOptions option)
{
	return Require(KnownVehicle(vehicle) != nullptr && KnownVehicle(source) != nullptr) &&
		   AIObject::DoCommand(0, OrdersToClone{vehicle, source, option}, CMD_CLONE_ORDER);
}

OrderChange MakeChange(VehicleID vehicle, int32_t place, ModifyOrderFlags what, int32_t value)
{
	return {vehicle, static_cast<VehicleOrderID>(place), what, static_cast<uint16_t>(value)};
}

bool Change(VehicleID vehicle, int32_t place, ModifyOrderFlags what, int32_t value)
{
	return AIObject::DoCommand(0, MakeChange(vehicle, place, what, value), CMD_MODIFY_ORDER);
}

/** The next change on the way to the flags that a script wants; nothing when an order has them. */
std::optional<OrderChange> FindNextChange(VehicleID vehicle, int32_t place, const Order *order, int32_t flags)
{
	// The exclusive or leaves just the bits that have to change. From 105 to 9 they are 96, all of
	// them load bits, so the single change is `MOF_LOAD`. One group is handled per call, the
	// non-stop flags first, and `ChangeFlags` asks again for the next.
	const int32_t different = GetFlags(order) ^ flags;
	if ((different & AIOrder::AIOF_NON_STOP_FLAGS) != 0) {
		return MakeChange(vehicle, place, MOF_NON_STOP, GetNonStop(flags));
	}
	// The type is tested as well because loading and unloading belong to station orders alone,
	// just as the depot action further down belongs to depot orders.
	if (order->IsType(OT_GOTO_STATION) && (different & AIOrder::AIOF_UNLOAD_FLAGS) != 0) {
		return MakeChange(vehicle, place, MOF_UNLOAD, GetUnload(flags));
	}
	if (order->IsType(OT_GOTO_STATION) && (different & AIOrder::AIOF_LOAD_FLAGS) != 0) {
		return MakeChange(vehicle, place, MOF_LOAD, GetLoad(flags));
	}
	if (order->IsType(OT_GOTO_DEPOT) && (different & AIOrder::AIOF_DEPOT_FLAGS) != 0) {
		return MakeChange(vehicle, place, MOF_DEPOT_ACTION, GetDepotAction(flags));
	}
	return std::nullopt;
}

/** Whether changes can give an order these flags. None changes whether it leads to the nearest depot. */
bool CanGetFlags(VehicleID vehicle, int32_t place, const Order *order, int32_t flags)
{
	// For an order to the nearest depot the destination is `INVALID_TILE`. That still passes,
	// because the flag must then be in `flags` too, and `GetTypeOfOrder` looks at it before the
	// tile.
	return !order->IsType(OT_CONDITIONAL) && ((GetFlags(order) ^ flags) & AIOrder::AIOF_GOTO_NEAREST_DEPOT) == 0 &&
		   AIOrder::AreOrderFlagsValid(AIOrder::GetOrderDestination(vehicle, place), flags);
}

/** Gives one command after the other until an order has the flags. */
bool ChangeFlags(VehicleID vehicle, int32_t place, int32_t flags)
{
	// The order is looked up anew in each round, as a pointer kept from before a command might no
	// longer fit the list.
	const Order *order = FindListed(vehicle, place);
	if (!Require(order != nullptr && CanGetFlags(vehicle, place, order, flags))) return false;
	const std::optional<OrderChange> change = FindNextChange(vehicle, place, order, flags);
	if (!change) return true;
	// The callback goes on with the next difference only if the last command succeeded; a failure
	// ends the chain and leaves the earlier changes in place. It captures by value, so it doesn't
	// depend on the locals of this call. A station order can need three commands: non-stop, unload
	// and load.
	return AIObject::DoCommand(0, *change, CMD_MODIFY_ORDER,
		[=] { return AIObject::GetStorage().last_command_res && ChangeFlags(vehicle, place, flags); });
}

} // namespace

const ApiClass AIOrder::script_class("AIOrder", MEMBERS);

/* ---- What orders there are ---- */

int32_t AIOrder::GetOrderCount(VehicleID vehicle)
{
	const Vehicle *v = KnownVehicle(vehicle);
	// The -1 for an unknown vehicle is no place in a list, so `AppendOrder` can pass it on and
	// have it refused.
	return v != nullptr ? v->GetNumOrders() : -1;
}

int32_t AIOrder::ResolveOrderPosition(VehicleID vehicle, int32_t order_position)
{
	const Vehicle *v = KnownVehicle(vehicle);
	if (v == nullptr) return ORDER_INVALID;
	if (order_position == ORDER_CURRENT) return v->current_order_index;
	// With 3 orders, 0 to 2 come back unchanged and 3 gives `ORDER_INVALID`.
	return IsInsideMM(order_position, 0, v->GetNumOrders()) ? order_position : ORDER_INVALID;
}

bool AIOrder::IsValidVehicleOrder(VehicleID vehicle, int32_t order_position)
{
	return ResolveOrderPosition(vehicle, order_position) != ORDER_INVALID;
}

bool AIOrder::IsGotoStationOrder(VehicleID vehicle, int32_t order_position)
{
	return IsFollowedOfType(vehicle, order_position, OT_GOTO_STATION);
}

bool AIOrder::IsGotoDepotOrder(VehicleID vehicle, int32_t order_position)
{
	return IsFollowedOfType(vehicle, order_position, OT_GOTO_DEPOT);
}

bool AIOrder::IsGotoWaypointOrder(VehicleID vehicle, int32_t order_position)
{
	return IsFollowedOfType(vehicle, order_position, OT_GOTO_WAYPOINT);
}

bool AIOrder::IsConditionalOrder(VehicleID vehicle, int32_t order_position)
{
	return FindJump(vehicle, order_position) != nullptr;
}

bool AIOrder::IsCurrentOrderPartOfOrderList(VehicleID vehicle)
{
	// Covers an empty list as well as the -1 for an unknown vehicle, so the vehicle below is known
	// to exist.
	if (GetOrderCount(vehicle) <= 0) return false;
	return FindFollowed(vehicle, ORDER_CURRENT) != &Vehicle::Get(vehicle)->current_order;
}

/* ---- What they say ---- */

TileIndex AIOrder::GetOrderDestination(VehicleID vehicle, int32_t order_position)
{
	const Order *order = FindFollowed(vehicle, order_position);
	// A missing order is treated like one of type `OT_NOTHING`. Conditional orders end in the
	// default too, as they lead to another order and not to a tile.
	switch (order != nullptr ? order->GetType() : OT_NOTHING) {
		case OT_GOTO_STATION: return FindTileOfStation(Station::Get(order->dest));
		case OT_GOTO_WAYPOINT: return FindTileOfWaypoint(Waypoint::Get(order->dest));
		case OT_GOTO_DEPOT: return FindTileOfDepot(Vehicle::Get(vehicle), order);
		default: return INVALID_TILE;
	}
}

int32_t AIOrder::GetOrderFlags(VehicleID vehicle, int32_t order_position)
{
	const Order *order = FindFollowed(vehicle, order_position);
	return order != nullptr ? GetFlags(order) : AIOF_INVALID;
}

AIOrder::StopLocation AIOrder::GetStopLocation(VehicleID vehicle, int32_t order_position)
{
	const Order *order = FindFollowed(vehicle, order_position);
	// Stop locations have a meaning only for trains at stations. `SetStopLocation` uses this
	// answer as its whole test of vehicle and order.
	if (order == nullptr || !order->IsType(OT_GOTO_STATION) || Vehicle::Get(vehicle)->type != VEH_TRAIN) {
		return STOPLOCATION_INVALID;
	}
	return static_cast<StopLocation>(order->GetStopLocation());
}

int32_t AIOrder::GetOrderJumpTo(VehicleID vehicle, int32_t order_position)
{
	const Order *jump = FindJump(vehicle, order_position);
	return jump != nullptr ? jump->GetConditionSkipToOrder() : ORDER_INVALID;
}

AIOrder::OrderCondition AIOrder::GetOrderCondition(VehicleID vehicle, int32_t order_position)
{
	const Order *jump = FindJump(vehicle, order_position);
	return jump != nullptr ? static_cast<OrderCondition>(jump->GetConditionVariable()) : OC_INVALID;
}

AIOrder::CompareFunction AIOrder::GetOrderCompareFunction(VehicleID vehicle, int32_t order_position)
{
	const Order *jump = FindJump(vehicle, order_position);
	return jump != nullptr ? static_cast<CompareFunction>(jump->GetConditionComparator()) : CF_INVALID;
}

int32_t AIOrder::GetOrderCompareValue(VehicleID vehicle, int32_t order_position)
{
	const Order *jump = FindJump(vehicle, order_position);
	if (jump == nullptr) return -1;
	const int32_t value = jump->GetConditionValue();
	// Multiplying first keeps the precision, and the division rounds down: 50 becomes 80, and 51
	// becomes 81.
	return jump->GetConditionVariable() == OCV_MAX_SPEED ? value * SPEED_FOR_SCRIPTS / SPEED_IN_ORDER : value;
}

/* ---- What they can say ---- */

bool AIOrder::AreOrderFlagsValid(TileIndex destination, int32_t order_flags)
{
	const auto has_only = [=](int32_t allowed) { return (order_flags & ~allowed) == 0; };
	const auto has_any = [=](int32_t flags) { return (order_flags & flags) != 0; };
	// What is allowed depends on the type that destination and flags make together, so the same
	// flags can be valid for a station and not for a waypoint.
	switch (GetTypeOfOrder(destination, order_flags)) {
		case OT_GOTO_DEPOT:
			return has_only(AIOF_NON_STOP_FLAGS | AIOF_DEPOT_FLAGS) &&
				   !(has_any(AIOF_SERVICE_IF_NEEDED) && has_any(AIOF_STOP_IN_DEPOT));
		case OT_GOTO_WAYPOINT: return has_only(AIOF_NON_STOP_FLAGS);
		case OT_GOTO_STATION:
			// At most one way of unloading can be chosen. An order not to load can't be joined
			// with one not to unload, nor with waiting for a full load.
			return has_only(AIOF_NON_STOP_FLAGS | AIOF_UNLOAD_FLAGS | AIOF_LOAD_FLAGS) &&
				   CountBits(static_cast<uint32_t>(order_flags & AIOF_UNLOAD_FLAGS)) <= 1 &&
				   !(has_any(AIOF_NO_LOAD) && has_any(AIOF_NO_UNLOAD | AIOF_FULL_LOAD_ANY));
		default: return false;
	}
}

bool AIOrder::IsValidConditionalOrder(int32_t condition, int32_t compare)
{
	switch (condition) {
		case OC_LOAD_PERCENTAGE:
		case OC_RELIABILITY:
		case OC_MAX_SPEED:
		// The range stops before `CF_IS_TRUE`: numbers are compared with numbers, while the need
		// for service is only true or false. The setters below don't call this method; they check
		// one value at a time and not whether the pair fits.
		case OC_AGE: return IsInsideMM(compare, CF_EQUALS, CF_IS_TRUE);
		case OC_REQUIRES_SERVICE: return compare == CF_IS_TRUE || compare == CF_IS_FALSE;
		case OC_UNCONDITIONALLY: return true;
		default: return false;
	}
}

/* ---- New orders, and other ways through them ---- */

bool AIOrder::AppendOrder(VehicleID vehicle, TileIndex destination, int32_t order_flags)
{
	// The number of orders is also the place behind the last one.
	return InsertOrder(vehicle, GetOrderCount(vehicle), destination, order_flags);
}

bool AIOrder::InsertOrder(VehicleID vehicle, int32_t order_position, TileIndex destination, int32_t order_flags)
{
	const int32_t place = GetPlaceToInsert(vehicle, order_position);
	if (!Require(IsPlaceForOrder(vehicle, place) && AreOrderFlagsValid(destination, order_flags))) return false;
	const Vehicle *v = Vehicle::Get(vehicle);
	// `AreOrderFlagsValid` knows nothing of the vehicle, so a road depot would pass for a train
	// until here. The nearest depot needs no such test, as no tile is used for it.
	const bool finds_depot = (order_flags & AIOF_GOTO_NEAREST_DEPOT) != 0 || IsDepotOf(v->type, destination);
	if (!Require(finds_depot || GetTypeOfOrder(destination, order_flags) != OT_GOTO_DEPOT)) return false;
	return Insert(vehicle, place, MakeOrder(v, destination, order_flags));
}

bool AIOrder::AppendConditionalOrder(VehicleID vehicle, int32_t jump_to)
{
	return InsertConditionalOrder(vehicle, GetOrderCount(vehicle), jump_to);
}

bool AIOrder::InsertConditionalOrder(VehicleID vehicle, int32_t order_position, int32_t jump_to)
{
	const int32_t place = GetPlaceToInsert(vehicle, order_position);
	// The order to jump to must already be in the list, so a conditional order can't be the first
	// one. `ORDER_CURRENT` is accepted for the place but not for the target.
	if (!Require(IsPlaceForOrder(vehicle, place) && FindNumbered(vehicle, jump_to) != nullptr)) return false;
	Order order;
	order.MakeConditional(static_cast<VehicleOrderID>(jump_to));
	return Insert(vehicle, place, order);
}

bool AIOrder::RemoveOrder(VehicleID vehicle, int32_t order_position)
{
	// Resolving first lets `ORDER_CURRENT` through as a real number. A position that can't be
	// resolved stays `ORDER_INVALID`, for which `FindNumbered` finds nothing.
	const int32_t place = ResolveOrderPosition(vehicle, order_position);
	return Require(FindNumbered(vehicle, place) != nullptr) &&
		   DoCommand(0, OrderOfVehicle{vehicle, static_cast<VehicleOrderID>(place)}, CMD_DELETE_ORDER);
}

bool AIOrder::SkipToOrder(VehicleID vehicle, int32_t next_order)
{
	const int32_t place = ResolveOrderPosition(vehicle, next_order);
	return Require(FindNumbered(vehicle, place) != nullptr) &&
		   DoCommand(0, OrderOfVehicle{vehicle, static_cast<VehicleOrderID>(place)}, CMD_SKIP_TO_ORDER);
}

bool AIOrder::MoveOrder(VehicleID vehicle, int32_t order_position_move, int32_t order_position_target)
{
	// Both positions are resolved against the list as it is before the move.
	const int32_t from = ResolveOrderPosition(vehicle, order_position_move);
	const int32_t to = ResolveOrderPosition(vehicle, order_position_target);
	if (!Require(FindNumbered(vehicle, from) != nullptr && FindNumbered(vehicle, to) != nullptr)) return false;
	const OrderToMove what = {vehicle, static_cast<VehicleOrderID>(from), static_cast<VehicleOrderID>(to)};
	return DoCommand(0, what, CMD_MOVE_ORDER);
}

bool AIOrder::CopyOrders(VehicleID vehicle, VehicleID main_vehicle) { return Clone(vehicle, main_vehicle, CO_COPY); }
bool AIOrder::ShareOrders(VehicleID vehicle, VehicleID main_vehicle) { return Clone(vehicle, main_vehicle, CO_SHARE); }

bool AIOrder::UnshareOrders(VehicleID vehicle)
{
	// Leaving a shared list needs no second vehicle, so unlike in `Clone` only this one is checked
	// and the source keeps its default.
	return Require(KnownVehicle(vehicle) != nullptr) &&
		   DoCommand(0, OrdersToClone{.vehicle = vehicle, .option = CO_UNSHARE}, CMD_CLONE_ORDER);
}

/* ---- Changing what they say ---- */

bool AIOrder::SetOrderFlags(VehicleID vehicle, int32_t order_position, int32_t order_flags)
{
	// The position is resolved once, before the first command. If it is `ORDER_CURRENT` and the
	// vehicle goes on to its next order in between, the remaining commands still reach the same
	// order.
	return ChangeFlags(vehicle, ResolveOrderPosition(vehicle, order_position), order_flags);
}

bool AIOrder::SetStopLocation(VehicleID vehicle, int32_t order_position, int32_t stop_location)
{
	const bool stops = GetStopLocation(vehicle, order_position) != STOPLOCATION_INVALID;
	return Require(stops && IsInsideMM(stop_location, 0, OSL_END)) &&
		   Change(vehicle, order_position, MOF_STOP_LOCATION, stop_location);
}

bool AIOrder::SetOrderJumpTo(VehicleID vehicle, int32_t order_position, int32_t jump_to)
{
	// Both numbers are places in the same list; the target may be any order in it, conditional or
	// not.
	return Require(IsConditionalOrder(vehicle, order_position) && FindNumbered(vehicle, jump_to) != nullptr) &&
		   Change(vehicle, order_position, MOF_COND_DESTINATION, jump_to);
}

bool AIOrder::SetOrderCondition(VehicleID vehicle, int32_t order_position, int32_t condition)
{
	return Require(IsConditionalOrder(vehicle, order_position) && IsInsideMM(condition, 0, OCV_END)) &&
		   Change(vehicle, order_position, MOF_COND_VARIABLE, condition);
}

bool AIOrder::SetOrderCompareFunction(VehicleID vehicle, int32_t order_position, int32_t compare)
{
	return Require(IsConditionalOrder(vehicle, order_position) && IsInsideMM(compare, 0, OCC_END)) &&
		   Change(vehicle, order_position, MOF_COND_COMPARATOR, compare);
}

bool AIOrder::SetOrderCompareValue(VehicleID vehicle, int32_t order_position, int32_t value)
{
	constexpr int32_t END_OF_VALUES = 2048;
	const Order *jump = FindJump(vehicle, order_position);
	// The limit applies to the value as the script gives it, before any conversion, so 2047 is the
	// largest that passes.
	if (!Require(jump != nullptr && IsInsideMM(value, 0, END_OF_VALUES))) return false;
	// The reverse of `GetOrderCompareValue`, again rounded down: 80 is stored as 50, and so is 81.
	// The result is never larger than the value checked above.
	if (jump->GetConditionVariable() == OCV_MAX_SPEED) value = value * SPEED_IN_ORDER / SPEED_FOR_SCRIPTS;
	return Change(vehicle, order_position, MOF_COND_VALUE, value);
}
