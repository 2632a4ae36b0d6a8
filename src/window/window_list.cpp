/**
 * The list of all windows, from the one at the back to the one in front: finding them, and telling them of changes.
 */
#include <array>

#include "viewport/tilehighlight.h"
#include "window/mouse.h"
#include "window/window.h"
#include "window/window_system.h"

Window *_z_back_window;
Window *_z_front_window;

namespace {

/** How many windows of each class are open: most changes in the world concern none. */
std::array<uint16_t, 256> _open_windows;

uint16_t &CountOpen(WindowClass cls) { return _open_windows[cls % _open_windows.size()]; }

template <class Proc>
void ForEachWindowOf(WindowClass cls, Proc proc)
{
	if (CountOpen(cls) == 0) return;
	for (Window *w : WindowsFromBack()) {
		if (w->window_class == cls) proc(w);
	}
}

/** These lie over all windows that open or come to the front. */
bool IsAlwaysOnTop(WindowClass cls)
{
	return cls == WCL_MAIN_TOOLBAR || cls == WCL_STATUS_BAR || cls == WCL_NEWS_WINDOW || cls == WCL_CHAT;
}

/** Windows of these kinds are numbered by the company that they tell of. */
bool BelongsToOneCompany(WindowClass cls)
{
	switch (cls) {
		case WCL_STATION_LIST:
		case WCL_TRAINS_LIST:
		case WCL_ROADVEH_LIST:
		case WCL_SHIPS_LIST:
		case WCL_AIRCRAFT_LIST:
		case WCL_COMPANY:
		case WCL_FINANCES:
		case WCL_COMPANY_LIVERY:
		case WCL_BUY_COMPANY: return true;
		default: return false;
	}
}

void Unlink(Window *w)
{
	(w->z_front != nullptr ? w->z_front->z_back : _z_front_window) = w->z_back;
	(w->z_back != nullptr ? w->z_back->z_front : _z_back_window) = w->z_front;
	w->z_front = w->z_back = nullptr;
}

/** Puts a window directly in front of another; null: behind all. */
void LinkInFrontOf(Window *w, Window *behind)
{
	Window *front = behind != nullptr ? behind->z_front : _z_back_window;
	w->z_back = behind;
	w->z_front = front;
	(behind != nullptr ? behind->z_front : _z_back_window) = w;
	(front != nullptr ? front->z_back : _z_front_window) = w;
}

} // namespace

/* What lies over what. */

/** Closed windows are in the list until the next frame, and nobody lies over them. */
static Window *SkipClosed(Window *w)
{
	while (w != nullptr && w->IsClosed()) w = w->z_back;
	return w;
}

void LinkNewWindow(Window *w)
{
	const WindowClass cls = w->window_class;
	CountOpen(cls)++;
	Window *behind = SkipClosed(_z_front_window);
	if (cls != WCL_CHAT && cls != WCL_HIGHSCORE && cls != WCL_ENDSCREEN) {
		const auto step_behind = [&behind](const Window *there) {
			if (there != nullptr && behind != nullptr) behind = SkipClosed(behind->z_back);
		};
		step_behind(FindWindowById(WCL_MAIN_TOOLBAR, 0));
		step_behind(FindWindowById(WCL_STATUS_BAR, 0));
		step_behind(FindWindowById(WCL_NEWS_WINDOW, 0));
		step_behind(FindWindowByClass(WCL_CHAT));
	}
	/* What the game asks waits until the player has typed. */
	const Window *keyboard = cls == WCL_ENGINE_PREVIEW || cls == WCL_BUY_COMPANY ? FindWindowById(WCL_OSK, 0) : nullptr;
	LinkInFrontOf(w, keyboard != nullptr ? SkipClosed(keyboard->z_back) : behind);
}

void BringWindowToFront(Window *w)
{
	Window *behind = SkipClosed(_z_front_window);
	while (behind != nullptr && behind != w && IsAlwaysOnTop(behind->window_class)) behind = SkipClosed(behind->z_back);
	if (behind == nullptr || behind == w) return;

	Unlink(w);
	LinkInFrontOf(w, behind);
	w->SetDirty();
}

Window *BringWindowToFrontById(WindowClass cls, int number)
{
	Window *w = FindWindowById(cls, number);
	if (w == nullptr) return nullptr;

	if (w->IsShaded()) {
		w->SetShaded(false);
		if (IsDragging()) w->flags |= WFL_BELOW_DRAG; // as if it opened
	}
	w->flags |= WFL_WHITE_BORDER_MASK;
	BringWindowToFront(w);
	w->SetDirty();
	return w;
}

void TakeClassFromWindow(Window *w)
{
	CountOpen(w->window_class)--;
	w->window_class = WCL_INVALID;
}

void FreeClosedWindows()
{
	for (Window *w = _z_front_window; w != nullptr;) {
		Window *next = w->z_back;
		if (w->IsClosed()) {
			Unlink(w);
			delete w;
		}
		w = next;
	}
}

/* Finding. */

Window *FindWindowById(WindowClass cls, int number)
{
	for (Window *w : WindowsFromBack()) {
		if (w->window_class == cls && w->window_number == number) return w;
	}
	return nullptr;
}

Window *FindWindowByClass(WindowClass cls)
{
	for (Window *w : WindowsFromBack()) {
		if (w->window_class == cls) return w;
	}
	return nullptr;
}

Window *FindWindowFromPt(int x, int y)
{
	for (Window *w : WindowsFromFront()) {
		if ((w->flags & (WFL_OUT_OF_REACH | WFL_BELOW_DRAG)) != 0) continue;
		if (x >= w->left && x < w->left + w->width && y >= w->top && y < w->top + w->height) return w;
	}
	return nullptr;
}

Window *GetCallbackWnd() { return FindWindowById(_thd.owner_class, _thd.owner_number); }

/* What has changed. */

void SetWindowDirty(WindowClass cls, int number)
{
	ForEachWindowOf(cls, [number](const Window *w) {
		if (w->window_number == number) w->SetDirty();
	});
}

void SetWindowWidgetDirty(WindowClass cls, int number, uint8_t widget)
{
	ForEachWindowOf(cls, [number, widget](const Window *w) {
		if (w->window_number == number) w->SetWidgetDirty(widget);
	});
}

void SetWindowClassesDirty(WindowClass cls)
{
	ForEachWindowOf(cls, [](const Window *w) { w->SetDirty(); });
}

void InvalidateWindowData(WindowClass cls, int number, int data)
{
	ForEachWindowOf(cls, [number, data](Window *w) {
		if (w->window_number == number) w->InvalidateData(data);
	});
}

void InvalidateWindowClassesData(WindowClass cls, int data)
{
	ForEachWindowOf(cls, [data](Window *w) { w->InvalidateData(data); });
}

void ChangeWindowOwner(Owner old_owner, Owner new_owner)
{
	for (Window *w : WindowsFromBack()) {
		if (w->owner == old_owner && !BelongsToOneCompany(w->window_class)) w->owner = new_owner;
	}
}
