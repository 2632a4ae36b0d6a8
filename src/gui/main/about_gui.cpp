/**
 * The window that tells what this program is. Below it, thanks and advice roll by for ever.
 */
#include "gui/main/about_gui.h"

#include <algorithm>
#include <iterator>
#include <string_view>

#include "catalogue/texts/about.h"
#include "catalogue/texts/common.h"
#include "gfx/fontcache.h"
#include "gfx/gfx_func.h"
#include "text/strings_func.h"
#include "window/window.h"

using namespace widgets;

namespace {

// Shows a small window whose fixed list of credits rolls upwards without end. While the window is
// laid out, the height of a text line is measured and kept, and both drawing and scrolling work
// with it later. The ticks only move the position of the first line and ask for a repaint; drawing
// then places the whole list from that position and leaves out what doesn't fit. Once the last
// line has gone, the position jumps back below the visible area.
enum AboutWidgets { W_SCROLLING_TEXT, W_READ_ON };

constexpr Widgets _nested_about_widgets{
	COLOUR_GREY,
	Row{CloseBox{}, Caption{TXT_ABOUT_CAPTION}},
	Panel{
		Spacing{4, 2, 4},
		Label{TXT_ABOUT_WHAT_IT_IS},
		Label{TXT_ABOUT_VERSION},
		Frame{Padding{0, 5, 1, 5}, Empty{W_SCROLLING_TEXT}},
		Label{W_READ_ON, TXT_COMMON_RAW_TEXT_BLACK},
		Label{TXT_ABOUT_THANKS},
	},
};

constexpr WindowDesc _about_desc{
	.default_pos = WPOS_CENTER,
	.cls = WCL_OPTIONS_DIALOG,
	.nwid_parts = _nested_about_widgets,
};

constexpr std::string_view WHERE_TO_READ_ON = "Everything else stands in readme.txt";

constexpr std::string_view _credits[] = {
	"Quarvex is made with joy in small things:",
	"  a signal that turns green at the right moment,",
	"  a full train that leaves on time,",
	"  a village that has become a town.",
	"",
	"What you hear and see",
	"  Every picture was drawn for this game, dot by dot,",
	"  so that it can be read on a small display, too.",
	"  Every sound was made from numbers alone.",
	"  Every tune was written note by note in a text file.",
	"  All of them lie beside the program's sources,",
	"  and whoever likes to may change them.",
	"",
	"What it is made of",
	"  SDL opens the window and hears the keys.",
	"  FreeType draws the letters of your own fonts.",
	"  libpng and zlib keep pictures and saved games small.",
	"  TiMidity plays the tunes.",
	"  Thanks to everybody who cares for them.",
	"",
	"Good advice from old railway hands",
	"  Two stations and one train are a good beginning.",
	"  Coal pays well, and patiently.",
	"  Far away pays more, but not if it comes late.",
	"  A train that waits for a full load needs a place",
	"  where it is in nobody's way.",
	"  Signals stand where a train may wait, and nowhere else.",
	"  Hills are cheap to look at and dear to climb.",
	"  An old engine breaks down on the only bridge.",
	"  Plant trees before you ask the town for a favour.",
	"  Pay back the loan when you can, not when you must.",
	"",
	"Things worth trying",
	"  Hold Tab to see what something would cost.",
	"  Hold Ctrl and look what the tool does then.",
	"  Open a second view and watch the other end of the line.",
	"  Put up a sign where you want to build next year.",
	"  Look through the houses when you lose a tram.",
	"  Build a railway just because it looks good.",
	"",
	"Thanks",
	"  to all who play, alone or with friends,",
	"  to all who translate, so that others can play,",
	"  to all who build sets of vehicles and houses,",
	"  to all who write computer players that beat us,",
	"  to all who tell us what went wrong,",
	"  and to all who keep a server running at night.",
	"",
	"No town was flooded for the making of this game.",
	"A few were moved a little.",
	"The cows are fine.",
	"",
	"Please mind the gap,",
	"and don't forget your luggage.",
	"Thank you for travelling with us!",
};
// The size of the list comes from its lines, and C++ silently joins two strings when the comma
// between them is missing. This check catches such a lost line, so the number has to change
// together with the list.
static_assert(std::size(_credits) == 55);

// This sets the height of the area, not the number of lines that can be read at once. With lines
// of 10 pixels the area is at least 190 high, but the margins at both edges leave room for 17 or
// 18 of them.
constexpr int VISIBLE_LINES = 19;
constexpr int TICKS_PER_PIXEL = 5;
constexpr int TOP_MARGIN = 7; ///< lines vanish a little below the upper edge

struct AboutWindow : Window {
	AboutWindow()
	{
		// The order matters: GetStart() reads the position and height of the scrolling area, which
		// must have been laid out before.
		this->InitNested(_about_desc);
		this->text_position = this->GetStart();
	}

