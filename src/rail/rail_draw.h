/**
 * How rail tiles are put together from pictures.
 */
#pragma once

#include "gfx/sprite_type.h"
#include "grid/direction_type.h"
#include "grid/slope_type.h"
#include "grid/tile_type.h"
#include "grid/track_type.h"
#include "rail/rail.h"

struct TileInfo;

/** The rails of a straight track without ground: an add-on's, if it brings the tracks of the type. */
SpriteID GetStraightRails(const RailtypeInfo *rti, TileIndex tile, Axis axis);

/** The corner whose half stays dry when the sea covers the other one; CORNER_INVALID when it covers none. */
Corner GetDryCorner(Slope tileh);
/** Foundation, ground and tracks; *ti rises to what is on top. */
void DrawTrackBits(TileInfo *ti, TrackBits tracks);
void DrawTrainDepot(TileInfo *ti);
