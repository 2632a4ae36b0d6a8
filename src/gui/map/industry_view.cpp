/**
 * The window of an industry.
 *
 * In the scenario editor, and with a cheat, the player sets there what it produces. That changes the world without a
 * command, so it never happens in a network game.
 */
#include <algorithm>
#include <cstdlib>

#include "base/math_func.h"
#include "base/percent.h"
#include "catalogue/texts/common.h"
#include "catalogue/texts/industry.h"
#include "command/clicked.h"
#include "command/outside.h"
#include "company/cheat.h"
#include "gfx/fontcache.h"
#include "gui/map/industry_texts.h"
#include "gui/map/place_window.h"
#include "industry/industry.h"
#include "industry/industrytype.h"
#include "settings/game_mode.h"
#include "text/language.h"
#include "text/strings_func.h"
#include "window/draw.h"
#include "window/query.h"
#include "worldgen/editor.h"

using namespace widgets;

namespace {

// Shows one industry in a PlaceWindow: the base draws the view, the text and the location button,
// while this class supplies the tile through GetPlace and the lines through GetInfo. Where
// production may be changed, arrow buttons are drawn over the info panel, and a click there is
// matched to a row by measuring the same lines again. DrawWidget, OnClick and FindProductionLines
// therefore depend on the order in which GetInfo builds its lines. A new rate comes from an arrow
// at once or from a typed answer later, and both end in SetRate.
enum IndustryViewWidgets {
	// These have to keep the numbers of the base, because PlaceWindow compares widgets with its
	// own constants.
	W_CAPTION = W_PLACE_CAPTION,
	W_VIEW = W_PLACE_VIEW,
	W_INFO = W_PLACE_INFO,
	W_LOCATION = W_PLACE_LOCATION,
};

// The info panel starts at a height of 2, which is what GetInfoHeight gives for no lines; the base
// makes it higher to fit the text.
constexpr Widgets _nested_industry_view_widgets{
	COLOUR_CREAM,
	Row{CloseBox{}, Caption{W_CAPTION, TXT_INDUSTRY_VIEW_CAPTION}, ShadeBox{}, StickyBox{}},
	Panel{Inset{Padding{2}, Viewport{W_VIEW, MinSize{254, 86}, Fill{1, 0}, Resize{1, 1}, Padding{1}}}},
	Panel{W_INFO, MinSize{260, 2}, Fill{1, 0}, Resize{1, 0}},
	Row{
		PushTextButton{W_LOCATION, TXT_COMMON_LOCATION, TXT_INDUSTRY_VIEW_TIP_LOCATION, MinSize{130, 12}},
		Panel{Fill{1, 0}, Resize{1, 0}},
		ResizeBox{},
	},
};

constexpr WindowDesc _industry_view_desc{
	.default_width = 260,
	.default_height = 120,
	.cls = WCL_INDUSTRY_VIEW,
	.flags = WDFL_AUTO_RAISE,
	.nwid_parts = _nested_industry_view_widgets,
};

/* A line of production that can be changed begins with two arrow buttons; pixels from the edge of the panel. */
constexpr int ARROWS = 6;
// A click before this point halves the rate, one from here on doubles it.
constexpr int ARROWS_MIDDLE = ARROWS + SWITCH_WIDTH / 2;
constexpr int ARROWS_END = ARROWS + SWITCH_WIDTH;
constexpr int VALUE = 36;

constexpr int INDENT = 4;
constexpr int GAP = 8;

struct IndustryViewWindow : PlaceWindow {
	IndustryViewWindow(const WindowDesc &desc, int number)
	{
		this->InitNested(desc, number);
		this->ShowPlace(ZOOM_OUT_2X);
	}

	void DrawWidget(const Rect &r, int widget) const override
	{
		// The text comes first, since the buttons are drawn into the same panel, in the space that
		// the indent of the lines leaves free.
		PlaceWindow::DrawWidget(r, widget);
		if (widget != W_INFO || !this->CanEditProduction()) return;

		const Industry *i = this->GetIndustry();
		for (const ProductionLine &line : this->FindProductionLines()) {
			// RowRect takes space from the side where reading begins, so the buttons change sides
			// together with the text.
			RowRect row(r);
			row.TakeStart(ARROWS);
			const int x = row.TakeStart(SWITCH_WIDTH).left;
			const uint8_t rate = i->production_rate[line.slot];
			DrawArrowButtons(x, r.top + line.top, COLOUR_YELLOW,
				line.slot == this->pressed_slot ? this->pressed : ARROWS_RELEASED, rate > 0, rate < UINT8_MAX);
		}
	}

