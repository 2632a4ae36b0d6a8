/**
 * The keyboard on the screen.
 *
 * It types into a box of another window, which keeps the keys of a real keyboard; both show the same text all the time.
 */
#include "window/osk.h"

#include <array>
#include <span>

#include "base/log.h"
#include "base/string_func.h"
#include "catalogue/sprites.h"
#include "catalogue/texts/common.h"
#include "catalogue/texts/osk.h"
#include "gfx/cursor.h"
#include "gfx/fontcache.h"
#include "gfx/gfx_func.h"
#include "settings/misc_settings.h"
#include "text/strings_func.h"
#include "window/querystring.h"

using namespace widgets;

namespace {

enum OskWidgets {
	W_CAPTION,
	W_TEXT,
	W_CANCEL,
	W_CONFIRM,
	W_BACKSPACE,
	W_SPECIAL, ///< does nothing
	W_CAPS,
	W_SHIFT,
	W_SPACE,
	W_LEFT,
	W_RIGHT,
	W_LETTERS, ///< 50 of them, row by row
};

constexpr int NUM_KEYS = 50;

/* The characters that the keys type. */

enum Layer : uint8_t { LAYER_NORMAL, LAYER_SHIFTED, LAYER_END };

std::array<std::array<char32_t, NUM_KEYS>, LAYER_END> _keyboard;

/* These stay as they are until the next time. */
bool _shift = false; ///< for one character
bool _caps = false;

Layer GetLayer() { return _shift != _caps ? LAYER_SHIFTED : LAYER_NORMAL; }

/** Reads the keys from the player's settings or from the language. */
void GetKeyboardLayout()
{
	constexpr StringID OF_LANGUAGE[LAYER_END] = {TXT_OSK_LAYOUT_NORMAL, TXT_OSK_LAYOUT_SHIFTED};

	std::array<std::string, LAYER_END> texts;
	std::array<std::string, LAYER_END> marks; // one below each character
	bool has_error = false;
	for (int layer = 0; layer < LAYER_END; layer++) {
		texts[layer] = _keyboard_opt[layer].empty() ? GetString(OF_LANGUAGE[layer]) : _keyboard_opt[layer];
		_keyboard[layer].fill(' ');
		size_t key = 0;
		for (const char32_t c : Utf8View(texts[layer])) {
			if (key == NUM_KEYS) break;
			if (IsPrintable(c)) _keyboard[layer][key] = c;
			marks[layer] += IsPrintable(c) ? ' ' : '^';
			has_error |= !IsPrintable(c);
			key++;
		}
	}
	if (!has_error) return;

	ShowInfoF("The keyboard layout you selected contains invalid chars. Please check those chars marked with ^.");
	ShowInfoF("Normal keyboard:  %s", texts[LAYER_NORMAL].c_str());
	ShowInfoF("                  %s", marks[LAYER_NORMAL].c_str());
	ShowInfoF("Caps Lock:        %s", texts[LAYER_SHIFTED].c_str());
	ShowInfoF("                  %s", marks[LAYER_SHIFTED].c_str());
}

/* The keys. Their widths are counted in half keys; every row has 28 of them. */

constexpr int HALF_KEY = 9;
constexpr int GAP = 2;

struct Keys {
	int halves; ///< width of each
	WidgetType type;
	int first; ///< widget
	int count = 1;
	uint32_t data = 0;
};

constexpr Keys _top_keys[] = {
	{12, WGT_TEXT_BTN, W_CANCEL, 1, TXT_COMMON_CANCEL},
	{12, WGT_TEXT_BTN, W_CONFIRM, 1, TXT_COMMON_OK},
	{4, WGT_PUSH_IMAGE_BTN, W_BACKSPACE, 1, SPR_KEY_BACKSPACE},
};
constexpr Keys _number_keys[] = {
	{2, WGT_PUSH_PANEL, W_LETTERS, 14},
};
constexpr Keys _qwerty_keys[] = {
	{3, WGT_PUSH_IMAGE_BTN, W_SPECIAL, 1, SPR_KEY_SPECIAL},
	{2, WGT_PUSH_PANEL, W_LETTERS + 14, 12},
	{1, WGT_SPACER, -1},
};
constexpr Keys _asdfgh_keys[] = {
	{4, WGT_IMAGE_BTN, W_CAPS, 1, SPR_KEY_CAPS},
	{2, WGT_PUSH_PANEL, W_LETTERS + 26, 12},
};
constexpr Keys _zxcvb_keys[] = {
	{3, WGT_IMAGE_BTN, W_SHIFT, 1, SPR_KEY_SHIFT},
	{2, WGT_PUSH_PANEL, W_LETTERS + 38, 12},
	{1, WGT_SPACER, -1},
};
constexpr Keys _spacebar_keys[] = {
	{8, WGT_SPACER, -1},
	{13, WGT_PUSH_TEXT_BTN, W_SPACE},
	{3, WGT_SPACER, -1},
	{2, WGT_PUSH_IMAGE_BTN, W_LEFT, 1, SPR_KEY_CARET_LEFT},
	{2, WGT_PUSH_IMAGE_BTN, W_RIGHT, 1, SPR_KEY_CARET_RIGHT},
};

struct KeyRow {
	std::span<const Keys> keys;
	bool is_mirrored; ///< in languages that are read from the right; letters lie where they always do
	int room;         ///< above and below a letter
};
constexpr KeyRow _key_rows[] = {
	{_top_keys, true, 2},
	{_number_keys, false, 6},
	{_qwerty_keys, false, 6},
	{_asdfgh_keys, false, 6},
	{_zxcvb_keys, false, 6},
	{_spacebar_keys, true, 6},
};

std::unique_ptr<NWidgetBase> MakeKeyRow(const KeyRow &description)
{
	auto row =
		description.is_mirrored ? std::make_unique<NWidgetHorizontal>() : std::make_unique<NWidgetHorizontalLTR>();
	row->SetPIP(0, GAP, 0);
	const int height = GetCharacterHeight(FS_NORMAL) + description.room;
	for (const Keys &keys : description.keys) {
		const int width = keys.halves * HALF_KEY - GAP;
		for (int i = 0; i < keys.count; i++) {
			if (keys.type == WGT_SPACER) {
				row->Add(std::make_unique<NWidgetSpacer>(width, height));
				continue;
			}
			auto key = std::make_unique<NWidgetLeaf>(keys.type, COLOUR_GREY, keys.first + i, keys.data);
			key->SetMinimalSize(width, height);
			row->Add(std::move(key));
		}
	}
	return row;
}

std::unique_ptr<NWidgetBase> MakeKeys(int *biggest_index)
{
	auto rows = std::make_unique<NWidgetVertical>();
	rows->SetPIP(5, GAP, 3);
	for (const KeyRow &row : _key_rows) rows->Add(MakeKeyRow(row));
	*biggest_index = W_LETTERS + NUM_KEYS - 1;
	return rows;
}

constexpr Widgets _nested_osk_widgets{
	COLOUR_GREY,
	Caption{W_CAPTION, TXT_COMMON_ANY_TEXT_CAPTION},
	Panel{EditBox{W_TEXT, MinSize{252, 12}, Padding{2}}},
	Panel{Subtree{MakeKeys, Padding{0, 3, 0, 3}}},
};

constexpr WindowDesc _osk_desc{
	.default_pos = WPOS_CENTER,
	.cls = WCL_OSK,
	.flags = WDFL_AUTO_RAISE | WDFL_NO_FOCUS,
	.nwid_parts = _nested_osk_widgets,
};

struct OskWindow : Window {
	OskWindow(QueryStringBaseWindow *typed, int text_widget, int cancel_widget, int ok_widget)
		: typed(typed),
		  text_widget(text_widget),
		  cancel_widget(cancel_widget),
		  ok_widget(ok_widget),
		  saved_text(typed->text_buffer.text)
	{
		this->parent = typed;
		const auto *box = typed->GetWidget<NWidgetCore>(text_widget);
		this->caption = box != nullptr && box->data != 0 ? static_cast<StringID>(box->data) : typed->caption;

		this->InitNested(_osk_desc);
		this->SetWidgetDisabledState(W_SPECIAL, true);
		this->SetWidgetLoweredState(W_TEXT, true);
		this->UpdateOskState();
	}

