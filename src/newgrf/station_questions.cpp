/**
 * Asking add-ons about rail stations and waypoints: their pictures, their rules, and how they move.
 *
 * Without a station the question is about a look in a window, or one that is about to be built.
 */
#include <algorithm>

#include "base/math_func.h"
#include "base/random_func.h"
#include "catalogue/sprites.h"
#include "command/acting.h"
#include "newgrf/animation.h"
#include "newgrf/grf_file.h"
#include "newgrf/houses.h"
#include "newgrf/nearby.h"
#include "newgrf/platform_info.h"
#include "newgrf/spritegroup.h"
#include "newgrf/station_spec.h"
#include "newgrf/storage.h"
#include "station/station.h"
#include "station/station_map.h"
#include "town/town_func.h"

namespace {

// Days are counted from the original base year and squeezed into 16 bits: an earlier date gives 0,
// and one more than 65535 days later stays at 65535 instead of wrapping.
uint32_t GetDateForAddOns(Date date) { return Clamp(date - DAYS_TILL_ORIGINAL_BASE_YEAR, 0, 0xFFFF); }

// One object lives for one question. The constructor settles which cargo's group is the root;
// while the groups are walked, the overrides supply random bits, triggers, variables and the
// choice by cargo amount. The spec must not be null, but the station may be, and the tile may be
// INVALID_TILE.
class StationResolver final : public ResolverObject {
public:
	StationResolver(const StationSpec *spec, const BaseStation *st, TileIndex tile)
		: ResolverObject(spec->addon.file), spec(spec), st(st), tile(tile), cargo_type(this->ChooseGroup())
	{
	}

	const SpriteGroup *GetRoot() const { return this->spec->addon.groups[this->cargo_type]; }

	uint32_t GetRandomBits() const override
	{
		const uint32_t of_station = this->st != nullptr ? this->st->random_bits : 0;
		// The station's bits start at bit 0 and the tile's own at bit 16, so tiles of one station
		// can still look different.
		return of_station | (this->tile != INVALID_TILE ? GetStationTileRandomBits(this->tile) << 16 : 0);
	}
	uint32_t GetTriggers() const override { return this->st != nullptr ? this->st->waiting_triggers : 0; }

	std::optional<uint32_t> GetVariable(uint8_t variable, uint8_t parameter) const override
	{
		// The parent of a station is its town, so this scope must be handled before the station's
		// own variables, which use the same numbers.
		if (this->scope == VSG_SCOPE_PARENT) return this->GetVariableOfTown(variable, parameter);
		// GetVariableOfTile reads the station and the map without checking either, so it may be
		// asked only when there is a station.
		return this->st != nullptr ? this->GetVariableOfTile(variable, parameter) : GetVariableInWindow(variable);
	}

	const SpriteGroup *ResolveReal(const RealSpriteGroup &group) const override;

private:
	/** Of the first cargo that waits and has a group, or else one for no cargo in particular. */
	uint8_t ChooseGroup() const
	{
		const auto &groups = this->spec->addon.groups;
		const Station *station = Station::From(this->st);
		// Without a Station the loop ends before its first step, and one of the general groups
		// below is taken.
		for (CargoID cargo = 0; station != nullptr && cargo < NUM_CARGO; cargo++) {
			if (groups[cargo] != nullptr && !station->goods[cargo].cargo.Empty()) return cargo;
		}
		const uint8_t other = this->st == nullptr ? CT_PURCHASE : CT_DEFAULT_NA;
		// CT_DEFAULT is returned without looking whether it has a group, so GetRoot may give null.
		return groups[other] != nullptr ? other : CT_DEFAULT;
	}

	unsigned GetCargoAmount(const Station *station) const;
	std::optional<uint32_t> GetVariableOfTown(uint8_t variable, uint8_t parameter) const;
	static std::optional<uint32_t> GetVariableInWindow(uint8_t variable);
	std::optional<uint32_t> GetVariableOfTile(uint8_t variable, uint8_t parameter) const;
	uint32_t CountTiles(uint8_t variable) const;
	uint32_t GetSlopeAlongTrack(TileIndex other) const;
	uint32_t GetNeighbour(TileIndex other) const;

