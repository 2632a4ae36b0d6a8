/** What is around a road vehicle: others in its way, slower ones to overtake, and trains on level crossings. */
#include <cstdlib>

#include "catalogue/sounds.h"
#include "catalogue/texts/news.h"
#include "command/news.h"
#include "command/script_event.h"
#include "map/tunnelbridge_map.h"
#include "road/road_map.h"
#include "sound/sound_func.h"
#include "station/station_func.h"
#include "text/strings_func.h"
#include "vehicle/road/roadveh_drive.h"
#include "vehicle/vehicle_position.h"

namespace {

/** How far ahead of a vehicle others are in its way, by its direction. */
constexpr int8_t dist_x[DIR_END] = {-4, -8, -4, -1, 4, 8, 4, 1};
constexpr int8_t dist_y[DIR_END] = {-4, -1, 4, 8, 4, 1, -4, -8};
/** How far away they are looked for on other tiles; there the end of the longest reach doesn't count. */
constexpr int8_t tile_dist_x[DIR_END] = {-3, -6, -3, 0, 3, 6, 3, 0};
constexpr int8_t tile_dist_y[DIR_END] = {-3, 0, 3, 6, 3, 0, -3, -6};

bool IsWithin(int offset, int reach)
{
	return reach < 0 ? reach < offset && offset <= 0 : 0 <= offset && offset < reach;
}

/**
 * The search for the nearest vehicle in the way.
 *
 * All that it can find stand on the tiles that it reaches. Only vehicles in tunnels and on bridges are listed under the
 * tile where they went in; whoever can get in their way from there is on that tile, too.
 */
struct RoadVehFindData {
	int x;
	int y;
	const RoadVehicle *searcher;
	Direction dir;
	bool any; ///< the first one is as good as the nearest
	RoadVehicle *best = nullptr;
	int best_diff = INT32_MAX;

	void Look(Vehicle *other)
	{
		constexpr int SAME_LEVEL = 6;
		const int dx = other->x_pos - this->x;
		const int dy = other->y_pos - this->y;
		if (!IsWithin(dx, dist_x[this->dir]) || !IsWithin(dy, dist_y[this->dir])) return;
		if (other->type != VEH_ROAD || other->direction != this->dir || other->IsInDepot()) return;
		if (std::abs(other->z_pos - this->searcher->z_pos) >= SAME_LEVEL) return;
		if (other->First() == this->searcher->First()) return;

		const int diff = std::abs(dx) + std::abs(dy);
		if (diff > this->best_diff || (diff == this->best_diff && other->index > this->best->index)) return;
		this->best = RoadVehicle::From(other);
		this->best_diff = diff;
	}

	void LookOnTile(TileIndex tile)
	{
		HasVehicleOnPos(tile, [this](Vehicle *other) {
			this->Look(other);
			return this->any && this->best != nullptr;
		});
	}

	void LookAhead()
	{
		const int end_x = this->x + tile_dist_x[this->dir];
		const int end_y = this->y + tile_dist_y[this->dir];
		const TileIndex here = TileVirtXY(this->x, this->y);
		const TileIndex ahead = TileVirtXY(end_x, end_y);
		this->LookOnTile(here);
		if (ahead == here || (this->any && this->best != nullptr)) return;
		this->LookOnTile(ahead);
		for (TileIndex beside : {TileVirtXY(this->x, end_y), TileVirtXY(end_x, this->y)}) {
			if (beside != here && beside != ahead) this->LookOnTile(beside);
		}
	}
};

} // namespace

RoadVehicle *RoadVehFindCloseTo(RoadVehicle *v, int x, int y, Direction dir, bool update_blocked_counter)
{
	constexpr unsigned PATIENCE = 1480; ///< ticks
	RoadVehicle *front = v->First();
	if (front->reverse_counter != 0) return nullptr;

	RoadVehFindData search{x, y, v, dir, !update_blocked_counter};
	if (front->drive_state == RVS_WORMHOLE) {
		search.LookOnTile(v->tile);
		search.LookOnTile(GetOtherTunnelBridgeEnd(v->tile));
	} else {
		search.LookAhead();
	}

	if (search.best == nullptr) {
		front->blocked_counter = 0;
		return nullptr;
	}
	if (update_blocked_counter && ++front->blocked_counter > PATIENCE) return nullptr;
	return search.best;
}

/* Overtaking. */

