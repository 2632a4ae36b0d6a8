/** Buses and lorries: the cab is company colour with a bright window. */
#include "rolling.h"

namespace art::world {

void Wheels(Model &m, double front, double back)
{
	const Paint tyre(R::GREY, 1.2, 1.5);
	for (const double x : {back, front}) {
		for (const double y : {-1.25, 0.75}) m.Box(x - .65, y, 0, x + .65, y + .5, 2.3, tyre);
	}
}

void Cab(Model &m)
{
	constexpr double BACK = 1.2, FRONT = 3.3, TOP = 7.6;
	const Texture window = [](Sample &s) {
		if (s.v > .2 && s.v < 2.4 && s.u > .5) s.Put({R::STEEL, 1.2});
	};
	m.Box(BACK, -1.2, 1.4, FRONT, 1.2, 4.2, OWNER);
	m.Box(BACK, -1.15, 4.2, FRONT - .5, 1.15, TOP, OWNER.With(window), OWNER_ROOF);
	m.Add({{FRONT - .5, -1.1, 4.2}, {FRONT - .1, -1.1, 4.2}, {FRONT - .1, 1.1, 4.2}, {FRONT - .5, 1.1, 4.2}}, OWNER);
	m.Add({{FRONT, -1.0, 1.6}, {FRONT, 1.0, 1.6}, {FRONT, 1.0, 2.6}, {FRONT, -1.0, 2.6}}, Paint(R::GREY, 12));
}

namespace {

Model Chassis()
{
	Model m;
	Wheels(m, 2.2, -2.2);
	m.Box(-3.3, -1.0, 1.2, 3.0, 1.0, 2.2, GEAR);
	Cab(m);
	return m;
}

} // namespace

/** Lorry with an open body. */
Model Tipper(bool coal)
{
	Model m = Chassis();
	m.Box(-3.4, -1.25, 2.2, 0.9, 1.25, 6, OWNER, BLACK);
	if (!coal) return m;
	m.Box(-3.0, -.95, 6, 0.5, .95, 7.0, LOOSE_COAL);
	return m.Box(-2.2, -.5, 7.0, -.3, .5, 8, LOOSE_COAL);
}

/** Goods lorry: white box body with a stripe in company colour. */
Model Van()
{
	Model m = Chassis();
	const Texture stripe = [](Sample &s) {
		if (s.v > 2 && s.v < 4.6) s.Put({R::COMPANY, 4.6});
	};
	return m.Box(-3.5, -1.3, 2.0, 0.9, 1.3, 9, COACH_WHITE.With(stripe), COACH_WHITE + .8);
}

/** Bus with a row of windows above a white belt. */
Model Bus()
{
	Model m;
	Wheels(m, 2.1, -2.1);
	const Texture side =
		Stack({Band(0, 2, {R::WHITE, 7.6}), Glazing({.from = .5, .low = 3, .pitch = 2.7, .shade = 1})});
	m.Box(-3.4, -1.25, 1.4, 3.4, 1.25, 7.4, OWNER.With(side), OWNER_ROOF);
	m.Box(-2.4, -1.0, 7.4, 2.4, 1.0, 8.4, OWNER_ROOF, OWNER_ROOF + .6);
	m.Box(-.8, -.5, 8.4, .8, .5, 9, BLACK + 4);
	return m.Add({{3.41, -1.1, 4.0}, {3.41, 1.1, 4.0}, {3.41, 1.1, 6.8}, {3.41, -1.1, 6.8}}, Paint(R::STEEL, 1.0, 4));
}

} // namespace art::world
