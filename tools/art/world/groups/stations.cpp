/**
 * Platforms, depots, road stops, docks and locks.
 *
 * What a vehicle drives through comes in parts behind and before it. Every part is a box in the tile; its picture hangs
 * on the box's corner. Buildings are made for a way along x and then turned.
 */
#include "../houses.h"
#include "../lines.h"
#include "../rolling.h"
#include "../textures.h"
#include "../toy_paints.h"
#include "boxes.h"

namespace art::world {

namespace {

// --- platforms -------------------------------------------------------------------------------------------------------

enum class RailKind { RAIL, MONORAIL, MAGLEV };

struct PlatformLook {
	double height;
	Paint side, top, edge;
};

PlatformLook LookOf(RailKind kind, bool toy)
{
	// In toyland the kind of track changes nothing here. Parts that depend on the kind must test
	// toy themselves, as PlatformAlong does.
	if (toy) return {4, TOY_RED, TOY_WHITE, Paint(R::GOLD, 8, 2)};
	switch (kind) {
		case RailKind::MONORAIL: return {5, Paint(R::STEEL, 4.4), Paint(R::GREY, 9.6), Paint(R::GOLD, 6.4, 2)};
		case RailKind::MAGLEV: return {4, Paint(R::WHITE, 6.6), Paint(R::WHITE, 8.2), Paint(R::BLUE, 5.4, 2)};
		default: return {3, PAVEMENT - 2, PAVEMENT, Paint(R::GOLD, 6.4, 2)};
	}
}

enum class On { NOTHING, WAITING_ROOM, PILLARS };

/** Along x, behind the track or before it. */
Model PlatformAlong(RailKind kind, bool near, On on, bool toy)
{
	Model m;
	const PlatformLook look = LookOf(kind, toy);
	// Both strips are 3.4 deep and mirror each other about the middle of the tile at 8. The edge
	// is the half unit next to the track: y from 2.9 to 3.4 on the far platform, from 12.6 to 13.1
	// on the near one.
	const double h = look.height, y0 = near ? 12.6 : 0, y1 = near ? 16 : 3.4, edge = near ? y0 : y1 - .5;
	m.Box(0, y0, 0, 16, y1, h, look.side, look.top);
	// Raised by .05 over the top, so that the stripe does not lie in the same plane as the
	// platform's surface.
	m.Box(0, edge, h, 16, edge + .5, h + .05, look.edge);
	if (kind == RailKind::MONORAIL && !toy)
		m.Bar({0, near ? 15.6 : .4, h + 3}, {16, near ? 15.6 : .4, h + 3}, .14, Paint(R::STEEL, 6));
	if (kind == RailKind::MAGLEV && !toy) m.Box(0, near ? 15.4 : .3, h, 16, near ? 15.7 : .6, h + 4, TOY_GLASS);
	if (on == On::WAITING_ROOM) {
		const Texture front =
			Stack({Windows({.pitch = 4, .v = 3, .height = 4, .sill = {}}), Door({7, 3, 6, {R::COMPANY, 3}, {}})});
		// On the far platform, where PARTS puts the waiting rooms, the walls end at y = 2.4 and
		// the roof at 2.9, so the edge stripe stays free.
		m.Box(4, y0 + .3, h, 12, y1 - 1, h + 9, (toy ? Paint(R::GOLD, 7, 3) : BRICK).With(front));
		m.Box(3.4, y0, h + 9, 12.6, y1 - .5, h + 10.4, Paint(R::COMPANY, 4), Paint(R::COMPANY, 5));
	}
	if (on == On::PILLARS) {
		for (const double x : {2.0, 8.0, 14.0}) m.Box(x, near ? 14 : 1.4, h, x + .6, near ? 14.6 : 2, 17, OWNER);
	}
	return m;
}

struct Platforms {
	RailKind kind;
	int platform, roof, glass;
};

constexpr Platforms PLATFORMS[] = {
	{RailKind::RAIL, SPR_RAIL_PLATFORM, SPR_RAIL_ROOF, SPR_RAIL_ROOF_GLASS},
	{RailKind::MONORAIL, SPR_MONORAIL_PLATFORM, SPR_MONORAIL_ROOF, SPR_MONORAIL_ROOF_GLASS},
	{RailKind::MAGLEV, SPR_MAGLEV_PLATFORM, SPR_MAGLEV_ROOF, SPR_MAGLEV_ROOF_GLASS},
};

const Group platforms("world platforms", [](Sheet &sheet) {
	struct Part {
		bool along_y, near;
		On on;
	};
	// The order gives the numbers and must stay: run.platform + 4 is the waiting room along x, + 6
	// the near pillars along y.
	constexpr Part PARTS[] = {{true, true, On::NOTHING}, {false, false, On::NOTHING}, {true, false, On::NOTHING},
		{false, true, On::NOTHING}, {false, false, On::WAITING_ROOM}, {true, false, On::WAITING_ROOM},
		{true, true, On::PILLARS}, {false, false, On::PILLARS}, {true, false, On::PILLARS}, {false, true, On::PILLARS}};
	for (const Platforms &run : PLATFORMS) {
		for (const bool toy : {false, true}) {
			int number = run.platform;
			for (const auto &[along_y, near, on] : PARTS) {
				const Model m = PlatformAlong(run.kind, near, on, toy);
				// The box of a near part begins at 11, before the platform itself at 12.6. Led
				// turns the plan to run along y, so the offset moves from y to x, and the far side
				// stays far.
				const double start = near ? 11 : 0;
				const Box3 box = along_y ? Box3{start, 0} : Box3{0, start};
				sheet.Put(
					toy ? SetFile::TOYLAND : SetFile::BASE, number++, Hung(along_y ? Led(m, Heading::SE) : m, box));
			}
		}
	}
});

/** One half of a roof over two tracks, rising from its pillars to the middle. */
Model RoofHalf(RailKind kind, bool near)
{
	Model m;
	constexpr int STEPS = 8;
	// Three profiles, here at t = .5: monorail 6, rail 7.8, maglev 2.75. Rail climbs steeply from
	// the eaves and flattens towards the ridge, maglev the other way round; monorail starts at 5
	// and gains just 2.
	const auto height = [=](double t) { // t from the pillars to the middle
		if (kind == RailKind::MONORAIL) return 5.0 + t * 2;
		return kind == RailKind::RAIL ? 11 * Sine(t * PI / 2) : 11 * t * t;
	};
	// large panes between ribs across the track, under a solid ridge and above solid eaves
	const Paint roof = (kind == RailKind::MAGLEV ? Paint(R::WHITE, 8) : Paint(R::COMPANY, 4.8)).With([](Sample &s) {
		// Panes must keep to the colours of R::SEA, for the roofs group finds the glass by them.
		// Another part of the roof in these colours would be cut out as well.
		if (s.Column() % 16 >= 2 && s.Row() >= 7 && s.Row() < 26) s.Put({R::SEA, 5, 0});
	});
	for (int i = 0; i < STEPS; i++) {
		const double a = static_cast<double>(i) / STEPS, b = static_cast<double>(i + 1) / STEPS;
		const double ya = near ? 16 - 16 * a : 16 * a, yb = near ? 16 - 16 * b : 16 * b;
		const std::vector<Point> corners = {
			{0, ya, height(a)}, {16, ya, height(a)}, {16, yb, height(b)}, {0, yb, height(b)}};
		// Texture rows go on from strip to strip, four in each, so that one pattern of 32 rows
		// covers the whole curve.
		const std::vector<Spread> spread = {{0, 32 * a}, {32, 32 * a}, {32, 32 * b}, {0, 32 * b}};
		m.AddTurned(near, corners, roof, spread);
	}
	m.Box(0, near ? 15.4 : 0, -1, 16, near ? 16 : .6, .4, Paint(R::COMPANY, 3.6));
	return m;
}

const Group roofs("world station roofs", [](Sheet &sheet) {
	const std::span<const uint8_t> panes = RampColours(R::SEA);
	// Colour 0 marks empty pixels and is kept out, whatever the ramp holds.
	const auto is_glass = [&](uint8_t entry) {
		return entry != 0 && std::find(panes.begin(), panes.end(), entry) != panes.end();
	};
	for (const Platforms &run : PLATFORMS) {
		int i = 0;
		for (const bool near : {false, true}) {
			for (const Heading way : {Heading::SW, Heading::SE}) {
				// Both pictures start as the same one, so they share size and pixel positions. A
				// pane then becomes 1 in the glass and 0 in the frame, and the other pixels become
				// 0 in the glass.
				Picture frame = Hung(Led(RoofHalf(run.kind, near), way), {}), glass = frame;
				for (size_t k = 0; k < frame.pixels.size(); k++) {
					const bool pane = is_glass(frame.pixels[k]);
					glass.pixels[k] = pane ? 1 : 0;
					if (pane) frame.pixels[k] = 0;
				}
				glass.x = glass.y = 0; // it hangs on the frame's top left corner
				// Stored without trimming, since cutting the frame could move the corner that the
				// glass hangs on.
				sheet.Put(SetFile::BASE, run.roof + i, frame);
				sheet.Put(SetFile::BASE, run.glass + i, glass);
				i++;
			}
		}
	}
});

// --- depots ----------------------------------------------------------------------------------------------------------

struct Shed {
	double x0, y0, x1, y1, height; ///< the gate lies at x1
	Paint wall, roof;
	double rise = 9; ///< 0: a flat roof
	// Read when rise is not 0; the width then sets the curve, and the size of rise no longer
	// counts.
	bool round = false;
	// Height of the opening. A shed no higher than this gets no wall above its gate.
	double gate = 11;
};

void AddRoof(Model &m, const Shed &s)
{
	// A rise of 0 is tested first and so wins over round.
	if (s.rise == 0) {
		m.Box(s.x0 - .3, s.y0 - .3, s.height, s.x1 + .3, s.y1 + .3, s.height + 2, s.roof,
			(s.roof - .2).With(Ribs(5, .8)));
	} else if (s.round) {
		const double half = (s.y1 - s.y0) / 2;
		m.Barrel(s.x0, s.x1 + .3, s.y0 + half, s.height, half, s.roof.With(Ribs(5, .8)), {.top = s.wall, .sides = 14},
			{0, 180});
	} else {
		m.Gable(s.x0, s.y0, s.x1, s.y1, s.height, s.rise, s.roof.With(Rows()), s.wall, Axis::X, .7);
	}
}

/** A white board around the gate stands above the roof: from behind it alone tells where the gate is. */
void AddGateBoard(Model &m, const Shed &s, double x)
{
	const Paint board(R::WHITE, 8);
	constexpr double ABOVE = 2, THICK = .5;
	const double half = (s.y1 - s.y0) / 2, middle = s.y0 + half;
	if (s.rise == 0) {
		// The flat roof is 2 thick, so the board starts on top of it and stands 4 higher: z from
		// 15 to 19 for a shed 13 high.
		m.Box(x - THICK, s.y0 - .3, s.height + 2, x + THICK, s.y1 + .3, s.height + 2 + 2 * ABOVE, board, board + .8);
		return;
	}
	// Two bars follow a gable, eight a round roof. For a gabled shed with y from 2.4 to 13.6,
	// height 13 and rise 9, the points in y and z are (2.4, 15), (8, 24) and (13.6, 15).
	const int parts = s.round ? 8 : 2;
	const auto at = [&](int i) {
		// A round board rises by 2.45 times the half width and ignores rise: 5.6 gives 13.7.
		const double angle = PI * i / parts, top = s.round ? half * 2.45 : s.rise;
		return Point{x, middle - half * Cosine(angle), s.height + ABOVE + top * Sine(angle)};
	};
	for (int i = 0; i < parts; i++) m.Bar(at(i), at(i + 1), THICK, board);
}

/** What is seen behind the vehicle: the far wall and the end of the shed, from inside. */
Model ShedRear(const Shed &s)
{
	Model m;
	const Paint inside = s.wall - 1.6;
	m.Add({{s.x1, s.y0, 0}, {s.x0, s.y0, 0}, {s.x0, s.y0, s.height}, {s.x1, s.y0, s.height}}, inside);
	return m.Add({{s.x0, s.y0, 0}, {s.x0, s.y1, 0}, {s.x0, s.y1, s.height}, {s.x0, s.y0, s.height}}, inside - .6);
}

/** The near wall, the roof and the frame of the gate. */
Model ShedFront(const Shed &s)
{
	Model m;
	const Paint brick = s.wall.With(Stack({Bricks(),
		Windows({.u = 4, .pitch = 8, .width = 3, .v = 5, .storey = 40, .height = 5, .floors = 1, .sill = {}})}));
	m.Wall({s.x1, s.y1}, {s.x0, s.y1}, 0, s.height, brick);
	constexpr double POST = 1.8;
	// The posts leave the gate open between them: 11.2 - 3.6 = 7.6 wide for a shed from 2.4 to
	// 13.6.
	m.Wall({s.x1, s.y0}, {s.x1, s.y0 + POST}, 0, s.height, s.wall);
	m.Wall({s.x1, s.y1 - POST}, {s.x1, s.y1}, 0, s.height, s.wall);
	// The steel shed is 9 high with a gate of 11, so a wall here would run from top to bottom; the
	// test leaves it out.
	if (s.height > s.gate) m.Wall({s.x1, s.y0 + POST}, {s.x1, s.y1 - POST}, s.gate, s.height, s.wall);
	AddRoof(m, s);
	AddGateBoard(m, s, s.x1);
	return m;
}

Model ClosedShed(const Shed &s)
{
	Model m;
	const Texture wall = Stack({Bricks(),
		Windows({.u = 4, .pitch = 8, .width = 3, .v = 5, .storey = 40, .height = 5, .floors = 1, .sill = {}})});
	m.Box(s.x0, s.y0, 0, s.x1, s.y1, s.height, s.wall.With(wall));
	AddRoof(m, s);
	// This shed is seen from behind, with its gate at the hidden end x0, so the board goes there
	// and not to x1.
	AddGateBoard(m, s, s.x0);
	return m;
}

/** Exits SE and SW in two parts, then the closed sides of NE and NW. */
void PutDepot(Sheet &sheet, SetFile file, int number, const Shed &shed, double first, double last, bool toy)
{
	Look look = {.ground_shadow = false};
	if (toy) look.outline = 2.2;
	const Model rear = ShedRear(shed), front = ShedFront(shed), closed = ClosedShed(shed);
	// Rear parts hang at first on both axes and front parts at last on the near side, which leaves
	// room for a vehicle between them. Turned to SE, last moves from y to x.
	sheet.Put(file, number, Hung(Led(rear, Heading::SE), {first, first}, look));
	sheet.Put(file, number + 1, Hung(Led(front, Heading::SE), {last, first}, look));
	sheet.Put(file, number + 2, Hung(rear, {first, first}, look));
	sheet.Put(file, number + 3, Hung(front, {first, last}, look));
	sheet.Put(file, number + 4, Hung(closed, {first, last}, look));
	sheet.Put(file, number + 5, Hung(Led(closed, Heading::SE), {last, first}, look));
}

const Group depots("world depots", [](Sheet &sheet) {
	const Paint owner(R::COMPANY, 4.6);
	const Shed brick = {1.6, 2.4, 14.4, 13.6, 13, BRICK, owner},
			   steel = {1.6, 2.4, 14.4, 13.6, 9, Paint(R::STEEL, 5), owner, 9, true};
	const Shed white = {1.6, 2.4, 14.4, 13.6, 13, Paint(R::WHITE, 7.6), owner, 0, false, 12};
	// Road and tram sheds reach from 1 to 15, so their boxes start at 0 and 15 where those of the
	// other sheds start at 2 and 13.
	const Shed garage = {1, 1, 15, 15, 14, BRICK + .4, owner, 0, false, 11},
			   tram = {1, 1, 15, 15, 13, BRICK - .6, owner, 10, true, 12};
	PutDepot(sheet, SetFile::BASE, SPR_RAIL_DEPOT, brick, 2, 13, false);
	PutDepot(sheet, SetFile::BASE, SPR_MONORAIL_DEPOT, steel, 2, 13, false);
	PutDepot(sheet, SetFile::BASE, SPR_MAGLEV_DEPOT, white, 2, 13, false);
	PutDepot(sheet, SetFile::BASE, SPR_ROAD_DEPOT, garage, 0, 15, false);
	PutDepot(sheet, SetFile::EXTRA, SPR_TRAM_DEPOT, tram, 0, 15, false);
	// Takes the shed by value, so the plan shared with the base set keeps its own wall.
	const auto toy = [](Shed shed, const Paint &wall) {
		shed.wall = wall;
		return shed;
	};
	PutDepot(sheet, SetFile::TOYLAND, SPR_RAIL_DEPOT, toy(brick, TOY_YELLOW), 2, 13, true);
	PutDepot(sheet, SetFile::TOYLAND, SPR_MONORAIL_DEPOT, toy(steel, TOY_BLUE), 2, 13, true);
	PutDepot(sheet, SetFile::TOYLAND, SPR_MAGLEV_DEPOT, toy(white, TOY_RED), 2, 13, true);
	PutDepot(sheet, SetFile::TOYLAND, SPR_ROAD_DEPOT, toy(garage, TOY_BLUE), 0, 15, true);
});

// --- road stops ------------------------------------------------------------------------------------------------------

struct Fixture {
	double x, y, width, depth; ///< the box inside the tile
};

/** In the order of the entrances NE, SE, SW, NW: a thin side, the back, the far side. */
constexpr Fixture BUS_BAYS[3][4] = {
	{{2, 0, 11, 1}, {0, 3, 1, 11}, {3, 15, 11, 1}, {15, 2, 1, 11}},
	{{13, 0, 3, 16}, {0, 0, 16, 3}, {0, 0, 3, 16}, {0, 13, 16, 3}},
	{{0, 13, 13, 3}, {13, 3, 3, 13}, {3, 0, 13, 3}, {0, 0, 3, 13}},
};
// The thin side and the far side change places against the bus bays: with the entrance at NE, the
// thin one is at y = 15 here and at y = 0 there. The backs are the same.
constexpr Fixture LORRY_BAYS[3][4] = {
	{{0, 15, 13, 1}, {15, 3, 1, 13}, {3, 0, 13, 1}, {0, 0, 1, 13}},
	{{13, 0, 3, 16}, {0, 0, 16, 3}, {0, 0, 3, 16}, {0, 13, 16, 3}},
	{{2, 0, 11, 1}, {0, 3, 1, 11}, {3, 15, 11, 1}, {15, 2, 1, 11}},
};

enum class Furniture { LOW_WALL, SHELTER, TICKETS, RAMP, LAMP_WALL };

Model Furnish(const Fixture &f, Furniture kind, bool toy)
{
	Model m;
	const double x1 = f.x + f.width, y1 = f.y + f.depth;
	const Paint base = toy ? Paint(R::GOLD, 7, 3) : PAVEMENT, wall(R::COMPANY, 4.4), roof(R::COMPANY, 5);
	switch (kind) {
		case Furniture::LOW_WALL: m.Box(f.x, f.y, 0, x1, y1, 4, wall, roof); break;
		case Furniture::LAMP_WALL:
			m.Box(f.x, f.y, 0, x1, y1, 4, wall, roof);
			m.Box(f.x, f.y, 4, f.x + .5, f.y + .5, 13, LEAD);
			m.Ball(f.x + .3, f.y + .3, 13, .6, Paint(R::GOLD, 9).Glowing(), 8, 4);
			break;
		case Furniture::SHELTER:
			m.Box(f.x, f.y, 0, x1, y1, 1, base - 1, base);
			m.Box(f.x + .6, f.y + .6, 1, x1 - .6, y1 - .6, 7, Paint(R::SEA, 4.4).With(Ribs(5, 1.2)));
			m.Box(f.x + .2, f.y + .2, 8, x1 - .2, y1 - .2, 9.4, wall, roof);
			break;
		case Furniture::TICKETS:
			m.Box(f.x, f.y, 0, x1, y1, 1, base - 1, base);
			m.Box(f.x + 1, f.y + .4, 1, x1 - 1, y1 - .4, 9,
				(toy ? base : BRICK).With(Windows({.pitch = 5, .width = 3, .v = 3, .height = 3, .sill = {}})), roof);
			break;
		case Furniture::RAMP:
			m.Box(f.x, f.y, 0, x1, y1, 3, Paint(R::GREY, 7), Paint(R::GREY, 9));
			// The upper box stands back from the low x and y sides, by 1 where the fixture is
			// longer than 4 and by 1.4 otherwise, and reaches the other two sides. On a fixture of
			// 8 by 2.2 it is still .8 deep.
			m.Box(f.x + (f.width > 4 ? 1 : 1.4), f.y + (f.depth > 4 ? 1 : 1.4), 3, x1, y1, 10,
				wall.With(Stack({Ribs(8, 1), Door({3, 5, 6, {R::GREY, 12}, {}})})), roof);
			break;
	}
	return m;
}

Surface Bays(bool lorries, bool toy)
{
	return [=](const Ground &g) {
		const bool line = std::abs(g.x - 8) < .4 || std::abs(g.y - 8) < .4;
		if (line && g.x > 3 && g.x < 13 && g.y > 3 && g.y < 13) return 203;
		// Toyland is asked first, so bus and lorry bays share one ground there.
		if (toy) return Woven(CARDBOARD, 3.4, g);
		return lorries ? Woven(CONCRETE, 3.4, g) : Woven(ASPHALT, 3, g);
	};
}

const Group road_stops("world road stops", [](Sheet &sheet) {
	for (const bool toy : {false, true}) {
		const SetFile file = toy ? SetFile::TOYLAND : SetFile::BASE;
		const auto put = [&](int first, const Fixture(&fixtures)[4], Furniture kind) {
			for (int i = 0; i < 4; i++)
				sheet.Put(file, first + i, Hung(Furnish(fixtures[i], kind, toy), {fixtures[i].x, fixtures[i].y}));
		};
		// Bays knows nothing of the entrance, so the four numbers of a row get the same ground.
		for (int i = 0; i < 4; i++) {
			sheet.Put(file, SPR_BUS_BAYS_GROUND + i, DrawTile(Bays(false, toy)));
			sheet.Put(file, SPR_LORRY_BAYS_GROUND + i, DrawTile(Bays(true, toy)));
		}
		put(SPR_BUS_BAYS_SIDE, BUS_BAYS[0], Furniture::LOW_WALL);
		put(SPR_BUS_BAYS_BACK, BUS_BAYS[1], Furniture::SHELTER);
		put(SPR_BUS_BAYS_FAR_SIDE, BUS_BAYS[2], Furniture::TICKETS);
		put(SPR_LORRY_BAYS_SIDE, LORRY_BAYS[0], Furniture::LOW_WALL);
		put(SPR_LORRY_BAYS_BACK, LORRY_BAYS[1], Furniture::RAMP);
		put(SPR_LORRY_BAYS_FAR_SIDE, LORRY_BAYS[2], Furniture::LAMP_WALL);
	}
	/** Beside a road: y front, y back, x back, x front. */
	constexpr Fixture BESIDE[] = {{13, 0, 3, 16}, {0, 0, 3, 16}, {0, 0, 16, 3}, {0, 13, 16, 3}};
	for (int i = 0; i < 4; i++) {
		const Fixture &f = BESIDE[i];
		const bool along_x = f.width > f.depth;
		const Fixture middle = along_x ? Fixture{4, f.y + .4, 8, 2.2} : Fixture{f.x + .4, 4, 2.2, 8};
		for (const bool lorries : {false, true}) {
			Model m;
			m.Box(f.x, f.y, 0, f.x + f.width, f.y + f.depth, 1, PAVEMENT - 1, PAVEMENT);
			m.Join(Furnish(middle, lorries ? Furniture::RAMP : Furniture::SHELTER, false));
			if (!lorries)
				m.Box(f.x + 1, f.y + 1, 1, f.x + 1.4, f.y + 1.4, 10, LEAD)
					.Box(f.x + .7, f.y + .7, 10, f.x + 1.7, f.y + 1.7, 13, Paint(R::GOLD, 7));
			sheet.Put(SetFile::EXTRA, (lorries ? SPR_LORRY_SHELTER : SPR_BUS_SHELTER) + i, Hung(m, {f.x, f.y}));
		}
	}
});

// --- waypoints -------------------------------------------------------------------------------------------------------

const Group waypoints("world waypoints", [](Sheet &sheet) {
	// Laid out like a pair of platforms: the rear is paving with a hut on the far side, the front
	// a fence with a sign on the near side. The front's box therefore starts at 11, as for near
	// platforms.
	Model rear, front;
	rear.Box(0, 0, 0, 16, 3.4, 2, PAVEMENT - 2, PAVEMENT);
	rear.Box(4, .4, 2, 11, 3, 14, BRICK.With(Stack({Bricks(), Band(6, 11, {R::STEEL, 1.2})})));
	rear.Hip(4, .4, 11, 3, 14, 6, Paint(R::COMPANY, 4.8).With(Rows()), .9);
	for (double x = 1; x < 16; x += 4.5) front.Box(x, 14.6, 0, x + .5, 15.1, 5, OWNER);
	front.Box(0, 14.7, 2.6, 16, 15, 3.8, OWNER);
	front.Box(5, 14.5, 3, 11, 14.9, 8,
		Paint(R::WHITE, 8.4).With(Dots([](int u, int v) { return v == 2 && u > 1 && u < 10; }, {R::COMPANY, 3})),
		OWNER);
	sheet.Put(SetFile::EXTRA, SPR_WAYPOINT, Hung(rear, {}));
	sheet.Put(SetFile::EXTRA, SPR_WAYPOINT + 1, Hung(front, {0, 11}));
	sheet.Put(SetFile::EXTRA, SPR_WAYPOINT + 2, Hung(Led(rear, Heading::SE), {}));
	sheet.Put(SetFile::EXTRA, SPR_WAYPOINT + 3, Hung(Led(front, Heading::SE), {11, 0}));
});

// --- at the water ----------------------------------------------------------------------------------------------------

/** A landing stage leads from the land at x = 0 to the water. */
Model Landing(bool toy)
{
	Model m;
	const Paint wood = toy ? TOY_YELLOW : Paint(R::WOOD, 5.2, 4), pile = toy ? TOY_RED : Paint(R::WOOD, 3, 3);
	// Piles start at z = -3, below the ground plane, and end at 8, level with the deck, which
	// covers their tops.
	for (const double x : {6.0, 11.0, 15.0}) {
		for (const double y : {5.2, 10.0}) m.Box(x, y, -3, x + .8, y + .8, 8, pile);
	}
	m.Box(0, 5, 6.4, 16, 11, 8, wood - 1, wood.With(Dim([](int u, int) { return u % 4 == 0; }, .7)));
	m.Box(1.4, 5.4, 8, 6, 9, 14, (toy ? Paint(R::BLUE, 5.2) : wood).With(Door({3, 3, 5, {R::GREY, 2}, {}})));
	m.Gable(1.4, 5.4, 6, 9, 14, 5, toy ? TOY_RED : TILE.With(Rows()), wood, Axis::X, .5);
	m.Box(8, 8.6, 8, 9.4, 10, 10.6, Paint(R::OAK, 5));
	return m.Box(9.8, 8.8, 8, 11, 10, 10, Paint(R::TILE, 5));
}

/** Boat sheds cover two tiles, over which roof and posts run on; the roof hides a ship. */
Model BoatShedHalf(bool north, const Paint &boards)
{
	constexpr double EAVES = .8, BARGE = EAVES * .6; ///< how far roofs stand over at the sides and at the ends
	Model m;
	const double from = north ? 0 : BARGE, to = north ? 16 - BARGE : 16;
	// Posts stand at .2 and 8 in both halves; one more at 15.2 closes the row. Over two tiles that
	// makes .2, 8, 16.2, 24 and 31.2.
	for (const double x : {.2, 8.0}) m.Box(x, 14.4, -2, x + .7, 15.1, 17, boards);
	if (!north) m.Box(15.2, 14.4, -2, 15.9, 15.1, 17, boards);
	m.Gable(from, 1, to, 15, 18, 8, Paint(R::COMPANY, 4.6).With(Ribs(4, .7)), boards, Axis::X, EAVES);
	// Boards hang from the eaves at 18 down to 13 and leave the side open below.
	return m.Wall({16, 15}, {0, 15}, 13, 18, boards.With(Planks()));
}

const Group docks("world docks", [](Sheet &sheet) {
	constexpr Heading WATER[] = {Heading::NE, Heading::SE, Heading::SW, Heading::NW};
	for (const bool toy : {false, true}) {
		const SetFile file = toy ? SetFile::TOYLAND : SetFile::BASE;
		for (int i = 0; i < 4; i++) {
			// The deck covers y from 5 to 11, so the box starts at 4 in y, or in x when the
			// landing is turned to SE or NW.
			const bool along_x = i % 2 == 0;
			sheet.Put(file, SPR_DOCK_LAND + i, Hung(Led(Landing(toy), WATER[i]), along_x ? Box3{0, 4} : Box3{4, 0}));
		}
		Model pier = Pier();
		if (toy) {
			// Recolours the finished model instead of building another: wood turns to R::GOLD,
			// whatever is not wood to R::FIRE.
			for (Face &face : pier.faces) face.paint.ramp = face.paint.ramp == R::WOOD ? R::GOLD : R::FIRE;
		}
		sheet.Put(file, SPR_DOCK_PIER, Hung(pier, {0, 4}));
		sheet.Put(file, SPR_DOCK_PIER + 1, Hung(Led(pier, Heading::SE), {4, 0}));
	}
	sheet.Put(SetFile::BASE, SPR_BUOY,
		Hung(Buoy().At(8, 8), {4, -1}, {.sampling = 4, .shadow = 16})); // players click the tile that it stands on

	const Paint boards(R::WOOD, 4.4, 4);
	Model end;
	end.Add({{16, 1, -2}, {0, 1, -2}, {0, 1, 18}, {16, 1, 18}}, (boards - 1).With(Planks()));
	for (const bool north : {false, true}) {
		const Model half = BoatShedHalf(north, boards);
		// north counts as 0 or 1 here: numbers 0 and 1 are the half that is not north, along x and
		// then y, 2 and 3 the north half, 4 and 5 the back wall.
		sheet.Put(SetFile::BASE, SPR_SHIP_DEPOT + 2 * north, Hung(half, {0, 15}));
		sheet.Put(SetFile::BASE, SPR_SHIP_DEPOT + 2 * north + 1, Hung(Led(half, Heading::SE), {15, 0}));
	}
	sheet.Put(SetFile::BASE, SPR_SHIP_DEPOT + 4, Hung(end, {}));
	sheet.Put(SetFile::BASE, SPR_SHIP_DEPOT + 5, Hung(Led(end, Heading::SE), {}));
});

enum class LockPart { MIDDLE, LOWER, UPPER };

/** One wall of a lock that rises to the south-west, with its leaf of the gate. */
Model LockWall(LockPart part, bool near, bool inland)
{
	Model m;
	const Paint wall = inland ? BRICK.With(Bricks()) : Paint(R::GREY, 8),
				top = inland ? Paint(R::GRASS, 4.6) : Paint(R::GREY, 10);
	// Both walls leave the channel from 1.4 to 14.6 free. Those of the middle part are 12 high,
	// those of the ends 4.
	const double y0 = near ? 14.6 : 0, y1 = near ? 16 : 1.4, height = part == LockPart::MIDDLE ? 12 : 4;
	m.Box(0, y0, -1, 16, y1, height, wall, top);
	if (part == LockPart::MIDDLE) return m;
	// Gates stand at the ends next to the middle part: the plan rises towards x = 16, so the lower
	// part has its gate at 14.6 and the upper one at .6. The lower leaf is 11 high, the upper 4.
	const double x = part == LockPart::LOWER ? 14.6 : .6, leaf = part == LockPart::LOWER ? 11 : 4;
	const Paint timber(R::WOOD, 4.6, 4);
	constexpr double OPEN = 3.4; // a ship fits between the leaves, which never move
	// The far leaf reaches from 1.4 to 4.8 and the near one from 11.2 to 14.6, which leaves 6.4
	// between them.
	m.Box(x, near ? 14.6 - OPEN : 1.4, -1, x + .8, near ? 14.6 : 1.4 + OPEN, leaf, timber.With(Planks()), timber + 1);
	return m.Box(x - .3, y0, 0, x + 1.1, y1, leaf + 2, wall, top);
}

const Group locks("world locks", [](Sheet &sheet) {
	constexpr Heading RISES[] = {Heading::SE, Heading::NE, Heading::SW, Heading::NW};
	for (const bool inland : {false, true}) {
		// Counts through the parts, then the sides, then the directions: 3 * 2 * 4 = 24 pictures
		// for each look. SPR_LOCK + 12 is the near wall of the lower part, rising to the
		// south-east.
		int number = inland ? SPR_LOCK_INLAND : SPR_LOCK;
		for (const LockPart part : {LockPart::MIDDLE, LockPart::LOWER, LockPart::UPPER}) {
			for (const bool near : {false, true}) {
				for (const Heading rise : RISES) {
					const bool along_x = rise == Heading::NE || rise == Heading::SW;
					// turned to the north-west, the near wall of the plan is still the near one
					const Box3 box = !near ? Box3{} : along_x ? Box3{0, 15} : Box3{15, 0};
					sheet.Put(SetFile::EXTRA, number++, Hung(Led(LockWall(part, near, inland), rise), box));
				}
			}
		}
	}
});

} // namespace

} // namespace art::world
