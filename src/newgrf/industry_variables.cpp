/** What add-ons can find out about industries. */
#include "newgrf/industry_variables.h"

#include <algorithm>

#include "base/bitmath_func.h"
#include "base/log.h"
#include "base/math_func.h"
#include "company/company_base.h"
#include "grid/map.h"
#include "industry/industrytype.h"
#include "newgrf/callbacks.h"
#include "newgrf/grf_file.h"
#include "newgrf/houses.h"
#include "newgrf/industries.h"
#include "newgrf/nearby.h"
#include "newgrf/storage.h"
#include "town/town.h"
#include "town/town_func.h"

namespace {

constexpr uint32_t NOTHING_THERE = 0xFFFFFFFF;

// 0 stands for no file, and CountOthers reads a wanted file of 0 as the built-in types.
uint32_t GetID(const GRFFile *file) { return file != nullptr ? file->grfid : 0; }

/** Whose types an add-on calls its own: those of the industry's file, or of its tile's when it is built in. */
uint32_t GetOwnID(const AskedIndustry &asked)
{
	const GRFFile *file = GetIndustrySpec(asked.type)->addon.file;
	return GetID(file != nullptr ? file : asked.file);
}

/** What waits, as the add-on's own production counts it. */
uint32_t GetWaitingInput(const Industry *i, const IndustrySpec *spec, unsigned slot)
{
	// Cargo is counted only for types whose add-on handles production in one of the two callbacks;
	// for others the answer is 0.
	const bool produces = spec->addon.Answers(CBID_INDUSTRY_PRODUCTION_CARGO_ARRIVAL) ||
						  spec->addon.Answers(CBID_INDUSTRY_PRODUCTION_256_TICKS);
	if (!produces) return 0;
	if ((spec->behaviour & INDUSTRYBEH_PROD_MULTI_HANDLING) == 0) return i->incoming_waiting[slot];
	// Such an add-on counts in units that are multiplied by the production level, so the amount is
	// divided by it: 45 waiting at level 8 is reported as 5. Level 0 is caught first, as it would
	// divide by zero.
	return i->production_level == 0 ? 0 : i->incoming_waiting[slot] / i->production_level;
}

uint32_t DescribeFounder(const Industry *i)
{
	const Company *c = Company::GetIfValid(i->founder);
	// Without a valid company there are no colours to tell, so the founder's number is returned
	// alone.
	if (c == nullptr) return i->founder;
	const Livery &livery = c->liveries[LS_DEFAULT];
	// Founder 1, run by a script, with colours 2 and 5 gives 0x52010001. The unsigned 16u matters:
	// as a signed int, a large second colour would overflow when shifted by 24.
	return i->founder | c->is_ai << 16 | (livery.colour1 + livery.colour2 * 16u) << 24;
}

/** How many other industries of a type there are, and how far it is to the nearest one. */
struct Others {
	unsigned count = 0;
	// The largest number, so that the first industry found always replaces it, and it remains when
	// there is none.
	unsigned distance = NOTHING_THERE;
};

/** With a layout, only those that have it count. */
Others FindOthers(const Industry *i, TileIndex from, IndustryType type, uint8_t layout = 0)
{
	Others others;
	// The type is an index into the lists below, so this check has to come first. An undefined
	// type looks like one of which no other industry exists.
	if (type >= NUM_INDUSTRYTYPES) return others; // the file speaks of one that it has not defined
	for (IndustryID id : _industries_of_type[type]) {
		const Industry *other = Industry::Get(id);
		// The asked industry never counts as its own neighbour. Layout 0 means any layout.
		if (other == i || (layout != 0 && other->selected_layout != layout)) continue;
		others.count++;
		// Measured to the first tile of the other industry's location, not to its closest tile.
		others.distance = std::min(others.distance, DistanceManhattan(from, other->location.tile));
	}
	return others;
}

/** The add-on tells in registers whose type it means, and which layout. */
uint32_t CountOthers(const AskedIndustry &asked, uint8_t parameter, bool by_layout)
{
	constexpr unsigned FILE_REGISTER = 0x100, LAYOUT_REGISTER = 0x101;
	constexpr uint32_t OWN_FILE = 0xFFFFFFFF;
	constexpr uint8_t TYPE_OF_A_FILE = 0x80;
	// The register selects among three cases: 0 takes the parameter as a built-in type, all bits
	// set means the asking add-on's own types, and anything else is the ID of a file.
	const uint32_t wanted_file = _temp_store.Get(FILE_REGISTER);
	const uint32_t grfid = wanted_file == OWN_FILE ? GetOwnID(asked) : wanted_file;
	// Numbers of a file's types are passed with the top bit set, so parameter 5 becomes 0x85
	// before it is mapped.
	const IndustryType type = wanted_file == 0 ? parameter : MapNewGRFIndustryType(parameter | TYPE_OF_A_FILE, grfid);
	// No industry at the greatest distance: the count above bit 16 is 0.
	if (type >= NUM_INDUSTRYTYPES) return 0xFFFF;

	const uint8_t layout = by_layout ? GB(_temp_store.Get(LAYOUT_REGISTER), 0, 8) : 0;
	const Others others = FindOthers(asked.industry, asked.industry->location.tile, type, layout);
	// Without a layout the whole list is counted, including the asked industry if it is in it;
	// with a layout only others are. Three of a type, the nearest other 20 away, give 0x30014.
	const unsigned count =
		layout == 0 ? std::min<size_t>(_industries_of_type[type].size(), 0xFF) : GB(others.count, 0, 8);
	// The cap keeps the distance out of the count's bits. It also turns NOTHING_THERE into 0xFFFF.
	return count << 16 | std::min(others.distance, 0xFFFFu);
}

/** Numbers that take two variables, of which the first is given; the second one shows their upper byte. */
std::optional<uint32_t> GetLongNumber(unsigned variable, const Industry *i)
{
	switch (variable) {
		case 0x80: return i->location.tile;
		case 0x8A: return i->produced_waiting[0];
		case 0x8C: return i->produced_waiting[1];
		case 0x94: return i->month_production[0];
		case 0x96: return i->month_production[1];
		case 0x98: return i->month_transported[0];
		case 0x9A: return i->month_transported[1];
		case 0x9E: return i->last_month_production[0];
		case 0xA0: return i->last_month_production[1];
		case 0xA2: return i->last_month_transported[0];
		case 0xA4: return i->last_month_transported[1];
		case 0xAA: return i->counter;
		default: return {};
	}
}

/** What the record holds. */
std::optional<uint32_t> GetField(uint8_t variable, const Industry *i)
{
	// Days before the base year become 0, and those beyond 16 bits become 0xFFFF.
	const auto since_base_year = [](Date date) { return ClampToU16(date - DAYS_TILL_ORIGINAL_BASE_YEAR); };
	switch (variable) {
		case 0x86: return i->location.w;
		case 0x87: return i->location.h;
		case 0x88:
		case 0x89: return i->produced_cargo[variable - 0x88];
		case 0x8E:
		case 0x8F: return i->production_rate[variable - 0x8E];
		case 0x90:
		case 0x91:
		case 0x92: return i->accepted_cargo[variable - 0x90];
		case 0x93: return i->production_level;
		case 0x9C:
		case 0x9D: return i->last_month_transported_share[variable - 0x9C];
		case 0xA6: return i->type;
		case 0xA7: return i->founder;
		case 0xA8: return i->random_colour;
		case 0xA9: return Clamp(i->last_production_year - ORIGINAL_BASE_YEAR, 0, 0xFF);
		case 0xAC: return i->cargo_delivered;
		case 0xB0: return since_base_year(i->construction_date);
		case 0xB3: return i->construction_kind;
		case 0xB4: return since_base_year(i->last_cargo_accepted_date);
		default: break;
	}
	// Reached only by numbers that are not fields above, so odd ones such as 0x93 keep their own
	// meaning. With 0x1234 waiting, 0x8A gives the whole number and 0x8B gives 0x12.
	const bool is_upper_byte = variable % 2 == 1;
	const std::optional<uint32_t> number = GetLongNumber(variable - is_upper_byte, i);
	return number.has_value() && is_upper_byte ? GB(*number, 8, 8) : number;
}

/** What lies around the asked tile and the industry. */
std::optional<uint32_t> GetSurroundings(const AskedIndustry &asked, uint8_t variable, uint8_t parameter)
{
	const Industry *i = asked.industry;
	// Offsets are read as unsigned here, unlike those in the scope of a tile.
	const auto nearby = [&](TileIndex from) { return GetNearbyTile(parameter, from, false); };
	// Looked up only for the two variables that use it, since GetTown may have to search for the
	// nearest town.
	const Town *t = variable == 0x65 || variable == 0x66 ? asked.GetTown() : nullptr;
	switch (variable) {
		// The offset counts from the industry's first tile here, but from the asked tile in the
		// next three variables.
		case 0x60: return GetIndustryIDAtOffset(nearby(i->location.tile), i, asked.file);
		case 0x61: return IsTileOfIndustry(nearby(asked.tile), i) ? GetIndustryRandomBits(nearby(asked.tile)) : 0;
		case 0x62: return GetNearbyIndustryTileInformation(parameter, asked.tile, INVALID_INDUSTRY, false);
		case 0x63:
			if (!IsTileOfIndustry(nearby(asked.tile), i)) return NOTHING_THERE;
			return GetIndustryAnimationFrame(nearby(asked.tile));
		case 0x64: return FindOthers(i, asked.tile, MapNewGRFIndustryType(parameter, GetOwnID(asked))).distance;
		case 0x65:
		case 0x66: {
			if (t == nullptr) return {};
			// Both measures take the same arguments, so one expression serves both. In zone 2 at a
			// distance of 300 the answer is 0x2012C; the cap keeps the distance out of the zone's
			// bits.
			const auto measure = variable == 0x65 ? DistanceManhattan : DistanceSquare;
			const unsigned distance = std::min(measure(asked.tile, t->centre_tile), 0xFFFFu);
			return GetTownRadiusGroup(t, asked.tile) << 16 | distance;
		}
		case 0x67: return CountOthers(asked, parameter, false);
		case 0x68: return CountOthers(asked, parameter, true);
		default: return {};
	}
}

} // namespace

