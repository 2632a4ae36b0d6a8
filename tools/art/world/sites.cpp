/** Building sites, which all houses and industries share. */
#include "houses.h"

#include "textures.h"

namespace art::world {

namespace {

const Paint TIMBER(R::OAK, 5.4, 4);
const Paint GIRDER(R::TILE, 3.4, 4);
const Paint SLAB(R::GREY, 9);

/** Scaffolding before the two walls that are seen. */
void Scaffold(Model &m, double x, double y, double height)
{
	for (double q = 2; q <= y; q += 4) m.Bar({x, q, 0}, {x, q, height}, .14, TIMBER);
	for (double q = 2; q <= x; q += 4) m.Bar({q, y, 0}, {q, y, height}, .14, TIMBER);
	for (double z = 8; z < height; z += 9) {
		m.Box(x - .8, 2, z, x + .1, y, z + .8, TIMBER, TIMBER + 1);
		m.Box(2, y - .8, z, x, y + .1, z + .8, TIMBER, TIMBER + 1);
	}
}

/** Floors on columns. */
void Skeleton(Model &m, double height, double storey, const Paint &column, const Paint &floor)
{
	for (double z = 0; z < height; z += storey) {
		for (const double x : {2.4, 7.5, 12.6}) {
			for (const double y : {2.4, 7.5, 12.6}) m.Box(x, y, z, x + .8, y + .8, z + storey, column);
		}
		m.Box(2, 2, z + storey - 1.4, 14, 14, z + storey, floor, floor + .8);
	}
}

} // namespace

/** Shallow pit with pegs, string and a heap of earth. */
Model SitePit()
{
	Model m;
	m.Flat(3, 3, 13, 12, .1, Paint(R::WOOD, 2.4, 2));
	m.Flat(4, 4, 13, 12, .2, Paint(R::WOOD, 3.4, 2));
	const Paint string(R::RED, 5, 2);
	for (const auto &[x, y] : {Spread{2, 2}, {14, 2}, {2, 13.4}, {14, 13.4}})
		m.Box(x, y, 0, x + .4, y + .4, 4, TIMBER + 1);
	m.Bar({14.2, 2.2, 3}, {14.2, 13.6, 3}, .08, string);
	m.Bar({2.2, 13.6, 3}, {14.2, 13.6, 3}, .08, string);
	Heap(m, 5, 13, 2.2, 1.6, 6, Paint(R::WOOD, 5), 2);
	return m;
}

/** Timber frame of a small house; then with half a roof and a ladder. */
Model CottageSite(bool roofed)
{
	Model m;
	for (const double x : {3.0, 7.6, 12.2}) {
		for (const double y : {3.0, 7.6, 12.2}) m.Box(x, y, 0, x + .6, y + .6, 11, TIMBER);
	}
	for (const double z : {5.0, 10.4}) {
		m.Bar({12.5, 3, z}, {12.5, 12.8, z}, .25, TIMBER);
		m.Bar({3, 12.5, z}, {12.8, 12.5, z}, .25, TIMBER);
	}
	m.Flat(2.6, 2.6, 13, 13, .2, SLAB);
	for (double y = 3.3; y < 13; y += 3) {
		m.Bar({3, y, 11}, {8, y, 19}, .22, TIMBER);
		m.Bar({13, y, 11}, {8, y, 19}, .22, TIMBER);
	}
	m.Bar({8, 3, 19}, {8, 13, 19}, .22, TIMBER);
	if (!roofed) return m;
	m.Box(3, 3, 0, 12.6, 12.6, 6, BRICK.With(Bricks()), SLAB);
	m.Add({{13.6, 3, 10}, {13.6, 8, 10}, {8, 8, 19.4}, {8, 3, 19.4}}, TILE.With(Rows()),
		{{0, 0}, {10, 0}, {10, 13}, {0, 13}});
	for (const double y : {10.0, 11.2}) m.Bar({15, y, 0}, {12.8, y, 13}, .12, Paint(R::GOLD, 6));
	return m;
}

/** Brick walls of the first floors with scaffolding; then all floors without a roof. */
Model BlockSite(bool full)
{
	Model m;
	const double height = full ? 36 : 17;
	const Texture holes = Windows({.u = 3, .v = 4, .storey = 9, .height = 5, .glass = {R::GREY, 1.5}, .sill = {}});
	m.Box(3, 3, 0, 12.6, 12.6, height, BRICK.With(Stack({Bricks(), holes})), SLAB - 3);
	Scaffold(m, 14, 14, height + 4);
	return m;
}

/** Concrete skeleton half as high with a small crane; then at full height, lower floors closed. */
Model TowerSite(bool full)
{
	Model m;
	const double height = full ? 56 : 32;
	Skeleton(m, height, 8, SLAB - 1.6, SLAB);
	if (full)
		m.Box(2.6, 2.6, 0, 13.6, 13.6, 24, Paint(R::STEEL, 4).With(Windows({.v = 3, .storey = 8, .sill = {}})), SLAB);
	const Paint crane(R::GOLD, 5.6, 4);
	const double top = height + (full ? 8 : 14);
	m.Bar({5, 5, height}, {5, 5, top}, .4, crane);
	m.Bar({5, 2, top}, {5, 15, top}, .3, crane);
	m.Bar({5, 13, top}, {5, 13, top - 8}, .08, DARK);
	return m;
}

/** Steel columns and roof beams; then walls half closed with sheets. */
Model HallSite(bool walled)
{
	Model m;
	for (const double x : {2.4, 12.8}) {
		for (double y = 2; y < 15; y += 4) m.Bar({x, y, 0}, {x, y, 19}, .34, GIRDER);
	}
	for (double y = 2; y < 15; y += 4) {
		m.Bar({2.4, y, 19}, {7.6, y, 25}, .28, GIRDER);
		m.Bar({12.8, y, 19}, {7.6, y, 25}, .28, GIRDER);
	}
	for (const auto &[x, z] : {Spread{2.4, 19}, {7.6, 25}, {12.8, 19}}) m.Bar({x, 2, z}, {x, 14, z}, .26, GIRDER);
	m.Flat(2, 1.6, 13.4, 14.4, .2, SLAB);
	if (!walled) return m;
	m.Box(2.2, 1.8, 0, 13, 14.2, 10, Paint(R::STEEL, 5).With(Ribs(4)), SLAB - 2);
	m.Add({{13.4, 2, 18}, {13.4, 8, 18}, {7.6, 8, 25.4}, {7.6, 2, 25.4}}, LEAD.With(Ribs()),
		{{0, 0}, {12, 0}, {12, 13}, {0, 13}});
	return m;
}

} // namespace art::world
