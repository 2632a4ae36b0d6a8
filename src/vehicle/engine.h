/**
 * Engines: what can be bought, from when on, by whom, and how reliable it is.
 *
 * An engine's number is its place in the engine mapping, built-in ones first. Invariant: the pool holds exactly one
 * engine for each entry of the mapping, in its order.
 */
#pragma once

#include <array>
#include <set>
#include <string>
#include <utility>
#include <vector>

#include "base/money.h"
#include "base/pool.h"
#include "gfx/sprite_type.h"
#include "grid/owner_type.h"
#include "newgrf/addon_type.h"
#include "vehicle/engine_type.h"
#include "vehicle/vehicle_type.h"

struct Engine;
struct Vehicle;

using EnginePool = Pool<Engine, EngineID, 64, 64000>;
extern EnginePool _engine_pool;

/** Looks that a wagon has behind certain engines. */
struct WagonOverride {
	std::vector<EngineID> train_id; ///< the engines
	CargoID cargo = INVALID_CARGO;
	const SpriteGroup *group = nullptr;
};

struct Engine : EnginePool::PoolItem<&_engine_pool> {
	std::string name; ///< given by a player; empty for the model's own
	Date intro_date = 0;
	uint32_t age = 0;               ///< months since the introduction
	uint16_t reliability = 0;       ///< now; 0xFFFF is 100 percent, as for all below
	uint16_t reliability_decay = 0; ///< what a vehicle loses in a day
	uint16_t reliability_start = 0;
	uint16_t reliability_max = 0;
	uint16_t reliability_final = 0;
	uint16_t phase1_months = 0; ///< while it gets better
	uint16_t phase2_months = 0; ///< at its best
	uint16_t phase3_months = 0; ///< while it gets worse
	EngineFlags flags = ENGINE_NONE;
	uint8_t preview_rank = 0;     ///< which company in order of performance gets the next offer; 255: no more offers
	uint8_t preview_wait = 0;     ///< days for which the offer stands
	CompanyMask available_to = 0; ///< who may build it
	uint8_t sprite_index = 0;     ///< built-in pictures
	VehicleType type = VEH_INVALID;

	EngineInfo info;
	/* Only the record of the engine's own type means something. */
	RailEngineInfo rail;
	RoadEngineInfo road;
	ShipEngineInfo ship;
	AircraftEngineInfo air;

	/** Built-in engines are counted by type; groups are by cargo, then CT_DEFAULT and CT_PURCHASE. */
	FromAddon<NUM_CARGO + 2> addon;
	std::vector<WagonOverride> overrides;
	uint16_t sort_position = 0; ///< in lists

	Engine() = default;
	/** A built-in engine, or an empty one that an add-on will fill. */
	Engine(VehicleType type, uint16_t local_id);

	bool CanCarryCargo() const;
	/** Whether a company can buy it: everybody can, or it is the one that tries it out. */
	bool IsOfferedTo(CompanyID company) const
	{
		return (this->flags & ENGINE_AVAILABLE) != 0 || (this->available_to >> company & 1) != 0;
	}
	bool IsWagon() const { return this->type == VEH_TRAIN && this->rail.rail_kind == RAILVEH_WAGON; }
	bool IsTram() const { return this->type == VEH_ROAD && (this->info.extra_flags & EF_ROAD_TRAM) != 0; }
	bool IsAeroplane() const { return this->type == VEH_AIRCRAFT && (this->air.plane_kind & PLANE_FIXED_WING) != 0; }

	Money GetCost() const;
	Money GetRunningCost() const; ///< of a year
	unsigned GetDisplayMaxSpeed() const;
	unsigned GetPower() const;                                                   ///< trains only, as the next two
	unsigned GetDisplayWeight() const;                                           ///< tonnes
	unsigned GetDisplayMaxTractiveEffort() const;                                ///< kilonewtons
	unsigned GetDisplayDefaultCapacity(uint16_t *mail_capacity = nullptr) const; ///< before any refit
	Date GetLifeLengthInDays() const;
};

