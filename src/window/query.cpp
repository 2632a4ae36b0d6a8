/**
 * Questions: for a text, and for yes or no.
 *
 * Invariant: whoever asks is answered exactly once. A question is closed before its answer is told, so that the answer
 * may open the next one.
 */
#include "window/query.h"

#include <algorithm>
#include <utility>

#include "base/math_func.h"
#include "catalogue/texts/common.h"
#include "gfx/gfx_func.h"
#include "text/strings_func.h"
#include "window/osk.h"
#include "window/outside.h"
#include "window/querystring.h"

using namespace widgets;

namespace {

/** A window that is closed already has nothing left to ask. */
bool MayAsk(const Window *asker) { return asker == nullptr || !asker->IsClosed(); }

/* A text. */

enum QueryStringWidgets {
	QSW_CAPTION,
	QSW_TEXT,
	QSW_DEFAULT,
	QSW_CANCEL,
	QSW_OK,
};

constexpr Widgets _nested_query_string_widgets{
	COLOUR_GREY,
	Row{CloseBox{}, Caption{QSW_CAPTION, TXT_COMMON_ANY_TEXT_CAPTION}},
	Panel{
		EditBox{QSW_TEXT, MinSize{256, 12}, Fill{1, 0}, Padding{2}},
	},
	Row{
		NCF_EQUAL_SIZE,
		TextButton{QSW_DEFAULT, TXT_COMMON_DEFAULT, MinSize{87, 12}, Fill{1, 0}},
		TextButton{QSW_CANCEL, TXT_COMMON_CANCEL, MinSize{86, 12}, Fill{1, 0}},
		TextButton{QSW_OK, TXT_COMMON_OK, MinSize{87, 12}, Fill{1, 0}},
	},
};

constexpr WindowDesc _query_string_desc{
	.default_pos = WPOS_AUTO,
	.cls = WCL_QUERY_STRING,
	.nwid_parts = _nested_query_string_widgets,
};

// Confirm and OnClose share the flag `handled`: every way of closing answers with no text, unless
// Confirm has claimed the answer before.
struct QueryStringWindow : QueryStringBaseWindow {
	QueryStringWindow(std::string text, StringID caption, uint16_t size, uint16_t width, Window *parent,
		CharSetFilter filter, QueryStringFlags flags)
		: QueryStringBaseWindow(size), query_flags(flags)
	{
		this->text_buffer.is_secret = (flags & QUERY_SECRET) != 0;
		InitializeTextBuffer(&this->text_buffer, std::move(text), size, width);
		// Read from the buffer, because the argument has been moved away. Confirm later compares
		// with it to recognise a text that was not changed.
		if ((flags & QUERY_REPORT_UNCHANGED) == 0) this->initial_text = this->text_buffer.text;
		this->caption = caption;
		this->filter = filter;
		this->parent = parent;

		// Caption and flags have to be set by now, since building the window asks the overrides
		// below for texts and sizes.
		this->InitNested(_query_string_desc);
		this->SetFocusedWidget(QSW_TEXT);
		this->SetWidgetLoweredState(QSW_TEXT, true);
	}

	void SetStringParameters(int widget) const override
	{
		if (widget == QSW_CAPTION) SetDParam(0, this->caption);
	}

	void UpdateWidgetSize(int widget, Dimension *size, const Dimension &, Dimension *fill, Dimension *resize) override
	{
		if (widget == QSW_DEFAULT && (this->query_flags & QUERY_SHOW_DEFAULT) == 0) {
			// The button stays in the row but gets no width, and without fill and resize it cannot
			// gain any when the row grows.
			size->width = fill->width = resize->width = 0;
		}
	}

	void OnClick(Point, int widget, int) override
	{
		switch (widget) {
			// Goes through Confirm like any other text. If the box was empty at the start and
			// unchanged texts are not reported, the asker therefore hears no text instead of an
			// empty one.
			case QSW_DEFAULT: DeleteTextBufferAll(&this->text_buffer); [[fallthrough]];
			case QSW_OK: this->Confirm(); break;
			case QSW_CANCEL: this->Close(); break;
			default: break;
		}
	}

