/**
 * Vehicles in savegames: each part is an object of its own, and its type tells which fields it has.
 */
#include "saveload/chunk.h"
#include "saveload/description.h"
#include "saveload/old_cargo.h"
#include "saveload/old_orders.h"
#include "settings/game_settings.h"
#include "vehicle/air/aircraft.h"
#include "vehicle/disaster/disaster.h"
#include "vehicle/effectvehicle.h"
#include "vehicle/road/roadveh.h"
#include "vehicle/ship/ship.h"
#include "vehicle/train/train.h"

using enum FileType;

static CargoPacketList &PacketsOf(Vehicle *v) { return v->cargo.SavedPackets(); }

/* clang-format off */

static constexpr auto _common_veh_desc = FieldsOf<Vehicle>(
	FIELD(subtype, U8),
	FIELD(next, OLD_REFERENCE),
	FIELD(name, STRING_ID, 0, 83),
	FIELD(name, TEXT, 84),
	FIELD(unit_number, U8, 0, 7),
	FIELD(unit_number, U16, 8),
	FIELD(owner, U8),
	FIELD(tile, U16, 0, 5),
	FIELD(tile, U32, 6),
	FIELD(dest_tile, U16, 0, 5),
	FIELD(dest_tile, U32, 6),
	FIELD(x_pos, U16, 0, 5),
	FIELD(x_pos, U32, 6),
	FIELD(y_pos, U16, 0, 5),
	FIELD(y_pos, U32, 6),
	FIELD(z_pos, U8),
	FIELD(direction, U8),
	SKIPPED(2, 0, 57),
	FIELD(sprite_set, U8),
	SKIPPED(5, 0, 57),
	FIELD(engine, U16),

	FIELD(max_speed, U16),
	FIELD(speed, U16),
	FIELD(speed_fraction, U8),
	FIELD(acceleration, U8),
	FIELD(progress, U8),
	FIELD(status, U8),
	FIELD(last_station, U8, 0, 4),
	FIELD(last_station, U16, 5),

	FIELD(cargo_type, U8),
	FIELD(cargo_subtype, U8, 35),
	GLOBAL(_cargo_days, U8, 0, 67),
	GLOBAL(_cargo_source, U8, 0, 6),
	GLOBAL(_cargo_source, U16, 7, 67),
	GLOBAL(_cargo_source_xy, U32, 44, 67),
	FIELD(cargo_capacity, U16),
	GLOBAL(_cargo_count, U16, 0, 67),
	FIELD_BY(PacketsOf, "cargo", REFERENCES, 68),

	FIELD(day_counter, U8),
	FIELD(tick_counter, U8),
	FIELD(running_ticks, U8, 88),

	FIELD(current_order_index, U8),
	SKIPPED(1, 0, 104),
	FIELD(current_order.type, U8, 0, 4), // with the flags in bits 4-7
	FIELD(current_order.dest, U8, 0, 4),
	FIELD(current_order.type, U8, 5),
	FIELD(current_order.flags, U8, 5),
	FIELD(current_order.dest, U16, 5),
	FIELD(current_order.refit_cargo, U8, 36),
	FIELD(current_order.refit_subtype, U8, 36),
	FIELD(current_order.wait_time, U16, 67),
	FIELD(current_order.travel_time, U16, 67),
	FIELD(timetable_start, I32, 129),
	FIELD_BY(OldFirstOrder, "first_order", REFERENCE, 0, 104),
	FIELD(orders, REFERENCE, 105),

	FIELD(age, U16, 0, 30),
	FIELD(age, I32, 31),
	FIELD(max_age, U16, 0, 30),
	FIELD(max_age, I32, 31),
	FIELD(last_service_date, U16, 0, 30),
	FIELD(last_service_date, I32, 31),
	FIELD(service_interval, U16, 0, 30),
	FIELD(service_interval, I32, 31),
	FIELD(reliability, U16),
	FIELD(reliability_decay, U16),
	FIELD(breakdown_counter, U8),
	FIELD(breakdown_delay, U8),
	FIELD(breakdowns_since_service, U8),
	FIELD(breakdown_chance, U8),
	FIELD(build_year, U8, 0, 30),
	FIELD(build_year, I32, 31),

	FIELD(load_unload_ticks, U16),
	SKIPPED(2, 45), // the amount of cargo that was paid for
	FIELD(state_flags, U8, 40),

	FIELD(profit_this_year, I32, 0, 64),
	FIELD(profit_this_year, I64, 65),
	FIELD(profit_last_year, I32, 0, 64),
	FIELD(profit_last_year, I64, 65),
	GLOBAL(_cargo_feeder_share, I32, 51, 64),
	GLOBAL(_cargo_feeder_share, I64, 65, 67),
	GLOBAL(_cargo_loaded_at_xy, U32, 51, 67),
	FIELD(value, I32, 0, 64),
	FIELD(value, I64, 65),

	FIELD(pending_triggers, U8, 2),
	FIELD(random_bits, U8, 2),
	FIELD(next_shared, REFERENCE, 2),
	SKIPPED(2, 2, 68),
	SKIPPED(4, 69, 100),
	FIELD(group, U16, 60),
	FIELD(current_order_time, U32, 67),
	FIELD(lateness, I32, 67),
	SKIPPED(10, 2));

