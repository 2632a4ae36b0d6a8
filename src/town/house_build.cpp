/**
 * Which house a town builds, and where exactly.
 *
 * All types that suit the zone and the climate go into a hat; one after the other is drawn, until one fits. The order
 * of the types in the hat decides what a random number means, so it belongs to the rules.
 */
#include <array>

#include "base/date_func.h"
#include "base/random_func.h"
#include "command/command_func.h"
#include "grid/slope_func.h"
#include "map/animated_tile.h"
#include "map/bridge_map.h"
#include "map/snow_line.h"
#include "newgrf/grf_file.h"
#include "newgrf/houses.h"
#include "settings/game_mode.h"
#include "settings/game_rules.h"
#include "town/house.h"
#include "town/town.h"
#include "town/town_func.h"
#include "town/town_growth.h"
#include "town/town_roads.h"
#include "viewport/viewport_func.h"

namespace {

constexpr DoCommandFlag ONLY_FREE_LAND = DCF_NO_STRUCTURES | DCF_NO_WATER;

/* The grid of streets. */

/** How far it is from a tile to the next street along each axis, in towns with a grid. */
class PlaceInGrid {
public:
	PlaceInGrid(const Town *t, TileIndex tile) : side(GetTownGridSide(t->road_layout))
	{
		this->is_planned = this->side > 1 && AreTownRoadsAllowed();
		if (!this->is_planned) return;
		this->x = this->ToNextStreet(TileX(t->centre_tile), TileX(tile));
		this->y = this->ToNextStreet(TileY(t->centre_tile), TileY(tile));
	}

	bool IsStreet() const { return this->is_planned && (this->x == 0 || this->y == 0); }
	/** Whether a square of four tiles lies between the streets, if this is its north one. */
	bool HasRoomForSquare() const { return !this->is_planned || (this->x >= 2 && this->y >= 2); }

private:
	/** A street runs through the centre. */
	int ToNextStreet(unsigned centre, unsigned place) const
	{
		const int distance = static_cast<int>(centre - place) % this->side;
		return distance < 0 ? distance + this->side : distance;
	}

	int side;
	bool is_planned;
	int x = 0;
	int y = 0;
};

/* Room for a house. */

/** Looks for the tiles of a house at one tile and around it. */
class BuildingSite {
public:
	BuildingSite(const Town *t, TileIndex tile) : t(t), tile(tile), tileh(GetTileSlope(tile)), max_z(GetTileMaxZ(tile))
	{
	}

	/** Whether anything can be built here at all. */
	bool IsFree() const { return !PlaceInGrid(this->t, this->tile).IsStreet() && IsLandFree(this->tile); }

	/** Where the north tile of a type would stand; INVALID_TILE when it doesn't fit. */
	TileIndex FindNorthTile(const HouseSpec *spec) const
	{
		const bool flat_only = (spec->building_flags & BUILDING_NEEDS_FLAT_LAND) != 0;
		if (flat_only && this->tileh != SLOPE_FLAT) return INVALID_TILE;
		if ((spec->building_flags & BUILDING_2X2) != 0) return this->CheckTownBuild2x2House(flat_only);
		if ((spec->building_flags & BUILDING_2X1) != 0) return this->CheckTownBuild2House(flat_only, DIAGDIR_SW);
		if ((spec->building_flags & BUILDING_1X2) != 0) return this->CheckTownBuild2House(flat_only, DIAGDIR_SE);
		return this->tile;
	}

private:
	static bool IsLandFree(TileIndex tile)
	{
		if (IsSteepSlope(GetTileSlope(tile)) || IsBridgeAbove(tile)) return false;
		return DoCommand(tile, {}, ONLY_FREE_LAND, CMD_LANDSCAPE_CLEAR).Succeeded();
	}

	/** Whether a part of the house can stand on a tile, which may lie beyond the map. */
	bool IsUsable(TileIndex part, bool flat_only) const
	{
		if (part == INVALID_TILE || (flat_only && GetTileSlope(part) != SLOPE_FLAT)) return false;
		return IsLandFree(part) && GetTileMaxZ(part) == this->max_z;
	}

	/** Tries the tile as the first or the second one of two in a row. */
	TileIndex CheckTownBuild2House(bool flat_only, DiagDirection dir) const
	{
		const auto is_other_half = [&](TileIndex part) {
			return part != INVALID_TILE && !PlaceInGrid(this->t, part).IsStreet() && this->IsUsable(part, flat_only);
		};
		const TileIndexDiffC step = _tileoffs_by_diagdir[dir];
		if (is_other_half(TileAddWrap(this->tile, step))) return this->tile;
		const TileIndex before = TileAddWrap(this->tile, -step.x, -step.y);
		return is_other_half(before) ? before : INVALID_TILE;
	}

	/** Tries the tile as each one of the four. */
	TileIndex CheckTownBuild2x2House(bool flat_only) const
	{
		static constexpr TileIndexDiffC NORTH_TILES[] = {{0, 0}, {0, -1}, {-1, -1}, {-1, 0}};
		static constexpr TileIndexDiffC SQUARE[] = {{0, 0}, {0, 1}, {1, 1}, {1, 0}};
		const auto fits = [&](TileIndex north) {
			if (north == INVALID_TILE || !PlaceInGrid(this->t, north).HasRoomForSquare()) return false;
			for (TileIndexDiffC part : SQUARE) {
				if (!this->IsUsable(TileAddWrap(north, part), flat_only)) return false;
			}
			return true;
		};
		for (TileIndexDiffC step : NORTH_TILES) {
			const TileIndex north = TileAddWrap(this->tile, step);
			if (fits(north)) return north;
		}
		return INVALID_TILE;
	}

