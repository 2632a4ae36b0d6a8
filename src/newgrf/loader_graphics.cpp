/**
 * Pictures that add-on files bring: new looks for the program's own pictures, and letters.
 *
 * The base files have numbers up to a point; everything behind it comes from actions of one type or another, first of
 * all those of the extra file. Invariant: after all files were read, every number of the table below has its picture.
 */

#include "base/math_func.h"
#include "catalogue/texts/newgrf.h"
#include "gfx/fontcache.h"
#include "gfx/spritecache.h"
#include "newgrf/loader.h"
#include "window/error.h"

namespace {

enum Action5Kind : uint8_t {
	A5_REFUSED,
	A5_FIXED,  ///< at least the smallest number of pictures, from the first one on
	A5_OFFSET, ///< any part
};

// GraphicsNew tests the smallest number only for A5_FIXED, the largest for both kinds that are
// accepted. Numbers from sprite_base up to sprite_base + max_sprites - 1 belong to the type.
struct Action5Type {
	Action5Kind kind;
	SpriteID sprite_base;
	uint16_t min_sprites;
	uint16_t max_sprites;
	const char *name;
};

// The index is the type's number, so rows can't be moved. Many ranges touch: 0x15 ends before 4896
// + 153 = 5049, where 0x04 begins. A larger max_sprites there would let files write over the
// neighbour's pictures.
constexpr Action5Type _action5_types[] = {
	/* by its number in files; first picture, fewest and most pictures */
	/*00*/ {A5_REFUSED, 0, 0, 0, "Type 0x00"},
	/*01*/ {A5_REFUSED, 0, 0, 0, "Type 0x01"},
	/*02*/ {A5_REFUSED, 0, 0, 0, "Type 0x02"},
	/*03*/ {A5_REFUSED, 0, 0, 0, "Type 0x03"},
	/*04*/ {A5_FIXED, 5049, 48, 240, "Signal graphics"},
	/*05*/ {A5_FIXED, 5593, 48, 48, "Catenary graphics"},
	/*06*/ {A5_FIXED, 5374, 74, 90, "Foundation graphics"},
	/*07*/ {A5_REFUSED, 0, 75, 0, "KZOP GUI graphics"},
	/*08*/ {A5_FIXED, 5289, 65, 65, "Canal graphics"},
	/*09*/ {A5_FIXED, 6051, 6, 6, "One way road graphics"},
	/*0A*/ {A5_FIXED, 5641, 256, 256, "2CC colour maps"},
	/*0B*/ {A5_FIXED, 5938, 113, 113, "Tramway graphics"},
	/*0C*/ {A5_REFUSED, 0, 133, 0, "Snowy temperate tree"},
	/*0D*/ {A5_FIXED, 5897, 16, 18, "Shore graphics"},
	/*0E*/ {A5_REFUSED, 0, 0, 0, "New Signals graphics"},
	/*0F*/ {A5_FIXED, 5362, 12, 12, "Sloped rail track"},
	/*10*/ {A5_FIXED, 5915, 15, 15, "Airport graphics"},
	/*11*/ {A5_FIXED, 5930, 8, 8, "Road stop graphics"},
	/*12*/ {A5_FIXED, 5354, 8, 8, "Aqueduct graphics"},
	/*13*/ {A5_FIXED, 5538, 55, 55, "Autorail graphics"},
	/*14*/ {A5_OFFSET, 6057, 1, 36, "Flag graphics"},
	/*15*/ {A5_OFFSET, 4896, 1, 153, "Quarvex GUI graphics"},
};

/* Coasts: the base files have eight shapes under old numbers; the extra file adds the ten that they lack. */

constexpr uint8_t SHORE_TYPE = 0x0D;
constexpr SpriteID SHORE_BASE = _action5_types[SHORE_TYPE].sprite_base;
// The gaps 1, 2, 3, 4, 6, 8, 9 and 12 are what OLD_SHORES fills. GraphicsNew also recognises the
// extra file's block by the length of this list.
constexpr SpriteID MISSING_SHORES[] = {0, 5, 7, 10, 11, 13, 14, 15, 16, 17}; ///< from SHORE_BASE on

constexpr SpriteID FIRST_OLD_SHORE = 4062;
constexpr SpriteID LAST_OLD_SHORE = 4069;

struct ShoreCopy {
	SpriteID from;
	SpriteID to;
};
// Together with LAND_FOR_SHORES, the targets cover 5897 to 5914 once each, which are the 18
// numbers of the shore type.
constexpr ShoreCopy OLD_SHORES[] = {
	{4063, 5898}, {4064, 5899}, {4068, 5900}, {4062, 5901}, {4066, 5903}, {4065, 5905}, {4069, 5906}, {4067, 5909}};
/** Land in the place of the shapes that no file has: steep slopes and two opposite corners. */
constexpr ShoreCopy LAND_FOR_SHORES[] = {{3997, 5897}, {3998, 5902}, {3988, 5904}, {3996, 5907}, {3992, 5908},
	{3994, 5910}, {3995, 5911}, {3999, 5912}, {3986, 5913}, {3991, 5914}};

void LoadMissingShores()
{
	grfmsg(2, "GraphicsNew: Loading 10 missing shore sprites from quarvex(d/w).grf.");
	// One by one, since the numbers have gaps. The pictures must stand in the file in the order of
	// the list.
	for (SpriteID shape : MISSING_SHORES) LoadSprites(SHORE_BASE + shape, 1);
	// A replacement that is noted already says more about the old shapes and is not overwritten.
	if (_loaded_newgrf_features.shore_replacement == SHORE_REPLACE_NONE) {
		_loaded_newgrf_features.shore_replacement = SHORE_REPLACE_ONLY_NEW;
	}
}

} // namespace

