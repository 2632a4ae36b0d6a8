/**
 * Windows that show one place on the map: a view of it, lines that tell of it, and a button that goes there.
 *
 * The widgets that they have in common begin with these numbers. The lines make room for themselves whenever the window
 * is drawn.
 */
#pragma once

#include <vector>

#include "gui/map/info_lines.h"
#include "window/window.h"

enum PlaceWidgets {
	W_PLACE_CAPTION,
	W_PLACE_VIEW,
	W_PLACE_INFO,
	W_PLACE_LOCATION,
	W_PLACE_END,
};

struct PlaceWindow : Window {
	void UpdateWidgetSize(int widget, Dimension *size, const Dimension &, Dimension *, Dimension *) override;
	void SetStringParameters(int widget) const override;
	void OnPaint() override;
	void DrawWidget(const Rect &r, int widget) const override;
	void OnClick(Point pt, int widget, int click_count) override;
	void OnResize() override;

protected:
	/** For constructors, after the widgets were made. */
	void ShowPlace(ZoomLevel zoom);

	virtual TileIndex GetPlace() const = 0;
	virtual std::vector<InfoLine> GetInfo() const = 0;
};

/**
 * The player wants to see a tile: in the main view, or with Ctrl in another one. Where the main view is there already,
 * it goes to the `other` one.
 */
void GoToTile(TileIndex tile, TileIndex other = INVALID_TILE);
/**
 * Measures a window again and makes it higher. It moves when a part of it would leave the screen: not every player can
 * move it.
 */
void GrowWindow(Window *w, int pixels);
