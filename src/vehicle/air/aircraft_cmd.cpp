/** Buying, selling and refitting aircraft, and sending them to a hangar. */
#include <algorithm>

#include "base/bitmath_func.h"
#include "base/date_func.h"
#include "catalogue/sprites.h"
#include "catalogue/texts.h"
#include "command/command_func.h"
#include "command/command_procs.h"
#include "grid/landscape.h"
#include "grid/tile_map.h"
#include "settings/settings_type.h"
#include "station/airport.h"
#include "station/station.h"
#include "station/station_func.h"
#include "vehicle/air/aircraft.h"
#include "vehicle/engine.h"
#include "vehicle/vehicle_cmd.h"
#include "vehicle/vehicle_count.h"
#include "vehicle/vehicle_move.h"
#include "vehicle/vehicle_stop.h"

namespace {

bool IsAeroplane(const Engine *e) { return (e->air.plane_kind & PLANE_FIXED_WING) != 0; }

/** The position at which aircraft leave the hangar on a tile. */
uint8_t GetPositionOfHangar(TileIndex hangar)
{
	const Station *st = Station::GetByTile(hangar);
	const auto table = AirportSpec::Get(st->airport_type)->depot_table;
	const auto found = std::ranges::find_if(
		table, [=](TileIndexDiffC offset) { return hangar == st->airport_tile + ToTileIndexDiff(offset); });
	return found - table.begin();
}

/** A new part of an aircraft, out of sight in the hangar. */
Aircraft *AddPart(const Engine *e, TileIndex hangar, AircraftSubtype subtype)
{
	constexpr int X_INSIDE = 5;
	constexpr int Y_INSIDE = 3;
	Aircraft *part = Aircraft::Create();
	part->subtype = subtype;
	part->owner = _current_company;
	part->engine = e->index;
	part->tile = hangar;
	part->x_pos = TileX(hangar) * TILE_SIZE + X_INSIDE;
	part->y_pos = TileY(hangar) * TILE_SIZE + Y_INSIDE;
	part->z_pos = GetSlopeZ(part->x_pos, part->y_pos);
	part->status = VS_HIDDEN | VS_UNCLICKABLE;
	part->image = SPR_QUERY;
	part->random_bits = VehicleRandomBits();
	return part;
}

Aircraft *AddBody(const Engine *e, TileIndex hangar, uint16_t unit_number)
{
	Aircraft *v = AddPart(e, hangar, IsAeroplane(e) ? AIR_AEROPLANE : AIR_HELICOPTER);
	v->z_pos++;
	v->direction = DIR_SE;
	v->status = VS_HIDDEN | VS_STOPPED | VS_RECOLOURED;

	v->sprite_set = e->air.sprite_index;
	v->cargo_type = e->info.cargo_type;
	v->max_speed = e->air.max_speed;
	v->acceleration = e->air.acceleration;
	v->value = e->GetCost();
	SetUpFront(v, e, unit_number);
	v->build_year = _cur_year;

	v->position = v->previous_position = GetPositionOfHangar(hangar);
	v->state = HEADING_HANGAR;
	v->target_airport = Station::GetByTile(hangar)->index;
	v->UpdateDeltaXY(v->direction);
	return v;
}

/** It holds the mail. */
Aircraft *AddShadow(const Engine *e, TileIndex hangar)
{
	constexpr CargoID MAIL = 2;
	Aircraft *shadow = AddPart(e, hangar, AIR_SHADOW);
	shadow->status |= VS_SHADOW;
	shadow->build_year = _cur_year;
	shadow->cargo_type = MAIL;
	shadow->UpdateDeltaXY(shadow->direction);
	return shadow;
}

Aircraft *AddRotor(const Engine *e, TileIndex hangar)
{
	constexpr uint8_t NO_SPRITE_SET = 255;
	constexpr int HEIGHT_OF_CABIN = 5;
	Aircraft *rotor = AddPart(e, hangar, AIR_ROTOR);
	rotor->z_pos += 1 + HEIGHT_OF_CABIN;
	rotor->sprite_set = NO_SPRITE_SET;
	rotor->image = SPR_ROTOR;
	rotor->state = HRS_ROTOR_STOPPED;
	rotor->UpdateDeltaXY(rotor->direction);
	return rotor;
}

/** Puts a new aircraft of a model into the hangar. */
Aircraft *RollOut(const Engine *e, TileIndex hangar, uint16_t unit_number)
{
	Aircraft *v = AddBody(e, hangar, unit_number);
	Aircraft *shadow = AddShadow(e, hangar);
	v->SetNext(shadow);

	v->grf_cache_valid = shadow->grf_cache_valid = 0;
	v->cargo_capacity = GetVehicleCapacity(v, &shadow->cargo_capacity);
	v->grf_cache_valid = shadow->grf_cache_valid = 0;
	UpdateAircraftCache(v);

	if (!IsAeroplane(e)) shadow->SetNext(AddRotor(e, hangar));
	for (Aircraft *part = v; part != nullptr; part = part->Next()) VehicleMove(part, false);
	return v;
}

/** The acting company's aircraft of a number, or why it can't be one; shadows and rotors are none. */
CommandCost FindOwnAircraft(VehicleID index, Aircraft **v)
{
	const CommandCost owned = FindOwn(index, v);
	return owned.Succeeded() && !(*v)->IsNormalAircraft() ? CMD_ERROR : owned;
}

} // namespace

