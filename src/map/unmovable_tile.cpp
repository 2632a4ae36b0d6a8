/**
 * Objects: most stand there for ever, statues and headquarters follow their company, and headquarters are full of
 * people who travel and write letters.
 */
#include <algorithm>

#include "base/random_func.h"
#include "catalogue/texts/error.h"
#include "catalogue/texts/house.h"
#include "catalogue/texts/land.h"
#include "command/acting.h"
#include "command/clicked.h"
#include "command/command_func.h"
#include "company/cheat.h"
#include "company/company_func.h"
#include "company/economy.h"
#include "grid/landscape.h"
#include "grid/slope_func.h"
#include "map/autoslope.h"
#include "map/bridge_map.h"
#include "map/clear_map.h"
#include "map/land.h"
#include "map/tile_draw.h"
#include "map/unmovable.h"
#include "map/unmovable_map.h"
#include "map/worldgen_progress.h"
#include "settings/game_rules.h"
#include "station/station_func.h"
#include "town/town.h"
#include "window/window_func.h"

// Gives object tiles their behaviour on the map and scatters transmitters and lighthouses over a
// new world. The table at the end hands the procedures to the landscape code, which picks them by
// tile type, so several read the object's bytes without checking the type again. Bought land keeps
// its slope, while other objects stand level with the highest corner; height, foundation and
// drawing must agree on this. A statue is recorded both on its tile and in its town's
// statue_companies, and the two must change together. Generation counts what it wants first, then
// tries random places a limited number of times, so a world may get fewer.
static unsigned GetSlopeZ_Unmovable(TileIndex tile, unsigned x, unsigned y)
{
	return IsUnmovableTile(tile, UNMOVABLE_OWNED_LAND) ? GetBareSlopeZ(tile, x, y) : GetTileMaxZ(tile);
}

static Foundation GetFoundation_Unmovable(TileIndex tile, Slope tileh)
{
	const bool flat = tileh == SLOPE_FLAT || IsUnmovableTile(tile, UNMOVABLE_OWNED_LAND);
	return flat ? FOUNDATION_NONE : FOUNDATION_LEVELED;
}

/* Statues: each company may have one in each town. */

static void TakeStatueFromTown(TileIndex tile)
{
	const TownID town = GetStatueTownID(tile);
	// Reads the owner from the tile, so this must run before the tile is cleared or given to
	// somebody else.
	ClrBit(Town::Get(town)->statue_companies, GetTileOwner(tile));
	SetWindowDirty(WCL_TOWN_AUTHORITY, town);
}

static void ChangeStatueOwner(TileIndex tile, Owner new_owner)
{
	TakeStatueFromTown(tile);
	Town *t = Town::Get(GetStatueTownID(tile));
	// A second statue in the same town would break the rule of one for each company: if company 3
	// takes over company 1 and both have one here, that of company 1 goes. Without a new owner it
	// goes as well.
	if (new_owner == INVALID_OWNER || HasBit(t->statue_companies, new_owner)) {
		DoClearSquare(tile);
		return;
	}
	SetBit(t->statue_companies, new_owner);
	SetTileOwner(tile, new_owner);
}

static void ChangeTileOwner_Unmovable(TileIndex tile, Owner old_owner, Owner new_owner)
{
	if (!IsTileOwner(tile, old_owner)) return;

	if (IsUnmovableTile(tile, UNMOVABLE_STATUE)) {
		ChangeStatueOwner(tile, new_owner);
	} else if (IsUnmovableTile(tile, UNMOVABLE_OWNED_LAND) && new_owner != INVALID_OWNER) {
		SetTileOwner(tile, new_owner);
	} else {
		// Headquarters end here even when there is a new owner, since that company may have its
		// own. Land without a new owner becomes clear too.
		DoClearSquare(tile);
	}
}

/* Clearing. */

static CommandCost ClearHeadquarters(TileIndex tile, DoCommandFlag flags)
{
	// Only water gets a headquarters removed this way, and then all four tiles go at once,
	// whichever of them was hit.
	if (_current_company == OWNER_WATER) return DestroyCompanyHQ(GetTileOwner(tile), flags);
	return (flags & DCF_NO_STRUCTURES) ? CommandCost(TXT_ERROR_HEADQUARTERS_IN_THE_WAY) : CMD_ERROR;
}

