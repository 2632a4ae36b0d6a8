/*
 * Builds the grid of company buttons and draws the icons on them. The two functions share nothing
 * but the numbering: company n has widget first_widget + n, so both need the same first_widget.
 */
#include "gui/company/company_buttons.h"

#include "catalogue/sprites.h"
#include "company/company_func.h"
#include "gfx/gfx_func.h"
#include "window/draw.h"
#include "window/window.h"

std::unique_ptr<NWidgetBase> MakeCompanyButtons(int first_widget, StringID tooltip, int *biggest_index)
{
	constexpr int COMPANIES_IN_ROW = 8;
	const Dimension icon = GetSpriteSize(SPR_COMPANY_ICON);
	auto rows = std::make_unique<NWidgetVertical>();
	*biggest_index = first_widget + MAX_COMPANIES - 1;
	for (int first = first_widget; first <= *biggest_index; first += COMPANIES_IN_ROW) {
		auto row = std::make_unique<NWidgetHorizontal>(NCF_EQUAL_SIZE);
		for (int widget = first; widget < first + COMPANIES_IN_ROW; widget++) {
			std::unique_ptr<NWidgetResizeBase> place;
			if (widget <= *biggest_index) {
				auto button = std::make_unique<NWidgetBackground>(WGT_PANEL, COLOUR_GREY, widget);
				button->SetDataTip(0, tooltip);
				place = std::move(button);
			} else {
				// Spacers fill up the last row when MAX_COMPANIES is no multiple of eight; without
				// them its buttons would stretch and no longer line up with those above.
				place = std::make_unique<NWidgetSpacer>(0, 0);
			}
			place->SetMinimalSize(icon.width + 4, icon.height + 5);
			place->SetFill(1, 0);
			place->SetResize(1, 0);
			row->Add(std::move(place));
		}
		rows->Add(std::move(row));
	}
	return rows;
}

void DrawCompanyButton(const Window *w, const Rect &r, int first_widget, int widget)
{
	if (w->IsWidgetDisabled(widget)) return;
	const Dimension icon = GetSpriteSize(SPR_COMPANY_ICON);
	const int pressed = w->IsWidgetLowered(widget) ? 1 : 0;
	// The icon is centred, and moves one pixel right and down while the button is lowered.
	DrawCompanyIcon(static_cast<CompanyID>(widget - first_widget),
		(r.left + r.right - static_cast<int>(icon.width)) / 2 + pressed,
		(r.top + r.bottom - static_cast<int>(icon.height)) / 2 + pressed);
	if (pressed != 0) DrawChoiceFrame(r);
}
