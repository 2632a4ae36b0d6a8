/**
 * What a new station is called, by what lies around it, and other names that players give.
 */
#include <bitset>

#include "base/bitmath_func.h"
#include "cargo/cargotype.h"
#include "catalogue/texts/common.h"
#include "catalogue/texts/station.h"
#include "command/command_procs.h"
#include "command/command_type.h"
#include "command/rename.h"
#include "company/company_func.h"
#include "gfx/gfx_func.h"
#include "industry/industry.h"
#include "industry/industrytype.h"
#include "map/water_map.h"
#include "settings/game_rules.h"
#include "station/station.h"
#include "station/station_func.h"
#include "town/town.h"
#include "window/window_func.h"
#include "window/window_type.h"

namespace {

/** Default names that no station of a town has yet; a bit for each text, from the first one on. */
using NameSet = uint32_t;

// The text may lie at most 31 places behind the first name, or the shift leaves the 32 bits.
constexpr NameSet NameBit(StringID text) { return NameSet{1} << (text - TXT_STATION_DEFAULT_NAME_TOWN); }
// The set must not be empty; both callers test that first. The lowest bit wins, so the order of
// the texts decides which of several free names is given.
constexpr StringID FirstNameOf(NameSet names) { return TXT_STATION_DEFAULT_NAME_TOWN + FindFirstBit(names); }

constexpr NameSet COMPASS_NAMES = NameBit(TXT_STATION_DEFAULT_NAME_NORTH) | NameBit(TXT_STATION_DEFAULT_NAME_SOUTH) |
								  NameBit(TXT_STATION_DEFAULT_NAME_EAST) | NameBit(TXT_STATION_DEFAULT_NAME_WEST);
constexpr NameSet SPARE_NAMES =
	NameBit(TXT_STATION_DEFAULT_NAME_SPARE_JUNCTION) | NameBit(TXT_STATION_DEFAULT_NAME_SPARE_GATE) |
	NameBit(TXT_STATION_DEFAULT_NAME_SPARE_MARKET) | NameBit(TXT_STATION_DEFAULT_NAME_SPARE_CROSS) |
	NameBit(TXT_STATION_DEFAULT_NAME_SPARE_GREEN) | NameBit(TXT_STATION_DEFAULT_NAME_SPARE_CORNER) |
	NameBit(TXT_STATION_DEFAULT_NAME_SPARE_BRIDGE) | NameBit(TXT_STATION_DEFAULT_NAME_SPARE_COMMON);

/** The names that only stations of one kind have, by StationNaming. */
constexpr NameSet _gen_station_name_bits[] = {
	0,
	0,
	NameBit(TXT_STATION_DEFAULT_NAME_AIRPORT),
	NameBit(TXT_STATION_DEFAULT_NAME_OILFIELD),
	NameBit(TXT_STATION_DEFAULT_NAME_DOCKS),
	NameBit(TXT_STATION_DEFAULT_NAME_HELIPORT),
};

// Makes a square of 7 by 7, 49 tiles with the station's own in the middle.
constexpr int SURROUNDINGS = 3; ///< tiles to each side that are looked at

/* What the land around can be. */

bool CMSAWater(TileIndex tile) { return IsWaterTile(tile); }
bool CMSATree(TileIndex tile) { return IsTileType(tile, MP_TREES); }

/** Whether a tile's industry lives in a certain way and makes a cargo that suits. */
template <typename Suits>
bool IsProducer(TileIndex tile, IndustryLifeType life, Suits suits)
{
	// Has to come first, as only industry tiles can be asked for their industry.
	if (!IsTileType(tile, MP_INDUSTRY)) return false;
	const Industry *industry = Industry::GetByTile(tile);
	if ((GetIndustrySpec(industry->type)->life_type & life) == 0) return false;
	for (const CargoID cargo : industry->produced_cargo) {
		// Empty places in the list are passed over before `suits` looks the cargo up.
		if (cargo != INVALID_CARGO && suits(cargo)) return true;
	}
	return false;
}

bool CMSAForest(TileIndex tile)
{
	// Four letters packed with the first one highest: 0x574F4F44.
	constexpr CargoLabel WOOD = 'W' << 24 | 'O' << 16 | 'O' << 8 | 'D';
	return IsProducer(tile, INDUSTRYLIFE_ORGANIC, [](CargoID cargo) { return CargoSpec::Get(cargo)->label == WOOD; });
}

// Oil wells and the like do not count, for their cargo is liquid; one other solid product is
// enough to make the industry a mine here.
bool CMSAMine(TileIndex tile)
{
	return IsProducer(tile, INDUSTRYLIFE_EXTRACTIVE,
		[](CargoID cargo) { return !IsCargoInClass(cargo, CC_PASSENGERS | CC_MAIL | CC_LIQUID); });
}

// Counts tiles, not things: two tiles of one mine already make 2. Places beyond the map's edge
// come back as INVALID_TILE and are left out, so the count is lower there.
unsigned CountMapSquareAround(TileIndex tile, bool (*cmp)(TileIndex))
{
	unsigned count = 0;
	for (int dx = -SURROUNDINGS; dx <= SURROUNDINGS; dx++) {
		for (int dy = -SURROUNDINGS; dy <= SURROUNDINGS; dy++) {
			const TileIndex t = TileAddWrap(tile, dx, dy);
			if (t != INVALID_TILE && cmp(t)) count++;
		}
	}
	return count;
}

/** Chooses a name that the other stations of the town have left. */
class NameChoice {
public:
	// Goes through all stations of the same town and strikes out what they use. The station itself
	// is skipped, so a name it already has does not stand in its way; its town must be set before.
	NameChoice(const Station *st, TileIndex tile) : tile(tile), town(st->town)
	{
		for (const Station *other : Station::Iterate()) {
			if (other == st || other->town != this->town) continue;
			// A station named after an industry blocks that industry's type, not the default name
			// it keeps in reserve.
			if (other->name_industry_type < NUM_INDUSTRYTYPES) {
				this->used_industries.set(other->name_industry_type);
			} else {
				this->TakeName(other->default_name);
			}
		}
	}

