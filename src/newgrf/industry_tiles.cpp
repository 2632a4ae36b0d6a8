/**
 * What add-ons say about the tiles of industries: their ground, their pictures and how they move.
 */
#include "base/bitmath_func.h"
#include "base/log.h"
#include "base/random_func.h"
#include "catalogue/sprites.h"
#include "grid/landscape.h"
#include "industry/industrytype.h"
#include "map/land.h"
#include "newgrf/animation.h"
#include "newgrf/building_draw.h"
#include "newgrf/grf_file.h"
#include "newgrf/industries.h"
#include "newgrf/industry_variables.h"
#include "newgrf/nearby.h"
#include "newgrf/spritegroup.h"
#include "town/town_func.h"
#include "viewport/viewport_func.h"

namespace {

/** In the parent's scope it is the industry that is asked. */
class IndustryTileResolver final : public ResolverObject {
public:
	// The industry must not be null, because its type and storage are read here. The base class is
	// built before the members, so `this->file` already holds the file of the tile's spec when
	// `parent` takes it.
	IndustryTileResolver(IndustryGfx gfx, TileIndex tile, Industry *industry)
		: ResolverObject(GetIndustryTileSpec(gfx)->addon.file),
		  tile(tile),
		  industry(industry),
		  parent(industry, industry->type, tile, this->file)
	{
		// Tiles use the storage of their industry, so what one tile's add-on code keeps there is
		// seen by all tiles of that industry. For a planned industry it vanishes together with the
		// planned object.
		this->psa = &industry->storage;
	}

	uint32_t GetRandomBits() const override
	{
		// The industry's bits come from its record, which a planned industry has too. The tile's
		// bits are on the map, and before building the map still shows what stands there now,
		// hence the check on the next line.
		if (this->scope == VSG_SCOPE_PARENT) return this->industry->random_bits;
		return this->Stands() ? GetIndustryRandomBits(this->tile) : 0;
	}
	uint32_t GetTriggers() const override
	{
		if (!this->Stands()) return 0;
		return this->scope == VSG_SCOPE_PARENT ? this->industry->random_triggers : GetIndustryTriggers(this->tile);
	}
	// It is const because it changes the industry or the map and not the resolver. While an
	// industry is only planned there is nothing to write to, so the call does nothing.
	void SetTriggers(int triggers) const override
	{
		if (!this->Stands()) return;
		if (this->scope == VSG_SCOPE_PARENT) {
			this->industry->random_triggers = static_cast<uint8_t>(triggers);
		} else {
			SetIndustryTriggers(this->tile, triggers);
		}
	}

	std::optional<uint32_t> GetVariable(uint8_t variable, uint8_t parameter) const override
	{
		// This must come before the switch, because the same number means something else in each
		// scope: 0x40 is the construction stage of a tile, but waiting cargo of an industry.
		if (this->scope == VSG_SCOPE_PARENT) return IndustryGetVariable(this->parent, variable, parameter);
		// This looks at the map, while Stands() looks at the industry. Stage and frame are read
		// from the tile, so they are 0 when it is not an industry tile.
		const bool stands = IsTileType(this->tile, MP_INDUSTRY);
		// Worked out only on demand, because the parameter is an offset for just some of the
		// variables.
		const auto nearby = [&] { return GetNearbyTile(parameter, this->tile); };
		switch (variable) {
			case 0x40: return stands ? GetIndustryConstructionStage(this->tile) : 0;
			case 0x41: return GetTerrainType(this->tile);
			case 0x42: {
				const Town *t = ClosestTownFromTile(this->tile, NO_DISTANCE_LIMIT);
				return t != nullptr ? GetTownRadiusGroup(t, this->tile) : 0;
			}
			case 0x43: return this->GetPlaceInIndustry();
			case 0x44: return stands ? GetIndustryAnimationFrame(this->tile) : 0;
			case 0x60: return GetNearbyIndustryTileInformation(parameter, this->tile, this->industry->index);
			case 0x61:
				// Frame 0 is a valid answer, so a tile outside this industry gives all bits set
				// instead.
				if (!IsTileOfIndustry(nearby(), this->industry)) return 0xFFFFFFFF;
				return GetIndustryAnimationFrame(nearby());
			case 0x62: return GetIndustryIDAtOffset(nearby(), this->industry, this->file);
			default: DEBUG(grf, 1, "Unhandled industry tile property 0x%X", variable); return {};
		}
	}

private:
	bool Stands() const { return this->industry->index != INVALID_INDUSTRY; }

