/** What a Linux without a desktop offers. */
#include "base/os.h"

#include <unistd.h>

#include <chrono>
#include <cstdio>
#include <thread>

void CSleep(int milliseconds) { std::this_thread::sleep_for(std::chrono::milliseconds(milliseconds)); }

void ShowInfo(const char *text) { std::fprintf(stderr, "%s\n", text); }

void ShowOSErrorBox(const char *text)
{
	const bool in_colour = isatty(STDERR_FILENO) != 0;
	std::fprintf(stderr, in_colour ? "\33[1;31mError: %s\33[0;39m\n" : "Error: %s\n", text);
}

std::string ForTerminal(std::string text)
{
	constexpr char FIRST_BYTE = '\xC2'; // of U+0080 to U+00BF
	constexpr uint8_t FIRST_HARMLESS = 0xA0;
	for (size_t at = 0; (at = text.find(FIRST_BYTE, at)) != std::string::npos; at++) {
		if (static_cast<uint8_t>(text[at + 1]) < FIRST_HARMLESS) text.replace(at, 2, "?");
	}
	return text;
}

std::optional<std::string> GetClipboardContents() { return std::nullopt; }

uint64_t qvxd_rdtsc() { return 0; }
