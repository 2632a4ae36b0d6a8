/** Pictures and letters for tests, loaded from files as the game loads its own. */
#pragma once

#include <span>
#include <string>
#include <vector>

#include "catalogue/sprites.h"
#include "files/fileio.h"
#include "files/slots.h"
#include "gfx/fontcache.h"
#include "gfx/gfx_func.h"
#include "gfx/spritecache.h"
#include "pack/grf.h"
#include "support/temp_directory.h"

/** Registers the pictures of a file under the numbers from `first` on, and tells how many there are. */
inline int LoadPictures(
	const TempDirectory &dir, const std::string &name, SpriteID first, std::span<const uint8_t> bytes, int slot = 5)
{
	_searchpaths[SP_BINARY_DIR] = dir.path;
	dir.Write("data/" + name, bytes);
	FioOpenFile(slot, name);
	int count = 0;
	while (LoadNextSprite(first + count, slot, count)) count++;
	return count;
}

/** A white square of 8 x 8 pixels is shown in place of every picture. */
inline void LoadOnePicture(const TempDirectory &dir, int slot = 5)
{
	pack::GrfFile file(pack::GrfFile::Kind::BASE);
	file.Picture({8, 8, 0, 0}, std::vector<uint8_t>(8 * 8, 15));
	LoadPictures(dir, "any.grf", SPR_QUERY, file.Bytes(), slot);
}

/** Every letter is a box, which takes 6 pixels in the normal size, 4 in the small and 10 in the large one. */
inline void LoadLetters(const TempDirectory &dir)
{
	pack::GrfFile file(pack::GrfFile::Kind::BASE);
	const std::vector<uint8_t> pixels(9 * 5, 1);
	for (const pack::PictureFrame &box : {pack::PictureFrame{6, 5, 0, 0}, {3, 5, 0, 0}, {9, 5, 0, 0}}) {
		for (int i = 0; i < 224; i++) file.Picture(box, std::span(pixels).first(box.width * box.height));
	}
	LoadPictures(dir, "letters.grf", SPR_FONT_NORMAL, file.Bytes());
	InitializeUnicodeGlyphMap();
	LoadStringWidthTable();
}
