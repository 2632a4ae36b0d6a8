/** The tables of paths; each is written as the points that it joins, and read by the compiler. */
#include "vehicle/road/drive_path.h"

#include <algorithm>
#include <array>
#include <string_view>

#include "grid/track_func.h"
#include "settings/game_settings.h"
#include "vehicle/road/roadveh.h"

namespace {

// Two sides of the road with 16 trackdirs each make 0 to 31, and two sides with 16 states of bays
// make 32 to 63.
constexpr unsigned NUM_PATHS = 64;
constexpr uint8_t SIDE_SHIFT = 4; ///< the paths of the other side of the road follow those of a side
constexpr uint8_t TRACKDIRS = 1 << SIDE_SHIFT;

struct RoadDrivePath {
	uint8_t length = 0;
	std::array<RoadDriveEntry, 48> entries;

	// An entry too many makes `at` throw, which the compiler reports as an error while it reads
	// the tables. Entries behind `length` keep their defaults and don't belong to the path.
	constexpr void Add(const RoadDriveEntry &entry) { this->entries.at(this->length++) = entry; }
};

// Takes the digits off the front of `text` and leaves the rest to the caller. Without a digit it
// gives 0 and takes nothing.
constexpr unsigned ReadNumber(std::string_view &text)
{
	unsigned number = 0;
	while (!text.empty() && text[0] >= '0' && text[0] <= '9') {
		number = number * 10 + (text[0] - '0');
		text.remove_prefix(1);
	}
	return number;
}

/** One or all numbers of a run: "7" or "3..12", also backwards. */
struct Run {
	unsigned from;
	unsigned to;