static CommandCost ClearTile_Unmovable(TileIndex tile, DoCommandFlag flags)
{
	const UnmovableType type = GetUnmovableType(tile);
	if (type == UNMOVABLE_HQ) return ClearHeadquarters(tile, flags);
	// The sale checks ownership and vehicles itself, and its cost is negative.
	if (type == UNMOVABLE_OWNED_LAND) return DoCommand(tile, {}, flags, CMD_SELL_LAND_AREA);

	const bool keep_buildings = (flags & DCF_NO_STRUCTURES) != 0;
	// Players need the cheat to remove the remaining kinds, and even that does not help when the
	// flags ask to keep structures.
	if (_game_mode != GM_EDITOR && _current_company != OWNER_WATER) {
		if (keep_buildings) return CommandCost(TXT_ERROR_OBJECT_IN_THE_WAY);
		if (!_cheats.remove_anything.value) return CMD_ERROR;
	}
	if (type == UNMOVABLE_STATUE) {
		// Reached in the editor and by water, which skip the test above. Statues still respect the
		// flag there, but transmitters and lighthouses do not.
		if (keep_buildings) return CommandCost(TXT_ERROR_OBJECT_IN_THE_WAY);
		// The town is told first, because DoClearSquare wipes the town and owner that are read
		// from the tile.
		if (flags & DCF_EXECUTE) TakeStatueFromTown(tile);
	}
	if (flags & DCF_EXECUTE) DoClearSquare(tile);
	return CommandCost();
}

static CommandCost TerraformTile_Unmovable(TileIndex tile, DoCommandFlag flags, unsigned z_new, Slope tileh_new)
{
	const UnmovableType type = GetUnmovableType(tile);
	if (type == UNMOVABLE_OWNED_LAND && IsTileOwner(tile, _current_company)) return CommandCost();

	if (AutoslopeEnabled() && (type == UNMOVABLE_STATUE || type == UNMOVABLE_HQ) && !IsSteepSlope(tileh_new)) {
		// A slope that is not steep rises one level above its lowest corner. If a corner of a flat
		// tile at height h is lowered, z_new is h - TILE_HEIGHT and top is h again, so the object
		// can stay on a foundation.
		const unsigned top = z_new + (tileh_new == SLOPE_FLAT ? 0 : TILE_HEIGHT);
		if (top == GetTileMaxZ(tile)) return CommandCost(EXPENSES_CONSTRUCTION, _price[BPR_FOUNDATION_BUILD]);
	}
	// Everything else has to make way, so the terraforming succeeds only if the object can be
	// cleared.
	return DoCommand(tile, {}, flags, CMD_LANDSCAPE_CLEAR);
}

/* Headquarters. */

static bool IsHeadquarters(TileIndex tile) { return GetUnmovableType(tile) == UNMOVABLE_HQ; }

/** 1 to 5: what a tile accepts, and how much it produces. */
static unsigned GetHeadquartersLevel(TileIndex tile) { return GetCompanyHQSize(tile) + 1; }

static void AddAcceptedCargo_Unmovable(TileIndex tile, CargoArray &acceptance, uint32_t *always_accepted)
{
	if (!IsHeadquarters(tile)) return;
	const unsigned level = GetHeadquartersLevel(tile);
	acceptance[CARGO_PASSENGERS] += level;
	// Levels 1 to 3 give 1 and levels 4 and 5 give 2; without the lower bound level 1 would give
	// 0.
	acceptance[CARGO_MAIL] += std::max(1u, level / 2);
	SetBit(*always_accepted, CARGO_PASSENGERS);
	SetBit(*always_accepted, CARGO_MAIL);
}

