/**
 * What engines can be refitted to.
 *
 * Whoever is told nothing else carries what vehicles of its type usually do; which of that there is depends on the
 * climate and the add-ons.
 */
#include <bit>
#include <span>

#include "base/bitmath_func.h"
#include "cargo/cargotype.h"
#include "newgrf/loader.h"
#include "vehicle/engine.h"

namespace {

constexpr CargoLabel ON_RAILS[] = {
	LettersToNumber("PASS"),
	LettersToNumber("COAL"),
	LettersToNumber("MAIL"),
	LettersToNumber("LVST"),
	LettersToNumber("GOOD"),
	LettersToNumber("GRAI"),
	LettersToNumber("WHEA"),
	LettersToNumber("MAIZ"),
	LettersToNumber("WOOD"),
	LettersToNumber("IORE"),
	LettersToNumber("STEL"),
	LettersToNumber("VALU"),
	LettersToNumber("GOLD"),
	LettersToNumber("DIAM"),
	LettersToNumber("PAPR"),
	LettersToNumber("FOOD"),
	LettersToNumber("FRUT"),
	LettersToNumber("CORE"),
	LettersToNumber("WATR"),
	LettersToNumber("SUGR"),
	LettersToNumber("TOYS"),
	LettersToNumber("BATT"),
	LettersToNumber("SWET"),
	LettersToNumber("TOFF"),
	LettersToNumber("COLA"),
	LettersToNumber("CTCD"),
	LettersToNumber("BUBL"),
	LettersToNumber("PLST"),
	LettersToNumber("FZDR"),
};

constexpr CargoLabel ON_WATER[] = {
	LettersToNumber("COAL"),
	LettersToNumber("MAIL"),
	LettersToNumber("LVST"),
	LettersToNumber("GOOD"),
	LettersToNumber("GRAI"),
	LettersToNumber("WHEA"),
	LettersToNumber("MAIZ"),
	LettersToNumber("WOOD"),
	LettersToNumber("IORE"),
	LettersToNumber("STEL"),
	LettersToNumber("VALU"),
	LettersToNumber("GOLD"),
	LettersToNumber("DIAM"),
	LettersToNumber("PAPR"),
	LettersToNumber("FOOD"),
	LettersToNumber("FRUT"),
	LettersToNumber("CORE"),
	LettersToNumber("WATR"),
	LettersToNumber("RUBR"),
	LettersToNumber("SUGR"),
	LettersToNumber("TOYS"),
	LettersToNumber("BATT"),
	LettersToNumber("SWET"),
	LettersToNumber("TOFF"),
	LettersToNumber("COLA"),
	LettersToNumber("CTCD"),
	LettersToNumber("BUBL"),
	LettersToNumber("PLST"),
	LettersToNumber("FZDR"),
};

constexpr CargoLabel IN_THE_AIR[] = {
	LettersToNumber("PASS"),
	LettersToNumber("MAIL"),
	LettersToNumber("GOOD"),
	LettersToNumber("VALU"),
	LettersToNumber("GOLD"),
	LettersToNumber("DIAM"),
	LettersToNumber("FOOD"),
	LettersToNumber("FRUT"),
	LettersToNumber("SUGR"),
	LettersToNumber("TOYS"),
	LettersToNumber("BATT"),
	LettersToNumber("SWET"),
	LettersToNumber("TOFF"),
	LettersToNumber("COLA"),
	LettersToNumber("CTCD"),
	LettersToNumber("BUBL"),
	LettersToNumber("PLST"),
	LettersToNumber("FZDR"),
};

constexpr std::span<const CargoLabel> USUAL_CARGOS[VEH_COMPANY_END] = {ON_RAILS, {}, ON_WATER, IN_THE_AIR};

/** Those that the game has now. */
CargoTypes FindCargos(std::span<const CargoLabel> labels)
{
	CargoTypes cargos = 0;
	for (const CargoLabel label : labels) {
		const CargoID cargo = GetCargoIDByLabel(label);
		if (cargo != INVALID_CARGO) SetBit(cargos, cargo);
	}
	return cargos & _cargo_mask;
}

/** Wagons and engines without room carry what they were built for, or nothing. */
bool CarriesUsualCargos(const Engine *e) { return e->type != VEH_TRAIN || (!e->IsWagon() && e->rail.capacity != 0); }

void SetRefitMask(Engine *e, CargoTypes cargos)
{
	e->info.refit_mask = cargos;
	if (e->info.cargo_type == INVALID_CARGO) {
		if (cargos == 0) {
			e->info.climates = CLIMATE_NONE;
		} else {
			e->info.cargo_type = std::countr_zero(cargos);
		}
	}
	if (e->type == VEH_SHIP && !e->ship.refittable) e->info.refit_mask = 0;
}

} // namespace

void FinaliseRefitMasks()
{
	CargoTypes usual_cargos[VEH_COMPANY_END];
	for (VehicleType type = VEH_TRAIN; type < VEH_COMPANY_END; ++type) {
		usual_cargos[type] = FindCargos(USUAL_CARGOS[type]);
	}

	for (Engine *e : Engine::Iterate()) SetRefitMask(e, CarriesUsualCargos(e) ? usual_cargos[e->type] : 0);
}
