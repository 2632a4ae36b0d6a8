/**
 * Raising and lowering land.
 *
 * Invariant: neighbouring corners differ by one level at most, so a corner that moves takes others with it. First all
 * new heights are found and every tile that touches one is asked; only when all agree does the land move.
 */
#include "map/terraform.h"

#include <algorithm>
#include <cstdlib>
#include <vector>

#include "catalogue/texts/error.h"
#include "command/command_func.h"
#include "command/command_procs.h"
#include "company/economy.h"
#include "grid/landscape.h"
#include "grid/slope_func.h"
#include "grid/tilearea_type.h"
#include "map/bridge_map.h"
#include "map/tunnel_map.h"
#include "pathfinder/pathfinder.h"
#include "settings/game_mode.h"
#include "settings/game_rules.h"
#include "town/town_func.h"
#include "viewport/viewport_func.h"

TileIndex _terraform_err_tile = INVALID_TILE;

namespace {

/** A list without repetitions that finds its tiles at once, as long as they are less than 32 rows and columns apart. */
class NearbyTiles {
public:
	bool Contains(TileIndex tile) const
	{
		const size_t position = this->positions[TileY(tile) % SIDE][TileX(tile) % SIDE];
		return position < this->tiles.size() && this->tiles[position] == tile;
	}
	void Add(TileIndex tile)
	{
		if (this->Contains(tile)) return;
		this->positions[TileY(tile) % SIDE][TileX(tile) % SIDE] = static_cast<uint16_t>(this->tiles.size());
		this->tiles.push_back(tile);
	}
	void Clear() { this->tiles.clear(); }

	size_t Length() const { return this->tiles.size(); }
	auto begin() const { return this->tiles.begin(); }
	auto end() const { return this->tiles.end(); }

private:
	static constexpr unsigned SIDE = 32;

	std::vector<TileIndex> tiles;
	uint16_t positions[SIDE][SIDE] = {}; ///< where in the list a tile is, if it is there
};

/** What becomes of a tile. */
struct NewGround {
	TileIndex tile;
	unsigned z; ///< height of the lowest corner in world units
	Slope slope;
	StringID obstacle; ///< the refusal when a bridge or a tunnel is in the way; else 0
};

/**
 * What a terraforming would change; the land itself stays as it is.
 *
 * A corner that moves by a level takes others along by as much. None of them is farther away than land is high, so
 * all tiles are near each other.
 */
struct TerraformerState {
	int step = 0;                   ///< 1 for up, -1 for down
	NearbyTiles corners;            ///< that move, by the tiles whose north corners they are
	NearbyTiles dirty_tiles;        ///< with a corner that moves
	std::vector<NewGround> grounds; ///< of these tiles, in the order in which they are asked

	int HeightOf(TileIndex tile) const { return TileHeight(tile) + (this->corners.Contains(tile) ? this->step : 0); }

