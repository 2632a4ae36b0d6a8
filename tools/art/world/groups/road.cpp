/** Roads, level crossings, tram tracks and what stands beside them. */
#include "../houses.h"
#include "../lines.h"
#include "../textures.h"
#include "../trees.h"
#include "tiles.h"

namespace art::world {

namespace {

struct RoadPart {
	Arms arms;
	int slope = 0;
};

constexpr Arms ALONG_X = ARM_NE | ARM_SW, ALONG_Y = ARM_NW | ARM_SE, ALL = ALONG_X | ALONG_Y;

/** The 19 pictures of every kind of road. */
constexpr RoadPart ROAD_PARTS[] = {
	{ALONG_Y},
	{ALONG_X},
	{ALL},
	{ALONG_Y | ARM_NE},
	{ALONG_X | ARM_NW},
	{ALONG_Y | ARM_SW},
	{ALONG_X | ARM_SE}, // without SW, SE, NE, NW
	{ARM_NW | ARM_SW},
	{ARM_NW | ARM_NE},
	{ARM_SE | ARM_NE},
	{ARM_SW | ARM_SE},
	{ALONG_X, RAMP_NE},
	{ALONG_Y, RAMP_SE},
	{ALONG_X, RAMP_SW},
	{ALONG_Y, RAMP_NW},
	{ARM_NE},
	{ARM_SE},
	{ARM_SW},
	{ARM_NW},
};

// Numbers follow the order of ROAD_PARTS from first on, so that order must stay: the first ramp,
// at index 11, becomes first + 11. The surface is built from the arms of each part and then laid
// on its slope.
template <typename SurfaceOfArms>
void PutRoads(Sheet &sheet, SetFile file, int first, SurfaceOfArms surface)
{
	for (const RoadPart &part : ROAD_PARTS) sheet.Put(file, first++, DrawTile(surface(part.arms), part.slope));
}

// Defined above the groups, whose lambdas read both as globals: within a file, such globals are
// initialised in the order of their definitions.
const Surface SNOW_COVER = Covered(SNOW, 5.0, 3, Nothing), DESERT_COVER = Covered(DESERT, 4.0, 3, Nothing);

const Group roads("world roads", [](Sheet &sheet) {
	for (const Climate climate : CLIMATES) {
		PutRoads(
			sheet, FileOf(climate), SPR_ROAD_GRASS, [=](Arms arms) { return Road(arms, climate, Meadow(climate)); });
	}
	for (const Climate climate : {Climate::TEMPERATE, Climate::TOYLAND}) {
		PutRoads(sheet, FileOf(climate), SPR_ROAD_PAVED, [=](Arms arms) { return Street(arms, climate); });
	}
	PutRoads(sheet, SetFile::BASE, SPR_ROAD_SNOW, [](Arms arms) { return Road(arms, Climate::ARCTIC, SNOW_COVER); });
	PutRoads(
		sheet, SetFile::TROPIC, SPR_ROAD_SNOW, [](Arms arms) { return Road(arms, Climate::TROPIC, DESERT_COVER); });
});

// --- level crossings -------------------------------------------------------------------------------------------------

Surface CrossingOf(int kind, Climate climate, const Surface &road, Run track)
{
	// Kind 0 has a surface made for crossings. The others take an ordinary track laid on the road
	// and cut the roadway free again below.
	if (kind == 0) return Crossing(climate, road, track);
	const bool toy = climate == Climate::TOYLAND;
	const Surface rails = kind == 1 ? Beam({track}, road, toy) : Guideway({track}, road, toy);
	return [=](const Ground &g) { // set into the asphalt: no feet and no shadow on the roadway
		const auto [way, off] = TrackPlace(g, track);
		// Within 5 units of the tile's middle, road covers what lies beside the track: at off = 2
		// a beam has already given way to road (2 >= 1.5), while a guideway still shows (2 < 2.6).
		// Nearer the tile's edges the track's surface stays whole.
		return std::abs(way - 8) < 5 && std::abs(off) >= (kind == 1 ? 1.5 : 2.6) ? road(g) : rails(g);
	};
}

Picture WithBarriers(Picture ground, bool road_along_x, bool closed)
{
	// The cut starts 13 rows above the ground picture, to make room for the barriers, and has the
	// size of their view: 31 + 33 = 64 wide and 13 + 31 = 44 high. Both must change together.
	Picture p = Part(ground, 0, -13, 64, 44);
	p.PutAligned(Render(Barriers(closed, road_along_x ? Axis::X : Axis::Y), {-31, -13, 33, 31},
		{.sampling = 2, .ground_shadow = false}));
	return p;
}

/** Four pictures: the road along y and along x, open, then barred. */
void PutCrossings(
	Sheet &sheet, SetFile file, int first, int kind, Climate climate, const std::function<Surface(Arms)> &road)
{
	for (const bool closed : {false, true}) {
		for (const bool along_x : {false, true}) {
			const Surface surface = road(along_x ? ALONG_X : ALONG_Y);
			const Picture ground = DrawTile(CrossingOf(kind, climate, surface, along_x ? Run::Y : Run::X));
			sheet.Put(file, first++, WithBarriers(ground, along_x, closed));
		}
	}
}

const Group crossings("world crossings", [](Sheet &sheet) {
	constexpr int GRASS[] = {SPR_CROSSING_RAIL_GRASS, SPR_CROSSING_MONORAIL_GRASS, SPR_CROSSING_MAGLEV_GRASS};
	constexpr int PAVED[] = {SPR_CROSSING_RAIL_PAVED, SPR_CROSSING_MONORAIL_PAVED, SPR_CROSSING_MAGLEV_PAVED};
	constexpr int SNOWY[] = {SPR_CROSSING_RAIL_SNOW, SPR_CROSSING_MONORAIL_SNOW, SPR_CROSSING_MAGLEV_SNOW};
	// kind picks the number from the three arrays and also the track in CrossingOf, so the arrays
	// must keep the order rail, monorail, maglev.
	for (int kind = 0; kind < 3; kind++) {
		for (const Climate climate : CLIMATES) {
			PutCrossings(sheet, FileOf(climate), GRASS[kind], kind, climate,
				[=](Arms arms) { return Road(arms, climate, Meadow(climate)); });
			PutCrossings(
				sheet, FileOf(climate), PAVED[kind], kind, climate, [=](Arms arms) { return Street(arms, climate); });
		}
		PutCrossings(sheet, SetFile::BASE, SNOWY[kind], kind, Climate::ARCTIC,
			[](Arms arms) { return Road(arms, Climate::ARCTIC, SNOW_COVER); });
		PutCrossings(sheet, SetFile::TROPIC, SNOWY[kind], kind, Climate::TROPIC,
			[](Arms arms) { return Road(arms, Climate::TROPIC, DESERT_COVER); });
	}
});

// --- trams -----------------------------------------------------------------------------------------------------------

/** Distance from the nearest middle line of a tram's way; bends are round. */
double TramOffset(const Ground &g, Arms arms)
{
	const double cx = g.x < 8 ? 0 : 16, cy = g.y < 8 ? 0 : 16;
	const auto has = [=](Arms a) { return (arms & a) == a; };
	double off = 99;
	// Keeps the distance of the smallest size, with its sign. With all four arms, at x = y = 4,
	// both straight lines are 4 away and the bend is 5.7 - 8 = -2.3, so the bend wins.
	const auto near = [&](double d) { off = std::abs(d) < std::abs(off) ? d : off; };
	const int count = ((arms & ARM_NW) != 0) + ((arms & ARM_SW) != 0) + ((arms & ARM_SE) != 0) + ((arms & ARM_NE) != 0);
	if (has(ALONG_X)) near(g.y - 8);
	if (has(ALONG_Y)) near(g.x - 8);
	// A lone arm ends in the middle of the tile: its line counts just in the half where the arm
	// lies, x < 8 for NE.
	if (count == 1) {
		if ((arms == ARM_NE && g.x < 8) || (arms == ARM_SW && g.x >= 8)) near(g.y - 8);
		if ((arms == ARM_NW && g.y < 8) || (arms == ARM_SE && g.y >= 8)) near(g.x - 8);
	}
	const Arms to_x = cx == 0 ? ARM_NE : ARM_SW, to_y = cy == 0 ? ARM_NW : ARM_SE;
	// A bend is a quarter circle of radius 8 round the nearest corner. It meets both edges at
	// their middles, where straight lines end too, and needs both arms beside that corner.
	if (has(to_x | to_y)) near(Length(g.x - cx, g.y - cy) - 8);
	return off;
}

/** Two lines of rails, one for each direction, flush with the road or on a strip of ballast. */
Surface TramTrack(Arms arms, bool alone)
{
	return [=](const Ground &g) {
		const double off = std::abs(TramOffset(g, arms));
		const double track = std::abs(off - 2.5); // the middles of both lines lie 2.5 units from the road's
		// A line has a rail on either side of its middle at 2.5: one about 1.1 to 1.6 units from
		// the road's middle, the other 3.4 to 3.9. At off = 1.5, |1.5 - 2.5| = 1 hits a rail.
		if (track >= 0.9 && track < 1.4) return alone ? 22 : 20;
		// In a road, the space beside the rails stays empty so that the road can show; alone,
		// ballast fills it up to 5 units from the middle.
		if (!alone || off >= 5) return 0;
		return Woven(CONCRETE, 2.2 + g.light * 2, g);
	};
}

/** Poles and wires stand at the far or the near side of a road. */
void AddPole(Model &m, double x, double y, double ox, double oy)
{
	const Paint steel(R::STEEL, 3.2, 3);
	m.Bar({x, y, 0}, {x, y, 14}, .26, steel);
	m.Bar({x, y, 13}, {x + ox, y + oy, 13.4}, .12, steel);
}

// Draws one side's wire and, unless poles is false, its poles. NO_ARMS gives an empty model, which
// the row of far poles uses for the piece that is not shown.
Picture TramWires(Arms arms, bool far, int slope = 0, bool poles = true)
{
	const Corners corners = CornersOfSlope(slope);
	const Paint wire(R::GREY, 2, 1);
	Model m;
	if (poles) {
		// the far poles stand at the NW and NE edges, the near ones opposite
		if ((arms & ALONG_X) != 0) AddPole(m, 8, far ? 1.6 : 14.4, 0, far ? 4 : -4);
		// One arm along an axis is enough for a pole, so bends and junctions get two. The offset
		// of 4 brings its tip to 1.6 + 4 = 5.6 or 14.4 - 4 = 10.4, within .1 of the wire.
		if ((arms & ALONG_Y) != 0) AddPole(m, far ? 1.6 : 14.4, 8, far ? 4 : -4, 0);
	}
	// The wires hang over the middles of the two lines in TramTrack, 8 - 2.5 and 8 + 2.5.
	const double line = far ? 5.5 : 10.5;
	const auto hang = [&](Point a, Point b) { m.Bar(a, b, .1, wire); };
	if ((arms & ARM_NE) != 0) hang({0, line, 13}, {8, line, 13});
	if ((arms & ARM_SW) != 0) hang({8, line, 13}, {16, line, 13});
	if ((arms & ARM_NW) != 0) hang({line, 0, 13}, {line, 8, 13});
	if ((arms & ARM_SE) != 0) hang({line, 8, 13}, {line, 16, 13});
	// Everything is built on flat ground and raised afterwards by the ground's height at each
	// point, so poles stand on a ramp and wires follow it.
	m = m.Mapped([&](const Point &p) { return Point{p.x, p.y, p.z + HeightAt(corners, p.x, p.y)}; });
	return Trimmed(Render(m, {-31, -30, 33, 31}, {.sampling = 2, .ground_shadow = false, .outline = 0}));
}

const Group trams("world trams", [](Sheet &sheet) {
	PutRoads(sheet, SetFile::EXTRA, SPR_TRAM_IN_ROAD, [](Arms arms) { return TramTrack(arms, false); });
	PutRoads(sheet, SetFile::EXTRA, SPR_TRAM_ALONE, [](Arms arms) { return TramTrack(arms, true); });
	constexpr RoadPart ON_BRIDGES[] = {
		{ALONG_Y}, {ALONG_X}, {ALONG_X, RAMP_NE}, {ALONG_Y, RAMP_SE}, {ALONG_X, RAMP_SW}, {ALONG_Y, RAMP_NW}};
	for (int i = 0; i < 6; i++) {
		const RoadPart &part = ON_BRIDGES[i];
		sheet.Put(SetFile::EXTRA, SPR_TRAM_BRIDGE + i, DrawTile(TramTrack(part.arms, true), part.slope));
	}
	for (int i = 0; i < 4; i++) { // in the road, then alone; the tunnel leads SE, then SW
		const bool along_y = i % 2 == 0;
		const Surface track = TramTrack(along_y ? ALONG_Y : ALONG_X, i >= 2);
		// The track stops at 9, just past the middle, and the rest of the tile stays empty. With i
		// = 2 it runs along y and lies alone.
		sheet.Put(SetFile::EXTRA, SPR_TRAM_TUNNEL + i,
			DrawTile([=](const Ground &g) { return (along_y ? g.y : g.x) < 9 ? track(g) : 0; }));
	}

	// far poles hold one number more, for a piece that is never shown
	constexpr Arms NEVER = NO_ARMS;
	// After NEVER at index 7 the rows of poles and wires differ by one: ARM_NW | ARM_SW is
	// SPR_TRAM_POLES + 8 but SPR_TRAM_WIRE + 7. Two of the pieces with three arms also stand in
	// another order than in ROAD_PARTS.
	constexpr Arms FAR[] = {ALONG_Y, ALONG_X, ALL, ALONG_Y | ARM_NE, ALONG_X | ARM_NW, ALONG_X | ARM_SE,
		ALONG_Y | ARM_SW, NEVER, ARM_NW | ARM_SW, ARM_NW | ARM_NE, ARM_SE | ARM_NE, ARM_SW | ARM_SE};
	int number = SPR_TRAM_POLES;
	for (const Arms arms : FAR) sheet.Put(SetFile::EXTRA, number++, TramWires(arms, true));
	number = SPR_TRAM_WIRE;
	for (const Arms arms : FAR) {
		if (arms != NEVER) sheet.Put(SetFile::EXTRA, number++, TramWires(arms, false));
	}
	for (int i = 0; i < 4; i++) {
		const Arms arms = i % 2 == 0 ? ALONG_X : ALONG_Y;
		sheet.Put(SetFile::EXTRA, SPR_TRAM_WIRE_SLOPE + i, TramWires(arms, false, RAMPS[i]));
		sheet.Put(SetFile::EXTRA, SPR_TRAM_POLES_SLOPE + i, TramWires(arms, true, RAMPS[i]));
		constexpr Arms OPEN_SIDE[] = {ARM_SW, ARM_NW, ARM_NE, ARM_SE};
		sheet.Put(SetFile::EXTRA, SPR_TRAM_TUNNEL_WIRE + i, TramWires(OPEN_SIDE[i], true, 0, false));
	}
	// Both ramps along x come first here, so i < 2 picks the way; the slopes above alternate
	// between x and y instead.
	constexpr int BRIDGE_RAMPS[] = {RAMP_NE, RAMP_SW, RAMP_NW, RAMP_SE};
	for (const bool far : {true, false}) {
		// Twelve numbers in a row: flat far 0 and 1, flat near 2 and 3, far ramps 4 to 7, near
		// ramps 8 to 11.
		const int first = SPR_TRAM_BRIDGE_WIRE + (far ? 0 : 2), ramp = SPR_TRAM_BRIDGE_WIRE + (far ? 4 : 8);
		sheet.Put(SetFile::EXTRA, first, TramWires(ALONG_Y, far));
		sheet.Put(SetFile::EXTRA, first + 1, TramWires(ALONG_X, far));
		for (int i = 0; i < 4; i++) {
			sheet.Put(SetFile::EXTRA, ramp + i, TramWires(i < 2 ? ALONG_X : ALONG_Y, far, BRIDGE_RAMPS[i]));
		}
	}
});

// --- beside the road -------------------------------------------------------------------------------------------------

/** A trench in the roadway with heaps of earth and barriers. */
Picture RoadWorks(bool along_x)
{
	// way runs along the road and off across it, from the middle. The trench is 10 long and 4.4
	// wide, darkest within 1.2 of its middle; beyond 5 the tile stays empty.
	Picture ground = DrawTile([=](const Ground &g) {
		const double way = along_x ? g.x : g.y, off = std::abs((along_x ? g.y : g.x) - 8);
		if (off < 2.2 && way > 3 && way < 13) return Woven(EARTH, off < 1.2 ? 0 : 1.2, g);
		if (off < 5) return Woven(EARTH, 3.4, g);
		return 0;
	});
	Model m;
	const Paint board = Paint(R::WHITE, 8, 4).With(Dots([](int u, int) { return u / 3 % 2 == 0; }, {R::RED, 4}));
	// Takes a along the road and b across it and swaps them for a road along y, so that the
	// barriers are laid out once.
	const auto box = [&](double a, double b, double z0, double a1, double b1, double z1, const Paint &paint) {
		along_x ? m.Box(a, b, z0, a1, b1, z1, paint) : m.Box(b, a, z0, b1, a1, z1, paint);
	};
	for (const double end : {1.6, 13.8}) {
		box(end, 4, 3, end + .5, 12, 5, board);
		box(end, 4, 0, end + .5, 4.5, 3, Paint(R::GREY, 8));
		box(end, 11.5, 0, end + .5, 12, 3, Paint(R::GREY, 8));
	}
	// The helper box does not serve heaps, so x and y change places by hand. Both heaps are
	// centred behind the trench, whose far edge is at 8 - 2.2 = 5.8.
	Heap(m, along_x ? 6 : 4.4, along_x ? 4.4 : 6, 1.8, 1.6, 5, Paint(R::WOOD, 5), 3);
	Heap(m, along_x ? 10 : 4.6, along_x ? 4.6 : 10, 1.6, 1.5, 4, Paint(R::WOOD, 5), 5);
	const Picture things = Render(m, {-31, -8, 33, 31}, {.ground_shadow = false});
	Picture p = Part(ground, 0, -8, 64, 39);
	p.PutAligned(things);
	return Trimmed(p);
}

// Built round the origin, with the blade at +x and the cabin towards the back, so that a turn
// leaves it in place.
Model BulldozerModel()
{
	Model m;
	const Paint track(R::GREY, 1.4, 2);
	const Paint yellow(R::GOLD, 6, 4);
	m.Box(-1.8, -1.3, 0, 1.6, -.6, 2, track);
	m.Box(-1.8, .6, 0, 1.6, 1.3, 2, track);
	m.Box(-1.6, -.9, 1.2, 1.6, .9, 4, yellow);
	m.Box(-1.4, -.8, 4, 0, .8, 7, Paint(R::STEEL, 1.4, 3), yellow + 1);
	return m.Box(1.9, -1.6, 0, 2.3, 1.6, 3, Paint(R::GREY, 8));
}

const Group roadside("world roadside", [](Sheet &sheet) {
	sheet.Put(SetFile::BASE, SPR_STREET_LAMP, Lamp(true));
	sheet.Put(SetFile::BASE, SPR_STREET_LAMP + 1, Lamp(false));
	for (int i = 0; i < 2; i++) sheet.Put(SetFile::TOYLAND, SPR_STREET_LAMP + i, CandyLamp());
	sheet.Put(SetFile::BASE, SPR_ROAD_WORKS, RoadWorks(true));
	sheet.Put(SetFile::BASE, SPR_ROAD_WORKS + 1, RoadWorks(false));
	constexpr Heading WAYS[] = {Heading::NE, Heading::SE, Heading::SW, Heading::NW};
	for (int i = 0; i < 4; i++) {
		sheet.Put(SetFile::BASE, SPR_BULLDOZER + i,
			Trimmed(Render(BulldozerModel().Turn(WAYS[i]), {-14, -14, 14, 10}, VEHICLE)));
	}
	sheet.Put(SetFile::BASE, SPR_ROADSIDE_TREE, Trimmed(Moved(Oak(.62, BEECH_LEAVES, 4), 0, -7)));
	sheet.Put(SetFile::ARCTIC, SPR_ROADSIDE_TREE, Trimmed(Moved(Fir(.72, SPRUCE_LEAVES, 4), 0, -7)));
	sheet.Put(SetFile::TROPIC, SPR_ROADSIDE_TREE, Trimmed(Moved(DatePalm(.7, PALM_LEAVES, 4), 0, -7)));
});

} // namespace

} // namespace art::world
