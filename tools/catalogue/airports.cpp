/**
 * Makes the tables of airports: their types with ground plans and the ways of aircraft, and the looks of their tiles.
 *
 * Each airport gets arrays of its own, named after it; a last table puts them together.
 */
#include "tools/catalogue/headers.h"
#include "tools/catalogue/pictures.h"
#include "tools/catalogue/table.h"

namespace catalogue {

namespace {

/** The parts of a cell such as `3,3`; `-` has none. */
std::vector<std::string> Split(const std::string &cell, char separator)
{
	std::vector<std::string> parts;
	if (cell == "-") return parts;
	size_t begin = 0;
	// The condition looks for the next separator and leaves its place in `end`, so the loop stops
	// when none is left. For `3,3` it finds the comma at 1, takes the first `3` and goes on at 2.
	for (size_t end; (end = cell.find(separator, begin)) != std::string::npos; begin = end + 1) {
		parts.push_back(cell.substr(begin, end - begin));
	}
	// What follows the last separator is a part too, and a cell without one is taken whole. An
	// empty cell therefore gives one empty part, not none.
	parts.push_back(cell.substr(begin));
	return parts;
}

/** A cell with words like `brake+hold` as the game's constants. */
std::string Flags(const Row &row, const std::map<std::string, std::string> &constants)
{
	std::string code;
	// A cell `-` has no words and gives an empty text, which MakePlaces avoids by choosing
	// MOVE_NONE before it calls.
	for (const std::string &word : Split(row["flags"], '+')) {
		const auto found = constants.find(word);
		if (found == constants.end()) throw SourceError(row.place, "there is no flag " + word);
		code += (code.empty() ? "" : " | ") + found->second;
	}
	return code;
}

/** A whole number that may be negative. */
const std::string &Signed(const Row &row, std::string_view column)
{
	const std::string &cell = row[column];
	// Called only for its check, on the digits behind a minus; the number is dropped, and the cell
	// goes into the table as it was written.
	ParseNumber(std::string_view(cell).substr(cell.starts_with('-') ? 1 : 0), row.place);
	return cell;
}

std::string Offset(const Row &row) { return "{" + Signed(row, "x") + ", " + Signed(row, "y") + "}"; }

/** An array of one airport; without elements there is none, and the last table has an empty place for it. */
class AirportArray {
public:
	// The airport's name becomes part of a C++ name, so it may hold only characters allowed there:
	// `tiles` of an airport `big` is `_big_tiles`.
	AirportArray(const char *type, const char *name, const std::string &airport)
		: type(type), name("_" + airport + "_" + name)
	{
	}

