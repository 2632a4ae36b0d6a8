/**
 * Letters for tests: a box for every character, 6 pixels wide in the normal size, 4 in the small and 10 in the large
 * one.
 */
#pragma once

#include <string>
#include <vector>

#include "catalogue/sprites.h"
#include "files/fileio.h"
#include "files/slots.h"
#include "gfx/fontcache.h"
#include "gfx/gfx_func.h"
#include "gfx/palette.h"
#include "pack/grf.h"
#include "support/temp_directory.h"

inline void LoadLetters(const TempDirectory &dir)
{
	constexpr int SLOT = 5;
	_searchpaths = {};
	_searchpaths[SP_BINARY_DIR] = dir.path;
	_palette_remap_grf = {};
	GfxInitSpriteMem();

	pack::GrfFile file(pack::GrfFile::Kind::BASE);
	const std::vector<uint8_t> pixels(9 * 5, 1);
	for (const pack::PictureFrame &box : {pack::PictureFrame{6, 5, 0, 0}, {3, 5, 0, 0}, {9, 5, 0, 0}}) {
		for (int i = 0; i < 224; i++) file.Picture(box, std::span(pixels).first(box.width * box.height));
	}
	const std::vector<uint8_t> bytes = file.Bytes();
	dir.Write("data/letters.grf", std::string(bytes.begin(), bytes.end()));
	FioOpenFile(SLOT, "letters.grf");
	for (int i = 0; LoadNextSprite(SPR_FONT_NORMAL + i, SLOT, i); i++) {}
	InitializeUnicodeGlyphMap();
	LoadStringWidthTable();
}
