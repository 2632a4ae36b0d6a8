/**
 * Road stops: who is in the bays, and how long the queues through lines of drive-through stops are.
 */
#include "station/roadstop.h"

#include <cstdlib>

#include "base/log.h"
#include "grid/tile_map.h"
#include "map/land.h"
#include "station/station.h"
#include "station/station_map.h"
#include "vehicle/road/roadveh.h"
#include "vehicle/vehicle_position.h"

RoadStopPool _roadstop_pool("RoadStop");

void InitializeRoadStops() { _roadstop_pool.CleanPool(); }

namespace {

// Indexed by the number of the bay, in Enter as in Leave.
constexpr RoadStopStatus BAY_FREE[] = {ROADSTOP_BAY0_FREE, ROADSTOP_BAY1_FREE};

bool IsArticulated(const RoadVehicle *rv) { return rv->Next() != nullptr && rv->Next()->IsArticulatedPart(); }

/** From a drive-through stop to the next tile of its line, away from the north. */
TileIndexDiff GetStepSouth(TileIndex tile) { return std::abs(TileOffsByDiagDir(GetRoadStopDir(tile))); }

// Steps north as long as the next tile continues the line. The step stays the same on the way,
// because stops of one line share their direction.
TileIndex FindNorthEnd(TileIndex tile)
{
	const TileIndexDiff step = GetStepSouth(tile);
	while (RoadStop::IsDriveThroughRoadStopContinuation(tile, tile - step)) tile -= step;
	return tile;
}

/** Gives a line of drive-through stops its two entries. */
void ConnectLine(TileIndex north_end)
{
	const RoadStopType type = GetRoadStopType(north_end);
	RoadStop *const base = RoadStop::GetByTile(north_end, type);
	// Without a stop there is nothing to hold the entries, and the line stays as it was.
	if (base == nullptr) return;
	// New entries rather than the old ones: after a line is split, its two parts must not go on
	// counting together.
	base->east_entry = std::make_shared<RoadStop::Entry>();
	base->west_entry = std::make_shared<RoadStop::Entry>();
	base->status |= ROADSTOP_BASE;

	const TileIndexDiff step = GetStepSouth(north_end);
	for (TileIndex tile = north_end + step; RoadStop::IsDriveThroughRoadStopContinuation(north_end, tile);
		 tile += step) {
		RoadStop *const stop = RoadStop::GetByTile(tile, type);
		// A tile without a stop in the list is passed over, but the line goes on behind it.
		if (stop == nullptr) continue;
		stop->east_entry = base->east_entry;
		stop->west_entry = base->west_entry;
		stop->status &= ~ROADSTOP_BASE;
	}
	// The counting has to wait until the entries hang on the base stop, because Rebuild finds out
	// its side by comparing itself with them.
	base->east_entry->Rebuild(base);
	base->west_entry->Rebuild(base);
}

RoadStop *FindSuitableStop(RoadStop *first, const RoadVehicle *rv)
{
	RoadStop *stop = first;
	while (stop != nullptr && !stop->SuitsVehicle(rv)) stop = stop->next;
	return stop;
}

} // namespace

/* Finding stops. */

RoadStop *RoadStop::GetByTile(TileIndex tile, RoadStopType type)
{
	const Station *st = Station::GetByTile(tile);
	RoadStop *stop = st != nullptr ? st->GetPrimaryRoadStop(type) : nullptr;
	while (stop != nullptr && stop->tile != tile) stop = stop->next;
	return stop;
}

bool RoadStop::IsDriveThroughRoadStopContinuation(TileIndex rs, TileIndex next)
{
	// The map's size comes first, as a step over the edge gives a tile that can't be read. A
	// drive-through stop also continues itself, which lets Rebuild begin its loop at the base.
	return next < MapSize() && IsDriveThroughStopTile(next) && GetStationIndex(next) == GetStationIndex(rs) &&
		   GetStationType(next) == GetStationType(rs) && GetRoadStopDir(next) == GetRoadStopDir(rs);
}

bool RoadStop::SuitsVehicle(const RoadVehicle *rv) const
{
	// One road type in common is enough. Articulated vehicles are kept out of bay stops but may
	// use drive-through ones.
	return (GetRoadTypes(this->tile) & rv->compatible_road_types) != ROADTYPES_NONE &&
		   !(IsStandardRoadStopTile(this->tile) && IsArticulated(rv));
}

RoadStop *RoadStop::GetNextRoadStop(const RoadVehicle *rv) const { return FindSuitableStop(this->next, rv); }

RoadStop *Station::GetPrimaryRoadStop(const RoadVehicle *rv) const
{
	return FindSuitableStop(this->GetPrimaryRoadStop(rv->IsBus() ? ROADSTOP_BUS : ROADSTOP_TRUCK), rv);
}

