/** Which buttons are shown, and how they share the width of the screen. */
#include "gui/main/toolbar_layout.h"

#include <algorithm>
#include <array>

#include "gfx/gfx_func.h"
#include "gui/main/toolbar_widgets.h"
#include "window/window.h"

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

/** The half of a table that is shown now; the halves are equally long. */
std::span<const uint8_t> ShownHalf(std::span<const uint8_t> halves)
{
	const size_t half = halves.size() / 2;
	return halves.subspan(_toolbar_mode == TB_LOWER ? half : 0, half);
}

} // namespace

void NWidgetToolbarContainer::SetupSmallestSize(Window *w)
{
	this->fill_x = this->resize_x = 1;
	this->fill_y = this->resize_y = 0;
	this->button_width = this->smallest_height = 0;
	this->spacer_total = 0;

	for (const auto &child : this->children) {
		child->SetupSmallestSize(w);
		this->smallest_height =
			std::max(this->smallest_height, child->smallest_height + child->padding_top + child->padding_bottom);
		if (IsButton(*child)) {
			this->button_width =
				std::max(this->button_width, child->smallest_width + child->padding_left + child->padding_right);
		} else if (IsSpacer(*child)) {
			this->spacer_total++;
		}
	}
	/* The row takes whatever width the window gets. */
	this->smallest_width = this->button_width;
}

void NWidgetToolbarContainer::AssignSizePosition(
	SizingType sizing, uint32_t x, uint32_t y, uint32_t given_width, uint32_t given_height, bool rtl)
{
	this->StoreSizePosition(sizing, x, y, given_width, given_height);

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
	uint32_t button_space = std::min(shown.width, shown.buttons * this->button_width);
	uint32_t spacer_space = shown.width - button_space;
	unsigned buttons_left = shown.buttons;
	unsigned gaps_left = shown.gaps;
	uint32_t position = 0;

	const auto place = [&](uint8_t index) {
		const size_t at = place_of[index];
		NWidgetBase &child = *this->children[at];
		const size_t before = rtl ? at + 1 : at - 1; // wraps round where there is none
		if (spacer_space > 0 && gaps_left > 0 && before < this->children.size() && IsSpacer(*this->children[before])) {
			const uint32_t gap = spacer_space / gaps_left--;
			spacer_space -= gap;
			position += gap;
		}

		uint32_t width = panel_width[index];
		if (IsButton(child)) {
			width = button_space / buttons_left--;
			button_space -= width;
		}
		child.AssignSizePosition(sizing, x + position, y, width, this->current_height, rtl);
		position += width;
	};
	if (rtl) {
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
	constexpr unsigned SMALLEST_ARRANGEMENT = 14;
	constexpr unsigned BIGGEST_ARRANGEMENT = 19;

	/* Two halves each, for as many buttons. */
	/* clang-format off */
	static constexpr uint8_t arrange14[] = {
		0, 1, 13, 14, 15, 16, 17, 18, 19, 20, 21, 22, 23, 27,
		2, 3, 4, 5, 6, 7, 8, 9, 10, 12, 24, 25, 26, 27,
	};
	static constexpr uint8_t arrange15[] = {
		0, 1, 4, 13, 14, 15, 16, 19, 20, 21, 22, 23, 17, 18, 27,
		0, 2, 4, 3, 5, 6, 7, 8, 9, 10, 12, 24, 25, 26, 27,
	};
	static constexpr uint8_t arrange16[] = {
		0, 1, 2, 4, 13, 14, 15, 16, 19, 20, 21, 22, 23, 17, 18, 27,
		0, 1, 3, 5, 6, 7, 8, 9, 10, 12, 24, 25, 26, 17, 18, 27,
	};
	static constexpr uint8_t arrange17[] = {
		0, 1, 2, 4, 6, 13, 14, 15, 16, 19, 20, 21, 22, 23, 17, 18, 27,
		0, 1, 3, 4, 6, 5, 7, 8, 9, 10, 12, 24, 25, 26, 17, 18, 27,
	};
	static constexpr uint8_t arrange18[] = {
		0, 1, 2, 4, 5, 6, 7, 8, 9, 12, 19, 20, 21, 22, 23, 17, 18, 27,
		0, 1, 3, 4, 5, 6, 7, 10, 13, 14, 15, 16, 24, 25, 26, 17, 18, 27,
	};
	static constexpr uint8_t arrange19[] = {
		0, 1, 2, 4, 5, 6, 13, 14, 15, 16, 19, 20, 21, 22, 23, 24, 17, 18, 27,
		0, 1, 3, 4, 7, 8, 9, 10, 12, 25, 19, 20, 21, 22, 23, 26, 17, 18, 27,
	};
	static constexpr uint8_t arrange_all[] = {
		0, 1, 2, 3, 4, 5, 6, 7, 8, 9, 10, 11, 12, 13, 14, 15, 16, 17, 18, 19, 20, 21, 22, 23, 24, 25, 26,
	};
	/* clang-format on */
	static constexpr std::span<const uint8_t> arrangements[] = {
		arrange14, arrange15, arrange16, arrange17, arrange18, arrange19};

	const unsigned buttons = (width + this->button_width - 1) / this->button_width;
	if (buttons > BIGGEST_ARRANGEMENT) return {arrange_all, std::size(arrange_all), this->spacer_total, width};

	const unsigned shown = std::max(buttons, SMALLEST_ARRANGEMENT);
	return {ShownHalf(arrangements[shown - SMALLEST_ARRANGEMENT]), shown, this->spacer_total, width};
}

/* The toolbar of the scenario editor. */

void NWidgetScenarioToolbarContainer::SetupSmallestSize(Window *w)
{
	NWidgetToolbarContainer::SetupSmallestSize(w);
	this->name_width = w->GetWidget<NWidgetBase>(WSC_NAME_PANEL)->smallest_width;
	this->date_width = w->GetWidget<NWidgetBase>(WSC_DATE_PANEL)->smallest_width;
}

ToolbarArrangement NWidgetScenarioToolbarContainer::GetButtonArrangement(uint32_t width) const
{
	/* clang-format off */
	static constexpr uint8_t arrange_all[] = {
		0, 1, 2, 3, 4, 18, 8, 9, 10, 11, 12, 13, 14, 15, 16, 17, 24, 26,
	};
	static constexpr uint8_t arrange_nopanel[] = {
		0, 1, 2, 3, 18, 8, 9, 10, 11, 12, 13, 14, 15, 16, 17, 24, 26,
	};
	static constexpr uint8_t arrange_switch[] = {
		18, 8, 11, 12, 13, 14, 15, 16, 17, 27,
		0, 1, 2, 3, 18, 9, 10, 24, 26, 27,
	};
	/* clang-format on */
	constexpr unsigned ALL_BUTTONS = std::size(arrange_all) - 2;
	constexpr unsigned HALF_BUTTONS = std::size(arrange_switch) / 2 - 1;

	const uint32_t panels = this->name_width + this->date_width;
	if (width >= ALL_BUTTONS * this->button_width + panels) {
		return {arrange_all, ALL_BUTTONS, this->spacer_total, width - panels};
	}
	const uint32_t rest = width - std::min(width, this->date_width);
	if (rest > HALF_BUTTONS * this->button_width) return {arrange_nopanel, ALL_BUTTONS, this->spacer_total - 1, rest};
	return {ShownHalf(arrange_switch), HALF_BUTTONS, 0, rest};
}
