/**
 * Orders and order lists in savegames.
 */
#include <map>

#include "saveload/chunk.h"
#include "saveload/description.h"
#include "saveload/old_orders.h"
#include "vehicle/vehicle.h"

using enum FileType;

SaveLoadTable GetOrderDescription()
{
	/* clang-format off */
	static constexpr auto _order_desc = FieldsOf<Order>(
		FIELD(type, U8),
		FIELD(flags, U8),
		FIELD(dest, U16),
		FIELD(next, REFERENCE),
		FIELD(refit_cargo, U8, 36),
		FIELD(refit_subtype, U8, 36),
		FIELD(wait_time, U16, 67),
		FIELD(travel_time, U16, 67),
		SKIPPED(10, 5, 35));
	/* clang-format on */
	return _order_desc;
}

static SaveLoadTable GetOrderListDescription()
{
	// The first order is enough, as the others follow by their own links.
	static constexpr auto _orderlist_desc = FieldsOf<OrderList>(FIELD(first, REFERENCE));
	return _orderlist_desc;
}

/* Old orders. */

static std::map<VehicleID, Order *> _old_first_orders;

// Without a list, the entry is made on first use and is null until someone sets it. References
// into a map stay valid while others are added, but not beyond `ForgetOldFirstOrders`.
Order *&OldFirstOrder(Vehicle *v) { return v->orders != nullptr ? v->orders->first : _old_first_orders[v->index]; }
void ForgetOldFirstOrders() { _old_first_orders.clear(); }

Order UnpackOldOrder(uint16_t packed)
{
	// Type, flags and destination get a byte each from bit 0, 8 and 16 on: 0x1234 becomes
	// 0x120304.
	Order order(GB(packed, 0, 4) | GB(packed, 4, 4) << 8 | GB(packed, 8, 8) << 16);
	// Only a zero ends the orders of a vehicle. Any other value without a type must keep its
	// place, or `PlaceOldOrder` would cut the chain there.
	if (order.IsType(OT_NOTHING) && packed != 0) order.MakeDummy();
	return order;
}

void PlaceOldOrder(unsigned place, const Order &order)
{
	if (order.IsType(OT_NOTHING)) return;
	Order *placed = Order::CreateAt(place);
	placed->AssignOrder(order);
	// Places must be filled in ascending order, since an order is linked only to one that is
	// already before it. After a free place a new chain begins.
	if (place > 0 && Order::IsValidID(place - 1)) Order::Get(place - 1)->next = placed;
}

/* Chunks. */

/** All places of orders, also the empty ones. */
static void OldORDR(Archive &archive)
{
	const bool is_short = archive.Version().IsOlderThan(5);
	std::vector<uint32_t> orders;
	SlNumbers(archive, "order", is_short ? U16 : U32, orders);
	unsigned place = 0;
	// The swap below turns 0x3412 into 0x1234, before anything is unpacked.
	for (uint32_t order : orders) {
		/* The first version wrote them as they lay in its memory. */
		if (archive.Version().major == 0) order = GB(order, 0, 8) << 8 | GB(order, 8, 8);
		// The place also advances for empty orders, which keeps the numbers and the gaps between
		// chains.
		PlaceOldOrder(place++, is_short ? UnpackOldOrder(static_cast<uint16_t>(order)) : Order(order));
	}
}

static void ORDR(Archive &archive) { SlPool<Order>(archive, GetOrderDescription()); }
static void ORDL(Archive &archive) { SlPool<OrderList>(archive, GetOrderListDescription()); }

// The two ranges of ORDR meet at 5.2 without overlapping, so a version has one reader for it.
static constexpr ChunkHandler HANDLERS[] = {
	{"ORDR", CH_RIFF, OldORDR, Before(5, 2)},
	{"ORDR", CH_ARRAY, ORDR, From(5, 2)},
	{"ORDL", CH_ARRAY, ORDL, From(105)},
};
const ChunkTable _order_chunk_handlers = HANDLERS;