PlannedIndustry::PlannedIndustry(TileIndex tile, IndustryType type, unsigned layout)
{
	// This number marks the industry as not built. The tile resolver checks it before it touches
	// triggers or a tile's random bits.
	this->index = INVALID_INDUSTRY;
	// The area has no size; only its corner is meant to be used, as the tile from which offsets
	// and distances are measured.
	this->location = TileArea(tile, 0, 0);
	this->type = type;
	this->selected_layout = static_cast<uint8_t>(layout);
}

AskedIndustry::AskedIndustry(Industry *industry, IndustryType type, TileIndex tile, const GRFFile *file)
	: industry(industry),
	  type(type),
	  tile(tile == INVALID_TILE && industry != nullptr ? industry->location.tile : tile),
	  file(file)
{
}

const Town *AskedIndustry::GetTown() const
{
	// The industry's own town comes first, even if another is nearer. The search is for industries
	// without one, such as planned ones.
	if (this->industry != nullptr && this->industry->town != nullptr) return this->industry->town;
	return this->tile != INVALID_TILE ? ClosestTownFromTile(this->tile, NO_DISTANCE_LIMIT) : nullptr;
}

unsigned AskedIndustry::GetDistanceFromCoast() const
{
	// The result is kept for the life of this object, so changing its tile or type after the first
	// call would leave a distance that no longer fits.
	if (!this->distance_from_coast.has_value()) {
		// The type decides what is searched for, not the ground of the tile itself.
		const bool on_water = (GetIndustrySpec(this->type)->behaviour & INDUSTRYBEH_BUILT_ONWATER) != 0;
		this->distance_from_coast = GetClosestWaterDistance(this->tile, !on_water);
	}
	return *this->distance_from_coast;
}

