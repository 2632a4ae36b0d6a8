/** Opening and closing windows, the state of their widgets, and who gets the keys. */
#include "window/window.h"
#include "window/window_system.h"

#include "gfx/cursor.h"
#include "gfx/gfx_func.h"
#include "text/language.h"
#include "viewport/tilehighlight.h"
#include "viewport/viewport_func.h"
#include "window/mouse.h"
#include "window/outside.h"
#include "window/sortlist.h"

// Takes windows from their description to their end. InitNested builds the tree of widgets, has it
// measured and laid out, links the window and then looks for a place for it. Close marks a window,
// closes its children and clears the shared pointers to it, but doesn't delete it here, so other
// code has to reckon with closed windows. The keys follow two levels of focus: _focused_window
// names the window, and its nested_focus the widget within.
Window *_focused_window;
Window *_mouseover_last_w;

namespace {

constexpr int FRAMES_PRESSED = 7; ///< of a push button after a click

/** The player needs these to go on. */
bool IsVital(WindowClass cls)
{
	switch (cls) {
		case WCL_MAIN_WINDOW:
		case WCL_MAIN_TOOLBAR:
		case WCL_STATUS_BAR:
		case WCL_SELECT_GAME:
		case WCL_POPUP_MENU:
		case WCL_TOOLTIPS: return true;
		default: return false;
	}
}

} // namespace

/* Opening. */

Window::~Window() = default;

void Window::InitNested(const WindowDesc &desc, int window_number)
{
	this->CreateNestedTree(desc);
	this->FinishInitNested(desc, window_number);
}

void Window::CreateNestedTree(const WindowDesc &desc)
{
	int biggest_index = -1;
	this->nested_root = MakeWindowNWidgetTree(desc.nwid_parts, &biggest_index, &this->shade_select);
	// One place for each number up to the biggest; -1 gives an empty array. Unused numbers stay
	// null, and the tree keeps ownership of the widgets.
	this->nested_array.assign(biggest_index + 1, nullptr);
	this->nested_root->FillNestedArray(this->nested_array);
}

void Window::FinishInitNested(const WindowDesc &desc, int window_number)
{
	// Measures the widgets, so the smallest sizes can be read only after it.
	this->InitializeData(desc, window_number);
	const int least_width = this->nested_root->smallest_width;
	const int least_height = this->nested_root->smallest_height;
	/* While it looks for a place, the window has no size and is in nobody's way, not even its own. */
	const Point position = this->OnInitialPosition(desc, least_width, least_height, window_number);
	this->left = position.x;
	this->top = position.y;
	this->width = least_width;
	this->height = least_height;
	this->FindWindowPlacementAndResize(desc.default_width, desc.default_height);
}

void Window::InitializeData(const WindowDesc &desc, int window_number)
{
	this->window_class = desc.cls;
	this->window_number = window_number;
	this->desc_flags = desc.flags;
	this->flags |= WFL_WHITE_BORDER_MASK;
	if (desc.default_pos == WPOS_CENTER) this->flags |= WFL_CENTERED;
	if (IsDragging()) this->flags |= WFL_BELOW_DRAG;

	this->MeasureWidgets();

	/* Who is typing goes on, unless the new window wants to be typed into, too. */
	const bool wants_keys = this->nested_root->GetWidgetOfType(WGT_EDIT_BOX) != nullptr;
	// A WCL_OSK window never takes the focus here, so whoever had the keys keeps them.
	if (this->window_class != WCL_OSK && (wants_keys || !EditBoxInGlobalFocus())) SetFocusedWindow(this);

	LinkNewWindow(this);
}

/** Gives the window the least size that its widgets need. */
void Window::MeasureWidgets()
{
	// Runs before the measuring, so what a window sets up in it counts for the sizes.
	this->OnInit();
	this->nested_root->SetupSmallestSize(this);
	// Laying out at the root's own smallest size also settles the final smallest size of
	// everything inside, from which later resizing starts.
	this->LayOut(SIZING_SMALLEST, this->nested_root->smallest_width, this->nested_root->smallest_height);
	this->resize.step_width = this->nested_root->resize_x;
	this->resize.step_height = this->nested_root->resize_y;
}

void Window::LayOut(SizingType sizing, uint32_t width, uint32_t height)
{
	// The root lies at 0, 0, so all places of widgets count from the corner of the window and stay
	// right when it moves.
	this->nested_root->AssignSizePosition(sizing, 0, 0, width, height, IsRightToLeft());
}

/* Closing. */

