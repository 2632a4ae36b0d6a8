/** The window with a further view, and how it and the main one go where the other looks. */
#include "gui/map/viewport_gui.h"

#include "catalogue/sprites.h"
#include "catalogue/texts/toolbar.h"
#include "catalogue/texts/viewport.h"
#include "gfx/cursor.h"
#include "grid/landscape.h"
#include "grid/tile_map.h"
#include "gui/main/main_gui.h"
#include "text/strings_func.h"
#include "viewport/viewport_func.h"
#include "window/window.h"

using namespace widgets;

namespace {

// Opens additional views of the map, each with its own position and zoom, and lets such a view and
// the main one take over each other's place. Places are passed on as the middle of a view, through
// GetMiddle and GoToMiddle, so views of different size or zoom still look at the same point.
// Several windows can be open together, told apart by their numbers.
enum ExtraViewportWidgets {
	W_CAPTION,
	W_VIEW,
	W_ZOOM_IN,
	W_ZOOM_OUT,
	W_TO_MAIN,
	W_FROM_MAIN,
};

constexpr Widgets _nested_extra_view_port_widgets{
	COLOUR_GREY,
	Row{CloseBox{}, Caption{W_CAPTION, TXT_VIEWPORT_WINDOW_CAPTION}, ShadeBox{}, StickyBox{}},
	Panel{Viewport{W_VIEW, MinSize{0, 60}, Padding{2}, Resize{1, 1}, Fill{1, 1}}},
	Row{
		PushImageButton{W_ZOOM_IN, SPR_ICON_ZOOM_IN, TXT_TOOLBAR_TIP_ZOOM_IN},
		PushImageButton{W_ZOOM_OUT, SPR_ICON_ZOOM_OUT, TXT_TOOLBAR_TIP_ZOOM_OUT},
		Row{
			NCF_EQUAL_SIZE,
			PushTextButton{W_TO_MAIN, TXT_VIEWPORT_WINDOW_BUTTON_TO_MAIN, TXT_VIEWPORT_WINDOW_TIP_TO_MAIN, Fill{1, 1},
				Resize{1, 0}},
			PushTextButton{W_FROM_MAIN, TXT_VIEWPORT_WINDOW_BUTTON_FROM_MAIN, TXT_VIEWPORT_WINDOW_TIP_FROM_MAIN,
				Fill{1, 1}, Resize{1, 0}},
		},
	},
	Row{Panel{Fill{1, 0}, Resize{1, 0}}, ResizeBox{}},
};

constexpr WindowDesc _extra_view_port_desc{
	.default_pos = WPOS_AUTO,
	.default_width = 300,
	.default_height = 268,
	.cls = WCL_EXTRA_VIEWPORT,
	.flags = WDFL_AUTO_RAISE,
	.nwid_parts = _nested_extra_view_port_widgets,
};

// The scroll position is the upper left corner, in the same units as the virtual size: a corner at
// 1000 and a width of 400 put the middle at 1200.
Point GetMiddle(const WindowViewPort &vp)
{
	return {vp.scroll_x + vp.virtual_width / 2, vp.scroll_y + vp.virtual_height / 2};
}

/** Lets a view go where its middle is that of another. */
void GoToMiddle(WindowViewPort &vp, Point middle)
{
	// Sets the destination alone; the view is not there yet. For a middle at 1200 and a width of
	// 600 it is 900.
	vp.dest_scroll_x = middle.x - vp.virtual_width / 2;
	vp.dest_scroll_y = middle.y - vp.virtual_height / 2;
}

// Takes the height of the ground at the tile's middle, so that on a slope too the view centres on
// the surface.
Point GetMiddleOfTile(TileIndex tile)
{
	const int x = TileX(tile) * TILE_SIZE + TILE_SIZE / 2;
	const int y = TileY(tile) * TILE_SIZE + TILE_SIZE / 2;
	return RemapCoords(x, y, GetSlopeZ(x, y));
}

struct ExtraViewportWindow : Window {
	ExtraViewportWindow(int number, TileIndex tile)
	{
		this->InitNested(_extra_view_port_desc, number);
		// Tile 0 is a makeshift, replaced below by the real place.
		this->GetWidget<NWidgetViewport>(W_VIEW)->InitializeViewport(this, 0, ZOOM_NORMAL);
		// The view starts at ZOOM_NORMAL, where the button to zoom in is disabled; later messages
		// about the zoom update both buttons.
		this->SetWidgetDisabledState(W_ZOOM_IN, true);

		WindowViewPort *vp = this->viewport.get();
		const WindowViewPort *main_view = GetMainView();
		if (vp == nullptr || main_view == nullptr) return;
		GoToMiddle(*vp, tile == INVALID_TILE ? GetMiddle(*main_view) : GetMiddleOfTile(tile));
		// Jumps to the destination, as a new window would otherwise glide there from tile 0.
		vp->scroll_x = vp->dest_scroll_x;
		vp->scroll_y = vp->dest_scroll_y;
	}

	void SetStringParameters(int widget) const override
	{
		// Windows are numbered from 0, their titles from 1.
		if (widget == W_CAPTION) SetDParam(0, this->window_number + 1);
	}

	void OnClick(Point, int widget, int) override
	{
		WindowViewPort *main_view = GetMainView();
		// Without a main view the zoom buttons do nothing either, though they don't use it.
		if (this->viewport == nullptr || main_view == nullptr) return;

		switch (widget) {
			case W_ZOOM_IN: DoZoomInOutWindow(ZOOM_IN, this); break;
			case W_ZOOM_OUT: DoZoomInOutWindow(ZOOM_OUT, this); break;
			case W_TO_MAIN:
				GoToMiddle(*main_view, GetMiddle(*this->viewport));
				// Otherwise the main view would go back to the vehicle that it follows.
				main_view->follow_vehicle = WindowViewPort::NO_VEHICLE;
				break;
			case W_FROM_MAIN: GoToMiddle(*this->viewport, GetMiddle(*main_view)); break;
			default: break;
		}
	}

	void OnScroll(Point delta) override
	{
		// Dragging counts while the cursor is over a view of this window.
		if (IsPtInWindowViewport(this, _cursor.pos.x, _cursor.pos.y) == nullptr) return;
		ScrollView(*this->viewport, delta);
	}

	void OnMouseWheel(int wheel) override { ZoomInOrOutToCursorWindow(wheel < 0, this); }

	void OnResize() override { this->GetWidget<NWidgetViewport>(W_VIEW)->UpdateViewportCoordinates(this); }

	void OnInvalidateData(int) override
	{
		if (this->viewport != nullptr) HandleZoomMessage(this, this->viewport.get(), W_ZOOM_IN, W_ZOOM_OUT);
	}
};

} // namespace

void ShowExtraViewPortWindow(TileIndex tile)
{
	// Takes the smallest free number: with 0, 1 and 3 open, the new window gets 2 and is titled 3.
	int number = 0;
	while (FindWindowById(WCL_EXTRA_VIEWPORT, number) != nullptr) number++;
	OpenWindow<ExtraViewportWindow>(number, tile);
}
