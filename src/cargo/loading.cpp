/**
 * Vehicles in stations unload and load a little at each step.
 *
 * A part of a vehicle first unloads, and loads only in later steps. Invariant: a vehicle's countdown is at least 1, and
 * it may leave only after a step that moved nothing.
 */
#include "cargo/loading.h"

#include <algorithm>
#include <array>

#include "base/date_func.h"
#include "base/math_func.h"
#include "cargo/cargopayment.h"
#include "cargo/cargotype.h"
#include "cargo/floating_texts.h"
#include "command/acting.h"
#include "grid/tile_map.h"
#include "industry/industry.h"
#include "industry/industrytype.h"
#include "newgrf/industries.h"
#include "newgrf/station_spec.h"
#include "newgrf/vehicles.h"
#include "settings/client_settings.h"
#include "settings/game_mode.h"
#include "settings/game_settings.h"
#include "station/station.h"
#include "station/station_map.h"
#include "vehicle/air/aircraft.h"
#include "vehicle/engine.h"
#include "vehicle/train/train.h"
#include "vehicle/vehicle_stop.h"
#include "vehicle/vehiclelist.h"
#include "window/window_func.h"

/** What is left of each waiting cargo for the vehicles that came later; below 0 when more is wanted than there is. */
using CargoLeft = std::array<int, NUM_CARGO>;

void PrepareUnload(Vehicle *front)
{
	front->state_flags &= ~VSF_LOADING_FINISHED;
	front->load_unload_ticks = 1;

	if ((front->current_order.GetUnloadType() & OUF_NO_UNLOAD) == 0) {
		for (Vehicle *v = front; v != nullptr; v = v->Next()) {
			if (v->cargo_capacity > 0 && !v->cargo.Empty()) v->state_flags |= VSF_CARGO_UNLOADING;
		}
	}

	if (front->cargo_payment != nullptr) front->cargo_payment->Destroy();
	front->cargo_payment = CargoPayment::Create(front);
}

static int GetFreeCapacity(const Vehicle *v) { return v->cargo_capacity - static_cast<int>(v->cargo.Count()); }

/** A vehicle that waits for a full load keeps later ones from taking what it still needs. */
static void ReserveForFullLoad(const Vehicle *front, CargoLeft &cargo_left)
{
	if (!_settings_game.order.improved_load || (front->current_order.GetLoadType() & OLF_FULL_LOAD) == 0) return;
	for (const Vehicle *v = front; v != nullptr; v = v->Next()) {
		if (GetFreeCapacity(v) > 0) cargo_left[v->cargo_type] -= GetFreeCapacity(v);
	}
}

/** How much a part moves in a step of gradual loading. */
static unsigned GetLoadAmount(const Vehicle *v)
{
	unsigned amount = Engine::Get(v->engine)->info.load_amount;
	const bool is_hold = v->type == VEH_AIRCRAFT && !Aircraft::From(v)->IsNormalAircraft();
	if (is_hold) amount = (amount + 3) / 4;

	if (_settings_game.order.gradual_loading) {
		const uint16_t answer = GetVehicleCallback(CBID_VEHICLE_LOAD_AMOUNT, 0, 0, v->engine, v).value_or(0);
		if (answer != 0) amount = answer;
	}
	return std::max(amount, 1u); // with nothing at a time it would never leave
}

/** As ratings see it. */
static uint8_t GetSpeedForRating(const Vehicle *front)
{
	int speed = front->max_speed;
	switch (front->type) {
		case VEH_TRAIN: speed = Train::From(front)->parts_max_speed; break;
		case VEH_ROAD: speed /= 2; break;
		case VEH_AIRCRAFT: speed = speed * 10 / 128; break;
		default: break;
	}
	return static_cast<uint8_t>(std::min(speed, 0xFF));
}

namespace {

/** One step of a vehicle. */
class LoadingStep {
public:
	LoadingStep(Vehicle *front, CargoLeft &cargo_left)
		: front(front), st(Station::Get(front->last_station)), cargo_left(cargo_left)
	{
	}

