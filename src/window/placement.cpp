/**
 * Where windows open, how large they are, and where they go when the screen changes.
 */
#include <algorithm>
#include <array>
#include <cstdlib>

#include "base/log.h"
#include "base/math_func.h"
#include "gfx/gfx_func.h"
#include "settings/client_settings.h"
#include "settings/misc_settings.h"
#include "text/language.h"
#include "window/outside.h"
#include "window/screen.h"
#include "window/sortlist.h"
#include "window/window.h"

namespace {

// Chooses where a window opens, sizes it, and keeps it in place when the screen or the texts
// change. A new window gets its position from OnInitialPosition, which tries the parent window,
// then a fixed rule, then a search for free room; FindWindowPlacementAndResize enlarges it and
// corrects that position. Changes of size end in ResizeWindow, which lays out the widgets and
// takes width and height back from their root, while MoveWindow keeps a viewport in step with its
// window. The toolbar and the status bar, looked up anew on each call, bound the room that is left
// for other windows.
constexpr int TOOLBAR_BAND = 22; ///< at the top, where no window opens by itself
constexpr int FIRST_TOP = 24;
constexpr int GAP = 2;     ///< between windows that open side by side
constexpr int CASCADE = 5; ///< from one to the next when there is no room

constexpr int MIN_BAR_WIDTH = 320;
constexpr int MAX_BAR_WIDTH = 640;

// The comparisons are strict, so windows that merely touch do not overlap: one from 0 to 100
// leaves 100 free as the left edge of the next.
bool Overlaps(const Window *w, int left, int top, int width, int height)
{
	return left < w->left + w->width && left + width > w->left && top < w->top + w->height && top + height > w->top;
}

bool IsFree(int left, int top, int width, int height)
{
	// The main window lies behind the others and fills the screen, so counting it would leave no
	// place free.
	for (const Window *w : WindowsFromBack()) {
		if (w->window_class != WCL_MAIN_WINDOW && Overlaps(w, left, top, width, height)) return false;
	}
	return true;
}

/** Wholly between the bars, and over no other window. */
bool IsGoodAutoPlace1(int left, int top, int width, int height, Point &pos)
{
	if (left < 0 || top < TOOLBAR_BAND || left + width > _screen.width || top + height > GetMainViewBottom())
		return false;
	if (!IsFree(left, top, width, height)) return false;
	pos = {left, top};
	return true;
}

/** Here a part of the window may be off the screen. */
bool IsGoodAutoPlace2(int left, int top, int width, int height, Point &pos)
{
	// At least half of the width stays visible at the right edge and about three quarters at the
	// left. On a screen 1000 wide, a window of 200 may have its left edge from -50 to 900.
	if (left < -(width / 4) || left > _screen.width - width / 2) return false;
	if (top < TOOLBAR_BAND || top > _screen.height - height / 4) return false;
	if (!IsFree(left, top, width, height)) return false;
	pos = {left, top};
	return true;
}

/** The places around a window for another one, the best ones first. */
std::array<Point, 8> GetPlacesAround(const Window *w, int width, int height)
{
	// The first four places line up with the top or left edge of the window, the last four with
	// its bottom or right edge. GetAutoPlacePosition relies on this order when it takes only the
	// first four in its second round.
	const int right = w->left + w->width;
	const int bottom = w->top + w->height;
	return {{
		{right + GAP, w->top},
		{w->left - width - GAP, w->top},
		{w->left, bottom + GAP},
		{w->left, w->top - height - GAP},
		{right + GAP, bottom - height},
		{w->left - width - GAP, bottom - height},
		{right - width, bottom + GAP},
		{right - width, w->top - height - GAP},
	}};
}

/** Beside another window, or at least where its title bar can be seen. */
Point GetAutoPlacePosition(int width, int height)
{
	Point pos;
	if (IsGoodAutoPlace1(0, FIRST_TOP, width, height, pos)) return pos;

	// The strict test runs for all windows before the looser one starts, so a place wholly on the
	// screen wins even if it is beside a window further in front.
	for (const Window *w : WindowsFromBack()) {
		if (w->window_class == WCL_MAIN_WINDOW) continue;
		for (const Point &place : GetPlacesAround(w, width, height)) {
			if (IsGoodAutoPlace1(place.x, place.y, width, height, pos)) return pos;
		}
	}
	for (const Window *w : WindowsFromBack()) {
		if (w->window_class == WCL_MAIN_WINDOW) continue;
		const auto places = GetPlacesAround(w, width, height);
		for (const Point &place : std::span(places).first<4>()) {
			if (IsGoodAutoPlace2(place.x, place.y, width, height, pos)) return pos;
		}
	}

	pos = {0, FIRST_TOP};
	// MoveWindow rounds positions, so the candidate is rounded in the same way before it is
	// compared. Otherwise a new window could land exactly on an old one whose stored position
	// differs from the unrounded candidate.
	const auto is_taken = [&pos] {
		for (const Window *w : WindowsFromBack()) {
			if (w->left == AtSharpPixel(pos.x) && w->top == AtSharpPixel(pos.y)) return true;
		}
		return false;
	};
	while (is_taken()) pos = {pos.x + CASCADE, pos.y + CASCADE};
	return pos;
}

/**
 * Below a toolbar, or a little right and below of any other window; above the status bar as long as there is room. The
 * last row of a vehicle stays free if it can: with new orders it is started there.
 */
Point GetPositionBesideParent(const Window *parent, int width, int height)
{
	constexpr int LAST_ROW = 14;
	const bool below = parent->window_class == WCL_BUILD_TOOLBAR || parent->window_class == WCL_SCEN_LAND_GEN;
	Point pos = below ? Point{parent->left, parent->top + parent->height} : Point{parent->left + 10, parent->top + 10};
	// An overhang of up to 10 pixels is tolerated, beyond that the window is pulled fully inside.
	// With a screen of 800 and a width of 300, x = 505 stays, but 515 becomes 490.
	if (pos.x > _screen.width + 10 - width) pos.x = _screen.width - width - 10;
	// For a parent at 100 with height 120, a window of height 110 gets 100 + 120 - 14 - 110 = 96,
	// which is less than the usual 110 and is taken. If the result would lie above the main view,
	// the row is covered instead.
	const int above_last_row = parent->top + parent->height - LAST_ROW - height;
	const bool is_vehicle = parent->window_class == WCL_VEHICLE_VIEW;
	if (is_vehicle && above_last_row >= GetMainViewTop()) pos.y = std::min(pos.y, above_last_row);
	// The inner maximum lets the top edge win: a window taller than the view starts right below
	// the toolbar and runs over the status bar, so that its title bar can still be reached.
	pos.y = std::min(pos.y, std::max(GetMainViewBottom() - height, GetMainViewTop()));
	return pos;
}

// Rounds down to a multiple of the step: 25 with step 10 gives 20. Steps 0 and 1 return the size
// as it is, which also avoids a division by zero; for step 0 ResizeWindow ignores the change
// anyway.
int WholeSteps(int size, uint32_t step) { return step > 1 ? size - size % static_cast<int>(step) : size; }

/** Pulls a window back onto a screen of another size. */
Point GetRelocatedPosition(const Window *w, int neww, int newh)
{
	Point pos{w->left, w->top};
	// Only a window whose middle has left the screen is moved. At 700 with width 200 the middle is
	// 800, so on a screen of 800 it goes to 600; at 650 it stays and hangs over the edge.
	if (pos.x + w->width / 2 >= neww) pos.x = neww - w->width;
	pos.x = std::max(pos.x, 0);

	if (pos.y + w->height / 2 >= newh) pos.y = newh - w->height;
	const Window *toolbar = FindWindowById(WCL_MAIN_TOOLBAR, 0);
	if (toolbar == nullptr) return {pos.x, std::max(pos.y, 0)};

	const bool below_toolbar = w->left < toolbar->left + toolbar->width && w->left + w->width > toolbar->left;
	if (pos.y < toolbar->height && below_toolbar) pos.y = toolbar->height;
	return {pos.x, std::min(pos.y, newh - 1)};
}

} // namespace

