/**
 * Buses, lorries and trams.
 *
 * Invariant: the drive state names the path inside the tile that a part follows, and the frame its place on it; the
 * other parts drive where the front drove before.
 */
#pragma once

#include "road/road_type.h"
#include "vehicle/vehicle.h"

/** Vehicle::subtype. */
enum RoadVehicleSubtype : uint8_t {
	RVST_FRONT = 0,
	RVST_ARTICULATED_PART = 1,
};

/** RoadVehicle::drive_state: a trackdir, perhaps with one of these bits, or one of the two states behind them. */
enum RoadVehicleState : uint8_t {
	RVS_TRACKDIR_MASK = 0x0F,
	RVS_STRAIGHT_MASK = 0x09,     ///< leaves the straight trackdir in a drive-through stop
	RVS_SECOND_BAY = 0x02,        ///< with RVS_IN_ROAD_STOP
	RVS_IN_ROAD_STOP = 0x20,      ///< in a bay; this value and all above are inside of some stop
	RVS_IN_DT_ROAD_STOP = 0x40,   ///< in a drive-through stop
	RVS_IN_DT_ROAD_STOP_END = 79, ///< the last of those states
	RVS_IN_DEPOT = 254,
	RVS_WORMHOLE = 255, ///< in a tunnel or on a bridge
};

constexpr uint8_t RVC_OVERTAKING = 16; ///< RoadVehicle::overtaking on the other lane

/** What is computed from the parts. Lengths are in sixteenths of a tile. */
struct RoadVehicleCache {
	uint16_t consist_length = 0; ///< at the front
	uint8_t part_length = 0;
	EngineID first_engine = INVALID_ENGINE; ///< the front's; none for itself

	bool operator==(const RoadVehicleCache &) const = default;
};

struct RoadVehicle final : SpecializedVehicle<RoadVehicle, VEH_ROAD>, RoadVehicleCache {
	uint8_t drive_state = 0; ///< RoadVehicleState
	uint8_t frame = 0;
	uint16_t blocked_counter = 0; ///< ticks behind somebody
	uint8_t overtaking = 0;       ///< 0 or RVC_OVERTAKING
	uint8_t overtaking_counter = 0;
	uint16_t crash_ticks = 0;    ///< since it crashed
	uint8_t reverse_counter = 0; ///< it was told to turn round, and tries for so long
	RoadType road_type = ROADTYPE_ROAD;
	RoadTypes compatible_road_types = ROADTYPES_NONE;

	~RoadVehicle() override { this->PreDestructor(); }

	const char *GetTypeString() const override { return "road vehicle"; }
	void MarkDirty() override;
	void UpdateDeltaXY(Direction direction) override;
	ExpensesType GetExpenseType(bool income) const override
	{
		return income ? EXPENSES_ROADVEH_INC : EXPENSES_ROADVEH_RUN;
	}
	bool IsPrimaryVehicle() const override { return this->IsRoadVehFront(); }
	SpriteID GetImage(Direction direction) const override;
	int GetDisplaySpeed() const override { return this->speed / 2; }
	int GetDisplayMaxSpeed() const override { return this->max_speed / 2; }
	Money GetRunningCost() const override;
	bool IsInDepot() const override { return this->drive_state == RVS_IN_DEPOT; }
	bool IsStoppedInDepot() const override;
	bool Tick() override;
	void OnNewDay() override;
	unsigned Crash(bool flooded = false) override;
	Trackdir GetVehicleTrackdir() const override;
	TileIndex GetOrderStationLocation(StationID station) override;
	bool FindClosestDepot(TileIndex *location, DestinationID *destination, bool *reverse) override;

	bool IsRoadVehFront() const { return this->subtype == RVST_FRONT; }
	bool IsArticulatedPart() const { return this->subtype == RVST_ARTICULATED_PART; }
	/** Whether it stops where passengers wait. */
	bool IsBus() const;
	/** Whether it is where its drive state tells, and can go on with its cargo; a savegame may tell anything. */
	bool IsSound() const;
	/** Pixels in windows; `offset`, if given, is where its picture stands in them. */
	int GetDisplayImageWidth(Point *offset = nullptr) const;
};

/** Finds everything in RoadVehicleCache again. */
void RoadVehUpdateCache(RoadVehicle *front);

void DrawRoadVehEngine(int left, int right, int preferred_x, int y, EngineID engine, PaletteID pal);
