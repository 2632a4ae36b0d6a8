/** Views of a small world, drawn with the game's own pictures. */
#include <gtest/gtest.h>

#include "gfx/base_media.h"
#include "gfx/blitter/factory.h"
#include "gui/robot.h"
#include "viewport/scenery.h"

TEST(View, IsTheSameWithEveryBlitterAndInPieces)
{
	Robot::Play([](Robot &) {
		MakeScenery();
		const ViewPort vp = WholeMap();
		const Picture whole = DrawView(vp, vp.width, vp.height);
		KeepPicture(whole, "world");

		EXPECT_TRUE(DrawView(vp, 200, 130) == whole) << "there are seams";
		for (const char *blitter : {"32bpp-simple", "32bpp-optimized"}) {
			BlitterFactoryBase::ChooseBlitter(blitter);
			GfxLoadSprites();
			const Picture other = DrawView(vp, vp.width, vp.height);
			KeepPicture(other, blitter);
			EXPECT_TRUE(other == whole) << blitter;
		}
	});
}

TEST(View, IsShownFromFarAway)
{
	Robot::Play([](Robot &) {
		MakeScenery();
		for (ZoomLevel zoom = ZOOM_OUT_2X; zoom < ZOOM_END; ++zoom) {
			const ViewPort vp = WholeMap(zoom);
			const Picture whole = DrawView(vp, vp.width, vp.height);
			KeepPicture(whole, "world from " + std::to_string(zoom));
			EXPECT_TRUE(DrawView(vp, 100, 70) == whole) << "there are seams at level " << int{zoom};
		}
	});
}
