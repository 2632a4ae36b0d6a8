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

/** An airport names a type whose ground plan lies whole at its place. */
static void CheckAirport(const Station *st)
{
	const bool has_type = st->airport_type < NUM_AIRPORTS || st->airport_type == AIRPORT_OILRIG;
	Require(has_type && IsPartOf(st, st->airport_tile, STATION_AIRPORT, STATION_OILRIG), "Invalid airport");
	const AirportSpec *as = AirportSpec::Get(st->airport_type);
	Require(IsOnMap(TileArea(st->airport_tile, as->size_x, as->size_y)), "An airport beyond the map");
	for (const AirportTileTable &part : as->table) {
		const TileIndex tile = st->airport_tile + ToTileIndexDiff(part.offset);
		Require(IsPartOf(st, tile, STATION_AIRPORT, STATION_AIRPORT), "An airport with a hole");
	}
}

/** A dock has a half in the water. */
static void CheckDock(const Station *st)
{
	Require(IsPartOf(st, st->dock_tile, STATION_DOCK, STATION_OILRIG), "Invalid dock");
	if (IsOilRigTile(st->dock_tile)) return;
	const DiagDirection dir = GetDockDirection(st->dock_tile);
	const bool is_whole =
		dir < DIAGDIR_END && IsPartOf(st, TileAddByDiagDir(st->dock_tile, dir), STATION_DOCK, STATION_DOCK);
	Require(is_whole, "Half a dock");
}

static void CheckParts(const Station *st)
{
	if (st->airport_tile != INVALID_TILE) CheckAirport(st);
	if (st->dock_tile != INVALID_TILE) CheckDock(st);
	for (const RoadStop *stop : {st->bus_stops, st->truck_stops}) {
		const StationType type = stop == st->bus_stops ? STATION_BUS : STATION_TRUCK;
		for (; stop != nullptr; stop = stop->next) {
			Require(IsPartOf(st, stop->tile, type, type), "A road stop of another station");
		}
	}
}

/** Each road stop's tile has one record, which its station knows. */
static void CheckRoadStops()
{
	for (const RoadStop *stop : RoadStop::Iterate()) {
		const bool is_known = RoadStop::GetByTile(stop->tile, GetRoadStopType(stop->tile)) == stop;
		Require(is_known, "A road stop without its station");
	}
	size_t tiles = 0;
	for (TileIndex tile = 0; tile < MapSize(); tile++) tiles += IsRoadStopTile(tile);
	Require(tiles == RoadStop::GetNumItems(), "A tile without its road stop");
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
		const bool begins_line = (stop->status & ROADSTOP_BASE) != 0;
		Require(!begins_line || IsDriveThroughStopTile(stop->tile), "Invalid line of road stops");
	}
	for (const Station *st : Station::Iterate()) {
		Require(st->town != nullptr, "A station without a town");
		CheckParts(st);
	}
	CheckRoadStops();
}

/** By `StationType`: what a station has that has such a tile. If it forgets it, it goes away and leaves the tile. */
static constexpr uint8_t _facilities[] = {FACILITY_TRAIN, FACILITY_AIRPORT, FACILITY_TRUCK_STOP, FACILITY_BUS_STOP,
	FACILITY_AIRPORT | FACILITY_DOCK, FACILITY_DOCK, FACILITY_DOCK, FACILITY_TRAIN};

/**
 * Piers and buoys lie flat in the water. An oil rig has a foundation where the land beside its lake was lowered while
 * it was being built.
 */
static bool IsOnSoundSlope(TileIndex tile)
{
	const StationType type = GetStationType(tile);
	const bool is_pier = type == STATION_DOCK && GetDockDirection(tile) >= DIAGDIR_END;
	return (!is_pier && type != STATION_BUOY) || GetTileSlope(tile) == SLOPE_FLAT;
}

void CheckStationTile(TileIndex tile)
{
	const BaseStation *st = BaseStation::GetIfValid(GetStationIndex(tile));
	const bool is_waypoint = IsRailWaypoint(tile) || GetStationType(tile) == STATION_BUOY;
	Require(st != nullptr && st->IsWaypoint() == is_waypoint, "A tile without its station");
	const uint8_t facilities = _facilities[GetStationType(tile)];
	Require((st->facilities & facilities) == facilities, "A station that doesn't know what it has");
	Require(IsOnSoundSlope(tile), "A dock that doesn't lie in the water");
	if (HasStationRail(tile)) {
		const uint8_t look = GetCustomStationSpecIndex(tile);
		Require(look == 0 || look < st->spec_list.size(), "Invalid look of a station");
		Require(TileArea(st->train_area).Contains(tile), "A platform outside its station");
	}
}
