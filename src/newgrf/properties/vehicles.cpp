/** Properties of trains, road vehicles, ships and aircraft. Some of them are the same for all. */
#include "newgrf/vehicles.h"
#include "base/date_func.h"
#include "cargo/cargotype.h"
#include "company/economy.h"
#include "newgrf/file_numbers.h"
#include "newgrf/properties.h"
#include "vehicle/engine.h"

namespace {

// Names for messages, picked by e.type, so their order must be that of the vehicle types.
constexpr const char *HANDLERS[VEH_COMPANY_END] = {
	"RailVehicleChangeInfo", "RoadVehicleChangeInfo", "ShipVehicleChangeInfo", "AircraftVehicleChangeInfo"};

/* For vehicles of all types. */

void SetIntroDate(Engine &e, ByteReader &value)
{
	// A word of days reaches about 179 years beyond the base year; SetLongIntroDate is there for
	// other dates.
	e.info.base_intro_date = DAYS_TILL_ORIGINAL_BASE_YEAR + value.ReadWord();
}

// Takes a full date, without adding the base year. Whichever of the two date properties comes last
// wins, as both write the same field.
void SetLongIntroDate(Engine &e, ByteReader &value)
{
	const uint32_t last = ConvertYMDToDate(MAX_YEAR, 0, 1);
	// Limited while still unsigned, so that a huge number becomes the first day of MAX_YEAR before
	// the cast.
	e.info.base_intro_date = static_cast<Date>(std::min(value.ReadDWord(), last));
}

void SetClimates(Engine &e, ByteReader &value)
{
	e.info.climates = value.ReadByte();
	// A plain 0 is never left in the field; it is replaced by CLIMATE_NONE.
	if (e.info.climates == 0) e.info.climates = CLIMATE_NONE;
}

// ChangeVehicles turns to these rows only for a property that the type's own table does not know.
// A number that stands in both would not be reached here for that type.
constexpr Property<Engine> COMMON_ROWS[] = {
	{0x00, WORD, SetIntroDate},
	{0x02, BYTE, FIELD(info.decay_speed)},
	{0x03, BYTE, FIELD(info.vehicle_life)},
	{0x04, BYTE, FIELD(info.model_life)},
	{0x06, BYTE, SetClimates},
	{0x07, BYTE, FIELD(info.load_amount)},
};

/* For several types, under other numbers. */

/** From CUSTOM_VEHICLE_SPRITE on the file's own pictures, else built-in ones, which are counted in twos. */
template <auto RECORD>
void SetPictures(Engine &e, ByteReader &value)
{
	// In the order of the vehicle types, like HANDLERS.
	static constexpr uint8_t BUILT_IN_PICTURES[VEH_COMPANY_END] = {74, 63, 4, 26};
	uint8_t pictures = value.ReadByte();
	if (pictures < CUSTOM_VEHICLE_SPRITE) {
		// 10 and 11 both mean picture 5. A ship has four, so 8 gives 4 and is refused, and the
		// engine keeps its earlier sprite_index.
		pictures /= 2;
		if (pictures >= BUILT_IN_PICTURES[e.type]) {
			return grfmsg(2, "%s: There are no built-in pictures %d, ignoring", HANDLERS[e.type], pictures);
		}
	} else if (pictures == 0xFF && e.type != VEH_TRAIN) {
		// Only trains keep 0xFF as a number of its own.
		pictures = CUSTOM_VEHICLE_SPRITE;
	}
	(e.*RECORD).sprite_index = pictures;
}

template <auto RECORD>
void SetRunningCostPrice(Engine &e, ByteReader &value)
{
	// Starts from the present price, so that is what gets written back if the conversion leaves
	// the variable alone.
	Price price = static_cast<Price>((e.*RECORD).running_cost_price);
	ConvertKZOBasePrice(value.ReadDWord(), HANDLERS[e.type], &price);
	(e.*RECORD).running_cost_price = price;
}

// Takes the byte directly as a cargo number, without the file's translation. A cargo that does not
// exist or is not in _cargo_mask becomes INVALID_CARGO; giving that value on purpose brings no
// message.
void SetDefaultCargo(Engine &e, ByteReader &value)
{
	const CargoID cargo = value.ReadByte();
	// The range has to be tested first, as HasBit must not be asked for a bit beyond the mask.
	const bool exists = cargo < NUM_CARGO && HasBit(_cargo_mask, cargo);
	e.info.cargo_type = exists ? cargo : INVALID_CARGO;
	if (!exists && cargo != INVALID_CARGO) {
		grfmsg(2, "%s: Invalid cargo type %d, using first refittable", HANDLERS[e.type], cargo);
	}
}

// The mark in _gted tells a mask of 0 that the file gave from a mask that it never gave.
void SetRefitMask(Engine &e, ByteReader &value)
{
	e.info.refit_mask = value.ReadDWord();
	_gted[e.index].refit_mask_valid = true;
}

// CLASSES picks the field, so that the allowed and the refused classes share this code. Either of
// them counts as refit information, like the mask itself.
template <uint16_t TempEngineGRFData::*CLASSES>
void SetCargoClasses(Engine &e, ByteReader &value)
{
	_gted[e.index].*CLASSES = value.ReadWord();
	_gted[e.index].refit_mask_valid = true;
}
constexpr auto SetAllowedClasses = SetCargoClasses<&TempEngineGRFData::cargo_allowed>;
constexpr auto SetRefusedClasses = SetCargoClasses<&TempEngineGRFData::cargo_disallowed>;

void SetExtraFlags(Engine &e, ByteReader &value)
{
	e.info.extra_flags = static_cast<EngineExtraFlags>(value.ReadByte());
	// This is only ever switched on here, since one engine with the flag is enough, whatever the
	// engines after it say.
	if ((e.info.extra_flags & EF_USES_2CC) != 0) _loaded_newgrf_features.uses_2cc = true;
}

void SetListOrder(Engine &e, ByteReader &value) { AlterVehicleListOrder(e.index, value.ReadExtendedByte()); }

/* Trains. */

constexpr uint32_t RAIL = LettersToNumber("RAIL");
constexpr uint32_t ELECTRIC_RAIL = LettersToNumber("ELRL");

// Relies on the order of EngineClass: EC_ELECTRIC and everything behind it gets electric rail.
constexpr uint32_t GetUsualRail(EngineClass engine_class) { return engine_class >= EC_ELECTRIC ? ELECTRIC_RAIL : RAIL; }

// The file's own list of labels comes first, and numbers beyond it fall back to the built-in
// three. Without a list, 0 is plain or electric rail, 1 is MONO and 2 is MGLV; with a list of two
// labels, 2 still is MGLV. Only the label is noted, in _gted.
void SetRailType(Engine &e, ByteReader &value)
{
	// The first entry depends on the engine class known so far; SetEngineClass corrects the label
	// if the class changes later.
	const uint32_t built_in[] = {GetUsualRail(e.rail.engine_class), LettersToNumber("MONO"), LettersToNumber("MGLV")};
	const std::vector<uint32_t> &table = _cur_grffile->railtype_list;
	const uint8_t type = value.ReadByte();
	if (type < table.size()) {
		_gted[e.index].railtype_label = table[type];
	} else if (type < std::size(built_in)) {
		_gted[e.index].railtype_label = built_in[type];
	} else {
		grfmsg(1, "RailVehicleChangeInfo: Invalid track type %d specified, ignoring", type);
	}
}

void SetTrainSpeed(Engine &e, ByteReader &value)
{
	constexpr uint16_t NO_LIMIT = 0xFFFF;
	const uint16_t speed = value.ReadWord();
	// The engine has 0 for a train without a limit, the file 0xFFFF.
	e.rail.max_speed = speed == NO_LIMIT ? 0 : speed;
}

// Power decides between engine and wagon. 0 makes a wagon even of a train with two heads; any
// other value turns only a wagon into a single head, so a second head set before remains.
void SetPower(Engine &e, ByteReader &value)
{
	e.rail.power = value.ReadWord();
	if (e.rail.power == 0) {
		e.rail.rail_kind = RAILVEH_WAGON;
	} else if (e.rail.rail_kind == RAILVEH_WAGON) {
		e.rail.rail_kind = RAILVEH_SINGLEHEAD;
	}
}

// Switching the second head off goes back to the kind that follows from the power. The order of
// the two properties matters: power 0 after a second head gives a wagon, but a second head after
// power 0 stays.
void SetSecondHead(Engine &e, ByteReader &value)
{
	const RailVehicleKind without = e.rail.power == 0 ? RAILVEH_WAGON : RAILVEH_SINGLEHEAD;
	e.rail.rail_kind = value.ReadByte() != 0 ? RAILVEH_MULTIHEAD : without;
}

// The weight comes in two bytes under separate numbers. This one replaces the low byte and keeps
// the high one.
void SetWeight(Engine &e, ByteReader &value) { SB(e.rail.weight, 0, 8, value.ReadByte()); }

void SetHighWeight(Engine &e, ByteReader &value)
{
	constexpr uint8_t HIGHEST = 4;
	const uint8_t high = value.ReadByte();
	// 4 with a low byte of 16 makes 1040 tons. 5 would mean at least 1280 and is refused, which
	// leaves the earlier high byte in place.
	if (high <= HIGHEST) {
		SB(e.rail.weight, 8, 8, high);
	} else {
		grfmsg(2, "RailVehicleChangeInfo: Nonsensical weight of %d tons, ignoring", high << 8);
	}
}

void SetEngineClass(Engine &e, ByteReader &value)
{
	static constexpr uint8_t ENDS[] = {8, 40, 50, 56, 66}; ///< the first number behind each class
	// Finds the first end above the number, and its index is the class: 7 gives 0, 8 gives 1, 65
	// gives 4. From 66 on there is none, and class and rail stay as they are.
	const auto end = std::ranges::upper_bound(ENDS, value.ReadByte());
	if (end == std::end(ENDS)) return;
	e.rail.engine_class = static_cast<EngineClass>(end - ENDS);

	uint32_t &rail = _gted[e.index].railtype_label;
	const bool on_usual_rail = rail == RAIL || rail == ELECTRIC_RAIL;
	// Lets the rail follow the class, whichever of 0x05 and 0x19 comes first. Labels other than
	// the two usual ones stay, and so does the choice of a file with its own list.
	if (_cur_grffile->railtype_list.empty() && on_usual_rail) rail = GetUsualRail(e.rail.engine_class);
}

// With a row of its own the property counts as known, though its value changes nothing.
void IgnoreAIRank(Engine &, ByteReader &)
{
	grfmsg(2, "RailVehicleChangeInfo: Property 0x18 'AI rank' not used by scripts, ignored.");
}

// 0x20 has a length but no handler, so the property is known and its size is clear, but nothing is
// stored.
constexpr Property<Engine> RAIL_ROWS[] = {
	{0x05, BYTE, SetRailType},
	{0x08, BYTE, FIELD(rail.ai_flag)},
	{0x09, WORD, SetTrainSpeed},
	{0x0B, WORD, SetPower},
	{0x0D, BYTE, FIELD(rail.running_cost)},
	{0x0E, DWORD, SetRunningCostPrice<&Engine::rail>},
	{0x12, BYTE, SetPictures<&Engine::rail>},
	{0x13, BYTE, SetSecondHead},
	{0x14, BYTE, FIELD(rail.capacity)},
	{0x15, BYTE, SetDefaultCargo},
	{0x16, BYTE, SetWeight},
	{0x17, BYTE, FIELD(rail.cost_factor)},
	{0x18, BYTE, IgnoreAIRank},
	{0x19, BYTE, SetEngineClass},
	{0x1A, EXTENDED_BYTE, SetListOrder},
	{0x1B, WORD, FIELD(rail.wagon_power)},
	{0x1C, BYTE, FIELD(info.refit_cost)},
	{0x1D, DWORD, SetRefitMask},
	{0x1E, BYTE, FIELD(addon.callback_mask)},
	{0x1F, BYTE, FIELD(rail.tractive_effort)},
	{0x20, BYTE},
	{0x21, BYTE, FIELD(rail.length_reduction)},
	{0x22, BYTE, FIELD(rail.smoke_effect)},
	{0x23, BYTE, FIELD(rail.wagon_weight)},
	{0x24, BYTE, SetHighWeight},
	{0x25, BYTE, FIELD(rail.user_bits)},
	{0x26, BYTE, FIELD(info.early_retirement)},
	{0x27, BYTE, SetExtraFlags},
	{0x28, WORD, SetAllowedClasses},
	{0x29, WORD, SetRefusedClasses},
	{0x2A, DWORD, SetLongIntroDate},
};

/* Road vehicles. */

constexpr Property<Engine> ROAD_ROWS[] = {
	{0x08, BYTE, FIELD(road.max_speed)},
	{0x09, BYTE, FIELD(road.running_cost)},
	{0x0A, DWORD, SetRunningCostPrice<&Engine::road>},
	{0x0E, BYTE, SetPictures<&Engine::road>},
	{0x0F, BYTE, FIELD(road.capacity)},
	{0x10, BYTE, SetDefaultCargo},
	{0x11, BYTE, FIELD(road.cost_factor)},
	{0x12, BYTE, FIELD(road.sound_effect)},
	{0x13, BYTE, FIELD(road.power)},
	{0x14, BYTE, FIELD(road.weight)},
	{0x15, BYTE, [](Engine &e, ByteReader &value) { _gted[e.index].road_max_speed = value.ReadByte(); }},
	{0x16, DWORD, SetRefitMask},
	{0x17, BYTE, FIELD(addon.callback_mask)},
	{0x18, BYTE, FIELD(road.tractive_effort)},
	{0x19, BYTE, FIELD(road.air_drag)},
	{0x1A, BYTE, FIELD(info.refit_cost)},
	{0x1B, BYTE, FIELD(info.early_retirement)},
	{0x1C, BYTE, SetExtraFlags},
	{0x1D, WORD, SetAllowedClasses},
	{0x1E, WORD, SetRefusedClasses},
	{0x1F, DWORD, SetLongIntroDate},
	{0x20, EXTENDED_BYTE, SetListOrder},
};

/* Ships. */

constexpr Property<Engine> SHIP_ROWS[] = {
	{0x08, BYTE, SetPictures<&Engine::ship>},
	{0x09, BYTE, FIELD(ship.refittable)},
	{0x0A, BYTE, FIELD(ship.cost_factor)},
	{0x0B, BYTE, FIELD(ship.max_speed)},
	{0x0C, BYTE, SetDefaultCargo},
	{0x0D, WORD, FIELD(ship.capacity)},
	{0x0F, BYTE, FIELD(ship.running_cost)},
	{0x10, BYTE, FIELD(ship.sound_effect)},
	{0x11, DWORD, SetRefitMask},
	{0x12, BYTE, FIELD(addon.callback_mask)},
	{0x13, BYTE, FIELD(info.refit_cost)},
	{0x14, BYTE},
	{0x15, BYTE},
	{0x16, BYTE, FIELD(info.early_retirement)},
	{0x17, BYTE, SetExtraFlags},
	{0x18, WORD, SetAllowedClasses},
	{0x19, WORD, SetRefusedClasses},
	{0x1A, DWORD, SetLongIntroDate},
	{0x1B, EXTENDED_BYTE, SetListOrder},
};

/* Aircraft. */

void SetFixedWing(Engine &e, ByteReader &value)
{
	// Any other value than 0 adds the flag and keeps the rest, such as PLANE_LARGE. 0 replaces the
	// whole kind, so flags set before are lost.
	e.air.plane_kind = value.ReadByte() != 0 ? e.air.plane_kind | PLANE_FIXED_WING : PLANE_HELICOPTER;
}

// Changes only its own flag. For a large plane it does not matter whether 0x09 comes before or
// after, as long as that one is not 0.
void SetLarge(Engine &e, ByteReader &value)
{
	const PlaneKind others = e.air.plane_kind & ~PLANE_LARGE;
	e.air.plane_kind = value.ReadByte() != 0 ? others | PLANE_LARGE : others;
}

/** Files count in steps of 12.8. */
unsigned ReadAirSpeed(ByteReader &value) { return value.ReadByte() * 128 / 10; }

// Speed and acceleration both go through ReadAirSpeed, which rounds down: 10 gives 128, and 3
// gives 38.
constexpr Property<Engine> AIRCRAFT_ROWS[] = {
	{0x08, BYTE, SetPictures<&Engine::air>},
	{0x09, BYTE, SetFixedWing},
	{0x0A, BYTE, SetLarge},
	{0x0B, BYTE, FIELD(air.cost_factor)},
	{0x0C, BYTE, [](Engine &e, ByteReader &value) { e.air.max_speed = ReadAirSpeed(value); }},
	{0x0D, BYTE, [](Engine &e, ByteReader &value) { e.air.acceleration = ReadAirSpeed(value); }},
	{0x0E, BYTE, FIELD(air.running_cost)},
	{0x0F, WORD, FIELD(air.passenger_capacity)},
	{0x11, BYTE, FIELD(air.mail_capacity)},
	{0x12, BYTE, FIELD(air.sound_effect)},
	{0x13, DWORD, SetRefitMask},
	{0x14, BYTE, FIELD(addon.callback_mask)},
	{0x15, BYTE, FIELD(info.refit_cost)},
	{0x16, BYTE, FIELD(info.early_retirement)},
	{0x17, BYTE, SetExtraFlags},
	{0x18, WORD, SetAllowedClasses},
	{0x19, WORD, SetRefusedClasses},
	{0x1A, DWORD, SetLongIntroDate},
	{0x1B, EXTENDED_BYTE, SetListOrder},
};

/** By the rows of the type, and by those of all vehicles. */
template <size_t N>
ChangeInfoResult ChangeVehicles(VehicleType type, const Property<Engine> (&rows)[N], const PropertyRun &run)
{
	// Shared by both tables, so that an id leads to the same engine in either.
	const auto find = [type](unsigned id) -> Engine * {
		if (_skip_sprites == SKIP_REST_OF_FILE) return nullptr; // there are too many already
		return GetNewEngine(_cur_grffile, type, static_cast<uint16_t>(id));
	};
	const ChangeInfoResult result = run.Apply(rows, find);
	// Property 0x06 of a ship, for instance, is not in SHIP_ROWS, so the run is applied again with
	// the common rows. Any other result, success or failure, is final.
	return result != CIR_UNDEFINED_PROPERTY ? result : run.Apply(COMMON_ROWS, find);
}

} // namespace

// Type and table have to match, because the rows write to the part of Engine that belongs to that
// type.
ChangeInfoResult RailVehicleChangeInfo(const PropertyRun &run) { return ChangeVehicles(VEH_TRAIN, RAIL_ROWS, run); }
ChangeInfoResult RoadVehicleChangeInfo(const PropertyRun &run) { return ChangeVehicles(VEH_ROAD, ROAD_ROWS, run); }
ChangeInfoResult ShipVehicleChangeInfo(const PropertyRun &run) { return ChangeVehicles(VEH_SHIP, SHIP_ROWS, run); }
ChangeInfoResult AircraftVehicleChangeInfo(const PropertyRun &run)
{
	return ChangeVehicles(VEH_AIRCRAFT, AIRCRAFT_ROWS, run);
}