void Window::Close()
{
	if (this->closed) return;
	// Set before anything else, so a call that comes back here from a child or from OnClose ends
	// at once.
	this->closed = true;

	this->DeleteChildWindows();
	if (this->sorted_list != nullptr) this->sorted_list->RememberSorting();
	// The window still has its view and its focus at this point; they are taken away below.
	this->OnClose();

	// The tool in hand is dropped only if this very window, by class and number, had given it out.
	if (_thd.tool_style != HLS_NONE && _thd.owner_class == this->window_class &&
		_thd.owner_number == this->window_number) {
		ResetObjectToPlace();
	}
	if (_mouseover_last_w == this) _mouseover_last_w = nullptr;
	if (_focused_window == this) _focused_window = nullptr;
	if (this->viewport != nullptr) DeleteWindowViewport(this);
	this->SetDirtyWithThoseBelow();
	TakeClassFromWindow(this);
}

// Drops the tool whoever owns it, unlike the check in Close.
void PickerWindowBase::OnClose() { ResetObjectToPlace(); }

Window *Window::GetListeningParent() const
{
	// A parent that is closing counts as none, so its children don't report to it any more.
	return this->parent != nullptr && !this->parent->closed ? this->parent : nullptr;
}

void Window::DeleteChildWindows(WindowClass wc) const
{
	for (Window *w : WindowsFromBack()) {
		// WCL_INVALID stands for any class. Children of children go too, as each Close calls this
		// again.
		if (w->parent == this && (wc == WCL_INVALID || w->window_class == wc)) w->Close();
	}
}

void DeleteWindowById(WindowClass cls, int number, bool force)
{
	Window *w = FindWindowById(cls, number);
	// A sticky window stays unless force is set.
	if (w != nullptr && (force || (w->flags & WFL_STICKY) == 0)) w->Close();
}

void DeleteWindowByClass(WindowClass cls)
{
	for (Window *w : WindowsFromBack()) {
		if (w->window_class == cls) w->Close();
	}
}

void DeleteCompanyWindows(CompanyID company)
{
	for (Window *w : WindowsFromBack()) {
		if (w->owner == company) w->Close();
	}
	// This one is found by its number, whatever its owner.
	DeleteWindowById(WCL_BUY_COMPANY, company);
}

void DeleteNonVitalWindows()
{
	for (Window *w : WindowsFromBack()) {
		if (!IsVital(w->window_class) && (w->flags & WFL_STICKY) == 0) w->Close();
	}
}

void DeleteAllNonVitalWindows()
{
	// Leaves the vital and the sticky windows; the loop then closes the sticky ones of any class.
	DeleteNonVitalWindows();
	for (Window *w : WindowsFromBack()) {
		if ((w->flags & WFL_STICKY) != 0) w->Close();
	}
}

void HideVitalWindows()
{
	DeleteWindowById(WCL_POPUP_MENU, 0);
	DeleteWindowById(WCL_MAIN_TOOLBAR, 0);
	DeleteWindowById(WCL_STATUS_BAR, 0);
}

void DeleteConstructionWindows()
{
	for (Window *w : WindowsFromBack()) {
		if ((w->desc_flags & WDFL_CONSTRUCTION) != 0) w->Close();
	}
	for (const Window *w : WindowsFromBack()) w->SetDirty();
}

/* What has changed. */

void Window::SetDirty() const
{
	SetDirtyBlocks(this->left, this->top, this->left + this->width, this->top + this->height);
}

void Window::SetDirtyWithThoseBelow() const
{
	this->SetDirty();
	for (const Window *w = this->z_back; w != nullptr; w = w->z_back) {
		// Windows that merely touch don't overlap: one from 0 to 100 and one that starts at 100
		// are apart.
		const bool is_below = w->left < this->left + this->width && this->left < w->left + w->width &&
							  w->top < this->top + this->height && this->top < w->top + w->height;
		if (is_below && w->viewport == nullptr && !w->closed) w->SetDirty();
	}
}

void Window::SetWidgetDirty(int widget) const
{
	if (const auto *nw = this->GetWidget<NWidgetBase>(widget)) nw->SetDirty(this);
}

void Window::InvalidateData(int data)
{
	this->SetDirty();
	this->OnInvalidateData(data);
}

/* Who gets the keys. */

void SetFocusedWindow(Window *w)
{
	if (_focused_window == w || (w != nullptr && w->IsClosed())) return;

	Window *before = _focused_window;
	if (before != nullptr && before->nested_focus != nullptr) before->nested_focus->SetDirty(before);
	// Changed before either window is told, so both OnFocusLost and OnFocus already see the new
	// owner of the keys.
	_focused_window = w;
	if (before != nullptr) before->OnFocusLost();
	if (w != nullptr) w->OnFocus();
}