	void Run();

private:
	void UnloadPart(Vehicle *v);
	void LoadPart(Vehicle *v);
	void TakeCargo(Vehicle *v, GoodsEntry *ge, unsigned amount);
	bool IsSatisfied() const;
	int64_t GetTimeToNextStep() const;
	void ShowLoadingIndicator() const;
	void DrawChanges() const;

	Vehicle *front;
	Station *st;
	CargoLeft &cargo_left;
	OrderUnloadFlags unload_type = front->current_order.GetUnloadType();
	OrderLoadFlags load_type = front->current_order.GetLoadType();
	bool is_gradual = _settings_game.order.gradual_loading && CargoPacket::CanAllocateItem(); // which splits packets

	unsigned units_moved = 0;
	bool has_unloaded = false;
	bool has_loaded = false;
	bool is_emptied = true;  ///< nothing to unload is left, and nothing was loaded
	CargoTypes full = 0;     ///< cargos of full parts
	CargoTypes not_full = 0; ///< cargos of parts with room
	bool vehicle_changed = false;
	bool station_changed = false;
};

} // namespace

void LoadingStep::UnloadPart(Vehicle *v)
{
	GoodsEntry *ge = &this->st->goods[v->cargo_type];
	const unsigned before = v->cargo.Count();
	const unsigned amount = this->is_gradual ? std::min(before, GetLoadAmount(v)) : before;

	if (this->front->cargo_payment == nullptr) this->front->cargo_payment = CargoPayment::Create(this->front);
	CargoPayment *payment = this->front->cargo_payment;
	payment->ct = v->cargo_type;

	this->has_unloaded = true;
	bool is_more_left = false;
	const bool is_delivered = ge->IsAccepted() && (this->unload_type & OUF_TRANSFER) == 0;
	if (is_delivered) {
		is_more_left = v->cargo.MoveTo<StationCargoList>(nullptr, amount, MOVE_DELIVER, payment, this->st->index);
		this->vehicle_changed = true;
	}

	/* What came from this station can't be delivered here, but left here. */
	const bool must_unload = (this->unload_type & (OUF_UNLOAD | OUF_TRANSFER)) != 0;
	if (must_unload && v->cargo.Count() == before) {
		const MoveToAction action = (this->unload_type & OUF_TRANSFER) != 0 ? MOVE_TRANSFER : MOVE_UNLOAD;
		is_more_left = v->cargo.MoveTo(&ge->cargo, amount, action, payment);
		ge->flags |= GOODS_SUPPLIED;
		this->vehicle_changed = this->station_changed = true;
	} else if (!is_delivered) {
		v->state_flags &= ~VSF_CARGO_UNLOADING;
		return;
	}

	this->st->time_since_unload = 0;
	this->units_moved += amount;
	/* An order to unload leaves nothing on board, also not what a delivery kept. */
	if (must_unload ? !v->cargo.Empty() : this->is_gradual && is_more_left) {
		this->is_emptied = false;
	} else {
		v->state_flags &= ~VSF_CARGO_UNLOADING;
	}
}

void LoadingStep::TakeCargo(Vehicle *v, GoodsEntry *ge, unsigned amount)
{
	if (v->cargo.Empty()) TriggerVehicle(v, VEHICLE_TRIGGER_NEW_CARGO);
	const unsigned before = v->cargo.Count();
	ge->cargo.MoveTo(&v->cargo, amount, MOVE_LOAD, nullptr, this->st->sign_tile);
	if (v->cargo.Count() == before) return; // too large a packet, and no room for a part of it

	this->st->time_since_load = 0;
	this->st->last_vehicle_type = v->type;
	StationAnimationTrigger(this->st, this->st->sign_tile, STAT_ANIM_CARGO_TAKEN, v->cargo_type);

	this->units_moved += amount;
	this->has_loaded = true;
	this->is_emptied = false;
	this->vehicle_changed = this->station_changed = true;
}

