/** The window of a town's local authority: what it thinks of the companies, and what it does for money. */
#include <algorithm>
#include <vector>

#include "base/bitmath_func.h"
#include "catalogue/sprites.h"
#include "catalogue/texts/common.h"
#include "catalogue/texts/error.h"
#include "catalogue/texts/town.h"
#include "command/acting.h"
#include "command/command_func.h"
#include "company/company_base.h"
#include "company/company_func.h"
#include "gfx/fontcache.h"
#include "gfx/gfx_func.h"
#include "gui/map/place_window.h"
#include "gui/map/town_gui.h"
#include "text/strings_func.h"
#include "town/town.h"
#include "town/town_cmd.h"
#include "window/draw.h"

using namespace widgets;

namespace {

// Shows how a town rates the companies and lets the player choose and order one of the actions
// that it offers. Each paint asks anew which actions are on offer, drops a choice that is no
// longer among them and grows the window if the ratings need more lines. Drawing and clicks then
// go by that list and that choice, and the order itself is sent as a command. As offers can change
// with no click at all, the window is also painted again from time to time.
enum TownAuthorityWidgets {
	W_CAPTION,
	W_RATINGS,
	W_ACTIONS,
	W_SCROLLBAR,
	W_DESCRIPTION,
	W_DO,
};

constexpr Widgets _nested_town_authority_widgets{
	COLOUR_BROWN,
	Row{CloseBox{}, Caption{W_CAPTION, TXT_TOWN_AUTHORITY_CAPTION}, ShadeBox{}, StickyBox{}},
	Panel{W_RATINGS, MinSize{317, 92}, Resize{1, 1}},
	Row{
		Panel{W_ACTIONS, Tip{TXT_TOWN_AUTHORITY_TIP_ACTIONS}, Rows{5}, MinSize{305, 0}, Resize{1, 0}},
		VScrollbar{W_SCROLLBAR},
	},
	Panel{W_DESCRIPTION, MinSize{317, 52}, Resize{1, 0}},
	Row{
		PushTextButton{
			W_DO, TXT_TOWN_AUTHORITY_BUTTON_DO, TXT_TOWN_AUTHORITY_TIP_DO, MinSize{317, 12}, Fill{1, 0}, Resize{1, 0}},
		ResizeBox{},
	},
};

constexpr WindowDesc _town_authority_desc{
	.default_width = 317,
	.default_height = 222,
	.cls = WCL_TOWN_AUTHORITY,
	.flags = WDFL_AUTO_RAISE,
	.nwid_parts = _nested_town_authority_widgets,
};

// Actions are counted from 0, so this can't be one of them.
constexpr int NO_ACTION = -1;
// Counts the title too. With few companies the panel keeps this height, so the window needn't grow
// for each new one.
constexpr int LEAST_RATING_ROWS = 9;
/* Before the name of a company: */
constexpr int ICON_WIDTH = 15;
constexpr int DOT_WIDTH = 9; ///< for the exclusive right

struct TownAuthorityWindow : Window {
	TownAuthorityWindow(const WindowDesc &desc, int number) { this->InitNested(desc, number); }

	void SetStringParameters(int widget) const override
	{
		if (widget == W_CAPTION) SetDParam(0, this->window_number);
	}

	void UpdateWidgetSize(int widget, Dimension *size, const Dimension &, Dimension *, Dimension *resize) override
	{
		const uint32_t line_height = GetCharacterHeight(FS_NORMAL);
		switch (widget) {
			case W_RATINGS:
				// The panel grows by whole lines of text.
				resize->height = line_height;
				size->height = this->GetRatingsHeight();
				this->MakeRoomForRatings(size);
				break;
			case W_ACTIONS:
				MakeRoomFor(size, {4, 2}, {TXT_TOWN_ACTIONS, TXT_TOWN_ACTIONS_NONE});
				for (int action = 0; action < TOWN_ACTION_END; action++) {
					// The texts must follow each other in the order of the actions, as the number
					// of an action is added to the first one, here and wherever else actions are
					// named.
					MakeRoomFor(size, {4, 2}, TXT_TOWN_ACTION_CAMPAIGN_SMALL + action);
				}
				break;
			case W_DESCRIPTION: {
				// The texts are wrapped to the width that the panel has so far: 317 by 52 pixels
				// leave 313 by 50 inside the margins.
				const Dimension inside{size->width - 4, size->height - 2};
				Dimension needed = inside;
				for (int action = 0; action < TOWN_ACTION_END; action++) {
					// Must be set before the text is measured, since the cost is a part of it.
					SetDParam(0, GetTownActionCost(action));
					const StringID text = TXT_TOWN_ACTION_CAMPAIGN_SMALL_INFO + action;
					// Takes the largest of all descriptions, so the panel fits whichever action is
					// chosen later.
					needed = maxdim(needed, GetStringMultiLineBoundingBox(text, inside));
				}
				*size = {needed.width + 4, needed.height + 2};
				break;
			}
			default: break;
		}
	}

