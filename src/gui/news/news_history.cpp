/**
 * The list of all news that are kept, the latest first.
 */
#include <algorithm>

#include "base/date_func.h"
#include "base/string_func.h"
#include "catalogue/texts/news.h"
#include "gfx/fontcache.h"
#include "gfx/gfx_func.h"
#include "gui/news/news_queue.h"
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
		Panel{Empty{W_LIST, TXT_NEWS_HISTORY_TIP_LIST, Rows{4}, MinSize{200, 0}, Padding{4, 0, 0, 0}}},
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

/** What news say, in one line and without colours. */
std::string GetNewsLine(const NewsItem &item)
{
	const std::string text = DropControlCodes(GetStringWithArgs(item.string, item.params));
	std::string line;
	char before = '\0';
	for (const char c : text) {
		if (c == '\n' && before != '\n') line += ' ';
		if (static_cast<unsigned char>(c) >= ' ') line += c;
		before = c;
	}
	return line;
}

struct MessageHistoryWindow : Window {
	MessageHistoryWindow()
	{
		this->OnInvalidateData(0);
		this->InitNested(_message_history_desc);
	}

	void UpdateWidgetSize(int widget, Dimension *size, const Dimension &, Dimension *, Dimension *resize) override
	{
		if (widget != W_LIST) return;
		resize->height = GetCharacterHeight(FS_NORMAL) + 2;
		SetDParam(0, ConvertYMDToDate(2090, 11, 30));
		this->date_width = GetStringBoundingBox(TXT_NEWS_HISTORY_DATE).width;

		/* Wide enough for what is listed when it opens, as players without a mouse can't pull at it. */
		uint32_t longest = 0;
		for (const NewsItem &item : _news) longest = std::max(longest, GetStringBoundingBox(GetNewsLine(item)).width);
		size->width = std::max(size->width, this->date_width + DATE_GAP + longest + 6);
	}

	/** News have come or gone. */
	void OnInvalidateData(int) override { this->vscroll.SetCount(_news.size()); }

	void DrawRow(RowRect r, int, int row) const override
	{
		const NewsItem &item = *std::next(_news.crbegin(), row);
		SetDParam(0, item.date);
		DrawString(r.TakeStart(this->date_width + 1, DATE_GAP), TXT_NEWS_HISTORY_DATE);
		DrawString(r, GetNewsLine(item), TC_WHITE);
	}

	void OnRowClick(int, int row, int, int) override { ShowNewsMessage(std::prev(_news.cend(), row + 1)); }

private:
	static constexpr int DATE_GAP = 5;

	int date_width = 0;
};

} // namespace

void ShowMessageHistory()
{
	DeleteWindowById(WCL_MESSAGE_HISTORY, 0);
	OpenWindow<MessageHistoryWindow>();
}
