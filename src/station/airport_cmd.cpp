/**
 * Building and removing airports. A town allows only two of them around it, or so much noise as its people can stand.
 */
#include "catalogue/texts/error.h"
#include "command/acting.h"
#include "command/command_procs.h"
#include "command/command_type.h"
#include "company/company_func.h"
#include "company/economy.h"
#include "map/animated_tile.h"
#include "map/land.h"
#include "settings/game_settings.h"
#include "station/port_cmd.h"
#include "station/station.h"
#include "station/station_func.h"
#include "station/station_map.h"
#include "town/town.h"
#include "town/town_func.h"
#include "vehicle/air/aircraft.h"
#include "vehicle/vehicle_position.h"
#include "viewport/viewport_func.h"
#include "window/window_func.h"
#include "window/window_type.h"

namespace {

// Builds and removes airports as commands that check first and change the station only with
// DCF_EXECUTE. CmdBuildAirport asks about the wish, the ground, the town and the station to join,
// in this order, and returns the first refusal. Then it fills in the station's airport fields, on
// which the tiles and the noise depend. RemoveAirport goes the other way and forgets the airport's
// tile only when nothing needs it any more.
CommandCost CheckWish(const AirportToBuild &wish, TileIndex tile, DoCommandFlag flags)
{
	const CommandCost joinable = CheckStationToJoin<Station>(wish.join);
	if (joinable.Failed()) return joinable;
	const CommandCost authority = CheckIfAuthorityAllowsNewStation(tile, flags);
	if (authority.Failed()) return authority;

	const AirportSpec *as = AirportSpec::Get(wish.type);
	if (!as->IsAvailable()) return CMD_ERROR;
	const unsigned spread = _settings_game.station.station_spread;
	return as->size_x <= spread && as->size_y <= spread ? CommandCost() : CommandCost(TXT_ERROR_STATION_TOO_SPREAD_OUT);
}

/** Whether the towns around can stand one more airport. */
CommandCost AskTown(const AirportSpec *as, TileIndex tile, const Town *town)
{
	// Without noise levels the number of airports counts, and it is the town given by the caller
	// that judges.
	if (!_settings_game.economy.station_noise_level) {
		const bool too_many = GetNumAirportsAllowed(town) == 0;
		return too_many ? CommandCost(TXT_ERROR_TOWN_REFUSES_AIRPORT, {town->index}) : CommandCost();
	}
	// This distance is taken to the airport's closest tile, so the result can be another town than
	// `town`. It isn't null, because the caller has already refused when there is no town.
	const Town *nearest = AirportGetNearestTown(as, tile);
	const unsigned noise = nearest->noise_reached + GetAirportNoiseLevelForTown(as, nearest->centre_tile, tile);
	// Reaching the limit is still allowed: with a limit of 5 and 3 reached, an airport of level 2
	// passes and one of level 3 doesn't.
	const bool too_loud = noise > nearest->MaxTownNoise();
	return too_loud ? CommandCost(TXT_ERROR_TOWN_REFUSES_NOISE, {nearest->index}) : CommandCost();
}

CommandCost CheckStationForAirport(const Station *st, const TileArea &area)
{
	// A station yet to be founded has no other parts; CheckWish has already compared the airport's
	// own size with the spread.
	if (st == nullptr) return CommandCost();
	// The test runs on a copy, so the station's rectangle can't change here.
	StationRect rect = st->rect;
	const CommandCost fits = rect.BeforeAddRect(area.tile, area.w, area.h, StationRect::ADD_TEST);
	if (fits.Failed()) return fits;
	return st->airport_tile == INVALID_TILE ? CommandCost() : CommandCost(TXT_ERROR_TOO_CLOSE_TO_AIRPORT);
}

StationNaming GetNaming(uint8_t airport_type)
{
	const bool for_planes = (GetAirport(airport_type)->flags & AirportFTAClass::FTA_PLANES) != 0;
	return for_planes ? STATIONNAMING_AIRPORT : STATIONNAMING_HELIPORT;
}

/** The nearest town hears a new airport, or no longer an old one. */
void ChangeNoise(const Station *st, int airports)
{
	CountAirportNoise(st, airports);
	if (_settings_game.economy.station_noise_level) SetWindowDirty(WCL_TOWN_VIEW, st->town->index);
}

void PutTiles(const Station *st, const AirportSpec *as)
{
	for (const AirportTileTable &part : as->table) {
		const TileIndex tile = st->airport_tile + ToTileIndexDiff(part.offset);
		MakeStation(tile, st->owner, st->index, STATION_AIRPORT, part.gfx);
		MarkTileDirtyByTile(tile);
	}
}

/** Whether nobody is on the airport, and no aircraft holds a part of it. */
CommandCost CheckNobodyThere(const Station *st, const TileArea &area)
{
	for (const Aircraft *a : Aircraft::Iterate()) {
		// Aircraft that are merely flying towards the airport don't count. One that is landing or
		// leaving does, even when it is above tiles outside the area and the search below would
		// miss it.
		if (a->IsNormalAircraft() && a->target_airport == st->index && a->state != HEADING_FLYING) {
			return CommandCost(TXT_ERROR_AIRCRAFT_IN_THE_WAY);
		}
	}
	for (TileIndex tile : area) {
		const CommandCost free = EnsureNoVehicleOnGround(tile);
		if (free.Failed()) return free;
	}
	return CommandCost();
}

} // namespace

