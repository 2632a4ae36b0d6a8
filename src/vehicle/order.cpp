/**
 * The order as a record: its kinds, the forms in which it travels, and where it leads.
 */
#include "vehicle/order.h"

#include "station/depot.h"
#include "station/station.h"
#include "vehicle/vehicle.h"

OrderPool _order_pool("Order");

// Unpacks the type from the lowest byte, the flags from the next and the destination from the
// upper half: 0x00050001 becomes type 1, flags 0 and destination 5. Refit and times are not part
// of the packed form.
Order::Order(uint32_t packed) : type(GB(packed, 0, 8)), flags(GB(packed, 8, 8)), dest(GB(packed, 16, 16)) {}

// Empties the order and cuts its link to the next one; refit and times are left as they are.
void Order::Free()
{
	this->type = OT_NOTHING;
	this->flags = 0;
	this->dest = 0;
	this->next = nullptr;
}

void Order::MakeGoToStation(StationID destination)
{
	this->type = OT_GOTO_STATION;
	this->flags = 0;
	this->dest = destination;
}

void Order::MakeGoToDepot(DestinationID destination, OrderDepotTypeFlags order, OrderNonStopFlags non_stop,
	OrderDepotActionFlags action, CargoID cargo, uint8_t subtype)
{
	this->type = OT_GOTO_DEPOT;
	// The flags are not cleared as a whole here, but filled in by the setters.
	this->SetNonStopType(non_stop);
	this->SetDepotOrderType(order);
	this->SetDepotActionType(action);
	this->dest = destination;
	this->SetRefit(cargo, subtype);
}

void Order::MakeGoToWaypoint(StationID destination)
{
	this->type = OT_GOTO_WAYPOINT;
	this->flags = 0;
	this->dest = destination;
}

void Order::MakeLoading(bool ordered)
{
	this->type = OT_LOADING;
	// An ordered stop keeps the flags of the station order, so its load and unload rules still
	// hold during loading. An unplanned stop has none to follow.
	if (!ordered) this->flags = 0;
}

void Order::MakeLeaveStation()
{
	this->type = OT_LEAVESTATION;
	this->flags = 0;
}

void Order::MakeDummy()
{
	this->type = OT_DUMMY;
	this->flags = 0;
}

void Order::MakeConditional(VehicleOrderID order)
{
	this->type = OT_CONDITIONAL;
	// The flags hold the number of an order here, so the readers of load or depot flags make no
	// sense for this type.
	this->flags = order;
	this->dest = 0;
}

void Order::SetRefit(CargoID cargo, uint8_t subtype)
{
	this->refit_cargo = cargo;
	this->refit_subtype = subtype;
}

bool Order::HasSoundCondition() const
{
	// Relies on the comparators for yes or no standing last in their enum.
	const bool asks_yes_or_no = this->GetConditionComparator() >= OCC_IS_TRUE;
	switch (this->GetConditionVariable()) {
		case OCV_LOAD_PERCENTAGE:
		// Both are percentages, so a value of 120 is refused here, while a maximum speed of 120
		// passes.
		case OCV_RELIABILITY: return !asks_yes_or_no && this->GetConditionValue() <= 100;
		case OCV_MAX_SPEED:
		case OCV_AGE: return !asks_yes_or_no;
		case OCV_REQUIRES_SERVICE: return asks_yes_or_no;
		case OCV_UNCONDITIONALLY: return this->GetConditionComparator() == OCC_EQUALS && this->GetConditionValue() == 0;
		default: return false;
	}
}

// Copies the content but not the link to the next order, so this one keeps its place in its own
// list.
void Order::AssignOrder(const Order &other)
{
	this->type = other.type;
	this->flags = other.flags;
	this->dest = other.dest;
	this->refit_cargo = other.refit_cargo;
	this->refit_subtype = other.refit_subtype;
	this->wait_time = other.wait_time;
	this->travel_time = other.travel_time;
}

bool Order::Equals(const Order &other) const
{
	/* On the way to the nearest depot, the copy that a vehicle follows names the one that was found. */
	const int actions = this->GetDepotActionType() | other.GetDepotActionType();
	if (this->IsType(OT_GOTO_DEPOT) && this->type == other.type && (actions & ODAF_NEAREST_DEPOT) != 0) {
		// The XOR leaves the bits that differ, and the mask drops the one for the nearest depot.
		// The destination is ignored; otherwise the vehicle's copy would look like a new order as
		// soon as a depot was found.
		return ((this->flags ^ other.flags) & ~(ODAF_NEAREST_DEPOT << 4)) == 0;
	}
	return this->Pack() == other.Pack();
}

// Packs an order into 16 bits: the type at the bottom, switches in bits 5 to 7, the destination in
// the upper byte. Bit 6 means full load for stations and loading, but an order outside the list
// for depots. Only the low eight bits of a destination fit, so 300 becomes 44.
uint16_t Order::MapOldOrder() const
{
	const bool full_load = (this->GetLoadType() & OLF_FULL_LOAD) != 0;
	uint16_t old = this->GetType();
	switch (this->GetType()) {
		case OT_GOTO_STATION:
			if ((this->GetUnloadType() & OUF_UNLOAD) != 0) SetBit(old, 5);
			if (full_load) SetBit(old, 6);
			if ((this->GetNonStopType() & ONSF_NO_STOP_AT_INTERMEDIATE_STATIONS) != 0) SetBit(old, 7);
			SB(old, 8, 8, GB(this->dest, 0, 8));
			break;
		case OT_GOTO_DEPOT:
			if ((this->GetDepotOrderType() & ODTF_PART_OF_ORDERS) == 0) SetBit(old, 6);
			SetBit(old, 7);
			SB(old, 8, 8, GB(this->dest, 0, 8));
			break;
		case OT_LOADING:
			if (full_load) SetBit(old, 6);
			break;
		default: break;
	}
	return old;
}

TileIndex Order::GetLocation(const Vehicle *v) const
{
	switch (this->GetType()) {
		case OT_GOTO_STATION:
		case OT_GOTO_WAYPOINT: return BaseStation::Get(this->dest)->sign_tile;
		case OT_GOTO_DEPOT:
			// The destination names no particular depot yet, so it must not be looked up.
			if ((this->GetDepotActionType() & ODAF_NEAREST_DEPOT) != 0) return INVALID_TILE;
			// Aircraft orders name the station that has the hangar, not a depot, so the number
			// belongs to another pool.
			return v->type == VEH_AIRCRAFT ? Station::Get(this->dest)->sign_tile : Depot::Get(this->dest)->tile;
		default: return INVALID_TILE;
	}
}

// A depot visit outside the order list passes all stations, and the station visited last is not
// served twice in a row. After that, the non-stop flag that fits decides: one for the order's own
// destination, another for stations on the way.
bool Order::ShouldStopAtStation(const Vehicle *v, StationID station) const
{
	if (this->IsType(OT_GOTO_DEPOT) && (this->GetDepotOrderType() & ODTF_PART_OF_ORDERS) == 0) return false;
	if (station == v->last_station) return false;
	const bool is_destination = this->IsType(OT_GOTO_STATION) && this->dest == station;
	const auto passes = is_destination ? ONSF_NO_STOP_AT_DESTINATION : ONSF_NO_STOP_AT_INTERMEDIATE_STATIONS;
	return (this->GetNonStopType() & passes) == 0;
}
