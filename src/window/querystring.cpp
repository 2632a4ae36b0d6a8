/** Drawing a box for typing, and what keys do in it. */
#include "window/querystring.h"

#include <algorithm>

#include "gfx/gfx_func.h"
#include "window/osk.h"

namespace {

// Turns keys into changes of a text buffer and draws that buffer, scrolled so that the caret stays
// visible. Both depend on HasEditBoxFocus, which also lets the keyboard on the screen count as
// focused while the window below it holds the focus. After a change, SetTextDirty has the box
// redrawn and the keyboard told, since both show the same text.
constexpr int ROOM_AFTER_TEXT = 10; ///< pixels that stay free behind a text that is too long for its box

/** What a key does to the text; true when something is to be drawn again. */
bool EditText(Textbuf *tb, uint16_t keycode)
{
	switch (keycode) {
		case WKC_BACKSPACE:
		case WKC_DELETE: return DeleteTextBufferChar(tb, keycode);
		case WKC_LEFT:
		case WKC_RIGHT:
		case WKC_HOME:
		case WKC_END: return MoveTextBufferPos(tb, keycode);
		case WKC_CTRL | 'U': return DeleteTextBufferAll(tb);
		case WKC_CTRL | 'V': return InsertTextBufferClipboard(tb);
		default: return false;
	}
}

// Must list the same keys as EditText. There false can also mean that a known key changed nothing,
// such as backspace in an empty text, so its result cannot tell whether the key was meant for
// editing.
bool IsEditingKey(uint16_t keycode)
{
	switch (keycode) {
		case WKC_BACKSPACE:
		case WKC_DELETE:
		case WKC_LEFT:
		case WKC_RIGHT:
		case WKC_HOME:
		case WKC_END:
		case WKC_CTRL | 'U':
		case WKC_CTRL | 'V': return true;
		default: return false;
	}
}

} // namespace

// Finds the typed text anywhere in the other one, comparing byte by byte without regard to case.
// An empty filter lets everything pass.
bool PassesFilter(std::string_view text, std::string_view typed)
{
	const auto same = [](char a, char b) { return StrEqualsIgnoreCase({&a, 1}, {&b, 1}); };
	return typed.empty() || std::search(text.begin(), text.end(), typed.begin(), typed.end(), same) != text.end();
}

void SetTextDirty(Window *w, int wid)
{
	w->SetWidgetDirty(wid);
	// The keyboard has no second keyboard above it to be told.
	if (w->window_class == WCL_OSK) return;
	Window *osk = FindWindowById(WCL_OSK, 0);
	if (osk != nullptr && osk->parent == w) osk->InvalidateData();
}

bool QueryString::HasEditBoxFocus(const Window *w, int wid) const
{
	// In the focused window itself, the focus must be on exactly this box, as there may be
	// several.
	if (w == _focused_window) return w->nested_focus != nullptr && w->nested_focus == w->GetWidget<NWidgetCore>(wid);
	/* The keyboard on the screen shows the text of the window below it, which keeps the focus. */
	return w->window_class == WCL_OSK && _focused_window != nullptr && w->parent == _focused_window &&
		   _focused_window->nested_focus != nullptr && _focused_window->nested_focus->type == WGT_EDIT_BOX;
}

void QueryString::HandleEditBox(Window *w, int wid)
{
	// The caret is advanced only while the box has focus, and a redraw is asked for only when it
	// has changed.
	if (this->HasEditBoxFocus(w, wid) && HandleCaret(&this->text_buffer)) SetTextDirty(w, wid);
}

void QueryString::DrawEditBox(const Window *w, int wid) const
{
	const Rect box = w->GetWidget<NWidgetBase>(wid)->GetCurrentRect();
	GfxFillRect(box.left + 1, box.top + 1, box.right - 1, box.bottom - 1, TEXT_FIELD_COLOUR);

	DrawPixelInfo clip;
	const int left = SharpColumn(box.left + 2);
	const int top = SharpRow(box.top + 1);
	// The clip keeps a long text off the frame. Inside it coordinates start at its own corner,
	// which is why y is reduced by top below.
	if (!FillDrawPixelInfo(&clip, left, top, box.right - left, box.bottom - top)) return;
	const DrawInto inside(clip);

	const Textbuf &tb = this->text_buffer;
	// Shifts a long text left so that its end shows: a box 100 wide with 150 pixels of text gives
	// 100 - 1 - 150 - 10 = -61. With the caret at 20 that would hide it, so the shift becomes -20.
	// A text that fits is not shifted.
	int delta = std::min(box.Width() - 1 - tb.pixel_width - ROOM_AFTER_TEXT, 0);
	if (tb.caret_pixel + delta < 0) delta = -tb.caret_pixel;
	delta = AtSharpPixel(delta);

	const int y = box.top + 1 - top;
	DrawString(delta, tb.pixel_width, y, tb.GetShownText(), TC_YELLOW, ALIGN_LEFT | ALIGN_FORCE);
	if (this->HasEditBoxFocus(w, wid) && tb.caret_visible) {
		const int caret_width = GetStringBoundingBox("_").width;
		DrawString(tb.caret_pixel + delta, tb.caret_pixel + delta + caret_width, y, "_", TC_WHITE);
	}
}

EditBoxKeyResult QueryString::HandleEditBoxKey(Window *w, int wid, char32_t key, uint16_t keycode, EventState &state)
{
	// Returns before the state is touched.
	if (!this->HasEditBoxFocus(w, wid)) return EBK_NOT_FOCUSED;

	state = ES_HANDLED;
	switch (keycode) {
		case WKC_ESC: return EBK_CANCEL;
		case WKC_RETURN:
		case WKC_NUM_ENTER: return EBK_CONFIRM;
		default: break;
	}

	bool changed = false;
	if (IsEditingKey(keycode)) {
		changed = EditText(&this->text_buffer, keycode);
	} else if (IsValidChar(key, this->filter)) {
		changed = InsertTextBufferChar(&this->text_buffer, key);
	} else {
		// The result is still EBK_EDITING, so callers have to look at the state to learn whether
		// the key was used.
		state = ES_NOT_HANDLED;
	}
	if (changed) SetTextDirty(w, wid);
	return EBK_EDITING;
}

// Gives -1 for a window without a box, so check before using it as a widget index.
int QueryStringBaseWindow::GetEditBox() const
{
	const auto *box = static_cast<const NWidgetCore *>(this->nested_root->GetWidgetOfType(WGT_EDIT_BOX));
	return box != nullptr ? box->index : -1;
}

void QueryStringBaseWindow::OnOpenOSKWindow(int widget) { ShowOnScreenKeyboard(this, widget, 0, 0); }
