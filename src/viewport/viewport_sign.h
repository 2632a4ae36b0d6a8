/**
 * The place of a label on the map: a town's or station's name, a sign's text.
 */
#pragma once

#include <cstdint>

#include "base/strings_type.h"

struct ViewportSign {
	int32_t center = 0; ///< on the screen of the whole world
	int32_t top = 0;
	uint16_t width_normal = 0; ///< on the screen

	/** Measures the text and moves the label; both its old and new place are drawn again. */
	void UpdatePosition(int center, int top, StringID text);
	void MarkDirty() const;
};
