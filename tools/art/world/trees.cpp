/*
 * Paints trees, toyland plants and puffs of smoke pixel by pixel from formulas; each public
 * painter but AddCrown returns a fresh Picture of colour entries. Painters work from back to
 * front, first the shadow if there is one, then the wood, then foliage or toy shape, because later
 * pixels replace earlier ones. Rounded crowns go through AddCrown, which heaps lit clumps in a
 * depth buffer of its own; Fir, DatePalm, Cactus and the toys compute their outlines directly.
 * Coordinates count from the drawing point with rows growing downwards, and Put turns them into
 * positions in the picture. Variation comes only from the seed argument, and nothing is kept
 * between calls.
 */
#include "trees.h"

#include <algorithm>

#include "steady.h"

namespace art::world {

// The painters pick a shade by its position, and several use fixed positions, such as 0 for an
// outline or 5 for a light face, so a table has to keep its order and all seven places. Repeating
// an entry makes neighbouring levels look the same.
const Leaves OAK_LEAVES = {88, 81, 82, 83, 84, 85, 86};
const Leaves BEECH_LEAVES = {81, 82, 83, 84, 85, 86, 87};
const Leaves MAPLE_LEAVES = {82, 83, 84, 85, 86, 87, 87};
const Leaves BIRCH_LEAVES = {90, 84, 85, 206, 207, 95, 95};
const Leaves FIR_LEAVES = {96, 88, 97, 90, 98, 99, 100};
const Leaves SPRUCE_LEAVES = {96, 96, 97, 97, 98, 99, 100};
const Leaves WILLOW_LEAVES = {89, 90, 91, 92, 93, 94, 95};
const Leaves AUTUMN_LEAVES = {90, 26, 27, 28, 28, 57, 29};
const Leaves SNOWY_SPRUCE_LEAVES = {97, 98, 99, 22, 23, 14, 15};
const Leaves PALM_LEAVES = {81, 82, 83, 84, 85, 86, 87};
const Leaves JUNGLE_LEAVES = {96, 88, 81, 82, 83, 84, 85};
const Leaves OLIVE_LEAVES = {89, 90, 91, 92, 93, 94, 94};
const Leaves TOY_LEAVES = {199, 200, 201, 202, 203, 204, 205};
const Leaves DRY_LEAVES = {107, 108, 109, 56, 57, 58, 59};

const Leaves STEAM = {21, 22, 22, 23, 14, 15, 15};
const Leaves SMOKE = {5, 6, 7, 8, 9, 10, 11};
const Leaves PALE_SMOKE = {20, 21, 22, 23, 23, 14, 15};

namespace {

constexpr int FOOT = 7;
// The vector is about one long, so its product with a unit normal stays between about -1 and 1,
// the range the tone formula in AddCrown is tuned for.
constexpr double SUN_X = -0.56, SUN_Y = 0.62, SUN_Z = 0.55; // left, up, towards the viewer
// Listed from the left edge of a trunk to the right. Trunk spreads the list over its width, while
// Branch takes just the first and the last entry.
constexpr uint8_t BARK[] = {108, 107, 105}, WHITE_BARK[] = {14, 11}, GREY_BARK[] = {10, 8, 6};

// Covers columns -22 to 23 and rows -46 to 13. With the foot on row 7, six rows remain below it
// for the front half of the shadow.
Picture Canvas() { return Picture(46, 60, -22, -46); }

void Put(Picture &p, int x, int y, int entry) { p.Set(x - p.x, y - p.y, static_cast<uint8_t>(entry)); }

/** Calls `visit(column, row)` for all pixels, counted from the drawing point. */
template <typename Visit>
void ForAll(const Picture &p, Visit visit)
{
	for (int row = p.y; row < p.y + p.height; row++) {
		for (int column = p.x; column < p.x + p.width; column++) visit(column, row);
	}
}

// Paints every second pixel of an ellipse, like a chessboard, so the ground shows through. Pixels
// already painted are left alone, which means a shadow never covers a tree, even if it were drawn
// last.
void Shadow(Picture &p, double cx, double cy, double rx, double ry)
{
	ForAll(p, [&](int c, int r) {
		const double x = (c - cx) / rx, y = (r - cy) / ry;
		if (x * x + y * y <= 1 && ((c + r) & 1) == 1 && p.At(c - p.x, r - p.y) == 0) Put(p, c, r, TREE_SHADOW);
	});
}

void Trunk(Picture &p, double top, int width, std::span<const uint8_t> shades)
{
	// The shades are stretched over the width by whole-number division: three shades on four
	// columns give the indices 0, 0, 1, 2, so the first shade gets the extra column. A width of 4
	// covers columns -2 to 1, a width of 3 covers -1 to 1.
	const int count = static_cast<int>(shades.size());
	const int left = Floor(-width / 2.0 + 0.5);
	for (int row = static_cast<int>(top); row <= FOOT; row++) {
		for (int i = 0; i < width; i++) Put(p, left + i, row, shades[std::min(i * count / width, count - 1)]);
	}
}

// A trunk stays at least two pixels wide, however small the tree.
int TrunkWidth(double width) { return std::max(2, Nearest(width)); }

int Level(double value, int highest) { return std::clamp(Floor(value), 0, highest); }

} // namespace

// Scatters round clumps over the visible half of each body, keeps the nearest clump per pixel,
// then turns the stored tones into shades. Pixels that no clump reaches keep what was there, so
// trunk and shadow have to be painted before. The clump radius must be above zero and there must
// be at least one shade; with no bodies the picture stays as it is.
void AddCrown(Picture &p, const std::vector<Body> &bodies, std::span<const uint8_t> leaves, const CrownLook &look)
{
	Draws draws(look.seed);
	const size_t size = p.pixels.size();
	// The very low depth marks a pixel without a clump; full() below tests for it with a margin.
	std::vector<double> depths(size, -1e9), tones(size);
	double low = 1e9, high = -1e9;
	for (const Body &body : bodies) {
		low = std::min(low, body.y - body.ry);
		high = std::max(high, body.y + body.ry);
	}
	// Rows grow downwards while SUN_Y points up, hence the minus sign.
	const auto lit = [](double x, double y, double z) { return x * SUN_X - y * SUN_Y + z * SUN_Z; };
	const double clump = look.clump, grain = look.grain;
	for (const Body &body : bodies) {
		// The number of clumps follows the area of the body measured in clumps. For the main body
		// of an oak of size 1, with radii 12.5 and 9.75 and a clump of 3.1, this gives 114 + 3 =
		// 117. The 3 keeps tiny bodies from staying empty.
		const int count = static_cast<int>(9 * body.rx * body.ry / (clump * clump)) + 3;
		for (int i = 0; i < count; i++) {
			// evenly over the half of the body that faces the viewer
			const double angle = i * 2.39996 + draws.Between(0, .4), q = std::sqrt((i + 0.5) / count);
			const double nx = q * Cosine(angle), ny = q * Sine(angle);
			const double nz = std::sqrt(std::max(0.0, 1 - nx * nx - ny * ny));
			// Centres are drawn in by 0.6 of a clump. As radii vary from 0.8 to 1.2 of a clump,
			// those at the rim stick out by 0.2 to 0.6, which makes the edge ragged without
			// letting the crown outgrow its body much.
			const double x = body.x + nx * (body.rx - clump * 0.6), y = body.y + ny * (body.ry - clump * 0.6);
			const double z = nz * std::min(body.rx, body.ry), k = clump * draws.Between(0.8, 1.2);
			// The light on the body as a whole is the same for the entire clump; the part weighted
			// by grain is added per pixel below. The lower term darkens from 0 at the top of the
			// crown to 0.35 at its bottom, and the tiny addend avoids a division by zero for a
			// crown without height.
			const double whole = (1 - grain) * lit(nx, ny, nz), lower = 0.35 * (y - low) / (high - low + 1e-6);
			for (int r = Floor(y - k); r <= Floor(y + k) + 1; r++) {
				for (int c = Floor(x - k); c <= Floor(x + k) + 1; c++) {
					if (!p.Holds(c - p.x, r - p.y)) continue;
					const double dx = (c - x) / k, dy = (r - y) / k, d2 = dx * dx + dy * dy;
					if (d2 > 1) continue;
					const double dz = std::sqrt(std::max(0.0, 1 - d2)), depth = z + dz * k;
					const size_t pixel = static_cast<size_t>(r - p.y) * p.width + c - p.x;
					// The nearest surface wins whatever the order of the bodies, so they can
					// overlap freely. All bodies are centred at depth 0, which makes the bulkier
					// one come out in front.
					if (depth <= depths[pixel]) continue;
					depths[pixel] = depth;
					tones[pixel] = whole + grain * lit(dx, dy, dz) - lower + 0.12;
				}
			}
		}
	}
	const int shades = static_cast<int>(leaves.size());
	const auto full = [&](int column, int row) {
		return p.Holds(column, row) && depths[static_cast<size_t>(row) * p.width + column] > -1e8;
	};
	for (int row = 0; row < p.height; row++) {
		for (int column = 0; column < p.width; column++) {
			if (!full(column, row)) continue;
			const double tone = tones[static_cast<size_t>(row) * p.width + column];
			// With seven shades and no bias, a tone of 0 gives 2.94 and so level 2, and a tone of
			// 0.5 gives 5.11 and so level 5. Tones beyond the ends are clamped to the first or
			// last shade.
			int level = Level((tone * 0.62 + 0.42 + look.bias) * shades, shades - 1);
			// a darker rim below and to the right keeps the shape apart from what is behind
			if (!full(column, row + 1) || !full(column + 1, row)) level = std::max(level - 2, 0);
			p.Set(column, row, leaves[level]);
		}
	}
}

// --- broad-leaved trees and firs -------------------------------------------------------------------------------------

Picture Oak(double size, const Leaves &leaves, int seed)
{
	Picture p = Canvas();
	// The main body is placed so that its top lies about h above the foot. Two smaller bodies,
	// lower and to the sides, broaden the crown, and the trunk starts inside it so that no gap
	// shows.
	const double h = 29 * size, w = 12.5 * size, y = FOOT - h + w * 0.75;
	Shadow(p, w * 0.7, FOOT, w * 0.92, w * 0.4);
	Trunk(p, FOOT - h * 0.45, TrunkWidth(4 * size), BARK);
	AddCrown(p,
		{{0, y, w, w * 0.78}, {-w * 0.42, y + w * 0.36, w * 0.62, w * 0.5},
			{w * 0.42, y + w * 0.4, w * 0.62, w * 0.48}},
		leaves, {.clump = 1.6 + 1.5 * size, .seed = seed});
	return p;
}

// Builds the tree row by row as tiers that flare out downwards and jump back in where the next one
// starts. It does not use AddCrown; the seed only shifts the pattern of light needles.
Picture Fir(double size, const Leaves &leaves, int seed)
{
	Picture p = Canvas();
	const double h = 33 * size, w = 9.5 * size, top = FOOT - h;
	Shadow(p, w * 0.8, FOOT, w * 1.0, w * 0.42);
	Trunk(p, FOOT - 4, TrunkWidth(3 * size), BARK);
	const int tiers = std::max(3, Nearest(5 * size));
	for (int r = static_cast<int>(top); r < FOOT - 2; r++) {
		// Here t runs from 0 at the top to 1 in the last row, and part from 0 to 1 within each
		// tier. At size 1, row -11 has t = 0.5 and part = 0.5, so half is about 5.03 and the row
		// spans columns -5 to 5.
		const double t = (r - top) / (FOOT - 3 - top), k = t * tiers, part = k - std::floor(k);
		const double half = w * (0.10 + 0.62 * t + 0.34 * part * (0.4 + 0.6 * t));
		const int end = static_cast<int>(half + 0.5);
		for (int c = -end; c <= end; c++) {
			double tone = 0.62 - 0.55 * c / (half + 0.5) - 0.25 * t + 0.28 * (0.5 - part);
			// The last rows of a tier lie in shade, which sets it off from the tier below.
			if (part > 0.82) tone -= 0.3;
			// Lightens two of every five neighbouring columns, shifted from row to row, so the
			// needles look speckled without random draws.
			if (part > .3 && Modulo(c * 7 + r * 3 + seed, 5) < 2) tone += 0.16;
			Put(p, c, r, leaves[c == end ? 0 : Level(tone * 7, 6)]);
		}
	}
	return p;
}

Picture Birch(double size, const Leaves &leaves, int seed)
{
	Picture p = Canvas();
	const double h = 31 * size, w = 8.0 * size, y = FOOT - h * 0.64;
	Shadow(p, w * 0.9, FOOT, w * 1.1, w * 0.45);
	Trunk(p, FOOT - h * 0.6, 2, WHITE_BARK);
	// Dark marks every fourth row, alternating between the two trunk columns. Floor is needed
	// because rows above the drawing point are negative: plain integer division would turn both -3
	// and 1 into 0 and put two marks in a row on the same side.
	for (int r = FOOT - static_cast<int>(h * 0.5); r < FOOT; r += 4) Put(p, -1 + Modulo(Floor(r / 4.0), 2), r, 5);
	AddCrown(p,
		{{0, y, w * 0.9, h * 0.30}, {-w * .4, y + h * .12, w * .6, h * .17}, {w * .45, y + h * .08, w * .6, h * .17}},
		leaves, {.clump = 1.2 + 1.2 * size, .seed = seed, .grain = 0.55});
	return p;
}

Picture Poplar(double size, const Leaves &leaves, int seed)
{
	Picture p = Canvas();
	// Both bodies stand on the trunk's axis, the lower one shorter and slightly wider, which gives
	// a slender column that is fullest below its middle.
	const double h = 41 * size, w = 5.6 * size, y = FOOT - h * 0.54;
	Shadow(p, w * 1.2, FOOT, w * 1.5, w * 0.6);
	Trunk(p, FOOT - 7, TrunkWidth(2.4 * size), BARK);
	AddCrown(p, {{0, y, w, h * 0.43}, {0, y + h * .14, w * 1.1, h * 0.27}}, leaves,
		{.clump = 1.4 + 1.2 * size, .seed = seed});
	return p;
}

Picture Shrub(double size, const Leaves &leaves, int seed)
{
	Picture p = Canvas();
	const double w = 7 * size;
	Shadow(p, w * .7, FOOT, w * 1.0, w * .45);
	// One body and no trunk. Its centre is 0.6 w above the foot and its radius 0.68 w, so it dips
	// slightly below the foot row and sits on the ground.
	AddCrown(p, {{0, FOOT - w * .6, w, w * .68}}, leaves, {.clump = 1.2 + 1.2 * size, .seed = seed});
	return p;
}

namespace {

std::span<const uint8_t> BarkShades(Bark bark)
{
	// Static, because the returned span only points at the shades and must outlive the call.
	static constexpr uint8_t RED_BARK[] = {117, 115, 113};
	switch (bark) {
		case Bark::WHITE: return WHITE_BARK;
		case Bark::GREY: return GREY_BARK;
		case Bark::RED: return RED_BARK;
		default: return BARK;
	}
}

/** A branch, two pixels wide at its foot. */
void Branch(Picture &p, double x0, double y0, double x1, double y1, std::span<const uint8_t> shades)
{
	// One step more than the longer distance keeps neighbouring points less than a pixel apart, so
	// the line has no holes, and it prevents a division by zero when both ends coincide.
	const int steps = static_cast<int>(std::max(std::abs(x1 - x0), std::abs(y1 - y0))) + 1;
	for (int i = 0; i <= steps; i++) {
		const double t = static_cast<double>(i) / steps;
		const int x = Nearest(x0 + (x1 - x0) * t), y = Nearest(y0 + (y1 - y0) * t);
		Put(p, x, y, shades[0]);
		if (t < 0.5) Put(p, x + 1, y, shades.back());
	}
}

} // namespace

// Scales a Growth to pixels, paints stems and side branches, covers them with the crown, and adds
// hanging twigs and blossoms last, since AddCrown would paint over them. A growth with blossoms
// needs at least one body in its crown, because each blossom picks one to sit on.
Picture Broadleaf(const Growth &growth, double size, const Leaves &leaves, int seed)
{
	Picture p = Canvas();
	const double h = growth.height * size, w = growth.width * size;
	Shadow(p, w * .75, FOOT, w * .95, w * .4);
	const std::span<const uint8_t> bark = BarkShades(growth.bark);
	double lowest = 1;
	std::vector<Body> bodies;
	for (const Body &body : growth.crown) {
		// The crown is given with y upwards from the ground, so it is turned over here. The centre
		// of the lowest body sets where the stems end, which hides their tips in the leaves.
		bodies.push_back({body.x * w, FOOT - body.y * h, body.rx * w, body.ry * h});
		lowest = std::min(lowest, body.y);
	}
	if (growth.stems == 1) {
		Trunk(p, FOOT - h * lowest, TrunkWidth(growth.trunk * size), bark);
	} else {
		for (int i = 0; i < growth.stems; i++) {
			// Spreads the stems evenly from -1 to 1: three stems get -1, 0 and 1. A single stem
			// takes the other path, as it would divide by zero here.
			const double way = 2.0 * i / (growth.stems - 1) - 1;
			Branch(p, way * 2 * size, FOOT, way * w * .5, FOOT - h * lowest, bark);
		}
	}
	for (const Body &body : bodies) {
		// Only bodies well to the side get a branch of their own; those nearer the middle are
		// carried by the trunk.
		if (std::abs(body.x) > w * .3) Branch(p, 0, FOOT - h * lowest * .7, body.x, body.y, bark);
	}
	AddCrown(p, bodies, leaves, {.clump = 1.4 + 1.3 * size, .seed = seed});
	// A seed apart from the crown's keeps these draws from repeating the clumps' numbers. The hem
	// draws first and the blossoms go on in the same sequence, so switching the hem on or off also
	// moves the blossoms.
	Draws draws(seed + 100);
	for (int column = -Floor(w); growth.hanging && column < w; column += 2) { // the hem of a skirt, denser at its sides
		const double side = column / w, foot = FOOT - h * (.32 - .14 * side * side + draws.Between(-.04, .14));
		// The left side is light and the right side dark. The lower bound of 1 matters, because
		// the second column of each strand uses the shade one below.
		const int shade = std::clamp(Nearest(3 - 1.6 * side), 1, 5);
		for (int y = Nearest(FOOT - h * (.56 - .14 * side * side)); y < foot; y++) {
			Put(p, column, y, leaves[shade]);
			Put(p, column + 1, y, leaves[shade - 1]);
		}
	}
	for (int i = 0; growth.blossom != 0 && i < 14 * size; i++) {
		const Body &body = bodies[draws.Below(static_cast<int>(bodies.size()))];
		// Staying within 0.85 of the radii keeps blossoms off the ragged rim. The radius is drawn
		// evenly, so they gather towards the middle of a body.
		const double angle = draws.Between(0, 2 * PI), r = draws.Between(0, .85);
		const int x = Nearest(body.x + r * body.rx * Cosine(angle)), y = Nearest(body.y + r * body.ry * Sine(angle));
		Put(p, x, y, growth.blossom);
		if (size > .6) Put(p, x + 1, y, growth.blossom);
	}
	return p;
}

Picture BareTree(double height, double width, int seed)
{
	Picture p = Canvas();
	static constexpr uint8_t DEAD_WOOD[] = {57, 28}; // quiet on grass and on snow
	Draws draws(seed);
	Trunk(p, FOOT - height * .6, 2, DEAD_WOOD);
	for (int i = 0; i < 6; i++) { // they reach up, like the ribs of a fan
		// Sides alternate, starting on the left, and each branch leaves the trunk 0.07 of the
		// height above the one before. The last starts at 0.65 and rises by at most 0.34, so the
		// tips stay just below the full height.
		const double way = i % 2 ? 1 : -1, up = height * (.3 + .07 * i), reach = width * draws.Between(.35, .8);
		Branch(p, 0, FOOT - up, way * reach, FOOT - up - height * draws.Between(.2, .34), DEAD_WOOD);
	}
	return p;
}

// --- warm countries --------------------------------------------------------------------------------------------------

/** Date palm: bent trunk, a star of hanging fronds. */
Picture DatePalm(double size, const Leaves &leaves, int seed)
{
	Picture p = Canvas();
	const double h = 34 * size;
	Draws draws(seed);
	const double lean = draws.Between(-3, 4) * size;
	Shadow(p, 8 * size, FOOT, 9 * size, 3.4 * size);
	for (int y = static_cast<int>(FOOT - h * .72); y <= FOOT; y++) {
		const double t = (FOOT - y) / (h * .72);
		// The square of t keeps the foot upright and puts the bend in the upper part. The ring
		// flips every two rows.
		const int x = Nearest(lean * t * t), ring = Modulo(Floor(y / 2.0), 2);
		Put(p, x - 1, y, ring ? 57 : 56);
		Put(p, x, y, ring ? 55 : 54);
	}
	const int cx = Nearest(lean);
	const double cy = FOOT - h * .74;
	// The order matters, since later fronds cover earlier ones: the one at 90 degrees, which
	// points towards the viewer, comes last.
	for (const int degrees : {200, 340, 160, 20, 232, 308, 130, 50, 270, 90}) {
		const double angle = (degrees + draws.Between(-8, 8)) * (PI / 180), c = Cosine(angle), s = Sine(angle);
		const int n = static_cast<int>(26 * size);
		for (int i = 0; i <= n; i++) {
			const double t = static_cast<double>(i) / n;
			const int x = Nearest(cx + 15 * size * t * c);
			// The sine lifts the frond and the square pulls it down again. At size 1 and leaving
			// the direction aside, it is about 3 rows above the crown's centre halfway along and
			// 3.6 rows below it at the tip.
			const int y = Nearest(cy + 6 * size * t * s - 6 * size * Sine(t * 2.2) + 8.5 * size * t * t);
			const double shade = 5.9 - 1.9 * t - (c > .3 ? 1.3 : 0) - (s > .4 ? 0.9 : 0);
			const int depth = t > .15 && t < .8 ? 4 : 2;
			for (int d = 0; d < depth; d++) {
				// The fourth row is painted at only two of every four steps, which frays the lower
				// edge into leaflets.
				if (d < 3 || i % 4 < 2) Put(p, x, y + d, leaves[std::clamp(static_cast<int>(shade - 1.3 * d), 0, 6)]);
			}
		}
	}
	return p;
}

/** Rainforest giant: high trunk, broad domed crown. */
Picture JungleGiant(double size, const Leaves &leaves, int seed)
{
	Picture p = Canvas();
	// The bodies are wide but flat, and the trunk stays bare for more than half of the height.
	const double h = 42 * size, w = 14 * size, y = FOOT - h * .76;
	Shadow(p, w * .8, FOOT, w, w * .42);
	Trunk(p, FOOT - h * .62, TrunkWidth(3.4 * size), GREY_BARK);
	AddCrown(p, {{0, y, w, h * .2}, {-w * .5, y + h * .08, w * .56, h * .13}, {w * .5, y + h * .1, w * .56, h * .13}},
		leaves, {.clump = 1.4 + 1.3 * size, .seed = seed});
	return p;
}

/** Tall cactus with arms. */
Picture Cactus(double size, const Leaves &, int)
{
	// Light on the left to dark on the right. The leaves and the seed are ignored; the parameters
	// are there so that the function fits DrawTree.
	constexpr int SHADES[] = {86, 85, 83, 81};
	struct Arm {
		int x, top, foot, width;
	};
	struct Joint {
		int from, to, height;
	};
	Picture p = Canvas();
	Shadow(p, 7 * size, FOOT, 7 * size, 2.6 * size);
	// Top and foot are heights above the ground and grow with the size, while the width is in
	// pixels and does not. The joints below link the feet of the two arms, at heights 7 and 10, to
	// the trunk.
	for (const Arm &arm : {Arm{0, 22, 0, 4}, {-7, 15, 7, 3}, {6, 18, 10, 3}}) {
		for (int r = static_cast<int>(FOOT - arm.top * size); r <= static_cast<int>(FOOT - arm.foot * size); r++) {
			for (int i = 0; i < arm.width; i++)
				Put(p, Nearest(arm.x * size) - arm.width / 2 + i, r, SHADES[i * 4 / arm.width]);
		}
	}
	for (const Joint &joint : {Joint{-7, -1, 7}, {1, 6, 10}}) {
		for (int x = Nearest(joint.from * size); x <= Nearest(joint.to * size); x++) {
			for (int d = 0; d < 3; d++) Put(p, x, static_cast<int>(FOOT - joint.height * size) - d + 1, SHADES[3 - d]);
		}
	}
	return p;
}

// --- toyland ---------------------------------------------------------------------------------------------------------

/** Round lollipop on a stick, crown in company shades. */
Picture Lollipop(double size, const Leaves &leaves, int)
{
	Picture p = Canvas();
	const double r = 10 * size, cy = FOOT - 24 * size;
	Shadow(p, r * .8, FOOT, r * .9, r * .4);
	for (int y = static_cast<int>(cy); y <= FOOT; y++) {
		Put(p, -1, y, 15);
		Put(p, 0, y, 11);
	}
	ForAll(p, [&](int column, int row) {
		// The half pixel moves the centre between columns -1 and 0, the two columns of the stick.
		const double dx = column + .5, dy = row + .5 - cy, d = Length(dx, dy);
		// Makes three white arms that turn by 1.1 / 3 of a full circle between the centre and the
		// rim.
		const bool swirl = Modulo(Angle(dy, dx) / (2 * PI) * 3 + d / r * 1.1, 1) < .5;
		const double tone = .55 - .3 * dx / r - .35 * dy / r;
		if (d <= r) Put(p, column, row, swirl ? 15 : leaves[std::clamp(static_cast<int>(tone * 7), 1, 6)]);
		if (d <= r + .2 && d > r - 1.2) Put(p, column, row, leaves[1]);
	});
	return p;
}

/** Smooth cone with dots. */
Picture ToyCone(double size, const Leaves &leaves, int)
{
	Picture p = Canvas();
	const double h = 32 * size, w = 10 * size;
	Shadow(p, w * .8, FOOT, w, w * .4);
	for (int y = static_cast<int>(FOOT - h); y <= FOOT; y++) {
		// The sides run straight down to 0.93 of the height and then draw in to 0.72 of the full
		// width at the foot, which rounds off the base.
		const double t = (y - (FOOT - h)) / h, half = w * t * (t < .93 ? 1 : 1 - (t - .93) * 4);
		const int end = static_cast<int>(half + .5), band = Floor(y / 7.0);
		for (int c = -end; c <= end; c++) {
			const double x = c / (half + .6);
			// Dots are three by three pixels, eight columns apart, and shifted by four in every
			// other band of seven rows. The limit on x keeps them from being cut by the outline.
			const bool dot = Modulo(c + Modulo(band, 2) * 4, 8) < 3 && Modulo(y, 7) < 3 && std::abs(x) < .8;
			const int entry = dot ? 15 : leaves[std::clamp(static_cast<int>(4.6 - 2.6 * x), 0, 6)];
			Put(p, c, y, std::abs(c) < end || t < .1 ? entry : leaves[0]);
		}
	}
	return p;
}

/** Three balloons on strings. */
Picture ToyBalloons(double size, const Leaves &leaves, int)
{
	Picture p = Canvas();
	Shadow(p, 7 * size, FOOT, 8 * size, 3 * size);
	struct Place {
		int x, y;
	};
	for (const Place &place : {Place{-6, 24}, {6, 26}, {0, 34}}) {
		const double x = place.x * size, y = FOOT - place.y * size, r = 6.2 * size;
		for (int i = 0; i < 30; i++) {
			const double t = i / 29.0;
			// The three strings meet at the foot. Each is painted before its own balloon, which
			// hides the upper end.
			Put(p, Nearest(x * (1 - t)), Nearest(y + (FOOT - y) * t), 8);
		}
		ForAll(p, [&](int column, int row) {
			const double dx = column - x, dy = row - y, d = Length(dx / r, dy / (r * 1.15));
			if (d > 1) return;
			const int level = static_cast<int>(3.6 - 2.6 * dx / r - 2.2 * dy / r);
			Put(p, column, row, d > .86 && dx + dy > 0 ? leaves[0] : leaves[std::clamp(level, 1, 6)]);
		});
		const int gleam_x = static_cast<int>(x - r * .4), gleam_y = static_cast<int>(y - r * .4);
		Put(p, gleam_x, gleam_y, 15);
		Put(p, gleam_x + 1, gleam_y, 15);
	}
	return p;
}

/** Flower with round petals. */
Picture ToyFlower(double size, const Leaves &leaves, int)
{
	Picture p = Canvas();
	const double cy = FOOT - 22 * size, r = 4.6 * size;
	Shadow(p, 7 * size, FOOT, 8 * size, 3 * size);
	for (int y = static_cast<int>(cy); y <= FOOT; y++) {
		Put(p, -1, y, 207);
		Put(p, 0, y, 84);
	}
	for (int a = 0; a < 5; a++) {
		// The petals are 72 degrees apart, clockwise from the top. Petals to the right and petals
		// below the centre each lose one shade, so the lower right one gets leaves[3].
		const double x = 6.6 * size * Sine(a * 1.2566), y = cy - 6.6 * size * Cosine(a * 1.2566);
		ForAll(p, [&](int column, int row) {
			const double d = Length(column - x, row - y) / r;
			if (d > 1) return;
			Put(p, column, row, d > .78 && column - x + row - y > 0 ? leaves[1] : leaves[5 - (x > 1) - (y > cy)]);
		});
	}
	// Comes last so that it covers the inner ends of the petals.
	ForAll(p, [&](int column, int row) {
		if (Length(column, row - cy) < 3.6 * size) Put(p, column, row, 67);
	});
	return p;
}

/** Stack of stars on a stem. */
Picture ToyStars(double size, const Leaves &leaves, int)
{
	Picture p = Canvas();
	Shadow(p, 7 * size, FOOT, 8 * size, 3 * size);
	for (int y = FOOT - static_cast<int>(34 * size); y <= FOOT; y++) Put(p, 0, y, 11);
	for (int star = 0; star < 3; star++) {
		const double cy = FOOT - (10 + 10 * star) * size, r = (8.4 - 1.7 * star) * size;
		ForAll(p, [&](int column, int row) {
			// Measures how far the direction is from the nearest of five tips, from -0.5 to 0.5,
			// with one tip pointing straight up. The edge then shrinks from r at a tip to 0.425 r
			// halfway between two.
			const double dx = column, dy = row - cy, turn = Modulo(Angle(dx, -dy) / (2 * PI) * 5 + .5, 1) - .5;
			const double edge = r * (1 - std::abs(turn) * 1.15);
			if (Length(dx, dy) > edge) return;
			Put(p, column, row, leaves[std::clamp(static_cast<int>(4.2 - 2.4 * dx / r - 2 * dy / r), 1, 6)]);
		});
	}
	return p;
}

/** Open umbrella in stripes. */
Picture ToyUmbrella(double size, const Leaves &leaves, int)
{
	Picture p = Canvas();
	const double r = 13 * size, cy = FOOT - 20 * size;
	Shadow(p, r * .6, FOOT, r * .9, r * .36);
	for (int y = static_cast<int>(cy - r * .7); y <= FOOT; y++) {
		Put(p, 0, y, 107);
		Put(p, 1, y, 105);
	}
	ForAll(p, [&](int column, int row) {
		const double dx = column / r, dy = (row - cy) / (r * .8);
		if (dy > 0 || dx * dx + dy * dy > 1) return;
		// Dividing by the half width of the row makes the stripes narrow towards the top, like the
		// panels of a real umbrella. The lower limit avoids a division by zero at the very top.
		const double half = std::sqrt(std::max(0.01, 1 - dy * dy)), stripe = std::abs(dx) / half;
		const bool white = Modulo(Floor(stripe * 3.2), 2) == 1;
		const int shade = std::clamp(static_cast<int>(4.6 - 2.4 * dx - 1.2 * dy), 1, 6);
		Put(p, column, row, row > cy - 2 ? leaves[1] : white ? 15 : leaves[shade]);
	});
	return p;
}

/** Paper windmill on a stick. */
Picture ToyWindmill(double size, const Leaves &leaves, int)
{
	Picture p = Canvas();
	const double r = 11 * size, cy = FOOT - 24 * size;
	Shadow(p, 7 * size, FOOT, 8 * size, 3 * size);
	for (int y = static_cast<int>(cy); y <= FOOT; y++) {
		Put(p, -1, y, 59);
		Put(p, 0, y, 56);
	}
	ForAll(p, [&](int column, int row) {
		const double dx = column + .5, dy = row + .5 - cy, d = Length(dx, dy) / r;
		// Within each quarter this runs from 0 to 1 while the edge drops from the full radius to
		// half of it, which gives four vanes with a sharp step between them.
		const double turn = Modulo(Angle(dy, dx) / (2 * PI) * 4, 1);
		if (d > 1 - turn * .5) return;
		Put(p, column, row, turn < .42 ? leaves[5] : turn < .8 ? leaves[3] : 15);
	});
	ForAll(p, [&](int column, int row) {
		if (Length(column + .5, row + .5 - cy) < 1.8 * size) Put(p, column, row, 67);
	});
	return p;
}

/** Coiled streamer on a stick. */
Picture ToySpiral(double size, const Leaves &leaves, int)
{
	Picture p = Canvas();
	const double h = 32 * size, w = 8 * size;
	Shadow(p, 7 * size, FOOT, 8 * size, 3 * size);
	for (int y = static_cast<int>(FOOT - h); y <= FOOT; y++) Put(p, 0, y, 59);
	constexpr int STEPS = 700;
	// The rear halves of the coils go first, in one dark shade, so that the front halves pass over
	// them.
	for (const bool front : {false, true}) {
		for (int i = 0; i < STEPS; i++) {
			const double t = static_cast<double>(i) / STEPS, angle = t * 2 * PI * 5;
			if ((Sine(angle) > 0) != front) continue;
			const int x = Nearest(w * (1 - .6 * t) * Cosine(angle)),
					  y = Nearest(FOOT - 3 - (h - 4) * t + 1.5 * Sine(angle));
			for (int d = 0; d < 3; d++)
				Put(p, x, y + d, leaves[front ? std::clamp(Nearest(4.4 - 2 * Cosine(angle)) - d, 1, 6) : 1]);
		}
	}
	return p;
}

/** Bush cut into a heart. */
Picture ToyHeart(double size, const Leaves &leaves, int)
{
	Picture p = Canvas();
	const double r = 12 * size, cy = FOOT - 17 * size;
	Shadow(p, r * .6, FOOT, r * .8, r * .34);
	for (int y = static_cast<int>(cy); y <= FOOT; y++) Put(p, -1 + (y & 1), y, 107);
	ForAll(p, [&](int column, int row) {
		// Taking the distance from the axis mirrors the shape, so one lobe and one slanting side
		// are enough. The tone below uses the signed column instead, which keeps the light on the
		// left.
		const double x = std::abs(column + .5) / r, y = (cy - row) / r;
		const bool lobe = Length(x - .5, y - .25) < .52, point = y < .3 && x < 1.0 * (y + 1.05) / 1.35;
		if (y < -1 || (!lobe && !point)) return;
		const double tone = 3.8 - 2.2 * (column + .5) / r + 2.0 * y;
		Put(p, column, row, leaves[std::clamp(static_cast<int>(tone), 1, 6)]);
	});
	return p;
}

// --- smoke -----------------------------------------------------------------------------------------------------------

Picture Puff(double r, const Leaves &shades, int seed, bool thin)
{
	Picture p(48, 48, -24, -24);
	AddCrown(p, {{0, 0, r, r * .86}, {-r * .5, r * .25, r * .6, r * .5}, {r * .5, r * .2, r * .62, r * .52}}, shades,
		{.clump = std::max(1.4, r * .42), .seed = seed, .grain = .35, .bias = .12});
	// The neighbours are tested on an untouched copy. Testing the picture itself would count
	// pixels cleared a moment ago as edge and eat on into the puff.
	const Picture whole = p;
	for (int row = 0; row < p.height; row++) {
		for (int column = 0; column < p.width; column++) {
			if (((column + row + p.x + p.y) & 1) == 0) continue;
			const bool inner = whole.At(column - 1, row) != 0 && whole.At(column + 1, row) != 0 &&
							   whole.At(column, row - 1) != 0 && whole.At(column, row + 1) != 0;
			if (thin || !inner) p.Set(column, row, 0);
		}
	}
	return p;
}

} // namespace art::world
