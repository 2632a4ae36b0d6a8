/**
 * The list of all news that are kept, the latest first.
 */
#include <algorithm>

#include "base/date_func.h"
#include "base/string_func.h"
#include "catalogue/texts.h"
#include "gfx/fontcache.h"
#include "gfx/gfx_func.h"
#include "gui/news/news_queue.h"
#include "text/language.h"
#include "window/window.h"

using namespace widgets;

namespace {

enum MessageHistoryWidgets {
	W_LIST,
	W_SCROLLBAR, ///< behind its list, which the mouse wheel turns
};

constexpr Widgets _nested_message_history{
	COLOUR_BROWN,
	Row{CloseBox{}, Caption{TXT_NEWS_HISTORY_CAPTION}, ShadeBox{}, StickyBox{}},
	Row{
		Panel{W_LIST, TXT_NEWS_HISTORY_TIP_LIST, MinSize{200, 125}, Resize{1, 12}},
		Column{VScrollbar{W_SCROLLBAR}, ResizeBox{}},
	},
};

constexpr WindowDesc _message_history_desc{
	.default_pos = WPOS_AUTO,
	.default_width = 400,
	.default_height = 140,
	.cls = WCL_MESSAGE_HISTORY,
	.flags = WDFL_AUTO_RAISE,
	.nwid_parts = _nested_message_history,
};

/** Draws news in one line and one colour. */
void DrawNewsString(int left, int right, int y, TextColour colour, const NewsItem &item)
{
	const std::string text = DropControlCodes(GetStringWithArgs(item.string, item.params));
	std::string line;
	char before = '\0';
	for (const char c : text) {
		if (c == '\n' && before != '\n') line += ' ';
		if (static_cast<unsigned char>(c) >= ' ') line += c;
		before = c;
	}
	DrawString(left, right, y, line, colour);
}

struct MessageHistoryWindow : Window {
	static constexpr int TOP_SPACING = 5; ///< above the first row
	static constexpr int BOTTOM_SPACING = 1;
	static constexpr int LEAST_ROWS = 4;
	static constexpr int COLUMN_GAP = 6;

	MessageHistoryWindow() { this->InitNested(_message_history_desc); }

	void UpdateWidgetSize(int widget, Dimension *size, const Dimension &, Dimension *, Dimension *resize) override
	{
		if (widget != W_LIST) return;
		this->line_height = GetCharacterHeight(FS_NORMAL) + 2;
		resize->height = this->line_height;
		size->height = LEAST_ROWS * this->line_height + TOP_SPACING + BOTTOM_SPACING;

		SetDParam(0, ConvertYMDToDate(2090, 11, 30));
		this->date_width = GetStringBoundingBox(TXT_NEWS_HISTORY_DATE).width;
	}

	void OnPaint() override
	{
		this->vscroll.SetCount(_news.size());
		this->DrawWidgets();
	}

	void DrawWidget(const Rect &r, int widget) const override
	{
		if (widget != W_LIST) return;

		Rect date{r.left + 2, 0, r.left + 2 + this->date_width, 0};
		Rect message{date.right + COLUMN_GAP, 0, r.right - 2, 0};
		if (IsRightToLeft()) {
			date = {r.right - 2 - this->date_width, 0, r.right - 2, 0};
			message = {r.left + 2, 0, date.left - COLUMN_GAP, 0};
		}

		int y = r.top + TOP_SPACING;
		const int end = std::min(this->vscroll.position + this->vscroll.capacity, static_cast<int>(_news.size()));
		if (this->vscroll.position >= end) return;
		auto item = std::next(_news.crbegin(), this->vscroll.position);
		for (int row = this->vscroll.position; row < end; row++, ++item) {
			SetDParam(0, item->date);
			DrawString(date.left, date.right, y, TXT_NEWS_HISTORY_DATE);
			DrawNewsString(message.left, message.right, y, TC_WHITE, *item);
			y += this->line_height;
		}
	}

	void OnClick(Point pt, int widget, int) override
	{
		if (widget != W_LIST) return;
		this->vscroll.SetCount(_news.size()); // some may have gone since they were drawn
		const int row = this->vscroll.GetItemAt(this, W_LIST, pt, TOP_SPACING);
		if (row >= 0) ShowNewsMessage(std::prev(_news.cend(), row + 1));
	}

	void OnResize() override
	{
		this->vscroll.SetCapacity(this->GetWidget<NWidgetBase>(W_LIST)->current_height / this->line_height);
	}

private:
	int line_height = 0;
	int date_width = 0;
};

} // namespace

void ShowMessageHistory()
{
	DeleteWindowById(WCL_MESSAGE_HISTORY, 0);
	OpenWindow<MessageHistoryWindow>();
}
