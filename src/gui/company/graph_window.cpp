/** Draws graphs. */
#include "gui/company/graph_window.h"

#include <algorithm>

#include "base/bitmath_func.h"
#include "catalogue/texts/common.h"
#include "catalogue/texts/date.h"
#include "catalogue/texts/graph.h"
#include "gfx/fontcache.h"
#include "gfx/gfx_func.h"
#include "gfx/palette.h"
#include "text/strings_func.h"

namespace {

// Draws money values as a line graph in one widget. DrawGraph() first finds the end of the scale
// from the datasets that aren't excluded, then FindArea() places the grid so that the labels of
// that scale fit beside it, and then grid, labels and lines are drawn. Scale and area are found
// anew for each painting and handed on, so that dots and labels agree. Columns stand for quarters
// or, with NO_MONTH, for plain numbers, and both measuring and drawing must tell the two apart in
// the same way.
constexpr int GRID_ROWS = 8;
constexpr int MONTHS_IN_QUARTER = 3;
constexpr int AXIS_COLOUR = 215;
constexpr int ROOM_FOR_TICKS = 9; ///< between the left edge and the axis, beside the labels

Money GetSize(Money value) { return value < 0 ? -value : value; }

/** The text below a column that begins in a month; the first of a year also tells the year. */
StringID SetQuarterLabel(int month, Year year)
{
	// The parameters stay set for the caller, who has to measure or draw the text before others
	// are set.
	SetDParam(0, TXT_DATE_MONTH_SHORT_JANUARY + month);
	// A quarter that begins in month 9 ends in 9 + 3 - 1 = 11, the last of the year.
	SetDParam(1, TXT_DATE_MONTH_SHORT_JANUARY + month + MONTHS_IN_QUARTER - 1);
	SetDParam(2, year);
	return month == 0 ? TXT_GRAPH_QUARTER_YEAR : TXT_GRAPH_QUARTER;
}

void GoToNextQuarter(int &month, Year &year)
{
	month += MONTHS_IN_QUARTER;
	if (month < 12) return;
	// From month 9 the sum is 12, which becomes month 0 of the next year. Nothing is lost by this
	// as long as the months are multiples of 3.
	month = 0;
	year++;
}

} // namespace

/** Where the grid lies. */
struct BaseGraphWindow::Area {
	int left; ///< the upright axis
	int top;
	int row_height;
	int column_width;
	int axis; ///< from the top down to the level axis
	int columns;

	// Columns have whole pixels, so what the division in FindArea() leaves over stays free to the
	// right of this.
	int Right() const { return this->left + this->columns * this->column_width; }
	int Bottom() const { return this->top + GRID_ROWS * this->row_height; }
};

BaseGraphWindow::BaseGraphWindow(int graph_widget, bool has_negative_values, StringID format_str_y_axis)
	: graph_widget(graph_widget), has_negative_values(has_negative_values), format_str_y_axis(format_str_y_axis)
{
	SetWindowDirty(WCL_GRAPH_LEGEND, 0);
}

/** The end of the scale: a tenth above the largest value, and a multiple of the number of rows. */
Money BaseGraphWindow::FindHighestValue() const
{
	Money highest = 0;
	for (int i = 0; i < this->num_dataset; i++) {
		if (HasBit(this->excluded_data, i)) continue;
		for (int column = 0; column < this->num_on_x_axis; column++) {
			const Money value = this->datasets[i].values[column];
			// INVALID_DATAPOINT is the largest Money there is; without this check a single gap
			// would set the scale.
			if (value != INVALID_DATAPOINT) highest = std::max(highest, GetSize(value));
		}
	}
	// With no values, or only zeros, the labels go up by 1, and DrawLine() doesn't divide by 0.
	if (highest == 0) return GRID_ROWS;
	highest += highest / 10;
	// A largest value of 1000 becomes 1100, which leaves 4 when divided by 8, so the scale ends at
	// 1104.
	const int64_t rest = int64_t{highest} % GRID_ROWS;
	return rest == 0 ? highest : highest + (GRID_ROWS - rest);
}

