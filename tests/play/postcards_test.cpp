/** The game as the README's pictures show it. With a folder in QUARVEX_PICTURES it leaves them there. */
#include <gtest/gtest.h>

#include <string>

#include "gfx/gfx_func.h"
#include "grid/landscape.h"
#include "grid/tile_map.h"
#include "settings/climate_type.h"
#include "settings/game_settings.h"
#include "settings/misc_settings.h"
#include "support/generated_world.h"
#include "support/postcards.h"
#include "support/robot.h"
#include "support/test_screen.h"
#include "viewport/viewport_type.h"

// The least that each card must show, so that no picture is of an empty place.
static constexpr int FULL_SWING = 3; ///< vehicles in sight

TEST(Postcards, ShowAGameInFullSwing)
{
	Robot::Play([](Robot &) {
		for (const Postcard &card : TakePostcards()) {
			EXPECT_GE(card.vehicles, FULL_SWING) << card.name;
			KeepPicture(card.picture, card.name);
		}
	});
}

class PostcardsOfABay : public GeneratedWorld {};

TEST_F(PostcardsOfABay, ShowTheSameCoastInEveryClimate)
{
	constexpr unsigned SIZE = 128;
	constexpr int WIDTH = 960, HEIGHT = 600;
	// The seed stays the same for all climates, so that the coast does, too.
	_settings_newgame.game_creation.generation_seed = 54;
	_settings_newgame.difficulty.number_towns = 2;
	_settings_newgame.difficulty.number_industries = 4;
	const TestScreen screen("32bpp-optimized", WIDTH, HEIGHT);
	// In the order of the climates' numbers, by which the loop picks a name; a further climate
	// would need a further name.
	const char *const names[] = {"bay-temperate", "bay-arctic", "bay-tropic", "bay-toyland"};
	for (int climate = 0; climate < CLIMATE_END; climate++) {
		_settings_newgame.game_creation.landscape = climate;
		Generate(GW_NEWGAME, SIZE, SIZE);
		ClrBit(_display_opt, DO_SHOW_TOWN_NAMES);
		// Shows that the bay lies where the view expects it; with another coast the picture would
		// miss it.
		EXPECT_TRUE(IsTileType(TileXY(87, 15), MP_WATER)) << names[climate];

		// Comes after the climate has been set and the world made, and before anything is drawn.
		GfxLoadSprites();
		const Point middle = RemapCoords(84 * TILE_SIZE, 24 * TILE_SIZE, 0);
		ViewPort view;
		view.width = view.virtual_width = WIDTH;
		view.height = view.virtual_height = HEIGHT;
		// Puts tile 84, 24 in the middle: the view begins 960 / 2 - 1 = 479 to the left of it and
		// 600 / 2 = 300 above.
		view.virtual_left = middle.x - WIDTH / 2 + 1;
		view.virtual_top = middle.y - HEIGHT / 2;
		KeepPicture(DrawView(view, WIDTH, HEIGHT), names[climate]);
	}
}