	// `from` is declared before `to` and so is read first; a single number thus becomes a run that
	// ends where it starts.
	explicit constexpr Run(std::string_view &text) : from(ReadNumber(text)), to(this->from)
	{
		if (!text.starts_with("..")) return;
		text.remove_prefix(2);
		this->to = ReadNumber(text);
	}
	// Goes one number towards the end, and returns false once there, leaving `from` on the last
	// number. "3..5" gives 3 before the first call, then 4 and 5, then false.
	constexpr bool Step()
	{
		if (this->from == this->to) return false;
		this->from += this->from < this->to ? 1 : -1;
		return true;
	}
};

constexpr DiagDirection ReadEdge(std::string_view &text)
{
	constexpr std::string_view EDGES[DIAGDIR_END] = {"NE", "SE", "SW", "NW"};
	const std::string_view name = text.substr(0, 2);
	text.remove_prefix(2);
	// The position in EDGES is the value of the direction, so both must keep the same order. An
	// unknown name would give DIAGDIR_END.
	return static_cast<DiagDirection>(std::find(std::begin(EDGES), std::end(EDGES), name) - std::begin(EDGES));
}

/** Reads runs of points "x,y", and markers as "next NE" and "turned NE". */
constexpr RoadDrivePath ReadPath(std::string_view text)
{
	constexpr std::string_view NEXT = "next ";
	constexpr std::string_view TURNED = "turned ";
	RoadDrivePath path;
	// Each pass takes one run or marker and the space behind it. "5,0..2 4,3 3,4 2..0,5 next NE"
	// becomes 3 + 1 + 1 + 3 points and a marker: length 9, with the marker at frame 8.
	while (!text.empty()) {
		if (text.starts_with(NEXT)) {
			text.remove_prefix(NEXT.size());
			path.Add({.kind = RoadDriveEntry::NEXT_TILE, .edge = ReadEdge(text)});
		} else if (text.starts_with(TURNED)) {
			text.remove_prefix(TURNED.size());
			path.Add({.kind = RoadDriveEntry::TURNED, .edge = ReadEdge(text)});
		} else {
			Run x(text);
			// Drops the comma between the two coordinates.
			text.remove_prefix(1);
			Run y(text);
			do {
				// `y` moves only when `x` can't any more. As the tables have a run in one
				// coordinate at a time, this gives straight lines: "15..0,5" is 16 points from
				// 15,5 to 0,5.
				path.Add({static_cast<uint8_t>(x.from), static_cast<uint8_t>(y.from), RoadDriveEntry::POINT});
			} while (x.Step() || y.Step());
		}
		if (!text.empty()) text.remove_prefix(1);
	}
	return path;
}

// N is named by the caller. Too many texts don't compile, while missing ones at the end would be
// empty and give paths of length 0.
template <size_t N>
constexpr std::array<RoadDrivePath, N> ReadPaths(const std::string_view (&texts)[N])
{
	std::array<RoadDrivePath, N> paths;
	std::transform(std::begin(texts), std::end(texts), paths.begin(), ReadPath);
	return paths;
}

/* clang-format off */
/**
 * By drive state; those of the other side of the road, which are also the other lane's, are 16 behind. States 32 to 47
 * are bays of stops.
 */
constexpr std::array<RoadDrivePath, NUM_PATHS> _road_road_drive_data = ReadPaths<NUM_PATHS>({
	/*  0 */ "15..0,5 next NE",
	/*  1 */ "5,0..15 next SE",
	/*  2 */ "5,0..2 4,3 3,4 2..0,5 next NE",
	/*  3 */ "15..10,5 9,6 8,7 7,8 6,9 5,10..15 next SE",
	/*  4 */ "5,0..5 6,6 7,7 8,8 9..15,9 next SW",
	/*  5 */ "0..2,9 3,10 4,11 5,12..15 next SE",
	/*  6 */ "0,6..9 turned SW",
	/*  7 */ "6..9,15 turned NW",
	/*  8 */ "0..15,9 next SW",
	/*  9 */ "9,15..0 next NW",
	/* 10 */ "0..5,9 6,8 7,7 8,6 9,5..0 next NW",
	/* 11 */ "9,15..13 10,12 11,11 12,10 13..15,9 next SW",
	/* 12 */ "15..13,5 12,4 11,3 10,2 9,1 9,0 next NW",
	/* 13 */ "9,15..10 8,9 7,8 6,7 5,6 4..0,5 next NE",
	/* 14 */ "15,8..5 turned NE",
	/* 15 */ "8..5,0 turned SE",
	/* 16 */ "15..0,9 next NE",
	/* 17 */ "9,0..15 next SE",
	/* 18 */ "9,0..5 8,6 7,7 6,8 5..0,9 next NE",
	/* 19 */ "15..13,9 12,10 11,11 10,12 9,13..15 next SE",
	/* 20 */ "9,0 9,1 10,2 11,3 12,4 13..15,5 next SW",
	/* 21 */ "0..4,5 5,6 6,7 7,8 8,9 9,10..15 next SE",
	/* 22 */ "0,8..5 turned SW",
	/* 23 */ "8..5,15 turned NW",
	/* 24 */ "0..15,5 next SW",
	/* 25 */ "5,15..0 next NW",
	/* 26 */ "0..2,5 3,4 4,3 5,2..0 next NW",
	/* 27 */ "5,15..10 6,9 7,8 8,7 9,6 10..15,5 next SW",
	/* 28 */ "15..9,9 8,8 7,7 6,6 5,5..0 next NW",
	/* 29 */ "5,15..12 4,11 3,10 2..0,9 next NE",
	/* 30 */ "15,6..9 turned NE",
	/* 31 */ "6..9,0 turned SE",
	/* 32 */ "15,5 14,5 13,6..11 12..6,12 5,11..6 5,7..11 6..12,12 13,11 13,10 14,9 15,9 next SW",
	/* 33 */ "5,0 5,1 6..11,2 12,3..9 11..6,10 7..11,10 12,9..3 11,2 10,2 9,1 9,0 next NW",
	/* 34 */ "15,5 14,5 13,6..11 12..10,12 9,11..6 9,7..11 10..12,12 13,11 13,10 14,9 15,9 next SW",
	/* 35 */ "5,0 5,1 6..11,2 12,3..5 11..6,6 7..11,6 12,5..3 11,2 10,2 9,1 9,0 next NW",
	/* 36 */ "", "", "", "",
	/* 40 */ "0,9 1,9 2,8..4 3..9,3 10,4..9 10,8..4 9..3,3 2,4 1,5 0,5 next NE",
	/* 41 */ "9,15 9,14 8..4,13 3,12..6 4..9,5 8..4,5 3,6..12 4,13 5,14 5,15 next SE",
	/* 42 */ "0,9 1,9 2,8..4 3..5,3 6,4..9 6,8..4 5..3,3 2,4 1,5 0,5 next NE",
	/* 43 */ "9,15 9,14 8..4,13 3,12..10 4..9,9 8..4,9 3,10..12 4,13 5,14 5,15 next SE",
	/* 44 */ "", "", "", "",
	/* 48 */ "15,9 14,9 13,10 13,11 12..6,12 5,11..6 5,7..11 6..12,12 13,11..6 14,5 15,5 next SW",
	/* 49 */ "9,0 9,1 10,2 11,2 12,3..9 11..6,10 7..11,10 12,9..3 11..6,2 5,1 5,0 next NW",
	/* 50 */ "15,9 14,9 13,10 13,11 12..10,12 9,11..6 9,7..11 10..12,12 13,11..6 14,5 15,5 next SW",
	/* 51 */ "9,0 9,1 10,2 11,2 12,3..5 11..6,6 7..11,6 12,5..3 11..6,2 5,1 5,0 next NW",
	/* 52 */ "", "", "", "",
	/* 56 */ "0,5 1,5 2,4 3..9,3 10,4..9 10,8..4 9..3,3 2,4..8 1,9 0,9 next NE",
	/* 57 */ "5,15 5,14 4,13 3,12..6 4..9,5 8..4,5 3,6..12 4..8,13 9,14 9,15 next SE",
	/* 58 */ "0,5 1,5 2,4 3..5,3 6,4..9 6,8..4 5..3,3 2,4..8 1,9 0,9 next NE",
	/* 59 */ "5,15 5,14 4,13 3,12..10 4..9,9 8..4,9 3,10..12 4..8,13 9,14 9,15 next SE",
	/* 60 */ "", "", "", "",
});

/** Trams turn round by themselves: to the far edge, across, and back; by the direction they came in, for each side. */
constexpr std::array<RoadDrivePath, 2 * DIAGDIR_END> _roadveh_tram_turns = ReadPaths<2 * DIAGDIR_END>({
	"15..0,5 0,6..9 turned SW 1..15,9 next SW",
	"5,0..15 6..9,15 turned NW 9,14..0 next NW",
	"0..15,9 15,8..5 turned NE 14..0,5 next NE",
	"9,15..0 8..5,0 turned SE 5,1..15 next SE",
	"15..0,9 0,8..5 turned SW 1..15,5 next SW",
	"9,0..15 8..5,15 turned NW 5,14..0 next NW",
	"0..15,5 15,6..9 turned NE 14..0,9 next NE",
	"5,15..0 6..9,0 turned SE 9,1..15 next SE",
});
/* clang-format on */

/** Where vehicles stop in bays; by drive state from 32 on, those of the other side of the road 16 behind. */
constexpr uint8_t _road_veh_data_1[] = {
	20, 20, 16, 16, 0, 0, 0, 0, 19, 19, 15, 15, 0, 0, 0, 0, 16, 16, 12, 12, 0, 0, 0, 0, 15, 15, 11, 11};

// Lives as long as the program, since GetPath returns references.
constexpr RoadDrivePath _no_path;

uint8_t GetSideOfRoad() { return _settings_game.vehicle.road_side << SIDE_SHIFT; }

const RoadDrivePath &GetPath(RoadType type, unsigned index)
{
	// Being in a depot (254) or a wormhole (255) has no path inside the tile.
	if (index >= NUM_PATHS) return _no_path;
	if (type == ROADTYPE_ROAD) return _road_road_drive_data[index];
	if (index >= 2 * TRACKDIRS) return _road_road_drive_data[index]; // a bus became a tram in its bay: it may leave

	const Trackdir td = static_cast<Trackdir>(index % TRACKDIRS);
	if (!IsReversingRoadTrackdir(td)) return _road_road_drive_data[index];
	// Numbers the four reversing trackdirs: 6, 7, 14 and 15 become 0, 1, 2 and 3.
	const unsigned came_in = (td & 1) | (td >> 3) << 1;
	// The second four rows are for the other side. Index 22 is trackdir 6 there, so it takes row 1
	// * 4 + 0 = 4.
	return _roadveh_tram_turns[index / TRACKDIRS * DIAGDIR_END + came_in];
}

const RoadDrivePath &GetPath(const RoadVehicle *v, uint8_t drive_state, uint8_t overtaking)
{
	const bool is_in_drive_through = drive_state >= RVS_IN_DT_ROAD_STOP && drive_state <= RVS_IN_DT_ROAD_STOP_END;
	// Drive-through stops have no paths of their own; vehicles follow the straight road. State 73
	// becomes trackdir 9.
	const unsigned state = is_in_drive_through ? drive_state & RVS_STRAIGHT_MASK : drive_state;
	// The other lane is the path of the other side, so overtaking flips the bit that the side
	// sets. Trackdir 9 gives 25 with the side bit set, and 9 again while overtaking with
	// RVC_OVERTAKING.
	return GetPath(v->road_type, (state + GetSideOfRoad()) ^ overtaking);
}

} // namespace

// `frame` must be below GetRoadPathLength. Behind the path stand default entries, which look like
// markers to NE, and from 48 on `at` throws.
const RoadDriveEntry &GetRoadDriveEntry(const RoadVehicle *v, uint8_t drive_state, uint8_t overtaking, unsigned frame)
{
	return GetPath(v, drive_state, overtaking).entries.at(frame);
}

unsigned GetRoadPathLength(const RoadVehicle *v, uint8_t drive_state, uint8_t overtaking)
{
	return GetPath(v, drive_state, overtaking).length;
}

uint8_t GetBayStopFrame(uint8_t drive_state)
{
	// Valid for states of bays only. State 32 reads element 0, which is 20, or element 16 on the
	// other side, which is 16. On both paths that frame is point 5,6, where the vehicle begins to
	// back out of the bay's depth.
	return _road_veh_data_1[drive_state - RVS_IN_ROAD_STOP + GetSideOfRoad()];
}
