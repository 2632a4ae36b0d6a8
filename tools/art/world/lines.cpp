/*
 * Builds solid models for railways, roads, bridges and coasts out of boxes, bars, walls and
 * cylinders, and paints lamps and signals directly as pixel pictures. A builder fills a model or
 * picture of its own and returns it, so the functions share nothing but constants. Parts that a
 * vehicle passes through take a near or far flag, which lets the caller draw the vehicle between
 * two halves of the same plan. Bridge parts take their heights from DECK_Z and fit together when
 * their tile ranges agree, at sixteen units to a tile.
 */
#include "lines.h"

#include <algorithm>

#include "houses.h"
#include "rolling.h"

namespace art::world {

// The extern declaration in lines.h gives these constants external linkage; without it, const at
// namespace scope would keep them local to this file.
const Paint PAVEMENT(R::STONE, 6.4, 4);
const Paint PYLON(R::WHITE, 7.4);

// The two sides leave x 3.4 to 12.6 free for the track. The gold strip lies on the edge towards
// it, at 12.6 to 13.1 on the near side and 2.9 to 3.4 on the far one, and rises .05 above the
// paving so that it does not share its plane.
Model Platform(double tiles, bool near)
{
	Model m;
	const double x0 = near ? 12.6 : 0, x1 = near ? 16 : 3.4, length = 16 * tiles, edge = near ? x0 : x1 - .5;
	m.Box(x0, 0, 0, x1, length, 3, PAVEMENT - 2, PAVEMENT);
	return m.Box(edge, 0, 3, edge + .5, length, 3.05, Paint(R::GOLD, 6.4, 2));
}

// Posts start on the platform top at z 3 and repeat every 6 units. Two tiles give a length of 32
// and posts at y 2, 8, 14, 20 and 26.
Model Canopy(double tiles, bool near)
{
	Model m;
	const double x = near ? 13.6 : 1.4, length = 16 * tiles;
	for (double y = 2; y < length; y += 6) m.Box(x, y, 3, x + .5, y + .5, 14, OWNER);
	return m.Box(near ? 12.2 : 0, 0.4, 14, near ? 16 : 3.8, length - .4, 15.6, Paint(R::COMPANY, 3.6),
		Paint(R::COMPANY, 4.9, 4).With(Ribs(4, .8)));
}

/** Station building: brick, company roof, a clock over the door. */
Model StationHouse()
{
	Model m;
	constexpr Tone DOOR = {R::COMPANY, 3};
	const Texture front =
		Stack({Bricks(), Windows({2, 6, 2, 4, 40, 6, -1, -1, {R::STEEL, 1.0}, {}, Tone{R::GREY, 13}, {}, {{2, 0}}}),
			Door({13, 4, 7, DOOR}), Eaves()});
	m.Box(4, 1, 0, 11, 15, 13, BRICK.With(front));
	m.Hip(4, 1, 11, 15, 12.5, 10, Paint(R::COMPANY, 4.4).With(Rows()), 1.0);
	m.Box(5, 6, 0, 12, 10.5, 20, BRICK.With(Stack({Bricks(), Door({3, 3, 7, DOOR})})));
	m.Gable(5, 6, 12, 10.5, 20, 8, Paint(R::COMPANY, 4.8).With(Rows()), BRICK, Axis::X, .6);
	// The disc is centred in a 4 by 4 panel. Its squared radius of 4.6 stops short of the corners,
	// where the sum is 8, so brick shows there. The hand is put second because it must overwrite
	// the disc.
	const Texture clock = [](Sample &s) {
		if ((s.u - 2) * (s.u - 2) + (s.v - 2) * (s.v - 2) < 4.6) s.Put({R::GREY, 14});
		if (s.Column() == 2 && s.v > 1.6 && s.v < 3.2) s.Put({R::GREY, 1});
	};
	// The panel stands .05 in front of the tower wall at x 12, which keeps the two faces from
	// coinciding.
	m.Add({{12.05, 7.2, 17}, {12.05, 9.3, 17}, {12.05, 9.3, 21}, {12.05, 7.2, 21}}, BRICK.With(clock),
		{{0, 0}, {4, 0}, {4, 4}, {0, 4}});
	Chimney(m, 6.5, 3, 18, 27);
	return m;
}

Picture Lamp(bool right)
{
	// Mast and arm end swap columns, and the picture's offset follows the mast: -3 for column 2,
	// -9 for column 8. The origin thus stays at the foot whichever way the arm points.
	const int mast = right ? 2 : 8, head = right ? 8 : 2;
	Picture p(12, 22, -mast - 1, -20);
	p.Fill(mast, 2, 1, 19, 20);
	p.Fill(mast + 1, 2, 1, 19, 17);
	p.Fill(2, 1, 8, 2, 18);
	p.Fill(head, 3, 2, 2, 69);
	p.Fill(mast - 1, 20, 4, 2, 17);
	return p;
}

Picture CandyLamp()
{
	Picture p(12, 24, -3, -22);
	// Stripes change every three rows by integer division: rows 6 to 8 give 2 and colour 15, rows
	// 9 to 11 give 3 and colour 184. The bend below does the same with pairs of columns, and its
	// overlapping blocks let the later one win.
	for (int row = 4; row < 23; row++) p.Fill(2, row, 2, 1, row / 3 % 2 ? 184 : 15);
	constexpr int BEND[][2] = {{2, 3}, {3, 2}, {4, 1}, {5, 1}, {6, 1}, {7, 2}, {8, 3}, {8, 4}};
	for (const auto &[column, row] : BEND) p.Fill(column, row, 2, 2, column / 2 % 2 ? 184 : 15);
	p.Fill(8, 6, 2, 2, 68);
	return p;
}

Picture LightSignal(bool red)
{
	Picture p(8, 20, -3, -18);
	p.Fill(3, 10, 1, 9, 21);
	p.Fill(4, 10, 1, 9, 18);
	p.Fill(1, 0, 6, 10, 1);
	// The upper lamp is lit for red and the lower one otherwise; the unlit one gets colour 3. The
	// small mark drawn after them has to move to the lit lamp, hence its row of 1 or 6.
	p.Fill(2, 1, 4, 3, red ? 184 : 3);
	p.Fill(2, 6, 4, 3, red ? 3 : 208);
	p.Fill(2, red ? 1 : 6, 2, 1, red ? 165 : 209);
	p.Fill(2, 18, 4, 2, 17);
	return p;
}

// --- bridges ---------------------------------------------------------------------------------------------------------

namespace {

constexpr double DECK_Z = 8, RISE = 27;

} // namespace

/** One lattice side of a bridge. */
Model Girder(int a, int b, bool far, const Paint &paint)
{
	Model m;
	const double x = far ? 3.2 : 12.8, low = DECK_Z + 1, high = DECK_Z + 12;
	// Each tile has two fields of 8 units. From tile 1 to 3 that makes four fields and five posts,
	// at y 16 to 48; the last post starts no diagonal. Even fields rise and odd ones fall, which
	// gives the zigzag.
	const int fields = 2 * (b - a);
	for (int i = 0; i <= fields; i++) {
		const double y = 16 * a + 8 * i;
		m.Bar({x, y, low}, {x, y, high}, .3, paint);
		if (i < fields) m.Bar({x, y, i % 2 ? high : low}, {x, y + 8, i % 2 ? low : high}, .2, paint);
	}
	for (const double z : {high, low}) m.Bar({x, 16. * a, z}, {x, 16. * b, z}, .34, paint);
	return m;
}

/** Deck between two abutments on the banks; the first and last tile are the banks. */
Model Deck(int tiles, const Paint &surface, const Paint &paint)
{
	// More than two tiles are needed for a free span. Four tiles give a length of 64, with the
	// deck body from y 16 to 48.
	Model m;
	constexpr double x0 = 3, x1 = 13, z = DECK_Z;
	const double y = 16 * tiles;
	m.Box(x0, 16, z - 3, x1, y - 16, z, paint);
	// The foot of this side wall drops from deck height to 0 over the bank tile, and the wall at
	// the other end mirrors it, so both are triangles that follow a sloping bank.
	m.Wall({x1, 0}, {x1, 16}, {z, 0}, {z, z}, STONE.With(Stones()));
	m.Wall({x1, y - 16}, {x1, y}, {0, z}, {z, z}, STONE.With(Stones()));
	m.Wall({x1, y - 16}, {x0, y - 16}, 0, z, STONE - 1);
	m.Wall({x0, 16}, {x1, 16}, 0, z, STONE - 1);
	return m.Flat(x0, 0, x1, y, z + .01, surface);
}

/** Rails on a deck that runs along y; u across, v along. */
Texture TrackTop()
{
	return [](Sample &s) {
		// Halving u gives the distance across a deck ten units wide, so d is measured from its
		// middle. Rails are put after the sleepers because they must cover them.
		const double d = std::abs(s.u / 2 - 5);
		if (Modulo(Floor(s.v / 2), 2) == 0 && d < 3) s.Put({R::WOOD, 3});
		if (d >= 1.5 && d < 2.0) s.Put({R::STEEL, 6.5});
	};
}

Texture ToyTrackTop()
{
	return [](Sample &s) {
		const double d = std::abs(s.u / 2 - 5);
		if (Modulo(Floor(s.v / 2), 4) < 2 && d < 3) s.Put({R::AMBER, 2});
		if (d >= 1.5 && d < 2.5) s.Put({R::WHITE, 9});
	};
}

Texture RoadTop()
{
	return [](Sample &s) {
		const double d = std::abs(s.u / 2 - 5);
		if (d >= 4.0) s.Put({R::STONE, 6.8});
		if (d < .5 && Modulo(Floor(s.v / 4), 2) == 0) s.Put({R::GREY, 13});
	};
}

Model Pillar(double y, const Paint &paint)
{
	// The top at 6 reaches one unit into the deck body, whose underside is at 5, and the foot goes
	// below the water line, so no gap shows at either end.
	Model m;
	return m.Box(4, y - 1, -1, 12, y + 1, 6, paint);
}

/** Tower legs at the ends of the free span, main cable and hangers of one side. */
Model Suspension(int a, int b, bool far, const Paint &paint)
{
	const Paint steel(R::STEEL, 5.2, 3);
	Model m;
	const double x = far ? 3.0 : 13.0, y0 = 16 * a, y1 = 16 * b, z = DECK_Z;
	for (const double y : {y0, y1}) m.Box(x - .5, y - 1, 0, x + .5, y + 1, z + RISE, paint);
	std::vector<Point> cable = {{x, y0 - 13, z + 2}};
	// The cable is a parabola in t: at both towers it hangs at z + 26, one unit below their tops,
	// and in the middle at z + 5. With the two anchor points the list holds 15 entries.
	for (int i = 0; i <= 12; i++) {
		const double t = i / 12.0;
		cable.push_back({x, y0 + (y1 - y0) * t, z + 5 + (RISE - 6) * (2 * t - 1) * (2 * t - 1)});
	}
	cable.push_back({x, y1 + 13, z + 2});
	for (size_t i = 0; i + 1 < cable.size(); i++) m.Bar(cable[i], cable[i + 1], .26, steel);
	// Hangers use entries 3, 5, 7, 9 and 11, which are symmetric about the middle entry 7 and
	// leave out the towers at 1 and 13. Changing the number of steps above shifts this pattern.
	for (size_t i = 3; i + 3 < cable.size(); i += 2) m.Bar({x, cable[i].y, z}, cable[i], .12, steel);
	return m.Box(x - .2, y0 - 15, z + .6, x + .2, y1 + 15, z + 2.4, paint);
}

Model TowerBeams(int a, int b, const Paint &paint)
{
	Model m;
	// The beams run from x 2.5 to 13.5, the outer faces of the tower legs on both sides, and lie
	// at z 30 to 33, well above the deck.
	for (const double y : {16.0 * a, 16.0 * b}) {
		m.Box(2.5, y - .7, DECK_Z + RISE - 5, 13.5, y + .7, DECK_Z + RISE - 2, paint);
	}
	return m;
}

// --- coasts and crossings --------------------------------------------------------------------------------------------

/** White tower with red bands and a lamp. */
Model Lighthouse()
{
	Model m;
	const Paint white(R::WHITE, 7.8);
	const Texture bands = Dots([](int, int v) { return v / 9 % 2 == 1; }, {R::RED, 3.8});
	m.Cylinder(8, 8, 0, 3, 3.6, STONE);
	// The shaft narrows from radius 2.5 to 1.6, and the wider gallery above it carries the glowing
	// lamp and a roof that closes to a point.
	m.Cylinder(8, 8, 3, 45, 2.5, white.With(bands), {.top = FLAT, .upper = 1.6});
	m.Cylinder(8, 8, 45, 47, 2.3, BLACK, {.top = Paint(R::GREY, 4)});
	m.Cylinder(8, 8, 47, 53, 1.25, Paint(R::GOLD, 8).Glowing(), {.sides = 16});
	m.Cylinder(8, 8, 53, 58, 1.9, Paint(R::RED, 3.6), {.upper = 0, .sides = 16});
	m.Box(9, 3, 0, 13, 7, 8, white.With(Windows({.pitch = 4, .height = 3, .sill = {}})));
	return m.Gable(9, 3, 13, 7, 8, 6, TILE.With(Rows()), white, Axis::X, .4);
}

/** Timber pier on piles, along x. */
Model Pier()
{
	Model m;
	const Paint wood(R::WOOD, 5.2, 4);
	// Piles end at 6, half a unit above the planks, so their heads show beside the deck's edges.
	for (const int x : {2, 7, 12}) {
		for (const double y : {5.2, 10.0}) m.Box(x, y, -4, x + .8, y + .8, 6, Paint(R::WOOD, 3, 3));
	}
	m.Box(9, 6, 5.5, 10.3, 7.6, 8.4, Paint(R::TILE, 5));
	m.Box(10.6, 6.2, 5.5, 11.9, 7.8, 8.4, Paint(R::OAK, 5));
	m.Box(9.4, 8.4, 5.5, 10.7, 10, 8.4, Paint(R::OAK, 5));
	for (const double x : {1.0, 14.4}) m.Box(x, 10, 5.5, x + .7, 10.7, 8, Paint(R::GREY, 2));
	return m.Box(0, 5, 4, 16, 11, 5.5, wood - 1, wood.With(Dim([](int u, int) { return u % 4 == 0; }, 0.7)));
}

Model Buoy()
{
	// Centred on the origin instead of a tile's corner, because it is placed like a vehicle, by
	// its middle.
	Model m;
	m.Cylinder(0, 0, -.5, 0, 2.3, Paint(R::SEA, 7), {.sides = 16});
	m.Cylinder(0, 0, 0, 3, 1.7, Paint(R::RED, 5), {.upper = 1.5, .sides = 16});
	m.Cylinder(0, 0, 3, 6, 1.5, Paint(R::WHITE, 8), {.upper = 1.2, .sides = 16});
	m.Cylinder(0, 0, 6, 10, 1.2, Paint(R::RED, 5), {.upper = .7, .sides = 16});
	return m.Ball(0, 0, 12, 1, Paint(R::GOLD, 7).Glowing(), 12, 6);
}

Model Barriers(bool closed, Axis road)
{
	Model m;
	// The lying pole needs stripes that change along u and the raised one stripes that change
	// along v, hence two paints.
	const Paint pole = Paint(R::WHITE, 8, 4).With(Dots([](int u, int) { return u / 3 % 2 == 0; }, {R::RED, 4}));
	const Paint raised = Paint(R::WHITE, 8, 4).With(Dots([](int, int v) { return v / 3 % 2 == 0; }, {R::RED, 4}));
	const auto box = [&](double x0, double y0, double z0, double x1, double y1, double z1, const Paint &paint) {
		road == Axis::X ? m.Box(x0, y0, z0, x1, y1, z1, paint) : m.Box(y0, x0, z0, y1, x1, z1, paint);
	};
	// The third value of each point is a direction, not a height. The first post at y 13.4 reaches
	// back to 7.0 and the second at 2.0 forward to 8.4; min and max put the box corners in order
	// for both.
	for (const auto &[x, y, way] : {Point{1.0, 13.4, -1}, {14.2, 2.0, 1}}) {
		box(x, y, 0, x + .8, y + .8, 6, Paint(R::GREY, 5));
		box(x, y, 6, x + .8, y + .8, 8, closed ? Paint(R::RED, 5).Glowing() : Paint(R::GREY, 3));
		const double end = y + way * 6.4;
		if (closed)
			box(x + .1, std::min(y, end), 4, x + .6, std::max(y, end) + .6, 5.6, pole);
		else
			box(x, y, 8, x + .8, y + .8, 17, raised);
	}
	return m;
}

} // namespace art::world
