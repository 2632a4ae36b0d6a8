/**
 * What stands along railways, roads and coasts: platforms, signals, lamps, bridges, quay, lighthouse.
 *
 * Models are built in units around the north corner of their first tile. Things that vehicles drive through come in two
 * parts, one behind and one before the vehicle.
 */
#pragma once

#include "solid.h"

namespace art::world {

extern const Paint PAVEMENT, PYLON;

/** Platforms lie beside a track along y, 3 units deep; `near` ones before it. */
Model Platform(double tiles, bool near);
/** Roof on pillars in company colour. */
Model Canopy(double tiles, bool near);
Model StationHouse();

/** Street lamp whose arm hangs over the road, to the right or the left. */
Picture Lamp(bool right);
/** Lamp shaped like a bent candy stick. */
Picture CandyLamp();
/** Light signal: black head with one lit and one dark lamp on a grey mast. */
Picture LightSignal(bool red);

// bridges along y from tile `a` to tile `b`; the deck lies 8 pixels above the water
Model Girder(int a, int b, bool far, const Paint &paint);
Model Deck(int tiles, const Paint &surface, const Paint &paint);
Texture TrackTop();
Texture ToyTrackTop();
Texture RoadTop();
Model Pillar(double y, const Paint &paint);
Model Suspension(int a, int b, bool far, const Paint &paint);
Model TowerBeams(int a, int b, const Paint &paint);

Model Lighthouse();
Model Pier();
Model Buoy();
/** Half barriers of a level crossing: one at each side, over the arriving lane. */
Model Barriers(bool closed, Axis road = Axis::X);

} // namespace art::world
