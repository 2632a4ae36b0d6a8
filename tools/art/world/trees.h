/**
 * Trees, smoke and steam.
 *
 * A crown is a heap of round leaf clumps over a few large bodies: the bodies give light and shade, the clumps the edge
 * and the grain. Shades run from a cool dark to a warm light. Trees look alike from everywhere, so there is one view. A
 * tree's foot stands 7 rows below its drawing point.
 */
#pragma once

#include <array>
#include <span>
#include <vector>

#include "../picture.h"

namespace art::world {

/** Seven shades of a crown, dark to light. */
using Leaves = std::array<uint8_t, 7>;

extern const Leaves OAK_LEAVES, BEECH_LEAVES, MAPLE_LEAVES, BIRCH_LEAVES, FIR_LEAVES, SPRUCE_LEAVES, WILLOW_LEAVES,
	AUTUMN_LEAVES, SNOWY_SPRUCE_LEAVES, PALM_LEAVES, JUNGLE_LEAVES, OLIVE_LEAVES, TOY_LEAVES, DRY_LEAVES;

/** Draws a tree; a young one is the same drawing at a smaller size, not a scaled picture. */
using DrawTree = Picture (*)(double size, const Leaves &leaves, int seed);

Picture Oak(double size, const Leaves &leaves, int seed);
Picture Fir(double size, const Leaves &leaves, int seed);
Picture Birch(double size, const Leaves &leaves, int seed);
Picture Poplar(double size, const Leaves &leaves, int seed);
Picture Shrub(double size, const Leaves &leaves, int seed);
Picture DatePalm(double size, const Leaves &leaves, int seed);
Picture JungleGiant(double size, const Leaves &leaves, int seed);
Picture Cactus(double size, const Leaves &leaves, int seed);
Picture Lollipop(double size, const Leaves &leaves, int seed);
Picture ToyCone(double size, const Leaves &leaves, int seed);
Picture ToyBalloons(double size, const Leaves &leaves, int seed);
Picture ToyFlower(double size, const Leaves &leaves, int seed);

struct Body {
	double x, y, rx, ry;
};

enum class Bark : uint8_t { BROWN, WHITE, GREY, RED };

/** How a broad-leaved tree grows. */
struct Growth {
	double height, width;    ///< full grown, in pixels; half the width of the crown
	std::vector<Body> crown; ///< x and rx in parts of the width, y (upwards) and ry in parts of the height
	Bark bark = Bark::BROWN;
	double trunk = 3; ///< width
	int stems = 1;
	bool hanging = false; ///< branches that hang down to the ground
	uint8_t blossom = 0;  ///< colour of blossoms or fruit
};
Picture Broadleaf(const Growth &growth, double size, const Leaves &leaves, int seed);

/** A trunk with its bare branches, reaching as high as the tree did. */
Picture BareTree(double height, double width, int seed);

Picture ToyStars(double size, const Leaves &leaves, int seed);
Picture ToyUmbrella(double size, const Leaves &leaves, int seed);
Picture ToyWindmill(double size, const Leaves &leaves, int seed);
Picture ToySpiral(double size, const Leaves &leaves, int seed);
Picture ToyHeart(double size, const Leaves &leaves, int seed);

/** The entry that the shadows of trees are woven of. */
constexpr uint8_t TREE_SHADOW = 89;

struct CrownLook {
	double clump = 2.6; ///< radius of the leaf clumps
	int seed = 1;
	double grain = 0.5; ///< how much each clump is lit for itself
	double bias = 0.0;
};

/** Lays a crown over a picture. */
void AddCrown(
	Picture &picture, const std::vector<Body> &bodies, std::span<const uint8_t> leaves, const CrownLook &look);

extern const Leaves STEAM, SMOKE, PALE_SMOKE;
/** A soft round clump that ends in a woven edge; a thin one is woven all over. */
Picture Puff(double radius, const Leaves &shades, int seed, bool thin = false);

} // namespace art::world
