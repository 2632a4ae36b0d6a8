/**
 * Bell: a view is drawn or clicked, and needs what stands in the world.
 *
 * Ground and tiles come from the tile procedures of `grid/landscape.h`; everything else is asked here.
 */
#pragma once

#include "grid/map.h"
#include "viewport/viewport_type.h"

struct BaseStation;
struct Vehicle;

/**
 * How much farther to the right and bottom a picture may reach from far away, in pixels of the world: both its place
 * and its size are rounded up to pixels of the screen.
 */
constexpr int GetRounding(ZoomLevel zoom) { return 2 * (ScaleByZoom(1, zoom) - 1); }

/** Vehicles in the area, a part of a view, add their pictures. */
void ViewportAddVehicles(const ViewPort &view, DrawPixelInfo *dpi);

/** Towns, stations, waypoints and signs in the area add their labels, as far as the player wants to see them. */
void ViewportAddTownNames(DrawPixelInfo *dpi);
void ViewportAddStationNames(DrawPixelInfo *dpi);
void ViewportAddSigns(DrawPixelInfo *dpi);

/** Measures and places all labels again: the letters, the language or the whole world are others. */
void UpdateAllVirtCoords();

/* A click on a label opens its window; false when there is none at that point. */
bool CheckClickOnTown(const ViewPort *vp, int x, int y);
bool CheckClickOnStation(const ViewPort *vp, int x, int y);
bool CheckClickOnSign(const ViewPort *vp, int x, int y);

/** The station or waypoint whose name is at a point of the screen; null when there is none. */
const BaseStation *GetStationOfName(const ViewPort *vp, int x, int y);
/** The vehicle at a point of the screen; null when there is none. */
Vehicle *CheckClickOnVehicle(const ViewPort *vp, int x, int y);
/** A vehicle was clicked: its window opens. */
void HandleClickOnVehicle(Vehicle *v);

/** Where a vehicle that the view follows is now; false when it is gone. */
bool GetVehiclePosition(uint16_t vehicle, int *x, int *y, int *z);

/** Centres the main view on a world point; when it was there already, an open small map follows it. */
bool ScrollMainWindowTo(int x, int y, int z, bool instant = false);
