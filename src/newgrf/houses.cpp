/**
 * What add-ons say about houses, and what they find out about them.
 *
 * Invariant: a question about a house goes to the type that stands in its place, if there is one.
 */
#include "newgrf/houses.h"

#include "base/bitmath_func.h"
#include "base/log.h"
#include "base/random_func.h"
#include "catalogue/sprites.h"
#include "command/acting.h"
#include "company/company_base.h"
#include "grid/landscape.h"
#include "map/land.h"
#include "newgrf/animation.h"
#include "newgrf/building_draw.h"
#include "newgrf/grf_file.h"
#include "newgrf/nearby.h"
#include "newgrf/override.h"
#include "newgrf/spritegroup.h"
#include "settings/game_mode.h"
#include "town/house.h"
#include "town/town.h"
#include "town/town_func.h"
#include "viewport/viewport_func.h"

namespace {

/** What may change a house's random pictures. */
enum HouseTrigger : uint8_t {
	HTRIG_TILE_LOOP = 0x01,     ///< a tile by itself
	HTRIG_BUILDING_LOOP = 0x02, ///< all tiles of a building together
};

constexpr uint32_t NO_HOUSE = 0xFFFFFFFF; ///< in variables about a tile nearby

bool IsHouse(TileIndex tile) { return IsTileType(tile, MP_HOUSE); }

/** One of four looks by the place, of which neighbours have different ones. */
unsigned HashPlace(unsigned x, unsigned y) { return ((x >> 4 ^ x >> 6 ^ y >> 4) - (y >> 6)) & 3; }

bool IsFromFile(const HouseSpec *spec, uint32_t grfid)
{
	return spec->addon.file != nullptr && spec->addon.file->grfid == grfid;
}

/* Variables. */

/** The way to the nearest other house that is like this one; 0 when there is none. */
unsigned GetDistanceFromNearbyHouse(uint8_t parameter, TileIndex tile, HouseID house)
{
	enum Likeness { SAME_TYPE, SAME_CLASS, SAME_FILE, LIKENESS_END };
	// The top two bits choose the likeness and the low six the radius: 0x43 asks for the same
	// class within 3 tiles. A likeness of 3 has no meaning and gives 0.
	const unsigned likeness = GB(parameter, 6, 2);
	const unsigned radius = GB(parameter, 0, 6);
	const HouseSpec *spec = HouseSpec::Get(house);
	if (likeness == LIKENESS_END || radius == 0 || spec->addon.file == nullptr) return 0;

	const TileIndex north = tile + GetHouseNorthPart(house);
	const auto is_wanted = [&](TileIndex other) {
		if (!IsHouse(other)) return false;
		HouseID other_house = GetHouseType(other);
		const HouseSpec *other_spec = HouseSpec::Get(other_house);
		// The file is checked first, since local ids of different files may be equal by chance.
		if (!IsFromFile(other_spec, spec->addon.file->grfid)) return false;
		// Other tiles of the same building share its north tile and must not count as a neighbour.
		if (other + GetHouseNorthPart(other_house) == north) return false;
		if (likeness == SAME_TYPE) return other_spec->addon.local_id == spec->addon.local_id;
		return likeness == SAME_FILE || other_spec->class_id == spec->class_id;
	};
	TileIndex found = tile;
	// The search takes the side of a square: a radius of 3 becomes 7 tiles, with the house in the
	// middle.
	return CircularTileSearch(&found, 2 * radius + 1, is_wanted) ? DistanceManhattan(tile, found) : 0;
}

/** The class and type of a house nearby as the asking file knows them. */
uint32_t DescribeHouse(TileIndex tile, const GRFFile *asking)
{
	if (!IsHouse(tile)) return NO_HOUSE;
	const HouseID house = GetHouseType(tile);
	const HouseSpec *spec = HouseSpec::Get(house);
	// Bit 8 marks the asking file's own houses and bit 9 those of others. Local id 5 in class 2 of
	// the asking file gives 0x01020105; seen from another file it is 0x02020205. Original types go
	// out as their bare number.
	const uint32_t whose = (spec->addon.file == asking ? 1 : 2) << 8;
	const uint32_t type = house < NEW_HOUSE_OFFSET ? house : whose | GB(spec->addon.local_id, 0, 8);
	return spec->class_id == 0 ? type : (whose | GetHouseClassInFile(spec->class_id)) << 16 | type;
}

// Answers what sprite groups ask about a house while they are walked. The house may be only
// planned: then random bits and triggers read as 0, and building stage, age and frame do so too
// while the tile holds no house.
class HouseResolver final : public ResolverObject {
public:
	HouseResolver(HouseID house, const Town *town, TileIndex tile, bool not_yet_constructed = false)
		: ResolverObject(HouseSpec::Get(house)->addon.file),
		  house(house),
		  town(town),
		  tile(tile),
		  not_yet_constructed(not_yet_constructed)
	{
	}