std::optional<uint32_t> IndustryGetVariable(const AskedIndustry &asked, uint8_t variable, uint8_t parameter)
{
	const Industry *i = asked.industry;
	// For a type alone every variable is refused, even those that would need just the tile.
	if (i == nullptr) {
		DEBUG(grf, 1, "Unhandled property 0x%X (no available industry)", variable);
		return {};
	}
	switch (variable) {
		case 0x40:
		case 0x41:
		case 0x42: return GetWaitingInput(i, GetIndustrySpec(asked.type), variable - 0x40);
		case 0x43: return asked.GetDistanceFromCoast();
		case 0x44: return i->selected_layout;
		case 0x45: return DescribeFounder(i);
		case 0x46: return i->construction_date;
		case 0x7C: return i->storage.Get(parameter);
		case 0x82: {
			const Town *t = asked.GetTown();
			return t != nullptr ? std::optional<uint32_t>(t->index) : std::nullopt;
		}
		// These return here so that they do not go on to GetField.
		case 0x83:
		case 0x84:
		case 0x85: DEBUG(grf, 0, "NewGRFs shouldn't be doing pointer magic"); return {};
		default: break;
	}
	// Numbers below 0x80 concern the surroundings and may use the parameter; from 0x80 on they are
	// fields of the record, which take none.
	const std::optional<uint32_t> value =
		variable < 0x80 ? GetSurroundings(asked, variable, parameter) : GetField(variable, i);
	if (!value.has_value()) DEBUG(grf, 1, "Unhandled industry property 0x%X", variable);
	return value;
}

