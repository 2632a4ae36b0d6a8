/*
 * Builds models from painted flat faces and turns them into palette pictures, seen at a slant from
 * above. The bodies all end in Model::Add; drawing then puts each face on a Canvas, which keeps
 * the nearest one at several samples to a pixel. A ShadowMap made from the same faces darkens
 * samples in shadow, and Resolve reduces them to palette entries. This order matters: shading
 * needs the finished depths, and the ground shadow fills only pixels still empty. Ground is
 * measured in units, height in pixels.
 */
#include "solid.h"

#include <algorithm>
#include <array>
#include <span>

namespace art::world {

namespace {

// Heights are divided by this before lengths, cross products and normals are taken, and multiplied
// by it to get back to pixels. Mixing the two would squash round shapes and give slopes a wrong
// tone.
constexpr double Z_UNIT = 2.45;                 // pixels of height that look as long as one unit of ground
// Its length is about 1, so the dot product with a unit normal is a tone: .525 for a wall facing
// +x, -.381 for one facing +y, .762 for a flat roof.
constexpr Point LIGHT = {0.525, -0.381, 0.762}; // towards the sun
constexpr Point CAST = {-0.16, 0.20, 0};        // where a pixel of height throws its shadow, in units of ground
constexpr double NOTHING = -1e9;                // depth where no face is

double Dot(const Point &a, const Point &b) { return a.x * b.x + a.y * b.y + a.z * b.z; }

Point Cross(const Point &a, const Point &b)
{
	return {a.y * b.z - a.z * b.y, a.z * b.x - a.x * b.z, a.x * b.y - a.y * b.x};
}

Point Scaled(const Point &p, double by) { return {p.x * by, p.y * by, p.z * by}; }

Point Sum(const Point &a, const Point &b) { return {a.x + b.x, a.y + b.y, a.z + b.z}; }

/** From a to b, with heights in units. */
Point Way(const Point &a, const Point &b) { return {b.x - a.x, b.y - a.y, (b.z - a.z) / Z_UNIT}; }

double Size(const Point &p) { return std::sqrt(Dot(p, p)); }

} // namespace

// --- paint -----------------------------------------------------------------------------------------------------------

Paint Paint::With(Texture texture) const
{
	// Works on a copy, as Glowing and + do, so shared constant paints stay as they are. A second
	// call replaces the first texture instead of adding to it.
	Paint paint = *this;
	paint.texture = std::make_shared<const Texture>(std::move(texture));
	return paint;
}

Paint Paint::Glowing() const
{
	Paint paint = *this;
	// Draw then leaves out the contrast and does not mark the samples as lit, so neither the sun
	// nor a shadow changes their shade.
	paint.glow = true;
	return paint;
}

Paint Paint::operator+(double shades) const
{
	Paint paint = *this;
	// Nothing is limited here; Resolve clamps the final shade to the length of the ramp.
	paint.shade += shades;
	return paint;
}

// --- faces -----------------------------------------------------------------------------------------------------------

Model &Model::Add(
	std::vector<Point> corners, const Paint &paint, std::vector<Spread> spread, std::vector<Point> normals)
{
	// Corners must form a convex polygon, counterclockwise as seen from outside: Draw drops faces
	// by their normal, and Fill tests a sample against each edge. `spread` and `normals` are
	// either empty or hold one entry per corner, because Draw reads them by corner index.
	this->faces.push_back({std::move(corners), paint, std::move(spread), std::move(normals)});
	return *this;
}

Model &Model::AddTurned(bool turned, std::vector<Point> corners, const Paint &paint, std::vector<Spread> spread)
{
	if (turned) {
		// The spread is reversed along with the corners, so that each corner keeps its place in
		// the texture.
		std::reverse(corners.begin(), corners.end());
		std::reverse(spread.begin(), spread.end());
	}
	return this->Add(std::move(corners), paint, std::move(spread));
}

// `bottom` and `top` hold the height at a in `u` and at b in `v`, so both edges may slope. Going
// from a to b towards +y gives a wall that faces +x; swapping a and b turns it round.
Model &Model::Wall(Spread a, Spread b, Spread bottom, Spread top, const Paint &paint)
{
	const double dx = std::abs(b.u - a.u), dy = std::abs(b.v - a.v);
	const double width = dx > 1e-6 && dy > 1e-6 ? 2 * Length(dx, dy) : 2 * std::max(dx + dy, 1e-6);
	// Texture height counts from the lower foot, which keeps rows level on a sloping foot: bottoms
	// of 10 and 14 start at 0 and 4.
	const double foot = std::min(bottom.u, bottom.v);
	std::vector<Point> corners = {{a.u, a.v, bottom.u}, {b.u, b.v, bottom.v}, {b.u, b.v, top.v}, {a.u, a.v, top.u}};
	std::vector<Spread> spread = {
		{0, bottom.u - foot}, {width, bottom.v - foot}, {width, top.v - foot}, {0, top.u - foot}};
	// An end without height would give two equal corners, so the wall becomes a triangle. If both
	// ends have none, the face left over has no area and is not drawn.
	if (top.v - bottom.v < 1e-6) {
		corners.erase(corners.begin() + 2);
		spread.erase(spread.begin() + 2);
	} else if (top.u - bottom.u < 1e-6) {
		corners.pop_back();
		spread.pop_back();
	}
	return this->Add(std::move(corners), paint, std::move(spread));
}

Model &Model::Flat(double x0, double y0, double x1, double y1, double z, const Paint &paint)
{
	// One unit of ground is two texture pixels. x0 must be below x1 and y0 below y1; with one pair
	// swapped the face looks down and Draw drops it.
	const double w = 2 * (x1 - x0), h = 2 * (y1 - y0);
	return this->Add({{x0, y0, z}, {x1, y0, z}, {x1, y1, z}, {x0, y1, z}}, paint, {{0, 0}, {w, 0}, {w, h}, {0, h}});
}

// --- bodies ----------------------------------------------------------------------------------------------------------

Model &Model::Box(double x0, double y0, double z0, double x1, double y1, double z1, const Sides &sides)
{
	const Paint &sw = sides.sw ? *sides.sw : sides.wall;
	const Paint &se = sides.se ? *sides.se : sides.wall;
	this->Wall({x1, y0}, {x1, y1}, z0, z1, sw);
	this->Wall({x1, y1}, {x0, y1}, z0, z1, se);
	this->Wall({x0, y1}, {x0, y0}, z0, z1, se);
	this->Wall({x0, y0}, {x1, y0}, z0, z1, sw);
	// The underside gets no face, as the view from above cannot show it.
	return this->Flat(x0, y0, x1, y1, z1, sides.top ? *sides.top : sides.wall);
}

Model &Model::Gable(double x0, double y0, double x1, double y1, double z, double rise, const Paint &roof,
	const Paint &end, Axis along, double over)
{
	const bool x = along == Axis::X;
	// the ridge runs from `first` to `last`, the slopes from `low` and `high` up to `middle`
	const double half = (x ? y1 - y0 : x1 - x0) / 2, middle = x ? (y0 + y1) / 2 : (x0 + x1) / 2;
	const double low = middle - half - over, high = middle + half + over;
	const double first = (x ? x0 : y0) - over * 0.6, last = (x ? x1 : y1) + over * 0.6;
	// The overhang continues the slope downward: with half = 5, rise = 10 and over = 1, drop is 2
	// and the eaves lie 2 pixels below z.
	const double top = z + rise, drop = rise * over / half, eaves = z - drop;
	const double length = 2 * (last - first), slope = Length(half + over, (rise + drop) / Z_UNIT) * 2, width = 4 * half;
	const std::vector<Spread> spread = {{0, 0}, {length, 0}, {length, slope}, {0, slope}};
	const std::vector<Spread> triangle = {{0, 0}, {width, 0}, {width / 2, rise}};
	if (x) {
		this->Add({{first, low, eaves}, {last, low, eaves}, {last, middle, top}, {first, middle, top}}, roof, spread);
		this->Add({{last, high, eaves}, {first, high, eaves}, {first, middle, top}, {last, middle, top}}, roof, spread);
		this->Add({{x1, y0, z}, {x1, y1, z}, {x1, middle, top}}, end, triangle);
		return this->Add({{x0, y1, z}, {x0, y0, z}, {x0, middle, top}}, end, triangle);
	}
	this->Add({{high, first, eaves}, {high, last, eaves}, {middle, last, top}, {middle, first, top}}, roof, spread);
	this->Add({{low, last, eaves}, {low, first, eaves}, {middle, first, top}, {middle, last, top}}, roof, spread);
	this->Add({{x1, y1, z}, {x0, y1, z}, {middle, y1, top}}, end, triangle);
	return this->Add({{x0, y0, z}, {x1, y0, z}, {middle, y0, top}}, end, triangle);
}

// Joins each edge of the eaves to a ridge along the longer side. `over` widens the eaves but,
// unlike in Gable, leaves them at height z.
Model &Model::Hip(double x0, double y0, double x1, double y1, double z, double rise, const Paint &roof, double over,
	std::optional<double> ridge)
{
	x0 -= over, y0 -= over, x1 += over, y1 += over;
	const double length_x = x1 - x0, length_y = y1 - y0;
	// By default the ridge starts half the shorter side in from each end: 20 by 12 gives hip = 6
	// and a ridge 8 long. On a square both ridge ends meet and the roof is a pyramid.
	const double hip = ridge ? *ridge : std::min(length_x, length_y) / 2, slope = Length(hip, rise / Z_UNIT) * 2;
	const bool along_x = length_x >= length_y;
	const Point a = along_x ? Point{x0 + hip, (y0 + y1) / 2, z + rise} : Point{(x0 + x1) / 2, y0 + hip, z + rise};
	const Point b = along_x ? Point{x1 - hip, (y0 + y1) / 2, z + rise} : Point{(x0 + x1) / 2, y1 - hip, z + rise};
	const Point corners[4] = {{x0, y0, z}, {x1, y0, z}, {x1, y1, z}, {x0, y1, z}};
	// The ridge end that belongs to each corner of the eaves, in the same order. Where two
	// neighbouring corners share an end, the face between them is a triangle, otherwise it has
	// four corners.
	const Point tops[4] = {a, along_x ? b : a, b, along_x ? a : b};
	for (int i = 0; i < 4; i++) {
		const int j = (i + 1) % 4;
		const double width = 2 * (std::abs(corners[i].x - corners[j].x) + std::abs(corners[i].y - corners[j].y));
		std::vector<Point> points = {corners[i], corners[j], tops[j]};
		std::vector<Spread> spread = {{0, 0}, {width, 0}, {width - 2 * hip, slope}};
		if (tops[i].x != tops[j].x || tops[i].y != tops[j].y) {
			points.push_back(tops[i]);
			spread.push_back({2 * hip, slope});
		}
		this->Add(std::move(points), roof, std::move(spread));
	}
	return *this;
}

// Sets flat panels around an upright axis and gives their corners the normals of the round
// surface, so that the tone runs smoothly across the edges. Only the top can get a lid; the foot
// stays open.
Model &Model::Cylinder(double x, double y, double z0, double z1, double radius, const Paint &paint, const Round &round)
{
	const int n = round.sides;
	const double upper = round.upper ? *round.upper : radius;
	// `tilt` is how far the normal leans up. With radius 3, upper 1 and a height of 4.9 pixels,
	// which is two units, it is 2 * 2.45 / 4.9 = 1, or 45 degrees. Draw scales normals to length
	// 1, so the ring need not.
	const double tilt = (radius - upper) * Z_UNIT / std::max(z1 - z0, 1e-6), around = 4 * PI * radius;
	// One entry more than there are sides, so that the last panel ends at the full `around` in the
	// texture and does not run back to 0.
	std::vector<Point> ring(n + 1);
	for (int i = 0; i <= n; i++) ring[i] = {Cosine(i * 2 * PI / n), Sine(i * 2 * PI / n), tilt};
	const auto on = [&](const Point &way, double r, double z) { return Point{x + r * way.x, y + r * way.y, z}; };
	for (int i = 0; i < n; i++) {
		const Point &a = ring[i], &b = ring[i + 1];
		const double u0 = around * i / n, u1 = around * (i + 1) / n, h = z1 - z0;
		std::vector<Point> corners = {on(a, radius, z0), on(b, radius, z0), on(b, upper, z1), on(a, upper, z1)};
		std::vector<Spread> spread = {{u0, 0}, {u1, 0}, {u1, h}, {u0, h}};
		std::vector<Point> normals = {a, b, b, a};
		if (upper < 1e-6 || radius < 1e-6) { // a cone: one corner less
			// At the point of a cone two corners fall together. One goes, with its spread and
			// normal, so that the three lists still match: index 3 at the top, 1 at the foot.
			const int drop = upper < 1e-6 ? 3 : 1;
			corners.erase(corners.begin() + drop);
			spread.erase(spread.begin() + drop);
			normals.erase(normals.begin() + drop);
		}
		this->Add(std::move(corners), paint, std::move(spread), std::move(normals));
	}
	if (upper <= 1e-6 || round.open) return *this;
	std::vector<Point> lid(n);
	std::vector<Spread> spread(n);
	for (int i = 0; i < n; i++) {
		lid[i] = on(ring[i], upper, z1);
		// Centres the texture on the axis. The lid gets no normals and so has one even tone.
		spread[i] = {2 * upper * ring[i].x, 2 * upper * ring[i].y};
	}
	return this->Add(std::move(lid), round.top ? *round.top : paint, std::move(spread));
}

// Angles are in degrees, from +y at 0 over the top at 90. x0 must be below x1, or the panels face
// inward. The radius is in units upward too, so `on` converts that part to pixels.
Model &Model::Barrel(
	double x0, double x1, double y, double z, double radius, const Paint &paint, const Round &round, const Arc &arc)
{
	const int n = round.sides;
	const double last = round.upper ? *round.upper : radius;
	const double tilt = (radius - last) / std::max(std::abs(x1 - x0), 1e-6), width = 2 * std::abs(x1 - x0);
	std::vector<double> angles(n + 1);
	std::vector<Point> ring(n + 1);
	for (int i = 0; i <= n; i++) {
		angles[i] = (arc.from + (arc.to - arc.from) * i / n) * PI / 180;
		ring[i] = {tilt, Cosine(angles[i]), Sine(angles[i])};
	}
	const auto on = [&](const Point &way, double r, double x) {
		return Point{x, y + r * way.y, z + r * way.z * Z_UNIT};
	};
	for (int i = 0; i < n; i++) {
		const Point &a = ring[i], &b = ring[i + 1];
		const double v0 = 2 * radius * angles[i], v1 = 2 * radius * angles[i + 1];
		this->Add({on(a, radius, x0), on(b, radius, x0), on(b, last, x1), on(a, last, x1)}, paint,
			{{0, v0}, {0, v1}, {width, v1}, {width, v0}}, {a, b, b, a});
	}
	if (round.open) return *this;
	// A full circle ends on its first point again, which the end face leaves out. A part of a
	// circle needs its last point and is closed by the straight line back to the first.
	const bool whole = arc.from == 0 && arc.to == 360;
	for (const bool far : {true, false}) {
		const double r = far ? last : radius;
		if (r <= 0) continue;
		std::vector<Point> end;
		std::vector<Spread> spread;
		for (int i = 0; i < n + !whole; i++) {
			end.push_back(on(ring[i], r, far ? x1 : x0));
			spread.push_back({2 * end.back().y, end.back().z});
		}
		// The ring runs counterclockwise as seen from +x, so the end at x0 is reversed to face
		// outward.
		this->AddTurned(!far, std::move(end), round.top ? *round.top : paint, std::move(spread));
	}
	return *this;
}

// Puts an open Cylinder between each two neighbouring rings, so the top stays open unless the last
// radius is 0. Fewer than two rings add nothing, and texture heights start again at each ring.
Model &Model::Turned(double x, double y, const std::vector<Ring> &profile, const Paint &paint, int sides)
{
	for (size_t i = 0; i + 1 < profile.size(); i++) {
		const Ring &low = profile[i], &high = profile[i + 1];
		// Keeps the top above the foot, which the tilt in Cylinder relies on. A level ledge from
		// radius 3 to 2 rises .01 pixel, and its tilt of 245 makes the normals look almost
		// straight up.
		this->Cylinder(x, y, low.z, std::max(high.z, low.z + 0.01), low.radius, paint,
			{.upper = high.radius, .sides = sides, .open = true});
	}
	return *this;
}

Model &Model::Dome(double x, double y, double z, double radius, double rise, const Paint &paint, int sides, int steps)
{
	std::vector<Ring> profile;
	for (int i = 0; i <= steps; i++) {
		const double angle = PI / 2 * i / steps;
		// With radius 4, rise 10 and two steps the rings are 4 wide at z, 2.83 at z + 7.07 and 0
		// at z + 10. The exact 0 closes the dome in a point.
		profile.push_back({z + rise * Sine(angle), i < steps ? radius * Cosine(angle) : 0});
	}
	return this->Turned(x, y, profile, paint, sides);
}

// z is the height of the middle. The radius is in units, so with radius 2 and flat = 1 the ball
// reaches 4.9 pixels up and down; a smaller `flat` presses it together.
Model &Model::Ball(double x, double y, double z, double radius, const Paint &paint, int sides, int steps, double flat)
{
	std::vector<Ring> profile;
	for (int i = 0; i <= steps; i++) {
		const double angle = PI * i / steps - PI / 2;
		profile.push_back(
			{z + radius * Z_UNIT * flat * Sine(angle), i > 0 && i < steps ? radius * std::max(Cosine(angle), 0.0) : 0});
	}
	return this->Turned(x, y, profile, paint, sides);
}

// Finds two directions square to the bar and to each other, and sets the corners around both ends
// with them. a and b must differ, because `way` is divided by its length. The faces have no
// spread, so Draw lays a texture over them in screen pixels.
Model &Model::Bar(Point a, Point b, double radius, const Paint &paint, int sides)
{
	Point way = Way(a, b);
	way = Scaled(way, 1 / Size(way));
	// The cross product of an almost upright bar with the z axis would be close to nothing, so
	// such a bar uses the x axis instead.
	Point side = Cross(way, std::abs(way.z) < 0.95 ? Point{0, 0, 1} : Point{1, 0, 0});
	side = Scaled(side, 1 / Size(side));
	const Point up = Cross(side, way);
	std::vector<Point> ring(sides), near(sides), far(sides);
	for (int i = 0; i < sides; i++) {
		const double angle = (i + 0.5) * 2 * PI / sides;
		// With four sides the half step puts the corners at 45 degrees, and 1.4142 times the
		// radius there brings the flat sides to `radius`: .3 makes a bar .6 thick.
		ring[i] = Scaled(Sum(Scaled(side, Cosine(angle)), Scaled(up, Sine(angle))), radius * 1.4142);
		ring[i].z *= Z_UNIT;
		near[i] = Sum(a, ring[i]);
		far[i] = Sum(b, ring[i]);
	}
	for (int i = 0; i < sides; i++) {
		const int j = (i + 1) % sides;
		this->Add({far[i], far[j], near[j], near[i]}, paint);
	}
	this->Add(far, paint);
	return this->AddTurned(true, near, paint);
}

// --- moving ----------------------------------------------------------------------------------------------------------

Model Model::Mapped(const Move &place, const Move &normal) const
{
	// Only the copy changes. `place` must not mirror, as that would reverse the order of the
	// corners and hide the faces that should be seen. Without `normal` the directions stay as they
	// are, which suits plain shifting.
	Model moved = *this;
	for (Face &face : moved.faces) {
		for (Point &corner : face.corners) corner = place(corner);
		if (!normal) continue;
		for (Point &direction : face.normals) direction = normal(direction);
	}
	return moved;
}

Model Model::At(double dx, double dy, double dz) const
{
	return this->Mapped([=](const Point &p) { return Point{p.x + dx, p.y + dy, p.z + dz}; });
}

// Rotates about the z axis so that the model's +x points along the heading.
Model Model::Turn(Heading heading, double stretch) const
{
	static constexpr Spread WAYS[8] = {{-1, -1}, {-1, 0}, {-1, 1}, {0, 1}, {1, 1}, {1, 0}, {1, -1}, {0, -1}};
	Spread way = WAYS[static_cast<int>(heading)];
	// Only ways along a diagonal of the ground are longer than 1, and those are stretched
	// lengthwise: with stretch 1.2 and {1, 1}, the point (10, 0) goes to (8.49, 8.49).
	const double length = Length(way.u, way.v), k = length > 1 ? stretch : 1.0;
	way = {way.u / length, way.v / length};
	return this->Mapped(
		[=](const Point &p) {
			return Point{p.x * k * way.u - p.y * way.v, p.x * k * way.v + p.y * way.u, p.z};
		},
		[=](const Point &n) {
			// Normals are divided by the stretch where points are multiplied, which keeps them
			// square to the stretched surface.
			return Point{n.x / k * way.u - n.y * way.v, n.x / k * way.v + n.y * way.u, n.z};
		});
}

Model &Model::Join(const Model &other)
{
	this->faces.insert(this->faces.end(), other.faces.begin(), other.faces.end());
	return *this;
}

// The order of the corners decides which way the normal looks. If the first three lie on one line,
// the fourth is tried. A face without area gives a zero vector rather than a division by zero, and
// Draw skips it.
Point NormalOf(const std::vector<Point> &corners)
{
	Point normal = Cross(Way(corners[0], corners[1]), Way(corners[0], corners[2]));
	if (corners.size() > 3 && Size(normal) < 1e-9)
		normal = Cross(Way(corners[0], corners[1]), Way(corners[0], corners[3]));
	return Scaled(normal, 1 / (Size(normal) + 1e-12));
}

// --- drawing ---------------------------------------------------------------------------------------------------------

namespace {

/** A value that grows evenly over the screen: a X + b Y + c. */
struct Slope {
	double a, b, c;
	double At(double x, double y) const { return this->a * x + this->b * y + this->c; }
};

/** The slope that fits values at the corners best; a face that was bent by moving it is not quite plane. */
template <typename ValueAt>
Slope Fit(const std::vector<Spread> &corners, ValueAt value_at)
{
	const size_t n = corners.size();
	double mx = 0, my = 0, mv = 0;
	for (size_t i = 0; i < n; i++) {
		mx += corners[i].u;
		my += corners[i].v;
		mv += value_at(i);
	}
	mx /= n, my /= n, mv /= n;
	double xx = 0, xy = 0, yy = 0, xv = 0, yv = 0;
	for (size_t i = 0; i < n; i++) {
		const double x = corners[i].u - mx, y = corners[i].v - my, v = value_at(i) - mv;
		xx += x * x, xy += x * y, yy += y * y, xv += x * v, yv += y * v;
	}
	// Zero if the corners lie on one line. The slope is useless then, but Fill finds no area in
	// the same corners and returns before the slope is read.
	const double det = xx * yy - xy * xy;
	const double a = (xv * yy - yv * xy) / det, b = (yv * xx - xv * xy) / det;
	return {a, b, mv - a * mx - b * my};
}

/** Evenly spaced samples along one side of a canvas. */
struct Grid {
	double first, step;
	int count;

