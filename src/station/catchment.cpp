/**
 * Catchment areas: which tiles a station serves, what they accept and produce, and who serves a place.
 *
 * A station serves all tiles within a radius of the rectangle around it; how far it reaches depends on its parts.
 */
#include <algorithm>

#include "grid/landscape.h"
#include "industry/industry.h"
#include "settings/game_settings.h"
#include "station/airport.h"
#include "station/station.h"
#include "station/station_func.h"
#include "station/station_map.h"

// Reach is worked out afresh on each call from the parts that a station has. Seen from a station,
// the radius widens its rectangle; seen from a place, the place is widened instead and the station
// tiles in it are looked up. Cargo totals come from asking the tiles of such a widened area. Two
// results are kept: the stations in a StationFinder, and a station's list of near industries,
// which goes stale when its rectangle, its parts, the setting or the industries around it change.
static constexpr unsigned CATCHMENT_SAME_FOR_ALL = 4; ///< without `modified_catchment`
// No part may reach farther than this, airports included, or FindStationsAroundTiles would miss
// stations that do serve the place.
static constexpr unsigned MAX_CATCHMENT = 10;

// An airport gets 0 here under `modified_catchment`, since its reach depends on its type and comes
// from AirportSpec.
unsigned GetCatchmentRadius(StationFacility part)
{
	if (!_settings_game.station.modified_catchment) return CATCHMENT_SAME_FOR_ALL;
	switch (part) {
		case FACILITY_TRUCK_STOP:
		case FACILITY_BUS_STOP: return 3;
		case FACILITY_TRAIN: return 4;
		case FACILITY_DOCK: return 5;
		default: return 0;
	}
}

unsigned AirportSpec::GetCatchmentRadius() const
{
	return _settings_game.station.modified_catchment ? this->catchment : CATCHMENT_SAME_FOR_ALL;
}

// The part that reaches farthest decides for the whole station: a bus stop (3) with a dock (5)
// gives 5. Without any part the radius is 0.
unsigned Station::GetCatchmentRadius() const
{
	const bool has_road_stop = this->bus_stops != nullptr || this->truck_stops != nullptr;
	unsigned radius = 0;
	if (has_road_stop) radius = std::max(radius, ::GetCatchmentRadius(FACILITY_BUS_STOP));
	if (this->train_area.tile != INVALID_TILE) radius = std::max(radius, ::GetCatchmentRadius(FACILITY_TRAIN));
	if (this->dock_tile != INVALID_TILE) radius = std::max(radius, ::GetCatchmentRadius(FACILITY_DOCK));
	if (this->airport_tile != INVALID_TILE) {
		radius = std::max(radius, AirportSpec::Get(this->airport_type)->GetCatchmentRadius());
	}
	return radius;
}

Rect Station::GetCatchmentRect() const
{
	// Signed on purpose: near the map's edge, left - radius may fall below zero before it is
	// clamped. The edges of the result are inclusive.
	const int radius = this->GetCatchmentRadius();
	return {std::max(this->rect.left - radius, 0), std::max(this->rect.top - radius, 0),
		std::min<int>(this->rect.right + radius, MapMaxX()), std::min<int>(this->rect.bottom + radius, MapMaxY())};
}

/* What lies around. */

TileArea GetAreaAround(const TileArea &area, int radius)
{
	const int x = TileX(area.tile);
	const int y = TileY(area.tile);
	const int left = std::max(x - radius, 0);
	const int top = std::max(y - radius, 0);
	// Right and bottom are exclusive here, hence MapSizeX and not MapMaxX. With x = 2, w = 3 and
	// radius 4, left is 0 and right is 9, so the area is 9 tiles wide.
	const int right = std::min<int>(x + area.w + radius, MapSizeX());
	const int bottom = std::min<int>(y + area.h + radius, MapSizeY());
	return TileArea(TileXY(left, top), right - left, bottom - top);
}

static const TileTypeProcs &GetProcs(TileIndex tile) { return *_tile_type_procs[GetTileType(tile)]; }

CargoArray GetAcceptanceAroundTiles(TileIndex tile, int w, int h, int radius, CargoTypes *always_accepted)
{
	CargoArray acceptance;
	CargoTypes unwanted;
	// Gives the tile handlers a place to write to even if the caller does not ask for this mask.
	CargoTypes *const always = always_accepted != nullptr ? always_accepted : &unwanted;
	*always = 0;
	for (TileIndex t : GetAreaAround(TileArea(tile, w, h), radius)) {
		const auto add_cargo = GetProcs(t).add_accepted_cargo;
		if (add_cargo != nullptr) add_cargo(t, acceptance, always);
	}
	return acceptance;
}

