/** What the window system asks of the game, and what commands ask of the player. */
#include "window/outside.h"

#include "command/acting.h"
#include "command/early_end.h"
#include "command/outside.h"
#include "company/cheat.h"
#include "company/company_base.h"
#include "gfx/cursor.h"
#include "vehicle/vehicle_windows.h"
#include "viewport/tilehighlight.h"
#include "window/error.h"
#include "window/window.h"

void ActAsLocalPlayer() { _current_company = _local_company; }

// Owners from MAX_COMPANIES on are no companies and have no entry in the table of colours.
Colours GetCompanyColour(Owner owner) { return owner < MAX_COMPANIES ? _company_colours[owner] : COLOUR_GREY; }

bool CanBuildInPause() { return _cheats.build_in_pause.value; }

bool IsEstimateWanted() { return _shift_pressed; }

void ShowCommandError(StringID caption, StringID message, int x, int y)
{
	ShowErrorMessage(caption, message, x, y);
	// The tile belongs to the obstacle noted in `_early_end`, so it is marked only if this message
	// tells of that obstacle.
	if (message == _early_end.obstacle.GetErrorMessage()) SetRedErrorSquare(_early_end.tile);
}

void ChangeVehicleViewports(VehicleID from, VehicleID to)
{
	// More than one window may follow the vehicle, so the search goes on after a match.
	for (const Window *w : WindowsFromBack()) {
		if (w->viewport == nullptr || w->viewport->follow_vehicle != from) continue;
		w->viewport->follow_vehicle = to;
		w->SetDirty();
	}
}
