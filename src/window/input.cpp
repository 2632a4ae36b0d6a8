/**
 * Once per frame: keys reach the windows, time passes for them, and what has changed is drawn.
 */
#include <algorithm>

#include "gfx/blitter/factory.h"
#include "gfx/cursor.h"
#include "gfx/gfx_func.h"
#include "settings/client_settings.h"
#include "settings/game_mode.h"
#include "video/frame.h"
#include "viewport/viewport_func.h"
#include "window/chat_overlay.h"
#include "window/mouse.h"
#include "window/outside.h"
#include "window/screen.h"
#include "window/window.h"
#include "window/window_system.h"

int _input_events_this_tick;

namespace {

constexpr int FRAMES_PER_HUNDREDTH_TICK = 100;
constexpr int SCROLL_EDGE = 15; ///< pixels from the edge of a view, in which the pointer moves it
constexpr int SCROLL_SPEED = 10;
constexpr int FAST_SCROLL_SPEED = 50;

/** Where the held keys lead, by their bits. Opposite ones cancel each other, and a slope follows the tiles. */
constexpr struct {
	int8_t x, y;
} scrollamt[16] = {
	{0, 0}, {-2, 0}, {0, -2}, {-2, -1}, // none, left, up, left and up
	{2, 0}, {0, 0}, {2, -1}, {0, -2},   // the same with right
	{0, 2}, {-2, 1}, {0, 0}, {-2, 0},   // with down
	{2, 1}, {0, 2}, {2, 0}, {0, 0},     // with both
};

void ActAsPlayer()
{
	if (!IsGeneratingWorld()) ActAsLocalPlayer();
}

/** Keys lead it a pixel beyond the right and the lower edge, where nothing can be clicked. */
void TakePointerBackOntoScreen()
{
	_cursor.pos = {std::min(_cursor.pos.x, _screen.width - 1), std::min(_cursor.pos.y, _screen.height - 1)};
}

void ScrollView(WindowViewPort *vp, int x, int y)
{
	vp->dest_scroll_x += ScaleByZoom(x, vp->zoom);
	vp->dest_scroll_y += ScaleByZoom(y, vp->zoom);
}

bool CountsForSoftLimit(const Window *w)
{
	switch (w->window_class) {
		case WCL_MAIN_WINDOW:
		case WCL_MAIN_TOOLBAR:
		case WCL_STATUS_BAR:
		case WCL_NEWS_WINDOW:
		case WCL_TOOLTIPS:    // come by themselves
		case WCL_SELECT_GAME: // nothing else leads back to the menu
		case WCL_CHAT: return false;
		default: return (w->flags & WFL_STICKY) == 0;
	}
}

/** Too many windows: those go that the player hasn't used for the longest time. */
void KeepSoftLimit()
{
	const int limit = _settings_client.gui.window_soft_limit;
	if (limit == 0) return;

	for (;;) {
		Window *oldest = nullptr;
		int count = 0;
		for (Window *w : WindowsFromFront()) {
			if (!CountsForSoftLimit(w)) continue;
			oldest = w;
			count++;
		}
		if (count <= limit) return;
		oldest->Close();
	}
}

void ScrollMainViewByKeys()
{
	if (_dirkeys == 0 || EditBoxInGlobalFocus() || _game_mode == GM_MENU) return;
	Window *w = FindWindowById(WCL_MAIN_WINDOW, 0);
	if (w == nullptr || w->viewport == nullptr) return;

	StopFollowing(w);
	const int speed = _shift_pressed ? FAST_SCROLL_SPEED : SCROLL_SPEED;
	const auto &[x, y] = scrollamt[_dirkeys & 0xF];
	ScrollView(w->viewport.get(), x * speed, y * speed);
}

/** How far the pointer is beyond the inner part of a view. */
int DistanceIntoEdge(int position, int size)
{
	if (position < SCROLL_EDGE) return position - SCROLL_EDGE;
	return std::max(position - (size - SCROLL_EDGE), 0);
}

void ScrollViewAtItsEdge()
{
	if (!_settings_client.gui.autoscroll || _game_mode == GM_MENU || IsGeneratingWorld()) return;
	const Window *w = FindWindowFromPt(_cursor.pos.x, _cursor.pos.y);
	if (w == nullptr || (w->flags & WFL_NO_VP_SCROLL) != 0) return;
	if (IsPtInWindowViewport(w, _cursor.pos.x, _cursor.pos.y) == nullptr) return;

	/* The bars lie over the upper and the lower edge of the map. */
	WindowViewPort *vp = w->viewport.get();
	const int top = std::max(vp->top, GetMainViewTop());
	const int bottom = std::min(vp->top + vp->height, GetMainViewBottom());
	ScrollView(vp, DistanceIntoEdge(_cursor.pos.x - vp->left, vp->width) * 3,
		DistanceIntoEdge(_cursor.pos.y - top, bottom - top) * 3);
}

void RaiseScrollButtons(Window *w)
{
	if (_scroller_click_timeout != 0 || (w->flags & (WFL_SCROLL_UP | WFL_SCROLL_DOWN)) == 0) return;
	w->flags &= ~(WFL_SCROLL_UP | WFL_SCROLL_DOWN);
	w->SetDirty();
}

/** The window hears of the click while its button is still pressed; then the button rises. */
void CountDownButtonClick(Window *w)
{
	if ((w->flags & WFL_TIMEOUT_MASK) == 0) return;
	w->flags = static_cast<WindowFlags>(w->flags - 1);
	if ((w->flags & WFL_TIMEOUT_MASK) != 0) return;

	w->OnTimeout();
	if (!w->IsClosed() && (w->desc_flags & WDFL_AUTO_RAISE) != 0) w->RaiseButtons(true);
}

/** Draws the parts of a rectangle in which no other window covers this one. */
void DrawOverlappedWindow(Window *w, int left, int top, int right, int bottom)
{
	for (const Window *v = w->z_front; v != nullptr; v = v->z_front) {
		if (v->IsClosed() || right <= v->left || bottom <= v->top || left >= v->left + v->width ||
			top >= v->top + v->height) {
			continue;
		}

		if (const int x = v->left; left < x) {
			DrawOverlappedWindow(w, left, top, x, bottom);
			DrawOverlappedWindow(w, x, top, right, bottom);
		} else if (const int x = v->left + v->width; right > x) {
			DrawOverlappedWindow(w, left, top, x, bottom);
			DrawOverlappedWindow(w, x, top, right, bottom);
		} else if (const int y = v->top; top < y) {
			DrawOverlappedWindow(w, left, top, right, y);
			DrawOverlappedWindow(w, left, y, right, bottom);
		} else if (const int y = v->top + v->height; bottom > y) {
			DrawOverlappedWindow(w, left, top, right, y);
			DrawOverlappedWindow(w, left, y, right, bottom);
		}
		return;
	}

	DrawPixelInfo *dp = _cur_dpi;
	dp->width = right - left;
	dp->height = bottom - top;
	dp->left = left - w->left;
	dp->top = top - w->top;
	dp->pitch = _screen.pitch;
	dp->dst = BlitterFactoryBase::CurrentBlitter()->MoveTo(_screen.dst, left, top);
	dp->zoom = ZOOM_NORMAL;
	dp->on_screen = {w->left, w->top};
	w->OnPaint();
}

} // namespace

