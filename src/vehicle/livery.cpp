/**
 * The colours of vehicles.
 *
 * A company can give each group of vehicles colours of its own, and add-ons can change what they become. Invariant: a
 * vehicle keeps the colour map that was found for it until something changes.
 */
#include "vehicle/livery.h"

#include "cargo/cargotype.h"
#include "catalogue/sprites.h"
#include "command/acting.h"
#include "company/company_base.h"
#include "newgrf/vehicles.h"
#include "settings/client_settings.h"
#include "vehicle/engine.h"
#include "vehicle/road/roadveh.h"
#include "vehicle/train/train.h"

/** What decides the colours when a vehicle or model carries nothing yet. */
static CargoID GetDecidingCargo(const Engine *e, const Vehicle *v)
{
	// The vehicle's present cargo wins over the model's default, so a refit can change the livery.
	// Goods stand in when neither has a cargo, which also keeps an invalid number from reaching
	// the cargo table.
	if (v != nullptr && v->cargo_type != INVALID_CARGO) return v->cargo_type;
	return e->info.cargo_type != INVALID_CARGO ? e->info.cargo_type : CARGO_GOODS;
}

static LiveryScheme GetWagonScheme(const Engine *e, EngineID parent_engine, const Vehicle *v)
{
	if (CargoSpec::Get(GetDecidingCargo(e, v))->is_freight) return LS_FREIGHT_WAGON;
	if (parent_engine == INVALID_ENGINE) return LS_PASSENGER_WAGON_STEAM;
	// Relies on the passenger wagon schemes standing in the same order as EngineClass: behind an
	// electric engine, whose class is 2, the result is the steam entry plus 2. A new class needs
	// its scheme at the matching place.
	return static_cast<LiveryScheme>(LS_PASSENGER_WAGON_STEAM + Engine::Get(parent_engine)->rail.engine_class);
}

// First settles whose model counts, then splits wagons from engines. The parent's model takes over
// for articulated parts that are no wagons and for vehicles with a wagon override; other wagons
// keep their own model and use the parent only for its engine class.
static LiveryScheme GetTrainScheme(const Engine *e, EngineID parent_engine, const Vehicle *v)
{
	if (v != nullptr && parent_engine != INVALID_ENGINE) {
		const bool belongs_to_engine = Train::From(v)->IsArticulatedPart() && !e->IsWagon();
		if (belongs_to_engine || UsesWagonOverride(v)) e = Engine::Get(parent_engine);
	}
	if (e->IsWagon()) return GetWagonScheme(e, parent_engine, v);

	const bool is_multiple_unit = (e->info.extra_flags & EF_RAIL_IS_MU) != 0;
	const EngineClass engine_class = e->rail.engine_class;
	// Only diesel and electric engines have a scheme for multiple units. With other classes the
	// flag has no effect, and the class is added to the first engine scheme, in the order of
	// EngineClass.
	if (is_multiple_unit && engine_class == EC_DIESEL) return LS_DIESEL_MULTIPLE_UNIT;
	if (is_multiple_unit && engine_class == EC_ELECTRIC) return LS_ELECTRIC_MULTIPLE_UNIT;
	return static_cast<LiveryScheme>(LS_STEAM_ENGINE + engine_class);
}

static LiveryScheme GetRoadScheme(const Engine *e, EngineID parent_engine, const Vehicle *v)
{
	// All parts of a road vehicle follow the front, in both model and cargo, so that an
	// articulated one does not mix schemes.
	if (v != nullptr && parent_engine != INVALID_ENGINE) {
		e = Engine::Get(parent_engine);
		v = v->First();
	}
	if (IsCargoInClass(GetDecidingCargo(e, v), CC_PASSENGERS)) return e->IsTram() ? LS_PASSENGER_TRAM : LS_BUS;
	return e->IsTram() ? LS_FREIGHT_TRAM : LS_TRUCK;
}

static LiveryScheme GetAircraftScheme(const Engine *e)
{
	// The kind is a set of bits, so a large plane is 1 | 2 = 3. The cast allows a case for that
	// combination, which is no enumerator of its own.
	switch (static_cast<uint8_t>(e->air.plane_kind)) {
		case PLANE_HELICOPTER: return LS_HELICOPTER;
		case PLANE_FIXED_WING: return LS_SMALL_PLANE;
		case PLANE_FIXED_WING | PLANE_LARGE: return LS_LARGE_PLANE;
		default: return LS_DEFAULT;
	}
}

static LiveryScheme GetEngineLiveryScheme(EngineID engine, EngineID parent_engine, const Vehicle *v)
{
	const Engine *e = Engine::Get(engine);
	switch (e->type) {
		case VEH_TRAIN: return GetTrainScheme(e, parent_engine, v);
		case VEH_ROAD: return GetRoadScheme(e, parent_engine, v);
		case VEH_SHIP:
			return IsCargoInClass(GetDecidingCargo(e, v), CC_PASSENGERS) ? LS_PASSENGER_SHIP : LS_FREIGHT_SHIP;
		case VEH_AIRCRAFT: return GetAircraftScheme(e);
		default: return LS_DEFAULT;
	}
}

