/**
 * A picture of palette entries, and the few operations that drawings are put together with.
 *
 * Columns and rows count from the upper left corner. The offset (x, y) tells where that corner lies, seen from the
 * point at which the game draws the picture. Entry 0 is transparent. Invariant: reading outside a picture gives 0,
 * drawing outside does nothing.
 */
#pragma once

#include <cstdint>
#include <string>
#include <vector>

#include "palette.h"

namespace art {

struct Picture {
	int width = 0;
	int height = 0;
	int x = 0; ///< from the drawing point to the left edge
	int y = 0; ///< from the drawing point to the top edge
	std::vector<uint8_t> pixels;

	Picture() = default;
	Picture(int width, int height, int x = 0, int y = 0, uint8_t colour = 0)
		: width(width), height(height), x(x), y(y), pixels(static_cast<size_t>(width) * height, colour)
	{
	}

	bool operator==(const Picture &) const = default;

	bool Holds(int column, int row) const
	{
		return column >= 0 && row >= 0 && column < this->width && row < this->height;
	}
	uint8_t At(int column, int row) const
	{
		return this->Holds(column, row) ? this->pixels[static_cast<size_t>(row) * this->width + column] : 0;
	}
	void Set(int column, int row, uint8_t colour)
	{
		if (this->Holds(column, row)) this->pixels[static_cast<size_t>(row) * this->width + column] = colour;
	}

	/** Fills a rectangle. */
	void Fill(int column, int row, int columns, int rows, uint8_t colour);

	/** Lays `other` over this picture with its corner at (column, row). */
	void Put(const Picture &other, int column, int row);

	/** Lays `other` over this picture as the game would, both drawn at the same point moved by (dx, dy). */
	void PutAligned(const Picture &other, int dx = 0, int dy = 0);
};

/** A copy with every colour replaced. */
Picture Recoloured(const Picture &picture, const ColourMap &map);

/** Left and right changed, as in a mirror that stands on the middle line of a tile. */
Picture Mirrored(const Picture &picture);

/** A copy of a part; what lies outside is transparent. The part stays where it was drawn. */
Picture Part(const Picture &picture, int column, int row, int columns, int rows);

/** Without its empty edges, drawn at the same place. A picture with nothing on it becomes one transparent pixel. */
Picture Trimmed(const Picture &picture);

/** One pixel larger on every side, with `colour` beside everything drawn, but not across corners. */
Picture Outlined(const Picture &picture, uint8_t colour = 1);

/** Moved on the screen. */
Picture Moved(Picture picture, int dx, int dy);

/** How a PNG shows pictures. */
struct PngLook {
	Palette palette = ShownPalette();
	Rgb ground = {120, 150, 110}; ///< behind transparent pixels
	int scale = 1;                ///< every pixel so many times as wide and high
	bool half = false;            ///< four pixels averaged into one, as the small screen shows them
};

/** Writes a picture for people to look at; false when the file can't be written. */
bool WritePng(const Picture &picture, const std::string &path, const PngLook &look = {});

struct LabelledPicture {
	int number;
	Picture picture;
};

/** All pictures in rows, each above its number. */
Picture ContactSheet(const std::vector<LabelledPicture> &pictures, int width = 1200);

} // namespace art
