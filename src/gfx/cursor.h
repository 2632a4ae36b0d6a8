/**
 * The pointer, and what the player holds down.
 *
 * Invariant: while `_cursor.drawn`, what the pointer covers is kept, and whoever changes the screen there takes the
 * pointer off it first.
 */
#pragma once

#include "gfx/gfx_type.h"

extern CursorState _cursor;

extern bool _left_button_down;
extern bool _left_button_clicked; ///< the press has been dealt with
extern bool _right_button_down;
extern bool _right_button_clicked;
extern bool _ctrl_pressed;
extern bool _shift_pressed;

/** Keys that scroll the map. */
enum DirectionKeys : uint8_t {
	DIRKEY_LEFT = 1,
	DIRKEY_UP = 2,
	DIRKEY_RIGHT = 4,
	DIRKEY_DOWN = 8,
};
extern uint8_t _dirkeys;

void SetMouseCursor(SpriteID sprite, PaletteID pal);
/** A cursor that moves through a sequence of frames. */
void SetAnimatedMouseCursor(const AnimCursor *table);
/** Once per tick: the next frame when it is time. */
void CursorTick();
/** After pictures have been loaded again. */
void UpdateCursorSize();

void DrawMouseCursor();
void UndrawMouseCursor();
