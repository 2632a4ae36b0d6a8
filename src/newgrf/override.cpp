/** Giving out the numbers of houses, industries and industry tiles. */
#include "newgrf/override.h"

#include <algorithm>

#include "base/bitmath_func.h"
#include "base/log.h"
#include "industry/industrytype.h"
#include "newgrf/grf_file.h"
#include "newgrf/industries.h"
#include "newgrf/loader.h"
#include "town/house.h"

// Gives each thing from an add-on a number in the game and copies its spec into the game's table
// there. A manager keeps two records: slots say which file and local id own a number, and
// overrides say which built-in things are to be replaced. Overrides are noted first with Add;
// SetEntitySpec later finds or takes a number and carries them out. A number once given stays with
// its file and local id until the mapping is reset.
HouseOverrideManager _house_mngr(NEW_HOUSE_OFFSET, NUM_HOUSES, INVALID_HOUSE_ID);
IndustryOverrideManager _industry_mngr(NEW_INDUSTRYOFFSET, NUM_INDUSTRYTYPES, INVALID_INDUSTRYTYPE);
IndustryTileOverrideManager _industile_mngr(NEW_INDUSTRYTILEOFFSET, NUM_INDUSTRYTILES, INVALID_INDUSTRYTILE);

// The overrides have room for built-in things only, while the slots cover all numbers.
OverrideManagerBase::OverrideManagerBase(uint16_t builtin_count, uint16_t slot_count, uint16_t none_id)
	: override_local(builtin_count, none_id),
	  override_grf(builtin_count),
	  builtin_count(builtin_count),
	  slot_count(slot_count),
	  none_id(none_id),
	  slots(slot_count)
{
}

/** The last number stays: saved games rely on it. */
void OverrideManagerBase::ResetMapping() { std::fill(this->slots.begin(), this->slots.end() - 1, EntityIDMapping{}); }

// Forgets who owns which number, in all three managers. Wishes to replace built-in things are kept
// apart from this and have their own reset.
void ResetOverrideMappings()
{
	_house_mngr.ResetMapping();
	_industry_mngr.ResetMapping();
	_industile_mngr.ResetMapping();
}

// The empty id is what marks a built-in thing as not overridden, so it must be written back, not
// zero.
void OverrideManagerBase::ResetOverride()
{
	std::ranges::fill(this->override_local, this->none_id);
	std::ranges::fill(this->override_grf, 0);
}

// The first file to ask for a built-in thing gets it; later requests are dropped silently. The
// type must be below the built-in count, as it is used as an index directly.
void OverrideManagerBase::Add(uint8_t local_id, uint32_t grfid, unsigned entity_type)
{
	if (this->override_local[entity_type] != this->none_id) return;
	this->override_local[entity_type] = local_id;
	this->override_grf[entity_type] = grfid;
}

uint16_t OverrideManagerBase::GetID(uint8_t local_id, uint32_t grfid) const
{
	for (uint16_t id = 0; id < this->slot_count; id++) {
		if (this->slots[id].local == local_id && this->slots[id].grfid == grfid) return id;
	}
	return this->none_id;
}

uint16_t OverrideManagerBase::AddEntityID(uint8_t local_id, uint32_t grfid, uint8_t substitute_id)
{
	const uint16_t known = this->GetID(local_id, grfid);
	// Asking again for the same file and local id gives the same number, so no second slot is used
	// up.
	if (known != this->none_id) return known;

	// The search begins behind the built-in things, so none of their numbers is given away. A slot
	// without a file number is free.
	for (uint16_t id = this->builtin_count; id < this->slot_count; id++) {
		if (!this->CheckValidNewID(id) || this->slots[id].grfid != 0) continue;
		this->slots[id] = {grfid, local_id, substitute_id};
		return id;
	}
	return this->none_id;
}

// An industry may have no slot and yet replace a built-in one. It then goes by the built-in
// number, which is why the overrides are searched as well.
uint16_t IndustryOverrideManager::GetID(uint8_t local_id, uint32_t grfid) const
{
	const uint16_t id = OverrideManagerBase::GetID(local_id, grfid);
	if (id != this->none_id) return id;
	for (uint16_t type = 0; type < this->builtin_count; type++) {
		if (this->override_local[type] == local_id && this->override_grf[type] == grfid) return type;
	}
	return this->none_id;
}