// The default livery plays two parts: it is the fallback, and its in_use flag switches all the
// other schemes on or off. A special scheme is used only if the player's setting shows it, that
// switch is on, and the scheme is itself in use.
const Livery *GetEngineLivery(
	EngineID engine, CompanyID company, EngineID parent_engine, const Vehicle *v, LiverySetting setting)
{
	const Company *c = Company::Get(company);
	const Livery *usual = &c->liveries[LS_DEFAULT];
	const bool shown = setting == LIT_ALL || (setting == LIT_COMPANY && company == _local_company);
	if (!shown || !usual->in_use) return usual;
	const Livery *own = &c->liveries[GetEngineLiveryScheme(engine, parent_engine, v)];
	return own->in_use ? own : usual;
}

namespace {

/** What an add-on makes of the colours: a map of its own, or the first one of those for companies. */
struct AddonColours {
	PaletteID map = 0; ///< 0 for the usual one
	bool is_final = false;
};

} // namespace

static AddonColours AskAddonForColours(const Engine *e, const Vehicle *v)
{
	constexpr uint16_t NO_ANSWER = 0xC000;
	constexpr uint16_t ADD_COMPANY_COLOURS = 0x4000;
	constexpr uint16_t MAP = 0x3FFF;
	// A missing answer is treated like 0xC000, and both mean the usual map with company colours.
	// Otherwise the low 14 bits are the map and bit 14 asks for company colours on top: 0x4010
	// gives map 0x10 as a base, 0x0010 gives the same map as final.
	const uint16_t answer = GetVehicleCallback(CBID_VEHICLE_COLOUR_MAPPING, 0, 0, e->index, v).value_or(NO_ANSWER);
	if (answer == NO_ANSWER) return {};
	return {static_cast<PaletteID>(answer & MAP), (answer & ADD_COMPANY_COLOURS) == 0};
}

static PaletteID GetCompanyColourMap(const Engine *e, PaletteID base, const Livery *livery)
{
	const bool two_colours = (e->info.extra_flags & EF_USES_2CC) != 0;
	if (base == 0) base = two_colours ? SPR_MAP_TWO_COLOURS : SPR_MAP_COMPANY;
	if (livery == nullptr) return base;
	// Maps lie in a row by first colour, and those for two colours in blocks of 16 by the second.
	// Colours 3 and 5 lead to base + 3 + 5 * 16 = base + 83, or to base + 3 when the model uses
	// one colour.
	return base + livery->colour1 + (two_colours ? livery->colour2 * 16 : 0);
}

/** Finds the map, and lets the vehicle remember it. */
static PaletteID GetEngineColourMap(EngineID engine, CompanyID company, EngineID parent_engine, Vehicle *v)
{
	// Zero means that nothing has been found yet, so a remembered map skips both the add-on and
	// the livery.
	if (v != nullptr && v->colour_map != 0) return v->colour_map;

	const Engine *e = Engine::Get(engine);
	const AddonColours addon = AskAddonForColours(e, v);
	PaletteID map = addon.map;
	if (!addon.is_final) {
		// Without a valid company there is no livery to look up. The plain base is returned and
		// not stored in the vehicle.
		if (!Company::IsValidID(company)) return GetCompanyColourMap(e, addon.map, nullptr);
		const LiverySetting setting = static_cast<LiverySetting>(_settings_client.gui.liveries);
		map = GetCompanyColourMap(e, addon.map, GetEngineLivery(engine, company, parent_engine, v, setting));
	}
	if (v != nullptr) v->colour_map = map;
	return map;
}

PaletteID GetEnginePalette(EngineID engine, CompanyID company)
{
	if (!Engine::IsValidID(engine)) return 0; // news may tell of one that went with its add-on
	// Without a vehicle there is nowhere to store the map, so it is found anew at each call.
	return GetEngineColourMap(engine, company, INVALID_ENGINE, nullptr);
}

PaletteID GetVehiclePalette(const Vehicle *v)
{
	// Stays invalid for ships and aircraft, whose schemes do not depend on a leading engine.
	EngineID parent_engine = INVALID_ENGINE;
	if (const Train *t = Train::From(v)) parent_engine = t->lead_engine_type;
	if (const RoadVehicle *rv = RoadVehicle::From(v)) parent_engine = rv->first_engine;
	/* Its own record remembers the answer. */
	return GetEngineColourMap(v->engine, v->owner, parent_engine, Vehicle::Get(v->index));
}

void ResetVehicleColourMap()
{
	// Has to run after a change to whatever the maps were found from, or vehicles keep their old
	// colours. Each map is found again when it is next asked for.
	for (Vehicle *v : Vehicle::Iterate()) v->colour_map = 0;
}