	void Add(const std::string &element) { this->elements += "\t" + element + ",\n"; }
	std::string Definition() const
	{
		// C++ has no arrays of length zero, so nothing is defined. Reference makes the same test
		// and gives `{}`, because the name would then be unknown to the compiler.
		if (this->elements.empty()) return "";
		return "constexpr " + this->type + " " + this->name + "[] = {\n" + this->elements + "};\n";
	}
	std::string Reference() const { return this->elements.empty() ? "{}" : this->name; }

private:
	std::string type;
	std::string name;
	std::string elements;
};

AirportArray MakeGroups(const char *column, const Row &airport)
{
	// The column's name also names the array: a cell `2,3` under `terminals` becomes
	// `_big_terminals` with the elements 2 and 3.
	AirportArray groups("uint8_t", column, airport["airport"]);
	for (const std::string &count : Split(airport[column], ',')) {
		groups.Add(std::to_string(ParseNumber(count, airport.place)));
	}
	return groups;
}

AirportArray MakeGroundPlan(const Table &layouts, const std::string &airport)
{
	AirportArray tiles("AirportTileTable", "tiles", airport);
	for (const Row &row : layouts.rows) {
		if (row["airport"] == airport) tiles.Add("{" + Offset(row) + ", " + std::to_string(row.Number("tile")) + "}");
	}
	return tiles;
}

AirportArray MakeHangars(const Table &layouts, const std::string &airport)
{
	// Sorted by hangar number, because the number itself isn't written and only the order in the
	// array shows it. Rows numbered 1 and 0 come out as 0, 1; of two rows with one number the
	// first stays.
	std::map<uint32_t, std::string> hangars;
	for (const Row &row : layouts.rows) {
		if (row["airport"] == airport && row["hangar"] != "-") hangars.emplace(row.Number("hangar"), Offset(row));
	}
	AirportArray ordered("TileIndexDiffC", "hangars", airport);
	for (const auto &[number, offset] : hangars) ordered.Add(offset);
	return ordered;
}

AirportArray MakePlaces(const Table &places, const std::string &airport)
{
	static const std::map<std::string, std::string> MOVEMENTS = {
		{"no-limit", "MOVE_NO_SPEED_LIMIT"},
		{"take-off", "MOVE_TAKEOFF"},
		{"slow-turn", "MOVE_SLOW_TURN"},
		{"land", "MOVE_LAND"},
		{"exact", "MOVE_EXACT_POS"},
		{"brake", "MOVE_BRAKE"},
		{"heli-raise", "MOVE_HELI_RAISE"},
		{"heli-lower", "MOVE_HELI_LOWER"},
		{"hold", "MOVE_HOLD"},
	};

	AirportArray ordered("AirportMovingData", "places", airport);
	uint32_t next = 0;
	for (const Row &row : places.rows) {
		if (row["airport"] != airport) continue;
		// The number isn't written; a place is known by its position in the array. So each airport
		// counts from 0 in the order of its rows, even if rows of other airports stand between
		// them.
		if (row.Number("place") != next++) throw SourceError(row.place, "places are numbered without a gap");
		if (row.Number("direction") > 7) throw SourceError(row.place, "a direction is at most 7");
		const std::string movement = row["flags"] == "-" ? "MOVE_NONE" : Flags(row, MOVEMENTS);
		ordered.Add("{" + Signed(row, "x") + ", " + Signed(row, "y") + ", " + movement + ", Direction{" +
					row["direction"] + "}}");
	}
	return ordered;
}

AirportArray MakeWays(const Table &ways, const std::string &airport)
{
	AirportArray rows("AirportFTAbuildup", "ways", airport);
	for (const Row &row : ways.rows) {
		if (row["airport"] != airport) continue;
		// One bit for each block: `0,3` gives 1 + 8 = 9, and `-` gives 0.
		uint64_t blocks = 0;
		for (const std::string &block : Split(row["blocks"], ',')) {
			const uint32_t bit = ParseNumber(block, row.place);
			// Checked before the shift, since shifting a 64-bit number by 64 or more is undefined
			// in C++.
			if (bit > 63) throw SourceError(row.place, "blocks are numbered up to 63");
			blocks |= uint64_t{1} << bit;
		}
		rows.Add("{" + std::to_string(row.Number("place")) + ", AirportHeading{" +
				 std::to_string(row.Number("heading")) + "}, " + std::to_string(blocks) + "u, " +
				 std::to_string(row.Number("next")) + "}");
	}
	// The end mark. The last table holds the ways as a bare pointer without a length, and because
	// of this row the array is never empty.
	rows.Add("{255, HEADING_ANY, 0, 0}");
	return rows;
}

std::string MakeSpec(const Row &row, const AirportArray &tiles, const AirportArray &hangars)
{
	std::string spec = "{" + tiles.Reference() + ", " + hangars.Reference();
	// The values are placed by position, so this order must be that of AirportSpec's members; two
	// swapped numbers could still compile.
	for (const char *column : {"width", "length", "noise", "catchment", "first_year", "last_year"}) {
		spec += ", " + std::to_string(row.Number(column));
	}
	return spec + "}";
}

} // namespace

std::string MakeAirportTables(const std::string &assets)
{
	static const std::map<std::string, std::string> USERS = {
		{"planes", "AirportFTAClass::FTA_PLANES"},
		{"helicopters", "AirportFTAClass::FTA_HELICOPTERS"},
		{"short-strip", "AirportFTAClass::FTA_SHORT_STRIP"},
	};

	const Table types(assets + "/airports.txt");
	const Table layouts(assets + "/airport_layouts.txt");
	const Table places(assets + "/airport_places.txt");
	const Table ways(assets + "/airport_ways.txt");
	std::string arrays, airports;
	for (const Row &row : types.rows) {
		const std::string &name = row["airport"];
		// The order counts: the first two go into the spec, and the rest follow it in the order of
		// the BuiltInAirport members from `places` to `ways`.
		const AirportArray parts[] = {
			MakeGroundPlan(layouts, name),
			MakeHangars(layouts, name),
			MakePlaces(places, name),
			MakeGroups("terminals", row),
			MakeGroups("helipads", row),
			MakeWays(ways, name),
		};
		// Definitions are collected apart from the records, since the arrays must stand before the
		// table that names them.
		for (const AirportArray &part : parts) arrays += part.Definition();

		airports += "\t{" + std::to_string(row.Number("type")) + ", " + MakeSpec(row, parts[0], parts[1]);
		for (size_t i = 2; i < std::size(parts); i++) airports += ", " + parts[i].Reference();
		// Only the first side opens the brace: 1, 2, 3, 4 becomes `, {1, 2, 3, 4`, and the brace
		// is closed behind the loop.
		const char *separator = ", {";
		for (const char *side : {"ne", "se", "sw", "nw"}) {
			airports += separator + std::to_string(row.Number(side));
			separator = ", ";
		}
		airports += "}, " + Flags(row, USERS) + ", " + std::to_string(row.Number("pad")) + "},\n";
	}
	return "/* The airports, made from assets/airports.txt, airport_layouts.txt, airport_places.txt and\n"
		   "   airport_ways.txt. */\n\n" +
		   arrays +
		   "\nstruct BuiltInAirport {\n\tuint8_t type;\n\tAirportSpec spec;\n\tconst AirportMovingData *places;\n"
		   "\tstd::span<const uint8_t> terminals;\n\tstd::span<const uint8_t> helipads;\n"
		   "\tconst AirportFTAbuildup *ways;\n\tuint8_t entries[DIAGDIR_END];\n\tAirportFTAClass::Flags flags;\n"
		   "\tuint8_t delta_z;\n};\n\nconstexpr BuiltInAirport _built_in_airports[] = {\n" +
		   airports + "};\n";
}

std::string MakeAirportTiles(const std::string &assets)
{
	const Pictures pictures(assets);
	const Table table(assets + "/airport_tiles.txt");
	std::string lists, frames, first_frames;
	size_t frame_count = 0;
	uint32_t next_tile = 0;
	// There is no step here, as the inner loop moves `i` past the rows of one tile and frame. It
	// takes at least the first row, which matches itself, so the loop comes to an end.
	for (size_t i = 0; i < table.rows.size();) {
		const Row &first = table.rows[i];
		const uint32_t tile = first.Number("tile");
		const uint32_t frame = first.Number("frame");
		// Frame 0 opens a new tile, and the number of frames so far is where it begins. With three
		// frames for tile 0 and one for tile 1 the list is 0, 3, and then 4 as the end.
		if (frame == 0) {
			if (tile != next_tile++) throw SourceError(first.place, "tiles are numbered without a gap");
			first_frames += "\t" + std::to_string(frame_count) + ",\n";
		}

		const std::string list = "_airport_look_" + std::to_string(tile) + "_" + std::to_string(frame);
		lists += "constexpr DrawTileSeqItem " + list + "[] = {\n";
		for (; i < table.rows.size(); i++) {
			const Row &row = table.rows[i];
			if (row.Number("tile") != tile || row.Number("frame") != frame) break;
			// Such a row keeps a frame that is only ground; without other rows its list holds just
			// the end mark.
			if (row["picture"] == "-") continue;
			lists += "\t{";
			for (const char *column : {"x", "y", "z", "size_x", "size_y", "size_z"}) {
				lists += std::to_string(row.Number(column)) + ", ";
			}
			const bool recolour = row["colours"] == "company";
			lists += recolour ? "{SPRITE_MODIFIER_RECOLOUR | (" : "{(";
			lists += pictures.Code(row, "picture") + "), 0}},\n";
		}
		lists += "\t{DrawTileSeqItem::END},\n};\n";
		// The ground is read from the frame's first row alone; that cell has no effect in the rows
		// after it.
		frames += "\t{{" + pictures.Code(first, "ground") + ", 0}, " + list + "},\n";
		frame_count++;
	}
	return "/* How the tiles of airports look, made from assets/airport_tiles.txt. */\n\n" + lists +
		   "\n/** Every frame of every tile. */\nconstexpr DrawTileSprites _airport_frames[] = {\n" + frames +
		   "};\n\n/** Where the frames of each tile begin; behind the last one, where they end. */\n"
		   "constexpr uint8_t _airport_first_frames[] = {\n" +
		   first_frames + "\t" + std::to_string(frame_count) + ",\n};\n";
}

} // namespace catalogue
