/**
 * Office towers, flats and the large houses that cover several tiles.
 *
 * Most towers are one plan: walls of ribbon windows over a base, and something on the roof to be known by. A house of
 * several tiles is one model; RenderTiles cuts its picture.
 */
#include "houses.h"

#include "textures.h"

namespace art::world {

namespace {

const Paint PANEL(R::WHITE, 6.8);
const Paint GRASS_ROOF(R::GRASS, 4);

struct Ribbon {
	int storey = 7, glass = 4; ///< heights
	Tone pane = {R::STEEL, 1.2};
	int pitch = 6; ///< between the posts of the panes
	int foot = 8;  ///< height of the entrance floor
};

/** Rows of panes from wall to wall. */
Texture Ribbons(const Ribbon &ribbon)
{
	return [=](Sample &s) {
		const int u = s.Column(), v = s.Row() - ribbon.foot;
		if (v < 0 || u < 1 || u >= s.width - 1 || s.v > s.height - 2) return;
		const int row = v % ribbon.storey;
		if (row >= ribbon.glass || u % ribbon.pitch == 0) return;
		const double gleam = (u + v) % 11 < 2 ? 0.8 : 0, top = row == ribbon.glass - 1 ? 0.8 : 0;
		s.Put({ribbon.pane.ramp, ribbon.pane.shade + gleam - top, .5});
	};
}

/** A tower on whole units with its entrance floor. */
void Block(Model &m, double x0, double y0, double x1, double y1, double height, const Paint &wall, const Ribbon &ribbon)
{
	m.Box(x0, y0, 0, x1, y1, height, wall.With(Stack({Ribbons(ribbon), Shop({1, ribbon.foot - 1})})), FLAT);
}

/** Flats with rows of balconies along the side to the south-west. */
void Balconies(Model &m, double x, double y0, double y1, int first, int storey, int count, const Paint &paint)
{
	for (int i = 0; i < count; i++) {
		const double z = first + i * storey;
		m.Box(x, y0, z, x + 1.2, y1, z + 3, paint, paint + .6);
	}
}

} // namespace

// --- temperate -------------------------------------------------------------------------------------------------------

/** Tall office block: white bands and dark glass, lift house on the flat roof. */
Model WhiteOfficeTower()
{
	Model m;
	Block(m, 2, 2, 14, 14, 80, PANEL + .8, {.storey = 6, .glass = 3});
	m.Box(5, 5, 80, 11, 10, 86, PANEL, LEAD);
	return m;
}

/** Blue glass over the whole tile, with an open shaft in which a lift moves. */
Model LiftTower()
{
	Model m;
	const Texture shaft = [](Sample &s) {
		if (s.u >= 13 && s.u < 21 && s.v < 44) s.Put({R::GREY, s.u < 14 || s.u >= 20 ? 8.0 : 2.0, .4});
	};
	const Paint glass(R::SEA, 3.4, 4.5);
	const Texture panes = Dim([](int u, int v) { return u % 5 == 0 || v % 6 == 0; }, 1.0);
	m.Box(.6, .6, 0, 15.4, 15.4, 44, {.wall = glass.With(panes), .top = FLAT, .sw = glass.With(Stack({panes, shaft}))});
	m.Box(.4, .4, 42, 15.6, 15.6, 45, PANEL, FLAT);
	return m;
}

/** Long hotel of five storeys over two tiles along y: balconies, a roof sign, an awning at the entrance. */
Model Hotel()
{
	Model m;
	const Texture wall = Stack({Windows({.width = 3, .v = 12, .storey = 8, .height = 5, .sill = {}}),
		Band(9, 11, {R::TILE, 4}), Shop({1, 8, {R::GOLD, 6.5}})});
	m.Box(2, 1.5, 0, 12, 30, 44, CREAM.With(wall), FLAT);
	Balconies(m, 12, 2, 15, 11, 8, 4, WHITE);
	Balconies(m, 12, 17, 29.5, 11, 8, 4, WHITE);
	m.Box(11, 4, 44, 11.6, 14, 52,
		Paint(R::RED, 4.4).With(Dots([](int u, int v) { return u % 4 < 2 && v > 1 && v < 6; }, {R::GOLD, 8})));
	m.Box(12, 20, 7, 15.4, 26, 8.2, Paint(R::RED, 4.6), Paint(R::RED, 6));
	for (const double y : {20.2, 25.4}) m.Box(14.8, y, 0, 15.2, y + .4, 7, Paint(R::GOLD, 5));
	for (const double y : {17.5, 28.5}) Bush(m, 14, y, .9, 4);
	return m;
}

/** Bronze rider on a stone plinth in a round flower bed. */
Model Rider()
{
	Model m;
	const Paint bronze(R::FIR, 3.4, 5);
	m.Cylinder(8, 8, 0, 1, 5.6, HEDGE, {.sides = 28});
	for (int i = 0; i < 14; i++) {
		const double a = i * 2 * PI / 14;
		m.Ball(8 + 4.7 * Cosine(a), 8 + 4.7 * Sine(a), 1.6, .5, Paint(R::RED, i % 2 ? 5 : 8), 8, 4);
	}
	m.Box(6, 6.6, 0, 10, 9.4, 9, STONE.With(Stones()), STONE + 1);
	for (const double x : {6.6, 9.0}) {
		for (const double y : {7.2, 8.4}) m.Box(x, y, 9, x + .5, y + .5, 13, bronze);
	}
	m.Box(6.4, 7.1, 13, 9.7, 9, 17, bronze); // the horse
	m.Bar({9.5, 8, 16}, {10.8, 8, 21}, .5, bronze);
	m.Box(10.2, 7.6, 19, 11.6, 8.4, 21.4, bronze);
	m.Box(7.6, 7.4, 17, 8.6, 8.6, 23, bronze + .5); // and its rider
	m.Ball(8.1, 8, 24.6, .6, bronze + 1, 10, 6);
	m.Bar({8.2, 7.4, 21}, {9.6, 7, 25}, .2, bronze);
	return m;
}

/** Lawn with a duck pond and a swing. */
Model PondPark()
{
	Model m;
	m.Flat(0, 7.4, 16, 9, .1, Paint(R::SAND, 6.2));
	m.Cylinder(11.4, 4.2, 0, .2, 3.4, Paint(R::SAND, 5), {.sides = 24});
	m.Cylinder(11.4, 4.2, .2, .3, 3.0,
		Paint(R::SEA, 5, 2).With(Dim([](int u, int v) { return Modulo(u + v, 5) == 0; }, -1)), {.sides = 24});
	for (const auto &[x, y] : {Spread{10.6, 3.4}, {12.4, 4.8}}) m.Ball(x, y, 1, .45, WHITE, 8, 4);
	const Paint pole(R::RED, 4.4);
	for (const double y : {10.8, 14.4}) {
		m.Bar({10.6, y, 0}, {11.6, y, 9}, .2, pole);
		m.Bar({12.6, y, 0}, {11.6, y, 9}, .2, pole);
	}
	m.Bar({11.6, 10.8, 9}, {11.6, 14.4, 9}, .2, pole);
	m.Box(11.2, 12.2, 3, 12, 13.2, 3.6, Paint(R::WOOD, 5));
	Bush(m, 3.4, 3.6, 2.2, 15);
	Bush(m, 4, 12.4, 2.4, 16);
	Bush(m, 8, 13.6, 1.4, 9);
	return m;
}

/** Two joined cubes of brown brick with ribbon windows. */
Model BusinessCentre()
{
	Model m;
	const Paint brown(R::TILE, 3.2);
	Block(m, 2, 2, 10, 14, 40, brown, {.storey = 8, .glass = 4});
	Block(m, 9, 5, 14, 15, 26, brown + .6, {.storey = 8, .glass = 4});
	m.Box(4, 5, 40, 7, 9, 45, LEAD);
	return m;
}

/** Broad white block with a colonnade and a flag. */
Model Administration()
{
	Model m;
	const Texture wall = Stack({Windows({.u = 3, .v = 12, .storey = 9, .height = 6, .floors = 3, .sill = {}}),
		Band(0, 2, {R::STONE, 5}), Band(39, 41, {R::STONE, 8.4})});
	m.Box(1, 1, 0, 13, 15, 41, WHITE.With(wall), FLAT);
	for (double y = 1.6; y < 15; y += 2.1) m.Cylinder(14, y, 0, 10, .45, STONE + .8, {.sides = 8});
	m.Box(12.6, 1, 10, 14.8, 15, 12, STONE + .6);
	m.Bar({7, 8, 41}, {7, 8, 56}, .16, Paint(R::GREY, 11));
	m.Add({{7.1, 8, 50}, {7.1, 11, 50}, {7.1, 11, 55}, {7.1, 8, 55}}, Paint(R::BLUE, 4.6));
	return m;
}

namespace {

/** Stands around a pitch on 2 x 2 tiles. */
Model StadiumBowl(const Paint &stand, const Paint &seats, double height, bool roofed)
{
	Model m;
	const Texture stripes = Dim([](int u, int) { return u / 5 % 2 == 0; }, -.9);
	m.Flat(7, 7, 25, 25, .1, Paint(R::GRASS, 5).With(stripes));
	m.Flat(15.8, 7, 16.2, 25, .15, WHITE);
	m.Cylinder(16, 16, 0, .15, 2.4, WHITE, {.open = true});
	const Texture people = [](Sample &s) {
		constexpr Tone COATS[] = {{R::RED, 5}, {R::BLUE, 5}, {R::GOLD, 7}, {R::GREY, 12}};
		const int k = Modulo(s.Column() * 5 + s.Row() * 3, 17);
		if (k < 4) s.Put(COATS[k]);
	};
	// sloping rows on four sides, walls outside
	constexpr double A = 1.4, B = 30.6, C = 7, D = 25;
	const Paint rows = seats.With(people);
	m.Add({{A, A, height}, {C, C, 1}, {C, D, 1}, {A, B, height}}, rows);
	m.Add({{A, A, height}, {B, A, height}, {D, C, 1}, {C, C, 1}}, rows);
	m.Add({{C, D, 1}, {D, D, 1}, {B, B, height}, {A, B, height}}, rows);
	m.Add({{D, C, 1}, {B, A, height}, {B, B, height}, {D, D, 1}}, rows);
	m.Wall({B, A}, {B, B}, 0, height, stand);
	m.Wall({B, B}, {A, B}, 0, height, stand);
	if (!roofed) return m;
	const Paint roof(R::WHITE, 7.8);
	for (const double z : {height + 8}) {
		m.Flat(A - .6, A - .6, 6, B + .6, z, roof);
		m.Flat(6, A - .6, B + .6, 6, z, roof);
		m.Flat(26, 6, B + .6, B + .6, z, roof);
		m.Flat(6, 26, 26, B + .6, z, roof);
		m.Wall({B + .6, A - .6}, {B + .6, B + .6}, z - 2, z, roof);
		m.Wall({B + .6, B + .6}, {A - .6, B + .6}, z - 2, z, roof);
	}
	for (const auto &[x, y] : {Spread{A, A}, {B, A}, {A, B}, {B, B}}) {
		m.Bar({x, y, 0}, {x, y, height + 22}, .3, LEAD);
		m.Box(x - .3, y - 1.2, height + 20, x + .3, y + 1.2, height + 24, Paint(R::GOLD, 8).Glowing());
	}
	return m;
}

} // namespace

/** Old stadium with wooden stands around a pitch. */
Model OldStadium() { return StadiumBowl(Paint(R::WOOD, 5).With(Planks()), Paint(R::OAK, 4.6), 14, false); }

/** Modern stadium with a white ring roof and floodlights. */
Model NewStadium() { return StadiumBowl(PANEL.With(Ribs(6, 1)), Paint(R::BLUE, 4.4), 15, true); }

/** Shopping centre with a glass vault, entrances and palms inside. */
Model ShoppingCentre()
{
	Model m;
	const Texture wall = Stack({Shop({1, 9, {R::SEA, 4}, {R::GREY, 12}, 6}), Band(10, 13, {R::RED, 4.6})});
	m.Box(2, 2, 0, 30, 30, 18, (CREAM + .4).With(wall), FLAT);
	const Paint vault = Paint(R::SEA, 5, 4.5).With([](Sample &s) {
		if (Modulo(s.Column(), 6) == 0) s.Put({R::WHITE, 8.4});
	});
	m.Barrel(2, 30.4, 16, 18, 4.2, vault, {.sides = 16}, {0, 180});
	for (const double x : {7.0, 22.0}) {
		for (const double y : {6.0, 25.0}) m.Box(x, y, 18, x + 3, y + 2.4, 22, LEAD, LEAD + 1);
	}
	m.Box(30, 13, 9, 31.6, 19, 11, Paint(R::RED, 5), Paint(R::RED, 6));
	return m;
}

/** Flats of four storeys with curved corner balconies. */
Model RoundFlats()
{
	Model m;
	m.Box(2, 2, 0, 12, 13, 34,
		BRICK.With(
			Stack({Bricks(), Windows({.width = 3, .storey = 8, .height = 5, .sill = {}, .frame = Tone{R::GREY, 13}})})),
		FLAT);
	for (const int z : {8, 16, 24}) m.Cylinder(12, 13, z, z + 3, 2.2, WHITE, {.sides = 20});
	m.Cylinder(12, 13, 33, 35, 2.4, WHITE, {.sides = 20});
	m.Cylinder(12, 13, 0, 33, .5, WHITE, {.sides = 8});
	m.Box(5, 5, 34, 8, 8, 38, BRICK.With(Bricks()), LEAD);
	return m;
}

/** Tall block of flats, ten storeys, rows of balconies. */
Model TallFlats()
{
	Model m;
	m.Box(3, 2, 0, 12, 14, 68, BRICK.With(Windows({.width = 2, .storey = 6, .height = 4, .sill = {}})), FLAT);
	Balconies(m, 12, 3, 7, 8, 6, 10, WHITE);
	Balconies(m, 12, 9, 13, 8, 6, 10, WHITE);
	m.Box(6, 6, 68, 9, 10, 73, LEAD);
	return m;
}

/** Tower block of thirteen storeys, grey slabs with coloured panels. */
Model SlabTower()
{
	Model m;
	const Texture panels = [](Sample &s) {
		const int u = s.Column() / 6, v = s.Row() / 6;
		if (s.Row() % 6 < 3 || s.Column() % 6 == 0) return;
		if ((u + v * 2) % 5 == 0)
			s.Put({R::TILE, 5});
		else if ((u + v) % 4 == 1)
			s.Put({R::SEA, 4});
		else
			s.Put({R::STEEL, 1.4, .5});
	};
	m.Box(3, 2, 0, 13, 14, 80, Paint(R::GREY, 9.4).With(panels), FLAT);
	m.Box(6, 5, 80, 9, 11, 85, LEAD);
	m.Bar({7, 8, 85}, {7, 8, 96}, .14, Paint(R::RED, 4));
	return m;
}

/** Glass office building with a slanted top and a green atrium. */
Model SlantedTower()
{
	Model m;
	const Paint glass = Paint(R::SEA, 3, 5).With(Dim([](int u, int v) { return u % 4 == 0 || v % 7 == 0; }, 1.0));
	constexpr double LOW = 74, HIGH = 92;
	m.Box(2, 2, 0, 14, 14, LOW, glass);
	m.Add({{14, 2, LOW}, {14, 14, LOW}, {4, 14, HIGH}, {4, 2, HIGH}}, Paint(R::SEA, 5.6).With(Ribs(4, .8)));
	m.Add({{14, 14, LOW}, {4, 14, LOW}, {4, 14, HIGH}}, glass);
	m.Flat(2, 2, 4, 14, HIGH, PANEL);
	m.Wall({4, 14}, {2, 14}, LOW, HIGH, PANEL);
	m.Box(14, 5, 0, 15, 11, 16, Paint(R::GRASS, 4.4).With(Ribs(4, 1.4)), GRASS_ROOF);
	return m;
}

// --- arctic ----------------------------------------------------------------------------------------------------------

/** Nine storeys with copper-brown panels. */
Model CopperOffice()
{
	Model m;
	Block(m, 2, 2, 14, 14, 62, Paint(R::TILE, 4.2), {.storey = 6, .glass = 3});
	m.Box(4, 4, 62, 9, 10, 67, LEAD, LEAD + 1);
	return m;
}

/** Eleven storeys with blue-grey panels and an aerial. */
Model BlueOffice()
{
	Model m;
	Block(m, 3, 3, 13, 13, 74, Paint(R::STEEL, 4.2), {.storey = 6, .glass = 3, .pitch = 4});
	m.Box(6, 6, 74, 10, 10, 78, LEAD);
	m.Bar({8, 8, 78}, {8, 8, 94}, .18, Paint(R::RED, 4.4));
	return m;
}

/** Fifteen storeys, white with blue stripes. */
Model StripedOffice()
{
	Model m;
	Block(m, 3, 3, 13, 13, 90, WHITE, {.storey = 6, .glass = 3, .pane = {R::BLUE, 2.6}, .pitch = 10});
	m.Box(5, 5, 90, 11, 11, 94, LEAD, LEAD + 1);
	return m;
}

/** Hunter's hut on stone feet with skis at the door. */
Model HunterHut()
{
	Model m;
	const Paint log(R::WOOD, 4.6, 4);
	const Texture logs = Dim([](int, int v) { return v % 3 == 0; }, 1.1);
	for (const double y : {5.0, 10.4}) m.Box(5, y, 0, 11, y + .8, 2, STONE);
	m.Box(5, 5, 2, 11, 11, 9, {.wall = log.With(logs), .sw = log.With(Stack({logs, Door({5, 3, 5, {R::RED, 3.4}})}))});
	m.Gable(5, 5, 11, 11, 9, 8, Paint(R::MOSS, 4.2).With(Rows()), log.With(logs), Axis::Y, 1);
	Chimney(m, 7, 6, 12, 20, STONE, 1.2);
	for (const double y : {9.4, 10.1}) m.Bar({11.4, y, 1}, {11.1, y, 11}, .12, Paint(R::GOLD, 6));
	return m;
}

/** Mountain hotel over two tiles along y: long balconies under a wide gable, a terrace before it. */
Model MountainHotel()
{
	Model m;
	const Paint timber(R::WOOD, 5.2, 4);
	const Texture wall = Stack({Boards(),
		Windows({.u = 3, .v = 4, .storey = 9, .height = 5, .sill = {}, .frame = Tone{R::WHITE, 8.4}}), Eaves()});
	m.Box(2, 2, 0, 11, 30, 28,
		{.wall = timber.With(wall), .sw = timber.With(Stack({wall, Door({42, 5, 8, {R::RED, 3.4}})}))});
	Balconies(m, 11, 2.4, 29.6, 9, 9, 2, Paint(R::OAK, 5));
	m.Gable(2, 2, 11, 30, 28, 14, Paint(R::STEEL, 2.4, 4).With(Rows()), timber.With(Boards()), Axis::Y, 1.6);
	for (const double y : {8.0, 22.0}) Chimney(m, 5, y, 34, 46, STONE, 1.4);
	m.Box(12.6, 17, 0, 15, 29, 1.6, Paint(R::OAK, 5));
	for (const double y : {18.5, 22.5, 26.5})
		m.Cylinder(13.8, y, 6, 8, 1.3, Paint(R::RED, 5), {.upper = 0, .sides = 10});
	return m;
}

/** Glass shop front under four floors of offices. */
Model GlassShop()
{
	Model m;
	const Texture wall = Stack({Shop({1, 13, {R::SEA, 4}, {R::GREY, 12}, 5}), Band(14, 16, {R::GOLD, 6}),
		Windows({.pitch = 5, .width = 3, .v = 18, .storey = 7, .height = 4, .floors = 4, .sill = {}})});
	m.Box(2, 2, 0, 14, 14, 46, (CREAM + .4).With(wall), FLAT);
	m.Box(5, 5, 46, 9, 9, 50, LEAD);
	return m;
}

/** Dark glass tower with a bevelled top. */
Model DarkTower()
{
	Model m;
	const Spot frame = [](int u, int v) { return u % 5 == 0 || v % 7 == 6; };
	const Spot lamplit = [=](int u, int v) { return !frame(u, v) && v > 8 && (u / 5 * 7 + v / 7 * 5) % 11 < 2; };
	m.Box(3, 3, 0, 13, 13, 72,
		Paint(R::STEEL, 2.0, 4)
			.With(Stack(
				{Dim(frame, -1.1), Dots(lamplit, {R::GOLD, 6.6}), Shop({1, 6, {R::SEA, 4.4}, {R::GREY, 12}, 5})})));
	return m.Hip(3, 3, 13, 13, 72, 11, Paint(R::STEEL, 3.4, 4.5).With(Ribs(4, .7)), 0, 3.4);
}

/** Broad slab of eight storeys over a base of two, on two tiles along x. */
Model OfficeSlab()
{
	Model m;
	m.Box(1, 1, 0, 31, 15, 13, STONE.With(Shop({1, 10, {R::SEA, 3.5}, {R::GREY, 11}, 6})), FLAT);
	m.Box(3, 3, 13, 29, 12, 60, PANEL.With(Ribbons({.storey = 6, .glass = 3, .foot = 2})), FLAT);
	m.Box(12, 5, 60, 20, 9, 65, LEAD, LEAD + 1);
	return m;
}

// --- tropic ----------------------------------------------------------------------------------------------------------

/** Square tiled fountain with low palms. */
Model TiledFountain()
{
	Model m;
	const Paint tiles =
		Paint(R::BLUE, 5.4).With(Dots([](int u, int v) { return (u / 2 + v / 2) % 2 == 0; }, {R::WHITE, 8.4}));
	const Paint water = Paint(R::SEA, 5.4, 2).With(Dim([](int u, int v) { return (u * 3 + v * 5) % 7 == 0; }, -1.4));
	m.Box(4, 4, 0, 12, 12, 3, tiles, tiles);
	m.Flat(4.8, 4.8, 11.2, 11.2, 3.1, water);
	m.Cylinder(8, 8, 3, 9, .5, STONE, {.sides = 10});
	m.Cylinder(8, 8, 8, 10, 1, STONE, {.top = water, .upper = 2});
	m.Cylinder(8, 8, 10, 16, .35, Paint(R::SEA, 7, 1), {.upper = .1, .sides = 8});
	for (const auto &[x, y] : {Spread{2, 2}, {14, 2}, {2, 14}, {14, 14}}) Palm(m, x, y, 9, .3);
	return m;
}

/** Flats of five storeys on stilts with cars below. */
Model StiltFlats()
{
	Model m;
	for (const int x : {3, 11}) {
		for (const double y : {3.0, 8.0, 12.4}) m.Box(x, y, 0, x + .8, y + .8, 8, PANEL - 1);
	}
	Car(m, 7, 4, {R::RED, 4});
	Car(m, 7, 9.6, {R::GOLD, 6});
	m.Box(2, 2, 8, 12.6, 14, 42,
		Paint(R::WHITE, 8, 4.5).With(Windows({.width = 3, .v = 2, .storey = 7, .height = 4, .sill = {}})),
		Paint(R::SAND, 6.6));
	Balconies(m, 12.6, 2.6, 13.4, 9, 7, 5, Paint(R::TILE, 6));
	return m;
}

/** Twin office slabs joined by a glass bridge, on two tiles along x. */
Model TwinSlabs()
{
	Model m;
	for (const double x : {2.0, 20.0}) {
		m.Box(x, 2, 0, x + 10, 14, 70, PANEL.With(Ribbons({.storey = 6, .glass = 3, .pane = {R::SEA, 3}})), FLAT);
		m.Box(x + 2, 5, 70, x + 6, 10, 74, LEAD);
	}
	return m.Box(12, 6, 40, 20, 10, 47, Paint(R::SEA, 5).With(Ribs(4, 1)), LEAD + 1);
}

/** Old flats with iron balconies and wooden blinds. */
Model OldTropicFlats()
{
	Model m;
	const Texture wall = Windows({.u = 3, .v = 4, .storey = 10, .height = 6, .sill = {}, .shutters = Tone{R::FIR, 3}});
	m.Box(2, 2, 0, 12, 14, 33, BRICK.With(wall), Paint(R::SAND, 6.6));
	Balconies(m, 12, 3, 13, 12, 10, 2, Paint(R::STEEL, 2));
	m.Box(2, 2, 33, 12, 14, 35, Paint(R::WHITE, 8), Paint(R::SAND, 6.2));
	return m;
}

/** Tower of golden glass above a palm court. */
Model GoldenTower()
{
	Model m;
	const Paint gold = Paint(R::GOLD, 5.4, 6).With(Dim([](int u, int v) { return u % 5 == 0 || v % 7 == 0; }, 1.1));
	m.Box(3, 2, 0, 12, 12, 84, gold, Paint(R::GOLD, 6.6));
	m.Box(5, 4, 84, 10, 10, 88, Paint(R::WHITE, 8));
	Palm(m, 14, 5, 14);
	Palm(m, 14, 11, 16, -.4);
	Palm(m, 9, 14, 13, .3);
	return m;
}

} // namespace art::world
