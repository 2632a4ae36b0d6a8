/** What each climate carries. */
#include <gtest/gtest.h>

#include "cargo/cargotype.h"
#include "catalogue/sprites.h"
#include "catalogue/texts/cargo.h"
#include "settings/climate_type.h"

// Sets up the cargo slots of one climate after another and checks the slots themselves, the mask
// of those in use, the lookups by label and bit number, and the icons. The table and _cargo_mask
// are shared state, so a test begins with SetupCargoForClimate and reads the slots afterwards.
static constexpr CargoLabel GOLD = 0x474F4C44;

TEST(CargoTypes, EachClimateHasItsOwn)
{
	const struct {
		Climate climate;
		CargoTypes mask;
		CargoID cargo;
		StringID name;
		uint16_t payment;
	} cases[] = {
		{CLIMATE_TEMPERATE, 0x7FF, 3, TXT_CARGO_OIL, 4437},
		{CLIMATE_TEMPERATE, 0x7FF, 7, TXT_CARGO_WOOD, 5005},
		{CLIMATE_TEMPERATE, 0x7FF, 11, TXT_CARGO_NONE, 5688},
		{CLIMATE_ARCTIC, 0xEFF, 6, TXT_CARGO_WHEAT, 4778},
		{CLIMATE_ARCTIC, 0xEFF, 8, TXT_CARGO_NONE, 5120},
		{CLIMATE_TROPIC, 0xFFF, 3, TXT_CARGO_OIL, 4892},
		{CLIMATE_TROPIC, 0xFFF, 7, TXT_CARGO_WOOD, 7964},
		{CLIMATE_TOYLAND, 0xFFF, 11, TXT_CARGO_FIZZY_DRINKS, 6250},
	};
	for (const auto &c : cases) {
		SCOPED_TRACE(testing::Message() << "climate " << int{c.climate} << ", slot " << int{c.cargo});
		SetupCargoForClimate(c.climate);
		const CargoSpec *cs = CargoSpec::Get(c.cargo);
		EXPECT_EQ(_cargo_mask, c.mask);
		EXPECT_EQ(cs->name, c.name);
		EXPECT_EQ(cs->initial_payment, c.payment);
		// Mask and slots have to agree in both directions: 0xEFF leaves bit 8 clear, so slot 8
		// must not be valid in the arctic climate.
		for (CargoID cargo = 0; cargo < NUM_CARGO; cargo++) {
			EXPECT_EQ(CargoSpec::Get(cargo)->IsValid(), HasBit(_cargo_mask, cargo));
		}
	}
}

TEST(CargoTypes, AreFoundByLabelAndBit)
{
	SetupCargoForClimate(CLIMATE_ARCTIC);
	EXPECT_EQ(GetCargoIDByLabel(GOLD), 10);
	EXPECT_EQ(GetCargoIDByLabel(0), INVALID_CARGO); // empty slots have this label
	// A bit number isn't a slot: 12 is found in slot 11.
	EXPECT_EQ(GetCargoIDByBitnum(12), 11);
	EXPECT_EQ(GetCargoIDByBitnum(INVALID_CARGO_BITNUM), INVALID_CARGO);

	SetupCargoForClimate(CLIMATE_TEMPERATE);
	EXPECT_EQ(GetCargoIDByLabel(GOLD), INVALID_CARGO);
}

TEST(CargoTypes, AlwaysHaveAnIcon)
{
	SetupCargoForClimate(CLIMATE_TEMPERATE);
	CargoSpec *cs = CargoSpec::Get(CARGO_PASSENGERS);
	EXPECT_EQ(cs->GetCargoIcon(), SPR_CARGO_ICONS);
	for (SpriteID missing : {SpriteID{0}, CARGO_ICON_FROM_GROUP}) {
		cs->sprite = missing;
		EXPECT_EQ(cs->GetCargoIcon(), SPR_CARGO_ICONS + 5);
	}
	// cs points into the shared table, whose icon was overwritten, so the table is set up anew.
	SetupCargoForClimate(CLIMATE_TEMPERATE);
}
