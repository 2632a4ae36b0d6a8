/**
 * What the commands, the procedures and the pictures of rail tiles ask of each other.
 */
#pragma once

#include "command/command_type.h"
#include "grid/slope_type.h"
#include "grid/track_type.h"

struct TileInfo;
struct Train;
struct Vehicle;

/** The corner that a single track runs around; CORNER_INVALID for straight tracks and for more than one. */
Corner GetCornerOfTrack(TrackBits tracks);

/** Whether a line of track leads from one tile to another; turns the trackdir round when it leads the other way. */
CommandCost ValidateAutoDrag(Trackdir *trackdir, TileIndex start, TileIndex end);

/**
 * A track is about to change: the train that has reserved it gives back its whole path. It is returned, to reserve
 * again when the change is done.
 */
Train *FreePathOverTrack(TileIndex tile, Track track);

/* Procedures of the tile type. */
void DrawTile_Track(TileInfo *ti);
void TileLoop_Track(TileIndex tile);
CommandCost TerraformTile_Track(TileIndex tile, DoCommandFlag flags, unsigned z_new, Slope tileh_new);
uint32_t VehicleEnter_Track(Vehicle *v, TileIndex tile, int x, int y);
CommandCost ClearTrainDepot(TileIndex tile, DoCommandFlag flags);
