/**
 * Bell: the player must hear that something went wrong.
 */
#pragma once

#include "base/strings_type.h"

/**
 * Shows a headline and a detail, or INVALID_STRING_ID for none, with the parameters that are set now. The position is
 * that of the place on the map in world units, 0 for none. With `stay` the message waits until the player closes it.
 */
void ShowErrorMessage(StringID summary, StringID detail, int x, int y, bool stay = false);
