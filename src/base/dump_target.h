/**
 * Readable dumps of nested structures, for the hunt for faults.
 *
 * Every structure is named by the path on which it was reached first; where it appears again, that path can stand for
 * it.
 */
#pragma once

#include <cstdint>
#include <map>
#include <string>
#include <utility>
#include <vector>

#include "base/log.h"

class DumpTarget {
public:
	void WriteLine(const char *format, ...) PRINTF_LIKE(2, 3);
	void WriteValue(const char *name, const std::string &value);

	void BeginStruct(uint32_t type_id, const char *name, const void *ptr);
	void EndStruct();

	/** The path of a structure that was dumped before; null when it wasn't. */
	const std::string *FindKnownName(uint32_t type_id, const void *ptr) const;
	/** The path of the innermost open structure. */
	std::string GetCurrentStructName() const;

	/** The last number given to a kind of structure; each kind takes the next one at its first use. */
	static uint32_t &LastTypeId();

	const std::string &Text() const { return this->text; }

private:
	using KnownStructKey = std::pair<const void *, uint32_t>;

	void WriteIndent();

	std::string text;
	int indent_level = 0;
	std::vector<std::string> struct_path_stack;
	std::map<KnownStructKey, std::string> known_structs;
};
