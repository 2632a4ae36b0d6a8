/** A player who wants to know everything: opens each window about the running game, and looks at it. */
#pragma once

#include <functional>

struct Window;

/** There must be a screen. The world stays as it is. `judge` sees each window while it is open. */
void LookAtEverything(const std::function<void(Window *)> &judge = {});