/** Whether a window can't be used before its question is answered. */
static bool IsAsking(const Window *asker)
{
	for (const Window *w : WindowsFromFront()) {
		if (w->parent == asker && (w->desc_flags & WDFL_MODAL) != 0) return true;
	}
	return false;
}

void HandleKeypress(uint32_t raw_key)
{
	ActAsPlayer();

	const uint16_t keycode = raw_key >> 16;
	char32_t key = raw_key & 0xFFFF;
	if (key >= 0xE000 && key <= 0xF8FF) key = 0; // the text system uses these for itself
	if (key == 0 && keycode == 0) return;

	const bool is_typing = EditBoxInGlobalFocus() && !IsAsking(_focused_window);
	if (is_typing && _focused_window->OnKeyPress(key, keycode) == ES_HANDLED) return;

	for (Window *w : WindowsFromFront()) {
		if (w->window_class == WCL_MAIN_TOOLBAR) continue;
		if (w->OnKeyPress(key, keycode) == ES_HANDLED) return;
	}
	if (Window *toolbar = FindWindowById(WCL_MAIN_TOOLBAR, 0)) toolbar->OnKeyPress(key, keycode);
}

void HandleCtrlChanged()
{
	for (Window *w : WindowsFromFront()) {
		if (w->OnCTRLStateChange() == ES_HANDLED) return;
	}
}

void CallWindowTickEvent()
{
	if (_scroller_click_timeout != 0) _scroller_click_timeout--;
	for (Window *w : WindowsFromFront()) w->OnTick();
}

void InputLoop()
{
	ActAsPlayer();
	TakePointerBackOntoScreen();
	KeepSoftLimit();
	ScrollMainViewByKeys();
	FreeClosedWindows();

	for (Window *w : WindowsFromFront()) {
		RaiseScrollButtons(w);
		if (!IsDragging()) w->flags &= ~WFL_BELOW_DRAG;
		w->OnMouseLoop();
	}
	for (Window *w : WindowsFromFront()) CountDownButtonClick(w);

	if (_input_events_this_tick != 0) {
		_input_events_this_tick = 0;
		return;
	}
	HandleMouseEvents();
	ScrollViewAtItsEdge();
}

void UpdateWindows()
{
	static int we4_timer = 0;
	if (++we4_timer >= FRAMES_PER_HUNDREDTH_TICK) {
		we4_timer = 0;
		for (Window *w : WindowsFromFront()) w->OnHundredthTick();
	}

	for (Window *w : WindowsFromFront()) {
		if ((w->flags & WFL_WHITE_BORDER_MASK) == 0) continue;
		w->flags = static_cast<WindowFlags>(w->flags - WFL_WHITE_BORDER_ONE);
		if ((w->flags & WFL_WHITE_BORDER_MASK) == 0) w->SetDirty();
	}

	DrawDirtyBlocks();

	for (Window *w : WindowsFromBack()) {
		if (w->viewport != nullptr && !w->IsShaded()) UpdateViewportPosition(w);
	}
	NetworkDrawChatMessage();
	DrawMouseCursor();
}

void DrawOverlappedWindowForAll(int left, int top, int right, int bottom)
{
	DrawPixelInfo target;
	const DrawInto window(target);
	for (Window *w : WindowsFromBack()) {
		if (right > w->left && bottom > w->top && left < w->left + w->width && top < w->top + w->height) {
			DrawOverlappedWindow(w, std::max(left, w->left), std::max(top, w->top), std::min(right, w->left + w->width),
				std::min(bottom, w->top + w->height));
		}
	}
}
