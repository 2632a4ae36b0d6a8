/*
 * Implements the copying, trimming and outlining of pictures and their way into PNG files. Nearly
 * all drawing goes through At and Set, whose bounds checks do the clipping, so positions may be
 * negative or lie past the edge. Operations that change a picture's size or place adjust its
 * offset too, so that it still lines up with others in PutAligned. For output, ContactSheet
 * arranges pictures on one large picture, and WritePng has Render turn entries into RGB bytes
 * before libpng writes them.
 */
#include "picture.h"

#include <algorithm>
#include <cstdio>
#include <memory>

#include <png.h>

namespace art {

void Picture::Fill(int column, int row, int columns, int rows, uint8_t colour)
{
	for (int r = row; r < row + rows; r++) {
		for (int c = column; c < column + columns; c++) this->Set(c, r, colour);
	}
}

void Picture::Put(const Picture &other, int column, int row)
{
	for (int r = 0; r < other.height; r++) {
		for (int c = 0; c < other.width; c++) {
			if (const uint8_t colour = other.At(c, r); colour != 0) this->Set(column + c, row + r, colour);
		}
	}
}

void Picture::PutAligned(const Picture &other, int dx, int dy)
{
	// The difference of the offsets is the place of the other corner in this picture: with x = -31
	// here and -10 there, it lands at column 21.
	this->Put(other, other.x - this->x + dx, other.y - this->y + dy);
}

Picture Recoloured(const Picture &picture, const ColourMap &map)
{
	Picture result = picture;
	// Transparent pixels go through the map as well, so map[0] has to be 0 if they are to stay
	// transparent.
	for (uint8_t &pixel : result.pixels) pixel = map[pixel];
	return result;
}

Picture Mirrored(const Picture &picture)
{
	Picture result = picture;
	// A pixel at place p from the drawing point moves to 1 - p, so 0 and 1 change places. A
	// picture 64 wide at x = -31 gets 2 + 31 - 64 = -31 and stays where it is.
	result.x = 2 - picture.x - picture.width;
	for (int row = 0; row < result.height; row++) {
		const auto first = result.pixels.begin() + static_cast<ptrdiff_t>(row) * result.width;
		std::reverse(first, first + result.width);
	}
	return result;
}

Picture Part(const Picture &picture, int column, int row, int columns, int rows)
{
	// The offset grows by the same amount as the content shifts back. A negative column or row
	// adds an empty margin, which Outlined relies on; the size itself must not be negative.
	Picture result(columns, rows, picture.x + column, picture.y + row);
	result.Put(picture, -column, -row);
	return result;
}

Picture Trimmed(const Picture &picture)
{
	int left = picture.width, top = picture.height, right = -1, bottom = -1;
	for (int row = 0; row < picture.height; row++) {
		for (int column = 0; column < picture.width; column++) {
			if (picture.At(column, row) == 0) continue;
			left = std::min(left, column);
			right = std::max(right, column);
			top = std::min(top, row);
			// Rows are visited downwards, so the latest one with a drawn pixel is the lowest.
			bottom = row;
		}
	}
	if (right < 0) return Picture(1, 1);
	return Part(picture, left, top, right - left + 1, bottom - top + 1);
}

Picture Outlined(const Picture &picture, uint8_t colour)
{
	Picture result = Part(picture, -1, -1, picture.width + 2, picture.height + 2);
	for (int row = 0; row < result.height; row++) {
		for (int column = 0; column < result.width; column++) {
			const int c = column - 1, r = row - 1;
			// Looks at `picture` and not at `result`; otherwise fresh outline pixels would count
			// as drawn and the outline would spread.
			if (picture.At(c, r) != 0) continue;
			const bool beside =
				picture.At(c - 1, r) || picture.At(c + 1, r) || picture.At(c, r - 1) || picture.At(c, r + 1);
			if (beside) result.Set(column, row, colour);
		}
	}
	return result;
}

Picture Moved(Picture picture, int dx, int dy)
{
	picture.x += dx;
	picture.y += dy;
	return picture;
}

namespace {

// Three bytes per pixel, rows from the top without padding, as WritePng hands them to libpng.
struct Image {
	int width, height;
	std::vector<uint8_t> rgb;
};

Image Render(const Picture &picture, const PngLook &look)
{
	const int step = look.half ? 2 : 1;
	// At half size an odd last column or row is dropped: a width of 5 gives 2.
	const int columns = picture.width / step, rows = picture.height / step;
	Image image{columns * look.scale, rows * look.scale, {}};
	image.rgb.resize(static_cast<size_t>(image.width) * image.height * 3);
	const auto colour_at = [&](int column, int row) {
		const uint8_t entry = picture.At(column, row);
		// Transparent pixels take the ground colour before averaging, so edges blend into the
		// ground at half size.
		return entry == 0 ? look.ground : look.palette[entry];
	};
	const auto colour_of = [&](int column, int row) {
		if (!look.half) return colour_at(column, row);
		// Starting at 2 rounds the division by 4 to the nearest: 1, 1, 2, 2 add up to 8 and give
		// 2, not 1.
		Rgb sum{2, 2, 2};
		for (int k = 0; k < 4; k++) {
			const Rgb c = colour_at(2 * column + k % 2, 2 * row + k / 2);
			sum = {sum.r + c.r, sum.g + c.g, sum.b + c.b};
		}
		return Rgb{sum.r / 4, sum.g / 4, sum.b / 4};
	};
	size_t i = 0;
	for (int row = 0; row < image.height; row++) {
		for (int column = 0; column < image.width; column++) {
			const Rgb c = colour_of(column / look.scale, row / look.scale);
			image.rgb[i++] = static_cast<uint8_t>(c.r);
			image.rgb[i++] = static_cast<uint8_t>(c.g);
			image.rgb[i++] = static_cast<uint8_t>(c.b);
		}
	}
	return image;
}

/** Digits of 3 x 5 pixels, rows from the top, three bits each. */
constexpr uint16_t DIGITS[10] = {
	0b111101101101111,
	0b010110010010111,
	0b111001111100111,
	0b111001111001111,
	0b101101111001001,
	0b111100111001111,
	0b111100111101111,
	0b111001001001001,
	0b111101111101111,
	0b111101111001111,
};

void PutNumber(Picture &sheet, int column, int row, int number)
{
	for (char digit : std::to_string(number)) {
		for (int bit = 0; bit < 15; bit++) {
			// Bit 14 is the upper left pixel and bit 0 the lower right one.
			if (DIGITS[(digit - '0') % 10] >> (14 - bit) & 1) sheet.Set(column + bit % 3, row + bit / 3, 1);
		}
		column += 4;
	}
}

} // namespace

bool WritePng(const Picture &picture, const std::string &path, const PngLook &look)
{
	const Image image = Render(picture, look);
	// A picture one pixel wide or high has no pixels left at half size and counts as a failure.
	if (image.rgb.empty()) return false;
	png_image png{};
	png.version = PNG_IMAGE_VERSION;
	png.width = static_cast<png_uint_32>(image.width);
	png.height = static_cast<png_uint_32>(image.height);
	png.format = PNG_FORMAT_RGB;
	return png_image_write_to_file(&png, path.c_str(), 0, image.rgb.data(), 0, nullptr) != 0;
}

// Works in two passes, because the height of the sheet is known only once all pictures have their
// places. Pictures 64 wide advance by 68, so 17 fit into a row of 1200.
Picture ContactSheet(const std::vector<LabelledPicture> &pictures, int width)
{
	constexpr int GAP = 4, LABEL = 7;
	struct Place {
		int column, row;
	};
	std::vector<Place> places;
	int column = GAP, row = GAP, row_height = 0;
	for (const auto &[number, picture] : pictures) {
		// A digit takes 4 columns with its gap, so a long number under a narrow picture doesn't
		// run into the next one.
		const int needed = std::max(picture.width, 4 * static_cast<int>(std::to_string(number).size()));
		// The first picture of a row never wraps, even if it is too wide; the sheet then cuts it
		// off at the right.
		if (column > GAP && column + needed + GAP > width) {
			column = GAP;
			row += row_height + LABEL + GAP;
			row_height = 0;
		}
		places.push_back({column, row});
		column += needed + GAP;
		row_height = std::max(row_height, picture.height);
	}
	Picture sheet(width, row + row_height + LABEL + GAP);
	for (size_t i = 0; i < pictures.size(); i++) {
		const auto &[number, picture] = pictures[i];
		sheet.Put(picture, places[i].column, places[i].row);
		PutNumber(sheet, places[i].column, places[i].row + picture.height + 1, number);
	}
	return sheet;
}

} // namespace art
