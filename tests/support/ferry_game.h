/**
 * A strait with a town on either shore, and a company whose ferries go from one to the other.
 *
 * It plays the same on every machine, and everything is built by commands. Prove on it what holds for vehicles that
 * carry cargo year after year, and what ships cost the processor.
 */
#pragma once

#include <vector>

#include "grid/tile_type.h"
#include "station/station_type.h"

struct Company;
struct Ship;

class FerryGame {
public:
	struct Options {
		int ferries = 3; ///< they share their orders
		bool service = true;
	};

	explicit FerryGame(Options options);

	void Run(int ticks);

	Company *company;
	std::vector<Ship *> ferries;
	int breakdowns = 0; ///< since the game began

private:
	StationID BuildDock(TileIndex coast);
	void BuyFerries(int count);
	void GiveOrders(StationID from, StationID to, bool service);

	TileIndex depot;
};
