/**
 * Building road stops: bays on free land, and drive-through stops there or on a straight road.
 *
 * A road under a new stop stays whose it was; the station only stands on it.
 */
#include "base/bitmath_func.h"
#include "catalogue/texts/error.h"
#include "command/acting.h"
#include "command/command_procs.h"
#include "command/command_type.h"
#include "company/company_func.h"
#include "company/economy.h"
#include "road/road_func.h"
#include "settings/game_settings.h"
#include "station/roadstop.h"
#include "station/roadstop_cmd.h"
#include "station/station.h"
#include "station/station_func.h"
#include "station/station_map.h"
#include "town/town_func.h"
#include "vehicle/vehicle_position.h"
#include "viewport/viewport_func.h"

namespace {

/** The road that a new stop stands on: what was there, and what comes with the stop. */
struct RoadBelow {
	RoadTypes types = ROADTYPES_NONE;
	Owner owners[ROADTYPE_END]; ///< of road and tram track
	unsigned pieces = 0;        ///< that were there

	// Track that is not there yet belongs to the acting company; TakeOverRoad overwrites the entry
	// of each type that it finds.
	RoadBelow() : owners{_current_company, _current_company} {}
};

CommandCost CheckWish(const RoadStopToBuild &wish)
{
	const CommandCost joinable = CheckStationToJoin<Station>(wish.join);
	if (joinable.Failed()) return joinable;

	// A stop is ordered for exactly one type; none or both at once is refused. The tile can still
	// end up with both when TakeOverRoad adds what was there.
	const bool one_type = wish.road_types == ROADTYPES_ROAD || wish.road_types == ROADTYPES_TRAM;
	if (!one_type || !HasRoadTypesAvail(_current_company, wish.road_types)) return CMD_ERROR;
	if (!wish.drive_through && wish.road_types == ROADTYPES_TRAM) return CMD_ERROR;
	// A drive-through stop has only an axis, so the two directions below DIAGDIR_SW are enough,
	// one for each axis. A bay opens to one side and may use all four.
	const DiagDirection end = wish.drive_through ? DIAGDIR_SW : DIAGDIR_END;
	return wish.direction < end ? CommandCost() : CMD_ERROR;
}

/** Whether the acting company may put a stop onto somebody's road. */
CommandCost CheckRoadOwner(Owner owner, RoadType type)
{
	const auto &settings = _settings_game.construction;
	// A town's road depends on its own setting alone; the one for competitors does not open it.
	if (owner == OWNER_TOWN && type == ROADTYPE_ROAD) {
		return settings.road_stop_on_town_road ? CommandCost() : CommandCost(TXT_ERROR_STOP_ON_TOWN_ROAD);
	}
	if (owner == OWNER_NONE || settings.road_stop_on_competitor_road) return CommandCost();
	return CheckOwnership(owner);
}

/** Looks at the street that a drive-through stop is built on. */
CommandCost TakeOverRoad(TileIndex tile, RoadBelow *road)
{
	road->types |= GetRoadTypes(tile);
	for (RoadType type = ROADTYPE_ROAD; type < ROADTYPE_END; ++type) {
		if (!HasTileRoadType(tile, type)) continue;
		road->owners[type] = GetRoadOwner(tile, type);
		// Pieces across the axis were refused before this call, so a type adds at most 2; a road
		// that ends in the tile adds 1.
		road->pieces += CountBits(static_cast<uint8_t>(GetRoadBits(tile, type)));
		const CommandCost allowed = CheckRoadOwner(road->owners[type], type);
		if (allowed.Failed()) return allowed;
	}
	return EnsureNoVehicleOnGround(tile);
}

CommandCost CheckStationForStop(const Station *st, TileIndex tile, RoadStopType type)
{
	if (!RoadStop::CanAllocateItem()) {
		return CommandCost(type == ROADSTOP_TRUCK ? TXT_ERROR_TOO_MANY_LORRY_STOPS : TXT_ERROR_TOO_MANY_BUS_STOPS);
	}
	if (st == nullptr) return CommandCost();
	// The test runs on a copy, so the station keeps its rectangle if a later check fails.
	StationRect rect = st->rect;
	return rect.BeforeAddTile(tile, StationRect::ADD_TEST);
}

RoadStop *AddStop(Station *st, TileIndex tile, RoadStopType type)
{
	// Walks the links rather than the stops, so an empty list needs no special case: end then
	// still points at the station's own head pointer.
	RoadStop **end = type == ROADSTOP_TRUCK ? &st->truck_stops : &st->bus_stops;
	while (*end != nullptr) end = &(*end)->next;
	*end = RoadStop::Create(tile);

	(type == ROADSTOP_TRUCK ? st->truck_area : st->bus_area).Add(tile);
	st->AddFacility(type == ROADSTOP_TRUCK ? FACILITY_TRUCK_STOP : FACILITY_BUS_STOP, tile);
	st->rect.BeforeAddTile(tile, StationRect::ADD_TRY);
	return *end;
}

} // namespace

