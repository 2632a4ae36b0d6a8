/** Which buttons are shown, and how they share the width of the screen. */
#include "gui/main/toolbar_layout.h"

#include <algorithm>
#include <array>

#include "gfx/gfx_func.h"
#include "window/window.h"

// GetShown treats this first value like TB_UPPER, since it tests for TB_LOWER alone.
ToolbarMode _toolbar_mode = TB_NORMAL;

namespace {

/* Palette entries of the ground between the buttons. */
constexpr int GROUND = 0xB2;
constexpr int GROUND_PATTERN = 0xB4;

bool IsButton(const NWidgetBase &widget)
{
	const WidgetType type = WithoutPush(widget.type);
	return type == WGT_IMAGE_BTN || type == WGT_IMAGE_TWIN_BTN;
}

bool IsSpacer(const NWidgetBase &widget) { return widget.type == WGT_SPACER; }

/** What is shown of a toolbar that hasn't room for all. */
struct Halves {
	std::initializer_list<ToolbarWidgets> upper;
	std::initializer_list<ToolbarWidgets> lower;

	// The span doesn't own its elements. It may outlive this call because the tables of halves are
	// static, and so are the lists behind them.
	std::span<const ToolbarWidgets> GetShown() const { return _toolbar_mode == TB_LOWER ? this->lower : this->upper; }
};

} // namespace

// Gathers what the layout needs later: the widest button, the number of spacers, and the widgets
// in their order. All of it is reset first, since the totals would otherwise add up when this runs
// again.
void NWidgetToolbarContainer::SetupSmallestSize(Window *w)
{
	this->fill_x = this->resize_x = 1;
	this->fill_y = this->resize_y = 0;
	this->button_width = this->smallest_height = 0;
	this->spacer_total = 0;
	this->all.clear();

	for (const auto &child : this->children) {
		child->SetupSmallestSize(w);
		this->smallest_height =
			std::max(this->smallest_height, child->smallest_height + child->padding_top + child->padding_bottom);
		if (IsButton(*child)) {
			this->button_width =
				std::max(this->button_width, child->smallest_width + child->padding_left + child->padding_right);
		}
		if (IsSpacer(*child)) {
			this->spacer_total++;
			continue;
		}
		const int index = static_cast<const NWidgetCore &>(*child).index;
		if (index != WTB_SWITCH) this->all.push_back(static_cast<ToolbarWidgets>(index));
	}
	/* The row takes whatever width the window gets. */
	this->smallest_width = this->button_width;
}

// First gives every numbered widget a width of 0, then places those of the arrangement from left
// to right. The width goes to the buttons up to the size of the widest, and what remains goes to
// the gaps.
void NWidgetToolbarContainer::AssignSizePosition(
	SizingType sizing, uint32_t x, uint32_t y, uint32_t given_width, uint32_t given_height, bool rtl)
{
	this->StoreSizePosition(sizing, x, y, given_width, given_height);

	// Only the places of widgets in this row are filled in, so an arrangement may name no others.
	std::array<size_t, TOOLBAR_WIDGETS> place_of; // in `children`, by widget number
	std::array<uint32_t, TOOLBAR_WIDGETS> panel_width;
	for (size_t i = 0; i < this->children.size(); i++) {
		if (IsSpacer(*this->children[i])) continue;
		auto &widget = static_cast<NWidgetCore &>(*this->children[i]);
		place_of[widget.index] = i;
		panel_width[widget.index] = widget.smallest_width;
		widget.current_width = 0;
	}

	const ToolbarArrangement shown = this->GetButtonArrangement(given_width);
	// Ten buttons of at most 22 pixels take all of a width of 200; of 300 they take 220 and leave
	// 80 for the gaps.
	uint32_t button_space = std::min(shown.width, shown.buttons * this->button_width);
	uint32_t spacer_space = shown.width - button_space;
	unsigned buttons_left = shown.buttons;
	unsigned gaps_left = shown.gaps;
	uint32_t position = 0;

	const auto place = [&](ToolbarWidgets index) {
		if (index == shown.left_out) return;
		const size_t at = place_of[index];
		NWidgetBase &child = *this->children[at];
		// Placed last is the child before, at - 1, or from right to left the one after, at + 1.
		const size_t before = at - 1 + 2 * rtl; // its neighbour placed last; wraps round where there is none
		if (spacer_space > 0 && gaps_left > 0 && before < this->children.size() && IsSpacer(*this->children[before])) {
			// Dividing by the gaps still left uses up the remainder: 10 pixels among three gaps
			// give 3, 3 and 4.
			const uint32_t gap = spacer_space / gaps_left--;
			spacer_space -= gap;
			position += gap;
		}

		uint32_t width = panel_width[index];
		if (IsButton(child)) {
			// Shared out like the gaps. Each button takes one from `buttons_left`, so the
			// arrangement must count exactly the buttons that it shows; with too low a count this
			// would divide by zero.
			width = button_space / buttons_left--;
			button_space -= width;
		}
		child.AssignSizePosition(sizing, x + position, y, width, this->current_height, rtl);
		position += width;
	};
	if (rtl) {
		// Positions still grow from the left, so walking backwards puts the first widget at the
		// right end.
		std::for_each(shown.widgets.rbegin(), shown.widgets.rend(), place);
	} else {
		std::for_each(shown.widgets.begin(), shown.widgets.end(), place);
	}
}

