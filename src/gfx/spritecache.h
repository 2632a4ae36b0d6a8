/**
 * Every picture and colour map by number, loaded when somebody asks for it.
 *
 * A picture is kept in the form that the active blitter made of it. Asking never fails: something else is shown in
 * place of what is missing. Trap: what was returned may move or vanish when the next one is loaded, so use it at once.
 */
#pragma once

#include <algorithm>
#include <array>
#include <cstddef>
#include <cstdint>
#include <vector>

#include "gfx/gfx_type.h"
#include "gfx/sprite_type.h"

enum SpriteType : uint8_t {
	ST_NORMAL,
	ST_MAP_GENERATOR, ///< a shape of land: palette indices, row by row
	ST_CHARACTER,     ///< a letter: 1 where it is, 2 where its shadow is
	ST_RECOLOUR,      ///< a colour map
};

/** A stored picture; what follows it is for the blitter that made it. */
struct Sprite {
	uint16_t height;
	uint16_t width;
	int16_t x_offs; ///< of the top left corner from the point it is drawn at
	int16_t y_offs;

	const void *Data() const { return this + 1; }
	void *Data() { return this + 1; }
};

/** Where a picture comes from. */
struct SpriteSource {
	uint32_t file_pos = 0;
	uint32_t file_sprite_id = 0; ///< counted in its file
	uint16_t file_slot = 0;
	SpriteType type = ST_NORMAL;

	bool Exists() const { return this->file_pos != 0 || this->file_slot != 0; }
	bool IsSameAs(const SpriteSource &other) const
	{
		return this->file_pos == other.file_pos && this->file_slot == other.file_slot;
	}
};

/** A picture, and what it became. */
struct SpriteCache : SpriteSource {
	bool warned = false;                 ///< somebody wanted it to be something else, and that was told
	std::array<void *, ZOOM_END> data{}; ///< for each distance that it is drawn from; null: not loaded
	/**
	 * When it was asked for last. Since the last renewal: the number of the request. Before that: how many renewals
	 * ago, as a negative number.
	 */
	int32_t lru_stamp = 0;

	bool IsLoaded() const
	{
		return std::any_of(this->data.begin(), this->data.end(), [](const void *form) { return form != nullptr; });
	}
};

/* Only asking for a picture looks into these, and the cache itself. */
extern std::vector<SpriteCache> _spritecache;
extern int32_t _sprite_lru_counter;

/** What GetRawSprite does when there is more to do than to look. */
const void *RequestSprite(SpriteID sprite, SpriteType type, ZoomLevel zoom);

/**
 * A picture can only be drawn from the distance that it was asked for. Each distance has its own form of it: smaller
 * ones take less memory, and a view from afar shows thousands.
 */
inline const void *GetRawSprite(SpriteID sprite, SpriteType type, ZoomLevel zoom = ZOOM_NORMAL)
{
	if (sprite < _spritecache.size()) { // nearly always it is there
		SpriteCache &sc = _spritecache[sprite];
		if (sc.data[zoom] != nullptr && sc.type == type) {
			sc.lru_stamp = ++_sprite_lru_counter;
			return sc.data[zoom];
		}
	}
	return RequestSprite(sprite, type, zoom);
}

inline const Sprite *GetSprite(SpriteID sprite, SpriteType type = ST_NORMAL, ZoomLevel zoom = ZOOM_NORMAL)
{
	return static_cast<const Sprite *>(GetRawSprite(sprite, type, zoom));
}

/** The 256 entries of a colour map. */
inline const uint8_t *GetRecolourTable(PaletteID pal)
{
	return static_cast<const uint8_t *>(GetRawSprite(pal, ST_RECOLOUR)) + 1;
}

bool SpriteExists(SpriteID sprite);
/** Whether asking for a picture leaves all others where they are. */
bool IsSpriteLoaded(SpriteID sprite, ZoomLevel zoom);
/** The width of a letter that exists. It is found without loading the picture, and there are hundreds of them. */
unsigned GetLetterWidth(SpriteID sprite);

/** Forgets all pictures. */
void GfxInitSpriteMem();
/** Remembers which pictures there are before add-ons bring theirs. */
void KeepBasePictures();
/**
 * Makes them those that there are, as if they came from their files again; what was loaded of them stays so. False when
 * none are remembered.
 */
bool BringBackBasePictures();
/** Once per frame: old pictures make room. */
void IncreaseSpriteLRU();

/*
 * Loaders of files register pictures: the active slot stands at a record, whose place is noted. False at the end of the
 * file's list and for records that are no picture.
 */
bool LoadNextSprite(int load_index, uint8_t file_slot, unsigned file_sprite_id);

/* A record begins with its size and its type: flags of a picture, or that it is none. */
constexpr uint8_t RECORD_STORED_SIZE = 0x02; ///< the size counts packed bytes; else unpacked ones
constexpr uint8_t RECORD_CHUNKED = 0x08;     ///< rows are chunks, without transparent pixels
constexpr uint8_t RECORD_NO_PICTURE = 0xFF;  ///< a colour map or, in add-ons, an action
constexpr int PICTURE_HEADER = 8;            ///< bytes of a picture before its pixels, with the type
constexpr size_t COLOUR_MAP_SIZE = 257;      ///< bytes of a colour map: one that nobody needs, and the table

/** Steps over the pixels of a picture, `num` bytes as its type counts them. */
bool SkipSpriteData(uint8_t type, uint16_t num);
void DupSprite(SpriteID old_spr, SpriteID new_spr);
/** The same, unless the new one has a picture from a later file. */
void DupLaterSprite(SpriteID old_spr, SpriteID new_spr);
