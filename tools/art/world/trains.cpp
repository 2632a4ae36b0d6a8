/** Engines and wagons, and the paints of all vehicles. */
#include "vehicles.h"

#include "rolling.h"

namespace art::world {

// Defines the paints shared by the vehicles and builds the wagon, coach and railcar, each lying
// along x around the origin. Every model starts with Bogies and then gets its body; Glazing
// supplies the window band, while Mound and Pantograph add optional parts to a model the caller
// owns.
const Paint OWNER(R::COMPANY, 4.6, 5.5);
const Paint OWNER_ROOF(R::COMPANY, 5.2, 4);
const Paint BLACK(R::GREY, 2.2, 4);
const Paint GEAR(R::GREY, 1.4, 1.5);
const Paint COACH_WHITE(R::WHITE, 7.6);
const Paint LOOSE_COAL(R::GREY, 1.6, 4);

void Bogies(Model &m, double from, double to, double half_width)
{
	// Both boxes are 2 long, one starting at from and one ending at to, so the two values must lie
	// more than 4 apart to leave a gap.
	for (const double x : {from, to - 2}) m.Box(x, -half_width, 0, x + 2, half_width, 2, GEAR);
}

Texture Glazing(const Panes &panes)
{
	// The panes are copied into the texture, so the argument may be a temporary.
	return [=](Sample &s) {
		if (s.u <= panes.from || s.u >= s.width - panes.from || s.v <= panes.low || s.v >= panes.high) return;
		// Each pitch ends in a pillar .8 wide: with from .6 and pitch 2.6, glass runs to 2.4 and
		// starts again at 3.2.
		if (Modulo(s.u - panes.from, panes.pitch) < panes.pitch - 0.8) s.Put({R::STEEL, panes.shade, 0.5});
	};
}

/** Open wagon in company colour, with or without its load. */
Model Wagon(bool coal)
{
	Model m;
	Bogies(m);
	m.Box(-3.5, -1.25, 2, 3.5, 1.25, 6, OWNER, BLACK);
	if (coal) Mound(m, LOOSE_COAL + .8);
	return m;
}

void Mound(Model &m, const Paint &load)
{
	// The four slopes are sized for the body in Wagon, starting .2 above its top at 6; there is no
	// underside.
	m.Add({{-3.2, -1, 6.2}, {3.2, -1, 6.2}, {2.2, 0, 8.4}, {-2.2, 0, 8.4}}, load);
	m.Add({{3.2, 1, 6.2}, {-3.2, 1, 6.2}, {-2.2, 0, 8.4}, {2.2, 0, 8.4}}, load);
	m.Add({{3.2, -1, 6.2}, {3.2, 1, 6.2}, {2.2, 0, 8.4}}, load);
	m.Add({{-3.2, 1, 6.2}, {-3.2, -1, 6.2}, {-2.2, 0, 8.4}}, load);
}

/** Passenger coach: white window band on company colour. */
Model Coach()
{
	Model m;
	Bogies(m);
	const Texture side =
		Stack({Above(2.4, {R::WHITE, 7.6}), Glazing({.from = 0.6, .low = 2.8, .high = 5.0, .pitch = 2.6})});
	m.Box(-3.55, -1.25, 1.8, 3.55, 1.25, 7.6, OWNER.With(side));
	m.Barrel(-3.55, 3.55, 0, 7.4, 1.25, OWNER_ROOF, {.sides = 8}, {0, 180});
	return m;
}

/** Power car of a modern train: wedge nose, dark window band; an electric one has its pantograph up. */
Model Railcar(bool electric)
{
	Model m;
	Bogies(m);
	const Texture side =
		Stack({Above(2.4, {R::WHITE, 7.6}), Glazing({.from = 1.5, .low = 2.8, .high = 5.0, .pitch = 2.6})});
	m.Box(-3.55, -1.25, 1.8, 1.6, 1.25, 7.4, OWNER.With(side), OWNER_ROOF);
	m.Box(-3.5, -0.95, 7.4, 1.5, 0.95, 8.8, OWNER_ROOF);
	constexpr double A = 1.6, B = 3.6; // the nose
	for (const double y : {-1.25, 1.25}) {
		// The sides taper from 1.25 to 1 at the tip, and the far one is turned so that both face
		// outwards.
		m.AddTurned(y > 0, {{A, y, 1.8}, {B, y * .8, 1.8}, {B, y * .8, 3.8}, {A, y, 7.4}}, OWNER,
			{{0, 0}, {4, 0}, {4, 2}, {0, 5.6}});
	}
	m.Add({{B, -1, 1.8}, {B, 1, 1.8}, {B, 1, 3.8}, {B, -1, 3.8}}, OWNER);
	m.Add({{A, -1.25, 7.4}, {B, -1, 3.8}, {B, 1, 3.8}, {A, 1.25, 7.4}}, Paint(R::STEEL, 1.0, 3));
	m.Add({{A, -1.0, 7.5}, {A, 1.0, 7.5}, {A - .1, .95, 8.8}, {A - .1, -.95, 8.8}}, OWNER_ROOF);
	if (electric) {
		Pantograph(m, 8.8);
	} else {
		m.Box(-2.6, -.5, 8.8, -.6, .5, 9.5, BLACK, BLACK + 1);
	}
	return m;
}

void Pantograph(Model &m, double roof)
{
	// Both arms meet at the middle of the contact bar, 3.2 above the given roof.
	for (const double y : {-.6, .6}) m.Bar({-1.8, y, roof}, {-.9, 0, roof + 3.2}, .1, BLACK);
	m.Bar({-.9, -.9, roof + 3.2}, {-.9, .9, roof + 3.2}, .1, BLACK);
}

} // namespace art::world
