/**
 * Entries of the toolbars' menus that switch something on and off.
 */
#include "catalogue/texts.h"
#include "gfx/gfx_func.h"
#include "gui/main/toolbar_menus.h"
#include "settings/misc_settings.h"
#include "viewport/transparency.h"
#include "window/row.h"

namespace {

/** An option with a tick in front when it is on. */
struct DropDownListCheckedItem : DropDownListStringItem {
	DropDownListCheckedItem(StringID string, int value, bool ticked)
		: DropDownListStringItem(string, value), mark_width(GetStringBoundingBox(TXT_MENU_TICK).width), ticked(ticked)
	{
	}

	int mark_width;
	bool ticked;

	int Width() const override { return DropDownListStringItem::Width() + this->mark_width; }

	void Draw(int left, int right, int top, int, bool sel, Colours) const override
	{
		const TextColour colour = sel ? TC_WHITE : TC_BLACK;
		RowRect row({left + 2, top, right - 2, top});
		if (this->ticked) DrawString(row, TXT_MENU_TICK, colour);
		row.TakeStart(this->mark_width);
		DrawString(row, this->String(), colour);
	}
};

} // namespace

std::unique_ptr<DropDownListItem> MakeSwitchItem(StringID text, int value, bool is_on)
{
	return std::make_unique<DropDownListCheckedItem>(text, value, is_on);
}
