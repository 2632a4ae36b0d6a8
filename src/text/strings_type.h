/** The number of a text; `catalogue/texts.h` has a constant for each. */
#pragma once

#include "base/strings_type.h"
