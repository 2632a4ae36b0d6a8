/** All kinds of trees in their seven stages. */
#include "../trees.h"

#include "../steady.h"
#include "tiles.h"

namespace art::world {

namespace {

using Draw = std::function<Picture(double size, const Leaves &leaves, int seed)>;

struct Kind {
	int number;
	Draw draw;
	Leaves leaves;
	double size = 1;                ///< of the full grown tree
	double height = 30, width = 11; ///< of its bare branches
	Bark bark = Bark::BROWN;
};

/** A broad-leaved kind, whose branches follow from its growth. */
Kind Broad(int number, const Growth &growth, const Leaves &leaves)
{
	return {number, [growth](double size, const Leaves &own, int seed) { return Broadleaf(growth, size, own, seed); },
		leaves, 1, growth.height, growth.width, growth.bark};
}

constexpr Leaves LARCH_LEAVES = {89, 90, 91, 92, 93, 94, 95}, SILVER_LEAVES = {97, 98, 99, 100, 101, 102, 102},
				 LIGHT_LEAVES = {83, 84, 85, 206, 207, 208, 95}, FERN_LEAVES = {82, 84, 85, 206, 207, 208, 209};

// crowns: wide, with two shoulders, egg-shaped, flat
const std::vector<Body> ROUND = {{0, .64, 1, .34}},
						SHOULDERS = {{0, .68, .95, .31}, {-.45, .48, .6, .18}, {.45, .46, .6, .18}},
						EGG = {{0, .6, .9, .4}},
						FLAT_CROWN = {{0, .86, 1, .12}, {-.45, .76, .5, .09}, {.48, .78, .5, .09}};

const std::vector<Kind> &Kinds()
{
	static const std::vector<Kind> kinds = {
		// temperate
		{SPR_TREE_OAK, Oak, OAK_LEAVES},
		Broad(SPR_TREE_BEECH, {34, 11, {{0, .66, 1, .32}, {-.3, .45, .7, .2}, {.35, .44, .7, .2}}, Bark::GREY},
			BEECH_LEAVES),
		{SPR_TREE_FIR, Fir, FIR_LEAVES},
		Broad(SPR_TREE_BIRCH_SLIM, {32, 6, {{0, .64, .9, .3}, {.3, .46, .8, .18}}, Bark::WHITE, 2}, BIRCH_LEAVES),
		Broad(SPR_TREE_LIME, {31, 11, {{-.42, .72, .58, .22}, {.42, .72, .58, .22}, {0, .5, .72, .26}}}, LIGHT_LEAVES),
		Broad(SPR_TREE_MAPLE, {28, 11.5, ROUND}, MAPLE_LEAVES),
		Broad(SPR_TREE_CHESTNUT, {31, 13, SHOULDERS, Bark::BROWN, 4, 1, false, 14}, OAK_LEAVES),
		Broad(SPR_TREE_CHESTNUT_LIGHT, {30, 12.5, SHOULDERS, Bark::BROWN, 4}, MAPLE_LEAVES),
		Broad(SPR_TREE_ASH, {33, 12, {{0, .78, .58, .2}, {-.55, .56, .48, .16}, {.55, .52, .5, .17}}, Bark::GREY},
			BEECH_LEAVES),
		Broad(SPR_TREE_ASH_ROUND, {31, 10.5, {{0, .66, .95, .3}}, Bark::GREY}, BEECH_LEAVES),
		Broad(SPR_TREE_ELM, {36, 11.5, {{0, .72, .95, .28}, {-.4, .5, .65, .18}, {.45, .47, .6, .17}}}, LIGHT_LEAVES),
		{SPR_TREE_BIRCH, Birch, BIRCH_LEAVES, 1, 31, 8, Bark::WHITE},
		{SPR_TREE_POPLAR, Poplar, BEECH_LEAVES, 1, 40, 5},
		Broad(SPR_TREE_POPLAR_SHORT, {23, 5.4, {{0, .54, 1, .43}}}, BEECH_LEAVES),
		Broad(SPR_TREE_WILLOW, {29, 13, {{0, .72, .95, .27}}, Bark::BROWN, 4, 1, true}, WILLOW_LEAVES),
		Broad(SPR_TREE_WILLOW_LIGHT, {27, 12, {{0, .72, .95, .27}}, Bark::BROWN, 4, 1, true}, LIGHT_LEAVES),
		Broad(SPR_TREE_PINE, {36, 11, FLAT_CROWN, Bark::RED}, FIR_LEAVES),
		Broad(SPR_TREE_PINE_LOW, {24, 13, FLAT_CROWN, Bark::RED}, FIR_LEAVES),
		Broad(SPR_TREE_HAWTHORN, {16, 9, {{0, .5, 1, .46}}, Bark::BROWN, 2, 1, false, 15}, OAK_LEAVES),
		// arctic
		{SPR_TREE_SPRUCE, Fir, SPRUCE_LEAVES},
		{SPR_TREE_LARCH, Fir, LARCH_LEAVES, .95},
		Broad(SPR_TREE_STONE_PINE, {30, 8, {{0, .54, 1, .43}}}, FIR_LEAVES),
		Broad(
			SPR_TREE_ARCTIC_BIRCH, {21, 8, {{-.2, .66, .8, .28}, {.4, .52, .6, .2}}, Bark::WHITE, 2, 2}, BIRCH_LEAVES),
		Broad(SPR_TREE_DWARF_PINE, {12, 12, {{-.4, .5, .6, .44}, {.4, .46, .6, .42}}, Bark::RED, 2}, SPRUCE_LEAVES),
		{SPR_TREE_SILVER_FIR, Fir, SILVER_LEAVES, 1.05},
		Broad(SPR_TREE_MOUNTAIN_ASH, {25, 9, EGG, Bark::GREY, 2, 1, false, 184}, WILLOW_LEAVES),
		Broad(SPR_TREE_ALDER, {27, 10, {{-.4, .66, .6, .28}, {.4, .62, .62, .28}}, Bark::GREY, 2, 3}, FIR_LEAVES),
		// tropic
		Broad(SPR_TREE_THORN, {26, 15, {{0, .9, 1, .09}, {-.5, .83, .5, .07}, {.5, .85, .5, .07}}, Bark::BROWN, 2, 2},
			OLIVE_LEAVES),
		Broad(SPR_TREE_THORN_LOW, {13, 11, {{0, .7, 1, .22}}, Bark::BROWN, 2, 3}, OLIVE_LEAVES),
		Broad(SPR_TREE_JUNGLE_FIG,
			{44, 17, {{0, .72, 1, .22}, {-.5, .58, .55, .15}, {.5, .56, .55, .15}}, Bark::GREY, 4, 4}, JUNGLE_LEAVES),
		{SPR_TREE_JUNGLE_GIANT, JungleGiant, JUNGLE_LEAVES, 1.1, 46, 14, Bark::GREY},
		{SPR_TREE_JUNGLE_FERN, DatePalm, FERN_LEAVES, .72, 24, 10},
		Broad(SPR_TREE_JUNGLE_VINE, {38, 8, {{0, .56, .9, .4}, {.3, .3, .8, .2}}, Bark::BROWN, 3, 1, true}, OAK_LEAVES),
		{SPR_TREE_JUNGLE_PALM, DatePalm, JUNGLE_LEAVES, 1.15, 40, 12},
		Broad(SPR_TREE_JUNGLE_KAPOK, {50, 19, FLAT_CROWN, Bark::GREY, 5}, OAK_LEAVES),
		{SPR_TREE_JUNGLE_BANANA, DatePalm, LIGHT_LEAVES, .58, 16, 9},
		{SPR_TREE_DATE_PALM, DatePalm, PALM_LEAVES, 1, 34, 10},
		{SPR_TREE_DATE_PALM_YOUNG, DatePalm, PALM_LEAVES, .6, 20, 8},
		Broad(SPR_TREE_JUNGLE_TEAK, {46, 13, EGG, Bark::GREY, 3, 1, false, 59}, OAK_LEAVES),
		Broad(SPR_TREE_OLIVE, {20, 11, {{-.3, .66, .7, .3}, {.4, .6, .6, .28}}, Bark::GREY, 4}, OLIVE_LEAVES),
		{SPR_TREE_CACTUS, Cactus, FIR_LEAVES, 1, 20, 4},
		Broad(SPR_TREE_OLIVE_YOUNG, {17, 7, {{0, .64, .9, .34}}, Bark::GREY, 2}, OLIVE_LEAVES),
		Broad(SPR_TREE_JUNGLE_BALSA, {45, 14, {{0, .74, 1, .25}}, Bark::GREY}, LIGHT_LEAVES),
		Broad(SPR_TREE_JUNGLE_MAHOGANY,
			{50, 17, {{0, .78, 1, .2}, {-.45, .66, .6, .14}, {.45, .66, .6, .14}}, Bark::RED, 4}, JUNGLE_LEAVES),
		Broad(SPR_TREE_EUCALYPTUS,
			{38, 10, {{-.3, .82, .6, .16}, {.4, .68, .6, .16}, {-.4, .56, .5, .12}}, Bark::WHITE}, OLIVE_LEAVES),
	};
	return kinds;
}

/** The arctic kinds once more, under snow, in the order of their numbers. */
constexpr int SNOWY[][2] = {{SPR_TREE_SPRUCE, SPR_TREE_SPRUCE_SNOW}, {SPR_TREE_LARCH, SPR_TREE_LARCH_SNOW},
	{SPR_TREE_STONE_PINE, SPR_TREE_STONE_PINE_SNOW}, {SPR_TREE_ARCTIC_BIRCH, SPR_TREE_ARCTIC_BIRCH_SNOW},
	{SPR_TREE_DWARF_PINE, SPR_TREE_DWARF_PINE_SNOW}, {SPR_TREE_SILVER_FIR, SPR_TREE_SILVER_FIR_SNOW},
	{SPR_TREE_MOUNTAIN_ASH, SPR_TREE_MOUNTAIN_ASH_SNOW}, {SPR_TREE_ALDER, SPR_TREE_ALDER_SNOW}};

constexpr double SIZES[] = {.35, .6, .85, 1};
const Picture NO_TREE(46, 60, -22, -46);
enum Stage { FULL_GROWN = 3, BROWNING, HALF_BARE, BARE, STAGES };

/** How much of one crown shows on another picture. */
struct Tufts {
	double radius;
	int each; ///< one tuft for so many pixels of the crown
};

/** Lays tufts of a tree, and its shadow, over a picture: bare branches, or the same tree in another colour. */
Picture WithTufts(Picture under, const Picture &tree, const Tufts &tufts, int seed)
{
	struct Pixel {
		int column, row;
	};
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
	const int count = static_cast<int>(leaves.size()) / tufts.each + 2;
	for (int i = 0; i < count; i++) middles.push_back(leaves[draws.Below(static_cast<int>(leaves.size()))]);
	for (const auto &[column, row] : leaves) {
		for (const Pixel &middle : middles) {
			if (Length(column - middle.column, row - middle.row) < tufts.radius)
				under.Set(column, row, tree.At(column, row));
		}
	}
	return under;
}

Picture DrawStage(const Kind &kind, int stage, const Leaves &leaves)
{
	const int seed = kind.number % 97 + 1;
	if (stage <= FULL_GROWN) return kind.draw(SIZES[stage] * kind.size, leaves, seed);
	const bool cactus = kind.number == SPR_TREE_CACTUS;
	const Picture turned = kind.draw(kind.size, cactus ? DRY_LEAVES : AUTUMN_LEAVES, seed);
	if (stage == BROWNING) return WithTufts(kind.draw(kind.size, leaves, seed), turned, {3.4, 70}, seed);
	if (stage == BARE && cactus) return Shrub(.4, DRY_LEAVES, seed);
	const Picture branches = BareTree(kind.height * (stage == BARE ? .8 : 1), kind.width, kind.bark, seed);
	return stage == BARE ? branches : WithTufts(cactus ? NO_TREE : branches, turned, {2.6, 24}, seed);
}

const Group trees("world trees", [](Sheet &sheet) {
	for (const Kind &kind : Kinds()) {
		for (int stage = 0; stage < STAGES; stage++) {
			Picture picture = DrawStage(kind, stage, kind.leaves);
			if (kind.number == SPR_TREE_CACTUS) { // it stands in the desert
				ColourMap map = IdentityMap();
				map[TREE_SHADOW] = 57;
				picture = Recoloured(picture, map);
			}
			sheet.Put(SetFile::BASE, kind.number + stage, Trimmed(picture));
		}
	}
});

const Group snowy_trees("world trees snow", [](Sheet &sheet) {
	ColourMap on_snow = IdentityMap();
	on_snow[TREE_SHADOW] = 132;
	for (const auto &[number, snowy] : SNOWY) {
		for (const Kind &kind : Kinds()) {
			if (kind.number != number) continue;
			const bool conifer = kind.leaves != BIRCH_LEAVES && kind.leaves != WILLOW_LEAVES;
			for (int stage = 0; stage < STAGES; stage++) {
				const Picture picture = DrawStage(kind, stage, conifer ? SNOWY_SPRUCE_LEAVES : SNOWY_LEAVES);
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
			const double size = stage <= FULL_GROWN ? SIZES[stage] : 1 - .1 * (stage - FULL_GROWN);
			Picture picture = draw(size, stage <= FULL_GROWN ? TOY_LEAVES : FADED, 1);
			if (stage >= HALF_BARE) picture = WithTufts(NO_TREE, picture, {2.6, stage == BARE ? 60 : 30}, stage);
			sheet.Put(SetFile::BASE, number + stage, Trimmed(picture));
		}
	}
});

} // namespace

} // namespace art::world