	void OnClick(Point pt, int widget, int click_count) override
	{
		PlaceWindow::OnClick(pt, widget, click_count);
		if (widget != W_INFO || !this->CanEditProduction()) return;

		const Rect r = this->GetWidget<NWidgetBase>(W_INFO)->GetCurrentRect();
		for (const ProductionLine &line : this->FindProductionLines()) {
			// Only the first row of text of a line answers to clicks; where a long line goes on
			// below, the rest of it does nothing.
			const int y = pt.y - r.top - line.top;
			if (y < 0 || y >= GetCharacterHeight(FS_NORMAL)) continue;
			this->ClickProduction(line.slot, RowRect(r).FromStart(pt.x), r.Width());
			return;
		}
	}

	void OnTimeout() override
	{
		// Ends the press that ClickProduction began when it set the timeout flag.
		this->pressed = ARROWS_RELEASED;
		this->SetDirty();
	}

	void OnQueryTextFinished(const std::optional<std::string> &text) override
	{
		// The right to edit is tested again, because the answer comes in a later call than the
		// click that asked for it.
		if (!text.has_value() || text->empty() || !this->CanEditProduction()) return;
		const long units = std::strtol(text->c_str(), nullptr, 10);
		// Division drops what does not fill a whole rate. The clamp has to come before the cast: a
		// rate of 256 would otherwise become 0 instead of 255.
		this->SetRate(this->edited_slot, static_cast<uint8_t>(Clamp<long>(units / UNITS_PER_RATE, 0, UINT8_MAX)));
	}

protected:
	// Looked up by number at each call, so the window keeps no pointer to the industry.
	Industry *GetIndustry() const { return Industry::Get(this->window_number); }
	TileIndex GetPlace() const override { return this->GetIndustry()->location.tile + TileDiffXY(1, 1); }

	std::vector<InfoLine> GetInfo() const override
	{
		const Industry *i = this->GetIndustry();
		std::vector<InfoLine> lines = this->GetAcceptanceInfo();
		// The gap parts production from acceptance, so it is left out when nothing stands above.
		const int gap = lines.empty() ? 0 : GAP;
		const auto suffixes = GetProducedSuffixes(this->Describe(), i->produced_cargo);
		bool first = true;
		for (size_t slot = 0; slot < INDUSTRY_NUM_OUTPUTS; slot++) {
			// Slots may be empty, so a slot number is not a row number. FindProductionLines skips
			// the same slots to stay in step.
			if (i->produced_cargo[slot] == INVALID_CARGO) continue;
			if (first) lines.push_back({GetString(TXT_INDUSTRY_VIEW_PRODUCTION_LAST_MONTH), 0, gap});
			first = false;
			SetDParam(0, i->produced_cargo[slot]);
			SetDParam(1, i->last_month_production[slot]);
			SetDParamComposed(2, suffixes[slot]);
			SetDParam(3, ToPercent(i->last_month_transported_share[slot]));
			// DrawInfo adds INFO_MARGIN to each indent, so it is taken off here to let the text
			// begin exactly at VALUE, where ClickProduction expects it.
			lines.push_back({GetString(TXT_INDUSTRY_VIEW_PRODUCTION_ROW),
				this->CanEditProduction() ? VALUE - INFO_MARGIN : INDENT});
		}
		// This text stays behind the production lines; in front of them it would shift the rows
		// that FindProductionLines counts.
		const std::string more = GetAddonText(CBID_INDUSTRY_WINDOW_MORE_TEXT, this->Describe());
		if (!more.empty()) lines.push_back({more, 0, GAP});
		return lines;
	}

private:
	IndustryToDescribe Describe() const { return {CST_VIEW, this->GetIndustry()->type, this->GetIndustry()}; }

