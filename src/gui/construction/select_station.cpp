/**
 * The choice of the station or waypoint that a new part joins.
 *
 * A building command is complete when it comes here, and runs exactly once: at once, or when the player has chosen a
 * row. Only the station that it names may change. While a choice is open, a new command is dropped, unless Ctrl asks
 * for another choice.
 */
#include "gui/construction/select_station.h"

#include <algorithm>
#include <utility>
#include <vector>

#include "catalogue/texts/common.h"
#include "catalogue/texts/station.h"
#include "catalogue/texts/waypoint.h"
#include "command/acting.h"
#include "command/command_func.h"
#include "gfx/cursor.h"
#include "gfx/gfx_func.h"
#include "settings/client_settings.h"
#include "settings/game_settings.h"
#include "station/station.h"
#include "station/station_map.h"
#include "text/strings_func.h"
#include "viewport/tilehighlight.h"
#include "window/window.h"

using namespace widgets;

namespace {

constexpr uint8_t JOIN_PICKER_SAW_CHANGE = 1 << 1; ///< this window's bit of `_thd.changed`

/** Where something is built, and whether that is part of a waypoint. */
struct NewPart {
	TileArea area;
	bool is_waypoint;

	/** Whether it would stand on a station, of whatever owner. */
	bool IsOnStation() const
	{
		TileArea on_map = this->area;
		on_map.ClampToMap();
		for (const TileIndex tile : on_map) {
			if (this->FindAt(tile) != nullptr) return true;
		}
		return false;
	}

	/** The stations of the player that it may join, the nearest first. */
	std::vector<StationID> FindStationsNearby(bool distant) const;

private:
	bool IsKind(const BaseStation *st) const { return st != nullptr && st->IsWaypoint() == this->is_waypoint; }
	BaseStation *FindAt(TileIndex tile) const
	{
		BaseStation *st = IsTileType(tile, MP_STATION) ? BaseStation::GetByTile(tile) : nullptr;
		return this->IsKind(st) ? st : nullptr;
	}
	std::vector<const BaseStation *> FindForgotten() const;
};

/** Stations without parts that are near enough; only their labels are left. */
std::vector<const BaseStation *> NewPart::FindForgotten() const
{
	const TileIndex last = this->area.tile + TileDiffXY(this->area.w - 1, this->area.h - 1);
	std::vector<const BaseStation *> found;
	for (const BaseStation *st : BaseStation::Iterate()) {
		if (!this->IsKind(st) || st->IsInUse() || st->owner != _local_company) continue;
		const unsigned distance =
			std::max(DistanceMax(this->area.tile, st->sign_tile), DistanceMax(last, st->sign_tile));
		if (distance < _settings_game.station.station_spread) found.push_back(st);
	}
	return found;
}

std::vector<StationID> NewPart::FindStationsNearby(bool distant) const
{
	std::vector<StationID> found;
	if (this->IsOnStation()) return found; // there is nothing to choose

	const auto add = [&found](const BaseStation *st) {
		if (std::ranges::find(found, st->index) == found.end()) found.push_back(st->index);
	};
	const std::vector<const BaseStation *> forgotten = this->FindForgotten();
	for (const BaseStation *st : forgotten) {
		if (this->area.Contains(st->sign_tile)) add(st);
	}

	const int spread = _settings_game.station.station_spread;
	const int farthest = distant ? spread - std::min(this->area.w, this->area.h) : 1;
	const auto look_at = [&](TileIndex tile) {
		for (const BaseStation *st : forgotten) {
			if (st->sign_tile == tile) add(st);
		}
		BaseStation *const st = this->FindAt(tile);
		if (st == nullptr || st->owner != _local_company) return false;
		const CommandCost fits =
			st->rect.BeforeAddRect(this->area.tile, this->area.w, this->area.h, StationRect::ADD_TEST);
		if (fits.Succeeded()) add(st);
		return false; // there may be more
	};
	TileIndex tile = this->area.tile;
	CircularTileSearch(&tile, std::max(farthest, 0), this->area.w, this->area.h, look_at);
	return found;
}

/* The window. */

enum SelectStationWidgets { W_CAPTION, W_LIST, W_SCROLLBAR };

constexpr Widgets _nested_select_station_widgets{
	COLOUR_DARK_GREEN,
	Row{CloseBox{}, Caption{W_CAPTION, TXT_STATION_JOIN_CAPTION}},
	Row{
		Panel{W_LIST, Rows{5}},
		Column{VScrollbar{W_SCROLLBAR}, ResizeBox{}},
	},
};

constexpr WindowDesc _select_station_desc{
	.default_width = 200,
	.default_height = 180,
	.cls = WCL_SELECT_STATION,
	.flags = WDFL_CONSTRUCTION,
	.nwid_parts = _nested_select_station_widgets,
};

struct SelectStationWindow : Window {
	SelectStationWindow(const CommandToBuild &build, const NewPart &part) : build(build), part(part)
	{
		this->OnInvalidateData(0);
		this->CreateNestedTree(_select_station_desc);
		if (part.is_waypoint) this->GetWidget<NWidgetCore>(W_CAPTION)->data = TXT_WAYPOINT_JOIN_CAPTION;
		this->FinishInitNested(_select_station_desc);
	}

