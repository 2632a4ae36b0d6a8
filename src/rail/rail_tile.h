/**
 * What the commands, the procedures and the pictures of rail tiles ask of each other.
 */
#pragma once

#include "command/command_type.h"
#include "grid/track_type.h"

struct TileInfo;

/** Whether a line of track leads from one tile to another; turns the trackdir round when it leads the other way. */
CommandCost ValidateAutoDrag(Trackdir *trackdir, TileIndex start, TileIndex end);

void DrawTile_Track(TileInfo *ti);
