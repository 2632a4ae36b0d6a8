/** The memory of the picture that is being read. */
#include "gfx/sprite/spriteloader.h"

#include <cstring>
#include <vector>

void SpriteLoader::Sprite::AllocateData()
{
	static std::vector<Pixel> buffer; // only grows
	const size_t count = static_cast<size_t>(this->width) * this->height;
	if (buffer.size() < count) buffer.resize(count);
	this->data = buffer.data();
	std::memset(static_cast<void *>(this->data), 0, count * sizeof(Pixel));
}
