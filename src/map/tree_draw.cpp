/**
 * The look of woods: every tile mixes the trees of its type with others of the same climate.
 */
#include <algorithm>
#include <array>
#include <numeric>
#include <span>

#include "catalogue/sprites.h"
#include "grid/landscape.h"
#include "grid/slope_func.h"
#include "map/land.h"
#include "map/tile_draw.h"
#include "map/tree_map.h"
#include "map/water.h"
#include "viewport/transparency.h"
#include "viewport/viewport_func.h"

// Draws a tile of trees: first the ground, then one to four trees from back to front. The look of
// a wood is not stored but worked out from the tile's position, which picks a variant (how the
// pictures mix and, for toys, the colour) and a layout (where the trees stand). The tables hold
// these choices, and one built at compile time gives the drawing order for each layout and number
// of trees. DrawTile_Trees joins them with the type, number, age and ground kept in the map;
// GetTreeSprite yields a picture without age, and the age is added afterwards.
static constexpr unsigned NUM_TREE_VARIANTS = 4;
// Ages 0 to 6 make a run of seven pictures; GetTreeSprite divides by this to tell one toy from the
// next.
static constexpr unsigned NUM_TREE_STAGES = TREE_GROWTH_LAST + 1;

/** By type: its own pictures, and three others that grow among them. Each run holds the ages of a tree. */
static constexpr SpriteID TREE_SPRITES[TREE_END][4] = {
	/* temperate */
	{SPR_TREE_CHESTNUT, SPR_TREE_CHESTNUT_LIGHT, SPR_TREE_ASH, SPR_TREE_ASH_ROUND},
	{SPR_TREE_ASH, SPR_TREE_ASH_ROUND, SPR_TREE_ELM, SPR_TREE_LIME},
	{SPR_TREE_BIRCH, SPR_TREE_BIRCH_SLIM, SPR_TREE_ELM, SPR_TREE_ASH_ROUND},
	{SPR_TREE_OAK, SPR_TREE_BEECH, SPR_TREE_OAK, SPR_TREE_CHESTNUT_LIGHT},
	{SPR_TREE_LIME, SPR_TREE_MAPLE, SPR_TREE_BEECH, SPR_TREE_ASH_ROUND},
	{SPR_TREE_FIR, SPR_TREE_PINE_LOW, SPR_TREE_FIR, SPR_TREE_PINE},
	{SPR_TREE_MAPLE, SPR_TREE_LIME, SPR_TREE_ASH_ROUND, SPR_TREE_CHESTNUT_LIGHT},
	{SPR_TREE_BEECH, SPR_TREE_OAK, SPR_TREE_LIME, SPR_TREE_CHESTNUT_LIGHT},
	{SPR_TREE_POPLAR, SPR_TREE_POPLAR_SHORT, SPR_TREE_POPLAR, SPR_TREE_WILLOW},
	{SPR_TREE_WILLOW, SPR_TREE_WILLOW_LIGHT, SPR_TREE_POPLAR_SHORT, SPR_TREE_WILLOW},
	{SPR_TREE_PINE, SPR_TREE_PINE_LOW, SPR_TREE_FIR, SPR_TREE_PINE},
	{SPR_TREE_HAWTHORN, SPR_TREE_BIRCH_SLIM, SPR_TREE_HAWTHORN, SPR_TREE_ELM},
	/* sub-arctic */
	{SPR_TREE_SPRUCE, SPR_TREE_SILVER_FIR, SPR_TREE_SPRUCE, SPR_TREE_LARCH},
	{SPR_TREE_SILVER_FIR, SPR_TREE_SPRUCE, SPR_TREE_SILVER_FIR, SPR_TREE_LARCH},
	{SPR_TREE_MOUNTAIN_ASH, SPR_TREE_ARCTIC_BIRCH, SPR_TREE_ALDER, SPR_TREE_SPRUCE},
	{SPR_TREE_ARCTIC_BIRCH, SPR_TREE_ALDER, SPR_TREE_ARCTIC_BIRCH, SPR_TREE_MOUNTAIN_ASH},
	{SPR_TREE_DWARF_PINE, SPR_TREE_STONE_PINE, SPR_TREE_DWARF_PINE, SPR_TREE_SPRUCE},
	{SPR_TREE_LARCH, SPR_TREE_SPRUCE, SPR_TREE_LARCH, SPR_TREE_STONE_PINE},
	{SPR_TREE_STONE_PINE, SPR_TREE_LARCH, SPR_TREE_SPRUCE, SPR_TREE_DWARF_PINE},
	{SPR_TREE_ALDER, SPR_TREE_ARCTIC_BIRCH, SPR_TREE_MOUNTAIN_ASH, SPR_TREE_ALDER},
	/* rainforest */
	{SPR_TREE_JUNGLE_FIG, SPR_TREE_JUNGLE_FERN, SPR_TREE_JUNGLE_VINE, SPR_TREE_JUNGLE_FIG},
	{SPR_TREE_JUNGLE_GIANT, SPR_TREE_JUNGLE_FERN, SPR_TREE_JUNGLE_FIG, SPR_TREE_JUNGLE_VINE},
	{SPR_TREE_JUNGLE_PALM, SPR_TREE_JUNGLE_FERN, SPR_TREE_JUNGLE_BANANA, SPR_TREE_JUNGLE_PALM},
	{SPR_TREE_JUNGLE_KAPOK, SPR_TREE_JUNGLE_VINE, SPR_TREE_JUNGLE_FERN, SPR_TREE_JUNGLE_FIG},
	{SPR_TREE_JUNGLE_TEAK, SPR_TREE_JUNGLE_VINE, SPR_TREE_JUNGLE_BANANA, SPR_TREE_JUNGLE_FERN},
	{SPR_TREE_JUNGLE_MAHOGANY, SPR_TREE_JUNGLE_VINE, SPR_TREE_JUNGLE_FIG, SPR_TREE_JUNGLE_BANANA},
	{SPR_TREE_JUNGLE_BALSA, SPR_TREE_JUNGLE_BANANA, SPR_TREE_JUNGLE_FERN, SPR_TREE_JUNGLE_FIG},
	/* sub-tropical */
	{SPR_TREE_CACTUS, SPR_TREE_CACTUS, SPR_TREE_CACTUS, SPR_TREE_CACTUS},
	{SPR_TREE_DATE_PALM, SPR_TREE_DATE_PALM_YOUNG, SPR_TREE_DATE_PALM, SPR_TREE_OLIVE},
	{SPR_TREE_OLIVE, SPR_TREE_OLIVE_YOUNG, SPR_TREE_OLIVE, SPR_TREE_THORN_LOW},
	{SPR_TREE_THORN, SPR_TREE_THORN_LOW, SPR_TREE_OLIVE, SPR_TREE_THORN},
	{SPR_TREE_EUCALYPTUS, SPR_TREE_THORN_LOW, SPR_TREE_EUCALYPTUS, SPR_TREE_OLIVE_YOUNG},
	/* toyland */
	{SPR_TREE_TOY_LOLLIPOP, SPR_TREE_TOY_CONE, SPR_TREE_TOY_LOLLIPOP, SPR_TREE_TOY_SPIRAL},
	{SPR_TREE_TOY_STARS, SPR_TREE_TOY_BALLOON, SPR_TREE_TOY_STARS, SPR_TREE_TOY_CONE},
	{SPR_TREE_TOY_BALLOON, SPR_TREE_TOY_FLOWER, SPR_TREE_TOY_BALLOON, SPR_TREE_TOY_LOLLIPOP},
	{SPR_TREE_TOY_UMBRELLA, SPR_TREE_TOY_WINDMILL, SPR_TREE_TOY_UMBRELLA, SPR_TREE_TOY_FLOWER},
	{SPR_TREE_TOY_CONE, SPR_TREE_TOY_STARS, SPR_TREE_TOY_CONE, SPR_TREE_TOY_BALLOON},
	{SPR_TREE_TOY_FLOWER, SPR_TREE_TOY_HEART, SPR_TREE_TOY_FLOWER, SPR_TREE_TOY_WINDMILL},
	{SPR_TREE_TOY_WINDMILL, SPR_TREE_TOY_FLOWER, SPR_TREE_TOY_WINDMILL, SPR_TREE_TOY_UMBRELLA},
	{SPR_TREE_TOY_SPIRAL, SPR_TREE_TOY_LOLLIPOP, SPR_TREE_TOY_SPIRAL, SPR_TREE_TOY_HEART},
	{SPR_TREE_TOY_HEART, SPR_TREE_TOY_FLOWER, SPR_TREE_TOY_HEART, SPR_TREE_TOY_SPIRAL},
};

