/**
 * Smoke, sparks, explosions and the like: vehicles that only show something, and vanish by themselves.
 */
#pragma once

#include "vehicle/vehicle.h"

enum EffectVehicleType : uint8_t {
	EV_CHIMNEY_SMOKE,
	EV_STEAM_SMOKE,
	EV_DIESEL_SMOKE,
	EV_ELECTRIC_SPARK,
	EV_SMOKE,
	EV_EXPLOSION_LARGE,
	EV_BREAKDOWN_SMOKE,
	EV_EXPLOSION_SMALL,
	EV_BULLDOZER,
	EV_BUBBLE,
	EV_END,
};

struct EffectVehicle final : SpecializedVehicle<EffectVehicle, VEH_EFFECT> {
	uint16_t animation_state = 0;   ///< breakdown smoke: how many ticks are left; else a step of the movement
	uint8_t animation_substate = 0; ///< bubbles: whether it floats away

	const char *GetTypeString() const override { return "special vehicle"; }
	void UpdateDeltaXY(Direction direction) override;
	bool Tick() override;

	/** Whether it knows how to go on; a savegame may tell anything. */
	bool IsSound() const;
};

/** Null when there is no room for another vehicle. */
EffectVehicle *CreateEffectVehicle(int x, int y, int z, EffectVehicleType type);
/** The same above the ground. */
EffectVehicle *CreateEffectVehicleAbove(int x, int y, int z, EffectVehicleType type);
/** The same beside a vehicle. */
EffectVehicle *CreateEffectVehicleRel(const Vehicle *v, int x, int y, int z, EffectVehicleType type);