void MoveWindow(Window *w, int left, int top)
{
	left = AtSharpPixel(left);
	top = AtSharpPixel(top);
	// The viewport has screen coordinates of its own and is shifted by the difference, so this
	// must come before the old left and top are overwritten. Nothing is marked for redrawing here;
	// that is left to the caller.
	if (w->viewport != nullptr) {
		w->viewport->left += left - w->left;
		w->viewport->top += top - w->top;
	}
	w->left = left;
	w->top = top;
}

int GetWindowHeight(WindowClass cls)
{
	const Window *w = FindWindowByClass(cls);
	return w != nullptr ? w->height : 0;
}

int GetMainViewTop()
{
	const Window *w = FindWindowById(WCL_MAIN_TOOLBAR, 0);
	return w != nullptr ? w->top + w->height : 0;
}

int GetMainViewBottom()
{
	const Window *w = FindWindowById(WCL_STATUS_BAR, 0);
	return w != nullptr ? w->top : _screen.height;
}

// Lines up the outer edges: the right one, or the left one for languages written from right to
// left. Without a toolbar the edge of the screen takes its place.
Point GetToolbarAlignedWindowPosition(int window_width)
{
	const Window *w = FindWindowById(WCL_MAIN_TOOLBAR, 0);
	const bool rtl = IsRightToLeft();
	if (w == nullptr) return {rtl ? 0 : _screen.width - window_width, TOOLBAR_BAND};
	return {rtl ? w->left : w->left + w->width - window_width, w->top + w->height};
}

