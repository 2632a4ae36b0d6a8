/**
 * What the drawing code and the video driver ask of the windows.
 */
#pragma once

#include <cstdint>

/** Once per frame: windows tick, and what has changed is drawn. */
void UpdateWindows();

/** Draws a part of the screen again, window by window; the right and bottom edges don't belong to it. */
void DrawOverlappedWindowForAll(int left, int top, int right, int bottom);

/** The video driver has made a screen of another size. */
void GameSizeChanged();

/** A key: its code in the upper 16 bits, its character in the lower ones. */
void HandleKeypress(uint32_t raw_key);
void HandleCtrlChanged();
