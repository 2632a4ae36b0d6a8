/**
 * The built-in types of houses, and the table of all types.
 *
 * How they look is told in `assets/houses.txt`. Types for the land above the snow line follow those for the land below.
 */
#include "catalogue/texts/house.h"
#include "company/economy.h"
#include "newgrf/override.h"
#include "town/house.h"

// Holds every type of house, for HouseSpec::Get to look up by number. ResetHouses fills it:
// MakeSpec turns each row of _original_house_specs into a HouseSpec, and the places from
// NEW_HOUSE_OFFSET on become empty ones. The number of a type is the place of its row, and the
// pictures are chosen by the same number, so a row that is moved or inserted changes the look of
// all behind it. The rows of one building must also stay together, north tile first, because
// GetHouseNorthPart finds its way by counting back.
HouseSpec _house_specs[NUM_HOUSES];

namespace {

/* Where a type is built. */
constexpr uint32_t T = HZ_TEMPERATE;
// A row with A but not SNOW is for land below the snow line only. Types 9, 10, 17, 32 and 36 have
// no twin for the snow, so they aren't built above it.
constexpr uint32_t A = HZ_ARCTIC_BELOW_SNOW;
// Land exactly at the snow line counts as above it. Apart from this climate, a row for the snow
// repeats its twin, so a change to one belongs in the other too. The twin is the row before, or
// two rows before for the buildings of two tiles: 68 goes with 66, and 76 with 74.
constexpr uint32_t SNOW = HZ_ARCTIC_ABOVE_SNOW;
// Can share a row with T and A, as in type 50, since a tile has one climate and the row needs to
// contain just that.
constexpr uint32_t S = HZ_TROPIC;
// Shares no row with another climate: types 91 to 109 are its own, where 100 is the second half of
// 99.
constexpr uint32_t Y = HZ_TOYLAND;

// Also stands in rows that take none of it: a church accepts {2, 0, 0}, so its third cargo counts
// for nothing.
constexpr CargoID GOODS = CARGO_GOODS;
// The third cargo of some rows in the other climates; the rows with T all have GOODS.
constexpr CargoID FOOD = CARGO_FOOD;

/** What the built-in types differ in. */
struct OriginalHouse {
	// Doesn't identify a type, since many rows share a name. The further parts of a building
	// repeat the name of the first, because each tile has a type of its own.
	StringID name;
	// The first year in which the type is built; 0 sets no beginning. Types 14 to 16 can be built
	// from 1930 on, not in 1929.
	Year min_year;
	// The last year, itself included: types 14 to 16 are still built in 1960 but not in 1961.
	// MAX_YEAR sets no end. IsWanted asks for both years when a new house is chosen.
	Year max_year;
	// The people of the whole building, given in the row of its north tile; the further parts must
	// have 0. BuildHouse and ClearTownHouse count the north tile's number once, but
	// MakeSingleHouseBigger adds the number of each tile that is completed. The hotel 7 has 140
	// and its other half 0, so both ways give 140. The field ends at 255, and the largest
	// buildings here have 250.
	uint8_t population;
	// Unlike the people, this is mostly repeated in the further parts: both halves of the hotel 7
	// have 22. Type 100 is the exception, with 0 beside the 9 of its north tile.
	uint8_t mail;
	// A share of the base price in 256ths, so 128 would be half of it. The dearest rows have 250,
	// a little less than the full price. Further parts repeat the number of the first.
	uint8_t removal_cost;
	// Needs 16 bits: the stadiums and the shopping centre have 300, more than a byte holds.
	uint16_t rating;
	// In eighths, so {8, 3, 4} means a whole unit of passengers, three eighths of mail and half a
	// unit of the third cargo. A tile may accept more than a whole unit, like the 10 of type 4.
	// The order must be that of accepts_cargo in MakeSpec.
	uint8_t acceptance[HOUSE_NUM_CARGOS]; ///< of passengers, mail and the third cargo
	// The only cargo that differs between the rows; MakeSpec puts passengers and mail in front of
	// it for every type.
	CargoID third_cargo;
	// Each north tile has exactly one size, and the further parts have BUILDING_NONE, by which
	// GetHouseNorthPart tells them apart. No row asks for flat land, so all these types may stand
	// on slopes that aren't steep. Types 20 and 32 are both marked as stadiums, so a town that has
	// one of them doesn't get the other.
	uint32_t flags;
	// The leftmost digit is the centre, bit 4, and the last one is the edge, bit 0. The zones need
	// not be neighbours: 0b10100 of the hotel 7 means the centre and zone 2, but not zone 3
	// between them. Further parts have 0, which keeps them out of the hat, even type 88, whose row
	// names a climate.
	uint32_t zones; ///< from the centre to the edge
	// Joined with the zones into one number, in which HouseHat looks for both the climate and the
	// zone of a tile. Type 50 has 0x2000, 0x4000 and 0x18, together 0x6018. A tropic tile in zone
	// 3 asks for 0x4008, which is contained; in zone 2 it asks for 0x4004, and the type is passed
	// over.
	uint32_t climates;
};

/* clang-format off */
constexpr OriginalHouse _original_house_specs[NEW_HOUSE_OFFSET] = {
	// name                      from       to  pop. mail cost rating acceptance third  size and flags                    zones    climates
	{TXT_HOUSE_OFFICE_TOWER,       1963, MAX_YEAR, 187, 70, 150, 140,  {8, 3, 4}, GOODS, BUILDING_1X1,                     0b10000, T}, // 0
	{TXT_HOUSE_OFFICE_BUILDING,    1957, MAX_YEAR,  85, 55, 140, 130,  {8, 3, 4}, GOODS, BUILDING_1X1,                     0b11000, T},
	{TXT_HOUSE_LOW_FLATS,          1968, MAX_YEAR,  40, 20, 100,  90,  {8, 3, 1}, GOODS, BUILDING_1X1,                     0b01110, T},
	{TXT_HOUSE_CHURCH,                0, MAX_YEAR,   5,  2,  90, 230,  {2, 0, 0}, GOODS, BUILDING_1X1 | BUILDING_CHURCH,   0b01111, T},
	{TXT_HOUSE_LIFT_TOWER,         1975, MAX_YEAR, 220, 85, 160, 160, {10, 4, 6}, GOODS, BUILDING_1X1 | BUILDING_ANIMATED, 0b10000, T | A | S},
	{TXT_HOUSE_LIFT_TOWER,         1975, MAX_YEAR, 220, 85, 160, 160, {10, 4, 6}, GOODS, BUILDING_1X1 | BUILDING_ANIMATED, 0b10000, SNOW},
	{TXT_HOUSE_TERRACED_HOUSES,       0, MAX_YEAR,  30, 12,  80,  80,  {4, 1, 0}, GOODS, BUILDING_1X1,                     0b01111, T},
	{TXT_HOUSE_HOTEL,              1959, MAX_YEAR, 140, 22, 180, 150,  {6, 1, 2}, GOODS, BUILDING_1X2,                     0b10100, T},
	{TXT_HOUSE_HOTEL,              1959, MAX_YEAR,   0, 22, 180, 150,  {6, 1, 2}, GOODS, BUILDING_NONE,                    0,       0},
	{TXT_HOUSE_STATUE,             1945, MAX_YEAR,   0,  0,  65,  40,  {2, 0, 0}, GOODS, BUILDING_1X1,                     0b11000, T | A | S},
	{TXT_HOUSE_FOUNTAIN,           1945, MAX_YEAR,   0,  0,  65,  40,  {2, 0, 0}, GOODS, BUILDING_1X1,                     0b10000, T | A | S}, // 10
	{TXT_HOUSE_PARK,                  0, MAX_YEAR,   0,  0,  60,  75,  {2, 0, 0}, GOODS, BUILDING_1X1,                     0b00100, T},
	{TXT_HOUSE_PARK,               1935, MAX_YEAR,   0,  0,  60,  75,  {2, 0, 0}, GOODS, BUILDING_1X1,                     0b01000, T},
	{TXT_HOUSE_BUSINESS_CENTRE,    1951, MAX_YEAR, 150, 65, 130, 110,  {8, 2, 4}, GOODS, BUILDING_1X1,                     0b11000, T},
	{TXT_HOUSE_SHOPS_WITH_OFFICES, 1930,     1960,  95, 48, 110, 100,  {6, 2, 3}, GOODS, BUILDING_1X1,                     0b11100, T},
	{TXT_HOUSE_SHOPS_WITH_OFFICES, 1930,     1960,  95, 48, 105, 100,  {6, 2, 3}, GOODS, BUILDING_1X1,                     0b11100, T},
	{TXT_HOUSE_SHOPS_WITH_OFFICES, 1930,     1960,  95, 48, 107, 100,  {6, 2, 3}, GOODS, BUILDING_1X1,                     0b11100, T},
	{TXT_HOUSE_NEW_OFFICES,        1977, MAX_YEAR, 130, 50, 200, 150, {10, 3, 6}, GOODS, BUILDING_1X1,                     0b10000, T | A | S},
	{TXT_HOUSE_WAREHOUSE,          1983, MAX_YEAR,   6, 10, 145, 110,  {6, 3, 8}, GOODS, BUILDING_1X1,                     0b10000, T},
	{TXT_HOUSE_COUNCIL_OFFICES,    1985, MAX_YEAR, 110, 55, 155, 110,  {6, 2, 6}, GOODS, BUILDING_1X1,                     0b10000, T},
	{TXT_HOUSE_STADIUM,               0, MAX_YEAR,  65,  5, 250, 300,  {4, 0, 0}, GOODS, BUILDING_2X2 | BUILDING_STADIUM,  0b01111, T}, // 20
	{TXT_HOUSE_STADIUM,               0, MAX_YEAR,   0,  5, 250, 300,  {4, 0, 0}, GOODS, BUILDING_NONE,                    0,       0},
	{TXT_HOUSE_STADIUM,               0, MAX_YEAR,   0,  5, 250, 300,  {4, 0, 0}, GOODS, BUILDING_NONE,                    0,       0},
	{TXT_HOUSE_STADIUM,               0, MAX_YEAR,   0,  5, 250, 300,  {4, 0, 0}, GOODS, BUILDING_NONE,                    0,       0},
	{TXT_HOUSE_AGED_HOUSES,           0,     1951,  15,  6,  70,  75,  {3, 1, 0}, GOODS, BUILDING_1X1,                     0b00011, T},
	{TXT_HOUSE_COTTAGES,              0,     1952,  12,  7,  75,  75,  {3, 1, 0}, GOODS, BUILDING_1X1,                     0b00001, T},
	{TXT_HOUSE_FAMILY_HOUSES,      1931, MAX_YEAR,  13,  8,  71,  75,  {3, 1, 0}, GOODS, BUILDING_1X1,                     0b01111, T},
	{TXT_HOUSE_FLATS,              1935, MAX_YEAR, 100, 35, 135, 100,  {7, 2, 2}, GOODS, BUILDING_1X1,                     0b11100, T},
	{TXT_HOUSE_HIGH_FLATS,         1963, MAX_YEAR, 170, 50, 145, 170,  {8, 3, 3}, GOODS, BUILDING_1X1,                     0b11100, T},
	{TXT_HOUSE_LODGING_HOUSE,         0,     1955, 100, 40, 132, 135,  {6, 2, 3}, GOODS, BUILDING_1X1,                     0b11100, T},
	{TXT_HOUSE_RESIDENTIAL_TOWER,  1973, MAX_YEAR, 180, 64, 155, 180,  {8, 3, 3}, GOODS, BUILDING_1X1,                     0b10100, T | S}, // 30
	{TXT_HOUSE_THEATRE,               0, MAX_YEAR,  35, 23, 220, 230,  {8, 2, 2}, GOODS, BUILDING_1X1,                     0b11000, T},
	{TXT_HOUSE_NEW_STADIUM,        1958, MAX_YEAR,  65,  5, 250, 300,  {4, 0, 0}, GOODS, BUILDING_2X2 | BUILDING_STADIUM,  0b01111, T | A | S},
	{TXT_HOUSE_NEW_STADIUM,        1958, MAX_YEAR,   0,  5, 250, 300,  {4, 0, 0}, GOODS, BUILDING_NONE,                    0,       0},
	{TXT_HOUSE_NEW_STADIUM,        1958, MAX_YEAR,   0,  5, 250, 300,  {4, 0, 0}, GOODS, BUILDING_NONE,                    0,       0},
	{TXT_HOUSE_NEW_STADIUM,        1958, MAX_YEAR,   0,  5, 250, 300,  {4, 0, 0}, GOODS, BUILDING_NONE,                    0,       0},
	{TXT_HOUSE_GLASS_OFFICES,      2000, MAX_YEAR, 140, 65, 170, 250,  {8, 3, 2}, GOODS, BUILDING_1X1,                     0b11000, T | A | S},
	{TXT_HOUSE_SMALL_HOUSE,           0,     1960,  15,  6,  70,  75,  {3, 1, 1}, FOOD,  BUILDING_1X1,                     0b00011, A},
	{TXT_HOUSE_SMALL_HOUSE,           0,     1960,  15,  6,  70,  75,  {3, 1, 1}, FOOD,  BUILDING_1X1,                     0b00011, SNOW},
	{TXT_HOUSE_CINEMA,             1945, MAX_YEAR,  35, 23, 210, 230,  {8, 2, 2}, GOODS, BUILDING_1X1,                     0b11100, T},
	{TXT_HOUSE_SHOPPING_CENTRE,    1983, MAX_YEAR, 180,  5, 250, 300,  {8, 2, 3}, GOODS, BUILDING_2X2,                     0b11110, T}, // 40
	{TXT_HOUSE_SHOPPING_CENTRE,    1983, MAX_YEAR,   0,  5, 250, 300,  {8, 2, 3}, GOODS, BUILDING_NONE,                    0,       0},
	{TXT_HOUSE_SHOPPING_CENTRE,    1983, MAX_YEAR,   0,  5, 250, 300,  {8, 2, 3}, GOODS, BUILDING_NONE,                    0,       0},
	{TXT_HOUSE_SHOPPING_CENTRE,    1983, MAX_YEAR,   0,  5, 250, 300,  {8, 2, 3}, GOODS, BUILDING_NONE,                    0,       0},
	{TXT_HOUSE_FLATS,                 0, MAX_YEAR,  80, 20, 100,  90,  {5, 2, 2}, FOOD,  BUILDING_1X1,                     0b11100, A},
	{TXT_HOUSE_FLATS,                 0, MAX_YEAR,  80, 20, 100,  90,  {5, 2, 2}, FOOD,  BUILDING_1X1,                     0b11100, SNOW},
	{TXT_HOUSE_SMALL_HOUSE,           0, MAX_YEAR,  16,  6,  70,  70,  {3, 1, 2}, FOOD,  BUILDING_1X1,                     0b01111, A},
	{TXT_HOUSE_SMALL_HOUSE,           0, MAX_YEAR,  16,  6,  70,  70,  {3, 1, 2}, FOOD,  BUILDING_1X1,                     0b01111, SNOW},
	{TXT_HOUSE_SMALL_HOUSE,           0,     1963,  14,  6,  80,  70,  {3, 1, 2}, FOOD,  BUILDING_1X1,                     0b00111, A},
	{TXT_HOUSE_SMALL_HOUSE,           0,     1963,  14,  6,  80,  70,  {3, 1, 2}, FOOD,  BUILDING_1X1,                     0b00111, SNOW},
	{TXT_HOUSE_OFFICE_TOWER,       1966, MAX_YEAR, 135, 60, 150, 120,  {8, 3, 4}, GOODS, BUILDING_1X1,                     0b11000, A | S}, // 50
	{TXT_HOUSE_OFFICE_TOWER,       1966, MAX_YEAR, 135, 60, 150, 120,  {8, 3, 4}, GOODS, BUILDING_1X1,                     0b11000, SNOW},
	{TXT_HOUSE_OFFICE_TOWER,       1970, MAX_YEAR, 170, 70, 170, 130,  {9, 3, 4}, GOODS, BUILDING_1X1,                     0b11000, A},
	{TXT_HOUSE_OFFICE_TOWER,       1970, MAX_YEAR, 170, 70, 170, 130,  {9, 3, 4}, GOODS, BUILDING_1X1,                     0b11000, SNOW},
	{TXT_HOUSE_OFFICE_TOWER,       1974, MAX_YEAR, 210, 80, 200, 140, {10, 3, 5}, GOODS, BUILDING_1X1,                     0b11000, A | S},
	{TXT_HOUSE_OFFICE_TOWER,       1974, MAX_YEAR, 210, 80, 200, 140, {10, 3, 5}, GOODS, BUILDING_1X1,                     0b11000, SNOW},
	{TXT_HOUSE_SMALL_HOUSE,           0, MAX_YEAR,  10,  5,  60,  60,  {2, 1, 1}, FOOD,  BUILDING_1X1,                     0b00001, A},
	{TXT_HOUSE_SMALL_HOUSE,           0, MAX_YEAR,  10,  5,  60,  60,  {2, 1, 1}, FOOD,  BUILDING_1X1,                     0b00001, SNOW},
	{TXT_HOUSE_SHOPS_WITH_OFFICES,    0, MAX_YEAR,  25, 20, 100,  80,  {3, 1, 1}, FOOD,  BUILDING_1X1,                     0b11110, A},
	{TXT_HOUSE_SHOPS_WITH_OFFICES,    0, MAX_YEAR,  25, 20, 100,  80,  {3, 1, 1}, FOOD,  BUILDING_1X1,                     0b11110, SNOW},
	{TXT_HOUSE_CHURCH,                0, MAX_YEAR,   6,  2,  85, 230,  {2, 0, 0}, GOODS, BUILDING_1X1 | BUILDING_CHURCH,   0b01111, A}, // 60
	{TXT_HOUSE_CHURCH,                0, MAX_YEAR,   6,  2,  85, 230,  {2, 0, 0}, GOODS, BUILDING_1X1 | BUILDING_CHURCH,   0b01111, SNOW},
	{TXT_HOUSE_SMALL_HOUSE,           0, MAX_YEAR,  17,  7,  80,  80,  {3, 1, 1}, FOOD,  BUILDING_1X1,                     0b00111, A},
	{TXT_HOUSE_SMALL_HOUSE,           0, MAX_YEAR,  17,  7,  80,  80,  {3, 1, 1}, FOOD,  BUILDING_1X1,                     0b00111, SNOW},
	{TXT_HOUSE_SHOPS_WITH_OFFICES,    0,     1960,  90, 45, 140, 110,  {6, 2, 3}, GOODS, BUILDING_1X1,                     0b11100, A},
	{TXT_HOUSE_SHOPS_WITH_OFFICES,    0,     1960,  90, 45, 140, 110,  {6, 2, 3}, GOODS, BUILDING_1X1,                     0b11100, SNOW},
	{TXT_HOUSE_HOTEL,              1972, MAX_YEAR, 140, 25, 160, 160,  {6, 1, 3}, FOOD,  BUILDING_1X2,                     0b11100, A},
	{TXT_HOUSE_HOTEL,              1972, MAX_YEAR,   0, 25, 160, 160,  {6, 1, 2}, GOODS, BUILDING_NONE,                    0,       0},
	{TXT_HOUSE_HOTEL,              1972, MAX_YEAR, 140, 25, 160, 160,  {6, 1, 3}, FOOD,  BUILDING_1X2,                     0b11100, SNOW},
	{TXT_HOUSE_HOTEL,              1972, MAX_YEAR,   0, 25, 160, 160,  {6, 1, 2}, GOODS, BUILDING_NONE,                    0,       0},
	{TXT_HOUSE_SHOPS_WITH_OFFICES, 1963, MAX_YEAR, 105, 50, 130, 105,  {7, 2, 3}, GOODS, BUILDING_1X1,                     0b11100, A | S}, // 70
	{TXT_HOUSE_SHOPS_WITH_OFFICES, 1963, MAX_YEAR, 105, 50, 130, 105,  {7, 2, 3}, GOODS, BUILDING_1X1,                     0b11100, SNOW},
	{TXT_HOUSE_OFFICE_TOWER,       1978, MAX_YEAR, 190, 75, 190, 135,  {9, 3, 4}, GOODS, BUILDING_1X1,                     0b11000, A},
	{TXT_HOUSE_OFFICE_TOWER,       1978, MAX_YEAR, 190, 75, 190, 135,  {9, 3, 4}, GOODS, BUILDING_1X1,                     0b11000, SNOW},
	{TXT_HOUSE_OFFICE_TOWER,       1967, MAX_YEAR, 250, 60, 140, 200,  {7, 2, 2}, GOODS, BUILDING_2X1,                     0b11100, A},
	{TXT_HOUSE_OFFICE_TOWER,       1967, MAX_YEAR,   0, 60, 140, 200,  {7, 2, 2}, GOODS, BUILDING_NONE,                    0,       0},
	{TXT_HOUSE_OFFICE_TOWER,       1967, MAX_YEAR, 250, 60, 140, 200,  {7, 2, 2}, GOODS, BUILDING_2X1,                     0b11100, SNOW},
	{TXT_HOUSE_OFFICE_TOWER,       1967, MAX_YEAR,   0, 60, 140, 200,  {7, 2, 2}, GOODS, BUILDING_NONE,                    0,       0},
	{TXT_HOUSE_SMALL_HOUSE,           0, MAX_YEAR,  16,  6,  80,  80,  {3, 1, 2}, FOOD,  BUILDING_1X1,                     0b11110, S},
	{TXT_HOUSE_SMALL_HOUSE,           0, MAX_YEAR,  16,  6,  80,  80,  {3, 1, 2}, FOOD,  BUILDING_1X1,                     0b11110, S},
	{TXT_HOUSE_SMALL_HOUSE,           0, MAX_YEAR,  16,  5,  80,  80,  {3, 1, 2}, FOOD,  BUILDING_1X1,                     0b11110, S}, // 80
	{TXT_HOUSE_SMALL_HOUSE,           0, MAX_YEAR,   7,  4,  30,  30,  {3, 1, 1}, FOOD,  BUILDING_1X1,                     0b00001, S},
	{TXT_HOUSE_FLATS,                 0, MAX_YEAR,  45, 15, 130,  95,  {6, 2, 1}, GOODS, BUILDING_1X1,                     0b11100, S},
	{TXT_HOUSE_CHURCH,                0, MAX_YEAR,   8,  3,  90, 200,  {2, 0, 0}, GOODS, BUILDING_1X1 | BUILDING_CHURCH,   0b01110, S},
	{TXT_HOUSE_SMALL_HOUSE,           0, MAX_YEAR,  18,  7,  80,  80,  {3, 1, 2}, FOOD,  BUILDING_1X1,                     0b11110, S},
	{TXT_HOUSE_FLATS,              1973, MAX_YEAR,  90, 24, 110,  95,  {6, 2, 1}, GOODS, BUILDING_1X1,                     0b11100, S},
	{TXT_HOUSE_FLATS,              1962, MAX_YEAR, 120, 25, 120,  95,  {6, 2, 1}, GOODS, BUILDING_1X1,                     0b11100, S},
	{TXT_HOUSE_OFFICE_TOWER,       1984, MAX_YEAR, 250, 80, 190, 140,  {8, 3, 4}, GOODS, BUILDING_2X1,                     0b11000, S},
	{TXT_HOUSE_OFFICE_TOWER,       1984, MAX_YEAR,   0, 80, 190, 140,  {8, 3, 4}, GOODS, BUILDING_NONE,                    0,       S},
	{TXT_HOUSE_FLATS,                 0, MAX_YEAR,  80, 23, 110,  95,  {6, 2, 1}, GOODS, BUILDING_1X1,                     0b11100, S},
	{TXT_HOUSE_OFFICE_TOWER,       1993, MAX_YEAR, 180, 90, 180, 150,  {8, 3, 4}, GOODS, BUILDING_1X1,                     0b11100, S}, // 90
	{TXT_HOUSE_CHURCH,                0, MAX_YEAR,   8,  3,  90, 200,  {2, 0, 0}, GOODS, BUILDING_1X1 | BUILDING_CHURCH,   0b11111, Y},
	{TXT_HOUSE_SMALL_HOUSE,           0, MAX_YEAR,  18,  5,  90,  90,  {6, 2, 2}, GOODS, BUILDING_1X1,                     0b11111, Y},
	{TXT_HOUSE_SMALL_HOUSE,           0, MAX_YEAR,   7,  3,  70,  50,  {3, 1, 1}, GOODS, BUILDING_1X1,                     0b00011, Y},
	{TXT_HOUSE_SMALL_HOUSE,           0, MAX_YEAR,  15,  6,  80,  75,  {3, 1, 2}, GOODS, BUILDING_1X1,                     0b01111, Y},
	{TXT_HOUSE_SMALL_HOUSE,           0, MAX_YEAR,  17,  6,  80,  75,  {3, 1, 2}, GOODS, BUILDING_1X1,                     0b01111, Y},
	{TXT_HOUSE_SMALL_HOUSE,           0, MAX_YEAR,  19,  6,  80,  75,  {3, 1, 2}, GOODS, BUILDING_1X1,                     0b01111, Y},
	{TXT_HOUSE_SMALL_HOUSE,           0, MAX_YEAR,  21,  6,  80,  75,  {3, 1, 2}, GOODS, BUILDING_1X1,                     0b01111, Y},
	{TXT_HOUSE_OFFICE_TOWER,          0, MAX_YEAR,  75, 20, 160, 130,  {8, 4, 2}, GOODS, BUILDING_1X1,                     0b11100, Y},
	{TXT_HOUSE_SMALL_HOUSE,           0, MAX_YEAR,  35,  9,  90,  80,  {4, 1, 2}, GOODS, BUILDING_1X2,                     0b11111, Y},
	{TXT_HOUSE_SMALL_HOUSE,           0, MAX_YEAR,   0,  0,  90,  80,  {4, 1, 2}, GOODS, BUILDING_NONE,                    0,       0}, // 100
	{TXT_HOUSE_OFFICE_TOWER,          0, MAX_YEAR,  85, 18, 150, 130,  {8, 4, 2}, GOODS, BUILDING_1X1,                     0b11100, Y},
	{TXT_HOUSE_TOY_HUT,               0, MAX_YEAR,  11,  3,  60,  45,  {3, 1, 1}, GOODS, BUILDING_1X1,                     0b00001, Y},
	{TXT_HOUSE_TOY_BLOCK_HUT,         0, MAX_YEAR,  10,  3,  60,  45,  {3, 1, 1}, GOODS, BUILDING_1X1,                     0b00001, Y},
	{TXT_HOUSE_SHOPS_WITH_OFFICES,    0, MAX_YEAR,  67, 22, 140, 130,  {8, 4, 4}, FOOD,  BUILDING_1X1,                     0b11100, Y},
	{TXT_HOUSE_SHOPS_WITH_OFFICES,    0, MAX_YEAR,  86, 23, 145, 130,  {8, 4, 4}, FOOD,  BUILDING_1X1,                     0b11100, Y},
	{TXT_HOUSE_OFFICE_TOWER,          0, MAX_YEAR,  95, 28, 165, 130,  {8, 4, 2}, GOODS, BUILDING_1X1,                     0b11100, Y},
	{TXT_HOUSE_STATUE,                0, MAX_YEAR,  30, 10,  90,  70,  {4, 1, 2}, GOODS, BUILDING_1X1,                     0b11100, Y},
	{TXT_HOUSE_TOY_HOUSE,             0, MAX_YEAR,  25,  8,  75,  65,  {3, 1, 2}, GOODS, BUILDING_1X1,                     0b11111, Y},
	{TXT_HOUSE_TOY_CAFE,              0, MAX_YEAR,  18,  7,  85,  95,  {3, 2, 4}, FOOD,  BUILDING_1X1,                     0b11111, Y},
};
/* clang-format on */

HouseSpec MakeSpec(const OriginalHouse &house)
{
	// The same for every built-in type, so they are equally likely among themselves. The value
	// counts beside add-ons: a type of theirs with 32 is drawn twice as often as one of these.
	// Without add-on houses the hat gives each type a weight of 1 instead.
	constexpr uint8_t USUAL_PROBABILITY = 16;
	constexpr uint8_t USUAL_ANIMATION_SPEED = 2;
	// The fields must be named in the order in which HouseSpec declares them. Those left out keep
	// their defaults, and some of these matter: override_type stays INVALID_HOUSE_ID, without
	// which the hat would skip the type, and class_id stays 0, so that the type is counted by its
	// own number and not by a class.
	return {
		.min_year = house.min_year,
		.max_year = house.max_year,
		.population = house.population,
		.removal_cost = house.removal_cost,
		.building_name = house.name,
		.remove_rating_decrease = house.rating,
		.mail_generation = house.mail,
		.cargo_acceptance = {house.acceptance[0], house.acceptance[1], house.acceptance[2]},
		.accepts_cargo = {CARGO_PASSENGERS, CARGO_MAIL, house.third_cargo},
		.building_flags = static_cast<BuildingFlags>(house.flags),
		.building_availability = static_cast<HouseZones>(house.zones | house.climates),
		.enabled = true,
		.addon = {.animation = {.speed = USUAL_ANIMATION_SPEED}},
		.probability = USUAL_PROBABILITY,
	};
}

} // namespace

// Writes every place of the table anew, so nothing that add-ons changed in it remains, not even in
// the built-in types. It must run before the first town is built: until then no type is enabled,
// and the hat would be empty.
void ResetHouses()
{
	for (HouseID house = 0; house < NUM_HOUSES; house++) {
		// Type 109 is the last one made from a row. From 110 on the row isn't read, which would be
		// beyond the end of the list; the default HouseSpec has enabled = false, so the hat leaves
		// it out until an add-on defines it.
		_house_specs[house] = house < NEW_HOUSE_OFFSET ? MakeSpec(_original_house_specs[house]) : HouseSpec();
	}
	// The override_type of each entry has just been reset above; what the manager keeps about
	// overrides has to go at the same time, or the two would disagree.
	_house_mngr.ResetOverride();
}

// Multiplies before it divides, because whole numbers lose their remainder. With a base price of
// 1000 and a cost of 150 this gives 585; dividing first would give 3 * 150 = 450.
Money HouseSpec::GetRemovalCost() const { return _price[BPR_HOUSE_CLEAR] * this->removal_cost / 256; }
