/*
 * Runs the checks of a loaded game, subject by subject, and tests what belongs to no single
 * object: the date, whose turn it is, and the parameters of NewGRFs. A failed check throws, so the
 * first fault ends the walk and later checks see only what has passed the earlier ones.
 */
#include "saveload/check.h"

#include "base/date_func.h"
#include "company/company_base.h"
#include "grid/map.h"
#include "map/land.h"
#include "newgrf/grf_config.h"

void CheckLoadedGame()
{
	CheckLoadedGlobals();
	CheckLoadedEngines();
	CheckLoadedCompanies();
	CheckLoadedPlaces();
	CheckLoadedMap();
	CheckLoadedStations();
	CheckLoadedVehicles();
	CheckLoadedCargo();
	CheckLoadedOrders();
}

bool IsSoundOwner(Owner owner) { return owner < MAX_COMPANIES ? Company::IsValidID(owner) : owner <= OWNER_WATER; }

void CheckLoadedGlobals()
{
	// Months count from 0, so the last day allowed is 31 December of MAX_YEAR.
	Require(_date >= 0 && _date <= ConvertYMDToDate(MAX_YEAR, 11, 31), "Invalid date");
	constexpr unsigned TILE_LOOP_BLOCK = 16; // from a tile outside the first one, the loop would leave the map
	const bool is_turn = TileX(_cur_tileloop_tile) < TILE_LOOP_BLOCK && TileY(_cur_tileloop_tile) < TILE_LOOP_BLOCK;
	Require(is_turn, "Invalid turn of the tiles");
	Require(_cur_company_tick_index < MAX_COMPANIES, "Invalid turn of the companies");
	for (const auto &config : _grfconfig) {
		Require(config->num_params <= MAX_GRF_PARAMS, "Invalid number of NewGRF parameters");
	}
}
