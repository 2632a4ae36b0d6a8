/** Whoever looks at a game must not change it: in a network game nobody else looks at the same. */
#include <gtest/gtest.h>

#include "company/company_func.h"
#include "network/tick.h"
#include "saveload/state_hash.h"
#include "support/complete_game.h"
#include "support/curious_player.h"
#include "support/fresh_game.h"
#include "support/scenery.h"
#include "support/test_screen.h"

static uint64_t Play(bool is_watched)
{
	constexpr int TICKS = 1'000;
	constexpr int TICKS_TO_GLANCE = 200;
	StartAfresh();
	PlayCompleteGame();
	const TestScreen screen("8bpp-optimized", 640, 480);
	SetLocalCompany(COMPANY_FIRST);
	for (int tick = 0; tick < TICKS; tick++) {
		if (is_watched && tick % TICKS_TO_GLANCE == 0) {
			LookAtEverything();
			const ViewPort map = WholeMap(ZOOM_OUT_8X);
			DrawView(map, map.width, map.height);
		}
		StateGameLoop();
	}
	return StateHash();
}

TEST(Onlookers, ChangeNothing) { EXPECT_EQ(Play(true), Play(false)); }
