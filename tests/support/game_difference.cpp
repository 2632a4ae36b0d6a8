#include "support/game_difference.h"

#include <cctype>
#include <sstream>

namespace {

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

} // namespace

std::map<std::string, std::string> FindDifferences(const std::string &before, const std::string &after)
{
	std::map<std::string, std::string> then = ReadState(before);
	std::map<std::string, std::string> now = ReadState(after);
	for (const auto &[field, value] : then) now.try_emplace(field, "nothing");

	std::map<std::string, std::string> differences;
	for (const auto &[field, value] : now) {
		const std::string &old = then.try_emplace(field, "nothing").first->second;
		if (value == old) continue;
		const std::string change = field + ": " + old + " became " + value;
		if (!field.starts_with("tile ")) {
			differences.try_emplace(WithoutNumbers(field), change);
			continue;
		}
		std::istringstream old_bytes(old);
		std::istringstream new_bytes(value);
		std::string type;
		for (std::string name, byte, new_byte; old_bytes >> name >> byte && new_bytes >> name >> new_byte;) {
			if (name == "type") type = byte;
			if (byte != new_byte) differences.try_emplace("tile " + type + " " + name, change);
		}
	}
	return differences;
}
