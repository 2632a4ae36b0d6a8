/** How the parameters of vehicle commands travel. */
#include "base/bitmath_func.h"
#include "vehicle/vehicle_cmd.h"

// Carries the fields of vehicle commands in two 32-bit words, p1 and p2. Each Pack puts fields at
// fixed bits and the Unpack of the same type reads them there, so a change to one side needs the
// same change on the other. GetVehicle turns numbers that are too large into INVALID_VEHICLE, so
// they can't come out as the index of another vehicle. GetListKind cuts the list kind out of p2
// where it lies, without shifting.
static VehicleID GetVehicle(uint32_t p1) { return p1 < INVALID_VEHICLE ? p1 : INVALID_VEHICLE; }
static VehicleListKind GetListKind(uint32_t p2) { return static_cast<VehicleListKind>(p2 & VLK_MASK); }

VehicleToBuild VehicleToBuild::Unpack(uint32_t p1, uint32_t p2)
{
	// The flag sits in bit 1, which is why Pack writes 2 and not 1.
	return {.engine = static_cast<EngineID>(GB(p1, 0, 16)), .leave_wagons = HasBit(p2, 1)};
}
CommandParameters VehicleToBuild::Pack() const { return {this->engine, this->leave_wagons ? 2u : 0u}; }

VehicleToSell VehicleToSell::Unpack(uint32_t p1, uint32_t p2)
{
	return {.vehicle = GetVehicle(p1), .with_rest = HasBit(p2, 0)};
}
CommandParameters VehicleToSell::Pack() const { return {this->vehicle, this->with_rest}; }

VehicleRefit VehicleRefit::Unpack(uint32_t p1, uint32_t p2)
{
	return {.vehicle = GetVehicle(p1),
		.cargo = static_cast<CargoID>(GB(p2, 0, 8)),
		.subtype = static_cast<uint8_t>(GB(p2, 8, 8)),
		.only_this = HasBit(p2, 16)};
}
CommandParameters VehicleRefit::Pack() const
{
	// Cargo 3 with subtype 2 and only_this gives 3 + 512 + 65536 = 66051.
	return {this->vehicle, static_cast<uint32_t>(this->cargo | this->subtype << 8 | this->only_this << 16)};
}

VehicleToDepot VehicleToDepot::Unpack(uint32_t p1, uint32_t p2)
{
	// The id stays unchecked here because it may also be the id of a list. The command has just
	// four bits, so a new DepotCommand flag must fit below 16 and the list kind must stay clear of
	// them.
	return {.id = p1, .command = static_cast<DepotCommand>(GB(p2, 0, 4)), .list_kind = GetListKind(p2)};
}
CommandParameters VehicleToDepot::Pack() const
{
	return {this->id, static_cast<uint32_t>(this->command | this->list_kind)};
}

VehicleToStartStop VehicleToStartStop::Unpack(uint32_t p1, uint32_t p2)
{
	return {.vehicle = GetVehicle(p1), .ask_addon = HasBit(p2, 0)};
}
CommandParameters VehicleToStartStop::Pack() const { return {this->vehicle, this->ask_addon}; }

VehiclesToStartStop VehiclesToStartStop::Unpack(uint32_t p1, uint32_t p2)
{
	return {.type = static_cast<VehicleType>(GB(p2, 0, 3)),
		.start = HasBit(p2, 5),
		.from_list = HasBit(p2, 6),
		.list_kind = GetListKind(p2),
		.list_id = p1};
}
CommandParameters VehiclesToStartStop::Pack() const
{
	// Type 1 with both flags set gives 1 + 32 + 64 = 97, to which the list kind is added in its
	// own bits.
	const unsigned p2 = this->type | this->start << 5 | this->from_list << 6 | this->list_kind;
	return {this->list_id, p2};
}

VehicleToClone VehicleToClone::Unpack(uint32_t p1, uint32_t p2)
{
	return {.vehicle = GetVehicle(p1), .share_orders = HasBit(p2, 0)};
}
CommandParameters VehicleToClone::Pack() const { return {this->vehicle, this->share_orders}; }
