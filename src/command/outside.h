/**
 * A command meets the world outside: it goes to the other players, or a player hears how it ended.
 *
 * The network and the windows answer these calls.
 */
#pragma once

#include "command/command_record.h"
#include "command/command_type.h"
#include "command/pause.h"

/** Whether this instance takes part in a network game. */
extern bool _networking;
/** Whether this instance is the server of the network game. */
extern bool _network_server;
/** Whether it is a server without a player. */
extern bool _network_dedicated;
/** Whether another instance decides, the server: only there scripts run, settings change, and the game is paused. */
inline bool FollowsServer() { return _networking && !_network_server; }

/** Hands a tested command to the server, which sends it back to every instance to be executed. */
void NetworkSend_Command(const CommandContainer &command, Owner company);
/** The same for one that nobody tests here, and that needs no tile. */
template <RecordType Record>
void NetworkSend_Command(std::type_identity_t<Record> what, Command<Record> cmd, Owner company)
{
	NetworkSend_Command(MakeCommand(0, what, cmd), company);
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
