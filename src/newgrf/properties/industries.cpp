/** Properties of industries. Each begins as a copy of a built-in one. */
#include <optional>
#include <set>
#include <utility>

#include "industry/industrytype.h"
#include "newgrf/override.h"
#include "newgrf/properties.h"
#include "settings/game_rules.h"

namespace {

// Creates the industry that the other rows then change. The byte names the built-in type to copy,
// or is 0xFF to switch off the built-in industry whose number is id. An id that already has a spec
// keeps it unchanged, so giving this property again does not wipe what later rows have set.
void DefineIndustry(uint16_t id, ByteReader &value)
{
	constexpr uint8_t NO_SUCH_INDUSTRY = 0xFF;
	const uint8_t substitute = value.ReadByte();
	if (substitute == NO_SUCH_INDUSTRY) {
		// Here id counts built-in types and not the file's own industries, so from
		// NEW_INDUSTRYOFFSET on it has no effect.
		if (id < NEW_INDUSTRYOFFSET) _industry_specs[id].enabled = false;
		return;
	}
	if (substitute >= NEW_INDUSTRYOFFSET) {
		return grfmsg(1, "_industry_specs: Attempt to use new industry %u as substitute industry for %u. Ignoring.",
			substitute, id);
	}
	if (FindSpec(_cur_grffile->industry_specs, id) != nullptr) return; // the first substitute counts

	// Copied from _origin_industry_specs and not from _industry_specs, so a built-in type that was
	// switched off above can still serve as a substitute.
	IndustrySpec &industry = DefineSpec(_cur_grffile->industry_specs, id, _origin_industry_specs[substitute]);
	industry.enabled = true;
	industry.substitute_type = substitute;
	// The copy would otherwise keep the check of the built-in type.
	industry.check_proc = CHECK_NOTHING;
}

// Lets the industry take the place of a built-in one. The number goes both into the spec and to
// _industry_mngr. From NEW_INDUSTRYOFFSET on it is only reported, and neither of the two changes.
void OverrideIndustry(IndustrySpec &industry, ByteReader &value)
{
	const uint8_t overridden = value.ReadByte();
	if (overridden < NEW_INDUSTRYOFFSET) {
		industry.override_type = overridden;
		_industry_mngr.Add(static_cast<uint8_t>(industry.addon.local_id), _cur_grffile->grfid, overridden);
	} else {
		grfmsg(2, "IndustriesChangeInfo: Attempt to override new industry %u with industry id %u. Ignoring.",
			overridden, industry.addon.local_id);
	}
}

/* Layouts. */

/** A layout as it stands in a file. */
struct FileLayout {
	static constexpr uint8_t OWN_TILE = 0xFE;   ///< one that the file defined
	static constexpr uint8_t WATER_TILE = 0xFF; ///< flat water that stays; only here the steps can lead backwards

	// The offsets are kept as raw bytes; MakeLayout decides on their sign. own_tile counts only
	// when tile is OWN_TILE, and is 0 otherwise.
	struct Tile {
		uint8_t x;
		uint8_t y;
		uint8_t tile;
		uint16_t own_tile;
	};
	// Indexes into _origin_industry_specs and the layouts there. They are not checked until
	// MakeLayout uses them.
	struct Borrowed {
		uint8_t type;
		uint8_t layout;
	};

	// Reads one layout to its end, in either form, so that the reader then stands at the next one.
	// LAYOUTS, which only measures, and SetLayouts both rely on this, and so agree on where a
	// layout stops.
	explicit FileLayout(ByteReader &reader)
	{
		constexpr uint8_t BORROWED = 0xFE;
		constexpr uint8_t END = 0x80;
		while (true) {
			const uint8_t x = reader.ReadByte();
			const uint8_t y = reader.ReadByte();
			// Only the first entry can announce a borrowed layout, with the type in the place of
			// y. Further on, an x of 0xFE is an ordinary offset, which is -2 for water.
			if (x == BORROWED && this->tiles.empty()) {
				this->borrowed = {y, reader.ReadByte()};
				return;
			}
			// Only this pair ends the list; an x of 0 with another y is a tile. The end has no
			// third byte, so it must be tested before the tile is read.
			if (x == 0 && y == END) return;
			const uint8_t tile = reader.ReadByte();
			// An entry takes three bytes, or five when the word with the file's own tile number
			// follows.
			this->tiles.push_back({x, y, tile, tile == OWN_TILE ? reader.ReadWord() : uint16_t{0}});
		}
	}