/** Toys are bright, and each kind has two colours; in the order of their pictures. */
static constexpr Colours TOY_COLOURS[][2] = {
	{COLOUR_RED, COLOUR_ORANGE},        // lollipop
	{COLOUR_YELLOW, COLOUR_ORANGE},     // stars
	{COLOUR_RED, COLOUR_BLUE},          // balloons
	{COLOUR_BLUE, COLOUR_RED},          // umbrella
	{COLOUR_PURPLE, COLOUR_ORANGE},     // cone
	{COLOUR_WHITE, COLOUR_PINK},        // flower
	{COLOUR_YELLOW, COLOUR_LIGHT_BLUE}, // windmill
	{COLOUR_BLUE, COLOUR_PURPLE},       // spiral
	{COLOUR_RED, COLOUR_PINK},          // heart
};

/** By variant and place: which of the type's four pictures stands there. */
static constexpr uint8_t MIXTURES[NUM_TREE_VARIANTS][MAX_TREES] = {
	{0, 1, 2, 3}, {0, 0, 1, 2}, {0, 2, 0, 1}, {0, 3, 1, 0}};

/** Where the trees of a tile stand, in world units from its north corner. */
static constexpr Point _tree_layout_xy[4][MAX_TREES] = {
	{{9, 3}, {1, 8}, {0, 0}, {8, 9}},
	{{4, 4}, {9, 1}, {6, 9}, {0, 9}},
	{{9, 1}, {0, 9}, {6, 6}, {3, 0}},
	{{3, 9}, {8, 2}, {9, 9}, {1, 5}},
};