	EventState OnKeyPress(char32_t key, uint16_t keycode) override
	{
		// Without focus HandleEditBoxKey leaves the state alone, so the key stays open to others.
		EventState state = ES_NOT_HANDLED;
		switch (this->HandleEditBoxKey(QSW_TEXT, key, keycode, state)) {
			case EBK_CONFIRM: this->Confirm(); break;
			case EBK_CANCEL: this->Close(); break;
			case EBK_EDITING:
			case EBK_NOT_FOCUSED: break;
		}
		return state;
	}

	void OnOpenOSKWindow(int widget) override { ShowOnScreenKeyboard(this, widget, QSW_CANCEL, QSW_OK); }

protected:
	void OnClose() override
	{
		// Reached by the cancel button, the escape key and the close box alike, and by Confirm for
		// an unchanged text.
		if (!this->handled) this->Answer(std::nullopt);
	}

private:
	void Confirm()
	{
		// The text is copied before closing. The members are still read by Answer after Close, so
		// the window object has to outlive that call.
		const std::string text = this->text_buffer.text;
		if (this->initial_text == text) {
			this->Close();
			return;
		}

		// Set before Close, or OnClose would send an empty answer ahead of the real one.
		this->handled = true;
		this->Close();
		this->Answer(text);
	}

	void Answer(const std::optional<std::string> &text)
	{
		// A question without a parent belongs to the game itself. If there was a parent but it no
		// longer listens, the answer is dropped and not passed on to the game.
		if (this->parent == nullptr) {
			HandleOnEditText(text);
		} else if (Window *asker = this->GetListeningParent()) {
			asker->OnQueryTextFinished(text);
		}
	}

	QueryStringFlags query_flags;
};

/* Yes or no. */

enum QueryWidgets {
	QW_CAPTION,
	QW_TEXT,
	QW_NO,
	QW_YES,
};

constexpr Widgets _nested_query_widgets{
	COLOUR_RED,
	Row{CloseBox{}, Caption{QW_CAPTION, TXT_COMMON_ANY_TEXT}},
	Panel{
		Spacing{8, 15, 8},
		Empty{QW_TEXT, MinSize{200, 12}, Padding{0, 4, 0, 4}},
		Row{
			NCF_EQUAL_SIZE,
			Spacing{20, 29, 20},
			PushTextButton{COLOUR_YELLOW, QW_NO, TXT_COMMON_QUERY_NO, MinSize{71, 12}},
			PushTextButton{COLOUR_YELLOW, QW_YES, TXT_COMMON_QUERY_YES, MinSize{71, 12}},
		},
	},
};

constexpr WindowDesc _query_desc{
	.default_pos = WPOS_CENTER,
	.cls = WCL_CONFIRM_QUERY,
	.flags = WDFL_AUTO_RAISE | WDFL_MODAL,
	.nwid_parts = _nested_query_widgets,
};

// A callback that is not null means that the answer is still due. Tell takes it out before
// calling, and so the question cannot be answered twice, whichever of the buttons, keys or closing
// comes first.
struct QueryWindow : Window {
	QueryWindow(StringID caption, StringID message, Window *asker, QueryCallbackProc *callback)
		: callback(callback), message(message), caption(caption)
	{
		// The parameters are global and are overwritten by the next text that is drawn, so the
		// window keeps its own ten and restores them each time.
		std::copy_n(_decode_parameters.begin(), this->saved_params.size(), this->saved_params.begin());
		this->parent = asker;
		this->InitNested(_query_desc);

		// Centred over the asker or else the main window; if neither exists, the position from the
		// description stays. An asker at 100 with width 400 and a question of width 200 give x =
		// 200.
		const Window *below = asker != nullptr ? asker : FindWindowById(WCL_MAIN_WINDOW, 0);
		if (below == nullptr) return;
		const int x = below->left + below->width / 2 - this->width / 2;
		const int y = below->top + below->height / 2 - this->height / 2;
		// The upper limits are raised to the lower ones, so the range stays valid for a question
		// larger than the room; it then starts at the left or below the toolbar.
		MoveWindow(this, Clamp(x, 0, std::max(0, _screen.width - this->width)),
			Clamp(y, GetMainViewTop(), std::max(GetMainViewTop(), GetMainViewBottom() - this->height)));
		this->SetDirty();
	}

