/**
 * Text files of named groups with keys and values.
 *
 * A file that is read, changed in a few values and written back keeps its comments, its order and what nobody knows.
 * Invariant: every value that is written is read back the same.
 */
#pragma once

#include <list>
#include <optional>
#include <string>
#include <string_view>

#include "files/fileio.h"

struct IniItem {
	std::string name;
	std::optional<std::string> value; ///< nothing: only the key stands there
	std::string comment;              ///< the lines before it
	bool quoted = false;              ///< the value stands in quotes even if it could do without

	bool operator==(const IniItem &) const = default;
	void SetValue(std::optional<std::string> text, bool in_quotes = false)
	{
		this->value = std::move(text);
		this->quoted = in_quotes;
	}
};

struct IniGroup {
	std::string name;
	std::string comment;
	std::list<IniItem> items;

	/** The first item of a name; without one a new item if `create` says so, else null. */
	IniItem *GetItem(std::string_view name, bool create = false);
	void Clear() { this->items.clear(); }
	bool operator==(const IniGroup &) const = default;
};

class IniFile {
public:
	/**
	 * Adds what a file holds. With NO_DIRECTORY `filename` is exactly the path. False when the file is there but could
	 * not be read to its end.
	 */
	bool LoadFromDisk(const std::string &filename, Subdirectory subdir = DATA_DIR);

	/** The same for a text. */
	void Parse(std::string_view text);

	/**
	 * Writes a file that only its owner can read. False when that failed: the reason has been told, and the old file
	 * is still there.
	 */
	bool SaveToDisk(const std::string &filename) const;

	/** The first group of a name; without one, a new group at the end. */
	IniGroup &GetGroup(std::string_view name);
	/** Removes all groups of a name: a second one would take the place of the first. */
	void RemoveGroup(std::string_view name);
	bool operator==(const IniFile &) const = default;

	std::list<IniGroup> groups;
	std::string comment; ///< the lines after everything else

private:
	std::string Format() const;
};
