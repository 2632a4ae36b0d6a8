/**
 * Pixel positions, sizes and rectangles.
 */
#pragma once

#include <cstdint>

struct Point {
	int x = 0;
	int y = 0;

	constexpr bool operator==(const Point &) const = default;
};

struct Dimension {
	uint32_t width = 0;
	uint32_t height = 0;

	constexpr bool operator==(const Dimension &) const = default;
};

/** All four sides belong to the rectangle. */
struct Rect {
	int left = 0;
	int top = 0;
	int right = 0;
	int bottom = 0;

	constexpr int Width() const { return this->right - this->left + 1; }
	constexpr int Height() const { return this->bottom - this->top + 1; }
	constexpr bool operator==(const Rect &) const = default;
};

/** The smallest size that both fit into. */
constexpr Dimension maxdim(const Dimension &d1, const Dimension &d2)
{
	return {d1.width > d2.width ? d1.width : d2.width, d1.height > d2.height ? d1.height : d2.height};
}
