/**
 * The small map: the player looks over the whole world, and goes where he clicks.
 */
#include "gui/map/smallmap_gui.h"

#include <algorithm>

#include "base/math_func.h"
#include "catalogue/sounds.h"
#include "catalogue/sprites.h"
#include "catalogue/texts/smallmap.h"
#include "catalogue/texts/toolbar.h"
#include "gfx/cursor.h"
#include "gfx/fontcache.h"
#include "gfx/gfx_func.h"
#include "gui/map/smallmap_window.h"
#include "industry/industry.h"
#include "sound/sound_func.h"
#include "text/strings_func.h"
#include "viewport/viewport_func.h"

using namespace widgets;

// Lets the player look over the world, pick a map mode and move the main view. Clicks, wheel turns
// and drags change `grid`, `map_type` or the legend entries and mark the window dirty; drawing
// then reads the same state. The layout needs `min_columns`, `min_fixed_rows` and `column_width`,
// so `OnInit` has to run before the widgets are measured. The height of the legend bar depends on
// the width of the window, which is why map and bar sit in a container of their own.
bool _smallmap_industry_show_heightmap;
// The mode and the town names are static, so they outlast the window; the constructor applies them
// to the buttons of a new one.
SmallMapType SmallMapWindow::map_type = SMT_CONTOUR;
bool SmallMapWindow::show_towns = true;

namespace {

enum SmallMapWidgets {
	W_CAPTION,
	W_FRAME,
	W_MAP,
	W_LEGEND,
	W_ZOOM_IN,
	W_ZOOM_OUT,
	W_TYPES, ///< a button for each SmallMapType
	// Leaves SMT_END numbers free after W_TYPES, so that a widget number less W_TYPES is a
	// SmallMapType. `OnClick` and `SwitchMapType` count on this.
	W_CENTRE = W_TYPES + SMT_END,
	W_TOWN_NAMES,
	W_INDUSTRY_BUTTONS,
	W_SHOW_ALL,
	W_SHOW_NONE,
	W_SHOW_HEIGHTS,
};

// Must ascend and contain the zoom that the grid starts with, as `SetZoomLevel` looks up the
// current zoom here and steps to its neighbour.
constexpr int ZOOM_LEVELS[] = {1, 2, 4, 6, 8}; ///< tiles along the side of a cell
constexpr uint8_t REFRESH_TICKS = 31;
constexpr int BLOB_WIDTH = 8;               ///< of the colours in the legend
constexpr FontSize LEGEND_FONT = FS_NORMAL; ///< nobody could read smaller letters on the small display

/* The map, and below it a bar with the legend, which is as high as its texts need at the window's width. */

constexpr Widgets _nested_smallmap_display{
	COLOUR_BROWN,
	Panel{W_FRAME, Inset{W_MAP, MinSize{346, 140}, Resize{1, 1}, Fill{1, 1}, Padding{2}}},
};

constexpr Widgets _nested_smallmap_bar{
	COLOUR_BROWN,
	Panel{
		Row{
			Empty{W_LEGEND, TXT_SMALLMAP_TIP_LEGEND, Resize{1, 1}, Fill{1, 1}},
			Column{
				Row{
					NCF_EQUAL_SIZE,
					PushImageButton{W_ZOOM_IN, SPR_ICON_ZOOM_IN, TXT_TOOLBAR_TIP_ZOOM_IN, Fill{1, 1}},
					PushImageButton{W_CENTRE, SPR_ICON_CENTRE_VIEW, TXT_SMALLMAP_TIP_CENTRE, Fill{1, 1}},
					ImageButton{
						Index{W_TYPES + SMT_CONTOUR}, SPR_ICON_MAP_CONTOURS, TXT_SMALLMAP_TIP_CONTOURS, Fill{1, 1}},
					ImageButton{
						Index{W_TYPES + SMT_VEHICLES}, SPR_ICON_MAP_VEHICLES, TXT_SMALLMAP_TIP_VEHICLES, Fill{1, 1}},
					ImageButton{Index{W_TYPES + SMT_INDUSTRY}, SPR_ICON_MAP_INDUSTRIES, TXT_SMALLMAP_TIP_INDUSTRIES,
						Fill{1, 1}},
				},
				Row{
					NCF_EQUAL_SIZE,
					PushImageButton{W_ZOOM_OUT, SPR_ICON_ZOOM_OUT, TXT_TOOLBAR_TIP_ZOOM_OUT, Fill{1, 1}},
					ImageButton{W_TOWN_NAMES, SPR_ICON_TOWNS, TXT_SMALLMAP_TIP_TOWN_NAMES, Fill{1, 1}},
					ImageButton{Index{W_TYPES + SMT_ROUTES}, SPR_ICON_MAP_ROUTES, TXT_SMALLMAP_TIP_ROUTES, Fill{1, 1}},
					ImageButton{Index{W_TYPES + SMT_VEGETATION}, SPR_ICON_MAP_VEGETATION, TXT_SMALLMAP_TIP_VEGETATION,
						Fill{1, 1}},
					ImageButton{Index{W_TYPES + SMT_OWNER}, SPR_ICON_MAP_OWNERS, TXT_SMALLMAP_TIP_OWNERS, Fill{1, 1}},
				},
				Spacer{Resize{0, 1}, Fill{0, 1}},
			},
		},
	},
};

// Expects two children in the order that `SmallMapDisplay` adds them: first the map, then the bar.
struct NWidgetSmallmapDisplay : NWidgetContainer {
	NWidgetSmallmapDisplay() : NWidgetContainer(WGT_VERTICAL) {}

