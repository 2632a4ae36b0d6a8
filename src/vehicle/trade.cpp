/**
 * Buying and selling: the steps that vehicles of all types share. They also settle which refusal players read first.
 */
#include "base/date_func.h"
#include "catalogue/sprites.h"
#include "catalogue/texts/error.h"
#include "command/acting.h"
#include "command/command_type.h"
#include "company/company_base.h"
#include "grid/landscape.h"
#include "rail/rail.h"
#include "rail/rail_map.h"
#include "road/road_map.h"
#include "station/station.h"
#include "vehicle/articulated.h"
#include "vehicle/engine.h"
#include "vehicle/vehicle.h"
#include "vehicle/vehicle_cmd.h"
#include "vehicle/vehicle_count.h"
#include "vehicle/vehicle_stop.h"
#include "vehicle/vehicle_windows.h"
#include "window/window_func.h"

namespace {

/** Whether a model can leave a depot of its type. */
CommandCost CheckWayOut(const Engine *e, TileIndex depot)
{
	switch (e->type) {
		case VEH_TRAIN: {
			const RailType track = GetRailType(depot);
			const RailType own = e->rail.railtype;
			// A wagon only has to roll on the depot's rails, while an engine must also get power
			// from them.
			const bool fits = e->IsWagon() ? IsCompatibleRail(own, track) : HasPowerOnRail(own, track);
			return fits ? CommandCost() : CommandCost(TXT_ERROR_TRAIN_NEEDS_OTHER_RAILS);
		}
		case VEH_ROAD: {
			// Both must be for trams or neither, so a tram is refused in a depot without tram
			// tracks and a road vehicle in one with them.
			const bool fits = HasTileRoadType(depot, ROADTYPE_TRAM) == e->IsTram();
			return fits ? CommandCost() : CommandCost(TXT_ERROR_WRONG_DEPOT_TYPE);
		}
		// A hangar belongs to a station, and that one decides whether the model can use it.
		case VEH_AIRCRAFT: return CanVehicleUseStation(e->index, Station::GetByTile(depot)) ? CommandCost() : CMD_ERROR;
		default: return CommandCost();
	}
}

/** How many vehicles a model is made of. */
size_t CountParts(const Engine *e)
{
	// Aircraft are done here, as neither heads nor articulated parts are counted for them. A train
	// engine with two heads and no articulated parts gives 2 below.
	if (e->type == VEH_AIRCRAFT) return e->IsAeroplane() ? 2 : 3;
	const bool has_two_heads = e->type == VEH_TRAIN && e->rail.rail_kind == RAILVEH_MULTIHEAD;
	return (has_two_heads ? 2 : 1) + CountArticulatedParts(e->index, false);
}

} // namespace

// The order of the checks decides which refusal is returned. The maker is called last, when
// nothing can fail here any more, and a test run returns the same cost as the real one.
CommandCost BuyByCommand(VehicleType type, TileIndex depot, DoCommandFlag flags, EngineID model, VehicleMaker make)
{
	// The sum needs the texts for the types to stand one after another, in the order of
	// VehicleType.
	if (!IsEngineBuildable(model, type, _current_company)) return CommandCost(TXT_ERROR_TRAIN_NOT_AVAILABLE + type);
	const Engine *e = Engine::Get(model);
	if (e->info.cargo_type == INVALID_CARGO) return CMD_ERROR;
	const CommandCost cost(EXPENSES_NEW_VEHICLES, e->GetCost());
	// Who only asks for the price gets it here, before the depot is looked at, so the tile doesn't
	// matter then.
	if ((flags & DCF_NO_MONEY_CHECK) != 0) return cost;

	if (!IsDepotOf(type, depot) || !IsTileOwner(depot, _current_company)) return CMD_ERROR;
	const CommandCost fits = CheckWayOut(e, depot);
	if (fits.Failed()) return fits;
	// Wagons and replacements get 0, which never exceeds the limit below; they can still fail for
	// want of room for their parts.
	const bool needs_number = !e->IsWagon() && (flags & DCF_REPLACING) == 0;
	const uint16_t unit_number = needs_number ? GetFreeUnitNumber(type) : 0;
	if (!Vehicle::CanAllocateItem(CountParts(e)) || unit_number > GetVehicleLimit(type)) {
		return CommandCost(TXT_ERROR_TOO_MANY_VEHICLES);
	}
	if ((flags & DCF_EXECUTE) != 0) make(e, depot, unit_number);
	return cost;
}