	void SetStringParameters(int widget) const override
	{
		if (widget == W_READ_ON) SetDParamStr(0, WHERE_TO_READ_ON);
	}

	void UpdateWidgetSize(int widget, Dimension *size, const Dimension &, Dimension *, Dimension *) override
	{
		if (widget != W_SCROLLING_TEXT) return;
		// Kept for DrawWidget() and OnTick(), so that the room, the drawn lines and the end of the
		// text all agree on one height.
		this->line_height = GetCharacterHeight(FS_NORMAL);
		uint32_t width = 0;
		// The widest line decides, since DrawWidget() puts each entry on one line and doesn't wrap
		// it.
		for (const std::string_view line : _credits) width = std::max(width, GetStringBoundingBox(line).width);
		*size = maxdim(*size, {width, static_cast<uint32_t>(VISIBLE_LINES * this->line_height)});
	}

	void DrawWidget(const Rect &r, int widget) const override
	{
		if (widget != W_SCROLLING_TEXT) return;
		int y = this->text_position;
		for (const std::string_view line : _credits) {
			// Only lines that fit as a whole are drawn, so none sticks out of the area. With r.top
			// 100, r.bottom 289 and lines of 10 pixels, y may be 107 to 278.
			if (y >= r.top + TOP_MARGIN && y < r.bottom - this->line_height) {
				DrawString(r.left, r.right, y, line, TC_BLACK, ALIGN_LEFT | ALIGN_FORCE);
			}
			// Hidden and empty lines take up their height as well, or the rest of the text would
			// jump when a line vanishes.
			y += this->line_height;
		}
	}

	void OnTick() override
	{
		// The counter starts at 5, so four ticks only count down and the fifth moves the text by
		// one pixel. It must be refilled at once: as an unsigned byte it would go from 0 to 255 on
		// the next tick.
		if (--this->scroll_counter != 0) return;
		this->scroll_counter = TICKS_PER_PIXEL;
		this->text_position--;
		const int top = this->GetWidget<NWidgetBase>(W_SCROLLING_TEXT)->pos_y;
		const int text_height = this->line_height * std::size(_credits);
		// The text begins anew when its lower end has passed the upper edge. With 55 lines of 10
		// pixels and an area 190 high, the position runs from top + 190 to top - 550, and the next
		// step sets it back.
		if (this->text_position < top - text_height) this->text_position = this->GetStart();
		this->SetWidgetDirty(W_SCROLLING_TEXT);
	}

private:
	/** Just below what can be seen. */
	int GetStart() const
	{
		const auto *area = this->GetWidget<NWidgetBase>(W_SCROLLING_TEXT);
		return area->pos_y + area->current_height;
	}

	int text_position = 0; ///< of the first line
	uint8_t scroll_counter = TICKS_PER_PIXEL;
	int line_height = 0;
};

} // namespace

void ShowAboutWindow()
{
	// This window belongs to the same class, so calling the function again replaces it, and the
	// text starts from below once more.
	DeleteWindowById(WCL_OPTIONS_DIALOG, 0);
	OpenWindow<AboutWindow>();
}