	// Stores the window for `AssignSizePosition`, so this must run first. The cast holds only
	// while the container is used in a SmallMapWindow alone.
	void SetupSmallestSize(Window *w) override
	{
		this->window = static_cast<const SmallMapWindow *>(w);
		NWidgetBase &map = *this->children[0];
		NWidgetBase &bar = *this->children[1];
		map.SetupSmallestSize(w);
		bar.SetupSmallestSize(w);
		// The width has to hold either the map or the buttons with the least legend beside them.
		// The height is that of the map plus the higher of buttons and legend.
		this->StoreSmallestSize(
			{std::max(map.smallest_width, bar.smallest_width + 2 + this->window->GetLeastLegendWidth()),
				map.smallest_height + std::max(bar.smallest_height, this->window->GetLeastLegendHeight())},
			{std::max(map.fill_x, bar.fill_x), std::min(map.fill_y, bar.fill_y)},
			{std::max(map.resize_x, bar.resize_x), std::min(map.resize_y, bar.resize_y)});
	}

	void AssignSizePosition(
		SizingType sizing, uint32_t x, uint32_t y, uint32_t given_width, uint32_t given_height, bool rtl) override
	{
		this->StoreSizePosition(sizing, x, y, given_width, given_height);
		NWidgetBase &map = *this->children[0];
		NWidgetBase &bar = *this->children[1];
		if (sizing == SIZING_SMALLEST) {
			map.AssignSizePosition(sizing, x, y, map.smallest_width, map.smallest_height, rtl);
			bar.AssignSizePosition(sizing, x, y + map.smallest_height, bar.smallest_width, bar.smallest_height, rtl);
		}
		// The legend gets the width that the buttons leave. With 446 given, 110 for the buttons
		// and columns of 120, 336 / 120 makes 2 columns. A wider window has at least as many
		// columns and so never a higher bar.
		const unsigned columns = this->window->GetLegendColumns(given_width - bar.smallest_width);
		const uint32_t bar_height = std::max(bar.smallest_height, this->window->GetLegendHeight(columns));
		// The map takes all the height that the bar does not need, so widening the window may also
		// make the map higher.
		const uint32_t map_height = given_height - bar_height;
		map.AssignSizePosition(SIZING_RESIZE, x, y, given_width, map_height, rtl);
		bar.AssignSizePosition(SIZING_RESIZE, x, y + map_height, given_width, bar_height, rtl);
	}

