/**
 * Windows.
 *
 * A kind of window is a class derived from `Window`, and a constant `WindowDesc` that tells what it consists of and how
 * it behaves. An open window is found by its class and number. All windows lie on top of each other in one list.
 *
 * Invariant: a closed window is never found again and hears nothing more, but its memory stays until the next frame, so
 * that any handler may close any window, its own one, too.
 */
#pragma once

#include <array>
#include <initializer_list>
#include <iterator>
#include <memory>
#include <optional>
#include <span>
#include <string>
#include <vector>

#include "base/strings_type.h"
#include "grid/owner_type.h"
#include "grid/tile_type.h"
#include "viewport/viewport_type.h"
#include "window/keys.h"
#include "window/nested_widget.h"
#include "window/row.h"
#include "window/scrollbar.h"
#include "window/window_func.h"
#include "window/window_type.h"

class SortableList;

/** Where a window opens. */
enum WindowPosition : uint8_t {
	WPOS_MANUAL, ///< in the corner; `OnInitialPosition` knows better
	WPOS_AUTO,   ///< where there is room
	WPOS_CENTER,
	WPOS_ALIGN_TOOLBAR, ///< below the main toolbar
};

enum WindowDescFlags : uint8_t {
	WDFL_NONE = 0x0,
	WDFL_CONSTRUCTION = 0x1, ///< closes with all construction windows
	WDFL_AUTO_RAISE = 0x2,   ///< push buttons rise a moment after a click
	WDFL_MODAL = 0x4,        ///< its parent can't be used before it is answered
	WDFL_NO_FOCUS = 0x8,     ///< keys never go here first
};
DECLARE_ENUM_AS_BIT_SET(WindowDescFlags)

/** What all windows of a kind have in common. */
struct WindowDesc {
	WindowPosition default_pos = WPOS_AUTO;
	int16_t default_width = 0; ///< it opens larger than its widgets need
	int16_t default_height = 0;
	WindowClass cls = WCL_INVALID;
	WindowClass parent_cls = WCL_NONE; ///< it opens beside the window of this class with the same number
	WindowDescFlags flags = WDFL_NONE;
	std::span<const NWidgetPart> nwid_parts;
};

enum WindowFlags : uint32_t {
	WFL_NONE = 0x0000,
	WFL_TIMEOUT_MASK = 0x0007, ///< frames until pushed buttons rise
	WFL_DRAGGING = 0x0008,
	WFL_SCROLL_UP = 0x0010, ///< what is pressed of the scrollbar in use
	WFL_SCROLL_DOWN = 0x0020,
	WFL_SCROLL_THUMB = 0x0040,
	WFL_SCROLL2 = 0x0080, ///< which one that is; neither of these two: `vscroll`
	WFL_HSCROLL = 0x0100,
	WFL_SIZING_RIGHT = 0x0200,
	WFL_SIZING_LEFT = 0x0400,
	WFL_STICKY = 0x0800,            ///< pinned by the player
	WFL_NO_VP_SCROLL = 0x1000,      ///< its view can't be moved by hand
	WFL_WHITE_BORDER_MASK = 0x6000, ///< frames until the white border goes
	WFL_WHITE_BORDER_ONE = 0x2000,
	WFL_CENTERED = 0x8000,      ///< stays in the middle when the screen changes
	WFL_OUT_OF_REACH = 0x10000, ///< the pointer works on what lies below
	WFL_BELOW_DRAG = 0x20000,   ///< the same until the drag is over during which it has come
};
DECLARE_ENUM_AS_BIT_SET(WindowFlags)

/** The base of all windows. Its constructor calls `InitNested` last, when all its members have their values. */
struct Window {
	Window() = default;
	Window(const Window &) = delete;
	Window &operator=(const Window &) = delete;
	virtual ~Window();

	WindowFlags flags = WFL_NONE;
	WindowClass window_class = WCL_INVALID;
	int window_number = 0;

	int left = 0; ///< on the screen
	int top = 0;
	int width = 0;
	int height = 0;

	Scrollbar hscroll{false};
	Scrollbar vscroll{true};
	Scrollbar vscroll2{true};
	SortableList *sorted_list = nullptr; ///< what its buttons for sorting sort
	struct {
		uint32_t step_width = 0; ///< 0: its width can't be changed
		uint32_t step_height = 0;
	} resize;

	Owner owner = INVALID_OWNER; ///< whose colour the title bar has
	std::unique_ptr<WindowViewPort> viewport;
	WindowDescFlags desc_flags = WDFL_NONE;

	NWidgetCore *nested_focus = nullptr; ///< the widget that gets the keys
	std::unique_ptr<NWidgetContainer> nested_root;
	std::vector<NWidgetBase *> nested_array; ///< by number; null where there is none
	NWidgetStacked *shade_select = nullptr;  ///< hides all below the title row; null: can't be done
	Dimension unshaded_size;

