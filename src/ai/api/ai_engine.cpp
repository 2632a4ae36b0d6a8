/*
 * Answers a script's questions about engines. Each method looks its engine up through KnownEngine
 * or one of the narrower helpers built on it, and a null leads to the fallback, so the choice of
 * helper decides for which engines there is an answer. The functions at the end take an Engine
 * directly and don't check whether it is valid for the company, which lets them serve engines that
 * are only offered.
 */
#include "ai/api/ai_engine.h"

#include <algorithm>

#include "ai/api/checks.h"
#include "ai/script_convert.h"
#include "cargo/cargotype.h"
#include "catalogue/texts/common.h"
#include "rail/rail.h"
#include "road/road_type.h"
#include "settings/game_settings.h"
#include "text/strings_func.h"
#include "vehicle/engine.h"

namespace {

constexpr ScriptMember MEMBERS[] = {
	CONSTRUCTOR(AIEngine),
	METHOD(AIEngine, IsValidEngine),
	METHOD(AIEngine, IsBuildable),
	METHOD(AIEngine, GetName),
	METHOD(AIEngine, GetCargoType),
	METHOD(AIEngine, CanRefitCargo),
	METHOD(AIEngine, CanPullCargo),
	METHOD(AIEngine, GetCapacity),
	METHOD(AIEngine, GetReliability),
	METHOD(AIEngine, GetMaxSpeed),
	METHOD(AIEngine, GetPrice),
	METHOD(AIEngine, GetMaxAge),
	METHOD(AIEngine, GetRunningCost),
	METHOD(AIEngine, GetPower),
	METHOD(AIEngine, GetWeight),
	METHOD(AIEngine, GetMaxTractiveEffort),
	METHOD(AIEngine, GetDesignDate),
	METHOD(AIEngine, GetVehicleType),
	METHOD(AIEngine, IsWagon),
	METHOD(AIEngine, CanRunOnRail),
	METHOD(AIEngine, HasPowerOnRail),
	METHOD(AIEngine, GetRoadType),
	METHOD(AIEngine, GetRailType),
	METHOD(AIEngine, IsArticulated),
	METHOD(AIEngine, GetPlaneType),
};

/** An engine for vehicles of a type; null for any other one. */
const Engine *KnownEngineOf(VehicleType type, EngineID engine)
{
	const Engine *e = KnownEngine(engine);
	return e != nullptr && e->type == type ? e : nullptr;
}

// The rail data is read only after the type is known to be a train. Road vehicles, ships and
// aircraft therefore never count as without power, and pass KnownDrivenEngine.
bool HasNoPower(const Engine *e) { return e->type == VEH_TRAIN && e->rail.power == 0; }

/** An engine that moves by itself; null for wagons. */
const Engine *KnownDrivenEngine(EngineID engine)
{
	const Engine *e = KnownEngine(engine);
	return e != nullptr && !HasNoPower(e) ? e : nullptr;
}

// Narrower than KnownDrivenEngine, which also lets road vehicles, ships and aircraft through.
const Engine *KnownLocomotive(EngineID engine)
{
	const Engine *e = KnownDrivenEngine(engine);
	return e != nullptr && e->type == VEH_TRAIN ? e : nullptr;
}

} // namespace

const ApiClass AIEngine::script_class("AIEngine", MEMBERS);

bool AIEngine::IsValidEngine(EngineID engine) { return KnownEngine(engine) != nullptr; }
bool AIEngine::IsBuildable(EngineID engine) { return CanBuyEngine(engine); }

std::optional<std::string> AIEngine::GetName(EngineID engine)
{
	const Engine *e = KnownEngine(engine);
	// The name is wrapped in an optional so that both branches can become the same type.
	return e != nullptr ? std::optional(GetNameOfEngine(e)) : std::nullopt;
}

AIVehicle::VehicleType AIEngine::GetVehicleType(EngineID engine)
{
	const Engine *e = KnownEngine(engine);
	// The number is passed on as it is, so the VT_ constants must keep the same values as the
	// game's own vehicle types.
	return e != nullptr ? static_cast<AIVehicle::VehicleType>(e->type) : AIVehicle::VT_INVALID;
}

