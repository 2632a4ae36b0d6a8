/**
 * What a drag measures: a tooltip tells how long or wide it is, and how far it climbs.
 */
#pragma once

#include "base/geometry_type.h"
#include "viewport/tilehighlight_type.h"

/* From the start of the drag to `end`. */

void MeasureLine(Point end, int direction);
void MeasureArea(Point end);
/** Counts the pieces of a line of track. */
void MeasureTrack(HighLightStyle style, Point end);

/** Tells a length in tiles and, when there is one, a difference in height. */
void ShowLength(unsigned length, int height);
