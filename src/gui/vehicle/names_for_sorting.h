/**
 * Names while a list is sorted by them.
 */
#pragma once

#include <string>
#include <unordered_map>

#include "base/strings_type.h"
#include "text/strings_func.h"

/** Each name is formatted once per sort. Whoever has sorted calls `Forget`, because names change. */
class NamesForSorting {
public:
	/** The text has the thing's number as parameter. */
	explicit NamesForSorting(StringID text) : text(text) {}

	const std::string &Get(uint32_t id)
	{
		const auto [name, is_new] = this->names.try_emplace(id);
		if (is_new) name->second = GetString(this->text, {id});
		return name->second;
	}
	void Forget() { this->names.clear(); }

private:
	StringID text;
	std::unordered_map<uint32_t, std::string> names;
};
