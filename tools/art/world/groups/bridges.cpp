/**
 * Bridges, aqueducts and tunnel entrances.
 *
 * Everything is built leading to the south-west, along +x, and then turned. A deck lies 3 pixels above the point that
 * it is hung on; its far half is drawn behind the vehicles, its near half before them. Structures use the ramp that the
 * game repaints for each type of bridge, what runs over them never does.
 */
#include "../houses.h"
#include "../textures.h"
#include "../toy_paints.h"
#include "boxes.h"

namespace art::world {

namespace {

enum class Way { RAIL, ROAD, MONORAIL, MAGLEV, WATER };

constexpr Way WAYS[] = {Way::RAIL, Way::ROAD, Way::MONORAIL, Way::MAGLEV};

constexpr double FAR_SIDE = 3, NEAR_SIDE = 13, DECK = 3; ///< the deck across its way, and its top

const Paint STRUCTURE(R::STEEL, 4.6);

/** What runs over a deck; u is across in half units, v along. */
Texture TopOf(Way way, bool toy)
{
	return [=](Sample &s) {
		const double off = s.u / 2 - 5, d = std::abs(off);
		const int along = Floor(s.v / 2);
		switch (way) {
			case Way::RAIL:
				if (d < 3 && Modulo(along, toy ? 4 : 2) < (toy ? 2 : 1))
					s.Put(toy ? Tone{R::AMBER, 2} : Tone{R::WOOD, 3});
				if (d >= 1.5 && d < (toy ? 2.5 : 2)) s.Put({R::GREY, toy ? 15. : 13.});
				break;
			case Way::ROAD:
				s.Put(toy ? Tone{R::SAND, 6} : Tone{R::GREY, 4});
				if (d >= 4) s.Put(toy ? Tone{R::BLUE, 4} : Tone{R::GREY, 10});
				if (d < .5 && Modulo(Floor(s.v / 4), 2) == 0) s.Put(toy ? Tone{R::BLUE, 4} : Tone{R::GREY, 13});
				break;
			case Way::MONORAIL:
				if (d < 1.5) s.Put(toy ? Tone{R::BLUE, 9} : Tone{R::GREY, off > .9 ? 7. : 11.});
				break;
			case Way::MAGLEV:
				if (d < 2.6) s.Put({R::GREY, d > 2 ? 14. : 12.});
				if (d < .7) s.Put(toy ? Tone{R::GOLD, 7} : Tone{R::BLUE, 5});
				break;
			default: s.Put({R::SEA, 4, 0}); break; // WithWater() fills it
		}
	};
}

// --- decks -----------------------------------------------------------------------------------------------------------

Model Slab(Way way, bool toy, const Paint &side, const Paint &top)
{
	Model m;
	m.Add({{0, FAR_SIDE, DECK}, {16, FAR_SIDE, DECK}, {16, NEAR_SIDE, DECK}, {0, NEAR_SIDE, DECK}},
		top.With(TopOf(way, toy)), {{0, 0}, {0, 32}, {20, 32}, {20, 0}});
	return m.Wall({16, NEAR_SIDE}, {0, NEAR_SIDE}, 0, DECK, side);
}

using Side = std::function<void(Model &m, double y)>; ///< one side of a bridge, standing at y

/** The far side with the deck, or the near side alone. */
void PutBacks(Sheet &sheet, SetFile file, int first, const std::vector<Way> &ways, bool toy, const Paint &side,
	const Paint &top, const Side &far)
{
	for (const Way way : ways) {
		Model m = Slab(way, toy, side, top);
		far(m, FAR_SIDE + .2);
		sheet.Put(file, first++, Hung(Led(m, Heading::SE), {}));
		sheet.Put(file, first++, Hung(m, {}));
	}
}

void PutFronts(Sheet &sheet, int first, const Side &near)
{
	Model m;
	near(m, NEAR_SIDE - .2);
	sheet.Put(SetFile::BASE, first, Hung(Led(m, Heading::SE), {12, 0}));
	sheet.Put(SetFile::BASE, first + 1, Hung(m, {0, 12}));
}

/** A leg 8 pixels high that can be stacked, below the near side at the south end of the tile. */
void PutPillars(Sheet &sheet, SetFile file, int y_number, int x_number, const std::function<void(Model &m)> &leg)
{
	Model m;
	leg(m);
	sheet.Put(file, y_number, Hung(Led(m, Heading::SE), {12, 0}));
	sheet.Put(file, x_number, Hung(m, {0, 12}));
}

// --- kinds of bridges ------------------------------------------------------------------------------------------------

/** A lattice side whose upper edge runs from one height to another. */
void Truss(Model &m, double y, double from, double to, double thick, const Paint &paint)
{
	const double low = DECK + 1;
	const auto top = [&](double x) { return DECK + from + (to - from) * x / 16; };
	for (int i = 0; i < 2; i++) {
		const double a = 8 * i, b = a + 8;
		m.Bar({a, y, low}, {a, y, top(a)}, thick, paint);
		m.Bar({a, y, i == 0 ? low : top(a)}, {b, y, i == 0 ? top(b) : low}, thick * .7, paint);
	}
	m.Bar({16, y, low}, {16, y, top(16)}, thick, paint);
	m.Bar({0, y, low}, {16, y, low}, thick * 1.1, paint);
	m.Bar({0, y, top(0)}, {16, y, top(16)}, thick * 1.1, paint);
}

enum class Cable { RISE, FALL, DIP };

void Cables(Model &m, double y, Cable cable)
{
	constexpr double TOP = 30, LOW = 6;
	const Paint tower(R::STEEL, 5.4);
	if (cable != Cable::FALL) m.Box(14.9, y - .5, 0, 16, y + .5, DECK + TOP, tower);
	if (cable != Cable::RISE) m.Box(0, y - .5, 0, 1.1, y + .5, DECK + TOP, tower);
	const auto height = [&](double x) {
		const double t = cable == Cable::RISE ? x / 16 : cable == Cable::FALL ? 1 - x / 16 : x / 8 - 1;
		return DECK + LOW + (TOP - LOW - 1) * t * t;
	};
	for (int i = 0; i < 8; i++) m.Bar({2. * i, y, height(2 * i)}, {2. * i + 2, y, height(2 * i + 2)}, .3, STRUCTURE);
	for (const double x : {4.0, 8.0, 12.0}) m.Bar({x, y, DECK}, {x, y, height(x)}, .12, STRUCTURE - 1);
	m.Box(0, y - .25, DECK + .6, 16, y + .25, DECK + 2.4, tower);
}

/** The ribs of a glass tube: over the whole track, or only their near half. */
void TubeRibs(Model &m, bool far)
{
	constexpr double HEIGHT = 19, HALF = 5.2;
	const auto at = [&](double x, double angle) {
		return Point{x, 8 - HALF * Cosine(angle), DECK + HEIGHT * Sine(angle)};
	};
	const double begin = far ? 0 : PI / 2, end = far ? PI / 2 : PI;
	constexpr int STEPS = 5;
	for (const double x : {0.0, 5.33, 10.67, 16.0}) {
		for (int i = 0; i < STEPS; i++) {
			const double a = begin + (end - begin) * i / STEPS, b = begin + (end - begin) * (i + 1) / STEPS;
			m.Bar(at(x, a), at(x, b), .26, STRUCTURE + 1);
		}
	}
	m.Bar(at(0, PI / 2), at(16, PI / 2), .26, STRUCTURE + 1);
	m.Bar(at(0, far ? 0 : PI), at(16, far ? 0 : PI), .4, STRUCTURE);
	if (!far) return;
	const Paint glass(R::SEA, 5.4, 3);
	for (int i = 0; i < STEPS; i++) {
		const double a = PI / 2 * i / STEPS, b = PI / 2 * (i + 1) / STEPS;
		m.Add({at(0, b), at(16, b), at(16, a), at(0, a)}, glass); // seen from inside
	}
}

void TimberRail(Model &m, double y)
{
	const Paint wood(R::WOOD, 5.4, 4);
	for (double x = 1; x < 16; x += 5) m.Bar({x, y, 1}, {x, y, DECK + 7}, .3, wood);
	for (const double z : {3.4, 6.4}) m.Bar({0, y, DECK + z}, {16, y, DECK + z}, .26, wood + .6);
}

void Parapet(Model &m, double y) { m.Box(0, y - .4, 0, 16, y + .4, DECK + 4, STRUCTURE, STRUCTURE + .8); }

void Leg(Model &m, double width, const Paint &paint)
{
	m.Box(16 - width, 12.4 - width / 2, -8, 16, 12.4 + width / 2, 0, paint);
}

void DrawBridges(Sheet &sheet, SetFile file, bool toy)
{
	const std::vector<Way> all(std::begin(WAYS), std::end(WAYS));
	const Paint asphalt(R::GREY, 7, 2);
	const auto backs = [&](int first, const Side &far) {
		PutBacks(sheet, file, first, all, toy, STRUCTURE - .6, asphalt, far);
	};
	constexpr Cable CABLES[] = {Cable::RISE, Cable::FALL, Cable::DIP};
	for (int i = 0; i < 3; i++)
		backs(SPR_BRIDGE_SUSPENSION_BACK + 8 * i, [=](Model &m, double y) { Cables(m, y, CABLES[i]); });
	backs(SPR_BRIDGE_CANTILEVER_BACK, [](Model &m, double y) { Truss(m, y, 5, 16, .42, STRUCTURE); });
	backs(SPR_BRIDGE_CANTILEVER_BACK + 8, [](Model &m, double y) { Truss(m, y, 16, 5, .42, STRUCTURE); });
	backs(SPR_BRIDGE_GIRDER_BACK, [](Model &m, double y) { Truss(m, y, 12, 12, .3, STRUCTURE); });
	backs(SPR_BRIDGE_TUBE_BACK, [](Model &m, double) { TubeRibs(m, true); });
	backs(SPR_BRIDGE_BEAM_BACK, Parapet);
	const Paint planks = Paint(R::OAK, 3.6, 2), timber(R::WOOD, 4.4, 4);
	PutBacks(sheet, file, SPR_BRIDGE_WOOD_BACK, {Way::RAIL}, toy, timber, planks, TimberRail);
	PutBacks(sheet, file, SPR_BRIDGE_WOOD_BACK_BEAM, {Way::MONORAIL, Way::MAGLEV}, toy, timber, planks, TimberRail);
	for (const Heading way : {Heading::SE, Heading::SW}) { // planks as a road
		Model m;
		const Texture boards = [](Sample &s) {
			if (Floor(s.v / 2) % 2 == 0) s.shade -= 1;
			if (std::abs(s.u / 2 - 5) > 4.4) s.Put({R::WOOD, 3});
		};
		m.Add({{0, FAR_SIDE, DECK}, {16, FAR_SIDE, DECK}, {16, NEAR_SIDE, DECK}, {0, NEAR_SIDE, DECK}},
			Paint(R::OAK, 4.6, 2).With(boards), {{0, 0}, {0, 32}, {20, 32}, {20, 0}});
		m.Wall({16, NEAR_SIDE}, {0, NEAR_SIDE}, 0, DECK, timber);
		TimberRail(m, FAR_SIDE + .2);
		sheet.Put(file, SPR_BRIDGE_WOOD_BACK_ROAD + (way == Heading::SW), Hung(Led(m, way), {}));
	}
}

const Group bridges("world bridges", [](Sheet &sheet) {
	DrawBridges(sheet, SetFile::BASE, false);
	constexpr Cable CABLES[] = {Cable::RISE, Cable::FALL, Cable::DIP};
	for (int i = 0; i < 3; i++) {
		PutFronts(sheet, SPR_BRIDGE_SUSPENSION_FRONT + 2 * i, [=](Model &m, double y) { Cables(m, y, CABLES[i]); });
	}
	PutFronts(sheet, SPR_BRIDGE_CANTILEVER_FRONT, [](Model &m, double y) { Truss(m, y, 5, 16, .42, STRUCTURE); });
	PutFronts(sheet, SPR_BRIDGE_CANTILEVER_FRONT + 2, [](Model &m, double y) { Truss(m, y, 16, 5, .42, STRUCTURE); });
	PutFronts(sheet, SPR_BRIDGE_GIRDER_FRONT, [](Model &m, double y) { Truss(m, y, 12, 12, .3, STRUCTURE); });
	PutFronts(sheet, SPR_BRIDGE_TUBE_FRONT, [](Model &m, double) { TubeRibs(m, false); });
	PutFronts(sheet, SPR_BRIDGE_WOOD_FRONT, TimberRail);
	PutFronts(sheet, SPR_BRIDGE_BEAM_FRONT, Parapet);

	const auto pillars = [&](int first, const std::function<void(Model & m)> &leg) {
		PutPillars(sheet, SetFile::BASE, first, first + 1, leg);
	};
	pillars(SPR_BRIDGE_SUSPENSION_PILLAR, [](Model &m) { Leg(m, 2.6, STRUCTURE); });
	pillars(SPR_BRIDGE_GIRDER_PILLAR, [](Model &m) {
		for (const double y : {11.6, 13.2}) m.Bar({15.4, y, -8}, {15.4, y, 0}, .3, STRUCTURE);
		m.Bar({15.4, 11.6, -8}, {15.4, 13.2, 0}, .18, STRUCTURE);
		m.Bar({15.4, 11.6, -.4}, {15.4, 13.2, -.4}, .2, STRUCTURE);
	});
	pillars(SPR_BRIDGE_TUBE_PILLAR, [](Model &m) { m.Cylinder(15, 12.4, -8, 0, .9, STRUCTURE, {.sides = 12}); });
	pillars(SPR_BRIDGE_WOOD_PILLAR, [](Model &m) {
		const Paint wood(R::WOOD, 5, 4);
		for (const double y : {11.4, 13.4}) m.Bar({15.4, y, -8}, {15.4, y, 0}, .3, wood);
		m.Bar({15.4, 11.4, -8}, {15.4, 13.4, 0}, .2, wood);
		m.Bar({15.4, 13.4, -8}, {15.4, 11.4, 0}, .2, wood);
	});
	pillars(SPR_BRIDGE_BEAM_PILLAR, [](Model &m) { Leg(m, 1.8, STRUCTURE); });
	sheet.Put(SetFile::BASE, SPR_BRIDGE_NO_PILLAR, Picture(1, 1));
});

const Group toy_bridges("world bridges toyland", [](Sheet &sheet) { DrawBridges(sheet, SetFile::TOYLAND, true); });

// --- ramps -----------------------------------------------------------------------------------------------------------

/** Carries a way from the ground up to the deck, or level over a slope that falls below it. */
Model Ramp(Way way, bool level, bool toy, const Paint &wall)
{
	Model m;
	const double begin = level ? LEVEL : 0, end = LEVEL; // height of the way at x = 0 and 16
	const double ground = level ? LEVEL : 0;             // of the land at x = 0; it is 0 at 16
	const Paint stones = wall.With(Stones());
	m.Add({{0, FAR_SIDE, begin}, {16, FAR_SIDE, end}, {16, NEAR_SIDE, end}, {0, NEAR_SIDE, begin}},
		Paint(R::GREY, 7, 2).With(TopOf(way, toy)), {{0, 0}, {0, 32}, {20, 32}, {20, 0}});
	m.Wall({16, NEAR_SIDE}, {0, NEAR_SIDE}, {0, ground}, {end, begin}, stones);
	m.Wall({0, FAR_SIDE}, {16, FAR_SIDE}, {ground, 0}, {begin, end}, stones);
	m.Wall({16, FAR_SIDE}, {16, NEAR_SIDE}, 0, end, stones);
	for (const double y : {FAR_SIDE, NEAR_SIDE - .7}) { // low parapets
		m.Wall({16, y + .7}, {0, y + .7}, {end, begin}, {end + 3, begin + 3}, wall);
		m.Wall({0, y}, {16, y}, {begin, end}, {begin + 3, end + 3}, wall);
		m.Add({{0, y, begin + 3}, {16, y, end + 3}, {16, y + .7, end + 3}, {0, y + .7, begin + 3}}, wall + .8);
		m.Wall({16, y}, {16, y + .7}, end, end + 3, wall);
	}
	return m;
}

constexpr Heading LEADS[] = {Heading::SW, Heading::SE, Heading::NE, Heading::NW};

const Group ramps("world bridge ramps", [](Sheet &sheet) {
	for (const bool toy : {false, true}) {
		int number = SPR_BRIDGE_HEADS;
		for (const Way way : WAYS) {
			for (const bool level : {true, false}) {
				const Model ramp = Ramp(way, level, toy, STRUCTURE);
				for (const Heading lead : LEADS)
					sheet.Put(toy ? SetFile::TOYLAND : SetFile::BASE, number++, Hung(Led(ramp, lead), {}));
			}
		}
	}
});

/** Water at a height in the colours and swells of the canals that it joins. */
Picture WithWater(Picture picture, int height)
{
	const std::span<const uint8_t> marks = RampColours(R::SEA);
	const Surface water = Sea();
	for (int row = 0; row < picture.height; row++) {
		for (int column = 0; column < picture.width; column++) {
			if (std::ranges::find(marks, picture.At(column, row)) == marks.end()) continue;
			picture.Set(column, row, static_cast<uint8_t>(water({row + picture.y + height, column + picture.x})));
		}
	}
	return picture;
}

const Group aqueducts("world aqueducts", [](Sheet &sheet) {
	const Paint stone = STONE - .6;
	const Model ramp = Ramp(Way::WATER, true, false, stone);
	for (int i = 0; i < 4; i++)
		sheet.Put(SetFile::EXTRA, SPR_AQUEDUCT_HEAD + i, WithWater(Hung(Led(ramp, LEADS[i]), {}), LEVEL));
	Model deck = Slab(Way::WATER, false, stone.With(Stones()), stone);
	for (const double y : {FAR_SIDE, NEAR_SIDE - .8}) deck.Box(0, y, 0, 16, y + .8, DECK + 3, stone, stone + .8);
	constexpr int TOP = static_cast<int>(DECK);
	sheet.Put(SetFile::EXTRA, SPR_AQUEDUCT_DECK, WithWater(Hung(deck, {}), TOP));
	sheet.Put(SetFile::EXTRA, SPR_AQUEDUCT_DECK + 1, WithWater(Hung(Led(deck, Heading::SE), {}), TOP));
	PutPillars(sheet, SetFile::EXTRA, SPR_AQUEDUCT_PILLAR + 1, SPR_AQUEDUCT_PILLAR,
		[&](Model &m) { Leg(m, 2.4, stone.With(Stones())); });
});

// --- tunnels ---------------------------------------------------------------------------------------------------------

/** Paint for land, which is covered afterwards. */
const Paint LAND(R::LIME, 4, 0);

/** Land over a tunnel lies in the light of the slope into which it leads, or its edges would show. */
Picture WithLand(Picture picture, const Surface &surface, int slope)
{
	const std::span<const uint8_t> marks = RampColours(R::LIME);
	double light = 0;
	PatchOf(slope).Paint([&light](const Ground &g) {
		light = g.light;
		return 0;
	});
	for (int row = 0; row < picture.height; row++) {
		for (int column = 0; column < picture.width; column++) {
			if (std::ranges::find(marks, picture.At(column, row)) == marks.end()) continue;
			const Ground g = {.row = row + picture.y, .column = column + picture.x, .light = light};
			picture.Set(column, row, static_cast<uint8_t>(surface(g)));
		}
	}
	return picture;
}

constexpr double PORTAL = 9, ARCH = 14; ///< where the arch stands, and its height

/** The cutting with the way that runs in, and the dark opening. Leads SW, where the land rises. */
Model Cutting(Way way, bool toy)
{
	Model m;
	m.Add({{-.2, 4, 0}, {PORTAL, 4, 0}, {PORTAL, 12, 0}, {-.2, 12, 0}}, Paint(R::GREY, 6, 2).With(TopOf(way, toy)),
		{{2, 0}, {2, 18}, {18, 18}, {18, 0}});
	// both sides of the cutting, whichever is seen
	for (const double y : {4.0, 12.0}) {
		const Paint side = STONE - 1.6;
		const std::vector<Point> corners = {{0, y, 0}, {PORTAL, y, 0}, {PORTAL, y, LEVEL * PORTAL / 16}};
		m.Add(corners, side).AddTurned(true, corners, side);
	}
	const std::vector<Point> dark = {{PORTAL, 4, 0}, {PORTAL, 12, 0}, {PORTAL, 12, ARCH - 2}, {PORTAL, 4, ARCH - 2}};
	return m.Add(dark, Paint(R::GREY, 0, 0)).AddTurned(true, dark, Paint(R::GREY, 0, 0));
}

/** The arch, and the land over the tunnel, which hides what has driven in. */
Model Portal(bool toy)
{
	Model m;
	const Paint stone = toy ? TOY_RED : STONE, crown = toy ? Paint(R::GOLD, 7, 3) : STONE + .8;
	constexpr double A = PORTAL, B = PORTAL + 1.2, END = LEVEL; // the land reaches the tile's end at one level
	constexpr double FOOT = LEVEL * A / 16;                     // on the slope: what lies deeper would show before it
	m.Box(A, 2.6, FOOT, B, 4.2, ARCH, stone.With(Stones()), crown);
	m.Box(A, 11.8, FOOT, B, 13.4, ARCH, stone.With(Stones()), crown);
	m.Box(A, 2.6, ARCH - 2.6, B, 13.4, ARCH, stone, crown);
	for (const double y : {4.2, 10.6}) m.Box(A + .1, y, ARCH - 4.4, B - .1, y + 1.2, ARCH - 2.6, stone);
	m.Add({{B, 3, ARCH - .6}, {16, 3, END}, {16, 13, END}, {B, 13, ARCH - .6}}, LAND);
	for (const double y : {3.0, 13.0}) { // banks down to the slope
		const double out = y < 8 ? y - 2 : y + 2;
		const std::vector<Point> bank = {{B, out, LEVEL * B / 16}, {16, out, END}, {16, y, END}, {B, y, ARCH - .6}};
		m.Add(bank, LAND).AddTurned(true, bank, LAND);
	}
	return m;
}

struct Land {
	SetFile file;
	Surface surface;
	bool toy = false, covered = false; ///< covered land has its own numbers
};

constexpr int TUNNELS[2][4] = {{SPR_TUNNEL_RAIL, SPR_TUNNEL_MONORAIL, SPR_TUNNEL_MAGLEV, SPR_TUNNEL_ROAD},
	{SPR_TUNNEL_RAIL_SNOW, SPR_TUNNEL_MONORAIL_SNOW, SPR_TUNNEL_MAGLEV_SNOW, SPR_TUNNEL_ROAD_SNOW}};

void DrawTunnels(Sheet &sheet, const Land &land)
{
	constexpr Way TUNNEL_WAYS[] = {Way::RAIL, Way::MONORAIL, Way::MAGLEV, Way::ROAD};
	constexpr Heading ENTRANCES[] = {Heading::NE, Heading::SE, Heading::SW, Heading::NW};
	constexpr Frame FRAME = {-31, -24, 33, 32};
	constexpr Look LOOK = {.sampling = 2, .ground_shadow = false, .outline = 0};
	for (int kind = 0; kind < 4; kind++) {
		const Model cutting = Cutting(TUNNEL_WAYS[kind], land.toy), portal = Portal(land.toy);
		for (int i = 0; i < 4; i++) {
			const int number = TUNNELS[land.covered][kind] + 2 * i;
			const Picture ground = DrawTile(land.surface, RAMPS[i]);
			Picture rear = ground;
			// the cutting lies inside the tile's outline
			const Picture inside = Render(Led(cutting, ENTRANCES[i]), FRAME, LOOK);
			rear.PutAligned(inside);
			for (size_t k = 0; k < rear.pixels.size(); k++) {
				if (ground.pixels[k] == 0) rear.pixels[k] = 0;
			}
			sheet.Put(land.file, number, rear);
			const Picture front = WithLand(Render(Led(portal, ENTRANCES[i]), FRAME, LOOK), land.surface, RAMPS[i]);
			sheet.Put(land.file, number + 1, Trimmed(Moved(front, 0, -30))); // hung on the tile's south corner
		}
	}
}

const Group tunnels("world tunnels", [](Sheet &sheet) {
	for (const Climate climate : CLIMATES) {
		DrawTunnels(sheet, {FileOf(climate), Meadow(climate), climate == Climate::TOYLAND});
	}
	DrawTunnels(sheet, {SetFile::BASE, Covered(SNOW, 5, 3, Nothing), false, true});
	DrawTunnels(sheet, {SetFile::TROPIC, Covered(DESERT, 4, 3, Nothing), false, true});
});

} // namespace

} // namespace art::world