	void Draw(const Window *w) override
	{
		for (const auto &child : this->children) child->Draw(w);
	}

private:
	const SmallMapWindow *window = nullptr;
};

std::unique_ptr<NWidgetBase> SmallMapDisplay(int *biggest_index)
{
	// Each part reports its own biggest widget number; the larger of the two goes back to the
	// caller.
	int biggest_in_map = -1;
	auto display = std::make_unique<NWidgetSmallmapDisplay>();
	display->Add(MakeNWidgets(_nested_smallmap_display, &biggest_in_map));
	display->Add(MakeNWidgets(_nested_smallmap_bar, biggest_index));
	*biggest_index = std::max(*biggest_index, biggest_in_map);
	return display;
}

// The planes are chosen by their order: 0 has the industry buttons, 1 is the empty spacer.
// `SwitchMapType` uses these numbers.
constexpr Widgets _nested_smallmap_widgets{
	COLOUR_BROWN,
	Row{CloseBox{}, Caption{W_CAPTION, TXT_SMALLMAP_CAPTION}, ShadeBox{}, StickyBox{}},
	Subtree{SmallMapDisplay},
	Row{
		Panel{
			Row{
				Planes{
					W_INDUSTRY_BUTTONS,
					Row{
						NCF_EQUAL_SIZE,
						TextButton{W_SHOW_ALL, TXT_SMALLMAP_BUTTON_SHOW_ALL, TXT_SMALLMAP_TIP_SHOW_ALL, Fill{1, 0}},
						TextButton{W_SHOW_NONE, TXT_SMALLMAP_BUTTON_SHOW_NONE, TXT_SMALLMAP_TIP_SHOW_NONE, Fill{1, 0}},
						TextButton{W_SHOW_HEIGHTS, TXT_SMALLMAP_BUTTON_HEIGHTS, TXT_SMALLMAP_TIP_HEIGHTS, Fill{1, 0}},
					},
					Spacer{Fill{1, 0}},
				},
				Spacer{Fill{1, 0}, Resize{1, 0}},
			},
		},
		ResizeBox{},
	},
};

constexpr WindowDesc _smallmap_desc{
	.default_width = 446,
	.default_height = 314,
	.cls = WCL_SMALLMAP,
	.flags = WDFL_AUTO_RAISE,
	.nwid_parts = _nested_smallmap_widgets,
};

} // namespace

SmallMapWindow::SmallMapWindow(const WindowDesc &desc, int number) : refresh(REFRESH_TICKS)
{
	// Comes first, since the steps below look up widgets, and centring needs the size of the
	// picture.
	this->InitNested(desc, number);
	BuildLandLegend();
	// The button for the heights is not lowered here, so the flag has to start as false to agree
	// with it.
	_smallmap_industry_show_heightmap = false;
	this->SetWidgetLoweredState(W_TOWN_NAMES, show_towns);
	// Called with the mode that is already set, to lower its button and choose the plane below the
	// map.
	this->SwitchMapType(map_type);
	this->SetZoomLevel(ZLC_INITIALIZE, {});
	this->SmallMapCenterOnCurrentPos();
}

