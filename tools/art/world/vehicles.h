/**
 * Trains, lorries, ships and aeroplanes as solid models.
 *
 * A vehicle is built along +x around the middle of the ground (or water) it stands on; Model::Turn gives it its eight
 * directions. Running gear is nearly black, bodies are company colour, and what is loaded shows above the sides.
 */
#pragma once

#include "solid.h"

namespace art::world {

extern const Paint OWNER, OWNER_ROOF, BLACK, GEAR, COACH_WHITE, LOOSE_COAL;

/** Thin flat part; seen from above, below and at its edges. */
void Plate(Model &m, std::vector<Point> corners, double thickness, const Paint &paint, bool turned = false);

// 7.3 units long, 2.6 wide, roofs at 9 to 10 pixels
Model Wagon(bool coal);
Model Coach();
Model Railcar(bool electric = false);

// 6.8 units long, 2.5 wide
Model Tipper(bool coal);
Model Van();
Model Bus();

// 20 to 22 units long
Model Freighter();
Model Ferry();

Model Airliner();

// toyland
Model ToyEngine();
Model ToyWagon();
Model DuckFerry();
Model PaperBoat();
Model Biplane();

} // namespace art::world
