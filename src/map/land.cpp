/**
 * The turn of every tile, bare land, and the two commands that clear.
 *
 * The tile loop visits the tiles in a fixed order, since many of them draw random numbers: 256 ticks, a tile of each
 * block of 16 x 16 in every one of them.
 */
#include "map/land.h"

#include <algorithm>

#include "command/command_func.h"
#include "command/command_procs.h"
#include "company/company_func.h"
#include "grid/landscape.h"
#include "grid/tilearea_type.h"
#include "industry/industry_func.h"
#include "map/animated_tile.h"
#include "map/bridge_map.h"
#include "map/clear_map.h"
#include "map/tree.h"
#include "pathfinder/pathfinder.h"
#include "settings/game_mode.h"
#include "settings/game_rules.h"
#include "station/station_func.h"
#include "town/town_func.h"
#include "vehicle/effectvehicle.h"
#include "viewport/viewport_func.h"

/** Side of the blocks of which one tile has its turn in each tick. */
static constexpr unsigned BLOCK = 16;

TileIndex _cur_tileloop_tile;

void RunTileLoop()
{
	const unsigned last_column = MapMaxX();
	TileIndex tile = _cur_tileloop_tile;
	for (unsigned turns = MapSize() / (BLOCK * BLOCK); turns > 0; turns--) {
		_tile_type_procs[GetTileType(tile)]->tile_loop(tile);
		tile += BLOCK;
		/* Behind the last block of a row begins the next line of tiles, but the next row of blocks is farther down. */
		if ((tile & last_column) < BLOCK) tile = (tile + (BLOCK - 1) * MapSizeX()) & _map_tile_mask;
	}

	/* Steps of nine tiles through the block, so that neighbours are not seen right after each other. */
	tile += 9;
	if (TileX(tile) >= BLOCK) tile = (tile + MapSizeX()) & TileXY(BLOCK - 1, BLOCK - 1);
	_cur_tileloop_tile = tile;
}

void CallLandscapeTick()
{
	OnTick_Town();
	OnTick_Trees();
	OnTick_Station();
	OnTick_Industry();
	OnTick_Companies();
}

void InitializeLandscape()
{
	const unsigned first = HasFreeformEdges() ? 1 : 0;
	const TileIndex meadow = TileXY(first, first); // all others are like it
	MakeClear(meadow, CLEAR_GRASS, MAX_DENSITY);
	SetTileHeight(meadow, 0);
	SetTropicZone(meadow, TROPICZONE_NORMAL);
	ClearBridgeMiddle(meadow);
	const Tile tile = _m[meadow];
	const TileExtended extended = _me[meadow];
	for (unsigned y = first; y < MapMaxY(); y++) {
		std::fill_n(&_m[TileXY(first, y)], MapMaxX() - first, tile);
		std::fill_n(&_me[TileXY(first, y)], MapMaxX() - first, extended);
		MakeVoid(TileXY(MapMaxX(), y));
	}
	for (unsigned x = 0; x < MapSizeX(); x++) MakeVoid(TileXY(x, MapMaxY()));
}

void DoClearSquare(TileIndex tile)
{
	if (_tile_type_procs[GetTileType(tile)]->animate_tile != nullptr) DeleteAnimatedTile(tile);
	MakeClear(tile, CLEAR_GRASS, _generating_world ? MAX_DENSITY : 0);
	NotifyWaterwayChange(tile);
	MarkTileDirtyByTile(tile);
}

CommandCost CmdLandscapeClear(TileIndex tile, DoCommandFlag flags, const NoFields &)
{
	return _tile_type_procs[GetTileType(tile)]->clear_tile(tile, flags);
}

/** Blows up a corner of an area that is being cleared. */
static void ShowExplosion(TileIndex tile, bool single_tile)
{
	const int x = TileX(tile) * TILE_SIZE + TILE_SIZE / 2;
	const int y = TileY(tile) * TILE_SIZE + TILE_SIZE / 2;
	CreateEffectVehicleAbove(x, y, 2, single_tile ? EV_EXPLOSION_SMALL : EV_EXPLOSION_LARGE);
}

CommandCost CmdClearArea(TileIndex tile, DoCommandFlag flags, const AreaToClear &wish)
{
	const unsigned left = std::min(TileX(tile), TileX(wish.end));
	const unsigned right = std::max(TileX(tile), TileX(wish.end));
	const unsigned top = std::min(TileY(tile), TileY(wish.end));
	const unsigned bottom = std::max(TileY(tile), TileY(wish.end));

	Money money = GetAvailableMoneyForCommand();
	CommandCost total(EXPENSES_CONSTRUCTION);
	bool any_cleared = false;
	for (unsigned x = left; x <= right; x++) {
		for (unsigned y = top; y <= bottom; y++) {
			const TileIndex t = TileXY(x, y);
			const CommandCost price = DoCommand(t, {}, flags & ~DCF_EXECUTE, CMD_LANDSCAPE_CLEAR);
			if (price.Failed()) continue;

			if (flags & DCF_EXECUTE) {
				money -= price.GetCost();
				if (price.GetCost() > 0 && money < 0) {
					_additional_cash_required = price.GetCost();
					return total;
				}
				DoCommand(t, {}, flags, CMD_LANDSCAPE_CLEAR);
				const bool corner = (x == left || x == right) && (y == top || y == bottom);
				if (corner) ShowExplosion(t, left == right && top == bottom);
			}
			total.AddCost(price);
			any_cleared = true;
		}
	}
	return any_cleared ? total : CMD_ERROR;
}
