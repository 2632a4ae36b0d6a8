/*
 * Turns a grid of corner levels and lists of hung pictures into one picture of fixed size. Shape
 * must settle the levels first, because PutOnGround and Fence read the ground height when they are
 * called and keep the result. Put, PutOnGround and Fence fill one list and Fly another; nothing is
 * painted until Draw, which lays ground, shadows, sorted things and flying pictures over each
 * other.
 */
#include "stage.h"

#include <algorithm>

#include "lines.h"
#include "steady.h"

namespace art::world {

namespace {

constexpr int WIDTH = 640, HEIGHT = 400, SHIFT_X = 321, SHIFT_Y = -152;

struct Pixel {
	int column, row;
};

// A step in x goes 32 pixels left and 16 down, a step in y 32 right and 16 down, and z lifts
// straight up. The point (10, 10) at height 8 lands on column 321, row -152 + 320 - 8 = 160.
Pixel OnScreen(double x, double y, double z = 0)
{
	return {SHIFT_X + Nearest(32 * (y - x)), SHIFT_Y + Nearest(16 * (x + y) - z)};
}

} // namespace

// All corners start at level 1, so a stage that was never shaped is flat and has no shore.
Stage::Stage(int size, Climate climate) : size(size), climate(climate), levels((size + 1) * (size + 1), 1) {}

void Stage::Shape(std::set<TilePlace> wet, const std::function<int(int, int)> &wish)
{
	this->water = std::move(wet);
	const int n = this->size + 1;
	const auto level = [&](int x, int y) -> int & { return this->levels[y * n + x]; };
	for (int y = 0; y < n; y++) {
		for (int x = 0; x < n; x++) level(x, y) = wish(x, y);
	}
	// Done before the levelling, so that slopes run down to the water. Indices are not checked:
	// water tiles must lie within 0 to size - 1.
	for (const auto &[x, y] : this->water) level(x, y) = level(x + 1, y) = level(x, y + 1) = level(x + 1, y + 1) = 0;
	// Corners only sink here, to at most one above each neighbour. No two are more than 2 * (n -
	// 1) steps apart, so these rounds carry a low corner's effect everywhere. A wish of 5 beside a
	// water corner ends as 1.
	for (int round = 0; round < 2 * n; round++) {
		for (int y = 0; y < n; y++) {
			for (int x = 0; x < n; x++) {
				int &here = level(x, y);
				if (x > 0) here = std::min(here, level(x - 1, y) + 1);
				if (y > 0) here = std::min(here, level(x, y - 1) + 1);
				if (x + 1 < n) here = std::min(here, level(x + 1, y) + 1);
				if (y + 1 < n) here = std::min(here, level(x, y + 1) + 1);
			}
		}
	}
}

int Stage::LevelOf(TilePlace t) const
{
	return std::min({this->CornerLevel(t.x, t.y), this->CornerLevel(t.x + 1, t.y), this->CornerLevel(t.x, t.y + 1),
		this->CornerLevel(t.x + 1, t.y + 1)});
}

Corners Stage::CornersOf(TilePlace t) const
{
	const int low = this->LevelOf(t);
	return {LEVEL * (this->CornerLevel(t.x + 1, t.y) - low), LEVEL * (this->CornerLevel(t.x + 1, t.y + 1) - low),
		LEVEL * (this->CornerLevel(t.x, t.y + 1) - low), LEVEL * (this->CornerLevel(t.x, t.y) - low)};
}

double Stage::HeightOf(double x, double y) const
{
	const TilePlace tile = {Floor(x), Floor(y)};
	// The fraction of a tile becomes units: x = 2.25 is tile 2, unit 4.
	return LEVEL * this->LevelOf(tile) + HeightAt(this->CornersOf(tile), (x - tile.x) * 16, (y - tile.y) * 16);
}

bool Stage::Free(TilePlace tile) const
{
	return !this->water.contains(tile) && (!this->surfaces.contains(tile) || this->wild.contains(tile));
}

int Stage::CoverOf(TilePlace tile) const
{
	const auto found = this->cover.find(tile);
	return found == this->cover.end() ? -1 : found->second;
}

Surface Stage::LandOf(TilePlace tile) const
{
	const Surface meadow = Meadow(this->climate);
	const int density = this->CoverOf(tile);
	if (density < 0) return meadow;
	return this->climate == Climate::ARCTIC ? Covered(SNOW, 5.0, density, meadow)
											: Covered(DESERT, 4.0, density, meadow);
}

void Stage::DrawGround(Picture &picture) const
{
	for (int x = 0; x < this->size; x++) {
		for (int y = 0; y < this->size; y++) {
			const TilePlace tile = {x, y};
			const int level = this->LevelOf(tile);
			const Pixel at = OnScreen(x, y, LEVEL * level);
			if (at.column < -40 || at.column > WIDTH + 40 || at.row < -50 || at.row > HEIGHT + 50) continue;
			const Corners corners = this->CornersOf(tile);
			const auto own = this->surfaces.find(tile);
			const bool open = own == this->surfaces.end() || this->wild.contains(tile);
			// The first match wins: a wild tile at level 0 becomes shore even if it has its own
			// surface, which shows only higher up.
			const Surface surface = this->water.contains(tile)    ? Sea()
									: level == 0 && open          ? Shore(corners, this->climate)
									: own != this->surfaces.end() ? own->second
																  : this->LandOf(tile);
			const Picture ground = Patch(corners).Paint(surface);
			picture.Put(ground, at.column + ground.x, at.row + ground.y);
		}
	}
}

void Stage::Put(const Picture &picture, double x, double y, double z, double depth)
{
	// Larger sums of x and y stand nearer the viewer; `depth` shifts only the drawing order, not
	// the place.
	this->things.push_back({x + y + depth, picture, x, y, z});
}

void Stage::PutOnGround(const Picture &picture, double x, double y, double depth)
{
	this->Put(picture, x, y, this->HeightOf(x, y), depth);
}

void Stage::Fly(const Picture &picture, double x, double y, double z) { this->flying.push_back({0, picture, x, y, z}); }

void Stage::Fence(bool sw, bool hedge, TilePlace tile)
{
	const Edges edges = OutlineOf(this->CornersOf(tile));
	Picture p(64, 64, -31, -24);
	for (int i = sw ? 0 : 32; i < (sw ? 32 : 64); i++) {
		const int foot = edges.bottom[i] + 24;
		if (hedge) {
			constexpr uint8_t SHADES[2][6] = {{85, 83, 82, 81, 88, 88}, {86, 84, 83, 82, 81, 88}};
			// Lowered columns start one row further down and are one pixel shorter, so every
			// column still ends at the foot.
			const int lower = Floor(i * 7 / 3.0) % 3 == 0;
			for (int k = 0; k < 6 - lower; k++) p.Set(i, foot - 5 + lower + k, SHADES[sw][k]);
			continue;
		}
		p.Set(i, foot - 4, sw ? 58 : 56);
		p.Set(i, foot - 1, sw ? 58 : 56);
		if (i % 8 < 2) p.Fill(i, foot - 6, 1, 7, i % 8 == 0 ? 59 : 55);
	}
	// The tile's place is its rear corner, so the depth moves the fence forward: on tile (3, 4) it
	// sorts at 8 or 8.02.
	this->Put(p, tile.x, tile.y, LEVEL * this->LevelOf(tile), sw ? 1.0 : 1.02);
}

Picture Stage::Draw(CompanyColour company) const
{
	Picture picture(WIDTH, HEIGHT);
	this->DrawGround(picture);
	const ColourMap dark = DarkerMap(154, this->climate == Climate::TOYLAND);
	// Shadows go on before the things, so they darken the ground only. They slide with height: z =
	// 100 moves one 36 pixels right and 4 down.
	for (const auto &[order, p, x, y, z] : this->flying) {
		const Pixel at = OnScreen(x, y);
		const int left = at.column - p.width / 2 + static_cast<int>(z * .36);
		const int top = at.row - p.height / 2 + static_cast<int>(z * .04);
		for (int row = 0; row < p.height; row++) {
			for (int column = 0; column < p.width; column++) {
				if (p.At(column, row) != 0)
					picture.Set(left + column, top + row, dark[picture.At(left + column, top + row)]);
			}
		}
	}
	std::vector<const Thing *> sorted;
	for (const Thing &thing : this->things) sorted.push_back(&thing);
	// Stable, so things of equal order keep the order in which they were hung.
	std::stable_sort(sorted.begin(), sorted.end(), [](const Thing *a, const Thing *b) { return a->order < b->order; });
	for (const Thing *thing : sorted) {
		const Pixel at = OnScreen(thing->x, thing->y, thing->z);
		picture.Put(thing->picture, at.column + thing->picture.x, at.row + thing->picture.y);
	}
	for (const auto &[order, p, x, y, z] : this->flying) {
		const Pixel at = OnScreen(x, y, z);
		picture.Put(p, at.column - p.width / 2, at.row - p.height / 2);
	}
	return Recoloured(picture, CompanyMap(company));
}

} // namespace art::world