static void TileLoop_Unmovable(TileIndex tile)
{
	if (!IsHeadquarters(tile)) return;

	// From 5 for the smallest headquarters down to 1 for the largest.
	const unsigned rarity = 6 - GetHeadquartersLevel(tile);
	const SourceID company = GetTileOwner(tile);
	StationFinder stations(TileArea(tile, 2, 2));
	const auto produce = [&](CargoID cargo, unsigned dice, unsigned chance) {
		// The dice run from 0 to 255. For passengers the smallest size needs a throw below 64 / 5
		// = 12, the largest one below 64; for mail the limits are 9 and 49.
		if (dice >= chance / rarity) return;
		// Throws below 32 give 1, and the higher ones that got this far give 2.
		unsigned amount = dice / 32 + 1;
		// Rounded up, so that a recession turns 2 into 1 but never 1 into 0.
		if (_economy.IsRecession()) amount = (amount + 1) / 2;
		MoveGoodsToStation(cargo, amount, ST_HEADQUARTERS, company, stations.GetStations());
	};

	// One random number serves both cargoes, each with a byte of its own, so that their throws are
	// independent.
	const uint32_t r = Random();
	produce(CARGO_PASSENGERS, GB(r, 0, 8), 64);
	produce(CARGO_MAIL, GB(r, 8, 8), 49);
}

static bool ClickTile_Unmovable(TileIndex tile)
{
	if (!IsHeadquarters(tile)) return false;
	ShowCompany(GetTileOwner(tile));
	return true;
}

static void GetTileDesc_Unmovable(TileIndex tile, TileDesc *td)
{
	// Indexed by type, so the order must be that of UnmovableType.
	static constexpr StringID _original_unmovable[UNMOVABLE_END] = {TXT_LAND_TILE_TRANSMITTER, TXT_LAND_TILE_LIGHTHOUSE,
		TXT_HOUSE_STATUE, TXT_LAND_TILE_OWNED_LAND, TXT_LAND_TILE_HEADQUARTERS};
	td->text = _original_unmovable[GetUnmovableType(tile)];
	td->owners[0] = GetTileOwner(tile);
}

static TrackStatus GetTileTrackStatus_Unmovable(TileIndex, TransportType, unsigned, DiagDirection) { return 0; }

/* World generation. */

/** Whether an object can stand on a tile; *z receives its height. */
static bool IsFreeFlatLand(TileIndex tile, unsigned *z)
{
	// The slope is asked only of clear tiles, so *z may be unset when this returns false. Callers
	// must test the result before they read the height.
	return IsTileType(tile, MP_CLEAR) && GetTileSlope(tile, z) == SLOPE_FLAT && !IsBridgeAbove(tile);
}

/** Transmitters stand on high ground, and far enough from each other. */
static bool IsPlaceForTransmitter(TileIndex tile)
{
	constexpr unsigned LOWEST = 4 * TILE_HEIGHT;
	constexpr unsigned DISTANCE = 4;

	unsigned z;
	if (!IsFreeFlatLand(tile, &z) || z < LOWEST) return false;

	const unsigned x = TileX(tile);
	const unsigned y = TileY(tile);
	// The coordinates are unsigned: at x = 2 only 2 is taken off, since 2 - 4 would wrap round to
	// a huge number.
	const TileIndex from = TileXY(x - std::min(x, DISTANCE), y - std::min(y, DISTANCE));
	const TileIndex to = TileXY(std::min(x + DISTANCE, MapMaxX()), std::min(y + DISTANCE, MapMaxY()));
	// At most 9 by 9 tiles, so two transmitters lie at least 5 tiles apart along x or y.
	for (TileIndex t : TileArea(from, to)) {
		if (IsUnmovableTile(t, UNMOVABLE_TRANSMITTER)) return false;
	}
	return true;
}

static void GenerateTransmitters(unsigned wanted)
{
	// A failed place uses up a try, which ends the loop on maps without enough high ground.
	for (unsigned tries = ScaleByMapSize(1000); tries > 0 && wanted > 0; tries--) {
		const TileIndex tile = RandomTile();
		if (!IsPlaceForTransmitter(tile)) continue;
		MakeUnmovable(tile, UNMOVABLE_TRANSMITTER, OWNER_NONE);
		IncreaseGeneratingWorldProgress(GEN_OBJECTS);
		wanted--;
	}
}

