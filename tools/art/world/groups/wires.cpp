/**
 * Overhead wires of electrified rail.
 *
 * A contact wire runs 13 pixels above the rails; the wire that carries it sags between the ends that a mast holds. A
 * piece covers one tile from edge to edge, so wires meet at the edges whatever holds them there.
 */
#include "../steady.h"
#include "tiles.h"

namespace art::world {

namespace {

constexpr double CONTACT = 13, SUPPORT = 4, SAG = 1; ///< heights of the contact wire, and of the other one above it
constexpr uint8_t WIRE = 2, CARRIER = 17;

void Plot(Picture &p, const Point &at, uint8_t colour)
{
	p.Set(Nearest(2 * (at.y - at.x) + 0.5) - p.x, Nearest(at.x + at.y - at.z - 1) - p.y, colour);
}

struct Ends {
	bool first, last;
};

struct Span {
	Point from, to;   ///< on the ground of the tile
	Point hung;       ///< the point that the game draws the piece at
	double begin = 0; ///< a part of the way, from where it is seen
};

Picture DrawWire(const Span &span, Ends held)
{
	Picture p(96, 80, -48, -48);
	constexpr int STEPS = 128;
	for (int i = 0; i <= STEPS; i++) {
		const double t = span.begin + (1 - span.begin) * i / STEPS;
		const auto along = [&](double a, double b) { return a + (b - a) * t; };
		Point at = {along(span.from.x, span.to.x) - span.hung.x, along(span.from.y, span.to.y) - span.hung.y,
			along(span.from.z, span.to.z) - span.hung.z + CONTACT};
		// the lowest place lies in the middle of a tile, or at the end that nothing holds
		const double low = held.first && held.last ? std::abs(2 * t - 1) : held.first ? 1 - t : t;
		Plot(p, {at.x, at.y, at.z + SAG + (SUPPORT - SAG) * low * low}, CARRIER);
		Plot(p, at, WIRE);
	}
	return Trimmed(p);
}

/** One mast for each place beside a tile edge: its foot, seen from the middle of the edge. */
constexpr Spread MASTS[] = {{-4, 0}, {4, 0}, {0, -4}, {0, 4}, {-2, -2}, {2, 2}, {2, -2}, {-2, 2}};

Picture DrawMast(const Spread &foot)
{
	Picture p(32, 40, -16, -28);
	for (int i = 0; i <= 32; i++) {
		const double t = i / 32.0;
		Plot(p, {-foot.u * t, -foot.v * t, CONTACT + SUPPORT + 1}, 18);
		Plot(p, {-foot.u * t, -foot.v * t, CONTACT + SUPPORT - 3 + 3 * t}, 20);
	}
	p.Fill(-p.x, -19 - p.y, 1, 20, 21);
	p.Fill(1 - p.x, -19 - p.y, 1, 20, 18);
	return Trimmed(p);
}

const Group wires("world wires", [](Sheet &sheet) {
	constexpr double L = LEVEL;
	constexpr Span SPANS[] = {
		{{0, 8, 0}, {16, 8, 0}, {0, 7, 10}},
		{{8, 0, 0}, {8, 16, 0}, {7, 0, 10}},
		{{8, 0, 0}, {0, 8, 0}, {7, 0, 10}},  // across the upper corner
		{{8, 0, 0}, {16, 8, 0}, {8, 0, 10}}, // down the left corner
		{{0, 8, L}, {16, 8, 0}, {0, 7, L + 10}},
		{{8, 0, 0}, {8, 16, L}, {7, 0, 18}},
		{{0, 8, 0}, {16, 8, L}, {0, 7, 18}},
		{{8, 0, L}, {8, 16, 0}, {7, 0, L + 10}},
	};
	constexpr Ends HELD[] = {{true, true}, {false, true}, {true, false}};
	int number = SPR_WIRE;
	for (const Ends &held : HELD) {
		for (const Span &span : SPANS) sheet.Put(SetFile::EXTRA, number++, DrawWire(span, held));
	}
	// In depots with the way out towards NE, SE, SW and NW, and in tunnels that lead there: open at opposite ends.
	// Where the depot's end is hidden behind its roof, the wire leaves it out, or it would rise from the hill of the
	// tunnel.
	constexpr double BEGIN[] = {0.4, 0, 0, 0.4};
	for (int i = 0; i < 4; i++) {
		Span part = SPANS[i % 2];
		part.begin = BEGIN[i];
		sheet.Put(SetFile::EXTRA, number++, DrawWire(part, {true, true}));
	}
	for (int i = 0; i < 8; i++) sheet.Put(SetFile::EXTRA, SPR_PYLON + i, DrawMast(MASTS[i]));
});

} // namespace

} // namespace art::world
