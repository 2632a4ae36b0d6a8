/** Views of a small world, drawn with the game's own pictures. */
#include <gtest/gtest.h>

#include "gfx/base_media.h"
#include "gfx/blitter/factory.h"
#include "gfx/palette.h"
#include "grid/tile_map.h"
#include "map/tree_map.h"
#include "support/robot.h"
#include "support/scenery.h"

TEST(View, IsTheSameWithEveryBlitterAndInPieces)
{
	Robot::Play([](Robot &) {
		MakeScenery();
		const ViewPort vp = WholeMap();
		Picture first;
		for (const char *blitter : {"32bpp-anim", "32bpp-simple", "32bpp-optimized"}) {
			BlitterFactoryBase::ChooseBlitter(blitter);
			_palette_animation_counter = 0;
			GfxLoadSprites();
			const Picture whole = DrawView(vp, vp.width, vp.height);
			KeepPicture(whole, blitter);
			if (first.width == 0) first = whole;
			EXPECT_TRUE(whole == first) << blitter;
		}
		for (const int size : {150, 233, 501}) EXPECT_TRUE(DrawView(vp, size, size) == first) << "seams after " << size;
	});
}

TEST(View, IsShownFromFarAway)
{
	Robot::Play([](Robot &) {
		MakeScenery();
		constexpr TreeType WIDE = static_cast<TreeType>(TREE_RAINFOREST + 1);
		for (TileIndex tile = 0; tile < MapSize(); tile++) {
			if (IsTileType(tile, MP_TREES)) MakeTree(tile, WIDE, 3, 3, TREE_GROUND_GRASS, 3);
		}
		for (ZoomLevel zoom = ZOOM_OUT_2X; zoom < ZOOM_END; ++zoom) {
			const ViewPort vp = WholeMap(zoom);
			const Picture whole = DrawView(vp, vp.width, vp.height);
			KeepPicture(whole, "world from " + std::to_string(zoom));
			EXPECT_TRUE(DrawView(vp, 9, 9) == whole) << "there are seams at level " << int{zoom};
		}
	});
}

TEST(View, ShowsBridgesOfAllTypes)
{
	Robot::Play([](Robot &) {
		for (const Axis axis : {AXIS_X, AXIS_Y}) {
			MakeValleyWithBridges(axis);
			const ViewPort vp = WholeMap();
			const Picture whole = DrawView(vp, vp.width, vp.height);
			KeepPicture(whole, axis == AXIS_X ? "bridges along x" : "bridges along y");
			EXPECT_TRUE(DrawView(vp, 233, 233) == whole) << "there are seams";
		}
	});
}
