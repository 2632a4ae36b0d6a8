/**
 * What follows from the parts of a train: who leads them, how long they are, what they weigh and how strong they pull.
 *
 * Invariant: only the first part of a chain knows what belongs to the whole, so that a part that becomes one later
 * starts from nothing, on every machine.
 */
#include <algorithm>

#include "cargo/cargotype.h"
#include "catalogue/texts/newgrf.h"
#include "command/gamelog.h"
#include "newgrf/vehicles.h"
#include "rail/rail.h"
#include "rail/rail_map.h"
#include "settings/game_settings.h"
#include "vehicle/engine.h"
#include "vehicle/train/train.h"
#include "vehicle/vehicle_cmd.h"
#include "window/window_func.h"

namespace {

const RailEngineInfo &GetRailInfo(EngineID engine) { return Engine::Get(engine)->rail; }

/** Without wires such models run on plain rails, and what runs then does so for ever. */
bool NeedsWires(const RailEngineInfo &rail)
{
	return rail.railtype == RAILTYPE_ELECTRIC || (rail.railtype == RAILTYPE_RAIL && rail.engine_class == EC_ELECTRIC);
}

/** Which engine is ahead of each part, and how it looks there; add-ons ask for it, so it is known before all else. */
void FindLeadEngines(Train *front)
{
	EngineID lead = front->IsFrontEngine() ? front->engine : INVALID_ENGINE;
	for (Train *u = front; u != nullptr; u = u->Next()) {
		u->lead_engine_type = u == front ? INVALID_ENGINE : lead;
		if (u->IsEngine()) lead = u->engine;
		u->override_group = GetWagonOverrideSpriteSet(u->engine, u->cargo_type, u->lead_engine_type);
		const RailEngineInfo &rail = GetRailInfo(u->engine);
		u->rail_type = rail.railtype;
		if (_settings_game.vehicle.disable_elrails && NeedsWires(rail)) u->rail_flags |= TF_ELECTRIC_ON_NORMAL_RAIL;
		u->user_data = rail.user_bits;
		u->grf_cache_valid = 0;
	}
}

void AskForUserData(Train *front)
{
	for (Train *u = front; u != nullptr; u = u->Next()) {
		u->user_data = GetVehicleProperty(u, PROP_TRAIN_USER_DATA, u->user_data);
		front->grf_cache_valid = u->grf_cache_valid = 0;
	}
}

bool IsDrivenByLeadEngine(const Train *u, const Train *front)
{
	return GetRailInfo(front->engine).wagon_power > 0 && Engine::Get(u->engine)->IsWagon() && UsesWagonOverride(u) &&
		   (u->visual_effect & VE_NO_WAGON_POWER) == 0;
}

void AddRailTypes(Train *u, Train *front)
{
	if (GetRailInfo(u->engine).power > 0) {
		front->compat_rail_types |= GetRailTypeInfo(u->rail_type)->powered_types;
	}
	if ((u->rail_flags & TF_ELECTRIC_ON_NORMAL_RAIL) != 0) {
		u->rail_type = RAILTYPE_RAIL;
		SetBit(u->compat_rail_types, RAILTYPE_RAIL);
	}
}

/** The speed that a part allows; 0 when it doesn't mind. */
unsigned GetPartSpeed(const Train *u)
{
	const Engine *e = Engine::Get(u->engine);
	const bool is_limited = !e->IsWagon() || _settings_game.vehicle.wagon_speed_limits;
	if (!is_limited || UsesWagonOverride(u)) return 0;
	return GetVehicleProperty(u, PROP_TRAIN_SPEED, e->rail.max_speed);
}

uint8_t GetPartLength(const Train *u)
{
	const Engine *e = Engine::Get(u->engine);
	const unsigned reduction =
		GetVehicleCallback(CBID_VEHICLE_LENGTH, 0, 0, u->engine, u).value_or(e->rail.length_reduction);
	return FULL_PART_LENGTH - std::min<unsigned>(reduction, FULL_PART_LENGTH - 1);
}

/** An add-on wants another length for a part that stands on rails, where there is no room for it. */
void ReportChangedLength(const Train *u)
{
	const uint32_t grfid = GetEngineGRFID(u->engine);
	const GRFConfig *config = GetGRFConfig(grfid);
	if (config == nullptr) return;
	const bool is_new = GamelogGRFBugReverse(grfid, Engine::Get(u->engine)->addon.local_id);
	if (!is_new && (config->bugs & GBUG_VEH_LENGTH) != 0) return;
	ShowNewGrfVehicleError(u->engine, TXT_NEWGRF_FAULT, TXT_NEWGRF_FAULT_VEHICLE_LENGTH, GBUG_VEH_LENGTH, true);
}

void SetLength(Train *u, bool same_length)
{
	const uint8_t length = GetPartLength(u);
	if (same_length && length != u->part_length) {
		ReportChangedLength(u);
	} else {
		u->part_length = length;
	}
}

uint16_t GetCargoWeight(const Train *u)
{
	if (u->cargo_type >= NUM_CARGO) return 0;
	constexpr unsigned SIXTEENTHS = 16;
	const unsigned count = u->cargo.Count() * FreightWagonMult(u->cargo_type);
	return count * CargoSpec::Get(u->cargo_type)->weight / SIXTEENTHS;
}

/** In tonnes, with its cargo. */
uint16_t GetPartWeight(const Train *u)
{
	uint16_t weight = GetCargoWeight(u);
	if (!u->IsArticulatedPart()) weight += GetVehicleProperty(u, PROP_TRAIN_WEIGHT, GetRailInfo(u->engine).weight);
	if ((u->rail_flags & TF_POWERED_WAGON) != 0) weight += GetRailInfo(u->lead_engine_type).wagon_weight;
	return weight;
}

/** What the parts of a train pull with, and what holds them back. */
struct Strength {
	uint32_t parts = 0;
	uint32_t power = 0;
	uint32_t effort = 0; ///< tonnes, in 256ths
	uint16_t track_speed = 0;

