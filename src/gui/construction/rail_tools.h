/**
 * What the rail toolbar and its pickers share: how the next piece of railway is built. It isn't saved with a game.
 */
#pragma once

#include "grid/direction_type.h"
#include "rail/rail_type.h"
#include "rail/signal_type.h"
#include "station/station_cmd.h"

struct ConstructionToolbar;
struct Drag;

extern RailType _cur_railtype;
extern DiagDirection _build_depot_direction; ///< the side on which new depots open

struct RailStationChoice {
	Axis axis = AXIS_X;
	StationLook look;
};
extern RailStationChoice _railstation;
extern uint16_t _cur_waypoint_type; ///< a look in the class of waypoints

extern SignalType _cur_signal_type;
extern SignalVariant _cur_signal_variant;
extern bool _convert_signal_button; ///< clicks change signals to the chosen kind

/** By the setting `gui.default_signal_type`. */
inline constexpr SignalType _default_signal_type[] = {SIGTYPE_NORMAL, SIGTYPE_PBS, SIGTYPE_PBS_ONEWAY};

/* What the tools do where the map is clicked, and the windows that they open. */

void PlaceRail_Depot(TileIndex tile);
void ShowRailDepotPicker(ConstructionToolbar *toolbar);
void PlaceRail_Waypoint(TileIndex tile);
void ShowWaypointPicker(ConstructionToolbar *toolbar);
void PlaceRail_Station(TileIndex tile);
void ShowRailStationPicker(ConstructionToolbar *toolbar);
void PlaceRail_AutoSignals(TileIndex tile);
void ShowSignalPicker(ConstructionToolbar *toolbar);

/** Removes parts of stations or waypoints where the player has dragged. With Ctrl the rails go, too. */
void RemovePlatforms(const Drag &drag, Command<PlatformsToRemove> command);

/** An open rail toolbar builds another type from now on. */
void ModifyRailType(RailType railtype);
