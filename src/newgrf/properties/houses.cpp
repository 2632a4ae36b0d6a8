/** Properties of houses. Each begins as a copy of a built-in one. */
#include <cstdlib>

#include "base/date_type.h"
#include "cargo/cargotype.h"
#include "newgrf/houses.h"
#include "newgrf/override.h"
#include "newgrf/properties.h"
#include "town/house.h"

namespace {

constexpr unsigned THIRD = 2; ///< the cargo that differs between houses

/** Nobody accepts what the game doesn't have. */
void AcceptThirdCargo(HouseSpec &house, CargoID cargo, int eighths)
{
	house.accepts_cargo[THIRD] = cargo;
	// The cargo is noted even if it isn't valid; only its acceptance becomes 0.
	house.cargo_acceptance[THIRD] = static_cast<uint8_t>(CargoSpec::Get(cargo)->IsValid() ? eighths : 0);
}

// Must come before the house's other properties, which are passed over until it exists. When it
// comes again, the house begins anew and loses what was set before.
void DefineHouse(uint16_t id, ByteReader &value)
{
	constexpr uint8_t NO_SUCH_HOUSE = 0xFF;
	constexpr Year FIRST_YEAR = 1930;
	const uint8_t substitute = value.ReadByte();
	if (id > MAX_LOCAL_ID) return;
	if (substitute == NO_SUCH_HOUSE) {
		// Here the number means a built-in house, which is switched off; nothing is defined.
		if (id < NEW_HOUSE_OFFSET) HouseSpec::Get(id)->enabled = false;
		return;
	}
	if (substitute >= NEW_HOUSE_OFFSET) {
		return grfmsg(2, "TownHouseChangeInfo: Attempt to use new house %u as substitute house for %u. Ignoring.",
			substitute, id);
	}

	HouseSpec &house = DefineSpec(_cur_grffile->house_specs, id, *HouseSpec::Get(substitute));
	// The model may have been switched off by a file, and the copy would take that over.
	house.enabled = true;
	house.substitute_type = substitute;
	// A model from before 1930 is moved up to it; the file's own years can still change that
	// afterwards.
	house.min_year = std::max(house.min_year, FIRST_YEAR);
	constexpr uint8_t COLOURS[] = {4, 8, 12, 6};
	std::ranges::copy(COLOURS, house.random_colour);
	// The copied cargo may not be valid in this game, so its acceptance is checked again.
	AcceptThirdCargo(house, house.accepts_cargo[THIRD], house.cargo_acceptance[THIRD]);
	_loaded_newgrf_features.has_newhouses = true;
}

void OverrideHouse(HouseSpec &house, ByteReader &value)
{
	const uint8_t overridden = value.ReadByte();
	if (overridden < NEW_HOUSE_OFFSET) {
		// The cast loses nothing, since DefineHouse leaves out numbers above MAX_LOCAL_ID.
		_house_mngr.Add(static_cast<uint8_t>(house.addon.local_id), _cur_grffile->grfid, overridden);
	} else {
		grfmsg(2, "TownHouseChangeInfo: Attempt to override new house %u with house id %u. Ignoring.", overridden,
			house.addon.local_id);
	}
}

void SetYears(HouseSpec &house, ByteReader &value)
{
	constexpr uint8_t LAST = 150; ///< what is higher has no end
	for (Year *year : {&house.min_year, &house.max_year}) {
		// The first byte is for min_year, the second for max_year. 150 still counts from the base
		// year, 151 gives MAX_YEAR.
		const uint8_t since_base_year = value.ReadByte();
		*year = since_base_year <= LAST ? ORIGINAL_BASE_YEAR + since_base_year : MAX_YEAR;
	}
}

/** Goods, or food when the number is negative. */
void SetThirdCargo(HouseSpec &house, ByteReader &value)
{
	// Read with a sign: 0xFC is -4, which means food with an acceptance of 4.
	const int eighths = static_cast<int8_t>(value.ReadByte());
	AcceptThirdCargo(house, eighths >= 0 ? CARGO_GOODS : CARGO_FOOD, std::abs(eighths));
}

void SetCargos(HouseSpec &house, ByteReader &value)
{
	constexpr uint32_t AS_BEFORE = 0xFFFFFFFF;
	const uint32_t cargos = value.ReadDWord();
	if (cargos == AS_BEFORE) return;
	for (unsigned i = 0; i < HOUSE_NUM_CARGOS; i++) {
		// The lowest byte is for the first cargo. The file's numbers go through its own
		// translation, so they need not be the game's.
		const CargoID cargo = GetCargoTranslation(GB(cargos, i * 8, 8), _cur_grffile);
		if (cargo == INVALID_CARGO) {
			// The old cargo stays in its place, but is no longer accepted.
			house.cargo_acceptance[i] = 0;
		} else {
			house.accepts_cargo[i] = cargo;
		}
	}
}

void SetColours(HouseSpec &house, ByteReader &value)
{
	for (uint8_t &colour : house.random_colour) colour = value.ReadByte();
}

void SetAnimationFrames(HouseSpec &house, ByteReader &value)
{
	const uint8_t frames = value.ReadByte();
	// 0x85 gives last frame 5 with a loop.
	house.addon.animation.last_frame = GB(frames, 0, 7);
	house.addon.animation.loops = HasBit(frames, 7);
}

void SetClass(HouseSpec &house, ByteReader &value)
{
	// The number is the file's own, so the file's id goes with it.
	house.class_id = AllocateHouseClassID(value.ReadByte(), _cur_grffile->grfid);
}

// Adds bits 8 to 15 and keeps the lower ones. Property 0x14 assigns the whole mask, so it has to
// come first in the file, or it clears these bits.
void AddHighCallbacks(HouseSpec &house, ByteReader &value) { house.addon.callback_mask |= value.ReadByte() << 8; }

// DefineHouse gets a number and needs no house yet; the other functions need one. Years can be set
// by 0x0A or, in full, by 0x21 and 0x22, and the last in the file wins. Animation speed 2 is the
// lowest allowed, which makes a frame last at least 4 ticks.
constexpr Property<HouseSpec> ROWS[] = {
	{0x08, BYTE, DefineHouse},
	{0x09, BYTE, FIELD(building_flags)},
	{0x0A, WORD, SetYears},
	{0x0B, BYTE, FIELD(population)},
	{0x0C, BYTE, FIELD(mail_generation)},
	{0x0D, BYTE, FIELD(cargo_acceptance[0])},
	{0x0E, BYTE, FIELD(cargo_acceptance[1])},
	{0x0F, BYTE, SetThirdCargo},
	{0x10, WORD, FIELD(remove_rating_decrease)},
	{0x11, BYTE, FIELD(removal_cost)},
	{0x12, WORD, TEXT_OF(building_name)},
	{0x13, WORD, FIELD(building_availability)},
	{0x14, BYTE, FIELD(addon.callback_mask)},
	{0x15, BYTE, OverrideHouse},
	{0x16, BYTE, FIELD(processing_time)},
	{0x17, DWORD, SetColours},
	{0x18, BYTE, FIELD(probability)},
	{0x19, BYTE, FIELD(extra_flags)},
	{0x1A, BYTE, SetAnimationFrames},
	{0x1B, BYTE, SetAnimationSpeed<HouseSpec, 2>},
	{0x1C, BYTE, SetClass},
	{0x1D, BYTE, AddHighCallbacks},
	{0x1E, DWORD, SetCargos},
	{0x1F, BYTE, FIELD(minimum_life)},
	{0x20, LIST_OF<1>},
	{0x21, WORD, FIELD(min_year)},
	{0x22, WORD, FIELD(max_year)},
};

} // namespace

ChangeInfoResult TownHouseChangeInfo(const PropertyRun &run)
{
	if (run.Exceeds(NUM_HOUSES, "TownHouseChangeInfo: Too many houses loaded (%u), max (%u). Ignoring.")) {
		return CIR_ID_OUT_OF_RANGE;
	}
	// Null for a house that wasn't defined: its values are passed over, and the file stays on.
	return run.Apply(ROWS, [](unsigned id) { return FindSpec(_cur_grffile->house_specs, id); });
}
