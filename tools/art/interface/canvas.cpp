/*
 * Turns outlines, which are lists of points, into pixels of a palette picture. Curves are first
 * cut into short straight pieces; shapes are then filled row by row between their crossings with
 * the middle of the row, while strokes take the pixels near enough to a piece of the line. Both
 * Fill methods and Shade share one scan, so the same outline covers the same pixels in each. Draw
 * fills before it strokes, which keeps the edge on top.
 */
#include "interface/canvas.h"

#include <algorithm>
#include <cmath>

namespace art {

namespace {

constexpr double PI = 3.14159265358979323846;
constexpr int STEPS = 8; ///< pieces of a curve between two points

/** A curve through b and c that heads for their neighbours. */
Point Between(const Point &a, const Point &b, const Point &c, const Point &d, double t)
{
	// A Catmull-Rom spline: t = 0 gives p1 and t = 1 gives p2, so the curve passes through the
	// given points.
	const auto mix = [t](double p0, double p1, double p2, double p3) {
		return 0.5 * (2 * p1 + (p2 - p0) * t + (2 * p0 - 5 * p1 + 4 * p2 - p3) * t * t +
						 (3 * p1 - p0 - 3 * p2 + p3) * t * t * t);
	};
	return {mix(a.x, b.x, c.x, d.x), mix(a.y, b.y, c.y, d.y)};
}

struct Bounds {
	double left, top, right, bottom;
};

// An empty outline leaves the limits crossed, with top above 0 and bottom below it, and the scan
// over rows then runs zero times.
Bounds BoundsOf(const Outline &shape)
{
	Bounds b{1e9, 1e9, -1e9, -1e9};
	for (const Point &p : shape) {
		b = {std::min(b.left, p.x), std::min(b.top, p.y), std::max(b.right, p.x), std::max(b.bottom, p.y)};
	}
	return b;
}

/** Calls `draw` for every pixel whose middle lies inside. */
template <typename Draw>
void ForEachInside(const Outline &shape, int height, Draw draw)
{
	const Bounds bounds = BoundsOf(shape);
	const int first = std::max(0, static_cast<int>(std::floor(bounds.top - 0.5))),
			  last = std::min(height - 1, static_cast<int>(std::ceil(bounds.bottom)));
	std::vector<double> crossings;
	for (int row = first; row <= last; row++) {
		const double y = row + 0.5;
		crossings.clear();
		for (size_t i = 0; i < shape.size(); i++) {
			const Point &a = shape[i], &b = shape[(i + 1) % shape.size()];
			// Counting one end of an edge and not the other makes a shared corner count once.
			// Level edges never pass the test, so the division cannot be by zero.
			if ((a.y <= y) != (b.y <= y)) crossings.push_back(a.x + (y - a.y) * (b.x - a.x) / (b.y - a.y));
		}
		std::sort(crossings.begin(), crossings.end());
		// Crossings are taken in pairs, so where an outline overlaps itself an even depth stays
		// empty. Between 2.3 and 5.5 the columns 2, 3 and 4 are drawn.
		for (size_t i = 0; i + 1 < crossings.size(); i += 2) {
			for (int column = static_cast<int>(std::ceil(crossings[i] - 0.5)); column + 0.5 < crossings[i + 1];
				 column++)
				draw(column, row);
		}
	}
}

} // namespace

Outline Smooth(const Outline &points)
{
	Outline curve;
	const size_t n = points.size();
	for (size_t i = 0; i < n; i++) {
		for (int k = 0; k < STEPS; k++) {
			curve.push_back(Between(points[(i + n - 1) % n], points[i], points[(i + 1) % n], points[(i + 2) % n],
				static_cast<double>(k) / STEPS));
		}
	}
	return curve;
}

Outline SmoothLine(const Outline &points)
{
	Outline curve;
	// Needs at least one point, since the subtraction is unsigned. Three points give 2 * 8 + 1 =
	// 17.
	const size_t last = points.size() - 1;
	for (size_t i = 0; i < last; i++) {
		for (int k = 0; k < STEPS; k++) {
			curve.push_back(Between(points[i == 0 ? 0 : i - 1], points[i], points[i + 1], points[std::min(i + 2, last)],
				static_cast<double>(k) / STEPS));
		}
	}
	curve.push_back(points[last]);
	return curve;
}

// `width` and `height` are radii, so the oval is twice as wide and high as they say.
Outline Oval(double x, double y, double width, double height)
{
	Outline oval;
	constexpr int POINTS = 32;
	for (int k = 0; k < POINTS; k++)
		oval.push_back({x + width * std::cos(2 * PI * k / POINTS), y + height * std::sin(2 * PI * k / POINTS)});
	return oval;
}

Outline Box(double left, double top, double right, double bottom)
{
	return {{left, top}, {right, top}, {right, bottom}, {left, bottom}};
}

Outline MirroredAt(Outline points, double middle)
{
	for (Point &p : points) p.x = 2 * middle - p.x;
	return points;
}

Outline MovedBy(Outline points, double dx, double dy)
{
	for (Point &p : points) p = {p.x + dx, p.y + dy};
	return points;
}

uint8_t ShadeAt(std::span<const uint8_t> ramp, double level, int column, int row)
{
	const double place = std::clamp(level, 0.0, static_cast<double>(ramp.size() - 1));
	const double lower = std::floor(place), part = place - lower;
	// Level 3.2 gives entry 3, 3.8 gives entry 4, and 3.5 alternates between them.
	const bool up = part > 0.75 || (part > 0.25 && (column + row) % 2 == 0);
	return ramp[std::min(static_cast<size_t>(lower) + (up ? 1 : 0), ramp.size() - 1)];
}

void Canvas::Fill(const Outline &shape, const Paint &paint)
{
	const Bounds b = BoundsOf(shape);
	// Both places run from -0.5 to 0.5, so `across` and `down` are the whole change over the
	// shape. The minimum of 1 avoids dividing by nothing.
	const double width = std::max(1.0, b.right - b.left), height = std::max(1.0, b.bottom - b.top);
	ForEachInside(shape, this->picture.height, [&](int column, int row) {
		const double across = (column + 0.5 - b.left) / width - 0.5, down = (row + 0.5 - b.top) / height - 0.5;
		this->picture.Set(
			column, row, ShadeAt(paint.ramp, paint.level + across * paint.across + down * paint.down, column, row));
	});
}

void Canvas::Fill(const Outline &shape, uint8_t colour)
{
	ForEachInside(shape, this->picture.height, [&](int column, int row) { this->picture.Set(column, row, colour); });
}

void Canvas::Stroke(const Outline &line, double width, uint8_t colour)
{
	const double reach = width / 2;
	for (size_t i = 0; i + 1 < line.size(); i++) {
		const Point &a = line[i], &b = line[i + 1];
		// The tiny minimum lets a piece without length become a dot.
		const double dx = b.x - a.x, dy = b.y - a.y, square = std::max(1e-9, dx * dx + dy * dy);
		for (int row = static_cast<int>(std::floor(std::min(a.y, b.y) - reach)); row <= std::max(a.y, b.y) + reach;
			 row++) {
			for (int column = static_cast<int>(std::floor(std::min(a.x, b.x) - reach));
				 column <= std::max(a.x, b.x) + reach; column++) {
				const double x = column + 0.5 - a.x, y = row + 0.5 - a.y;
				const double t = std::clamp((x * dx + y * dy) / square, 0.0, 1.0);
				const double away = std::hypot(x - t * dx, y - t * dy);
				// A reach of at least half a pixel keeps thin lines from breaking up.
				if (away <= std::max(reach, 0.5)) this->picture.Set(column, row, colour);
			}
		}
	}
}

void Canvas::Draw(const Outline &shape, const Paint &paint, uint8_t edge, double width)
{
	this->Fill(shape, paint);
	Outline closed = shape;
	closed.push_back(shape.front());
	this->Stroke(closed, width, edge);
}

void Canvas::Shade(const Outline &shape, const ColourMap &map)
{
	ForEachInside(shape, this->picture.height, [&](int column, int row) {
		if (const uint8_t old = this->picture.At(column, row); old != 0) this->picture.Set(column, row, map[old]);
	});
}

} // namespace art