	/** A station was built or forgotten. */
	void OnInvalidateData(int) override
	{
		this->stations = this->part.FindStationsNearby(true);
		this->vscroll.SetCount(1 + this->stations.size());
	}

	void UpdateWidgetSize(int widget, Dimension *size, const Dimension &, Dimension *, Dimension *) override
	{
		if (widget != W_LIST) return;
		for (int row = 0; row < this->vscroll.count; row++) {
			size->width = std::max(size->width, GetStringBoundingBox(this->GetRow(row)).width + 4);
		}
	}

	void DrawRow(RowRect r, int, int row) const override { DrawString(r, this->GetRow(row), TC_BLACK); }

	void OnRowClick(int, int row, int, int) override
	{
		const CommandContainer chosen = this->build(row == 0 ? StationID{NEW_STATION} : this->stations[row - 1]);
		this->Close();
		DoCommandP(chosen);
	}

	void OnTick() override
	{
		if ((_thd.changed & JOIN_PICKER_SAW_CHANGE) == 0) return;
		_thd.changed &= ~JOIN_PICKER_SAW_CHANGE;
		this->SetDirty();
	}

	CommandToBuild build;
	NewPart part;

private:
	/** The first row founds a new one. */
	std::string GetRow(int row) const
	{
		if (row == 0) return GetString(this->part.is_waypoint ? TXT_WAYPOINT_JOIN_NEW : TXT_STATION_JOIN_NEW);
		const BaseStation *st = BaseStation::GetIfValid(this->stations[row - 1]);
		if (st == nullptr) return {};
		return GetString(
			this->part.is_waypoint ? TXT_COMMON_NAME_OF_WAYPOINT : TXT_STATION_NAME_ROW, {st->index, st->facilities});
	}

	std::vector<StationID> stations;
};

/* The decision. */

bool CanRun(const CommandContainer &cmd)
{
	const CommandCost cost = DoCommandPInternal(cmd, true);
	return cost.Succeeded() && cost.GetCost() <= GetAvailableMoneyForCommand();
}

bool IsThereAChoice(const CommandToBuild &build, const NewPart &part)
{
	if (!_ctrl_pressed || !CanRun(build(INVALID_STATION)) || part.IsOnStation()) return false;
	return _settings_game.station.adjacent_stations || part.FindStationsNearby(false).empty();
}

/** The player needs his pointer for the choice. */
void PutToolAway()
{
	if (!_settings_client.gui.persistent_buildingtools) ResetObjectToPlace();
}

/** The player shall make an open choice before he builds on. His tool takes the window along when it goes. */
void RemindOfChoice(const SelectStationWindow &open)
{
	const CommandToBuild build = open.build;
	const NewPart part = open.part;
	PutToolAway();
	if (BringWindowToFrontById(WCL_SELECT_STATION, 0) == nullptr) OpenWindow<SelectStationWindow>(build, part);
}

void ShowSelectBaseStationIfNeeded(const CommandToBuild &build, const NewPart &part)
{
	if (_settings_game.station.distant_join_stations) {
		if (auto *open = static_cast<SelectStationWindow *>(FindWindowById(WCL_SELECT_STATION, 0))) {
			if (!_ctrl_pressed) return RemindOfChoice(*open);
			open->Close();
			UpdateTileSelection();
		}
		if (IsThereAChoice(build, part)) {
			PutToolAway();
			OpenWindow<SelectStationWindow>(build, part);
			return;
		}
	}
	DoCommandP(build(INVALID_STATION));
}

} // namespace

void ShowSelectStationIfNeeded(const CommandToBuild &build, const TileArea &area)
{
	ShowSelectBaseStationIfNeeded(build, {area, false});
}

void ShowSelectWaypointIfNeeded(const CommandToBuild &build, const TileArea &area)
{
	ShowSelectBaseStationIfNeeded(build, {area, true});
}
