/** Ships: hull stripe and funnel are company colour, the house is white. */
#include "rolling.h"

namespace art::world {

namespace {

const Paint DECK(R::OAK, 4.4, 4);

} // namespace

// The bow points to +x and the hull is centred on the origin. `deck` and `keel` must keep the same
// number of points in the same order, since panel i joins edge i of both, and that order makes the
// panels face outward.
void Hull(Model &m, const HullPlan &plan)
{
	constexpr double HEIGHT = 7.0;
	const double a = -plan.length / 2, b = plan.length / 2, w = plan.width / 2, bow = plan.bow;
	const std::vector<Point> deck = {{a, -w * .8, HEIGHT}, {a + 1.5, -w, HEIGHT}, {b - bow, -w, HEIGHT},
		{b - bow * .42, -w * .66, HEIGHT + 1}, {b, 0, HEIGHT + 2.2}, {b - bow * .42, w * .66, HEIGHT + 1},
		{b - bow, w, HEIGHT}, {a + 1.5, w, HEIGHT}, {a, w * .8, HEIGHT}};
	const std::vector<Point> keel = {{a + .8, -w * .6, 0}, {a + 2, -w * .8, 0}, {b - bow - .5, -w * .8, 0},
		{b - bow * .5 - .6, -w * .48, 0}, {b - 1.6, 0, 0}, {b - bow * .5 - .6, w * .48, 0}, {b - bow - .5, w * .8, 0},
		{a + 2, w * .8, 0}, {a + .8, w * .6, 0}};
	// Both bands are measured in texture height, which ends at HEIGHT on each panel: red below
	// 1.6, company colour above 7 - 2.6 = 4.4. The raised bow corners count as 7 too, so the
	// stripe climbs with the edge.
	const Paint side = Paint(R::STEEL, 1.6, 3.5).With([](Sample &s) {
		if (s.v < 1.6) s.Put({R::RED, 2.6});
		if (s.v > s.height - 2.6) s.Put({R::COMPANY, 4.6});
	});
	std::vector<Point> floor;
	for (size_t i = 0; i < deck.size(); i++) {
		const size_t j = (i + 1) % deck.size();
		const double length = 2 * Length(deck[j].x - deck[i].x, deck[j].y - deck[i].y);
		m.Add({keel[i], keel[j], deck[j], deck[i]}, side, {{0, 0}, {length, 0}, {length, HEIGHT}, {0, HEIGHT}});
		floor.push_back({deck[i].x, deck[i].y, HEIGHT - .6});
	}
	m.Add(std::move(floor), DECK);
}

void Funnel(Model &m, double x, double radius, double foot, double top)
{
	const Paint soot(R::GREY, 1);
	m.Cylinder(x, 0, foot, top, radius, OWNER, {.top = soot, .sides = 12});
	// Slightly wider and higher than the funnel, so that the black band lies nearer to the viewer
	// and wins over the colour beneath.
	m.Cylinder(x, 0, top - 2, top + .2, radius + .05, BLACK, {.top = soot, .sides = 12});
}

namespace {

// Equals HEIGHT - .6 in Hull, where the floor lies; change both together, or cargo and houses
// float or sink.
constexpr double DECK_HEIGHT = 6.4;

} // namespace

/** Cargo ship: two masts with derricks, hatches with crates, bridge amidships, funnel. */
Model Freighter()
{
	Model m;
	Hull(m);
	const Paint crates[] = {
		Paint(R::TILE, 5), Paint(R::FIR, 4.4), Paint(R::GOLD, 4.2), Paint(R::COMPANY, 4.6), Paint(R::GREY, 10)};
	constexpr double h = DECK_HEIGHT;
	for (const double x : {3.2, 5.8, -6.2, -8.8}) {
		m.Box(x - 1.1, -1.5, h, x + 1.1, 1.5, h + 1.4, Paint(R::FIR, 3.6), Paint(R::FIR, 4.2));
	}
	int i = 0;
	for (const double x : {3.0, 5.4, -6.4, -8.9}) {
		for (int k = 0; k < 2; k++) {
			const double y = k == 0 ? -1.3 : 0.1;
			// Two of the eight places stay empty: i = 2, k = 1 and i = 3, k = 0. The last crate
			// takes colour (3 * 2 + 1) % 5 = 2.
			if ((i + k) % 4 != 3) m.Box(x - .9, y, h + 1.4, x + .9, y + 1.2, h + 4.4, crates[(i * 2 + k) % 5]);
		}
		i++;
	}
	const Paint house = COACH_WHITE.With(Windows({1, 3, 2, 1, 5, 2, -1, -1, {R::STEEL, .6}, {}}));
	m.Box(-4.2, -2.2, h, 0.8, 2.2, h + 6, house);
	m.Box(-2.6, -1.9, h + 6, 0.6, 1.9, h + 11, house);
	m.Box(-2.8, -2.4, h + 11, 0.9, 2.4, h + 12, COACH_WHITE + .5);
	Funnel(m, -3.6, 0.95, h + 5, h + 15);
	// `way` leans each derrick towards the middle, from 7.3 to 3.7 and from -7.6 to -4.
	for (const auto &[x, way] : {Spread{7.3, -1}, {-7.6, 1}}) {
		m.Bar({x, 0, h}, {x, 0, h + 19}, .14, Paint(R::GOLD, 4.6));
		m.Bar({x, 0, h + 5}, {x + 3.6 * way, 1.0, h + 14}, .1, Paint(R::GOLD, 5));
	}
	return m;
}

/** Passenger ferry: two white decks with windows, one funnel. */
Model Ferry()
{
	Model m;
	Hull(m, {.length = 20, .width = 5.6, .bow = 5});
	constexpr double h = DECK_HEIGHT;
	const Paint house = COACH_WHITE.With([](Sample &s) {
		// Five rows are the height of one deck, so a single texture gives both decks windows in
		// rows 2 and 3.
		const int v = s.Row() % 5;
		if (Modulo(s.Column(), 3) < 2 && v > 1 && v < 4 && s.u > 1 && s.u < s.width - 1) s.Put({R::STEEL, .8, .5});
	});
	m.Box(-8.6, -2.3, h, 4.6, 2.3, h + 5, house);
	m.Box(-7.4, -1.9, h + 5, 2.6, 1.9, h + 10, house, Paint(R::WHITE, 8.6));
	m.Box(1.2, -1.6, h + 10, 3.0, 1.6, h + 13.5, house);
	Funnel(m, -2.6, 1.15, h + 9, h + 17);
	for (const double x : {-6.0, -4.4, .2}) m.Box(x, 1.9, h + 10, x + 1.2, 2.5, h + 11.6, Paint(R::COMPANY, 5.5));
	m.Bar({6.8, 0, h}, {6.8, 0, h + 12}, .13, Paint(R::GREY, 12));
	return m;
}

} // namespace art::world
