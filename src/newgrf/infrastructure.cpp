/**
 * What add-ons define for canals, rails and cargos, and for questions that belong to no thing.
 *
 * None of these things remembers anything for add-ons, so their random bits come from the place, if there are any.
 */
#include "newgrf/infrastructure.h"

#include <bit>
#include <vector>

#include "base/log.h"
#include "cargo/cargotype.h"
#include "grid/tile_map.h"
#include "map/water_map.h"
#include "newgrf/loader.h"
#include "newgrf/nearby.h"
#include "newgrf/spritegroup.h"
#include "road/road_map.h"

// Indexed by CanalFeature. An entry without a group makes GetCanalSprite return 0.
std::array<WaterFeature, CF_END> _water_feature;

namespace {

/** The first of the groups, or of the others when there are none. */
const SpriteGroup *GetFirst(
	const std::vector<const SpriteGroup *> &groups, const std::vector<const SpriteGroup *> &others = {})
{
	// The default for `others` is a temporary that lives until the caller's expression ends. That
	// is enough, because only the pointer to a group leaves this function.
	const std::vector<const SpriteGroup *> &present = groups.empty() ? others : groups;
	return present.empty() ? nullptr : present.front();
}

/** The picture to which a group leads. */
SpriteID GetPicture(ResolverObject &object, const SpriteGroup *root)
{
	const SpriteGroup *last = object.Walk(root);
	// 0 results both when the walk leads nowhere and when it ends at a group without results.
	return last != nullptr && last->GetNumResults() != 0 ? last->GetResult() : 0;
}

class CanalResolver final : public ResolverObject {
public:
	CanalResolver(const GRFFile *file, TileIndex tile) : ResolverObject(file), tile(tile) {}

	uint32_t GetRandomBits() const override
	{
		// A feature can be asked about on a tile that is not water; that one has no such bits and
		// gets 0.
		return IsTileType(this->tile, MP_WATER) ? GetWaterTileRandomBits(this->tile) : 0;
	}
	std::optional<uint32_t> GetVariable(uint8_t variable, uint8_t) const override
	{
		switch (variable) {
			// In levels instead of units of height: a z of three times TILE_HEIGHT gives 3.
			case 0x80: return GetTileZ(this->tile) / TILE_HEIGHT;
			case 0x81: return GetTerrainType(this->tile);
			case 0x83: return this->GetRandomBits();
			default: DEBUG(grf, 1, "Unhandled canal property 0x%02X", variable); return {};
		}
	}
	const SpriteGroup *ResolveReal(const RealSpriteGroup &group) const override { return GetFirst(group.loaded); }

private:
	TileIndex tile;
};

class CargoResolver final : public ResolverObject {
public:
	explicit CargoResolver(const CargoSpec *cs) : ResolverObject(cs->addon.file) {}

	std::optional<uint32_t> GetVariable(uint8_t variable, uint8_t) const override
	{
		// A cargo has no variables, so each request is logged and left without an answer.
		DEBUG(grf, 1, "Unhandled cargo property 0x%X", variable);
		return {};
	}
	const SpriteGroup *ResolveReal(const RealSpriteGroup &group) const override
	{
		// Loaded groups are preferred and loading ones are the fallback. For rail types it is the
		// other way round.
		return GetFirst(group.loaded, group.loading);
	}
};

/** Several files can bring pictures for a rail type, so it belongs to none. Windows show it without a tile. */
class RailTypeResolver final : public ResolverObject {
public:
	RailTypeResolver(TileIndex tile, TileContext context) : ResolverObject(nullptr), tile(tile), context(context) {}

	uint32_t GetRandomBits() const override
	{
		constexpr int LOOKS = 4;
		if (this->tile == INVALID_TILE) return 0;
		// The number depends on the place alone, so a tile keeps its look each time it is drawn.
		// If the sum has 6 bits set, the look is 6 % 4 = 2.
		return std::popcount(this->tile + TILE_SIZE * (TileX(this->tile) + TileY(this->tile))) % LOOKS;
	}
	std::optional<uint32_t> GetVariable(uint8_t variable, uint8_t) const override
	{
		const bool on_map = this->tile != INVALID_TILE;
		switch (variable) {
			case 0x40: return on_map ? GetTerrainType(this->tile, this->context) : 0;
			case 0x41: return 0;
			// The order matters: without a tile nothing may be read from the map, and only a level
			// crossing can be barred.
			case 0x42: return on_map && IsLevelCrossingTile(this->tile) && IsCrossingBarred(this->tile);
			default: DEBUG(grf, 1, "Unhandled rail type tile property 0x%X", variable); return {};
		}
	}
	const SpriteGroup *ResolveReal(const RealSpriteGroup &group) const override
	{
		return GetFirst(group.loading, group.loaded);
	}

private:
	TileIndex tile;
	TileContext context;
};

class PurchaseResolver final : public ResolverObject {
public:
	PurchaseResolver(const GRFFile *file, const AiPurchase &purchase) : ResolverObject(file), purchase(purchase)
	{
		// Set here because this resolver is walked directly and not through Ask, which is given
		// the callback as an argument.
		this->callback = CBID_GENERIC_AI_PURCHASE_SELECTION;
	}

