/**
 * Toyland: houses, works and vehicles out of the toy box.
 *
 * Other rules of paint: few bright flat colours, little texture, big details, a dark rim.
 */
#include "houses.h"
#include "rolling.h"
#include "toy_paints.h"

namespace art::world {

namespace {

// Builds the toyland houses, sweet and sugar works and vehicles, each by a function that fills a
// fresh Model with painted solids and returns it. Patterns are mostly small lambdas that get a
// Sample and put a tone where a test on its position holds; elsewhere the base paint stays.
// Buildings stand at fixed tile coordinates, while the vehicles at the end lie along x around the
// origin and carry OWNER, the company paint defined in trains.cpp. Studs and ToyWheels add to a
// model the caller owns; no function keeps state.
const Paint TOY_ORANGE(R::AMBER, 2.4, 3.5), TOY_VIOLET(R::PLUM, 3.4, 3), CARD(R::OAK, 5.2, 4);

void Studs(Model &m, double x0, double y0, double x1, double y1, double z, const Paint &paint, double pitch)
{
	// Studs start half a pitch inside the edge, and x1 and y1 limit their centres, not their rims.
	// From 3 to 13 with pitch 3.3 the centres are 4.65, 7.95 and 11.25, so nine studs in all. The
	// pitch must be above zero or the loops never end.
	for (double x = x0 + pitch / 2; x < x1; x += pitch) {
		for (double y = y0 + pitch / 2; y < y1; y += pitch) {
			m.Cylinder(x, y, z, z + 1.6, .95, paint, {.top = paint + .8, .sides = 10});
		}
	}
}

} // namespace

/** Church of wooden blocks with a golden star on the steeple. */
Model BlockChurch()
{
	Model m;
	m.Box(5, 5, 0, 12, 15, 13, TOY_WOOD.With(Windows({4, 8, 3, 4, 20, 6, -1, 1, {R::BLUE, 4}, {}})));
	m.Gable(5, 5, 12, 15, 13, 12, TOY_RED, TOY_YELLOW, Axis::Y, .2);
	const Paint *blocks[] = {&TOY_BLUE, &TOY_YELLOW, &TOY_GREEN, &TOY_RED};
	for (int i = 0; i < 4; i++) {
		// Each block starts where the last one ends and is .2 narrower on every side. The fourth
		// runs from 28.5 to 38, the height at which the spire below is set, so changing 9.5 means
		// moving the spire and the star too.
		const double z = 9.5 * i, in = .2 * i;
		const Texture seam = i == 0 ? Door({3, 4, 8, {R::WOOD, 4}, {}}) : Dim([](int, int v) { return v > 8; }, 1.0);
		m.Box(5.5 + in, 1 + in, z, 11 - in, 6.2 - in, z + 9.5, blocks[i]->With(seam));
	}
	m.Hip(6, 1.6, 10.6, 5.8, 38, 15, TOY_BLUE + 1, .2);
	const Paint star = Paint(R::GOLD, 8).Glowing();
	// Two crossed boxes make the star. They share the centre (8.3, 3.7, 56), and the upright one
	// starts at 53, the tip of the spire: 38 + 15.
	m.Box(7.7, 3.2, 53, 8.9, 4.2, 59, star);
	m.Box(6.9, 3.4, 55, 9.7, 4.0, 57, star);
	return m;
}

/** House of plastic bricks with a cotton reel as chimney. */
Model BrickHouse()
{
	Model m;
	const Paint *courses[] = {&TOY_RED, &TOY_WHITE, &TOY_RED, &TOY_YELLOW};
	for (int i = 0; i < 4; i++) {
		const bool glazed = i == 1 || i == 2;
		// In a course 5 high the rows above 3 are darkened as the joint to the next one. The two
		// glazed courses also get panes 3 columns wide, 3 to 5 of every 8, which together form
		// windows two bricks tall.
		const Texture wall = Stack({Dim([](int, int v) { return v > 3; }, .9),
			Dots([=](int u, int) { return glazed && u % 8 > 2 && u % 8 < 6; }, {R::STEEL, 2})});
		m.Box(3, 3, i * 5, 13, 13, i * 5 + 5, courses[i]->With(wall), *courses[i] + 1);
	}
	Studs(m, 3, 3, 13, 13, 20, TOY_YELLOW, 3.3);
	m.Cylinder(5.5, 5.5, 20, 22, 1.7, TOY_WOOD, {.sides = 14});
	m.Cylinder(5.5, 5.5, 22, 29, 1.15, TOY_BLUE.With(Dim([](int, int v) { return v % 2 == 1; })), {.sides = 14});
	m.Cylinder(5.5, 5.5, 29, 31, 1.7, TOY_WOOD, {.sides = 14});
	return m;
}

/** Shoe-box cottage with the lid as its roof. */
Model ShoeBox()
{
	Model m;
	m.Box(3, 2.5, 0, 12, 13.5, 10,
		CARD.With(Stack({Windows({3, 12, 3, 3, 9, 4, 2, -1, {R::STEEL, 2}, Tone{R::GREY, 13}}),
			Door({9, 4, 7, {R::RED, 4.5}, {}})})));
	m.Box(2.4, 1.9, 10, 12.6, 14.1, 14, TOY_PINK.With(Dots([](int u, int) { return u / 3 % 2 == 0; }, {R::WHITE, 8.6})),
		TOY_PINK + .6);
	return m;
}

/** Drum house with a door between the strings. */
Model DrumHouse()
{
	Model m;
	const Texture strings = [](Sample &s) {
		// The distance from column 6 of every 12 bends the line into a zigzag: it is at row 13.3
		// in column 0, 2.5 in column 6 and 13.3 again in column 12. The next line paints the rows
		// within 1.5 of it.
		const double line = 2.5 + 1.8 * std::abs(Modulo(s.Column(), 12) - 6);
		if (std::abs(s.Row() - line) < 1.5) s.Put({R::WHITE, 9});
	};
	m.Cylinder(8, 8, 0, 3, 6.1, TOY_YELLOW, {.sides = 28});
	m.Cylinder(8, 8, 3, 22, 5.7, TOY_RED.With(strings), {.sides = 28});
	m.Cylinder(8, 8, 22, 25, 6.1, TOY_YELLOW, {.top = TOY_WHITE, .sides = 28});
	// The drum wall has radius 5.7 and reaches x 13.7, so the flat door stands .25 in front of it
	// instead of sinking into the curve.
	m.Add({{13.95, 7.0, 0}, {13.95, 9.4, 0}, {13.95, 9.4, 9}, {13.95, 7.0, 9}}, TOY_BLUE);
	m.Bar({4, 6, 26}, {10, 10, 27}, .3, TOY_WOOD);
	m.Ball(10, 10, 27, .9, TOY_WOOD, 10, 6);
	return m;
}

/** Cake shop shaped like a cake of three layers. */
Model CakeShop()
{
	Model m;
	const Texture cream = [](Sample &s) {
		// The sine moves the lower edge of the cream, so it hangs between 1.8 and 4.2 down from
		// the top of the layer.
		if (s.v > s.height - 3 + 1.2 * Sine(s.u * .9)) s.Put({R::WHITE, 9.2});
	};
	const Texture windows = Windows({2, 8, 3, 2, 20, 4, -1, 1, {R::GOLD, 7.5}, {}});
	struct Layer {
		double z, radius;
		// Held by value, because some layers are given a temporary such as TOY_BROWN + 1.
		Paint paint;
	};
	for (const Layer &layer : {Layer{0, 6.4, TOY_BROWN + 1}, {10, 4.8, TOY_PINK}, {19, 3.2, Paint(R::OAK, 5.5)}}) {
		const auto &[z, r, paint] = layer;
		const bool lowest = z == 0;
		m.Cylinder(
			8, 8, z, z + 10, r, paint.With(lowest ? Stack({cream, windows}) : cream), {.top = TOY_WHITE, .sides = 28});
		const double step = lowest ? .8 : 1.05;
		// Stopping at 6.28 keeps a cherry from landing on the first one. A step of .8 gives eight
		// on the lowest layer, and 1.05 gives six on the others. The ring radius r - .7 keeps them
		// outside the next layer: 4.1 against 3.2 on the middle one.
		for (int i = 0; i * step < 6.28; i++) {
			m.Ball(8 + (r - .7) * Cosine(i * step), 8 + (r - .7) * Sine(i * step), z + 11, .62, TOY_RED, 8, 5);
		}
	}
	m.Cylinder(8, 8, 29, 36, .4, TOY_BLUE, {.sides = 8});
	m.Ball(8, 8, 37.4, .5, Paint(R::GOLD, 8.4).Glowing(), 8, 5, 1.6);
	return m;
}

/** Snow-globe house: a cottage under glass, painted on it. */
Model SnowGlobe()
{
	Model m;
	m.Cylinder(8, 8, 0, 5, 5.8, TOY_BROWN, {.top = TOY_BROWN + 1, .upper = 5.2, .sides = 28});
	m.Cylinder(8, 8, 5, 6, 5.2, TOY_WHITE, {.sides = 28});
	// One column in 17 is lit in each row, column 0 in row 0 and column 13 in row 1, so the flakes
	// look strewn.
	const Texture flakes = Dots([](int u, int v) { return (u * 5 + v * 3) % 17 == 0; }, {R::WHITE, 9.4});
	m.Dome(8, 8, 6, 5.2, 24, Paint(R::SEA, 6.2, 4).With(flakes), 28, 8);
	// The glass has radius 5.2 and reaches x 13.2, so this flat front just touches it. The gable
	// below lies .1 further out and covers the joint.
	m.Add({{13.2, 5.4, 6}, {13.2, 10.6, 6}, {13.2, 10.6, 13}, {13.2, 5.4, 13}},
		TOY_RED.With(Door({4, 3, 5, {R::GOLD, 7}, {}})));
	m.Add({{13.3, 4.8, 13}, {13.3, 11.2, 13}, {13.3, 8, 19}}, TOY_WHITE);
	return m;
}

/** Office tower of stacked alphabet blocks. */
Model AlphabetTower()
{
	struct Block {
		// A reference, so a block may only name a paint that outlives the table, as the paints at
		// namespace scope do.
		const Paint &paint;
		const char *letter; ///< rows of 6 from the top
		double shift;
	};
	const Block blocks[] = {
		{TOY_RED, "111111110000111110110000110000110000", .0},
		{TOY_YELLOW, "111111110000111110110000110000111111", .5},
		{TOY_BLUE, "111110110011110011110011110011111110", -.3},
		{TOY_GREEN, "011111110000110000110000110000011111", .4},
		{TOY_ORANGE, "111110110011111110110011110011111110", -.2},
		{TOY_VIOLET, "011110110011110011111111110011110011", .2},
	};
	Model m;
	int z = 0;
	for (const Block &block : blocks) {
		const Texture letter = [glyph = block.letter](Sample &s) {
			// The white frame is painted before the early return below, which would otherwise skip
			// it for samples outside the letter.
			if (s.u < 1.4 || s.u > s.width - 1.4 || s.v < 1.4 || s.v > s.height - 1.4) s.Put({R::WHITE, 9});
			const int u = Floor(s.u - 6), v = Floor(s.v - 3);
			if (u < 0 || u >= 8 || v < 0 || v >= 6) return;
			// The string needs 36 characters. Rows are flipped, as v grows upwards while the
			// string starts at the top, and u * 3 / 4 maps eight columns to six as 0 0 1 2 3 3 4
			// 5. The range check above keeps the index between 0 and 35.
			if (glyph[(5 - v) * 6 + u * 3 / 4] == '1') s.Put({R::WHITE, 9.4});
		};
		const double d = block.shift;
		// The shift goes to x and, negated, to y, so blocks slide along a diagonal but stay 10
		// wide: .5 gives x 3.5 to 13.5 and y 2.5 to 12.5.
		m.Box(3 + d, 3 - d, z, 13 + d, 13 - d, z + 12, block.paint.With(letter), block.paint + 1);
		z += 12;
	}
	return m;
}

/** Office tower shaped like a rocket on three fins. */
Model RocketTower()
{
	Model m;
	const Texture portholes = [](Sample &s) {
		// Both coordinates are wrapped and centred, so a round window of radius about 2.2 repeats
		// every 8 across and every 12 up.
		const double u = Modulo(s.u + 3, 8) - 4, v = Modulo(s.v, 12) - 6;
		if (u * u + v * v < 5) s.Put({R::STEEL, 1.6});
	};
	m.Turned(8, 8, {{10, 2.6}, {18, 3.9}, {34, 4.7}, {54, 4.4}}, TOY_WHITE.With(portholes), 24);
	// The first ring repeats the last one of the hull, height 54 and radius 4.4, so the nose joins
	// without a step.
	m.Turned(8, 8, {{54, 4.4}, {61, 3.9}, {70, 2.9}, {79, 1.4}, {86, .2}}, TOY_RED, 24);
	m.Cylinder(8, 8, 34, 37, 4.75, TOY_RED, {.sides = 24});
	for (const double a : {0.0, 2.1, 4.2}) {
		const double c = Cosine(a + .5), s = Sine(a + .5);
		for (const double k : {-.3, .3}) {
			// Here r runs outwards along the fin's direction (c, s) and k sideways along (-s, c).
			// With k at -.3 and .3 each fin becomes two parallel sheets .6 apart.
			const auto at = [&](double r, double z) { return Point{8 + r * c - k * s, 8 + r * s + k * c, z}; };
			const std::vector<Point> fin = {at(3.4, 24), at(6.6, 6), at(6.6, 0), at(2.6, 10)};
			// Each sheet is added a second time turned over, so that it can be seen from both
			// sides.
			m.Add(fin, TOY_RED).AddTurned(true, fin, TOY_RED);
		}
	}
	m.Cylinder(8, 8, 4, 10, 1.6, TOY_HOLE, {.upper = 2.2, .sides = 14});
	return m;
}

/** Office tower of coloured rings on a pole, the smallest on top. */
Model RingTower()
{
	Model m;
	m.Cylinder(8, 8, 0, 4, 6.6, TOY_WOOD, {.top = TOY_WOOD + 1, .sides = 28});
	int i = 0;
	for (const Paint *paint : {&TOY_RED, &TOY_ORANGE, &TOY_YELLOW, &TOY_GREEN, &TOY_BLUE, &TOY_VIOLET}) {
		const double r = 6.2 - .75 * i, z = 4 + 9 * i;
		const Texture windows = Dots([](int u, int v) { return u % 5 < 2 && (v == 2 || v == 3); }, {R::WHITE, 9});
		m.Turned(8, 8, {{z, r - .7}, {z + 2, r}, {z + 7, r}, {z + 9, r - .7}}, *paint, 26);
		// This open sleeve lies .03 outside the straight part of the ring, which spans z + 2 to z
		// + 7. At the same radius the two surfaces would coincide and compete for the same pixels.
		m.Cylinder(8, 8, z + 2.2, z + 6.6, r + .03, paint->With(windows), {.sides = 26, .open = true});
		m.Cylinder(8, 8, z + 8.9, z + 9, r - .7, *paint, {.top = *paint + .6, .sides = 26});
		i++;
	}
	m.Ball(8, 8, 62, 1.5, TOY_RED, 14, 8);
	return m;
}

/** Shops in a music box with an open lid. */
Model MusicBox()
{
	Model m;
	constexpr Tone GOLD = {R::GOLD, 7}, LIGHT = {R::GOLD, 8};
	const Texture wall = Stack({Shop({2, 9, LIGHT, GOLD, 6}), Band(11, 12, GOLD), Band(20, 22, GOLD),
		Windows({3, 6, 3, 14, 9, 4, -1, 1, LIGHT, {}})});
	m.Box(3, 2, 0, 13, 14, 22, TOY_VIOLET.With(wall), Paint(R::ROSE, 8));
	const Texture rim = [=](Sample &s) {
		if (s.u < 2 || s.u > s.width - 2 || s.v > s.height - 2) s.Put(GOLD);
	};
	m.Add({{1.2, 14, 40}, {1.2, 2, 40}, {3, 2, 22}, {3, 14, 22}}, TOY_PINK.With(rim));
	m.Cylinder(8, 8, 22, 25, 1.6, TOY_YELLOW, {.sides = 14});
	m.Cylinder(8, 8, 25, 32, 1.7, TOY_WHITE, {.upper = .5, .sides = 14});
	m.Ball(8, 8, 33.4, .7, Paint(R::TILE, 8.4), 10, 6);
	return m;
}

/** Hut shaped like a beehive with a honey pot at the door. */
Model BeeHive()
{
	Model m;
	std::vector<Model::Ring> profile;
	double z = 0;
	for (const double r : {5.2, 5.6, 5.2, 4.4, 3.2, 1.8}) {
		// Each radius adds a bulge 4 high: 5.2 gives radii 4.7, 5.2 and 4.7 at heights 0, 2 and 4.
		// The next starts at the same height 4 with 5.1, which leaves a small ledge between the
		// coils.
		profile.insert(profile.end(), {{z, r - .5}, {z + 2, r}, {z + 4, r - .5}});
		z += 4;
	}
	// Radius 0 closes the top in a point, 1 above the last bulge, which ends at 24.
	profile.push_back({25, 0});
	m.Turned(8, 8, profile, TOY_YELLOW, 24);
	m.Add({{13.6, 7, 0}, {13.6, 9, 0}, {13.6, 9, 7}, {13.6, 7, 7}}, TOY_HOLE);
	m.Cylinder(13.6, 12.4, 0, 4.4, 1.1, TOY_ORANGE, {.top = TOY_YELLOW, .sides = 12});
	return m;
}

/** Lantern with glowing paper walls. */
Model LanternHouse()
{
	Model m;
	const Paint paper = Paint(R::GOLD, 8, 2).Glowing().With([](Sample &s) {
		if (s.u < 2 || s.u > s.width - 2 || s.v < 2 || Modulo(s.Row(), 6) == 0) s.Put({R::FIRE, 4.6});
	});
	m.Box(3, 3, 0, 13, 13, 2, TOY_BROWN);
	m.Box(4, 4, 2, 12, 12, 17, paper, TOY_RED);
	m.Hip(3.4, 3.4, 12.6, 12.6, 17, 7, TOY_RED, .6);
	m.Cylinder(8, 8, 23, 27, .5, TOY_YELLOW, {.sides = 10});
	m.Add({{12.1, 7, 2}, {12.1, 9, 2}, {12.1, 9, 9}, {12.1, 7, 9}}, TOY_BLUE);
	return m;
}

/** Cuckoo clock with a swinging pendulum. */
Model CuckooClock()
{
	Model m;
	const Texture face = [](Sample &s) {
		const double u = s.u - s.width / 2, v = s.v - 10;
		if (u * u + v * v < 26) s.Put({R::WHITE, 9});
		// The hands meet at the centre of the dial and are put after it, since their samples pass
		// the dial test too.
		if (std::abs(u) < 1 && v > 0 && v < 4) s.Put({R::GREY, 1});
		if (std::abs(v) < 1 && u > 0 && u < 3) s.Put({R::GREY, 1});
	};
	m.Box(5, 3, 4, 11, 13, 20, {.wall = TOY_BROWN, .sw = (TOY_BROWN + .6).With(face)});
	m.Gable(
		5, 3, 11, 13, 20, 10, TOY_GREEN.With(Rows()), TOY_BROWN.With(Door({8, 3, 5, {R::FIRE, 4.6}, {}})), Axis::X, 1);
	m.Bar({11.4, 8, 6}, {11.4, 8.8, -1}, .2, TOY_YELLOW);
	m.Ball(11.4, 9, 1, .9, TOY_YELLOW, 12, 6);
	m.Box(6, 4, 0, 10, 12, 4, TOY_YELLOW);
	return m;
}

/** Birdhouse on a painted stump. */
Model BirdHouse()
{
	Model m;
	m.Cylinder(8, 8, 0, 8, 4.6, TOY_BROWN, {.top = TOY_WOOD, .upper = 4, .sides = 20});
	const Texture hole = [](Sample &s) {
		const double u = s.u - s.width / 2, v = s.v - 7;
		if (u * u + v * v < 8) s.Put({R::GREY, 1.5});
	};
	m.Box(4.6, 4.6, 8, 11.4, 11.4, 20, {.wall = TOY_BLUE, .sw = TOY_BLUE.With(hole)});
	m.Gable(4.6, 4.6, 11.4, 11.4, 20, 8, TOY_RED, TOY_YELLOW, Axis::X, .9);
	m.Bar({11.4, 8, 11}, {13.4, 8, 11}, .25, TOY_WOOD);
	m.Ball(13, 8, 13.4, .8, TOY_YELLOW, 10, 6);
	return m;
}

/** Long house shaped like a toy carriage, over two tiles along y. */
Model ToyCarriage()
{
	Model m;
	// The wheels lie symmetrically about y 16, the middle of the house, and stand out .8 beyond
	// its wall at x 12.
	for (const double y : {5.0, 12.0, 20.0, 27.0})
		m.Barrel(11.6, 12.8, y, 5, 2.1, TOY_YELLOW, {.top = TOY_RED, .sides = 18});
	const Texture wall = Stack(
		{Windows({4, 9, 5, 8, 20, 6, -1, 1, {R::SEA, 5}, {}, Tone{R::WHITE, 9}}), Door({47, 6, 13, {R::BLUE, 4}})});
	m.Box(4, 2, 4, 12, 30, 22, TOY_RED.With(wall));
	m.Box(3.4, 1.4, 22, 12.6, 30.6, 25, TOY_WHITE);
	m.Box(5, 3, 25, 11, 29, 28, TOY_GREEN, TOY_GREEN + .8);
	return m;
}

/** Thimble with a button as door plate. */
Model Thimble()
{
	Model m;
	// Dimples are 2 by 2 on a grid of 4, with every other column of them moved by two rows:
	// columns 0 and 1 take rows 8 and 9, columns 4 and 5 rows 6, 7, 10 and 11. Rows up to 4 stay
	// plain.
	const Texture dimples = Dim([](int u, int v) { return v > 4 && u % 4 < 2 && (v + u / 4 % 2 * 2) % 4 < 2; }, 1.2);
	m.Cylinder(8, 8, 0, 3, 5, Paint(R::STEEL, 5), {.sides = 26});
	// Left open, as the dome starts at the same height 13 and radius 3.6 and closes it.
	m.Cylinder(8, 8, 3, 13, 4.6, Paint(R::STEEL, 5.4).With(dimples), {.upper = 3.6, .sides = 26, .open = true});
	m.Dome(8, 8, 13, 3.6, 5, Paint(R::STEEL, 5.6).With(dimples), 26);
	m.Add({{12.8, 7, 0}, {12.8, 9, 0}, {12.8, 9, 7}, {12.8, 7, 7}}, TOY_HOLE);
	m.Barrel(12.8, 13.2, 5, 5, .9, TOY_RED, {.sides = 12});
	return m;
}

/** Shops and offices in a chest with half-open drawers. */
Model DrawerChest()
{
	Model m;
	m.Box(3, 2, 0, 11, 14, 38, TOY_WOOD, TOY_WOOD + .6);
	const Paint *drawers[] = {&TOY_RED, &TOY_YELLOW, &TOY_BLUE, &TOY_GREEN};
	for (int i = 0; i < 4; i++) {
		// The term i * 3 % 4 runs 0, 3, 2, 1, so the fronts end at 11.4, 14.1, 13.2 and 12.3 and
		// neighbouring drawers never line up. All start at 10.5, inside the chest front at 11.
		const double z = 1 + 9.2 * i, out = 11.4 + .9 * (i * 3 % 4);
		const Texture knob = [](Sample &s) {
			const double u = s.u - s.width / 2, v = s.v - 4;
			if (u * u + v * v < 4) s.Put({R::WHITE, 9});
			if (std::abs(std::abs(u) - 7) < 2 && std::abs(v) < 2) s.Put({R::GOLD, 8});
		};
		m.Box(10.5, 2.8, z, out, 13.2, z + 8, {.wall = *drawers[i], .top = TOY_HOLE, .sw = drawers[i]->With(knob)});
	}
	m.Box(2.6, 1.6, 38, 11.4, 14.4, 40, TOY_WOOD + .4);
	return m;
}

/** Tin drummer on a plinth. */
Model TinDrummer()
{
	Model m;
	m.Box(4, 4, 0, 12, 12, 6, TOY_YELLOW.With(Door({6, 4, 5, {R::BLUE, 4}, {}})), TOY_YELLOW + .8);
	for (const double y : {6.6, 8.4}) m.Cylinder(7.4, y, 6, 13, .8, TOY_BLUE, {.sides = 10});
	m.Cylinder(
		7.4, 7.5, 13, 22, 2.2, TOY_RED.With(Dots([](int u, int) { return u % 6 < 1; }, {R::GOLD, 8})), {.sides = 16});
	m.Ball(7.4, 7.5, 25, 1.4, Paint(R::TILE, 8.4), 14, 8);
	m.Cylinder(7.4, 7.5, 27, 34, 1.5, TOY_HOLE, {.sides = 14});
	m.Cylinder(10.4, 7.5, 11, 17, 2, TOY_WHITE.With(Stripes({R::FIRE, 4.6}, {R::WHITE, 9}, 3)),
		{.top = TOY_WHITE, .sides = 18});
	// Both sticks meet at one point over the drum, .6 above its skin at 17.
	for (const double y : {6.0, 9.2}) m.Bar({8.4, y, 19}, {10.8, 7.6, 17.6}, .2, TOY_WOOD);
	return m;
}

// --- sweet factory and sugar mine ------------------------------------------------------------------------------------

/** Mixing tower with a big turning spoon. */
Model SweetMixer()
{
	Model m;
	const Texture swirl = [](Sample &s) {
		// Adding .8 of the row slants the stripes: they are 6 wide and move one full period of 12
		// in 15 rows.
		if (Modulo(s.Column() + s.Row() * .8, 12) < 6) s.Put({R::FIRE, 4.6});
	};
	m.Cylinder(8, 8, 0, 33, 5.6, TOY_WHITE.With(swirl), {.sides = 28});
	m.Cylinder(8, 8, 33, 37, 6.2, TOY_YELLOW, {.top = Paint(R::WOOD, 5.5), .sides = 28});
	m.Bar({8, 8, 36}, {10.5, 5, 51}, .5, TOY_WOOD);
	m.Ball(10.8, 4.7, 52, 1.2, TOY_WOOD, 12, 6);
	return m;
}

/** Striped oven hall with a smoking chimney. */
Model SweetOven()
{
	Model m;
	const Texture wall = Stack({Dots([](int u, int) { return u / 4 % 2 == 0; }, {R::WHITE, 8.8}),
		Door({9, 6, 9, {R::FIRE, 9}, Tone{R::WOOD, 4}})});
	m.Box(2, 2, 0, 12, 14, 22, TOY_PINK.With(wall), TOY_WHITE);
	m.Barrel(2, 12, 8, 22, 3.6, TOY_BLUE, {.sides = 14}, {0, 180});
	const Texture stripes = Dots([](int, int v) { return v / 5 % 2 == 0; }, {R::FIRE, 4.6});
	m.Cylinder(13, 12.6, 0, 44, 1.5, TOY_WHITE.With(stripes), {.top = TOY_HOLE, .sides = 14});
	return m;
}

/** Store house with jars of sweets on the roof. */
Model SweetJars()
{
	Model m;
	constexpr Tone DOOR = {R::GOLD, 7};
	m.Box(2, 1.5, 0, 13, 14.5, 14, TOY_BLUE.With(Stack({Door({4, 5, 9, DOOR, {}}), Door({15, 5, 9, DOOR, {}})})),
		TOY_BLUE + 1);
	const Texture sweets = [](Sample &s) {
		// Seven remainders decide the filling: 0 and 1 give red, 3 gold and 5 green, while 2, 4
		// and 6 match no case and leave the jar's own paint showing.
		switch (Modulo(s.Column() * 3 + s.Row() * 5, 7)) {
			case 0:
			case 1: s.Put({R::FIRE, 5}); break;
			case 3: s.Put({R::GOLD, 7}); break;
			case 5: s.Put({R::LIME, 4}); break;
		}
	};
	for (const auto &[x, y] : {Spread{5, 5}, {5, 11}, {10, 5}, {10, 11}}) {
		m.Cylinder(x, y, 14, 25, 2.1, Paint(R::SEA, 6.6, 3).With(sweets), {.sides = 16});
		m.Cylinder(x, y, 25, 27.6, 2.3, TOY_RED, {.sides = 16});
	}
	return m;
}

/** White sugar mountain with a cave. */
Model SugarMountain()
{
	Model m;
	Heap(m, 8, 8, 7.6, 7.6, 48, Paint(R::WHITE, 8.8, 4.5), 3);
	return m.Add({{13.9, 6, 0}, {13.9, 9.6, 0}, {13.9, 9.6, 7}, {13.9, 7.8, 9.5}, {13.9, 6, 7}}, TOY_HOLE);
}

/** Crusher with two striped rollers. */
Model SugarCrusher()
{
	Model m;
	const Texture stripes = Dots([](int u, int) { return u / 4 % 2 == 0; }, {R::WHITE, 9});
	for (const double x : {2.0, 12.6}) m.Box(x, 2, 0, x + 1.4, 14, 20, TOY_GREEN);
	// The rollers fit exactly between the side walls and end at y 7.8 and 8.2, leaving a gap of .4
	// below the middle of the hopper.
	for (const double y : {5.2, 10.8}) m.Barrel(3.4, 12.6, y, 15, 2.6, TOY_RED.With(stripes), {.sides = 18});
	m.Box(4, 4, 20, 12, 12, 30, TOY_BLUE, TOY_WHITE);
	Heap(m, 8, 8, 3.6, 4.4, 8, Paint(R::WHITE, 9, 3));
	return m;
}

// --- vehicles --------------------------------------------------------------------------------------------------------

void ToyWheels(Model &m, std::initializer_list<double> places, double height)
{
	for (const double x : places) {
		// The values are the lower y edges of wheels .4 thick, hence the uneven pair: they cover
		// -1.35 to -.95 and .95 to 1.35, mirrored about the axis.
		for (const double y : {-1.35, .95}) m.Box(x - .8, y, 0, x + .8, y + .4, height, TOY_YELLOW);
	}
}

/** Small wooden steam engine of bright blocks. */
Model ToyEngine()
{
	Model m;
	ToyWheels(m, {-2.6, -.2, 2.2}, 3.4);
	m.Box(-3.5, -1.0, 1.6, 3.4, 1.0, 3.2, TOY_RED);
	m.Barrel(-.4, 3.0, 0, 6.2, 1.25, OWNER, {.top = TOY_YELLOW, .sides = 16});
	m.Cylinder(2.1, 0, 8.4, 13, .62, TOY_RED, {.top = BLACK, .upper = .9, .sides = 12});
	m.Cylinder(.6, 0, 8.4, 11, .55, TOY_YELLOW, {.sides = 12});
	const Texture window = [](Sample &s) {
		if (s.v > 3 && s.v < 5.6 && s.u > 1.4 && s.u < s.width - 1.4) s.Put({R::WHITE, 9});
	};
	m.Box(-3.2, -1.35, 3.2, -.4, 1.35, 10, OWNER.With(window), TOY_RED);
	m.Box(-3.5, -1.6, 10, -.1, 1.6, 11.4, TOY_RED);
	return m;
}

/** Open wagon with a white rim, heaped with sweets. */
Model ToyWagon()
{
	Model m;
	ToyWheels(m, {-2.3, 2.3}, 3);
	m.Box(-3.5, -1.3, 2, 3.5, 1.3, 7.4, OWNER.With(Above(4, {R::WHITE, 9})), TOY_WHITE);
	m.Ball(-2.3, 0, 7.6, 1.05, TOY_RED, 12, 6);
	m.Ball(-.75, 0, 7.6, 1.05, TOY_YELLOW, 12, 6);
	m.Ball(.8, 0, 7.6, 1.05, TOY_GREEN, 12, 6);
	m.Ball(2.3, 0, 7.6, 1.05, TOY_PINK, 12, 6);
	return m;
}

/** Rubber duck ferry with windows. */
Model DuckFerry()
{
	const Paint yellow(R::GOLD, 7.2, 2.6);
	const Texture windows = [](Sample &s) {
		const double v = Modulo(s.v, 4);
		if (s.v > 0 && Modulo(s.Column(), 5) < 2 && v > 1.4 && v < 3.4) s.Put({R::STEEL, 1.6});
	};
	Model m;
	m.Turned(0, 0, {{0, 3.2}, {3, 4.2}, {7, 4.5}, {10, 3.6}, {12, 0}}, yellow.With(windows), 20);
	// Stretching comes before the head, tail, beak and funnel are added, so those keep their
	// shape. The round hull of radius 4.5 becomes 7.65 long and 3.83 wide, each measured from the
	// centre.
	m = m.Mapped([](const Point &p) { return Point{p.x * 1.7, p.y * .85, p.z}; });
	m.Ball(-5.6, 0, 10, 1.6, yellow, 12, 6);
	m.Ball(3.6, 0, 17, 2.6, yellow, 18, 10);
	m.Box(5.6, -.9, 14.6, 8.0, .9, 16.6, Paint(R::FIRE, 9.5, 2));
	for (const int s : {-1, 1}) m.Ball(5.2, s * 1.5, 19, .5, BLACK, 8, 4);
	m.Cylinder(-1.6, 0, 9, 15, 1.1, OWNER, {.sides = 12});
	return m;
}

/** Folded paper boat with a flag. */
Model PaperBoat()
{
	Model m;
	const Paint paper(R::WHITE, 8.6, 6);
	const Paint side = paper.With([](Sample &s) {
		if (s.v > s.height - 3) s.Put({R::COMPANY, 4.6});
	});
	constexpr double a = -11, b = 11, w = 3.4, h = 10;
	for (const int s : {-1, 1}) {
		// Mirroring y through s reverses the turn of the corners, so one half has to be turned
		// back for its faces to look outwards.
		const bool far = s < 0;
		const Point stern = {a + 3, s * .6, 0}, bow = {b - 3, s * .6, 0}, left = {-4, s * w, 6}, right = {4, s * w, 6};
		// Texture corners count two per unit along x: the keel of 16 gets 32 and the upper edge of
		// 22 gets 44, with heights taken as they are.
		m.AddTurned(far, {stern, bow, {b, 0, h}, {a, 0, h}}, side, {{0, 0}, {32, 0}, {44, h}, {0, h}});
		for (const std::vector<Point> &fold :
			{std::vector<Point>{stern, bow, right, left}, {bow, {b, 0, h}, right}, {left, {a, 0, h}, stern}}) {
			// Added both ways round, as the folded sheets are seen from inside as well as outside.
			m.AddTurned(!far, fold, side).AddTurned(far, fold, side);
		}
		m.AddTurned(!far, {{-4.4, s * .9, 5}, {4.4, s * .9, 5}, {0, 0, 21}}, paper);
	}
	m.Add({{a, 0, h}, {-4, -w, 6}, {4, -w, 6}, {b, 0, h}, {4, w, 6}, {-4, w, 6}}, paper - 1);
	m.Bar({0, 0, 20}, {0, 0, 29}, .16, TOY_BROWN);
	m.Add({{0, .1, 24}, {3.4, .1, 26.4}, {0, .1, 29}}, OWNER);
	// The same flag with its corners in the opposite order and .2 away, so the pair shows from
	// either side.
	return m.Add({{0, -.1, 24}, {0, -.1, 29}, {3.4, -.1, 26.4}}, OWNER);
}

/** Fat toy biplane. */
Model Biplane()
{
	Model m;
	constexpr double z = 7;
	constexpr Spread BODY[] = {{-6.4, .3}, {-3.4, 1.1}, {0, 1.7}, {3, 1.7}, {4.4, 1.2}};
	// Five stations of x and radius make four sections. Each ends with the radius of the next
	// station, so the joints close; the bound of 4 keeps i + 1 inside the table.
	for (int i = 0; i < 4; i++) {
		m.Barrel(
			BODY[i].u, BODY[i + 1].u, 0, z, BODY[i].v, OWNER, {.top = TOY_YELLOW, .upper = BODY[i + 1].v, .sides = 16});
	}
	for (const int s : {-1, 1}) {
		for (const double height : {z - 2, z + 7}) {
			Plate(m, {{2.6, 0, height}, {-.8, 0, height}, {-.8, s * 7.4, height}, {2.6, s * 7.4, height}}, 1.0,
				TOY_YELLOW, s > 0);
		}
		// The dot in 5. matters: s * 5 would be an int, and braces refuse to narrow that to the
		// double members of Point.
		m.Bar({1, s * 5., z - 2}, {1, s * 5., z + 7}, .16, TOY_WHITE);
		Plate(m, {{-4.8, 0, z + .6}, {-6.8, 0, z + .6}, {-6.8, s * 2.8, z + .6}, {-4.8, s * 2.8, z + .6}}, .8, TOY_RED,
			s > 0);
	}
	for (const double y : {-.14, .14}) {
		m.AddTurned(y > 0, {{-4.8, y, z + 1}, {-7, y, z + 1}, {-7, y, z + 7}, {-5.6, y, z + 7}}, TOY_RED);
	}
	return m.Box(4.4, -.25, z - 4.6, 4.7, .25, z + 4.6, TOY_RED);
}

} // namespace art::world
