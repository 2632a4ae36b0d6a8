/** All kinds of trees in their seven stages. */
#include "../trees.h"

#include "../steady.h"
#include "tiles.h"

namespace art::world {

namespace {

using Draw = std::function<Picture(double size, const Leaves &leaves, int seed)>;

// One kind of tree with all that its stages need. `number` is the first of seven numbers in a row,
// one for each stage. `draw` makes the tree in leaf; `height` and `width` are for `BareTree`, once
// the leaves are gone.
struct Kind {
	int number;
	Draw draw;
	Leaves leaves;
	double size = 1;                ///< of the full grown tree
	double height = 30, width = 11; ///< of its bare branches
	// Tells `UnderSnow` how far the white reaches, so it has no effect on a kind that is missing
	// from `SNOWY`.
	bool conifer = true;
};

/** A broad-leaved kind, whose branches follow from its growth. */
Kind Broad(int number, const Growth &growth, const Leaves &leaves)
{
	// The growth is captured by value: in the table it is a temporary, and the stored function is
	// called long after that is gone.
	return {number, [growth](double size, const Leaves &own, int seed) { return Broadleaf(growth, size, own, seed); },
		leaves, 1, growth.height, growth.width, false};
}

// Kinds of a climate are close in hue: a wood is one green with a few lighter crowns in it.
constexpr Leaves ASH_LEAVES = {88, 82, 83, 84, 85, 86, 87}, LIGHT_LEAVES = {90, 82, 84, 85, 86, 87, 94},
				 PINE_LEAVES = {96, 88, 97, 90, 90, 91, 92}, DARK_LEAVES = {88, 88, 81, 82, 82, 83, 84},
				 LARCH_LEAVES = {96, 88, 97, 90, 91, 92, 93}, SILVER_LEAVES = {96, 97, 97, 98, 99, 99, 100},
				 HEATH_LEAVES = {88, 97, 90, 90, 91, 92, 93}, FERN_LEAVES = {81, 82, 83, 84, 85, 86, 206},
				 SAVANNA_LEAVES = {88, 97, 90, 83, 91, 92, 93};

// Named because two places must agree on it: the growth that bears the berries and the map in
// `snowy_trees` that recolours them.
constexpr uint8_t BERRIES = 74;

// crowns: wide, with two shoulders, high, domed, flat
const std::vector<Body> ROUND = {{0, .64, 1, .33}, {-.4, .48, .66, .2}, {.42, .47, .64, .2}},
						SHOULDERS = {{0, .68, .95, .31}, {-.45, .48, .6, .18}, {.45, .46, .6, .18}},
						HIGH = {{0, .7, .86, .28}, {-.36, .5, .7, .19}, {.4, .48, .64, .18}},
						DOME = {{0, .78, 1, .18}, {-.46, .68, .58, .13}, {.46, .67, .58, .13}},
						FLAT_CROWN = {{0, .86, 1, .11}, {-.45, .78, .5, .09}, {.48, .79, .5, .09}};

const std::vector<Kind> &Kinds()
{
	// Built on the first call, then shared by the green and the snowy pictures. The order of the
	// rows is free, since both groups go by `number`.
	static const std::vector<Kind> kinds = {
		// temperate
		{SPR_TREE_OAK, Oak, OAK_LEAVES},
		Broad(SPR_TREE_BEECH, {33, 11.5, HIGH, Bark::GREY}, OAK_LEAVES),
		{SPR_TREE_FIR, Fir, FIR_LEAVES},
		Broad(SPR_TREE_BIRCH_SLIM, {30, 6.5, {{0, .64, .9, .3}, {.3, .46, .8, .18}}, Bark::WHITE, 2}, LIGHT_LEAVES),
		Broad(SPR_TREE_LIME, {30, 11, ROUND}, ASH_LEAVES),
		Broad(SPR_TREE_MAPLE, {28, 11.5, ROUND}, ASH_LEAVES),
		Broad(SPR_TREE_CHESTNUT, {31, 12.5, SHOULDERS, Bark::BROWN, 4, 1, false, 87}, OAK_LEAVES),
		Broad(SPR_TREE_CHESTNUT_LIGHT, {30, 12, SHOULDERS, Bark::BROWN, 4}, ASH_LEAVES),
		Broad(SPR_TREE_ASH, {32, 11.5, {{0, .74, .7, .23}, {-.48, .54, .56, .18}, {.5, .51, .56, .18}}, Bark::GREY},
			BEECH_LEAVES),
		Broad(SPR_TREE_ASH_ROUND, {30, 10.5, ROUND, Bark::GREY}, OAK_LEAVES),
		Broad(SPR_TREE_ELM, {34, 11.5, HIGH}, ASH_LEAVES),
		{SPR_TREE_BIRCH, Birch, LIGHT_LEAVES, 1, 31, 8},
		{SPR_TREE_POPLAR, Poplar, OAK_LEAVES, 1, 40, 5},
		Broad(SPR_TREE_POPLAR_SHORT, {26, 5.6, {{0, .54, 1, .43}}}, BEECH_LEAVES),
		Broad(SPR_TREE_WILLOW, {27, 12.5, SHOULDERS, Bark::BROWN, 4, 1, true}, BEECH_LEAVES),
		Broad(SPR_TREE_WILLOW_LIGHT, {25, 11.5, SHOULDERS, Bark::BROWN, 4, 1, true}, ASH_LEAVES),
		Broad(SPR_TREE_PINE, {35, 9.5, HIGH, Bark::RED}, DARK_LEAVES),
		Broad(SPR_TREE_PINE_LOW, {27, 9.5, ROUND, Bark::RED}, DARK_LEAVES),
		Broad(SPR_TREE_HAWTHORN, {17, 9, {{0, .5, 1, .46}, {-.4, .36, .6, .3}}, Bark::BROWN, 2, 1, false, 94},
			BEECH_LEAVES),
		// arctic
		{SPR_TREE_SPRUCE, Fir, SPRUCE_LEAVES},
		{SPR_TREE_LARCH, Fir, LARCH_LEAVES, .95},
		{SPR_TREE_STONE_PINE, Fir, PINE_LEAVES, .85},
		Broad(
			SPR_TREE_ARCTIC_BIRCH, {23, 8, {{-.1, .66, .86, .28}, {.4, .5, .6, .2}}, Bark::WHITE, 2, 2}, HEATH_LEAVES),
		Broad(SPR_TREE_DWARF_PINE, {14, 10, {{-.3, .54, .64, .42}, {.46, .4, .5, .34}}, Bark::BROWN, 2}, SPRUCE_LEAVES),
		{SPR_TREE_SILVER_FIR, Fir, SILVER_LEAVES, 1.05},
		Broad(SPR_TREE_MOUNTAIN_ASH, {25, 9, HIGH, Bark::GREY, 2, 1, false, BERRIES}, HEATH_LEAVES),
		Broad(SPR_TREE_ALDER, {27, 9.5, HIGH, Bark::GREY, 2, 3}, PINE_LEAVES),
		// tropic
		Broad(SPR_TREE_THORN, {26, 15, {{0, .9, 1, .09}, {-.5, .83, .5, .07}, {.5, .85, .5, .07}}, Bark::BROWN, 2, 2},
			SAVANNA_LEAVES),
		Broad(SPR_TREE_THORN_LOW, {14, 10, {{0, .7, 1, .24}, {.3, .56, .6, .2}}, Bark::BROWN, 2, 3}, SAVANNA_LEAVES),
		Broad(SPR_TREE_JUNGLE_FIG,
			{42, 16, {{0, .72, 1, .22}, {-.5, .58, .55, .15}, {.5, .56, .55, .15}}, Bark::BROWN, 4, 3}, JUNGLE_LEAVES),
		{SPR_TREE_JUNGLE_GIANT, JungleGiant, JUNGLE_LEAVES, 1.1, 46, 14},
		{SPR_TREE_JUNGLE_FERN, DatePalm, FERN_LEAVES, .72, 24, 10},
		Broad(SPR_TREE_JUNGLE_VINE, {36, 9, HIGH, Bark::BROWN, 3, 1, true}, OAK_LEAVES),
		{SPR_TREE_JUNGLE_PALM, DatePalm, OAK_LEAVES, 1.15, 40, 12},
		Broad(SPR_TREE_JUNGLE_KAPOK, {50, 18, DOME, Bark::GREY, 5}, OAK_LEAVES),
		{SPR_TREE_JUNGLE_BANANA, DatePalm, FERN_LEAVES, .58, 16, 9},
		{SPR_TREE_DATE_PALM, DatePalm, PALM_LEAVES, 1, 34, 10},
		{SPR_TREE_DATE_PALM_YOUNG, DatePalm, PALM_LEAVES, .6, 20, 8},
		Broad(SPR_TREE_JUNGLE_TEAK, {45, 13, HIGH, Bark::GREY, 3}, OAK_LEAVES),
		Broad(SPR_TREE_OLIVE, {20, 11, {{-.3, .66, .7, .3}, {.4, .6, .6, .28}}, Bark::GREY, 4}, SAVANNA_LEAVES),
		{SPR_TREE_CACTUS, Cactus, FIR_LEAVES, 1, 20, 4},
		Broad(SPR_TREE_OLIVE_YOUNG, {17, 8, {{0, .64, .9, .34}}, Bark::GREY, 2}, SAVANNA_LEAVES),
		Broad(SPR_TREE_JUNGLE_BALSA, {43, 14, DOME, Bark::GREY}, BEECH_LEAVES),
		Broad(SPR_TREE_JUNGLE_MAHOGANY, {48, 16, DOME, Bark::BROWN, 4}, JUNGLE_LEAVES),
		Broad(SPR_TREE_EUCALYPTUS,
			{36, 10, {{-.1, .8, .74, .18}, {.4, .64, .62, .17}, {-.42, .58, .56, .14}}, Bark::GREY}, SAVANNA_LEAVES),
	};
	return kinds;
}

/** The arctic kinds once more, under snow, in the order of their numbers. */
constexpr int SNOWY[][2] = {{SPR_TREE_SPRUCE, SPR_TREE_SPRUCE_SNOW}, {SPR_TREE_LARCH, SPR_TREE_LARCH_SNOW},
	{SPR_TREE_STONE_PINE, SPR_TREE_STONE_PINE_SNOW}, {SPR_TREE_ARCTIC_BIRCH, SPR_TREE_ARCTIC_BIRCH_SNOW},
	{SPR_TREE_DWARF_PINE, SPR_TREE_DWARF_PINE_SNOW}, {SPR_TREE_SILVER_FIR, SPR_TREE_SILVER_FIR_SNOW},
	{SPR_TREE_MOUNTAIN_ASH, SPR_TREE_MOUNTAIN_ASH_SNOW}, {SPR_TREE_ALDER, SPR_TREE_ALDER_SNOW}};

// Indexed by stage, so it needs an entry for each one from 0 to `FULL_GROWN`.
constexpr double SIZES[] = {.35, .6, .85, 1};
// Stands in for bare branches where there are none. `WithTufts` copies by column and row, so size
// and origin must suit the canvas on which the trees are drawn.
const Picture NO_TREE(46, 60, -22, -46);
// Stages 0 to 2 are young trees and need no names. The others follow as 4, 5 and 6, which makes
// `STAGES` 7.
enum Stage { FULL_GROWN = 3, BROWNING, HALF_BARE, BARE, STAGES };

/** How much of one crown shows on another picture. */
struct Tufts {
	// In pixels, with the edge itself left out: 2.6 gives a tuft of up to 21 pixels, 3.4 one of up
	// to 37.
	double radius;
	int each; ///< one tuft for so many pixels of the crown
};

/** Lays tufts of a tree, and its shadow, over a picture: bare branches, or the same tree in another colour. */
Picture WithTufts(Picture under, const Picture &tree, const Tufts &tufts, int seed)
{
	struct Pixel {
		int column, row;
	};
	// Whatever is neither blank nor shadow counts as crown here. The shadow goes over whole
	// instead, so it does not break up into tufts.
	std::vector<Pixel> leaves;
	for (int row = 0; row < tree.height; row++) {
		for (int column = 0; column < tree.width; column++) {
			if (tree.At(column, row) == TREE_SHADOW)
				under.Set(column, row, TREE_SHADOW);
			else if (tree.At(column, row) != 0)
				leaves.push_back({column, row});
		}
	}
	Draws draws(seed);
	std::vector<Pixel> middles;
	// A crown of 700 pixels with `each` at 70 gets 700 / 70 + 2 = 12 middles; the 2 keeps a few
	// tufts on the smallest tree. Middles may coincide. The tree must have at least one crown
	// pixel, as middles are drawn from the list in any case.
	const int count = static_cast<int>(leaves.size()) / tufts.each + 2;
	for (int i = 0; i < count; i++) middles.push_back(leaves[draws.Below(static_cast<int>(leaves.size()))]);
	// A pixel within reach of several middles is set more than once, but to the same colour each
	// time.
	for (const auto &[column, row] : leaves) {
		for (const Pixel &middle : middles) {
			if (Length(column - middle.column, row - middle.row) < tufts.radius)
				under.Set(column, row, tree.At(column, row));
		}
	}
	return under;
}

/** Leaves that look up are white; flat needles carry more than a round crown. */
Leaves UnderSnow(const Leaves &leaves, bool conifer)
{
	// The last entries are the leaves that look up, and three of the seven turn white. Larch
	// leaves {96, 88, 97, 90, 91, 92, 93} become {88, 97, 90, 92, 22, 14, 15}.
	if (conifer) return {leaves[1], leaves[2], leaves[3], leaves[5], 22, 14, 15};
	return {leaves[1], leaves[2], leaves[3], leaves[4], leaves[6], 22, 14};
}

// Up to `FULL_GROWN` a stage is the living tree at some size. After that it is put together from
// the full grown tree, the same tree in dead leaves, and bare branches. The result still has the
// plain `TREE_SHADOW`, which the groups recolour to suit the ground.
Picture DrawStage(const Kind &kind, int stage, bool snowy = false)
{
	const Leaves leaves = snowy ? UnderSnow(kind.leaves, kind.conifer) : kind.leaves;
	// Taken from the kind alone, so that all stages, and the snowy pictures too, are drawn with
	// the same seed. It lies between 1 and 97.
	const int seed = kind.number % 97 + 1;
	// The two factors multiply: a larch of .95 at stage 1 is drawn at .6 * .95 = .57.
	if (stage <= FULL_GROWN) return kind.draw(SIZES[stage] * kind.size, leaves, seed);
	const bool cactus = kind.number == SPR_TREE_CACTUS;
	const Leaves dead = cactus ? DRY_LEAVES : snowy ? UnderSnow(AUTUMN_LEAVES, kind.conifer) : AUTUMN_LEAVES;
	const Picture turned = kind.draw(kind.size, dead, seed);
	// Green lies below and dead leaves come in tufts: 37 pixels at most for every 70 of the crown,
	// so about half of it has turned.
	if (stage == BROWNING) return WithTufts(kind.draw(kind.size, leaves, seed), turned, {3.4, 70}, seed);
	if (stage == BARE && cactus) return Shrub(.4, DRY_LEAVES, seed);
	// The last stage is a fifth lower: branches of height 30 shrink to 24, while the width stays.
	const Picture branches = BareTree(kind.height * (stage == BARE ? .8 : 1), kind.width, seed);
	// Here tufts of 21 pixels for every 24 would nearly cover the crown if they did not overlap;
	// the gaps between them show the branches.
	return stage == BARE ? branches : WithTufts(cactus ? NO_TREE : branches, turned, {2.6, 24}, seed);
}

const Group trees("world trees", [](Sheet &sheet) {
	for (const Kind &kind : Kinds()) {
		for (int stage = 0; stage < STAGES; stage++) {
			Picture picture = DrawStage(kind, stage);
			if (kind.number == SPR_TREE_CACTUS) { // it stands in the desert
				ColourMap map = IdentityMap();
				// Only now may the shadow change its colour, because `WithTufts` finds it by
				// `TREE_SHADOW`.
				map[TREE_SHADOW] = 57;
				picture = Recoloured(picture, map);
			}
			// Trimmed last, since the pictures must share a canvas for as long as tufts are laid
			// by column and row.
			sheet.Put(SetFile::BASE, kind.number + stage, Trimmed(picture));
		}
	}
});

const Group snowy_trees("world trees snow", [](Sheet &sheet) {
	ColourMap on_snow = IdentityMap();
	on_snow[TREE_SHADOW] = 132;
	on_snow[BERRIES] = 23; // they are eaten by then
	// The kind is looked up by its green number and drawn from the same row of the table; only the
	// pictures are stored from the snowy number on.
	for (const auto &[number, snowy] : SNOWY) {
		for (const Kind &kind : Kinds()) {
			if (kind.number != number) continue;
			for (int stage = 0; stage < STAGES; stage++) {
				const Picture picture = DrawStage(kind, stage, true);
				sheet.Put(SetFile::BASE, snowy + stage, Trimmed(Recoloured(picture, on_snow)));
			}
		}
	}
});

const Group toy_trees("world trees toyland", [](Sheet &sheet) {
	const std::pair<int, DrawTree> kinds[] = {{SPR_TREE_TOY_LOLLIPOP, Lollipop}, {SPR_TREE_TOY_STARS, ToyStars},
		{SPR_TREE_TOY_BALLOON, ToyBalloons}, {SPR_TREE_TOY_UMBRELLA, ToyUmbrella}, {SPR_TREE_TOY_CONE, ToyCone},
		{SPR_TREE_TOY_FLOWER, ToyFlower}, {SPR_TREE_TOY_WINDMILL, ToyWindmill}, {SPR_TREE_TOY_SPIRAL, ToySpiral},
		{SPR_TREE_TOY_HEART, ToyHeart}};
	constexpr Leaves FADED = {199, 200, 200, 201, 202, 202, 203};
	for (const auto &[number, draw] : kinds) {
		for (int stage = 0; stage < STAGES; stage++) {
			// Past full growth a toy tree shrinks by a tenth at each stage: .9, .8 and .7.
			const double size = stage <= FULL_GROWN ? SIZES[stage] : 1 - .1 * (stage - FULL_GROWN);
			Picture picture = draw(size, stage <= FULL_GROWN ? TOY_LEAVES : FADED, 1);
			// Toy trees have no bare branches, so their last two stages are loose tufts on a blank
			// picture, half as many in the last. The stage serves as seed, which scatters the two
			// differently.
			if (stage >= HALF_BARE) picture = WithTufts(NO_TREE, picture, {2.6, stage == BARE ? 60 : 30}, stage);
			sheet.Put(SetFile::BASE, number + stage, Trimmed(picture));
		}
	}
});

} // namespace

} // namespace art::world
