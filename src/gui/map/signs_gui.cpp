/**
 * The list of all signs, and the window that changes one of them and leads to the others.
 *
 * Both go through the signs by name. They keep numbers only: any player may take a sign away at any time.
 */
#include "gui/map/signs_gui.h"

#include <strings.h>

#include <algorithm>
#include <string>
#include <utility>
#include <vector>

#include "catalogue/sprites.h"
#include "catalogue/texts/common.h"
#include "catalogue/texts/error.h"
#include "catalogue/texts/saveload.h"
#include "catalogue/texts/sign.h"
#include "command/acting.h"
#include "command/clicked.h"
#include "command/command_func.h"
#include "command/rename.h"
#include "company/company_func.h"
#include "company/sign.h"
#include "gfx/cursor.h"
#include "gfx/fontcache.h"
#include "gfx/gfx_func.h"
#include "text/strings_func.h"
#include "viewport/viewport_func.h"
#include "window/draw.h"
#include "window/osk.h"
#include "window/querystring.h"

using namespace widgets;

namespace {

// Lists the signs and edits them one at a time, with both windows taking their order from
// GetSignsByName. The list keeps IDs, renews them in OnInvalidateData and looks up each sign when
// it is drawn or clicked. The edit window holds one ID and a text buffer: GoTo and Edit load
// another sign into it, while Confirm and the delete button hand over to RenameSign. Nothing here
// writes to a sign itself; renaming and deleting are the same command, told apart by whether the
// text is empty.
std::vector<SignID> GetSignsByName()
{
	std::vector<std::pair<std::string, SignID>> named;
	for (const Sign *sign : Sign::Iterate()) {
		// Sorts by the text that DrawRow shows, which is made once for each sign here and not
		// again at every comparison.
		named.emplace_back(GetString(TXT_COMMON_NAME_OF_SIGN, {sign->index}), sign->index);
	}
	std::ranges::sort(named, [](const auto &a, const auto &b) {
		const int order = strcasecmp(a.first.c_str(), b.first.c_str());
		// Equal names fall back to the ID. Without that their order could differ from one sort to
		// the next, and GoTo could jump back and forth between them.
		return order != 0 ? order < 0 : a.second < b.second;
	});

	std::vector<SignID> signs;
	for (const auto &[name, sign] : named) signs.push_back(sign);
	return signs;
}

// Signs keep their place in finer units than tiles, so it is converted first.
void ShowPlaceOf(const Sign &sign) { ScrollMainWindowToTile(TileVirtXY(sign.x, sign.y)); }

/** Without a text the sign is taken away. */
void RenameSign(SignID sign, const std::string &text)
{
	// The text only decides which error is shown; the command is the same.
	const StringID caption = text.empty() ? TXT_ERROR_CANT_DELETE_SIGN : TXT_ERROR_CANT_RENAME_SIGN;
	DoCommandP(0, NewName{sign, text}, CMD_RENAME_SIGN | CMD_MSG(caption));
}

/* The list. */

enum SignListWidgets { W_CAPTION, W_LIST, W_SCROLLBAR };

constexpr Widgets _nested_sign_list_widgets{
	COLOUR_GREY,
	Row{CloseBox{}, Caption{W_CAPTION, TXT_SIGN_LIST_CAPTION}, ShadeBox{}, StickyBox{}},
	Row{
		Panel{W_LIST, Rows{5, TXT_SIGN_LIST_NONE}, MinSize{283, 0}},
		Column{VScrollbar{W_SCROLLBAR}, ResizeBox{}},
	},
};

constexpr WindowDesc _sign_list_desc{
	.default_width = 358,
	.default_height = 138,
	.cls = WCL_SIGN_LIST,
	.nwid_parts = _nested_sign_list_widgets,
};

struct SignListWindow : Window {
	SignListWindow(const WindowDesc &desc, int number)
	{
		// The signs are collected before the widgets are made, so that the caption and the
		// scrollbar have their count from the start.
		this->OnInvalidateData(0);
		this->InitNested(desc, number);
	}

	/** A sign has come, gone or got another name. */
	void OnInvalidateData(int) override
	{
		this->signs = GetSignsByName();
		// Rows are indexes into `signs`, so the scrollbar has to get the new count whenever the
		// list is replaced.
		this->vscroll.SetCount(this->signs.size());
	}

