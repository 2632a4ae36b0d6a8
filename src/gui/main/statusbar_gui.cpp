/**
 * The bar at the lower edge: the date, what happens now, and the company's money.
 */
#include "gui/main/statusbar_gui.h"

#include <algorithm>

#include "base/date_func.h"
#include "base/string_func.h"
#include "catalogue/sprites.h"
#include "catalogue/texts/status.h"
#include "command/acting.h"
#include "command/clicked.h"
#include "command/pause.h"
#include "company/company_base.h"
#include "gfx/gfx_func.h"
#include "gui/main/main_gui.h"
#include "gui/news/news_func.h"
#include "settings/client_settings.h"
#include "settings/switch_mode.h"
#include "text/strings_func.h"
#include "viewport/tilehighlight.h"
#include "window/draw.h"
#include "window/window.h"

using namespace widgets;

namespace {

// Draws the date, a middle panel and the local company's money, and lets news run through the
// middle. Other code reaches the window by invalidating it with an SBI_ value: OnInvalidateData
// turns that into the state of the ticker, the reminder and the saving, OnTick moves the first two
// on, and DrawMiddle chooses what is seen. The news are read from the shared
// `_statusbar_news_item`. When their text has left the panel, the drawing itself sends
// SBI_NEWS_DELETED to end the ticker.
enum StatusBarWidgets { W_DATE, W_NEWS, W_MONEY };

constexpr Widgets _nested_main_status_widgets{
	COLOUR_GREY,
	Row{
		Panel{W_DATE, MinSize{140, 12}, Fill{0, 0}, Resize{0, 0}},
		PushPanel{W_NEWS, TXT_STATUS_BAR_TIP, MinSize{40, 12}, Resize{1, 0}},
		PushPanel{W_MONEY, MinSize{140, 12}},
	},
};

constexpr WindowDesc _main_status_desc{
	.default_pos = WPOS_MANUAL,
	.default_width = 640,
	.default_height = 12,
	.cls = WCL_STATUS_BAR,
	.flags = WDFL_NO_FOCUS | WDFL_AUTO_RAISE,
	.nwid_parts = _nested_main_status_widgets,
};

// In steps of 2 from 0 a ticker gets here after 820 ticks, even if no drawing has ended it before.
constexpr int TICKER_STOP = 1640; ///< the position of a ticker that doesn't run
// Odd on purpose of the steps: after 46 ticks the count is at -1, and the tick after that finds it
// below 0 and redraws the panel without the dot. An even number would stop at 0 and skip that
// redraw.
constexpr int REMINDER_START = 91;
constexpr int STEP = 2; ///< of both, each tick

/** News in one line, without colours. */
std::string GetTickerLine(const NewsItem &item)
{
	// The text reads its parameters from this shared place, so they must be there before
	// GetString.
	std::copy(item.params.begin(), item.params.end(), _decode_parameters.begin());
	std::string line;
	for (const char c : DropControlCodes(GetString(item.string))) {
		// A line break becomes a gap of four spaces and other control characters are dropped. The
		// cast below keeps the bytes of UTF-8 letters, which are negative where char is signed.
		if (c == '\n') {
			line += "    ";
		} else if (static_cast<unsigned char>(c) >= ' ') {
			line += c;
		}
	}
	return line;
}

/** Draws what is seen of news that run through a panel; false when they have left it. */
bool DrawScrollingStatusText(const NewsItem &item, int scroll_pos, int left, int right, int top, int bottom)
{
	const std::string line = GetTickerLine(item);

	DrawPixelInfo panel;
	// Nothing of the panel is being drawn now, which doesn't mean that the text has left it, so
	// the ticker goes on.
	if (!FillDrawPixelInfo(&panel, left, top, right - left, bottom - top)) return true;

	const int width = GetStringBoundingBox(line).width;
	// The text enters at the right edge and moves left. In a panel of 400 pixels a text of 100
	// starts at 400, and at a position of 500 it starts at -100, so its end is at 0 and it is
	// gone.
	const int start = right - left - scroll_pos;
	RowRect row({0, 0, right - left - 1, 0});
	row.TakeStart(start);
	const int pos = row.TakeStart(width).left;

	const DrawInto inside(panel);
	// The right bound lies far outside, so that the line isn't shortened to fit; `panel` cuts off
	// what reaches over its edges.
	DrawString(pos, INT16_MAX, 0, line, TC_BLACK, ALIGN_LEFT | ALIGN_FORCE);
	return start + width > 0;
}

struct StatusBarWindow : Window {
	StatusBarWindow()
	{
		this->InitNested(_main_status_desc);
		this->flags &= ~WFL_WHITE_BORDER_MASK;
	}

	int ticker_position = TICKER_STOP; ///< pixels that the news have moved
	int reminder_left = 0;             ///< the red dot is seen while this is above 0

	Point OnInitialPosition(const WindowDesc &desc, int sm_width, int sm_height, int) override
	{
		return {(_screen.width - std::max<int>(sm_width, desc.default_width)) / 2, _screen.height - sm_height};
	}

