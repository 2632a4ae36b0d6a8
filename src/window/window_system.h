/**
 * The windows as a whole: from the start of the program to its end, and from frame to frame.
 */
#pragma once

void InitWindowSystem();
void UnInitWindowSystem();
/** Closes all windows and begins anew. */
void ResetWindowSystem();

/** Once per frame: what the player did. */
void InputLoop();
/** Once per tick. */
void CallWindowTickEvent();
