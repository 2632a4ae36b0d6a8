/**
 * What the commands for vehicles of all types share: what they take, refitting, and what the last one made.
 */
#pragma once

#include <cstdint>

#include "base/function_ref.h"
#include "base/geometry_type.h"
#include "cargo/cargo_type.h"
#include "command/command_record.h"
#include "command/command_type.h"
#include "company/company_func.h"
#include "grid/tile_type.h"
#include "vehicle/engine_type.h"
#include "vehicle/vehicle_type.h"
#include "vehicle/vehiclelist.h"

struct Engine;
struct Vehicle;

/* Results of the last command. */
extern VehicleID _new_vehicle_id;
extern uint16_t _returned_refit_capacity;

/** What commands take that are about a vehicle and nothing else. */
struct OneVehicle {
	VehicleID vehicle = INVALID_VEHICLE;

	void Describe(CommandFields &fields) { fields.P1(0, 32, this->vehicle); }
};

/** What the build command of each type takes. */
struct VehicleToBuild {
	EngineID engine = INVALID_ENGINE;
	bool leave_wagons = false; ///< free wagons in the depot aren't hung on a new engine

	void Describe(CommandFields &fields)
	{
		fields.P1(0, 16, this->engine);
		fields.P2(1, 1, this->leave_wagons);
	}
};

/** What the sell command of each type takes. */
struct VehicleToSell {
	VehicleID vehicle = INVALID_VEHICLE;
	bool with_rest = true; ///< of a train: all parts behind it, too

	void Describe(CommandFields &fields)
	{
		fields.P1(0, 32, this->vehicle);
		fields.P2(0, 1, this->with_rest);
	}
};

/** What the refit command of each type takes. */
struct VehicleRefit {
	VehicleID vehicle = INVALID_VEHICLE;
	CargoID cargo = INVALID_CARGO;
	uint8_t subtype = 0;
	bool only_this = false; ///< not the parts behind it

	void Describe(CommandFields &fields)
	{
		fields.P1(0, 32, this->vehicle);
		fields.P2(0, 8, this->cargo);
		fields.P2(8, 8, this->subtype);
		fields.P2(16, 1, this->only_this);
	}
};

/** What the command of each type takes that sends vehicles to a depot. */
struct VehicleToDepot {
	uint32_t id = INVALID_VEHICLE; ///< the vehicle, or with DEPOT_COMMAND_MASS_SEND what a list is about
	DepotCommand command = DEPOT_COMMAND_NONE;
	VehicleListKind list_kind = VLK_COMPANY;

	void Describe(CommandFields &fields)
	{
		unsigned kind = this->list_kind >> 8;
		fields.P1(0, 32, this->id);
		fields.P2(0, 4, this->command);
		fields.P2(8, 3, kind);
		this->list_kind = static_cast<VehicleListKind>(kind << 8);
	}
};

/** What CMD_START_STOP_VEHICLE takes. */
struct VehicleToStartStop {
	VehicleID vehicle = INVALID_VEHICLE;
	bool ask_addon = true; ///< the add-on may forbid it; always, but when vehicles are replaced

	void Describe(CommandFields &fields)
	{
		fields.P1(0, 32, this->vehicle);
		fields.P2(0, 1, this->ask_addon);
	}
};

/** What CMD_MASS_START_STOP_VEHICLE takes: those in the depot on the command's tile, or those of a list. */
struct VehiclesToStartStop {
	VehicleType type = VEH_TRAIN;
	bool start = false;
	bool from_list = false;
	VehicleListKind list_kind = VLK_COMPANY;
	uint32_t list_id = 0;

	void Describe(CommandFields &fields)
	{
		unsigned kind = this->list_kind >> 8;
		fields.P1(0, 32, this->list_id);
		fields.P2(0, 3, this->type, VEH_COMPANY_END);
		fields.P2(5, 1, this->start);
		fields.P2(6, 1, this->from_list);
		fields.P2(8, 3, kind);
		this->list_kind = static_cast<VehicleListKind>(kind << 8);
	}
};

/** What CMD_CLONE_VEHICLE takes. */
struct VehicleToClone {
	VehicleID vehicle = INVALID_VEHICLE;
	bool share_orders = false; ///< else they are copied

	void Describe(CommandFields &fields)
	{
		fields.P1(0, 32, this->vehicle);
		fields.P2(0, 1, this->share_orders);
	}
};

/** What CMD_CHANGE_SERVICE_INT takes. */
struct NewServiceInterval {
	VehicleID vehicle = INVALID_VEHICLE;
	uint16_t interval = 0; ///< in days, or in percent

	void Describe(CommandFields &fields)
	{
		fields.P1(0, 32, this->vehicle);
		fields.P2(0, 32, this->interval);
	}
};

