/**
 * Orders and order lists in savegames.
 */
#include "saveload/chunk.h"
#include "saveload/description.h"
#include "vehicle/order.h"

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

SaveLoadTable GetOrderListDescription()
{
	static constexpr auto _orderlist_desc = FieldsOf<OrderList>(FIELD(first, REFERENCE));
	return _orderlist_desc;
}

static void ORDR(Archive &archive) { SlPool<Order>(archive, GetOrderDescription()); }
static void ORDL(Archive &archive) { SlPool<OrderList>(archive, GetOrderListDescription()); }

static constexpr ChunkHandler HANDLERS[] = {
	{"ORDR", CH_ARRAY, ORDR},
	{"ORDL", CH_ARRAY, ORDL},
};
const ChunkTable _order_chunk_handlers = HANDLERS;
