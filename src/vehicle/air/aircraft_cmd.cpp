/** Buying, selling and refitting aircraft, and sending them to a hangar. */
#include <algorithm>

#include "base/date_func.h"
#include "catalogue/sprites.h"
#include "command/command_procs.h"
#include "station/airport.h"
#include "station/station.h"
#include "vehicle/air/aircraft.h"
#include "vehicle/engine.h"
#include "vehicle/vehicle_cmd.h"
#include "vehicle/vehicle_move.h"

namespace {

/** The position at which aircraft leave the hangar on a tile. */
uint8_t GetPositionOfHangar(TileIndex hangar)
{
	const Station *st = Station::GetByTile(hangar);
	const auto table = AirportSpec::Get(st->airport_type)->depot_table;
	// The index in depot_table is the position: a hangar on the tile of the second entry gives 1.
	// A tile that isn't in the table would give the table's size, so the caller must pass a hangar
	// of that station.
	const auto found = std::ranges::find_if(
		table, [=](TileIndexDiffC offset) { return hangar == st->airport_tile + ToTileIndexDiff(offset); });
	return found - table.begin();
}

/** A new part of an aircraft, out of sight in the hangar. */
Aircraft *AddPart(const Engine *e, TileIndex hangar, AircraftSubtype subtype)
{
	constexpr Point INSIDE{5, 3};
	Aircraft *part = Aircraft::Create();
	SetUpPart(part, e, hangar, INSIDE);
	part->subtype = subtype;
	part->status = VS_HIDDEN | VS_UNCLICKABLE;
	return part;
}

// Makes the front part. Its target airport is the station it stands in and its position is that of
// the hangar, so it has its place there from the start.
Aircraft *AddBody(const Engine *e, TileIndex hangar, uint16_t unit_number)
{
	Aircraft *v = AddPart(e, hangar, e->IsAeroplane() ? AIR_AEROPLANE : AIR_HELICOPTER);
	SetUpFront(v, e, unit_number);
	v->z_pos++;
	v->direction = DIR_SE;
	// This replaces the flags from AddPart: VS_UNCLICKABLE is gone, while the shadow and the rotor
	// keep it.
	v->status = VS_HIDDEN | VS_STOPPED | VS_RECOLOURED;

	v->sprite_set = e->air.sprite_index;
	v->max_speed = e->air.max_speed;
	v->acceleration = e->air.acceleration;

	v->position = v->previous_position = GetPositionOfHangar(hangar);
	v->state = HEADING_HANGAR;
	v->target_airport = Station::GetByTile(hangar)->index;
	v->UpdateDeltaXY(v->direction);
	return v;
}

/** It holds the mail. */
Aircraft *AddShadow(const Engine *e, TileIndex hangar)
{
	Aircraft *shadow = AddPart(e, hangar, AIR_SHADOW);
	shadow->status |= VS_SHADOW;
	shadow->build_year = _cur_year;
	shadow->cargo_type = CARGO_MAIL;
	shadow->UpdateDeltaXY(shadow->direction);
	return shadow;
}

Aircraft *AddRotor(const Engine *e, TileIndex hangar)
{
	constexpr uint8_t NO_SPRITE_SET = 255;
	Aircraft *rotor = AddPart(e, hangar, AIR_ROTOR);
	// That is 6 above the height from AddPart, and 5 above the body, which AddBody has raised by
	// 1.
	rotor->z_pos += 1 + HEIGHT_OF_CABIN;
	rotor->sprite_set = NO_SPRITE_SET;
	rotor->image = SPR_ROTOR;
	rotor->state = HRS_ROTOR_STOPPED;
	rotor->UpdateDeltaXY(rotor->direction);
	return rotor;
}

/** Puts a new aircraft of a model into the hangar. */
void RollOut(const Engine *e, TileIndex hangar, uint16_t unit_number)
{
	Aircraft *v = AddBody(e, hangar, unit_number);
	Aircraft *shadow = AddShadow(e, hangar);
	// The shadow must come directly after the body, since CrashAirplane reaches the mail through
	// Next(). A rotor goes behind the shadow.
	v->SetNext(shadow);

	v->grf_cache_valid = shadow->grf_cache_valid = 0;
	// The result is the body's own capacity, and the mail's is written to the shadow. The cache
	// flags are cleared on both sides of this call, so that nothing cached before the capacities
	// were set outlives it.
	v->cargo_capacity = GetVehicleCapacity(v, &shadow->cargo_capacity);
	v->grf_cache_valid = shadow->grf_cache_valid = 0;
	UpdateAircraftCache(v);

	if (!e->IsAeroplane()) shadow->SetNext(AddRotor(e, hangar));
	for (Aircraft *part = v; part != nullptr; part = part->Next()) VehicleMove(part, false);
	RegisterNewVehicle(v);
}

} // namespace

// RollOut is handed over as the step that makes the parts of an aircraft.
CommandCost CmdBuildAircraft(TileIndex tile, DoCommandFlag flags, const VehicleToBuild &wish)
{
	return BuyByCommand(VEH_AIRCRAFT, tile, flags, wish.engine, RollOut);
}

CommandCost CmdSellAircraft(TileIndex, DoCommandFlag flags, const VehicleToSell &wish)
{
	return SellByCommand(VEH_AIRCRAFT, flags, wish);
}

CommandCost CmdRefitAircraft(TileIndex, DoCommandFlag flags, const VehicleRefit &wish)
{
	return RefitByCommand(VEH_AIRCRAFT, flags, wish);
}

// The tile is ignored: the aircraft is named in the wish, as SendToHangar fills it in.
CommandCost CmdSendAircraftToHangar(TileIndex, DoCommandFlag flags, const VehicleToDepot &wish)
{
	return SendToDepotByCommand(VEH_AIRCRAFT, flags, wish);
}
