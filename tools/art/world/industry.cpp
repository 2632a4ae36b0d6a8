/**
 * Mines, power stations and farms, tile by tile.
 *
 * Dark yards, rust and brick for a mine; pale concrete and steel for a power station. What an industry makes lies in
 * the open or stands on its roof.
 */
#include "houses.h"

#include "textures.h"

namespace art::world {

namespace {

// Paints for this file only; those that other files share are declared in houses.h.
const Paint CONCRETE(R::WHITE, 5.6);
const Paint RUST(R::TILE, 2.6, 4);
const Paint IRON(R::STEEL, 3.4, 4);
const Paint COAL(R::GREY, 2.0);
const Paint SPOIL(R::SAND, 2.6);
const Paint SHEET(R::STEEL, 5.2, 5.5);
const Paint BARN(R::BRICK, 3);

/** Spoked wheel that stands along x. */
void Wheel(Model &m, double x, double y, double z, double radius, const Paint &paint, double turn)
{
	constexpr int SIDES = 16;
	const auto rim = [&](int i) {
		const double angle = i * 2 * PI / SIDES;
		// Heights count pixels while x counts units, so the vertical radius is stretched by 2.45
		// to make the wheel look round.
		return Point{x + radius * Cosine(angle), y, z + radius * 2.45 * Sine(angle)};
	};
	for (int i = 0; i < SIDES; i++) m.Bar(rim(i), rim((i + 1) % SIDES), .17, paint);
	// Three bars through the hub make six spokes, 60 degrees apart. Adding PI / 3 to the turn
	// gives the same picture again, so a full cycle of movement lies within that range. The rim
	// doesn't turn.
	for (int k = 0; k < 3; k++) {
		const double angle = turn + k * PI / 3, c = radius * Cosine(angle), s = radius * 2.45 * Sine(angle);
		m.Bar({x - c, y, z - s}, {x + c, y, z + s}, .16, paint);
	}
}

/** Sloping covered conveyor along x. */
void Gallery(Model &m, double x0, double z0, double x1, double z1, double y, double width, double height,
	const Paint &side, const Paint &roof)
{
	// Only the side at y1, the roof and the end at x1 exist. The end at x0 is open and has to be
	// hidden inside a building, and x1 must be the larger x, or the side and the roof would face
	// the wrong way.
	const double y1 = y + width;
	m.Add({{x1, y1, z1}, {x0, y1, z0}, {x0, y1, z0 + height}, {x1, y1, z1 + height}}, side);
	m.Add({{x0, y, z0 + height}, {x1, y, z1 + height}, {x1, y1, z1 + height}, {x0, y1, z0 + height}}, roof,
		{{0, 0}, {12, 0}, {12, 5}, {0, 5}});
	m.Wall({x1, y}, {x1, y1}, z1, z1 + height, side);
}

} // namespace

// Four rings of 18 faces between five levels, the last one a tip. The half-axes rx and ry are
// averages: the waves move the foot by up to 12 percent, so 4.8 may reach almost 5.4. The heap
// starts on the ground, and the seed shapes both its outline and its grain.
void Heap(Model &m, double x, double y, double rx, double ry, double height, const Paint &paint, int seed)
{
	constexpr int SIDES = 18;
	struct Level {
		double z, size, upwards;
	};
	// Fractions of the height and of the radius, then the upward part of the normal. That part
	// grows towards the tip, which makes the top look rounded although the faces are flat.
	constexpr Level LEVELS[] = {{0, 1.0, .7}, {.42, .72, .8}, {.76, .42, 1.1}, {.94, .18, 2}, {1, 0, 5}};
	Draws draws(seed);
	const double bulge = draws.Between(0, 6), dent = draws.Between(0, 6);
	const Texture grain = Dim([seed](int u, int v) { return Sine(u * 1.7 + seed) + Sine(v * 1.3 + u * .5) > 1.1; });
	const auto angle = [](int k) { return k * 2 * PI / SIDES; };
	const auto corner = [&](const Level &level, int k) {
		// Two and three whole waves around the ring, so the outline closes where the last corner
		// meets the first. A fractional number would leave a step there.
		const double a = angle(k), r = level.size * (1 + .07 * Sine(2 * a + bulge) + .05 * Sine(3 * a + dent));
		return Point{x + rx * r * Cosine(a), y + ry * r * Sine(a), height * level.z};
	};
	const auto normal = [&](const Level &level, int k) {
		return Point{Cosine(angle(k)), Sine(angle(k)), level.upwards};
	};
	for (int l = 0; l < 4; l++) {
		const Level &low = LEVELS[l], &high = LEVELS[l + 1];
		for (int i = 0; i < SIDES; i++) {
			const int j = (i + 1) % SIDES;
			std::vector<Point> corners = {corner(low, i), corner(low, j), corner(high, j), corner(high, i)};
			std::vector<Point> normals = {normal(low, i), normal(low, j), normal(high, j), normal(high, i)};
			// The columns count on with 4 * i + 4 and don't use j: the last face runs from 68 to
			// 72, where j = 0 would stretch the grain backwards over the whole ring.
			std::vector<Spread> spread = {{4. * i, height * low.z}, {4. * i + 4, height * low.z},
				{4. * i + 4, height * high.z}, {4. * i, height * high.z}};
			// At the tip both upper corners fall on one point, so the face becomes a triangle. All
			// three lists lose their last entry together to stay of equal length.
			if (high.size == 0) corners.pop_back(), normals.pop_back(), spread.pop_back();
			m.Add(std::move(corners), paint.With(grain), std::move(spread), std::move(normals));
		}
	}
}

/** Pit-head tower with a brick winding house; two big wheels on top. */
Model MineTower(double turn)
{
	Model m;
	m.Box(1, 4, 0, 7, 12, 18,
		BRICK.With(Stack({Bricks(), Windows({.u = 3, .v = 6, .storey = 20, .height = 6, .floors = 1}), Eaves()})));
	m.Gable(1, 4, 7, 12, 18, 8, SLATE.With(Slates()), BRICK.With(Bricks()), Axis::X, .5);
	constexpr double TOP = 50;
	// The x of the front leg at height z, on the same line as the bar from 13.5 to 10.5 below. At
	// 24 it is 12.06. If that bar moves, this has to follow, or the braces miss the leg.
	const auto leg = [](double z) { return 13.5 - 3 * z / TOP; };
	for (const double y : {5.5, 10.5}) {
		m.Bar({13.5, y, 0}, {10.5, y, TOP}, .42, RUST);
		m.Bar({8.6, y, 0}, {9.0, y, TOP}, .36, RUST);
		m.Bar({5.0, y, 22}, {9.0, y, TOP}, .34, RUST);
		for (const double z : {12, 24, 36}) {
			m.Bar({leg(z), y, z}, {8.6, y, z}, .22, RUST);
			m.Bar({leg(z), y, z}, {8.8, y, z + 12}, .2, RUST);
		}
	}
	for (const double z : {12, 24, 36}) m.Bar({leg(z), 5.5, z}, {leg(z), 10.5, z}, .24, RUST);
	m.Box(7.8, 5, TOP, 11.8, 11, TOP + 1.6, RUST + 1);
	// The rim reaches 2.7 * 2.45 = 6.6 below the hub at 58.4, to about 51.8, just clear of the
	// platform's top at 51.6. A larger wheel needs a higher hub.
	for (const double y : {6.8, 9.6}) Wheel(m, 9.8, y, TOP + 8.4, 2.7, Paint(R::GREY, 2.4, 3), turn);
	m.Box(8, 6, 0, 12, 10, 9, SHEET.With(Ribs(3)), SHEET + 1);
	return m;
}

/** Tall grey washery with a sloping covered conveyor. */
Model MineWashery()
{
	Model m;
	m.Box(
		2, 3, 0, 9, 12, 37, SHEET.With(Stack({Ribs(4, .6), Windows({3, 6, 3, 8, 10, 3, -1, 3, {R::STEEL, 1.0}, {}})})));
	m.Gable(2, 3, 9, 12, 37, 6, LEAD.With(Ribs(4, .5)), SHEET, Axis::X, .3);
	// The posts follow the underside of the conveyor, which falls 25 pixels over 6.9 units: at x
	// 11.5 it is at 27 - 25 * 3 / 6.9 = 16.1, and the post there ends at 16.
	for (const auto &[x, z] : {Spread{14, 5}, {11.5, 16}}) m.Box(x, 6.5, 0, x + .7, 7.2, z, RUST);
	// Starts at x 8.5, half a unit inside the building, which hides the open upper end.
	Gallery(m, 8.5, 27, 15.4, 2, 6, 2.2, 6, RUST + 1, LEAD.With(Ribs(4, .5)));
	Heap(m, 13, 12, 2.4, 2.6, 8, COAL, 3);
	return m;
}

/** Brick office and changing house of the miners. */
Model MineOffice()
{
	Model m;
	// One window is left out to make room for the door in columns 14 to 17.
	const Texture front =
		Stack({Bricks(), Windows({.v = 4, .without = {{2, 0}}}), Door({14, 3, 7, {R::GRASS, 3}}), Eaves()});
	m.Box(4, 2, 0, 11, 14, 20, BRICK.With(front));
	m.Gable(4, 2, 11, 14, 20, 9, TILE.With(Rows()), BRICK.With(Bricks()), Axis::Y, .6);
	Chimney(m, 6, 4, 25, 32);
	m.Box(12.5, 3, 0, 14.5, 6, 3, COAL);
	return m;
}

/** Concrete loading bunker on legs with chutes. */
Model MineBunker()
{
	Model m;
	for (const double x : {3.5, 11.5}) {
		for (const double y : {3.0, 8.0, 12.4}) m.Box(x, y, 0, x + 1, y + 1, 12, CONCRETE - 2);
	}
	m.Box(3, 2.4, 12, 13, 14, 30, CONCRETE.With(Ribs(6, .9)), FLAT - 3);
	m.Box(4, 3.4, 30, 12, 13, 31.5, COAL);
	// Heap has no base height, so this one rises from the ground through the bunker. Its tip at 37
	// stands 5.5 above the layer of coal.
	Heap(m, 8, 8, 3.6, 4.4, 37, COAL, 2);
	for (const int y : {5, 10}) m.Box(13, y, 8, 14.2, y + 1.6, 14, RUST);
	return m;
}

/** Two black coal heaps. */
Model MineHeaps()
{
	Model m;
	Heap(m, 6, 5.5, 4.8, 4.6, 21, COAL, 1);
	Heap(m, 10, 11, 5.0, 4.4, 16, COAL, 5);
	m.Box(13, 3, 1, 14.8, 5.4, 4, Paint(R::GOLD, 4.4));
	m.Box(13.2, 3.2, 4, 14.2, 4.4, 7, Paint(R::GOLD, 4.8));
	return m;
}

// One heap around the middle of the tile, with a seed that no other heap here uses, so its outline
// is its own.
Model SpoilHeap()
{
	Model m;
	Heap(m, 8, 8, 7.5, 7.5, 29, SPOIL, 8);
	return m;
}

// The shell is turned around the middle of the tile from pairs of height and radius: narrowest
// with 4.2 at 44, then wider again up to 4.7 at the rim. Rings and discs placed on it repeat radii
// of that profile, so they have to change with it.
Model CoolingTower()
{
	Model m;
	m.Turned(8, 8, {{0, 6.9}, {5, 6.5}, {16, 5.4}, {30, 4.5}, {44, 4.2}, {52, 4.35}, {60, 4.7}}, CONCRETE, 28);
	// The dark air inlet has radius 6.95, just outside the shell's 6.9, so it shows in front of
	// the shell.
	m.Cylinder(8, 8, 0, 4, 6.95, Paint(R::GREY, 3.4, 3).With(Ribs(3, 1.6)), {.sides = 28, .open = true});
	m.Cylinder(8, 8, 59, 60, 4.7, CONCRETE + .8, {.top = Paint(R::GREY, 4.0), .sides = 28});
	// A dark disc .1 above the rim's top is the mouth; the balls of steam above hide part of it.
	m.Cylinder(8, 8, 60, 60.1, 3.9, Paint(R::GREY, 3), {.sides = 28});
	const Paint steam(R::WHITE, 8.2, 3);
	m.Ball(7.2, 8.2, 62, 2.3, steam, 14, 8);
	m.Ball(9.4, 7.4, 63, 2.0, steam, 14, 8);
	m.Ball(8.0, 6.6, 66, 1.9, steam, 14, 8);
	m.Ball(10.2, 5.6, 69, 1.5, steam, 14, 8);
	return m;
}

/** Boiler house with a slim striped chimney, whose smoke starts 2 pixels left of the tile's middle. */
Model BoilerHouse()
{
	Model m;
	const Texture wall =
		Stack({Ribs(6, .7), Windows({3, 6, 3, 10, 12, 6, -1, 3, {R::SEA, 2.2}, {}}), Band(0, 4, {R::BRICK, 3})});
	m.Box(1, 1, 0, 11, 13, 44, CONCRETE.With(wall), FLAT);
	m.Box(3, 3, 44, 9, 11, 50, CONCRETE.With(Ribs(3)), LEAD);
	// Rows 40 to 44 and 50 to 54 are red, with plain concrete between and below.
	const Texture stripes = Dots([](int, int v) { return v >= 40 && v / 5 % 2 == 0; }, {R::RED, 3.6});
	// A point appears 2 * (y - x) pixels right of the middle, here 2 * (12.5 - 13.5) = -2. The
	// smoke counts on that, so x and y may only move by the same amount.
	m.Cylinder(13.5, 12.5, 0, 56, 1.5, CONCRETE.With(stripes), {.top = DARK, .upper = 1.15, .sides = 16});
	return m;
}

/** Long turbine hall with high windows. */
Model TurbineHall()
{
	Model m;
	const Texture wall =
		Stack({Bricks(), Windows({3, 6, 3, 5, 40, 14, -1, 1, {R::SEA, 2.8}}), Band(0, 2, {R::GREY, 6})});
	m.Box(2, 0.5, 0, 13, 15.5, 26, BRICK.With(wall));
	m.Gable(2, 0.5, 13, 15.5, 26, 8, LEAD.With(Ribs(4, .6)), BRICK.With(Bricks()), Axis::Y, .3);
	// The ridge runs along x 7.5 at 26 + 8 = 34. The vent is centred on it and starts at 32, below
	// the slope at its edges, so no light shows beneath.
	m.Box(6.5, 3, 32, 8.5, 13, 37, LEAD, LEAD + 1);
	return m;
}

/** Transformer yard: insulators on frames, a small hut. */
Model Transformers()
{
	Model m;
	for (const double y : {2.0, 6.5, 11.0}) {
		m.Box(3, y, 0, 6, y + 3, 9, IRON.With(Ribs(2, .8)), IRON + 1);
		for (const double q : {.6, 1.8}) m.Cylinder(4.5, y + q, 9, 15, .4, Paint(R::TILE, 3), {.sides = 8});
	}
	m.Bar({11.2, 2.6, 7}, {11, 3.4, 36}, .4, IRON + 1); // sparks climb here
	for (const double y : {8.0, 14.5}) m.Bar({11, y, 0}, {11, y, 30}, .3, IRON + 1);
	m.Bar({11, 1, 28}, {11, 15, 28}, .3, IRON + 1);
	m.Bar({11, 1, 22}, {11, 15, 22}, .2, IRON + 1);
	// The insulators hang from the upper beam at 28 and end at 23, one pixel above the lower beam.
	for (const double y : {3.5, 5.8, 10.0, 12.4}) m.Box(10.8, y, 23, 11.2, y + .5, 28, Paint(R::WHITE, 8));
	// Seven posts from .5 to 15.5. The steps of 2.5 are exact in binary, so the limit of 15.6
	// safely includes the last one.
	for (double q = .5; q < 15.6; q += 2.5) m.Box(15, q, 0, 15.3, q + .3, 4, Paint(R::GREY, 9));
	m.Box(15.05, .5, 2.5, 15.25, 15.5, 3.5, Paint(R::GREY, 10));
	return m;
}

/** Red barn with a silo. */
Model Farm()
{
	Model m;
	// The wall has 16 columns. The light band fills 9 to 16 up to row 9, and the wooden gate over
	// it 10 to 15 up to row 8, which leaves a frame one pixel wide.
	const Texture gate = Stack({Planks(), Band(0, 9, {R::GREY, 12}, 9, 16), Band(0, 8, {R::WOOD, 3}, 10, 15), Eaves()});
	m.Box(3, 2, 0, 12, 10, 14, {.wall = BARN.With(Planks()), .sw = BARN.With(gate)});
	m.Gable(3, 2, 12, 10, 14, 12, LEAD.With(Rows()), BARN.With(Planks()), Axis::X, .7);
	m.Cylinder(5, 13, 0, 28, 2.1, WHITE.With(Dim([](int, int v) { return v % 6 == 0; })), {.sides = 18});
	m.Dome(5, 13, 28, 2.1, 5, LEAD, 18);
	m.Box(10, 12, 0, 12, 14, 3, Paint(R::GOLD, 5), Paint(R::GOLD, 5.6));
	return m;
}

} // namespace art::world