	/** The type of an industry nearby that gives the station its name, or INVALID_INDUSTRYTYPE. */
	IndustryType FindNearIndustryName()
	{
		// Must run before Choose, because the search also strikes names from `free`. An industry
		// whose text is TXT_COMMON_UNDEFINED is passed over, and so is a type that another station
		// of the town uses; the search then goes on to the next tile.
		TileIndex found = this->tile;
		const bool is_near = CircularTileSearch(&found, 2 * SURROUNDINGS + 1, [this](TileIndex t) {
			if (!IsTileType(t, MP_INDUSTRY)) return false;
			const IndustryType type = GetIndustryType(t);
			if (GetIndustrySpec(type)->station_name_text == TXT_COMMON_UNDEFINED) return false;
			// Done for each such industry met, even when its type is taken and the search ends
			// with nothing: the general names for oil and mines are then no longer offered.
			this->free &= ~(NameBit(TXT_STATION_DEFAULT_NAME_OILFIELD) | NameBit(TXT_STATION_DEFAULT_NAME_MINES));
			return !this->used_industries.test(type);
		});
		// Only after a hit is `found` known to be an industry tile. A text of 0 ends the search
		// but gives no name.
		if (!is_near || GetIndustrySpec(GetIndustryType(found))->station_name_text == 0) return INVALID_INDUSTRYTYPE;
		return GetIndustryType(found);
	}

	// Tries the name of the kind, then the land, then the direction, which always has an answer.
	// For a second airport in a town the first set is empty, and it is named like any other
	// station.
	StringID Choose(StationNaming naming)
	{
		const NameSet of_kind = this->free & _gen_station_name_bits[naming];
		if (of_kind != 0) return FirstNameOf(of_kind);
		const StringID of_surroundings = this->ChooseBySurroundings();
		return of_surroundings != 0 ? of_surroundings : this->ChooseByDirection();
	}

private:
	void TakeName(StringID name)
	{
		// Both words share one bit, that of the woods, since ChooseBySurroundings asks only for
		// that one. The forest lies outside the range below and would otherwise never be struck
		// out.
		if (name == TXT_STATION_DEFAULT_NAME_FOREST) name = TXT_STATION_DEFAULT_NAME_WOODS;
		if (name >= TXT_STATION_DEFAULT_NAME_TOWN && name < TXT_STATION_DEFAULT_NAME_FOREST) {
			this->free &= ~NameBit(name);
		}
	}

	bool IsFree(StringID name) const { return (this->free & NameBit(name)) != 0; }

