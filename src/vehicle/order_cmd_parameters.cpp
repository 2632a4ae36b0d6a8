/** How the parameters of the commands for orders and timetables travel. */
#include "base/bitmath_func.h"
#include "vehicle/order_cmd.h"

/* Most have a vehicle in the low half of p1 and an order's place above it. */
static VehicleID GetVehicle(uint32_t p1) { return GB(p1, 0, 16); }
// The place takes bits 16 to 23, which leaves the bits from 24 upwards free for flags such as
// those of TimetableChange.
static VehicleOrderID GetPlace(uint32_t p1) { return GB(p1, 16, 8); }
// Reverse of GetVehicle and GetPlace: vehicle 5 at place 2 gives 5 + 2 * 65536 = 131077.
static uint32_t Pack(VehicleID vehicle, VehicleOrderID place) { return vehicle | place << 16; }

OrderOfVehicle OrderOfVehicle::Unpack(uint32_t p1, uint32_t p2)
{
	// This command keeps the place in the low byte of p2 instead of in p1, so GetPlace would not
	// find it.
	return {.vehicle = GetVehicle(p1), .place = static_cast<VehicleOrderID>(GB(p2, 0, 8))};
}
CommandParameters OrderOfVehicle::Pack() const { return {this->vehicle, this->place}; }

OrderToInsert OrderToInsert::Unpack(uint32_t p1, uint32_t p2)
{
	return {.vehicle = GetVehicle(p1), .place = GetPlace(p1), .order = p2};
}
// The `::` reaches the free function, which the member of the same name hides here.
CommandParameters OrderToInsert::Pack() const { return {::Pack(this->vehicle, this->place), this->order}; }

OrderChange OrderChange::Unpack(uint32_t p1, uint32_t p2)
{
	// `what` has four bits and `value` the eleven above them: 83 is 5 * 16 + 3, so `what` is 3 and
	// `value` is 5. A value above 2047 would lose its upper bits on the way.
	return {.vehicle = GetVehicle(p1),
		.place = GetPlace(p1),
		.what = static_cast<ModifyOrderFlags>(GB(p2, 0, 4)),
		.value = static_cast<uint16_t>(GB(p2, 4, 11))};
}
CommandParameters OrderChange::Pack() const
{
	return {::Pack(this->vehicle, this->place), static_cast<uint32_t>(this->what | this->value << 4)};
}

OrderToMove OrderToMove::Unpack(uint32_t p1, uint32_t p2)
{
	return {.vehicle = GetVehicle(p1),
		.from = static_cast<VehicleOrderID>(GB(p2, 0, 8)),
		.to = static_cast<VehicleOrderID>(GB(p2, 16, 8))};
}
CommandParameters OrderToMove::Pack() const
{
	return {this->vehicle, static_cast<uint32_t>(this->from | this->to << 16)};
}

OrderRefit OrderRefit::Unpack(uint32_t p1, uint32_t p2)
{
	return {.vehicle = GetVehicle(p1),
		.place = static_cast<VehicleOrderID>(GB(p2, 16, 8)),
		.cargo = static_cast<CargoID>(GB(p2, 0, 8)),
		.subtype = static_cast<uint8_t>(GB(p2, 8, 8))};
}
CommandParameters OrderRefit::Pack() const
{
	// Cargo 2, subtype 1 and place 3 become 2 + 256 + 196608 = 196866.
	return {this->vehicle, static_cast<uint32_t>(this->cargo | this->subtype << 8 | this->place << 16)};
}

OrdersToClone OrdersToClone::Unpack(uint32_t p1, uint32_t p2)
{
	// An option out of range turns into CO_END, so that no number beyond the enumeration gets into
	// the command.
	return {.vehicle = GetVehicle(p1),
		.source = static_cast<VehicleID>(GB(p1, 16, 16)),
		.option = p2 < CO_END ? static_cast<CloneOptions>(p2) : CO_END};
}
CommandParameters OrdersToClone::Pack() const
{
	return {static_cast<uint32_t>(this->source) << 16 | this->vehicle, this->option};
}

OrderIndexToRestore OrderIndexToRestore::Unpack(uint32_t p1, uint32_t p2)
{
	return {.vehicle = GetVehicle(p1),
		.place = static_cast<VehicleOrderID>(GB(p2, 0, 8)),
		.service_interval = static_cast<uint16_t>(GB(p2, 16, 16))};
}
CommandParameters OrderIndexToRestore::Pack() const
{
	return {this->vehicle, static_cast<uint32_t>(this->service_interval) << 16 | this->place};
}

TimetableChange TimetableChange::Unpack(uint32_t p1, uint32_t p2)
{
	TimetableChange change{.vehicle = GetVehicle(p1), .place = GetPlace(p1)};
	const uint16_t low = GB(p2, 0, 16);
	// Bit 25 says that both times change and is tested first, so it wins over bit 24. `times` then
	// keeps the value that the type starts with.
	if (HasBit(p1, 25)) {
		change.travel_time = low;
		change.wait_time = GB(p2, 16, 16);
	} else if (HasBit(p1, 24)) {
		change.times = TRAVEL_TIME;
		change.travel_time = low;
	} else {
		change.times = WAIT_TIME;
		change.wait_time = low;
	}
	return change;
}
CommandParameters TimetableChange::Pack() const
{
	// When both times change they share p2: a wait of 10 and a travel time of 300 give 10 * 65536
	// + 300 = 655660.
	const uint32_t order = ::Pack(this->vehicle, this->place);
	switch (this->times) {
		case WAIT_TIME: return {order, this->wait_time};
		case TRAVEL_TIME: return {order | 1 << 24, this->travel_time};
		default: return {order | 1 << 25, static_cast<uint32_t>(this->wait_time) << 16 | this->travel_time};
	}
}

TimetableAutofill TimetableAutofill::Unpack(uint32_t p1, uint32_t p2)
{
	return {.vehicle = GetVehicle(p1), .fill = HasBit(p2, 0), .keep_wait_times = HasBit(p2, 1)};
}
CommandParameters TimetableAutofill::Pack() const
{
	// Bit 0 is `fill` and bit 1 is `keep_wait_times`, so both together give 3.
	return {this->vehicle, static_cast<uint32_t>(this->fill | this->keep_wait_times << 1)};
}

TimetableStart TimetableStart::Unpack(uint32_t p1, uint32_t p2)
{
	return {.vehicle = GetVehicle(p1), .date = static_cast<Date>(p2)};
}
CommandParameters TimetableStart::Pack() const { return {this->vehicle, static_cast<uint32_t>(this->date)}; }
