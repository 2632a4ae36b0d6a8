/**
 * Questions that a player must answer.
 */
#pragma once

#include <cstdint>

#include "base/enum_type.h"
#include "base/string_func.h"
#include "base/strings_type.h"

struct Window;

/** Gets the window that asked, or null. */
using QueryCallbackProc = void(Window *parent, bool confirmed);

/** Yes or no, asked with the text parameters that are set now. It is answered exactly once; closing it says no. */
void ShowQuery(StringID caption, StringID message, Window *parent, QueryCallbackProc *callback);

enum QueryStringFlags : uint8_t {
	QUERY_NONE = 0,
	QUERY_REPORT_UNCHANGED = 1, ///< an answer like the text at the start is told, too
	QUERY_SHOW_DEFAULT = 2,     ///< a button answers with an empty text
	QUERY_SECRET = 4,           ///< a password: it is shown as stars
};
DECLARE_ENUM_AS_BIT_SET(QueryStringFlags)

/**
 * Asks for a text. It starts as `str`, and may have `size` bytes with an ending zero and `width` pixels, 0 for any. The
 * window that asked hears the answer in `OnQueryTextFinished`.
 */
void ShowQueryString(StringID str, StringID caption, uint16_t size, uint16_t width, Window *parent,
	CharSetFilter filter = CS_ALPHANUMERAL, QueryStringFlags flags = QUERY_NONE);
