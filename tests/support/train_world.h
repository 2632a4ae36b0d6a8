/** Flat land with two depots for trains, and all engines for sale. */
#pragma once

#include "rail/rail.h"
#include "rail/rail_map.h"
#include "support/land_world.h"
#include "vehicle/engine.h"
#include "vehicle/train/train.h"
#include "vehicle/train/train_cmd.h"
#include "vehicle/vehicle_cmd.h"

/* Some models, by number. */
constexpr EngineID MODEL_STEAM_ENGINE = 0;
constexpr EngineID MODEL_TWO_HEADS = 13;
constexpr EngineID MODEL_COACH = 27;
constexpr EngineID MODEL_COAL_WAGON = 28;

class TrainWorld : public LandWorld {
protected:
	void SetUp() override
	{
		/* Comes first because the company used below is set up there. */
		LandWorld::SetUp();
		SetupEngines();
		for (Engine *e : Engine::Iterate()) e->available_to = EVERY_COMPANY;
		/* One counter for each engine in the pool, so it has to follow SetupEngines. */
		this->company->engine_counts.assign(Engine::GetPoolSize(), 0);
		/* One bit for each type of rail: the company may use plain and electric rail, though both
		   depots have plain rail. */
		this->company->rail_types = 1 << RAILTYPE_RAIL | 1 << RAILTYPE_ELECTRIC;
		for (TileIndex depot : {this->depot, this->other_depot}) {
			MakeRailDepot(depot, this->company->index, 0, DIAGDIR_SW, RAILTYPE_RAIL);
		}
	}

	/** Buys something; null when it was refused. */
	static Train *Buy(EngineID engine, TileIndex depot, bool leave_wagons = true)
	{
		const VehicleToBuild order{.engine = engine, .leave_wagons = leave_wagons};
		const CommandCost bought = Do(CMD_BUILD_RAIL_VEHICLE, depot, order);
		/* The number of the new vehicle is read only after success, as a refused command may leave
		   an older one there. */
		return bought.Succeeded() ? Train::Get(_new_vehicle_id) : nullptr;
	}
	static CommandCost Move(const Train *part, const Train *behind, bool with_rest = false)
	{
		/* Without a part to stand behind, the order names no vehicle, which asks for a place of
		   its own rather than one in a train. */
		const VehicleID place = behind == nullptr ? INVALID_VEHICLE : behind->index;
		return Do(CMD_MOVE_RAIL_VEHICLE, 0, TrainPartToMove{part->index, place, with_rest});
	}
	static CommandCost Sell(const Train *part, bool with_rest = false)
	{
		return Do(CMD_SELL_RAIL_WAGON, 0, VehicleToSell{part->index, with_rest});
	}

	/* Ten tiles apart, so that tests can tell vehicles in one depot from those in the other. */
	const TileIndex depot = TileXY(10, 10);
	const TileIndex other_depot = TileXY(10, 20);
};
