/** Towns as records: their labels, their people, and what goes with a town. */
#include "town/town.h"

#include "base/random_func.h"
#include "cargo/cargopacket.h"
#include "cargo/subsidy.h"
#include "catalogue/texts/viewport.h"
#include "command/acting.h"
#include "command/command_func.h"
#include "gfx/gfx_func.h"
#include "grid/landscape.h"
#include "industry/industry.h"
#include "map/tunnelbridge_map.h"
#include "map/unmovable_map.h"
#include "road/road_func.h"
#include "road/road_map.h"
#include "settings/client_settings.h"
#include "text/strings_func.h"
#include "town/house.h"
#include "town/town_func.h"
#include "town/town_growth.h"
#include "window/window_func.h"

// Keeps the pool of towns and covers a town's creation, its label and population, and its removal.
// A town's end runs in order: its industries go, then the whole map is searched for its tiles,
// then subsidies and cargo that name it are dropped, and PostDestructor renews what depends on the
// set of towns. Changes of population pass through ChangePopulation, which keeps the label and the
// directory in step.
TownPool _town_pool("Town");
TownID _new_town_id;

void InitializeTowns() { _town_pool.CleanPool(); }

Town *Town::GetRandom() { return RandomObject<Town>(); }

void Town::InitializeLayout(TownLayout layout)
{
	if (layout == TL_RANDOM) {
		const unsigned x = TileX(this->centre_tile);
		const unsigned y = TileY(this->centre_tile);
		// The same place gets the same layout. At x 100 and y 70 this is (1 ^ 6 ^ 4) - 1 = 2. The
		// mask keeps the result in 0 to 3 even when the subtraction wraps below zero.
		layout = static_cast<TownLayout>((((x >> 6) ^ (x >> 4) ^ (y >> 4)) - (y >> 6)) & 3);
	}
	this->road_layout = layout;
}

/* The end of a town. */

static bool BelongsToTown(TileIndex tile, const Town *t)
{
	switch (GetTileType(tile)) {
		case MP_HOUSE: return Town::GetByTile(tile) == t;
		// Ownership is tested before the town is looked up, as other roads may have none.
		case MP_ROAD: return !IsRoadDepot(tile) && HasTownOwnedRoad(tile) && Town::GetByTile(tile) == t;
		// A bridge or tunnel of a town is counted to the nearest one.
		case MP_TUNNELBRIDGE: return IsTileOwner(tile, OWNER_TOWN) && ClosestTownFromTile(tile, NO_DISTANCE_LIMIT) == t;
		case MP_UNMOVABLE: return IsUnmovableTile(tile, UNMOVABLE_STATUE) && GetStatueTownID(tile) == t->index;
		default: return false;
	}
}

/** What others have built on a road can keep it from being cleared. */
static void LeaveRoadToNobody(TileIndex tile)
{
	SetRoadOwner(tile, ROADTYPE_ROAD, OWNER_NONE);
	SetTownIndex(tile, INVALID_TOWN);
}

Town::Town(TileIndex tile) : centre_tile(tile)
{
	// The ratings have no initial value in the class, so they must be filled here.
	this->ratings.fill(RATING_INITIAL);
	ForgetTownPlaces();
}

Town::~Town()
{
	ForgetTownPlaces();
	// When the whole pool is emptied, the map and the other records are left alone.
	if (CleaningPool()) return;

	DeleteWindowById(WCL_TOWN_VIEW, this->index);
	DeleteWindowById(WCL_TOWN_AUTHORITY, this->index);
	for (Industry *ind : Industry::Iterate()) {
		if (ind->town == this) ind->Destroy();
	}
	const ActAs nobody(OWNER_NONE); // whom no town refuses anything
	for (TileIndex tile = 0; tile < MapSize(); tile++) {
		if (!BelongsToTown(tile, this)) continue;
		DoCommand(tile, {}, DCF_EXECUTE, CMD_LANDSCAPE_CLEAR);
		// Asked again because the command may have cleared the tile. A road that remains would
		// otherwise keep the index of a town that is gone.
		if (IsTileType(tile, MP_ROAD) && BelongsToTown(tile, this)) LeaveRoadToNobody(tile);
	}
	DeleteSubsidyWith(ST_TOWN, this->index);
	CargoPacket::InvalidateAllFrom(ST_TOWN, this->index);
	MarkWholeScreenDirty();
}

// Static, so it works without the town's record, which still exists while the destructor runs.
void Town::PostDestructor(size_t)
{
	ForgetTownPlaces();
	InvalidateWindowData(WCL_TOWN_DIRECTORY, 0, TDM_TOWNS);
	UpdateNearestTownForRoadTiles(false);
}

/* The label, and the people that it tells of. */

void Town::UpdateVirtCoord()
{
	constexpr int LABEL_HEIGHT = 24; // above the ground
	const int x = TileX(this->centre_tile) * TILE_SIZE;
	const int y = TileY(this->centre_tile) * TILE_SIZE;
	const int z = GetSlopeZ(x, y);

	SetDParam(0, this->index);
	SetDParam(1, this->population);
	// Projects the map onto the screen: x 32, y 48 and z 8 give 32 across and 80 - 8 - 24 = 48
	// down.
	this->label.UpdatePosition(2 * (y - x), x + y - z - LABEL_HEIGHT,
		_settings_client.gui.population_in_label ? TXT_VIEWPORT_TOWN_POPULATION : TXT_VIEWPORT_TOWN);
	SetWindowDirty(WCL_TOWN_VIEW, this->index);
}

void UpdateAllTownVirtCoords()
{
	for (Town *t : Town::Iterate()) t->UpdateVirtCoord();
}

void ChangePopulation(Town *t, int change)
{
	t->population += change;
	// The change may be negative. During a growth burst the label is not renewed here, though the
	// population is already right.
	if (!GrowthBurst::IsGoingOn(t)) t->UpdateVirtCoord();
	InvalidateWindowData(WCL_TOWN_DIRECTORY, 0, TDM_ORDER);
}

uint32_t GetWorldPopulation()
{
	uint32_t population = 0;
	for (const Town *t : Town::Iterate()) population += t->population;
	return population;
}

void UpdateTownMaxPass(Town *t)
{
	// Estimates last month from the population: 800 people give 100 passengers and 50 items of
	// mail, and fewer than 8 give none.
	t->pass_produced_last_month = t->population / 8;
	t->mail_produced_last_month = t->population / 16;
}
