/**
 * A player for tests: it starts the real program on a display that nobody sees, finds widgets by the window's class,
 * its number and their own number, and moves and presses the pointer and the keys.
 */
#pragma once

#include <SDL_keysym.h>

#include <functional>
#include <optional>
#include <string>
#include <string_view>
#include <vector>

#include "window/window.h"

class Robot {
public:
	/** Starts the program with these options, plays, and ends it. */
	static void Play(const std::function<void(Robot &)> &script, std::vector<std::string> options = {"-G", "1", "-g"});

	/** Lets frames pass. */
	void Wait(int frames = 1);

	void MoveTo(Point to);
	/** Holds the pointer's button, as a player does when he drags. */
	void Press(Point at);
	void Release();
	void Click(Point at);
	void Click(WindowClass cls, int number, int widget);
	/** A row of a list, counted from the first that is seen. */
	void ClickRow(WindowClass cls, int number, int list, int row);
	static Point FindRow(WindowClass cls, int number, int list, int row);
	/** Moves what lies at a point. */
	void Drag(Point from, Point to);

	void Key(uint16_t keycode, char32_t character = 0);
	void Type(const char *text);

	/* The handheld has nothing but keys; the display's driver makes pointer, button and keys of them. */

	void HoldDeviceKey(SDLKey key);
	void ReleaseDeviceKey(SDLKey key);
	void DeviceKey(SDLKey key);
	/** Presses and releases a key so quickly that the driver, which draws the frames itself, sees all strokes at once.
	 */
	void TapDeviceKey(SDLKey key, int strokes = 1);
	/** Goes there with the arrows. */
	void DeviceMoveTo(Point to);
	/** The same, and presses what stands for the pointer's button. */
	void DeviceClick(Point at);
	void DeviceClick(WindowClass cls, int number, int widget);
	void DeviceDrag(Point from, Point to);
	/** Types into a window's box with the keyboard on the screen, and confirms. */
	void DeviceType(WindowClass cls, int number, std::string_view text);

	/**
	 * With a folder in QUARVEX_PICTURES: keeps what a player would see now there, as `name`.png, and in the size of the
	 * small display as `name`-small.png.
	 */
	static void KeepPicture(const std::string &name);

	/** The middle of a widget on the screen. */
	static Point MiddleOf(const Window *w, const NWidgetBase *widget);

private:
	Robot() = default;
	friend class VideoDriver_Robot;

	/** The middle of a widget that has to be there. */
	static std::optional<Point> FindWidget(WindowClass cls, int number, int widget);
};

/** What a player would complain of in a window: widgets that overlap, leave the window or cut their text,
 * and lists that the mouse wheel doesn't turn. */
std::vector<std::string> FindFaults(Window *w);