	/** With all tiles that have it. */
	void AddCorner(TileIndex tile)
	{
		const bool has_x = TileX(tile) > 0;
		const bool has_y = TileY(tile) > 0;
		if (has_y) this->dirty_tiles.Add(tile - TileDiffXY(0, 1));
		if (has_x && has_y) this->dirty_tiles.Add(tile - TileDiffXY(1, 1));
		if (has_x) this->dirty_tiles.Add(tile - TileDiffXY(1, 0));
		this->dirty_tiles.Add(tile);
		this->corners.Add(tile);
	}
};

/** In the editor, land that is cleared looks as if it had always been open. */
class OldLandInEditor {
public:
	OldLandInEditor() : before(_generating_world)
	{
		if (_game_mode == GM_EDITOR) _generating_world = true;
	}
	~OldLandInEditor() { _generating_world = this->before; }
	OldLandInEditor(const OldLandInEditor &) = delete;
	OldLandInEditor &operator=(const OldLandInEditor &) = delete;

private:
	bool before;
};

/** Whether a map without sea around it keeps a corner as it is; then *at_edge is the place to show. */
bool IsTooCloseToEdge(TileIndex tile, TileIndex *at_edge)
{
	const unsigned x = TileX(tile);
	const unsigned y = TileY(tile);
	if (HasFreeformEdges()) return false;
	if (x > 1 && y > 1 && x < MapMaxX() - 1 && y < MapMaxY() - 1) return false;
	*at_edge = TileXY(x == 1 ? 0 : x, y == 1 ? 0 : y);
	return true;
}

/** Moves the north corner of a tile to a height, and its neighbours as far as they must follow. */
CommandCost TerraformTileHeight(TerraformerState &state, TileIndex tile, int height)
{
	if (height < 0) return CommandCost(TXT_ERROR_LAND_TOO_LOW);
	if (height > MAX_TILE_HEIGHT) return CommandCost(TXT_ERROR_LAND_TOO_HIGH);
	if (height == state.HeightOf(tile)) return CMD_ERROR;
	if (IsTooCloseToEdge(tile, &_terraform_err_tile)) return CommandCost(TXT_ERROR_TOO_CLOSE_TO_MAP_EDGE);

	state.AddCorner(tile);
	static constexpr TileIndexDiffC NEIGHBOURS[] = {{1, 0}, {-1, 0}, {0, 1}, {0, -1}};
	for (TileIndexDiffC way : NEIGHBOURS) {
		const unsigned x = TileX(tile) + way.x;
		const unsigned y = TileY(tile) + way.y;
		if (x >= MapSizeX() || y >= MapSizeY()) continue;

		const TileIndex neighbour = TileXY(x, y);
		if (std::abs(height - state.HeightOf(neighbour)) <= 1) continue;
		const CommandCost more = TerraformTileHeight(state, neighbour, height - state.step);
		if (more.Failed()) return more;
	}
	return CommandCost();
}

/** The refusal when land would rise into a bridge or sink into a tunnel; else 0. */
StringID FindObstacle(TileIndex tile, bool raise, unsigned lowest_z, unsigned highest_z)
{
	if (raise) {
		const bool bridge = IsBridgeAbove(tile) && highest_z >= GetBridgeHeight(GetSouthernBridgeEnd(tile));
		return bridge ? TXT_ERROR_REMOVE_BRIDGE_FIRST : 0;
	}
	return IsTunnelInWay(tile, lowest_z) ? TXT_ERROR_WOULD_DAMAGE_TUNNEL : 0;
}

NewGround FindNewGround(const TerraformerState &state, TileIndex tile)
{
	const int north = state.HeightOf(tile);
	const int west = state.HeightOf(tile + TileDiffXY(1, 0));
	const int east = state.HeightOf(tile + TileDiffXY(0, 1));
	const int south = state.HeightOf(tile + TileDiffXY(1, 1));
	const int lowest = std::min({north, west, east, south});
	const int highest = std::max({north, west, east, south});

	Slope slope = highest > lowest + 1 ? SLOPE_STEEP : SLOPE_FLAT;
	if (west > lowest) slope |= SLOPE_W;
	if (south > lowest) slope |= SLOPE_S;
	if (east > lowest) slope |= SLOPE_E;
	if (north > lowest) slope |= SLOPE_N;

	const unsigned z = lowest * TILE_HEIGHT;
	return {tile, z, slope, FindObstacle(tile, state.step > 0, z, highest * TILE_HEIGHT)};
}

/** Finds which corners move with those of a tile, and what becomes of the land. */
CommandCost Plan(TerraformerState &state, TileIndex tile, const CornersToMove &move)
{
	_terraform_err_tile = INVALID_TILE;
	state.step = move.raise ? 1 : -1;
	state.corners.Clear();
	state.dirty_tiles.Clear();
	state.grounds.clear();

	static constexpr struct {
		Slope corner;
		TileIndexDiffC tile; ///< whose north corner it is
	} CORNERS[] = {{SLOPE_W, {1, 0}}, {SLOPE_S, {1, 1}}, {SLOPE_E, {0, 1}}, {SLOPE_N, {0, 0}}};

	for (const auto &corner : CORNERS) {
		const unsigned x = TileX(tile) + corner.tile.x;
		const unsigned y = TileY(tile) + corner.tile.y;
		if ((move.corners & corner.corner) == 0 || x >= MapSizeX() || y >= MapSizeY()) continue;

		const TileIndex t = TileXY(x, y);
		const CommandCost moved = TerraformTileHeight(state, t, static_cast<int>(TileHeight(t)) + state.step);
		if (moved.Failed()) return moved;
	}

	for (TileIndex t : state.dirty_tiles) {
		if (!IsTileType(t, MP_VOID)) state.grounds.push_back(FindNewGround(state, t));
	}
	return CommandCost();
}

/** Asks what is on a tile whether it may get its new ground; with DCF_EXECUTE it adapts to it. */
CommandCost TerraformTile(const NewGround &ground, DoCommandFlag flags)
{
	if (ground.obstacle != 0) return CommandCost(ground.obstacle);
	const OldLandInEditor old_land;
	const auto terraform = _tile_type_procs[GetTileType(ground.tile)]->terraform_tile;
	return terraform(ground.tile, flags | DCF_NO_STRUCTURES, ground.z, ground.slope);
}

/** Asks all tiles that a plan touches, and with DCF_EXECUTE moves the land. Returns what it costs. */
CommandCost CarryOut(const TerraformerState &state, DoCommandFlag flags)
{
	CommandCost total(EXPENSES_CONSTRUCTION, _price[BPR_TERRAFORM] * static_cast<int>(state.corners.Length()));
	for (const NewGround &ground : state.grounds) {
		const CommandCost cost = TerraformTile(ground, flags);
		if (cost.Failed()) {
			_terraform_err_tile = ground.tile;
			return cost;
		}
		total.AddCost(cost.GetCost());
	}

	if (flags & DCF_EXECUTE) {
		for (TileIndex t : state.corners) SetTileHeight(t, TileHeight(t) + state.step);
		for (TileIndex t : state.dirty_tiles) {
			NotifyWaterwayChange(t);
			MarkTileDirtyByTile(t);
		}
		ZodiNotifyTrackLayoutChange(); // slopes make a way longer
	}
	return total;
}

} // namespace

