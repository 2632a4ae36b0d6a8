#pragma once

#include <cstdint>
#include <string>

#include "ai/ai_object.h"
#include "ai/script_class.h"

/**
 * What every computer player is derived from. The game makes one object of the script's own class and calls its
 * methods: `constructor()`, `Load(version, data)` when a saved game has what `Save()` gave back, then `Start()`, which
 * plays and must never end. `Save()` gives back a table of what the script wants to keep. Only `Start()` may sleep and
 * build.
 *
 * Time is counted in turns of 1, 2, 4, 8 or 16 ticks, by the building speed of competitors. A day has 74 ticks.
 */
class AIController : public AIObject {
public:
	static const ApiClass script_class;

	/** The number of turns that the script has had. */
	static uint32_t GetTick();
	/** Sets for how many turns the script waits after each action; at first it is 1. */
	static void SetCommandDelay(int32_t ticks);
	/** Waits for so many turns. */
	static void Sleep(int32_t ticks);
	/** What the player has chosen for one of the script's settings; -1 when it has none of that name. */
	static int32_t GetSetting(const std::string &name);
	/** The version of the game: 4 bits each for its first two numbers, then further ones. */
	static uint32_t GetVersion();
	/** Writes a line to the log, as an error or not. */
	static void Print(bool is_error, const std::string &message);
};
