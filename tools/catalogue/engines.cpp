/**
 * Makes the tables of the built-in vehicle models.
 *
 * A record takes its fields by name, so the columns of engines.txt may stand in any order.
 */
#include <iterator>
#include <span>

#include "tools/catalogue/headers.h"
#include "tools/catalogue/table.h"

namespace catalogue {

namespace {

/** Which column fills a field of a record. */
struct Field {
	// The member of the game's record, written as a designated initialiser; it may differ from the
	// column's name.
	const char *name;
	const char *column;
	const char *type = nullptr; ///< an enumeration that the number is turned into
};

// The general part that every model has, whatever its kind. Entries here and in the lists below
// must follow the order in which the game's struct declares its members, as C++ accepts designated
// initialisers in no other.
constexpr Field INFO[] = {
	{"base_intro_date", "base_intro_date"},
	{"vehicle_life", "vehicle_life"},
	{"model_life", "model_life"},
	{"decay_speed", "decay_speed"},
	{"load_amount", "load_amount"},
	{"climates", "climates"},
	{"cargo_type", "cargo_type"},
	{"refit_mask", "refit_mask"},
	{"refit_cost", "refit_cost"},
	{"extra_flags", "extra_flags", "EngineExtraFlags"},
	{"early_retirement", "early_retirement"},
	{"name_text", "name_text"},
};

// Three members take a column of another name: `ai_flag`, `smoke_effect` and `length_reduction`.
constexpr Field RAIL[] = {
	{"sprite_index", "sprite_index"},
	{"rail_kind", "rail_kind", "RailVehicleKind"},
	{"cost_factor", "cost_factor"},
	{"railtype", "railtype", "RailType"},
	{"max_speed", "max_speed"},
	{"power", "power"},
	{"weight", "weight"},
	{"running_cost", "running_cost"},
	{"running_cost_price", "running_cost_price"},
	{"engine_class", "engine_class", "EngineClass"},
	{"capacity", "capacity"},
	{"ai_flag", "passenger_only"},
	{"wagon_power", "wagon_power"},
	{"wagon_weight", "wagon_weight"},
	{"smoke_effect", "visual_effect"},
	{"length_reduction", "shorten_factor"},
	{"tractive_effort", "tractive_effort"},
	{"user_bits", "user_bits"},
};

constexpr Field ROAD[] = {
	{"sprite_index", "sprite_index"},
	{"cost_factor", "cost_factor"},
	{"running_cost", "running_cost"},
	{"running_cost_price", "running_cost_price"},
	{"sound_effect", "sound_effect"},
	{"max_speed", "max_speed"},
	{"capacity", "capacity"},
	{"weight", "weight"},
	{"power", "power"},
	{"tractive_effort", "tractive_effort"},
	{"air_drag", "air_drag"},
};

constexpr Field SHIP[] = {
	{"sprite_index", "sprite_index"},
	{"cost_factor", "cost_factor"},
	{"max_speed", "max_speed"},
	{"capacity", "capacity"},
	{"running_cost", "running_cost"},
	{"sound_effect", "sound_effect"},
	{"refittable", "refittable", "bool"},
};

constexpr Field AIRCRAFT[] = {
	{"sprite_index", "sprite_index"},
	{"cost_factor", "cost_factor"},
	{"running_cost", "running_cost"},
	{"plane_kind", "subtype", "PlaneKind"},
	{"sound_effect", "sound_effect"},
	{"acceleration", "acceleration"},
	{"max_speed", "max_speed"},
	{"mail_capacity", "mail_capacity"},
	{"passenger_capacity", "passenger_capacity"},
};

struct VehicleKind {
	const char *type; ///< as the table says it
	const char *record;
	const char *array;
	std::span<const Field> fields;
};

// This order is also that of the blocks in engines.txt and of the lists of counts and offsets, so
// a kind can't be moved here alone.
const VehicleKind KINDS[] = {
	{"train", "RailEngineInfo", "_orig_rail_vehicle_info", RAIL},
	{"road", "RoadEngineInfo", "_orig_road_vehicle_info", ROAD},
	{"ship", "ShipEngineInfo", "_orig_ship_vehicle_info", SHIP},
	{"aircraft", "AircraftEngineInfo", "_orig_aircraft_vehicle_info", AIRCRAFT},
};

std::string MakeRecord(const Row &row, std::span<const Field> fields)
{
	std::string record = "\t{";
	for (const Field &field : fields) {
		const std::string number = std::to_string(row.Number(field.column));
		// C++ doesn't turn a number into an enumeration by itself, so a `railtype` of 1 is written
		// as `RailType(1)`.
		const std::string value = field.type == nullptr ? number : std::string(field.type) + "(" + number + ")";
		// The record starts with two characters, a tab and a brace. While it is no longer than
		// that, no field has been written and no comma is due.
		record += std::string(record.size() > 2 ? ", " : "") + "." + field.name + " = " + value;
	}
	return record + "}, // " + row["name"] + "\n";
}

} // namespace

std::string MakeEngineTables(const std::string &assets)
{
	const Table table(assets + "/engines.txt");
	std::string infos, records[std::size(KINDS)];
	size_t counts[std::size(KINDS)] = {};
	// Kept from row to row and only ever raised, which is what makes the models of a kind stand
	// together.
	size_t kind = 0;
	for (size_t i = 0; i < table.rows.size(); i++) {
		const Row &row = table.rows[i];
		// Records carry no number of their own, so a model's position in `_orig_engine_info` has
		// to be its number.
		if (row.Number("engine") != i)
			throw SourceError(row.place, "models are numbered without a gap, this is " + std::to_string(i));
		while (kind < std::size(KINDS) && row["type"] != KINDS[kind].type) kind++;
		// A known kind that comes too late ends here as well as an unknown one: for a train behind
		// a ship the search runs on past aircraft.
		if (kind == std::size(KINDS))
			throw SourceError(row.place, "models stand in the order train, road, ship, aircraft");
		infos += MakeRecord(row, INFO);
		// Within its kind's array a model stands at its number less the offset of the kind.
		records[kind] += MakeRecord(row, KINDS[kind].fields);
		counts[kind]++;
	}

	std::string tables = "/* The built-in vehicle models, made from assets/engines.txt. */\n\n"
						 "const EngineInfo _orig_engine_info[] = {\n" +
						 infos + "};\n";
	std::string count_list, offset_list;
	size_t offset = 0;
	for (kind = 0; kind < std::size(KINDS); kind++) {
		tables += std::string("\nconst ") + KINDS[kind].record + " " + KINDS[kind].array + "[] = {\n" + records[kind] +
				  "};\n";
		// An offset is the sum of the counts before it: counts of 3, 2, 4 and 1 give the offsets
		// 0, 3, 5 and 9. Both lists are uint8_t, so a number above 255 doesn't compile.
		count_list += std::to_string(counts[kind]) + ", ";
		offset_list += std::to_string(offset) + ", ";
		offset += counts[kind];
	}
	return tables + "\nconst uint8_t _engine_counts[] = {" + count_list + "};\nconst uint8_t _engine_offsets[] = {" +
		   offset_list + "};\n";
}

} // namespace catalogue
