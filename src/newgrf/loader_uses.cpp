/**
 * Which things use which sprite groups.
 *
 * An action names some things of one kind, the groups that they use for single cargos, and the one for all others.
 */
#include <vector>

#include "cargo/cargotype.h"
#include "industry/industrytype.h"
#include "newgrf/file_numbers.h"
#include "newgrf/infrastructure.h"
#include "newgrf/loader.h"
#include "newgrf/properties.h"
#include "newgrf/spritegroup.h"
#include "newgrf/station_spec.h"
#include "newgrf/vehicles.h"
#include "rail/rail.h"
#include "town/house.h"
#include "vehicle/engine.h"

namespace {

/** Null when the file has not defined the group. */
const SpriteGroup *ReadGroup(ByteReader &reader, const char *function)
{
	// The number is read even if it turns out to be invalid, so reading goes on at the right
	// place. The table is indexed only after the check.
	const uint16_t groupid = reader.ReadWord();
	return IsValidGroupID(groupid, function) ? _cur_grffile->group_table[groupid] : nullptr;
}

/** Calls use(type, group) for all that have a group of their own. */
template <class Use>
void ReadCargoGroups(ByteReader &reader, const char *function, Use &&use)
{
	// The list is a count and then, for each entry, one byte for the type and two for the group.
	// An entry with an invalid group is dropped, but those behind it are still read.
	const uint8_t count = reader.ReadByte();
	for (uint8_t i = 0; i < count; i++) {
		const uint8_t type = reader.ReadByte();
		if (const SpriteGroup *group = ReadGroup(reader, function)) use(type, group);
	}
}

// The ids stand before the groups in the data, so they must be gathered first and used afterwards.
// Their order and any duplicates are kept.
std::vector<uint8_t> ReadIDs(ByteReader &reader, uint8_t count)
{
	std::vector<uint8_t> ids(count);
	for (uint8_t &id : ids) id = reader.ReadByte();
	return ids;
}

/** The engines of the latest mapping: wagons may look different behind them. */
std::vector<EngineID> _last_engines;

// Gives engines their groups, or gives wagons other groups for when they run behind the engines of
// the latest plain mapping. The order of actions therefore matters: the plain mapping must come
// before its overrides.
void VehicleMapSpriteGroup(ByteReader &reader, uint8_t feature, uint8_t num_ids)
{
	constexpr const char *FUNCTION = "VehicleMapSpriteGroup";
	constexpr uint8_t WAGON_OVERRIDE = 0x80;

	// The top bit of the count is a flag: 0x83 means an override for 3 wagons.
	const bool is_override = (num_ids & WAGON_OVERRIDE) != 0;
	if (is_override && _last_engines.empty()) {
		return grfmsg(0, "VehicleMapSpriteGroup: WagonOverride: No engine to do override with");
	}
	std::vector<EngineID> engines(num_ids & ~WAGON_OVERRIDE);
	for (EngineID &engine : engines) {
		const Engine *e = GetNewEngine(_cur_grffile, static_cast<VehicleType>(feature), reader.ReadExtendedByte());
		// One engine that can't be had ends the whole action. The remembered engines are still
		// those of the mapping before, as they are replaced only after this loop.
		if (e == nullptr) return;
		engine = e->index;
	}
	// Remembered before any group is read, so later overrides refer to these engines even if the
	// default group below is invalid. Overrides leave the list alone, so several of them can
	// follow one mapping.
	if (!is_override) _last_engines = engines;

	const auto use = [&](CargoID cargo, const SpriteGroup *group) {
		for (const EngineID engine : engines) {
			if (is_override) {
				SetWagonOverrideSprites(engine, cargo, group, _last_engines);
			} else {
				SetCustomEngineSprites(engine, cargo, group);
			}
		}
	};
	ReadCargoGroups(reader, FUNCTION, [&](uint8_t type, const SpriteGroup *group) {
		// The file's own cargo number becomes that of the game. A cargo that the game doesn't have
		// now is passed over, not an error.
		const CargoID cargo = TranslateCargo(feature, type);
		if (cargo != INVALID_CARGO) use(cargo, group);
	});
	const SpriteGroup *group = ReadGroup(reader, FUNCTION);
	if (group == nullptr) return;
	// The group for all other cargos goes the same way as the single ones, with a cargo number
	// that stands for the default.
	use(CT_DEFAULT, group);
	if (is_override) return;
	// Reached only by a plain mapping with a valid default group. Overrides return earlier, so
	// they don't change which file the wagon belongs to.
	for (const EngineID engine : engines) Engine::Get(engine)->addon.file = _cur_grffile;
}

// Unlike with vehicles, an unknown id costs only that station: the others still get their groups.
void StationMapSpriteGroup(ByteReader &reader, uint8_t num_ids)
{
	constexpr const char *FUNCTION = "StationMapSpriteGroup";

	std::vector<StationSpec *> stations;
	for (const uint8_t id : ReadIDs(reader, num_ids)) {
		if (StationSpec *station = FindSpec(_cur_grffile->stations, id)) {
			stations.push_back(station);
		} else {
			grfmsg(1, "StationMapSpriteGroup: Station with ID 0x%02X does not exist, skipping", id);
		}
	}
	ReadCargoGroups(reader, FUNCTION, [&stations](uint8_t type, const SpriteGroup *group) {
		const CargoID cargo = TranslateCargo(GSF_STATIONS, type);
		if (cargo == INVALID_CARGO) return;
		for (StationSpec *station : stations) station->addon.groups[cargo] = group;
	});
	const SpriteGroup *group = ReadGroup(reader, FUNCTION);
	if (group == nullptr) return;
	for (StationSpec *station : stations) {
		station->addon.groups[CT_DEFAULT] = group;
		// Comes last, when the default group and those for single cargos are in place. Without a
		// valid default group the function has returned, and the station isn't handed on.
		SetCustomStationSpec(station);
	}
}

// Here the type in the list is a kind of sprite group and not a cargo, so nothing is translated,
// and no default group is read behind the list.
void RailTypeMapSpriteGroup(ByteReader &reader, uint8_t num_ids)
{
	std::vector<RailType> types;
	for (const uint8_t id : ReadIDs(reader, num_ids)) {
		// The id is the file's own number for the rail type. The bound is checked first because
		// the map has no entries beyond it; types that the game doesn't know are left out
		// silently.
		const RailType type = id < RAILTYPE_END ? _cur_grffile->railtype_map[id] : INVALID_RAILTYPE;
		if (type != INVALID_RAILTYPE) types.push_back(type);
	}
	ReadCargoGroups(reader, "RailTypeMapSpriteGroup", [&types](uint8_t kind, const SpriteGroup *group) {
		// The kind is an index into the array of groups, so one beyond its end must not get
		// through.
		if (kind >= RTSG_END) return;
		for (const RailType type : types) _railtypes[type].sprite_groups[kind] = group;
	});
}

/* Things that have one group whatever the cargo. */

template <class Spec>
FromAddon<> *FindAddon(const std::vector<std::unique_ptr<Spec>> &specs, uint8_t id)
{
	Spec *spec = FindSpec(specs, id);
	return spec != nullptr ? &spec->addon : nullptr;
}

// One row for a kind of thing: its feature, the words for messages, and how to get from an id to
// the place where its group is kept.
struct SimpleThing {
	uint8_t feature;
	const char *function;
	const char *name;
	const char *fault; ///< of things that don't exist
	// A plain function pointer, so the lambdas in the table can't capture anything. They look up
	// the current file when called, not when the table is made.
	FromAddon<> *(*find)(uint8_t id);
};

// The table is asked only after vehicles, stations and rail types have been dealt with, so a row
// for one of those would never be reached.
constexpr SimpleThing SIMPLE_THINGS[] = {
	{GSF_CANALS, "CanalMapSpriteGroup", "Canal subset", "out of range",
		[](uint8_t id) { return id < CF_END ? &_water_feature[id].addon : nullptr; }},
	{GSF_HOUSES, "TownHouseMapSpriteGroup", "House", "undefined",
		[](uint8_t id) { return FindAddon(_cur_grffile->house_specs, id); }},
	{GSF_INDUSTRYTILES, "IndustrytileMapSpriteGroup", "Industry tile", "undefined",
		[](uint8_t id) { return FindAddon(_cur_grffile->industry_tile_specs, id); }},
	{GSF_INDUSTRIES, "IndustryMapSpriteGroup", "Industry", "undefined",
		[](uint8_t id) { return FindAddon(_cur_grffile->industry_specs, id); }},
	{GSF_CARGOS, "CargoMapSpriteGroup", "Cargo ID", "out of range",
		[](uint8_t id) { return id < NUM_CARGO ? &CargoSpec::Get(id)->addon : nullptr; }},
};

void MapSimpleThings(const SimpleThing &thing, ByteReader &reader, uint8_t num_ids)
{
	constexpr size_t CARGO_GROUP_SIZE = 3;
	const std::vector<uint8_t> ids = ReadIDs(reader, num_ids);
	// The groups for single cargos have no use here but must be passed over to get to the default
	// one. Each takes a byte for the cargo and two for the group, so a count of 2 skips 6 bytes.
	reader.Skip(reader.ReadByte() * CARGO_GROUP_SIZE);
	const SpriteGroup *group = ReadGroup(reader, thing.function);
	if (group == nullptr) return;
	for (const uint8_t id : ids) {
		if (FromAddon<> *addon = thing.find(id)) {
			addon->file = _cur_grffile;
			// With one group for all cargos, the first place is the only one that is filled.
			addon->groups[0] = group;
		} else {
			grfmsg(1, "%s: %s %d %s, skipping", thing.function, thing.name, id, thing.fault);
		}
	}
}

/** Groups for questions that belong to no thing. */
void MapGenericCallback(ByteReader &reader, uint8_t feature)
{
	// The count of cargo groups stands here; it is read only to get to the group behind it.
	reader.ReadByte();
	const SpriteGroup *group = ReadGroup(reader, "FeatureMapSpriteGroup");
	if (group == nullptr) return;
	grfmsg(6, "FeatureMapSpriteGroup: Adding generic feature callback for feature %d", feature);
	AddGenericCallback(feature, _cur_grffile, group);
}

} // namespace

