/**
 * Where industries may stand: the rules of the types about their place, and about the ground under their tiles.
 */
#include <algorithm>

#include "base/math_func.h"
#include "catalogue/texts/error.h"
#include "command/acting.h"
#include "command/command_func.h"
#include "grid/slope_func.h"
#include "grid/tilearea_type.h"
#include "industry/industry_build.h"
#include "industry/industry_func.h"
#include "industry/industrytype.h"
#include "map/bridge_map.h"
#include "map/snow_line.h"
#include "map/terraform.h"
#include "map/water_map.h"
#include "newgrf/callbacks.h"
#include "newgrf/industries.h"
#include "settings/game_mode.h"
#include "settings/game_rules.h"
#include "settings/game_settings.h"
#include "vehicle/vehicle_position.h"

/* The rules of single types. */

/** How far from the snow line forests and farms stay, which need the one side or the other. */
static constexpr unsigned SNOW_MARGIN = 2 * TILE_HEIGHT;

static bool IsArctic() { return GetClimate() == CLIMATE_ARCTIC; }

static bool IsNearMapEdge(TileIndex tile)
{
	// Measured from the tile one step further along both axes. The refinery's limit holds for oil
	// rigs too.
	return DistanceFromEdge(tile + TileDiffXY(1, 1)) < _settings_game.game_creation.oil_refinery_limit;
}

static CommandCost CheckNewIndustry_NULL(TileIndex) { return CommandCost(); }

static CommandCost CheckNewIndustry_Forest(TileIndex tile)
{
	// Ground exactly at the margin is still good for a forest: with the snow line at level 7,
	// level 9 passes and level 8 fails. Outside the arctic climate height does not matter.
	if (!IsArctic() || GetTileZ(tile) >= HighestSnowLine() + SNOW_MARGIN) return CommandCost();
	return CommandCost(TXT_ERROR_FOREST_ABOVE_SNOW_LINE);
}

static CommandCost CheckNewIndustry_OilRefinery(TileIndex tile)
{
	if (_game_mode == GM_EDITOR || IsNearMapEdge(tile)) return CommandCost();
	return CommandCost(TXT_ERROR_ONLY_NEAR_MAP_EDGE);
}

static CommandCost CheckNewIndustry_Farm(TileIndex tile)
{
	// Here the margin itself is excluded: with the snow line at level 7, a farm may stand at level
	// 4, but not at level 5, because 5 + 2 is not below 7.
	if (!IsArctic() || GetTileZ(tile) + SNOW_MARGIN < HighestSnowLine()) return CommandCost();
	return CommandCost(TXT_ERROR_FARM_BELOW_SNOW_LINE);
}

static CommandCost CheckNewIndustry_Plantation(TileIndex tile)
{
	return GetTropicZone(tile) != TROPICZONE_DESERT ? CommandCost() : CommandCost(TXT_ERROR_NOT_IN_DESERT);
}

static CommandCost CheckNewIndustry_Water(TileIndex tile)
{
	return GetTropicZone(tile) == TROPICZONE_DESERT ? CommandCost() : CommandCost(TXT_ERROR_ONLY_IN_DESERT);
}

static CommandCost CheckNewIndustry_Lumbermill(TileIndex tile)
{
	return GetTropicZone(tile) == TROPICZONE_RAINFOREST ? CommandCost() : CommandCost(TXT_ERROR_ONLY_IN_RAINFOREST);
}

static CommandCost CheckNewIndustry_BubbleGen(TileIndex tile)
{
	constexpr unsigned HIGHEST = 4 * TILE_HEIGHT;
	return GetTileZ(tile) <= HIGHEST ? CommandCost() : CommandCost(TXT_ERROR_ONLY_IN_LOW_AREAS);
}

static CommandCost CheckNewIndustry_OilRig(TileIndex tile)
{
	// Unlike the refinery, the rig is not free of its rule in the editor alone; the restrictions
	// must be switched off as well.
	if (_game_mode == GM_EDITOR && _ignore_restrictions) return CommandCost();
	if (TileHeight(tile) == 0 && IsNearMapEdge(tile)) return CommandCost();
	return CommandCost(TXT_ERROR_ONLY_NEAR_MAP_EDGE);
}

// Looked up by IndustryPlacementCheck, so the order must be that of the enum: a procedure out of
// place would silently apply its rule to other types.
CheckNewIndustryProc *const _check_new_industry_procs[CHECK_END] = {
	CheckNewIndustry_NULL,
	CheckNewIndustry_Forest,
	CheckNewIndustry_OilRefinery,
	CheckNewIndustry_Farm,
	CheckNewIndustry_Plantation,
	CheckNewIndustry_Water,
	CheckNewIndustry_Lumbermill,
	CheckNewIndustry_BubbleGen,
	CheckNewIndustry_OilRig,
};

/* The ground. */

