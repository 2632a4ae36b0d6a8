/** Freighters between two industries on the coast. */
#include <algorithm>
#include <vector>

#include "grid/slope_func.h"
#include "grid/tile_map.h"
#include "map/water.h"
#include "map/water_map.h"
#include "station/port_cmd.h"
#include "support/busy/business.h"
#include "support/busy/models.h"
#include "support/busy/trades.h"

namespace {

/** Every line needs its own stations, however near others are. */
constexpr DockToBuild DOCK = {.join = {NEW_STATION, true}};

/** Ferries keep to people. */
EngineID ChooseFreighter(Randomizer &dice, CargoID cargo)
{
	return ChooseModel(dice, VEH_SHIP, [cargo](const Engine *e) {
		return e->info.cargo_type == cargo || (e->ship.refittable && e->info.cargo_type != CARGO_PASSENGERS);
	});
}

/** The water in front of a dock on this coast. */
TileIndex GetPier(TileIndex coast)
{
	return TileAddByDiagDir(coast, ReverseDiagDir(GetInclinedSlopeDirection(GetTileSlope(coast))));
}

/** All water that ships reach from a tile, which is part of it. */
std::vector<bool> FindSea(TileIndex from)
{
	std::vector<bool> sea(MapSize());
	std::vector<TileIndex> rim = {from};
	sea[from] = true;
	while (!rim.empty()) {
		const TileIndex tile = rim.back();
		rim.pop_back();
		for (DiagDirection d = DIAGDIR_NE; d < DIAGDIR_END; ++d) {
			const TileIndex next = TileAddByDiagDir(tile, d);
			if (sea[next] || !IsWaterTile(next)) continue;
			sea[next] = true;
			rim.push_back(next);
		}
	}
	return sea;
}

/** The land and water that a dock needs for itself. */
TileArea GetHarbour(TileIndex dock) { return {dock - TileXY(2, 2), dock + TileXY(2, 2)}; }

/** A coast where a dock and an industry fit side by side; `site` receives the industry's place. */
template <typename Suits>
TileIndex FindCoast(Randomizer &dice, IndustryType industry, TileIndex *site, Suits suits)
{
	return FindTile(dice, [&](TileIndex tile) {
		constexpr unsigned MARGIN = 8;
		if (std::min(TileX(tile), TileY(tile)) < MARGIN || std::max(TileX(tile), TileY(tile)) + MARGIN > MapMaxX())
			return false;
		if (!IsCoastTile(tile) || !suits(tile) || !MayDo(CMD_BUILD_DOCK, tile, DOCK)) return false;
		*site = FindSite(industry, {tile, 1, 1}, GetHarbour(tile));
		return *site != INVALID_TILE;
	});
}

/** In the water around a dock; INVALID_TILE when there is no room. */
TileIndex BuildDepot(TileIndex dock, const std::vector<bool> &sea)
{
	constexpr unsigned REACH = 14;
	for (Axis axis : {AXIS_X, AXIS_Y}) {
		TileIndex tile = dock;
		const auto fits = [&](TileIndex t) {
			return sea[t] && !GetHarbour(dock).Contains(t) && MayDo(CMD_BUILD_SHIP_DEPOT, t, ShipDepotToBuild{axis});
		};
		if (!CircularTileSearch(&tile, REACH, fits)) continue;
		if (Do(CMD_BUILD_SHIP_DEPOT, tile, ShipDepotToBuild{axis}).Succeeded()) return tile;
	}
	return INVALID_TILE;
}

bool OpenLine(Randomizer &dice)
{
	constexpr unsigned SHORTEST_LINE = 25;
	constexpr unsigned LONGEST_LINE = 90;
	constexpr int SHIPS = 2;
	const Trade trade = Trade::Choose(dice);
	const EngineID model = ChooseFreighter(dice, trade.cargo);
	if (model == INVALID_ENGINE) return false;
	TileIndex source = INVALID_TILE;
	TileIndex works = INVALID_TILE;
	const TileIndex from = FindCoast(dice, trade.source, &source, [](TileIndex) { return true; });
	if (from == INVALID_TILE) return false;
	const std::vector<bool> sea = FindSea(GetPier(from));
	const TileIndex to = FindCoast(dice, trade.works, &works, [&](TileIndex t) {
		const unsigned distance = DistanceManhattan(from, t);
		return distance >= SHORTEST_LINE && distance <= LONGEST_LINE && MayDo(CMD_BUILD_DOCK, t, DOCK) &&
			   sea[GetPier(t)];
	});
	if (to == INVALID_TILE) return false;

	for (TileIndex dock : {from, to}) Do(CMD_BUILD_DOCK, dock, DOCK);
	FundIndustry(trade.source, source);
	FundIndustry(trade.works, works);
	const TileIndex depot = BuildDepot(from, sea);
	return depot != INVALID_TILE && StartFleet(depot, model, trade.cargo, SHIPS, {from, to});
}

const Business _freighters("freighters", 1, OpenLine);

} // namespace
