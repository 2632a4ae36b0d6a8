/** Windows that show one place on the map. */
#include "gui/map/place_window.h"

#include <algorithm>

#include "gfx/cursor.h"
#include "gfx/gfx_func.h"
#include "gui/map/viewport_gui.h"
#include "text/strings_func.h"
#include "viewport/viewport_func.h"

// Does what windows of one place have in common, with the tile and the text supplied by the
// derived class through GetPlace and GetInfo. The text is asked for anew at each measuring and
// drawing, so it has no copy that could grow old. OnPaint compares its height with the panel and
// calls GrowWindow before anything is drawn.
void PlaceWindow::ShowPlace(ZoomLevel zoom)
{
	this->flags |= WFL_NO_VP_SCROLL;
	this->GetWidget<NWidgetViewport>(W_PLACE_VIEW)->InitializeViewport(this, this->GetPlace(), zoom);
}

void PlaceWindow::UpdateWidgetSize(int widget, Dimension *size, const Dimension &, Dimension *, Dimension *)
{
	if (widget != W_PLACE_INFO) return;
	size->height = GetInfoHeight(this->GetInfo(), static_cast<int>(size->width));
}

void PlaceWindow::SetStringParameters(int widget) const
{
	if (widget == W_PLACE_CAPTION) SetDParam(0, this->window_number);
}

void PlaceWindow::OnPaint()
{
	const auto *panel = this->GetWidget<NWidgetBase>(W_PLACE_INFO);
	const int height = GetInfoHeight(this->GetInfo(), panel->current_width);
	// Only missing height is acted on here; a panel with room to spare is left as it is.
	if (!this->IsShaded() && height > static_cast<int>(panel->current_height)) {
		GrowWindow(this, height - panel->current_height);
	}
	this->DrawWidgets();
}

void PlaceWindow::DrawWidget(const Rect &r, int widget) const
{
	if (widget == W_PLACE_INFO) DrawInfo(r, this->GetInfo());
}

void PlaceWindow::OnClick(Point, int widget, int)
{
	if (widget == W_PLACE_LOCATION) GoToTile(this->GetPlace());
}

void PlaceWindow::OnResize()
{
	if (this->viewport != nullptr) this->GetWidget<NWidgetViewport>(W_PLACE_VIEW)->UpdateViewportCoordinates(this);
}

void GoToTile(TileIndex tile, TileIndex other)
{
	if (_ctrl_pressed) {
		ShowExtraViewPortWindow(tile);
		if (other != INVALID_TILE) ShowExtraViewPortWindow(other);
	} else if (!ScrollMainWindowToTile(tile) && other != INVALID_TILE) {
		ScrollMainWindowToTile(other);
	}
}

void GrowWindow(Window *w, int pixels)
{
	w->ReInit(0, pixels);
	const int too_low = std::max(0, w->top + w->height - GetMainViewBottom());
	const int too_far = std::max(0, w->left + w->width - _screen.width);
	if (too_low == 0 && too_far == 0) return;
	// Moves back by what sticks out, but not past the left or top limit: at left 10 with 30 too
	// far, max(-20, 0) gives 0.
	MoveWindow(w, std::max(w->left - too_far, std::min(w->left, 0)),
		std::max(w->top - too_low, std::min(w->top, GetMainViewTop())));
	w->SetDirty();
}
