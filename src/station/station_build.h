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
struct Town;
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

/** A station without parts is found again by who builds closer than this. */
constexpr unsigned REUSE_DISTANCE = 8;

/** What a building command says of the station that its part shall belong to. */
struct StationToJoin {
	/** INVALID_STATION: whichever is near; NEW_STATION: none that is forgotten; else this one, however far away. */
	StationID station = INVALID_STATION;
	bool adjacent = false; ///< stations beside the part are not joined

	bool IsDistant() const { return this->station != INVALID_STATION && this->station != NEW_STATION; }
};

/** Whether the station that a command names can be joined; T tells whether it must be a Station or a Waypoint. */
template <class T>
CommandCost CheckStationToJoin(const StationToJoin &wish);
/**
 * Finds the station that a new part will belong to, and refuses one of somebody else. *st is null when a new one must
 * be founded; then there is room for it. The part covers `area`, and `tile` is where the player builds it.
 */
CommandCost FindStationForPart(
	StationID existing_station, const StationToJoin &wish, TileIndex tile, const TileArea &area, Station **st);
/** The same for waypoints; *wp is null when none is joined, and its owner is not looked at. */
CommandCost FindJoiningWaypoint(
	StationID existing_waypoint, const StationToJoin &wish, const TileArea &area, Waypoint **wp);
/** Makes a station without parts, and names it after its town: the one given, or that of the tile. */
Station *FoundStation(TileIndex tile, Town *town, StationNaming naming);
Station *FoundStation(TileIndex tile, StationNaming naming);

/** What every new part ends with: the station looks around itself, and windows hear of it. */
void AfterStationPartBuilt(Station *st, StationViewWidget widget);
/** The same when a part is gone, and the station's rectangle and facilities without it. */
void AfterStationPartRemoved(Station *st, StationViewWidget widget);

/** Whether a station's rail area can grow by `new_area`, which becomes the whole one. */
CommandCost CanExpandRailStation(const BaseStation *st, TileArea &new_area, Axis axis);
/** Shrinks the rail area after tiles were removed. */
void MakeRailStationAreaSmaller(BaseStation *st);
/** Chooses the picture of each tile, platform by platform; the axis is still to be added. */
std::vector<uint8_t> GetStationLayout(unsigned platforms, unsigned length, const StationSpec *spec);

/**
 * A rail station's or waypoint's tile is about to change: the train that has reserved it gives back its whole path, and
 * the platforms it stands on. It is returned, to get them again when the change is done.
 */
Train *FreePathOverPlatform(TileIndex tile);
void RestorePathsOverPlatforms(const std::vector<Train *> &trains);

/** Removes all rail tiles of a station or waypoint. */
CommandCost RemoveRailStation(BaseStation *st, DoCommandFlag flags);

/** Moves the label back inside the station's tiles. */
void UpdateStationSignCoord(BaseStation *st);
/** Starts the time until a station without parts is forgotten. */
void DeleteStationIfEmpty(BaseStation *st);

CommandCost RemoveRoadStop(TileIndex tile, DoCommandFlag flags);
/** Whether the road under a drive-through stop may go with it. */
CommandCost CanRemoveRoadWithStop(TileIndex tile, DoCommandFlag flags);
CommandCost RemoveAirport(TileIndex tile, DoCommandFlag flags);
CommandCost RemoveDock(TileIndex tile, DoCommandFlag flags);
CommandCost RemoveBuoy(TileIndex tile, DoCommandFlag flags);
CommandCost ClearTile_Station(TileIndex tile, DoCommandFlag flags);