Date AIEngine::GetDesignDate(EngineID engine)
{
	const Engine *e = KnownEngine(engine);
	return e != nullptr ? e->intro_date : -1;
}

/* ---- Cargo ---- */

CargoID AIEngine::GetCargoType(EngineID engine)
{
	const Engine *e = KnownEngine(engine);
	return e != nullptr ? GetMainCargo(e) : INVALID_CARGO;
}

int32_t AIEngine::GetCapacity(EngineID engine)
{
	const Engine *e = KnownEngine(engine);
	return e != nullptr ? GetUsualCapacity(e) : -1;
}

bool AIEngine::CanRefitCargo(EngineID engine, CargoID cargo)
{
	// The cargo must be known before HasBit uses its number as a position in the mask;
	// INVALID_CARGO, 255, would lie far outside.
	return IsValidEngine(engine) && KnownCargo(cargo) != nullptr &&
		   HasBit(GetUnionOfArticulatedRefitMasks(engine, true), cargo);
}

bool AIEngine::CanPullCargo(EngineID engine, CargoID cargo)
{
	constexpr uint8_t FOR_PASSENGERS = 1;
	const Engine *e = KnownEngineOf(VEH_TRAIN, engine);
	if (e == nullptr || KnownCargo(cargo) == nullptr) return false;
	// Only an ai_flag of 1 limits the engine, to cargos of the passenger class. With any other
	// value it may pull every valid cargo.
	return e->rail.ai_flag != FOR_PASSENGERS || IsCargoInClass(cargo, CC_PASSENGERS);
}

/* ---- What it does, and costs ---- */

int32_t AIEngine::GetMaxSpeed(EngineID engine)
{
	const Engine *e = KnownEngine(engine);
	return e != nullptr ? GetTopSpeed(e) : -1;
}

int32_t AIEngine::GetReliability(EngineID engine)
{
	const Engine *e = KnownDrivenEngine(engine);
	// Reliability is a fraction of 65536. Multiplying by 101 and not by 100 lets the greatest
	// value reach 100 although the shift rounds down: 65535 * 101 >> 16 is 100, where 100 would
	// give 99. Half, 32768, gives 50.
	return e != nullptr ? e->reliability * 101 >> 16 : -1;
}

int32_t AIEngine::GetMaxAge(EngineID engine)
{
	const Engine *e = KnownDrivenEngine(engine);
	return e != nullptr ? e->GetLifeLengthInDays() : -1;
}

Money AIEngine::GetPrice(EngineID engine)
{
	const Engine *e = KnownEngine(engine);
	return e != nullptr ? e->GetCost() : Money(-1);
}

Money AIEngine::GetRunningCost(EngineID engine)
{
	const Engine *e = KnownEngine(engine);
	return e != nullptr ? e->GetRunningCost() : Money(-1);
}

/* ---- Trains ---- */

bool AIEngine::IsWagon(EngineID engine)
{
	const Engine *e = KnownEngine(engine);
	// A null from KnownDrivenEngine wouldn't do as an answer here, since it stands for unknown
	// engines as well as for wagons.
	return e != nullptr && HasNoPower(e);
}

int32_t AIEngine::GetPower(EngineID engine)
{
	// Wagons get -1 and not 0, because KnownLocomotive leaves them out. GetWeight uses
	// KnownEngineOf instead, as wagons have a weight too.
	const Engine *e = KnownLocomotive(engine);
	return e != nullptr ? static_cast<int32_t>(e->GetPower()) : -1;
}

int32_t AIEngine::GetWeight(EngineID engine)
{
	const Engine *e = KnownEngineOf(VEH_TRAIN, engine);
	return e != nullptr ? static_cast<int32_t>(e->GetDisplayWeight()) : -1;
}

int32_t AIEngine::GetMaxTractiveEffort(EngineID engine)
{
	const Engine *e = KnownLocomotive(engine);
	return e != nullptr ? static_cast<int32_t>(e->GetDisplayMaxTractiveEffort()) : -1;
}