	void SetStringParameters(int widget) const override
	{
		if (widget == W_CAPTION) SetDParam(0, this->signs.size());
	}

	void UpdateWidgetSize(
		int widget, Dimension *size, const Dimension &padding, Dimension *, Dimension *resize) override
	{
		if (widget == W_CAPTION) {
			// Measures the caption with a number of at least four digits, or the size of the pool
			// if that is larger, so it need not grow as signs are added.
			SetDParam(0, std::max<size_t>(1000, _sign_pool.GetPoolSize()));
			MakeRoomFor(size, padding, TXT_SIGN_LIST_CAPTION);
		}
		if (widget != W_LIST) return;
		// A row has to hold the taller of the text and the company icon.
		resize->height = std::max<uint32_t>(GetCharacterHeight(FS_NORMAL), GetSpriteSize(SPR_COMPANY_ICON).height);
	}

	void DrawRow(RowRect r, int, int row) const override
	{
		const Sign *sign = Sign::GetIfValid(this->signs[row]);
		// The sign behind an ID may be gone before the list is renewed; its row then stays blank.
		if (sign == nullptr) return;
		r.TakeStart(2);
		// The room for the icon is taken even for signs without an owner, so that all names begin
		// at the same place.
		const Rect badge = r.TakeStart(GetSpriteSize(SPR_COMPANY_ICON).width + 1, 3);
		const int badge_top = r.top + (GetCharacterHeight(FS_NORMAL) - 10) / 2 + 1;
		if (sign->owner != OWNER_NONE) DrawCompanyIcon(static_cast<CompanyID>(sign->owner), badge.left, badge_top);
		SetDParam(0, sign->index);
		DrawString(r, TXT_COMMON_NAME_OF_SIGN, TC_BLACK);
	}

	void OnRowClick(int, int row, int, int) override
	{
		if (const Sign *sign = Sign::GetIfValid(this->signs[row])) ShowPlaceOf(*sign);
	}

	std::vector<SignID> signs;
};

/* Changing one. */

enum SignEditWidgets { WE_CAPTION, WE_TEXT, WE_OK, WE_CANCEL, WE_DELETE, WE_PREVIOUS, WE_NEXT };

// Limits the text by its width, besides the limit in bytes.
constexpr int MOST_PIXELS = 255;

constexpr Widgets _nested_query_sign_edit_widgets{
	COLOUR_GREY,
	Row{CloseBox{}, Caption{WE_CAPTION, TXT_SIGN_EDIT_CAPTION}},
	Panel{
		EditBox{WE_TEXT, TXT_SIGN_EDIT_CAPTION, MinSize{256, 12}, Fill{1, 0}, Padding{2}},
	},
	Row{
		PushTextButton{WE_OK, TXT_COMMON_OK, MinSize{61, 12}},
		PushTextButton{WE_CANCEL, TXT_COMMON_CANCEL, MinSize{60, 12}},
		PushTextButton{WE_DELETE, TXT_SAVELOAD_DELETE, MinSize{60, 12}},
		Panel{Fill{1, 1}},
		ArrowButton{WE_PREVIOUS, ARROW_DECREASE, Tip{TXT_SIGN_EDIT_TIP_PREVIOUS}, MinSize{11, 12}},
		ArrowButton{WE_NEXT, ARROW_INCREASE, Tip{TXT_SIGN_EDIT_TIP_NEXT}, MinSize{11, 12}},
	},
};

constexpr WindowDesc _query_sign_edit_desc{
	.cls = WCL_QUERY_STRING,
	.flags = WDFL_CONSTRUCTION | WDFL_AUTO_RAISE,
	.nwid_parts = _nested_query_sign_edit_widgets,
};

struct SignWindow : QueryStringBaseWindow {
	explicit SignWindow(const Sign &sign) : QueryStringBaseWindow(MAX_LENGTH_SIGN_NAME_BYTES)
	{
		this->caption = TXT_SIGN_EDIT_CAPTION;
		this->InitNested(_query_sign_edit_desc);
		this->SetWidgetLoweredState(WE_TEXT, true);
		// Comes last, because Edit marks and focuses a widget that InitNested has to make first.
		this->Edit(sign);
	}

