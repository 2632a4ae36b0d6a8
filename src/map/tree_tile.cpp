/**
 * The life of trees: they grow, seed their neighbours, wither, and leave open land behind.
 */
#include <algorithm>

#include "base/random_func.h"
#include "catalogue/sounds.h"
#include "catalogue/texts/land.h"
#include "command/acting.h"
#include "command/command_type.h"
#include "company/company_base.h"
#include "company/economy.h"
#include "grid/landscape.h"
#include "map/clear_map.h"
#include "map/land.h"
#include "map/snow_line.h"
#include "map/tile_draw.h"
#include "map/tree.h"
#include "map/water.h"
#include "pathfinder/pathfinder.h"
#include "settings/game_rules.h"
#include "settings/game_settings.h"
#include "sound/sound_func.h"
#include "town/town.h"
#include "town/town_func.h"
#include "viewport/viewport_func.h"

// Handles what happens to a tile of trees, reached through the table of procedures at the end.
// Most work is done in the tile loop: a visit updates the ground for the climate and steps a
// counter, and when that wraps, the youngest tree ages. A seedling grows up, then chance decides
// whether it withers, gets company, seeds a neighbour or just stands. A withered tree falls in the
// end, and the last one leaves behind the ground that was recorded under it. The state is kept in
// the tile's own bytes, so the step that may replace the tile comes last.
static unsigned GetSlopeZ_Trees(TileIndex tile, unsigned x, unsigned y) { return GetBareSlopeZ(tile, x, y); }

// The town's rating falls once for the tile, however many trees stand on it, and only when a
// company acts.
static CommandCost ClearTile_Trees(TileIndex tile, DoCommandFlag flags)
{
	constexpr int RATING_FOR_TREE = -35;
	constexpr int RAINFOREST_FACTOR = 4;

	if (Company::IsValidID(_current_company)) {
		Town *t = ClosestTownFromTile(tile, _settings_game.economy.dist_local_authority);
		if (t != nullptr) ChangeTownRating(t, RATING_FOR_TREE, RATING_MINIMUM, flags);
	}

	// Counted before the tile is cleared, as the number is lost with the trees. Three rainforest
	// trees cost 3 * 4 = 12 times the price, three others 3 times.
	const int trees = GetTreeCount(tile) * (IsRainforestTree(GetTreeType(tile)) ? RAINFOREST_FACTOR : 1);
	if (flags & DCF_EXECUTE) DoClearSquare(tile);

	CommandCost cost(EXPENSES_CONSTRUCTION, _price[BPR_TREE_CLEAR]);
	cost.MultiplyCost(trees);
	return cost;
}

static void GetTileDesc_Trees(TileIndex tile, TileDesc *td)
{
	const TreeType type = GetTreeType(tile);
	td->text = TXT_LAND_TILE_TREES;
	if (IsRainforestTree(type)) td->text = TXT_LAND_TILE_RAINFOREST;
	// The cactus comes right after the range of rainforest types, so this never overrides the text
	// above.
	if (type == TREE_CACTUS) td->text = TXT_LAND_TILE_CACTUS;
	td->owners[0] = GetTileOwner(tile);
}

static TrackStatus GetTileTrackStatus_Trees(TileIndex, TransportType, unsigned, DiagDirection) { return 0; }

// There is nothing to hand over, as MakeTree gives the tile to OWNER_NONE.
static void ChangeTileOwner_Trees(TileIndex, Owner, Owner) {}

static Foundation GetFoundation_Trees(TileIndex, Slope) { return FOUNDATION_NONE; }

// The new height and slope are ignored: any change of the land clears the trees, at the usual
// price.
static CommandCost TerraformTile_Trees(TileIndex tile, DoCommandFlag flags, unsigned, Slope)
{
	return ClearTile_Trees(tile, flags);
}

/* The climates. */

/** Whether something can be heard from a wood in this turn. */
static bool IsWoodLoud(uint32_t r) { return Chance16I(1, 200, r); }

