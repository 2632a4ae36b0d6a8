/**
 * Cargo on its way: units of one cargo with the same origin and age travel as a packet, and packets lie in lists.
 *
 * Each part of a vehicle and each cargo of a station has a list. Invariants: a packet is in at most one list, which
 * owns it, and holds at least one unit; a list's totals agree with its packets.
 */
#pragma once

#include <list>

#include "base/money.h"
#include "base/pool.h"
#include "cargo/cargo_type.h"
#include "grid/tile_type.h"
#include "station/station_type.h"

struct CargoPacket;
struct CargoPayment;

using CargoPacketID = uint32_t;
using CargoPacketPool = Pool<CargoPacket, CargoPacketID, 1024, 1'048'576, true>;
extern CargoPacketPool _cargopacket_pool;

struct CargoPacket : CargoPacketPool::PoolItem<&_cargopacket_pool> {
	static constexpr unsigned MAX_COUNT = 0xFFFF;
	static constexpr uint8_t MAX_DAYS_IN_TRANSIT = 0xFF;

	Money feeder_share = 0; ///< credited for earlier legs of the journey; the last one pays it back
	uint16_t count = 0;
	uint8_t days_in_transit = 0; ///< ageing periods; stops at 255
	SourceType source_type = ST_INDUSTRY;
	SourceID source_id = INVALID_SOURCE;
	StationID source_station = INVALID_STATION; ///< where it began its journey, while that exists
	TileIndex source_tile = 0;                  ///< the place of that station's sign; deliveries are paid from here
	TileIndex loaded_at_tile = 0;               ///< the same of the last station it was loaded at; 0 before the first

	CargoPacket() = default;
	/** New cargo at a station. */
	CargoPacket(
		StationID source_station, TileIndex source_tile, uint16_t count, SourceType source_type, SourceID source_id)
		: count(count),
		  source_type(source_type),
		  source_id(source_id),
		  source_station(source_station),
		  source_tile(source_tile)
	{
	}
	CargoPacket(uint16_t count, uint8_t days_in_transit, StationID source_station, TileIndex source_tile,
		TileIndex loaded_at_tile, Money feeder_share, SourceType source_type, SourceID source_id)
		: feeder_share(feeder_share),
		  count(count),
		  days_in_transit(days_in_transit),
		  source_type(source_type),
		  source_id(source_id),
		  source_station(source_station),
		  source_tile(source_tile),
		  loaded_at_tile(loaded_at_tile)
	{
	}

	/** Counts all lists again: a savegame tells only the packets. `saveload/` does it. */
	static void AfterLoad();
	/** An industry, town or headquarters is gone: its packets forget it. */
	static void InvalidateAllFrom(SourceType source_type, SourceID source_id);
	/** The same for a station. */
	static void InvalidateAllFrom(StationID station);
};

/** What happens to cargo that leaves a list. */
enum MoveToAction : uint8_t {
	MOVE_DELIVER,  ///< it is paid and gone
	MOVE_LOAD,     ///< into a vehicle, at the station whose sign stands on `data`
	MOVE_TRANSFER, ///< into a station, with credit for this leg
	MOVE_UNLOAD,   ///< just into another list
};

using CargoPacketList = std::list<CargoPacket *>;

/** What both kinds of lists share; Tinst is the kind. */
template <class Tinst>
class CargoList {
public:
	CargoList() = default;
	CargoList(const CargoList &) = delete;
	CargoList &operator=(const CargoList &) = delete;
	~CargoList()
	{
		for (CargoPacket *packet : this->packets) packet->Destroy();
	}

	/** In the order of their arrival. */
	const CargoPacketList *Packets() const { return &this->packets; }
	/** For savegames alone; after a change `InvalidateCache` counts anew. */
	CargoPacketList &SavedPackets() { return this->packets; }
	bool Empty() const { return this->count == 0; }
	/** Units of cargo. */
	unsigned Count() const { return this->count; }
	/** Where the first packet comes from. */
	StationID Source() const { return this->packets.empty() ? INVALID_STATION : this->packets.front()->source_station; }
	/** The average age. */
	unsigned DaysInTransit() const { return this->count == 0 ? 0 : this->cargo_days_in_transit / this->count; }

	/** Takes a packet, which may merge with an equal one and be gone. */
	void Append(CargoPacket *packet);
	/** Keeps the first units and drops the others. */
	void Truncate(unsigned max_remaining);
	/**
	 * Moves up to `max_move` units; true when some are left after the last one it looked at. `dest` is null for a
	 * delivery, whose `data` is the station: cargo from there stays. Deliveries and transfers need the payment.
	 * While there are as many packets as there can be, those that are too large stay where they are.
	 */
	template <class Tother>
	bool MoveTo(Tother *dest, unsigned max_move, MoveToAction action, CargoPayment *payment, unsigned data = 0);

	/** Counts the totals again. */
	void InvalidateCache();

protected:
	void AddToCache(const CargoPacket *packet)
	{
		this->count += packet->count;
		this->cargo_days_in_transit += packet->count * packet->days_in_transit;
	}
	void RemoveFromCache(const CargoPacket *packet)
	{
		this->count -= packet->count;
		this->cargo_days_in_transit -= packet->count * packet->days_in_transit;
	}

	void ClearCache() { this->count = this->cargo_days_in_transit = 0; }

	uint32_t count = 0;                 ///< cache: sum over the packets
	uint32_t cargo_days_in_transit = 0; ///< cache: sum of units times age
	CargoPacketList packets;

private:
	CargoPacket *Split(CargoPacket *packet, unsigned count);
	void DeliverPart(CargoPacket *packet, unsigned count, CargoPayment *payment);
};

class StationCargoList : public CargoList<StationCargoList> {
	friend class CargoList<StationCargoList>;

	/** Whether two packets can become one. */
	static bool AreMergable(const CargoPacket *a, const CargoPacket *b)
	{
		return a->source_tile == b->source_tile && a->days_in_transit == b->days_in_transit &&
			   a->source_type == b->source_type && a->source_id == b->source_id;
	}
};

class VehicleCargoList : public CargoList<VehicleCargoList> {
public:
	/** Sum of what earlier legs were credited. */
	Money FeederShare() const { return this->feeder_share; }
	/** All packets get a period older. */
	void AgeCargo();

private:
	friend class CargoList<VehicleCargoList>;

	void AddToCache(const CargoPacket *packet)
	{
		this->feeder_share += packet->feeder_share;
		CargoList::AddToCache(packet);
	}
	void RemoveFromCache(const CargoPacket *packet)
	{
		this->feeder_share -= packet->feeder_share;
		CargoList::RemoveFromCache(packet);
	}
	void ClearCache()
	{
		this->feeder_share = 0;
		CargoList::ClearCache();
	}
	static bool AreMergable(const CargoPacket *a, const CargoPacket *b)
	{
		return a->source_tile == b->source_tile && a->days_in_transit == b->days_in_transit &&
			   a->source_type == b->source_type && a->source_id == b->source_id &&
			   a->loaded_at_tile == b->loaded_at_tile;
	}

	Money feeder_share = 0; ///< cache
};

void InitializeCargoPackets();