/** Which engine a number stands for. */
struct EngineMappingEntry {
	uint32_t grfid = 0; ///< the add-on; INVALID_GRFID for built-in engines
	uint16_t internal_id = 0;
	VehicleType type = VEH_INVALID;
	uint8_t substitute_id = 0; ///< the built-in engine that it starts as
};

/** Which engine stands for which number of which add-on. */
struct EngineOverrideManager {
	static constexpr unsigned NUM_DEFAULT_ENGINES = 256;
	static constexpr uint32_t INVALID_GRFID = 0xFFFFFFFF;

	std::vector<EngineMappingEntry> mapping; ///< by EngineID; saved

	/** Only the built-in engines. */
	void ResetToDefaultMapping();
	/** Finds all numbers again; after `mapping` has changed as a whole. */
	void UpdateIndex();
	void Add(const EngineMappingEntry &entry);
	/** An engine that nobody reserved belongs to an add-on from now on. */
	void Reserve(EngineID engine, uint32_t grfid);
	/** The first engine with this number in its file, or INVALID_ENGINE. */
	EngineID GetID(VehicleType type, uint16_t local_id, uint32_t grfid) const;

private:
	std::set<std::pair<uint64_t, EngineID>> index; ///< the mapping, by all that GetID is told
};

extern EngineOverrideManager _engine_mngr;

extern const uint8_t _engine_counts[VEH_COMPANY_END];  ///< built-in engines of each type
extern const uint8_t _engine_offsets[VEH_COMPANY_END]; ///< the first one's number
extern const EngineInfo _orig_engine_info[EngineOverrideManager::NUM_DEFAULT_ENGINES];
extern const RailEngineInfo _orig_rail_vehicle_info[];
extern const RoadEngineInfo _orig_road_vehicle_info[];
extern const ShipEngineInfo _orig_ship_vehicle_info[];
extern const AircraftEngineInfo _orig_aircraft_vehicle_info[];

/** From this year on engines neither age nor change. */
extern Year _year_engine_aging_stops;

/** Engine::available_to when nobody is left out. */
constexpr CompanyMask EVERY_COMPANY = 0xFFFF;

/** Makes the engines that the mapping names. */
void SetupEngines();
void SetYearEngineAgingStops();
/** Starts all engines afresh for today. */
void StartupEngines();
void StartupOneEngine(Engine *e, Date aging_date);
/** Finds out how reliable an engine is at its age, and takes it from sale when its time is over. */
void CalcEngineReliability(Engine *e);
void EnginesDailyLoop();
void EnginesMonthlyLoop();
/** Counts again how many vehicles of each engine companies and groups have. */
void SetCachedEngineCounts();

bool IsEngineBuildable(EngineID engine, VehicleType type, CompanyID company);
bool IsEngineRefittable(EngineID engine);
/** What kind of vehicle it is, for news and offers. */
StringID GetEngineCategoryName(EngineID engine);

/** Parts that an engine brings along: only trains and road vehicles of add-ons have them. */
unsigned CountArticulatedParts(EngineID engine, bool purchase_window);
/** The capacity for each cargo of an engine with all its parts. */
CargoArray GetCapacityOfArticulatedParts(EngineID engine);
/** What some part (all parts) can be refitted to; with `include_initial` also what they carry when new. */
void GetArticulatedRefitMasks(
	EngineID engine, bool include_initial, CargoTypes *union_mask, CargoTypes *intersection_mask);
CargoTypes GetUnionOfArticulatedRefitMasks(EngineID engine, bool include_initial);
CargoTypes GetIntersectionOfArticulatedRefitMasks(EngineID engine, bool include_initial);
bool IsArticulatedVehicleRefittable(EngineID engine);

/** The colour map in which a company's vehicles of an engine are drawn. */
PaletteID GetEnginePalette(EngineID engine, CompanyID company);