/** Snow covers the ground, or melts, at once. */
static void UpdateTreeSnow(TileIndex tile)
{
	// The added level makes snow begin one level below the snow line; a negative result means land
	// without snow.
	const int height = static_cast<int>(GetTileZ(tile) + TILE_HEIGHT) - GetSnowLine();
	const TreeGround ground = GetTreeGround(tile);

	if (height < 0) {
		switch (ground) {
			case TREE_GROUND_SNOW_DESERT: SetTreeGroundDensity(tile, TREE_GROUND_GRASS, MAX_DENSITY); break;
			case TREE_GROUND_ROUGH_SNOW: SetTreeGroundDensity(tile, TREE_GROUND_ROUGH, MAX_DENSITY); break;
			default: return;
		}
		MarkTileDirtyByTile(tile);
		return;
	}

	const unsigned density = std::min<unsigned>(height / TILE_HEIGHT, MAX_DENSITY);
	switch (ground) {
		case TREE_GROUND_GRASS: SetTreeGroundDensity(tile, TREE_GROUND_SNOW_DESERT, density); break;
		case TREE_GROUND_ROUGH: SetTreeGroundDensity(tile, TREE_GROUND_ROUGH_SNOW, density); break;
		case TREE_GROUND_SNOW_DESERT:
		case TREE_GROUND_ROUGH_SNOW:
			if (GetTreeDensity(tile) != density) {
				SetTreeGroundDensity(tile, ground, density);
				break;
			}
			if (density == MAX_DENSITY) {
				const uint32_t r = Random();
				if (IsWoodLoud(r)) SndPlayTileFx(HasBit(r, 31) ? SND_WIND_STRONG : SND_WIND, tile);
			}
			// Nothing visible has changed, so the tile is not repainted.
			return;
		default: return;
	}
	MarkTileDirtyByTile(tile);
}

static void TileLoopTreesDesert(TileIndex tile)
{
	static constexpr uint16_t FOREST_SOUNDS[] = {
		SND_RAINFOREST_1, SND_RAINFOREST_2, SND_RAINFOREST_3, SND_RAINFOREST_4};

	switch (GetTropicZone(tile)) {
		case TROPICZONE_DESERT:
			// Once the ground is desert, later visits have nothing to set or repaint.
			if (GetTreeGround(tile) == TREE_GROUND_SNOW_DESERT) break;
			SetTreeGroundDensity(tile, TREE_GROUND_SNOW_DESERT, MAX_DENSITY);
			MarkTileDirtyByTile(tile);
			break;
		case TROPICZONE_RAINFOREST: {
			const uint32_t r = Random();
			if (IsWoodLoud(r)) SndPlayTileFx(FOREST_SOUNDS[GB(r, 16, 2)], tile);
			break;
		}
		default: break;
	}
}

/* Growth. */

static bool MayTreesSpreadFrom(TileIndex tile)
{
	const bool rainforest = GetClimate() == CLIMATE_TROPIC && GetTropicZone(tile) == TROPICZONE_RAINFOREST;
	const unsigned placement = _settings_game.construction.extra_tree_placement;
	// A rainforest spreads under both settings that allow extra trees, other woods only under
	// EXTRA_TREES_EVERYWHERE.
	return rainforest ? placement != EXTRA_TREES_NONE : placement == EXTRA_TREES_EVERYWHERE;
}

/** Plants a tree of the same type on a tile beside this one, unless that land was cleared a short time ago. */
static void SeedNeighbour(TileIndex tile)
{
	// One of the eight directions is tried, once; if that tile does not suit, no other is sought.
	const TileIndex neighbour = TileAddWrap(tile, _tileoffs_by_dir[Random() & 7]);
	if (neighbour == INVALID_TILE || !CanPlantTreesOnTile(neighbour, false)) return;
	// Grass below full density marks the recently cleared land. Coasts and other kinds of ground
	// are not held back by it.
	const bool grass = IsTileType(neighbour, MP_CLEAR) && IsClearGround(neighbour, CLEAR_GRASS);
	if (grass && GetClearDensity(neighbour) != MAX_DENSITY) return;

	PlantTreesOnTile(neighbour, GetTreeType(tile), 1, TREE_GROWTH_SEEDLING);
	MarkTileDirtyByTile(neighbour);
}

/** What full-grown trees do next is a matter of chance; mostly nothing. */
static void DecideFateOfTrees(TileIndex tile)
{
	const bool too_dry =
		GetClimate() == CLIMATE_TROPIC && GetTreeType(tile) != TREE_CACTUS && GetTropicZone(tile) == TROPICZONE_DESERT;
	// Of eight equal chances, 0 withers, 1 adds a tree, 2 seeds a neighbour, and 3 to 7 do
	// nothing. On a full tile 1 seeds as well. Trees other than cacti wither in a desert without a
	// draw.
	const unsigned fate = too_dry ? 0 : GB(Random(), 0, 3);

	if (fate == 0) {
		SetTreeGrowth(tile, TREE_GROWTH_DYING);
	} else if (fate == 1 && GetTreeCount(tile) < MAX_TREES) {
		// The test for MAX_TREES protects the two bits of the number, which cannot hold a fifth
		// tree. The new seedling takes over the stored age, and the grown tree becomes one of the
		// others.
		AddTreeCount(tile, 1);
		SetTreeGrowth(tile, TREE_GROWTH_SEEDLING);
	} else if (fate <= 2) {
		if (MayTreesSpreadFrom(tile)) SeedNeighbour(tile);
	} else {
		return;
	}
	MarkTileDirtyByTile(tile);
}

