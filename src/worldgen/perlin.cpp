/**
 * Land from noise.
 *
 * Random heights on a wide grid are refined on grids of half the width again and again. What that gives is shifted
 * until the wanted share lies under water, the sea comes in over the edges, and the climate bends the heights.
 * Invariant: integers and plain arithmetic in a fixed order, so that every machine makes the same land.
 */
#include <algorithm>
#include <array>
#include <cmath>
#include <span>
#include <vector>

#include "base/bitmath_func.h"
#include "base/log.h"
#include "base/math_func.h"
#include "base/random_func.h"
#include "base/sine.h"
#include "grid/map.h"
#include "map/worldgen_progress.h"
#include "settings/game_rules.h"
#include "settings/game_settings.h"
#include "worldgen/terrain.h"

namespace {

/** Heights are counted in parts of a level. */
constexpr int LEVEL = 16;

/** The land while it is shaped: one entry more than the map in both directions. */
struct HeightMap {
	std::vector<int16_t> heights;
	unsigned row_length = 0;
	unsigned size_x = 0;
	unsigned size_y = 0;

	int16_t &At(unsigned x, unsigned y) { return this->heights[x + y * this->row_length]; }
	/** Whether a point belongs to the map itself. */
	bool Contains(int x, int y) const
	{
		return x >= 0 && y >= 0 && static_cast<unsigned>(x) < this->size_x && static_cast<unsigned>(y) < this->size_y;
	}
};
HeightMap _height_map;

/* Noise. */

/** How much a grid changes, by roughness and width of the grid: 64 tiles, 32, and so on to 1. */
constexpr int32_t _amplitudes_by_smoothness_and_frequency[][7] = {
	{16000, 5600, 1968, 688, 240, 16, 16},
	{16000, 16000, 6448, 3200, 1024, 128, 16},
	{16000, 19200, 12800, 8000, 3200, 256, 64},
	{24000, 16000, 19200, 16000, 8000, 512, 320},
};
constexpr unsigned WIDEST_GRID_LOG = 6;

/** Draws a height, up to amplitude / 64. Hollows reach three times as far. */
int RandomHeight(int amplitude)
{
	const uint32_t high = Random();
	const uint32_t low = Random();
	const int32_t r = static_cast<int32_t>(high << 16 | (low & 0xFFFF));
	return (r % (2 * amplitude + 1) - amplitude) >> 6;
}

/** Fills the points between those of the grid that is twice as wide. */
void Interpolate(unsigned step)
{
	HeightMap &map = _height_map;
	for (unsigned y = 0; y <= map.size_y; y += 2 * step) {
		for (unsigned x = 0; x + 2 * step <= map.size_x; x += 2 * step) {
			map.At(x + step, y) = (map.At(x, y) + map.At(x + 2 * step, y)) / 2;
		}
	}
	for (unsigned y = 0; y + 2 * step <= map.size_y; y += 2 * step) {
		for (unsigned x = 0; x <= map.size_x; x += step) {
			map.At(x, y + step) = (map.At(x, y) + map.At(x, y + 2 * step)) / 2;
		}
	}
}

void AddNoise(unsigned step, int amplitude)
{
	for (unsigned y = 0; y <= _height_map.size_y; y += step) {
		for (unsigned x = 0; x <= _height_map.size_x; x += step) {
			int16_t &height = _height_map.At(x, y);
			height = static_cast<int16_t>(height + RandomHeight(amplitude));
		}
	}
}

void GenerateNoise()
{
	const auto &amplitudes = _amplitudes_by_smoothness_and_frequency[_settings_game.game_creation.tgen_smoothness];
	const unsigned first_log = std::min(MapLogX(), MapLogY());
	for (unsigned log = first_log + 1; log-- > 0;) {
		const int amplitude = log > WIDEST_GRID_LOG ? 0 : amplitudes[WIDEST_GRID_LOG - log];
		if (log < first_log) Interpolate(1 << log);
		if (log < first_log || amplitude > 0) AddNoise(1 << log, amplitude);
	}
}

/* Sea level and coasts. */

/** Share of the map under water, in 1024ths, by the wanted amount of sea. */
constexpr int32_t _water_percent[] = {20, 80, 250, 400};
/** The highest level by type of terrain. */
constexpr int8_t _max_height[] = {6, 9, 12, 15};

/** All heights are below this one. */
int HeightLimit() { return _max_height[_settings_game.difficulty.terrain_type] * LEVEL; }

/** Puts the sea at the first level, and stretches the land from there to the limit. */
void NormaliseHeights()
{
	std::vector<int16_t> &heights = _height_map.heights;
	const auto [first, last] = std::ranges::minmax_element(heights);
	const int lowest = *first;
	const int highest = *last;
	std::vector<unsigned> histogram(highest - lowest + 1);
	for (int16_t height : heights) histogram[height - lowest]++;

	const unsigned wanted = (_water_percent[_settings_game.difficulty.quantity_sea_lakes] * MapSize()) >> 10;
	int sea = lowest;
	for (unsigned below = histogram[0]; below < wanted && sea < highest; below += histogram[sea - lowest]) sea++;
	if (sea == highest) {
		std::ranges::fill(heights, LEVEL);
		return;
	}

	const int limit = HeightLimit();
	for (int16_t &height : heights) {
		height = static_cast<int16_t>(Clamp((height - sea) * limit / (highest - sea) + LEVEL, 0, limit - 1));
	}
}

/** A number from -1 to 1 that only depends on n. */
double CoastNoise(uint32_t n)
{
	const uint32_t m = n ^ n << 13;
	return 1.0 - ((m * (m * m * 15731 + 789221) + 1376312589) & 0x7FFF'FFFF) / 1073741824.0;
}

/** Smooth noise along a coast: a sum of octaves, each `persistence` times as strong as the one before. */
double perlin_coast_noise_2D(double x, double y, double persistence, uint32_t prime)
{
	constexpr int OCTAVES = 6;
	const uint32_t seed = _settings_game.game_creation.generation_seed;
	const auto interpolate = [](double a, double b, double part) { return a * (1 - part) + b * part; };

	double total = 0;
	double amplitude = 1;
	for (int octave = 0; octave < OCTAVES; octave++, amplitude *= persistence) {
		const double u = x * (1 << octave) / 64;
		const double v = y * (1 << octave) / 64;
		const uint32_t column = static_cast<uint32_t>(u);
		const uint32_t row = static_cast<uint32_t>(v);
		const uint32_t corner = column + row * prime + seed;
		const double upper = interpolate(CoastNoise(corner), CoastNoise(corner + 1), u - column);
		const double lower = interpolate(CoastNoise(corner + prime), CoastNoise(corner + prime + 1), u - column);
		total += interpolate(upper, lower, v - row) * amplitude;
	}
	return total;
}

/** How noise becomes the width of the sea at an edge of the map. */
struct Coast {
	double persistence;
	uint32_t prime;
	double shift;
	double factor;
};
/** Two kinds of noise for each DiagDirection. */
constexpr Coast COASTS[DIAGDIR_END][2] = {
	{{0.90, 53, 0.25, 5}, {0.35, 179, 1.00, 12}},
	{{0.85, 71, 0.25, 6}, {0.35, 193, 0.75, 12}},
	{{0.85, 101, 0.30, 6}, {0.45, 67, 0.75, 8}},
	{{0.90, 167, 0.40, 5}, {0.40, 211, 0.70, 9}},
};

/** How far the sea comes in over an edge, at a place along that edge. */
double WidthOfSea(DiagDirection edge, unsigned along)
{
	const unsigned size_y = _height_map.size_y;
	struct {
		unsigned x, y;
	} places[2] = {{size_y - along, along}, {along, along}};
	if (edge == DIAGDIR_SE) places[0] = places[1] = {along, size_y / 3};
	if (edge == DIAGDIR_NW) {
		places[0] = {along, size_y / 2};
		places[1] = {along, size_y / 3};
	}

	double noise = 0;
	for (int i = 0; i < 2; i++) {
		const Coast &coast = COASTS[edge][i];
		const double here = perlin_coast_noise_2D(places[i].x, places[i].y, coast.persistence, coast.prime);
		noise += (here + coast.shift) * coast.factor;
	}
	noise = std::fabs(noise);

	const unsigned log = std::min(MapLogX(), MapLogY());
	const double least = log * log >> 4;
	const double width = std::max(least + noise, least + 4 - noise);
	const bool small_map = log < 8;
	return small_map && width > 5 ? width / 1.5 : width;
}

/** Lets the sea in over the whole length of an edge. */
void FloodEdge(DiagDirection edge)
{
	HeightMap &map = _height_map;
	const bool rows = DiagDirToAxis(edge) == AXIS_X;
	const bool far = edge == DIAGDIR_SE || edge == DIAGDIR_SW;
	const unsigned length = rows ? map.size_y : map.size_x;
	const unsigned last = (rows ? map.size_x : map.size_y) - 1;

	for (unsigned along = 0; along <= length; along++) {
		const auto height = [&](unsigned across) -> int16_t & {
			return rows ? map.At(across, along) : map.At(along, across);
		};
		const double width = WidthOfSea(edge, along);
		if (far) height(last + 1) = 0;
		for (unsigned i = 0; i <= last && i < width; i++) height(far ? last - i : i) = 0;
	}
}

/** Finds the coast from the edge of the map inwards, and lets the land rise slowly from there. */
void HeightMapSmoothCoastInDirection(int org_x, int org_y, int dir_x, int dir_y)
{
	constexpr int MAX_SEA = 35;
	constexpr int FIRST_RISE = 4;
	constexpr int LAST_RISE = 40;
	HeightMap &map = _height_map;
	int x = org_x;
	int y = org_y;
	const auto is_land = [&](int at_x, int at_y) { return map.Contains(at_x, at_y) && map.At(at_x, at_y) > 0; };

	for (int sea = 0; sea < MAX_SEA && map.At(x, y) < LEVEL; sea++) {
		if (is_land(x + dir_y, y + dir_x) || is_land(x - dir_y, y - dir_x)) break;
		x += dir_x;
		y += dir_y;
		if (!map.Contains(x, y)) return;
	}

	int before = LEVEL;
	for (int rise = FIRST_RISE; rise < LAST_RISE && map.Contains(x, y); rise++) {
		int16_t &height = map.At(x, y);
		before = height = static_cast<int16_t>(std::min<int>(height, before + rise));
		x += dir_x;
		y += dir_y;
	}
}

/** Smooths the coasts of two opposite edges, place by place, since they meet on small maps. */
void SmoothCoasts(uint8_t water_borders, DiagDirection near, DiagDirection far)
{
	const bool rows = DiagDirToAxis(near) == AXIS_X;
	const int length = rows ? _height_map.size_y : _height_map.size_x;
	const int last = (rows ? _height_map.size_x : _height_map.size_y) - 1;
	const auto smooth = [&](DiagDirection edge, int across, int along) {
		if (!HasBit(water_borders, edge)) return;
		const TileIndexDiffC inwards = _tileoffs_by_diagdir[ReverseDiagDir(edge)];
		HeightMapSmoothCoastInDirection(rows ? across : along, rows ? along : across, inwards.x, inwards.y);
	};
	for (int along = 0; along < length; along++) {
		smooth(near, 0, along);
		smooth(far, last, along);
	}
}

/** The edges of the map that shall be sea, a bit for each DiagDirection. */
uint8_t ChooseWaterBorders()
{
	constexpr uint8_t ALL = 0xF;
	if (!HasFreeformEdges()) return ALL;
	const uint8_t borders = _settings_game.game_creation.water_borders;
	return borders == RANDOM_BORDERS ? Random() & ALL : borders;
}

/* Slopes. */

/** Lowers what rises more than `dh_max` above the lower one of its neighbours, first on one side, then on the other. */
void HeightMapSmoothSlopes(int16_t dh_max)
{
	HeightMap &map = _height_map;
	const auto lower = [dh_max](int16_t &height, int neighbour) {
		if (neighbour + dh_max < height) height = static_cast<int16_t>(neighbour + dh_max);
	};
	for (unsigned y = 0; y <= map.size_y; y++) {
		for (unsigned x = 0; x <= map.size_x; x++) {
			int16_t &height = map.At(x, y);
			if (x > 0) lower(height, map.At(x - 1, y));
			if (y > 0) lower(height, map.At(x, y - 1));
		}
	}
	for (unsigned y = map.size_y + 1; y-- > 0;) {
		for (unsigned x = map.size_x + 1; x-- > 0;) {
			int16_t &height = map.At(x, y);
			if (x < map.size_x) lower(height, map.At(x + 1, y));
			if (y < map.size_y) lower(height, map.At(x, y + 1));
		}
	}
}

/* Distribution of heights. */

/** A new height for every one that land can have. */
using HeightTable = std::array<int16_t, MAX_TILE_HEIGHT * LEVEL>;

/** A curve from 0 to 1 that is flat at both ends. */
double SmoothStep(double part) { return (Sine((2 * part - 1) * HALF_PI) + 1) * 0.5; }

/** What a climate makes of a height between the coast (0) and the highest mountains (1). */
double BendByClimate(double height)
{
	switch (GetClimate()) {
		case CLIMATE_TEMPERATE:
		case CLIMATE_TOYLAND: return SmoothStep(height);

		case CLIMATE_ARCTIC: // high land for the snow
			return height < 0.75 ? SmoothStep(height / 0.75) * 0.875 : 1 - (1 - height) * 0.5;

		case CLIMATE_TROPIC: // half of the land is low, for deserts
			if (height <= 0.5) return height * 0.5;
			return (Sine((2 * (2 * (height - 0.5)) - 1) * HALF_PI) * 0.75 + 1.25) * 0.5;

		default: error("Unknown climate %d", GetClimate());
	}
}

void ReshapeByClimate()
{
	constexpr int COAST = 12;
	const int limit = HeightLimit();
	HeightTable bent{};
	for (int height = 0; height < limit; height++) {
		const double range = limit - COAST;
		const double part = (height - COAST) / range;
		bent[height] =
			height < COAST ? height : Clamp(static_cast<int>(range * BendByClimate(part) + COAST), 0, limit - 1);
	}
	for (int16_t &height : _height_map.heights) height = bent[height];
}

/** A point of a curve that maps heights to heights; between the points it is straight. */
struct CurvePoint {
	int16_t x;
	int16_t y;
};
constexpr CurvePoint _curve_map_1[] = {{0, 0}, {48, 24}, {192, 32}, {240, 96}};
constexpr CurvePoint _curve_map_2[] = {{0, 0}, {16, 24}, {128, 32}, {192, 64}, {240, 144}};
constexpr CurvePoint _curve_map_3[] = {{0, 0}, {16, 24}, {128, 64}, {192, 144}, {240, 192}};
constexpr CurvePoint _curve_map_4[] = {{0, 0}, {16, 24}, {96, 72}, {160, 192}, {220, 239}, {240, 239}};
constexpr std::span<const CurvePoint> _curve_maps[] = {_curve_map_1, _curve_map_2, _curve_map_3, _curve_map_4};

HeightTable TabulateCurve(std::span<const CurvePoint> curve)
{
	HeightTable table;
	const CurvePoint *from = curve.data();
	for (int x = 0; x < static_cast<int>(table.size()); x++) {
		if (x == from[1].x) from++;
		table[x] = from->y + (x - from->x) * (from[1].y - from->y) / (from[1].x - from->x);
	}
	return table;
}

/** Between which two cells of a grid a line of the map lies, and how much of the second one it has. */
struct Blend {
	unsigned first;
	unsigned second;
	float part;
};

std::vector<Blend> BlendCells(unsigned size, unsigned grid)
{
	const auto steep = [](float part) {
		const float once = static_cast<float>(Sine((2 * part - 1) * static_cast<float>(HALF_PI)));
		const float twice = static_cast<float>(Sine(once * static_cast<float>(HALF_PI)));
		return (twice + 1) * 0.5f;
	};
	std::vector<Blend> blends;
	for (unsigned i = 0; i < size; i++) {
		const float place = static_cast<float>(i * grid) / static_cast<float>(size) + 0.5f;
		const unsigned cell = static_cast<unsigned>(place);
		blends.push_back({std::max(cell, 1u) - 1, std::min(cell, grid - 1), steep(place - static_cast<float>(cell))});
	}
	return blends;
}

/** Gives each region of the map a curve of its own, and lets them blend; a higher level makes smaller regions. */
void HeightMapCurves(unsigned level)
{
	HeightMap &map = _height_map;
	const unsigned grid = Clamp(1u << level, 2u, 32u);
	std::vector<uint8_t> curve_of_cell(grid * grid);
	for (uint8_t &curve : curve_of_cell) curve = Random() & 3;

	HeightTable curves[std::size(_curve_maps)];
	std::ranges::transform(_curve_maps, curves, TabulateCurve);
	const std::vector<Blend> columns = BlendCells(map.size_x, grid);
	const std::vector<Blend> rows = BlendCells(map.size_y, grid);

	for (unsigned y = 0; y < map.size_y; y++) {
		const Blend &row = rows[y];
		for (unsigned x = 0; x < map.size_x; x++) {
			int16_t &height = map.At(x, y);
			const auto bent_in_column = [&](unsigned column) {
				const float upper = curves[curve_of_cell[row.first * grid + column]][height];
				const float lower = curves[curve_of_cell[row.second * grid + column]][height];
				return upper * (1 - row.part) + lower * row.part;
			};
			const float part = columns[x].part;
			const float left = bent_in_column(columns[x].first);
			const float right = bent_in_column(columns[x].second);
			height = static_cast<int16_t>(left * (1 - part) + right * part);
		}
	}
}

void FreeHeightMap() { _height_map = {}; }

} // namespace

void GenerateTerrainPerlin()
{
	const GameCreationSettings &creation = _settings_game.game_creation;
	HeightMap &map = _height_map;
	map = {.row_length = MapSizeX() + 1, .size_x = MapSizeX(), .size_y = MapSizeY()};
	map.heights.resize(map.row_length * (map.size_y + 1));
	GenerateWorldSetAbortCallback(FreeHeightMap);

	GenerateNoise();
	IncreaseGeneratingWorldProgress(GEN_LANDSCAPE);

	NormaliseHeights();
	const uint8_t water_borders = ChooseWaterBorders();
	const int16_t steepest = 3 * creation.tgen_smoothness + 7;
	for (DiagDirection edge = DIAGDIR_NE; edge < DIAGDIR_END; ++edge) {
		if (HasBit(water_borders, edge)) FloodEdge(edge);
	}
	HeightMapSmoothSlopes(steepest);
	SmoothCoasts(water_borders, DIAGDIR_NW, DIAGDIR_SE);
	SmoothCoasts(water_borders, DIAGDIR_NE, DIAGDIR_SW);
	HeightMapSmoothSlopes(steepest);

	ReshapeByClimate();
	if (creation.variety != 0) HeightMapCurves(creation.variety);
	HeightMapSmoothSlopes(LEVEL);
	IncreaseGeneratingWorldProgress(GEN_LANDSCAPE);

	for (unsigned y = 0; y < map.size_y; y++) {
		for (unsigned x = 0; x < map.size_x; x++) MakeLand(TileXY(x, y), map.At(x, y) / LEVEL);
	}
	IncreaseGeneratingWorldProgress(GEN_LANDSCAPE);

	FreeHeightMap();
	GenerateWorldSetAbortCallback(nullptr);
}
