/**
 * The tool that builds train depots, and the window that turns them.
 */
#include "catalogue/sounds.h"
#include "catalogue/texts/error.h"
#include "catalogue/texts/rail.h"
#include "command/command_func.h"
#include "command/command_procs.h"
#include "gui/construction/construction_toolbar.h"
#include "gui/construction/depot_picker.h"
#include "gui/construction/rail_tools.h"
#include "rail/rail_cmd.h"
#include "rail/rail_func.h"
#include "rail/rail_map.h"
#include "sound/sound_func.h"

DiagDirection _build_depot_direction = DIAGDIR_NW;

namespace {

/** A piece that leads from the track in front of a depot to its door, if one of some pieces is there. */
struct DepotAccess {
	TrackBits where;
	Track piece;
};

/** By the depot's direction. */
constexpr DepotAccess _place_depot_extra[DIAGDIR_END][3] = {
	{{TRACK_BIT_Y | TRACK_BIT_UPPER, TRACK_LEFT}, {TRACK_BIT_UPPER | TRACK_BIT_RIGHT, TRACK_X},
		{TRACK_BIT_Y | TRACK_BIT_RIGHT, TRACK_LOWER}},
	{{TRACK_BIT_X | TRACK_BIT_RIGHT, TRACK_UPPER}, {TRACK_BIT_LOWER | TRACK_BIT_RIGHT, TRACK_Y},
		{TRACK_BIT_X | TRACK_BIT_LOWER, TRACK_LEFT}},
	{{TRACK_BIT_Y | TRACK_BIT_LEFT, TRACK_UPPER}, {TRACK_BIT_LOWER | TRACK_BIT_LEFT, TRACK_X},
		{TRACK_BIT_Y | TRACK_BIT_LOWER, TRACK_RIGHT}},
	{{TRACK_BIT_X | TRACK_BIT_UPPER, TRACK_RIGHT}, {TRACK_BIT_UPPER | TRACK_BIT_LEFT, TRACK_Y},
		{TRACK_BIT_X | TRACK_BIT_LEFT, TRACK_LOWER}},
};

} // namespace

void PlaceRail_Depot(TileIndex tile)
{
	DoCommandP(tile, TrainDepotToBuild{_cur_railtype, _build_depot_direction},
		CMD_BUILD_TRAIN_DEPOT | CMD_MSG(TXT_ERROR_CANT_BUILD_TRAIN_DEPOT), CcRailDepot);
}

void ShowRailDepotPicker(ConstructionToolbar *toolbar)
{
	ShowDepotPicker(
		toolbar, {TRANSPORT_RAIL, TXT_RAIL_DEPOT_PICKER_CAPTION, TXT_RAIL_DEPOT_PICKER_TIP, _build_depot_direction,
					 [](int x, int y, DiagDirection exit) { DrawTrainDepotSprite(x, y, exit, _cur_railtype); }});
}

/** Joins the depot to the track before it, with rails of its own type: the player may have chosen others by now. */
void CcRailDepot(const CommandCost &result, const CommandContainer &command)
{
	if (result.Failed()) return;
	SndPlayTileFx(SND_CONSTRUCTION_RAIL, command.tile);
	PutAwayAfterUse(PlaceRail_Depot);

	const auto depot = ReadCommand(command, CMD_BUILD_TRAIN_DEPOT);
	if (!depot.has_value()) return;
	const TileIndex front = TileAddWrap(command.tile, _tileoffs_by_diagdir[depot->exit]);
	if (front == INVALID_TILE || !IsPlainRailTile(front)) return;
	for (const DepotAccess &access : _place_depot_extra[depot->exit]) {
		if ((GetTrackBits(front) & access.where) == 0) continue;
		DoCommandP(front, TrackPiece{access.piece, depot->rail_type}, CMD_BUILD_SINGLE_RAIL);
	}
}