/** Of which type the vehicles in a depot are that CMD_DEPOT_SELL_ALL_VEHICLES and CMD_DEPOT_MASS_AUTO_REPLACE take. */
struct VehiclesInDepot {
	VehicleType type = VEH_TRAIN;

	void Describe(CommandFields &fields) { fields.P1(0, 3, this->type, VEH_COMPANY_END); }
};

/** Which offer CMD_WANT_ENGINE_PREVIEW accepts. */
struct EngineToTry {
	EngineID engine = INVALID_ENGINE;

	void Describe(CommandFields &fields) { fields.P1(0, 32, this->engine); }
};

/* Command words by vehicle type, with captions. */
extern const Command<VehicleToBuild> _veh_build_proc_table[VEH_COMPANY_END];
extern const Command<VehicleToSell> _veh_sell_proc_table[VEH_COMPANY_END];
extern const Command<VehicleRefit> _veh_refit_proc_table[VEH_COMPANY_END];
extern const Command<VehicleToDepot> _send_to_depot_proc_table[VEH_COMPANY_END];

/** Whether the local company has a use for rails, roads, docks or airports. */
bool CanBuildVehicleInfrastructure(VehicleType type);

/** The acting company's vehicle of a type, or a part of one, or why it can't be one. */
template <class T>
CommandCost FindOwn(uint32_t index, T **v)
{
	*v = T::GetIfValid(index);
	return *v == nullptr ? CMD_ERROR : CheckOwnership((*v)->owner);
}

/** The same for a type that is only known while the game runs. */
CommandCost FindOwn(VehicleType type, uint32_t index, Vehicle **v);
/** Whether it can be changed, or why not; `is_wreck` tells what a wreck is refused. */
CommandCost CheckIsInDepot(const Vehicle *v, StringID is_wreck);
bool IsDepotOf(VehicleType type, TileIndex tile);
/** Whether the owner of a train, road vehicle or ship has a depot for it, however far away. */
bool HasOwnDepot(const Vehicle *v);

/** Random bits for a new vehicle. */
uint8_t VehicleRandomBits();
/** That of new vehicles; old ones get it, too, when it is no longer counted in days, or in percent. */
uint16_t GetUsualServiceInterval(const Vehicle *front);
/** Any new part gets its model, and a place on the depot's tile. */
void SetUpPart(Vehicle *part, const Engine *e, TileIndex depot, Point place);
/** The front of a new vehicle gets its number, and what its model tells of cargo, value, age and service. */
void SetUpFront(Vehicle *front, const Engine *e, uint16_t unit_number);
/** A new vehicle is complete: its company counts it, and windows show it. */
void RegisterNewVehicle(const Vehicle *front);

/** Builds a vehicle of a model in a depot. */
using VehicleMaker = FunctionRef<void(const Engine *e, TileIndex depot, uint16_t unit_number)>;

/* The commands of all types. Trains are sold in a way of their own: perhaps only some parts of them. */
CommandCost BuyByCommand(VehicleType type, TileIndex depot, DoCommandFlag flags, EngineID model, VehicleMaker make);
CommandCost SellByCommand(VehicleType type, DoCommandFlag flags, const VehicleToSell &order);
CommandCost RefitByCommand(VehicleType type, DoCommandFlag flags, const VehicleRefit &order);
/** One vehicle, or all of a list. */
CommandCost SendToDepotByCommand(VehicleType type, DoCommandFlag flags, const VehicleToDepot &order);

/** A vehicle goes on with what another one did: as its number, at its place in the orders, with its profits. */
void TakeOverService(Vehicle *v, const Vehicle *before);

/**
 * Asks the add-ons again for what a vehicle remembers of their answers. These may depend on its number, its owner and
 * his colours, on settings and the year. Whoever loads the game asks, too.
 */
void AskAddOnsAgain(Vehicle *front);
/** The same for all vehicles. */
void AskAddOnsAgain();

/** Changes what a vehicle carries, also the parts behind it unless `only_this`. */
CommandCost RefitVehicle(Vehicle *v, bool only_this, CargoID new_cargo, uint8_t new_subtype, DoCommandFlag flags);
CommandCost GetRefitCost(EngineID engine);
/** What a refitted vehicle calls its cargo; the empty text when it has no name of its own for it. */
StringID GetCargoSubtypeText(const Vehicle *v);
/** The cargo subtype with which one vehicle becomes what the other is; 0 when there is none. */
uint8_t GetBestFittingSubType(Vehicle *from, Vehicle *to);
/** Of one part, for the cargo that it has now. */
unsigned GetVehicleCapacity(const Vehicle *v, uint16_t *mail_capacity = nullptr);
