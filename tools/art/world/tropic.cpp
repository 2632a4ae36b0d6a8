/** Houses of the sub-tropical climate: white walls, clay, tiles and shade. */
#include "houses.h"

#include "textures.h"

namespace art::world {

namespace {

const Paint WALL(R::WHITE, 8.3, 4.5);
const Paint CLAY(R::SAND, 5.4);
const Paint ROSY(R::TILE, 7.6, 4);
const Paint REED(R::OAK, 4.8);
const Paint BEAM(R::WOOD, 4, 3);
const Paint TERRACE(R::SAND, 6.6);
constexpr Tone SHUTTER = {R::BLUE, 3.6};

// The plan is a copy, so setting the shutters and dropping the sill leaves the caller's plan
// alone. Whatever sill or shutters the plan brings along are replaced.
Texture Shuttered(WindowPlan plan, Tone shutters)
{
	plan.shutters = shutters;
	plan.sill = {};
	return Windows(std::move(plan));
}

} // namespace

// Seven fronds, each of two bars: one rises by 1 to a bend, the other falls to 4 below the top of
// the trunk. The steps of 0.9 radians add up to 6.3, nearly a full circle. The fronds do not grow
// with h, so only the trunk changes, and h should be well above 4 to keep the tips off the ground.
void Palm(Model &m, double x, double y, double h, double lean)
{
	m.Bar({x, y, 0}, {x + lean, y, h}, .26, Paint(R::OAK, 3.6, 3));
	const Paint leaf(R::GRASS, 4.6);
	for (int i = 0; i < 7; i++) {
		const double c = Cosine(i * .9), s = Sine(i * .9);
		const Point bend = {x + lean + 1.6 * c, y + 1.6 * s, h + 1};
		m.Bar({x + lean, y, h}, bend, .3, leaf);
		m.Bar(bend, {x + lean + 2.9 * c, y + 2.9 * s, h - 4}, .26, leaf - .5);
	}
}

/** White house with a flat roof and blue shutters. */
Model WhiteHouse()
{
	Model m;
	const Texture wall = Shuttered({.u = 4, .v = 4, .storey = 9}, SHUTTER);
	m.Box(3, 2, 0, 12, 13, 11,
		{.wall = WALL.With(wall), .top = TERRACE, .sw = WALL.With(Stack({wall, Door({10, 3, 7, SHUTTER, {}})}))});
	// Stands on the roof of the lower storey but covers only part of it; the rest is the terrace,
	// edged by the two low walls that follow.
	m.Box(3, 2, 11, 9, 8, 20, WALL.With(Shuttered({.u = 3}, SHUTTER)), TERRACE);
	m.Box(9, 12.4, 11, 12, 13, 12.6, WALL);
	m.Box(11.6, 2, 11, 12, 13, 12.6, WALL);
	m.Box(10, 9, 11, 11, 10.5, 13, Paint(R::TILE, 4));
	Bush(m, 13.6, 4, 1.0, 4, Paint(R::ROSE, 6));
	return m;
}

/** Clay house with a roof terrace and projecting beams. */
Model ClayHouse()
{
	Model m;
	const Texture wall = Windows({.u = 4, .v = 4, .storey = 9, .height = 3, .sill = {}});
	m.Box(3, 3, 0, 12, 13, 13,
		{.wall = CLAY.With(wall), .top = CLAY + .8, .sw = CLAY.With(Stack({wall, Door({9, 3, 6, {R::WOOD, 3}, {}})}))});
	m.Box(4, 3, 13, 8.5, 9, 21, (CLAY + .2).With(Windows({.u = 4, .v = 2, .storey = 9, .height = 3, .sill = {}})),
		CLAY + .8);
	for (const int y : {4, 6, 8, 10, 12}) m.Box(12, y, 10.4, 13, y + .4, 11.4, BEAM);
	m.Bar({4.4, 12.4, 0}, {6, 14, 13}, .2, BEAM);
	return m;
}

/** A round hut with a grass roof beside a small flat house, whose walls the game repaints. */
Model DesertHomes()
{
	Model m;
	// The house, the room on its roof and the hut all take their walls from this one paint, so
	// they change colour together.
	const Paint wall(R::BRICK, 4.2);
	const Texture window = Windows({.u = 2, .v = 4, .storey = 9, .height = 3, .sill = {}});
	m.Box(2.4, 2, 0, 9, 8, 11,
		{.wall = wall.With(window),
			.top = TERRACE,
			.sw = wall.With(Stack({window, Door({2, 3, 6, {R::WOOD, 3}, {}})}))});
	m.Box(3, 2.6, 11, 5.4, 5, 14, wall, TERRACE);
	const Texture entrance = [](Sample &s) {
		// For u from 0 to 5.6 the Modulo changes nothing, so the opening spans u from 3 to 5.6 and
		// v below 6.
		if (Modulo(s.u, PI * 2 * 2 * 3.1) > 3 && s.u < 5.6 && s.v < 6) s.Put({R::WOOD, 2});
	};
	m.Cylinder(10.6, 11.4, 0, 8, 2.9, wall.With(entrance));
	// The cone starts one unit below the top of the wall and is one unit wider, so the eaves
	// overhang and no gap shows between wall and roof.
	m.Cylinder(10.6, 11.4, 7, 17, 3.9, REED.With(Rows(3, .7)), {.upper = 0});
	Palm(m, 4, 12.4, 13, .5);
	return m;
}

/** White mission church with two bells in an open gable. */
Model Mission()
{
	Model m;
	m.Box(2, 4, 0, 11, 12, 20, WALL.With(Windows({3, 6, 2, 7, 30, 6, -1, 1, {R::STEEL, 1.0}, {}})));
	m.Gable(2, 4, 11, 12, 20, 9, TILE.With(Rows()), WALL, Axis::X, .5);
	m.Box(11, 3, 0, 13, 13, 30,
		WALL.With(Stack({Door({7, 5, 9, {R::WOOD, 3.4}, Tone{R::SAND, 6}}), Band(28, 29, {R::SAND, 6})})));
	// The gable narrows in steps that are all centred on y = 8, as are the pair of bells and the
	// cross. Moving one part means moving the others.
	m.Box(11.4, 4.6, 30, 12.8, 11.4, 42, WALL);
	m.Box(11.4, 6.6, 42, 12.8, 9.4, 49, WALL);
	const Paint bell = Paint(R::GREY, 2).With([](Sample &s) {
		if (s.v > 1 && s.v < 4) s.Put({R::GOLD, 5.4});
	});
	for (const double y : {5.6, 8.8}) {
		// Lies 0.05 in front of the wall at x = 12.8, so the two surfaces do not coincide.
		m.Add({{12.85, y, 32}, {12.85, y + 1.6, 32}, {12.85, y + 1.6, 39}, {12.85, y, 39}}, bell,
			{{0, 0}, {3, 0}, {3, 6.5}, {0, 6.5}});
	}
	const Paint gold = Paint(R::GOLD, 6).Glowing();
	m.Box(11.9, 7.8, 49, 12.3, 8.2, 56, gold);
	m.Box(11.9, 7.2, 52.4, 12.3, 8.8, 53.6, gold);
	Palm(m, 14.4, 14, 13);
	return m;
}

/** Villa with a tiled roof and a small pool. */
Model Villa()
{
	Model m;
	m.Box(2, 2, 0, 8, 13, 13,
		ROSY.With(Shuttered({.u = 3, .width = 3, .v = 4, .storey = 9, .height = 5}, {R::FIR, 3.6})));
	m.Hip(2, 2, 8, 13, 12.5, 9, TILE.With(Rows()), 1);
	m.Flat(9.5, 4, 14.5, 11, .2, Paint(R::WHITE, 8));
	// The water lies 0.1 above the white surround and is 0.7 smaller on each side, which leaves an
	// even rim. Every fifth diagonal gets a different tone as ripples.
	m.Flat(10.2, 4.7, 13.8, 10.3, .3, Paint(R::SEA, 6).With(Dim([](int u, int v) { return (u + v) % 5 == 0; }, -.8)));
	Palm(m, 11, 13.4, 14);
	return m;
}

/** White flats with striped sun-blinds. */
Model WhiteFlats()
{
	Model m;
	const Texture blinds = [](Sample &s) {
		const int u = s.Column() - 2, v = s.Row() - 3;
		// Negative values have to leave before the remainders are taken. Of every six columns four
		// belong to a window and two stay wall, with a margin kept at both ends.
		if (u < 0 || u % 6 >= 4 || u >= s.width - 5 || v < 0) return;
		// A storey takes nine rows: four of glass, two of blind and three of plain wall. Rows 3 to
		// 6 are glass, 7 and 8 blind, and row 12 starts the next storey.
		if (v % 9 < 4)
			s.Put({R::STEEL, 1.6, .5});
		else if (v % 9 < 6)
			s.Put({R::TILE, 6});
	};
	m.Box(3, 2, 0, 13, 14, 40, WALL.With(blinds), Paint(R::SAND, 7));
	m.Box(3, 2, 40, 13, 14, 41.4, WALL, TERRACE);
	m.Cylinder(6, 6, 41, 48, 1.7, Paint(R::SAND, 5), {.sides = 14});
	return m;
}

/** White flats of three storeys with outside stairs. */
Model StairFlats()
{
	Model m;
	m.Box(
		2, 2, 0, 11, 14, 28, ROSY.With(Shuttered({.u = 4, .v = 4, .storey = 9, .height = 5}, {R::TILE, 5.5})), TERRACE);
	m.Box(2, 2, 28, 11, 14, 29.4, WALL, TERRACE);
	// The spacing of 9 matches the storey of the windows, and each ledge stands out 1.6 from the
	// wall.
	for (const int z : {9, 18}) m.Box(11, 2, z - 1, 12.6, 14, z + 2, WALL, Paint(R::SAND, 6));
	Palm(m, 13.6, 12.6, 15);
	return m;
}

/** House with an arcade and a palm in the yard. */
Model Arcade()
{
	Model m;
	const Texture arches = [](Sample &s) {
		const int u = Modulo(Floor(s.u - 2), 6);
		// Openings are four wide in a period of six. The outer two columns end one unit lower than
		// the inner ones, at 6 instead of 7, which rounds the arch.
		if (u < 4 && s.v + (u % 3 == 0) < 7 && s.u > 2 && s.u < s.width - 2) s.Put({R::WOOD, 1.6});
	};
	m.Box(2, 2, 0, 9, 14, 20,
		CREAM.With(Stack({arches, Shuttered({.u = 3, .v = 11, .storey = 9, .floors = 1}, {R::FIR, 3.6})})));
	m.Gable(2, 2, 9, 14, 20, 7, TILE.With(Rows()), CREAM, Axis::Y, 1);
	Palm(m, 12.5, 8, 17);
	return m;
}

/** Tower of the water supply. */
Model WaterTower()
{
	Model m;
	const Paint steel(R::STEEL, 4.4);
	for (const auto &[x, y] : {Spread{5, 5}, {11, 5}, {5, 11}, {11, 11}}) {
		// The legs lean inwards: a foot at 5 ends at 5.9 and one at 11 at 10.1. They reach 32, two
		// units into the tank, which starts at 30.
		m.Bar({x, y, 0}, {8 + (x - 8) * .7, 8 + (y - 8) * .7, 32}, .42, steel);
	}
	// The two braces cross on the side at x = 11, each from the foot of one leg to near the top of
	// the other, so their end points depend on the lean of the legs above.
	m.Bar({11, 5, 0}, {10.1, 10.1, 30}, .2, steel);
	m.Bar({11, 11, 0}, {10.1, 5.9, 30}, .2, steel);
	m.Cylinder(8, 8, 30, 48, 4.6, Paint(R::SEA, 4.4, 4.5).With(Ribs(4, .6)), {.sides = 24});
	m.Cylinder(8, 8, 48, 56, 5.0, Paint(R::STEEL, 5), {.upper = 0, .sides = 24});
	return m;
}

} // namespace art::world
