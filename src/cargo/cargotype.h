/**
 * What the cargo types are: their names, weights and pay.
 *
 * The slots are filled for the climate of a game, and add-ons may then change any of them. Invariant: `_cargo_mask` has
 * the bit of exactly the slots that hold a cargo: for (CargoID cargo : SetBits(_cargo_mask)) visits them.
 */
#pragma once

#include "base/bitmath_func.h"
#include "base/enum_type.h"
#include "base/money.h"
#include "base/strings_type.h"
#include "cargo/cargo_type.h"
#include "gfx/sprite_type.h"
#include "newgrf/addon_type.h"

/** What a town does with a delivery. */
enum TownEffect : uint8_t {
	TE_NONE,
	TE_PASSENGERS,
	TE_MAIL,
	TE_GOODS,
	TE_WATER, ///< towns in deserts need it to grow
	TE_FOOD,  ///< towns in deserts and on snow need it to grow
};

/** What vehicles ask of a cargo before they carry it. */
enum CargoClass : uint16_t {
	CC_NONE = 0x0000,
	CC_PASSENGERS = 0x0001,
	CC_MAIL = 0x0002,
	CC_EXPRESS = 0x0004,
	CC_ARMOURED = 0x0008,
	CC_BULK = 0x0010,
	CC_PIECE_GOODS = 0x0020,
	CC_LIQUID = 0x0040,
	CC_REFRIGERATED = 0x0080,
	CC_HAZARDOUS = 0x0100,
	CC_COVERED = 0x0200,
	CC_SPECIAL = 0x8000, ///< no real cargo, and hidden from lists
};
DECLARE_ENUM_AS_BIT_SET(CargoClass)

constexpr uint8_t INVALID_CARGO_BITNUM = 255;
/** An icon that the add-on's sprite group supplies. */
constexpr SpriteID CARGO_ICON_FROM_GROUP = 0xFFFF;

struct CargoSpec {
	uint8_t bitnum =
		INVALID_CARGO_BITNUM; ///< its number in add-ons without a table of their own; invalid in empty slots
	CargoLabel label = 0;
	uint8_t legend_colour = 0; ///< palette entry in graphs
	uint8_t rating_colour = 0; ///< palette entry in lists of stations
	uint8_t weight = 0;        ///< of a unit, in sixteenths of a tonne
	uint16_t initial_payment = 0;
	uint8_t transit_days[2] = {0, 0}; ///< ageing periods until pay begins to fall, and from then until it falls faster
	bool is_freight = false;          ///< weighs more with `vehicle.freight_trains`
	TownEffect town_effect = TE_NONE;
	int16_t town_growth_multiplier = 0;
	StringID name = 0;
	StringID name_single = 0;
	StringID units_volume = 0; ///< an amount in tonnes, litres, bags ...
	StringID quantifier = 0;   ///< an amount with the cargo's name
	StringID abbreviation = 0;
	SpriteID sprite = 0; ///< icon
	CargoClass classes = CC_NONE;
	FromAddon<> addon;
	Money current_payment = 0; ///< `initial_payment` after inflation

	bool IsValid() const { return this->bitnum != INVALID_CARGO_BITNUM; }
	CargoID Index() const { return static_cast<CargoID>(this - array); }
	SpriteID GetCargoIcon() const;

	static CargoSpec *Get(CargoID cargo) { return &array[cargo]; }

	static CargoSpec array[NUM_CARGO];
};

extern CargoTypes _cargo_mask;

/** Fills the slots anew with the cargos of a climate. */
void SetupCargoForClimate(uint8_t climate);
/** The first slot with this label, or INVALID_CARGO. */
CargoID GetCargoIDByLabel(CargoLabel label);
CargoID GetCargoIDByBitnum(uint8_t bitnum);

inline bool IsCargoInClass(CargoID cargo, CargoClass classes)
{
	return cargo < NUM_CARGO && (CargoSpec::Get(cargo)->classes & classes) != CC_NONE;
}
