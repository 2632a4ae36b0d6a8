/** Houses of the sub-arctic climate: logs, painted timber, turf and steep roofs. */
#include "houses.h"

#include "textures.h"

namespace art::world {

namespace {

const Paint LOG(R::WOOD, 5.4, 4);
const Paint BARN_RED(R::BRICK, 2.8, 4);
const Paint GOLDEN(R::GOLD, 4.9, 3.5);
const Paint SEA_BLUE(R::SEA, 3.4, 4);
const Paint TURF(R::MOSS, 4.2);
const Paint SHINGLE(R::STEEL, 2.4, 4);
constexpr Tone FRAME = {R::WHITE, 8.4};

/** Windows with white frames. */
Texture Framed(WindowPlan plan)
{
	// Overrides whatever the caller set, so plans passed here need not name a frame or sill.
	plan.frame = FRAME;
	plan.sill = {};
	return Windows(std::move(plan));
}

} // namespace

// Covers the upward faces of a finished model with snow and leaves its shape alone. It works on a
// copy, so one model can serve with and without snow.
Model Snowed(const Model &model)
{
	Model snowed = model;
	for (Face &face : snowed.faces) {
		const double upwards = NormalOf(face.corners).z;
		// Walls, undersides and very steep faces stay bare, and so does glowing paint.
		if (upwards <= 0.35 || face.paint.glow) continue;
		const bool steep = upwards < 0.95;
		// The old texture is captured by value and runs first, so the snow lies over its pattern
		// even though face.paint is replaced.
		face.paint = face.paint.With([old = face.paint.texture, steep](Sample &s) {
			if (old) (*old)(s);
			// On sloping faces a strip at the low edge stays bare, with an uneven border: of every
			// three pieces 3 wide, one starts its snow at 2.6 and two at 1.6. For u = 10 the piece
			// is 3, so the edge is 2.6; for u = 4 it is 1, so 1.6.
			const double edge = Modulo(Floor(s.u / 3), 3) == 0 ? 2.6 : 1.6;
			if (!steep || s.v > edge) s.Put({R::WHITE, 8.2, 0.75});
		});
	}
	return snowed;
}

/** Log house with a stone chimney and a stack of firewood. */
Model LogHouse()
{
	Model m;
	const Texture logs = Dim([](int, int v) { return v % 3 == 0; }, 1.1);
	const Texture front =
		Stack({logs, Framed({.u = 3, .pitch = 12, .floors = 1}), Door({9, 3, 6, {R::RED, 3.4}, FRAME}), Eaves()});
	m.Box(4, 3, 0, 12, 13, 10, {.wall = LOG.With(Stack({logs, Framed({.u = 6, .count = 1})})), .sw = LOG.With(front)});
	m.Gable(4, 3, 12, 13, 10, 12, SHINGLE.With(Rows()), LOG.With(Stack({logs, Framed({7, 6, 2, 2, 9, 3, 1, 1})})),
		Axis::Y, 1.2);
	// The roof starts at 10 and rises 12, to 22, so a chimney from 16 to 27 starts inside it and
	// leaves no gap.
	Chimney(m, 7, 5, 16, 27, STONE, 1.6);
	m.Box(13.2, 4, 0, 14.6, 8, 4, Paint(R::OAK, 5).With(Dim([](int u, int v) { return (u + v) % 2 == 1; }, 1.2)),
		Paint(R::WHITE, 8));
	return m;
}

/** Wooden flats of three storeys in barn red with white frames. */
Model RedFlats()
{
	Model m;
	const Texture wall = Stack({Boards(), Framed({.v = 4, .height = 5}), Eaves()});
	m.Box(3, 2, 0, 12, 14, 31,
		{.wall = BARN_RED.With(wall), .sw = BARN_RED.With(Stack({wall, Door({14, 3, 7, FRAME, FRAME})}))});
	// The posts stick out of the walls a little, or their surfaces would coincide. The corner at
	// (3, 2) has none.
	for (const auto &[x, y] : {Spread{12, 2}, {12, 13.6}, {3, 13.6}}) m.Box(x - .1, y, 0, x + .15, y + .45, 31, WHITE);
	m.Gable(3, 2, 12, 14, 31, 12, SHINGLE.With(Rows()),
		BARN_RED.With(Stack({Boards(), Framed({8, 6, 2, 3, 9, 4, 1, 1})})), Axis::Y, .9);
	Chimney(m, 7, 5, 38, 46, BRICK);
	Chimney(m, 7, 10, 38, 49, BRICK);
	return m;
}

/** Yellow timber house with a steep roof and a veranda. */
Model YellowHouse()
{
	Model m;
	m.Box(3, 3, 0, 10, 13, 15, GOLDEN.With(Stack({Boards(), Framed({.u = 3, .v = 4, .height = 5}), Eaves()})));
	m.Gable(3, 3, 10, 13, 15, 15, SHINGLE.With(Rows()),
		GOLDEN.With(Stack({Boards(), Framed({6, 6, 2, 3, 9, 5, 1, 1})})), Axis::Y, .9);
	m.Box(10, 3, 0, 13, 13, 1.5, Paint(R::WOOD, 5));
	for (const double y : {3.2, 6.2, 9.2, 12.2}) m.Box(12.4, y, 1.5, 12.9, y + .5, 9, WHITE);
	// Keep the order of the corners: Snowed tells roofs by the normal it gets from them. This roof
	// meets the wall at 13 and comes down to 9, the top of the posts.
	m.Add({{13.4, 2.6, 9}, {13.4, 13.4, 9}, {10, 13.4, 13}, {10, 2.6, 13}}, SHINGLE.With(Rows()),
		{{0, 0}, {21, 0}, {21, 8}, {0, 8}});
	Chimney(m, 6, 7, 25, 35);
	return m;
}

/** Low farm cottage with a turf roof. */
Model TurfCottage()
{
	Model m;
	const Texture front = Stack({Boards(), Framed({.u = 3, .pitch = 14, .height = 3, .count = 2}),
		Door({9, 3, 6, {R::SEA, 3}, FRAME}), Eaves()});
	m.Box(4, 2, 0, 12, 14, 9, {.wall = (LOG - 1).With(Boards()), .sw = (LOG - 1).With(front)});
	// Sparse dots: in each row one column in 31 matches, and it shifts from row to row, as from
	// (0, 0) to (3, 2) and (6, 4).
	const Texture flowers = Dots([](int u, int v) { return (u * 7 + v * 5) % 31 == 0; }, {R::GOLD, 8});
	m.Gable(4, 2, 12, 14, 9, 9, TURF.With(flowers), LOG.With(Boards()), Axis::Y, 1.2);
	Chimney(m, 7.4, 6, 14, 23, STONE, 1.4);
	return m;
}

/** White wooden church with a slim steeple. */
Model WhiteChurch()
{
	Model m;
	const Texture glass = Windows({3, 6, 2, 4, 30, 7, -1, 1, {R::STEEL, 1.4}, {}});
	m.Box(5, 5, 0, 11, 15, 15, WHITE.With(Stack({Boards(), glass, Eaves()})));
	m.Gable(5, 5, 11, 15, 15, 14, SHINGLE.With(Rows()), WHITE.With(Boards()), Axis::Y, .7);
	// The tower overlaps the nave between y = 5 and 6, so that no gap shows between them.
	m.Box(5.6, 1.4, 0, 10.4, 6, 28,
		WHITE.With(Stack(
			{Boards(), Door({3, 3, 7, {R::RED, 3.4}, {}}), Windows({4, 9, 2, 19, 40, 6, 1, 1, {R::GREY, 2}, {}})})));
	m.Hip(5.6, 1.4, 10.4, 6, 28, 24, (SHINGLE + .4).With(Rows(4, .5)), .3);
	// The spire ends at 28 + 24 = 52; starting at 51 ties this to its tip.
	m.Box(7.8, 3.5, 51, 8.2, 3.9, 57, Paint(R::GOLD, 6).Glowing());
	for (const auto &[x, y] : {Spread{13, 4}, {13, 7}, {14.4, 5.4}})
		m.Box(x, y, 0, x + .4, y + 1, 3, Paint(R::GREY, 8));
	return m;
}

/** Blue timber house for two families with a steep roof. */
Model BlueHouse()
{
	Model m;
	constexpr Tone DOOR = {R::GOLD, 4.5};
	const Texture wall = Stack({Boards(), Framed({.u = 3, .v = 4, .height = 5}), Eaves()});
	const Texture front = Stack({wall, Door({8, 3, 7, DOOR, FRAME}), Door({14, 3, 7, DOOR, FRAME})});
	m.Box(3, 2, 0, 12, 14, 16, {.wall = SEA_BLUE.With(wall), .sw = SEA_BLUE.With(front)});
	m.Gable(3, 2, 12, 14, 16, 15, TILE.With(Rows()), SEA_BLUE.With(Stack({Boards(), Framed({5, 6, 2, 3, 9, 5, 2, 1})})),
		Axis::Y, .8);
	Chimney(m, 7, 7.5, 26, 38);
	return m;
}

/** Village shop with a porch, a petrol pump and offices under the roof. */
Model VillageShop()
{
	Model m;
	const Paint wall = GOLDEN + .3;
	m.Box(2, 2, 0, 11, 14, 19,
		wall.With(Stack({Boards(), Shop({.to = 8, .pitch = 6}), Framed({.u = 3, .v = 12, .height = 5})})));
	m.Gable(2, 2, 11, 14, 19, 11, TILE.With(Rows()), wall.With(Stack({Boards(), Framed({8, 6, 2, 3, 9, 4, 1, 1})})),
		Axis::Y, .8);
	// The awning fits between the shop front, which ends at 8, and the upper windows, from 12. Its
	// texture runs 24 units over a length of 12, two for each.
	m.Add({{13.4, 2, 8.5}, {13.4, 14, 8.5}, {11, 14, 10.5}, {11, 2, 10.5}},
		Paint(R::RED, 4).With(Stripes({R::RED, 4}, FRAME)), {{0, 0}, {24, 0}, {24, 5}, {0, 5}});
	m.Box(14, 11, 0, 15, 12, 7, Paint(R::RED, 4), WHITE);
	Car(m, 12.2, 3, {R::BLUE, 3.5}, Axis::Y);
	return m;
}

/** Brick house of three storeys with shop windows and a corner turret. */
Model TurretHouse()
{
	Model m;
	m.Box(2, 2, 0, 13, 13, 31,
		BRICK.With(Stack({Bricks(), Shop({1, 8}), Framed({.u = 3, .v = 12, .storey = 9, .height = 5, .floors = 2})})));
	m.Hip(2, 2, 13, 13, 31, 12, SHINGLE.With(Rows()), .5);
	// The centre lies inside the corner at (13, 13), and the radius of 2.6 carries the turret past
	// both walls.
	m.Cylinder(12.2, 12.2, 0, 36, 2.6, BRICK.With(Stack({Bricks(), Framed({1, 5, 2, 12, 9, 5, -1, 2})})));
	m.Cylinder(12.2, 12.2, 36, 52, 3.1, (SHINGLE + .5).With(Rows(4, .5)), {.upper = 0});
	Chimney(m, 5, 5, 38, 46);
	return m;
}

/** Paper mill: white hall, logs in front. */
Model PaperMill()
{
	Model m;
	const Texture wall =
		Stack({Ribs(4, .6), Windows({3, 6, 3, 10, 12, 6, 9, 1, {R::SEA, 2.6}, {}}), Band(0, 3, {R::FIR, 3})});
	m.Box(2, 1, 0, 11, 15, 22, WHITE.With(wall), FLAT);
	m.Gable(2, 1, 11, 15, 22, 6, LEAD.With(Ribs(4, .5)), WHITE, Axis::Y, .3);
	for (int row = 0; row < 3; row++) {
		for (int k = 0; k < 3 - row; k++) {
			// Each row is shifted by half the distance between logs, 2.2 * .25 = .55, so its logs
			// rest in the gaps below: row 0 at 12.4, 13.5 and 14.6, row 1 at 12.95 and 14.05, row
			// 2 at 13.5.
			const double z = 2.2 * row, x = 12.4 + k * 1.1 + z * .25;
			m.Bar({x, 2, z + 1.2}, {x, 13, z + 1.2}, .42, Paint(R::WOOD, 5.5, 4), 6);
		}
	}
	return m;
}

} // namespace art::world
