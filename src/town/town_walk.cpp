/**
 * A town's step of growth: a walk along its roads, until there is room for a house or more road.
 *
 * Invariant: what a town builds depends on every random number and every tested command on the way, so their order is
 * part of the game's rules.
 */
#include "base/random_func.h"
#include "command/acting.h"
#include "command/command_func.h"
#include "grid/slope_func.h"
#include "grid/tile_map.h"
#include "map/bridge.h"
#include "map/tunnelbridge_map.h"
#include "map/water_map.h"
#include "road/road_cmd.h"
#include "road/road_func.h"
#include "road/road_map.h"
#include "settings/game_mode.h"
#include "settings/game_rules.h"
#include "town/town.h"
#include "town/town_func.h"
#include "town/town_growth.h"
#include "town/town_roads.h"

namespace {

/* What `grow_town_result` holds when no steps are left. */
constexpr int GROWTH_STOPPED = 0;
constexpr int GROWTH_BUILT = -1;
constexpr int GROWTH_MET_OTHER_TOWN = -2;

/** What happens after a look at a tile. */
enum class Walk : uint8_t {
	GOES_ON,
	ENDS, ///< in vain
};

class TownWalk {
public:
	explicit TownWalk(Town *t);
	/** Whether the town's next attempt can wait. */
	bool From(TileIndex start);

private:
	Walk LookAround(RoadBits pieces);
	void FollowRoad(RoadBits pieces);
	void JoinRoad();
	Walk LeaveRoad();
	Walk LayNewRoad();
	bool MoveOn(RoadBits pieces);

	void BuildHouse(TileIndex site);
	void GrowTownWithExtraHouse(TileIndex site);
	void BuildRoad(RoadBits pieces, DiagDirection dir);
	bool BuildBridge(DiagDirection dir);

	/** Where the road comes from; none at the start. */
	RoadBits WayBack() const
	{
		return this->dir == INVALID_DIAGDIR ? ROAD_NONE : DiagDirToRoadBits(ReverseDiagDir(this->dir));
	}
	bool HasGrid() const { return GetTownGridSide(this->t->road_layout) > 1; }