	double At(int i) const { return this->first + i * this->step; }
	/** The first sample that is not below a value. */
	int From(double value) const
	{
		// Also gives the end of a range, one past its last sample. The clamp keeps ranges on the
		// grid and leaves an empty one for shapes that lie outside.
		return std::clamp(static_cast<int>(std::ceil((value - this->first) / this->step)), 0, this->count);
	}
};

/** Calls `visit(column, row, x, y)` for the samples inside a convex polygon. */
template <typename Visit>
void Fill(const std::vector<Spread> &corners, const Grid &columns, const Grid &rows, Visit visit)
{
	const size_t n = corners.size();
	double area = 0, left = 1e9, right = -1e9, top = 1e9, bottom = -1e9;
	for (size_t i = 0; i < n; i++) {
		const Spread &a = corners[i], &b = corners[(i + 1) % n];
		area += a.u * b.v - b.u * a.v;
		left = std::min(left, a.u), right = std::max(right, a.u);
		top = std::min(top, a.v), bottom = std::max(bottom, a.v);
	}
	if (std::abs(area) < 1e-9) return;
	// The corners may run either way round here; the sign makes the inside positive for both.
	const double sign = area > 0 ? 1 : -1;
	const int c0 = columns.From(left - 1e-9), c1 = columns.From(right + 1e-9);
	const int r0 = rows.From(top - 1e-9), r1 = rows.From(bottom + 1e-9);
	for (int r = r0; r < r1; r++) {
		const double y = rows.At(r);
		for (int c = c0; c < c1; c++) {
			const double x = columns.At(c);
			bool inside = true;
			for (size_t i = 0; inside && i < n; i++) {
				const Spread &a = corners[i], &b = corners[i + 1 < n ? i + 1 : 0];
				// The tolerance gives samples on a shared edge to both faces, so that no gap opens
				// between them.
				inside = sign * ((b.u - a.u) * (y - a.v) - (b.v - a.v) * (x - a.u)) >= -1e-9;
			}
			if (inside) visit(c, r, x, y);
		}
	}
}

/** The highest point over each ray of light, on a grid of the ground points that the rays hit. */
class ShadowMap {
public:
	// Slides each corner down its ray to the ground and fills the outline there with the height of
	// the face. Faces turned away from the viewer count too, as they also stop light. Cells that
	// no ray crosses keep -1, below the ground.
	ShadowMap(const Model &model, double length) : cast(Scaled(CAST, length)), heights(CELLS * CELLS, -1.0f)
	{
		const Grid grid{FIRST + CELL / 2, CELL, CELLS};
		for (const Face &face : model.faces) {
			std::vector<Spread> ground;
			double highest = -1e9;
			for (const Point &p : face.corners) {
				ground.push_back({p.x + p.z * this->cast.x, p.y + p.z * this->cast.y});
				highest = std::max(highest, p.z);
			}
			const Slope height = Fit(ground, [&](size_t i) { return face.corners[i].z; });
			Fill(ground, grid, grid, [&](int column, int row, double x, double y) {
				double &top = this->heights[row * CELLS + column];
				// A plane fitted to a bent face can rise above its corners, so the height is
				// capped at the highest of them.
				top = std::max(top, std::min(height.At(x, y), highest));
			});
		}
	}

