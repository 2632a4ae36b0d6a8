#include "ai/api/checks.h"

#include "ai/ai_storage.h"
#include "command/rename.h"

bool Require(bool met, uint32_t error)
{
	if (!met) AIObject::GetStorage().last_error = error;
	return met;
}

bool RequireName(const std::optional<std::string> &name)
{
	return Require(name && !name->empty()) &&
		   Require(name->size() <= MAX_NAME_LENGTH, AIError::ERR_PRECONDITION_STRING_TOO_LONG);
}