CommandCost CmdBuildRoadStop(TileIndex tile, DoCommandFlag flags, const RoadStopToBuild &wish)
{
	const CommandCost possible = CheckWish(wish);
	if (possible.Failed()) return possible;

	const bool over_road = wish.drive_through && IsNormalRoadTile(tile);
	const Axis axis = DiagDirToAxis(wish.direction);
	// Road and tram pieces alike must lie along the stop's axis, which rules out bends and
	// junctions. This also keeps the subtraction of pieces below from going under zero.
	if (over_road && (GetAllRoadBits(tile) & ~AxisToRoadBits(axis)) != ROAD_NONE) {
		return CommandCost(TXT_ERROR_STOP_WRONG_DIRECTION);
	}
	const CommandCost authority = CheckIfAuthorityAllowsNewStation(tile, flags);
	if (authority.Failed()) return authority;

	RoadBelow road;
	// Set before TakeOverRoad, which adds the types already there to it.
	road.types = wish.road_types;
	const CommandCost road_allowed = over_road ? TakeOverRoad(tile, &road) : CommandCost();
	if (road_allowed.Failed()) return road_allowed;
	// The sides where vehicles enter, as bits: 1 << 0 | 1 << 2 is 5 for the X axis, and shifted by
	// one it is 10 for Y, the other two sides. A bay has one open side.
	const unsigned ends = wish.drive_through ? (1 << DIAGDIR_NE | 1 << DIAGDIR_SW) << axis : 1 << wish.direction;
	// An existing road must stay, so clearing is skipped for it. With no station pointer, a
	// station tile gets no exception and has to be cleared like any other.
	CommandCost cost = CheckFlatLandBelow(tile, 1, 1, flags, ends, nullptr, !over_road);
	if (cost.Failed()) return cost;
	// Each type needs two pieces, and those already there cost nothing. Tram track on a full
	// straight road pays for 2 * 2 - 2 = 2 pieces, a bay on free land for 2 * 1 - 0 = 2.
	const unsigned all_pieces = 2 * CountBits(static_cast<uint8_t>(road.types));
	cost.AddCost(_price[BPR_ROAD_BUILD] * (all_pieces - road.pieces));
	cost.AddCost(_price[wish.type == ROADSTOP_TRUCK ? BPR_TRUCK_STOP_BUILD : BPR_BUS_STOP_BUILD]);

	Station *st = nullptr;
	const CommandCost found = FindStationForPart(INVALID_STATION, wish.join, tile, TileArea(tile, 1, 1), &st);
	if (found.Failed()) return found;
	const CommandCost fits = CheckStationForStop(st, tile, wish.type);
	if (fits.Failed()) return fits;

	if (flags & DCF_EXECUTE) {
		if (st == nullptr) st = FoundStation(tile, STATIONNAMING_ROAD);
		RoadStop *const stop = AddStop(st, tile, wish.type);
		if (wish.drive_through) {
			MakeDriveThroughRoadStop(tile, st->owner, road.owners[ROADTYPE_ROAD], road.owners[ROADTYPE_TRAM], st->index,
				wish.type, road.types, axis);
			stop->MakeDriveThrough();
		} else {
			MakeRoadStop(tile, st->owner, st->index, wish.type, road.types, wish.direction);
		}
		MarkTileDirtyByTile(tile);
		AfterStationPartBuilt(st, SVW_ROADVEHS);
	}
	return cost;
}