	// ChooseGroup runs while cargo_type is being initialised and reads spec and st. Members are
	// initialised in the order declared here, so these two must stay above cargo_type.
	const StationSpec *spec;
	const BaseStation *st;
	TileIndex tile;
	// May also be CT_DEFAULT, CT_DEFAULT_NA or CT_PURCHASE, which are no cargo; check against
	// NUM_CARGO before using it as an index into goods.
	uint8_t cargo_type; ///< whose group is asked
	/** What CountTiles has found already, by variable from 0x40 on. */
	mutable std::array<std::optional<uint32_t>, 10> counted;
};

// One cargo's group counts that cargo alone, CT_DEFAULT adds up all of them, and the other two
// general groups leave the amount at 0.
unsigned StationResolver::GetCargoAmount(const Station *station) const
{
	unsigned amount = 0;
	if (this->cargo_type < NUM_CARGO) amount = station->goods[this->cargo_type].cargo.Count();
	if (this->cargo_type == CT_DEFAULT) {
		for (const GoodsEntry &goods : station->goods) amount += goods.cargo.Count();
	}
	// Width and height are added, not multiplied: 700 units at a station of 4 by 3 tiles count as
	// 100.
	if ((this->spec->flags & SSF_DIV_BY_STATION_SIZE) != 0) amount /= station->train_area.w + station->train_area.h;
	return amount;
}

const SpriteGroup *StationResolver::ResolveReal(const RealSpriteGroup &group) const
{
	constexpr unsigned MOST = 4096; // steps end here
	// Looks of the waypoint class have no cargo to go by and fall through to the first loading
	// group.
	const Station *station = this->spec->sclass != STAT_CLASS_WAYP ? Station::From(this->st) : nullptr;
	if (station != nullptr) {
		// The cap keeps the index below inside the list. It also means that a threshold of 4095 or
		// more never reaches the first branch, so its divisor stays above 0.
		const unsigned amount = std::min(this->GetCargoAmount(station), MOST - 1);
		const unsigned threshold = this->spec->cargo_threshold;
		if (amount > threshold && !group.loading.empty()) {
			// Amounts above the threshold are spread evenly over the list. With a threshold of 96
			// and 4 groups, 2096 units give 2000 * 4 / 4000 = 2, and the greatest amount, 4095,
			// gives 3.
			return group.loading[(amount - threshold) * group.loading.size() / (MOST - threshold)];
		}
		if (amount <= threshold && !group.loaded.empty()) {
			// An amount equal to the threshold still belongs here. With a threshold of 96 and 4
			// groups, 50 units give 200 / 97 = 2, and 96 units give 384 / 97 = 3.
			return group.loaded[amount * group.loaded.size() / (threshold + 1)];
		}
	}
	return group.loading.empty() ? nullptr : group.loading.front();
}

/* Variables. */

std::optional<uint32_t> StationResolver::GetVariableOfTown(uint8_t variable, uint8_t parameter) const
{
	const Town *town = this->st != nullptr ? this->st->town : nullptr;
	// A station about to be built has no town yet, so the nearest one answers, however far away it
	// is.
	if (this->st == nullptr && this->tile != INVALID_TILE) town = ClosestTownFromTile(this->tile, NO_DISTANCE_LIMIT);
	return town != nullptr ? TownGetVariable(variable, parameter, town) : std::nullopt;
}

std::optional<uint32_t> StationResolver::GetVariableInWindow(uint8_t variable)
{
	switch (variable) {
		case 0x40:
		case 0x41:
		case 0x46:
		case 0x47:
		case 0x49: return SINGLE_PLATFORM;
		case 0x42: return 0;
		case 0x43: return _current_company;
		case 0x44: return 2;
		case 0xFA: return GetDateForAddOns(_date);
		default: return {};
	}
}

uint32_t StationResolver::CountTiles(uint8_t variable) const
{
	// This is a reference into the cache, so assigning to it below stores the result. The ten
	// places cover 0x40 to 0x49; any variable beyond them would need a larger array.
	std::optional<uint32_t> &known = this->counted[variable - 0x40];
	if (known.has_value()) return *known;

	const bool same_look = variable == 0x41 || variable == 0x47;
	const bool same_axis = variable == 0x49;
	const bool centred = variable == 0x46 || variable == 0x47;
	known = variable == 0x45 ? GetRailContinuationInfo(this->tile)
							 : GetPlatformInfoHelper(this->tile, same_look, same_axis, centred);
	return *known;
}

/** The land as the track sees it: slopes turn with the axis. */
uint32_t StationResolver::GetSlopeAlongTrack(TileIndex other) const
{
	const uint32_t info = GetNearbyTileInformation(other);
	// Only where exactly one of the two corners is raised does exchanging them change anything,
	// and then flipping both bits is the exchange.
	const bool turns = GetRailStationAxis(this->tile) == AXIS_Y && HasBit(info, 0) != HasBit(info, 2);
	return turns ? info ^ (SLOPE_W | SLOPE_E) : info;
}

/** The look of another tile with rails. */
uint32_t StationResolver::GetNeighbour(TileIndex other) const
{
	constexpr uint32_t SAME_FILE = 1 << 8, OTHER_FILE = 1 << 9, SAME_STATION = 1 << 10;
	if (!HasStationTileRail(other)) return 0xFFFFFFFF;

	const uint32_t across = GetRailStationAxis(other) ^ GetRailStationAxis(this->tile);
	// The axis difference lands in bit 11 and bits 1 and 2 of the tile's graphics number in bits
	// 12 and 13. For a crosswise tile with number 5 this is (1 | 4) << 11 = 0x2800.
	uint32_t info = (across | (GetStationGfx(other) & 6)) << 11;
	if (this->st->TileBelongsToRailStation(other)) info |= SAME_STATION;
	const StationSpec *look = GetStationSpec(other);
	// A built-in look has neither file nor local number, so bits 8 and 9 both stay clear.
	if (look == nullptr) return info;
	const bool same_file = look->addon.file->grfid == this->spec->addon.file->grfid;
	return info | look->addon.local_id | (same_file ? SAME_FILE : OTHER_FILE);
}

std::optional<uint32_t> StationResolver::GetVariableOfTile(uint8_t variable, uint8_t parameter) const
{
	// Parameter 0 means the tile itself. As a lambda, the offset is worked out only for the
	// variables that use it.
	const auto get_other = [&] { return parameter != 0 ? GetNearbyTile(parameter, this->tile) : this->tile; };
	switch (variable) {
		case 0x40:
		case 0x41:
		case 0x45:
		case 0x46:
		case 0x47:
		case 0x49: return this->CountTiles(variable);
		case 0x42:
			return GetTerrainType(this->tile) | GetReverseRailTypeTranslation(GetRailType(this->tile), this->file) << 8;
		case 0x43: return this->st->owner;
		case 0x44: return HasStationReservation(this->tile) ? 7 : 4;
		case 0x4A: return GetStationAnimationFrame(this->tile);
		case 0x66: {
			const TileIndex other = get_other();
			return this->st->TileBelongsToRailStation(other) ? GetStationAnimationFrame(other) : 0xFFFFFFFF;
		}
		case 0x67: return this->GetSlopeAlongTrack(get_other());
		case 0x68: return this->GetNeighbour(get_other());
		case 0x82: return 0x32;
		case 0x84: return this->st->default_name;
		case 0x86: return 0;
		case 0xF0: return this->st->facilities;
		// An existing station tells when it was built, whereas a window gets today's date for the
		// same variable.
		case 0xFA: return GetDateForAddOns(this->st->build_date);
		default: break;
	}
	bool available = true;
	// Whatever is not about the tile is left to the station, which clears the flag for a variable
	// it does not know.
	const uint32_t value = this->st->GetNewGRFVariable(this, variable, parameter, &available);
	return available ? std::optional(value) : std::nullopt;
}

/* Pictures. */

/** What an add-on can be asked to show; it sees the number. */
enum PictureKind : uint8_t {
	BUILDING,
	SEPARATE_GROUND,
	WALLS,
};

/** The first of the pictures that a look has; 0 for none. */
SpriteID GetFirstPicture(const StationSpec *spec, const BaseStation *st, TileIndex tile, PictureKind kind)
{
	// No callback is named here; only the kind of picture tells the add-on what is wanted.
	StationResolver object(spec, st, tile);
	object.callback_param1 = kind;
	const SpriteGroup *last = object.Walk(object.GetRoot());
	return last != nullptr ? last->GetResult() : 0;
}

/** Layouts count from the built-in platforms. */
uint32_t GetRelocation(SpriteID first) { return first != 0 ? first - SPR_RAIL_PLATFORM : 0; }

} // namespace

