/**
 * Airports: their types, ground plans and the ways of aircraft on them.
 *
 * An airport is a graph of positions. An aircraft at a position looks for the row of its state, takes the blocks on
 * that way and goes on. Invariant: a block of a station's airport is held by at most one aircraft.
 */
#pragma once

#include <cstdint>
#include <span>
#include <vector>

#include "base/date_type.h"
#include "base/enum_type.h"
#include "grid/direction_type.h"
#include "grid/map.h"

struct Town;

enum AirportType : uint8_t {
	AIRPORT_COUNTRY,
	AIRPORT_CITY,
	AIRPORT_HELIPORT,
	AIRPORT_METROPOLITAN,
	AIRPORT_INTERNATIONAL,
	AIRPORT_COMMUTER,
	AIRPORT_HELIDEPOT,
	AIRPORT_INTERCONTINENTAL,
	AIRPORT_HELISTATION,
	NUM_AIRPORTS, ///< the ones that can be built
	AIRPORT_OILRIG = 15,
	AIRPORT_DUMMY = 255, ///< where no airport is: aircraft circle
};

/** How an aircraft moves towards a position. */
enum AirportMovement : uint16_t {
	MOVE_NONE = 0x000,
	MOVE_NO_SPEED_LIMIT = 0x001,
	MOVE_TAKEOFF = 0x002,
	MOVE_SLOW_TURN = 0x004, ///< airborne: reached from a distance, turns gradually
	MOVE_LAND = 0x008,
	MOVE_EXACT_POS = 0x010, ///< to the pixel, and then turned to the position's direction
	MOVE_BRAKE = 0x020,     ///< roll out on the runway
	MOVE_HELI_RAISE = 0x040,
	MOVE_HELI_LOWER = 0x080,
	MOVE_HOLD = 0x100, ///< circle
};
DECLARE_ENUM_AS_BIT_SET(AirportMovement)

/** The states of aircraft, and what the rows of a position are for. */
enum AirportHeading : uint8_t {
	HEADING_ANY = 0, ///< no state: a row for all that have none of their own
	HEADING_HANGAR = 1,
	HEADING_TERMINAL_1 = 2,
	HEADING_TERMINAL_2 = 3,
	HEADING_TERMINAL_3 = 4,
	HEADING_TERMINAL_4 = 5,
	HEADING_TERMINAL_5 = 6,
	HEADING_TERMINAL_6 = 7,
	HEADING_HELIPAD_1 = 8,
	HEADING_HELIPAD_2 = 9,
	HEADING_TAKEOFF = 10,       ///< on the way to the runway
	HEADING_START_TAKEOFF = 11, ///< gathering speed
	HEADING_END_TAKEOFF = 12,   ///< in the air, leaving
	HEADING_HELI_TAKEOFF = 13,
	HEADING_FLYING = 14,
	HEADING_LANDING = 15,
	HEADING_END_LANDING = 16, ///< landed, looking for a terminal
	HEADING_HELI_LANDING = 17,
	HEADING_HELI_END_LANDING = 18, ///< landed, looking for a helipad
	HEADING_TERMINAL_7 = 19,
	HEADING_TERMINAL_8 = 20,
	HEADING_HELIPAD_3 = 21,
	HEADING_HELIPAD_4 = 22,
	MAX_HEADINGS = 22,   ///< the highest state
	HEADING_GROUP = 255, ///< no state: a row with the entrance of a group of terminals
};

constexpr unsigned MAX_TERMINALS = 10;
constexpr unsigned MAX_HELIPADS = 4;
/* By place, ten terminals and then four helipads: the state of an aircraft there, and the bit of its block. */
/* clang-format off */
inline constexpr AirportHeading _airport_terminal_state[MAX_TERMINALS + MAX_HELIPADS] = {
	HEADING_TERMINAL_1, HEADING_TERMINAL_2, HEADING_TERMINAL_3, HEADING_TERMINAL_4, HEADING_TERMINAL_5,
	HEADING_TERMINAL_6, HEADING_TERMINAL_7, HEADING_TERMINAL_8, HEADING_ANY, HEADING_ANY,
	HEADING_HELIPAD_1, HEADING_HELIPAD_2, HEADING_HELIPAD_3, HEADING_HELIPAD_4,
};
inline constexpr uint8_t _airport_terminal_flag[MAX_TERMINALS + MAX_HELIPADS] = {
	0, 1, 2, 3, 4, 5, 22, 23, 0, 0,
	6, 7, 24, 25,
};
/* clang-format on */
/** A row with this mask alone takes no block. */
constexpr uint64_t AIRPORT_NO_BLOCK = 1ULL << 30;

