/**
 * The windows of the rail tools.
 */
#include <gtest/gtest.h>

#include "gui/building_site.h"
#include "gui/construction/construction_toolbar.h"
#include "gui/construction/rail_gui.h"
#include "gui/every_window.h"

namespace {

enum RailButton { AUTORAIL = 4, DEPOT = 6, WAYPOINT, STATION, SIGNALS };

template <int BUTTON>
void OpenWithTool()
{
	ClearBuildingSite();
	ShowBuildRailToolbar(RAILTYPE_RAIL, BUTTON);
}

} // namespace

TRY_WINDOWS(RailTools, {"RailToolbar", OpenWithTool<AUTORAIL>, WCL_BUILD_TOOLBAR},
	{"RailDepotPicker", OpenWithTool<DEPOT>, WCL_BUILD_DEPOT},
	{"RailStationPicker", OpenWithTool<STATION>, WCL_BUILD_STATION},
	{"SignalPicker", OpenWithTool<SIGNALS>, WCL_BUILD_SIGNAL});
