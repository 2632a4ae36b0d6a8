/*
 * Paints ground tiles pixel by pixel. A Patch finds, from the heights of a tile's corners, which
 * pixels the tile covers and for each its place on the ground and its light; Paint then asks a
 * Surface for the palette entry of every such pixel. Surfaces are functions that can hold others,
 * so roads, tracks and covers draw their own part and pass the remaining pixels on to what lies
 * beneath. Brightness goes through Woven, which mixes two neighbouring shades. Many patterns fit a
 * whole number of times into 16 units, and so run on into the next tile.
 */
#include "ground.h"

#include <algorithm>
#include <array>
#include <bit>

#include "steady.h"

namespace art::world {

namespace {

constexpr double Z_UNIT = 2.45; // pixels of height that look as long as one unit of ground

struct Vector {
	double x, y, z;
};

/** Towards the sun, at the upper left. */
Vector Sun()
{
	// Brings the direction to length 1, which LightOn relies on when it takes a product with it
	// for brightness.
	const double length = std::sqrt(0.62 * 0.62 + 0.45 * 0.45 + 0.9 * 0.9);
	return {0.62 / length, -0.45 / length, 0.9 / length};
}

/** How much lighter than level ground a plane is that rises by so many pixels for each unit. */
double LightOn(double rise_x, double rise_y)
{
	static const Vector sun = Sun();
	// The plane's normal is (a, b, 1). Subtracting sun.z makes level ground 0: a rise of 8 pixels
	// over the 16 units along x gives about -.12, the same fall about .09.
	const double a = -rise_x / Z_UNIT, b = -rise_y / Z_UNIT;
	return (a * sun.x + b * sun.y + sun.z) / std::sqrt(a * a + b * b + 1) - sun.z;
}

/**
 * The light on the planes of a tile, two at most. Hills are shaded plane by plane, so they can be read; only the fold
 * itself is soft, or its edge would look like that of a hole.
 */
class FoldedLight {
public:
	explicit FoldedLight(const Corners &c) : folded_across(c.w == c.e)
	{
		// each plane has one edge along x and one along y
		const double nw = (c.w - c.n) / 16.0, se = (c.s - c.e) / 16.0, ne = (c.e - c.n) / 16.0, sw = (c.s - c.w) / 16.0;
		// The first plane is the one holding N when the fold goes from W to E, and else the one
		// holding E. At() counts on this order, as beyond is negative there.
		this->first = this->folded_across ? LightOn(nw, ne) : LightOn(se, ne);
		this->second = this->folded_across ? LightOn(se, sw) : LightOn(nw, sw);
	}