bool IsSlopeRefused(Slope current, uint32_t refused)
{
	if (IsSteepSlope(current)) return true;
	if (current == SLOPE_FLAT) return false;
	// In a mask of refused slopes this bit refuses all that is not flat. MakeTileSpecs gives it to
	// the built-in tiles, except for those of the banks.
	if ((refused & SLOPE_STEEP) != 0) return true;

	/* A refused corner needs an edge beside it that is raised. */
	const auto lacks = [current](Slope edge) { return (current & edge) != edge; };
	// Bank tile 58 refuses SLOPE_E and so needs the whole edge SLOPE_SW: ground with W and S
	// raised passes, ground with only W raised lacks S and is refused.
	return ((refused & SLOPE_W) != 0 && lacks(SLOPE_NW)) || ((refused & SLOPE_S) != 0 && lacks(SLOPE_NE)) ||
		   ((refused & SLOPE_E) != 0 && lacks(SLOPE_SW)) || ((refused & SLOPE_N) != 0 && lacks(SLOPE_SE));
}

// While this holds, CheckIfIndustryTilesAreFree lets uneven ground pass, so whoever builds the
// industry has to level the site with CheckIfCanLevelIndustryPlatform.
bool IsGroundLevelledAtCreation()
{
	constexpr uint8_t GENERATOR_WITH_NOISE = 1;
	return _settings_game.game_creation.land_generator == GENERATOR_WITH_NOISE && _generating_world &&
		   !_ignore_restrictions;
}

/** A failure that has a text in any case. */
static CommandCost Explained(const CommandCost &failure)
{
	return failure.GetErrorMessage() != INVALID_STRING_ID ? failure : CommandCost(TXT_ERROR_SITE_UNSUITABLE);
}

/** Whether what stands on a tile gives way to a building of a type. */
static CommandCost CheckClearing(TileIndex tile, IndustryBehaviour behaviour)
{
	const bool only_on_houses = (behaviour & (INDUSTRYBEH_ONLY_INTOWN | INDUSTRYBEH_TOWN1200_MORE)) != 0;
	const bool is_house = IsTileType(tile, MP_HOUSE);
	if (only_on_houses && !is_house) return CommandCost(TXT_ERROR_ONLY_IN_TOWNS);

	// Types that must stand on houses get here with a house in any case. Those that only have to
	// be near a town may replace a house, but can take open land too, which is tested below.
	if (only_on_houses || (is_house && (behaviour & INDUSTRYBEH_ONLY_NEARTOWN) != 0)) {
		const ActAs town(OWNER_TOWN);
		// Without DCF_EXECUTE the command only tells whether clearing would succeed; the house
		// stays.
		return DoCommand(tile, {}, DCF_NONE, CMD_LANDSCAPE_CLEAR);
	}
	constexpr DoCommandFlag FLAGS = DCF_NO_STRUCTURES | DCF_NO_TOWN_RATING_TEST | DCF_NO_TOWN_RATING_CHANGE;
	return DoCommand(tile, {}, FLAGS, CMD_LANDSCAPE_CLEAR);
}

/** Whether a tile of a layout can be built there, but for its slope. */
static CommandCost CheckTile(TileIndex tile, const IndustryTileSpec *tile_spec, IndustryBehaviour behaviour)
{
	const CommandCost free = EnsureNoVehicleOnGround(tile);
	if (free.Failed()) return Explained(free);
	if (IsBridgeAbove(tile)) return CommandCost(TXT_ERROR_SITE_UNSUITABLE);

	const bool on_water = (behaviour & INDUSTRYBEH_BUILT_ONWATER) != 0;
	// Types built on water need water under each tile and all others need land, so a mismatch
	// either way fails. The flag that waives this shares its field with the refused slopes.
	if ((tile_spec->refused_slopes & IndustryTileSpec::NO_WATER_CHECK) == 0 && IsWaterTile(tile) != on_water) {
		return CommandCost(TXT_ERROR_SITE_UNSUITABLE);
	}
	return CommandCost();
}

// Goes through the tiles of the layout and returns the first failure. Slopes are the exception: a
// refused one is only noted, because whether it matters depends on all tiles together. The caller
// learns through custom_shape whether an add-on judged the shape of some tile.
CommandCost CheckIfIndustryTilesAreFree(const IndustrySite &site, bool *custom_shape)
{
	const IndustrySpec *spec = GetIndustrySpec(site.type);
	bool is_slope_refused = false;
	*custom_shape = false;

	for (const IndustryTileTable &entry : spec->layouts[site.layout]) {
		const TileIndex tile = TileAddWrap(site.tile, entry.offset);
		if (tile == INVALID_TILE || !IsValidTile(tile)) return CommandCost(TXT_ERROR_SITE_UNSUITABLE);

		const IndustryGfx gfx = GetTranslatedIndustryGfx(entry.gfx);
		if (gfx == GFX_WATERTILE_SPECIALCHECK) {
			// No building comes onto such a tile, so flat water is all it needs and the other
			// checks are skipped.
			if (IsTileType(tile, MP_WATER) && GetTileSlope(tile) == SLOPE_FLAT) continue;
			return CommandCost(TXT_ERROR_SITE_UNSUITABLE);
		}

		const IndustryTileSpec *tile_spec = GetIndustryTileSpec(gfx);
		const CommandCost usable = CheckTile(tile, tile_spec, spec->behaviour);
		if (usable.Failed()) return usable;

		if (tile_spec->addon.Answers(CBID_INDTILE_SHAPE_CHECK)) {
			const CommandCost shape =
				PerformIndustryTileSlopeCheck(site.tile, tile, tile_spec, site.type, gfx, site.layout);
			if (shape.Failed()) return Explained(shape);
			*custom_shape = true;
		} else if (IsSlopeRefused(GetTileSlope(tile), tile_spec->refused_slopes)) {
			is_slope_refused = true;
		}

		const CommandCost clearing = CheckClearing(tile, spec->behaviour);
		if (clearing.Failed()) return Explained(clearing);
	}

	// Uneven ground is excused if it will be levelled, but a single tile judged by an add-on
	// withdraws the excuse for the whole site.
	if (!is_slope_refused || (IsGroundLevelledAtCreation() && !*custom_shape)) return CommandCost();
	return CommandCost(TXT_ERROR_LAND_TOO_UNEVEN);
}

