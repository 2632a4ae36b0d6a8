/**
 * Lorries on a road of their own, between two industries: at each end a stop that they drive through, and behind it the
 * end of the road, where they turn.
 */
#include "grid/tile_map.h"
#include "road/road_cmd.h"
#include "road/road_map.h"
#include "station/roadstop_cmd.h"
#include "support/busy/business.h"
#include "support/busy/models.h"
#include "support/busy/trades.h"

namespace {

/** Towards rising coordinates. */
struct Road {
	// Counted from either end, which leaves one tile of road behind each stop.
	static constexpr int STOP = 1;
	static constexpr int DEPOT = 3; ///< beside the road

	TileIndex start;
	Axis axis;
	int length;

	// `along` follows the road and `row` lies beside it: At(3, 1) is three tiles on in x and one
	// in y, or the reverse for a road along y.
	TileIndex At(int along, int row = 0) const
	{
		return this->start + (this->axis == AXIS_X ? TileDiffXY(along, row) : TileDiffXY(row, along));
	}
	TileIndex GetEnd() const { return this->At(this->length - 1); }
	// On a road of 30 tiles the stops are at 1 and 28, with 0 and 29 left for turning.
	TileIndex GetStop(bool far) const { return this->At(far ? this->length - 1 - STOP : STOP); }
	RoadStopToBuild Stop() const
	{
		// North-east lies on the x axis and south-east on the y axis, so the stop is in line with
		// the road.
		const DiagDirection direction = this->axis == AXIS_X ? DIAGDIR_NE : DIAGDIR_SE;
		return RoadStopToBuild{ROADSTOP_TRUCK, true, direction, ROADTYPES_ROAD, {NEW_STATION, true}};
	}
	RoadLine Line() const
	{
		return RoadLine{.end = this->GetEnd(), .axis = this->axis, .ends_in_far_half = true, .whole = true};
	}
	// The depot is on row 1 and must open towards row 0, which is north-west of it for a road
	// along x and north-east for one along y.
	DiagDirection DepotExit() const { return this->axis == AXIS_X ? DIAGDIR_NW : DIAGDIR_NE; }

	bool Fits() const
	{
		for (bool far : {false, true}) {
			// A stop to drive through can also be set on an existing road, so the trial alone
			// would not keep the line to itself.
			if (IsTileType(this->GetStop(far), MP_ROAD) ||
				!MayDo(CMD_BUILD_ROAD_STOP, this->GetStop(far), this->Stop()))
				return false;
		}
		const TileIndex joint = this->At(DEPOT);
		return GetTileSlope(joint) == SLOPE_FLAT && IsClear(joint) && IsClear(this->At(0)) && IsClear(this->GetEnd()) &&
			   MayDo(CMD_BUILD_ROAD_DEPOT, this->At(DEPOT, 1), RoadDepotToBuild{this->DepotExit()}) &&
			   MayDo(CMD_BUILD_LONG_ROAD, this->start, this->Line());
	}
	static bool IsClear(TileIndex tile)
	{
		// The trial fails on whatever blocks a road; the type rules out roads that merely lack
		// this piece.
		return MayDo(CMD_BUILD_ROAD, tile, RoadToBuild{ROAD_X}) && !IsTileType(tile, MP_ROAD);
	}

	void Build() const
	{
		Do(CMD_BUILD_LONG_ROAD, this->start, this->Line());
		for (bool far : {false, true}) Do(CMD_BUILD_ROAD_STOP, this->GetStop(far), this->Stop());
		Do(CMD_BUILD_ROAD_DEPOT, this->At(DEPOT, 1), RoadDepotToBuild{this->DepotExit()});
		// The branch on the road tile points back at the depot: an exit to the north-west needs
		// the half towards the south-east.
		const RoadBits joint = DiagDirToRoadBits(ReverseDiagDir(this->DepotExit()));
		Do(CMD_BUILD_ROAD, this->At(DEPOT), RoadToBuild{joint});
	}
};

bool OpenLine(Randomizer &dice)
{
	constexpr int SHORTEST_LINE = 25;
	constexpr int LONGEST_LINE = 50;
	constexpr int LORRIES = 3;
	const Trade trade = Trade::Choose(dice);
	const EngineID model = ChooseModelFor(dice, VEH_ROAD, trade.cargo);
	if (model == INVALID_ENGINE) return false;

	Road road = {INVALID_TILE, static_cast<Axis>(dice.Next(2)), 0};
	// The dice stay below their limit, so lengths run from 25 to 49.
	road.length = SHORTEST_LINE + static_cast<int>(dice.Next(LONGEST_LINE - SHORTEST_LINE));
	TileIndex source = INVALID_TILE;
	TileIndex works = INVALID_TILE;
	// Each try overwrites the start and both sites; when one suits, the search stops and they
	// belong together.
	const TileIndex place = FindTile(dice, [&](TileIndex tile) {
		constexpr unsigned MARGIN = 10;
		road.start = tile;
		const unsigned reach = road.length + MARGIN;
		if (TileX(tile) + reach > MapMaxX() || TileY(tile) + reach > MapMaxY() || !road.Fits()) return false;
		// Two tiles wide, because the depot stands on row 1.
		const TileArea ground(road.start, road.axis == AXIS_X ? road.length : 2, road.axis == AXIS_X ? 2 : road.length);
		source = FindSite(trade.source, {road.GetStop(false), 1, 1}, ground);
		works = source == INVALID_TILE ? source : FindSite(trade.works, {road.GetStop(true), 1, 1}, ground);
		return works != INVALID_TILE;
	});
	if (place == INVALID_TILE) return false;
	road.Build();
	FundIndustry(trade.source, source);
	FundIndustry(trade.works, works);
	return StartFleet(road.At(Road::DEPOT, 1), model, trade.cargo, LORRIES, {road.GetStop(false), road.GetStop(true)});
}

const Business _lorries("lorries", 1, OpenLine);

} // namespace
