/** How cargo comes, goes, and gets older. */
#include "cargo/cargopacket.h"

#include "cargo/cargopayment.h"

// Moves cargo between lists and keeps each list's totals in step with its packets. Append takes a
// packet over, Truncate throws units away, and MoveTo carries units into another list or hands
// them to a CargoPayment. The base calls AddToCache, RemoveFromCache and ClearCache through Tinst,
// because a vehicle's list also sums up the feeder share. Split, DeliverPart and Truncate take a
// packet out of the totals before its count or share changes and add it again afterwards.
CargoPacketPool _cargopacket_pool("CargoPacket");

void InitializeCargoPackets() { _cargopacket_pool.CleanPool(); }

void CargoPacket::InvalidateAllFrom(SourceType source_type, SourceID source_id)
{
	for (CargoPacket *packet : CargoPacket::Iterate()) {
		if (packet->source_type == source_type && packet->source_id == source_id) packet->source_id = INVALID_SOURCE;
	}
}

void CargoPacket::InvalidateAllFrom(StationID station)
{
	for (CargoPacket *packet : CargoPacket::Iterate()) {
		if (packet->source_station == station) packet->source_station = INVALID_STATION;
	}
}

template <class Tinst>
void CargoList<Tinst>::InvalidateCache()
{
	Tinst *const list = static_cast<Tinst *>(this);
	list->ClearCache();
	for (const CargoPacket *packet : this->packets) list->AddToCache(packet);
}

template <class Tinst>
void CargoList<Tinst>::Append(CargoPacket *packet)
{
	// Counted before the search, which is right for both outcomes: packets that merge have equal
	// ages, so their joint count, age and share add up to the same totals.
	static_cast<Tinst *>(this)->AddToCache(packet);
	for (auto it = this->packets.rbegin(); it != this->packets.rend(); ++it) {
		CargoPacket *const other = *it;
		if (!Tinst::AreMergable(other, packet) || other->count + packet->count > CargoPacket::MAX_COUNT) continue;
		other->count += packet->count;
		other->feeder_share += packet->feeder_share;
		packet->Destroy();
		return;
	}
	this->packets.push_back(packet);
}

template <class Tinst>
void CargoList<Tinst>::Truncate(unsigned max_remaining)
{
	Tinst *const list = static_cast<Tinst *>(this);
	// With 60 units to keep, packets of 30, 50 and 20 become 30 and 30, and the third is
	// destroyed.
	for (auto it = this->packets.begin(); it != this->packets.end();) {
		CargoPacket *const packet = *it;
		if (max_remaining == 0) {
			list->RemoveFromCache(packet);
			packet->Destroy();
			it = this->packets.erase(it);
			continue;
		}
		if (packet->count > max_remaining) {
			list->RemoveFromCache(packet);
			packet->count = static_cast<uint16_t>(max_remaining);
			list->AddToCache(packet);
		}
		max_remaining -= packet->count;
		++it;
	}
}

/** Takes some units out of a packet that stays in its list, with their part of the feeder share. */
template <class Tinst>
CargoPacket *CargoList<Tinst>::Split(CargoPacket *packet, unsigned count)
{
	Tinst *const list = static_cast<Tinst *>(this);
	list->RemoveFromCache(packet);
	// Needs the count from before the reduction. Of 100 credited for 30 units, 10 units take 33
	// and 67 stay, so rounding loses nothing.
	const Money share = packet->feeder_share * count / packet->count;
	packet->feeder_share -= share;
	packet->count -= count;
	list->AddToCache(packet);
	return CargoPacket::Create(static_cast<uint16_t>(count), packet->days_in_transit, packet->source_station,
		packet->source_tile, packet->loaded_at_tile, share, packet->source_type, packet->source_id);
}

/** Delivers some units of a packet, which pay back all that the whole packet was credited. */
template <class Tinst>
void CargoList<Tinst>::DeliverPart(CargoPacket *packet, unsigned count, CargoPayment *payment)
{
	Tinst *const list = static_cast<Tinst *>(this);
	// Pays first, because the payment subtracts the packet's share. The share is then set to 0, so
	// that the remaining units do not pay it back again.
	payment->PayFinalDelivery(packet, count);
	list->RemoveFromCache(packet);
	packet->feeder_share = 0;
	packet->count -= count;
	list->AddToCache(packet);
}

template <class Tinst>
template <class Tother>
bool CargoList<Tinst>::MoveTo(
	Tother *dest, unsigned max_move, MoveToAction action, CargoPayment *payment, unsigned data)
{
	auto it = this->packets.begin();
	while (it != this->packets.end() && max_move > 0) {
		CargoPacket *packet = *it;
		const bool is_whole = packet->count <= max_move;
		// Only a split needs a new packet: whole packets just change lists, and a partial delivery
		// shrinks the packet in place.
		const bool stays =
			action == MOVE_DELIVER ? packet->source_station == data : !is_whole && !CargoPacket::CanAllocateItem();
		if (stays) {
			++it;
			continue;
		}

		const unsigned count = is_whole ? packet->count : max_move;
		max_move -= count;
		if (is_whole) {
			it = this->packets.erase(it);
			static_cast<Tinst *>(this)->RemoveFromCache(packet);
		} else if (action == MOVE_DELIVER) {
			this->DeliverPart(packet, count, payment);
			break;
		} else {
			packet = this->Split(packet, count);
		}

		switch (action) {
			case MOVE_DELIVER:
				payment->PayFinalDelivery(packet, count);
				packet->Destroy();
				// Goes on with the loop, past the Append: for a delivery dest is null and the
				// packet is gone.
				continue;
			case MOVE_LOAD: packet->loaded_at_tile = data; break;
			case MOVE_TRANSFER: packet->feeder_share += payment->PayTransfer(packet, count); break;
			case MOVE_UNLOAD: break;
		}
		dest->Append(packet);
	}
	return it != this->packets.end();
}

void VehicleCargoList::AgeCargo()
{
	for (CargoPacket *packet : this->packets) {
		// Without this stop the age would wrap to 0 while the cached sum went on growing.
		if (packet->days_in_transit == CargoPacket::MAX_DAYS_IN_TRANSIT) continue;
		packet->days_in_transit++;
		this->cargo_days_in_transit += packet->count;
	}
}

template class CargoList<StationCargoList>;
template class CargoList<VehicleCargoList>;

using Payment = CargoPayment *;
// The definitions stand here and not in the header, so each pair of lists that MoveTo serves needs
// its line.
template bool CargoList<StationCargoList>::MoveTo(VehicleCargoList *, unsigned, MoveToAction, Payment, unsigned);
template bool CargoList<VehicleCargoList>::MoveTo(StationCargoList *, unsigned, MoveToAction, Payment, unsigned);
template bool CargoList<VehicleCargoList>::MoveTo(VehicleCargoList *, unsigned, MoveToAction, Payment, unsigned);
