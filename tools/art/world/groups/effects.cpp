/** Smoke, fire, sparks and bubbles, the moving parts of toyland's works, and what disasters bring. */
#include "../engines.h"
#include "../houses.h"
#include "../rolling.h"
#include "../trees.h"
#include "tiles.h"

namespace art::world {

namespace {

constexpr Leaves BLACK_SMOKE = {1, 2, 3, 4, 5, 6, 7}, BROWN_SMOKE = {4, 5, 54, 7, 55, 56, 9};
constexpr Leaves FIREBALL = {180, 183, 185, 187, 189, 191, 69}, EMBERS = {2, 3, 178, 180, 184, 186, 188};

// --- smoke and fire --------------------------------------------------------------------------------------------------

/** Puffs that grow from one radius to another; the last ones are woven and fade. */
void PutPuffs(Sheet &sheet, int number, int count, double from, double to, const Leaves &shades)
{
	for (int i = 0; i < count; i++) {
		const double radius = from + (to - from) * i / (count - 1);
		sheet.Put(SetFile::BASE, number + i, Trimmed(Puff(radius, shades, number % 89 + i, i >= count - 2)));
	}
}

/** A column of puffs that rise and drift; after `frames` pictures each stands where the next one began. */
Picture Plume(int frame, int frames, int puffs, double height, double drift, double radius, const Leaves &shades)
{
	Picture p(64, 64, -20, -56);
	for (int i = puffs - 1; i >= 0; i--) {
		const double t = (i + static_cast<double>(frame) / frames) / puffs;
		const Picture puff = Puff(radius * (.45 + .75 * t), shades, 3, t > .72);
		p.PutAligned(puff, Nearest(drift * t * t), -Nearest(height * t) - 2);
	}
	return Trimmed(p);
}

/** A ball of fire that grows, darkens to smoke from its edge, and breaks up. */
Picture Explosion(int frame, int frames, double size)
{
	Picture p(80, 80, -40, -40);
	const double t = (frame + 1.0) / frames, radius = size * std::min(1.0, .25 + 1.6 * t),
				 burning = std::max(0.0, 1 - 1.7 * t);
	if (t > .2)
		p.PutAligned(Puff(radius * .82, t > .55 ? BLACK_SMOKE : EMBERS, 7 + frame / 3, t > .8), 0, -Nearest(4 * t));
	if (burning > 0) p.PutAligned(Puff(radius * (.35 + .5 * burning), FIREBALL, 11 + frame / 2));
	Draws draws(5);
	for (int i = 0; i < 18; i++) { // debris
		const double angle = draws.Between(0, 2 * PI), speed = draws.Between(.7, 1.4);
		const double r = size * speed * t * 1.2, fall = size * t * t * .9;
		if (t > .75) continue;
		p.Fill(Nearest(r * Cosine(angle)) - p.x, Nearest(r * Sine(angle) * .7 + fall - size * .4 * t) - p.y, 2, 2,
			i % 3 ? 2 : 187);
	}
	for (int row = 0; row < p.height && t > .88; row += 2) p.Fill(0, row, p.width, 1, 0); // the last smoke
	return Trimmed(p);
}

/** Short bright strokes around a middle. */
Picture Sparks(int count, double from, double to, int seed)
{
	Picture p(24, 24, -12, -12);
	Draws draws(seed);
	for (int i = 0; i < count; i++) {
		const double angle = draws.Between(0, 2 * PI);
		for (double r = from; r <= to; r += .7)
			p.Set(Nearest(r * Cosine(angle)) - p.x, Nearest(r * Sine(angle)) - p.y, r > (from + to) / 2 ? 152 : 15);
	}
	return Trimmed(p);
}

const Group smoke("world smoke", [](Sheet &sheet) {
	PutPuffs(sheet, SPR_SMELTER_SMOKE, 5, 2.4, 7, BROWN_SMOKE);
	PutPuffs(sheet, SPR_DIESEL_SMOKE, 6, 1.5, 4.8, SMOKE);
	PutPuffs(sheet, SPR_STEAM, 5, 2.2, 6.6, STEAM);
	for (int i = 0; i < 8; i++)
		sheet.Put(SetFile::BASE, SPR_CHIMNEY_SMOKE + i, Plume(i, 8, 5, 30, 13, 5.2, PALE_SMOKE));
	for (int i = 0; i < 4; i++)
		sheet.Put(SetFile::BASE, SPR_BREAKDOWN_SMOKE + i, Plume(i, 4, 3, 13, 3, 3.6, BLACK_SMOKE));
	for (int i = 0; i < 16; i++) sheet.Put(SetFile::BASE, SPR_EXPLOSION_LARGE + i, Explosion(i, 16, 22));
	for (int i = 0; i < 12; i++) sheet.Put(SetFile::BASE, SPR_EXPLOSION_SMALL + i, Explosion(i, 12, 11));
	for (int i = 0; i < 6; i++) {
		const double out = 1 + i * .8;
		sheet.Put(SetFile::BASE, SPR_WIRE_SPARKS + i, Sparks(7 - i, std::max(0.0, out - 2), out, 4 + i));
		// these are placed by their upper left corner
		const Picture jump = Sparks(5, 0, 3.6, 20 + i);
		Picture spark(8, 8);
		spark.Put(jump, (8 - jump.width) / 2, (8 - jump.height) / 2);
		sheet.Put(SetFile::BASE, SPR_POWER_SPARKS + i, spark);
	}
});

// --- bubbles ---------------------------------------------------------------------------------------------------------

/** Clear inside, with a rainbow rim and a gleam. */
Picture Bubble(double rx, double ry)
{
	constexpr uint8_t RAINBOW[] = {46, 68, 208, 160, 152, 174};
	Picture p(20, 20, -10, -10);
	for (int row = p.y; row < p.y + 20; row++) {
		for (int column = p.x; column < p.x + 20; column++) {
			const double u = (column + .5) / rx, v = (row + .5) / ry, d = Length(u, v);
			if (d > 1 || d < 1 - 1.5 / std::min(rx, ry)) continue;
			const int colour = static_cast<int>((Angle(v, u) / (2 * PI) + .5) * 5.99);
			p.Set(column - p.x, row - p.y, RAINBOW[colour]);
		}
	}
	p.Fill(Nearest(-rx * .45) - p.x, Nearest(-ry * .5) - p.y, 2, 1, 15);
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
		const double radius = 1.6 + 4.4 * i / 3;
		sheet.Put(SetFile::BASE, SPR_BUBBLE_BORN + i, Moved(Bubble(radius, radius), 0, i == 3 ? -4 : 0));
	}
	for (int i = 0; i < 3; i++)
		sheet.Put(SetFile::BASE, SPR_BUBBLE_BURST + i, Moved(Drops(10 - 3 * i, 5 + 1.4 * i), 0, -4 + i));
	for (int i = 0; i < 5; i++) sheet.Put(SetFile::BASE, SPR_BUBBLE_ABSORBED + i, Bubble(6 - 1.1 * i, 6 - .5 * i));
});