	const SpriteGroup *WalkFromRoot() { return this->Walk(HouseSpec::Get(this->house)->addon.groups[0]); }

	uint32_t GetRandomBits() const override { return this->not_yet_constructed ? 0 : GetHouseRandomBits(this->tile); }
	uint32_t GetTriggers() const override { return this->not_yet_constructed ? 0 : GetHouseTriggers(this->tile); }
	void SetTriggers(int triggers) const override { SetHouseTriggers(this->tile, triggers); }

	std::optional<uint32_t> GetVariable(uint8_t variable, uint8_t parameter) const override
	{
		if (this->scope == VSG_SCOPE_PARENT) return TownGetVariable(variable, parameter, this->town);

		const bool stands = IsHouse(this->tile);
		// Runs only where it is called, because parameter is a tile offset for some variables and
		// a house number for others, such as 0x61.
		const auto nearby = [&] { return GetNearbyTile(parameter, this->tile); };
		switch (variable) {
			// The stage fills the low two bits and the place's look the next two: stage 3 and look
			// 2 give 3 | 8 = 11.
			case 0x40:
				return (stands ? GetHouseBuildingStage(this->tile) : 0) |
					   HashPlace(TileX(this->tile), TileY(this->tile)) << 2;
			case 0x41: return stands ? GetHouseAge(this->tile) : 0;
			case 0x42: return GetTownRadiusGroup(this->town, this->tile);
			case 0x43: return GetTerrainType(this->tile);
			case 0x44: return GetNumHouses(this->house, this->town);
			case 0x45: return _generating_world;
			case 0x46: return stands ? GetHouseAnimationFrame(this->tile) : 0;
			case 0x47: return TileY(this->tile) << 16 | TileX(this->tile);
			case 0x60: return GetNumHouses(parameter, this->town);
			case 0x61: return this->CountOwnHouses(parameter);
			case 0x62: return GetNearbyTileInformation(nearby());
			case 0x63: return IsHouse(nearby()) ? GetHouseAnimationFrame(nearby()) : 0;
			case 0x65: return GetDistanceFromNearbyHouse(parameter, this->tile, this->house);
			case 0x66: return DescribeHouse(nearby(), this->file);
			case 0x67:
				if (!IsHouse(nearby())) return NO_HOUSE;
				return _house_mngr.slots[GetHouseType(nearby())].grfid;
			default: DEBUG(grf, 1, "Unhandled house property 0x%X", variable); return {};
		}
	}

private:
	uint32_t CountOwnHouses(uint8_t local_id) const
	{
		if (this->file == nullptr) return 0;
		// The file knows its houses by local id, while the counts go by the game's number; an id
		// it never defined counts as 0.
		const HouseID own = _house_mngr.GetID(local_id, this->file->grfid);
		return own == INVALID_HOUSE_ID ? 0 : GetNumHouses(own, this->town);
	}

