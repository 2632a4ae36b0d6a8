/**
 * Industries, tile by tile.
 *
 * What an industry makes lies in the open or stands on its roof. Halls that the game paints in the industry's own
 * colour use the owner's ramp.
 */
#pragma once

#include "houses.h"

namespace art::world {

// mines
Model MineTowerSite(bool framed);
Model CopperSmelter(); ///< its smoke starts at (6, 6), 43 pixels above the ground
Model IronLoader();
Model Digger(); ///< around its middle, arm towards +x
Model PitLorry(const Paint &load);
Model OilPump(int position);
Model GoldCabin();
Model GoldMill();
Model GoldTower(double turn);

// wood and paper
Model SawShed();
Model SawOffice();
Model SawHall();
Model PlankStacks();
Model LogPile();
Model PaperChips();
Model PaperDigester();
Model PaperTanks();
enum class HallPart : uint8_t { FIRST, MIDDLE, LAST };
Model PaperMachine(HallPart part); ///< along x

// refinery and oil rig
Model RefineryColumns();
Model RefineryTanks();
Model RefineryIntake();
Model RefineryFlare();
Model RefineryBalls();
Model RefineryControl();
Model RigLegs(bool deck);
enum class Rig : uint8_t { HELIPAD, DERRICK, QUARTERS, TANKS, FLARE };
Model RigPart(Rig part);

// steel, food, factories, banks
Model BlastFurnace();
Model HotStoves();
Model RollingHall(bool end); ///< along x
Model OreCrane();
Model SteelSlabs();
Model FoodHall();
Model FoodSilos();
Model ColdStore();
Model FoodPacking();
Model FactoryHall();
Model FactoryChimney();
Model FactoryOffice();
enum class Goods : uint8_t { STEEL, PAPER, COPPER };
Model FactoryYard(Goods goods);
Model Bank(); ///< two tiles along x

// water
Model PumpHouse();
Model WaterBasin();

/** Farms are one plan with the walls and roofs of their climate. */
enum class FarmStyle : uint8_t { TEMPERATE, ARCTIC, TROPIC };
enum class FarmPart : uint8_t { HOUSE, BARN, SILO, STABLE, MACHINES, ORCHARD, END };
Model FarmOf(FarmPart part, FarmStyle style);

// toyland
Model SweetWrapper();
Model BatteryPlants(int stage); ///< 4: picked
Model ColaWell();
Model ToyShop(); ///< 2 x 2 tiles
Model ToyFactoryHall();
Model ToyPaintShop();
Model ToyStore();
Model ToyEngineHouse();
Model PlasticFountain(int frame);
Model BottlingHall();
Model FizzyTank();
Model BottleBelt();
Model BottleCrates();
Model BubbleEngine();
Model BubbleOrgan(); ///< pipes end where the bubbles start
Model SoapTank();
Model SugarTrack();
Model SugarSacks();

// toyland's machines and their moving parts
Model ToyPress();
Model ToyPressHead();
Model ToyMould();
Model ToyBlock();
Model ToyTeddy();
Model BubbleCatcher();
Model BubblePiston();
Model BubbleScaffold();
enum class Toffee : uint8_t { FACE, STEP, CART };
Model ToffeeQuarry(Toffee part);
Model ToffeeHammer();
Model ToffeeEngine();
Model SieveTower();
Model SugarSieve(int load);
Model SugarPile(int size);

} // namespace art::world
