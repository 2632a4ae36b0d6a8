/**
 * What carrying cargo earns, and the record that gathers it while a vehicle unloads.
 */
#pragma once

#include <vector>

#include "base/money.h"
#include "base/pool.h"
#include "cargo/cargo_type.h"
#include "station/station_type.h"

struct CargoPacket;
struct CargoPayment;
struct Industry;
struct Vehicle;

using CargoPaymentID = uint32_t;
using CargoPaymentPool = Pool<CargoPayment, CargoPaymentID, 512, 64000>;
extern CargoPaymentPool _cargo_payment_pool;

/** What a vehicle earns at a station; it is paid out when the record is destroyed. */
struct CargoPayment : CargoPaymentPool::PoolItem<&_cargo_payment_pool> {
	Vehicle *front = nullptr; ///< the vehicle, which knows this record; its owner is paid
	Money route_profit = 0;   ///< for the company: all deliveries
	Money visual_profit = 0;  ///< for the vehicle: deliveries and transfers, less what earlier legs earned
	StationID current_station = INVALID_STATION; ///< where it unloads
	CargoID ct = INVALID_CARGO;                  ///< of the vehicle part that unloads now

	CargoPayment() = default;
	explicit CargoPayment(Vehicle *front);
	~CargoPayment();

	/** Credits a transfer, and returns what the cargo's next leg must share. */
	Money PayTransfer(const CargoPacket *packet, unsigned count);
	/** Hands units to the industries and the town around the station, and pays for them. */
	void PayFinalDelivery(const CargoPacket *packet, unsigned count);
};

/** The industries that received cargo since the last station was served. */
extern std::vector<Industry *> _cargo_delivery_destinations;

Money GetTransportedGoodsIncome(unsigned num_pieces, unsigned dist, uint8_t transit_days, CargoID cargo);
