/** Knowing where each picture lies in its file, and loading it when it is asked for. */
#include "gfx/spritecache.h"

#include <algorithm>
#include <cstring>
#include <vector>

#include "base/log.h"
#include "catalogue/sprites.h"
#include "files/slots.h"
#include "gfx/blitter/factory.h"
#include "gfx/palette.h"
#include "gfx/sprite/grf.h"
#include "gfx/sprite/png.h"
#include "gfx/sprite_arena.h"
#include "settings/misc_settings.h"

// Keeps one entry for each picture number: where the record lies in its file, and what was loaded
// from it, by distance. LoadNextSprite() fills entries while a file is scanned; RequestSprite()
// loads a picture on its first use and stamps the entry. When the arena is full, the entries with
// the lowest stamp lose their pictures, which are read again on demand. Loading and compaction may
// thus invalidate pointers given out before. GfxInitSpriteMem() must run first, since it brings
// the memory.
std::vector<SpriteCache> _spritecache;
// The last stamp given out; a lower stamp means that the entry was wanted longer ago.
int32_t _sprite_lru_counter;

namespace {

constexpr SpriteID MAX_SPRITES = 1 << 24;
constexpr SpriteID USUAL_SPRITES = 1 << 13; ///< without add-ons
constexpr char NO_SUBSTITUTE[] =
	"Okay... something went horribly wrong. I couldn't load the fallback sprite. What should I do?";
constexpr SpriteID LAST_LAND_SHAPE = SPR_LAND_SHAPES + 36;
constexpr int32_t REQUESTS_PER_RENEWAL = 0x4000;
constexpr int TICKS_PER_COMPACTION = 740;

std::vector<SpriteSource> _base_pictures; ///< all of them, before add-ons brought theirs
SpriteArena _arena;
int _compact_cache_counter;

const char *GetSpriteTypeName(SpriteType type)
{
	static constexpr const char *NAMES[] = {"normal", "map generator", "character", "recolour"};
	return NAMES[type];
}

SpriteCache *AllocateSpriteCache(SpriteID index)
{
	constexpr SpriteID STEP = 1024;
	if (index >= _spritecache.size()) {
		// Rounds up to the next full step above the index: 1023 gives 1024 entries, 1024 gives
		// 2048. Growing may move all entries, so references taken before are void.
		const size_t items = (index + STEP) & ~(STEP - 1);
		DEBUG(sprite, 4, "Increasing sprite cache to %zu items (%zu bytes)", items, items * sizeof(SpriteCache));
		_spritecache.resize(items);
	}
	return &_spritecache[index];
}

void Unload(SpriteCache &sc)
{
	for (void *&data : sc.data) {
		if (data != nullptr) _arena.Free(data);
		data = nullptr;
	}
}

/**
 * Throws out the picture that nobody has wanted for the longest time. All that are as old go with it: the search takes
 * long, and more room will be needed soon.
 */
void DeleteEntryFromSpriteCache()
{
	DEBUG(sprite, 3, "DeleteEntryFromSpriteCache, inuse=%zu", _arena.InUse());

	const SpriteCache *oldest = nullptr;
	for (const SpriteCache &sc : _spritecache) {
		if ((oldest == nullptr || sc.lru_stamp < oldest->lru_stamp) && sc.IsLoaded()) oldest = &sc;
	}
	if (oldest == nullptr) error("Out of sprite memory");
	const int32_t stamp = oldest->lru_stamp;
	for (SpriteCache &sc : _spritecache) {
		if (sc.lru_stamp == stamp) Unload(sc);
	}
}

void *AllocSprite(size_t size)
{
	// Each round frees at least one block, so this ends with memory or, when nothing is left to
	// free, in error().
	for (;;) {
		if (void *data = _arena.Allocate(size)) return data;
		DeleteEntryFromSpriteCache();
	}
}

/** Whether a picture fits into the cache in any blitter's form, even if it is the only one. */
bool FitsIntoCache(unsigned width, unsigned height)
{
	// In 64 bits, as the product could overflow 32. A picture of 100 x 50 needs 60000 + 1200 +
	// 1024 = 62224 bytes.
	return static_cast<uint64_t>(width) * height * 12 + height * 24 + 1024 <= _arena.Size();
}

bool IsLandShape(SpriteID sprite) { return sprite >= SPR_LAND_SHAPES && sprite <= LAST_LAND_SHAPE; }

/** What stands in for others, and shapes of land: without them the program ends. */
bool IsEssential(SpriteID sprite) { return sprite == SPR_QUERY || sprite == SPR_MAP_COMPANY || IsLandShape(sprite); }

/** What a record becomes under a number. */
SpriteType GetTypeAt(SpriteID sprite, SpriteType type)
{
	// A colour map keeps its type here, so that LoadNextSprite() notices that it doesn't belong
	// there.
	return type == ST_NORMAL && IsLandShape(sprite) ? ST_MAP_GENERATOR : type;
}

void *ReadRecolourSprite(uint8_t file_slot, size_t size)
{
	// A short record leaves zeros at the end of the map; for a long one the block is larger, since
	// all `size` bytes are read.
	uint8_t *table = static_cast<uint8_t *>(AllocSprite(std::max(size, COLOUR_MAP_SIZE)));
	std::fill_n(table, COLOUR_MAP_SIZE, 0);
	FioReadBlock(table, size);
	if (!_palette_remap_grf[file_slot]) return table;

	// Both sides are translated: the foreign index for place `i` is looked up, and its colour is
	// remapped in turn. The copy is needed because places are overwritten before they are read.
	// The byte at 0 stays.
	uint8_t foreign[COLOUR_MAP_SIZE];
	std::copy_n(table, COLOUR_MAP_SIZE, foreign);
	for (int i = 0; i < 256; i++) table[i + 1] = _palette_remap[foreign[1 + _palette_reverse_remap[i]]];
	return table;
}

/** Unpacks heights until there are enough; false when they are broken. */
bool UnpackHeights(std::vector<uint8_t> &shape)
{
	for (size_t at = 0; at < shape.size();) {
		const size_t remaining = shape.size() - at;
		const int8_t code = static_cast<int8_t>(FioReadByte());
		if (code >= 0) {
			// Here 0 copies nothing, whereas in pictures it stands for 128 bytes.
			const size_t count = code;
			if (count > remaining) return false;
			if (count == 0 && FioBytesLeft() == 0) return false; // it stands for nothing, but not for ever
			for (size_t i = 0; i < count; i++) shape[at++] = FioReadByte();
		} else {
			const size_t distance = (code & 7) << 8 | FioReadByte();
			const size_t count = -(code >> 3);
			if (distance == 0 || distance > at || count > remaining) return false;
			for (size_t i = 0; i < count; i++, at++) shape[at] = shape[at - distance];
		}
	}
	return true;
}

/** Reads a shape of land: packed like a picture, but kept as it is. A broken one is flat. */
void *ReadMapGeneratorSprite(uint8_t file_slot)
{
	Sprite header;
	header.height = FioReadByte();
	header.width = FioReadWord();
	header.x_offs = static_cast<int16_t>(FioReadWord());
	header.y_offs = static_cast<int16_t>(FioReadWord());

	// Unpacked outside the arena, so that a damaged shape can still be swapped for a flat one of 1
	// x 1 before a block is taken.
	std::vector<uint8_t> shape;
	const bool fits = FitsIntoCache(header.width, header.height);
	if (fits) shape.resize(static_cast<size_t>(header.width) * header.height);
	if (!fits || !UnpackHeights(shape)) {
		DEBUG(sprite, 0, "A shape of land in %s is damaged", FioGetFilename(file_slot).c_str());
		header = {1, 1, 0, 0};
		shape.assign(1, 0);
	}

	Sprite *sprite = static_cast<Sprite *>(AllocSprite(sizeof(Sprite) + shape.size()));
	*sprite = header;
	std::copy(shape.begin(), shape.end(), static_cast<uint8_t *>(sprite->Data()));
	return sprite;
}

/** Reads a picture or letter; null when it is broken. */
void *ReadPicture(const SpriteCache *sc, SpriteType type, ZoomLevel zoom)
{
	Blitter *blitter = BlitterFactoryBase::CurrentBlitter();
	const uint8_t slot = static_cast<uint8_t>(sc->file_slot);
	SpriteLoader::Sprite sprite;
	sprite.nearest = sprite.farthest = zoom;

	if (type == ST_NORMAL && blitter->GetScreenDepth() == 32) {
		SpriteLoaderPNG png;
		if (png.LoadSprite(&sprite, slot, sc->file_sprite_id, type) && FitsIntoCache(sprite.width, sprite.height)) {
			return blitter->Encode(&sprite, AllocSprite);
		}
	}

	// Also reached when the PNG picture is absent, damaged or too large. Size, offsets and indices
	// are set anew, and Pixels() prefers indices to what was left in `data`.
	SpriteLoaderGrf grf;
	if (!grf.LoadSprite(&sprite, slot, sc->file_pos, type)) return nullptr;
	if (!FitsIntoCache(sprite.width, sprite.height)) {
		DEBUG(sprite, 0, "A picture of %s is too large for the sprite cache (%u x %u)", FioGetFilename(slot).c_str(),
			sprite.width, sprite.height);
		return nullptr;
	}
	return blitter->Encode(&sprite, AllocSprite);
}

/** What is seen where even the substitute is broken. */
void *MakeEmptyPicture(ZoomLevel zoom)
{
	SpriteLoader::Sprite sprite;
	sprite.width = sprite.height = 1;
	sprite.nearest = sprite.farthest = zoom;
	sprite.AllocateData();
	return BlitterFactoryBase::CurrentBlitter()->Encode(&sprite, AllocSprite);
}

const void *ReadSprite(SpriteCache *sc, SpriteID id, SpriteType type, ZoomLevel zoom)
{
	DEBUG(sprite, 9, "Load sprite %u", id);

	const uint8_t slot = static_cast<uint8_t>(sc->file_slot);
	void *data;
	if (type == ST_NORMAL || type == ST_CHARACTER) {
		data = ReadPicture(sc, type, zoom);
	} else {
		FioSeekToFile(slot, sc->file_pos);
		const uint16_t size = FioReadWord();
		FioReadByte(); // the type, which is known
		data = type == ST_RECOLOUR ? ReadRecolourSprite(slot, size) : ReadMapGeneratorSprite(slot);
	}

	if (data == nullptr) {
		// The broken entry stays without a picture, so the next request tries the file again. The
		// substitute can't stand in for itself, as that would never end; it becomes an empty
		// picture.
		if (id != SPR_QUERY) return GetRawSprite(SPR_QUERY, ST_NORMAL, zoom);
		data = MakeEmptyPicture(zoom);
	}
	sc->data[zoom] = data;
	return data;
}

/** Somebody wants a picture to be what it isn't. */
const void *HandleInvalidSpriteRequest(SpriteID sprite, SpriteType requested, ZoomLevel zoom, SpriteCache *sc)
{
	if (requested == ST_CHARACTER &&
		sc->type == ST_NORMAL) { // pictures of add-ons become letters when they are used so
		// The type changes only while nothing is loaded, as the pictures in memory were made for
		// the old type. Otherwise the caller gets the normal picture.
		if (!sc->IsLoaded() && sprite != SPR_QUERY) sc->type = ST_CHARACTER; // that one must stay a picture
		return GetRawSprite(sprite, sc->type, zoom);
	}

	const int level = sc->warned ? 6 : 0;
	sc->warned = true;
	DEBUG(sprite, level, "Tried to load %s sprite #%u as a %s sprite. Probable cause: NewGRF interference",
		GetSpriteTypeName(sc->type), sprite, GetSpriteTypeName(requested));

	switch (requested) {
		case ST_NORMAL:
			if (sprite == SPR_QUERY) {
				usererror("Uhm, would you be so kind not to load a NewGRF that makes the 'query' sprite a non-normal "
						  "sprite?");
			}
			[[fallthrough]];
		case ST_CHARACTER: return GetRawSprite(SPR_QUERY, ST_NORMAL, zoom);
		case ST_RECOLOUR:
			if (sprite == SPR_MAP_COMPANY) {
				usererror(
					"Uhm, would you be so kind not to load a NewGRF that makes the 'PALETTE_TO_DARK_BLUE' sprite a "
					"non-remap sprite?");
			}
			if (!SpriteExists(SPR_MAP_COMPANY)) usererror(NO_SUBSTITUTE);
			return GetRawSprite(SPR_MAP_COMPANY, ST_RECOLOUR);
		default: NOT_REACHED();
	}
}

} // namespace