// Reads the feature and the number of ids, then leaves the rest of the data to the function for
// that kind of thing. Groups must have been defined before in the same file, as they are looked up
// in its table.
void FeatureMapSpriteGroup(ByteReader &reader)
{
	if (_cur_grffile->group_table.empty()) {
		return grfmsg(1, "FeatureMapSpriteGroup: No sprite groups to work on! Skipping");
	}
	const uint8_t feature = reader.ReadByte();
	const uint8_t num_ids = reader.ReadByte();
	// No ids means that the group is for the feature as a whole. This must be settled first, as
	// the mappings below expect at least one thing.
	if (num_ids == 0) return MapGenericCallback(reader, feature);

	grfmsg(6, "FeatureMapSpriteGroup: Feature %d, %d ids", feature, num_ids);
	// The feature is any byte from the file, so it is checked before it serves as a bit number.
	// Unknown ones go on and are reported at the end.
	if (feature < GSF_END) SetBit(_cur_grffile->used_features, feature);
	if (feature <= GSF_AIRCRAFT) return VehicleMapSpriteGroup(reader, feature, num_ids);
	if (feature == GSF_STATIONS) return StationMapSpriteGroup(reader, num_ids);
	if (feature == GSF_RAILTYPES) return RailTypeMapSpriteGroup(reader, num_ids);

	const auto thing = std::ranges::find(SIMPLE_THINGS, feature, &SimpleThing::feature);
	if (thing == std::end(SIMPLE_THINGS)) {
		return grfmsg(1, "FeatureMapSpriteGroup: Unsupported feature %d, skipping", feature);
	}
	MapSimpleThings(*thing, reader, num_ids);
}

// Part of the reset before loading: without it, a wagon override could refer to engines of an
// earlier loading.
void ForgetLastEngines() { _last_engines.clear(); }