// --- parts that the works of toyland move; placed by their upper left corners ----------------------------------------

/** A box with a light upper edge and a dark rim. */
void Panel(Picture &p, int left, int top, int width, int height, uint8_t colour, uint8_t light, uint8_t dark)
{
	p.Fill(left, top, width, height, dark);
	p.Fill(left + 1, top + 1, width - 2, height - 2, colour);
	p.Fill(left + 1, top + 1, width - 2, std::min(2, height - 2), light);
}

const Group toy_parts("world toy works parts", [](Sheet &sheet) {
	const auto put = [&](int number, const Picture &picture) { sheet.Put(SetFile::BASE, number, picture); };

	Picture frame(44, 84);
	Panel(frame, 0, 8, 8, 76, 151, 153, 146);
	Panel(frame, 36, 8, 8, 76, 151, 153, 146);
	Panel(frame, 0, 0, 44, 12, 67, 69, 62);
	for (int x = 4; x < 42; x += 8) frame.Fill(x, 5, 2, 2, 62);
	put(SPR_TOY_PRESS_FRAME, frame);
	Picture stamp(22, 85);
	Panel(stamp, 7, 0, 8, 76, 183, 186, 179);
	Panel(stamp, 0, 74, 22, 11, 10, 14, 4);
	put(SPR_TOY_PRESS_STAMP, stamp);
	Picture blank(8, 8);
	Panel(blank, 0, 0, 8, 8, 9, 12, 5);
	put(SPR_TOY_BLANK, blank);
	Picture teddy(14, 22);
	Panel(teddy, 1, 10, 12, 11, 183, 186, 179);
	Panel(teddy, 2, 2, 10, 9, 184, 186, 179);
	for (const int x : {1, 9}) Panel(teddy, x, 0, 4, 4, 183, 186, 179);
	for (const int x : {4, 8}) teddy.Fill(x, 5, 2, 2, 1);
	teddy.Fill(5, 8, 4, 2, 68);
	put(SPR_TOY_DONE, teddy);

	Picture site(30, 40);
	for (const int x : {0, 24}) Panel(site, x, 0, 6, 40, 66, 68, 62);
	for (int y = 4; y < 38; y += 7) site.Fill(6, y, 18, 2, 183);
	put(SPR_BUBBLE_CATCHER_SITE, site);
	Picture piston(26, 18);
	Panel(piston, 0, 0, 26, 8, 183, 186, 179);
	for (int x = 4; x < 24; x += 8) piston.Fill(x, 2, 4, 5, 15);
	Panel(piston, 10, 7, 6, 11, 66, 69, 62);
	put(SPR_BUBBLE_CATCHER_PISTON, piston);

	Picture machine(26, 34);
	Panel(machine, 2, 12, 14, 22, 151, 153, 146);
	for (int i = 0; i < 22; i++) machine.Fill(2 + i, 10 - i / 4, 2, 4, 183);
	machine.Fill(7, 6, 4, 8, 67);
	put(SPR_TOFFEE_MACHINE, machine);
	Picture hammer(14, 12);
	Panel(hammer, 0, 0, 14, 9, 58, 59, 54);
	hammer.Fill(6, 9, 3, 3, 107);
	put(SPR_TOFFEE_HAMMER, hammer);

	for (int load = 0; load < 5; load++) {
		Picture sieve(34, 38);
		for (const int x : {2, 31}) sieve.Fill(x, 0, 1, 24, 59);
		Panel(sieve, 0, 24, 34, 13, 151, 153, 146);
		for (int x = 0; x < 30 && load > 0; x++) {
			const int heap = std::max(0, load * 3 - std::abs(x - 15) * load / 6);
			sieve.Fill(2 + x, 25 - heap, 1, heap, x < 15 ? 15 : 14);
		}
		put(SPR_SUGAR_SIEVE + load, sieve);
	}
	for (int size = 0; size < 4; size++) {
		const int width = 10 + 20 * size / 3, height = 6 + 4 * size;
		Picture pile(width, height);
		for (int x = 0; x < width; x++) {
			const double t = 2.0 * x / (width - 1) - 1;
			const int rise = std::max(1, Nearest(height * (1 - t * t)));
			pile.Fill(x, height - rise, 1, rise, t < 0 ? 15 : 14);
		}
		put(SPR_SUGAR_PILE + size, pile);
	}
	for (int i = 0; i < 6; i++) {
		Picture falling(30, 30);
		Draws draws(8);
		for (int grain = 0; grain < 46; grain++) {
			const int x = draws.Below(30), y = draws.Below(30);
			falling.Fill(x, (y + 5 * i) % 30, 1, 2, 15);
		}
		put(SPR_SUGAR_FALLING + i, falling);
	}
});

