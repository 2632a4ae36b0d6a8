/**
 * Bell: the base pictures are loaded; the set's extra file and the player's add-ons follow.
 */
#pragma once

#include <string>

#include "gfx/palette.h"
#include "gfx/sprite_type.h"

/**
 * Loads the extra file and then the active add-ons; their pictures count from `load_index`, their files from a slot.
 */
void LoadAddOns(const std::string &extra_file, PaletteType extra_palette, SpriteID load_index, int file_slot);

/** The arrangement of colours is settled, and the add-ons' descriptions depend on it. */
void UpdateNewGRFConfigPalette();