	void OnPaint() override
	{
		this->offered.clear();
		for (const int action : SetBits(GetMaskOfTownActions(nullptr, _local_company, this->GetTown()))) {
			this->offered.push_back(action);
		}
		// One row more than there are actions, as the title takes row 0.
		this->vscroll.SetCount(1 + static_cast<int>(this->offered.size()));
		// Actions that were on offer at the last paint may not be now. Without this the button
		// would stay enabled for a choice that the list no longer shows.
		if (std::ranges::find(this->offered, this->action) == this->offered.end()) this->action = NO_ACTION;
		this->SetWidgetDisabledState(W_DO, this->action == NO_ACTION);

		const int missing = this->GetRatingsHeight() - this->GetWidget<NWidgetBase>(W_RATINGS)->current_height;
		// Only makes the window larger; room that is no longer needed stays. It comes before the
		// drawing, so that the ratings find their lines.
		if (!this->IsShaded() && missing > 0) GrowWindow(this, missing);
		this->DrawWidgets();
	}

	void DrawWidget(const Rect &r, int widget) const override
	{
		switch (widget) {
			case W_RATINGS: this->DrawRatings(r); break;
			case W_DESCRIPTION:
				// Without a choice the panel stays blank; -1 must not be used to look up a cost or
				// a text.
				if (this->action == NO_ACTION) break;
				SetDParam(0, GetTownActionCost(this->action));
				DrawStringMultiLine(r.left + 2, r.right - 2, r.top + 1, r.bottom - 1,
					TXT_TOWN_ACTION_CAMPAIGN_SMALL_INFO + this->action, TC_WHITE);
				break;
			default: break;
		}
	}

	/** The first row is the title. */
	void DrawRow(RowRect r, int, int row) const override
	{
		if (row == 0) {
			DrawString(r, this->offered.empty() ? TXT_TOWN_ACTIONS_NONE : TXT_TOWN_ACTIONS, TC_WHITE);
		} else {
			const int shown = this->offered[row - 1];
			DrawString(r, TXT_TOWN_ACTION_CAMPAIGN_SMALL + shown, shown == this->action ? TC_WHITE : TC_ORANGE);
		}
	}

	void OnRowClick(int, int row, int click_count, int) override
	{
		if (row == 0) return;
		// Goes by the list of the last paint, which is the one the player saw.
		this->action = this->offered[row - 1];
		this->SetDirty();
		// A double click carries the action out at once. The choice has been stored above, so Do
		// finds a real action.
		if (click_count > 1) this->Do();
	}

	void OnClick(Point, int widget, int) override
	{
		// OnPaint disables this button while nothing is chosen, and Do counts on that, as it sends
		// the number unchecked.
		if (widget == W_DO) this->Do();
	}

	/** The company's money may have changed. */
	void OnHundredthTick() override { this->SetDirty(); }

private:
	const Town *GetTown() const { return Town::Get(this->window_number); }

	void Do() const
	{
		const Town *t = this->GetTown();
		const TownActionToTake wish{t->index, static_cast<uint32_t>(this->action)};
		DoCommandP(t->centre_tile, wish, CMD_DO_TOWN_ACTION | CMD_MSG(TXT_ERROR_CANT_DO_TOWN_ACTION));
	}

	/** Companies that have done something here, or have bought the right to be the only one. */
	std::vector<CompanyID> GetRatedCompanies() const
	{
		const Town *t = this->GetTown();
		std::vector<CompanyID> companies;
		for (const Company *c : Company::Iterate()) {
			// The right can belong to a company that has no rating here, so both are asked; a
			// company to which both apply is still listed once.
			if (HasBit(t->rated_companies, c->index) || t->exclusive_company == c->index) companies.push_back(c->index);
		}
		return companies;
	}

