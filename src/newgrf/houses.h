/**
 * Add-ons' say about houses.
 */
#pragma once

#include <optional>

#include "grid/tile_type.h"
#include "newgrf/callbacks.h"
#include "town/town_type.h"

struct TileInfo;
struct Town;

std::optional<uint16_t> GetHouseCallback(HouseCallback callback, uint32_t param1, uint32_t param2, HouseID house,
	Town *town, TileIndex tile, bool not_yet_constructed = false);
/** Whether an add-on's house may be torn down by the acting company. */
bool CanDeleteHouse(TileIndex tile);

/** The work of each tile loop; false when the house is gone. */
bool NewHouseTileLoop(TileIndex tile);
void AnimateNewHouseTile(TileIndex tile);
/** Obeys a callback that starts, stops or sets an animation. */
void ChangeHouseAnimationFrame(const GRFFile *file, TileIndex tile, uint16_t callback_result);
void DrawNewHouseTile(TileInfo *ti, HouseID house);

/* How many houses of each type and class there are, while add-ons care. */
void InitializeBuildingCounts();
void IncreaseBuildingCount(Town *t, HouseID house);
void DecreaseBuildingCount(Town *t, HouseID house);
/** Four bytes, from the lowest: houses of the type in the town and on the map, and the same for its class. */
uint32_t GetNumHouses(HouseID house, const Town *t);
/** The number of a file's class of houses in this game; 0 when there are too many. */
uint16_t AllocateHouseClassID(uint8_t file_class, uint32_t grfid);
/** The number that its file has for a class. */
uint8_t GetHouseClassInFile(uint16_t class_id);
/** Before files are loaded: games with the same files have the same numbers. */
void ForgetHouseClasses();

/** A town's variable, for everything that stands in it; nothing when there is none. */
std::optional<uint32_t> TownGetVariable(uint8_t variable, uint8_t parameter, const Town *t);
