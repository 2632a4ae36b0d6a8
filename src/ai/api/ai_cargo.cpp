/*
 * Tells scripts the properties of cargo types and what a delivery earns. Each question first goes
 * through KnownCargo; where that gives null, the answer is false, null, TE_NONE or -1.
 */
#include "ai/api/ai_cargo.h"

#include <algorithm>

#include "ai/api/checks.h"
#include "ai/script_convert.h"
#include "cargo/cargopacket.h"
#include "cargo/cargopayment.h"

namespace {

constexpr ScriptMember MEMBERS[] = {
	CONSTRUCTOR(AICargo),
	CONSTANT(AICargo, CC_PASSENGERS),
	CONSTANT(AICargo, CC_MAIL),
	CONSTANT(AICargo, CC_EXPRESS),
	CONSTANT(AICargo, CC_ARMOURED),
	CONSTANT(AICargo, CC_BULK),
	CONSTANT(AICargo, CC_PIECE_GOODS),
	CONSTANT(AICargo, CC_LIQUID),
	CONSTANT(AICargo, CC_REFRIGERATED),
	CONSTANT(AICargo, CC_HAZARDOUS),
	CONSTANT(AICargo, CC_COVERED),
	CONSTANT(AICargo, TE_NONE),
	CONSTANT(AICargo, TE_PASSENGERS),
	CONSTANT(AICargo, TE_MAIL),
	CONSTANT(AICargo, TE_GOODS),
	CONSTANT(AICargo, TE_WATER),
	CONSTANT(AICargo, TE_FOOD),
	METHOD(AICargo, IsValidCargo),
	METHOD(AICargo, GetCargoLabel),
	METHOD(AICargo, IsFreight),
	METHOD(AICargo, HasCargoClass),
	METHOD(AICargo, GetTownEffect),
	METHOD(AICargo, GetCargoIncome),
};

} // namespace

const ApiClass AICargo::script_class("AICargo", MEMBERS);

bool AICargo::IsValidCargo(CargoID cargo_type) { return KnownCargo(cargo_type) != nullptr; }

std::optional<std::string> AICargo::GetCargoLabel(CargoID cargo_type)
{
	const CargoSpec *cargo = KnownCargo(cargo_type);
	if (cargo == nullptr) return std::nullopt;
	std::string label;
	// The label packs four characters into 32 bits, the first in the highest byte: 0x50415353
	// becomes "PASS".
	for (int shift = 24; shift >= 0; shift -= 8) label += static_cast<char>(cargo->label >> shift);
	return label;
}

bool AICargo::IsFreight(CargoID cargo_type)
{
	const CargoSpec *cargo = KnownCargo(cargo_type);
	return cargo != nullptr && cargo->is_freight;
}

bool AICargo::HasCargoClass(CargoID cargo_type, int32_t cargo_class)
{
	const CargoSpec *cargo = KnownCargo(cargo_type);
	// `cargo_class` is a set of bits, and one in common is enough: CC_MAIL | CC_EXPRESS fits a
	// cargo of either class.
	return cargo != nullptr && (cargo->classes & cargo_class) != 0;
}

// TE_NONE stands both for a cargo without an effect and for one that isn't valid; IsValidCargo
// tells them apart.
AICargo::TownEffect AICargo::GetTownEffect(CargoID cargo_type)
{
	const CargoSpec *cargo = KnownCargo(cargo_type);
	return cargo != nullptr ? static_cast<TownEffect>(cargo->town_effect) : TE_NONE;
}

Money AICargo::GetCargoIncome(CargoID cargo_type, uint32_t distance, uint32_t days_in_transit)
{
	if (!IsValidCargo(cargo_type)) return -1;
	/* A packet's cargo ages every two and a half days. */
	const uint64_t transit = std::min<uint64_t>(uint64_t{days_in_transit} * 2 / 5, CargoPacket::MAX_DAYS_IN_TRANSIT);
	// This is the income for one unit of cargo. 10 days in transit count as 10 * 2 / 5 = 4 steps
	// of age. The limit has to be applied before the cast: 640 days make 256 steps, which would
	// wrap to 0 in 8 bits and pay as if delivered at once.
	return GetTransportedGoodsIncome(1, distance, static_cast<uint8_t>(transit), cargo_type);
}