	/** What the industry takes; where an add-on decides when it is used, what waits. */
	std::vector<InfoLine> GetAcceptanceInfo() const
	{
		const Industry *i = this->GetIndustry();
		const auto is_empty = [](CargoID cargo) { return cargo == INVALID_CARGO; };
		if (std::ranges::all_of(i->accepted_cargo, is_empty)) return {};
		const FromAddon<> &addon = GetIndustrySpec(i->type)->addon;
		// Without an answer to either callback one line names all accepted cargo; otherwise there
		// is a title and a row for each cargo with the amount that waits.
		if (!addon.Answers(CBID_INDUSTRY_PRODUCTION_CARGO_ARRIVAL) &&
			!addon.Answers(CBID_INDUSTRY_PRODUCTION_256_TICKS)) {
			return {{GetAcceptedLine(this->Describe(), i->accepted_cargo)}};
		}

		std::vector<InfoLine> lines{{GetString(TXT_INDUSTRY_VIEW_WAITING)}};
		const auto suffixes = GetAcceptedSuffixes(this->Describe(), i->accepted_cargo);
		for (size_t slot = 0; slot < INDUSTRY_NUM_INPUTS; slot++) {
			if (i->accepted_cargo[slot] == INVALID_CARGO) continue;
			SetDParam(0, i->accepted_cargo[slot]);
			SetDParam(1, i->incoming_waiting[slot]);
			SetDParamComposed(2, suffixes[slot]);
			lines.push_back({GetString(TXT_INDUSTRY_VIEW_WAITING_ROW), INDENT});
		}
		return lines;
	}

	/* Changing the production. */

	/** Only what is made of nothing, and what banks take from each other. */
	bool CanEditProduction() const
	{
		constexpr CargoID VALUABLES = 10;
		if (_networking || (_game_mode != GM_EDITOR && !_cheats.setup_production.value)) return false;
		// Only the first input slot is looked at. With another cargo in it the lines have no
		// arrows and clicks on them change nothing.
		const CargoID accepted = this->GetIndustry()->accepted_cargo[0];
		return accepted == INVALID_CARGO || accepted == VALUABLES;
	}

	struct ProductionLine {
		int slot;
		int top; ///< in the panel
	};
	/** They follow what is accepted and their title. */
	std::vector<ProductionLine> FindProductionLines() const
	{
		const Industry *i = this->GetIndustry();
		const std::vector<InfoLine> info = this->GetInfo();
		size_t line = this->GetAcceptanceInfo().size() + 1;
		std::vector<ProductionLine> found;
		for (int slot = 0; slot < static_cast<int>(INDUSTRY_NUM_OUTPUTS); slot++) {
			if (i->produced_cargo[slot] == INVALID_CARGO) continue;
			found.push_back({slot, GetInfoLineTop(info, line++, this->GetWidget<NWidgetBase>(W_INFO)->current_width)});
		}
		return found;
	}

	/** `x` is counted from the side where the line begins. */
	void ClickProduction(int slot, int x, int width)
	{
		constexpr uint16_t MAX_DIGITS = 10;
		constexpr uint16_t QUERY_WIDTH = 100;
		const int rate = this->GetIndustry()->production_rate[slot];
		if (x >= ARROWS && x < ARROWS_END) {
			const bool less = x < ARROWS_MIDDLE;
			// Doubling starts from at least 1, or a rate of 0 could never rise: 0 becomes 1, 100
			// becomes 200 and 200 stops at 255. Halving rounds down, so 1 becomes 0.
			const int changed = less ? rate / 2 : Clamp(rate * 2, 1, UINT8_MAX);
			if (changed == rate) return;
			this->SetRate(slot, static_cast<uint8_t>(changed));
			this->pressed_slot = slot;
			// `less` means the button nearer to where the line begins, which is the right one in
			// languages read from right to left.
			this->pressed = less != IsRightToLeft() ? ARROWS_LEFT_PRESSED : ARROWS_RIGHT_PRESSED;
			this->flags |= WFL_TIMEOUT_MASK; // it rises again in a moment
		} else if (x >= VALUE && x <= width - 4) {
			// Remembered for OnQueryTextFinished, which is told the text but not the slot.
			this->edited_slot = slot;
			SetDParam(0, rate * UNITS_PER_RATE);
			ShowQueryString(
				TXT_COMMON_PLAIN_NUMBER, TXT_INDUSTRY_VIEW_QUERY_PRODUCTION_CAPTION, MAX_DIGITS, QUERY_WIDTH, this);
		}
	}

	void SetRate(int slot, uint8_t rate)
	{
		SetProductionRate(this->GetIndustry(), slot, rate);
		this->SetDirty();
	}

	int edited_slot = 0; ///< whose production is being typed
	// Has a meaning only while `pressed` is not ARROWS_RELEASED.
	int pressed_slot = 0;
	ArrowButtons pressed = ARROWS_RELEASED;
};

} // namespace

void ShowIndustryViewWindow(IndustryID industry)
{
	AllocateWindowDescFront<IndustryViewWindow>(_industry_view_desc, industry);
}
