/** The tool that builds depots for road vehicles and trams, and the window that turns them. */
#include "catalogue/sounds.h"
#include "command/command_func.h"
#include "command/command_procs.h"
#include "gui/construction/construction_toolbar.h"
#include "gui/construction/depot_picker.h"
#include "gui/construction/road_tools.h"
#include "road/road_cmd.h"
#include "road/road_func.h"
#include "road/road_map.h"
#include "sound/sound_func.h"
#include "station/roadstop_cmd.h"
#include "worldgen/reset.h"

// A click with the depot tool sends a command made from the chosen side and the current road type,
// and the command's callback joins the new building to the road outside. The same callback serves
// road stops, and tells the two apart by which command it can read back. The chosen side outlives
// the picker and is reset by InitializeRoadGui.
DiagDirection _road_depot_orientation = DIAGDIR_NW;

void InitializeRoadGui()
{
	_road_depot_orientation = DIAGDIR_NW;
	_road_station_picker_orientation = DIAGDIR_NW;
}

void PlaceRoad_Depot(TileIndex tile)
{
	DoCommandP(tile, RoadDepotToBuild{_road_depot_orientation, _cur_roadtype},
		CMD_BUILD_ROAD_DEPOT | CMD_MSG(GetRoadTypeGuiInfo().cant_build_depot), CcRoadDepot);
}

void ShowRoadDepotPicker(ConstructionToolbar *toolbar)
{
	const RoadTypeGuiInfo &info = GetRoadTypeGuiInfo();
	ShowDepotPicker(
		toolbar, {TRANSPORT_ROAD, info.depot_caption, info.depot_tip, _road_depot_orientation,
					 [](int x, int y, DiagDirection exit) { DrawRoadDepotSprite(x, y, exit, _cur_roadtype); }});
}

/** The road beyond an exit gets a piece that leads to it, if it has some of that type. */
static void BuildRoadOutsideStation(TileIndex tile, DiagDirection exit, RoadType rt)
{
	// Past the edge of the map there is no tile in front, so this is checked before the map is
	// read.
	const TileIndex front = TileAddWrap(tile, _tileoffs_by_diagdir[exit]);
	if (front == INVALID_TILE || !IsNormalRoadTile(front) || GetRoadBits(front, rt) == ROAD_NONE) return;
	// The piece points back at the building: for an exit to the north-east, the tile in front gets
	// its south-western half.
	DoCommandP(front, RoadToBuild{.pieces = DiagDirToRoadBits(ReverseDiagDir(exit)), .type = rt}, CMD_BUILD_ROAD);
}

/** Also after a road stop was built. */
void CcRoadDepot(const CommandCost &result, const CommandContainer &command)
{
	if (result.Failed()) return;
	SndPlayTileFx(SND_CONSTRUCTION_LAND, command.tile);

	if (const auto depot = ReadCommand(command, CMD_BUILD_ROAD_DEPOT)) {
		PutAwayAfterUse(PlaceRoad_Depot);
		BuildRoadOutsideStation(command.tile, depot->exit, depot->type);
	} else if (const auto stop = ReadCommand(command, CMD_BUILD_ROAD_STOP)) {
		PutAwayAfterUse(stop->type == ROADSTOP_BUS ? PlaceRoad_BusStation : PlaceRoad_TruckStation);
		const RoadType rt = stop->road_types == ROADTYPES_TRAM ? ROADTYPE_TRAM : ROADTYPE_ROAD;
		BuildRoadOutsideStation(command.tile, stop->direction, rt);
		// A drive-through stop is open at both ends, so the road on the opposite side is joined as
		// well.
		if (stop->drive_through) BuildRoadOutsideStation(command.tile, ReverseDiagDir(stop->direction), rt);
	}
}
