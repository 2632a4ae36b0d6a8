/**
 * Trains.
 *
 * Each part is a vehicle of its own; the front one holds what belongs to the whole train. Invariant: after any change
 * of parts, cargo or rails the values in TrainCache are what ConsistChanged would find.
 */
#pragma once

#include "rail/rail_type.h"
#include "vehicle/vehicle.h"

struct PBSTileInfo;
struct SpriteGroup;

/** Bits of Vehicle::subtype. */
enum TrainSubtype : uint8_t {
	TS_FRONT = 0x01,            ///< leads a train
	TS_ARTICULATED_PART = 0x02, ///< belongs to the vehicle before it
	TS_WAGON = 0x04,
	TS_ENGINE = 0x08,
	TS_FREE_WAGON = 0x10,  ///< leads a chain without an engine
	TS_MULTIHEADED = 0x20, ///< one of two heads; only the front one is an engine, too
};

/** Bits of Train::rail_flags. */
enum TrainFlags : uint16_t {
	TF_NONE = 0x000,
	TF_REVERSING = 0x001, ///< turns round as soon as it stands
	TF_GOING_UP = 0x002,
	TF_GOING_DOWN = 0x004,
	TF_POWERED_WAGON = 0x008,
	TF_FLIPPED = 0x010, ///< drawn the other way round
	TF_LOST = 0x020,    ///< no way to its destination
	TF_ELECTRIC_ON_NORMAL_RAIL = 0x040,
	TF_REVERSE_TOGGLE = 0x080, ///< changes each time the train turns round
	TF_STUCK = 0x100,          ///< waits for a way to reserve
};
DECLARE_ENUM_AS_BIT_SET(TrainFlags)

/** Whether a train may pass the next signal at danger. */
enum TrainProceedMode : uint8_t {
	TPM_NONE,
	TPM_STUCK,  ///< only to go on after it was let go
	TPM_SIGNAL, ///< it is told to
};

/** `vehicle.train_acceleration_model`. */
enum TrainAccelerationModel : uint8_t {
	TAM_ORIGINAL,
	TAM_REALISTIC,
};

/** Train::visual_effect. */
enum VisualEffect : uint8_t {
	VE_POSITION_MASK = 0x0F,
	VE_POSITION_MIDDLE = 0x08,
	VE_KIND_SHIFT = 4, ///< two bits: by the engine's class, steam, diesel, electric
	VE_NO_EFFECT = 0x40,
	VE_NO_WAGON_POWER = 0x80,
};

/** What is computed from parts, cargo and rails. Lengths are in sixteenths of a tile. */
struct TrainCache {
	/* Of the whole train, at its front. */
	uint32_t consist_weight = 0; ///< tonnes with cargo
	uint32_t max_tractive_effort = 0;
	uint32_t consist_power = 0; ///< horsepower
	bool knows_power = false;   ///< false while it is found out, so that add-ons don't compute it from an older one
	uint32_t air_drag_area = 0;
	uint16_t axle_resistance = 0;
	uint16_t consist_length = 0;
	bool can_tilt = false;
	uint16_t parts_max_speed = 0; ///< of the slowest part
	uint16_t track_max_speed = 0; ///< the same on the rails below
	int32_t curve_speed_limit = 0;
	RailTypes compat_rail_types = 0; ///< what it can run on

	/* Of each part. */
	uint32_t slope_force = 0;
	const SpriteGroup *override_group = nullptr; ///< the wagon's looks behind this engine
	uint8_t part_length = 0;
	uint8_t visual_effect = 0;                  ///< VisualEffect
	uint8_t user_data = 0;                      ///< for add-ons
	EngineID lead_engine_type = INVALID_ENGINE; ///< the nearest one ahead; none for the front

	bool operator==(const TrainCache &) const = default;
};

struct Train final : SpecializedVehicle<Train, VEH_TRAIN>, TrainCache {
	uint16_t last_shown_speed = 0;
	Train *partner_head = nullptr; ///< the other one of two heads

	uint16_t crash_ticks = 0; ///< since it crashed
	TrainFlags rail_flags = TF_NONE;
	TrackBits track_bits = TRACK_BIT_NONE; ///< the piece it is on; also TRACK_BIT_WORMHOLE and TRACK_BIT_DEPOT
	TrainProceedMode proceed_mode = TPM_NONE;
	RailType rail_type = RAILTYPE_RAIL; ///< what it needs
	uint16_t wait_ticks = 0;            ///< at a signal, in a depot, or stuck

	~Train() override { this->PreDestructor(); }

