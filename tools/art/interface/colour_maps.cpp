/**
 * Tables that repaint pictures: companies, walls of houses, bridges, selections, glass.
 *
 * Invariant: a table changes only what it names, and the transparent entry never.
 */
#include <cstdlib>

#include "catalogue.h"
#include "catalogue/sprites.h"

namespace art {

namespace {

constexpr uint8_t WHITE_LINE = 15;
constexpr int SECOND_COLOUR = 80; ///< the greens that stand for a vehicle's second company colour

/** Puts eight shades in place of the entries from `first` on. */
ColourMap Repainted(int first, std::span<const uint8_t> shades)
{
	ColourMap map = IdentityMap();
	for (size_t k = 0; k < 8; k++) map[first + k] = shades[k];
	return map;
}

ColourMap WithLine(uint8_t colour)
{
	ColourMap map = IdentityMap();
	map[WHITE_LINE] = colour;
	return map;
}

int Brightness(const Rgb &c) { return (c.r * 19595 + c.g * 38470 + c.b * 7471) >> 16; }

/** Everything in the shades of one ramp, by its brightness in `part` of 256. */
ColourMap Toned(Ramp ramp, int part)
{
	const Palette shown = ShownPalette();
	ColourMap map{};
	for (int i = 1; i < 256; i++) {
		const int light = Brightness(shown[i]) * part / 256;
		map[i] = NearestColour({light, light, light}, RampColours(ramp));
	}
	return map;
}

/** New track lies on bare earth: greens become browns of the same brightness. */
ColourMap GrassToBare()
{
	constexpr uint8_t EARTH[] = {104, 105, 106, 107, 108, 109, 110, 111, 36, 37, 38};
	ColourMap map = IdentityMap();
	const auto repaint = [&](int first, int last) {
		for (int i = first; i <= last; i++) {
			uint8_t best = EARTH[0];
			for (uint8_t earth : EARTH) {
				const int light = Brightness(PALETTE[i]);
				if (std::abs(Brightness(PALETTE[earth]) - light) < std::abs(Brightness(PALETTE[best]) - light))
					best = earth;
			}
			map[i] = best;
		}
	};
	repaint(80, 103);
	repaint(206, 209);
	return map;
}

const Group colour_maps("colour_maps", [](Sheet &sheet) {
	const auto put = [&](uint32_t number, const ColourMap &map) {
		sheet.Put(SetFile::BASE, static_cast<int>(number), map);
	};

	for (int colour = 0; colour < COMPANY_COLOURS; colour++) {
		const ColourMap first = CompanyMap(static_cast<CompanyColour>(colour));
		put(SPR_MAP_COMPANY + colour, first);
		for (int second = 0; second < COMPANY_COLOURS; second++) {
			ColourMap both = first;
			for (int k = 0; k < 8; k++) both[SECOND_COLOUR + k] = COMPANY_SHADES[second][k];
			sheet.Put(SetFile::EXTRA, static_cast<int>(SPR_MAP_TWO_COLOURS) + colour + 16 * second, both);
		}
	}

	put(SPR_MAP_ERROR_SQUARE, WithLine(184));
	ColourMap red = WithLine(180);
	for (int yellow : {50, 51, 52, 67, 68, 69, 189, 190, 191}) red[yellow] = 180;
	put(SPR_MAP_SELECT_RED, red);
	put(SPR_MAP_SELECT_OUTER, WithLine(152));

	put(SPR_MAP_GRASS_TO_BARE, GrassToBare());

	// Light walls look best one shade lighter than the bricks they replace.
	constexpr int BRICK = 72, STEEL = 16;
	constexpr uint8_t SANDSTONE[] = {33, 34, 35, 36, 37, 38, 39, 39}, PLASTER[] = {9, 10, 11, 12, 13, 14, 15, 15};
	constexpr uint8_t APRICOT[] = {115, 116, 117, 118, 120, 121, 39, 39};
	put(SPR_MAP_WALLS, Repainted(BRICK, SANDSTONE));
	put(SPR_MAP_WALLS + 1, Repainted(BRICK, PLASTER));
	put(SPR_MAP_WALLS + 2, Repainted(BRICK, APRICOT));
	put(SPR_MAP_WALLS + 3, Repainted(BRICK, RampColours(Ramp::STEEL)));

	put(SPR_MAP_STRUCTURE, Repainted(STEEL, RampColours(Ramp::BRICK)));
	put(SPR_MAP_STRUCTURE + 1, Repainted(STEEL, RampColours(Ramp::WOOD)));
	put(SPR_MAP_STRUCTURE + 2, Repainted(STEEL, COMPANY_SHADES[WHITE]));
	put(SPR_MAP_STRUCTURE + 3, Repainted(STEEL, RampColours(Ramp::TILE)));
	put(SPR_MAP_STRUCTURE + 4, Repainted(STEEL, SANDSTONE));
	put(SPR_MAP_STRUCTURE + 5, Repainted(STEEL, RampColours(Ramp::FIR)));

	constexpr int GLASS = 154;
	put(SPR_MAP_TRANSPARENT, DarkerMap(GLASS));
	sheet.Put(SetFile::TOYLAND, static_cast<int>(SPR_MAP_TRANSPARENT), DarkerMap(GLASS, true));
	put(SPR_MAP_GREY, Toned(Ramp::GREY, 256));
	put(SPR_MAP_CRASHED, Toned(Ramp::OLDBRICK, 150));
});

} // namespace

} // namespace art
