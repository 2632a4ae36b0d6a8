/** Houses, industries and engines of add-ons take their places in the game, after all files were read. */
#include <algorithm>
#include <array>
#include <span>

#include "cargo/cargotype.h"
#include "catalogue/texts/cargo.h"
#include "catalogue/texts/engine.h"
#include "catalogue/texts/industry.h"
#include "industry/industrytype.h"
#include "newgrf/file_numbers.h"
#include "newgrf/industries.h"
#include "newgrf/loaded.h"
#include "newgrf/loader.h"
#include "newgrf/override.h"
#include "newgrf/properties.h"
#include "newgrf/townnames.h"
#include "newgrf/vehicles.h"
#include "rail/rail.h"
#include "town/house.h"
#include "vehicle/engine.h"

namespace {

/* Houses. */

/** The types behind a house's own, which its other tiles have; null behind the last type. */
using NextHouses = std::array<const HouseSpec *, 3>;

/** The message about a house that can't be built; null when it can. Its tiles are those of its model. */
const char *FindFault(const HouseSpec &house, const NextHouses &next, const HouseSpec &model)
{
	const BuildingFlags size = house.building_flags & BUILDING_HAS_SIZE;
	const size_t num_parts = (size & BUILDING_2X2) != 0 ? 3 : (size & (BUILDING_2X1 | BUILDING_1X2)) != 0 ? 1 : 0;
	const std::span parts(next.begin(), num_parts);
	const auto is_part = [](const HouseSpec *part) {
		return part != nullptr && part->enabled && (part->building_flags & BUILDING_HAS_SIZE) == 0;
	};
	if (!std::ranges::all_of(parts, is_part)) {
		return "FinaliseHouseArray: %s defines house %d as multitile, but no suitable tiles follow. Disabling house.";
	}
	if (std::ranges::any_of(parts, [](const HouseSpec *part) { return part->population != 0; })) {
		return "FinaliseHouseArray: %s defines multitile house %d with non-zero population on additional tiles. "
			   "Disabling house.";
	}
	if (size != (model.building_flags & BUILDING_HAS_SIZE)) {
		return "FinaliseHouseArray: %s defines house %d with different house size then it's substitute type. "
			   "Disabling house.";
	}
	const HouseZones where = house.building_availability;
	if (size == 0 && (where & HZ_ZONES) != 0 && (where & HZ_CLIMATES) != 0) {
		return "FinaliseHouseArray: %s defines house %d without a size but marked it as available. Disabling house.";
	}
	return nullptr;
}

/** Houses that can't be built are switched off; those of a file are told of. */
bool IsHouseSpecValid(HouseSpec &house, const NextHouses &next, const char *filename)
{
	const HouseSpec &model = filename != nullptr ? _house_specs[house.substitute_type] : house;
	const char *fault = FindFault(house, next, model);
	if (fault == nullptr) return true;
	if (filename != nullptr) DEBUG(grf, 1, fault, filename, house.addon.local_id);
	house.enabled = false;
	return false;
}

/** Calls visit(house, next) for all types of a table; `find` returns one by its number, or null. */
template <class Find, class Visit>
void ForEachHouse(size_t count, Find &&find, Visit &&visit)
{
	for (size_t i = 0; i < count; i++) {
		if (HouseSpec *house = find(i)) visit(*house, NextHouses{find(i + 1), find(i + 2), find(i + 3)});
	}
}

void FinaliseHouses()
{
	Year first_year = MAX_YEAR;
	for (const std::unique_ptr<GRFFile> &file : _grf_files) {
		const auto &specs = file->house_specs;
		const auto find = [&specs](size_t id) { return FindSpec(specs, id); };
		ForEachHouse(specs.size(), find, [&](HouseSpec &house, const NextHouses &next) {
			if (!IsHouseSpecValid(house, next, file->filename.c_str())) return;
			_house_mngr.SetEntitySpec(&house);
			first_year = std::min(first_year, house.min_year);
		});
	}

	const auto find = [](size_t id) { return id < NUM_HOUSES ? &_house_specs[id] : nullptr; };
	ForEachHouse(
		NUM_HOUSES, find, [](HouseSpec &house, const NextHouses &next) { IsHouseSpecValid(house, next, nullptr); });

	/* Something can be built from the start. */
	for (HouseSpec &house : _house_specs) {
		if (house.enabled && house.min_year == first_year) house.min_year = 0;
	}
}

/* Industries. */

void FinaliseIndustries()
{
	for (const std::unique_ptr<GRFFile> &file : _grf_files) {
		for (const std::unique_ptr<IndustrySpec> &industry : file->industry_specs) {
			if (industry == nullptr || !industry->enabled) continue;
			_industry_mngr.SetEntitySpec(industry.get());
			_loaded_newgrf_features.has_newindustries = true;
		}
		for (const std::unique_ptr<IndustryTileSpec> &tile : file->industry_tile_specs) {
			if (tile != nullptr) _industile_mngr.SetEntitySpec(tile.get());
		}
	}
	for (IndustrySpec &industry : _industry_specs) {
		if (!industry.enabled) {
			industry.name_text = TXT_INDUSTRY_INVALID;
		} else if (const GRFFile *file = industry.addon.file) {
			for (IndustryType &type : industry.conflicting_types) type = MapNewGRFIndustryType(type, file->grfid);
		}
	}
}

/* Engines. */

/** Built-in engines whose place an add-on took that isn't there now; nobody can buy them. */
void NameMissingEngines()
{
	for (Engine *e : Engine::Iterate()) {
		const EngineMappingEntry &entry = _engine_mngr.mapping[e->index];
		const bool is_taken =
			entry.grfid != EngineOverrideManager::INVALID_GRFID || entry.internal_id != entry.substitute_id;
		if (is_taken && e->addon.file == nullptr) e->info.name_text = TXT_ENGINE_INVALID;
	}
}

/** What could not be known before all rail types were there. */
void FinaliseEngines()
{
	constexpr int HALF_UNITS = 4; ///< in one of the late property's
	for (Engine *e : Engine::Iterate()) {
		const TempEngineGRFData &told = _gted[e->index];
		if (e->type == VEH_ROAD && told.road_max_speed != 0) e->road.max_speed = told.road_max_speed * HALF_UNITS;
		if (e->type != VEH_TRAIN) continue;
		const RailType railtype = GetRailTypeByLabel(told.railtype_label);
		if (railtype == INVALID_RAILTYPE) {
			e->info.climates = CLIMATE_NONE;
		} else {
			e->rail.railtype = railtype;
		}
	}
}

/** Empty places say so, should anybody come to see them. */
void NameEmptyCargos()
{
	for (CargoSpec &cargo : CargoSpec::array) {
		if (cargo.IsValid()) continue;
		cargo.name = cargo.name_single = cargo.units_volume = TXT_CARGO_INVALID;
		cargo.quantifier = TXT_CARGO_INVALID_QUANTITY;
		cargo.abbreviation = TXT_CARGO_INVALID_SHORT;
	}
}

} // namespace

void AfterLoadGRFs()
{
	MapWaitingTexts();
	_grf_line_to_action6_sprite_override.clear();
	NameEmptyCargos();
	FinaliseRefitMasks();
	NameMissingEngines();
	InitDepotWindowBlockSizes();
	FinaliseHouses();
	FinaliseIndustries();
	BuildIndustriesLegend();
	InitGRFTownGeneratorNames();
	CommitVehicleListOrderChanges();
	CompleteShores();
	InitRailTypes();
	FinaliseEngines();
	SetYearEngineAgingStops();
	FinalisePriceBaseMultipliers();
	_gted.clear();
	ForgetReservations();
	ForgetAnnouncedSounds();
}