	bool IsFor(const Window *w, int widget) const { return this->typed == w && this->text_widget == widget; }
	/** Cancelling brings the text back that is there now. */
	void KeepText()
	{
		this->saved_text = this->typed->text_buffer.text;
		this->SetDirty();
	}

	void SetStringParameters(int widget) const override
	{
		if (widget == W_CAPTION) SetDParam(0, this->caption);
	}

	void OnPaint() override
	{
		this->DrawWidgets();
		this->typed->QueryString::DrawEditBox(this, W_TEXT);
	}

	void DrawWidget(const Rect &r, int widget) const override
	{
		if (widget < W_LETTERS) return;
		DrawCharCentered(_keyboard[GetLayer()][widget - W_LETTERS], r.left + 8, r.top + 3, TC_BLACK);
	}

	void OnMouseLoop() override
	{
		if (!_left_button_down) this->backspace_heard = 0;
		const bool caret_was_visible = this->typed->text_buffer.caret_visible;
		this->typed->QueryString::HandleEditBox(this, W_TEXT);
		if (this->typed->text_buffer.caret_visible != caret_was_visible) this->typed->SetWidgetDirty(this->text_widget);
	}

	/** Somebody types on a real keyboard. */
	void OnInvalidateData(int) override { this->SetWidgetDirty(W_TEXT); }

