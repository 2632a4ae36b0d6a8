/** The cargos of each climate. */
#include "cargo/cargotype.h"

#include <algorithm>
#include <iterator>

#include "base/bitmath_func.h"
#include "catalogue/sprites.h"
#include "catalogue/texts/cargo.h"
#include "catalogue/texts/unit.h"
#include "newgrf/infrastructure.h"
#include "settings/climate_type.h"
#include "text/names.h"
#include "window/window_func.h"

// Keeps the table of default cargos and copies twelve of its rows into the cargo slots when a
// game's climate is set up. `SetupCargoForClimate` empties the slots, fills the first ones through
// `GetDefaultCargo`, and builds `_cargo_mask` along the way. The lookups by label and by bit
// number then search the slots, not the table, so they see what the slots hold at that moment.
// Icons and unit texts are likewise read from the slots.
CargoSpec CargoSpec::array[NUM_CARGO];
CargoTypes _cargo_mask;

namespace {

/** The pictures from SPR_CARGO_ICONS on; some cargos share one. */
enum CargoIcon : SpriteID {
	ICON_PASSENGERS = SPR_CARGO_ICONS,
	// Each picture is one sprite after the one before, so ICON_OIL is SPR_CARGO_ICONS + 3. The
	// order must match the sprites, and a name put in the middle shifts the later ones.
	ICON_COAL,
	ICON_MAIL,
	ICON_OIL,
	ICON_LIVESTOCK,
	ICON_GOODS,
	ICON_GRAIN,
	ICON_WOOD,
	ICON_IRON_ORE,
	ICON_STEEL,
	ICON_VALUABLES,
	ICON_FRUIT,
	ICON_COPPER_ORE,
	ICON_WATER,
	ICON_DIAMONDS,
	ICON_FOOD,
	ICON_PAPER,
	ICON_RUBBER,
	ICON_SWEETS,
	ICON_SUGAR,
	ICON_TOYS,
	ICON_CANDYFLOSS,
	ICON_FIZZY_DRINKS,
	ICON_TOFFEE,
	ICON_BUBBLES,
	ICON_PLASTIC,
	ICON_BATTERIES,
	ICON_NONE = SPR_FONT_NORMAL, ///< a blank
};

} // namespace

// The first macro argument is pasted into five text names, so a new row needs all of these texts.
// Members not listed, such as `current_payment` and `town_growth_multiplier`, keep their defaults.
static constexpr CargoSpec _default_cargo[] = {
#define CARGO(cargo, letters, bit, colour, unit_weight, pay, days1, days2, freight, effect, unit, icon, classes_)      \
	{                                                                                                                  \
		.bitnum = bit,                                                                                                 \
		.label = LettersToNumber(letters),                                                                             \
		.legend_colour = colour,                                                                                       \
		.rating_colour = colour,                                                                                       \
		.weight = unit_weight,                                                                                         \
		.initial_payment = pay,                                                                                        \
		.transit_days = {days1, days2},                                                                                \
		.is_freight = freight,                                                                                         \
		.town_effect = effect,                                                                                         \
		.name = TXT_CARGO_##cargo,                                                                                     \
		.name_single = TXT_CARGO_##cargo##_SINGLE,                                                                     \
		.units_volume = TXT_UNIT_WORD_##unit,                                                                          \
		.quantifier = TXT_CARGO_##cargo##_AMOUNT,                                                                      \
		.abbreviation = TXT_CARGO_##cargo##_SHORT,                                                                     \
		.sprite = ICON_##icon,                                                                                         \
		.classes = classes_,                                                                                           \
	},
#include "cargo/cargo_table.inc"
};

static constexpr size_t NUM_CLIMATE_CARGOS = 12;

/* Rows that no label leads to, since an earlier row has the same. */
static constexpr uint32_t TROPIC_OIL = 4;
// These are positions in cargo_table.inc: a row inserted before one of them means that its number
// must change too.
static constexpr uint32_t TROPIC_WOOD = 11;
static constexpr uint32_t NO_CARGO_1 = 33;
static constexpr uint32_t NO_CARGO_2 = 34;

