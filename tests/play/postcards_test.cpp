/** A game in full swing, as the README's pictures show it. With a folder in QUARVEX_PICTURES it leaves them there. */
#include <gtest/gtest.h>

#include "support/postcards.h"
#include "support/robot.h"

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
