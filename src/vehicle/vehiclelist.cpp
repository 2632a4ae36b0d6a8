/** Which vehicles belong to a list. */
#include "vehicle/vehiclelist.h"

#include "base/function_ref.h"
#include "vehicle/train/train.h"
#include "vehicle/vehicle.h"
#include "window/window_type.h"

// The window classes of the lists must follow each other in the order of VehicleType, from trains
// to aircraft.
WindowClass GetWindowClassForVehicleType(VehicleType type) { return static_cast<WindowClass>(WCL_TRAINS_LIST + type); }

static bool HasOrderTo(const Vehicle *v, OrderType type, uint32_t destination)
{
	for (const Order *order = v->GetOrder(0); order != nullptr; order = order->next) {
		if (!order->IsType(type) || order->dest != destination) continue;
		// An order to the nearest depot doesn't count, even if its `dest` happens to match; the
		// search goes on with the next order.
		const bool any_depot = type == OT_GOTO_DEPOT && (order->GetDepotActionType() & ODAF_NEAREST_DEPOT) != 0;
		if (!any_depot) return true;
	}
	return false;
}

// Goes forward from the given vehicle, so it must be the first of those that share: any ahead of
// it would be left out. A number that is no longer valid, or of another type, gives false.
static bool AddSharers(VehicleList *list, VehicleType type, uint32_t vehicle)
{
	const Vehicle *first = Vehicle::GetIfValid(vehicle);
	if (first == nullptr || first->type != type || !first->IsPrimaryVehicle()) return false;
	for (const Vehicle *v = first; v != nullptr; v = v->NextShared()) list->push_back(v);
	return true;
}

bool GenerateVehicleSortList(VehicleList *list, VehicleType type, CompanyID owner, uint32_t index, VehicleListKind kind)
{
	const auto add = [list, type](FunctionRef<bool(const Vehicle *)> belongs) {
		// An empty result is still a success; false is kept for lists that cannot exist.
		for (const Vehicle *v : Vehicle::Iterate()) {
			if (v->type == type && v->IsPrimaryVehicle() && belongs(v)) list->push_back(v);
		}
		return true;
	};
	const auto add_with_order = [add, index](OrderType order) {
		return add([order, index](const Vehicle *v) { return HasOrderTo(v, order, index); });
	};

	list->clear();
	// The lists by order and by sharing ignore `owner`, so vehicles of other companies that call
	// at a station are in its list too.
	switch (kind) {
		case VLK_COMPANY: return add([owner](const Vehicle *v) { return v->owner == owner; });
		case VLK_SHARED: return AddSharers(list, type, index);
		case VLK_STATION: return add_with_order(OT_GOTO_STATION);
		case VLK_DEPOT: return add_with_order(OT_GOTO_DEPOT);
		case VLK_GROUP: return add([owner, index](const Vehicle *v) { return v->owner == owner && v->group == index; });
		case VLK_WAYPOINT: return add_with_order(OT_GOTO_WAYPOINT);
		// The kind's bits in a list's number can also hold 0x600 and 0x700, which end here with an
		// empty list.
		default: return false;
	}
}

/** Articulated parts and rear heads aren't counted, and a train may stand half outside. */
static bool IsUnitInDepot(const Vehicle *v)
{
	const Train *t = Train::From(v);
	if (t == nullptr) return v->IsInDepot();
	return !t->IsArticulatedPart() && !t->IsRearDualheaded() && t->track_bits == TRACK_BIT_DEPOT;
}

void BuildDepotVehicleList(
	VehicleType type, TileIndex tile, VehicleList *engines, VehicleList *wagons, bool individual_wagons)
{
	engines->clear();
	if (wagons != nullptr) wagons->clear();

	for (const Vehicle *v : Vehicle::Iterate()) {
		// Each unit is tested for itself, so a train is listed as long as its front is inside, and
		// no longer once that has left.
		if (v->type != type || v->tile != tile || !IsUnitInDepot(v)) continue;
		const Train *t = Train::From(v);
		// The head of the chain decides: wagons behind an engine go into neither list, as the
		// engine stands for them. Three loose wagons in a chain give three entries with
		// `individual_wagons`, otherwise one.
		if (wagons != nullptr && t != nullptr && t->First()->IsFreeWagon()) {
			if (individual_wagons || t->IsFreeWagon()) wagons->push_back(v);
		} else if (v->IsPrimaryVehicle()) {
			engines->push_back(v);
		}
	}
}