/** New types may also take the place of built-in ones that are switched off. */
uint16_t IndustryOverrideManager::AddEntityID(uint8_t local_id, uint32_t grfid, uint8_t substitute_id)
{
	for (uint16_t id = 0; id < this->slot_count; id++) {
		// A built-in industry that a file has asked to replace isn't free for others, even if it
		// is switched off.
		if (id < this->builtin_count && this->override_local[id] != this->none_id) continue;
		const IndustrySpec &spec = _industry_specs[id];
		// All three must hold: not in use, not defined by a file, and not promised to one through
		// its slot.
		if (spec.enabled || spec.addon.file != nullptr || this->slots[id].grfid != 0) continue;
		this->slots[id] = {grfid, local_id, substitute_id};
		return id;
	}
	return this->none_id;
}

// Puts a house into the game's table and points the built-in houses that it replaces to it. With
// no number left, the house is dropped and the lack of room is reported for its file.
void HouseOverrideManager::SetEntitySpec(const HouseSpec *spec)
{
	const uint32_t grfid = spec->addon.file->grfid;
	const HouseID house = this->AddEntityID(spec->addon.local_id, grfid, spec->substitute_type);
	if (house == this->none_id) {
		DEBUG(grf, 1, "House.SetEntitySpec: Too many houses allocated. Ignoring.");
		return TellOfLackOfRoom(grfid);
	}
	_house_specs[house] = *spec;

	for (uint16_t i = 0; i < this->builtin_count; i++) {
		if (this->override_local[i] != spec->addon.local_id || this->override_grf[i] != grfid) continue;
		/* Its tiles must be those that stand there. */
		const bool fits = ((spec->building_flags ^ _house_specs[i].building_flags) & BUILDING_HAS_SIZE) == 0;
		if (fits) _house_specs[i].override_type = house;
		// The request is cleared whether or not the house fitted, so it is dealt with only once.
		this->override_local[i] = this->none_id;
		this->override_grf[i] = 0;
	}
}

// A replacing industry is written right over the built-in one, since the search for its number
// returns the built-in type. So there is no pass over the overrides afterwards, as houses and
// tiles have.
void IndustryOverrideManager::SetEntitySpec(IndustrySpec *spec)
{
	const uint32_t grfid = spec->addon.file->grfid;
	IndustryType type = static_cast<IndustryType>(this->GetID(spec->addon.local_id, grfid));
	if (type == this->none_id) {
		spec->override_type = static_cast<IndustryType>(this->none_id);
		type = static_cast<IndustryType>(this->AddEntityID(spec->addon.local_id, grfid, spec->substitute_type));
	}
	if (type == this->none_id) {
		DEBUG(grf, 1, "Industry.SetEntitySpec: Too many industries allocated. Ignoring.");
		return TellOfLackOfRoom(grfid);
	}
	_industry_specs[type] = *spec;
	// Set in the copy, whatever the given spec says: otherwise the place would look switched off.
	_industry_specs[type].enabled = true;
}

void IndustryTileOverrideManager::SetEntitySpec(const IndustryTileSpec *spec)
{
	const uint32_t grfid = spec->addon.file->grfid;
	const IndustryGfx gfx = this->AddEntityID(spec->addon.local_id, grfid, static_cast<uint8_t>(spec->substitute_gfx));
	if (gfx == this->none_id) {
		DEBUG(grf, 1, "IndustryTile.SetEntitySpec: Too many industry tiles allocated. Ignoring.");
		return TellOfLackOfRoom(grfid);
	}
	_industry_tile_specs[gfx] = *spec;

	for (uint16_t i = 0; i < this->builtin_count; i++) {
		if (this->override_local[i] != spec->addon.local_id || this->override_grf[i] != grfid) continue;
		_industry_tile_specs[i].override_gfx = gfx;
		// The built-in tile is switched off as well as redirected. Unlike with houses, no size has
		// to agree, as each spec is for a single tile.
		_industry_tile_specs[i].enabled = false;
		this->override_local[i] = this->none_id;
		this->override_grf[i] = 0;
	}
}

// Turns an industry number as written in a file into the game's. 0x05 is built-in type 5, while
// 0x85 is the file's own industry 5 and is looked up; if that one is unknown, the manager's empty
// id comes back.
IndustryType MapNewGRFIndustryType(uint8_t grf_type, uint32_t grfid)
{
	constexpr IndustryType NONE = 0xFF;
	constexpr uint8_t IS_OWN = 7;
	// Must come before the bits are taken apart: 0xFF would otherwise be read as the file's own
	// industry 63.
	if (grf_type == NONE) return NONE;
	const uint8_t number = GB(grf_type, 0, 6);
	return HasBit(grf_type, IS_OWN) ? static_cast<IndustryType>(_industry_mngr.GetID(number, grfid)) : number;
}
