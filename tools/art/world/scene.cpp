/**
 * The four scenes. Land and lines are shared; each climate brings its ground, houses, trees and works.
 */
#include "scene.h"

#include <algorithm>

#include "engines.h"
#include "houses.h"
#include "lines.h"
#include "stage.h"
#include "toy_paints.h"
#include "trees.h"
#include "vehicles.h"

namespace art::world {

namespace {

constexpr uint8_t ON_GRASS = 89, ON_STONE = 18, ON_WATER = 16, ON_SNOW = 132; // what shadows are woven of

using Build = Model (*)();

/** A building on a tile, and what its ground or its walls are. */
enum class PlotGround : uint8_t { PAVED, LAWN, COAL, EARTH, CONCRETE };
// BRICK leaves a picture's colours alone; the others are applied by WallMap after drawing.
enum class Walls : uint8_t { BRICK, SAND, WHITE };

// The defaults let a short entry such as {7, 12, Office} mean a brick building on paving.
struct Plot {
	int x, y;
	Build build;
	PlotGround ground = PlotGround::PAVED;
	Walls walls = Walls::BRICK;
};

// Redirects the eight palette entries 72 to 79 and leaves the rest as they are. For SAND, 72
// becomes 33 and 74 becomes 35, while 78 and 79 both become 39. With BRICK the loop condition
// fails at once and the identity map is returned.
ColourMap WallMap(Walls walls)
{
	constexpr uint8_t SAND_WALLS[] = {33, 34, 35, 36, 37, 38, 39, 39}, WHITE_WALLS[] = {9, 10, 11, 12, 13, 14, 15, 15};
	ColourMap map = IdentityMap();
	for (int k = 0; k < 8 && walls != Walls::BRICK; k++)
		map[72 + k] = walls == Walls::SAND ? SAND_WALLS[k] : WHITE_WALLS[k];
	return map;
}

// Settings for one hung model. The depth orders pictures that belong to the same place, such as
// the two sides of a bridge, and at_sea puts the origin at height 0 instead of the tile's level.
struct Hanging {
	Frame frame = {-33, -80, 35, 34};
	double depth = 0.5;
	uint8_t shadow = ON_GRASS;
	int sampling = 1;
	bool ground_shadow = true;
	bool at_sea = false;
	Walls walls = Walls::BRICK;
};

/** A model whose origin is the north corner of a tile. */
void Hang(Stage &s, const Model &model, TilePlace tile, const Hanging &how = {})
{
	const bool toy = s.climate == Climate::TOYLAND;
	const Picture picture = Render(model, how.frame,
		{.sampling = how.sampling,
			.ground_shadow = how.ground_shadow,
			.outline = toy ? 2.2 : 1.0,
			.shadow = how.shadow});
	// The wall map works on the finished picture, so it changes the entries 72 to 79 wherever the
	// building uses them, not just on its walls.
	s.Put(Recoloured(picture, WallMap(how.walls)), tile.x, tile.y, how.at_sea ? 0 : LEVEL * s.LevelOf(tile), how.depth);
}

/** A vehicle whose middle stands at (x, y), in tiles. */
void Ride(Stage &s, const Model &model, double x, double y, Heading heading, double z, uint8_t shadow, int size = 24)
{
	// A copy, so the shared VEHICLE look stays unchanged. Besides setting the frame, a size of 30
	// or more also changes how the shadow is cast; ships pass 46 and road vehicles keep 24.
	Look look = VEHICLE;
	look.shadow = shadow;
	if (size >= 30) look.cast = 1;
	s.Put(Render(model.Turn(heading), {-size, -size, size, size}, look), x, y, z);
}

// --- shared land and lines -------------------------------------------------------------------------------------------

double Hill(double x, double y, double height, double cx, double cy, double sx, double sy)
{
	// A bell-shaped bump: the full height at the centre and about 37 percent of it one sx or sy
	// away. It never quite reaches zero, so bumps simply add up.
	const double u = (x - cx) / sx, v = (y - cy) / sy;
	return height * std::exp(-u * u - v * v);
}

void MakeLand(Stage &s)
{
	// The first tiles form the narrow upper river. The loop widens it to rows 7 and 8 from x 8 to
	// 13, where the two bridges cross, and it meets the sea at x 14.
	std::set<TilePlace> water = {{1, 5}, {2, 5}, {3, 5}, {4, 5}, {4, 6}, {5, 6}, {6, 6}, {6, 7}, {7, 7}, {7, 6}};
	for (int x = 8; x < 14; x++) water.insert({{x, 7}, {x, 8}});
	// Entry y is the first sea tile of that row, so row 9 is water from x 16 on. Rows past the end
	// of the table get no sea.
	constexpr int COAST[] = {14, 14, 14, 14, 14, 14, 14, 14, 14, 16, 17, 17, 17, 17, 17, 18, 19, 20, 21, 22};
	for (int y = 0; y < static_cast<int>(std::size(COAST)); y++) {
		for (int x = COAST[y]; x < s.size; x++) water.insert({x, y});
	}
	const bool arctic = s.climate == Climate::ARCTIC;
	s.Shape(std::move(water), [=](int x, int y) {
		// Land starts at 1.35, so that rounding down gives level 1 wherever no hill adds enough to
		// reach 2.
		double wish = 1.35 + Hill(x, y, 3.4, 2.5, 12, 2.3, 2.8) + Hill(x, y, 3.0, 7.2, 2.6, 1.8, 2.0) +
					  Hill(x, y, 2.6, 6.6, 20.6, 2.0, 1.8) + Hill(x, y, 2.2, 16, 21.5, 1.6, 1.7) +
					  Hill(x, y, 1.2, 15, 12, .6, .6) + Hill(x, y, 1.3, 15, 15.5, .5, .9);
		if (x > 8 && y < 8) wish = 1; // level ground for mine and road
		// Arctic land south of row 9 climbs westwards: at x 7, y 11 the ramp gives 2.4 and thus
		// level 2, and it stops growing at 3.4. Taking the maximum keeps hills that are already
		// higher; the extra hill in the north is added afterwards.
		if (arctic)
			wish = std::max(wish, std::clamp(y > 9 ? 9.4 - x : 0, 0.0, 3.4)) + Hill(x, y, 2.5, 6.4, 2.0, 2.2, 3);
		return Floor(wish);
	});
}

constexpr Arms ALONG_X = ARM_NE | ARM_SW, ALONG_Y = ARM_NW | ARM_SE;

// Later assignments replace earlier ones on the same tile, so the order matters: straight pieces
// first, then the junctions on them, then the rails, and last the crossings where rails and street
// meet.
void MakeWays(Stage &s)
{
	const bool arctic = s.climate == Climate::ARCTIC, toy = s.climate == Climate::TOYLAND;
	const auto street = [&](int x, int y, Arms arms) { s.surfaces[{x, y}] = Street(arms, s.climate); };
	const auto road = [&](int x, int y, Arms arms) { s.surfaces[{x, y}] = Road(arms, s.climate, s.LandOf({x, y})); };
	for (int y = 0; y < 20; y++) {
		// Tiles below level 1 get no road, which leaves the river to the bridge. North of row 10
		// it is a country road, south of that a street.
		if (s.LevelOf({9, y}) >= 1) y > 9 ? street(9, y, ALONG_Y) : road(9, y, ALONG_Y);
	}
	for (int x = arctic ? 4 : 5; x < 17; x++) {
		const bool town = (x > 7 || !arctic) && x < 12;
		town ? street(x, 13, ALONG_X) : road(x, 13, ALONG_X);
	}
	street(9, 13, ALONG_X | ALONG_Y);
	if (!arctic) {
		for (int y = 10; y < 17; y++) street(6, y, ALONG_Y);
		street(6, 13, ALONG_X | ALONG_Y);
	}
	for (int y = 0; y < 24; y++) {
		// Above row 10 there is a single track at x 12, which is also where the railway bridge
		// lies. From row 10 on, x 13 is added for the second platform track.
		for (int x = y < 10 ? 12 : 13; x >= 12; x--) s.surfaces[{x, y}] = Rails({Run::Y}, s.LandOf({x, y}), toy);
	}
	for (const int x : {12, 13}) s.surfaces[{x, 13}] = Crossing(s.climate, Street(ALONG_X, s.climate));
}

void AddLamps(Stage &s)
{
	struct Place {
		int x, y;
		bool right;
	};
	constexpr Place LAMPS[] = {{9, 11, true}, {9, 12, false}, {9, 15, true}, {9, 16, false}, {7, 13, true},
		{10, 13, false}, {8, 13, false}, {11, 13, true}, {6, 11, true}, {6, 15, false}};
	for (const Place &lamp : LAMPS) {
		if (s.climate == Climate::ARCTIC && (lamp.x == 6 || lamp.x == 7)) continue; // no street there
		// Lamps stand near the tile's edge, not in the roadway. Row 13 runs along x, so there the
		// offset applies to y: {7, 13, true} stands at 7.5, 13.06, while {9, 11, true} stands at
		// 9.88, 11.5.
		const double side = lamp.right ? .88 : .06;
		const Picture picture = s.climate == Climate::TOYLAND ? CandyLamp() : Lamp(lamp.right);
		if (lamp.y == 13)
			s.PutOnGround(picture, lamp.x + .5, lamp.y + (lamp.right ? .06 : .88));
		else
			s.PutOnGround(picture, lamp.x + side, lamp.y + .5);
	}
}

void AddBridges(Stage &s)
{
	const bool toy = s.climate == Climate::TOYLAND;
	// All parts of a bridge share one frame and origin, the north bank at row 6. They hang from
	// height 0 because their models already contain the deck's height of 8.
	const auto hang = [&](const Model &model, int x, double depth) {
		Hang(s, model, {x, 6},
			{.frame = {-50, -50, 140, 80}, .depth = depth, .sampling = 2, .ground_shadow = false, .at_sea = true});
	};
	const Paint steel = toy ? TOY_RED : Paint(R::BRICK, 2.2, 4);
	// Y 32 is the middle of the four tiles, halfway along the free span.
	hang(Pillar(32, Paint(R::GREY, 7)), 12, .05);
	hang(Deck(4, Paint(R::GREY, toy ? 9 : 5, 2).With(toy ? ToyTrackTop() : TrackTop()), steel), 12, .1);
	// The far side gets a low depth and the near side a high one, so that vehicles on the deck
	// come out between them.
	hang(Girder(1, 3, true, steel), 12, .2);
	hang(Girder(1, 3, false, steel), 12, 3.9);
	const Paint white = toy ? Paint(R::GOLD, 7, 3) : Paint(R::WHITE, 7.2);
	hang(Deck(4, Paint(R::GREY, toy ? 9.5 : 6.0, 2).With(RoadTop()), white - 1), 9, .1);
	hang(Suspension(1, 3, true, white), 9, .2);
	// The tower beams come just before the near side, at 3.8 against 3.9, so the near legs cover
	// their ends.
	hang(TowerBeams(1, 3, white), 9, 3.8);
	hang(Suspension(1, 3, false, white), 9, 3.9);
}

/** Smoke behind a moving chimney, growing with the way. */
void AddPlume(Stage &s, double x, double y, double z)
{
	struct Part {
		Picture picture;
		int dx, dy;
	};
	std::vector<Part> parts;
	double dx = 0, dy = 0;
	int seed = 3;
	// Each puff is placed before the offset grows, so the smallest stays at the chimney. After
	// radius 2.2 the offset is about -4.7, -4.4, and later steps are longer because they follow
	// the root of the radius.
	for (const double radius : {2.2, 3.2, 4.4, 5.4, 6.2}) {
		parts.push_back({Puff(radius, STEAM, seed++), Nearest(dx), Nearest(dy)});
		dx -= 1.6 * std::sqrt(radius) * 2;
		dy -= 1.5 * std::sqrt(radius) * 2;
	}
	// Counts down so that the largest, farthest puff is put first and the smallest last. The
	// decrement inside the test is what makes this work with an unsigned index.
	for (size_t i = parts.size(); i-- > 0;) s.Put(Moved(parts[i].picture, parts[i].dx, parts[i].dy), x, y, z, 3);
}

// The defaults are the ordinary trains. Lambdas without captures turn into plain function pointers
// and fix the arguments, which a Build cannot carry.
struct Stock {
	Build engine = [] { return SteamEngineOf({.striped = true}); };
	Build wagon = [] { return Wagon(true); };
	Build head = [] { return Railcar(); };
	Build coach = Coach;
};

void AddRailway(Stage &s, const Stock &stock = {})
{
	const auto line = [&](const Model &model, TilePlace tile, double depth) {
		Hang(s, model, tile, {.frame = {-40, -34, 110, 70}, .depth = depth, .sampling = 2});
	};
	// Far platform and roof get small depths and the near ones large depths, so the trains on both
	// tracks appear between them. Three tiles from row 10 end just before the crossing in row 13.
	line(Platform(3, false), {12, 10}, .05);
	line(Canopy(2, false), {12, 10}, .1);
	line(Platform(3, true), {13, 10}, 2.6);
	line(Canopy(2, true), {13, 10}, 2.7);
	Hang(s, StationHouse(), {11, 11}, {.shadow = ON_STONE});
	s.surfaces[{11, 11}] = s.climate == Climate::TOYLAND ? Street(NO_ARMS, s.climate) : Paved();
	for (const int x : {12, 13}) Hang(s, Barriers(true), {x, 13}, {.depth = .9, .sampling = 2});
	s.Put(LightSignal(false), 12.1, 14.3, 8);
	s.Put(LightSignal(true), 13.9, 9.9, 8);
	s.Put(LightSignal(false), 12.1, 5.6, 8);
	// Height 8 matches the deck of the bridge models, so the wagons, which trail from y 8.8 back
	// to 6.3, ride on the bridge. The plume's y of 9.45 lies ahead of the engine's middle at 9.3.
	Ride(s, stock.engine(), 12.5, 9.3, Heading::SE, 8, ON_GRASS);
	for (int i = 0; i < 6; i++) Ride(s, stock.wagon(), 12.5, 8.8 - i * .5, Heading::SE, 8, ON_GRASS);
	AddPlume(s, 12.5, 9.45, 21);
	for (int i = 0; i < 5; i++) {
		// The first and last of the five vehicles are heads. The last is turned to SE, so the
		// train has a cab facing outwards at each end.
		const Build build = i == 0 || i == 4 ? stock.head : stock.coach;
		Ride(s, build(), 13.5, 14.6 + i * .5, i == 4 ? Heading::SE : Heading::NW, 8, ON_GRASS);
	}
}

// Offsets of .14 from the middle of the road separate the two directions: SE at x 9.36 and NW at
// 9.64, NE at y 13.36 and SW at 13.64.
void AddTraffic(Stage &s)
{
	Ride(s, Tipper(true), 9.36, 6.4, Heading::SE, 8, ON_STONE);
	Ride(s, Van(), 9.64, 8.5, Heading::NW, 8, ON_STONE);
	Ride(s, Bus(), 11.66, 13.64, Heading::SW, 8, ON_STONE);
	Ride(s, Tipper(false), 14.4, 13.36, Heading::NE, 8, ON_STONE);
}

// The three builders can be swapped, which is how Toyland brings its own craft. The plane is
// rendered without a ground shadow because it flies at height 56.
void AddSea(Stage &s, Build freighter = Freighter, Build ferry = Ferry, Build plane = Airliner)
{
	Ride(s, freighter(), 19.7, 11.4, Heading::E, 0, ON_WATER, 46);
	Ride(s, ferry(), 19.3, 14.5, Heading::NE, 0, ON_WATER, 46);
	Hang(s, Pier(), {17, 13}, {.shadow = ON_WATER, .at_sea = true});
	Ride(s, Buoy(), 17.9, 12.2, Heading::NE, 0, ON_WATER, 16);
	s.Fly(
		Render(plane().Turn(Heading::SE), {-40, -34, 40, 34}, {.sampling = 4, .ground_shadow = false}), 17.4, 9.9, 56);
}

// --- buildings, fields and trees -------------------------------------------------------------------------------------

void AddBuildings(Stage &s, const std::vector<Plot> &plots)
{
	const bool toy = s.climate == Climate::TOYLAND;
	for (const Plot &plot : plots) {
		const TilePlace tile = {plot.x, plot.y};
		switch (plot.ground) {
			case PlotGround::PAVED: s.surfaces[tile] = toy ? Street(NO_ARMS, s.climate) : Paved(); break;
			case PlotGround::LAWN: s.surfaces[tile] = s.LandOf(tile); break;
			case PlotGround::COAL: s.surfaces[tile] = Yard(COAL_YARD, 2.4); break;
			case PlotGround::EARTH: s.surfaces[tile] = Yard(EARTH, 3); break;
			case PlotGround::CONCRETE: s.surfaces[tile] = Yard(toy ? CARDBOARD : CONCRETE, 3, 0.2); break;
		}
		// Cover of 2 or more counts as snow, and just in the Arctic, since the Tropic uses the
		// same values for desert. A snowed plot also gets its shadow woven for snow, whatever its
		// ground is.
		const bool snowy = s.climate == Climate::ARCTIC && s.CoverOf(tile) >= 2;
		const bool stone = plot.ground == PlotGround::PAVED || plot.ground == PlotGround::CONCRETE;
		const uint8_t shadow = snowy ? ON_SNOW : stone ? ON_STONE : ON_GRASS;
		const Model model = plot.build();
		Hang(s, snowy ? Snowed(model) : model, tile, {.shadow = shadow, .walls = plot.walls});
	}
}

struct TreeKind {
	DrawTree draw;
	Leaves leaves;
};

struct Wood {
	int x, y, count;
};

// Tile and number of trees. AddTrees has four spots on a tile, so a count above 4 would use a spot
// twice. The Tropic splits this list at row 7 and the Arctic extends a copy.
const std::vector<Wood> WOODS = {{6, 1, 3}, {6, 2, 3}, {7, 2, 4}, {7, 3, 3}, {8, 2, 4}, {8, 3, 3}, {7, 4, 2}, {6, 3, 4},
	{6, 4, 3}, {8, 4, 2}, {8, 5, 1}, {5, 3, 3}, {5, 4, 3}, {5, 7, 2}, {5, 8, 3}, {6, 8, 2}, {4, 7, 3}, {4, 8, 2},
	{7, 9, 1}, {14, 11, 2}, {14, 12, 2}, {15, 12, 2}, {16, 14, 2}, {15, 14, 1}, {15, 15, 2}, {8, 18, 2}, {7, 18, 3},
	{8, 19, 3}, {7, 17, 2}, {10, 19, 2}, {11, 19, 2}, {9, 20, 3}, {10, 20, 3}, {5, 16, 3}, {4, 15, 2}, {2, 9, 3},
	{3, 8, 2}, {14, 19, 1}, {14, 20, 2}, {15, 20, 3}, {15, 19, 1}, {15, 21, 3}, {14, 22, 2}};

/** Small groups of trees of all ages, mostly one kind to a tile. */
void AddTrees(Stage &s, const std::vector<TreeKind> &kinds, const std::vector<Wood> &woods = WOODS,
	const std::vector<TreeKind> &white = {})
{
	// Full size is listed twice and is therefore drawn two times in five.
	constexpr double SIZES[] = {.5, .7, .85, 1.0, 1.0};
	constexpr struct {
		double x, y;
	} PLACES[] = {{.3, .3}, {.7, .35}, {.35, .75}, {.75, .75}};
	constexpr CompanyColour TOY_COLOURS[] = {PINK, YELLOW, RED, LIGHT_BLUE, ORANGE, PURPLE, BLUE};
	// All random choices come from this one sequence, so an added, removed or moved draw changes
	// the trees that follow it.
	Draws draws(8);
	for (const auto &[x, y, count] : woods) {
		if (!s.Free({x, y})) continue;
		for (int i = 0; i < count; i++) {
			// The starting spot shifts with the tile: (6, 1) begins at spot 3 and goes on with
			// spot 0, so neighbouring groups do not look alike.
			const auto &[u, v] = PLACES[(i + x + y) % 4];
			const bool snowy = !white.empty() && s.CoverOf({x, y}) >= 2;
			const std::vector<TreeKind> &own = snowy ? white : kinds;
			const int number = static_cast<int>(own.size());
			// About half of the trees take the tile's own kind and the rest any kind. On tile (6,
			// 1) with six kinds the own index is 19 % 6 = 1. Listing a kind twice raises its
			// share.
			const TreeKind &kind = own[draws.Between(0, 1) < .5 ? draws.Below(number) : (x * 3 + y) % number];
			const double size = SIZES[draws.Below(5)];
			const Picture tree = kind.draw(size, kind.leaves, draws.Below(99));
			// Leaves out trees whose spot lies low on a slope towards the water. The draws above
			// have been used by then, so the sequence has moved on.
			if (s.HeightOf(x + u, y + v) < 6) continue;
			ColourMap map = IdentityMap();
			if (snowy) map[TREE_SHADOW] = ON_SNOW;
			// Replaces the whole map, which would drop a snow shadow set above; Toyland passes no
			// white kinds, so the two do not meet. Trees of one tile take successive colours: on
			// (6, 1) they start at 29 % 7 = 1, YELLOW.
			if (s.climate == Climate::TOYLAND) map = CompanyMap(TOY_COLOURS[(x * 4 + y * 5 + i) % 7]);
			const double px = x + u + draws.Between(-.05, .05), py = y + v + draws.Between(-.05, .05);
			s.PutOnGround(Moved(Recoloured(tree, map), 0, -7), px, py);
		}
	}
}

struct Sown {
	int x, y;
	Crop crop;
	Run furrows;
};

void AddFields(Stage &s, const std::vector<Sown> &fields)
{
	// All fields are recorded before any fence is set, because a fence depends on a neighbour that
	// may stand later in the list.
	std::map<TilePlace, std::pair<Crop, Run>> sown;
	for (const Sown &field : fields) {
		s.surfaces[{field.x, field.y}] = Field(field.crop, field.furrows);
		sown[{field.x, field.y}] = {field.crop, field.furrows};
	}
	for (const auto &[x, y, crop, furrows] : fields) {
		for (const bool sw : {true, false}) {
			// Looks at the next tile in x, then in y, so a border between two fields is handled
			// once. Field (3, 9) meets the same crop and furrows at (4, 9) and gets no fence
			// there, but it gets one towards (3, 10), which differs.
			const TilePlace beside = {x + sw, y + !sw};
			if (sown.contains(beside) && sown[beside] == std::pair(crop, furrows)) continue;
			s.Fence(sw, (x + y) % 3 != 0, {x, y});
		}
	}
}

void AddRoughLand(Stage &s)
{
	constexpr Wood ROUGH[] = {{14, 14, 1}, {14, 15, 2}, {14, 16, 3}, {14, 17, 1}, {15, 16, 2}, {10, 18, 2}, {11, 18, 1},
		{14, 10, 2}, {10, 2, 1}, {11, 2, 3}, {8, 5, 2}, {10, 9, 3}, {11, 9, 1}, {6, 9, 2}};
	// The third number of a Wood serves as a seed here, not as a count. Water level and tiles that
	// already have a surface are passed over, so the roads must have been laid before.
	for (const auto &[x, y, seed] : ROUGH) {
		if (s.LevelOf({x, y}) == 0 || s.surfaces.contains({x, y})) continue;
		s.surfaces[{x, y}] = Rough(s.climate, seed);
		s.wild.insert({x, y});
	}
}

// These tiles lie in the area that MakeLand levels for x above 8 and y below 8. MineTower is
// wrapped in a lambda to fit the Build type.
const std::vector<Plot> MINE = {{10, 3, MineHeaps, PlotGround::COAL}, {10, 4, MineWashery, PlotGround::COAL},
	{11, 3, SpoilHeap, PlotGround::COAL}, {11, 4, [] { return MineTower(); }, PlotGround::COAL},
	{10, 5, MineOffice, PlotGround::COAL}, {11, 5, MineBunker, PlotGround::COAL}};

// --- the four climates -----------------------------------------------------------------------------------------------

CompanyColour Temperate(Stage &s)
{
	constexpr PlotGround LAWN = PlotGround::LAWN, PAVED = PlotGround::PAVED, CONCRETE = PlotGround::CONCRETE;
	// Rough land goes in before fields and buildings, which then overwrite its surface wherever
	// they share a tile.
	AddRoughLand(s);
	AddFields(s, {{4, 9, Crop::RIPE, Run::X}, {3, 9, Crop::RIPE, Run::X}, {4, 10, Crop::GREEN, Run::Y},
					 {3, 10, Crop::GREEN, Run::Y}, {2, 10, Crop::PLOUGHED, Run::X}, {2, 11, Crop::PLOUGHED, Run::X},
					 {3, 11, Crop::YELLOWING, Run::X}, {4, 11, Crop::YELLOWING, Run::X}, {3, 12, Crop::RIPE, Run::Y},
					 {4, 12, Crop::RIPE, Run::Y}, {4, 13, Crop::SHOOTS, Run::Y}, {3, 13, Crop::SHOOTS, Run::Y},
					 {4, 14, Crop::GREEN, Run::X}, {3, 14, Crop::GREEN, Run::X}});
	AddBuildings(
		s, {{7, 10, Halftimbered}, {7, 11, Tenement, PAVED, Walls::SAND}, {7, 12, Office},
			   {8, 10, Terrace, PAVED, Walls::WHITE}, {8, 11, Shops}, {8, 12, CornerShop}, {7, 14, Store},
			   {7, 15, SilverTerraces}, {7, 16, SmallFlats, LAWN, Walls::SAND}, {8, 14, Theatre},
			   {8, 15, Shops, PAVED, Walls::WHITE}, {8, 16, Terrace}, {10, 10, Halftimbered}, {10, 11, Cinema},
			   {10, 12, Fountain}, {11, 10, Warehouse}, {11, 12, Pair, LAWN, Walls::WHITE}, {10, 14, Church, LAWN},
			   {10, 15, Park, LAWN}, {11, 14, Pair, LAWN}, {11, 15, Cottages, LAWN},
			   {10, 16, Shops, PAVED, Walls::SAND}, {11, 16, SmallFlats, LAWN}, {10, 17, Pair, LAWN, Walls::WHITE},
			   {11, 17, Cottages, LAWN}, {5, 11, Pair, LAWN, Walls::SAND}, {5, 12, Cottages, LAWN}, {5, 14, Pair, LAWN},
			   {5, 15, Cottages, LAWN}, {5, 10, Farm, PlotGround::EARTH}});
	AddBuildings(s, MINE);
	AddBuildings(
		s, {{16, 17, CoolingTower, CONCRETE}, {16, 18, CoolingTower, CONCRETE}, {16, 16, BoilerHouse, CONCRETE},
			   {17, 16, TurbineHall, CONCRETE}, {17, 17, Transformers, CONCRETE}, {15, 18, Transformers, CONCRETE}});
	AddBridges(s), AddRailway(s), AddTraffic(s), AddSea(s), AddLamps(s);
	Hang(s, Lighthouse(), {15, 10});
	// Trees come last because AddTrees asks the stage whether a tile is still free.
	AddTrees(s, {{Oak, OAK_LEAVES}, {Oak, BEECH_LEAVES}, {Fir, FIR_LEAVES}, {Birch, BIRCH_LEAVES},
					{Poplar, BEECH_LEAVES}, {Oak, MAPLE_LEAVES}});
	return ORANGE;
}

CompanyColour Arctic(Stage &s)
{
	constexpr PlotGround LAWN = PlotGround::LAWN, CONCRETE = PlotGround::CONCRETE;
	AddBuildings(s,
		{{8, 10, YellowHouse, LAWN}, {8, 11, RedFlats, LAWN}, {8, 12, TurretHouse}, {8, 14, VillageShop},
			{8, 15, BlueHouse, LAWN}, {8, 16, LogHouse, LAWN}, {10, 10, LogHouse, LAWN}, {10, 11, BlueHouse, LAWN},
			{10, 12, VillageShop}, {11, 10, TurfCottage, LAWN}, {11, 12, YellowHouse, LAWN},
			{10, 14, WhiteChurch, LAWN}, {10, 15, RedFlats, LAWN}, {11, 14, LogHouse, LAWN}, {11, 15, BlueHouse, LAWN},
			{10, 16, YellowHouse, LAWN}, {11, 16, TurfCottage, LAWN}, {5, 12, LogHouse, LAWN}, {5, 14, RedFlats, LAWN},
			{4, 12, BlueHouse, LAWN}, {5, 11, YellowHouse, LAWN}, {5, 15, LogHouse, LAWN}, {4, 14, TurfCottage, LAWN}});
	AddBuildings(s, MINE);
	AddBuildings(s, {{16, 16, PaperMill, CONCRETE}, {16, 17, PaperMill, CONCRETE}, {17, 16, BoilerHouse, CONCRETE},
						{15, 18, PaperMill, CONCRETE}});
	AddBridges(s), AddRailway(s), AddTraffic(s), AddSea(s), AddLamps(s);
	Hang(s, Lighthouse(), {15, 10});
	// Copied because WOODS is constant and shared. The added tiles at x 6 and 7 hold streets and
	// houses in the temperate scene; here they are slope.
	std::vector<Wood> woods = WOODS;
	woods.insert(woods.end(),
		{{7, 10, 3}, {7, 11, 2}, {7, 12, 3}, {7, 14, 3}, {7, 15, 2}, {7, 16, 3}, {6, 10, 3}, {6, 11, 3}, {6, 12, 2},
			{6, 14, 2}, {6, 15, 3}, {6, 16, 3}, {3, 11, 3}, {3, 12, 2}, {4, 10, 3}, {5, 10, 2}, {5, 9, 3}, {4, 9, 3}});
	// The last list is used where cover is 2 or more; two of its three entries are snowy.
	AddTrees(s, {{Fir, SPRUCE_LEAVES}, {Fir, FIR_LEAVES}, {Birch, WILLOW_LEAVES}, {Fir, SPRUCE_LEAVES}}, woods,
		{{Fir, SNOWY_SPRUCE_LEAVES}, {Fir, SNOWY_SPRUCE_LEAVES}, {Fir, SPRUCE_LEAVES}});
	return RED;
}

CompanyColour Tropic(Stage &s)
{
	constexpr PlotGround LAWN = PlotGround::LAWN, CONCRETE = PlotGround::CONCRETE;
	AddBuildings(
		s, {{7, 10, WhiteHouse, LAWN}, {7, 11, Arcade, LAWN}, {7, 12, WhiteFlats, LAWN}, {8, 10, Arcade, LAWN},
			   {8, 11, WhiteHouse, LAWN}, {8, 12, Fountain}, {7, 14, SilverTerraces}, {7, 15, StairFlats, LAWN},
			   {8, 14, Arcade, LAWN}, {8, 15, WhiteHouse, LAWN}, {8, 16, Villa, LAWN}, {10, 10, WhiteHouse, LAWN},
			   {10, 11, Arcade, LAWN}, {10, 12, StairFlats, LAWN}, {11, 10, ClayHouse, LAWN}, {11, 12, Villa, LAWN},
			   {10, 14, Mission, LAWN}, {10, 15, WhiteHouse, LAWN}, {11, 14, Villa, LAWN}, {11, 15, ClayHouse, LAWN},
			   {10, 16, Arcade, LAWN}, {11, 16, DesertHomes, LAWN}, {5, 12, ClayHouse, LAWN},
			   {5, 14, DesertHomes, LAWN}, {8, 4, ClayHouse, LAWN}, {8, 5, ClayHouse, LAWN}});
	AddBuildings(s, MINE);
	AddBuildings(s, {{16, 17, WaterTower, CONCRETE}, {16, 16, WaterTower, CONCRETE}});
	std::vector<Sown> fields;
	for (int x = 3; x < 5; x++) {
		// Crops alternate like a chessboard, so no two neighbours match and AddFields fences each
		// tile on both of the sides it checks.
		for (int y = 9; y < 13; y++) fields.push_back({x, y, (x + y) % 2 ? Crop::TALL : Crop::GREEN, Run::X});
	}
	AddFields(s, fields);
	AddBridges(s), AddRailway(s), AddTraffic(s), AddSea(s), AddLamps(s);
	Hang(s, Lighthouse(), {15, 10});
	std::vector<Wood> desert, green;
	for (const Wood &wood : WOODS) {
		// Row 7 is also where AddCover ends the desert. Groups north of it shrink to a single tree
		// and get the desert kinds.
		if (wood.y < 7)
			desert.push_back({wood.x, wood.y, 1});
		else
			green.push_back(wood);
	}
	AddTrees(s, {{Cactus, FIR_LEAVES}, {DatePalm, PALM_LEAVES}, {Cactus, FIR_LEAVES}}, desert);
	AddTrees(s,
		{{DatePalm, PALM_LEAVES}, {JungleGiant, JUNGLE_LEAVES}, {DatePalm, PALM_LEAVES}, {Oak, OLIVE_LEAVES},
			{JungleGiant, OAK_LEAVES}},
		green);
	return YELLOW;
}

CompanyColour Toyland(Stage &s)
{
	constexpr PlotGround LAWN = PlotGround::LAWN, CONCRETE = PlotGround::CONCRETE;
	AddBuildings(
		s, {{7, 10, BrickHouse, LAWN}, {7, 11, RocketTower, LAWN}, {7, 12, AlphabetTower, LAWN}, {8, 10, ShoeBox, LAWN},
			   {8, 11, DrumHouse, LAWN}, {8, 12, CakeShop, LAWN}, {7, 14, RingTower, LAWN}, {7, 15, MusicBox, LAWN},
			   {8, 14, MusicBox, LAWN}, {8, 15, BrickHouse, LAWN}, {8, 16, SnowGlobe, LAWN}, {10, 10, SnowGlobe, LAWN},
			   {10, 11, DrumHouse, LAWN}, {10, 12, CakeShop, LAWN}, {11, 10, BeeHive, LAWN}, {11, 12, ShoeBox, LAWN},
			   {10, 14, BlockChurch, LAWN}, {10, 15, DrumHouse, LAWN}, {11, 14, BeeHive, LAWN}, {11, 15, ShoeBox, LAWN},
			   {10, 16, RingTower, LAWN}, {11, 16, BrickHouse, LAWN}, {5, 12, BeeHive, LAWN}, {5, 14, DrumHouse, LAWN},
			   {5, 11, ShoeBox, LAWN}});
	AddBuildings(s, {{10, 4, SugarMountain, CONCRETE}, {11, 4, SugarCrusher, CONCRETE}, {10, 5, SugarCrusher, CONCRETE},
						{16, 17, SweetMixer, CONCRETE}, {16, 16, SweetOven, CONCRETE}, {17, 16, SweetJars, CONCRETE},
						{16, 18, SweetJars, CONCRETE}});
	AddBridges(s);
	// The same two builders serve both trains, filling the roles of engine and wagon as well as
	// head and coach.
	AddRailway(s, {ToyEngine, ToyWagon, ToyEngine, ToyWagon});
	AddTraffic(s), AddSea(s, PaperBoat, DuckFerry, Biplane), AddLamps(s);
	Hang(s, Lighthouse(), {15, 10});
	AddTrees(s, {{Lollipop, TOY_LEAVES}, {ToyCone, TOY_LEAVES}, {ToyBalloons, TOY_LEAVES}, {ToyFlower, TOY_LEAVES}});
	return PURPLE;
}

/** Snow above a height, desert in the north-west. */
void AddCover(Stage &s)
{
	for (int x = 0; x < s.size; x++) {
		for (int y = 0; y < s.size; y++) {
			if (s.water.contains({x, y})) continue;
			const int sum =
				s.CornerLevel(x, y) + s.CornerLevel(x + 1, y) + s.CornerLevel(x, y + 1) + s.CornerLevel(x + 1, y + 1);
			// The sum of the four corner levels sets the depth of snow: 5 stores 0, 6 and 7 give
			// 1, 8 to 10 give 2, and 11 or more give 3. A flat tile on level 2 sums to 8 and so
			// counts as snowy for buildings and trees, while a flat one on level 1 gets no entry.
			if (s.climate == Climate::ARCTIC && sum >= 5) s.cover[{x, y}] = (sum >= 6) + (sum >= 8) + (sum >= 11);
			// Rows 0 to 5 are full desert and row 6 is a strip of lesser cover before the green
			// land. Tiles on level 0 are left out.
			if (s.climate == Climate::TROPIC && y < 7 && s.LevelOf({x, y}) > 0) s.cover[{x, y}] = y < 6 ? 3 : 2;
		}
	}
}

} // namespace

// The order of steps matters. Cover is worked out from the levels and water that MakeLand sets,
// and the climate functions read the cover and the surfaces already laid. Each of them returns the
// company colour, which is needed for the final drawing alone.
Picture DrawScene(Climate climate)
{
	Stage stage(25, climate);
	MakeLand(stage);
	AddCover(stage);
	MakeWays(stage);
	CompanyColour company = DARK_BLUE;
	switch (climate) {
		case Climate::TEMPERATE: company = Temperate(stage); break;
		case Climate::ARCTIC: company = Arctic(stage); break;
		case Climate::TROPIC: company = Tropic(stage); break;
		case Climate::TOYLAND: company = Toyland(stage); break;
	}
	return stage.Draw(company);
}

} // namespace art::world
