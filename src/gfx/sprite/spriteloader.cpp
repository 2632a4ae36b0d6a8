/** The memory of the picture that is being read. */
#include "gfx/sprite/spriteloader.h"

#include <vector>

void SpriteLoader::Sprite::AllocateData()
{
	static std::vector<Pixel> buffer;
	buffer.assign(static_cast<size_t>(this->width) * this->height, Pixel());
	this->data = buffer.data();
}
