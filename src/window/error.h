/**
 * Bell: the player must hear that something went wrong, or how something ended.
 */
#pragma once

#include "base/strings_type.h"

/**
 * Shows a headline and a detail, or INVALID_STRING_ID for none, with the parameters that are set now. The position is
 * that of the place on the map in world units, 0 for none. With `stay` the message waits until the player closes it.
 */
void ShowErrorMessage(StringID summary, StringID detail, int x, int y, bool stay = false);
/** The same for what is no failure, so that it doesn't look like one. */
void ShowNote(StringID text, int x = 0, int y = 0);
