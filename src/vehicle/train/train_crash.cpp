/**
 * How trains collide, and what becomes of the wrecks.
 *
 * Invariant: the track below a wreck is reserved, so that no train runs into it, until its part there is gone.
 */
#include <cstdlib>

#include "base/random_func.h"
#include "cargo/floating_texts.h"
#include "catalogue/sounds.h"
#include "catalogue/texts/news.h"
#include "command/news.h"
#include "command/script_event.h"
#include "grid/track_func.h"
#include "map/tunnelbridge_map.h"
#include "rail/pbs.h"
#include "rail/rail_map.h"
#include "rail/signal.h"
#include "road/road_map.h"
#include "sound/sound_func.h"
#include "station/station_func.h"
#include "station/station_map.h"
#include "text/strings_func.h"
#include "vehicle/effectvehicle.h"
#include "vehicle/train/train.h"
#include "vehicle/train/train_drive.h"
#include "vehicle/vehicle_move.h"
#include "vehicle/vehicle_position.h"
#include "window/window_func.h"

/* Crashing. */

/** The piece of track below a part; INVALID_TRACK in a depot. */
static Track GetTrackBelow(const Train *u)
{
	if (u->track_bits == TRACK_BIT_DEPOT) return INVALID_TRACK;
	return u->track_bits == TRACK_BIT_WORMHOLE ? GetTunnelBridgeTrack(u->tile) : FindFirstTrack(u->track_bits);
}

void Train::ReserveTrackUnderConsist() const
{
	for (const Train *u = this; u != nullptr; u = u->Next()) {
		const Track track = GetTrackBelow(u);
		if (track == INVALID_TRACK) continue;
		if (this->IsCrashed()) {
			TryReserveRailTrack(u->tile, track);
		} else {
			TryReserveTrackBelowTrain(u->tile, track);
		}
	}
}

/** A train that runs has its platform whole; a wreck keeps only what lies below it. */
static void FreeEmptyPlatform(TileIndex below)
{
	const DiagDirection forward = AxisToDiagDir(GetRailStationAxis(below));
	const auto is_train = [](Vehicle *v) { return Train::From(v) != nullptr; };
	for (DiagDirection dir : {forward, ReverseDiagDir(forward)}) {
		for (TileIndex tile = below; IsSamePlatform(tile, below); tile = TileAddByDiagDir(tile, dir)) {
			if (!HasVehicleOnPos(tile, is_train)) UnreserveRailTrack(tile, GetRailStationTrack(tile));
		}
	}
}

static void FreePlacesOfParts(const Train *front)
{
	for (const Train *u = front; u != nullptr; u = u->Next()) {
		ClearPathReservation(u, u->tile, u->GetVehicleTrackdir());
		if (IsRailStationTile(u->tile)) FreeEmptyPlatform(u->tile);
		if (!IsTileType(u->tile, MP_TUNNELBRIDGE)) continue;
		SetTunnelBridgeReservation(GetOtherTunnelBridgeEnd(u->tile), false);
	}
}

unsigned Train::Crash(bool flooded)
{
	constexpr unsigned CREW = 4;
	constexpr uint16_t FLOODED_LONG_AGO = 4000;
	unsigned victims = 0;
	if (this->IsFrontEngine()) {
		victims = CREW;
		const bool has_way = (this->rail_flags & TF_STUCK) == 0 && this->track_bits != TRACK_BIT_DEPOT;
		if (has_way) FreeTrainTrackReservation(this);
		FreePlacesOfParts(this);
		const TileIndex crossing = TrainApproachingCrossingTile(this);
		if (crossing != INVALID_TILE) UpdateLevelCrossing(crossing);
		HideFillingPercent(&this->fill_text_effect);
	}
	victims += this->Vehicle::Crash(flooded);
	this->crash_ticks = flooded ? FLOODED_LONG_AGO : 1;
	this->ReserveTrackUnderConsist();
	return victims;
}

/** The number of victims. */
static unsigned TrainCrashed(Train *v)
{
	if (v->IsCrashed()) {
		v->ReserveTrackUnderConsist(); // the other train has given back what it ran into
		return 0;
	}
	const unsigned victims = v->Crash();
	SendScriptEvent(v->owner,
		{.type = AI_ET_VEHICLE_CRASHED, .vehicle = v->index, .crash_site = v->tile, .crash_reason = CRASH_TRAIN});
	return victims;
}

/* Collisions. */

/** Whether a part touches the front of another train. */
static bool IsHitBy(const Train *front, const Train *part)
{
	constexpr int REACH = 5;
	if (part->First() == front || part->track_bits == TRACK_BIT_DEPOT || part->owner != front->owner) return false;
	const int x = part->x_pos - front->x_pos;
	const int y = part->y_pos - front->y_pos;
	return x * x + y * y <= REACH * REACH && std::abs(part->z_pos - front->z_pos) <= REACH;
}