// Has to pass over as many records as GraphicsNew uses up. An offset, if there is one, comes
// behind the count and need not be read.
void SkipAct5(ByteReader &reader)
{
	reader.ReadByte();
	_skip_sprites = reader.ReadExtendedByte();
	grfmsg(3, "SkipAct5: Skipping %d sprites", _skip_sprites);
}

void GraphicsNew(ByteReader &reader)
{
	constexpr uint8_t HAS_OFFSET = 0x80;
	uint8_t type = reader.ReadByte();
	const int num = reader.ReadExtendedByte();
	int offset = (type & HAS_OFFSET) != 0 ? reader.ReadExtendedByte() : 0;
	// Only without the flag can the type be compared and used as an index.
	type &= ~HAS_OFFSET;

	// Must come before the check for the smallest number: ten pictures are fewer than the 16 that
	// shores need otherwise.
	if (type == SHORE_TYPE && num == static_cast<int>(std::size(MISSING_SHORES)) && _cur_grffile->is_base_grf)
		return LoadMissingShores();

	if (type >= std::size(_action5_types) || _action5_types[type].kind == A5_REFUSED) {
		grfmsg(2, "GraphicsNew: Custom graphics (type 0x%02X) sprite block of length %u (unimplemented, ignoring)",
			type, num);
		_skip_sprites = num;
		return;
	}

	const Action5Type &action5 = _action5_types[type];
	if (action5.kind == A5_FIXED) {
		if (offset != 0) {
			grfmsg(1, "GraphicsNew: %s (type 0x%02X) do not allow an <offset> field. Ignoring offset.", action5.name,
				type);
			offset = 0;
		}
		if (num < action5.min_sprites) {
			grfmsg(1, "GraphicsNew: %s (type 0x%02X) count must be at least %d. Only %d were specified. Skipping.",
				action5.name, type, action5.min_sprites, num);
			_skip_sprites = num;
			return;
		}
	}

	// For flags (at most 36), 10 pictures from offset 30 on give Clamp(6, 0, 10) = 6, and 4 are
	// skipped. From offset 40 on, -4 becomes 0 and all 10 are skipped.
	const int loaded = Clamp(action5.max_sprites - offset, 0, num);
	if (offset >= action5.max_sprites) {
		grfmsg(1, "GraphicsNew: %s sprite offset must be less than %i, skipping", action5.name, action5.max_sprites);
	} else if (loaded < num) {
		grfmsg(4, "GraphicsNew: %s sprite overflow, truncating...", action5.name);
	}

	const SpriteID first = action5.sprite_base + offset;
	grfmsg(2, "GraphicsNew: Replacing sprites %d to %d of %s (type 0x%02X) at SpriteID 0x%04X", offset,
		offset + loaded - 1, action5.name, type, first);
	LoadSprites(first, loaded);
	if (type == SHORE_TYPE) _loaded_newgrf_features.shore_replacement = SHORE_REPLACE_ACTION_5;
	// Loaded and skipped records add up to the announced number, so the next record that
	// ReadRecords decodes is the one behind the block.
	_skip_sprites = num - loaded;
}

