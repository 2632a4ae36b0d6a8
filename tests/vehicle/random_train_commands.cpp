/** Random commands for trains in depots. */
#include "command/acting.h"
#include "command/command_func.h"
#include "map/random_commands.h"
#include "rail/rail.h"
#include "rail/rail_map.h"
#include "vehicle/engine.h"
#include "vehicle/train/train.h"
#include "vehicle/train/train_cmd.h"
#include "vehicle/vehicle_cmd.h"

namespace {

/** Any part of the acting company in a depot, or in a given one. */
VehicleID OwnPart(TileIndex depot = INVALID_TILE)
{
	// Parts are collected first and drawn afterwards, so each has the same chance, and the dice
	// are never asked to choose from nothing.
	std::vector<VehicleID> parts;
	for (const Train *t : Train::Iterate()) {
		const bool is_there = t->track_bits == TRACK_BIT_DEPOT && (depot == INVALID_TILE || t->tile == depot);
		if (is_there && t->owner == _current_company) parts.push_back(t->index);
	}
	return parts.empty() ? INVALID_VEHICLE : parts[Dice(parts.size())];
}

/** Something that suits the rails of a depot. */
Parameters ToBuy(TileIndex t)
{
	const TileIndex depot =
		NextTile(t, [](TileIndex d) { return IsRailDepotTile(d) && GetTileOwner(d) == _current_company; });
	// The search may end on a tile that is no such depot. Ordinary rail is assumed then, so that a
	// model can still be chosen.
	const RailType rt = IsRailDepotTile(depot) ? GetRailType(depot) : RAILTYPE_RAIL;
	// Train models are numbered from 0, so no offset is added. The loop steps on from here and
	// wraps at the end until a model has power on this rail, so at least one must.
	EngineID engine = Dice(_engine_counts[VEH_TRAIN]);
	while (!HasPowerOnRail(Engine::Get(engine)->rail.railtype, rt)) engine = (engine + 1) % _engine_counts[VEH_TRAIN];
	return {depot, VehicleToBuild{engine, Dice(2) == 0}};
}

Parameters ToMove(TileIndex)
{
	const VehicleID part = OwnPart();
	// The second part comes from the same depot, or nearly every move would join parts that stand
	// apart. It may be the first part itself.
	const VehicleID behind = part == INVALID_VEHICLE ? part : OwnPart(Train::Get(part)->tile);
	return {0, TrainPartToMove{part, behind, Dice(2) == 0}};
}

Parameters ToSell(TileIndex) { return {0, VehicleToSell{OwnPart(), Dice(4) == 0}}; }

Parameters ToRefit(TileIndex)
{
	const VehicleID part = OwnPart();
	return {0, VehicleRefit{.vehicle = part, .cargo = static_cast<CargoID>(Dice(12))}};
}

Parameters ToTurn(TileIndex) { return {0, TrainToTurn{OwnPart(), Dice(4) != 0}}; }

} // namespace

// Only buying uses the given tile, as the start of its search for a depot.
const std::vector<RandomCommand> TRAIN_COMMANDS = {
	{CMD_BUILD_RAIL_VEHICLE, ToBuy},
	{CMD_MOVE_RAIL_VEHICLE, ToMove},
	{CMD_SELL_RAIL_WAGON, ToSell},
	{CMD_REFIT_RAIL_VEHICLE, ToRefit},
	{CMD_FORCE_TRAIN_PROCEED, [](TileIndex) { return Parameters(0, OwnPart()); }},
	{CMD_REVERSE_TRAIN_DIRECTION, ToTurn},
};