	void OnClick(Point, int widget, int) override
	{
		switch (widget) {
			case WE_OK: this->Confirm(); break;
			case WE_CANCEL: this->Close(); break;
			case WE_DELETE: RenameSign(this->sign, {}); break; // with the sign goes its window
			case WE_PREVIOUS: this->GoTo(-1); break;
			case WE_NEXT: this->GoTo(1); break;
			default: break;
		}
	}

	EventState OnKeyPress(char32_t key, uint16_t keycode) override
	{
		// A local variable, so it can still be returned after Confirm or Close has ended the
		// window.
		EventState state = ES_NOT_HANDLED;
		switch (this->HandleEditBoxKey(WE_TEXT, key, keycode, state)) {
			case EBK_CONFIRM: this->Confirm(); break;
			case EBK_CANCEL: this->Close(); break;
			case EBK_EDITING:
			case EBK_NOT_FOCUSED: break;
		}
		return state;
	}

	void OnOpenOSKWindow(int widget) override { ShowOnScreenKeyboard(this, widget, WE_CANCEL, WE_OK); }

	// Changes with GoTo, so it tells which sign is being edited now, not which one the window was
	// opened for.
	SignID sign = INVALID_SIGN;

private:
	void Edit(const Sign &sign)
	{
		this->sign = sign.index;
		// Loads the name as the sign stores it, not the formatted text by which GetSignsByName
		// sorts.
		InitializeTextBuffer(&this->text_buffer, sign.name, MAX_LENGTH_SIGN_NAME_BYTES, MOST_PIXELS);
		UpdateOSKOriginalText(this, WE_TEXT);
		this->SetWidgetDirty(WE_TEXT);
		this->SetFocusedWidget(WE_TEXT);
	}

	void Confirm()
	{
		// Text and ID are copied first, because the members must not be read once Close has run.
		const std::string text = this->text_buffer.text;
		const SignID renamed = this->sign;
		if (!text.empty()) this->Close(); // else it goes with the sign, if that may be taken away
		RenameSign(renamed, text);
	}

	/** The next sign by name, or the one before; behind the last one comes the first. */
	void GoTo(int step)
	{
		const std::vector<SignID> signs = GetSignsByName();
		const auto here = std::ranges::find(signs, this->sign);
		// The sign may have been taken away meanwhile. Returning here also keeps an empty list
		// from reaching the division below.
		if (here == signs.end()) return;
		// Adding the size keeps a step back from going below zero: of three signs, the first leads
		// to (0 + 3 - 1) % 3 = 2, and the last leads on to (2 + 3 + 1) % 3 = 0.
		const size_t next = (here - signs.begin() + signs.size() + step) % signs.size();
		// Needs no test for a missing sign, as the list was made in this same call.
		const Sign &sign = *Sign::Get(signs[next]);
		ShowPlaceOf(sign);
		this->Edit(sign);
	}
};

} // namespace

void ShowSignList() { AllocateWindowDescFront<SignListWindow>(_sign_list_desc, 0); }

void ShowRenameSignWindow(const Sign *sign)
{
	// Closes whatever window holds this class, so that there is one edit window at most and
	// DeleteRenameSignWindow can find it under number 0.
	DeleteWindowByClass(WCL_QUERY_STRING);
	OpenWindow<SignWindow>(*sign);
}

void HandleClickOnSign(const Sign *sign)
{
	// With Ctrl a company removes its own sign at once; on a sign of anyone else Ctrl makes no
	// difference and the window opens.
	if (_ctrl_pressed && sign->owner == _local_company) {
		RenameSign(sign->index, {});
	} else {
		ShowRenameSignWindow(sign);
	}
}

void DeleteRenameSignWindow(SignID sign)
{
	// The cast gives null both when no window is open and when one of another type has this class
	// and number.
	auto *w = dynamic_cast<SignWindow *>(FindWindowById(WCL_QUERY_STRING, 0));
	// The window may have gone on to another sign, and then it stays open.
	if (w != nullptr && w->sign == sign) w->Close();
}