/** By layout and number of trees: their places from back to front. */
static constexpr auto PLACES_FROM_BACK = [] {
	// One row more than MAX_TREES lets the number of trees be the index. Row 0 stays zero and is
	// not read for a wood, as GetTreeCount gives 1 to 4.
	std::array<std::array<std::array<uint8_t, MAX_TREES>, MAX_TREES + 1>, std::size(_tree_layout_xy)> places{};
	for (size_t layout = 0; layout < places.size(); layout++) {
		// A larger sum of x and y lies nearer to the viewer. Layout 0 has the sums 12, 9, 0 and
		// 17, so three trees are drawn in the order 2, 1, 0 and four in the order 2, 1, 0, 3.
		const auto nearness = [at = _tree_layout_xy[layout]](uint8_t place) { return at[place].x + at[place].y; };
		for (unsigned count = 1; count <= MAX_TREES; count++) {
			// Only the first `count` places take part, so trees keep their places when another one
			// joins or falls.
			const std::span trees(places[layout][count].data(), count);
			std::iota(trees.begin(), trees.end(), uint8_t{0});
			// No two places of a layout have the same sum, so the order is settled although this
			// sort is not stable.
			std::ranges::sort(trees, {}, nearness);
		}
	}
	return places;
}();

/** The picture of a tree without its age, and its colours. */
static PalSpriteID GetTreeSprite(TreeType type, unsigned variant, unsigned place, bool snowy)
{
	const bool arctic = type >= TREE_SUB_ARCTIC && type < TREE_RAINFOREST;
	const bool pure = arctic && variant == 0; // the taiga has woods of a single kind, too
	// A pure wood shows the type's first picture at every place. Otherwise variant 1 at place 2,
	// for example, takes picture 1 of the type.
	PalSpriteID tree = {TREE_SPRITES[type][pure ? 0 : MIXTURES[variant][place]], 0};
	// One distance serves all sub-arctic pictures, so the snowy runs have to lie in the same order
	// as the green ones.
	if (arctic && snowy) tree.sprite += SPR_TREE_SPRUCE_SNOW - SPR_TREE_SPRUCE;
	if (type >= TREE_TOYLAND) {
		// The kind comes from the picture and not from the type, because a mixture can show
		// another toy. A picture 28 after the lollipop gives 28 / 7 = 4, the cone: purple in
		// variants 0 and 2, orange in 1 and 3.
		const unsigned kind = (tree.sprite - SPR_TREE_TOY_LOLLIPOP) / NUM_TREE_STAGES;
		tree.pal = SPR_MAP_COMPANY + TOY_COLOURS[kind][variant % 2];
	}
	return tree;
}

