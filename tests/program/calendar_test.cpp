/**
 * Days, months and years pass.
 */
#include "program/calendar.h"

#include <gtest/gtest.h>

#include "base/date_func.h"
#include "program/mode_switch.h"
#include "settings/client_settings.h"
#include "settings/currency.h"
#include "settings/game_settings.h"

static void PassDays(int days)
{
	for (int tick = 0; tick < days * DAY_TICKS; tick++) IncreaseDate();
}

class GameClock : public testing::Test {
protected:
	// The mode is global and a test may leave it at the menu, so each test sets it anew.
	void SetUp() override { _game_mode = GM_NORMAL; }
};

TEST_F(GameClock, GoesOnButNotOnTheTitleScreen)
{
	// Months count from 0: this is the 31st of December.
	SetDate(ConvertYMDToDate(1999, 11, 31));
	PassDays(1);
	EXPECT_EQ(_date, ConvertYMDToDate(2000, 0, 1));
	EXPECT_EQ(_cur_year, 2000);
	EXPECT_EQ(_cur_month, 0);

	_game_mode = GM_MENU;
	const uint16_t ticks = _tick_counter;
	PassDays(1);
	EXPECT_EQ(_date, ConvertYMDToDate(2000, 0, 1));
	// Ticks go on in the menu though the date stands still. The counter has 16 bits, so the sum
	// must wrap too: with 74 ticks a day, 65500 becomes 38.
	EXPECT_EQ(_tick_counter, static_cast<uint16_t>(ticks + DAY_TICKS));
}

TEST_F(GameClock, AsksForSavesAsOftenAsThePlayerWants)
{
	constexpr int saves_a_year[] = {0, 12, 4, 2, 1};
	for (uint8_t choice = 0; choice < 5; choice++) {
		_settings_client.gui.autosave = choice;
		// The first day passed is New Year's Day, so the 365 days hold each start of a month in
		// 1951 once.
		SetDate(ConvertYMDToDate(1950, 11, 31));
		int saves = 0;
		for (int day = 0; day < 365; day++) {
			// Nothing here saves and clears the wish; left set, it would count again on each later
			// day.
			_do_autosave = false;
			PassDays(1);
			saves += _do_autosave;
		}
		EXPECT_EQ(saves, saves_a_year[choice]);
	}
}

TEST_F(GameClock, EndsWithAYearThatComesAgain)
{
	// After the last day the same year begins again, so the date never gets beyond MAX_YEAR.
	SetDate(ConvertYMDToDate(MAX_YEAR, 11, 31));
	PassDays(1);
	EXPECT_EQ(_date, ConvertYMDToDate(MAX_YEAR, 0, 1));
	EXPECT_EQ(_cur_year, MAX_YEAR);
}

TEST_F(GameClock, BringsTheEuro)
{
	constexpr uint8_t GERMAN_MARK = 8;
	constexpr uint8_t SWISS_FRANC = 6;
	const auto is_offered = [](int currency) { return (GetMaskOfAllowedCurrencies() >> currency & 1) != 0; };

	for (const uint8_t currency : {GERMAN_MARK, SWISS_FRANC}) {
		_settings_game.locale.currency = currency;
		// The second round goes back to 2001, and the mark must be on offer again.
		SetDate(ConvertYMDToDate(2001, 11, 31));
		EXPECT_TRUE(is_offered(GERMAN_MARK));
		PassDays(1);
		EXPECT_FALSE(is_offered(GERMAN_MARK));
		// Only who used the mark is moved to the euro; francs stay.
		EXPECT_EQ(_settings_game.locale.currency, currency == GERMAN_MARK ? CURRENCY_EURO : SWISS_FRANC);
	}

	SetDate(ConvertYMDToDate(1999, 11, 31));
	EXPECT_FALSE(is_offered(CURRENCY_EURO));
	EXPECT_TRUE(is_offered(CUSTOM_CURRENCY_ID));
}
