/**
 * What the toolbars for roads and trams share with their pickers: how the next piece is built.
 */
#pragma once

#include "base/strings_type.h"
#include "gfx/sprite_type.h"
#include "grid/direction_type.h"
#include "grid/tile_type.h"
#include "road/road_type.h"

struct ConstructionToolbar;

extern RoadType _cur_roadtype;
extern DiagDirection _road_depot_orientation; ///< the side on which new depots open
/** How new stops lie: the entrance of a bay by DiagDirection, 4 to drive through along x, 5 along y. */
extern int _road_station_picker_orientation;

/** Texts and pictures of the tools of a road type; those of stops by RoadStopType. */
struct RoadTypeGuiInfo {
	StringID cant_build;
	StringID cant_remove;
	StringID cant_build_depot;
	StringID cant_build_stop[2];
	StringID cant_remove_stop[2];
	StringID stop_caption[2];
	StringID stop_tip[2];
	StringID depot_caption;
	StringID depot_tip;
	SpriteID cursors[3]; ///< along x, along y, wherever the pointer goes
};
const RoadTypeGuiInfo &GetRoadTypeGuiInfo();

/* What the tools do where the map is clicked, and the windows that they open. */

void PlaceRoad_Depot(TileIndex tile);
void ShowRoadDepotPicker(ConstructionToolbar *toolbar);
void PlaceRoad_BusStation(TileIndex tile);
void ShowBusStopPicker(ConstructionToolbar *toolbar);
void PlaceRoad_TruckStation(TileIndex tile);
void ShowLorryStopPicker(ConstructionToolbar *toolbar);
