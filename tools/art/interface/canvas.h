/**
 * Free drawing: filled shapes with soft shading, and strokes.
 *
 * Places are in pixels, (0, 0) is the upper left corner of the canvas. A shade between two entries of a ramp is woven
 * of both, a chequer board that the small screen averages. Invariant: a pixel belongs to a shape when its middle lies
 * inside.
 */
#pragma once

#include <span>
#include <vector>

#include "picture.h"

namespace art {

struct Point {
	double x, y;
};
using Outline = std::vector<Point>;

/** A closed curve through points. */
Outline Smooth(const Outline &points);
/** A curve through points that ends at the last. */
Outline SmoothLine(const Outline &points);
Outline Oval(double x, double y, double width, double height);
Outline Box(double left, double top, double right, double bottom);

/** Left and right changed about a middle line. */
Outline MirroredAt(Outline points, double middle);
Outline MovedBy(Outline points, double dx, double dy);

/** A ramp, a place on it, and how the shade changes from left to right and from top to bottom of a shape. */
struct Paint {
	std::span<const uint8_t> ramp;
	double level;
	double across = 0;
	double down = 0;
};

class Canvas {
public:
	Canvas(int width, int height) : picture(width, height) {}

	void Fill(const Outline &shape, const Paint &paint);
	void Fill(const Outline &shape, uint8_t colour);
	void Stroke(const Outline &line, double width, uint8_t colour);

	/** A shape with a line around it. */
	void Draw(const Outline &shape, const Paint &paint, uint8_t edge, double width = 1.2);

	/** Only changes pixels that are drawn already. */
	void Shade(const Outline &shape, const ColourMap &map);

	Picture picture;
};

/** The entry of a ramp for a shade, woven where it lies between two. */
uint8_t ShadeAt(std::span<const uint8_t> ramp, double level, int column, int row);

} // namespace art