/** The last tree has fallen: what it stood on is open again. */
static void RemoveLastTree(TileIndex tile)
{
	// Read first, because the calls below replace the tile and its bytes.
	const unsigned density = GetTreeDensity(tile);
	switch (GetTreeGround(tile)) {
		case TREE_GROUND_SHORE:
			MakeShore(tile);
			NotifyWaterwayChange(tile);
			break;
		case TREE_GROUND_GRASS: MakeClear(tile, CLEAR_GRASS, density); break;
		case TREE_GROUND_ROUGH: MakeClear(tile, CLEAR_ROUGH, MAX_DENSITY); break;
		case TREE_GROUND_ROUGH_SNOW:
			// Snow is laid over rough land so that the ground beneath is remembered;
			// PlantTreesOnTile looks for it there.
			MakeClear(tile, CLEAR_ROUGH, MAX_DENSITY);
			MakeSnow(tile, density);
			break;
		default:
			// Desert and snow share one ground value, and only the climate tells them apart.
			if (GetClimate() == CLIMATE_TROPIC) {
				MakeClear(tile, CLEAR_DESERT, density);
			} else {
				MakeClear(tile, CLEAR_GRASS, MAX_DENSITY);
				MakeSnow(tile, density);
			}
			break;
	}
}

static void AgeTrees(TileIndex tile)
{
	const unsigned growth = GetTreeGrowth(tile);
	// This age does not pass by itself: DecideFateOfTrees moves it to dying, back to seedling, or
	// leaves it, and repaints when needed.
	if (growth == TREE_GROWTH_FULL) {
		DecideFateOfTrees(tile);
		return;
	}

	if (growth < TREE_GROWTH_LAST) {
		SetTreeGrowth(tile, growth + 1);
	} else if (GetTreeCount(tile) > 1) {
		// The fallen tree was the youngest, and those left are full grown, so the stored age
		// returns to full.
		AddTreeCount(tile, -1);
		SetTreeGrowth(tile, TREE_GROWTH_FULL);
	} else {
		RemoveLastTree(tile);
	}
	MarkTileDirtyByTile(tile);
}

static void TileLoop_Trees(TileIndex tile)
{
	constexpr unsigned LAST_COUNT = 15;

	if (GetTreeGround(tile) == TREE_GROUND_SHORE) {
		TileLoop_Water(tile);
	} else {
		switch (GetClimate()) {
			case CLIMATE_ARCTIC: UpdateTreeSnow(tile); break;
			case CLIMATE_TROPIC: TileLoopTreesDesert(tile); break;
			default: break;
		}
	}

	TileLoopClearHelper(tile);

	// Read after the climate's update, which may just have changed ground and density.
	const unsigned counter = GetTreeCounter(tile);
	const unsigned density = GetTreeDensity(tile);
	// Grass thickens by one step at counts 7 and 15, twice in a round of 16 visits.
	if (counter % 8 == 7 && GetTreeGround(tile) == TREE_GROUND_GRASS && density < MAX_DENSITY) {
		SetTreeGroundDensity(tile, TREE_GROUND_GRASS, density + 1);
		MarkTileDirtyByTile(tile);
	}
	if (counter < LAST_COUNT) {
		SetTreeCounter(tile, counter + 1);
		return;
	}
	// Reset before ageing: AgeTrees may turn the tile into open land or shore, whose bytes must
	// not be written as a tree's counter.
	SetTreeCounter(tile, 0);
	AgeTrees(tile);
}

// A const object is local to its source file by default; `extern` makes this table visible to
// others. The entries have to keep the order in which TileTypeProcs declares them.
extern const TileTypeProcs _tile_type_trees_procs = {
	.draw_tile = DrawTile_Trees,
	.get_slope_z = GetSlopeZ_Trees,
	.clear_tile = ClearTile_Trees,
	.add_accepted_cargo = nullptr,
	.get_tile_desc = GetTileDesc_Trees,
	.get_tile_track_status = GetTileTrackStatus_Trees,
	.click_tile = nullptr,
	.animate_tile = nullptr,
	.tile_loop = TileLoop_Trees,
	.change_tile_owner = ChangeTileOwner_Trees,
	.add_produced_cargo = nullptr,
	.vehicle_enter_tile = nullptr,
	.get_foundation = GetFoundation_Trees,
	.terraform_tile = TerraformTile_Trees,
};
