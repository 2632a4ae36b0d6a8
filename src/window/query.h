/**
 * Yes or no: a question that a player must answer.
 */
#pragma once

#include "base/strings_type.h"

struct Window;

/** Gets the window that asked, or null. */
using QueryCallbackProc = void(Window *parent, bool confirmed);

/** Asks with the text parameters that are set now. */
void ShowQuery(StringID caption, StringID message, Window *parent, QueryCallbackProc *callback);