bool SpriteExists(SpriteID sprite)
{
	return sprite == 0 || (sprite < _spritecache.size() && _spritecache[sprite].Exists());
}

bool IsSpriteLoaded(SpriteID sprite, ZoomLevel zoom)
{
	return sprite < _spritecache.size() && _spritecache[sprite].type == ST_NORMAL &&
		   _spritecache[sprite].data[zoom] != nullptr;
}

const void *RequestSprite(SpriteID sprite, SpriteType type, ZoomLevel zoom)
{
	if (!SpriteExists(sprite)) {
		DEBUG(sprite, 1, "Tried to load non-existing sprite #%u. Probable cause: Wrong/missing NewGRFs", sprite);
		sprite = SPR_QUERY;
	}

	// Number 0 counts as existing even in an empty table, and the substitute may lie behind its
	// end, too; the table grows then.
	SpriteCache *sc = sprite < _spritecache.size() ? &_spritecache[sprite] : AllocateSpriteCache(sprite);
	if (sc->type != type) return HandleInvalidSpriteRequest(sprite, type, zoom, sc);

	// Stamped before loading, so that this entry's pictures for other distances are the last to be
	// thrown out for the new one.
	sc->lru_stamp = ++_sprite_lru_counter;
	return sc->data[zoom] != nullptr ? sc->data[zoom] : ReadSprite(sc, sprite, type, zoom);
}