	const Town *t;
	TileIndex tile;
	Slope tileh;
	unsigned max_z;
};

/* The choice of a type. */

HouseZones GetClimateZone(TileIndex tile)
{
	switch (GetClimate()) {
		case CLIMATE_TEMPERATE: return HZ_TEMPERATE;
		case CLIMATE_ARCTIC: return GetTileZ(tile) < GetSnowLine() ? HZ_ARCTIC_BELOW_SNOW : HZ_ARCTIC_ABOVE_SNOW;
		case CLIMATE_TROPIC: return HZ_TROPIC;
		default: return HZ_TOYLAND;
	}
}

/** The types that can be built, each as often as it is likely. */
class HouseHat {
public:
	HouseHat(const Town *t, TileIndex tile)
	{
		const uint32_t place = GetClimateZone(tile) | 1u << GetTownRadiusGroup(t, tile);
		for (HouseID house = 0; house < NUM_HOUSES; house++) {
			const HouseSpec *spec = HouseSpec::Get(house);
			if ((~spec->building_availability & place) != 0) continue;
			if (!spec->enabled || spec->override_type != INVALID_HOUSE_ID || IsCountedOut(t, house)) continue;
			const uint32_t weight = _loaded_newgrf_features.has_newhouses ? spec->probability : 1;
			this->houses[this->count++] = {house, weight};
			this->total_weight += weight;
		}
	}

	bool IsEmpty() const { return this->total_weight == 0; }

	HouseID Draw()
	{
		uint32_t r = RandomRange(this->total_weight);
		unsigned i = 0;
		while (r >= this->houses[i].weight) r -= this->houses[i++].weight;

		const Candidate drawn = this->houses[i];
		this->houses[i] = this->houses[--this->count];
		this->total_weight -= drawn.weight;
		return drawn.house;
	}

private:
	struct Candidate {
		HouseID house;
		uint32_t weight;
	};

	/** The counters that add-ons see must not overflow. */
	static bool IsCountedOut(const Town *t, HouseID house)
	{
		const uint16_t class_id = HouseSpec::Get(house)->class_id;
		return (class_id == 0 ? t->house_type_counts[house] : t->house_class_counts[class_id]) == UINT16_MAX;
	}

	std::array<Candidate, NUM_HOUSES> houses;
	unsigned count = 0;
	uint32_t total_weight = 0;
};

/** Whether it is the time for a type, and the town doesn't have the only one already. */
bool IsWanted(const Town *t, const HouseSpec *spec)
{
	const bool only_new_worlds =
		_loaded_newgrf_features.has_newhouses && (spec->extra_flags & HOUSE_IS_HISTORICAL) != 0;
	if (only_new_worlds && !_generating_world && _game_mode != GM_EDITOR) return false;
	if (_cur_year < spec->min_year || _cur_year > spec->max_year) return false;
	return (t->flags & GetUniqueBuilding(spec)) == 0;
}

bool DoesAddOnAllow(HouseID house, Town *t, TileIndex north)
{
	return GetHouseCallback(CBID_HOUSE_ALLOW_CONSTRUCTION, 0, 0, house, t, north, true) != 0;
}

/* Building. */

/** How far a new house is. */
struct Construction {
	unsigned counter = 0;
	unsigned stage = 0;
};

/** In a new world most houses have stood there for long. */
Construction DrawConstruction()
{
	if (!_generating_world && _game_mode != GM_EDITOR) return {};
	const uint32_t r = Random();
	const unsigned stage = GB(r, 0, 2);
	if (Chance16(1, 7) && stage != TOWN_HOUSE_COMPLETED) return {GB(r, 2, 2), stage};
	return {0, TOWN_HOUSE_COMPLETED};
}

void ClearMakeHouseTile(TileIndex tile, Town *t, Construction construction, HouseID house, uint8_t random_bits)
{
	const HouseSpec *spec = HouseSpec::Get(house);
	DoCommand(tile, {}, DCF_EXECUTE | ONLY_FREE_LAND, CMD_LANDSCAPE_CLEAR);
	MakeHouseTile(tile, t->index, construction.counter, construction.stage, house, random_bits, spec->processing_time);
	IncreaseBuildingCount(t, GetHouseType(tile));
	if ((spec->building_flags & BUILDING_ANIMATED) != 0) AddAnimatedTile(tile);
	MarkTileDirtyByTile(tile);
}

void BuildHouse(Town *t, TileIndex north, HouseID house)
{
	const HouseSpec *spec = HouseSpec::Get(house);
	t->house_count++;
	t->flags |= GetUniqueBuilding(spec);

	const Construction construction = DrawConstruction();
	if (construction.stage == TOWN_HOUSE_COMPLETED) ChangePopulation(t, spec->population);
	const uint8_t random_bits = static_cast<uint8_t>(Random());
	ForEachHouseTile(north, spec->building_flags,
		[&](TileIndex tile) { ClearMakeHouseTile(tile, t, construction, house++, random_bits); });
	UpdateTownRadius(t);
}

} // namespace

bool BuildTownHouse(Town *t, TileIndex tile)
{
	const BuildingSite site(t, tile);
	if (!site.IsFree()) return false;

	for (HouseHat hat(t, tile); !hat.IsEmpty();) {
		const HouseID house = hat.Draw();
		const HouseSpec *spec = HouseSpec::Get(house);
		if (!IsWanted(t, spec)) continue;
		const TileIndex north = site.FindNorthTile(spec);
		if (north == INVALID_TILE || !DoesAddOnAllow(house, t, north)) continue;
		BuildHouse(t, north, house);
		return true;
	}
	return false;
}
