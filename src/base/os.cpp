/** What a Linux without a desktop offers. */
#include "base/os.h"

#include <unistd.h>

#include <chrono>
#include <cstdio>
#include <thread>

#include "base/string_func.h"

// Wraps a few system calls and gives fixed answers for what isn't there, such as the clipboard.
// Both functions that print pass their text through ForTerminal first.
void CSleep(int milliseconds) { std::this_thread::sleep_for(std::chrono::milliseconds(milliseconds)); }

void CloseOtherFiles(int but)
{
	constexpr int MOST_OPEN_FILES = 1024; // that the game may have
	// Numbers that aren't open make close() fail, which does no harm here.
	for (int fd = STDERR_FILENO + 1; fd < MOST_OPEN_FILES; fd++) {
		if (fd != but) close(fd);
	}
}

void ShowInfo(const char *text) { std::fprintf(stderr, "%s\n", ForTerminal(text).c_str()); }

void ShowOSErrorBox(const char *text)
{
	const bool in_colour = isatty(STDERR_FILENO) != 0;
	// The colour codes stand in the format, because ForTerminal would replace their escape
	// character.
	std::fprintf(stderr, in_colour ? "\33[1;31mError: %s\33[0;39m\n" : "Error: %s\n", ForTerminal(text).c_str());
}

std::string ForTerminal(std::string_view text)
{
	constexpr WChar DELETE = 0x7F; // up to U+009F come further control codes
	constexpr WChar FIRST_LETTER_AFTER = 0xA0;
	std::string harmless;
	// Goes by characters, not bytes: 0x80 is a control code by itself, but also the second byte of
	// "À".
	for (const WChar c : Utf8View(text)) {
		const bool is_control = c < ' ' || (c >= DELETE && c < FIRST_LETTER_AFTER);
		Utf8Append(harmless, is_control && c != '\n' ? '?' : c);
	}
	return harmless;
}

std::optional<std::string> GetClipboardContents() { return std::nullopt; }

uint64_t qvxd_rdtsc() { return 0; }