// --- rotors ----------------------------------------------------------------------------------------------------------

/** Two crossed blades; turning, they are a woven disk with two brighter streaks. */
Picture Rotor(int step, bool toy)
{
	Picture p(46, 24, -23, -12);
	const double turn = .5 + step * PI / 6;
	for (int row = 0; row < p.height; row++) {
		for (int column = 0; column < p.width; column++) {
			const double u = (column + p.x + .5) / 22, v = (row + p.y + .5) / 11, d = Length(u, v);
			if (d > 1) continue;
			const double away = std::min(std::abs(Sine(Angle(v, u) - turn)), std::abs(Cosine(Angle(v, u) - turn))) * d;
			const bool blade = away < (step == 0 ? .09 : .14);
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
	constexpr Heading VIEWS[] = {Heading::NE, Heading::SE, Heading::SW, Heading::NW};
	for (int i = 0; i < 4; i++) {
		put(SPR_SUBMARINE_SMALL + i, DrawDisaster(Submarine(15, Paint(R::STEEL, 4)), VIEWS[i], true));
		put(SPR_SUBMARINE_BIG + i, DrawDisaster(Submarine(22, Paint(R::GREY, 2.4, 4)), VIEWS[i], true));
	}

	const auto with_flash = [](Picture picture, int column, int row) {
		Picture p = Part(picture, -6, -6, picture.width + 12, picture.height + 12);
		p.PutAligned(Puff(2.6, FIREBALL, 3), column, row);
		return Trimmed(p);
	};
	const Model jet = Painted(
		Plane({.length = 13, .radius = .8, .nose = 3, .span = 5, .chord = 5, .sweep = 4, .delta = true}), R::STEEL, 0);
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
