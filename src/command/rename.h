/**
 * What every command asks that gives something a name: the name is short, and nothing else of its kind has it.
 *
 *     const CommandCost allowed = CheckNewName<Company>(wish.name, &Company::custom_name);
 */
#pragma once

#include <string>
#include <string_view>

#include "command/command_record.h"
#include "command/command_type.h"

/** What all commands take that give something a name. An empty one gives back the first name. */
struct NewName {
	uint32_t thing = 0; ///< its number; companies rename only themselves
	std::string name = {};

	void Describe(CommandFields &fields)
	{
		fields.P1(0, 32, this->thing);
		fields.Text(this->name);
	}
};

/** In bytes; savegames and packets have room for no more. */
inline constexpr size_t MAX_NAME_LENGTH = 30;

/** For things that may be called the same, like signs. */
CommandCost CheckNameLength(std::string_view name);
/** The refusal of a name that something else has. */
CommandCost NameNotUnique();

/** `T` is kept in a pool, and `name_of_thing` is its member; no name at all is always allowed. */
template <class T>
CommandCost CheckNewName(std::string_view name, std::string T::*name_of_thing)
{
	if (name.empty()) return CommandCost();
	for (const T *other : T::Iterate()) {
		if (other->*name_of_thing == name) return NameNotUnique();
	}
	return CheckNameLength(name);
}
