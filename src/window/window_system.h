/**
 * The windows as a whole: from the start of the program to its end, and from frame to frame.
 */
#pragma once

struct Window;

void InitWindowSystem();
void UnInitWindowSystem();
/** Whether all windows close now, because the program ends or another game begins. */
bool IsWindowSystemClosing();
/** Closes all windows and begins anew. */
void ResetWindowSystem();

/** Puts a window in front of all but those that are always on top. */
void LinkNewWindow(Window *w);
/** A window is closed: nobody finds it any more. */
void TakeClassFromWindow(Window *w);
/** Windows that were closed since the last frame leave the list and the memory. */
void FreeClosedWindows();

/** Once per frame: what the player did. */
void InputLoop();
/** Once per tick. */
void CallWindowTickEvent();