void SkipActA(ByteReader &reader)
{
	for (int sets = reader.ReadByte(); sets > 0; sets--) {
		// Adding up starts from 0, because ReadRecords calls handlers only when nothing is left to
		// skip.
		_skip_sprites += reader.ReadByte();
		reader.ReadWord();
	}
	grfmsg(3, "SkipActA: Skipping %d sprites", _skip_sprites);
}

void SpriteReplace(ByteReader &reader)
{
	const int num_sets = reader.ReadByte();
	for (int set = 0; set < num_sets; set++) {
		const uint8_t num = reader.ReadByte();
		const SpriteID first = reader.ReadWord();
		grfmsg(2, "SpriteReplace: [Set %d] Changing %d sprites, beginning with %u", set, num, first);
		// The pictures of all sets follow this action in the order of the sets, so each set must
		// take its own before the next one.
		LoadSprites(first, num);

		// Whether the range meets 4062 to 4069: 2 pictures from 4060 on end at 4061 and don't, 3
		// do. An empty set at 4065 would pass the other two tests, hence `num > 0`.
		const bool replaces_shore = num > 0 && first <= LAST_OLD_SHORE && first + num > FIRST_OLD_SHORE;
		// Whole new coasts from an action 5 take precedence, whichever of the two comes first.
		if (replaces_shore && _loaded_newgrf_features.shore_replacement != SHORE_REPLACE_ACTION_5) {
			_loaded_newgrf_features.shore_replacement = SHORE_REPLACE_ACTION_A;
		}
	}
}

void SkipAct12(ByteReader &reader)
{
	for (int ranges = reader.ReadByte(); ranges > 0; ranges--) {
		reader.ReadByte();
		_skip_sprites += reader.ReadByte();
		reader.ReadWord();
	}
	grfmsg(3, "SkipAct12: Skipping %d sprites", _skip_sprites);
}

void LoadFontGlyph(ByteReader &reader)
{
	for (int ranges = reader.ReadByte(); ranges > 0; ranges--) {
		const uint8_t size = reader.ReadByte();
		const uint8_t num = reader.ReadByte();
		const char32_t first = reader.ReadWord();
		grfmsg(7, "LoadFontGlyph: Loading %u glyph(s) at 0x%04X for size %u", num, static_cast<unsigned>(first), size);

		const bool known_size = size < FS_END;
		if (!known_size) grfmsg(1, "LoadFontGlyph: Size %u is not supported, ignoring", size);
		// The wide type lets a range that starts near 0xFFFF run past it without wrapping around.
		for (char32_t c = first; c < first + num; c++) {
			if (known_size) SetUnicodeGlyph(static_cast<FontSize>(size), c, _cur_spriteid);
			// Pictures of an unknown size are loaded and use up numbers too; left in the file,
			// they would reach ReadRecords as unexpected sprites. The number goes up only after
			// SetUnicodeGlyph was given it.
			LoadSprites(_cur_spriteid++, 1);
		}
	}
}

// Copies what stands under the old numbers at the time of the call, so replacements by
// SpriteReplace must be done before.
void CompleteShores()
{
	ShoreReplacement &replaced = _loaded_newgrf_features.shore_replacement;
	// Without any replacement the ten new shapes are missing as well, so this case is treated like
	// action A and gets both copies.
	if (replaced == SHORE_REPLACE_NONE) replaced = SHORE_REPLACE_ACTION_A;
	if (replaced == SHORE_REPLACE_ACTION_5) return;
	for (const ShoreCopy &copy : OLD_SHORES) DupSprite(copy.from, copy.to);
	// What remains is the case where the extra file brought the ten shapes; land would overwrite
	// them.
	if (replaced != SHORE_REPLACE_ACTION_A) return;
	for (const ShoreCopy &copy : LAND_FOR_SHORES) DupSprite(copy.from, copy.to);
}

// Checks up to the largest number of each accepted type, not the smallest, so numbers that files
// may leave out must have been filled before. Each type is logged once, and one window stands for
// all.
void CheckForMissingSprites()
{
	bool missing = false;
	for (const Action5Type &type : _action5_types) {
		if (type.kind == A5_REFUSED) continue;
		for (int i = 0; i < type.max_sprites; i++) {
			if (SpriteExists(type.sprite_base + i)) continue;
			DEBUG(grf, 0, "%s sprites are missing", type.name);
			missing = true;
			break;
		}
	}
	if (missing) ShowErrorMessage(TXT_NEWGRF_BASE_SPRITES_MISSING, INVALID_STRING_ID, 0, 0, true);
}
