/**
 * Commands for the dice: each room lists its own in a file beside its tests, and `random_commands_test.cpp` gives them.
 */
#pragma once

#include <string>
#include <vector>

#include "base/random_func.h"
#include "command/command_func.h"
#include "grid/map.h"

/** Draws for the test, so that the game's own numbers stay part of what is compared. */
extern Randomizer _dice;

/** Never two of them as arguments of one call: which is thrown first differs between machines. */
inline unsigned Dice(unsigned sides) { return _dice.Next(sides); }

struct Parameters {
	TileIndex tile;
	uint32_t p1 = 0;
	uint32_t p2 = 0;
	std::string text;

	Parameters() = default;
	explicit Parameters(TileIndex tile, uint32_t p1 = 0, uint32_t p2 = 0) : tile(tile), p1(p1), p2(p2) {}
	template <RecordType Record>
	Parameters(TileIndex tile, Record what) : tile(tile)
	{
		const CommandFields fields = WriteRecord(what);
		this->p1 = fields.p1;
		this->p2 = fields.p2;
		this->text = fields.text;
	}
};

/** A tile up to `reach` tiles away along both axes. */
inline TileIndex Nearby(TileIndex tile, unsigned reach)
{
	const unsigned dx = Dice(reach + 1);
	const unsigned dy = Dice(reach + 1);
	return TileXY((TileX(tile) + dx) % MapMaxX(), (TileY(tile) + dy) % MapMaxY());
}

/** The next tile that suits, or the given one when there is none. */
template <typename Suits>
TileIndex NextTile(TileIndex tile, Suits suits)
{
	for (unsigned i = 0; i < MapSize(); i++) {
		const TileIndex t = (tile + i) & _map_tile_mask;
		if (suits(t)) return t;
	}
	return tile;
}

/** Any object from a random one on that suits, or the highest number. */
template <class T, typename Suits>
uint32_t AnyOf(Suits suits)
{
	const unsigned begin = Dice(T::GetPoolSize() + 1);
	for (const T *object : T::Iterate(begin)) {
		if (suits(object)) return object->index;
	}
	for (const T *object : T::Iterate()) {
		if (suits(object)) return object->index;
	}
	return 0xFFFF;
}

/** A command, and how to give one that may succeed; t is any tile within the border. */
struct RandomCommand {
	uint32_t cmd;
	Parameters (*plausible)(TileIndex t);
	int expected = 20; ///< successes, of 90 that make sense
};

extern const std::vector<RandomCommand> LAND_COMMANDS;
extern const std::vector<RandomCommand> ROAD_COMMANDS;
extern const std::vector<RandomCommand> RAIL_COMMANDS;
extern const std::vector<RandomCommand> TOWN_COMMANDS;
extern const std::vector<RandomCommand> STATION_COMMANDS;
extern const std::vector<RandomCommand> VEHICLE_COMMANDS;
extern const std::vector<RandomCommand> TRAIN_COMMANDS;
extern const std::vector<RandomCommand> ROADVEH_COMMANDS;
extern const std::vector<RandomCommand> AIRCRAFT_COMMANDS;
extern const std::vector<RandomCommand> INDUSTRY_COMMANDS;
extern const std::vector<RandomCommand> STOP_COMMANDS;

/** Expects that they are where their states tell, and that bays of stops are taken by those who are in them. */
void ExpectRoadVehiclesToBeOnTheirWay();
