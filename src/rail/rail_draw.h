/**
 * How rail tiles are put together from pictures.
 */
#pragma once

#include "grid/slope_type.h"
#include "grid/track_type.h"
#include "rail/rail.h"

struct TileInfo;

/** Whether an add-on brings the pictures of a type's tracks; these are drawn on any ground. */
inline bool HasCustomTracks(const RailtypeInfo *rti) { return rti->sprite_groups[RTSG_GROUND] != nullptr; }

/** The corner whose half stays dry when the sea covers the other one; CORNER_INVALID when it covers none. */
Corner GetDryCorner(Slope tileh);
/** Foundation, ground and tracks; *ti rises to what is on top. */
void DrawTrackBits(TileInfo *ti, TrackBits tracks);
void DrawTrainDepot(TileInfo *ti);