	std::optional<uint32_t> GetVariable(uint8_t variable, uint8_t) const override
	{
		switch (variable) {
			case 0x40:
			case 0x80:
			case 0x81: return this->purchase.cargo_type;
			case 0x82: return this->purchase.default_selection;
			case 0x83: return this->purchase.src_industry;
			case 0x84: return this->purchase.dst_industry;
			case 0x85: return this->purchase.distance;
			case 0x86: return this->purchase.event;
			case 0x87: return this->purchase.count;
			case 0x88: return this->purchase.station_size;
			default: DEBUG(grf, 1, "Unhandled generic feature property 0x%02X", variable); return {};
		}
	}
	const SpriteGroup *ResolveReal(const RealSpriteGroup &group) const override { return GetFirst(group.loaded); }

private:
	// Only a reference, so the purchase must outlive the resolver. GetAiPurchaseCallbackResult
	// makes a resolver for each entry and drops it before it returns.
	const AiPurchase &purchase;
};

// Both are plain pointers that this list does not own, so ResetGenericCallbacks has to run before
// the files or groups go away.
struct GenericCallback {
	const GRFFile *file;
	const SpriteGroup *group;
};

/** By feature; the latest stands last. */
std::array<std::vector<GenericCallback>, GSF_END> _gcl;

} // namespace

SpriteID GetCanalSprite(CanalFeature feature, TileIndex tile)
{
	const FromAddon<> &addon = _water_feature[feature].addon;
	// Leaving here spares the resolver and the walk for features that no add-on has changed.
	if (!addon.HasGroup()) return 0; // nearly always
	CanalResolver object(addon.file, tile);
	return GetPicture(object, addon.groups[0]);
}

SpriteID GetCustomRailSprite(const RailtypeInfo *rti, TileIndex tile, RailTypeSpriteGroup rtsg, TileContext context)
{
	// A rail type has separate groups for each purpose, and any of them may be missing.
	if (rti->sprite_groups[rtsg] == nullptr) return 0;
	RailTypeResolver object(tile, context);
	return GetPicture(object, rti->sprite_groups[rtsg]);
}

SpriteID GetCustomCargoSprite(const CargoSpec *cs)
{
	CargoResolver object(cs);
	return GetPicture(object, cs->addon.groups[0]);
}

std::optional<uint16_t> GetCargoCallback(CargoCallback callback, uint32_t param1, uint32_t param2, const CargoSpec *cs)
{
	// An empty result tells the caller that no add-on has a say; an answer of 0 would be a real
	// one.
	if (!cs->addon.HasGroup()) return {};
	CargoResolver object(cs);
	return object.Ask(cs->addon, cs->addon.groups[0], callback, param1, param2);
}

void ResetGenericCallbacks() { _gcl.fill({}); }

void AddGenericCallback(uint8_t feature, const GRFFile *file, const SpriteGroup *group)
{
	// The feature is an index into the array, so a number out of range is reported and dropped
	// before it is used.
	if (feature >= GSF_END) return grfmsg(5, "AddGenericCallback: Unsupported feature 0x%02X", feature);
	// Appending keeps the order of arrival, on which the backward search in
	// GetAiPurchaseCallbackResult relies.
	_gcl[feature].push_back({file, group});
}

std::optional<uint8_t> GetAiPurchaseCallbackResult(
	GrfSpecFeature feature, const AiPurchase &purchase, const GRFFile **file)
{
	// Goes from the latest entry to the earliest and stops at the first whose groups lead
	// somewhere. The feature is used as an index unchecked, so it must be below GSF_END.
	for (auto entry = _gcl[feature].rbegin(); entry != _gcl[feature].rend(); ++entry) {
		PurchaseResolver object(entry->file, purchase);
		const SpriteGroup *last = object.Walk(entry->group);
		// This file has no advice for the purchase, so an earlier one gets its turn.
		if (last == nullptr) continue;
		*file = entry->file;
		return last->GetCallbackResult();
	}
	// Nobody had a say, and `file` is left as the caller set it.
	return {};
}
