#pragma once

#include <cstdint>
#include <optional>
#include <string>

#include "ai/api/ai_vehicle.h"

struct Engine;

/**
 * Engines: the models of which vehicles are built, wagons among them. Valid are those that the company can buy, and
 * those of which it still has vehicles.
 */
class AIEngine : public AIObject {
public:
	static const ApiClass script_class;

	/** Whether there is such an engine, and the company can buy it or has it. */
	static bool IsValidEngine(EngineID engine);
	/** Whether the company can buy it now, if it has the money and a depot. */
	static bool IsBuildable(EngineID engine);
	/** Its name; null when it isn't valid. */
	static std::optional<std::string> GetName(EngineID engine);
	/** What it carries most of, with its articulated parts; 255 for nothing, and when it isn't valid. */
	static CargoID GetCargoType(EngineID engine);
	/** Whether it carries a cargo, or can be refitted for it. */
	static bool CanRefitCargo(EngineID engine, CargoID cargo);
	/** Whether a rail engine may pull wagons with a cargo: some are only for passengers. */
	static bool CanPullCargo(EngineID engine, CargoID cargo);
	/** How much it carries before it is refitted; -1 for a train or road vehicle that carries nothing. */
	static int32_t GetCapacity(EngineID engine);
	/** How reliable new ones are now, in percent; -1 for wagons, and when it isn't valid. */
	static int32_t GetReliability(EngineID engine);
	/** Its top speed, in km/h or nearly so, 0 for wagons that are as fast as their engine; -1 when it isn't valid. */
	static int32_t GetMaxSpeed(EngineID engine);
	/** What it costs; -1 when it isn't valid. */
	static Money GetPrice(EngineID engine);
	/** At how many days it is old, and begins to break down more often; -1 for wagons, and when it isn't valid. */
	static int32_t GetMaxAge(EngineID engine);
	/** What one costs each year; -1 when it isn't valid. */
	static Money GetRunningCost(EngineID engine);
	/** The horsepower of a rail engine; -1 for all others. */
	static int32_t GetPower(EngineID engine);
	/** The weight of a rail engine or wagon in tonnes; -1 for all others. */
	static int32_t GetWeight(EngineID engine);
	/** The tractive effort of a rail engine in kilonewtons; -1 for all others. */
	static int32_t GetMaxTractiveEffort(EngineID engine);
	/** The date when it came up for sale; -1 when it isn't valid. */
	static Date GetDesignDate(EngineID engine);
	/** One of the `VT_` constants of `AIVehicle`. */
	static AIVehicle::VehicleType GetVehicleType(EngineID engine);
	/** Whether it is for trains, but has no power. */
	static bool IsWagon(EngineID engine);
	/** Whether it can run on rails that the company can build: one of the types of `AIRailTypeList`. */
	static bool CanRunOnRail(EngineID engine, int32_t track_rail_type);
	/** Whether it also has power there. */
	static bool HasPowerOnRail(EngineID engine, int32_t track_rail_type);
	/** The road type that a road vehicle needs, as in `AIRoad`; -1 for all others. */
	static int32_t GetRoadType(EngineID engine);
	/** The rail type for which it is made; 255 when it isn't for trains. */
	static int32_t GetRailType(EngineID engine);
	/** Whether it comes with articulated parts. */
	static bool IsArticulated(EngineID engine);
	/** The kind of an aircraft: one of the `PT_` constants of `AIAirport`. */
	static int32_t GetPlaneType(EngineID engine);
};

/* What is told of any engine, also of one that is only offered. */
std::string GetNameOfEngine(const Engine *e);
CargoID GetMainCargo(const Engine *e);
int32_t GetUsualCapacity(const Engine *e);
int32_t GetTopSpeed(const Engine *e);
