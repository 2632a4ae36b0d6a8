/**
 * The rules that all commands share which build parts of stations, and whatever else needs level ground.
 */
#pragma once

#include <vector>

#include "command/command_type.h"
#include "grid/tilearea_type.h"
#include "rail/rail_type.h"
#include "station/station_type.h"

struct BaseStation;
struct Station;
struct StationSpec;
struct Train;
struct Waypoint;

/**
 * Clears the ground for a building and returns what it costs, foundations included.
 *
 * A sloped tile must be high on the sides in `invalid_dirs` (a bit for each DiagDirection). With `station`, rail
 * station tiles may stay, and it receives the one station they belong to. With a rail type, a straight track along the
 * platforms is taken over, and the trains that had reserved it are added to `affected_trains`.
 */
CommandCost CheckFlatLandBelow(TileIndex tile, unsigned w, unsigned h, DoCommandFlag flags, unsigned invalid_dirs,
	StationID *station, bool check_clear = true, RailType rt = INVALID_RAILTYPE,
	std::vector<Train *> *affected_trains = nullptr);

/** Finds the station that a new part joins: around it, or the one asked for. *st is null when there is none. */
CommandCost FindJoiningStation(
	StationID existing_station, StationID station_to_join, bool adjacent, const TileArea &area, Station **st);
CommandCost FindJoiningWaypoint(
	StationID existing_waypoint, StationID waypoint_to_join, bool adjacent, const TileArea &area, Waypoint **wp);
/** A station of the acting company nearby that lost its last part and can be used again, or null. */
Station *GetClosestDeletedStation(TileIndex tile);

/** Whether a station's rail area can grow by `new_area`, which becomes the whole one. */
CommandCost CanExpandRailStation(const BaseStation *st, TileArea &new_area, Axis axis);
/** Shrinks the rail area after tiles were removed. */
void MakeRailStationAreaSmaller(BaseStation *st);
/** Chooses the picture of each tile, platform by platform. */
void GetStationLayout(uint8_t *layout, int numtracks, int plat_len, const StationSpec *spec);

/**
 * Removes the rail tiles of an area that belong to stations, or to waypoints: T tells which. `affected` receives whose
 * they were, each once.
 */
template <class T>
CommandCost RemoveFromRailBaseStation(
	const TileArea &area, std::vector<T *> &affected, DoCommandFlag flags, Money removal_cost, bool keep_rail);
/** Removes all rail tiles of a station or waypoint. */
template <class T>
CommandCost RemoveRailStation(T *st, DoCommandFlag flags);

/** Moves the label back inside the station's tiles. */
void UpdateStationSignCoord(BaseStation *st);
/** Starts the time until a station without parts is forgotten. */
void DeleteStationIfEmpty(BaseStation *st);

CommandCost RemoveRoadStop(TileIndex tile, DoCommandFlag flags);
/** Whether the road under a drive-through stop may go with it. */
CommandCost CanRemoveRoadWithStop(TileIndex tile, DoCommandFlag flags);
CommandCost RemoveBuoy(TileIndex tile, DoCommandFlag flags);
CommandCost ClearTile_Station(TileIndex tile, DoCommandFlag flags);
