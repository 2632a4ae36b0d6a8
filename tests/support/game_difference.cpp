#include "support/game_difference.h"

#include <cctype>
#include <map>
#include <sstream>

namespace {

constexpr const char *NOTHING = "nothing";

/** What a line says about each field that it names. */
std::map<std::string, std::string> ReadState(const std::string &state)
{
	std::map<std::string, std::string> fields;
	std::istringstream in(state);
	for (std::string line; std::getline(in, line);) {
		const size_t colon = line.find(": ");
		fields[line.substr(0, colon)] = line.substr(colon + 2);
	}
	return fields;
}

std::string WithoutNumbers(const std::string &field)
{
	std::string kind;
	for (const char c : field) {
		if (std::isdigit(c) == 0 && !(c == ' ' && kind.ends_with(' '))) kind += c;
	}
	return kind;
}

/** A line holds all bytes of a tile, each behind its name. */
void CompareTiles(
	std::vector<Difference> &differences, const std::string &tile, const std::string &before, const std::string &after)
{
	std::istringstream old_bytes(before);
	std::istringstream new_bytes(after);
	std::string type;
	for (std::string name, old_byte, new_byte; old_bytes >> name >> old_byte && new_bytes >> name >> new_byte;) {
		if (name == "type") type = old_byte;
		if (old_byte == new_byte) continue;
		differences.push_back({"tile " + type + " " + name, tile + " (" + before + ") " + name, old_byte, new_byte});
	}
}

} // namespace

std::vector<Difference> FindDifferences(const std::string &before, const std::string &after)
{
	const std::map<std::string, std::string> then = ReadState(before);
	std::map<std::string, std::string> now = ReadState(after);
	for (const auto &[field, value] : then) now.try_emplace(field, NOTHING);

	std::vector<Difference> differences;
	for (const auto &[field, value] : now) {
		const auto found = then.find(field);
		const std::string old = found != then.end() ? found->second : NOTHING;
		if (value == old) continue;
		if (field.starts_with("tile ")) {
			CompareTiles(differences, field, old, value);
		} else {
			differences.push_back({WithoutNumbers(field), field, old, value});
		}
	}
	return differences;
}
