/**
 * Pictures in true colours that take the place of those in GRF files.
 *
 * Picture 12 of "base.grf" is replaced by sprites/base/12.png, whose texts "x_offs" and "y_offs" tell where it is
 * drawn. The palette indices in sprites/base/12m.png mark what is recoloured.
 */
#pragma once

#include "gfx/sprite/spriteloader.h"

class SpriteLoaderPNG : public SpriteLoader {
public:
	/** Here `file_pos` is the picture's number in its file. */
	bool LoadSprite(Sprite *sprite, uint8_t file_slot, size_t file_pos, SpriteType sprite_type) override;

	/** Which GRF files have pictures is looked up again. */
	static void ForgetFolders();
};
