/**
 * Disasters: airships, flying saucers, bombers and submarines.
 */
#pragma once

#include "industry/industry_type.h"
#include "vehicle/vehicle.h"

enum DisasterSubtype : uint8_t {
	DST_ZEPPELIN,
	DST_ZEPPELIN_SHADOW,
	DST_SMALL_UFO,
	DST_SMALL_UFO_SHADOW,
	DST_AIRPLANE,
	DST_AIRPLANE_SHADOW,
	DST_HELICOPTER,
	DST_HELICOPTER_SHADOW,
	DST_HELICOPTER_ROTORS,
	DST_BIG_UFO,
	DST_BIG_UFO_SHADOW,
	DST_BIG_UFO_DESTROYER,
	DST_BIG_UFO_DESTROYER_SHADOW,
	DST_SMALL_SUBMARINE,
	DST_BIG_SUBMARINE,
	DST_END,
};

/**
 * Some fields of a vehicle mean something else here: `current_order.dest` is the stage of the attack, `age` its timer,
 * and `dest_tile` its target: a tile, an industry or a vehicle. Beyond the map its `tile` is no place to look at.
 */
struct DisasterVehicle final : SpecializedVehicle<DisasterVehicle, VEH_DISASTER> {
	SpriteID image_override = 0; ///< 0 for the usual picture
	VehicleID big_ufo_destroyer_target = INVALID_VEHICLE;

	inline static int count = 0; ///< mostly none, and nobody has to look for them

	DisasterVehicle() { count++; }
	~DisasterVehicle() override { count--; }

	const char *GetTypeString() const override { return "disaster vehicle"; }
	void UpdateDeltaXY(Direction direction) override;
	bool Tick() override;

	uint16_t Stage() const { return this->current_order.dest; }
	void BeginStage(uint16_t stage)
	{
		this->current_order.dest = stage;
		this->age = 0;
	}
	/** Whether its target and its other parts are what they must be; a savegame may tell anything. */
	bool IsSound() const;
};

extern uint16_t _disaster_delay; ///< days until the next one

void StartupDisasters();
void DisasterDailyLoop();
void ReleaseDisastersTargetingIndustry(IndustryID industry);
void ReleaseDisastersTargetingVehicle(VehicleID vehicle);