	void DrawWidget(const Rect &r, int widget) const override
	{
		switch (widget) {
			case W_DATE:
				SetDParam(0, _date);
				// While the game is paused the long date is shown, whatever the setting says.
				DrawCentred(r, _pause_mode != PM_UNPAUSED || _settings_client.gui.status_long_date
								   ? TXT_STATUS_BAR_DATE_LONG
								   : TXT_STATUS_BAR_DATE_SHORT);
				break;
			case W_NEWS:
				this->DrawMiddle(r);
				// Comes after the text, so the dot lies on top of it.
				if (this->reminder_left > 0) {
					DrawSprite(SPR_COLOUR_DOT, SPR_MAP_COMPANY + COLOUR_RED, r.right - 12, r.top + 2);
				}
				break;
			case W_MONEY:
				// A spectator has no company, and the panel stays empty.
				if (const Company *c = Company::GetIfValid(_local_company)) {
					SetDParam(0, c->money);
					DrawCentred(r, TXT_STATUS_BAR_MONEY);
				}
				break;
			default: break;
		}
	}

	void UpdateWidgetSize(int widget, Dimension *size, const Dimension &padding, Dimension *, Dimension *) override
	{
		constexpr int TWO_DIGITS_MORE = 100;

		StringID widest;
		switch (widget) {
			case W_DATE:
				SetDParam(0, MAX_YEAR * DAYS_IN_YEAR);
				widest = TXT_STATUS_BAR_DATE_LONG;
				break;
			case W_MONEY: {
				// Room for a hundred times what the richest company has, and at least for
				// 429,496,729,500, so the panel still fits when the money grows by two digits.
				Money most = UINT32_MAX;
				for (const Company *c : Company::Iterate()) most = std::max(most, c->money);
				SetDParam(0, most * TWO_DIGITS_MORE);
				widest = TXT_STATUS_BAR_MONEY;
				break;
			}
			default: return;
		}
		MakeRoomFor(size, padding, widest);
	}

	void OnClick(Point, int widget, int) override
	{
		switch (widget) {
			case W_NEWS: ShowLastNewsMessage(); break;
			case W_MONEY:
				if (_local_company != COMPANY_SPECTATOR) ShowCompanyFinances(_local_company);
				break;
			default: ResetObjectToPlace(); break;
		}
	}

	void OnTick() override
	{
		// In a pause both counts stand still, and the news go on afterwards from where they were.
		if (_pause_mode != PM_UNPAUSED) return;

		if (this->ticker_position < TICKER_STOP) {
			this->ticker_position += STEP;
			this->SetWidgetDirty(W_NEWS);
		}
		if (this->reminder_left > 0) {
			this->reminder_left -= STEP;
		} else if (this->reminder_left < 0) {
			this->reminder_left = 0;
			this->SetWidgetDirty(W_NEWS);
		}
	}

	void OnInvalidateData(int data) override
	{
		switch (data) {
			case SBI_SAVELOAD_START:
				this->saving_game = true;
				RedrawScreenRect(this->left, this->top, this->left + this->width, this->top + this->height); // at once
				break;
			case SBI_SAVELOAD_FINISH: this->saving_game = false; break;
			case SBI_SHOW_TICKER: this->ticker_position = 0; break;
			case SBI_SHOW_REMINDER: this->reminder_left = REMINDER_START; break;
			case SBI_NEWS_DELETED:
				this->ticker_position = TICKER_STOP;
				this->reminder_left = 0;
				break;
			default: break;
		}
	}

private:
	static void DrawCentred(const Rect &r, StringID text)
	{
		DrawString(r.left + 2, r.right - 2, r.top + 1, text, TC_KEEP, ALIGN_CENTRE);
	}

	bool IsNewsShown() const
	{
		// An open news window only hides the line; OnTick moves it on all the same.
		return this->ticker_position < TICKER_STOP && FindWindowById(WCL_NEWS_WINDOW, 0) == nullptr &&
			   _statusbar_news_item != nullptr && _statusbar_news_item->string != 0;
	}

	/** The most important of what there is to tell. */
	void DrawMiddle(const Rect &r) const
	{
		if (this->saving_game) {
			DrawCentred(r, TXT_STATUS_BAR_SAVING);
			return;
		}
		if (_do_autosave) {
			DrawCentred(r, TXT_STATUS_BAR_AUTOSAVE);
			return;
		}
		if (_pause_mode != PM_UNPAUSED) {
			DrawCentred(r, TXT_STATUS_BAR_PAUSED);
			return;
		}
		if (this->IsNewsShown()) {
			if (DrawScrollingStatusText(
					*_statusbar_news_item, this->ticker_position, r.left + 2, r.right - 2, r.top + 1, r.bottom)) {
				return;
			}
			// Goes through the window system because drawing is const and can't stop the ticker
			// itself. The company's name is drawn in the same pass, so the panel isn't left empty.
			InvalidateWindowData(WCL_STATUS_BAR, 0, SBI_NEWS_DELETED);
		}
		if (Company::IsValidID(_local_company)) {
			SetDParam(0, _local_company);
			DrawCentred(r, TXT_STATUS_BAR_COMPANY);
		}
	}

	bool saving_game = false;
};

} // namespace

void ShowStatusBar() { OpenWindow<StatusBarWindow>(); }

// Tells of the ticker's position only: it is also true while a pause or saving hides the line, and
// false when there is no bar.
bool IsNewsTickerShown()
{
	const auto *w = static_cast<const StatusBarWindow *>(FindWindowById(WCL_STATUS_BAR, 0));
	return w != nullptr && w->ticker_position < TICKER_STOP;
}

// DrawMiddle looks at `_do_autosave` itself, so a redraw is enough to show a change.
void RedrawAutosave() { SetWindowDirty(WCL_STATUS_BAR, 0); }
