/** What the window system asks of the game. */
#include "window/outside.h"

#include "command/command_func.h"
#include "command/notice.h"
#include "company/cheat.h"
#include "company/company_base.h"
#include "window/window.h"

void ActAsLocalPlayer() { _current_company = _local_company; }

Colours GetCompanyColour(Owner owner) { return owner < MAX_COMPANIES ? _company_colours[owner] : COLOUR_GREY; }

bool CanBuildInPause() { return _cheats.build_in_pause.value; }

void ChangeVehicleViewports(VehicleID from, VehicleID to)
{
	for (const Window *w : WindowsFromBack()) {
		if (w->viewport == nullptr || w->viewport->follow_vehicle != from) continue;
		w->viewport->follow_vehicle = to;
		w->SetDirty();
	}
}
