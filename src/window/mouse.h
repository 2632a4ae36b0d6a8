/**
 * What the pointer does to windows; for the window system alone.
 */
#pragma once

#include <cstdint>

#include "base/geometry_type.h"

struct NWidgetCore;
struct Window;
enum EventState : uint8_t;
enum WindowFlags : uint32_t;

extern int _input_events_this_tick;     ///< clicks and turns of the wheel since the last frame
extern uint8_t _scroller_click_timeout; ///< ticks until a held arrow of a scrollbar scrolls again
extern Window *_mouseover_last_w;

/** A new game's clock starts again: its first click is never the second one of a double click. */
void ForgetLastClick();

/** Once per frame: turns what the pointer did into events of windows. */
void HandleMouseEvents();

/* Drags, which go on until the button is released. */

/** Whether the player draws on the map, scrolls it, or moves a vehicle: that ends where the pointer is then. */
bool IsDragging();
/** The title bar or the resize box was taken hold of. */
void StartWindowDrag(Window *w, WindowFlags flag, Point delta);
EventState HandleWindowDragging();

void ScrollbarClickHandler(Window *w, const NWidgetCore *nw, int x, int y);
EventState HandleScrollbarScrolling();
