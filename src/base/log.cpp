/**
 * What the program says about itself: diagnostics by category, fatal errors, information.
 */
#include "base/log.h"

#include <cstdarg>
#include <cstdio>
#include <cstdlib>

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

#define FORMAT_MESSAGE(buffer, format)                                                                                 \
	va_list arguments;                                                                                                 \
	va_start(arguments, format);                                                                                       \
	std::vsnprintf(buffer, sizeof(buffer), format, arguments);                                                         \
	va_end(arguments)

void debug(const char *category, const char *format, ...)
{
	char message[1024];
	FORMAT_MESSAGE(message, format);
	std::fprintf(stderr, "%sdbg: [%s] %s\n", GetLogPrefix().c_str(), category, message);
}

std::string GetLogPrefix() { return {}; }

void error(const char *format, ...)
{
	char message[512];
	FORMAT_MESSAGE(message, format);
	std::fprintf(stderr, "Error: %s\n", message);
	std::abort();
}

void usererror(const char *format, ...)
{
	char message[1024];
	FORMAT_MESSAGE(message, format);
	std::fprintf(stderr, "Error: %s\n", message);
	std::exit(1);
}

void ShowInfoF(const char *format, ...)
{
	char message[1024];
	FORMAT_MESSAGE(message, format);
	std::fprintf(stderr, "%s\n", message);
}