	void Add(const Train *u, const Train *front)
	{
		this->parts++;
		const RailType rt = GetTileRailType(u->tile);
		if (rt == INVALID_RAILTYPE) return;
		if (!u->IsArticulatedPart() && HasPowerOnRail(u->rail_type, rt)) this->AddEngine(u);
		if ((u->rail_flags & TF_POWERED_WAGON) != 0 && HasPowerOnRail(front->rail_type, rt)) {
			this->power += GetRailInfo(u->lead_engine_type).wagon_power;
		}
		const uint16_t limit = GetRailTypeInfo(rt)->speed_limit;
		if (limit > 0) this->track_speed = std::min(this->track_speed, limit);
	}

private:
	void AddEngine(const Train *u)
	{
		const RailEngineInfo &rail = GetRailInfo(u->engine);
		uint32_t power = GetVehicleProperty(u, PROP_TRAIN_POWER, rail.power);
		if (power == 0) return;
		if (u->IsMultiheaded()) power /= 2;
		this->power += power;
		this->effort += GetPartWeight(u) * GetVehicleProperty(u, PROP_TRAIN_TRACTIVE_EFFORT, rail.tractive_effort);
	}
};

} // namespace

uint8_t FreightWagonMult(CargoID cargo)
{
	return cargo < NUM_CARGO && CargoSpec::Get(cargo)->is_freight ? _settings_game.vehicle.freight_trains : 1;
}

