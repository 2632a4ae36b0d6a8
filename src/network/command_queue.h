/**
 * Commands that wait for their frame.
 *
 * In a network game no command runs where and when it was given: `DoCommandP` only tests it there, and hands it to
 * `NetworkSend_Command`. The server stamps it with the first frame that nobody may run yet, and every instance, the
 * server among them, executes it when it gets there. Invariant: all execute the same commands, in the same order,
 * before the same tick.
 *
 *     player: NetworkSend_Command -> ClientCommand -> server: NetworkExecuteCommandsOfPlayers
 *         -> NetworkDistributeCommand -> NetworkHandleCommandQueue -> ServerCommand
 *         -> everybody: _local_command_queue -> NetworkExecuteLocalCommandQueue
 */
#pragma once

#include <deque>

#include "command/command_type.h"

struct CommandRecord;
struct NetworkClientSocket;

struct CommandPacket : CommandContainer {
	CompanyID company = COMPANY_SPECTATOR; ///< for whom it acts
	uint64_t frame = 0;                    ///< in which it is executed
	bool my_cmd = false;                   ///< given here: its callback and its refusal are for this player
};

/** What this instance will execute, in this order. */
extern std::deque<CommandPacket> _local_command_queue;

/** Executes what is due in this frame. False when something was due before: this world has left that of the others. */
[[nodiscard]] bool NetworkExecuteLocalCommandQueue();
void NetworkFreeLocalCommandQueue();

/* On the server. */

/**
 * Executes what the players have given, in a frame that nobody has reached. Whose commands were dear has to wait with
 * further ones, by the time that they took: so the others play on. Only here does a clock decide when a command's turn
 * comes; everybody is told the frame.
 */
void NetworkExecuteCommandsOfPlayers();

/** Stamps a command for everybody. `giver` is the player who sent it; null: it was given here. */
void NetworkDistributeCommand(CommandPacket command, const NetworkClientSocket *giver);
/** A player who gets the map now will need what waits to be executed. */
void NetworkSyncCommandQueue(NetworkClientSocket *client);
/** Sends a player what was kept for him. */
void NetworkHandleCommandQueue(NetworkClientSocket *client);

/* On their way, commands name their callbacks by number. */

CommandRecord PackCommand(const CommandPacket &command);
/** Null, or what is wrong with it: whatever comes from outside may be forged. */
const char *UnpackCommand(const CommandRecord &record, CommandPacket &command);