int32_t AIEngine::GetRailType(EngineID engine)
{
	const Engine *e = KnownEngineOf(VEH_TRAIN, engine);
	return e != nullptr ? e->rail.railtype : INVALID_RAILTYPE;
}

bool AIEngine::CanRunOnRail(EngineID engine, int32_t track_rail_type)
{
	// CanUseRailType has to accept the script's number before it is cast to a RailType and
	// compared. Rails that the company can't use give false, even if the engine would fit them.
	const Engine *e = KnownEngineOf(VEH_TRAIN, engine);
	return e != nullptr && CanUseRailType(track_rail_type) &&
		   IsCompatibleRail(e->rail.railtype, static_cast<RailType>(track_rail_type));
}

bool AIEngine::HasPowerOnRail(EngineID engine, int32_t track_rail_type)
{
	const Engine *e = KnownEngineOf(VEH_TRAIN, engine);
	// The leading :: calls the game's function for two rail types. Without it the name would mean
	// this method itself.
	return e != nullptr && CanUseRailType(track_rail_type) &&
		   ::HasPowerOnRail(e->rail.railtype, static_cast<RailType>(track_rail_type));
}

/* ---- Road vehicles and aircraft ---- */

int32_t AIEngine::GetRoadType(EngineID engine)
{
	const Engine *e = KnownEngineOf(VEH_ROAD, engine);
	if (e == nullptr) return -1;
	return e->IsTram() ? ROADTYPE_TRAM : ROADTYPE_ROAD;
}

bool AIEngine::IsArticulated(EngineID engine)
{
	const Engine *e = KnownEngine(engine);
	// Ships and aircraft are ruled out by type, before any parts are counted.
	return e != nullptr && (e->type == VEH_TRAIN || e->type == VEH_ROAD) && CountArticulatedParts(engine, true) != 0;
}

int32_t AIEngine::GetPlaneType(EngineID engine)
{
	const Engine *e = KnownEngineOf(VEH_AIRCRAFT, engine);
	return e != nullptr ? e->air.plane_kind : -1;
}

/* ---- Any engine ---- */

std::string GetNameOfEngine(const Engine *e) { return GetString(TXT_COMMON_NAME_OF_ENGINE, {e->index}); }

CargoID GetMainCargo(const Engine *e)
{
	// The amounts are indexed by cargo number, so the distance from the start of the array is the
	// cargo: 40 of cargo 0 and 60 of cargo 5 give 5. Of equal amounts the lowest number wins. If
	// the greatest amount is 0, nothing is carried at all.
	const CargoArray capacities = GetCapacityOfArticulatedParts(e->index);
	const uint32_t *most = std::ranges::max_element(capacities.amount);
	return *most > 0 ? static_cast<CargoID>(most - capacities.amount) : INVALID_CARGO;
}

int32_t GetUsualCapacity(const Engine *e)
{
	// Ships and aircraft give their default capacity. For trains and road vehicles the articulated
	// parts count too, and the result is the amount of the lowest cargo number that has any.
	// Different cargos aren't added up: 40 of cargo 0 and 60 of cargo 5 give 40.
	if (e->type != VEH_TRAIN && e->type != VEH_ROAD) return static_cast<int32_t>(e->GetDisplayDefaultCapacity());
	const CargoArray capacities = GetCapacityOfArticulatedParts(e->index);
	const uint32_t *first = std::ranges::find_if(capacities.amount, [](uint32_t amount) { return amount > 0; });
	return first != std::end(capacities.amount) ? static_cast<int32_t>(*first) : -1;
}

int32_t GetTopSpeed(const Engine *e)
{
	// Aircraft speeds are divided by the plane_speed setting: at 4, an aircraft listed with 952 is
	// reported with 238. All other vehicles are divided by 1 and keep their speed.
	const unsigned share = e->type == VEH_AIRCRAFT ? _settings_game.vehicle.plane_speed : 1;
	return static_cast<int32_t>(e->GetDisplayMaxSpeed() / share);
}
