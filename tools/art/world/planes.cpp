/** Aeroplanes: white above; belly, fin and engines in company colour. */
#include <algorithm>

#include "rolling.h"

namespace art::world {

// Builds a slab by lifting the outline by the thickness. The order of the corners decides which
// way a face looks, so an outline mirrored to the other side must be reversed first. The list is
// taken by value, which leaves the caller's corners alone.
void Plate(Model &m, std::vector<Point> corners, double thickness, const Paint &paint, bool turned)
{
	if (turned) std::reverse(corners.begin(), corners.end());
	std::vector<Point> top = corners;
	for (Point &p : top) p.z += thickness;
	m.Add(top, paint);
	m.AddTurned(true, corners, paint);
	for (size_t i = 0; i < corners.size(); i++) {
		// The modulo closes the ring: with four corners the last side runs from 3 back to 0.
		const size_t j = (i + 1) % corners.size();
		m.Add({corners[i], corners[j], top[j], top[i]}, paint);
	}
}

/** Twin-propeller airliner with a rounded nose. */
Model Airliner()
{
	Model m;
	constexpr double z = 6.5, r = 1.15;
	constexpr Spread BODY[] = {{-8, .2}, {-6, .7}, {-3.5, 1.05}, {0, r}, {3.5, r}, {5.2, .95}, {6.3, .6}, {6.9, .15}};
	// Eight stations make seven sections, each ending at the radius where the next begins. The
	// arcs 8 to 172 and 172 to 368 degrees add up to a full turn, white above and company colour
	// below.
	for (int i = 0; i < 7; i++) {
		const Round round = {.upper = BODY[i + 1].v, .sides = 8, .open = true};
		m.Barrel(BODY[i].u, BODY[i + 1].u, 0, z, BODY[i].v, COACH_WHITE, round, {8, 172});
		m.Barrel(BODY[i].u, BODY[i + 1].u, 0, z, BODY[i].v, OWNER, round, {172, 368});
	}
	const Paint wing(R::WHITE, 6.6, 4.5);
	for (const int s : {-1, 1}) {
		const bool turned = s > 0; // corners run the other way round on the other side
		Plate(m, {{2.4, s * .6, z - 1}, {-1.3, s * .6, z - 1}, {-.8, s * 7.8, z + .4}, {.8, s * 7.8, z + .4}}, .7, wing,
			turned);
		Plate(m, {{-6.0, s * .2, z + .6}, {-7.9, s * .2, z + .6}, {-7.9, s * 3.1, z + .8}, {-6.9, s * 3.1, z + .8}}, .6,
			wing, turned);
		// The coloured tip shares the wing's outer corners but is .9 thick instead of .7, so it
		// covers the white.
		Plate(m, {{1.3, s * 6.0, z + .2}, {-1.0, s * 6.0, z + .2}, {-.8, s * 7.8, z + .4}, {.8, s * 7.8, z + .4}}, .9,
			OWNER, turned);
		m.Barrel(.6, 3.4, s * 2.9, z - .6, .5, OWNER, {.top = BLACK, .sides = 10});
		m.Box(3.4, s * 2.9 - .9, z - .9, 3.5, s * 2.9 + .9, z - .3, Paint(R::GREY, 4));
		m.AddTurned(turned,
			{{-5.4, .16 * s, z + 1}, {-8.0, .16 * s, z + 1}, {-8.5, .16 * s, z + 9}, {-7.1, .16 * s, z + 9}}, OWNER);
	}
	return m.Add(
		{{5.2, -.7, z + 1.2}, {5.2, .7, z + 1.2}, {4.5, .6, z + 2.7}, {4.5, -.6, z + 2.7}}, Paint(R::STEEL, .8, 2));
}

} // namespace art::world
