/*
 * Reads and writes the settings of the next game for the controls that new-world windows share. A
 * stepped number reaches its setting through get and set, and a click on an arrow and a typed
 * answer are clamped to the same limits. Widgets are found by arithmetic: arrows lie beside their
 * number, and a climate button has the climate's own index, so a window must keep that order.
 */
#include "gui/worldgen/world_choices.h"

#include <cstdlib>

#include "base/math_func.h"
#include "catalogue/texts/common.h"
#include "gfx/cursor.h"
#include "settings/climate_type.h"
#include "text/strings_func.h"
#include "window/window_func.h"

uint64_t ReadDigits(const std::string &text) { return std::strtoull(text.c_str(), nullptr, 10); }

void SteppedNumber::TakeAnswer(const std::string &answer) const
{
	// Clamped while 64 bits wide, so a huge answer becomes max instead of wrapping when it is
	// narrowed to int; an empty one reads as 0.
	this->set(static_cast<int>(Clamp<uint64_t>(ReadDigits(answer), this->min, this->max)));
}

void SteppedNumber::AskFor(Window *w, QueryStringFlags flags) const
{
	constexpr int QUESTION_WIDTH = 100;
	SetDParam(0, this->get());
	ShowQueryString(TXT_COMMON_PLAIN_NUMBER, this->caption, this->question_size, QUESTION_WIDTH, w, CS_NUMERAL, flags);
}

bool SteppedNumber::ClickArrow(Window *w, int clicked_widget) const
{
	if (clicked_widget != this->widget - 1 && clicked_widget != this->widget + 1) return false;
	if ((w->flags & WFL_TIMEOUT_MASK) <= 1) {
		w->HandleButtonClick(clicked_widget);
		// The distance between the widgets is the step: with the number at 20, a click on 19 adds
		// -1.
		this->set(Clamp(this->get() + clicked_widget - this->widget, this->min, this->max));
		w->SetDirty();
	}
	_left_button_clicked = false;
	return true;
}

void SteppedNumber::DisableUselessArrows(Window *w, bool can_change) const
{
	w->SetWidgetDisabledState(this->widget - 1, !can_change || this->get() <= this->min);
	w->SetWidgetDisabledState(this->widget + 1, !can_change || this->get() >= this->max);
}

void SteppedNumber::RaiseArrows(Window *w) const
{
	for (const int arrow : {this->widget - 1, this->widget + 1}) {
		if (!w->IsWidgetLowered(arrow)) continue;
		w->SetWidgetLoweredState(arrow, false);
		w->SetWidgetDirty(arrow);
	}
}

void LowerChosenClimate(Window *w)
{
	for (int i = 0; i < CLIMATE_END; i++) {
		w->SetWidgetLoweredState(i, Creation().landscape == i);
	}
}

void ChooseClimate(int climate)
{
	Creation().landscape = static_cast<uint8_t>(climate);
	SetWindowClassesDirty(WCL_SELECT_GAME); // it has the same buttons
	SetWindowClassesDirty(WCL_GENERATE_LANDSCAPE);
}

void SetMapSideParam(uint8_t side) { SetDParam(0, 1ull << side); }

DropDownList BuildMapsizeDropDown()
{
	constexpr int SMALLEST_MAP_SIDE = 6;
	DropDownList list;
	for (int side = SMALLEST_MAP_SIDE; side <= LARGEST_MAP_SIDE; side++) {
		// The entry carries the exponent but shows the length: 6 reads as 64, 11 as 2048.
		auto item = std::make_unique<DropDownListParamStringItem>(TXT_COMMON_PLAIN_NUMBER, side);
		item->SetParam(0, 1u << side);
		list.push_back(std::move(item));
	}
	return list;
}