unsigned GetLetterWidth(SpriteID sprite)
{
	const SpriteCache &sc = _spritecache[sprite];
	// A width in memory is taken from there, and a wrong type is left to GetSprite(). Otherwise
	// only the file is read, which spares the cache. The number must lie within the table.
	if (sc.data[ZOOM_NORMAL] != nullptr || (sc.type != ST_NORMAL && sc.type != ST_CHARACTER))
		return GetSprite(sprite, ST_CHARACTER)->width;

	// Two bytes of size, one of type, one of height.
	constexpr int BEFORE_WIDTH = 4;
	FioSeekToFile(static_cast<uint8_t>(sc.file_slot), sc.file_pos);
	FioSkipBytes(BEFORE_WIDTH);
	return FioReadWord();
}

void GfxInitSpriteMem()
{
	// The setting counts units of 2^20 bytes: 4 gives 4194304. Reset() forgets all blocks, so the
	// entries that point to them must go as well.
	_arena.Reset(static_cast<size_t>(_sprite_cache_size) << 20);
	_spritecache.clear();
	_spritecache.reserve(USUAL_SPRITES);
	_base_pictures.clear();
	SpriteLoaderPNG::ForgetFolders();
	_compact_cache_counter = 0;
}

// Only the sources are kept, not the loaded pictures.
void KeepBasePictures() { _base_pictures.assign(_spritecache.begin(), _spritecache.end()); }

