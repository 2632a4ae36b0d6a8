/**
 * The 256 colours, as ramps.
 *
 * Pictures hold palette entries; entry 0 is transparent. Nothing is painted in a single odd colour: every surface names
 * a ramp and a shade on it. Invariant: entries 217 to 254 cycle on the screen; only water, lamps and fire name them,
 * and no search for a nearest colour finds them.
 */
#pragma once

#include <array>
#include <cstdint>
#include <span>

namespace art {

struct Rgb {
	int r = 0, g = 0, b = 0;
	bool operator==(const Rgb &) const = default;
};

using Palette = std::array<Rgb, 256>;

/** What each palette entry becomes; entry 0 stays 0. */
using ColourMap = std::array<uint8_t, 256>;

/** The colours as the pictures are drawn in, the cycling entries at rest. */
extern const Palette PALETTE;

/** The colours on the screen at one moment of the cycling water. */
Palette ShownPalette(bool toyland = false, int phase = 0);

enum class Ramp : uint8_t {
	GREY,
	STEEL, ///< cool blue grey; the game repaints it on bridges
	KHAKI, ///< dry grass, canvas, concrete in the sun
	SAND,
	ROSE,
	OAK, ///< warm tan wood
	GOLD,
	BRICK, ///< walls; the game repaints these entries on houses
	GRASS,
	MOSS,
	FIR,
	WOOD,
	TILE, ///< terracotta
	OLDBRICK,
	SLATE, ///< mauve grey
	VIOLET,
	BLUE,
	SEA,
	RED,
	PLUM,
	FIRE,
	AMBER,
	COMPANY, ///< the game repaints these entries in the owner's colour
	LIME,
	WHITE, ///< light things whose shade is cool
	STONE, ///< cool in the shade, warm in the sun
	ICE,
	END,
};

/** The entries of a ramp from dark to light. */
std::span<const uint8_t> RampColours(Ramp ramp);

/** Colours of companies and windows, as the game counts them. */
enum CompanyColour : uint8_t {
	DARK_BLUE,
	PALE_GREEN,
	PINK,
	YELLOW,
	RED,
	LIGHT_BLUE,
	GREEN,
	DARK_GREEN,
	BLUE,
	CREAM,
	MAUVE,
	PURPLE,
	ORANGE,
	BROWN,
	GREY,
	WHITE,
	COMPANY_COLOURS,
};

/** The eight shades of each, dark to light. */
extern const std::array<std::array<uint8_t, 8>, COMPANY_COLOURS> COMPANY_SHADES;

/**
 * The five entries of calm water, and the five that glint. The game knows two palettes, and these are the only ones
 * that are water in both.
 */
constexpr uint8_t FIRST_WATER_ENTRY = 245;
constexpr uint8_t FIRST_GLINT_ENTRY = 250;

/** The first of the eight entries that stand for the owner's colour. */
constexpr uint8_t FIRST_COMPANY_ENTRY = 198;

constexpr ColourMap IdentityMap()
{
	ColourMap map{};
	for (int i = 0; i < 256; i++) map[i] = static_cast<uint8_t>(i);
	return map;
}

/** Puts a company's shades in place of the owner's colour. */
ColourMap CompanyMap(CompanyColour colour);

/** The entry most like a colour among `entries`, or among all that never cycle and are no owner's colour. */
uint8_t NearestColour(Rgb colour, std::span<const uint8_t> entries);
uint8_t NearestColour(Rgb colour);

/** Every colour at `part` of 256 of its brightness; the owner's colour stays the owner's. */
ColourMap DarkerMap(int part, bool toyland = false);

} // namespace art
