/** Engines, power cars, ships and aircraft of all generations, built from a few plans. */
#pragma once

#include "vehicles.h"

namespace art::world {

/** A steam engine with its tender. */
struct SteamPlan {
	double boiler = 2.5, radius = .98; ///< length and half the thickness
	double chimney = 4.5, mouth = .42; ///< height above the boiler, half its width
	double dome = .45;
	double tender = 2.3; ///< length
	bool plough = false, covered = false, closed_cab = false, cow_catcher = false;
	bool tanks = false, black = false, striped = false; ///< tells it from others in lists
};
Model SteamEngineOf(const SteamPlan &plan);

/** A diesel, electric, monorail or maglev engine. */
struct LocoPlan {
	double front = 0, back = 0; ///< length of the slanted ends
	double tip = 3.8;           ///< height of the front's lower edge
	double front_bonnet = 0, back_bonnet = 0;
	bool windows = false; ///< for passengers
	bool grilles = false, white_band = false;
	int pantographs = 0;
	bool smooth = false; ///< no wheels
	bool ribbed_roof = false;
};
Model Loco(const LocoPlan &plan);

Model Tanker();
Model Hovercraft();

enum class Tail : uint8_t { PLAIN, HIGH, TRIPLE, NONE };

/** An aeroplane; lengths in units, seen from its middle. */
struct PlanePlan {
	double length = 15, radius = 1.1;
	double nose = 1.6;                          ///< length of the pointed end
	double span = 7.8, chord = 3.4, sweep = .8; ///< half span, width at the root, how far the tips lie behind
	bool high_wing = false;
	int props = 0; ///< engines with propellers, on the wings (an odd one at the nose)
	int jets = 0;  ///< below the wings
	int tail_jets = 0;
	Tail tail = Tail::PLAIN;
	bool hump = false, delta = false, ribbed = false, canard = false;
};
Model Plane(const PlanePlan &plan);

struct CopterPlan {
	double cabin = 3, radius = 1.2, boom = 5;
	bool bubble = false, fan = false;
	Tone body = {R::COMPANY, 4.6};
};
Model Helicopter(const CopterPlan &plan);

// toyland
Model ToyBee();
Model BalsaPlane();
Model PaperDart();
Model TeaCupSaucer();
Model ToyRocketPlane();
Model ToyEngineWithKey();
Model ToyEngineWithBell();
Model ToyDiesel();
Model ToyElectric();
Model ToyLadybird();
Model ToyBonbon();

} // namespace art::world
