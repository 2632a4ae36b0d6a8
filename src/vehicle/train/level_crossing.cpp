/**
 * Barriers of level crossings.
 *
 * Invariant: they are down while a train is on the crossing, is about to enter it, or has reserved its way over it.
 */
#include "catalogue/sounds.h"
#include "grid/track_func.h"
#include "rail/rail_map.h"
#include "road/road_map.h"
#include "sound/sound_func.h"
#include "vehicle/train/train.h"
#include "vehicle/train/train_drive.h"
#include "vehicle/vehicle_position.h"
#include "viewport/viewport_func.h"

// Looks one tile ahead, through the side where this part leaves its own. The tile counts only if
// it is a crossing of the same owner whose rails run that way; otherwise the result is
// INVALID_TILE.
TileIndex TrainApproachingCrossingTile(const Train *v)
{
	if (!TrainCanLeaveTile(v)) return INVALID_TILE;
	const DiagDirection side = TrainExitDir(v->direction, v->track_bits);
	const TileIndex tile = TileAddByDiagDir(v->tile, side);
	// Past the edge of the map there is no tile to read, so this is tested first.
	if (tile >= MapSize() || !IsLevelCrossingTile(tile)) return INVALID_TILE;
	if (GetCrossingRailAxis(tile) != DiagDirToAxis(side)) return INVALID_TILE;
	if (!IsTileOwner(tile, v->owner)) return INVALID_TILE;
	// Only the front holds the rail types for the whole train, so other parts are not asked.
	return v->IsFrontEngine() && !HasBit(v->compat_rail_types, GetRailType(tile)) ? INVALID_TILE : tile;
}

static bool IsTrainApproaching(TileIndex crossing)
{
	const DiagDirection along = AxisToDiagDir(GetCrossingRailAxis(crossing));
	const auto approaches = [crossing](Vehicle *vehicle) {
		const Train *t = Train::From(vehicle);
		// A train beside the crossing may be heading away from it, so its next tile is compared.
		return t != nullptr && t->IsFrontEngine() && !t->IsCrashed() && TrainApproachingCrossingTile(t) == crossing;
	};
	return HasVehicleOnPos(TileAddByDiagDir(crossing, along), approaches) ||
		   HasVehicleOnPos(TileAddByDiagDir(crossing, ReverseDiagDir(along)), approaches);
}

void UpdateLevelCrossing(TileIndex tile, bool sound)
{
	// Any part counts here, wagons and wrecks too, unlike for trains that approach.
	const bool has_train = HasVehicleOnPos(tile, [](Vehicle *v) { return v->type == VEH_TRAIN; });
	const bool barred = has_train || IsTrainApproaching(tile) || HasCrossingReservation(tile);
	// The bell and the redrawing belong to a change only, and the bell to closing.
	if (barred == IsCrossingBarred(tile)) return;
	if (barred && sound) SndPlayTileFx(SND_LEVEL_CROSSING, tile);
	SetCrossingBarred(tile, barred);
	MarkTileDirtyByTile(tile);
}

// Closes without looking for a train, so the caller must know of one. It never opens a crossing;
// that takes UpdateLevelCrossing.
void MaybeBarCrossingWithSound(TileIndex tile)
{
	if (!IsLevelCrossingTile(tile) || IsCrossingBarred(tile)) return;
	SetCrossingBarred(tile, true);
	SndPlayTileFx(SND_LEVEL_CROSSING, tile);
	MarkTileDirtyByTile(tile);
}
