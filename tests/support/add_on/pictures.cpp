/*
 * Pictures pass through here in two steps: ReadPictures turns words into Picture values and checks
 * their sizes while the line of the text is still known, and AddPicture later draws one of them
 * into a file from its shape, colour and frame. Pixels don't exist before that second step, so a
 * statement with many pictures costs little until it is written. Tone needs neither step; it
 * computes a sine wave and returns the finished record.
 */
#include "support/add_on/pictures.h"

#include <algorithm>
#include <array>
#include <cmath>
#include <cstdlib>
#include <numbers>

#include "base/random_func.h"
#include "pack/samples.h"

namespace add_on {

namespace {

constexpr Name COLOURS[] = {
	{"black", 215},
	{"white", 15},
	{"grey", 19},
	{"red", 183},
	{"green", 206},
	{"blue", 149},
	{"yellow", 51},
	{"brown", 109},
	{"orange", 187},
	{"purple", 172},
	{"pink", 48},
	{"company", 202},
};

constexpr int MAX_WIDTH = 1000;
constexpr int MAX_HEIGHT = 255;
constexpr int MAX_NOISE = 60000; ///< pixels; they can't be packed, and a record has room for 65535 bytes

} // namespace

void ReadPictures(Words &words, std::vector<Picture> &pictures)
{
	while (!words.AtEnd()) {
		Picture picture;
		if (words.Take("tile")) {
			// The offset of -31 puts the middle of the 64 pixels near the point where the tile is
			// drawn.
			picture = {.shape = Picture::TILE, .frame = {64, 31, -31, 0}};
		} else if (words.Take("map")) {
			picture.shape = Picture::COLOUR_MAP;
		} else {
			const Token &size = words.Take(Token::SIZE, "a picture, like 32x12 red");
			picture.frame = {static_cast<int>(size.number), size.height, 0, 0};
			if (words.Take("noise")) picture.shape = Picture::NOISE;
		}
		// Noise is the one shape without a colour word; behind the others a missing colour is an
		// error.
		if (picture.shape != Picture::NOISE) picture.colour = static_cast<uint8_t>(words.Named(COLOURS, "a colour"));
		if (words.Take("at")) {
			picture.frame.x = static_cast<int>(words.Number(-0x8000, 0x7FFF));
			picture.frame.y = static_cast<int>(words.Number(-0x8000, 0x7FFF));
		}
		const int times = words.Times();
		const int step = words.Take("wider") ? 1 : 0;
		// The limits are checked again for each picture, because `wider` can push a later one over
		// them: 999x10 red * 3 wider fails at the third, which would be 1001 wide.
		for (int i = 0; i < times; i++, picture.frame.width += step) {
			const auto [width, height, x, y] = picture.frame;
			if (width < 0 || width > MAX_WIDTH || height > MAX_HEIGHT)
				throw TextError(words.line, "a picture is at most 1000 wide and 255 high");
			if (picture.shape == Picture::NOISE && width * height > MAX_NOISE)
				throw TextError(words.line, "noise has at most 60000 pixels");
			pictures.push_back(picture);
		}
	}
}

void AddPicture(pack::GrfFile &file, const Picture &picture)
{
	if (picture.shape == Picture::COLOUR_MAP) {
		std::array<uint8_t, 256> map;
		map.fill(picture.colour);
		map[0] = 0; // what is transparent stays so
		file.ColourMap(map);
		return;
	}
	const auto [width, height, x, y] = picture.frame;
	std::vector<uint8_t> pixels(static_cast<size_t>(width) * height, picture.colour);
	if (picture.shape == Picture::NOISE) {
		Randomizer dice;
		// Adding 1 keeps 0 out of the noise, since that value is transparent.
		for (uint8_t &pixel : pixels) pixel = static_cast<uint8_t>(1 + dice.Next(255));
	}
	if (picture.shape == Picture::TILE) {
		for (int row = 0; row < height; row++) {
			// Cuts the box to a diamond by clearing both ends of each row. With 31 rows the middle
			// one, 15, has no margin and is 64 wide; rows 0 and 30 lose 30 pixels on each side and
			// keep 4.
			const int margin = 2 * std::abs(row - height / 2);
			std::fill_n(pixels.begin() + row * width, margin, uint8_t{0});
			std::fill_n(pixels.begin() + (row + 1) * width - margin, margin, uint8_t{0});
		}
	}
	file.Picture(picture.frame, pixels);
}

pack::Record Tone(int hertz, int milliseconds)
{
	constexpr int RATE = 11025;
	constexpr double LOUDNESS = 12000;
	pack::Sample tone{.name = "tone", .rate = RATE, .samples = {}};
	// 200 milliseconds make 11025 * 200 / 1000 = 2205 samples; a fraction of a sample is dropped.
	for (int i = 0; i < RATE * milliseconds / 1000; i++) {
		const double phase = 2 * std::numbers::pi * hertz * i / RATE;
		tone.samples.push_back(static_cast<int16_t>(std::lround(LOUDNESS * std::sin(phase))));
	}
	pack::Record block{0xFF, static_cast<int>(tone.name.size())};
	return block.Text(tone.name).Raw(pack::WaveFile(tone, 8));
}

} // namespace add_on
