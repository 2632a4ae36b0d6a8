/**
 * What a loaded game needs besides its chunks: everything that isn't saved, because it follows from what is.
 */
#pragma once

#include <cstdint>
#include <vector>

#include "vehicle/engine_type.h"

struct Engine;
struct SavegameVersion;

/** Makes a game of what was loaded from a file of this version; what can't be played is thrown as a `SaveLoadError`. */
void AfterLoadGame(const SavegameVersion &from);

/* The parts of the pass. */

/** Saved records of engines wait until the engines are there; those of a game that couldn't be loaded are forgotten. */
Engine *GetTempDataEngine(EngineID index);
void ForgetTempDataEngines();
/** Gives an engine what is saved of one: all that changes while a game runs. */
void TakeSavedFigures(Engine *e, const Engine &saved);
/** Does so for all engines. */
void CopyTempEngineData();
/** Tells every part its front, and every chain of shared orders its list. Chains must have an end. */
void CompleteChains(bool part_of_load);
/** Vehicles whose engine has gone with its add-on become the first one of their type. */
void CheckValidVehicles();
/** Links, lists of orders, pictures and all that is remembered of vehicles; also when add-ons are loaded again. */
void AfterLoadVehicles(bool part_of_load);
/** Finds the partner of each head of trains with two. */
void ConnectMultiheadedTrains();
void AfterLoadCargoPayments();
/** Aircraft whose airport is gone look for another one. */
void RescueLostAircraft();

/** What follows from the tiles of stations: how far they spread. */
void AfterLoadStationTiles();
void AfterLoadStations();
void AfterLoadRoadStops();

/** Counts the houses and people of all towns again, and removes what is left of buildings that have gone. */
void UpdateHousesAndTowns();

/* With other add-ons the rail types may have other numbers. */

/** Which types the numbers on the map stand for. */
std::vector<uint32_t> GetRailTypeLabels();
/** Gives tracks the numbers that their types have now. Those whose type has gone become ordinary rails. */
void KeepRailTypes(const std::vector<uint32_t> &labels);
/** Does so for a loaded game. */
void AfterLoadLabelMaps();
