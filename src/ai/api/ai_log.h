#pragma once

#include <string>

#include "ai/ai_object.h"
#include "ai/ai_storage.h"
#include "ai/script_class.h"

/**
 * What a script has to say to its author. The game shows the last 80 lines of each company. A message ends at its first
 * line break.
 */
class AILog : public AIObject {
public:
	static const ApiClass script_class;

	/** Something that the author may want to know. */
	static void Info(const std::string &message);
	/** Something that isn't as it should be. */
	static void Warning(const std::string &message);
	/** Something that went wrong. */
	static void Error(const std::string &message);

	/* Any line, about the company that acts. */
	static void Log(AILogType type, std::string_view message);
};