/** How many lighthouses a world has; where land reaches its border, fewer. */
static unsigned CountWantedLighthouses()
{
	if (GetClimate() == CLIMATE_TROPIC) return 0;

	// 7 to 10 before scaling.
	const unsigned lighthouses = ScaleByMapSize1D(GB(Random(), 0, 2) + 7);
	if (!HasFreeformEdges()) return lighthouses;

	unsigned water = 0;
	const auto count = [&water](unsigned x, unsigned y) { water += IsTileType(TileXY(x, y), MP_WATER); };
	for (unsigned x = 0; x < MapMaxX(); x++) {
		count(x, 1);
		count(x, MapMaxY() - 1);
	}
	for (unsigned y = 1; y < MapMaxY() - 1; y++) {
		count(1, y);
		count(MapMaxX() - 1, y);
	}
	// Scales the number by the share of water along the border: 8 lighthouses with water on half
	// of it become about 4. Multiplying first keeps the integer division from giving 0.
	return lighthouses * water / (2 * (MapMaxX() + MapMaxY() - 3));
}

/** Looks from a random place at the border towards the land. */
static bool TryGenerateLighthouse()
{
	constexpr unsigned HIGHEST = 2 * TILE_HEIGHT;
	constexpr int MAX_DISTANCE = 19;

	const uint32_t r = Random();
	const int max_x = MapMaxX();
	const int max_y = MapMaxY();
	// Runs from -max_y to 2 * max_x + max_y - 1, one value for each step around the border, so
	// longer sides are chosen more often.
	int place = static_cast<int>(GB(r, 16, 16) % (2 * (max_x + max_y))) - max_y;
	int side = DIAGDIR_NE;
	// Takes off side after side until the place lies on one. With both maxima 255, place 300
	// becomes 45 and then -210, which gives side 2. The largest place ends at -1 on side 3, so the
	// index stays within starts.
	for (; place > 0; side++) place -= side % 2 == 0 ? max_x : max_y;

	// In the order of DiagDirection. Each start lies one tile inside the border opposite to its
	// direction, so walking that way leads inland.
	const TileIndex starts[DIAGDIR_END] = {
		TileXY(max_x - 1, r % max_y),
		TileXY(r % max_x, 1),
		TileXY(1, r % max_y),
		TileXY(r % max_x, max_y - 1),
	};
	TileIndex tile = starts[side];
	// The walk has to begin in water, which keeps lighthouses off borders where land reaches the
	// edge.
	if (!IsTileType(tile, MP_WATER)) return false;

	const TileIndexDiffC inland = _tileoffs_by_diagdir[side];
	for (int i = 0; i < MAX_DISTANCE && tile != INVALID_TILE; i++) {
		unsigned z;
		if (IsFreeFlatLand(tile, &z) && z <= HIGHEST) {
			MakeUnmovable(tile, UNMOVABLE_LIGHTHOUSE, OWNER_NONE);
			return true;
		}
		// Gives INVALID_TILE beyond the map, which ends the walk.
		tile = TileAddWrap(tile, inland);
	}
	return false;
}

void GenerateUnmovables()
{
	if (GetClimate() == CLIMATE_TOYLAND) return;

	unsigned lighthouses = CountWantedLighthouses();
	const unsigned transmitters = ScaleByMapSize(15);
	// The total must be known before the first object is placed, because each one advances the
	// progress by a step.
	SetGeneratingWorldProgress(GEN_OBJECTS, transmitters + lighthouses);

	GenerateTransmitters(transmitters);
	for (int tries = 0; tries < 1000 && lighthouses > 0; tries++) {
		if (!TryGenerateLighthouse()) continue;
		IncreaseGeneratingWorldProgress(GEN_OBJECTS);
		lighthouses--;
	}
}

// A const object is local to its source file unless it is declared extern. The entries must keep
// the order in which TileTypeProcs declares its members, as C++ demands of designated
// initialisers.
extern const TileTypeProcs _tile_type_unmovable_procs = {
	.draw_tile = DrawTile_Unmovable,
	.get_slope_z = GetSlopeZ_Unmovable,
	.clear_tile = ClearTile_Unmovable,
	.add_accepted_cargo = AddAcceptedCargo_Unmovable,
	.get_tile_desc = GetTileDesc_Unmovable,
	.get_tile_track_status = GetTileTrackStatus_Unmovable,
	.click_tile = ClickTile_Unmovable,
	.animate_tile = nullptr,
	.tile_loop = TileLoop_Unmovable,
	.change_tile_owner = ChangeTileOwner_Unmovable,
	.add_produced_cargo = nullptr,
	.vehicle_enter_tile = nullptr,
	.get_foundation = GetFoundation_Unmovable,
	.terraform_tile = TerraformTile_Unmovable,
};