	/** Both coordinates as bytes, and again as half bytes above them. */
	uint32_t GetPlaceInIndustry() const
	{
		// A tile 3 to the x side and 2 to the y side of the industry's first tile gives 0x230203.
		// The half bytes hold only 0 to 15: an x offset of 18 is 0x12 in its byte, but 2 in its
		// half byte.
		const uint8_t x = static_cast<uint8_t>(TileX(this->tile) - TileX(this->industry->location.tile));
		const uint8_t y = static_cast<uint8_t>(TileY(this->tile) - TileY(this->industry->location.tile));
		return GB(y, 0, 4) << 20 | GB(x, 0, 4) << 16 | y << 8 | x;
	}

	TileIndex tile;
	Industry *industry;
	// Kept as long as the resolver, so that the distance from the coast, once found, serves later
	// variables of the same question.
	const AskedIndustry parent;
};

/** Asks about a tile that stands. */
std::optional<uint16_t> AskTile(
	TileIndex tile, const IndustryTileCallback &callback, uint32_t param1 = 0, uint32_t param2 = 0)
{
	// The picture number and the industry are both read from the map, so the tile must already be
	// an industry tile. Planned tiles have to go through GetIndustryTileCallback with a
	// PlannedIndustry.
	return GetIndustryTileCallback(callback, param1, param2, GetIndustryGfx(tile), Industry::GetByTile(tile), tile);
}

const IndustryTileSpec *GetSpec(TileIndex tile) { return GetIndustryTileSpec(GetIndustryGfx(tile)); }

/** Calls work(tile) for all tiles of an industry. */
template <class F>
void ForEachTileOf(const Industry *i, F &&work)
{
	// The location is a rectangle, and a layout need not fill it. Tiles in the gaps can be of
	// another kind or belong to a neighbour, so each one is checked.
	for (TileIndex tile : i->location) {
		if (IsTileOfIndustry(tile, i)) work(tile);
	}
}

constexpr TileAnimation<IndustryTileCallback> ANIMATION = {
	.frames = {[](TileIndex tile) -> unsigned { return GetIndustryAnimationFrame(tile); },
		[](TileIndex tile, unsigned frame) { SetIndustryAnimationFrame(tile, static_cast<uint8_t>(frame)); }},
	.speed = CBID_INDTILE_ANIMATION_SPEED,
	.next_frame = CBID_INDTILE_ANIMATION_NEXT_FRAME,
};

} // namespace

std::optional<uint16_t> GetIndustryTileCallback(IndustryTileCallback callback, uint32_t param1, uint32_t param2,
	IndustryGfx gfx, Industry *industry, TileIndex tile)
{
	const FromAddon<> &addon = GetIndustryTileSpec(gfx)->addon;
	// An empty result means that the add-on has no opinion, and callers then apply their own
	// default. It is not the same as an answer of 0.
	if (!addon.HasGroup()) return {};
	return IndustryTileResolver(gfx, tile, industry).Ask(addon, addon.groups[0], callback, param1, param2);
}

CommandCost PerformIndustryTileSlopeCheck(TileIndex ind_base_tile, TileIndex ind_tile, const IndustryTileSpec *its,
	IndustryType type, IndustryGfx gfx, unsigned layout)
{
	constexpr uint8_t FIRST_WITH_REASONS = 7; ///< older files only say yes or no
	PlannedIndustry industry(ind_base_tile, type, 0);
	const std::optional<uint16_t> answer =
		GetIndustryTileCallback(CBID_INDTILE_SHAPE_CHECK, 0, layout, gfx, &industry, ind_tile);
	const GRFFile *file = its->addon.file;
	// The file is looked at only after an answer has arrived, so the order of the two conditions
	// matters for tiles that have no file.
	if (answer.has_value() && file->grf_version >= FIRST_WITH_REASONS) return GetRefusalOfIndustry(file, *answer);
	// From an older file 0 refuses and any other number allows. Without an answer the slopes
	// listed in the spec decide.
	const bool allowed =
		answer.has_value() ? *answer != 0 : !IsSlopeRefused(GetTileSlope(ind_tile), its->refused_slopes);
	return allowed ? CommandCost() : CMD_ERROR;
}