	/** Whether something stands between a point and the sun. */
	bool Covers(double x, double y, double z, double margin) const
	{
		// The point follows its own ray to the ground: with a length of 1, (10, 10, 5) reads the
		// cell at (9.2, 11) and is covered if that holds more than 5 + margin.
		const int column = Cell(x + z * this->cast.x), row = Cell(y + z * this->cast.y);
		return this->heights[row * CELLS + column] > z + margin;
	}

private:
	static constexpr double CELL = 0.25, FIRST = -24;
	static constexpr int CELLS = 256;

	// The map reaches from -24 to 40 units on both axes; places beyond it read the cell at the
	// border.
	static int Cell(double place) { return std::clamp(static_cast<int>((place - FIRST) / CELL), 0, CELLS - 1); }

	Point cast;
	std::vector<double> heights;
};

// The nearest surface found so far at one sample. The shade stays fractional and without limits
// until Resolve, so that shadow and outline can still be taken off.
struct CanvasSample {
	double depth = NOTHING;
	double shade = 0;
	Ramp ramp = Ramp::GREY;
	bool used = false;
	bool lit = false; ///< looks so much to the sun that a shadow would show
};

/** The samples of a picture, S x S to a pixel. */
class Canvas {
public:
	Canvas(const Frame &frame, int sampling)
		: frame(frame),
		  sampling(sampling),
		  width(frame.right - frame.left),
		  height(frame.bottom - frame.top),
		  // the middle of pixel column c is at X = c - 0.5, of row r at Y = r + 1
		  columns{0.5 / sampling + frame.left - 1.0, 1.0 / sampling, width * sampling},
		  rows{0.5 / sampling + frame.top + 0.5, 1.0 / sampling, height * sampling},
		  samples(static_cast<size_t>(columns.count) * rows.count)
	{
	}