void SetUpPart(Vehicle *part, const Engine *e, TileIndex depot, Point place)
{
	part->engine = e->index;
	part->owner = _current_company;
	part->tile = depot;
	// Positions count from the map's corner: with a TILE_SIZE of 16, a depot in column 3 and a
	// place.x of 8 give 56.
	part->x_pos = TileX(depot) * TILE_SIZE + place.x;
	part->y_pos = TileY(depot) * TILE_SIZE + place.y;
	// Needs both coordinates, so it comes after them.
	part->z_pos = GetSlopeZ(part->x_pos, part->y_pos);
	part->image = SPR_QUERY;
	part->random_bits = VehicleRandomBits();
}

void SetUpFront(Vehicle *front, const Engine *e, uint16_t unit_number)
{
	front->unit_number = unit_number;
	front->cargo_type = e->info.cargo_type;
	// The full price at first; SellByCommand pays back whatever the value is by then.
	front->value = e->GetCost();
	front->build_year = _cur_year;
	front->reliability = e->reliability;
	front->reliability_decay = e->reliability_decay;
	front->max_age = e->GetLifeLengthInDays();
	front->service_interval = GetUsualServiceInterval(front);
	front->last_service_date = _date;
	// Noted on the vehicle at purchase, so it stays known whatever later becomes of the engine's
	// flag.
	if ((e->flags & ENGINE_EXCLUSIVE_PREVIEW) != 0) front->state_flags |= VSF_BUILT_AS_PROTOTYPE;
}

void RegisterNewVehicle(const Vehicle *front)
{
	// Buying returns only a cost, so the new vehicle's index is left here. The tile, owner and
	// engine read below must be set before this call, which belongs to each purchase once, or the
	// company's count goes wrong.
	_new_vehicle_id = front->index;
	Company::Get(front->owner)->engine_counts[front->engine]++;

	InvalidateWindowData(WCL_VEHICLE_DEPOT, front->tile);
	InvalidateWindowClassesData(GetWindowClassForVehicleType(front->type));
	SetWindowDirty(WCL_COMPANY, front->owner);
	if (front->owner == _local_company) InvalidateAutoreplaceWindow(front->engine);
}

CommandCost SellByCommand(VehicleType type, DoCommandFlag flags, const VehicleToSell &order)
{
	Vehicle *v;
	const CommandCost owned = FindOwn(type, order.vehicle, &v);
	if (owned.Failed()) return owned;
	// Only a whole vehicle is sold this way, not a part that follows another.
	if (!v->IsPrimaryVehicle()) return CMD_ERROR;
	constexpr StringID IS_WRECK = TXT_ERROR_CANT_SELL_DESTROYED_VEHICLE;
	if (type != VEH_AIRCRAFT && v->IsCrashed())
		return CommandCost(IS_WRECK); // of aircraft, the hangar is asked for first
	const CommandCost is_ready = CheckIsInDepot(v, IS_WRECK);
	if (is_ready.Failed()) return is_ready;

	// Income is a negative cost: a value of 1000 gives -1000. It is computed before Destroy, after
	// which the vehicle must not be read.
	const CommandCost income(EXPENSES_NEW_VEHICLES, -v->value);
	if ((flags & DCF_EXECUTE) != 0) v->Destroy();
	return income;
}
