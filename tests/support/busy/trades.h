/**
 * What companies carry between industries that they fund beside their own stations.
 */
#pragma once

#include <initializer_list>

#include "cargo/cargo_type.h"
#include "grid/tilearea_type.h"
#include "industry/industry_type.h"
#include "support/busy/business.h"
#include "vehicle/engine_type.h"

/** A cargo, what produces it, and what takes it. */
struct Trade {
	CargoID cargo;
	IndustryType source;
	IndustryType works;

	static Trade Choose(Randomizer &dice);
};

/** Where an industry fits close to a station, but not on the line's ground; INVALID_TILE for nowhere. */
TileIndex FindSite(IndustryType type, const TileArea &station, const TileArea &line);
void FundIndustry(IndustryType type, TileIndex site);

/**
 * Buys vehicles of a model that share their orders: from stop to stop, where a depot means service if they need it.
 * `cargo` is what they are refitted to, if they must be. False when some could not be bought.
 */
bool StartFleet(TileIndex depot, EngineID model, CargoID cargo, int vehicles, std::initializer_list<TileIndex> stops);

/** Buys trains of the fastest engine with five wagons for a cargo, in the depot that is their first stop. */
bool StartTrains(CargoID cargo, int trains, std::initializer_list<TileIndex> stops);