Point Window::OnInitialPosition(const WindowDesc &desc, int sm_width, int sm_height, int window_number)
{
	// The larger of both sizes is used for the search, because the window is enlarged to its
	// default size only later.
	const int w = std::max<int>(desc.default_width, sm_width);
	const int h = std::max<int>(desc.default_height, sm_height);

	if (desc.parent_cls != WCL_NONE) {
		const Window *beside = FindWindowById(desc.parent_cls, window_number);
		// A parent that is almost or wholly off the screen is no useful anchor; then the default
		// position of the description decides.
		if (beside != nullptr && beside->left > -60 && beside->left < _screen.width - 20 &&
			beside->top < _screen.height - 20) {
			return GetPositionBesideParent(beside, w, h);
		}
	}

	switch (desc.default_pos) {
		case WPOS_MANUAL: return {0, 0};
		case WPOS_CENTER: return {(_screen.width - w) / 2, (_screen.height - h) / 2};
		case WPOS_ALIGN_TOOLBAR: return GetToolbarAlignedWindowPosition(w);
		case WPOS_AUTO: break;
	}
	return GetAutoPlacePosition(w, h);
}

void Window::FindWindowPlacementAndResize(int def_width, int def_height)
{
	const int toolbar_height = GetWindowHeight(WCL_MAIN_TOOLBAR);
	const int free_height = _screen.height - GetWindowHeight(WCL_STATUS_BAR) - toolbar_height;
	// Windows only grow here, up to the default size or the room there is. With a default height
	// of 400, 300 free and a present height of 100, 200 is added before rounding to whole steps.
	const int enlarge_x = std::max(0, std::min(def_width, _screen.width) - this->width);
	const int enlarge_y = std::max(0, std::min(def_height, free_height) - this->height);
	/* Scrollbars and views get their first sizes here, too. */
	ResizeWindow(this, WholeSteps(enlarge_x, this->resize.step_width), WholeSteps(enlarge_y, this->resize.step_height));

	int nx = std::min(this->left, _screen.width - this->width);
	int ny = this->top;
	// A window at the very top is left there, as the main window must be. For the others the left
	// edge is corrected last, so one wider than the screen starts at 0.
	if (this->window_class != WCL_MAIN_TOOLBAR && ny != 0) {
		ny = std::max(ny, toolbar_height);
		nx = std::max(nx, 0);
	}
	MoveWindow(this, nx, ny);
	this->SetDirty();
}

void ResizeWindow(Window *w, int delta_x, int delta_y)
{
	if (delta_x != 0 || delta_y != 0) {
		// The old area has to be marked before the layout changes, or the strip that a shrinking
		// window gives up would keep its old picture.
		w->SetDirtyWithThoseBelow();
		const NWidgetBase &root = *w->nested_root;
		// Counts from the smallest size and never goes below it: smallest 100, current 130 and a
		// change of -50 give 100. A direction without a step keeps the smallest size.
		const auto grow = [](uint32_t current, uint32_t smallest, uint32_t step, int delta) {
			return step == 0 ? smallest : smallest + std::max(0, static_cast<int>(current - smallest) + delta);
		};
		w->LayOut(SIZING_RESIZE, grow(root.current_width, root.smallest_width, root.resize_x, delta_x),
			grow(root.current_height, root.smallest_height, root.resize_y, delta_y));
		w->width = root.current_width;
		w->height = root.current_height;
	}
	// These run even when both changes are zero, because rows and contents may need counting after
	// a first layout or a ReInit.
	w->CountVisibleRows();
	w->OnResize();
	w->SetDirty();
}

void Window::ReInit(int rx, int ry)
{
	this->SetDirtyWithThoseBelow();
	// The wanted size is noted before measuring, since width and height are then reset to the new
	// smallest size. The window grows back towards it in whole steps and may end a little smaller,
	// or larger if its contents now need more.
	const int wanted_width = this->width + rx;
	const int wanted_height = this->height + ry;

	this->MeasureWidgets();
	this->width = this->nested_root->smallest_width;
	this->height = this->nested_root->smallest_height;

	const auto grow = [](int wanted, int size, uint32_t step) {
		return step == 0 || wanted < size ? 0 : WholeSteps(wanted - size, step);
	};
	ResizeWindow(this, grow(wanted_width, this->width, this->resize.step_width),
		grow(wanted_height, this->height, this->resize.step_height));
}