uint32_t GetCustomStationRelocation(const StationSpec *statspec, const BaseStation *st, TileIndex tile)
{
	return GetRelocation(GetFirstPicture(statspec, st, tile, BUILDING));
}

uint32_t GetCustomStationGroundRelocation(const StationSpec *statspec, const BaseStation *st, TileIndex tile)
{
	// Without the flag the add-on is asked the same as for the building, so the ground moves by
	// the same amount.
	const bool separate = (statspec->flags & SSF_SEPARATE_GROUND) != 0;
	return GetRelocation(GetFirstPicture(statspec, st, tile, separate ? SEPARATE_GROUND : BUILDING));
}

// Unlike the two above, this gives the number of the picture itself, not its distance from the
// built-in platforms.
uint32_t GetCustomStationFoundationRelocation(const StationSpec *statspec, const BaseStation *st, TileIndex tile)
{
	constexpr unsigned OFFSET = 0x100; // the register where add-ons put what is to be added
	_temp_store.Store(OFFSET, 0);      // others may have used it
	// The walk may write the register, so it has to be read after this call, not before.
	const SpriteID first = GetFirstPicture(statspec, st, tile, WALLS);
	return first != 0 ? (first + _temp_store.Get(OFFSET)) & SPRITE_MASK : 0;
}

