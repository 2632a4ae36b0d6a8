/**
 * All pictures of the game, from the chosen set and from add-ons.
 *
 * Later files take the place of earlier ones: the base, the logos, the climate, then what add-ons replace.
 */
#include <span>
#include <string_view>

#include "base/log.h"
#include "catalogue/sprites.h"
#include "files/slots.h"
#include "gfx/addons.h"
#include "gfx/base_media.h"
#include "gfx/blitter/factory.h"
#include "gfx/cursor.h"
#include "gfx/fontcache.h"
#include "gfx/palette.h"
#include "gfx/set_layout.h"
#include "gfx/spritecache.h"
#include "settings/game_rules.h"

namespace {

/** Readers of the set's files; those of add-ons come behind them. */
enum BaseFileSlot : uint8_t {
	SLOT_BASE = 2,
	SLOT_LOGOS,
	SLOT_CLIMATE,
};

/** What a climate changes, by its number. */
struct ClimateFile {
	GraphicsSet::File file;
	std::span<const SpriteRange> sprites;
};
constexpr ClimateFile CLIMATE_FILES[] = {
	{},
	{GraphicsSet::GFT_ARCTIC, ARCTIC_SPRITES},
	{GraphicsSet::GFT_TROPICAL, TROPICAL_SPRITES},
	{GraphicsSet::GFT_TOYLAND, TOYLAND_SPRITES},
};

void OpenSetFile(const GraphicsSet &set, GraphicsSet::File file, uint8_t slot)
{
	_palette_remap_grf[slot] = set.palette != _use_palette;
	FioOpenFile(slot, set.files[file].filename);
}

/** Takes all pictures of a file, from a number on. */
void LoadGrfFile(const GraphicsSet &set, GraphicsSet::File file, SpriteID load_index, uint8_t slot)
{
	OpenSetFile(set, file, slot);
	DEBUG(sprite, 2, "Reading grf-file '%s'", set.files[file].filename.c_str());
	unsigned count = 0;
	while (LoadNextSprite(load_index + count, slot, count)) count++;
	DEBUG(sprite, 2, "Currently %u sprites are loaded", load_index + count);
}

/** Puts the pictures of a file in the place of others. */
void LoadGrfIndexed(const GraphicsSet &set, GraphicsSet::File file, std::span<const SpriteRange> ranges, uint8_t slot)
{
	OpenSetFile(set, file, slot);
	DEBUG(sprite, 2, "Reading indexed grf-file '%s'", set.files[file].filename.c_str());
	unsigned count = 0;
	for (const SpriteRange &range : ranges) {
		for (SpriteID sprite = range.first; sprite <= range.last; sprite++) {
			if (LoadNextSprite(sprite, slot, count++)) continue;
			DEBUG(sprite, 0, "%s ends before picture %u", set.files[file].filename.c_str(), sprite);
			return;
		}
	}
}

/** Pictures of land in patches, and those that take their place where a set has none. */
struct PatchPictures {
	SpriteID first;
	int count;
	SpriteID plain;
	int plain_count; ///< one for each picture, or a single one for all
};
constexpr PatchPictures PATCHES[] = {
	{SPR_MEADOW_PATCHES, 24, SPR_GRASS_FULL, 1},
	{SPR_SLOPE_PATCH, 19, SPR_GRASS_FULL, 19},
	{SPR_ROUGH_PATCH, 4, SPR_ROUGH_FLAT, 4},
	{SPR_ROCKS_FLAT, 8, SPR_ROCKS, 1},
	{SPR_SEA_PATCHES, 16, SPR_WATER, 1},
	{SPR_SNOW_PATCHES, 16, SPR_SNOW_QUARTER, 1},
	{SPR_SNOW_PATCHES + 16, 16, SPR_SNOW_HALF, 1},
	{SPR_SNOW_PATCHES + 32, 16, SPR_SNOW_MOST, 1},
	{SPR_SNOW_PATCHES + 48, 16, SPR_SNOW_FULL, 1},
};

/** Add-ons that paint the land anew know nothing of patches: their pictures are shown there, too. */
void CompletePatches()
{
	for (const PatchPictures &patch : PATCHES) {
		for (int i = 0; i < patch.count; i++) DupLaterSprite(patch.plain + i % patch.plain_count, patch.first + i);
	}
}

/** What decides which base pictures there are, and what is made of them. */
struct BaseChoice {
	const GraphicsSet *set = nullptr;
	uint8_t climate = 0;
	PaletteType palette = PAL_DOS;
	std::string_view blitter;

	bool operator==(const BaseChoice &) const = default;
};

void LoadBasePictures(const GraphicsSet &set, uint8_t climate)
{
	GfxInitSpriteMem();
	LoadGrfFile(set, GraphicsSet::GFT_BASE, 0, SLOT_BASE);
	LoadGrfFile(set, GraphicsSet::GFT_LOGOS, LOGOS_START, SLOT_LOGOS);
	if (climate != CLIMATE_TEMPERATE) {
		LoadGrfIndexed(set, CLIMATE_FILES[climate].file, CLIMATE_FILES[climate].sprites, SLOT_CLIMATE);
	}
	KeepBasePictures();
}

} // namespace

void GfxLoadSprites()
{
	const uint8_t climate = GetClimate();
	DEBUG(sprite, 2, "Loading sprite set %d", climate);

	if (BaseGraphics::GetUsedSet() == nullptr) { // the program never starts so, but tests do
		GfxInitSpriteMem();
		_palette_remap_grf = {};
		LoadAddOns("", _use_palette, ADD_ON_START, SLOT_CLIMATE);
		return;
	}
	const GraphicsSet &set = *BaseGraphics::GetUsedSet();
	static BaseChoice loaded;
	const BaseChoice wanted = {&set, climate, _use_palette, BlitterFactoryBase::CurrentBlitter()->GetName()};
	if (loaded != wanted || !BringBackBasePictures()) {
		loaded = wanted;
		LoadBasePictures(set, climate);
	}
	InitializeUnicodeGlyphMap();

	const int next_slot = climate == CLIMATE_TEMPERATE ? SLOT_CLIMATE : SLOT_CLIMATE + 1;
	LoadAddOns(set.files[GraphicsSet::GFT_EXTRA].filename, set.palette, ADD_ON_START, next_slot);
	CompletePatches();

	GfxInitPalettes();
	UpdateCursorSize();
}
