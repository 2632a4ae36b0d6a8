/*
 * Writes what scripts report into the log of the company that acts. The three script functions and
 * their C++ twins all meet in `Log`, which stores the line, prints it as debug output and has the
 * company's debug window redrawn.
 */
#include "ai/api/ai_log.h"

#include "ai/script_convert.h"
#include "base/log.h"
#include "base/string_func.h"
#include "script/scrmem.h"
#include "window/window_func.h"

namespace {

constexpr size_t MAX_LINES = 80;

/** Keeps the line break at which the message ends. */
template <AILogType type>
int32_t LogMessage(ScrVM *v)
{
	try {
		AILog::Log(type, ScrConvert::GetText(v, 2, SVS_ALLOW_NEWLINE));
	} catch (const ScriptError &error) {
		return ScrConvert::Fail(v, error);
	}
	return 0;
}

constexpr ScriptMember MEMBERS[] = {
	CONSTRUCTOR(AILog),
	ScrConvert::Row("Info", LogMessage<AILogType::INFO>, ".."),
	ScrConvert::Row("Warning", LogMessage<AILogType::WARNING>, ".."),
	ScrConvert::Row("Error", LogMessage<AILogType::ERROR>, ".."),
};

} // namespace

const ApiClass AILog::script_class("AILog", MEMBERS);

void AILog::Info(const std::string &message) { Log(AILogType::INFO, message); }
void AILog::Warning(const std::string &message) { Log(AILogType::WARNING, message); }
void AILog::Error(const std::string &message) { Log(AILogType::ERROR, message); }

void AILog::Log(AILogType type, std::string_view message)
{
	_scr_account->Delay(AILogLine::DELAY);
	// Without a line break `find` gives `npos`, and `substr` keeps the whole message.
	const std::string line = str_validate(message.substr(0, message.find('\n')));
	AIStorage &storage = GetStorage();
	// The oldest line goes before a new one comes, so the 81st message pushes out the first.
	if (storage.log.size() == MAX_LINES) storage.log.pop_front();
	storage.log.push_back({type, line});

	constexpr char LETTERS[] = "SEPWI";
	// The value of a type is its debug level and also its index in `LETTERS`, so a new type needs
	// a letter at its place.
	const int level = static_cast<int>(type);
	DEBUG(ai, level, "[%d] [%c] %s", storage.company, LETTERS[level], line.c_str());
	InvalidateWindowData(WCL_AI_DEBUG, 0, storage.company);
}
