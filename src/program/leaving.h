/**
 * Leaving the program: the player who wants it finds his last game again, whichever way the program ended.
 */
#pragma once

/** A library ends the program, because the display is gone: everything that can be saved is, and no window hears of it.
 */
void RescueBeforeExit();