/** A position: where it is, from the airport's north corner in world units, and how to get there. */
struct AirportMovingData {
	int16_t x;
	int16_t y;
	AirportMovement flags;
	Direction direction;
};

/** A row of an automaton's table; rows of one position stand together, in the order in which they are searched. */
struct AirportFTAbuildup {
	uint8_t position; ///< 255 ends the table
	AirportHeading heading;
	uint64_t block;
	uint8_t next;
};

/** A way from a position to the next one. */
struct AirportFTA {
	uint64_t block;        ///< what is occupied; the first row's are the position's own blocks
	uint8_t position;      ///< where the way begins
	uint8_t next_position; ///< where it leads
	AirportHeading heading;
};

/** The ways of aircraft on one type of airport. */
class AirportFTAClass {
public:
	enum Flags : uint8_t {
		FTA_PLANES = 0x1,
		FTA_HELICOPTERS = 0x2,
		FTA_ALL = FTA_PLANES | FTA_HELICOPTERS,
		FTA_SHORT_STRIP = 0x4, ///< too short for fast planes
	};

	/** `terminals` and `helipads` hold the number in each group; `buildup` ends with position 255. */
	AirportFTAClass(const AirportMovingData *moving_data, std::span<const uint8_t> terminals,
		std::span<const uint8_t> helipads, std::span<const uint8_t, DIAGDIR_END> entry_points, Flags flags,
		const AirportFTAbuildup *buildup, uint8_t delta_z);

	const AirportMovingData *MovingData(uint8_t position) const { return &this->moving_data[position]; }
	unsigned GetNumPositions() const { return static_cast<unsigned>(this->layout.size()); }

	const AirportMovingData *moving_data;
	std::vector<std::vector<AirportFTA>> layout; ///< the rows of each position
	std::span<const uint8_t> terminals;          ///< how many each group has
	std::span<const uint8_t> helipads;
	Flags flags;
	std::span<const uint8_t, DIAGDIR_END> entry_points; ///< the position to join at, by the side one comes from
	uint8_t delta_z;                                    ///< height of the landing pad above the ground
};

DECLARE_ENUM_AS_BIT_SET(AirportFTAClass::Flags)

/** A tile of an airport's ground plan. */
struct AirportTileTable {
	TileIndexDiffC offset; ///< from the north corner
	uint8_t gfx;
};

struct AirportSpec {
	std::span<const AirportTileTable> table;     ///< the ground plan
	std::span<const TileIndexDiffC> depot_table; ///< hangars; aircraft leave number i at position i
	uint8_t size_x = 0;
	uint8_t size_y = 0;
	uint8_t noise_level = 0; ///< in the nearest town
	uint8_t catchment = 0;
	Year min_year = 0; ///< when it can be built
	Year max_year = 0;

	/** Whether it can be built this year. */
	bool IsAvailable() const;

	/** How many tiles around itself it serves in this game. */
	unsigned GetCatchmentRadius() const;

	/** Of a type that can be built, or of the oil rig. */
	static const AirportSpec *Get(uint8_t type);

	static const AirportSpec dummy; ///< of a station without airport
	static const AirportSpec oilrig;
};

/** How the tiles of one picture number are animated. */
struct AirportTileSpec {
	uint16_t animation_info; ///< 0xFFFF: not; else the low byte is the number of frames
	uint8_t animation_speed; ///< a frame lasts 2^speed ticks

	static const AirportTileSpec *Get(uint8_t gfx);
};

void InitializeAirports();
void UnInitializeAirports();
const AirportFTAClass *GetAirport(uint8_t airport_type);

/** The town that hears an airport on this tile; null without towns. */
Town *AirportGetNearestTown(const AirportSpec *as, TileIndex airport_tile);
/** How many more airports a town accepts when it doesn't judge them by their noise. */
unsigned GetNumAirportsAllowed(const Town *town);
uint8_t GetAirportNoiseLevelForTown(const AirportSpec *as, TileIndex town_tile, TileIndex airport_tile);
