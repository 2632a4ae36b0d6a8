/*
 * Builds solid models of industrial, banking, water and farm buildings out of boxes, bars,
 * cylinders, roofs and single faces. A function typically fills an empty Model, layers textures
 * over a base paint and returns the result by value, so calls don't depend on one another.
 * FactoryChimney and RigPart instead start from another function's model and add to it. Ground
 * positions mostly lie in a square from 0 to 16, and pieces meant to join a neighbour run right to
 * its edge. Heights use a finer unit, about 2.45 to one ground unit, which matters wherever a
 * shape must look round.
 */
#include "works.h"

#include "textures.h"

namespace art::world {

namespace {

// Models shift these base paints by a tone step, as in RUST + 1 or CONCRETE - 1, so changing a
// base value also moves the parts derived from it.
const Paint CONCRETE(R::WHITE, 5.6), SHEET(R::STEEL, 5.2, 5.5), RUST(R::TILE, 2.6, 4), PIPE(R::STEEL, 6, 5),
	COAL(R::GREY, 2.0);
const Paint RED_ORE(R::TILE, 3.4), PLANK(R::OAK, 5.6, 4), LOG(R::WOOD, 5.5, 4), CABIN(R::WOOD, 4.6, 4),
	SHINGLES(R::OAK, 4.4), INDUSTRY(R::COMPANY, 4.4);
const Paint TANK(R::WHITE, 7.8), YELLOW(R::GOLD, 5.6, 4), STEAM_CLOUD(R::WHITE, 8.2, 3);

// Ribbed wall with rows of dark panes. The storey is the step from one row to the next and v the
// height of the first, so Lights(20, 6) on FactoryHall's wall of 18 gives a single row: the next
// would start at 26.
Texture Lights(int storey = 12, int v = 8)
{
	return Stack({Ribs(4, .6),
		Windows({.u = 3, .width = 3, .v = v, .storey = storey, .height = 5, .glass = {R::SEA, 2.4}, .sill = {}})});
}

// The top is an absolute height, since the stack starts at z 0 even where it stands beside a hall.
// It narrows to 80 per cent of its foot, from 1.3 to 1.04 with the default radius.
void Smokestack(Model &m, double x, double y, double top, const Paint &paint, double radius = 1.3)
{
	m.Cylinder(x, y, 0, top, radius, paint, {.top = DARK, .upper = radius * .8, .sides = 14});
}

// The seams fall where v divides by 7, so a tank 20 high has them at 0, 7 and 14.
void RoundTank(Model &m, double x, double y, double radius, double height, const Paint &paint)
{
	m.Cylinder(x, y, 0, height, radius, paint.With(Dim([](int, int v) { return v % 7 == 0; }, .6)),
		{.top = paint + .6, .sides = 24});
}

// The position is the middle of the lower puff, not its underside, so callers pass a height a
// little above the outlet. PaperDigester uses 63 over a dome that ends at 61.
void Cloud(Model &m, double x, double y, double z)
{
	m.Ball(x, y, z, 1.7, STEAM_CLOUD, 12, 6);
	m.Ball(x + .9, y - 1, z + 4, 1.4, STEAM_CLOUD, 12, 6);
}

// Fills rows of two along x, then steps 1.7 along y. The remainder and whole-number division come
// before the multiplication, so crate 3 lands at x + 1.5, y + 1.7. With a count of 4, crates 0 and
// 3 are the tall ones, at opposite corners.
void Crates(Model &m, double x, double y, int count)
{
	for (int i = 0; i < count; i++) {
		m.Box(x + i % 2 * 1.5, y + i / 2 * 1.7, 0, x + 1.3 + i % 2 * 1.5, y + 1.5 + i / 2 * 1.7, i % 3 == 0 ? 5 : 3,
			Paint(R::OAK, 5), Paint(R::OAK, 6));
	}
}

// Stacks a pyramid in which each row has one log fewer than the row below, so a width of 5 takes 5
// + 4 + 3 + 2 + 1 = 15 logs. Here x is the middle of the first log, not the edge of the pile.
void Logs(Model &m, double x, double y0, double y1, int wide)
{
	for (int row = 0; row < wide; row++) {
		for (int k = 0; k < wide - row; k++) {
			// Half the spacing of 1.2 is added per row, which lays a log over the gap between two
			// below it.
			const double z = 2.4 * row, at = x + k * 1.2 + row * .6;
			m.Bar({at, y0, z + 1.3}, {at, y1, z + 1.3}, .46, LOG, 6);
		}
	}
}

} // namespace

/** Excavator, its arm over the pit's floor. */
Model Digger()
{
	Model m;
	// The digger is built around the origin, as PitLorry is, and not in the square from 0 to 16
	// that the buildings use.
	m.Box(-1.8, -1.4, 0, 1.8, 1.4, 1.8, DARK);
	m.Box(-1.8, -1.2, 1.8, 1, 1.2, 5, YELLOW, YELLOW + 1);
	m.Box(-.2, -1.2, 5, 1, .2, 7.4, Paint(R::STEEL, 1.4, 3), YELLOW + 1);
	// Both arm bars share the elbow at x 3, z 9, and the second ends at z 3, on top of the bucket.
	// Moving one of these points means moving its partner.
	m.Bar({1, .6, 4}, {3, .6, 9}, .4, YELLOW);
	m.Bar({3, .6, 9}, {4.6, .6, 3}, .34, YELLOW);
	return m.Box(4, 0, 1, 5.2, 1.4, 3, DARK + 1);
}

/** Dump truck with its load. */
Model PitLorry(const Paint &load)
{
	Model m;
	m.Box(-2.4, -1, 0, 2.4, 1, 1.4, DARK);
	// The load is just the paint of the body's top face; it adds no shape of its own.
	m.Box(-2.6, -1.3, 1.4, 1, 1.3, 4.4, YELLOW, load);
	return m.Box(1.2, -1.2, 1.4, 2.6, 1.2, 5, YELLOW, YELLOW + 1);
}

// --- mines -----------------------------------------------------------------------------------------------------------

Model MineTowerSite(bool framed)
{
	Model m;
	// The height also sets the lean. The front legs move in by .06 per unit of height, from x 13.5
	// to 10.5 at 50, and the rear ones from 8.6 to 9, so the head frame from 7.8 to 11.8 covers
	// both.
	const double top = framed ? 50 : 24;
	for (const double y : {5.5, 10.5}) {
		m.Bar({13.5, y, 0}, {13.5 - top * .06, y, top}, .42, RUST);
		m.Bar({8.6, y, 0}, {8.6 + top * .008, y, top}, .36, RUST);
		// The front end repeats the leg's own slope so that the rung meets it: at z 24 it lies at
		// 13.5 - 1.44 = 12.06. The low tower gets rungs at 12 and 24, the framed one also at 36
		// and 48.
		for (double z = 12; z <= top; z += 12) m.Bar({13.5 - z * .06, y, z}, {8.6, y, z}, .22, RUST);
	}
	for (double z = 12; z <= top; z += 12) m.Bar({13.5 - z * .06, 5.5, z}, {13.5 - z * .06, 10.5, z}, .24, RUST);
	if (framed) m.Box(7.8, 5, top, 11.8, 11, top + 1.6, RUST + 1);
	m.Box(1, 4, 0, 7, 12, framed ? 18 : 6, BRICK.With(Bricks()), Paint(R::GREY, 6));
	return m;
}

/** Smelter hall with an orange glow and a chimney. */
Model CopperSmelter()
{
	Model m;
	const Paint glow = Paint(R::FIRE, 9.4, 0).Glowing();
	m.Box(2, 2, 0, 13, 14, 26,
		BRICK.With(Stack({Bricks(), Windows({.u = 3,
										.width = 3,
										.v = 12,
										.storey = 20,
										.height = 7,
										.floors = 1,
										.glass = {R::AMBER, 2},
										.sill = {}})})));
	m.Gable(2, 2, 13, 14, 26, 7, LEAD.With(Ribs()), BRICK.With(Bricks()), Axis::Y, .4);
	m.Cylinder(6, 6, 24, 43, 1.5, BRICK.With(Bricks()), {.top = DARK, .upper = 1.2, .sides = 14});
	// The glowing face stands .1 in front of the wall at x 13, as it would otherwise share a plane
	// with the bricks.
	m.Add({{13.1, 6, 0}, {13.1, 10, 0}, {13.1, 10, 8}, {13.1, 6, 8}}, glow);
	return m;
}

/** Ore loading tower with a conveyor and a heap of red ore. */
Model IronLoader()
{
	Model m;
	m.Box(2, 3, 8, 8, 10, 34, SHEET.With(Lights()), LEAD);
	for (const double x : {2.4, 7.0}) {
		// The legs end at 8, where the tower's box begins; change both heights together.
		for (const double y : {3.4, 9.0}) m.Box(x, y, 0, x + .7, y + .7, 8, RUST);
	}
	m.Bar({8, 6, 28}, {14, 6, 6}, .9, RUST + 1);
	Heap(m, 12.4, 11.4, 3.2, 3.4, 11, RED_ORE, 4);
	return m;
}

/** Nodding pump; the beam swings from head down to head up. */
Model OilPump(int position)
{
	Model m;
	// Positions 0 to 3 give tilts of -5.1, -1.7, 1.7 and 5.1, even steps around the level beam.
	const double tilt = (position - 1.5) * 3.4;
	m.Box(3, 6, 0, 13, 10, 1.5, CONCRETE - 1);
	for (const double y : {6.8, 9.0}) {
		m.Bar({7, y, 1}, {8, 8, 15}, .3, RUST + 1);
		m.Bar({9, y, 1}, {8, 8, 15}, .3, RUST + 1);
	}
	// The beam pivots at x 8, z 15, where the frame's legs meet, because its two ends take the
	// tilt with opposite signs. At position 0 the head end is at 9.9 and the tail at 20.1.
	m.Bar({4, 8, 15 - tilt}, {12, 8, 15 + tilt}, .5, YELLOW);
	// The head, the rod below it and the tail's link reuse the same tilt, which keeps them
	// attached to the beam in each position.
	m.Box(11.6, 7.4, 12 + tilt, 12.6, 8.6, 18 + tilt, YELLOW + .6);
	m.Bar({12.4, 8, 13 + tilt}, {12.4, 8, 1}, .12, DARK + 2);
	m.Box(3.2, 7, 1.5, 5.4, 9, 6, Paint(R::FIR, 3.6), Paint(R::FIR, 4.4));
	m.Bar({4.2, 8, 6}, {4.2, 8, 15 - tilt}, .2, RUST);
	return m;
}

/** Miners' log cabin with a lantern. */
Model GoldCabin()
{
	Model m;
	const Texture logs = Dim([](int, int v) { return v % 3 == 0; }, 1.1);
	// The wall paint serves the sides in general, while sw replaces it on one side so that the
	// door appears just once.
	m.Box(
		4, 4, 0, 12, 12, 10, {.wall = CABIN.With(logs), .sw = CABIN.With(Stack({logs, Door({7, 3, 6, {R::OAK, 3}})}))});
	m.Gable(4, 4, 12, 12, 10, 10, SHINGLES.With(Rows()), CABIN.With(logs), Axis::Y, 1);
	Chimney(m, 6, 5.4, 14, 24, STONE, 1.3);
	m.Box(12.2, 10.4, 6, 12.8, 11, 8, Paint(R::GOLD, 8).Glowing());
	return m;
}

/** Stamp mill on a slope with a water wheel. */
Model GoldMill()
{
	Model m;
	const Texture boards = Stack({Boards(), Windows({.u = 3, .v = 10, .storey = 11, .sill = {}})});
	m.Box(2, 3, 0, 7, 12, 32, CABIN.With(boards));
	m.Box(7, 3, 0, 11, 12, 18, (CABIN + .5).With(boards));
	m.Gable(2, 3, 7, 12, 32, 7, SHINGLES.With(Rows()), CABIN.With(Boards()), Axis::Y, .5);
	m.Add({{11.5, 2.6, 16}, {11.5, 12.4, 16}, {6.8, 12.4, 23}, {6.8, 2.6, 23}}, SHINGLES);
	// The axis lies at z 7 because a radius of 2.9 ground units is about 7.1 in height units,
	// which brings the wheel's rim down to the ground.
	m.Barrel(11.6, 13, 7.5, 7, 2.9, LOG.With(Dim([](int u, int v) { return (u + v) % 3 == 0; }, 1)),
		{.top = LOG - 1, .sides = 16});
	return m;
}

/** Wooden pit-head tower with one wheel. */
Model GoldTower(double turn)
{
	Model m;
	constexpr double TOP = 36;
	for (const double x : {5.5, 10.5}) {
		// Each leg's top is pulled halfway towards the middle at 8, so a foot at 5.5 ends at 6.75,
		// under the platform that starts at 6.4.
		for (const double y : {5.5, 10.5}) m.Bar({x, y, 0}, {8 + (x - 8) * .5, 8 + (y - 8) * .5, TOP}, .36, LOG);
	}
	for (double z = 9; z < TOP; z += 9) {
		// Half the tower's width at this height, following the same taper as the legs: 2.19 at z 9
		// and 1.56 at z 27. If the legs' .5 changes, this must change too, or the braces miss
		// them.
		const double half = 2.5 * (1 - z / TOP * .5);
		m.Bar({8 + half, 8 - half, z}, {8 + half, 8 + half, z}, .24, LOG);
		m.Bar({8 - half, 8 + half, z}, {8 + half, 8 + half, z}, .24, LOG);
	}
	m.Box(6.4, 6.4, TOP, 9.6, 9.6, TOP + 1.2, LOG + 1);
	constexpr int SIDES = 14;
	// Heights are scaled by 2.45 so that the wheel looks round; with plain 2.2 both ways it would
	// be a flat oval. Its lowest point is 43 - 5.39 = 37.61, just clear of the platform's top at
	// 37.2.
	const auto rim = [](int i) {
		return Point{8 + 2.2 * Cosine(i * 2 * PI / SIDES), 8, TOP + 7 + 2.2 * 2.45 * Sine(i * 2 * PI / SIDES)};
	};
	// The remainder joins the last point back to point 0 and closes the ring.
	for (int i = 0; i < SIDES; i++) m.Bar(rim(i), rim((i + 1) % SIDES), .18, DARK + 1);
	for (int k = 0; k < 3; k++) {
		// Each bar is a whole diameter, so three of them make six spokes. The picture therefore
		// repeats after a turn of PI / 3, and an animation needs to cover no more than that.
		const double a = turn + k * PI / 3, c = 2.2 * Cosine(a), s = 2.2 * 2.45 * Sine(a);
		m.Bar({8 - c, 8, TOP + 7 - s}, {8 + c, 8, TOP + 7 + s}, .15, DARK + 1);
	}
	m.Box(10.6, 4, 0, 14, 9, 8, CABIN.With(Boards()), SHINGLES);
	return m;
}

// --- wood and paper --------------------------------------------------------------------------------------------------

/** Open saw shed with a blade and a log on the table. */
Model SawShed()
{
	Model m;
	for (const double x : {3.0, 12.0}) {
		for (const double y : {2.4, 7.6, 12.8}) m.Box(x, y, 0, x + .7, y + .7, 13, PLANK - 1);
	}
	m.Box(6, 4, 0, 9, 12, 3, PLANK - 1, PLANK);
	m.Bar({7.5, 3.6, 4.4}, {7.5, 12.4, 4.4}, .7, LOG, 8);
	m.Barrel(9.4, 9.6, 8, 5, 1.9, SHEET + 1, {.sides = 16});
	m.Gable(2.6, 2, 13, 14, 13, 8, Paint(R::TILE, 3.6).With(Rows()), PLANK.With(Boards()), Axis::Y, .8);
	return m;
}

// The storey of 20 exceeds the wall's height of 11, leaving one row of windows, and one of these
// is left out to make room for the door.
Model SawOffice()
{
	Model m;
	m.Box(7, 2.5, 0, 12, 11, 11,
		PLANK.With(
			Stack({Boards(), Windows({.v = 4, .storey = 20, .without = {{1, 0}}}), Door({8, 3, 7, {R::FIR, 3}})})));
	m.Gable(7, 2.5, 12, 11, 11, 8, TILE.With(Rows()), PLANK.With(Boards()), Axis::Y, .7);
	m.Box(2, 2, 0, 5.6, 14, 15, (PLANK - 1).With(Dim([](int, int v) { return v % 4 < 2; }, 1.2)), LEAD);
	return m;
}

/** Saw hall with a sloping log lift and a dust pipe. */
Model SawHall()
{
	Model m;
	m.Box(2, 2, 0, 10, 14, 19, PLANK.With(Stack({Boards(), Windows({.u = 3, .v = 9, .storey = 20, .height = 5})})));
	m.Gable(2, 2, 10, 14, 19, 9, Paint(R::FIR, 4).With(Rows()), PLANK.With(Boards()), Axis::Y, .6);
	// The lift ends .4 inside the wall at x 10, so no gap shows at the joint. The log on it keeps
	// nearly the same slope and rides about 1.4 above the lift's centre line.
	m.Bar({15, 7, 1}, {9.6, 7, 13}, .8, LOG - 1);
	m.Bar({14, 7, 4.6}, {12, 7, 9}, .6, LOG + 1, 8);
	m.Cylinder(4, 12, 20, 32, .7, PIPE, {.sides = 10});
	m.Cylinder(4, 12, 32, 35, .7, PIPE, {.upper = 1.4, .sides = 10});
	return m;
}

// The third number of each Point is the stack's height, not a position. Dimming every other row
// makes the sides look like single boards.
Model PlankStacks()
{
	Model m;
	const Paint stack = PLANK.With(Dim([](int, int v) { return v % 2 == 0; }, .9));
	for (const auto &[x, y, z] : {Point{2, 2, 12}, {2, 8.6, 9}, {8.6, 2, 8}, {8.6, 8.6, 12}})
		m.Box(x, y, 0, x + 4.6, y + 5.4, z, stack, PLANK + .8);
	return m;
}

/** Pile of logs with a crane grab. */
Model LogPile()
{
	Model m;
	Logs(m, 2.6, 2.4, 13, 5);
	m.Cylinder(12.4, 4, 0, 4, 1.4, YELLOW, {.sides = 12});
	m.Bar({12.4, 4, 4}, {12.4, 4, 16}, .4, YELLOW);
	m.Bar({12.4, 4, 16}, {9, 10, 20}, .3, YELLOW);
	m.Bar({9, 10, 20}, {9, 10, 15}, .1, DARK);
	return m;
}

/** Chip silo with a sloping conveyor and a heap of wood chips. */
Model PaperChips()
{
	Model m;
	m.Cylinder(5.5, 6, 0, 36, 3.6, SHEET.With(Ribs(4, .6)), {.sides = 24});
	m.Cylinder(5.5, 6, 36, 41, 3.8, LEAD, {.upper = 0, .sides = 24});
	// The conveyor ends inside the silo's radius at z 36, where the wall meets the cone, so its
	// end is hidden.
	m.Bar({14.6, 6, 2}, {7, 6, 36}, .8, RUST + 1);
	Heap(m, 12, 12, 3.2, 3, 9, PLANK, 6);
	return m;
}

Model PaperDigester()
{
	Model m;
	m.Box(2, 2, 0, 13, 14, 16, CONCRETE.With(Lights()), FLAT);
	m.Cylinder(7, 8, 16, 56, 3, PIPE.With(Dim([](int, int v) { return v % 8 == 0; })), {.sides = 22});
	m.Dome(7, 8, 56, 3, 5, PIPE + .6, 22);
	m.Bar({10.6, 8, 16}, {10.6, 8, 52}, .3, RUST);
	Cloud(m, 7, 8, 63);
	return m;
}

// The walkways lie at z 20 because that is the height given to RoundTank. They form an L along the
// tanks at (5, 5), (11, 5) and (11, 11).
Model PaperTanks()
{
	Model m;
	for (const auto &[x, y] : {Spread{5, 5}, {11, 5}, {5, 11}, {11, 11}}) RoundTank(m, x, y, 2.6, 20, TANK);
	m.Box(4.4, 4.6, 20, 11.6, 5.4, 21, RUST + 1);
	m.Box(10.6, 4.6, 20, 11.4, 11.6, 21, RUST + 1);
	return m;
}

/** A long hall; its gate lies at the far end, its chimney at the near one. */
Model PaperMachine(HallPart part)
{
	Model m;
	// Only the outer ends are drawn in by 1. The other edges stay at 0 and 16 so that the walls of
	// neighbouring parts meet.
	const double x0 = part == HallPart::FIRST ? 1 : 0, x1 = part == HallPart::LAST ? 15 : 16;
	const Texture wall = Stack({Ribs(4, .6),
		Windows(
			{.u = 3, .width = 3, .v = 10, .storey = 20, .height = 6, .floors = 1, .glass = {R::SEA, 2.6}, .sill = {}}),
		Band(0, 3, {R::FIR, 3})});
	m.Box(x0, 2, 0, x1, 14, 22, WHITE.With(wall));
	// The last argument, the overhang, is 0 because eaves past the end would reach into the next
	// part of the hall.
	m.Gable(x0, 2, x1, 14, 22, 7, LEAD.With(Ribs(4, .5)), WHITE, Axis::X, 0);
	if (part == HallPart::FIRST) m.Box(3, 14, 0, 9, 14.8, 10, Paint(R::FIR, 3).With(Planks()), FLAT);
	// The box starts at 27, below the ridge at 29, because the roof has already dropped to about
	// 27.4 at the box's sides.
	if (part == HallPart::MIDDLE) m.Box(6, 6.6, 27, 10, 9.4, 32, LEAD, LEAD + 1);
	// Whole-number division makes bands 5 high: v from 20 to 24 is red and 25 to 29 is not. The
	// test for v above 14 keeps the lower bands plain.
	if (part == HallPart::LAST)
		m.Cylinder(6, 8, 24, 52, 1.4,
			CONCRETE.With(Dots([](int, int v) { return v / 5 % 2 == 0 && v > 14; }, {R::RED, 4})),
			{.top = DARK, .upper = 1.1, .sides = 14});
	return m;
}

// --- refinery and oil rig --------------------------------------------------------------------------------------------

namespace {

const Paint FLAME = Paint(R::FIRE, 10.4, 0).Glowing();

// The height leaves out the dome, which adds 3. Platform rings start at 12 and repeat every 14
// while they are below the height, so a column of 60 has them at 12, 26, 40 and 54.
void Column(Model &m, double x, double y, double radius, double height)
{
	m.Cylinder(x, y, 0, height, radius, PIPE, {.sides = 18});
	m.Dome(x, y, height, radius, 3, PIPE + .6, 18);
	for (double z = 12; z < height; z += 14) m.Cylinder(x, y, z, z + 1, radius + .7, RUST, {.sides = 18});
}

} // namespace

Model RefineryColumns()
{
	Model m;
	Column(m, 4.6, 5, 1.9, 60);
	Column(m, 10, 5, 1.6, 46);
	Column(m, 7, 11, 2.2, 52);
	for (const double z : {10.0, 22.0}) {
		// The pipes run from axis to axis, which buries their ends inside the columns.
		m.Bar({4.6, 5, z}, {10, 5, z}, .3, YELLOW);
		m.Bar({10, 5, z + 4}, {7, 11, z + 4}, .3, PIPE);
	}
	m.Box(11.4, 9, 0, 14.4, 14, 7, CONCRETE.With(Windows({.pitch = 4, .height = 3, .sill = {}})), FLAT);
	return m;
}

Model RefineryTanks()
{
	Model m;
	m.Box(1, 1, 0, 15, 15, 3, CONCRETE - 1, Paint(R::GREY, 6));
	for (const auto &[x, y] : {Spread{5.4, 5.4}, {10.4, 10.4}}) {
		m.Cylinder(x, y, 0, 20, 3.9, INDUSTRY.With(Above(12, {R::WHITE, 7})), {.top = SHEET + .8, .sides = 26});
		m.Bar({x + 3.9, y, 2}, {x + 2.4, y + 3.2, 20}, .14, DARK + 2);
	}
	return m;
}

Model RefineryIntake()
{
	Model m;
	// Here y is the edge of a box 2 wide; the pipe and the loading arm run along its middle at y +
	// 1.
	for (const double y : {3.0, 7.0, 11.0}) {
		m.Box(3, y, 0, 6, y + 2, 6, Paint(R::FIR, 4), Paint(R::FIR, 5));
		m.Bar({6, y + 1, 3}, {13, y + 1, 3}, .4, PIPE);
		m.Bar({12, y + 1, 3}, {12, y + 1, 16}, .3, YELLOW);
		m.Bar({12, y + 1, 16}, {14.6, y + 1, 13}, .26, YELLOW);
	}
	m.Bar({3, 14.4, 4}, {14, 14.4, 4}, .5, PIPE);
	return m;
}

Model RefineryFlare()
{
	Model m;
	for (const double x : {3.0, 8.0, 13.0}) {
		for (const double y : {9.0, 13.0}) m.Box(x, y, 0, x + .6, y + .6, 11, RUST);
	}
	for (const double y : {9.4, 10.8, 12.2}) m.Bar({2, y, 12}, {14.6, y, 12}, .42, y > 11 ? YELLOW : PIPE);
	m.Cylinder(6, 5, 0, 50, .7, PIPE, {.sides = 10});
	for (const auto &[x, y] : {Spread{2, 3}, {10, 3}, {6, 9}}) m.Bar({x, y, 0}, {6, 5, 34}, .1, DARK + 2);
	// The flame begins where the stack ends at 50 and narrows nearly to a point; its glow comes
	// from the paint.
	m.Cylinder(6, 5, 50, 60, .9, FLAME, {.upper = .1, .sides = 10});
	return m;
}

Model RefineryBalls()
{
	Model m;
	for (const auto &[x, y] : {Spread{5.4, 5.4}, {10.4, 10.6}}) {
		for (int i = 0; i < 6; i++) {
			const double c = 3 * Cosine(i * PI / 3), s = 3 * Sine(i * PI / 3);
			m.Bar({x + c, y + s, 0}, {x + c, y + s, 14}, .3, RUST);
		}
		m.Ball(x, y, 15, 3.6, TANK - 1.6, 24, 12);
		// A radius of 3.8 against the ball's 3.6 lets this company-coloured belt show around the
		// middle.
		m.Cylinder(x, y, 14, 15.4, 3.8, INDUSTRY, {.sides = 24, .open = true});
	}
	return m;
}

Model RefineryControl()
{
	Model m;
	m.Box(2, 2, 0, 10, 14, 13, CREAM.With(Stack({Band(6, 10, {R::STEEL, 1.4}), Band(0, 2, {R::TILE, 3})})), FLAT);
	// Bands count from the foot of their own box, so 3 to 7 here means z 16 to 20.
	m.Box(3, 4, 13, 8, 9, 22, CREAM.With(Band(3, 7, {R::SEA, 3})), FLAT);
	m.Bar({5, 6, 22}, {5, 6, 32}, .14, Paint(R::RED, 4));
	Car(m, 11.4, 3, {R::RED, 4}, Axis::Y);
	Car(m, 11.4, 8.4, {R::BLUE, 4}, Axis::Y);
	return m;
}

namespace {

// Height of the deck's upper face. RigLegs ends its legs 3 lower and fills the rest with the slab,
// and RigPart stands its buildings on this value, so both follow a change here.
constexpr double RIG_DECK = 40;

} // namespace

/** Steel legs standing in the sea; then the bare platform on them. */
Model RigLegs(bool deck)
{
	Model m;
	const Paint leg = YELLOW - 1;
	const double top = deck ? RIG_DECK - 3 : 30;
	for (const double x : {2.6, 12.4}) {
		// The legs start at -2 so that their feet lie below the water's surface at 0.
		for (const double y : {2.6, 12.4}) m.Cylinder(x, y, -2, top, .9, leg, {.sides = 12});
	}
	// Slanting braces rise by 10, so the upper set ends at 30, exactly the height of the legs when
	// there is no deck.
	for (const double z : {8.0, 20.0}) {
		m.Bar({12.4, 2.6, z}, {12.4, 12.4, z + 10}, .26, leg);
		m.Bar({2.6, 12.4, z + 10}, {12.4, 12.4, z}, .26, leg);
		m.Bar({12.4, 2.6, z}, {12.4, 12.4, z}, .26, leg);
		m.Bar({2.6, 12.4, z}, {12.4, 12.4, z}, .26, leg);
	}
	// The slab fills the whole square from 0 to 16, letting the decks of neighbouring parts join
	// without a seam.
	if (deck) return m.Box(0, 0, RIG_DECK - 3, 16, 16, RIG_DECK, RUST, Paint(R::GREY, 7));
	return m.Box(12, 4, 0, 15.6, 11, 3, Paint(R::TILE, 4), Paint(R::GREY, 6)); // a barge
}

Model RigPart(Rig part)
{
	Model m = RigLegs(true);
	constexpr double D = RIG_DECK;
	switch (part) {
		case Rig::HELIPAD: {
			m.Box(2, 8, D, 8, 14, D + 9, WHITE.With(Windows({.pitch = 4, .height = 3, .sill = {}})), FLAT);
			// The pad's u and v are measured from its centre. A ring is drawn between radius 9 and
			// 11, and then an H: two strokes around u = -3 and 3, and a bar across v = 0. The
			// point (0, 0) is white, while (0, 3) keeps the pad's own paint.
			const Paint pad = Paint(R::FIR, 4).With([](Sample &s) {
				const double r = Length(s.u, s.v);
				if (r > 9 && r < 11) s.Put({R::WHITE, 9});
				if ((std::abs(std::abs(s.u) - 3) < 1 && std::abs(s.v) < 5) || (std::abs(s.v) < 1 && std::abs(s.u) < 3))
					s.Put({R::WHITE, 9});
			});
			for (const auto &[x, y] : {Spread{3, -3}, {9, -3}, {3, 3}, {9, 3}})
				m.Bar({x, y, D - 1}, {x, y, D + 12}, .3, YELLOW);
			// Centred at y -2 with a radius of 6.6, the pad reaches y -8.6, so this model extends
			// well beyond its square.
			m.Cylinder(6, -2, D + 12, D + 14, 6.6, RUST, {.top = pad, .sides = 24});
			m.Bar({13, 13, D}, {13, 13, D + 16}, .5, YELLOW);
			m.Bar({13, 13, D + 16}, {15, 4, D + 22}, .3, YELLOW);
			break;
		}
		case Rig::DERRICK: {
			constexpr double TOP = 58;
			for (const double x : {4.0, 12.0}) {
				for (const double y : {4.0, 12.0})
					m.Bar({x, y, D}, {8 + (x - 8) * .2, 8 + (y - 8) * .2, D + TOP}, .36, Paint(R::RED, 4.4));
			}
			for (double z = 10; z < TOP; z += 10) {
				// Both values follow the legs' taper: half is the half-width at this level, 3.45
				// at z 10, and next the one 10 higher, where the diagonal ends.
				const double half = 4 * (1 - z / TOP * .8), next = 4 * (1 - (z + 10) / TOP * .8);
				m.Bar({8 + half, 8 - half, D + z}, {8 + half, 8 + half, D + z}, .2, WHITE);
				m.Bar({8 - half, 8 + half, D + z}, {8 + half, 8 + half, D + z}, .2, WHITE);
				if (next > .6) m.Bar({8 + half, 8 - half, D + z}, {8 + next, 8 + next, D + z + 10}, .14, WHITE);
			}
			m.Box(7, 7, D + 20, 9, 9, D + 24, YELLOW);
			break;
		}
		case Rig::QUARTERS:
			m.Box(2, 2, D, 13, 14, D + 24, WHITE.With(Windows({.pitch = 5, .v = 3, .storey = 8, .sill = {}})), FLAT);
			for (const double y : {4.0, 9.0}) m.Barrel(13, 15.6, y + 1, D + 6, .9, Paint(R::FIRE, 8.6), {.sides = 12});
			m.Bar({6, 6, D + 24}, {6, 6, D + 34}, .14, Paint(R::RED, 4));
			break;
		case Rig::TANKS:
			for (const auto &[x, y] : {Spread{4.6, 4.6}, {10.6, 4.6}, {4.6, 11}})
				m.Cylinder(x, y, D, D + 14, 2.5, TANK, {.top = TANK + .6, .sides = 20});
			m.Bar({11, 11, D}, {11, 11, D + 20}, .5, YELLOW);
			m.Bar({11, 11, D + 20}, {15, 7, D + 24}, .3, YELLOW);
			m.Bar({2, 15, D + 4}, {14, 15, D + 4}, .4, PIPE);
			break;
		case Rig::FLARE:
			m.Box(2, 2, D, 9, 9, D + 16, WHITE.With(Stack({Band(9, 13, {R::STEEL, 1.2})})), FLAT);
			// The two booms start at y 10 and 12 and meet at y 11, while the pipe between them
			// runs 2 higher, to the foot of the flame.
			for (const double y : {10.0, 12.0}) m.Bar({8, y, D}, {14.6, 11, D + 34}, .26, YELLOW);
			m.Bar({8, 11, D}, {14.6, 11, D + 36}, .2, PIPE);
			m.Cylinder(14.6, 11, D + 36, D + 46, .9, FLAME, {.upper = .1, .sides = 10});
			break;
	}
	return m;
}

// --- steel, food, factories, banks -----------------------------------------------------------------------------------

/** Blast furnace with a sloping lift and a red glow. */
Model BlastFurnace()
{
	Model m;
	m.Box(1, 1, 0, 9, 9, 12, RUST.With(Ribs()), LEAD);
	// Each pair is a height and a radius, listed from the bottom up. The furnace is widest, 4.4,
	// at z 24 and narrows to a throat of 2.4, which the cap at 56 covers.
	m.Turned(6, 7, {{0, 4.2}, {14, 3.8}, {24, 4.4}, {48, 2.4}, {56, 2.4}}, RUST + .4, 24);
	m.Cylinder(6, 7, 56, 58, 2.8, DARK + 2, {.sides = 20});
	m.Bar({15, 7, 1}, {7.6, 7, 56}, .6, SHEET);
	// The foot of the furnace reaches x 6 + 4.2 = 10.2, so the glowing opening is set at 10.3 to
	// stay in front of it.
	m.Add({{10.3, 6, 0}, {10.3, 8.6, 0}, {10.3, 8.6, 6}, {10.3, 6, 6}}, FLAME);
	m.Bar({6, 7, 60}, {2, 13, 40}, .6, PIPE);
	m.Cylinder(2.4, 13, 0, 42, 1.2, PIPE, {.sides = 12});
	return m;
}

Model HotStoves()
{
	Model m;
	for (const double y : {3.6, 8.0, 12.4}) {
		m.Cylinder(6, y, 0, 40, 2, RUST + 1, {.sides = 18});
		m.Dome(6, y, 40, 2, 6, RUST + 1.6, 18);
	}
	m.Bar({9, 2, 10}, {9, 14.4, 10}, .8, PIPE, 8);
	// The same three y values place the stoves above; they must match for each branch pipe to
	// start on a stove's axis.
	for (const double y : {3.6, 8.0, 12.4}) m.Bar({6, y, 10}, {9, y, 10}, .5, PIPE, 8);
	Smokestack(m, 12.4, 4, 50, BRICK.With(Bricks()));
	return m;
}

// The end piece stops at 14 and carries the chimneys; the other piece fills the square to 16 so
// that the next one can follow on.
Model RollingHall(bool end)
{
	Model m;
	m.Box(0, 1, 0, end ? 14 : 16, 15, 20,
		INDUSTRY.With(Stack({Ribs(4, .7), Windows({.u = 2,
											  .width = 4,
											  .v = 10,
											  .storey = 20,
											  .height = 6,
											  .floors = 1,
											  .glass = {R::AMBER, 3},
											  .sill = {}})})));
	m.Gable(0, 1, end ? 14 : 16, 15, 20, 7, LEAD.With(Ribs(4, .6)), INDUSTRY, Axis::X, 0);
	m.Box(2, 6.6, 25, 12, 9.4, 29, SHEET, LEAD + 1);
	if (!end) return m;
	for (const double y : {4.0, 11.6}) m.Cylinder(4, y, 20, 44, 1, BRICK.With(Bricks()), {.top = DARK, .sides = 12});
	return m;
}

Model OreCrane()
{
	Model m;
	Heap(m, 5, 5, 3.6, 3.4, 12, RED_ORE, 2);
	Heap(m, 6, 11.6, 3.4, 3, 10, COAL + 1, 5);
	for (const double y : {1.6, 14.2}) {
		m.Bar({3, y, 0}, {3, y, 28}, .4, YELLOW);
		m.Bar({13, y, 0}, {13, y, 28}, .4, YELLOW);
		m.Bar({3, y, 28}, {13, y, 28}, .4, YELLOW);
	}
	m.Box(7, 1.6, 28, 9, 14.4, 31, YELLOW, YELLOW + 1);
	// The cable stops at 18, above both heaps, the higher of which is 12.
	m.Bar({8, 8, 28}, {8, 8, 18}, .12, DARK);
	return m;
}

Model SteelSlabs()
{
	Model m;
	// Heights alternate between 3 and 5, and slab 1 alone glows as if fresh from the rolls.
	for (int i = 0; i < 4; i++)
		m.Box(2, 2 + 3 * i, 0, 8, 4.4 + 3 * i, 3 + i % 2 * 2, i == 1 ? FLAME : SHEET - 1, i == 1 ? FLAME : SHEET);
	for (const double y : {3.6, 8.0, 12.4}) m.Barrel(10, 13, y, 4.4, 1.8, SHEET, {.top = DARK + 2, .sides = 16});
	return m;
}

Model FoodHall()
{
	Model m;
	m.Box(2, 1.5, 0, 12, 14.5, 24, TANK.With(Stack({Lights(10, 6), Band(20, 23, {R::COMPANY, 4.6})})), FLAT);
	for (const double y : {4.0, 8.0, 12.0}) m.Cylinder(6, y, 24, 31, .8, PIPE, {.sides = 12});
	m.Bar({12.6, 4, 2}, {12.6, 4, 26}, .4, PIPE);
	Cloud(m, 6, 8, 34);
	return m;
}

Model FoodSilos()
{
	Model m;
	for (const auto &[x, y] : {Spread{4.6, 4.6}, {10.4, 4.6}, {4.6, 10.6}, {10.4, 10.6}}) {
		m.Cylinder(x, y, 0, 36, 2.5, PIPE.With(Ribs(3, .5)), {.sides = 20});
		m.Cylinder(x, y, 36, 40, 2.6, LEAD, {.upper = .4, .sides = 20});
	}
	// The lift shaft fills the gap in the middle of the four silos and rises to 44, 4 above the
	// tips of their cones.
	m.Box(6.4, 6.4, 0, 8.6, 8.6, 44, SHEET, LEAD);
	return m;
}

Model ColdStore()
{
	Model m;
	const Texture doors = Stack(
		{Dim([](int, int v) { return v % 6 == 0; }, .5), Door({5, 5, 9, {R::SEA, 4}}), Door({16, 5, 9, {R::SEA, 4}})});
	m.Box(2, 2, 0, 12, 14, 22, TANK.With(doors), FLAT);
	for (const double y : {4.0, 8.0, 12.0}) {
		m.Box(5, y - 1.2, 22, 8, y + 1.2, 25, SHEET, SHEET);
		m.Cylinder(6.5, y, 25, 25.4, 1, DARK, {.sides = 14});
	}
	return m;
}

Model FoodPacking()
{
	Model m;
	const Texture gates = Stack({Ribs(4, .6), Door({4, 5, 8, {R::GREY, 12}}), Door({13, 5, 8, {R::GREY, 12}})});
	m.Box(2, 2, 0, 9, 14, 16, INDUSTRY.With(gates), FLAT);
	m.Box(9, 2, 0, 10.2, 14, 2, CONCRETE);
	for (const double y : {3.4, 8.6}) {
		m.Box(10.6, y, 1, 13.4, y + 2.2, 6, WHITE);
		m.Box(13.4, y, 1, 14.8, y + 2.2, 5, Paint(R::RED, 4.4), Paint(R::RED, 6));
	}
	Crates(m, 10.8, 12, 4);
	return m;
}

/** Saw-tooth glass roof. */
Model FactoryHall()
{
	Model m;
	m.Box(1, 1, 0, 13, 15, 18, INDUSTRY.With(Lights(20, 6)), FLAT);
	// Three teeth, each 4 wide, start at x 1, 5 and 9. Each falls from 26 at its near x to 18 at x
	// + 4, and a triangle closes its side at y 15.
	for (int i = 0; i < 3; i++) {
		const double x = 1 + 4 * i;
		m.Add({{x + 4, 1, 18}, {x + 4, 15, 18}, {x, 15, 26}, {x, 1, 26}}, LEAD.With(Ribs()));
		m.Add({{x + 4, 15, 18}, {x, 15, 18}, {x, 15, 26}}, INDUSTRY);
		// The glass fills the upright step between two teeth. Tooth 0 has no tooth before it, so
		// it gets none.
		if (i > 0) m.Wall({x, 1}, {x, 15}, 18, 26, Paint(R::SEA, 5));
	}
	return m;
}

Model FactoryChimney()
{
	Model m = FactoryHall();
	// The sooty part covers v above 48, the top 8 of the chimney's 56, so it depends on that
	// height.
	m.Cylinder(13.6, 13.4, 0, 56, 1.5,
		BRICK.With(Stack({Bricks(), Dots([](int, int v) { return v > 48; }, {R::GREY, 12})})),
		{.top = DARK, .upper = 1.1, .sides = 16});
	return m;
}

Model FactoryOffice()
{
	Model m;
	m.Box(3, 1.5, 0, 11, 14.5, 22,
		BRICK.With(Stack(
			{Bricks(), Windows({.v = 3, .storey = 10, .height = 5, .frame = Tone{R::GREY, 12}, .without = {{2, 0}}}),
				Door({13, 4, 8, {R::WOOD, 3}})})));
	m.Gable(3, 1.5, 11, 14.5, 22, 8, SLATE.With(Slates()), BRICK.With(Bricks()), Axis::Y, .4);
	m.Box(10.4, 6.4, 0, 12, 9.6, 30, BRICK.With(Bricks()), LEAD);
	// The dial's centre is fixed at u 3.2, v 24, with a radius of about 2.2, so this texture fits
	// only a face laid out with matching coordinates.
	const Texture clock = [](Sample &s) {
		const double u = s.u - 3.2, v = s.v - 24;
		if (u * u + v * v < 5) s.Put({R::GREY, 14});
		if (std::abs(u) < .6 && v > -.5 && v < 1.8) s.Put({R::GREY, 1});
	};
	// The face lies .05 in front of the tower and brings its own coordinates: 3.2 ground units
	// become 6.4 steps of u, which puts the clock in the middle.
	m.Add({{12.05, 6.4, 0}, {12.05, 9.6, 0}, {12.05, 9.6, 30}, {12.05, 6.4, 30}},
		BRICK.With(Stack({Bricks(), clock, Door({1, 4, 8, {R::WOOD, 3}})})), {{0, 0}, {6.4, 0}, {6.4, 30}, {0, 30}});
	return m;
}

// The shed and the fork-lift stay the same, and the goods decide just what lies in the yard. There
// is no default case, so a new value would leave the yard empty until it gets its own.
Model FactoryYard(Goods goods)
{
	Model m;
	m.Box(2, 2, 0, 7, 14, 14, INDUSTRY.With(Stack({Ribs(), Door({5, 6, 9, {R::GREY, 11}})})), LEAD);
	m.Box(12, 11.6, 1, 14, 13.2, 4, YELLOW, YELLOW + 1); // a fork-lift
	m.Bar({14.2, 12, 0}, {14.2, 12, 8}, .14, DARK);
	switch (goods) {
		case Goods::STEEL:
			for (int i = 0; i < 3; i++) m.Box(8.6, 2.4 + 2 * i, 0, 13.4, 3.8 + 2 * i, 2 + i, SHEET, SHEET + 1);
			Crates(m, 8.8, 9, 4);
			break;
		case Goods::PAPER:
			for (const auto &[x, y] : {Spread{9.4, 3.2}, {12, 3.2}, {9.4, 6}, {12, 6}})
				m.Cylinder(x, y, 0, 6, 1.1, WHITE, {.sides = 14});
			for (int i = 0; i < 3; i++)
				m.Box(8.8 + 1.8 * i, 9, 0, 10.2 + 1.8 * i, 11, 3 + i,
					WHITE.With(Dim([](int, int v) { return v % 2 == 0; })), WHITE);
			break;
		case Goods::COPPER:
			for (int i = 0; i < 3; i++)
				m.Box(8.6, 2.4 + 2 * i, 0, 13.4, 3.8 + 2 * i, 3, Paint(R::AMBER, 1.4), Paint(R::AMBER, 2.4));
			for (const auto &[x, y] : {Spread{9.4, 9.6}, {11, 9.6}, {9.4, 11.4}})
				m.Cylinder(x, y, 0, 5, .8, DARK + 2, {.top = WHITE, .sides = 10});
			break;
	}
	return m;
}

/** Columns, steps and the entrance lie at the near end, the vault at the far one. */
Model Bank()
{
	Model m;
	const Texture wall =
		Stack({Stones(), Windows({.u = 4, .pitch = 8, .v = 8, .storey = 14, .height = 7, .floors = 2, .sill = {}}),
			Band(33, 35, {R::STONE, 8.4})});
	m.Box(2, 2, 0, 26, 14, 35, STONE.With(wall), FLAT);
	m.Box(26, 2, 0, 29.4, 14, 3, STONE);
	// Gives five columns, with y running from 2.8 to 12.8. They stand on the steps at 3 and end at
	// 27, where the beam begins.
	for (double y = 2.8; y < 14; y += 2.5) m.Cylinder(28.4, y + .3, 3, 27, .7, WHITE, {.sides = 12});
	m.Box(26, 2, 27, 29.6, 14, 31, STONE + .8);
	m.Gable(24, 2, 29.6, 14, 31, 8, COPPER.With(Rows(4, .4)),
		(STONE + .8).With(Dots([](int u, int v) { return u > 9 && u < 15 && v < 4; }, {R::GOLD, 6})), Axis::X, .3);
	m.Box(6, 5, 35, 14, 11, 38, LEAD);
	return m;
}

// --- water -----------------------------------------------------------------------------------------------------------

Model PumpHouse()
{
	Model m;
	m.Cylinder(7, 7, 0, 13, 4,
		STONE.With(Stack({Stones(), Windows({.u = 3, .pitch = 8, .v = 4, .storey = 20, .sill = {}})})), {.sides = 24});
	m.Cylinder(7, 7, 13, 20, 4.6, TILE.With(Rows()), {.upper = 0, .sides = 24});
	m.Bar({11, 8, 3}, {14, 8, 3}, .5, PIPE, 8);
	m.Bar({14, 8, 3}, {14, 14, 3}, .5, PIPE, 8);
	m.Box(13.7, 10.6, 3, 14.3, 11.2, 7, Paint(R::RED, 4.6));
	return m;
}

Model WaterBasin()
{
	Model m;
	m.Box(1, 1, 0, 15, 15, 4, STONE.With(Stones()), STONE + .6);
	// The water lies .1 above the stone so that the two faces don't share a plane, and its inset
	// leaves a rim 1 wide. The remainder picks slanting flecks, such as u 4, v 1, where 8 + 3 =
	// 11; the negative amount shifts them the opposite way to the other Dim calls.
	m.Flat(
		2, 2, 14, 14, 4.1, Paint(R::SEA, 3.6, 1).With(Dim([](int u, int v) { return (u * 2 + v * 3) % 11 == 0; }, -2)));
	m.Box(12.6, 6.8, 4, 15, 9.2, 6, STONE, STONE + 1);
	return m;
}

// --- farms -----------------------------------------------------------------------------------------------------------

namespace {

struct FarmPaints {
	Paint house, barn, roof, dark_roof;
	Axis ridge;
	double rise; ///< of the roofs, in parts of the temperate ones
};

// The style's number is the row index and isn't checked, so the rows must keep the order of
// FarmStyle and a new style needs a new row. The table is built on the first call, and the
// returned reference stays valid afterwards.
const FarmPaints &PaintsOf(FarmStyle style)
{
	static const FarmPaints paints[] = {
		{WHITE, Paint(R::BRICK, 3), TILE, LEAD, Axis::Y, 1},
		{Paint(R::BRICK, 2.8, 4), Paint(R::BRICK, 2.8, 4), Paint(R::STEEL, 2.4, 4), Paint(R::STEEL, 2.4, 4), Axis::Y,
			1.35},
		{Paint(R::WHITE, 8.3, 4.5), Paint(R::SAND, 5.4), Paint(R::OAK, 4.8), Paint(R::OAK, 4.2), Axis::Y, 1.1},
	};
	return paints[static_cast<int>(style)];
}

// The position is the low corner of the body, and the head points towards +y. Two boxes stand in
// for the four legs and end at 1.6, where the body starts.
void Cow(Model &m, double x, double y, bool zebu)
{
	const Paint coat = zebu ? Paint(R::GREY, 11)
							: Paint(R::WHITE, 8).With(Dots([](int u, int v) { return (u + v) % 4 < 2; }, {R::GREY, 2}));
	m.Box(x, y, 1.6, x + 1, y + 2.2, 4.4, coat, coat + .5);
	if (zebu) m.Box(x + .2, y + 1.4, 4.4, x + .8, y + 2, 5.6, coat);
	m.Box(x + .2, y + 2.2, 3, x + .8, y + 2.9, 5, Paint(R::GREY, 3));
	for (const double q : {.1, 1.7}) m.Box(x + .3, y + q, 0, x + .7, y + q + .4, 1.6, Paint(R::GREY, 3));
}

} // namespace

Model FarmOf(FarmPart part, FarmStyle style)
{
	Model m;
	const FarmPaints &p = PaintsOf(style);
	const bool tropic = style == FarmStyle::TROPIC;
	// In the tropics this test never holds, so the texture changes nothing. It keeps the walls
	// free of board lines without needing a second version of each stack below.
	const Texture boards = tropic ? Dim([](int, int) { return false; }) : Boards();
	switch (part) {
		case FarmPart::HOUSE:
			m.Box(3, 3, 0, 10, 13, 13,
				p.house.With(Stack({boards,
					Windows({.v = 4, .storey = 20, .height = 5, .frame = Tone{R::GREY, 13}, .without = {{1, 0}}}),
					Door({8, 3, 7, {R::FIR, 3}}), Eaves()})));
			// The style scales the roof's rise, giving 11, 14.85 or 12.1. Even the steepest ridge,
			// at 27.85, stays below the chimney's top at 30.
			m.Gable(3, 3, 10, 13, 13, 11 * p.rise, p.roof.With(Rows()), p.house.With(boards), p.ridge, .8);
			if (!tropic) Chimney(m, 6, 5, 20, 30);
			Hedge(m, 13.6, 1.5, 14.4, 14.5);
			m.Box(11.6, 12.6, 0, 13, 13.8, 3, Paint(R::RED, 4), Paint(R::RED, 5)); // the kennel
			break;
		case FarmPart::BARN:
			// The temperate barn is a ready-made model; the walls below serve the other styles.
			if (style == FarmStyle::TEMPERATE) return Farm();
			// The second band lies inside the first, one step narrower on each side and one lower,
			// which leaves a pale frame around the golden doorway.
			m.Box(3, 2, 0, 12, 13, 14,
				p.barn.With(Stack({boards, Band(0, 9, {R::GREY, 12}, 8, 16), Band(0, 8, {R::GOLD, 4.6}, 9, 15)})));
			m.Gable(3, 2, 12, 13, 14, 11 * p.rise, p.dark_roof.With(Rows()), p.barn.With(boards), p.ridge, .8);
			break;
		case FarmPart::SILO:
			// The third number is the silo's height, on which the dome then sits.
			for (const auto &[x, y, z] : {Point{5, 5, 34}, {5, 11, 30}}) {
				m.Cylinder(x, y, 0, z, 2.4, WHITE.With(Dim([](int, int v) { return v % 6 == 0; })), {.sides = 20});
				m.Dome(x, y, z, 2.4, 6, p.dark_roof + 1, 20);
			}
			m.Box(9, 5, 0, 13, 11, 8, p.barn.With(boards), p.roof);
			break;
		case FarmPart::STABLE:
			m.Box(3, 1.5, 0, 9, 14.5, 10,
				p.barn.With(
					Stack({boards, Windows({.pitch = 5, .v = 5, .storey = 20, .height = 3, .sill = {}}), Eaves()})));
			m.Gable(3, 1.5, 9, 14.5, 10, 9 * p.rise, p.roof.With(Rows()), p.barn.With(boards), p.ridge, .8);
			for (const double y : {2.4, 6.6, 10.4}) Cow(m, 11.4, y, tropic);
			m.Box(14.8, 1, 2, 15, 15, 3, Paint(R::OAK, 5));
			break;
		case FarmPart::MACHINES:
			for (const double y : {2.4, 7.6, 12.8}) m.Box(9.6, y, 0, 10.2, y + .6, 9, Paint(R::WOOD, 4));
			m.Box(3, 2, 0, 4, 14, 10, p.barn.With(boards));
			// The texture corners are given by hand at about two steps per ground unit, 25 for the
			// length of 12.8 and 17 for the width of 8.4, to keep the rows of tiles evenly sized.
			m.Add({{11, 1.6, 8.6}, {11, 14.4, 8.6}, {2.6, 14.4, 13}, {2.6, 1.6, 13}}, p.roof.With(Rows()),
				{{0, 0}, {25, 0}, {25, 17}, {0, 17}});
			m.Box(11.4, 4, 1.4, 12.8, 7.4, 4.2, Paint(R::RED, 4.6), Paint(R::RED, 6)); // the tractor
			m.Box(11.5, 4, 4.2, 12.7, 5.4, 6.4, Paint(R::STEEL, 2), Paint(R::RED, 5));
			for (const double y : {4.6, 6.9}) m.Barrel(12.9, 13.4, y, 2, .9, DARK, {.sides = 12});
			for (const double y : {9.6, 10.8, 12.0}) m.Bar({11.6, y, .6}, {13.4, y, 2.2}, .2, SHEET);
			break;
		default:          // orchard
			if (tropic) { // maize
				for (int i = 0; i < 20; i++) {
					// The remainder picks one of four columns and the whole-number division one of
					// five rows, so plant 19 stands at x 11.4, y 13.2.
					const double x = 2.4 + i % 4 * 3, y = 2 + i / 4 * 2.8;
					m.Cylinder(x, y, 0, 9, .5, Paint(R::GRASS, 5), {.upper = .2, .sides = 6});
					m.Ball(x, y, 7, .4, Paint(R::GOLD, 6), 6, 4);
				}
				// This leaves the switch, not a loop, so the trees and boxes below belong to the
				// other styles.
				break;
			}
			for (const auto &[x, y] : {Spread{3.4, 3.6}, {3.4, 11}, {9, 7}, {12.6, 12.6}}) {
				Bush(m, x, y, 1.9, 13);
				for (const double a : {.3, 2.0, 4.0, 5.4}) {
					// Fruit hangs on the temperate trees alone, four to a bush, at angles given in
					// radians.
					if (style == FarmStyle::TEMPERATE)
						m.Ball(x + 1.7 * Cosine(a), y + 1.7 * Sine(a), 11, .34, Paint(R::RED, 5), 6, 4);
				}
			}
			for (const double y : {2.4, 4.6}) m.Box(11.6, y, 0, 13, y + 1.4, 4, YELLOW, WHITE);
			for (const auto &[x, y] : {Spread{7, 13}, {13, 8}, {6.6, 2.4}}) m.Ball(x, y, 1.2, .45, WHITE, 8, 4);
			break;
	}
	return m;
}

} // namespace art::world
