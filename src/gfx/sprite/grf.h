/**
 * Pictures of GRF files: palette indices, packed.
 */
#pragma once

#include "gfx/sprite/spriteloader.h"

class SpriteLoaderGrf : public SpriteLoader {
public:
	bool LoadSprite(Sprite *sprite, uint8_t file_slot, size_t file_pos, SpriteType sprite_type) override;
};