void LoadingStep::LoadPart(Vehicle *v)
{
	GoodsEntry *ge = &this->st->goods[v->cargo_type];
	ge->last_speed = GetSpeedForRating(this->front);
	ge->last_age = static_cast<uint8_t>(Clamp(_cur_year - this->front->build_year, 0, 0xFF));
	ge->days_since_pickup = 0;

	int amount = std::min(GetFreeCapacity(v), static_cast<int>(ge->cargo.Count()));
	if (amount > 0) {
		if (this->is_gradual) amount = std::min(amount, static_cast<int>(GetLoadAmount(v)));
		if (_settings_game.order.improved_load) {
			int &left = this->cargo_left[v->cargo_type];
			if (left <= 0) {
				SetBit(this->not_full, v->cargo_type);
				return;
			}
			amount = std::min(amount, left);
			left -= amount;
		}
		this->TakeCargo(v, ge, amount);
	}
	SetBit(GetFreeCapacity(v) > 0 ? this->not_full : this->full, v->cargo_type);
}

/** Whether the order lets a vehicle go that found nothing more to move. */
bool LoadingStep::IsSatisfied() const
{
	if ((this->load_type & OLF_FULL_LOAD) == 0) return true;
	if (this->load_type != OLF_FULL_LOAD_ANY) return this->not_full == 0;

	/* Mail alone is no reason for a passenger plane to fly. */
	const bool is_passenger_plane =
		this->front->type == VEH_AIRCRAFT && IsCargoInClass(this->front->cargo_type, CC_PASSENGERS);
	if (is_passenger_plane && GetFreeCapacity(this->front) > 0) return false;
	return this->not_full == 0 || (this->full & ~this->not_full) != 0;
}

int64_t LoadingStep::GetTimeToNextStep() const
{
	constexpr int TICKS_BETWEEN_LOOKS = 20;
	static constexpr int gradual_loading_wait_time[VEH_COMPANY_END] = {40, 20, 10, 20};

	int64_t time = TICKS_BETWEEN_LOOKS;
	if (this->has_loaded || this->has_unloaded) {
		time = this->is_gradual ? gradual_loading_wait_time[this->front->type] : this->units_moved;
	}

	/* What stands beside the platform takes longer. */
	if (this->front->type == VEH_TRAIN) {
		const int platform_length = this->st->GetPlatformLength(this->front->tile) * TILE_SIZE;
		const int overhang = Train::From(this->front)->consist_length - platform_length;
		if (overhang > 0) time = 2 * time + overhang * (2 * time) / 8;
	}
	return std::max<int64_t>(time, 1);
}

void LoadingStep::ShowLoadingIndicator() const
{
	if (_game_mode == GM_MENU) return;
	const bool is_others = this->front->owner != _local_company && _local_company != COMPANY_SPECTATOR;
	if (_settings_client.gui.loading_indicators <= (is_others ? 1 : 0)) return;

	StringID text;
	const uint8_t percent = CalcPercentVehicleFilled(this->front, &text);
	if (this->front->fill_text_effect == INVALID_TEXT_EFFECT_ID) {
		this->front->fill_text_effect = ShowFillingPercent(
			this->front->x_pos, this->front->y_pos, this->front->z_pos + PERCENT_ABOVE_VEHICLE, percent, text);
	} else {
		UpdateFillingPercent(this->front->fill_text_effect, percent, text);
	}
}

void LoadingStep::DrawChanges() const
{
	if (this->vehicle_changed) {
		SetWindowClassesDirty(GetWindowClassForVehicleType(this->front->type));
		SetWindowDirty(WCL_VEHICLE_DETAILS, this->front->index);
		this->front->MarkDirty();
	}
	if (this->station_changed) {
		this->st->MarkTilesDirty(true);
		SetWindowDirty(WCL_STATION_VIEW, this->st->index);
	}
}

void LoadingStep::Run()
{
	this->front->speed = 0;
	for (Vehicle *v = this->front; v != nullptr; v = v->Next()) {
		if (v->cargo_capacity == 0) continue;
		if ((v->state_flags & VSF_CARGO_UNLOADING) != 0 && (this->unload_type & OUF_NO_UNLOAD) == 0) {
			this->UnloadPart(v);
		} else if ((this->load_type & OLF_NO_LOAD) == 0) {
			this->LoadPart(v);
		}
	}
	ReserveForFullLoad(this->front, this->cargo_left);

	/* The money comes when all is unloaded. */
	if (!this->has_unloaded && this->front->cargo_payment != nullptr) this->front->cargo_payment->Destroy();

	if (!this->has_loaded && !this->has_unloaded) {
		this->front->state_flags &= ~VSF_LOADING_FINISHED;
		if (this->IsSatisfied()) this->front->state_flags |= VSF_LOADING_FINISHED;
	}
	this->front->load_unload_ticks = ClampToU16(this->GetTimeToNextStep());

	this->ShowLoadingIndicator();
	if (this->is_emptied && this->has_unloaded) TriggerVehicle(this->front, VEHICLE_TRIGGER_EMPTY);
	if (this->front->type == VEH_TRAIN && (this->has_loaded || this->has_unloaded)) {
		StationAnimationTrigger(this->st, this->front->tile, STAT_ANIM_TRAIN_LOADS);
	}
	this->DrawChanges();
}