bool DrawNewIndustryTile(TileInfo *ti, Industry *i, IndustryGfx gfx, const IndustryTileSpec *its)
{
	IndustryTileResolver object(gfx, ti->tile, i);
	const SpriteGroup *building = object.Walk(its->addon.groups[0]);
	// Nothing has been drawn up to here, so after false the caller can still draw the whole tile
	// in another way.
	if (building == nullptr || building->type != SGT_TILELAYOUT) return false;
	// An empty answer compares unequal to 0, so a foundation is drawn unless the add-on says 0
	// outright.
	if (ti->tileh != SLOPE_FLAT && AskTile(ti->tile, CBID_INDTILE_DRAW_FOUNDATIONS) != 0) {
		DrawFoundation(ti, FOUNDATION_LEVELED);
	}
	return DrawAddonBuilding(
		ti, building, GetIndustryConstructionStage(ti->tile), SPR_MAP_COMPANY + i->random_colour, TO_INDUSTRIES);
}

void TriggerIndustryTile(TileIndex tile, IndustryTileTrigger trigger)
{
	const FromAddon<> &addon = GetSpec(tile)->addon;
	if (!addon.HasGroup()) return;
	IndustryTileResolver object(GetIndustryGfx(tile), tile, Industry::GetByTile(tile));
	// Callback and trigger have to be set before the walk, since the groups react to them. The
	// walk leaves in `reseed` the bits that are to be drawn anew.
	object.callback = CBID_RANDOM_TRIGGER;
	object.trigger = trigger;
	if (object.Walk(addon.groups[0]) == nullptr) return;
	const uint32_t drawn = Random();
	// Only the bits in `reseed` change. With old bits 0xB4, reseed 0x0F and a drawn byte of 0x53
	// the tile gets 0xB3.
	SetIndustryRandomBits(
		tile, static_cast<uint8_t>((GetIndustryRandomBits(tile) & ~object.reseed) | (drawn & object.reseed)));
	MarkTileDirtyByTile(tile);
}

void TriggerIndustry(Industry *ind, IndustryTileTrigger trigger)
{
	ForEachTileOf(ind, [trigger](TileIndex tile) { TriggerIndustryTile(tile, trigger); });
}

void AnimateNewIndustryTile(TileIndex tile)
{
	constexpr uint32_t FRAME_IS_RANDOM = 1;
	const IndustryTileSpec *spec = GetSpec(tile);
	AnimateAddonTile(ANIMATION, spec->addon, tile, (spec->special_flags & FRAME_IS_RANDOM) != 0,
		[tile](const IndustryTileCallback &callback, uint32_t param1) { return AskTile(tile, callback, param1); });
}

bool StartStopIndustryTileAnimation(TileIndex tile, IndustryAnimationTrigger trigger, uint32_t random)
{
	const FromAddon<> &addon = GetSpec(tile)->addon;
	// These triggers are bit numbers, not masks like IndustryTileTrigger:
	// ANIM_TRIGGER_CARGO_RECEIVED is 3 and tests bit 3.
	if (!HasBit(addon.animation.triggers, trigger)) return false;
	const std::optional<uint16_t> answer = AskTile(tile, CBID_INDTILE_ANIMATION_START_STOP, random, trigger);
	// Without an answer the animation stays as it is, yet the result is true, because the add-on
	// has claimed this trigger.
	if (answer.has_value()) ControlAnimation(ANIMATION.frames, addon.file, tile, *answer);
	return true;
}

bool StartStopIndustryTileAnimation(const Industry *ind, IndustryAnimationTrigger trigger)
{
	bool all = true;
	uint32_t random = Random(); // its upper half is for all tiles
	ForEachTileOf(ind, [&](TileIndex tile) {
		if (StartStopIndustryTileAnimation(tile, trigger, random)) {
			// Only the lower half is renewed, after each tile that used it: 0x12345678 may become
			// 0x12349ABC. Tiles can so act together by the upper half and differ by the lower one.
			SB(random, 0, 16, Random());
		} else {
			// The remaining tiles are still asked; a single tile without the trigger makes the
			// whole result false.
			all = false;
		}
	});
	return all;
}