// The common fields come first, then the train's own. rail_flags takes one byte in versions 2 to
// 99 and two from 100, and versions 0 and 1 have none. The 11 bytes at the end have no last
// version, so they are still part of a record.
static constexpr auto _train_desc = FieldsOf<Train, Vehicle>(
	KIND(VEH_TRAIN),
	INCLUDE(_common_veh_desc),
	FIELD(crash_ticks, U16),
	FIELD(proceed_mode, U8),
	FIELD(rail_type, U8),
	FIELD(track_bits, U8),
	FIELD(rail_flags, U8, 2, 99),
	FIELD(rail_flags, U16, 100),
	SKIPPED(2, 2, 59),
	FIELD(wait_ticks, U16, 136),
	SKIPPED(2, 2, 19),
	SKIPPED(11, 2));

// The unused bytes vary with the version: 6 to 68 have 2 + 2 before the last 16, 69 to 130 have 4
// + 2, and from 131 only the 16 remain.
static constexpr auto _roadveh_desc = FieldsOf<RoadVehicle, Vehicle>(
	KIND(VEH_ROAD),
	INCLUDE(_common_veh_desc),
	FIELD(drive_state, U8),
	FIELD(frame, U8),
	FIELD(blocked_counter, U16),
	FIELD(overtaking, U8),
	FIELD(overtaking_counter, U8),
	FIELD(crash_ticks, U16),
	FIELD(reverse_counter, U8),
	SKIPPED(2, 6, 68),
	SKIPPED(4, 69, 130),
	SKIPPED(2, 6, 130),
	SKIPPED(16, 2));

static constexpr auto _ship_desc = FieldsOf<Ship, Vehicle>(
	KIND(VEH_SHIP),
	INCLUDE(_common_veh_desc),
	FIELD(ship_state, U8),
	SKIPPED(16, 2));

static constexpr auto _aircraft_desc = FieldsOf<Aircraft, Vehicle>(
	KIND(VEH_AIRCRAFT),
	INCLUDE(_common_veh_desc),
	FIELD(crashed_counter, U16),
	FIELD(position, U8),
	FIELD(target_airport, U8, 0, 4),
	FIELD(target_airport, U16, 5),
	FIELD(state, U8),
	FIELD(previous_position, U8, 2),
	FIELD(last_direction, U8, 2),
	FIELD(consecutive_turns, U8, 2),
	FIELD(turn_counter, U8, 136),
	SKIPPED(13, 2));

// Doesn't include the common fields, so a change there has no effect here. The positions are
// signed, unlike the common ones: the two bytes 0xFFFF give -1 and not 65535.
static constexpr auto _special_desc = FieldsOf<EffectVehicle, Vehicle>(
	KIND(VEH_EFFECT),
	FIELD(subtype, U8),
	FIELD(tile, U16, 0, 5),
	FIELD(tile, U32, 6),
	FIELD(x_pos, I16, 0, 5),
	FIELD(x_pos, I32, 6),
	FIELD(y_pos, I16, 0, 5),
	FIELD(y_pos, I32, 6),
	FIELD(z_pos, U8),
	FIELD(image, U16),
	SKIPPED(5, 0, 57),
	FIELD(progress, U8),
	FIELD(status, U8),
	FIELD(animation_state, U16),
	FIELD(animation_substate, U8),
	FIELD(sprite_set, U8, 2),
	SKIPPED(15, 2));

// Stands alone like _special_desc and keeps to its own order, with next ahead of subtype. Of the
// current order only dest is there.
static constexpr auto _disaster_desc = FieldsOf<DisasterVehicle, Vehicle>(
	KIND(VEH_DISASTER),
	FIELD(next, OLD_REFERENCE),
	FIELD(subtype, U8),
	FIELD(tile, U16, 0, 5),
	FIELD(tile, U32, 6),
	FIELD(dest_tile, U16, 0, 5),
	FIELD(dest_tile, U32, 6),
	FIELD(x_pos, I16, 0, 5),
	FIELD(x_pos, I32, 6),
	FIELD(y_pos, I16, 0, 5),
	FIELD(y_pos, I32, 6),
	FIELD(z_pos, U8),
	FIELD(direction, U8),
	SKIPPED(5, 0, 57),
	FIELD(owner, U8),
	FIELD(status, U8),
	FIELD(current_order.dest, U8, 0, 4),
	FIELD(current_order.dest, U16, 5),
	FIELD(image, U16),
	FIELD(age, U16, 0, 30),
	FIELD(age, I32, 31),
	FIELD(tick_counter, U8),
	FIELD(image_override, U16),
	FIELD(big_ufo_destroyer_target, U16),
	SKIPPED(16, 2));

