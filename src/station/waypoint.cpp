/** Waypoints and buoys as records: their names, their labels, and what goes with them. */
#include "station/waypoint.h"

#include <vector>

#include "base/log.h"
#include "catalogue/texts/viewport.h"
#include "command/command_procs.h"
#include "command/command_type.h"
#include "command/rename.h"
#include "company/company_func.h"
#include "gfx/gfx_func.h"
#include "newgrf/station_spec.h"
#include "station/station_func.h"
#include "station/station_map.h"
#include "text/strings_func.h"
#include "town/town_func.h"
#include "vehicle/order.h"
#include "window/window_func.h"
#include "window/window_type.h"

// Ties a waypoint's record to what shows or uses it: windows, vehicle lists, orders and the sign
// on the map. A custom name goes before the default one, which consists of a town, a kind and a
// number. After a change of name UpdateVirtCoord has to run, or the sign keeps its old text and
// size; renaming does so. When the whole pool is being cleaned, the destructor leaves at once,
// since the things it would tidy up are going as well.
Waypoint::~Waypoint()
{
	if (CleaningPool()) return;

	DeleteWindowById(WCL_WAYPOINT_VIEW, this->index);
	RemoveOrderFromAllVehicles(OT_GOTO_WAYPOINT, this->index);
	for (VehicleType type : {VEH_TRAIN, VEH_SHIP}) this->DeleteVehicleListWindow(type);
	this->sign.MarkDirty();
}

bool Waypoint::TileBelongsToRailStation(TileIndex tile) const
{
	return IsRailWaypointTile(tile) && GetStationIndex(tile) == this->index;
}

void Waypoint::GetTileArea(TileArea *area, StationType type) const
{
	switch (type) {
		// A buoy has a single tile, the one where its sign stands, and no area of its own is
		// stored for it.
		case STATION_BUOY: *area = TileArea(this->sign_tile, 1, 1); return;
		case STATION_WAYPOINT: *area = this->train_area; return;
		default: NOT_REACHED();
	}
}

void Waypoint::UpdateVirtCoord()
{
	const Point label = this->GetLabelPoint();
	// The text of the sign takes the waypoint's number from this parameter, so it must be set
	// before the position is worked out.
	SetDParam(0, this->index);
	this->sign.UpdatePosition(label.x, label.y, TXT_VIEWPORT_WAYPOINT);
	InvalidateWindowData(WCL_WAYPOINT_VIEW, this->index);
}

void MakeDefaultWaypointName(Waypoint *wp)
{
	wp->town = ClosestTownFromTile(wp->sign_tile, NO_DISTANCE_LIMIT);
	wp->custom_name.clear();

	// There is one place more than there are waypoints, so a free number is always found within
	// the vector. Larger numbers can't be the lowest free one and are skipped below. If 0 and 2
	// are taken, the result is 1.
	std::vector<bool> is_taken(Waypoint::GetNumItems() + 1);
	for (const Waypoint *other : Waypoint::Iterate()) {
		const bool same_kind = other->town == wp->town && other->default_name == wp->default_name;
		// A waypoint with a custom name doesn't show its number, so that number may be given out
		// again.
		if (other == wp || !same_kind || !other->custom_name.empty()) continue;
		if (other->town_number < is_taken.size()) is_taken[other->town_number] = true;
	}
	wp->town_number = 0;
	while (is_taken[wp->town_number]) wp->town_number++;
}

CommandCost CmdRenameWaypoint(TileIndex, DoCommandFlag flags, const NewName &wish)
{
	Waypoint *wp = Waypoint::GetIfValid(wish.thing);
	if (wp == nullptr) return CMD_ERROR;
	// Buoys belong to nobody, and any company may rename them.
	const CommandCost owned = wp->owner == OWNER_NONE ? CommandCost() : CheckOwnership(wp->owner);
	if (owned.Failed()) return owned;
	const CommandCost allowed = CheckNewName<Waypoint>(wish.name, &Waypoint::custom_name);
	if (allowed.Failed()) return allowed;

	if (flags & DCF_EXECUTE) {
		wp->custom_name = wish.name;
		if (wp->custom_name.empty()) MakeDefaultWaypointName(wp);
		wp->UpdateVirtCoord();
		MarkWholeScreenDirty(); // orders and vehicles tell the name, too
	}
	return CommandCost();
}

void DrawWaypointSprite(int x, int y, int station_type, RailType railtype)
{
	if (DrawStationTile(x, y, railtype, AXIS_X, STAT_CLASS_WAYP, station_type)) return;
	StationPickerDrawSprite(x, y, STATION_WAYPOINT, railtype, INVALID_ROADTYPE, AXIS_X);
}
