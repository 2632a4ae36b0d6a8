/**
 * Planting trees: a rectangle at once, skipping what is no place for them.
 */
#include "base/math_func.h"
#include "base/random_func.h"
#include "catalogue/texts/error.h"
#include "command/acting.h"
#include "command/command_func.h"
#include "command/command_procs.h"
#include "company/company_base.h"
#include "company/economy.h"
#include "grid/slope_func.h"
#include "grid/tilearea_type.h"
#include "map/bridge_map.h"
#include "map/clear_map.h"
#include "map/tree.h"
#include "map/water_map.h"
#include "settings/game_mode.h"
#include "settings/game_rules.h"
#include "settings/game_settings.h"
#include "town/town.h"
#include "town/town_func.h"
#include "viewport/viewport_func.h"

static bool GrowsInClimate(TreeType type, unsigned climate)
{
	return IsInsideBS(type, _tree_base_by_landscape[climate], _tree_count_by_landscape[climate]);
}

/** In the tropics each type keeps to its zone; the editor makes rainforests by planting them. */
static bool GrowsInZone(TreeType type, TropicZone zone)
{
	if (type == TREE_INVALID || GetClimate() != CLIMATE_TROPIC) return true;
	if (type == TREE_CACTUS) return zone == TROPICZONE_DESERT;
	if (type < TREE_CACTUS) return zone == TROPICZONE_RAINFOREST || _game_mode == GM_EDITOR;
	return zone == TROPICZONE_NORMAL;
}

/** Why open land or a coast takes no tree; INVALID_STRING_ID when it takes one. */
static StringID WhyNoPlaceForTree(TileIndex tile, TreeType type)
{
	switch (GetTileType(tile)) {
		case MP_WATER:
			if (!IsCoastTile(tile) || IsSlopeWithOneCornerRaised(GetTileSlope(tile))) {
				return TXT_ERROR_CANT_BUILD_ON_WATER;
			}
			break;
		case MP_CLEAR: break;
		default: return TXT_ERROR_SITE_UNSUITABLE;
	}
	if (IsBridgeAbove(tile)) return TXT_ERROR_SITE_UNSUITABLE;
	return GrowsInZone(type, GetTropicZone(tile)) ? INVALID_STRING_ID : TXT_ERROR_WRONG_TERRAIN_FOR_TREE;
}

static void PleaseTown(TileIndex tile, DoCommandFlag flags)
{
	constexpr int RATING_FOR_TREE = 7;
	constexpr int BEST_RATING_BY_TREES = 220;

	if (_game_mode == GM_EDITOR || !Company::IsValidID(_current_company)) return;
	Town *t = ClosestTownFromTile(tile, _settings_game.economy.dist_local_authority);
	if (t != nullptr) ChangeTownRating(t, RATING_FOR_TREE, BEST_RATING_BY_TREES, flags);
}

/** Adds a tree to those on a tile; false when it has all it can hold. The editor takes that for done. */
static bool PlantAnotherTree(TileIndex tile, DoCommandFlag flags)
{
	const bool full = GetTreeCount(tile) == MAX_TREES;
	if (full) return _game_mode == GM_EDITOR;
	if (flags & DCF_EXECUTE) {
		AddTreeCount(tile, 1);
		MarkTileDirtyByTile(tile);
	}
	return true;
}

static void MakeFirstTree(TileIndex tile, TreeType type)
{
	if (type == TREE_INVALID) {
		type = GetRandomTreeType(tile, GB(Random(), 24, 8));
		if (type == TREE_INVALID) type = TREE_CACTUS;
	}
	const bool editor = _game_mode == GM_EDITOR;
	PlantTreesOnTile(tile, type, 1, editor ? TREE_GROWTH_FULL : TREE_GROWTH_SEEDLING);
	MarkTileDirtyByTile(tile);
	if (editor && IsRainforestTree(type)) SetTropicZone(tile, TROPICZONE_RAINFOREST);
}

/** Plants the first tree of a tile, in the place of rocks and fields. */
static CommandCost PlantFirstTree(TileIndex tile, TreeType type, DoCommandFlag flags)
{
	CommandCost cost(EXPENSES_OTHER, _price[BPR_TREE_PLANT]);
	if (IsTileType(tile, MP_CLEAR)) {
		const ClearGround ground = GetRawClearGround(tile);
		if (ground == CLEAR_ROCKS || ground == CLEAR_FIELDS) {
			const CommandCost clearing = DoCommand(tile, {}, flags, CMD_LANDSCAPE_CLEAR);
			if (clearing.Failed()) return clearing;
			cost.AddCost(clearing);
		}
	}
	PleaseTown(tile, flags);
	if (flags & DCF_EXECUTE) MakeFirstTree(tile, type);
	return cost;
}

CommandCost CmdPlantTree(TileIndex tile, DoCommandFlag flags, const TreesToPlant &wish)
{
	const auto [end, type] = wish;
	if (type != TREE_INVALID && !GrowsInClimate(type, GetClimate())) return CMD_ERROR;

	CommandCost total(EXPENSES_OTHER);
	StringID refusal = INVALID_STRING_ID; // of the last tile without a new tree
	for (TileIndex t : TileArea(tile, end)) {
		if (IsTileType(t, MP_TREES)) {
			if (PlantAnotherTree(t, flags)) {
				total.AddCost(_price[BPR_TREE_PLANT] * 2);
			} else {
				refusal = TXT_ERROR_TREE_ALREADY_HERE;
			}
			continue;
		}

		const StringID no_place = WhyNoPlaceForTree(t, type);
		if (no_place != INVALID_STRING_ID) {
			refusal = no_place;
			continue;
		}
		const CommandCost cost = PlantFirstTree(t, type, flags);
		if (cost.Failed()) return cost;
		total.AddCost(cost);
	}
	return total.GetCost() != 0 ? total : CommandCost(refusal);
}
