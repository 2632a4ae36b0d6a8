/** Stations, waypoints and road stops, and their tiles. */
#include "rail/rail_map.h"
#include "saveload/check.h"
#include "station/airport.h"
#include "station/roadstop.h"
#include "station/station.h"
#include "station/station_map.h"
#include "station/waypoint.h"

/** Whether a tile is of this station and of one of two kinds. */
static bool IsPartOf(const BaseStation *st, TileIndex tile, StationType type, StationType other_type)
{
	return tile < MapSize() && (IsStationTypeTile(tile, type) || IsStationTypeTile(tile, other_type)) &&
		   GetStationIndex(tile) == st->index;
}

static bool IsOnMap(const TileArea &area)
{
	if (area.tile == INVALID_TILE) return area.w == 0 && area.h == 0;
	return area.tile < MapSize() && area.w > 0 && area.h > 0 && TileX(area.tile) + area.w <= MapMaxX() &&
		   TileY(area.tile) + area.h <= MapMaxY();
}

static void CheckParts(const Station *st)
{
	if (st->airport_tile != INVALID_TILE) {
		const bool has_type = st->airport_type < NUM_AIRPORTS || st->airport_type == AIRPORT_OILRIG;
		Require(has_type && IsPartOf(st, st->airport_tile, STATION_AIRPORT, STATION_OILRIG), "Invalid airport");
	}
	const bool has_sound_dock =
		st->dock_tile == INVALID_TILE || IsPartOf(st, st->dock_tile, STATION_DOCK, STATION_OILRIG);
	Require(has_sound_dock, "Invalid dock");
	for (const RoadStop *stop : {st->bus_stops, st->truck_stops}) {
		const StationType type = stop == st->bus_stops ? STATION_BUS : STATION_TRUCK;
		for (; stop != nullptr; stop = stop->next) {
			Require(IsPartOf(st, stop->tile, type, type), "A road stop of another station");
		}
	}
}

void CheckLoadedStations()
{
	for (const BaseStation *st : BaseStation::Iterate()) {
		Require(st->sign_tile < MapSize(), "Invalid place of a station");
		Require(IsSoundOwner(st->owner), "Invalid owner of a station");
		Require(IsOnMap(st->train_area), "Invalid platforms");
	}
	RequireChains<RoadStop>([](const RoadStop *stop) { return stop->next; }, "Road stops go round");
	for (const RoadStop *stop : RoadStop::Iterate()) {
		Require(stop->tile < MapSize() && IsRoadStopTile(stop->tile), "Invalid place of a road stop");
	}
	for (const Station *st : Station::Iterate()) {
		Require(st->town != nullptr, "A station without a town");
		CheckParts(st);
	}
}

void CheckStationTile(TileIndex tile)
{
	const BaseStation *st = BaseStation::GetIfValid(GetStationIndex(tile));
	const bool is_waypoint = IsRailWaypoint(tile) || GetStationType(tile) == STATION_BUOY;
	Require(st != nullptr && st->IsWaypoint() == is_waypoint, "A tile without its station");
	if (HasStationRail(tile)) {
		const uint8_t look = GetCustomStationSpecIndex(tile);
		Require(look == 0 || look < st->spec_list.size(), "Invalid look of a station");
		Require(TileArea(st->train_area).Contains(tile), "A platform outside its station");
	}
}