CommandCost CmdBuildAircraft(TileIndex tile, DoCommandFlag flags, uint32_t p1, uint32_t p2, const char *)
{
	const VehicleToBuild order = VehicleToBuild::Unpack(p1, p2);
	if (!IsEngineBuildable(order.engine, VEH_AIRCRAFT, _current_company)) {
		return CommandCost(TXT_ERROR_AIRCRAFT_NOT_AVAILABLE);
	}
	const Engine *e = Engine::Get(order.engine);
	const CommandCost cost(EXPENSES_NEW_VEHICLES, e->GetCost());
	if (e->info.cargo_type == INVALID_CARGO) return CMD_ERROR;
	if ((flags & DCF_NO_MONEY_CHECK) != 0) return cost;

	if (!IsHangar(tile) || !IsTileOwner(tile, _current_company)) return CMD_ERROR;
	if (!CanVehicleUseStation(order.engine, Station::GetByTile(tile))) return CMD_ERROR;
	const uint16_t unit_number = (flags & DCF_REPLACING) != 0 ? 0 : GetFreeUnitNumber(VEH_AIRCRAFT);
	const size_t parts = IsAeroplane(e) ? 2 : 3;
	if (!Vehicle::CanAllocateItem(parts) || unit_number > _settings_game.vehicle.max_aircraft) {
		return CommandCost(TXT_ERROR_TOO_MANY_VEHICLES);
	}
	if ((flags & DCF_EXECUTE) == 0) return cost;

	const Aircraft *v = RollOut(e, tile, unit_number);
	RegisterNewVehicle(v);
	return cost;
}

CommandCost CmdSellAircraft(TileIndex, DoCommandFlag flags, uint32_t p1, uint32_t p2, const char *)
{
	Aircraft *v;
	const CommandCost owned = FindOwnAircraft(VehicleToSell::Unpack(p1, p2).vehicle, &v);
	if (owned.Failed()) return owned;
	if (!v->IsStoppedInDepot()) return CommandCost(TXT_ERROR_AIRCRAFT_NOT_IN_DEPOT);
	if (v->IsCrashed()) return CommandCost(TXT_ERROR_CANT_SELL_DESTROYED_VEHICLE);

	const CommandCost income(EXPENSES_NEW_VEHICLES, -v->value);
	if ((flags & DCF_EXECUTE) != 0) v->Destroy();
	return income;
}

CommandCost CmdRefitAircraft(TileIndex, DoCommandFlag flags, uint32_t p1, uint32_t p2, const char *)
{
	const VehicleRefit order = VehicleRefit::Unpack(p1, p2);
	Aircraft *v;
	const CommandCost owned = FindOwnAircraft(order.vehicle, &v);
	if (owned.Failed()) return owned;
	if (!v->IsStoppedInDepot()) return CommandCost(TXT_ERROR_AIRCRAFT_NOT_IN_DEPOT);
	if (v->IsCrashed()) return CommandCost(TXT_ERROR_CANT_REFIT_DESTROYED_VEHICLE);
	if (order.cargo >= NUM_CARGO) return CMD_ERROR;

	const CommandCost cost = RefitVehicle(v, true, order.cargo, order.subtype, flags);
	for (Aircraft *part = v; part != nullptr; part = part->Next()) part->grf_cache_valid = 0;
	if ((flags & DCF_EXECUTE) == 0) return cost;

	v->colour_map = 0;
	ShowRefit(v);
	return cost;
}

CommandCost CmdSendAircraftToHangar(TileIndex, DoCommandFlag flags, uint32_t p1, uint32_t p2, const char *)
{
	return SendToDepotByCommand(VEH_AIRCRAFT, flags, p1, p2);
}