/** Between two labels; below a level axis in the middle they are negative. */
Money BaseGraphWindow::GetLabelStep(Money highest) const
{
	// Nothing is lost in the division, as the scale is a multiple of the rows. With 1104 the step
	// is 138, down to 0 after eight rows; with negative values it is 276, down to -1104.
	return highest / GRID_ROWS * (this->has_negative_values ? 2 : 1);
}

uint32_t BaseGraphWindow::GetYLabelWidth(Money value) const
{
	SetDParam(0, this->format_str_y_axis);
	SetDParam(1, value);
	return GetStringBoundingBox(TXT_GRAPH_Y_LABEL).width;
}

uint32_t BaseGraphWindow::GetXLabelWidth() const
{
	uint32_t width = 0;
	if (this->month == NO_MONTH) {
		// This is the number after the last column's, so with 24 columns from 10 in steps of 10 it
		// measures 250, while the last label is 240.
		SetDParam(0, this->x_values_start + this->x_values_increment * this->num_on_x_axis);
		width = GetStringBoundingBox(TXT_COMMON_NUMBER_GROUPED).width;
	} else {
		int m = this->month;
		Year y = this->year;
		for (int i = 0; i < this->num_on_x_axis; i++) {
			width = std::max(width, GetStringBoundingBox(SetQuarterLabel(m, y)).width);
			GoToNextQuarter(m, y);
		}
	}
	return width + 5;
}

void BaseGraphWindow::UpdateWidgetSize(int widget, Dimension *size, const Dimension &, Dimension *, Dimension *)
{
	if (widget != this->graph_widget) return;
	// Labels of months take three lines and numbers one, hence the two lines more. FindArea()
	// keeps the same room free at the bottom.
	const uint32_t lines = this->month == NO_MONTH ? 20 : 22;
	const uint32_t width = this->GetYLabelWidth(Money::MAX) + this->GetXLabelWidth() * this->num_on_x_axis + 14;
	size->width = std::max(size->width, std::min<uint32_t>(width, _screen.width)); // so large sums may take room later
	size->height = std::max({size->height, lines * GetCharacterHeight(FS_SMALL) + 9, size->width / 3});
}

void BaseGraphWindow::DrawWidget(const Rect &r, int widget) const
{
	if (widget == this->graph_widget) this->DrawGraph(r);
}

BaseGraphWindow::Area BaseGraphWindow::FindArea(const Rect &r, Money highest) const
{
	uint32_t label_width = 0;
	// Goes through the same labels as DrawLabels(), because the widest needn't be the first: a
	// negative one also has its sign.
	Money label = highest;
	for (int i = 0; i <= GRID_ROWS; i++) {
		label_width = std::max(label_width, this->GetYLabelWidth(label));
		label -= this->GetLabelStep(highest);
	}

	const int line_height = GetCharacterHeight(FS_SMALL);
	Area area;
	area.top = r.top + 5 + line_height / 2;
	// Rounded down to whole pixels: of 270 pixels each row gets 33, and 6 stay free at the bottom.
	area.row_height = (r.bottom - 4 - (this->month == NO_MONTH ? 1 : 3) * line_height - area.top) / GRID_ROWS;
	area.left = r.left + ROOM_FOR_TICKS + static_cast<int>(label_width);
	area.columns = this->num_vert_lines;
	// Divides by the columns of the grid, not by those with values, so a graph keeps its scale
	// while it fills. `num_vert_lines` must not be 0.
	area.column_width = (r.right - 5 - area.left) / area.columns;
	area.axis = area.row_height * (this->has_negative_values ? GRID_ROWS / 2 : GRID_ROWS);
	return area;
}

void BaseGraphWindow::DrawGraph(const Rect &r) const
{
	const Money highest = this->FindHighestValue();
	const Area area = this->FindArea(r, highest);
	this->DrawGrid(area);
	if (this->num_on_x_axis == 0) return;

	this->DrawLabels(r, area, highest);
	for (int i = 0; i < this->num_dataset; i++) {
		if (!HasBit(this->excluded_data, i)) this->DrawLine(area, this->datasets[i], highest);
	}
}

