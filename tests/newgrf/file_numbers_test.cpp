/** What an add-on's numbers mean in the game. */
#include "newgrf/file_numbers.h"

#include <gtest/gtest.h>

#include "cargo/cargotype.h"
#include "company/economy.h"
#include "gfx/sprite_type.h"
#include "newgrf/spritegroup.h"
#include "support/add_on_game.h"

namespace {

constexpr CargoID COAL = 1;
constexpr CargoID MAIL = 2;

} // namespace

TEST(AddOnNumbers, MeanCargosByTableOrBit)
{
	// The 0 in the middle is a gap, so number 1 means no cargo although the table has three
	// places.
	const std::vector<CargoLabel> table = {LettersToNumber("MAIL"), 0, LettersToNumber("COAL")};
	// In the last case an old file with a table gets two meanings: its pictures follow the table,
	// but in answers the number 0 stays 0.
	const struct {
		std::vector<CargoLabel> table;
		uint8_t version;
		uint8_t number;
		CargoID in_use;  ///< for pictures
		CargoID in_play; ///< for answers
	} cases[] = {
		{{}, 7, 2, MAIL, MAIL},
		{{}, 6, 40, INVALID_CARGO, INVALID_CARGO},
		{table, 7, 0, MAIL, MAIL},
		{table, 7, 2, COAL, COAL},
		{table, 7, 1, INVALID_CARGO, INVALID_CARGO},
		{table, 7, 3, INVALID_CARGO, INVALID_CARGO},
		{table, 6, 0, MAIL, 0},
	};
	const AddOnGame game;
	game.Use("add_on \"TEST\" \"Cargos\" \"\"");
	game.Load();
	GRFFile &file = *_grf_files[0];
	for (const auto &c : cases) {
		SCOPED_TRACE(testing::Message() << c.table.size() << " labels, version " << int{c.version});
		file.cargo_list = c.table;
		file.grf_version = c.version;
		MapCargos(file);
		EXPECT_EQ(TranslateCargo(GSF_TRAINS, c.number), c.in_use);
		EXPECT_EQ(GetCargoTranslation(c.number, &file), c.in_play);
		// The way back, from the game's cargo to the file's number. INVALID_CARGO can't be an
		// index, so then the number is compared with itself.
		EXPECT_EQ(c.in_use == INVALID_CARGO ? c.number : file.cargo_map[c.in_use], c.number);
	}
	EXPECT_EQ(TranslateCargo(GSF_STATIONS, 0xFE), CT_DEFAULT_NA);
	EXPECT_EQ(TranslateCargo(GSF_TRAINS, 0xFF), CT_PURCHASE);
}

TEST(AddOnNumbers, MeanPricesByTheirOldPlace)
{
	const AddOnGame game;
	game.Use("add_on \"TEST\" \"Prices\" \"\"");
	game.Load();
	constexpr Price BEFORE = static_cast<Price>(7);
	// Prices lie six bytes apart from 0x4B34: 0x4C96 is 354 further and means price 59, the last
	// one. Addresses before, behind or between them leave the price as it was, while 0 takes it
	// away.
	const struct {
		uint32_t address;
		int price;
	} cases[] = {{0, INVALID_PRICE}, {0x4B34, 0}, {0x4B3A, 1}, {0x4C96, 59}, {0x4C9C, BEFORE}, {0x4B35, BEFORE},
		{0x4B2E, BEFORE}};
	for (const auto &c : cases) {
		Price price = BEFORE;
		ConvertKZOBasePrice(c.address, "Test", &price);
		EXPECT_EQ(price, c.price) << c.address;
	}
}
