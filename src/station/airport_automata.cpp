/**
 * The types of airports, and the ways of aircraft on them.
 *
 * The tables list the ways row by row. The automata sort them by place once when the program starts, and all stations
 * with an airport of that type share them.
 */
#include "station/airport.h"

#include <algorithm>
#include <array>
#include <memory>
#include <numeric>

#include "base/date_func.h"
#include "base/log.h"
#include "settings/game_settings.h"
#include "station/station.h"

namespace {

#include "catalogue/airports.inc"

// Builds one automaton for each built-in type of airport and hands it out by type number.
// GetAirport yields null until InitializeAirports has run, and its pointers are valid only until
// UnInitializeAirports. The constructor cuts the flat table of ways into rows for each position,
// then checks them; it logs what doesn't fit but rejects nothing. The specs and tile animations
// are static data beside this and don't depend on the automata.
constexpr uint8_t END_OF_TABLE = 255;

/** The row of a type: those that can be built come first, by number. */
constexpr size_t GetRow(uint8_t type)
{
	// The type numbers have gaps, the rows have none: 0 to 8 are their own rows, 15 becomes row 9
	// and 255 row 10.
	if (type < NUM_AIRPORTS) return type;
	if (type == AIRPORT_OILRIG) return NUM_AIRPORTS;
	if (type == AIRPORT_DUMMY) return NUM_AIRPORTS + 1;
	NOT_REACHED();
}
// GetRow is used as an index without a search, so an entry in the wrong place must stop the build.
static_assert(std::ranges::all_of(
	_built_in_airports, [](const BuiltInAirport &a) { return &_built_in_airports[GetRow(a.type)] == &a; }));

/** One automaton for each row of the table. */
std::array<std::unique_ptr<const AirportFTAClass>, std::size(_built_in_airports)> _airports;

unsigned CountStands(std::span<const uint8_t> groups, unsigned maximum, const char *kind)
{
	// The sum takes the type of the start value; 0u keeps it from being added up in a uint8_t.
	const unsigned count = std::accumulate(groups.begin(), groups.end(), 0u);
	if (count > maximum) {
		DEBUG(misc, 0, "[Ap] only a maximum of %u %s are supported (requested %u)", maximum, kind, count);
	}
	return count;
}

/** Whether a row of a place can be followed. */
bool IsSound(const AirportFTAClass &airport, std::span<const AirportFTA> rows, size_t i)
{
	const AirportFTA &row = rows[i];
	const bool last = i + 1 == rows.size();
	if (row.next_position >= airport.GetNumPositions()) return false;
	// This row suits every state, so a row behind it would never be reached.
	if (row.heading == HEADING_ANY) return last;
	// As the first row it needs others after it. Further down, next_position is held against the
	// number of terminal groups: with two groups, 0 to 2 pass.
	if (row.heading == HEADING_GROUP) return i == 0 ? !last : row.next_position <= airport.terminals.size();
	return row.heading <= MAX_HEADINGS;
}

/** Logs the first place from which an aircraft could lose its way. */
void CheckWays(const AirportFTAClass &airport)
{
	for (unsigned position = 0; position < airport.GetNumPositions(); position++) {
		const std::vector<AirportFTA> &rows = airport.layout[position];
		for (size_t i = 0; i < rows.size(); i++) {
			// The index in the layout is only a count of the positions met so far. If the table
			// leaves out a number or has them out of order, the row's own position no longer
			// agrees with it.
			if (rows[i].position == position && IsSound(airport, rows, i)) continue;
			DEBUG(misc, 0, "[Ap] problem with element: %d", static_cast<int>(position) - 1);
			return;
		}
	}
}

} // namespace

AirportFTAClass::AirportFTAClass(const AirportMovingData *moving_data, std::span<const uint8_t> terminals,
	std::span<const uint8_t> helipads, std::span<const uint8_t, DIAGDIR_END> entry_points, Flags flags,
	const AirportFTAbuildup *buildup, uint8_t delta_z)
	: moving_data(moving_data),
	  terminals(terminals),
	  helipads(helipads),
	  flags(flags),
	  entry_points(entry_points),
	  delta_z(delta_z)
{
	for (const AirportFTAbuildup *row = buildup; row->position != END_OF_TABLE; row++) {
		// A change of position begins a new list, so rows for 0, 0, 1 give lists of two and one.
		// The first test keeps row[-1] from reading before the table.
		if (row == buildup || row->position != row[-1].position) this->layout.emplace_back();
		this->layout.back().push_back({row->block, row->position, row->next, row->heading});
	}

	const unsigned terminal_count = CountStands(terminals, MAX_TERMINALS, "terminals");
	const unsigned helipad_count = CountStands(helipads, MAX_HELIPADS, "helipads");
	for (uint8_t entry : entry_points) {
		if (entry < this->GetNumPositions()) continue;
		DEBUG(misc, 0, "[Ap] entry (%u) must be within the airport (maximum %u)", entry, this->GetNumPositions());
	}
	DEBUG(misc, 6, "[Ap] #count %3u; #term %2u (%ugrp); #helipad %2u (%ugrp); entries %3u, %3u, %3u, %3u",
		this->GetNumPositions(), terminal_count, static_cast<unsigned>(terminals.size()), helipad_count,
		static_cast<unsigned>(helipads.size()), entry_points[0], entry_points[1], entry_points[2], entry_points[3]);
	CheckWays(*this);
}

void InitializeAirports()
{
	for (size_t i = 0; i < _airports.size(); i++) {
		const BuiltInAirport &a = _built_in_airports[i];
		_airports[i] = std::make_unique<const AirportFTAClass>(
			a.places, a.terminals, a.helipads, std::span(a.entries), a.flags, a.ways, a.delta_z);
	}
}

void UnInitializeAirports()
{
	for (auto &airport : _airports) airport.reset();
}

const AirportFTAClass *GetAirport(uint8_t airport_type) { return _airports[GetRow(airport_type)].get(); }

const AirportFTAClass *Station::Airport() const
{
	// RemoveAirport leaves airport_type as it was, so the tile decides whether there is an
	// airport.
	return GetAirport(this->airport_tile == INVALID_TILE ? uint8_t{AIRPORT_DUMMY} : this->airport_type);
}

const AirportSpec AirportSpec::dummy;
const AirportSpec AirportSpec::oilrig = _built_in_airports[GetRow(AIRPORT_OILRIG)].spec;

const AirportSpec *AirportSpec::Get(uint8_t type)
{
	// The oil rig has its own copy, so that the result can be compared with the address of
	// AirportSpec::oilrig.
	return type == AIRPORT_OILRIG ? &AirportSpec::oilrig : &_built_in_airports[GetRow(type)].spec;
}

bool AirportSpec::IsAvailable() const
{
	return _cur_year >= this->min_year && (_settings_game.station.never_expire_airports || _cur_year <= this->max_year);
}

const AirportTileSpec *AirportTileSpec::Get(uint8_t gfx)
{
	static constexpr AirportTileSpec STILL = {0xFFFF, 2};
	// The low byte 0x0C means 12 frames of 2^2 = 4 ticks, a turn of 48 ticks. The flag below has 4
	// frames of 2 ticks.
	static constexpr AirportTileSpec RADAR = {0x010C, 2};
	static constexpr AirportTileSpec FLAG = {0x0104, 1};
	switch (gfx) {
		case 31:
		case 51:
		case 52: return &RADAR;
		case 39:
		case 73: return &FLAG;
		default: return &STILL;
	}
}