bool CheckTrainCollision(Train *v)
{
	constexpr int RATING_LOST = 160;
	constexpr unsigned RATING_RADIUS = 30;
	if (v->track_bits == TRACK_BIT_DEPOT) return false;

	unsigned victims = 0;
	const auto hit = [v, &victims](Vehicle *other) {
		Train *part = Train::From(other);
		if (part == nullptr || !IsHitBy(v, part)) return false;
		victims += TrainCrashed(v); // first: both give back track and reserve it again
		victims += TrainCrashed(part->First());
		return false; // there may be more
	};
	if (v->track_bits == TRACK_BIT_WORMHOLE) {
		HasVehicleOnPos(v->tile, hit);
		HasVehicleOnPos(GetOtherTunnelBridgeEnd(v->tile), hit);
	} else {
		HasVehicleOnPosXY(v->x_pos, v->y_pos, hit);
	}
	if (victims == 0) return false;

	SetDParam(0, victims);
	AddVehicleNewsItem(TXT_NEWS_CRASH_TRAINS, NEWS_SUB_ACCIDENT, v->index);
	ModifyStationRatingAround(v->tile, v->owner, -RATING_LOST, RATING_RADIUS);
	SndPlayVehicleFx(SND_TRAIN_COLLISION, v);
	return true;
}

/* Wrecks. */

/** Gives a piece of track back that a part of a wreck has left, unless another one lies there. */
static void FreeTrackOfWreck(TileIndex tile, Track track)
{
	if ((GetReservedTrackbits(tile) & TrackToTrackBits(track)) == TRACK_BIT_NONE) return;
	UnreserveRailTrack(tile, track);

	TrackBits remaining = TRACK_BIT_NONE;
	FindVehicleOnPos(tile, [&remaining](Vehicle *v) {
		const Train *t = Train::From(v);
		if (t == nullptr || !t->IsCrashed()) return;
		const Track below = GetTrackBelow(t);
		if (below != INVALID_TRACK) remaining |= TrackToTrackBits(below);
	});
	while (remaining != TRACK_BIT_NONE) TryReserveRailTrack(tile, RemoveFirstTrack(&remaining));
}

static void DeleteLastWagon(Train *front)
{
	Train *last = front->Last();
	const TileIndex tile = last->tile;
	const Track track = GetTrackBelow(last);
	const Owner owner = last->owner;
	if (last != front) {
		last->Previous()->SetNext(nullptr);
		front->ConsistChanged(false);
		if (front->track_bits == TRACK_BIT_DEPOT) SetWindowDirty(WCL_VEHICLE_DEPOT, front->tile);
	}
	last->Destroy();

	if (track != INVALID_TRACK) FreeTrackOfWreck(tile, track);
	if (IsLevelCrossingTile(tile)) UpdateLevelCrossing(tile);
	if (IsTileType(tile, MP_TUNNELBRIDGE) || IsRailDepotTile(tile)) {
		UpdateSignalsOnSegment(tile, INVALID_DIAGDIR, owner);
	} else {
		SetSignalsOnBothDir(tile, track, owner);
	}
}

static void ExplodeSomewhere(Train *front)
{
	constexpr uint32_t LONGEST = 10; ///< in a shorter train some explosions are missing
	uint32_t r;
	if (!Chance16R(1, 7, r)) return;
	const Train *u = front;
	/* Of the upper half: ten times the whole number has no room in 32 bits, and hardly a wreck would burn. */
	for (uint32_t n = (r >> 16) * LONGEST >> 16; n > 0 && u != nullptr; n--) u = u->Next();
	if (u == nullptr) return;
	r = Random();
	CreateEffectVehicleRel(u, GB(r, 8, 3) + 2, GB(r, 16, 3) + 2, GB(r, 0, 3) + 5, EV_EXPLOSION_SMALL);
}

static void ShakeParts(Train *front)
{
	for (Train *u = front; u != nullptr; u = u->Next()) {
		if (u->IsHidden()) continue;
		u->direction = ShakeWreck(u->direction, Random());
		u->UpdateViewport(false, true);
		if (u->track_bits != TRACK_BIT_WORMHOLE) AfterSetTrainPos(u, false);
	}
}

bool HandleCrashedTrain(Train *v)
{
	constexpr uint16_t EXPLODES = 4;
	constexpr uint16_t BURNT_OUT = 200;
	constexpr uint16_t LIES_STILL = 240;
	constexpr uint16_t IS_CLEARED = 4440;
	const uint16_t state = ++v->crash_ticks;
	if (state == EXPLODES && !v->IsHidden()) CreateEffectVehicleRel(v, 4, 4, 8, EV_EXPLOSION_LARGE);
	if (state <= BURNT_OUT) ExplodeSomewhere(v);
	if (state <= LIES_STILL && v->tick_counter % 4 == 0) ShakeParts(v);
	if (state < IS_CLEARED || v->tick_counter % 32 != 0) return true;

	const bool is_last = v->Next() == nullptr;
	DeleteLastWagon(v);
	return !is_last;
}