	Window *parent = nullptr;  ///< closes this one with itself
	Window *z_front = nullptr; ///< the next one in front
	Window *z_back = nullptr;

	/* Opening and closing. */

	/** Makes, measures and places the window; from now on it is open. */
	void InitNested(const WindowDesc &desc, int window_number = 0);
	/** The first half: now there are widgets, and what they show may be changed before they are measured. */
	void CreateNestedTree(const WindowDesc &desc);
	void FinishInitNested(const WindowDesc &desc, int window_number = 0);

	/** Closes the windows it has opened, then itself. */
	void Close();
	bool IsClosed() const { return this->closed; }
	/** Who is to get an answer; null when there is nobody, or when that window is closing, too. */
	Window *GetListeningParent() const;
	void DeleteChildWindows(WindowClass wc = WCL_INVALID) const;

	/* Size. */

	/** Measures all widgets again, and keeps the size as far as possible, or changes it. */
	void ReInit(int rx = 0, int ry = 0);
	void SetShaded(bool make_shaded);
	bool IsShaded() const { return this->shade_select != nullptr && this->shade_select->IsHidden(); }

	/* Widgets. */

	/** The widget of a number, if it is one of this kind; else null. */
	template <typename W>
	W *GetWidget(int index) const
	{
		if (index < 0 || static_cast<size_t>(index) >= this->nested_array.size()) return nullptr;
		return dynamic_cast<W *>(this->nested_array[index]);
	}

	bool IsWidgetLowered(int widget) const;
	bool IsWidgetDisabled(int widget) const;
	void SetWidgetLoweredState(int widget, bool lowered);
	void SetWidgetDisabledState(int widget, bool disabled);
	template <typename... W>
	void SetWidgetsLoweredState(bool lowered, W... widgets)
	{
		(this->SetWidgetLoweredState(widgets, lowered), ...);
	}
	template <typename... W>
	void SetWidgetsDisabledState(bool disabled, W... widgets)
	{
		(this->SetWidgetDisabledState(widgets, disabled), ...);
	}
	/** The row of a list at a point of the window; -1 for none. */
	int GetRowAt(int widget, Point pt) const;
	/** What had no room there, in a panel or in a list's row, as a whole; empty when all of it can be read. */
	std::string GetCutTextAt(int widget, Point pt) const;
	/** A click on a widget: on a row, a button that sorts, or whatever the window knows. */
	void HandleClick(Point pt, int widget, int click_count);
	/** A choice from the list below a button. */
	void HandleDropdownSelect(int widget, int value);
	/** Presses a button; `OnTimeout` follows in a moment. */
	void HandleButtonClick(int widget);
	/** Raises all buttons, or only those that do so by themselves. */
	void RaiseButtons(bool autoraise = false);

	/** False when it had the focus already. */
	bool SetFocusedWidget(int widget);
	void UnfocusFocusedWidget();

	/* Drawing. */

	void SetDirty() const;
	/**
	 * For one that goes away, moves or shrinks. Numbers in a list may have changed since it was drawn, so all of it is
	 * drawn again, not only what comes to light.
	 */
	void SetDirtyWithThoseBelow() const;
	void SetWidgetDirty(int widget) const;
	/** The window's data has changed. */
	void InvalidateData(int data = 0);
	void DrawWidgets() const;

	/* Events. Points are counted from the window's corner. */

	/** Before the widgets are measured, when the window opens and in `ReInit`. */
	virtual void OnInit() {}
	/** Where it opens; the least size is known. */
	virtual Point OnInitialPosition(const WindowDesc &desc, int sm_width, int sm_height, int window_number);
	/** Draws all widgets; whoever draws above them does so after calling this one. */
	virtual void OnPaint() { this->DrawWidgets(); }
	/** The inside of a widget; all sides belong to the rectangle. */
	virtual void DrawWidget(const Rect &, int) const {}
	/** Draws a row of a list into its own rectangle, which leaves out the frame: the list's widget, and the row. */
	virtual void DrawRow(RowRect, int, int) const {}
	/** The least size and the steps of a widget may be changed; `padding` is the room that its frame takes. */
	virtual void UpdateWidgetSize(int, Dimension *, const Dimension &, Dimension *, Dimension *) {}
	/** Sets the parameters of a widget's text, before it is measured or drawn. */
	virtual void SetStringParameters(int) const {}

	virtual void OnFocus() {}
	virtual void OnFocusLost() {}
	/** A key, and the character that it types, or 0. */
	virtual EventState OnKeyPress(char32_t, uint16_t) { return ES_NOT_HANDLED; }
	virtual EventState OnCTRLStateChange() { return ES_NOT_HANDLED; }

