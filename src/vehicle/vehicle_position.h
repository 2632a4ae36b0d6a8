/**
 * Who is where: every vehicle on the map can be found by its tile and by its world position.
 */
#pragma once

#include "base/function_ref.h"
#include "base/geometry_type.h"
#include "command/command_type.h"
#include "grid/tile_type.h"

struct Vehicle;

/** Empties the pool and both hashes for a new map. */
void InitializeVehicles();
/** Moves a vehicle in both hashes; x is INVALID_COORD to take it out. */
void UpdateVehiclePosHash(Vehicle *v, int x, int y);
/** Moves it in one of them only; INVALID_TILE takes it out. */
void ListUnderTile(Vehicle *v, TileIndex tile);
void UpdateVehicleViewHash(Vehicle *v, int x, int y);
void ResetVehiclePosHash();

/** Visits all vehicles on a tile. */
void FindVehicleOnPos(TileIndex tile, FunctionRef<void(Vehicle *)> proc);
/** Whether `proc` says yes to a vehicle on a tile. */
bool HasVehicleOnPos(TileIndex tile, FunctionRef<bool(Vehicle *)> proc);
/** The same for all vehicles near a world position, and some that are far away: `proc` must look where they are. */
void FindVehicleOnPosXY(int x, int y, FunctionRef<void(Vehicle *)> proc);
bool HasVehicleOnPosXY(int x, int y, FunctionRef<bool(Vehicle *)> proc);
/** Whether no train, road vehicle or ship is on either end of a tunnel or bridge; the refusal tells what is. */
CommandCost EnsureNoVehicleOnTunnelBridge(TileIndex tile, TileIndex endtile, const Vehicle *ignore = nullptr);
/** Whether nothing stands on a tile; the refusal tells what does. */
CommandCost EnsureNoVehicleOnGround(TileIndex tile);

/** Visits the vehicles whose pictures may touch an area of the picture of the whole world, and some others. */
void FindVehiclesInView(const Rect &area, FunctionRef<void(const Vehicle *)> proc);