bool BringBackBasePictures()
{
	if (_base_pictures.empty()) return false;
	for (size_t i = 0; i < _spritecache.size(); i++) {
		SpriteCache &sc = _spritecache[i];
		const SpriteSource base = i < _base_pictures.size() ? _base_pictures[i] : SpriteSource();
		// Entries that still have their base source keep their loaded pictures.
		if (sc.IsSameAs(base)) continue;
		Unload(sc);
		sc = {base};
	}
	SpriteLoaderPNG::ForgetFolders();
	return true;
}

static void CompactSpriteCache()
{
	DEBUG(sprite, 3, "Compacting sprite cache, inuse=%zu", _arena.InUse());

	// The arena changes the pointers where they stand, so it gets their places. It needs them in
	// order of address: it slides blocks down one after another and would otherwise overwrite some
	// that are yet to move.
	std::vector<void **> used;
	for (SpriteCache &sc : _spritecache) {
		for (void *&data : sc.data) {
			if (data != nullptr) used.push_back(&data);
		}
	}
	std::sort(used.begin(), used.end(), [](void **a, void **b) { return std::less<void *>()(*a, *b); });
	_arena.Compact(used);
}

void IncreaseSpriteLRU()
{
	if (_sprite_lru_counter > REQUESTS_PER_RENEWAL) {
		DEBUG(sprite, 3, "Fixing lru %d, inuse=%zu", _sprite_lru_counter, _arena.InUse());
		for (SpriteCache &sc : _spritecache) {
			// What was used since the last renewal gets -1, older pictures sink by one: 500
			// becomes -1, and -1 becomes -2. New stamps start at 1 again and so rank above all of
			// these.
			if (sc.IsLoaded()) sc.lru_stamp = sc.lru_stamp >= 0 ? -1 : sc.lru_stamp - 1;
		}
		_sprite_lru_counter = 0;
	}

	if (++_compact_cache_counter >= TICKS_PER_COMPACTION) {
		CompactSpriteCache();
		_compact_cache_counter = 0;
	}
}

