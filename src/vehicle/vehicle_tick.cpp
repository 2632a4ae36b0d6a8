/**
 * The vehicles' clock: what they do in each tick and year.
 *
 * Invariant: a day's work is spread over its ticks; a vehicle's turn comes in the tick that its number leaves as the
 * remainder by the length of a day.
 */
#include "vehicle/vehicle_tick.h"

#include <algorithm>

#include "base/date_func.h"
#include "cargo/loading.h"
#include "catalogue/texts/error.h"
#include "catalogue/texts/news.h"
#include "command/acting.h"
#include "command/command_func.h"
#include "command/news.h"
#include "command/outside.h"
#include "command/script_event.h"
#include "company/company_base.h"
#include "company/company_func.h"
#include "newgrf/vehicles.h"
#include "settings/client_settings.h"
#include "settings/game_mode.h"
#include "station/station.h"
#include "text/strings_func.h"
#include "vehicle/air/aircraft.h"
#include "vehicle/effectvehicle.h"
#include "vehicle/road/roadveh.h"
#include "vehicle/train/train.h"
#include "vehicle/vehicle_cmd.h"
#include "vehicle/vehicle_stop.h"
#include "window/window_func.h"

uint8_t _age_cargo_skip_counter = 1;
std::vector<VehicleToAutoreplace> _vehicles_to_autoreplace;
static bool _are_vehicles_running = false; ///< else players give commands

void StopAllVehicles()
{
	for (Vehicle *v : Vehicle::Iterate()) {
		v->status |= VS_STOPPED;
		v->MarkDirty();
		SetWindowWidgetDirty(WCL_VEHICLE_VIEW, v->index, VVW_START_STOP);
		SetWindowDirty(WCL_VEHICLE_DEPOT, v->tile);
	}
}

void VehicleEnteredDepotThisTick(Vehicle *v)
{
	SetRestartAfterAutoreplace(v, !v->IsStopped());
	v->status |= VS_STOPPED;
}

void SetRestartAfterAutoreplace(const Vehicle *v, bool restart)
{
	const auto queued = std::find_if(_vehicles_to_autoreplace.begin(), _vehicles_to_autoreplace.end(),
		[v](const VehicleToAutoreplace &entry) { return entry.vehicle == v->index; });
	if (queued != _vehicles_to_autoreplace.end()) {
		queued->restart = restart;
	} else {
		_vehicles_to_autoreplace.push_back({v->index, restart});
	}
}

void GoOnBetweenTicks(Vehicle *v)
{
	if (_are_vehicles_running) return;
	for (const VehicleToAutoreplace &entry : _vehicles_to_autoreplace) {
		if (entry.vehicle == v->index && entry.restart) v->status &= ~VS_STOPPED;
	}
	_vehicles_to_autoreplace.clear();
}

/** Every 32 days an add-on may change how its vehicle looks. */
static void AskAddonForNewLooks(Vehicle *v)
{
	constexpr uint16_t TRIGGER_RANDOM_PICTURES = 1;
	constexpr uint16_t FIND_COLOURS_AGAIN = 2;
	const uint16_t answer = GetVehicleCallback(CBID_VEHICLE_32DAY, 0, 0, v->engine, v).value_or(0);
	if ((answer & TRIGGER_RANDOM_PICTURES) != 0) TriggerVehicle(v, VEHICLE_TRIGGER_CALLBACK_32);
	if ((answer & FIND_COLOURS_AGAIN) != 0) v->colour_map = 0;
}

static void RunVehicleDayProcs()
{
	if (_game_mode != GM_NORMAL) return;
	for (size_t i = _date_fract; i < Vehicle::GetPoolSize(); i += DAY_TICKS) {
		Vehicle *v = Vehicle::GetIfValid(i);
		if (v == nullptr) continue;
		/* Smoke and disasters have no engine that could be asked. */
		if (v->type < VEH_COMPANY_END && v->day_counter % 32 == 0) AskAddonForNewLooks(v);
		v->OnNewDay();
	}
}

/** Wagons, shadows and the rear parts of road vehicles are silent. */
static bool MakesMotionSounds(const Vehicle *v)
{
	switch (v->type) {
		case VEH_TRAIN: return !Train::From(v)->IsWagon();
		case VEH_ROAD: return v->subtype == RVST_FRONT;
		case VEH_AIRCRAFT: return v->subtype == AIR_HELICOPTER;
		default: return true;
	}
}

static void PlayMotionSounds(Vehicle *v)
{
	v->motion_counter += v->speed;
	if (GB(v->motion_counter, 0, 8) < v->speed) PlayVehicleSound(v, VSE_RUNNING);
	if (v->tick_counter % 16 == 0) PlayVehicleSound(v, v->speed > 0 ? VSE_RUNNING_16 : VSE_STOPPED_16);
}

/** Behind the front of a train, parts only count their ticks. */
static bool IsBehindFront(const Vehicle *v)
{
	return v->type == VEH_TRAIN && (v->subtype & (TS_FRONT | TS_FREE_WAGON)) == 0;
}

