/**
 * Keys as windows get them: a letter or digit is its upper-case character, and what is held down is added.
 */
#pragma once

#include <cstdint>

#include "base/enum_type.h"

enum WindowKeyCode : uint16_t {
	WKC_NONE = 0,
	WKC_ESC = 1,
	WKC_BACKSPACE = 2,
	WKC_DELETE = 4,
	WKC_PAGEUP = 5,
	WKC_PAGEDOWN = 6,
	WKC_END = 7,
	WKC_HOME = 8,
	WKC_LEFT = 9,
	WKC_UP = 10,
	WKC_RIGHT = 11,
	WKC_DOWN = 12,
	WKC_RETURN = 13,
	WKC_TAB = 14,
	WKC_SPACE = 32,
	WKC_F1 = 33, ///< F2 to F12 follow
	WKC_F12 = 44,
	WKC_BACKQUOTE = 45,
	WKC_PAUSE = 46,
	WKC_NUM_MINUS = 140,
	WKC_NUM_PLUS = 141,
	WKC_NUM_ENTER = 142,
	WKC_EQUALS = 146,
	WKC_MINUS = 153,

	WKC_META = 0x1000,
	WKC_ALT = 0x2000,
	WKC_CTRL = 0x4000,
	WKC_SHIFT = 0x8000,
};
DECLARE_ENUM_AS_BIT_SET(WindowKeyCode)

/** Whether whoever was asked has dealt with a key. */
enum EventState : uint8_t {
	ES_HANDLED,
	ES_NOT_HANDLED,
};
