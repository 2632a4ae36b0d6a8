/**
 * Road stops: a bus or truck stop's tile, and who is in it.
 *
 * A bay stop has one entrance and two bays. Drive-through stops in line are one queue for each direction; invariant:
 * all stops of the line share its two entries, and only the northernmost one has the base bit.
 */
#pragma once

#include <memory>

#include "base/pool.h"
#include "grid/direction_type.h"
#include "grid/tile_type.h"
#include "station/station_type.h"

struct RoadStop;
struct RoadVehicle;

using RoadStopPool = Pool<RoadStop, RoadStopID, 32, 64000>;
extern RoadStopPool _roadstop_pool;

enum RoadStopStatus : uint8_t {
	ROADSTOP_BAY0_FREE = 0x01,
	ROADSTOP_BAY1_FREE = 0x02,
	ROADSTOP_BAYS_FREE = ROADSTOP_BAY0_FREE | ROADSTOP_BAY1_FREE,
	ROADSTOP_BASE = 0x40,          ///< the first of a line of drive-through stops
	ROADSTOP_ENTRANCE_BUSY = 0x80, ///< a vehicle is on its way in or out
};
DECLARE_ENUM_AS_BIT_SET(RoadStopStatus)

struct RoadStop : RoadStopPool::PoolItem<&_roadstop_pool> {
	/** One direction through a line of stops; lengths in sixteenths of a tile. */
	struct Entry {
		int length = 0;   ///< of the line
		int occupied = 0; ///< by vehicles

		bool operator==(const Entry &) const = default;

		void Enter(const RoadVehicle *rv);
		void Leave(const RoadVehicle *rv);
		/** Counts again, from the base stop; `side` is 1 for the east entry, 0 for the west, -1 to find out. */
		void Rebuild(const RoadStop *rs, int side = -1);
		/** Ends the program when the counts are wrong. */
		void CheckIntegrity(const RoadStop *rs) const;
	};

	TileIndex tile = INVALID_TILE;
	RoadStopStatus status = ROADSTOP_BAYS_FREE;
	RoadStop *next = nullptr;          ///< the station's next stop of the same type
	std::shared_ptr<Entry> east_entry; ///< drive-through: vehicles going north-east or south-east
	std::shared_ptr<Entry> west_entry; ///< drive-through: vehicles going south-west or north-west

	explicit RoadStop(TileIndex tile = INVALID_TILE) : tile(tile) {}

	bool HasFreeBay() const { return (this->status & ROADSTOP_BAYS_FREE) != 0; }
	bool IsFreeBay(unsigned bay) const { return (this->status & (ROADSTOP_BAY0_FREE << bay)) != 0; }
	bool IsEntranceBusy() const { return (this->status & ROADSTOP_ENTRANCE_BUSY) != 0; }
	/** The one of a vehicle that drives this way. */
	Entry *GetEntry(DiagDirection dir) const { return (dir < DIAGDIR_SW ? this->east_entry : this->west_entry).get(); }

	/** Lets a vehicle in; false when it must wait outside. */
	bool Enter(RoadVehicle *rv);
	void Leave(RoadVehicle *rv);

	/** Joins a new drive-through stop with those in line. */
	void MakeDriveThrough();
	/** Takes a drive-through stop out of its line and clears its tile. */
	void ClearDriveThrough();

	/** Whether a vehicle can stop here at all. */
	bool SuitsVehicle(const RoadVehicle *rv) const;
	/** The next stop of the station that a vehicle can use, or null. */
	RoadStop *GetNextRoadStop(const RoadVehicle *rv) const;

	/** The stop on a station tile; null when its station has none there. */
	static RoadStop *GetByTile(TileIndex tile, RoadStopType type);
	/** Whether a neighbouring tile continues a line of drive-through stops. */
	static bool IsDriveThroughRoadStopContinuation(TileIndex rs, TileIndex next);
};

void InitializeRoadStops();
