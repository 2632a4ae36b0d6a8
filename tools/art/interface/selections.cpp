/**
 * What lies over the land while a tool is used: outlines of tiles, and bands along pieces of track.
 *
 * The game hangs these pictures 7 levels of a pixel above the ground, so that nothing hides them; here they are drawn
 * as much lower. Invariant: they follow the edges of the ground they lie on.
 */
#include <cmath>
#include <vector>

#include "catalogue.h"
#include "catalogue/sprites.h"
#include "world/ground.h"

namespace art {

namespace {

using world::Corners;
using world::Ground;
using world::LEVEL;
using world::Run;

constexpr int LIFT = 7;
constexpr uint8_t LINE = 15, SHADOW = 17, CORE = 67;

/** The slopes in the order of their pictures: raised corners W 1, S 2, E 4, N 8, then steep with the top at N, S, W, E.
 */
Corners CornersOf(int slope)
{
	constexpr Corners STEEP[] = {{LEVEL, 0, LEVEL, 2 * LEVEL}, {LEVEL, 2 * LEVEL, LEVEL, 0},
		{2 * LEVEL, LEVEL, 0, LEVEL}, {0, LEVEL, 2 * LEVEL, LEVEL}};
	if (slope >= 15) return STEEP[slope - 15];
	return {(slope & 1) * LEVEL, (slope >> 1 & 1) * LEVEL, (slope >> 2 & 1) * LEVEL, (slope >> 3 & 1) * LEVEL};
}

/** Only the rim of what is drawn: a line of two pixels, and its shadow inside, without which it is lost on snow. */
Picture RimOf(const Picture &shape)
{
	Picture rim(shape.width, shape.height, shape.x, shape.y + LIFT);
	const auto inside = [&](int column, int row, int depth) {
		return shape.At(column - depth, row) && shape.At(column + depth, row) && shape.At(column, row - depth) &&
			   shape.At(column, row + depth);
	};
	for (int row = 0; row < shape.height; row++) {
		for (int column = 0; column < shape.width; column++) {
			if (shape.At(column, row) == 0 || inside(column, row, 3)) continue;
			rim.Set(column, row, inside(column, row, 2) ? SHADOW : LINE);
		}
	}
	return rim;
}

/** Halves of a tile by their corner, in the game's order: W, S, E, N. */
bool InHalf(int corner, const Ground &g)
{
	switch (corner) {
		case 0: return g.x > g.y;
		case 1: return g.x + g.y > 16;
		case 2: return g.x <= g.y;
		default: return g.x + g.y <= 16;
	}
}

Picture HalfOutline(int corner, const Corners &corners)
{
	return Trimmed(RimOf(world::Patch(corners).Paint([=](const Ground &g) { return InHalf(corner, g) ? LINE : 0; })));
}

/** A white band with a yellow core along a piece of track. */
Picture Band(Run run, const Corners &corners)
{
	Picture band = world::Patch(corners).Paint([=](const Ground &g) {
		const double off = std::abs(world::TrackPlace(g, run).off);
		return off < 1.1 ? CORE : off < 2.3 ? LINE : 0;
	});
	band.y += LIFT;
	return Trimmed(band);
}

constexpr Corners Level(int levels) { return {levels * LEVEL, levels * LEVEL, levels * LEVEL, levels * LEVEL}; }
constexpr Corners Levels(int w, int s, int e, int n) { return {w * LEVEL, s * LEVEL, e * LEVEL, n * LEVEL}; }

struct Marks {
	uint32_t first;
	Run run;
	std::vector<Corners> lands; ///< the ground under the track, foundations included
};

const std::vector<Marks> MARKS = {
	{SPR_TRACK_MARK_X, Run::X,
		{Level(0), Level(1), Levels(0, 0, 1, 1), Levels(1, 1, 2, 2), Levels(1, 1, 2, 2), Levels(1, 1, 0, 0),
			Levels(2, 2, 1, 1), Levels(2, 2, 1, 1)}},
	{SPR_TRACK_MARK_Y, Run::Y,
		{Level(0), Level(1), Levels(0, 1, 1, 0), Levels(1, 2, 2, 1), Levels(1, 2, 2, 1), Levels(1, 0, 0, 1),
			Levels(2, 1, 1, 2), Levels(2, 1, 1, 2)}},
	{SPR_TRACK_MARK_UPPER, Run::UPPER,
		{Level(0), Level(1), Level(2), Levels(0, 0, 1, 0), Levels(0, 1, 1, 0), CornersOf(18), Levels(1, 0, 0, 0),
			Levels(1, 1, 0, 0), CornersOf(17)}},
	{SPR_TRACK_MARK_LOWER, Run::LOWER,
		{Level(0), Level(1), Level(2), Levels(0, 0, 1, 0), Levels(0, 0, 1, 1), CornersOf(18), Levels(1, 0, 0, 0),
			Levels(1, 0, 0, 1), CornersOf(17)}},
	{SPR_TRACK_MARK_LEFT, Run::LEFT,
		{Level(0), Level(1), Level(2), Level(1), Levels(0, 1, 0, 0), CornersOf(16), Levels(0, 0, 0, 1), CornersOf(15)}},
	{SPR_TRACK_MARK_RIGHT, Run::RIGHT,
		{Level(0), Level(1), Level(1), Level(2), Levels(0, 1, 0, 0), CornersOf(16), Levels(0, 0, 0, 1), CornersOf(15)}},
};

const Group selections("selections", [](Sheet &sheet) {
	for (int slope = 0; slope < 19; slope++) {
		const Picture tile = world::Patch(CornersOf(slope)).Paint([](const Ground &) { return LINE; });
		sheet.Put(SetFile::BASE, static_cast<int>(SPR_TILE_OUTLINE) + slope, RimOf(tile));
	}
	for (int corner = 0; corner < 4; corner++) {
		constexpr int STEEP_ABOVE[] = {18, 15, 17, 16}; // the low half of a steep slope lies opposite to its top
		const auto put = [&](uint32_t first, const Corners &corners) {
			sheet.Put(SetFile::EXTRA, static_cast<int>(first) + corner, HalfOutline(corner, corners));
		};
		put(SPR_HALF_OUTLINE_TOP, Level(0));
		put(SPR_HALF_OUTLINE_STEEP, CornersOf(STEEP_ABOVE[corner]));
		put(SPR_HALF_OUTLINE_LOW, CornersOf(1 << corner));
	}
	for (const auto &[first, run, lands] : MARKS) {
		for (size_t k = 0; k < lands.size(); k++)
			sheet.Put(SetFile::EXTRA, static_cast<int>(first + k), Band(run, lands[k]));
	}
});

} // namespace

} // namespace art
