/** Industries of toyland. */
#include "works.h"

#include "textures.h"
#include "toy_paints.h"

namespace art::world {

namespace {

// Each function outside the unnamed namespace builds one industry model afresh: it fills a local
// Model with boxes, cylinders, barrels and balls at fixed coordinates and returns it. Bubbles
// supplies a texture, while Bottle and Cart add parts to a model the caller owns, so they can run
// several times on the same one. Nothing is remembered between calls; BatteryPlants and
// PlasticFountain alone take an argument, a growth stage and an animation frame.
const Paint INDUSTRY(R::COMPANY, 4.6);

Texture Bubbles()
{
	// As 3 and 13 share no factor, two of every 13 columns are lit in each row: 0 and 9 in row 0,
	// 3 and 7 in row 1. A negative sum would also pass the test, so u and v have to be zero or
	// more.
	return Dots([](int u, int v) { return (u * 3 + v * 5) % 13 < 2; }, {R::WHITE, 9.4});
}

// Every measure scales with size: the body takes 8 parts of the height, the shoulder 3 and the cap
// 2, so size 2 stands 26 high and size .55 stands 7.15.
void Bottle(Model &m, double x, double y, double z, double size, const Paint &paint)
{
	// The label covers the rows strictly between 2 and 5 sizes: rows 5 to 9 at size 2, but just
	// row 2 at size .55. Size is captured by value, so the texture does not refer back to this
	// call's parameter.
	m.Cylinder(x, y, z, z + 8 * size, size,
		paint.With(Dots([=](int, int v) { return v > 2 * size && v < 5 * size; }, {R::WHITE, 9})), {.sides = 14});
	m.Cylinder(x, y, z + 8 * size, z + 11 * size, size, paint, {.upper = size * .4, .sides = 14});
	m.Cylinder(x, y, z + 11 * size, z + 13 * size, size * .45, TOY_YELLOW, {.sides = 10});
}

void Cart(Model &m, double x, double y, const Paint &load)
{
	for (const double q : {y + .5, y + 2.5}) m.Barrel(x + 2.2, x + 2.6, q, 1.4, .6, TOY_YELLOW, {.sides = 10});
	m.Box(x, y, 1.4, x + 2.4, y + 3.4, 5, TOY_RED, load);
	m.Ball(x + 1.2, y + 1.7, 5.2, 1, load, 10, 6);
}

} // namespace

/** Wrapping machine with sweets on a belt. */
Model SweetWrapper()
{
	Model m;
	m.Box(2, 2, 0, 9, 14, 19, TOY_BLUE.With(Door({9, 6, 9, {R::GOLD, 7}, {}})), TOY_WHITE);
	m.Box(9, 6.6, 4, 15, 9.4, 5.4, TOY_HOLE, Paint(R::GREY, 5));
	int i = 0;
	for (const double x : {10.4, 12.4, 14.2}) m.Ball(x, 8, 6.6, .8, i++ % 2 ? TOY_PINK : TOY_GREEN, 10, 6);
	// The balls centre on y 4.6 and 11.4. With radius 1.6 they end at 6.2 and 9.8, where the
	// barrel of radius 1.8 round y 8 begins, so the three read as one wrapped sweet with twisted
	// ends.
	for (const int s : {-1, 1}) m.Ball(5.5, 8 + s * 3.4, 22, 1.6, s > 0 ? TOY_RED : TOY_YELLOW, 14, 8);
	return m.Barrel(3, 8, 8, 22, 1.8, TOY_PINK.With(Stripes({R::FIRE, 4.6}, {R::WHITE, 9}, 3)), {.sides = 14});
}

/** Batteries growing on stalks: sprouts, buds, small ones, ripe ones; at last bare stalks with a basket. */
Model BatteryPlants(int stage)
{
	Model m;
	constexpr int PICKED = 4;
	for (int i = 0; i < 9; i++) {
		// Remainder and integer division spread nine plants over a grid at 3.2, 7.8 and 12.4.
		// Stages 0 to 3 give stalks of 3, 6, 9 and 12.
		const double x = 3.2 + i % 3 * 4.6, y = 3.2 + i / 3 * 4.6, h = stage == PICKED ? 5 : 3 + 3 * stage;
		m.Bar({x, y, 0}, {x, y, h}, .25, TOY_GREEN);
		for (const int s : {-1, 1}) m.Bar({x, y, h * .4}, {x + s * 1.1, y - s * .6, h * .4 + 2}, .26, TOY_GREEN + 1);
		if (stage == 0 || stage == PICKED) continue;
		// At stage 3 the radius is 1.25 and the length 9.8: on a stalk of 12 the red body ends at
		// 18.86, the yellow part at 21.8 and the white tip at 23.2.
		const double r = .5 + .25 * stage, length = 2 + 2.6 * stage;
		if (stage == 1) {
			m.Ball(x, y, h, .6, TOY_RED, 8, 5);
			continue;
		}
		m.Cylinder(x, y, h, h + length * .7, r,
			stage == 3 ? TOY_RED.With(Dim([](int, int v) { return v % 3 == 0; })) : TOY_BLUE, {.sides = 12});
		m.Cylinder(x, y, h + length * .7, h + length, r, TOY_YELLOW, {.sides = 12});
		m.Cylinder(x, y, h + length, h + length + 1.4, r * .4, TOY_WHITE, {.sides = 8});
	}
	if (stage == PICKED) {
		m.Cylinder(
			12.6, 12.6, 0, 5, 1.8, TOY_WOOD.With(Checks({R::OAK, 4}, 2)), {.top = TOY_HOLE, .upper = 2.2, .sides = 16});
		for (const double q : {12.0, 13.2}) m.Cylinder(q, 12.6, 4, 8, .5, TOY_RED, {.top = TOY_YELLOW, .sides = 8});
	}
	return m;
}

/** Hand pump over a bubbling brown pool. */
Model ColaWell()
{
	Model m;
	m.Cylinder(7, 8, 0, 1.2, 5.4, TOY_WOOD, {.sides = 26});
	m.Cylinder(7, 8, 1.2, 1.4, 4.8, Paint(R::WOOD, 2.6, 2).With(Bubbles()), {.sides = 26});
	m.Cylinder(12.4, 8, 0, 16, .9, TOY_RED, {.sides = 14});
	m.Bar({12.4, 8, 13}, {9, 8, 12}, .5, TOY_RED, 8);
	m.Bar({12.4, 8, 17}, {15, 5.4, 22}, .3, TOY_YELLOW);
	m.Ball(15, 5.4, 22, .7, TOY_WHITE, 10, 6);
	return m;
}

/** Roof like a striped tent and a giant teddy in the window, over 2 x 2 tiles. */
Model ToyShop()
{
	Model m;
	const Texture wall = Stack({Windows({.u = 5,
		.pitch = 12,
		.width = 7,
		.v = 4,
		.storey = 30,
		.height = 12,
		.floors = 1,
		.glass = {R::SEA, 6},
		.sill = {},
		.frame = Tone{R::GOLD, 8}})});
	m.Box(3, 3, 0, 29, 29, 22, TOY_PINK.With(wall), TOY_WHITE);
	// The roof climbs 24 from the wall top at 22 to 46. The pole starts at 45, so its foot is
	// hidden in the tip.
	m.Hip(3, 3, 29, 29, 22, 24, TOY_RED.With(Stripes({R::FIRE, 4.6}, {R::WHITE, 9}, 5)), 1.6);
	m.Bar({16, 16, 45}, {16, 16, 56}, .3, TOY_YELLOW);
	m.Add({{16, 16.2, 50}, {16, 20, 52.5}, {16, 16.2, 55}}, TOY_BLUE);
	const Paint fur(R::OAK, 4.2); // the teddy sits before the shop
	m.Ball(30, 15, 7, 2.6, fur, 18, 10);
	m.Ball(30, 15, 15, 1.9, fur + .5, 16, 8);
	for (const int s : {-1, 1}) {
		m.Ball(30, 15 + s * 1.5, 19, .7, fur, 10, 6);
		m.Ball(31.2, 15 + s * 2, 3, 1, fur + .6, 10, 6);
		m.Ball(31.6, 15 + s * .6, 16, .25, TOY_HOLE, 6, 4);
	}
	return m;
}

Model ToyFactoryHall()
{
	Model m;
	m.Box(2, 1.5, 0, 12, 14.5, 22, INDUSTRY.With(Checks({R::WHITE, 9}, 5)), TOY_WHITE);
	// The arc from 0 to 180 degrees keeps just the upper half of the barrel, a vault resting on
	// the roof at 22.
	return m.Barrel(2, 12, 8, 22, 3.4, TOY_YELLOW, {.sides = 16}, {0, 180});
}

Model ToyPaintShop()
{
	Model m;
	m.Box(2, 2, 0, 13, 14, 16,
		TOY_WHITE.With(Stack({Door({9, 6, 10, {R::BLUE, 4}, {}}), Band(12, 14, {R::FIRE, 4.6})})), TOY_WOOD);
	const Paint *paints[] = {&TOY_RED, &TOY_YELLOW, &TOY_BLUE, &TOY_GREEN};
	for (int i = 0; i < 4; i++) {
		// The division has to come before the multiplication: i / 2 * 6 gives rows at 5 and 11,
		// while i * 6 / 2 would give 5, 8, 11 and 14.
		const double x = 5 + i % 2 * 5, y = 5 + i / 2 * 6;
		m.Cylinder(x, y, 16, 24, 1.8, *paints[i], {.top = *paints[i] + 2, .sides = 16});
	}
	return m;
}

Model ToyStore()
{
	Model m;
	m.Box(2, 2, 0, 10, 14, 18, INDUSTRY.With(Door({8, 7, 11, {R::GOLD, 7}})), TOY_WHITE);
	m.Box(11.4, 3, 0, 14, 5.6, 6, TOY_RED, TOY_RED + 1);
	m.Box(11.4, 6.6, 0, 14, 9.2, 6, TOY_YELLOW, TOY_YELLOW + 1);
	// This crate rests on both lower ones: its y range of 4.6 to 7.2 bridges their gap from 5.6 to
	// 6.6.
	m.Box(11.6, 4.6, 6, 14, 7.2, 12, TOY_BLUE, TOY_BLUE + 1);
	return m;
}

/** Engine house with a key in its back and a chimney. */
Model ToyEngineHouse()
{
	Model m;
	m.Box(3, 3, 0, 12, 13, 20, TOY_GREEN.With(Checks({R::LIME, 4.4}, 6)), TOY_YELLOW);
	m.Cylinder(5, 5, 20, 46, 1.3, TOY_WHITE.With(Dots([](int, int v) { return v / 5 % 2 == 0; }, {R::FIRE, 4.6})),
		{.top = TOY_HOLE, .sides = 14});
	m.Bar({12, 8, 11}, {14.4, 8, 11}, .4, TOY_YELLOW, 8);
	m.Box(14, 5.4, 8, 14.8, 7.4, 14, TOY_YELLOW);
	return m.Box(14, 8.6, 8, 14.8, 10.6, 14, TOY_YELLOW);
}

/** The jet of molten plastic rises and falls. */
Model PlasticFountain(int frame)
{
	Model m;
	// The cosine makes one turn in eight frames: the height is 10 at frame 0, 19 at frame 2, 28 at
	// frame 4 and 10 again at frame 8.
	const double height = 10 + 9 * (1 - Cosine(frame * 2 * PI / 8));
	const Paint plastic =
		Paint(R::FIRE, 6.4, 3).With(Dots([](int u, int v) { return (u + v * 2) % 5 < 2; }, {R::GOLD, 8}));
	m.Cylinder(8, 8, 0, 5, 6, TOY_BLUE, {.top = TOY_WHITE, .upper = 6.4, .sides = 28});
	m.Cylinder(8, 8, 5, 5.2, 5.2, plastic, {.sides = 28});
	m.Cylinder(8, 8, 5, 5 + height, 1.5, plastic, {.upper = .9, .sides = 14});
	m.Ball(8, 8, 6 + height, 1.5, Paint(R::FIRE, 8, 3), 14, 8);
	for (int i = 0; i < 6; i++) {
		const double a = i * PI / 3 + frame * .4, r = 2.6;
		m.Ball(8 + r * Cosine(a), 8 + r * Sine(a), 5 + height * .6, .5, i % 2 ? TOY_YELLOW : TOY_RED, 8, 4);
	}
	return m;
}

Model BottlingHall()
{
	Model m;
	m.Box(2, 2, 0, 13, 14, 18,
		TOY_PINK.With(Stack(
			{Windows({.pitch = 8, .width = 5, .v = 5, .storey = 20, .height = 7, .glass = {R::SEA, 6}, .sill = {}})})),
		TOY_WHITE);
	Bottle(m, 7.5, 8, 18, 2, Paint(R::FIRE, 8.6, 3));
	return m;
}

Model FizzyTank()
{
	Model m;
	m.Cylinder(8, 8, 0, 4, 5.6, TOY_YELLOW, {.sides = 26});
	m.Cylinder(8, 8, 4, 32, 5, Paint(R::FIRE, 9, 3).With(Bubbles()), {.sides = 26});
	m.Cylinder(8, 8, 32, 36, 5.6, TOY_YELLOW, {.top = TOY_WHITE, .sides = 26});
	return m;
}

Model BottleBelt()
{
	Model m;
	m.Box(1, 2, 0, 5, 14, 18, TOY_BLUE.With(Door({10, 5, 10, {R::SEA, 6}})), TOY_WHITE);
	m.Box(11, 2, 0, 15, 14, 6, TOY_RED, TOY_WHITE);
	m.Box(5, 7, 4, 11, 9, 5.4, TOY_HOLE, Paint(R::GREY, 5));
	for (const double x : {6.0, 8.0, 10.0}) Bottle(m, x, 8, 5, .55, Paint(R::FIRE, 8.6, 3));
	return m;
}

Model BottleCrates()
{
	Model m;
	// At least one element has to name Point, or the loop cannot deduce a type from the braces.
	// The two upper crates start at 7, just clear of the bottle tips at 6.6.
	for (const auto &[x, y, z] :
		{Point{2.6, 2.6, 0}, {2.6, 8.4, 0}, {8.6, 2.6, 0}, {8.6, 8.4, 0}, {2.6, 2.6, 7}, {8.6, 8.4, 7}}) {
		m.Box(x, y, z, x + 4.4, y + 4.6, z + 4, TOY_RED, TOY_HOLE);
		for (int i = 0; i < 4; i++)
			m.Cylinder(x + 1.2 + i % 2 * 2, y + 1.2 + i / 2 * 2.2, z + 3, z + 6.6, .5, TOY_GREEN,
				{.top = TOY_YELLOW, .upper = .3, .sides = 8});
	}
	return m;
}

/** Engine with a big crank and a soap tub. */
Model BubbleEngine()
{
	Model m;
	m.Box(2, 2, 0, 9, 10, 26, TOY_GREEN.With(Checks({R::LIME, 4.4}, 6)), TOY_YELLOW);
	m.Barrel(9, 9.8, 6, 16, 3.4, TOY_RED, {.top = TOY_RED, .sides = 20});
	m.Bar({10, 6, 16}, {10, 8.4, 21}, .4, TOY_YELLOW);
	m.Cylinder(11.4, 12, 0, 8, 2.8, TOY_BLUE, {.top = TOY_WHITE, .upper = 3.2, .sides = 20});
	for (const auto &[x, y, z] : {Point{10.6, 11, 9}, {12.4, 12, 10}, {11.2, 13.2, 9}})
		m.Ball(x, y, z, 1.1, TOY_GLASS, 10, 6);
	return m;
}

/** Four pipes of an organ. */
Model BubbleOrgan()
{
	Model m;
	m.Box(3, 3, 0, 13, 13, 14,
		TOY_BROWN.With(Dots([](int u, int v) { return v > 8 && v < 11 && u % 3 < 2; }, {R::WHITE, 9})), TOY_YELLOW);
	const Paint *paints[] = {&TOY_RED, &TOY_YELLOW, &TOY_BLUE, &TOY_GREEN};
	constexpr Point MOUTHS[] = {{14.6, 1.4, 58}, {13, 3, 85}, {8, 8, 84}, {1.4, 14.6, 94}};
	for (int i = 0; i < 4; i++) {
		const Point &p = MOUTHS[i];
		// Pipes 0 and 3 stand outside the box and start at the ground; 1 and 2 start on its roof
		// at 14. The z of a mouth is the top of the pipe, whose last 6 flare out.
		m.Cylinder(p.x, p.y, i % 3 == 0 ? 0 : 14, p.z - 6, .9, *paints[i], {.sides = 14});
		m.Cylinder(p.x, p.y, p.z - 6, p.z, .9, *paints[i], {.top = TOY_HOLE, .upper = 1.7, .sides = 14});
	}
	return m;
}

Model SoapTank()
{
	Model m;
	m.Cylinder(8, 8, 0, 18, 5.6, TOY_BLUE.With(Dots([](int, int v) { return v == 8 || v == 9; }, {R::WHITE, 9})),
		{.sides = 26});
	// Nine steps of .7 radians make 6.3, close to the full turn of 6.28, so the ring of foam
	// closes evenly while its heights cycle through 19, 17 and 15.
	for (int i = 0; i < 9; i++)
		m.Ball(8 + 4.2 * Cosine(i * .7), 8 + 4.2 * Sine(i * .7), 19 - i % 3 * 2, 1.6, TOY_WHITE, 10, 6);
	m.Ball(8, 8, 20, 2.6, TOY_WHITE, 14, 8);
	return m;
}

Model SugarTrack()
{
	Model m;
	for (const double x : {6.6, 9.0}) m.Bar({x, 0, .6}, {x, 16, .6}, .24, TOY_YELLOW);
	for (double y = 1; y < 16; y += 3) m.Box(5.8, y, 0, 9.8, y + 1, .5, TOY_RED);
	Cart(m, 6.6, 2, TOY_WHITE);
	Cart(m, 6.6, 7, TOY_WHITE);
	Heap(m, 12.6, 12, 2.4, 2.4, 7, TOY_WHITE, 4);
	return m;
}

Model SugarSacks()
{
	Model m;
	for (int i = 0; i < 9; i++) {
		const double x = 4 + i % 3 * 3, y = 4 + i / 3 * 3.2;
		m.Ball(x, y, 2.6, 1.5, TOY_WHITE, 12, 6);
		// Even numbers fall on the four corners and the centre of the grid, so the upper layer has
		// five sacks.
		if (i % 2 == 0) m.Ball(x, y, 6.2, 1.4, TOY_WHITE - .4, 12, 6);
	}
	for (const double y : {2.0, 13.4}) m.Box(13, y, 0, 13.7, y + .7, 13, TOY_RED);
	// The texture corners are set by hand at about two per unit: 13.2 along y becomes 26, and 12.4
	// along x becomes 25.
	m.Add({{14.4, 1.4, 12}, {14.4, 14.6, 12}, {2, 14.6, 17}, {2, 1.4, 17}},
		TOY_PINK.With(Stripes({R::FIRE, 4.6}, {R::WHITE, 9}, 4)), {{0, 0}, {26, 0}, {26, 25}, {0, 25}});
	return m;
}

} // namespace art::world
