/*
 * Compares two states line by line and lists the fields that differ. FindDifferences drops from
 * either text the lines that the other has too and joins what is left by field name. A tile's line
 * is then split into its bytes, while another field is reported as a whole. The list follows the
 * order of the field names, as it is made from a std::map.
 */
#include "support/game_difference.h"

#include <cctype>
#include <map>
#include <sstream>
#include <string_view>
#include <unordered_set>

namespace {

constexpr const char *NOTHING = "nothing";

// The views point into the text, which must outlive them. A line counts once a newline ends it.
std::vector<std::string_view> SplitLines(std::string_view text)
{
	std::vector<std::string_view> lines;
	for (size_t end; (end = text.find('\n')) != std::string_view::npos; text.remove_prefix(end + 1)) {
		lines.push_back(text.substr(0, end));
	}
	return lines;
}

/** What each line says about its field, but for those that the other state has, too: most of them. */
std::map<std::string, std::string> ReadOwnLines(const std::string &state, const std::string &other)
{
	const std::vector<std::string_view> lines = SplitLines(other);
	const std::unordered_set<std::string_view> known(lines.begin(), lines.end());
	std::map<std::string, std::string> fields;
	for (const std::string_view line : SplitLines(state)) {
		const size_t colon = line.find(": ");
		// "VEHS 12 subtype: 4" is kept as field "VEHS 12 subtype" with value "4". Should a field
		// come twice, its later line wins.
		if (!known.contains(line)) fields[std::string(line.substr(0, colon))] = line.substr(colon + 2);
	}
	return fields;
}

// Drops digits, and a space that would follow another: "VEHS 12 subtype" becomes "VEHS subtype",
// so that equal changes of many objects share a kind.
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
	// Both sides are read in step, so they must name their bytes in the same order, with the type
	// ahead of those that it labels.
	for (std::string name, old_byte, new_byte; old_bytes >> name >> old_byte && new_bytes >> name >> new_byte;) {
		if (name == "type") type = old_byte;
		if (old_byte == new_byte) continue;
		differences.push_back({"tile " + type + " " + name, tile + " (" + before + ") " + name, old_byte, new_byte});
	}
}

} // namespace

std::vector<Difference> FindDifferences(const std::string &before, const std::string &after)
{
	const std::map<std::string, std::string> then = ReadOwnLines(before, after);
	std::map<std::string, std::string> now = ReadOwnLines(after, before);
	// Fields that are gone join the others here, so that one loop meets them all; try_emplace
	// leaves present values alone.
	for (const auto &[field, value] : then) now.try_emplace(field, NOTHING);

	std::vector<Difference> differences;
	for (const auto &[field, value] : now) {
		const auto found = then.find(field);
		const std::string old = found != then.end() ? found->second : NOTHING;
		if (field.starts_with("tile ")) {
			CompareTiles(differences, field, old, value);
		} else {
			differences.push_back({WithoutNumbers(field), field, old, value});
		}
	}
	return differences;
}
