/**
 * Small texts under the pointer.
 */
#pragma once

#include <vector>

#include "base/strings_type.h"
#include "text/strings_func.h"

/** Shows a text while the right button is held, or the left one; 0 takes it away. */
void GuiShowTooltips(StringID str, std::vector<StringParameter> params = {}, bool use_left_mouse_button = false);

/** Shows a text until it is taken away. */
void ShowTooltipAtRest(StringID str);