void BaseGraphWindow::DrawGrid(const Area &area) const
{
	const int grid_colour = _colour_gradient[COLOUR_GREY][4];
	// Begins with 1, since the line at the left edge is the upright axis.
	for (int i = 1; i <= area.columns; i++) {
		const int x = area.left + i * area.column_width;
		GfxFillRect(x, area.top, x, area.Bottom(), grid_colour);
	}
	for (int i = 0; i <= GRID_ROWS; i++) {
		const int y = area.top + i * area.row_height;
		GfxFillRect(area.left - 3, y, area.left - 1, y, AXIS_COLOUR);
		GfxFillRect(area.left, y, area.Right(), y, grid_colour);
	}
	// The axes come last, so that they cover the grey lines in the same places.
	GfxFillRect(area.left, area.top, area.left, area.Bottom(), AXIS_COLOUR);
	GfxFillRect(area.left, area.top + area.axis, area.Right(), area.top + area.axis, AXIS_COLOUR);
}

void BaseGraphWindow::DrawLabels(const Rect &r, const Area &area, Money highest) const
{
	Money label = highest;
	int y = area.top - GetCharacterHeight(FS_NORMAL) / 2;
	for (int i = 0; i <= GRID_ROWS; i++) {
		SetDParam(0, this->format_str_y_axis);
		SetDParam(1, label);
		DrawString(r.left + 5, area.left - 4, y, TXT_GRAPH_Y_LABEL, TC_BLACK, ALIGN_RIGHT | ALIGN_FORCE);
		label -= this->GetLabelStep(highest);
		y += area.row_height;
	}

	/* Where they would touch each other, every second one is left out. */
	const bool is_crowded = static_cast<int>(this->GetXLabelWidth()) > area.column_width;
	const int top = area.Bottom() + 2;
	int m = this->month;
	Year this_year = this->year;
	for (int i = 0; i < this->num_on_x_axis; i++) {
		const int x = area.left + i * area.column_width;
		if (this->month == NO_MONTH) {
			if (is_crowded && i % 2 == 0) continue;
			SetDParam(0, this->x_values_start + i * this->x_values_increment);
			DrawString(x - 2, x + area.column_width + 2, top, TXT_COMMON_NUMBER_GROUPED, TC_BLACK, ALIGN_CENTRE);
		} else {
			const StringID text = SetQuarterLabel(m, this_year);
			// Months 0 and 6 keep their labels, so the one that tells the year is never left out.
			// A label may reach into the next column, as its room ends only at the widget's edge.
			const bool has_room = !is_crowded || m % 6 == 0;
			if (has_room) DrawStringMultiLine(x, r.right, top, this->height, text, TC_BLACK, ALIGN_LEFT | ALIGN_FORCE);
			GoToNextQuarter(m, this_year);
		}
	}
}

void BaseGraphWindow::DrawLine(const Area &area, const Dataset &dataset, Money highest) const
{
	Point previous{};
	for (int i = 0; i < this->num_on_x_axis; i++) {
		const Money value = dataset.values[i];
		if (value == INVALID_DATAPOINT) continue;
		/* Of large values the last digits don't matter, and without them the product has room. */
		const int spare_bits = std::max(FindLastBit(area.axis) + FindLastBit(GetSize(value)) - 31, 0);
		// An axis of 200 pixels has its last bit at 7 and a value of 2^40 at 40, so 16 bits are
		// dropped and the unit is 65536. The scale is at least as large as the value, so the
		// divisor below doesn't become 0.
		const int64_t unit = int64_t{1} << spare_bits;
		// On a scale to 1104 with an axis of 200 pixels, 552 lies 100 pixels above the level axis
		// and -552 as many below it.
		const int64_t above_axis = int64_t{value} / unit * area.axis / (int64_t{highest} / unit);

		const Point pt{area.left + area.column_width / 2 + i * area.column_width,
			area.top + area.axis - static_cast<int>(above_axis)};
		GfxFillRect(pt.x - 1, pt.y - 1, pt.x + 1, pt.y + 1, dataset.colour);
		// After a gap `previous` still holds the dot before it, so the neighbouring value has to
		// decide. A value between two gaps is a dot without a line.
		const bool goes_on = i > 0 && dataset.values[i - 1] != INVALID_DATAPOINT;
		if (goes_on) {
			GfxDrawLine(previous.x, previous.y, pt.x, pt.y, dataset.colour);
			GfxDrawLine(previous.x, previous.y + 1, pt.x, pt.y + 1, dataset.colour); // else the small display loses it
		}
		previous = pt;
	}
}
