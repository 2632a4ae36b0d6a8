/** The window of a waypoint or a buoy. */
#include "catalogue/texts/common.h"
#include "catalogue/texts/error.h"
#include "catalogue/texts/station.h"
#include "catalogue/texts/waypoint.h"
#include "command/acting.h"
#include "command/clicked.h"
#include "command/command_func.h"
#include "command/rename.h"
#include "company/company_base.h"
#include "gui/map/base_station_window.h"
#include "station/waypoint.h"
#include "text/strings_func.h"
#include "viewport/viewport_func.h"

using namespace widgets;

namespace {

// Shows a waypoint or a buoy on the map and lets the player go there, rename it or list the
// vehicles that call. The widget table is written for buoys, and the constructor adapts it if the
// waypoint is one for rails. The window number is the waypoint's index; painting and invalidation
// look it up with a check, since the window may still be open when the waypoint is gone. OnPaint
// decides anew which buttons can be used.
enum WaypointWidgets { W_CAPTION, W_VIEW, W_LOCATION, W_RENAME, W_VEHICLES };

constexpr Widgets _nested_waypoint_view_widgets{
	COLOUR_GREY,
	Row{CloseBox{}, Caption{W_CAPTION, TXT_WAYPOINT_VIEW_CAPTION}, ShadeBox{}, StickyBox{}},
	Panel{Inset{Padding{2}, Viewport{W_VIEW, MinSize{256, 88}, Padding{1}, Fill{1, 1}, Resize{1, 1}}}},
	Row{
		PushTextButton{W_LOCATION, TXT_COMMON_LOCATION, TXT_WAYPOINT_VIEW_TIP_LOCATION_BUOY, MinSize{100, 12},
			Fill{1, 0}, Resize{1, 0}},
		PushTextButton{W_RENAME, TXT_COMMON_BUTTON_RENAME, TXT_WAYPOINT_VIEW_TIP_RENAME_BUOY, MinSize{100, 12},
			Fill{1, 0}, Resize{1, 0}},
		PushTextButton{W_VEHICLES, TXT_COMMON_SYMBOL_SHIP, TXT_STATION_VIEW_TIP_SHIPS, MinSize{15, 12}},
		ResizeBox{},
	},
};

constexpr WindowDesc _waypoint_view_desc{
	.default_width = 260,
	.default_height = 118,
	.cls = WCL_WAYPOINT_VIEW,
	.flags = WDFL_AUTO_RAISE,
	.nwid_parts = _nested_waypoint_view_widgets,
};

struct WaypointWindow : BaseStationWindow {
	WaypointWindow(const WindowDesc &desc, int number) : BaseStationWindow(VLK_WAYPOINT)
	{
		const Waypoint *wp = Waypoint::Get(number);
		this->CreateNestedTree(desc);
		// Must happen between the making of the tree and the end of the initialisation, so that
		// the window is laid out with the symbol it will show.
		if (wp->default_name == WAYPOINT_NAME_RAIL) this->SpeakOfRails();
		this->FinishInitNested(desc, number);

		this->TakeOwnerOf(*wp);
		this->flags |= WFL_NO_VP_SCROLL;
		this->GetWidget<NWidgetViewport>(W_VIEW)->InitializeViewport(this, wp->sign_tile, ZOOM_NORMAL);
		// Brings the view to the sign at once, by the same way as when the sign moves later.
		this->OnInvalidateData(0);
	}

	/** Its sign may have moved. */
	void OnInvalidateData(int) override
	{
		const Waypoint *wp = Waypoint::GetIfValid(this->window_number);
		if (wp == nullptr) return;
		ScrollWindowTo(TileX(wp->sign_tile) * TILE_SIZE, TileY(wp->sign_tile) * TILE_SIZE, -1, this);
	}

	void OnPaint() override
	{
		const Waypoint *wp = Waypoint::GetIfValid(this->window_number);
		if (wp == nullptr) return;
		// What belongs to nobody may be renamed by whoever plays a company, though not by a
		// spectator; otherwise it takes the owner.
		const bool may_rename =
			wp->owner == OWNER_NONE ? Company::IsValidID(_local_company) : wp->owner == _local_company;
		// A waypoint that is no longer in use can neither be renamed nor list vehicles, whoever
		// owns it.
		this->SetWidgetDisabledState(W_RENAME, !wp->IsInUse() || !may_rename);
		this->SetWidgetDisabledState(W_VEHICLES, !wp->IsInUse() || !this->HasCallers());
		this->DrawWidgets();
	}

	void SetStringParameters(int widget) const override
	{
		if (widget == W_CAPTION) SetDParam(0, this->window_number);
	}

	void OnClick(Point, int widget, int) override
	{
		switch (widget) {
			case W_LOCATION: this->ShowPlace(); break;
			case W_RENAME: this->AskForName(TXT_COMMON_NAME_OF_WAYPOINT, TXT_WAYPOINT_VIEW_RENAME_CAPTION); break;
			case W_VEHICLES: this->ShowCallers(this->callers_type); break;
			default: break;
		}
	}

	void OnQueryTextFinished(const std::optional<std::string> &text) override
	{
		// No value means that the player cancelled; an empty text is sent on.
		if (!text) return;
		// The error text goes along with the command, so its result needs no look here.
		DoCommandP(0, NewName{static_cast<uint32_t>(this->window_number), *text},
			CMD_RENAME_WAYPOINT | CMD_MSG(TXT_ERROR_CANT_RENAME_WAYPOINT));
	}

	void OnResize() override
	{
		// The constructor makes the viewport after the window is laid out, so a resize before that
		// finds none.
		if (this->viewport != nullptr) this->GetWidget<NWidgetViewport>(W_VIEW)->UpdateViewportCoordinates(this);
	}

private:
	/** The table speaks of buoys. */
	void SpeakOfRails()
	{
		// The type of vehicle has to change together with the symbol and the tips, because the
		// button lists vehicles of this type.
		this->callers_type = VEH_TRAIN;
		this->GetWidget<NWidgetCore>(W_VEHICLES)->SetDataTip(TXT_COMMON_SYMBOL_TRAIN, TXT_STATION_VIEW_TIP_TRAINS);
		this->GetWidget<NWidgetCore>(W_LOCATION)->tooltip = TXT_WAYPOINT_VIEW_TIP_LOCATION;
		this->GetWidget<NWidgetCore>(W_RENAME)->tooltip = TXT_WAYPOINT_VIEW_TIP_RENAME;
	}

	// Agrees with the table. The initialiser runs before the constructor's body, so it doesn't
	// undo what SpeakOfRails() sets.
	VehicleType callers_type = VEH_SHIP;
};

} // namespace

void ShowWaypointWindow(StationID waypoint)
{
	// The constructor fetches the waypoint without a check, so a number that isn't valid has to
	// stop here.
	if (Waypoint::IsValidID(waypoint)) AllocateWindowDescFront<WaypointWindow>(_waypoint_view_desc, waypoint);
}
