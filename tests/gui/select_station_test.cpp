/**
 * New parts of stations join the station that the player chooses.
 */
#include <gtest/gtest.h>

#include "command/command_func.h"
#include "gfx/cursor.h"
#include "gui/building_site.h"
#include "gui/construction/rail_gui.h"
#include "gui/construction/select_station.h"
#include "gui/every_window.h"
#include "settings/client_settings.h"
#include "settings/game_settings.h"
#include "station/station.h"
#include "station/station_cmd.h"
#include "station/station_map.h"
#include "viewport/tilehighlight.h"

namespace {

// Row 0 of this list stands for a new station, and the stations that can be joined follow from row
// 1.
constexpr int LIST = 1;         ///< the window's rows
constexpr int STATION_TOOL = 8; ///< of the rail toolbar

/** A platform of two tiles. */
void BuildPlatform(TileIndex tile, bool ctrl)
{
	const RailStationToBuild platform{.length = 2, .join = {.adjacent = ctrl}};
	_ctrl_pressed = ctrl;
	// Either builds at once or leaves the command to the picker. In these tests the first platform
	// is built at once, while one placed with Ctrl near a station waits for a row to be clicked.
	ShowSelectStationIfNeeded(ForAnyStation(tile, platform, CMD_BUILD_RAIL_STATION), platform.GetArea(tile));
	// Released again, or the robot's later clicks would count as clicks with Ctrl.
	_ctrl_pressed = false;
}

void OpenJoinPicker()
{
	ClearBuildingSite();
	BuildPlatform(TileXY(30, 30), false);
	BuildPlatform(TileXY(30, 33), true);
}

void ClickRow(Robot &robot, int row)
{
	const Window *w = FindWindowById(WCL_SELECT_STATION, 0);
	// A failed ASSERT leaves only this function, so the test that called it goes on.
	ASSERT_NE(w, nullptr);
	const Rect list = w->GetWidget<NWidgetBase>(LIST)->GetCurrentRect();
	// Robot clicks take screen coordinates, hence the window's corner is added. Row 1 is hit 5
	// pixels below its upper edge, at the list's top + 5 + one step_height.
	robot.Click({w->left + list.left + 20, w->top + list.top + 5 + row * static_cast<int>(w->resize.step_height)});
}

} // namespace

TRY_WINDOWS(JoinPicker, {"JoinPicker", OpenJoinPicker, WCL_SELECT_STATION});

TEST(JoinPicker, LetsPartsJoinAStationFarAway)
{
	PlayOnBuildingSite([](Robot &robot) {
		const TileIndex first = TileXY(30, 30);
		BuildPlatform(first, false);
		ASSERT_TRUE(IsRailStationTile(first));
		const StationID station = GetStationIndex(first);

		BuildPlatform(TileXY(30, 33), true);
		EXPECT_FALSE(IsTileType(TileXY(30, 33), MP_STATION)) << "built before the player has chosen";
		// With persistent tools a tool would stay in hand after building, and the check for a free
		// pointer below would mean nothing.
		_settings_client.gui.persistent_buildingtools = false;
		ShowBuildRailToolbar(RAILTYPE_RAIL, STATION_TOOL);
		// Makes sure that a tool is in hand, since otherwise HLS_NONE would be found below without
		// anything having dropped it.
		ASSERT_NE(_thd.tool_style, HLS_NONE);
		BuildPlatform(TileXY(30, 36), false);
		EXPECT_FALSE(IsTileType(TileXY(30, 36), MP_STATION)) << "built while a choice is open";
		EXPECT_EQ(_thd.tool_style, HLS_NONE) << "the pointer isn't free for the choice";
		ClickRow(robot, 1);
		ASSERT_TRUE(IsTileType(TileXY(30, 33), MP_STATION));
		EXPECT_EQ(GetStationIndex(TileXY(30, 33)), station);
		EXPECT_EQ(FindWindowById(WCL_SELECT_STATION, 0), nullptr);

		// Touches the platform just joined at y = 33, yet row 0 must still give it a station of
		// its own.
		BuildPlatform(TileXY(30, 34), true);
		ClickRow(robot, 0);
		ASSERT_TRUE(IsTileType(TileXY(30, 34), MP_STATION));
		EXPECT_NE(GetStationIndex(TileXY(30, 34)), station) << "beside it, but of its own";

		/* Too far for one station: only a new one can be built, and a lost row is no trap. */
		BuildPlatform(TileXY(30, 30 + _settings_game.station.station_spread), true);
		// Row 4 lies past the end of the list, so the click must choose nothing and leave the
		// picker open.
		ClickRow(robot, 4);
		EXPECT_NE(FindWindowById(WCL_SELECT_STATION, 0), nullptr);
		// Without distant joining there is nothing to ask, so the platform is built even with Ctrl
		// held and the earlier picker still open.
		_settings_game.station.distant_join_stations = false;
		BuildPlatform(TileXY(40, 40), true);
		EXPECT_TRUE(IsTileType(TileXY(40, 40), MP_STATION)) << "asked though stations can't be joined";
	});
}
