/** Vehicles after loading: who leads whom, who shares orders, and everything that is remembered for speed. */
#include "cargo/cargopacket.h"
#include "cargo/cargopayment.h"
#include "saveload/after_load.h"
#include "station/airport.h"
#include "station/station.h"
#include "vehicle/air/aircraft.h"
#include "vehicle/engine.h"
#include "vehicle/road/drive_path.h"
#include "vehicle/road/roadveh.h"
#include "vehicle/train/train.h"
#include "vehicle/vehicle_move.h"

/* Links. */

void CompleteChains(bool part_of_load)
{
	for (Vehicle *v : Vehicle::Iterate()) {
		if (v->next != nullptr) v->next->previous = v;
		if (v->next_shared != nullptr) v->next_shared->previous_shared = v;
		v->UpdateDeltaXY(v->direction);
		if (part_of_load) v->fill_text_effect = INVALID_TEXT_EFFECT_ID;
		if (Train *t = Train::From(v)) t->lead_engine_type = INVALID_ENGINE;
		if (RoadVehicle *rv = RoadVehicle::From(v)) rv->first_engine = INVALID_ENGINE;
	}
	for (Vehicle *v : Vehicle::Iterate()) {
		if (part_of_load && v->orders != nullptr && v->previous_shared == nullptr) {
			v->orders->Initialize(v->orders->first, v);
		}
		if (v->previous != nullptr) continue;
		for (Vehicle *part = v; part != nullptr; part = part->next) part->first = v;
	}
}

void CheckValidVehicles()
{
	std::array<EngineID, VEH_COMPANY_END> first_engine;
	first_engine.fill(INVALID_ENGINE);
	for (const Engine *e : Engine::Iterate()) {
		if (e->type < VEH_COMPANY_END && first_engine[e->type] == INVALID_ENGINE) first_engine[e->type] = e->index;
	}
	for (Vehicle *v : Vehicle::Iterate()) {
		if (v->type >= VEH_COMPANY_END) continue;
		const Engine *e = Engine::GetIfValid(v->engine);
		if (e != nullptr && e->type == v->type) continue;
		v->engine = first_engine[v->type];
	}
}

/* Two heads belong together. All players of a network game must find the same pairs. */

/** Rear heads count, too; only articulated parts belong to the vehicle before them. */
static Train *GetNextUnit(const Train *unit)
{
	Train *next = unit->Next();
	while (next != nullptr && next->IsArticulatedPart()) next = next->Next();
	return next;
}

/** The end of a train that belongs to a unit: the next one of its kind, or in a free chain the one that closes it. */
static Train *FindPartnerHead(const Train *head, bool is_free_chain)
{
	int open = 0;
	for (Train *u = GetNextUnit(head); u != nullptr; u = GetNextUnit(u)) {
		if (u->engine != head->engine || u->partner_head != nullptr || !u->IsMultiheaded()) continue;
		if (!is_free_chain) return u;
		if (u->IsEngine()) {
			open++;
		} else if (open-- == 0) {
			return u;
		}
	}
	return nullptr;
}

static void ConnectHeads(Train *head, bool is_free_chain)
{
	if (head->partner_head != nullptr || !head->IsMultiheaded()) return;
	if (!head->IsEngine()) { // it has lost its front
		head->subtype |= TS_ENGINE;
		head->sprite_set--;
	}
	Train *partner = FindPartnerHead(head, is_free_chain);
	if (partner == nullptr) {
		if (!head->IsCrashed()) head->subtype &= ~TS_MULTIHEADED; // wrecks lose their rear head first
		return;
	}
	if (partner->IsEngine()) {
		partner->subtype &= ~TS_ENGINE;
		partner->sprite_set++;
	}
	head->partner_head = partner;
	partner->partner_head = head;
}

void ConnectMultiheadedTrains()
{
	for (Train *t : Train::Iterate()) t->partner_head = nullptr;
	for (Train *front : Train::Iterate()) {
		if (!front->IsFrontEngine() && !front->IsFreeWagon()) continue;
		for (Train *u = front; u != nullptr; u = GetNextUnit(u)) ConnectHeads(u, front->IsFreeWagon());
	}
}

/* What is remembered. */

static void UpdateCaches()
{
	for (Vehicle *v : Vehicle::Iterate()) v->colour_map = v->grf_cache_valid = 0; // there may be other add-ons now
	for (Train *t : Train::Iterate()) {
		if (!t->IsFrontEngine() && !t->IsFreeWagon()) continue;
		t->last_shown_speed = t->speed;
		t->ConsistChanged(false);
	}
	for (RoadVehicle *rv : RoadVehicle::Iterate()) {
		if (rv->IsRoadVehFront()) RoadVehUpdateCache(rv);
	}
}

static void UpdateAircraftImage(Aircraft *a)
{
	if (!a->IsNormalAircraft()) return;
	a->image = a->GetImage(a->direction);
	Aircraft *shadow = a->Next();
	shadow->image = a->image;
	if (a->subtype == AIR_HELICOPTER) shadow->Next()->image = GetRotorImage(a);
	UpdateAircraftCache(a);
}

/** With another add-on a bus may have become a tram, which turns round on a shorter way. */
static void UpdateRoadType(RoadVehicle *rv)
{
	const bool is_tram = Engine::Get(rv->First()->engine)->IsTram();
	rv->road_type = is_tram ? ROADTYPE_TRAM : ROADTYPE_ROAD;
	rv->compatible_road_types = RoadTypeToRoadTypes(rv->road_type);
	if (rv->drive_state == RVS_WORMHOLE || rv->IsInDepot()) return;
	const unsigned last_frame = GetRoadPathLength(rv, rv->drive_state, rv->overtaking) - 2;
	rv->frame = static_cast<uint8_t>(std::min<unsigned>(rv->frame, last_frame));
}

static void UpdateImage(Vehicle *v)
{
	switch (v->type) {
		case VEH_ROAD: UpdateRoadType(RoadVehicle::From(v)); [[fallthrough]];
		case VEH_TRAIN:
		case VEH_SHIP: v->image = v->GetImage(v->direction); break;
		case VEH_AIRCRAFT: UpdateAircraftImage(Aircraft::From(v)); break;
		default: break;
	}
	v->sprite_box.left = INVALID_COORD;
	VehicleMove(v, false);
}

void AfterLoadVehicles(bool part_of_load)
{
	CompleteChains(part_of_load);
	CheckValidVehicles();
	UpdateCaches();
	for (Vehicle *v : Vehicle::Iterate()) UpdateImage(v);
}

/* What they carry, and where to. */

void CargoPacket::AfterLoad()
{
	for (Vehicle *v : Vehicle::Iterate()) v->cargo.InvalidateCache();
	for (Station *st : Station::Iterate()) {
		for (GoodsEntry &goods : st->goods) goods.cargo.InvalidateCache();
	}
}

void AfterLoadCargoPayments()
{
	for (CargoPayment *payment : CargoPayment::Iterate()) {
		payment->front->cargo_payment = payment;
		payment->current_station = payment->front->last_station;
	}
}

void RescueLostAircraft()
{
	for (Aircraft *a : Aircraft::Iterate()) {
		if (!a->IsNormalAircraft() || a->state == HEADING_FLYING || GetTargetAirportIfValid(a) != nullptr) continue;
		a->state = HEADING_FLYING;
		UpdateAircraftCache(a);
		AircraftNextAirportPos_and_Order(a);
		if (!a->IsCrashed()) SetAircraftPosition(a, a->x_pos, a->y_pos, GetAircraftFlyingAltitude(a));
	}
}
