/** The lengths, areas and heights that are shown during a drag. */
#include "viewport/drag_measure.h"

#include <algorithm>
#include <cstdlib>

#include "base/log.h"
#include "catalogue/texts/viewport.h"
#include "grid/tile_map.h"
#include "viewport/tile_place.h"
#include "viewport/tilehighlight.h"
#include "window/tooltip.h"

namespace {

/** A line whose two ends lie on each other's other side when it has an even length. */
constexpr uint8_t flip_style_direction[] = {TRACK_X, TRACK_Y, TRACK_LOWER, TRACK_UPPER, TRACK_RIGHT, TRACK_LEFT};

/** The height of the higher of two corners. */
int HigherOf(TileIndex tile, const TileIndexDiffC (&corners)[2])
{
	const auto height = [tile](TileIndexDiffC c) { return TileHeight(tile + ToTileIndexDiff(c)); };
	return static_cast<int>(std::max(height(corners[0]), height(corners[1])));
}

/** How much higher the end of a drag lies than its start, as it is shown. */
int CalcHeightdiff(HighLightStyle style, unsigned distance, TileIndex start_tile, TileIndex end_tile)
{
	constexpr int SHOWN_PER_LEVEL = 25;
	/* The corners at which a line begins and ends, by direction. */
	static constexpr TileIndexDiffC LINE_START[][2] = {
		{{1, 0}, {1, 1}}, {{0, 1}, {1, 1}}, {{1, 0}, {0, 0}}, {{1, 0}, {1, 1}}, {{1, 0}, {1, 1}}, {{0, 1}, {1, 1}}};
	static constexpr TileIndexDiffC LINE_END[][2] = {
		{{0, 1}, {0, 0}}, {{1, 0}, {0, 0}}, {{0, 1}, {0, 0}}, {{1, 1}, {0, 1}}, {{1, 0}, {0, 0}}, {{0, 0}, {0, 1}}};

	if (start_tile == end_tile) return 0;
	const unsigned x0 = TileX(start_tile), y0 = TileY(start_tile);
	const unsigned x1 = TileX(end_tile), y1 = TileY(end_tile);
	const bool is_line = (style & (HLS_LINE | HLS_RAIL)) != 0;
	if (!is_line && (style & (HLS_AREA | HLS_POINT)) == 0) NOT_REACHED();

	const bool swapped = is_line ? x0 < x1 || (x0 == x1 && y0 < y1) : x0 != x1 && y1 < y0;
	if (swapped) std::swap(start_tile, end_tile);

	int h0, h1;
	if (is_line) {
		int direction = TrackOf(style);
		if (swapped && distance % 2 == 0) direction = flip_style_direction[direction];
		h0 = HigherOf(start_tile, LINE_START[direction]);
		if (distance % 2 == 0) direction = flip_style_direction[direction];
		h1 = HigherOf(end_tile, LINE_END[direction]);
	} else if ((style & HLS_AREA) != 0) {
		const bool along_x = TileX(start_tile) < TileX(end_tile);
		h0 = static_cast<int>(TileHeight(start_tile + (along_x ? 0 : TileDiffXY(1, 0))));
		h1 = static_cast<int>(TileHeight(end_tile + (along_x ? TileDiffXY(1, 1) : TileDiffXY(0, 1))));
	} else {
		h0 = static_cast<int>(TileHeight(start_tile));
		h1 = static_cast<int>(TileHeight(end_tile));
	}
	return (swapped ? h0 - h1 : h1 - h0) * SHOWN_PER_LEVEL;
}

/** Tells a size and, when there is one, a difference in height. */
void ShowMeasurement(StringID flat, StringID with_height, std::vector<StringParameter> params, int height)
{
	if (height != 0) params.emplace_back(static_cast<uint64_t>(static_cast<int64_t>(height)));
	GuiShowTooltips(height != 0 ? with_height : flat, std::move(params), true);
}

} // namespace

void ShowLength(unsigned length, int height)
{
	ShowMeasurement(TXT_VIEWPORT_MEASURE_LENGTH, TXT_VIEWPORT_MEASURE_LENGTH_HEIGHT, {length}, height);
}

void MeasureLine(Point end, int direction)
{
	const TileIndex t0 = TileOf(_thd.drag_start), t1 = TileOf(end);
	const unsigned distance = DistanceManhattan(t0, t1);
	if (distance == 0) {
		GuiShowTooltips(0, {}, true);
	} else {
		ShowLength(distance + 1, CalcHeightdiff(LineStyle(direction), 0, t0, t1));
	}
}

void MeasureArea(Point end)
{
	const TileIndex t0 = TileOf(_thd.drag_start), t1 = TileOf(end);
	const unsigned size_x = std::abs(static_cast<int>(TileX(t0)) - static_cast<int>(TileX(t1))) + 1;
	const unsigned size_y = std::abs(static_cast<int>(TileY(t0)) - static_cast<int>(TileY(t1))) + 1;
	if (size_x == 1 && size_y == 1) {
		GuiShowTooltips(0, {}, true);
		return;
	}
	HighLightStyle style = _thd.drag_style;
	if ((style & HLS_AREA) != 0 && size_x == 1) {
		style = LineStyle(TRACK_Y);
	} else if ((style & HLS_AREA) != 0 && size_y == 1) {
		style = LineStyle(TRACK_X);
	}
	ShowMeasurement(TXT_VIEWPORT_MEASURE_AREA, TXT_VIEWPORT_MEASURE_AREA_HEIGHT, {size_x, size_y},
		CalcHeightdiff(style, 0, t0, t1));
}

void MeasureTrack(HighLightStyle style, Point end)
{
	const TileIndex t0 = TileOf(_thd.drag_start), t1 = TileOf(end);
	const unsigned distance = DistanceManhattan(t0, t1);
	if (distance == 0) {
		GuiShowTooltips(0, {}, true);
		return;
	}
	const bool diagonal = TrackOf(style) > TRACK_Y; // on the map, and two pieces on most tiles
	ShowLength(diagonal ? (distance + 2) / 2 : distance + 1, CalcHeightdiff(style, distance + 1, t0, t1));
}