	Town *t;
	TileIndex tile = INVALID_TILE;
	DiagDirection dir = INVALID_DIAGDIR; ///< of the last step
	int grow_town_result;                ///< steps that are left, or how the walk ended
};

TownWalk::TownWalk(Town *t) : t(t)
{
	static constexpr int STEPS_FOR_9_HOUSES[] = {4, 2, 1, 1}; // by layout
	this->grow_town_result = static_cast<int>(t->house_count) * STEPS_FOR_9_HOUSES[t->road_layout] / 9 + 10;
}

/* Building. */

void TownWalk::BuildHouse(TileIndex site)
{
	if (IsTileType(site, MP_HOUSE)) return;
	if (Chance16(1, 6)) LevelTownLand(site);
	if (BuildTownHouse(this->t, site)) this->grow_town_result = GROWTH_BUILT;
}

/** Fills a gap that houses leave between them. */
void TownWalk::GrowTownWithExtraHouse(TileIndex site)
{
	constexpr int ENOUGH_NEIGHBOURS = 3;
	if (site == INVALID_TILE || DistanceFromEdge(site) == 0) return;

	int neighbours = 0;
	for (DiagDirection d = DIAGDIR_NE; d < DIAGDIR_END; ++d) {
		const TileIndex beside = NeighbourTile(site, d);
		neighbours += beside == INVALID_TILE || IsTileType(beside, MP_HOUSE);
	}
	if (neighbours >= ENOUGH_NEIGHBOURS && BuildTownHouse(this->t, site)) this->grow_town_result = GROWTH_BUILT;
}

/** Crosses water that lies at the foot of the tile. */
bool TownWalk::BuildBridge(DiagDirection dir)
{
	constexpr int MAX_STEPS = 11;
	constexpr int TRIES = 23;

	const Slope tileh = GetTileSlope(this->tile);
	if (tileh == SLOPE_FLAT || (tileh & InclinedSlope(dir)) != 0) return false;
	const TileIndex behind = NeighbourTile(this->tile, ReverseDiagDir(dir));
	if ((GetTownRoadBits(behind) & DiagDirToRoadBits(dir)) == ROAD_NONE) return false;

	TileIndex end = this->tile;
	int steps = 0;
	do {
		if (++steps > MAX_STEPS) return false;
		end = TileAddByDiagDir(end, dir);
	} while (TileX(end) != 0 && TileY(end) != 0 && IsWaterTile(end));
	if (steps == 1) return false;

	for (int i = 0; i < TRIES; i++) {
		const BridgeType type = RandomRange(MAX_BRIDGES - 1);
		const BridgeToBuild bridge{.end = end, .type = type, .transport = TRANSPORT_ROAD, .road_types = ROADTYPES_ROAD};
		if (DoCommand(this->tile, bridge, DCF_NO_STRUCTURES, CMD_BUILD_BRIDGE).Failed()) continue;
		DoCommand(this->tile, bridge, DCF_EXECUTE | DCF_NO_STRUCTURES, CMD_BUILD_BRIDGE);
		this->grow_town_result = GROWTH_BUILT;
		return true;
	}
	return false;
}

void TownWalk::BuildRoad(RoadBits pieces, DiagDirection dir)
{
	if (IsWaterTile(this->tile)) return;
	pieces = CleanUpRoadBits(this->tile, pieces);
	if (pieces == ROAD_NONE || this->BuildBridge(dir)) return;

	const RoadToBuild road{.pieces = pieces, .town = this->t->index};
	constexpr DoCommandFlag FLAGS = DCF_EXECUTE | DCF_NO_STRUCTURES | DCF_NO_WATER;
	if (DoCommand(this->tile, road, FLAGS, CMD_BUILD_ROAD).Succeeded()) this->grow_town_result = GROWTH_BUILT;
}

/* Walking. */

/** The road leads here and on; there may be room beside it. */
void TownWalk::FollowRoad(RoadBits pieces)
{
	if (IsTileType(this->tile, MP_TUNNELBRIDGE)) {
		this->tile = GetOtherTunnelBridgeEnd(this->tile);
		return;
	}

	const DiagDirection side = RandomDiagDir();
	if ((pieces & DiagDirToRoadBits(side)) != ROAD_NONE) return;
	const TileIndex site = NeighbourTile(this->tile, side);
	if (site == INVALID_TILE || IsWaterTile(site)) return;

	if (AreTownRoadsAllowed()) {
		const TownLayout layout = this->t->road_layout;
		if (layout == TL_BETTER_ROADS || layout == TL_3X3_GRID) this->GrowTownWithExtraHouse(NeighbourTile(site, side));

		RoadBits wanted = ROAD_NONE;
		if (this->HasGrid()) {
			wanted = GetTownRoadGridElement(this->t, site, side);
		} else if (IsRoadAllowedHere(this->t, site, side) && !Chance16(6, 10)) {
			wanted = DiagDirToRoadBits(side);
		}
		if (wanted != ROAD_NONE) {
			this->grow_town_result = GROWTH_STOPPED;
			this->BuildRoad(wanted, side);
			return;
		}
	}
	this->BuildHouse(site);
}

/** There is a road, but it has no piece towards the one that led here. */
void TownWalk::JoinRoad()
{
	this->grow_town_result = GROWTH_STOPPED;
	if (!AreTownRoadsAllowed()) return;
	this->BuildRoad(
		this->HasGrid() ? GetTownRoadGridElement(this->t, this->tile, this->dir) : this->WayBack(), this->dir);
}

/** Beyond the last road, in a town that lets its streets run as they like. */
Walk TownWalk::LayNewRoad()
{
	if (!IsRoadAllowedHere(this->t, this->tile, this->dir)) return Walk::ENDS;

	DiagDirection onwards = this->dir;
	if (Chance16(1, 4)) {
		do onwards = RandomDiagDir();
		while (onwards == ReverseDiagDir(this->dir));
	}
	if (!IsRoadAllowedHere(this->t, NeighbourTile(this->tile, onwards), onwards)) {
		/* Only houses make a dead end worth building. */
		const auto is_house_beside = [this](int turn) {
			const TileIndex beside = NeighbourTile(this->tile, static_cast<DiagDirection>((this->dir + turn) & 3));
			return beside != INVALID_TILE && IsTileType(beside, MP_HOUSE);
		};
		if (onwards != this->dir || (!is_house_beside(1) && !is_house_beside(3))) return Walk::ENDS;
	}
	this->BuildRoad(DiagDirToRoadBits(onwards) | this->WayBack(), onwards);
	return Walk::GOES_ON;
}

Walk TownWalk::LeaveRoad()
{
	this->grow_town_result = GROWTH_STOPPED;
	if (!AreTownRoadsAllowed()) return Walk::ENDS;
	if (!CanBuildOnSlopes() || Chance16(1, 6)) LevelTownLand(this->tile);
	if (this->tile == INVALID_TILE) return Walk::ENDS;
	if (!this->HasGrid()) return this->LayNewRoad();

	const RoadBits pieces = GetTownRoadGridElement(this->t, this->tile, this->dir);
	if (pieces == ROAD_NONE) return Walk::ENDS;
	this->BuildRoad(pieces, this->dir);
	return Walk::GOES_ON;
}

Walk TownWalk::LookAround(RoadBits pieces)
{
	if (pieces == ROAD_NONE) return this->LeaveRoad();
	if (this->dir == INVALID_DIAGDIR || (pieces & this->WayBack()) != ROAD_NONE) {
		this->FollowRoad(pieces);
	} else {
		this->JoinRoad();
	}
	return Walk::GOES_ON;
}

/** Takes any way but back; false where there is none. */
bool TownWalk::MoveOn(RoadBits pieces)
{
	pieces &= ~this->WayBack();
	if (pieces == ROAD_NONE) return false;
	do this->dir = RandomDiagDir();
	while ((pieces & DiagDirToRoadBits(this->dir)) == ROAD_NONE);
	this->tile = NeighbourTile(this->tile, this->dir);

	if (this->tile == INVALID_TILE || !IsTileType(this->tile, MP_ROAD) || IsRoadDepot(this->tile)) return true;
	if (!HasTileRoadType(this->tile, ROADTYPE_ROAD)) return true;
	const Owner owner = GetRoadOwner(this->tile, ROADTYPE_ROAD);
	if (owner == OWNER_TOWN && GetTownIndex(this->tile) != this->t->index) {
		this->grow_town_result = GROWTH_MET_OTHER_TOWN;
	} else if (owner == OWNER_NONE && _game_mode == GM_EDITOR) {
		SetRoadOwner(this->tile, ROADTYPE_ROAD, OWNER_TOWN);
		SetTownIndex(this->tile, this->t->index);
	}
	return true;
}

bool TownWalk::From(TileIndex start)
{
	this->tile = start;
	for (;; this->grow_town_result--) {
		const RoadBits pieces = GetTownRoadBits(this->tile);
		if (this->LookAround(pieces) == Walk::ENDS) return false;
		if (!this->MoveOn(pieces) || this->grow_town_result <= 0) return this->grow_town_result != GROWTH_STOPPED;
	}
}

/* The beginning. */

/** Steps from the centre to the tiles around it, one after the other. */
constexpr TileIndexDiffC _town_coord_mod[] = {
	{-1, 0}, {1, 1}, {1, -1}, {-1, -1}, {-1, 0}, {0, 2}, {2, 0}, {0, -2}, {-1, -1}, {-2, 2}, {2, 2}, {2, -2}, {0, 0}};

/** The first tile near the centre that suits, or INVALID_TILE. */
template <typename Suits>
TileIndex FindNearCentre(const Town *t, Suits suits)
{
	int x = 0;
	int y = 0;
	for (const TileIndexDiffC step : _town_coord_mod) {
		const TileIndex tile = TileAddWrap(t->centre_tile, x, y);
		if (tile != INVALID_TILE && suits(tile)) return tile;
		x += step.x;
		y += step.y;
	}
	return INVALID_TILE;
}

bool IsPlaceForFirstRoad(TileIndex tile)
{
	return !IsTileType(tile, MP_HOUSE) && GetTileSlope(tile) == SLOPE_FLAT &&
		   DoCommand(tile, {}, DCF_NO_STRUCTURES | DCF_NO_WATER, CMD_LANDSCAPE_CLEAR).Succeeded();
}

/** Two different pieces. */
RoadBits RandomRoadBits()
{
	const uint32_t r = Random();
	const uint32_t a = r & 3;
	const uint32_t b = r >> 8 & 3;
	return static_cast<RoadBits>(1 << a | 1 << (a == b ? b ^ 2 : b));
}

bool LayFirstRoad(const Town *t)
{
	const TileIndex tile = FindNearCentre(t, IsPlaceForFirstRoad);
	if (tile == INVALID_TILE) return false;
	const RoadToBuild road{.pieces = RandomRoadBits(), .town = t->index};
	DoCommand(tile, road, DCF_EXECUTE | DCF_NO_STRUCTURES, CMD_BUILD_ROAD);
	return true;
}

} // namespace

bool GrowTown(Town *t)
{
	const ActAs town(OWNER_TOWN);
	const TileIndex start = FindNearCentre(t, [](TileIndex tile) { return GetTownRoadBits(tile) != ROAD_NONE; });
	if (start != INVALID_TILE) return TownWalk(t).From(start);
	return AreTownRoadsAllowed() && LayFirstRoad(t);
}