CommandCost CmdBuildAirport(TileIndex tile, DoCommandFlag flags, const AirportToBuild &wish)
{
	const CommandCost possible = CheckWish(wish, tile, flags);
	if (possible.Failed()) return possible;
	Town *const town = ClosestTownFromTile(tile, NO_DISTANCE_LIMIT);
	if (town == nullptr) return CommandCost(TXT_ERROR_NO_TOWN_YET);

	const AirportSpec *as = AirportSpec::Get(wish.type);
	const TileArea area(tile, as->size_x, as->size_y);
	CommandCost cost = CheckFlatLandBelow(tile, area.w, area.h, flags, 0, nullptr);
	if (cost.Failed()) return cost;
	// The price is for each tile: an airport of 4 by 3 costs twelve times as much, on top of the
	// work on the ground.
	cost.AddCost(_price[BPR_AIRPORT_BUILD] * (area.w * area.h));
	const CommandCost allowed = AskTown(as, tile, town);
	if (allowed.Failed()) return allowed;

	Station *st = nullptr;
	const CommandCost found = FindStationForPart(INVALID_STATION, wish.join, tile, area, &st);
	if (found.Failed()) return found;
	const CommandCost fits = CheckStationForAirport(st, area);
	if (fits.Failed()) return fits;

	if (flags & DCF_EXECUTE) {
		// Has to be noted before st is replaced by the new station. Only a station that existed
		// before can have aircraft bound for it, which must now find their way on the new airport.
		const bool was_there = st != nullptr;
		if (!was_there) st = FoundStation(tile, town, GetNaming(wish.type));
		st->airport_tile = tile;
		st->AddFacility(FACILITY_AIRPORT, tile);
		st->airport_type = wish.type;
		st->airport_blocks = 0;
		// The result can be ignored, as CheckWish and CheckStationForAirport have tested the
		// spread.
		st->rect.BeforeAddRect(area.tile, area.w, area.h, StationRect::ADD_TRY);
		if (was_there) UpdateAirplanesOnNewStation(st);
		// Needs airport_tile, from which the offsets of the ground plan are counted.
		PutTiles(st, as);
		ChangeNoise(st, 1);
		AfterStationPartBuilt(st, SVW_PLANES);
	}
	return cost;
}

CommandCost RemoveAirport(TileIndex tile, DoCommandFlag flags)
{
	Station *const st = Station::GetByTile(tile);
	// When water acts, it matters to nobody whose airport it is.
	const CommandCost owned = _current_company == OWNER_WATER ? CommandCost() : CheckOwnership(st->owner);
	if (owned.Failed()) return owned;
	if (st->airport_tile == INVALID_TILE) return CMD_ERROR;
	const AirportSpec *as = AirportSpec::Get(st->airport_type);
	// The area starts at the station's airport tile, since the given tile can be any part of it.
	const TileArea area(st->airport_tile, as->size_x, as->size_y);
	const CommandCost free = CheckNobodyThere(st, area);
	if (free.Failed()) return free;

	unsigned count = 0;
	for (TileIndex t : area) {
		// The rectangle can contain tiles outside the ground plan, even those of another station.
		// They are neither cleared nor paid for.
		if (!IsAirportTile(t) || GetStationIndex(t) != st->index) continue;
		count++;
		// Counting comes first, so that a mere test gives the same price as the real removal.
		if ((flags & DCF_EXECUTE) == 0) continue;
		DeleteAnimatedTile(t);
		DoClearSquare(t);
	}

	if (flags & DCF_EXECUTE) {
		for (const TileIndexDiffC hangar : as->depot_table) {
			DeleteWindowById(WCL_VEHICLE_DEPOT, st->airport_tile + ToTileIndexDiff(hangar));
		}
		// Comes after the tiles are cleared, because the rectangle shrinks to what is left of the
		// station.
		st->rect.AfterRemoveRect(st, area.tile, area.w, area.h);
		// Must come before airport_tile is reset, because the noise is worked out from the
		// distance to that tile.
		ChangeNoise(st, -1);
		st->airport_tile = INVALID_TILE;
		st->facilities &= ~FACILITY_AIRPORT;
		AfterStationPartRemoved(st, SVW_PLANES);
	}
	return CommandCost(EXPENSES_CONSTRUCTION, _price[BPR_AIRPORT_CLEAR] * count);
}
