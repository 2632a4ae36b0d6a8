/** The subsidies on offer, and below them those that companies have won. A click leads to the places they connect. */
#include "gui/company/subsidy_gui.h"

#include <vector>

#include "base/date_func.h"
#include "cargo/subsidy.h"
#include "catalogue/texts/common.h"
#include "catalogue/texts/subsidy.h"
#include "command/news.h"
#include "gfx/gfx_func.h"
#include "gui/map/place_window.h"
#include "industry/industry.h"
#include "text/strings_func.h"
#include "town/town.h"
#include "window/draw.h"
#include "window/window.h"

using namespace widgets;

namespace {

enum SubsidyListWidgets { W_LIST, W_SCROLLBAR };

constexpr Widgets _nested_subsidies_list_widgets{
	COLOUR_BROWN,
	Row{CloseBox{}, Caption{TXT_SUBSIDY_LIST_CAPTION}, ShadeBox{}, StickyBox{}},
	Row{
		Panel{W_LIST, Tip{TXT_SUBSIDY_LIST_TIP}, Rows{5}, Fill{1, 1}},
		Column{VScrollbar{W_SCROLLBAR}, ResizeBox{}},
	},
};

constexpr WindowDesc _subsidies_list_desc{
	.default_width = 500,
	.default_height = 127,
	.cls = WCL_SUBSIDIES_LIST,
	.nwid_parts = _nested_subsidies_list_widgets,
};

/** A line of the list; only those of subsidies lead anywhere. */
struct Line {
	StringID text;
	// Belongs to the game, not to the line. Lines are built for each use and not kept, so the
	// pointer doesn't outlive its subsidy.
	const Subsidy *subsidy = nullptr;
};

TileIndex GetPlace(SourceType type, SourceID index)
{
	// Any type but ST_INDUSTRY is taken for a town, so index has to be valid in the matching pool.
	return type == ST_INDUSTRY ? Industry::Get(index)->location.tile : Town::Get(index)->centre_tile;
}

// Keeps no list of its own: GetLines() builds it anew for counting, measuring, drawing and
// clicking, so a row number has the same meaning in each of them. Only the scrollbar remembers the
// count, which OnInvalidateData() renews.
struct SubsidyListWindow : Window {
	SubsidyListWindow(const WindowDesc &desc, int number)
	{
		this->OnInvalidateData(0);
		this->InitNested(desc, number);
	}

	void OnInvalidateData(int) override { this->vscroll.SetCount(GetLines().size()); }

	void UpdateWidgetSize(int widget, Dimension *size, const Dimension &, Dimension *, Dimension *) override
	{
		if (widget != W_LIST) return;
		MakeRoomFor(size, {4, 2}, TXT_SUBSIDY_LIST_OFFERED);
		MakeRoomFor(size, {4, 2}, TXT_SUBSIDY_LIST_AWARDED);
		/* Wide enough for what is listed when it opens, as players without a mouse can't pull at it. */
		for (const Line &line : GetLines()) {
			if (line.subsidy == nullptr) continue;
			SetParameters(line.subsidy);
			MakeRoomFor(size, {4, 2}, line.text);
		}
	}

	void DrawRow(RowRect r, int, int row) const override
	{
		const Line line = GetLines()[row];
		// Has to come right before the drawing, as the parameters are shared by all texts.
		if (line.subsidy != nullptr) SetParameters(line.subsidy);
		DrawString(r, line.text);
	}

	void OnRowClick(int, int row, int, int) override
	{
		const Subsidy *s = GetLines()[row].subsidy;
		if (s != nullptr) GoToTile(GetPlace(s->src_type, s->src), GetPlace(s->dst_type, s->dst));
	}

private:
	static std::vector<Line> GetLines()
	{
		std::vector<Line> lines;
		const auto add = [&lines](bool awarded, StringID heading, StringID text) {
			lines.push_back({heading});
			// Counted after the heading, so an unchanged size means that the group is empty and
			// gets a line saying so. Without any subsidies the list has five lines: two headings,
			// two such lines and the empty one between the groups.
			const size_t before = lines.size();
			for (const Subsidy *s : Subsidy::Iterate()) {
				if (s->IsAwarded() == awarded) lines.push_back({text, s});
			}
			if (lines.size() == before) lines.push_back({TXT_SUBSIDY_LIST_NONE});
		};
		add(false, TXT_SUBSIDY_LIST_OFFERED, TXT_SUBSIDY_LIST_OFFER);
		lines.push_back({TXT_COMMON_EMPTY});
		add(true, TXT_SUBSIDY_LIST_AWARDED, TXT_SUBSIDY_LIST_AWARD);
		return lines;
	}

	static void SetParameters(const Subsidy *s)
	{
		constexpr int LONGEST_MONTH = 32; // any day of the right month will do
		SetupSubsidyDecodeParam(s, true);
		// The parameters before 7 are left to SetupSubsidyDecodeParam(). For an awarded subsidy
		// the company takes 7 and the date moves on to 8, otherwise the date is 7 itself.
		int next = 7;
		if (s->IsAwarded()) SetDParam(next++, s->awarded);
		// Taking away the day leads to the last day of the previous month. On 15 January with 2
		// months remaining, that is 31 December plus 64 days, which falls in early March.
		SetDParam(next, _date - ConvertDateToYMD(_date).day + s->remaining * LONGEST_MONTH);
	}
};

} // namespace

void ShowSubsidiesList() { AllocateWindowDescFront<SubsidyListWindow>(_subsidies_list_desc, 0); }