/* Levelling. */

/** Whether the four tiles around a tile's north corner are open land of about a height. */
static bool IsOpenAroundCorner(TileIndex tile, unsigned height)
{
	if (TileX(tile) == 0 || TileY(tile) == 0 || IsTileType(tile, MP_VOID)) return false;
	for (TileIndex t : TileArea(tile - TileDiffXY(1, 1), 2, 2)) {
		if (!IsTileType(t, MP_CLEAR) && !IsTileType(t, MP_TREES)) return false;
		if (Delta(TileHeight(t), height) > 1) return false;
	}
	return true;
}

/** Whether a tile's north corner can move to a height without drawing a whole hillside along. */
static bool CheckCanTerraformSurroundingTiles(TileIndex tile, unsigned height)
{
	if (TileX(tile) == 0 || TileY(tile) == 0 || IsTileType(tile, MP_VOID)) return false;
	for (TileIndex t : TileArea(tile - TileDiffXY(1, 1), 2, 2)) {
		if (!IsTileType(t, MP_CLEAR) && !IsTileType(t, MP_TREES)) return false;
		// The tile itself is among these four, so its corner may be at most one level off: for
		// height 5, a corner at 6 can pass and one at 7 cannot. A neighbour already at the height
		// needs no look at its own surroundings.
		if (TileHeight(t) != height && !IsOpenAroundCorner(t, height)) return false;
	}
	return true;
}

/** The ground under the buildings of a layout and around them; empty too close to the edge of the map. */
static TileArea GetIndustryPlatform(const IndustrySite &site)
{
	constexpr unsigned MARGIN = 4; // one tile before the buildings, and the corners behind the tile after them
	if (TileX(site.tile) <= 1 || TileY(site.tile) <= 1) return {};

	unsigned max_x = 0;
	unsigned max_y = 0;
	for (const IndustryTileTable &entry : GetIndustrySpec(site.type)->layouts[site.layout]) {
		if (entry.gfx == GFX_WATERTILE_SPECIALCHECK) continue;
		// Compared as int, so a negative offset loses against 0 instead of turning into a huge
		// unsigned number.
		max_x = std::max<int>(max_x, entry.offset.x);
		max_y = std::max<int>(max_y, entry.offset.y);
	}
	// If the greatest offset is 3, the area runs from -1 to 5, which is 7 or 3 + 4 tiles. A tile's
	// height is that of its north corner, so the last row holds the far corners of the row before
	// it.
	const TileArea platform(site.tile - TileDiffXY(1, 1), max_x + MARGIN, max_y + MARGIN);
	const bool is_on_map =
		TileX(platform.tile) + platform.w < MapMaxX() && TileY(platform.tile) + platform.h < MapMaxY();
	return is_on_map ? platform : TileArea();
}

bool CheckIfCanLevelIndustryPlatform(const IndustrySite &site, DoCommandFlag flags)
{
	const TileArea platform = GetIndustryPlatform(site);
	if (platform.w == 0) return false;

	const unsigned height = TileHeight(site.tile);
	const ActAs town(OWNER_TOWN);
	const auto move_corner = [height](TileIndex tile, DoCommandFlag how) {
		const CornersToMove corner{SLOPE_N, height > TileHeight(tile)};
		return DoCommand(tile, corner, how, CMD_TERRAFORM_LAND);
	};

	// This pass only tests, so a failure at any corner leaves the land untouched.
	for (TileIndex tile : platform) {
		if (TileHeight(tile) == height) continue;
		if (!CheckCanTerraformSurroundingTiles(tile, height)) return false;
		if (move_corner(tile, flags & ~DCF_EXECUTE).Failed()) return false;
	}

	if ((flags & DCF_EXECUTE) == 0) return true;
	for (TileIndex tile : platform) {
		// Each command moves a corner by one level. The steps are counted anew for each tile,
		// since moving earlier corners may have drawn this one along.
		for (unsigned steps = Delta(TileHeight(tile), height); steps > 0; steps--) move_corner(tile, flags);
	}
	return true;
}
