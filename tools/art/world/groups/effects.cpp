/** Smoke, fire, sparks and bubbles, rotors, and what disasters bring. */
#include <algorithm>

#include "../engines.h"
#include "../houses.h"
#include "../rolling.h"
#include "../trees.h"
#include "tiles.h"

namespace art::world {

namespace {

// Paints the pictures of short-lived and moving things from formulas and stores them in a sheet,
// one sprite number per animation step. Small functions either fill a Picture, whose x and y place
// its upper left corner relative to the drawing point, or build a Model that DrawDisaster renders;
// the four groups call them and shift the results into place. A step's look follows from its index
// and fixed arguments, so no picture depends on one drawn before it. Random draws start from fixed
// or index-derived seeds, which keeps the results repeatable.
constexpr Leaves BLACK_SMOKE = {1, 1, 2, 2, 3, 4, 5}, BROWN_SMOKE = {4, 5, 54, 7, 55, 56, 9};
constexpr Leaves FIREBALL = {180, 183, 185, 187, 189, 191, 69};

// --- smoke and fire --------------------------------------------------------------------------------------------------

struct Growth {
	double from, to; ///< radius
	int solid;       ///< pictures; all after them are woven and let see what is behind
};

// The radius grows in equal steps and reaches both ends: 2.4 to 7 in five pictures gives 2.4,
// 3.55, 4.7, 5.85 and 7. Dividing by count - 1 requires at least two pictures; with one, 0 / 0
// would make the radius not a number.
void PutPuffs(Sheet &sheet, int number, int count, const Growth &growth, const Leaves &shades)
{
	for (int i = 0; i < count; i++) {
		const double radius = growth.from + (growth.to - growth.from) * i / (count - 1);
		sheet.Put(SetFile::BASE, number + i, Trimmed(Puff(radius, shades, number % 89 + i, i >= growth.solid)));
	}
}

/** A column of puffs that rise and drift; after `frames` pictures each stands where the next one began. */
Picture Plume(int frame, int frames, int puffs, double height, double drift, double radius, const Leaves &shades)
{
	// The canvas spans columns -20 to 43 and rows -56 to 7, with most room above and to the right,
	// where the column rises and drifts.
	Picture p(64, 64, -20, -56);
	// Counting down draws the oldest, highest puffs first, so the younger ones below end up in
	// front.
	for (int i = puffs - 1; i >= 0; i--) {
		// Age from 0 up to just under 1. With 5 puffs and 8 frames, puff 1 in frame 4 has 1.5 / 5
		// = .3. Puff 0 in a frame 8 would have 1 / 5, which is puff 1 in frame 0, and that closes
		// the loop. It also needs the constant 3 passed to Puff below: a value that varied with i
		// would make the shape jump at the seam.
		const double t = (i + static_cast<double>(frame) / frames) / puffs;
		const Picture puff = Puff(radius * (.45 + .75 * t), shades, 3, t > .72);
		// Height grows evenly with age but drift with its square, so the column starts upright and
		// bends over: with height 30 and drift 13, a puff of age .5 is 15 up but just 3 across.
		p.PutAligned(puff, Nearest(drift * t * t), -Nearest(height * t) - 2);
	}
	return Trimmed(p);
}

/**
 * A heap of fireballs that grow apart, cool from white to red, and go on as smoke that thins out.
 * Every pixel shows the fireball nearest to the viewer: its heat, or when that is spent its light and shade.
 */
Picture Explosion(int frame, int frames, double size)
{
	constexpr uint8_t HEAT[] = {179, 181, 183, 185, 186, 187, 188, 189, 190, 69, 15}, SOOT[] = {1, 2, 3, 4, 5, 6, 7};
	constexpr int BALLS = 15, LEVELS = std::size(HEAT);
	// The .7 keeps t inside 0 to 1 without touching either end: 16 frames give .04 to .98. The
	// heap spreads fast at first through the square root, while its rise sets in late through t
	// squared.
	const double t = (frame + .7) / frames, spread = size * (.3 + .7 * std::sqrt(t)), rise = size * .5 * t * t;
	Picture p(80, 80, -40, -44);
	// Depths computed below are never negative, so -99 lets the first ball that covers a pixel win
	// it.
	std::vector<double> nearest(p.pixels.size(), -99);
	// Restarting from the same seed in each frame gives ball i the same random size and burning
	// time throughout. A draw added or made conditional inside the loop would shift the values of
	// the balls and debris after it.
	Draws draws(5);
	for (int i = 0; i < BALLS; i++) {
		// Turning by the golden angle and going outwards with the square root of the index spreads
		// the balls evenly over a disk, without visible rows. Ball 0 sits in the middle.
		const double angle = i * 2.39996, away = std::sqrt(static_cast<double>(i) / BALLS);
		// Outer balls burn out sooner. Leaving out the random part, the front of the middle ball
		// loses its heat at t = 1.15 / 1.9, about .6, and that of the outermost at about .43.
		const double radius = spread * draws.Between(.3, .44), spent = 1.9 * t + .35 * away + draws.Between(-.1, .1);
		const double x = spread * .66 * away * Cosine(angle), y = spread * .54 * away * Sine(angle) - rise;
		for (int row = 0; row < p.height; row++) {
			for (int column = 0; column < p.width; column++) {
				const double u = (column + p.x + .5 - x) / radius, v = (row + p.y + .5 - y) / radius, d = u * u + v * v;
				if (d > 1) continue;
				// `front` is the height of the ball's surface over this pixel, 1 in its middle and
				// 0 at its rim. Balls near the centre of the heap get up to half the spread added,
				// so the heap bulges towards the viewer.
				const double front = std::sqrt(1 - d), depth = front * radius + (1 - away) * spread * .5;
				double &nearest_yet = nearest[static_cast<size_t>(row) * p.width + column];
				if (depth <= nearest_yet) continue;
				nearest_yet = depth;
				// Heat fades towards a ball's rim, so smoke shows there first. Light falls off to
				// the right and downwards, which lights the smoke from the upper left.
				const double heat = 1.15 - spent - .45 * (1 - front), light = .5 + .3 * front - .3 * u - .35 * v;
				// Both values can leave the range 0 to 1, so the index is clamped. Heat .5 gives
				// Floor(5.5) = 5 and entry 187; a fresh ball's heat above 1 stays at the last
				// entry.
				const auto shade = [](double part, int count) { return std::clamp(Floor(part * count), 0, count - 1); };
				p.Set(column, row, heat > 0 ? HEAT[shade(heat, LEVELS)] : SOOT[shade(light, std::size(SOOT))]);
			}
		}
	}
	for (int row = 0; row < p.height; row++) { // thinning smoke: every second pixel, then every fourth
		for (int column = 0; column < p.width; column++) {
			// `fourth` spares just the pixels with even row and even column. Of 16 frames, 12 and
			// 13 lose half their pixels, and 14 and 15 lose three quarters.
			const bool second = (column + row) % 2 != 0, fourth = second || row % 2 != 0;
			if ((t > .74 && second) || (t > .9 && fourth)) p.Set(column, row, 0);
		}
	}
	for (int i = 0; i < 12 && t < .6; i++) { // glowing debris
		const double angle = draws.Between(0, 2 * PI), reach = size * draws.Between(1.1, 1.7) * t * 1.8;
		// Negative at first, so debris is thrown up before it drops: it is highest at t = .16 and
		// back at its starting height at t = .32.
		const double fall = size * (2.2 * t * t - .7 * t);
		p.Fill(Nearest(reach * Cosine(angle)) - p.x, Nearest(reach * Sine(angle) * .6 + fall) - p.y, 2, 2,
			i % 3 ? 187 : 69);
	}
	return Trimmed(p);
}

/** Short bright strokes around a middle. */
Picture Sparks(int count, double from, double to, int seed)
{
	Picture p(24, 24, -12, -12);
	Draws draws(seed);
	for (int i = 0; i < count; i++) {
		const double angle = draws.Between(0, 2 * PI);
		// Steps of .7 move less than a pixel along either axis, so a stroke has no gaps. Its inner
		// half gets entry 15 and its outer half 152.
		for (double r = from; r <= to; r += .7)
			p.Set(Nearest(r * Cosine(angle)) - p.x, Nearest(r * Sine(angle)) - p.y, r > (from + to) / 2 ? 152 : 15);
	}
	return Trimmed(p);
}

const Group smoke("world smoke", [](Sheet &sheet) {
	PutPuffs(sheet, SPR_SMELTER_SMOKE, 5, {2.4, 7, 1}, BROWN_SMOKE);
	PutPuffs(sheet, SPR_DIESEL_SMOKE, 6, {1.5, 4.8, 3}, SMOKE);
	PutPuffs(sheet, SPR_STEAM, 5, {2.2, 6.6, 4}, STEAM);
	// The frame count given to Plume must equal the number of pictures stored, or the animation
	// jumps where it starts over.
	for (int i = 0; i < 8; i++)
		sheet.Put(SetFile::BASE, SPR_CHIMNEY_SMOKE + i, Plume(i, 8, 5, 30, 13, 5.2, PALE_SMOKE));
	for (int i = 0; i < 4; i++)
		sheet.Put(SetFile::BASE, SPR_BREAKDOWN_SMOKE + i,
			Moved(Plume(i, 4, 4, 20, 5, 4.2, BLACK_SMOKE), 0, -8)); // above the roof
	for (int i = 0; i < 16; i++) sheet.Put(SetFile::BASE, SPR_EXPLOSION_LARGE + i, Explosion(i, 16, 26));
	for (int i = 0; i < 12; i++) sheet.Put(SetFile::BASE, SPR_EXPLOSION_SMALL + i, Explosion(i, 12, 11));
	for (int i = 0; i < 6; i++) {
		// The strokes travel outwards and get fewer: picture 0 has 7 from 0 to 1, picture 5 has 2
		// from 3 to 5. The inner end is held at 0 while `out` is below 2.
		const double out = 1 + i * .8;
		sheet.Put(SetFile::BASE, SPR_WIRE_SPARKS + i, Sparks(7 - i, std::max(0.0, out - 2), out, 4 + i));
		// these are placed by their upper left corner
		const Picture jump = Sparks(5, 0, 3.6, 20 + i);
		// The strokes are centred in a frame of fixed size, because trimmed pictures differ in
		// size and would make the sparks hop. The frame itself must stay untrimmed: its empty
		// margin is part of the placing.
		Picture spark(8, 8);
		spark.Put(jump, (8 - jump.width) / 2, (8 - jump.height) / 2);
		sheet.Put(SetFile::BASE, SPR_POWER_SPARKS + i, spark);
	}
});

// --- bubbles ---------------------------------------------------------------------------------------------------------

/** A clear ball: a light rim that turns to rainbow colours below, a thin sheen inside, and a gleam. */
Picture Bubble(double rx, double ry)
{
	constexpr uint8_t RIM[] = {15, 15, 15, 161, 160, 174, 46, 67, 208, 159, 160, 161}; // clockwise from the left
	Picture p(20, 20, -10, -10);
	for (int row = 0; row < p.height; row++) {
		for (int column = 0; column < p.width; column++) {
			const double u = (column + p.x + .5) / rx, v = (row + p.y + .5) / ry, d = Length(u, v);
			if (d > 1) continue;
			// The rim is about 1.15 pixels wide along the shorter half-axis: with 6 by 6 it begins
			// at d = .81. Tiny bubbles become mostly rim.
			const bool rim = d > 1 - 1.15 / std::min(rx, ry);
			if (rim) {
				// The angle is turned into twelfths of a circle. Rows count downwards, so it runs
				// clockwise: the top gives 3, the right 6 and the bottom 9. An angle of exactly PI
				// would give 12, past the end of RIM, hence the limit of 11.
				const int part = std::min(11, static_cast<int>((Angle(v, u) / (2 * PI) + .5) * 12));
				p.Set(column, row, RIM[part]);
			} else if ((column + row) % 2 != 0) {
				p.Set(column, row, u + v > .2 ? 160 : 161);
			}
		}
	}
	// The gleam comes last because it may overlap the rim and the woven inside.
	p.Fill(Nearest(-rx * .55) - p.x, Nearest(-ry * .55) - p.y, 2, 2, 15);
	return Trimmed(p);
}

Picture Drops(int count, double radius)
{
	Picture p(20, 20, -10, -10);
	for (int i = 0; i < count; i++) {
		const double angle = i * 2 * PI / count + .3;
		p.Fill(Nearest(radius * Cosine(angle)) - p.x, Nearest(radius * Sine(angle)) - p.y, 1, 2, i % 2 ? 160 : 15);
	}
	return Trimmed(p);
}

const Group bubbles("world bubbles", [](Sheet &sheet) {
	constexpr Spread SHAPES[] = {{6, 6}, {6, 4.6}, {4.6, 6}};
	for (int i = 0; i < 3; i++)
		sheet.Put(SetFile::BASE, SPR_BUBBLE + i, Moved(Bubble(SHAPES[i].u, SHAPES[i].v), 0, -4));
	for (int i = 0; i < 4; i++) {
		// Radii of 1.6, 3.07, 4.53 and 6. The last picture is also moved up by 4, so it equals the
		// first one of the floating bubble and the change between them is not seen.
		const double radius = 1.6 + 4.4 * i / 3;
		sheet.Put(SetFile::BASE, SPR_BUBBLE_BORN + i, Moved(Bubble(radius, radius), 0, i == 3 ? -4 : 0));
	}
	// The drops thin out from 10 to 7 to 4 while their ring widens from 5 to 7.8 and sinks by a
	// pixel per picture.
	for (int i = 0; i < 3; i++)
		sheet.Put(SetFile::BASE, SPR_BUBBLE_BURST + i, Moved(Drops(10 - 3 * i, 5 + 1.4 * i), 0, -4 + i));
	for (int i = 0; i < 5; i++) sheet.Put(SetFile::BASE, SPR_BUBBLE_ABSORBED + i, Bubble(6 - 1.1 * i, 6 - .5 * i));
});

// --- rotors ----------------------------------------------------------------------------------------------------------

/** Two crossed blades, slim enough to leave the helicopter in sight; turning, they are a woven disk with streaks. */
Picture Rotor(int step, bool toy)
{
	Picture p(46, 24, -23, -12);
	// Step 0 is the rotor at rest; steps 1 to 3 turn it by 30 degrees each. Crossed blades look
	// alike after 90 degrees, so going from step 3 back to step 1 is again a turn of 30.
	const double turn = .5 + step * PI / 6;
	for (int row = 0; row < p.height; row++) {
		for (int column = 0; column < p.width; column++) {
			const double u = (column + p.x + .5) / 22, v = (row + p.y + .5) / 11, d = Length(u, v);
			if (d > 1) continue;
			// Distance from the nearer of the two blade axes, as a part of the rotor's radius: the
			// sine measures it from one axis and the cosine from the one across.
			const double away = std::min(std::abs(Sine(Angle(v, u) - turn)), std::abs(Cosine(Angle(v, u) - turn))) * d;
			const bool blade = away < (step == 0 ? .05 : .1);
			// At rest, whatever is not blade stays empty. When turning, one pixel in eight is kept
			// between the blades, which forms the disk.
			if (step == 0 ? !blade : !blade && ((column + row) % 4 != 0 || row % 2 != 0)) continue;
			p.Set(column, row, toy ? (blade ? 68 : 15) : blade ? (step == 0 ? 3 : 6) : 10);
		}
	}
	p.Fill(21, 10, 4, 3, toy ? 183 : 1);
	return p;
}

const Group rotors("world rotors", [](Sheet &sheet) {
	for (int step = 0; step < 4; step++) {
		sheet.Put(SetFile::BASE, SPR_ROTOR + step, Rotor(step, false));
		sheet.Put(SetFile::TOYLAND, SPR_ROTOR + step, Rotor(step, true));
	}
});

// --- disasters -------------------------------------------------------------------------------------------------------

/** In every pilot's colours but a company's. */
Model Painted(Model model, Ramp ramp, double shade)
{
	// The model arrives as a copy, so the caller's own keeps its paint. Faces with another ramp
	// are left alone.
	for (Face &face : model.faces) {
		if (face.paint.ramp != R::COMPANY) continue;
		face.paint.ramp = ramp;
		face.paint.shade += shade;
	}
	return model;
}

Picture DrawDisaster(const Model &model, Heading heading, bool at_sea = false)
{
	const Look look = {.sampling = 4, .ground_shadow = at_sea, .shadow = 16, .from = -99, .to = 99};
	return Moved(Trimmed(Render(model.Turn(heading), {-60, -60, 60, 60}, look)), 0, 2); // hung 1, 1 before the middle
}

Model Zeppelin(bool broken)
{
	Model m;
	const Paint skin = Paint(R::WHITE, 7).With(Ribs(6, .6));
	constexpr Spread HULL[] = {{-13, .2}, {-10, 1.8}, {-5, 3}, {2, 3.2}, {8, 2.6}, {12, 1.2}, {13.4, .1}};
	for (int i = 0; i < 6; i++) {
		// The broken hull sags at both ends: its six sections sink by 4, 2, 0, 0, 2.4 and 4.8.
		const double sink = broken ? (i < 3 ? -(2.0 - i) * 2 : (i - 3) * -2.4) : 0;
		m.Barrel(HULL[i].u, HULL[i + 1].u, 0, 12 + sink, HULL[i].v, skin,
			{.upper = HULL[i + 1].v, .sides = 16, .open = !broken});
	}
	for (const int s : {-1, 1})
		Plate(m, {{-9, s * 1., 12}, {-13, s * 1., 12}, {-13, s * 4., 12}, {-11, s * 4., 12}}, .8, Paint(R::RED, 4),
			s > 0);
	for (const double y : {-.2, .2})
		m.AddTurned(y > 0, {{-9, y, 15}, {-13, y, 14}, {-13.4, y, 22}, {-11, y, 22}}, Paint(R::RED, 4.4));
	return m.Box(0, -.7, 2.4, 5, .7, 5,
		Paint(R::GREY, 5).With(Dots([](int u, int v) { return v == 1 && u % 3 < 2; }, {R::GOLD, 8})));
}

Model Wreck()
{
	Model m;
	const Paint bone(R::GREY, 2.2, 3);
	for (int i = 0; i < 7; i++) {
		// Ribs are widest in the middle, 2.6 against 1.1 at the ends, and their tops cycle through
		// 9, 7 and 5 for a ragged outline.
		const double x = -10 + i * 3.2, r = 2.6 - std::abs(i - 3) * .5, top = 9 - i % 3 * 2;
		m.Bar({x, -r, 0}, {x + .6, -r * .7, top}, .2, bone);
		m.Bar({x, r, 0}, {x + .6, r * .6, top * .8}, .2, bone);
		m.Bar({x + .6, -r * .7, top}, {x + .8, r * .6, top * .8}, .2, bone);
	}
	m.Bar({-11, 0, 4}, {10, 0, 6}, .24, bone);
	Heap(m, 0, 0, 9, 3, 3, Paint(R::GREY, 1.6), 3);
	return m;
}

Model Saucer(double radius, int lights)
{
	Model m;
	const Paint metal(R::STEEL, 5.4);
	m.Cylinder(0, 0, 2, 4, radius * .5, metal - 1, {.upper = radius, .sides = 26});
	m.Cylinder(0, 0, 4, 6, radius, metal, {.top = metal + 1, .upper = radius * .55, .sides = 26});
	m.Dome(0, 0, 6, radius * .5, radius * 1.3, Paint(R::SEA, 6, 4), 20);
	for (int i = 0; i < 10; i++) {
		const double a = i * PI / 5;
		// `lights` is 0 or 1 and picks which half of the ten lamps is gold. The two pictures swap
		// the halves, so showing them in turn makes the lamps blink.
		const Paint lamp = (i % 2 == lights ? Paint(R::GOLD, 9) : Paint(R::FIRE, 6)).Glowing();
		m.Ball(radius * .84 * Cosine(a), radius * .84 * Sine(a), 4.6, radius * .1 + .12, lamp, 8, 4);
	}
	return m;
}

Model Submarine(double length, const Paint &paint)
{
	Model m;
	const double half = length / 2;
	m.Barrel(-half, half - 2, 0, .4, 1.6, paint, {.sides = 14}, {0, 180});
	m.Barrel(half - 2, half, 0, .4, 1.6, paint, {.upper = .3, .sides = 14}, {0, 180});
	m.Box(-1.6, -.6, 3, 1.4, .6, 9, paint, paint + 1);
	m.Bar({0, 0, 9}, {0, 0, 14}, .16, paint);
	// Two bars start at the bow and run 5 units back while spreading from .3 to 2.4 off the middle
	// line.
	for (const int s : {-1, 1})
		m.Bar({half, s * .3, .2}, {half - 5, s * 2.4, .2}, .24, Paint(R::WHITE, 9, 1)); // the wave at the bow
	return m;
}

const Group disasters("world disasters", [](Sheet &sheet) {
	const auto put = [&](int number, const Picture &picture) { sheet.Put(SetFile::BASE, number, picture); };
	put(SPR_ZEPPELIN, DrawDisaster(Zeppelin(false), Heading::SE));
	Picture burning = DrawDisaster(Zeppelin(true), Heading::SE);
	for (const auto &[column, row] : {Spread{8, -14}, {-10, -20}, {22, -4}})
		burning.PutAligned(Puff(5.5, FIREBALL, 4), Nearest(column), Nearest(row));
	put(SPR_ZEPPELIN + 1, burning);
	put(SPR_ZEPPELIN + 2, DrawDisaster(Wreck(), Heading::SE));
	for (int lights = 0; lights < 2; lights++)
		put(SPR_UFO_SMALL + lights, DrawDisaster(Saucer(3.4, lights), Heading::SE));
	put(SPR_UFO_BIG, DrawDisaster(Saucer(10, 0), Heading::SE));
	// The order sets the sprite number, as each view is stored at its index after the first.
	constexpr Heading VIEWS[] = {Heading::NE, Heading::SE, Heading::SW, Heading::NW};
	for (int i = 0; i < 4; i++) {
		put(SPR_SUBMARINE_SMALL + i, DrawDisaster(Submarine(15, Paint(R::STEEL, 4)), VIEWS[i], true));
		put(SPR_SUBMARINE_BIG + i, DrawDisaster(Submarine(22, Paint(R::GREY, 2.4, 4)), VIEWS[i], true));
	}

	const auto with_flash = [](Picture picture, int column, int row) {
		// Six pixels are added on each side so that the flash has room beyond the craft's outline;
		// trimming then removes what stays empty.
		Picture p = Part(picture, -6, -6, picture.width + 12, picture.height + 12);
		p.PutAligned(Puff(2.6, FIREBALL, 3), column, row);
		return Trimmed(p);
	};
	const Model jet = Painted(
		Plane({.length = 13, .radius = .8, .nose = 3, .span = 5, .chord = 5, .sweep = 4, .delta = true}), R::STEEL, 0);
	// The same picture serves with and without the flash, so the jet itself does not shift between
	// the two.
	const Picture flying = DrawDisaster(jet, Heading::NE);
	put(SPR_JET_ATTACK, flying);
	put(SPR_JET_ATTACK + 1, with_flash(flying, 12, -12));
	put(SPR_JET_HUNTER, DrawDisaster(jet, Heading::SW));
	const Picture helicopter =
		DrawDisaster(Helicopter({.cabin = 4.4, .boom = 4.6, .body = {R::FIR, 2.6}}), Heading::SW);
	put(SPR_HELICOPTER_ATTACK, helicopter);
	put(SPR_HELICOPTER_ATTACK + 1, with_flash(helicopter, -9, 3));
});

} // namespace

} // namespace art::world