	int GetRatingsHeight() const
	{
		const bool tells_of_rights = this->GetTown()->exclusive_company != INVALID_COMPANY;
		// The title, the companies and, if somebody holds the right, one line about it. Three
		// companies and the right make 5 rows, which are raised to 9; ten companies and the right
		// make 12.
		const int rows = 1 + static_cast<int>(this->GetRatedCompanies().size()) + tells_of_rights;
		return std::max(rows, LEAST_RATING_ROWS) * GetCharacterHeight(FS_NORMAL) + 2;
	}

	/** Whatever the town will think of them. */
	void MakeRoomForRatings(Dimension *size) const
	{
		// Both icons and 6 pixels for the gaps and margins: 30 in all.
		constexpr uint32_t ICONS = ICON_WIDTH + DOT_WIDTH + 6;
		MakeRoomFor(size, {ICONS, 0}, TXT_TOWN_AUTHORITY_EXCLUSIVE);
		// Counts both ends, and expects the texts between the worst and the best to follow each
		// other without a gap.
		const int ratings = TXT_TOWN_RATING_BEST - TXT_TOWN_RATING_WORST + 1;
		// The widest rating is measured by itself and added to each name below, where the rating
		// is left empty. So the width suffices for any rating that a company may get later.
		const uint32_t beside_name = ICONS + MeasureTexts(TXT_TOWN_RATING_WORST, ratings).width;
		for (const CompanyID company : this->GetRatedCompanies()) {
			SetDParam(0, company);
			SetDParam(1, company);
			SetDParam(2, TXT_COMMON_EMPTY);
			MakeRoomFor(size, {beside_name, 0}, TXT_TOWN_AUTHORITY_RATING);
		}
	}

	void DrawRatings(const Rect &r) const
	{
		constexpr int ICON_HEIGHT = 10;
		const int line_height = GetCharacterHeight(FS_NORMAL);
		const Town *t = this->GetTown();
		RowRect row({r.left + 2, r.top + 1, r.right - 2, r.top + line_height});
		DrawString(row, TXT_TOWN_AUTHORITY_RATINGS, TC_WHITE);

		/* Goes on to the next row, with its icons; what is told there has room behind them. */
		const auto begin_row = [&](CompanyID company, bool is_exclusive) {
			// Moves the row that is captured by reference, so each call goes one line further down
			// and must be made just once for each line.
			row.top += line_height;
			row.bottom += line_height;
			const int icon_y = row.top + (line_height - ICON_HEIGHT) / 2;
			RowRect rest = row;
			// The room for both icons is taken even if neither is drawn, so that all texts begin
			// at the same place.
			const Rect icon = rest.TakeStart(ICON_WIDTH, 1);
			const Rect dot = rest.TakeStart(DOT_WIDTH, 1);
			// The line about the right itself belongs to no company and has only the dot.
			if (company != INVALID_COMPANY) DrawCompanyIcon(company, icon.left, icon_y);
			if (is_exclusive) DrawSprite(SPR_COLOUR_DOT, SPR_MAP_COMPANY + COLOUR_RED, dot.left, icon_y);
			return rest;
		};
		for (const CompanyID company : this->GetRatedCompanies()) {
			const RowRect rest = begin_row(company, company == t->exclusive_company);
			SetDParam(0, company);
			SetDParam(1, company);
			// The step is added to the worst text, so it has to stay within the texts that
			// MakeRoomForRatings measures.
			SetDParam(2, TXT_TOWN_RATING_WORST + GetRatingStep(t->ratings[company]));
			DrawString(rest, TXT_TOWN_AUTHORITY_RATING, TC_BLACK);
		}
		if (t->exclusive_company != INVALID_COMPANY) {
			// This is the line that `tells_of_rights` adds in GetRatingsHeight; the two conditions
			// must stay alike, or the panel would be a line too short.
			DrawString(begin_row(INVALID_COMPANY, true), TXT_TOWN_AUTHORITY_EXCLUSIVE, TC_WHITE);
		}
	}

	std::vector<int> offered; ///< what the town would do for the player now
	int action = NO_ACTION;   ///< the chosen one
};

} // namespace

void ShowTownAuthorityWindow(TownID town) { AllocateWindowDescFront<TownAuthorityWindow>(_town_authority_desc, town); }
