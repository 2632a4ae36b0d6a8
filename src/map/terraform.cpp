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

/** What a terraforming would change; the land itself stays as it is. */
struct TerraformerState {
	struct CornerHeight {
		TileIndex tile; ///< whose north corner it is
		uint8_t height;
	};

	std::vector<TileIndex> dirty_tiles; ///< with a corner that moves, in the order in which they are asked
	std::vector<CornerHeight> corner_heights;

	void Clear()
	{
		this->dirty_tiles.clear();
		this->corner_heights.clear();
	}

	int HeightOf(TileIndex tile) const
	{
		const auto found = std::find_if(this->corner_heights.begin(), this->corner_heights.end(),
			[tile](const CornerHeight &corner) { return corner.tile == tile; });
		return found != this->corner_heights.end() ? found->height : TileHeight(tile);
	}

	void SetHeight(TileIndex tile, int height)
	{
		for (CornerHeight &corner : this->corner_heights) {
			if (corner.tile != tile) continue;
			corner.height = height;
			return;
		}
		this->corner_heights.push_back({tile, static_cast<uint8_t>(height)});
	}

	void AddDirtyTile(TileIndex tile)
	{
		const auto end = this->dirty_tiles.end();
		if (std::find(this->dirty_tiles.begin(), end, tile) == end) this->dirty_tiles.push_back(tile);
	}

	/** All tiles that have the north corner of this one. */
	void AddDirtyTilesAround(TileIndex tile)
	{
		const bool has_x = TileX(tile) > 0;
		const bool has_y = TileY(tile) > 0;
		if (has_y) this->AddDirtyTile(tile - TileDiffXY(0, 1));
		if (has_x && has_y) this->AddDirtyTile(tile - TileDiffXY(1, 1));
		if (has_x) this->AddDirtyTile(tile - TileDiffXY(1, 0));
		this->AddDirtyTile(tile);
	}
};

/** The new shape of a tile; heights in levels. */
struct NewGround {
	int lowest;
	int highest;
	Slope slope;

	NewGround(const TerraformerState &state, TileIndex tile)
	{
		const int north = state.HeightOf(tile);
		const int west = state.HeightOf(tile + TileDiffXY(1, 0));
		const int east = state.HeightOf(tile + TileDiffXY(0, 1));
		const int south = state.HeightOf(tile + TileDiffXY(1, 1));
		this->lowest = std::min({north, west, east, south});
		this->highest = std::max({north, west, east, south});
		this->slope = this->highest > this->lowest + 1 ? SLOPE_STEEP : SLOPE_FLAT;
		if (west > this->lowest) this->slope |= SLOPE_W;
		if (south > this->lowest) this->slope |= SLOPE_S;
		if (east > this->lowest) this->slope |= SLOPE_E;
		if (north > this->lowest) this->slope |= SLOPE_N;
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

	state.AddDirtyTilesAround(tile);
	state.SetHeight(tile, height);

	CommandCost cost(EXPENSES_CONSTRUCTION, _price[BPR_TERRAFORM]);
	static constexpr TileIndexDiffC NEIGHBOURS[] = {{1, 0}, {-1, 0}, {0, 1}, {0, -1}};
	for (TileIndexDiffC step : NEIGHBOURS) {
		const unsigned x = TileX(tile) + step.x;
		const unsigned y = TileY(tile) + step.y;
		if (x >= MapSizeX() || y >= MapSizeY()) continue;

		const TileIndex neighbour = TileXY(x, y);
		const int difference = height - state.HeightOf(neighbour);
		if (std::abs(difference) <= 1) continue;
		const CommandCost more = TerraformTileHeight(state, neighbour, difference > 0 ? height - 1 : height + 1);
		if (more.Failed()) return more;
		cost.AddCost(more);
	}
	return cost;
}

/** Asks what is above, below and on a tile whether it may get a new shape; with DCF_EXECUTE it adapts to it. */
CommandCost TerraformTile(const TerraformerState &state, TileIndex tile, DoCommandFlag flags, bool raise)
{
	const NewGround ground(state, tile);
	const unsigned lowest_z = ground.lowest * TILE_HEIGHT;
	const unsigned highest_z = ground.highest * TILE_HEIGHT;

	if (raise && IsBridgeAbove(tile) && highest_z >= GetBridgeHeight(GetSouthernBridgeEnd(tile))) {
		return CommandCost(TXT_ERROR_REMOVE_BRIDGE_FIRST);
	}
	if (!raise && IsTunnelInWay(tile, lowest_z)) return CommandCost(TXT_ERROR_WOULD_DAMAGE_TUNNEL);

	const OldLandInEditor old_land;
	return _tile_type_procs[GetTileType(tile)]->terraform_tile(tile, flags | DCF_NO_STRUCTURES, lowest_z, ground.slope);
}

/** Finds which corners move with those of a tile, and what that costs; the land stays as it is. */
CommandCost Plan(TerraformerState &state, TileIndex tile, const CornersToMove &move)
{
	_terraform_err_tile = INVALID_TILE;

	static constexpr struct {
		Slope corner;
		TileIndexDiffC tile; ///< whose north corner it is
	} CORNERS[] = {{SLOPE_W, {1, 0}}, {SLOPE_S, {1, 1}}, {SLOPE_E, {0, 1}}, {SLOPE_N, {0, 0}}};

	CommandCost total(EXPENSES_CONSTRUCTION);
	for (const auto &corner : CORNERS) {
		const unsigned x = TileX(tile) + corner.tile.x;
		const unsigned y = TileY(tile) + corner.tile.y;
		if ((move.corners & corner.corner) == 0 || x >= MapSizeX() || y >= MapSizeY()) continue;

		const TileIndex t = TileXY(x, y);
		const int height = TileHeight(t);
		const CommandCost cost = TerraformTileHeight(state, t, move.raise ? height + 1 : height - 1);
		if (cost.Failed()) return cost;
		total.AddCost(cost);
	}
	return total;
}

/** Asks all tiles that a plan touches, and with DCF_EXECUTE moves the land. Returns what the tiles cost. */
CommandCost CarryOut(const TerraformerState &state, DoCommandFlag flags, bool raise)
{
	CommandCost total(EXPENSES_CONSTRUCTION);
	for (TileIndex t : state.dirty_tiles) {
		if (IsTileType(t, MP_VOID)) continue;
		const CommandCost cost = TerraformTile(state, t, flags, raise);
		if (cost.Failed()) {
			_terraform_err_tile = t;
			return cost;
		}
		total.AddCost(cost);
	}

	if (flags & DCF_EXECUTE) {
		for (const auto &corner : state.corner_heights) SetTileHeight(corner.tile, corner.height);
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
	CommandCost total = Plan(state, tile, move);
	if (total.Failed()) return total;
	const CommandCost work = CarryOut(state, flags, move.raise);
	if (work.Failed()) return work;
	total.AddCost(work);
	return total;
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
		int height = TileHeight(t);
		while (height != target) {
			const bool raise = height < target;
			state.Clear();
			CommandCost price = Plan(state, t, {SLOPE_N, raise});
			if (price.Succeeded()) {
				SetTownRatingTestMode(true);
				price.AddCost(CarryOut(state, flags & ~DCF_EXECUTE, raise));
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
				CarryOut(state, flags, raise);
			}
			total.AddCost(price);
			height += raise ? 1 : -1;
		}
	}
	return total.GetCost() == 0 ? refusal : total;
}