// Turns the bare letters into a string, so a short name needs its underscore to fill four letters,
// as in OIL_.
#define L(letters) LettersToNumber(#letters)
/** What each climate's first slots hold: a row of the table above, or the label of one. */
static constexpr uint32_t _default_climate_cargo[CLIMATE_END][NUM_CLIMATE_CARGOS] = {
	{L(PASS), L(COAL), L(MAIL), L(OIL_), L(LVST), L(GOOD), L(GRAI), L(WOOD), L(IORE), L(STEL), L(VALU), NO_CARGO_1},
	{L(PASS), L(COAL), L(MAIL), L(OIL_), L(LVST), L(GOOD), L(WHEA), L(WOOD), NO_CARGO_2, L(PAPR), L(GOLD), L(FOOD)},
	{L(PASS), L(RUBR), L(MAIL), TROPIC_OIL, L(FRUT), L(GOOD), L(MAIZ), TROPIC_WOOD, L(CORE), L(WATR), L(DIAM), L(FOOD)},
	{L(PASS), L(SUGR), L(MAIL), L(TOYS), L(BATT), L(SWET), L(TOFF), L(COLA), L(CTCD), L(BUBL), L(PLST), L(FZDR)},
};
#undef L

static const CargoSpec &GetDefaultCargo(uint32_t row_or_label)
{
	// Row numbers and labels share one type; four packed letters make a number far above the
	// table's size, so the two can't be confused.
	if (row_or_label < std::size(_default_cargo)) return _default_cargo[row_or_label];
	// Takes the first row with the label. L(OIL_) therefore yields the earlier oil row, and
	// TROPIC_OIL gets row 4 by the test above. A label passed here must be in the table.
	return *std::ranges::find(_default_cargo, row_or_label, &CargoSpec::label);
}

void SetupCargoForClimate(uint8_t climate)
{
	// Clears the slots past the twelfth too, and undoes what add-ons changed in the previous game.
	std::ranges::fill(CargoSpec::array, CargoSpec());
	_cargo_mask = 0;
	for (CargoID cargo = 0; cargo < NUM_CLIMATE_CARGOS; cargo++) {
		CargoSpec &spec = CargoSpec::array[cargo];
		spec = GetDefaultCargo(_default_climate_cargo[climate][cargo]);
		// A row without a valid bit number leaves its bit clear, which keeps the mask in step with
		// the slots.
		if (spec.IsValid()) SetBit(_cargo_mask, cargo);
	}
	DeleteWindowById(WCL_PAYMENT_RATES, 0); // it has a button for each cargo
}

template <class T>
static CargoID FindCargo(T CargoSpec::*field, T value)
{
	// Empty slots must be skipped: they have label 0 and bit number 255, and a search for these
	// values would otherwise find one.
	const auto found = std::ranges::find_if(
		CargoSpec::array, [=](const CargoSpec &spec) { return spec.IsValid() && spec.*field == value; });
	return found == std::end(CargoSpec::array) ? INVALID_CARGO : found->Index();
}

CargoID GetCargoIDByLabel(CargoLabel label) { return FindCargo(&CargoSpec::label, label); }

CargoID GetCargoIDByBitnum(uint8_t bitnum) { return FindCargo(&CargoSpec::bitnum, bitnum); }

SpriteID CargoSpec::GetCargoIcon() const
{
	const SpriteID icon = this->sprite == CARGO_ICON_FROM_GROUP ? GetCustomCargoSprite(this) : this->sprite;
	// A sprite of 0, whether from the slot or from the add-on's group, falls back to the goods
	// picture.
	return icon != 0 ? icon : ICON_GOODS;
}

CargoTexts GetCargoTexts(uint8_t cargo)
{
	if (cargo >= NUM_CARGO) return {};
	return {CargoSpec::Get(cargo)->units_volume, CargoSpec::Get(cargo)->quantifier};
}