	// Caption and text parameters do not count. A repeated question with other parameters is
	// treated as the same one and goes on showing the old ones.
	bool IsSame(StringID message, const Window *asker, QueryCallbackProc *callback) const
	{
		return this->message == message && this->parent == asker && this->callback == callback;
	}

	void SetStringParameters(int widget) const override
	{
		// In the caption, parameter 0 is the text itself and the saved ones follow from 1, so the
		// bool serves as an offset of 1. The message is drawn directly and finds them from 0.
		const bool in_caption = widget == QW_CAPTION;
		if (in_caption) SetDParam(0, this->caption);
		std::copy(this->saved_params.begin(), this->saved_params.end(), _decode_parameters.begin() + in_caption);
	}

	void UpdateWidgetSize(int widget, Dimension *size, const Dimension &padding, Dimension *, Dimension *) override
	{
		if (widget != QW_TEXT) return;
		// The message is measured with its parameters filled in, as their length decides how many
		// lines it needs.
		this->SetStringParameters(QW_TEXT);
		*size = GetStringMultiLineBoundingBox(this->message, *size);
		size->width += padding.width;
		size->height += padding.height;
	}

	void DrawWidget(const Rect &r, int widget) const override
	{
		if (widget == QW_TEXT) {
			DrawStringMultiLine(r.left, r.right, r.top, r.bottom, this->message, TC_BLACK, ALIGN_CENTRE);
		}
	}

	void OnClick(Point, int widget, int) override
	{
		if (widget == QW_YES) this->Answer(true);
		if (widget == QW_NO) this->Answer(false);
	}

	EventState OnKeyPress(char32_t, uint16_t keycode) override
	{
		switch (keycode) {
			// Enter agrees and escape declines without any focus on a button; other keys are
			// passed on.
			case WKC_ESC: this->Answer(false); return ES_HANDLED;
			case WKC_RETURN:
			case WKC_NUM_ENTER: this->Answer(true); return ES_HANDLED;
			default: return ES_NOT_HANDLED;
		}
	}

protected:
	void OnClose() override { this->Tell(false); }

private:
	void Answer(bool confirmed)
	{
		// The callback is hidden while the window closes, so the Tell(false) in OnClose does
		// nothing. It is then put back for the real answer, which arrives when the question is
		// already closed.
		QueryCallbackProc *waiting = std::exchange(this->callback, nullptr);
		this->Close();
		this->callback = waiting;
		this->Tell(confirmed);
	}

	void Tell(bool confirmed)
	{
		// Emptied before the call, so that a callback which leads back here finds nothing left to
		// tell.
		QueryCallbackProc *waiting = std::exchange(this->callback, nullptr);
		if (waiting != nullptr) waiting(this->parent, confirmed);
	}

	QueryCallbackProc *callback;
	std::array<StringParameter, 10> saved_params;
	StringID message;
	StringID caption;
};

} // namespace

// Only one question for a text is open at a time. Deleting the old one runs its OnClose, and its
// asker may react by closing windows, including the new parent.
void ShowQueryString(StringID str, StringID caption, uint16_t size, uint16_t width, Window *parent,
	CharSetFilter filter, QueryStringFlags flags)
{
	std::string text = str_validate(GetString(str), SVS_IGNORE); // before others set its parameters
	DeleteWindowById(WCL_QUERY_STRING, 0);
	if (!MayAsk(parent)) return; // perhaps only since the answer to the old question
	OpenWindow<QueryStringWindow>(std::move(text), caption, size, width, parent, filter, flags);
}

// Several different questions may be open at once. If the asker is already closed, nothing opens
// and the callback is not called.
void ShowQuery(StringID caption, StringID message, Window *parent, QueryCallbackProc *callback)
{
	if (!MayAsk(parent)) return;
	for (Window *w : WindowsFromBack()) {
		if (w->window_class != WCL_CONFIRM_QUERY) continue;
		// The cast depends on this window class being used by QueryWindow alone.
		if (!static_cast<const QueryWindow *>(w)->IsSame(message, parent, callback)) continue;
		w->flags |= WFL_WHITE_BORDER_MASK; // who asks again needs one answer
		w->SetDirty();
		// The loop must end here, because raising the window changes the order that is being
		// walked through.
		return BringWindowToFront(w);
	}
	OpenWindow<QueryWindow>(caption, message, parent, callback);
}