	HouseID house;
	const Town *town;
	TileIndex tile;
	bool not_yet_constructed;
};

/** Asks about a house that stands. */
std::optional<uint16_t> AskHouse(TileIndex tile, const HouseCallback &callback, uint32_t param1 = 0)
{
	return GetHouseCallback(callback, param1, 0, GetHouseType(tile), Town::GetByTile(tile), tile);
}

const HouseSpec *GetSpec(TileIndex tile) { return HouseSpec::Get(GetHouseType(tile)); }

/** Draws the bits again that an add-on wants, or takes them from those given. False when it has no use for them. */
bool DoTriggerHouse(TileIndex tile, HouseTrigger trigger, std::optional<uint32_t> given = {})
{
	HouseResolver object(GetHouseType(tile), Town::GetByTile(tile), tile);
	object.callback = CBID_RANDOM_TRIGGER;
	object.trigger = trigger;
	// The walk must come before reseed is read, for it is the walk that collects which bits the
	// add-on wants drawn again.
	if (object.WalkFromRoot() == nullptr) return false;
	const uint32_t bits = given.has_value() ? *given : Random();
	// Only the bits in reseed change: old bits 0xA5, reseed 0x0F and new bits 0x3C give 0xA0 |
	// 0x0C = 0xAC.
	SetHouseRandomBits(
		tile, static_cast<uint8_t>((GetHouseRandomBits(tile) & ~object.reseed) | (bits & object.reseed)));
	return true;
}

constexpr TileAnimation<HouseCallback> ANIMATION = {
	.frames = {GetHouseAnimationFrame, SetHouseAnimationFrame},
	.speed = CBID_HOUSE_ANIMATION_SPEED,
	.next_frame = CBID_HOUSE_ANIMATION_NEXT_FRAME,
	.fastest = 2,
};

/** Asks whether a tile starts or stops moving. The tiles of a building that moves as one have some bits in common. */
void AnimationControl(TileIndex tile, uint32_t common_bits)
{
	const HouseSpec *spec = GetSpec(tile);
	if (!spec->addon.Answers(CBID_HOUSE_ANIMATION_START_STOP)) return;
	const uint32_t r = Random();
	const bool as_one = (spec->extra_flags & HOUSE_MOVES_AS_ONE) != 0;
	// Shared bits go into the high half and the tile's own into the low: 0x12345678 in common and
	// r 0x9ABCDEF0 give 0x5678DEF0. Tiles can thus agree on a start yet still differ in detail.
	const std::optional<uint16_t> answer =
		AskHouse(tile, CBID_HOUSE_ANIMATION_START_STOP, as_one ? common_bits << 16 | GB(r, 0, 16) : r);
	if (answer.has_value()) ChangeHouseAnimationFrame(spec->addon.file, tile, *answer);
}

/** The same for all that has its turn with a tile. */
void StartOrStopAnimation(TileIndex tile)
{
	const HouseSpec *spec = GetSpec(tile);
	if (!spec->addon.Answers(CBID_HOUSE_ANIMATION_START_STOP)) return;
	if ((spec->extra_flags & HOUSE_MOVES_AS_ONE) == 0) {
		AnimationControl(tile, 0);
		return;
	}
	const uint32_t r = Random();
	// Only the tile whose type carries the size acts, and it asks for all parts with the same r.
	// The number is drawn before this check, so moving the draw would shift the results of later
	// calls of Random.
	if ((spec->building_flags & BUILDING_HAS_SIZE) == 0) return;
	ForEachHouseTile(tile, spec->building_flags, [r](TileIndex part) { AnimationControl(part, r); });
}

/** The colour map of a house: one of its four, or what an add-on wants. */
PaletteID GetColour(const TileInfo *ti, HouseID house)
{
	constexpr uint8_t HAS_TWO_COLOURS = 14;
	const std::optional<uint16_t> answer =
		GetHouseCallback(CBID_HOUSE_COLOUR, 0, 0, house, Town::GetByTile(ti->tile), ti->tile);
	// The place chooses the entry, so a house keeps its colour at each redraw without storing it.
	if (!answer.has_value()) return SPR_MAP_COMPANY + HouseSpec::Get(house)->random_colour[HashPlace(ti->x, ti->y)];
	// With bit 14 set, the low byte counts from the first two-colour map: 0x4005 means
	// SPR_MAP_TWO_COLOURS + 5. Otherwise the answer is the map itself.
	return HasBit(*answer, HAS_TWO_COLOURS) ? SPR_MAP_TWO_COLOURS + GB(*answer, 0, 8) : *answer;
}

void TriggerHouse(TileIndex tile, HouseTrigger trigger)
{
	// A tile loop trigger ends here: it concerns this tile alone, which NewHouseTileLoop redraws
	// itself.
	if (!DoTriggerHouse(tile, trigger) || trigger == HTRIG_TILE_LOOP) return;
	const uint32_t bits = GetHouseRandomBits(tile); // serve the whole building
	ForEachHouseTile(tile, GetSpec(tile)->building_flags, [&](TileIndex part) {
		// Each other part takes from these bits only those in its own reseed, so parts that want
		// the same bits end up alike.
		if (part != tile) DoTriggerHouse(part, trigger, bits);
		MarkTileDirtyByTile(part);
	});
}

} // namespace

