/**
 * Small texts over the map: money that rises from a vehicle, and how full it is loaded.
 */
#pragma once

#include "base/strings_type.h"
#include "gfx/gfx_type.h"

enum TextEffectMode : uint8_t {
	EFFECT_RISING, ///< goes up by a pixel per tick and ends
	EFFECT_STATIC, ///< stays until it is removed
};

using TextEffectID = uint16_t;
constexpr TextEffectID INVALID_TE_ID = 0xFFFF;

/** Shows a text with the first parameter that is set now, at a place on the picture of the whole world. */
TextEffectID AddTextEffect(StringID msg, int x, int y, uint8_t duration, TextEffectMode mode);
void UpdateTextEffect(TextEffectID effect_id, StringID msg);
void RemoveTextEffect(TextEffectID effect_id);

void InitTextEffects();
/** Once per tick. */
void MoveAllTextEffects();
void DrawTextEffects(DrawPixelInfo *dpi);