	void Draw(const Face &face);
	void ShadeItself(const ShadowMap &shadows);
	Picture Resolve(double outline) const;
	/** The ground below what a pixel shows. */
	Spread PlaceOf(int column, int row, bool solid) const;

private:
	CanvasSample &At(int column, int row)
	{
		return this->samples[static_cast<size_t>(row) * this->columns.count + column];
	}
	const CanvasSample &At(int column, int row) const
	{
		return this->samples[static_cast<size_t>(row) * this->columns.count + column];
	}
	std::vector<double> Rims() const;

	// Members are set up in this order: the grids need the sizes before them, and `samples` needs
	// the counts of the grids.
	Frame frame;
	int sampling, width, height;
	Grid columns, rows;
	std::vector<CanvasSample> samples;
};

void Canvas::Draw(const Face &face)
{
	const std::vector<Point> &corners = face.corners;
	const Point normal = NormalOf(corners);
	if (Dot(normal, {1, 1, 1.633}) <= 1e-6) return; // turned away from the viewer
	std::vector<Spread> screen;
	// X grows with y - x; Y grows downward with x + y and shrinks with height. The point (3, 5, 2)
	// lands at X = 4, Y = 6.
	for (const Point &p : corners) screen.push_back({2 * (p.y - p.x), p.x + p.y - p.z});

	// x + y + z grows towards the viewer. Together with X and Y it is enough to get the point
	// itself back, as ShadeItself and PlaceOf do.
	const Slope depth = Fit(screen, [&](size_t i) { return corners[i].x + corners[i].y + corners[i].z; });
	const Paint &paint = face.paint;
	const double even_tone = Dot(normal, LIGHT);
	const bool round = !face.normals.empty();
	Slope nx{}, ny{}, nz{}, u{}, v{};
	if (round) {
		nx = Fit(screen, [&](size_t i) { return face.normals[i].x; });
		ny = Fit(screen, [&](size_t i) { return face.normals[i].y; });
		nz = Fit(screen, [&](size_t i) { return face.normals[i].z; });
	}
	Sample sample{};
	if (paint.texture) {
		std::vector<Spread> spread = face.spread;
		// Without a spread the texture is measured on the screen, from the left edge and up from
		// the lowest corner.
		if (spread.empty()) {
			double left = 1e9, bottom = -1e9;
			for (const Spread &p : screen) left = std::min(left, p.u), bottom = std::max(bottom, p.v);
			for (const Spread &p : screen) spread.push_back({p.u - left, bottom - p.v});
		}
		u = Fit(screen, [&](size_t i) { return spread[i].u; });
		v = Fit(screen, [&](size_t i) { return spread[i].v; });
		sample.width = sample.height = -1e9;
		for (const Spread &p : spread) {
			sample.width = std::max(sample.width, p.u);
			sample.height = std::max(sample.height, p.v);
		}
	}
	Fill(screen, this->columns, this->rows, [&](int column, int row, double x, double y) {
		CanvasSample &target = this->At(column, row);
		const double near = depth.At(x, y);
		// Hidden samples leave before the texture runs. At equal depth the face that was drawn
		// first stays.
		if (near <= target.depth + 1e-6) return;
		double tone = even_tone;
		if (round) {
			const Point n = {nx.At(x, y), ny.At(x, y), nz.At(x, y)};
			tone = Dot(n, LIGHT) / (Size(n) + 1e-9);
		}
		// Zero for an upright wall facing +x, which therefore shows the paint's own shade. At
		// contrast 5 a flat roof gains 2.5 * (.762 - .525) = .59 shades and a wall facing +y loses
		// 2.27.
		sample.light = 2.5 * (tone - LIGHT.x);
		sample.ramp = paint.ramp;
		sample.shade = paint.shade + (paint.glow ? 0 : paint.contrast / 5) * sample.light;
		if (paint.texture) {
			// The texture comes after ramp and shade, so it can keep, shift or replace them. Both
			// are set anew for each sample, because one `sample` serves the whole face.
			sample.u = u.At(x, y);
			sample.v = v.At(x, y);
			(*paint.texture)(sample);
		}
		// a face that the light only grazes would get speckled
		target = {near, sample.shade, sample.ramp, true, tone > (round ? 0.42 : 0.12) && !paint.glow};
	});
}

void Canvas::ShadeItself(const ShadowMap &shadows)
{
	for (int r = 0; r < this->rows.count; r++) {
		for (int c = 0; c < this->columns.count; c++) {
			CanvasSample &sample = this->At(c, r);
			if (!sample.used || !sample.lit) continue;
			const double X = this->columns.At(c), Y = this->rows.At(r);
			// Undoes the projection: X = 4, Y = 6 and depth 10 give z = 2, x = (6 + 2 - 2) / 2 = 3
			// and y = (6 + 2 + 2) / 2 = 5.
			const double z = (sample.depth - Y) / 2, x = (Y + z - X / 2) / 2, y = (Y + z + X / 2) / 2;
			// The margin of 1.2 pixels keeps a sloping face from shading itself through the coarse
			// cells of the map.
			if (shadows.Covers(x, y, std::max(z, 0.0), 1.2)) sample.shade -= 1.8;
		}
	}
}

/** Shades to take away: along the lower and right silhouette, and behind nearer parts. */
std::vector<double> Canvas::Rims() const
{
	const int w = this->width, h = this->height, s = this->sampling;
	struct Pixel {
		bool solid = false;
		double depth = NOTHING;
	};
	// The extra border stays empty, so neighbours can be read without checks, and a shape cut off
	// by the frame gets a rim there.
	std::vector<Pixel> pixels(static_cast<size_t>(w + 2) * (h + 2)); // one more on each side
	const auto pixel = [&](int column, int row) -> Pixel & {
		return pixels[static_cast<size_t>(row + 1) * (w + 2) + column + 1];
	};
	for (int row = 0; row < h; row++) {
		for (int column = 0; column < w; column++) {
			int used = 0;
			Pixel &p = pixel(column, row);
			for (int k = 0; k < s * s; k++) {
				const CanvasSample &sample = this->At(column * s + k % s, row * s + k / s);
				if (!sample.used) continue;
				used++;
				p.depth = std::max(p.depth, sample.depth);
			}
			p.solid = 2 * used >= s * s;
		}
	}
	// -1 marks pixels that Resolve leaves empty; the others get 0 or more.
	std::vector<double> rims(static_cast<size_t>(w) * h, -1);
	for (int row = 0; row < h; row++) {
		for (int column = 0; column < w; column++) {
			const Pixel &p = pixel(column, row);
			if (!p.solid) continue;
			const Pixel &right = pixel(column + 1, row), &below = pixel(column, row + 1);
			const Pixel &left = pixel(column - 1, row), &above = pixel(column, row - 1);
			double rim = !right.solid || !below.solid ? 1.6 : !left.solid || !above.solid ? 0.7 : 0;
			for (const Pixel *beside : {&right, &below, &left, &above}) {
				// A neighbour more than 5 nearer lifts the rim to at least 1, while a silhouette
				// of 1.6 keeps its value.
				if (beside->depth > p.depth + 5) rim = std::max(rim, 1.0);
			}
			rims[static_cast<size_t>(row) * w + column] = rim;
		}
	}
	return rims;
}

/**
 * One entry for each pixel: the one nearest to the mean colour of its samples, out of the ramps that make up a good
 * part of the pixel. Company colour never mixes with others, or repainting would leave a rim.
 */
Picture Canvas::Resolve(double outline) const
{
	const int s = this->sampling;
	const std::vector<double> rims = this->Rims();
	Picture picture(this->width, this->height, this->frame.left, this->frame.top);
	for (size_t i = 0; i < rims.size(); i++) {
		if (rims[i] < 0) continue; // less than half of it is drawn
		const int column = static_cast<int>(i) % this->width * s, row = static_cast<int>(i) / this->width * s;
		int used = 0, owned = 0;
		for (int k = 0; k < s * s; k++) {
			const CanvasSample &sample = this->At(column + k % s, row + k / s);
			used += sample.used;
			owned += sample.used && sample.ramp == Ramp::COMPANY;
		}
		// From half of the drawn samples on, the pixel is company colour and the other samples are
		// ignored; below that the company samples are. Either way at least one sample is left, so
		// `count` is not zero.
		const bool company = owned * 2 >= used;
		std::array<int, static_cast<size_t>(Ramp::END)> parts{};
		struct {
			double r, g, b;
		} mean{};
		int count = 0, largest = 0;
		for (int k = 0; k < s * s; k++) {
			const CanvasSample &sample = this->At(column + k % s, row + k / s);
			if (!sample.used || (sample.ramp == Ramp::COMPANY) != company) continue;
			count++;
			largest = std::max(largest, ++parts[static_cast<size_t>(sample.ramp)]);
			const std::span<const uint8_t> colours = RampColours(sample.ramp);
			const int last = static_cast<int>(colours.size()) - 1;
			const double shade = std::clamp(sample.shade - outline * rims[i], 0.0, static_cast<double>(last));
			const int low = static_cast<int>(shade);
			// Mixes two neighbouring entries of the ramp: shade 3.25 is three quarters of entry 3
			// and one quarter of entry 4.
			const double part = shade - low;
			const Rgb &a = PALETTE[colours[low]], &b = PALETTE[colours[std::min(low + 1, last)]];
			mean.r += a.r * (1 - part) + b.r * part;
			mean.g += a.g * (1 - part) + b.g * part;
			mean.b += a.b * (1 - part) + b.b * part;
		}
		mean = {mean.r / count, mean.g / count, mean.b / count};
		// With 16 samples a ramp needs 4.8, so five are enough. If many ramps share the pixel and
		// none gets that far, the limit drops to the largest part, and at least one ramp remains
		// to choose from.
		const double enough = std::min(0.3 * count, static_cast<double>(largest));
		double best = 1e9;
		for (size_t ramp = 0; ramp < parts.size(); ramp++) {
			if (parts[ramp] < enough) continue;
			for (uint8_t entry : RampColours(static_cast<Ramp>(ramp))) {
				const Rgb &c = PALETTE[entry];
				const double r = mean.r - c.r, g = mean.g - c.g, b = mean.b - c.b;
				// Differences in green weigh most and those in blue least, roughly as the eye sees
				// them.
				const double distance = 3 * r * r + 6 * g * g + b * b;
				if (distance >= best) continue;
				best = distance;
				picture.pixels[i] = entry;
			}
		}
	}
	return picture;
}

Spread Canvas::PlaceOf(int column, int row, bool solid) const
{
	const int s = this->sampling;
	const double X = this->frame.left + column - 0.5, Y = this->frame.top + row + 1.0;
	double depth = NOTHING;
	// Takes the nearest sample of a solid pixel. Other pixels are read as bare ground at height 0.
	for (int k = 0; solid && k < s * s; k++)
		depth = std::max(depth, this->At(column * s + k % s, row * s + k / s).depth);
	// a wall on the border stands on the tile behind it
	const double z = solid ? (depth - Y) / 2 : 0, edge = solid ? 0.05 : 0;
	return {(Y + z - X / 2) / 2 - edge, (Y + z + X / 2) / 2 - edge};
}

void WeaveShadow(Picture &picture, const ShadowMap &shadows, const Look &look)
{
	for (int row = 0; row < picture.height; row++) {
		for (int column = 0; column < picture.width; column++) {
			const int c = column + picture.x, r = row + picture.y;
			// Fills every other empty pixel like a chessboard. The pattern counts from the origin
			// of the model, not from the corner of the picture, so it does not depend on the
			// frame.
			if (((c + r) & 1) == 0 || picture.At(column, row) != 0) continue;
			const double X = c - 0.5, Y = r + 1.0, x = (Y - X / 2) / 2, y = (Y + X / 2) / 2;
			if (x < look.from || y < look.from || x >= look.to || y >= look.to) continue;
			if (shadows.Covers(x, y, 0, 0.8)) picture.Set(column, row, look.shadow);
		}
	}
}

} // namespace

Picture Render(const Model &model, const Frame &frame, const Look &look)
{
	Canvas canvas(frame, look.sampling);
	for (const Face &face : model.faces) canvas.Draw(face);
	const ShadowMap shadows(model, look.cast);
	canvas.ShadeItself(shadows);
	Picture picture = canvas.Resolve(look.outline);
	// Comes last, since it must see which pixels the model has left empty.
	if (look.ground_shadow) WeaveShadow(picture, shadows, look);
	return picture;
}

std::vector<Picture> RenderTiles(const Model &model, int tiles_x, int tiles_y, int height, const Look &look)
{
	// For one tile this is 64 wide and height + 31 high, the size of each part below; each further
	// tile adds 32 columns and 16 rows.
	const Frame frame = {-32 * tiles_x + 1, -height, 32 * tiles_y + 1, 16 * (tiles_x + tiles_y) - 1};
	Canvas canvas(frame, look.sampling);
	for (const Face &face : model.faces) canvas.Draw(face);
	const ShadowMap shadows(model, look.cast);
	canvas.ShadeItself(shadows);
	// Kept apart from `whole`, because a shadow pixel is filled there as well but has to be placed
	// as ground, not as part of the model.
	const Picture solid = canvas.Resolve(look.outline);
	Picture whole = solid;
	if (look.ground_shadow) {
		Look wide = look;
		wide.from = 0, wide.to = 16 * std::max(tiles_x, tiles_y);
		WeaveShadow(whole, shadows, wide);
	}
	std::vector<Picture> parts;
	// The parts lie with x outside and y inside, so tile (x, y) is at x * tiles_y + y.
	for (int x = 0; x < tiles_x; x++) {
		for (int y = 0; y < tiles_y; y++) {
			parts.emplace_back(64, height + 31, -31, -height);
		}
	}
	for (int row = 0; row < whole.height; row++) {
		for (int column = 0; column < whole.width; column++) {
			const uint8_t entry = whole.At(column, row);
			if (entry == 0) continue;
			const Spread place = canvas.PlaceOf(column, row, solid.At(column, row) != 0);
			// Tiles are 16 units wide. What hangs over the edge of the footprint goes to the
			// nearest tile.
			const int x = std::clamp(Floor(place.u / 16), 0, tiles_x - 1),
					  y = std::clamp(Floor(place.v / 16), 0, tiles_y - 1);
			Picture &part = parts[static_cast<size_t>(x) * tiles_y + y];
			// Tile (x, y) has its origin 32 * (y - x) to the right and 16 * (x + y) down. Both are
			// even, so the chessboard of the shadow still fits from tile to tile.
			part.Set(column + whole.x - 32 * (y - x) - part.x, row + whole.y - 16 * (x + y) - part.y, entry);
		}
	}
	return parts;
}

} // namespace art::world
