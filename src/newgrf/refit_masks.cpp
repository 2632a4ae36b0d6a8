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
#include "newgrf/file_numbers.h"
#include "newgrf/loader.h"
#include "vehicle/engine.h"

namespace {

struct Label {
	consteval Label(const char (&letters)[5]) : value(LettersToNumber(letters)) {}
	CargoLabel value;
};

constexpr Label ON_RAILS[] = {"PASS", "COAL", "MAIL", "LVST", "GOOD", "GRAI", "WHEA", "MAIZ", "WOOD", "IORE", "STEL",
	"VALU", "GOLD", "DIAM", "PAPR", "FOOD", "FRUT", "CORE", "WATR", "SUGR", "TOYS", "BATT", "SWET", "TOFF", "COLA",
	"CTCD", "BUBL", "PLST", "FZDR"};

constexpr Label ON_WATER[] = {"COAL", "MAIL", "LVST", "GOOD", "GRAI", "WHEA", "MAIZ", "WOOD", "IORE", "STEL", "VALU",
	"GOLD", "DIAM", "PAPR", "FOOD", "FRUT", "CORE", "WATR", "RUBR", "SUGR", "TOYS", "BATT", "SWET", "TOFF", "COLA",
	"CTCD", "BUBL", "PLST", "FZDR"};

constexpr Label IN_THE_AIR[] = {"PASS", "MAIL", "GOOD", "VALU", "GOLD", "DIAM", "FOOD", "FRUT", "SUGR", "TOYS", "BATT",
	"SWET", "TOFF", "COLA", "CTCD", "BUBL", "PLST", "FZDR"};

constexpr std::span<const Label> USUAL_CARGOS[VEH_COMPANY_END] = {ON_RAILS, {}, ON_WATER, IN_THE_AIR};

/** Those that the game has now. */
CargoTypes FindCargos(std::span<const Label> labels)
{
	CargoTypes cargos = 0;
	for (const Label label : labels) {
		const CargoID cargo = GetCargoIDByLabel(label.value);
		if (cargo != INVALID_CARGO) SetBit(cargos, cargo);
	}
	return cargos & _cargo_mask;
}

/** The cargos that an engine's file named, by its own numbers of them. */
CargoTypes TranslateMask(const Engine *e)
{
	const CargoTypes numbers = e->info.refit_mask;
	CargoTypes cargos = 0;
	if (e->addon.file == nullptr || e->addon.file->cargo_list.empty()) {
		for (CargoID cargo : SetBits(_cargo_mask)) {
			const uint8_t bitnum = CargoSpec::Get(cargo)->bitnum;
			if (bitnum < NUM_CARGO && HasBit(numbers, bitnum)) SetBit(cargos, cargo);
		}
		return cargos;
	}
	const std::vector<CargoLabel> &table = e->addon.file->cargo_list;
	for (uint8_t number : SetBits(numbers)) {
		const CargoID cargo = number < table.size() ? GetCargoIDByLabel(table[number]) : INVALID_CARGO;
		if (cargo != INVALID_CARGO) SetBit(cargos, cargo);
	}
	return cargos;
}

CargoTypes FindCargosInClasses(uint16_t classes)
{
	CargoTypes cargos = 0;
	for (CargoID cargo : SetBits(_cargo_mask)) {
		if (IsCargoInClass(cargo, static_cast<CargoClass>(classes))) SetBit(cargos, cargo);
	}
	return cargos;
}

/** What a file told: classes of cargos, and those that are exceptions. */
CargoTypes FindToldCargos(const Engine *e, const TempEngineGRFData &told)
{
	const CargoTypes exceptions = TranslateMask(e);
	if (told.cargo_allowed == 0) return exceptions;
	return (FindCargosInClasses(told.cargo_allowed) & ~FindCargosInClasses(told.cargo_disallowed)) ^ exceptions;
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

	for (Engine *e : Engine::Iterate()) {
		const TempEngineGRFData &told = _gted[e->index];
		if (told.refit_mask_valid) {
			SetRefitMask(e, FindToldCargos(e, told) & _cargo_mask);
		} else {
			SetRefitMask(e, CarriesUsualCargos(e) ? usual_cargos[e->type] : 0);
		}
	}
}
