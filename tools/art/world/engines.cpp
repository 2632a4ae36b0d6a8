/*
 * Builds the shapes of steam engines, locos, ships, aircraft and toyland vehicles out of boxes,
 * barrels, plates and single planes, with +x ahead, y across and z up. The builders that take a
 * plan first turn its lengths into a few places along x and then set the parts relative to these,
 * so that a longer boiler or nose moves its neighbours; the others use fixed numbers. Each call
 * fills a model of its own and returns it, so no call depends on an earlier one. Mirroring a plane
 * in x or y reverses the sense of its corners, which is what the flag passed to AddTurned and
 * Plate makes up for.
 */
#include "engines.h"

#include <algorithm>

#include "rolling.h"
#include "toy_paints.h"

namespace art::world {

namespace {

const Paint GLASS(R::STEEL, 1.0, 3), SOOT(R::GREY, 1), CAB_ROOF(R::GREY, 8, 3);

/** A white stripe along the foot tells engines from what they pull. */
void Stripe(Sample &s)
{
	// Nose passes v as the height above the foot, so the stripe runs on into the slanted ends at
	// one height: with a foot of 1.8 it lies between z 2.3 and 4.1.
	if (s.v > .5 && s.v < 2.3) s.Put({R::WHITE, 7.6});
}

} // namespace

// --- engines ---------------------------------------------------------------------------------------------------------

Model SteamEngineOf(const SteamPlan &plan)
{
	Model m;
	// Laid out from the front backwards. The default plan gives a cab from .2 back to -1.05 and a
	// tender that would end at -3.65; the uses below cut that off at -3.6, so a longer boiler
	// shortens the tender instead of the engine growing.
	const double cab_front = 3.45 - plan.boiler - .75, cab_back = cab_front - 1.25,
				 tender = cab_back - .3 - plan.tender;
	m.Box(std::max(tender, -3.6), -0.9, 0, 3.3, 0.9, 2, GEAR);
	// The casing replaces boiler, tanks and chimney, so radius, chimney, mouth, tanks and black
	// have no effect on a covered engine. Dome, cab, tender, plough and cow catcher are still
	// built, and striped still reaches the tender.
	if (plan.covered) {
		m.Box(cab_back, -1.25, 1, 3.4, 1.25, 7.6, OWNER.With(Band(2, 4, {R::WHITE, 7.6})), OWNER_ROOF);
		m.Barrel(cab_front, 3.4, 0, 6.8, 1.05, OWNER, {.upper = .8, .sides = 14});
		m.Barrel(3.4, 3.9, 0, 5.4, .9, BLACK, {.upper = .4, .sides = 14});
	} else {
		m.Box(cab_front - .8, -1.2, 2, 3.5, 1.2, 2.9, Paint(R::RED, 3.2, 3));
		m.Barrel(cab_front - .1, 2.7, 0, 5.6, plan.radius, plan.black ? BLACK : OWNER, {.sides = 14});
		if (plan.tanks) m.Box(cab_front, -1.25, 2.9, 2.2, 1.25, 6.6, OWNER, OWNER_ROOF);
		// The bands are .05 and .04 thicker than the boiler they surround; with the same radius
		// their surfaces would coincide with its own.
		if (plan.striped) m.Barrel(1.4, 2.3, 0, 5.6, plan.radius + .05, COACH_WHITE, {.sides = 14});
		m.Barrel(2.7, 3.45, 0, 5.6, plan.radius + .04, BLACK, {.sides = 14});
		// Widens upwards: the default mouth of .42 starts as .336 at the foot. The foot is fixed
		// at z 7, whatever the radius of the boiler.
		m.Cylinder(
			3.05, 0, 7, 7 + plan.chimney, plan.mouth * .8, BLACK, {.top = SOOT, .upper = plan.mouth, .sides = 8});
	}
	// Halfway between the cab and x 3, so it moves with the boiler's length: at 1.6 for the
	// default plan.
	m.Cylinder((cab_front + 3) / 2, 0, 7, 9.8, plan.dome, Paint(R::GOLD, 6.5, 3), {.sides = 8});
	const Texture window = [](Sample &s) {
		if (s.v > 4 && s.v < 6.4 && s.u > .6 && s.u < s.width - .6) s.Put({R::STEEL, 1});
	};
	// Unlike the window it has no upper limit, so the dark opening reaches up to the roof.
	const Texture open_cab = [](Sample &s) {
		if (s.v > 4.4 && s.u > .6 && s.u < s.width - .6) s.Put({R::GREY, 2});
	};
	m.Box(cab_back, -1.25, 2, cab_front, 1.25, 10, plan.closed_cab ? OWNER.With(window) : OWNER.With(open_cab));
	m.Box(cab_back - .3, -1.4, 10, cab_front + .25, 1.4, 10.8, CAB_ROOF);
	const Paint side = plan.striped ? OWNER.With(Band(1, 3, {R::WHITE, 7.6})) : OWNER;
	m.Box(std::max(tender, -3.6), -1.2, 2, cab_back - .3, 1.2, 6.4, side, LOOSE_COAL);
	// The heap is inset by .3 at the back and .4 at the front. Once the tender is cut off at -3.6,
	// its length stays positive while the boiler is shorter than 4.05.
	m.Box(std::max(tender, -3.6) + .3, -0.8, 6.4, cab_back - .7, 0.8, 7.6, LOOSE_COAL);
	// Two planes meet in a ridge that leans back from x 4.4 at the foot to 4.0 at the top. Both
	// list their corners in the same sense as seen from the front; a plain mirror image of one
	// would face backwards.
	if (plan.plough) {
		m.Add({{3.5, -1.3, 0}, {4.4, 0, 0}, {4.0, 0, 4.6}, {3.5, -1.3, 4.6}}, Paint(R::STEEL, 4.6));
		m.Add({{4.4, 0, 0}, {3.5, 1.3, 0}, {3.5, 1.3, 4.6}, {4.0, 0, 4.6}}, Paint(R::STEEL, 4.6));
	}
	for (const double y : {-.9, -.3, .3, .9}) {
		// The bars draw together towards the rail: those at .9 end at .45.
		if (plan.cow_catcher) m.Bar({3.5, y, 2.4}, {4.2, y * .5, 0}, .14, Paint(R::RED, 4));
	}
	return m;
}

namespace {

/** A slanted end with its windscreen, at +x or at -x. */
void Nose(Model &m, double root, double length, double tip, double foot, int way, const Paint &side)
{
	// The slant starts at the body's end and grows by length in the direction of way, 1 or -1.
	const double a = root, b = root + way * length;
	const bool back = way < 0;
	for (const double y : {-1.25, 1.25}) {
		// One mirroring turns a plane round and a second one turns it back: at the front the side
		// at +y is turned, at the back the one at -y. The factor .8 brings 1.25 down to 1, where
		// the end plane below begins.
		m.AddTurned((y > 0) != back, {{a, y, foot}, {b, y * .8, foot}, {b, y * .8, tip}, {a, y, 7.4}}, side,
			{{0, 0}, {4, 0}, {4, tip - foot}, {0, 7.4 - foot}});
	}
	m.AddTurned(back, {{b, -1, foot}, {b, 1, foot}, {b, 1, tip}, {b, -1, tip}}, side);
	// the lower part of the slant is body, the upper one glass
	const double t = length > 1.4 ? .5 : 0, x = b + (a - b) * t, z = tip + (7.4 - tip) * t, w = 1 + .25 * t;
	if (t > 0) m.AddTurned(back, {{x, -w, z}, {b, -1, tip}, {b, 1, tip}, {x, w, z}}, OWNER_ROOF);
	m.AddTurned(back, {{a, -1.25, 7.4}, {x, -w, z}, {x, w, z}, {a, 1.25, 7.4}}, GLASS);
}

} // namespace

// Splits the length from -3.6 to 3.6 into bonnet, slant, body, slant and bonnet. The body takes
// what the ends leave, so the ends together must stay well below 7.2.
Model Loco(const LocoPlan &plan)
{
	Model m;
	const double foot = plan.smooth ? 2.2 : 1.8, end = 3.6;
	if (plan.smooth)
		m.Box(-3.3, -1.4, 0, 3.3, 1.4, 2.4, Paint(R::STEEL, 3, 4));
	else
		Bogies(m);
	const double a = -end + plan.back + plan.back_bonnet, b = end - plan.front - plan.front_bonnet;
	std::vector<Texture> side;
	if (plan.white_band) side.push_back(Above(2.4, {R::WHITE, 7.6}));
	if (plan.windows) side.push_back(Glazing({.from = .8, .low = 2.8, .high = 5.0, .pitch = 2.6}));
	if (plan.grilles) {
		side.push_back([](Sample &s) {
			// Leaves out the narrow ends of the body and 3 at both ends of its sides, which keeps
			// the grilles clear of the cab windows: those stop at 2.4.
			if (s.width > 6 && s.u > 3 && s.u < s.width - 3 && s.v > 2.8 && s.v < 4.8 && s.Column() % 2 == 0)
				s.Put({R::GREY, 3});
		});
	}
	if (!plan.white_band) side.push_back(Stripe);
	if (!plan.windows) { // the cabs' side windows and, where the end is upright, its windscreen
		side.push_back([](Sample &s) {
			// A narrow face counts as cab over its whole width and so gets a windscreen. On a face
			// 10 wide the glass goes from .5 to 2.4 and from 7.6 to 9.5.
			const bool cab = s.width < 6 || s.u < 2.4 || s.u > s.width - 2.4;
			if (cab && s.u > .5 && s.u < s.width - .5 && s.v > 3 && s.v < 5) s.Put({R::STEEL, .8, .5});
		});
	}
	m.Box(a, -1.25, foot, b, 1.25, 7.4, OWNER.With(Stack(side)), OWNER_ROOF);
	m.Box(a + .1, -0.95, 7.4, b - .1, 0.95, 8.8, plan.ribbed_roof ? Paint(R::STEEL, 4).With(Ribs(3, 1)) : OWNER_ROOF);
	const Paint nose = plan.white_band ? OWNER : OWNER.With(Stripe);
	// Without the test, a length of 0 would lay the nose's end and its glass flat on the upright
	// end of the body.
	if (plan.front > 0) Nose(m, b, plan.front, plan.tip, foot, 1, nose);
	if (plan.back > 0) Nose(m, a, plan.back, plan.tip, foot, -1, nose);
	const Paint bonnet =
		OWNER.With(Stack({Stripe, Dots([](int u, int v) { return v == 3 && u % 3 < 2; }, {R::GREY, 3})}));
	// A bonnet starts at the body and not at the tip of the slant. Where an end has both, the
	// bonnet passes through the nose, being narrower, and sticks out by its own length.
	if (plan.front_bonnet > 0) m.Box(b, -.95, foot, end, .95, 5.6, bonnet, OWNER_ROOF);
	if (plan.back_bonnet > 0) m.Box(-end, -.95, foot, a, .95, 5.6, bonnet, OWNER_ROOF);
	if (plan.pantographs > 0) Pantograph(m, 8.8);
	// Pantograph takes no place along x, so the second one is built in a model of its own and
	// joined with an offset of 3. Higher counts still give two.
	if (plan.pantographs > 1) {
		Model other;
		Pantograph(other, 8.8);
		m.Join(other.At(3, 0));
	}
	// Stands just on wheeled engines that have neither pantographs nor passenger windows.
	if (plan.pantographs == 0 && !plan.smooth && !plan.windows) m.Box(-1, -.4, 8.8, .4, .4, 9.5, BLACK, BLACK + 1);
	return m;
}

// --- ships -----------------------------------------------------------------------------------------------------------

/** Long flat deck with pipes, bridge at the stern. */
Model Tanker()
{
	Model m;
	Hull(m);
	const Paint pipe(R::TILE, 4.4);
	for (const double y : {-.9, 0.0, .9}) m.Bar({-4, y, 8}, {7, y, 8}, .22, pipe);
	// Lies .6 above the pipes along the deck, so that it crosses over them.
	for (const double x : {-2.0, 2.0, 6.0}) m.Bar({x, -2, 8.6}, {x, 2, 8.6}, .2, pipe);
	const Paint house = COACH_WHITE.With(Windows({1, 3, 2, 1, 5, 2, -1, -1, {R::STEEL, .6}, {}}));
	m.Box(-9.2, -2.2, 6.4, -5.4, 2.2, 13, house);
	// Every storey starts at the z where the one below ends, 13 and then 18, so a change of height
	// has to be carried upwards.
	m.Box(-8.4, -1.9, 13, -5.6, 1.9, 18, house);
	m.Box(-8.6, -2.5, 18, -5.4, 2.5, 19, COACH_WHITE + .5);
	Funnel(m, -8.4, 1, 12, 23);
	m.Bar({7.4, 0, 6}, {7.4, 0, 18}, .14, Paint(R::GOLD, 4.6));
	return m;
}

/** Round black skirt, low cabin, two propellers. */
Model Hovercraft()
{
	Model m;
	m.Box(-8, -3.6, 0, 6, 3.6, 4, BLACK, BLACK + 1);
	// The round bow is a whole cylinder centred on the end of the box. Its radius has to equal
	// half the box's width, 3.6 here and 3 for the deck, or a step would show at the sides.
	m.Cylinder(6, 0, 0, 4, 3.6, BLACK, {.top = BLACK + 1, .sides = 20});
	m.Box(-8, -3, 4, 6, 3, 5.4, OWNER, Paint(R::WHITE, 7));
	m.Cylinder(6, 0, 4, 5.4, 3, OWNER, {.top = Paint(R::WHITE, 7), .sides = 20});
	m.Box(-6, -2.2, 5.4, 5, 2.2, 10.4, COACH_WHITE.With(Glazing({.from = .6, .low = 1.4, .high = 3.8, .pitch = 2.6})),
		OWNER_ROOF);
	for (const double y : {-2.0, 2.0}) {
		m.Box(-7.4, y - .25, 5, -6.4, y + .25, 15, OWNER);
		m.Barrel(-7.7, -7.4, y, 15, 1.7, Paint(R::STEEL, 5), {.sides = 14});
	}
	return m;
}

// --- aircraft --------------------------------------------------------------------------------------------------------

Model Plane(const PlanePlan &plan)
{
	Model m;
	// The origin lies a little ahead of the middle: a length of 15 reaches from -8.1 to 6.9.
	const double z = 6.5, r = plan.radius, back = -plan.length * .54, front = plan.length * .46;
	const Paint skin = plan.ribbed ? Paint(R::STEEL, 5.6).With(Ribs(2, .9)) : COACH_WHITE;
	// Places along x with the radius there; the loop joins neighbours by tapering rings. The
	// default plan gives -8.1, -5.9, -3.7, 0, 4.1, 5.3, 6.42 and 6.9.
	const std::vector<Spread> body = {{back, .2}, {back + 2.2, r * .62}, {back + 4.4, r * .94}, {0, r},
		{front - plan.nose - 1.2, r}, {front - plan.nose, r * .86}, {front - plan.nose * .3, r * .45}, {front, .1}};
	for (size_t i = 0; i + 1 < body.size(); i++) {
		// On short planes the places can get out of order. With a length of 8 the third lies at
		// .08, behind which 0 follows; that ring is dropped, and the next one starts at 0 again.
		if (body[i + 1].u <= body[i].u) continue;
		const Round round = {.upper = body[i + 1].v, .sides = 8, .open = true};
		// The two arcs, 164 and 196 degrees, close the ring, since 368 is 8 again. Changing a
		// bound in one means changing it in the other, or a gap opens.
		m.Barrel(body[i].u, body[i + 1].u, 0, z, body[i].v, skin, round, {8, 172});
		m.Barrel(body[i].u, body[i + 1].u, 0, z, body[i].v, OWNER, round, {172, 368});
	}
	if (plan.hump)
		m.Barrel(front - 5, front - plan.nose, 0, z + 2.2, r * .7, skin, {.upper = r * .5, .sides = 10}, {0, 180});
	const Paint wing(R::WHITE, 6.6, 4.5);
	const double lift = plan.high_wing ? 2.4 : -1, c = plan.chord;
	for (const int s : {-1, 1}) {
		const bool turned = s > 0;
		const double tip = plan.span, sweep = plan.sweep;
		// With the default plan the root runs from -1.36 to 2.04 and the tip from -.19 to 1.24. A
		// delta's trailing edge does not depend on the sweep but on the chord.
		const double lead = c * .6 - sweep, trail = plan.delta ? -c * .55 : lead - c * .42; // at the tip
		const auto on_wing = [&](double t,
								 double part) { // t from root to tip, part from the trailing to the leading edge
			const double a = -c * .4 + (trail + c * .4) * t, b = c * .6 + (lead - c * .6) * t;
			return a + (b - a) * part;
		};
		Plate(m,
			{{c * .6, s * .5, z + lift}, {-c * .4, s * .5, z + lift}, {trail, s * tip, z + lift + 1.4},
				{lead, s * tip, z + lift + 1.4}},
			.7, wing, turned);
		// The outer fifth in the owner's colour. It lies slightly above the line of the wing,
		// which would be at 1.12 here, so that it isn't hidden in it.
		Plate(m,
			{{on_wing(.8, 1), s * tip * .8, z + lift + 1.2}, {on_wing(.8, 0), s * tip * .8, z + lift + 1.2},
				{trail, s * tip, z + lift + 1.4}, {lead, s * tip, z + lift + 1.4}},
			.9, OWNER, turned);
		// Half the number, rounded down, goes on each wing; the odd propeller follows at the nose.
		// Places are .36, .66 and .96 of the span, so more than three on a side would hang beyond
		// the tip.
		for (int i = 0; i < plan.props / 2; i++) {
			const double t = .36 + .3 * i, x = on_wing(t, 1), y = s * tip * t;
			m.Barrel(x - 2.2, x + .8, y, z + lift + .4, .5, OWNER, {.top = BLACK, .sides = 10});
			m.Box(x + .8, y - .9, z + lift, x + .9, y + .9, z + lift + .8, Paint(R::GREY, 4));
		}
		for (int i = 0; i < plan.jets / 2; i++) {
			const double t = .36 + .3 * i, x = on_wing(t, 1);
			m.Barrel(x - 1.2, x + .9, s * tip * t, z + lift - 1, .52, Paint(R::STEEL, 5), {.top = BLACK, .sides = 10});
		}
		for (int i = 0; i < plan.tail_jets / 2; i++)
			m.Barrel(back + 2, back + 4.4, s * (r + .5), z + .8, .5, Paint(R::STEEL, 5), {.top = BLACK, .sides = 10});
		if (plan.canard)
			Plate(m,
				{{front - 2, s * .4, z}, {front - 3.4, s * .4, z}, {front - 3.2, s * 2.4, z},
					{front - 2.6, s * 2.4, z}},
				.6, wing, turned);
		if (plan.tail == Tail::NONE || plan.delta) continue;
		// The fin's top reaches from back - .5 to back + .9. The high tailplane, from back - .6 to
		// back + 1.3 at its root, encloses that, so the two look joined.
		const double height = plan.tail == Tail::HIGH ? z + 8.6 : z + .6,
					 from = back + (plan.tail == Tail::HIGH ? 1.3 : 2);
		Plate(m,
			{{from, s * .2, height}, {from - 1.9, s * .2, height}, {from - 2, s * 3.1, height + .2},
				{from - 1, s * 3.1, height + .2}},
			.6, wing, turned);
		if (plan.tail != Tail::TRIPLE) continue;
		// The outer fins have an outer face at 2.9 and an inner one at 2.8 that looks the other
		// way; either alone would be seen from one side.
		m.AddTurned(turned,
			{{from - .8, 2.9 * s, z}, {from - 2.2, 2.9 * s, z}, {from - 2.4, 2.9 * s, z + 6},
				{from - 1.4, 2.9 * s, z + 6}},
			OWNER);
		m.AddTurned(!turned,
			{{from - .8, 2.8 * s, z}, {from - 2.2, 2.8 * s, z}, {from - 2.4, 2.8 * s, z + 6},
				{from - 1.4, 2.8 * s, z + 6}},
			OWNER);
	}
	for (const double y : {-.16, .16}) {
		if (plan.tail == Tail::NONE) break;
		m.AddTurned(
			y > 0, {{back + 2.6, y, z + 1}, {back, y, z + 1}, {back - .5, y, z + 9}, {back + .9, y, z + 9}}, OWNER);
	}
	if (plan.props % 2 == 1) {
		m.Box(front - .2, -1.1, z - .4, front, 1.1, z + .4, Paint(R::GREY, 4));
		m.Barrel(front - 1.4, front - .1, 0, z, .8, OWNER, {.top = BLACK, .sides = 10});
	}
	if (plan.tail_jets % 2 == 1)
		m.Barrel(back + .4, back + 3, 0, z + 3, .55, Paint(R::STEEL, 5), {.top = BLACK, .sides = 10});
	const double screen = front - plan.nose;
	return m.Add({{screen + .1, -.7, z + 1.2}, {screen + .1, .7, z + 1.2}, {screen - .6, .6, z + 2.7},
					 {screen - .6, -.6, z + 2.7}},
		GLASS);
}

Model Helicopter(const CopterPlan &plan)
{
	Model m;
	const Paint body(plan.body.ramp, plan.body.shade, 5.5), glass = Paint(R::STEEL, 2.4, 4);
	const double z = 5, r = plan.radius;
	for (const double y : {-1.1, 1.1}) {
		m.Bar({-2, y, .6}, {2.4, y, .6}, .14, BLACK);
		for (const double x : {-1.0, 1.2}) m.Bar({x, y, .6}, {x, y * .6, z - 1.4}, .1, BLACK);
	}
	m.Barrel(-plan.cabin / 2, plan.cabin / 2, 0, z, r, body, {.sides = 14});
	// Starts with the cabin's radius, so that it closes on the cabin without a step.
	m.Barrel(plan.cabin / 2, plan.cabin / 2 + 1.3, 0, z, r, plan.bubble ? Paint(R::SEA, 5.5, 4) : glass,
		{.upper = .4, .sides = 14});
	m.Barrel(-plan.cabin / 2 - 1, -plan.cabin / 2, 0, z + .6, .5, body, {.upper = r, .sides = 14, .open = true});
	const double end = -plan.cabin / 2 - plan.boom;
	// Two bars draw together from 2 apart at the cabin to .6 at the end, in place of the closed,
	// tapering boom.
	if (plan.bubble) {
		m.Bar({-plan.cabin / 2, 0, z + 1}, {end, 0, z + 2.4}, .16, BLACK + 1);
		m.Bar({-plan.cabin / 2, 0, z - 1}, {end, 0, z + 1.8}, .12, BLACK + 1);
	} else {
		m.Barrel(end, -plan.cabin / 2, 0, z + 1.4, .25, body, {.upper = .6, .sides = 10});
	}
	for (const double y : {-.12, .12}) {
		m.AddTurned(y > 0, {{end + 1.2, y, z + 1}, {end - .4, y, z + 1}, {end - 1, y, z + 6}, {end, y, z + 6}}, OWNER);
	}
	if (plan.fan) m.Barrel(end - .2, end + .1, 0, z + 3, 1.0, BLACK, {.sides = 12});
	// The model stops at the mast; it has no rotor blades.
	m.Cylinder(0, 0, z + 2, z + 5, .3, BLACK, {.sides = 8});
	constexpr double GROWN = 1.25; // beside aeroplanes true ones would be specks
	// Comes last, so all numbers above are in units before growing: the default boom ends at -6.5
	// and lands at -8.125. Heights stay as they are, and with them the skids' distance to the
	// ground.
	return m.Mapped([](const Point &p) { return Point{p.x * GROWN, p.y * GROWN, p.z}; });
}

// --- toyland ---------------------------------------------------------------------------------------------------------

/** Helicopter like a bumble bee. */
Model ToyBee()
{
	Model m;
	// Bands three dots wide: u from 0 to 2 stays yellow, 3 to 5 turns dark.
	const Paint stripes = TOY_YELLOW.With(Dots([](int u, int) { return u / 3 % 2 == 1; }, {R::GREY, 2}));
	m.Barrel(-4, -1, 0, 7, .3, stripes, {.upper = 2, .sides = 16});
	m.Barrel(-1, 2, 0, 7, 2, stripes, {.upper = 1.9, .sides = 16});
	m.Ball(2.6, 0, 7, 1.6, Paint(R::COMPANY, 5), 14, 8);
	for (const int s : {-1, 1}) {
		m.Ball(3.6, s * .8, 8.6, .5, TOY_WHITE, 8, 4);
		m.Bar({3, s * .4, 10}, {4, s * 1.0, 13}, .1, BLACK);
		m.Bar({-1, s * 1.2, .4}, {1.6, s * 1.2, .4}, .16, BLACK);
	}
	m.Cylinder(0, 0, 10, 13, .3, BLACK, {.sides = 8});
	return m;
}

/** Balsa wood with a rubber band below the fuselage. */
Model BalsaPlane()
{
	Model m;
	m.Box(-6.5, -.3, 6, 6, .3, 7.4, TOY_WOOD);
	for (const int s : {-1, 1}) {
		// The wings rise from 7.4 at the root to 9 at the tips, while the tailplane stays level.
		Plate(m, {{2.6, 0, 7.4}, {-.6, 0, 7.4}, {-.6, s * 7.6, 9}, {2.6, s * 7.6, 9}}, .5, TOY_WOOD + .4, s > 0);
		Plate(m, {{-4.8, 0, 7.4}, {-6.6, 0, 7.4}, {-6.6, s * 2.8, 7.4}, {-4.8, s * 2.8, 7.4}}, .5, TOY_WOOD, s > 0);
	}
	for (const double y : {-.1, .1})
		m.AddTurned(y > 0, {{-4.8, y, 7}, {-6.6, y, 7}, {-6.6, y, 13}, {-5.6, y, 13}}, OWNER);
	m.Bar({5.8, 0, 4.8}, {-4.6, 0, 5.6}, .14, TOY_RED);
	m.Box(6, -2.2, 5.6, 6.2, 2.2, 7, TOY_RED);
	return m;
}

/** Paper dart with an owner's nose. */
Model PaperDart()
{
	Model m;
	const Paint paper(R::WHITE, 8.4, 6);
	const Texture nose = [](Sample &s) {
		if (s.u > s.width - 5) s.Put({R::COMPANY, 4.6});
	};
	for (const int s : {-1, 1}) {
		const std::vector<Point> wing = {{7, 0, 7}, {-7, s * .4, 7.4}, {-7, s * 5.4, 8.6}};
		// A sheet has no thickness, so both faces use the same corners, turned opposite ways; the
		// lower one is a shade darker to tell them apart.
		m.AddTurned(s > 0, wing, paper.With(nose)).AddTurned(s < 0, wing, paper - 1);
		const std::vector<Point> keel = {{7, 0, 7}, {-7, s * .4, 7.4}, {-6, 0, 3}};
		m.AddTurned(s > 0, keel, paper - .6).AddTurned(s < 0, keel, paper - .6);
	}
	return m;
}

/** Flying plate with a tea cup as its cabin. */
Model TeaCupSaucer()
{
	Model m;
	m.Cylinder(0, 0, 4, 6, 2.6, TOY_WHITE, {.upper = 5.6, .sides = 26});
	m.Cylinder(0, 0, 6, 6.6, 5.6, OWNER, {.top = TOY_WHITE, .sides = 26});
	m.Cylinder(0, 0, 6.6, 13, 1.6, TOY_WHITE.With(Dots([](int, int v) { return v == 3 || v == 4; }, {R::COMPANY, 4.6})),
		{.top = Paint(R::WOOD, 4), .upper = 2.6, .sides = 20});
	m.Bar({-2.2, 0, 11.6}, {-3.6, 0, 10.6}, .2, TOY_WHITE);
	m.Bar({-3.6, 0, 10.6}, {-2, 0, 8.4}, .2, TOY_WHITE);
	return m;
}

/** Rocket plane with three fins. */
Model ToyRocketPlane()
{
	Model m;
	m.Barrel(-5, 2, 0, 7, 1.6, OWNER, {.top = BLACK, .sides = 16});
	m.Barrel(2, 6.4, 0, 7, 1.6, TOY_WHITE, {.upper = .2, .sides = 16});
	for (const int s : {-1, 1})
		Plate(m, {{-.6, s * 1.2, 6.4}, {-5, s * 1.2, 6.4}, {-6, s * 5.4, 6.4}, {-4, s * 5.4, 6.4}}, .8, TOY_RED, s > 0);
	for (const double y : {-.14, .14})
		m.AddTurned(y > 0, {{-1.4, y, 10}, {-5, y, 10}, {-6.4, y, 17}, {-4.6, y, 17}}, TOY_RED);
	// Narrower than the hull, .9 against 1.6, so the black end still shows as a ring around the
	// flame.
	m.Barrel(-5.6, -5, 0, 7, .9, Paint(R::FIRE, 10, 1).Glowing(), {.sides = 12});
	m.Ball(2.4, 0, 10.4, .8, Paint(R::SEA, 5), 10, 6);
	return m;
}

/** Clockwork engine with a key in its roof. */
Model ToyEngineWithKey()
{
	Model m;
	ToyWheels(m, {-2.2, 0, 2.2}, 3);
	m.Box(-3.4, -1.3, 2, 3.4, 1.3, 8, OWNER.With([](Sample &s) {
		if (s.v > 3 && s.v < 5 && Modulo(s.u, 4) > 1.4) s.Put({R::WHITE, 9});
	}),
		TOY_RED);
	m.Bar({0, 0, 8}, {0, 0, 11}, .25, TOY_YELLOW);
	return m.Box(-1.6, -.25, 10.6, 1.6, .25, 13.6, TOY_YELLOW);
}

/** Fat steam engine with a bell and a smiling front. */
Model ToyEngineWithBell()
{
	// Built upon the plain toy engine, so changes to that one show here too; the plate and the
	// bell are placed by its measures.
	Model m = ToyEngine();
	m.Barrel(2.8, 3.1, 0, 6.2, 1.4, TOY_WHITE, {.sides = 16});
	m.Ball(-.1, 0, 10.6, .55, TOY_YELLOW + 1, 8, 5);
	return m;
}

/** Diesel with big headlamps. */
Model ToyDiesel()
{
	Model m;
	ToyWheels(m, {-2.4, 2.4}, 3);
	m.Box(-3.4, -1.3, 2, 3.2, 1.3, 6.4, OWNER.With(Above(3, {R::WHITE, 9})), TOY_YELLOW);
	m.Box(-2.6, -1.2, 6.4, .6, 1.2, 10, TOY_RED.With([](Sample &s) {
		if (s.v > .8 && s.v < 2.8 && s.u > .8 && s.u < s.width - .8) s.Put({R::WHITE, 9});
	}),
		TOY_YELLOW);
	for (const double y : {-.7, .7})
		m.Barrel(3.2, 3.7, y, 5, .55, TOY_WHITE, {.top = Paint(R::GOLD, 8.4).Glowing(), .sides = 10});
	return m;
}

/** Electric engine with a spring as pantograph. */
Model ToyElectric()
{
	Model m;
	ToyWheels(m, {-2.4, 2.4}, 3);
	m.Box(-3.4, -1.3, 2, 3.4, 1.3, 8.4, OWNER.With([](Sample &s) {
		if (s.v > 3 && s.v < 5.2 && (s.u < 3.4 || s.u > s.width - 3.4) && s.u > .8 && s.u < s.width - .8)
			s.Put({R::WHITE, 9});
	}),
		TOY_YELLOW);
	for (int i = 0; i < 6; i++)
		m.Bar({i % 2 ? .7 : -.7, 0, 8.4 + i * .8}, {i % 2 ? -.7 : .7, 0, 9.2 + i * .8}, .14, Paint(R::STEEL, 6));
	return m;
}

/** Monorail car shaped like a ladybird. */
Model ToyLadybird()
{
	Model m;
	m.Box(-3.2, -1, 0, 3, 1, 2.2, BLACK);
	const Texture spots = [](Sample &s) {
		// Measures from the middle of cells of 6 by 3.4, so one circle repeats over the whole
		// shell.
		const double u = Modulo(s.u, 6) - 3, v = Modulo(s.v, 3.4) - 1.7;
		if (u * u + v * v < 1.6) s.Put({R::GREY, 1.6});
	};
	// Half a barrel with its axis at 2.2, just where the box below ends; the lower half would be
	// hidden.
	m.Barrel(-3.6, 2, 0, 2.2, 1.5, OWNER.With(spots), {.sides = 14}, {0, 180});
	m.Ball(2.4, 0, 4, 1.2, BLACK, 12, 6);
	for (const int s : {-1, 1}) m.Ball(3.3, s * .6, 5.4, .4, TOY_WHITE, 8, 4);
	return m;
}

/** Round monorail car like a boiled sweet. */
Model ToyBonbon()
{
	Model m;
	m.Box(-2.6, -1, 0, 2.6, 1, 2.2, TOY_WHITE);
	// Summing u and v makes the bands slanted: sums of 0 to 2 are white, 3 to 5 keep the owner's
	// colour.
	const Paint sweet = OWNER.With(Dots([](int u, int v) { return (u + v) / 3 % 2 == 0; }, {R::WHITE, 9}));
	m.Barrel(-2.2, 2.2, 0, 6, 1.5, sweet, {.sides = 16});
	for (const int s : {-1, 1}) m.Barrel(s * 2.2, s * 3.6, 0, 6, .4, TOY_RED, {.upper = 1.3, .sides = 12});
	return m;
}

} // namespace art::world