void ReInitAllWindows()
{
	// Must come first, or the windows would be measured with dimensions from before the change.
	NWidgetLeaf::InvalidateDimensionCache();
	for (Window *w : WindowsFromBack()) {
		w->ReInit();
		if (w->sorted_list == nullptr) continue;
		w->sorted_list->RequestResort(); // by other names
		w->OnSortingChanged();
	}
	NetworkReInitChatBoxSize();
	RelocateAllWindows(_cur_resolution.width, _cur_resolution.height);
	MarkWholeScreenDirty();
}

void Window::SetShaded(bool make_shaded)
{
	if (this->shade_select == nullptr || this->IsShaded() == make_shaded) return;

	// The plane is switched before ReInit, because the smallest height measured there depends on
	// it.
	this->shade_select->SetDisplayedPlane(make_shaded ? PLANE_ZERO_HEIGHT : 0);
	if (make_shaded) {
		this->unshaded_size = {static_cast<uint32_t>(this->width), static_cast<uint32_t>(this->height)};
		// Asks for a height of 0, which ReInit raises to the smallest one, so only the width is
		// kept. Opening again adds what is missing: from 14 to a remembered 200 it asks for 186
		// more.
		this->ReInit(0, -this->height);
	} else {
		this->ReInit(std::max<int>(this->unshaded_size.width - this->width, 0),
			std::max<int>(this->unshaded_size.height - this->height, 0));
	}
}

// Accepts null or another window and then looks the toolbar up itself; without one the result is
// 0. The strip is redrawn over the full screen width, as both the old and the new place lie in it.
int PositionMainToolbar(Window *w)
{
	DEBUG(misc, 5, "Repositioning Main Toolbar...");
	if (w == nullptr || w->window_class != WCL_MAIN_TOOLBAR) w = FindWindowById(WCL_MAIN_TOOLBAR, 0);
	if (w == nullptr) return 0;

	switch (_settings_client.gui.toolbar_pos) {
		case 1: w->left = (_screen.width - w->width) / 2; break;
		case 2: w->left = _screen.width - w->width; break;
		default: w->left = 0; break;
	}
	SetDirtyBlocks(0, 0, _screen.width, w->height);
	return w->left;
}

// Bars are resized before they are centred, since the centre is computed from the present width.
// On a screen 1000 wide the status bar becomes 640 wide and starts at 180. The callers here mark
// the whole screen afterwards.
void RelocateAllWindows(int neww, int newh)
{
	for (Window *w : WindowsFromBack()) {
		const auto fit_bar = [w, neww] { ResizeWindow(w, Clamp(neww, MIN_BAR_WIDTH, MAX_BAR_WIDTH) - w->width, 0); };
		const auto centre = [w, neww] { return (neww - w->width) / 2; };

		Point pos;
		switch (w->window_class) {
			case WCL_MAIN_WINDOW:
				w->width = neww;
				w->height = newh;
				if (ViewPort *vp = w->viewport.get()) {
					vp->width = neww;
					vp->height = newh;
					// The visible part of the map follows the new size at an unchanged zoom.
					vp->virtual_width = ScaleByZoom(neww, vp->zoom);
					vp->virtual_height = ScaleByZoom(newh, vp->zoom);
				}
				continue;
			case WCL_MAIN_TOOLBAR:
				if (w->width != neww) ResizeWindow(w, std::min(neww, MAX_BAR_WIDTH) - w->width, 0);
				pos = {PositionMainToolbar(w), w->top};
				break;
			case WCL_STATUS_BAR:
				fit_bar();
				pos = {centre(), newh - w->height};
				break;
			case WCL_CHAT: fit_bar(); [[fallthrough]];
			case WCL_NEWS_WINDOW: pos = {centre(), newh - w->height - GetWindowHeight(WCL_STATUS_BAR)}; break;
			case WCL_CONSOLE: IConsoleResize(w); continue;
			default:
				pos = (w->flags & WFL_CENTERED) != 0 ? Point{centre(), (newh - w->height) / 2}
													 : GetRelocatedPosition(w, neww, newh);
				break;
		}
		MoveWindow(w, pos.x, pos.y);
	}
}

void GameSizeChanged()
{
	// Stored because ReInitAllWindows later relocates by this resolution and not by the screen
	// itself.
	_cur_resolution = {static_cast<uint32_t>(_screen.width), static_cast<uint32_t>(_screen.height)};
	ScreenSizeChanged();
	RelocateAllWindows(_screen.width, _screen.height);
	MarkWholeScreenDirty();
}
