/** Parts that many vehicles share. */
#pragma once

#include "textures.h"
#include "vehicles.h"

namespace art::world {

void Bogies(Model &m, double from = -3.4, double to = 3.4, double half_width = 1.0);
void Pantograph(Model &m, double roof);
/** What lies heaped in an open wagon. */
void Mound(Model &m, const Paint &load);

struct Panes {
	double from = 1; ///< where they begin and, at the other end, stop
	double low = 2.6, high = 5.2;
	double pitch = 3;
	double shade = 0.4;
};
/** A row of dark panes with posts between them. */
Texture Glazing(const Panes &panes);

void Wheels(Model &m, double front, double back);
struct HullPlan {
	double length = 22.0, width = 5.2, bow = 5.5;
};
/** Hull with a pointed bow, 7 pixels high; sides stand out towards the deck. */
void Hull(Model &m, const HullPlan &plan = {});
void Funnel(Model &m, double x, double radius, double foot, double top);

/** Thick yellow ones. */
void ToyWheels(Model &m, std::initializer_list<double> places, double height);
/** A lorry's cab. */
void Cab(Model &m);

} // namespace art::world