/* clang-format on */

/** Of a vehicle's type; VEH_END gives what trains, road vehicles, ships and aircraft have in common. */
static SaveLoadTable GetVehicleDescription(VehicleType type)
{
	// The order must be that of the numbers in VehicleType, since the type is the index; swapped
	// tables would read one kind's record with another's fields.
	static constexpr SaveLoadTable _veh_descs[] = {
		_train_desc,
		_roadveh_desc,
		_ship_desc,
		_aircraft_desc,
		_special_desc,
		_disaster_desc,
		_common_veh_desc,
	};
	return _veh_descs[type];
}

// The number ahead of the fields chooses the class, and the object's type then chooses the table
// in SaveLoadVehicle, so the two must agree.
static Vehicle *MakeVehicle(Archive &archive, unsigned index)
{
	uint8_t type = VEH_INVALID;
	SlNumber(archive, "kind", -1, U8, type);
	switch (type) {
		case VEH_TRAIN: return SlCreate<Train>(archive, index);
		case VEH_ROAD: return SlCreate<RoadVehicle>(archive, index);
		case VEH_SHIP: return SlCreate<Ship>(archive, index);
		case VEH_AIRCRAFT: return SlCreate<Aircraft>(archive, index);
		case VEH_EFFECT: return SlCreate<EffectVehicle>(archive, index);
		case VEH_DISASTER: return SlCreate<DisasterVehicle>(archive, index);
		// VEH_END and VEH_INVALID end here too, so a file can't bring in a vehicle without a table
		// of its own.
		default: SlErrorCorrupt("Invalid vehicle type");
	}
}

/** What old versions told in another way. */
static void ConvertRecord(Vehicle &v, const SavegameVersion &from)
{
	// A count of 0 makes no packet. From version 68 on the record refers to its packets itself.
	if (from.IsOlderThan(68) && _cargo_count != 0) v.cargo.Append(MakeOldCargo(from));
	// What follows only concerns versions 0 to 4, with one byte for a station and one for an
	// order's type and flags together.
	if (!from.IsOlderThan(5)) return;
	// The old mark for no station comes from a one-byte field; left alone it would pass for a real
	// station number.
	if (v.last_station == OLD_INVALID_STATION) v.last_station = INVALID_STATION;
	// Has to come before type is cut down, as the flags are still in its upper half: 0x21 gives
	// flags 2.
	v.current_order.flags = GB(v.current_order.type, 4, 4);
	v.current_order.type = v.current_order.GetType();
}

/** Trains with realistic acceleration find their limit anew before they use it, so it is no state of the game. */
static bool HasMomentaryLimit(const Vehicle &v)
{
	// With TAM_ORIGINAL the limit counts as state, and vehicles other than trains keep theirs as
	// well.
	return v.type == VEH_TRAIN && _settings_game.vehicle.train_acceleration_model != TAM_ORIGINAL;
}

static void SaveLoadVehicle(Archive &archive, Vehicle &v)
{
	// Effect and disaster vehicles have no cargo fields, so the count of the vehicle read before
	// would still be there, and ConvertRecord would give them its cargo.
	if (archive.IsLoading()) ForgetOldCargo();
	// Kept so that saving leaves the running game as it was.
	const uint16_t max_speed = v.max_speed;
	// With OnlyShared the momentary limit is written as 0, so records that differ only in it come
	// out the same.
	if (!archive.IsLoading() && archive.OnlyShared() && HasMomentaryLimit(v)) v.max_speed = 0;
	SlObject(archive, &v, GetVehicleDescription(v.type));
	// Only after saving; on loading this would replace the value just read with that of the new
	// object.
	if (!archive.IsLoading()) v.max_speed = max_speed;
	// Needs the whole record, since it works on the globals and on the raw order byte that
	// SlObject read.
	if (archive.IsLoading()) ConvertRecord(v, archive.Version());
}

static void VEHS(Archive &archive) { SlPool<Vehicle>(archive, SaveLoadVehicle, MakeVehicle); }

static constexpr ChunkHandler HANDLERS[] = {{"VEHS", CH_SPARSE_ARRAY, VEHS}};
const ChunkTable _vehicle_chunk_handlers = HANDLERS;
