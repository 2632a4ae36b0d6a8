/** Why a name is refused. */
#include "command/rename.h"

#include "catalogue/texts/error.h"

// Gives both refusals for new names; length counts in bytes, so 30 pass and 31 fail.
CommandCost CheckNameLength(std::string_view name)
{
	return name.size() <= MAX_NAME_LENGTH ? CommandCost() : CMD_ERROR;
}

CommandCost NameNotUnique() { return CommandCost(TXT_ERROR_NAME_NOT_UNIQUE); }
