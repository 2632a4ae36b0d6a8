/** What things tell add-ons about their town. */
#include <ios>

#include <gtest/gtest.h>

#include "newgrf/houses.h"
#include "settings/game_settings.h"
#include "town/town.h"

TEST(TownVariables, TellWhatTheTownIsLike)
{
	// Another town comes first, so that the one asked has index 1, which 0x41 tells, and not 0.
	Town::Create(TileXY(1, 1));
	Town *t = Town::Create(0x0302);
	// More than 16 bits can hold: 0x82 has to tell 0xFFFF and not the low bits of 70,000. The same
	// goes for the first radius and last month's mail.
	t->population = 70'000;
	t->growth_countdown = 0x1234;
	t->flags = TOWN_IS_GROWING | TOWN_HAS_STADIUM;
	t->zone_radius_sq = {100'000, 0x0201, 3, 4, 5};
	t->ratings[0] = -2;
	t->ratings[7] = 0x0302;
	t->rated_companies = 0x81;
	t->statue_companies = 0x80;
	t->house_count = 12;
	t->growth_interval = -3;
	t->pass_produced = 0x0101;
	t->mail_produced = 0x0202;
	t->pass_moved = 0x0303;
	t->mail_moved = 0x0404;
	t->pass_produced_last_month = 0x0505;
	t->mail_produced_last_month = 0x0606;
	t->pass_moved_last_month = 0x0707;
	t->mail_moved_last_month = 0x10'0000;
	t->pass_moved_share = 9;
	t->mail_moved_share = 10;
	t->food_received = 0x0B0C;
	t->water_received = 0x0D0E;
	t->food_received_last_month = 0x0F10;
	t->water_received_last_month = 0x1112;
	t->road_works_months = 5;
	t->funding_months = 2;

	// An empty value means that there is no such variable. Where two neighbouring numbers are
	// asked, the second tells the high byte: 0x80 is 0x0302 and 0x81 is 0x03. Negative numbers
	// keep their sign over 32 bits, so a rating of -2 is 0xFFFFFFFE.
	static constexpr struct {
		uint8_t variable;
		std::optional<uint32_t> value;
	} ROWS[] = {
		{0x3F, {}},
		{0x40, 0},
		{0x41, 1},
		{0x80, 0x0302},
		{0x81, 0x03},
		{0x82, 0xFFFF},
		{0x83, 0xFF},
		{0x8A, 0x1234},
		{0x8B, {}},
		{0x92, 5},
		{0x93, 0},
		{0x94, 0xFFFF},
		{0x96, 0x0201},
		{0x97, 0x02},
		{0x9C, 5},
		{0x9E, 0xFFFFFFFE},
		{0x9F, 0xFF},
		{0xAC, 0x0302},
		{0xAD, 0x03},
		{0xAE, 0x81},
		{0xB2, 0x80},
		{0xB6, 12},
		{0xB9, 0xFFFFFFFD},
		{0xBA, 0x0101},
		{0xBC, 0x0202},
		{0xBE, 0x0303},
		{0xC0, 0x0404},
		{0xC2, 0x0505},
		{0xC4, 0x0606},
		{0xC6, 0x0707},
		{0xC8, 0xFFFF},
		{0xC9, 0xFF},
		{0xCA, 9},
		{0xCB, 10},
		{0xCC, 0x0B0C},
		{0xCE, 0x0D0E},
		{0xD0, 0x0F10},
		{0xD3, 0x11},
		{0xD4, 5},
		{0xD5, 2},
		{0xD6, {}},
	};
	// The plus turns the uint8_t into an int, which is printed as a number and not as a character.
	for (const auto &row : ROWS) EXPECT_EQ(TownGetVariable(row.variable, 0, t), row.value) << std::hex << +row.variable;

	_settings_game.economy.larger_towns = 0;
	EXPECT_EQ(TownGetVariable(0x40, 0, t), 2u) << "there are no cities";
}
