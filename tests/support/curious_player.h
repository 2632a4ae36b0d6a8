/** A player who wants to know everything: opens each window about the running game, and looks at it. */
#pragma once

/** There must be a screen. The world stays as it is. */
void LookAtEverything();