std::optional<uint32_t> IndustryLocationGetVariable(
	const AskedIndustry &asked, uint32_t random_bits, uint8_t variable, uint8_t parameter)
{
	const TileIndex tile = asked.tile;
	const bool needs_town = variable == 0x88 || variable == 0x89 || variable == 0x8D;
	const Town *t = needs_town ? asked.GetTown() : nullptr;
	// Checked once before the switch, because the three cases below use the town without looking.
	if (needs_town && t == nullptr) return {};
	switch (variable) {
		// The numbers in this switch hide those of IndustryGetVariable: 0x86 is the layout here,
		// but the width of the location there. The industry must not be null for it.
		case 0x86: return asked.industry->selected_layout;
		case 0x87: return GetTerrainType(tile);
		case 0x88: return GetTownRadiusGroup(t, tile);
		case 0x89: return std::min(DistanceManhattan(t->centre_tile, tile), 0xFFu);
		case 0x8A: return GetTileZ(tile);
		case 0x8B: return asked.GetDistanceFromCoast();
		// 10 tiles along x and 20 along y give 500 here and 30 for 0x89. A straight 300 tiles
		// reach both caps, 0xFFFF and 0xFF.
		case 0x8D: return std::min(DistanceSquare(t->centre_tile, tile), 0xFFFFu);
		case 0x8F: return random_bits;
		default: return IndustryGetVariable(asked, variable, parameter);
	}
}

uint32_t GetIndustryIDAtOffset(TileIndex tile, const Industry *industry, const GRFFile *file)
{
	constexpr uint32_t OTHER_TILE = 0xFFFF, OTHER_FILE = 0xFFFE, BUILT_IN = 0xFF00;
	if (!IsTileOfIndustry(tile, industry)) return OTHER_TILE;

	const IndustryGfx gfx = GetIndustryGfx(tile);
	// Built-in picture 0x2A is reported as 0xFF2A.
	if (gfx < NEW_INDUSTRYTILEOFFSET) return BUILT_IN | gfx;
	const IndustryTileSpec *spec = GetIndustryTileSpec(gfx);
	// The map keeps the number with which the tile was built. If GetIndustryGfx gives another one,
	// an add-on has replaced that picture.
	const bool is_overriding = gfx != GetCleanIndustryGfx(tile);
	// A tile defined by a file but without groups of its own is reported as the built-in tile that
	// it substitutes.
	if (!is_overriding && !spec->addon.HasGroup()) return BUILT_IN | spec->substitute_gfx;
	// A local number has a meaning only within its own file, so any other file is told just that
	// the tile is foreign.
	return spec->addon.file != nullptr && spec->addon.file->grfid == GetID(file) ? spec->addon.local_id : OTHER_FILE;
}

uint32_t GetNearbyIndustryTileInformation(uint8_t parameter, TileIndex tile, IndustryID industry, bool signed_offsets)
{
	const TileIndex nearby = parameter != 0 ? GetNearbyTile(parameter, tile, signed_offsets) : tile;
	// The type is tested first, since only an industry tile has an industry number to compare.
	const bool is_own = IsTileType(nearby, MP_INDUSTRY) && GetIndustryIndex(nearby) == industry;
	return GetNearbyTileInformation(nearby) | (is_own ? 1 << 8 : 0);
}
