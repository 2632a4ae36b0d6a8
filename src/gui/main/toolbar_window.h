/**
 * What the toolbars of the game and of the scenario editor have in common: their buttons, menus and keys.
 */
#pragma once

#include <span>

#include "gui/main/toolbar_widgets.h"
#include "window/keys.h"
#include "window/window.h"

/** A key that presses a button, or opens a window. */
struct ToolbarKey {
	constexpr ToolbarKey(uint16_t keycode, ToolbarWidgets button) : keycode(keycode), button(button) {}
	constexpr ToolbarKey(uint16_t keycode, void (*open)()) : keycode(keycode), open(open) {}

	uint16_t keycode;
	ToolbarWidgets button = TOOLBAR_BUTTONS;
	void (*open)() = nullptr;
};
/** A function key by the number on it. */
constexpr uint16_t F(int number) { return static_cast<uint16_t>(WKC_F1 + number - 1); }

struct ToolbarWindow : Window {
	EventState OnKeyPress(char32_t key, uint16_t keycode) override;
	void OnClick(Point pt, int widget, int click_count) override;
	void OnDropdownSelect(int widget, int index) override;
	void OnPlaceObject(Point pt, TileIndex tile) override;
	void OnTick() override { this->ShowStates(); }
	void OnTimeout() override;
	void OnInvalidateData(int data) override;

	/** Lowered buttons tell whether the game stands still or hurries, and which half of the toolbar is shown. */
	void ShowStates();

protected:
	/** `keys`: those that the other toolbar doesn't know; `take_land_tool` hears the keys of the tools for land. */
	ToolbarWindow(std::span<const ToolbarKey> keys, void (*take_land_tool)(char32_t key, uint16_t keycode))
		: keys(keys), take_land_tool(take_land_tool)
	{
	}
	/** To be called last in the constructor, in place of InitNested. */
	void Init(const WindowDesc &desc);

private:
	void Press(int button);

	std::span<const ToolbarKey> keys;
	void (*take_land_tool)(char32_t key, uint16_t keycode);
};
