/**
 * The list of what can be downloaded.
 *
 * The player reads about things, marks what he wants, and what that needs is marked with it. The records belong to the
 * content client, which keeps them until the next window of this kind opens; this one only tells their order.
 */
#include <algorithm>
#include <string>
#include <vector>

#include "base/string_func.h"
#include "catalogue/sprites.h"
#include "catalogue/texts/common.h"
#include "catalogue/texts/content.h"
#include "catalogue/texts/network.h"
#include "catalogue/texts/subsidy.h"
#include "gfx/fontcache.h"
#include "gfx/gfx_func.h"
#include "gui/map/info_lines.h"
#include "gui/network/content_status_gui.h"
#include "gui/network/network_gui.h"
#include "network/content.h"
#include "settings/misc_settings.h"
#include "text/strings_func.h"
#include "window/choice_window.h"
#include "window/draw.h"
#include "window/error.h"
#include "window/querystring.h"
#include "window/sortlist.h"

using namespace widgets;

namespace {

enum ContentListWidgets {
	W_FILTER,
	W_STATE,
	W_TYPE,
	W_NAME,
	W_LIST,
	W_SCROLLBAR,
	W_DETAILS,
	W_MARK_PLANES,
	W_SELECT_UPGRADES,
	W_SELECT_ALL,
	W_UNSELECT_ALL,
	W_CLOSE,
	W_DOWNLOAD,
};

constexpr Fill WIDE{1, 0};
constexpr Resize WIDER{1, 0};
constexpr Spacing BESIDE{8, 8, 8};

// The headings are widgets of their own above the list, and the rows take their column widths from
// them, so both must stay side by side in the same column. The first button of the bottom row is a
// stack of two, of which the constructor shows one.
constexpr Widgets _nested_network_content_list_widgets{
	COLOUR_LIGHT_BLUE,
	Row{CloseBox{}, Caption{TXT_CONTENT_CAPTION}},
	Panel{
		Row{
			BESIDE,
			Padding{7, 0, 7, 0},
			Label{TXT_CONTENT_FILTER, Fill{0, 1}},
			EditBox{W_FILTER, TXT_COMMON_FILTER_CAPTION, TXT_COMMON_TIP_FILTER, MinSize{100, 12}, WIDE, WIDER},
		},
		Row{
			NCF_EQUAL_SIZE,
			BESIDE,
			Row{
				Column{
					Row{
						COLOUR_WHITE,
						SortButton{W_STATE, TXT_COMMON_EMPTY, TXT_COMMON_TIP_SORT_ORDER},
						SortButton{W_TYPE, TXT_CONTENT_COLUMN_TYPE, TXT_CONTENT_TIP_COLUMN_TYPE},
						SortButton{W_NAME, TXT_CONTENT_COLUMN_NAME, TXT_CONTENT_TIP_COLUMN_NAME, WIDE, WIDER},
					},
					Matrix{W_LIST, Rows{10}, Fill{1, 1}},
				},
				VScrollbar{W_SCROLLBAR},
			},
			Panel{W_DETAILS, MinSize{200, 0}, Fill{1, 1}, Resize{1, 1}},
		},
		Row{
			COLOUR_WHITE,
			NCF_EQUAL_SIZE,
			BESIDE,
			Padding{7, 0, 2, 0},
			Planes{
				W_MARK_PLANES,
				PushTextButton{
					W_SELECT_UPGRADES, TXT_CONTENT_SELECT_UPGRADES, TXT_CONTENT_TIP_SELECT_UPGRADES, WIDE, WIDER},
				PushTextButton{W_SELECT_ALL, TXT_CONTENT_SELECT_ALL, TXT_CONTENT_TIP_SELECT_ALL, WIDE, WIDER},
			},
			PushTextButton{W_UNSELECT_ALL, TXT_CONTENT_UNSELECT_ALL, TXT_CONTENT_TIP_UNSELECT_ALL, WIDE, WIDER},
			PushTextButton{W_CLOSE, TXT_CONTENT_CLOSE, WIDE, WIDER},
			PushTextButton{W_DOWNLOAD, TXT_CONTENT_DOWNLOAD, TXT_CONTENT_TIP_DOWNLOAD, WIDE, WIDER},
		},
		Row{Spacer{WIDE, WIDER}, ResizeBox{}},
	},
};

constexpr WindowDesc _network_content_list_desc{
	.default_pos = WPOS_CENTER,
	.default_width = 630,
	.default_height = 460,
	.cls = WCL_NETWORK_WINDOW,
	.flags = WDFL_AUTO_RAISE,
	.nwid_parts = _nested_network_content_list_widgets,
};

/** Another number than the servers have. */
constexpr int CONTENT_LIST = 1;

// The texts must stand in the catalogue in the same order as the types, without gaps: the first
// type gets the first text, the one after it the next. A new type needs its text at the same
// place.
constexpr StringID GetTypeName(ContentType type)
{
	return TXT_CONTENT_TYPE_BASE_GRAPHICS + type - CONTENT_BASE_GRAPHICS;
}

/* Sorting and filtering. */

using Record = const ContentInfo *;

// As with the other sorters, the result is negative, zero or positive when a comes before, with or
// after b.
int NameSorter(const Record &a, const Record &b) { return StrCompareIgnoreCase(a->name, b->name); }

int TypeSorter(const Record &a, const Record &b)
{
	// Things of one type are ordered by name. Different types go by their names as they are shown,
	// not by their numbers, so the order of the groups depends on the language.
	if (a->type == b->type) return NameSorter(a, b);
	return StrCompareIgnoreCase(GetStringPtr(GetTypeName(a->type)), GetStringPtr(GetTypeName(b->type)));
}

int StateSorter(const Record &a, const Record &b)
{
	// Goes by the number of the state, then by type and then by name; so the order in which the
	// states are declared is the order the player sees.
	return a->state != b->state ? a->state - b->state : TypeSorter(a, b);
}

// The place in this table is the number of the criterion. It follows the three headings from
// W_STATE to W_NAME, and BY_STATE and BY_TYPE must be changed along with it.
constexpr SortCriterion<Record> sorter_funcs[] = {
	{TXT_COMMON_EMPTY, StateSorter},
	{TXT_CONTENT_COLUMN_TYPE, TypeSorter},
	{TXT_CONTENT_COLUMN_NAME, NameSorter},
};
constexpr uint8_t BY_STATE = 0;
constexpr uint8_t BY_TYPE = 1;

bool TagNameFilter(const Record &record, const std::string &word)
{
	const auto has_word = [&word](const std::string &text) { return PassesFilter(text, word); };
	// One match is enough, in a tag or in the name. Type and description are not searched.
	return std::ranges::any_of(record->tags, has_word) || has_word(record->name);
}

/* What there is to read about a thing. */

std::string JoinTexts(const std::vector<std::string> &texts)
{
	// The comma goes before each text but the first: two texts a and b become "a, b". No texts
	// give an empty string, for which Describe leaves out the whole line.
	std::string joined;
	for (const std::string &text : texts) joined += (joined.empty() ? "" : ", ") + text;
	return joined;
}

std::string GetNamesOfNeeds(const ContentInfo &ci)
{
	std::vector<std::string> names;
	for (const ContentID id : ci.dependencies) {
		// A needed thing whose record has not come yet is passed over, so this list can grow while
		// records arrive.
		if (Record needed = _network_content_client.GetContent(id)) names.push_back(needed->name);
	}
	return JoinTexts(names);
}

/** Of what the player has chosen. */
std::string GetNamesOfNeeding(const ContentInfo &ci)
{
	std::vector<std::string> names;
	// What is not selected is needed by nothing that is going to be downloaded.
	if (!ci.IsSelected()) return {};
	for (const Record needing : _network_content_client.ReverseLookupTreeDependency(ci)) {
		// The lookup also gives things that were marked just because others need them. They are
		// left out, as is the thing itself; what remains are the player's own choices that keep
		// this one marked.
		if (needing != &ci && needing->state == ContentInfo::STATE_SELECTED) names.push_back(needing->name);
	}
	return JoinTexts(names);
}

std::vector<InfoLine> Describe(const ContentInfo &ci)
{
	constexpr int GAP = 8;
	std::vector<InfoLine> lines;
	// Adds a line for a text that is there and none for an empty one, so that no label stands
	// without its content.
	const auto add_text = [&lines](StringID line, const std::string &text, int gap = 0) {
		SetDParamStr(0, text);
		if (!text.empty()) lines.push_back({GetString(line), 0, gap});
	};

	if (ci.upgrade) lines.push_back({GetString(TXT_CONTENT_REPLACES_OLDER, {GetTypeName(ci.type)})});
	// The name is set apart only if the remark about an older version stands before it; otherwise
	// it is the first line.
	add_text(TXT_CONTENT_DETAIL_NAME, ci.name, ci.upgrade ? GAP : 0);
	add_text(TXT_CONTENT_DETAIL_VERSION, ci.version);
	add_text(TXT_CONTENT_DETAIL_DESCRIPTION, ci.description);
	add_text(TXT_CONTENT_DETAIL_URL, ci.url);
	lines.push_back({GetString(TXT_CONTENT_DETAIL_TYPE, {GetTypeName(ci.type)})});
	lines.push_back({GetString(TXT_CONTENT_DETAIL_SIZE, {ci.file_size}), 0, GAP});
	add_text(TXT_CONTENT_DETAIL_NEEDS, GetNamesOfNeeds(ci));
	add_text(TXT_CONTENT_DETAIL_TAGS, JoinTexts(ci.tags));
	add_text(TXT_CONTENT_DETAIL_NEEDED_BY, GetNamesOfNeeding(ci));
	return lines;
}

struct NetworkContentListWindow : ChoiceWindow<GUIList<Record, const std::string &>, QueryStringBaseWindow>,
								  ContentCallback {
	explicit NetworkContentListWindow(bool offers_all) : ChoiceWindow(FILTER_SIZE)
	{
		constexpr uint16_t FILTER_WIDTH = 300;
		this->text_buffer.max_pixel_width = FILTER_WIDTH;
		// The base class works on the list through this pointer, so it is set before the widgets
		// are made.
		this->sorted_list = &this->list;
		this->list.SetSorterTable(sorter_funcs, this->sorting);
		// Records may have come before the window opened. The first drawing collects them, as it
		// does after each change.
		this->list.RequestRebuild();
		// From here on the client calls this window; OnClose ends that.
		_network_content_client.AddCallback(this);

		this->CreateNestedTree(_network_content_list_desc);
		// False is plane 0, the button for upgrades, and true is plane 1, the one for all. It
		// stands between the two steps of the layout because the widget exists only after the
		// first, and the second finishes the window with the plane chosen.
		this->GetWidget<NWidgetStacked>(W_MARK_PLANES)->SetDisplayedPlane(offers_all);
		this->FinishInitNested(_network_content_list_desc, CONTENT_LIST);
		this->SetFocusedWidget(W_FILTER);
	}

	/* The list. */

	void OnPaint() override
	{
		// Many changes since the last drawing lead to one rebuild here.
		if (this->list.IsRebuildRequested()) this->FindRecords();
		this->list.Sort();
		// Must come before the widgets are drawn: it sets which buttons can be used, the caption
		// of the closing button and the size that DrawDetails prints.
		this->ShowWhatIsPossible();
		this->DrawWidgets();
	}

	void UpdateWidgetSize(
		int widget, Dimension *size, const Dimension &padding, Dimension *, Dimension *resize) override
	{
		switch (widget) {
			// The higher of icon and text, with 4 pixels to spare: a font 12 high gives rows of
			// 16, one of 8 still gives 14 because of the icon.
			case W_LIST: resize->height = std::max(ICON_SIZE, GetCharacterHeight(FS_NORMAL)) + 4; break;
			case W_TYPE:
				// Measures the names of the types and not the records, so the column needs no new
				// width when records arrive.
				size->width = std::max(
					size->width, MeasureTexts(TXT_CONTENT_TYPE_BASE_GRAPHICS, CONTENT_ALL_TYPES - 1).width + 4);
				break;
			// The caption changes while the window is open, so there must be room for both from
			// the beginning.
			case W_CLOSE: MakeRoomFor(size, padding, {TXT_CONTENT_CANCEL, TXT_CONTENT_CLOSE}); break;
			default: break;
		}
	}

	void DrawRow(RowRect r, int, int row) const override
	{
		const ContentInfo &ci = *this->list[row];
		r.top += ABOVE_TEXT;
		// The columns are cut from the row one after another, each as wide as its heading, so the
		// order of these calls is the order on the screen.
		const Rect state = r.TakeStart(this->GetStateWidth());
		// Centred in its column: between 100 and 119, an icon of 10 pixels begins at (219 - 10) /
		// 2 = 104.
		DrawState(ci.state, SharpColumn((state.left + state.right - ICON_SIZE) / 2), SharpRow(r.top));
		const TextColour colour = MarkRow(r, this->list[row] == this->chosen);
		DrawString(r.TakeStart(this->GetWidget<NWidgetBase>(W_TYPE)->current_width, 2), GetTypeName(ci.type), colour,
			ALIGN_CENTRE);
		SetDParamStr(0, ci.name);
		DrawString(r, TXT_COMMON_RAW_TEXT, colour);
	}

	void DrawWidget(const Rect &r, int widget) const override
	{
		if (widget == W_DETAILS) this->DrawDetails(r);
		// Asks the client and not the list: if there are records but the filter hides them all,
		// the list stays blank without this note.
		if (widget == W_LIST && _network_content_client.Infos().empty()) {
			DrawString(r.left, r.right, r.top + ABOVE_TEXT, TXT_SUBSIDY_LIST_NONE, TC_KEEP, ALIGN_CENTRE);
		}
	}

	/* What the player does. */

	EventState OnKeyPress(char32_t key, uint16_t keycode) override
	{
		const bool is_typing = this->HasEditBoxFocus(this, W_FILTER);
		// Return marks the chosen thing even while the player types in the filter. Space does so
		// only outside the filter, where it would otherwise be a letter of the text.
		if (keycode == WKC_RETURN || (keycode == WKC_SPACE && !is_typing)) {
			this->OnDoubleClick();
			return ES_HANDLED;
		}
		// The text is compared before and after, because a handled key need not have changed it:
		// moving through the list or the text should not cost a rebuild.
		const std::string before = this->text_buffer.text;
		const EventState state = this->ChoiceWindow::OnKeyPress(key, keycode);
		if (this->text_buffer.text != before) this->OnOSKInput(W_FILTER);
		return state;
	}

	// Typing on the real keyboard ends here too, by way of OnKeyPress, so both ways of typing
	// filter alike.
	void OnOSKInput(int) override { this->RecordsChanged(); }

	void OnRowClick(int, int row, int click_count, int from_start) override
	{
		this->Choose(this->list[row]);
		// A single click on the state column is enough to mark a thing; elsewhere in the row it
		// takes two. With a state column 18 wide, a click 12 from the start marks, and one at 40
		// just chooses.
		if (click_count > 1 || from_start < this->GetStateWidth()) this->OnDoubleClick();
	}

	void OnSortingChanged() override
	{
		// The records are the same in another order, so sorting is enough. Then the chosen one is
		// brought into view, since its row has changed.
		this->list.Sort();
		this->ScrollToChoice();
		this->SetDirty();
	}

	void OnClick(Point, int widget, int) override
	{
		switch (widget) {
			case W_SELECT_ALL: _network_content_client.SelectAll(); break;
			case W_SELECT_UPGRADES: _network_content_client.SelectUpgrade(); break;
			case W_UNSELECT_ALL: _network_content_client.UnselectAll(); break;
			case W_CLOSE: return this->Close();
			case W_DOWNLOAD: return ShowContentDownload(this);
			default: return;
		}
		// Reached after the three buttons that change marks; the others have returned by now.
		this->StatesChanged();
	}

	/* What the server does. */

	void OnReceiveContentInfo(const ContentInfo &) override { this->RecordsChanged(); }
	// The state of that thing has changed, not the set of records, so a rebuild is needed only if
	// the list goes by state.
	void OnDownloadComplete(ContentID) override { this->StatesChanged(); }

	/** A download that can't go on tells it itself, and can be tried again. */
	void OnConnect(bool success) override
	{
		if (!success && !this->IsDownloading()) this->Fail();
	}

	/** Nobody has told what there is. After a long silence there may just be nothing of this kind. */
	void OnDisconnect(bool in_vain) override
	{
		// Being among the records is not enough: a record counts when the client finds the very
		// same one by its number. If there are no records at all, none counts either, and a
		// disconnection in vain closes the window.
		const auto is_told = [](const ContentInfo &ci) { return _network_content_client.GetContent(ci.id) == &ci; };
		if (in_vain && std::ranges::none_of(_network_content_client.Infos(), is_told)) this->Fail();
	}

protected:
	void OnDoubleClick() override
	{
		if (!this->chosen) return;
		// The choice is optional and holds a pointer to the record, hence the two steps to reach
		// it. What else gets marked with it is up to the client.
		_network_content_client.ToggleSelectedState(**this->chosen);
		this->StatesChanged();
	}

	// The client would otherwise go on calling a window that is gone.
	void OnClose() override { _network_content_client.RemoveCallback(this); }

private:
	static constexpr uint16_t FILTER_SIZE = 50;
	static constexpr int ICON_SIZE = 10;
	static constexpr int ABOVE_TEXT = 3; ///< in a row

	void Fail()
	{
		// Without an address of a server that is the reason to tell; in other cases the message
		// stands without one.
		const StringID reason = _content_server.empty() ? TXT_NETWORK_ERROR_NO_ADDRESS : INVALID_STRING_ID;
		ShowErrorMessage(TXT_CONTENT_ERROR_NO_CONNECTION, reason, 0, 0);
		this->Close();
	}

	bool IsDownloading() const
	{
		const Window *status = FindWindowById(WCL_NETWORK_STATUS, 0);
		// The status window may belong to something else; it counts only if it was opened from
		// this list.
		return status != nullptr && status->parent == this;
	}

	/** Hundreds may come at once: the list is made anew when it is drawn. */
	void RecordsChanged()
	{
		this->list.RequestRebuild();
		this->SetDirty();
	}

	/** Most orders stay as they are. */
	void StatesChanged()
	{
		// Sorted by type or name, the rows stay where they are, and drawing them anew shows the
		// new marks.
		if (this->list.GetSortType() == BY_STATE) this->list.RequestRebuild();
		this->SetDirty();
	}

	void FindRecords()
	{
		// Starts from nothing: the pointers are taken anew from the client, so none is left over
		// from before the last records came.
		this->list.clear();
		for (const ContentInfo &ci : _network_content_client.Infos()) this->list.push_back(&ci);
		// With an empty text the filter is off and all records stay.
		this->list.SetFilterOn(!this->text_buffer.text.empty());
		this->list.FilterItems(TagNameFilter, this->text_buffer.text);
		this->list.MarkRebuilt();
		// Sorted already here and not just in OnPaint, because the row of the chosen record, to
		// which the list is scrolled, depends on the order.
		this->list.Sort();
		this->UpdateList();
		this->ScrollToChoice();
	}

	/** The buttons are for all records, whatever the filter shows. */
	void ShowWhatIsPossible()
	{
		bool has_unselected = false;
		bool has_upgrade = false;
		// Summed up anew at each drawing, so no change of a mark has to keep it up to date.
		this->selected_size = 0;
		for (const ContentInfo &ci : _network_content_client.Infos()) {
			const bool is_unselected = ci.state == ContentInfo::STATE_UNSELECTED;
			has_unselected |= is_unselected;
			has_upgrade |= is_unselected && ci.upgrade;
			// What is already present costs no download and is left out. With one selected thing
			// of 300 bytes, one marked along with it of 200 and a present one of 500, the size is
			// 500.
			if (ci.IsSelected() && ci.state != ContentInfo::STATE_PRESENT) this->selected_size += ci.file_size;
		}
		const bool is_selected = this->selected_size != 0;
		this->SetWidgetDisabledState(W_SELECT_ALL, !has_unselected);
		this->SetWidgetDisabledState(W_SELECT_UPGRADES, !has_upgrade);
		this->SetWidgetDisabledState(W_UNSELECT_ALL, !is_selected);
		// A second download can't be started from this list while the window of the first one is
		// open.
		this->SetWidgetDisabledState(W_DOWNLOAD, !is_selected || this->IsDownloading());
		// With something marked, closing the window means giving it up, so the button says so.
		this->GetWidget<NWidgetCore>(W_CLOSE)->data = is_selected ? TXT_CONTENT_CANCEL : TXT_CONTENT_CLOSE;
	}

	/** Of the column, inside the list. */
	int GetStateWidth() const { return this->GetWidget<NWidgetBase>(W_STATE)->current_width - 2; }

	static void DrawState(ContentInfo::State state, int x, int y)
	{
		switch (state) {
			case ContentInfo::STATE_UNSELECTED: DrawSprite(SPR_TICK_BOX, 0, x, y); break;
			case ContentInfo::STATE_SELECTED:
			// Both look the same: for the download it makes no difference whether the player
			// marked a thing or another one needs it.
			case ContentInfo::STATE_AUTOSELECTED: DrawSprite(SPR_TICK_BOX + 1, 0, x, y); break;
			case ContentInfo::STATE_PRESENT: DrawSprite(SPR_COLOUR_DOT, SPR_MAP_COMPANY + COLOUR_GREEN, x, y); break;
			// Any state not named above gets the red dot.
			default: DrawSprite(SPR_COLOUR_DOT, SPR_MAP_COMPANY + COLOUR_RED, x, y); break;
		}
	}

	/** A heading with the state on a dark ground, all about the thing, and at the bottom the size of the download. */
	void DrawDetails(const Rect &r) const
	{
		const int line = GetCharacterHeight(FS_NORMAL);
		// Four lines of text: with a font 10 high and the top at 100, the heading ends at 140, its
		// title stands at 105 and the state has the room from 120 to 140.
		const int heading_end = r.top + 4 * line;
		GfxFillRect(r.left + 1, r.top + 1, r.right - 1, heading_end, HEADING_COLOUR);
		DrawString(r.left + 2, r.right - 2, r.top + line / 2, TXT_CONTENT_INFO, TC_KEEP, ALIGN_CENTRE);
		// Printed before the test for a choice, since the size is about all that is marked and not
		// about the thing that is chosen.
		SetDParam(0, this->selected_size);
		DrawString(r.left + 5, r.right - 5, r.bottom - line - 2, TXT_CONTENT_TOTAL_SIZE);
		if (!this->chosen) return;

		const ContentInfo &ci = **this->chosen;
		// The texts about the states must follow the order of the states, beginning with the
		// unselected one.
		DrawStringMultiLine(r.left + 2, r.right - 2, r.top + 2 * line, heading_end,
			TXT_CONTENT_STATE_UNSELECTED + ci.state, TC_KEEP, ALIGN_CENTRE);
		// Ends 6 pixels above the line with the size, so that a long description doesn't run into
		// it.
		DrawInfo({r.left + 3, heading_end + 4, r.right - 3, r.bottom - line - 8}, Describe(ci));
	}

	// The constructor hands it to the list, which must not outlive it; both are parts of the same
	// window.
	ListSorting sorting{.criterion = BY_TYPE}; ///< each window begins with it
	uint64_t selected_size = 0;                ///< bytes that a download would bring
};

/** Nothing is known any more; false while a download goes on, which belongs to the list that is open. */
bool ForgetRecords()
{
	if (BringWindowToFrontById(WCL_NETWORK_STATUS, 0) != nullptr) return false;
	// The window goes before the records do, because its list and its choice point to them.
	// Closing it also takes it off the client's calls.
	DeleteWindowById(WCL_NETWORK_WINDOW, CONTENT_LIST);
	_network_content_client.Clear();
	return true;
}

} // namespace

void ShowNetworkContentListWindow(ContentType type)
{
	if (!ForgetRecords()) return;
	// Asked for before the window opens. Whatever has come by then is not lost, as the window
	// reads all records at its first drawing.
	_network_content_client.RequestContentList(type);
	// With all there is of a type on offer, the button marks upgrades and not everything.
	OpenWindow<NetworkContentListWindow>(false);
}

// For things that are known beforehand, so here the button to mark all of them is shown in place
// of the one for upgrades.
void ShowNetworkContentListWindow(std::vector<ContentInfo> wanted)
{
	if (!ForgetRecords()) return;
	_network_content_client.RequestContentList(wanted);
	OpenWindow<NetworkContentListWindow>(true);
}