std::optional<uint16_t> GetHouseCallback(HouseCallback callback, uint32_t param1, uint32_t param2, HouseID house,
	Town *town, TileIndex tile, bool not_yet_constructed)
{
	const FromAddon<> &addon = HouseSpec::Get(house)->addon;
	if (!addon.HasGroup()) return {};
	return HouseResolver(house, town, tile, not_yet_constructed).Ask(addon, addon.groups[0], callback, param1, param2);
}

bool CanDeleteHouse(TileIndex tile)
{
	const bool is_player = Company::IsValidID(_current_company) && !Company::IsValidAiID(_current_company);
	if (is_player || _current_company == OWNER_NONE || _current_company == OWNER_WATER) return true;

	const HouseSpec *spec = GetSpec(tile);
	// An add-on that answers this callback overrules the protection flag; if the walk yields no
	// answer, the house may go.
	if (!spec->addon.Answers(CBID_HOUSE_DENY_DESTRUCTION)) return (spec->extra_flags & HOUSE_IS_PROTECTED) == 0;
	return AskHouse(tile, CBID_HOUSE_DENY_DESTRUCTION).value_or(0) == 0;
}

bool NewHouseTileLoop(TileIndex tile)
{
	// Counts down the loops to skip: a processing time of 3 passes three loops and does the work
	// in the fourth.
	if (GetHouseProcessingTime(tile) > 0) {
		SetHouseProcessingTime(tile, GetHouseProcessingTime(tile) - 1);
		return true;
	}

	const HouseSpec *spec = GetSpec(tile);
	TriggerHouse(tile, HTRIG_TILE_LOOP);
	if ((spec->building_flags & BUILDING_HAS_SIZE) != 0) TriggerHouse(tile, HTRIG_BUILDING_LOOP);
	StartOrStopAnimation(tile);
	if (AskHouse(tile, CBID_HOUSE_DESTRUCTION).value_or(0) != 0) {
		// The tile holds no house from here on, so nothing may touch its house data after this;
		// hence the early return.
		ClearTownHouse(Town::GetByTile(tile), tile);
		return false;
	}
	SetHouseProcessingTime(tile, spec->processing_time);
	MarkTileDirtyByTile(tile);
	return true;
}

void AnimateNewHouseTile(TileIndex tile)
{
	const HouseSpec *spec = GetSpec(tile);
	AnimateAddonTile(ANIMATION, spec->addon, tile, (spec->extra_flags & HOUSE_FRAME_IS_RANDOM) != 0,
		[tile](const HouseCallback &callback, uint32_t param1) { return AskHouse(tile, callback, param1); });
}

void ChangeHouseAnimationFrame(const GRFFile *file, TileIndex tile, uint16_t callback_result)
{
	ControlAnimation(ANIMATION.frames, file, tile, callback_result);
}

void DrawNewHouseTile(TileInfo *ti, HouseID house)
{
	Town *t = Town::GetByTile(ti->tile);
	// An empty answer is also unequal to 0, so the foundation is left out only when the add-on
	// explicitly returns 0.
	if (ti->tileh != SLOPE_FLAT && GetHouseCallback(CBID_HOUSE_DRAW_FOUNDATIONS, 0, 0, house, t, ti->tile) != 0) {
		DrawFoundation(ti, FOUNDATION_LEVELED);
	}
	HouseResolver object(house, t, ti->tile);
	const SpriteGroup *building = object.WalkFromRoot();
	if (building == nullptr) return;
	DrawAddonBuilding(ti, building, GetHouseBuildingStage(ti->tile), GetColour(ti, house), TO_HOUSES);
}
