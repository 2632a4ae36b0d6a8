/**
 * Solid models, projected and lit.
 *
 * A model is a list of plane faces in tile units (x to the lower left, y to the lower right, 16 to a tile) with heights
 * in pixels. Render finds for every sample the nearest face, lights it by its direction, casts the model's shadow on
 * itself and on the ground, and turns the samples of a pixel into one palette entry of a ramp that the pixel really
 * shows. Invariant: the same model gives the same picture on every machine.
 */
#pragma once

#include <functional>
#include <memory>
#include <optional>
#include <vector>

#include "../palette.h"
#include "../picture.h"
#include "steady.h"

namespace art::world {

/** Ramps are named in every line of a building. */
using R = Ramp;

/** A ramp, its shade on a sunlit south-west wall, and how much the light changes it. */
struct Tone {
	Ramp ramp;
	double shade;
	double light = 1.0;
};

/** One sample of a surface, as a texture sees it: u to the right and v upwards, in pixels. */
struct Sample {
	double u, v;
	double width, height; ///< of the face
	double light;         ///< shades that the light adds
	Ramp ramp;
	double shade;

	void Put(const Tone &tone)
	{
		this->ramp = tone.ramp;
		this->shade = tone.shade + tone.light * this->light;
	}
	/** Whole pixels from the left end and from the foot. */
	int Column() const { return Floor(this->u); }
	int Row() const { return Floor(this->v); }
};

using Texture = std::function<void(Sample &)>;

/** What a face is painted with. */
class Paint {
public:
	Paint(Ramp ramp, double shade, double contrast = 5.0) : ramp(ramp), shade(shade), contrast(contrast) {}

	Paint With(Texture texture) const;
	Paint Glowing() const;
	Paint operator+(double shades) const;
	Paint operator-(double shades) const { return *this + -shades; }

	Ramp ramp;
	double shade;
	double contrast; ///< 5 is usual
	bool glow = false;
	std::shared_ptr<const Texture> texture;
};

struct Point {
	double x = 0, y = 0, z = 0;
};

/** A place on a texture. */
struct Spread {
	double u, v;
};

enum class Axis : uint8_t { X, Y };

/** As vehicles count them. */
enum class Heading : uint8_t { N, NE, E, SE, S, SW, W, NW };

struct Face {
	std::vector<Point> corners;
	Paint paint;
	std::vector<Spread> spread; ///< of the texture over the corners; without, it hangs straight on the screen
	std::vector<Point> normals; ///< at the corners of round bodies
};

/** The sides of a box, where they differ. */
struct Sides {
	Paint wall;
	std::optional<Paint> top = {};
	std::optional<Paint> sw = {};
	std::optional<Paint> se = {};
};

/** How a round body ends. */
struct Round {
	std::optional<Paint> top = {};
	std::optional<double> upper = {}; ///< radius at the other end; 0 makes a cone
	int sides = 20;
	bool open = false; ///< without a lid
};

/** A part of a round body that lies: degrees from the side of larger y, over the top. */
struct Arc {
	double from = 0, to = 360;
};

class Model {
public:
	std::vector<Face> faces;

	/** A convex plane face, corners counter-clockwise as seen from outside. */
	Model &Add(std::vector<Point> corners, const Paint &paint, std::vector<Spread> spread = {},
		std::vector<Point> normals = {});
	/** The same, but corners clockwise if `turned`. */
	Model &AddTurned(bool turned, std::vector<Point> corners, const Paint &paint, std::vector<Spread> spread = {});

	/** Upright wall from a to b, left to right as seen from outside; its edges may slope. */
	Model &Wall(Spread a, Spread b, Spread bottom, Spread top, const Paint &paint);
	Model &Wall(Spread a, Spread b, double bottom, double top, const Paint &paint)
	{
		return this->Wall(a, b, {bottom, bottom}, {top, top}, paint);
	}
	Model &Flat(double x0, double y0, double x1, double y1, double z, const Paint &paint);

	Model &Box(double x0, double y0, double z0, double x1, double y1, double z1, const Sides &sides);
	Model &Box(double x0, double y0, double z0, double x1, double y1, double z1, const Paint &wall)
	{
		return this->Box(x0, y0, z0, x1, y1, z1, Sides{wall});
	}
	Model &Box(double x0, double y0, double z0, double x1, double y1, double z1, const Paint &wall, const Paint &top)
	{
		return this->Box(x0, y0, z0, x1, y1, z1, Sides{wall, top});
	}

	/** Gabled roof over a box; `along` is the ridge; eaves stand over by `over` units. */
	Model &Gable(double x0, double y0, double x1, double y1, double z, double rise, const Paint &roof, const Paint &end,
		Axis along, double over);
	/** Hipped roof; the ridge lies along the longer side, a square gives a pyramid. `ridge` is the length of a hip. */
	Model &Hip(double x0, double y0, double x1, double y1, double z, double rise, const Paint &roof, double over,
		std::optional<double> ridge = {});

	Model &Cylinder(
		double x, double y, double z0, double z1, double radius, const Paint &paint, const Round &round = {});
	/** Round body that lies along x; z is the height of its middle. */
	Model &Barrel(double x0, double x1, double y, double z, double radius, const Paint &paint, const Round &round = {},
		const Arc &arc = {});

	struct Ring {
		double z, radius;
	};
	Model &Turned(double x, double y, const std::vector<Ring> &profile, const Paint &paint, int sides = 20);
	Model &Dome(
		double x, double y, double z, double radius, double rise, const Paint &paint, int sides = 20, int steps = 5);
	Model &Ball(double x, double y, double z, double radius, const Paint &paint, int sides = 12, int steps = 8,
		double flat = 1.0);
	/** Straight beam of half width `radius`. */
	Model &Bar(Point a, Point b, double radius, const Paint &paint, int sides = 4);

	using Move = std::function<Point(const Point &)>;
	/** Every corner moved by `place`, every normal by `normal`. */
	Model Mapped(const Move &place, const Move &normal = {}) const;
	Model At(double dx, double dy, double dz = 0) const;

	/**
	 * A vehicle built along +x around the origin, turned. On the diagonals of the map it has more way between its
	 * neighbours, so it is drawn longer there.
	 */
	Model Turn(Heading heading, double stretch = 1.35) const;

	Model &Join(const Model &other);
};

/** Pixels around the point that a model is hung on: left and top inside, right and bottom outside. */
struct Frame {
	int left, top, right, bottom;
};

struct Look {
	int sampling = 1; ///< samples of a pixel in each direction; 1 is crisp
	bool ground_shadow = true;
	double outline = 1.0;     ///< strength of the darker rim
	double cast = 1.0;        ///< length of shadows
	uint8_t shadow = 88;      ///< woven into the ground where a shadow falls
	double from = 0, to = 16; ///< part of the ground that takes the shadow, along x and y
};

constexpr Look VEHICLE = {.sampling = 4, .cast = 0.5, .from = -99, .to = 99};

/** The model's picture, offsets counted from the tile's north corner. */
Picture Render(const Model &model, const Frame &frame, const Look &look = {});

/**
 * The picture of a model that covers several tiles, cut into one for each tile: a pixel belongs to the tile on which
 * the surface in it stands. In the order of x, then y; every part is hung on its own tile.
 */
std::vector<Picture> RenderTiles(const Model &model, int tiles_x, int tiles_y, int height, const Look &look = {});

/** The direction that a face looks to, in units; length 1. */
Point NormalOf(const std::vector<Point> &corners);

} // namespace art::world
