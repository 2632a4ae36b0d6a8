/**
 * The window in which the player says how he wants to see each kind of news.
 */
#include <algorithm>

#include "catalogue/texts/common.h"
#include "catalogue/texts/news.h"
#include "gfx/fontcache.h"
#include "gfx/gfx_func.h"
#include "gui/news/news_type.h"
#include "settings/misc_settings.h"
#include "window/draw.h"
#include "window/dropdown.h"
#include "window/window.h"

using namespace widgets;

namespace {

// Lets the player step the display of each news type, set all types at once and switch the ticker
// sound. Two functions build the columns of buttons and descriptions from _news_type_data, with
// widget numbers from GetTypeWidget that OnClick and UpdateWidgetSize take apart again. A click
// changes the global settings directly; InvalidateData then leads to ShowState, which brings the
// buttons in line with them.
enum MessageOptionsWidgets {
	W_ALL_DISPLAY,
	W_ALL_TEXT,
	W_SOUND,
	W_SOUND_TEXT,
	W_TYPES, ///< four for each type, in this order:
};

// TW_END is the distance between the numbers of two types, so a further widget has to go before
// it.
enum TypeWidgets { TW_DECREASE, TW_DISPLAY, TW_INCREASE, TW_TEXT, TW_END };

constexpr int W_END = W_TYPES + TW_END * NEWS_TYPE_END;
// With W_TYPES at 4 and four widgets for each type, TW_TEXT of type 2 is 4 + 8 + 3 = 15.
// Backwards, (15 - 4) / 4 gives type 2 and the remainder 3 gives TW_TEXT.
constexpr int GetTypeWidget(int type, TypeWidgets widget) { return W_TYPES + TW_END * type + widget; }

// Indexed by NewsDisplay and also the rows of the dropdown, so its order has to follow that enum.
constexpr StringID MESSAGE_OPT[NEWS_DISPLAY_END] = {
	TXT_NEWS_DISPLAY_OFF, TXT_NEWS_DISPLAY_SHORT, TXT_NEWS_DISPLAY_FULL};
constexpr int GAP = 6; ///< between the types and what concerns them all

void AddButton(NWidgetContainer &to, WidgetType type, int index, uint32_t data, StringID tooltip = 0)
{
	auto button = std::make_unique<NWidgetLeaf>(type, COLOUR_YELLOW, index, data, tooltip);
	button->SetFill(1, 1);
	to.Add(std::move(button));
}

// Stacks a row for each type, the gap and two controls for all. MakeDescriptionColumn keeps the
// same sequence, without which texts and buttons would no longer stand side by side. The highest
// number is handed back through biggest_index.
std::unique_ptr<NWidgetBase> MakeButtonsColumn(int *biggest_index)
{
	auto column = std::make_unique<NWidgetVertical>();
	for (int type = 0; type < NEWS_TYPE_END; type++) {
		auto row = std::make_unique<NWidgetHorizontal>();
		AddButton(
			*row, WGT_ARROW_BTN, GetTypeWidget(type, TW_DECREASE), ARROW_DECREASE, TXT_COMMON_TIP_HORIZONTAL_SCROLLBAR);
		// Has no text yet; ShowState puts in the one for the present setting.
		AddButton(*row, WGT_PUSH_TEXT_BTN, GetTypeWidget(type, TW_DISPLAY), 0);
		AddButton(
			*row, WGT_ARROW_BTN, GetTypeWidget(type, TW_INCREASE), ARROW_INCREASE, TXT_COMMON_TIP_HORIZONTAL_SCROLLBAR);
		column->Add(std::move(row));
	}
	column->Add(std::make_unique<NWidgetSpacer>(0, GAP));
	AddButton(*column, WGT_DROPDOWN, W_ALL_DISPLAY, 0);
	AddButton(*column, WGT_TEXT_TWIN_BTN, W_SOUND, TXT_NEWS_TICKER_SOUND_OFF);
	*biggest_index = GetTypeWidget(NEWS_TYPE_END - 1, TW_INCREASE);
	return column;
}

void AddDescription(NWidgetContainer &to, int index, StringID text)
{
	auto row = std::make_unique<NWidgetHorizontal>();
	row->Add(std::make_unique<NWidgetLeaf>(WGT_PLAIN_TEXT, COLOUR_BROWN, index, text));
	// Takes up the spare width, so that the description stays at the start of its row.
	auto rest = std::make_unique<NWidgetSpacer>(0, 0);
	rest->SetFill(1, 0);
	row->Add(std::move(rest));
	to.Add(std::move(row));
}

std::unique_ptr<NWidgetBase> MakeDescriptionColumn(int *biggest_index)
{
	auto column = std::make_unique<NWidgetVertical>();
	for (int type = 0; type < NEWS_TYPE_END; type++) {
		AddDescription(*column, GetTypeWidget(type, TW_TEXT), _news_type_data[type].description);
	}
	column->Add(std::make_unique<NWidgetSpacer>(0, GAP));
	AddDescription(*column, W_ALL_TEXT, TXT_NEWS_OPTIONS_ALL);
	AddDescription(*column, W_SOUND_TEXT, TXT_NEWS_OPTIONS_TICKER_SOUND);
	*biggest_index = GetTypeWidget(NEWS_TYPE_END - 1, TW_TEXT);
	return column;
}

constexpr Widgets _nested_message_options_widgets{
	COLOUR_BROWN,
	Row{CloseBox{}, Caption{TXT_NEWS_OPTIONS_CAPTION}},
	Panel{
		Row{Spacer{Fill{1, 0}}, Label{TXT_NEWS_OPTIONS_HEADING, MinSize{0, 14}}, Spacer{Fill{1, 0}}},
		Row{Spacing{6, 4, 6}, Subtree{MakeButtonsColumn}, Subtree{MakeDescriptionColumn}},
		Spacer{MinSize{0, 6}},
	},
};

constexpr WindowDesc _message_options_desc{
	.default_pos = WPOS_AUTO,
	.cls = WCL_OPTIONS_DIALOG,
	.flags = WDFL_AUTO_RAISE,
	.nwid_parts = _nested_message_options_widgets,
};

struct MessageOptionsWindow : Window {
	MessageOptionsWindow()
	{
		const NewsDisplay first = _news_type_data[0].display;
		// A mixture of settings can't be shown as one, so the dropdown then begins with off, even
		// though some types are shown.
		const bool all_alike = std::all_of(_news_type_data.begin(), _news_type_data.end(),
			[first](const NewsTypeData &type) { return type.display == first; });
		this->all_display = all_alike ? first : NEWS_DISPLAY_OFF;

		this->CreateNestedTree(_message_options_desc);
		// Looks up widgets, so the tree must exist by now; FinishInitNested then finds the buttons
		// with their texts and states.
		this->ShowState();
		this->FinishInitNested(_message_options_desc);
	}

