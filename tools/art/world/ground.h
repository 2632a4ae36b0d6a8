/**
 * Ground tiles of all slopes.
 *
 * A tile is drawn column by column between its upper and its lower edge. Both edges come from one function of the two
 * corner heights, so the lower edge of a tile is the upper edge of its neighbour and no seam can open. Every surface is
 * a function of the place inside the tile that repeats after 16 units, so patterns run on across tiles. Invariant: a
 * pixel belongs to exactly one tile.
 */
#pragma once

#include <cstdint>
#include <functional>
#include <span>
#include <vector>

#include "../picture.h"

namespace art::world {

enum class Climate : uint8_t { TEMPERATE, ARCTIC, TROPIC, TOYLAND };

/** Heights of a tile's corners in pixels above its lowest one. */
struct Corners {
	int w = 0, s = 0, e = 0, n = 0;
	bool operator==(const Corners &) const = default;
};

/** Pixels per height level. */
constexpr int LEVEL = 8;

/** Surface height at (x, y) in 0 to 16; two plane halves. */
double HeightAt(const Corners &corners, double x, double y);
/** The same as one smooth sheet. */
double SmoothHeightAt(const Corners &corners, double x, double y);

struct Edges {
	int top[64], bottom[64]; ///< rows, both inside, of the columns -31 to 32
};
Edges OutlineOf(const Corners &corners);

/** One pixel of a tile, as a surface sees it. */
struct Ground {
	int row, column;     ///< from the tile's north corner at the height of its lowest one
	double x = 0, y = 0; ///< place inside the tile, 0 to 16
	double light = 0;    ///< 0 on level ground

	bool Odd() const { return (this->row + this->column) & 1; }
};

/** The palette entry of a pixel. */
using Surface = std::function<int(const Ground &)>;

/** The pixels of one tile. */
class Patch {
public:
	explicit Patch(const Corners &corners = {});

	/** The tile's picture with a surface. */
	Picture Paint(const Surface &surface) const;

private:
	int top, height;
	std::vector<Ground> pixels;
};

// --- surfaces --------------------------------------------------------------------------------------------------------

/** The two fields of a chequer board, which the small screen averages to one colour of its own. */
struct Weave {
	uint8_t even, odd;
};
using Shades = std::span<const Weave>; ///< from dark to light

/** The entry at a level, counted in pairs. */
int Woven(Shades shades, double level, const Ground &g);

extern const Shades SNOW, DESERT, CARDBOARD, PAVING, ASPHALT, BEACH, EARTH, CONCRETE, COAL_YARD;
Shades MeadowShades(Climate climate);

Surface Meadow(Climate climate, double shift = 0);
/** How much grows on a tile, around which place. */
struct Tussocks {
	int tufts = 11;
	double reach = 6.5; ///< to each side
	double shade = 0;   ///< of the meadow below
};
/** Meadow with tufts and a few flowers. */
Surface Rough(Climate climate, int seed, const Corners &corners = {}, const Tussocks &growth = {});
/** How much a place of a tile belongs to a patch some tiles wide that takes some of the tile's corners, 0 to 1. */
struct PatchShare {
	double w = .5, s = .5, e = .5, n = .5; ///< at the corners

	double At(const Ground &g) const;
};
/** Level meadow is darker in patches, but lighter than slopes in the shade, so that hills can be read. */
constexpr double PATCH_SHADE = -.5;
/** Bends the edges of patches, alike on every tile. */
double PatchBend(const Ground &g);

/**
 * Calm sea: broad swells in the moving blues, a few glints on their crests that light up in turn. Patches bend the
 * swells, and have glints at their rims.
 */
Surface Sea(const PatchShare &share = PatchShare());
/** Grass that ends in a strip of sand and shallow water where the ground is low. */
Surface Shore(const Corners &corners, Climate climate);
/**
 * Snow or desert sand over the ground: density 0 to 3, from a dusting to a full cover. It lies in soft drifts, more of
 * it in patches.
 */
Surface Covered(Shades cover, double level, int density, Surface under, const PatchShare &share = PatchShare());
Surface Paved();
Surface Yard(Shades shades, double level, double mottle = 0.5);

enum class Crop : uint8_t { PLOUGHED, SEEDED, SHOOTS, GREEN, TALL, YELLOWING, RIPE, STUBBLE };
/** Furrows along a track's way, x or y. */
enum class Run : uint8_t { X, Y, UPPER, LOWER, LEFT, RIGHT };
Surface Field(Crop crop, Run furrows);

/** The arms of a road piece, as the game's bits. */
enum Arms : uint8_t { NO_ARMS = 0, ARM_NW = 1, ARM_SW = 2, ARM_SE = 4, ARM_NE = 8 };
constexpr Arms operator|(Arms a, Arms b) { return static_cast<Arms>(static_cast<int>(a) | static_cast<int>(b)); }
/** Asphalt with a broken middle line; in towns between pavement. */
Surface Street(Arms arms, Climate climate);
Surface Road(Arms arms, Climate climate, Surface verge);

/** Sleepers on ballast and two light rails, laid on any ground. */
Surface Rails(std::vector<Run> runs, Surface ground, bool toy = false);
/** A road over a track: planks between the rails. */
Surface Crossing(Climate climate, Surface road, Run track = Run::Y);

/** Whether a pixel lies where the tracks of a junction meet: on the ballast of the two straight ones. */
bool IsWhereTracksMeet(const Ground &g);
/** Rails to be laid over other tracks. Where they can't meet any they bring their ballast; elsewhere it lies there. */
Surface LooseRails(Run run, bool toy = false);
/** One broad concrete beam on a row of feet. */
Surface Beam(std::vector<Run> runs, Surface ground, bool toy = false);
/** A white trough with a blue strip. */
Surface Guideway(std::vector<Run> runs, Surface ground, bool toy = false);

/** Place along a track and distance from its middle line, in units. */
struct Along {
	double way, off;
};
Along TrackPlace(const Ground &g, Run run);

/** Smooth pattern that repeats after a tile, about -1 to 1, to bend edges and mottle surfaces. */
class Waves {
public:
	Waves(int seed, int count, int top);
	double At(double x, double y) const;

private:
	struct Wave {
		int x, y;
		double shift;
	};
	std::vector<Wave> waves;
};

} // namespace art::world
