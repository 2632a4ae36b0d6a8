/** Cargo: where each packet lies, who loads, and who is paid for it. */
#include "cargo/cargopacket.h"
#include "cargo/cargopayment.h"
#include "saveload/check.h"
#include "station/station.h"
#include "vehicle/vehicle.h"

/** A packet that lay in two lists would be destroyed with one of them, and the other would lead nowhere. */
static void CheckPackets()
{
	std::vector<bool> is_listed(CargoPacket::GetPoolSize());
	const auto check = [&is_listed](const CargoPacketList &packets) {
		for (const CargoPacket *packet : packets) {
			Require(!is_listed[packet->index], "Cargo that lies in two places");
			is_listed[packet->index] = true;
		}
	};
	for (const Vehicle *v : Vehicle::Iterate()) check(*v->cargo.Packets());
	for (const Station *st : Station::Iterate()) {
		for (const GoodsEntry &goods : st->goods) check(*goods.cargo.Packets());
	}
}

/** Stations keep what waits by cargo, so whatever can load must name one. */
static bool HasSoundCargo(const Vehicle *v)
{
	if (v->type >= VEH_COMPANY_END || v->cargo_type < NUM_CARGO) return true;
	return v->cargo_type == INVALID_CARGO && v->cargo_capacity == 0 && v->cargo.Packets()->empty();
}

void CheckLoadedCargo()
{
	CheckPackets();
	for (const Vehicle *v : Vehicle::Iterate()) Require(HasSoundCargo(v), "Invalid cargo of a vehicle");
	for (const Station *st : Station::Iterate()) {
		for (const Vehicle *v : st->loading_vehicles) {
			const bool loads_here =
				v->type < VEH_COMPANY_END && v->current_order.IsType(OT_LOADING) && v->last_station == st->index;
			Require(loads_here, "A station waits for a vehicle that is elsewhere");
		}
	}

	std::vector<bool> is_paid(Vehicle::GetPoolSize());
	for (const CargoPayment *payment : CargoPayment::Iterate()) {
		const Vehicle *front = payment->front;
		const bool is_sound = front != nullptr && front->type < VEH_COMPANY_END && !is_paid[front->index] &&
							  Station::IsValidID(front->last_station);
		Require(is_sound, "Invalid payment for cargo");
		is_paid[front->index] = true;
	}
}