/** Smoke and wagons are most of all vehicles and have least to do, so they come first and get no more than that. */
static void TickVehicle(Vehicle *v, bool cargo_ages)
{
	if (EffectVehicle *effect = EffectVehicle::From(v)) {
		effect->Tick();
		return;
	}
	if (IsBehindFront(v)) {
		v->tick_counter++;
	} else if (!v->Tick() || v->type >= VEH_COMPANY_END) {
		return;
	}
	if (cargo_ages) v->cargo.AgeCargo();
	if (MakesMotionSounds(v)) PlayMotionSounds(v);
}

static void TickAllVehicles()
{
	const bool cargo_ages = _age_cargo_skip_counter == 0;
	for (size_t i = 0; i < Vehicle::GetPoolSize(); i++) {
		if (Vehicle *v = Vehicle::Get(i)) TickVehicle(v, cargo_ages);
	}
}

/** Tells the owner why a vehicle stays as it is, unless there is nothing to tell. */
static void ReportFailedReplacement(VehicleID vehicle, const CommandCost &result)
{
	StringID reason = result.GetErrorMessage();
	if (reason == TXT_ERROR_NOTHING_TO_REPLACE || reason == INVALID_STRING_ID) return;
	if (reason == TXT_ERROR_NOT_ENOUGH_CASH) reason = TXT_ERROR_REPLACE_MONEY_LIMIT;

	const bool speaks_for_itself = reason == TXT_ERROR_TRAIN_TOO_LONG_AFTER_REPLACING;
	result.SetTextParameters();
	InjectDParam(2);
	SetDParam(0, vehicle);
	SetDParam(1, reason);
	AddVehicleNewsItem(speaks_for_itself ? reason : TXT_NEWS_ADVICE_REPLACE_FAILED, NEWS_SUB_ADVICE, vehicle);
}

static void Autoreplace(const VehicleToAutoreplace &entry)
{
	Vehicle *v = Vehicle::GetIfValid(entry.vehicle);
	if (v == nullptr) return;
	const ActAs owner(v->owner);
	if (entry.restart) v->status &= ~VS_STOPPED;

	/* The vehicle may be gone after that. */
	const int x = v->x_pos;
	const int y = v->y_pos;
	const int z = v->z_pos;

	/* While this is out of the way, the company can't spend what it wants to keep. */
	const Money reserve = Company::Get(v->owner)->settings.engine_renew_money;
	SubtractMoneyFromCompany(CommandCost(EXPENSES_NEW_VEHICLES, reserve));
	const CommandCost result = DoCommand(0, OneVehicle{entry.vehicle}, DCF_EXECUTE, CMD_AUTOREPLACE_VEHICLE);
	SubtractMoneyFromCompany(CommandCost(EXPENSES_NEW_VEHICLES, -reserve));

	if (_current_company != _local_company) return;
	if (result.Succeeded()) {
		ShowCostOrIncomeAnimation(x, y, z, result.GetCost());
	} else {
		ReportFailedReplacement(entry.vehicle, result);
	}
}

void CallVehicleTicks()
{
	constexpr uint8_t CARGO_AGING_TICKS = 185;
	_are_vehicles_running = true;
	_age_cargo_skip_counter = _age_cargo_skip_counter == 0 ? CARGO_AGING_TICKS - 1 : _age_cargo_skip_counter - 1;

	RunVehicleDayProcs();
	for (Station *st : Station::Iterate()) {
		if (!st->loading_vehicles.empty()) LoadUnloadStation(st);
	}
	TickAllVehicles();
	for (size_t i = 0; i < _vehicles_to_autoreplace.size(); i++) {
		const VehicleToAutoreplace entry = _vehicles_to_autoreplace[i]; // the list may still grow
		Autoreplace(entry);
	}
	_vehicles_to_autoreplace.clear();
	_are_vehicles_running = false;
}

static void ReportLoss(const Vehicle *v)
{
	if (_settings_client.gui.vehicle_income_warn && v->owner == _local_company) {
		SetDParam(0, v->index);
		SetDParam(1, v->GetDisplayProfitThisYear());
		AddVehicleNewsItem(TXT_NEWS_ADVICE_LOSS, NEWS_SUB_ADVICE, v->index);
	}
	SendScriptEvent(v->owner, {.type = AI_ET_VEHICLE_UNPROFITABLE, .vehicle = v->index});
}

void VehiclesYearlyLoop()
{
	constexpr Date TIME_TO_PAY_OFF = 2 * 365; ///< days that a new vehicle is given
	for (Vehicle *v : Vehicle::Iterate()) {
		if (!v->IsPrimaryVehicle()) continue;
		if (v->age >= TIME_TO_PAY_OFF && v->profit_this_year < 0) ReportLoss(v);
		v->profit_last_year = v->profit_this_year;
		v->profit_this_year = 0;
		SetWindowDirty(WCL_VEHICLE_DETAILS, v->index);
	}
	AskAddOnsAgain();
}
