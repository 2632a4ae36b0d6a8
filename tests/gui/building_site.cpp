/*
 * Builds a small empty map with one distant town and a rich local company, and translates places
 * in its tiles into pixels that a robot can click. The script runs inside the robot's game, after
 * the site is made and two waits have passed.
 */
#include "gui/building_site.h"

#include "command/acting.h"
#include "company/company_base.h"
#include "company/company_func.h"
#include "grid/landscape.h"
#include "grid/tile_map.h"
#include "gui/map/viewport_gui.h"
#include "rail/rail.h"
#include "settings/game_mode.h"
#include "town/town.h"
#include "viewport/viewport_func.h"
#include "window/window.h"
#include "worldgen/genworld.h"

Point Spot::OnScreen() const
{
	const Point pt = RemapCoords(
		this->x * TILE_SIZE + this->fx, this->y * TILE_SIZE + this->fy, TileHeight(this->Tile()) * TILE_HEIGHT);
	const WindowViewPort &vp = *FindWindowById(WCL_MAIN_WINDOW, 0)->viewport;
	// The virtual corner is subtracted before scaling, because it is in map units; the window's
	// corner is added after it, because it is in screen pixels.
	return {UnscaleByZoom(pt.x - vp.virtual_left, vp.zoom) + vp.left,
		UnscaleByZoom(pt.y - vp.virtual_top, vp.zoom) + vp.top};
}

void ClearBuildingSite()
{
	constexpr unsigned SIDE = 64;
	GenerateWorld(GW_EMPTY, SIDE, SIDE, false);
	Town::Create(TileXY(5, 5))->custom_name = "Far Away"; // stations are named after it
	Company *c = DoStartupNewCompany(false);
	c->money = 100'000'000;
	SetLocalCompany(c->index);
	_current_company = c->index;
	ScrollMainWindowToTile(TileXY(SIDE / 2, SIDE / 2), true);
}

void PlayOnBuildingSite(const std::function<void(Robot &)> &script)
{
	Robot::Play([&script](Robot &robot) {
		ClearBuildingSite();
		robot.Wait(2);
		script(robot);
	});
}
