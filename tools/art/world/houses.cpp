/** Houses of the temperate climate, and what stands in their yards. */
#include "houses.h"

#include "textures.h"

namespace art::world {

// A const at namespace scope is local to its file unless declared extern, and houses.h does that
// for these twelve. A new shared paint therefore needs a line there too. A higher second number is
// a lighter shade: in the grey ramp WHITE has 12.6 and DARK 2.5. Houses derive variants with + and
// -, so changing a shade here shifts those as well.
const Paint WHITE(R::GREY, 12.6, 7);
const Paint CREAM(R::SAND, 6.6);
const Paint BRICK(R::BRICK, 4.2);
const Paint TILE(R::TILE, 4.7, 6);
const Paint SLATE(R::SLATE, 3.6, 4.5);
const Paint LEAD(R::STEEL, 4.6);
const Paint COPPER(R::FIR, 4.4);
const Paint FLAT(R::GREY, 8.5);
const Paint STONE(R::STONE, 7.2, 5.5);
const Paint HEDGE(R::GRASS, 3.8);
const Paint THATCH(R::OAK, 4.0);
const Paint DARK(R::GREY, 2.5, 2);

namespace {

// These must stay constexpr, since Terrace puts them into a constexpr array of its own.
constexpr Tone GREEN_DOOR = {R::GRASS, 2.5}, RED_DOOR = {R::RED, 3.5}, BLUE_DOOR = {R::BLUE, 2.5};

} // namespace

// Square shaft with its low corner at x, y and a dark top. Callers choose z0 below the surface of
// the roof, so that the shaft grows out of the slope without a gap, and z1 above the ridge. On a
// flat roof z0 is the height of the roof, as in Tenement.
void Chimney(Model &m, double x, double y, double z0, double z1, const Paint &paint, double width)
{
	m.Box(x, y, z0, x + width, y + width, z1, paint.With(Bricks()), DARK);
}

// Box that stands on the ground, with its top 1.2 shades lighter than its sides.
void Hedge(Model &m, double x0, double y0, double x1, double y1, double height)
{
	m.Box(x0, y0, 0, x1, y1, height, HEDGE, HEDGE + 1.2);
}

// A ball of leaves, on a trunk half a unit thick if the height is above 5; lower bushes sit on the
// ground. The ball's centre lies 1.2 radii below the given height and the trunk ends 2 radii below
// it, so the trunk's top is hidden inside the ball. With radius 2.2 and height 15 the trunk ends
// at 10.6 and the centre is at 12.36.
void Bush(Model &m, double x, double y, double radius, double height, const Paint &paint)
{
	if (height > 5) m.Box(x - .25, y - .25, 0, x + .25, y + .25, height - radius * 2, Paint(R::WOOD, 3));
	m.Ball(x, y, height - radius * 1.2, radius, paint + 0.6, 12, 6);
}

// Half a unit square and 6 pixels tall: 4 of coat, then 2 of head. The place x, y is the low
// corner, not the middle, and z is the floor that the feet stand on.
void Person(Model &m, double x, double y, Tone coat, double z)
{
	m.Box(x, y, z, x + .5, y + .5, z + 4, Paint(coat.ramp, coat.shade, 1));
	m.Box(x, y, z + 4, x + .5, y + .5, z + 6, Paint(R::TILE, 8, 1));
}

// The place x, y is the low corner. The body hangs .6 above the ground, and the glass cab is inset
// on all sides. The two branches are the same car with x and y exchanged, so a change to one
// belongs in the other too.
void Car(Model &m, double x, double y, Tone colour, Axis along)
{
	const Paint body(colour.ramp, colour.shade, 4), glass(R::STEEL, 1, 3);
	if (along == Axis::X) {
		m.Box(x, y, .6, x + 3.6, y + 1.9, 2.8, body, body + .5);
		m.Box(x + .8, y + .2, 2.8, x + 2.7, y + 1.7, 4.6, glass, body + .6);
	} else {
		m.Box(x, y, .6, x + 1.9, y + 3.6, 2.8, body, body + .5);
		m.Box(x + .2, y + .8, 2.8, x + 1.7, y + 2.7, 4.6, glass, body + .6);
	}
}

/** Two low cottages with thatched roofs and a garden fence. */
Model Cottages()
{
	Model m;
	const Texture foot = Plinth(1, {R::STONE, 5});
	const Texture front =
		Stack({Windows({.pitch = 8, .height = 3, .count = 2}), Door({6, 2, 5, BLUE_DOOR, {}}), Eaves()});
	// The pairs hold y first, then x. The cottages cover y 1 to 7 and 9 to 15, and the second
	// stands two units nearer to the fence.
	for (const auto &[y, x] : {std::pair(1, 3), std::pair(9, 5)}) {
		m.Box(x, y, 0, x + 7, y + 6, 8,
			{.wall = WHITE.With(Stack({foot, Eaves()})), .sw = WHITE.With(Stack({foot, front}))});
		// The roof starts at 6.5, below the wall tops at 8, so no gap shows under the eaves. It
		// rises 12 to 18.5, which hides the foot of the chimney at 15 and leaves its top at 23 in
		// the open.
		m.Hip(x, y, x + 7, y + 6, 8 - 1.5, 12, THATCH.With(Rows(4, 0.6)), 1.0, 2.6);
		Chimney(m, x + 2.6, y + 3, 15, 23);
	}
	// Eight posts at y 1, 3 and so on to 15. The rail below is thinner than the posts and ends in
	// the middle of the outer two, so the posts stand out on both sides of it.
	for (int q = 1; q < 16; q += 2) m.Box(15, q - .25, 0, 15.5, q + .25, 3, WHITE);
	m.Box(15.1, 1, 1.5, 15.4, 15, 2.5, WHITE);
	Bush(m, 13.5, 13.5, 1.0, 4);
	Bush(m, 13.2, 3, 0.9, 3);
	return m;
}

/** Pair of houses sharing one wall: hedges, red tile roofs. */
Model Pair()
{
	Model m;
	// The front is 12 units wide, and a unit takes two texture columns, so there are 24. The doors
	// cover columns 8 to 10 and 14 to 16, mirrored about column 12 where the houses meet. The wide
	// pitch of 18 keeps the lower windows clear of the doors; the upper row of four is a plan of
	// its own.
	const Texture front =
		Stack({Bricks(), Windows({.pitch = 18, .count = 2}), Windows({.v = 12, .count = 4, .floors = 1}),
			Door({8, 2, 6, GREEN_DOOR, {}}), Door({14, 2, 6, RED_DOOR, {}}), Eaves()});
	const Texture side = Stack({Bricks(), Windows({.u = 4, .storey = 9, .count = 1}), Eaves()});
	m.Box(3, 2, 0, 10, 14, 18, {.wall = BRICK.With(side), .sw = BRICK.With(front)});
	m.Hip(3, 2, 10, 14, 17, 11, TILE.With(Rows()), 0.8);
	Chimney(m, 6, 7.5, 24, 33);
	// The two hedges along the front leave a gateway from y 6.5 to 9.5. The lower hedge between
	// the gardens is centred on y 8, the middle of the house, and ends at x 14 in that gateway.
	Hedge(m, 14, 1, 15, 6.5);
	Hedge(m, 14, 9.5, 15, 15);
	Hedge(m, 10, 7.6, 14, 8.4, 2);
	return m;
}

/** Row of three brick town houses with bay windows and chimneys. */
Model Terrace()
{
	Model m;
	const Texture side = Stack({Bricks(), Windows({.u = 6, .pitch = 8, .v = 12, .count = 1}), Eaves()});
	constexpr Tone DOORS[3] = {RED_DOOR, BLUE_DOOR, GREEN_DOOR};
	for (int i = 0; i < 3; i++) {
		// Houses start at y 1, 6 and 11. The last is only 4 units wide, so that the row ends at 15
		// and keeps a margin of one unit to the tile's edge.
		const double y = 1 + 5 * i, y1 = i < 2 ? y + 5 : 15;
		const Texture front =
			Stack({Bricks(), Windows({.storey = 9, .height = 5, .count = 1}), Door({5, 2, 6, DOORS[i], {}}), Eaves()});
		m.Box(3, y, 0, 12, y1, 20, {.wall = BRICK.With(side), .sw = BRICK.With(front)});
		// In order: u, pitch, width, v, storey, height, count. The bay is 2 units or 4 columns
		// wide, so a window of width 2 at column 1 sits in its middle. Beginning half a unit into
		// the house, the bay covers columns 1 to 5 of the front, and the door starts at 5, right
		// beside it.
		const WindowPlan bay = {1, 4, 2, 3, 9, 4, 1};
		WindowPlan bay_front = bay;
		bay_front.sill = {};
		m.Box(
			12, y + 0.5, 0, 13, y + 2.5, 17, {.wall = WHITE.With(Windows(bay)), .sw = WHITE.With(Windows(bay_front))});
		// Neighbouring roofs meet at y1, so the last argument is 0 here, where houses with free
		// eaves pass 0.3 to 0.7.
		m.Gable(3, y, 12, y1, 20, 8, SLATE.With(Slates()), BRICK.With(Bricks()), Axis::X, 0);
		Chimney(m, 4, y + 0.2, 22, 29);
	}
	return m;
}

/** Two old half-timbered houses leaning against each other. */
Model Halftimbered()
{
	Model m;
	constexpr Tone WOOD = {R::WOOD, 2.6};
	// Timber fields 9 rows high match the storey of 9, which keeps the beams in step with the
	// windows. Both houses share this wall and add their own door on the front.
	const Texture wall = Stack({Timber(6, 9, WOOD), Windows({.storey = 9, .sill = {}})});
	const Texture gable = Stack({Timber(6, 6, WOOD), Windows({6, 6, 2, 3, 9, 4, 1, 1})});
	m.Box(3, 1, 0, 13, 8, 16,
		{.wall = CREAM.With(wall), .sw = CREAM.With(Stack({wall, Door({8, 3, 6, GREEN_DOOR, WOOD})}))});
	m.Gable(3, 1, 13, 8, 16, 12, TILE.With(Rows()), CREAM.With(gable), Axis::X, 0.6);
	m.Box(4, 8.6, 0, 14, 15, 10,
		{.wall = CREAM.With(wall), .sw = CREAM.With(Stack({wall, Door({2, 3, 6, RED_DOOR, WOOD})}))});
	// The upper floor juts out 0.6 at the front and 0.4 on either side of the ground floor. Its
	// edge at y 8.2 stays just clear of the first house, which ends at 8.
	m.Box(4, 8.2, 10, 14.6, 15.4, 20, CREAM.With(wall));
	m.Gable(4, 8.2, 14.6, 15.4, 20, 12, (TILE - 0.7).With(Rows()), CREAM.With(gable), Axis::X, 0.6);
	Chimney(m, 5, 3, 22, 30);
	return m;
}

/** Shops with striped awnings under two floors of offices, steep gable. */
Model Shops()
{
	Model m;
	constexpr Tone FRAME = {R::GREY, 12};
	const Texture wall = Stack({Bricks(), Band(10, 11, {R::GREY, 11}),
		Windows({.width = 3, .v = 13, .height = 6, .floors = 2, .sill = {}, .frame = FRAME}), Shop({1, 8}), Eaves()});
	m.Box(2, 2, 0, 13, 14, 32, BRICK.With(wall));
	const Texture gable = Windows({10, 6, 4, 3, 9, 5, 1, 1, {R::STEEL, 1.0}, {}, FRAME});
	m.Gable(2, 2, 13, 14, 32, 13, SLATE.With(Slates()), BRICK.With(Stack({Bricks(), gable})), Axis::X, 0.3);
	const Paint awning = Paint(R::GREY, 12).With(Stripes({R::RED, 5}, {R::GREY, 13.5}));
	// Each awning slopes from height 10 at the wall to 7 in front of it. Corners run
	// counter-clockwise as seen from outside, like the other faces added by hand, which is why the
	// second awning starts at its high x. The texture gets two columns for a unit: 11.2 units make
	// 22 columns, 10.2 make 20.
	m.Add({{14.6, 2.4, 7}, {14.6, 13.6, 7}, {13, 13.6, 10}, {13, 2.4, 10}}, awning, {{0, 0}, {22, 0}, {22, 4}, {0, 4}});
	m.Add({{12.6, 15.6, 7}, {2.4, 15.6, 7}, {2.4, 14, 10}, {12.6, 14, 10}}, awning, {{0, 0}, {20, 0}, {20, 4}, {0, 4}});
	Chimney(m, 4, 10.2, 36, 49);
	Person(m, 15, 4);
	Person(m, 15.2, 9, {R::RED, 4});
	return m;
}

/** Corner shop house with a rounded corner and a small dome. */
Model CornerShop()
{
	Model m;
	const Texture low = Band(10, 12, {R::BRICK, 2}), cornice = Band(32, 34, {R::BRICK, 5});
	const Paint wall =
		CREAM.With(Stack({low, Windows({.u = 3, .v = 14, .height = 5, .floors = 2}), Shop({1, 9}), cornice}));
	// Two overlapping boxes leave out the square from 12 to 14 at the front corner. The cylinder
	// around 11.4 with radius 3 fills it and reaches 14.4, a little beyond both walls.
	m.Box(2, 2, 0, 12, 14, 34, wall);
	m.Box(2, 2, 0, 14, 12, 34, wall);
	// The rows for shop, windows, band and cornice repeat those of the straight walls, so the
	// lines run on around the corner. Change both together.
	const Texture round = Stack(
		{low, Windows({.u = 1, .pitch = 5, .v = 14, .height = 5, .floors = 2}), Shop({.to = 9, .pitch = 5}), cornice});
	m.Cylinder(11.4, 11.4, 0, 38, 3.0, CREAM.With(round), {.top = FLAT, .sides = 24});
	m.Dome(11.4, 11.4, 38, 2.9, 9, COPPER.With(Ribs(4, .5)), 24);
	// The dome ends at 38 + 9 = 47, so the spike starts one pixel inside it.
	m.Box(11.2, 11.2, 46, 11.6, 11.6, 51, Paint(R::GOLD, 6));
	m.Box(3, 3, 34, 10, 10, 35, FLAT);
	m.Hip(2, 2, 9, 11, 34, 8, SLATE.With(Slates()), 0);
	Chimney(m, 3, 9, 38, 46);
	return m;
}

/** Department store: tall shop windows, flags, roof balustrade. */
Model Store()
{
	Model m;
	const Texture wall = Stack({Band(11, 13, {R::ROSE, 3}), Shop({.to = 11, .pitch = 6}),
		Windows({.width = 4, .v = 15, .storey = 12, .height = 9, .floors = 2, .glass = {R::SEA, 2.2}, .sill = {}}),
		Band(38, 41, {R::STONE, 8.4})});
	m.Box(1, 1, 0, 15, 15, 41, STONE.With(wall), FLAT);
	m.Box(2, 2, 41, 14, 14, 42, FLAT, FLAT);
	m.Box(5, 5, 42, 10, 10, 49, STONE.With(Windows({.pitch = 4, .v = 2, .storey = 9, .sill = {}})), LEAD);
	for (const int q : {3, 8, 13}) {
		m.Box(14.6, q, 41, 14.9, q + .3, 50, Paint(R::GREY, 12));
		// Adding 0. turns the int into a double; a plain q in these braces would be a narrowing
		// conversion and would not compile.
		m.Add({{14.8, q + 0., 46}, {14.8, q + 2., 46}, {14.8, q + 2., 50}, {14.8, q + 0., 50}}, Paint(R::RED, 5));
	}
	return m;
}

/** Small block of flats, three storeys, green balconies. */
Model SmallFlats()
{
	Model m;
	const Texture wall =
		Stack({Bricks(), Windows({.pitch = 8, .width = 3, .height = 5, .sill = {}, .frame = Tone{R::GREY, 13}})});
	m.Box(3, 2, 0, 12, 14, 31, BRICK.With(wall), FLAT);
	m.Box(2.6, 1.6, 31, 12.4, 14.4, 33, WHITE, FLAT);
	// The two rows are 10 pixels apart, and each balcony reaches from one pixel below its z to 3
	// above it. They stand against the front wall at x 12.
	for (const int z : {11, 21}) {
		for (const int y : {3, 9}) m.Box(12, y, z - 1, 13.6, y + 4, z + 3, Paint(R::FIR, 4.5), Paint(R::FIR, 5));
	}
	m.Box(5, 4, 33, 8, 7, 38, BRICK.With(Bricks()), FLAT);
	Hedge(m, 14.4, 1, 15.2, 15, 2);
	return m;
}

/** Old tenement of five storeys in dark brick with many chimneys and iron stairs. */
Model Tenement()
{
	Model m;
	const Texture wall =
		Stack({Bricks(), Windows({.storey = 8}), Band(38, 40, {R::GREY, 8}), Door({10, 3, 7, GREEN_DOOR})});
	m.Box(2, 2, 0, 13, 14, 40, (BRICK - 0.9).With(wall), FLAT - 2);
	// Landings are 8 pixels apart, the same as the storey of the windows. Each flight climbs from
	// its landing to the next one, so the top landing at 34 has none.
	for (const int z : {10, 18, 26, 34}) {
		m.Box(4, 14, z, 10, 15.2, z + 0.9, DARK + 2);
		m.Bar({4, 15.2, z + 0.}, {4, 15.2, z + 4.}, .1, DARK + 2);
		m.Box(4, 15.1, z + 3, 10, 15.2, z + 3.8, DARK + 2);
		if (z < 34) m.Bar({9.5, 15, z + 0.}, {5, 15, z + 8.}, .2, DARK + 1);
	}
	// Only the first pair names its type; the list takes its element type from that one, so it
	// must stay when pairs are reordered.
	for (const auto &[x, y] : {Spread{3, 3}, {3, 11}, {10, 3}, {10, 11}, {6.5, 7}})
		Chimney(m, x, y, 40, 46, BRICK, 1.5);
	return m;
}

/** Cinema with a lit sign board and a tall name fin. */
Model Cinema()
{
	Model m;
	constexpr Tone STRIP = {R::SAND, 4};
	m.Box(2, 1, 0, 13, 15, 27,
		CREAM.With(Stack({Band(0, 9, {R::TILE, 3}), Band(13, 14, STRIP), Band(17, 18, STRIP), Band(21, 22, STRIP)})),
		FLAT);
	m.Cylinder(6, 8, 27, 31, 4, CREAM, {.top = FLAT});
	// Lamps two columns wide in every four, all in row 1 of the board.
	m.Box(13, 2, 9, 15, 14, 13,
		Paint(R::GOLD, 7).With(Dots([](int u, int v) { return u % 4 < 2 && v == 1; }, {R::RED, 4})),
		Paint(R::GREY, 12));
	// The fin is 1.5 units or 3 columns wide, so column 1 is its middle. Strokes of three rows
	// with gaps of two stand for letters.
	m.Box(13, 7, 13, 14, 8.5, 44,
		Paint(R::RED, 4.5).With(Dots([](int u, int v) { return v % 5 < 3 && u == 1; }, {R::GOLD, 8.5})),
		Paint(R::RED, 6));
	// The glass front lies .05 before the wall at x 13, as two faces in one plane would compete
	// for the same pixels. It ends at 8, below the sign board that starts at 9.
	m.Add({{13.05, 3, 1}, {13.05, 13, 1}, {13.05, 13, 8}, {13.05, 3, 8}}, Paint(R::SEA, 3).With(Shop({0, 7})),
		{{0, 0}, {20, 0}, {20, 7}, {0, 7}});
	return m;
}

/** Office block of six storeys in cream stone, top floor set back. */
Model Office()
{
	Model m;
	// The fifth row of windows starts at 11 + 4 * 8 = 43 and is 5 high, so it ends at 48, below
	// the band at 50. Another floor needs a taller wall and a higher band.
	const Texture wall = Stack(
		{Windows({.pitch = 4, .v = 11, .storey = 8, .height = 5, .floors = 5, .glass = {R::STEEL, 1.2}, .sill = {}}),
			Shop({1, 8}), Band(9, 10, {R::SAND, 7}), Band(50, 52, {R::SAND, 7.5})});
	m.Box(2, 2, 0, 14, 14, 52, CREAM.With(wall), FLAT);
	m.Box(4, 4, 52, 12, 12, 60, (CREAM + .3).With(Windows({.pitch = 4, .v = 2, .height = 5, .sill = {}})), FLAT);
	m.Box(6, 6, 60, 8.5, 8.5, 64, LEAD);
	return m;
}

/** Stone church with a square tower and a pointed spire, a few gravestones beside it. */
Model Church()
{
	Model m;
	const Texture arch = Windows({.u = 3, .v = 4, .storey = 40, .height = 8, .floors = 1, .sill = {}});
	m.Box(5, 5, 0, 11, 15, 15, STONE.With(Stack({Stones(), arch, Eaves()})));
	m.Gable(5, 5, 11, 15, 15, 13, SLATE.With(Slates()), STONE.With(Stones()), Axis::Y, 0.6);
	const Texture tower = Stack({Stones(), Windows({3, 9, 2, 24, 40, 6, 1, 1, {R::GREY, 1}, {}}),
		Door({3, 3, 7, {R::WOOD, 3}, Tone{R::STONE, 5}}), Band(33, 35, {R::STONE, 8.2})});
	// The tower reaches one unit into the nave, which starts at y 5, so no gap opens between them.
	m.Box(5.5, 1, 0, 10.5, 6, 34, STONE.With(tower));
	m.Add({{10.55, 2.6, 27}, {10.55, 4.4, 27}, {10.55, 4.4, 31.5}, {10.55, 2.6, 31.5}}, Paint(R::GREY, 13));
	m.Hip(5.5, 1, 10.5, 6, 34, 23, COPPER.With(Rows(4, .5)), 0.3);
	const Paint gold = Paint(R::GOLD, 6).Glowing();
	// The spire ends at 34 + 23 = 57; the shaft of the cross starts two pixels inside it.
	m.Box(7.8, 3.3, 55, 8.2, 3.7, 61, gold);
	m.Box(7.2, 3.3, 58, 8.8, 3.7, 59, gold);
	for (const auto &[x, y] : {Spread{13, 4}, {13, 6.5}, {14.4, 5}, {14.4, 8}, {13, 9}}) {
		m.Box(x, y, 0, x + .4, y + 1, 3, Paint(R::GREY, 10));
	}
	Bush(m, 13.8, 13.5, 1.6, 9);
	return m;
}

/** Lawn with a path, a fountain, a bench and round trees. */
Model Park()
{
	Model m;
	const Paint path(R::SAND, 6.2);
	// The paths lie 0.1 above the ground, and the round place at 0.3 covers their inner ends.
	m.Flat(7, 0, 9, 16, 0.1, path);
	m.Flat(9, 7, 16, 9, 0.1, path);
	m.Cylinder(8, 8, 0, 0.3, 3, path);
	m.Cylinder(8, 8, 0, 2, 1.5, STONE, {.top = Paint(R::SEA, 5), .sides = 16});
	m.Ball(8, 8, 4, 0.7, Paint(R::SEA, 7));
	Bush(m, 3.5, 4, 2.2, 15);
	Bush(m, 3.8, 12, 2.0, 13);
	Bush(m, 12.5, 4, 1.7, 11);
	Bush(m, 13, 12.5, 2.1, 14);
	m.Box(5, 5.6, 1, 5.8, 8, 2, Paint(R::WOOD, 5));
	// The list skips 8, where the path runs from y 7 to 9. Multiples of four get the lighter
	// shade, so the row reads 5, 7, 5 on either side of the path.
	for (const int q : {2, 4, 6, 10, 12, 14}) m.Ball(15, q, .8, .5, Paint(R::RED, q % 4 ? 5 : 7), 8, 4);
	return m;
}

/** Theatre with a columned front, a dome and posters. */
Model Theatre()
{
	Model m;
	const Texture wall = Stack({Band(0, 2, {R::STONE, 5}),
		Windows({.u = 3, .v = 6, .storey = 12, .height = 7, .floors = 2, .sill = {}}), Band(27, 29, {R::STONE, 8.4})});
	m.Box(1, 2, 0, 12, 14, 29, STONE.With(wall), FLAT);
	m.Box(12, 2, 0, 14.5, 14, 2, STONE);
	// The columns stand at y 3.2, 5.6, 8, 10.4 and 12.8, evenly about the middle of the front.
	// They fill the height between the step, whose top is 2, and the beam that starts at 22.
	for (const double y : {2.5, 4.9, 7.3, 9.7, 12.1}) m.Cylinder(13.6, y + .7, 2, 22, 0.62, WHITE, {.sides = 10});
	m.Box(12, 2, 22, 14.6, 14, 25, STONE + .8);
	// Columns 9 to 14 are the middle six of the 24 across the front.
	const Texture crest = Dots([](int u, int v) { return u > 8 && u < 15 && v < 4; }, {R::GOLD, 6});
	m.Gable(10, 2, 14.6, 14, 25, 9, COPPER.With(Rows(4, .4)), (STONE + .8).With(crest), Axis::X, .3);
	m.Cylinder(6, 8, 29, 33, 3.8, STONE, {.sides = 24});
	m.Dome(6, 8, 33, 3.8, 11, COPPER.With(Ribs(6, .6)), 24);
	m.Ball(6, 8, 45, .6, Paint(R::GOLD, 7));
	return m;
}

/** Low warehouse with three loading doors and skylights. */
Model Warehouse()
{
	Model m;
	constexpr Tone GATE = {R::GRASS, 3};
	const Texture gates =
		Stack({Planks(), Door({3, 5, 7, GATE}), Door({11, 5, 7, GATE}), Door({19, 5, 7, GATE}), Eaves()});
	const Texture side = Stack({Bricks(), Windows({.u = 3, .v = 5, .floors = 1}), Eaves()});
	m.Box(2, 1, 0, 12, 15, 13, {.wall = BRICK.With(side), .sw = BRICK.With(gates)});
	// Three roofs share the 14 units of the front, about 4.66 each, and touch without eaves
	// between them.
	for (const double y : {1.0, 5.66, 10.33}) {
		m.Gable(2, y, 12, y + 4.66, 13, 7, LEAD.With(Ribs(4, .6)), BRICK.With(Bricks()), Axis::X, 0);
	}
	m.Box(12, 1, 0, 14, 15, 2.2, Paint(R::GREY, 9));
	// The crates start at 2, slightly inside the ramp that ends at 2.2, so that they don't seem to
	// float.
	for (const auto &[x, y] : {Spread{12.4, 2}, {12.6, 7}, {12.4, 11.6}}) {
		m.Box(x, y, 2, x + 1, y + 1.2, 4.6, Paint(R::OAK, 5));
	}
	return m;
}

/** Modern office building: silver terraces, one floor stepping back after the other. */
Model SilverTerraces()
{
	Model m;
	const Paint glass = Paint(R::SEA, 3.2, 4.5).With(Dim([](int u, int) { return u % 4 == 0; }, 1.2));
	// A floor takes 9 pixels, 6 of glass and 3 of parapet, and steps in by .55 on each side. The
	// seventh starts at 54 and ends at 63, where the box on the roof begins; another floor has to
	// move that box too.
	for (int i = 0; i < 7; i++) {
		const double a = 1.5 + .55 * i, z = 9 * i;
		m.Box(a, a, z, 16 - a, 16 - a, z + 6, glass);
		m.Box(a - .4, a - .4, z + 6, 16.4 - a, 16.4 - a, z + 9, Paint(R::WHITE, 7.6, 6), Paint(R::WHITE, 7.0));
	}
	m.Box(6.4, 6.4, 63, 9.6, 9.6, 68, LEAD, LEAD + 1);
	return m;
}

/** Round basin with a fountain of three bowls. */
Model Fountain()
{
	Model m;
	// The glints form slanting lines: one column in seven, shifted by three from row to row. Row 0
	// has column 0, row 1 column 3 (9 + 5 = 14), row 2 column 6 (18 + 10 = 28).
	const Paint water =
		Paint(R::SEA, 5.4, 2).With(Dim([](int u, int v) { return Modulo(u * 3 + v * 5, 7) == 0; }, -1.4));
	m.Cylinder(8, 8, 0, 3, 5.6, STONE, {.top = STONE + 1, .sides = 28});
	m.Cylinder(8, 8, 3, 3.1, 4.9, water, {.sides = 28});
	// Here z is the height of a bowl's rim and r its radius there. The bowl widens from half of r
	// over its two pixels of height, and its stem ends inside it.
	for (const auto &[z, r] : {Spread{9, 2.9}, {16, 2.0}, {22, 1.1}}) {
		m.Cylinder(8, 8, z - 6, z - 1, .5, STONE, {.sides = 10});
		m.Cylinder(8, 8, z - 2, z, r * .5, STONE, {.top = water, .upper = r});
	}
	m.Cylinder(8, 8, 22, 27, .35, Paint(R::SEA, 7, 1), {.upper = .1, .sides = 8});
	for (const auto &[x, y] : {Spread{2, 2}, {2, 14}, {14, 2}, {14, 14}}) Bush(m, x, y, 1.2, 7);
	Person(m, 14.6, 7, {R::RED, 4});
	Person(m, 14, 10, {R::BLUE, 4});
	Person(m, 4.4, 14.4, {R::GOLD, 4});
	return m;
}

} // namespace art::world
