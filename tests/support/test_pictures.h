/**
 * One picture for tests, which stands for all others.
 */
#pragma once

#include <string>
#include <vector>

#include "catalogue/sprites.h"
#include "files/fileio.h"
#include "files/slots.h"
#include "gfx/palette.h"
#include "gfx/spritecache.h"
#include "pack/grf.h"
#include "support/temp_directory.h"

/** A white square of 8 x 8 pixels is shown in place of every picture. */
inline void LoadOnePicture(const TempDirectory &dir)
{
	constexpr int SLOT = 5;
	_searchpaths = {};
	_searchpaths[SP_BINARY_DIR] = dir.path;
	_palette_remap_grf = {};
	GfxInitSpriteMem();
	pack::GrfFile file(pack::GrfFile::Kind::BASE);
	file.Picture({8, 8, 0, 0}, std::vector<uint8_t>(8 * 8, 15));
	const std::vector<uint8_t> bytes = file.Bytes();
	dir.Write("data/any.grf", std::string(bytes.begin(), bytes.end()));
	FioOpenFile(SLOT, "any.grf");
	LoadNextSprite(SPR_QUERY, SLOT, 0);
}
