/**
 * What companies do in the busy game: a source for each kind of thing.
 *
 * A kind is a function that builds one more of it for the acting company, with all that it needs: a railway line has
 * its stations, depots, trains and orders. A constant `Business` in the same source makes it known; there is no list.
 * Invariant: everything is done by commands, and chance comes from the given dice alone.
 */
#pragma once

#include <algorithm>
#include <vector>

#include "base/random_func.h"
#include "command/acting.h"
#include "command/command_func.h"
#include "grid/map.h"

struct Business {
	/** Builds one more; false when the game refused, and another try may have more luck. */
	using Act = bool(Randomizer &dice);

	/** Companies take things up in the order of their names. */
	Business(const char *name, int at_start, Act *act);
	Business(const Business &) = delete;
	Business &operator=(const Business &) = delete;

	static const std::vector<const Business *> &All();

	const char *const name;
	const int at_start; ///< how many each company builds before the first tick
	Act *const act;
};

/** Gives a command as the acting company. */
template <RecordType Record>
CommandCost Do(Command<Record> cmd, TileIndex tile, const std::type_identity_t<Record> &what = {})
{
	const ActAs same_as_before(_current_company); // some commands leave somebody else behind
	return DoCommandPInternal(MakeCommand(tile, what, cmd));
}
/** Whether it would be done. */
template <RecordType Record>
bool MayDo(Command<Record> cmd, TileIndex tile, const std::type_identity_t<Record> &what = {})
{
	const ActAs same_as_before(_current_company);
	return DoCommandPInternal(MakeCommand(tile, what, cmd), true).Succeeded();
}

/** A random tile that suits; INVALID_TILE when none was found. */
template <typename Suits>
TileIndex FindTile(Randomizer &dice, Suits suits)
{
	constexpr int TRIES = 5000;
	for (int i = 0; i < TRIES; i++) {
		const TileIndex tile = dice.Next(MapSize());
		if (suits(tile)) return tile;
	}
	return INVALID_TILE;
}

/** Another tile, up to `reach` tiles away along both axes, but within the map. */
inline TileIndex FindTileNearby(Randomizer &dice, TileIndex tile, unsigned reach)
{
	const unsigned x = TileX(tile) + dice.Next(reach + 1);
	const unsigned y = TileY(tile) + dice.Next(reach + 1);
	return TileXY(std::min(x, MapMaxX() - 1), std::min(y, MapMaxY() - 1));
}