CommandCost CmdTerraformLand(TileIndex tile, DoCommandFlag flags, const CornersToMove &move)
{
	TerraformerState state;
	const CommandCost plan = Plan(state, tile, move);
	return plan.Failed() ? plan : CarryOut(state, flags);
}

CommandCost CmdLevelLand(TileIndex tile, DoCommandFlag flags, const LandToLevel &wish)
{
	const auto [reference_tile, step] = wish;
	_terraform_err_tile = INVALID_TILE;

	const int reference = TileHeight(reference_tile);
	const int target = reference + step;
	if (target < 0 || target > MAX_TILE_HEIGHT) {
		return CommandCost(reference == 0 ? TXT_ERROR_LAND_TOO_LOW : TXT_ERROR_LAND_TOO_HIGH);
	}

	CommandCost refusal = step == 0 ? CommandCost(TXT_ERROR_LAND_ALREADY_LEVEL) : CMD_ERROR;
	Money money = GetAvailableMoneyForCommand();
	CommandCost total(EXPENSES_CONSTRUCTION);
	TerraformerState state; // one for all corners, since memory for each takes long
	for (TileIndex t : TileArea(tile, reference_tile)) {
		const int height = TileHeight(t);
		const int levels = std::abs(target - height);
		for (int level = 0; level < levels; level++) {
			/* A test leaves the land as it is, so each level has the same plan. */
			const bool is_planned = level > 0 && !(flags & DCF_EXECUTE);
			CommandCost price = is_planned ? CommandCost() : Plan(state, t, {SLOPE_N, height < target});
			if (price.Succeeded()) {
				SetTownRatingTestMode(true);
				price = CarryOut(state, flags & ~DCF_EXECUTE);
				SetTownRatingTestMode(false);
			}
			if (price.Failed()) {
				refusal = price;
				break;
			}

			if (flags & DCF_EXECUTE) {
				money -= price.GetCost();
				if (money < 0) {
					_additional_cash_required = price.GetCost();
					return total;
				}
				CarryOut(state, flags);
			}
			total.AddCost(price);
		}
	}
	return total.GetCost() == 0 ? refusal : total;
}
