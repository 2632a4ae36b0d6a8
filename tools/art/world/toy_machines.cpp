/**
 * The works of toyland whose parts move.
 *
 * Still and moving parts are built in one place, in the units of their tile, so that they meet. The game moves a part
 * by whole pixels; a path on the screen is told here as the path in the world that looks like it.
 */
#include "works.h"

#include "textures.h"
#include "toy_paints.h"
#include "vehicles.h"

namespace art::world {

namespace {

const Paint IRON(R::STEEL, 5), TOFFEE(R::OAK, 4);

const Texture RED_AND_WHITE = Stripes({R::FIRE, 4.6}, {R::WHITE, 9}, 4);

/** Where the press strikes, on top of its anvil. */
constexpr Point ANVIL = {13.5, 8.5, 12};

/** The middle of the sugar sieve. */
constexpr Spread SIEVE = {9.5, 6.5};
constexpr double SIEVE_TOP = 72;

/** The glass column that sucks bubbles in. */
constexpr Spread COLUMN = {11.2, 4.8};

} // namespace

// --- toy press -------------------------------------------------------------------------------------------------------

/** A chute brings wooden blocks from the house, a slide takes the toys away. */
Model ToyPress()
{
	Model m;
	m.Box(0, 11, 0, 5, 16, 36,
		TOY_BLUE.With(Stack({Band(24, 33, {R::GREY, 2}, 6, 14), Band(4, 10, {R::GOLD, 8}, 3, 9)})));
	m.Hip(0, 11, 5, 16, 36, 12, TOY_RED, .6);
	m.Box(6.5, 1.5, 0, 12, 7, 50, TOY_GREEN.With(Checks({R::LIME, 4.6}, 6)));
	m.Cylinder(ANVIL.x, ANVIL.y, 0, ANVIL.z, 2.3, IRON, {.top = IRON + 1, .sides = 18});
	Plate(m, {{3, 12.2, 22.5}, {12, 7.8, 12.6}, {13, 10.4, 12.6}, {4, 14.8, 22.5}}, .8, TOY_YELLOW); // chute
	Plate(m, {{12.6, 6.6, 11}, {14.4, 1, 1}, {17, 1.4, 1}, {15.2, 7, 11}}, .8, TOY_YELLOW);          // slide
	return m.Bar({8, 11.2, 0}, {8, 11.2, 17}, .4, TOY_RED, 8);
}

/** The head into which the mould rises. */
Model ToyPressHead()
{
	Model m;
	m.Box(6, 1, 50, 16.2, 11.2, 76,
		TOY_YELLOW.With(Stack({Dots([](int u, int v) { return v % 22 == 2 && u % 6 == 2; }, {R::GOLD, 3}),
			Windows({.u = 5,
				.pitch = 99,
				.width = 10,
				.v = 8,
				.storey = 99,
				.height = 10,
				.glass = {R::WHITE, 9},
				.sill = {},
				.frame = Tone{R::FIRE, 4.6}})})),
		TOY_RED);
	return m.Hip(6, 1, 16.2, 11.2, 76, 14, TOY_RED.With(Rows(4)), .8);
}

Model ToyMould()
{
	Model m;
	m.Cylinder(ANVIL.x, ANVIL.y, ANVIL.z + 31, ANVIL.z + 50, 2.9,
		TOY_RED.With(Dots([](int, int v) { return v / 4 % 2 == 1; }, {R::WHITE, 9})), {.top = IRON, .sides = 20});
	return m.Cylinder(ANVIL.x, ANVIL.y, ANVIL.z + 50, ANVIL.z + 70, 1, IRON, {.sides = 12});
}

Model ToyBlock()
{
	Model m;
	return m.Box(
		ANVIL.x - 1.3, ANVIL.y - 1.3, ANVIL.z, ANVIL.x + 1.3, ANVIL.y + 1.3, ANVIL.z + 6, TOY_WOOD, TOY_WOOD + 1);
}

Model ToyTeddy()
{
	Model m;
	const auto [x, y, z] = ANVIL;
	m.Ball(x, y, z + 5, 2.1, TOY_RED, 16, 8);
	m.Ball(x + .4, y, z + 12, 1.8, TOY_RED + .6, 16, 8);
	m.Ball(x + 1.9, y, z + 11.4, .7, TOY_YELLOW, 8, 5);
	for (const int side : {-1, 1}) {
		m.Ball(x, y + side * 1.5, z + 15.6, .7, TOY_RED, 8, 5);
		m.Ball(x + 1.8, y + side * .8, z + 13.6, .28, TOY_HOLE, 6, 4);
		m.Ball(x + 1.5, y + side * 1.5, z + 1.4, .9, TOY_YELLOW, 8, 5);
	}
	return m;
}

// --- bubble catcher --------------------------------------------------------------------------------------------------

Model BubbleCatcher()
{
	Model m;
	const auto [x, y] = COLUMN;
	m.Cylinder(x, y, 0, 26, 4.4, TOY_PINK.With(RED_AND_WHITE), {.top = TOY_YELLOW, .sides = 26});
	m.Cylinder(x, y, 26, 74, 3.6, TOY_GLASS, {.sides = 26});
	m.Cylinder(x, y, 74, 78, 4.6, TOY_YELLOW, {.sides = 26});
	m.Cylinder(x, y, 78, 118, 2.2,
		TOY_GLASS.With(Dots([](int u, int v) { return (u * 3 + v * 5) % 13 < 2; }, {R::WHITE, 9.4})), {.sides = 20});
	m.Cylinder(x, y, 118, 130, 2.2, TOY_RED, {.top = TOY_HOLE, .upper = 4.2, .sides = 24});
	return m.Box(3, 10, 0, 8, 14, 12, TOY_BLUE, TOY_WHITE);
}

/** A striped ring that slides along the column. */
Model BubblePiston()
{
	Model m;
	return m.Cylinder(COLUMN.u, COLUMN.v, 64, 72, 4.9, TOY_RED.With(RED_AND_WHITE), {.sides = 26, .open = true});
}

/** The front of a scaffold around the column. */
Model BubbleScaffold()
{
	Model m;
	constexpr Spread POSTS[] = {{15.8, .2}, {15.8, 9.4}, {6.6, 9.4}};
	for (const Spread &post : POSTS) m.Bar({post.u, post.v, 0}, {post.u, post.v, 78}, .35, TOY_YELLOW);
	for (const double z : {18.0, 38.0, 58.0, 76.0}) {
		for (int i = 0; i < 2; i++) {
			const Spread &a = POSTS[i], &b = POSTS[i + 1];
			m.Bar({a.u, a.v, z}, {b.u, b.v, z}, .35, TOY_WOOD);
		}
	}
	for (double z = 4; z < 74; z += 5) m.Bar({15.9, 3.6, z}, {15.9, 6, z}, .2, TOY_RED); // ladder
	for (const double y : {3.6, 6.0}) m.Bar({15.9, y, 0}, {15.9, y, 76}, .2, TOY_RED);
	return m;
}

// --- toffee quarry ---------------------------------------------------------------------------------------------------

Model ToffeeQuarry(Toffee part)
{
	Model m;
	const Paint face = TOFFEE.With([](Sample &s) { // bite marks
		const double u = Modulo(s.u, 9) - 4.5, v = s.v - s.height + 1;
		if (u * u + v * v < 14) s.shade -= 1.4;
	});
	if (part != Toffee::CART) m.Box(0, .5, 0, 16, 5, part == Toffee::FACE ? 28 : 18, face, TOFFEE + 1);
	if (part == Toffee::FACE) {
		m.Box(0, 5, 0, 16, 9, 16, face, TOFFEE + 1);
		m.Box(0, 9, 0, 16, 12.4, 7, face, TOFFEE + 1);
		return m;
	}
	if (part == Toffee::STEP) return m.Box(0, 5, 0, 16, 10, 8, face, TOFFEE + 1);
	for (const double y : {7.0, 9.6}) m.Bar({0, y, .6}, {16, y, .6}, .24, TOY_YELLOW);
	for (double x = 1; x < 16; x += 3) m.Box(x, 6.2, 0, x + 1, 10.4, .5, TOY_RED);
	m.Box(4, 6.4, 2, 11, 10.2, 8, TOY_BLUE, TOFFEE);
	for (const double x : {4.6, 6.8, 9.0}) m.Box(x, 7, 8, x + 1.8, 9.6, 11, TOFFEE + .8);
	return m;
}

/** Raised; it falls 2 units towards larger x, 3 towards the wall and 11 pixels down. */
Model ToffeeHammer()
{
	Model m;
	m.Bar({7, 9, 22}, {6, 13, 21}, .5, TOY_WOOD, 8);
	return m.Barrel(4.4, 9.6, 9, 22, 1.9, TOY_RED.With(Dots([](int u, int) { return u < 3 || u > 7; }, {R::GOLD, 7})),
		{.top = TOY_YELLOW, .sides = 16});
}

/** Engine with a fly-wheel and the post that holds the hammer. */
Model ToffeeEngine()
{
	Model m;
	m.Box(2.4, 11, 0, 9.6, 15, 12, TOY_BLUE.With(Band(8, 10, {R::WHITE, 9})), TOY_BLUE + 1);
	m.Box(5, 12.2, 12, 7, 14, 23, TOY_YELLOW, TOY_RED);
	m.Barrel(9.6, 10.4, 13, 7, 2.1, TOY_YELLOW, {.top = TOY_RED, .sides = 18});
	return m.Cylinder(3.6, 13, 12, 19, .8, TOY_GREEN, {.top = TOY_HOLE, .upper = 1.1, .sides = 12});
}

// --- sugar sieve -----------------------------------------------------------------------------------------------------

/** Open frame on a white floor, with a beam from which the sieve hangs. */
Model SieveTower()
{
	Model m;
	m.Flat(1, 1, 15, 15, .2, TOY_WHITE);
	for (const auto &[x, y] : {Spread{2, 2}, {13.4, 2}, {2, 13.4}})
		m.Box(x, y, 0, x + .9, y + .9, SIEVE_TOP, x > 3 ? TOY_RED : y > 3 ? TOY_YELLOW : TOY_BLUE);
	m.Box(2, 2, SIEVE_TOP, 14.3, 2.9, SIEVE_TOP + 2, TOY_GREEN);
	m.Box(2, 2, SIEVE_TOP, 2.9, 14.3, SIEVE_TOP + 2, TOY_GREEN);
	return m.Bar({13.8, 2.4, SIEVE_TOP + 1}, {2.4, 13.8, SIEVE_TOP + 1}, .6, TOY_GREEN);
}

/** A tray on ropes with 0 to 4 loads of sugar. */
Model SugarSieve(int load)
{
	Model m;
	const auto [x, y] = SIEVE;
	constexpr double HALF = 3.6, FLOOR = 38, RIM = 45;
	m.Box(x - HALF, y - HALF, FLOOR, x + HALF, y + HALF, RIM, TOY_BLUE.With(Band(3, 5, {R::WHITE, 9})), TOY_HOLE);
	for (const int a : {-1, 1}) {
		for (const int b : {-1, 1})
			m.Bar({x + a * HALF, y + b * HALF, RIM}, {x - 1.4, y + 1.6, SIEVE_TOP}, .18, TOY_WOOD);
	}
	if (load == 0) return m;
	Model sugar;
	Heap(sugar, x, y, 1.4 + .45 * load, 1.4 + .45 * load, 2 + 2.4 * load, TOY_WHITE, 4);
	return m.Join(sugar.At(0, 0, RIM));
}

/** What has fallen through, 1 to 4. */
Model SugarPile(int size)
{
	Model m;
	const double radius = 1.6 + 1.1 * size;
	Heap(m, SIEVE.u, SIEVE.v, radius, radius, 2 + 3.6 * size, TOY_WHITE, 4);
	return m;
}

} // namespace art::world
