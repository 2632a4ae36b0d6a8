/**
 * The way into the compiler.
 */
#pragma once

#include "script/scrobject.h"

/**
 * Compiles a source text in one pass; `result` becomes the function prototype of its main function.
 * False after a compile error, which is then the machine's last error; with `raise_error` the host's handler hears of
 * it.
 */
bool Compile(ScrVM *v, ScrLexerFeed feed, void *pointer, const char *source_name, ScrObjectPtr &result,
	bool raise_error, bool line_info);