void NWidgetToolbarContainer::Draw(const Window *w)
{
	const Rect r = this->GetCurrentRect();
	GfxFillRect(r.left, r.top, r.right, r.bottom, GROUND);
	GfxFillRect(r.left, r.top, r.right, r.bottom, GROUND_PATTERN, FILL_CHECKER);
	for (const auto &child : this->children) child->Draw(w);
}

/* The game's toolbar. */

ToolbarArrangement NWidgetMainToolbarContainer::GetButtonArrangement(uint32_t width) const
{
	// The table has one row for each count from 14 to 19, and both halves of a row have that many
	// buttons. Each half ends with WTB_SWITCH, so that the player can get to the other.
	constexpr unsigned SMALLEST_ARRANGEMENT = 14;
	constexpr unsigned BIGGEST_ARRANGEMENT = 19;

#define VEHICLES WTB_TRAINS, WTB_ROAD_VEHICLES, WTB_SHIPS, WTB_AIRCRAFT
#define ZOOM WTB_ZOOM_IN, WTB_ZOOM_OUT
#define BUILDING WTB_RAIL, WTB_ROAD, WTB_WATER, WTB_AIR, WTB_LANDSCAPING
	/* For as many buttons. */
	static constexpr Halves arrangements[] = {
		{{WTB_PAUSE, WTB_FAST_FORWARD, VEHICLES, ZOOM, BUILDING, WTB_SWITCH},
			{WTB_SETTINGS, WTB_SAVE, WTB_MAP, WTB_TOWNS, WTB_SUBSIDIES, WTB_STATIONS, WTB_FINANCES, WTB_COMPANIES,
				WTB_GRAPHS, WTB_INDUSTRIES, WTB_MUSIC, WTB_MESSAGES, WTB_HELP, WTB_SWITCH}},
		{{WTB_PAUSE, WTB_FAST_FORWARD, WTB_MAP, VEHICLES, BUILDING, ZOOM, WTB_SWITCH},
			{WTB_PAUSE, WTB_SETTINGS, WTB_MAP, WTB_SAVE, WTB_TOWNS, WTB_SUBSIDIES, WTB_STATIONS, WTB_FINANCES,
				WTB_COMPANIES, WTB_GRAPHS, WTB_INDUSTRIES, WTB_MUSIC, WTB_MESSAGES, WTB_HELP, WTB_SWITCH}},
		{{WTB_PAUSE, WTB_FAST_FORWARD, WTB_SETTINGS, WTB_MAP, VEHICLES, BUILDING, ZOOM, WTB_SWITCH},
			{WTB_PAUSE, WTB_FAST_FORWARD, WTB_SAVE, WTB_TOWNS, WTB_SUBSIDIES, WTB_STATIONS, WTB_FINANCES, WTB_COMPANIES,
				WTB_GRAPHS, WTB_INDUSTRIES, WTB_MUSIC, WTB_MESSAGES, WTB_HELP, ZOOM, WTB_SWITCH}},
		{{WTB_PAUSE, WTB_FAST_FORWARD, WTB_SETTINGS, WTB_MAP, WTB_SUBSIDIES, VEHICLES, BUILDING, ZOOM, WTB_SWITCH},
			{WTB_PAUSE, WTB_FAST_FORWARD, WTB_SAVE, WTB_MAP, WTB_SUBSIDIES, WTB_TOWNS, WTB_STATIONS, WTB_FINANCES,
				WTB_COMPANIES, WTB_GRAPHS, WTB_INDUSTRIES, WTB_MUSIC, WTB_MESSAGES, WTB_HELP, ZOOM, WTB_SWITCH}},
		{{WTB_PAUSE, WTB_FAST_FORWARD, WTB_SETTINGS, WTB_MAP, WTB_TOWNS, WTB_SUBSIDIES, WTB_STATIONS, WTB_FINANCES,
			 WTB_COMPANIES, WTB_INDUSTRIES, BUILDING, ZOOM, WTB_SWITCH},
			{WTB_PAUSE, WTB_FAST_FORWARD, WTB_SAVE, WTB_MAP, WTB_TOWNS, WTB_SUBSIDIES, WTB_STATIONS, WTB_GRAPHS,
				VEHICLES, WTB_MUSIC, WTB_MESSAGES, WTB_HELP, ZOOM, WTB_SWITCH}},
		{{WTB_PAUSE, WTB_FAST_FORWARD, WTB_SETTINGS, WTB_MAP, WTB_TOWNS, WTB_SUBSIDIES, VEHICLES, BUILDING, WTB_MUSIC,
			 ZOOM, WTB_SWITCH},
			{WTB_PAUSE, WTB_FAST_FORWARD, WTB_SAVE, WTB_MAP, WTB_STATIONS, WTB_FINANCES, WTB_COMPANIES, WTB_GRAPHS,
				WTB_INDUSTRIES, WTB_MESSAGES, BUILDING, WTB_HELP, ZOOM, WTB_SWITCH}},
	};
#undef VEHICLES
#undef ZOOM
#undef BUILDING

	// Rounded up, so the buttons fill the row and may be a little narrower than the widest: a
	// width of 300 with 22 for each gives 321 / 22 = 14 buttons. SetupSmallestSize must have
	// measured a button before, or this divides by zero.
	const unsigned room = (width + this->button_width - 1) / this->button_width;
	// Above 19 all are shown, from 419 pixels on in that example. Below 14 the smallest
	// arrangement stays and its buttons get narrower.
	const std::span<const ToolbarWidgets> shown =
		room > BIGGEST_ARRANGEMENT
			? std::span<const ToolbarWidgets>(this->all)
			: arrangements[std::max(room, SMALLEST_ARRANGEMENT) - SMALLEST_ARRANGEMENT].GetShown();
	return {shown, static_cast<unsigned>(shown.size()), this->spacer_total, width};
}

