/**
 * The menus of types of rails and roads, which remember what was built last.
 */
#include "base/bitmath_func.h"
#include "catalogue/texts/menu.h"
#include "catalogue/texts/rail.h"
#include "command/acting.h"
#include "company/company_base.h"
#include "gui/construction/rail_gui.h"
#include "gui/construction/road_gui.h"
#include "gui/main/toolbar_gui.h"
#include "gui/main/toolbar_menus.h"
#include "rail/rail.h"
#include "window/window.h"

// Fills the toolbar's menus of rail and road types and opens the construction toolbar for the type
// that is picked. Each entry carries its type as its value, which comes back as `index` in the
// matching MenuClick function. That function stores it in these globals, which mark the entry when
// the menu is next opened and which the main toolbar's keys use too.
RailType _last_built_railtype = RAILTYPE_RAIL;
RoadType _last_built_roadtype = ROADTYPE_ROAD;

void ToolbarBuildRailClick(Window *w, int button)
{
	const Company *c = Company::GetIfValid(_local_company);
	// Without a company, as for a spectator, no menu opens.
	if (c == nullptr) return;

	DropDownList list;
	for (RailType rt = RAILTYPE_RAIL; rt < RAILTYPE_END; ++rt) {
		const RailtypeInfo *info = GetRailTypeInfo(rt);
		// A label of 0 marks a number that no rail type uses.
		if (info->label == 0) continue;

		const bool unavailable = !HasBit(c->rail_types, rt);
		const StringID name = info->texts[RTT_MENU];
		// A limit of 0 means none, so the name stands alone.
		if (info->speed_limit == 0) {
			list.push_back(std::make_unique<DropDownListStringItem>(name, rt, unavailable));
			continue;
		}
		auto item = std::make_unique<DropDownListParamStringItem>(TXT_RAIL_TYPE_WITH_SPEED, rt, unavailable);
		item->SetParam(0, name);
		item->SetParam(1, info->speed_limit);
		list.push_back(std::move(item));
	}
	PopupMenu(w, button, std::move(list), _last_built_railtype);
}

void ToolbarBuildRoadClick(Window *w, int button)
{
	const Company *c = Company::GetIfValid(_local_company);
	if (c == nullptr) return;

	DropDownList list;
	list.push_back(std::make_unique<DropDownListStringItem>(TXT_MENU_BUILD_ROAD, ROADTYPE_ROAD));
	// Only trams can be unavailable; the road above is offered to each company.
	list.push_back(std::make_unique<DropDownListStringItem>(
		TXT_MENU_BUILD_TRAM, ROADTYPE_TRAM, !HasBit(c->road_types, ROADTYPE_TRAM)));
	PopupMenu(w, button, std::move(list), _last_built_roadtype);
}

void MenuClickBuildRail(int, int index)
{
	_last_built_railtype = static_cast<RailType>(index);
	ShowBuildRailToolbar(_last_built_railtype);
}

void MenuClickBuildRoad(int, int index)
{
	_last_built_roadtype = static_cast<RoadType>(index);
	ShowBuildRoadToolbar(_last_built_roadtype);
}
