/**
 * What the fast pathfinders need besides their templates: slopes, distances, and the lines in the log.
 */
#include "pathfinder/zodi/search.h"

#include "base/date_func.h"
#include "base/log.h"
#include "base/os.h"
#include "grid/landscape.h"
#include "grid/level_land.h"
#include "grid/map.h"
#include "map/bridge.h"
#include "map/bridge_map.h"
#include "vehicle/vehicle.h"

// Corner tracks and tunnels count as level. On an ordinary tile the slope is read only when its
// corners differ in height. A bridge head costs a climb only to a vehicle that drives onto the
// bridge, and only where the ramp is not flat; driving off never counts.
bool CZodiCostBase::stSlopeCost(TileIndex tile, Trackdir td)
{
	if (!IsDiagonalTrackdir(td)) return false;
	if (!IsTileType(tile, MP_TUNNELBRIDGE)) return !HasLevelCorners(tile) && IsUphillTrackdir(GetTileSlope(tile), td);
	if (!IsBridge(tile)) return false;

	const DiagDirection onto_bridge = GetTunnelBridgeDirection(tile);
	return TrackdirToExitdir(td) == onto_bridge && !HasBridgeFlatRamp(GetTileSlope(tile), DiagDirToAxis(onto_bridge));
}

ZodiPoint ZodiPoint::AtEnd(TileIndex tile, Trackdir td)
{
	// The offset moves the centre by one half tile: with an offset of 1 on x, the point (20, 10)
	// becomes (21, 10).
	const TileIndexDiffC edge = _tileoffs_by_diagdir[TrackdirToExitdir(td)];
	const ZodiPoint centre = In(tile);
	return {static_cast<int16_t>(centre.x + edge.x), static_cast<int16_t>(centre.y + edge.y)};
}

ZodiPoint ZodiPoint::In(TileIndex tile)
{
	// Doubling gives edges whole numbers, so tile (10, 5) lies at (20, 10). The casts hold for
	// coordinates up to 16383.
	return {static_cast<int16_t>(2 * TileX(tile)), static_cast<int16_t>(2 * TileY(tile))};
}

// A tile beyond the map, such as INVALID_TILE, becomes tile 0, so that the track status is asked
// of a tile that exists. `trackdirs` reads `this->tile`, hence `tile` must stay declared before
// it.
ZodiTileDestination::ZodiTileDestination(TileIndex tile, TransportType transport, unsigned sub_mode)
	: tile(tile < MapSize() ? tile : 0),
	  trackdirs(TrackStatusToTrackdirBits(GetTileTrackStatus(this->tile, transport, sub_mode)) & TRACKDIR_BIT_MASK)
{
}

static int64_t _total_pf_time_us = 0;

void LogZodiTimeOfDay()
{
	static Date last_date = 0;
	if (last_date == _date) return;
	last_date = _date;
	DEBUG(zodi, 2, "Pf time today: %5d ms", static_cast<int>(_total_pf_time_us / 1000));
	_total_pf_time_us = 0;
}

ZodiStatistics::ZodiStatistics(char vehicle_letter) : vehicle_letter(vehicle_letter), start_time(qvxd_rdtsc()) {}

void ZodiStatistics::Report(const Vehicle *v, bool found) const
{
	constexpr uint64_t CLOCK = 2200; // ticks of the counter in a microsecond
	// Below level 2 no time is added up either.
	if (_debug_zodi_level < 2) return;
	const int us = static_cast<int>((qvxd_rdtsc() - this->start_time) / CLOCK);
	_total_pf_time_us += us;

	// With 200 nodes and 50 calculations, 150 hits give 75%. Without hits the division is skipped,
	// which also covers a search without nodes.
	const int cache_hits = this->nodes - this->cost_calculations;
	const double hit_ratio = cache_hits == 0 ? 0 : cache_hits * 100.0 / this->nodes;
	const int rounds = this->closed + 1;
	DEBUG(zodi, 3,
		"[ZODI%c]%c%4d- %d us - %d rounds - %d open - %d closed - CHR %4.1f%% - C %d D %d - c0(sc0, ts0, o0) -- ",
		this->vehicle_letter, found ? '-' : '!', v == nullptr ? 0 : v->unit_number, us, rounds, this->open,
		this->closed, hit_ratio, this->cost, this->distance);
}