	const char *GetTypeString() const override { return "train"; }
	void MarkDirty() override;
	void UpdateDeltaXY(Direction direction) override;
	ExpensesType GetExpenseType(bool income) const override { return income ? EXPENSES_TRAIN_INC : EXPENSES_TRAIN_RUN; }
	void PlayLeaveStationSound() const override;
	bool IsPrimaryVehicle() const override { return this->IsFrontEngine(); }
	SpriteID GetImage(Direction direction) const override;
	int GetDisplaySpeed() const override { return this->last_shown_speed; }
	int GetDisplayMaxSpeed() const override { return this->parts_max_speed; }
	Money GetRunningCost() const override;
	bool IsInDepot() const override;
	bool IsStoppedInDepot() const override;
	bool Tick() override;
	void OnNewDay() override;
	unsigned Crash(bool flooded = false) override;
	Trackdir GetVehicleTrackdir() const override;
	TileIndex GetOrderStationLocation(StationID station) override;
	bool FindClosestDepot(TileIndex *location, DestinationID *destination, bool *reverse) override;

	bool IsFrontEngine() const { return (this->subtype & TS_FRONT) != 0; }
	bool IsArticulatedPart() const { return (this->subtype & TS_ARTICULATED_PART) != 0; }
	bool IsWagon() const { return (this->subtype & TS_WAGON) != 0; }
	bool IsEngine() const { return (this->subtype & TS_ENGINE) != 0; }
	bool IsFreeWagon() const { return (this->subtype & TS_FREE_WAGON) != 0; }
	bool IsMultiheaded() const { return (this->subtype & TS_MULTIHEADED) != 0; }
	bool IsRearDualheaded() const { return this->IsMultiheaded() && !this->IsEngine(); }

	/** Finds everything in TrainCache again. With `same_length` the parts stand on rails and keep theirs. */
	void ConsistChanged(bool same_length);
	void CargoChanged();
	void PowerChanged();
	/** A part has come to rails of another type. */
	void RailtypeChanged();
	void UpdateVisualEffect(bool allow_power_change);
	void UpdateAcceleration();
	int GetCurveSpeedLimit() const;

	/** The track below the whole train is its own, also when it crashed there. */
	void ReserveTrackUnderConsist() const;

	/** The next vehicle that players see as one: articulated parts and rear heads are passed over. */
	Train *GetNextUnit() const;
	/** Pixels in windows; `offset`, if given, is where its picture stands in them. */
	int GetDisplayImageWidth(Point *offset = nullptr) const;

	/* Driving. */
	int GetAcceleration() const;
	int GetCurrentMaxSpeed() const;
	int UpdateSpeed();
};

/** The speed that windows show. */
void SetLastSpeed(Train *v, int speed);
/* What the original acceleration does when the front has turned, and when it has climbed or descended. */
void SlowDownInTurn(Train *front, Direction before);
void ChangeSpeedOnSlope(Train *front, uint8_t height_before);
/** A train that is about to break down gets slower, any other one no longer. */
void SlowDownToBreakDown(Train *front);
/** The track ends behind this tile, or a signal there is red. */
void SlowDownToLineEnd(Train *front);
/** How far the front is on its tile, 0 to 15. */
int GetWayAlongTile(const Train *front);

/** Whether it matters how strong a train on such rails pulls. */
bool HasTractiveEffort(RailType rail_type);
/** How many times its weight a cargo counts. */
uint8_t FreightWagonMult(CargoID cargo);
/** Tells of trains whose lengths no longer fit the rails they stand on. */
void CheckTrainsLengths();

/** Gives back the path ahead of a train; without a tile, from where it is. */
void FreeTrainTrackReservation(const Train *v, TileIndex origin = INVALID_TILE, Trackdir orig_td = INVALID_TRACKDIR);
/** Reserves a path from where the train waits; true when it has one. */
bool TryPathReserve(Train *v, bool mark_as_stuck = false, bool first_tile_okay = false);
/**
 * Whether the train can't wait where it is: behind a signal that knows nothing of paths, or on its way out of a depot,
 * where a path would only end for one that comes in.
 */
bool NeedsWayAtOnce(const Train *v);
void ReverseTrainDirection(Train *v);
/** Where a train stops at a platform; it receives the lengths ahead and in all. In sixteenths of a tile. */
int GetTrainStopLocation(StationID station, TileIndex tile, const Train *v, int *station_ahead, int *station_length);

/** Closes or opens a crossing by the trains around it; with `sound` the bell rings. */
void UpdateLevelCrossing(TileIndex tile, bool sound = true);

void DrawTrainEngine(int left, int right, int preferred_x, int y, EngineID engine, PaletteID pal);
