/**
 * What the sources of the window system tell each other about the pointer.
 */
#pragma once

#include <cstdint>

struct NWidgetCore;
struct Window;

extern int _input_events_this_tick;     ///< clicks and turns of the wheel since the last frame
extern uint8_t _scroller_click_timeout; ///< ticks until a held arrow of a scrollbar scrolls again
extern Window *_mouseover_last_w;

/** Windows that were closed since the last frame leave the list and the memory. */
void FreeClosedWindows();

/** A new game's clock starts again: its first click is never the second one of a double click. */
void ForgetLastClick();

/** Once per frame: turns what the pointer did into events of windows. */
void HandleMouseEvents();
void ScrollbarClickHandler(Window *w, const NWidgetCore *nw, int x, int y);
/** The pointer holds a thumb: where that is, and how far it can go. */
void StartScrollbarDrag(int thumb_start, int track_size);