	void OnInit() override
	{
		// Measured once for all display buttons and the dropdown, beginning from nothing so that
		// no earlier measurement remains.
		this->widest_display = {};
		MakeRoomFor(&this->widest_display, {}, MESSAGE_OPT);
	}

	void UpdateWidgetSize(int widget, Dimension *size, const Dimension &padding, Dimension *, Dimension *) override
	{
		constexpr uint32_t ROOM_AROUND_TEXT = 10;
		const uint32_t line_height = GetCharacterHeight(FS_NORMAL);
		// True for descriptions as well as buttons, so both columns get the same least height for
		// a type: 13 for a line height of 10.
		const bool is_type = widget >= W_TYPES;
		size->height = std::max(size->height, line_height + (is_type ? 3 : 2));

		if (widget == W_ALL_DISPLAY || (is_type && (widget - W_TYPES) % TW_END == TW_DISPLAY)) {
			size->width = this->widest_display.width + padding.width + ROOM_AROUND_TEXT;
		} else if (widget == W_SOUND) {
			size->width += ROOM_AROUND_TEXT;
		}
	}

	void OnClick(Point, int widget, int) override
	{
		if (widget == W_ALL_DISPLAY) {
			ShowDropDownMenu(this, MESSAGE_OPT, this->all_display, W_ALL_DISPLAY);
			return;
		}
		if (widget == W_SOUND) {
			_news_ticker_sound = !_news_ticker_sound;
		} else if (widget >= W_TYPES && widget < W_END) {
			// Stepping back is done by going forward almost a full round, which avoids negative
			// values: with three displays, 2 becomes (2 + 2) % 3 = 1. Any other widget of the type
			// steps forward, and from the last display on to the first.
			const int step = (widget - W_TYPES) % TW_END == TW_DECREASE ? NEWS_DISPLAY_END - 1 : 1;
			NewsDisplay &display = _news_type_data[(widget - W_TYPES) / TW_END].display;
			display = static_cast<NewsDisplay>((display + step) % NEWS_DISPLAY_END);
		} else {
			return;
		}
		this->InvalidateData();
	}

	void OnDropdownSelect(int, int index) override
	{
		this->all_display = static_cast<NewsDisplay>(index);
		// Later changes to single types leave all_display alone, so the dropdown goes on showing
		// this choice.
		for (NewsTypeData &type : _news_type_data) type.display = this->all_display;
		this->InvalidateData();
	}

	void OnInvalidateData(int) override { this->ShowState(); }

private:
	/** Lets the buttons tell how everything is set. */
	void ShowState()
	{
		for (int type = 0; type < NEWS_TYPE_END; type++) {
			const NewsDisplay display = _news_type_data[type].display;
			this->GetWidget<NWidgetCore>(GetTypeWidget(type, TW_DISPLAY))->data = MESSAGE_OPT[display];
			// The arrows end at off and full; only the display button and the description lead
			// round from full to off.
			this->SetWidgetDisabledState(GetTypeWidget(type, TW_DECREASE), display == NEWS_DISPLAY_OFF);
			this->SetWidgetDisabledState(GetTypeWidget(type, TW_INCREASE), display == NEWS_DISPLAY_FULL);
		}
		this->GetWidget<NWidgetCore>(W_ALL_DISPLAY)->data = MESSAGE_OPT[this->all_display];
		this->SetWidgetLoweredState(W_SOUND, _news_ticker_sound);
	}

	NewsDisplay all_display = NEWS_DISPLAY_OFF; ///< that the player chose last for all
	Dimension widest_display{};
};

} // namespace

void ShowMessageOptions()
{
	// An open dialog of this class goes first, and the new window works out afresh whether all
	// types are alike.
	DeleteWindowById(WCL_OPTIONS_DIALOG, 0);
	OpenWindow<MessageOptionsWindow>();
}
