/**
 * The console's commands for files, and which names it takes.
 *
 * A name that was typed, maybe by somebody far away, never leads out of the game's own folders.
 */
#pragma once

#include <span>
#include <string>

/** Whether a name is that of a file, without any folder. */
bool IsPlainFileName(const std::string &name);

bool ConListFiles(std::span<const std::string> argv);
bool ConChangeDirectory(std::span<const std::string> argv);
bool ConPrintWorkingDirectory(std::span<const std::string> argv);
bool ConLoad(std::span<const std::string> argv);
bool ConSave(std::span<const std::string> argv);
bool ConRemove(std::span<const std::string> argv);