std::optional<uint16_t> GetStationCallback(StationCallback callback, uint32_t param1, uint32_t param2,
	const StationSpec *statspec, const BaseStation *st, TileIndex tile)
{
	// Checked first, so that no resolver is set up, and no cargo searched, for a callback that the
	// add-on does not answer.
	if (!statspec->addon.Answers(callback)) return {};
	StationResolver object(statspec, st, tile);
	return object.Ask(statspec->addon, object.GetRoot(), callback, param1, param2);
}

/* Animation. */

static constexpr TileAnimation<StationCallback> _animation = {
	.frames = {[](TileIndex tile) -> unsigned { return GetStationAnimationFrame(tile); },
		[](TileIndex tile, unsigned frame) { SetStationAnimationFrame(tile, static_cast<uint8_t>(frame)); }},
	.speed = CBID_STATION_ANIMATION_SPEED,
	.next_frame = CBID_STATION_ANIMATION_NEXT_FRAME,
};

void AnimateStationTile(TileIndex tile)
{
	const StationSpec *spec = GetStationSpec(tile);
	if (spec == nullptr) return;
	const BaseStation *st = BaseStation::GetByTile(tile);
	const bool wants_random_bits = (spec->flags & SSF_CB141_RANDOM_BITS) != 0;
	AnimateAddonTile(_animation, spec->addon, tile, wants_random_bits, [&](StationCallback question, uint32_t param1) {
		return GetStationCallback(question, param1, 0, spec, st, tile);
	});
}

/** The tiles that something at a station concerns; some may belong to others. */
static TileArea GetAreaOfTrigger(const BaseStation *st, TileIndex tile, StatAnimTrigger trigger)
{
	switch (trigger) {
		case STAT_ANIM_BUILT: return TileArea(tile, 1, 1);
		case STAT_ANIM_TRAIN_ARRIVES:
		case STAT_ANIM_TRAIN_DEPARTS:
		case STAT_ANIM_TRAIN_LOADS: {
			const DiagDirection forward = AxisToDiagDir(GetRailStationAxis(tile));
			const auto get_end = [&](DiagDirection dir) {
				// The length counts from this tile and includes it, hence the 1 less. On the
				// second of five tiles the counts are 4 and 2, so the ends lie 3 tiles one way and
				// 1 the other.
				return tile + TileOffsByDiagDir(dir) * (st->GetPlatformLength(tile, dir) - 1);
			};
			return TileArea(get_end(forward), get_end(ReverseDiagDir(forward)));
		}
		default: return st->train_area;
	}
}

void StationAnimationTrigger(const BaseStation *st, TileIndex tile, StatAnimTrigger trigger, CargoID cargo)
{
	if (st == nullptr) st = BaseStation::GetByTile(tile);
	// The station's mask spares going over its tiles when none would react; each look's own mask
	// is still checked below.
	if (!HasBit(st->anim_triggers, trigger)) return;

	const uint32_t for_all = GB(Random(), 0, 16) << 16;
	for (TileIndex t : GetAreaOfTrigger(st, tile, trigger)) {
		// The area is a rectangle and may cover tiles of other stations or none, so ownership is
		// checked before the look is read.
		const StationSpec *spec = st->TileBelongsToRailStation(t) ? GetStationSpec(t) : nullptr;
		if (spec == nullptr || !HasBit(spec->addon.animation.triggers, trigger)) continue;

		const uint32_t random_bits = Random() | for_all;
		// Looks in one area may come from different files that number cargos differently, so this
		// is translated for each tile. 0xFF stands for no cargo.
		const uint32_t file_cargo = cargo != INVALID_CARGO ? GetReverseCargoTranslation(cargo, spec->addon.file) : 0xFF;
		const std::optional<uint16_t> answer =
			GetStationCallback(CBID_STATION_ANIMATION_START_STOP, random_bits, trigger | file_cargo << 8, spec, st, t);
		if (answer.has_value()) ControlAnimation(_animation.frames, spec->addon.file, t, *answer);
	}
}