/* Vehicles come and go. */

bool RoadStop::Enter(RoadVehicle *rv)
{
	// A drive-through stop takes whoever comes, and the length is added to the queue for that
	// direction, even beyond the length of the line.
	if (IsDriveThroughStopTile(this->tile)) {
		this->GetEntry(DirToDiagDir(rv->direction))->Enter(rv);
		rv->drive_state |= RVS_IN_DT_ROAD_STOP;
		return true;
	}

	if (this->IsEntranceBusy() || !this->HasFreeBay() || IsArticulated(rv)) return false;
	// A free bay is certain here, so when bay 0 is taken it must be bay 1.
	const unsigned bay = this->IsFreeBay(0) ? 0 : 1;
	this->status &= ~BAY_FREE[bay];
	this->status |= ROADSTOP_ENTRANCE_BUSY;
	rv->drive_state |= RVS_IN_ROAD_STOP;
	if (bay == 1) rv->drive_state |= RVS_SECOND_BAY;
	return true;
}

// Undoes what Enter did. The bay is read from the vehicle's state, so the caller may change that
// state only afterwards.
void RoadStop::Leave(RoadVehicle *rv)
{
	if (IsDriveThroughStopTile(rv->tile)) {
		this->GetEntry(DirToDiagDir(rv->direction))->Leave(rv);
		return;
	}
	const unsigned bay = (rv->drive_state & RVS_SECOND_BAY) != 0 ? 1 : 0;
	this->status |= BAY_FREE[bay];
	this->status &= ~ROADSTOP_ENTRANCE_BUSY;
}

// Counts the whole vehicle with its parts, so it must be called once for all of them, and the
// length must be the same on leaving.
void RoadStop::Entry::Enter(const RoadVehicle *rv) { this->occupied += rv->consist_length; }
void RoadStop::Entry::Leave(const RoadVehicle *rv) { this->occupied -= rv->consist_length; }

/* Lines of drive-through stops. */

void RoadStop::Entry::Rebuild(const RoadStop *rs, int side)
{
	const DiagDirection line = GetRoadStopDir(rs->tile);
	const bool east = side == -1 ? this == rs->east_entry.get() : side == 1;
	// The east entry belongs to vehicles that drive in the stop's own direction, the west entry to
	// those coming the other way.
	const DiagDirection heading = east ? line : ReverseDiagDir(line);

	*this = {};
	const TileIndexDiff step = GetStepSouth(rs->tile);
	// The walk goes south, so it has to start at the northern end to see the whole line. Three
	// stops of 16 each give a length of 48.
	for (TileIndex tile = rs->tile; IsDriveThroughRoadStopContinuation(rs->tile, tile); tile += step) {
		this->length += TILE_SIZE;
		FindVehicleOnPos(tile, [&](const Vehicle *v) {
			const RoadVehicle *rv = RoadVehicle::From(v);
			// Other parts are skipped, since the length of the first one already includes them.
			if (rv == nullptr || !rv->IsPrimaryVehicle() || rv->IsCrashed()) return;
			if (DirToDiagDir(rv->direction) == heading && rv->drive_state >= RVS_IN_ROAD_STOP) this->Enter(rv);
		});
	}
}

void RoadStop::Entry::CheckIntegrity(const RoadStop *rs) const
{
	// From a stop further south the new count would miss the tiles before it.
	if ((rs->status & ROADSTOP_BASE) == 0) return;
	Entry fresh;
	// The side is passed on because the fresh entry is neither of the stop's own and couldn't find
	// it out.
	fresh.Rebuild(rs, this == rs->east_entry.get() ? 1 : 0);
	if (fresh != *this) NOT_REACHED();
}

// A stop that fills the gap between two lines makes one of them: the walk ends at the north end of
// the first, and the entries then reach the south end of the second.
void RoadStop::MakeDriveThrough() { ConnectLine(FindNorthEnd(this->tile)); }

void RoadStop::ClearDriveThrough()
{
	const TileIndexDiff step = GetStepSouth(this->tile);
	const TileIndex north = this->tile - step;
	const TileIndex south = this->tile + step;
	// Both neighbours are compared with this tile, so that must happen before it is cleared.
	const bool has_north = IsDriveThroughRoadStopContinuation(this->tile, north);
	const bool has_south = IsDriveThroughRoadStopContinuation(this->tile, south);

	DoClearSquare(this->tile);
	// The tile is clear by now, so the two parts no longer touch. The northern one has to look for
	// its end, while the southern neighbour is the north end of its own part.
	if (has_north) ConnectLine(FindNorthEnd(north));
	if (has_south) ConnectLine(south);
	this->east_entry = this->west_entry = nullptr;
	this->status &= ~ROADSTOP_BASE;
}
