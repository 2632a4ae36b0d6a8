/**
 * The toolbar that tells what the player wants to look through: a button for each kind of things, and below it one that
 * hides them altogether.
 */
#include "gui/map/transparency_gui.h"

#include "catalogue/sounds.h"
#include "catalogue/sprites.h"
#include "catalogue/texts/viewport.h"
#include "gfx/cursor.h"
#include "gfx/gfx_func.h"
#include "sound/sound_func.h"
#include "viewport/transparency.h"
#include "window/draw.h"
#include "window/window.h"

using namespace widgets;

namespace {

/** The widgets before it are the kinds. */
constexpr int W_INVISIBLE = TO_END;

constexpr MinSize BUTTON{22, 22};
constexpr Fill HIGH{0, 1};

// The buttons carry the values of TransparencyOption as widget numbers, so a widget number is also
// the number of a bit in the option masks. The strip below is a single widget without buttons of
// its own.
constexpr Widgets _nested_transparency_widgets{
	COLOUR_DARK_GREEN,
	Row{CloseBox{}, Caption{TXT_VIEWPORT_TRANSPARENCY_CAPTION}, StickyBox{}},
	Row{
		ImageButton{TO_SIGNS, SPR_ICON_SIGN, TXT_VIEWPORT_TRANSPARENCY_TIP_SIGNS, BUTTON, HIGH},
		ImageButton{TO_TREES, SPR_ICON_TREES, TXT_VIEWPORT_TRANSPARENCY_TIP_TREES, BUTTON, HIGH},
		ImageButton{TO_HOUSES, SPR_ICON_TOWNS, TXT_VIEWPORT_TRANSPARENCY_TIP_HOUSES, BUTTON, HIGH},
		ImageButton{TO_INDUSTRIES, SPR_ICON_INDUSTRIES, TXT_VIEWPORT_TRANSPARENCY_TIP_INDUSTRIES, BUTTON, HIGH},
		ImageButton{TO_BUILDINGS, SPR_ICON_STATIONS, TXT_VIEWPORT_TRANSPARENCY_TIP_BUILDINGS, BUTTON, HIGH},
		ImageButton{TO_BRIDGES, SPR_ICON_BRIDGE, TXT_VIEWPORT_TRANSPARENCY_TIP_BRIDGES, MinSize{43, 22}, HIGH},
		ImageButton{TO_STRUCTURES, SPR_ICON_TRANSMITTER, TXT_VIEWPORT_TRANSPARENCY_TIP_STRUCTURES, BUTTON, HIGH},
		ImageButton{TO_CATENARY, SPR_ICON_CATENARY, TXT_VIEWPORT_TRANSPARENCY_TIP_WIRES, BUTTON, HIGH},
		ImageButton{TO_LOADING, SPR_ICON_LOADING, TXT_VIEWPORT_TRANSPARENCY_TIP_LOADING, BUTTON, HIGH},
		Panel{Fill{1, 1}},
	},
	Panel{Index{W_INVISIBLE}, MinSize{219, 13}, Fill{1, 0}, Tip{TXT_VIEWPORT_TRANSPARENCY_TIP_INVISIBLE}},
};

constexpr WindowDesc _transparency_desc{
	.default_pos = WPOS_MANUAL,
	.cls = WCL_TRANSPARENCY_TOOLBAR,
	.nwid_parts = _nested_transparency_widgets,
};

// Keeps no state of its own: what is transparent, invisible or locked lies in three global masks
// with one bit for each kind, which clicks change and drawing reads.
struct TransparenciesWindow : Window {
	TransparenciesWindow(const WindowDesc &desc, int number) { this->InitNested(desc, number); }

	/** There is room for two construction toolbars above it. */
	Point OnInitialPosition(const WindowDesc &, int sm_width, int sm_height, int) override
	{
		Point pt = GetToolbarAlignedWindowPosition(sm_width);
		// The window's height without the strip is taken as that of one toolbar. If the window is
		// 49 high and the strip 13, it moves down by 2 * (49 - 13) = 72.
		pt.y += 2 * (sm_height - static_cast<int>(this->GetWidget<NWidgetBase>(W_INVISIBLE)->smallest_height));
		return pt;
	}

	/** Keys and menus change the same options. */
	void OnPaint() override
	{
		// Read again at each painting, as the buttons would otherwise keep a state that was
		// changed elsewhere.
		for (int kind = 0; kind < TO_END; kind++) {
			this->SetWidgetLoweredState(kind, IsTransparencySet(static_cast<TransparencyOption>(kind)));
		}
		this->DrawWidgets();
	}

	void DrawWidget(const Rect &r, int widget) const override
	{
		if (widget < TO_END) {
			// A locked kind has a padlock in the corner of its button.
			if (HasBit(_transparency_lock, widget)) DrawSprite(SPR_PADLOCK, 0, r.left + 1, r.top + 1);
			return;
		}
		// Stops before TO_LOADING, which can be transparent but has no field in the strip.
		for (int kind = 0; kind < TO_LOADING; kind++) {
			const Rect column = this->GetColumn(kind);
			// Takes its sides from the button above and its top and bottom from the strip, so the
			// fields stay aligned with buttons of different widths.
			const Rect button = {column.left + 1, r.top + 2, column.right - 1, r.bottom - 2};
			const bool is_pressed = HasBit(_invisibility_opt, kind);
			DrawFrameRect(button, COLOUR_PALE_GREEN, is_pressed ? FRAME_LOWERED : FRAME_NONE);
			if (is_pressed) DrawChoiceFrame(button);
		}
	}

	void OnClick(Point pt, int widget, int) override
	{
		// Has to come first, since the strip's number is also not negative and would otherwise be
		// taken for a kind. The checks below keep negative numbers away from the bit masks.
		if (widget == W_INVISIBLE) {
			this->ToggleInvisibility(pt.x);
		} else if (widget >= 0 && _ctrl_pressed) {
			ToggleBit(_transparency_lock, widget);
			// A lock changes no more than the padlock, so this window is enough; a change of
			// transparency below concerns the whole screen.
			this->SetDirty();
		} else if (widget >= 0) {
			ToggleBit(_transparency_opt, widget);
			SndPlayFx(SND_CLICK);
			MarkWholeScreenDirty();
		}
	}

private:
	Rect GetColumn(int kind) const { return this->GetWidget<NWidgetBase>(kind)->GetCurrentRect(); }

	// Finds the kind by the horizontal position alone. A click beneath the loading button or the
	// empty panel beside it matches no column and does nothing.
	void ToggleInvisibility(int x)
	{
		for (int kind = 0; kind < TO_LOADING; kind++) {
			const Rect column = this->GetColumn(kind);
			if (x < column.left || x > column.right) continue;
			ToggleBit(_invisibility_opt, kind);
			SndPlayFx(SND_CLICK);
			// While the kind isn't transparent, its invisibility has no effect on the map yet, and
			// redrawing the strip will do.
			if (IsTransparencySet(static_cast<TransparencyOption>(kind))) {
				MarkWholeScreenDirty();
			} else {
				this->SetWidgetDirty(W_INVISIBLE);
			}
		}
	}
};

} // namespace

void ShowTransparencyToolbar() { AllocateWindowDescFront<TransparenciesWindow>(_transparency_desc, 0); }
