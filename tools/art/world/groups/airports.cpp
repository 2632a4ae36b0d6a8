/** Airports, headquarters and single objects. */
#include "../houses.h"
#include "../lines.h"
#include "../rolling.h"
#include "../textures.h"
#include "../toy_paints.h"
#include "boxes.h"

namespace art::world {

namespace {

// Draws the pictures of airports, company headquarters and a few single objects, and puts them
// into a sheet under their sprite numbers. Flat ground is a function that gives each pixel of a
// tile its palette entry. Buildings are models put together from boxes, barrels and bars in tile
// units, 16 to a tile, then rendered. The four groups are the entry points, and each fills the
// sheet it is given. A toy flag swaps paints and surfaces while the shapes stay the same. The two
// constants here are the palette entries for shadows on stone and on grass.
constexpr uint8_t ON_STONE = 18, ON_LAWN = 89;

// --- ground ----------------------------------------------------------------------------------------------------------

using Mark = std::function<int(const Ground &)>; ///< the entry of a painted line, or 0

// The returned surface holds its own copy of the mark, so callers may pass a temporary lambda.
Surface Apron(bool toy, const Mark &mark = {})
{
	return [=](const Ground &g) {
		// Calling an empty function would throw, so a missing mark counts as 0. As 0 means
		// unpainted, a mark can't paint with palette entry 0.
		if (const int painted = mark ? mark(g) : 0; painted != 0) return painted;
		// Joints lie at 0 to .4 and 8 to 8.4. As 16 is a multiple of 8, the slabs run on across
		// tiles.
		const bool joint = Modulo(g.x, 8) < .4 || Modulo(g.y, 8) < .4;
		return Woven(toy ? CARDBOARD : CONCRETE, (toy ? 3 : 4.4) - joint * .6, g);
	};
}

/** Dark, along x, with white edges and a broken middle line. */
Surface Runway(bool toy, const Mark &mark = {})
{
	// Marks come first and so win over the edges and the middle line; a mark that gives 0 lets the
	// runway show.
	return [=](const Ground &g) {
		if (const int painted = mark ? mark(g) : 0; painted != 0) return painted;
		if (g.y < .7 || g.y >= 15.3) return toy ? 148 : 13;
		// Dashes cover x from 0 to 4 and from 8 to 12, so the line keeps its beat from tile to
		// tile.
		if (std::abs(g.y - 8) < .5 && Modulo(g.x, 8) < 4) return toy ? 148 : 13;
		return Woven(toy ? CARDBOARD : ASPHALT, toy ? 2 : 1.6, g);
	};
}

// Fills the flat airport tiles. Each is an apron or a runway, most with a mark that is asked first
// at every pixel.
void DrawAirportGround(Sheet &sheet, SetFile file, bool toy)
{
	constexpr int LINE = 66;
	const auto line = [](double off) { return std::abs(off) < .6 ? LINE : 0; };
	// A line along y at x = 8, with a bar across it from x = 5 to 11 where y is between 13 and 14.
	const Mark stand_y = [=](const Ground &g) {
		return g.y > 13 && std::abs(g.x - 8) < 3 && g.y < 14 ? LINE : line(g.x - 8);
	};
	const Mark stand_x = [=](const Ground &g) {
		return g.x > 13 && std::abs(g.y - 8) < 3 && g.x < 14 ? LINE : line(g.y - 8);
	};
	const Mark cross = [=](const Ground &g) { // crossing lines with rounded corners
		// Where both lines meet the sum is twice LINE, another palette entry, so the sum is only
		// tested and LINE itself returned.
		if (const int straight = line(g.x - 8) + line(g.y - 8); straight != 0) return LINE;
		// The arcs have radius 5 around 3 or 13, so they touch both lines at 8. At (6.5, 6.5) the
		// distance from (3, 3) is 4.95, just .05 off the arc, and the pixel is painted.
		const double x = g.x < 8 ? 3 : 13, y = g.y < 8 ? 3 : 13;
		// Keeps only the quarter of each circle that faces the crossing; without it the whole
		// circles would show.
		const bool inside = std::abs(g.x - 8) < 5 && std::abs(g.y - 8) < 5;
		return inside ? line(Length(g.x - x, g.y - y) - 5) : 0;
	};
	const Mark pad = [](const Ground &g) {
		const double u = g.x - 8, v = g.y - 8, r = Length(u, v);
		if (r > 5.6 && r < 6.6) return 15;
		// The letter is laid along the tile's diagonals. With u = 1.7 and v = -1.7, u - v is 3.4
		// and u + v is 0, the middle of a leg. The bar reaches to 3.4, into the legs, which begin
		// at 2.3, so no gap opens.
		const bool leg = std::abs(std::abs(u - v) - 3.4) < 1.1 && std::abs(u + v) < 5,
				   bar = std::abs(u + v) < 1 && std::abs(u - v) < 3.4;
		return leg || bar ? 15 : 0;
	};
	// Makes the mark for one end of a runway. Distances count from that end, so one rule serves
	// both directions, and only the entry of the outermost spots differs.
	const auto threshold = [](bool north_east) {
		return [=](const Ground &g) {
			const double from_end = north_east ? g.x : 16 - g.x;
			if (from_end < .8) return Modulo(g.y, 4) < 1.2 ? (north_east ? 208 : 184) : 0;
			// Stripes start every 2.6 units. The limits on y drop the one at 0 and the one at
			// 15.6, which leaves five, from 2.6 up to 14.2, clear of the white edges.
			return from_end > 2.4 && from_end < 7 && Modulo(g.y, 2.6) < 1.2 && g.y > 1.4 && g.y < 14.6 ? 13 : 0;
		};
	};
	sheet.Put(file, SPR_APRON, DrawTile(Apron(toy)));
	sheet.Put(file, SPR_APRON_STAND_Y, DrawTile(Apron(toy, stand_y)));
	sheet.Put(file, SPR_APRON_STAND_X, DrawTile(Apron(toy, stand_x)));
	sheet.Put(file, SPR_TAXIWAY_X, DrawTile(Apron(toy, [=](const Ground &g) { return line(g.y - 8); })));
	sheet.Put(file, SPR_TAXIWAY_Y, DrawTile(Apron(toy, [=](const Ground &g) { return line(g.x - 8); })));
	sheet.Put(file, SPR_TAXIWAY_CROSS, DrawTile(Apron(toy, cross)));
	sheet.Put(file, SPR_HELIPAD, DrawTile(Apron(toy, pad)));
	sheet.Put(file, SPR_RUNWAY, DrawTile(Runway(toy)));
	sheet.Put(file, SPR_RUNWAY_END_NE, DrawTile(Runway(toy, threshold(true))));
	sheet.Put(file, SPR_RUNWAY_END_SW, DrawTile(Runway(toy, threshold(false))));
}

// --- buildings -------------------------------------------------------------------------------------------------------

struct AirPaints {
	// The paints that differ between the normal and the toy set. Buildings take them from here, so
	// a shape is written once for both.
	Paint wall, glass, metal;
};

AirPaints PaintsOf(bool toy)
{
	if (toy) return {TOY_YELLOW, TOY_GLASS, TOY_RED};
	return {Paint(R::WHITE, 7.8), Paint(R::SEA, 3.4, 4.5), Paint(R::STEEL, 5)};
}

// The paint for roofs and signs in the company's colour; adding to it gives another level of the
// same ramp.
const Paint SIGN(R::COMPANY, 4.6);

// Stacks a collar, a glazed cab, a roof and a mast, 16 high in all, on a shaft that ends at z. The
// place is the shaft's middle: for a shaft from x = 5 to 9 and y = 6 to 10 it is 7, 8.
void ControlCab(Model &m, double x, double y, double z, const AirPaints &p)
{
	m.Cylinder(x, y, z, z + 2, 2.4, p.wall, {.upper = 3, .sides = 8});
	m.Cylinder(x, y, z + 2, z + 8, 2.8, Paint(R::FIR, 5.4).With(Ribs(5, 1.4)), {.upper = 3.4, .sides = 8});
	m.Cylinder(x, y, z + 8, z + 10, 3.6, SIGN, {.top = SIGN + 1, .sides = 8});
	m.Bar({x, y, z + 10}, {x, y, z + 16}, .14, Paint(R::RED, 4));
}

enum class Air { HUT, HALL, ENTRANCE, TERMINAL_TOWER, TOWER, PIER_Y, PIER_X, CARGO, OFFICE, FUEL, FIRE };

// Builds one building inside its tile. The kind chooses the shape; the toy flag changes only
// paints.
Model AirBuilding(Air kind, bool toy)
{
	Model m;
	const AirPaints p = PaintsOf(toy);
	// Dims every sixth column and every eighth row, which reads as the frames between panes.
	const Paint glass = p.glass.With(Dim([](int u, int v) { return u % 6 == 0 || v % 8 == 0; }, 1.1));
	switch (kind) {
		case Air::HUT:
			m.Box(3, 2.5, 0, 10, 13.5, 11,
				(toy ? p.wall : Paint(R::OAK, 5.4))
					.With(Stack({Boards(), Windows({.v = 4, .storey = 20, .without = {{1, 0}}}),
						Door({8, 3, 7, {R::COMPANY, 3}}), Eaves()})));
			m.Gable(3, 2.5, 10, 13.5, 11, 8, SIGN.With(Rows()), Paint(R::OAK, 5.4).With(Boards()), Axis::Y, .8);
			m.Box(10, 2.5, 0, 13, 13.5, 1, Paint(R::WOOD, 5));
			for (const double y : {3.0, 7.8, 12.6}) m.Box(12.4, y, 1, 12.9, y + .5, 9, WHITE);
			break;
		case Air::HALL:
			// Hall and vault fill all 16 units along x, so halls on neighbouring tiles join into
			// one.
			m.Box(0, 2.5, 0, 16, 13.5, 20, p.wall.With(Stack({Band(0, 15, {R::SEA, 3}), Ribs(6, 1)})), FLAT);
			m.Barrel(0, 16, 8, 20, 3.4, SIGN, {.sides = 14, .open = true}, {0, 180});
			break;
		case Air::ENTRANCE:
			m.Box(2, 2, 0, 12, 14, 22, glass, FLAT);
			m.Barrel(1.6, 12.6, 8, 20, 6.4, SIGN, {.top = p.wall, .sides = 16}, {20, 160});
			m.Box(12, 4, 9, 15, 12, 10.6, SIGN, SIGN + 1);
			for (const double y : {4.4, 11.2}) m.Box(14.2, y, 0, 14.7, y + .5, 9, p.metal);
			break;
		case Air::TERMINAL_TOWER:
			m.Box(1, 2, 0, 14, 14, 20, p.wall.With(Stack({Band(3, 15, {R::SEA, 3}), Ribs(6, 1)})), FLAT);
			m.Box(5, 6, 20, 9, 10, 40, p.wall);
			ControlCab(m, 7, 8, 40, p);
			break;
		case Air::TOWER:
			m.Box(3, 4, 0, 12, 12, 8, p.wall.With(Windows({.pitch = 4, .height = 3, .sill = {}})), FLAT);
			m.Box(6, 6.4, 8, 9.4, 9.6, 47,
				p.wall.With(Dots([](int u, int v) { return u > 1 && u < 4 && v % 8 < 3; }, {R::STEEL, 1})));
			ControlCab(m, 7.7, 8, 47, p);
			break;
		case Air::PIER_X:
		case Air::PIER_Y:
			// Both piers are built here along x; the return statement turns the one along y. The
			// gallery fills the whole tile length so that pieces meet, and its underside at 9
			// rests on the two legs.
			for (const double x : {2.0, 12.0}) m.Box(x, 6.6, 0, x + 1.4, 9.4, 9, p.metal);
			m.Box(0, 5, 9, 16, 11, 17, p.wall.With(Band(2, 6, {R::SEA, 3})), SIGN + .6);
			m.Box(6, 11, 8, 9, 15.4, 14, p.metal.With(Ribs(3, 1)), p.metal + 1);
			break;
		case Air::CARGO: {
			const Texture gates =
				Stack({Ribs(3, .6), Door({4, 6, 10, {R::COMPANY, 4}}), Door({14, 6, 10, {R::COMPANY, 4}})});
			m.Box(2, 1.5, 0, 11, 14.5, 16, p.metal.With(gates), FLAT);
			m.Box(1.8, 1.3, 16, 11.2, 14.7, 18, SIGN, LEAD);
			for (const double y : {3.0, 7.0, 11.0}) m.Box(12, y, 0, 14, y + 2, 3.4, Paint(R::OAK, 5), Paint(R::OAK, 6));
			break;
		}
		case Air::OFFICE:
			m.Box(3, 2, 0, 12, 14, 34,
				p.wall.With(Stack({Windows({.pitch = 6, .width = 4, .v = 4, .storey = 8, .sill = {}})})), FLAT);
			m.Box(2.8, 1.8, 34, 12.2, 14.2, 36, SIGN, FLAT);
			break;
		case Air::FUEL:
			// Two tanks along x side by side, each on two feet placed around its own middle line.
			for (const double y : {4.0, 8.4}) {
				m.Barrel(2, 11, y, 6, 1.9,
					p.wall.With(Dots([](int u, int) { return u > 7 && u < 11; }, {R::COMPANY, 4.6})), {.sides = 16});
				for (const double x : {3.6, 9.0}) m.Box(x, y - 1.2, 0, x + .8, y + 1.2, 3, p.metal);
			}
			m.Join(Van().Turn(Heading::SW).At(9, 13));
			break;
		case Air::FIRE:
			m.Box(3, 2, 0, 11, 14, 14,
				BRICK.With(Stack({Bricks(), Door({4, 6, 10, {R::RED, 4.6}}), Door({14, 6, 10, {R::RED, 4.6}})})), FLAT);
			m.Box(4, 3, 14, 6.4, 5.4, 20, BRICK.With(Bricks()), SIGN);
			break;
	}
	// The pier along y is the only kind that needs turning, since it shares the shape built along
	// x.
	return kind == Air::PIER_Y ? Led(m, Heading::SE) : m;
}

/** High narrow building; its roof is a pad at height 60. */
Model HeliportTower(bool toy)
{
	Model m;
	const AirPaints p = PaintsOf(toy);
	m.Box(3, 3, 0, 13, 13, 52, p.wall.With(Windows({.pitch = 5, .v = 4, .storey = 8, .sill = {}})), FLAT);
	// Painted from the disc's middle outwards. The letter's farthest corner is at about 6.4 and
	// the ring starts at 9.4, so the two never overlap.
	const Paint pad = Paint(R::GREY, 6).With([](Sample &s) {
		const double r = Length(s.u, s.v);
		if (r > 9.4 && r < 11.4) s.Put({R::GOLD, 7});
		if ((std::abs(std::abs(s.u) - 3) < 1 && std::abs(s.v) < 5) || (std::abs(s.v) < 1 && std::abs(s.u) < 3))
			s.Put({R::WHITE, 9});
	});
	// Widens from 4 to 6.4, nearly the radius of the disc that lies on it.
	m.Cylinder(8, 8, 52, 56, 4, p.wall, {.upper = 6.4, .sides = 24});
	return m.Cylinder(8, 8, 56, 58, 6.8, SIGN, {.top = pad, .sides = 24});
}

Model WireFence()
{
	Model m;
	const Paint steel(R::STEEL, 4, 3);
	// Posts stand at .3, 4.3, 8.3 and 12.3. There is none at the far end, because the next piece
	// of fence brings its own; the wires run the full 16 units to meet it.
	for (double x = 0; x < 16; x += 4) m.Bar({x + .3, .5, 0}, {x + .3, .5, 7}, .16, steel);
	for (const double z : {2.4, 4.4, 6.4}) m.Bar({0, .5, z}, {16, .5, z}, .07, steel + 2);
	return m;
}

/** Rear wall and floor, then roof and gate frame; the gate looks to the south-east. */
void PutHangar(Sheet &sheet, SetFile file, bool toy)
{
	const AirPaints p = PaintsOf(toy);
	// Two models for two pictures, so that something inside the hangar can be drawn after the rear
	// and before the front.
	Model rear, front;
	// The two far walls are darker than the metal outside, as they are seen from within.
	rear.Add({{1, 1, 0}, {1, 15, 0}, {1, 15, 18}, {1, 1, 18}}, p.metal - 1.6);
	rear.Add({{15, 1, 0}, {1, 1, 0}, {1, 1, 24}, {15, 1, 24}}, p.metal - 2);
	front.Wall({15, 1}, {15, 15}, 0, 16,
		p.metal.With(Stack({Ribs(4, .8),
			Windows({.u = 3, .pitch = 8, .width = 4, .v = 7, .storey = 30, .height = 4, .floors = 1, .sill = {}})})));
	Model roof;
	roof.Barrel(
		1, 15.4, 8, 16, 7.4, SIGN.With(Ribs(5, .8)), {.sides = 18, .open = true}, {0, 180}); // along x, then turned
	front.Join(Led(roof, Heading::SE));
	// the frame around the gate
	front.Wall({15, 15}, {13.6, 15}, 0, 18, p.wall);
	// The two posts leave the gate open from x = 2.4 to 13.6. Wall corners run on in one direction
	// around the building, from the side wall to the last post; keep that order for new pieces.
	front.Wall({2.4, 15}, {1, 15}, 0, 18, p.wall);
	sheet.Put(file, SPR_HANGAR, Hung(rear, {}));
	sheet.Put(file, SPR_HANGAR + 1, Hung(front, {0, 14}));
}

// One of four frames that loop: the wave moves a quarter turn per frame, and the stripes repeat
// after two.
Model Flag(int frame)
{
	Model m;
	m.Bar({0, 0, 0}, {0, 0, 28}, .2, Paint(R::GREY, 11));
	constexpr int STEPS = 5;
	const auto at = [=](int i, double z) {
		// The factor t is 0 at the pole and 1 at the free end, so the cloth stays fixed to the
		// pole and swings more the farther out it is.
		const double t = i / static_cast<double>(STEPS), wave = Sine(t * 5 - frame * PI / 2) * t;
		return Point{wave * 1.2 - t * .6, t * 7, z + wave * 1.4};
	};
	for (int i = 0; i < STEPS; i++) {
		// Neighbouring strips differ by .8 in level and swap with each frame, so the folds seem to
		// travel. Strips share their corner points, so the cloth has no gaps.
		const Paint cloth = SIGN + (i + frame) % 2 * .8;
		m.Add({at(i, 20), at(i + 1, 20), at(i + 1, 27), at(i, 27)}, cloth);
	}
	return m;
}

// Four lamps, two by two, start at x = .3, the face of the panel, so light shows on that side
// only.
Model Floodlight()
{
	Model m;
	m.Bar({0, 0, 0}, {0, 0, 35}, .26, Paint(R::STEEL, 5));
	m.Box(-.3, -2, 34, .3, 2, 39, Paint(R::GREY, 4));
	for (const double y : {-1.6, .3}) {
		for (const double z : {34.6, 37.0}) m.Box(.3, y, z, .6, y + 1.3, z + 1.6, Paint(R::GOLD, 9).Glowing());
	}
	return m;
}

// The sock is built along x and turned by itself before it joins the pole.
Model Windsock()
{
	Model m;
	m.Bar({0, 0, 0}, {0, 0, 18}, .18, Paint(R::GREY, 11));
	// Whole-number division makes bands three wide: u from 0 to 2 stays red, 3 to 5 turns white.
	const Paint sock = Paint(R::RED, 5).With(Dots([](int u, int) { return u / 3 % 2 == 1; }, {R::WHITE, 9}));
	Model cone;
	cone.Barrel(0, 5, 0, 16.4, 1, sock, {.upper = .5, .sides = 12});
	return m.Join(Led(cone, Heading::SE));
}

// One of twelve frames, 30 degrees apart, so that the last leads back to the first. Only the dish
// turns; the frame below is the same in each.
Model Radar(int frame)
{
	Model m;
	const Paint frame_paint(R::STEEL, 4.6), dish(R::WHITE, 7.6);
	for (const auto &[x, y] : {Spread{-2, -2}, {2, -2}, {-2, 2}, {2, 2}})
		m.Bar({x, y, 0}, {x * .3, y * .3, 26}, .22, frame_paint);
	for (const double z : {8.0, 17.0}) {
		// Half the tower's width at this height, matching the legs, which lean in from 2 to .6 at
		// height 26. At 17 it is about 1.08.
		const double h = 2 * (1 - z / 26 * .7);
		m.Bar({h, -h, z}, {h, h, z}, .16, frame_paint);
		m.Bar({-h, h, z}, {h, h, z}, .16, frame_paint);
	}
	m.Cylinder(0, 0, 26, 29, .8, frame_paint, {.sides = 10});
	const double turn = frame * PI / 6, c = Cosine(turn), s = Sine(turn);
	// Six flat pieces between seven lines. Depth is 1.8 in the middle and 1.8 - 9 * .2 = 0 at the
	// rims; then each point is turned around the mast.
	for (int i = -3; i < 3; i++) { // a curved dish
		const auto at = [&](int k, double z) {
			const double across = k * 1.4, deep = 1.8 - k * k * .2;
			return Point{across * c - deep * s, across * s + deep * c, z};
		};
		const std::vector<Point> piece = {at(i, 30), at(i + 1, 30), at(i + 1, 40), at(i, 40)};
		// The piece is added a second time, turned over and darker, because a full turn shows both
		// the front and the back of the dish.
		m.Add(piece, dish.With(Ribs(3, .8))).AddTurned(true, piece, dish - 1.4);
	}
	return m;
}

// For models built around the origin instead of inside a tile. They must fit the fixed frame, 40
// to each side and 90 above the origin; the empty border is trimmed.
Picture Standing(const Model &model, uint8_t shadow = ON_STONE)
{
	return Trimmed(Render(model, {-40, -90, 40, 30}, {.sampling = 2, .shadow = shadow, .from = -99, .to = 99}));
}

// Draws all airport pictures that exist in both sets, into the given file. Toy buildings get a
// thicker outline.
void DrawAirport(Sheet &sheet, SetFile file, bool toy)
{
	const Look look = {.outline = toy ? 2.2 : 1, .shadow = ON_STONE};
	DrawAirportGround(sheet, file, toy);
	constexpr std::pair<int, Air> BUILDINGS[] = {{SPR_AIRPORT_HUT, Air::HUT}, {SPR_TERMINAL_HALL, Air::HALL},
		{SPR_TERMINAL_ENTRANCE, Air::ENTRANCE}, {SPR_TERMINAL_TOWER, Air::TERMINAL_TOWER},
		{SPR_CONTROL_TOWER, Air::TOWER}, {SPR_PIER_Y, Air::PIER_Y}, {SPR_PIER_X, Air::PIER_X},
		{SPR_AIR_CARGO, Air::CARGO}, {SPR_AIRPORT_OFFICE, Air::OFFICE}, {SPR_AIRPORT_FUEL, Air::FUEL},
		{SPR_AIRPORT_FIRE, Air::FIRE}};
	for (const auto &[number, kind] : BUILDINGS) sheet.Put(file, number, Hung(AirBuilding(kind, toy), {}, look));
	sheet.Put(file, SPR_HELIPORT_TOWER, Hung(HeliportTower(toy), {}, look));
	sheet.Put(file, SPR_AIRPORT_FENCE_X, Hung(WireFence(), {}));
	sheet.Put(file, SPR_AIRPORT_FENCE_Y, Hung(Led(WireFence(), Heading::SE), {}));
	PutHangar(sheet, file, toy);
	for (int frame = 0; frame < 4; frame++) sheet.Put(file, SPR_AIRPORT_FLAG + frame, Standing(Flag(frame), ON_LAWN));
	sheet.Put(file, SPR_FLOODLIGHT, Standing(Floodlight()));
	sheet.Put(file, SPR_WINDSOCK, Standing(Windsock()));
}

const Group airports("world airports", [](Sheet &sheet) {
	DrawAirport(sheet, SetFile::BASE, false);
	// From here on the pictures go to the extra file and are drawn once, so they stay out of the
	// function shared with the toy set.
	for (int frame = 0; frame < 12; frame++) sheet.Put(SetFile::EXTRA, SPR_RADAR + frame, Standing(Radar(frame)));
	Model lights, carts;
	for (int i = 0; i < 4; i++) {
		lights.Bar({2.6 * i, 0, 0}, {2.6 * i, 0, 8}, .18, Paint(R::RED, 4.4));
		lights.Box(2.6 * i - .4, -.9, 8, 2.6 * i + .4, .9, 9.6, Paint(R::GOLD, 9).Glowing());
	}
	sheet.Put(SetFile::EXTRA, SPR_APPROACH_LIGHTS, Standing(lights, ON_LAWN));
	carts.Box(0, 0, .8, 1.8, 2.4, 4, Paint(R::GOLD, 6), Paint(R::GOLD, 7));
	// Three carts follow the tug, each 2 long at steps of 2.6, which leaves gaps of .6. The middle
	// load is red, the outer ones oak.
	for (int i = 0; i < 3; i++) {
		const double y = 3 + 2.6 * i;
		carts.Box(.1, y, 1, 1.7, y + 2, 2, Paint(R::GREY, 6));
		carts.Box(
			.3, y + .2, 2, 1.5, y + 1.8, 4, Paint(i % 2 ? R::RED : R::OAK, 4.6), Paint(i % 2 ? R::RED : R::OAK, 6));
	}
	sheet.Put(SetFile::EXTRA, SPR_LUGGAGE_CARTS, Standing(carts));
	// A picture of a single pixel, so that this number has an entry too.
	sheet.Put(SetFile::EXTRA, SPR_AIRPORT_SPARE, Picture(1, 1));
});

const Group toy_airports("world airports toyland", [](Sheet &sheet) { DrawAirport(sheet, SetFile::TOYLAND, true); });

// --- headquarters ----------------------------------------------------------------------------------------------------

/** Over 2 x 2 tiles; from size 2 on the southern one stays free. */
Model Headquarters(int size)
{
	// Coordinates run from 0 to 32 over the four tiles. Sizes 0 and 1 are single houses with a
	// garden; 2 to 4 share one layout of a corner block with two wings and differ in heights and
	// glass.
	Model m;
	const Paint owner(R::COMPANY, 4.6), wall = size == 0   ? Paint(R::OAK, 5.4)
											   : size == 1 ? BRICK
														   : Paint(R::WHITE, 7.8);
	const auto flag = [&](double x, double y, double z) {
		m.Bar({x, y, z}, {x, y, z + 16}, .2, Paint(R::GREY, 11));
		m.Add({{x, y + .2, z + 10}, {x, y + 4, z + 10}, {x, y + 4, z + 16}, {x, y + .2, z + 16}}, owner);
	};
	switch (size) {
		case 0:
			m.Box(6, 6, 0, 14, 18, 12,
				wall.With(Stack({Boards(), Windows({.v = 4, .storey = 20, .height = 5, .without = {{1, 0}}}),
					Door({8, 3, 7, {R::COMPANY, 3}}), Eaves()})));
			m.Gable(6, 6, 14, 18, 12, 9, owner.With(Rows()), wall.With(Boards()), Axis::Y, .8);
			flag(20, 8, 0);
			for (const auto &[x, y] : {Spread{24, 24}, {25, 8}, {8, 25}}) Bush(m, x, y, 2, 13);
			// Pieces 3 long at steps of 4 leave gaps of 1 along the edge of the plot.
			for (double y = 2; y < 30; y += 4) Hedge(m, 29, y, 30, y + 3);
			break;
		case 1:
			m.Box(5, 4, 0, 15, 24, 20,
				wall.With(Stack({Bricks(),
					Windows({.v = 4, .storey = 9, .height = 5, .frame = Tone{R::GREY, 13}, .without = {{3, 0}}}),
					Door({20, 4, 8, {R::COMPANY, 3}}), Eaves()})));
			m.Hip(5, 4, 15, 24, 20, 10, owner.With(Rows()), .9);
			// The porch stands 1 in front of the wall at x = 15 and rises 7 above it. Its middle
			// at y = 14 is where the garden path arrives.
			m.Box(13, 11.6, 0, 16, 16.4, 27, wall.With(Stack({Bricks(), Door({3, 4, 8, {R::COMPANY, 3}})})), LEAD);
			flag(22, 6, 0);
			Car(m, 20, 20, {R::RED, 4}, Axis::Y);
			Bush(m, 26, 26, 2.2, 14);
			Bush(m, 26, 9, 1.8, 11);
			break;
		default: {
			// Size 2 is level at 24; size 3 has a block of 52 over wings of 40; size 4 a tower of
			// 62 over wings of 26.
			const double high = size == 2 ? 24 : size == 3 ? 52 : 62, low = size == 2 ? 24 : size == 3 ? 40 : 26;
			const Tone glass = size == 4 ? Tone{R::SEA, 3} : Tone{R::STEEL, 1.4};
			const Paint tower = size == 4 ? Paint(R::SEA, 3.6, 4.5) : wall;
			const Texture ribbons = Stack(
				{Windows({.pitch = 5, .width = 4, .v = 4, .storey = 7, .height = 4, .glass = glass, .sill = {}})});
			// Wings and block keep clear of the tile from 16, 16 to 32, 32, which gets ground but
			// no building picture. A part that reached into it would be lost.
			m.Box(2, 15, 0, 11, 30, low, wall.With(ribbons), FLAT);
			m.Box(15, 2, 0, 30, 11, low, wall.With(ribbons), FLAT);
			m.Box(2, 2, 0, 15, 15, high, tower.With(ribbons), FLAT);
			m.Box(1.8, 14.8, low, 11.2, 30.2, low + 2, owner, FLAT);
			m.Box(14.8, 1.8, low, 30.2, 11.2, low + 2, owner, FLAT);
			m.Box(1.8, 1.8, high, 15.2, 15.2, high + 2, owner, owner + .8);
			if (size == 4)
				m.Box(13, 5, high + 2, 14, 12, high + 9,
					owner.With(Dots([](int u, int v) { return v > 1 && v < 5 && u % 4 < 2; }, {R::WHITE, 9})));
			break;
		}
	}
	return m;
}

/** Lawns in the small yards, paving with beds in the large ones. */
Surface YardOf(int size, Climate climate, double x, double y)
{
	// The offset x, y turns a place in the tile into one on the whole plot, so that paths run on
	// across tiles.
	if (size < 2) {
		// The meadow is made once and kept in the surface instead of being made again for every
		// pixel.
		return [=, meadow = Meadow(climate)](const Ground &g) {
			const double u = g.x + x, v = g.y + y;
			const bool path = (u > 15 && std::abs(v - 14) < 1.6) || (std::abs(u - 17) < 1.6 && v > 4 && v < 28);
			return path ? Woven(BEACH, 4, g) : meadow(g);
		};
	}
	return [=, meadow = Meadow(climate)](const Ground &g) {
		// Measured from 22, 22, which is 6, 6 inside the southern tile. The bed or basin, at most
		// 5 to each side, fits into that tile.
		const double u = g.x + x - 22, v = g.y + y - 22, r = Length(u, v);
		if (size == 2) return std::abs(u) < 5 && std::abs(v) < 5 ? meadow(g) : Woven(PAVING, 4.2, g);
		if (r < (size == 4 ? 3.2 : 4))
			return size == 4                  ? 157 + (Modulo(g.column + g.row * 2, 5) == 0 ? 3 : 0)
				   : Modulo(g.column, 3) == 0 ? 184
											  : 85;
		if (r < 5) return Woven(PAVING, 5.6, g);
		const bool joint = Floor(g.x) % 4 == 0 || Floor(g.y) % 4 == 0;
		return Woven(PAVING, 4.5 - joint * .5, g);
	};
}

const Group headquarters("world headquarters", [](Sheet &sheet) {
	constexpr int FIRST[] = {SPR_HQ_0, SPR_HQ_1, SPR_HQ_2, SPR_HQ_3, SPR_HQ_4};
	for (int size = 0; size < 5; size++) {
		for (const Climate climate : CLIMATES) {
			const bool toy = climate == Climate::TOYLAND, lawn = size < 3;
			// From size 3 on the yard has no meadow, so the climate changes nothing and one normal
			// and one toy version are enough. Size 2 still has its lawn and is drawn for each
			// climate.
			if (!lawn && climate != Climate::TEMPERATE && !toy) continue; // paved alike everywhere
			const uint8_t shadow = size < 2 ? ON_LAWN : ON_STONE;
			Model model = Headquarters(size);
			// Must come before rendering, as it changes the model's paints. Only faces on the
			// white ramp change; oak, brick and the owner's colour stay.
			for (Face &face : model.faces) {
				if (toy && face.paint.ramp == R::WHITE) face.paint.ramp = R::GOLD;
			}
			const std::vector<Picture> parts =
				RenderTiles(model, 2, 2, 90, {.outline = toy ? 2.2 : 1, .shadow = shadow});
			int number = FIRST[size];
			for (int i = 0; i < 4; i++) {
				// Tiles run in the order (0, 0), (0, 16), (16, 0), (16, 16). This has to match the
				// order of the rendered parts, or buildings would stand on the wrong ground.
				const Picture ground = DrawTile(YardOf(size, climate, i / 2 * 16, i % 2 * 16));
				if (size < 2) {
					// Small sizes have ground and building in one picture, 64 wide from column -31
					// like a tile. The ground goes first, or it would cover the house.
					Picture whole(64, parts[i].height, -31, parts[i].y);
					whole.PutAligned(ground);
					whole.PutAligned(parts[i]);
					sheet.Put(FileOf(climate), number++, Trimmed(whole));
					continue;
				}
				sheet.Put(FileOf(climate), number++, ground);
				// Large sizes alternate ground and building and skip the building of the last
				// tile, which makes seven numbers, against four for a small size.
				if (i < 3) sheet.Put(FileOf(climate), number++, Trimmed(parts[i]));
			}
		}
	}
});

// --- objects ---------------------------------------------------------------------------------------------------------

const Group objects("world objects", [](Sheet &sheet) {
	Model mast;
	const Paint red(R::RED, 4.4), white(R::WHITE, 8);
	constexpr double TOP = 66;
	for (int i = 0; i < 6; i++) {
		// Half the mast's width at the foot and head of a section, from 1.2 at the ground to .24
		// at 66. One section's b is the next one's a, so the legs run on unbroken.
		const double z0 = i * 11, z1 = z0 + 11, a = 1.2 * (1 - z0 / TOP * .8), b = 1.2 * (1 - z1 / TOP * .8);
		const Paint &paint = i % 2 ? white : red;
		for (const auto &[x, y] : {Spread{-1, -1}, {1, -1}, {-1, 1}, {1, 1}})
			mast.Bar({x * a, y * a, z0}, {x * b, y * b, z1}, .2, paint);
		mast.Bar({a, -a, z0}, {b, b, z1}, .12, paint);
		mast.Bar({-a, a, z0}, {b, b, z1}, .12, paint);
	}
	for (const auto &[x, y] : {Spread{4.6, -4}, {-4, 4.6}, {4.6, 4.6}})
		mast.Bar({x, y, 0}, {0, 0, 46}, .05, Paint(R::STEEL, 4));
	Picture transmitter = Standing(mast, ON_LAWN);
	// Adds three empty rows on top to make room for the lamp.
	transmitter = Part(transmitter, 0, -3, transmitter.width, transmitter.height + 3);
	// The origin lies -x columns from the picture's left edge, so the lamp sits over the mast
	// however much was trimmed.
	transmitter.Fill(-transmitter.x, 0, 2, 3, 239); // blinks
	sheet.Put(SetFile::BASE, SPR_TRANSMITTER, transmitter);

	// hung 4, 4 inside its tile
	const Picture tower = Trimmed(Render(Lighthouse(), {-31, -64, 33, 31}, {.shadow = ON_LAWN}));
	// The point 4, 4 is in the same column as the tile's corner but 8 rows lower, so the picture
	// moves up by 8 to make up for it.
	Picture lighthouse = Moved(tower, 0, -8);
	// Goes by palette entry over the whole picture, not by place: anything else on the lighthouse
	// in these two entries would flash too.
	for (uint8_t &pixel : lighthouse.pixels) {
		if (pixel == 68 || pixel == 67) pixel = 241; // the lantern flashes
	}
	sheet.Put(SetFile::BASE, SPR_LIGHTHOUSE, lighthouse);

	Model statue;
	const Paint bronze(R::FIR, 3.4);
	statue.Box(5.6, 5.6, 0, 10.4, 10.4, 3, STONE, STONE + 1);
	statue.Box(6.4, 6.4, 3, 9.6, 9.6, 12,
		STONE.With(Dots([](int u, int v) { return u > 0 && u < 5 && v > 2 && v < 6; }, {R::COMPANY, 4.6})), STONE + 1);
	// The figure stands on the plinth's top at 12: legs to 19, body to 27, then the head. One arm
	// is raised to 31 and holds a piece up to 33, the other hangs down.
	for (const double y : {7.2, 8.2}) statue.Box(7.6, y, 12, 8.4, y + .7, 19, bronze);
	statue.Box(7.3, 7, 19, 8.7, 9, 27, bronze);
	statue.Ball(8, 8, 29.4, .75, bronze + .6, 12, 6);
	statue.Bar({8, 9, 25}, {8, 10.4, 31}, .28, bronze);
	statue.Cylinder(8, 10.6, 31, 33, .7, bronze, {.sides = 10});
	statue.Bar({8, 7, 26}, {8.4, 6.2, 20}, .28, bronze);
	sheet.Put(SetFile::BASE, SPR_STATUE, Trimmed(Render(statue, {-31, -40, 33, 31}, {.shadow = ON_STONE})));
});

} // namespace

} // namespace art::world
