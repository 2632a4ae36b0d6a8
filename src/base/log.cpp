/**
 * What the program says about itself: diagnostics by category, fatal errors, information.
 */
#include "base/log.h"

#include <sys/socket.h>

#include <cstdarg>
#include <cstdio>
#include <cstdlib>
#include <cstring>
#include <ctime>
#include <string_view>

#include "base/os.h"

// Formats each message into a fixed stack buffer and passes it on. debug() picks one way out: the
// socket if there is one, else the desync log for that category, else terminal and console. It
// doesn't look at levels itself: the DEBUG macro tests these variables before the call, and
// SetDebugString sets them through the table that ties them to names. error() and usererror() show
// their message, then end the process.
int _debug_ai_level;
int _debug_driver_level;
int _debug_grf_level;
int _debug_map_level;
int _debug_misc_level;
int _debug_net_level;
int _debug_sprite_level;
int _debug_oldloader_level;
int _debug_npf_level;
int _debug_zodi_level;
int _debug_freetype_level;
int _debug_sl_level;
int _debug_gamelog_level;
int _debug_desync_level;
int _debug_console_level;

int _debug_socket = -1;

namespace {

struct DebugLevel {
	std::string_view name;
	int *level;
};

// A name may hold only the letters a to z, since SetDebugString stops reading it at anything else.
constexpr DebugLevel debug_level[] = {
	{"ai", &_debug_ai_level},
	{"driver", &_debug_driver_level},
	{"grf", &_debug_grf_level},
	{"map", &_debug_map_level},
	{"misc", &_debug_misc_level},
	{"net", &_debug_net_level},
	{"sprite", &_debug_sprite_level},
	{"oldloader", &_debug_oldloader_level},
	{"npf", &_debug_npf_level},
	{"zodi", &_debug_zodi_level},
	{"freetype", &_debug_freetype_level},
	{"sl", &_debug_sl_level},
	{"gamelog", &_debug_gamelog_level},
	{"desync", &_debug_desync_level},
	{"console", &_debug_console_level},
};

/** The desync log is opened once, and what it holds must outlast a crash. */
void WriteDesyncLine(const std::string &line)
{
	// Opened when the first line is written; a failed open is remembered as null and not tried
	// again.
	static FILE *log = OpenDesyncLog();
	if (log == nullptr) return;
	std::fputs(line.c_str(), log);
	std::fflush(log);
}

// Moves text behind the number. Base 0 also takes hexadecimal and octal, so "010" gives 8; without
// digits the result is 0 and text stays put.
int ReadNumber(const char *&text)
{
	char *end;
	const int number = static_cast<int>(std::strtoul(text, &end, 0));
	text = end;
	return number;
}

} // namespace

// Declares a variable in the calling function, so it can stand there only once. The buffer must be
// an array, or sizeof would give the size of a pointer; longer messages are cut.
#define FORMAT_MESSAGE(buffer, format)                                                                                 \
	va_list arguments;                                                                                                 \
	va_start(arguments, format);                                                                                       \
	std::vsnprintf(buffer, sizeof(buffer), format, arguments);                                                         \
	va_end(arguments)

void debug(const char *category, const char *format, ...)
{
	char message[1024];
	FORMAT_MESSAGE(message, format);

	if (_debug_socket == -1 && std::string_view(category) == "desync") {
		WriteDesyncLine(GetLogPrefix() + message + "\n");
		return;
	}

	const std::string line = GetLogPrefix() + "dbg: [" + category + "] " + message + "\n";
	if (_debug_socket != -1) {
		// Without MSG_NOSIGNAL, a connection closed at the far end could end the program by
		// SIGPIPE.
		send(_debug_socket, line.data(), line.size(), MSG_NOSIGNAL);
	} else {
		std::fputs(ForTerminal(line).c_str(), stderr);
		IConsoleDebug(category, message);
	}
}

std::string GetLogPrefix()
{
	if (!AreLogLinesDated()) return {};
	char prefix[24];
	const std::time_t now = std::time(nullptr);
	std::strftime(prefix, sizeof(prefix), "[%Y-%m-%d %H:%M:%S] ", std::localtime(&now));
	return prefix;
}

void SetDebugString(const char *text)
{
	// A number in front goes to all categories, and later entries override it: "2,net=6" leaves
	// net at 6 and the others at 2.
	if (*text >= '0' && *text <= '9') {
		const int level = ReadNumber(text);
		for (const DebugLevel &category : debug_level) *category.level = level;
	}

	for (;;) {
		text += std::strspn(text, " ,\t");
		if (*text == '\0') return;

		const char *start = text;
		while (*text >= 'a' && *text <= 'z') text++;
		const std::string_view name(start, text - start);
		if (*text == '=') text++;
		const int level = ReadNumber(text);

		int *variable = nullptr;
		for (const DebugLevel &category : debug_level) {
			if (category.name == name) variable = category.level;
		}
		// An entry without a letter gives an empty name, which matches nothing, so the loop can't
		// stand still.
		if (variable == nullptr) {
			ShowInfoF("Unknown debug level '%.*s'", static_cast<int>(text - start), start);
			return;
		}
		*variable = level;
	}
}

std::string GetDebugString()
{
	std::string text;
	for (const DebugLevel &category : debug_level) {
		if (!text.empty()) text += ", ";
		text += std::string(category.name) + "=" + std::to_string(*category.level);
	}
	return text;
}

void error(const char *format, ...)
{
	char message[512];
	FORMAT_MESSAGE(message, format);
	ShowOSErrorBox(message);
	// The buffer stays valid for whoever keeps the pointer, because abort() follows and this frame
	// never ends.
	NoteFatalError(message);
	std::abort();
}

void usererror(const char *format, ...)
{
	char message[512];
	FORMAT_MESSAGE(message, format);
	ShowOSErrorBox(message);
	GiveBackScreen();
	std::exit(1);
}

void ShowInfoF(const char *format, ...)
{
	char message[1024];
	FORMAT_MESSAGE(message, format);
	ShowInfo(message);
}
