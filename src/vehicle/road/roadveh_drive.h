/**
 * What a driver asks before each step: which way, who is ahead, may I overtake?
 */
#pragma once

#include "vehicle/road/roadveh.h"

struct RoadStop;

/* Ways. Turning round is a trackdir, too; INVALID_TRACKDIR tells a vehicle to wait. */

/** What the front takes on a tile that it enters, or turns round on, moving in a direction. */
Trackdir RoadFindPathToDest(RoadVehicle *v, TileIndex tile, DiagDirection enterdir);
/** The trackdir on which a vehicle turns round that came in moving in a direction. */
Trackdir GetTurnRoundTrackdir(DiagDirection enterdir);
/** What another part than the front takes: it drives where `prev` has driven. */
Trackdir FollowPreviousRoadVehicle(
	const RoadVehicle *v, const RoadVehicle *prev, TileIndex tile, DiagDirection enterdir, bool already_reversed);
/** What a tile offers a vehicle; nothing beyond the map. */
TrackStatus GetRoadStatusFor(const RoadVehicle *v, TileIndex tile);

/* Traffic. */

/** Who stands in a vehicle's way at a world position; null when it has waited so long that it drives through them. */
RoadVehicle *RoadVehFindCloseTo(RoadVehicle *v, int x, int y, Direction dir, bool update_blocked_counter = true);
/** Goes over to the other lane when that takes it past a slower vehicle. */
void RoadVehCheckOvertake(RoadVehicle *v, const RoadVehicle *u);
/** Whether a train has hit it on a level crossing; the crash is done then. */
bool RoadVehCheckTrainCrash(RoadVehicle *v);

/* Ends. */

/** A tick of a crashed vehicle; false when nothing is left of it. */
bool HandleCrashedRoadVeh(RoadVehicle *v);

/** Heard when it starts. */
void StartRoadVehSound(const RoadVehicle *v);
/** Its stop; null when there is none on its tile. */
RoadStop *GetRoadStopOf(const RoadVehicle *v);