CargoArray GetProductionAroundTiles(TileIndex tile, int w, int h, int radius)
{
	CargoArray produced;
	const TileArea area = GetAreaAround(TileArea(tile, w, h), radius);
	for (TileIndex t : area) {
		const auto add_cargo = GetProcs(t).add_produced_cargo;
		if (add_cargo != nullptr) add_cargo(t, produced);
	}
	/* The rectangle of an industry counts, even where it has no tile. */
	for (const Industry *i : Industry::Iterate()) {
		// An industry counts once for each cargo, however many of its tiles lie in the area.
		if (!area.Intersects(i->location)) continue;
		for (CargoID cargo : i->produced_cargo) {
			if (cargo != INVALID_CARGO) produced[cargo]++;
		}
	}
	return produced;
}

void Station::RecomputeIndustriesNear()
{
	this->industries_near.clear();
	if (this->rect.IsEmpty()) return;

	const Rect served = this->GetCatchmentRect();
	// The search below runs in a square around the sign, which need not be in the middle of the
	// served area. Manhattan distance is never less than the offset along either axis, so a corner
	// 3 and 5 tiles away gives 8, and a square of 17 tiles surely covers it.
	unsigned farthest = 0;
	for (int x : {served.left, served.right}) {
		for (int y : {served.top, served.bottom}) {
			farthest = std::max(farthest, DistanceManhattan(this->sign_tile, TileXY(x, y)));
		}
	}

	TileIndex start = this->sign_tile;
	CircularTileSearch(&start, 2 * farthest + 1, [&](TileIndex tile) {
		if (!IsTileType(tile, MP_INDUSTRY)) return false;
		const int x = TileX(tile);
		const int y = TileY(tile);
		if (x < served.left || x > served.right || y < served.top || y > served.bottom) return false;

		Industry *const i = Industry::GetByTile(tile);
		// Industries that accept nothing are left out, and one with several tiles in reach is
		// listed once.
		const bool accepts = std::ranges::any_of(i->accepted_cargo, [](CargoID c) { return c != INVALID_CARGO; });
		if (accepts && std::ranges::find(this->industries_near, i) == this->industries_near.end()) {
			this->industries_near.push_back(i);
		}
		// False keeps the search going; true would end it at the first industry.
		return false;
	});
}

void Station::RecomputeIndustriesNearForAll()
{
	for (Station *st : Station::Iterate()) st->RecomputeIndustriesNear();
}

void UpdateIndustriesNear(const TileArea &area)
{
	for (Station *st : Station::Iterate()) {
		if (st->rect.IsEmpty()) continue;
		const Rect served = st->GetCatchmentRect();
		const TileArea served_area(TileXY(served.left, served.top), TileXY(served.right, served.bottom));
		// Spares stations out of reach of the changed area the costly search.
		if (served_area.Intersects(area)) st->RecomputeIndustriesNear();
	}
}

/* Who serves a place. */

/** Whether a tile is near enough to a rectangle for its station to serve that. */
static bool IsWithinCatchment(const Station *st, TileIndex tile, const TileArea &location)
{
	// With one radius for all, the search area of FindStationsAroundTiles is already exact.
	if (!_settings_game.station.modified_catchment) return true;
	const int radius = st->GetCatchmentRadius();
	const int dx = static_cast<int>(TileX(tile)) - static_cast<int>(TileX(location.tile));
	const int dy = static_cast<int>(TileY(tile)) - static_cast<int>(TileY(location.tile));
	// For radius 3 and a place 2 tiles wide at x = 10, dx runs from -3 to 4, so station tiles from
	// x = 7 to 14 count.
	return dx >= -radius && dx < location.w + radius && dy >= -radius && dy < location.h + radius;
}

void FindStationsAroundTiles(const TileArea &location, StationList *stations)
{
	const unsigned radius = _settings_game.station.modified_catchment ? MAX_CATCHMENT : CATCHMENT_SAME_FOR_ALL;
	for (TileIndex tile : GetAreaAround(location, radius)) {
		if (!IsTileType(tile, MP_STATION)) continue;
		Station *const st = Station::GetByTile(tile);
		if (st == nullptr || !IsWithinCatchment(st, tile, location)) continue;
		if (std::ranges::find(*stations, st) == stations->end()) stations->push_back(st);
	}
}

const StationList *StationFinder::GetStations()
{
	// The search runs at the first call only; clearing the area marks it as done, even if no
	// station was found.
	if (this->area.tile != INVALID_TILE) {
		FindStationsAroundTiles(this->area, &this->stations);
		this->area.Clear();
	}
	return &this->stations;
}
