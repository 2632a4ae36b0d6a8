/** Buildings in windows: bodies by their place in the world, parts by pixels from the last body. */
#include "viewport/sprite_layout.h"

#include "catalogue/sprites.h"
#include "support/test_pictures.h"
#include "support/test_screen.h"

#include <gtest/gtest.h>

TEST(SpriteLayout, PartsFollowTheirBody)
{
	TempDirectory dir;
	TestScreen screen("8bpp-simple", 200, 200);
	LoadOnePicture(dir); // a square of 8 pixels

	constexpr int8_t CHILD = DrawTileSeqItem::CHILD;
	const DrawTileSeqItem seq[] = {
		{60, 0, CHILD, 0, 0, 0, {SPR_QUERY}},    // a part of nothing yet: from the reference point
		{0, 10, 5, 1, 1, 1, {SPR_QUERY}},        // x + 2 * 10, y + 10 - 5
		{10, 20, CHILD, 0, 0, 0, {SPR_QUERY}},   // from that one
		{90, 0, 0, 1, 1, 1, {}},                 // no picture
		{-100, 30, CHILD, 0, 0, 0, {SPR_QUERY}}, // 156 pixels when it has no sign
		{DrawTileSeqItem::END, 0, 0, 0, 0, 0, {}},
	};
	const DrawTileSprites building = {{}, seq};
	DrawCommonTileSeqInGUI(20, 50, &building, 0, 0, 0, true);

	std::vector<Point> corners;
	for (int y = 1; y < 200; y++) {
		for (int x = 1; x < 200; x++) {
			if (screen.IndexAt(x, y) != 0 && screen.IndexAt(x - 1, y) == 0 && screen.IndexAt(x, y - 1) == 0) {
				corners.push_back({x, y});
			}
		}
	}
	EXPECT_EQ(corners, (std::vector<Point>{{80, 50}, {40, 55}, {50, 75}, {196, 85}}));
}
