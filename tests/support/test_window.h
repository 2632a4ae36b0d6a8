/**
 * Windows for tests: on a screen in memory, with a pointer that is moved and pressed by hand.
 */
#pragma once

#include <gtest/gtest.h>

#include <string>
#include <utility>
#include <vector>

#include "gfx/cursor.h"
#include "support/test_pictures.h"
#include "support/test_screen.h"
#include "video/frame.h"
#include "window/screen.h"
#include "window/window.h"
#include "window/window_system.h"

/** What windows heard, in order. */
inline std::vector<std::string> _heard;

/** A window that remembers what it hears, by its number. */
struct HearingWindow : Window {
	HearingWindow(const WindowDesc &desc, int number = 0, Window *parent = nullptr)
	{
		/* Set before InitNested, so the parent is known while the window is being set up. */
		this->parent = parent;
		this->InitNested(desc, number);
	}

	void OnFocus() override { this->Hear("focus"); }
	void OnFocusLost() override { this->Hear("focus lost"); }
	/* Widget and click count share one number: a single click on widget 3 is heard as "click 31".
	   A count of 10 or more would run into the widget's digits. */
	void OnClick(Point, int widget, int count) override { this->Hear("click " + std::to_string(widget * 10 + count)); }
	void OnTimeout() override { this->Hear("timeout"); }
	void OnDropdownSelect(int widget, int value) override
	{
		this->Hear("select " + std::to_string(widget) + " " + std::to_string(value));
	}
	void OnQueryTextFinished(const std::optional<std::string> &text) override
	{
		this->Hear("text " + text.value_or("(none)"));
	}
	EventState OnKeyPress(char32_t, uint16_t keycode) override
	{
		this->Hear("key " + std::to_string(keycode));
		return ES_NOT_HANDLED;
	}
	void Hear(const std::string &what) const { _heard.push_back(std::to_string(this->window_number) + " " + what); }

protected:
	void OnClose() override { this->Hear("close"); }
};

class WindowTest : public testing::Test {
protected:
	/* The screen is a member and so exists, blitter included, before the body loads the picture.
	   It also outlives the destructor's body, which resets the windows. */
	WindowTest() : screen("8bpp-simple", 640, 480)
	{
		LoadOnePicture(this->dir);
		_cursor = {};
		_left_button_down = _left_button_clicked = _right_button_down = _right_button_clicked = false;
		ResetWindowSystem();
		/* Cleared after the reset, so that a test doesn't hear what the reset itself may cause. */
		_heard.clear();
	}
	~WindowTest() { ResetWindowSystem(); }

	static std::vector<std::string> TakeHeard() { return std::exchange(_heard, {}); }

	static void Frame()
	{
		_realtime_tick += 30;
		InputLoop();
	}
	/** Moves the pointer as a mouse does, which tells how far it went. */
	static void MoveTo(int x, int y)
	{
		/* Worked out from the old position, so it has to come before that is overwritten. */
		_cursor.delta = {x - _cursor.pos.x, y - _cursor.pos.y};
		_cursor.pos = {x, y};
		Frame();
	}
	static void Press(int x, int y)
	{
		/* The pointer arrives in a frame of its own, with the button as it was, and only then the
		   button goes down. */
		MoveTo(x, y);
		_left_button_down = true;
		Frame();
		Frame();
	}
	static void Release()
	{
		_left_button_down = _left_button_clicked = false;
		Frame();
		Frame();
	}
	static void Click(int x, int y)
	{
		Press(x, y);
		Release();
	}
	static void Click(const Window *w, int widget)
	{
		/* The widget's place counts from the corner of its window: in a window at 100, a widget
		   from 10 to 29 is clicked at 100 + 19 = 119. */
		const Rect r = w->GetWidget<NWidgetBase>(widget)->GetCurrentRect();
		Click(w->left + (r.left + r.right) / 2, w->top + (r.top + r.bottom) / 2);
	}

	TestScreen screen;

private:
	TempDirectory dir;
};
