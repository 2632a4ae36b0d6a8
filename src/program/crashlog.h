/**
 * What is left for those who look into a crash: a report, the game and a picture of the screen.
 */
#pragma once

#include <cstddef>
#include <string>

#include "base/string_func.h"

/** Text in memory of its own: when the program crashes, there may be no other. What doesn't fit is cut. */
class CrashText {
public:
	void Add(const char *format, ...) PRINTF_LIKE(2, 3);
	const char *Text() const { return this->text; }
	size_t Length() const { return this->length; }

private:
	char text[65536] = "";
	size_t length = 0;
};

class CrashLog {
public:
	explicit CrashLog(int signum) : signum(signum) {}

	/** Writes and saves everything that can be had; false when a part of it failed. Only the first call does. */
	bool MakeCrashLog() const;
	void FillCrashLog(CrashText &report) const;

	/** From now on a crash leaves a report. */
	static void InitialiseCrashLog();
	/** Why the program ends itself; the text must stay where it is. */
	static void SetErrorMessage(const char *message) { CrashLog::message = message; }
	/** Gives screen and loudspeaker back. */
	static void AfterCrashLogCleanup();

private:
	void LogError(CrashText &report) const;
	static void LogQuarvexVersion(CrashText &report);
	static void LogStacktrace(CrashText &report);
	static void LogOSVersion(CrashText &report);
	static void LogCompiler(CrashText &report);
	static void LogConfiguration(CrashText &report);
	static void LogLibraries(CrashText &report);
	static void LogGamelog(CrashText &report);

	/* These tell the name of the file, or nothing. */
	static std::string WriteCrashLog();
	static std::string WriteSavegame();
	static std::string WriteScreenshot();

	static const char *message;

	int signum;
};
