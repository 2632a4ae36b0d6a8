/**
 * What the rest of the game asks of vehicles: who is where, and their work of each tick, day and year.
 */
#pragma once

#include <vector>

#include "base/function_ref.h"
#include "cargo/cargo_type.h"
#include "command/command_type.h"
#include "gfx/sprite_type.h"
#include "grid/direction_type.h"
#include "grid/tile_type.h"
#include "vehicle/engine_type.h"
#include "vehicle/vehicle_type.h"
#include "vehicle/vehiclelist.h"

struct Livery;
struct Station;
struct Vehicle;
enum WindowClass : uint16_t;

/** Which liveries a player sees. */
enum LiverySetting : uint8_t {
	LIT_NONE,
	LIT_COMPANY, ///< of the own company
	LIT_ALL,
};

void InitializeVehicles();
void CallVehicleTicks();
void VehiclesYearlyLoop();

/** Ticks until all cargo in vehicles gets a period older. */
extern uint8_t _age_cargo_skip_counter;

/* The daily work of each type calls these. */
void CheckVehicleBreakdown(Vehicle *v);
void AgeVehicle(Vehicle *v);
void DecreaseVehicleValue(Vehicle *v);

/** A vehicle is in a depot with all its parts: it is serviced and follows its depot order. */
void VehicleEnterDepot(Vehicle *v);
void VehicleServiceInDepot(Vehicle *v);
/** Keeps a vehicle in the depot until the end of the tick, when it may be replaced. */
void VehicleEnteredDepotThisTick(Vehicle *v);

/** Visits all vehicles on a tile. */
void FindVehicleOnPos(TileIndex tile, FunctionRef<void(Vehicle *)> proc);
/** Whether `proc` says yes to a vehicle on a tile. */
bool HasVehicleOnPos(TileIndex tile, FunctionRef<bool(Vehicle *)> proc);
/** The same for all vehicles near a world position, and some that are far away: `proc` must look where they are. */
void FindVehicleOnPosXY(int x, int y, FunctionRef<void(Vehicle *)> proc);
bool HasVehicleOnPosXY(int x, int y, FunctionRef<bool(Vehicle *)> proc);
/** Whether a train, road vehicle or ship is on either end of a tunnel or bridge; sets `_error_message`. */
bool HasVehicleOnTunnelBridge(TileIndex tile, TileIndex endtile, const Vehicle *ignore = nullptr);
/** Whether nothing stands on a tile; else `_error_message` tells what. */
bool EnsureNoVehicleOnGround(TileIndex tile);

/** One step ahead. */
struct GetNewVehiclePosResult {
	int x;
	int y;
	TileIndex old_tile;
	TileIndex new_tile;
};
GetNewVehiclePosResult GetNewVehiclePos(const Vehicle *v);
/** The direction to turn to on the way to a world position, at most an eighth of a turn away. */
Direction GetDirectionTowards(const Vehicle *v, int x, int y);
/** Asks the tile; returns VehicleEnterTileStatus. */
uint32_t VehicleEnterTile(Vehicle *v, TileIndex tile, int x, int y);
/** Puts the picture where the vehicle is now; with `update_viewport` it is drawn. */
void VehicleMove(Vehicle *v, bool update_viewport);
void MarkSingleVehicleDirty(const Vehicle *v);
/** Moves a vehicle in both hashes; x is INVALID_COORD to take it out. */
void UpdateVehiclePosHash(Vehicle *v, int x, int y);
void ResetVehiclePosHash();

unsigned CountVehiclesInChain(const Vehicle *v);
/** How many primary vehicles of each type a company has. */
void CountCompanyVehicles(CompanyID company, unsigned counts[VEH_COMPANY_END]);
bool RoadVehiclesAreBuilt();
void StopAllVehicles();
uint8_t VehicleRandomBits();

/** The lowest number for a new vehicle of the acting company; 0xFFFF when it has as many as it may. */
uint16_t GetFreeUnitNumber(VehicleType type);
/** Numbers that a company's vehicles of one type leave free, one after the other. */
class FreeUnitIDGenerator {
public:
	FreeUnitIDGenerator(VehicleType type, CompanyID owner);
	uint16_t NextID();

private:
	std::vector<bool> used;
	uint16_t current = 0;
};

/** How full a whole vehicle is; `colour`, if given, receives the text that shows it. */
uint8_t CalcPercentVehicleFilled(const Vehicle *front, StringID *colour);
bool CanVehicleUseStation(EngineID engine, const Station *st);
bool CanVehicleUseStation(const Vehicle *v, const Station *st);
/** Whether the local company has a use for rails, roads, docks or airports. */
bool CanBuildVehicleInfrastructure(VehicleType type);

CommandCost RefitVehicle(Vehicle *v, bool only_this, CargoID new_cargo, uint8_t new_subtype, DoCommandFlag flags);
CommandCost GetRefitCost(EngineID engine);
/** The cargo subtype with which one vehicle becomes what the other is; 0 when there is none. */
uint8_t GetBestFittingSubType(Vehicle *from, Vehicle *to);
unsigned GetVehicleCapacity(const Vehicle *v, uint16_t *mail_capacity = nullptr);
/** Every vehicle of a list goes to a depot; the list as GenerateVehicleSortList takes it. */
CommandCost SendAllVehiclesToDepot(
	VehicleType type, DoCommandFlag flags, bool service, CompanyID owner, VehicleListKind kind, uint32_t id);

/** Builds the parts that an add-on hangs on a new front. */
void AddArticulatedParts(Vehicle *first);
/** Reports an add-on whose parts are not what it announced. */
void CheckConsistencyOfArticulatedVehicle(const Vehicle *v);
/** Whether the parts carry more than one cargo; `cargo_type`, if given, receives a single one. */
bool IsArticulatedVehicleCarryingDifferentCargos(const Vehicle *v, CargoID *cargo_type);

/* Results of the last command. */
extern VehicleID _new_vehicle_id;
extern uint16_t _returned_refit_capacity;

/* Command words by vehicle type, with captions. */
extern const uint32_t _veh_build_proc_table[VEH_COMPANY_END];
extern const uint32_t _veh_sell_proc_table[VEH_COMPANY_END];
extern const uint32_t _veh_refit_proc_table[VEH_COMPANY_END];
extern const uint32_t _send_to_depot_proc_table[VEH_COMPANY_END];

/** The window with a company's vehicles of a type. */
WindowClass GetWindowClassForVehicleType(VehicleType type);

/* Their looks; `viewport/scene.h` asks for those in a view. */

const Livery *GetEngineLivery(
	EngineID engine, CompanyID company, EngineID parent_engine, const Vehicle *v, LiverySetting setting);
PaletteID GetVehiclePalette(const Vehicle *v);
/** Companies have changed their colours. */
void ResetVehicleColourMap();
