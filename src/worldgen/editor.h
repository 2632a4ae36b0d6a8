/**
 * What the scenario editor does to a world besides giving commands.
 *
 * Nobody pays for it, and nobody else plays: it happens at once. The windows of the editor only call it.
 */
#pragma once

#include "command/command_type.h"
#include "grid/tilearea_type.h"
#include "map/unmovable_map.h"

struct Industry;
struct IndustryToBuild;
struct Town;

/** Takes away companies with all they own, buoys, and stations of which only the name is left. */
void RemoveAllCompanies();

/** Makes deserts, or usual land again; what stands there goes. */
void MakeDesert(const TileArea &area, bool is_desert);
/** Makes land without buildings rocky; false when there is none. */
bool MakeRocks(const TileArea &area);
/** Sets up a transmitter or a lighthouse. */
CommandCost PlaceUnmovable(TileIndex tile, UnmovableType type);

/** An industry may stand anywhere, and looks as if it had always been there. */
CommandCost PlaceIndustry(TileIndex tile, const IndustryToBuild &wish);
/** As many as a new world has. */
CommandCost PlaceManyIndustries();
/** An industry makes more or less; players can do that, too, with a cheat. */
void SetProductionRate(Industry *i, size_t slot, uint8_t rate);

/** Whether nothing would be left without its town. */
bool MayTownGo(const Town *t);
void DeleteTown(Town *t);