namespace {

struct OvertakeData {
	const RoadVehicle *v;
	const RoadVehicle *u; ///< to be overtaken
	TileIndex tile;
	Trackdir trackdir; ///< of both
};

/** Whether a tile is no place to overtake: streets meet there, a crossing is closed, or somebody is on it. */
bool CheckRoadBlockedForOvertaking(const OvertakeData &od)
{
	constexpr uint16_t STRAIGHT = 1 << TRACKDIR_X_NE | 1 << TRACKDIR_Y_SE | 1 << TRACKDIR_X_SW | 1 << TRACKDIR_Y_NW;
	const TrackStatus status = GetRoadStatusFor(od.v, od.tile);
	const TrackdirBits trackdirs = TrackStatusToTrackdirBits(status);
	if (!HasBit(trackdirs, od.trackdir) || (trackdirs & ~STRAIGHT) != 0) return true;
	if (TrackStatusToRedSignals(status) != TRACKDIR_BIT_NONE) return true;
	return HasVehicleOnPos(od.tile, [&od](const Vehicle *other) {
		return other->type == VEH_ROAD && other->First() == other && other != od.v && other != od.u;
	});
}

} // namespace

void RoadVehCheckOvertake(RoadVehicle *v, const RoadVehicle *u)
{
	constexpr uint8_t COUNTER_PAST_STANDING = 17; ///< it is passed sooner
	const bool u_stands = u->speed == 0 || u->IsStopped();
	if (u->max_speed >= v->max_speed && !u_stands) return;
	if (v->road_type == ROADTYPE_TRAM || v->HasArticulatedPart()) return;
	if (IsTileType(v->tile, MP_STATION) || IsTileType(u->tile, MP_STATION)) return;
	if (v->direction != u->direction || !IsDiagonalDirection(v->direction)) return;
	if (v->drive_state >= RVS_IN_ROAD_STOP || !IsDiagonalTrackdir(static_cast<Trackdir>(v->drive_state))) return;

	const DiagDirection dir = DirToDiagDir(v->direction);
	for (TileIndex tile : {v->tile, TileAddByDiagDir(v->tile, dir)}) {
		if (CheckRoadBlockedForOvertaking({v, u, tile, DiagDirToDiagTrackdir(dir)})) return;
	}
	v->overtaking_counter = u_stands ? COUNTER_PAST_STANDING : 0;
	v->overtaking = RVC_OVERTAKING;
}

/* Trains. */

static bool IsHitByTrain(const RoadVehicle *part)
{
	constexpr int HEIGHT = 6;
	constexpr int REACH = 4;
	return HasVehicleOnPosXY(part->x_pos, part->y_pos, [part](const Vehicle *other) {
		return other->type == VEH_TRAIN && std::abs(other->z_pos - part->z_pos) <= HEIGHT &&
			   std::abs(other->x_pos - part->x_pos) <= REACH && std::abs(other->y_pos - part->y_pos) <= REACH;
	});
}

static void CrashWithTrain(RoadVehicle *v)
{
	constexpr int LOST_RATING = -160;
	constexpr unsigned SHOCKED_AREA = 22;
	const unsigned victims = v->Crash();
	SendScriptEvent(v->owner, {.type = AI_ET_VEHICLE_CRASHED,
								  .vehicle = v->index,
								  .crash_site = v->tile,
								  .crash_reason = CRASH_RV_LEVEL_CROSSING});
	SetDParam(0, victims);
	AddVehicleNewsItem(
		victims == 1 ? TXT_NEWS_CRASH_CROSSING_DRIVER : TXT_NEWS_CRASH_CROSSING, NEWS_SUB_ACCIDENT, v->index);
	ModifyStationRatingAround(v->tile, v->owner, LOST_RATING, SHOCKED_AREA);
	SndPlayVehicleFx(SND_EXPLOSION, v);
}

/** The first part from this one on that is on a level crossing; mostly there is none. */
static const RoadVehicle *FindPartOnCrossing(const RoadVehicle *part)
{
	while (part != nullptr && !IsLevelCrossingTile(part->tile)) part = part->Next();
	return part;
}

[[gnu::noinline]] static bool CrashesOnCrossing(RoadVehicle *v, const RoadVehicle *part)
{
	for (; part != nullptr; part = FindPartOnCrossing(part->Next())) {
		if (!IsHitByTrain(part)) continue;
		CrashWithTrain(v);
		return true;
	}
	return false;
}

bool RoadVehCheckTrainCrash(RoadVehicle *v)
{
	const RoadVehicle *part = FindPartOnCrossing(v);
	return part != nullptr && CrashesOnCrossing(v, part);
}
