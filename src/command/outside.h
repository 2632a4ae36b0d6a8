/**
 * A command meets the world outside: it goes to the other players, or a player hears how it ended.
 *
 * The network and the windows answer these calls.
 */
#pragma once

#include "command/command_type.h"
#include "command/pause.h"

/** Whether this instance takes part in a network game. */
extern bool _networking;
/** Whether this instance is the server of the network game. */
extern bool _network_server;
/** Whether it is a server without a player. */
extern bool _network_dedicated;

/** Hands a tested command to the server, which sends it back to every instance to be executed. */
void NetworkSend_Command(
	TileIndex tile, uint32_t p1, uint32_t p2, uint32_t cmd, CommandCallback *callback, const char *text, Owner company);

inline void NetworkSend_Command(
	TileIndex tile, CommandParameters p, uint32_t cmd, CommandCallback *callback, const char *text, Owner company)
{
	NetworkSend_Command(tile, p.p1, p.p2, cmd, callback, text, company);
}

/** Tells all players of a network game that it stands still or goes on, and why. */
void NetworkHandlePauseChange(PauseMode before, PauseMode reason);

/** Other add-ons are installed than before, so that this player can join other games. */
void NetworkAfterNewGRFScan();

/** Whether the player only asks what a command would cost (holds Shift down). */
bool IsEstimateWanted();

/** A command of this player failed; `caption` is the headline, `message` the reason. */
void ShowCommandError(StringID caption, StringID message, int x, int y);
/** The next one works, and the player need no longer read why the other didn't. */
void ForgetCommandError();
/** What a command would have cost. */
void ShowEstimatedCostOrIncome(Money cost, int x, int y);
/** Money rises from the place where it was spent or earned. */
void ShowCostOrIncomeAnimation(int x, int y, int z, Money cost);