/** Finds the room that the legends of all modes need. */
void SmallMapWindow::OnInit()
{
	this->min_columns = 2;
	this->min_fixed_rows = 0;
	unsigned widest = 0;
	for (int type = 0; type < SMT_END; type++) {
		unsigned columns = 1;
		unsigned rows = 0;
		for (const LegendAndColour &entry : GetSmallMapLegend(static_cast<SmallMapType>(type))) {
			// Industries are measured with a large count, so that the real counts of `DrawLegend`
			// have room. They skip the counting of rows, because their columns break wherever the
			// height demands it.
			if (type == SMT_INDUSTRY) {
				constexpr unsigned MOST_INDUSTRIES = 64'000;
				SetDParam(0, entry.legend);
				SetDParam(1, MOST_INDUSTRIES);
				widest = std::max(widest, GetStringBoundingBox(TXT_SMALLMAP_LEGEND_INDUSTRY).width);
				continue;
			}
			widest = std::max(widest, GetStringBoundingBox(entry.legend).width);
			// The entry with the break already belongs to the new column. The vegetation legend
			// has six entries, then a break and five more, which makes 2 columns and 6 rows.
			if (entry.col_break) {
				columns++;
				rows = 0;
			}
			this->min_fixed_rows = std::max(this->min_fixed_rows, ++rows);
		}
		this->min_columns = std::max(this->min_columns, columns);
	}

	/* Add-ons may bring so many industries that the window would leave the screen: then long names are cut. */
	constexpr int ROOM_ABOVE = 156;       // for the map
	constexpr int ROWS_AROUND = 2;        // the caption, and the buttons below
	constexpr unsigned ROOM_BESIDE = 120; // for the buttons
	// With a view 600 high and letters of 10, (600 - 156) / 10 gives 44 rows, of which 42 remain
	// for the legend. The comparison below is signed, so that a very low view, where this gets
	// negative, falls back to `min_fixed_rows`.
	const int rows = (GetMainViewBottom() - GetMainViewTop() - ROOM_ABOVE) / GetCharacterHeight(LEGEND_FONT);
	const unsigned most_rows = std::max<int>(this->min_fixed_rows, rows - ROWS_AROUND);
	const unsigned industries = _legend_from_industries.size();
	// Rounds up: 100 industries in at most 42 rows need (100 + 41) / 42 = 3 columns.
	this->min_columns = std::max(this->min_columns, (industries + most_rows - 1) / most_rows);
	// With 3 columns on a screen 640 wide, a column gets at most (640 - 120) / 3 = 173 pixels. The
	// width must stay above 0, as the legend code divides by it.
	this->column_width = std::min(widest + BLOB_WIDTH + 4, (_screen.width - ROOM_BESIDE) / this->min_columns);
}

void SmallMapWindow::SetStringParameters(int widget) const
{
	// The mode texts have to follow each other in the order of SmallMapType.
	if (widget == W_CAPTION) SetDParam(0, TXT_SMALLMAP_MODE_CONTOURS + map_type);
}

void SmallMapWindow::DrawWidget(const Rect &r, int widget) const
{
	if (widget == W_LEGEND) this->DrawLegend(r);
	if (widget != W_MAP) return;
	const Dimension size = this->GetPictureSize();
	DrawPixelInfo picture;
	// The picture begins inside the frame. `OnClick` and `OnMouseWheel` take off the same pixel,
	// so that they hit what is drawn here.
	if (FillDrawPixelInfo(&picture, r.left + 1, r.top + 1, size.width, size.height)) this->DrawSmallMap(&picture);
}

void SmallMapWindow::OnTick()
{
	if (--this->refresh != 0) return;
	this->refresh = REFRESH_TICKS;
	this->SetDirty();
}

/* Scrolling. */

/** The widget has a frame of one pixel. */
Dimension SmallMapWindow::GetPictureSize() const
{
	const auto *map = this->GetWidget<NWidgetBase>(W_MAP);
	return {map->current_width - 2, map->current_height - 2};
}

Point SmallMapWindow::GetPictureMiddle() const
{
	const Dimension size = this->GetPictureSize();
	return {static_cast<int>(size.width / 2), static_cast<int>(size.height / 2)};
}

// Keeps the cell in the middle of the picture on the map; the rest of the picture may lie outside.
// If the middle is at x = -5, the corner moves by 5 and the middle comes to 0.
void SmallMapWindow::StayOnMap()
{
	const Point middle = this->GetPictureMiddle();
	const Point there = this->grid.CellAtPixel(middle).tile;
	const Point wanted = {
		Clamp<int>(there.x, 0, MapMaxX()),
		Clamp<int>(there.y, 0, MapMaxY()),
	};
	if (wanted != there) this->grid.ScrollPlacingTileAt(wanted, middle);
}

