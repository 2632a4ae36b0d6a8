/*
 * Changes single bytes in savegames of seven old versions and looks whether the game refuses them
 * or plays on without a fault. One played game is turned into chunks for each version; each damage
 * then works on a copy, which is packed, loaded and run for 31 days in a process of its own. The
 * exit codes are counted and printed.
 */
#include <gtest/gtest.h>
#include <map>
#include "base/date_func.h"
#include "base/log.h"
#include "base/random_func.h"
#include "command/pause.h"
#include "network/tick.h"
#include "saveload/saveload_func.h"
#include "settings/settings_type.h"
#include "support/complete_game.h"
#include "support/damages.h"
#include "support/old_savegame.h"
#include "support/sound_world.h"
#include "support/temp_directory.h"
#include "worldgen/initialize_game.h"
TEST(ZZFuzz, Old)
{
	_settings_newgame.construction.freeform_edges = false;
	PlayCompleteGame();
	const SavegameVersion versions[] = {{122}, {104}, {67}, {50}, {30}, {16}, {6}};
	const std::string mine[] = {"STNS", "CHKP", "DEPT", "ROAD", "INDY", "CAPA", "STNS", "ORDR", "ORDL", "CITY"};
	std::vector<OldChunks> games;
	for (const auto &v : versions) games.push_back(MakeOldChunks(v));
	const DamagesToTry damages(300);
	_debug_sl_level = std::getenv("SHOW") != nullptr ? 0 : -1;
	_debug_misc_level = -1;
	const TempDirectory home;
	std::map<int, int> outcomes;
	for (int n = damages.first; n < damages.End(); n++) {
		// The number of the damage is the only seed, so a printed number brings the same damage
		// back.
		Randomizer r;
		r.SetSeed(n);
		const int v = n % 7;
		OldChunks chunks = games[v];
		const std::string id = mine[r.Next(10)];
		size_t pos = 0;
		int change = 0;
		for (auto &c : chunks) {
			if (c.id != id) continue;
			// If the version has no such chunk, pos and change stay 0 and the game is loaded
			// undamaged.
			pos = r.Next(c.body.size());
			change = 1 + r.Next(255);
			c.body[pos] ^= change;
		}
		// A crash or the alarm ends just this process. 10 means refused, 11 played well, 12 a
		// fault found.
		const int outcome = PlayInOwnProcess([&] {
			alarm(60);
			if (SaveOrLoad(home.Write("odd.sav", PackOldChunks(chunks, versions[v], "none")), SL_LOAD, NO_DIRECTORY) != SL_OK) {
				EmptyPools();
				return 10;
			}
			_pause_mode = PM_UNPAUSED;
			for (int t = 0; t < 31 * DAY_TICKS; t++) StateGameLoop();
			const std::string fault = FindFault();
			if (!fault.empty()) std::fprintf(stderr, "%s: %s\n", id.c_str(), fault.c_str());
			return fault.empty() ? 11 : 12;
		});
		outcomes[outcome]++;
		if (outcome != 10 && outcome != 11) std::printf("damage %d v%d %s %zu ^%d -> %d\n", n, versions[v].major, id.c_str(), pos, change, outcome);
	}
	for (auto [o, c] : outcomes) std::printf("outcome %d: %d\n", o, c);
}
