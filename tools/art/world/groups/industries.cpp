/** Industries of all climates, and the ground that some of them bring. */
#include "../works.h"

#include <algorithm>

#include "../trees.h"
#include "tiles.h"

namespace art::world {

namespace {

// These are plain bytes and not an enum, so a table can also give an entry that has no name here,
// as the toyland works do with 57.
constexpr uint8_t ON_CONCRETE = 18, ON_EARTH = 105, ON_GRASS = 89, ON_COAL = 1, ON_WATER = 16, ON_SNOW = 132;
constexpr int HEIGHT = 134; ///< of the highest, which the game knows about

Picture DrawWork(const Model &model, uint8_t shadow, bool toy = false)
{
	return Trimmed(Render(model, {-31, -HEIGHT, 33, 31}, {.outline = toy ? 2.2 : 1, .shadow = shadow}));
}

/** Where the game places moving parts from the picture's corner, the picture keeps its frame. */
Picture DrawExactly(const Model &model, int top, uint8_t shadow, bool toy = false)
{
	// Leaves out Trimmed on purpose, as trimming could move the corner. The caller picks a top
	// that suits the model, from -24 for the transformers to -120 for the bubble catcher; what
	// rises above it is outside the frame.
	return Render(model, {-31, top, 33, 31}, {.outline = toy ? 2.2 : 1, .shadow = shadow});
}

using Build = Model (*)();

struct Work {
	int number;
	Build build;
	uint8_t shadow = ON_CONCRETE;
};

// A builder that needs an argument is wrapped in a lambda without captures, since only such a
// lambda turns into the function pointer that Build asks for. Rows that give no shadow stand on
// concrete.
constexpr Work WORKS[] = {
	{SPR_MINE_WASHERY, MineWashery, ON_COAL},
	{SPR_MINE_OFFICE, MineOffice, ON_COAL},
	{SPR_COAL_BUNKER, MineBunker, ON_COAL},
	{SPR_COAL_HEAPS, MineHeaps, ON_COAL},
	{SPR_SPOIL_HEAP, SpoilHeap, ON_COAL},
	{SPR_COPPER_SMELTER, CopperSmelter, ON_COAL},
	{SPR_POWER_TURBINES, TurbineHall},
	{SPR_POWER_BOILER, BoilerHouse},
	{SPR_POWER_COOLING, CoolingTower},
	{SPR_SAWMILL_SHED, SawShed, ON_EARTH},
	{SPR_SAWMILL_OFFICE, SawOffice, ON_EARTH},
	{SPR_SAWMILL_HALL, SawHall, ON_EARTH},
	{SPR_PLANK_STACKS, PlankStacks, ON_EARTH},
	{SPR_LOG_PILE, LogPile, ON_EARTH},
	{SPR_REFINERY_COLUMNS, RefineryColumns},
	{SPR_REFINERY_TANKS, RefineryTanks},
	{SPR_REFINERY_INTAKE, RefineryIntake},
	{SPR_REFINERY_FLARE, RefineryFlare},
	{SPR_REFINERY_BALLS, RefineryBalls},
	{SPR_REFINERY_CONTROL, RefineryControl},
	{SPR_WATER_PUMP_HOUSE, PumpHouse, ON_EARTH},
	{SPR_WATER_TOWER, WaterTower},
	{SPR_WATER_BASIN, WaterBasin, ON_EARTH},
	{SPR_STEEL_FURNACE, BlastFurnace},
	{SPR_STEEL_STOVES, HotStoves},
	{SPR_STEEL_ROLLING, [] { return RollingHall(false); }},
	{SPR_STEEL_ROLLING_END, [] { return RollingHall(true); }},
	{SPR_STEEL_ORE_CRANE, OreCrane},
	{SPR_STEEL_SLABS, SteelSlabs},
	{SPR_FOOD_HALL, FoodHall},
	{SPR_FOOD_SILOS, FoodSilos},
	{SPR_FOOD_COLD, ColdStore},
	{SPR_FOOD_PACKING, FoodPacking},
	{SPR_PAPER_CHIPS, PaperChips},
	{SPR_PAPER_DIGESTER, PaperDigester},
	{SPR_PAPER_TANKS, PaperTanks},
	{SPR_PAPER_MACHINE_NE, [] { return PaperMachine(HallPart::FIRST); }},
	{SPR_PAPER_MACHINE, [] { return PaperMachine(HallPart::MIDDLE); }},
	{SPR_PAPER_MACHINE_SW, [] { return PaperMachine(HallPart::LAST); }},
	{SPR_GOLD_CABIN, GoldCabin, ON_EARTH},
	{SPR_GOLD_MILL, GoldMill, ON_EARTH},
	{SPR_FACTORY_HALL, FactoryHall},
	{SPR_FACTORY_CHIMNEY, FactoryChimney},
	{SPR_FACTORY_OFFICE, FactoryOffice},
	{SPR_FACTORY_YARD, [] { return FactoryYard(Goods::STEEL); }},
	{SPR_IRON_LOADER, IronLoader, ON_EARTH},
};

const Group works("world industries", [](Sheet &sheet) {
	for (const Work &work : WORKS) sheet.Put(SetFile::BASE, work.number, DrawWork(work.build(), work.shadow));
	// The same yard is drawn for three kinds of goods: the one with steel is a row of WORKS, those
	// with paper and copper go to the files of their climates.
	sheet.Put(SetFile::ARCTIC, SPR_PRINTING_YARD, DrawWork(FactoryYard(Goods::PAPER), ON_CONCRETE));
	sheet.Put(SetFile::TROPIC, SPR_TROPIC_FACTORY_YARD, DrawWork(FactoryYard(Goods::COPPER), ON_CONCRETE));
	sheet.Put(SetFile::BASE, SPR_POWER_YARD, DrawExactly(Transformers(), -24, ON_CONCRETE));
	// The bank is one model cut into two tiles, and its right half takes the number after
	// SPR_BANK_LEFT.
	int bank = SPR_BANK_LEFT;
	for (const Picture &part : RenderTiles(Bank(), 2, 1, 60, {.shadow = ON_CONCRETE}))
		sheet.Put(SetFile::BASE, bank++, Trimmed(part));
});

const Group moving_works("world industries moving", [](Sheet &sheet) {
	for (const bool framed : {false, true}) {
		sheet.Put(SetFile::BASE, SPR_MINE_TOWER_BUILDING + framed, DrawWork(MineTowerSite(framed), ON_EARTH));
	}
	for (int frame = 0; frame < 3; frame++) { // a third of the way between two spokes
		// PI / 9 is 20 degrees, so the frames stand at 0, 20 and 40 degrees from the start. A
		// fourth would be at 60, where the next spoke has taken the place of the first, so the
		// wheel runs on smoothly from the last frame to frame 0.
		const double turn = .2 + frame * PI / 9;
		sheet.Put(SetFile::BASE, SPR_MINE_TOWER + frame, DrawWork(MineTower(turn), ON_COAL));
		sheet.Put(SetFile::BASE, SPR_GOLD_TOWER + frame, DrawWork(GoldTower(turn), ON_EARTH));
	}
	for (int position = 0; position < 4; position++) {
		sheet.Put(SetFile::BASE, SPR_OIL_PUMP + position, DrawWork(OilPump(position), ON_COAL));
	}
	for (const bool deck : {false, true})
		sheet.Put(SetFile::BASE, SPR_RIG_BUILDING + deck, DrawWork(RigLegs(deck), ON_WATER));
	// the helipad reaches over the tile to the north-west
	sheet.Put(SetFile::BASE, SPR_RIG_HELIPAD,
		Trimmed(Render(RigPart(Rig::HELIPAD), {-63, -90, 33, 31}, {.shadow = ON_WATER})));
	// Each part is paired with its number, so the order of the enum doesn't matter here, unlike
	// for the farms below.
	constexpr std::pair<int, Rig> PARTS[] = {{SPR_RIG_DERRICK, Rig::DERRICK}, {SPR_RIG_QUARTERS, Rig::QUARTERS},
		{SPR_RIG_TANKS, Rig::TANKS}, {SPR_RIG_FLARE, Rig::FLARE}};
	for (const auto &[number, part] : PARTS) sheet.Put(SetFile::BASE, number, DrawWork(RigPart(part), ON_WATER));
});

const Group farms("world farms", [](Sheet &sheet) {
	constexpr std::pair<SetFile, FarmStyle> STYLES[] = {{SetFile::BASE, FarmStyle::TEMPERATE},
		{SetFile::ARCTIC, FarmStyle::ARCTIC}, {SetFile::TROPIC, FarmStyle::TROPIC}};
	for (const auto &[file, style] : STYLES) {
		// The order of FarmPart is the order of the numbers, and END has to stay last. A part
		// inserted in the middle shifts the pictures of all later ones, in all three files.
		for (int part = 0; part < static_cast<int>(FarmPart::END); part++) {
			sheet.Put(file, SPR_FARM_HOUSE + part, DrawWork(FarmOf(static_cast<FarmPart>(part), style), ON_GRASS));
		}
	}
});

// --- woods and plantations -------------------------------------------------------------------------------------------

/** Puts a tree on a tile, its foot at (x, y), or so far beside it that the tile's picture holds the whole crown. */
void Plant(Picture &tile, const Picture &tree, double x, double y)
{
	// Both start at 0, so the span includes the foot even if the whole crown hangs to one side of
	// it.
	int left = 0, right = 0; // of the crown, from the foot
	for (int row = 0; row < tree.height; row++) {
		for (int column = 0; column < tree.width; column++) {
			// Empty pixels and the shadow don't count: a shadow may be cut off at the edge of the
			// tile, a crown may not.
			if (const uint8_t entry = tree.At(column, row); entry == 0 || entry == TREE_SHADOW) continue;
			left = std::min(left, column + tree.x);
			right = std::max(right, column + tree.x + 1);
		}
	}
	// The crown's span limits where the foot may go. With a tile from -31 to 33 and a crown from
	// -10 to 11, the foot stays within -21 and 22, so a tree at (1, 15), which belongs at column
	// 28, moves to 22. std::clamp needs its lower limit first, so a crown must not be wider than
	// the tile. Only the column is moved, never the row.
	const int column = std::clamp(Nearest(2 * (y - x)), tile.x - left, tile.x + tile.width - right);
	tile.PutAligned(tree, column, Nearest(x + y) - 7);
}

struct Tree {
	DrawTree draw;
	Leaves leaves;
};

// There must be at least one tree, as DrawWood picks one by index for each place. There are rows
// times rows places, 16 by default.
struct Planting {
	std::vector<Tree> trees; ///< mixed at random
	uint8_t shadow = ON_GRASS;
	int rows = 4;
	double stray = .7; ///< as far full grown trees stand beside their rows
};

// Plants a square grid of trees, then gives all their shadows the colour of the ground in one go.
// The seed feeds the draws as well as each tree, and the draws are asked for in the same order at
// any size, so the pictures of a growing wood should share one seed.
Picture DrawWood(const Planting &wood, double size, int seed)
{
	Picture tile(64, 80, -31, -48);
	ColourMap ground = IdentityMap();
	ground[TREE_SHADOW] = wood.shadow;
	Draws draws(seed);
	for (int i = 0; i < wood.rows * wood.rows; i++) {
		// With 3 rows the places are 5.33 units apart, at 2.67, 8 and 13.33; a stray of 1.5 still
		// keeps each foot on the tile's 16 units. Trees below half size stand exactly in their
		// rows. The temperate wood's third stage, .62 * .8 = .496, falls just under that, while
		// the arctic one at .62 already strays.
		const double step = 16.0 / wood.rows, stray = size < .5 ? 0 : wood.stray;
		const double x = step * (i % wood.rows + .5) + draws.Between(-stray, stray);
		// The division has to stay one of integers, as it gives the row. Since y grows in the
		// outer order, a tree straight behind another is painted first and gets covered by it.
		const double y = step * (i / wood.rows + .5) + draws.Between(-stray, stray);
		const auto &[draw, leaves] = wood.trees[draws.Below(static_cast<int>(wood.trees.size()))];
		Plant(tile, draw(size * draws.Between(.88, 1.05), leaves, i + seed), x, y);
	}
	return Trimmed(Recoloured(tile, ground));
}

/** Stumps and a few logs. */
Model Felled(const Paint &top, const Paint &log)
{
	Model m;
	for (const auto &[x, y] :
		{Spread{3, 4}, {7, 2.6}, {12, 4.4}, {4.4, 9}, {9, 8}, {13, 10.4}, {3.4, 13}, {11, 13.6}}) {
		m.Cylinder(x, y, 0, 2.6, .7, log, {.top = top, .sides = 10});
	}
	// The two logs start at y = 10 and 11.2; the last one starts at 11 and two units higher, so it
	// rests on them.
	for (const double y : {5.0, 6.2}) m.Bar({6, y + 5, 1}, {11.6, y + 5.4, 1}, .5, log, 8);
	return m.Bar({7, 11, 3}, {11, 11.4, 3}, .5, log, 8);
}

Surface ForestFloor(Climate climate)
{
	const bool snow = climate == Climate::ARCTIC, toy = climate == Climate::TOYLAND;
	// The waves are made once, when the surface is, and kept in the lambda; made inside it, they
	// would be built anew for each pixel.
	return [=, waves = Waves(12, 6, 3)](const Ground &g) {
		const double wave = waves.At(g.x, g.y);
		// Marks one pixel in thirteen, spread in a slanted pattern: with (0, 0) also (13, 0) and
		// (1, 2), as 3 + 10 = 13. No draws are needed, so the floor comes out the same each time.
		const bool litter = Modulo(g.column * 3 + g.row * 5, 13) == 0;
		if (toy) return litter ? 15 : Woven(BEACH, 4.4 + .4 * wave, g);
		if (snow) return litter ? 98 : Woven(SNOW, 4.6 + .5 * wave, g);
		if (litter) return 108;
		return Woven(MeadowShades(Climate::TEMPERATE), 1.6 + .7 * wave, g);
	};
}

const Group woods("world woods", [](Sheet &sheet) {
	const Planting temperate = {{{Oak, JUNGLE_LEAVES}, {Oak, OAK_LEAVES}, {Oak, BEECH_LEAVES}, {Poplar, OAK_LEAVES}},
					   ON_GRASS, 3, 1.5},
				   arctic = {{{Fir, SNOWY_SPRUCE_LEAVES}, {Fir, SPRUCE_LEAVES}}, ON_SNOW, 3, 1.5};
	constexpr Leaves FLOSS = {43, 44, 45, 46, 47, 48, 49};
	const Planting floss = {{{Shrub, FLOSS}}, 59};
	constexpr double SIZES[] = {.22, .4, .62, .86};
	// The numbers are the same in all three files, so each climate replaces the picture of the
	// base file with its own. Each wood scales the sizes to suit its kind of tree.
	for (int stage = 0; stage < 4; stage++) {
		sheet.Put(SetFile::BASE, SPR_FOREST_GROWING + stage, DrawWood(temperate, SIZES[stage] * .8, 3));
		sheet.Put(SetFile::ARCTIC, SPR_FOREST_GROWING + stage, DrawWood(arctic, SIZES[stage], 3));
		sheet.Put(SetFile::TOYLAND, SPR_FOREST_GROWING + stage, DrawWood(floss, SIZES[stage] * 1.1, 3));
	}
	const Paint log(R::WOOD, 4.4, 4), cut(R::OAK, 6), pink(R::ROSE, 8), stick(R::WHITE, 8.6, 4);
	sheet.Put(SetFile::BASE, SPR_FOREST_FELLED, DrawWork(Felled(cut, log), ON_GRASS));
	sheet.Put(SetFile::ARCTIC, SPR_FOREST_FELLED, DrawWork(Felled(Paint(R::WHITE, 8.6), log), ON_SNOW));
	sheet.Put(SetFile::TOYLAND, SPR_FOREST_FELLED, DrawWork(Felled(pink, stick), 59, true));
	for (const Climate climate : {Climate::TEMPERATE, Climate::ARCTIC, Climate::TOYLAND}) {
		sheet.Put(FileOf(climate), SPR_FOREST_FLOOR, DrawTile(ForestFloor(climate)));
	}

	const Planting young = {{{Shrub, OAK_LEAVES}}, ON_EARTH}, fruit = {{{Oak, OAK_LEAVES}}, ON_EARTH, 3},
				   rubber = {{{Birch, BEECH_LEAVES}}, ON_EARTH, 3};
	sheet.Put(SetFile::BASE, SPR_PLANTATION, DrawWood(young, .3, 5));
	sheet.Put(SetFile::BASE, SPR_PLANTATION + 1, DrawWood(young, .6, 5));
	Picture orchard = DrawWood(fruit, .55, 5);
	Draws draws(9);
	// Sixty tries, not sixty fruits: a try counts only where it hits an entry from 82 to 86. That
	// leaves out empty pixels, the shadow, which is 105 by now, and places that are red already.
	for (int i = 0; i < 60; i++) { // red fruit among the leaves
		const int column = draws.Below(orchard.width), row = draws.Below(orchard.height);
		const uint8_t leaf = orchard.At(column, row);
		if (leaf >= 82 && leaf <= 86) orchard.Fill(column, row, 2, 1, 184);
	}
	sheet.Put(SetFile::BASE, SPR_PLANTATION + 2, orchard);
	sheet.Put(SetFile::BASE, SPR_PLANTATION + 3, DrawWood(rubber, .62, 5));
});

// --- pits ------------------------------------------------------------------------------------------------------------

constexpr Weave ORE_WEAVES[] = {{112, 104}, {113, 105}, {114, 107}, {115, 108}, {116, 109}, {117, 110}, {118, 36}};
constexpr Weave SAND_WEAVES[] = {{33, 55}, {34, 56}, {35, 57}, {36, 57}, {37, 58}, {38, 59}, {38, 31}};

/** Terraces around a middle, lit where they face the sun, and a road that winds down. */
struct Pit {
	// Along one side, so the pit is 16 times as many units wide and its middle lies at 8 times as
	// many.
	int tiles;
	Shades shades;
	double bottom; ///< radius of the floor, in units
	// Used together with the entry two above it, which makes the glints.
	uint8_t water; ///< of a pond in the middle, or 0
};

// Finds what lies at (x, y), in units of the whole pit, while g is the place on the single tile
// and serves for weaving. The order of the tests matters: the pond lies inside the floor and has
// to come first, and the terraces take what is left between floor and rim.
int PitAt(const Pit &pit, const Ground &g, double x, double y)
{
	const double half = 8 * pit.tiles, dx = x - half, dy = y - half, distance = Length(dx, dy * 1.04);
	// The wobble makes the rings uneven by up to 1.8 units. Its factors 3 and 7 must be whole
	// numbers, or the rings would not close where the angle jumps by a full turn.
	const double angle = Angle(dy, dx), r = distance + 1.1 * Sine(3 * angle + 1) + .7 * Sine(7 * angle);
	if (r < pit.bottom * .7 && pit.water != 0) return Modulo(g.column + g.row * 3, 9) == 0 ? pit.water + 2 : pit.water;
	if (r > half - 1.5) return Woven(pit.shades, 4.2, g);
	if (r < pit.bottom) return Woven(pit.shades, 3.2, g);
	constexpr double STEP = 5;
	// Over a full turn the terrace moves out by exactly one STEP, so the rings join into one
	// spiral without a seam. Six units outside the floor, angle 0 gives 1, the face of a terrace;
	// a quarter turn on it is 6 - 1.25 = 4.75, which is level road.
	const double spiral = Modulo(r - pit.bottom - STEP * angle / (2 * PI), STEP);
	if (spiral < 1.9) { // the face of a terrace looks to the middle
		// The share of the outward direction that points along (-.8, .6), a vector of length 1, so
		// it stays between -1 and 1 and the shade between .2 and 4.6. The test for 0 keeps the
		// exact middle from dividing by zero.
		const double sun = distance > 0 ? (-dx * .8 + dy * .6) / distance : 0;
		return Woven(pit.shades, 2.4 + 2.2 * sun, g);
	}
	const bool tracks = spiral > 3.1 && spiral < 3.5;
	return Woven(pit.shades, tracks ? 2.8 : 3.9, g);
}

/** A machine at work, small enough for the picture of the tile it stands on. */
struct Machine {
	double x, y; ///< in the pit
	Model model;
};

// Draws a square of tiles as one landscape. The numbers run along x first, so in a pit of 4 by 4
// the tile at x = 1, y = 2 gets first + 9.
void PutPit(Sheet &sheet, int first, int tiles, const std::function<int(const Ground &g, double x, double y)> &surface,
	const std::vector<Machine> &machines = {})
{
	for (int y = 0; y < tiles; y++) {
		for (int x = 0; x < tiles; x++) {
			Picture tile = DrawTile([&](const Ground &g) { return surface(g, g.x + 16 * x, g.y + 16 * y); });
			for (const Machine &machine : machines) {
				const double u = machine.x - 16 * x, v = machine.y - 16 * y;
				// The lower bounds belong to the tile and the upper ones don't, so a machine on a
				// border is drawn once. One at (39, 40) falls to tile (2, 2), at (7, 8) there. The
				// frame below covers just the flat tile, so whatever sticks out is cut off and not
				// continued on the neighbour.
				if (u < 0 || v < 0 || u >= 16 || v >= 16) continue;
				tile.PutAligned(Render(machine.model.At(u, v), {-31, 0, 33, 31}, {.sampling = 2, .shadow = ON_COAL}));
			}
			sheet.Put(SetFile::BASE, first++, tile);
		}
	}
}

/** Bare ground, as above and below the snow line, with a creek, wooden sluices and heaps of gravel. */
int GoldValleyAt(const Ground &g, double x, double y)
{
	// Static, because this function runs for each pixel and the waves need to be made only once.
	static const Waves bumps(14, 6, 3);
	// How far y lies from the middle of the creek, with a sign. The larger bend swings by 9 units
	// and repeats after 64, the width of the four tiles.
	const double creek = y - 30 - 9 * Sine(x / 64 * 2 * PI + .6) - 2.4 * Sine(x / 11), off = std::abs(creek);
	// From the middle outwards come water up to 1.8, a bank up to 2.6 and gravel up to 4.4. These
	// tests come before the sluices, so the creek is never covered by one.
	if (off < 2.6) return off < 1.8 ? (Modulo(Floor(x * .7 + creek), 6) == 0 ? 160 : 157) : 20;
	if (off < 4.4) return Woven(CONCRETE, 4, g); // gravel
	for (const Spread &sluice : {Spread{12, 14}, {34, 46}, {50, 20}}) {
		const double a = x - sluice.u, b = y - sluice.v;
		// A sluice starts at its point and runs 12 units along x. Its channel is the inner .6 to
		// each side, the rest up to 1.4 is timber, with another entry in each fourth unit.
		if (a > 0 && a < 12 && std::abs(b) < 1.4) return std::abs(b) < .6 ? 158 : Modulo(Floor(a), 4) == 0 ? 106 : 110;
		// The heap lies four units before the start of its sluice. Its shade falls from the middle
		// to the edge, and the last term tilts it so that one side looks brighter.
		const double heap = Length(a + 4, b - 1);
		if (heap < 3) return Woven(CONCRETE, 4.6 - heap * .6 + (a + 4 - b) * .2, g);
	}
	return Woven(EARTH, 3.4 + .5 * bumps.At(g.x, g.y), g);
}

const Group pits("world pits", [](Sheet &sheet) {
	const Pit iron = {4, ORE_WEAVES, 8, 0}, diamonds = {3, SAND_WEAVES, 6, 157};
	const Paint ore(R::TILE, 5), gravel(R::SAND, 6);
	// The machines stand at places in the whole pit, between 0 and 64 here; PutPit finds the tile
	// for each. The lambda adds the pit to the arguments that PutPit passes.
	PutPit(sheet, SPR_IRON_PIT, 4, [&](const Ground &g, double x, double y) { return PitAt(iron, g, x, y); },
		{{39, 40, Digger().Turn(Heading::NW, 1)}, {40, 23, PitLorry(ore).Turn(Heading::SE, 1)},
			{24, 40, PitLorry(ore).Turn(Heading::NE, 1)}, {56, 40, PitLorry(ore).Turn(Heading::SE, 1)}});
	PutPit(sheet, SPR_DIAMOND_PIT, 3, [&](const Ground &g, double x, double y) { return PitAt(diamonds, g, x, y); },
		{{24, 37, Digger().Turn(Heading::NW, 1)}, {38, 24, PitLorry(gravel).Turn(Heading::SE, 1)}});
	PutPit(sheet, SPR_GOLD_VALLEY, 4, GoldValleyAt);
});

// --- toyland ---------------------------------------------------------------------------------------------------------

constexpr Work TOY_WORKS[] = {
	{SPR_CANDY_MIXER, SweetMixer},
	{SPR_CANDY_OVEN, SweetOven},
	{SPR_CANDY_WRAPPER, SweetWrapper},
	{SPR_CANDY_STORE, SweetJars},
	{SPR_COLA_WELL, ColaWell, ON_GRASS},
	{SPR_TOY_FACTORY_HALL, ToyFactoryHall},
	{SPR_TOY_FACTORY_PAINT, ToyPaintShop},
	{SPR_TOY_FACTORY_STORE, ToyStore},
	{SPR_TOY_FACTORY_CHIMNEY, ToyEngineHouse},
	{SPR_FIZZY_BOTTLES, BottlingHall},
	{SPR_FIZZY_TANK, FizzyTank},
	{SPR_FIZZY_BELT, BottleBelt},
	{SPR_FIZZY_CRATES, BottleCrates},
	{SPR_BUBBLE_ENGINE, BubbleEngine, ON_GRASS},
	{SPR_BUBBLE_GENERATOR, BubbleOrgan, ON_GRASS},
	{SPR_BUBBLE_TANK, SoapTank, ON_GRASS},
	{SPR_TOFFEE_QUARRY_FACE, [] { return ToffeeQuarry(Toffee::FACE); }, 57},
	{SPR_TOFFEE_QUARRY_CART, [] { return ToffeeQuarry(Toffee::CART); }, 57},
	{SPR_SUGAR_MOUNTAIN, SugarMountain, 57},
	{SPR_SUGAR_TRACK, SugarTrack, 57},
	{SPR_SUGAR_CRUSHER, SugarCrusher, 57},
	{SPR_SUGAR_SACKS, SugarSacks, 57},
};

const Group toy_works("world industries toyland", [](Sheet &sheet) {
	constexpr SetFile TOY = SetFile::TOYLAND;
	// The last argument gives the thicker outline of 2.2; the models that go through RenderTiles
	// below have to ask for it themselves.
	for (const Work &work : TOY_WORKS) sheet.Put(TOY, work.number, DrawWork(work.build(), work.shadow, true));
	for (int stage = 0; stage < 4; stage++)
		sheet.Put(TOY, SPR_BATTERY_PLANTS + stage, DrawWork(BatteryPlants(stage), ON_GRASS, true));
	// The picked field is stage 4 of the same model, but has a number of its own and so stays out
	// of the loop.
	sheet.Put(TOY, SPR_BATTERY_PICKED, DrawWork(BatteryPlants(4), ON_GRASS, true));
	for (int frame = 0; frame < 8; frame++)
		sheet.Put(TOY, SPR_PLASTIC_FOUNTAIN + frame, DrawWork(PlasticFountain(frame), ON_CONCRETE, true));
	int shop = SPR_TOY_SHOP;
	for (const Picture &part : RenderTiles(ToyShop(), 2, 2, 80, {.outline = 2.2, .shadow = ON_CONCRETE}))
		sheet.Put(TOY, shop++, Trimmed(part));
	sheet.Put(TOY, SPR_TOY_FACTORY_PRESS, DrawExactly(ToyPress(), -98, ON_CONCRETE, true));
	sheet.Put(TOY, SPR_BUBBLE_CATCHER, DrawExactly(BubbleCatcher(), -120, ON_GRASS, true));
	sheet.Put(TOY, SPR_TOFFEE_QUARRY_MIDDLE, DrawExactly(ToffeeQuarry(Toffee::STEP), -30, 57, true));
	sheet.Put(TOY, SPR_SUGAR_SIEVE_TOWER, DrawExactly(SieveTower(), -62, 57, true));
});

} // namespace

} // namespace art::world