// Snow, rough snow and desert share the last case. Rough land is drawn without its density.
static void DrawTreeGround(const TileInfo *ti)
{
	const unsigned density = GetTreeDensity(ti->tile);
	switch (GetTreeGround(ti->tile)) {
		case TREE_GROUND_SHORE: DrawShoreTile(ti->tileh); break;
		case TREE_GROUND_GRASS: DrawClearLandTile(ti, density); break;
		case TREE_GROUND_ROUGH: DrawHillyLandTile(ti); break;
		default: DrawSnowDesertTile(ti, density); break;
	}
	DrawClearLandFence(ti);
}

void DrawTile_Trees(TileInfo *ti)
{
	constexpr int TREE_HEIGHT = 48;
	constexpr unsigned DENSE_SNOW = 2;

	// The ground comes before the test for invisibility, since it has to be painted even when the
	// trees are hidden.
	DrawTreeGround(ti);
	if (IsInvisibilitySet(TO_TREES)) return;

	const TreeGround ground = GetTreeGround(ti->tile);
	// On thin snow, density 0 or 1, the trees stay green. Dense desert passes this test too, but
	// GetTreeSprite gives snow to sub-arctic types only.
	const bool snowy = (ground == TREE_GROUND_SNOW_DESERT || ground == TREE_GROUND_ROUGH_SNOW) &&
					   GetTreeDensity(ti->tile) >= DENSE_SNOW;
	// The same tile gives the same number at every redraw, so woods do not flicker. With 6 bits
	// set, binary 0110, the variant is 2 and the layout 1.
	const unsigned look = CountBits(ti->tile + ti->x + ti->y);
	const unsigned variant = GB(look, 0, 2), layout = GB(look, 2, 2);
	const unsigned count = GetTreeCount(ti->tile);

	int z = static_cast<int>(ti->z);
	// All trees of a tile stand at one height, whatever their place on the slope: half a level up,
	// or a whole level if it is steep.
	if (ti->tileh != SLOPE_FLAT) z += IsSteepSlope(ti->tileh) ? TILE_HEIGHT : TILE_HEIGHT / 2;

	const TreeType type = GetTreeType(ti->tile);
	const unsigned youngest = GetTreeGrowth(ti->tile);
	const bool transparent = IsTransparencySet(TO_TREES);

	StartSpriteCombine(); // the whole wood is one body
	for (unsigned i = 0; i < count; i++) {
		const unsigned place = PLACES_FROM_BACK[layout][count][i];
		// The stored age belongs to the highest place number, not to the tree drawn last. Of three
		// trees in layout 0 that is place 2, which is drawn first.
		const unsigned growth = place == count - 1 ? youngest : unsigned{TREE_GROWTH_FULL};
		const PalSpriteID tree = GetTreeSprite(type, variant, place, snowy);
		const Point at = _tree_layout_xy[layout][place];
		// Size and offset cancel the tree's own position: at.x + (TILE_SIZE - at.x) is the full
		// tile, and -at.x leads back to its corner. A change to one of them needs the same change
		// to the other.
		AddSortableSpriteToDraw(tree.sprite + growth, tree.pal, ti->x + at.x, ti->y + at.y, TILE_SIZE - at.x,
			TILE_SIZE - at.y, TREE_HEIGHT, z, transparent, -at.x, -at.y);
	}
	EndSpriteCombine();
}
