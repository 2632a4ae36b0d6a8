/*
 * Works out an icon pixel by pixel instead of drawing lines. SpotOf turns a column and row into
 * distances along and across the strip, and StripColour picks a palette entry from these, so one
 * set of bands serves all headings. DrawStrip does this for one heading; DrawStar lays several
 * plain strips over each other and uses only the distance across. Both return opaque squares of
 * STRIP_SIZE pixels.
 */
#include "interface/tracks.h"

#include <cmath>
#include <vector>

namespace art {

namespace {

constexpr uint8_t MEADOW = 206;
constexpr uint8_t SLEEPER = 106, STEEL = 14, PAINT = 15, RIPPLE = 152;

struct Band {
	double half_width;
	uint8_t colour;
};

/** The bands of a strip, the widest first; in the order of `Way`. */
const std::vector<Band> BANDS[] = {
	{{6.1, 9}},
	{{6.1, 9}},
	{{5.1, 83}, {4.1, 7}, {3.1, 13}, {1.1, 10}},
	{{6.1, 9}, {5.1, 15}, {2.1, 149}},
	{{6.1, 11}, {5.1, 5}},
	{{6.1, 7}, {4.1, 14}, {2.1, 7}},
	{{7.1, 12}, {5.1, 149}},
	{{6.1, 9}},
};

struct Vector {
	double x, y;
};

/** Along and across, in the order of `Heading`. */
constexpr Vector AXES[][2] = {
	{{0, 1}, {1, 0}},
	{{1, 0}, {0, 1}},
	{{-2, 1}, {2, 1}},
	{{2, 1}, {-2, 1}},
	{{1, -1}, {1, 1}},
};

struct Spot {
	double along, across;
};

/** A pixel's place along and across the strip, in pixels. */
Spot SpotOf(Heading heading, int column, int row)
{
	// The slanted axes are not at right angles, so the place is solved as a sum of both axes with
	// `area` as the determinant. For X, column 10 and row 9 give x = 2, y = 1, which is 0 along
	// and one step of 2.24 pixels across.
	const auto &[along, across] = AXES[static_cast<int>(heading)];
	const double length = std::sqrt(along.x * along.x + along.y * along.y);
	const double width = std::sqrt(across.x * across.x + across.y * across.y);
	const double x = column - STRIP_SIZE / 2, y = row - STRIP_SIZE / 2;
	const double area = along.x * across.y - along.y * across.x;
	return {(x * across.y - y * across.x) / area * length, (y * along.x - x * along.y) / area * width};
}

/** Whether a place lies in a dash of a pattern that repeats. */
bool InDash(double place, double period, double dash) { return place - period * std::floor(place / period) < dash; }

uint8_t StripColour(Way way, const Spot &spot)
{
	const double width = std::abs(spot.across);
	const bool sleepers = way == Way::RAIL || way == Way::ELRAIL || way == Way::BED;
	uint8_t colour = MEADOW;
	// Later bands overwrite earlier ones, so the narrowest band that holds the place wins.
	for (const Band &band : BANDS[static_cast<int>(way)]) {
		if (width < band.half_width) colour = band.colour;
	}
	// The steps from here on run from bottom to top: steel has to come after the sleepers to cover
	// them. The added 51 shifts the pattern so that places -1 and 0 lie in a dash.
	if (sleepers && width < 6.1 && InDash(spot.along + 51, 5, 2)) colour = SLEEPER;
	if (sleepers && way != Way::BED && width > 2.4 && width < 4.4) colour = STEEL;
	if (way == Way::ROAD && width < 1.01 && InDash(spot.along + 50, 8, 5)) colour = PAINT;
	// Adding twice the distance across shifts the dashes from line to line, which slants the
	// ripples.
	if (way == Way::CANAL && width < 5.1 && InDash(spot.along + 2 * spot.across + 48, 8, 2)) colour = RIPPLE;
	return colour;
}

} // namespace

Picture DrawStrip(Way way, Heading heading, int lower)
{
	Picture picture(STRIP_SIZE, STRIP_SIZE);
	for (int row = 0; row < STRIP_SIZE; row++) {
		for (int column = 0; column < STRIP_SIZE; column++) {
			// Taking `lower` from the row moves the strip down, while the meadow still fills the
			// whole square.
			picture.Set(column, row, StripColour(way, SpotOf(heading, column, row - lower)));
		}
	}
	return picture;
}

Picture DrawStar(Way way)
{
	struct Colours {
		uint8_t dark, light;
	};
	// Indexed by `way`, with entries for RAIL to TRAM only; other ways must not be passed.
	constexpr Colours COLOURS[] = {{106, 14}, {106, 14}, {6, 12}, {149, 15}, {5, 15}, {7, 14}};
	const bool street = way == Way::ROAD || way == Way::TRAM;
	const auto [dark, light] = COLOURS[static_cast<int>(way)];
	const std::vector<Heading> headings =
		street ? std::vector{Heading::X, Heading::Y}
			   : std::vector{Heading::NORTH_SOUTH, Heading::EAST_WEST, Heading::X, Heading::Y};
	Picture picture(STRIP_SIZE, STRIP_SIZE, 0, 0, MEADOW);
	// The dark pass is finished for all headings before the light one starts, so no dark arm cuts
	// a light line where they cross.
	for (const Band &band : {Band{2.6 * (street ? 1.8 : 1), dark}, Band{1.01, light}}) {
		for (int i = 0; i < STRIP_SIZE * STRIP_SIZE; i++) {
			for (Heading heading : headings) {
				const Spot spot = SpotOf(heading, i % STRIP_SIZE, i / STRIP_SIZE);
				if (std::abs(spot.across) < band.half_width) picture.Set(i % STRIP_SIZE, i / STRIP_SIZE, band.colour);
			}
		}
	}
	return picture;
}

Picture Over(Picture picture, const Picture &top, int column, int row)
{
	picture.Put(top, column, row);
	return picture;
}

} // namespace art
