/**
 * The functions that are being run.
 */
#pragma once

#include <functional>

/** Loads what is needed, while the program still works. */
void PrepareStacktrace();

/** Describes each function, the innermost first; false where nobody knows them. */
bool ForEachStackFrame(const std::function<void(const char *)> &proc);
