/**
 * The operating system, as far as the standard library does not know it.
 */
#pragma once

#include <cstdint>
#include <optional>
#include <string>
#include <string_view>

/** Does nothing for some milliseconds. */
void CSleep(int milliseconds);

/** For a new process: closes what it has taken over from the game, but for the standard streams and `but`. */
void CloseOtherFiles(int but = -1);

/** Tells the person at the terminal something. */
void ShowInfo(const char *text);
/** Tells the person at the terminal why the program ends. */
void ShowOSErrorBox(const char *text);

/** A text as a terminal may get it: it would obey control codes, so only line breaks stay. */
std::string ForTerminal(std::string_view text);

/** What was copied in another program; a handheld has no such thing. */
std::optional<std::string> GetClipboardContents();

/** A count of the processor's steps, by which the log times searches for a way; always 0. */
uint64_t qvxd_rdtsc();
