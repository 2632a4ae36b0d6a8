/**
 * Leaving the program: the player who wants it finds his last game again, whichever way the program ended.
 */
#pragma once

/** A library ends the program because the display is gone: all is saved that can be, and no window hears of it. */
void RescueBeforeExit();
