/**
 * Worlds that are laid out by hand: what a company builds and buys there, in few words.
 *
 * Everything is done by commands of the acting company and must succeed; whoever lays out a world is told at once what
 * the game refuses.
 */
#pragma once

#include <initializer_list>

#include "base/date_type.h"
#include "grid/direction_type.h"
#include "grid/tile_type.h"
#include "station/station_type.h"
#include "support/busy/business.h"
#include "vehicle/engine_type.h"
#include "vehicle/vehicle_type.h"

/** For the next new world: nothing breaks down, burns or grows but by plan. */
void ChooseCalmSettings(uint32_t seed, Year year);

/** Throws when a command was refused. */
void ExpectSuccess(const CommandCost &cost, uint32_t cmd, TileIndex tile);
template <RecordType Record>
void Must(Command<Record> cmd, TileIndex tile, const std::type_identity_t<Record> &what = {})
{
	ExpectSuccess(Do(cmd, tile, what), cmd, tile);
}
void FoundTown(TileIndex tile, uint32_t name);
void LetTownGrow(TileIndex centre, int steps);
/** On all land that is left: a town forgives nobody who fells them. */
void PlantTrees();

/** As far as nothing is in its way. */
void BuildStreet(Axis axis, unsigned x, unsigned y, unsigned end);
void BuildStop(RoadStopType type, TileIndex tile, DiagDirection direction);

/** A vehicle goes from station to station. */
void Start(VehicleID vehicle, std::initializer_list<TileIndex> stops);
void Buy(Command<struct VehicleToBuild> cmd, TileIndex depot, EngineID model, std::initializer_list<TileIndex> stops);
void BuyTrain(
	TileIndex depot, EngineID engine, std::initializer_list<EngineID> wagons, std::initializer_list<TileIndex> stops);
