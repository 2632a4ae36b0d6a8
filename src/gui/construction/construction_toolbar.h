/**
 * What all toolbars with construction tools have in common.
 *
 * A toolbar is a table with a row for each button, which names who gets the clicked tile, or what was dragged over:
 *
 *     constexpr ConstructionButton _buttons[] = {
 *         {.keycode = '1', .cursor = SPR_CURSOR_RIVER, .proc = DragFor<PLACE_AREA, DigRiver>},
 *         {.keycode = '2', .cursor = SPR_CURSOR_DOCK, .proc = PlaceDock, .action = ShowDockPicker},
 *     };
 *
 * Invariant: at most one tool is in hand, and its button is pressed. When it is put away, all buttons rise, and the
 * windows that it had opened close.
 */
#pragma once

#include <span>

#include "grid/track_type.h"
#include "viewport/tilehighlight.h"
#include "window/widget.h"
#include "window/window.h"

struct ConstructionToolbar;

/** Who may turn a tool into one that removes. Each also allows what stands before it. */
enum RemovalMode : uint8_t {
	REMOVAL_NEVER,
	REMOVAL_BY_BUTTON,
	REMOVAL_BY_CTRL_CLICK, ///< Ctrl while the tool is taken, but not on the map: there it lets the player join stations
	REMOVAL_BY_CTRL,       ///< Ctrl at any time
};

struct ConstructionButton {
	uint16_t keycode = 0;
	SpriteID cursor = 0; ///< see `GetCursor`
	HighLightStyle style = HLS_AREA;
	PlaceProc *proc = nullptr; ///< what the tool does where the map is clicked; null: the button is no tool
	/** Follows when the tool was taken: it opens a picker. Without a tool it is all that the button does. */
	void (*action)(ConstructionToolbar *toolbar) = nullptr;
	RemovalMode removal = REMOVAL_NEVER;
};

template <typename Widget>
constexpr widgets::ImageButton ToolButton(Widget widget, SpriteID icon, StringID tip, int16_t width = 22)
{
	return {widget, icon, tip, widgets::MinSize{width, 22}, widgets::Fill{0, 1}};
}

/** Whether the tool in hand removes; as it was when the map was clicked. */
extern bool _remove_button_clicked;

struct ConstructionToolbar : Window {
	static constexpr int NO_REMOVAL = -1;

	/** The widgets of the buttons are numbered as their rows, from `first_widget` on; some may be missing. */
	explicit ConstructionToolbar(
		std::span<const ConstructionButton> buttons, int first_widget = 0, int remove_widget = NO_REMOVAL)
		: buttons(buttons), first_widget(first_widget), remove_widget(remove_widget)
	{
	}

	/** As if the player had clicked it; by its row. */
	void PressButton(int button);

	void OnClick(Point pt, int widget, int click_count) override;
	EventState OnKeyPress(char32_t key, uint16_t keycode) override;
	EventState OnCTRLStateChange() override;
	void OnPlaceObject(Point pt, TileIndex tile) override;
	void OnPlaceObjectAbort() override;

	/** The action of the button that makes tools remove. */
	static void ClickRemove(ConstructionToolbar *toolbar);

protected:
	/** Constructors call it after `InitNested`: no tool is in hand, and the landscaping toolbar may come along. */
	void BeginWithoutTool();
	void OnClose() override;

	virtual SpriteID GetCursor(int button) const { return this->buttons[button].cursor; }
	/** The tool in hand removes now, or builds again. */
	virtual void OnRemovalToggled() {}
	/** A button was pressed: options that don't fit the tool in hand are put out of reach. */
	virtual void UpdateRemoveWidgetStatus(int button);

private:
	void ToggleRemoval();
	/** True when a tool in hand that allows it was turned round. */
	bool ToggleRemovalByCtrl(RemovalMode allowed);

	std::span<const ConstructionButton> buttons;
	int first_widget;
	int remove_widget;
};

/** A tool has built what the player wanted; unless he keeps his tools, it is put away. */
void PutAwayAfterUse(PlaceProc *tool);
/** Lets the player choose a bridge where he has dragged. `type` is a rail type, or a set of road types. */
void BuildDraggedBridge(const Drag &drag, TransportType transport, uint8_t type);
