/*
 * Builds models of wagons and road vehicles for each kind of load, empty or full. WagonFor and
 * LorryFor put down a chassis, choose a Room that says where the body stands, and let AddBody fill
 * it; AddBody passes toyland loads on to AddToyBody. Bodies take their length from the Room, which
 * is how one drawing serves both wagons and the shorter lorries. Buses outside toyland are
 * modelled whole instead. x runs from back to front, y across and z up.
 */
#include "cargo.h"

#include <algorithm>

#include "toy_paints.h"

namespace art::world {

namespace {

const Paint ORE(R::TILE, 3.6), COPPER_HEAP(R::AMBER, 1.6, 4), CORN(R::GOLD, 5.6, 4), LOG(R::WOOD, 5.4, 4),
	LOG_END(R::OAK, 5.5, 3);
const Paint BARE_STEEL(R::STEEL, 4.6), REEL(R::WHITE, 8.4, 4), DARK_STEEL(R::STEEL, 2);
const Paint BARE_FLOOR(R::COMPANY, .8, 2); ///< of empty wagons: neither like coal nor like the ballast beside them

/** Something heaped between the sides. */
void Heaped(Model &m, const Room &r, double z, const Paint &paint, double rise = 2.2)
{
	// The heap stays inside the walls. Its ridge is shorter than its foot by 1 at each end, or by
	// a third of the length if that is less, so the ends never cross. In a room from -3.5 to 3.5
	// the foot runs from -3.2 to 3.2 and the ridge from -2.2 to 2.2.
	const double a = r.back + .3, b = r.front - .3, w = r.side - .25, ridge = std::min(1.0, (b - a) / 3);
	const Point left = {a + ridge, 0, z + rise}, right = {b - ridge, 0, z + rise};
	m.Add({{a, -w, z}, {b, -w, z}, right, left}, paint);
	m.Add({{b, w, z}, {a, w, z}, left, right}, paint);
	m.Add({{b, -w, z}, {b, w, z}, right}, paint);
	m.Add({{a, w, z}, {a, -w, z}, left}, paint);
}

/** A box with another colour inside its upper rim, which shows whose it is from any side. */
void RimmedBox(Model &m, const Room &r, double height, const Paint &wall, const Paint &inside)
{
	constexpr double RIM = .45;
	// The body is solid: its inside is only a plate .02 above the top, which leaves a rim of
	// OWNER_ROOF around it.
	m.Box(r.back, -r.side, r.floor, r.front, r.side, r.floor + height, wall, OWNER_ROOF);
	m.Flat(r.back + RIM, -r.side + RIM, r.front - RIM, r.side - RIM, r.floor + height + .02, inside);
}

/** Lying tank with a dome. */
void Tank(Model &m, const Room &r, const Paint &paint, const Paint &end)
{
	const double z = r.floor + 3.2, radius = r.side - .08;
	m.Barrel(r.back + .15, r.front - .15, 0, z, radius, paint, {.top = end, .sides = 14});
	const double middle = (r.back + r.front) / 2;
	m.Cylinder(middle, 0, z + 2, z + 4.2, .5, end, {.sides = 8});
}

// Low floor with three pairs of stakes. The step makes the last pair end flush with the front:
// from -3.5 to 3.5 it is 3.25, so they start at -3.3, -.05 and 3.2, each .3 long.
void Stakes(Model &m, const Room &r)
{
	m.Box(r.back, -r.side, r.floor, r.front, r.side, r.floor + 1.2, OWNER, Paint(R::OAK, 3.6));
	for (double x = r.back + .2; x < r.front; x += (r.front - r.back - .5) / 2) {
		for (const double y : {-r.side, r.side - .3}) m.Box(x, y, r.floor + 1.2, x + .3, y + .3, r.floor + 5, OWNER);
	}
}

/** Bodies of toyland: bright sides with a white rim. */
void ToyBox(Model &m, const Room &r, double height, const Paint &wall, const Paint &inside)
{
	m.Box(r.back, -r.side, r.floor, r.front, r.side, r.floor + height, wall.With(Above(height - 1.6, {R::WHITE, 9})),
		inside);
}

// Spreads balls evenly, the outer ones one radius from the ends of the room, and takes the paints
// in turn; `paints` must not be empty.
void Balls(Model &m, const Room &r, double z, double radius, const std::vector<Paint> &paints)
{
	// At least two, since the spacing divides by count - 1. A length of 7 with radius 1.2 gives 7
	// / 1.8, so 3 balls at -2.3, 0 and 2.3.
	const int count = std::max(2, static_cast<int>((r.front - r.back) / (radius * 1.5)));
	for (int i = 0; i < count; i++) {
		const double x = r.back + radius + (r.front - r.back - 2 * radius) * i / (count - 1);
		m.Ball(x, 0, z, radius, paints[i % paints.size()], 12, 6);
	}
}

// Bodies for the loads from SUGAR on. The two tanks, toy mail and the default body look alike
// empty and full.
void AddToyBody(Model &m, Load load, bool full, const Room &r)
{
	const double f = r.floor, middle = (r.back + r.front) / 2;
	switch (load) {
		case Load::SUGAR:
			m.Box(r.back, -r.side, f, r.front, r.side, f + 5,
				TOY_WHITE.With(Dots([](int u, int) { return u / 2 % 2 == 0; }, {R::FIRE, 4.6})), TOY_WHITE);
			if (full) Heaped(m, r, f + 5, TOY_WHITE + .6, 3);
			break;
		case Load::CANDYFLOSS:
			ToyBox(m, r, 5, OWNER, TOY_WHITE);
			if (full) Balls(m, r, f + 6.4, 1.2, {TOY_PINK, TOY_PINK + .8});
			break;
		case Load::TOFFEE:
			m.Box(r.back, -r.side, f, r.front, r.side, f + 3.4, OWNER, TOY_BROWN);
			m.Box(r.back, -r.side, f + 3.4, r.front, r.side, f + 4.4, TOY_WOOD, TOY_BROWN - 1);
			if (full) Heaped(m, r, f + 4.4, Paint(R::OAK, 4.4), 2.6);
			break;
		case Load::BUBBLES: {
			m.Box(r.back, -r.side, f, r.front, r.side, f + 2, OWNER);
			if (full) Balls(m, r, f + 5, 1.1, {Paint(R::SEA, 7, 3), Paint(R::WHITE, 9, 3)});
			for (const double y : {-r.side, r.side}) {
				// Four posts a side. The .01 keeps the last one when adding up the steps has
				// rounded it past the front.
				for (double x = r.back; x <= r.front + .01; x += (r.front - r.back) / 3)
					m.Bar({x, y, f + 2}, {x, y, f + 8}, .1, TOY_YELLOW);
				m.Bar({r.back, y, f + 8}, {r.front, y, f + 8}, .12, TOY_YELLOW);
			}
			break;
		}
		case Load::BATTERIES:
			m.Box(r.back, -r.side, f, r.front, r.side, f + 1.6, OWNER, TOY_WOOD);
			for (const double y : {-.62, .62}) {
				// An empty vehicle shows only a small block in place of each battery.
				if (!full) {
					m.Box(middle - .3, y - .4, f + 1.6, middle + .3, y + .4, f + 3, TOY_YELLOW);
					continue;
				}
				m.Barrel(r.back + .3, r.front - .6, y, f + 3.2, .58, TOY_RED.With(Above(0, {R::GREY, 2.4})),
					{.top = TOY_YELLOW, .sides = 12});
				m.Barrel(r.front - 1.6, r.front - .6, y, f + 3.2, .6, TOY_YELLOW, {.sides = 12});
				m.Barrel(r.front - .6, r.front - .3, y, f + 3.2, .25, TOY_WHITE, {.sides = 8});
			}
			break;
		case Load::COLA:
			Tank(m, r, TOY_RED.With(Dots([](int, int v) { return v % 6 < 2; }, {R::WHITE, 9})), Paint(R::STEEL, 6));
			break;
		case Load::PLASTIC:
			Tank(m, r,
				Paint(R::SEA, 6.8, 4).With(Dots([](int u, int v) { return (u * 3 + v * 5) % 7 < 2; }, {R::FIRE, 5})),
				OWNER);
			break;
		case Load::SWEETS:
			m.Box(r.back, -r.side, f, r.front, r.side, f + 2.4, OWNER);
			m.Barrel(r.back + .2, r.front - .6, 0, f + 5, r.side - .1,
				full ? Paint(R::SEA, 6.6, 3).With([](Sample &s) {
					constexpr Tone SWEETS[] = {{R::FIRE, 5}, {R::GOLD, 7}, {R::LIME, 4}};
					// Along a row three cells of every seven hold a sweet and the rest stay clear:
					// in row 0, column 0 gives k = 0, column 5 gives 15 mod 7 = 1, and column 1
					// gives 3, no sweet.
					const int k = Modulo(s.Column() * 3 + s.Row() * 5, 7);
					if (k < 3) s.Put(SWEETS[k]);
				})
					 : Paint(R::SEA, 7, 3),
				{.top = TOY_RED, .sides = 14});
			break;
		case Load::TOYS:
			ToyBox(m, r, 6, OWNER, TOY_BROWN);
			if (full) {
				m.Ball(r.back + 1, 0, f + 7, .9, Paint(R::OAK, 4), 10, 6);
				m.Box(middle - .5, -.6, f + 6, middle + .6, .6, f + 9, TOY_RED);
				m.Cylinder(r.front - .9, 0, f + 6, f + 10, .7, TOY_YELLOW, {.upper = 0, .sides = 10});
			}
			break;
		case Load::FIZZY_DRINKS:
			ToyBox(m, r, 3, OWNER, TOY_WOOD);
			// From -3.5 to 3.5 this makes five pairs of bottles, and three on a lorry, whose room
			// runs from -3.4 to .8. An empty vehicle keeps just the crate.
			for (double x = r.back + .6; x < r.front; x += 1.3) {
				for (const double y : {-.6, .6}) {
					if (full)
						m.Cylinder(x, y, f + 3, f + 7.5, .42, Paint(R::FIRE, 8.6, 3),
							{.top = TOY_WHITE, .upper = .2, .sides = 8});
				}
			}
			break;
		case Load::TOY_MAIL:
			m.Box(r.back, -r.side, f, r.front, r.side, f + 6, TOY_WHITE.With([](Sample &s) { // the flap of an envelope
				// Two lines fall from the upper corners to the middle, .7 down for each unit
				// inwards: at u = 4 the line is 2.8 below the top.
				if (std::abs(s.v - s.height + std::min(s.u, s.width - s.u) * .7) < 1) s.Put({R::COMPANY, 4});
			}),
				OWNER);
			break;
		default:
			m.Box(r.back, -r.side, f, r.front, r.side, f + 6.4, OWNER.With([](Sample &s) { // round windows with faces
				const double u = Modulo(s.u, 5) - 2.5, v = s.v - 3.8;
				if (u * u + v * v < 4.4) s.Put({R::WHITE, 9});
			}),
				OWNER_ROOF);
			m.Barrel(r.back, r.front, 0, f + 6.2, r.side, TOY_RED, {.sides = 8}, {0, 180});
			break;
	}
}

} // namespace

void AddBody(Model &m, Load load, bool full, const Room &r)
{
	// Relies on the order of Load: every value from SUGAR on goes to AddToyBody, and smaller ones
	// that the switch below does not name end in its default case.
	if (load >= Load::SUGAR) return AddToyBody(m, load, full, r);
	const double f = r.floor, length = r.front - r.back, middle = (r.back + r.front) / 2;
	switch (load) {
		case Load::PASSENGERS: {
			const Texture side =
				Stack({Above(2.4, {R::WHITE, 7.6}), Glazing({.from = 0.6, .low = 2.8, .high = 5.0, .pitch = 2.6})});
			m.Box(r.back, -r.side, f - .2, r.front, r.side, f + 5.6, OWNER.With(side));
			m.Barrel(r.back, r.front, 0, f + 5.4, r.side, OWNER_ROOF, {.sides = 8}, {0, 180});
			break;
		}
		case Load::COAL:
			RimmedBox(m, r, 4, OWNER, BARE_FLOOR);
			if (full) Heaped(m, r, f + 4.2, LOOSE_COAL + .4, 3);
			break;
		case Load::MAIL: {
			const Texture side = [](Sample &s) {
				if (s.v > 4 && s.v < 6) s.Put({R::GOLD, 6.5});
				// Only on wide faces, so narrow ones get the stripe without this block. It comes
				// second and covers the stripe where they meet, between 4 and 5.4.
				if (std::abs(s.u - s.width / 2) < 1.6 && s.v < 5.4 && s.width > 4) s.Put({R::COMPANY, 3});
			};
			RimmedBox(m, r, 7, OWNER.With(side), COACH_WHITE + .6);
			break;
		}
		case Load::OIL: Tank(m, r, OWNER, BLACK + 1); break;
		case Load::WATER: Tank(m, r, Paint(R::SEA, 5.6), OWNER); break;
		case Load::LIVESTOCK: {
			const Texture slats = Dots([](int, int v) { return v % 3 == 2 && v < 6; }, {R::GREY, 2.4, .4});
			m.Box(r.back, -r.side, f, r.front, r.side, f + 6.4, OWNER.With(slats), Paint(R::OAK, 5));
			break;
		}
		case Load::GOODS: {
			const Texture stripe = [](Sample &s) {
				if (s.v > 2 && s.v < 4.6) s.Put({R::COMPANY, 4.6});
			};
			RimmedBox(m, r, 6.8, COACH_WHITE.With(stripe), COACH_WHITE + .8);
			break;
		}
		case Load::FOOD: {
			const Texture stripe = [](Sample &s) {
				if (s.v < 1.8) s.Put({R::COMPANY, 4.6});
				if (Modulo(s.Column(), 5) == 0) s.shade -= .8;
			};
			m.Box(r.back, -r.side, f, r.front, r.side, f + 6.6, Paint(R::WHITE, 8.4).With(stripe), Paint(R::WHITE, 9));
			m.Box(r.front - .8, -.7, f + 6.6, r.front - .1, .7, f + 7.8, BARE_STEEL);
			break;
		}
		case Load::GRAIN:
			RimmedBox(m, r, 4.8, OWNER.With(Ribs(3, 1)), Paint(R::OAK, 3));
			if (full) Heaped(m, r, f + 4.8, CORN);
			break;
		case Load::WOOD:
			Stakes(m, r);
			// Three logs below and two in the gaps above; with a radius of .4, neighbours .8 apart
			// just touch.
			for (const auto &[y, z] : {Spread{-.8, 2.2}, {0, 2.2}, {.8, 2.2}, {-.4, 4}, {.4, 4}}) {
				if (full) m.Barrel(r.back + .2, r.front - .2, y, f + z, .4, LOG, {.top = LOG_END, .sides = 8});
			}
			break;
		case Load::STEEL:
		case Load::PAPER:
			m.Box(r.back, -r.side, f, r.front, r.side, f + 1.2, OWNER, Paint(R::GREY, 4));
			for (const double x : {r.back, r.front - .3}) m.Box(x, -r.side, f + 1.2, x + .3, r.side, f + 3, OWNER);
			if (!full) break;
			if (load == Load::PAPER) {
				// Reels of radius .85 stand 1.7 apart, so they touch.
				for (double x = r.back + 1.1; x < r.front - .6; x += 1.7)
					m.Cylinder(x, 0, f + 1.2, f + 6, .85, REEL, {.sides = 12});
			} else {
				for (const double y : {-.75, 0.0, .75})
					m.Box(r.back + .5, y - .28, f + 1.2, middle, y + .28, f + 2.6, BARE_STEEL, BARE_STEEL + 1);
				m.Barrel(middle + .4, middle + .4 + length * .3, 0, f + 3, .8, BARE_STEEL + .6,
					{.top = DARK_STEEL, .sides = 12});
			}
			break;
		case Load::IRON_ORE:
		case Load::COPPER_ORE: {
			// The body is shorter than the room by 12% at each end, and the heap gets a room of
			// its own to match: for a length of 7 that is .84, so both run from -2.66 to 2.66.
			const double in = length * .12;
			m.Box(r.back + in, -r.side, f, r.front - in, r.side, f + 5, OWNER.With(Ribs(4, 1)), BARE_FLOOR);
			if (full)
				Heaped(m, {r.back + in, r.front - in, f, r.side}, f + 5, load == Load::IRON_ORE ? ORE : COPPER_HEAP);
			break;
		}
		case Load::VALUABLES: {
			const Texture side = [](Sample &s) {
				if (s.v > 4 && s.v < 5.8) s.Put({R::COMPANY, 4.6});
				if (Modulo(s.Column(), 4) == 0) s.shade -= .6;
			};
			m.Box(r.back, -r.side, f, r.front, r.side, f + 6.4, Paint(R::STEEL, 3.2, 4).With(side), OWNER_ROOF);
			break;
		}
		case Load::FRUIT:
			RimmedBox(m, r, 3, OWNER, Paint(R::OAK, 4));
			// Four crates when full, none when empty. Each takes a quarter of the length less .8,
			// minus a gap of .2: 6.2 / 4 - .2 = 1.35 in a room 7 long.
			for (int i = 0; full && i < 4; i++) {
				const double x = r.back + .4 + (length - .8) * i / 4;
				m.Box(x, -.95, f + 2.6, x + (length - .8) / 4 - .2, .95, f + 4.6, Paint(R::OAK, 5),
					i % 2 ? Paint(R::RED, 4.6) : Paint(R::GOLD, 7));
			}
			break;
		default: // rubber
			m.Box(r.back, -r.side, f, r.front, r.side, f + 1.2, OWNER, Paint(R::GREY, 4));
			for (double x = r.back + .8; x < r.front - .4; x += 1.45) {
				for (const double y : {-.6, .6}) {
					// The cylinders stand there either way; only their colours tell full from
					// empty.
					m.Cylinder(x, y, f + 1.2, f + 5, .5, full ? Paint(R::GREY, 5) : OWNER,
						{.top = full ? REEL : BLACK, .sides = 8});
				}
			}
			break;
	}
}

Model WagonFor(Load load, bool full, Chassis chassis)
{
	Model m;
	Room room = {-3.5, 3.5, 2};
	// Must come before the switch, since the smooth chassis sets a room of its own, for passengers
	// too.
	if (load == Load::PASSENGERS) room = {-3.55, 3.55, 2};
	switch (chassis) {
		case Chassis::BOGIES: Bogies(m); break;
		case Chassis::SMOOTH: // a skirt that reaches below the guideway, with rounded ends
			m.Box(-3.2, -1.35, 0, 3.2, 1.35, 2.4, Paint(R::STEEL, 3, 4));
			for (const double x : {-3.2, 3.2}) m.Cylinder(x, 0, 0, 2.4, 1.0, Paint(R::STEEL, 3, 4), {.sides = 12});
			room = {-3.3, 3.3, 2.4};
			break;
		case Chassis::TOY: ToyWheels(m, {-2.3, 2.3}, 3); break;
	}
	AddBody(m, load, full, room);
	return m;
}

namespace {

/** Upright radiator, separate mudguards, spoked wheels. */
void FirstCab(Model &m)
{
	m.Box(2.1, -.8, 1.8, 3.5, .8, 4.4, OWNER, OWNER_ROOF);
	// Set .02 in front of the bonnet's end at 3.5, as two faces in one plane would compete.
	m.Add({{3.52, -.7, 1.8}, {3.52, .7, 1.8}, {3.52, .7, 4.4}, {3.52, -.7, 4.4}}, Paint(R::GREY, 11));
	for (const double y : {-1.3, .8}) m.Box(2.0, y, 2.0, 3.3, y + .5, 2.8, BLACK, BLACK + 1);
	const Texture window = [](Sample &s) {
		if (s.v > 2.6 && s.v < 5 && s.u > .4 && s.u < s.width - .4) s.Put({R::STEEL, 1.2});
	};
	m.Box(1.1, -1.15, 1.8, 2.3, 1.15, 7.4, OWNER.With(window), BLACK + 1);
}

/** Flat front, large windscreen, smooth sides. */
void ThirdCab(Model &m)
{
	const Texture window = [](Sample &s) {
		if (s.v > 3 && s.v < 6 && s.u > .3 && s.u < s.width - .3) s.Put({R::STEEL, 1.0});
	};
	m.Box(1.2, -1.25, 1.2, 3.4, 1.25, 8.4, OWNER.With(window), OWNER_ROOF);
	m.Box(1.2, -1.1, 8.4, 2.2, 1.1, 9.4, OWNER_ROOF);
	m.Add({{3.42, -1.1, 1.4}, {3.42, 1.1, 1.4}, {3.42, 1.1, 2.4}, {3.42, -1.1, 2.4}}, Paint(R::GREY, 12));
}

// The second era shares Bus(); any era other than FIRST and SECOND gets the flat-fronted bus at
// the end.
Model BusOf(Era era)
{
	if (era == Era::SECOND) return Bus();
	Model m;
	Wheels(m, 2.1, -2.1);
	if (era == Era::FIRST) {
		const Texture side = Stack(
			{Above(5.4, {R::WHITE, 7.4}), Glazing({.from = .5, .low = 2.8, .high = 5.2, .pitch = 2.2, .shade = 1})});
		m.Box(-3.4, -1.2, 1.6, 2.0, 1.2, 7.2, OWNER.With(side), OWNER_ROOF);
		m.Box(-2.6, -.9, 7.2, 1.2, .9, 8, COACH_WHITE);
		m.Box(2.0, -.8, 1.6, 3.4, .8, 4.4, OWNER, OWNER_ROOF);
		return m.Add({{3.42, -.7, 1.8}, {3.42, .7, 1.8}, {3.42, .7, 4.2}, {3.42, -.7, 4.2}}, Paint(R::GREY, 11));
	}
	const Texture side = Glazing({.from = .3, .low = 2.4, .high = 6.0, .pitch = 4, .shade = .8});
	m.Box(-3.5, -1.3, 1.2, 3.5, 1.3, 8, OWNER.With(side), COACH_WHITE + .6);
	m.Box(-2.4, -.8, 8, .4, .8, 8.8, COACH_WHITE);
	return m.Add({{3.52, -1.15, 3.2}, {3.52, 1.15, 3.2}, {3.52, 1.15, 7.4}, {3.52, -1.15, 7.4}}, Paint(R::STEEL, 1, 4));
}

} // namespace

// Passengers get a bus, which ignores `full`. Toy passengers get a body over the whole length and
// no cab. All other loads ride behind a cab, in a room that is cut short to make space for it.
Model LorryFor(Load load, bool full, Era era)
{
	if (load == Load::PASSENGERS) return BusOf(era);
	Model m;
	if (era == Era::TOY) {
		ToyWheels(m, {-2.1, 2.1}, 3);
		if (load == Load::TOY_PASSENGERS) {
			AddBody(m, load, full, {-3.3, 3.3, 2});
			m.Bar({-1, 0, 10}, {-1, 0, 13}, .2, Paint(R::GOLD, 7)); // the key that winds it up
			m.Box(-1.9, -.2, 12, -.1, .2, 14.6, Paint(R::GOLD, 7));
			return m;
		}
		m.Box(1.1, -1.3, 1.6, 3.4, 1.3, 8, OWNER.With([](Sample &s) {
			if (s.v > 3 && s.v < 5.4 && s.u > .8 && s.u < s.width - .8) s.Put({R::WHITE, 9});
		}),
			TOY_RED);
		AddBody(m, load, full, {-3.4, .8, 2.2});
		return m;
	}
	Wheels(m, 2.2, -2.2);
	m.Box(-3.3, -1.0, 1.2, 3.0, 1.0, 2.2, GEAR);
	if (era == Era::FIRST)
		FirstCab(m);
	else if (era == Era::SECOND)
		Cab(m);
	else
		ThirdCab(m);
	// FirstCab begins at 1.1 and ThirdCab at 1.2, so a room that ends at .9 leaves a gap behind
	// them. Its floor of 2.2 is the top of the frame.
	AddBody(m, load, full, {-3.4, .9, 2.2});
	return m;
}

} // namespace art::world