static bool IsServed(const Vehicle *front) { return !front->IsStopped() && !front->IsCrashed(); }
static bool WaitsForNextStep(const Vehicle *front) { return front->load_unload_ticks > 1; }

static void LoadUnloadVehicle(Vehicle *front, CargoLeft &cargo_left)
{
	if (WaitsForNextStep(front)) {
		front->load_unload_ticks--;
		ReserveForFullLoad(front, cargo_left);
		return;
	}

	/* A train that has turned round in the station may already be outside. */
	const bool is_in_station =
		IsTileType(front->tile, MP_STATION) && GetStationIndex(front->tile) == front->last_station;
	if (front->type == VEH_TRAIN && !is_in_station) {
		front->state_flags |= VSF_LOADING_FINISHED;
		front->load_unload_ticks = 1;
		return;
	}
	LoadingStep(front, cargo_left).Run();
}

/** Makes an industry's input into its output at once, as far as no add-on has other plans. */
static void ProcessInput(Industry *ind)
{
	const IndustrySpec *spec = GetIndustrySpec(ind->type);
	if (spec->addon.Answers(CBID_INDUSTRY_PRODUCTION_CARGO_ARRIVAL)) {
		IndustryProductionCallback(ind, IPR_CARGO_ARRIVED);
		return;
	}
	if (spec->addon.Answers(CBID_INDUSTRY_PRODUCTION_256_TICKS)) {
		SetWindowDirty(WCL_INDUSTRY_VIEW, ind->index);
		return;
	}
	for (size_t input = 0; input < INDUSTRY_NUM_INPUTS; input++) {
		for (size_t output = 0; output < INDUSTRY_NUM_OUTPUTS; output++) {
			const uint32_t waiting = ind->incoming_waiting[input];
			const uint32_t made = waiting * spec->input_cargo_multiplier[input][output] / 256;
			ind->produced_waiting[output] = ClampToU16(int64_t{ind->produced_waiting[output]} + made);
		}
		ind->incoming_waiting[input] = 0;
	}
}

static void ReactToDelivery(Industry *ind)
{
	ind->cargo_delivered = 1;
	ind->last_cargo_accepted_date = _date;
	ProcessInput(ind);
	TriggerIndustry(ind, INDTILE_TRIG_CARGO_RECEIVED);
	StartStopIndustryTileAnimation(ind, ANIM_TRIGGER_CARGO_RECEIVED);
}

/** In most ticks all vehicles wait; then nobody needs to know what cargo there is. */
static bool IsTimeForStep(const Station *st)
{
	return std::ranges::any_of(
		st->loading_vehicles, [](const Vehicle *front) { return IsServed(front) && !WaitsForNextStep(front); });
}

static void LoadUnloadVehicles(Station *st)
{
	CargoLeft cargo_left;
	for (CargoID cargo = 0; cargo < NUM_CARGO; cargo++) cargo_left[cargo] = st->goods[cargo].cargo.Count();

	for (Vehicle *front : st->loading_vehicles) {
		if (IsServed(front)) LoadUnloadVehicle(front, cargo_left);
	}
}

void LoadUnloadStation(Station *st)
{
	if (IsTimeForStep(st)) {
		LoadUnloadVehicles(st);
	} else {
		for (Vehicle *front : st->loading_vehicles) {
			if (IsServed(front)) front->load_unload_ticks--;
		}
	}

	for (Industry *ind : _cargo_delivery_destinations) ReactToDelivery(ind);
	_cargo_delivery_destinations.clear();
}