bool SkipSpriteData(uint8_t type, uint16_t num)
{
	// Here `num` is the packed length; without the flag it is the unpacked one, and the codes must
	// be followed to find the end.
	if ((type & RECORD_STORED_SIZE) != 0) {
		FioSkipBytes(num);
		return true;
	}

	while (num > 0) {
		const int8_t code = static_cast<int8_t>(FioReadByte());
		// The same codes as in Unpack(). With 10 bytes to go, code 7 skips 7 bytes and leaves 3;
		// 0xE8 then stands for 3 and skips only the rest of its distance.
		const int count = code > 0 ? code : code == 0 ? 128 : -(code >> 3);
		if (count > num) return false;
		num -= count;
		FioSkipBytes(code >= 0 ? count : 1);
	}
	return true;
}

bool LoadNextSprite(int load_index, uint8_t file_slot, unsigned file_sprite_id)
{
	// The place of the size word, where later reading starts again.
	const size_t file_pos = FioGetPos();
	const uint16_t num = FioReadWord();
	if (num == 0) return false;

	SpriteType type;
	const uint8_t grf_type = FioReadByte();
	if (grf_type == RECORD_NO_PICTURE) {
		FioSkipBytes(num);
		if (num == 1) return false;
		type = ST_RECOLOUR;
	} else {
		FioSkipBytes(PICTURE_HEADER - 1);
		if (num < PICTURE_HEADER || !SkipSpriteData(grf_type, num - PICTURE_HEADER)) return false;
		type = ST_NORMAL;
	}

	const SpriteID sprite = load_index;
	if (sprite >= MAX_SPRITES) usererror("Tried to load too many sprites (#%u; max %u)", sprite, MAX_SPRITES);
	// The record has been skipped already, so the caller can go on with the next one.
	if (SpriteExists(sprite) && IsEssential(sprite) && _spritecache[sprite].type != GetTypeAt(sprite, type)) {
		DEBUG(sprite, 0, "%s would make sprite #%u, which the game can't do without, a %s sprite; the old one stays",
			FioGetFilename(file_slot).c_str(), sprite, GetSpriteTypeName(type));
		return true;
	}
	if (IsLandShape(sprite)) {
		if (type != ST_NORMAL) {
			usererror(
				"Uhm, would you be so kind not to load a NewGRF that changes the type of the map generator sprites?");
		}
		type = GetTypeAt(sprite, type);
	}

	SpriteCache *sc = AllocateSpriteCache(sprite);
	// Otherwise the blocks of the old entry would stay taken with nothing pointing to them.
	Unload(*sc);
	*sc = {{static_cast<uint32_t>(file_pos), file_sprite_id, file_slot, type}};
	return true;
}

void DupSprite(SpriteID old_spr, SpriteID new_spr)
{
	AllocateSpriteCache(new_spr); // the old one may move
	const SpriteCache &from = *AllocateSpriteCache(old_spr);
	// Looked up last, since both calls above may move the table.
	SpriteCache &to = _spritecache[new_spr];
	if (&from == &to) return;

	Unload(to);
	const int32_t stamp = to.lru_stamp;
	to = from;
	// Two entries must not share a block, or it would be freed twice; the copy loads its own.
	to.data = {};
	to.lru_stamp = stamp;
	to.warned = false;
}

void DupLaterSprite(SpriteID old_spr, SpriteID new_spr)
{
	AllocateSpriteCache(std::max(old_spr, new_spr)); // else one may move while the other is looked up
	// A picture from a file in a higher slot stays; one from the same or a lower slot is replaced.
	if (_spritecache[new_spr].file_slot <= _spritecache[old_spr].file_slot) DupSprite(old_spr, new_spr);
}