	void OnClick(Point, int widget, int) override
	{
		Textbuf *text = &this->typed->text_buffer;
		switch (widget) {
			case W_TEXT:
				this->typed->SetFocusedWidget(this->text_widget);
				SetFocusedWindow(this->typed);
				break;
			case W_CANCEL: this->Cancel(); break;
			case W_CONFIRM: this->Confirm(); break;
			case W_BACKSPACE: this->PressBackspace(); break;
			case W_SPACE:
				if (InsertTextBufferChar(text, ' ')) this->InvalidateParent();
				break;
			case W_LEFT:
				if (MoveTextBufferPos(text, WKC_LEFT)) this->InvalidateParent();
				break;
			case W_RIGHT:
				if (MoveTextBufferPos(text, WKC_RIGHT)) this->InvalidateParent();
				break;
			case W_CAPS:
				_caps = !_caps;
				this->UpdateOskState();
				break;
			case W_SHIFT:
				_shift = !_shift;
				this->UpdateOskState();
				break;
			default:
				if (widget >= W_LETTERS) this->TypeKey(widget - W_LETTERS);
				break;
		}
	}

private:
	void TypeKey(int key)
	{
		const char32_t c = _keyboard[GetLayer()][key];
		if (!IsValidChar(c, this->typed->filter)) return;
		if (InsertTextBufferChar(&this->typed->text_buffer, c)) this->InvalidateParent();
		if (!_shift) return;
		_shift = false;
		this->UpdateOskState();
	}

	/** Held, it goes on after a moment, like that of a real keyboard. */
	void PressBackspace()
	{
		constexpr int HALF_A_SECOND = 8; // it is heard in every second frame
		_left_button_clicked = false;
		const bool deletes = this->backspace_heard == 0 || this->backspace_heard >= HALF_A_SECOND;
		this->backspace_heard++;
		if (deletes && DeleteTextBufferChar(&this->typed->text_buffer, WKC_BACKSPACE)) this->InvalidateParent();
	}

	void Cancel()
	{
		if (this->cancel_widget != 0) {
			this->typed->OnClick({}, this->cancel_widget, 1);
			return;
		}
		this->typed->text_buffer.text = this->saved_text;
		UpdateTextBufferSize(&this->typed->text_buffer);
		this->InvalidateParent();
		this->Close();
	}

	void Confirm()
	{
		if (this->ok_widget == 0 || this->typed->initial_text == this->typed->text_buffer.text) {
			this->Close();
		} else {
			this->typed->OnClick({}, this->ok_widget, 1);
		}
	}

	/** Its text has changed. */
	void InvalidateParent()
	{
		this->typed->OnOSKInput(this->text_widget);
		this->SetWidgetDirty(W_TEXT);
		this->typed->SetWidgetDirty(this->text_widget);
	}

	/** Only keys whose character the box takes can be pressed. */
	void UpdateOskState()
	{
		const CharSetFilter filter = this->typed->filter;
		for (int key = 0; key < NUM_KEYS; key++) {
			const char32_t c = _keyboard[GetLayer()][key];
			this->SetWidgetDisabledState(W_LETTERS + key, c == ' ' || !IsValidChar(c, filter));
		}
		this->SetWidgetDisabledState(W_SPACE, !IsValidChar(' ', filter));
		this->SetWidgetLoweredState(W_SHIFT, _shift);
		this->SetWidgetLoweredState(W_CAPS, _caps);
		this->SetDirty();
	}

	QueryStringBaseWindow *typed; ///< the parent: this window closes before it
	int text_widget;              ///< of the parent, as the next two; 0: it has no such button
	int cancel_widget;
	int ok_widget;
	StringID caption = 0;
	std::string saved_text;
	int backspace_heard = 0; ///< how often, since it is held
};

} // namespace

void ShowOnScreenKeyboard(QueryStringBaseWindow *parent, int button, int cancel, int ok)
{
	DeleteWindowById(WCL_OSK, 0);
	DeleteWindowById(WCL_NEWS_WINDOW, 0); // it may lie on the keys, and in a pause it stays
	GetKeyboardLayout();
	OpenWindow<OskWindow>(parent, button, cancel, ok);
}

void UpdateOSKOriginalText(const QueryStringBaseWindow *parent, int button)
{
	auto *osk = static_cast<OskWindow *>(FindWindowById(WCL_OSK, 0));
	if (osk != nullptr && osk->IsFor(parent, button)) osk->KeepText();
}