void SmallMapWindow::SmallMapCenterOnCurrentPos()
{
	const WindowViewPort *vp = GetMainView();
	if (vp == nullptr) return;
	// Takes the projection back for height 0; y is doubled to have the same scale as x. With x =
	// 320 and y = 960, (960 - 320) >> 2 = 160 and (960 + 320) >> 2 = 320 are the world
	// coordinates, which the tile size then divides.
	const int x = vp->virtual_left + vp->virtual_width / 2;
	const int y = 2 * (vp->virtual_top + vp->virtual_height / 2);
	const Point tile = {((y - x) >> 2) / TILE_SIZE, ((y + x) >> 2) / TILE_SIZE};

	/* Its four pixels shall lie around the middle. */
	Point begin = this->GetPictureMiddle();
	begin.x -= SmallMapGrid::CELL_WIDTH / 2;
	// The old subscroll would distort the measurement in the next line, so it is cleared first. If
	// `begin` then falls on pixel 3 of a cell, -3 & 3 = 1 shifts the cells by one and `begin`
	// falls on pixel 0.
	this->grid.subscroll = 0;
	this->grid.subscroll = -this->grid.CellAtPixel(begin).pixel & 3;
	this->grid.ScrollPlacingTileAt(tile, begin);
	this->StayOnMap();
	this->SetDirty();
}

// Goes one level in or out and keeps the tile at `zoom_pt` where it is, as far as `StayOnMap`
// allows. ZLC_INITIALIZE only brings the two buttons up to date.
void SmallMapWindow::SetZoomLevel(ZoomLevelChange change, Point zoom_pt)
{
	if (change != ZLC_INITIALIZE) {
		const int *level = std::ranges::find(ZOOM_LEVELS, this->grid.zoom);
		if (level == (change == ZLC_ZOOM_IN ? std::begin(ZOOM_LEVELS) : std::end(ZOOM_LEVELS) - 1)) return;
		// Must be read before the zoom changes, because `CellAtPixel` multiplies by it. With the
		// corner at (0, 0) and no subscroll, pixel (20, 30) is cell (10, 20), which is tile (20,
		// 40) at zoom 2 but (40, 80) at zoom 4; so the corner moves to (-20, -40).
		const Point tile = this->grid.CellAtPixel(zoom_pt).tile;
		this->grid.zoom = level[change == ZLC_ZOOM_IN ? -1 : 1];
		this->grid.ScrollPlacingTileAt(tile, zoom_pt);
		this->StayOnMap();
	}
	this->SetWidgetDisabledState(W_ZOOM_IN, this->grid.zoom == ZOOM_LEVELS[0]);
	this->SetWidgetDisabledState(W_ZOOM_OUT, this->grid.zoom == *(std::end(ZOOM_LEVELS) - 1));
	this->SetDirty();
}

/** The main view goes there. */
void SmallMapWindow::GoToPixel(Point pixel)
{
	WindowViewPort *vp = GetMainView();
	if (vp == nullptr) return;
	// Uses the pixel within the cell too, so at a coarse zoom the four pixels of a cell lead to
	// different places.
	const Point to = this->grid.CellAtPixel(pixel).GetWorldPoint(this->grid.zoom);
	const Point middle = RemapCoords(to.x, to.y, 0);
	// A view that follows a vehicle would not stay at the place chosen here.
	vp->follow_vehicle = WindowViewPort::NO_VEHICLE;
	vp->dest_scroll_x = middle.x - vp->virtual_width / 2;
	vp->dest_scroll_y = middle.y - vp->virtual_height / 2;
	this->SetDirty();
}

void SmallMapWindow::OnRightClick(Point, int widget)
{
	if (widget == W_MAP) _scrolling_viewport = true;
}

void SmallMapWindow::OnScroll(Point delta)
{
	_cursor.pinned = true;
	// What lies at `delta` becomes the new top left pixel. From subscroll 0, a delta of (5, 0)
	// moves the corner by one cell and leaves subscroll 1. Negative deltas round down: (-1, 0)
	// gives the cell to the left and pixel 3.
	const SmallMapPlace corner = this->grid.CellAtPixel(delta);
	this->grid.corner = corner.tile;
	this->grid.subscroll = corner.pixel;
	this->StayOnMap();
	this->SetDirty();
}