/* The toolbar of the scenario editor. */

void NWidgetScenarioToolbarContainer::SetupSmallestSize(Window *w)
{
	// Must come first, because it measures the children whose widths are read below.
	NWidgetToolbarContainer::SetupSmallestSize(w);
	this->name_width = w->GetWidget<NWidgetBase>(WSC_NAME_PANEL)->smallest_width;
	this->date_width = w->GetWidget<NWidgetBase>(WSC_DATE_PANEL)->smallest_width;
}

// Wide rows show everything, narrow ones a half, and those in between everything but the name
// panel. Panels keep their own width, so it is taken off before the buttons share the rest.
ToolbarArrangement NWidgetScenarioToolbarContainer::GetButtonArrangement(uint32_t width) const
{
	static constexpr Halves HALVES{{WSC_DATE_PANEL, WSC_MAP, WSC_LAND, WSC_TOWNS, WSC_INDUSTRIES, WSC_ROADS, WSC_WATER,
									   WSC_TREES, WSC_SIGN, WTB_SWITCH},
		{WTB_PAUSE, WTB_FAST_FORWARD, WTB_SETTINGS, WSC_SAVE, WSC_DATE_PANEL, WTB_ZOOM_IN, WTB_ZOOM_OUT, WTB_MUSIC,
			WTB_HELP, WTB_SWITCH}};
	const unsigned all_buttons = static_cast<unsigned>(this->all.size()) - 2; // the others are panels
	const unsigned half_buttons = static_cast<unsigned>(HALVES.GetShown().size()) - 1;

	const uint32_t panels = this->name_width + this->date_width;
	if (width >= all_buttons * this->button_width + panels) {
		return {this->all, all_buttons, this->spacer_total, width - panels};
	}
	// Stops at 0 for a row narrower than the date panel, where the unsigned difference would wrap
	// round.
	const uint32_t rest = width - std::min(width, this->date_width);
	if (rest <= half_buttons * this->button_width) return {HALVES.GetShown(), half_buttons, 0, rest};
	// `place` passes over the name panel before it looks for a spacer, so one gap less is counted.
	return {this->all, all_buttons, this->spacer_total - 1, rest, WSC_NAME_PANEL};
}