	virtual void OnClick(Point, int, int) {}
	/** A row of a list was clicked: the list's widget, the row, how often, and how many pixels from its beginning. */
	virtual void OnRowClick(int, int, int, int) {}
	/** The player has chosen another order for `sorted_list`. */
	virtual void OnSortingChanged() { this->SetDirty(); }
	virtual void OnRightClick(Point, int) {}
	/** Something was dropped on a widget, or on -1. */
	virtual void OnDragDrop(Point, int) {}
	/** The player drags the view. */
	virtual void OnScroll(Point) {}
	/** The pointer is over a widget; it has left the window when the point is (-1, -1). */
	virtual void OnMouseOver(Point, int) {}
	virtual void OnMouseWheel(int) {}

	/** Once per frame. */
	virtual void OnMouseLoop() {}
	/** Once per tick of the game, also while it is paused. */
	virtual void OnTick() {}
	virtual void OnHundredthTick() {}
	/** A moment after a button was clicked, while it is still pressed. */
	virtual void OnTimeout() {}

	/** The window has got its size, at first or a new one; scrollbars and views follow here. */
	virtual void OnResize() {}
	virtual void OnDropdownSelect(int, int) {}
	/** What the player typed into a text query; none when it was cancelled. */
	virtual void OnQueryTextFinished(const std::optional<std::string> &) {}
	virtual void OnInvalidateData(int) {}

	/* The map was clicked with this window's tool. */
	virtual void OnPlaceObject(Point, TileIndex) {}
	virtual void OnPlaceObjectAbort() {}
	virtual void OnPlacePresize(Point, TileIndex) {}

protected:
	/** It closes: nobody finds it any longer, and the windows that it had opened are gone. */
	virtual void OnClose() {}

private:
	void InitializeData(const WindowDesc &desc, int window_number);
	void MeasureWidgets();
	void FindWindowPlacementAndResize(int def_width, int def_height);
	void LayOut(SizingType sizing, uint32_t width, uint32_t height);
	void CountVisibleRows();
	friend void ResizeWindow(Window *w, int delta_x, int delta_y);

	bool closed = false;
};

/** A window that chooses what a construction tool builds; with it the tool is put away. */
struct PickerWindowBase : Window {
	explicit PickerWindowBase(Window *parent) { this->parent = parent; }

protected:
	void OnClose() override;
};

/** Opens a window, which the list of windows owns. */
template <typename W, typename... Args>
W *OpenWindow(Args &&...args)
{
	return new W(std::forward<Args>(args)...);
}

/* All open windows, from one end of the list to the other. Handlers may open, close and move windows meanwhile. */

extern Window *_z_back_window;
extern Window *_z_front_window;
extern Window *_focused_window; ///< gets the keys first

template <Window *Window::*NEXT>
struct WindowWalk {
	struct Iterator {
		Window *w;
		Window *operator*() const { return this->w; }
		Iterator &operator++()
		{
			this->w = this->w->*NEXT;
			this->SkipClosed();
			return *this;
		}
		bool operator!=(const Iterator &other) const { return this->w != other.w; }
		void SkipClosed()
		{
			while (this->w != nullptr && this->w->IsClosed()) this->w = this->w->*NEXT;
		}
	};

	Window *first;
	Iterator begin() const
	{
		Iterator it{this->first};
		it.SkipClosed();
		return it;
	}
	Iterator end() const { return {nullptr}; }
};
inline WindowWalk<&Window::z_front> WindowsFromBack() { return {_z_back_window}; }
inline WindowWalk<&Window::z_back> WindowsFromFront() { return {_z_front_window}; }

Window *FindWindowById(WindowClass cls, int number);
Window *FindWindowByClass(WindowClass cls);
/** The window that is seen at a point of the screen. */
Window *FindWindowFromPt(int x, int y);
/** The window whose tool has the pointer. */
Window *GetCallbackWnd();
/** The number of the widget at a point of a window; -1 for none. */
int GetWidgetFromPos(const Window *w, int x, int y);

void BringWindowToFront(Window *w);
/** Shows an open window, whatever lies over it; null when there is none. */
Window *BringWindowToFrontById(WindowClass cls, int number);

/** Shows the window of a number, or opens it; null when it was open. */
template <typename W>
W *AllocateWindowDescFront(const WindowDesc &desc, int window_number)
{
	if (BringWindowToFrontById(desc.cls, window_number) != nullptr) return nullptr;
	return OpenWindow<W>(desc, window_number);
}

/** Moves a window, and its view with it. */
void MoveWindow(Window *w, int left, int top);
/** Changes a window's size, in whole steps. */
void ResizeWindow(Window *w, int delta_x, int delta_y);

void SetFocusedWindow(Window *w);
/** Whether letters go into a text just now. */
bool EditBoxInGlobalFocus();

/** The height of the window of a kind that is open only once; 0 when it isn't open. */
int GetWindowHeight(WindowClass cls);

/* The room between the main toolbar and the status bar. */
int GetMainViewTop();
int GetMainViewBottom();
Point GetToolbarAlignedWindowPosition(int window_width);
/** Moves the main toolbar where the player wants it; null: looks for it. Tells its left edge. */
int PositionMainToolbar(Window *w);

extern bool _scrolling_viewport; ///< the player drags the view under the pointer