bool EditBoxInGlobalFocus()
{
	if (_focused_window == nullptr) return false;
	// The console counts as typing even without an edit box in focus.
	if (_focused_window->window_class == WCL_CONSOLE) return true;
	return _focused_window->nested_focus != nullptr && _focused_window->nested_focus->type == WGT_EDIT_BOX;
}

bool Window::SetFocusedWidget(int widget)
{
	if (widget < 0 || static_cast<size_t>(widget) >= this->nested_array.size()) return false;
	auto *wanted = this->GetWidget<NWidgetCore>(widget);
	if (this->nested_focus != nullptr) {
		// False means that nothing changed. Only the widget that loses the focus is marked for
		// redrawing here, not the new one.
		if (this->nested_focus == wanted) return false;
		this->nested_focus->SetDirty(this);
	}
	this->nested_focus = wanted;
	return true;
}

void Window::UnfocusFocusedWidget()
{
	if (this->nested_focus == nullptr) return;
	this->nested_focus->SetDirty(this);
	this->nested_focus = nullptr;
}

/* The state of widgets. */

bool Window::IsWidgetLowered(int widget) const
{
	const auto *nw = this->GetWidget<NWidgetCore>(widget);
	return nw != nullptr && nw->IsLowered();
}

bool Window::IsWidgetDisabled(int widget) const
{
	const auto *nw = this->GetWidget<NWidgetCore>(widget);
	return nw != nullptr && nw->IsDisabled();
}

void Window::SetWidgetLoweredState(int widget, bool lowered)
{
	auto *nw = this->GetWidget<NWidgetCore>(widget);
	// Without a change there is nothing to redraw, and a number without a widget is ignored.
	if (nw == nullptr || nw->IsLowered() == lowered) return;
	nw->SetLowered(lowered);
	nw->SetDirty(this);
}

void Window::SetWidgetDisabledState(int widget, bool disabled)
{
	auto *nw = this->GetWidget<NWidgetCore>(widget);
	if (nw == nullptr || nw->IsDisabled() == disabled) return;
	nw->SetDisabled(disabled);
	nw->SetDirty(this);
}

void Window::HandleButtonClick(int widget)
{
	this->SetWidgetLoweredState(widget, true);
	// The time shares the flags with other bits, so the old rest is cleared first; a second click
	// starts again at 7 and doesn't add to it.
	this->flags = (this->flags & ~WFL_TIMEOUT_MASK) | static_cast<WindowFlags>(FRAMES_PRESSED);
	// Needed for a button that was already down, for which the call above marks nothing.
	this->SetWidgetDirty(widget);
}

void Window::RaiseButtons(bool autoraise)
{
	for (NWidgetBase *widget : this->nested_array) {
		auto *nw = dynamic_cast<NWidgetCore *>(widget);
		// Relies on the order of the widget types: what comes after WGT_EDIT_BOX is left as it is.
		// Empty places in the array give null and are skipped, too.
		if (nw == nullptr || !nw->IsLowered() || WithoutPush(nw->type) > WGT_EDIT_BOX) continue;
		// When the time runs the raising, buttons that stay down by choice must not come up.
		if (autoraise && (nw->type & WGT_PUSH) == 0) continue;
		nw->SetLowered(false);
		nw->SetDirty(this);
	}
}

/* Start and end. */

void InitWindowSystem()
{
	IConsoleClose();
	// This only forgets the windows and frees none, so UnInitWindowSystem has to run first if
	// there are some.
	_z_back_window = _z_front_window = nullptr;
	_focused_window = _mouseover_last_w = nullptr;
	_scrolling_viewport = false;
	ForgetLastClick();
	NWidgetLeaf::InvalidateDimensionCache();
}

static bool _closing_all_windows = false;
bool IsWindowSystemClosing() { return _closing_all_windows; }

void UnInitWindowSystem()
{
	_closing_all_windows = true;
	while (_z_front_window != nullptr) { // some open another one when they close
		// Close leaves the windows in the list while the loop walks it; they are freed after it.
		for (Window *w : WindowsFromFront()) w->Close();
		FreeClosedWindows();
	}
	_closing_all_windows = false;
}

void ResetWindowSystem()
{
	UnInitWindowSystem();
	InitWindowSystem();
	_thd.origin = _thd.want_origin = {};
}