void SmallMapWindow::OnMouseWheel(int wheel)
{
	const Rect map = this->GetWidget<NWidgetBase>(W_MAP)->GetCurrentRect();
	// The cursor is given on the screen, so the places of window and widget and the frame are
	// taken off. Outside the picture the wheel does nothing.
	const Point pixel = {_cursor.pos.x - this->left - map.left - 1, _cursor.pos.y - this->top - map.top - 1};
	const Dimension size = this->GetPictureSize();
	const bool inside = IsInsideBS(pixel.x, 0, size.width) && IsInsideBS(pixel.y, 0, size.height);
	if (inside) this->SetZoomLevel(wheel < 0 ? ZLC_ZOOM_IN : ZLC_ZOOM_OUT, pixel);
}

/* The legend. */

unsigned SmallMapWindow::GetLegendColumns(unsigned width) const { return std::max(1u, width / this->column_width); }

// Rounds up, so 23 industries in 3 columns take 8 rows. The fixed legends set the minimum in every
// mode, so that switching modes does not change the height of the bar. `columns` must not be 0,
// which `GetLegendColumns` ensures.
unsigned SmallMapWindow::GetLegendRows(unsigned columns) const
{
	const unsigned industries = (_legend_from_industries.size() + columns - 1) / columns;
	return std::max(industries, this->min_fixed_rows);
}

unsigned SmallMapWindow::GetLegendHeight(unsigned columns) const
{
	return this->GetLegendRows(columns) * GetCharacterHeight(LEGEND_FONT) + 2;
}

void SmallMapWindow::DrawLegend(const Rect &r) const
{
	const int row_height = GetCharacterHeight(LEGEND_FONT);
	// `ClickLegend` computes the rows in the same way; if the two differed, clicks would hit other
	// entries than the ones drawn.
	const unsigned rows = this->GetLegendRows(this->GetLegendColumns(r.Width()));
	RowRect columns(
		{r.left + 2, r.top + 1, r.right - 3, r.bottom}); // the colours begin at even places from either side
	Rect column = columns.TakeStart(this->column_width);
	unsigned row = 0;
	for (const LegendAndColour &entry : GetSmallMapLegend(map_type)) {
		// Fixed legends break where their tables say so, industries when a column is full.
		if (entry.col_break || (map_type == SMT_INDUSTRY && row == rows)) {
			column = columns.TakeStart(this->column_width);
			row = 0;
		}
		RowRect text(column);
		const int blob = text.TakeStart(BLOB_WIDTH + 1, 1).left;
		const int y = column.top;
		if (map_type == SMT_INDUSTRY) {
			SetDParam(0, entry.legend);
			SetDParam(1, _industries_of_type[entry.type].size());
			DrawString(text, TXT_SMALLMAP_LEGEND_INDUSTRY, entry.show_on_map ? TC_WHITE : TC_LIGHT_BROWN);
		} else {
			DrawString(text, entry.legend, TC_WHITE);
		}
		// One pixel larger on each side than the colour drawn over it, so a border remains around
		// the entries that are shown. It has to be drawn first.
		if (entry.show_on_map) GfxFillRect(blob, y + 1, blob + BLOB_WIDTH, y + row_height - 1, 0);
		GfxFillRect(blob + 1, y + 2, blob + BLOB_WIDTH - 1, y + row_height - 2, entry.colour);
		column.top += row_height;
		row++;
	}
}