	std::vector<Tile> tiles;
	std::optional<Borrowed> borrowed; ///< in their place: a layout of a built-in type
};

/** The number of layouts and how long they are, then the layouts. */
constexpr ValueLength *LAYOUTS = [](ByteReader &reader) {
	const uint8_t count = reader.ReadByte();
	reader.ReadDWord();
	// Each one is built only to move the reader on. The length in front is not used for this, as
	// the layouts show their own ends.
	for (unsigned i = 0; i < count; i++) FileLayout{reader};
};

/** INVALID_INDUSTRYTILE when the game had no room for it. */
IndustryGfx FindOwnTile(const IndustrySpec &industry, uint16_t own_tile)
{
	// The cast to a byte would turn a larger number such as 0x0105 into 5 and could find a
	// different tile.
	if (own_tile <= MAX_LOCAL_ID) {
		const IndustryGfx gfx = _industile_mngr.GetID(static_cast<uint8_t>(own_tile), _cur_grffile->grfid);
		const bool is_defined = FindSpec(_cur_grffile->industry_tile_specs, own_tile) != nullptr;
		// A tile that is defined but got no number is passed on as INVALID_INDUSTRYTILE, for which
		// IsLayoutValid refuses the whole layout.
		if (gfx != INVALID_INDUSTRYTILE || is_defined) return gfx;
	}
	grfmsg(2, "IndustriesChangeInfo: Attempt to use industry tile %u with industry id %u, not yet defined. Ignoring.",
		own_tile, industry.addon.local_id);
	// Since this is not INVALID_INDUSTRYTILE, an undefined tile is reported but does not by itself
	// make the layout invalid.
	return FileLayout::OWN_TILE;
}

// Turns a layout from the file into one of the game. A borrowed one is copied whole; if its type
// or number does not exist, the result is empty, which IsLayoutValid refuses.
IndustryLayout MakeLayout(const IndustrySpec &industry, const FileLayout &from)
{
	if (from.borrowed.has_value()) {
		const auto [type, layout] = *from.borrowed;
		// The type has to be tested first, because the second test uses it as an index.
		if (type >= NEW_INDUSTRYOFFSET || layout >= _origin_industry_specs[type].layouts.size()) return {};
		return _origin_industry_specs[type].layouts[layout];
	}
	IndustryLayout layout;
	for (const auto &[x, y, tile, own_tile] : from.tiles) {
		if (tile == FileLayout::WATER_TILE) {
			// Only water has signed offsets: 0xFF becomes -1 here, while for the tiles below it
			// stays 255.
			layout.push_back({{static_cast<int8_t>(x), static_cast<int8_t>(y)}, GFX_WATERTILE_SPECIALCHECK});
		} else {
			const bool is_own = tile == FileLayout::OWN_TILE;
			layout.push_back({{x, y}, is_own ? FindOwnTile(industry, own_tile) : IndustryGfx{tile}});
		}
	}
	return layout;
}

/** Something must be built, there must be room for all its tiles, and no two of them in the same place. */
bool IsLayoutValid(const IndustryLayout &layout)
{
	if (std::ranges::count(layout, INVALID_INDUSTRYTILE, &IndustryTileTable::gfx) > 0) return false;
	const auto is_building = [](const IndustryTileTable &entry) { return entry.gfx != GFX_WATERTILE_SPECIALCHECK; };
	// This also holds for a layout with no entries at all.
	if (std::ranges::none_of(layout, is_building)) return false;
	std::set<std::pair<int, int>> places;
	// emplace tells in second whether the place was still free, so the search ends at the first
	// repeated one. Water counts too: it cannot share a place with a building.
	return std::ranges::all_of(layout,
		[&places](const IndustryTileTable &entry) { return places.emplace(entry.offset.x, entry.offset.y).second; });
}

// Replaces all layouts, including those that came with the substitute. Invalid ones are reported
// and left out, so the industry can end up with fewer than count, or with none.
void SetLayouts(IndustrySpec &industry, ByteReader &value)
{
	constexpr size_t TILE_LENGTH = 3;
	const unsigned id = industry.addon.local_id;
	const uint8_t count = value.ReadByte();
	const uint32_t length = value.ReadDWord();
	industry.layouts.clear();
	for (unsigned i = 0; i < count; i++) {
		const FileLayout from(value);
		// An entry has at least three bytes, so a length of 30 has room for ten tiles. Exceeding
		// it only brings a message, as reading goes by the end marks.
		if (from.tiles.size() > length / TILE_LENGTH) {
			grfmsg(3, "IndustriesChangeInfo: Incorrect size for industry tile layout definition for industry %u.", id);
		}
		IndustryLayout layout = MakeLayout(industry, from);
		if (IsLayoutValid(layout)) {
			industry.layouts.push_back(std::move(layout));
		} else {
			grfmsg(1, "IndustriesChangeInfo: Invalid industry layout for industry id %u. Ignoring", id);
		}
	}
}

/* Cargos and sounds. */

template <size_t N>
void ReadCargos(CargoID (&cargos)[N], ByteReader &value)
{
	// The size of the array decides how many bytes are read, so the length in the row must match
	// it. The bytes are in the file's own cargo numbering and are translated here.
	for (CargoID &cargo : cargos) cargo = GetCargoTranslation(value.ReadByte(), _cur_grffile);
}

// INPUT is the place of the accepted cargo, which lets three rows share this code. Each multiplier
// takes a word of the value.
template <unsigned INPUT>
void SetInputMultiplier(IndustrySpec &industry, ByteReader &value)
{
	for (uint16_t &multiplier : industry.input_cargo_multiplier[INPUT]) multiplier = value.ReadWord();
}

// The first byte is the number of sounds and becomes the size of the list, whatever the substitute
// had. 0 leaves the list empty.
void SetSounds(IndustrySpec &industry, ByteReader &value)
{
	industry.random_sounds.resize(value.ReadByte());
	for (uint8_t &sound : industry.random_sounds) sound = value.ReadByte();
}

// The bytes are stored as they stand, without translation from the file's numbering.
void SetConflicts(IndustrySpec &industry, ByteReader &value)
{
	for (IndustryType &type : industry.conflicting_types) type = value.ReadByte();
}

// The mask comes in two halves, each of which leaves the other alone, so their order does not
// matter. 0x05 here and 0x01 in SetHighCallbacks give 0x0105.
void SetCallbacks(IndustrySpec &industry, ByteReader &value)
{
	SB(industry.addon.callback_mask, 0, 8, value.ReadByte());
}
void SetHighCallbacks(IndustrySpec &industry, ByteReader &value)
{
	SB(industry.addon.callback_mask, 8, 8, value.ReadByte());
}

// A row has the number of a property, the length of its value and what takes it. DefineIndustry
// gets only an id, while the others get a spec, so 0x08 has to come first for each industry. The
// length must agree with what the handler reads.
constexpr Property<IndustrySpec> ROWS[] = {
	{0x08, BYTE, DefineIndustry},
	{0x09, BYTE, OverrideIndustry},
	{0x0A, LAYOUTS, SetLayouts},
	{0x0B, BYTE, FIELD(life_type)},
	{0x0C, WORD, TEXT_OF(closure_text)},
	{0x0D, WORD, TEXT_OF(production_up_text)},
	{0x0E, WORD, TEXT_OF(production_down_text)},
	{0x0F, BYTE, FIELD(cost_multiplier)},
	{0x10, WORD, [](IndustrySpec &industry, ByteReader &value) { ReadCargos(industry.produced_cargo, value); }},
	{0x11, BYTES<3>, [](IndustrySpec &industry, ByteReader &value) { ReadCargos(industry.accepted_cargo, value); }},
	{0x12, BYTE, FIELD(production_rate[0])},
	{0x13, BYTE, FIELD(production_rate[1])},
	{0x14, BYTE, FIELD(minimal_cargo)},
	{0x15, LIST_OF<1>, SetSounds},
	{0x16, BYTES<3>, SetConflicts},
	{0x17, BYTE, FIELD(appear_creation[GetClimate()])},
	{0x18, BYTE, FIELD(appear_ingame[GetClimate()])},
	{0x19, BYTE, COLOUR_OF(map_colour)},
	{0x1A, DWORD, FIELD(behaviour)},
	{0x1B, WORD, TEXT_OF(new_industry_text)},
	{0x1C, DWORD, SetInputMultiplier<0>},
	{0x1D, DWORD, SetInputMultiplier<1>},
	{0x1E, DWORD, SetInputMultiplier<2>},
	{0x1F, WORD, TEXT_OF(name_text)},
	{0x20, DWORD, FIELD(prospecting_chance)},
	{0x21, BYTE, SetCallbacks},
	{0x22, BYTE, SetHighCallbacks},
	{0x23, DWORD, FIELD(removal_cost_multiplier)},
	{0x24, WORD, TEXT_OF(station_name_text)},
};

} // namespace

// Refuses a run of ids as a whole when it goes beyond the limit; otherwise the rows are applied to
// it. The ids are the file's own, and the lookup finds no spec until DefineIndustry has made one.
ChangeInfoResult IndustriesChangeInfo(const PropertyRun &run)
{
	if (run.Exceeds(NUM_INDUSTRYTYPES, "IndustriesChangeInfo: Too many industries loaded (%u), max (%u). Ignoring.")) {
		return CIR_ID_OUT_OF_RANGE;
	}
	grfmsg(1, "IndustriesChangeInfo: newid %u", run.first_id);
	return run.Apply(ROWS, [](unsigned id) { return FindSpec(_cur_grffile->industry_specs, id); });
}
