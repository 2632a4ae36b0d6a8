/**
 * Buildings, one function for each.
 *
 * A building stands on one tile: a model inside 0 to 16 units whose walls stand on whole units. Walls that the game
 * repaints use the ramp `brick`, and nothing else in a house does.
 */
#pragma once

#include "solid.h"

namespace art::world {

extern const Paint WHITE, CREAM, BRICK, TILE, SLATE, LEAD, COPPER, FLAT, STONE, HEDGE, THATCH, DARK;

void Chimney(Model &m, double x, double y, double z0, double z1, const Paint &paint = BRICK, double width = 1.0);
void Hedge(Model &m, double x0, double y0, double x1, double y1, double height = 3);
/** Small clipped tree or bush. */
void Bush(Model &m, double x, double y, double radius, double height, const Paint &paint = HEDGE);
void Person(Model &m, double x, double y, Tone coat = {R::BLUE, 4}, double z = 0);
/** Parked car, 3.6 by 2 units. */
void Car(Model &m, double x, double y, Tone colour = {R::RED, 4}, Axis along = Axis::X);
/** Small palm in a yard. */
void Palm(Model &m, double x, double y, double height = 16, double lean = 0.6);
/** Heap with a rounded top and a wavy foot. */
void Heap(Model &m, double x, double y, double rx, double ry, double height, const Paint &paint, int seed = 1);

// temperate
Model Cottages();
Model Pair();
Model Terrace();
Model Halftimbered();
Model Shops();
Model CornerShop();
Model Store();
Model SmallFlats();
Model Tenement();
Model Cinema();
Model Office();
Model Church();
Model Park();
Model Theatre();
Model Warehouse();
Model SilverTerraces();
Model Fountain();

Model WhiteOfficeTower();
/** Exactly as large as the game expects: its lift moves from row 60 to row 24 at column 14. */
Model LiftTower();
Model Hotel(); ///< two tiles along y
Model Rider();
Model PondPark();
Model BusinessCentre();
Model Administration();
Model OldStadium(); ///< 2 x 2 tiles, like the next two
Model NewStadium();
Model ShoppingCentre();
Model RoundFlats();
Model TallFlats();
Model SlabTower();
Model SlantedTower();

// arctic
/** The same model after a snowfall: faces that look up turn white, but for the edges of the eaves. */
Model Snowed(const Model &model);
Model LogHouse();
Model RedFlats();
Model YellowHouse();
Model TurfCottage();
Model WhiteChurch();
Model BlueHouse();
Model VillageShop();
Model TurretHouse();
Model PaperMill();
Model CopperOffice();
Model BlueOffice();
Model StripedOffice();
Model HunterHut();
Model MountainHotel(); ///< two tiles along y
Model GlassShop();
Model DarkTower();
Model OfficeSlab(); ///< two tiles along x

// tropic
Model WhiteHouse();
Model ClayHouse();
Model DesertHomes();
Model Mission();
Model Villa();
Model WhiteFlats();
Model StairFlats();
Model Arcade();
Model WaterTower();
Model TiledFountain();
Model StiltFlats();
Model TwinSlabs(); ///< two tiles along x
Model OldTropicFlats();
Model GoldenTower();

// toyland
Model BlockChurch();
Model BrickHouse();
Model ShoeBox();
Model DrumHouse();
Model CakeShop();
Model SnowGlobe();
Model AlphabetTower();
Model RocketTower();
Model RingTower();
Model MusicBox();
Model BeeHive();
Model LanternHouse();
Model CuckooClock();
Model BirdHouse();
Model ToyCarriage(); ///< two tiles along y
Model Thimble();
Model DrawerChest();
Model TinDrummer();

// building sites, each in two steps
Model SitePit();
Model CottageSite(bool roofed);
Model BlockSite(bool full);
Model TowerSite(bool full);
Model HallSite(bool walled);

// works
Model MineTower(double turn = 0.2);
Model MineWashery();
Model MineOffice();
Model MineBunker();
Model MineHeaps();
Model SpoilHeap();
Model CoolingTower();
Model BoilerHouse();
Model TurbineHall();
Model Transformers();
Model Farm();
Model SweetMixer();
Model SweetOven();
Model SweetJars();
Model SugarMountain();
Model SugarCrusher();

} // namespace art::world
