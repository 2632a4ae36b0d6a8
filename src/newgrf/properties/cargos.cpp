/** Properties of cargos. They are known before any other thing is read, since many refer to them. */
#include "cargo/cargotype.h"
#include "newgrf/properties.h"

namespace {

// The new number is stored before the cargo is asked whether it is valid, and the mask follows the
// answer. A file can thus add a cargo or take one out.
void SetBitnum(CargoSpec &cargo, ByteReader &value)
{
	cargo.bitnum = value.ReadByte();
	if (cargo.IsValid()) {
		SetBit(_cargo_mask, cargo.Index());
		cargo.addon.file = _cur_grffile;
	} else {
		ClrBit(_cargo_mask, cargo.Index());
	}
}

void SetLabel(CargoSpec &cargo, ByteReader &value) { cargo.label = value.ReadLabel(); }

void SetTownEffect(CargoSpec &cargo, ByteReader &value)
{
	const uint8_t substitute = value.ReadByte();
	switch (substitute) {
		case 0x00: cargo.town_effect = TE_PASSENGERS; break;
		case 0x02: cargo.town_effect = TE_MAIL; break;
		case 0x05: cargo.town_effect = TE_GOODS; break;
		case 0x09: cargo.town_effect = TE_WATER; break;
		case 0x0B: cargo.town_effect = TE_FOOD; break;
		default:
			// An unknown value only costs the cargo its effect, and the file stays on; 0xFF asks
			// for the same without a message.
			grfmsg(1, "CargoChangeInfo: Unknown town growth substitute value %d, setting to none.", substitute);
			[[fallthrough]];
		case 0xFF: cargo.town_effect = TE_NONE; break;
	}
}

// The whole table belongs to the early stage, because FeatureChangeInfo leaves out cargos later. A
// row with GRF_STAGE_ACTIVATION would have no effect.
constexpr Property<CargoSpec, GRF_STAGE_RESERVE> ROWS[] = {
	{0x08, BYTE, SetBitnum},
	{0x09, WORD, TEXT_OF(name)},
	{0x0A, WORD, TEXT_OF(name_single)},
	{0x0B, WORD, TEXT_OF(units_volume)},
	{0x0C, WORD, TEXT_OF(quantifier)},
	{0x0D, WORD, TEXT_OF(abbreviation)},
	{0x0E, WORD, FIELD(sprite)},
	{0x0F, BYTE, FIELD(weight)},
	{0x10, BYTE, FIELD(transit_days[0])},
	{0x11, BYTE, FIELD(transit_days[1])},
	{0x12, DWORD, FIELD(initial_payment)},
	{0x13, BYTE, COLOUR_OF(rating_colour)},
	{0x14, BYTE, COLOUR_OF(legend_colour)},
	{0x15, BYTE, FIELD(is_freight)},
	{0x16, WORD, FIELD(classes)},
	{0x17, DWORD, SetLabel},
	{0x18, BYTE, SetTownEffect},
	{0x19, WORD, FIELD(town_growth_multiplier)},
	{0x1A, BYTE, FIELD(addon.callback_mask)},
};

} // namespace

ChangeInfoResult CargoChangeInfo(const PropertyRun &run)
{
	// EndID is one behind the last cargo, so a run may end exactly at NUM_CARGO. CargoSpec::Get is
	// asked only after this check.
	if (run.EndID() > NUM_CARGO) {
		grfmsg(2, "CargoChangeInfo: Cargo type %d out of range (max %zu)", run.EndID(), NUM_CARGO - 1);
		return CIR_ID_OUT_OF_RANGE;
	}
	return run.Apply(ROWS, CargoSpec::Get);
}
