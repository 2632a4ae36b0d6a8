/** Whatever players do, they can load what they have saved. */
#include <algorithm>
#include <string>
#include <vector>

#include <gtest/gtest.h>

#include "command/acting.h"
#include "command/pause.h"
#include "company/company_base.h"
#include "map/random_commands.h"
#include "network/tick.h"
#include "station/station.h"
#include "support/complete_game.h"
#include "support/sound_world.h"
#include "town/town.h"
#include "vehicle/vehicle.h"

namespace {

/** Random commands make sense only where there is something already. */
TileIndex NearSomething()
{
	constexpr auto any = [](const auto *) { return true; };
	constexpr auto is_on_land = [](const Vehicle *v) { return v->type < VEH_COMPANY_END; };
	constexpr unsigned REACH = 4;
	TileIndex tile = 0;
	switch (Dice(3)) {
		case 0: tile = Station::Get(AnyOf<Station>(any))->sign_tile; break;
		case 1: tile = Vehicle::Get(AnyOf<Vehicle>(is_on_land))->tile; break;
		default: tile = Town::Get(AnyOf<Town>(any))->centre_tile; break;
	}
	// The corner lies REACH before the tile, so that the field of 2 * REACH has the tile in its
	// middle. The numbers are unsigned: for column 3, max gives 5 and the corner is 1, where 3 - 4
	// would wrap around.
	const unsigned x = std::max(TileX(tile), REACH + 1) - REACH;
	const unsigned y = std::max(TileY(tile), REACH + 1) - REACH;
	return Nearby(TileXY(x, y), 2 * REACH);
}

TEST(PlayedGames, CanBeLoaded)
{
	constexpr int COMMANDS = 4'000;
	PlayCompleteGame();
	_pause_mode = PM_UNPAUSED;
	// With a fixed seed the same commands come in the same order, so a failure can be repeated.
	_dice.SetSeed(1);
	std::vector<RandomCommand> commands;
	for (const auto *room :
		{&LAND_COMMANDS, &ROAD_COMMANDS, &RAIL_COMMANDS, &TOWN_COMMANDS, &STATION_COMMANDS, &VEHICLE_COMMANDS,
			&TRAIN_COMMANDS, &ROADVEH_COMMANDS, &AIRCRAFT_COMMANDS, &INDUSTRY_COMMANDS, &STOP_COMMANDS}) {
		commands.insert(commands.end(), room->begin(), room->end());
	}
	std::string latest;
	for (int i = 0; i < COMMANDS; i++) {
		Company *c = Company::Get(AnyOf<Company>([](const Company *) { return true; }));
		// Filled up before each command, so that lack of money refuses none.
		c->money = 1'000'000'000;
		const RandomCommand &row = commands[Dice(commands.size())];
		{
			// Ends with the block, before the ticks below run.
			const ActAs player(c->index);
			const Parameters p = row.plausible(NearSomething());
			const CommandCost cost = DoCommandPInternal({p.tile, p.p1, p.p2, row.cmd, nullptr, p.text});
			if (cost.Succeeded()) latest = GetCommandName(row.cmd);
		}
		for (unsigned ticks = Dice(6); ticks > 0; ticks--) StateGameLoop();
		// Looking for faults is limited to each twentieth command. The message names the last
		// command that succeeded, which may be an earlier one than the number says.
		ASSERT_EQ(i % 20 == 0 ? FindFault() : "", "") << "after command " << i << ", " << latest;
	}
}

} // namespace
