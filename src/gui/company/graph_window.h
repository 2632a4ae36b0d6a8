/**
 * Graphs: lines over a grid, one for each company or cargo, with a dot for each value.
 *
 * Every line has the same columns, up to `num_on_x_axis`; a column without a value breaks it. The grid has always room
 * for `num_vert_lines` columns, so that a graph fills from the left while the game goes on.
 */
#pragma once

#include <array>

#include "base/date_type.h"
#include "base/money.h"
#include "window/window.h"

struct BaseGraphWindow : Window {
	static constexpr int MAX_DATASETS = 32;
	static constexpr int MAX_COLUMNS = 24;
	static constexpr uint8_t NO_MONTH = 255;
	static constexpr Money INVALID_DATAPOINT = Money::MAX; ///< no dot in this column

	void UpdateWidgetSize(int widget, Dimension *size, const Dimension &, Dimension *, Dimension *) override;
	void DrawWidget(const Rect &r, int widget) const override;

protected:
	struct Dataset {
		uint8_t colour = 0; ///< palette entry
		std::array<Money, MAX_COLUMNS> values;
		bool operator==(const Dataset &) const = default;
	};

	/** Each label of the upright axis is a value in `format_str_y_axis`. */
	BaseGraphWindow(int graph_widget, bool has_negative_values, StringID format_str_y_axis);

	void DrawGraph(const Rect &r) const;

	uint32_t excluded_data = 0; ///< a bit for each dataset that isn't drawn
	uint8_t num_dataset = 0;
	uint8_t num_on_x_axis = 0;
	uint8_t num_vert_lines = MAX_COLUMNS;
	uint8_t month = 0; ///< in which the first column begins; NO_MONTH: the columns are numbers
	Year year = 0;
	uint16_t x_values_start = 0; ///< of columns that are numbers
	uint16_t x_values_increment = 0;
	std::array<Dataset, MAX_DATASETS> datasets;

private:
	struct Area;

	Money FindHighestValue() const;
	Money GetLabelStep(Money highest) const;
	uint32_t GetYLabelWidth(Money value) const;
	uint32_t GetXLabelWidth() const;
	Area FindArea(const Rect &r, Money highest) const;
	void DrawGrid(const Area &area) const;
	void DrawLabels(const Rect &r, const Area &area, Money highest) const;
	void DrawLine(const Area &area, const Dataset &dataset, Money highest) const;

	const int graph_widget;
	const bool has_negative_values;
	const StringID format_str_y_axis;
};