void Train::ConsistChanged(bool same_length)
{
	for (Train *u = this->Next(); u != nullptr; u = u->Next()) {
		static_cast<TrainCache &>(*u) = {.part_length = u->part_length, .visual_effect = u->visual_effect};
	}
	this->knows_power = false;
	this->parts_max_speed = 0;
	this->consist_length = 0;
	this->compat_rail_types = 0;
	FindLeadEngines(this);
	AskForUserData(this);

	uint16_t max_speed = UINT16_MAX;
	bool can_tilt = true;
	for (Train *u = this; u != nullptr; u = u->Next()) {
		u->colour_map = 0;
		u->UpdateVisualEffect(true);
		u->rail_flags &= ~TF_POWERED_WAGON;
		if (IsDrivenByLeadEngine(u, this)) u->rail_flags |= TF_POWERED_WAGON;

		if (!u->IsArticulatedPart()) {
			AddRailTypes(u, this);
			const unsigned speed = GetPartSpeed(u);
			if (speed != 0) max_speed = std::min<unsigned>(max_speed, speed);
		}
		u->cargo_capacity = GetVehicleCapacity(u);
		SetLength(u, same_length);
		this->consist_length += u->part_length;
		can_tilt = can_tilt && (Engine::Get(u->engine)->info.extra_flags & EF_RAIL_TILTS) != 0;
	}
	ForgetVariables(this); // they were asked for before all capacities were known
	this->parts_max_speed = max_speed;
	this->can_tilt = can_tilt;
	this->curve_speed_limit = this->GetCurveSpeedLimit();
	this->CargoChanged();

	if (!this->IsFrontEngine()) return;
	this->UpdateAcceleration();
	SetWindowDirty(WCL_VEHICLE_DETAILS, this->index);
}

void Train::CargoChanged()
{
	constexpr uint32_t FORCE_PER_PERCENT = 20; ///< of a tonne on a slope
	uint32_t weight = 0;
	this->knows_power = false;
	for (Train *u = this; u != nullptr; u = u->Next()) {
		const uint32_t part_weight = GetPartWeight(u);
		weight += part_weight;
		u->slope_force = part_weight * _settings_game.vehicle.train_slope_steepness * FORCE_PER_PERCENT;
	}
	this->consist_weight = weight;
	this->PowerChanged();
}

void Train::PowerChanged()
{
	Strength strength{.track_speed = this->parts_max_speed};
	this->knows_power = false;
	for (const Train *u = this; u != nullptr; u = u->Next()) strength.Add(u, this);
	this->knows_power = true;

	this->axle_resistance = 60 * strength.parts;
	this->air_drag_area = 3 * strength.parts + 20;
	this->track_max_speed = strength.track_speed;

	const uint32_t max_effort = strength.effort * 10000 >> 8;
	if (this->consist_power == strength.power && this->max_tractive_effort == max_effort) return;
	if (strength.power == 0 && this->IsFrontEngine()) this->status |= VS_STOPPED;
	this->consist_power = strength.power;
	this->max_tractive_effort = max_effort;
	SetWindowDirty(WCL_VEHICLE_DETAILS, this->index);
	SetWindowWidgetDirty(WCL_VEHICLE_VIEW, this->index, VVW_START_STOP);
}

void Train::RailtypeChanged()
{
	this->knows_power = false;
	for (Train *u = this; u != nullptr; u = u->Next()) u->UpdateVisualEffect(false);
	this->PowerChanged();
	if (this->IsFrontEngine()) this->UpdateAcceleration();
}

/** What a part shows when neither its model nor its add-on says more. */
static uint8_t GetUsualEffect(const Train *u)
{
	constexpr uint8_t CHIMNEY = 4; ///< ahead of the middle
	if (u->IsArticulatedPart() || Engine::Get(u->engine)->IsWagon()) return VE_NO_EFFECT;
	return GetRailInfo(u->engine).engine_class == EC_STEAM ? CHIMNEY : uint8_t{VE_POSITION_MIDDLE};
}

void Train::UpdateVisualEffect(bool allow_power_change)
{
	const Engine *e = Engine::Get(this->engine);
	const uint8_t own_effect = e->rail.smoke_effect != 0 ? e->rail.smoke_effect : GetUsualEffect(this);
	uint8_t effect = static_cast<uint8_t>(
		GetVehicleCallback(CBID_VEHICLE_VISUAL_EFFECT, 0, 0, this->engine, this).value_or(own_effect));

	const bool changes_power = ((effect ^ this->visual_effect) & VE_NO_WAGON_POWER) != 0;
	if (changes_power && !allow_power_change) {
		effect ^= VE_NO_WAGON_POWER;
		if (GetGRFConfig(GetEngineGRFID(this->engine)) != nullptr) {
			ShowNewGrfVehicleError(
				this->engine, TXT_NEWGRF_FAULT, TXT_NEWGRF_FAULT_WAGON_POWER, GBUG_VEH_POWERED_WAGON, false);
		}
	}
	this->visual_effect = effect;
}
