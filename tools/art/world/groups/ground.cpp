/** Open land, fields, coasts and water, on all slopes and in all climates. */
#include <algorithm>

#include "../steady.h"
#include "../trees.h"
#include "tiles.h"

namespace art::world {

// Paints ground tiles from surfaces, which are functions that give a palette entry for a point of
// the tile, with 0 for a pixel left empty. DrawTile lays a surface over a slope, PutSlopes repeats
// that for a whole run of slopes, and stones, bales or walls are painted on or beside the result
// before it goes to the sheet. The groups choose the sprite file by climate and number pictures by
// slope, variant or edge, so the order of the tables matters. PatchOf serves patches from a table
// built at its first call; its slope must lie from 0 to SLOPES - 1, as nothing checks it.
const Patch &PatchOf(int slope)
{
	static const std::vector<Patch> patches = [] {
		std::vector<Patch> all;
		for (int i = 0; i < SLOPES; i++) all.emplace_back(CornersOfSlope(i));
		return all;
	}();
	return patches[slope];
}

namespace {

using SurfaceOfSlope = std::function<Surface(int slope)>;

// Takes SLOPES numbers in a row from `first`. The surface is asked for anew per slope, so it may
// depend on the shape of the land.
void PutSlopes(Sheet &sheet, SetFile file, int first, const SurfaceOfSlope &surface)
{
	for (int slope = 0; slope < SLOPES; slope++) sheet.Put(file, first + slope, DrawTile(surface(slope), slope));
}

void PutSlopes(Sheet &sheet, SetFile file, int first, const Surface &surface)
{
	PutSlopes(sheet, file, first, [&](int) { return surface; });
}

// --- clear land ------------------------------------------------------------------------------------------------------

/** Brown earth with small stones; plates of wood-coloured plastic in toyland. */
Surface BareLand(Climate climate)
{
	if (climate == Climate::TOYLAND) {
		return [](const Ground &g) {
			// The seam is drawn along two of the four edges; the neighbouring tiles bring the
			// other two, so seams do not come out double.
			const double seam = g.x < 0.5 || g.y < 0.5 ? 0.8 : 0;
			return Woven(BEACH, 2.4 + g.light * 4 - seam, g);
		};
	}
	// The waves are made once and kept inside the surface, not rebuilt for each point. Where they
	// rise above 1.05 the shade jumps by a whole step, which reads as a stone.
	return [waves = Waves(31, 6, 3)](const Ground &g) {
		const double wave = waves.At(g.x, g.y);
		const bool stone = wave > 1.05;
		return Woven(EARTH, 3.2 + g.light * 6 + 0.3 * wave + (stone ? 1 : 0), g);
	};
}

/** Grass that has not closed yet: `density` of three parts. */
Surface Grass(Climate climate, int density)
{
	const Surface meadow = Meadow(climate);
	if (density >= 3) return meadow;
	const Surface earth = BareLand(climate);
	if (density == 0) return earth;
	if (climate == Climate::TOYLAND) { // whole plates
		return [=](const Ground &g) {
			// Quarters of 8 by 8 units, numbered 0 to 3. Density 1 covers quarter 0, and density 2
			// also covers quarter 3, diagonally across.
			const int plate = Floor(g.x / 8) * 2 + Floor(g.y / 8);
			return plate == 0 || (density == 2 && plate == 3) ? meadow(g) : earth(g);
		};
	}
	// The threshold on the waves: high for one third, so little grass shows, and low for two
	// thirds.
	const double bare = density == 1 ? 0.35 : -0.35;
	return [=, waves = Waves(21, 6, 2)](const Ground &g) {
		// Near the threshold odd and even pixels fall on different sides. At density 1 a wave of
		// .45 gives .32 on odd pixels, grass, and -.12 on even ones, earth.
		const double closed = waves.At(g.x, g.y) - bare + (g.Odd() ? 0.22 : -0.22); // a woven rim is softer
		return closed > 0 ? meadow(g) : earth(g);
	};
}

struct Boulder {
	double x, y, size; ///< place in the tile, and half its width in pixels
};

void DrawMarble(Picture &ground, int column, int row, int paint)
{
	constexpr uint8_t PAINTS[][3] = {{67, 69, 64}, {184, 166, 181}, {150, 153, 147}}; // own, light and dark shade
	const auto &[own, light, dark] = PAINTS[paint];
	// Two crossing bars, 4 by 2 and 2 by 4, make a square of 4 without its corners, which looks
	// round at this size.
	ground.Fill(column - 2, row - 1, 4, 2, own);
	ground.Fill(column - 1, row - 2, 2, 4, own);
	ground.Set(column - 1, row - 1, light);
	ground.Set(column, row + 1, dark);
	ground.Set(column + 1, row, dark);
}

void DrawBrick(Picture &ground, int column, int row, double size)
{
	// The lower limit of 2 keeps small bricks visible. Size 4.6 gives walls 5 wide and a height of
	// 4, so the brick is 10 pixels across.
	const int w = std::max(2, Nearest(size)), h = std::max(2, Nearest(size * 0.8));
	const int top = row - h / 2;
	ground.Fill(column - w, top, w, h + 1, 8);
	ground.Fill(column, top, w, h + 1, 5);
	ground.Fill(column - w, top - 1, 2 * w, 2, 11);
}

/** Lays stones on a ground picture, inside its outline. */
Picture WithBoulders(Picture ground, const Corners &corners, const std::vector<Boulder> &boulders, bool toy)
{
	constexpr uint8_t ROCK[] = {5, 18, 7, 20, 9, 10, 58};
	// The untouched copy tells which pixels belong to the tile. Entry 0 counts as outside, so the
	// ground passed in should have no holes.
	const Picture bare = ground;
	for (const Boulder &stone : boulders) {
		// Tile to picture: a step in y goes 2 columns right and 1 row down, a step in x 2 left and
		// 1 down, and height lifts. Taking off .45 of the size puts the stone's foot, not its
		// middle, near its place. Stone {4, 5, 2.4} on level land lands at column 2, row 7.92.
		const double column = 2 * (stone.y - stone.x);
		const double row = stone.x + stone.y - HeightAt(corners, stone.x, stone.y) - stone.size * 0.45;
		for (int c = Floor(column - stone.size); c < column + stone.size * 1.5; c++) { // short shadow to the right
			const int r = Floor(row + stone.size * 0.6);
			// Every second pixel of a single row is darkened, and just where there is ground; for
			// that stone these are columns 0, 2 and 4 of row 9.
			if (((c + r) & 1) == 1 && bare.At(c - ground.x, r - ground.y) != 0)
				ground.Set(c - ground.x, r - ground.y, 18);
		}
		if (toy) {
			const int left = Floor(column) - ground.x, top = Floor(row) - ground.y;
			// The place chooses the paint: the three marbles of DrawClearLand yield 17, 36 and 43,
			// thus paints 2, 0 and 1.
			stone.size < 2.8 ? DrawMarble(ground, left, top, Floor(stone.x * 3 + stone.y) % 3)
							 : DrawBrick(ground, left, top, stone.size);
			continue;
		}
		// The seed comes from the stone's place, so a stone at the same spot keeps its grain on
		// each slope.
		AddCrown(ground, {{column, row, stone.size, stone.size * 0.72}}, ROCK,
			{.clump = std::max(1.3, stone.size * 0.5),
				.seed = Floor(stone.x * 7 + stone.y),
				.grain = 0.3,
				.bias = 0.05});
	}
	// Stones and crowns near the edge may stick out beyond the tile. Clearing them here keeps the
	// outline exact, so that neighbouring tiles fit.
	for (size_t i = 0; i < ground.pixels.size(); i++) {
		if (bare.pixels[i] == 0) ground.pixels[i] = 0;
	}
	return ground;
}

/** One or two boulders with small stones around them; those in front come last. */
std::vector<Boulder> ScatteredStones(int seed)
{
	std::vector<Boulder> stones;
	Draws draws(seed + 40);
	const int count = 6 + draws.Below(4);
	// The limit of 60 tries ends the loop even when no free place is left, so fewer stones than
	// `count` can come back.
	for (int tries = 0; tries < 60 && static_cast<int>(stones.size()) < count; tries++) {
		const double size = stones.empty()       ? draws.Between(4.6, 6.6)
							: stones.size() == 1 ? draws.Between(2.6, 5)
												 : draws.Between(1.4, 2.6);
		// Larger stones stay further from the edge: size 6 keeps 3 units away and so falls between
		// 3 and 13.
		const double margin = 1.2 + size * .3, x = draws.Between(margin, 16 - margin);
		const double y = draws.Between(margin, 16 - margin);
		// Stones of sizes 6 and 2 must be at least 8 * .42 + .6 = 3.96 units apart.
		const bool free = std::none_of(stones.begin(), stones.end(),
			[&](const Boulder &stone) { return Length(x - stone.x, y - stone.y) < (size + stone.size) * .42 + .6; });
		if (free) stones.push_back({x, y, size});
	}
	// A larger x + y lies lower in the picture and nearer to the viewer, so drawing in this order
	// lets front stones cover those behind.
	std::sort(stones.begin(), stones.end(), [](const Boulder &a, const Boulder &b) { return a.x + a.y < b.x + b.y; });
	return stones;
}

void DrawClearLand(Sheet &sheet, Climate climate)
{
	const SetFile file = FileOf(climate);
	const bool toy = climate == Climate::TOYLAND;
	constexpr int FIRST[] = {SPR_BARE_LAND, SPR_GRASS_THIRD, SPR_GRASS_TWO_THIRDS, SPR_GRASS_FULL};
	for (int density = 0; density < 4; density++) {
		// Density 0 is left out for arctic and tropic; the three grassy stages are stored in each
		// climate.
		if (density > 0 || climate == Climate::TEMPERATE || toy)
			PutSlopes(sheet, file, FIRST[density], Grass(climate, density));
	}

	const std::vector<Boulder> marbles = {{4, 5, 2.4}, {11, 3.4, 1.8}, {10.5, 11.5, 2.6}};
	const auto rough = [&](int slope, int seed) {
		const Corners corners = CornersOfSlope(slope);
		const Picture ground = DrawTile(toy ? Meadow(climate) : Rough(climate, seed, corners), slope);
		// In toyland the odd seeds get marbles: the sloped run, which uses seed 1, and two of the
		// four flat variants.
		return toy && seed % 2 == 1 ? WithBoulders(ground, corners, marbles, true) : ground;
	};
	for (int slope = 0; slope < SLOPES; slope++) sheet.Put(file, SPR_ROUGH_LAND + slope, rough(slope, 1));
	for (int variant = 0; variant < 4; variant++) sheet.Put(file, SPR_ROUGH_FLAT + variant, rough(0, variant + 2));

	const SetFile extra = climate == Climate::TEMPERATE ? SetFile::EXTRA : file;
	for (int variant = 0; variant < 8; variant++) {
		// The first four variants lie on plain meadow and the last four on the shade of a patch,
		// while the variant number seeds a different set of stones for each.
		const Picture ground = DrawTile(Meadow(climate, variant < 4 ? 0 : PATCH_SHADE));
		sheet.Put(extra, SPR_ROCKS_FLAT + variant, WithBoulders(ground, {}, ScatteredStones(variant), toy));
	}
	for (int variant = 0; variant < 4; variant++) {
		const Picture ground =
			DrawTile(toy ? Meadow(climate, PATCH_SHADE) : Rough(climate, 12 + variant, {}, {.shade = PATCH_SHADE}));
		sheet.Put(extra, SPR_ROUGH_PATCH + variant,
			toy && variant % 2 == 1 ? WithBoulders(ground, {}, marbles, true) : ground);
	}
	// One fixed list for all slopes, so that the stones keep their places in the tile whatever the
	// shape of the land.
	const std::vector<Boulder> rocks = {{3.2, 9.0, 3.0}, {5.6, 4.2, 4.6}, {8.6, 8.2, 3.4}, {11.6, 4.6, 2.4},
		{10.2, 12.0, 4.2}, {13.0, 9.4, 2.2}, {6.4, 12.6, 2.2}, {13.2, 13.4, 1.6}};
	for (int slope = 0; slope < SLOPES; slope++) {
		sheet.Put(
			file, SPR_ROCKS + slope, WithBoulders(DrawTile(Meadow(climate), slope), CornersOfSlope(slope), rocks, toy));
	}
}

/** Snow lies over the arctic meadow, sand over the tropic one. */
void DrawCover(Sheet &sheet, Climate climate)
{
	const Surface meadow = Meadow(climate);
	const bool snow = climate == Climate::ARCTIC;
	for (int density = 0; density < 4; density++) {
		const Surface surface = snow ? Covered(SNOW, 5.0, density, meadow) : Covered(DESERT, 4.0, density, meadow);
		// Each density fills a block of SLOPES numbers, so density 2 starts 2 * SLOPES after the
		// first.
		PutSlopes(sheet, snow ? SetFile::BASE : SetFile::TROPIC, SPR_SNOW_QUARTER + density * SLOPES, surface);
	}
}

const Group clear_land("world ground temperate", [](Sheet &sheet) { DrawClearLand(sheet, Climate::TEMPERATE); });
const Group clear_land_arctic("world ground arctic", [](Sheet &sheet) {
	DrawClearLand(sheet, Climate::ARCTIC);
	DrawCover(sheet, Climate::ARCTIC);
});
const Group clear_land_tropic("world ground tropic", [](Sheet &sheet) {
	DrawClearLand(sheet, Climate::TROPIC);
	DrawCover(sheet, Climate::TROPIC);
});
const Group clear_land_toyland("world ground toyland", [](Sheet &sheet) { DrawClearLand(sheet, Climate::TOYLAND); });

// --- fields ----------------------------------------------------------------------------------------------------------

/** Round bales of straw on stubble. */
Picture WithBales(Picture ground, const Corners &corners)
{
	for (const auto &[x, y] : {Spread{4, 4}, {11, 6}, {6, 12}}) {
		// The same projection as for the boulders; subtracting the height sets the bales on the
		// slope.
		const int column = Floor(2 * (y - x)) - ground.x, row = Floor(x + y - HeightAt(corners, x, y)) - ground.y;
		// Four bars build a bale 7 wide and 5 high: a narrower top and bottom take the corners
		// off, and the right side gets another entry than the left.
		ground.Fill(column - 2, row - 3, 5, 1, 68);
		ground.Fill(column - 3, row - 2, 4, 3, 66);
		ground.Fill(column + 1, row - 2, 3, 3, 63);
		ground.Fill(column - 2, row + 1, 5, 1, 62);
	}
	return ground;
}

const Group fields("world fields", [](Sheet &sheet) {
	constexpr Crop STAGES[] = {Crop::PLOUGHED, Crop::SEEDED, Crop::SHOOTS, Crop::GREEN, Crop::TALL, Crop::YELLOWING,
		Crop::RIPE, Crop::STUBBLE, Crop::STUBBLE};
	// Index of the first of the two stubble stages at the end of STAGES; the other stays without
	// bales.
	constexpr int WITH_BALES = 7;
	for (int stage = 0; stage < 9; stage++) {
		for (int slope = 0; slope < SLOPES; slope++) {
			Picture picture = DrawTile(Field(STAGES[stage], Run::X), slope);
			if (stage == WITH_BALES) picture = WithBales(std::move(picture), CornersOfSlope(slope));
			sheet.Put(SetFile::BASE, SPR_FIELDS + stage * SLOPES + slope, std::move(picture));
		}
	}
});

// The order is part of the sprite numbers, six per kind, and END must stay last because it counts
// the kinds.
enum class Fence { HEDGE, WALL, RAILS, WIRE, FLOWERS, THICK_HEDGE, END };

/** One column of a fence that stands on `foot`. */
void DrawFenceColumn(Picture &p, Fence kind, int column, int foot, bool sw)
{
	const int i = column - p.x;
	const auto put = [&](int up, int entry) { p.Set(i, foot - up - p.y, static_cast<uint8_t>(entry)); };
	// Makes an uneven top: columns 0, 4, 8 and 9 are notched, then the pattern repeats every 9.
	// Floor and Modulo are needed because columns left of the south corner are negative.
	const bool notch = Modulo(Floor(column * 7 / 3.0), 3) == 0;
	switch (kind) {
		case Fence::HEDGE:
		case Fence::THICK_HEDGE: {
			constexpr uint8_t SHADES[2][6] = {{88, 88, 81, 82, 83, 85}, {88, 81, 82, 83, 84, 86}}; // from the foot
			const int height = kind == Fence::HEDGE ? 6 : 9;
			// A notched column loses its top pixel. Scaling stretches the six shades over the
			// height: in the thick hedge, pixels 0 to 8 use shades 0, 0, 1, 2, 2, 3, 4, 4, 5.
			for (int up = 0; up < height - notch; up++) put(up, SHADES[sw][up * 6 / height]);
			break;
		}
		case Fence::WALL:
			for (int up = 0; up < 4; up++) {
				// Joints come every 5 columns, shifted by 2 in the lower pair of rows so that the
				// blocks overlap. The top row, up == 3, has none.
				const bool joint = Modulo(column + (up < 2 ? 2 : 0), 5) == 0;
				put(up, up == 3 ? (sw ? 11 : 9) : (sw ? 8 : 6) - joint * 2);
			}
			break;
		case Fence::RAILS:
			put(4, sw ? 58 : 56);
			put(1, sw ? 58 : 56);
			// The column test in the loop condition limits the posts to 2 columns in 8. They are
			// painted after the rails and so stand in front of them.
			for (int up = 0; up < 7 && Modulo(column, 8) < 2; up++) put(up, Modulo(column, 8) == 0 ? 59 : 55);
			break;
		case Fence::WIRE:
			put(4, 20);
			put(2, 20);
			for (int up = 0; up < 6 && Modulo(column, 8) == 0; up++) put(up, 55);
			break;
		default: {
			constexpr uint8_t BLOSSOMS[] = {165, 68, 15, 46};
			put(0, 82);
			put(1, 84);
			// Every third column is a stem; the two after it share a blossom, and the next group
			// of three takes the next entry.
			put(2, Modulo(column, 3) == 0 ? 85 : BLOSSOMS[Modulo(Floor(column / 3.0), 4)]);
			break;
		}
	}
}

const Group field_fences("world field fences", [](Sheet &sheet) {
	/** The far end of an edge, seen from the south corner. */
	constexpr int ENDS[] = {0, 0, LEVEL, LEVEL, -LEVEL, -LEVEL};
	for (int kind = 0; kind < static_cast<int>(Fence::END); kind++) {
		// Even places are the edge left of the south corner, odd ones the edge right of it; each
		// pair is level, rising or falling away from that corner.
		for (int place = 0; place < 6; place++) {
			const bool sw = place % 2 == 0;
			const Edges edges = OutlineOf({.w = ENDS[place], .s = 0, .e = ENDS[place], .n = 0});
			Picture p(32, 44, sw ? -31 : 1, -4);
			for (int i = 0; i < 32; i++) {
				const int column = p.x + i;
				// The outline arrays begin at column -31, hence the + 31. The lower edge gives the
				// foot of the fence, so it follows the slope.
				DrawFenceColumn(p, static_cast<Fence>(kind), column, edges.bottom[column + 31], sw);
			}
			sheet.Put(SetFile::BASE, SPR_FIELD_FENCES + kind * 6 + place, Trimmed(p));
		}
	}
});

// --- water -----------------------------------------------------------------------------------------------------------

/** Slopes of the shore pictures that the base file holds, and of the complete run. */
constexpr int BASE_SHORES[] = {EAST, WEST, SOUTH, NORTH, RAMP_SE, RAMP_NE, RAMP_SW, RAMP_NW};
constexpr int ALL_SHORES[] = {16, WEST, SOUTH, RAMP_SW, EAST, 17, RAMP_SE, WEST | SOUTH | EAST, NORTH, RAMP_NW, 15,
	NORTH | WEST | SOUTH, RAMP_NE, EAST | NORTH | WEST, SOUTH | EAST | NORTH, 18, EAST | WEST, NORTH | SOUTH};

const Group coasts("world coasts", [](Sheet &sheet) {
	for (const Climate climate : CLIMATES) {
		const auto draw = [&](int slope) { return DrawTile(Shore(CornersOfSlope(slope), climate), slope); };
		const SetFile file = FileOf(climate);
		// The position in the table gives the sprite number, here and in the longer run below, so
		// entries must not be reordered.
		for (int i = 0; i < 8; i++) sheet.Put(file, SPR_SHORE_BASE + i, draw(BASE_SHORES[i]));
		for (int i = 0; i < 18; i++) {
			sheet.Put(climate == Climate::TEMPERATE ? SetFile::EXTRA : file, SPR_SHORE + i, draw(ALL_SHORES[i]));
		}
	}
});

/** Water that runs down a ramp along x or y, in streaks. */
Surface Rapids(bool along_x)
{
	return [=, sea = Sea()](const Ground &g) {
		const double way = along_x ? g.x : g.y, off = along_x ? g.y : g.x;
		// Streaks repeat every 4 units across the flow and sway with a period of 8 units along it.
		// Just the crests above .72 are painted; the sea shows in between.
		const double streak = Sine(off * 2 * PI / 4 + 0.6 * Sine(way * 2 * PI / 8));
		if (streak < 0.72) return sea(g);
		// Five successive entries follow each other down the flow, one per unit, and then start
		// over.
		return FIRST_GLINT_ENTRY + Modulo(Floor(way), 5);
	};
}

/** A kerb of light stone along some edges of a canal. */
Surface Kerb(const std::function<double(const Ground &)> &distance)
{
	return [=](const Ground &g) {
		const double d = distance(g);
		// Returning 0 leaves the pixel empty, so the piece holds nothing but kerb and shadow and
		// can be trimmed.
		if (d >= 1.6) return 0;
		if (d >= 1.1) return 16; // the shadow on the water
		const bool joint = Floor(g.x) % 4 == 0 && Floor(g.y) % 4 == 0;
		return Woven(PAVING, (d < 0.55 ? 4.6 : 3.4) - joint * 0.8, g);
	};
}

/** Sand along some edges of a river, in small bays. */
Surface RiverBank(const std::function<double(const Ground &)> &distance)
{
	return [=](const Ground &g) {
		// The bend moves the waterline to and fro, which makes the bays. It acts on the distance,
		// so sand and shallow water shift together.
		const double d = distance(g) + 1.3 * PatchBend(g);
		if (d >= 2.6) return 0;
		if (d >= 2.1) return g.Odd() ? 0 : 157; // shallow water
		return Woven(DESERT, d < 1.4 ? 4 : 2, g);
	};
}

const Group water("world water", [](Sheet &sheet) {
	sheet.Put(SetFile::BASE, SPR_WATER, DrawTile(Sea()));
	sheet.Put(SetFile::BASE, SPR_WATER_SPARE, DrawTile(Sea()));
	constexpr int RAPIDS[] = {RAMP_SE, RAMP_NE, RAMP_SW, RAMP_NW};
	for (int i = 0; i < 4; i++) {
		// The NE and SW edges lie at x = 0 and x = 16, so these two ramps fall along x; the others
		// fall along y.
		const bool along_x = RAPIDS[i] == RAMP_NE || RAPIDS[i] == RAMP_SW;
		sheet.Put(SetFile::EXTRA, SPR_WATER_SLOPE + i, DrawTile(Rapids(along_x), RAPIDS[i]));
	}

	// distance from the edges NE, SE, SW, NW
	using Distance = std::function<double(const Ground &)>;
	const Distance edges[] = {[](const Ground &g) { return g.x; }, [](const Ground &g) { return 16 - g.y; },
		[](const Ground &g) { return 16 - g.x; }, [](const Ground &g) { return g.y; }};
	/** The two edges that meet at E, S, W, N. */
	constexpr int MEETING[][2] = {{0, 1}, {1, 2}, {2, 3}, {3, 0}};
	for (int i = 0; i < 4; i++) {
		const Distance &a = edges[MEETING[i][0]], &b = edges[MEETING[i][1]];
		sheet.Put(SetFile::EXTRA, SPR_CANAL_BANK + i, Trimmed(DrawTile(Kerb(edges[i]))));
		sheet.Put(SetFile::EXTRA, SPR_RIVER_BANK + i, Trimmed(DrawTile(RiverBank(edges[i]))));
		// two banks meet, or only their ends touch the tile's corner
		const auto near = [&](const Ground &g) { return std::max(a(g), b(g)) < 4 ? std::min(a(g), b(g)) : 99; };
		// The larger distance is small just where both edges are near, which leaves a small square
		// at the tile's corner.
		const auto corner = [&](const Ground &g) { return std::max(a(g), b(g)); };
		// `near` keeps the smaller distance inside a 4 by 4 corner and returns 99 elsewhere.
		// Distances 1 and 3 give 1, stone; 1 and 5 give 99, nothing.
		sheet.Put(SetFile::EXTRA, SPR_CANAL_BANK + 4 + i, Trimmed(DrawTile(Kerb(near))));
		sheet.Put(SetFile::EXTRA, SPR_CANAL_BANK + 8 + i, Trimmed(DrawTile(Kerb(corner))));
		const auto round = [&](const Ground &g) {
			constexpr double RADIUS = 7;
			// Rounds the inside of the bend. Where b is 7 or more the result is a, just as on a
			// straight bank. In the corner sand reaches further: distances of 2 and 2 give 7 -
			// 7.07, about -.07, which is sand without the bend.
			return RADIUS - Length(std::max(RADIUS - a(g), .0), std::max(RADIUS - b(g), .0));
		};
		// Measured from the corner point itself, so the sand becomes a quarter of a disk.
		const auto tip = [&](const Ground &g) { return Length(a(g), b(g)); };
		sheet.Put(SetFile::EXTRA, SPR_RIVER_BANK + 4 + i, Trimmed(DrawTile(RiverBank(round))));
		sheet.Put(SetFile::EXTRA, SPR_RIVER_BANK + 8 + i, Trimmed(DrawTile(RiverBank(tip))));
	}
});

// --- what buildings stand on -----------------------------------------------------------------------------------------

/** Small stones laid in fans. */
Surface Cobbles()
{
	return [](const Ground &g) {
		// Each cell of 4 by 8 units has its own centre, and the rings around it form a fan.
		const double u = Modulo(g.x, 4) - 2, v = Modulo(g.y, 8) - 4;
		const bool joint = Modulo(Floor(Length(u, v) * 1.4), 2) == 0;
		return Woven(PAVING, 3.2 - joint * 0.8 + g.light * 3, g);
	};
}

/** Asphalt with white bays along one side. */
Surface CarPark()
{
	return [](const Ground &g) {
		// Lines .5 wide every 4 units part the bays on both sides; the strip from x = 6 to 10
		// stays free as a lane.
		const bool bay = (g.x < 6 || g.x > 10) && Modulo(g.y, 4) < 0.5;
		const bool end = g.x < 0.6 || g.x > 15.4;
		return bay || end ? 11 : Woven(ASPHALT, 2.8, g);
	};
}

Surface Void()
{
	// One pixel in eleven gets entry 2, and the place shifts from row to row, so no lines appear.
	return [](const Ground &g) { return Modulo(g.column * 5 + g.row * 3, 11) == 0 ? 2 : 1; };
}

const Group town_ground("world town ground", [](Sheet &sheet) {
	sheet.Put(SetFile::BASE, SPR_VOID, DrawTile(Void()));
	sheet.Put(SetFile::BASE, SPR_GROUND_PAVED, DrawTile(Paved()));
	sheet.Put(SetFile::BASE, SPR_GROUND_COBBLES, DrawTile(Cobbles()));
	sheet.Put(SetFile::BASE, SPR_GROUND_CAR_PARK, DrawTile(CarPark()));
	sheet.Put(SetFile::BASE, SPR_GROUND_CONCRETE, DrawTile(Yard(CONCRETE, 3, 0.2)));
	sheet.Put(SetFile::TOYLAND, SPR_GROUND_CONCRETE, DrawTile(Yard(CARDBOARD, 3, 0.2)));
	sheet.Put(SetFile::BASE, SPR_COAL_YARD, DrawTile(Yard(COAL_YARD, 2.4)));
});

// --- foundations -----------------------------------------------------------------------------------------------------

/** Which back edges end in coping stones. */
struct Coping {
	bool nw, ne;
};

/** The order of the blocks in the catalogue. */
constexpr Coping COPINGS[] = {{true, true}, {false, true}, {true, false}, {false, false}};

struct WallRows {
	int top, bottom;
};

/** Stone blocks; the left wall is lit, the right one dark. */
uint8_t StoneAt(int column, int row, int top)
{
	constexpr uint8_t LIT[] = {20, 9, 58, 59}, DARK_SIDE[] = {17, 5, 18, 7};
	const uint8_t *shades = column <= 0 ? LIT : DARK_SIDE;
	// The wall's top row is an unbroken edge, without joints or stained stones.
	if (row == top) return shades[3];
	// Courses are 4 rows high and run parallel to the tile's lower edges, which move one row in
	// two columns; half the column is therefore taken off, with opposite signs on the two walls.
	const int along = Modulo(column, 32), course = Floor((row - (column <= 0 ? column / 2 : -column / 2)) / 4.0);
	const bool joint = Modulo(row - (column <= 0 ? Floor(column / 2.0) : -Floor(column / 2.0)), 4) == 0 ||
					   (along + 4 * Modulo(course, 2)) % 8 == 0;
	// A joint wins over the rest; otherwise one pixel in five along a course gets the second
	// shade, as grain in the stone.
	return shades[joint ? 0 : (along + course * 3) % 5 == 0 ? 1 : 2];
}

/** The wall across the middle of a tile. */
uint8_t FrontStoneAt(int column, int row)
{
	// Two courses of blocks 8 wide, the upper shifted by 4 so that the upright joints do not meet.
	// This wall faces the viewer, so its rows are level, unlike those of StoneAt.
	const bool upper = row < 16 - LEVEL / 2, joint = row == 15 || row == 15 - LEVEL / 2;
	if (row == 16 - LEVEL) return 59;
	return joint || Modulo(column + 4 * upper, 8) == 0 ? 20 : 58;
}

/**
 * Walls that lift land of a shape to another one. They lie in a frame that begins at (-31, -9); what is above the
 * new ground's lower edge is hidden by it.
 */
Picture DrawFoundation(const Corners &land, const Corners &lifted, Coping coping)
{
	const Edges low = OutlineOf(land), high = OutlineOf(lifted);
	Picture p(64, 40, -31, -9);
	for (int i = 0; i < 64; i++) {
		const int column = i - 31;
		// Fills from just below the lifted ground down to the lower edge of the old land. Where
		// the two edges coincide the loop does not run and no wall appears.
		for (int row = high.bottom[i] + 1; row <= low.bottom[i]; row++) {
			p.Set(i, row - p.y, StoneAt(column, row, high.bottom[i] + 1));
		}
		constexpr int LOWEST_WALL = 3; // of those that taper off, or stones stick out beyond a coast
		const bool back = i < 32 ? coping.nw : coping.ne;
		// The coping sits one row above the lifted ground's upper edge, so the ground does not
		// cover it, and appears where that edge rose by at least 3 rows.
		if (back && low.top[i] - high.top[i] >= LOWEST_WALL) p.Set(i, high.top[i] - 1 - p.y, column <= 0 ? 59 : 58);
	}
	return p;
}

const Group foundations("world foundations", [](Sheet &sheet) {
	constexpr int LEVELLED[] = {SPR_FOUNDATION_BOTH, SPR_FOUNDATION_NO_NW, SPR_FOUNDATION_NO_NE, SPR_FOUNDATION_PLAIN};
	constexpr int INCLINED[] = {SPR_FOUNDATION_INCLINED_BOTH, SPR_FOUNDATION_INCLINED_NO_NW,
		SPR_FOUNDATION_INCLINED_NO_NE, SPR_FOUNDATION_INCLINED_PLAIN};
	/** The ramps that a high corner W, S, E, N is completed to, along x and along y. */
	constexpr int COMPLETED[4][2] = {{RAMP_SW, RAMP_NW}, {RAMP_SW, RAMP_SE}, {RAMP_NE, RAMP_SE}, {RAMP_NE, RAMP_NW}};
	constexpr Corners LEVEL_TOP = {LEVEL, LEVEL, LEVEL, LEVEL};
	for (int block = 0; block < 4; block++) {
		const SetFile file = block == 0 ? SetFile::BASE : SetFile::EXTRA;
		const Coping coping = COPINGS[block];
		// Slopes 1 to 14 are stored from offset 0. The level shape 0 needs no levelling, so it has
		// no picture.
		for (int slope = 1; slope < 15; slope++) {
			sheet.Put(file, LEVELLED[block] + slope - 1, DrawFoundation(CornersOfSlope(slope), LEVEL_TOP, coping));
		}
		for (int corner = 0; corner < 4; corner++) {
			// A single bit raises a single corner, in the order W, S, E, N. For E, corner 2, the
			// two pictures go to offsets 4 and 5 and complete it to RAMP_NE and RAMP_SE.
			const Corners land = CornersOfSlope(1 << corner);
			for (int y = 0; y < 2; y++) {
				sheet.Put(SetFile::EXTRA, INCLINED[block] + 2 * corner + y,
					DrawFoundation(land, CornersOfSlope(COMPLETED[corner][y]), coping));
			}

			// one half of the tile is lifted; its drawing point lies in the half's own quarter
			Picture half = DrawFoundation(land, LEVEL_TOP, coping);
			for (int column = -31; column <= 32; column++) {
				for (int row = half.y; row < half.y + half.height; row++) {
					// West and east keep their side of the middle column; south and north keep the
					// rows below or above a middle row. The rest of the full foundation is
					// cleared.
					const bool inside = corner == 0   ? column <= 0
										: corner == 2 ? column >= 1
										: corner == 1 ? row > 15 - LEVEL
													  : row <= 15;
					if (!inside) half.Set(column - half.x, row - half.y, 0);
				}
				constexpr int NORTH_CORNER = 3;
				// The lifted north half shows its cut side to the viewer, so a wall is added
				// across the full width after the clearing, which would otherwise have left it
				// open.
				if (corner != NORTH_CORNER) continue;
				for (int row = 16 - LEVEL; row <= 15; row++)
					half.Set(column - half.x, row - half.y, FrontStoneAt(column, row));
			}
			constexpr int DX[] = {8, 8, 0, 0}, DY[] = {0, 8, 8, 0};
			// Shifts the picture by the projection of (DX, DY), negated: for W, which has 8 and 0,
			// that is 16 columns right and 8 rows up.
			sheet.Put(SetFile::EXTRA, SPR_FOUNDATION_HALF + 4 * block + corner,
				Moved(half, -2 * (DY[corner] - DX[corner]), -(DX[corner] + DY[corner])));
		}
	}
});

} // namespace

} // namespace art::world