	double At(double x, double y) const
	{
		constexpr double SOFT = 2.5; // units on each side
		const double beyond = this->folded_across ? x + y - 16 : x - y;
		// Half of each light on the fold itself, pure light from 2.5 on: with beyond at 1 the
		// second plane has a share of .7.
		const double share = std::clamp(.5 + beyond / (2 * SOFT), 0.0, 1.0);
		return this->first + (this->second - this->first) * share;
	}

private:
	bool folded_across; ///< between west and east; else between north and south
	double first, second;
};

/** Rows that the edge between two corner heights is lifted by at a column of 32. */
int Lift(int column, int from, int to) { return Floor(from + (to - from) * (column + 0.5) / 32 + 0.5); }

} // namespace

// First and last row of the tile in each of its 64 columns. The upper edge lies exactly one row
// below the lower edge of the neighbour behind, because both lift it by the same two corners; so
// tiles meet without gap or overlap.
Edges OutlineOf(const Corners &c)
{
	Edges edges;
	for (int k = 0; k < 32; k++) {
		edges.top[k] = (31 - k) / 2 - Lift(k, c.w, c.n);
		edges.top[32 + k] = k / 2 - Lift(k, c.n, c.e);
		edges.bottom[k] = 15 + k / 2 - Lift(k, c.w, c.s);
		edges.bottom[32 + k] = 15 + (31 - k) / 2 - Lift(k, c.s, c.e);
	}
	return edges;
}

// Has no fold. It agrees with HeightAt at the corners and along the edges, but not inside: with N
// at 8 and the others at 0, the place (4, 4) is 4.5 high here and 4 there.
double SmoothHeightAt(const Corners &c, double x, double y)
{
	const double u = x / 16, v = y / 16;
	return c.n * (1 - u) * (1 - v) + c.w * u * (1 - v) + c.e * (1 - u) * v + c.s * u * v;
}

double HeightAt(const Corners &c, double x, double y)
{
	const double u = x / 16, v = y / 16;
	// Opposite corners with equal sums lie in one plane, so no fold needs choosing. The other
	// cases must split the tile as FoldedLight does, or light and shape would disagree.
	if (c.w + c.e == c.n + c.s) return c.n + (c.w - c.n) * u + (c.e - c.n) * v;
	if (c.w == c.e) { // fold from W to E: one half holds N, one S
		if (u + v < 1) return c.n + (c.w - c.n) * u + (c.e - c.n) * v;
		return c.s + (c.w - c.s) * (1 - v) + (c.e - c.s) * (1 - u);
	}
	return u > v ? c.n + (c.w - c.n) * u + (c.s - c.w) * v : c.n + (c.e - c.n) * v + (c.s - c.e) * u;
}

// Works backwards from the screen: for each pixel within the outline it looks for the ground that
// shows there, so no pixel stays without a place.
Patch::Patch(const Corners &corners)
{
	const FoldedLight light(corners);
	const Edges edges = OutlineOf(corners);
	this->top = *std::min_element(edges.top, edges.top + 64);
	this->height = *std::max_element(edges.bottom, edges.bottom + 64) - this->top + 1;
	for (int row = this->top; row < this->top + this->height; row++) {
		for (int column = -31; column <= 32; column++) {
			if (row < edges.top[column + 31] || row > edges.bottom[column + 31]) continue;
			Ground g = {row, column};
			// The half pixel puts the tile's middle between columns 0 and 1, which get -.25 and
			// .25.
			const double across = (column - 0.5) / 2;       // y - x
			double low = std::abs(across), high = 32 - low; // x + y lies between
			// Halves the range of x + y until the ground's row matches; 18 steps leave about .0001
			// of 32. This needs x + y to grow faster than the height. On flat ground at height 0,
			// row 15 and column 1 lead to x 7.875 and y 8.125.
			for (int i = 0; i < 18; i++) {
				const double middle = (low + high) / 2;
				const bool above = middle - HeightAt(corners, (middle - across) / 2, (middle + across) / 2) < row + 1;
				(above ? low : high) = middle;
			}
			// Stays below 16, so that rounding down never yields a place belonging to the next
			// tile.
			g.x = std::clamp((low - across) / 2, 0.0, 15.999);
			g.y = std::clamp((low + across) / 2, 0.0, 15.999);
			g.light = light.At(g.x, g.y);
			this->pixels.push_back(g);
		}
	}
}

// Entries have to lie between 0 and 255, as the cast drops the rest. Pixels outside the tile are
// not set.
Picture Patch::Paint(const Surface &surface) const
{
	Picture picture(64, this->height, -31, this->top);
	for (const Ground &g : this->pixels)
		picture.Set(g.column + 31, g.row - this->top, static_cast<uint8_t>(surface(g)));
	return picture;
}

// --- shades ----------------------------------------------------------------------------------------------------------

namespace {

// One pair of entries for the odd and even pixels of a shade, ordered from dark to light: Woven
// goes up the list as the level rises.
constexpr Weave TEMPERATE_MEADOW[] = {{82, 89}, {83, 90}, {84, 91}, {85, 92}, {86, 93}, {87, 94}, {95, 94}};
constexpr Weave ARCTIC_MEADOW[] = {{89, 97}, {90, 98}, {91, 99}, {92, 100}, {93, 101}, {94, 102}, {95, 103}};
constexpr Weave TROPIC_MEADOW[] = {{89, 90}, {90, 91}, {91, 92}, {92, 206}, {93, 207}, {94, 208}, {95, 94}};
constexpr Weave TOY_MEADOW[] = {{83, 83}, {84, 84}, {85, 85}, {206, 206}, {207, 207}, {208, 208}, {209, 209}};

constexpr Weave SNOW_WEAVES[] = {{19, 131}, {20, 132}, {21, 133}, {22, 134}, {23, 135}, {14, 13}, {14, 15}, {15, 15}};
constexpr Weave DESERT_WEAVES[] = {{36, 57}, {37, 58}, {38, 59}, {38, 31}, {39, 31}, {39, 39}, {69, 39}};
constexpr Weave CARDBOARD_WEAVES[] = {{8, 57}, {9, 58}, {10, 59}, {11, 38}, {12, 31}, {13, 39}};
constexpr Weave PAVING_WEAVES[] = {{6, 6}, {7, 7}, {8, 57}, {9, 58}, {10, 37}, {11, 38}, {12, 38}};
constexpr Weave ASPHALT_WEAVES[] = {{3, 3}, {4, 4}, {5, 17}, {6, 18}, {7, 19}};
constexpr Weave BEACH_WEAVES[] = {{35, 57}, {36, 57}, {37, 58}, {38, 59}, {39, 31}, {39, 39}};
constexpr Weave TOY_BEACH_WEAVES[] = {{14, 14}, {15, 15}};
constexpr Weave EARTH_WEAVES[] = {{105, 107}, {107, 108}, {108, 34}, {109, 35}, {110, 36}, {111, 37}};
constexpr Weave CONCRETE_WEAVES[] = {{5, 17}, {6, 18}, {7, 19}, {8, 20}, {9, 20}, {10, 21}, {11, 22}};
constexpr Weave COAL_WEAVES[] = {{1, 2}, {2, 104}, {3, 105}, {4, 33}, {5, 34}, {6, 35}};

/** The shade of level ground. */
double LevelShade(Climate climate) { return climate == Climate::ARCTIC || climate == Climate::TOYLAND ? 4.0 : 4.5; }

} // namespace

const Shades SNOW = SNOW_WEAVES, DESERT = DESERT_WEAVES, CARDBOARD = CARDBOARD_WEAVES, PAVING = PAVING_WEAVES,
			 ASPHALT = ASPHALT_WEAVES, BEACH = BEACH_WEAVES, EARTH = EARTH_WEAVES, CONCRETE = CONCRETE_WEAVES,
			 COAL_YARD = COAL_WEAVES;

Shades MeadowShades(Climate climate)
{
	switch (climate) {
		case Climate::ARCTIC: return ARCTIC_MEADOW;
		case Climate::TROPIC: return TROPIC_MEADOW;
		case Climate::TOYLAND: return TOY_MEADOW;
		default: return TEMPERATE_MEADOW;
	}
}

int Woven(Shades shades, double level, const Ground &g)
{
	// of four neighbours, which the small screen makes one pixel of, as many are a shade lighter as the level has
	// quarters
	const int quarters = std::clamp(Floor(level * 4 + 0.5), 0, 4 * static_cast<int>(shades.size()) - 4);
	const int place = (g.Odd() ? 2 : 0) + Modulo(g.row, 2); // the even entries are the first to change
	// A level of 4.5 makes 18 quarters, shade 4 with 2 left over: the even pixels, places 0 and 1,
	// take shade 5 and the odd ones shade 4.
	const Weave &weave = shades[quarters / 4 + (place < quarters % 4 ? 1 : 0)];
	return g.Odd() ? weave.odd : weave.even;
}

// --- surfaces --------------------------------------------------------------------------------------------------------

Surface Meadow(Climate climate, double shift)
{
	const Shades shades = MeadowShades(climate);
	const double level = LevelShade(climate) + shift;
	if (climate != Climate::TOYLAND) {
		return [=](const Ground &g) { // with more contrast, gentle slopes look like walls
			// The slope that LightOn gives -.12 goes down by .72 shades, just within the limit;
			// steeper ones away from the sun all look alike from there on.
			return Woven(shades, level + std::clamp(g.light * 6, -.75, .6), g);
		};
	}
	return [=](const Ground &g) { // a plate with studs
		const double u = Modulo(g.x, 4) - 2, v = Modulo(g.y, 4) - 2;
		// Two circles half a unit apart: the first is the lit top, and what sticks out of it from
		// the second, towards greater x and y, is its shadow.
		const double stud = Length(u + 0.5, v + 0.5) < 1.3 ? 0.7 : Length(u, v) < 1.3 ? -0.7 : 0;
		// Drawn along two edges of the tile, since the neighbours bring the seams of the other
		// two.
		const double seam = g.x < 0.5 || g.y < 0.5 ? 0.9 : 0;
		return Woven(shades, level + std::max(g.light * 6.0, -1.0) + stud - seam, g);
	};
}

Surface Rough(Climate climate, int seed, const Corners &corners, const Tussocks &growth)
{
	struct Tuft {
		int column, row, flower;
	};
	constexpr int FLOWERS[] = {15, 68, 46};
	std::vector<Tuft> tufts;
	Draws draws(seed);
	// Keeps the whole group between 1.5 and 14.5, for a reach of up to 6.5. The order of draws
	// matters: changing it would move the tufts of every seed.
	const double reach = growth.reach, middle_x = draws.Between(1.5 + reach, 14.5 - reach);
	const double middle_y = draws.Between(1.5 + reach, 14.5 - reach);
	for (int i = 0; i < growth.tufts; i++) {
		const double x = middle_x + draws.Between(-reach, reach), y = middle_y + draws.Between(-reach, reach);
		// The reverse of what Patch does, with the height taken off: on flat ground at 0, the
		// place (8, 8) becomes row 15 and column 0. Every fourth tuft flowers; the seed must not
		// be negative, as it helps choose the index.
		const int row = Floor(x + y - 1) - Nearest(HeightAt(corners, x, y));
		tufts.push_back({Floor(2 * (y - x) + 0.5), row, i % 4 == 0 ? FLOWERS[(i / 3 + seed) % 3] : 0});
	}
	const Surface meadow = Meadow(climate, growth.shade), dark = Meadow(climate, growth.shade - 1.5),
				  light = Meadow(climate, growth.shade + 1.2);
	return [=](const Ground &g) {
		int entry = meadow(g);
		// Four dark pixels with two above them, a light one at the upper left, and the flower on
		// top. Tufts later in the list cover earlier ones.
		for (const Tuft &tuft : tufts) {
			const int row = g.row - tuft.row, column = g.column - tuft.column;
			if ((row == 0 && column >= 0 && column < 4) || (row == -1 && column >= 1 && column < 3)) entry = dark(g);
			if (row == -1 && column == 0) entry = light(g);
			if (tuft.flower != 0 && row == -2 && column >= 1 && column < 3) entry = tuft.flower;
		}
		return entry;
	};
}

Surface Sea(const PatchShare &share)
{
	constexpr double SWAY = 2.5; // half a swell
	return [=](const Ground &g) {
		// Uses the screen's rows and columns and not the place on the ground. A neighbour is 32
		// columns and 16 rows away, which changes the swells by whole turns and the slanted term
		// by 0 or 5, so the pattern meets.
		const double c = g.column - 0.5, r = g.row + 1.0, patch = share.At(g);
		// repeats after a tile when a + b is even
		const auto swell = [&](int a, int b, double shift = 0) {
			return Sine(2 * PI * (a * c / 64 + b * r / 32) + shift);
		};
		const double wave =
			Modulo(-5 * (c / 64 + r / 32) + 1.1 * swell(1, -1) + 0.7 * swell(2, 0, 1.0) + SWAY * patch, 5);
		// from afar every fourth row decides for those around it: with glints there, the sea would flash as a grid
		const bool seen_from_afar = Modulo(g.row, 4) == 0;
		const bool rim = patch >= 0.5 && patch < 0.9;
		const bool glint = wave < 0.45 && swell(1, -1, 0.6) > 0.3 && rim && !seen_from_afar;
		if (glint) return FIRST_GLINT_ENTRY + Modulo(Floor(g.column / 3.0), 5);
		return FIRST_WATER_ENTRY + Floor(wave) % 5;
	};
}

Surface Shore(const Corners &corners, Climate climate)
{
	const Shades sand = climate == Climate::TOYLAND ? Shades(TOY_BEACH_WEAVES) : BEACH;
	return [=, bends = Waves(5, 3, 1), sea = Sea(), meadow = Meadow(climate)](const Ground &g) {
		const double z = SmoothHeightAt(corners, g.x, g.y) + bends.At(g.x, g.y) * 0.45;
		// Asked first because foam overlaps the bands below: at a height of 1.9 it wins over the
		// woven shallows. The bends move all these limits together by up to about .55 pixels.
		if (z >= 1.75 && z < 2.2) return FIRST_GLINT_ENTRY + Modulo(Floor(g.column / 4.0), 5); // foam
		if (z < 0.7) return sea(g);
		if (z < 1.35) return g.Odd() ? 157 : sea(g);
		if (z < 2.0) return g.Odd() ? 158 : 157;
		if (z < 4.4) return Woven(sand, 4.0 + g.light * 2 - (z < 2.6 ? 1.2 : 0), g);
		return meadow(g);
	};
}

double PatchShare::At(const Ground &g) const
{
	// Flat at 0 and 1, so neighbours that share their corner values meet without a visible crease.
	// A quarter of the way counts as .156.
	const auto soft = [](double t) { return t * t * (3 - 2 * t); };
	const double u = soft(g.x / 16), v = soft(g.y / 16);
	return this->n * (1 - u) * (1 - v) + this->w * u * (1 - v) + this->e * (1 - u) * v + this->s * u * v;
}

double PatchBend(const Ground &g)
{
	// One set of waves serves all tiles; their whole periods make the rim of a patch continue
	// across tile edges.
	static const Waves bends(8, 7, 2);
	return bends.At(g.x, g.y);
}

/** Brighter than on level ground, and of the same hue, which no pair of entries has. */
static int SunlitSand(const Ground &g, bool bright)
{
	if (!g.Odd()) return 39;
	// Of four neighbouring pixels two are 39, one is 69 and one depends on how bright it is.
	return Modulo(g.row, 2) == 0 ? 69 : bright ? 14 : 31;
}

Surface Covered(Shades cover, double level, int density, Surface under, const PatchShare &share)
{
	// Compares the tables themselves and not their contents: a copy of the desert's shades would
	// not be lit as sand.
	const bool sand = cover.data() == DESERT.data();
	const auto lie = [=](const Ground &g) {
		const double light = std::max(g.light * (sand ? 6 : 5.5), -1.0); // shades of sand are close to each other
		return sand && light > .3 ? SunlitSand(g, light > .6) : Woven(cover, level + light, g);
	};
	// Full cover needs neither the share nor what lies under it. Below that the density is an
	// index, so it must be 0, 1 or 2.
	if (density >= 3) return lie;
	constexpr double DEPTH[] = {-.62, -.24, .42}; // what is half covered looks so even in the middle of a patch
	constexpr double DRIFT[] = {.9, .5, .9};
	return [=, depth = DEPTH[density], drift = DRIFT[density], under = std::move(under)](const Ground &g) {
		// At density 1, a share of 1 and no bend give -.24 + .25 = .01, between the two limits:
		// odd pixels are covered and even ones are not. Density 2 gives .87 there and covers both.
		const double value = depth + (share.At(g) - .5) * drift + .42 * PatchBend(g);
		return value > (g.Odd() ? -.07 : .07) ? lie(g) : under(g); // woven at the rim, and so soft
	};
}

Surface Paved()
{
	return [](const Ground &g) {
		// Joints are one unit wide and four apart, and so fall in step on the next tile.
		const bool joint = Floor(g.x) % 4 == 0 || Floor(g.y) % 4 == 0;
		return Woven(PAVING, 4.5 - (joint ? 0.5 : 0) + g.light * 3, g);
	};
}

Surface Yard(Shades shades, double level, double mottle)
{
	return [=, waves = Waves(9, 6, 3)](
			   const Ground &g) { return Woven(shades, level + g.light * 3 + mottle * waves.At(g.x, g.y), g); };
}

Surface Field(Crop crop, Run furrows)
{
	struct Furrow {
		Weave low, high;
	};
	// Indexed by the crop's number, so the rows must keep the order of Crop.
	static constexpr Furrow FURROWS[] = {
		{{107, 108}, {109, 110}}, // ploughed
		{{108, 109}, {110, 111}}, // seeded
		{{109, 35}, {86, 93}},    // shoots
		{{84, 91}, {86, 206}},    // green
		{{84, 92}, {87, 95}},     // tall
		{{57, 93}, {58, 95}},     // yellowing
		{{57, 64}, {65, 196}},    // ripe
		{{36, 57}, {58, 38}},     // stubble
	};
	const bool grown = crop > Crop::SHOOTS;
	const double width = crop == Crop::SHOOTS ? 2 : 1; // narrow green lines on brown earth would turn to olive
	return [=, f = FURROWS[static_cast<int>(crop)]](const Ground &g) {
		const double off = TrackPlace(g, furrows).off;
		const int furrow = Floor(off);
		const bool wheel_track = grown && (furrow == -2 || furrow == 2); // they give a large field its measure
		// Floors -2 and 2 are even and would be high. Forced low, they join the low furrows beside
		// them into strips three wide.
		const Weave &weave = Modulo(Floor(off / width), 2) == 0 && !wheel_track ? f.high : f.low;
		return static_cast<int>(g.Odd() ? weave.odd : weave.even);
	};
}

// --- roads -----------------------------------------------------------------------------------------------------------

namespace {

/** Distance from the middle line of the nearest arm, and the place along it. */
Along RoadPlace(const Ground &g, Arms arms)
{
	// An offset of 99 stands for no arm found yet.
	Along place = {0, 99};
	const auto arm = [&](Arms which, bool reaches, double off, double way) {
		if ((arms & which) != 0 && reaches && off < place.off) place = {way, off};
	};
	arm(ARM_NE, g.x <= 8, std::abs(g.y - 8), g.x);
	arm(ARM_SW, g.x >= 8, std::abs(g.y - 8), g.x);
	arm(ARM_NW, g.y <= 8, std::abs(g.x - 8), g.y);
	arm(ARM_SE, g.y >= 8, std::abs(g.x - 8), g.y);
	// A square around the middle fills bends and dead ends. With the NE arm alone, the place (10,
	// 8) is beyond its reach but gets an offset of 2, so it is still road.
	place.off = std::min(place.off, std::max(std::abs(g.x - 8), std::abs(g.y - 8)));
	return place;
}

Surface AnyRoad(Arms arms, bool toy, int kerb, Surface beside)
{
	// The dashed line is for straight roads and bends, which have two arms; ends and junctions go
	// without it.
	const bool line = std::popcount(static_cast<unsigned>(arms)) == 2;
	return [=, beside = std::move(beside)](const Ground &g) {
		const auto [way, off] = RoadPlace(g, arms);
		// Dashes and gaps are two units long, so they fit the tile four times. From the middle
		// follow 4.5 units of road, half a unit of kerb, then what is beside it.
		if (line && off < (toy ? 0.75 : 0.5) && Floor(way / 2) % 2 == 0) return toy ? 148 : 13;
		if (off >= 5) return beside(g);
		if (off >= 4.5) return kerb;
		return toy ? Woven(CARDBOARD, 3.4, g) : Woven(ASPHALT, 3.0 + g.light * 2.5, g);
	};
}

} // namespace

Surface Street(Arms arms, Climate climate)
{
	const bool toy = climate == Climate::TOYLAND;
	return AnyRoad(arms, toy, toy ? 151 : 12, [toy](const Ground &g) {
		if (toy) return g.Odd() ? 69 : 39; // plain, or the toys drown
		const bool dark = (Floor(g.x / 2) + Floor(g.y / 2)) % 2 != 0;
		return Woven(PAVING, 4.0 + g.light * 3 - (dark ? 0.5 : 0), g);
	});
}

Surface Road(Arms arms, Climate climate, Surface verge)
{
	const bool toy = climate == Climate::TOYLAND;
	return AnyRoad(arms, toy, toy ? 151 : 29, std::move(verge));
}

// --- tracks ----------------------------------------------------------------------------------------------------------

Along TrackPlace(const Ground &g, Run run)
{
	// Scales sums and differences of x and y to true distances. UPPER lies on x + y = 8, LOWER on
	// 24, LEFT on x - y = 8. The way can be negative there, which is why sleepers are counted with
	// Modulo.
	const double r = std::sqrt(0.5);
	switch (run) {
		case Run::X: return {g.x, g.y - 8};
		case Run::Y: return {g.y, g.x - 8};
		case Run::UPPER: return {(g.y - g.x) * r, (g.x + g.y - 8) * r};
		case Run::LOWER: return {(g.y - g.x) * r, (g.x + g.y - 24) * r};
		case Run::LEFT: return {(g.x + g.y) * r, (g.x - g.y - 8) * r};
		default: return {(g.x + g.y) * r, (g.y - g.x - 8) * r};
	}
}

namespace {

/** Whether a distance from the middle of a track lies on a rail: one pixel thick, upright ones two. */
bool OnRail(Run run, double off, bool toy)
{
	// Expects a distance without its sign. A plain rail along X covers 1.5 up to 2, one of the
	// toys up to 2.5.
	const double inner = run == Run::UPPER || run == Run::LOWER ? 1.3 : 1.5;
	const double width = run == Run::X || run == Run::Y ? 0.5 : 0.707;
	return off >= inner && off < inner + (toy ? 2 : 1) * width;
}

} // namespace

Surface Rails(std::vector<Run> runs, Surface ground, bool toy)
{
	return [=, runs = std::move(runs), ground = std::move(ground)](const Ground &g) {
		int entry = -1; // the ground, while nothing lies on it
		// Bed, sleepers and rails each go over all runs before the next begins; run by run, the
		// bed of a later track would bury the rails of an earlier one.
		for (const Run run : runs) {
			if (!toy && std::abs(TrackPlace(g, run).off) < 4.0) entry = Woven(CONCRETE, 1.7 + g.light * 2, g);
		}
		for (const Run run : runs) { // sleepers
			const auto [way, off] = TrackPlace(g, run);
			if (std::abs(off) >= 3.0) continue;
			if (toy ? Modulo(Floor(way), 4) < 2 : Modulo(Floor(way), 2) < 1) entry = toy ? 194 : 107;
		}
		for (const Run run : runs) {
			const double off = TrackPlace(g, run).off, e = std::abs(off);
			if (!OnRail(run, e, toy)) continue;
			// The half of a toy rail with the smaller signed offset gets 15, the other 10, so both
			// rails are lit from the same side.
			entry = toy ? ((e >= 2.0) == (off > 0) ? 10 : 15) : off < 0 ? 22 : 23;
		}
		return entry < 0 ? ground(g) : entry;
	};
}

Surface Crossing(Climate climate, Surface road, Run track)
{
	return [=, road = std::move(road), rails = Rails({track}, Meadow(climate), climate == Climate::TOYLAND)](
			   const Ground &g) {
		const auto [way, side] = TrackPlace(g, track);
		const double off = std::abs(side);
		// Five units to both sides, just where AnyRoad ends its kerb. The way has to run from 0 to
		// 16, so this suits tracks along X and Y and not the short ones.
		const bool on_road = std::abs(way - 8) < 5;
		if (!on_road) return off < 4 ? rails(g) : road(g);
		if (off >= 2.6) return road(g);
		if (OnRail(track, off, false)) return 23;
		return Floor(way) % 2 == 0 ? 109 : 108;
	};
}

// A cross of two strips 8 wide, which leaves out the four corners of the tile.
bool IsWhereTracksMeet(const Ground &g) { return std::min(std::abs(g.x - 8), std::abs(g.y - 8)) < 4; }

Surface LooseRails(Run run, bool toy)
{
	return [=, rails = Rails(
				   {run}, [](const Ground &) { return 0; }, toy)](const Ground &g) {
		const auto [way, side] = TrackPlace(g, run);
		const double off = std::abs(side);
		// Away from the meeting place the track stays complete. Within it the bed is dropped,
		// rails stay whole, and sleepers thin out to every other pixel from 1.5 outwards; the rest
		// is 0.
		if (OnRail(run, off, toy) || !IsWhereTracksMeet(g)) return rails(g);
		const bool sleeper = off < 3.0 && Modulo(Floor(way), toy ? 4 : 2) < (toy ? 2 : 1);
		return sleeper && (off < 1.5 || g.Odd()) ? rails(g) : 0;
	};
}

Surface Beam(std::vector<Run> runs, Surface ground, bool toy)
{
	return [=, runs = std::move(runs), ground = std::move(ground)](const Ground &g) {
		int entry = -1;
		for (const Run run : runs) { // feet and the shadow below the beam
			const auto [way, side] = TrackPlace(g, run);
			if (std::abs(side) < 2.8 && Modulo(Floor(way), 8) < 2) entry = toy ? 194 : Woven(CONCRETE, 2.6, g);
			// The shadow falls on one side and over the feet. All beams follow in a second pass,
			// so no shadow darkens a crossing beam.
			if (side >= 1.4 && side < 2.2) entry = toy ? 146 : 17;
		}
		for (const Run run : runs) {
			const double side = TrackPlace(g, run).off;
			if (std::abs(side) >= 1.5) continue;
			entry = side < -0.9 ? (toy ? 15 : 12) : side > 0.9 ? (toy ? 152 : 19) : toy ? 153 : g.Odd() ? 11 : 22;
		}
		return entry < 0 ? ground(g) : entry;
	};
}

Surface Guideway(std::vector<Run> runs, Surface ground, bool toy)
{
	return [=, runs = std::move(runs), ground = std::move(ground)](const Ground &g) {
		int entry = -1;
		for (const Run run : runs) {
			const double side = TrackPlace(g, run).off;
			if (side >= 2.6 && side < 3.2) entry = 17; // its shadow
			if (std::abs(side) < 2.6) entry = std::abs(side) >= 2.0 ? (toy ? 183 : 14) : toy ? 15 : g.Odd() ? 22 : 12;
		}
		// The middle line has its own pass, so that it runs on unbroken where guideways cross.
		for (const Run run : runs) {
			if (std::abs(TrackPlace(g, run).off) < 0.7) entry = toy ? 66 : 149;
		}
		return entry < 0 ? ground(g) : entry;
	};
}

// --- patterns --------------------------------------------------------------------------------------------------------

Waves::Waves(int seed, int count, int top)
{
	Draws draws(seed);
	for (int i = 0; i < count; i++) {
		// Whole numbers from -top to top: every wave then repeats after 16 units, and the pattern
		// meets itself at the tile's edges.
		const int x = draws.Below(2 * top + 1) - top, y = draws.Below(2 * top + 1) - top;
		this->waves.push_back({x, y, draws.Between(0, 7)});
	}
}

double Waves::At(double x, double y) const
{
	double sum = 0;
	for (const Wave &wave : this->waves) sum += Cosine(2 * PI * (wave.x * x + wave.y * y) / 16 + wave.shift);
	// Keeps the usual size near .5 however many waves there are; the most that can come out is the
	// root of half their number, 2 for eight waves. There must be at least one.
	return sum / std::sqrt(this->waves.size() * 2.0);
}

} // namespace art::world
