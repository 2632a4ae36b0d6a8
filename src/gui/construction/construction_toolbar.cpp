/** Toolbars with construction tools: how buttons, keys, Ctrl and the map work together. */
#include "gui/construction/construction_toolbar.h"

#include <algorithm>

#include "catalogue/sounds.h"
#include "gfx/cursor.h"
#include "gui/construction/bridge_gui.h"
#include "gui/construction/terraform_gui.h"
#include "gui/main/main_gui.h"
#include "settings/client_settings.h"
#include "sound/sound_func.h"

// Clicks and keys both end in PressButton, which takes a tool, runs the button's action and then
// settles the remove button. A click on the map goes through OnPlaceObject to the proc of the tool
// in hand. Whether that tool removes is kept in a global that the toolbars share, so it is read
// afresh from the remove button just before the proc runs. Button and Ctrl both turn removal round
// through ToggleRemoval.
bool _remove_button_clicked;

void ConstructionToolbar::BeginWithoutTool()
{
	_remove_button_clicked = false;
	this->UpdateRemoveWidgetStatus(0);
	if (_settings_client.gui.link_terraform_toolbar) ShowTerraformToolbar(this);
}

void ConstructionToolbar::OnClose()
{
	if (_settings_client.gui.link_terraform_toolbar) DeleteWindowById(WCL_SCEN_LAND_GEN, 0, false);
}

void ConstructionToolbar::PressButton(int number)
{
	const ConstructionButton &button = this->buttons[number];
	const int widget = this->first_widget + number;

	_remove_button_clicked = false;
	if (!this->IsWidgetDisabled(widget)) {
		// A button without a proc goes straight to its action. For a tool the action waits for
		// HandlePlacePushButton, so no picker opens when that returns false.
		const bool follows = button.proc == nullptr ||
							 HandlePlacePushButton(this, widget, this->GetCursor(number), button.style, button.proc);
		if (follows && button.action != nullptr) button.action(this);
	}
	// Must come before the Ctrl test: ToggleRemovalByCtrl gives up while the remove button is
	// disabled, and this call enables it for the tool just taken.
	this->UpdateRemoveWidgetStatus(number);
	if (_ctrl_pressed) this->ToggleRemovalByCtrl(REMOVAL_BY_CTRL_CLICK);
}

void ConstructionToolbar::OnClick(Point, int widget, int)
{
	const int number = widget - this->first_widget;
	// With `first_widget` 1 and seven rows, widget 3 is row 2, while widget 8 would be row 7 and
	// is ignored.
	if (number >= 0 && number < static_cast<int>(this->buttons.size())) this->PressButton(number);
}

EventState ConstructionToolbar::OnKeyPress(char32_t, uint16_t keycode)
{
	const auto it = std::ranges::find(this->buttons, keycode, &ConstructionButton::keycode);
	if (it == this->buttons.end()) return ES_NOT_HANDLED;
	const int number = static_cast<int>(it - this->buttons.begin());
	// A toolbar may lack some widgets of its table; the key of a missing button counts as not
	// handled.
	if (this->GetWidget<NWidgetCore>(this->first_widget + number) == nullptr) return ES_NOT_HANDLED;

	this->PressButton(number);
	return ES_HANDLED;
}

/* Removing. */

void ConstructionToolbar::UpdateRemoveWidgetStatus(int number)
{
	// The remove button's own press stops here: its row may allow no removal, and the toggle just
	// made would be undone.
	if (this->remove_widget == NO_REMOVAL || this->first_widget + number == this->remove_widget) return;

	const bool can_remove =
		this->buttons[number].removal != REMOVAL_NEVER && this->IsWidgetLowered(this->first_widget + number);
	if (!can_remove) this->SetWidgetLoweredState(this->remove_widget, false);
	this->SetWidgetDisabledState(this->remove_widget, !can_remove);
}

void ConstructionToolbar::ToggleRemoval()
{
	DeleteWindowById(WCL_SELECT_STATION, 0); // what it would build is no longer wanted
	_remove_button_clicked = !this->IsWidgetLowered(this->remove_widget);
	this->SetWidgetLoweredState(this->remove_widget, _remove_button_clicked);
	SetSelectionRed(_remove_button_clicked);
	this->OnRemovalToggled();
}

void ConstructionToolbar::ClickRemove(ConstructionToolbar *toolbar)
{
	toolbar->ToggleRemoval();
	SndPlayFx(SND_CLICK);
}

bool ConstructionToolbar::ToggleRemovalByCtrl(RemovalMode allowed)
{
	if (this->remove_widget == NO_REMOVAL || this->IsWidgetDisabled(this->remove_widget)) return false;
	for (size_t i = 0; i < this->buttons.size(); i++) {
		// The modes are compared as numbers. While a tool is taken, REMOVAL_BY_CTRL_CLICK (2) is
		// asked for and rows with 2 or 3 pass; later REMOVAL_BY_CTRL (3) is asked for and a row
		// with 2 is skipped.
		if (this->buttons[i].removal < allowed || !this->IsWidgetLowered(this->first_widget + i)) continue;
		this->ToggleRemoval();
		return true;
	}
	return false;
}

EventState ConstructionToolbar::OnCTRLStateChange()
{
	return this->ToggleRemovalByCtrl(REMOVAL_BY_CTRL) ? ES_HANDLED : ES_NOT_HANDLED;
}

/* The map. */

void ConstructionToolbar::OnPlaceObject(Point, TileIndex tile)
{
	_remove_button_clicked = this->remove_widget != NO_REMOVAL && this->IsWidgetLowered(this->remove_widget);
	_place_proc(tile);
}

void ConstructionToolbar::OnPlaceObjectAbort()
{
	this->RaiseButtons();
	if (this->remove_widget != NO_REMOVAL) this->SetWidgetDisabledState(this->remove_widget, true);
	this->DeleteChildWindows();
	DeleteWindowById(WCL_SELECT_STATION, 0);
	DeleteWindowByClass(WCL_BUILD_BRIDGE);
}

void PutAwayAfterUse(PlaceProc *tool)
{
	/* In a network game the player may hold another one when he hears of it. */
	if (!_settings_client.gui.persistent_buildingtools && _place_proc == tool) ResetObjectToPlace();
}

void BuildDraggedBridge(const Drag &drag, TransportType transport, uint8_t type)
{
	// Comes first, because putting a tool away closes the bridge windows, and the new one would go
	// with them.
	if (!_settings_client.gui.persistent_buildingtools) ResetObjectToPlace();
	ShowBuildBridgeWindow(drag.start, drag.end, transport, type);
}
