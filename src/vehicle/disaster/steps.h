/**
 * What the kinds of disasters share, and nobody else needs.
 */
#pragma once

#include "vehicle/disaster/disaster.h"

struct Industry;

/* How each kind starts. Without a target, or room for its vehicles, nothing happens. */
void Disaster_Zeppeliner_Init();
void Disaster_Small_Ufo_Init();
void Disaster_Airplane_Init();
void Disaster_Helicopter_Init();
void Disaster_Big_Ufo_Init();
void Disaster_Small_Submarine_Init();
void Disaster_Big_Submarine_Init();
void Disaster_CoalMine_Init();

/* A tick of each part that does something; false when it deleted itself. */
bool DisasterTick_Zeppeliner(DisasterVehicle *v);
bool DisasterTick_Ufo(DisasterVehicle *v);
bool DisasterTick_Airplane(DisasterVehicle *v);
bool DisasterTick_Helicopter(DisasterVehicle *v);
bool DisasterTick_Helicopter_Rotors(DisasterVehicle *v);
bool DisasterTick_Big_Ufo(DisasterVehicle *v);
bool DisasterTick_Big_Ufo_Destroyer(DisasterVehicle *v);
bool DisasterTick_Submarine(DisasterVehicle *v);

constexpr int DISASTER_FLYING_HEIGHT = 135;
/** Flyers vanish this far behind the map. */
constexpr int DISASTER_WAY_OUT = 9 * TILE_SIZE - 1;

/** Puts a new part on the map. */
DisasterVehicle *CreateDisasterVehicle(int x, int y, int z, Direction direction, DisasterSubtype subtype);
/** A flyer with its shadow; there must be room for both. */
DisasterVehicle *CreateDisasterFlyer(int x, int y, Direction direction, DisasterSubtype subtype);
/** Moves a disaster; shadow and rotors follow. */
void SetDisasterVehiclePos(DisasterVehicle *v, int x, int y, int z);
/** A step straight on. */
void MoveOneStep(DisasterVehicle *v);
/** A step towards a world position, or a turn of it. */
void MoveOneStepTowards(DisasterVehicle *v, int x, int y);
inline bool Vanish(DisasterVehicle *v)
{
	v->Destroy();
	return false;
}

/** The middle of a random column of the map. */
int GetRandomColumn();
/** The tile under a world position, or INVALID_TILE where nothing can be built. */
TileIndex GetTileOnMap(int x, int y);
/** Along both axes. */
int GetDistance(const Vehicle *v, int x, int y);

void ShowLargeExplosion(const Vehicle *v);
/** Destroys houses, trees and the rails of players on a tile, unless a vehicle stands there. */
void DisasterClearSquare(TileIndex tile);
