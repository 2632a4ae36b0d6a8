/**
 * All pictures of the game, from the chosen set and from add-ons.
 *
 * Later files take the place of earlier ones: the base, the logos, the climate, then what add-ons replace.
 */
#include <span>

#include "base/log.h"
#include "catalogue/sprites.h"
#include "files/slots.h"
#include "gfx/addons.h"
#include "gfx/base_media.h"
#include "gfx/cursor.h"
#include "gfx/fontcache.h"
#include "gfx/palette.h"
#include "gfx/set_layout.h"
#include "gfx/spritecache.h"
#include "settings/climate_type.h"
#include "settings/settings_type.h"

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

/** Sets without patches, and add-ons that paint the land anew, have one picture for all level land of a kind. */
void CompletePatches()
{
	constexpr SpriteID SNOW[] = {SPR_SNOW_QUARTER, SPR_SNOW_HALF, SPR_SNOW_MOST, SPR_SNOW_FULL};
	constexpr SpriteID MEADOWS = SPR_SNOW_PATCHES - SPR_MEADOW_PATCHES, DRIFTS = 16, ROCKS = 8, ROUGH = 4, SLOPES = 19;
	for (SpriteID i = 0; i < MEADOWS; i++) DupLaterSprite(SPR_GRASS_FULL, SPR_MEADOW_PATCHES + i);
	for (SpriteID i = 0; i < ROCKS; i++) DupLaterSprite(SPR_ROCKS, SPR_ROCKS_FLAT + i);
	for (SpriteID i = 0; i < ROUGH; i++) DupLaterSprite(SPR_ROUGH_FLAT + i, SPR_ROUGH_PATCH + i);
	for (SpriteID i = 0; i < SLOPES; i++) DupLaterSprite(SPR_GRASS_FULL + i, SPR_SLOPE_PATCH + i);
	for (SpriteID i = 0; i < DRIFTS; i++) DupLaterSprite(SPR_WATER, SPR_SEA_PATCHES + i);
	for (SpriteID i = 0; i < std::size(SNOW) * DRIFTS; i++) DupLaterSprite(SNOW[i / DRIFTS], SPR_SNOW_PATCHES + i);
}

} // namespace

void GfxLoadSprites()
{
	const uint8_t climate = _settings_game.game_creation.landscape;
	DEBUG(sprite, 2, "Loading sprite set %d", climate);

	GfxInitSpriteMem();
	_palette_remap_grf = {};

	if (BaseGraphics::GetUsedSet() == nullptr) { // the program never starts so, but tests do
		LoadAddOns("", _use_palette, ADD_ON_START, SLOT_CLIMATE);
		return;
	}
	const GraphicsSet &set = *BaseGraphics::GetUsedSet();
	LoadGrfFile(set, GraphicsSet::GFT_BASE, 0, SLOT_BASE);
	LoadGrfFile(set, GraphicsSet::GFT_LOGOS, LOGOS_START, SLOT_LOGOS);
	uint8_t next_slot = SLOT_CLIMATE;
	if (climate != CLIMATE_TEMPERATE) {
		LoadGrfIndexed(set, CLIMATE_FILES[climate].file, CLIMATE_FILES[climate].sprites, next_slot++);
	}
	InitializeUnicodeGlyphMap();

	LoadAddOns(set.files[GraphicsSet::GFT_EXTRA].filename, set.palette, ADD_ON_START, next_slot);

	CompletePatches();

	GfxInitPalettes();
	UpdateCursorSize();
}