/** Hides or shows a type of industry. */
void SmallMapWindow::ClickLegend(Point pt)
{
	if (map_type != SMT_INDUSTRY) return;
	const Rect r = this->GetWidget<NWidgetBase>(W_LEGEND)->GetCurrentRect();
	const unsigned rows = this->GetLegendRows(this->GetLegendColumns(r.Width()));
	const unsigned row = std::max(0, pt.y - r.top - 1) / GetCharacterHeight(LEGEND_FONT);
	// Below the last row the sum would run on into the next column: with 8 rows, row 8 of the
	// first column would be place 8, the top of the second.
	if (row >= rows) return;

	// Entries run down the columns. With columns of 120 and 8 rows, a click 250 from the start in
	// row 3 gives 248 / 120 = 2 and 2 * 8 + 3 = 19. The 2 is the margin that `DrawLegend` leaves.
	const size_t place = std::max(0, RowRect(r).FromStart(pt.x) - 2) / this->column_width * rows + row;
	// The last column may be only partly filled, and there may be room for more columns than are
	// used.
	if (place < _legend_from_industries.size()) {
		_legend_from_industries[place].show_on_map = !_legend_from_industries[place].show_on_map;
	}
	// After a single choice neither button describes the list any more.
	this->SetWidgetsLoweredState(false, W_SHOW_ALL, W_SHOW_NONE);
	this->SetDirty();
}

// Changes the list that `IsIndustryShownOnSmallMap` reads. Of the two buttons, the one that fits
// stays down until a click on the legend.
void SmallMapWindow::ShowAllIndustries(bool show)
{
	for (LegendAndColour &entry : _legend_from_industries) entry.show_on_map = show;
	this->SetWidgetLoweredState(W_SHOW_ALL, show);
	this->SetWidgetLoweredState(W_SHOW_NONE, !show);
	this->SetDirty();
}

void SmallMapWindow::SwitchMapType(SmallMapType type)
{
	// The old button has to be raised before `map_type` is overwritten, as its number is derived
	// from that.
	this->SetWidgetLoweredState(W_TYPES + map_type, false);
	map_type = type;
	this->SetWidgetLoweredState(W_TYPES + map_type, true);
	this->GetWidget<NWidgetStacked>(W_INDUSTRY_BUTTONS)->SetDisplayedPlane(map_type == SMT_INDUSTRY ? 0 : 1);
	this->SetDirty();
}

// Cases that end with `break` play the click sound; those that return stay silent.
void SmallMapWindow::OnClick(Point pt, int widget, int)
{
	switch (widget) {
		case W_MAP: {
			_left_button_clicked = false; // held, it goes on
			const Rect map = this->GetWidget<NWidgetBase>(W_MAP)->GetCurrentRect();
			this->GoToPixel({pt.x - map.left - 1, pt.y - map.top - 1});
			return;
		}
		case W_LEGEND: this->ClickLegend(pt); return;
		case W_SHOW_ALL: this->ShowAllIndustries(true); return;
		case W_SHOW_NONE: this->ShowAllIndustries(false); return;
		case W_SHOW_HEIGHTS:
			_smallmap_industry_show_heightmap = !_smallmap_industry_show_heightmap;
			this->SetWidgetLoweredState(W_SHOW_HEIGHTS, _smallmap_industry_show_heightmap);
			this->SetDirty();
			return;

		case W_ZOOM_IN: this->SetZoomLevel(ZLC_ZOOM_IN, this->GetPictureMiddle()); break;
		case W_ZOOM_OUT: this->SetZoomLevel(ZLC_ZOOM_OUT, this->GetPictureMiddle()); break;
		case W_CENTRE: this->SmallMapCenterOnCurrentPos(); break;
		case W_TOWN_NAMES:
			show_towns = !show_towns;
			this->SetWidgetLoweredState(W_TOWN_NAMES, show_towns);
			this->SetDirty();
			break;
		default:
			// Keeps widgets that are no mode buttons, such as the caption, from being cast to a
			// mode.
			if (widget < W_TYPES || widget >= W_TYPES + SMT_END) return;
			this->SwitchMapType(static_cast<SmallMapType>(widget - W_TYPES));
			break;
	}
	SndPlayFx(SND_CLICK);
}

void ShowSmallMap() { AllocateWindowDescFront<SmallMapWindow>(_smallmap_desc, 0); }

void CentreSmallMapOnView()
{
	// Null while the window is closed; then there is nothing to centre.
	Window *w = FindWindowById(WCL_SMALLMAP, 0);
	if (w != nullptr) static_cast<SmallMapWindow *>(w)->SmallMapCenterOnCurrentPos();
}
