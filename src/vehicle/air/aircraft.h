/**
 * Aeroplanes and helicopters.
 *
 * An aircraft is a chain of itself, its shadow and, for helicopters, the rotor; only the first part thinks. Invariant:
 * it holds the blocks of its position at the target airport, and none elsewhere.
 */
#pragma once

#include "vehicle/vehicle.h"

struct Station;

/** Vehicle::subtype. */
enum AircraftSubtype : uint8_t {
	AIR_HELICOPTER = 0,
	AIR_AEROPLANE = 2,
	AIR_SHADOW = 4,
	AIR_ROTOR = 6,
};

constexpr int HEIGHT_OF_CABIN = 5; ///< how far the rotor is above the rest of a helicopter

/* The rotor part's Vehicle::speed: the lower, the faster it turns. */
constexpr uint16_t ROTOR_LIFTS = 32;
constexpr uint16_t ROTOR_IDLES = 80;

/** The rotor part's Aircraft::state. */
enum RotorState : uint8_t {
	HRS_ROTOR_STOPPED,
	HRS_ROTOR_MOVING_1,
	HRS_ROTOR_MOVING_2,
	HRS_ROTOR_MOVING_3,
};

struct AircraftCache {
	uint16_t cached_max_speed = 0; ///< an add-on's limit in this state; 0xFFFF for none

	bool operator==(const AircraftCache &) const = default;
};

struct Aircraft final : SpecializedVehicle<Aircraft, VEH_AIRCRAFT>, AircraftCache {
	uint16_t crashed_counter = 0;
	uint8_t position = 0; ///< at the target airport
	uint8_t previous_position = 0;
	StationID target_airport = INVALID_STATION;
	uint8_t state = 0; ///< AirportHeading
	Direction last_direction = DIR_N;
	uint8_t consecutive_turns = 0;
	uint8_t turn_counter = 0; ///< ticks until it may turn again

	~Aircraft() override { this->PreDestructor(); }

	const char *GetTypeString() const override { return "aircraft"; }
	void MarkDirty() override;
	void UpdateDeltaXY(Direction direction) override;
	ExpensesType GetExpenseType(bool income) const override
	{
		return income ? EXPENSES_AIRCRAFT_INC : EXPENSES_AIRCRAFT_RUN;
	}
	bool IsPrimaryVehicle() const override { return this->IsNormalAircraft(); }
	SpriteID GetImage(Direction direction) const override;
	int GetDisplaySpeed() const override { return this->speed; }
	int GetDisplayMaxSpeed() const override { return this->max_speed; }
	Money GetRunningCost() const override;
	bool IsInDepot() const override;
	bool Tick() override;
	void OnNewDay() override;
	unsigned Crash(bool flooded = false) override;
	TileIndex GetOrderStationLocation(StationID station) override;
	bool FindClosestDepot(TileIndex *location, DestinationID *destination, bool *reverse) override;

	/** Whether it is the aircraft itself, not its shadow or rotor. */
	bool IsNormalAircraft() const { return this->subtype <= AIR_AEROPLANE; }
};

/** Finds everything in AircraftCache again. */
void UpdateAircraftCache(Aircraft *v);

/** Moves an aircraft with its shadow and rotor. */
void SetAircraftPosition(Aircraft *v, int x, int y, int z);
/** The height in which it flies, by its direction and speed. */
int GetAircraftFlyingAltitude(const Aircraft *v);
void AircraftLeaveHangar(Aircraft *v);

/** The station it flies to, while it has an airport; else null. */
Station *GetTargetAirportIfValid(const Aircraft *v);
/** Gives back all that an aircraft holds of its airport: others may land where it was, or was about to be. */
void LeaveAirportBlocks(const Aircraft *v);
/** Sends an aircraft in flight to the airport of its current order. */
void AircraftNextAirportPos_and_Order(Aircraft *v);
/** An aircraft that can't go on where it is flies to its airport anew. */
void JoinInTheAir(Aircraft *v);
/** It has nowhere to go. */
void HandleMissingAircraftOrders(Aircraft *v);
/** The aircraft's own part of VehicleEnterDepot. */
void HandleAircraftEnterHangar(Aircraft *v);
/** A station has got an airport, or another one: those on their way there join it anew. */
void UpdateAirplanesOnNewStation(const Station *st);

SpriteID GetRotorImage(const Aircraft *v);
void DrawAircraftEngine(int left, int right, int preferred_x, int y, EngineID engine, PaletteID pal);
void GetAircraftSpriteSize(EngineID engine, unsigned &width, unsigned &height);