	/** 0 when nothing there is worth a name. */
	StringID ChooseBySurroundings() const
	{
		constexpr unsigned TOWN_CENTRE = 8;
		constexpr unsigned COAST = 20;

		// The order of these tests is the order of preference, and a name already taken lets the
		// next test have its turn. Asking IsFree first saves looking at 49 tiles.
		if (this->IsFree(TXT_STATION_DEFAULT_NAME_MINES) && this->Count(CMSAMine) >= 2) {
			return TXT_STATION_DEFAULT_NAME_MINES;
		}
		if (DistanceMax(this->tile, this->town->centre_tile) < TOWN_CENTRE) {
			if (this->IsFree(TXT_STATION_DEFAULT_NAME_TOWN)) return TXT_STATION_DEFAULT_NAME_TOWN;
			if (this->IsFree(TXT_STATION_DEFAULT_NAME_CENTRAL)) return TXT_STATION_DEFAULT_NAME_CENTRAL;
		}
		// Water counts only near the edge of the map; further inland no amount of it gives this
		// name.
		if (this->IsFree(TXT_STATION_DEFAULT_NAME_LAKESIDE) && DistanceFromEdge(this->tile) < COAST &&
			this->Count(CMSAWater) >= 5) {
			return TXT_STATION_DEFAULT_NAME_LAKESIDE;
		}
		if (this->IsFree(TXT_STATION_DEFAULT_NAME_WOODS) &&
			(this->Count(CMSATree) >= 8 || this->Count(CMSAForest) >= 2)) {
			const bool is_tropic = GetClimate() == CLIMATE_TROPIC;
			return is_tropic ? TXT_STATION_DEFAULT_NAME_FOREST : TXT_STATION_DEFAULT_NAME_WOODS;
		}
		// At the same height as the town centre neither name fits, and the direction decides.
		const unsigned height = TileHeight(this->tile);
		const unsigned town_height = TileHeight(this->town->centre_tile);
		if (height < town_height && this->IsFree(TXT_STATION_DEFAULT_NAME_VALLEY)) {
			return TXT_STATION_DEFAULT_NAME_VALLEY;
		}
		if (height > town_height && this->IsFree(TXT_STATION_DEFAULT_NAME_HEIGHTS)) {
			return TXT_STATION_DEFAULT_NAME_HEIGHTS;
		}
		return 0;
	}

	/** The side of the town, or a word that says nothing, or a number when all words are used. */
	StringID ChooseByDirection() const
	{
		// A station at x 10, y 50 of a town at 30, 30 has the smaller x only and lies in the east.
		// Equal counts as not smaller, so the centre tile itself would be south.
		const bool smaller_x = TileX(this->tile) < TileX(this->town->centre_tile);
		const bool smaller_y = TileY(this->tile) < TileY(this->town->centre_tile);
		StringID side = smaller_x ? TXT_STATION_DEFAULT_NAME_EAST : TXT_STATION_DEFAULT_NAME_SOUTH;
		if (smaller_y) side = smaller_x ? TXT_STATION_DEFAULT_NAME_NORTH : TXT_STATION_DEFAULT_NAME_WEST;

		// Only the one side that is true may be used, while every spare word fits anywhere.
		const NameSet names = this->free & ((COMPASS_NAMES & NameBit(side)) | SPARE_NAMES);
		return names != 0 ? FirstNameOf(names) : TXT_STATION_DEFAULT_NAME_NUMBERED;
	}

	unsigned Count(bool (*cmp)(TileIndex)) const { return CountMapSquareAround(this->tile, cmp); }

	TileIndex tile;
	const Town *town;
	// A set bit is a free name; bits are only ever cleared, so one object serves one choice.
	NameSet free = ~NameSet{0};
	std::bitset<NUM_INDUSTRYTYPES> used_industries;
};

} // namespace

// Returns the text for the caller to store, but writes the industry type into the station itself.
// The numbered name returned with it is the reserve that GetDefaultNameText takes when the
// industry has no usable text. Without an industry the station is not changed.
StringID GenerateStationName(Station *st, TileIndex tile, StationNaming name_class)
{
	NameChoice choice(st, tile);
	const IndustryType industry = choice.FindNearIndustryName();
	if (industry == INVALID_INDUSTRYTYPE) return choice.Choose(name_class);
	st->name_industry_type = industry;
	return TXT_STATION_DEFAULT_NAME_NUMBERED;
}

// All checks come before the flag is looked at, so a trial run gives the same answer as the real
// one and changes nothing.
CommandCost CmdRenameStation(TileIndex, DoCommandFlag flags, const NewName &wish)
{
	Station *st = Station::GetIfValid(wish.thing);
	if (st == nullptr) return CMD_ERROR;
	const CommandCost owned = CheckOwnership(st->owner);
	if (owned.Failed()) return owned;
	const CommandCost allowed = CheckNewName<Station>(wish.name, &Station::custom_name);
	if (allowed.Failed()) return allowed;

	if (flags & DCF_EXECUTE) {
		st->custom_name = wish.name;
		// The sign on the map carries the name and must be worked out anew.
		st->UpdateVirtCoord();
		// A list sorted by name may now be out of order.
		InvalidateWindowData(WCL_STATION_LIST, st->owner, LIST_SORT);
		MarkWholeScreenDirty(); // orders and vehicles tell the name, too
	}
	return CommandCost();
}
