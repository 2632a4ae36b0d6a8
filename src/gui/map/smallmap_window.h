/**
 * The window with the small map. `smallmap_gui.cpp` answers the player, `smallmap_draw.cpp` draws the picture.
 */
#pragma once

#include "gui/map/smallmap_grid.h"
#include "gui/map/smallmap_legend.h"
#include "window/window.h"

/** While it shows industries, the land has the colours of its heights. */
extern bool _smallmap_industry_show_heightmap;

struct SmallMapWindow : Window {
	enum ZoomLevelChange { ZLC_INITIALIZE, ZLC_ZOOM_OUT, ZLC_ZOOM_IN };

	/* As the player left them when he closed the last one. */
	static SmallMapType map_type;
	static bool show_towns;

	SmallMapWindow(const WindowDesc &desc, int number);

	/** Scrolls to what the main view shows. */
	void SmallMapCenterOnCurrentPos();
	/** Columns of a legend that is so wide; each has room for the longest text. */
	unsigned GetLegendColumns(unsigned width) const;
	unsigned GetLegendHeight(unsigned columns) const;
	unsigned GetLeastLegendWidth() const { return this->min_columns * this->column_width; }
	unsigned GetLeastLegendHeight() const { return this->GetLegendHeight(this->min_columns); }

	void OnInit() override;
	void OnPaint() override { this->DrawWidgets(); }
	void DrawWidget(const Rect &r, int widget) const override;
	void SetStringParameters(int widget) const override;
	void OnClick(Point pt, int widget, int click_count) override;
	void OnRightClick(Point pt, int widget) override;
	void OnScroll(Point delta) override;
	void OnMouseWheel(int wheel) override;
	void OnTick() override;

private:
	/* The picture. */

	void DrawSmallMap(DrawPixelInfo *dpi) const;
	void DrawCells(const DrawPixelInfo &dpi) const;
	void DrawVehicles() const;
	void DrawTowns() const;
	void DrawMapIndicators() const;

	/* Scrolling. */

	Dimension GetPictureSize() const;
	Point GetPictureMiddle() const;
	/** Keeps the middle of the picture on the map. */
	void StayOnMap();
	void SetZoomLevel(ZoomLevelChange change, Point zoom_pt);
	void GoToPixel(Point pixel);

	/* The legend. */

	unsigned GetLegendRows(unsigned columns) const;
	void DrawLegend(const Rect &r) const;
	void ClickLegend(Point pt);
	void ShowAllIndustries(bool show);
	void SwitchMapType(SmallMapType type);

	SmallMapGrid grid;
	uint8_t refresh;             ///< ticks until the picture follows the world
	unsigned min_columns = 2;    ///< of the legend
	unsigned min_fixed_rows = 0; ///< of all legends but that of the industries
	unsigned column_width = 1;
};
