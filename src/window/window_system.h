/**
 * The windows as a whole: from the start of the program to its end, and from frame to frame.
 */
#pragma once

void InitWindowSystem();
void UnInitWindowSystem();
/** Whether all windows close now, because the program ends or another game begins. */
bool IsWindowSystemClosing();
/** Closes all windows and begins anew. */
void ResetWindowSystem();

/** Once per frame: what the player did. */
void InputLoop();
/** Once per tick. */
void CallWindowTickEvent();
