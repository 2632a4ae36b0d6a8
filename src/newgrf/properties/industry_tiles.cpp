/** Properties of industry tiles. Each begins as a copy of a built-in one. */
#include "industry/industrytype.h"
#include "newgrf/override.h"
#include "newgrf/properties.h"

namespace {

// Creates a tile as a copy of a built-in one and registers it under the file's grfid. A tile that
// already exists is left as it is, so its later properties survive a second definition.
void DefineTile(uint16_t id, ByteReader &value)
{
	const uint8_t substitute = value.ReadByte();
	// Dropped without a message, because the number must fit the byte to which it is cast below.
	if (id > MAX_LOCAL_ID) return;
	if (substitute >= NEW_INDUSTRYTILEOFFSET) {
		return grfmsg(2,
			"IndustryTilesChangeInfo: Attempt to use new industry tile %u as substitute industry tile for %u. "
			"Ignoring.",
			substitute, id);
	}
	if (FindSpec(_cur_grffile->industry_tile_specs, id) != nullptr) return; // the first substitute counts

	IndustryTileSpec &tile = DefineSpec(_cur_grffile->industry_tile_specs, id, *GetIndustryTileSpec(substitute));
	// Both came with the copy and would still be those of the built-in tile.
	tile.production_gfx = tile.next_gfx = IndustryTileSpec::NO_GFX;
	tile.enabled = true;
	tile.substitute_gfx = substitute;
	// FindOwnTile looks for the tile under the same local id and grfid when an industry's layout
	// names it. The tiles therefore have to be defined before the layouts that use them.
	_industile_mngr.AddEntityID(static_cast<uint8_t>(id), _cur_grffile->grfid, substitute);
}

// Replaces a built-in tile. Unlike an industry, the tile does not note the number in its own spec;
// only _industile_mngr learns of it.
void OverrideTile(IndustryTileSpec &tile, ByteReader &value)
{
	const uint8_t overridden = value.ReadByte();
	if (overridden < NEW_INDUSTRYTILEOFFSET) {
		_industile_mngr.Add(static_cast<uint8_t>(tile.addon.local_id), _cur_grffile->grfid, overridden);
	} else {
		grfmsg(2,
			"IndustryTilesChangeInfo: Attempt to override new industry tile %u with industry tile id %u. Ignoring.",
			overridden, tile.addon.local_id);
	}
}

// The first byte is the cargo in the file's numbering, the second how much of it is accepted. The
// three rows differ only in SLOT.
template <unsigned SLOT>
void SetAcceptance(IndustryTileSpec &tile, ByteReader &value)
{
	tile.accepted_cargo[SLOT] = GetCargoTranslation(value.ReadByte(), _cur_grffile);
	tile.acceptance[SLOT] = value.ReadByte();
}

void SetAnimation(IndustryTileSpec &tile, ByteReader &value)
{
	constexpr uint16_t NONE = 0xFFFF;
	const uint16_t animation = value.ReadWord();
	// 0x0107 means a last frame of 7 with a loop, 0x0007 the same without one. For 0xFFFF the two
	// fields below are still filled, with 255 and false, so exists has to be asked first.
	tile.addon.animation.exists = animation != NONE;
	tile.addon.animation.last_frame = GB(animation, 0, 8);
	tile.addon.animation.loops = GB(animation, 8, 8) == 1;
}

// 0x08 must come first for each tile, as the other handlers need the spec that it creates.
constexpr Property<IndustryTileSpec> ROWS[] = {
	{0x08, BYTE, DefineTile},
	{0x09, BYTE, OverrideTile},
	{0x0A, WORD, SetAcceptance<0>},
	{0x0B, WORD, SetAcceptance<1>},
	{0x0C, WORD, SetAcceptance<2>},
	{0x0D, BYTE, FIELD(refused_slopes)},
	{0x0E, BYTE, FIELD(addon.callback_mask)},
	{0x0F, WORD, SetAnimation},
	{0x10, BYTE, SetAnimationSpeed<IndustryTileSpec>},
	{0x11, BYTE, FIELD(addon.animation.triggers)},
	{0x12, BYTE, FIELD(special_flags)},
};

} // namespace

// The limit here is for the run as a whole; DefineTile still checks each id against MAX_LOCAL_ID.
ChangeInfoResult IndustrytilesChangeInfo(const PropertyRun &run)
{
	constexpr char MESSAGE[] = "IndustryTilesChangeInfo: Too many industry tiles loaded (%u), max (%u). Ignoring.";
	if (run.Exceeds(NUM_INDUSTRYTILES, MESSAGE)) return CIR_ID_OUT_OF_RANGE;
	return run.Apply(ROWS, [](unsigned id) { return FindSpec(_cur_grffile->industry_tile_specs, id); });
}
